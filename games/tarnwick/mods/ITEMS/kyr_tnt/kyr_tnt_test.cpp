#include "testing/meadow.h"

namespace tarnwick::tnt {
namespace {

const Test hole{
    "TNT that somebody lights leaves a hole after four seconds", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at, ground = at.below();
      anna.go(Vec(at) + Vec{0, -0.5, -2}).holds("kyr_tnt:tnt").aim(ground, {0, 1, 0}).place();
      anna.holds("kyr_fire:flint_and_steel").aim(at).place();
      SAME(node_name(at), "air");
      anna.go(Vec(at) + Vec{-20, 0, 0});
      meadow.wait(3.5, 0.1);
      SAME(node_name(ground), "kyr_core:dirt_with_grass");
      meadow.wait(1.5, 0.1);
      SAME(node_name(ground), "air");
    }};

}  // namespace
}  // namespace tarnwick::tnt
