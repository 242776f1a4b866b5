// Names and texts. A name written in the code becomes a number while compiling; no table, no start-up work.
#pragma once
#include <cstdint>
#include <cstring>
#include <source_location>
#include <string>
#include <string_view>

namespace engine {

// The name of an item, entity, group, sound, ...: compared and looked up as one number.
class Name {
 public:
  Name() = default;  // Name{} is ""; a local without the braces has no value yet
  template <std::size_t n> consteval Name(const char (&text)[n]) : number_(number_of({text, n - 1})), text_(text) {}
  Name(const std::string& text) : Name(std::string_view(text)) {}
  template <class T>
  requires std::is_same_v<T, const char*> Name(const T& text) : Name(std::string_view(text)) {}
  explicit Name(std::string_view text);  // looked up in the table of texts met at run time

  const char* text() const { return text_ ? text_ : ""; }
  std::string str() const { return text(); }
  constexpr std::uint64_t number() const { return number_; }
  constexpr bool empty() const { return number_ == 0; }
  bool starts_with(std::string_view with) const { return std::string_view(text()).starts_with(with); }
  friend constexpr bool operator==(Name a, Name b) { return a.number_ == b.number_; }
  friend constexpr bool operator<(Name a, Name b) { return a.number_ < b.number_; }  // steady, not alphabetical

 private:
  static constexpr std::uint64_t number_of(std::string_view text) {
    constexpr std::uint64_t start = 14695981039346656037u;
    std::uint64_t n = start;
    for (unsigned char c : text) n = (n ^ c) * 1099511628211u;
    return n ^ start;
  }
  std::uint64_t number_;
  const char* text_;
};

// A text inside a definition. Copying it copies a pointer.
class Text {
 public:
  Text() = default;  // Text{} is ""; a local without the braces has no value yet
  constexpr Text(const char* literal) : text_(literal) {}
  Text(Name name) noexcept : text_(name.text()) {}
  Text(const std::string& text) noexcept;  // kept until the program ends, once per distinct text
  const char* c_str() const { return text_ ? text_ : ""; }
  std::string str() const { return c_str(); }
  operator std::string_view() const { return c_str(); }
  bool empty() const { return !text_ || !*text_; }
  friend bool operator==(Text a, std::string_view b) { return b == a.c_str(); }
  friend bool operator==(Text a, Text b) { return !std::strcmp(a.c_str(), b.c_str()); }

 private:
  const char* text_;
};

}  // namespace engine

template <> struct std::hash<engine::Name> {
  std::size_t operator()(engine::Name name) const { return name.number(); }
};
