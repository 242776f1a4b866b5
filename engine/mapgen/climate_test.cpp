#include "engine/mapgen/climate.h"
#include <set>
#include "engine/testing/check.h"

namespace engine {
namespace {

std::deque<RegisteredBiome> table(const std::vector<Biome>& biomes) {
  std::deque<RegisteredBiome> all;
  for (const Biome& biome : biomes) all.push_back({biome, static_cast<int>(all.size()) + 1});
  return all;
}

const Test nearest{
    "the nearest climate wins among the biomes that reach a height", [] {
      const Climate climate(1,
          table({{.name = "hot", .heat = 90, .humidity = 20, .min_y = 1},
              {.name = "cold", .heat = 10, .humidity = 20, .min_y = 1},
              {.name = "sea", .heat = 50, .humidity = 50, .max_y = 0},
              {.name = "deep", .heat = 90, .humidity = 20, .max_y = -20}}));
      const struct {
        float heat;
        int y, expected;
      } cases[] = {{80, 5, 0}, {20, 5, 1}, {80, 0, 2}, {20, -30, 2}, {80, -30, 3}};
      for (const auto& [heat, y, expected] : cases) {
        Climate::Here here{heat, 20, 0.5f, 0.5f, heat > 50 ? 0 : 1};
        SAME(climate.choose(here, {0, y, 0}), expected);
      }
    }};

const Test boxes{
    "a biome with an area comes only within it; those of one climate divide the land outside", [] {
      const Biome::Area inner{{-650, 0, -650}, {650, 512, 650}}, ring{{-1250, 0, -1250}, {1250, 512, 1250}};
      std::vector<Biome> biomes(5, Biome{.heat = 1000, .humidity = 1000, .min_y = 0, .max_y = 600});
      biomes.push_back({.heat = 500, .humidity = 500, .min_y = 0, .max_y = 600, .area = ring});
      biomes.push_back({.heat = 50, .humidity = 50, .area = inner});
      const Climate climate(1, table(biomes));
      const auto at = [&](int x, int z) { return climate.choose(climate.at(x, z), {x, 70, z}); };
      SAME(at(600, 0), 6);
      SAME(at(700, 0), 5);
      SAME(at(-1200, 1200), 5);
      std::set<int> outside;
      for (int x = 1300; x < 12000; x += 50) outside.insert(at(x, x / 3));
      CHECK(outside == std::set<int>({0, 1, 2, 3, 4}));
    }};

const Test blend{
    "a biome that blends upwards grows rare above its top", [] {
      const Climate climate(1,
          table({{.name = "grass", .heat = 50, .humidity = 50, .min_y = 0, .max_y = 40, .blend = 6},
              {.name = "snow", .heat = 50, .humidity = 50, .min_y = 41}}));
      std::string shares;
      int before = 2001;
      for (int y : {40, 42, 44, 46, 47}) {
        int grass = 0;
        for (int i = 0; i < 2000; ++i) grass += climate.choose(climate.at(i * 7, i), {i * 7, y, i}) == 0;
        CHECK(grass < before || (before == 0 && grass == 0));
        before = grass;
        shares += grass == 2000 ? "all " : grass ? "some " : "none ";
      }
      SAME(shares, "all some some some none ");
    }};

const Test range{
    "heat and humidity reach from the coldest to the hottest biome", [] {
      const Climate climate(3, {});
      std::vector<Climate::Here> here;
      float low = 100, high = 0;
      for (int i = 0; i < 40; ++i) {
        climate.fill(here, i * 900, i * 500, 60);
        for (const Climate::Here& h : here) {
          low = std::min({low, h.heat, h.humidity});
          high = std::max({high, h.heat, h.humidity});
        }
      }
      CHECK(low < 0 && low > -15 && high > 100 && high < 115);
    }};

}  // namespace
}  // namespace engine
