/*
 * Puts in a rule that guards x 9 alone, then one that notes where it is asked, to show which
 * points of an area are looked at.
 */
#include "engine/testing/small_world.h"

namespace engine {
namespace {

const Test area{
    "an area is asked for at points no further apart than told, corners included", [] {
      SmallWorld world;
      is_protected.replace([](Pos pos, const std::string& player) { return player != "anna" && pos.x == 9; });
      CHECK(!protected_in({0, 0, 0}, {8, 5, 5}, "ben"));
      SAME(*protected_in({9, 5, 5}, {0, 0, 0}, "ben"), Pos{9, 0, 0});
      CHECK(!protected_in({9, 5, 5}, {0, 0, 0}, "anna"));
      // Only 8 and 11 are asked here, so the 9 between them goes unnoticed.
      CHECK(!protected_in({8, 0, 0}, {11, 0, 0}, "ben"));
      SAME(*protected_in({8, 0, 0}, {11, 0, 0}, "ben", 1), Pos{9, 0, 0});

      is_protected.replace([](Pos, const std::string&) { return false; });
      struct Seen {
        std::vector<int> x;
      };
      Seen* seen = keep(Seen{});
      is_protected.replace([seen](Pos pos, const std::string&) {
        seen->x.push_back(pos.x);
        return false;
      });
      protected_in({-3, 0, 0}, {7, 0, 0}, "");
      // A length of 10 in three parts gives the offsets 0, 3, 6 and 10, rounded down.
      CHECK(seen->x == std::vector{-3, 0, 3, 7});
    }};

}  // namespace
}  // namespace engine
