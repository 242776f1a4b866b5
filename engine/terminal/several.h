// Several lines typed in one: "aim wood; dig", and "8 aim wood; dig" to do them eight times.
#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A number repeats all that stands behind it: "slot axe; 8 dig wood; walk wood".
struct Several {
  std::vector<std::string> once{};  // what stands before the number; no line is empty
  int times = 1;
  std::vector<std::string> lines{};
  bool is_one() const { return times == 1 && lines.size() <= 1; }
};
// `say` takes the rest as it stands; quotes and comments may hold semicolons. Throws std::runtime_error when the number
// makes no sense.
Several take_apart(std::string_view text);
std::string_view last_of(std::string_view text);  // the line that somebody is typing, from its first word on

// What came of several lines. Of those that were done again and again it is told how often something was dug, and of
// all else how it was last.
class Outcome {
 public:
  explicit Outcome(bool is_repeated) : is_repeated_(is_repeated) {}
  void add(const std::string& answer, bool is_moved = false);  // is_moved: it tells what came into which list
  std::vector<std::string> lines(bool with_dug) const;
  int dug() const;  // nodes that should have dropped something

 private:
  struct Part {
    std::string kind, last;
    int times = 0;
  };
  Part& latest(const std::string& kind);
  void add_moved(const std::string& line);
  bool add_counted(const std::string& line);
  void add_full(const std::string& told);

  bool is_repeated_;
  std::vector<std::string> full_{};  // for what they had no room
  std::vector<Part> parts_;
};

}  // namespace engine
