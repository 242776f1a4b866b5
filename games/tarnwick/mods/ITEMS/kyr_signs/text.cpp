// text.cpp: the letters are the image of an entity in front of the board. The sign itself remembers the text.
#include "kyr_colors/kyr_colors.h"
#include "kyr_signs/parts.h"

namespace tarnwick::kyr_signs {
namespace {

constexpr Name text_entity = "kyr_signs:text";
constexpr Field<Name> _signnodename{"_signnodename"};
// Search radius of get_text_entity. It must stay larger than the offsets in build_signs_info, of
// which the wall signs have the largest: 23/56 - 1/128, about 0.403.
constexpr double reach = 0.5;
constexpr int levels = 16;

struct State {
  std::vector<TextInfo> on_wall, standing;
};
PerGame<State> state;

void set_glow(Object text, int glow) {
  text.change_properties([&](Properties& p) { p.glow = glow; });
}
void set_image(Object text, const std::string& image) {
  text.change_properties([&](Properties& p) { p.textures = {Text(image)}; });
}

// Keeps just the node name with the entity. Text, colour and glow stay in the sign's metadata,
// where activate reads them again.
std::string saved_data(Object text) {
  Value table = Value::table();
  if (const Name* sign = text[_signnodename]) table.set("_signnodename", *sign);
  return serialize(table);
}

// A sign that nobody has dyed is black and doesn't glow.
void fill_gaps(Metadata& sign) {
  if (sign.text(color_key).empty()) sign.set(color_key, kyr_colors::BLACK);
  if (sign.text(glow_key).empty()) sign.set(glow_key, "false");
}

// Rebuilds the letters from the sign below them. Data without a name leaves the field alone, and
// create_lettering then gets an empty Name if there is none.
void activate(Object text, const std::string& data) {
  if (const std::string saved = deserialize(data)["_signnodename"].text(); !saved.empty())
    text.set(_signnodename, saved);
  // The sign is found through the entity's own position, so an offset that carried the letters out
  // of the sign's node would read the wrong metadata.
  Metadata& sign = meta(node_at(text.pos()));
  fill_gaps(sign);
  const Name* name = text[_signnodename];
  set_image(text, create_lettering(sign.text("text"), name ? *name : Name(), sign.text(color_key)));
  if (sign.text(glow_key) == "true") set_glow(text, glow_level);
  text.set_armor({{"immortal", 1}});
}

}  // namespace

void build_signs_info() {
  constexpr double pi = std::numbers::pi, board = 23.0 / 56 - 1.0 / 128;
  // The order north, east, south, west must match the enum in get_wall_signtext_info, which
  // indexes this list.
  state->on_wall = {{{0, 0, board}, 0}, {{board, 0, 0}, -pi / 2}, {{0, 0, -board}, pi}, {{-board, 0, 0}, pi / 2}};
  for (int level = 0; level < levels; ++level) {
    // A higher level turns the yaw back by a sixteenth of a circle: level 0 gives 2 pi and an
    // offset of -3/64 along z, level 4 gives 3 pi / 2 and -3/64 along x.
    const double yaw = 2 * pi - level * 2 * pi / levels;
    state->standing.push_back({{3.0 / 64 * std::sin(yaw), 1.0 / 14, -3.0 / 64 * std::cos(yaw)}, yaw});
  }
}

const std::vector<TextInfo>& signtext_info_wall() { return state->on_wall; }
const std::vector<TextInfo>& signtext_info_standing() { return state->standing; }

const TextInfo& get_wall_signtext_info(int byte) {
  enum { north, east, south, west };
  const Vec wall = wall_direction(byte);
  if (wall.x > 0) return state->on_wall[east];
  if (wall.z > 0) return state->on_wall[north];
  if (wall.x < 0) return state->on_wall[west];
  // Whatever has no positive x or z and no negative x ends up here, so a direction without any
  // horizontal part counts as south too.
  return state->on_wall[south];
}

const TextInfo& text_info(const Node& sign) {
  if (is_on_wall(sign.name)) return get_wall_signtext_info(sign.byte);
  // Hanging signs are looked up here as well if is_on_wall denies them. The remainder keeps the
  // index inside the list: level 16 would be level 0 again.
  return state->standing[static_cast<std::size_t>(get_rotation_level(sign.byte, sign.name)) % levels];
}

// Gives the letters their place, yaw and node name, but neither image nor glow; update_sign adds
// those. The result is empty when the entity could not be created.
Object add_text(Pos pos, const Node& sign) {
  const TextInfo& info = text_info(sign);
  Object text = add_entity(Vec(pos) + info.delta, text_entity);
  if (!text) return {};
  text.set_yaw(info.yaw);
  text.set(_signnodename, sign.name);
  tell(Level::verbose, "letters hang before the sign at ", pos);
  return text;
}

// Without force_remove it returns the first letters found. With it, it removes all that are in
// reach and returns nothing, which makes update_sign hang up new ones.
Object get_text_entity(Pos pos, bool force_remove) {
  for (Object object : objects_near(pos, reach)) {
    if (!object.is(text_entity)) continue;
    if (!force_remove) return object;
    object.remove();
  }
  return {};
}

// Brings the letters in line with the metadata, after writing new text from the form into it.
// Without fields, or without a "text" among them, the old text stays.
bool update_sign(Pos pos, const FormFields* fields, bool force_remove, const std::string& text_color) {
  Metadata& sign = meta(pos);
  if (const std::string* written = fields ? fields->find("text") : nullptr) sign.set("text", *written);
  const std::string text = sign.text("text");
  fill_gaps(sign);
  // A new colour counts only on a sign with text; an empty sign keeps the colour it has.
  std::string color = text_color.empty() || text.empty() ? sign.text(color_key) : text_color;
  const Node node = get_node(pos);
  const std::string* suffix = suffix_of(node.name);
  if (!suffix) {
    log_error("[kyr_signs] Update_Signs: Missing sign_info!");
    return false;
  }
  Object letters = get_text_entity(pos, force_remove);
  if (!letters) letters = add_text(pos, node);
  if (!letters) return false;
  // Letters that were found, not added, may still remember another node name.
  letters.set(_signnodename, node.name);
  if (*suffix == "_darkwood" && color == kyr_colors::BLACK) color = "#ffffff";  // black can't be read on it
  set_image(letters, create_lettering(text, node.name, color));
  if (sign.text(glow_key) != "false") set_glow(letters, glow_level);
  letters.set_yaw(text_info(node).yaw);
  // Stores the colour after the darkwood swap. activate doesn't repeat that swap, so it relies on
  // finding "#ffffff" here.
  sign.set(color_key, color);
  if (text.empty()) stop_timer(pos);
  else start_timer(pos, TIMER_INTERVAL);
  tell(Level::action, "the sign at ", pos, " is ", color, " and says: ", text);
  return true;
}

bool glow_sign(Pos pos, bool remove_glow) {
  const Object letters = get_text_entity(pos);
  const bool glows = meta(pos).text(glow_key) == "true";
  // Refuses whatever would change nothing: glow can be removed only from a sign that glows, and
  // given only to one that doesn't. True therefore means that the sign has changed.
  if (meta(pos).text("text").empty() || !letters || glows != remove_glow) return false;
  set_glow(letters, remove_glow ? 0 : glow_level);
  meta(pos).set(glow_key, remove_glow ? "false" : "true");
  tell(Level::verbose, "the sign at ", pos, remove_glow ? " stops glowing" : " glows");
  return true;
}

void destruct_sign(Pos pos) { get_text_entity(pos, true); }

// Runs update_sign whenever a sign's surroundings are loaded. As that looks for letters first,
// repeated loads don't pile up entities.
void make_lbm() {
  const RegisteredSigns& signs = registered_signs();
  std::vector<Name> all = signs.wall_signs;
  for (const std::vector<Name>* more : {&signs.standing_signs, &signs.hanging_signs})
    all.insert(all.end(), more->begin(), more->end());
  register_load_action({
      .name = "kyr_signs:respawn_entities",
      .label = "Respawn sign text entities",
      .nodes = all,
      .every_time = true,
      .action = [](Pos pos) { update_sign(pos); },
  });
}

void load_text() {
  // Must come before any letters are placed, since text_info reads these lists without checking
  // that they are filled.
  build_signs_info();
  register_entity(text_entity,
      EntityDef{
          .properties = {.collides_with_objects = false, .pointable = false, .visual = Visual::upright_sprite},
          .on_activate = activate,
          .get_staticdata = saved_data,
      });
}

}  // namespace tarnwick::kyr_signs
