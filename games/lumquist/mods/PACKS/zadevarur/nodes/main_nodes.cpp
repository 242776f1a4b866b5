// What the rooms of the levels are built of: walls, floors and ceilings in twelve colours.
#include "tulm_util/tulm_util.h"
#include "zadevarur/nodes/nodes.h"

namespace lumquist::br_core {
namespace {

// The key becomes part of node names, and the other columns are used by layer: main for the base,
// alt for skirting boards, outline for crisscross lines and carpet pile, highlight and lowlight
// for the two wallpapers, raw for the holes in ruined concrete. A new row gets the whole set of
// nodes from load_main_nodes, so the count in the test must grow with it.
constexpr NodeColor colors[] = {
    // Key, main, alt, outline, highlight, lowlight, raw.
    {"black", "#334", "#556", "#556", "#444455", "#112", "#445"},
    {"dark_grey", "#556", "#a97", "#778", "#666677", "#445", "#77777e"},
    {"grey", "#889", "#fff", "#99a", "#9999aa", "#668", "#838397"},
    {"light_grey", "#aab", "#fff", "#ccd", "#bbbbcc", "#88a", "#9b9ba4"},
    {"white", "#eee", "#99a", "#fff", "#ffffff", "#dde", "#f6eeee"},
    {"red", "#e15d55", "#fff", "#cc8c7e", "#e97b74", "#c35350", "#b5b5c0"},
    {"dark_red", "#641d2b", "#fff", "#daa", "#742d3b", "#54171b", "#6d6d73"},
    {"orange", "#b85", "#778", "#a75", "#cc9966", "#a75", "#888899"},
    {"rust", "#756052", "#fff", "#877263", "#877767", "#655052", "#6d6d73"},
    {"green", "#4d7953", "#fff", "#8c8b7d", "#838962", "#4a7553", "#77777e"},
    {"blue", "#478", "#fff", "#799598", "#558899", "#367", "#b5b5c0"},
    {"yellow", "#c5b794", "#d9d8c4", "#ddc", "#d5c7a4", "#b5a784", "#b5b5c0"},
};

constexpr const char board[] = "br_skirting_board_0.png", number_image[] = "br_number.png";

std::string crisscross(int which, const NodeColor& c, int opacity) {
  return see_through(tint(cat("br_meta_overlay_crisscross_", which, ".png"), c.outline), opacity);
}
std::string dirt(const char* image, const char* color, int opacity) { return see_through(tint(image, color), opacity); }

// The layers are joined from the bottom up. For grey this gives
// br_meta_blank.png^[colorize:#889:255^(br_meta_overlay_dirt_1.png^[multiply:#753^[opacity:10), a
// flat colour with a faint brown film.
std::string concrete(const NodeColor& c) { return over(fill(plain, c.main), dirt(dirt_1, "#753", 10)); }
std::string wallpaper_1(const NodeColor& c) {
  return over(
      over(fill(plain, c.main), tint("br_meta_overlay_wallpaper_1.png", c.highlight)), dirt(dirt_1, "#753", 10));
}
std::string wallpaper_2(const NodeColor& c) {
  return over(over(fill(plain, c.main), tint("br_meta_overlay_wallpaper_2.png", c.lowlight)), dirt(dirt_1, "#753", 10));
}
// The same pile is laid twice, nearly invisible in dark and then in the outline colour. The turn
// is appended to the second layer before over() puts it in brackets, so only that layer is rotated
// and the two cross.
std::string carpet(const NodeColor& c) {
  constexpr const char pile[] = "br_meta_overlay_carpet_1.png";
  return over(over(fill(plain, c.main), dirt(pile, "#112", 6)), cat(dirt(pile, c.outline, 30), "^[transformR90"));
}
std::string dirty_concrete(const NodeColor& c) { return over(fill(plain, c.main), dirt(dirt_3, "#223", 50)); }
// The order matters: the holes come before the dirt, so they get dirty with the wall, while the
// rebar is drawn last and stays on top of both.
std::string ruined_concrete(const NodeColor& c) {
  return over(over(over(fill(plain, c.main), tint("br_meta_overlay_holes_0.png", c.raw)), dirt(dirt_3, "#223", 50)),
      see_through("br_meta_overlay_rebar_0.png", 90));
}
// Builds on the finished dirty concrete. The first set of lines shines through at 80 of 255, the
// second is opaque, for which see_through adds no modifier.
std::string ceiling_conduit(const NodeColor& c) {
  return over(over(dirty_concrete(c), crisscross(0, c, 80)), crisscross(1, c, 255));
}
std::string ceiling_tiles(const NodeColor& c) {
  return over(over(fill(plain, c.main), crisscross(2, c, 100)), dirt(dirt_3, "#112", 10));
}
std::string pipe(const NodeColor& c) { return over(fill(plain, c.main), dirt(dirt_3, "#112", 10)); }

// The choice steers both the picture and the trade: none ends register_family early, dirty picks
// the untinted board, and tinted_for_sale also adds a recipe.
enum Skirting { none, tinted, tinted_for_sale, dirty };  // a board along the wall, which can be made of the wall
// A node is called before + colour key + after, so "concrete_", "red" and "_ls" make
// br_core:concrete_red_ls. Texture and sounds are functions, called at registration, which lets
// the table itself be constexpr.
struct Family {
  const char *before, *after;  // of the colour, in the name
  std::string (*texture)(const NodeColor&);
  Sounds (*sounds)();
  bool is_shaded, has_shapes;
  Skirting skirting;
};
// Rows may share a prefix as long as the suffix tells them apart, since two rows with equal pairs
// would register the same names. Ceiling tiles are the one family without slabs and other shapes,
// and the test relies on that.
constexpr Family families[] = {
    {"concrete_", "", concrete, br_sounds::concrete, false, true, tinted_for_sale},
    {"wallpaper_", "_1", wallpaper_1, br_sounds::carpet, false, true, tinted_for_sale},
    {"wallpaper_", "_2", wallpaper_2, br_sounds::carpet, false, true, tinted_for_sale},
    {"carpet_", "_1", carpet, br_sounds::carpet, false, true, none},
    {"concrete_", "_ls", concrete, br_sounds::concrete, true, true, none},
    {"concrete_dirty_", "", dirty_concrete, br_sounds::concrete, false, true, dirty},
    {"concrete_ruined_", "", ruined_concrete, br_sounds::concrete, false, true, none},
    {"ceiling_conduit_", "", ceiling_conduit, br_sounds::default_, false, true, none},
    {"ceiling_tiles_", "", ceiling_tiles, br_sounds::default_, true, false, none},
};

std::string board_texture(Skirting skirting, const NodeColor& c) {
  if (skirting == dirty) return over(board, dirt(dirt_1, "#334", 70));
  // The board serves as its own mask, so the dirt stays on the board. Without the mask it would
  // also darken the wall above when the result is laid over the wall's picture.
  return over(tint(board, c.alt), cat(dirt(dirt_1, "#334", 10), "^[mask:", board));
}

ItemDef surface(const std::string& description, const List<Tile>& tiles, const Sounds& sounds) {
  return {
      .description = description,
      .groups = surface_groups(),
      .sounds = sounds,
      .tiles = tiles,
      .light_source = vars().fullbright,
      .pointable = vars().nodes_pointable,
  };
}

// The plain node has to be registered first, because add_overlay_variant reads its definition back
// by name. The shapes are made for the plain name only, so a wall with a skirting board has no
// slab.
void register_family(const Family& family, const NodeColor& c) {
  const std::string name = cat("br_core:", family.before, c.key, family.after), texture = family.texture(c);
  // The comparison goes through string_view because == on two char pointers would compare
  // addresses. The copy's description leaves out the suffix: concrete_red_ls is shown as
  // br_core:concrete_red.
  const bool is_copy = std::string_view(family.after) == "_ls";  // named as the plain one
  register_node(name,
      surface(is_copy ? cat("br_core:", family.before, c.key) : name,
          family.is_shaded ? shaded(texture) : List<Tile>{aligned(texture)}, family.sounds()));
  if (family.has_shapes) tulm_util::register_all_shapes(name);
  if (family.skirting == none) return;
  add_overlay_variant(name, board_texture(family.skirting, c), "skirting");
  // One plain block is crafted into one with a board. Dirty concrete has the board but no recipe.
  if (family.skirting == tinted_for_sale) register_shaped(cat(name, "_skirting"), {{name}});
}

// Two boxes make the shape: an upright post 8 sixteenths wide over the full height, and a stub of
// 8 by 8 that runs from the post to the +z face. The facing byte set by place_turned decides where
// that stub points.
void register_pipe_connector(const NodeColor& c) {
  const Name name = cat("br_core:pipe_connector_", c.key);
  register_node(name,
      ItemDef{
          .description = name,
          .groups = with_dev_dig({{"solid", 1}, {"pipe", 1}}),
          .sounds = br_sounds::default_(),
          .on_place = place_turned,
          .draw = Draw::boxes,
          .tiles = shaded(pipe(c)),
          .byte_kind = ByteKind::facing,
          .light_passes = true,
          .sunlight_passes = true,
          .pointable = vars().nodes_pointable,
          .node_box = {sixteenths(-4, -8, -4, 4, 8, 4), sixteenths(-4, -4, 4, 4, 4, 8)},
      });
}

// Figures on walls.
void register_decal(const NodeColor& c, const std::string& sign, int frame, const char* turned = "") {
  const Name name = cat("br_core:decal_", c.key, "_", sign);
  // The figure sheet is ten frames high and frame picks one, counted from 0. The box is a sheet a
  // tenth of a sixteenth thick, from 7.8 to 7.9, so it ends just short of the face at 8 and
  // doesn't coincide with the wall behind it.
  register_node(name,
      ItemDef{
          .description = name,
          .groups = with_dev_dig({}),
          .sounds = br_sounds::default_(),
          .draw = Draw::boxes,
          .tiles = {cat(tint(number_image, c.main), "^[verticalframe:10:", frame, turned)},
          .alpha = Alpha::clip,
          .byte_kind = ByteKind::facing,
          .light_passes = true,
          .sunlight_passes = true,
          .light_source = 1,
          .walkable = false,
          .pointable = vars().nodes_pointable,
          .node_box = {sixteenths(-8, -8, 7.8, 8, 8, 7.9)},
      });
}

// Air that isn't quite air. Who builds levels sees it.
ItemDef unseen(const char* color) {
  // Outside dev mode the node is drawn as air and color has no effect. In dev mode a null color
  // leaves the barrier picture as it is.
  const bool dev = vars().dev_mode;
  return {
      .description = "barrier",
      .groups = {{"oddly_breakable_by_hand", 2}},
      .draw = dev ? Draw::glasslike : Draw::airlike,
      .tiles = {!dev    ? std::string(nothing_seen)
                : color ? fill(barrier, color)
                        : std::string(barrier)},
      .alpha = Alpha::clip,
      .light_passes = true,
  };
}

void register_base_nodes() {
  const bool pointable = vars().nodes_pointable;
  register_node("br_core:carpet_0", surface("br_core:carpet_0", {"br_carpet_0.png"}, br_sounds::carpet()));
  tulm_util::register_all_shapes("br_core:carpet_0");
  register_node("br_core:wallpaper_0", surface("br_core:wallpaper_0", {"br_wallpaper_0.png"}, br_sounds::carpet()));
  // The wallpaper here isn't made with aligned(), whose pictures span 16 nodes, so a single cell
  // is cut from the board, taken as a grid of 16 by 16.
  add_overlay_variant("br_core:wallpaper_0", tint(cat(board, "^[sheet:16x16:0,0"), "#d9d8c4"), "skirting");

  struct {
    Name name;
    std::string texture;
    int light;
  } const lamps[] = {{"br_core:white", "br_white.png", 14}, {"br_core:black", fill("br_white.png", "#000"), 0}};
  // In dev mode a barrier picture is laid over both, so that builders can tell them from ordinary
  // blocks. Sunlight follows from the light: white with 14 lets it through, black with 0 doesn't.
  for (const auto& [name, texture, light] : lamps)
    register_node(name,
        ItemDef{
            .description = name,
            .groups = {{"oddly_breakable_by_hand", 2}},
            .sounds = br_sounds::carpet(),
            .tiles = {vars().dev_mode ? over(texture, fill(barrier, "#aaa")) : texture},
            .light_passes = true,
            .sunlight_passes = light > 0,
            .light_source = light,
            .pointable = pointable,
        });

  ItemDef wall = unseen(nullptr);
  wall.sunlight_passes = true;
  wall.pointable = pointable;
  register_node("br_core:barrier", wall);
  // Unlike the barrier, this can be walked through and doesn't pass sunlight on undimmed. It can
  // be pointed at in dev mode only, whatever nodes_pointable says.
  ItemDef diffuser = unseen("#339");
  diffuser.walkable = false;
  diffuser.pointable = vars().dev_mode;
  register_node("br_core:light_diffuse", diffuser);

  // Colours with eight digits end in their alpha: e0 is 224 of 255, and 00 is fully clear, so the
  // faces differ in how much they hide.
  register_node("br_core:fog_blue",
      ItemDef{
          .description = "br_core:fog_blue",
          .groups = {{"oddly_breakable_by_hand", 2}},
          .draw = Draw::liquid,
          .tiles = {aligned(see_through(cat("(", over(fill(plain, "#3383a6"), fill(dirt_2, "#ffffff03")), ")"), 220)),
              aligned(fill(plain, "#33b3f6e0")), fill(nothing_seen, "#33436600")},
          .alpha = Alpha::blend,
          .light_passes = true,
          .sunlight_passes = true,
          .pointable = pointable,
      });
  for (const Name name :
      {Name("br_core:white"), Name("br_core:black"), Name("br_core:barrier"), Name("br_core:fog_blue")})
    tulm_util::register_slab(name);
}

}  // namespace

std::span<const NodeColor> node_colors() { return colors; }

std::string fill(std::string_view image, std::string_view color) { return cat(image, "^[colorize:", color, ":255"); }
// Multiplying keeps the light and dark of the picture: white pixels take the colour, black ones
// stay black, and "#fff" changes nothing.
std::string tint(std::string_view image, std::string_view color) { return cat(image, "^[multiply:", color); }
std::string see_through(std::string_view image, int opacity) {
  return opacity == 255 ? std::string(image) : cat(image, "^[opacity:", opacity);
}
// The brackets confine the modifiers inside above to that layer. A modifier appended to the result
// afterwards acts on both layers together.
std::string over(std::string_view below, std::string_view above) { return cat(below, "^(", above, ")"); }

Tile aligned(const std::string& texture, int scale) {
  Tile tile(texture);
  tile.align_world = true;
  tile.scale = scale;
  return tile;
}
List<Tile> world_align_textures(const std::vector<std::string>& textures) {
  List<Tile> tiles{};
  for (const std::string& texture : textures) tiles.add(aligned(texture, 1));
  return tiles;
}
// The engine takes tiles in the order top, bottom, +x, -x, +z, -z. The top keeps its full
// brightness, the bottom falls to aa, or 170 of 255, and the x sides are darker than the z sides,
// so corners stay visible under flat light.
List<Tile> shaded(const std::string& texture) {
  List<Tile> tiles{};
  for (const char* shade : {"#fff", "#aaa", "#aaaaaf", "#aaaaaf", "#d4d4d9", "#d4d4d9"})
    tiles.add(aligned(tint(cat("(", texture, ")"), shade)));
  return tiles;
}

Groups surface_groups() {
  return {{"solid", 1}, {"full_solid", 1}, {"suffocates", 2}, {"oddly_breakable_by_hand", 2}, {"cracky", 1}};
}
// The groups are taken by value, so the caller's own stay as they were. Outside dev mode an empty
// set comes back empty, which leaves decals without any digging group.
Groups with_dev_dig(Groups groups, int rating) {
  if (vars().dev_mode) groups.set("dig_immediate", rating);
  return groups;
}

Answer place_turned(ItemStack& stack, Object placer, const Pointed& pointed) {
  return rotate_and_place(stack, placer, pointed, {.endless = is_creative(placer.name())});
}

// The base must already be registered and have at least one tile. Only the first tile gets the
// overlay; where it is the sole one, the engine repeats it on all six faces. The rest of the
// definition, groups and sounds included, is carried over from the copy.
void add_overlay_variant(Name base, const std::string& overlay, const std::string& variant) {
  ItemDef def = item_def(base);
  Tile first = def.tiles[0];
  first.image = over(first.image, overlay);
  List<Tile> tiles{first};
  for (std::size_t i = 1; i < def.tiles.size(); ++i) tiles.add(def.tiles[i]);
  def.tiles = tiles;
  def.description = cat(def.description, "_", variant);
  register_node(cat(base, "_", variant), def);
}

void load_main_nodes() {
  register_base_nodes();
  for (const NodeColor& c : colors) {
    for (const Family& family : families) register_family(family, c);
    register_pipe_connector(c);
    for (int i = 0; i <= 9; ++i) register_decal(c, std::to_string(i), i);
    // The minus sign is the figure 1 laid on its side.
    register_decal(c, "minus", 1, "^[transformR90");
  }
  // Rooms that name ceiling_tiles_0 get the yellow ones, which the loop above has registered by
  // now.
  register_alias("br_core:ceiling_tiles_0", "br_core:ceiling_tiles_yellow");
}

}  // namespace lumquist::br_core
