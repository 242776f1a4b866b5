/*
 * Checks the heights on both sides of the dimensions' borders, and that a change of dimension
 * reaches the callbacks once, whether a poll finds it or the mover reports it.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_worlds {
namespace {

const Test dimensions{
    "every height lies in a dimension, and the void kills only in its depth", [] {
      Game game("tarnwick");
      struct Row {
        int y;
        Name dimension;
        bool in_void, deadly, compass;
      };
      // Neighbouring rows straddle a limit. The overworld begins at -62, so 64 deeper, at -126,
      // the void still spares the player and the compass works, and at -127 neither holds. -2062
      // is the End's top bound: still the End by name, but already void for is_in_void.
      for (const Row& row : {Row{40, overworld, false, false, true}, Row{-62, overworld, true, false, true},
               Row{-126, void_, true, false, true}, Row{-127, void_, true, true, false},
               Row{-2061, void_, true, true, false}, Row{-2062, end, true, false, false},
               Row{-2063, end, false, false, false}, Row{-27200, void_, true, true, false},
               Row{-28747, void_, true, false, false}, Row{-28746, void_, true, true, false},
               Row{-28811, nether, true, false, false}, Row{-29000, nether, false, false, false},
               Row{-29131, void_, true, false, false}, Row{-29132, void_, true, true, false}}) {
        const Vec pos{0, row.y, 0};
        const InVoid found = is_in_void(pos);
        if (pos_to_dimension(pos) != row.dimension || found.in_void != row.in_void || found.deadly != row.deadly ||
            compass_works(pos) != row.compass)
          SAME(row.y, "wrong");
      }
      SAME(*layer_to_y(127), 65);
      CHECK(!layer_to_y(5, "moon"));
    }};

const Test change{
    "a change of dimension is told once", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      std::string told;
      register_on_dimension_change([&told](Player player, Name now, Name last) {
        told += cat(player.name(), " ", last, ">", now, " ");
      });
      anna.go({0, -100, 0});
      // Longer than the second between polls, so this change is found without being reported.
      anna.wait(1.1);
      anna.go({0, -29000, 0});
      // Reported directly this time. The wait after it lets a poll pass, which has to stay silent.
      dimension_change(anna.player(), nether);
      anna.wait(1.1);
      SAME(told, "anna overworld>void anna void>nether ");
    }};

}  // namespace
}  // namespace tarnwick::kyr_worlds
