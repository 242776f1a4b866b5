// The inventory screens: one for survival, made of tabs, and one for creative players.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_inventory {

// After a change of what the screen shows. The second one sees to the hand, too.
void update_inventory_formspec(Player player);
void update_inventory(Player player);

// A tab of the survival screen. Wrong ones throw.
struct SurvivalTab {
  Name id{};
  Text description{};
  Name item_icon{};
  Handler<std::string(Player)> build{};               // its form elements
  Handler<void(Player, const FormFields&)> handle{};  // what is pressed while it is shown
  Handler<bool(Player)> access{};                     // not given: everybody may see it
  bool show_inventory = true;                         // below it
};
void register_survival_inventory_tab(const SurvivalTab& tab);
const std::vector<SurvivalTab>& registered_survival_inventory_tabs();

std::string build_survival_formspec(Player player);
void set_creative_formspec(Player player);

}  // namespace tarnwick::kyr_inventory
