// Builds levels out of segments: each column of them gets a biome, each layer in it one of the biome's schematics.
#include "zadevarur/parts.h"

namespace lumquist::br_core {
namespace {

// Fills a chunk of a level with schematics, segment by segment. build_main() settles whether the
// chunk is to be built at all, samples the noises for it and calls fill_column() for each segment,
// which takes one biome from choose_biome() and then an entry from choose_entry() for the layers
// that have any. The noises in main_noises are shared and overwritten for each chunk, so they must
// be filled before the first column and hold only for that chunk.
constexpr NoiseParams variant_noise{
    .offset = 0.5,
    .scale = 0.5,
    .spread = {1, 1, 1},
    .seed = 678567,
    .octaves = 1,
    .persistence = 0.1,
};
constexpr NoiseParams main_biome_noise{
    .offset = 0.5,
    .scale = 0.5,
    .spread = {80, 80, 80},
    .seed = 87602,
    .octaves = 1,
    .persistence = 0,
};
constexpr int usual_grace = 20;
constexpr double usual_roughness = 37.239;

struct MainNoises {
  NoiseSet noises{{"variant", {variant_noise, {}, {}}}, {"biome", {main_biome_noise, {}, {}}}};
};
PerGame<MainNoises> main_noises;

struct Segment {
  int x, z;  // counted from 1 in its chunk
  Pos grid;  // its place in the world's grid
};

// The level's own on_generate goes first. A name it returns must be in biome_names, or at()
// throws; an empty one leaves the choice to the steps below.
const LevelBiomeDefinition& choose_biome(const LevelDefinition& level, const Segment& segment, const NoiseSet& noises) {
  const auto& biomes = level.biome;
  const Pos grid = segment.grid;
  if (level.on_generate)
    if (const std::string name = level.on_generate(grid, noises); !name.empty())
      return *biomes[static_cast<std::size_t>(level.biome_names.at(name).index) - 1];
  // Near the origin the first biome is preferred only if it has a rule and the rule allows the
  // place.
  const LevelBiomeDefinition& first = *biomes[0];
  if (std::hypot(grid.x, grid.z) <= level.grace_dist.value_or(usual_grace) && first.can_generate &&
      first.can_generate(grid))
    return first;

  // Segments lie in squares that share a sample.
  const int pixel = level.biome_pixelization;
  const std::size_t count = biomes.size();
  // With a pixel of 2, segments 1 and 2 read sample 3, segments 3 and 4 sample 5. The added 1
  // makes up for the noise starting one sample ahead of the chunk.
  const auto sample_of = [&](int at) { return (at + pixel - 1) / pixel * pixel + 1; };
  const double v = noises.at("biome").at(sample_of(segment.z), 2, sample_of(segment.x));
  // The search starts at biomes[pick % count] and ends at biomes[pick - 1], which also serves if
  // no rule agrees. With v 0.5, 7 biomes and the usual roughness, 130 mod 7 is 4, so pick is 5.
  const std::size_t pick =
      draw(v * level.biome_roughness.value_or(usual_roughness) * static_cast<double>(count), count) + 1;
  int before = 0;
  for (std::size_t t = 0; t < count; ++t) {
    const LevelBiomeDefinition& tried = *biomes[(pick + t) % count];
    if (t > 0 && tried.uid == before) continue;
    before = tried.uid;
    if (!tried.can_generate || tried.can_generate(grid)) return tried;
  }
  return *biomes[pick - 1];
}

// The list must not be empty, as draw() takes a remainder by its size. If every rule refuses, the
// drawn entry is used all the same.
const BiomeSchematicEntry& choose_entry(
    const std::vector<const BiomeSchematicEntry*>& list, double sample, Pos segment) {
  const std::size_t chosen = draw(sample * 1293678.421, list.size());
  const auto accepts = [&](const BiomeSchematicEntry& entry) {
    return !entry.can_generate || entry.can_generate(segment);
  };
  for (std::size_t t = 0; t <= list.size(); ++t)
    if (const BiomeSchematicEntry& entry = *list[(chosen + t) % list.size()]; accepts(entry)) return entry;
  return *list[chosen];
}

void fill_column(ChunkBuffer& chunk, const LevelDefinition& level, const Segment& segment, const NoiseSet& noises) {
  const LevelBiomeDefinition& biome = choose_biome(level, segment, noises);
  const LevelNoise& samples = noises.at("variant");
  const int height = biome.segheight, layers = (chunk_width + height - 1) / height;
  Turn column = drawn_turn(samples.at(segment.z + 1, 2, segment.x + 1));
  int skip = 0;
  for (int layer = 1; layer <= layers; ++layer) {
    // Layers without schematics use up the skip as well, since this comes before the lookup.
    if (skip > 0) {
      --skip;
      continue;
    }
    const auto list = biome.vert_schems.find(layer);
    if (list == biome.vert_schems.end()) continue;
    const double sample = samples.at(segment.z + 1, layer + 1, segment.x + 1);
    const BiomeSchematicEntry& entry = choose_entry(list->second, sample, {segment.grid.x, layer, segment.grid.z});
    // The entry of layer 1 settles the turn of the column; higher ones follow it unless they have
    // a turn of their own or a free one.
    if (layer == 1) column = entry.rotation ? turn_of(entry.rotation) : entry.no_rotation ? Turn::by_0 : column;
    const Turn turn = entry.free_rotation ? drawn_turn(sample) : entry.rotation ? turn_of(entry.rotation) : column;
    const Pos corner =
        chunk.chunk_low() +
        Pos{(segment.x - 1) * level.segsize, (layer - 1) * height + entry.y_offset, (segment.z - 1) * level.segsize};
    place_room(chunk, corner, entry.name, turn);
    skip = entry.skip_above;
  }
}

void build_main(Pos low, Pos) {
  const int number = get_level(low), part = (low.y - level_bottom(number)) / chunk_width;
  // Without a level_height only part 0 is built. With 100 and chunks of 80, part 1 needs 80 and is
  // built, part 2 needs 160 and isn't.
  const LevelDefinition* const level = find_level(number);
  if (!level || level->biome.empty() || (part == 1 && !level->level_height) ||
      level->level_height.value_or(0) < part * chunk_width)
    return;

  ChunkBuffer& chunk = chunk_buffer();
  const int size = level->segsize, count = chunk_width / size;
  for (auto& [_, noise] : main_noises->noises) {
    noise.size = {count + 2, chunk_width + 2, count + 2};
    Noise(noise.np).fill(noise.data3d, Vec(low) / size - Vec{1, 1, 1}, noise.size);
  }
  // Rounding must go down below zero, too, or neighbouring chunks would share grid places: from
  // -32 with size 20, floor(-0.8) is -1, so columns 1 to 4 get 0 to 3, and the chunk from 48 goes
  // on with 4.
  const auto grid = [&](int from, int at) { return at + static_cast<int>(std::floor((from + 16.0) / size)); };
  for (int z = 1; z <= count; ++z)
    for (int x = 1; x <= count; ++x)
      fill_column(chunk, *level, {x, z, {grid(low.x, x), 0, grid(low.z, z)}}, main_noises->noises);
  finish_chunk(chunk);
}

}  // namespace

void load_main_generator() { generators()["main"] = build_main; }

}  // namespace lumquist::br_core
