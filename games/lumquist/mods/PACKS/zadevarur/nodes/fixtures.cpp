// What furnishes the rooms: catwalks, rails, lights, signs, door frames and handles.
#include "player_info/player_info.h"
#include "tulm_util/tulm_util.h"
#include "zadevarur/core/inventory.h"
#include "zadevarur/nodes/nodes.h"

namespace lumquist::br_core {
namespace {

// Registers the nodes that furnish rooms. The helpers mounted and metal_part build a common
// ItemDef, which the register functions then adjust for each kind, and metal and painted make the
// tiles from a tinted image with dirt over it. load_fixtures calls all the register functions
// once. Boxes are given in sixteenths of a node, from -8 to 8 across, and some reach beyond that
// on purpose.
constexpr Box full = sixteenths(-8, -8, -8, 8, 8, 8);
// Texture modifiers, to be put after an image name with cat. In mirrored_270 the flip comes first
// and the turn second.
constexpr const char turned_90[] = "^[transformR90", turned_180[] = "^[transformR180", turned_270[] = "^[transformR270",
                     flipped[] = "^[transformFY", mirrored_270[] = "^[transformFX^[transformR270";

Groups trim_groups() { return {{"suffocates", 2}, {"oddly_breakable_by_hand", 2}, {"cracky", 1}}; }
Groups fixture_groups() { return with_dev_dig(trim_groups()); }
// The trim groups with solid added. Rails don't get the dev dig group that fixture_groups brings.
Groups rail_groups() { return {{"solid", 1}, {"suffocates", 2}, {"oddly_breakable_by_hand", 2}, {"cracky", 1}}; }

Tile metal(const char* image, const char* turned = "") {
  // The turn is joined to the image before the dirt is laid over it, so the image turns and the
  // dirt doesn't.
  return aligned(over(cat(tint(image, "#7e7d7d"), turned), see_through(tint(dirt_1, "#766353"), 50)));
}
Tile painted(const char* color) { return aligned(over(fill(plain, color), see_through(tint(dirt_1, "#753"), 10))); }

// Boxes that let light through and are placed on any face.
ItemDef mounted(Name name, const Groups& groups, const List<Tile>& tiles, const Boxes& boxes) {
  return {
      .description = name,
      .groups = groups,
      .sounds = br_sounds::default_(),
      .on_place = place_turned,
      .draw = Draw::boxes,
      .tiles = tiles,
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .walkable = false,
      .pointable = vars().nodes_pointable,
      .node_box = boxes,
  };
}

// Carries who walks, and is seen through.
ItemDef metal_part(Name name, const Groups& groups, const List<Tile>& tiles, const Boxes& boxes) {
  // Changes what mounted has set, above all walkable, without which people would fall through the
  // catwalks.
  ItemDef def = mounted(name, groups, tiles, boxes);
  def.sounds = br_sounds::steel();
  def.sunlight_passes = true;
  def.walkable = true;
  def.light_source = vars().fullbright;
  return def;
}

void register_catwalks() {
  constexpr const char floor[] = "br_meta_catwalk.png";
  const struct {
    Name name;
    // These two can't be turned, as on_place and byte_kind are cleared below. That is why the
    // second direction has a node of its own, with the image turned instead.
    Tile tile;
  } gratings[] = {{"br_core:catwalk", metal(floor)}, {"br_core:catwalk_WE", metal(floor, mirrored_270)}};
  for (const auto& [name, tile] : gratings) {
    // The plate fills the top two sixteenths, so who walks on it is level with the top of a full
    // block.
    ItemDef def = metal_part(name, surface_groups(), {tile}, {sixteenths(-8, 6, -8, 8, 8, 8)});
    def.on_place = {};
    def.byte_kind = ByteKind::none;
    register_node(name, def);
  }
  constexpr Name stair = "br_core:catwalk_stair";
  // Two steps, with tops at 7.9 and -0.1, exactly half a node apart. The lower one reaches 3.9
  // sixteenths out of its node, towards -z.
  const Boxes steps{sixteenths(-8, 6, -4, 8, 7.9, 8), sixteenths(-8, -2, -11.9, 8, -0.1, 0.1)};
  register_node(stair, metal_part(stair, surface_groups(), {metal(floor)}, steps));
}

void register_handrails() {
  constexpr Name straight = "br_core:handrail", end = "br_core:handrail_end",
                 diagonal = "br_core:handrail_diagonal_right";
  // Both lie across the edge of the node, from 7 to 9, half of them in the next one. The post also
  // reaches two sixteenths below its node.
  constexpr Box panel = sixteenths(-8, -8, 7, 8, 8, 9), post = sixteenths(7, -10, 7, 9, 8, 9);
  const Tile rail = metal(plain, mirrored_270);

  // Moved a little, so that it doesn't flicker in the wall behind it.
  List<Box> bars{};
  for (Box b : {sixteenths(-8, 6, 7, 8, 8, 9), sixteenths(-8, 0, 7, 8, 2, 9), sixteenths(-1, -10, 6, 1, 7, 8.1)}) {
    // All six sides move by the same amount, so the bar keeps its size. b is a copy, which makes
    // changing it through pointers harmless to the list.
    for (double* side : {&b.x0, &b.y0, &b.z0, &b.x1, &b.y1, &b.z1}) *side -= 0.001;
    bars.add(b);
  }
  ItemDef along = metal_part(straight, rail_groups(), {rail}, {Boxes::fixed_, bars});
  // One closed panel is used for pointing and bumping into, though just the bars are drawn, so
  // nobody gets through between them.
  along.selection_box = along.collision_box = {panel};
  register_node(straight, along);

  register_node(end, metal_part(end, rail_groups(), {rail}, {post}));

  ItemDef sloping = metal_part(diagonal, rail_groups(), {rail, rail}, {});
  // The mesh gives the look alone. Collision is the same upright panel as on the straight rail,
  // and the node boxes stay empty.
  sloping.draw = Draw::mesh;
  sloping.mesh = "br_handrail_right.b3d";
  sloping.selection_box = sloping.collision_box = {panel};
  register_node(diagonal, sloping);
}

void register_lights() {
  constexpr Box flat = sixteenths(-5, -8, -8, 5, -4, 8);
  constexpr const char *tube = "br_ceiling_light_1.png", *strip = "br_emergency_light_0.png",
                       *strip_side = "br_emergency_light_0_side.png";
  // One row makes two nodes, lit and unlit. What a row leaves out falls back to light 14, the flat
  // selection box, and the node name as description.
  struct Light {
    const char *name, *off_name, *description = nullptr, *texture, *side = nullptr;
    int light = 14;
    Box selection = flat;
    std::vector<Box> boxes{};  // none = a whole block
  };
  const Light lights[] = {
      {.name = "ceiling_light_0", .off_name = "ceiling_light_0_off", .texture = "br_ceiling_light_0.png"},
      {
          .name = "ceiling_light_1",
          .off_name = "ceiling_light_1_off",
          .description = "Block",
          .texture = tube,
          .boxes = {sixteenths(-2, -8, -8, -1, -7, 8), sixteenths(1, -8, -8, 2, -7, 8)},
      },
      {
          .name = "ceiling_light_2",
          .off_name = "ceiling_light_2_off",
          .texture = tube,
          .boxes = {sixteenths(-3, -8, -8, 3, -5, 8)},
      },
      {
          .name = "ceiling_light_3",
          .off_name = "ceiling_light_3_off",
          .texture = tube,
          .boxes = {sixteenths(-7, -8, -8, 7, -7, 8)},
      },
      {
          .name = "emergency_light_0",
          .off_name = "emergency_light_off",
          .description = "Block",
          .texture = strip,
          .side = strip_side,
          .light = 8,
          .boxes = {sixteenths(-2, -8, -8, 2, -7, 8), sixteenths(-1, -7, -8, 1, -6, 8)},
      },
      {
          .name = "emergency_light_1",
          .off_name = "emergency_light_1_off",
          .description = "Block",
          .texture = tube,
          .light = 10,
          .selection = sixteenths(-4, -8, -4, 4, -4, 4),
          .boxes = {sixteenths(-2, -8, -2, 2, -7.5, 2)},
      },
  };
  for (const Light& l : lights)
    for (const bool lit : {true, false}) {
      // The unlit names are written out because they don't follow one pattern: emergency_light_0
      // goes with emergency_light_off, the others just add _off.
      const Name name = cat("br_core:", lit ? l.name : l.off_name);
      // Unlit lights are greyed with a tint, except where there is a side image: emergency_light_0
      // keeps its colours when it is off.
      List<Tile> tiles{lit || l.side ? Tile(l.texture) : Tile(tint(l.texture, "#cfcecf"))};
      // Top, bottom, then the sides; the last tile serves for the remaining faces.
      if (lit && l.side) tiles = {l.texture, l.texture, l.side};
      ItemDef def = mounted(name, fixture_groups(), tiles, {Boxes::fixed_, l.boxes});
      // Without boxes, as in ceiling_light_0, everything that mounted set for a thin fitting is
      // taken back: it becomes a solid cube that can't be turned.
      if (l.boxes.empty()) {
        def.groups = with_dev_dig(surface_groups());
        def.on_place = {};
        def.draw = Draw::cube;
        def.byte_kind = ByteKind::none;
        def.walkable = true;
        def.node_box = {};
      } else {
        def.selection_box = {l.selection};
      }
      if (l.description) def.description = l.description;
      // An unlit light also stops light from passing, against what mounted says.
      def.light_passes = lit;
      def.light_source = lit ? l.light : 0;
      register_node(name, def);
    }

  // Light that comes from nowhere.
  const bool dev = vars().dev_mode;
  struct {
    Name name;
    int light;
    const char* color;
  } constexpr invisible[] = {{"br_core:invis_light_14", 14, "#ff0"}, {"br_core:invis_light_8", 8, "#aa0"}};
  for (const auto& [name, light, color] : invisible) {
    // In dev mode the node is a coloured barrier that can be pointed at. Otherwise it has an empty
    // look and can't be pointed at, so players walk through it unaware.
    ItemDef def = mounted(name, fixture_groups(), {dev ? fill(barrier, color) : std::string(nothing_seen)}, {full});
    def.on_place = {};
    def.byte_kind = ByteKind::none;
    def.alpha = Alpha::clip;
    def.light_source = light;
    def.pointable = dev;
    register_node(name, def);
  }
}

void register_signs() {
  constexpr const char exit_side[] = "br_sign_exit_side.png", exit[] = "br_sign_exit.png";
  const Tile side = cat(exit_side, turned_180);
  // Six tiles in the order top, bottom, right, left, back, front. The two large faces come last,
  // each with its own turn of the same image.
  ItemDef def = mounted("br_core:sign_exit", with_dev_dig({}),
      {side, side, side, side, cat(exit, flipped), cat(exit, turned_180)},
      {sixteenths(-4, -8, -1, 4, -6, 1), sixteenths(-7, -6, -2, 7, 3, 2)});
  def.light_source = 9;
  def.sunlight_passes = true;
  register_node("br_core:sign_exit", def);
  for (const char* sign :
      {"sign_x", "sign_exclaim", "sign_phone", "sign_no_entry", "sign_various_0", "sign_various_1"}) {
    const Name name = cat("br_core:", sign);
    // The plate is a tenth of a sixteenth thick and as far from the face it is placed on, so the
    // two surfaces don't share a plane.
    ItemDef plate =
        mounted(name, fixture_groups(), {cat("br_", sign, ".png", turned_90)}, {sixteenths(-8, -7.9, -8, 8, -7.8, 8)});
    plate.alpha = Alpha::clip;
    plate.light_source = 1;
    register_node(name, plate);
  }
}

// Lines the sides that walls stand at, and closes the opening between them.
void register_doorframe() {
  constexpr Name name = "br_core:doorframe_0";
  register_node(name,
      ItemDef{
          .description = name,
          .groups = trim_groups(),
          .sounds = br_sounds::default_(),
          .draw = Draw::boxes,
          .tiles = {painted("#99a")},
          .light_source = vars().fullbright,
          .pointable = vars().nodes_pointable,
          .node_box = get_full_frame({.width = 6.0 / 16, .thickness = 1.0 / 16, .inner = true, .nobottom = true}),
          .connects_to = {"group:full_solid"},
      });
}

void register_wall_devices() {
  struct {
    const char* name;
    Box box;
  } constexpr devices[] = {
      {"fire_alarm", sixteenths(0, -8, -2, 6, -5, 2)}, {"power_socket", sixteenths(-4, -8, -4, 0, -7, 4)}};
  for (const auto& [device, box] : devices) {
    const Name name = cat("br_core:", device);
    List<Tile> tiles{};
    // One turn for each of the six faces, as the same image is used all round and would lie wrong
    // on some.
    for (const char* turned : {turned_90, turned_90, turned_180, turned_180, turned_270, turned_90})
      tiles.add(cat("br_", device, ".png", turned));
    ItemDef def = mounted(name, fixture_groups(), tiles, {box});
    def.alpha = Alpha::opaque;
    register_node(name, def);
  }
}

void register_blocks() {
  const std::string grass =
      over(tint("br_meta_grass.png", "#788e61"), see_through(tint("br_meta_overlay_flowers.png", "#f9d298"), 100));
  struct {
    Name name;
    List<Tile> tiles;
    Sounds sounds;
  } const blocks[] = {
      {"br_core:duct_0", {"br_duct_0.png"}, br_sounds::concrete()},
      {"br_core:pool_tiles_0", world_align_textures({"br_tiles_0.png"}), br_sounds::tile()},
      {"br_core:pool_tiles_1", world_align_textures({"br_tiles_1.png"}), br_sounds::tile()},
      {"br_core:pool_tiles_2", world_align_textures({"br_tiles_2.png"}), br_sounds::tile()},
      {"br_core:grass", {aligned(grass)}, br_sounds::carpet()},
  };
  for (const auto& [name, tiles, sounds] : blocks) {
    register_node(name,
        ItemDef{
            .description = name,
            .groups = surface_groups(),
            .sounds = sounds,
            .tiles = tiles,
            .light_source = vars().fullbright,
            .pointable = vars().nodes_pointable,
        });
    // The shapes are asked for by name alone, so the block itself is registered first.
    tulm_util::register_all_shapes(name);
  }
}

void register_trim() {
  struct {
    Name name;
    const char* color;
  } constexpr boards[] = {{"br_core:skirting_0", "#99a"}, {"br_core:skirting_1", "#556"}};
  for (const auto& [name, color] : boards) {
    ItemDef def = mounted(name, trim_groups(), {painted(color)}, {sixteenths(-8, -8, 7, 8, -4, 8)});
    def.description = "Block";
    // The board is just one sixteenth deep. The box for pointing is eight deep and eight high, so
    // that it can be hit.
    def.selection_box = {sixteenths(-8, -8, 0, 8, 0, 8)};
    def.sunlight_passes = true;
    def.light_source = vars().fullbright;
    register_node(name, def);
  }

  // A wall-mounted node has a box for each way it can be fixed: to the floor, the ceiling or a
  // wall, each four sixteenths thick. It is used for pointing; nobody bumps into the ladder, as it
  // is climbable and not walkable.
  Boxes rungs(Boxes::wall_mounted, {});
  rungs.bottom = {sixteenths(-8, -8, -8, 8, -4, 8)};
  rungs.top = {sixteenths(-8, 4, -8, 8, 8, 8)};
  rungs.side = {sixteenths(-8, -8, -8, -4, 8, 8)};
  register_node("br_core:ladder_steel_0",
      ItemDef{
          .description = "Block",
          .groups = trim_groups(),
          .sounds = br_sounds::default_(),
          .draw = Draw::signlike,
          .tiles = {aligned("br_ladder_steel_0.png")},
          .alpha = Alpha::clip,
          .byte_kind = ByteKind::wall_mounted,
          .light_passes = true,
          .sunlight_passes = true,
          .walkable = false,
          .pointable = vars().nodes_pointable,
          .climbable = true,
          .selection_box = rungs,
      });
}

}  // namespace

bool place_door_handle(Pos pos, Object placer) {
  // Holding aux1 while placing chooses the outer handle. The test by player_info comes first, so a
  // Player is made just of somebody it knows. The new name exists for both handles, because
  // register_door_handle registers them in pairs.
  if (player_info::get(placer) && Player(placer).holds(Key::aux1)) swap_node(pos, {cat(node_name(pos), "_outer")});
  return false;
}

void register_door_handle(Name name, const std::vector<Box>& boxes) {
  ItemDef def = mounted(name, with_dev_dig({}), {painted("#eef")}, {Boxes::fixed_, boxes});
  // Reaches from -16 to -6, so that the one box covers the handle both at its given height and
  // half a node lower.
  def.selection_box = {sixteenths(-4, -16, -4, 4, -6, 4)};
  def.sunlight_passes = true;
  // Set before either node is registered, so the outer handle drops the plain one too.
  def.drop = name;
  // Must come before def is changed below: the outer node keeps the boxes as given and gets no
  // after_place.
  register_node(cat(name, "_outer"), def);
  List<Box> lowered{};
  for (Box box : boxes) {
    // Half a node down, out of its own node: a handle from -8 to -6 sixteenths ends up from -16 to
    // -14.
    box.y0 -= 0.5;
    box.y1 -= 0.5;
    lowered.add(box);
  }
  def.node_box = {Boxes::fixed_, lowered};
  def.after_place = place_door_handle;
  register_node(name, def);
}

void load_fixtures() {
  register_catwalks();
  register_handrails();
  register_lights();
  register_signs();
  register_doorframe();
  register_wall_devices();
  register_blocks();
  register_trim();
  register_door_handle("br_core:door_handle_0", {sixteenths(-2, -8, -2, 2, -6, 2)});
  register_door_handle("br_core:door_handle_1",
      {sixteenths(-6, -8, -1, -4, -7, 1), sixteenths(4, -8, -1, 6, -7, 1), sixteenths(-6, -7, -1, 6, -6, 1)});
}

}  // namespace lumquist::br_core
