/*
 * Decides what goes into a mineshaft: its timber, the loot of chests and carts, the spider
 * spawners and the final shape of the rails. Rails are collected by on_place_node between on_start
 * and on_finish, because they can be connected only when the whole system is there. Carts get
 * their record and cargo during the building, and on_finish then turns those that stand on the
 * collected rails. Chests and carts draw from the same loot pools, which are built once with the
 * state.
 */
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_entity_invs/kyr_entity_invs.h"
#include "kyr_loot/kyr_loot.h"
#include "kyr_minecarts/kyr_minecarts.h"
#include "kyr_mobspawners/kyr_mobspawners.h"
#include "kyr_railcorridors/parts.h"
#include "kyr_structures/kyr_structures.h"

namespace tarnwick::kyr_railcorridors {
namespace {

bool is_classic() { return map_setting("mg_name") == "v6"; }

constexpr Timber oak{"kyr_core:wood", "kyr_fences:fence"}, dark_oak{"kyr_core:darkwood", "kyr_fences:dark_oak_fence"};
struct Chance {
  Timber timber;
  int per_mille;
};
constexpr Chance corridor_woods[] = {{oak, 900}, {dark_oak, 100}};  // in classic worlds
static_assert(corridor_woods[0].per_mille + corridor_woods[1].per_mille == 1000,
    "Rail corridor wood chances should add up to 1000 per mille");

using kyr_structures::LootRow, kyr_structures::enchanted, kyr_structures::pool;
// The weights add up to 71, so a name tag comes in 30 of 71 draws.
constexpr LootRow treasure[] = {
    {"kyr_mobs:nametag", 30},
    {"kyr_core:apple_gold", 20},
    {"kyr_books:book", 10, 1, 1, enchanted},
    {"", 5},
    {"kyr_core:pick_iron", 5},
    {"kyr_core:apple_gold_enchanted", 1},
};

constexpr LootRow supplies[] = {
    // item, weight, least, most, enchanted
    {"kyr_farming:bread", 15, 1, 3},
    {"kyr_core:coal_lump", 10, 3, 8},
    {"kyr_farming:beetroot_seeds", 10, 2, 4},
    {"kyr_farming:melon_seeds", 10, 2, 4},
    {"kyr_farming:pumpkin_seeds", 10, 2, 4},
    {"kyr_core:iron_ingot", 10, 1, 5},
    {"kyr_core:lapis", 5, 4, 9},
    {"corvels:redstone", 5, 4, 9},
    {"kyr_core:gold_ingot", 5, 1, 3},
    {"kyr_core:diamond", 3, 1, 2},
};

// The weights add up to 50: plain rails come in 20 of 50 draws, each special rail in 5 of 50.
constexpr LootRow rails[] = {
    {"kyr_minecarts:rail_v2", 20, 4, 8},
    {"kyr_torches:torch", 15, 1, 16},
    {"kyr_minecarts:activator_rail_v2", 5, 1, 4},
    {"kyr_minecarts:detector_rail_v2", 5, 1, 4},
    {"kyr_minecarts:golden_rail_v2", 5, 1, 4},
};

constexpr LootRow spare_cart[] = {
    {"kyr_minecarts:minecart"},
};

constexpr LootRow saplings[] = {
    {"kyr_core:darksapling", 1, 1, 3},
    {"kyr_core:birchsapling", 1, 1, 2},
    {"", 6},
};

// Only classic worlds add the saplings, as a fifth pool.
std::vector<kyr_loot::Pool> loot() {
  std::vector<kyr_loot::Pool> pools{
      pool(1, 1, treasure), pool(2, 4, supplies), pool(3, 3, rails), pool(0, 1, spare_cart)};
  if (is_classic()) pools.push_back(pool(1, 3, saplings));
  return pools;
}

struct State {
  std::vector<kyr_loot::Pool> loot = kyr_railcorridors::loot();
  std::vector<Pos> rails{};  // of the system that is being built
};
PerGame<State> state;

// The slots of a cart's record, which are texts.
class Cargo : public Slots {
 public:
  // Holds a reference and no copy, so the cart's record must outlive the Cargo, and what is set
  // here lands in the record at once.
  explicit Cargo(std::vector<std::string>& slots) : slots_(slots) {}
  int size(Name) const override { return static_cast<int>(slots_.size()); }
  // Slots count from 1. Outside the range, reading gives an empty stack and writing does nothing.
  ItemStack get(Name, int slot) const override {
    return has(slot) ? ItemStack::read(slots_[index(slot)]) : ItemStack();
  }
  void set(Name, int slot, ItemStack stack) override {
    if (has(slot)) slots_[index(slot)] = stack.to_text();
  }

