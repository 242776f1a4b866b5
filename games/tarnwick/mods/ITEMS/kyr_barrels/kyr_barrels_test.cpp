/*
 * Places a closed barrel, opens it with an empty hand and lets the player leave without closing
 * the form, so the leave handler has to shut the barrel again.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_barrels {
namespace {

const Test barrels{
    "a barrel is open while its player looks into it", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      anna.go(Vec(at) + Vec{0, 0, -2}).slot(1).holds("kyr_barrels:barrel_closed").aim(at.below(), {0, 1, 0}).place();
      anna.holds({}).aim(at).place();
      SAME(node_name(at).text(), "kyr_barrels:barrel_open");
      anna.leave();
      SAME(node_name(at).text(), "kyr_barrels:barrel_closed");
    }};

}  // namespace
}  // namespace tarnwick::kyr_barrels
