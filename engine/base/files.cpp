/*
 * Reads, writes, lists and deletes files, and finds the folders of the project and of a module.
 * What the file system refuses is told by the result, as nothing, false or an empty list, and
 * isn't thrown. A file is written under a temporary name first and takes its real name by the last
 * step, so readers of the path don't meet a half-written one.
 */
#include "engine/base/files.h"
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include "engine/base/text.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

// One call may write only a part, so the rest is offered again. A signal that interrupts it is no
// failure.
bool write_all(int file, std::string_view bytes) {
  while (!bytes.empty()) {
    const ssize_t written = ::write(file, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return false;
    bytes.remove_prefix(static_cast<std::size_t>(written));
  }
  return true;
}

// Sorted, as the system lists entries in no certain order. An entry whose kind can't be found out
// counts as a file.
std::vector<std::string> names_in(const std::string& folder, bool folders) {
  std::vector<std::string> names;
  std::error_code error;
  for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
    std::error_code unknown;
    if (entry->is_directory(unknown) == folders) names.push_back(entry->path().filename().string());
  }
  std::ranges::sort(names);
  return names;
}

// Groups of modules are written in capitals.
bool is_group_of_modules(std::string_view folder) { return !folder.empty() && folder[0] >= 'A' && folder[0] <= 'Z'; }

}  // namespace

const std::string& project_folder() {
  static const std::string folder = [] {
    // Looked up once, at the first call; an empty variable counts as none.
    const char* given = std::getenv("GAMES_ROOT");
    return given && *given ? given : PROJECT_FOLDER;
  }();
  return folder;
}

// "games/a/mods/FOOD/bread/x.cpp" gives "games/a/mods/FOOD/bread": FOOD is passed over as a group.
// A file right inside FOOD finds no further slash and gets its own folder.
std::string_view module_folder_of(std::string_view file) {
  constexpr std::string_view mods = "/mods/";
  const std::size_t below = file.rfind(mods);
  for (std::size_t at = below == file.npos ? file.npos : below + mods.size(); at < file.size();) {
    const std::size_t end = file.find('/', at);
    if (end == file.npos) break;
    if (!is_group_of_modules(file.substr(at, end - at))) return file.substr(0, end);
    at = end + 1;
  }
  return file.substr(0, std::min(file.rfind('/'), file.size()));
}

std::optional<std::string> read_file(const std::string& path) {
  constexpr off_t largest = 1 << 30;
  // Without O_NONBLOCK, opening a pipe would wait for a writer before its kind can be checked.
  const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
  if (file < 0) return {};
  struct stat about {};
  if (::fstat(file, &about) != 0 || !S_ISREG(about.st_mode) || about.st_size > largest) {  // others may never end
    ::close(file);
    return {};
  }
  std::string bytes;
  for (std::size_t size = 0;;) {
    // At least twice what was read, so there is room for more; the end is found by reading, not by
    // the size told before.
    bytes.resize(std::max<std::size_t>(size * 2, 1 << 14));
    const ssize_t read = ::read(file, bytes.data() + size, bytes.size() - size);
    if (read < 0 && errno == EINTR) continue;
    if (read > 0) size += static_cast<std::size_t>(read);
    if (read > 0) continue;
    ::close(file);
    bytes.resize(size);
    return read == 0 ? std::optional(std::move(bytes)) : std::nullopt;
  }
}

bool write_file(const std::string& path, std::string_view bytes) {
  static std::atomic<int> number = 0;  // two threads may write at once
  const std::string coming = cat(path, ".", getpid(), "-", ++number, ".tmp");
  const int file = ::open(coming.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
  if (file < 0) return false;
  // On the disk before the rename, or a crash could leave the new name on missing bytes.
  bool good = write_all(file, bytes) && ::fsync(file) == 0;
  good &= ::close(file) == 0;
  good = good && std::rename(coming.c_str(), path.c_str()) == 0;
  if (!good) ::unlink(coming.c_str());
  return good;
}

bool file_exists(const std::string& path) {
  std::error_code error;
  return fs::exists(path, error);
}
bool make_folder(const std::string& path) {
  std::error_code error;
  fs::create_directories(path, error);
  return fs::is_directory(path, error);
}
std::string unused_path(const std::string& path) {
  std::string unused = path;
  for (int i = 2; file_exists(unused); ++i) unused = cat(path, "-", i);
  return unused;
}
bool delete_file(const std::string& path) {
  std::error_code error;
  // fs::remove would also take an empty folder.
  return !fs::is_directory(path, error) && fs::remove(path, error);
}
bool delete_folder(const std::string& path) {
  std::error_code error;
  return fs::is_directory(path, error) && fs::remove_all(path, error) != static_cast<std::uintmax_t>(-1) && !error;
}
std::vector<std::string> files_in(const std::string& folder) { return names_in(folder, false); }
std::vector<std::string> folders_in(const std::string& folder) { return names_in(folder, true); }

}  // namespace engine
