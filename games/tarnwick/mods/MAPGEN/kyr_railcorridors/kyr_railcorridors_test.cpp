/*
 * Tests what mineshafts leave in the world. Most of them start a game filled with stone, let the
 * registered structure dig there or call one of the carving steps directly, and then count or read
 * nodes in a fixed box. The fixture owns the game, so each new one begins with fresh ground, while
 * several builds in one fixture dig into the same stone. Tests of single steps restore the nodes
 * around their point before each case, because the steps change the very ground they examine.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_minecarts/kyr_minecarts.h"
#include "kyr_railcorridors/parts.h"
#include "kyr_structures/kyr_structures.h"

namespace tarnwick::kyr_railcorridors {
namespace {

// The box is 80 by 100 by 80 nodes with its top at y -1, so site lies one node above the stone.
// The single steps are tried at a point well inside, where stone surrounds them on all sides.
constexpr Pos site{8, 0, 8}, low{-32, -100, -32}, high{47, -1, 47}, at{8, -20, 8};
constexpr Timber oak{"kyr_core:wood", "kyr_fences:fence"};

// Solid stone, and nothing else.
struct Ground {
  Game game;
  // The seed given here is the world's; build takes another one for the single mineshaft. The game
  // is a member and so exists before the body sets its first node.
  explicit Ground(std::map<std::string, std::string> choices = {}, std::uint64_t seed = 1)
      : game(GameOptions{
            .game = "tarnwick",
            .seed = seed,
            .settings = in_the_void(std::move(choices)),
            .pass_errors_on = true,
        }) {
    force_node(at);
    force_node({8, -60, 8});
    fill(low, high, "kyr_core:stone");
  }
  // insert leaves keys alone that are already there, so a setting that a test passes wins over
  // these two.
  static std::map<std::string, std::string> in_the_void(std::map<std::string, std::string> choices) {
    choices.insert({{"mg_name", "singlenode"}, {"kyr_disabled_structures", ""}});
    return choices;
  }
  // Both corners belong to the box. All positions go into a single set_nodes call, 640000 of them
  // for the whole ground.
  static void fill(Pos low, Pos high, Name node) {
    std::vector<Pos> all;
    for (int z = low.z; z <= high.z; ++z)
      for (int y = low.y; y <= high.y; ++y)
        for (int x = low.x; x <= high.x; ++x) all.push_back({x, y, z});
    set_nodes(all, {node});
  }
  // The result must be true even where nothing is dug, as in the test of places, so it doesn't
  // prove that there is a shaft. Tests have to count nodes for that.
  void build(std::int64_t seed, Pos pos = site) {
    Random random(seed);
    CHECK(kyr_structures::place_structure(pos, kyr_structures::registered_structures().at("mineshaft"), random, seed));
  }
  int count(const Filters& nodes) { return count_nodes(low, high, nodes); }
};

const Test shafts{
    "abandoned mineshafts have timbered corridors with rails, chests and carts", [] {
      // With certain chests and carts and no missing rails, the counts below depend on the layout
      // alone.
      Ground ground({{"kyr_railcorridors_probability_chest", "1"}, {"kyr_railcorridors_probability_cart", "1"},
          {"kyr_railcorridors_probability_damage", "0"}});
      ground.build(2);
      CHECK(ground.count({"group:rail"}) > 100);
      CHECK(ground.count({"kyr_minecarts:rail_v2_corner"}) > 0);  // where a line turns
      CHECK(ground.count({"kyr_core:wood"}) > 20);
      CHECK(ground.count({"kyr_fences:fence"}) > 20);
      CHECK(ground.count({"kyr_torches:torch_wall"}) > 0);
      const std::vector<Pos> chests = find_nodes(low, high, {"kyr_chests:chest_small"});
      CHECK(chests.size() > 3);
      for (const Pos chest : chests) CHECK(!inventory(chest).empty("main"));
      CHECK(kyr_minecarts::carts().size() > 3);
      for (const auto* cart : kyr_minecarts::carts()) {
        CHECK(kyr_minecarts::is_rail(*cart->connected_at));
        // One neighbour is enough, since a cart at the end of a line has rail on one side only.
        const Pos next = *cart->connected_at + cart->dir, back = *cart->connected_at - cart->dir;
        CHECK(kyr_minecarts::is_rail(next) || kyr_minecarts::is_rail(back));
        const bool loaded = std::ranges::any_of(cart->inventory, [](const std::string& item) { return !item.empty(); });
        // This holds both ways: a chest cart must carry something, and the other kinds nothing.
        SAME(loaded, cart->cart_type == "kyr_minecarts:chest_minecart");
      }
    }};

const Test webs{
    "where cobwebs are thick, cave spiders come out of cages among them", [] {
      for (const bool spawners : {true, false}) {
        // A world with many of them here.
        Ground ground({{"kyr_railcorridors_place_mob_spawners", spawners ? "true" : "false"}}, 83);
        // Three systems start at the same site, and their cobwebs and cages are counted together.
        for (const int seed : {1, 2, 3}) ground.build(seed);
        CHECK(ground.count({nodes.cobweb}) > 5);
        const std::vector<Pos> cages = find_nodes(low, high, {nodes.spawner});
        // Cobwebs are demanded in both runs, so a run without cages still shows that there were
        // places for them.
        SAME(!cages.empty(), spawners);
        for (const Pos cage : cages) SAME(meta(cage).text("Mob"), "mobs_yrm:cave_spider");
      }
    }};

const Test places{
    "mineshafts only begin deep enough and inside the ground", [] {
      Ground ground;
      ground.build(1, {8, 41, 8});
      ground.fill({0, -60, 0}, {16, -1, 16}, "kyr_core:water_source");
      for (const int seed : {1, 2, 3}) ground.build(seed);
      // The box holds just stone and water by now, so a single node of air would betray digging.
      SAME(ground.count({"air", "group:rail", "kyr_core:wood"}), 0);
    }};

const Test timber{
    "mineshafts in terracotta are made of dark oak", [] {
      Ground ground;
      // The clay is 17 nodes wide around the site, and corridors may leave it. That no oak post is
      // found shows that the timber is chosen once for a whole system.
      ground.fill({0, -62, 0}, {16, -1, 16}, "kyr_colorblocks:hardened_clay");
      ground.build(1);
      CHECK(ground.count({"kyr_fences:dark_oak_fence"}) > 0);
      SAME(ground.count({"kyr_fences:fence"}), 0);
    }};

const Test endless{
    "whatever players choose, a mineshaft ends somewhere", [] {
      Ground ground({{"kyr_railcorridors_chaos", "true"}, {"kyr_railcorridors_probability_fork", "1"}});
      // That this returns at all is half of the test; the count then shows that it did dig.
      ground.build(2);
      CHECK(ground.count({"group:rail"}) > 100);
    }};

const Test treasures{
    "mineshafts hold real things and enchanted books; classic ones saplings too, and some are of dark oak", [] {
      for (const bool classic : {false, true}) {
        Game game({
            .game = "tarnwick",
            .settings = {{"mg_name", classic ? "v6" : "singlenode"}},
            .pass_errors_on = true,
        });
        Random random(1);
        std::set<Name> found;
        int dark = 0;
        for (int i = 0; i < 1000; ++i) {
          for (const ItemStack& stack : get_treasures(random))
            if (!stack.empty()) found.insert(stack.name);
          // The comparison adds 1 or 0, so dark is the number of dark oak systems in 1000 draws;
          // classic worlds should have about 100.
          dark += choose_timber({"kyr_core:stone"}, random).wood == "kyr_core:darkwood";
        }
        // For a known item both sides are equal; for an unknown one the message carries its name.
        for (const Name item : found) SAME(cat(item, find_item(item) ? "" : " is missing"), item.str());
        CHECK(found.contains("kyr_enchanting:book_enchanted") && !found.contains("kyr_books:book"));
        // These are numbers of different items, so a new kind of loot changes them.
        SAME(found.size(), classic ? 23u : 21u);
        CHECK(classic ? dark > 50 && dark < 150 : dark == 0);
      }
    }};

const Test cubes{
    "corridors stop at liquids, buildings and what needs its ground", [] {
      Ground ground;
      // The place is an offset from the middle of the cube, and free is the answer expected from
      // Cube.
      struct Row {
        Name node;
        Pos where;
        bool free;
      };
      // A radius of 1 covers offsets from -1 to 1. The lava and the torch at height 2 are outside
      // of that and must still stop it. Posts and planks differ by place: a post at {1, 0, 0} is
      // cut, one in the corner at {1, 0, 1} is not.
      for (const Row& row : {Row{"kyr_core:stone", {1, 0, 1}, true}, Row{"kyr_core:cobweb", {1, 0, 1}, true},
               Row{"kyr_core:water_source", {1, 0, 1}, false}, Row{"kyr_core:lava_source", {1, 2, 1}, false},
               Row{"kyr_torches:torch", {0, 2, 0}, false}, Row{oak.post, {1, 0, 1}, false},
               Row{oak.post, {1, 0, 0}, true}, Row{oak.wood, {1, 1, 0}, true}, Row{oak.wood, {0, 0, 0}, false}}) {
        ground.fill(at - Pos{3, 3, 3}, at + Pos{3, 3, 3}, "kyr_core:stone");
        set_node(at + row.where, {row.node});
        // The torch hangs just outside the cube, beside the plank at {1, 1, 0}, so only the loss
        // of its plank can remove it.
        if (row.node == oak.wood && row.free) set_node(at + Pos{2, 1, 0}, {nodes.torch_wall, 3});
        SAME(cat(row.node, " ", Cube(at, 1, {"air"}, false, oak)), cat(row.node, " ", row.free));
        if (row.free) SAME(count_nodes(at - Pos{1, 1, 1}, at + Pos{1, 1, 1}, {"air"}), 27);
        SAME(count_nodes(at - Pos{3, 3, 3}, at + Pos{3, 3, 3}, {nodes.torch_wall}),
            0);  // it hung on a plank that was cut
      }
    }};

const Test platforms{
    "corridors get a floor of planks over gaps and of dirt over gravel", [] {
      Ground ground;
      struct Row {
        Name below, two_below, floor;
      };
      // Planks need something firm two nodes down: air over stone gets them, air over dirt stays
      // open. Gravel is replaced by dirt although it is no gap.
      for (const Row& row :
          {Row{"kyr_core:stone", "kyr_core:stone", "kyr_core:stone"}, Row{"air", "kyr_core:stone", oak.wood},
              Row{"air", nodes.dirt, "air"}, Row{"kyr_core:gravel", "kyr_core:stone", nodes.dirt}}) {
        set_node(at.below(2), {row.two_below});
        set_node(at.below(), {row.below});
        Platform(at, 0, oak.wood);
        SAME(node_name(at.below()), row.floor);
      }
    }};

const Test frames{
    "a frame holds the ceiling, with torches at its plank; under open air there are only torches on the floor", [] {
      Ground ground;
      // Ceiling 2 leaves stone right above the plank's height, ceiling 3 leaves one node of air
      // between. The second fill also clears away the first frame with its torches.
      for (const int ceiling : {2, 3}) {
        ground.fill(at - Pos{2, 1, 2}, at + Pos{2, ceiling - 1, 2}, "air");
        WoodSupport(at, oak, true, Axis::z);
        const bool holds = ceiling == 2;
        for (const int x : {-1, 1}) {
          SAME(node_name(at + Pos{x, -1, 0}), holds ? oak.post : nodes.torch_floor);
          SAME(node_name(at + Pos{x, 0, 0}), holds ? oak.post : Name("air"));
        }
        for (const int x : {-1, 0, 1}) SAME(node_name(at + Pos{x, 1, 0}), holds ? oak.wood : Name("air"));
        for (const int z : {-1, 1}) SAME(node_name(at + Pos{0, 1, z}), holds ? nodes.torch_wall : Name("air"));
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_railcorridors
