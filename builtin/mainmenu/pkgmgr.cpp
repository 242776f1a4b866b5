/*
 * Keeps the launcher's list of installed games and reads the files of worlds. reload_games() fills
 * the list, and games() and find_by_gameid() hand out what it holds without copying, so their
 * references and pointers must not be used after another reload. Until the first reload there are
 * no games to find.
 */
#include "builtin/mainmenu/pkgmgr.h"
#include <algorithm>
#include "engine/base/per_game.h"
#include "engine/base/settings.h"
#include "engine/base/text.h"
#include "engine/base/translate.h"

namespace mainmenu::pkgmgr {

using namespace engine;

namespace {

struct KnownGames {
  std::vector<GameEntry> games;
};
PerGame<KnownGames> known_games;

// Changes the entries in place. Empty texts are skipped, as there is nothing to look up.
void update_translations(std::vector<GameEntry>& entries) {
  for (GameEntry& game : entries)
    for (std::string* text : {&game.title, &game.description})
      if (!text->empty()) *text = text_of_folder("games/" + game.id, *text);
}

}  // namespace

const std::vector<GameEntry>& games() { return known_games->games; }

const GameEntry* find_by_gameid(std::string_view id) {
  // An id that isn't installed gives nullptr, which callers have to check.
  const auto found = std::ranges::find(known_games->games, id, &GameEntry::id);
  return found == known_games->games.end() ? nullptr : &*found;
}

// Sorted before they are translated, so that the order is the same in every language.
void reload_games() {
  known_games->games = installed_games();
  std::ranges::stable_sort(known_games->games, {}, [](const GameEntry& game) { return lower(game.title); });
  update_translations(known_games->games);
}

std::map<std::string, std::string> get_worldconfig(const std::string& world_folder) {
  const Settings file(world_folder + "/world.vq");
  std::map<std::string, std::string> config;
  for (const std::string& key : file.keys()) config[key == "gameid" ? "id" : key] = file.text(key);
  return config;
}

}  // namespace mainmenu::pkgmgr
