// kyr_formspec_prepend.cpp: every form of the game has the same background, buttons and colours.
#include "kyr_init/kyr_vars.h"

namespace tarnwick::kyr_formspec_prepend {
namespace {

const Module module{
    "kyr_formspec_prepend", {.needs = {"kyr_init"}}, [] {
      on_join.add([](Player player) {
        set_form_prefix(player, cat(kyr_vars::gui_nonbg, kyr_vars::gui_bg_color, kyr_vars::gui_bg_img));
      });
    }};

}  // namespace
}  // namespace tarnwick::kyr_formspec_prepend
