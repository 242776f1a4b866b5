// dimension_ores.cpp: what lies in the rock of the Nether, and the islands of the outer End, which are layers of end
// stone in the air.
#include <span>
#include "kyr_biomes/parts.h"
#include "kyr_init/kyr_vars.h"

namespace tarnwick::kyr_biomes {
namespace {

// The tables below compare and reuse these three. register_nether_ores tells quartz apart from the
// rest by this very name.
constexpr Name magma = "kyr_nether:magma", quartz_ore = "kyr_nether:quartz_ore", lava = "kyr_nether:nether_lava_source";

// Everything here is placed by heights taken from the bottom, the top and the lava sea of the
// Nether, so a change of those limits moves the ores along with them. Later entries work on the
// rock that earlier ones have left, since each ore only replaces the nodes in its own list.
void register_nether_ores() {
  const kyr_vars::Vars& v = kyr_vars::vars();
  const int bottom = v.mg_nether_min, top = v.mg_nether_max, sea = v.mg_lava_nether_max;
  const List<Name> netherrack{"kyr_nether:netherrack"}, rock{"kyr_nether:netherrack", "kyr_core:stone"};
  // With an offset of 0.5 and a scale of 0.1 the value stays near 0.5, and a spread of 5 makes it
  // change within a few nodes. Persistence has no effect, as there is only one octave. The seed
  // alone differs between the ores that use this.
  const auto restless = [](int seed) {
    return NoiseParams{.offset = 0.5, .scale = 0.1, .spread = {5, 5, 5}, .seed = seed, .octaves = 1, .persistence = 0};
  };
  // Scarcity is written as a cube where it stands for one cluster in a box of that side: 8 * 8 * 8
  // is one in 512 nodes, 26 * 26 * 26 one in 17576. Magma and quartz have two entries each, a
  // common one with smaller clusters and a rarer one with larger clusters, and both apply.
  const Ore ores[] = {
      {
          .kind = OreKind::sheet,
          .ore = "kyr_nether:soul_sand",
          .in = rock,
          .scarcity = 13 * 13 * 13,
          .size = 5,
          .min_y = bottom,
          .max_y = bottom + 64,
          .noise = restless(2316),
      },
      {
          .kind = OreKind::blob,
          .ore = magma,
          .in = rock,
          .scarcity = 8 * 8 * 8,
          .count = 45,
          .size = 6,
          .min_y = bottom + 23,
          .max_y = bottom + 37,
          .noise = blob_noise,
      },
      {
          .kind = OreKind::blob,
          .ore = magma,
          .in = netherrack,
          .scarcity = 10 * 10 * 10,
          .count = 65,
          .size = 8,
          .min_y = bottom + 23,
          .max_y = bottom + 37,
          .noise = blob_noise,
      },
      {
          .kind = OreKind::blob,
          .ore = "kyr_nether:glowstone",
          .in = rock,
          .scarcity = 26 * 26 * 26,
          .size = 5,
          .min_y = sea + 10,
          .max_y = top - 13,
          .noise = restless(17676),
      },
      {
          .kind = OreKind::sheet,
          .ore = "kyr_core:gravel",
          .in = rock,
          .min_y = bottom + 63,
          .max_y = bottom + 67,
          .noise = NoiseParams{.scale = 0.5, .spread = {20, 20, 20}, .seed = 766},
          .threshold = 0.2,
          .min_height = 1,
          .max_height = 1,
          .midpoint = 0.0,
      },
      {
          .kind = OreKind::scatter,
          .ore = quartz_ore,
          .in = rock,
          .scarcity = 850,
          .count = 4,
          .size = 3,
          .min_y = bottom,
          .max_y = top,
      },
      {
          .kind = OreKind::scatter,
          .ore = quartz_ore,
          .in = rock,
          .scarcity = 1650,
          .count = 8,
          .size = 4,
          .min_y = bottom,
          .max_y = top,
      },
  };
  // The setting counts as on when it is absent. It holds back only the quartz; soul sand, magma,
  // glowstone and gravel belong to the landscape and are registered either way.
  const bool with_ores = settings().flag("kyr_generate_ores", true);
  for (const Ore& ore : ores)
    if (with_ores || ore.ore != quartz_ore) register_ore(ore);

  // Springs: few everywhere; where the rock is hot more and more of them toward the sea of lava.
  const List<Name> hot{"BasaltDelta", "Nether"};
  // Both heights are absolute and belong to the range. An empty list of biomes sets no limit.
  struct Springs {
    int scarcity, from, to;
    List<Name> biomes;
  };
  // The four hot bands meet without gap or overlap: up to sea + 1, from sea + 2 to sea + 12, from
  // sea + 13 to sea + 48, and from sea + 49 on. If one border moves, its neighbour must move too.
  // The first row lies over the upper bands as well, so hot rock there gets both kinds. Only that
  // row names its type, which is enough for the type of the whole list to be deduced.
  for (const Springs& s : {Springs{13500, sea, top - 13, {}}, {500, bottom, sea + 1, hot},
           {1000, sea + 2, sea + 12, hot}, {2000, sea + 13, sea + 48, hot}, {3500, sea + 49, top - 13, hot}})
    register_ore({
        .kind = OreKind::scatter,
        .ore = lava,
        .in = rock,
        .scarcity = s.scarcity,
        .count = 1,
        .size = 1,
        .min_y = s.from,
        .max_y = s.to,
        .biomes = s.biomes,
    });
}

// Each layer is thick where its noise is high, and hangs lower there.
struct Curve {
  double offset, scale;
  int spread, seed;
};
// Both curves of a layer share the octaves and the persistence, but each has its own spread and
// seed.
struct Layer {
  Curve middle, thickness;  // the middle counts from the bottom of the End
  int octaves;
  double persistence;
};
constexpr Layer small_islands[] = {{{70, -1, 84, 145}, {0, 15, 84, 145}, 3, 0.6}};
// The first two layers tie height to thickness through a common seed. In the third the seeds are
// 99 and 50 and the spreads differ too, so its height and its thickness vary independently.
constexpr Layer wide_lands[] = {
    {{70, -1, 126, 9999}, {-2, 10, 126, 9999}, 3, 0.5},
    {{72, -3, 84, 999}, {-4, 10, 84, 999}, 4, 0.8},
    {{70, -2, 84, 99}, {-3, 5, 63, 50}, 4, 0.85},
};

void register_layers(std::span<const Layer> layers, const List<Name>& end_wherein, const List<Name>& biomes) {
  const int bottom = kyr_vars::vars().mg_end_min;
  for (const Layer& layer : layers) {
    // The middle is a height, so it is shifted by the bottom of the End. Thickness is a length,
    // and the caller passes 0 for it.
    const auto noise = [&](const Curve& curve, int from) {
      return NoiseParams{
          .offset = from + curve.offset,
          .scale = curve.scale,
          .spread = {curve.spread, curve.spread, curve.spread},
          .seed = curve.seed,
          .octaves = layer.octaves,
          .persistence = layer.persistence,
      };
    };
    // Whatever the two noises ask for, the stone stays between bottom + 64 and bottom + 80. An
    // offset that moves the middle out of this band would make the layer vanish.
    register_ore({
        .kind = OreKind::stratum,
        .ore = "kyr_end:end_stone",
        .in = end_wherein,
        .scarcity = 1,
        .min_y = bottom + 64,
        .max_y = bottom + 80,
        .biomes = biomes,
        .noise = noise(layer.middle, bottom),
        .thickness_noise = noise(layer.thickness, 0),
    });
  }
}

}  // namespace

void register_dimension_ores() {
  register_nether_ores();
  const bool classic = map_setting("mg_name") == "v6";  // which has made the End of stone
  // A stratum replaces only the nodes listed here. Without stone in the list, the layers of a v6
  // world could not form inside the stone that fills their place.
  const List<Name> end_wherein = classic ? List<Name>{"air", "kyr_core:stone"} : List<Name>{"air"};
  register_layers(small_islands, end_wherein, {"EndSmallIslands", "EndBorder"});
  register_layers(wide_lands, end_wherein, {"End", "EndMidlands", "EndHighlands", "EndBarrens"});
  // What is left of that stone gives way, so that plants find air above the layers.
  const int bottom = kyr_vars::vars().mg_end_min;
  // This takes only kyr_core:stone, so the end stone of the layers stays. It reaches 20 nodes
  // higher than they do, which clears the room above them too.
  if (classic)
    register_ore({
        .kind = OreKind::stratum,
        .ore = "air",
        .in = {"kyr_core:stone"},
        .min_y = bottom + 64,
        .max_y = bottom + 100,
    });
}

}  // namespace tarnwick::kyr_biomes
