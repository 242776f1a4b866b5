/*
 * Chooses the chunks that get a village, builds it when somebody comes near, and finishes after a
 * restart what was left undone. look_for_place leaves a marker in a new chunk, and the load action
 * hands it to begin, which has the chunk generated and calls build_a_settlement. That makes the
 * plan and passes it to build, which works through numbered steps and notes the next one in the
 * module's storage. On loading, go_on_building reads these notes and calls build again from the
 * step reached. The tool enters at build_a_settlement directly, without a marker.
 */
#include "kyr_villages/kyr_villages.h"
#include "doc/doc.h"
#include "engine/mapgen/mapgen.h"
#include "kyr_mapgen_core/kyr_mapgen_core.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_structures/kyr_structures.h"
#include "kyr_wip/kyr_wip.h"

namespace tarnwick::kyr_villages {
namespace {

// Lies in the lowest corner of a chunk until somebody comes near. Its byte tells whether a village will stand there: so
// that is known after a restart, too.
constexpr Name marker = "kyr_villages:structblock";
constexpr Name module_name = "kyr_villages";
constexpr std::uint8_t no_village = 0, coming = 1;
// evaluate_heightmap gives 57 where no village can stand, which is just above this limit.
constexpr int max_height_difference = 56, half_map_chunk_size = 40;

// A village rises over several steps, which holds up nobody: first the ground of each building, then the paths, then
// the buildings themselves. What is left to do belongs to the world, so that a village is whole whenever the game has
// ended.

Value to_value(const settlements::Plan& plan) {
  // read_plan takes these four values by position, counting from 1, so both functions must keep
  // the same order. The building is stored by name, since a pointer would mean nothing after a
  // restart.
  Value buildings;
  for (const settlements::Planned& p : plan)
    buildings.add(Value::list({p.building->name, p.pos, static_cast<int>(p.turn), p.surface}));
  return buildings;
}
settlements::Plan read_plan(const Value& buildings) {
  settlements::Plan plan;
  for (const auto& [_, p] : buildings.entries()) {
    const auto kind = std::ranges::find(settlements::schematic_table, p[1].text(), &settlements::Building::name);
    // An entry whose name isn't in the table or that has no position is left out.
    if (kind == std::end(settlements::schematic_table) || !p[2].pos()) continue;
    plan.push_back({node_at(*p[2].pos()), kind, static_cast<Turn>(p[3].whole() & 3), Name(p[4].text())});
  }
  return plan;
}

void build(const std::string& name, const settlements::Plan& plan, const Random& random, int done) {
  // With 3 buildings there are 7 steps: 0 to 2 level the ground, 3 lays the paths, and 4 to 6
  // place the buildings. `done` is the number of the first step still to do.
  const int buildings = static_cast<int>(plan.size()), all = 2 * buildings + 1;
  const Value planned = to_value(plan);
  const auto note = [=](int now_done) {
    const std::string left = now_done < all ? serialize(Value::list({now_done, planned})) : "";
    module_storage(module_name).set(name, left);
  };
  // Written before any work begins, so that a game that ends right afterwards finds the plan
  // again.
  note(done);
  if (!done) settlements::close_pits(plan);
  // The callbacks may run after this function has returned, so they own the random numbers
  // together and draw from one sequence.
  const auto shared = std::make_shared<Random>(random);
  const auto prepare = [&](int number, Pos pos, auto work) {
    if (number < done) return;
    // The step is noted as done only after its work. If the game ends in between, it is done
    // again.
    emerge(pos, pos, [=](Pos, Emerged, int) {
      work();
      note(number + 1);
    });
  };
  for (int i = 0; i < buildings; ++i) {
    const settlements::Planned entry = plan[static_cast<std::size_t>(i)];
    prepare(i, entry.pos, [=] { settlements::terraform(entry, *shared); });
  }
  prepare(buildings, plan[0].pos, [=] {
    settlements::paths(plan);
    settlements::trim_crowns(plan);
  });
  // Resumes in the middle of the buildings, too: with 3 of them and 5 steps done, 5 - 3 - 1 = 1,
  // so the second building comes next. Its callback then notes 3 + 2 + 1 = 6.
  for (int i = std::max(0, done - buildings - 1); i < buildings; ++i)
    settlements::place_building(plan[static_cast<std::size_t>(i)], shared, [=] {
      if (i == buildings - 1) {
        settlements::open_yards(plan);
        settlements::spawn_iron_golem(plan[0].pos);
      }
      note(buildings + 2 + i);
    });
}

void go_on_building() {
  // Goes through a copy of the fields, because build writes to the same storage during the loop.
  for (const auto& [name, left] : Metadata::Fields(module_storage(module_name).fields())) {
    const Value work = deserialize(left);
    const settlements::Plan plan = read_plan(work[2]);
    if (!plan.empty()) build(name, plan, Random(static_cast<std::int64_t>(plan.size())), work[1].whole());
  }
}

void look_for_place(Pos low, Pos high, std::uint32_t seed) {
  // The cheap checks come first, so that the height map is evaluated for one seed remainder of 77
  // only. Chunks wholly below height 0 are passed over, as is one that has its marker already.
  if (high.y < 0 || seed % 77 != 17 || node_name(low) == marker) return;
  const bool fits = settlements::evaluate_heightmap() <= max_height_difference;
  if (!fits) log_action("Do not spawn village here as heightmap not good");
  set_node(low, {marker, fits ? coming : no_village});
}

// The mark stays until the building begins, in case the game is killed before.
void begin(Pos pos) {
  if (get_node(pos).byte != coming) {
    swap_node(pos, {"air", 0});
    return;
  }
  const Chunk chunk = chunk_at(pos);
  emerge(chunk.low, chunk.high, [=](Pos, Emerged, int remaining) {
    // Acts when the last block of the chunk is there. The load action can run again before that,
    // so several callbacks may be waiting; the first one takes the marker away and the others stop
    // here.
    if (remaining || node_name(pos) != marker) return;
    swap_node(pos, {"air", 0});
    build_a_settlement(chunk.low, chunk.high, chunk_seed(chunk.low));
  });
}

// The tool that places one by hand

Answer build_here(ItemStack&, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return {};
  if (!has_privilege(placer.name(), "server")) {
    tell(placer.name(), S("Placement denied. You need the “server” privilege to place villages.").str());
    return {};
  }
  const Pos reach{half_map_chunk_size, half_map_chunk_size, half_map_chunk_size};
  // The box reaches 40 nodes from the node pointed at to each side. The seed is drawn anew, so a
  // second use at the same place can give another village.
  build_a_settlement(pointed.under - reach, pointed.under + reach, random_int(0, 32767));
  return {};
}

void register_items() {
  register_node("kyr_villages:stonebrickcarved",
      {
          .description = S("Chiseled Stone Village Bricks"),
          .groups = {{"pickaxey", 1}, {"stone", 1}, {"stonebrick", 1}, {"building_block", 1}, {"material_stone", 1}},
          .sounds = kyr_sounds::node_sound_stone_defaults(),
          .tiles = {"kyr_core_stonebrick_carved.png"},
          .ground_content = false,
          .drop = "kyr_core:stonebrickcarved",
          .fields = {_doc_items_longdesc(doc::sub::items::temp::build()), _kyr_blast_resistance(6), _kyr_hardness(1.5)},
      });
  // What follows is for creative games only; whatever other games need has to be registered above.
  if (!is_creative("")) return;
  register_craftitem("kyr_villages:tool",
      {
          .description = "kyr_villages build tool",
          .inventory_image = "default_tool_woodshovel.png",
          .on_place = build_here,
      });
  kyr_wip::register_experimental_item("kyr_villages:tool");
}

void load() {
  // The nodes are registered before go_on_building takes up old work, as the buildings contain the
  // module's own bricks.
  register_node(marker, {.groups = {{"not_in_creative_inventory", 1}}, .draw = Draw::airlike});
  register_items();
  go_on_building();
  if (map_setting("mg_name") != "singlenode") kyr_mapgen_core::register_generator("villages", {}, look_for_place);
  register_load_action(
      {.name = marker, .label = "Begin villages", .nodes = {marker}, .every_time = true, .action = begin});
}

const Module module{"kyr_villages",
    {
        .needs = {"doc", "kyr_loot", "kyr_mapgen_core", "kyr_sounds", "kyr_structures", "kyr_util", "kyr_wip"},
    },
    load};

}  // namespace

void build_a_settlement(Pos low, Pos high, std::int64_t seed) {
  Random random(seed);
  // begin passes the chunk's own seed, and this is how land that has just been generated is told
  // from a place chosen by hand. It has to be marked before the plan is made and the building
  // begins.
  const bool comes_with_land = seed == chunk_seed(low);
  if (comes_with_land) kyr_structures::mark_new_land(low, high);
  const settlements::Plan plan = settlements::create_site_plan(high, low, random);
  // The lowest corner names the entry in the storage. The random numbers go on from where the
  // planning left them.
  if (!plan.empty()) build(pos_text(low), plan, random, 0);
}

}  // namespace tarnwick::kyr_villages
