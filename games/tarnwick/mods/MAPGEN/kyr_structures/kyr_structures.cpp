// kyr_structures.cpp: the registry, and how a structure comes to stand.
#include "kyr_structures/kyr_structures.h"
#include "engine/mapgen/mapgen.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_structures/parts.h"

namespace tarnwick::kyr_structures {
namespace {

struct State { std::map<std::string, StructureDefinition> registered; };
PerGame<State> state;

// Files begin with the name of their module.
std::string path_of(Text file) {
  for (const char* module : {"kyr_nether_fortresses", "kyr_portals"}) if (file.str().starts_with(module)) return cat(module_folder(module), "/schematics/", file, ".mts");
  return cat(module_folder("kyr_structures"), "/schematics/", file, ".mts");
}

void mark_ground(StructureDefinition& def) {
  Decoration marker{
      .name = cat("kyr_structures:deco_", def.name), .on = def.place_on, .square = 80, .fill = def.fill_ratio, .noise = def.noise_params, .biomes = def.biomes, .min_y = def.y_min, .max_y = def.y_max,
      .schematic = keep(Schematic{}), .centre_x = true, .centre_z = true, .force = true, .floors = def.all_floors, .liquid_surface = def.liquid_surface,
      .next_to = def.spawn_by, .next_to_count = def.num_spawn_by,
  };
  def.deco_id = register_decoration(marker);
  report_decoration(*def.deco_id);
}

struct Half { int low, high; };
Half around(int side) { return {-(side / 2), (side + 1) / 2}; }

// Earth and stone below a building that would hang in the air; its edge slopes down.
void make_foundation(Pos pos, int side) {
  Name stone = "kyr_core:stone", filler = "kyr_core:dirt", top = "kyr_core:dirt_with_grass", dust{};
  if (const Biome* biome = biome_here(pos)) {
    const auto take = [](Name& what, Name own) { if (!own.empty()) what = own; };
    take(top, biome->top), take(filler, biome->filler), take(stone, biome->stone), take(dust, biome->dust);
  }
  constexpr Name replaceable[] = {"air", "group:liquid", "kyr_core:snow", "group:tree", "group:leaves", "group:plant", "group:dirt"};
  const Half reach = around(side);
  const Pos low = pos + Pos{reach.low - 3, -1, reach.low - 3}, high = pos + Pos{reach.high + 3, -1, reach.high + 3};
  constexpr int deepest = 64;
  int depth = 0;
  for (Pos column : find_nodes(low, high, replaceable)) {
    while (pos.y - column.y < deepest && node_name(column) != "kyr_core:bedrock" && node_name(column) != "ignore" && node_name(column) != stone) --column.y;
    depth = std::max(depth, pos.y - column.y + 1);
  }
  std::vector<Pos> cells = find_nodes({low.x, pos.y - 1 - depth, low.z}, {high.x, pos.y - 2, high.z}, replaceable);
  std::ranges::sort(cells, {}, [&](Pos cell) { return std::hypot(cell.x - pos.x, cell.z - pos.z); });
  cells.resize(std::min<std::size_t>(cells.size(), std::max<long>(1, std::ssize(cells) - 64L * side)));
  std::vector<Pos> tops, dusts, fillers, stones;
  for (const Pos cell : cells) {
    const int below = pos.y - cell.y;
    if (below == 2) fillers.push_back(cell), tops.push_back(cell.above()), dusts.push_back(cell.above(2));
    else (below < 5 || (below == 5 && random_int(1, 3) == 1) ? fillers : stones).push_back(cell);
  }
  set_nodes(tops, {top});
  if (!dust.empty()) set_nodes(dusts, {dust});
  set_nodes(fillers, {filler});
  set_nodes(stones, {stone});
}

bool has_ground(Pos pos, int side) {
  const Half reach = around(side);
  return count_nodes(pos + Pos{reach.low, -1, reach.low}, pos + Pos{reach.high, -1, reach.high}, {"group:solid"}) >= side * side;
}

void furnish(Pos pos, const StructureDefinition& def, Random& random) {
  const int side = def.sidelen;
  const Half reach = around(side);
  fill_chests(pos - Pos{side, side, side}, pos + Pos{side, side, side}, def.loot, random);
  construct_nodes(pos + Pos{reach.low, 0, reach.low}, pos + Pos{reach.high, side, reach.high}, def.construct_nodes);
}

bool place(Pos site, const StructureDefinition& def, Random& random, std::int64_t seed) {
  const bool says = !def.terrain_feature && settings().flag("kyr_logging_structures", true);
  const Pos pos = site.above(def.y_offset ? def.y_offset(random) : 0);
  const auto refuse = [&](const char* why) {
    if (says) log_warning("[kyr_structures] ", def.name, " at ", pos, " not placed. ", why);
    return false;
  };
  if (def.solid_ground && def.sidelen && !has_ground(site, def.sidelen)) {
    if (!def.make_foundation) return refuse("No solid ground.");
    make_foundation(site, def.sidelen);
  }
  if (def.on_place && !def.on_place(site, def, random, seed)) return refuse("Conditions not satisfied.");
  const auto said = [&] {
    if (says) log_action("[kyr_structures] ", def.name, " placed at ", pos);
    return true;
  };
  if (def.filenames.size()) {
    const Text file = def.filenames[static_cast<std::size_t>(random.next(1, std::ssize(def.filenames))) - 1];
    const Turn turn = static_cast<Turn>(random.next(1, 4) - 1);
    const StructureDefinition* kept = &def;
    place_schematic(pos, file, turn, true, random, [pos, kept, seed](Random& random, Pos size) {
      if (!kept->daughters.size()) {
        furnish(pos, *kept, random);
        return kept->after_place(pos, *kept, random, size, seed);
      }
      for (const Daughter& daughter : kept->daughters) {
        const Text file = daughter.files[static_cast<std::size_t>(random.next(1, std::ssize(daughter.files))) - 1];
        place_schematic(pos + daughter.pos, file, daughter.turn, true, random, [pos, kept, seed](Random& random, Pos size) {
          furnish(pos, *kept, random);
          kept->after_place(pos, *kept, random, size, seed);
        });
      }
    });
    return said();
  }
  if (def.place_func && def.place_func(pos, def, random, seed)) {
    def.after_place(pos, def, random, {0, 0, 0}, seed);
    furnish(pos, def, random);
    return said();
  }
  if (says) log_warning("[kyr_structures] placing ", def.name, " failed at ", site);
  return false;
}

const Module module{"kyr_structures", {.needs = {"kyr_enchanting", "kyr_loot", "kyr_util"}}, [] {
  on_mods_loaded.add([] { for (auto& [_, def] : state->registered) if (def.place_on.size() && !def.deco_id) mark_ground(def); });
  register_small_structures();
  register_land_structures();
  register_end_structures();
  register_ruins();
  register_igloo();
  register_ocean_structures();
}};

}  // namespace

bool is_disabled(std::string_view name) {
  for (const std::string& disabled : split(settings().text("kyr_disabled_structures"), ",")) if (disabled == name) return true;
  return false;
}

void register_structure(Name name, const StructureDefinition& given, bool nospawn) {
  if (is_disabled(name.text())) return;
  StructureDefinition def = given;
  def.name = name;
  if (nospawn) def.place_on = {};
  state->registered[name.str()] = def;
}

std::map<std::string, StructureDefinition>& registered_structures() { return state->registered; }
constinit Replaceable<bool(Pos, const StructureDefinition&, Random&, std::int64_t)> place_structure{place};

bool place_schematic(Pos pos, Text file, Turn turn, bool centred, const Random& random, Closure<void(Random&, Pos size)> done) {
  const std::string path = path_of(file);
  const auto schematic = read_schematic(path);
  if (!schematic) {
    log_warning("[kyr_structures] schematic file ", path, " does not exist.");
    return false;
  }
  place_schematic(pos, schematic, turn, centred, random, std::move(done));
  return true;
}

void place_schematic(Pos pos, std::shared_ptr<const Schematic> schematic, Turn turn, bool centred, const Random& random, Closure<void(Random&, Pos size)> done) {
  const Pos size = schematic->size;
  const int wide = std::max(size.x, size.z), before = centred ? wide / 2 + 1 : 0;
  const Pos low = pos - Pos{before, 0, before}, high = pos + Pos{wide, size.y, wide};
  log_verbose("[kyr_structures] size=", size, ", rotation=", static_cast<int>(turn) * 90, ", emerge from ", low, " to ", high);
  emerge(low, high, [pos, schematic, turn, centred, size, random = Random(random), done = std::move(done)](Pos, Emerged, int remaining) mutable {
    if (remaining) return;
    engine::place_schematic(pos, *schematic, {.turn = turn, .force = true, .centre_x = centred, .centre_z = centred});
    if (done) done(random, size);
  });
}

void fill_chests(Pos corner, Pos other_corner, const List<Container>& loot, Random& random) {
  for (const Container& container : loot)
    for (const Pos pos : find_nodes(corner, other_corner, {container.node})) {
      const std::vector<ItemStack> items = kyr_loot::get_multi_loot({container.pools.begin(), container.pools.end()}, random);
      def_at(pos).on_construct(pos);
      if (inventory(pos).has_list("main")) kyr_loot::fill_inventory(inventory(pos), "main", items, random);
    }
}

void construct_nodes(Pos corner, Pos other_corner, const List<Name>& nodes) {
  if (nodes.size()) for (const Pos pos : find_nodes(corner, other_corner, nodes)) def_at(pos).on_construct(pos);
}

kyr_loot::Entry item(Text name, int weight, int least, int most) {
  kyr_loot::Entry entry{};
  entry.itemstring = name, entry.weight = weight, entry.amount_min = least, entry.amount_max = most;
  return entry;
}
kyr_loot::Entry enchanted(Text name, int weight) {
  kyr_loot::Entry entry{};
  entry.itemstring = name, entry.weight = weight;
  entry.func = [](ItemStack& stack, Random& random) { stack = kyr_enchanting::enchant_uniform_randomly(stack, {"soul_speed"}, &random); };
  return entry;
}

}  // namespace tarnwick::kyr_structures
