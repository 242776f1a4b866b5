#include "sethome/sethome.h"
#include <cstdio>
#include <map>

namespace brenmoor::sethome {
namespace {

constexpr const char *key = "sethome:home", *not_here = "This command can only be executed in-game!";

std::string homes_file() { return world_folder() + "/homes"; }

std::optional<double> decimal(std::string_view text) {
  return text.find_first_not_of("-.0123456789") == text.npos ? read_number(text) : std::nullopt;
}
bool is_name(std::string_view text) {
  return std::ranges::all_of(text, [](unsigned char c) { return std::isalnum(c) || c == '_' || c == '-'; });
}

// Homes of earlier versions lie in one file, "x y z name" on each line. A last line that doesn't end is not read.
std::map<std::string, Vec> read_homes(const std::string& text) {
  constexpr const char* blanks = " \t\n\v\f\r";
  struct Run { std::size_t begin, end; };
  std::vector<Run> runs;
  for (std::size_t begin = 0; (begin = text.find_first_not_of(blanks, begin)) != text.npos;)
    runs.push_back({begin, std::min(text.size(), text.find_first_of(blanks, begin))}), begin = runs.back().end;

  std::map<std::string, Vec> homes;
  for (std::size_t i = 0; i + 3 < runs.size(); ++i) {
    const auto word = [&](std::size_t n) {
      const auto [begin, end] = runs[i + n];
      return std::string_view(text).substr(begin, end - begin);
    };
    const auto one_blank_after = [&](std::size_t n) { return runs[i + n + 1].begin == runs[i + n].end + 1; };
    const bool stretch = one_blank_after(0) && text[runs[i].end] == ' ' && one_blank_after(1) && text[runs[i + 1].end] == ' ' &&
                         one_blank_after(2) && is_name(word(3)) && runs[i + 3].end < text.size() &&
                         (text[runs[i + 3].end] == '\n' || text[runs[i + 3].end] == '\r');
    if (!stretch) continue;
    const auto x = decimal(word(0)), y = decimal(word(1)), z = decimal(word(2));
    if (x && y && z) homes[std::string(word(3))] = {*x, *y, *z};
    i += 3;
  }
  return homes;
}

struct State {
  std::map<std::string, Vec> homes;
  State() { if (!world_folder().empty()) homes = read_homes(read_file(homes_file()).value_or("")); }
};
PerGame<State> state;

void forget_old_home(const std::string& player) {
  const auto old = state->homes.find(player);
  if (old == state->homes.end()) return;
  std::string text;
  for (const auto& [name, pos] : state->homes) {
    if (name == player) continue;
    char numbers[1024];
    std::snprintf(numbers, sizeof numbers, "%.1f %.1f %.1f ", pos.x, pos.y, pos.z);
    text += cat(numbers, name, "\n");
  }
  if (write_file(homes_file(), text)) state->homes.erase(old);
}

void load() {
  register_privilege("home", {.description = S("Can use /sethome and /home"), .for_single_player = false});
  register_command("home", {
      .description = S("Teleport you to your home point"),
      .privileges = {"home"},
      .run = [](const std::string& caller) -> CommandAnswer {
        if (!find_player(caller)) return {false, S(not_here)};
        if (go(caller)) return {true, S("Teleported to home!")};
        return {false, S("Set a home using /sethome")};
      },
  });
  register_command("sethome", {
      .description = S("Set your home point"),
      .privileges = {"home"},
      .run = [](const std::string& caller) -> CommandAnswer {
        const Player player = find_player(caller);
        if (player && set(caller, player.pos())) return {true, S("Home set!")};
        return {false, S("Player not found!")};
      },
  });
  state->homes.size();  // the file is read now
}

const Module module{"sethome", {}, load};

}  // namespace

bool set(const std::string& name, std::optional<Vec> pos) {
  const Player player = find_player(name);
  if (!player || !pos) return false;
  player.meta().set(key, pos_text(*pos));
  forget_old_home(name);
  return true;
}

std::optional<Vec> get(const std::string& name) {
  const Player player = find_player(name);
  if (!player) return {};
  if (const auto home = read_pos(player.meta().text(key))) return home;
  const auto old = state->homes.find(name);
  return old == state->homes.end() ? std::nullopt : std::optional(old->second);
}

bool go(const std::string& name) {
  const std::optional<Vec> home = get(name);
  if (home) find_player(name).set_pos(*home);
  return home.has_value();
}

}  // namespace brenmoor::sethome
