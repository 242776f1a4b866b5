// The start-up of the module, and the look of all forms.
#include "default/parts.h"

namespace brenmoor::default_ {
namespace {

void dress(Player player) {
  // Only clients with a form version above 1 know background9, which stretches its middle and
  // keeps its border; the others get the plain background.
  const bool stretches = player.form_version() > 1;
  const char* background =
      stretches ? "background9[5,5;1,1;gui_formbg.png;true;10]" : "background[5,5;1,1;gui_formbg.png;true]";
  set_form_prefix(player, cat("bgcolor[#080808BB;true]listcolors[#00000069;#5A5A5A;#141318;#30434C;#FFF]", background));
  hotbar(player).image = "gui_hotbar.png";
  hotbar(player).selected_image = "gui_hotbar_selected.png";
}

void load() {
  seed_random(wall_time());  // or every start would grow, burn and drop alike
  on_join.add(dress);
  for (void (*part)() : {load_world_rules, load_trees, load_nodes, load_chests, load_furnace, load_torch, load_tools,
           load_item_entity, load_craftitems, load_crafting, load_mapgen, load_aliases})
    part();
}

const Module module{"default", {}, load};

}  // namespace

// One image for each slot, a unit apart: x = 0.5 gives 0.5, 1.5 and so on up to 7.5, all at the
// same y.
std::string get_hotbar_bg(double x, double y) {
  std::string text;
  for (int i = 0; i < 8; ++i) text += cat("image[", x + i, ",", y, ";1,1;gui_hb_bg.png]");
  return text;
}

// The first row shows the slots 0 to 7 of the main list and the second list begins at index 8, so
// no slot appears twice. The backgrounds must stay at 0,4.25 like that first row.
std::string gui_survival_form() {
  return cat(
      "size[8,8.5]"
      "list[current_player;main;0,4.25;8,1;]"
      "list[current_player;main;0,5.5;8,3;8]"
      "list[current_player;craft;1.75,0.5;3,3;]"
      "list[current_player;craftpreview;5.75,1.5;1,1;]"
      "image[4.75,1.5;1,1;gui_furnace_arrow_bg.png^[transformR270]"
      "listring[current_player;main]"
      "listring[current_player;craft]",
      get_hotbar_bg(0, 4.25));
}

}  // namespace brenmoor::default_
