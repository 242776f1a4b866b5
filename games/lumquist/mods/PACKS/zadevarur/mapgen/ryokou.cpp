// A world that is one endless maze, at every height: cubes of 16 nodes, filled where noises say so.
#include "zadevarur/parts.h"

namespace lumquist::br_core {
namespace {

// Builds a maze without levels, cell by cell, from nine noises. For each chunk build_ryokou()
// takes the samples once, and fill_guest_column() climbs each column, deciding whether a cell is
// filled, which biome it has and which room goes in. The biome is carried upwards from cell to
// cell, so a column must be filled from the bottom. Players get a fixed grey sky when they join.
constexpr int cell = 16, cells = chunk_width / cell, samples = cells + 2;

// A null file marks an unused place. Those must come last, because choose_room() walks from the
// front and counts their times, too.
struct GuestRoom {
  const char* file;
  int times = 1;
};
struct Biome {
  GuestRoom rooms[6];
};
constexpr Biome sparse{
    {{"167_main_2", 8}, {"167_main_0", 5}, {"167_main_1", 4}, {"167_main_3"}, {"167_main_4"}, {"167_main_5"}}};
constexpr Biome main_{
    {{"167_main_2", 3}, {"167_main_0", 3}, {"167_main_1", 3}, {"167_main_3", 3}, {"167_main_4", 3}, {"167_main_5", 3}}};
constexpr Biome apartment{{{"167_apartment_0"}, {"167_apartment_1"}, {"167_apartment_2"}, {"167_apartment_3"}}};
constexpr Biome stairs{{{"167_stairs_0"}, {"167_stairs_1"}, {"167_stairs_2"}}};
// Repeats are weights: apartments get three of six draws, main_ two. Stairs aren't drawn here but
// chosen by the vert noise.
constexpr const Biome* biomes[] = {&sparse, &main_, &main_, &apartment, &apartment, &apartment};

// The order must match that of the noises below; count, at the end, is their number.
enum Which { placement, noplacement, placement_col, biome_noise, vert, variant, pixel, roughness, preservevert, count };
constexpr NoiseParams noise(double offset, Vec spread, int seed, double persistence) {
  return {
      .offset = offset,
      .scale = 0.5,
      .spread = spread,
      .seed = seed,
      .octaves = 1,
      .persistence = persistence,
  };
}
constexpr NoiseParams noises[count] = {
    noise(0.6, {32, 16, 32}, 6536, 0.9),
    noise(0.3, {8, 16, 8}, 786589, 0.2),
    noise(0.1, {4, 16, 4}, 6536, 0.3),
    noise(0.5, {80, 80, 80}, 25478, 0),
    noise(0.15, {1, 1, 1}, 542, 0),
    noise(0.5, {1, 1, 1}, 289046, 0.1),
    noise(0.5, {10, 4, 10}, 67549, 0.1),
    noise(0.5, {80, 80, 80}, 67549, 0.1),
    noise(0.5, {80, 80, 80}, 67549, 0.1),
};

// Of the chunk that is being built. Places count from 1, one for each cell and one more on both sides.
class Samples {
 public:
  explicit Samples(Pos low) {
    // Place cells + 1 of this chunk is place 1 of the next, so what a top cell reads as its own is
    // what the cell above it, in the next chunk, reads as below.
    const Vec first{std::floor(low.x / 16.0), std::floor(low.y / 16.0), std::floor(low.z / 16.0)};
    for (int i = 0; i < count; ++i) Noise(noises[i]).fill(data_[i], first, {samples, samples, samples});
  }
  double at(Which noise, Pos p) const {
    // In the data x runs fastest, then y, then z. Each coordinate must lie between 1 and samples.
    return data_[noise][static_cast<std::size_t>(p.x - 1 + samples * (p.y - 1 + samples * (p.z - 1)))];
  }
  bool placed(Pos p) const {
    return (at(placement, p) > 0.5 || at(placement_col, p) > 0.5) && at(noplacement, p) < 0.5;
  }

