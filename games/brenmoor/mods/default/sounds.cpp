#include "default/default.h"

namespace brenmoor::default_ {
namespace {

// A gain of 0 stands for an entry that comes from the base, or for none; an empty name with a gain is silence.
struct Entry {
  Name name;
  double gain;
};
struct Material {
  Entry footstep, dig, dug, place;
};
constexpr Entry left_out{"", 0}, crumbly_place{"default_place_node", 1.0};

constexpr Material base{{"", 1.0}, left_out, {"default_dug_node", 0.25}, {"default_place_node_hard", 1.0}};
constexpr Material stone{{"default_hard_footstep", 0.2}, left_out, {"default_hard_footstep", 1.0}, left_out};
constexpr Material dirt{
    {"default_dirt_footstep", 0.25}, {"default_dig_crumbly", 0.4}, {"default_dirt_footstep", 1.0}, crumbly_place};
constexpr Material sand{{"default_sand_footstep", 0.05}, left_out, {"default_sand_footstep", 0.15}, crumbly_place};
constexpr Material gravel{
    {"default_gravel_footstep", 0.25}, {"default_gravel_dig", 0.35}, {"default_gravel_dug", 1.0}, crumbly_place};
constexpr Material wood{
    {"default_wood_footstep", 0.15}, {"default_dig_choppy", 0.4}, {"default_wood_footstep", 1.0}, left_out};
constexpr Material leaves{{"default_grass_footstep", 0.45}, left_out, {"default_grass_footstep", 0.7}, crumbly_place};
constexpr Material glass{
    {"default_glass_footstep", 0.3}, {"default_glass_footstep", 0.5}, {"default_break_glass", 1.0}, left_out};
constexpr Material ice{{"default_ice_footstep", 0.15}, {"default_ice_dig", 0.5}, {"default_ice_dug", 0.5}, left_out};
constexpr Material metal{{"default_metal_footstep", 0.2}, {"default_dig_metal", 0.5}, {"default_dug_metal", 0.5},
    {"default_place_node_metal", 0.5}};
constexpr Material water{{"default_water_footstep", 0.2}, left_out, left_out, left_out};
constexpr Material snow{
    {"default_snow_footstep", 0.2}, {"default_snow_footstep", 0.3}, {"default_snow_footstep", 0.3}, crumbly_place};

void fill(Sound& own, const Entry& entry) {
  if (own.name.empty() && !own.gain.given() && entry.gain > 0) own = {entry.name, entry.gain};
}
Sounds filled(Sounds own, const Material& material) {
  for (const Material& m : {material, base}) {
    fill(own.footstep, m.footstep);
    fill(own.dig, m.dig);
    fill(own.dug, m.dug);
    fill(own.place, m.place);
  }
  return own;
}

}  // namespace

Sounds node_sound_defaults(Sounds own) { return filled(own, base); }
Sounds node_sound_stone_defaults(Sounds own) { return filled(own, stone); }
Sounds node_sound_dirt_defaults(Sounds own) { return filled(own, dirt); }
Sounds node_sound_sand_defaults(Sounds own) { return filled(own, sand); }
Sounds node_sound_gravel_defaults(Sounds own) { return filled(own, gravel); }
Sounds node_sound_wood_defaults(Sounds own) { return filled(own, wood); }
Sounds node_sound_leaves_defaults(Sounds own) { return filled(own, leaves); }
Sounds node_sound_glass_defaults(Sounds own) { return filled(own, glass); }
Sounds node_sound_ice_defaults(Sounds own) { return filled(own, ice); }
Sounds node_sound_metal_defaults(Sounds own) { return filled(own, metal); }
Sounds node_sound_water_defaults(Sounds own) { return filled(own, water); }
Sounds node_sound_snow_defaults(Sounds own) { return filled(own, snow); }

}  // namespace brenmoor::default_
