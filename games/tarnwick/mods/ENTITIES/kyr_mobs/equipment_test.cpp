/*
 * Throws items to a mob that stands still and checks what it takes, wears and drops. define
 * registers that mob and items at the edge of its rules, and World puts it out of anna's reach,
 * since it picks up nothing beside a player. World::offer returns what is left lying, World::look
 * the armour texture and the fleshy value, and World::sleep_and_wake unloads the mob to show that
 * its equipment is saved.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {
namespace {

void define() {
  // Its name says kyr_armor but fits no slot, so put_on must refuse it.
  register_craftitem(":kyr_armor:glove", ItemDef{});
  register_craftitem(":try:bread", ItemDef{});
  register_craftitem(":try:old_bread", ItemDef{});
  // It neither walks nor jumps, so what is thrown stays within the 2 nodes in which it looks. The
  // first texture is the one that armour replaces.
  register_mob(":try:zombie",
      {
          .textures = {{"blank.png", "zombie.png"}},
          .collisionbox = {-0.3, 0, -0.3, 0.3, 1.8, 0.3},
          .wears_armor = 1,
          .jump = false,
          .walk_chance = 0,
          .passive = true,
          .pick_up = {"bread"},
          .on_pick_up = [](Mob&, Object item) -> Answer {
            // All three answers occur: nothing for old bread, which stays; a smaller stack; and an
            // empty one, at which the item is removed.
            ItemStack stack(*item[item_entity::itemstring]);
            if (stack.name == "try:old_bread") return {};
            stack.take();
            return stack;
          },
      });
}

struct World {
  Game game{"tarnwick", define};
  Hand anna{game, "anna"};
  Mob* zombie;
  World() {
    force_node({3, 9, 3});
    // About 8.5 nodes from the mob, well beyond the 2 at which a player keeps it from picking up.
    anna.go({9, 8.5, 9});
    zombie = mob_of(add_entity({3, 8.5, 3}, "try:zombie"));
    anna.wait(0.1);
  }
  // What it leaves lying there of what is thrown to it, when it has looked around once.
  std::string offer(std::initializer_list<ItemStack> items) {
    for (const ItemStack& item : items) add_item(zombie->object.pos() + Vec{-1, 0.2, 0}, item);
    anna.wait(1.1);
    std::vector<std::string> left;
    for (const Object object : all_entities())
      if (const std::string* item = object[item_entity::itemstring]) {
        left.push_back(*item);
        // Removed, so that the next offer reports only its own items.
        Object(object).remove();
      }
    return join(left, ", ");
  }
  // It is gone from memory while nobody is near.
  void sleep_and_wake() {
    // Once it is unloaded, the zombie pointer is no longer valid. It is set again from the
    // entities that come back, so nothing else may lie around by then.
    anna.go({3, 8.5, 300}).wait(3);
    CHECK(all_entities().empty());
    anna.go({9, 8.5, 9}).wait(0.1);
    for (const Object object : all_entities()) zombie = mob_of(object);
  }
  std::string look() const {
    return cat(zombie->object.properties().textures[0], " ", zombie->object.armor()["fleshy"]);
  }
};

const Test armor{
    "a mob puts on the armour that it finds, and is protected by it", [] {
      World world;
      SAME(world.look(), "blank.png 100");
      // All three helmets go into the one slot, so nothing is left.
      SAME(world.offer({"kyr_armor:helmet_gold 3"}), "");
      SAME(world.look(), "kyr_armor_helmet_gold.png 93");
      SAME(world.offer({"kyr_armor:chestplate_iron"}), "");
      // Together the two have 8 points, and 100 - 3.5 * 8 = 72.
      SAME(world.look(), "kyr_armor_chestplate_iron.png^kyr_armor_helmet_gold.png 72");
      // A second one ends its search.
      SAME(world.offer({"kyr_armor:helmet_gold", "try:bread"}), "kyr_armor:helmet_gold, try:bread");
      SAME(world.offer({"kyr_armor:glove", "try:bread"}), "kyr_armor:glove, try:bread");
      // What armour changes is only the mob's worn textures, not those it was registered with.
      CHECK(world.zombie->textures[0][0] == std::string_view("blank.png"));
      world.sleep_and_wake();
      SAME(world.look(), "kyr_armor_chestplate_iron.png^kyr_armor_helmet_gold.png 72");
    }};

const Test sight{
    "one sees what armour a monster wears", [] {
      World world;
      world.offer({"kyr_armor:helmet_gold"});
      world.offer({"kyr_armor:boots_diamond"});
      for (const char* line : {"aim zombie", "look", "objects"})
        CHECK(contains(world.anna.line(line), "with Golden Helmet and Diamond Boots"));
    }};

const Test loss{
    "armour that a mob found comes back as it was: worn, named and enchanted", [] {
      World world;
      ItemStack helmet("kyr_armor:helmet_gold", 1, 30000);
      helmet.meta().set("name", "Old Friend");
      add_item({3, 8.7, 3}, helmet);
      world.anna.wait(2);
      SAME(world.look(), "kyr_armor_helmet_gold.png 93");
      world.sleep_and_wake();
      // put_on made it persistent, so it won't vanish with what it found.
      SAME(cat(world.zombie->despawn_allowed()), "false");
      world.zombie->damage_mob("fall", 100);
      world.anna.wait(2);
      std::string left;
      for (const Object object : all_entities())
        if (const std::string* item = object[item_entity::itemstring]) left += *item;
      // The text holds name, count, wear and metadata, so one comparison covers them all.
      SAME(left, helmet.to_text());
    }};

const Test food{
    "a mob takes of what it likes, unless a player is near", [] {
      World world;
      SAME(world.offer({"try:bread 3", "try:old_bread", "kyr_core:stick"}),
          "try:bread 2, try:old_bread, kyr_core:stick");
      SAME(world.offer({"try:bread"}), "");
      // 1.9 nodes away, just inside the 2; now neither food nor armour is taken.
      world.anna.go({4.9, 8.5, 3});
      SAME(world.offer({"try:bread", "kyr_armor:helmet_gold"}), "try:bread, kyr_armor:helmet_gold");
    }};

const Test boxes{
    "a mob leaves a box lying in which there is armour", [] {
      World world;
      ItemStack box("kyr_chests:violet_shulker_box");
      box.meta().set("items", "kyr_armor:helmet_gold");
      SAME(world.offer({box}), box.to_text());
      SAME(world.look(), "blank.png 100");
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
