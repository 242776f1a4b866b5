/*
 * Checks that a player's loss of health runs through the modifiers by priority, that the reason
 * reaches the damage callback intact, and that a dead player revives in a world where damage is
 * off. The registered modifiers and the callback append to one log per game, and a shared factor
 * sets how much damage each modifier leaves. Each blow starts from an empty log and full health,
 * so one string shows both the order and the outcome.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "engine/testing/test_folder.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_damage {
namespace {

struct State {
  std::string log;
  double factor = 1;
};
PerGame<State> state;

void define() {
  const auto note = [](const char* name, double priority) {
    register_modifier(
        [name](Object, double damage) -> std::optional<double> {
          state->log += name;
          return damage * state->factor;
        },
        priority);
  };
  // Registered out of order on purpose: only sorting by priority can give "first middle last".
  note("last ", 1000);
  note("first ", -100);
  note("middle ", 0);
  register_on_damage([](Object, double damage, Reason& reason) {
    state->log += cat(reason.type, " ", damage, reason.flags.bypasses_armor ? " armour" : "");
  });
  register_entity(":try:arrow", EntityDef{.fields = {_is_arrow(true)}});
}

const Test chain{
    "a player's hit passes the modifiers in their order and keeps its reason", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      Player player = anna.player();
      force_node(node_at(player.pos()));
      // The log is emptied before the health is refilled, so the expected strings also prove that
      // gaining health runs no modifiers.
      const auto hit = [&](auto strike) {
        state->log.clear();
        player.set_health(20);
        strike();
        return state->log;
      };

      SAME(hit([&] { kyr_util::deal_damage(player, 3, {.type = "explosion"}); }), "first middle last explosion 3");
      SAME(player.health(), 17);
      SAME(hit([&] { kyr_util::deal_damage(player, 2); }), "first middle last generic 2 armour");
      SAME(hit([&] {
        // Here no helper deals the damage: a plain drop from 20 to 19 must still go through the
        // chain as 1 damage of the type put into the reason.
        HealthReason r;
        r.fields.set(_kyr_type, Name("starve"));
        player.set_health(19, r);
      }),
          "first middle last starve 1 armour");
      Object arrow = add_entity(player.pos(), "try:arrow");
      arrow.set(_source_object, player);
      // The engine only says "punch"; the arrow's own field turns that into "arrow", and its
      // _source_object becomes the source while the arrow stays the direct one.
      HealthReason shot{.type = "punch", .by = arrow};
      SAME(from_engine(shot).type, "arrow");
      CHECK(&from_engine(shot) == &from_engine(shot) && from_engine(shot).source == player &&
            from_engine(shot).direct == arrow);
      // Each modifier halves what the one before it left: 56, 28, 14, 7, so health ends at 20 - 7
      // = 13.
      state->factor = 0.5;  // three times
      SAME(hit([&] { kyr_util::deal_damage(player, 56, {.type = "explosion"}); }), "first middle last explosion 7");
      SAME(player.health(), 13);
      // An answer of 0 ends the chain, so neither the later modifiers nor the damage callback
      // write to the log.
      state->factor = 0;  // the first one takes all of it
      SAME(hit([&] { kyr_util::deal_damage(player, 3); }), "first ");
      SAME(player.health(), 20);
    }};

const Test respawning{
    "who died before damage was switched off comes back to life", [] {
      const TestFolder world;
      const auto options = [&](const char* damage) {
        return GameOptions{
            .game = "tarnwick", .world = world, .settings = {{"mg_name", "flat"}, {"enable_damage", damage}}};
      };
      {
        Game game(options("true"));
        Hand anna(game, "anna");
        anna.player().set_health(0);
        anna.leave();
      }
      // The first game has ended with its block by now, so this one finds the dead player in the
      // same world folder.
      Game game(options("false"));
      Hand anna(game, "anna");
      anna.wait(0.2);
      SAME(anna.player().health(), 20);
    }};

}  // namespace
}  // namespace tarnwick::kyr_damage
