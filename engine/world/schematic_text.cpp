// Schematic files: a legend, then the layers as they look from above. doc/schematics.md tells how to draw one.
#include <map>
#include <unordered_map>
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/per_game.h"
#include "engine/base/text.h"
#include "engine/world/schematic.h"

namespace engine {
namespace {

// The highest layer number a file may use; as layers count from 0, a schematic can be 1001 high.
constexpr int max_height = 1000;
constexpr std::size_t max_cells = 1 << 24;
// Stands for a cell with chance 0. The legend can't redefine it, and Writer never hands it out as
// a symbol.
constexpr char32_t leave_alone = '.';

struct SchematicFiles {
  // By path. A null pointer marks a file that couldn't be read or parsed, so it isn't tried again
  // before clear_schematics().
  std::map<std::string, std::shared_ptr<const Schematic>> files;
};
PerGame<SchematicFiles> schematic_files;

// The next character of a line; takes it away. Broken UTF-8 gives single bytes.
char32_t next_character(std::string_view& line) {
  // Gives 0 past the end, which is no continuation byte, so a sequence cut off by the end of the
  // line counts as broken. The line itself must not be empty.
  const auto byte = [&](std::size_t i) { return i < line.size() ? static_cast<unsigned char>(line[i]) : 0u; };
  const unsigned first = byte(0);
  const std::size_t length = first < 0xC0 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
  // The mask keeps the payload of the first byte. For the bytes C3 A4 the length is 2, C3 & 1F is
  // 3, and 3 << 6 | 24 gives E4, the letter ä.
  char32_t c = length == 1 ? first : first & (0x7F >> length);
  for (std::size_t i = 1; i < length; ++i) {
    if ((byte(i) & 0xC0) != 0x80) {
      // Only the first byte is taken, so reading goes on at the very next one.
      line.remove_prefix(1);
      return first;
    }
    c = c << 6 | (byte(i) & 0x3F);
  }
  line.remove_prefix(length);
  return c;
}
std::string_view next_word(std::string_view& line) {
  line = trim(line);
  // Without a blank find_first_of gives npos, and the minimum makes that the end of the line. An
  // empty line gives an empty word.
  const std::size_t end = std::min(line.find_first_of(" \t"), line.size());
  const std::string_view word = line.substr(0, end);
  line.remove_prefix(end);
  return word;
}

// One "layer" line and the rows below it. Both heights are included, and chance 255 means certain.
// The rows are views into the text given to read(), which must live until build() is done.
struct Layer {
  int from, to, chance;
  std::vector<std::string_view> rows;
};

// Collects legend and layers line by line and fills the cells only at the end, when the size is
// known. Nothing is reset between texts, so each text needs a reader of its own.
class SchematicReader {
 public:
  Schematic read(std::string_view text) {
    for (number_ = 1; !text.empty(); ++number_) {
      const std::size_t end = std::min(text.find('\n'), text.size());
      read_line(trim(text.substr(0, end)));
      // The last line may lack its line break; the minimum keeps the cut within the text.
      text.remove_prefix(std::min(end + 1, text.size()));
    }
    // Errors found in build() belong to no single line; with 0 fail() leaves the number out.
    number_ = 0;
    return build();
  }

 private:
  [[noreturn]] void fail(const std::string& what) const {
    throw std::runtime_error(number_ ? cat("line ", number_, ": ", what) : what);
  }

  void read_line(std::string_view line) {
    if (line.empty() || line[0] == '#') return;
    // A line without blanks is a row, so neither a blank nor a leading # can be part of a drawing.
    // Empty lines are skipped before this and don't end a layer.
    if (line.find_first_of(" \t") == line.npos) {
      if (layers_.empty()) fail("a row must follow a line \"layer N\"");
      layers_.back().rows.push_back(line);
      return;
    }
    std::string_view rest = line;
    const std::string_view first = next_word(rest);
    if (first == "layer") return read_layer(rest);
    std::string_view symbol = first;
    const char32_t c = next_character(symbol);
    // next_character took one character off; anything left means a longer word, as in "ab
    // a:stone".
    if (!symbol.empty()) fail("a line of the legend begins with one character");
    if (c == leave_alone || legend_.contains(c)) fail("this character is in use already");
    legend_[c] = read_node(rest);
  }

