#include "kyr_inventory/kyr_inventory.h"

namespace tarnwick::kyr_inventory {
namespace {

struct State { std::vector<SurvivalTab> tabs; };
PerGame<State> state;

const Module module{"kyr_inventory"};

}  // namespace

void update_inventory_formspec(Player) {}
void update_inventory(Player) {}
void register_survival_inventory_tab(const SurvivalTab&) {}
const std::vector<SurvivalTab>& registered_survival_inventory_tabs() { return state->tabs; }
std::string build_survival_formspec(Player) { return ""; }
void set_creative_formspec(Player) {}

}  // namespace tarnwick::kyr_inventory
