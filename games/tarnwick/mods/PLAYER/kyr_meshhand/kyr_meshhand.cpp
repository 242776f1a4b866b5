#include "kyr_gamemode/kyr_gamemode.h"
#include "kyr_meshhand/kyr_meshhand.h"
#include "kyr_potions/kyr_potions.h"

namespace tarnwick::kyr_meshhand {
namespace {

struct State { const ToolCaps* survival = nullptr; };
PerGame<State> state;

// The hand digs everything once, but harvests only what is soft.
ItemDef hand(int speed_class, double reach, List<DigGroup> own_groups) {
  ToolCaps caps = *state->survival;
  caps.groups = own_groups;
  return {
      .groups = {{"dig_immediate", 3}, {"not_in_creative_inventory", 1}, {"dig_speed_class", speed_class}},
      .range = reach,
      .tool = keep(caps),
      .placement_prediction = Text(""),
      .on_drop = [](ItemStack& stack) { stack.clear(); },
      .draw = Draw::mesh,
      .mesh = "kyr_meshhand.b3d",
      .drop = nothing,
      .fields = {_kyr_diggroups({{"handy", 1, 1}, {"axey", 1, 1}, {"shovely", 1, 1}, {"hoey", 1, 1}, {"pickaxey", 1, 0}, {"swordy", 1, 0},
                                 {"swordy_cobweb", 1, 0}, {"shearsy", 1, 0}, {"shearsy_wool", 1, 0}, {"shearsy_cobweb", 1, 0}}),
                 _doc_items_create_entry(false)},
  };
}

void load() {
  state->survival = keep(ToolCaps{.interval = 0.25, .damage = {{"fleshy", 1}}});
  edit_item("").tool = state->survival;
  register_node("kyr_meshhand:hand_surv", hand(1, settings().number("kyr_hand_range", 4.5), {}));
  register_node("kyr_meshhand:hand_crea", hand(7, settings().number("kyr_hand_range_creative", 10), {{"creative_breakable", {settings().number("kyr_creative_dig_speed", 0.2)}, 0, 0}}));
  on_join.add([](Player player) {
    player.inventory().set_size("hand", 1);
    update_player(player);
  });
  kyr_gamemode::on_gamemode_change.add([](Player player) { update_player(player); });
}

const Module module{"kyr_meshhand", {.needs = {"kyr_gamemode"}}, load};

}  // namespace

constinit Replaceable<Name(Player)> hand_of{[](Player player) -> Name {
  return is_creative(player.name()) ? Name("kyr_meshhand:hand_crea") : Name("kyr_meshhand:hand_surv");
}};

const ToolCaps& survival_hand_tool_caps() { return *state->survival; }
void update_player(Player player) {
  player.inventory().set("hand", 1, kyr_potions::hf_update_internal(hand_of(player), player));
}

}  // namespace tarnwick::kyr_meshhand
