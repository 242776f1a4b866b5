/*
 * Makes players faster while the right keys are held, and charges them for the ground they cover.
 * On each step those who already run pay for the way since the last one, and then a run begins or
 * ends where the wish has changed. The entry in the map and the speed factor come and go together,
 * so the entry alone tells whether somebody sprints.
 */
#include "kyr_sprint/kyr_sprint.h"
#include "kyr_hunger/kyr_hunger.h"

namespace tarnwick::kyr_sprint {
namespace {

constexpr double faster = 1.3, least_food = 6;
constexpr const char* factor = "kyr_sprint:sprint";

struct Run {
  Vec pos;
  double nodes = 0;  // run since the last one that cost something
};
struct State {
  std::map<std::string, Run> running;
};
PerGame<State> state;

// Nobody runs on an empty stomach.
bool wants_to_run(Player player) {
  return player.holds(Key::aux1) && player.holds(Key::up) && !player.holds(Key::sneak) && player.health() > 0 &&
         kyr_hunger::get_hunger(player) > least_food;
}

void tire(Player player, Run& run) {
  // The position moves on for riders, too, so that the ride isn't charged once they get off.
  const Vec from = std::exchange(run.pos, player.pos());
  if (player.parent()) return;  // the horse runs
  run.nodes += distance(from, player.pos());
  // Whole nodes are charged and the fraction stays: 0.6 and then 0.7 make 1.3, of which 1 is paid
  // and 0.3 kept.
  const double whole = std::floor(run.nodes);
  if (whole < 1) return;
  kyr_hunger::exhaust(player.name(), kyr_hunger::EXHAUST_SPRINT * whole);
  run.nodes -= whole;
}

void begin(Player player) {
  state->running[player.name()] = {player.pos()};
  set_factor(player, Factor::speed, factor, faster);
}
void end(Player player) {
  state->running.erase(player.name());
  remove_factor(player, Factor::speed, factor);
}

void look_at_keys() {
  for (const Player player : players()) {
    const bool runs = wants_to_run(player);
    if (const auto run = state->running.find(player.name()); run != state->running.end()) tire(player, run->second);
    if (runs == is_sprinting(player.name())) continue;
    if (runs) begin(player);
    else end(player);
  }
}

void load() {
  on_step.add(look_at_keys);
  on_join.add(end);  // what made them faster when the game died is still there
  on_teleport.add([](Object object) {
    // Without this the jump would count as nodes run.
    const auto run = state->running.find(object.name());
    if (object.is_player() && run != state->running.end()) run->second.pos = object.pos();
  });
}

const Module module{"kyr_sprint", {.needs = {"kyr_hunger"}}, load};

}  // namespace

bool is_sprinting(const std::string& player) { return state->running.contains(player); }

}  // namespace tarnwick::kyr_sprint
