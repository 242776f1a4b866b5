// walls.cpp: posts that reach out to walls, stone and fences beside them.
#include "walls/walls.h"
#include "default/default.h"

namespace brenmoor::walls {
namespace {

// Half widths in nodes, measured from the middle: a post is 8/16 thick and an arm 6/16.
constexpr double post = 4.0 / 16, arm = 3.0 / 16;

// Toward the front, left, back and right, in the order of the engine's sides.
Boxes shape(double half_width, double arm_top, double post_top) {
  const double w = half_width, top = arm_top;
  Boxes boxes(Boxes::connected, {{-post, -0.5, -post, post, post_top, post}});
  // An arm begins at the face of the post and ends at the edge of the node, as from z -0.25 to
  // -0.5 in front, so that it meets the neighbour without a gap.
  const Box arms[] = {{-w, -0.5, -0.5, w, top, -post}, {-0.5, -0.5, -w, -post, top, w}, {-w, -0.5, post, w, top, 0.5},
      {post, -0.5, -w, 0.5, top, w}};
  // Sides 0 and 1 stay without a box, as no arm goes up or down; the front lands at 2 and the
  // right at 5.
  for (int side = 0; side < 4; ++side) boxes.sides[side + 2] = {arms[side]};
  return boxes;
}

struct Wall {
  Name name;
  const char *description, *texture;
  Name material;
};
constexpr Wall walls[] = {
    {"walls:cobble", "Cobblestone Wall", "default_cobble.png", "default:cobble"},
    {"walls:mossycobble", "Mossy Cobblestone Wall", "default_mossycobble.png", "default:mossycobble"},
    {"walls:desertcobble", "Desert Cobblestone Wall", "default_desert_cobble.png", "default:desert_cobble"},
};

void load() {
  for (const Wall& wall : walls)
    register_(wall.name, S(wall.description), {wall.texture}, wall.material, default_::node_sound_stone_defaults());
}

const Module module{"walls", {.needs = {"default"}}, load};

}  // namespace

void register_(
    Name wall_name, Text wall_desc, List<Tile> wall_texture_table, Name wall_mat, const Sounds& wall_sounds) {
  // The barrier reaches 0.5 + 0.375 = 0.875 beside tall fences and 0.5 otherwise. It shapes the
  // collision box alone; what is drawn stays at 0.5 for the post and 0.375 for the arms.
  const double barrier_top = 0.5 + (settings().flag("enable_fence_tall", false) ? 3.0 / 8 : 0);
  register_node(wall_name,
      ItemDef{
          .description = wall_desc,
          .groups = {{"cracky", 3}, {"wall", 1}, {"stone", 2}},
          .sounds = wall_sounds,
          .draw = Draw::boxes,
          .tiles = wall_texture_table,
          .light_passes = true,
          .ground_content = false,
          .node_box = shape(arm, 3.0 / 8, 0.5),
          .collision_box = shape(post, barrier_top, barrier_top),
          .connects_to = {"group:wall", "group:stone", "group:fence", "group:wall_connected"},
      });
  const Name m = wall_mat;
  // Adding the bool moves the start of the text past a leading colon, so a node registered as
  // ":walls:x" is crafted as "walls:x 6".
  register_shaped(
      wall_name.text() + wall_name.starts_with(":") + std::string(" 6"), {{"", "", ""}, {m, m, m}, {m, m, m}});
}

}  // namespace brenmoor::walls
