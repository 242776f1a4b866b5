// Text, whole and real numbers by key: what nodes, stacks, players and modules remember.
#pragma once
#include <map>
#include <string>
#include <string_view>

namespace engine {

// Absent = "" or 0; setting "" removes the key. Real numbers come back exactly.
class Metadata {
 public:
  Metadata() = default;
  Metadata(const Metadata&) = delete;  // it is a place, not a value: write "Metadata& m = meta(pos)"
  Metadata& operator=(const Metadata&) = delete;
  ~Metadata() { delete fields_; }

  const std::string& text(std::string_view key) const;
  long long whole(std::string_view key) const;
  double real(std::string_view key) const;
  bool has(std::string_view key) const;
  void set(std::string_view key, std::string_view text);
  void set(std::string_view key, const char* text) { set(key, std::string_view(text)); }
  void set(std::string_view key, const std::string& text) { set(key, std::string_view(text)); }
  void set(std::string_view key, double number);
  void set(std::string_view key, long long number);
  void set(std::string_view key, int number) { set(key, static_cast<long long>(number)); }
  void set(std::string_view key, long number) { set(key, static_cast<long long>(number)); }
  void set(std::string_view key, bool flag) { set(key, static_cast<long long>(flag)); }
  void remove(std::string_view key) { set(key, std::string_view()); }

  using Fields = std::map<std::string, std::string, std::less<>>;
  const Fields& fields() const;
  void assign(Fields fields);
  void clear() { assign({}); }
  bool empty() const { return !fields_; }
  friend bool operator==(const Metadata& a, const Metadata& b) { return a.fields() == b.fields(); }

  bool changed = false;  // since it was last saved

 private:
  Fields* fields_ = nullptr;  // never an empty one
};

}  // namespace engine
