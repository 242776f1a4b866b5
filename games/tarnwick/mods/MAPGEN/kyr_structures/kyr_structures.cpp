// kyr_structures.cpp: the registry, and how a structure comes to stand.
#include "kyr_structures/kyr_structures.h"
#include "engine/mapgen/mapgen.h"
#include "engine/objects/body.h"
#include "kyr_core/kyr_core.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_ocean/kyr_ocean.h"
#include "kyr_structures/parts.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_structures {
namespace {

// Kept once per game. The settings are read when this is made, not at each placement. Definitions
// lie in a map, whose entries stay where they are when others are added: callbacks that run once
// land is there hold a pointer to their definition.
struct State {
  std::map<std::string, StructureDefinition> registered;
  std::vector<std::string> disabled = split(settings().text("kyr_disabled_structures"), ",");
  bool says_where = settings().flag("kyr_logging_structures", true);
  bool peaceful = settings().flag("only_peaceful_mobs", false);
};
PerGame<State> state;

// Files begin with the name of their module.
std::string path_of(Text file) {
  // The module's name stays part of the file name: a file beginning with kyr_portals is looked up
  // under its full name, but in the schematics folder of kyr_portals.
  for (const char* module : {"kyr_nether_fortresses", "kyr_portals"})
    if (file.str().starts_with(module)) return cat(module_folder(module), "/schematics/", file, ".mts");
  return cat(module_folder("kyr_structures"), "/schematics/", file, ".mts");
}

void mark_ground(StructureDefinition& def) {
  // The schematic is empty, so the decoration puts nothing into the world itself.
  const Decoration marker{
      .name = cat("kyr_structures:deco_", def.name),
      .on = def.place_on,
      .square = 80,
      .fill = def.fill_ratio,
      .noise = def.noise_params,
      .biomes = def.biomes,
      .min_y = def.y_min,
      .max_y = def.y_max,
      .schematic = keep(Schematic{}),
      .centre_x = true,
      .centre_z = true,
      .force = true,
      .floors = def.all_floors,
      .liquid_surface = def.liquid_surface,
      .next_to = def.spawn_by,
      .next_to_count = def.num_spawn_by,
  };
  // With its id stored, a definition is passed over when the marks are set up after loading.
  def.deco_id = register_decoration(marker);
  report_decoration(*def.deco_id);
}

struct Half {
  int low, high;
};
// Both ends are inclusive, so a side spans side + 1 nodes: 4 gives -2 to 2, 5 gives -2 to 3.
Half around(int side) { return {-(side / 2), (side + 1) / 2}; }

// The first bounds how far down a search for firm ground goes; the second is the rim added on
// every side of a foundation.
constexpr int deepest_foundation = 64, slope = 3;
// Dirt is in the list, so a foundation also rewrites the soil that is already there; other nodes,
// such as planks, are not found and stay.
constexpr Name replaceable[] = {
    "air", "group:liquid", "kyr_core:snow", "group:tree", "group:leaves", "group:plant", "group:dirt"};

// These names hold where there is no biome, or where the biome leaves one of them empty. An empty
// dust means that none is strewn.
struct Earth {
  Name stone = "kyr_core:stone", filler = "kyr_core:dirt", top = "kyr_core:dirt_with_grass", dust{};
};
Earth earth_at(Pos pos) {
  Earth earth;
  if (const Biome* biome = biome_here(pos)) {
    const auto take = [](Name& what, Name own) {
      if (!own.empty()) what = own;
    };
    take(earth.top, biome->top);
    take(earth.filler, biome->filler);
    take(earth.stone, biome->stone);
    take(earth.dust, biome->dust);
  }
  return earth;
}

// Earth and stone below a building that would hang in the air; its edge slopes down.
void make_foundation(Pos pos, int side) {
  const auto [stone, filler, top, dust] = earth_at(pos);
  const Half reach = around(side);
  // One layer, directly under the building's floor, widened by the rim.
  const Pos low = pos + Pos{reach.low - slope, -1, reach.low - slope},
            high = pos + Pos{reach.high + slope, -1, reach.high + slope};
  // Each replaceable column is followed down to the biome's stone, bedrock or unloaded land, and
  // the deepest one counts for all. With pos.y at 10, dirt at 9 and 8 and stone at 7, the depth is
  // 10 - 7 + 1 = 4, and the cells below are sought from y 5 to 8.
  int depth = 0;
  for (Pos column : find_nodes(low, high, replaceable)) {
    const auto is_bottom = [&](Name node) { return node == "kyr_core:bedrock" || node == "ignore" || node == stone; };
    while (pos.y - column.y < deepest_foundation && !is_bottom(node_name(column))) --column.y;
    depth = std::max(depth, pos.y - column.y + 1);
  }
  // The layer at pos.y - 1 is left out here; it gets its top nodes further down.
  std::vector<Pos> cells = find_nodes({low.x, pos.y - 1 - depth, low.z}, {high.x, pos.y - 2, high.z}, replaceable);
  const auto square = [](int n) { return n * n; };
  // Distance is measured level, without the height, so cutting the far end of the sorted list
  // leaves a round foundation.
  std::ranges::sort(cells, {}, [&](Pos cell) { return square(cell.x - pos.x) + square(cell.z - pos.z); });
  // The 64 * side farthest cells are dropped. With side 10 and 2000 cells, 1360 remain; with 640
  // or fewer, just the nearest one. An empty list stays empty.
  cells.resize(std::min<std::size_t>(cells.size(), std::max<long>(1, std::ssize(cells) - 64L * side)));
  std::vector<Pos> tops, dusts, fillers, stones;
  for (const Pos cell : cells) {
    // The highest cells have below = 2. Filler takes the depths 2 to 4 and about a third of depth
    // 5, so that its border with the stone is ragged; from 6 down it is stone.
    const int below = pos.y - cell.y;
    const bool is_filler = below < 5 || (below == 5 && random_int(1, 3) == 1);
    (is_filler ? fillers : stones).push_back(cell);
    const Pos up = cell.above();
    // A top belongs over the highest cells alone, hence the 2; deeper cells have another cell or
    // kept ground above them.
    if (below != 2 || !(is_land_or_grass(up) || count_nodes(up, up, replaceable))) continue;  // what people built stays
    tops.push_back(up);
    if (item_def(get_node(up.above())).buildable_to) dusts.push_back(up.above());  // not on slopes: there is earth
  }
  // Plants must go before the earth is set. Clearing climbs from the cell upwards as long as it
  // finds a plant, so with earth already in the cell it would stop at once and leave the upper
  // part standing.
  for (const std::vector<Pos>& written : {cells, tops})
    for (const Pos cell : written) clear_plant(cell);
  set_nodes(tops, {top});
  if (!dust.empty()) set_nodes(dusts, {dust});
  set_nodes(fillers, {filler});
  set_nodes(stones, {stone});
  // The ground passed on is the bottom of the box, so players in it are lifted just as far as the
  // new earth makes them go.
  const Pos bottom = low.below(depth);
  free_everybody(bottom, high, bottom.y);
}

// On a steep slope that earth would be a block with bare walls, seen from afar. On a peak nobody would even get up:
// most of its edge is too high for steps.
bool is_over_cliff(Pos pos, int side) {
  // An edge hangs when neither liquid nor firm ground is met from the layer below the floor
  // through deepest_steps further nodes. Trunks and leaves don't count as ground, or a wood on the
  // slope would hide the drop.
  const auto hangs = [](Pos edge) {
    for (int deep = 0; deep <= deepest_steps; ++deep, edge = edge.below()) {
      const ItemDef& def = def_at(edge);
      if (def.liquid != Liquid::none || (def.walkable && !def.groups["tree"] && !def.groups["leaves"])) return false;
    }
    return true;
  };
  const Half reach = around(side);
  const int low = reach.low - slope, high = reach.high + slope;
  int hanging = 0;
  // The four runs are shifted by one against each other, so that each corner counts once. Side 10
  // gives low -8 and high 8, so 64 places, and more than 32 of them must hang.
  for (int i = low; i < high; ++i)
    for (const Pos edge : {Pos{i, -1, low}, Pos{high, -1, i}, Pos{i + 1, -1, high}, Pos{low, -1, i + 1}})
      hanging += hangs(pos + edge);
  return hanging > 2 * (high - low);  // of four sides
}

// Little ground may be missing, and a low foundation is round: then a corner would still hang over the slope.
void fill_below(const Placed& building, const Schematic& drawing, int ground) {
  std::vector<Pos> open, tops;
  int bottom = ground;
  // Layers of the drawing under the ground are skipped when asking what is built: with ground 20
  // and the lowest layer at 17, the look begins at layer 3. A cellar alone therefore asks for no
  // earth.
  const int floor = std::max(0, ground - building.low.y);
  // A cell with chance 0 is not placed, so it counts as empty just like air.
  const auto is_built = [&](int x, int z) {
    for (int y = floor; y < drawing.size.y; ++y)
      if (const Schematic::Cell& cell = drawing.at(x, y, z); cell.chance && cell.name != "air") return true;
    return false;
  };
  for (int x = 0; x < drawing.size.x; ++x)
    for (int z = 0; z < drawing.size.z; ++z) {
      if (!is_built(x, z)) continue;
      Pos cell = in_world(building, {x, 0, z});
      // From just below the ground down to the first firm node or unloaded land, at most 64 nodes.
      // Trees are passed through and replaced, or earth would rest on a crown.
      for (cell.y = ground - 1; ground - cell.y <= deepest_foundation; --cell.y) {
        const ItemDef& def = def_at(cell);
        if (def.name == "ignore" || (def.walkable && !def.groups["tree"] && !def.groups["leaves"])) break;
        (cell.y == ground - 1 ? tops : open).push_back(cell);
        bottom = std::min(bottom, cell.y);
      }
    }
  // As in make_foundation, plants are cleared while their feet are still there to climb from.
  for (const std::vector<Pos>& written : {open, tops})
    for (const Pos cell : written) clear_plant(cell);
  const Earth earth = earth_at({building.low.x, ground, building.low.z});
  set_nodes(open, {earth.filler});
  set_nodes(tops, {earth.top});
  free_everybody({building.low.x, bottom, building.low.z}, {building.high.x, ground, building.high.z}, ground);
}

// The box holds (side + 1) squared nodes, and side squared of them must be solid: for side 10, 100
// of 121, so up to 21 may be missing.
bool has_ground(Pos pos, int side) {
  const Half reach = around(side);
  return count_nodes(pos + Pos{reach.low, -1, reach.low}, pos + Pos{reach.high, -1, reach.high}, {"group:solid"}) >=
         side * side;
}

void furnish(Pos pos, const StructureDefinition& def, Random& random) {
  const int side = def.sidelen;
  const Half reach = around(side);
  // Chests are sought a whole side away in every direction, also downwards, so that cellars and
  // overhanging parts are reached. The construct handlers run in the narrower box from pos
  // upwards.
  fill_chests(pos - Pos{side, side, side}, pos + Pos{side, side, side}, def.loot, random);
  construct_nodes(pos + Pos{reach.low, 0, reach.low}, pos + Pos{reach.high, side, reach.high}, def.construct_nodes);
}

// Needs at least one file in the list. The draw runs from 1 to the count, hence the step back to
// an index.
Text draw_file(const List<Text>& files, Random& random) {
  return files[static_cast<std::size_t>(random.next(1, std::ssize(files))) - 1];
}

// Built in play, it only takes the place that it needs: what stands where it is drawn empty stays.
std::shared_ptr<const Schematic> without_air(Text file) {
  const auto drawn = read_schematic(path_of(file));
  if (!drawn) return {};
  // The drawing as read is left alone; the change goes into a copy. Chance 0 makes the placer skip
  // a cell.
  const auto solid = std::make_shared<Schematic>(*drawn);
  for (Schematic::Cell& cell : solid->cells)
    if (cell.name == "air") cell.chance = 0;
  return solid;
}

// Where players come into the world, a building that comes with the land would shut them in, and its enemies would kill
// them again and again. What somebody calls comes everywhere.
bool is_too_near_start(const StructureDefinition& def, const Placed& placed) {
  // The box grows by that distance on all sides, height included, and the start must lie within it
  // on all three axes. With 8 and a building from x 10 to 20, a start from x 2 to 28 is too near
  // if y and z fit as well.
  const Pos room{def.far_from_start, def.far_from_start, def.far_from_start};
  const Pos start = node_at(spawn_point()), low = placed.low - room, high = placed.high + room;
  return low_corner(start, low) == low && high_corner(start, high) == high;
}

// Whether one that comes with the land is too near is asked when its place is generated. Feet stand at the height of
// the ground.
bool place_building(Pos pos, std::shared_ptr<const Schematic> schematic, const Placement& given,
    const StructureDefinition* comes_with_land, int ground, WhenPlaced done) {
  const Pos size = schematic->size;
  if (size.x <= 0 || size.y <= 0 || size.z <= 0) return false;
  // A random turn is settled once, here, because the box worked out below and the placing itself
  // must use the same one.
  Placement how = given;
  if (how.turn == Turn::random) how.turn = static_cast<Turn>(random_int(0, 3));
  // A quarter turn swaps width and depth: a drawing of 5 by 3 by 9 turned by 90 has its last
  // corner at 8, 2, 4, and centred on x it begins 4 nodes before pos.
  const bool across = how.turn == Turn::by_90 || how.turn == Turn::by_270;
  const Pos last{(across ? size.z : size.x) - 1, size.y - 1, (across ? size.x : size.z) - 1};
  const Pos low =
      pos - Pos{how.centre_x ? last.x / 2 : 0, how.centre_y ? last.y / 2 : 0, how.centre_z ? last.z / 2 : 0};
  const Placed placed{low, low + last, size, how.turn};
  log_verbose("[kyr_structures] size=", size, ", rotation=", static_cast<int>(how.turn) * 90, ", emerge from ",
      placed.low, " to ", placed.high);
  // The callback comes several times while land is loaded, and acts when nothing remains. It may
  // run after this function has returned, so it holds copies; the definition is held by pointer
  // and must live on.
  emerge(placed.low, placed.high, [=, done = std::move(done)](Pos, Emerged, int remaining) {
    if (remaining || (comes_with_land && is_too_near_start(*comes_with_land, placed))) return;
    // The earth goes in before the drawing, so that rooms below the ground are cut into it and not
    // filled up. People are freed after both, when it is known what is solid.
    if (comes_with_land && comes_with_land->make_foundation) fill_below(placed, *schematic, ground);
    engine::place_schematic(pos, *schematic, how);
    if (!how.may_overwrite) kyr_ocean::kelp::cut_new(placed.low, placed.high);
    if (comes_with_land) keep_dry(placed.low, placed.high);
    free_everybody(placed.low, placed.high, placed.low.y);
    if (done) done(placed);
  });
  // True means that the placing has been asked for; it may still be dropped near the start.
  return true;
}

// What comes later draws from one generator, so that no two daughters are alike.
bool place_files(
    Pos pos, int ground, const StructureDefinition& def, Random& random, std::int64_t seed, bool comes_with_land) {
  // File, turn and the seed for later are drawn in this order. Another order would give other
  // buildings for the same world seed.
  const Text file = draw_file(def.filenames, random);
  const Turn turn = static_cast<Turn>(random.next(1, 4) - 1);
  // The caller's generator is a reference that may be gone when the land is there, so the
  // callbacks share one of their own.
  const auto later = std::make_shared<Random>(random.next(0, 1 << 30));
  const StructureDefinition* kept = &def;
  // Chests are filled before after_place is told, the reverse of build, and its answer is not used
  // here: the building already stands.
  const auto finish = [=](const Placed& placed) {
    furnish(pos, *kept, *later);
    kept->after_place(pos, *kept, *later, seed, placed);
  };
  const Placement main{
      .turn = turn,
      .force = true,
      .centre_x = true,
      .centre_z = true,
      .replace = {def.replacements.begin(), def.replacements.end()},
      .may_overwrite = seed == summoned ? Handler<bool(Pos)>(clear_place) : Handler<bool(Pos)>(),
  };
  // A missing file gives a null drawing, and the whole answer is then false.
  const auto drawing = seed == summoned ? without_air(file) : read_schematic(path_of(file));
  return drawing &&
         place_building(pos, drawing, main, comes_with_land ? kept : nullptr, ground, [=](const Placed& placed) {
           // place_building has freed people from the bottom of the box up; this second time they
           // are raised at least to the ground, so nobody is left in a cellar.
           free_everybody(placed.low, placed.high, ground);
           if (const auto& door = kept->door) {
             // Both points are turned with the building, and their difference is the way out.
             // Unturned that is one node towards -z; by 90 it becomes one towards -x.
             const Pos drawn = *door + Pos{placed.size.x / 2, 0, 0}, doorway = in_world(placed, drawn);
             clear_way(doorway, in_world(placed, drawn - Pos{0, 0, 1}) - doorway, {ground, comes_with_land});
           }
           if (!kept->daughters.size()) return finish(placed);
           // The main building is furnished through its daughters: finish runs as each of them
           // stands, with the main pos but the daughter's box.
           for (const Daughter& daughter : kept->daughters) {
             const Placement how{.turn = daughter.turn, .force = true, .centre_x = true, .centre_z = true};
             place_schematic(pos + daughter.pos, draw_file(daughter.files, *later), how, finish);
           }
         });
}

// Everything happens at once here, without waiting for land. The box handed to after_place is just
// the point pos. No answer from it counts as good; false stops before any chest is filled.
bool build(Pos pos, const StructureDefinition& def, Random& random, std::int64_t seed) {
  if (!def.place_func || !def.place_func(pos, def, random, seed)) return false;
  if (!def.after_place(pos, def, random, seed, {pos, pos, {}, Turn::by_0}).value_or(true)) return false;
  furnish(pos, def, random);
  return true;
}

// In the Nether a foundation fills the cavern below it: nobody who has just come there is shut in, and nowhere a
// portal. Anybody else is lifted out of what is built.
bool is_lived_in(Pos site, const StructureDefinition& def) {
  constexpr int aside = 4, below_slopes = 6;
  // For side 10 the reach is 5 + 3 + 4 = 12 nodes. Downwards it goes as far as a foundation could.
  const int reach = def.sidelen / 2 + slope + aside, deep = def.make_foundation ? deepest_foundation : def.sidelen;
  const Pos low = site - Pos{reach, deep, reach}, high = site + Pos{reach, def.sidelen, reach};
  const auto is_below = [&](Player player) {
    const Pos at = node_at(player.pos());
    // Those at most 6 nodes below the site don't count: free_everybody can lift them out.
    return low_corner(at, low) == low && high_corner(at, high) == high && at.y < site.y - below_slopes;
  };
  return (kyr_worlds::pos_to_dimension(Vec(site)) == kyr_worlds::nether && std::ranges::any_of(players(), is_below)) ||
         count_nodes(low, high, {"kyr_portals:portal"}) > 0;
}

// The checks come before the building, the cheap refusals first. Whoever calls a structure in play
// is not refused because of inhabitants or a cliff.
bool place_now(Pos site, const StructureDefinition& def, Random& random, std::int64_t seed) {
  const bool says = state->says_where && !def.terrain_feature;
  // The draw for the height comes first, also for a structure that is then refused; later draws
  // depend on that.
  const Pos pos = site.above(def.y_offset(random));
  const auto refuse = [&](const char* why) {
    if (says) log_warning("[kyr_structures] ", def.name, " at ", pos, " not placed. ", why);
    return false;
  };
  const bool from_files = def.filenames.size(), with_land = comes_with_land(site, seed);
  if (with_land && is_lived_in(site, def)) return refuse("Somebody lives there.");
  // Without sidelen there is no area to judge, so the ground is not asked about.
  if (def.solid_ground && def.sidelen && !has_ground(site, def.sidelen)) {
    if (!def.make_foundation || (with_land && is_over_cliff(site, def.sidelen))) return refuse("No solid ground.");
    make_foundation(site, def.sidelen);
  }
  // Asked after the foundation, so that on_place sees the ground as the building will find it.
  if (def.on_place && !def.on_place(site, def, random, seed)) return refuse("Conditions not satisfied.");
  // For files, true means that loading has been asked for; the building itself may come later.
  const bool stands =
      from_files ? place_files(pos, site.y, def, random, seed, with_land) : build(pos, def, random, seed);
  if (says && stands) log_action("[kyr_structures] ", def.name, " placed at ", pos);
  if (says && !stands && !from_files) log_warning("[kyr_structures] placing ", def.name, " failed at ", site);
  return stands;
}

// A foundation that reached into land that isn't there yet would be lost when that comes.
bool place(Pos site, const StructureDefinition& def, Random& random, std::int64_t seed) {
  if (!def.make_foundation) return place_now(site, def, random, seed);
  // The extra 1 covers the longer half of an odd side: for 7 the foundation reaches 4 + 3 = 7
  // nodes, and this is 3 + 1 + 3 = 7.
  const int reach = def.sidelen / 2 + 1 + slope;
  // A copy, since the caller's generator may not outlive the wait. The caller's own therefore
  // doesn't move on by what is drawn here.
  const auto later = std::make_shared<Random>(random);
  emerge(site - Pos{reach, deepest_foundation, reach}, site + Pos{reach, 0, reach},
      [=, kept = &def](Pos, Emerged, int remaining) {
        if (!remaining) place_now(site, *kept, *later, seed);
      });
  // Answered before place_now has decided; a refusal then shows in the log alone.
  return true;
}

const Module module{
    "kyr_structures", {.needs = {"kyr_enchanting", "kyr_loot", "kyr_util"}}, [] {
      // Marks wait for all modules, since others can still add to or change the registry. Buried
      // structures and those without place_on get none.
      on_mods_loaded.add([] {
        for (auto& [_, def] : state->registered)
          if (def.place_on.size() && !def.buried && !def.deco_id) mark_ground(def);
      });
      register_small_structures();
      register_land_structures();
      register_end_structures();
      register_ruins();
      register_igloo();
      register_ocean_structures();
    }};

}  // namespace

