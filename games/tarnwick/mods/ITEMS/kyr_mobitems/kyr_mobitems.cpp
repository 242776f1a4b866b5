// kyr_mobitems.cpp: what mobs leave, and what is made of it.
#include "doc/doc.h"
#include "kyr_buckets/kyr_buckets.h"
#include "kyr_colors/kyr_colors.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_mobitems/kyr_mobitems.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_weather/kyr_weather.h"

namespace tarnwick::kyr_mobitems {
namespace {

// Builds the registered name from a table's short one: "beef" becomes "kyr_mobitems:beef".
Name item(const char* name) { return cat("kyr_mobitems:", name); }
// Builds the matching picture name: "beef" becomes "kyr_mobitems_beef.png". The milk bucket's
// picture doesn't follow this pattern, so register_milk() spells it out.
Text image(const char* name) { return cat("kyr_mobitems_", name, ".png"); }

// One row per food, turned into an item by register_food(). An absent text must be "" and not
// null, because register_food() looks at the first character of cooked, warning and leaves without
// checking the pointer.
struct Food {
  const char *name, *description;
  int points;
  double saturation;
  const char* cooked;  // what the fire makes of it
  // The warning is only tooltip text and causes nothing by itself; the spider eye's poison comes
  // from the on_eat handler in load(). A food with something in leaves, which is a full item name,
  // also stops stacking.
  const char *warning, *leaves;
  bool brews;
};
// A raw food names its cooked form by the short name of another row, so renaming "cooked_beef"
// means changing the "beef" row too.
constexpr Food foods[] = {
    {"rotten_flesh", "Rotten Flesh", 4, 0.8, "", "80% chance of food poisoning", "", false},
    {"mutton", "Raw Mutton", 2, 1.2, "cooked_mutton", "", "", false},
    {"cooked_mutton", "Cooked Mutton", 6, 9.6, "", "", "", false},
    {"beef", "Raw Beef", 3, 1.8, "cooked_beef", "", "", false},
    {"cooked_beef", "Steak", 8, 12.8, "", "", "", false},
    {"chicken", "Raw Chicken", 2, 1.2, "cooked_chicken", "30% chance of food poisoning", "", false},
    {"cooked_chicken", "Cooked Chicken", 6, 7.2, "", "", "", false},
    {"porkchop", "Raw Porkchop", 3, 1.8, "cooked_porkchop", "", "", false},
    {"cooked_porkchop", "Cooked Porkchop", 8, 12.8, "", "", "", false},
    {"rabbit", "Raw Rabbit", 3, 1.8, "cooked_rabbit", "", "", false},
    {"cooked_rabbit", "Cooked Rabbit", 5, 6, "", "", "", false},
    {"rabbit_stew", "Rabbit Stew", 10, 12, "", "", "kyr_core:bowl", false},
    {"spider_eye", "Spider Eye", 2, 3.2, "", "Poisonous", "", true},
};

// Builds the definition from what all foods share, then adds groups and fields for the columns
// that are filled in, and registers it last, when it is complete. The points go both into the
// "eatable" group and into the eating handler, so the two agree.
void register_food(const Food& food) {
  const auto eat =
      [points = food.points, leaves = ItemStack(food.leaves)](ItemStack& stack, Object user, const Pointed& pointed) {
        return kyr_hunger::delayed_item_eat(stack, user, pointed, points, leaves);
      };
  // A food that leaves something has a stack size of 1, so the leftover can take the place of what
  // was eaten: rabbit stew leaves a bowl and doesn't stack, while beef leaves nothing and stacks
  // to 64. Both place handlers are the same, so eating works whether or not the player points at
  // something.
  ItemDef def{
      .description = S(food.description),
      .groups = {{"food", 2}, {"eatable", food.points}},
      .inventory_image = image(food.name),
      .wield_image = image(food.name),
      .stack_max = *food.leaves ? 1 : 64,
      .on_place = eat,
      .on_secondary_use = eat,
      .fields = {_kyr_saturation(food.saturation)},
  };
  if (food.brews) def.groups.add({"brewitem", 1});
  if (*food.warning) def.fields.add(_tt_help(colored(kyr_colors::YELLOW, S(food.warning))));
  // Only raw foods get here. "beef", for example, joins both cookable groups and gets a cooking
  // recipe, while "cooked_beef" has an empty column and gets neither.
  if (*food.cooked) {
    for (const Group& group : {Group{"smoker_cookable", 1}, Group{"campfire_cookable", 1}}) def.groups.add(group);
    // The result comes first and the ingredient second.
    register_cooking(item(food.cooked), item(food.name), 10);
  }
  register_craftitem(item(food.name), def);
}

// Milk isn't in the foods table because it acts through an effect instead of points. The drink
// handler hands eat_with_effect() zero points, the function that clears the effects, and the
// bucket to give back.
void register_milk() {
  const auto drink = [](ItemStack& stack, Object user, const Pointed& pointed) {
    return kyr_hunger::eat_with_effect(
        stack, user, pointed, 0,
        [](Player player) {
          // Hunger's poison has its own call, made only while hunger is active, and the potion
          // effects are reset in either case. The sky colour is updated last, so that it is worked
          // out with the effects already gone.
          if (kyr_hunger::active()) kyr_hunger::stop_poison(player);
          kyr_potions::_reset_effects(player);
          kyr_weather::skycolor::update_sky_color({player});
        },
        kyr_buckets::refilled(stack, kyr_buckets::bucket_empty));
  };
  register_craftitem("kyr_mobitems:milk_bucket",
      ItemDef{
          .description = S("Milk"),
          .groups = {{"food", 3}, {"can_eat_when_full", 1}},
          .inventory_image = "kyr_mobitems_bucket_milk.png",
          .wield_image = "kyr_mobitems_bucket_milk.png",
          .stack_max = 1,
          .on_place = drink,
          .on_secondary_use = drink,
          .fields = {_tt_help(colored(kyr_colors::GREEN, S("Removes all status effects"))),
              _doc_items_longdesc(S("Milk is very refreshing and can be obtained by using a bucket on a cow. Drinking "
                                    "it will remove all status effects, but restores no hunger points.")),
              _doc_items_usagehelp(S("Hold the right mouse button to drink the milk (“place 2”)."))},
      });
}

// Bits that can be joined: crafting | brewing is 3, and register_thing() tests each bit
// separately. A further use would need the value 4.
enum Use { crafting = 1, brewing = 2 };
// One row per plain item that is neither eaten nor ridden with, turned into an item by
// register_thing().
struct Thing {
  const char *name, *description;
  int uses;
  // The two texts mark absence differently: tip must be "" because its first character is read,
  // while help is a null pointer when left out.
  const char *tip, *help = nullptr;  // instead of that it is for crafting
};
constexpr const char *for_brewing = "This item is used for brewing potions.",
                     *to_keep = "A rare find from the sea. It currently has no use beyond showing it.";
// A row may brew and still leave out the help, as gunpowder does; it then gets the general
// crafting text together with both groups.
constexpr Thing things[] = {
    {"bone", "Bone", crafting, ""},
    {"ink_sac", "Squid Ink Sac", crafting, ""},
    {"string", "String", crafting, ""},
    {"spectre_membrane", "Spectre Membrane", crafting | brewing, "", for_brewing},
    {"shiny_ice_crystal", "Shiny Ice Crystal", crafting | brewing, "", for_brewing},
    {"aery_charge", "Aery Charge", crafting | brewing, "", for_brewing},
    {"crystalline_drop", "Crystalline Drop", crafting | brewing, "", for_brewing},
    {"earthen_ash", "Earthen Ash", crafting | brewing, "", for_brewing},
    {"blaze_rod", "Blaze Rod", crafting, ""},
    {"blaze_powder", "Blaze Powder", crafting | brewing, ""},
    {"magma_cream", "Magma Cream", crafting | brewing, ""},
    {"ghast_tear", "Ghast Tear", brewing, "", for_brewing},
    {"nether_star", "Nether Star", crafting, ""},
    {"leather", "Leather", crafting, ""},
    {"feather", "Feather", crafting, ""},
    {"rabbit_hide", "Rabbit Hide", crafting, ""},
    {"rabbit_foot", "Rabbit's Foot", brewing, "", for_brewing},
    {"shulker_shell", "Shulker Shell", crafting, ""},
    {"slimeball", "Slimeball", crafting, ""},
    {"gunpowder", "Gunpowder", crafting | brewing, ""},
    {"nautilus_shell", "Nautilus Shell", crafting, "", to_keep},
    {"heart_of_the_sea", "Heart of the Sea", crafting, "", to_keep},
    {"glow_ink_sac", "Glow Ink Sac", crafting, ""},
};

// The long description is the row's help if there is one, otherwise the doc module's standard text
// for craft items. Groups and tooltip are added before the definition is registered.
void register_thing(const Thing& thing) {
  ItemDef def{
      .description = S(thing.description),
      .inventory_image = image(thing.name),
      .wield_image = image(thing.name),
      .stack_max = 64,
      .fields = {_doc_items_longdesc(thing.help ? S(thing.help) : doc::sub::items::temp::craftitem())},
  };
  // The ghast tear has uses 2, so 2 & 1 is 0 and it gets only "brewitem"; magma cream has 3 and
  // gets both groups.
  if (thing.uses & crafting) def.groups.add({"craftitem", 1});
  if (thing.uses & brewing) def.groups.add({"brewitem", 1});
  if (*thing.tip) def.fields.add(_tt_help(S(thing.tip)));
  register_craftitem(item(thing.name), def);
}

// A stick for riding. Its bait is a full item name, since it comes from another module, whereas
// name is short and goes through item() and image().
struct Riding {
  const char *name, *description, *tip, *help, *usage;
  Name bait;
};
// A new row is enough for another stick: register_riding() gives each one its tool and both its
// recipes.
constexpr Riding sticks[] = {
    {"carrot_on_a_stick", "Carrot on a Stick", "Lets you ride a saddled pig",
        "A carrot on a stick can be used on saddled pigs to ride them.",
        "Place it on a saddled pig to mount it. You can now ride the pig like a horse. Pigs will also walk towards you "
        "when you just wield the carrot on a stick.",
        "kyr_farming:carrot_item"},
    {"warped_fungus_on_a_stick", "Warped fungus on a Stick", "Lets you ride a strider",
        "A warped fungus on a stick can be used on saddled strider to ride them.",
        "Place it on a saddled strider to mount it. You can now ride the strider like a horse. Striders will also walk "
        "towards you when you just wield the fungus on a stick.",
        "kyr_crimson:warped_fungus"},
};

// Registers the saddle, the sticks and the horse armour. What they do to an animal isn't decided
// here: these definitions carry only groups and fields.
void register_riding() {
  register_craftitem("kyr_mobitems:saddle",
      ItemDef{
          .description = S("Saddle"),
          .groups = {{"transport", 1}},
          .inventory_image = image("saddle"),
          .wield_image = image("saddle"),
          .stack_max = 1,
          .fields = {_tt_help(S("Can be placed on animals to ride them")),
              _doc_items_longdesc(S("Saddles can be put on some animals in order to mount them.")),
              _doc_items_usagehelp(S(
                  "Use the placement key with the saddle in your hand to try to put on the saddle. "
                  "Saddles fit on horses, mules, donkeys and pigs. Horses, mules and donkeys need "
                  "to be tamed first, otherwise they'll reject the saddle. Saddled animals can be "
                  "mounted by using the placement key on them again."))},
      });
  constexpr Name rod = "kyr_fishing:fishing_rod";
  for (const Riding& stick : sticks) {
    // Sticks are registered as tools, not craft items. The wield picture is flipped upside down
    // and then turned by 90 degrees, so that the stick points the right way in the hand; the
    // inventory picture stays as drawn.
    register_tool(item(stick.name),
        ItemDef{
            .description = S(stick.description),
            .groups = {{"transport", 1}},
            .inventory_image = image(stick.name),
            .wield_image = cat(image(stick.name), "^[transformFY^[transformR90"),
            .stack_max = 1,
            .fields = {_tt_help(S(stick.tip)), _doc_items_longdesc(S(stick.help)), _doc_items_usagehelp(S(stick.usage)),
                _kyr_toollike_wield(true), kyr_mobs::_kyr_not_consumable(true)},
        });
    // A shaped recipe keeps left and right apart, so the slanting pattern is registered together
    // with its mirror image: the rod is always above, with the bait below it to the right or to
    // the left.
    register_shaped(item(stick.name), {{rod, ""}, {"", stick.bait}});
    register_shaped(item(stick.name), {{"", rod}, {stick.bait, ""}});
  }
  // The rating becomes the "horse_armor" group, the percentage of harm let through, so a lower
  // number protects better: of 20 points of harm, iron at 85 lets 17 through and diamond at 45
  // lets 9 through.
  struct Armor {
    const char *name, *description;
    int rating;
    Name sound;
  };
  for (const Armor& armor : {Armor{"iron", "Iron Horse Armor", 85, "kyr_armor_equip_iron"},
           Armor{"gold", "Golden Horse Armor", 60, "kyr_armor_equip_iron"},
           Armor{"diamond", "Diamond Horse Armor", 45, "kyr_armor_equip_diamond"}}) {
    // Kept in a variable because item() wants a C string. For iron it is "iron_horse_armor", which
    // also gives the inventory picture, whereas the overlay picture has the words the other way
    // round: "mobs_yrm_horse_armor_iron.png".
    const std::string name = cat(armor.name, "_horse_armor");
    register_craftitem(item(name.c_str()),
        ItemDef{
            .description = S(armor.description),
            .groups = {{"horse_armor", armor.rating}},
            .inventory_image = cat("mobs_yrm_", name, ".png"),
            .stack_max = 1,
            .fields = {_horse_overlay_image(cat("mobs_yrm_horse_armor_", armor.name, ".png")),
                _kyr_armor_equip(armor.sound),
                _doc_items_longdesc(
                    S("Horse armor can be worn by horses to increase their protection from harm a bit.")),
                _doc_items_usagehelp(
                    S("Place it on a horse to put on the horse armor. Donkeys and mules can't wear horse armor."))},
        });
    // Lets the name "mobs_yrm:iron_horse_armor" stand for the item registered here, and likewise
    // for gold and diamond.
    register_alias(cat("mobs_yrm:", name), item(name.c_str()));
  }
}

// Items are registered first, since the bone can be edited only once it exists. The recipes
// between these items and the poison handler follow.
void load() {
  for (const Food& food : foods) register_food(food);
  register_milk();
  for (const Thing& thing : things) register_thing(thing);
  // The bone comes from the things table, which has no column for usage help or the tool-like
  // grip, so both are put into the registered definition afterwards.
  ItemDef& bone = edit_item("kyr_mobitems:bone");
  bone.fields.add(_kyr_toollike_wield(true));
  bone.fields.set(_doc_items_usagehelp(S(
      "Wield the bone near wolves to attract them. Place the bone on a wolf to tame it. You can "
      "then give commands to the tamed wolf by using the placement key on it.")));
  register_riding();

  // Short names that keep the recipe grids below readable. The mushroom is a group, so any member
  // of it will do in a stew.
  constexpr Name hide = "kyr_mobitems:rabbit_hide", slime = "kyr_mobitems:slimeball", m = "group:mushroom",
                 c = "kyr_farming:carrot_item", p = "kyr_farming:potato_item_baked",
                 rabbit = "kyr_mobitems:cooked_rabbit", bowl = "kyr_core:bowl", stew = "kyr_mobitems:rabbit_stew";
  register_shaped("kyr_mobitems:leather", {{hide, hide}, {hide, hide}});
  register_shaped("kyr_mobitems:blaze_powder 2", {{"kyr_mobitems:blaze_rod"}});
  // Mushroom and carrot may swap sides, which takes a second grid; the baked potato stays in the
  // middle in both.
  register_shaped(stew, {{"", rabbit, ""}, {m, p, c}, {"", bowl, ""}});
  register_shaped(stew, {{"", rabbit, ""}, {c, p, m}, {"", bowl, ""}});
  register_shapeless("kyr_mobitems:magma_cream", {"kyr_mobitems:blaze_powder", slime});
  register_fuel("kyr_mobitems:blaze_rod", 120);
  // One block gives nine slimeballs and nine make a block, so going back and forth neither gains
  // nor loses any.
  register_shaped("kyr_mobitems:slimeball 9", {{"kyr_core:slimeblock"}});
  register_shaped("kyr_core:slimeblock", {{slime, slime, slime}, {slime, slime, slime}, {slime, slime, slime}});
  // This handler is called for whatever is eaten, hence the check of the name. It looks at the
  // separate eaten stack, not at the changeable one, which may already hold something else. The
  // empty Answer is returned for every food, so the handler adds the poison without giving a
  // result of its own.
  on_eat.add([](double, const ItemStack&, ItemStack&, Object user, const Pointed&, const ItemStack& eaten) {
    if (eaten.name == "kyr_mobitems:spider_eye") kyr_potions::give_effect_by_level("poison", user, 1, 4);
    return Answer();
  });
}

const Module module{"kyr_mobitems", {.needs = {"kyr_hunger", "kyr_potions", "kyr_weather", "doc"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_mobitems
