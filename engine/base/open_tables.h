// Tables while they are read: the entries of all that aren't closed yet lie in one row, the innermost last.
#pragma once
#include "engine/base/value.h"

namespace engine {

class OpenTables {
 public:
  std::size_t begin() const { return entries_.size(); }  // give the answer to end()
  void add(Value key, Value value) {
    if (value) entries_.emplace_back(std::move(key), std::move(value));
  }
  Value end(std::size_t begin) {
    const auto first = entries_.begin() + static_cast<std::ptrdiff_t>(begin);
    Value table = Value::table({std::move_iterator(first), std::move_iterator(entries_.end())});
    entries_.resize(begin);
    return table;
  }

 private:
  std::vector<Value::Entry> entries_;
};

}  // namespace engine