// The node below the site decides, as that is the ground which was marked: a site on the lowest
// layer of a chunk belongs to the chunk underneath.
bool comes_with_land(Pos site, std::int64_t seed) { return seed == chunk_seed(chunk_at(site.below()).low); }

bool is_peaceful() { return state->peaceful; }

// Blanks around the commas of the setting don't matter, but the whole name must match.
bool is_disabled(std::string_view name) {
  return std::ranges::any_of(state->disabled, [&](const std::string& disabled) { return trim(disabled) == name; });
}

void register_structure(Name name, const StructureDefinition& given, bool nospawn) {
  if (is_disabled(name.text())) return;
  StructureDefinition def = given;
  def.name = name;
  // Counted from 1. A disabled structure takes no number, so disabling one shifts those registered
  // after it.
  def.number = static_cast<int>(state->registered.size()) + 1;
  // Without place_on the ground is never marked for it, yet it stays in the registry and can be
  // placed by name.
  if (nospawn) def.place_on = {};
  state->registered[name.str()] = def;
}

std::map<std::string, StructureDefinition>& registered_structures() { return state->registered; }
constinit Replaceable<bool(Pos, const StructureDefinition&, Random&, std::int64_t)> place_structure{place};

bool place_schematic(Pos pos, Text file, const Placement& how, WhenPlaced done) {
  const std::string path = path_of(file);
  const auto schematic = read_schematic(path);
  if (schematic) return place_schematic(pos, schematic, how, std::move(done));
  log_warning("[kyr_structures] schematic file ", path, " does not exist.");
  return false;
}

