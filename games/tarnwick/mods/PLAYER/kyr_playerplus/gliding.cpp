// gliding.cpp: with wings, a fall becomes a flight that the look steers. Diving gains speed, climbing loses it.
#include <numbers>
#include "engine/objects/body.h"
#include "kyr_player/kyr_player.h"
#include "kyr_playerplus/parts.h"
#include "kyr_util/kyr_util.h"
#include "kyr_util/steps.h"

namespace tarnwick::kyr_playerplus {
namespace {

constexpr int chest_slot = 3;
constexpr double light = 0.2;  // gravity
constexpr double dive_gain = 2, climb_penalty = 1.3;
constexpr double sharp_turn = 0.3, steep = 0.98;
constexpr double push = 30, drag = 0.1;
constexpr double fastest_with_rocket = 40;
constexpr double lift = 0.8;
constexpr double between_sparks = 0.3;
constexpr const char *gravity = "kyr_playerplus:elytra", *glides = "kyr_playerplus:glides";

struct State {
  double max_speed = settings().number("kyr_elytra_max_speed", 4.0);
  double rocket_speed = settings().number("kyr_elytra_rocket_speed", 3.5);
};
PerGame<State> state;

bool is_solid(Vec point) {
  const ItemDef* def = find_item(node_name(node_at(point)));
  return def && def->name != "ignore" && def->walkable;
}
bool is_water(Vec point) { return is_swum_in(def_at(node_at(point))); }
bool is_open(Vec point) { return find_item(node_name(node_at(point))) && !is_solid(point); }

// The remainder folds the difference into half a turn either way, so yaws of 6.2 and 0.1 are about
// 0.18 apart, not 6.1.
double turn_between(Vec a, Vec b) { return std::abs(std::remainder(yaw_of(a) - yaw_of(b), 2 * std::numbers::pi)); }

void spark(Vec pos) {
  add_particle({
      .pos = pos,
      .life = 0.3 + 0.2 * random_real(),
      .size = random_int(1, 2),
      .texture = "kyr_particles_bonemeal.png^[colorize:#bc7a57:127",
      .glow = 5,
  });
}

void fly(const Step& step, Elytra& wings) {
  Player player = step.player;
  kyr_player::player_set_animation(player, "fly");
  const Vec look = player.look_dir(), velocity = player.velocity();
  const double turn = turn_between(look, velocity);
  // A level look counts as a slight climb. With look.y at 0, dive is -0.1, the penalty makes it
  // -0.13, and the gain of 2 costs the wings 0.26 of speed each second.
  double dive = std::clamp(-(look.y + 0.1), -1.0, 1.0);
  if (dive < 0) dive *= climb_penalty;

  double speed = wings.speed;
  if (is_open(player.pos() - Vec{0, 0.9, 0}) && velocity.y != 0) speed += dive * dive_gain * step.seconds;
  speed = std::clamp(speed, -state->max_speed, state->max_speed);  // who never dives is carried backwards in the end
  if (turn > sharp_turn && std::abs(look.y) < steep)
    speed *= kyr_util::kept(1 - turn / (8 * std::numbers::pi), step.seconds);
  set_factor(player, Factor::gravity, gravity, light);
  // The rocket sets the speed instead of adding to it, so the wings keep that speed when it burns
  // out, until the look changes it.
  if (wings.rocketing > 0) {
    wings.rocketing -= step.seconds;
    if (length(step.velocity) < fastest_with_rocket) speed = state->rocket_speed;
    if (kyr_util::check_dtime_timer(player, step.seconds, "ely_rocket_particle_spawn", between_sparks))
      spark(player.pos());
  }
  wings.speed = speed;
  // The push goes along the look, 30 nodes per second for each second at speed 1, and against it
  // when speed is negative. The second term takes drag from the velocity in the same call.
  player.add_velocity(look * (speed * step.seconds * push) - velocity * (1 - kyr_util::kept(1 - drag, step.seconds)));
}

}  // namespace

// The wings count as open before the first step, so glide() needs no new jump and checks just that
// they are still worn and nothing stops them. 0.5 is also the speed of a level take-off.
void go_on_gliding(Player player) {
  if (player.meta().has(glides)) elytra(player) = {.active = true, .speed = 0.5};
}

void glide(const Step& step) {
  Player player = step.player;
  Elytra& wings = elytra(player);
  const bool glided = wings.active;
  // Must come before the take-off speed is set below, or it would wipe it out.
  if (!wings.active) wings.speed = 0;
  bool& pressed = player.get(memory).pressing_jump;
  const bool bobs = is_water(player.pos() - Vec{0, 0.9, 0});  // a swimmer's jump opens no wings
  // Reads pressed before the next line overwrites it, so a held key counts as a jump in its first
  // step alone.
  const bool jumps = player.holds(Key::jump) && !pressed && !wings.active && !bobs;
  pressed = player.holds(Key::jump);
  // Looking straight down starts with 1, level with 0.5, straight up with 0.
  if (jumps) wings.speed = 0.5 - player.look_dir().y / 2;

  // Open wings stay open while every other condition holds. Closed ones need a fresh jump during a
  // fall, so a jump while still rising opens nothing.
  wings.active =
      group(player.inventory().at("armor", chest_slot).name, "elytra") > 0 && !player.parent() &&
      !is_water(player.pos() + Vec{0, 0.1, 0}) && (wings.active || (jumps && step.velocity.y < 0)) &&
      !is_solid(player.pos() - Vec{0, 0.1, 0});
  if (wings.active != glided) {
    if (wings.active) player.meta().set(glides, "true");
    else player.meta().remove(glides);
  }
  // Closing also ends a rocket and gives back the full gravity that fly() had lowered.
  if (!wings.active) {
    wings.rocketing = 0;
    return remove_factor(player, Factor::gravity, gravity);
  }
  if (jumps) player.set_pos(player.pos() + Vec{0, lift, 0});
  fly(step, wings);
}

}  // namespace tarnwick::kyr_playerplus
