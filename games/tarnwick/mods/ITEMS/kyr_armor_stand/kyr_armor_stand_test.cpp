#include "kyr_core/meadow.h"

namespace tarnwick::kyr_armor_stand {
namespace {

const Test pieces{"a stand swaps pieces with the hand, shows them, and drops them when it is dug", [] {
  kyr_core::Meadow meadow;
  Hand& anna = meadow.anna;
  const Pos at = meadow.at;
  const auto display = [&] {
    std::string textures;
    for (const Object object : objects_near(at, 0))
      if (object.is("kyr_armor_stand:armor_entity")) textures += object.properties().textures[0].str();
    return textures;
  };
  set_node(at, {"kyr_armor_stand:armor_stand"});
  SAME(display(), "blank.png");
  anna.holds("kyr_armor:helmet_iron").aim(at).place();
  CHECK(anna.player().wielded().empty());
  SAME(display(), "(kyr_armor_helmet_iron.png)");
  anna.holds("kyr_armor:helmet_gold").aim(at).place();
  SAME(anna.player().wielded().name, "kyr_armor:helmet_iron");
  anna.holds("kyr_core:stick").aim(at).place();
  SAME(cat(anna.player().wielded().name, " ", display()), "kyr_core:stick (kyr_armor_helmet_gold.png)");
  remove_node(at);
  meadow.wait(1);
  SAME(cat(meadow.lying("kyr_armor:helmet_gold"), display()), "1");
}};

const Test old_layout{"stands of old worlds keep their pieces", [] {
  kyr_core::Meadow meadow;
  const Pos at = meadow.at;
  set_node(at, {"kyr_armor_stand:armor_stand"});
  for (Object object : objects_near(at, 0)) if (!object.is_player()) object.remove();
  inventory(at).set_size("armor", 0);
  inventory(at).set_size("armor_feet", 1), inventory(at).set("armor_feet", 1, "kyr_armor:boots_iron");
  add_entity(at, "kyr_armor_stand:armor_entity");
  SAME(cat(inventory(at).get("armor", 5).name, inventory(at).size("armor_feet")), "kyr_armor:boots_iron0");
}};

}  // namespace
}  // namespace tarnwick::kyr_armor_stand
