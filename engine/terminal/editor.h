// Lines that a person types at a terminal: edited with the arrows, found again, completed with Tab.
#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace engine {

// What may stand where somebody has typed up to here: `typed` characters before the cursor belong to it already.
struct Completion {
  std::size_t typed = 0;
  std::vector<std::string> words;
};

class Editor {
 public:
  // Earlier lines come from that file and go there; without one they last as long as the editor.
  explicit Editor(const std::string& history_file);
  ~Editor();

  // Called now and then while nobody types; what it answers is shown above the line.
  std::function<std::string()> idle;
  std::function<Completion(const std::string& before_cursor)> complete;
  bool remembers = true;  // what is typed, for later lines and the file

  // Nothing at the end of the input, and when a signal comes. Ctrl-C only drops a line that was begun, and without one
  // asks first: it may have come too late for a line that has just ended.
  std::optional<std::string> line();

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace engine
