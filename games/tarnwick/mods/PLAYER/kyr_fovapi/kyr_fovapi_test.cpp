/*
 * Applies and removes modifiers on one player and compares the resulting view after each step.
 * `define` registers four of them: two factors, an angle and an exclusive angle. The handlers of
 * one write into the shared `called`, which shows in the end how often they ran. A death and
 * respawn must clear everything, and a registration that lacks its time must throw.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_fovapi/kyr_fovapi.h"

namespace tarnwick::kyr_fovapi {
namespace {

struct State {
  std::string called;
};
PerGame<State> state;

void define() {
  const auto note = [](const char* what) { return [what](Player) { state->called += what; }; };
  register_modifier({
      .name = "bow",
      .fov_factor = 0.8,
      .time = 1.0,
      .reset_time = 0.3,
      .on_start = note("+bow "),
      .on_end = note("-bow "),
  });
  // No reset time here, so taking it away lasts 2 seconds as well.
  register_modifier({.name = "dark", .fov_factor = 0.6, .time = 2.0});
  register_modifier({.name = "angle", .fov_factor = 70.0, .time = 0.0, .is_multiplier = false});
  register_modifier({
      .name = "glass",
      .fov_factor = 8.0,
      .time = 0.1,
      .reset_time = 0.5,
      .is_multiplier = false,
      .exclusive = true,
  });
}

const Test views{
    "changes of the view are put together and taken apart again", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      const Player player = anna.player();
      const auto view = [&] {
        const Player::Fov fov = player.fov();
        return cat(fov.value, fov.is_factor ? " times in " : " in ", fov.seconds);
      };
      struct Row {
        char what;
        Name modifier;
        const char* view;
      };
      // The rows build on each other: dark on top of bow gives 0.8 * 0.6 = 0.48, and without bow
      // 0.6 is left. While glass is there dark is refused, so that without glass bow's 0.8 comes
      // back.
      for (const Row& row : {Row{'+', "bow", "0.8 times in 1"}, {'+', "bow", "0.8 times in 1"},
               {'-', "dark", "0.8 times in 1"}, {'+', "dark", "0.48 times in 2"}, {'-', "bow", "0.6 times in 0.3"},
               {'-', "dark", "0 in 2"}, {'+', "bow", "0.8 times in 1"}, {'+', "glass", "8 in 0.1"},
               {'+', "dark", "8 in 0.1"}, {'-', "glass", "0.8 times in 0.5"}, {'-', "bow", "0 in 0.3"},
               {'+', "angle", "70 in 0"}, {'+', "bow", "56 in 1"}, {'-', "bow", "70 in 0.3"}, {'-', "angle", "0 in 0"},
               {'+', "nothing", "0 in 0"}, {'+', "bow", "0.8 times in 1"}}) {
        if (row.what == '+') apply_modifier(player, row.modifier);
        else remove_modifier(player, row.modifier);
        if (view() != row.view) SAME(cat(row.what, row.modifier, ": ", view()), row.view);
      }
      // Five rows add bow but it starts four times, as the second row finds it there already.
      SAME(state->called, "+bow -bow +bow -bow +bow -bow +bow ");
      HealthReason killed;
      Player(player).set_health(0, killed);
      Player(player).respawn();
      SAME(view(), "0 in 0");
      // This would be refused as a duplicate if the respawn had left bow in the list.
      apply_modifier(player, "bow");
      SAME(view(), "0.8 times in 1");
    }};

const Test refused{
    "a change of the view without its numbers stops the game from loading", [] {
      std::string why;
      try {
        Game game("tarnwick", [] { register_modifier({.name = "half", .fov_factor = 0.5}); });
      } catch (const std::runtime_error& error) {
        why = error.what();
      }
      CHECK(contains(why, "Transition time must be a number"));
    }};

}  // namespace
}  // namespace tarnwick::kyr_fovapi
