/*
 * Keeps a list of bars for each player and turns it into HUD rows of a text and a picture at each
 * step. add_bar puts a Record into that list; a static one can also be found by its id in State,
 * and both places share the Record, so update_bar and remove_bar change what display will draw.
 * display sorts the list, fits the rows on the screen to it and then drops records whose id is 0:
 * dynamic bars and removed static ones. Colours must be calculated before a bar is added, so load
 * begins with that.
 */
#include "kyr_bossbars/kyr_bossbars.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_bossbars {
namespace {

constexpr double sight = 80;  // nodes from which a boss is noticed

// One entry of a player's list.
struct Record {
  std::string text;
  double priority = 0;
  std::optional<double> timeout{};  // seconds left
  std::uint32_t color = 0;
  std::string image;
  int id = 0;  // of a static bar that wasn't removed
  std::string raw_color;
  double percentage = 0;
  int count = 0;  // of equal dynamic bars that it stands for; 0 = itself only
  std::string original_text{};
};
// What a row showed last, kept so that change_row touches an element just when something differs.
struct Slot {
  std::string text;
  std::uint32_t color;
  std::string image;
  int text_id, image_id;
};
struct Shown {
  std::vector<std::shared_ptr<Record>> bars;  // to be shown next
  std::vector<Slot> huds;                     // on the screen, the top one first
};
constexpr Field<Shown> shown{"kyr_bossbars:shown"};

struct Color {
  std::string image;  // "%d" stands for the percentage
  std::uint32_t hex;
};
struct State {
  std::map<int, std::shared_ptr<Record>> static_;
  std::vector<std::string> colors{"light_purple", "blue", "red", "green", "yellow", "dark_purple", "white"};
  std::map<std::string, Color> colors_sorted;
  // Read once, when the state is made. A negative setting becomes 0, as it couldn't be converted
  // to an unsigned number.
  std::size_t max_bars = static_cast<std::size_t>(std::max(0.0, settings().number("max_bossbars", 4)));
  int last_id = 0;
};
PerGame<State> state;

// An unknown colour looks like one of the others.
void color_bar(Record& bar) {
  auto color = state->colors_sorted.find(bar.raw_color);
  // The map is sorted by name, so with the initial colours the substitute is blue. With no colours
  // at all the bar keeps colour 0 and no picture.
  if (color == state->colors_sorted.end()) color = state->colors_sorted.begin();
  if (color == state->colors_sorted.end()) return;
  bar.color = color->second.hex;
  bar.image = replace_all(color->second.image, "%d", std::to_string(static_cast<int>(bar.percentage)));
}

// Equal bars of one step are shown once, with their number.
bool count_with_others(const Record& bar, const std::vector<std::shared_ptr<Record>>& bars) {
  for (const auto& other : bars) {
    const std::string& text = other->count ? other->original_text : other->text;
    // Static bars are left out, since they must stay changeable by their id. The picture's name
    // contains the whole percentage, so bosses at 66% and 100% stay apart, while 66.2 and 66.7
    // count as equal.
    if (other->id || other->color != bar.color || text != bar.text || other->image != bar.image) continue;
    // The first match goes from 0 over 1 to 2, so "Boss" becomes "Boss x2", and the next one makes
    // "Boss x3" from the saved text. The bar keeps the priority of the first.
    if (!other->count) {
      other->count = 1;
      other->original_text = other->text;
    }
    other->text = cat(other->original_text, " x", ++other->count);
    return true;
  }
  return false;
}

std::string percent_text(const Record& bar) { return cat(static_cast<int>(bar.percentage), "%"); }

// Row 2, for example, has its text at 80 and its picture at 105.
constexpr double row_height = 40, image_offset = 25;
Slot add_row(Player player, std::size_t row, const Record& bar) {
  const double y = row_height * static_cast<double>(row);
  const int text = add_hud(player,
      {
          .kind = HudElement::text,
          .x = 0.5,
          .content = bar.text,
          .number = static_cast<double>(bar.color),
          .align_y = 1,
          .offset_y = y,
      });
  const int image = add_hud(player,
      {
          .x = 0.5,
          .name = percent_text(bar),
          .content = bar.image,
          .align_y = 1,
          .offset_y = y + image_offset,
          .scale_x = 0.375,
          .scale_y = 0.375,
      });
  return {bar.text, bar.color, bar.image, text, image};
}
// Reuses the elements of a row for whichever bar now stands there. The slot is updated together
// with its element, or later comparisons would be wrong.
void change_row(Player player, Slot& row, const Record& bar) {
  HudElement* text = find_hud(player, row.text_id);
  if (text && (row.text != bar.text || row.color != bar.color)) {
    row.text = bar.text;
    row.color = bar.color;
    text->content = bar.text;
    text->number = bar.color;
  }
  HudElement* image = find_hud(player, row.image_id);
  if (image && row.image != bar.image) {
    row.image = bar.image;
    image->content = bar.image;
    image->name = percent_text(bar);
  }
}
void remove_row(Player player, const Slot& row) {
  remove_hud(player, row.text_id);
  remove_hud(player, row.image_id);
}

void display(Player player, double seconds) {
  Shown& own = player.get(shown);
  // A stable sort keeps bars of equal priority in the order they were added, so they don't swap
  // places between steps.
  std::ranges::stable_sort(own.bars, {}, [](const auto& bar) { return bar->priority; });
  // Static bars beyond the limit stay in the list with their time running, and move up when there
  // is room.
  const std::size_t rows = std::min(own.bars.size(), state->max_bars);
  for (std::size_t row = 0; row < rows; ++row) {
    if (row < own.huds.size()) change_row(player, own.huds[row], *own.bars[row]);
    else own.huds.push_back(add_row(player, row, *own.bars[row]));
  }
  for (; own.huds.size() > rows; own.huds.pop_back()) remove_row(player, own.huds.back());
  // Runs after drawing, so a dynamic bar is seen once before it goes. remove_bar sets the id of an
  // expired bar to 0, and the next line then drops it here; the list still owns the Record
  // meanwhile.
  std::erase_if(own.bars, [seconds](const auto& bar) {
    if (bar->id && bar->timeout && (*bar->timeout -= seconds) <= 0) remove_bar(bar->id);
    return bar->id == 0;
  });
}

void load() {
  recalculate_colors();
  on_leave.add([](Player player) {
    // Dynamic bars have id 0, which is never given out, so erasing it does nothing.
    for (const auto& bar : player.get(shown).bars) state->static_.erase(bar->id);
    player.get(shown) = {};
  });
  on_step.add([](double seconds) {
    for (const Player player : players()) display(player, seconds);
  });
}

const Module module{"kyr_bossbars", {.needs = {"kyr_util"}}, load};

}  // namespace

