// The start-up of the module, colours of descriptions, and light that stays for a moment.
#include "tulm_util/parts.h"

namespace lumquist::tulm_util {
namespace {

// Seconds from the construction of a light node until its timer turns it into air. Setting the
// timer of a placed node again can cut this short.
constexpr double light_lasts = 5;

void load() {
  load_light();
  load_wield();
  load_drops();
  load_diagnostics();
}

const Module module{"tulm_util", {.needs = {"world_storage"}}, load};

}  // namespace

// Looks the colour up by its name, so that "red" passes "#ff4422" to colored(). A name that isn't
// in the list gets the word "grey" itself.
std::string desc(std::string_view text, std::string_view color) {
  constexpr std::pair<std::string_view, std::string_view> colors[] = {{"grey", "#eeeeee"}, {"green", "#44ff99"},
      {"blue", "#66aaff"}, {"yellow", "#ffff99"}, {"red", "#ff4422"}, {"purple", "#ff4499"}, {"deep blue", "#2200ff"}};
  for (const auto& [name, code] : colors)
    if (name == color) return colored(code, text);
  return colored("grey", text);
}

void load_light() {
  for (int light = 1; light <= 14; ++light)
    register_node(cat("tulm_util:light_node_", light),
        ItemDef{
            .description = "Light",
            .groups = {{"tulm_util_transient_light", light}},
            .draw = Draw::airlike,
            .light_passes = true,
            .light_source = light,
            .walkable = false,
            .pointable = false,
            .buildable_to = true,
            .floodable = true,
            .drop = nothing,
            .on_construct = [](Pos pos) { start_timer(pos, light_lasts); },
            .on_timer =
                [](Pos pos) {
                  // The group is looked up only when the time is over, so a node without it that
                  // stands here by then stays as it is.
                  if (group(get_node(pos), "tulm_util_transient_light")) set_node(pos, {"air"});
                },
        });
}

}  // namespace lumquist::tulm_util
