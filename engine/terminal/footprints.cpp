/*
 * Remembers, for each player, the rooms of the map they went through in the dark, and finds
 * connected ways among them. Each step adds rooms to a map held with the player and to a text in
 * their metadata, from which that map is read again when empty. Queries join the maps of the
 * players in the game and spread from room to neighbouring room. Rooms where dark and daylight
 * meet are marked, since through them one mine can be left for another.
 */
#include "engine/terminal/footprints.h"
#include <algorithm>
#include <cmath>
#include <string>
#include <tuple>
#include <unordered_map>
#include <vector>
#include "engine/base/metadata.h"
#include "engine/base/text.h"
#include "engine/mapgen/mapgen.h"
#include "engine/terminal/way.h"

namespace engine {

using Rooms = std::unordered_map<Pos, bool>;  // whether it lies where daylight begins

constexpr std::string_view saved = "trodden_rooms";  // with the player, the latest ones at the end
constexpr char mouth = '+';
constexpr Field<Rooms> trodden{"trodden"};

static Rooms& rooms_of(Player player) {
  Rooms& rooms = player.get(trodden);
  if (rooms.empty())
    for (const std::string& text : split(player.meta().text(saved), " "))
      if (const auto room = read_pos(std::string_view(text).substr(text.front() == mouth)))
        rooms[node_at(*room)] |= text.front() == mouth;
  return rooms;
}

static void remember(Player player, Pos room, bool is_at_mouth) {
  constexpr std::size_t most = 10'000;
  const auto [known, is_new] = rooms_of(player).try_emplace(room, false);
  // A known room is written again only when it turns out to be a mouth, and a mouth never turns
  // back into a plain room.
  if (!is_new && (known->second || !is_at_mouth)) return;
  known->second = is_at_mouth;
  std::string text = cat(player.meta().text(saved), is_at_mouth ? " +" : " ", room);
  if (rooms_of(player).size() > most) {
    // Drops about the oldest tenth: of 150,000 characters the first 15,000, and on to the next
    // space, so that no room is cut in two.
    text.erase(0, text.find(' ', text.size() / 10));
    player.set(trodden, {});  // to be read anew
  }
  player.meta().set(saved, text);
}

struct Footprint {
  Vec feet;
  bool is_in_dark;
};
constexpr Field<Footprint> last_footprint{"last_footprint"};

void leave_footprint(Player player) {
  if (!ground_under(player.pos(), deepest_step)) return;  // nobody finds the way again on which they have fallen
  constexpr Pos around[] = {{}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {0, 1, 0}, {0, -1, 0}};
  constexpr double stride = 4;
  const Pos feet = node_at(player.pos() + Vec{0, 0.1, 0});
  const Footprint now{player.pos(), !sees_daylight(feet.above())};
  const Footprint* last = player[last_footprint];
  // Both steps must be less than 4 nodes apart, so that a leap from a cave to a far meadow marks
  // no mouth.
  const bool is_at_mouth = last && last->is_in_dark != now.is_in_dark && distance(last->feet, now.feet) < stride;
  // Kept in daylight, too, or the first step into the dark would have nothing to differ from.
  player.set(last_footprint, now);
  if (!now.is_in_dark && !is_at_mouth) return;
  for (const Pos side : around) remember(player, room_of(feet + side), is_at_mouth);  // they may cut a corner next time
}

template <class F> static void each_near(Pos room, int near, F f) {
  for (int x = -near; x <= near; ++x)
    for (int y = -near; y <= near; ++y)
      for (int z = -near; z <= near; ++z) f(room + Pos{x, y, z});
}

struct Mine {
  std::unordered_set<Pos> rooms;
  bool leads_out = false;
};
// As at the bottom of their shaft, into which daylight falls.
static bool lies_deep(Pos feet) {
  constexpr int cellar = 8;
  const auto land = spawn_height(feet.x, feet.z);
  return land && feet.y < *land - cellar;
}
// Spreads from the rooms near the end through trodden ones that touch, even at a corner. In
// daylight on the surface it has no rooms and leads out at once.
static Mine mine_around(Vec end, int near, const Rooms& all) {
  const Pos feet = node_at(end + Vec{0, 0.1, 0});
  Mine mine{.leads_out = sees_daylight(feet.above())};
  if (mine.leads_out && !lies_deep(feet)) return mine;
  std::vector<Pos> open;
  const auto enter = [&](Pos room) {
    const auto known = all.find(room);
    if (known == all.end() || !mine.rooms.insert(room).second) return;
    mine.leads_out |= known->second;
    open.push_back(room);
  };
  each_near(room_of(feet), near, enter);
  while (!open.empty()) {
    const Pos room = open.back();
    open.pop_back();
    each_near(room, 1, enter);
  }
  const bool is_strange_pit = mine.leads_out && mine.rooms.empty();  // there they look everywhere
  // These needn't be trodden, so callers can't take each room in the result for one where somebody
  // has been.
  if (!is_strange_pit) each_near(room_of(feet), near, [&](Pos room) { mine.rooms.insert(room); });
  return mine;
}

static Rooms rooms_of_all() {
  Rooms all;
  for (const Player& player : players())
    for (const auto& [room, is_at_mouth] : rooms_of(player)) all[room] |= is_at_mouth;
  return all;
}

std::vector<Pos> trodden_towards(Vec here, Vec place) {
  constexpr std::size_t few = 12;  // one above the other, say
  const Rooms all = rooms_of_all();
  const Pos goal = room_of(node_at(place));
  std::vector<Pos> rooms;
  for (const Pos room : mine_around(here, 1, all).rooms)
    if (all.contains(room)) rooms.push_back(room);
  std::ranges::sort(rooms, {}, [&](Pos room) {
    // Height, then x and z settle equal distances, so that the order doesn't hang on that of the
    // hash set.
    return std::tuple(std::hypot(room.x - goal.x, room.z - goal.z), room.y, room.x, room.z);
  });
  rooms.resize(std::min(rooms.size(), few));
  return rooms;
}

std::unordered_set<Pos> trodden_between(Vec here, Vec there) {
  const Rooms all = rooms_of_all();
  constexpr int fallen = 5;  // who has fallen out of their mine looks all round for the way back up
  Mine own = mine_around(here, fallen, all), other = mine_around(there, 1, all);
  if (own.rooms.contains(room_of(node_at(there)))) return own.rooms;
  // Two separate mines are joined only by daylight, so both need a way out; the stretch between
  // them isn't in the result.
  if (!own.leads_out || !other.leads_out) return {};
  own.rooms.merge(other.rooms);
  return own.rooms;
}

}  // namespace engine
