// Creative mode, which each player has or hasn't, and what follows from it: hand, slots and inventory form.
#pragma once
#include "lumquist.h"

namespace lumquist::br_core {

void set_creative(Player player, bool on, bool force = false);  // force: also when it is so already
void set_creative_hand(Player player, bool on);
void update_player_formspec(Player player);
inline constexpr Name basic_items[] = {"br_core:relocator"};  // who isn't a developer can't get rid of them
bool is_basic(const ItemStack& stack);
void keep_or_drop(Player player, const ItemStack& stack);  // what has no room falls down, but no basic item
std::string get_inventory_list(double x, double y);        // for forms: the first six slots of their player

// What hands dig: the bare one, and that of creative mode.
struct HandDef {
  List<DigGroup> groupcaps, groupcaps_creative;
};
HandDef hand_def();

// The boxes that line an opening, for nodes that connect to what stands around them.
struct FrameFlags {
  double width = 0.5, length = 0.5, thickness = 0.125;
  bool inner = false;  // and a panel across it
  bool notop = false, nobottom = false, nofront = false, noleft = false, noback = false, noright = false;
};
Boxes get_full_frame(const FrameFlags& flags = {});

}  // namespace lumquist::br_core
