/*
 * Checks the text form of schematics in both directions. One case reads a drawing and looks at
 * single cells, one writes a generated schematic and reads it back, and one feeds in broken texts
 * and compares the messages. None of them needs a world, since parse_schematic and schematic_text
 * work on text and cells alone.
 */
#include "engine/base/log.h"
#include "engine/testing/check.h"
#include "engine/world/schematic.h"

namespace engine {
namespace {

const Test drawn{
    "a schematic is read as it is drawn", [] {
      const auto s = parse_schematic(
          "# a stump\nT a:tree byte 3 force\nä a:leaf chance 100\n\n"
          "layer 0-1\n...\n.T.\n\nlayer 3 chance 7\nää.\n..T\n");
      CHECK(s);
      if (!s) return;
      // Width 3, height 4 because the highest layer is 3, and depth 2.
      SAME(s->size, "(3,4,2)");
      SAME(s->at(1, 0, 0).name, "a:tree");  // the lower row is the southern one
      SAME(s->at(1, 1, 0).byte, 3);
      CHECK(s->at(1, 1, 0).force && !s->at(1, 3, 1).force);
      SAME(s->at(0, 3, 1).name, "a:leaf");
      SAME(s->at(0, 3, 1).chance, 100);
      // No layer draws height 2, so its cells stay open, yet it counts towards the height.
      SAME(s->at(0, 2, 1).chance, 0);
      // The chance of layer 3 makes the list exist; the other heights are filled with 255.
      SAME(s->layer_chance[2], 255);
      SAME(s->layer_chance[3], 7);
    }};

const Test written{
    "a written schematic reads back as the same", [] {
      Schematic s{{3, 40, 2}, {}, std::vector<std::uint8_t>(40, 255)};
      for (int i = 0; i < 240; ++i) {
        // Open cells are built just as the reader fills them, since a dot keeps no name or byte to
        // compare.
        const bool open = i % 7 == 0;
        if (open) s.cells.push_back({"air", 0, 0, false});
        else
          s.cells.push_back({Name(cat("a:node_", i % 150)), static_cast<std::uint8_t>(i),
              static_cast<std::uint8_t>(255 - i % 3), i % 2 == 1});
      }
      s.layer_chance[4] = 9;
      const std::string text = schematic_text(s);
      std::string error;
      const auto again = parse_schematic(text, &error);
      SAME(error, "");
      if (!again) return;
      SAME(again->size, s.size);
      CHECK(again->layer_chance == s.layer_chance);
      for (std::size_t i = 0; i < s.cells.size(); ++i) {
        const Schematic::Cell &a = s.cells[i], &b = again->cells[i];
        CHECK(a.name == b.name && a.byte == b.byte && a.chance == b.chance && a.force == b.force);
      }
    }};

const Test mistakes{
    "a mistake in a schematic is named with its line", [] {
      // The last three mistakes show up only when the layers are built, so their messages name the
      // layer and not a line.
      struct {
        const char *text, *error;
      } const table[] = {
          {"T a:b\nTT\n", "line 2: a row must follow a line \"layer N\""},
          {"T a:b\nT a:c\n", "line 2: this character is in use already"},
          {"T a:b bite 3\n", "line 1: \"bite\" isn't known here: byte N, chance N, force"},
          {"T a:b byte 256\n", "line 1: byte must be a number from 0 to 255"},
          {"layer -1\n.\n", "line 1: a layer must be a number from 0 to 1000"},
          {"layer 0\n..\nX.\n", "layer 0: \"X\" isn't in the legend"},
          {"layer 0\n..\n\nlayer 1\n...\n", "layer 1: all rows must be 2 long"},
          {"layer 0\n..\n\nlayer 1\n..\n..\n", "layer 1: 2 rows, not 1"},
      };
      for (const auto& [text, expected] : table) {
        std::string error;
        CHECK(!parse_schematic(text, &error));
        SAME(error, expected);
      }
    }};

}  // namespace
}  // namespace engine
