/*
 * Tests lit campfires through a player's clicks in a small meadow: cooking and smothering, the
 * ways a fire can go out, and what may be built against it. The tests share the items of define,
 * and smokes counts the smoke that the first player is shown.
 */
#include "engine/client/records.h"
#include "testing/meadow.h"
#include "kyr_explosions/kyr_explosions.h"

namespace tarnwick::kyr_campfires {
namespace {

// Makes a raw food, its cooked form and a shovel with just the groups that campfires ask for, so
// the tests don't hang on the real items.
void define() {
  register_craftitem(":try:meat", ItemDef{.groups = {{"campfire_cookable", 1}}});
  register_craftitem(":try:steak", {});
  register_tool(":try:shovel", ItemDef{.groups = {{"shovel", 1}}});
  register_cooking("try:steak", "try:meat", 10);
}

const Test cooking{
    "a campfire cooks four pieces at a time, and gives back what it hasn't cooked", [] {
      kyr_core::Meadow meadow(define);
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      set_node(at, {"kyr_campfires:campfire_lit"});
      anna.go(Vec(at) + Vec{0, 0, -2}).holds("try:meat 6");
      // Five clicks with six pieces: four find a spot and the fifth is refused, which leaves 2 in
      // hand.
      for (int i = 0; i < 5; ++i) anna.aim(at).place();
      SAME(anna.player().wielded().count, 2);
      CHECK(contains(anna.line("aim campfire"), "Campfire \"Meat, Meat, Meat, Meat\""));
      // Far enough away that the steaks stay on the ground to be counted.
      anna.go(Vec(at) + Vec{0, 0, -9});
      // The countdown takes 30 runs and the food comes out in the next, so 33 seconds leave a
      // little to spare.
      meadow.wait(33);
      SAME(meadow.lying("try:steak"), 4);
      anna.go(Vec(at) + Vec{0, 0, -2});
      anna.aim(at).place();
      anna.holds("try:shovel").aim(at).place();
      SAME(node_name(at).text(), "kyr_campfires:campfire");
      // The piece laid down just before the shovel was used comes back raw.
      SAME(meadow.lying("try:meat"), 1);
      anna.holds("kyr_fire:flint_and_steel").aim(at).place();
      SAME(node_name(at).text(), "kyr_campfires:campfire_lit");
      SAME(anna.player().wielded().wear, 0);
    }};

// A spawner counts once, however many of its textures match.
int smokes() {
  int count = 0;
  for (const auto& effect : lasting_effects(players()[0]))
    count += contains(effect_text(*effect), "kyr_campfires_particle");
  return count;
}

const Test going_out{
    "whatever puts a campfire out ends its smoke and gives back what lay on it, once", [] {
      kyr_core::Meadow meadow(define);
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      struct Way {
        const char* name;
        void (*put_out)(Hand&, Pos);
      };
      for (const auto& [name, put_out] : {
               Way{"shovel", [](Hand&hand, Pos pos) { hand.holds("try:shovel").aim(pos).place(); }},
               Way{"water",
                   [](Hand&hand, Pos pos) {
                     hand.holds("kyr_potions:water_splash").aim(pos).use();
                     hand.wait(2);
                   }},
               Way{"dig", [](Hand&hand, Pos pos) { hand.holds({}).aim(pos).dig(); }},
               Way{"blast",
                   [](Hand&, Pos pos) {
                     kyr_explosions::explode(Vec(pos) + Vec{0, 1, 0}, 2, {.drop_chance = 0.0});
                   }},
           }) {
        // The floor is laid afresh for each way, as the one before may have damaged it.
        meadow.cover(at.below(), at.below(), "kyr_core:stone");
        set_node(at, {"kyr_campfires:campfire_lit"});
        anna.go(Vec(at) + Vec{0, 0, -2}).holds("try:meat").aim(at).place();
        SAME(smokes(), 1);
        put_out(anna, at);
        int meat = meadow.lying("try:meat");
        for (const ItemStack& stack : anna.stacks("main")) meat += stack.name == "try:meat";  // picked up already
        // The way's name is part of both texts, so a failure shows which one it was; digging, for
        // example, must give "dig 0 1".
        SAME(cat(name, " ", smokes(), " ", meat), cat(name, " 0 1"));
        // Clears the inventory, and the loop below clears the items lying about, so that the next
        // way starts its count of meat at 0.
        anna.player().inventory().set_list("main", {});
        int shown = 0;
        for (Object object : all_entities()) {
          shown += object.is("kyr_campfires:food_entity");
          if (object[item_entity::itemstring]) object.remove();
        }
        SAME(shown, 0);
      }
    }};

const Test building{
    "only plain blocks are built against a fire, and strangers put nothing on it", [] {
      kyr_core::Meadow meadow(define);
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      set_node(at, {"kyr_campfires:campfire_lit"});
      // Clicks the side facing the player and returns the name of the node just in front of it,
      // which is "air" if nothing was built.
      const auto place = [&](const ItemStack& item) {
        anna.go(Vec(at) + Vec{0, 0, -2}).holds(item).aim(at, {0, 0, -1}).place();
        return node_name(at - Pos{0, 0, 1});
      };
      SAME(place("kyr_beds:bed_blue"), "air");
      SAME(place("kyr_mobspawners:spawner"), "air");
      SAME(place("kyr_core:cobble"), "kyr_core:cobble");
      // Comes last because from here on every place is protected against everyone.
      is_protected.replace([](Pos, const std::string&) { return true; });
      anna.holds("try:meat").aim(at, {0, 1, 0}).place();
      SAME(anna.player().wielded().count, 1);
    }};

}  // namespace
}  // namespace tarnwick::kyr_campfires
