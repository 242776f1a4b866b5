// What follows from the bodies at each step: keys that go down and up, what players walk over,
// and who is heard walking.
#include <unordered_map>
#include "engine/base/per_game.h"
#include "engine/client/records.h"
#include "engine/server/play.h"
#include "engine/server/steps.h"

namespace engine {

constinit Callbacks<void(Player, Key)> on_press;
constinit Callbacks<void(Player, Key, double seconds)> on_hold, on_release;
constinit Callbacks<void(Pos, const Node&, Player)> on_walk;

namespace {

constexpr Key keys[] = {
    Key::jump, Key::right, Key::left, Key::dig, Key::place, Key::sneak, Key::aux1, Key::down, Key::up, Key::zoom};
// In microseconds, thus 0.6 seconds.
constexpr Micros walk_over_every = 600'000;

// since is indexed by the place in keys, not by the value of the key, and holds the step time at
// which that key went down.
struct Held {
  Controls controls;
  Micros since[std::size(keys)] = {};
};
struct HeldKeys {
  std::unordered_map<Object, Held> held;
  Micros until_walk_over = walk_over_every;
};
PerGame<HeldKeys> held_keys;

// Relies on the order of Key: the keys for moving come first and jump is the last of them.
bool moves(Key key) { return key <= Key::jump; }
// A tenth below the feet, so that the node stood on is found and not the one the feet are in.
Pos under(Object walker) { return node_at(walker.pos() - Vec{0, 0.1, 0}); }

void press(Player player, Held& held, std::size_t i) {
  held.since[i] = step_time();
  if (moves(keys[i])) close_inventory(player);
  on_press.run("on_press", player, keys[i]);
}

void run_keys(Player player, Held& held) {
  // The new state is stored before any callback runs.
  const Controls now = player.controls(), before = std::exchange(held.controls, now);
  if (now.bits == 0 && before.bits == 0) return;
  for (std::size_t i = 0; i < std::size(keys); ++i) {
    const Key key = keys[i];
    // A key that goes down gives on_press alone in that step; from the next step on it gives
    // on_hold, and on_release once it is up.
    if (now[key] && !before[key]) press(player, held, i);
    else if (now[key] || before[key])
      (now[key] ? on_hold : on_release)
          .run(
              now[key] ? "on_hold" : "on_release", player, key, static_cast<double>(step_time() - held.since[i]) / 1e6);
  }
}

}  // namespace

void run_keys() {
  auto& held = held_keys->held;
  // Players who are gone lose their entry without an on_release, even with keys down.
  std::erase_if(held, [](const auto& of) { return !of.first; });
  // Goes over a copy, since callbacks may change who is in the game.
  for (const Player player : std::vector(players())) run_keys(player, held[player]);
}

void press_keys(Player player) {
  Held& held = held_keys->held[player];
  const Controls now = player.controls();
  for (std::size_t i = 0; i < std::size(keys); ++i) {
    if (!now[keys[i]] || held.controls[keys[i]]) continue;
    // Marked as held right away, so that run_keys reports on_hold next and not a second press.
    held.controls.set(keys[i]);
    press(player, held, i);
  }
}

void release_keys(Player player) {
  Held& held = held_keys->held[player];
  const Controls now = player.controls();
  for (std::size_t i = 0; i < std::size(keys); ++i) {
    if (now[keys[i]] || !held.controls[keys[i]]) continue;
    // Cleared for the same reason: run_keys would report the release again.
    held.controls.set(keys[i], false);
    on_release.run("on_release", player, keys[i], static_cast<double>(step_time() - held.since[i]) / 1e6);
  }
}

void run_footsteps() {
  for (const Object walker : take_footsteps()) {
    const Sound& step = def_at(under(walker)).sounds.footstep;
    if (walker && !step.name.empty()) play_sound(step, {.pos = walker.pos()}, true);
  }
}

void run_walk_over(double seconds) {
  if ((held_keys->until_walk_over -= to_micros(seconds)) > 0) return;
  // What ran over is dropped. With steps of 0.25 seconds it fires at the third, after 0.75, and a
  // single long step fires once.
  held_keys->until_walk_over = walk_over_every;
  for (const Player player : std::vector(players())) {
    const Pos pos = under(player);
    // Read once, so on_walk gets the node that was walked on even if its own handler has replaced
    // it.
    const Node node = get_node(pos);
    if (const auto& handler = item_def(node).on_walk_over)
      guarded("on_walk_over of", node.name, [&] { handler(pos, node, player); });
    on_walk.run("on_walk", pos, node, player);
  }
}

}  // namespace engine
