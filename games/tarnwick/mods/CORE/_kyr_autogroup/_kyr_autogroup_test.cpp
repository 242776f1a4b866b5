/*
 * Checks the whole way from declared hardness and speed to the engine's own dig time. The nodes
 * and tools of the table are registered while the game is set up, so the pass over all definitions
 * gives them their groups. Each row then builds the tool's capabilities for its efficiency, and
 * compares the time and the harvest.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_autogroup/kyr_autogroup.h"

namespace tarnwick::kyr_autogroup {
namespace {

// The time that the engine takes for it; -1 = can't be dug.
double time(Name node, const ToolCaps& caps) {
  const DigParams found = dig_params(item_def(node).groups, caps);
  return found.diggable ? found.time : -1;
}

const Test times{
    "hardness and speed become times, levels decide the harvest", [] {
      struct Row {
        Name node;
        double hardness;
        int level;
        Name tool;
        int efficiency;
        double time;
        bool harvests;
      };
      // For example, hardness 50 at speed 8 with efficiency 5 is 50 / 34 * 1.5 = 2.206 s, rounded
      // up to 2.25. The stone tool's level 3 is below 5, so it takes 50 / 4 * 5 = 62.5 s and
      // harvests nothing.
      static constexpr Row rows[] = {
          {"try:a", 1.5, 1, "try:wood", 0, 2.25, true},
          {"try:a", 1.5, 1, "try:stone", 0, 0.6, true},
          {"try:a", 1.5, 1, "try:stone", 3, 0.2, true},
          {"try:b", 50, 5, "try:diamond", 0, 9.4, true},
          {"try:b", 50, 5, "try:diamond", 5, 2.25, true},
          {"try:b", 50, 5, "try:stone", 0, 62.5, false},
          {"try:c", 0.1, 1, "try:wood", 0, 0.2, true},
          {"try:d", 0.2, 1, "try:wood", 0, 0.35, true},
          {"try:e", 0.04, 1, "try:wood", 0, 0.1, true},
          {"try:f", 0.03, 1, "try:wood", 0, 0, true},
          {"try:a", 1.5, 1, "kyr_meshhand:character_male_surv", 0, 7.5, false},
      };
      Game game("tarnwick", [] {
        // Nodes that occur in several rows are registered several times, so their rows must agree
        // on hardness and level.
        for (const Row& row : rows)
          register_node(cat(":", row.node),
              ItemDef{.groups = {{"pickaxey", row.level}}, .fields = {_kyr_hardness(row.hardness)}});
        const auto tool = [](Name name, double speed, int level) {
          register_tool(cat(":", name), ItemDef{.fields = {_kyr_diggroups({{"pickaxey", speed, level, 131}})}});
        };
        tool("try:wood", 1, 1);
        tool("try:stone", 4, 3);
        tool("try:diamond", 8, 7);
      });
      for (const Row& row : rows) {
        // A copy, so that the efficiency of one row doesn't reach the registered tool.
        ToolCaps caps = *item_def(row.tool).tool;
        caps.groups = get_groupcaps(row.tool, row.efficiency);
        SAME(time(row.node, caps), row.time);
        CHECK(can_harvest(row.node, row.tool) == row.harvests);
      }
      // 65535 / 131 is 500.27, rounded up.
      SAME(get_wear("try:wood", "pickaxey"), 501);
      CHECK(group("try:a", "solid") && group("try:a", "opaque") && group("try:a", "creative_breakable"));
    }};

}  // namespace
}  // namespace tarnwick::kyr_autogroup
