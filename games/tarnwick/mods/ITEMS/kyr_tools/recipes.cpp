// recipes.cpp: how tools are made, burnt and melted down, and their names of old.
#include "kyr_tools/parts.h"

namespace tarnwick::kyr_tools {
namespace {

// A separate type from the Material in kyr_tools.cpp; both can exist because each is in an unnamed
// namespace.
struct Material {
  const char* name;
  Name item;
};
// Netherite is absent, since those tools come from upgrading diamond ones and not from the grid.
constexpr Material materials[] = {
    {"wood", "group:wood"},
    {"stone", "group:cobble"},
    {"iron", "kyr_core:iron_ingot"},
    {"gold", "kyr_core:gold_ingot"},
    {"diamond", "kyr_core:diamond"},
};
constexpr const char* families[] = {"pick", "shovel", "axe", "sword"};

// The grid isn't mirrored by itself.
void register_shapes() {
  const Name s = "kyr_core:stick", iron = "kyr_core:iron_ingot";
  for (const Material& material : materials) {
    const Name m = material.item;
    const auto tool = [&](const char* family) { return cat("kyr_tools:", family, "_", material.name); };
    register_shaped(tool("pick"), {{m, m, m}, {"", s, ""}, {"", s, ""}});
    register_shaped(tool("shovel"), {{m}, {s}, {s}});
    register_shaped(tool("axe"), {{m, m}, {m, s}, {"", s}});
    // The axe is lopsided, so it needs this second shape for left-handed layouts; the other tools
    // above are symmetric.
    register_shaped(tool("axe"), {{m, m}, {s, m}, {s, ""}});
    register_shaped(tool("sword"), {{m}, {m}, {s}});
  }
  register_shaped("kyr_tools:shears", {{iron, ""}, {"", iron}});
  register_shaped("kyr_tools:shears", {{"", iron}, {iron, ""}});
}

}  // namespace

// The loops build names that must match those of register_family, such as kyr_tools:pick_iron.
// Wooden tools burn, gold and iron ones melt to a single nugget, and each of the five materials
// gets an alias from its kyr_core name, so stacks in old worlds still load.
void load_recipes() {
  register_shapes();
  for (const char* family : families) {
    register_fuel(cat("kyr_tools:", family, "_wood"), 10);
    for (const char* metal : {"gold", "iron"})
      register_cooking(cat("kyr_core:", metal, "_nugget"), cat("kyr_tools:", family, "_", metal), 10);
    for (const Material& material : materials)
      register_alias(cat("kyr_core:", family, "_", material.name), cat("kyr_tools:", family, "_", material.name));
  }
  register_alias("kyr_core:shears", "kyr_tools:shears");
}

}  // namespace tarnwick::kyr_tools