  // Takes the next word off rest; both 0 and high are allowed.
  int read_number(std::string_view& rest, std::string_view what, int high) const {
    const std::optional<long long> n = read_whole(next_word(rest));
    if (!n || *n < 0 || *n > high) fail(cat(what, " must be a number from 0 to ", high));
    return static_cast<int>(*n);
  }
  Schematic::Cell read_node(std::string_view rest) const {
    // Words that are absent keep the defaults of Cell. Writer leaves out byte 0, chance 255 and a
    // missing force, so the two sides agree only while these are the defaults.
    Schematic::Cell cell{Name(next_word(rest))};
    if (cell.name.empty()) fail("the name of a node must follow the character");
    while (!(rest = trim(rest)).empty()) {
      const std::string_view word = next_word(rest);
      if (word == "byte") cell.byte = static_cast<std::uint8_t>(read_number(rest, word, 255));
      else if (word == "chance") cell.chance = static_cast<std::uint8_t>(read_number(rest, word, 255));
      else if (word == "force") cell.force = true;
      else fail(cat("\"", word, "\" isn't known here: byte N, chance N, force"));
    }
    return cell;
  }
  // "3" or "3-7", and perhaps "chance 128".
  void read_layer(std::string_view rest) {
    std::string_view heights = next_word(rest);
    const std::size_t dash = heights.find('-');
    // Without a dash both ends are the same height. "-1" has its dash at the start, which leaves
    // the lower end empty and makes read_number fail.
    std::string_view low = heights.substr(0, dash), high = dash == heights.npos ? low : heights.substr(dash + 1);
    Layer layer{read_number(low, "a layer", max_height), read_number(high, "a layer", max_height), 255, {}};
    if (!trim(rest).empty()) {
      if (next_word(rest) != "chance") fail("after a layer only \"chance N\" may stand");
      layer.chance = read_number(rest, "chance", 255);
    }
    layers_.push_back(std::move(layer));
  }

  // The first layer with rows sets width and depth, and the highest layer named sets the height.
  // Layers are drawn in the order of the file, so a later one overwrites an earlier one at the
  // same height, except where it has a dot.
  Schematic build() const {
    Schematic s;
    for (const Layer& layer : layers_) {
      if (!layer.rows.empty() && !s.size.z) {
        s.size.z = static_cast<int>(layer.rows.size());
        // Counts characters, not bytes: "ää." is 3 wide although it has 5 bytes.
        for (std::string_view row = layer.rows[0]; !row.empty(); ++s.size.x) next_character(row);
      }
      s.size.y = std::max(s.size.y, layer.to + 1);
    }
    // A text without any rows gives an empty schematic, not an error.
    if (!s.size.x) return {};
    const std::size_t count =
        static_cast<std::size_t>(s.size.x) * static_cast<std::size_t>(s.size.z) * static_cast<std::size_t>(s.size.y);
    // Must come before the cells are allocated, since a few short lines can ask for a great
    // height.
    if (count > max_cells) fail("it is too large");
    // Every cell starts open, so heights that no layer draws change nothing when placed.
    s.cells.assign(count, {"air", 0, 0, false});
    for (const Layer& layer : layers_) {
      if (!layer.rows.empty()) draw(s, layer);
      if (layer.chance == 255) continue;
      // The first layer with a chance fills all heights with 255; later calls find the size right
      // and change nothing. If no layer has one, the list stays empty.
      s.layer_chance.resize(static_cast<std::size_t>(s.size.y), 255);
      for (int y = layer.from; y <= layer.to; ++y)
        s.layer_chance[static_cast<std::size_t>(y)] = static_cast<std::uint8_t>(layer.chance);
    }
    return s;
  }
  void draw(Schematic& s, const Layer& layer) const {
    const std::string where = cat("layer ", layer.from, ": ");
    if (static_cast<int>(layer.rows.size()) != s.size.z) fail(cat(where, layer.rows.size(), " rows, not ", s.size.z));
    int z = s.size.z;
    for (std::string_view row : layer.rows) {
      // Rows come from north to south, so with two rows the first goes to z 1 and the second to z
      // 0.
      --z;
      int x = 0;
      for (; !row.empty() && x < s.size.x; ++x) {
        const char32_t c = next_character(row);
        if (c == leave_alone) continue;
        const auto found = legend_.find(c);
        if (found == legend_.end()) {
          std::string symbol;
          add_character(symbol, c);
          fail(cat(where, "\"", symbol, "\" isn't in the legend"));
        }
        for (int y = layer.from; y <= layer.to; ++y) s.at(x, y, z) = found->second;
      }
      // The loop ends at whichever is over first: x falls short if the row is too short, and
      // characters remain if it is too long.
      if (x != s.size.x || !row.empty()) fail(cat(where, "all rows must be ", s.size.x, " long"));
    }
  }

  int number_ = 0;
  std::unordered_map<char32_t, Schematic::Cell> legend_;
  std::vector<Layer> layers_;
};

// Cells with chance 0 are never placed, so their name, byte and force make no difference.
bool same_cell(const Schematic::Cell& a, const Schematic::Cell& b) {
  return a.chance == b.chance && (!a.chance || (a.name == b.name && a.byte == b.byte && a.force == b.force));
}

// Gives each kind of cell a character: a letter of its name where one is free, then any other.
class Writer {
 public:
  // Keeps a reference, so the schematic must outlive the writer.
  explicit Writer(const Schematic& schematic) : s_(schematic) {}

