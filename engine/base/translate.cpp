// Translated texts: "\x0e" domain "\x1f" source "\x1f" first argument ... "\x0f". Arguments may be such texts again.
#include <algorithm>
#include <unordered_map>
#include <cstdlib>
#include "engine/base/files.h"
#include "engine/base/settings.h"
#include "engine/base/text.h"
#include "engine/base/translate.h"

namespace engine {
namespace {

constexpr char begins = '\x0e', next_part = '\x1f', ends = '\x0f';
constexpr char marks[] = {begins, next_part, ends, 0};

using Catalogue = std::unordered_map<std::string, std::string>;

// Files of the program, not of a game, so they stay read.
struct Translations {
  std::unordered_map<std::string, std::string> folders;  // by domain
  std::unordered_map<std::string, Catalogue> read;       // by path
};
Translations& translations() {
  static Translations* t = new Translations;
  return *t;
}

std::string_view domain_of(const Source& source) {
  const std::string_view folder = module_folder_of(source.where.file_name());
  const std::string_view domain = folder.substr(folder.rfind('/') + 1);
  std::string& known = translations().folders[std::string(domain)];
  if (known != folder) known = folder;
  return domain;
}

// A text from outside may hold marks that don't belong together; they would tear the text around it apart.
bool is_whole(std::string_view text) {
  int depth = 0;
  for (std::size_t at = text.find_first_of(marks); at != text.npos; at = text.find_first_of(marks, at + 1)) {
    depth += text[at] == begins ? 1 : text[at] == ends ? -1 : 0;
    if (depth < 0 || (depth == 0 && text[at] == next_part)) return false;
  }
  return depth == 0;
}

std::string unescaped(std::string_view text) {
  std::string plain;
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '\\' && i + 1 < text.size()) plain += text[++i] == 'n' ? '\n' : text[i];
    else plain += text[i];
  }
  return plain;
}

Catalogue read_catalogue(const std::string& path) {
  Catalogue known;
  for (std::string_view line : split(read_file(path).value_or(""), "\n")) {
    if (line.ends_with('\r')) line.remove_suffix(1);
    const std::size_t middle = line.find(" = ");
    if (line.starts_with('#') || middle == line.npos) continue;
    std::string translation = unescaped(line.substr(middle + 3));
    if (!translation.empty()) known[unescaped(line.substr(0, middle))] = std::move(translation);
  }
  return known;
}

bool is_language(std::string_view code) {
  return !code.empty() && code.size() <= 16 && std::ranges::all_of(code, [](char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '-';
  });
}

// In the language itself, else in the one that it is a kind of: "de" for "de_AT".
const std::string* find_translation(const std::string& domain, const std::string& source, std::string_view language) {
  Translations& all = translations();
  const auto folder = all.folders.find(domain);
  if (folder == all.folders.end()) return nullptr;
  while (is_language(language)) {
    const std::string path = cat(project_folder(), "/", folder->second, "/locale/", domain, ".", language, ".txt");
    auto known = all.read.find(path);
    if (known == all.read.end()) known = all.read.emplace(path, read_catalogue(path)).first;
    const auto found = known->second.find(source);
    if (found != known->second.end()) return &found->second;
    const std::size_t kind = language.find_last_of("_-");
    language = language.substr(0, kind == language.npos ? 0 : kind);
  }
  return nullptr;
}

class Translator {
 public:
  explicit Translator(std::string_view language) : language_(language) {}

  // Reads up to the mark that ends this part, or to the end of the text, and moves `text` there.
  std::string part(std::string_view& text, int depth = 0) {
    std::string result;
    for (;;) {
      const std::size_t at = std::min(text.find_first_of(marks), text.size());
      result += text.substr(0, at);
      text.remove_prefix(at);
      if (text.empty() || (depth > 0 && text[0] != begins)) return result;
      const bool nested = text[0] == begins && depth < 50;
      text.remove_prefix(1);
      if (nested) result += inside(text, depth + 1);  // else a mark that belongs to nothing
    }
  }

