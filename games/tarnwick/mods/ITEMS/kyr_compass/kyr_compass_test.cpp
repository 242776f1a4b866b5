/*
 * Checks the recipe of the recovery compass and the frame that each kind of needle settles on, by
 * moving a player around the target and waiting for a step to swap the item in hand.
 */
#include "engine/terminal/called.h"
#include "kyr_compass/kyr_compass.h"
#include "testing/meadow.h"

namespace tarnwick::kyr_compass {
namespace {

using kyr_core::Meadow;

const Test recovery{
    "a recovery compass can be made, wherever the needle of the compass points", [] {
      Game game("tarnwick");
      const ItemStack d = "kyr_core:diamondblock", n = "kyr_nether:netherite_ingot";
      // The usual frame and both ends of the range stand for all 32. Just the ending of the result
      // is checked, as its frame is random.
      for (const char* compass : {"kyr_compass:18", "kyr_compass:0", "kyr_compass:31"})
        CHECK(contains(
            craft_result(Method::normal, 3, {{}, n, {}, d, compass, d, d, d, d}).output.name.str(), "_recovery"));
    }};

const Test needles{
    "compasses show the way to the spawn, to their lodestone and to the last death", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const auto held = [&] { return anna.player().wielded().name.str(); };
      struct Row {
        Vec from;
        int frame;
      };
      // Facing north from each side of the origin: south of it the needle is at 16, north at 0,
      // west at 24 and east at 8, a quarter turn being 8 frames.
      for (const Row& row : {Row{{0, 18, -10}, 16}, Row{{0, 18, 10}, 0}, Row{{-10, 18, 0}, 24}, Row{{10, 18, 0}, 8}}) {
        anna.go(row.from).turn(0, 0).holds("kyr_compass:compass");
        meadow.wait(0.2, 0.1);
        SAME(held(), cat("kyr_compass:", row.frame));
      }
      for (const auto& [way, needle] : {std::pair("east", "(24)"), {"west", "(8)"}}) {
        anna.go({0, 18, 10}).line(cat("turn ", way));
        CHECK(contains(anna.line("look"), cat("Compass ", needle)));  // no time has passed
      }
      const Pos stone = meadow.at;
      set_node(stone, {"kyr_compass:lodestone"});
      anna.go(Vec(stone) + Vec{0, 0, -2}).aim(stone).place();
      anna.turn(0, 0);
      meadow.wait(0.2, 0.1);
      SAME(held(), "kyr_compass:16_lodestone");
      anna.go(Vec(stone) + Vec{0, 0, 3}).turn(0, 0);
      meadow.wait(0.2, 0.1);
      SAME(held(), "kyr_compass:0_lodestone");
      // The death lies to the west, so a bearing of about -90 plus 180 gives 90 degrees, or frame
      // 8.
      anna.player().meta().set("kyr_compass:recovery_pos", "(-20,0,11)");
      anna.holds("kyr_compass:5_recovery");
      meadow.wait(0.2, 0.1);
      SAME(held(), "kyr_compass:8_recovery");
      SAME(called(anna.player().wielded()), "Recovery Compass (8)");
    }};

}  // namespace
}  // namespace tarnwick::kyr_compass
