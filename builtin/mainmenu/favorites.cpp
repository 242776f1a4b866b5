// The favourite servers, in a file of this user.
#include <algorithm>
#include "builtin/mainmenu/mainmenu.h"
#include "builtin/mainmenu/serverlist.h"
#include "engine/base/byte_order_mark.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/per_game.h"

namespace mainmenu::serverlistmgr {
namespace {

using Servers = std::vector<server_entry>;

constexpr std::string_view json = ".json", txt = ".txt";

// `favorites` has no value until get_favorites has run. `known_file` tells save() which file may
// be overwritten without keeping a copy.
struct FavoriteList {
  std::optional<Servers> favorites;
  std::string known_file;  // the one that the list was read from or written to
};
PerGame<FavoriteList> favorite_list;

std::string folder() { return data_folder() + "/client/serverlist"; }
std::string path_of(const std::string& file) { return cat(folder(), "/", file); }
std::string file_name() {
  const std::string name = settings().text("serverlist_file");
  return name.empty() ? "favorites.json" : name;
}
// Compares in lower case, so "F.JSON" counts as a JSON file too.
bool ends_in(const std::string& name, std::string_view end) { return lower(name).ends_with(end); }
// Replaces everything from the last dot on: "f.txt" becomes "f.json". A name without a dot keeps
// all its letters and gets the end added.
std::string with_end(const std::string& name, std::string_view end) {
  return cat(name.substr(0, name.rfind('.')), end);
}

// Leaves out what belongs to the moment, such as the number of clients.
server_entry as_favorite(const server_entry& entry) {
  return {.name = entry.name, .description = entry.description, .address = entry.address, .port = entry.port};
}

Servers from_json(const Value& list) {
  Servers servers;
  for (const server_entry& entry : read_servers(list))
    if (!entry.address.empty() && entry.port) servers.push_back(as_favorite(entry));
  return servers;
}
// An empty name or description is left out, address and port are always written. An empty list is
// spelled out as "[]".
std::string to_json(const Servers& servers) {
  std::vector<Value> list;
  for (const server_entry& entry : servers) {
    Value& server = list.emplace_back(Value::table());
    if (!entry.name.empty()) server.set("name", entry.name);
    server.set("address", entry.address);
    server.set("port", entry.port);
    if (!entry.description.empty()) server.set("description", entry.description);
  }
  return list.empty() ? "[]" : write_json(Value::list(std::move(list)), true);
}

// A file that this list doesn't come from, as one that couldn't be read, isn't lost: it stays under another name.
bool save() {
  // Only JSON is written, so the setting has to change from "f.txt" to "f.json" before the path is
  // made from it.
  if (ends_in(file_name(), txt)) settings().set("serverlist_file", with_end(file_name(), json));
  const std::string path = path_of(file_name());
  bool good = make_folder(folder());
  // If the copy fails, `good` turns false and the write below is skipped, which leaves the old
  // file as it was.
  if (const auto other = good && path != favorite_list->known_file ? read_file(path) : std::nullopt)
    good = write_file(unused_path(path + ".old"), *other);
  good = good && write_file(path, to_json(*favorite_list->favorites));
  // From now on the file is this list's own, and the next save writes over it without another
  // copy.
  if (good) favorite_list->known_file = path;
  else log_error("The favorite servers can't be written to ", path);
  return good;
}

// What was there before counts as long as the new file isn't written.
void convert(const std::string& legacy_file) {
  const std::string path = path_of(legacy_file);
  auto read = read_legacy_favorites(path);
  if (!read) return;
  favorite_list->favorites = std::move(read);
  // A file with another end, such as "f", is converted in place and so must be known, or save()
  // would copy it. A .txt file is replaced by a .json file beside it and is deleted only after
  // that was written.
  if (!ends_in(legacy_file, txt)) favorite_list->known_file = path;
  if (save() && ends_in(legacy_file, txt)) delete_file(path);
}

// Returns false, with the list untouched, when the file is missing or holds no JSON table.
bool read_current(const std::string& file) {
  const std::string path = path_of(file);
  const Value list = read_json(read_file(path).value_or(""));
  if (!list.is_table()) return false;
  favorite_list->favorites = from_json(list);
  favorite_list->known_file = path;
  return true;
}

// The end of the file's name decides what is tried first. A JSON file that exists but can't be
// read leaves both the list and `known_file` unset, and so the first save keeps a copy of it.
void read_favorites() {
  const std::string file = file_name();
  if (ends_in(file, json)) {
    if (!file_exists(path_of(file))) convert(with_end(file, txt));
    else if (!read_current(file)) log_warning("The favorite servers can't be read from ", path_of(file));
  } else if (ends_in(file, txt)) {
    // Converted before, but the setting was lost.
    if (file_exists(path_of(file)) || !read_current(with_end(file, json))) convert(file);
  } else if (!read_current(file)) {
    convert(file);
  }
}

// The first of several equal servers stays. Letter case in the address doesn't matter, but the
// port does.
void drop_doubles(Servers& servers) {
  std::set<std::pair<std::string, int>> seen;
  std::erase_if(servers, [&](const server_entry& entry) {
    return !seen.emplace(lower(entry.address), entry.port).second;
  });
}

// Needs a list that was read before; no match changes nothing.
void remove(const server_entry& entry) {
  Servers& all = *favorite_list->favorites;
  const auto found = std::ranges::find_if(all, [&](const server_entry& known) {
    return known.is_at(entry.address, entry.port);
  });
  if (found != all.end()) all.erase(found);
}

// Before a change: another launcher may have written there meanwhile.
void read_anew() {
  // Makes sure that there is a list and a known file. If that file holds no table now, the list in
  // memory stays.
  get_favorites();
  const Value list = read_json(read_file(favorite_list->known_file).value_or(""));
  if (list.is_table()) favorite_list->favorites = from_json(list);
}

}  // namespace

// An entry is a line "[server]" followed by name, address, port and description, a line each. No
// value means that the file couldn't be read, an empty list that it held no usable entry.
std::optional<Servers> read_legacy_favorites(const std::string& path) {
  const auto text = read_file(path);
  if (!text) return {};
  std::vector<std::string> lines = split(after_byte_order_mark(*text), "\n", true);
  if (lines.back().empty()) lines.pop_back();
  Servers servers;
  std::size_t next = 0;
  // Past the end it gives empty text but still counts on, so a last entry may lack its
  // description.
  const auto take = [&] { return next < lines.size() ? typed_text(trim(lines[next++])) : (++next, std::string()); };
  const auto is_begin = [](const std::string& line) { return lower(line) == "[server]"; };
  // Lines before the next "[server]" are skipped one at a time.
  while (next + 1 < lines.size()) {
    if (!is_begin(take())) continue;
    server_entry entry{.name = take()};
    entry.address = take();
    const std::string port = take();
    entry.description = take();
    if (const auto number = read_whole(port)) entry.port = read_port(*number);
    // A "[server]" among the values means that lines are missing, so the values have slipped and
    // the entry is dropped.
    const bool overran = is_begin(entry.name) || is_begin(entry.address) || is_begin(entry.description);
    if (entry.address.size() < 3) log_warning("Malformed favorites file, missing address at line ", next + 1);
    else if (!entry.port) log_warning("Malformed favorites file, missing port at line ", next + 1);
    else if (overran) log_warning("Potentially malformed favorites file, overran at line ", next + 1);
    else servers.push_back(std::move(entry));
  }
  return servers;
}

// Reads the file on the first call only; afterwards the list in memory answers. The reference is
// into that shared list, which adding and deleting change.
const Servers& get_favorites() {
  std::optional<Servers>& favorites = favorite_list->favorites;
  if (!favorites) {
    read_favorites();
    if (!favorites) favorites.emplace();
    drop_doubles(*favorites);
  }
  return *favorites;
}

// A server that is in the list already moves to the front and takes the new name and description.
void add_favorite(const server_entry& entry) {
  server_entry added = as_favorite(entry);  // may be one of those that move now
  read_anew();
  remove(added);
  favorite_list->favorites->insert(favorite_list->favorites->begin(), std::move(added));
  save();
}
void delete_favorite(const server_entry& entry) {
  // Copied because `entry` may lie in the list that read_anew replaces.
  const server_entry gone = as_favorite(entry);
  read_anew();
  remove(gone);
  save();
}

}  // namespace mainmenu::serverlistmgr
