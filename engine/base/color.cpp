// Colours, and how they stand inside texts: "\x11#rrggbb\x12", valid until the next one.
#include <algorithm>
#include <charconv>
#include "engine/base/text.h"

namespace engine {
namespace {

constexpr char color_begins = '\x11', color_ends = '\x12';

// The colour has no alpha here; read_color adds a full one.
struct Named {
  std::string_view name;
  std::uint32_t rgb;
};
// In small letters and sorted by name, as read_color looks them up by halving. A new name has to
// go to its place in the order.
constexpr Named named[] = {
    {"aliceblue", 0xf0f8ff},
    {"antiquewhite", 0xfaebd7},
    {"aqua", 0x00ffff},
    {"aquamarine", 0x7fffd4},
    {"azure", 0xf0ffff},
    {"beige", 0xf5f5dc},
    {"bisque", 0xffe4c4},
    {"black", 0x000000},
    {"blanchedalmond", 0xffebcd},
    {"blue", 0x0000ff},
    {"blueviolet", 0x8a2be2},
    {"brown", 0xa52a2a},
    {"burlywood", 0xdeb887},
    {"cadetblue", 0x5f9ea0},
    {"chartreuse", 0x7fff00},
    {"chocolate", 0xd2691e},
    {"coral", 0xff7f50},
    {"cornflowerblue", 0x6495ed},
    {"cornsilk", 0xfff8dc},
    {"crimson", 0xdc143c},
    {"cyan", 0x00ffff},
    {"darkblue", 0x00008b},
    {"darkcyan", 0x008b8b},
    {"darkgoldenrod", 0xb8860b},
    {"darkgray", 0xa9a9a9},
    {"darkgreen", 0x006400},
    {"darkgrey", 0xa9a9a9},
    {"darkkhaki", 0xbdb76b},
    {"darkmagenta", 0x8b008b},
    {"darkolivegreen", 0x556b2f},
    {"darkorange", 0xff8c00},
    {"darkorchid", 0x9932cc},
    {"darkred", 0x8b0000},
    {"darksalmon", 0xe9967a},
    {"darkseagreen", 0x8fbc8f},
    {"darkslateblue", 0x483d8b},
    {"darkslategray", 0x2f4f4f},
    {"darkslategrey", 0x2f4f4f},
    {"darkturquoise", 0x00ced1},
    {"darkviolet", 0x9400d3},
    {"deeppink", 0xff1493},
    {"deepskyblue", 0x00bfff},
    {"dimgray", 0x696969},
    {"dimgrey", 0x696969},
    {"dodgerblue", 0x1e90ff},
    {"firebrick", 0xb22222},
    {"floralwhite", 0xfffaf0},
    {"forestgreen", 0x228b22},
    {"fuchsia", 0xff00ff},
    {"gainsboro", 0xdcdcdc},
    {"ghostwhite", 0xf8f8ff},
    {"gold", 0xffd700},
    {"goldenrod", 0xdaa520},
    {"gray", 0x808080},
    {"green", 0x008000},
    {"greenyellow", 0xadff2f},
    {"grey", 0x808080},
    {"honeydew", 0xf0fff0},
    {"hotpink", 0xff69b4},
    {"indianred", 0xcd5c5c},
    {"indigo", 0x4b0082},
    {"ivory", 0xfffff0},
    {"khaki", 0xf0e68c},
    {"lavender", 0xe6e6fa},
    {"lavenderblush", 0xfff0f5},
    {"lawngreen", 0x7cfc00},
    {"lemonchiffon", 0xfffacd},
    {"lightblue", 0xadd8e6},
    {"lightcoral", 0xf08080},
    {"lightcyan", 0xe0ffff},
    {"lightgoldenrodyellow", 0xfafad2},
    {"lightgray", 0xd3d3d3},
    {"lightgreen", 0x90ee90},
    {"lightgrey", 0xd3d3d3},
    {"lightpink", 0xffb6c1},
    {"lightsalmon", 0xffa07a},
    {"lightseagreen", 0x20b2aa},
    {"lightskyblue", 0x87cefa},
    {"lightslategray", 0x778899},
    {"lightslategrey", 0x778899},
    {"lightsteelblue", 0xb0c4de},
    {"lightyellow", 0xffffe0},
    {"lime", 0x00ff00},
    {"limegreen", 0x32cd32},
    {"linen", 0xfaf0e6},
    {"magenta", 0xff00ff},
    {"maroon", 0x800000},
    {"mediumaquamarine", 0x66cdaa},
    {"mediumblue", 0x0000cd},
    {"mediumorchid", 0xba55d3},
    {"mediumpurple", 0x9370db},
    {"mediumseagreen", 0x3cb371},
    {"mediumslateblue", 0x7b68ee},
    {"mediumspringgreen", 0x00fa9a},
    {"mediumturquoise", 0x48d1cc},
    {"mediumvioletred", 0xc71585},
    {"midnightblue", 0x191970},
    {"mintcream", 0xf5fffa},
    {"mistyrose", 0xffe4e1},
    {"moccasin", 0xffe4b5},
    {"navajowhite", 0xffdead},
    {"navy", 0x000080},
    {"oldlace", 0xfdf5e6},
    {"olive", 0x808000},
    {"olivedrab", 0x6b8e23},
    {"orange", 0xffa500},
    {"orangered", 0xff4500},
    {"orchid", 0xda70d6},
    {"palegoldenrod", 0xeee8aa},
    {"palegreen", 0x98fb98},
    {"paleturquoise", 0xafeeee},
    {"palevioletred", 0xdb7093},
    {"papayawhip", 0xffefd5},
    {"peachpuff", 0xffdab9},
    {"peru", 0xcd853f},
    {"pink", 0xffc0cb},
    {"plum", 0xdda0dd},
    {"powderblue", 0xb0e0e6},
    {"purple", 0x800080},
    {"rebeccapurple", 0x663399},
    {"red", 0xff0000},
    {"rosybrown", 0xbc8f8f},
    {"royalblue", 0x4169e1},
    {"saddlebrown", 0x8b4513},
    {"salmon", 0xfa8072},
    {"sandybrown", 0xf4a460},
    {"seagreen", 0x2e8b57},
    {"seashell", 0xfff5ee},
    {"sienna", 0xa0522d},
    {"silver", 0xc0c0c0},
    {"skyblue", 0x87ceeb},
    {"slateblue", 0x6a5acd},
    {"slategray", 0x708090},
    {"slategrey", 0x708090},
    {"snow", 0xfffafa},
    {"springgreen", 0x00ff7f},
    {"steelblue", 0x4682b4},
    {"tan", 0xd2b48c},
    {"teal", 0x008080},
    {"thistle", 0xd8bfd8},
    {"tomato", 0xff6347},
    {"turquoise", 0x40e0d0},
    {"violet", 0xee82ee},
    {"wheat", 0xf5deb3},
    {"white", 0xffffff},
    {"whitesmoke", 0xf5f5f5},
    {"yellow", 0xffff00},
    {"yellowgreen", 0x9acd32},
};
// An entry out of order stops the build; the search could otherwise miss names that are in the
// table.
static_assert(std::ranges::is_sorted(named, {}, &Named::name));

}  // namespace

// The result has alpha in its highest byte, then red, green and blue. Blanks around the colour
// don't count, and neither do capitals in a name. What can't be read gives nothing, which isn't
// the same as black.
std::optional<std::uint32_t> read_color(std::string_view color) {
  color = trim(color);
  if (!color.starts_with('#')) {
    const std::string name = lower(std::string(color));
    const Named* found = std::ranges::lower_bound(named, std::string_view(name), {}, &Named::name);
    // lower_bound finds the first name that isn't smaller, which needn't be the same: "blu" lands
    // on "blue" and is refused here.
    if (found == std::end(named) || found->name != name) return {};
    return 0xff000000 | found->rgb;
  }
  color.remove_prefix(1);
  std::uint32_t n = 0;
  // All of it must be digits, so "#12g" is refused. "#" alone passes with n = 0, as do more than
  // eight digits, but the sizes below turn both away.
  if (std::from_chars(color.data(), color.data() + color.size(), n, 16).ptr != color.data() + color.size()) return {};
  switch (color.size()) {
    // Each digit is doubled: "#f80" is n = 0xf80, and f, 8 and 0 become ff, 88 and 00, together
    // 0xffff8800.
    case 3: return 0xff000000 | (n >> 8 & 15) * 0x110000 | (n >> 4 & 15) * 0x1100 | (n & 15) * 0x11;
    // As with three digits, but the last one is alpha and moves to the front: "#f808" becomes
    // 0x88ff8800.
    case 4: return (n & 15) * 0x11000000 | (n >> 12 & 15) * 0x110000 | (n >> 8 & 15) * 0x1100 | (n >> 4 & 15) * 0x11;
    case 6: return 0xff000000 | n;
    // Alpha is typed last and kept first: "#11223380" gives 0x80000000 | 0x112233, which is
    // 0x80112233.
    case 8: return n << 24 | n >> 8;
    default: return {};
  }
}

// The reverse of read_color, which reads the text back to the same number. Alpha comes last and
// only when it isn't full: 0xffff8800 is "#ff8800", and 0x80ff8800 is "#ff880080".
std::string color_text(std::uint32_t argb) {
  std::string text = "#";
  const auto add = [&](std::uint32_t byte) {
    // Only the lowest eight bits count, so callers may shift without masking.
    text += "0123456789abcdef"[byte >> 4 & 15];
    text += "0123456789abcdef"[byte & 15];
  };
  add(argb >> 16);
  add(argb >> 8);
  add(argb);
  if (argb >> 24 != 0xff) add(argb >> 24);
  return text;
}

// Names are turned into digits, so "red" stands in the text as #ff0000. An unknown colour gives no
// escape at all.
std::string color_escape(std::string_view color) {
  const auto argb = read_color(color);
  return argb ? cat(color_begins, color_text(*argb), color_ends) : "";
}
// The escape is repeated after each line break, so that a line cut out of the text keeps its
// colour. The end goes to white and not to the colour before, so what follows inside another
// coloured text is white.
std::string colored(std::string_view color, std::string_view text) {
  const std::string escape = color_escape(color);
  return cat(escape, replace_all(std::string(text), "\n", "\n" + escape), color_escape("white"));
}

// Puts `words` at the end of each red stretch, which is where the next escape begins, such as the
// white one that colored() adds. The escapes stay in the text.
std::string tell_red(std::string_view text, std::string_view words) {
  const auto is_red = [](std::string_view color) {
    // Crimson, 0xdc143c, is red by this measure; salmon, 0xfa8072, isn't, as its green is not
    // below 0x80.
    constexpr std::uint32_t much = 0xc0, little = 0x80;
    // A colour that can't be read counts as black, so it isn't red.
    const std::uint32_t rgb = read_color(color).value_or(0);
    return (rgb >> 16 & 0xff) > much && (rgb >> 8 & 0xff) < little && (rgb & 0xff) < little;
  };
  std::string told;
  bool ends_red = false;
  while (!text.empty()) {
    // Without a beginning the second search starts at npos and finds nothing either, so the one
    // test of `end` covers both.
    const std::size_t begin = text.find(color_begins), end = text.find(color_ends, begin);
    if (end == text.npos) return told.append(text);
    told += text.substr(0, begin);
    // Before the new escape is added, so that the words are still red themselves.
    if (ends_red) told += words;
    ends_red = is_red(text.substr(begin + 1, end - begin - 1));
    told += text.substr(begin, end - begin + 1);
    text.remove_prefix(end + 1);
  }
  return told;
}

// Removes the escapes that read_color understands. Of others only the beginning mark goes and the
// rest stays as text.
std::string strip_colors(std::string_view text) {
  std::string plain;
  for (;;) {
    const std::size_t begin = text.find(color_begins);
    // At the last stretch `begin` is npos, and substr then takes all that is left.
    plain += text.substr(0, begin);
    if (begin == text.npos) return plain;
    text.remove_prefix(begin + 1);
    // The longest form with digits, "#rrggbbaa", has nine characters, so its end mark is the tenth
    // at the latest.
    const std::size_t end = text.substr(0, 10).find(color_ends);
    if (end != text.npos && read_color(text.substr(0, end))) text.remove_prefix(end + 1);
  }
}

}  // namespace engine
