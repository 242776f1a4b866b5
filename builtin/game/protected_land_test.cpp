// Land that others protect stays as it is, whatever players hold and click there, in every game.
#include <set>
#include "engine/module_api.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"

namespace builtin {
namespace {

using namespace engine;

constexpr Pos spot{0, 60, 0};
constexpr int around = 2;
constexpr double until_seen = 0.1;
constexpr Name sheds_light = "br_core:flashlight_on";  // into the air, for a moment

// What changes land, and what land is changed by it. Each game has some of them.
constexpr Name changers[] = {"kyr_bone_meal:bone_meal", "kyr_farming:hoe_iron", "kyr_tools:axe_iron",
    "kyr_tools:shovel_iron", "kyr_tools:shears", "kyr_fire:flint_and_steel", "kyr_buckets:bucket_empty",
    "kyr_buckets:bucket_lava", "kyr_potions:glass_bottle", "kyr_potions:water", "kyr_end:ender_eye",
    "kyr_nether:glowstone", "kyr_farming:wheat_item", "kyr_jukebox:record_1", "bucket:bucket_empty",
    "bucket:bucket_water", "farming:hoe_steel", "fire:flint_and_steel", "farming:seed_wheat",
    "screwdriver:screwdriver"};
constexpr Name changed[] = {"mapgen_stone", "kyr_core:dirt_with_grass", "kyr_core:tree", "kyr_core:water_source",
    "kyr_farming:soil_wet", "kyr_tnt:tnt", "default:dirt_with_grass", "default:water_source", "farming:soil_wet"};

struct Land {
  bool is_protected = false;
};
PerGame<Land> land;

// One node on a floor in the empty air, and Ann beside it with nothing but this in her hands.
void build(Hand& ann, Name node, Name held) {
  land->is_protected = false;
  for (int x = -around; x <= around; ++x)
    for (int z = -around; z <= around; ++z)
      for (int y = -around; y <= around; ++y)
        set_node(spot + Pos{x, y, z}, {y < 0 ? resolve("mapgen_stone") : Name("air")});
  set_node(spot, {node});
  ann.go({1, 59.5, 1});
  ann.player().set_health(20);
  ann.player().inventory().set_list("main", {});
  ann.holds(held);
  land->is_protected = true;
}

std::string look() {
  std::string all;
  for (int x = -around; x <= around; ++x)
    for (int z = -around; z <= around; ++z)
      for (int y = -around; y <= around; ++y) {
        const Node node = get_node(spot + Pos{x, y, z});
        if (node.name != "air") all += cat(node.name, " ", int{node.byte}, ", ");
      }
  if (!has_meta(spot)) return all;
  for (const Name list : std::vector(inventory(spot).lists()))
    for (const ItemStack& stack : inventory(spot).list(list)) all += stack.to_text();
  return all;
}

bool stays_by_itself(Hand& ann, Name node) {
  build(ann, node, {});
  const std::string before = look();
  ann.wait(until_seen);
  return look() == before;
}
bool stays_when_clicked(Hand& ann, Name node, Name held) {
  build(ann, node, held);
  const std::string before = look();
  static_cast<void>(refuses([&] { ann.aim(spot).place(); }));
  ann.wait(until_seen);
  ann.close();
  return look() == before;
}

const Test clicks{
    "on protected land nothing changes, whatever players hold and click", [] {
      int count = 0;
      for (const char* name : {"tarnwick", "brenmoor", "lumquist"}) {
        Game game({
            .game = name,
            .server = true,
            .settings = {{"mg_name", "singlenode"}, {"active_block_range", "2"}, {"time_speed", "0"}},
        });
        Hand ann(game, "ann");
        is_protected.replace([](Pos, const std::string&) { return land->is_protected; });
        const auto check = [&](Name node, Name held) {
          if (!find_item(node) || !find_item(held) || held == sheds_light) return;
          ++count;
          // Water may just have begun to flow, and a plant have died: that doesn't happen each time.
          bool stays = false;
          for (int time = 0; time < 3 && !stays; ++time) stays = stays_when_clicked(ann, node, held);
          SAME(cat(node, " with ", held, stays ? "" : " changes"), cat(node, " with ", held));
        };
        for (const ItemDef* def : all_items()) {
          if (def->name.empty() || def->groups["not_in_creative_inventory"]) continue;
          if (def->kind != ItemKind::node) {
            if (def->on_place || def->on_use)
              for (const Name node : changed) check(node, def->name);
          } else if (stays_by_itself(ann, def->name) && stays_when_clicked(ann, def->name, {})) {  // doors are for all
            for (const Name held : changers) check(def->name, held);
          }
        }
      }
      CHECK(count > 1000);
    }};

}  // namespace
}  // namespace builtin
