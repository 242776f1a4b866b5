// fungi.cpp: the two small mushrooms. They live in the dark, spread there, and may grow huge; and a stew of both.
#include "engine/mapgen/mapgen.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"
#include "kyr_mushrooms/parts.h"

namespace tarnwick::kyr_mushrooms {
namespace {

// Both limits are still allowed: light of 12 counts as dark and 13 uproots. The count of
// neighbours includes the mushroom itself, so with 4 in the area it may still add a fifth, and
// with 5 it stops.
constexpr int most_light = 12, most_neighbours = 4;
// On these soils they stand any light.
constexpr Name home_soils[] = {
    "kyr_core:podzol", "kyr_core:podzol_snow", "kyr_core:mycelium", "kyr_core:mycelium_snow"};

// What the two mushrooms differ in; everything else is shared in register_mushrooms().
struct Species {
  Name name;
  const char *description, *image;
  int light;
  const char* schematic;
  Pos corner;  // of the schematic, from the mushroom
};
// Both corners lie one block below the mushroom, so the schematic also covers the layer of soil it
// grew on.
constexpr Species all_species[] = {
    {"kyr_mushrooms:mushroom_brown", "Brown Mushroom", "farming_mushroom_brown.png", 1, "kyr_mushrooms_huge_brown.mts",
        {-3, -1, -3}},
    {"kyr_mushrooms:mushroom_red", "Red Mushroom", "farming_mushroom_red.png", 0, "kyr_mushrooms_huge_red.mts",
        {-2, -1, -2}},
};

// Even at noon.
bool is_dark(Pos pos) {
  // The time 0.5 is noon, so a place open to the sky isn't dark at night either. Where the light
  // is unknown the answer is no.
  const std::optional<int> light = light_at(pos, 0.5);
  return light && *light <= most_light;
}

// The rule for planting by hand: a home soil will do in any light, while other ground must be
// solid and opaque and the place dark.
bool may_stand(Pos pos) {
  const Node ground = get_node(pos.below());
  return matches(ground.name, home_soils) ||
         (is_dark(pos) && group(ground, "solid") == 1 && group(ground, "opaque") == 1);
}

// Spreading

bool has_room(Pos pos, bool on_solid_ground) {
  const Node ground = get_node(pos.below());
  return node_name(pos) == "air" && is_dark(pos) && group(ground, "opaque") &&
         (!on_solid_ground || group(ground, "solid"));
}

// Unknown light counts as 0 here, so a mushroom is never uprooted for want of knowledge.
bool is_uprooted(Pos pos, std::optional<int> light) {
  return !matches(node_name(pos.below()), home_soils) && light.value_or(0) > most_light;
}

// In two short steps over dark ground, unless there are plenty already. Too much light uproots them.
void spread_or_die(Pos pos, const Node& mushroom) {
  // Takes the light of the moment, unlike has_room(), which asks about noon.
  if (is_uprooted(pos, light_at(pos))) {
    dig_at(pos);
    return;
  }
  if (count_nodes(pos - Pos{4, 1, 4}, pos + Pos{4, 1, 4}, {mushroom.name}) > most_neighbours) return;
  // The difference of the two throws is 0 half the time, and 1 or -1 a quarter each. If all three
  // offsets are 0, the place is the mushroom itself, which isn't air, and nothing spreads this
  // time.
  const Pos half_way = pos + Pos{random_int(-1, 1), random_int(0, 1) - random_int(0, 1), random_int(-1, 1)};
  if (!has_room(half_way, false)) return;
  // The second step stays level, so a new mushroom stands at most 2 blocks away to each side and 1
  // up or down. Only this last place needs solid ground; the half-way one needs just opaque
  // ground.
  const Pos goal = half_way + Pos{random_int(-1, 1), 0, random_int(-1, 1)};
  if (has_room(goal, true)) set_node(goal, {mushroom.name});
}

// New land has none where the sun would uproot them.
void thin_out(Pos low, Pos high) {
  // Asks about noon, so land generated at night is judged by the same light.
  for (const Pos pos : find_nodes(low, high, {all_species[0].name, all_species[1].name}))
    if (is_uprooted(pos, light_at(pos, 0.5))) set_node(pos, {"air"});
}

// Growing

bool has_room_for_huge_one(Pos pos) {
  // The cap's space is 7 by 7 wide and 6 high, from 3 to 8 blocks above the mushroom, which makes
  // 294 blocks. All must be air or leaves, so a single other block stops the growth. The three
  // blocks right above must be air.
  constexpr int above_cap = 7 * 6 * 7;
  return count_nodes(pos.above(1), pos.above(3), {"air"}) == 3 &&
         count_nodes(pos + Pos{-3, 3, -3}, pos + Pos{3, 8, 3}, {"air", "group:leaves"}) == above_cap;
}

// Returns false, with the mushroom still there, if the soil is wrong, the chance of 40 in 100
// fails, room is lacking or the schematic can't be read. The cheap checks come before the counting
// and the reading of the file.
bool grow_huge(Pos pos, const Species& species) {
  const Node soil = get_node(pos.below());
  const bool is_fertile =
      group(soil, "grass_block") == 1 ||
      matches(soil.name, {"kyr_core:mycelium", "kyr_core:dirt", "kyr_core:coarse_dirt", "kyr_core:podzol"});
  if (!is_fertile || random_int(1, 100) > 40 || !has_room_for_huge_one(pos)) return false;
  const auto huge = read_schematic(cat(module_folder("kyr_mushrooms"), "/schematics/", species.schematic));
  if (!huge) return false;
  // Only now, with the schematic in hand, does the small mushroom go, which clears its place for
  // the huge one.
  remove_node(pos);
  return place_schematic(pos + species.corner, *huge);
}

// The bone meal handler holds a reference to its species, which works because all_species lasts as
// long as the program. The empty placement prediction keeps the client from showing a mushroom
// before may_stand() has agreed.
void register_mushrooms() {
  for (const Species& species : all_species)
    register_node(species.name,
        ItemDef{
            .description = S(species.description),
            .groups = {{"attached_node", 1}, {"deco_block", 1}, {"destroy_by_lava_flow", 1}, {"dig_by_water", 1},
                {"dig_immediate", 3}, {"dig_by_piston", 1}, {"mushroom", 1}, {"rover_takable", 1},
                {"compostability", 65}},
            .inventory_image = species.image,
            .wield_image = species.image,
            .sounds = kyr_sounds::node_sound_leaves_defaults(),
            .placement_prediction = Text(""),
            .on_place = kyr_util::generate_on_place_plant_function(may_stand),
            .draw = Draw::plant,
            .tiles = {species.image},
            .light_passes = true,
            .sunlight_passes = true,
            .light_source = species.light,
            .walkable = false,
            .selection_box = {{-3 / 16.0, -0.5, -3 / 16.0, 3 / 16.0, -2 / 16.0, 3 / 16.0}},
            .fields =
                {
                    _kyr_blast_resistance(0),
                    _on_bone_meal([&species](ItemStack&, Object, const Pointed& pointed) {
                      // The block pointed at is the mushroom itself.
                      return grow_huge(pointed.under, species);
                    }),
                    _tt_help(cat(S("Grows on podzol, mycelium and other blocks"), "\n", S("Spreads in darkness"))),
                    _doc_items_longdesc(cat(S("This mushroom is a fungus which grows and spreads in darkness and is "
                                              "sensitive to light. It can't be eaten, but food is crafted from it."),
                        "\n\n",
                        S("It slowly spreads to dark ground nearby, until there are 5 of its kind around. In bright "
                          "light it uproots, unless it stands on mycelium or podzol."))),
                    _doc_items_usagehelp(S(
                        "Mushrooms can be placed on podzol and mycelium in any light, and on other "
                        "solid opaque blocks up to a light level of 12 at noon. Bone meal may turn "
                        "one on dirt, grass, podzol or mycelium into a huge mushroom.")),
                },
        });
}

Answer eat_stew(ItemStack& stew, Object eater, const Pointed& pointed) {
  // The 6 points are repeated in the "eatable" group of the stew and must change together with it.
  return eat_item(stew, eater, pointed, 6, "kyr_core:bowl");
}

}  // namespace

void load_fungi() {
  register_mushrooms();
  // Hooked up once all mods are loaded, so that thin_out() is registered behind callbacks added
  // during loading and sees the mushrooms they place.
  on_mods_loaded.add([] { register_on_generated(thin_out); });
  // With an interval of 11 seconds and a chance of 1 in 50, a mushroom has its turn about every
  // 550 seconds.
  register_periodic({
      .label = "Mushroom spread and death",
      .nodes = {all_species[0].name, all_species[1].name},
      .interval = 11,
      .chance = 50,
      .action = spread_or_die,
  });

  register_craftitem("kyr_mushrooms:mushroom_stew",
      ItemDef{
          .description = S("Mushroom Stew"),
          .groups = {{"food", 2}, {"eatable", 6}},
          .inventory_image = "farming_mushroom_stew.png",
          .stack_max = 1,
          .on_place = eat_stew,
          .on_secondary_use = eat_stew,
          .fields = {_kyr_saturation(7.2),
              _doc_items_longdesc(S("Mushroom stew is a healthy soup which restores some hunger points."))},
      });
  register_shapeless(
      "kyr_mushrooms:mushroom_stew", {"kyr_core:bowl", "kyr_mushrooms:mushroom_brown", "kyr_mushrooms:mushroom_red"});

  // The same mushrooms can also be had under kyr_farming names.
  register_alias("kyr_farming:mushroom_red", "kyr_mushrooms:mushroom_red");
  register_alias("kyr_farming:mushroom_brown", "kyr_mushrooms:mushroom_brown");
}

}  // namespace tarnwick::kyr_mushrooms
