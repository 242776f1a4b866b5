// Serialised tables: return {1,"two",{x=3},["a b"]=true}
#include <charconv>
#include <cmath>
#include <limits>
#include "engine/base/log.h"
#include "engine/base/open_tables.h"

namespace engine {
namespace {

// Bounds the recursion of write() and Reader alike. Both count the outermost table as 0 and its
// items as 1, so what one accepts isn't too deep for the other.
constexpr int deepest = 200;
constexpr std::size_t longest = 16 << 20;
constexpr double infinity = std::numeric_limits<double>::infinity();

bool begins_word(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; }
bool is_digit(char c) { return c >= '0' && c <= '9'; }
bool is_word(std::string_view text) {
  // Tells whether a key can stand bare, as in {x=3}. Others, such as "a b" or "2x", need brackets
  // and quotes.
  if (text.empty() || !begins_word(text[0]) || text == "true" || text == "false" || text == "nil") return false;
  for (char c : text)
    if (!begins_word(c) && !is_digit(c)) return false;
  return true;
}

void write_text(std::string& to, std::string_view text) {
  const auto is_plain = [](char c) {
    return c != '"' && c != '\\' && c != 127 && static_cast<unsigned char>(c) >= ' ';
  };
  to += '"';
  // Copies runs of plain characters at once; the loop's own step then passes the escaped one.
  // Bytes above 127 count as plain, so UTF-8 stays as it is.
  for (const char *at = text.data(), *end = at + text.size(); at < end; ++at) {
    const char* begin = at;
    while (at < end && is_plain(*at)) ++at;
    to.append(begin, at);
    if (at == end) break;
    const unsigned char n = static_cast<unsigned char>(*at);
    to += '\\';
    // Other bytes get three digits, even small ones: byte 7 before a "1" becomes \0071, where \71
    // would read as byte 71.
    if (*at == '\n') to += 'n';
    else if (*at == '"' || *at == '\\') to += *at;
    else
      to += {static_cast<char>('0' + n / 100), static_cast<char>('0' + n / 10 % 10), static_cast<char>('0' + n % 10)};
  }
  to += '"';
}

// The shortest digits that read back as the same number.
void write_number(std::string& to, double number) {
  // Infinity and NaN have no digits; they are written as divisions, which Reader::number() knows.
  if (std::isnan(number)) to += "0/0";
  else if (std::isinf(number)) to += number > 0 ? "1/0" : "-1/0";
  else {
    char digits[32];
    to.append(digits, std::to_chars(digits, digits + sizeof digits, number).ptr);
  }
}

bool write(std::string& to, const Value& value, int depth) {
  if (depth > deepest || to.size() > longest) return false;
  switch (value.kind()) {
    case Value::Kind::nothing: to += "nil"; return true;
    case Value::Kind::flag: to += value.flag() ? "true" : "false"; return true;
    case Value::Kind::number: write_number(to, value.number()); return true;
    case Value::Kind::text: write_text(to, value.text()); return true;
    case Value::Kind::table: break;
  }
  to += '{';
  // The key that an entry without one would get on reading. Keys 1, 2 and 4 give {a,b,[4]=c}: the
  // third is out of turn and doesn't move the count.
  double next = 1;
  for (const auto& [key, item] : value.entries()) {
    // Only a table just opened ends in a bare brace here, since texts end in a quote and inner
    // tables in a closing brace.
    if (to.back() != '{') to += ',';
    if (key.number() == next) {
      ++next;
    } else if (is_word(key.text())) {
      to += key.text();
      to += '=';
    } else {
      to += '[';
      // The answer can be dropped: a key that is no table fails only by length, and then the item
      // below fails too.
      write(to, key, depth);
      to += "]=";
    }
    if (!write(to, item, depth + 1)) return false;
  }
  to += '}';
  return true;
}

// Every function that reads a part moves `at_` behind it, or answers false.
class Reader {
 public:
  explicit Reader(std::string_view text) : at_(text.data()), end_(at_ + text.size()) {}

  bool whole(Value& value) {
    if (!word("return") || !item(value, 0)) return false;
    take_next(';');
    skip();
    return at_ == end_;
  }
  bool bare_entries(Value& value) { return entries(value, 0) && at_ == end_; }

 private:
  bool at(char c) const { return at_ < end_ && *at_ == c; }
  bool take(char c) {
    if (!at(c)) return false;
    ++at_;
    return true;
  }
  bool take_next(char c) {
    skip();
    return take(c);
  }
  std::string_view rest() const { return {at_, static_cast<std::size_t>(end_ - at_)}; }

