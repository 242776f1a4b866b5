// Data as bytes: numbers in as few as they need, texts with their length.
#pragma once
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>

namespace engine {

class Packer {
 public:
  std::string bytes;
  void number(std::uint64_t n) {
    for (; n >= 128; n >>= 7) bytes += static_cast<char>(n | 128);
    bytes += static_cast<char>(n);
  }
  void whole(std::int64_t n) { number(static_cast<std::uint64_t>(n) << 1 ^ static_cast<std::uint64_t>(n >> 63)); }
  void real(double n) { raw(&n, sizeof n); }
  void text(std::string_view text) {
    number(text.size());
    bytes += text;
  }
  void raw(const void* data, std::size_t size) { bytes.append(static_cast<const char*>(data), size); }
};

// Safe for any bytes: what would lie beyond their end reads as 0 or "", and failed() tells.
class Unpacker {
 public:
  explicit Unpacker(std::string_view bytes) : left_(bytes) {}
  std::uint64_t number() {
    std::uint64_t n = 0;
    for (int shift = 0; shift < 64; shift += 7) {
      const std::string_view next = raw(1);
      const std::uint64_t byte = next.empty() ? 0 : static_cast<unsigned char>(next[0]);
      n |= (byte & 127) << shift;
      if (byte < 128) return n;
    }
    failed_ = true;
    return 0;
  }
  std::int64_t whole() {
    const std::uint64_t n = number();
    return static_cast<std::int64_t>(n >> 1 ^ (0 - (n & 1)));
  }
  double real() {
    double n = 0;
    const std::string_view bytes = raw(sizeof n);
    if (!bytes.empty()) std::memcpy(&n, bytes.data(), sizeof n);
    return n;
  }
  std::string_view text() { return raw(number()); }
  std::string_view raw(std::size_t size) {
    if (size > left_.size()) {
      failed_ = true;
      left_ = {};
      return {};
    }
    const std::string_view taken = left_.substr(0, size);
    left_.remove_prefix(size);
    return taken;
  }
  std::size_t up_to(std::size_t most) {
    const std::uint64_t n = number();
    if (n <= most) return static_cast<std::size_t>(n);
    failed_ = true;
    return 0;
  }
  std::size_t count() { return up_to(left_.size()); }  // of items that follow, each of a byte or more
  bool failed() const { return failed_; }
  bool at_end() const { return left_.empty(); }

 private:
  std::string_view left_;
  bool failed_ = false;
};

}  // namespace engine
