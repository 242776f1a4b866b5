/*
 * Stores and looks up what a Value holds. Texts and tables sit in blocks that copies share and
 * count, and a null block stands for an empty one. Changes go through set, which first gives the
 * value a block of its own when others share it. In a table a numbered key is looked for at its
 * own place first, other keys by a scan or through hashed slots. Stored keys pass is_key and
 * stored values are never nothing, which comparison relies on.
 */
#include "engine/base/value.h"
#include <atomic>
#include <cmath>
#include <cstdint>
#include <functional>
#include <limits>

namespace engine {

struct Value::Shared {
  std::atomic<int> owners{1};
};
struct Value::Words : Shared {
  std::string text;
};

// Entries lie in the order in which they were added. A list has its number n at place n and is read there; all other
// keys are strays. Once there are many entries, `slots` is a hash table of the places of the strays.
struct Value::Table : Shared {
  static constexpr std::size_t few = 8, nowhere = static_cast<std::size_t>(-1);
  std::vector<Entry> entries;
  std::size_t listed = 0;  // the keys 1 to `listed` are there
  std::size_t strays = 0;
  std::vector<std::uint32_t> slots;  // place + 1, 0 = free

  Table() = default;
  Table(const Table& other)
      : Shared(), entries(other.entries), listed(other.listed), strays(other.strays), slots(other.slots) {}

  // Texts and flags give number 0 while the count here starts at 1, so they are strays wherever
  // they lie.
  bool is_stray(std::size_t place) const { return entries[place].first.number() != static_cast<double>(place + 1); }
  static std::size_t hash(const Value& key) {
    return key.kind_ == Kind::text ? std::hash<std::string>()(key.text()) : std::hash<double>()(key.is_.number);
  }

  std::size_t find(const Value& key) const {
    const double number = key.number();
    // Key 1.5 leads to place 0, where 1 may lie, and fails the comparison there. The range is
    // checked first because a huge number must not be cast or used as an index.
    if (number >= 1 && number <= static_cast<double>(entries.size())) {
      const std::size_t place = static_cast<std::size_t>(number) - 1;
      if (entries[place].first.number() == number) return place;
    }
    if (strays == 0) return nowhere;
    if (slots.empty()) {
      for (std::size_t i = 0; i < entries.size(); ++i)
        if (entries[i].first == key) return i;
      return nowhere;
    }
    // Probing ends because put leaves at least half of the slots free. Flag true and number 1
    // share a hash, but == compares kinds and the search goes on.
    for (std::size_t slot = hash(key);; ++slot) {
      const std::uint32_t place = slots[slot & (slots.size() - 1)];
      if (place == 0) return nowhere;
      if (entries[place - 1].first == key) return place - 1;
    }
  }

  void put(const Value& key, Value value) {
    const std::size_t place = find(key);
    if (place != nowhere) {
      entries[place].second = std::move(value);
      return;
    }
    // Worked out before the entry is added, as the key may lie in storage that moves. With 2 and 3
    // there already, adding 1 takes `listed` from 0 to 3.
    const bool lengthens = key.number() == static_cast<double>(listed + 1);
    entries.emplace_back(key, std::move(value));  // from here on the key may be gone: it may lie in this table
    const bool stray = is_stray(entries.size() - 1);
    strays += stray;
    if (strays > 0 && entries.size() > few) {
      // make_slots enters the new stray too. Nine strays get 64 slots, the first power of two not
      // below 36, and these last until the 33rd stray asks for 66.
      if (slots.size() < 2 * strays) make_slots();
      else if (stray) take_slot(entries.size() - 1);
    }
    while (lengthens && find(static_cast<double>(listed + 1)) != nowhere) ++listed;
  }

  void remove(const Value& key) {
    const std::size_t place = find(key);
    if (place == nowhere) return;
    const double number = key.number();
    // Removing 501 of 1000 leaves `listed` at 500 though the later keys stay. A key such as 2.5 is
    // no part of the list, hence the floor.
    const bool is_listed = number >= 1 && number <= static_cast<double>(listed) && number == std::floor(number);
    if (is_listed) listed = static_cast<std::size_t>(number) - 1;
    const bool only_the_last = place + 1 == entries.size() && !is_stray(place);
    entries.erase(entries.begin() + static_cast<std::ptrdiff_t>(place));
    if (only_the_last) return;
    // Everything behind the gap moved one place forward: without 1, the keys 2 and 3 lie at places
    // 0 and 1 and are strays.
    strays = 0;
    for (std::size_t i = 0; i < entries.size(); ++i) strays += is_stray(i);
    make_slots();
  }

