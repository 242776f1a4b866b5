/*
 * Gives a player an item with a two-line description, follows its name through three seconds, then
 * changes slots to see a renamed stack and a slot that shows nothing.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "tarnwick.h"

namespace tarnwick::show_wielded_item {
namespace {

const Test names{
    "the name of what comes into the hand is read for three seconds", [] {
      Game game("tarnwick", [] { register_craftitem(":try:thing", {.description = "A thing\nof two lines"}); });
      Hand anna(game, "anna");
      const auto shown = [&] {
        // The text is found by its offset alone: three rows of bars put it at 76 + 25 + 3 * 28 =
        // 185 above the edge.
        for (const auto& [_, e] : hud_of(anna.player()))
          if (e.offset_y == -185) return e.content;
        return std::string("none");
      };
      anna.give("try:thing");
      anna.wait(0.1);
      SAME(shown(), "A thing");
      anna.wait(2.9);
      SAME(shown(), "A thing");
      anna.wait(0.1);
      SAME(shown(), "");
      ItemStack own("try:thing");
      own.meta().set("description", "Mine");
      anna.slot(2).holds(own).wait(0.1);
      SAME(shown(), "Mine");
      anna.slot(3).wait(0.1);
      SAME(shown(), "");
    }};

}  // namespace
}  // namespace tarnwick::show_wielded_item
