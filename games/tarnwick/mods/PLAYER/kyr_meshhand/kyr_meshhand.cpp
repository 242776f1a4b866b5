/*
 * Registers the bare hands as nodes and keeps the fitting one in each player's list "hand". load()
 * makes the survival capabilities first, because register_hand() copies them for each hand. With
 * known skins there is one node per entry of the skin list, otherwise two plain ones for the game
 * modes. hand_of() builds the same names again, and update_player() puts the result into the list
 * on joining and after a change of look or mode.
 */
#include "kyr_gamemode/kyr_gamemode.h"
#include "kyr_meshhand/kyr_meshhand.h"
#include "kyr_player/kyr_player.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_skins/kyr_skins.h"

namespace tarnwick::kyr_meshhand {
namespace {

struct State {
  const ToolCaps* survival = nullptr;
};
PerGame<State> state;

constexpr const char* prefix = "kyr_meshhand:";
constexpr Name plain_survival = "kyr_meshhand:hand_surv", plain_creative = "kyr_meshhand:hand_crea";

// The hands are nodes, so one could be set into the world; it is logged and taken out again as
// soon as it is constructed.
void refuse_place(Pos pos) {
  log_error("[kyr_meshhand] Trying to construct ", node_name(pos), " at ", pos);
  remove_node(pos);
}

// The hand digs everything once, but harvests only what is soft. In creative mode it reaches far and breaks at once.
void register_hand(Name name, const kyr_skins::HandSkin& skin, const std::string& id) {
  // A copy, since the creative groups below replace all the others and must not reach the shared
  // survival capabilities.
  ToolCaps caps = *state->survival;
  if (skin.creative) caps.groups = {{"creative_breakable", {settings().number("kyr_creative_dig_speed", 0.2)}, 0}};
  register_node(name,
      ItemDef{
          .groups = {{"dig_immediate", 3}, {"not_in_creative_inventory", 1},
              {"dig_speed_class", skin.creative ? 7 : 1}},
          .range = skin.creative ? settings().number("kyr_hand_range_creative", 10)
                                 : settings().number("kyr_hand_range", 4.5),
          .tool = keep(caps),
          .placement_prediction = Text(""),
          .on_drop = [](ItemStack& stack) { stack.clear(); },
          .draw = Draw::mesh,
          .tiles = {skin.texture},
          .mesh = skin.slim_arms ? "kyr_meshhand_female.b3d" : "kyr_meshhand.b3d",
          .alpha = Alpha::opaque,
          .light_passes = true,
          .drop = nothing,
          .on_construct = refuse_place,
          .fields = {_kyr_diggroups({{"handy", 1, 1}, {"axey", 1, 1}, {"shovely", 1, 1}, {"hoey", 1, 1},
                         {"pickaxey", 1, 0}, {"swordy", 1, 0}, {"swordy_cobweb", 1, 0}, {"shearsy", 1, 0},
                         {"shearsy_wool", 1, 0}, {"shearsy_cobweb", 1, 0}}),
              _kyr_hand_id(id), _doc_items_create_entry(false)},
      });
}

void load() {
  state->survival = keep(ToolCaps{.interval = 0.25, .damage = {{"fleshy", 1}}});
  edit_item("").tool = state->survival;
  // Asked here and again in hand_of(): both must take the same branch, or the list would get a
  // name that was never registered.
  if (kyr_skins::are_known()) {
    for (const kyr_skins::HandSkin& skin : kyr_skins::get_skin_list())
      register_hand(cat(prefix, skin.id), skin, skin.id);
    kyr_player::register_on_visual_change(update_player);
  } else {
    // Both plain hands carry the id "hand"; only their node names tell the modes apart.
    register_hand(plain_survival, {.texture = "character.png", .creative = false}, "hand");
    register_hand(plain_creative, {.texture = "character.png", .creative = true}, "hand");
  }
  on_join.add([](Player player) {
    // The list needs its one slot before update_player() can fill it.
    player.inventory().set_size("hand", 1);
    update_player(player);
  });
  kyr_gamemode::register_on_gamemode_change([](Player player) { update_player(player); });
}

const Module module{"kyr_meshhand", {.needs = {"kyr_gamemode", "kyr_player", "kyr_skins"}}, load};

}  // namespace

const ToolCaps& survival_hand_tool_caps() { return *state->survival; }

Name hand_of(Player player) {
  if (kyr_skins::are_known()) return cat(prefix, kyr_skins::get_node_id_by_player(player));
  return is_creative(player.name()) ? plain_creative : plain_survival;
}
void update_player(Player player) {
  player.inventory().set("hand", 1, kyr_potions::hf_update_internal(hand_of(player), player));
}

}  // namespace tarnwick::kyr_meshhand
