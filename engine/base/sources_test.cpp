// What the compiler lets pass. Arrows between the rooms of the house point one way. And definitions are copied by bits,
// so the types that they are made of have no value until they are given one: a local "Name dust;" holds garbage, "Name
// dust{};" and "Name dust = ..." are sound.
#include <algorithm>
#include <cctype>
#include <filesystem>
#include "engine/base/files.h"
#include "engine/testing/check.h"

namespace engine {
namespace {

constexpr std::string_view bare_types[] = {"Name", "Text", "List", "Maybe", "Node", "Groups", "ItemDef", "EntityDef"};

bool in_word(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }
std::string_view take_word(std::string_view& text) {
  text = trim(text);
  std::size_t end = 0;
  while (end < text.size() && in_word(text[end])) ++end;
  const std::string_view word = text.substr(0, end);
  text = trim(text.substr(end));
  return word;
}

// Whether a statement declares something of these types and says nothing more.
bool leaves_no_value(std::string_view statement) {
  const std::string_view type = take_word(statement);
  if (std::find(std::begin(bare_types), std::end(bare_types), type) == std::end(bare_types)) return false;
  if (statement.starts_with('<')) statement.remove_prefix(std::min(statement.rfind('>') + 1, statement.size()));
  return !take_word(statement).empty() && statement.empty();
}

bool opens_type(std::string_view head) {
  if (contains(head, "(")) return false;
  for (const char* word : {"struct", "class", "union", "enum", "namespace"})
    if (contains(head, word)) return true;
  return false;
}

// The statements of functions that leave something without a value, by the lines where they stand.
std::string bare_locals(std::string_view source) {
  std::string found, statement;
  std::vector<bool> in_function;
  int line = 1;
  for (std::size_t i = 0; i < source.size(); ++i) {
    const char c = source[i];
    if (c == '\n') ++line;
    if (source.substr(i).starts_with("//")) {
      i = std::min(source.find('\n', i), source.size()) - 1;
    } else if (c == '"' || (c == '\'' && !(i && in_word(source[i - 1])))) {
      while (++i < source.size() && source[i] != c) i += source[i] == '\\';
    } else if (c == '{' || c == '}' || c == ';') {
      const bool inside = !in_function.empty() && in_function.back();
      if (c == ';' && inside && leaves_no_value(statement)) found += cat(line, ": ", trim(statement), "; ");
      if (c == '{') in_function.push_back(!opens_type(statement));
      if (c == '}' && !in_function.empty()) in_function.pop_back();
      statement.clear();
    } else {
      statement += c;
    }
  }
  return found;
}

template <class F> void each_source(F f) {
  using Walk = std::filesystem::recursive_directory_iterator;
  for (const char* folder : {"engine", "builtin", "games", "app"})
    for (Walk entry(folder); entry != Walk(); ++entry) {
      const std::string path = entry->path().string();
      if (path.ends_with("/locale")) entry.disable_recursion_pending();  // one comes and goes with another test
      if (path.ends_with(".cpp") || path.ends_with(".h")) f(path, *read_file(path));
    }
}

// From the bottom to the top.
constexpr std::string_view engine_folders[] = {
    "base", "defs", "items", "world", "objects", "client", "server", "mapgen", "menu", "terminal", "testing"};
std::ptrdiff_t height_of(std::string_view path) {
  path.remove_prefix(std::string_view("engine/").size());
  return std::ranges::find(engine_folders, path.substr(0, path.find('/'))) - std::begin(engine_folders);
}

bool may_include(std::string_view path, std::string_view header) {
  const std::string_view folder = header.substr(0, header.rfind('/'));
  if (header.ends_with("/parts.h")) return contains(path, cat("/", folder, "/"));  // private to its module
  if (header.starts_with("games/")) return path.starts_with("app/");               // a game finds its own files
  const bool is_of_game = !path.starts_with("engine/") || contains(path, "/games/");
  if (is_of_game || path.ends_with("_test.cpp")) return true;
  return header.starts_with("engine/") && height_of(header) <= height_of(path);
}

const Test includes{
    "folders of the engine use those above them, games only themselves, modules no private parts of others", [] {
      CHECK(!may_include("engine/items/stack.cpp", "engine/world/map.h"));
      CHECK(!may_include("games/a/mods/b/b.cpp", "c/parts.h") && may_include("games/a/mods/c/d/c.cpp", "c/parts.h"));
      each_source([](const std::string& path, const std::string& source) {
        constexpr std::string_view include = "\n#include \"";
        for (std::size_t at = source.find(include); at != source.npos; at = source.find(include, at + 1)) {
          const std::size_t begin = at + include.size();
          const std::string header = source.substr(begin, source.find('"', begin) - begin);
          if (!may_include(path, header)) SAME(path, cat("not including ", header));
        }
      });
    }};

const Test bare{
    "no local is left without a value", [] {
      SAME(bare_locals("struct A { Name a; void f() {\n  Name b{}; List<Name> c;\n  Name d; d = \"Name e;\"; } };"),
          "2: List<Name> c; 3: Name d; ");
      int files = 0;
      each_source([&](const std::string& path, const std::string& source) {
        ++files;
        if (const std::string found = bare_locals(source); !found.empty()) SAME(cat(path, ":", found), path);
      });
      CHECK(files > 500);
    }};

}  // namespace
}  // namespace engine
