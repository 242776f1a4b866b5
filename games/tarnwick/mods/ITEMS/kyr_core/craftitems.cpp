// craftitems.cpp: the plain materials of the game, and apples.
#include "engine/defs/losses.h"
#include "kyr_core/parts.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_core {
namespace {

// One row becomes one craftitem in register_materials. The texts are plain literals so that the
// table can be constexpr; they pass through S() only when the row is registered.
struct Material {
  Name name;
  const char *description, *image;
  Name group;  // besides craftitem
  bool known;  // its help is open from the start
  const char* longdesc;
};
// A new plain material needs just a row here. Special fields that have no column, such as the
// toollike wield of the stick, are matched by name in register_materials, so renaming a row means
// changing the comparison there as well.
constexpr Material materials[] = {
    {"kyr_core:stick", "Stick", "default_stick.png", "stick", true,
        "Sticks are a very versatile material, used in countless recipes."},
    {"kyr_core:paper", "Paper", "default_paper.png", {}, false, "Paper is used to make books and maps."},
    {"kyr_core:coal_lump", "Coal", "default_coal_lump.png", "coal", true,
        "Coal is dug from coal ore. It is the usual fuel of furnaces, and also makes torches, blocks of coal and a few "
        "other things."},
    {"kyr_core:charcoal_lump", "Charcoal", "kyr_core_charcoal.png", "coal", true,
        "Charcoal is made by cooking wood. It burns as long as coal and shares most of its recipes, but makes no "
        "blocks of coal."},
    {"kyr_core:iron_nugget", "Iron Nugget", "kyr_core_iron_nugget.png", {}, false,
        "Iron nuggets are very small pieces of iron. They mainly make iron ingots."},
    {"kyr_core:gold_nugget", "Gold Nugget", "kyr_core_gold_nugget.png", {}, false,
        "Gold nuggets are very small pieces of gold. They mainly make gold ingots."},
    {"kyr_core:diamond", "Diamond", "default_diamond.png", {}, false,
        "Diamonds are precious minerals, used for the best tools and armor."},
    {"kyr_core:clay_lump", "Clay Ball", "default_clay_lump.png", {}, true,
        "Clay balls are a raw material, mainly fired into bricks."},
    {"kyr_core:iron_ingot", "Iron Ingot", "default_steel_ingot.png", {}, false,
        "Molten iron. It makes armor, tools and a lot more."},
    {"kyr_core:gold_ingot", "Gold Ingot", "default_gold_ingot.png", {}, false,
        "Molten gold. It makes armor, tools and a lot more."},
    {"kyr_core:emerald", "Emerald", "kyr_core_emerald.png", {}, false,
        "Emeralds make precious blocks, power beacons and trim armor."},
    {"kyr_core:lapis", "Lapis Lazuli", "kyr_core_lapis.png", {}, false,
        "Lapis lazuli is needed to enchant items at an enchanting table."},
    {"kyr_core:brick", "Brick", "default_clay_brick.png", {}, false, "Bricks are used to make brick blocks."},
    {"kyr_core:flint", "Flint", "default_flint.png", {}, false, "Flint is a raw material."},
    {"kyr_core:sugar", "Sugar", "kyr_core_sugar.png", "brewitem", false,
        "Sugar comes from sugar canes and makes sweet foods."},
    {"kyr_core:bowl", "Bowl", "kyr_core_bowl.png", {}, false, "Bowls hold soups."},
};

// Builds a fresh definition for each row, with the parts that the rows share, then adds what
// depends on the row. Registration comes last because the definition must be complete by then.
void register_materials() {
  for (const Material& m : materials) {
    ItemDef def{
        .description = S(m.description),
        .groups = {{"craftitem", 1}},
        .inventory_image = m.image,
        .fields = {_doc_items_longdesc(S(m.longdesc))},
    };
    // Paper and others leave the group as {}, and without this test they would be given a group
    // with an empty name. Sugar ends up with craftitem 1 and brewitem 1.
    if (!m.group.empty()) def.groups.add({m.group, 1});
    // Rows that are not known leave the field unset instead of setting it to true, so the default
    // of the help system applies to them.
    if (m.known) def.fields.add(_doc_items_hidden(false));
    if (m.name == "kyr_core:stick") def.fields.add(_kyr_toollike_wield(true));
    // Stick and clay ball are the two materials marked as common. The stick matches this line and
    // the one before, so it carries both extra fields.
    if (m.name == "kyr_core:stick" || m.name == "kyr_core:clay_lump") def.fields.add(engine::is_common(true));
    register_craftitem(m.name, def);
  }
}

// Passed to the eating functions by plain and golden apples alike. The eatable groups below spell
// out their own 4, so changing this constant does not change them.
constexpr double food = 4;

// The last two numbers are level and duration: absorption at level 1 for 120, regeneration at
// level 2 for 5. The enchanted apple does not build on this function but has a full list of its
// own.
void give_golden_effects(Player player) {
  kyr_potions::give_effect_by_level("absorption", player, 1, 120);
  kyr_potions::give_effect_by_level("regeneration", player, 2, 5);
}

// `swift` governs swiftness alone; the other four effects are given either way. Compared with the
// plain golden apple, absorption rises from level 1 to 4 for the same 120, and regeneration stays
// at level 2 but lasts 20 instead of 5.
void give_enchanted_effects(Player player, bool swift) {
  // This one goes through give_effect and not give_effect_by_level, so its 1 is not handed over as
  // a level.
  kyr_potions::give_effect("fire_resistance", player, 1, 300);
  kyr_potions::give_effect_by_level("leaping", player, 1, 300);
  if (swift) kyr_potions::give_effect_by_level("swiftness", player, 4, 120);
  kyr_potions::give_effect_by_level("absorption", player, 4, 120);
  kyr_potions::give_effect_by_level("regeneration", player, 2, 20);
}

// Shared by both golden apples, which differ in name, description, image and effects. Food value,
// saturation of 9.6 and help text are the same for the two.
void register_golden_apple(Name name, Text description, Text image, kyr_hunger::Effect effects) {
  // `effects` is captured by copy, since the handler is stored in the definition and runs long
  // after this function has returned.
  const kyr_util::PlaceHandler eat = [effects](ItemStack& stack, Object user, const Pointed& pointed) {
    return kyr_hunger::eat_with_effect(stack, user, pointed, food, effects);
  };
  // The one handler serves on_place and on_secondary_use, so either kind of use eats the apple.
  // The group can_eat_when_full sets golden apples apart from the plain one, which lacks it.
  register_craftitem(name,
      ItemDef{
          .description = description,
          .groups = {{"food", 2}, {"eatable", 4}, {"can_eat_when_full", 1}},
          .inventory_image = image,
          .wield_image = image,
          .on_place = eat,
          .on_secondary_use = eat,
          .fields = {_kyr_saturation(9.6),
              _doc_items_longdesc(
                  S("Golden apples are a precious food with beneficial effects on whoever eats them."))},
      });
}

// The plain apple uses eat_item, without effects, and has a saturation of 2.4 against the 9.6 of
// the golden ones. It is also the one apple here that can be composted.
void register_apples() {
  const kyr_util::PlaceHandler eat = [](ItemStack& stack, Object user, const Pointed& pointed) {
    return eat_item(stack, user, pointed, food, {});
  };
  register_craftitem("kyr_core:apple",
      ItemDef{
          .description = S("Apple"),
          .groups = {{"food", 2}, {"eatable", 4}, {"compostability", 65}},
          .inventory_image = "default_apple.png",
          .wield_image = "default_apple.png",
          .on_place = eat,
          .on_secondary_use = eat,
          .fields = {_kyr_saturation(2.4), _doc_items_longdesc(S("Apples are food: eat them when you are hungry."))},
      });
  register_golden_apple("kyr_core:apple_gold", S("Golden Apple"), "kyr_core_apple_golden.png", give_golden_effects);
  // Read once while loading and then captured by value, so a later change of the setting does not
  // reach apples that are already registered.
  const bool swift = settings().flag("kyr_enable_fapples", true);
  // The image is the golden apple's texture with the enchanting overlay appended as text. The
  // lambda binds `swift`, because an effect function receives nothing but the player.
  register_golden_apple("kyr_core:apple_gold_enchanted", S("Enchanted Golden Apple"),
      cat("kyr_core_apple_golden.png", kyr_enchanting::overlay),
      [swift](Player player) { give_enchanted_effects(player, swift); });
}

}  // namespace

// Called from the load list of the module, ahead of load_crafting.
void load_craftitems() {
  register_materials();
  register_apples();
}

}  // namespace tarnwick::kyr_core
