// ender.cpp: a window onto a list that each player carries along.
#include "doc/doc.h"
#include "kyr_chests/parts.h"
#include "kyr_sounds/kyr_sounds.h"

namespace tarnwick::kyr_chests {
namespace {

// `list` lies in the player's inventory, not in the node's, so breaking a chest leaves the items
// alone.
constexpr Name placed = "kyr_chests:ender_chest_small", list = "enderchest";

// Nobody reaches into it from afar.
std::optional<int> allow(Player player, const InventoryAction& action) {
  // A put has no source list and a take has no target list, so each kind of action is judged by
  // the lists it really uses. When neither is the ender list, this gives no opinion.
  if ((action.kind == InventoryAction::put || action.from_list != list) &&
      (action.kind == InventoryAction::take || action.to_list != list))
    return {};
  // No value means no objection, while 0 forbids the action. The search goes one node beyond the
  // player's reach.
  return find_node_near(player.pos(), reach(player) + 1, {placed}, true) ? std::nullopt : std::optional(0);
}

}  // namespace

// `current_player` makes the one form show each viewer their own list.
std::string formspec_ender_chest() { return chest_form(S("Ender Chest"), "current_player", list); }

void register_ender_chest() {
  constexpr Name item = "kyr_chests:ender_chest", o = "kyr_core:obsidian";
  const Text texture = tiles().chest_ender_small;
  const Fields help{
      _tt_help(cat(
          S("27 interdimensional inventory slots"), "\n", S("Put items inside, retrieve them from any ender chest"))),
      _doc_items_longdesc(S(
          "Ender chests grant you access to a single personal interdimensional inventory with 27 "
          "slots. This inventory is the same no matter from which ender chest you access it from. If "
          "you put one item into one ender chest, you will find it in all other ender chests. Each "
          "player will only see their own items, but not the items of other players.")),
      _doc_items_usagehelp(S("Rightclick the ender chest to access your personal interdimensional inventory.")),
  };
  ItemDef held = chest_item(texture);
  held.description = S("Ender Chest");
  held.sounds = kyr_sounds::node_sound_stone_defaults();
  held.fields = help;
  held.fields.set(_doc_items_create_entry(false));
  register_node(item, held);
  // The held item's help leads to the placed node, which has the entry.
  doc::add_entry_alias("nodes", placed, "nodes", item);

  ItemDef def = placed_chest(texture, "kyr_chests_enderchest");
  def.description = S("Ender Chest");
  for (const Group& group : {Group{"pickaxey", 1}, Group{"material_stone", 1}}) def.groups.add(group);
  def.sounds = kyr_sounds::node_sound_stone_defaults();
  def.light_source = 7;
  // The recipe's 8 obsidian come back, but not the eye from its middle. The chest itself comes
  // through the silk touch drop below.
  def.drop = "kyr_core:obsidian 8";
  // Sizes no lists, unlike the other chests, since the node holds nothing.
  def.on_construct = [](Pos pos) { create_entity(pos, get_node(pos)); };
  def.on_rightclick = [](Pos pos, const Node& node, Object clicker) {
    const Player player(clicker);
    if (!player || cover_of(pos)) return;
    // Named by the player and not by the place, as the contents are the same at any ender chest.
    show_form(player, cat("kyr_chests:ender_chest_", player.name()), formspec_ender_chest(), {.node = pos});
    player_chest_open(player, pos, node);
  };
  def.on_fields = [](Pos, const FormFields& fields, Player player) {
    // Other fields may arrive while the form stays open, so the chest closes just on quitting.
    if (fields.quit()) player_chest_close(player);
  };
  for (const FieldValue& field :
      {_kyr_hardness(22.5), _kyr_blast_resistance(600), _kyr_silk_touch_drop({item}), kept_shut_by(cover_of)})
    def.fields.add(field);
  for (const FieldValue& field : help) def.fields.add(field);
  register_node(placed, def);

  // Done at each join, so the list has its 27 slots, shown as 9 by 3, before the player can open a
  // chest.
  on_join.add([](Player player) { player.inventory().set_size(list, 27); });
  // Asked for actions in players' inventories, where the list lies, so the distance is checked at
  // each action and not just when the form opens.
  allow_inventory_action.add([](Player player, Inventory&, const InventoryAction& action) {
    return allow(player, action);
  });
  register_shaped(item, {{o, o, o}, {o, "kyr_end:ender_eye", o}, {o, o, o}});
  register_load_action({
      .name = "kyr_chests:replace_old_ender_form",
      .label = "Replace old ender chest forms",
      .nodes = {placed},
      .action =
          [](Pos pos) {
            if (has_meta(pos)) meta(pos).remove("formspec");
          },
  });
}

}  // namespace tarnwick::kyr_chests
