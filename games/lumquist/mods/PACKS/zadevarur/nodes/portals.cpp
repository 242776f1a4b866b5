// Portals between and within levels, and the rifts that they open.
#include "tulm_util/tulm_util.h"
#include "zadevarur/nodes/nodes.h"
#include "zadevarur/nodes/rifts.h"

namespace lumquist::br_core {
namespace {

// The value is stored as the rating of the group zadevarur_portal. It starts at 1 because
// step_rifts reads 0 as no portal.
enum Kind { next_level = 1, same_level, random_level };

struct Rifts {
  std::vector<RiftRecord> rifts;
};
PerGame<Rifts> open_rifts;

// Not into a wall, nor down a deep shaft, from which no stairs lead up.
Vec somewhere_near(Vec pos, int level) {
  // Each try shifts x by -2 to 6 and z by up to 4 either way, at the arrival height of the level.
  // If none will do, the last one is handed to place_to_stand.
  constexpr int tries = 30;
  Vec to{};
  for (int i = 0; i < tries; ++i) {
    to = {pos.x + random_real(-2, 6), br_spawn::get_level_y(level), pos.z + random_real(-4, 4)};
    if (br_spawn::can_arrive(to)) return to;
  }
  return place_to_stand(to);
}

// The first who comes opens a rift and goes through it in the next step.
void go_by_rift(Player player, int level) {
  const Vec pos = player.pos();
  // An open rift nearby wins over the level asked for, so followers arrive where the first one
  // did, even through a portal of another kind.
  if (const RiftRecord* const rift = relocator_get_rift_or_nil(pos)) return teleport(player, rift->dest);
  relocator_add_rift(pos, somewhere_near(pos, level));
}

// After the last level comes the first.
int level_after(int level) {
  const auto& levels = level_for_index();
  // The levels must be in ascending order. The given level needn't be among them: the first
  // greater one is taken.
  const auto next = std::ranges::upper_bound(levels, level);
  return next == levels.end() ? levels.front() : *next;
}

void relocate(Player player, int kind) {
  // The recorded level counts, not the height of the player. Without a record it is 0, which leads
  // on to the first level above 0.
  const int here = br_spawn::recorded_level(player.name()).value_or(0);
  switch (kind) {
    case next_level: return go_by_rift(player, level_after(here));
    case same_level: return br_spawn::relocate_player(player, here);
    case random_level:
      // Indices run from 1 to the number of levels, both included.
      return go_by_rift(player, *index_to_level(random_int(1, static_cast<int>(level_for_index().size()))));
  }
}

void step_rifts(double seconds) {
  // erase_if asks about each rift exactly once, so the timer can be counted down inside the
  // condition.
  std::erase_if(open_rifts->rifts, [&](RiftRecord& rift) { return (rift.timer -= seconds) <= 0; });
  for (const Player player : std::vector(players())) {
    const int kind = group(get_node(node_at(player.pos() + Vec{0, 1, 0})), "zadevarur_portal");
    if (kind == 0 || is_creative(player.name())) continue;
    // The position is read at each call, so one sound is heard where the player leaves and the
    // other where they arrive.
    const auto sound = [&] {
      play_sound({"br_noclip", br_sounds::master, random_real(0.8, 1)}, {.pos = player.pos()}, true);
    };
    sound();
    relocate(player, kind);
    sound();
  }
}

// A null color makes the portal invisible outside dev mode.
void register_portal(Name name, const char* description, Kind kind, const char* color) {
  const bool dev = vars().dev_mode;
  ItemDef def{
      .description = description,
      .groups = {{"oddly_breakable_by_hand", 2}, {"cracky", 1}, {"zadevarur_portal", kind}},
      .alpha = Alpha::clip,
      .light_passes = true,
      .walkable = false,
      .pointable = vars().nodes_pointable,
  };
  if (color) {
    def.tiles = {Tile(tint("br_portal_0.png", color), 16, 16, 2)};
    def.tint = 0xFF232222;
  } else {
    def.draw = dev ? Draw::glasslike : Draw::airlike;
    def.tiles = {fill(barrier, "#8ff")};
    def.sunlight_passes = true;
  }
  register_node(name, def);
  tulm_util::register_slab(name, {.no_world_align = true});
}

}  // namespace

// Both levels are worked out from the positions, and the timer starts at its default of 30
// seconds.
void relocator_add_rift(Vec pos, Vec dest) {
  open_rifts->rifts.push_back({.from_level = get_level(pos), .to_level = get_level(dest), .pos = pos, .dest = dest});
}
// The pointer leads into the vector, so it holds only until a rift is added or removed.
const RiftRecord* relocator_get_rift_or_nil(Vec pos) {
  constexpr double near = 10;
  const int level = get_level(pos);
  for (const RiftRecord& rift : open_rifts->rifts)
    if (rift.from_level == level && distance(rift.pos, pos) < near) return &rift;
  return nullptr;
}

void load_portals() {
  register_portal("br_core:portal_0", "portal", next_level, "#647");
  register_portal("br_core:portal_1", "portal, relocates to same level", same_level, "#667");
  register_portal("br_core:portal_1_invis", "portal, relocates to same level", same_level, nullptr);
  register_portal("br_core:portal_2", "portal, relocates to random level", random_level, "#612");
  const bool dev = vars().dev_mode;
  register_node("br_core:null_node",
      ItemDef{
          .description = "For developers: stands in each block of air, so that the engine loads it",
          .groups = {{"dig_immediate", 3}},
          .draw = dev ? Draw::glasslike : Draw::airlike,
          .tiles = {fill(barrier, "#9f9")},
          .alpha = Alpha::clip,
          .light_passes = true,
          .sunlight_passes = true,
          .walkable = false,
          .pointable = dev,
      });
  on_step.add(step_rifts);
}

}  // namespace lumquist::br_core
