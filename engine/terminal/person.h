// A person in the game, who types lines and reads: what happens to them is told without being asked for.
#pragma once
#include <map>
#include <set>
#include "engine/terminal/hand.h"

namespace engine {

class Person {
 public:
  explicit Person(Game& game) : game_(&game), hand_(game) {}
  Hand& hand() { return hand_; }

  std::string line(const std::string& line);    // does it; its answer, or why not, and what is new
  std::string pass_time(double seconds = 0.1);  // unless it stands; what is new
  // In single-player, while they read a form that they opened, and on "pause". Not before a furnace that burns.
  bool time_stands() const;

 private:
  std::string open_form_name() const;  // "" when none is
  std::vector<std::string> news(bool after_line);
  void meet(Player player);
  void tell_finds(Player player, std::vector<std::string>& news);
  void tell_wounds(Player player, std::vector<std::string>& news);
  void tell_texts(Player player, std::vector<std::string>& news);
  void tell_form(Player player, bool after_line, std::vector<std::string>& news);

  Game* game_;
  Hand hand_;
  bool reads_ = false, pauses_ = false;
  // As they last saw it.
  Player player_;
  double health_ = 0, breath_ = 0;
  std::map<std::string, int> carried_;  // how many of each kind
  std::set<std::string> texts_;
  std::string form_name_, form_;
};

}  // namespace engine
