/*
 * Turns the ground around a death into sculk that stores the experience, and gives it back when
 * the block is destroyed. A death reaches handle_death, which needs a catalyst nearby, converts
 * the nearest open ground, shares the experience out in the blocks' metadata and then lets veins
 * grow beside them. Removal goes through give_back, which tells grown blocks from placed ones by
 * the node's byte. Digging passes through dig first, which leaves a flag in the shared state for
 * the time of the removal, so that give_back knows whether the block itself goes to the digger.
 */
#include "corvels_mvps/corvels_mvps.h"
#include "kyr_core/kyr_core.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_experience/kyr_experience.h"
#include "kyr_sculk/kyr_sculk.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_sculk {
namespace {

// reach serves both the search for a catalyst and the ground that may turn. placed_by_player is
// the byte a placed block gets; grown ones get 0.
constexpr int reach = 8, experience_of_players = 5, placed_by_player = 1;
constexpr Name sculk = "kyr_sculk:sculk", vein = "kyr_sculk:vein", catalyst = "kyr_sculk:catalyst";
// Sculk isn't listed, so a later death doesn't convert a block again and overwrite the experience
// it holds.
constexpr Name spreadable[] = {"kyr_core:stone", "kyr_core:dirt", "kyr_core:sand", "kyr_core:dirt_with_grass",
    "group:grass_block", "kyr_core:andesite", "kyr_core:diorite", "kyr_core:granite", "kyr_core:mycelium", "group:dirt",
    "kyr_end:end_stone", "kyr_nether:netherrack", "kyr_blackstone:basalt", "kyr_nether:soul_sand",
    "kyr_blackstone:soul_soil", "kyr_crimson:warped_nylium", "kyr_crimson:crimson_nylium", "kyr_core:gravel"};
// The order matters to grow_vein, which settles on the first side that fits.
constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}};

// A node counts as open if at least one of its six faces touches something that isn't solid.
bool is_open(Pos pos) {
  return std::ranges::any_of(sides, [pos](Pos side) { return !group(get_node(pos + side), "solid"); });
}

// Beside each new block a vein creeps over its neighbour, unless something stands there that isn't simply built over.
void grow_vein(Pos pos) {
  for (const Pos side : sides) {
    const Node beside = get_node(pos + side);
    if (!group(beside, "solid") || group(beside, "sculk")) continue;
    const Pos top = (pos + side).above();
    if (is_open(pos + side) && def_at(top).buildable_to) set_node(top, {vein, 1});
    // The first solid neighbour that isn't sculk ends the search, whether or not a vein could be
    // laid on it, so each block brings at most one vein.
    return;
  }
}

struct State {
  bool is_taken_whole = false;  // the block that is being dug goes to the digger as it is
};
PerGame<State> state;

// What it kept comes out, unless a piston only moves it. One that was placed gives nothing to those who get it back, or
// they could place it again and again.
void give_back(Pos pos) {
  if (corvel::is_pushing()) return;
  // The node and its metadata are still in place while it is being destroyed, so byte and
  // experience can be read here.
  const bool was_placed = get_node(pos).byte == placed_by_player;
  if (was_placed && state->is_taken_whole) return;
  // A placed block has a flat 1 to give; a grown one gives its stored share, and a share of 0
  // throws nothing.
  const int xp = was_placed ? 1 : static_cast<int>(meta(pos).whole("xp"));
  if (xp > 0) kyr_experience::throw_xp(pos, xp);
}

bool dig(Pos pos, const Node& node, Object digger) {
  state->is_taken_whole = kyr_enchanting::has_enchantment(kyr_util::get_wielded_item(digger), "silk_touch");
  const bool dug = dig_node(pos, node, digger);
  // Cleared at once, so that a block destroyed later by other means isn't taken for one dug with
  // silk touch.
  state->is_taken_whole = false;
  return dug;
}

