/*
 * Rings a bell once by hand and once by a signal, each time in a fresh meadow, and expects the
 * same from both: a sound the player hears and a villager who comes from 7 nodes away to within 3.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_bells {
namespace {

const Test call{
    "a bell is heard and calls the villagers, by hand and by a signal", [] {
      for (const bool by_signal : {false, true}) {
        kyr_core::Meadow meadow;
        Hand& anna = meadow.anna;
        const Pos bell = meadow.at;
        set_node(bell, {"kyr_bells:bell"});
        const Object villager = add_entity(Vec(bell) + Vec{7, 0, 0}, "mobs_yrm:villager");
        meadow.wait(5, 0.1);
        anna.heard();
        anna.go(Vec(bell) + Vec{0, 0, -2});
        // Aimed at the top of the ground node beside the bell, so the block lands right next to
        // it.
        if (by_signal) anna.holds("corvels_torch:redstoneblock").aim(bell - Pos{1, 1, 0}, {0, 1, 0}).place();
        else anna.holds({}).aim(bell).place();
        meadow.wait(5, 0.1);  // signals sleep for a while after a start
        CHECK(contains(join(anna.heard(), " "), "kyr_bells_bell_stroke"));
        meadow.wait(15, 0.1);
        CHECK(villager && distance(villager.pos(), Vec(bell)) < 3);
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_bells