  // Blanks and comments.
  void skip() {
    // Goes round until neither blanks nor a comment follow.
    for (;;) {
      while (at_ < end_ && (*at_ == ' ' || (*at_ >= '\t' && *at_ <= '\r'))) ++at_;
      if (!rest().starts_with("--")) return;
      at_ += 2;
      std::string comment;
      // When no long text follows, at_ is back behind the dashes, and the comment ends with its
      // line.
      if (long_text(comment)) continue;
      while (at_ < end_ && *at_ != '\n') ++at_;
    }
  }
  // Passes blanks, then answers "" without moving further when no word begins there.
  std::string_view next_word() {
    skip();
    const char* begin = at_;
    if (at_ < end_ && begins_word(*at_))
      while (at_ < end_ && (begins_word(*at_) || is_digit(*at_))) ++at_;
    return {begin, static_cast<std::size_t>(at_ - begin)};
  }
  bool word(std::string_view expected) { return next_word() == expected; }

  bool item(Value& value, int depth) {
    skip();
    // The test for the end also lets the code below look at *at_.
    if (depth > deepest || at_ == end_) return false;
    if (take('{')) return entries(value, depth + 1) && take('}');
    if (at('"') || at('\'') || at('[')) {
      std::string text;
      if (!(at('[') ? long_text(text) : quoted(text))) return false;
      value = std::move(text);
      return true;
    }
    if (!begins_word(*at_)) return number(value);
    const std::string_view name = next_word();
    if (name == "math" && rest().starts_with(".huge")) {
      // next_word() stopped at the dot; these are the five characters of ".huge".
      at_ += 5;
      value = infinity;
    } else if (name == "true" || name == "false") value = name == "true";
    else return name == "nil";
    return true;
  }

  // Up to the brace or the end of the text.
  bool entries(Value& table, int depth) {
    // While {1,{2,3}} is read, open_ holds 1, 2 and 3 before the inner brace; end() makes a table
    // of 2 and 3, and this is then added behind 1.
    const std::size_t first = open_.begin();
    double next = 1;
    for (skip(); at_ < end_ && !at('}'); skip()) {
      Value key, value;
      const char* begin = at_;
      // A second bracket or "=" means a long text such as [[a]], which is a value; at_ then goes
      // back to `begin`.
      if (take('[') && !at('[') && !at('=')) {
        if (!item(key, depth) || !take_next(']') || !take_next('=') || !key || key.is_table()) return false;
      } else {
        at_ = begin;
        const std::string_view name = next_word();
        skip();
        if (!name.empty() && take('=')) key = key_of(name);
        else {
          // The word was no key but perhaps a value, such as true, so it is read again by item().
          // A nil uses up its number too: in {nil,5} the 5 has key 2.
          at_ = begin;
          key = next++;
        }
      }
      if (!item(value, depth)) return false;
      open_.add(std::move(key), std::move(value));
      skip();
      // {1,} passes, {1 2} doesn't.
      if (!take(',') && !take(';') && at_ < end_ && !at('}')) return false;
    }
    table = open_.end(first);
    return true;
  }

  // Many tables have the same keys: they share one text.
  const Value& key_of(std::string_view name) {
    // A small cache, picked by length, first and last character: "x" falls on (1 + 360 + 600) % 32
    // = 1. Another name in the same place replaces the old one. `name` must not be empty.
    const std::size_t first = static_cast<unsigned char>(name.front()), last = static_cast<unsigned char>(name.back());
    Value& known = keys_[(name.size() + 3 * first + 5 * last) % std::size(keys_)];
    if (known.text() != name) known = name;
    return known;
  }

  bool number(Value& value) {
    double sign = 1;
    while (take('-')) {
      sign = -sign;
      skip();
    }
    double number = 0;
    const bool hexadecimal = rest().starts_with("0x") || rest().starts_with("0X");
    // from_chars would also take "inf", "nan" or a sign of its own, so a digit or dot is demanded
    // first.
    if (at_ == end_ || !(is_digit(*at_) || *at_ == '.')) return false;
    const auto format = hexadecimal ? std::chars_format::hex : std::chars_format::general;
    // from_chars knows no "0x"; it starts behind it.
    const auto [end, error] = std::from_chars(at_ + 2 * hexadecimal, end_, number, format);
    if (error == std::errc::invalid_argument) return false;
    if (error == std::errc::result_out_of_range) number = infinity;
    at_ = end;
    // Refuses numbers that run on, such as 3x or 1.2.3.
    if (at_ < end_ && (begins_word(*at_) || *at_ == '.')) return false;
    skip();
    if (take('/')) {  // how infinity is written
      skip();
      // Only a lone 0 may follow: 1/0 is infinity, 0/0 is NaN, and 5/2 or 1/05 is refused. The
      // sign comes in below, so -1/0 works too.
      if (!take('0') || (at_ < end_ && (begins_word(*at_) || is_digit(*at_) || *at_ == '.'))) return false;
      number = number == 0 ? std::numeric_limits<double>::quiet_NaN() : infinity;
    }
    value = sign * number;
    return true;
  }

