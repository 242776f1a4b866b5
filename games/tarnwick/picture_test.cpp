// What one sees of things that are put up to be looked at.
#include "engine/testing/type_lines.h"
#include "engine/terminal/hand.h"
#include "engine/terminal/picture.h"

namespace tarnwick {
namespace {

// The strongest of red, green and blue in the middle of the view, and how bright that is.
struct Seen {
  // Holds 'r', 'g' or 'b'. Red and green must be strictly stronger than their rivals, so grey,
  // white and black come out as 'b'.
  char color;
  // From 0 to 255: the largest of the three shares, not their sum or mean.
  int bright;
};
// Takes a new picture at each call, so it shows the world as it is then. A test that compares two
// states has to keep the first result before it changes anything.
Seen seen_by(Hand& anna) {
  const Picture picture = take_picture(anna.player(), 33, 33);
  // A side of 33 is odd and so has a true middle: row 16, column 16, with 16 pixels on each side,
  // at the index 33 * 16 + 16 = 544.
  const std::uint32_t pixel = picture.pixels[33 * 16 + 16];
  // The shift binds more tightly than the &, so each share is moved down first and then cut to 8
  // bits: 0xC08040 gives 192, 128 and 64.
  const int red = pixel >> 16 & 255, green = pixel >> 8 & 255, blue = pixel & 255;
  // 192, 128, 64 gives 'r' and 192; 90, 90, 90 gives 'b' and 90.
  return {red > std::max(green, blue) ? 'r' : green > blue ? 'g' : 'b', std::max({red, green, blue})};
}

const Test shown{
    "banners, framed items, armour, letters and fire in a furnace show, and so does what stands behind a pane", [] {
      // The lines are typed in their order, and the last ones turn the view so that the thing lies
      // in the middle, the one place that is judged.
      const struct {
        const char* what;
        std::vector<const char*> lines;
        char color;
      } rows[] = {
          {"a red banner", {"give kyr_banners:banner_item_red", "place 0 9 3", "turn 0 0"}, 'r'},
          {"a blue banner", {"give kyr_banners:banner_item_blue", "place 0 9 3", "turn 0 0"}, 'b'},
          {"a red banner at a wall",
              {"give kyr_banners:banner_item_red", "set 0 11 3 kyr_core:stone", "set 0 10 3 kyr_core:stone",
                  "aim 0 11 3", "place", "turn 0 0"},
              'r'},
          {"the sand under seagrass", {"set 0 10 3 kyr_ocean:seagrass_sand", "turn 0 0"}, 'r'},
          {"an emerald in a frame",
              {"give kyr_core:emeraldblock", "give kyr_itemframes:item_frame", "set 0 10 3 kyr_core:stone",
                  "aim 0 10 3 -z", "place frame", "aim frame", "place emerald"},
              'g'},
          {"gold behind a pane",
              {"set 0 10 2 panes:pane_natural_flat", "set 0 10 3 kyr_core:glass", "set 0 10 4 kyr_core:goldblock",
                  "turn 0 0"},
              'r'},
          {"a golden chestplate on its stand",
              {"give kyr_armor:chestplate_gold", "set 0 9 3 kyr_armor_stand:armor_stand", "aim armor stand",
                  "place chestplate", "turn 0 15"},
              'r'},
          {"a closed door, for who stands in the doorway",
              {"give kyr_doors:wooden_door", "place door 0 9 3", "go 0 9 3", "set 0 10 1 kyr_core:emeraldblock",
                  "wait 0.5", "turn 180 0"},
              'r'},
          {"the earth between the leaves of a clover",
              {"set 0 8 0 kyr_core:dirt", "set 0 9 0 kyr_flowers:clover", "go 0.2 9 0", "turn 0 90"}, 'r'},
          {"the upper half of a sunflower", {"give kyr_flowers:sunflower", "place sunflower 0 9 3", "turn 0 0"}, 'r'},
          {"the wall beside a torch, for who stands close to it",
              {"give kyr_torches:torch", "set -1 10 0 kyr_core:lapisblock", "aim -1 10 0", "place", "turn 110 0"}, 'b'},
          {"a sheep with red wool",
              {"give mobs_yrm:sheep", "give kyr_dye:red", "place sheep 0 9 3", "aim sheep", "place red dye"}, 'r'},
          {"a furnace that burns",
              {"give kyr_furnaces:furnace", "give kyr_core:coal_lump", "give kyr_core:sand", "place furnace 0 9 2",
                  "aim furnace", "place", "move coal fuel", "move sand input", "close", "wait 1", "aim furnace"},
              'r'},
          {"the wood between two lines on a sign",
              {"set 0 10 3 kyr_core:stone", "give kyr_signs:wall_sign", "place sign 0 10 2", "press text Lake done",
                  "turn to 0 10.06 2.4"},
              'r'},
          {"an apple on the ground", {"give kyr_core:apple", "turn 0 0", "drop", "wait 1", "aim apple"}, 'r'},
      };
      for (const auto& row : rows) {
        // A new game for each row, so that no node, item or turn of the head is left over from the
        // row before.
        Game game("tarnwick");
        Hand anna(game, "anna");
        type_lines(anna, {"go 0 0", "clock 0.5", "wait 0.5"});
        for (const char* line : row.lines) anna.line(line);
        anna.wait(0.5);
        // The name of the row stands on both sides, so that a failure tells which one it was: "a
        // red banner b" against "a red banner r".
        SAME(cat(row.what, " ", seen_by(anna).color), cat(row.what, " ", row.color));
      }
    }};

const Test hung{
    "a painting right under the ceiling isn't black", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.line("go 0 0");
      anna.line("clock 0.5");
      // Of the 45 places this fills 25: the whole layer at y = 11 as the ceiling, and the wall at
      // z = 3 below it. The room at y 9 to 10 and z 1 to 2 stays open for the painting and the
      // view.
      for (int x = -2; x <= 2; ++x)
        for (int y = 9; y <= 11; ++y)
          for (int z = 1; z <= 3; ++z)
            if (y == 11 || z == 3) set_node({x, y, z}, {"kyr_core:stone"});
      // Aims at the side of the wall that faces anna, at y = 10, so the painting hangs with the
      // ceiling right above it.
      type_lines(anna, {"give kyr_paintings:painting", "aim 0 10 3 -z", "place", "wait 1", "aim painting"});
      CHECK(seen_by(anna).bright > 60);
    }};

const Test switched{
    "one sees whether a lever and a wire are on", [] {
      // The state is appended to these beginnings, as in "corvels_walllever:wall_lever_off".
      for (const char* what : {"corvels_walllever:wall_lever_", "corvels:wire_00000000_"}) {
        Game game("tarnwick");
        Hand anna(game, "anna");
        type_lines(anna, {"go 0 0", "clock 0.5", "set 0 9 0 air", "turn 0 90"});
        // Both states are put at the same place and seen from the same spot, so only the node can
        // make the difference.
        const auto bright = [&](const char* state) {
          anna.line(cat("set 0 9 0 ", what, state, " 10"));
          return seen_by(anna).bright;
        };
        const int off = bright("off");
        // A ratio, not a fixed step: if off is 80, on has to be above 120.
        CHECK(bright("on") > off * 1.5);
      }
    }};

const Test blind{
    "the blind see little more than what stands right before them", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      type_lines(anna, {"go 0 0", "clock 0.5", "say /summon mobs_yrm:cow 4,9,6", "turn 0 0"});
      // Compares the green share alone, from a new picture at each call. Index 0 is a corner of
      // the view.
      const auto bright = [&](std::size_t at) { return take_picture(anna.player(), 33, 33).pixels[at] >> 8 & 255; };
      constexpr std::size_t middle = 33 * 16 + 16;
      // Kept from before the blindness, as the check at the end wants exactly this value again.
      const auto clear = bright(middle);
      // Shows that the corner is bright and the cow is in sight at first; without this, the dark
      // corner later would prove nothing.
      CHECK(bright(0) > 60 && contains(anna.line("look"), "Cow"));
      anna.line("say /effect blindness 60");
      CHECK(bright(0) == 0 && bright(middle) == clear && !contains(anna.line("look"), "Cow"));
    }};

const Test steps{
    "the step of a stair is brighter than its front", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      // At 43 degrees down the view meets the upright front of the lower step; at 36 it passes
      // just over the edge and falls on the step itself.
      type_lines(anna, {"go 0 0", "clock 0.5", "set 0 9 2 kyr_stairs:stair_wood", "turn 0 43"});
      const int front = seen_by(anna).bright;
      anna.line("turn 0 36");
      // The step has to be brighter by a fifth: a front of 100 asks for more than 120.
      CHECK(seen_by(anna).bright > front * 1.2);
    }};

}  // namespace
}  // namespace tarnwick
