/*
 * Puts chests with random loot into newly generated dungeons and temples. After an area is
 * generated, furnish_dungeons measures the rooms around the reported places, keeps those that are
 * large enough and picks some of them; place_chest finds a spot at a wall and populate_chest fills
 * the chest. It draws from the entries that _internal_get_loot lets through for the height and the
 * kind of dungeon. The random numbers are seeded from positions, so adding, dropping or reordering
 * a draw changes what a given world contains.
 */
#include "dungeon_loot/dungeon_loot.h"
#include "engine/mapgen/biomes.h"

namespace brenmoor::dungeon_loot {
namespace {

struct State {
  Limits limits;
  std::vector<Entry> loot;
};
PerGame<State> state;

constexpr Range shallow{-64, 32768}, deep{-32768, -512};

// All chances follow from the seed of the world, so the same land always holds the same chests.
std::int64_t noise3d_integer(Pos pos) {
  const double value = Noise(even_noise(0, 1, 1, 10115, 4, 0.5)).at(pos.x, pos.y, pos.z);
  // The cast to 64 bits comes before the abs, so that a large product still fits, and the seed is
  // never negative.
  return std::abs(static_cast<std::int64_t>(std::floor(value * 2147483647)));
}
int draw(Random& random, int low, int high) { return static_cast<int>(random.next(low, high)); }

// Draws without putting back, from its own copy, so nothing is chosen twice. The count must not
// exceed the size of the list, or the last draws would come from an empty one; both callers cap
// it.
template <class T> std::vector<T> random_sample(Random& random, std::vector<T> from, int count) {
  std::vector<T> chosen;
  for (; count > 0; --count) {
    const auto one = from.begin() + draw(random, 1, static_cast<int>(from.size())) - 1;
    chosen.push_back(*one);
    from.erase(one);
  }
  return chosen;
}

struct Wall {
  Pos pos, facing;  // it faces the room
};
struct Room {
  std::vector<Wall> walls;
  // Twice the free distance from the centre to the nearer wall, or 0 when none was found on that
  // axis.
  int size_x, size_z;
  Name type;
};

Name dungeon_type(Pos pos, bool is_temple) {
  const Biome* biome = biome_here(pos);
  const Name name = biome ? biome->name : Name();
  // Only the beginning of the name counts, so "sandstone_desert" passes this case and reaches the
  // next one.
  if (is_temple || name.starts_with("desert")) return "desert";
  if (name.starts_with("sandstone_desert")) return "sandstone";
  if (name.starts_with("icesheet")) return "ice";
  return "normal";
}

// Looks from a place on the floor into all four directions.
Room find_walls(Pos centre, bool is_temple) {
  constexpr int farthest = 9;
  // Ground that isn't loaded reads as "ignore" and must not pass for a wall.
  const auto is_wall = [](Pos pos) {
    const Name name = node_name(pos);
    return name != "air" && name != "ignore";
  };
  Room room{{}, 0, 0, dungeon_type(centre, is_temple)};
  for (const Pos direction : {Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}, Pos{0, 0, -1}})
    for (int i = 1; i <= farthest; ++i) {
      const Pos pos = centre + direction * i;
      if (!is_wall(pos)) continue;
      // A wall needs floor in front of it and must go on one node higher, or a single block would
      // pass for one. The search in this direction ends at the first solid node either way.
      if (is_wall((pos - direction).below()) && is_wall(pos.above())) {
        room.walls.push_back({pos, -direction});
        int& half = direction.x ? room.size_x : room.size_z;
        // Counts the free nodes up to the wall. Walls 4 and 6 away along x leave 3 and 5; the
        // smaller one, doubled below, gives a size of 6.
        half = half ? std::min(half, i - 1) : i - 1;
      }
      break;
    }
  room.size_x *= 2;
  room.size_z *= 2;
  return room;
}

// What one entry gives: tools and what doesn't stack come one by one, tools worn.
std::vector<ItemStack> draw_items(const Entry& entry, Random& random) {
  // With a chance of 0.05 the draws from 0 to 50 give something, those from 51 to 1000 nothing.
  if (draw(random, 0, 1000) / 1000.0 > entry.chance) return {};
  const int amount = entry.count ? draw(random, entry.count->min, entry.count->max) : 1;
  const ItemDef* def = find_item(entry.name);
  if (!def) {
    log_warning("Registered loot item ", entry.name, " does not exist");
    return {};
  }
  if (!def->tool && def->stack_max != 1) return {ItemStack(entry.name, amount)};
  std::vector<ItemStack> items;
  for (int i = 0; i < amount; ++i) items.emplace_back(entry.name, 1, def->tool ? draw(random, 13107, 49151) : 0);
  return items;
}

// The generator comes by value, seeded from the place of the chest, so the contents don't depend
// on how many numbers other chests have drawn.
void populate_chest(Pos pos, Random random, Name type) {
  const std::vector<Entry> loot = _internal_get_loot(pos.y, type);
  std::vector<ItemStack> items;
  const int most = std::min(static_cast<int>(loot.size()), state->limits.STACKS_PER_CHEST_MAX);
  for (const Entry& entry : random_sample(random, loot, most))
    for (const ItemStack& item : draw_items(entry, random)) items.push_back(item);
  Inventory& chest = inventory(pos);
  for (const ItemStack& item : items) {
    const int slot = draw(random, 1, chest.size("main"));
    // Setting a taken slot would wipe out what lies there, so the item is added wherever the chest
    // has space.
    if (chest.at("main", slot).empty()) chest.set("main", slot, item);
    else chest.add("main", item);
  }
}

void place_chest(const Room& room, Random& random) {
  const Wall& wall = room.walls[static_cast<std::size_t>(draw(random, 1, static_cast<int>(room.walls.size()))) - 1];
  const bool along_z = wall.facing.x;
  // Half of the size less one to either side of the point where the wall was found: size 6 gives
  // -2 to 2. Since furnish_dungeons lets only sizes from 4 pass, the lower end stays below the
  // upper.
  const int size = along_z ? room.size_z : room.size_x, aside = draw(random, -size / 2 + 1, size / 2 - 1);
  const Pos pos = wall.pos + wall.facing + (along_z ? Pos{0, 0, aside} : Pos{aside, 0, 0});
  // There is no second try elsewhere, so fewer chests may stand than were drawn.
  if (node_name(pos) != "air") return;
  // The facing is that of a placer who looks at the wall, hence the minus.
  set_node(pos, {"default:chest", direction_facing(-wall.facing)});
  populate_chest(pos, Random(noise3d_integer(pos)), room.type);
}

void furnish_dungeons() {
  constexpr std::size_t most_rooms = 8;
  std::vector<Pos> places = placed_dungeons();
  const std::size_t dungeons = places.size();
  // Temples go behind the dungeons, so an index from the number of dungeons on means a temple.
  places.insert(places.end(), placed_temples().begin(), placed_temples().end());
  if (places.empty()) return;
  // Relies on the return above, since the first place must exist.
  Random random(noise3d_integer(places[0]));
  std::vector<Room> rooms;
  for (std::size_t i = 0; i < std::min(places.size(), most_rooms); ++i) {
    const Room room = find_walls(places[i], i >= dungeons);
    // Narrow places such as corridors get no chest, and an axis without a wall leaves size 0 and
    // fails as well.
    if (std::min(room.size_x, room.size_z) >= 4 && room.walls.size() >= 3) rooms.push_back(room);
  }
  // A chosen room gets at most one chest, so the number of rooms is the upper limit.
  const int chests =
      std::min(draw(random, state->limits.CHESTS_MIN, state->limits.CHESTS_MAX), static_cast<int>(rooms.size()));
  for (const Room& room : random_sample(random, rooms, chests)) place_chest(room, random);
}

void load() {
  // The columns are name, chance, amount, heights and kinds of dungeon. Without heights or kinds
  // an entry fits anywhere, and without an amount it gives one.
  register_({
      {"default:stick", 0.6, Range{3, 6}},
      {"default:flint", 0.4, Range{1, 3}},
      {"default:apple", 0.4, Range{1, 4}},
      {"default:cactus", 0.4, Range{1, 4}, {}, {"sandstone", "desert"}},
      {"default:coal_lump", 0.9, Range{1, 12}},
      {"default:gold_ingot", 0.5},
      {"default:steel_ingot", 0.4, Range{1, 6}},
      {"default:mese_crystal", 0.1, Range{2, 3}},
      {"default:sword_wood", 0.6},
      {"default:pick_stone", 0.3},
      {"default:axe_diamond", 0.05},
      {"default:sand", 0.8, Range{4, 32}, shallow, {"normal"}},
      {"default:desert_sand", 0.8, Range{4, 32}, shallow, {"sandstone"}},
      {"default:desert_cobble", 0.8, Range{4, 32}, {}, {"desert"}},
      {"default:snow", 0.8, Range{8, 64}, shallow, {"ice"}},
      {"default:dirt", 0.6, Range{2, 16}, shallow, {"normal", "sandstone", "desert"}},
      {"default:obsidian", 0.25, Range{1, 3}, deep},
      {"default:mese", 0.15, {}, deep},
  });
  report_dungeons();
  register_on_generated(furnish_dungeons);
}

const Module module{"dungeon_loot", {.needs = {"default"}}, load};

}  // namespace

Limits& limits() { return state->limits; }
std::vector<Entry>& registered_loot() { return state->loot; }
void register_(const Entry& entry) { state->loot.push_back(entry); }
void register_(const std::vector<Entry>& entries) {
  for (const Entry& entry : entries) register_(entry);
}

// Both ends of the heights count: sand is still possible at -64 but not at -65. The order of
// registration is kept, and as random_sample picks by position in the list, that order affects
// which loot a seed yields.
std::vector<Entry> _internal_get_loot(int y, Name dungeon_type) {
  std::vector<Entry> loot;
  for (const Entry& entry : state->loot)
    if (!entry.y || (y >= entry.y->min && y <= entry.y->max))
      if (!entry.types.size() || std::ranges::count(entry.types, dungeon_type)) loot.push_back(entry);
  return loot;
}

}  // namespace brenmoor::dungeon_loot
