/*
 * Plays two games to check what the void does to players and to an item lying there. Each game
 * sends a player far below the world, lets game time pass, and then reads health, height and
 * messages.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "engine/terminal/person.h"
#include "kyr_hunger/kyr_hunger.h"

namespace tarnwick::kyr_void_damage {
namespace {

const Test depths{
    "the depths of the void kill players, send home who can't be hurt, and swallow items", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      Player player = anna.player();
      const Vec deep{0, -200, 0};
      anna.go(deep);
      const Object item = add_item(deep, "kyr_core:dirt");
      kyr_hunger::set_hunger(player, 10);  // too little to heal
      anna.wait(1.2);
      SAME(player.health(), 12);
      CHECK(!item);
      // Given only after the first damage, so the health has to stay at 12 while she is sent up.
      player.set_armor({{"immortal", 1}});
      anna.told();
      anna.wait(0.6);
      CHECK(player.pos().y > 0 && player.health() == 12);
      SAME(join(anna.told(), ""), "The void is off-limits to you!");
    }};

const Test fall{
    "who dies in the void of the End falls no further, and is back on the ground after that", [] {
      Game game("tarnwick");
      Person anna(game, false);
      anna.line("join anna");
      const Player player = find_player("anna");
      anna.line("go 300 -27100 300");
      for (int i = 0; i < 9 && player.health() > 0; ++i) anna.line("wait 60");
      SAME(anna.line("wait 60"), "waited 60 s");
      CHECK(contains(anna.line("look"), "you are in the void"));
      anna.line("press respawn; wait 2");
      const double ground = player.pos().y;
      // Landing at the same height after a jump shows that there is ground under her.
      anna.line("keys jump; wait 0.2; keys; wait 2");
      SAME(player.pos().y, ground);
    }};

}  // namespace
}  // namespace tarnwick::kyr_void_damage
