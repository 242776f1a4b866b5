// ruins.cpp: broken portals to the underworld, and hollow balls of amethyst in the rock.
#include "engine/mapgen/mapgen.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_structures/parts.h"

namespace tarnwick::kyr_structures {
namespace {

// Registers broken portals and geodes. Portals come from drawings, and weather ages them once they
// stand. Geodes have no drawing: build_geode draws a radius and asks for the land around, and when
// that is there make_geode turns the rock nearest the middle into amethyst. hollow_out then leaves
// a shell with calcite and basalt around it, and clusters are set on crystal that has air above.
constexpr LootRow portal_loot[] = {
    // item, weight, least, most, enchanted
    {"kyr_core:iron_nugget", 40, 9, 18},
    {"kyr_core:flint", 40, 1, 4},
    {"kyr_core:obsidian", 40, 1, 2},
    {"kyr_fire:fire_charge", 40},
    {"kyr_fire:flint_and_steel", 40},
    {"kyr_core:gold_nugget", 15, 4, 24},
    {"kyr_core:apple_gold", 15},
    {"kyr_tools:axe_gold", 15, 1, 1, enchanted},
    {"kyr_farming:hoe_gold", 15, 1, 1, enchanted},
    {"kyr_tools:pick_gold", 15, 1, 1, enchanted},
    {"kyr_tools:shovel_gold", 15, 1, 1, enchanted},
    {"kyr_tools:sword_gold", 15, 1, 1, enchanted},
    {"kyr_armor:helmet_gold", 15, 1, 1, enchanted},
    {"kyr_armor:chestplate_gold", 15, 1, 1, enchanted},
    {"kyr_armor:leggings_gold", 15, 1, 1, enchanted},
    {"kyr_armor:boots_gold", 15, 1, 1, enchanted},
    {"kyr_potions:speckled_melon", 5, 4, 12},
    {"kyr_farming:carrot_item_gold", 5, 4, 12},
    {"kyr_core:gold_ingot", 5, 2, 8},
    {"kyr_clock:clock", 5},
    {"kyr_mobitems:gold_horse_armor"},
    {"kyr_core:goldblock", 1, 1, 2},
    {"kyr_bells:bell"},
    {"kyr_core:apple_gold_enchanted"},
};

// Age, up to the top of the frame. Obsidian is drawn twice, so that crying obsidian may go too.
void weather(Pos pos, const StructureDefinition&, Random& random, std::int64_t, const Placed& placed) {
  const Pos low = pos - Pos{5, 5, 5}, high{pos.x + 5, std::max(pos.y + 5, placed.high.y), pos.z + 5};
  const auto search = [&](Name node) { return find_nodes(low, high, {node}); };
  const std::vector<Pos> gold = search("kyr_core:goldblock"), lava = search("kyr_core:lava_source");
  const std::vector<Pos> netherrack = search("kyr_nether:netherrack"), obsidian = search("kyr_core:obsidian");
  const std::vector<Pos> bricks = search("kyr_core:stonebrick");
  // The draw must be below the number, so 30 is met by 1 to 29, that is 29 times in 100. Nodes are
  // picked first and then set together.
  const auto change = [&](const std::vector<Pos>& all, int below, Name into) {
    std::vector<Pos> picked;
    for (const Pos each : all)
      if (random.next(1, 100) < below) picked.push_back(each);
    set_nodes(picked, {into});
  };
  change(gold, 30, "air");
  change(lava, 20, "kyr_nether:magma");
  change(netherrack, 7, "kyr_nether:magma");
  change(obsidian, 30, "kyr_core:crying_obsidian");
  // Goes over the same places again, crying or not. Of 100 obsidian nodes about 9 end as air, 26
  // as crying obsidian and 65 unchanged.
  change(obsidian, 10, "air");
  change(bricks, 50, "kyr_core:stonebrickcracked");
  // Searches anew, so that bricks just cracked are left out: of 100 about 49 crack, and 49 in 100
  // of the other 51, some 25, grow mossy.
  change(search("kyr_core:stonebrick"), 50, "kyr_core:stonebrickmossy");
}

void register_ruined_portal(Name name, const List<Name>& ground, int y_min, int y_max) {
  List<Text> files{};
  for (const char* form : {"1", "2", "3", "4", "5", "99"}) files.add(cat("kyr_structures_ruined_portal_", form));
  register_structure(name,
      {
          .place_on = ground,
          .fill_ratio = 0.006,
          .all_floors = true,
          .y_min = y_min,
          .y_max = y_max,
          .chunk_probability = 800,
          .y_offset = [](Random&) { return -5; },
          .sidelen = 10,
          .solid_ground = true,
          .make_foundation = true,
          .filenames = files,
          .after_place = weather,
          .loot = {{"kyr_chests:chest_small", {pool(4, 8, portal_loot)}}},
      });
}

// Geodes

constexpr Name amethyst = "kyr_amethyst:amethyst_block", budding = "kyr_amethyst:budding_amethyst_block";
constexpr Name calcite = "kyr_amethyst:calcite";

// All nodes of a geode are set through here, so bedrock stays whole.
void write(Pos pos, const Node& node) {
  if (node_name(pos) != "kyr_core:bedrock") set_node(pos, node);
}
bool is_rock(Pos pos) { return group(get_node(pos), "material_stone"); }

void hollow_out(Pos low, Pos high, Random& random) {
  std::vector<Pos> shell;
  for (const Pos pos : find_nodes(low, high, {amethyst})) {
    bool inside = true;
    for (const Pos side : {Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}, Pos{0, 0, -1}, Pos{0, 1, 0}, Pos{0, -1, 0}}) {
      const Pos beside = pos + side;
      const Name there = node_name(beside);
      // Air counts as inside because this loop carves as it goes. A crystal beside one already
      // removed would otherwise look like part of the edge.
      if (there == amethyst || there == budding || there == "air") continue;
      inside = false;
      if (!is_rock(beside)) continue;
      write(beside, {calcite});
      shell.push_back(beside);
      // Each side that touches rock draws by itself: with three such sides a crystal becomes
      // budding in 1 - 0.8 * 0.8 * 0.8, about 49 of 100 cases.
      if (random.next(1, 5) == 1) write(pos, {budding});
    }
    if (inside) write(pos, {"air"});
  }
  // Whatever is still in the stone group within one node of the calcite, corners included, becomes
  // smooth basalt.
  for (const Pos pos : shell)
    for (const Pos outer : find_nodes(pos - Pos{1, 1, 1}, pos + Pos{1, 1, 1}, {"group:material_stone"}))
      write(outer, {"kyr_blackstone:basalt_smooth"});
}

void make_geode(Pos pos, int radius, Random& random) {
  const Pos low = pos - Pos{radius, radius, radius}, high = pos + Pos{radius, radius, radius};
  std::vector<Pos> rock = find_nodes(low, high, {"group:material_stone", "group:dirt", "kyr_core:gravel"});
  if (rock.size() < 2) return log_action("Not enough valid space to generate geode at pos: ", pos);
  std::ranges::stable_sort(rock, {}, [pos](Pos each) { return distance(Vec(each), Vec(pos)); });
  const auto all = static_cast<int>(rock.size());
  // The nearest come first, so cutting the list leaves a rounded lump about pos. About four fifths
  // may stay at most: of 100 nodes, 100 - 104 / 5 = 80. The upper end is at least 2, and the check
  // above makes sure that two exist, so the resize never adds any.
  rock.resize(static_cast<std::size_t>(random.next(1, std::max(2, all - (all + 4) / 5))));
  for (const Pos each : rock) write(each, {amethyst});
  hollow_out(low, high, random);
  // Runs after the hollowing, when there is air above the inner floor. Draws of 1 to 9 in 50 set a
  // cluster, 18 in 100.
  for (const Pos floor : find_nodes_under_air(low, high, {amethyst, budding}))
    if (random.next(1, 50) < 10) write(floor.above(), {"kyr_amethyst:amethyst_cluster", 1});
}

bool build_geode(Pos pos, const StructureDefinition&, Random& random, std::int64_t) {
  const int radius = static_cast<int>(random.next(5, 7));
  const Pos reach{radius, radius, radius};
  // May run after build_geode has returned, so it holds copies and a generator of its own, seeded
  // from the caller's, whose reference might no longer be valid. The geode is built when nothing
  // remains to be loaded.
  emerge(pos - reach, pos + reach, [=, random = Random(random.next(0, 1 << 30))](Pos, Emerged, int remaining) mutable {
    if (!remaining) make_geode(pos, radius, random);
  });
  return true;
}

}  // namespace

