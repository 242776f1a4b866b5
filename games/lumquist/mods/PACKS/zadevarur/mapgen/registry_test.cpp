/*
 * Checks the registry and the data of the levels in a running game. One test registers levels and
 * biomes of its own and looks at order, copies and layers; the others go through the game's
 * levels, reading each schematic, asking the rules of biomes about places in the grid, and calling
 * the street plan of level 96 with made-up noise.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "zadevarur/br_core.h"

namespace lumquist::br_core {
namespace {

const Test levels{
    "levels stand in order, and biomes as often as they prevail", [] {
      Game game("lumquist", [] {
        register_level({.level = 3, .segsize = 20});
        register_biome({.level = 3, .name = "first", .prevalence = 2});
        register_biome({
            .level = 3,
            .name = "halls",
            .prevalence = 5,
            .segheight = 20,
            .schems = {{.name = "a", .vertical_segments = {0, 1}, .prevalence = 12}, {.name = "b"}},
        });
        // The highest number that is still accepted; 181 below must throw.
        register_level({.level = 180, .segsize = 20});
        try {
          register_level({.level = 181});
          CHECK(false);
        } catch (const std::runtime_error& error) {
          SAME(error.what(), "CANNOT REGISTER LEVEL 181 AS IT WOULD EXCEED HEIGHT LIMIT");
        }
      });
      SAME(*index_to_level(1), 0);
      SAME(*index_to_level(4), 3);
      CHECK(!index_to_level(0) && !index_to_level(99) && find_level(3)->index == 4);
      const LevelDefinition& level = *find_level(3);
      const auto halls = level.biome_names.at("halls");
      // Two copies of the first biome and five of the halls make 7, so the halls fill places 2 to
      // 6 and have index 3, counted from 1.
      CHECK(level.biome.size() == 7 && halls.index == 3 && level.biome[2] == halls.def && level.biome[6] == halls.def);
      // Layer 1 is closed to "a", which leaves "b" alone; layer 2 has 12 + 1 entries; in layer 4
      // the list of "a" has ended, so only "b" is left.
      CHECK(halls.def->vert_schems.at(1).size() == 1 && halls.def->vert_schems.at(2).size() == 13 &&
            halls.def->vert_schems.at(4).size() == 1);
    }};

// Every file is there, as wide as a segment and at least a layer high.
const Test rooms{
    "all rooms of the levels are drawn", [] {
      Game game("lumquist");
      int count = 0;
      for (const auto& [number, level] : level())
        for (const LevelBiomeDefinition* const biome : std::set(level.biome.begin(), level.biome.end()))
          for (const BiomeSchematicEntry& entry : biome->schems) {
            const auto schematic = read_schematic(entry.name);
            // Rooms are set side by side at steps of segsize and stacked at steps of segheight, so
            // a smaller one would leave a gap.
            const bool fits =
                schematic && schematic->size.x == level.segsize && schematic->size.z == level.segsize &&
                schematic->size.y >= biome->segheight;
            // Bound to fail, so that the report names the schematic.
            if (!fits) SAME(entry.name, "drawn");
            ++count;
          }
      // Without this the test would pass if no levels were loaded and the loops had nothing to do.
      CHECK(count > 250);
    }};

// Which biomes a place of the grid may get, by their numbers in the level; those that it can't are forbidden by a rule.
std::string allowed(int number, int x, int z) {
  // Copies of a biome follow each other and count once, so the digits are places among different
  // biomes, not indices into the list. A biome without a rule is allowed everywhere.
  std::string all;
  const LevelBiomeDefinition* before = nullptr;
  int n = 0;
  for (const LevelBiomeDefinition* const biome : find_level(number)->biome) {
    if (biome == before) continue;
    before = biome;
    ++n;
    if (!biome->can_generate || biome->can_generate({x, 0, z})) all += std::to_string(n);
  }
  return all;
}

const Test rules{
    "places decide what may stand there", [] {
      Game game("lumquist");
      struct {
        int level, x, z;
        const char* biomes;
      } cases[] = {{0, 3, 4, "1235"}, {0, 20, 0, "235"}, {0, 31, 0, "123456"}, {12, 0, 0, "1"}, {12, 3, 0, "4"},
          {12, 3, 1, "5"}, {12, 6, 2, "3"}, {12, 10, 2, "2"}, {12, -1, 0, "1"}, {31, 1, 5, "3"}, {31, 3, 5, "13"},
          {167, 10, 10, "3"}, {167, 30, 10, "12"}, {167, 30, 30, "2"}, {167, 20, 10, "2"}, {180, 0, 0, "1234"},
          {180, 17, 87, "1234"}, {180, 1, 0, "234"}};
      // The whole string is compared, so a biome too many fails as much as one missing.
      for (const auto& c : cases) SAME(allowed(c.level, c.x, c.z), c.biomes);
    }};

const Test streets{
    "a city of blocks and roads lies in ruins far out", [] {
      Game game("lumquist");
      const auto at = [](double sample, int x, int z) {
        // All 27 samples are alike, so it doesn't matter which of them the street plan reads.
        const std::vector<float> samples(27, static_cast<float>(sample));
        return find_level(96)->on_generate({x, 0, z}, {{"variant", {{}, samples, {3, 3, 3}}}});
      };
      // The plan multiplies the sample by the same number again, which gives 0.5 and 18.5 and so
      // patterns 0 and 18. The halves keep rounding to float from tipping it into a neighbouring
      // one.
      const double first = 0.5 / 21964.27896, park = 18.5 / 21964.27896;
      struct {
        double sample;
        int x, z;
        const char* biome;
      } cases[] = {{first, 4, 4, "TX"}, {first, 4, 3, "TV"}, {first, 0, 4, "TH"}, {first, -1, -1, "TX"},
          {first, 0, 0, "SW"}, {park, 4, 4, "PP"}, {first, 600, 30, "SW"}, {first, 530, 30, "ALL"},
          {first, 530, 65, "SW"}};
      // At 530, 30 the remainders by 60 are 50 and 30, both outside the bands, hence ruins. At
      // 530, 65 the second is 5, so a band of the city crosses there and the pattern applies
      // again.
      for (const auto& c : cases) SAME(at(c.sample, c.x, c.z), c.biome);
    }};

}  // namespace
}  // namespace lumquist::br_core
