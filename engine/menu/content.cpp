/*
 * Finds this user's folders, the installed games and the worlds, and makes or deletes worlds.
 * Everything is read from disk on each call, so a list is as old as the call that made it. A world
 * is a folder under worlds_folder(), known by its world.vq; create_world() writes that file and
 * all_worlds() looks for it. Failures to create or delete come back as text for the player, with
 * "" for success.
 */
#include "engine/menu/content.h"
#include <algorithm>
#include <cstdlib>
#include <random>
#include "engine/base/files.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/world/folder_lock.h"
#include "engine/world/store.h"

namespace engine {
namespace {

// In bytes, not letters: a name in UTF-8 may reach it with fewer than 120 characters.
constexpr std::size_t longest_name = 120;

// A variable that is set but empty counts as unset. With HOME=/home/a and no XDG_DATA_HOME, the
// data folder is /home/a/.local/share/voxel-games; without HOME too, it lies under the current
// folder.
std::string folder_of_user(const char* variable, const char* under_home) {
  const char *given = std::getenv(variable), *home = std::getenv("HOME");
  return cat(given && *given ? given : cat(home && *home ? home : ".", "/", under_home), "/voxel-games");
}
std::string worlds_folder() { return data_folder() + "/worlds"; }

// A world's name is the name of its folder, so it must not lead anywhere else.
bool is_world_name(const std::string& name) {
  // Without the cast, the bytes of UTF-8 letters would be negative where char is signed, and pass
  // for control characters.
  const auto is_bad = [](char c) { return static_cast<unsigned char>(c) < ' ' || c == 127 || c == '/' || c == '\\'; };
  return !name.empty() && name.size() <= longest_name && !name.starts_with('.') && !name.ends_with('.') &&
         !contains(name, "..") && std::ranges::none_of(name, is_bad);
}

// Text of blanks alone counts as empty and gets a random seed.
std::string seed_from(const std::string& typed) {
  const std::string text(trim(typed));
  if (text.empty()) {
    std::random_device chance;
    // Two draws of 32 bits make one of 64. The first is widened before the shift, as shifting a
    // 32-bit number by 32 is undefined.
    return std::to_string(std::uint64_t{chance()} << 32 | chance());
  }
  return std::to_string(read_seed(text));
}

}  // namespace

std::string data_folder() { return folder_of_user("XDG_DATA_HOME", ".local/share"); }
std::string config_folder() { return folder_of_user("XDG_CONFIG_HOME", ".config"); }

std::string cache_folder() { return folder_of_user("XDG_CACHE_HOME", ".cache"); }

Protocols supported_protocols(const Settings& settings) {
  const auto version = [&](const char* key) {
    // Clamped while still a double, because converting one that int can't hold is undefined. 70000
    // becomes 65535, and -3 becomes 0.
    return static_cast<int>(std::clamp(settings.number(key, 1), 0.0, 65535.0));
  };
  return {version("protocol_version_min"), version("protocol_version_max")};
}

std::vector<GameEntry> installed_games() {
  std::vector<GameEntry> games;
  for (const std::string& id : folders_in(project_folder() + "/games")) {
    const std::string path = cat(project_folder(), "/games/", id), icon = path + "/menu/icon.png";
    // A folder counts as a game by its game.conf alone.
    if (!file_exists(path + "/game.conf")) continue;
    const Settings about(path + "/game.conf");
    // The title falls back to the folder's name, and the name below falls back to the title.
    const std::string title = about.text("title", id);
    games.push_back(
        {id, title, about.text("name", title), path, file_exists(icon) ? icon : "", about.text("description")});
  }
  return games;
}

// Nobody takes a world for lost because one of its files is.
static void mend_world_file(const std::string& folder) try {
  const std::string path = folder + "/world.vq";
  // A world file that still names its game is left alone, and the store isn't opened for it.
  if (Settings(path).has("gameid") || !file_exists(folder + "/world.sqlite")) return;
  if (const auto text = Store(folder).get(Store::world, "world.vq")) put_back_file(path, *text);
} catch (const std::runtime_error&) {  // somebody plays there, or the disk fails
}

std::vector<WorldEntry> all_worlds() {
  std::vector<WorldEntry> worlds;
  for (const std::string& name : folders_in(worlds_folder())) {
    const std::string path = cat(worlds_folder(), "/", name);
    // This comes before the check for world.vq, since it may put that very file back.
    mend_world_file(path);
    if (file_exists(path + "/world.vq")) worlds.push_back({name, path, Settings(path + "/world.vq").text("gameid")});
  }
  return worlds;
}

std::string create_world(
    const std::string& name, const std::string& game, const std::map<std::string, std::string>& map_settings) {
  if (!is_world_name(name))
    return S("A world can't have this name: it is too long, begins or ends with a dot, or holds / \\ or ..").str();
  const std::string path = cat(worlds_folder(), "/", name);
  // This check also guards the clean-up below: delete_folder() may run only on a folder that
  // didn't exist before.
  if (file_exists(path)) return S("There is a world or file of this name.").str();
  Settings world(path + "/world.vq"), map(path + "/map_meta.txt");
  world.set("gameid", game);
  world.set("backend", "sqlite3");
  world.set("creative_mode", settings().flag("creative_mode", false));
  world.set("enable_damage", settings().flag("enable_damage", true));
  // The entry is there even when the caller gives no seed, so that seed_from() then draws one.
  map.set("seed", "");
  for (const auto& [key, value] : map_settings) map.set(key == "fixed_map_seed" ? "seed" : key, value);
  map.set("seed", seed_from(map.text("seed")));
  // world.vq is written last, and only when the steps before it succeeded.
  if (make_folder(path) && map.write() && world.write()) return "";
  delete_folder(path);
  return S("The files of the world can't be written.").str();
}

std::string delete_world(const WorldEntry& world) try {
  // Held while the folder is deleted. When the lock can't be had, the text of the exception
  // becomes the answer.
  const FolderLock lock(world.path);
  return delete_folder(world.path) ? "" : S("The world can't be deleted.").str();
} catch (const std::runtime_error& in_use) {
  return in_use.what();
}

}  // namespace engine
