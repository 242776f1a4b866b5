// kyr_experience.cpp: points, levels, and how players see them.
#include "kyr_experience/parts.h"
#include "kyr_gamemode/kyr_gamemode.h"

namespace tarnwick::kyr_experience {
namespace {

constexpr const char* key = "xp";
// Two amounts of this size add up to 2,000,000,000, which still fits into an int.
constexpr long long most_xp = 1'000'000'000;

// Sorted once, when all mods are loaded; callbacks have to be registered before that for their
// priority to count.
struct Registered {
  AddXp func;
  double priority;
};
struct State {
  std::vector<Registered> on_add_xp;
};
PerGame<State> state;

struct Screen {
  int bar = 0, level = 0;  // elements; 0 = not there
  Micros last_time = 0;    // of the last sound, or later
};
constexpr Field<Screen> screen{"kyr_experience:screen"};

// The points at which a level begins. It takes more and more of them from 16 on, and again from 31 on.
double level_to_xp(double level) {
  // The pieces meet where they change: 16 gives 256 + 96 = 352, and 31 gives 2402.5 - 1255.5 + 360
  // = 1507.
  if (level <= 0) return 0;
  if (level <= 16) return level * level + 6 * level;
  if (level <= 31) return 2.5 * level * level - 40.5 * level + 360;
  return 4.5 * level * level - 162.5 * level + 2220;
}

// The same equations solved for the level.
int xp_to_level(int xp) {
  // The Vec only carries the three coefficients of a quadratic equation. For 30 points they are 1,
  // 6 and -30; the root is 3.24, and the cast cuts it down to level 3. Points must not be
  // negative, which get_xp sees to.
  const auto [a, b, c] =
      xp <= 352    ? Vec{1, 6, -xp}
      : xp <= 1507 ? Vec{2.5, -40.5, 360 - xp}
                   : Vec{4.5, -162.5, 2220 - xp};
  return static_cast<int>((-b + std::sqrt(b * b - 4 * a * c)) / 2 / a);
}

// The share of the current level that is done, from 0 to just below 1. With 30 points, level 3
// began at 27 and level 4 begins at 40, so it is 3 / 13 = 0.23.
double xp_to_bar(int xp) {
  const int level = xp_to_level(xp);
  const double begin = level_to_xp(level);
  return (xp - begin) / (level_to_xp(level + 1) - begin);
}
int bar_to_xp(double bar, int level) {
  const double begin = level_to_xp(level);
  return static_cast<int>(std::min<double>(begin + bar * (level_to_xp(level + 1.0) - begin), most_xp));
}

void draw_bar(HudElement& element, double bar) {
  // The bar grows in 18 steps: a share of 0.23 makes 4 full steps, and 4 / 18 is shown as 22%.
  constexpr double steps = 18;
  const int percent = static_cast<int>(std::floor(bar * steps) / steps * 100);
  element.content = cat("(kyr_experience_bar_background.png^[lowpart:", percent, ":kyr_experience_bar.png)",
      "^[resize:40x1456^[transformR270");
  element.name = cat("experience ", percent, "%");
}

void play_to(Player player, const Sound& sound) { play_sound(sound, {.to = player.name()}, true); }

void drop_all(Player player) {
  if (settings().flag("kyr_keepInventory", false)) return;
  // The orbs must be thrown first, as their total is read from the points that the next line
  // clears.
  throw_xp(player.pos(), get_xp(player));
  set_xp(player, 0);
}

std::optional<int> read_amount(const std::string& word) {
  const std::optional<double> amount = read_number(word);
  // Tested before the cast, because a double that doesn't fit into an int must not be cast to one.
  // 2.7 fails for its fraction, 1e300 for its size.
  if (!amount || *amount != std::floor(*amount) || std::abs(*amount) > most_xp) return {};
  return static_cast<int>(*amount);
}

CommandAnswer give(const std::string& caller, const std::string& parameter) {
  const std::vector<std::string> words = split(parameter, " ");
  if (words.size() > 2) return {false, S("Error: Too many parameters!")};
  // The amount is the last word, and a player is named only when there are two. No words at all
  // mean 1000 points for the caller.
  const std::optional<int> amount = words.empty() ? 1000 : read_amount(words.back());
  const Player player = find_player(words.size() < 2 ? caller : words[0]);
  if (!amount) return {false, S("Error: Incorrect value of XP")};
  if (!player) return {false, S("Error: Player not found")};
  add_xp(player, *amount);
  // Read afresh, because callbacks may have used some of the amount and the total stops at 0 and
  // at the limit. The answer still names the amount that was asked for.
  const int total = get_xp(player), level = get_level(player);
  return {true, S("Added @1 XP to @2, total: @3, experience level: @4", *amount, player.name(), total, level)};
}

void load() {
  load_bottle();
  on_join.add([](Player player) {
    setup_hud(player);
    update(player);
  });
  on_die.add([](Player player) { drop_all(player); });
  kyr_gamemode::register_on_gamemode_change([](Player player, const std::string&, const std::string& mode) {
    if (mode == "creative") return remove_hud(player);
    setup_hud(player);
    update(player);
  });
  // By now the other modules have registered theirs. The sort is stable, so equal priorities keep
  // the order of registration.
  on_mods_loaded.add([] { std::ranges::stable_sort(state->on_add_xp, {}, &Registered::priority); });
  register_command("xp",
      {
          .parameters = S("[[<player>] <xp>]"),
          .description = S("Gives a player some XP"),
          .privileges = {"server"},
          .run = give,
      });
  load_orbs();
}

const Module module{"kyr_experience", {.needs = {"kyr_gamemode", "kyr_luck", "kyr_target"}}, load};

}  // namespace

int get_xp(Player player) { return static_cast<int>(std::clamp(player.meta().whole(key), 0LL, most_xp)); }
// Keeps the points within 0 and the limit and redraws the screen, so nobody has to call update
// after it.
void set_xp(Player player, int xp) {
  player.meta().set(key, std::clamp<long long>(xp, 0, most_xp));
  update(player);
}
int get_level(Player player) { return xp_to_level(get_xp(player)); }
void set_level(Player player, int level) {
  if (level != get_level(player)) set_xp(player, bar_to_xp(xp_to_bar(get_xp(player)), level));
}

void register_on_add_xp(AddXp callback, double priority) { state->on_add_xp.push_back({callback, priority}); }

void add_xp(Player player, int xp) {
  // Each callback gets what the one before it left, and the round ends at 0. A negative amount
  // never enters the loop.
  for (std::size_t i = 0; i < state->on_add_xp.size() && xp > 0; ++i)
    if (const auto left = state->on_add_xp[i].func(player, xp)) xp = *left;
  const int before = get_level(player);
  set_xp(player, get_xp(player) + xp);

  constexpr Micros pause = 10'000, after_level_up = 200'000;
  Micros& last_time = player.get(screen).last_time;
  const Micros now = step_time();
  // Gains that come close together make one sound. After a new level last_time lies 200'000 ahead,
  // so the quiet lasts 210'000 in all and orbs that follow don't drown the sound.
  if (now - last_time <= pause) return;
  const bool other_level = get_level(player) != before;
  last_time = other_level ? now + after_level_up : now;
  if (other_level) play_to(player, {"kyr_experience_level_up", 0.2});
  else play_to(player, {"kyr_experience", 0.1, random_int(75, 99) / 100.0});
}

void remove_hud(Player player) {
  Screen& own = player.get(screen);
  // The ids go back to 0, by which setup_hud and update know that the elements are gone.
  for (int* id : {&own.bar, &own.level}) remove_hud(player, std::exchange(*id, 0));
}

void setup_hud(Player player) {
  Screen& own = player.get(screen);
  // Safe to call again and again: a complete screen stays as it is, while half of one is cleared
  // and built anew.
  if (own.bar && own.level) return;
  remove_hud(player);
  own.last_time = step_time();
  if (is_creative(player.name())) return;
  own.bar = add_hud(player,
      {
          .x = 0.5,
          .y = 1,
          .align_x = 1,
          .align_y = 1,
          .offset_x = -255,
          .offset_y = -83,
          .scale_x = 0.35,
          .scale_y = 0.375,
          .z_index = 11,
      });
  own.level = add_hud(player,
      {
          .kind = HudElement::text,
          .x = 0.5,
          .y = 1,
          .name = "level",
          .number = 0x80FF20,
          .offset_y = -96,
          .z_index = 12,
      });
}

void update(Player player) {
  if (is_creative(player.name())) return;
  // Builds the bar if it isn't there yet, so points may change before anybody has called
  // setup_hud.
  if (!player.get(screen).bar) setup_hud(player);
  const int xp = get_xp(player), level = xp_to_level(xp);
  const Screen& own = player.get(screen);
  if (HudElement* bar = find_hud(player, own.bar)) draw_bar(*bar, xp_to_bar(xp));
  if (HudElement* text = find_hud(player, own.level)) text->content = level > 0 ? std::to_string(level) : "";
}

}  // namespace tarnwick::kyr_experience
