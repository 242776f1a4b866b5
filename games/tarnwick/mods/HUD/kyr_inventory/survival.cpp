// survival.cpp: the screen of those who aren't in creative mode, made of tabs.
#include "kyr_formspec/kyr_formspec.h"
#include "kyr_inventory/parts.h"
#include "kyr_player/kyr_player.h"
#include "kyr_skins/kyr_skins.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_inventory {
namespace {

// Tab buttons are 1.5 wide and 0.1 apart, so seven end at 11.1 on a form 11.75 wide. An eighth
// would end at 12.7, outside of it.
constexpr std::size_t most_tabs = 7;
constexpr int own_grid = 2;                  // the crafting grid without a table is so many slots wide and high
// Nine slots, each 1 wide, reach from 0.375 to 11.375, which leaves the same edge on the right of
// the form.
constexpr double edge = 0.375, slot = 1.25;  // from one slot to the next

// In the order of registration, which is also that of the buttons from left to right. The first
// tab is the one to fall back on.
struct State {
  std::vector<SurvivalTab> tabs;
};
PerGame<State> state;
// Unset until the player first presses a tab button.
constexpr Field<Name> current_tab{"kyr_inventory:tab"};

bool may_see(const SurvivalTab& tab, Player player) { return !tab.access || tab.access(player); }
// Who has chosen nothing gets "main", and an id that isn't registered leads to the first tab. So
// there must be at least one, which load_survival sees to. The reference points into the list of
// tabs; don't keep it across a registration.
const SurvivalTab& tab_of(Player player) {
  const Name* id = player[current_tab];
  const auto found = std::ranges::find(state->tabs, id ? *id : Name("main"), &SurvivalTab::id);
  return found == state->tabs.end() ? state->tabs.front() : *found;
}

// The row sits above the form: from y = -1.34 it reaches down to 0.1 and so overlaps the upper
// edge a little. The item button has no border or background of its own, so that the picture drawn
// before it shows as the tab; at 1 wide with 0.25 on either side it is centred in it.
std::string tab_buttons(const SurvivalTab& current) {
  constexpr double width = 1.5, height = 1.44, y = -1.34;
  std::string text;
  for (double x = 0; const SurvivalTab& tab : state->tabs) {
    const std::string field = cat("tab_", tab.id);
    const char* back = tab.id == current.id ? "crafting_creative_active.png" : "crafting_creative_inactive.png";
    text += cat("style[", field, ";border=false;bgimg=;bgimg_pressed=]image[", x, ",", y, ";", width, ",", height, ";",
        back, "]", "item_image_button[", x + 0.25, ",", y + 0.25, ";1,1;", tab.item_icon, ";", field, ";]", "tooltip[",
        field, ";", form_escape(tab.description), "]");
    x += width + 0.1;
  }
  return text;
}

// From left to right: armor, model, off-hand and crafting, at x = 0.375, 1.625, 5.375 and 6.625.
// The boots are three slots below the helmet, at 4.125, level with the off-hand and the shortcuts.
// In the ring of lists at the end, "main" stands between all others, so that a click with shift on
// something worn or in the grid leads to the pockets and not to the next list.
std::string main_tab(Player player) {
  constexpr double model = edge + slot, off_hand = model + 3.75, crafting = off_hand + slot, bottom = edge + 3 * slot;
  std::string text = player_model(player, model, edge, 3.5, 4.75);
  for (const Worn worn : {helmet, chestplate, leggings, boots})
    text += worn_slot(player, worn, edge, edge + (worn - helmet) * slot);
  text += worn_slot(player, shield, off_hand, bottom);
  text += cat(kyr_formspec::label(crafting, edge, S("Crafting")),
      slots("craft", crafting, edge + 0.5, own_grid, own_grid), "image[", crafting + 2 * slot, ",", edge + 1.125,
      ";1,1;crafting_formspec_arrow.png]", slots("craftpreview", crafting + 3 * slot, edge + 1.125, 1, 1));
  constexpr Shortcut achievements{"__kyr_achievements", "kyr_achievements_button.png", "Achievements"};
  // x moves on even if a shortcut comes back empty, so the achievements stay in their place when
  // there are no skins.
  for (double x = crafting; const Shortcut& to : {recipe_book, help, skins, achievements})
    text += shortcut(to, std::exchange(x, x + slot), bottom);
  // What can be worn goes to the body first.
  for (const char* list : {"main", "armor", "main", "offhand", "main", "craft", "main"})
    text += cat("listring[current_player;", list, "]");
  return text;
}

// Handles the inventory screen, whose form name is empty. A lone tab has no buttons, and creative
// players have another screen, so both cases end at once. It returns false even after it has
// handled something.
bool answer(Player player, const std::string& form, const FormFields& fields) {
  if (!form.empty() || state->tabs.size() == 1 || is_creative(player.name())) return false;
  const auto pressed = std::ranges::find_if(state->tabs, [&](const SurvivalTab& tab) {
    return fields.has(cat("tab_", tab.id)) && may_see(tab, player);
  });
  if (pressed != state->tabs.end()) {
    // The choice has to be stored before the update, which builds the tab that tab_of finds.
    player.set(current_tab, pressed->id);
    update_inventory(player);
  }
  // Looked up after the switch, so a newly opened tab gets the very fields that opened it.
  const SurvivalTab& current = tab_of(player);
  if (may_see(current, player)) current.handle(player, fields);
  return false;
}

}  // namespace

