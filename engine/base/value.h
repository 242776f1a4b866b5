// Data of any shape: what serialised tables and JSON hold.
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>
#include "engine/base/name.h"
#include "engine/base/vec.h"

namespace engine {

// Nothing, a flag, a number, a text or a table. A table keeps its entries in the order in which they were added; the
// keys 1, 2, 3, ... make it a list.
class Value {
 public:
  enum class Kind : unsigned char { nothing, flag, number, text, table };
  using Entry = std::pair<Value, Value>;

  Value() : kind_(Kind::nothing), is_{} {}
  Value(bool flag) : kind_(Kind::flag), is_{.number = flag ? 1.0 : 0.0} {}
  Value(int number) : Value(static_cast<double>(number)) {}
  Value(long number) : Value(static_cast<double>(number)) {}
  Value(long long number) : Value(static_cast<double>(number)) {}
  Value(unsigned number) : Value(static_cast<double>(number)) {}
  Value(unsigned long number) : Value(static_cast<double>(number)) {}
  Value(double number) : kind_(Kind::number), is_{.number = number} {}
  Value(const char* text) : Value(std::string(text)) {}
  Value(std::string_view text) : Value(std::string(text)) {}
  Value(std::string text);
  Value(Name name) : Value(name.str()) {}
  Value(Vec pos);  // a table with x, y and z
  Value(Pos pos) : Value(Vec(pos)) {}
  static Value table(std::vector<Entry> entries = {});  // of entries with one key the last one counts
  static Value list(std::vector<Value> items);

  Value(const Value& other) : kind_(other.kind_), is_(other.is_) {
    if (kind_ >= Kind::text) hold();
  }
  Value(Value&& other) noexcept : kind_(std::exchange(other.kind_, Kind::nothing)), is_(other.is_) {}
  Value& operator=(Value other) noexcept {
    std::swap(kind_, other.kind_);
    std::swap(is_, other.is_);
    return *this;
  }
  ~Value() {
    if (kind_ >= Kind::text) let_go();
  }

  Kind kind() const { return kind_; }
  explicit operator bool() const { return kind_ != Kind::nothing; }  // false only for nothing
  bool is_table() const { return kind_ == Kind::table; }

  // What it holds, else the given answer.
  bool flag(bool otherwise = false) const { return kind_ == Kind::flag ? is_.number != 0 : otherwise; }
  double number(double otherwise = 0) const { return kind_ == Kind::number ? is_.number : otherwise; }
  int whole(int otherwise = 0) const;  // cut to the range of int
  const std::string& text() const;     // "" when it is no text
  std::string text_or(std::string_view otherwise) const {
    return kind_ == Kind::text ? text() : std::string(otherwise);
  }

  std::optional<Vec> pos() const;  // of a table with x, y and z, all of them finite

  // Entries of a table; keys are texts, numbers and flags. Reading gives nothing where there is none; setting makes a
  // table of it, and a nothing removes.
  const Value& operator[](const Value& key) const;
  Value& set(const Value& key, Value value);
  Value& add(Value item) { return set(static_cast<double>(size() + 1), std::move(item)); }
  std::size_t size() const;  // length of the list part
  const std::vector<Entry>& entries() const;

  friend bool operator==(const Value& a, const Value& b);  // tables: the same entries in any order

 private:
  // Texts and tables are shared by copies; a table with other owners is copied before it changes. None: empty.
  struct Shared;
  struct Words;
  struct Table;
  void hold() const;
  void let_go() const;
  const Table* entries_of() const;
  Kind kind_;
  union {
    double number;
    Shared* shared;
  } is_;
};

// A text that begins with "return". The reader takes data only and runs nothing; nothing when it can't be read. Both
// refuse what is nested more than 200 deep or longer than 16 MB.
std::string serialize(const Value& value);
Value deserialize(std::string_view text);
Value deserialize_entries(std::string_view text);  // those of one table, without "return" and braces

std::string write_json(const Value& value, bool pretty = false);  // an empty table becomes {}
Value read_json(std::string_view text);                           // nothing when it can't be read; null is nothing too

std::string dump(const Value& value);  // for log lines

}  // namespace engine
