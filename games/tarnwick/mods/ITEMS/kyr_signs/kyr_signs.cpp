// kyr_signs.cpp: the kinds of signs, and how they are placed and turned.
#include "corvels_mvps/corvels_mvps.h"
#include "doc/doc.h"
#include "kyr_signs/parts.h"
#include "kyr_sounds/kyr_sounds.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_signs {
namespace {

// Filled by define_kind. The suffixes hold each form of each kind and decide what counts as a
// sign: suffix_of finds nothing for other nodes.
struct State {
  RegisteredSigns signs;
  std::vector<RotationLevel> levels;
  std::unordered_map<Name, std::string> suffixes;
  bool is_told = settings().flag("kyr_logging_kyr_signs", false);
};
PerGame<State> state;

// The forms of a post, each turned by 22.5 degrees against the one before.
struct Turn {
  const char *name, *mesh;
};
// The place in this table is the turn: 0 for no offset, 3 for 67.5 degrees. standing_name reads it
// without a check, so a turn must be 0 to 3.
constexpr Turn turns[] = {{"standing_sign", "kyr_signs_sign.obj"}, {"standing_sign22_5", "kyr_signs_sign22.5.obj"},
    {"standing_sign45", "kyr_signs_sign45.obj"}, {"standing_sign67_5", "kyr_signs_sign67.5.obj"}};
constexpr int forms = 4, levels = 16;

// A post faces whoever places it.
Node standing_for(Object placer, const std::string& suffix) {
  constexpr double full_turn = 2 * std::numbers::pi;
  // Yaw grows against the levels, so it is taken from a full turn. A yaw of 0 gives 16, which the
  // mask brings back to 0; five eighths of pi gives 11, which is form 3 with byte 2. The mask
  // works because the number of levels is a power of two.
  const int level = static_cast<int>(round((full_turn - placer.yaw()) / full_turn * levels)) & (levels - 1);
  return {standing_name(suffix, level % forms), level / forms};
}

// Turns the one item players carry into a wall or a standing form, depending on the side that was
// clicked. Each way out before the node is placed hands back the stack under its own name.
Answer place_sign(ItemStack& stack, Object placer, const Pointed& pointed, const std::string& suffix) {
  if (pointed.kind != Pointed::node) return stack;
  // The clicked node comes first: if it answers, no sign is placed.
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  enum { ceiling = 0, floor = 1 };
  // The direction goes from the free place to the node that carries the sign. Clicking the top of
  // a block gives (0, -1, 0), the floor; clicking its underside gives the ceiling, where signs are
  // refused.
  const int side = direction_wall(Vec(pointed.under - pointed.above));
  const ItemDef* there = find_item(node_name(pointed.above));
  if (!there || !there->buildable_to || side == ceiling) return stack;
  const Name item = stack.name;
  const Node sign = side == floor ? standing_for(placer, suffix) : Node{wall_name(suffix), side};
  // A copy is renamed, so that the stack is still as it was if placing fails.
  ItemStack in_hand = stack;
  in_hand.rename(sign.name);
  Placed placed = place_node(in_hand, placer, pointed, sign.byte);
  if (!placed.pos) return stack;
  // Back to the item's own name; otherwise the player would be left holding standing signs.
  placed.stack.rename(item);
  tell(Level::action, sign.name, " is placed at ", *placed.pos);
  add_text(*placed.pos, get_node(*placed.pos));
  play_sound({"default_place_node_hard"}, {.pos = Vec(*placed.pos)}, true);
  // Whoever places the sign need not be a player, and only players can be shown a form.
  if (const Player player(placer); player) show_formspec(player, *placed.pos, "");
  return placed.stack;
}

// The next wall, or one step round.
std::optional<bool> turn_sign(Pos pos, const Node& sign, Object, int mode) {
  const std::string* suffix = suffix_of(sign.name);
  if (mode != screwdriver::ROTATE_FACE || !suffix) return false;
  if (is_on_wall(sign.name)) {
    // Swapping keeps the node's metadata, where the text and its colour are stored; setting the
    // node anew would lose them.
    swap_node(pos, {sign.name, screwdriver::rotate.wallmounted(pos, sign, mode)});
  } else {
    // From byte 0 of the 67.5 form, level 3, the next is level 4: the plain form with byte 1.
    // Level 15 goes round to 0.
    const int level = (get_rotation_level(sign.byte, sign.name) + 1) % levels;
    swap_node(pos, {standing_name(*suffix, level % forms), level / forms});
  }
  // The letters hang in a place that depends on the direction, so the old ones are removed and put
  // up anew.
  update_sign(pos, nullptr, true);
  return true;
}

// Besides modules that are there, "" and "false" pass, so a kind can be registered without
// depending on any module.
bool is_known(Name module) { return module.empty() || module == "false" || has_module(module); }

// The part that doesn't depend on wall or post. wall_standard and standing_standard build on it,
// and define_kind then adds what differs from kind to kind.
ItemDef any_sign() {
  return {
      .groups = Groups(sign_groups, std::size(sign_groups)),
      .stack_max = 16,
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .draw = Draw::mesh,
      .alpha = Alpha::opaque,
      .light_passes = true,
      .sunlight_passes = true,
      .walkable = false,
      .ground_content = false,
      .on_destruct = destruct_sign,
      .on_punch = [](Pos pos) { update_sign(pos); },
      .on_rightclick = rightclick,
      .fields = {_kyr_hardness(1), _kyr_blast_resistance(1), on_rotate(turn_sign)},
  };
}

// One form of a kind. A sign that is there already is replaced.
void define(Name name, const ItemDef& def) {
  // The leading colon lets a module register a name that begins with another module's, which is
  // needed when others add kinds of signs.
  register_node(cat(":", name), def);
  doc::add_entry_alias("nodes", "kyr_signs:wall_sign", "nodes", name);
  corvel::register_mvps_stopper(name);
  tell(Level::verbose, "registered ", name);
}

// One wall form and four standing ones come from one description. Names go into the state together
// with their suffix, so that placing, turning and editing can recognise them later.
void define_kind(const Sign& sign) {
  const std::string suffix = sign.suffix;
  // An empty colour leaves the image as it is; otherwise "own.png" with "#123456" becomes
  // "own.png^[multiply:#123456".
  const auto colored = [&](Text image) {
    return sign.color.empty() ? image : Text(cat(image, "^[multiply:", sign.color));
  };
  const auto dress = [&](ItemDef def) {
    def.tiles = {colored(sign.tile)};
    def.inventory_image = colored(sign.inventory_image);
    def.wield_image = colored(sign.wield_image);
    return def;
  };
  const Name wall = wall_name(suffix);
  ItemDef on_wall = dress(wall_standard());
  on_wall.description = sign.description;
  // The suffix is captured by value, because the function is called long after the Sign is gone.
  on_wall.on_place = [suffix](ItemStack& stack, Object placer, const Pointed& pointed) {
    return place_sign(stack, placer, pointed, suffix);
  };
  state->suffixes[wall] = suffix;
  state->signs.wall_signs.push_back(wall);
  define(wall, on_wall);

  ItemDef standing = dress(standing_standard());
  standing.short_description = sign.description;
  // Standing forms drop the wall form, so there is a single item for each kind.
  standing.drop = wall;
  // One definition serves all four forms, with only the mesh changed between them. Turn 0 isn't
  // listed in the levels, since get_rotation_level takes a missing form as offset 0.
  for (int turn = 0; turn < forms; ++turn) {
    const Name name = standing_name(suffix, turn);
    standing.mesh = turns[turn].mesh;
    state->suffixes[name] = suffix;
    state->signs.standing_signs.push_back(name);
    if (turn) state->levels.push_back({name, turn});
    define(name, standing);
  }
}

// Images given by the caller are replaced; only an empty colour is filled in.
Sign with_usual_images(Sign sign) {
  if (sign.color.empty()) sign.color = "#FFFFFF";
  sign.tile = "kyr_signs_sign.png";
  sign.inventory_image = "kyr_signs_default_sign.png";
  sign.wield_image = sign.inventory_image;
  return sign;
}

void check_is_there(const Sign& sign) {
  if (const Name wall = wall_name(sign.suffix); !find_item(wall))
    throw std::logic_error(cat("there is no ", wall, " to change"));
}

// A row without a tile gets the usual images through register_sign, multiplied by its colour. With
// a tile it keeps its own, and item_image serves both in the inventory and in the hand.
struct Kind {
  const char* suffix;
  Name module;
  Text color, tile, item_image;
  const char* description;
  Name planks;
};
constexpr const char *grey = "kyr_signs_sign_greyscale.png", *grey_item = "kyr_signs_default_sign_greyscale.png";
constexpr Kind kinds[] = {
    {"", "kyr_core", "#ffffff", {}, {}, "Sign", "kyr_core:wood"},
    {"_birchwood", "kyr_core", "#ffdba7", grey, grey_item, "Birch Sign", "kyr_core:birchwood"},
    {"_sprucewood", "kyr_core", "#ffffff", "kyr_signs_sign_dark.png", "kyr_signs_default_sign_dark.png", "Spruce Sign",
        "kyr_core:sprucewood"},
    {"_darkwood", "kyr_core", "#856443", grey, grey_item, "Dark Oak Sign", "kyr_core:darkwood"},
    {"_junglewood", "kyr_core", "#866249", {}, {}, "Jungle Sign", "kyr_core:junglewood"},
    {"_acaciawood", "kyr_core", "#ea7479", {}, {}, "Acacia Sign", "kyr_core:acaciawood"},
    {"_mangrove_wood", "kyr_mangrove", "#b8693d", {}, {}, "Mangrove Sign", "kyr_mangrove:mangrove_wood"},
    {"_warped_hyphae_wood", "kyr_crimson", "#9f7dcf", grey, grey_item, "Warped Hyphae Sign",
        "kyr_crimson:warped_hyphae_wood"},
    {"_crimson_hyphae_wood", "kyr_crimson", "#c35f51", grey, grey_item, "Crimson Hyphae Sign",
        "kyr_crimson:crimson_hyphae_wood"},
};

// Letters, form and text entity are loaded before any kind is registered, and make_lbm follows the
// loop because it needs the complete list of signs.
void load() {
  tell(Level::action, "Signs API Loading");
  load_letters();
  load_editing();
  load_text();
  for (const Kind& kind : kinds) {
    const Sign sign{
        kind.module, kind.suffix, kind.tile, kind.color, kind.item_image, kind.item_image, S(kind.description)};
    if (kind.tile.empty()) register_sign(sign);
    else register_sign_custom(sign);
    register_sign_craft(kind.module, kind.planks, kind.suffix);
  }
  make_lbm();
  register_alias("signs:sign_wall", "kyr_signs:wall_sign");
  register_alias("signs:sign_yard", "kyr_signs:standing_sign");
  register_alias("kyr_signs:wall_sign_dark", "kyr_signs:wall_sign_sprucewood");
  register_alias("kyr_signs:standing_sign_dark", "kyr_signs:standing_sign_sprucewood");
}

const Module module{"kyr_signs",
    {
        .needs = {"kyr_core", "kyr_sounds", "kyr_util", "screwdriver", "corvels_mvps", "doc", "kyr_mangrove",
            "kyr_crimson"},
    },
    load};

}  // namespace