void register_ruins() {
  const auto& vars = kyr_vars::vars();
  register_ruined_portal("ruined_portal_overworld",
      {"group:grass_block", "group:dirt", "kyr_core:dirt_with_grass", "group:sand", "group:grass_block_snow",
          "kyr_core:snow"},
      1, vars.mg_overworld_max);
  // The margins of 10 and 15 leave room above the lava and below the roof.
  register_ruined_portal("ruined_portal_nether",
      {"kyr_nether:netherrack", "group:soul_block", "kyr_blackstone:basalt", "kyr_blackstone:blackstone",
          "kyr_crimson:crimson_nylium", "kyr_crimson:warped_nylium"},
      vars.mg_lava_nether_max + 10, vars.mg_nether_max - 15);

  register_structure("geode",
      {
          .place_on = {"group:material_stone"},
          .noise_params =
              NoiseParams{.scale = 0.00022, .seed = 7894353, .octaves = 3, .persistence = 0.001, .absvalue = true},
          .buried = true,
          .y_min = vars.mg_overworld_min,
          .y_max = -24,
          .y_offset = [](Random& random) { return static_cast<int>(random.next(-4, -2)); },
          .terrain_feature = true,
          .place_func = build_geode,
      });
}

}  // namespace tarnwick::kyr_structures
