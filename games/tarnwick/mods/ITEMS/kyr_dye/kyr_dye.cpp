// kyr_dye.cpp: dyes, where they come from, and how they mix.
#include "kyr_dye/kyr_dye.h"

namespace tarnwick::kyr_dye {
namespace {

// Fills the game with dyes and their recipes from constant tables when the module loads. An id in
// the dye table becomes the item name after "kyr_dye:" and part of the image name, and the recipe
// tables refer to those items by these names. unicolor_to_dye reads the dye table the other way
// round, from a group back to the item. The two bone meal functions at the end log a warning and
// hand the call to kyr_bone_meal.
struct Dye {
  const char *id, *description;
  // These run from coarse to fine: blue and lightblue share the first two groups and differ in
  // unicolor. Each unicolor must stay unique, as unicolor_to_dye stops at the first match.
  Name basecolor, excolor, unicolor;
};
// Ids and shown names don't match everywhere: "grey" is Light Grey, "dark_grey" is Grey and
// "green" is Lime. Recipes go by the id.
constexpr Dye dyes[] = {
    {"white", "White Dye", "basecolor_white", "excolor_white", "unicolor_white"},
    {"grey", "Light Grey Dye", "basecolor_grey", "excolor_grey", "unicolor_grey"},
    {"dark_grey", "Grey Dye", "basecolor_grey", "excolor_darkgrey", "unicolor_darkgrey"},
    {"black", "Black Dye", "basecolor_black", "excolor_black", "unicolor_black"},
    {"violet", "Purple Dye", "basecolor_magenta", "excolor_violet", "unicolor_violet"},
    {"blue", "Blue Dye", "basecolor_blue", "excolor_blue", "unicolor_blue"},
    {"lightblue", "Light Blue Dye", "basecolor_blue", "excolor_blue", "unicolor_light_blue"},
    {"cyan", "Cyan Dye", "basecolor_cyan", "excolor_cyan", "unicolor_cyan"},
    {"dark_green", "Green Dye", "basecolor_green", "excolor_green", "unicolor_dark_green"},
    {"green", "Lime Dye", "basecolor_green", "excolor_green", "unicolor_green"},
    {"yellow", "Yellow Dye", "basecolor_yellow", "excolor_yellow", "unicolor_yellow"},
    {"brown", "Brown Dye", "basecolor_brown", "excolor_orange", "unicolor_dark_orange"},
    {"orange", "Orange Dye", "basecolor_orange", "excolor_orange", "unicolor_orange"},
    {"red", "Red Dye", "basecolor_red", "excolor_red", "unicolor_red"},
    {"magenta", "Magenta Dye", "basecolor_magenta", "excolor_red_violet", "unicolor_red_violet"},
    {"pink", "Pink Dye", "basecolor_red", "excolor_red", "unicolor_light_red"},
};

// What a dye is made of, alone in the grid.
struct Source {
  // The bare id, to which load adds "kyr_dye:". The names in Mix and returns are written in full.
  const char* dye;
  int count;
  Name from;
};
constexpr Source sources[] = {
    {"white", 1, "kyr_bone_meal:bone_meal"},
    {"black", 1, "kyr_mobitems:ink_sac"},
    {"yellow", 1, "kyr_flowers:dandelion"},
    {"yellow", 2, "kyr_flowers:sunflower"},
    {"blue", 1, "kyr_core:lapis"},
    {"lightblue", 1, "kyr_flowers:blue_orchid"},
    {"grey", 1, "kyr_flowers:azure_bluet"},
    {"grey", 1, "kyr_flowers:oxeye_daisy"},
    {"grey", 1, "kyr_flowers:tulip_white"},
    {"magenta", 1, "kyr_flowers:allium"},
    {"magenta", 2, "kyr_flowers:lilac"},
    {"orange", 1, "kyr_flowers:tulip_orange"},
    {"brown", 1, "kyr_cocoas:cocoa_beans"},
    {"pink", 1, "kyr_flowers:tulip_pink"},
    {"pink", 2, "kyr_flowers:peony"},
    {"red", 1, "kyr_farming:beetroot_item"},
    {"red", 1, "kyr_flowers:poppy"},
    {"red", 1, "kyr_flowers:tulip_red"},
    {"red", 2, "kyr_flowers:rose_bush"},
};

struct Mix {
  Name dye;
  int count;
  // Unused places stay empty names and must come last, since load cuts the list at the first empty
  // one.
  Name from[4];
};
// Every row yields as many dyes as it takes, so mixing neither gains nor loses any.
constexpr Mix mixes[] = {
    {"kyr_dye:dark_grey", 2, {"kyr_dye:black", "kyr_dye:white"}},
    {"kyr_dye:lightblue", 2, {"kyr_dye:blue", "kyr_dye:white"}},
    {"kyr_dye:grey", 3, {"kyr_dye:black", "kyr_dye:white", "kyr_dye:white"}},
    {"kyr_dye:grey", 2, {"kyr_dye:dark_grey", "kyr_dye:white"}},
    {"kyr_dye:green", 2, {"kyr_dye:dark_green", "kyr_dye:white"}},
    {"kyr_dye:magenta", 4, {"kyr_dye:blue", "kyr_dye:white", "kyr_dye:red", "kyr_dye:red"}},
    {"kyr_dye:magenta", 3, {"kyr_dye:pink", "kyr_dye:red", "kyr_dye:blue"}},
    {"kyr_dye:magenta", 2, {"kyr_dye:violet", "kyr_dye:pink"}},
    {"kyr_dye:pink", 2, {"kyr_dye:red", "kyr_dye:white"}},
    {"kyr_dye:cyan", 2, {"kyr_dye:blue", "kyr_dye:dark_green"}},
    {"kyr_dye:violet", 2, {"kyr_dye:blue", "kyr_dye:red"}},
    {"kyr_dye:orange", 2, {"kyr_dye:yellow", "kyr_dye:red"}},
};

// Each of these has a source row with count 1, so crafting there and back gains nothing.
constexpr Name returns[][2] = {
    // A dye, and what it turns back into.
    {"kyr_dye:white", "kyr_bone_meal:bone_meal"},
    {"kyr_dye:black", "kyr_mobitems:ink_sac"},
    {"kyr_dye:blue", "kyr_core:lapis"},
    {"kyr_dye:brown", "kyr_cocoas:cocoa_beans"},
};

void load() {
  for (const Dye& dye : dyes)
    register_craftitem(cat("kyr_dye:", dye.id),
        ItemDef{
            .description = S(dye.description),
            .groups = {{"craftitem", 1}, {"dye", 1}, {dye.basecolor, 1}, {dye.excolor, 1}, {dye.unicolor, 1}},
            .inventory_image = cat("kyr_dye_", dye.id, ".png"),
            .fields = {_doc_items_longdesc(S("This item is a dye which is used for dyeing and crafting.")),
                _doc_items_usagehelp(S("Rightclick on a sheep to dye its wool. Other things are dyed by crafting."))},
        });
  // Name and count form one item text, such as "kyr_dye:yellow 2" for a sunflower.
  for (const Source& source : sources) register_shaped(cat("kyr_dye:", source.dye, " ", source.count), {{source.from}});
  // The tables hold no recipe that yields dark_green, so cooking is its way into the game here.
  register_cooking("kyr_dye:dark_green", "kyr_core:cactus", 10);
  register_cooking("kyr_dye:green", "group:sea_pickle", 10);
  // The length passed on is the index of the first empty name: 2 for red and white. With all four
  // places filled, find returns the end and the length is 4.
  for (const Mix& mix : mixes)
    register_shapeless(cat(mix.dye, " ", mix.count),
        {mix.from, static_cast<std::size_t>(std::ranges::find(mix.from, Name()) - mix.from)});
  for (const auto& [dye, item] : returns) register_shaped(item, {{dye}});
}

const Module module{"kyr_dye", {}, load};

}  // namespace

// The group's own words may differ from the id: "unicolor_dark_orange" finds the brown row and
// gives "kyr_dye:brown".
Name unicolor_to_dye(Name group) {
  const auto dye = std::ranges::find(dyes, group, &Dye::unicolor);
  return dye == std::end(dyes) ? Name() : Name(cat("kyr_dye:", dye->id));
}

void add_bone_meal_particle(Pos pos, const kyr_bone_meal::Sparkle& own, std::source_location caller) {
  log_warning("kyr_dye.add_bone_meal_particles() is deprecated.  Read kyr_bone_meal/API.md!");
  // The header's default argument is evaluated where the function is called, so this names the
  // line that still uses the old function.
  log_warning(caller.file_name(), ":", caller.line());
  kyr_bone_meal::add_bone_meal_particle(pos, own);
}

// Here the caller's place is passed on instead of being logged.
void register_on_bone_meal_apply(kyr_bone_meal::Apply f, std::source_location caller) {
  log_warning("kyr_dye.register_on_bone_meal_apply() is deprecated.  Read kyr_bone_meal/API.md!");
  kyr_bone_meal::register_on_bone_meal_apply(f, caller);
}

}  // namespace tarnwick::kyr_dye
