// Building, cutting and colouring texts, and translating them.
#pragma once
#include <optional>
#include <source_location>
#include <string>
#include <string_view>
#include <vector>
#include "engine/base/name.h"
#include "engine/base/vec.h"

namespace engine {

// What cat() and the log lines are made of. Numbers in their shortest form, at most 14 significant digits.
class Piece {
 public:
  Piece(const char* text) : text_(text) {}
  Piece(std::string_view text) : text_(text) {}
  Piece(const std::string& text) : text_(text) {}
  Piece(Text text) : text_(text) {}
  Piece(Name name) : text_(name.text()) {}
  Piece(char c) : text_(own_, 1) { own_[0] = c; }
  Piece(bool yes) : text_(yes ? "true" : "false") {}
  Piece(double number);
  Piece(int number) : Piece(static_cast<long long>(number)) {}
  Piece(unsigned number) : Piece(static_cast<long long>(number)) {}
  Piece(long number) : Piece(static_cast<long long>(number)) {}
  Piece(unsigned long number) : Piece(static_cast<long long>(number)) {}
  Piece(long long number);
  Piece(Pos pos);  // "(1,2,3)"
  Piece(Vec pos);
  Piece(const Piece&) = delete;
  std::string_view view() const { return text_; }

 private:
  std::string_view text_;
  char own_[72];  // room for a Vec; no std::string, so that a call costs little code
};
std::string cat_pieces(const Piece* const* pieces, std::size_t count);
template <class... P> std::string cat(const P&... p) {
  return [](const auto&... piece) {
    const Piece* const all[] = {&piece..., nullptr};
    return cat_pieces(all, sizeof...(piece));
  }(static_cast<const Piece&>(Piece(p))...);
}

std::string number_text(double number);
// Takes surrounding blanks; nothing when the text is no finite number.
std::optional<double> read_number(std::string_view text);
std::optional<long long> read_whole(std::string_view text);

std::string_view trim(std::string_view text);
std::vector<std::string> split(std::string_view text, std::string_view separator, bool keep_empty = false);
std::string join(const std::vector<std::string>& parts, std::string_view separator);
std::string replace_all(std::string text, std::string_view what, std::string_view with);
std::string lower(std::string text);  // ASCII letters only
std::string upper(std::string text);
bool contains(std::string_view text, std::string_view part);
void add_character(std::string& to, char32_t character);  // as UTF-8
// The first n bytes, cut back to a whole character.
std::string cut_text(std::string_view text, std::size_t bytes);

// A text that each player reads in their own language; its domain is the folder of the calling file. "@1" to "@9"
// (or "$1" to "$9") stand for the arguments, "@@" for "@". Source text and arguments stay inside, so that a search
// finds them.
struct Source {
  Source(const char* text, std::source_location where = std::source_location::current()) : text(text), where(where) {}
  const char* text;
  std::source_location where;
};
Text S(Source text) noexcept;
std::string translated(const Source& text, const Piece* const* arguments, std::size_t count);
template <class... P>
requires(sizeof...(P) > 0) std::string S(Source text, const P&... p) {
  return [&](const auto&... piece) {
    const Piece* const all[] = {&piece...};
    return translated(text, all, sizeof...(piece));
  }(static_cast<const Piece&>(Piece(p))...);
}
// The source text where no translation is known. They lie in the folder of the domain, in locale/DOMAIN.LANGUAGE.txt:
// lines "source = translation", in which \n, \= and \\ stand for a line break, "=" and a backslash.
std::string translate(std::string_view text, std::string_view language);
std::string plain_text(std::string_view text);  // untranslated, without colours
// What somebody typed, without the control characters that would steer the text around it.
std::string typed_text(std::string_view text);
// The same in one line, for what others read: a second one could look like the line of somebody else.
std::string typed_line(std::string_view text);

// Colours are "#RRGGBB", "#RGB", "#RRGGBBAA" or names.
std::string color_escape(std::string_view color);                    // "" for no colour
std::string colored(std::string_view color, std::string_view text);  // every line of it; back to white at its end
std::string strip_colors(std::string_view text);
std::string tell_red(std::string_view text, std::string_view words);  // which then stand behind all that is red
std::optional<std::uint32_t> read_color(std::string_view color);      // 0xAARRGGBB
std::string color_text(std::uint32_t argb);                           // "#RRGGBB", or with alpha when it isn't full

std::string sha1(std::string_view bytes);  // 40 hexadecimal digits

}  // namespace engine
