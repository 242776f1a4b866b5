/*
 * Divides the world's height into dimensions and tells the registered callbacks when a player
 * passes from one to another. The bounds come from kyr_vars; y_to_layer turns a height into a
 * dimension, and most other questions rest on it, while is_in_void tests the bounds itself and
 * more strictly. The state keeps the last dimension by player: joining sets it, and polls and
 * glances compare against it. dimension_change tells and then stores, so a move that was reported
 * directly isn't noticed a second time.
 */
#include "kyr_worlds/kyr_worlds.h"
#include "engine/client/seen.h"

namespace tarnwick::kyr_worlds {
namespace {

using kyr_vars::vars;

constexpr int safe_void = 64;      // so deep the void doesn't kill yet
constexpr int above_nether = 128;  // the void above its roof still belongs to the underworld

struct State {
  std::map<std::string, Name> last;  // by player
  double since_poll = 0;
};
PerGame<State> state;

void notice(Player player) {
  const Name now = pos_to_dimension(player.pos());
  if (state->last[player.name()] != now) dimension_change(player, now);
}

// Players who wandered into another dimension by themselves are noticed within a second.
void poll(double seconds) {
  // The time starts again from 0 after a poll, so even a very long step causes just one.
  if ((state->since_poll += seconds) < 1) return;
  for (const Player& player : players()) notice(player);
  state->since_poll = 0;
}

std::string region(Vec pos) {
  const Name dimension = pos_to_dimension(pos);
  if (dimension == nether) return "in the Nether";
  if (dimension == end) return "in the End";
  return dimension == overworld ? "in the Overworld" : "in the void";
}

void load() {
  engine::region_called.replace(region);
  on_step.add(poll);
  on_glance.add(notice);
  // Without this the first poll would take joining for a change of dimension.
  on_join.add([](Player player) { state->last[player.name()] = pos_to_dimension(player.pos()); });
}

const Module module{"kyr_worlds", {.needs = {"kyr_init"}}, load};

}  // namespace

constinit Callbacks<DimensionChange> registered_on_dimension_change;

Layer y_to_layer(double y) {
  const auto& v = vars();
  // The overworld has no upper end here. With its bottom at -62, height 40 is layer 102.
  if (y >= v.mg_overworld_min) return {y - v.mg_overworld_min, overworld};
  if (y >= v.mg_nether_min && y <= v.mg_nether_max + above_nether) return {y - v.mg_nether_min, nether};
  if (y >= v.mg_end_min && y <= v.mg_end_max) return {y - v.mg_end_min, end};
  return {{}, void_};
}

Name pos_to_dimension(Vec pos) { return y_to_layer(pos.y).dimension; }

std::optional<double> layer_to_y(double layer, Name dimension) {
  if (dimension == overworld) return layer + vars().mg_overworld_min;
  if (dimension == nether) return layer + vars().mg_nether_min;
  if (dimension == end) return layer + vars().mg_end_min;
  return {};
}

InVoid is_in_void(Vec pos) {
  const auto& v = vars();
  const double y = pos.y;
  const int nether_top = v.mg_nether_max + above_nether;
  // Both ends are excluded: a height exactly on a bound is in the void here, though y_to_layer
  // still gives it to the dimension.
  const auto inside = [y](int low, int high) { return y > low && y < high; };
  if (inside(v.mg_overworld_min, v.mg_overworld_max) || inside(v.mg_nether_min, nether_top) ||
      inside(v.mg_end_min, v.mg_end_max))
    return {false, false};
  // Only the stretch right below the overworld is spared; just above the End's roof the void is
  // deadly at once.
  if (inside(v.mg_end_max, v.mg_overworld_min)) return {true, y < v.mg_overworld_min - safe_void};
  if (inside(nether_top, v.mg_end_min)) return {true, inside(nether_top + safe_void, v.mg_end_min - safe_void)};
  // What is left is below the underworld, above the overworld, or exactly on a bound. Only far
  // below the underworld does it kill.
  return {true, y < v.mg_nether_min - safe_void};
}

bool has_weather(Vec pos) { return pos.y >= vars().mg_overworld_min - safe_void && pos.y <= vars().mg_overworld_max; }
bool has_dust(Vec pos) { return pos.y >= vars().mg_nether_min - 10 && pos.y <= vars().mg_nether_max + 138; }

bool compass_works(Vec pos) {
  const Name dimension = pos_to_dimension(pos);
  return dimension == overworld || (dimension == void_ && has_weather(pos));
}
bool clock_works(Vec pos) { return compass_works(pos); }

void dimension_change(Player player, Name dimension) {
  // Read before the callbacks and stored after them. Nothing is compared here, so calling this
  // twice tells it twice.
  const Name last = state->last[player.name()];
  for (const auto& f : registered_on_dimension_change.all()) f(player, dimension, last);
  state->last[player.name()] = dimension;
}

Clouds get_cloud_parameters() {
  Clouds clouds{.color = "#fff0f0e5", .height = *layer_to_y(127), .thickness = 4, .speed_x = -2, .speed_z = 0};
  if (map_setting("mg_name") == "valleys") {
    clouds.height = 384;
    clouds.thickness = 5;
    clouds.ambient = "#201060";
  }
  return clouds;
}

}  // namespace tarnwick::kyr_worlds
