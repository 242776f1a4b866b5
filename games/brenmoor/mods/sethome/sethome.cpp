/*
 * Lets players store one home and teleport back to it by command. A new home is kept in the
 * player's metadata; homes from an older text file are read into memory at load and serve players
 * who have none there. Setting a home writes the metadata first and then takes the player's old
 * entry out of the file and memory, so both stores are used side by side until the old one runs
 * empty.
 */
#include "sethome/sethome.h"
#include <cstdio>
#include <map>
#include "engine/mapgen/spawn_point.h"

namespace brenmoor::sethome {
namespace {

constexpr const char *key = "sethome:home", *not_here = "This command can only be executed in-game!";

std::string homes_file() { return world_folder() + "/homes"; }

// Homes of earlier versions lie in one file, "x y z name" on each line. A last line that doesn't end is not read.

constexpr const char* blanks = " \t\n\v\f\r";

// Takes what it reads from the front of the text.
std::string_view take_word(std::string_view& text) {
  const std::string_view word = text.substr(0, text.find_first_of(blanks));
  text.remove_prefix(word.size());
  return word;
}
// Takes one character at most, so a caller can insist on exactly one separator.
bool take_one_of(std::string_view& text, std::string_view characters) {
  if (text.empty() || characters.find(text.front()) == characters.npos) return false;
  text.remove_prefix(1);
  return true;
}

bool is_name(std::string_view text) {
  // The parameter is unsigned because isalnum is undefined for negative characters.
  const auto is_allowed = [](unsigned char c) { return std::isalnum(c) || c == '_' || c == '-'; };
  return !text.empty() && std::ranges::all_of(text, is_allowed);
}
std::optional<double> decimal(std::string_view text) {
  // Lets through digits, dots and minus signs only, so forms such as "1e5" or "nan" never reach
  // read_number.
  return text.find_first_not_of("-.0123456789") == text.npos ? read_number(text) : std::nullopt;
}

struct Entry {
  std::string_view x, y, z, name;
};
// Works on a copy and moves `text` on only when a whole entry was read, so a failure leaves the
// caller where it was. One space must follow x and y, any blank z, and a line end the name.
std::optional<Entry> take_entry(std::string_view& text) {
  std::string_view rest = text;
  Entry entry;
  for (const auto number : {&Entry::x, &Entry::y, &Entry::z}) {
    entry.*number = take_word(rest);
    if (!take_one_of(rest, number == &Entry::z ? blanks : " ")) return {};
  }
  entry.name = take_word(rest);
  if (!is_name(entry.name) || !take_one_of(rest, "\r\n")) return {};
  text = rest;
  return entry;
}

std::map<std::string, Vec> read_homes(std::string_view text) {
  std::map<std::string, Vec> homes;
  while (!text.empty()) {
    if (take_one_of(text, blanks)) continue;
    const std::optional<Entry> entry = take_entry(text);
    if (!entry) {
      // Dropping just one word lets an entry begin later in the line: "junk 1 2 3 anna" still
      // gives anna her home. The front is no blank here, so at least one character goes and the
      // loop ends.
      take_word(text);
      continue;
    }
    const auto x = decimal(entry->x), y = decimal(entry->y), z = decimal(entry->z);
    // A later line for the same name replaces the earlier one. An entry whose numbers can't be
    // read is skipped whole.
    if (x && y && z) homes[std::string(entry->name)] = {*x, *y, *z};
  }
  return homes;
}

struct State {
  std::map<std::string, Vec> homes;
};
PerGame<State> state;

void forget_old_home(const std::string& player) {
  const auto old = state->homes.find(player);
  if (old == state->homes.end()) return;
  std::string text;
  for (const auto& [name, pos] : state->homes) {
    if (name == player) continue;
    // Room for three of the largest doubles: at most 312 characters each with sign and decimal,
    // plus three spaces.
    char numbers[1024];
    std::snprintf(numbers, sizeof numbers, "%.1f %.1f %.1f ", pos.x, pos.y, pos.z);
    text += cat(numbers, name, "\n");
  }
  // Memory forgets the home only once the file has, so the two don't part when writing fails.
  if (write_file(homes_file(), text)) state->homes.erase(old);
}

void load() {
  if (!world_folder().empty()) state->homes = read_homes(read_file(homes_file()).value_or(""));
  register_privilege("home", {.description = S("Can use /sethome and /home"), .for_single_player = false});
  register_command("home",
      {
          .description = S("Teleport you to your home point"),
          .privileges = {"home"},
          .run = [](const std::string& caller) -> CommandAnswer {
            // Asked first, because `go` gives the same false for an absent player and a missing
            // home.
            if (const Text refusal = get(caller).refusal; !refusal.empty()) return {false, refusal};
            if (go(caller)) return {true, S("Teleported to home!")};
            return {false, S("Set a home using /sethome")};
          },
      });
  register_command("sethome",
      {
          .description = S("Set your home point"),
          .privileges = {"home"},
          .run = [](const std::string& caller) -> CommandAnswer {
            const Player player = find_player(caller);
            if (player && set(caller, player.pos())) return {true, S("Home set!")};
            return {false, S("Player not found!")};
          },
      });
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

Home get(const std::string& name) {
  const Player player = find_player(name);
  if (!player) return {.refusal = S(not_here)};
  // The metadata goes before the old file, so an entry that couldn't be removed there does no harm
  // to a newer home.
  if (const auto home = read_pos(player.meta().text(key))) return {.pos = home};
  const auto old = state->homes.find(name);
  return old == state->homes.end() ? Home() : Home{.pos = old->second};
}

bool go(const std::string& name) {
  const std::optional<Vec> home = get(name).pos;
  // A home is found only for a player who is there, so this second lookup has someone to move.
  if (home) teleport(find_player(name), free_place(*home));
  return home.has_value();
}

}  // namespace brenmoor::sethome
