// The water of pools. It never flows; its top layer shows a surface, and all below it can hardly be seen.
#include "player_info/player_info.h"
#include "tulm_node_update/tulm_node_update.h"
#include "zadevarur/nodes/nodes.h"

namespace lumquist::br_core {
namespace {

constexpr Name body = "br_core:water_source", top_layer = "br_core:water_source_top";

// How far a player has got between two step sounds. A new record starts at 1, so its first step
// sound can come once a bit more than 0.7 seconds have been counted down.
struct Splash {
  double time = 1;
  bool in_water = false, can_play = false;
};
struct Splashes {
  std::map<Object, Splash> splashes;
};
PerGame<Splashes> splashing;

// Any node in the group counts, so another liquid above makes the water take the form of the body,
// too.
bool is_liquid(Pos pos) { return group(node_name(pos), "liquid") > 0; }

// Takes the form that suits what is above. False: it has it already.
bool suit(Pos pos) {
  const Name form = is_liquid(pos.above()) ? body : top_layer;
  // The swap comes only when the form differs, so a repeated call on settled water changes nothing
  // and answers false.
  return node_name(pos) != form && swap_node(pos, {form});
}

// Entering water sounds at once; moving on in it sounds again at intervals. The entry sound leaves
// time and can_play alone, so both kinds can come in the same step.
void step_water(double seconds) {
  constexpr Sound step_sound{"br_water_step", 0.2};
  for (const Player player : std::vector(players())) {
    Splash& splash = splashing->splashes[player];
    const bool was_in_water = splash.in_water;
    // The tested point is 0.2 above the player's position, so the node there decides, not the one
    // just below the feet.
    splash.in_water = is_liquid(node_at(player.pos() + Vec{0, 0.2, 0}));
    if (splash.in_water && !was_in_water) play_sound(step_sound, {.object = player}, true);
    const auto* const record = player_info::get(player);
    if (splash.can_play && splash.in_water && record && record->is_moving) {
      play_sound(step_sound, {.object = player}, true);
      play_sound(step_sound, {.pos = player.pos()}, true);
      // From 1.2 the time must fall below 0.3, so a little over 0.9 seconds of other steps pass
      // before can_play is set again. Standing still doesn't stop the count.
      splash.time = 1.2;
      splash.can_play = false;
    } else if ((splash.time -= seconds) < 0.3) {
      splash.can_play = true;
    }
  }
}

}  // namespace

void load_water() {
  const bool dev = vars().dev_mode;
  const auto top = [](const char* color, int opacity) {
    return aligned(see_through(cat("(", over(fill(plain, color), fill(dirt_2, "#ffffff03")), ")"), opacity));
  };
  ItemDef def{
      .description = "Water Source",
      .groups =
          with_dev_dig({{"nature", 1}, {"water_source", 1}, {"liquid", 3}, {"water", 3}, {"dynamic_source", 1}}, 2),
      .draw = Draw::liquid,
      .tiles = {top("#3383a6", dev ? 20 : 0), nothing_seen},
      .alpha = Alpha::blend,
      .tint = 0xC8233E6C,
      .light_passes = true,
      .walkable = false,
      .pointable = vars().nodes_pointable,
      .ground_content = false,
      .liquid_range = 0,
      .renewable = false,
      .move_resistance = 0,
      .liquid_movement = true,
      .fields = {tulm_node_update::_on_node_update([](const tulm_node_update::Update& update) -> Value {
        return suit(update.pos) ? Value(true) : Value();
      })},
  };
  register_node(body, def);
  def.tiles = {top("#4ab", 225), nothing_seen};
  // Set after the body is registered, so only the top layer suits itself when it is constructed.
  // Node updates do it for both.
  def.on_construct = suit;
  // An empty setting counts as fancy, a missing one doesn't. The box then ends at 6 of 8
  // sixteenths, which makes the surface 14 sixteenths high.
  if (const auto style = settings().get("leaves_style"); style && (*style == "fancy" || style->empty())) {
    def.draw = Draw::boxes;
    def.node_box = {sixteenths(-8, -8, -8, 8, 6, 8)};
  }
  register_node(top_layer, def);

  on_step.add(step_water);
  on_leave.add([](Player player) { splashing->splashes.erase(player); });
}

}  // namespace lumquist::br_core
