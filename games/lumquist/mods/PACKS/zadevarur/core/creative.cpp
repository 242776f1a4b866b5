// Creative mode, player by player, and the hands with and without it.
#include "zadevarur/core/inventory.h"
#include "zadevarur/parts.h"

namespace lumquist::br_core {
namespace {

// Names both the entry in the player's metadata and the privilege to switch.
constexpr const char key[] = "creative";
constexpr Name creative_hand = "br_core:creative_hand";

bool has_flag(Player player) { return player.meta().text(key) == "true"; }

// Item definitions hold a pointer to their capabilities, so these have to outlive the call. That
// is what keep is for.
const ToolCaps* caps_of(const List<DigGroup>& groups) {
  return keep(ToolCaps{.interval = 0.5, .damage = {{"fleshy", 1}}, .groups = groups});
}

void define_hands() {
  constexpr double far = 10;
  // The item with the empty name is the bare hand. It reaches further in developer mode alone,
  // while the creative hand has the long reach in any world.
  ItemDef& bare = edit_item("");
  bare.wield_image = "blank.png";
  bare.wield_scale = Vec{3, 3, 5};
  bare.tool = caps_of(hand_def().groupcaps);
  if (vars().dev_mode) bare.range = far;
  register_tool(creative_hand,
      ItemDef{
          .wield_image = bare.wield_image,
          .wield_scale = bare.wield_scale,
          .range = far,
          .tool = caps_of(hand_def().groupcaps_creative),
      });
}

bool may_switch(Player player) { return has_privilege(player.name(), key); }
bool builds_levels() { return vars().mapgen == "flat"; }  // in a world without portals

// Who may not switch it is in the mode of the world.
void keep_to_rights(Player player, bool is_new) {
  // The stored choice counts only for someone who has been here before and has the privilege. All
  // others get the mode of the world, and a flat world puts everyone in creative mode.
  const bool chose = !is_new && may_switch(player);
  // Forced, because a newcomer's missing flag already reads as off: without it set_creative would
  // return early, and they would get neither slots nor form.
  set_creative(player, builds_levels() || (chose ? has_flag(player) : is_creative("")), true);
}

void tell_of_portals(Player player) {
  if (!has_flag(player) || builds_levels()) return;
  tell(player.name(),
      may_switch(player)
          ? S("Creative mode is on, and portals are asleep: say /creative off").str()
          : S("Creative mode is on, and portals are asleep: the relocator leads to other levels").str());
}

CommandAnswer switch_creative(const std::string& caller, const std::string& parameter) {
  const Player player = find_player(caller);
  // Stands before the check for on and off, since it changes the warning and not the mode.
  if (player && parameter == "ignore") {
    player.meta().set("seen_creative_warning", "true");
    return {true, "Never showing creative warning again."};
  }
  if (!player || (parameter != "on" && parameter != "off"))
    return {false, "Error: Please use [/creative on] or [/creative off]."};
  set_creative(player, parameter == "on");
  tell_of_portals(player);
  return {true, cat("Set creative ", parameter, " for ", caller, ".")};
}

}  // namespace

// The bare hand can name these groups, but has no times to dig them in.
HandDef hand_def() {
  return {
      .groupcaps = {{"oddly_breakable_by_hand"}, {"cracky"}, {"dig_immediate"}},
      .groupcaps_creative = {{"oddly_breakable_by_hand", {0.1, 0.3, 2}}, {"cracky", {0.5, 0.8, 2}},
          {"dig_immediate", {0.5, 0.5, 0}}},
  };
}

// What lies in the list "hand" replaces the bare hand. An empty stack brings the bare one back.
void set_creative_hand(Player player, bool on) {
  Inventory& own = player.inventory();
  own.set_size("hand", 1);
  own.set("hand", 1, on ? ItemStack(creative_hand) : ItemStack());
}

void set_creative(Player player, bool on, bool force) {
  if (!force && has_flag(player) == on) return;
  // The flag has to be written first: update_player_formspec asks is_creative, which reads it.
  player.meta().set(key, on ? "true" : "");
  set_creative_hand(player, on);
  update_player_formspec(player);
}

void load_creative() {
  // Read before the function is replaced, as the new one answers the empty name with this value.
  const bool of_world = is_creative("");
  is_creative.replace([of_world](const std::string& name) {
    if (name.empty()) return of_world;
    const Player player = find_player(name);
    // A player who isn't in the game is not in creative mode, even if the world is.
    return player && has_flag(player);
  });
  define_hands();
  on_join.add([](Player player, std::optional<long long> last_login) {
    // Settles the mode first, since the message depends on the flag it leaves.
    keep_to_rights(player, !last_login);
    tell_of_portals(player);
  });
  // Answering true keeps the placed item from being used up. Whatever isn't a player is sorted out
  // before its name is asked for.
  on_place.add([](Pos, const Node&, Object placer) { return placer.is_player() && is_creative(placer.name()); });
  register_privilege(key,
      {
          .description = S("Lets players change their creative status"),
          .on_revoke =
              [](const std::string& name, const std::string&) {
                // Changes the mode at once for those who are in the game. Whoever is away isn't
                // found here, and on_join does the same when they come back.
                if (const Player player = find_player(name)) keep_to_rights(player, false);
              },
      });
  register_command("creative",
      {
          .parameters = "on|off",
          .description = S("Turns on or off some features"),
          .privileges = {"creative"},
          .run = switch_creative,
      });
}

}  // namespace lumquist::br_core
