// dig.cpp: what a dug node leaves: by creative mode, harvest, shears, silk touch, hammers and fortune.
#include "engine/client/seen.h"
#include "engine/defs/losses.h"
#include "kyr_autogroup/kyr_autogroup.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_experience/kyr_experience.h"
#include "kyr_item_entity/parts.h"
#include "tt/tt.h"

namespace tarnwick::kyr_item_entity {
namespace {

// An age of 0.65 gives a dug item a head start over a thrown one, whose age isn't set here.
constexpr double age_of_dug = 0.65, speed_without_player = 1.6;

struct State {
  bool tile_drops = true;
};
PerGame<State> state;

using Stacks = std::vector<ItemStack>;

Stacks read_all(const List<Text>& items) {
  Stacks stacks;
  for (const Text item : items) stacks.push_back(ItemStack::read(item));
  return stacks;
}
// Either a single item of the node's own name or the listed stacks; the list is ignored when
// itself is set.
Stacks drops_of(const OtherDrop& drop, const Node& node) {
  return drop.itself ? Stacks{ItemStack(node.name)} : read_all(drop.items);
}

// A group without a level counts as level 0, which isn't enough.
bool is_shears(const ItemDef& tool) {
  if (const auto* groups = tool.fields[_kyr_diggroups])
    for (const ToolDigGroup& g : *groups)
      if (g.group == "shearsy" && g.level.value_or(0) > 0) return true;
  return false;
}

// Without a chance the rule applies every time. When the roll fails, the drops stay as they were,
// or are lost if the rule overrides them. Each stack gets its own factor: with min 1, max 1,
// factor 1 and level 3 it is 1 to 4, so 2 sticks become 2 to 8. The cap limits the factor and not
// the count.
Stacks multiply(const FortuneDrop& rule, int level, const Stacks& drops) {
  std::optional<double> chance;
  if (rule.chance) chance = *rule.chance;
  else if (rule.get_chance) chance = rule.get_chance(level);
  if (chance && random_real() >= *chance) return rule.override_ ? Stacks{} : drops;
  Stacks more = rule.multiply ? drops : read_all(rule.items);
  for (ItemStack& stack : more) {
    int times = random_int(rule.min_count, rule.max_count + level * rule.factor);
    if (rule.cap) times = std::min(times, rule.cap);
    stack.count *= times;
  }
  return more;
}

// Needs a level of at least 1, because the index is the level less one. Levels beyond the table
// use its last entry: level 5 with three entries takes the third. A rule of neither form leaves
// just drop_without_fortune, which is added in every case.
Stacks with_fortune(const FortuneDrop& rule, int level, const Stacks& drops, const Node& node, Name tool) {
  Stacks more;
  if (rule.discrete_uniform_distribution) more = multiply(rule, level, drops);
  else if (rule.levels.size() > 0)
    more = node_drops(node, tool, rule.levels[std::min<std::size_t>(level, rule.levels.size()) - 1]);
  std::ranges::move(read_all(rule.drop_without_fortune), std::back_inserter(more));
  return more;
}

// Has to run while the node is still in place, since it reads the node from the world. Creative
// players are served before all other checks, so they get their items even when tile drops are
// off.
void drop(Pos pos, Stacks drops, Object digger) {
  if (digger.is_player() && is_creative(digger.name())) {
    for (const ItemStack& stack : drops)
      if (Inventory& own = digger.inventory(); !own.contains("main", stack, true)) own.add("main", stack);
    return;
  }
  if (!state->tile_drops) return;
  const Node node = get_node(pos);
  const ItemStack tool = digger.wielded();
  // Without a digger there is no tool to judge, and the node drops as usual.
  if (digger && !kyr_autogroup::can_harvest(node.name, tool.name, digger)) return;
  const ItemDef* def = find_item(node.name);
  if (!def) return;

  bool silk_touch = false;
  // Shears are tried first, so a tool with silk touch that also shears gives the sheared drop, and
  // the experience is thrown as well.
  const OtherDrop *sheared = def->fields[_kyr_shears_drop], *silken = def->fields[_kyr_silk_touch_drop];
  if (sheared && is_shears(tool.def())) {
    drops = drops_of(*sheared, node);
  } else if (silken && (silken->itself || silken->items.size() > 0) &&
             kyr_enchanting::has_enchantment(tool, "silk_touch")) {
    drops = drops_of(*silken, node);
    silk_touch = true;
  }
  const auto* crushed = def->fields[_wex_crushing_drop];
  const FortuneDrop* fortune = def->fields[_kyr_fortune_drop];
  const int level = kyr_enchanting::get_enchantment(tool, "fortune");
  // A hammer's list replaces whatever shears or silk touch chose. Fortune works on the drops as
  // they stand by now and only matters when no hammer applies.
  if (crushed && group(tool.name, "hammer") > 0) drops = read_all(*crushed);
  else if (fortune && level > 0) drops = with_fortune(*fortune, level, drops, node, tool.name);

  if (const int xp = def->groups["xp"]; xp > 0 && digger && !silk_touch) kyr_experience::throw_xp(pos, xp);

  // The node itself is solid here, so the items appear in the cell above it.
  const bool rooted = def->draw == Draw::rooted_plant && def->walkable;
  for (ItemStack& stack : drops)
    while (!stack.empty())
      if (Object item = add_item(rooted ? pos.above() : pos, stack.take())) {
        item.set(age, age_of_dug);
        item.set(_insta_collect, false);
        // This still takes effect on the new item, as set_item puts off the random push with
        // after(0).
        item.set(random_velocity, digger.is_player() ? 1 : speed_without_player);
      }
}

// A player throws the whole stack, or one item while sneaking.
Answer throw_item(ItemStack stack, Object dropper, Vec pos) {
  const Player player = dropper;
  if (!player) return {};
  // take leaves the rest in the local copy, which is returned at the end.
  Object item = add_item(pos + Vec{0, 1.2, 0}, stack.take(player.holds(Key::sneak) ? 1 : stack.count));
  if (!item) return {};
  item.set_velocity(player.look_dir() * 4 + Vec{0, 2, 0});
  item.set(_insta_collect, false);
  return stack;
}

}  // namespace

void load_dig() {
  // Read once at load; the hooks below share this value.
  state->tile_drops = settings().flag("kyr_doTileDrops", true);
  dig_node.replace([](Pos pos, const Node& node, Object digger) {
    return dig_with_new_tool(pos, node, digger, [](ItemStack& tool) { tt::reload_itemstack_description(tool); });
  });
  // Uses the same conditions as drop, so that what is called in vain here is what drop would
  // refuse for want of the right tool.
  engine::is_dug_in_vain.replace([](Player digger, const ItemStack& tool, Pos pos) {
    const ItemDef& there = def_at(pos);
    const bool drops = there.drop.kind != Drop::none;
    return drops && state->tile_drops && !is_creative(digger.name()) &&
           !kyr_autogroup::can_harvest(there.name, tool.name, digger);
  });
  handle_drops.replace([](Pos pos, const std::vector<ItemStack>& drops, Object digger) { drop(pos, drops, digger); });
  // Nodes are judged by hardness, where exactly 10 or none given isn't missed. Other items are
  // missed unless they are marked as common.
  is_missed.replace([](const ItemStack& stack) {
    constexpr double hard = 10;  // such as obsidian
    const ItemDef& def = stack.def();
    if (def.kind == ItemKind::node) return def.fields[_kyr_hardness].value_or(0) > hard;
    return !def.fields[engine::is_common];
  });
  engine::is_treasured.replace([](const ItemStack& stack) {
    constexpr std::string_view rare[] = {
        "_enchanted", "diamond", "netherite", "emerald", "apple_gold", "totem", "elytra", "nether_star", "beacon"};
    const std::string_view name = stack.name.text();
    return std::ranges::any_of(rare, [&](std::string_view part) { return contains(name, part); });
  });
  // True when at least one drop could burn and would be missed, and nothing catches it. Creative
  // mode and switched-off drops rule it out, as then nothing falls.
  would_burn_below.replace([](Object digger, Pos pos) {
    const bool is_ore = def_at(pos).groups["xp"] > 0;
    const auto burns = [&](const ItemStack& stack) {
      const bool is_dust = is_ore && stack.def().kind == ItemKind::node;  // redstone, which is laid as a wire
      return !group(stack.name, "fire_immune") && (is_dust || is_missed(stack));
    };
    return state->tile_drops && !is_creative(digger.name()) && !catches(digger, pos) &&
           std::ranges::any_of(node_drops(get_node(pos)), burns);
  });
  drop_item.replace([](const ItemStack& stack, Object dropper, Vec pos) { return throw_item(stack, dropper, pos); });
}

}  // namespace tarnwick::kyr_item_entity
