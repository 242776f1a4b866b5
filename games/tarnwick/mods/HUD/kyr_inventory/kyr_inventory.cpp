// kyr_inventory.cpp: which screen players see, what becomes of items left in other slots,
// and how creative players place.
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_gamemode/kyr_gamemode.h"
#include "kyr_inventory/parts.h"
#include "kyr_meshhand/kyr_meshhand.h"
#include "kyr_player/kyr_player.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_inventory {
namespace {

constexpr int hotbar_slots = 9, main_slots = 36;

void give_back(Player player) {
  kyr_util::move_player_list(player, "craft");
  for (const Name list : kyr_enchanting::enchanting_lists) kyr_util::move_player_list(player, list);
}

void join(Player player) {
  Inventory& inventory = player.inventory();
  inventory.set_width("main", hotbar_slots);
  inventory.set_size("main", main_slots);
  inventory.set_size("offhand", 1);
  hotbar(player) = {hotbar_slots, "kyr_inventory_hotbar.png", "kyr_inventory_hotbar_selected.png"};
  prepare_creative(player);
  give_back(player);
  shrink_grid(player);
  update_inventory_formspec(player);
}

// However a form ends, nothing stays in the grids and slots that it has shown.
void closed(Player player, const std::string& form) {
  give_back(player);
  shrink_grid(player);
  const bool showed_grid = form.empty() || form == crafting_table_form;
  if (showed_grid && !is_creative(player.name())) update_inventory_formspec(player);
}

// In creative worlds players get what they don't have yet, and only machines leave items behind.
void creative_node_drops(Pos pos, const std::vector<ItemStack>& drops, Object digger) {
  for (const ItemStack& drop : drops) {
    if (!digger.is_player()) add_item(pos, drop);
    else if (Inventory& own = digger.inventory(); !own.contains("main", drop, true)) own.add("main", drop);
  }
}

void load() {
  load_survival();
  load_creative();
  on_join.add([](Player player) { join(player); });
  on_leave.add([](Player player) { give_back(player); });
  on_form_closed.add(closed);
  kyr_gamemode::register_on_gamemode_change([](Player player) { update_inventory_formspec(player); });
  kyr_player::register_on_visual_change(update_inventory_formspec);

  on_place.add([](Pos, const Node&, Object placer) { return placer.is_player() && is_creative(placer.name()); });
  if (!is_creative("")) return;
  on_place.add([](Pos, const Node&, Object, const Node&, const ItemStack& stack) {
    return group(stack.name, "shulker_box") == 0;
  });
  handle_drops.replace(creative_node_drops);
}

const Module module{
    "kyr_inventory", {.needs = {"kyr_gamemode", "kyr_item_entity", "kyr_player", "kyr_skins", "kyr_util"}}, load};

}  // namespace

void update_inventory_formspec(Player player) {
  if (is_creative(player.name())) set_creative_formspec(player);
  else set_inventory_form(player, build_survival_formspec(player));
}
void update_inventory(Player player) {
  update_inventory_formspec(player);
  kyr_meshhand::update_player(player);
}

}  // namespace tarnwick::kyr_inventory