  void make_slots() {
    slots.clear();
    if (strays == 0 || entries.size() <= few) return;
    // Must stay a power of two, because the size less 1 serves as the mask that wraps the probing
    // round.
    std::size_t room = 16;
    while (room < 4 * strays) room *= 2;
    slots.resize(room);
    for (std::size_t i = 0; i < entries.size(); ++i)
      if (is_stray(i)) take_slot(i);
  }
  void take_slot(std::size_t place) {
    std::size_t slot = hash(entries[place].first);
    while (slots[slot & (slots.size() - 1)]) ++slot;
    slots[slot & (slots.size() - 1)] = static_cast<std::uint32_t>(place + 1);
  }
};

namespace {
// A text, number or flag; not a number that equals nothing, itself included.
bool is_key(const Value& key) { return key && !key.is_table() && key == key && !std::isnan(key.number()); }
}  // namespace

void Value::hold() const {
  if (is_.shared) is_.shared->owners.fetch_add(1, std::memory_order_relaxed);
}
void Value::let_go() const {
  if (!is_.shared || is_.shared->owners.fetch_sub(1, std::memory_order_acq_rel) > 1) return;
  // Shared has no virtual destructor, so the kind must pick the type to delete.
  if (kind_ == Kind::text) delete static_cast<Words*>(is_.shared);
  else delete static_cast<Table*>(is_.shared);
}

Value::Value(std::string text) : kind_(Kind::text), is_{.shared = nullptr} {
  if (text.empty()) return;
  Words* words = new Words;
  words->text = std::move(text);
  is_.shared = words;
}
const std::string& Value::text() const {
  static const std::string none;
  return kind_ == Kind::text && is_.shared ? static_cast<Words*>(is_.shared)->text : none;
}
Value::Value(Vec pos) : Value(table({{"x", pos.x}, {"y", pos.y}, {"z", pos.z}})) {}
std::optional<Vec> Value::pos() const {
  const double none = std::numeric_limits<double>::quiet_NaN();
  const Vec pos{(*this)["x"].number(none), (*this)["y"].number(none), (*this)["z"].number(none)};
  return is_finite(pos) ? std::optional(pos) : std::nullopt;
}
int Value::whole(int otherwise) const {
  if (kind_ != Kind::number || std::isnan(is_.number)) return otherwise;
  constexpr int least = std::numeric_limits<int>::min(), most = std::numeric_limits<int>::max();
  // Clamped before the cast, which is undefined outside the range of int: 1e12 gives 2147483647,
  // while -2.9 is cut to -2.
  if (is_.number <= least) return least;
  return is_.number >= most ? most : static_cast<int>(is_.number);
}

const Value::Table* Value::entries_of() const {
  return kind_ == Kind::table ? static_cast<const Table*>(is_.shared) : nullptr;
}

Value Value::table(std::vector<Entry> entries) {
  Value made;
  made.kind_ = Kind::table;
  made.is_.shared = nullptr;
  if (entries.empty()) return made;
  Table* table = new Table;
  made.is_.shared = table;
  table->entries.reserve(entries.size());
  for (Entry& entry : entries)
    if (entry.second && is_key(entry.first)) table->put(entry.first, std::move(entry.second));
  return made;
}
// A nothing among the items is skipped but uses up its number: of 5, nothing, 7 the keys 1 and 3
// remain, and size() is 1.
Value Value::list(std::vector<Value> items) {
  std::vector<Entry> entries;
  entries.reserve(items.size());
  for (Value& item : items) entries.emplace_back(static_cast<double>(entries.size() + 1), std::move(item));
  return table(std::move(entries));
}

const Value& Value::operator[](const Value& key) const {
  static const Value nothing;
  const Table* table = entries_of();
  const std::size_t place = table ? table->find(key) : Table::nowhere;
  return place == Table::nowhere ? nothing : table->entries[place].second;
}

Value& Value::set(const Value& key, Value value) {
  if (kind_ != Kind::table) *this = Value::table();
  if (!is_key(key)) return *this;
  Table* table = static_cast<Table*>(is_.shared);
  // `value` came as a copy, so putting a filled table into itself finds two owners here and stores
  // the old state instead of a cycle.
  if (!table || table->owners.load(std::memory_order_acquire) > 1) {
    Value changed = Value::table();
    changed.is_.shared = table ? new Table(*table) : new Table;
    *this = std::move(changed);
    table = static_cast<Table*>(is_.shared);
  }
  if (value) table->put(key, std::move(value));
  else table->remove(key);
  return *this;
}
std::size_t Value::size() const {
  const Table* table = entries_of();
  return table ? table->listed : 0;
}
const std::vector<Value::Entry>& Value::entries() const {
  static const std::vector<Entry> none;
  const Table* table = entries_of();
  return table ? table->entries : none;
}

bool operator==(const Value& a, const Value& b) {
  if (a.kind_ != b.kind_) return false;
  if (a.kind_ == Value::Kind::text) return a.text() == b.text();
  if (a.kind_ != Value::Kind::table)
    return a.is_.number == b.is_.number || (std::isnan(a.is_.number) && std::isnan(b.is_.number));
  if (a.is_.shared == b.is_.shared) return true;
  if (a.entries().size() != b.entries().size()) return false;
  // Sizes are equal and keys unique, so one direction is enough; a key missing in b gives nothing,
  // which equals no stored value.
  for (const auto& [key, value] : a.entries())
    if (!(b[key] == value)) return false;
  return true;
}

}  // namespace engine
