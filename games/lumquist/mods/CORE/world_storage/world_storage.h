// What the game itself remembers of a world, by key, in one file of the world's folder.
#pragma once
#include <fstream>
#include <map>
#include "lumquist.h"

namespace lumquist::world_storage {

std::map<std::string, Value>& data();  // all that the file holds

Value* get_key(const std::string& key);  // the stored value itself: a change in it is in the next save; nullptr = none
void set_key(const std::string& key, Value value);  // saved within some seconds

std::fstream get_file(const char* mode);  // "r" or "w"; false when it can't be opened
void save();
void load();

// A table that a module keeps here. It shares the stored one, or begins empty and is stored when it is first kept.
class Table {
 public:
  explicit Table(std::string key) : key_(std::move(key)) {}
  Value& operator*() {
    Value* stored = get_key(key_);
    return stored ? *stored : own_;
  }
  Value* operator->() { return &**this; }
  void keep() { set_key(key_, **this); }

 private:
  std::string key_;
  Value own_ = Value::table();
};

}  // namespace lumquist::world_storage
