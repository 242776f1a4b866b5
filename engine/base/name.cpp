/*
 * Gives texts met at run time their number and keeps one copy of each for good. The constructor
 * hashes the text and looks the number up under the lock; a new one stores a copy, a known one
 * lends its pointer. Text goes the same way.
 */
#include "engine/base/name.h"
#include <mutex>
#include <stdexcept>
#include <unordered_map>
#include "engine/base/keep.h"

namespace engine {
namespace {

// Texts met at run time, by their number. Map generation looks names up from several threads.
struct Met {
  std::mutex lock;
  std::unordered_map<std::uint64_t, const char*> texts;
};
Met& met() {
  static Met* m = new Met;
  return *m;
}

}  // namespace

Name::Name(std::string_view text) : number_(0), text_(nullptr) {
  text = text.substr(0, text.find('\0'));
  if (text.empty()) return;
  number_ = number_of(text);
  Met& m = met();
  const std::lock_guard guard(m.lock);
  const char*& known = m.texts[number_];
  if (!known) {
    char* copy = static_cast<char*>(keep_bytes_for_good(text.size() + 1));
    std::memcpy(copy, text.data(), text.size());
    copy[text.size()] = 0;
    known = copy;
  } else if (text != known) {
    // Names compare by number alone, so these two would pass for one.
    throw std::logic_error(std::string(text) + " and " + known + " share a number: rename one");
  }
  text_ = known;
}

Text::Text(const std::string& text) noexcept : text_(Name(std::string_view(text)).text()) {}

}  // namespace engine
