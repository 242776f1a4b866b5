// The chunk that was just generated, as arrays: it and one block of margin on each side. Generators of a game change it
// in the callbacks of register_on_generated and write it back. The map already shows the chunk as it was before.
#pragma once
#include "engine/world/buffer.h"
#include "engine/world/schematic.h"

namespace engine {

class ChunkBuffer : public Buffer {
 public:
  Pos chunk_low() const { return chunk_low_; }
  Pos chunk_high() const { return chunk_high_; }

  // By column of the chunk: index column(x, z).
  std::size_t column(int x, int z) const {
    return static_cast<std::size_t>((z - chunk_low_.z) * (chunk_high_.x - chunk_low_.x + 1) + x - chunk_low_.x);
  }
  const std::vector<int>& heights() const;  // of the ground; above 31000 or below -31000: not in this chunk
  const std::vector<int>& biomes() const;   // ids; empty in worlds without biomes
  const std::vector<float>& heat() const;
  const std::vector<float>& humidity() const;

  // Registered ones once more, over what the buffer holds now; boxes may reach beyond it. Biome lists count.
  void place_decorations() { place_decorations(low(), high()); }
  void place_decorations(Pos low, Pos high);
  void place_ores() { place_ores(low(), high()); }
  void place_ores(Pos low, Pos high);
  bool place(Pos pos, const Schematic& schematic, const Placement& how = {});  // false: doesn't fit
  bool place(Pos pos, const std::string& path, const Placement& how = {});     // also when it can't be read

  // Light. First a value for all of it, if wanted, then what sun, lamps and surroundings add within a box. With shadow
  // the value counts only where the sun comes in.
  void set_light(int sunlight, int lamplight);
  void light_up(Pos low, Pos high, bool shadow = true);

  void write(bool liquids = true);  // to the map, with the light as it is

  void begin(struct Columns& columns);  // use chunk_buffer()

 private:
  bool is_buried(int x, int z) const;
  bool has_old_nodes() const;
  void write_block(struct Block& block, bool inside, std::vector<struct LightChange>& around) const;
  Columns* columns_ = nullptr;
  Pos chunk_low_{}, chunk_high_{};
  std::uint8_t start_ = 0;  // the light that was set for all of it
  bool everywhere_ = true;  // and whether it counts in every column
  bool light_as_read_ = true;
};

// Only in those callbacks; throws std::logic_error elsewhere. Made when it is first asked for.
ChunkBuffer& chunk_buffer();
const std::vector<int>& chunk_heights();  // its heights(), without reading all the rest

}  // namespace engine
