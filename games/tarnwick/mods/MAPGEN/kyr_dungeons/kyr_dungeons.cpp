/*
 * Scatters small cobble rooms through new chunks where they would touch existing caves, and
 * furnishes them with chests and a spawner. try_sites draws corners and sizes, request waits until
 * the area is loaded, and a Room then tests floor and ceiling, counts its openings and builds
 * itself. The order matters, because find_openings fills the set from which build shapes the
 * walls. spawn_dungeon takes the same path without the tests, so its room is built even in solid
 * rock.
 */
#include "kyr_dungeons/kyr_dungeons.h"
#include "engine/mapgen/mapgen.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_mapgen_core/kyr_mapgen_core.h"
#include "kyr_mobspawners/kyr_mobspawners.h"
#include "kyr_structures/kyr_structures.h"

namespace tarnwick::kyr_dungeons {
namespace {

using kyr_structures::LootRow, kyr_structures::enchanted, kyr_structures::pool;

// With its walls, an inside of 5 by 4 by 5 takes 7 by 7 columns and six layers, floor and ceiling
// included.
constexpr Pos sizes[] = {{5, 4, 5}, {5, 4, 7}, {7, 4, 5}, {7, 4, 7}};  // of the inside
constexpr Name cobble = "kyr_core:cobble", mossy = "kyr_core:mossycobble", chest = "kyr_chests:chest";
// A draw from 1 to 4 picks the entry, so the name listed twice comes up for half of the spawners.
constexpr Name guards[] = {"mobs_yrm:zombie", "mobs_yrm:zombie", "mobs_yrm:spider", "mobs_yrm:skeleton"};
constexpr int most_openings = 5;

bool enabled() { return kyr_vars::vars().mg_dungeons && map_setting("mg_name") != "singlenode"; }

constexpr LootRow treasure[] = {
    {"kyr_mobs:nametag", 20},
    {"kyr_mobitems:saddle", 20},
    {"kyr_jukebox:record_1", 15},
    {"kyr_jukebox:record_4", 15},
    {"kyr_mobitems:iron_horse_armor", 15},
    {"kyr_core:apple_gold", 15},
    {"kyr_books:book", 10, 1, 1, enchanted},
    {"kyr_mobitems:gold_horse_armor", 10},
    {"kyr_mobitems:diamond_horse_armor", 5},
    {"kyr_core:apple_gold_enchanted", 2},
};

constexpr LootRow supplies[] = {
    // item, weight, least, most, enchanted
    {"kyr_farming:wheat_item", 20, 1, 4},
    {"kyr_farming:bread", 20},
    {"kyr_cherry_blossom:cherrysapling", 15, 1, 4},
    {"kyr_core:coal_lump", 15, 1, 4},
    {"corvels:redstone", 15, 1, 4},
    {"kyr_farming:beetroot_seeds", 10, 2, 4},
    {"kyr_farming:melon_seeds", 10, 2, 4},
    {"kyr_farming:pumpkin_seeds", 10, 2, 4},
    {"kyr_core:iron_ingot", 10, 1, 4},
    {"kyr_buckets:bucket_empty", 10},
    {"kyr_core:gold_ingot", 5, 1, 4},
};

constexpr LootRow remains[] = {
    {"kyr_mobitems:bone", 10, 1, 8},
    {"kyr_mobitems:gunpowder", 10, 1, 8},
    {"kyr_mobitems:rotten_flesh", 10, 1, 8},
    {"kyr_mobitems:string", 10, 1, 8},
};

constexpr LootRow saplings[] = {
    {"kyr_core:birchsapling", 1, 1, 2},
    {"kyr_core:acaciasapling", 1, 1, 2},
    {"", 6},
};

std::vector<kyr_loot::Pool> loot() {
  std::vector<kyr_loot::Pool> pools{pool(1, 3, treasure), pool(1, 4, supplies), pool(3, 3, remains)};
  if (map_setting("mg_name") == "v6") pools.push_back(pool(1, 3, saplings));
  return pools;
}

bool is_walkable(Pos pos) {
  const ItemDef* def = find_item(kyr_vars::get_node(pos).name);
  return def && def->walkable;
}
// Not the plain opposite of is_walkable: for a node without a definition both are false.
bool is_open(Pos pos) {
  const ItemDef* def = find_item(kyr_vars::get_node(pos).name);
  return def && !def->walkable;
}
// Both kinds of cobble pass whatever their definition says, so a room that overlaps an older one
// can cut through its walls.
bool may_replace(const Node& node) {
  return item_def(node).ground_content || node.name == cobble || node.name == mossy;
}

// The ordering is what lets std::set hold columns. Height is left out because an opening is
// decided once for the whole column.
struct Column {
  int x, z;
  friend auto operator<=>(const Column&, const Column&) = default;
};

class Room {
 public:
  Room(Pos corner, Pos size, Random& random)
      : low_(corner), size_(size), far_(corner + size + Pos{1, 0, 1}), random_(random) {}

