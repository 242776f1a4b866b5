/*
 * Gives nodes their sounds for footsteps, digging, dug nodes and placing, out of three layers:
 * what the caller passes in, a table for the material, and a base table. The public functions hand
 * the caller's Sounds and one table to filled, which goes through the material first and the base
 * second. fill writes a slot only while it is untouched, so the earlier layer wins. The tables are
 * constants and the result is returned by value, so calls share no changing state.
 */
#include "default/default.h"

namespace brenmoor::default_ {
namespace {

// A gain of 0 stands for an entry that comes from the base, or for none; an empty name with a gain is silence.
struct Entry {
  Name name;
  double gain;
};
struct MaterialSounds {
  Entry footstep, dig, dug, place;
};
constexpr Entry left_out{"", 0}, crumbly_place{"default_place_node", 1.0};

// The footstep has a gain above 0, so it counts as an entry, and node_sound_defaults gives silent
// steps. The dig slot is left out here too: if neither caller nor material sets it, it stays as it
// came.
constexpr MaterialSounds base{{"", 1.0}, left_out, {"default_dug_node", 0.25}, {"default_place_node_hard", 1.0}};
constexpr MaterialSounds stone_sounds{
    {"default_hard_footstep", 0.2}, left_out, {"default_hard_footstep", 1.0}, left_out};
constexpr MaterialSounds dirt_sounds{
    {"default_dirt_footstep", 0.25}, {"default_dig_crumbly", 0.4}, {"default_dirt_footstep", 1.0}, crumbly_place};
constexpr MaterialSounds sand_sounds{
    {"default_sand_footstep", 0.05}, left_out, {"default_sand_footstep", 0.15}, crumbly_place};
constexpr MaterialSounds gravel_sounds{
    {"default_gravel_footstep", 0.25}, {"default_gravel_dig", 0.35}, {"default_gravel_dug", 1.0}, crumbly_place};
constexpr MaterialSounds wood_sounds{
    {"default_wood_footstep", 0.15}, {"default_dig_choppy", 0.4}, {"default_wood_footstep", 1.0}, left_out};
constexpr MaterialSounds leaves_sounds{
    {"default_grass_footstep", 0.45}, left_out, {"default_grass_footstep", 0.7}, crumbly_place};
constexpr MaterialSounds glass_sounds{
    {"default_glass_footstep", 0.3}, {"default_glass_footstep", 0.5}, {"default_break_glass", 1.0}, left_out};
constexpr MaterialSounds ice_sounds{
    {"default_ice_footstep", 0.15}, {"default_ice_dig", 0.5}, {"default_ice_dug", 0.5}, left_out};
constexpr MaterialSounds metal_sounds{{"default_metal_footstep", 0.2}, {"default_dig_metal", 0.5},
    {"default_dug_metal", 0.5}, {"default_place_node_metal", 0.5}};
// From the base come dug at 0.25 and the hard placing sound at 1.0.
constexpr MaterialSounds water_sounds{{"default_water_footstep", 0.2}, left_out, left_out, left_out};
constexpr MaterialSounds snow_sounds{
    {"default_snow_footstep", 0.2}, {"default_snow_footstep", 0.3}, {"default_snow_footstep", 0.3}, crumbly_place};

void fill(Sound& own, const Entry& entry) {
  // A slot with a gain but no name is a caller's wish for silence, so testing the name alone would
  // overwrite it.
  if (own.name.empty() && !own.gain.given() && entry.gain > 0) own = {entry.name, entry.gain};
}
Sounds filled(Sounds own, const MaterialSounds& material) {
  // The base has to come second, or its footstep would fill the slot before the material is asked.
  // When the material is the base itself, the second pass changes nothing.
  for (const MaterialSounds& m : {material, base}) {
    fill(own.footstep, m.footstep);
    fill(own.dig, m.dig);
    fill(own.dug, m.dug);
    fill(own.place, m.place);
  }
  return own;
}

}  // namespace

Sounds node_sound_defaults(Sounds own) { return filled(own, base); }
Sounds node_sound_stone_defaults(Sounds own) { return filled(own, stone_sounds); }
Sounds node_sound_dirt_defaults(Sounds own) { return filled(own, dirt_sounds); }
Sounds node_sound_sand_defaults(Sounds own) { return filled(own, sand_sounds); }
Sounds node_sound_gravel_defaults(Sounds own) { return filled(own, gravel_sounds); }
Sounds node_sound_wood_defaults(Sounds own) { return filled(own, wood_sounds); }
Sounds node_sound_leaves_defaults(Sounds own) { return filled(own, leaves_sounds); }
Sounds node_sound_glass_defaults(Sounds own) { return filled(own, glass_sounds); }
Sounds node_sound_ice_defaults(Sounds own) { return filled(own, ice_sounds); }
Sounds node_sound_metal_defaults(Sounds own) { return filled(own, metal_sounds); }
Sounds node_sound_water_defaults(Sounds own) { return filled(own, water_sounds); }
Sounds node_sound_snow_defaults(Sounds own) { return filled(own, snow_sounds); }

}  // namespace brenmoor::default_
