// What no single rule's test finds: everything that a game has is placed, clicked, used, dug, blown up, saved and woken
// once, and much new land is made. Whatever comes of it, no error is logged and nothing nameless stands in the map.
#include <set>
#include "engine/mapgen/mapgen.h"
#include "engine/module_api.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "engine/testing/test_folder.h"
#include "engine/world/map.h"

namespace builtin {
namespace {

using namespace engine;

constexpr Pos spot{0, 60, 0};
constexpr Vec beside{2, 59.5, 0};

// These say in the log that they aren't meant for this: hands can't be placed, and pictures need to be chosen.
bool is_no_block(Name item) { return item.starts_with("kyr_meshhand:"); }
bool needs_picture(Name entity) {
  return entity.starts_with("kyr_paintings:") || entity.starts_with("kyr_itemframes:");
}

// Fails once for each kind of error, with what was done when it came.
class Errors {
 public:
  void look(std::string_view doing) {
    for (const LogLine& line : take_log(Level::error, Level::error))
      if (seen_.insert(line.text.substr(0, line.text.find(" at ("))).second)
        check_failed(__FILE__, __LINE__, cat(doing, ": ", line.text));
  }

 private:
  std::set<std::string> seen_;
};

// A small floor in the empty air, and Ann beside it, well and with nothing in her hands.
void tidy(Hand& hand) {
  for (int x = -1; x <= 2; ++x)
    for (int z = -1; z <= 1; ++z)
      for (int y = 59; y <= 62; ++y) set_node({x, y, z}, {y == 59 ? resolve("mapgen_stone") : Name("air")});
  for (Object object : objects_near(Vec(spot), 20))
    if (!object.is_player()) object.remove();
  Player ann = hand.player();
  hand.close();
  ann.set_health(ann.hp_max());
  ann.inventory().set_list("main", {});
  hand.go(beside);
}

// What can't be done is refused, which is as good as doing it.
template <class F> void attempt(Hand& hand, F f) {
  static_cast<void>(refuses([&] { f(hand); }));
}

void use_item(Hand& hand, Name item) {
  tidy(hand);
  hand.holds(item);
  attempt(hand, [](Hand& hand) { hand.aim(spot.below(), {0, 1, 0}).place(); });
  attempt(hand, [](Hand& hand) { hand.aim(spot.below(), {0, 1, 0}).use(); });
  attempt(hand, [](Hand& hand) { hand.aim_at_nothing().place(); });
  attempt(hand, [](Hand& hand) { hand.drop(); });
  hand.wait(0.1);
}

void try_node(Hand& hand, Name node) {
  tidy(hand);
  set_node(spot, {node});
  attempt(hand, [](Hand& hand) { hand.aim(spot).place(); });
  attempt(hand, [](Hand& hand) { hand.aim(spot).hit(); });
  hand.wait(0.1);
  attempt(hand, [](Hand& hand) { hand.aim(spot).dig_now(); });
}

// All round a charge that is lit by hand.
void blow_up(Hand& hand, const std::vector<Name>& nodes) {
  constexpr struct {
    Name charge, lighter;
  } charges[] = {{"kyr_tnt:tnt", "kyr_fire:flint_and_steel"}, {"tnt:tnt", "default:torch"}};
  constexpr int longest_fuse = 6;
  for (const auto& [charge, lighter] : charges) {
    if (!find_item(charge)) continue;
    tidy(hand);
    set_node(spot, {charge});
    hand.holds(lighter);
    hand.aim(spot);
    if (lighter == "default:torch") hand.hit();
    else hand.place();
    auto next = nodes.begin();
    for (int x = -2; x <= 2; ++x)
      for (int y = -2; y <= 2; ++y)
        for (int z = -2; z <= 2; ++z)
          if (next != nodes.end() && Pos{x, y, z} != Pos{0, 0, 0}) set_node(spot + Pos{x, y, z}, {*next++});
    hand.go(Vec(spot) + Vec{0, 20, 0});
    hand.wait(longest_fuse);
    CHECK(node_name(spot) != charge);
  }
}

void sweep(const char* name) {
  constexpr std::size_t round_a_charge = 124;
  TestFolder folder;
  Game game({
      .game = name,
      .world = folder,
      .settings = {{"mg_name", "singlenode"}, {"active_block_range", "1"}, {"enable_damage", "false"}},
  });
  Hand hand(game, "ann");
  clear_log();
  Errors errors;
  std::vector<Name> nodes;
  for (const ItemDef* def : all_items()) {
    if (def->name.empty() || def->name == "ignore" || is_no_block(def->name)) continue;
    use_item(hand, def->name);
    errors.look(cat(def->name, " used"));
    if (def->kind != ItemKind::node) continue;
    nodes.push_back(def->name);
    try_node(hand, def->name);
    errors.look(cat(def->name, " clicked and dug"));
  }
  for (std::size_t from = 0; from < nodes.size(); from += round_a_charge) {
    const std::size_t to = std::min(nodes.size(), from + round_a_charge);
    blow_up(hand, {nodes.begin() + static_cast<std::ptrdiff_t>(from), nodes.begin() + static_cast<std::ptrdiff_t>(to)});
    errors.look(cat(nodes[from], " to ", nodes[to - 1], " blown up"));
  }
  tidy(hand);
  for (const EntityDef* def : all_entity_defs()) {
    if (needs_picture(def->name)) continue;
    add_entity(Vec(spot), def->name);
    hand.wait(0.1);
    errors.look(cat(def->name, " added"));
  }
  hand.restart();
  hand.join("ann");
  hand.wait(2);
  errors.look("after a restart");
}

const Test all_of_tarnwick{"everything in tarnwick can be met without an error", [] { sweep("tarnwick"); }};
const Test all_of_brenmoor{"everything in brenmoor can be met without an error", [] { sweep("brenmoor"); }};
const Test all_of_lumquist{"everything in lumquist can be met without an error", [] { sweep("lumquist"); }};

// The first thing in the loaded land that is no node.
std::string find_nonsense() {
  for (const Block* block : loaded_blocks())
    for (const std::uint16_t id : block->contents) {
      const ItemDef& def = item_of_id(id);
      if (def.name.empty() || !find_item(def.name) || def.kind != ItemKind::node)
        return cat("\"", def.name, "\" in the block ", block->at);
    }
  return "only nodes";
}

// Land at the height of the sun, of the End and of the underworld, made, saved and read back.
void make_land(const char* name, const std::string& generator, int chunks) {
  for (const int seed : {1, 2}) {
    TestFolder folder;
    Game game({.game = name, .world = folder, .seed = seed, .settings = {{"mg_name", generator}}});
    clear_log();
    Errors errors;
    const std::string which = cat(name, " ", generator, " ", seed, ": ");
    const int side = chunk_side() * chunks;
    for (const int y : {0, -27000, -29000}) {
      const int width = y == 0 ? side : chunk_side() * 2;
      emerge({seed * 1000, y, 0}, {seed * 1000 + width - 1, y, width - 1});
    }
    game.step();
    SAME(values(which, find_nonsense()), values(which, "only nodes"));
    game.restart();
    emerge({seed * 1000, 0, 0}, {seed * 1000 + side - 1, 0, side - 1});
    game.step();
    SAME(values(which, find_nonsense()), values(which, "only nodes"));
    errors.look(which);
  }
}

// One test each, so that they run side by side.
const Test v5{"new land of v5 holds only nodes, also when it is read back", [] { make_land("tarnwick", "v5", 4); }};
const Test v6{"new land of v6 holds only nodes, also when it is read back", [] { make_land("tarnwick", "v6", 4); }};
const Test v7{"new land of v7 holds only nodes, also when it is read back", [] { make_land("tarnwick", "v7", 4); }};
const Test flat{"new flat land holds only nodes, also when it is read back", [] { make_land("tarnwick", "flat", 3); }};
const Test valleys{
    "new valleys hold only nodes, also when they are read back", [] { make_land("tarnwick", "valleys", 4); }};
const Test carpathian{
    "new mountains hold only nodes, also when they are read back", [] { make_land("tarnwick", "carpathian", 4); }};
const Test fractal{
    "new fractal land holds only nodes, also when it is read back", [] { make_land("tarnwick", "fractal", 3); }};
const Test others{
    "new land of the other games holds only nodes, also when it is read back", [] {
      make_land("brenmoor", "v7", 4);
      make_land("lumquist", "singlenode", 2);
    }};

}  // namespace
}  // namespace builtin
