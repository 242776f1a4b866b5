// Beehives and bee nests fill with honey. Bees sting whoever disturbs them, unless a campfire calms them.
#include "engine/defs/stings.h"
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_beehives {
namespace {

// reach_of_smoke is counted in nodes straight down from the hive.
constexpr int full = 5, reach_of_smoke = 5;
constexpr double sting_damage = 10;
constexpr Name beehive = "kyr_beehives:beehive", bee_nest = "kyr_beehives:bee_nest";

// Level 0 has no suffix: a beehive at level 3 is "kyr_beehives:beehive_3", an empty one
// "kyr_beehives:beehive".
std::string at_level(Name home, int level) { return level ? cat(home, "_", level) : home.str(); }

constexpr Name buzz = "kyr_beehives_sting";
void sting(Object who) {
  if (who.is_player()) play_sound({buzz}, {.to = who.name()}, true);
  kyr_util::deal_damage(who, sting_damage, {.called = "bees"});
}

// Registered for full hives only, so it need not check the level. The refusals come before
// anything is changed; after them the hive is emptied, and the sting depends on the campfire.
Answer honey_harvest(Pos pos, const Node& node, Object player, ItemStack& stack) {
  if (kyr_util::check_position_protection(pos, player)) return stack;
  const Name emptied = group(node, "bee_nest") ? bee_nest : beehive;
  // Counts lit campfires in the single column from the hive to 5 nodes below it. One 6 below, or
  // one node aside, does not calm the bees.
  const bool calm = count_nodes(pos.below(reach_of_smoke), pos, {"group:lit_campfire"});
  const bool creative = is_creative(player.name()), bottled = stack.name == "kyr_potions:glass_bottle";
  if (bottled) {
    constexpr const char* honey = "kyr_honey:honey_bottle";
    // Checked before the bottle is taken and the hive emptied, so a full inventory costs no honey.
    if (!player.inventory().has_room("main", honey)) return {};
    player.inventory().add("main", honey);
    if (!creative) stack.take();
  } else if (group(stack.name, "shears")) {
    add_item(Vec(pos), "kyr_honey:honeycomb 3");
    if (!creative) kyr_util::use_item_durability(stack, 1);
  } else {
    return {};
  }
  // The byte is carried over so that the emptied hive keeps facing the same way.
  set_node(pos, {emptied, node.byte});
  if (calm) {
    if (bottled) kyr_achievements::unlock(player.name(), "kyr:bee_our_guest");
    return stack;
  }
  player.set_wielded(stack);  // whoever dies of the sting loses it as it is now
  sting(player);
  // Read back from the player rather than from stack, which is out of date if the sting killed
  // them and the tool was dropped.
  return player.wielded();
}

// Its honey is lost.
void dig_hive(Pos pos, const Node& old, const OldMeta&, Object digger) {
  // The node itself is registered with no drop, so what is left behind is decided here. A beehive
  // drops in any case, a nest only with Silk Touch, and without Silk Touch the bees sting.
  const Name home = group(old, "bee_nest") ? bee_nest : beehive;
  if (digger && is_creative(digger.name())) {
    Inventory& inventory = digger.inventory();
    // In creative mode the home is added only if the player has none yet, so repeated digging does
    // not pile them up.
    if (inventory.has_room("main", home) && !inventory.contains("main", home)) inventory.add("main", home);
    return;
  }
  const bool careful = kyr_enchanting::has_enchantment(digger.wielded(), "silk_touch");
  if (home == beehive || careful) add_item(Vec(pos), home);
  if (!careful) sting(digger);
  else if (home == bee_nest) kyr_achievements::unlock(digger.name(), "kyr:total_beelocation");
}

std::string told_sting(Object digger, Pos) {
  // These exemptions must match those in dig_hive(), or the warning would promise a sting that
  // does not come, or keep quiet about one that does.
  if (is_creative(digger.name()) || kyr_enchanting::has_enchantment(digger.wielded(), "silk_touch")) return "";
  return cat("its bees would sting you for up to ", sting_damage, " health, unless the tool has Silk Touch");
}

// kind is used both as a group that all levels share and as part of the image names. strength
// serves as hardness and as blast resistance.
struct Home {
  Name name, kind;
  const char *description, *help;
  Text top, bottom;
  const char* label;
  double strength;
  int flammability;
};
constexpr Home homes[] = {
    {beehive, "beehive", "Beehive",
        "Artificial bee nest. When it is full, a glass bottle takes honey from it, and shears take honeycombs. A "
        "lit campfire below keeps you from being stung then. Only a tool with Silk Touch digs it up without a sting.",
        "kyr_beehives_beehive_end.png", "kyr_beehives_beehive_end.png", "Update Beehive Honey Levels", 0.6, 5},
    {bee_nest, "bee_nest", "Bee Nest",
        "A naturally generating block that houses bees and a tasty treat...if you can get it: with a glass bottle or "
        "shears when it is full, and a lit campfire below. Only a tool with Silk Touch digs it up, and without a "
        "sting.",
        "kyr_beehives_bee_nest_top.png", "kyr_beehives_bee_nest_bottom.png", "Update Bee Nest Honey Levels", 0.3, 30},
};

void register_level(const Home& home, int level) {
  const std::string image = cat("kyr_beehives_", home.kind);
  const Tile side = image + "_side.png", front = image + (level == full ? "_front_honey.png" : "_front.png");
  ItemDef def{
      .description = S(home.description),
      .groups = {{"axey", 1}, {"deco_block", 1}, {"flammable", 0}, {"fire_flammability", home.flammability},
          {home.kind, 1}},
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .tiles = {Tile(home.top), Tile(home.bottom), side, side, side, front},
      .byte_kind = ByteKind::facing,
      .drop = nothing,
      .after_dig = dig_hive,
      .fields = {engine::wounds_digger(told_sting), _doc_items_longdesc(S(home.help)), _kyr_hardness(home.strength),
          _kyr_blast_resistance(home.strength)},
  };
  if (home.name == beehive) def.groups.add({"material_wood", 1});
  // Only the empty home is listed; the filled ones are stages of the same thing.
  if (level)
    for (const Name list : {"not_in_creative_inventory", "not_in_craft_guide"}) def.groups.add({list, 1});
  // Lower levels get no click handler, so tools take nothing from them.
  if (level == full) {
    def.on_rightclick = honey_harvest;
    def.fields.add(clicked_with([](const ItemStack& held) {
      return held.name == "kyr_potions:glass_bottle" || group(held.name, "shears") > 0;
    }));
    def.short_description = cat(S(home.description), " (full of honey)");
  }
  register_node(at_level(home.name, level), def);
}

// Goes up one level at a time, from _3 to _4 for example, and keeps the direction. The loop stops
// short of the full level, so a full hive matches nothing and stays as it is.
void fill(Pos pos, const Node& node, Name home) {
  for (int level = 0; level < full; ++level)
    if (node.name == Name(at_level(home, level))) {
      set_node(pos, {at_level(home, level + 1), node.byte});
      return;
    }
}

void load() {
  caption_sound(buzz,
      S("Bees sting you! A lit campfire under their home calms them while you take honey, but not "
        "when you dig it up: that needs Silk Touch."));
  for (const Home& home : homes) {
    for (int level = 0; level <= full; ++level) register_level(home, level);
    // Each level carries this group, so one periodic action and one fuel entry cover all six nodes
    // of a home. From empty to full takes five runs, at least 5 x 500 = 2500.
    const Name all_levels = cat("group:", home.kind);
    register_periodic({
        .label = home.label,
        .nodes = {all_levels},
        .interval = 500,
        .catch_up = false,
        .action = [name = home.name](Pos pos, const Node& node) { fill(pos, node, name); },
    });
    register_fuel(all_levels, 15);
  }
  // Three combs between two rows of wood; one harvest with shears yields just that many.
  constexpr Name wood = "group:wood", comb = "kyr_honey:honeycomb";
  register_shaped(beehive, {{wood, wood, wood}, {comb, comb, comb}, {wood, wood, wood}});
}

const Module module{"kyr_beehives", {.needs = {"kyr_sounds", "kyr_util"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_beehives
