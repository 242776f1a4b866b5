// landscape_ores.cpp: ores that only some biomes have, and what is placed like ores to shape the land: patches of soil,
// hollows, and the coloured bands of the mesas.
#include <algorithm>
#include "kyr_biomes/templates.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_mapgen_core/kyr_mapgen_core.h"

namespace tarnwick::kyr_biomes {
namespace {

constexpr Name clay = "kyr_colorblocks:hardened_clay";
// Four mesas, each with its sandlevel and ocean parts. The grasstop biomes are not among them, so
// the additional gold that uses this list is not registered for them.
constexpr Name mesas[] = {"Mesa", "Mesa_sandlevel", "Mesa_ocean", "MesaBryce", "MesaBryce_sandlevel", "MesaBryce_ocean",
    "MesaPlateauF", "MesaPlateauF_sandlevel", "MesaPlateauF_ocean", "MesaPlateauFM", "MesaPlateauFM_sandlevel",
    "MesaPlateauFM_ocean"};
// Shared by the blobs that need no particular noise; only the seed is set, and the other
// parameters keep their defaults.
constexpr NoiseParams lumps{.seed = 12345};

// A coloured band. Only the mesas of pillars show all of it; elsewhere it is worn away in places.
void stratum(int y_min, int height, const char* color, bool is_perfect = false) {
  constexpr int seed = 43;
  // The top layer belongs to the band: y_min 7 with height 2 gives 7 to 8.
  const int top = y_min + height - 1;
  // This first registration has no noise, so the band fills its layers completely. As it replaces
  // only plain clay, it can't recolour a band that is already there.
  Ore band{
      .kind = OreKind::stratum,
      .ore = cat(clay, "_", color),
      .in = {clay},
      .min_y = y_min,
      .max_y = top,
      .biomes = {"MesaBryce"},
  };
  if (is_perfect) band.biomes = {"MesaBryce", "Mesa", "MesaPlateauF", "MesaPlateauFM"};
  register_ore(band);
  // A perfect band is done here, since the same full registration already covers the other mesas.
  if (is_perfect) return;

  // With a scale of 0 the noise stays at the middle of the band, so only the thickness varies from
  // place to place. Dividing by 2.0 keeps the half: a band from 17 to 18 has its middle at 17.5.
  band.noise = even_noise(y_min + (top - y_min) / 2.0, 0, 50, seed, 1, 1);
  band.biomes = {"Mesa", "MesaPlateauF"};
  band.thickness_noise = even_noise(1.28, 1, 18, seed, 3, 0.8);
  register_ore(band);
  band.biomes = {"MesaPlateauFM"};
  // The thickness now varies around 0.1 instead of 1.28, which leaves only scraps of the band on
  // this plateau.
  band.thickness_noise = even_noise(0.1, 1, 28, seed, 2, 0.6);
  register_ore(band);
}

// They follow from the world's seed alone, so that new land goes on where the old one ended: the numbers, the colours
// and the order of the draws must stay as they are.
void register_strata() {
  constexpr const char* mesa_stratum_colors[] = {"silver", "brown", "orange", "red", "yellow", "white"};
  // Repeated entries are weights for a draw from 1 to 12: seven of the twelve heights are 1, and
  // five of the gaps are 2. A gap of 0 lets two bands touch.
  constexpr int heights[] = {1, 1, 1, 1, 1, 1, 1, 2, 2, 3, 3, 4}, gaps[] = {0, 1, 1, 1, 2, 2, 2, 2, 2, 3, 3, 4};
  struct Band {
    int y_min, height;
  };
  // These three bands are the same in each world and take nothing from the random sequence: y 4, y
  // 7 to 8, and y 11 to 13.
  for (const Band& band : {Band{4, 1}, Band{7, 2}, Band{11, 3}}) stratum(band.y_min, band.height, "orange", true);
  Random random(static_cast<std::int64_t>(world_seed()));
  // Each round draws three times: colour, height, gap. The first band begins at 17, whatever the
  // seed. The limit applies to where a band starts, so one starting at 256 may reach a little
  // higher.
  for (int y = 17; y <= 256;) {
    const char* color = mesa_stratum_colors[random.next(1, 6) - 1];
    // Below 45 a band is at most 2 high: a drawn 4 becomes 2 at y 44 but stays 4 at y 45. The
    // number is drawn before it is capped, so the cap doesn't shift the later draws.
    const int drawn = heights[random.next(1, 12) - 1], height = y < 45 ? std::min(drawn, 2) : drawn;
    stratum(y, height, color);
    // From y 17, a height of 2 and a gap of 1 lead to y 20: 17 and 18 are coloured and 19 stays
    // plain.
    y += height + gaps[random.next(1, 12) - 1];
  }
}

// At all heights of the land, unless it says otherwise.
void shape(Ore ore) {
  // The ore is taken by value, so filling in its limits leaves the caller's copy alone. Limits
  // already given are kept, as with the stone seam from -4 to 0.
  ore.min_y = ore.min_y.value_or(kyr_vars::vars().mg_overworld_min);
  ore.max_y = ore.max_y.value_or(kyr_vars::vars().mg_overworld_max);
  register_ore(ore);
}

constexpr Name coarse_dirt = "kyr_core:coarse_dirt", redsand = "kyr_core:redsand", any_clay = "group:hardened_clay";

void lay_coarse_dirt() {
  const List<Name> grassland{"kyr_core:dirt_with_grass", "kyr_core:dirt"};
  shape({
      .kind = OreKind::sheet,
      .ore = coarse_dirt,
      .in = {"kyr_core:podzol", "kyr_core:dirt"},
      .scarcity = 1,
      .count = 12,
      .size = 10,
      .biomes = {"MegaTaiga"},
      .noise = even_noise(0, 15, 130, 24, 3, 0.7),
      .threshold = 0.2,
  });
  shape({
      .kind = OreKind::sheet,
      .ore = coarse_dirt,
      .in = grassland,
      .biomes = {"MesaPlateauF_grasstop"},
      .noise = even_noise(0, 15, 250, 24, 3, 0.7),
      .max_height = 1,
      .midpoint = 0,
  });
  shape({
      .kind = OreKind::blob,
      .ore = coarse_dirt,
      .in = grassland,
      .scarcity = 1500,
      .count = 25,
      .size = 7,
      .biomes = {"MesaPlateauF_grasstop"},
      .noise = lumps,
  });
  // A sheet lies where its noise passes the threshold. Here the threshold of -2.5 is below the
  // noise's offset of 1, so the sheet covers more than half of the ground.
  shape({
      .kind = OreKind::sheet,
      .ore = coarse_dirt,
      .in = grassland,
      .biomes = {"MesaPlateauFM_grasstop"},
      .noise = even_noise(1, 15, 250, 24, 3, 0.8),
      .threshold = -2.5,
      .max_height = 1,
      .midpoint = 0,
  });
  shape({
      .kind = OreKind::blob,
      .ore = coarse_dirt,
      .in = grassland,
      .scarcity = 1800,
      .count = 65,
      .size = 15,
      .biomes = {"MesaPlateauFM_grasstop"},
      .noise = lumps,
  });
}

void wear_plateaus() {
  // Hollows in the worn plateau.
  shape({
      .kind = OreKind::blob,
      .ore = "air",
      .in = {any_clay, "group:sand", coarse_dirt},
      .scarcity = 4000,
      .size = 5,
      .biomes = {"MesaPlateauFM", "MesaPlateauFM_grasstop"},
      .noise = lumps,
  });
  shape({
      .kind = OreKind::blob,
      .ore = "kyr_core:redsandstone",
      .in = {"kyr_colorblocks:hardened_clay_orange"},
      .scarcity = 300,
      .size = 8,
      .biomes = {"MesaPlateauFM_sandlevel"},
      .noise = lumps,
  });
  shape({
      .kind = OreKind::sheet,
      .ore = redsand,
      .in = {any_clay},
      .scarcity = 1,
      .count = 12,
      .size = 10,
      .biomes = {"MesaPlateauFM"},
      .noise = even_noise(0, 15, 130, 95, 3, 0.7),
      .threshold = 0.1,
  });
  shape({
      .kind = OreKind::blob,
      .ore = redsand,
      .in = {any_clay},
      .scarcity = 1500,
      .size = 4,
      .biomes = {"MesaPlateauFM", "MesaPlateauFM_grasstop", "MesaPlateauFM_sandlevel"},
      .noise = lumps,
  });
}

}  // namespace

void register_biome_ores() {
  const kyr_vars::Vars& vars = kyr_vars::vars();
  const bool classic = map_setting("mg_name") == "v6";  // without these biomes: the ores may lie anywhere
  // Counts layers from the bottom of the overworld, so the ranges move with it: with a bottom at
  // -62, layer(4) would be -58.
  const auto layer = [&](int n) { return vars.mg_overworld_min + n; };
  // The scarcity is a volume of nodes per cluster: 21952 under v6 against 17576 elsewhere, which
  // makes the clusters rarer under v6.
  const int infested = classic ? 28 * 28 * 28 : 26 * 26 * 26;
  const Names stonelike = kyr_mapgen_core::stonelike, mountains = kyr_mapgen_core::mountains;
  register_ore({
      .ore = "kyr_core:stone_with_emerald",
      .in = stonelike,
      .scarcity = 16384,
      .count = 1,
      .size = 1,
      .min_y = layer(4),
      .max_y = layer(32),
      .biomes = mountains,
  });
  register_ore({
      .ore = "kyr_monster_eggs:monster_egg_stone",
      .in = {"kyr_core:stone"},
      .scarcity = infested,
      .count = 3,
      .size = 2,
      .min_y = layer(0),
      .max_y = layer(61),
      .biomes = mountains,
  });
  // Under v6 neither the gold of the mesas nor the ores of the Nether below are registered.
  if (classic) return;

  register_ore({
      .ore = "kyr_core:stone_with_gold",
      .in = stonelike,
      .scarcity = 3333,
      .count = 5,
      .size = 3,
      .min_y = layer(32),
      .max_y = layer(79),
      .biomes = Names(mesas),
  });
  struct Row {
    Name ore, in;
    int scarcity, count, size;
  };
  // The two rows of nether_gold add up: clusters of 5 within a size of 3, and smaller ones of 4
  // within a size of 2, half as often.
  for (const Row& row : {Row{"kyr_blackstone:blackstone_gilded", "kyr_blackstone:blackstone", 4775, 2, 2},
           Row{"kyr_blackstone:nether_gold", "kyr_nether:netherrack", 830, 5, 3},
           Row{"kyr_blackstone:nether_gold", "kyr_nether:netherrack", 1660, 4, 2}})
    register_ore({
        .ore = row.ore,
        .in = {row.in},
        .scarcity = row.scarcity,
        .count = row.count,
        .size = row.size,
        .min_y = vars.mg_nether_min,
        .max_y = vars.mg_nether_max,
    });
}

void register_biomelike_ores() {
  // The coarse dirt comes before the wear because the hollows cut through it too; ores are placed
  // in the order of their registration.
  lay_coarse_dirt();
  wear_plateaus();
  shape({
      .kind = OreKind::blob,
      .ore = "kyr_core:dirt",
      .in = {"kyr_core:gravel"},
      .scarcity = 5000,
      .count = 12,
      .size = 4,
      .biomes = {"ExtremeHillsM"},
      .noise = even_noise(0, 5, 250, 64, 3, 0.6),
      .threshold = 0.2,
  });
  // A wavy seam where the clay begins.
  shape({
      .kind = OreKind::stratum,
      .ore = "kyr_core:stone",
      .in = {any_clay},
      .min_y = -4,
      .max_y = 0,
      .biomes = {"Mesa_sandlevel", "Mesa_ocean", "MesaBryce_sandlevel", "MesaBryce_ocean", "MesaPlateauF_sandlevel",
          "MesaPlateauF_ocean", "MesaPlateauFM_sandlevel", "MesaPlateauFM_ocean"},
      .noise = even_noise(-6, 2, 25, 0, 1, 0.6),
      .thickness = 8,
  });
  // The bands come last and replace only plain clay, so the sand, stone and hollows placed before
  // them are left uncoloured.
  register_strata();
}

}  // namespace tarnwick::kyr_biomes
