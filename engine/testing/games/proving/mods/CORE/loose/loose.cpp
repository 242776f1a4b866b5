/*
 * Defines nodes that depend on what is around them: powder and snow are in the falling group, tall
 * grass and four hooks in the attached one. The hooks share one helper and differ only in name,
 * group rating and the kind of their byte.
 */
#include "loose/loose.h"

namespace proving::loose {
namespace {

// A hook of each way of hanging: on what its byte says, along its front, on the floor, under a ceiling.
void register_hook(Name name, int rating, ByteKind kind) {
  // The rating goes into the attached_node group unchecked, so the caller must pair it with a
  // fitting byte kind.
  register_node(name,
      ItemDef{
          .description = S("Hook"),
          .groups = {{"dig_immediate", 3}, {"attached_node", rating}},
          .draw = Draw::signlike,
          .byte_kind = kind,
          .light_passes = true,
          .sunlight_passes = true,
          .walkable = false,
      });
}

void load() {
  register_node("loose:powder",
      ItemDef{.description = S("Powder"), .groups = {{"crumbly", 3}, {"falling_node", 1}, {"float", 1}}});
  // Snow starts at level 4 of at most 8, and unlike powder it isn't in the float group.
  register_node("loose:snow",
      ItemDef{
          .description = S("Snow"),
          .groups = {{"crumbly", 3}, {"falling_node", 1}},
          .draw = Draw::boxes,
          .byte_kind = ByteKind::level,
          .buildable_to = true,
          .leveled = 4,
          .leveled_max = 8,
      });
  register_node("loose:grass",
      ItemDef{
          .description = S("Tall Grass"),
          .groups = {{"dig_immediate", 3}, {"attached_node", 1}},
          .draw = Draw::plant,
          .light_passes = true,
          .sunlight_passes = true,
          .walkable = false,
          .buildable_to = true,
      });
  register_hook("loose:wall_hook", 1, ByteKind::wall_mounted);
  // This hook and the floor hook have the same byte kind; only the ratings 2 and 3 tell them
  // apart.
  register_hook("loose:front_hook", 2, ByteKind::facing);
  register_hook("loose:floor_hook", 3, ByteKind::facing);
  register_hook("loose:ceiling_hook", 4, ByteKind::none);
}

const Module module{"loose", {.needs = {"ground"}}, load};

}  // namespace
}  // namespace proving::loose
