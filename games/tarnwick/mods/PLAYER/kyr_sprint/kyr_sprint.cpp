#include "kyr_sprint/kyr_sprint.h"
#include "kyr_hunger/kyr_hunger.h"

namespace tarnwick::kyr_sprint {
namespace {

constexpr double faster = 1.3, least_food = 6;
constexpr const char* factor = "kyr_sprint:sprint";

struct State { std::set<std::string> running; };
PerGame<State> state;

// Nobody runs on an empty stomach.
bool wants_to_run(Player player) {
  return player.holds(Key::aux1) && player.holds(Key::up) && !player.holds(Key::sneak) && player.health() > 0 &&
         kyr_hunger::get_hunger(player) > least_food;
}

void look_at_keys() {
  for (const Player player : players()) {
    const bool runs = wants_to_run(player);
    if (runs == is_sprinting(player.name())) continue;
    if (runs) state->running.insert(player.name()), set_factor(player, Factor::speed, factor, faster);
    else state->running.erase(player.name()), remove_factor(player, Factor::speed, factor);
  }
}

void load() {
  on_step.add(look_at_keys);
  on_join.add([](Player player) { state->running.erase(player.name()), remove_factor(player, Factor::speed, factor); });
}

const Module module{"kyr_sprint", {.needs = {"kyr_hunger"}}, load};

}  // namespace

bool is_sprinting(const std::string& player) { return state->running.contains(player); }

}  // namespace tarnwick::kyr_sprint
