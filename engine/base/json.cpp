/*
 * Turns a Value into JSON and back. The writer calls itself for each table inside another. The
 * reader goes once through the text, item() and members() calling each other, and gathers the
 * entries of unfinished tables in open_. Text that breaks a rule gives an empty Value, and so does
 * a plain null, so callers can't tell these apart.
 */
#include <charconv>
#include <cmath>
#include <limits>
#include "engine/base/byte_order_mark.h"
#include "engine/base/open_tables.h"
#include "engine/base/text.h"

namespace engine {
namespace {

// Each level of a text takes stack while it is read; item() refuses deeper ones.
constexpr int deepest_json = 200;

void write_quoted(std::string& to, std::string_view text) {
  to += '"';
  for (char c : text) {
    if (c == '"' || c == '\\') {
      to += '\\';
      to += c;
    } else if (c == '\n') to += "\\n";
    else if (static_cast<unsigned char>(c) >= ' ') to += c;
    else {
      to += "\\u00";
      to += "0123456789abcdef"[c >> 4];
      to += "0123456789abcdef"[c & 15];
    }
  }
  to += '"';
}

void append_json(std::string& to, const Value& value, std::string indent, bool pretty) {
  char digits[32];
  switch (value.kind()) {
    case Value::Kind::nothing: to += "null"; return;
    case Value::Kind::flag: to += value.flag() ? "true" : "false"; return;
    case Value::Kind::text: write_quoted(to, value.text()); return;
    case Value::Kind::number:
      // JSON knows neither infinity nor NaN.
      if (std::isfinite(value.number()))
        to.append(digits, std::to_chars(digits, digits + sizeof digits, value.number()).ptr);
      else to += "null";
      return;
    case Value::Kind::table: break;
  }
  // A list needs size() to match the number of entries. An empty table is written as {}.
  const bool is_list = value.size() > 0 && value.size() == value.entries().size();
  if (pretty) indent += "  ";
  const std::string line = pretty ? "\n" + indent : "";
  to += is_list ? '[' : '{';
  for (std::size_t i = 0; i < value.entries().size(); ++i) {
    const auto& [key, item] = value.entries()[i];
    if (i > 0) to += ',';
    to += line;
    if (is_list) {
      // Asked for by number, so the order of entries() doesn't matter.
      append_json(to, value[static_cast<double>(i + 1)], indent, pretty);
      continue;
    }
    if (key.kind() == Value::Kind::text) write_quoted(to, key.text());
    else {
      // Names in JSON are always quoted: the key 2.5 becomes "2.5", and is text when read back.
      to += '"';
      append_json(to, key, indent, false);
      to += '"';
    }
    to += pretty ? ": " : ":";
    append_json(to, item, indent, pretty);
  }
  // The closing bracket stands one level further out, so two blanks are cut off.
  if (pretty && !value.entries().empty()) to += line.substr(0, line.size() - 2);
  to += is_list ? ']' : '}';
}

// Every function that reads a part moves `at_` behind it, or answers false.
class JsonReader {
 public:
  explicit JsonReader(std::string_view text) : at_(text.data()), end_(at_ + text.size()) {}
  bool whole(Value& value) {
    if (!item(value, 0)) return false;
    // Only blanks may follow: "1 2" is refused.
    skip();
    return at_ == end_;
  }

 private:
  void skip() {
    while (at_ < end_ && (*at_ == ' ' || *at_ == '\n' || *at_ == '\t' || *at_ == '\r')) ++at_;
  }
  // Skips blanks first, and passes over `text` only when it stands there, so that callers can try
  // one after the other.
  bool take(std::string_view text) {
    skip();
    if (!std::string_view(at_, static_cast<std::size_t>(end_ - at_)).starts_with(text)) return false;
    at_ += text.size();
    return true;
  }

  bool item(Value& value, int depth) {
    if (depth > deepest_json) return false;
    if (take("{")) return members(value, depth, "}");
    if (take("[")) return members(value, depth, "]");
    if (take("\"")) {
      std::string read;
      if (!text(read)) return false;
      value = std::move(read);
      return true;
    }
    if (take("true")) value = true;
    else if (take("false")) value = false;
    else return take("null") || number(value);
    return true;
  }

  // Reads objects and lists alike; `closing` tells which, and list items get the keys 1, 2, 3. An
  // inner table is ended before its entry is added here, so the entries from `first` on are those
  // of this table.
  bool members(Value& table, int depth, std::string_view closing) {
    const std::size_t first = open_.begin();
    double next = 1;
    for (bool more = !take(closing); more; more = !take(closing)) {
      // In "[1,]" the comma is taken, and then item() fails at the bracket.
      if (next > 1 && !take(",")) return false;
      Value key, value;
      std::string name;
      if (closing == "]") key = next;
      else if (take("\"") && text(name) && take(":")) key = std::move(name);
      else return false;
      ++next;
      if (!item(value, depth + 1)) return false;
      open_.add(std::move(key), std::move(value));
    }
    table = open_.end(first);
    return true;
  }

  bool number(Value& value) {
    double number = 0;
    // from_chars would also take "inf" and "nan". "-inf" gets past this test and fails at
    // isfinite.
    if (at_ == end_ || !(*at_ == '-' || (*at_ >= '0' && *at_ <= '9'))) return false;
    const auto [end, error] = std::from_chars(at_, end_, number);
    if (error != std::errc() || !std::isfinite(number)) return false;
    at_ = end;
    value = number;
    return true;
  }

  bool hexadecimal(unsigned& n) {
    // Fewer than four digits stop from_chars early, and the text is refused.
    if (end_ - at_ < 4 || std::from_chars(at_, at_ + 4, n, 16).ptr != at_ + 4) return false;
    at_ += 4;
    return true;
  }
  bool text(std::string& read) {
    for (;;) {
      const char* begin = at_;
      while (at_ < end_ && *at_ != '"' && *at_ != '\\') ++at_;
      read.append(begin, at_);
      if (end_ - at_ < 1) return false;
      if (*at_++ == '"') return true;
      if (at_ == end_) return false;
      const char c = *at_++;
      constexpr std::string_view named = "\"\\/bfnrt", meant = "\"\\/\b\f\n\r\t";
      unsigned n = 0, second = 0;
      if (const std::size_t i = named.find(c); i != named.npos) {
        read += meant[i];
      } else if (c == 'u' && hexadecimal(n)) {
        // A character beyond 16 bits comes as two halves.
        if (n >= 0xD800 && n < 0xDC00 && end_ - at_ >= 6 && at_[0] == '\\' && at_[1] == 'u') {
          at_ += 2;
          if (!hexadecimal(second) || second < 0xDC00 || second > 0xDFFF) return false;
          n = 0x10000 + ((n - 0xD800) << 10) + (second - 0xDC00);
        }
        // A half without its partner becomes the replacement character.
        add_character(read, n >= 0xD800 && n < 0xE000 ? 0xFFFD : n);
      } else {
        return false;
      }
    }
  }

  const char* at_;
  const char* end_;
  OpenTables open_;
};

}  // namespace

std::string write_json(const Value& value, bool pretty) {
  std::string text;
  append_json(text, value, "", pretty);
  return text;
}
Value read_json(std::string_view text) {
  Value value;
  // A failed reading may have filled `value` already, as "[1] x" does, so a new one is returned.
  return JsonReader(after_byte_order_mark(text)).whole(value) ? value : Value();
}

}  // namespace engine