bool place_schematic(Pos pos, std::shared_ptr<const Schematic> schematic, const Placement& how, WhenPlaced done) {
  // With no definition there is no check against the start, no earth is filled in below and the
  // place isn't kept dry.
  return place_building(pos, schematic, how, nullptr, pos.y, std::move(done));
}

void free_everybody(Pos low, Pos high, int ground) {
  // A node without a definition counts as open.
  const auto is_solid = [](Pos pos) {
    const ItemDef* def = find_item(node_name(pos));
    return def && def->walkable;
  };
  for (Player player : players()) {
    // Nodes are centred on whole numbers, so someone on top of node 9 is at 9.5. Half a node more
    // gives 10, the node the feet are in, and the same half comes off again when they are moved.
    const Pos from = node_at(player.pos() + Vec{0, 0.5, 0});
    if (low_corner(from, low) != low || high_corner(from, high) != high) continue;
    // Both feet and head need an open node. The climb ends one node above the box at the latest.
    Pos feet{from.x, std::max(from.y, ground), from.z};
    while (feet.y <= high.y && (is_solid(feet) || is_solid(feet.above()))) feet = feet.above();
    if (feet != from) player.set_pos(Vec(feet) - Vec{0, 0.5, 0});
  }
  constexpr Vec half{0.5, 0.5, 0.5};
  for (Object creature : objects_in(Vec(low) - half, Vec(high) + half)) {
    const bool is_stuck = is_solid(node_at(creature.pos() + Vec{0, 0.5, 0}));
    // Creatures move only when stuck, and those attached to something are left to it. The ground
    // height plays no part for them.
    if (!is_stuck || !kyr_mobs::mob_of(creature) || creature.parent()) continue;
    const Box box = creature.collision_box();
    // A creature's position need not be at its feet, so the lower edge of its box is added for the
    // search and taken off afterwards.
    const Vec feet{0, box.y0, 0};
    creature.set_pos(
        place_to_stand(creature.pos() + feet, 16, {box.x0, 0, box.z0, box.x1, box.y1 - box.y0, box.z1}) - feet);
  }
}