  bool quoted(std::string& text) {
    const char quote = *at_++;
    for (;;) {
      const char* begin = at_;
      while (at_ < end_ && *at_ != quote && *at_ != '\\') ++at_;
      text.append(begin, at_);
      if (take(quote)) return true;
      // at_ is at a backslash or the end. A text never closed stops here, as does a backslash with
      // nothing behind it.
      if (end_ - at_ < 2) return false;
      ++at_;
      const char c = *at_++;
      // The two run in step: the place of a letter in the first is that of its character in the
      // second. A real line break after a backslash stands for itself.
      constexpr std::string_view short_names = "ntrabfv\n", meant = "\n\t\r\a\b\f\v\n";
      if (is_digit(c)) {
        int n = c - '0';
        // Takes three digits at most, so \0071 is byte 7 and then "1".
        for (int i = 0; i < 2 && at_ < end_ && is_digit(*at_); ++i) n = 10 * n + *at_++ - '0';
        if (n > 255) return false;
        text += static_cast<char>(n);
      } else if (c == 'x') {
        unsigned char n = 0;
        // Both digits must have been used: \x4 before a quote fails.
        if (end_ - at_ < 2 || std::from_chars(at_, at_ + 2, n, 16).ptr != at_ + 2) return false;
        text += static_cast<char>(n);
        at_ += 2;
      } else if (const std::size_t named = short_names.find(c); named != short_names.npos) {
        text += meant[named];
      } else if (c == quote || c == '\\' || c == '"' || c == '\'') {
        text += c;
      } else {
        return false;
      }
    }
  }

  // [[text]] or [==[text]==]; its first line break doesn't count.
  bool long_text(std::string& text) {
    const char* begin = at_;
    std::string closing = "]";
    if (!take('[')) return false;
    while (take('=')) closing += '=';
    closing += ']';
    // [==[a]]b]==] gives a]]b, as only "]==]" closes it. Without a second bracket or the closing,
    // at_ goes back, which skip() relies on to try a plain comment.
    const std::size_t length = take('[') ? rest().find(closing) : std::string_view::npos;
    if (length == std::string_view::npos) {
      at_ = begin;
      return false;
    }
    text = rest().substr(0, length);
    if (text.starts_with('\n')) text.erase(0, 1);
    at_ += length + closing.size();
    return true;
  }

  const char* at_;
  const char* end_;
  OpenTables open_;
  Value keys_[32];
};

// Like write(), but for reading by eye: with spaces, and with {...} below 20 levels instead of
// failing. Such a shortened text can't be read back.
void dump_into(std::string& to, const Value& value, int depth) {
  if (!value.is_table()) {
    write(to, value, 0);
    return;
  }
  if (depth > 20) {
    to += "{...}";
    return;
  }
  to += '{';
  double next = 1;
  for (const auto& [key, item] : value.entries()) {
    if (to.back() != '{') to += ", ";
    if (key.number() == next) ++next;
    else if (is_word(key.text())) {
      to += key.text();
      to += " = ";
    } else {
      to += '[';
      write(to, key, 0);
      to += "] = ";
    }
    dump_into(to, item, depth + 1);
  }
  to += '}';
}

}  // namespace

std::string serialize(const Value& value) {
  thread_local std::string text;  // keeps its room from call to call
  text = "return ";
  // write() looks at the length only before each value, so the last one may still have gone beyond
  // it.
  if (write(text, value, 0) && text.size() <= longest) return text;
  log_error("A table is too deep or too long to be stored");
  return "";
}

Value deserialize(std::string_view text) {
  Value value;
  // Nothing may stand before "return", not even a blank. `value` may be filled although the rest
  // was refused, hence the fresh Value().
  return text.size() <= longest && text.starts_with("return") && Reader(text).whole(value) ? value : Value();
}
Value deserialize_entries(std::string_view text) {
  Value value;
  // Takes entries without braces around them, such as 1,x=3. A stray closing brace ends the
  // entries before the text does and is refused.
  return text.size() <= longest && Reader(text).bare_entries(value) ? value : Value();
}

std::string dump(const Value& value) {
  std::string text;
  dump_into(text, value, 0);
  return text;
}

}  // namespace engine
