/*
 * Plays both commands in a world that starts with an old homes file, and checks the replies, the
 * player's position and what is left in the file. Steps depend on each other: the old home must be
 * visited before a new one replaces it.
 */
#include "testing/meadow.h"
#include "engine/testing/test_folder.h"
#include "sethome/sethome.h"

namespace brenmoor::sethome {
namespace {

GameOptions options(const std::string& folder) {
  return {
      .game = "brenmoor",
      .world = folder,
      .settings = {{"mg_name", "singlenode"}},
      .pass_errors_on = true,
  };
}

const Test homes{
    "players set their home and come back to it; old homes leave their file", [] {
      const TestFolder folder;
      // Anna's second line wins, eve's has no numbers, and the last has no line end, so only anna
      // and ben get homes.
      write_file(folder / "homes", "1 2 3 anna\n10 20 30 anna\n4.25 5 -6 ben\nx y z eve\n7 8 9 last");
      Game game(options(folder));
      Hand anna(game, "anna");
      CHECK(contains(anna.say("/home"), "say /grant anna home first"));
      set_privileges("anna", {"home", "interact"});
      SAME(plain_text(anna.say("/home")), "Teleported to home!");
      SAME(anna.player().pos(), Vec{10, 20, 30});
      anna.go({1.5, 2.25, -3});
      SAME(plain_text(anna.say("/sethome")), "Home set!");
      // Rewriting keeps one decimal, so 4.25 comes out as 4.2.
      SAME(read_file(folder / "homes").value_or("none"), "4.2 5.0 -6.0 ben\n");
      anna.go({50, 50, 50}).say("/home");
      SAME(anna.player().pos(), Vec{1.5, 2.25, -3});
      Hand eve(game, "eve");
      set_privileges("eve", {"home"});
      SAME(plain_text(eve.say("/home")), "Set a home using /sethome");
      CHECK(!set("nobody", Vec{1, 2, 3}) && !get("nobody").pos && !get("nobody").refusal.empty());
    }};

}  // namespace
}  // namespace brenmoor::sethome
