/*
 * Takes one shelf from placing to blast in a single meadow, so each step builds on what the step
 * before left in it.
 */
#include "testing/meadow.h"

namespace brenmoor::vessels {
namespace {

const Test shelf{
    "a shelf takes vessels only, counts them, and can't be dug while it holds some", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      anna.go(Vec(at) + Vec{0, 0, -2}).holds("vessels:shelf").aim(at.below(), {0, 1, 0}).place();
      SAME(plain_text(meta(at).text("infotext")), "Empty Vessels Shelf");
      anna.holds("vessels:glass_fragments 2").aim(at).place();
      const std::string slots = cat("node:", at.x, ",", at.y, ",", at.z, ":vessels");
      // Either outcome passes: the move is refused, or nothing arrives in the first slot.
      CHECK(refuses([&] { anna.move("main", 1, slots, 1); }) || anna.stacks(slots)[0].empty());
      anna.holds("vessels:steel_bottle 3");
      SAME(anna.move("main", 1, slots, 9), 3);
      SAME(plain_text(meta(at).text("infotext")), "Vessels Shelf (3 items)");
      // Splitting gives one piece more than there are matches, so 16 pieces mean that the picture
      // of an empty slot stands there 15 times.
      SAME(split(meta(at).text("formspec"), "vessels_shelf_slot.png").size(), 16u);
      CHECK(!dig_at(at, anna.player()));
      meadow.blast(at);
      SAME(values(meadow.lying("vessels:steel_bottle"), meadow.lying("vessels:shelf"), node_name(at)), "3 1 air");
    }};

}  // namespace
}  // namespace brenmoor::vessels