 private:
  std::vector<float> data_[count];
};

const char* choose_room(const Biome& biome, double sample) {
  int all = 0;
  for (const GuestRoom& room : biome.rooms) all += room.file ? room.times : 0;
  // For the sparse biome the times add up to 20. A draw of 9 passes the first room with its 8, and
  // the 1 left falls within the 5 of the second.
  int left = static_cast<int>(draw(sample, static_cast<std::size_t>(all)));
  const GuestRoom* room = biome.rooms;
  while (left >= room->times) left -= room++->times;
  return room->file;
}

// Neighbouring cells share a place where the world is coarse.
Pos place_of(Pos at, const Samples& s) {
  // Rounding goes by places in the chunk: 1 to 3 become 0, and 4 to 7 become 4. The caller adds 1,
  // so that 0 is a valid place again.
  return s.at(pixel, at + Pos{1, 1, 1}) > 0.5 ? Pos{at.x / 4 * 4, at.y / 4 * 4, at.z / 4 * 4} : at;
}

void fill_guest_column(ChunkBuffer& chunk, const Samples& s, int x, int z) {
  const Biome* biome = nullptr;
  for (int y = 1; y <= cells; ++y) {
    const Pos at{x, y, z}, here{x + 1, y + 1, z + 1}, below{x + 1, y, z + 1};
    // The biome from below, stairs included, lasts while preservevert is above 0.5. It may change
    // in cells that stay empty, too, as this comes before the test for them.
    if (!biome || s.at(preservevert, at) <= 0.5)
      biome = biomes[draw(s.at(biome_noise, here) * 223.434, std::size(biomes))];
    // A cell is also filled if the place below it is, whatever its own noise says.
    const bool filled = s.placed(place_of(at, s) + Pos{1, 1, 1}) || s.placed(below);
    // Where vert is high in several cells on top of each other, only the lowest can get stairs;
    // those above it stay empty.
    if (!filled || s.at(vert, below) > 0.5) continue;
    if (s.at(vert, here) > 0.5) biome = &stairs;
    const double sample = s.at(variant, here);
    const char* const room = choose_room(*biome, sample * (s.at(roughness, here) * 82126891));
    place_room(chunk, chunk.chunk_low() + Pos{x - 1, y - 1, z - 1} * cell, room_file(room), drawn_turn(sample));
  }
}

void build_ryokou(Pos low, Pos) {
  const Samples s(low);
  ChunkBuffer& chunk = chunk_buffer();
  for (int z = 1; z <= cells; ++z)
    for (int x = 1; x <= cells; ++x) fill_guest_column(chunk, s, x, z);
  finish_chunk(chunk);
}

void show_grey_sky(Player player) {
  constexpr const char *grey = "#b1b2b1", *horizon = "#6a6270";
  View& seen = view(player);
  seen.sky = {
      .base_color = grey,
      .day_sky = grey,
      .day_horizon = horizon,
      .dawn_sky = "#5d5d5f",
      .dawn_horizon = "#6e5766",
      .night_sky = grey,
      .night_horizon = horizon,
      .indoors = grey,
      .fog_sun_tint = grey,
      .fog_moon_tint = grey,
      .fog_tint_type = "custom",
  };
  seen.sun = {.texture = "blank.png", .sunrise_visible = false};
  seen.moon = {.visible = false};
  seen.clouds = {
      .density = 0.6,
      .color = "#33333320",
      .ambient = "#333",
      .height = level_bottom(167) + 80 + 50,
      .thickness = 2.3,
      .speed_x = 6.9,
      .speed_z = 12,
  };
  // It stays at this value, since the daylight of the levels isn't set up in this world.
  seen.day_night_ratio = 0.7;
}

}  // namespace

// Called only if the settings ask for this generator, so other worlds don't get the grey sky.
void load_ryokou_generator() {
  generators()["ryokou"] = build_ryokou;
  on_join.add(show_grey_sky);
}

}  // namespace lumquist::br_core
