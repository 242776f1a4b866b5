/*
 * Turns the layers of a banner into what can be shown or stored: texture strings for items and
 * entities, lines of description, and the value that is serialized into an item's metadata. Stored
 * layers come in through layers_from_value and go out through layers_to_value, and the texture and
 * the description are both built from the list between them. On loading, the banners are
 * registered first and the patterns after them.
 */
#include "kyr_banners/parts.h"
#include "kyr_colors/kyr_colors.h"
#include "tt/tt.h"

namespace tarnwick::kyr_banners {
namespace {

// Eight layers give six lines and a last one that counts the other 2.
constexpr std::size_t max_layer_lines = 6;
constexpr const char *base = "kyr_banners_banner_base.png", *ratio = "225";

// Only what a texture and a line can be made of counts: stored data may come from elsewhere.
const Pattern* find_pattern(std::string_view key) {
  const auto found = std::ranges::find(patterns, key, &Pattern::key);
  return found == std::end(patterns) ? nullptr : found;
}

// The base in one colour, cut out by the mask. The outer brackets let it be laid over another
// image as one piece.
std::string painted(const std::string& overlay, const std::string& mask) {
  return cat("((", base, "^[colorize:", overlay, ":", ratio, ")^[mask:", mask, ")");
}

std::string icon_in(const std::string& overlay) {
  return cat("kyr_banners_item_base.png^(kyr_banners_item_overlay.png^[colorize:", overlay, ")^[resize:32x32");
}

const Module module{
    "kyr_banners", {.needs = {"kyr_sounds", "kyr_util"}}, [] {
      register_banners();
      register_patterns();
    }};

}  // namespace

std::string escape(const std::string& text) { return replace_all(replace_all(text, "^", "\\^"), ":", "\\:"); }

const Color* find_color(std::string_view key) {
  const auto found = std::ranges::find(colors, key, &Color::key);
  return found == std::end(colors) ? nullptr : found;
}

std::string icon(const Color& color) { return icon_in(color.overlay); }
std::string preview_icon(const Pattern& pattern, const Color& color) {
  const std::string piece = cat("(([combine:20x40:-2,-2=kyr_banners_", pattern.key,
      ".png^[resize:16x24^[colorize:", color.overlay, ":", ratio, "))");
  // Both images are escaped, because their own ^ and : would otherwise be read as parts of the
  // [combine.
  return cat("[combine:32x32:0,0=", escape(icon_in("#CCCCCC")), ":8,4=", escape(piece));
}

std::string color_reverse(Name item) {
  for (const Color& color : colors)
    if (item == banner_of(color)) return color.key;
  return "";
}

Layers layers_of(const ItemStack& banner) {
  const std::string& text = banner.meta().text(layers_key);
  return text.empty() ? Layers() : layers_from_value(deserialize(text));
}

std::string make_banner_texture(const std::string& base_color, const Layers& layers) {
  const Color* color = find_color(base_color);
  // Without a known colour the bare base is all there is, and the layers aren't drawn.
  if (!color) return base;
  std::string all =
      cat("(", base, "^[mask:kyr_banners_base_inverted.png)^", painted(color->overlay, "kyr_banners_base.png"));
  // Laid on in the order of the list, so later layers cover earlier ones.
  for (const Layer& layer : layers)
    if (const Color* own = find_color(layer.color))
      all += cat("^", painted(own->overlay, cat("kyr_banners_", layer.pattern, ".png")));
  return all;
}

std::string make_advanced_banner_description(const std::string& name, const Layers& layers) {
  if (layers.empty()) return "";
  std::vector<std::string> lines;
  for (const Layer& layer : layers) {
    if (lines.size() == max_layer_lines) break;
    const Pattern* pattern = find_pattern(layer.pattern);
    const Color* color = find_color(layer.color);
    if (pattern && color) lines.push_back(S(pattern->text, S(color->word)));
  }
  const std::size_t more = layers.size() - std::min(layers.size(), max_layer_lines);
  if (more == 1) lines.push_back(S("And one additional layer").str());
  if (more > 1) lines.push_back(S("And @1 additional layers", more));
  return cat(name, "\n", colored(kyr_colors::GRAY, join(lines, "\n")));
}

Value layers_to_value(const Layers& layers) {
  Value list = Value::table();
  for (const Layer& layer : layers) list.add(Value::table({{"pattern", layer.pattern}, {"color", layer.color}}));
  return list;
}

Layers layers_from_value(const Value& value) {
  Layers layers;
  if (!value.is_table()) return layers;
  // The list counts from 1, as tables do here. A layer with an unknown pattern or colour is left
  // out, so the result may be shorter than what was stored.
  for (std::size_t i = 1; i <= value.size(); ++i) {
    const Layer layer{value[i]["pattern"].text(), value[i]["color"].text()};
    if (find_pattern(layer.pattern) && find_color(layer.color)) layers.push_back(layer);
  }
  return layers;
}

void set_layers(ItemStack& banner, const Layers& layers) {
  banner.meta().set(layers_key, serialize(layers_to_value(layers)));
}

void describe(ItemStack& banner, const Layers& layers) {
  // A name of its own takes the place of the item's description, in the colour for names.
  const std::string own = std::as_const(banner).meta().text("name");
  const std::string name = own.empty() ? banner.def().description.str() : colored(tt::NAME_COLOR, own);
  const std::string text = make_advanced_banner_description(name, layers);
  // A banner with its own name but no layers shows just the name.
  banner.meta().set("description", text.empty() && !own.empty() ? name : text);
}

}  // namespace tarnwick::kyr_banners
