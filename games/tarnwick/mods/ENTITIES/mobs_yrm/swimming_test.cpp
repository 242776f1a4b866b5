#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "mobs_yrm/parts.h"

namespace tarnwick::mobs_yrm {
namespace {

const Test fish{
    "what swims at the surface of a pond stays in it", [] {
      Game game{"tarnwick"};
      Hand anna{game, "anna"};
      constexpr int shore = 4;
      for (int x = -shore; x <= shore; ++x)
        for (int z = -shore; z <= shore; ++z)
          for (int y = 6; y <= 8; ++y) {
            force_node({x, y, z});
            set_node({x, y, z}, {water});
          }
      anna.go({0, 8.5, 8});

      std::vector<Object> all;
      for (const char* kind : {"cod", "salmon", "tropical_fish", "squid", "axolotl"})
        for (const int x : {-2, 2}) all.push_back(add_entity({double(x), 8, 0}, cat("mobs_yrm:", kind)));
      for (int second = 0; second < 20; ++second) {
        anna.wait(1);
        for (const Object swimmer : all) {
          if (!swimmer) continue;  // axolotls eat fish
          const Vec pos = swimmer.pos();
          CHECK(std::max(std::abs(pos.x), std::abs(pos.z)) < shore + 0.5);
        }
      }
    }};

}  // namespace
}  // namespace tarnwick::mobs_yrm
