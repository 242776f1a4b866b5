#include <filesystem>
#include "kyr_core/meadow.h"
#include "kyr_dungeons/kyr_dungeons.h"
#include "kyr_structures/kyr_structures.h"

namespace tarnwick::kyr_structures {
namespace {

const Pos at_site{8, 18, 8};

// Around the middle of the meadow, with all that was waiting to be generated.
struct Site : kyr_core::Meadow {
  Random random{5};
  bool build(const char* name) {
    const bool stands = place_structure(at_site, registered_structures().at(name), random, 5);
    wait(3);
    return stands;
  }
  int count(const Filters& nodes) { return count_nodes(at_site - Pos{30, 60, 30}, at_site + Pos{30, 60, 30}, nodes); }
  int filled() {
    int filled = 0;
    for (const Pos chest : find_nodes(at_site - Pos{30, 60, 30}, at_site + Pos{30, 60, 30}, {"kyr_chests:chest_small", "kyr_chests:trapped_chest_small"}))
      filled += !inventory(chest).empty("main");
    return filled;
  }
};

const Test files{"schematics of buildings are made of nodes that exist", [] {
  Site site;
  int read = 0;
  for (const char* module : {"kyr_structures", "kyr_nether_fortresses", "kyr_portals", "kyr_villages"})
    for (const auto& file : std::filesystem::directory_iterator(cat(module_folder(module), "/schematics"))) {
      const auto schematic = read_schematic(file.path());
      CHECK(schematic);
      std::set<std::string> missing;
      for (const auto& cell : schematic->cells) if (!find_item(cell.name)) missing.insert(cell.name.str());
      SAME(join({missing.begin(), missing.end()}, " "), "");
      ++read;
    }
  CHECK(read > 70);
}};

const Test buildings{"buildings stand with their chests filled", [] {
  struct Row { const char* name; Name made_of; int chests; };
  for (const Row& row : {Row{"desert_temple", "kyr_core:sandstone", 4}, {"jungle_temple", "kyr_core:vine", 2}, {"witch_hut", "kyr_core:sprucewood", 0},
                         {"ruined_portal_overworld", "kyr_core:obsidian", 1}, {"shipwreck", "kyr_core:sprucewood", -1}, {"ocean_temple", "kyr_ocean:prismarine", 2}, {"igloo", "kyr_core:snowblock", -1},
                         {"end_boat", "kyr_end:purpur_block", 2}, {"end_shipwreck", "kyr_itemframes:item_frame", 2}}) {
    Site site;
    CHECK(site.build(row.name));
    CHECK(site.count({row.made_of}) > (row.made_of == "kyr_itemframes:item_frame" ? 0 : 5));
    if (row.chests >= 0) SAME(site.filled(), row.chests);
  }
}};

const Test shrine{"the room with the way to the End has a frame that still lacks eyes, and a spawner", [] {
  Site site;
  for (int i = 0; i < 3; ++i) {
    CHECK(site.build("end_shrine"));
    SAME(site.count({"kyr_portals:end_portal_frame", "kyr_portals:end_portal_frame_eye"}), 12);
    CHECK(site.count({"kyr_portals:end_portal_frame"}) > 0);
    SAME(site.count({"kyr_mobspawners:spawner"}), 1);
  }
  SAME(registered_structures().at("end_shrine").static_pos.size(), 128u);
}};

const Test garrison{"wither skeletons guard an outpost and its bridges", [] {
  Site site;
  CHECK(site.build("nether_outpost_with_bridges"));
  CHECK(std::ranges::count_if(all_entities(), [](Object object) { return object.is("mobs_yrm:witherskeleton"); }) > 0);
}};

const Test dungeons{"a dungeon holds a spawner and up to two chests", [] {
  Site site;
  const Pos low = Site::at - Pos{8, 12, 8};
  site.cover(low, low + Pos{16, 12, 16}, "kyr_core:stone");
  CHECK(kyr_dungeons::spawn_dungeon(low + Pos{3, 3, 3}, site.random));
  site.wait(2);
  SAME(site.count({"kyr_mobspawners:spawner"}), 1);
  const int chests = site.count({"kyr_chests:chest_small"});
  CHECK(chests >= 1 && chests <= 2);
  SAME(site.filled(), chests);
}};

const Test igloos{"the ladder of an igloo ends in its basement, however the igloo is turned", [] {
  Site site;
  const Pos low{-24, -48, -24}, high{39, 12, 39};
  force_node(low), force_node(high);
  const StructureDefinition& def = registered_structures().at("igloo");
  for (int x = low.x; x < high.x; x += 16) for (int z = low.z; z < high.z; z += 16) CHECK(def.place_func({x, 9, z}, def, site.random, 0));
  site.wait(7);
  const std::vector<Pos> trapdoors = find_nodes(low, high, {"kyr_doors:trapdoor"});
  CHECK(trapdoors.size() > 4);
  for (Pos pos : trapdoors) {
    do --pos.y; while (node_name(pos) == "kyr_core:ladder");
    CHECK(count_nodes(pos + Pos{-1, 1, -1}, pos + Pos{1, 1, 1}, {"air"}) > 0);
  }
}};

const Test geode{"a geode is a hollow ball of amethyst in a shell of calcite and basalt", [] {
  Site site;
  site.cover(at_site - Pos{9, 9, 9}, at_site + Pos{9, 9, 9}, "kyr_core:stone");
  for (int i = 0; i < 4; ++i) CHECK(site.build("geode"));
  CHECK(site.count({"kyr_amethyst:amethyst_block"}) > 0 && site.count({"kyr_amethyst:calcite"}) > 5 && site.count({"kyr_blackstone:basalt_smooth"}) > 5);
}};

}  // namespace
}  // namespace tarnwick::kyr_structures
