/*
 * Plays whole games through a Hand, which moves, turns and presses keys for a player, and then
 * compares items, forms, targets and positions. Waiting lets the game run on, so that what was
 * asked for takes effect before a check. One test ends its game and starts another on the same
 * folder to see what was kept.
 */
#include "engine/client/forms.h"
#include "engine/objects/body.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "engine/testing/test_folder.h"

namespace engine {
namespace {

std::string items() {
  std::string all;
  for (const Object item : all_entities()) all += cat(*item[item_entity::itemstring], item.pos(), item.velocity(), " ");
  return all;
}

const Test far_away{
    "what lies on the ground sleeps while nobody is near, and lasts beyond the game", [] {
      const TestFolder folder;
      const auto start = [&] {
        return GameOptions{
            .game = "proving",
            .world = folder,
            .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}},
            .pass_errors_on = true,
        };
      };
      {
        Game game(start());
        Hand ann(game, "ann");
        ann.go({0, 20, 0});
        ann.wait(3);
        // She falls from 20, lands at 8.5 and pays 6 of her 20 health for it.
        SAME(values(ann.player().pos(), ann.player().velocity(), ann.player().health()), "(0,8.5,0) (0,0,0) 14");
        add_item({5, 10, 0}, "ground:stick 64");
        ann.wait(2);
        SAME(items(), "ground:stick 64(5,8.8,0)(0,0,0) ");
        ann.go({300, 9, 0});
        ann.wait(0.2);
        SAME(items(), "");
        ann.go({0, 9, 0});
        ann.wait(0.2);
        SAME(items(), "ground:stick 64(5,8.8,0)(0,0,0) ");
        // Runs when the first game ends with this scope. The pick must be saved although it is
        // added so late, and far from the player.
        on_leave.add([](Player) { add_item({300, 9, 0}, "ground:pick"); });
      }
      Game game(start());
      Hand ann(game, "ann");
      ann.wait(0.2);
      SAME(items(), "ground:stick 64(5,8.8,0)(0,0,0) ");
      ann.go({303, 9, 0});
      ann.wait(1);
      SAME(items(), "ground:pick(300,8.8,0)(0,0,0) ");
    }};

const Test death{
    "the dead may come back, after they have read what a rule tells them", [] {
      Game game("proving");
      Hand ann(game, "ann");
      Player player = ann.player();
      on_die.add([](Player player) { show_form(player, "farewell", "size[1,1]"); });
      player.set_health(0);
      ann.wait(0.1);
      SAME(ann.form_name(), "farewell");
      ann.close();
      ann.wait(0.1);
      // The game's own form waits until the one from the rule is closed.
      SAME(ann.form_name(), "__builtin:death");
      ann.press("respawn");
      ann.wait(0.1);
      SAME(player.health(), 20);
      SAME(ann.form_name(), "");
    }};

const Test together{
    "players who stand in each other aim at the land, and at whoever stands before them", [] {
      Game game("proving");
      Hand ann(game, "ann"), bob(game, "bob");
      ann.go({0, 8.5, 0}).turn(0, 60);
      bob.go({0, 8.5, 0});
      ann.wait(0.1);
      bob.go(ann.player().pos());
      SAME(ann.target().kind, Pointed::node);
      bob.go({0, 8.5, 1.5});
      CHECK(ann.turn(0, 20).target().target() == bob.player());
      // The dead bar no way.
      ann.keys({Key::up}).wait(1);
      CHECK(ann.player().pos().z < 1);
      bob.player().set_health(0);
      // No key is pressed again: the one from before is still held, and she walks on through the
      // place at 1.5 where bob stopped her while he lived.
      ann.wait(1);
      CHECK(ann.player().pos().z > 3);
    }};

}  // namespace
}  // namespace engine
