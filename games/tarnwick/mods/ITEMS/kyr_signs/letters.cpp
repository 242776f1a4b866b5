// letters.cpp: a text becomes an image, letter by letter. The file characters.txt tells which letters there are.
#include "engine/base/files.h"
#include "kyr_colors/kyr_colors.h"
#include "kyr_signs/parts.h"

namespace tarnwick::kyr_signs {
namespace {

// Each letter is followed by one empty column. On a wall the first line starts 30 down, on a post
// at the top edge.
constexpr int first_line_on_wall = 30, letter_step = CHAR_WIDTH_ + 1;
constexpr const char* unknown_letter = "_rc";

struct State {
  std::map<std::string, std::string, std::less<>> charmap;
};
PerGame<State> state;

// Takes the letter at the beginning off the line: one byte, or two that belong together.
std::string take_letter(std::string_view& line) {
  // One byte is tried before two. At least one byte is taken off in any case, so the loop in
  // generate_line comes to an end. A letter of three bytes that isn't known gives three unknown
  // letters.
  for (const std::size_t bytes : {1, 2}) {
    if (bytes > line.size()) break;
    const auto letter = state->charmap.find(line.substr(0, bytes));
    if (letter == state->charmap.end()) continue;
    // The line is the caller's own view, which moves on here.
    line.remove_prefix(bytes);
    return letter->second;
  }
  tell(Level::verbose, "no image for the letter at the beginning of: ", line);
  line.remove_prefix(1);
  return unknown_letter;
}

}  // namespace

const std::map<std::string, std::string, std::less<>>& charmap() { return state->charmap; }

std::vector<std::string> create_lines(std::string_view text) {
  std::vector<std::string> lines = split(text, "\n", true);
  if (lines.size() > NUMBER_OF_LINES) lines.resize(NUMBER_OF_LINES);
  return lines;
}

std::string generate_line(std::string_view line, int ypos) {
  // The limit counts images, not bytes: a known letter of two bytes takes one of the 15 places.
  // What is left over is dropped.
  std::vector<std::string> letters;
  while (!line.empty() && letters.size() < LINE_LENGTH) letters.push_back(take_letter(line));
  // The last letter needs no gap behind it. Fifteen letters are 89 wide and start at 13; an empty
  // line gives no image at all.
  const int width = letter_step * static_cast<int>(letters.size()) - 1;
  int x = (SIGN_WIDTH - width) / 2;
  std::string image;
  for (const std::string& letter : letters) {
    image += cat(":", x, ",", ypos, "=", letter, ".png");
    x += letter_step;
  }
  return image;
}

std::string generate_texture(const std::vector<std::string>& lines, Name sign, std::string_view letter_color) {
  std::string image = cat("[combine:", SIGN_WIDTH, "x", SIGN_WIDTH);
  int y = is_on_wall(sign) ? first_line_on_wall : 0;
  for (const std::string& line : lines) {
    image += generate_line(line, y);
    // Empty lines move on as well, so on a wall the four lines stand at 30, 44, 58 and 72.
    y += LINE_HEIGHT;
  }
  return cat(image, "^[multiply:", letter_color);
}

std::string create_lettering(std::string_view text, Name sign, std::string_view sign_color) {
  tell(Level::action, "letters for ", sign, ": ", text);
  return generate_texture(
      create_lines(text), sign, sign_color.empty() ? std::string_view(kyr_colors::BLACK) : sign_color);
}

void load_letters() {
  const auto text = read_file(module_folder("kyr_signs") + "/characters.txt");
  // Without the file the map stays empty, and each byte of a text is then shown as an unknown
  // letter.
  if (!text) return log_error("[kyr_signs] : character map file not found");
  // Three lines each: the letter, its image, and one that isn't used any more.
  const std::vector<std::string> lines = split(*text, "\n", true);
  // A last group that lacks its image is left out, and a letter listed twice keeps the later
  // image.
  for (std::size_t i = 0; i + 1 < lines.size(); i += 3) state->charmap[lines[i]] = lines[i + 1];
}

}  // namespace tarnwick::kyr_signs
