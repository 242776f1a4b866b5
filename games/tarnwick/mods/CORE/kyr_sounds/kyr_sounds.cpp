/*
 * Builds the sets of sounds for nodes from tables by material. A builder passes the caller's
 * sounds and one table to `filled`, which fills the gaps first from the material and then from the
 * general defaults. At load the module also gives some sounds their words and adds the sound of a
 * player's death.
 */
#include "kyr_sounds/kyr_sounds.h"

namespace tarnwick::kyr_sounds {
namespace {

// A gain of 0 stands for an entry that comes from the defaults; an empty name with a gain is silence.
struct Entry {
  Name name;
  double gain;
};
// One entry for each of the four events that `filled` handles. A new event needs a field here, a
// value in each table and a line there.
struct Material {
  Entry footstep, dug, dig, place;
};
// The gain of 0 makes `fill` skip the entry, which leaves the gap open for the second pass.
constexpr Entry from_defaults{"", 0};

// The last resort for each event. Footsteps have a gain but no name, so a material without its own
// footstep is silent underfoot.
constexpr Material defaults{{"", 1.0}, {"default_dug_node", 0.25}, {"default_dig_oddly_breakable_by_hand", 0.5},
    {"default_place_node_hard", 1.0}};
// Placing falls through to default_place_node_hard at 1.0, as it does for ice, wood and glass.
constexpr Material stone{
    {"default_hard_footstep", 0.2}, {"default_hard_footstep", 1.0}, {"default_dig_cracky", 0.5}, from_defaults};
constexpr Material metal{{"default_metal_footstep", 0.2}, {"default_dug_metal", 0.5}, {"default_dig_metal", 0.5},
    {"default_place_node_metal", 0.5}};
constexpr Material dirt{{"default_dirt_footstep", 0.25}, {"default_dirt_footstep", 1.0}, {"default_dig_crumbly", 0.4},
    {"default_place_node", 1.0}};
// Digging sounds as it does for dirt; the footstep is far quieter, 0.05 against 0.25.
constexpr Material sand{{"default_sand_footstep", 0.05}, {"default_sand_footstep", 0.15}, {"default_dig_crumbly", 0.4},
    {"default_place_node", 1.0}};
constexpr Material gravel{{"default_gravel_footstep", 0.25}, {"default_gravel_dug", 1.0}, {"default_gravel_dig", 0.35},
    {"default_place_node", 1.0}};
constexpr Material snow{{"pedology_snow_soft_footstep", 0.5}, {"pedology_snow_soft_footstep", 1.0},
    {"pedology_snow_soft_footstep", 1.0}, {"default_place_node", 1.0}};
constexpr Material ice{
    {"default_ice_footstep", 0.15}, {"default_ice_dug", 0.5}, {"default_ice_dig", 0.5}, from_defaults};
constexpr Material wood{
    {"default_wood_footstep", 0.15}, {"default_wood_footstep", 1.0}, {"default_dig_choppy", 0.4}, from_defaults};
// Leaves nothing to the defaults, so changes to them do not reach wool.
constexpr Material wool{
    {"kyr_sounds_cloth", 0.5}, {"kyr_sounds_cloth", 1.0}, {"kyr_sounds_cloth", 0.9}, {"kyr_sounds_cloth", 1.0}};
constexpr Material leaves{{"default_grass_footstep", 0.1325}, {"default_grass_footstep", 0.425},
    {"default_dig_snappy", 0.4}, {"default_place_node", 1.0}};
constexpr Material glass{
    {"default_glass_footstep", 0.3}, {"default_break_glass", 1.0}, {"default_dig_cracky", 0.5}, from_defaults};
// Digging falls through to the defaults, at a gain of 0.5.
constexpr Material water{{"default_water_footstep", 0.2}, {"kyr_sounds_dug_water", 1.0}, from_defaults,
    {"kyr_sounds_place_node_water", 1.0}};
// The footstep falls through to the nameless default, which makes it silent.
constexpr Material lava{
    from_defaults, {"default_place_node_lava", 1.0}, from_defaults, {"default_place_node_lava", 1.0}};

// A sound counts as given once it has a name or a gain. A caller who sets a gain without a name
// therefore keeps silence, and the tables do not override it.
void fill(Sound& own, const Entry& entry) {
  if (own.name.empty() && !own.gain.given() && entry.gain > 0) own = {entry.name, entry.gain};
}
Sounds filled(Sounds own, const Material& material) {
  // The order matters: what the material fills no longer counts as a gap, so the defaults reach
  // just what is left. With the defaults first, the material's sounds would hardly ever be used.
  for (const Material& m : {material, defaults}) {
    fill(own.footstep, m.footstep);
    fill(own.dug, m.dug);
    fill(own.dig, m.dig);
    fill(own.place, m.place);
  }
  return own;
}

// What those read who only read.
constexpr struct {
  // Pairs of a sound's name and its words. Several sounds may share the same words, as the
  // pillager's two cries of pain do.
  const char *sound, *words;
} names[] = {{"builtin_item_lava", "something burns in lava"}, {"item_drop_pickup", "something picked up"},
    {"kyr_mobs_mob_poof", "puff of smoke"}, {"kyr_criticals_hit", "hard blow"}, {"kyr_brewing_complete", "brewed"},
    {"kyr_smithing_table_upgrade", "hammer on the smithing table"}, {"pedology_snow_soft_footstep", "footstep in snow"},
    {"slimenodes_step", "footstep on slime"}, {"slimenodes_dug", "dug slime"}, {"slimenodes_place", "place slime"},
    {"doors_door_open", "door open"}, {"doors_door_close", "door close"}, {"doors_steel_door_open", "iron door open"},
    {"doors_steel_door_close", "iron door close"}, {"doors_fencegate_open", "fence gate open"},
    {"doors_fencegate_close", "fence gate close"}, {"mobs_yrm_pillager_grunt2", "pillager grunt"},
    {"mobs_yrm_pillager_ow1", "pillager hurt"}, {"mobs_yrm_pillager_ow2", "pillager hurt"}};

void load() {
  for (const auto& [sound, words] : names) name_sound(sound, words);
  // Played where the player died, with a reach of 16.
  on_die.add([](Player player) { play_sound({"player_damage", 1.0}, {.pos = player.pos(), .distance = 16}, true); });
}

const Module module{"kyr_sounds", {}, load};

}  // namespace

// Passes the defaults as the material too; the second pass then finds nothing to fill.
Sounds node_sound_defaults(Sounds own) { return filled(own, defaults); }
// `own` is taken by value, so the caller's sounds are left unchanged here and below.
Sounds node_sound_stone_defaults(Sounds own) { return filled(own, stone); }
Sounds node_sound_metal_defaults(Sounds own) { return filled(own, metal); }
Sounds node_sound_dirt_defaults(Sounds own) { return filled(own, dirt); }
Sounds node_sound_sand_defaults(Sounds own) { return filled(own, sand); }
Sounds node_sound_gravel_defaults(Sounds own) { return filled(own, gravel); }
Sounds node_sound_snow_defaults(Sounds own) { return filled(own, snow); }
Sounds node_sound_ice_defaults(Sounds own) { return filled(own, ice); }
Sounds node_sound_wood_defaults(Sounds own) { return filled(own, wood); }
Sounds node_sound_wool_defaults(Sounds own) { return filled(own, wool); }
Sounds node_sound_leaves_defaults(Sounds own) { return filled(own, leaves); }
Sounds node_sound_glass_defaults(Sounds own) { return filled(own, glass); }
Sounds node_sound_water_defaults(Sounds own) { return filled(own, water); }
Sounds node_sound_lava_defaults(Sounds own) { return filled(own, lava); }

}  // namespace tarnwick::kyr_sounds