void clear_plant(Pos plant) {
  for (; group(get_node(plant), "plant") || node_name(plant) == "kyr_core:snow"; plant = plant.above())
    swap_node(plant, {"air"});
}

void fell_trees(Pos low, Pos high) {
  constexpr int crown = 12;  // a tree is no wider
  std::vector<Pos> felled = find_nodes(low, high, {"group:tree"});
  std::set<Pos> known(felled.begin(), felled.end());
  const Pos wide{crown, 0, crown}, one{1, 1, 1};
  // The list grows while it is walked, which is why it goes by index and the trunk is copied.
  // Touching trunks of the same kind are followed upwards without limit, sideways up to 12 nodes
  // beyond the box, and never below it.
  for (std::size_t i = 0; i < felled.size(); ++i) {
    const Pos trunk = felled[i];
    for (const Pos next : find_nodes(trunk - one, trunk + one, {node_name(trunk)}))
      if (low_corner(next, low - wide) == low - wide && next.x <= high.x + crown && next.z <= high.z + crown &&
          known.insert(next).second)
        felled.push_back(next);
  }
  const std::vector<Pos> in_the_way = find_nodes(low, high, {"group:leaves"});
  felled.insert(felled.end(), in_the_way.begin(), in_the_way.end());
  cut(felled);
}

