// text.cpp: the letters on a sign are the image of an entity in front of its board. The sign itself remembers the text.
#include "engine/base/files.h"
#include "kyr_colors/kyr_colors.h"
#include "kyr_signs/parts.h"

namespace tarnwick::kyr_signs {
namespace {

constexpr Name text_entity = "kyr_signs:text";
constexpr Field<Name> _signnodename{"_signnodename"};
constexpr int SIGN_WIDTH = 115, NUMBER_OF_LINES = 4, LINE_LENGTH = 15, LINE_HEIGHT = 14, first_line_on_wall = 30;
constexpr double refresh_seconds = 40;

struct State { std::map<std::string, std::string, std::less<>> images; };  // of letters of one or two bytes
PerGame<State> state;

void read_characters() {
  const auto text = read_file(module_folder("kyr_signs") + "/characters.txt");
  if (!text) return log_error("[kyr_signs] : character map file not found");
  const std::vector<std::string> lines = split(*text, "\n", true);
  for (std::size_t i = 0; i + 1 < lines.size(); i += 3) state->images[lines[i]] = lines[i + 1];
}

void draw_line(std::string& image, std::string_view line, int y) {
  std::vector<std::string> letters;
  while (!line.empty() && letters.size() < LINE_LENGTH) {
    std::size_t bytes = 1;
    auto found = state->images.find(line.substr(0, 1));
    if (found == state->images.end() && line.size() > 1) found = state->images.find(line.substr(0, bytes = 2));
    if (found == state->images.end()) bytes = 1;
    letters.push_back(found == state->images.end() ? "_rc" : found->second);
    line.remove_prefix(bytes);
  }
  const int width = 6 * static_cast<int>(letters.size()) - 1;
  int x = (SIGN_WIDTH - width) / 2;
  for (const std::string& letter : letters) image += cat(":", x, ",", y, "=", letter, ".png"), x += 6;
}

void set_glow(Object text, int glow) { text.change_properties([&](Properties& p) { p.glow = glow; }); }
void set_image(Object text, const std::string& image) { text.change_properties([&](Properties& p) { p.textures = {Text(image)}; }); }

std::string saved_data(Object text) {
  Value table = Value::table();
  if (const Name* sign = text[_signnodename]) table.set("_signnodename", *sign);
  return serialize(table);
}

void activate(Object text, const std::string& data) {
  if (const std::string saved = deserialize(data)["_signnodename"].text(); !saved.empty()) text.set(_signnodename, saved);
  Metadata& sign = meta(node_at(text.pos()));
  if (sign.text(color_key).empty()) sign.set(color_key, kyr_colors::BLACK);
  if (sign.text(glow_key).empty()) sign.set(glow_key, "false");
  const Name* name = text[_signnodename];
  set_image(text, create_lettering(sign.text("text"), name ? *name : Name(), sign.text(color_key)));
  if (sign.text(glow_key) == "true") set_glow(text, glow_level);
  text.set_armor({{"immortal", 1}});
}

std::vector<Object> texts_of(Pos sign) {
  std::vector<Object> texts;
  for (const Object object : objects_near(sign, 0.5)) if (object.is(text_entity)) texts.push_back(object);
  return texts;
}

}  // namespace

std::string create_lettering(std::string_view text, Name sign, std::string_view color) {
  std::string image = cat("[combine:", SIGN_WIDTH, "x", SIGN_WIDTH);
  const Form* form = form_of(sign);
  int y = form && form->on_wall ? first_line_on_wall : 0;
  const std::vector<std::string> lines = split(text, "\n", true);
  for (std::size_t i = 0; i < lines.size() && i < NUMBER_OF_LINES; ++i, y += LINE_HEIGHT) draw_line(image, lines[i], y);
  return cat(image, "^[multiply:", color.empty() ? std::string_view(kyr_colors::BLACK) : color);
}

TextPlace text_place(const Node& sign, const Form& form) {
  constexpr double pi = std::numbers::pi, board = 23.0 / 56 - 1.0 / 128;
  if (form.on_wall) {
    const Vec wall = wall_direction(sign.byte);
    if (wall.x > 0) return {{board, 0, 0}, -pi / 2};
    if (wall.z > 0) return {{0, 0, board}, 0};
    if (wall.x < 0) return {{-board, 0, 0}, pi / 2};
    return {{0, 0, -board}, pi};
  }
  const double yaw = 2 * pi - (sign.byte % 4 * 4 + form.turn) * 2 * pi / 16;
  return {{3.0 / 64 * std::sin(yaw), 1.0 / 14, -3.0 / 64 * std::cos(yaw)}, yaw};
}

void add_text(Pos pos, const Node& sign, const Form& form) {
  const TextPlace place = text_place(sign, form);
  Object text = add_entity(Vec(pos) + place.offset, text_entity);
  if (!text) return;
  text.set_yaw(place.yaw);
  text.set(_signnodename, sign.name);
}

bool update_sign(Pos pos, const std::string* new_text, bool renew, const std::string& new_color) {
  Metadata& sign = meta(pos);
  if (new_text) sign.set("text", *new_text);
  const std::string written = sign.text("text");
  if (sign.text(color_key).empty()) sign.set(color_key, kyr_colors::BLACK);
  std::string color = new_color.empty() || written.empty() ? sign.text(color_key) : new_color;
  if (sign.text(glow_key).empty()) sign.set(glow_key, "false");
  const Node node = get_node(pos);
  const Form* form = form_of(node.name);
  if (!form) {
    log_error("[kyr_signs] Update_Signs: Missing sign_info!");
    return false;
  }
  std::vector<Object> texts = texts_of(pos);
  if (renew) {
    for (Object text : texts) text.remove();
    texts.clear();
  }
  if (texts.empty()) add_text(pos, node, *form), texts = texts_of(pos);
  if (texts.empty()) return false;
  Object text = texts.front();
  text.set(_signnodename, node.name);
  if (form->suffix == "_darkwood" && color == kyr_colors::BLACK) color = "#ffffff";  // black can't be read on it
  set_image(text, create_lettering(written, node.name, color));
  if (sign.text(glow_key) != "false") set_glow(text, glow_level);
  text.set_yaw(text_place(node, *form).yaw);
  sign.set(color_key, color);
  if (written.empty()) stop_timer(pos);
  else start_timer(pos, refresh_seconds);
  return true;
}

bool glow_sign(Pos pos, bool remove_glow) {
  const std::vector<Object> texts = texts_of(pos);
  if (meta(pos).text("text").empty() || texts.empty()) return false;
  set_glow(texts.front(), remove_glow ? 0 : glow_level);
  meta(pos).set(glow_key, remove_glow ? "false" : "true");
  return true;
}

void destruct_sign(Pos pos) {
  for (Object text : texts_of(pos)) text.remove();
  for (Player player : players())
    if (distance(player.pos(), pos) <= 30) close_form(player, cat("kyr_signs:set_text_", pos.x, "_", pos.y, "_", pos.z));
}

void load_text() {
  read_characters();
  register_entity(text_entity, EntityDef{
      .properties = {.collides_with_objects = false, .pointable = false, .visual = Visual::upright_sprite},
      .on_activate = activate,
      .get_staticdata = saved_data,
  });
}

}  // namespace tarnwick::kyr_signs
