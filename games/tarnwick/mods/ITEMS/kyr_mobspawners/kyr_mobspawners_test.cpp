#include "kyr_core/meadow.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_mobspawners/kyr_mobspawners.h"
#include "kyr_potions/kyr_potions.h"

namespace tarnwick::kyr_mobspawners {
namespace {

int count(Name entity) {
  int found = 0;
  for (const Object object : all_entities()) found += object.is(entity);
  return found;
}

const Test cage{"a spawner shows its mob and makes up to four of it while somebody is near", [] {
  kyr_core::Meadow meadow([] { kyr_mobs::register_mob(":try:cow", {.textures = {{"cow.png"}}}); });
  const Pos at = meadow.at;
  set_node(at, {"kyr_mobspawners:spawner"});
  setup_spawner(at, {.mob = "try:cow"});
  SAME(count("kyr_mobspawners:doll"), 1);
  meadow.anna.go(Vec(at) + Vec{30, 0, 0});
  meadow.wait(5);
  SAME(count("try:cow"), 0);
  meadow.anna.go(Vec(at) + Vec{5, 0, 0});
  meadow.wait(3);
  SAME(count("try:cow"), 4);
  remove_node(at);
  SAME(count("kyr_mobspawners:doll"), 0);
}};

const Test foods{"milk ends effects and leaves its bucket, a spider eye poisons, a stew hides its flower", [] {
  kyr_core::Meadow meadow;
  Hand& anna = meadow.anna;
  const auto eat = [&](const ItemStack& food) {
    anna.slot(1).holds(food).aim_at_nothing().keys({Key::place}).place();
    meadow.wait(3, 0.1);
    anna.keys({});
  };
  kyr_hunger::set_hunger(anna.player(), 10);
  eat("kyr_mobitems:spider_eye 2");
  CHECK(kyr_potions::has_effect(anna.player(), "poison"));
  eat("kyr_mobitems:milk_bucket");
  CHECK(!kyr_potions::has_effect(anna.player(), "poison"));
  SAME(anna.player().wielded().to_text(), "kyr_buckets:bucket_empty");

  Inventory& inventory = anna.player().inventory();
  inventory.set_size("craft", 9);
  int slot = 0;
  for (const char* item : {"kyr_mushrooms:mushroom_red", "kyr_mushrooms:mushroom_brown", "kyr_core:bowl", "kyr_flowers:cornflower"}) inventory.set("craft", ++slot, item);
  anna.move("craftpreview", 1, "main", 7);
  eat(inventory.at("main", 7));
  CHECK(kyr_potions::has_effect(anna.player(), "leaping"));
  SAME(anna.player().wielded().to_text(), "kyr_core:bowl");
}};

}  // namespace
}  // namespace tarnwick::kyr_mobspawners
