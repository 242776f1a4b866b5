// creative.cpp: the screen of creative players, who take whatever they want from it.
#include "kyr_formspec/kyr_formspec.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_inventory/parts.h"

namespace tarnwick::kyr_inventory {
namespace {

// The 64 is the value that switch_stack holds while full stacks are on, and the number drawn on
// the button. What a player gets depends on the item's own maximum.
constexpr int columns = 9, rows = 5, on_page = columns * rows, full_stacks = 64;
// right is 0.375 + 9 * 1.25 = 11.625, the column beside the nine slots, where the buttons and the
// trash stand.
constexpr double edge = 0.375, slot = 1.25, width = 13, height = 8.75, right = edge + columns * slot;
constexpr const char* switch_stack = "kyr_inventory:switch_stack";

// Where a player is on the screen; kept while the server runs, also when they leave.
struct Place {
  Name page = "nix";
  std::string filter{};
  // start_i is the index of the first stack shown, a multiple of 45; inv_size is the number of
  // stacks on all pages together.
  int start_i = 0, inv_size = 0;
  // The touch state for which the screen was last built; the step handler compares it with the
  // present one.
  bool last_touch_enabled = false;
  bool is_filled = false;  // the list; nobody needs it before the screen is shown
};
struct State {
  std::map<std::string, Place> players;
};
PerGame<State> state;

std::string list_of(Player player) { return "creative_" + player.name(); }
std::string list_place(Player player) { return "detached:" + form_escape(list_of(player)); }

void fill(Player player, const std::vector<ItemStack>& stacks) {
  Inventory* list = find_detached(list_of(player));
  if (!list) return;
  // Emptied first, so that nothing of a longer earlier list stays behind.
  list->set_size("main", 0);
  list->set_list("main", stacks);
}
void fill_by_text(Player player, const std::string& text) {
  if (text.empty()) fill(player, catalogue("all"));
  else fill(player, search(lower(text), player));
}
// A search result has no size in the catalogue, so for "nix" the filled list itself is counted. It
// must therefore be filled before this is called.
int size_of(Player player, Name page) {
  if (page == "inv") return 0;
  if (page != "nix") return static_cast<int>(catalogue(page).size());
  const Inventory* found = find_detached(list_of(player));
  return found ? found->size("main") : 0;
}

std::string tab_buttons(Name current) {
  constexpr double tab_width = 1.5, tab_height = 1.44, upper = -1.34, lower = height - 0.1;
  std::string text;
  for (const auto& [id, caption, icon, column, lower_row] : creative_tabs) {
    // The last column is moved 0.3 further right: 7 * 1.6 + 0.3 = 11.5.
    const double x = column * (tab_width + 0.1) + (column == 7 ? 0.3 : 0), y = lower_row ? lower : upper;
    const std::string back =
        cat("crafting_creative_", id == current ? "active" : "inactive", lower_row ? "_down" : "", ".png");
    const std::string tip = form_escape(S(caption));
    // A tab is two buttons, a large one with the background and the item image on top of it. Their
    // names differ by "_outer", and answer accepts both.
    text += cat("style[", id, "_outer;border=false;bgimg=", back, ";bgimg_pressed=", back, "]", "style[", id,
        ";border=false;bgimg=;bgimg_pressed=]", "button[", x, ",", y, ";", tab_width, ",", tab_height, ";", id,
        "_outer;]tooltip[", id, "_outer;", tip, "]", "item_image_button[", x + 0.25, ",", y + 0.25, ";1,1;", icon, ";",
        id, ";]tooltip[", id, ";", tip, "]");
  }
  return text;
}

std::string items(Player player, const Place& place) {
  // The result of the search is used unchecked, so page must be the id of one of creative_tabs.
  const auto caption = std::ranges::find(creative_tabs, place.page, &CreativeTab::id)->caption;
  // With 100 stacks and start_i 45 this is page 45 / 45 + 1 = 2 of (100 + 44) / 45 = 3. An empty
  // list still counts as one page.
  const int page = place.start_i / on_page + 1, pages = std::max(1, (place.inv_size + on_page - 1) / on_page);
  return cat(kyr_formspec::label(edge, edge, S(caption)), kyr_formspec::get_itemslot_bg_v4(edge, 0.875, columns, rows),
      "list[", list_place(player), ";main;", edge, ",0.875;", columns, ",", rows, ";", place.start_i, "]", "label[",
      right, ",4.625;", form_escape(S("@1 / @2", page, pages)), "]", "image_button[", right,
      ",4.875;1,1;crafting_creative_prev.png^[transformR270;creative_prev;]", "image_button[", right,
      ",5.875;1,1;crafting_creative_next.png^[transformR270;creative_next;]");
}

std::string own_inventory(Player player) {
  constexpr double model = edge + 3 * slot, top = edge + 0.25;
  constexpr Shortcut achievements{"__kyr_achievements", "kyr_achievements_button.png", "Advancements"},
      stack_size{"__switch_stack", "default_apple.png", "Switch stack size"};
  // The three rows begin at slot 9, because the first nine slots are drawn below on all pages by
  // set_creative_formspec.
  std::string text = slots("main", edge, 3.375, columns, 3, columns) + player_model(player, model, top, 2.25, 2.25);
  text += worn_slot(player, shield, edge + 0.5 * slot, top + slot / 2);
  text += worn_slot(player, helmet, model - slot, top) + worn_slot(player, chestplate, model - slot, top + slot);
  text += worn_slot(player, leggings, model + 2 * slot, top) + worn_slot(player, boots, model + 2 * slot, top + slot);
  double y = edge;
  for (const Shortcut& to : {recipe_book, help, achievements, stack_size, skins}) {
    text += shortcut(to, right, y);
    if (to.field == stack_size.field && player.meta().whole(switch_stack) != 1)
      text += cat(
          "label[", right + 0.3, ",", y + 0.5, ";", form_escape(colored("#FFFFFF", std::to_string(full_stacks))), "]");
    y += 1.2;
  }
  return text;
}

bool answer(Player player, const std::string& form, const FormFields& fields) {
  if (!form.empty() || fields.quit() || !is_creative(player.name())) return false;
  Place& place = state->players[player.name()];
  // The search field can arrive together with a pressed button, so the order of the branches
  // matters: a tab wins over typed text, and paging keeps the list as it is.
  const bool back = fields.has("creative_prev"), ahead = fields.has("creative_next"), typed = fields.has("search");
  const auto tab = std::ranges::find_if(creative_tabs, [&](const CreativeTab& tab) {
    return fields.has(tab.id.text()) || fields.has(cat(tab.id, "_outer"));
  });
  const bool new_search = tab != std::end(creative_tabs) && tab->id == "nix";
  if (tab != std::end(creative_tabs)) {
    // Pressing the open tab again changes nothing, except for the search tab, which goes back to
    // the whole catalogue.
    if (tab->id == place.page && !new_search) return false;
    if (tab->id != "inv") fill(player, catalogue(new_search ? "all" : tab->id));
    place.page = tab->id;
  } else if (typed && !back && !ahead) {
    fill_by_text(player, fields["search"]);
    place.page = "nix";
  } else if (fields.has("__switch_stack")) {
    player.meta().set(switch_stack, player.meta().whole(switch_stack) == 1 ? full_stacks : 1);
  }

  // Paging past an end stays on the page. With 100 stacks, ahead from 90 gives 135 and returns to
  // 90; back from 0 gives -45 and returns to 0. Anything other than paging starts at 0.
  int start = back ? place.start_i - on_page : ahead ? place.start_i + on_page : 0;
  if (start < 0) start += on_page;
  place.inv_size = size_of(player, place.page);
  if (start >= place.inv_size) start -= on_page;
  // For an empty list the step above leaves -45, which becomes 0 here.
  place.start_i = start < 0 || start >= place.inv_size ? 0 : start;
  place.filter = typed && !new_search ? fields["search"] : "";
  set_creative_formspec(player);
  return false;
}

int if_creative(Player player, int count) { return is_creative(player.name()) ? count : 0; }

// The list is an endless source.
void make_list(Player player) {
  // Nothing can be put in or moved about. The right to take is looked up at the moment of taking,
  // so a player who has left creative mode gets 0.
  create_detached(list_of(player),
      {
          .allow_move = [](Inventory&, Name, int, Name, int, int, Player) { return 0; },
          .allow_put = [](Inventory&, Name, int, const ItemStack&, Player) { return 0; },
          .allow_take =
              [](Inventory&, Name, int, const ItemStack&, Player taker) { return if_creative(taker, unlimited); },
      },
      player.name());
}

void make_trash() {
  // One slot serves all players. It is cleared as soon as something lands in it, and so is free
  // for the next stack.
  create_detached("trash",
      {
          .allow_put = [](Inventory&, Name, int, const ItemStack& stack,
                           Player player) { return if_creative(player, stack.count); },
          .on_put = [](Inventory& trash, Name list, int at) { trash.set(list, at, {}); },
      })
      .set_size("main", 1);
}

void take_full_stack(Player player, Inventory& inventory, const InventoryAction& action) {
  // Moves within the inventory don't count, just stacks put into main, wherever they come from.
  if (action.kind != InventoryAction::put || action.to_list != "main" || !is_creative(player.name())) return;
  if (player.meta().whole(switch_stack) != full_stacks) return;
  ItemStack stack = inventory.get("main", action.to_slot);
  // The stack already lies in the slot and is raised to the item's own maximum, so an item that
  // stacks to 16 becomes 16 and not 64.
  stack.count = stack.stack_max();
  inventory.set("main", action.to_slot, stack);
}

}  // namespace

void set_creative_formspec(Player player) {
  const auto found = state->players.find(player.name());
  // Without a Place, which prepare_creative makes, nothing is shown.
  if (found == state->players.end()) return;
  Place& place = found->second;
  // The list is filled when the screen is first built after joining, from the page and filter kept
  // in Place. Later changes of page are filled by answer.
  if (!std::exchange(place.is_filled, true)) {
    if (place.page == "nix") fill_by_text(player, place.filter);
    else if (place.page != "inv") fill(player, catalogue(place.page));
    place.inv_size = size_of(player, place.page);
  }
  place.last_touch_enabled = player.touch();
  std::string text = cat("form_version[4]size[", width, ",", height, "]no_prefix[]",
      place.last_touch_enabled ? "padding[-0.015,-0.015]" : "", kyr_vars::gui_nonbg, kyr_vars::gui_bg_color,
      "background9[0,0;", width, ",", height, ";kyr_base_textures_background9.png;false;7]", tab_buttons(place.page));
  text += place.page == "inv" ? own_inventory(player) : items(player, place);
  text += slots("main", edge, 7.375, columns, 1);
  text += kyr_formspec::get_itemslot_bg_v4(
      right, 7.375, 1, 1, kyr_formspec::itemslot_border_size, "crafting_creative_trash.png");
  text += cat("list[detached:trash;main;", right, ",7.375;1,1;]");
  if (place.page == "nix")
    text += cat("field[5.5,0.125;5.5,0.6;search;;", form_escape(place.filter), "]field_close_on_enter[search;false]",
        "field_enter_after_edit[search;true]focus[search]");
  // The order of the rings decides where a shift-click sends a stack: from the creative list into
  // main, and from main onwards, with the trash as the last stop after armour and offhand.
  text += cat("listring[", list_place(player), ";main]listring[current_player;main]");
  if (place.page == "inv") text += "listring[current_player;armor]listring[current_player;offhand]";
  text += "listring[detached:trash;main]";
  set_inventory_form(player, text);
}

void prepare_creative(Player player) {
  // A value never set reads as 0, so new players start with full stacks, while a chosen 1 is kept.
  if (player.meta().whole(switch_stack) == 0) player.meta().set(switch_stack, full_stacks);
  make_list(player);
  // The list has just been made anew and is empty, so it must be filled again, though page and
  // filter stay. This line also creates the Place of a new player.
  state->players[player.name()].is_filled = false;
}

void load_creative() {
  make_trash();
  on_form.add(answer);
  on_inventory_action.add(take_full_stack);
  // Rebuilds the screen when a creative player's touch state differs from the one it was built
  // for. Building stores the new state, so this happens once for each change.
  on_step.add([] {
    for (const Player player : players()) {
      const auto place = state->players.find(player.name());
      if (place != state->players.end() && place->second.last_touch_enabled != player.touch() &&
          is_creative(player.name()))
        set_creative_formspec(player);
    }
  });
}

}  // namespace tarnwick::kyr_inventory