void cut(const std::vector<Pos>& wood) {
  constexpr int hold = 6;  // from leaf to leaf a crown goes that far from its trunk
  if (wood.empty()) return;
  const Pos around{hold, hold, hold}, one{1, 1, 1};
  Pos from = wood[0], to = from;
  for (const Pos pos : wood) {
    from = low_corner(from, pos);
    to = high_corner(to, pos);
  }
  set_nodes(wood, {"air"});

  // Wood that still stands is sought twice as far out: a leaf 6 nodes outside the box may hang on
  // a trunk another 6 away.
  std::vector<Pos> held = find_nodes(from - around * 2, to + around * 2, {"group:tree"});
  std::set<Pos> held_leaves;
  std::size_t done = 0;
  // Each round goes one leaf further from the trunks. The count is fixed when a round begins, so
  // leaves found in it wait for the next.
  for (int steps = 0; steps < hold; ++steps)
    for (const std::size_t all = held.size(); done < all; ++done)
      for (const Pos leaf : find_nodes(held[done] - one, held[done] + one, {"group:leaves"}))
        if (held_leaves.insert(leaf).second) held.push_back(leaf);
  std::vector<Pos> gone = find_nodes(from - around, to + around, {"group:leaves"});
  std::erase_if(gone, [&](Pos leaf) { return held_leaves.contains(leaf); });
  set_nodes(gone, {"air"});
  // Snow goes from above the wood as well as from above the leaves, or it would float.
  gone.insert(gone.end(), wood.begin(), wood.end());
  for (const Pos pos : gone)
    if (const Node above = get_node(pos.above()); group(above, "top_snow")) set_node(pos.above(), {"air"});
  std::vector<Pos> vines = find_nodes(from - around - one, to + around + one, {"kyr_core:vine"});
  std::ranges::sort(vines, std::greater(), &Pos::y);  // they hang from each other
  for (const Pos vine : vines)
    if (!kyr_core::check_vines_supported(vine, get_node(vine))) set_node(vine, {"air"});
}

