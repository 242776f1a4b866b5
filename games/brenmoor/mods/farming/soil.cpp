// soil.cpp: what can be tilled, and how tilled soil gets wet, dries out and is lost.
#include "farming/parts.h"

namespace brenmoor::farming {
namespace {

// Each set names the base, the dry field and the wet field, in this order. The tables below point
// to these sets, so several kinds of ground can share one.
constexpr Soil dirt{"default:dirt", "farming:soil", "farming:soil_wet"},
    dry_dirt{"default:dry_dirt", "farming:dry_soil", "farming:dry_soil_wet"},
    desert_sand{"default:desert_sand", "farming:desert_sand_soil", "farming:desert_sand_soil_wet"};

struct Ground {
  Name name;
  const Soil* soil;
};
constexpr Ground grounds[] = {
    {"default:dirt", &dirt},
    {"default:dirt_with_grass", &dirt},
    {"default:dirt_with_dry_grass", &dirt},
    {"default:dirt_with_rainforest_litter", &dirt},
    {"default:dirt_with_coniferous_litter", &dirt},
    {"default:dry_dirt", &dry_dirt},
    {"default:dry_dirt_with_dry_grass", &dry_dirt},
    {"default:desert_sand", &desert_sand},
};

struct Tilled {
  const char* description;
  const Soil* soil;
  bool wet;
  const char *top, *sides;
};
constexpr Tilled fields[] = {
    {"Soil", &dirt, false, "default_dirt.png^farming_soil.png", "default_dirt.png"},
    {"Wet Soil", &dirt, true, "default_dirt.png^farming_soil_wet.png", "default_dirt.png^farming_soil_wet_side.png"},
    {"Savanna Soil", &dry_dirt, false, "default_dry_dirt.png^farming_soil.png", "default_dry_dirt.png"},
    {"Wet Savanna Soil", &dry_dirt, true, "default_dry_dirt.png^farming_soil_wet.png",
        "default_dry_dirt.png^farming_soil_wet_side.png"},
    {"Desert Sand Soil", &desert_sand, false, "farming_desert_sand_soil.png", "default_desert_sand.png"},
    {"Wet Desert Sand Soil", &desert_sand, true, "farming_desert_sand_soil_wet.png",
        "farming_desert_sand_soil_wet_side.png"},
};

void register_tilled(const Tilled& tilled) {
  // Compares addresses, not names, which works because the table of fields points to the very
  // constants above.
  const bool is_sand = tilled.soil == &desert_sand;
  ItemDef def{
      .description = S(tilled.description),
      .groups = {{"crumbly", 3}, {"not_in_creative_inventory", 1}, {"soil", tilled.wet ? 3 : 2}, {"field", 1}},
      .sounds = is_sand ? default_::node_sound_sand_defaults() : default_::node_sound_dirt_defaults(),
      .tiles = {tilled.top, tilled.sides},
      .drop = tilled.soil->base,
      .fields = {soil(*tilled.soil)},
  };
  // wet_or_dry tells wet fields by this group, while plants go by the soil rank of 3.
  if (tilled.wet) def.groups.set("wet", 1);
  def.groups.set(is_sand ? Name("desert") : Name("grassland"), 1);
  if (is_sand) {
    def.groups.set("falling_node", 1);
    def.groups.set("sand", 1);
  }
  register_node(tilled.wet ? tilled.soil->wet : tilled.soil->dry, def);
}

// Moves a field by one step at a time: wet to dry, then dry to base. A plant or a seed on top
// holds it at dry.
void wet_or_dry(Pos pos, const Node& field) {
  const Soil* kinds = item_def(field).fields[soil];
  if (!kinds || kinds->base.empty() || kinds->dry.empty() || kinds->wet.empty()) return;
  const auto above = find_node(pos.above());
  if (!above) return;
  const ItemDef* cover = find_item(above->name);
  const bool has_plant = group(*above, "plant");
  // A solid node on top turns the field back at once, wet or not. Plants are exempt even if they
  // are walkable.
  if (cover && cover->walkable && !has_plant) {
    set_node(pos, {kinds->base});
    return;
  }

  constexpr int reach = 3;
  const bool is_wet = group(field, "wet");
  // Water wins over unknown nodes: it settles the matter even if part of the surroundings isn't
  // loaded. Without water, any unknown node nearby leaves the field as it is.
  if (find_node_near(pos, reach, {"group:water"})) {
    if (!is_wet) set_node(pos, {kinds->wet});
  } else if (!find_node_near(pos, reach, {"ignore"})) {  // water might lie there
    if (is_wet) set_node(pos, {kinds->dry});
    else if (!has_plant && !group(*above, "seed")) set_node(pos, {kinds->base});
  }
}

}  // namespace

void load_soils() {
  // Ground keeps its own name as base, but a field's base is that of its set. So grassy dirt that
  // is tilled and then dries out ends as plain dirt.
  for (const Ground& ground : grounds)
    edit_item(ground.name).fields.set(soil({ground.name, ground.soil->dry, ground.soil->wet}));
  // This replaces the whole group list, so the groups to be kept are repeated. Soil rank 1 is what
  // lets a hoe till the sand.
  edit_item("default:desert_sand").groups = {{"crumbly", 3}, {"falling_node", 1}, {"sand", 1}, {"soil", 1}};
  for (const Tilled& tilled : fields) register_tilled(tilled);
}

// With a chance of one in 4 every 15 seconds, a field gets its turn about once a minute, so a bare
// wet field without water needs some two minutes to become base again.
void load_soil_wetting() {
  register_periodic({
      .label = "Farming soil",
      .nodes = {"group:field"},
      .interval = 15,
      .chance = 4.0,
      .action = wet_or_dry,
  });
}

}  // namespace brenmoor::farming