bool is_told() { return state->is_told; }
const RegisteredSigns& registered_signs() { return state->signs; }
const std::vector<RotationLevel>& standing_rotation_levels() { return state->levels; }
bool is_on_wall(Name sign) { return std::ranges::find(state->signs.wall_signs, sign) != state->signs.wall_signs.end(); }
Name wall_name(const std::string& suffix) { return cat("kyr_signs:wall_sign", suffix); }
Name standing_name(const std::string& suffix, int turn) { return cat("kyr_signs:", turns[turn].name, suffix); }

// Oak has the suffix "", so callers must test the pointer and not the string. It points into the
// map, whose elements stay where they are when more kinds are added.
const std::string* suffix_of(Name sign) {
  const auto found = state->suffixes.find(sign);
  return found == state->suffixes.end() ? nullptr : &found->second;
}

// Byte 3 of the 67.5 form gives 3 * 4 + 3 = 15, the highest level.
int get_rotation_level(int byte, Name sign) {
  const auto row = std::ranges::find(state->levels, sign, &RotationLevel::sign);
  const int offset = row == state->levels.end() ? 0 : row->offset;
  return byte * forms + offset;
}

ItemDef wall_standard() {
  ItemDef def = any_sign();
  def.description = S("Sign");
  def.inventory_image = "kyr_signs_default_sign.png";
  def.wield_image = def.inventory_image;
  def.tiles = {"kyr_signs_sign.png"};
  def.placement_prediction = Text("");
  def.byte_kind = ByteKind::wall_mounted;
  def.mesh = "kyr_signs_signonwallmount.obj";
  def.selection_box.kind = Boxes::wall_mounted;
  // A thin board along the wall: half a node high, as wide as the node and about 0.09 deep.
  def.selection_box.side = {{-0.5, -7.0 / 28, -0.5, -23.0 / 56, 7.0 / 28, 0.5}};
  def.on_timer = [](Pos pos) { update_sign(pos); };  // goes on by itself while there is a text
  def.fields.add(_tt_help(S("Can be written")));
  def.fields.add(_doc_items_longdesc(S(
      "Signs can be written and come in two variants: Wall sign and sign on a sign post. Signs "
      "can be placed on the top and the sides of other blocks, but not below them.")));
  def.fields.add(_doc_items_usagehelp(S(
      "After placing the sign, you can write something on it. You have 4 lines of text with up to 15 characters for "
      "each line; anything beyond these limits is lost. Not all characters are supported. The text can be changed by "
      "right-clicking the sign. It can be colored with dyes and made to glow with a glow ink sac. Write first, then "
      "dye.")));
  return def;
}

