/*
 * Checks that the nodes around a player follow the world within half a second, and that tables of
 * modules outlast a restart.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_playerinfo/kyr_playerinfo.h"
#include "testing/flat_land.h"

namespace tarnwick::kyr_playerinfo {
namespace {

const Test around{
    "what surrounds a player is known within half a second", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const auto known = [&] {
        const Surroundings& a = *surroundings("anna");
        return cat(a.node_stand, " ", a.node_stand_below, " ", a.node_feet, " ", a.node_head, " ", a.node_head_top);
      };
      // Five empty names with four spaces between them, as no look has happened yet.
      SAME(known(), "    ");
      anna.go({0, 8.5, 0});
      set_node({0, 8, 0}, {"kyr_core:stone"});
      set_node({0, 7, 0}, {"kyr_core:dirt"});
      set_node({0, 10, 0}, {"kyr_core:vine"});
      anna.wait(0.5);
      // Head and top of the head, at 9.9 and 10.4, are both in node 10, so the vine shows twice.
      SAME(known(), "kyr_core:stone kyr_core:dirt air kyr_core:vine kyr_core:vine");
      anna.player().set_pos({5000, 100, 0});
      anna.wait(0.5);
      SAME(known(), "air air air air air");
      anna.leave();
      CHECK(!surroundings("anna"));
    }};

const Test kept{
    "what modules remember of a player is there after a restart, whether the player came or not", [] {
      const TestFolder folder;
      Game game(flat_land(folder));
      // Neither anna nor berta joins in this test: a table needs only a name.
      get_mod_meta("anna", "carts").set("attached_to", "cart 7");
      SAME(get_mod_meta("anna", "carts")["attached_to"].text(), "cart 7");
      CHECK(get_mod_meta("anna", "boats").is_table() && get_mod_meta("berta", "carts").size() == 0);
      game.restart();
      SAME(get_mod_meta("anna", "carts")["attached_to"].text(), "cart 7");
    }};

}  // namespace
}  // namespace tarnwick::kyr_playerinfo
