// kyr_signs.cpp: the kinds of signs, and how they are placed and turned.
#include "corvels_mvps/corvels_mvps.h"
#include "doc/doc.h"
#include "kyr_signs/parts.h"
#include "kyr_sounds/kyr_sounds.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_signs {
namespace {

struct State {
  std::unordered_map<Name, Form> forms;
  std::vector<Name> signs;
  kyr_util::Logger logs = kyr_util::make_kyr_logger("kyr_logging_kyr_signs", "kyr_signs");
};
PerGame<State> state;

constexpr double refresh_seconds = 40;
struct Turn { const char *name, *mesh; };
constexpr Turn turns[] = {{"standing_sign", "kyr_signs_sign.obj"}, {"standing_sign22_5", "kyr_signs_sign22.5.obj"},
                          {"standing_sign45", "kyr_signs_sign45.obj"}, {"standing_sign67_5", "kyr_signs_sign67.5.obj"}};

Name wall_name(const std::string& suffix) { return cat("kyr_signs:wall_sign", suffix); }

Answer place_sign(ItemStack& stack, Object placer, const Pointed& pointed, const std::string& suffix) {
  if (pointed.kind != Pointed::node) return stack;
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  const ItemDef* there = find_item(node_name(pointed.above));
  const int side = direction_wall(Vec(pointed.under - pointed.above));
  if (!there || !there->buildable_to || side == 0) return stack;  // never from a ceiling
  const Name item = stack.name;
  ItemStack sign = stack;
  int byte = side;
  if (side == 1) {
    const int level = static_cast<int>(std::floor((2 * std::numbers::pi - placer.yaw()) / (2 * std::numbers::pi) * 16 + 0.5)) & 15;
    sign.rename(form_name(suffix, level % 4));
    byte = level / 4;
  }
  Placed placed = place_node(sign, placer, pointed, byte);
  if (!placed.pos) return stack;
  placed.stack.rename(item);
  const Node now = get_node(*placed.pos);
  if (const Form* form = form_of(now.name)) add_text(*placed.pos, now, *form);
  play_sound({"default_place_node_hard"}, {.pos = Vec(*placed.pos)}, true);
  if (const Player player(placer); player) show_formspec(player, *placed.pos, "");
  return placed.stack;
}

std::optional<bool> rotate(Pos pos, const Node& sign, Object, int mode) {
  const Form* form = form_of(sign.name);
  if (mode != screwdriver::ROTATE_FACE || !form) return false;
  if (form->on_wall) swap_node(pos, {sign.name, screwdriver::wallmounted(pos, sign, mode)});
  else swap_node(pos, {form_name(form->suffix, (form->turn + 1) % 4), form->turn == 3 ? (sign.byte + 1) % 4 : int{sign.byte}});
  update_sign(pos, nullptr, true);
  return true;
}

bool known(Name module) { return module.empty() || module == "false" || has_module(module); }

void define(Name name, const ItemDef& def, bool again) {
  if (!again) return register_node(cat(":", name), def);
  ItemDef& old = edit_item(name);
  const ItemDef before = old;
  old = def;
  old.name = before.name, old.kind = before.kind, old.id = before.id, old.module = before.module;
}

// A wall sign, which players hold, and four standing ones.
void define_kind(const Sign& sign, bool again) {
  if (!known(sign.module)) return;
  const std::string suffix = sign.suffix;
  const Name wall = wall_name(suffix);
  const auto image = [&](Text own, const char* usual) {
    const std::string file = own.empty() ? usual : own.str();
    return sign.color.empty() ? Text(file) : Text(cat(file, "^[multiply:", sign.color));
  };
  ItemDef def{
      .groups = {{"handy", 1}, {"axey", 1}, {"deco_block", 1}, {"material_wood", 1}, {"attached_node", 1}, {"flammable", -1}},
      .inventory_image = image(sign.inventory_image, "kyr_signs_default_sign.png"),
      .wield_image = image(sign.wield_image, "kyr_signs_default_sign.png"),
      .stack_max = 16,
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .draw = Draw::mesh,
      .tiles = {image(sign.tile, "kyr_signs_sign.png")},
      .alpha = Alpha::opaque,
      .light_passes = true,
      .sunlight_passes = true,
      .walkable = false,
      .ground_content = false,
      .on_destruct = destruct_sign,
      .on_punch = [](Pos pos) { update_sign(pos); },
      .on_rightclick = rightclick,
      .fields = {_kyr_hardness(1), _kyr_blast_resistance(1), on_rotate(rotate)},
  };
  ItemDef on_wall = def;
  on_wall.description = sign.description;
  on_wall.placement_prediction = Text("");
  on_wall.byte_kind = ByteKind::wall_mounted;
  on_wall.mesh = "kyr_signs_signonwallmount.obj";
  on_wall.selection_box.kind = Boxes::wall_mounted;
  on_wall.selection_box.side = {{-0.5, -7.0 / 28, -0.5, -23.0 / 56, 7.0 / 28, 0.5}};
  on_wall.on_timer = [](Pos pos) { update_sign(pos); };  // goes on by itself while there is a text
  on_wall.on_place = [suffix](ItemStack& stack, Object placer, const Pointed& pointed) { return place_sign(stack, placer, pointed, suffix); };
  on_wall.fields.add(_tt_help(S("Can be written")));
  on_wall.fields.add(_doc_items_longdesc(S("Signs can be written and come in two variants: Wall sign and sign on a sign post. Signs can be placed on the top and the sides of "
                                           "other blocks, but not below them.")));
  on_wall.fields.add(_doc_items_usagehelp(S("After placing the sign, you can write something on it. You have 4 lines of text with up to 15 characters for each line; anything "
                                            "beyond these limits is lost. Not all characters are supported. The text can be changed by right-clicking the sign. It can be "
                                            "colored with dyes and made to glow with a glow ink sac.")));
  define(wall, on_wall, again);
  state->forms[wall] = {suffix, true, 0};
  state->signs.push_back(wall);

  def.byte_kind = ByteKind::facing;
  def.selection_box = {{-0.2, -0.5, -0.2, 0.2, 0.5, 0.2}};
  def.drop = wall;
  def.on_timer = [](Pos pos) {
    update_sign(pos);
    start_timer(pos, refresh_seconds);
  };
  for (int turn = 0; turn < 4; ++turn) {
    const Name name = form_name(suffix, turn);
    def.mesh = turns[turn].mesh;
    define(name, def, again);
    state->forms[name] = {suffix, false, turn};
    state->signs.push_back(name);
  }
  for (auto name = state->signs.end() - 5; name != state->signs.end(); ++name) {
    doc::add_entry_alias("nodes", "kyr_signs:wall_sign", "nodes", *name);
    corvel::register_mvps_stopper(*name);
  }
}

struct Kind { const char* suffix; Name module; Text color, tiles, item_image; const char* description; Name planks; };
constexpr const char *grey = "kyr_signs_sign_greyscale.png", *grey_item = "kyr_signs_default_sign_greyscale.png";
constexpr Kind kinds[] = {
    {"", "kyr_core", "#ffffff", {}, {}, "Sign", "kyr_core:wood"},
    {"_birchwood", "kyr_core", "#ffdba7", grey, grey_item, "Birch Sign", "kyr_core:birchwood"},
    {"_sprucewood", "kyr_core", "#ffffff", "kyr_signs_sign_dark.png", "kyr_signs_default_sign_dark.png", "Spruce Sign", "kyr_core:sprucewood"},
    {"_darkwood", "kyr_core", "#856443", grey, grey_item, "Dark Oak Sign", "kyr_core:darkwood"},
    {"_junglewood", "kyr_core", "#866249", {}, {}, "Jungle Sign", "kyr_core:junglewood"},
    {"_acaciawood", "kyr_core", "#ea7479", {}, {}, "Acacia Sign", "kyr_core:acaciawood"},
    {"_mangrove_wood", "kyr_mangrove", "#b8693d", {}, {}, "Mangrove Sign", "kyr_mangrove:mangrove_wood"},
    {"_warped_hyphae_wood", "kyr_crimson", "#9f7dcf", grey, grey_item, "Warped Hyphae Sign", "kyr_crimson:warped_hyphae_wood"},
    {"_crimson_hyphae_wood", "kyr_crimson", "#c35f51", grey, grey_item, "Crimson Hyphae Sign", "kyr_crimson:crimson_hyphae_wood"},
};

void load() {
  if (logs().enabled()) log_action("[kyr_signs] Signs API Loading");
  load_text();
  load_editing();
  for (const Kind& kind : kinds) {
    register_sign_custom({kind.module, kind.suffix, kind.tiles, kind.color, kind.item_image, kind.item_image, S(kind.description)});
    register_sign_craft(kind.module, kind.planks, kind.suffix);
  }
  register_load_action({
      .name = "kyr_signs:respawn_entities",
      .label = "Respawn sign text entities",
      .nodes = state->signs,
      .every_time = true,
      .action = [](Pos pos) { update_sign(pos); },
  });
  register_alias("signs:sign_wall", "kyr_signs:wall_sign");
  register_alias("signs:sign_yard", "kyr_signs:standing_sign");
  register_alias("kyr_signs:wall_sign_dark", "kyr_signs:wall_sign_sprucewood");
  register_alias("kyr_signs:standing_sign_dark", "kyr_signs:standing_sign_sprucewood");
}

const Module module{"kyr_signs", {.needs = {"kyr_core", "kyr_sounds", "kyr_util", "screwdriver", "corvels_mvps"}, .after = {"doc", "kyr_mangrove", "kyr_crimson"}}, load};

}  // namespace