 private:
  std::string inside(std::string_view& text, int depth) {
    std::vector<std::string> parts{part(text, depth)};
    while (text.starts_with(next_part)) {
      text.remove_prefix(1);
      parts.push_back(part(text, depth));
    }
    if (!text.empty()) text.remove_prefix(1);
    if (parts.size() < 2) return "";
    const std::string* translation = find_translation(parts[0], parts[1], language_);
    return filled_in(translation ? *translation : parts[1], parts);
  }

  // The arguments are the parts behind domain and source.
  std::string filled_in(std::string_view text, const std::vector<std::string>& parts) {
    std::string full;
    for (std::size_t i = 0; i < text.size(); ++i) {
      const char next = (text[i] == '@' || text[i] == '$') && i + 1 < text.size() ? text[i + 1] : 0;
      const std::size_t part = next >= '1' && next <= '9' ? static_cast<std::size_t>(next - '1') + 2 : parts.size();
      if (part < parts.size()) {
        if (parts[part].size() <= room_) {
          full += parts[part];
          room_ -= parts[part].size();
        }
        ++i;
      } else {
        full += text[i];
        i += text[i] == '@' && next == '@';
      }
    }
    return full;
  }

  std::string_view language_;
  std::size_t room_ = 1 << 20;  // for arguments: repeated inside each other they would soon fill the memory
};

// How many bytes the character takes that begins here; 0 when they are no UTF-8.
std::size_t character_size(std::string_view text) {
  const auto byte = [&](std::size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u; };
  const unsigned first = byte(0), second = byte(1);
  if (first < 0x80) return 1;
  const std::size_t size = first < 0xC2 ? 0 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : first < 0xF5 ? 4 : 0;
  for (std::size_t i = 1; i < size; ++i)
    if ((byte(i) & 0xC0) != 0x80) return 0;
  const bool too_long = (first == 0xE0 && second < 0xA0) || (first == 0xF0 && second < 0x90);
  const bool no_character = (first == 0xED && second >= 0xA0) || (first == 0xF4 && second >= 0x90);
  return too_long || no_character ? 0 : size;
}

// Terminals obey U+0080 to U+009F as well: U+009B is the same as ESC and "[". U+202A to U+202E and U+2066 to U+2069
// turn the direction of writing, so that what stands there is read as something else.
bool is_control(std::string_view character) {
  const auto first = static_cast<unsigned char>(character[0]);
  if (character.size() == 2) return first == 0xC2 && static_cast<unsigned char>(character[1]) < 0xA0;
  if (character.size() == 3)
    return (character >= "\u202A" && character <= "\u202E") || (character >= "\u2066" && character <= "\u2069");
  return first == 0x7F || (first < ' ' && first != '\n' && first != '\t');
}

}  // namespace

std::string text_of_folder(const std::string& folder, std::string_view text) {
  const std::string domain = folder.substr(folder.rfind('/') + 1);
  translations().folders[domain] = folder;
  return is_whole(text) ? cat(begins, domain, next_part, text, ends) : std::string(text);
}

std::string own_language() {
  if (std::string chosen = settings().text("language"); !chosen.empty()) return chosen;
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (const char* language = std::getenv(variable); language && *language)
      return {language, std::strcspn(language, ".@")};
  return "";
}

Text S(Source text) noexcept { return translated(text, nullptr, 0); }

std::string translated(const Source& text, const Piece* const* arguments, std::size_t count) {
  std::string whole = cat(begins, domain_of(text), next_part, text.text);
  for (std::size_t i = 0; i < count; ++i) {
    whole += next_part;
    const std::string_view argument = arguments[i]->view();
    whole += is_whole(argument) ? std::string(argument) : typed_text(argument);
  }
  return whole += ends;
}

std::string translate(std::string_view text, std::string_view language) {
  if (text.find_first_of(marks) == text.npos) return std::string(text);
  return Translator(language).part(text);
}
std::string typed_text(std::string_view text) {
  std::string typed;
  while (!text.empty()) {
    const std::size_t size = character_size(text);
    if (size && !is_control(text.substr(0, size))) typed += text.substr(0, size);
    text.remove_prefix(std::max<std::size_t>(size, 1));
  }
  return typed;
}
std::string typed_line(std::string_view text) { return replace_all(typed_text(text), "\n", " "); }
std::string plain_text(std::string_view text) { return strip_colors(translate(text, "")); }

}  // namespace engine
