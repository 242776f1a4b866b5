// What the menu runs on. The program says so before it opens a menu; without a word it is a terminal.
#pragma once
#include <string>

namespace engine {

struct MenuDevice {
  std::string platform = "Linux", video_driver{};  // "" = it draws no pictures
  bool touch = false;
  void (*edit_touch_layout)() = [] {};
};
MenuDevice& menu_device();

}  // namespace engine
