/*
 * Plays the life of status effects through in small games: registering them, giving, refusing and
 * ending them, saving and loading them, and letting them change damage. Effects made by noting
 * write their starts, loads and ends into one shared log, and take_log reads and empties it, so a
 * comparison sees just what happened since the last one. The extra effects and entities are
 * registered in the function handed to Game, before a Hand joins as the player. Time passes in the
 * waits and runs, so the seconds in a test add up from line to line.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_potions {
namespace {

struct State {
  std::string log;
};
PerGame<State> state;

// Takes the factors from def but overwrites its name, description and three of its handlers. The
// handlers hold a copy of the name, because they run long after this call is over.
EffectDef noting(Name name, EffectDef def = {}) {
  def.name = name;
  def.description = "Try";
  def.on_start = [name](Object, double factor) { state->log += cat(name, " starts ", factor, "; "); };
  def.on_load = [name](Object, double factor) { state->log += cat(name, " loads ", factor, "; "); };
  def.on_end = [name](Object) { state->log += cat(name, " ends; "); };
  return def;
}
// Also called with its result ignored, to drop entries that the next comparison should not see.
std::string take_log() { return std::exchange(state->log, ""); }

const Test curves{
    "levels and factors of effects lie on lines, or on curves when less is stronger", [] {
      Game game("tarnwick", [] {
        // Without a second factor, level 2 has twice the first: half goes from 0.5 to 1. For below
        // that is -2, which is lower than -1, so less is stronger and it gets a curve.
        register_effect({.name = "half", .description = "Half", .uses_factor = true, .lvl1_factor = 0.5});
        register_effect({.name = "below", .description = "Below", .uses_factor = true, .lvl1_factor = -1});
      });
      struct Row {
        Name effect;
        const char* factors;
        bool inv_factor = false;
      };
      // Rows without inv_factor grow by the same amount per level, strength by 0.3. The others fit
      // a + b / level: poison has 1.25 and 0.6 at the first two levels, so b = 1.3 and a = -0.05,
      // and level 3 has 1.3 / 3 - 0.05 = 0.38333.
      for (const Row& row : std::initializer_list<Row>{
               {"bad_omen", "1 2 3 4 "},
               {"half", "0.5 1 1.5 2 "},
               {"strength", "1.3 1.6 1.9 2.2 "},
               {"slowness", "0.15 0.3 0.45 0.6 "},
               {"withering", "2 1 0.66666666666667 0.5 ", true},
               {"poison", "1.25 0.6 0.38333333333333 0.275 ", true},
               {"darkness", "30 20 16.666666666667 15 ", true},
               {"below", "-1 -2 -2.3333333333333 -2.5 ", true},
           }) {
        const Effect& effect = *find_effect(row.effect);
        std::string factors;
        for (int level = 1; level <= 4; ++level) factors += cat(effect.level_to_factor(level), " ");
        SAME(factors, row.factors);
        CHECK(effect.inv_factor == row.inv_factor);
        // The way back has to hit the whole level despite rounding in the factor, also at level 5,
        // which the strings above don't cover.
        for (int level = 1; level <= 5; ++level) SAME(effect.factor_to_level(effect.level_to_factor(level)), level);
      }
      // Level 0 is an exception on a curve, where b / level has no finite value.
      SAME(find_effect("poison")->level_to_factor(0), 0);
      // Withering is 2 / level, which comes near 0 only as the level grows without end.
      CHECK(std::isinf(find_effect("withering")->factor_to_level(0)));
    }};

const Test refused{
    "effects that make no sense don't register", [] {
      Game game("tarnwick");
      // Does nothing when called; it is there so that the definitions below have a hit timer at
      // all.
      const Handler<void(Object, double, double)> hit = [](Object) {};
      struct Row {
        EffectDef def;
        const char* why;
      };
      for (const Row& row :
          std::initializer_list<Row>{
              {{}, "Unable to register effect: name is nil"},
              {{.name = "clear"}, "Unable to register effect: clear is a reserved word"},
              {{.name = "poison", .description = "x"}, "Effect named poison already registered!"},
              {{.name = "x"}, "Unable to register effect: description is not a string"},
              {{.name = "x", .description = "x", .uses_factor = true, .lvl1_factor = 0},
                  "Can't extrapolate levels from lvl1 and lvl2 bearing the same factor"},
              {{.name = "x", .description = "x", .on_hit_timer = hit, .timer_uses_factor = true},
                  "Uses factor but does not use factor?"},
              {{.name = "x", .description = "x", .on_hit_timer = hit},
                  "If hit_timer does not use factor, hit_timer_step must be defined"},
          }) {
        // Stays empty if the registration goes through, so a definition that is wrongly accepted
        // fails the comparison too.
        std::string why;
        try {
          register_effect(row.def);
        } catch (const std::exception& error) {
          why = error.what();
        }
        SAME(why, row.why);
      }
      // The rows named x fail at different checks, and none of them may leave an entry behind.
      CHECK(!find_effect("x"));
    }};

const Test giving{
    "the stronger effect takes over, an equal one extends, a weaker one is refused", [] {
      Game game("tarnwick", [] {
        // The default factors 1 and 2 make the factor equal to the level here. The next one has 2
        // / level, so its level 3 is 0.66667, and the same steps run once with more and once with
        // less as the stronger factor.
        register_effect(noting("rising", {.uses_factor = true}));
        register_effect(noting("falling", {.uses_factor = true, .lvl1_factor = 2, .lvl2_factor = 1}));
        register_effect(noting("plain"));
      });
      Hand anna(game, "anna");
      const Player player = anna.player();
      // Level and whole seconds left, such as "2 for 15" for a dur of 20 and a timer near 5. It
      // asks for the values anew on each call, since they are valid only until the effect ends.
      const auto state_of = [&](Name effect) {
        const EffectValues* values = get_effect(player, effect);
        return values ? cat(get_effect_level(player, effect), " for ", std::round(values->dur - values->timer))
                      : "none";
      };
      for (const Name effect : {Name("rising"), Name("falling")}) {
        CHECK(give_effect_by_level(effect, player, 2, 20));
        anna.wait(5);
        // The 100 seconds don't help a weaker effect: it is refused, and the 15 seconds left stay
        // as they were.
        CHECK(!give_effect_by_level(effect, player, 1, 100));
        SAME(state_of(effect), "2 for 15");
        // Succeeds, but 10 seconds are less than the 15 left, so the longer time stays.
        CHECK(give_effect_by_level(effect, player, 2, 10));
        SAME(state_of(effect), "2 for 15");
        // The stronger one is given for a single second and still takes over the 15 that the
        // weaker one had left.
        CHECK(give_effect_by_level(effect, player, 3, 1));
        SAME(state_of(effect), "3 for 15");
        // Level 0 must be refused on the curve as well, where a factor of 0 would otherwise look
        // like the strongest one.
        CHECK(!give_effect_by_level(effect, player, 0, 10) && !give_effect("nosuch", player, 1, 10));
        anna.wait(16);
        SAME(state_of(effect), "none");
      }
      // Each gift that is accepted starts the effect again, also the equal one, while refused
      // gifts leave no entry.
      SAME(take_log(),
          "rising starts 2; rising starts 2; rising starts 3; rising ends; falling starts 1; falling "
          "starts 1; falling starts 0.66666666666667; falling ends; ");
      // Without a factor the later gifts only change the time, so there is one start. The last
      // gift must not cut the endless effect down to 30 seconds.
      CHECK(give_effect("plain", player, 0, 5) && give_effect("plain", player, 0, INF) &&
            give_effect("plain", player, 0, 30));
      SAME(take_log(), "plain starts 0; ");
      // Longer than both 5 and 30 seconds, so only the endless gift can explain that the effect is
      // still there.
      anna.wait(40, 1);
      CHECK(has_effect(player, "plain") && clear_effect(player, "plain") && !has_effect(player, "plain"));
      CHECK(!clear_effect(player, "nosuch"));
      SAME(take_log(), "plain ends; ");
      SAME(log_lines().back().text, "[kyr_potions] Tried to remove an effect that is not registered: \"nosuch\"");
    }};

const Test saved{
    "players keep their effects while they are away, but not when they die", [] {
      Game game("tarnwick", [] { register_effect(noting("x", {.uses_factor = true})), register_effect(noting("y")); });
      Hand anna(game, "anna");
      give_effect("x", anna.player(), 2, 30);
      give_effect("y", anna.player(), 0, INF);
      anna.wait(10);
      anna.leave();
      take_log();
      // The world runs on without the player. The 100 seconds are more than x had left, so it
      // survives only if time away doesn't count.
      game.run(100, 1);
      Player player = anna.join("anna");
      SAME(take_log(), "x loads 2; y loads 0; ");
      const EffectValues* values = get_effect(player, "x");
      // 10 of 30 seconds were used before leaving, so 20 remain; the tolerance leaves room for the
      // steps around leaving and joining. The endless time has to survive being saved as well.
      CHECK(values && std::abs(values->dur - values->timer - 20) < 0.2 && get_effect(player, "y")->dur == INF);
      anna.wait(21);
      CHECK(!has_effect(player, "x") && has_effect(player, "y"));
      SAME(player.meta().text("kyr_potions:_EF_x"), "");
      take_log();
      // Death ends even the effect that has no end of its own.
      player.set_health(0);
      SAME(take_log(), "y ends; ");

      // An older world
      player.meta().set("_is_water_breathing", serialize(deserialize("return {dur = 60, timer = 10}")));
      // Effects are loaded on joining, so the record under the old key is taken over only after
      // this round trip.
      anna.leave();
      player = anna.join("anna");
      CHECK(has_effect(player, "water_breathing") && player.meta().text("_is_water_breathing").empty());
    }};

const Test mobs{
    "mobs have effects, and keep them while they sleep; bosses and things have none", [] {
      Game game("tarnwick", [] {
        register_effect(noting("x", {.uses_factor = true}));
        // The field makes an entity able to have effects. The boss has it too and is refused for
        // is_boss alone, while the thing lacks the field.
        register_entity(":try:mob", EntityDef{.fields = {_kyr_potions(Value::table())}});
        register_entity(":try:boss", EntityDef{.fields = {_kyr_potions(Value::table()), is_boss(true)}});
        register_entity(":try:thing", EntityDef{});
      });
      Hand anna(game, "anna");
      const Vec pos = anna.player().pos();
      force_node(node_at(pos));
      const auto add = [&](Name name) { return add_entity(pos, name); };
      Object mob = add("try:mob");
      CHECK(give_effect("x", mob, 3, 20) && !give_effect("x", add("try:boss"), 3, 20) &&
            !give_effect("x", add("try:thing"), 3, 20));
      CHECK(!give_effect_by_level("swiftness", mob, 1, 20));
      anna.wait(1);
      // Writes the effects into the field, from which the next line takes a copy that outlasts the
      // mob.
      save_entity_effects(mob);
      const Value saved = *mob[_kyr_potions];
      mob.remove();
      anna.wait(0.1);
      SAME(take_log(), "x starts 3; x ends; ");
      Object woken = add("try:mob");
      // The field has to be set before loading, which reads from it. The timer then goes on from
      // about 1 second instead of starting over.
      woken.set(_kyr_potions, saved);
      _load_entity_effects(woken);
      SAME(take_log(), "x loads 3; ");
      CHECK(get_effect_level(woken, "x") == 3 && std::abs(get_effect(woken, "x")->timer - 1) < 0.2);

      // The woken mob already has x at this factor, and an equal gift would normally be accepted,
      // so the refusal below comes from this predicate. Players stay open to x.
      register_generic_resistance_predicate([](Object object, Name effect) {
        return !object.is_player() && effect == "x";
      });
      CHECK(!give_effect("x", woken, 3, 20) && give_effect("x", anna.player(), 3, 20));
    }};

const Test modifiers{
    "effects change the damage of the hits that they name", [] {
      Game game("tarnwick", [] {
        // dmg_mod_is_type makes "fall" the type of a hit instead of a flag. Without a
        // modifier_func nothing is left of such a hit.
        register_effect(
            {.name = "no_falls", .description = "x", .damage_modifier = Name("fall"), .dmg_mod_is_type = true});
      });
      Hand anna(game, "anna");
      Player player = anna.player();
      // Health goes back to 20 before each hit, so the result is the loss from this hit of 4
      // alone.
      const auto lost = [&](Name type) {
        player.set_health(20);
        kyr_util::deal_damage(player, 4, {.type = type});
        return 20 - player.health();
      };
      give_effect("fire_resistance", player, 0, 10);
      SAME(lost("in_fire"), 0);
      SAME(lost("fall"), 4);
      give_effect("no_falls", player, 0, 10);
      SAME(lost("fall"), 0);
      SAME(lost("cactus"), 4);
      // At factor 1 nothing is left of the cactus hit, but out_of_world still does its full
      // damage.
      give_effect("resistance", player, 1, 10);
      SAME(lost("cactus"), 0);
      SAME(lost("out_of_world"), 4);
    }};

}  // namespace
}  // namespace tarnwick::kyr_potions
