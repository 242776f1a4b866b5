/*
 * Registers a pickaxe and a shovel for each material, with their recipes, and works out how long
 * they dig. At load a tool keeps only its speed and uses in _digs. When all mods are loaded,
 * write_dig_times ranks the nodes by hardness and turns those numbers into the dig groups that the
 * engine reads.
 */
#include "tools/tools.h"
#include <set>

namespace proving::tools {
namespace {

struct Material {
  const char *name, *title;
  Name made_of;
  double speed;
  int uses, damage;
};
constexpr Material materials[] = {
    {"wood", "Wooden", "group:wood", 2, 60, 2},
    {"stone", "Stone", "group:stone", 4, 132, 3},
    {"gold", "Golden", "tools:gold", 12, 33, 2},
};

void register_tools(const Material& m) {
  const Name pick = cat("tools:pick_", m.name), shovel = cat("tools:shovel_", m.name);
  // Whole-number division: gold with 33 uses gets 16 punch uses.
  const ToolCaps hits{.interval = 0.83333333, .damage = {{"fleshy", m.damage}}, .punch_uses = m.uses / 2};
  register_tool(pick,
      ItemDef{
          .description = S("@1 Pickaxe", m.title),
          .groups = {{"tool", 1}},
          .tool = keep(hits),
          .fields = {_digs({{"cracky", m.speed, m.uses}})},
      });
  register_tool(shovel,
      ItemDef{
          .description = S("@1 Shovel", m.title),
          .groups = {{"tool", 1}},
          .tool = keep(hits),
          .fields = {_digs({{"crumbly", m.speed, m.uses}})},
      });
  register_shaped(pick, {{m.made_of, m.made_of, m.made_of}, {"", "ground:stick", ""}, {"", "ground:stick", ""}});
  register_shaped(shovel, {{m.made_of}, {"ground:stick"}, {"ground:stick"}});
}

// The rating of a node in a dig group is the place of its hardness among all of that group;
// the times of a tool follow it.
void write_dig_times() {
  for (Name group : {Name("cracky"), Name("crumbly")}) {
    // A set sorts the values and drops duplicates, so nodes of equal hardness share one rating.
    std::set<double> hardnesses;
    for (const ItemDef* def : all_items())
      if (def->groups[group]) hardnesses.insert(def->fields[ground::_hardness].value_or(0));
    // Ratings count from 1: with hardnesses 0.5, 1.5 and 3, a node of 1.5 gets 2. A missing
    // hardness counts as 0 here as in the loop before, so find always meets its value.
    for (const ItemDef* def : all_items())
      if (def->groups[group]) {
        const auto rating =
            std::distance(hardnesses.begin(), hardnesses.find(def->fields[ground::_hardness].value_or(0))) + 1;
        edit_item(def->name).groups.set(cat(group, "_dig"), static_cast<int>(rating));
      }
    for (const ItemDef* def : all_items())
      if (const List<Digs>* digs = def->fields[_digs])
        for (const Digs& d : *digs) {
          if (d.group != group) continue;
          // Adding to a copy keeps the punch interval, the damage and the groups the tool has
          // already.
          ToolCaps caps = *def->tool;
          DigGroup times{.group = cat(group, "_dig"), .uses = d.uses, .max_level = 0};
          // The set runs upwards, so the first time belongs to rating 1, the second to rating 2.
          // Hardness 1.5 at speed 2 takes 1.5 * 1.5 / 2 = 1.125 s.
          for (double hardness : hardnesses) times.times.add(hardness * 1.5 / d.speed);
          caps.groups.add(times);
          edit_item(def->name).tool = keep(caps);
        }
  }
}

void load() {
  register_craftitem("tools:gold", ItemDef{.description = S("Gold")});
  for (const Material& m : materials) register_tools(m);
  register_fuel("tools:pick_wood", 10);
  register_cooking("tools:gold", "tools:pick_gold", 10);
  register_repair(-0.05);
  register_alias("ground:pick_gold", "tools:pick_gold");
  // Has to wait for all mods, because a node registered later could shift the ratings of the
  // others.
  on_mods_loaded.add(write_dig_times);
}

const Module module{"tools", {.needs = {"ground"}}, load};

}  // namespace
}  // namespace proving::tools
