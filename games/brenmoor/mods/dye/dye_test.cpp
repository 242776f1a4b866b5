/*
 * Crafts with the recipes as a player would and compares what comes out. The first test checks
 * single recipes and then works out which dyes can be reached from flowers and coal alone. The
 * second colours wool. Both go through one helper that turns a row of cells into the text of the
 * result.
 */
#include "testing/meadow.h"
#include "dye/dye.h"

namespace brenmoor::dye {
namespace {

// The width is the number of cells, so they lie in a single row. The text has the name and, above
// one, the count, as in "dye:red 4"; it is empty when no recipe fits.
std::string made(std::vector<ItemStack> cells) {
  return craft_result(Method::normal, static_cast<int>(cells.size()), cells).output.to_text();
}

const Test colors{
    "every dye can be made, from flowers, coal and berries or from other dyes", [] {
      Meadow meadow;
      SAME(made({"flowers:rose"}), "dye:red 4");
      SAME(made({"flowers:tulip_black"}), "dye:black 4");
      SAME(made({"default:coal_lump"}), "dye:black 4");
      SAME(made({"default:blueberries"}), "dye:violet 2");
      SAME(made({"dye:violet", "dye:pink"}), "dye:magenta 2");
      SAME(made({"dye:black", "dye:white"}), "dye:grey 2");

      std::set<std::string> can;
      for (const char* flower :
          {"rose", "tulip", "dandelion_yellow", "chrysanthemum_green", "geranium", "viola", "dandelion_white"})
        can.insert(split(made({ItemStack(Name(cat("flowers:", flower)))}), " ")[0]);
      can.insert("dye:black");
      // Tries all pairs again and again until a round adds nothing. The list now is a copy, so
      // dyes found in a round are mixed in the next one.
      for (std::size_t before = 0; before != can.size();) {
        before = can.size();
        const std::vector<std::string> now(can.begin(), can.end());
        for (const std::string& a : now)
          for (const std::string& b : now)
            if (const std::string dye = made({a, b}); !dye.empty()) can.insert(split(dye, " ")[0]);
      }
      // All 15 dyes must have been reached, though only eight were there at the start.
      SAME(can.size(), std::size(dyes));
    }};

const Test wool{
    "any wool takes any colour; old colours have new names", [] {
      Meadow meadow;
      SAME(made({"dye:red", "wool:white"}), "wool:red");
      SAME(made({"wool:blue", "dye:dark_grey"}), "wool:dark_grey");
      SAME(made({"wool:gold", "dye:yellow"}), "wool:yellow");
      SAME(plain_text(item_def("wool:dark_green").description), "Dark Green Wool");
    }};

}  // namespace
}  // namespace brenmoor::dye
