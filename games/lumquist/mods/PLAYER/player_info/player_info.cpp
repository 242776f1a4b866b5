/*
 * Keeps one record for each player name and refreshes it in every step: first keys and movement,
 * then the nodes around the body, then the eyes. A key is told to its handlers when it differs
 * from the step before, and an effect starts or ends when the node at the top of the body changes.
 * The records and the lists of handlers and effects belong to the running game. Records are made
 * on the first step of a player, so the functions that take a name need that step, or record_of,
 * to have come before.
 */
#include "player_info/player_info.h"
#include "engine/objects/sight.h"

namespace lumquist::player_info {
namespace {

constexpr Key movement[] = {Key::up, Key::down, Key::left, Key::right};
constexpr double eye_height = 1.7;

struct State {
  Vars vars;
  std::map<std::string, PlayerInfoRecord> p;
  std::array<std::vector<OnKey>, key_count> on_pressed, on_released;
  std::vector<InNodeEffect> effects;
};
PerGame<State> state;

// Rays don't meet what can't be pointed at.
Name node_around(Vec point) {
  // The ray is only 0.01 long: it finds what the point itself is in, not what lies further up.
  const Vec end = point + Vec{0, 0.01, 0};
  if (const auto met = get_first_from_raycast(point, end, [] { return true; })) return node_name(met->under);
  const Name name = node_name(node_at(end));
  const ItemDef* const def = find_item(name);
  // What the ray passes through is known by its name alone. Air, land that isn't loaded and
  // unknown nodes give an empty name, and so does a pointable node that the ray didn't meet.
  return def && !def->pointable && name != "air" && name != "ignore" ? name : Name();
}

PlayerInfoRecord& record_of(Player player) {
  const auto [found, is_new] = state->p.try_emplace(player.name());
  // The factor is copied once, when the record is made. Changing the default later leaves known
  // players as they are.
  if (is_new) found->second.damage_from["fall"] = vars().default_falldamage;
  return found->second;
}

double filter_damage(Player player, double change, HealthReason& reason) {
  const PlayerInfoRecord* const record = get(player);
  if (!record) return change;
  const auto factor = record->damage_from.find(reason.type);
  // A reason without a factor passes unchanged. With a factor of 0 a fall that would take 5 takes
  // nothing.
  return factor == record->damage_from.end() ? change : change * factor->second;
}

void load() {
  engine::on_step.add(on_step);
  on_health_change.modifiers.add(filter_damage);
  // Pictures of an earlier visit are gone; what the player is in begins anew.
  on_join.add([](Player player) {
    // Whoever is here for the first time has no record yet; the first step makes it.
    PlayerInfoRecord* const record = get(player);
    if (!record) return;
    record->hud_effect.clear();
    record->head_node = {};
  });
}

const Module module{"player_info", {}, load};

}  // namespace

constinit Replaceable<PlayerInfoRecord*(Object)> get{[](Object object) -> PlayerInfoRecord* {
  // Objects that are no players are sorted out before their name is looked up. The map doesn't
  // move its records, so a pointer stays good while others are added.
  const auto found = object.is_player() ? state->p.find(object.name()) : state->p.end();
  return found == state->p.end() ? nullptr : &found->second;
}};

Vars& vars() { return state->vars; }

std::map<std::string, PlayerInfoRecord>& p() { return state->p; }

std::vector<OnKey>& on_pressed(Key key) { return state->on_pressed[static_cast<std::size_t>(key)]; }
std::vector<OnKey>& on_released(Key key) { return state->on_released[static_cast<std::size_t>(key)]; }
// The record must exist, else at() throws. It is changed before the handlers run, so they find the
// key held; is_moving and its kin still tell of the step before.
void press(const std::string& player, Key key) {
  PlayerInfoRecord& record = state->p.at(player);
  record.ctrl.set(key, true);
  record.just_pressed.set(key);
  for (const OnKey& f : std::vector(on_pressed(key))) f(player, key);
}
void release(const std::string& player, Key key) {
  PlayerInfoRecord& record = state->p.at(player);
  record.ctrl.set(key, false);
  record.just_released.set(key);
  for (const OnKey& f : std::vector(on_released(key))) f(player, key);
}

void count_time_since_released(const std::string& player, double seconds) {
  PlayerInfoRecord& record = state->p.at(player);
  for (std::size_t i = 0; i < key_count; ++i) {
    const Key key = static_cast<Key>(i);
    // The flags are still those of the step before. A key that went down then starts at the length
    // of this step and gets it added once more: with steps of 0.1 it reads 0.2.
    if (record.just_pressed[key]) record.since_pressed[i] = seconds;
    if (record.just_released[key]) record.since_released[i] = seconds;
    record.since_pressed[i] += seconds;
    record.since_released[i] += seconds;
  }
}
void reset_just_pressed(const std::string& player) {
  PlayerInfoRecord& record = state->p.at(player);
  record.just_pressed = record.just_released = {};
}
void controls_on_step(Player player, double seconds) {
  const std::string name = player.name();
  const Controls now = player.controls();
  PlayerInfoRecord& record = record_of(player);
  // The times need the old flags, so they are counted before the flags are reset, and both come
  // before new keys are told. In another order a press would be lost or wiped at once.
  count_time_since_released(name, seconds);
  reset_just_pressed(name);
  for (std::size_t i = 0; i < key_count; ++i) {
    const Key key = static_cast<Key>(i);
    // record.ctrl still holds the keys of the step before; press and release bring it up to date
    // one key at a time.
    if (now[key] && !record.ctrl[key]) press(name, key);
    if (!now[key] && record.ctrl[key]) release(name, key);
  }
  const bool moved = record.is_moving;
  // Only the keys count, not the way covered: who walks against a wall is moving, too.
  record.is_moving = std::ranges::any_of(movement, [&](Key key) { return now[key]; });
  record.just_moved = record.is_moving != moved;
  record.is_sneaking = now[Key::sneak];
  record.is_punching = now[Key::dig];
}

void do_node_checks(Player player) {
  PlayerInfoRecord& record = record_of(player);
  const auto at = [pos = player.pos()](Vec offset) { return node_name(node_at(pos + offset)); };
  const auto& points = vars().nodes_to_check;
  record.nodes = {
      .feet = at(points.feet),
      .head = at(points.head),
      .below = at(points.below),
      .above = at(points.above),
  };
  // Asks only for the node at the feet, which do_node_checks has just looked up.
  record.in_liquid = group(record.nodes.feet, "liquid") != 0;
}
void do_raycasts(Player player) {
  PlayerInfoRecord& record = record_of(player);
  const Name head = node_around(player.pos() + Vec{0, player.collision_box().y1, 0});
  // Effects begin and end only on a change, so staying in the same node doesn't start them again.
  if (head == record.head_node) return;
  // The record keeps the old node until the effects have run, so their handlers can still read it
  // there.
  on_enter_node(player, "eyes", head, record.head_node);
  record.head_node = head;
}
void positions_on_step(Player player) {
  do_node_checks(player);
  do_raycasts(player);
}

void on_step(double seconds) {
  for (const Player player : std::vector(players())) {
    controls_on_step(player, seconds);
    positions_on_step(player);
    // The offset is in tenths of a node: standing, 4.8 * 0.1 + 1.7 puts the eyes 2.18 above the
    // feet.
    record_of(player).eye_offset = player.eye_offsets().first * 0.1 + Vec{0, eye_height, 0};
  }
}

void register_in_node_effect(const InNodeEffect& effect) { state->effects.push_back(effect); }

// What is entered begins before what is left ends; both may show a picture of the same name.
void on_enter_node(Player player, Name body_part, Name entered, Name left) {
  PlayerInfoRecord* const known = get(player);
  if (!known) return;
  PlayerInfoRecord& record = *known;
  // The first loop may put a new picture under a name that is already in use. This copy keeps the
  // number of the old one, which would otherwise be lost and stay on the screen.
  const auto shown_before = record.hud_effect;
  for (const InNodeEffect& effect : std::vector(state->effects)) {
    if (effect.body_part != body_part || effect.node_name != entered) continue;
    if (effect.on_enter) effect.on_enter(player, effect);
    if (effect.hud) record.hud_effect[effect.name] = add_hud(player, *effect.hud);
  }
  for (const InNodeEffect& effect : std::vector(state->effects)) {
    if (effect.body_part != body_part || effect.node_name != left) continue;
    if (effect.on_exit) effect.on_exit(player, effect);
    const auto shown = shown_before.find(effect.name);
    if (!effect.hud || shown == shown_before.end()) continue;
    remove_hud(player, shown->second);
    // If the picture "mist" had number 4 and the entered node has put 5 in its place, 4 is removed
    // but the entry with 5 stays.
    if (record.hud_effect[effect.name] == shown->second) record.hud_effect.erase(effect.name);
  }
}

std::optional<Pointed> get_first_from_raycast(Vec from, Vec to, Handler<bool(const Pointed&)> condition) {
  // Objects are left out of the ray. If nothing fulfils the condition, the answer is empty.
  for (const Hit& hit : cast_ray(from, to, false, true))
    if (condition(hit.what)) return hit.what;
  return {};
}

}  // namespace lumquist::player_info