  std::string write() {
    // The rows are gathered apart because symbol() adds to the legend while they are drawn, and
    // the legend has to come first in the text.
    std::string layers;
    for (int y = 0; y < s_.size.y;) {
      // Equal heights above y join it in one entry: if 0 and 1 are alike and 2 differs, this
      // writes "layer 0-1" and goes on at 2.
      int to = y;
      while (to + 1 < s_.size.y && same_layer(y, to + 1)) ++to;
      layers += cat("\nlayer ", y, to > y ? cat("-", to) : std::string());
      if (chance(y) != 255) layers += cat(" chance ", chance(y));
      layers += '\n';
      for (int z = s_.size.z - 1; z >= 0; --z) {
        for (int x = 0; x < s_.size.x; ++x) add_character(layers, symbol(s_.at(x, y, z)));
        layers += '\n';
      }
      y = to + 1;
    }
    return legend_ + layers;
  }

 private:
  int chance(int y) const { return s_.layer_chance.empty() ? 255 : s_.layer_chance[static_cast<std::size_t>(y)]; }
  bool same_layer(int a, int b) const {
    if (chance(a) != chance(b)) return false;
    for (int z = 0; z < s_.size.z; ++z)
      for (int x = 0; x < s_.size.x; ++x)
        if (!same_cell(s_.at(x, a, z), s_.at(x, b, z))) return false;
    return true;
  }

  // Gives the character of an equal cell seen before, or picks a new one and adds its line to the
  // legend. The words follow the form that read_node() takes.
  char32_t symbol(const Schematic::Cell& cell) {
    if (!cell.chance) return leave_alone;
    for (const auto& [known, c] : symbols_)
      if (same_cell(known, cell)) return c;
    const char32_t c = free_symbol(cell.name.text());
    symbols_.emplace_back(cell, c);
    add_character(legend_, c);
    legend_ += cat(" ", cell.name);
    if (cell.byte) legend_ += cat(" byte ", cell.byte);
    if (cell.chance != 255) legend_ += cat(" chance ", cell.chance);
    if (cell.force) legend_ += " force";
    legend_ += '\n';
    return c;
  }
  char32_t free_symbol(std::string_view name) const {
    const auto is_free = [&](char32_t c) {
      for (const auto& used : symbols_)
        if (used.second == c) return false;
      // A row or legend line that began with # would be skipped as a comment when read back.
      return c != leave_alone && c != '#';
    };
    if (name == "air" && is_free('-')) return '-';
    const std::size_t colon = name.find(':');
    // Tries each small letter after the colon, first as a capital: a:stone gets S, then s, then T.
    // Other characters of the name are passed over.
    for (char c : name.substr(colon == name.npos ? 0 : colon + 1)) {
      if (c < 'a' || c > 'z') continue;
      if (is_free(static_cast<char32_t>(c - 32))) return static_cast<char32_t>(c - 32);
      if (is_free(static_cast<char32_t>(c))) return static_cast<char32_t>(c);
    }
    // Runs from ! to ~, then from C0 to 2FF, then from 4E00 on. The jumps leave out the blank and
    // the control characters, which would break a row.
    char32_t c = '!';
    while (!is_free(c)) c = c == '~' ? 0xC0 : c == 0x2FF ? 0x4E00 : c + 1;
    return c;
  }

  const Schematic& s_;
  std::string legend_;
  std::vector<std::pair<Schematic::Cell, char32_t>> symbols_;
};

}  // namespace

// Returns null on failure and writes the reason to error if one is given; on success error stays
// as it was.
std::shared_ptr<const Schematic> parse_schematic(std::string_view text, std::string* error) {
  try {
    return std::make_shared<const Schematic>(SchematicReader().read(text));
  } catch (const std::runtime_error& what) {
    if (error) *error = what.what();
    return nullptr;
  }
}

std::string schematic_text(const Schematic& schematic) { return Writer(schematic).write(); }

std::shared_ptr<const Schematic> read_schematic(const std::string& path) {
  // The null entry goes in first. A path seen before returns at once, even if it failed, so its
  // warning is logged only once until the files are cleared.
  const auto [known, is_new] = schematic_files->files.try_emplace(path);
  if (!is_new) return known->second;
  const std::optional<std::string> text = read_file(path);
  std::string error = "there is no such file";
  if (text) known->second = parse_schematic(*text, &error);
  if (!known->second) log_warning("Schematic ", path, ": ", error);
  return known->second;
}
// Schematics that callers still hold live on through their shared pointers; the next
// read_schematic() of a path goes to the file again.
void clear_schematics() { schematic_files->files.clear(); }

}  // namespace engine
