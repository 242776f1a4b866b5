// support.cpp: what potions, effects and the command share.
#include "kyr_campfires/kyr_campfires.h"
#include "hudbars/hudbars.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_player/kyr_player.h"
#include "kyr_potions/parts.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_potions {
namespace {

constexpr Field<Name> other{"other"};  // of a reason: why the health rises

bool burns(Pos pos) { return group(get_node(pos), "fire") || group(get_node(pos), "lit_campfire"); }

// Returns whether something went out, which _extinguish_nearby_fire counts. A lit campfire whose
// definition names no smothered form stays lit, makes no sound and gives false. The smothered
// campfire keeps the byte of the lit one.
bool put_out(Pos pos) {
  const Node node = get_node(pos);
  const Name* smothered = item_def(node).fields[kyr_campfires::_kyr_campfires_smothered_form];
  if (group(node, "fire")) remove_node(pos);
  else if (group(node, "lit_campfire") && smothered) set_node(pos, {*smothered, node.byte});
  else return false;
  play_sound({"fire_extinguish_flame", 0.25}, {.pos = pos, .distance = 16}, true);
  return true;
}

}  // namespace

bool has_mind(Object object) { return object.is_player() || object[is_mob]; }

// A mob's health lives in a field and a player's in the engine, so each is written its own way,
// both capped at hp_max: 18 of 20 plus 4 gives 20. The reason is recorded for players alone.
// Anything else is left as it is and gives false.
bool heal(Object object, double amount, Name why) {
  if (object[is_mob]) {
    object.set(health, std::min<double>(object[health].value_or(0) + amount, object.hp_max()));
  } else if (object.is_player()) {
    HealthReason reason;
    reason.fields.set(other, why);
    object.set_health(std::min<double>(object.health() + amount, object.hp_max()), reason);
  } else {
    return false;
  }
  return true;
}

// A negative amount harms, and harmed_by_heal turns the sign round, so healing hurts such
// creatures and harming heals them. Whatever isn't zero counts for at least 1: 0.5 on a creature
// harmed by healing becomes -0.5 and deals 1 damage. The dead are left alone, so this can't revive
// them.
bool healing_func(Object object, double amount, Object by) {
  if (object.health() <= 0) return false;
  if (object[harmed_by_heal]) amount = -amount;
  if (amount > 0) return heal(object, std::max(1.0, amount), "healing");
  if (amount == 0) return false;
  kyr_util::deal_damage(object, std::max(1.0, -amount), {.type = "magic", .source = by});
  kyr_mobs::answer_harm(object, by);
  return true;
}

void breathe(Player player) {
  hb::hide_hudbar(player, "breath");
  if (player.breath() < 10) player.set_breath(10);
}

// A mob shrinks to nothing.
void make_invisible(Object object, bool hide) {
  if (object.is_player()) {
    kyr_player::player_set_visibility(object, !hide);
    return object.change_properties([&](Properties& p) { p.nametag_color = hide ? "#FFFFFF00" : "#FFFFFFFF"; });
  }
  // The old size is kept in the effect's own values, so the effect must still be there when the
  // mob is shown again; without it nothing changes.
  EffectValues* values = get_effect(object, "invisibility");
  if (!values) return;
  if (hide) values->old_size = object.properties().visual_size.value_or({1, 1, 1});
  object.change_properties([&](Properties& p) {
    p.visual_size = hide ? Vec{0, 0, 0} : values->old_size.value_or(Vec{1, 1, 1});
  });
}

bool _extinguish_nearby_fire(Vec pos, std::optional<double> radius) {
  const Vec below = pos - Vec{0, 0.5, 0};
  // Fire half a node below the point of impact comes first; otherwise the search is centred half a
  // node above it.
  const Vec middle = burns(node_at(below)) ? below : pos + Vec{0, 0.5, 0};
  std::vector<Pos> places;
  if (radius) {
    // The reach has no height, so a radius searches a flat square: 4 means 4 nodes each way along
    // x and z, corners included. Without a radius it is a cross of five nodes.
    const Vec reach{*radius, 0, *radius};
    places = find_nodes(node_at(middle - reach), node_at(middle + reach), {"group:fire", "group:lit_campfire"});
  } else {
    for (const Pos side : {Pos{0, 0, 0}, Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}, Pos{0, 0, -1}})
      places.push_back(node_at(middle) + side);
  }
  // Counting visits every place, while any_of would stop at the first fire put out and leave the
  // others burning.
  return std::ranges::count_if(places, put_out) > 0;
}

void _use_potion(Object object, Text color) {
  const Vec pos = object.pos();
  play_sound({"kyr_potions_drinking"}, {.pos = pos, .distance = 6}, true);
  const Range drift{{-0.1, 0, -0.1}, {0.1, 0.1, 0.1}};
  add_spawner({
      .pos = {pos + Vec{-0.1, 1, -0.1}, pos + Vec{0.1, 2, 0.1}},
      .velocity = drift,
      .acceleration = drift,
      .life = {1, 5},
      .size = {0.5, 1},
      .amount = 25,
      .collides = true,
      .texture = cat("kyr_particles_effect.png", colorize, color, ":127"),
  });
}

// The thrower's own name doesn't count as a hit, so a bottle can leave the hand; with no thrower
// recorded, any player within 1.1 nodes counts. Mobs count unless they share the thrown object's
// entity name.
bool is_obj_hit(Object thrown, Vec pos) {
  const std::string* thrower = thrown[_thrower];
  return std::ranges::any_of(objects_near(pos, 1.1), [&](Object object) {
    if (object.is_player()) return !thrower || object.name() != *thrower;
    return object[is_mob] && object.entity_name() != thrown.entity_name();
  });
}

}  // namespace tarnwick::kyr_potions
