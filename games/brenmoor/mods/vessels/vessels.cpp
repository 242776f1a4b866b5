// vessels.cpp: bottles and glasses, the shelf that holds them, and what is left of broken ones.
#include "default/default.h"
#include "dungeon_loot/dungeon_loot.h"

namespace brenmoor::vessels {
namespace {

// Two rows of eight, the same measure as the list "8,2" in the form below; they have to change
// together.
constexpr int shelf_slots = 16, slots_in_row = 8;

// An outline lies in every empty slot.
void update_shelf(Pos pos) {
  // The outlines are part of the form's text, so it is built anew after each change of the
  // contents. The player's list is shown in two pieces: the first eight slots, then three rows
  // starting at index 8.
  std::string form = cat(
      "size[8,7;]list[context;vessels;0,0.3;8,2;]"
      "list[current_player;main;0,2.85;8,1;]list[current_player;main;0,4.08;8,3;8]"
      "listring[context;vessels]listring[current_player;main]",
      default_::get_hotbar_bg(0, 2.85));
  int count = 0;
  for (int slot = 0; slot < shelf_slots; ++slot) {
    // Slots count from 1 in the inventory and from 0 in the form. Loop slot 11 is inventory slot
    // 12 and lies in column 3 of the second row, at height 0.3 + 1 = 1.3.
    const ItemStack& vessel = inventory(pos).at("vessels", slot + 1);
    // Counts the items and not the slots: a stack of five adds five.
    if (!vessel.empty()) count += vessel.count;
    else form += cat("image[", slot % slots_in_row, ",", 0.3 + slot / slots_in_row, ";1,1;vessels_shelf_slot.png]");
  }
  meta(pos).set("formspec", form);
  meta(pos).set("infotext", count ? S("Vessels Shelf (@1 items)", count) : S("Empty Vessels Shelf").str());
}

void load_shelf() {
  const Tile wood = "default_wood.png", front = "vessels_shelf.png";
  // Takes only items of the group vessel, as allow_put answers 0 for others, and can't be dug
  // until it is empty.
  ItemDef shelf{
      .description = S("Vessels Shelf"),
      .groups = {{"choppy", 3}, {"oddly_breakable_by_hand", 2}, {"flammable", 3}},
      .sounds = default_::node_sound_wood_defaults(),
      .tiles = {wood, wood, wood, wood, front, front},
      .byte_kind = ByteKind::facing,
      .ground_content = false,
      .on_construct =
          [](Pos pos) {
            // The list needs its size before update_shelf reads its sixteen slots.
            inventory(pos).set_size("vessels", shelf_slots);
            update_shelf(pos);
          },
      .can_dig = [](Pos pos) { return inventory(pos).empty("vessels"); },
      .allow_put = [](Pos, Name, int, const ItemStack& stack) { return group(stack.name, "vessel") ? stack.count : 0; },
      .on_move = update_shelf,
      .on_put = update_shelf,
      .on_take = update_shelf,
      .fields = {on_blast([](Pos pos) {
        std::vector<ItemStack> drops;
        // Read before remove_node, which takes the inventory away with the node. A blast doesn't
        // ask can_dig, so a full shelf has to hand out its contents here.
        default_::get_inventory_drops(pos, "vessels", drops);
        drops.push_back("vessels:shelf");
        remove_node(pos);
        return drops;
      })},
  };
  // Comes before register_node, which is given the finished definition.
  default_::set_inventory_action_loggers(shelf, "vessels shelf");
  register_node("vessels:shelf", shelf);
}

void add_vessel(Name name, const char* description, const Sounds& sounds, const char* inventory_image = nullptr) {
  // "vessels:glass_bottle" gives vessels_glass_bottle.png, used for the hand and the standing
  // node, and for the inventory unless another image is given.
  const Text image = cat(replace_all(name.str(), ":", "_"), ".png");
  register_node(name,
      ItemDef{
          .description = S(description),
          .groups = {{"vessel", 1}, {"dig_immediate", 3}, {"attached_node", 1}},
          .inventory_image = inventory_image ? Text(inventory_image) : image,
          .wield_image = image,
          .sounds = sounds,
          .draw = Draw::plant,
          .tiles = {Tile(image)},
          .light_passes = true,
          .walkable = false,
          .ground_content = false,
          .selection_box = {{-0.25, -0.5, -0.25, 0.25, 0.3, 0.25}},
      });
}

void load() {
  load_shelf();
  add_vessel("vessels:glass_bottle", "Empty Glass Bottle", default_::node_sound_glass_defaults());
  add_vessel("vessels:drinking_glass", "Empty Drinking Glass", default_::node_sound_glass_defaults(),
      "vessels_drinking_glass_inv.png");
  add_vessel("vessels:steel_bottle", "Empty Heavy Steel Bottle", default_::node_sound_defaults());
  register_craftitem("vessels:glass_fragments",
      ItemDef{
          .description = S("Glass Fragments"),
          .inventory_image = "vessels_glass_fragments.png",
      });

  const Name wood = "group:wood", vessel = "group:vessel", glass = "default:glass", steel = "default:steel_ingot";
  register_shaped("vessels:shelf", {{wood, wood, wood}, {vessel, vessel, vessel}, {wood, wood, wood}});
  // Each glass gives two vessels, here five for ten and below seven for fourteen; steel gives one
  // bottle for each ingot.
  register_shaped("vessels:glass_bottle 10", {{glass, "", glass}, {glass, "", glass}, {"", glass, ""}});
  register_shaped("vessels:drinking_glass 14", {{glass, "", glass}, {glass, "", glass}, {glass, glass, glass}});
  register_shaped("vessels:steel_bottle 5", {{steel, "", steel}, {steel, "", steel}, {"", steel, ""}});
  // Two of the same kind are needed, as no recipe here mixes them. Two vessels are worth one
  // glass, and the one heap of fragments melts back into one, so the circle neither gains nor
  // loses.
  for (const Name broken : {"vessels:glass_bottle", "vessels:drinking_glass"})
    register_shapeless("vessels:glass_fragments", {broken, broken});
  register_cooking(glass, "vessels:glass_fragments");
  // One bottle returns the one ingot that went into it.
  register_cooking(steel, "vessels:steel_bottle");
  register_fuel("vessels:shelf", 30);
  dungeon_loot::register_({.name = "vessels:glass_fragments", .chance = 0.35, .count = dungeon_loot::Range{1, 4}});
}

const Module module{"vessels", {.needs = {"default", "dungeon_loot"}}, load};

}  // namespace
}  // namespace brenmoor::vessels
