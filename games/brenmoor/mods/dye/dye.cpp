// dye.cpp: dyes come from flowers, coal and berries, and from one another.
#include "dye/dye.h"

namespace brenmoor::dye {
namespace {

// Names without "dye:", which load puts before all three.
struct Mix {
  const char *first, *second, *result;
};
// White, yellow and black are the result of no mix, so they have to come from flowers or coal.
constexpr Mix mixes[] = {
    {"red", "blue", "violet"},
    {"yellow", "red", "orange"},
    {"yellow", "blue", "green"},
    {"yellow", "violet", "dark_grey"},
    {"blue", "orange", "dark_grey"},
    {"cyan", "yellow", "green"},
    {"cyan", "magenta", "blue"},
    {"yellow", "magenta", "red"},
    {"red", "green", "brown"},
    {"magenta", "blue", "violet"},
    {"green", "blue", "cyan"},
    {"pink", "violet", "magenta"},
    {"white", "black", "grey"},
    {"grey", "black", "dark_grey"},
    {"green", "black", "dark_green"},
    {"orange", "black", "brown"},
    {"white", "red", "pink"},
    {"white", "dark_grey", "grey"},
    {"white", "dark_green", "green"},
};

void load() {
  for (const Dye& dye : dyes) {
    // For red these are "dye:red" and "color_red".
    const Name item = cat("dye:", dye.name), color = cat("color_", dye.name);
    register_craftitem(item,
        ItemDef{
            .description = S(cat(dye.description, " Dye").c_str()),
            .groups = {{"dye", 1}, {color, 1}},
            .inventory_image = cat("dye_", dye.name, ".png"),
        });
    // The one cell asks for an item that is in both groups, so a flower needs its colour group to
    // give a dye. The red one gives four red dyes.
    register_shaped(cat(item, " 4"), {{cat("group:flower,", color)}});
  }
  register_shaped("dye:black 4", {{"group:coal"}});
  register_shaped("dye:violet 2", {{"default:blueberries"}});
  // Two dyes go in and two come out, and the order of the cells doesn't matter.
  for (const Mix& mix : mixes)
    register_shapeless(cat("dye:", mix.result, " 2"), {cat("dye:", mix.first), cat("dye:", mix.second)});
}

const Module module{"dye", {}, load};

}  // namespace
}  // namespace brenmoor::dye
