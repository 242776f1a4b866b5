// The relocator brings who is stuck to another place of the level, and who builds levels to another one.
#include "player_info/player_info.h"
#include "tulm_util/tulm_util.h"
#include "zadevarur/parts.h"

namespace lumquist::br_core {
namespace {

// Levels are drawn by their index, which starts at 1. If the draw hits the level to be avoided,
// the next index is taken, and the last one wraps around: with 3 levels, index 3 gives 3 % 3 + 1 =
// 1. With a single level there is no other, and it is returned.
int another_level(int than) {
  const int count = static_cast<int>(level_for_index().size()), index = random_int(1, count);
  const int level = *index_to_level(index);
  return level == than ? *index_to_level(index % count + 1) : level;
}

void relocate(ItemStack&, Object user) {
  const Player player(user);
  // The sneak key must be asked for here just as in why_not_relocated, or the reason given would
  // not match what happens.
  if (!player_info::get(player) || player.holds(Key::sneak)) return;
  // A player without a record is treated as being on level 0.
  const int here = br_spawn::recorded_level(player.name()).value_or(0);
  br_spawn::relocate_player(player, is_creative(player.name()) ? another_level(here) : here);
}

std::string why_not_relocated(Object user, const Pointed&) {
  return Player(user).holds(Key::sneak) ? "you hold the sneak key, and keys lets it go" : "";
}

}  // namespace

void load_relocator() {
  register_tool("br_core:relocator",
      ItemDef{
          .description = tulm_util::desc(S("Relocator"), "blue"),
          .groups = {{"relocator", 1}},
          .inventory_image = "br_use_when_stuck.png",
          .wield_image = "blank.png",
          .wield_scale = Vec{3, 5, 2},
          .tool = keep(ToolCaps{.damage = {{"fleshy", 1}}}),
          .on_place = relocate,
          .on_secondary_use = relocate,
          .fields = {why_in_vain(why_not_relocated)},
      });
}

}  // namespace lumquist::br_core
