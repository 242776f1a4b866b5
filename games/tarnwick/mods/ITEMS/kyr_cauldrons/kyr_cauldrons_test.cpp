/*
 * Puts one player into four cauldrons in turn and compares the node left behind and whether she
 * burns. The order matters: the lava sets her on fire for the third, whose water then sinks from 3
 * to 2.
 */
#include "kyr_burning/kyr_burning.h"
#include "testing/meadow.h"

namespace tarnwick::kyr_cauldrons {
namespace {

const Test baths{
    "lava in a cauldron sets on fire who stands in it, water puts them out and sinks", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const auto bathe = [&](Name cauldron) {
        set_node(meadow.at, {cauldron});
        // One second is longer than the half second between two looks.
        anna.go(Vec(meadow.at) + Vec{0, -0.15, 0}).wait(1);
        return cat(node_name(meadow.at), kyr_burning::is_burning(anna.player()) ? ", on fire" : "");
      };
      SAME(bathe("kyr_cauldrons:cauldron_3"), "kyr_cauldrons:cauldron_3");
      SAME(bathe("kyr_cauldrons:cauldron_2_lava"), "kyr_cauldrons:cauldron_2_lava, on fire");
      SAME(bathe("kyr_cauldrons:cauldron_3"), "kyr_cauldrons:cauldron_2");
      SAME(bathe("kyr_cauldrons:cauldron"), "kyr_cauldrons:cauldron");
    }};

}  // namespace
}  // namespace tarnwick::kyr_cauldrons
