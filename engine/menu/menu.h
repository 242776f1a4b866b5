// The running main menu, for those who sit before it. No game runs at the same time.
#pragma once
#include "engine/client/form_parse.h"
#include "engine/menu/toolkit.h"

namespace engine {

class Menu {
 public:
  // `build` sets up the view. An error of the game before is shown first.
  explicit Menu(void (*build)(), const std::string& error = "");
  ~Menu();
  Menu(const Menu&) = delete;

  const std::vector<FormElement>& form() const;
  // As in play. Throws std::runtime_error when the form has no such field or choice.
  void press(const std::vector<std::pair<std::string, std::string>>& fields);
  void press(const std::string& field, const std::string& value = "") { press({{field, value}}); }
  void type(const std::string& field, const std::string& text);  // without Enter
  void key(const std::string& name);                             // enter, up or down
  void close();                                                  // escape
  void full_screen_changed();                                    // which the form may show

  // Jobs go on beside the menu. Their results are handed over here, as they come,
  // until none is left or the time is over.
  bool jobs_run() const;
  bool wait(double seconds);  // false when there was no result

  bool is_open() const;
  bool starts() const;              // closed to play what start_request() says
  std::vector<std::string> told();  // since the last time
};

}  // namespace engine