// The turn must be one of the four real ones, as it picks from the tables. In a drawing of 5 by 3
// by 9 turned by 90, the place 1, 0, 2 lies at low + 2, 0, 3: x takes the drawn z, and z is 4 - 1.
Pos in_world(const Placed& placed, Pos drawn) {
  const Pos last = placed.size - Pos{1, 1, 1};
  const int x[] = {drawn.x, drawn.z, last.x - drawn.x, last.z - drawn.z},
            z[] = {drawn.z, last.x - drawn.x, last.z - drawn.z, drawn.x};
  const auto turn = static_cast<std::size_t>(placed.turn);
  return placed.low + Pos{x[turn], drawn.y, z[turn]};
}

bool init_node_construct(Pos pos) {
  const ItemDef& def = def_at(pos);
  if (!def.on_construct) return false;
  def.on_construct(pos);
  return true;
}

void fill_chests(Pos corner, Pos other_corner, const List<Container>& loot, Random& random) {
  for (const Container& container : loot)
    for (const Pos pos : find_nodes(corner, other_corner, {container.node})) {
      const std::vector<ItemStack> items =
          kyr_loot::get_multi_loot({container.pools.begin(), container.pools.end()}, random);
      // The handler must run before the inventory is used, since placing a schematic doesn't run
      // it. Items are drawn beforehand, so a node without a main list uses up its draws too.
      init_node_construct(pos);
      if (inventory(pos).has_list("main")) kyr_loot::fill_inventory(inventory(pos), "main", items, random);
    }
}

