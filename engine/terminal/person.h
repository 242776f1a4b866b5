// A person in the game, or a script that stands for one: types lines and reads what came of them, and what else has
// happened meanwhile.
#pragma once
#include <map>
#include "engine/terminal/hand.h"
#include "engine/terminal/moment.h"
#include "engine/terminal/several.h"

namespace engine {

class Person {
 public:
  // A script reads the names by which the code knows forms, too.
  explicit Person(Game& game, bool is_script = false) : game_(&game), hand_(game), is_script_(is_script) {}
  Hand& hand() { return hand_; }

  // Does a line, or several: "aim wood; dig", "8 aim wood; dig". Answers what came of it, or why not, and what is new.
  // Time passes only here. An empty one does the last one again, but not in a script.
  std::string line(const std::string& typed);
  bool could_do() const { return could_do_; }  // the last line; of one that is repeated, at least once

 private:
  struct Done {
    std::string answer;
    bool refused = false;
  };
  Done do_line(const std::string& line);
  Done do_unasked(const std::string& line);
  bool has_agreed(const std::string& line, const std::string& answer);
  std::string do_one(const std::string& line);
  std::string last_answer(const std::string& line, const std::string& answer);
  std::string do_several(const Several& several, const std::string& next = "");  // what follows them
  std::string do_some_once(const Several& several);
  std::string told_rest(const Several& several, const std::string& next, const std::string& told);
  void tell_friends(Player player, std::vector<std::string>& news);
  std::vector<std::string> news(bool strains);
  std::vector<std::string> take_told();
  void know_about(const std::string& line);
  void tell_form(std::vector<std::string>& news);
  void tell_result(const std::string& last_line, std::vector<std::string>& news);
  void look_at_pockets();

  Game* game_;
  Hand hand_;
  bool is_script_, could_do_ = true;
  bool is_broken_off_ = false;  // several lines, by a danger or by one that couldn't be done
  std::string last_;
  struct Question {
    std::string typed, line;  // all that they typed, and the line of it that asked
    Vec place;
    double length;       // of the way there; 0 when it is about something else
    std::string name;    // of the player who was asked
    std::string rest{};  // of several lines: what is to be typed again, when the first ones are done
  };
  // Several walks to places, of which something has stopped one: typed again, they go on from there.
  struct Tour {
    std::string typed, name;
    std::size_t done = 0;
    Vec stopped_at{};
  };
  void take_up_tour(Several& several);
  Tour tour_;
  std::optional<Question> question_, agreed_;  // the last one, and the last long way to which they said yes
  bool reads_ = false;                         // what they carry, so that they see how it changes
  std::optional<Moment> seen_;                 // as it was after the last line
  std::map<std::string, double> friends_;      // how healthy each of them was then
  std::map<std::uint64_t, Moment> left_;       // what the others had seen when they last spoke, by their id
  std::string form_name_, form_, drawn_;
  std::string shielded_;  // who would have lowered their shield, and hides behind it as long as they only wait
  std::vector<std::string> results_;                      // what the grid or the window makes
  std::map<std::string, std::vector<std::string>> told_;  // by player, for the line `told`
};

}  // namespace engine
