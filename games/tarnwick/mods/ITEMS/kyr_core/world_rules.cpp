// world_rules.cpp: what the world does by itself: lava and water harden, grass spreads, cactus and cane grow, leaves
// decay, water freezes. Each rule is a periodic action, or runs after something was dug or placed.
#include "engine/mapgen/biomes.h"
#include "engine/mapgen/hardening.h"
#include "kyr_core/parts.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_util/kyr_util.h"
#include "kyr_weather/kyr_weather.h"

namespace tarnwick::kyr_core {
namespace {

// Taking one off and adding it spans the 3x3x3 nodes around a place. The sides are the four level
// neighbours, without corners.
constexpr Pos one{1, 1, 1}, sides[] = {{-1, 0, 0}, {1, 0, 0}, {0, 0, -1}, {0, 0, 1}};

struct State {
  // Seeded with the world's seed, so the same calls in the same order pick the same grass again.
  Random spread{static_cast<std::int64_t>(world_seed())};
};
PerGame<State> state;

// Drops as if nobody had dug it, each a little beside the middle.
void scatter_drops(Pos pos, const Node& node, double aside) {
  const auto offset = [&] { return random_real(-aside, aside); };
  for (const ItemStack& drop : node_drops(node)) {
    const double x = offset(), y = offset();
    add_item(Vec(pos) + Vec{x, y, offset()}, drop);
  }
}

// Liquids

Name rock_of(const Node& lava) {
  // What isn't lava gives an empty name. harden is handed this function too, besides the rock it
  // has to set.
  if (!group(lava, "lava")) return {};
  return item_def(lava).liquid == Liquid::flowing ? Name("kyr_core:cobble") : Name("kyr_core:obsidian");
}

void harden_loudly(Pos pos, Name into) {
  harden(pos, into, rock_of);
  play_sound({"fire_extinguish_flame", 0.25}, {.pos = pos, .distance = 16}, true);
}

// Which of the two hardens depends on where the water is: under the lava the water turns to stone,
// beside or above it the lava turns to rock.
void cool_lava(Pos lava, const Node& node) {
  for (Pos water : find_nodes(lava - one, lava + one, {"group:water"})) {
    const Pos d = water - lava;
    // Water at {1, 0, 0} gives a sum of 1 and is beside; at {1, 0, 1} the sum is 2, so the two
    // only touch at an edge and nothing happens.
    const bool beside = d.y == 0 && std::abs(d.x) + std::abs(d.z) == 1, straight = d.x == 0 && d.z == 0;
    if (straight && d.y < 0) harden_loudly(water, "kyr_core:stone");
    else if (beside || straight) harden_loudly(lava, rock_of(node));
  }
}

// What can run down flows nowhere else. At the foot of a fall it runs to all sides.
bool runs_sideways(Pos pos, const Node& node, const ItemDef& liquid) {
  constexpr int falls = 8;
  // Over a place that can be flooded, or over more liquid, it goes down and spares what is beside
  // it. That keeps the nodes along a fall from being washed away.
  if (def_at(pos.below()).floodable || group(get_node(pos.below()), "liquid")) return false;
  // A falling node has the bit 8 set and spreads whatever its level. Otherwise the level must
  // exceed 8 minus the range: with a range of 4, levels 5 to 7 run on and level 4 is the end of
  // the stream.
  return node.byte & falls || node.byte > 8 - liquid.liquid_range;
}

// Calls act(pos) for each neighbour of that liquid which flows, or stands, into the node.
void liquid_flow_action(Pos pos, Name liquid, void (*act)(Pos)) {
  // Nothing flows in from below, so that neighbour is left out. With two streams coming in, act
  // runs twice; wash_away reads the node anew each time and leaves air alone.
  for (const Pos d : {sides[0], sides[1], sides[2], sides[3], Pos{0, 1, 0}}) {
    const Node node = get_node(pos + d);
    const ItemDef* def = find_item(node.name);
    if (!def || !def->groups[liquid]) continue;
    // From above it comes in at any level, and a source beside the node does too. Only a flowing
    // neighbour at the side has to pass runs_sideways.
    if (d.y > 0 || def->liquid == Liquid::source || runs_sideways(pos + d, node, *def)) act(pos);
  }
}

void wash_away(Pos pos) {
  // Read before the node is lost, since the drops are worked out from it.
  const Node node = get_node(pos);
  if (node.name == "air" || node.name == "ignore") return;
  lose_node(pos);
  scatter_drops(pos, node, 0.25);
}

// Unlike wash_away, this leaves no drops: what lava takes is gone.
void burn_away(Pos pos) {
  lose_node(pos);
  play_sound({"builtin_item_lava", 0.25}, {.pos = pos, .distance = 16}, true);
  check_falling_around(pos);
}

// Cactus and sugar cane, three blocks high at most: only the lowest one of a column makes it grow.

void grow_column(Pos pos, Name plant) {
  // Adds one block at a time. Above a single block it finds air, fills it and returns, because
  // what it read was air and not the plant. With two blocks it passes the first and fills the
  // second place; with three it changes nothing.
  for (const Pos top : {pos.above(), pos.above(2)}) {
    const Name there = node_name(top);
    if (there == "air") set_node(top, {plant});
    if (there != plant) return;
  }
}

// The blocks higher up have cactus below them, not sand, so they stop here and a column can't grow
// past three.
void grow_cactus(Pos pos) {
  if (group(get_node(pos.below()), "sand")) grow_column(pos, "kyr_core:cactus");
}

void grow_cane(Pos pos) {
  // The search takes in the level below the cane and the corners, so water diagonal to the soil is
  // near enough.
  if (group(get_node(pos.below()), "soil_sugarcane") &&
      count_nodes(pos - one, pos + one, {"group:water", "group:frosted_ice"}))
    grow_column(pos, "kyr_core:reeds");
}

// From here upward it breaks and falls to one side.
void topple_cactus(Pos pos) {
  // Gives up to 0.75 to either side; the root makes larger values more likely than small ones.
  // Both numbers are drawn once and serve as offset and as speed, so the whole column falls the
  // same way.
  const auto aside = [] { return (one_in(2) ? 0.5 : -0.5) * std::sqrt(random_real()) * 1.5; };
  const double dx = aside(), dz = aside();
  for (; node_name(pos) == "kyr_core:cactus"; pos = pos.above()) {
    remove_node(pos);
    if (Object item = add_item(Vec(pos) + Vec{dx, 0.25, dz}, "kyr_core:cactus")) item.set_velocity({dx, 1, dz});
  }
  // The loop has ended one above the last cactus removed, so the place below is the top of the
  // gap, where something may have rested.
  check_falling_around(pos.below());
}

// Rails are too flat for that, so that a cactus may stand beside a track and break the carts that come past.
bool crowds_cactus(Pos pos) {
  const ItemDef* def = find_item(get_node(pos).name);
  return def && def->walkable && !def->groups["rail"];
}

// Its spikes destroy what lies at them, and bear nothing solid beside them.
void prick(Pos pos, const Node&, int, int objects_around) {
  // Skips the search when nothing is near. Only dropped items are removed here; players and mobs
  // within reach are left as they are.
  if (objects_around)
    for (const Object object : objects_near(pos, 0.9))
      if (object.is("__builtin:item")) kyr_util::remove_entity(object);
  // Each block tests its own four sides, so a wall beside the second block brings down that one
  // and those above, while the first stays.
  if (std::ranges::any_of(sides, [&](Pos side) { return crowds_cactus(pos + side); })) topple_cactus(pos);
}

// Runs after any digging, whatever was dug: the soil under a cane brings down the whole column, a
// cane in its middle only the part above.
void drop_canes_above(Pos dug) {
  for (Pos pos = dug.above(); node_name(pos) == "kyr_core:reeds"; pos = pos.above()) {
    remove_node(pos);
    add_item(pos, "kyr_core:reeds");
  }
}

// Soils

bool keeps_grass_out(const Node& above) { return group(above, "opaque") == 1 || group(above, "liquid"); }

void spread_grass(Pos dirt) {
  const Pos above = dirt.above();
  // There may be no light value for a place; then the grass doesn't spread.
  const std::optional<int> light = light_at(above);
  if (keeps_grass_out(get_node(above)) || !light) return;
  // Reaches three up but only one down, so grass comes down a steeper step than it climbs.
  const std::vector<Pos> sources = find_nodes(dirt - one, dirt + Pos{1, 3, 1}, {"group:spreading_dirt_type"});
  if (sources.empty()) return;
  // One source is picked before its light is known. If that one is too dark, this attempt ends,
  // even when another source would do.
  const Pos source =
      sources[static_cast<std::size_t>(state->spread.next(0, static_cast<std::int64_t>(sources.size()) - 1))];
  const std::optional<int> source_light = light_at(source.above());
  // The dirt needs a light of 4 above it, the source a light of 9.
  if (!source_light || *light < 4 || *source_light < 9) return;
  const Node kind = get_node(source);
  // Grass blocks of any kind spread as plain grass; mycelium and the like spread under their own
  // name.
  set_node(dirt, {group(kind, "grass_block") ? Name("kyr_core:dirt_with_grass") : kind.name});
  if (node_name(dirt) == "kyr_core:mycelium" && group(get_node(above), "non_mycelium_plant")) dig_at(above);
}

void smother_grass(Pos pos) {
  // This is the same test that stops spread_grass, so covered dirt doesn't turn back and forth
  // between the two rules.
  if (keeps_grass_out(get_node(pos.above()))) set_node(pos, {"kyr_core:dirt"});
}

// Paths and farmland don't bear what is built on them.
bool turn_to_dirt_below(Pos pos, const Node& placed) {
  const Pos below = pos.below();
  if ((group(placed, "solid") || group(placed, "dirtifier")) && group(get_node(below), "dirtifies_below_solid") == 1)
    set_node(below, {"kyr_core:dirt"});
  return false;
}

// For solid blocks that came to lie on a path without being placed by hand, which
// turn_to_dirt_below doesn't get to see.
void smother_path(Pos pos) {
  if (group(get_node(pos.above()), "solid")) set_node(pos, {"kyr_core:dirt"});
}

void replace_dry_grass(Pos pos, const Node& old) {
  const bool snowed = old.name == "kyr_core:dirt_with_dry_grass_snow";
  set_node(pos, {snowed ? Name("kyr_core:dirt_with_grass_snow") : Name("kyr_core:dirt_with_grass"), old.byte});
}

// Leaves

void decay_leaves(Pos pos, const Node& leaves) {
  scatter_drops(pos, leaves, 0.5);
  remove_node(pos);
  add_spawner({
      .pos = {Vec(pos) - Vec{0.4, 0.4, 0.4}, Vec(pos) + Vec{0.4, 0.4, 0.4}},
      .velocity = {{-0.2, -0.2, -0.2}, {0.2, 0.1, 0.2}},
      .acceleration = Vec{0, -9.81, 0},
      .life = {0.1, 0.5},
      .size = {0.5, 1.5},
      .amount = static_cast<double>(random_int(10, 20)),
      .seconds = 0.1,
      .collides = true,
      .node = leaves.name,
  });
  check_falling_around(pos);
  // The leaves must be removed by now, or check_vines_supported would still find them holding the
  // vines. Vines further down that hung from these are left to the slower decay in load_vines.
  for (const Pos d : {Pos{0, 0, -1}, Pos{0, 0, 1}, Pos{-1, 0, 0}, Pos{1, 0, 0}, Pos{0, -1, 0}})
    if (const Node vine = get_node(pos + d); vine.name == "kyr_core:vine" && !check_vines_supported(pos + d, vine))
      decay_vine(pos + d, vine);
}

// A tear swells under the block, then falls.
void cry(Pos pos) {
  const Name below = get_node(pos.below()).name;
  // A full block underneath leaves no room for a tear.
  if (!find_item(below) || supports_vines(below)) return;
  after(random_real(0.1, 1.5), [pos] {
    const double x = random_real(), z = random_real();
    Particles tear{
        .pos = Vec(pos) + Vec{x - 0.5, -0.51, z - 0.5},
        .life = random_real(0.5, 1.5),
        .size = random_real(1.3, 2.5),
        .texture = "kyr_core_crying_obsidian_tear.png",
    };
    add_particle(tear);
    // The first particle hangs still just under the bottom face, at -0.51. Its life is a single
    // number, so low is all of it, and the falling copy starts at the same spot when the hanging
    // one ends.
    after(tear.life.low, [tear]() mutable {
      tear.acceleration = Vec{0, -9, 0};
      tear.life = random_real(1.2, 4.5);
      tear.collides = true;
      add_particle(tear);
    });
  });
}

// Snow and ice

// Snow melts layer by layer.
void melt(Pos pos, const Node& node) {
  if (!kyr_weather::keeps_off_snow(pos)) return;
  if (node.name == "kyr_core:ice") return melt_ice(pos);
  // Three layers leave 2 and become snow_2; two leave 1 and become plain snow, which has no number
  // in its name; the last one leaves 0 and is removed below.
  if (const int left = group(node, "top_snow") - 1; left > 0) {
    set_node(pos, {left == 1 ? Name("kyr_core:snow") : Name(cat("kyr_core:snow_", left))});
    return;
  }
  remove_node(pos);
  check_falling_around(pos);
}

void freeze(Pos pos, const Node& water) {
  constexpr int open_sky = 15;
  // The light is taken for noon, 0.5 of a day, so freezing doesn't depend on the hour, and any
  // roof that dims it prevents ice. The upper four bits of the water's own light are its light at
  // night, which comes from lamps: from 10 on, water stays liquid.
  if (kyr_weather::has_snow(pos) && natural_light_at(pos.above(), 0.5) == open_sky && water.light >> 4 < 10)
    swap_node(pos, {"kyr_core:ice"});
}

}  // namespace

// On average a rule reaches a node once in interval times chance seconds: a cactus gets its turn
// about every 25 * 40 = 1000 seconds. The tests derive their waiting times from these numbers, so
// change them together.
void load_world_rules() {
  register_periodic(PeriodicAction{
      .label = "Lava cooling",
      .nodes = {"group:lava"},
      .neighbours = {"group:water"},
      .interval = 1,
      .min_y = kyr_vars::vars().mg_end_min,
      .action = cool_lava,
  });
  // A neighbour may also touch at a corner, so this list only narrows the search;
  // liquid_flow_action decides whether water really flows in.
  register_periodic(PeriodicAction{
      .label = "Wash away dig_by_water nodes by water flow",
      .nodes = {"group:dig_by_water"},
      .neighbours = {"group:water"},
      .interval = 1,
      .action = [](Pos pos) { liquid_flow_action(pos, "water", wash_away); },
  });
  wash_away_in_new_land({"group:dig_by_water"});
  register_periodic(PeriodicAction{
      .label = "Destroy destroy_by_lava_flow nodes by lava flow",
      .nodes = {"group:destroy_by_lava_flow"},
      .neighbours = {"group:lava"},
      .interval = 1,
      .chance = 5,
      .action = [](Pos pos) { liquid_flow_action(pos, "lava", burn_away); },
  });

  register_periodic(PeriodicAction{
      .label = "Cactus growth",
      .nodes = {"kyr_core:cactus"},
      .neighbours = {"group:sand"},
      .interval = 25,
      .chance = 40,
      .action = grow_cactus,
  });
  register_periodic(
      PeriodicAction{.label = "Cactus mechanisms", .nodes = {"kyr_core:cactus"}, .interval = 1, .action = prick});
  register_periodic(PeriodicAction{
      .label = "Sugar canes growth",
      .nodes = {"kyr_core:reeds"},
      .neighbours = {"group:soil_sugarcane"},
      .interval = 25,
      .chance = 40,
      .action = grow_cane,
  });
  on_dig.add(drop_canes_above);

  register_periodic(PeriodicAction{
      .label = "Grass block and mycelium spread",
      .nodes = {"kyr_core:dirt"},
      .neighbours = {"air", "group:grass_block_no_snow", "kyr_core:mycelium"},
      .interval = 30,
      .chance = 20,
      .catch_up = false,
      .action = spread_grass,
  });
  register_periodic(PeriodicAction{
      .label = "Grass block / mycelium in darkness",
      .nodes = {"group:spreading_dirt_type"},
      .interval = 8,
      .chance = 50,
      .catch_up = false,
      .action = smother_grass,
  });
  on_place.add(turn_to_dirt_below);
  register_periodic(PeriodicAction{
      .label = "Turn grass path below solid block into dirt",
      .nodes = {"kyr_core:grass_path"},
      .neighbours = {"group:solid"},
      .interval = 8,
      .chance = 50,
      .action = smother_path,
  });
  // Running at each load does no harm, since a replaced node no longer bears one of these names.
  register_load_action(LoadAction{
      .name = "kyr_core:replace_legacy_dry_grass_0_65_0",
      .label = "Replace legacy dry grass",
      .nodes = {"kyr_core:dirt_with_dry_grass", "kyr_core:dirt_with_dry_grass_snow"},
      .every_time = true,
      .action = replace_dry_grass,
  });

  load_vines();
  register_periodic(PeriodicAction{
      .label = "Leaf decay",
      .nodes = {"group:orphan_leaves"},
      .interval = 5,
      .chance = 10,
      .action = decay_leaves,
  });
  register_periodic(PeriodicAction{
      .label = "Obsidian cries",
      .nodes = {"kyr_core:crying_obsidian"},
      .interval = 5,
      .chance = 10,
      .action = cry,
  });

  register_periodic(PeriodicAction{
      .label = "Top snow and ice melting",
      .nodes = {"group:top_snow", "kyr_core:ice"},
      .interval = 16,
      .chance = 8,
      .action = melt,
  });
  // Only sources are listed, so running water doesn't freeze.
  register_periodic(PeriodicAction{
      .label = "Freeze water in cold areas",
      .nodes = {"kyr_core:water_source", "kyrx_core:river_water_source"},
      .interval = 32,
      .chance = 8,
      .action = freeze,
  });
}

}  // namespace tarnwick::kyr_core
