/*
 * Starts the proving game and checks dig times, recipes, melting and fuel through the engine's own
 * lookups. The times expected are hardness * 1.5 / speed, so they change with the hardness of
 * stone and dirt or the speeds in the materials table.
 */
#include "engine/server/game.h"
#include "engine/testing/check.h"
#include "tools/tools.h"

namespace proving::tools {
namespace {

const Test test{
    "dig times follow from the hardness of all nodes, and tools are made, melted and mended", [] {
      Game game("proving");
      const auto time = [](Name node, const ItemStack& tool) {
        return dig_params(item_def(node).groups, tool.tool_caps()).time;
      };
      // Stone of hardness 1.5 gives 2.25 / 2 for wood and 2.25 / 12 for gold.
      SAME(time("ground:stone", "tools:pick_wood"), 1.125);
      SAME(time("ground:stone", "tools:pick_gold"), 0.1875);
      SAME(time("ground:dirt", "tools:shovel_stone"), 0.1875);
      CHECK(!dig_params(item_def("ground:dirt").groups, ItemStack("tools:pick_gold").tool_caps()).diggable);

      const ItemStack stone = "ground:stone", stick = "ground:stick", no;
      // The grid is listed row by row, three to a row, with empty stacks for the gaps.
      SAME(craft_result(Method::normal, 3, {stone, stone, stone, no, stick, no, no, stick, no}).output.to_text(),
          "tools:pick_stone");
      SAME(craft_result(Method::normal, 3, {no, no, stone, no, no, stick, no, no, stick}).output.to_text(),
          "tools:shovel_stone");
      // A worn pick under its alias must still match the recipe for tools:pick_gold.
      SAME(craft_result(Method::cooking, 1, {"ground:pick_gold 1 777"}).output.to_text(), "tools:gold");
      SAME(craft_result(Method::fuel, 1, {"tools:pick_wood"}).seconds, 10);
    }};

}  // namespace
}  // namespace proving::tools
