// How special nodes are placed, and what their places are like.
#pragma once
#include "engine/defs/clicked.h"
#include "kyr_damage/kyr_damage.h"

namespace tarnwick::kyr_util {

// Placing. Whether one of the positions is protected against the placer:
// then the log says so and it counts as a violation.
bool refuse_protected(const ItemStack& stack, Object placer, const Pointed& pointed);
// The click goes to the pointed node first, unless the player sneaks. No answer: go on with your own.
Answer call_on_rightclick(ItemStack& stack, Object player, const Pointed& pointed);
bool is_meant(Pos node, const ItemStack& held);  // a click there does something with that; see clicked_with
// The same for what is drawn, eaten, drunk or worn: it leaves the click only to a node that does something with it.
Answer call_if_meant(ItemStack& stack, Object player, const Pointed& pointed);
struct Clicked {
  Answer result;  // the stack as it is when nothing has handled the click
  bool handled;
};
Clicked handle_node_rightclick(ItemStack& stack, Object player, const Pointed& pointed);
// Trunks and the like lie along the axis of the face that they are placed at. The first one is a place handler.
Answer rotate_axis(ItemStack& stack, Object placer, const Pointed& pointed);
Answer rotate_axis_and_place(
    ItemStack& stack, Object placer, const Pointed& pointed, bool keep_stack = false, bool skip_rightclick = false);
// Stairs, slabs and trapdoors lie in the upper half of their node when the upper half of a side or an underside is
// pointed at. They face away from the placer: 0 to 3.
bool aims_high(Object placer, const Pointed& pointed);
int facing_from(Object placer, Pos pos);
int upside_down(int facing);  // and back
// Thin things such as chains point away from the block that they are placed against.
Answer place_away(ItemStack& stack, Object placer, const Pointed& pointed);
// A place handler for plants. The condition sees the node that the plant would stand in, and may give its byte.
struct PlantRule {
  bool allowed;
  Byte byte;
  PlantRule(bool allowed = false, Byte byte = Byte()) : allowed(allowed), byte(byte) {}
};
using PlaceHandler = Handler<Answer(ItemStack&, Object user, const Pointed&)>;
PlaceHandler generate_on_place_plant_function(
    Handler<PlantRule(Pos, const Node& pointed, ItemStack&, Object placer)> condition);
// Placing that doesn't take the place of the pointed node when `refuse` answers true for it, though that may be built
// over: it goes to the free node at its face.
Handler<Answer(ItemStack&, Object placer, const Pointed&, Byte)> bypass_buildable_to(Handler<bool(Name node)> refuse);
// Where the other half of a double chest stands, seen from its left or right half.
std::optional<Pos> get_double_container_neighbor_pos(Pos pos, int byte, bool left);
// The colours of a biome's plants and water, as numbers in their palettes.
struct PaletteIndexes {
  int grass = 0, foliage = 0, water = 0;
};
PaletteIndexes get_palette_indexes_from_pos(Pos pos);
int get_colorwallmounted_rotation(Pos pos);  // the byte without its colour
inline bool match_node_to_filter(Name node, const Filters& filter) { return matches(node, filter); }
int get_natural_light(Pos pos, double time_of_day = -1);  // now unless given; 0 where it isn't known

}  // namespace tarnwick::kyr_util
