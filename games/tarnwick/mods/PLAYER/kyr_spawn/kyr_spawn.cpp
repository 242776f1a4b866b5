// kyr_spawn.cpp: the players' own points, and how they come back to life.
#include "kyr_beds/kyr_beds.h"
#include "engine/defs/harm.h"
#include "engine/mapgen/spawn_point.h"
#include "kyr_spawn/parts.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_spawn {
namespace {

// Keys in the player's meta, both holding a position as text: the bed or anchor, and where the
// player stood when choosing it. They are written together in set_spawn_pos.
constexpr const char *own_point = "kyr_beds:spawn", *chosen_from = "kyr_beds:chosen_from";
constexpr const char *anchor = "kyr_beds:respawn_anchor", *charged_anchor = "kyr_beds:respawn_anchor_charged_";

// Around a bed whose head looks to -z, so that its foot lies at (0, 0, 1).
constexpr Pos node_search_list[] = {
    {0, 0, -1},
    {-1, 0, 0},
    {-1, 0, 1},
    {0, 0, 2},
    {1, 0, 1},
    {1, 0, 0},
    {-1, 0, -1},
    {-1, 0, 2},
    {1, 0, 2},
    {1, 0, -1},
    {0, 1, 0},
    {0, 1, 1},
};
// Turns an offset of the list above to a bed that looks elsewhere. With the head towards +x, (0,
// 0, -1) becomes (1, 0, 0), again the node before the head, and the foot's (0, 0, 1) becomes (-1,
// 0, 0).
Pos turned(Pos p, Pos facing) {
  if (facing.z < 0) return p;
  if (facing.z > 0) return {-p.x, p.y, -p.z};
  if (facing.x < 0) return {p.z, p.y, -p.x};
  return {-p.z, p.y, p.x};
}

struct State {
  // When off, a point is kept and used even if its bed is gone or its anchor is empty.
  bool return_spawn = settings().flag("kyr_return_spawn", true);
};
PerGame<State> state;

struct Found {
  Vec pos;
  bool is_own, at_bed;
};
// The point is read again after the check, so that a change made by it counts at once. While none
// is found, the first reading is used.
Found world_point() {
  const Vec point = get_world_spawn_pos();
  force_node(node_at(point));
  check_world_spawn();
  return {found_world_spawn() ? get_world_spawn_pos() : point, false, false};
}

Found forget_point(Player player, const Text& why) {
  player.meta().remove(own_point);
  tell(player.name(), why.str());
  return world_point();
}

// One charge is used up.
Found use_anchor(Player player, Vec point, std::string_view name) {
  // The level is the last character of the name: "..._charged_3" gives 3. Any other ending falls
  // outside of 1 to 4 and is caught below.
  const int charge = name.back() - '0';
  if (charge < 1 || charge > 4) {
    if (!state->return_spawn) return Found{point, true, false};
    log_warning("could not get level of players respawn anchor, sending him back to spawn!");
    return forget_point(player, S("Couldn't get level of your respawn anchor!"));
  }
  // Level 3 becomes "..._charged_2", but level 1 becomes the plain anchor, whose name has no
  // number.
  set_node(node_at(point), {charge == 1 ? Name(anchor) : Name(cat(charged_anchor, charge - 1))});
  return Found{point, true, false};
}

// Not into the corner between the bed and a cupboard, when there is a floor on its other side.
bool leads_on(Pos spot) {
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  const auto is_free = [](Pos pos) { return !item_def(load_node(pos)).walkable; };
  return std::ranges::any_of(sides, [&](Pos side) { return is_free(spot + side) && is_free((spot + side).above()); });
}

// On a carpet one stands a little higher than on the bare floor.
std::optional<Vec> stand_on(Pos thing, Player player) {
  if (is_protected(thing, player.name())) return {};
  // A node reaches from -0.5 to 0.5 around its centre. A box with its top at -0.4 puts the feet
  // 0.1 above the floor; one that reaches 0.5 or more is no thin cover and is passed over.
  for (const Box& box : node_boxes(thing))
    if (const Vec feet = thing + Vec{0, box.y1, 0}; box.y1 < 0.5 && can_stand(feet)) return feet;
  return {};
}

// Where they stood when they chose their point: it may be a niche that the bed fills.
std::optional<Vec> where_they_stood(Player player) {
  const std::optional<Vec> feet = read_pos(player.meta().text(chosen_from));
  if (!feet) return {};
  // Feet on a floor are just on the border of two nodes. The 0.1 lifts them clearly into the upper
  // one: 8.5 becomes 8.6, which lies in node 9.
  const Pos low = node_at(*feet + Vec{0, 0.1, 0}), high = low.above();
  const auto is_bed = [](Pos pos) { return group(load_node(pos), "bed") != 0; };
  const auto has_room = [&](Pos pos) { return is_bed(pos) || (!def_at(pos).walkable && !hurts(get_node(pos))); };
  // can_stand may refuse a spot that the bed now fills, so a bed in either node is accepted as
  // long as the other one is a bed too or leaves room.
  const bool is_in_bed = (is_bed(low) || is_bed(high)) && has_room(low) && has_room(high);
  return (can_stand(*feet) || is_in_bed) && !is_protected(low, player.name()) ? feet : std::nullopt;
}

Found choose_place(Player player) {
  const auto [point, custom] = get_bed_spawn_pos(player);
  if (!custom) return world_point();
  const Pos pos = node_at(point);
  const Node node = load_node(pos);
  // An anchor without charge ends here too: its name lacks the charged prefix, so the point is
  // forgotten like that of a lost bed.
  if (const int bed = group(node, "bed"); bed != 1 && bed != 2) {
    if (contains(node.name.text(), charged_anchor)) return use_anchor(player, point, node.name.text());
    if (!state->return_spawn) return {point, true, false};
    return forget_point(player, S("Your spawn bed was missing or blocked, and you had no charged respawn anchor!"));
  }
  const Pos facing = node_at(facing_direction(node.byte));
  struct Pass {
    bool on_plate, in_niche;
  };
  // From best to worst: spots with a way out, then closed niches, and plates last. Each pass goes
  // through both levels before the next one begins.
  for (const auto [on_plate, in_niche] : {Pass{false, false}, {false, true}, {true, true}})  // a plate may be a trap's
    for (const Pos level : {pos, pos.below()}) {  // the bed may stand on a step
      const auto is_tried = [&](Pos spot) {
        return def_at(spot).fields[goes_off_within].has_value() == on_plate && (in_niche || leads_on(spot));
      };
      for (const Pos offset : node_search_list)
        if (const Pos spot = level + turned(offset, facing); is_tried(spot) && good_for_respawn(spot, player.name()))
          return {Vec(spot), true, true};
      // Comes after the whole list was tried for good spots, so a carpet is taken only when this
      // level offers nothing better in this pass.
      for (const Pos offset : node_search_list)
        if (const Pos spot = level + turned(offset, facing); is_tried(spot))
          if (const auto feet = stand_on(spot, player)) return {*feet, true, true};
    }
  if (const auto feet = where_they_stood(player)) return {*feet, true, true};
  // The bed is still there, only without room around it, so the point stays stored for the next
  // time.
  return world_point();
}

// Nobody comes back inside of an anchor, but on top of it, or where they stood when the ceiling is low.
Found find_place(Player player) {
  // Called just once, since it may use up a charge or forget the point.
  Found found = choose_place(player);
  // An anchor's point is the centre of a solid node; half a node more is its top, as from 9 to
  // 9.5.
  if (!found.at_bed && def_at(node_at(found.pos)).walkable) found.pos.y += 0.5;
  if (has_place(found.pos)) return found;
  // A spot beside a bed is given as the centre of its node. Half a node lower the feet are on the
  // floor, which is enough under a ceiling two nodes up.
  if (const Vec floor = found.pos - Vec{0, 0.5, 0}; found.at_bed && can_stand(floor))  // in a room two nodes high
    return {floor, found.is_own, found.at_bed};
  const std::optional<Vec> feet = found.is_own ? where_they_stood(player) : std::nullopt;
  found.pos = feet ? *feet : free_place(found.pos);
  return found;
}

void load() {
  load_home();
  on_new_player.add([](Player player) {
    // Before the world's point is found, newcomers stay where the engine put them.
    if (found_world_spawn()) spawn(player);
  });
  on_respawn.add(spawn);
  // Only adds nodes to those that hurt; for the others the previous answer stands.
  // where_they_stood asks this as well.
  hurts.wrap([](auto previous, const Node& node) {
    const bool burns =
        matches(node.name, {"group:destroys_items", "group:portal", "kyr_core:cactus", "kyr_nether:magma"});
    return burns || previous(node);
  });
  load_search();
}

const Module module{"kyr_spawn", {.needs = {"kyr_util", "kyr_init"}}, load};

}  // namespace

