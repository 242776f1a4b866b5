// shulker_boxes.cpp: containers that keep what is in them when they are broken. The item carries it.
#include "doc/doc.h"
#include "engine/items/packed.h"
#include "kyr_chests/parts.h"
#include "kyr_dye/kyr_dye.h"
#include "kyr_formspec/kyr_formspec.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/containers.h"

namespace tarnwick::kyr_chests {
namespace {

constexpr Name canonical = "kyr_chests:violet_shulker_box";
constexpr int slots = 27;

Name placed(Name item) { return cat(item, "_small"); }
// Undoes `placed` by cutting the 6 characters of "_small", so it must only be given names of
// placed boxes.
Name item_of(Name placed) { return placed.str().substr(0, placed.str().size() - 6); }

std::string form(const std::string& name) {
  return chest_form(name.empty() ? S("Shulker Box") : Text(name), "context", "main");
}

// Old items have their contents under the empty key.
std::vector<ItemStack> contents_of(const ItemStack& box) {
  const Metadata& given = box.meta();
  const Value contents = deserialize(given.text(given.has("inv") ? "inv" : ""));
  std::vector<ItemStack> stacks(slots);
  // Stored contents count from 1 and the vector from 0: contents[4] becomes stacks[3]. The result
  // has 27 stacks however many were stored.
  for (int slot = 1; slot <= slots; ++slot) stacks[slot - 1] = ItemStack::read(contents[slot].text());
  return stacks;
}

// Needs the node to stand already: on_construct sizes the list and writes a form without a name,
// and this then fills the one and replaces the other.
void restore(Pos pos, const ItemStack& stack) {
  const Metadata& given = stack.meta();
  inventory(pos).set_list("main", contents_of(stack));
  Metadata& own = meta(pos);
  for (const char* key : {"description", "name"}) own.set(key, given.text(key));
  own.set("formspec", form(given.text("name")));
}

// Runs as on_destruct, while the node's inventory and metadata can still be read. It is the only
// source of the dropped item, since `drop` is nothing for both nodes.
void drop_box(Pos pos) {
  const Inventory& own = inventory(pos);
  // In creative mode an empty box leaves nothing behind, but a filled one still drops, or its
  // contents would be lost.
  if (is_creative("") && own.empty("main")) return;
  std::vector<Value> contents;
  // Empty stacks are written too, so each item comes back in the slot it had.
  for (const ItemStack& stack : own.list("main")) contents.emplace_back(stack.to_text());
  ItemStack box(item_of(node_name(pos)));
  for (const char* key : {"description", "name"}) box.meta().set(key, meta(pos).text(key));
  box.meta().set("inv", serialize(Value::list(contents)));
  add_item(Vec(pos), box);
}

// The list is tested after restore, as it is empty before. True is the answer only for a creative
// player whose box holds nothing; a filled box is treated as for everybody else.
bool after_place(Pos pos, Object placer, ItemStack& stack) {
  restore(pos, stack);
  return placer.is_player() && is_creative(placer.name()) && inventory(pos).empty("main");
}

Answer dispense(ItemStack& stack, Pos, Pos front, const Node& there, Pos direction) {
  if (!item_def(there).buildable_to) return stack;
  set_node(front, {placed(stack.name), direction_facing(Vec(direction))});
  // The contents are read from the stack, so this has to come before an item is taken from it.
  restore(front, stack);
  stack.take();
  return stack;
}

// Dyeing makes a new, empty box; this gives it all the metadata of the first box in the grid, and
// with it contents and name. When no box was used, as in the recipe with shells, there is no
// answer and the result stays as it is.
Answer keep_contents(const ItemStack& result, Player, const std::vector<ItemStack>& grid) {
  if (group(result.name, "shulker_box") != 1) return {};
  for (const ItemStack& used : grid) {
    if (group(used.name, "shulker_box") != 1) continue;
    ItemStack box = result;
    box.meta().assign(used.meta().fields());
    return box;
  }
  return {};
}

void register_box(const kyr_dye::Color& color) {
  // Cuts the 8 characters of "kyr_dye:", so "kyr_dye:blue" gives "blue" and the item
  // kyr_chests:blue_shulker_box.
  const std::string id = color.id, key = color.dye.str().substr(8);
  const Name item = cat("kyr_chests:", key, "_shulker_box");
  const Text texture = cat("mobs_yrm_shulker_", id == "grey" ? "gray" : id, ".png"),
             description = S(cat(color.word, " Shulker Box").c_str());
  const Groups groups{
      {"handy", 1}, {"pickaxey", 1}, {"container", 2}, {"deco_block", 1}, {"dig_by_piston", 1}, {"shulker_box", 1}};
  Fields help{_tt_help(cat(S("27 inventory slots"), "\n", S("Can be carried around with its contents")))};
  // One color carries the help for all; the others make no entry and are linked to it by the
  // aliases below.
  if (item == canonical) {
    help.add(_doc_items_entry_name(S("Shulker Box")));
    help.add(_doc_items_longdesc(S(
        "A shulker box is a portable container which provides 27 inventory slots for any item except shulker boxes. "
        "Shulker boxes keep their inventory when broken, so shulker boxes as well as their contents can be taken as "
        "a single item. Shulker boxes come in many different colors.")));
    help.add(_doc_items_usagehelp(S(
        "To access the inventory of a shulker box, place and right-click it. To take a "
        "shulker box and its contents with you, just break and collect it, the items will "
        "not fall out. Place the shulker box again to be able to retrieve its contents.")));
  } else {
    help.add(_doc_items_create_entry(false));
  }

  ItemDef held = chest_item(texture, "kyr_chests_shulker.b3d");
  held.description = description;
  held.groups = groups;
  held.groups.set("old_shulker_box_node", 1);
  // Each box has contents of its own in its metadata, so two can't share a stack.
  held.stack_max = 1;
  held.drop = nothing;
  held.sounds = kyr_sounds::node_sound_stone_defaults();
  held.after_place = after_place;
  held.fields = help;
  held.fields.set(_doc_items_create_entry(false));
  held.fields.add(_on_dispense(dispense));
  held.fields.add(packed(contents_of));
  register_node(item, held);

  ItemDef def = placed_chest(texture, "kyr_chests_shulker", "kyr_chests_shulker", "shulker");
  // Has to come before the lines below, which replace some of the handlers for this kind of
  // container.
  kyr_util::guard_container(def, "");
  def.on_move = {};
  def.on_put = {};
  def.on_take = {};
  def.description = description;
  // Set one by one, so that the groups from placed_chest, which the entity relies on, stay.
  for (const Group& group : groups) def.groups.set(group.name, group.rating);
  def.stack_max = 1;
  def.node_box = {{-0.48, -0.5, -0.48, 0.48, 0.489, 0.48}};
  def.drop = nothing;
  def.sounds = kyr_sounds::node_sound_stone_defaults();
  def.on_construct = [](Pos pos) {
    meta(pos).set("formspec", form(""));
    inventory(pos).set_size("main", slots);
    create_entity(pos, get_node(pos));
  };
  def.after_place = after_place;
  def.on_destruct = drop_box;
  // Only notes who looks inside and lifts the lid; the form itself is shown from the metadata.
  def.on_rightclick = [](Pos pos, const Node& node, Object clicker) {
    if (const Player player(clicker); player) player_chest_open(player, pos, node);
  };
  def.on_fields = [](Pos, const FormFields& fields, Player player) {
    if (fields.quit()) player_chest_close(player);
  };
  // Gives 0, which is nothing, for protected places and for any shulker box, so boxes can't be
  // nested; otherwise the whole stack may go in.
  def.allow_put = [](Pos pos, Name, int, const ItemStack& stack, Player player) {
    return kyr_util::check_position_protection(pos, player) || !is_not_shulker_box(stack) ? 0 : stack.count;
  };
  for (const FieldValue& field : help) def.fields.add(field);
  def.fields.add(_kyr_hardness(2));
  def.fields.add(_kyr_blast_resistance(2));
  // Hoppers don't pass through allow_put, so boxes have to be filtered out here once more.
  def.fields.add(kyr_util::_kyr_hoppers_on_try_push([](Pos pos, Pos, Inventory& hopper, Name list) {
    Inventory& own = inventory(pos);
    return kyr_util::HopperSlot{&own, "main", kyr_util::select_stack(hopper, list, own, "main", is_not_shulker_box, 1)};
  }));
  register_node(placed(item), def);
  doc::add_entry_alias("nodes", placed(canonical), "nodes", item);
  if (item != canonical) doc::add_entry_alias("nodes", placed(canonical), "nodes", placed(item));
  // Any box will do, also one of the same color. The contents are carried over by keep_contents.
  register_shapeless(item, {"group:shulker_box", color.dye});
}

}  // namespace

bool is_not_shulker_box(const ItemStack& stack) { return !group(stack.name, "shulker_box"); }

void register_shulker_boxes() {
  for (const kyr_dye::Color& color : kyr_dye::colors) register_box(color);
  constexpr Name shell = "kyr_mobitems:shulker_shell";
  register_shaped(canonical, {{shell}, {"kyr_chests:chest"}, {shell}});
  on_craft.add(keep_contents);
  // The form is stored in the metadata of each placed box, so a new layout reaches standing boxes
  // only by writing it again, with the name they have.
  register_load_action({
      .name = "kyr_chests:update_shulker_box_formspecs_0_72_0",
      .label = "Update shulker box formspecs (0.72.0)",
      .nodes = {"group:shulker_box"},
      .action = [](Pos pos) { meta(pos).set("formspec", form(meta(pos).text("name"))); },
  });
}

}  // namespace tarnwick::kyr_chests
