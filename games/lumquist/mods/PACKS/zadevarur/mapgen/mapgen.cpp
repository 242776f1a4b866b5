// Which generator builds the levels, and what all of them do to finish a chunk.
#include "zadevarur/parts.h"

namespace lumquist::br_core {
namespace {

// Holds the generators by name and runs the one that the game's settings ask for. load_mapgen()
// loads the levels and lets the chosen generator enter itself in the map; for each new chunk the
// callback looks it up and calls it. The generators share the helpers here for drawing, turning
// and placing rooms, and end with finish_chunk(), which writes the chunk.
struct ChunkBuilders {
  std::map<std::string, BuildChunk> generators;
};
PerGame<ChunkBuilders> chunk_builders;

// The floor on which levels are built by hand.
void lay_flat_floor() {
  constexpr int height = -32;
  register_ore({
      .kind = OreKind::stratum,
      .ore = "br_core:barrier",
      .in = {"air", "group:liquid"},
      .min_y = height,
      .max_y = height,
  });
}

}  // namespace

// The ryokou world sets one sky for all on joining, so load_daylight() leaves the light alone
// there.
bool has_level_skies() { return vars().generator != "ryokou"; }

std::map<std::string, BuildChunk>& generators() { return chunk_builders->generators; }

std::string room_file(const std::string& name) { return cat(module_folder("br_core"), "/schematics/", name, ".mts"); }

// The result is below count even for negative samples: -0.3 with a count of 4 gives -1, then 3.
// Count must not be 0.
std::size_t draw(double sample, std::size_t count) {
  return static_cast<std::size_t>(floored_mod(std::floor(sample), static_cast<double>(count)));
}
Turn turn_of(std::string_view rotation) {
  if (rotation == "90") return Turn::by_90;
  if (rotation == "180") return Turn::by_180;
  return rotation == "270" ? Turn::by_270 : Turn::by_0;
}
// The cast relies on the four turns having the values 0 to 3.
Turn drawn_turn(double sample) { return static_cast<Turn>(draw(92801747 * sample, 4)); }

void place_room(ChunkBuffer& chunk, Pos corner, const std::string& file, Turn turn) {
  if (!chunk.place(corner, file, {.turn = turn, .force = true}))
    log_warning("ERROR NO FAILED TO PLACE SCHEMATIC WHEN GENERATING");
}

// An invisible node in each block of air, so that it counts as more than air.
void finish_chunk(ChunkBuffer& chunk) {
  const Pos low = chunk.chunk_low(), high = chunk.chunk_high();
  // Decorations go first: the ores include the one that turns the marks for loot into air, and
  // loot areas may need those marks to stand on.
  chunk.place_decorations(low, high);
  chunk.place_ores(low, high);

  const auto& names = get_on_generate_node_list();
  const IdSet& hooked = ids_of(std::vector<Name>(names.begin(), names.end()));
  const std::uint16_t null_node = id_of("br_core:null_node");
  std::vector<Pos> found;
  for (int z = low.z; z <= high.z; ++z)
    for (int y = low.y; y <= high.y; ++y) {
      std::uint16_t* id = &chunk.ids[chunk.index(low.x, y, z)];
      for (int x = low.x; x <= high.x; ++x, ++id) {
        // One node in each cube of 16 is looked at, and replaced only if it is air. The mask works
        // below zero, too: -9 & 15 is 7.
        if (hooked[*id]) found.push_back({x, y, z});
        else if (*id == air_id && (x & 15) == 7 && (y & 15) == 7 && (z & 15) == 7) *id = null_node;
      }
    }
  chunk.light_up(low, high);
  chunk.write();
  // The hooks wait until the chunk is written, because node_name() reads the node by its position
  // in the world.
  for (const Pos pos : found) on_generate_node(node_name(pos), pos);
}

void load_mapgen() {
  const std::string& generator = vars().generator;
  load_registry();
  load_levels();
  if (generator == "main") load_main_generator();
  if (generator == "ryokou") load_ryokou_generator();
  if (generator == "flat") lay_flat_floor();
  register_on_generated([](Pos low, Pos high) {
    const auto build = chunk_builders->generators.find(vars().generator);
    if (vars().generator != "flat" && build != chunk_builders->generators.end()) build->second(low, high);
  });
}

}  // namespace lumquist::br_core
