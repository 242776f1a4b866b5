/*
 * Checks that nothing a container holds is lost or doubled when it goes. The test places each
 * candidate node twice, fills it through a player's moves with marked items, then digs it up or
 * blows it up. Marks are counted afterwards in dropped items and in the player's list, and their
 * number has to equal the number of lists filled. Each round ends by clearing items and nodes, so
 * the next one starts from nothing.
 */
#include "kyr_core/meadow.h"
#include "kyr_explosions/kyr_explosions.h"

namespace tarnwick::kyr_util {
namespace {

constexpr const char* mark = "Zebulon's";  // written on whatever is put in

// Something for every kind of slot.
constexpr Name things[] = {"kyr_core:stone", "kyr_core:coal_lump", "kyr_books:book", "kyr_core:diamond", "kyr_armor:helmet_diamond",
                           "kyr_armor:wayfinder", "kyr_core:emerald", "kyr_potions:water", "kyr_potions:fire_dust", "kyr_tools:pick_iron"};

int marks_in(const std::string& text) {
  int count = 0;
  for (auto at = text.find(mark); at != text.npos; at = text.find(mark, at + 1)) ++count;
  return count;
}

struct Yard : kyr_core::Meadow {
  // Puts one thing into each list that takes any; the number of them.
  int fill() {
    int filled = 0;
    anna.holds({}).aim(at).place();  // only what is open can be filled
    for (const Name list : std::vector(inventory(at).lists())) {
      for (const Name thing : things) {
        ItemStack stack(thing);
        stack.meta().set("note", mark);
        anna.holds(stack);
        const std::string to = cat("node:", at.x, ",", at.y, ",", at.z, ":", list);
        // A move counts only if it wasn't refused and the hand is empty afterwards, so a list that
        // silently takes nothing isn't counted as filled.
        if (!anna.refuses([&] { anna.move("main", 1, to, 1); }) && anna.player().wielded().empty()) {
          ++filled;
          break;
        }
      }
    }
    return filled;
  }
  // How many lie there or are in the hand now, also in what lies there.
  int left() {
    int count = 0;
    for (Object object : all_entities()) {
      const std::string* held = object[item_entity::itemstring];
      if (held) count += marks_in(*held);
      if (held) object.remove();
    }
    for (const ItemStack& stack : anna.stacks("main")) count += marks_in(stack.to_text());
    for (int slot = 1; slot <= 9; ++slot) anna.player().inventory().set("main", slot, {});
    return count;
  }
};

const Test spills{"what a container holds lies there once, whether it is dug or blown up", [] {
  Yard yard;
  Hand& anna = yard.anna;
  anna.go(Vec(yard.at) + Vec{-2, -0.5, 0});
  int containers = 0;
  for (const ItemDef* def : all_items()) {
    if (def->kind != ItemKind::node || def->groups["not_in_creative_inventory"] || (!def->on_construct && !def->after_place)) continue;
    for (const bool blown_up : {false, true}) {
      // Aimed at the top of the node below, so that the container comes to stand at `yard.at`.
      anna.holds(ItemStack(def->name)).aim(yard.at.below(), {0, 1, 0}).place();
      const int filled = has_meta(yard.at) ? yard.fill() : 0;
      if (filled) {
        // Counted in the digging round only, so a container isn't counted twice.
        containers += !blown_up;
        anna.holds({});
        if (blown_up) kyr_explosions::explode(Vec(yard.at), 0.7, {.drop_chance = 0.0, .max_blast_resistance = 0.0});
        else anna.aim(yard.at).dig_now();
        const char* way = blown_up ? " blown up: " : " dug: ";
        SAME(cat(def->name, way, yard.left()), cat(def->name, way, filled));
      }
      // Called again for its cleaning: it removes dropped items and empties the hand, also when
      // nothing could be filled.
      yard.left();
      set_nodes({yard.at, yard.at.above(), yard.at + Pos{1, 0, 0}, yard.at + Pos{0, 0, 1}}, {"air"});
    }
  }
  // Without this the test would pass even if no container could be opened or filled.
  CHECK(containers > 30);
}};

}  // namespace
}  // namespace tarnwick::kyr_util
