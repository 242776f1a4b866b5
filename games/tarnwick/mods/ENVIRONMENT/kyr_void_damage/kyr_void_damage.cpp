// kyr_void_damage.cpp: the depths of the void kill players and swallow everything else.
#include "kyr_spawn/kyr_spawn.h"
#include "kyr_util/kyr_util.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_void_damage {
namespace {

// The clock must pass half a second, not just reach it. If nothing softens the blows, 20 health
// last for five of them.
constexpr double period = 0.5, damage = 4;
// Gravity is set and given back under this same key; with another one the player would go on
// floating after the respawn.
constexpr const char* held = "kyr_void_damage:held";

struct State {
  double since_test = 0;
};
PerGame<State> state;

// Each entity carries its own clock, while the players share one.
constexpr Field<double> _void_timer{"_void_timer"};

bool is_lost(Object object) { return kyr_worlds::is_in_void(object.pos()).deadly; }

void send_home(Player player) {
  const Vec home = kyr_spawn::get_player_spawn_pos(player).pos;
  // The dimension is told after the move and taken from the new place, so both agree.
  teleport(player, home);
  kyr_worlds::dimension_change(player, kyr_worlds::pos_to_dimension(home));
  tell(player.name(), S("The void is off-limits to you!").str());
}

// Until they respawn, or they would come into the world below.
void end_fall(Player player) {
  set_factor(player, Factor::gravity, held, 0);
  // Without gravity the fall would go on at its old speed; adding the opposite velocity brings it
  // to zero.
  player.add_velocity(player.velocity() * -1);
}
bool let_fall_again(Player player) {
  remove_factor(player, Factor::gravity, held);
  // False leaves the choice of the place to the usual respawn.
  return false;
}

void hurt_players(double seconds) {
  if ((state->since_test += seconds) <= period) return;
  state->since_test = 0;
  const bool damage_is_on = settings().flag("enable_damage", false);
  // Goes through a copy, since damage and teleports can run other code while the loop is under
  // way.
  for (const Player player : std::vector(players())) {
    if (!is_lost(player)) continue;
    // Who can't be hurt would fall forever, so they go home. A missing setting counts as damage
    // switched off.
    if (player.armor()["immortal"] > 0 || !damage_is_on) send_home(player);
    else if (player.health() > 0) kyr_util::deal_damage(player, damage, {.type = "out_of_world"});
    else end_fall(player);
  }
}

void swallow_entities() {
  // Wraps the step of each kind, which is why it waits until all mods are loaded: kinds registered
  // later would be left out.
  for (EntityDef* def : all_entity_defs())
    def->on_step = [before = def->on_step](Object self, double seconds, const Moved& moved) {
      before(self, seconds, moved);
      // The entity's own step may have removed it.
      if (!self) return;
      const double timer = self[_void_timer].value_or(0) + seconds;
      // Starts anew after each test, lost or not, so the place is looked up about twice a second
      // and not at every step.
      self.set(_void_timer, timer <= period ? timer : 0);
      if (timer > period && is_lost(self)) self.remove();
    };
}

const Module module{
    "kyr_void_damage", {.needs = {"kyr_worlds", "kyr_util", "kyr_spawn"}}, [] {
      on_step.add(hurt_players);
      on_respawn.add(let_fall_again);
      on_mods_loaded.add(swallow_entities);
    }};

}  // namespace
}  // namespace tarnwick::kyr_void_damage