 private:
  static std::size_t index(int slot) { return static_cast<std::size_t>(slot) - 1; }
  bool has(int slot) const { return slot >= 1 && slot <= std::ssize(slots_); }
  std::vector<std::string>& slots_;
};

bool carries_loot(Name cart) {
  return cart == "kyr_minecarts:chest_minecart" || cart == "kyr_minecarts:hopper_minecart";
}

}  // namespace

// In classic worlds the shares are subtracted from a draw of 1 to 1000 until nothing is left: 900
// leaves 0 after oak and gives oak, 901 leaves 1 and goes on to dark oak. Elsewhere the ground
// decides and no draw is taken.
Timber choose_timber(const Node& ground, Random& random) {
  if (!is_classic()) return group(ground, "hardened_clay") ? dark_oak : oak;
  int left = draw(random, 1, 1000);
  for (const Chance& chance : corridor_woods)
    if ((left -= chance.per_mille) <= 0) return chance.timber;
  return oak;
}

// Has to run before the first rail of a system, or on_finish would work on those of the previous
// one too.
void on_start() { state->rails.clear(); }
void on_place_node(Pos pos, const Node& node) {
  if (node.name == nodes.rail) state->rails.push_back(pos);
}
void on_finish() {
  // Connections depend on the neighbours, so this waits until all rails of the system are placed.
  for (const Pos rail : state->rails)
    kyr_minecarts::update_rail_connections(rail, {.legacy = true, .ignore_neighbor_connections = true});
  // The carts stood there before, and now turn along their rails.
  const std::set<Pos> rails(state->rails.begin(), state->rails.end());
  // Goes through all carts of the game, so those that aren't connected to a rail of this system
  // are skipped.
  for (kyr_minecarts::CartData* cart : kyr_minecarts::carts()) {
    if (!cart->connected_at || !rails.contains(*cart->connected_at)) continue;
    cart->dir = kyr_minecarts::direction_on(*cart->connected_at, cart->dir);
    kyr_minecarts::save_cart_data(cart->uuid);
  }
}
void on_construct_spawner(Pos pos) {
  kyr_mobspawners::setup_spawner(pos, {.mob = "mobs_yrm:cave_spider", .min_light = 0, .max_light = 7});
}

// Creates the cart's record, fills it if the cart carries loot, and returns the text from which
// the entity is made. What the loot is comes from pr; how it is spread over the slots comes from
// pr_carts.
std::string create_cart_staticdata(Name entity_id, Pos pos, Random& pr, Random& pr_carts) {
  const std::string uuid = kyr_minecarts::create_minecart(entity_id, pos, kyr_minecarts::east);
  kyr_minecarts::CartData* cart = kyr_minecarts::get_cart_data(uuid);
  if (cart && carries_loot(entity_id)) {
    const std::vector<ItemStack> treasures = get_treasures(pr);
    const auto size = find_entity_def(entity_id)->fields[kyr_entity_invs::_inv_size];
    // The empty slots have to exist first, since Cargo takes its size from them. An entity without
    // a size gets none, and so no loot.
    cart->inventory.assign(static_cast<std::size_t>(size.value_or(0)), "");
    Cargo cargo(cart->inventory);
    kyr_loot::fill_inventory(cargo, "main", treasures, pr_carts);
    // Saved before the static data is read below, so that the record is up to date with its cargo.
    kyr_minecarts::save_cart_data(uuid);
  }
  return kyr_minecarts::cart_staticdata(uuid);
}

std::vector<ItemStack> get_treasures(Random& pr) { return kyr_loot::get_multi_loot(state->loot, pr); }

}  // namespace tarnwick::kyr_railcorridors
