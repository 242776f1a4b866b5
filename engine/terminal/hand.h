// The hand does what a person does: joins, walks, looks, digs for as long as it takes, places, clicks, submits forms,
// lets time pass. Tests use it from C++; what is typed in the terminal goes through line(), so both do the same.
#pragma once
#include <functional>
#include <string>
#include <vector>
#include "engine/base/refuses.h"
#include "engine/server/clicks.h"
#include "engine/server/game.h"

namespace engine {

// What a list holds, by the names that the hand takes: "main", "node:1,2,3:fuel", "detached:NAME:main".
std::vector<ItemStack> stacks_in(Player player, const std::string& list);

// Speaks for one player at a time. What can't be done throws std::runtime_error with the reason and changes nothing.
class Hand {
 public:
  explicit Hand(Game& game) : game_(&game) {}
  Hand(Game& game, const std::string& name) : game_(&game) { join(name); }

  Player join(const std::string& name);
  void leave();
  void as(const std::string& name);
  Player player() const;  // throws when nobody has joined
  void wait(double seconds, double step = 0.1);

  Hand& go(Vec pos);                     // at once
  Hand& go(int x, int z);                // onto the ground there
  Hand& turn(double yaw, double pitch);  // degrees
  // At a face of a node (0, 0, 0 = the nearest free one) or at an object; turns the look too and holds until the next
  // aim, go or turn. Without an aim the look decides.
  Hand& aim(Pos node, Pos face = {0, 0, 0});
  Hand& aim(Object object);
  Hand& aim_at_nothing();
  Pointed target();                             // what is aimed at
  Hand& keys(std::initializer_list<Key> keys);  // held until the next call
  Hand& keys(Controls keys);

  Hand& slot(int slot);
  Hand& holds(const ItemStack& stack);  // puts it into the wielded slot
  void give(const ItemStack& stack);
  std::vector<ItemStack> stacks(const std::string& list) { return stacks_in(player(), list); }
  int move(const std::string& from, int from_slot, const std::string& to, int to_slot,
      int count = 0);                                 // 0 = all; how many moved
  int move(const std::string& from, int from_slot);   // a click with shift: to the next list of the form
  const MoveResult& moved() const { return moved_; }  // what the last move did

  bool dig();  // as long as it takes; false when it can't be dug
  bool dig_now();
  std::optional<double> dig_time();  // of what is aimed at; nothing when it can't be dug
  void place();                      // the place key
  // Held for so long, as one eats or draws a bow. `meanwhile` is done in every step before the key is let go.
  void place(double seconds, const std::function<void()>& meanwhile = {});
  void use();                // the punch key with an item that has a use handler
  void hit();                // one punch at a node or object
  void drop(int count = 0);  // throws away what is in the hand; 0 = all of it

  std::string say(const std::string& text);  // a chat line or "/command"; the command's answer
  std::string form();                        // the text of the open form, else that of the inventory form
  std::string form_name();                   // "" when no form is open
  // Of a form with a text area, text alone is only typed: a button sends it.
  void press(const std::vector<std::pair<std::string, std::string>>& fields);
  void press(const std::string& field, const std::string& value = "") { press({{field, value}}); }
  void close();                      // escape
  void restart();                    // saves, stops and starts the same world again; nobody has joined then
  std::vector<std::string> heard();  // sounds and particles since the last time
  std::vector<std::string> told();   // chat lines since the last time

  // One typed line, and its answer. Throws as above.
  std::string line(const std::string& line);

 private:
  void pass(double seconds);  // one step
  void click(Key key);
  void look_at(Vec point);
  void keep_aim(const Pointed& what);

  Game* game_;
  std::string name_;
  std::optional<Pointed> aimed_;
  Vec aimed_look_{0, 0, 0}, aimed_from_{0, 0, 0};
  MoveResult moved_;
  Controls held_, clicked_;      // clicked keys are down for the first step that follows
  std::optional<double> depth_;  // the height of a diver who does something there
};

// The form that the player sees, a line for each thing on it, its fields and lists named.
std::string draw_form(Player player);
// A word as line() reads it: in quotes when it must be.
std::string quoted(std::string_view text);

}  // namespace engine
