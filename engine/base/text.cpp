/*
 * Turns numbers and positions into text and back, and holds the helpers that search, cut, join and
 * encode texts. A Piece views its text or writes a number into its own buffer, and cat_pieces()
 * joins such views into one string. Reading is strict: a number counts only when the whole trimmed
 * text is one. Letters and blanks are told by their byte values, so no locale changes the results.
 */
#include "engine/base/text.h"
#include <openssl/sha.h>
#include <charconv>
#include <cstring>

namespace engine {
namespace {

bool is_blank(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }

char* write_number(char* to, double n) {
  // Whole numbers are written in full, without an exponent; below 1e18 they fit a long long.
  if (std::abs(n) < 1e18 && n == std::trunc(n)) return std::to_chars(to, to + 24, static_cast<long long>(n)).ptr;
  // Fourteen digits hide small rounding errors: 0.1 + 0.2 becomes "0.3".
  return std::to_chars(to, to + 24, n, std::chars_format::general, 14).ptr;
}
// At most 21 characters for each number and 4 for the signs around them make 67, within the 72 of
// own_.
char* write_pos(char* to, Vec v) {
  *to++ = '(';
  to = write_number(to, v.x);
  *to++ = ',';
  to = write_number(to, v.y);
  *to++ = ',';
  to = write_number(to, v.z);
  *to++ = ')';
  return to;
}

// The whole text, or nothing.
template <class T> std::optional<T> read_as(std::string_view text) {
  text = trim(text);
  // from_chars takes no plus sign. "+-5" keeps its plus and so fails.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  T value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // The number has to reach the end of the text: "1.5." is refused, as are empty and overflowing
  // texts.
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return value;
}

}  // namespace

// Members are set in the order of their declaration, text_ before own_, so own_ must stay without
// an initialiser: it would wipe out the digits just written.
Piece::Piece(double number) : text_(own_, static_cast<std::size_t>(write_number(own_, number) - own_)) {}
Piece::Piece(long long number)
    : text_(own_, static_cast<std::size_t>(std::to_chars(own_, own_ + 24, number).ptr - own_)) {}
Piece::Piece(Pos pos) : Piece(Vec(pos)) {}
Piece::Piece(Vec pos) : text_(own_, static_cast<std::size_t>(write_pos(own_, pos) - own_)) {}

std::string cat_pieces(const Piece* const* pieces, std::size_t count) {
  // Summed first, so that the room for the whole text is reserved once.
  std::size_t size = 0;
  for (std::size_t i = 0; i < count; ++i) size += pieces[i]->view().size();
  std::string all;
  all.reserve(size);
  for (std::size_t i = 0; i < count; ++i) all += pieces[i]->view();
  return all;
}

std::string number_text(double number) { return std::string(Piece(number).view()); }
std::optional<double> read_number(std::string_view text) {
  const auto number = read_as<double>(text);
  // from_chars also reads "inf" and "nan", which are no use as settings or positions.
  return number && std::isfinite(*number) ? number : std::nullopt;
}
std::optional<long long> read_whole(std::string_view text) { return read_as<long long>(text); }

std::string_view trim(std::string_view text) {
  while (!text.empty() && is_blank(text.front())) text.remove_prefix(1);
  while (!text.empty() && is_blank(text.back())) text.remove_suffix(1);
  return text;
}

std::vector<std::string> split(std::string_view text, std::string_view separator, bool keep_empty) {
  std::vector<std::string> parts;
  for (;;) {
    // An empty separator would be found again and again at the same place; the whole text is one
    // part instead.
    const std::size_t end = separator.empty() ? text.npos : text.find(separator);
    const std::string_view part = text.substr(0, end);
    // "a,,b" gives "a" and "b", and with keep_empty also the empty part between them.
    if (keep_empty || !part.empty()) parts.emplace_back(part);
    if (end == text.npos) return parts;
    text.remove_prefix(end + separator.size());
  }
}

std::string join(const std::vector<std::string>& parts, std::string_view separator) {
  std::string all;
  for (const std::string& part : parts) {
    // Compares addresses, not texts, so a later part that equals the first still gets its
    // separator.
    if (&part != &parts.front()) all += separator;
    all += part;
  }
  return all;
}

std::string replace_all(std::string text, std::string_view what, std::string_view with) {
  std::size_t at = what.empty() ? text.npos : text.find(what);
  if (at == text.npos) return text;
  std::string changed;
  std::size_t from = 0;
  for (; at != text.npos; at = text.find(what, from)) {
    changed.append(text, from, at - from) += with;
    // Goes on behind the match and never searches what was put in, so replacing "a" with "aa"
    // comes to an end.
    from = at + what.size();
  }
  return changed.append(text, from);
}

std::string lower(std::string text) {
  for (char& c : text)
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
  return text;
}
std::string upper(std::string text) {
  for (char& c : text)
    if (c >= 'a' && c <= 'z') c -= 'a' - 'A';
  return text;
}
bool contains(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

void add_character(std::string& to, char32_t c) {
  const auto rest = [&](int shift) { to += static_cast<char>(0x80 | (c >> shift & 63)); };
  if (c < 0x80) to += static_cast<char>(c);
  else if (c < 0x800) {
    to += static_cast<char>(0xC0 | c >> 6);
    rest(0);
  } else if (c < 0x10000) {
    // The first byte takes the top 4 bits and the two others 6 each: U+20AC becomes E2 82 AC.
    to += static_cast<char>(0xE0 | c >> 12);
    rest(6);
    rest(0);
  } else {
    to += static_cast<char>(0xF0 | (c >> 18 & 7));
    rest(12);
    rest(6);
    rest(0);
  }
}

std::string cut_text(std::string_view text, std::size_t bytes) {
  if (text.size() <= bytes) return std::string(text);
  std::size_t end = bytes;
  // text[end] is the first byte left out; a continuation byte there means that a character would
  // be split. "aé" has 3 bytes, and cut to 2 it gives "a".
  for (int i = 0; i < 3 && end > 0 && (text[end] & 0xC0) == 0x80; ++i) --end;  // a character has at most 4 bytes
  return std::string(text.substr(0, end));
}

std::string sha1(std::string_view bytes) {
  unsigned char sum[SHA_DIGEST_LENGTH];
  SHA1(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), sum);
  std::string text;
  for (unsigned char c : sum) {
    // The high half comes first, so the byte 0x0A gives "0a".
    text += "0123456789abcdef"[c >> 4];
    text += "0123456789abcdef"[c & 15];
  }
  return text;
}

}  // namespace engine
