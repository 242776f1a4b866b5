/*
 * Runs a brewing stand through real game time and compares what its node, slots and meta hold at
 * chosen moments. The shared fixture sets up the stand and a player in front of it; tests fill it
 * by hand, by hopper or with shift clicks, wait, and then read it back, often as one line of text.
 * The waits are tuned to a brew of 20 seconds, so changing how long a step takes shifts what later
 * checks in the same test see.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_brewing {
namespace {

constexpr Name water = "kyr_potions:water", wart = "kyr_nether:nether_wart_item", powder = "kyr_mobitems:blaze_powder",
               awkward = "kyr_potions:awkward";

// Placing while aiming at the stand is a click on it, and the moves that follow go through its
// slots. The string node is the prefix of such a slot list: node + "fuel" names the fuel list of
// the stand at this position.
struct Brewery : kyr_core::Meadow {
  const std::string node = cat("node:", at.x, ",", at.y, ",", at.z, ":");
  Brewery() {
    set_node(at, {"kyr_brewing:stand_000"});
    anna.go(Vec(at) + Vec{0, 0, -2}).aim(at).place();
  }
  // The stack first goes into the hand, since a move needs a place to start from; whatever was
  // held before is replaced.
  void put(const ItemStack& stack, const char* list, int slot = 1) {
    anna.holds(stack).move("main", anna.player().wield_slot(), node + list, slot);
  }
  std::string state() {
    // The prefix "kyr_brewing:stand_" has 18 characters, so "kyr_brewing:stand_101" leaves "101":
    // one digit for each bottle slot, 1 where a bottle stands.
    std::string text = node_name(at).str().substr(18);
    // The order is fuel, ingredient, then the three bottles. An empty slot adds nothing after its
    // comma, which is why a missing middle bottle shows as ", , ".
    for (const auto& [list, slot] : {std::pair("fuel", 1), {"input", 1}, {"stand", 1}, {"stand", 2}, {"stand", 3}})
      text += cat(", ", inventory(at).at(list, slot).to_text());
    return text;
  }
};

const Test brewing{
    "one ingredient changes all bottles in 20 seconds, and powder lasts for ten brews", [] {
      Brewery brewery;
      const Pos at = brewery.at;
      brewery.put({powder, 2}, "fuel");
      brewery.put({wart, 2}, "input");
      brewery.put(water, "stand", 1);
      brewery.put(water, "stand", 3);
      SAME(brewery.state(), cat("101, ", powder, " 2, ", wart, " 2, ", water, ", , ", water));
      brewery.anna.heard();
      // After 1.1 seconds one of the two powders has been used up, while the brewing time still
      // stands at 0 and the wart is untouched.
      brewery.anna.wait(1.1);
      SAME(brewery.state(), cat("101, ", powder, ", ", wart, " 2, ", water, ", , ", water));
      SAME(meta(at).real("stand_timer"), 0);
      brewery.anna.wait(15);
      CHECK(meta(at).real("stand_timer") > 14 && contains(meta(at).text("formspec"), "bubbles_active"));

      // The hand is emptied first, so that the warts find a free slot to move to.
      brewery.anna.holds({}).move(brewery.node + "input", 1, "main", brewery.anna.player().wield_slot());
      set_node(at.below(), {"kyr_hoppers:hopper"});
      brewery.anna.wait(10);  // nothing brews, but the progress stays, and no bottle goes
      remove_node(at.below());
      ItemStack named(wart, 2);
      named.meta().set("name", "Best");
      brewery.put(named, "input");
      // More than 14 seconds were done before the break, so 6.5 more pass the 20. Had the break
      // reset the timer, the bottles would still be water here.
      brewery.anna.wait(6.5);
      SAME(inventory(at).at("input", 1).meta().text("name"), "Best");  // what is left of it
      // A plain wart takes the place of the named one, so that the line compared next is free of
      // the name.
      inventory(at).set("input", 1, wart);
      SAME(brewery.state(), cat("101, ", powder, ", ", wart, ", ", awkward, ", , ", awkward));
      brewery.anna.move(brewery.node + "stand", 1, "main", 20);
      CHECK(has_achievement("anna", "kyr:localBrewery"));
      SAME(brewery.state().substr(0, 3), "001");

      // Ten brews of 20 seconds make 200, so half a second of the powder is left. The first wait
      // runs it out, with fuel at 0 and the last powder still in its slot; the next second takes
      // that powder.
      meta(at).set("fuel_timer", 199.5);
      brewery.put(water, "stand", 2);
      brewery.anna.wait(1.1);
      CHECK(meta(at).real("fuel") == 0 && !inventory(at).empty("fuel"));
      brewery.anna.wait(1);
      CHECK(meta(at).real("fuel") == 1 && inventory(at).empty("fuel"));

      // What falls out is the water from slot 2, the one wart, the potion from slot 3 and the
      // stand itself. The potion from slot 1 is in the player's inventory already, and the powder
      // is burnt.
      brewery.anna.holds("kyr_tools:pick_iron").aim(at).dig();
      SAME(values(brewery.lying(water), brewery.lying(wart), brewery.lying(awkward),
               brewery.lying("kyr_brewing:stand_000")),
          "1 1 1 1");
    }};

const Test hoppers{
    "hoppers bring ingredients from above, the rest from the side, and take the potions", [] {
      Brewery brewery;
      const Pos at = brewery.at, above = at.above(), side = at + Pos{1, 0, 0}, below = at.below();
      set_node(above, {"kyr_hoppers:hopper"});
      set_node(side, {"kyr_hoppers:hopper_side"});  // it points at the stand
      // Both hoppers hold water and wart, so the test shows which of them the stand accepts from
      // which side: in the end the water is still above and the wart still at the side.
      inventory(above).set("main", 1, water);
      inventory(above).set("main", 2, wart);
      inventory(side).set("main", 1, water);
      inventory(side).set("main", 2, wart);
      inventory(side).set("main", 3, powder);
      brewery.wait(6, 0.1);
      set_node(below, {"kyr_hoppers:hopper"});  // earlier it could take the water
      brewery.wait(24, 0.1);
      SAME(inventory(below).at("main", 1).name, awkward);
      SAME(cat(inventory(above).at("main", 1).name, " ", inventory(side).at("main", 2).name), cat(water, " ", wart));
      CHECK(inventory(above).at("main", 2).empty() && inventory(side).at("main", 3).empty());
    }};

const Test brewery{
    "where hoppers bring one bottle after the other, three share an ingredient, and none leaves unbrewed", [] {
      Brewery brewery;
      const Pos at = brewery.at, above = at.above(), side = at + Pos{1, 0, 0}, below = at.below();
      set_node(above, {"kyr_hoppers:hopper"});
      // The warts get a head start of 6 seconds, before the first bottle or powder can arrive.
      // Unlike in the test before, the hopper below is there from the first bottle on, so a bottle
      // taken too early would show up in it as water.
      inventory(above).set("main", 1, {wart, 64});
      brewery.wait(6, 0.1);
      set_node(below, {"kyr_hoppers:hopper"});
      set_node(side, {"kyr_hoppers:hopper_side"});
      set_node(side.above(), {"kyr_chests:chest_small"});
      inventory(side).set("main", 1, {powder, 2});
      for (int slot = 1; slot <= 12; ++slot) inventory(side.above()).set("main", slot, water);
      // At 20 seconds a brew, 140 seconds have room for seven brews at most, while twelve bottles
      // come in one by one.
      brewery.wait(140, 0.1);
      int ready = 0;
      for (int slot = 1; slot <= 5; ++slot) {
        const ItemStack& bottle = inventory(below).at("main", slot);
        CHECK(bottle.empty() || bottle.name == awkward);
        ready += bottle.count;
      }
      for (int slot = 1; slot <= 3; ++slot) ready += inventory(at).at("stand", slot).name == awkward;
      const int left = inventory(above).at("main", 1).count + inventory(at).at("input", 1).count;
      // The division rounds up to whole brews of three bottles, and one more wart is allowed. With
      // 8 bottles ready, (8 + 2) / 3 + 1 gives at most 4 warts used; one wart for each bottle
      // would be 8 and fail.
      CHECK(ready >= 8 && 64 - left <= (ready + 2) / 3 + 1);
    }};

const Test with_shift{
    "a click with shift lays each thing where the stand can use it, and takes it back", [] {
      Brewery brewery;
      Hand& anna = brewery.anna;
      for (const Name item : {water, wart, powder, awkward, Name("kyr_core:dirt")}) {
        // Each thing starts from the same slot, and the move names no target, so the stand has to
        // choose. Water takes bottle slot 1 and the potion slot 2; the dirt fits nowhere and
        // doesn't show in the state.
        anna.slot(1).holds(ItemStack(item));
        refuses([&] { anna.move("main", 1); });
      }
      SAME(brewery.state(), cat("110, ", powder, ", ", wart, ", ", water, ", ", awkward, ", "));
      // Only the first bottle slot is clicked, so the potion in slot 2 stays behind and the node
      // ends as "010".
      for (const char* list : {"fuel", "input", "stand"}) anna.move(brewery.node + list, 1);
      SAME(brewery.state(), cat("010, , , , ", awkward, ", "));
    }};

}  // namespace
}  // namespace tarnwick::kyr_brewing
