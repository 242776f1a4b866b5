// Files of the world and of the game.
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The one that holds "games" and "builtin"; the variable GAMES_ROOT overrides it.
const std::string& project_folder();
// The folder of the module that a source file belongs to, "games/GAME/mods/GROUP/MODULE": groups are written in
// capitals and may hold others. For a file of no module, the folder it lies in.
std::string_view module_folder_of(std::string_view file);

std::optional<std::string> read_file(const std::string& path);  // nothing when it can't be read
// Writes a temporary file beside it, checks every step and renames, so that the old or the new one stands there whole.
bool write_file(const std::string& path, std::string_view bytes);
bool file_exists(const std::string& path);
bool make_folder(const std::string& path);         // with its parents; true when it is there afterwards
std::string unused_path(const std::string& path);  // with -2, -3, ... at its end when something stands there
bool delete_file(const std::string& path);
bool delete_folder(const std::string& path);                   // with all that it holds
std::vector<std::string> files_in(const std::string& folder);  // names, sorted
std::vector<std::string> folders_in(const std::string& folder);

}  // namespace engine
