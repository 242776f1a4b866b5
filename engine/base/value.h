// Data of any shape: what serialised tables and JSON hold.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// Nothing, a flag, a number, a text or a table. A table keeps its entries in the order in which they were added; the
// keys 1, 2, 3, ... make it a list.
class Value {
 public:
  enum class Kind : unsigned char { nothing, flag, number, text, table };
  using Entry = std::pair<Value, Value>;

  Value() = default;
  Value(bool flag) : kind_(Kind::flag), number_(flag) {}
  Value(int number) : Value(static_cast<double>(number)) {}
  Value(long number) : Value(static_cast<double>(number)) {}
  Value(long long number) : Value(static_cast<double>(number)) {}
  Value(unsigned number) : Value(static_cast<double>(number)) {}
  Value(double number) : kind_(Kind::number), number_(number) {}
  Value(const char* text) : Value(std::string(text)) {}
  Value(std::string text) : kind_(Kind::text), text_(std::move(text)) {}
  static Value table(std::vector<Entry> entries = {});
  static Value list(std::vector<Value> items);

  Kind kind() const { return kind_; }
  explicit operator bool() const { return kind_ != Kind::nothing; }
  bool is_table() const { return kind_ == Kind::table; }

  // What it holds, else the given answer.
  bool flag(bool otherwise = false) const { return kind_ == Kind::flag ? number_ != 0 : otherwise; }
  double number(double otherwise = 0) const { return kind_ == Kind::number ? number_ : otherwise; }
  int whole(int otherwise = 0) const;  // cut to the range of int
  const std::string& text() const;     // "" when it is no text
  std::string text_or(std::string_view otherwise) const { return kind_ == Kind::text ? text_ : std::string(otherwise); }

  // Entries of a table. Reading gives nothing where there is none; setting makes a table of it and a nothing removes.
  const Value& operator[](const Value& key) const;
  Value& set(const Value& key, Value value);
  Value& add(Value item) { return set(static_cast<double>(size() + 1), std::move(item)); }
  std::size_t size() const;  // length of the list part
  const std::vector<Entry>& entries() const;

  friend bool operator==(const Value& a, const Value& b);  // tables: the same entries in any order

 private:
  Kind kind_ = Kind::nothing;
  double number_ = 0;
  std::string text_;
  struct Table;
  std::shared_ptr<const Table> table_;  // shared by copies, replaced when one changes
};

// A text that begins with "return". The reader takes data only and runs nothing; nothing when it can't be read.
std::string serialize(const Value& value);
std::optional<Value> deserialize(std::string_view text);

std::string write_json(const Value& value, bool pretty = false);
std::optional<Value> read_json(std::string_view text);  // null becomes nothing

std::string dump(const Value& value);  // for log lines

}  // namespace engine