const Form* form_of(Name sign) {
  const auto found = state->forms.find(sign);
  return found == state->forms.end() ? nullptr : &found->second;
}
Name form_name(const std::string& suffix, int turn) { return cat("kyr_signs:", turns[turn].name, suffix); }
const std::vector<Name>& all_signs() { return state->signs; }
const kyr_util::Logger& logs() { return state->logs; }

void register_sign_custom(const Sign& sign) { define_kind(sign, false); }
void reregister_sign_custom(const Sign& sign) { define_kind(sign, true); }

void register_sign_craft(Name module, Name w, const std::string& suffix) {
  if (!known(module)) return;
  register_fuel(wall_name(suffix), 10);
  if (has_module(module)) register_shaped(cat(wall_name(suffix), " 3"), {{w, w, w}, {w, w, w}, {"", "kyr_core:stick", ""}});
}

void register_hanging_sign_craft(Name module, Name w, const std::string& suffix) {
  if (!known(module)) return;
  register_fuel(wall_name(suffix), 10);
  constexpr Name chain = "kyr_lanterns:chain";
  if (has_module(module)) register_shaped(cat("kyr_signs:hanging_sign", suffix, contains(w.str(), "bamboo") ? " 2" : " 6"), {{chain, "", chain}, {w, w, w}, {w, w, w}});
}

}  // namespace tarnwick::kyr_signs
