// small.cpp: wells, fossils, boulders and ice; and the command that places any structure.
#include "kyr_dungeons/kyr_dungeons.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_structures/parts.h"

namespace tarnwick::kyr_structures {
namespace {

// The seed is the sum of the coordinates, widened to 64 bits before adding so that it can't
// overflow. The same node thus gives the same sequence of draws, and so do nodes with equal sums,
// such as (1, 2, 3) and (3, 2, 1).
CommandAnswer spawn_structure(const std::string& caller, const std::string& type) {
  const Player player = find_player(caller);
  if (!player) return {};
  const Pos pos = node_at(player.pos());
  Random random(std::int64_t{pos.x} + pos.y + pos.z);
  const auto fail = [&](Text why) {
    tell(caller, why.str());
    tell(caller, S("Use /help spawnstruct to see a list of available types.").str());
    return CommandAnswer();
  };
  // Dungeons aren't looked up among the registered structures, so this name has to be caught
  // before the search below.
  if (type == "dungeon") {
    const bool comes = kyr_dungeons::spawn_dungeon(pos, random);
    return {comes, (comes ? S("Structure placed.") : S("This world has no dungeons.")).str()};
  }
  if (type.empty()) return fail(S("Error: No structure type given. Please use “/spawnstruct <type>”."));
  const auto found = registered_structures().find(type);
  if (found == registered_structures().end())
    return fail(S("Error: Unknown structure type. Please use “/spawnstruct <type>”."));
  // The last number is drawn afresh with each call and not from the seeded generator, so repeating
  // the command on one node can still vary it.
  place_structure(pos, found->second, random, random_int(0, 1'000'000));
  return {true, S("Structure placed.").str()};
}

}  // namespace

void register_small_structures() {
  const auto& vars = kyr_vars::vars();
  register_structure("desert_well",
      {
          .place_on = {"group:sand"},
          .biomes = {"Desert"},
          .fill_ratio = 0.01,
          .y_min = 1,
          .y_max = vars.mg_overworld_max,
          .chunk_probability = 600,
          .y_offset = [](Random&) { return -2; },
          .sidelen = 4,
          .solid_ground = true,
          .filenames = {"kyr_structures_desert_well"},
      });
  // Eight names, from kyr_structures_fossil_skull_1 to kyr_structures_fossil_spine_4.
  List<Text> fossils{};
  for (const char* kind : {"skull", "spine"})
    for (int i = 1; i <= 4; ++i) fossils.add(cat("kyr_structures_fossil_", kind, "_", i));
  // The offset runs from -17 (a draw of 1) to -32 (a draw of 16). Taken from y_min, the deepest
  // comes to 3 nodes above mg_overworld_min, so lowering the one calls for a look at the other.
  register_structure("fossil",
      {
          .place_on = {"group:material_stone", "group:sand"},
          .biomes = {"Desert"},
          .fill_ratio = 0.01,
          .y_min = vars.mg_overworld_min + 35,
          .y_max = 15,
          .chunk_probability = 1000,
          .y_offset = [](Random& random) { return static_cast<int>(-random.next(1, 16) - 16); },
          .sidelen = 13,
          .solid_ground = true,
          .filenames = fossils,
      });
  const Text small = "kyr_structures_boulder_small";
  register_structure("boulder", {.filenames = {small, small, small, "kyr_structures_boulder"}}, true);
  register_structure("ice_spike_small", {.filenames = {"kyr_structures_ice_spike_small"}}, true);
  register_structure("ice_spike_large", {.sidelen = 6, .filenames = {"kyr_structures_ice_spike_large"}}, true);
  register_command("spawnstruct",
      {
          .parameters = "dungeon",
          .description = S("Generate a pre-defined structure near your position."),
          .privileges = {"debug"},
          .run = spawn_structure,
      });
  // Other mods may register structures after this one, so the list for the help is put together
  // only when all are loaded. The command itself searches the registry at each call and doesn't
  // depend on this text.
  on_mods_loaded.add([] {
    std::string all = "dungeon";
    for (const auto& [name, _] : registered_structures()) all += cat(" | ", name);
    find_command("spawnstruct")->parameters = all;
  });
}

}  // namespace tarnwick::kyr_structures