ItemDef standing_standard() {
  ItemDef def = any_sign();
  def.byte_kind = ByteKind::facing;
  def.mesh = turns[0].mesh;
  def.selection_box = {{-0.2, -0.5, -0.2, 0.2, 0.5, 0.2}};
  def.drop = "kyr_signs:wall_sign";
  def.on_timer = [](Pos pos) {
    update_sign(pos);
    // A post's timer is set again by hand after each refresh.
    start_timer(pos, TIMER_INTERVAL);
  };
  return def;
}

void register_sign(const Sign& sign) { register_sign_custom(with_usual_images(sign)); }
void register_sign_custom(const Sign& sign) {
  if (is_known(sign.module)) define_kind(sign);
}
void reregister_sign(const Sign& sign) { reregister_sign_custom(with_usual_images(sign)); }
// A kind whose module is absent is passed over quietly before the check. For the others a wrong
// suffix throws, so that no new kind is made by mistake.
void reregister_sign_custom(const Sign& sign) {
  if (!is_known(sign.module)) return;
  check_is_there(sign);
  define_kind(sign);
}

void register_sign_craft(Name module, Name w, const std::string& suffix) {
  if (!is_known(module)) return;
  register_fuel(wall_name(suffix), 10);
  // The fuel is registered for "" and "false" too, but the recipe only where the module is really
  // there. Six planks above a stick make three signs.
  if (has_module(module))
    register_shaped(cat(wall_name(suffix), " 3"), {{w, w, w}, {w, w, w}, {"", "kyr_core:stick", ""}});
}

void register_hanging_sign_craft(Name module, Name w, const std::string& suffix) {
  if (!is_known(module)) return;
  register_fuel(wall_name(suffix), 10);
  constexpr Name chain = "kyr_lanterns:chain";
  // A wood with "bamboo" anywhere in its name yields two, others six.
  const char* count = contains(w.str(), "bamboo") ? " 2" : " 6";
  if (has_module(module))
    register_shaped(cat("kyr_signs:hanging_sign", suffix, count), {{chain, "", chain}, {w, w, w}, {w, w, w}});
}

// Halves go up, also below zero: 2.5 becomes 3 and -2.5 becomes -2, where std::round would give
// -3. With idp 1, 2.25 becomes 2.3.
double round(double num, int idp) {
  const double scale = std::pow(10, idp);
  return std::floor(num * scale + 0.5) / scale;
}

}  // namespace tarnwick::kyr_signs
