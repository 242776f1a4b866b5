/*
 * Keeps for each player the list of modifiers at work and sets their field of view from it. A
 * modifier has to be registered before it can be applied. Applying works on the view the player
 * has at that moment, while removing puts the view together anew from the modifiers that are left,
 * in the order in which they came. Both start from `applied_to`, so they do nothing for a player
 * without a list, which exists from joining to leaving.
 */
#include "kyr_fovapi/kyr_fovapi.h"

namespace tarnwick::kyr_fovapi {
namespace {

struct State {
  std::map<Name, Modifier> registered;
  std::map<std::string, std::vector<Name>> applied;  // by player, in the order in which they came
};
PerGame<State> state;

// Nothing for players who have left.
std::vector<Name>* applied_to(Player player) {
  const auto found = state->applied.find(player.name());
  return player && found != state->applied.end() ? &found->second : nullptr;
}

// Factors multiply. The first angle multiplies as well, each further one is averaged with what is there.
Player::Fov combined(const std::vector<Name>& modifiers) {
  Player::Fov fov{1, true};
  for (const Name name : modifiers) {
    const Modifier& modifier = state->registered[name];
    // Bow 0.8 and then an angle of 70 make 56; another angle of 40 would bring that to 48.
    if (modifier.is_multiplier || fov.is_factor) fov.value *= *modifier.fov_factor;
    else fov.value = (fov.value + *modifier.fov_factor) / 2;
    if (!modifier.is_multiplier) fov.is_factor = false;
  }
  return fov;
}

const Modifier* exclusive_one(const std::vector<Name>& modifiers) {
  for (const Name name : modifiers)
    if (const Modifier& modifier = state->registered[name]; modifier.exclusive) return &modifier;
  return nullptr;
}

const Module module{
    "kyr_fovapi", {}, [] {
      on_join.add([](Player player) { state->applied[player.name()].clear(); });
      on_leave.add([](Player player) { state->applied.erase(player.name()); });
      on_respawn.add([](Player player) {
        remove_all_modifiers(player);
        return false;
      });
    }};

}  // namespace

void register_modifier(const Modifier& modifier) {
  const auto number = [](const Maybe<double>& value) { return value && std::isfinite(*value); };
  if (modifier.name.empty()) throw std::runtime_error("Modifier name must be a string");
  if (!number(modifier.fov_factor)) throw std::runtime_error("FOV factor must be a number");
  if (!number(modifier.time)) throw std::runtime_error("Transition time must be a number");
  if (modifier.reset_time && !number(modifier.reset_time))
    throw std::runtime_error("Reset time, if provided, must be a number");
  Modifier& stored = state->registered[modifier.name] = modifier;
  // Filled in here so that `remove_modifier` can read it without asking whether it was given.
  if (!stored.reset_time) stored.reset_time = stored.time;
}

void apply_modifier(Player player, Name name, std::optional<double> time) {
  std::vector<Name>* applied = applied_to(player);
  const auto found = state->registered.find(name);
  if (!applied || found == state->registered.end() || std::ranges::count(*applied, name) || exclusive_one(*applied))
    return;
  const Modifier& modifier = found->second;
  modifier.on_start(player);
  applied->push_back(name);
  const double factor = *modifier.fov_factor, seconds = time.value_or(*modifier.time);
  if (modifier.exclusive) {
    if (modifier.is_multiplier) player.set_fov({});
    return player.set_fov({factor, modifier.is_multiplier, seconds});
  }
  Player::Fov now = player.fov();
  // A value of 0 stands for no view set, and multiplying it would keep it 0, so counting starts
  // from 1.
  if (now.value == 0) now = {1, true};
  const bool multiplies = modifier.is_multiplier || now.is_factor;
  player.set_fov(
      {multiplies ? now.value * factor : (now.value + factor) / 2, modifier.is_multiplier && now.is_factor, seconds});
}

void remove_modifier(Player player, Name name, std::optional<double> time) {
  std::vector<Name>* applied = applied_to(player);
  if (!applied || !std::erase(*applied, name)) return;
  const Modifier modifier = state->registered[name];
  const double seconds = time.value_or(*modifier.reset_time);
  if (applied->empty()) {
    player.set_fov({0, false, seconds});
  } else if (const Modifier* exclusive = exclusive_one(*applied)) {
    // An exclusive one lets nothing come after it, so what was removed is older and had no part in
    // the present view.
    player.set_fov({*exclusive->fov_factor, exclusive->is_multiplier, 0});
  } else {
    Player::Fov left = combined(*applied);
    left.seconds = seconds;
    player.set_fov(left);
  }
  // Runs once the name is off the list and the new view is set.
  modifier.on_end(player);
}

void remove_all_modifiers(Player player) {
  std::vector<Name>* applied = applied_to(player);
  if (!applied) return;
  // The list is emptied before the first handler runs, and the loop goes over the old names, so a
  // handler that applies something doesn't disturb it.
  for (const Name name : std::exchange(*applied, {})) state->registered[name].on_end(player);
  player.set_fov({});
}

}  // namespace tarnwick::kyr_fovapi
