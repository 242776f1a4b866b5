// Bars at the top of the screen, for bosses and events.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_bossbars {

struct Bar {
  std::string color{}, text{};  // a colour: see colors()
  double percentage = 0;
  std::optional<double> timeout{};  // seconds; a static bar without one stays until it is removed
};
// A dynamic bar is shown for one step: add it again in each; equal ones are counted together. A static one has an id,
// never 0. The lowest priority stands at the top.
int add_bar(Player player, const Bar& bar, bool dynamic = false, double priority = 0);

// No effect when there is no such static bar.
void remove_bar(int id);
struct Change {
  std::optional<std::string> color{}, text{};
  std::optional<double> percentage{};
};
void update_bar(int id, const Change& change, std::optional<double> priority = {});

// In each of its steps: its health, for the players near it. The name is that of one without a name tag.
void update_boss(Object object, const std::string& name, const std::string& color);

// At first light_purple, blue, red, green, yellow, dark_purple, white. Whoever changes them recalculates.
std::vector<std::string>& colors();
void recalculate_colors();

}  // namespace tarnwick::kyr_bossbars
