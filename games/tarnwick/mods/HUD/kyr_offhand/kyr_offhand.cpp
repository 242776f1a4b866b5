/*
 * Lets only fitting items into the off-hand slot and draws what lies there beside the hotbar.
 * Every step, update compares the stack of each player with the ids and last values kept in their
 * Shown, and adds, changes or removes screen elements accordingly. So it also notices changes made
 * by other code, not just moves by the player. Those moves pass through allow first, and
 * afterwards the inventory screen is rebuilt if the slot took part.
 */
#include "kyr_inventory/kyr_inventory.h"
#include "kyr_offhand/kyr_offhand.h"

namespace tarnwick::kyr_offhand {
namespace {

constexpr Name list = "offhand";

// What is shown left of the hotbar; 0 = not there.
struct Shown {
  // The first five are element ids. The last two hold what was drawn last, and count only while
  // the bar or the number exists.
  int slot = 0, item = 0, wear_bar_bg = 0, wear_bar = 0, item_count = 0, last_wear = 0, last_count = 0;
};
constexpr Field<Shown> shown{"kyr_offhand:shown"};

constexpr double x = -320, y = -32, bar_y = -13, bar_width = 40, bar_height = 3;

// Anchored to the middle of the lower edge of the screen; the offsets go from there, to the left
// and up.
int add_picture(Player player, const std::string& picture, double offset_y, double scale_x, double scale_y, int layer) {
  return add_hud(player,
      {
          .x = 0.5,
          .y = 1,
          .content = picture,
          .offset_x = x,
          .offset_y = offset_y,
          .scale_x = scale_x,
          .scale_y = scale_y,
          .z_index = layer,
      });
}
void remove_elements(Player player, std::initializer_list<int*> ids) {
  // Sets each id to 0 as it goes. update also passes ids that are 0 already, so remove_hud has to
  // put up with them.
  for (int* id : ids) remove_hud(player, std::exchange(*id, 0));
}

// From green over yellow to red.
std::string wear_color(int wear) {
  // A fifth worn, 13107, gives step 120 and c = 130, which is "#82ff00". Up to c = 255 red rises
  // while green stays full, then green falls; c = 511 is pure red.
  const int step = std::min(static_cast<int>(wear / 65535.0 * 600), 511), c = std::min(step + 10, 511);
  const unsigned red = static_cast<unsigned>(std::min(c, 255)), green = static_cast<unsigned>(c <= 255 ? 255 : 511 - c);
  char text[8];
  std::snprintf(text, sizeof text, "#%02x%02x00", red, green);
  return text;
}
void draw_wear(Player player, int id, int wear) {
  HudElement* bar = find_hud(player, id);
  if (!bar) return;
  // At a wear of 13107, 40 shrinks to 32, and the bar moves 4 to the left, from -320 to -324. Its
  // left end thus stays at -340 and it shortens from the right.
  const double width = bar_width * (65535 - wear) / 65535;
  bar->content = cat("kyr_wear_bar.png^[colorize:", wear_color(wear));
  bar->scale_x = width;
  bar->offset_x = x - (bar_width - width) / 2;
}

void update(Player player) {
  const ItemStack stack = get_offhand(player);
  Shown& own = player.get(shown);
  // An item that isn't registered is treated like an empty slot, as it has no definition to take a
  // picture from.
  if (stack.empty() || !stack.known()) {
    if (own.slot) remove_elements(player, {&own.slot, &own.item, &own.wear_bar_bg, &own.wear_bar, &own.item_count});
    return;
  }
  if (!own.slot) own.slot = add_picture(player, "kyr_offhand_slot.png^[resize:128x128", y, 0.46875, 0.46875, 0);
  if (!own.item) own.item = add_picture(player, "", y, 0.375, 0.375, 1);
  if (HudElement* item = find_hud(player, own.item)) {
    item->content = cat(stack.def().inventory_image, "^[resize:128x128");
    item->name = stack.short_description();
  }

  // Unworn tools have no bar. It comes with the first wear and goes when a fresh tool takes the
  // place.
  const bool is_worn = stack.def().kind == ItemKind::tool && stack.wear > 0;
  if (is_worn && !own.wear_bar) {
    own.wear_bar_bg = add_picture(player, "kyr_wear_bar.png^[colorize:black", bar_y, bar_width, bar_height, 2);
    own.wear_bar = add_picture(player, "", bar_y, bar_width, bar_height, 3);
    draw_wear(player, own.wear_bar, own.last_wear = stack.wear);
  }
  // Redraws only on change. A bar made just above has its last_wear set already and is skipped.
  if (own.wear_bar && stack.wear != own.last_wear) draw_wear(player, own.wear_bar, own.last_wear = stack.wear);
  if (!is_worn) remove_elements(player, {&own.wear_bar_bg, &own.wear_bar});

  // One item needs no number.
  if (stack.count <= 1) return remove_elements(player, {&own.item_count});
  // A new element gets its number even if the count equals the last one: after 5, 1 and 5 again,
  // last_count is still 5, but the text has to be written.
  if (!own.item_count)
    own.item_count = add_hud(player,
        {
            .kind = HudElement::text,
            .x = 0.5,
            .y = 1,
            .number = 0xFFFFFF,
            .align_x = -1,
            .offset_x = -298,
            .offset_y = -18,
            .z_index = 4,
        });
  else if (stack.count == own.last_count) return;
  own.last_count = stack.count;
  if (HudElement* count = find_hud(player, own.item_count)) count->content = std::to_string(stack.count);
}

// No value leaves the decision to others, 0 forbids the move. Only moves into the slot are looked
// at, and only items whose group "offhand_item" is above 0 may go there, up to a full stack.
std::optional<int> allow(Player, Inventory& inventory, const InventoryAction& action) {
  if (action.kind != InventoryAction::move || action.to_list != list) return std::nullopt;
  const ItemStack& moved = inventory.at(action.from_list, action.from_slot);
  return group(moved.name, "offhand_item") > 0 ? moved.stack_max() : 0;
}

void load() {
  allow_inventory_action.add(allow);
  // The screen shows what an empty slot is for.
  on_inventory_action.add([](Player player, Inventory&, const InventoryAction& action) {
    // Moves out of the slot count as well, since the picture for an empty one has to come back.
    if (action.from_list == list || action.to_list == list) kyr_inventory::update_inventory_formspec(player);
  });
  on_step.add([] {
    for (const Player player : players()) update(player);
  });
}

const Module module{"kyr_offhand", {.needs = {"kyr_inventory"}}, load};

}  // namespace

ItemStack get_offhand(Player player) { return player.inventory().get(list, 1); }

}  // namespace tarnwick::kyr_offhand
