// sets.cpp: the sets of armour by material, the elytra, and the names that all of them had once.
#include "kyr_armor/parts.h"
#include "kyr_player/kyr_player.h"
#include "kyr_skins/kyr_skins.h"
#include "kyr_tools/kyr_tools.h"

namespace tarnwick::kyr_armor {
namespace {

// Cells of the grid that take the material, by element.
constexpr const char* shapes[element_count][3] = {
    {"###", "# #"}, {"# #", "###", "###"}, {"###", "# #", "# #"}, {"# #", "# #"}};

// Turns a drawing into a shaped recipe: a # becomes the material and any other character an empty
// cell. Each row must have three characters, because the loop reads exactly three.
void register_recipe(Name piece, const char* const (&shape)[3], Name material) {
  List<List<Name>> rows{};
  for (const char* row : shape) {
    // Shapes of two rows, the first and the last, leave their third pointer null; skipping it
    // gives a recipe two rows high.
    if (!row) continue;
    List<Name> cells{};
    for (int i = 0; i < 3; ++i) cells.add(row[i] == '#' ? material : Name());
    rows.add(cells);
  }
  register_shaped(piece, rows);
}

// The piece, its enchantment and its trim, one over the other. The enchanted twin shares this.
WornTexture worn_texture(const std::string& piece) {
  return WornLook([image = Text(piece)](Object, const ItemStack& stack) {
    // Enchantment is told from the item's name and trim from the stack's metadata, so one look
    // serves plain, enchanted and trimmed pieces alike.
    const char* glow = kyr_enchanting::is_enchanted(stack.name) ? kyr_enchanting::overlay : "";
    return cat(image, glow, stack.meta().text(trim_overlay_key));
  });
}

// Throws when a set can't be registered sensibly. Durability may come from one number for the set
// or from a value for every piece; some pieces alone are not enough without the common number. For
// points a single piece is enough, and the others then count as 0.
void check(const ArmorSet& set) {
  const auto given = [](const auto& of) { return static_cast<bool>(of); };
  const bool lasts = set.durability > 0 || std::ranges::all_of(set.durabilities, given);
  if (!set.name || !set.description || !lasts || std::ranges::none_of(set.points, given))
    throw std::invalid_argument(
        cat("the armour set \"", set.name ? set.name : "", "\" lacks a name, points or durability"));
}

// What a set leaves out is filled in by register_set. Chain has no craft material, so it gets no
// crafting recipe and has to name its repair material; leather names three pieces and takes the
// usual word for the fourth.
constexpr ArmorSet sets[] = {
    {
        .name = "leather",
        .description = "Leather",
        .descriptions = {"Cap", "Tunic", "Pants"},
        .durability = 80,
        .enchantability = 15,
        .points = {1, 3, 2, 1},
        .craft_material = "kyr_mobitems:leather",
    },
    {
        .name = "gold",
        .description = "Golden",
        .durability = 112,
        .enchantability = 25,
        .points = {2, 5, 3, 1},
        .craft_material = "kyr_core:gold_ingot",
        .cook_material = "kyr_core:gold_nugget",
        .sound_equip = "kyr_armor_equip_iron",
        .sound_unequip = "kyr_armor_unequip_iron",
    },
    {
        .name = "chain",
        .description = "Chain",
        .durability = 240,
        .enchantability = 12,
        .points = {2, 5, 4, 1},
        .repair_material = "kyr_core:iron_ingot",
        .cook_material = "kyr_core:iron_nugget",
        .sound_equip = "kyr_armor_equip_iron",
        .sound_unequip = "kyr_armor_unequip_iron",
    },
    {
        .name = "iron",
        .description = "Iron",
        .durability = 240,
        .enchantability = 9,
        .points = {2, 6, 5, 2},
        .craft_material = "kyr_core:iron_ingot",
        .cook_material = "kyr_core:iron_nugget",
        .sound_equip = "kyr_armor_equip_iron",
        .sound_unequip = "kyr_armor_unequip_iron",
    },
    {
        .name = "diamond",
        .description = "Diamond",
        .durability = 528,
        .enchantability = 10,
        .points = {3, 8, 6, 3},
        .toughness = 2,
        .craft_material = "kyr_core:diamond",
        .sound_equip = "kyr_armor_equip_diamond",
        .sound_unequip = "kyr_armor_unequip_diamond",
        ._kyr_upgradable = true,
        ._kyr_upgrade_item_material = "_netherite",
    },
    {
        .name = "netherite",
        .description = "Netherite",
        .durability = 555,
        .enchantability = 10,
        .points = {3, 8, 6, 3},
        .toughness = 2,
        .craft_material = "kyr_nether:netherite_ingot",
        .sound_equip = "kyr_armor_equip_diamond",
        .sound_unequip = "kyr_armor_unequip_diamond",
    },
};

// Empty for a wearer who isn't a player, for one without a cape and for the blank picture, so
// callers need only one test.
std::string cape_of(Object wearer) {
  const std::string cape = wearer.is_player() ? kyr_skins::player_skins(wearer).textures[kyr_skins::cape] : "";
  return cape == "blank.png" ? "" : cape;
}

// Registered by hand and not as a set, since it has neither armour points nor toughness. The group
// non_combat_armor makes the damage code pass over it when it counts points and wear.
void register_elytra() {
  register_tool("kyr_armor:elytra",
      ItemDef{
          .description = S("Elytra"),
          .groups = {{"armor", 1}, {"non_combat_armor", 1}, {"armor_torso", 1}, {"non_combat_torso", 1},
              {"kyr_armor_uses", 10}, {"enchantability", -1}, {"elytra", 1}},
          .inventory_image = "kyr_armor_inv_elytra.png",
          .on_place = equip_on_use,
          .on_secondary_use = equip_on_use,
          .fields =
              {
                  _tt_help(cat(S("Press jump while you fall"), "\n", S("Look level to land unhurt"))),
                  _doc_items_longdesc(S("Wings. Wear them, press jump while you fall, and steer by looking. A firework "
                                        "rocket drives you on. Look level before you land.")),
                  _doc_items_usagehelp(usage()),
                  _kyr_armor_element("torso"),
                  _kyr_armor_equip("kyr_armor_equip_leather"),
                  _kyr_armor_unequip("kyr_armor_unequip_leather"),
                  _kyr_armor_texture(WornLook([](Object wearer) {
                    // The wings take the pattern of the player's cape, whose file name differs
                    // only in this part.
                    const std::string cape = cape_of(wearer);
                    return cape.empty() ? "kyr_armor_elytra.png" : replace_all(cape, "_body", "_elytra");
                  })),
                  // A cape would hang through the wings.
                  _on_equip([](Object wearer) {
                    // Cuts the cape's layer, with the ^ that joins it, out of the skin text and
                    // leaves the other layers alone. Without a cape there is nothing to cut and
                    // the skin is not set again.
                    if (const std::string cape = cape_of(wearer); !cape.empty())
                      kyr_player::player_set_skin(
                          wearer, replace_all(kyr_player::player_get_skin(wearer), cat("^", cape), ""));
                  }),
                  _on_unequip([](Object wearer) {
                    // Has the skin module set the skin anew, in place of putting the cut layer
                    // back by hand. The test for a player is needed here because cape_of, which
                    // makes it on equipping, isn't called.
                    if (wearer.is_player()) kyr_skins::update_player_skin(wearer);
                  }),
              },
      });
}

}  // namespace

void load_sets() {
  // Each set is copied, because the table is constant and the two lines below add what is only
  // made at load.
  for (ArmorSet set : sets) {
    const std::string_view name = set.name;
    // These looks read the dye from the stack; with a look given, register_set doesn't use
    // worn_texture.
    if (name == "leather") std::ranges::copy(leather_textures(), set.textures);
    if (name == "netherite") set.groups = {{"fire_immune", 1}};
    register_set(set);
    // Netherite gets no alias under the old prefix; the other sets get one for each piece.
    if (name != "netherite")
      for (const Element& element : elements)
        register_alias(cat("old_armor:", element.name, "_", name), cat("kyr_armor:", element.name, "_", name));
  }
  register_elytra();
}

Text longdesc() { return S("This is a piece of equippable armor which reduces the amount of damage you receive."); }
Text usage() { return S("To equip it, put it on the corresponding armor slot in your inventory menu."); }

// Registers one tool for each element, with its recipes. Names, pictures and default sounds begin
// with the module that is loading, so this must be called while that module loads and its files
// must follow the pattern. A set that fails the check throws before any piece is registered.
void register_set(const ArmorSet& set, std::source_location where) {
  check(set);
  const Name owner = loading_module();
  for (std::size_t i = 0; i < element_count; ++i) {
    const Element& element = elements[i];
    const std::string kind = cat(element.name, "_", set.name), name = cat(owner, ":", kind);
    // A value for the piece itself wins. Otherwise the set's number is scaled by the element and
    // rounded down: 555 with a factor of, say, 0.5 gives 277.
    const double uses = set.durabilities[i] ? *set.durabilities[i] : std::floor(set.durability * element.durability);

    // Order decides who wins: the set's own groups come first and can be overwritten by the
    // computed ones, while element_groups come last and overwrite both.
    Groups groups = set.groups;
    for (const char* group : {"armor", "combat_armor"}) {
      groups.set(group, 1);
      // For the torso this gives armor_torso and combat_armor_torso, the groups that enchantments
      // name as the pieces they fit.
      groups.set(cat(group, "_", element.key), 1);
    }
    // Dyeing knows its pieces by this group: armor_leather comes from here.
    groups.set(cat("armor_", set.name), 1);
    // The damage code reads points and toughness back from these groups, so their names must agree
    // with it.
    groups.set("kyr_armor_points", set.points[i].value_or(0));
    groups.set("kyr_armor_toughness", set.toughness);
    groups.set("kyr_armor_uses", static_cast<int>(uses) + 1);
    groups.set("enchantability", set.enchantability.value_or(0));
    for (const Group& group : set.element_groups) groups.set(group.name, group.rating);

    const WornTexture& texture = set.textures[i];
    const std::string image = texture.image.empty() ? cat(owner, "_", kind, ".png") : texture.image.str();
    // Without a sound of its own, the leather set in kyr_armor gets kyr_armor_equip_leather, the
    // one that the elytra names outright.
    const auto or_sound = [&](Name own, const char* usual) {
      return own.empty() ? Name(cat(owner, usual, set.name)) : own;
    };
    // A handler for the single piece replaces the one for the whole set; they are not both called.
    const auto or_all = [](const auto& own, const auto& of_all) { return own ? own : of_all; };
    // The craft material also repairs, unless the set names another; with neither, the field is
    // left out below.
    const Name repaired_with = set.repair_material.empty() ? set.craft_material : set.repair_material;
    Fields fields{
        _doc_items_longdesc(longdesc()),
        _doc_items_usagehelp(usage()),
        _kyr_armor_element(element.key),
        _kyr_armor_texture(texture.of ? texture : worn_texture(image)),
        _kyr_armor_equip(or_sound(set.sound_equip, "_equip_")),
        _kyr_armor_unequip(or_sound(set.sound_unequip, "_unequip_")),
        _on_equip(or_all(set.on_equip_callbacks[i], set.on_equip)),
        _on_unequip(or_all(set.on_unequip_callbacks[i], set.on_unequip)),
        _on_break(or_all(set.on_break_callbacks[i], set.on_break)),
    };
    if (!repaired_with.empty()) fields.add(_repair_material({repaired_with}));
    if (set._kyr_upgradable) fields.add(_kyr_upgradable(true));
    // Swaps all from the last underscore on, so a name ending in _diamond then ends in _netherite.
    // A set name with an underscore of its own would lose only its last part.
    if (set._kyr_upgradable && set._kyr_upgrade_item_material)
      fields.add(_kyr_upgrade_item(cat(name.substr(0, name.rfind('_')), set._kyr_upgrade_item_material)));

    const char* word = set.descriptions[i] ? set.descriptions[i] : element.description;
    register_tool(name,
        ItemDef{
            .description = S({cat(set.description, " ", word).c_str(), where}),
            .groups = groups,
            .inventory_image = cat(owner, "_inv_", kind, ".png"),
            .on_place = equip_on_use,
            .on_secondary_use = equip_on_use,
            .fields = fields,
        });
    if (!set.craft_material.empty()) register_recipe(name, shapes[i], set.craft_material);
    if (!set.cook_material.empty()) register_cooking(set.cook_material, name, 10);
  }
}

}  // namespace tarnwick::kyr_armor