std::vector<std::string>& colors() { return state->colors; }
void recalculate_colors() {
  state->colors_sorted.clear();
  // One picture holds an empty and a full bar of each colour, one below the other.
  const std::size_t frames = 2 * state->colors.size();
  // The order of the names chooses the frames: with seven colours there are 14, and red, the
  // third, takes 4 for empty and 5 for full.
  for (std::size_t empty = 0; const std::string& name : state->colors) {
    const auto frame = [frames](std::size_t which) {
      return cat("^[transformR270^[verticalframe:", frames, ":", which);
    };
    const auto color = kyr_util::get_color(name);
    // The %d stays in the text until color_bar puts in the percentage.
    const std::string filled = cat("^(kyr_bossbars_empty.png^[lowpart:%d:kyr_bossbars.png", frame(empty + 1));
    state->colors_sorted[name] = {
        cat("(kyr_bossbars.png", frame(empty), filled, "))^[resize:1456x40"), color ? color->rgb : 0};
    empty += 2;
  }
}

int add_bar(Player player, const Bar& def, bool dynamic, double priority) {
  if (!player) return 0;
  const auto bar = std::make_shared<Record>(Record{
      .text = def.text,
      .priority = priority,
      .timeout = def.timeout,
      .raw_color = def.color,
      .percentage = std::clamp(def.percentage, 0.0, 100.0),
  });
  // Must come before the comparison with other bars, which looks at the finished colour and
  // picture.
  color_bar(*bar);
  Shown& own = player.get(shown);
  if (dynamic && count_with_others(*bar, own.bars)) return 0;
  own.bars.push_back(bar);
  if (dynamic) return 0;
  bar->id = ++state->last_id;
  state->static_[bar->id] = bar;
  return bar->id;
}

void remove_bar(int id) {
  const auto bar = state->static_.find(id);
  if (bar == state->static_.end()) return;
  // The player's list still holds the Record; the 0 tells display to drop it after drawing it once
  // more.
  bar->second->id = 0;
  state->static_.erase(bar);
}

void update_bar(int id, const Change& change, std::optional<double> priority) {
  const auto found = state->static_.find(id);
  if (found == state->static_.end()) return;
  Record& bar = *found->second;
  if (change.color) bar.raw_color = *change.color;
  if (change.percentage) bar.percentage = std::clamp(*change.percentage, 0.0, 100.0);
  if (change.text) bar.text = *change.text;
  if (priority) bar.priority = *priority;
  // Needed even if just the percentage changed, because the picture depends on it.
  color_bar(bar);
}

void update_boss(Object object, const std::string& name, const std::string& color) {
  const kyr_mobs::Mob* mob = kyr_mobs::mob_of(object);
  const double health = mob ? mob->health : object.health(), max = mob ? mob->hp_max : object.hp_max();
  const std::string tag = mob ? mob->nametag : object.properties().nametag.str();
  // Rounded down, so 2 of 3 is 66. A maximum of 0 gives 0 instead of a division by zero.
  const double percentage = max > 0 ? std::floor(health / max * 100) : 0;
  const Bar bar{.color = color, .text = tag.empty() ? name : tag, .percentage = percentage};
  for (const Player player : players())
    if (const double far = distance(player.pos(), object.pos()); far <= sight) add_bar(player, bar, true, far);
}

}  // namespace tarnwick::kyr_bossbars