  // The layer above the room is tested but never built, so the rock already there has to serve as
  // the ceiling.
  bool fits() {
    for (int x = low_.x + 1; x < far_.x; ++x)
      for (int z = low_.z + 1; z < far_.z; ++z)
        if (!is_walkable({x, low_.y, z}) || !is_walkable({x, low_.y + size_.y + 1, z})) return false;
    return true;
  }

  // How many ways lead in; a room that only has some at its corners gets wider ones.
  int find_openings() {
    const auto look = [&](int x, int z) {
      // A way in needs air at heights 1 and 2 above the floor, the same two that node_for keeps
      // clear.
      if (node_name({x, low_.y + 1, z}) == "air" && node_name({x, low_.y + 2, z}) == "air") openings_.insert({x, z});
    };
    const Column corners[] = {{low_.x, low_.z}, {far_.x, low_.z}, {low_.x, far_.z}, {far_.x, far_.z}};
    for (const Column corner : corners) look(corner.x, corner.z);
    // Copied before the walls are searched, so that the sizes compared below tell whether anything
    // but corners is open.
    const std::set<Column> at_corners = openings_;
    for (int x = low_.x + 1; x < far_.x; ++x) {
      look(x, low_.z);
      look(x, far_.z);
    }
    for (int z = low_.z + 1; z < far_.z; ++z) {
      look(low_.x, z);
      look(far_.x, z);
    }
    if (openings_.size() != at_corners.size()) return static_cast<int>(openings_.size());
    for (const Column corner : corners) {
      // A corner touches the inside only diagonally, so its neighbours in the walls are opened
      // too, up to the limit. One open corner gives 3 openings; two give 5, the second gaining
      // just one neighbour.
      if (!at_corners.contains(corner) || std::ssize(openings_) >= most_openings) continue;
      openings_.insert({corner.x, corner.z + (corner.z == low_.z ? 1 : -1)});
      if (std::ssize(openings_) < most_openings) openings_.insert({corner.x + (corner.x == low_.x ? 1 : -1), corner.z});
    }
    return static_cast<int>(openings_.size());
  }

  void build() {
    log_action("[kyr_dungeons] Placing new dungeon at ", low_);
    // The number of floor cells along the walls: 5 by 5 gives 16, 7 by 5 gives 20.
    const int slots = (size_.x + size_.z - 2) * 2;
    int chosen[] = {draw(slots), draw(slots)};
    // Drawn again only once, so both may still agree, and the room then gets a single chest.
    if (chosen[0] == chosen[1]) chosen[1] = draw(slots);
    const Pos cage = low_ + Pos{(size_.x + 1) / 2, 1, (size_.z + 1) / 2};
    // Asked before the loop, which turns this middle cell into air.
    const bool has_cage = def_at(cage).ground_content;
    std::vector<Pos> chests;
    int slot = 0;
    for (int x = low_.x; x <= far_.x; ++x)
      for (int z = low_.z; z <= far_.z; ++z)
        for (int y = low_.y; y <= low_.y + size_.y; ++y) {
          const Pos pos{x, y, z};
          if (!may_replace(get_node(pos))) continue;
          const bool at_wall = x == low_.x + 1 || x == far_.x - 1 || z == low_.z + 1 || z == far_.z - 1;
          // The slot number advances only at replaceable cells beside a wall, one layer above the
          // floor. Cells skipped earlier are not counted, so a high number may never be reached
          // and its chest is left out.
          if (y == low_.y + 1 && is_inside(x, z) && at_wall && (++slot == chosen[0] || slot == chosen[1]))
            chests.push_back(pos);
          else if (const Name node = node_for(pos); !node.empty()) swap_node(pos, {node, 0});
        }
    // Chests wait until the room is finished, because place_chest reads the neighbouring nodes to
    // find wall and open space.
    for (std::size_t i = chests.size(); i > 0; --i) place_chest(chests[i - 1], i);
    if (!has_cage) return;
    set_node(cage, {"kyr_mobspawners:spawner"});
    kyr_mobspawners::setup_spawner(cage, {.mob = guards[draw(4) - 1], .max_light = 7});
  }

 private:
  int draw(int most) { return static_cast<int>(random_.next(1, most)); }
  bool is_inside(int x, int z) const { return x > low_.x && x < far_.x && z > low_.z && z < far_.z; }