void load() {
  const Sounds sounds{.footstep = {"kyr_sculk_block"}, .dug = {"kyr_sculk_block"}};
  register_node(sculk,
      ItemDef{
          .description = S("Sculk"),
          .groups = {{"handy", 1}, {"hoey", 1}, {"building_block", 1}, {"sculk", 1}},
          .sounds = sounds,
          .tiles = {Tile("kyr_sculk_sculk.png", 16, 16, 3.0)},
          .place_byte = placed_by_player,
          .ground_content = false,
          .drop = nothing,
          .on_destruct = give_back,
          .on_dig = dig,
          .fields = {_kyr_hardness(0.2), _kyr_blast_resistance(0.2), _kyr_silk_touch_drop(true)},
      });
  register_node(vein,
      ItemDef{
          .description = S("Sculk Vein"),
          .groups = {{"handy", 1}, {"axey", 1}, {"shearsy", 1}, {"swordy", 1}, {"deco_block", 1}, {"dig_by_piston", 1},
              {"destroy_by_lava_flow", 1}, {"sculk", 1}, {"dig_by_water", 1}, {"ladder", 1}},
          .inventory_image = "kyr_sculk_vein.png",
          .wield_image = "kyr_sculk_vein.png",
          .sounds = sounds,
          .placement_prediction = Text(""),
          .draw = Draw::signlike,
          .tiles = {"kyr_sculk_vein.png"},
          .byte_kind = ByteKind::wall_mounted,
          .light_passes = true,
          .sunlight_passes = true,
          .walkable = false,
          .climbable = true,
          .buildable_to = true,
          .selection_box = {Boxes::wall_mounted, {}},
          .drop = nothing,
          .after_destruct =
              [](Pos pos) {
                // By now the position holds whatever replaced the vein; if that is a ladder too,
                // the trapdoor need not change.
                if (!group(get_node(pos), "ladder")) kyr_core::update_trapdoor(pos, "destruct");
              },
          .after_place = [](Pos pos) { kyr_core::update_trapdoor(pos, "place"); },
          .fields = {_doc_items_longdesc(S("Sculk vein.")), _kyr_hardness(0.2), _kyr_blast_resistance(0.2),
              _kyr_shears_drop(true), on_rotate({})},
      });
  register_node(catalyst,
      ItemDef{
          .description = S("Sculk Catalyst"),
          .groups = {{"handy", 1}, {"hoey", 1}, {"building_block", 1}, {"sculk", 1}},
          .sounds = sounds,
          .tiles = {"kyr_sculk_catalyst_top.png", "kyr_sculk_catalyst_bottom.png", "kyr_sculk_catalyst_side.png"},
          .place_byte = placed_by_player,
          .light_source = 6,
          .ground_content = false,
          .drop = nothing,
          .on_destruct = give_back,
          .on_dig = dig,
          .fields = {_kyr_hardness(3), _kyr_blast_resistance(3), _kyr_silk_touch_drop(true)},
      });
  on_die.add([](Player player) { handle_death(player.pos(), experience_of_players); });
}

const Module module{"kyr_sculk", {.needs = {"kyr_core"}}, load};

}  // namespace

// True means that the experience went into sculk; false means that nothing was changed.
bool handle_death(Vec pos, int experience) {
  if (experience <= 0 || !find_node_near(pos, reach, {catalyst}, true)) return false;
  const Vec corner{reach, reach, reach};
  std::vector<Pos> ground = find_nodes(node_at(pos - corner), node_at(pos + corner), spreadable);
  std::erase_if(ground, [](Pos p) { return !is_open(p); });
  // Must come before the draw and the use of ground[0], which both need at least one node.
  if (ground.empty()) return false;
  // Nearest first, so that the resize below keeps the closest nodes and ground[0] is the one next
  // to the death.
  std::ranges::sort(ground, {}, [pos](Pos p) { return distance(p, pos); });
  // The cap by experience leaves every block at least 1. With 5 experience and 40 open nodes, a
  // draw of 3 converts three and a draw of 20 converts five.
  const int count = std::min(experience, random_int(1, static_cast<int>(ground.size())));
  ground.resize(count);
  for (const Pos p : ground) {
    set_node(p, {sculk, 0});
    meta(p).set("xp", experience / count);
  }
  // A separate pass, because grow_vein skips sculk: within the first loop it could lay a vein on a
  // node about to turn.
  for (const Pos p : ground) grow_vein(p);
  // The division drops a remainder, which goes to the nearest block: 5 over 3 gives 1 each, and
  // the first ends with 1 + 2 = 3, so the sum is 5 again.
  meta(ground[0]).set("xp", meta(ground[0]).whole("xp") + experience % count);
  return true;
}

}  // namespace tarnwick::kyr_sculk
