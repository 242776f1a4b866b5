/*
 * Builds beacons on pyramids of a given height and works their form as a player would. Peak sets
 * up pyramid and beacon and puts a payment straight into the input slot before it presses a
 * button. The tests read back what is left of the payment, the effect on the player and the name
 * and colour of single beam nodes. Waiting lets the periodic actions run, so the waiting times
 * have to cover their intervals.
 */
#include "testing/meadow.h"
#include "kyr_potions/kyr_potions.h"

namespace tarnwick::kyr_beacons {
namespace {

constexpr Name beacon = "kyr_beacons:beacon", beam = "kyr_beacons:beacon_beam";

struct Peak : kyr_core::Meadow {
  explicit Peak(int layers) {
    // Layer n reaches n nodes to each side, the shape that the beacon checks. Iron and gold take
    // turns, so mixed pyramids are tried as well.
    for (int layer = 1; layer <= layers; ++layer)
      cover(at + Pos{-layer, -layer, -layer}, at + Pos{layer, -layer, layer},
          layer % 2 ? Name("kyr_core:ironblock") : Name("kyr_core:goldblock"));
    set_node(at, {beacon});
    anna.go(Vec(at) + Vec{0, 0, -2}).aim(at).place();
  }
  // Pays and chooses; tells what is left and what the player has got.
  std::string choose(const char* effect, const ItemStack& payment = "kyr_core:emerald 2") {
    // Replaces whatever is in the slot, so each call starts with the full payment and the count
    // that comes back shows whether one was taken.
    inventory(at).set("input", 1, payment);
    anna.press(effect);
    return cat(inventory(at).at("input", 1).count, " ", kyr_potions::get_effect_level(anna.player(), effect));
  }
  // Adding 0 turns the byte into an int, so that it is written as a number and not as a character.
  std::string beam_at(int y) { return cat(node_name(at.above(y)), " ", get_node(at.above(y)).byte + 0); }
};

const Test payment{
    "the higher the pyramid, the more a beacon can give", [] {
      struct Row {
        int layers;
        const char *effect, *payment, *answer, *told;
      };
      // An answer such as 1 2 means one item left and the effect at level 2. Refused rows keep
      // both items and give level 0.
      for (const Row& row : {Row{0, "haste", "kyr_core:emerald 2", "2 0", "needs a pyramid"},
               Row{1, "haste", "kyr_core:emerald 2", "1 1", ""},
               Row{1, "leaping", "kyr_core:emerald 2", "2 0", "a higher pyramid"},
               Row{2, "leaping", "kyr_core:iron_ingot 2", "1 1", ""},
               Row{2, "leaping", "kyr_core:dirt 2", "2 0", "ingots or gems"},
               Row{4, "regeneration", "kyr_core:diamond 2", "1 2", ""}}) {
        Peak peak(row.layers);
        SAME(peak.choose(row.effect, row.payment), row.answer);
        CHECK(contains(join(peak.anna.told(), "\n"), row.told));
        CHECK(has_achievement("anna", "kyr:maxed_beacon") == (row.layers == 4));
      }
      Peak peak(1);
      // The first choice takes one of two emeralds. The second finds the same power at the same
      // level and leaves both.
      for (const char* left : {"1 1", "2 1"}) SAME(peak.choose("haste"), left);  // the same power isn't paid for twice
      peak.anna.holds("kyr_core:dirt");
      CHECK(refuses([&] { peak.anna.move("main", peak.anna.player().wield_slot()); }));
      peak.anna.holds("kyr_core:emerald 3").move("main", peak.anna.player().wield_slot());
      // The two emeralds left by the last choice and the three moved in make five; the dirt before
      // them was turned away.
      SAME(inventory(peak.at).at("input", 1).count, 5);
    }};

const Test beams{
    "the beam takes the colour of glass, ends below a roof, and goes with the beacon", [] {
      Peak peak(1);
      const Pos at = peak.at;
      set_node(at.above(3), {"kyr_core:glass_red"});
      set_node(at.above(6), {"kyr_core:glass_blue"});
      peak.choose("haste");
      SAME(cat(peak.beam_at(1), ", ", peak.beam_at(4), ", ", peak.beam_at(7)),
          cat(beam, " 0, ", beam, " 8, ", beam, " 4"));

      set_node(at.above(10), {"kyr_core:stone"});
      // Without this, haste from the payment would still be running after the wait and hide
      // whether the beacon has stopped giving it.
      kyr_potions::clear_effect(peak.anna.player(), "haste");
      peak.wait(4);
      SAME(peak.beam_at(4), "air 0");
      CHECK(!kyr_potions::has_effect(peak.anna.player(), "haste"));
      remove_node(at.above(10));
      peak.wait(4);
      CHECK(kyr_potions::has_effect(peak.anna.player(), "haste"));

      // The effect came back by itself, but the beam didn't: no beam node was left for it to grow
      // from, so it takes another choice to build it.
      peak.choose("haste");
      remove_node(at.above(1));
      // The gap above the beacon is filled first, then the beam climbs over both glasses by way of
      // 1, 2, 4, 5 and 7, one step a second.
      peak.wait(8);
      SAME(cat(peak.beam_at(1), ", ", peak.beam_at(4), ", ", peak.beam_at(7)),
          cat(beam, " 0, ", beam, " 8, ", beam, " 4"));
      // The last choice was for a power that the beacon had already, so both emeralds are still in
      // the slot and must drop.
      remove_node(at);
      SAME(values(peak.beam_at(1), peak.beam_at(7), peak.beam_at(50), peak.lying("kyr_core:emerald")),
          "air 0 air 0 air 0 2");
    }};

}  // namespace
}  // namespace tarnwick::kyr_beacons
