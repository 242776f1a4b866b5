// kyr_playerplus.cpp: the order of the rules, and those of movement and of what surrounds the players.
#include "engine/mapgen/getting_out.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_playerplus/parts.h"
#include "kyr_sprint/kyr_sprint.h"
#include "kyr_weather/kyr_weather.h"

namespace tarnwick::kyr_playerplus {
namespace {

using kyr_playerinfo::Surroundings;

constexpr double period = 0.5;
constexpr int boots_slot = 5;

struct State {
  double since_look = 0;
};
PerGame<State> state;

constexpr Field<Elytra> wings{"kyr_playerplus:elytra"};

// Who stands still gives way to those who come too close. Their own pets crowd round them, and push nobody off a tower.
void push_apart(Player player) {
  // Each neighbour within 0.75 adds its horizontal distance times what that lacks of 1.25. One at
  // 0.4 pushes with 0.4 * 0.85 = 0.34, one at the very same place with nothing.
  constexpr double near = 0.75, strength = 0.75 + 0.5, fast = 0.5, gap = 0.05;
  const auto has_room = [](Vec feet) { return has_place(feet) || can_dive(feet, person); };
  const Vec pos = player.pos(), velocity = player.velocity();
  Vec push{0, 0, 0};
  for (const Object other : objects_near(pos, near)) {
    if ((!other.is_player() && !other[is_mob]) || kyr_mobs::is_pet_of(other, player)) continue;
    const Vec away{pos.x - other.pos().x, 0, pos.z - other.pos().z};
    push += away * (strength - length(away));
  }
  if (push == Vec{0, 0, 0} || std::hypot(velocity.x, velocity.z) >= fast) return;
  // In a corner they stand still, and can go to bed.
  if (!has_room(pos + Vec{std::copysign(gap, push.x), 0, 0})) push.x = 0;
  // Each axis is tried on its own, 0.05 in the direction of the push, so a wall on one side still
  // lets the player slide along it.
  if (!has_room(pos + Vec{0, 0, std::copysign(gap, push.z)})) push.z = 0;
  player.add_velocity(push);
}

// Compares the node at the head with that of the last step. The sky is updated when the head
// enters or leaves water, not when it passes from one sort of water to another.
void look_into_water(Player player, const Surroundings& around) {
  Name& before = player.get(memory).old_head;
  if (before == around.node_head) return;
  // Has to be worked out before the remembered node is replaced, since before is a reference to
  // it.
  const bool changes = (group(before, "water") > 0) != (group(around.node_head, "water") > 0);
  before = around.node_head;
  if (changes) kyr_weather::skycolor::update_sky_color({});
}

// A jump needs something walkable in the node stood on or in the one below it, and neither liquid
// nor anything to climb. Either of the two nodes can forbid it through its group.
bool can_jump_off(const Surroundings& around) {
  const Name feet = around.node_feet, stand = around.node_stand, below = around.node_stand_below;
  if (stand.empty() || group(feet, "liquid") || group(stand, "liquid")) return false;
  if (item_def(feet).climbable || item_def(stand).climbable) return false;
  return (item_def(stand).walkable || item_def(below).walkable) && !group(stand, "disable_jump") &&
         !group(below, "disable_jump");
}

// Charges for the held key, not for a measured leap. Who keeps it down on firm ground pays again
// each time 0.45 seconds have run out, and sprinters pay the higher price.
void charge_jump(const Step& step) {
  constexpr double between_jumps = 0.45;
  double& cooldown = step.player.get(memory).jump_cooldown;
  if (cooldown > 0) cooldown -= step.seconds;
  if (!step.player.holds(Key::jump) || cooldown > 0 || !can_jump_off(step.around)) return;
  const std::string& name = step.player.name();
  kyr_hunger::exhaust(
      name, kyr_sprint::is_sprinting(name) ? kyr_hunger::EXHAUST_SPRINT_JUMP : kyr_hunger::EXHAUST_JUMP);
  cooldown = between_jumps;
}

// Soul blocks hold back who has no enchanted boots. Soul soil leaves the speed as it was.
void walk_on_souls(Player player, const Surroundings& around) {
  constexpr const char* factor = "kyr_playerplus:soul_speed";
  constexpr Name slippery[] = {"kyr_core:ice", "kyr_core:packed_ice", "kyr_core:slimeblock", "kyr_core:water_source"};
  // Leaving the soul blocks removes the factor here, whichever of the cases below had set it.
  if (!group(around.node_stand, "soul_block")) return remove_factor(player, Factor::speed, factor);
  const int level = kyr_enchanting::get_enchantment(player.inventory().get("armor", boots_slot), "soul_speed");
  // Level 3 gives 3 * 0.105 + 1.3 = 1.615. Without the enchantment soul sand slows to 0.4, or to
  // 0.1 when the node below it is one of the slippery ones.
  if (level > 0) set_factor(player, Factor::speed, factor, level * 0.105 + 1.3);
  else if (around.node_stand == "kyr_nether:soul_sand")
    set_factor(player, Factor::speed, factor, matches(around.node_stand_below, slippery) ? 0.1 : 0.4);
}

void stride(Player player, const Surroundings& around) {
  constexpr const char* factor = "kyr_playerplus:depth_strider";
  // Out of liquid the level counts as 0, so the same branch that serves plain boots also takes the
  // factor away on land.
  const int level =
      group(around.node_feet, "liquid")
          ? kyr_enchanting::get_enchantment(player.inventory().get("armor", boots_slot), "depth_strider")
          : 0;
  // Level 1 gives about 1.08, level 3 gives 1.75.
  if (level > 0) set_factor(player, Factor::speed, factor, level / 3.0 + 0.75);
  else remove_factor(player, Factor::speed, factor);
}

void charge_swimming(Player player, const Surroundings& around) {
  Memory& known = player.get(memory);
  // Without a last position, as after joining or a teleport, there is no way to measure yet. Who
  // is attached to something is moved by it and pays nothing.
  if (player.parent() || !known.last_pos || (!group(around.node_feet, "liquid") && !group(around.node_stand, "liquid")))
    return;
  known.swum += distance(*known.last_pos, player.pos());
  // Whole nodes are charged and the rest is kept: after 1.4 nodes one is paid for and 0.4 waits
  // for the next look, so slow strokes add up too.
  const double nodes = std::floor(known.swum);
  if (nodes < 1) return;
  kyr_hunger::exhaust(player.name(), kyr_hunger::EXHAUST_SWIM * nodes);
  known.swum -= nodes;
}

void breathe_bubbles(Player player, const Surroundings& around) {
  if (!group(around.node_head, "water")) return;
  // The spawner runs for 0.15 seconds and is made anew at each look, so the bubbles come in puffs
  // of ten twice a second.
  add_spawner({
      .pos = {{-0.25, 0.3, -0.25}, {0.25, 0.7, 0.75}},
      .velocity = {{-0.2, 0, -0.2}, {0.5, 0, 0.5}},
      .acceleration = {{-0.4, 4, -0.4}, {0.5, 1, 0.5}},
      .life = {0.3, 0.8},
      .size = {0.7, 2.4},
      .amount = 10,
      .seconds = 0.15,
      .texture = "kyr_particles_bubble.png",
      .attached = player,
  });
}

// Who holds one of the invisible blocks sees the others around.
std::string marker_of(Name node) {
  if (node == "kyr_core:barrier") return "kyr_core_barrier.png";
  if (node == "kyr_core:realm_barrier") return "kyr_core_barrier.png^[colorize:#FF00FF:127^[transformFX";
  // The pictures are numbered from 0 and the group from 1, so a block of group 15 shows
  // kyr_core_light_14.png.
  return cat("kyr_core_light_", group(node, "light_block") - 1, ".png");
}
void show_barriers(Player player) {
  constexpr Name invisible[] = {"kyr_core:barrier", "kyr_core:realm_barrier", "group:light_block"};
  constexpr Pos far{8, 8, 8};
  if (!matches(player.wielded().name, invisible)) return;
  const Pos middle = node_at(player.pos());
  // Searches a cube of 17 nodes a side around the holder. Each marker lives a second while the
  // search returns after half of one, so they don't flicker, and they are sent to the holder
  // alone.
  for (const Pos pos : find_nodes(middle - far, middle + far, invisible))
    add_particle({
        .pos = Vec(pos),
        .life = 1,
        .size = 8,
        .texture = marker_of(node_name(pos)),
        .glow = 14,
        .to = player.name(),
    });
}

// The order matters. The push comes before the velocity is read into the step, and glide() before
// pose(), which asks whether the wings are open. Players without known surroundings are passed
// over.
void live(double seconds) {
  for (const Player player : players()) {
    const Surroundings* around = kyr_playerinfo::surroundings(player.name());
    if (!around) continue;
    push_apart(player);
    const Step step{player, seconds, player.velocity(), *around};
    glide(step);
    pose(step);
    look_into_water(player, *around);
    charge_jump(step);
  }

  // The rules above run in every step, those below about twice a second. The sum starts again from
  // 0, so the time beyond the period isn't carried over.
  if ((state->since_look += seconds) < period) return;
  state->since_look = 0;
  for (const Player player : players()) {
    const Surroundings* around = kyr_playerinfo::surroundings(player.name());
    if (!around || around->node_stand.empty()) continue;
    walk_on_souls(player, *around);
    stride(player, *around);
    suffocate(player, *around);
    touch_cactus(player, *around);
    charge_swimming(player, *around);
    breathe_bubbles(player, *around);
    show_barriers(player);
    // Comes after charge_swimming(), which measures the way from the position stored at the look
    // before.
    player.get(memory).last_pos = player.pos();
  }
}

// Brings body, marks and wings back to what they were before any step runs for this player. The
// dead are respawned last, once all that is done.
void welcome(Player player) {
  prepare_bones(player);
  lie_where_it_is_low(player);
  forget_blows(player);
  go_on_gliding(player);
  remove_factor(player, Factor::speed, "kyr_playerplus:surface");  // from older worlds
  if (player.health() > 0) return;
  log_warning(player.name(), " joined the game with 0 hp and has been forced to respawn");
  player.respawn();
}

void load() {
  load_damage();
  on_join.add(welcome);
  on_teleport.add([](Object object) {
    if (object.is_player()) object.get(memory).last_pos.reset();  // nobody has swum that way
  });
  // The puff is seen where the player appears, which may be settled only after all of these.
  on_respawn.add([](Player player) {
    after(0, [player] {
      // The call runs later, when the player may be gone, so the handle is tested first.
      if (player) kyr_mobs::death_effect(player.pos(), 0, {}, false);
    });
    return false;
  });
  on_step.add(live);
}

const Module module{"kyr_playerplus", {.needs = {"kyr_playerinfo", "kyr_hunger", "kyr_spawn"}}, load};

}  // namespace

// The reference leads to the player's own field, so what gliding or other callers write through it
// stays for the next step.
Elytra& elytra(Player player) { return player.get(wings); }
bool is_pressing_jump(const std::string& player) { return find_player(player).get(memory).pressing_jump; }

}  // namespace tarnwick::kyr_playerplus
