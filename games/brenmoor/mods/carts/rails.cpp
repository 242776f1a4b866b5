// rails.cpp: the nodes that carts run on.
#include "carts/carts.h"
#include "carts/parts.h"
#include "default/default.h"

namespace brenmoor::carts {
namespace {

// Holds an entry only for rails that were registered with params, under the full node name such as
// carts:powerrail.
struct RailKinds {
  std::map<Name, RailParams> params;
};
PerGame<RailKinds> rail_kinds;

// The ending goes into the texture names and the middle into the centre of the recipe; an empty
// middle leaves that place of the recipe free.
struct Kind {
  const char *id, *description, *ending;
  Name middle;
  double acceleration;
};
constexpr Kind kinds[] = {
    {"rail", "Rail", "", "", 0},
    {"powerrail", "Powered Rail", "_pwr", "default:mese_crystal", 5},
    {"brakerail", "Brake Rail", "_brk", "default:coal_lump", -3},
};

}  // namespace

std::map<Name, RailParams>& railparams() { return rail_kinds->params; }

Groups get_rail_groups(const Groups& additional) {
  Groups groups{{"dig_immediate", 2}, {"attached_node", 1}, {"rail", 1}, {"connect_to_raillike", rail_number("rail")}};
  // Set after the defaults, so a group from the caller replaces one of the same name.
  for (const Group& group : additional) groups.set(group.name, group.rating);
  return groups;
}

// What overrides leaves open is filled from the values here, and railparams() learns of the rail
// only if params are given.
void register_rail(Name name, const ItemDef& overrides, std::optional<RailParams> params) {
  ItemDef def = with_defaults(overrides,
      {
          .sounds = default_::node_sound_metal_defaults(),
          .draw = Draw::raillike,
          .light_passes = true,
          .sunlight_passes = true,
          .walkable = false,
          .ground_content = false,
          .selection_box = {{-0.5, -0.5, -0.5, 0.5, -0.4375, 0.5}},
          .rail_group = "rail",
      });
  // Without an inventory image the first tile serves for both images, even if a wield image was
  // given, so such a rail needs at least one tile.
  if (def.inventory_image.empty()) def.inventory_image = def.wield_image = def.tiles[0].image;
  if (params) rail_kinds->params[name] = *params;
  register_node(name, def);
}

void load_rails() {
  constexpr Name steel = "default:steel_ingot", wood = "group:wood";
  for (const Kind& kind : kinds) {
    const Name name = cat("carts:", kind.id);
    // For powerrail the shape "curved" gives carts_rail_curved_pwr.png; the plain rail has no
    // ending and gives carts_rail_curved.png.
    const auto tile = [&](const char* shape) { return Tile(cat("carts_rail_", shape, kind.ending, ".png")); };
    register_rail(name,
        {
            .description = S(kind.description),
            .groups = get_rail_groups(),
            .tiles = {tile("straight"), tile("curved"), tile("t_junction"), tile("crossing")},
        },
        RailParams{.acceleration = kind.acceleration});
    // Six ingots, two pieces of wood and the middle item make 18 rails.
    register_shaped(cat(name, " 18"), {{steel, wood, steel}, {steel, kind.middle, steel}, {steel, wood, steel}});
  }
  register_alias("default:rail", "carts:rail");
}

}  // namespace brenmoor::carts
