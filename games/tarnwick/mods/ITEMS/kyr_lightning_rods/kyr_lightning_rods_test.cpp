/*
 * Tries the rod in two kinds of land. In the first test biomes are cleared, a strike is aimed a
 * few nodes away, and a lamp beside the rod shows the signal. In the second the desert stays, and
 * the strike itself has to fail.
 */
#include "engine/mapgen/biomes.h"
#include "testing/meadow.h"
#include "lightning/lightning.h"

namespace tarnwick::kyr_lightning_rods {
namespace {

const Test signal{
    "a rod draws lightning to itself, and lights a lamp for a moment", [] {
      kyr_core::Meadow meadow([] {
        clear_biomes();  // deserts have no strikes
        clear_decorations();
      });
      Hand& anna = meadow.anna;
      const Pos rod = meadow.at, lamp = rod + Pos{1, 0, 0};
      set_node(lamp, {"corvels_lightstone:lightstone_off"});
      anna.go(Vec(rod) + Vec{0, -0.5, -3}).holds("kyr_lightning_rods:rod").aim(rod.below(), {0, 1, 0}).place();
      SAME(node_name(rod).text(), "kyr_lightning_rods:rod");
      meadow.wait(6);  // circuits rest for a while after the start
      // Six nodes off along x and z is well within the rod's reach of 128.
      CHECK(lightning::strike(Vec(rod) + Vec{6, 0, 6}));
      // The signal lasts 0.4 seconds, so the lamp is looked at halfway, in steps of 0.1.
      meadow.wait(0.2, 0.1);
      SAME(node_name(lamp).text(), "corvels_lightstone:lightstone_on");
      // The spot first aimed at must not burn, since the strike was moved to the rod.
      CHECK(node_name(rod + Pos{6, 0, 6}) != "kyr_fire:fire");
      meadow.wait(2, 0.1);
      SAME(cat(node_name(rod), " ", node_name(lamp)), "kyr_lightning_rods:rod corvels_lightstone:lightstone_off");
    }};

const Test dry_land{
    "no rod is struck where no storm comes", [] {
      kyr_core::Meadow meadow;  // in a desert
      meadow.anna.aim(meadow.at.below(), {0, 1, 0}).holds("kyr_lightning_rods:rod").place();
      CHECK(!lightning::strike(Vec(meadow.at)));
      SAME(node_name(meadow.at).text(), "kyr_lightning_rods:rod");
    }};

}  // namespace
}  // namespace tarnwick::kyr_lightning_rods
