// The grid of a player: what lies in the list "craft" is shown as what it makes in "craftpreview",
// and taking that crafts.
#include <algorithm>
#include "engine/base/guarded.h"
#include "engine/base/per_game.h"
#include "engine/items/crafting.h"
#include "engine/server/inventory_actions.h"

namespace engine {
namespace {

struct Seen {
  int width = 0;
  std::vector<ItemStack> grid;
};
struct CraftGrids {
  std::unordered_map<Object, Seen> seen;  // the grids that the previews were made for
};
PerGame<CraftGrids> craft_grids;

CraftResult made_by(const Inventory& inventory) {
  return craft_result(Method::normal, std::max(1, inventory.width("craft")), inventory.list("craft"));
}

// All callbacks in order; each one sees what the others made of the result.
ItemStack ask_all(
    const Callbacks<Answer(const ItemStack&, Player, const std::vector<ItemStack>&, Inventory&)>& callbacks,
    const char* what, ItemStack result, Player player, const std::vector<ItemStack>& grid) {
  for (const auto& f : callbacks.all())
    guarded(what, [&] {
      if (const Answer answer = f(result, player, grid, player.inventory())) result = *answer;
    });
  return result;
}

// Callbacks may make something else of what the grid shows.
struct Crafted {
  ItemStack shown{}, made{};
};

// Makes what the grid shows once, into that slot, and uses up one of each ingredient. The last time tells what will
// come out, and whether there is room for it.
MoveResult craft_once(Player player, const SlotAt& to, Crafted& last) {
  update_craft_preview(player);
  Inventory& inventory = player.inventory();
  const ItemStack shown = inventory.get("craftpreview", 1);
  if (shown.empty()) return {0, "nothing comes out of the grid"};
  if (!inventory.get(to.list, to.slot).fits(shown == last.shown ? last.made : shown))
    return {0, cat("there is no room for ", shown_name(shown))};
  const InventoryAction action{
      .kind = InventoryAction::move,
      .from_list = "craftpreview",
      .to_list = to.list,
      .from_slot = 1,
      .to_slot = to.slot,
      .count = shown.count,
      .stack = {},
  };
  if (ask_rules(player, action).count < shown.count) return {0, cat("taking ", shown.to_text(), " isn't allowed")};

  const std::vector<ItemStack> grid = inventory.list("craft");
  const CraftResult made = made_by(inventory);
  if (made.output.empty()) return {0, "nothing comes out of the grid"};
  inventory.set_list("craft", made.rest);
  const ItemStack result = ask_all(on_craft, "on_craft", made.output, player, grid);

  last = {shown, result};

  ItemStack there = player.inventory().get(to.list, to.slot);
  const ItemStack rest = there.add(result);
  player.inventory().set(to.list, to.slot, there);
  give_or_drop(player, player.pos(), rest);
  // What stays comes after the result, so that it doesn't take the slot meant for that.
  for (const ItemStack& stack : made.leftovers) give_or_drop(player, player.pos(), stack);
  tell_rules(player, action);
  update_craft_preview(player);
  return {result.count};
}

}  // namespace

constinit Callbacks<Answer(const ItemStack&, Player, const std::vector<ItemStack>&, Inventory&)> on_craft,
    on_craft_predict;

void update_craft_preview(Player player) {
  if (!player) return;
  Inventory& inventory = player.inventory();
  const std::vector<ItemStack> grid = inventory.list("craft");
  ItemStack result = made_by(inventory).output;
  result = ask_all(on_craft_predict, "on_craft_predict", result, player, grid);
  inventory.set("craftpreview", 1, result);
  craft_grids->seen[player] = {inventory.width("craft"), inventory.list("craft")};
}

void run_craft_previews() {
  std::erase_if(craft_grids->seen, [](const auto& seen) { return !seen.first; });
  for (const Player player : players()) {
    const Seen& seen = craft_grids->seen[player];
    if (seen.grid != player.inventory().list("craft") || seen.width != player.inventory().width("craft"))
      update_craft_preview(player);
  }
}

MoveResult take_crafted(Player player, const SlotAt& to, int count) {
  if (to.place.kind != Place::player) return {0, "what is crafted goes into the own inventory first"};
  Crafted last;
  MoveResult all = craft_once(player, to, last);
  while (all.refusal.empty() && all.count < count) {
    const MoveResult more = craft_once(player, to, last);
    if (!more.count) break;
    all.count += more.count;
  }
  return all;
}

}  // namespace engine
