/*
 * Registers hollow logs, plain and stripped, with the recipes that make them. While this module
 * loads, load() goes through the table of logs: it puts the descriptions through S(), registers
 * the pair of nodes, and then adds recipes for those solid logs that exist as items. Fuel and
 * charcoal go by a group that register_hollow_log gives to flammable logs, so crimson and warped
 * ones serve for neither.
 */
#include "kyr_core/kyr_core.h"
#include "kyr_stonecutter/kyr_stonecutter.h"
#include "kyr_util/kyr_util.h"
#include "wex_hollow_logs/wex_hollow_logs.h"

namespace tarnwick::wex_hollow_logs {
namespace {

void load() {
  for (const auto& [drawn, module] : logs) {
    HollowLog log = drawn;
    log.desc = S(drawn.desc.c_str());
    log.stripped_desc = S(drawn.stripped_desc.c_str());
    register_hollow_log(log);
    // The stripped log is a material of its own: kyr_core:tree gives wex_hollow_logs:tree_hollow,
    // and kyr_core:stripped_oak gives wex_hollow_logs:stripped_oak_hollow.
    for (const char* name : {log.name, log.stripped_name})
      if (const Name whole = cat(module, ":", name); find_item(whole)) register_craft(whole, name);
  }
  register_fuel("group:hollow_log_burnable", 10);
  register_cooking("kyr_core:charcoal_lump", "group:hollow_log_burnable", 5);
}

const Module module{"wex_hollow_logs",
    {
        .needs = {"kyr_core", "kyr_util", "kyr_stonecutter", "kyr_cherry_blossom", "kyr_mangrove", "kyr_crimson"},
    },
    load};

}  // namespace

void register_hollow_log(const HollowLog& log) {
  // A null name is turned into an empty one first, since a string_view can't be made from null.
  // Either way it throws before a node is registered.
  for (const std::string_view text :
      {std::string_view(log.name ? log.name : ""), std::string_view(log.stripped_name ? log.stripped_name : ""),
          std::string_view(log.desc), std::string_view(log.stripped_desc)})
    if (text.empty()) throw std::logic_error("Incomplete definition provided");
  const Name module = loading_module(), stripped = cat(module, ":", log.stripped_name, "_hollow");
  ItemDef def{
      .description = log.stripped_desc,
      .groups = {{"axey", 1}, {"building_block", 1}, {"handy", 1}, {"hollow_log", 1}},
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .on_place = kyr_util::rotate_axis,
      .draw = Draw::mesh,
      .tiles = {cat(module, "_stripped_", log.name, ".png")},
      .mesh = "wex_hollow_logs_log.obj",
      .alpha = Alpha::clip,
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .sunlight_passes = true,
      .selection_box = {{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5}},
      .collision_box = {{-0.5, -0.5, -0.5, 0.5, 0.5, -0.375}, {-0.5, -0.5, -0.5, -0.375, 0.5, 0.5},
          {0.375, -0.5, -0.5, 0.5, 0.5, 0.5}, {-0.5, -0.5, 0.375, 0.5, 0.5, 0.5}},
      .fields = {_kyr_hardness(2), _kyr_blast_resistance(2)},
  };
  if (!log.not_flammable)
    for (const Group& group : {Group{"fire_encouragement", 5}, Group{"fire_flammability", 5}, Group{"flammable", 2},
             Group{"hollow_log_burnable", 1}})
      def.groups.add(group);
  // Copied only after the groups are in, so that both nodes burn alike.
  ItemDef plain = def;
  plain.description = log.desc;
  plain.tiles = {cat(module, "_", log.name, ".png")};
  plain.fields.add(kyr_core::_kyr_stripped_variant(stripped));
  register_node(cat(module, ":", log.name, "_hollow"), plain);
  register_node(stripped, def);
}

void register_craft(Name m, const std::string& result) {
  const Name hollow = cat("wex_hollow_logs:", result, "_hollow");
  // Both ways cost one solid log for one hollow: four for four here, one for one at the
  // stonecutter.
  register_shaped(cat(hollow, " 4"), {{"", m, ""}, {m, "", m}, {"", m, ""}});
  kyr_stonecutter::register_recipe(m, hollow, 1);
}

}  // namespace tarnwick::wex_hollow_logs