void construct_nodes(Pos corner, Pos other_corner, const List<Name>& nodes) {
  if (!nodes.size()) return;
  for (const Pos pos : find_nodes(corner, other_corner, nodes)) init_node_construct(pos);
}

int find_lowest_y(const std::vector<Pos>& positions) {
  int lowest = 31000;
  for (const Pos pos : positions) lowest = std::min(lowest, pos.y);
  return lowest;
}
int find_highest_y(const std::vector<Pos>& positions) {
  int highest = -31000;
  for (const Pos pos : positions) highest = std::max(highest, pos.y);
  return highest;
}

kyr_loot::Pool pool(int least_stacks, int most_stacks, std::span<const LootRow> rows) {
  kyr_loot::Pool pool{least_stacks, most_stacks, {}};
  for (const LootRow& row : rows) {
    kyr_loot::Entry entry{};
    entry.itemstring = Text(row.item);
    entry.weight = row.weight;
    entry.amount_min = row.least;
    entry.amount_max = row.most;
    // The enchantment is drawn from the generator handed in with the loot, so that it follows from
    // the same seed as the rest.
    if (row.is_enchanted)
      entry.func = [](ItemStack& stack, Random& random) {
        stack = kyr_enchanting::enchant_uniform_randomly(stack, {"soul_speed"}, &random);
      };
    pool.items.add(entry);
  }
  return pool;
}

}  // namespace tarnwick::kyr_structures