bool is_home(Pos pos) {
  const Node node = load_node(pos);
  return group(node, "bed") || contains(node.name.text(), charged_anchor) || !state->return_spawn;
}

Place get_bed_spawn_pos(Player player) {
  const std::optional<Vec> own = player ? read_pos(player.meta().text(own_point)) : std::nullopt;
  return own ? Place{*own, true} : Place{get_world_spawn_pos(), false};
}

Place get_player_spawn_pos(Player player) {
  const Found found = find_place(player);
  // "custom" means beside a bed here: for an anchor it is false, although the point is the
  // player's own.
  return {found.pos, found.at_bed};
}

bool set_spawn_pos(Player player, std::optional<Pos> pos, bool message) {
  const auto log = [](std::string_view line) { kyr_util::kyr_log(line, "[Spawn]"); };
  const std::string stored = player.meta().text(own_point);
  if (!pos) {
    player.meta().remove(own_point);
    if (message && !stored.empty()) tell(player.name(), S("Respawn position cleared!").str());
    return !stored.empty();
  }
  const std::optional<Vec> old = read_pos(stored);
  player.meta().set(own_point, pos_text(*pos));
  player.meta().set(chosen_from, pos_text(player.pos()));
  log(cat("Bed name: ", load_node(*pos).name));
  log(cat("Setting bed meta: ", player.name()));
  meta(*pos).set("player", player.name());
  log("Removing villager from bed bottom meta");
  const Pos bottom = kyr_beds::get_bed_bottom(*pos);
  if (has_meta(bottom)) meta(bottom).remove("villager");
  // The new bed was marked above. Without this comparison, choosing the same bed again would wipe
  // out its mark.
  const bool leaves_old = old && *old != Vec(*pos);
  if (leaves_old) {
    load_node(node_at(*old));
    if (has_meta(node_at(*old))) meta(node_at(*old)).remove("player");
  }
  log(leaves_old ? "Removing old bed meta" : "No old bed meta to remove or same as current");
  const bool changed = !old || distance(*old, Vec(*pos)) > 0.1;
  if (changed && message) tell(player.name(), S("New respawn position set!").str());
  return changed;
}

// An own point counts although the world's point hasn't been found yet.
bool spawn(Player player) {
  const Found found = find_place(player);
  teleport(player, found.pos);
  return found.is_own || found_world_spawn();
}

}  // namespace tarnwick::kyr_spawn