  Name node_for(Pos pos) {
    const int height = pos.y - low_.y;
    if (!height) return draw(4) == 1 ? cobble : mossy;
    if (is_inside(pos.x, pos.z)) return "air";
    // The top layer of the wall is closed even over an opening. Just below it, at height 3, air is
    // left alone and other nodes become cobble; the empty name tells build to skip the node.
    if (height == size_.y || !openings_.contains({pos.x, pos.z})) return cobble;
    if (height <= 2) return "air";
    return node_name(pos) == "air" ? Name() : cobble;
  }

  // Its front is turned to the room.
  void place_chest(Pos pos, std::size_t number) {
    std::vector<Pos> fronts;
    // A front needs open space before it and something solid behind it that is not another chest.
    // In a corner two sides can qualify, and one is drawn; if none does, facing stays 0.
    for (const Pos side : {Pos{-1, 0, 0}, Pos{1, 0, 0}, Pos{0, 0, -1}, Pos{0, 0, 1}})
      if (is_open(pos + side) && is_walkable(pos - side) && node_name(pos - side) != chest) fronts.push_back(side);
    const int facing =
        fronts.empty()
            ? 0
            : direction_facing(Vec(-fronts[static_cast<std::size_t>(random_.next(0, std::ssize(fronts) - 1))]));
    set_node(pos, {chest, facing});
    log_action("[kyr_dungeons] Filling chest ", number, " at ", pos);
    if (inventory(pos).has_list("main"))
      kyr_loot::fill_inventory(inventory(pos), "main", kyr_loot::get_multi_loot(loot(), random_), random_);
  }

  // low_ and far_ are opposite corners of the walls, size_ only the inside: from 0, 0, 0 a size of
  // 5, 4, 5 puts far_ at 6, 4, 6.
  Pos low_, size_, far_;
  // Borrowed, so the generator must outlive the room; the callback in request holds a share of it.
  Random& random_;
  std::set<Column> openings_{};
};

void request(Pos corner, Pos size, const std::shared_ptr<Random>& random, bool checks) {
  const Pos far = corner + size + Pos{1, 1, 1};
  log_verbose("[kyr_dungeons] size=", size, ", emerge from ", corner, " to ", far);
  // This may run after the caller has returned, hence the copies and the shared generator. It acts
  // only once nothing remains to be loaded, since the room reads and writes the whole area.
  emerge(corner, far, [=](Pos, Emerged, int remaining) {
    if (remaining) return;
    Room room(corner, size, *random);
    if (checks && !room.fits()) return;
    const int openings = room.find_openings();
    if (!checks || (openings >= 1 && openings <= most_openings)) room.build();
  });
}

void try_sites(Pos low, Pos high, std::uint32_t seed) {
  const auto& vars = kyr_vars::vars();
  const int lowest = std::max(std::max(vars.mg_overworld_min, vars.mg_bedrock_overworld_max) + 1, low.y),
            highest = std::min(vars.mg_overworld_max - 1, high.y);
  if (highest < lowest) return;
  const auto random = std::make_shared<Random>(std::int64_t{seed});
  const double side = vars.chunk_size_in_nodes;
  // One try for every 8192 nodes of the chunk, rounded up: a side of 80 gives 62.5, so 63.
  for (int tries = static_cast<int>(std::ceil(side * side * side / 8192)); tries > 0; --tries) {
    const Pos size = sizes[random->next(1, 4) - 1];
    if (lowest > highest - size.y - 1) continue;
    // The upper bounds keep the far walls inside the chunk and the ceiling no higher than highest.
    const auto x = random->next(low.x, high.x - size.x - 1), y = random->next(lowest, highest - size.y - 1),
               z = random->next(low.z, high.z - size.z - 1);
    request({static_cast<int>(x), static_cast<int>(y), static_cast<int>(z)}, size, random, true);
  }
}

const Module module{
    "kyr_dungeons", {.needs = {"kyr_init", "kyr_loot", "kyr_mapgen_core", "kyr_mobspawners", "kyr_structures"}}, [] {
      // Without a bulk function it runs after the buffer is written, so it sees the finished
      // caves; the high priority sorts it behind generators with lower numbers.
      if (enabled()) kyr_mapgen_core::register_generator("dungeons", {}, try_sites, 999999);
    }};

}  // namespace

bool spawn_dungeon(Pos corner, Random& random) {
  if (!enabled()) return false;
  const Pos size = sizes[random.next(1, 4) - 1];
  // The room draws from a copy, so the caller's generator advances only by the size. True means
  // requested, not yet built.
  request(corner, size, std::make_shared<Random>(random), false);
  return true;
}

}  // namespace tarnwick::kyr_dungeons
