// The inventory form, the slots and the hotbar.
#include "zadevarur/core/inventory.h"
#include "zadevarur/core/achievements.h"

namespace lumquist::br_core {
namespace {

struct Shape {
  int width, height;
};
// The width is also the length of the hotbar: 60 slots with 10 of them in the bar, or 6 with all
// of them in it.
constexpr Shape creative_shape{10, 6}, usual_shape{6, 1};

std::string form_of(Shape shape) {
  // The main list is shown in two pieces: slots 11 to 60 above, and the first ten, which are the
  // hotbar, below.
  return cat("size[", shape.width, ",", shape.height + 5, "]",
      "list[current_player;craft;4,0.5;3,3;]list[current_player;craftpreview;8,1.5;1,1;]"
      "bgcolor[#ffffff90]"
      "list[current_player;main;0,4.5;10,5;10]list[current_player;main;0,9.8;10,1;0]"
      "listcolors[#66504f60;#554a6440]"
      "style[openachievements;bgcolor=#99eeff00]"
      "image_button[14,2.5;1.5,1.5;br_achievement_button.png;openachievements;;false]"
      "tooltip[openachievements;Photo album]");
}

std::string hotbar_image(int slots) {
  std::string image = cat("[combine:", slots * 57 + 2, "x60");
  // The backslashes keep ^ and : inside the name of this one part. Bare, they would end it and be
  // read as belonging to the whole image.
  for (int i = 0; i < slots; ++i) image += cat(":", 57 * i, ",0=br_inv_hotbar_bg.png\\^[opacity\\:50");
  return image;
}

// Puts it into the last slot that holds something else, and answers what lay there.
ItemStack exchange(Inventory& own, const ItemStack& stack) {
  // Goes from the last slot to the first and passes over basic items. If there is nothing else,
  // the stack itself comes back.
  for (int slot = own.size("main"); slot > 0; --slot) {
    const ItemStack other = own.get("main", slot);
    if (is_basic(other)) continue;
    own.set("main", slot, stack);
    return other;
  }
  return stack;
}

// What lies in the slots that go away and in the crafting grid, which the album doesn't have, moves into the others.
void resize(Player player, int slots) {
  Inventory& own = player.inventory();
  std::vector<ItemStack> rest = own.list("craft");
  own.set_list("craft", {});
  // Collects before set_size cuts these slots off with all they hold. When the inventory grows,
  // the loop finds nothing to do.
  for (int slot = slots + 1; slot <= own.size("main"); ++slot)
    if (const ItemStack& stack = own.at("main", slot); !stack.empty()) rest.push_back(stack);
  own.set_size("main", slots);
  bool falls = false;
  for (const ItemStack& stack : rest) {
    if (stack.empty()) continue;
    // Asked before the stack is handed over, since that changes the room. It also holds for a
    // basic item, which then stays while another stack falls in its place.
    falls |= !own.has_room("main", stack);
    keep_or_drop(player, stack);
  }
  if (falls) tell(player.name(), S("What finds no room lies on the ground.").str());
}

}  // namespace

bool is_basic(const ItemStack& stack) { return std::ranges::find(basic_items, stack.name) != std::end(basic_items); }

void keep_or_drop(Player player, const ItemStack& stack) {
  Inventory& own = player.inventory();
  // A basic item without room is put in by exchange, and what it pushed out is given or dropped
  // instead.
  const bool must_stay = is_basic(stack) && !own.has_room("main", stack);
  give_or_drop(player, player.pos(), must_stay ? exchange(own, stack) : stack);
}

std::string get_inventory_list(double x, double y) { return cat("list[current_player;main;", x, ",", y, ";6,1;0]"); }

void update_player_formspec(Player player) {
  const bool creative = is_creative(player.name());
  const Shape shape = creative ? creative_shape : usual_shape;
  set_inventory_form(player, creative ? form_of(shape) : achievements::get_formspec(player));
  // Has to come after the flag is set, as the number of slots follows from the mode.
  resize(player, shape.width * shape.height);
  hotbar(player) = {
      .slots = shape.width,
      .image = hotbar_image(shape.width),
      .selected_image = "br_inv_itemslot_bg.png^[opacity:90",
  };
  // A chosen slot beyond the new hotbar moves to its end, such as from 9 to 6.
  player.set_wield_slot(std::min(player.wield_slot(), shape.width));
  player.change_properties([](Properties& p) {
    p.nametag_color = "#ffffff50";
    p.nametag_background = "#ffffff00";
  });
}

}  // namespace lumquist::br_core