// All checks come before the tab is added, so a refused one leaves the list as it was. Only the
// access function may be missing.
void register_survival_inventory_tab(const SurvivalTab& tab) {
  std::vector<SurvivalTab>& tabs = state->tabs;
  if (tabs.size() == most_tabs) throw std::runtime_error("Too many tabs registered!");
  if (tab.id.empty() || tab.description.empty() || tab.item_icon.empty() || !tab.build || !tab.handle)
    throw std::runtime_error(
        "A tab needs an id, a description, an icon, and functions that build it and handle its fields");
  // The id names the button's field and is what is stored for the player, so two tabs with one id
  // couldn't be told apart.
  if (std::ranges::count(tabs, tab.id, &SurvivalTab::id))
    throw std::runtime_error("Another tab exists with the same name!");
  tabs.push_back(tab);
}
const std::vector<SurvivalTab>& registered_survival_inventory_tabs() { return state->tabs; }

void shrink_grid(Player player) {
  // Screens are rebuilt for many reasons, even while the player is crafting at a table; the grid
  // must then stay at 3x3.
  if (is_form_open(player, crafting_table_form)) return;
  Inventory& inventory = player.inventory();
  // The items have to be moved out before the list is cut, or those in slots 5 to 9 would be lost.
  // A grid of 4 slots already has the right size, and what lies in it stays.
  if (inventory.size("craft") > own_grid * own_grid) kyr_util::move_player_list(player, "craft");
  inventory.set_width("craft", own_grid);
  inventory.set_size("craft", own_grid * own_grid);
}

// The grid is made small first, since the main tab draws just 2x2 slots of it.
std::string build_survival_formspec(Player player) {
  shrink_grid(player);
  const SurvivalTab& tab = tab_of(player);
  std::string text = "form_version[4]size[11.75,10.9]";
  // Slots 0 to 8 are the hotbar, drawn at the bottom; the three rows above it start at 9.
  if (tab.show_inventory) text += slots("main", edge, 5.575, 9, 3, 9) + slots("main", edge, 9.525, 9, 1);
  text += tab.build(player);
  return state->tabs.size() == 1 ? text : text + tab_buttons(tab);
}

std::string slots(Name list, double x, double y, int w, int h, int first) {
  return kyr_formspec::slots("current_player", list, x, y, w, h, first);
}

// The form counts slots from 0 and the inventory from 1, hence first + 1. A helmet, with the value
// 1, is drawn as slot 1 and read from slot 2 of "armor"; the shield is the first slot of
// "offhand".
std::string worn_slot(Player player, Worn what, double x, double y) {
  static constexpr const char* names[] = {"helmet", "chestplate", "leggings", "boots", "shield"};
  const Name list = what == shield ? Name("offhand") : Name("armor");
  const int first = what == shield ? 0 : what;
  std::string text = slots(list, x, y, 1, 1, first);
  if (player.inventory().get(list, first + 1).empty())
    text += cat("image[", x, ",", y, ";1,1;kyr_inventory_empty_armor_slot_", names[what - helmet], ".png]");
  return text;
}

std::string player_model(Player player, double x, double y, double w, double h) {
  return cat("background9[", x, ",", y, ";", w, ",", h, ";kyr_inventory_background9.png;false;3]",
      kyr_player::get_player_formspec_model(player, x, y, w, h, "player_model"));
}

std::string shortcut(const Shortcut& to, double x, double y) {
  // Compares the text of the field names, not their addresses.
  if (std::string_view(to.field) == skins.field && !kyr_skins::are_known()) return "";
  return cat("image_button[", x, ",", y, ";1,1;", to.image, ";", to.field, ";]", "tooltip[", to.field, ";",
      form_escape(S(to.tooltip)), "]");
}

void load_survival() {
  // Goes through the same checks as any other tab, so it needs a handler even though that does
  // nothing.
  register_survival_inventory_tab({
      .id = "main",
      .description = S("Main Inventory"),
      .item_icon = "kyr_crafting_table:crafting_table",
      .build = main_tab,
      .handle = [](Player, const FormFields&) {},
  });
  on_form.add(answer);
}

}  // namespace tarnwick::kyr_inventory
