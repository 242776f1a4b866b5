/*
 * Plays through a player's hand and checks which achievements follow: one test crafts and calls
 * unlock directly, the other digs stone without and with a pickaxe.
 */
#include "testing/meadow.h"
#include "kyr_achievements/kyr_achievements.h"

namespace tarnwick::kyr_achievements {
namespace {

const Test reached{
    "achievements come by crafting and by deeds, and their button shows them", [] {
      Game game("tarnwick", [] { register_shapeless("kyr_tools:sword_wood", {"kyr_core:dirt"}); });
      Hand anna(game, "anna");
      anna.player().inventory().set("craft", 1, "kyr_core:dirt");
      anna.move("craftpreview", 1, "main", 1);
      CHECK(has_achievement("anna", "kyr:buildSword"));
      // Set beforehand so that the later check proves that unlocking removed it.
      anna.player().meta().set("kyr_smithing_table:achievement_trims", "return {}");
      unlock("anna", "kyr:lots_of_trimming");
      CHECK(!anna.player().meta().has("kyr_smithing_table:achievement_trims"));
      anna.press("__kyr_achievements");
      // Two are expected: the sword crafted above and the trimming unlocked by hand.
      CHECK(contains(draw_form(anna.player()), "Achievements of anna: 2 of ") &&
            contains(draw_form(anna.player()), "+ On Guard"));
    }};

const Test dug{
    "stone counts for those who get it", [] {
      kyr_core::Meadow meadow;
      set_node(meadow.at, {"kyr_core:stone"});
      CHECK(meadow.anna.aim(meadow.at).dig() && !has_achievement("anna", "kyr:stoneAge"));
      // The bare hand dug the first stone away without earning anything, so the pickaxe needs
      // another.
      set_node(meadow.at, {"kyr_core:stone"});
      meadow.anna.holds("kyr_tools:pick_wood").aim(meadow.at);
      CHECK(meadow.anna.dig() && has_achievement("anna", "kyr:stoneAge"));
    }};

}  // namespace
}  // namespace tarnwick::kyr_achievements
