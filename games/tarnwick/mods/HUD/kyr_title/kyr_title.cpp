/*
 * Shows short texts to a player: a title, a subtitle and a line above the hotbar. Their elements
 * are made empty when the player joins and stay; set fills one and starts its countdown, and
 * remove empties it again. Every step takes the elapsed seconds off the countdowns, and death
 * clears all three. How long a text stays is given in ticks, by the title itself or else by the
 * player's params, and kept in seconds.
 */
#include "kyr_title/kyr_title.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_title {
namespace {

// 600 ticks are 30 seconds.
constexpr double ticks_per_second = 20, long_stay = 600;

// Where a text stands: on the screen, which way it grows, and how large it is.
struct Layout {
  Name kind;
  double y, align_y, offset_y, size;
};
constexpr Layout layout[] = {
    {"title", 0.5, -1.3, 0, 7},
    {"subtitle", 0.5, 1.7, 0, 4},
    {"actionbar", 1, 0, -210, 1},
};

// Kept for each player. The params apply to all later texts without a stay of their own; a kind is
// in hide_timeouts only while its countdown runs.
struct Texts {
  Params params = defaults;
  std::map<Name, int> huds;
  std::map<Name, double> hide_timeouts;  // seconds
};
constexpr Field<Texts> texts{"kyr_title:texts"};

// Looks whether the field exists before it calls get, so that asking about a player who hasn't got
// any texts doesn't create them. Null also stands for no player and for an unknown kind.
HudElement* find_text(Player player, Name kind) {
  if (!player || !player.fields().find(texts.name)) return nullptr;
  const std::map<Name, int>& huds = player.get(texts).huds;
  const auto found = huds.find(kind);
  return found == huds.end() ? nullptr : find_hud(player, found->second);
}

void join(Player player) {
  Texts& own = player.get(texts);
  for (const auto& [kind, y, align_y, offset_y, size] : layout)
    own.huds[kind] = add_hud(player,
        {
            .kind = HudElement::text,
            .x = 0.5,
            .y = y,
            .number = 0xFFFFFF,
            .align_y = align_y,
            .offset_y = offset_y,
            .size_x = size,
            .size_y = size,
            .z_index = 100,
        });
}

void hide_old(Player player, double seconds) {
  for (auto& timeouts = player.get(texts).hide_timeouts; const Layout& text : layout) {
    const auto left = timeouts.find(text.kind);
    if (left == timeouts.end() || (left->second -= seconds) > 0) continue;
    timeouts.erase(left);
    remove(player, text.kind);
  }
}

constexpr const char* note =
    "Note that these are just debug commands right now. e.g. the title is only sent to he "
    "player issuing the command. Proper /title commands will be added in the future.";

struct Styled {
  Name kind;
  bool bold, italic;
};
// A command for trying things out: it shows its text in each listed kind and style. With
// stays_long it first raises the player's stay.
struct Trial {
  Name command;
  bool stays_long;
  List<Styled> shows;
};

void register_trial(const Trial& trial) {
  register_command(trial.command,
      {
          .privileges = {"debug"},
          .run =
              [trial](const std::string& caller, const std::string& text) {
                const Player player = find_player(caller);
                // This outlasts the command: later texts without a stay of their own remain for 30
                // seconds, too. "title_timeout" does only this and shows nothing.
                if (player && trial.stays_long) params_set(player, {long_stay});
                for (const auto& [kind, bold, italic] : trial.shows)
                  if (player) set(player, kind, {.text = text, .color = "gold", .bold = bold, .italic = italic});
                return CommandAnswer(bool(player), note);
              },
      });
}

void load() {
  on_join.add([](Player player) { join(player); });
  on_die.add([](Player player) { clear(player); });
  on_step.add([](double seconds) {
    for (const Player player : players()) hide_old(player, seconds);
  });
  register_trial({"title", false, {{"title", true, true}}});
  register_trial({"subtitle", false, {{"subtitle", false, false}}});
  register_trial({"actionbar", false, {{"actionbar", true, true}}});
  register_trial({"title_timeout", true, {}});
  register_trial(
      {"title_all", true, {{"title", false, false}, {"subtitle", false, false}, {"actionbar", false, false}}});
  register_trial(
      {"title_all_styles", true, {{"title", false, false}, {"subtitle", true, false}, {"actionbar", false, true}}});
}

const Module module{"kyr_title", {.needs = {"kyr_util"}}, load};

}  // namespace

// False means just that the color couldn't be read, and then nothing has changed. Without an
// element for the text the answer is still true.
bool set(Player player, Name kind, const Title& title) {
  const auto color = kyr_util::get_color(title.color);
  if (!color) return false;
  HudElement* text = find_text(player, kind);
  if (!text) return true;
  text->content = title.text;
  text->number = color->rgb;
  // Bold counts 1 and italic 2, so both together are 3.
  text->style = title.bold + 2 * title.italic;
  Texts& own = player.get(texts);
  // Replaces a running countdown, so a new text gets its full time.
  own.hide_timeouts[kind] = title.stay.value_or(own.params.stay) / ticks_per_second;
  return true;
}
// The element stays for the next text. So does a running countdown, which at its end empties the
// text once more unless set has restarted it.
void remove(Player player, Name kind) {
  HudElement* text = find_text(player, kind);
  if (!text) return;
  text->content.clear();
  text->style = 0;
}
void clear(Player player) {
  for (const Layout& text : layout) remove(player, text.kind);
}

// Countdowns that already run keep their time.
void params_set(Player player, const Params& params) {
  if (player) player.get(texts).params = params;
}
// Null until the player has joined and has the title's element.
const Params* params_get(Player player) { return find_text(player, "title") ? &player.get(texts).params : nullptr; }

}  // namespace tarnwick::kyr_title
