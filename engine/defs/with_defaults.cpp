// One definition over another: for modules that register a family of items which have most in common.
#include "engine/defs/item_def.h"

namespace engine {
namespace {

// The first test that the type allows decides. given() comes before the others, so that a wrapper
// can say that false or 0 was meant; a plain false or 0 falls through to the last line and counts
// as missing.
template <class T> bool is_given(const T& value) {
  if constexpr (requires { value.given(); }) return value.given();
  else if constexpr (requires { value.empty(); }) return !value.empty();
  else if constexpr (requires { value.size(); }) return value.size() > 0;
  else if constexpr (requires { value.kind; }) return static_cast<bool>(value.kind);
  else return static_cast<bool>(value);
}

// Each member pointer has a type of its own, so one call can mix members of different types.
template <class Def, class... T> void fill(Def& def, const Def& usual, T Def::*... members) {
  const auto fill_one = [&](auto member) {
    if (!is_given(def.*member)) def.*member = usual.*member;
  };
  (fill_one(members), ...);
}

// A sound without a name is replaced as a whole, with whatever else it holds.
void fill_sounds(Sounds& sounds, const Sounds& usual) {
  for (const auto sound : {&Sounds::footstep, &Sounds::dig, &Sounds::dug, &Sounds::place, &Sounds::place_failed,
           &Sounds::fall, &Sounds::breaks, &Sounds::eat})
    if ((sounds.*sound).name.empty()) sounds.*sound = usual.*sound;
}

}  // namespace

ItemDef with_defaults(const ItemDef& given, const ItemDef& usual) {
  using D = ItemDef;
  // What none of the lists below names stays as given, even when it is empty: kind, for one. A new
  // member of ItemDef that should have a default must be added to a list.
  D def = given;
  fill(def, usual, &D::description, &D::short_description, &D::inventory_image, &D::inventory_overlay, &D::wield_image,
      &D::wield_overlay, &D::palette, &D::color, &D::wield_scale, &D::stack_max, &D::range, &D::liquids_pointable,
      &D::makes_pointable, &D::blocks_pointing, &D::glow, &D::tool, &D::placement_prediction, &D::touch);
  fill(def, usual, &D::on_place, &D::on_secondary_use, &D::on_use, &D::after_use, &D::on_drop);
  fill(def, usual, &D::draw, &D::tiles, &D::overlay_tiles, &D::special_tiles, &D::mesh, &D::alpha, &D::visual_scale,
      &D::waving, &D::tint, &D::byte_kind, &D::place_byte, &D::light_passes, &D::sunlight_passes, &D::light_source,
      &D::walkable, &D::pointable, &D::diggable, &D::climbable, &D::buildable_to, &D::floodable, &D::ground_content,
      &D::node_box, &D::selection_box, &D::collision_box, &D::connects_to, &D::connect_sides, &D::liquid,
      &D::liquid_source, &D::liquid_flowing, &D::viscosity, &D::liquid_range, &D::renewable, &D::move_resistance,
      &D::liquid_movement, &D::damage_per_second, &D::drowning, &D::leveled, &D::leveled_max, &D::rail_group, &D::drop);
  fill(def, usual, &D::on_construct, &D::on_destruct, &D::after_destruct, &D::on_flood, &D::after_place, &D::can_dig,
      &D::on_dig, &D::after_dig, &D::keep_metadata, &D::on_punch, &D::on_rightclick, &D::on_timer, &D::on_fields,
      &D::allow_move, &D::allow_put, &D::allow_take, &D::on_move, &D::on_put, &D::on_take, &D::on_walk_over);
  fill_sounds(def.sounds, usual.sounds);
  // Looks into given, not into the growing def. With wood=1 given and wood=2, soft=1 usual, wood
  // stays 1 and soft=1 is added.
  for (const Group& group : usual.groups)
    if (!given.groups.has(group.name)) def.groups.add(group);
  for (const FieldValue& field : usual.fields)
    if (!given.fields.has(field.name)) def.fields.add(field);
  return def;
}

}  // namespace engine
