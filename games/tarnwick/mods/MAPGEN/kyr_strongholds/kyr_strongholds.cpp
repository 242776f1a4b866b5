// kyr_strongholds.cpp: the rooms with the portals to the End lie in eight rings around the middle of the world.
#include "kyr_init/kyr_vars.h"
#include "kyr_mobspawners/kyr_mobspawners.h"
#include "kyr_structures/kyr_structures.h"

namespace tarnwick::kyr_strongholds {
namespace {

// Amount is how many rooms share the ring; min and max bound their horizontal distance from the
// middle.
struct Ring {
  int amount, min, max;
};
constexpr Ring rings[] = {{3, 1408, 2688}, {6, 4480, 5760}, {10, 7552, 8832}, {15, 10624, 11904}, {21, 13696, 14976},
    {28, 16768, 18048}, {36, 19840, 21120}, {9, 22912, 24192}};

// The draws follow the world's seed, so a world gets the same places at each start. A change to
// the table or to the order of draws moves the rooms of later rings too.
List<Pos> positions() {
  const auto& vars = kyr_vars::vars();
  List<Pos> all{};
  if (vars.mode == kyr_vars::Mode::singlenode) return all;
  Random random(static_cast<std::int64_t>(world_seed()));
  for (const Ring& ring : rings) {
    // Only the first angle of a ring is drawn. The others follow at equal steps, 120 degrees apart
    // for a ring of three.
    double angle = static_cast<double>(random.next(0, 32767)) / 32767 * 2 * M_PI;
    for (int i = 0; i < ring.amount; ++i, angle += 2 * M_PI / ring.amount) {
      const auto distance = static_cast<double>(random.next(ring.min, ring.max));
      const int y =
          vars.mode == kyr_vars::Mode::classic_superflat
              ? vars.mg_bedrock_overworld_max + 3
              : static_cast<int>(random.next(vars.mg_bedrock_overworld_max + 1, vars.mg_overworld_min + 48));
      all.add(round_away({std::cos(angle) * distance, double(y), std::sin(angle) * distance}));
    }
  }
  return all;
}

// Age, silverfish, and some of the eyes, but never all.
void finish(Pos pos, const kyr_structures::StructureDefinition&, Random& random, std::int64_t,
    const kyr_structures::Placed& placed) {
  // The box reaches the full size to both sides, so bricks just outside the room can age too.
  const Pos low = pos - placed.size, high = pos + placed.size;
  for (const Pos cage : find_nodes(low, high, {"kyr_mobspawners:spawner"}))
    kyr_mobspawners::setup_spawner(cage, {.mob = "mobs_yrm:silverfish"});
  // 1 to 30 gives mossy, 31 to 50 cracked, and the other half an empty suffix, which callers test
  // by its first character.
  const auto aged = [&] {
    const auto drawn = random.next(1, 100);
    return drawn <= 30 ? "mossy" : drawn <= 50 ? "cracked" : "";
  };
  for (const Pos brick : find_nodes(low, high, {"kyr_core:stonebrick"})) {
    const char* age = aged();
    if (random.next(1, 100) <= 5) set_node(brick, {cat("kyr_monster_eggs:monster_egg_stonebrick", age)});
    else if (*age) set_node(brick, {cat("kyr_core:stonebrick", age)});
  }
  // Age goes before form, as in stair_stonebrickmossy_outer, and the old byte is kept so that the
  // stair stays turned as it was.
  for (const char* form : {"", "_outer", "_inner"})
    for (const Pos stair : find_nodes(low, high, {Name(cat("kyr_stairs:stair_stonebrick", form))}))
      if (const char* age = aged(); *age)
        set_node(stair, {cat("kyr_stairs:stair_stonebrick", age, form), get_node(stair).byte});
  const std::vector<Pos> frames = find_nodes(low, high, {"kyr_portals:end_portal_frame"});
  int eyes = 0;
  // The count rises before it is compared: of 12 frames, a twelfth lucky one makes 12 < 12 false
  // and stays empty.
  for (const Pos frame : frames)
    if (random.next(1, 10) == 1 && ++eyes < std::ssize(frames)) swap_node(frame, {"kyr_portals:end_portal_frame_eye"});
}

const Module module{
    "kyr_strongholds", {.needs = {"kyr_init", "kyr_mobspawners", "kyr_structures"}}, [] {
      kyr_structures::register_structure("end_shrine",
          {
              .static_pos = positions(),
              .filenames = {"kyr_structures_end_portal_room_simple"},
              .after_place = finish,
          });
    }};

}  // namespace
}  // namespace tarnwick::kyr_strongholds
