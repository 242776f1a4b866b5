// The pieces of the settings dialog: each shows one setting, a heading or a note, and stores what the player enters.
#pragma once
#include "builtin/mainmenu/settings/description.h"
#include "engine/base/closure.h"
#include "engine/menu/toolkit.h"

namespace mainmenu {

using namespace engine;

// Places count from the component's upper left corner.
struct ComponentForm {
  std::string text;
  double height;
};

struct Component {
  Closure<ComponentForm(double width)> form;
  Closure<bool(const FormFields&)> submit{};  // true = it was meant; none = it takes nothing
  bool full_width = false;                    // needs no room for icons beside it
  std::string info_text{};
  const SettingEntry* setting = nullptr;
  std::optional<double> max_w{};
  // Of those that stand on a page by themselves:
  Requirements requires_{};
  std::string id{}, query_text{};  // for warnings; what a search finds
};

Component heading(const std::string& text);
Component note(const std::string& text);
// What somebody has typed into text fields and not set yet, by setting: a new form shows it again.
std::map<std::string, std::string>& typed_texts();
Component setting_component(const SettingEntry& setting);  // std::runtime_error for an unknown type

// What somebody typed: "2.5", "1e3", " -0x1F "; nothing when it is no finite number.
std::optional<double> typed_number(std::string_view text);
std::string whole_text(double number);  // with all its digits

MenuDialog create_change_mapgen_flags_dlg(const SettingEntry& noise);

}  // namespace mainmenu
