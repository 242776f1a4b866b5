// pickup.cpp: players collect what lies near them.
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_item_entity/parts.h"
#include "kyr_util/kyr_util.h"
#include "tt/tt.h"

namespace tarnwick::kyr_item_entity {
namespace {

using item_entity::itemstring;
using kyr_util::_removed;

// The search uses the larger radius for items and orbs alike; `collect` then holds items to the
// smaller one.
constexpr double reach = 2.0, reach_of_orbs = 7.25, pickup_age = 1.0, flight_seconds = 0.25;
constexpr int most_sounds = 6;
constexpr Field<std::string> collector{"collector"};  // of an experience orb
constexpr Field<bool> collected{"collected"};

struct Achievement {
  Name item_or_group, id;
};
constexpr Achievement achievements[] = {
    {"tree", "kyr:mineWood"},
    {"kyr_mobitems:blaze_rod", "kyr:blazeRod"},
    {"kyr_mobitems:leather", "kyr:killCow"},
    {"kyr_core:diamond", "kyr:diamonds"},
    {"kyr_core:crying_obsidian", "kyr:whosCuttingOnions"},
    {"kyr_nether:ancient_debris", "kyr:hiddenInTheDepths"},
    {"kyr_end:dragon_egg", "kyr:PickUpDragonEgg"},
    {"kyr_armor:elytra", "kyr:skysTheLimit"},
};

struct State {
  std::map<Name, Name> achievements;  // by item or group
  // `pick_up` adds to the count, and `play_one` takes from it.
  std::map<std::string, int> sounds;  // still to be played, by player
  bool second_step = false;
};
PerGame<State> state;

// Plays one sound at most and shortens a long queue: with 9 waiting, one is played and 6 remain,
// then 5, so a big heap doesn't go on sounding for long.
void play_one(Player player) {
  int& left = state->sounds[player.name()];
  if (left <= 0) return;
  play_sound({"item_drop_pickup", 0.3, random_int(70, 110) / 100.0}, {.pos = player.pos(), .distance = 16}, true);
  left = left > most_sounds ? most_sounds : left - 1;
}

// Several players may claim the same item in one step, so its state is read afresh here. With room
// for 4 out of 10, the other 6 are written back and stay for the next claim.
void pick_up(Player player, Object item, Vec point) {
  const std::string* text = item[itemstring];
  if (item[_removed] || !text || text->empty()) return;
  ItemStack stack = ItemStack::read(*text);
  tt::reload_itemstack_description(stack);
  const ItemStack rest = player.inventory().add("main", stack);
  if (rest.count == stack.count) return;  // their pockets are full
  // A key may be an item or a group, so one item can unlock several achievements. Part of a stack
  // is enough.
  for (const auto& [key, achievement] : state->achievements)
    if (key == stack.name || group(stack.name, key)) kyr_achievements::unlock(player.name(), achievement);
  if (!rest.empty()) return item.set(itemstring, rest.to_text());
  // Text and mark change before the short flight to the player, so that nobody collects the item
  // again before it is removed.
  item.set(itemstring, "");
  item.set(_removed, true);
  item.set_velocity({0, 0, 0});
  item.set_acceleration({0, 0, 0});
  item.move_to(point);
  ++state->sounds[player.name()];
  after(flight_seconds, [item] { Object(item).remove(); });
}

Vec point_of_pickup(Player player) { return player.pos() + Vec{0, 0.8, 0}; }

// What lies near a player.
struct Claim {
  double far;
  Player player;
  Object object;
  Vec point;
};

// Where several stand, each thing goes to the nearest one.
void collect(double) {
  // Flips with each step, so a player hears at most one of the waiting sounds every second step.
  state->second_step = !state->second_step;
  std::vector<Claim> claims;
  // Without damage, players at zero health collect too. A missing setting counts as damage
  // switched off.
  const bool everybody = !settings().flag("enable_damage", false);
  for (const Player player : std::vector(players())) {
    if (player.health() <= 0 && !everybody) continue;
    if (state->second_step) play_one(player);
    const Vec point = point_of_pickup(player);
    for (Object object : objects_near(point, reach_of_orbs)) {
      const double far = distance(object.pos(), point);
      // An item without an age counts as 0 seconds old.
      const bool is_ripe = far < reach && (object[_insta_collect] || object[age].value_or(0) > pickup_age);
      if (object.is("__builtin:item") ? is_ripe : object.is("kyr_experience:orb"))
        claims.push_back({far, player, object, point});
    }
  }
  // An item 1.5 from one player and 0.9 from another is offered to the second first. If their
  // pockets are full, the first one's claim still follows. Equal distances keep the order of the
  // players.
  std::ranges::stable_sort(claims, {}, &Claim::far);
  std::set<Object> drawn;
  for (const auto& [far, player, object, point] : claims) {
    if (object.is("__builtin:item")) {
      pick_up(player, object, point);
    } else if (drawn.insert(object).second) {
      // An orb is marked for its nearest player alone, and again in each step, so its collector
      // changes when somebody else comes nearer.
      object.set(collector, player.name());
      object.set(collected, true);
    }
  }
}

}  // namespace

bool catches(Player player, Pos from) {
  constexpr double drift = 0.4;
  const Vec point = point_of_pickup(player), start = from;
  // Takes the point of the straight fall that is nearest to the player: at their height if it
  // starts above, else the start itself. From 5 above and 1.5 aside the distance is 1.5, below the
  // limit of 1.6, so it is caught. The margin allows for sideways drift.
  return distance(point, {start.x, std::min(start.y, point.y), start.z}) < reach - drift;
}

void load_pickup() {
  for (const auto& [key, achievement] : achievements) register_pickup_achievement(key, achievement);
  on_join.add([](Player player) { state->sounds[player.name()] = 0; });
  on_leave.add([](Player player) { state->sounds.erase(player.name()); });
  on_step.add(collect);
}

// The first registration of a key stays; a second one is logged and changes nothing.
void register_pickup_achievement(Name key, Name achievement) {
  if (!state->achievements.emplace(key, achievement).second)
    log_error(
        "[kyr_item_entity] Trying to register already existing pickup achievement [", achievement, "] for [", key, "]");
}

const std::map<Name, Name>& registered_pickup_achievement() { return state->achievements; }

}  // namespace tarnwick::kyr_item_entity
