/*
 * Runs short scenes in a simulated game and checks what status effects do to a player named anna.
 * Each test builds its own Stage, gives effects through the public calls of kyr_potions, lets game
 * time pass, then compares health, physics, HUD, nodes or chat answers. Effects stay on the player
 * between steps of a scene, so tests with several cases clear them or count on what earlier cases
 * left. Tables of rows hold the inputs beside the expected results.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "hudbars/hudbars.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_gamemode/kyr_gamemode.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_potions {
namespace {

// On firm ground, and too hungry to recover by herself.
struct Stage {
  // Members are built in this order: the hand needs the game, and the player comes from the hand.
  Game game{"tarnwick"};
  Hand anna{game, "anna"};
  Player player = anna.player();
  Stage() {
    anna.wait(1);
    kyr_hunger::set_hunger(player, 10);
  }
  // Health is set after the effect was given, so the wait is measured from a known start.
  double health_after(double health, double seconds) {
    player.set_health(health);
    anna.wait(seconds);
    return player.health();
  }
  // Gives the part of a hit that did not reach the player: 3 damage that leaves health at 20 gives
  // 3. A hit made stronger comes out negative, as 10 damage that costs 16 health gives -6.
  // Starting from 20 means that larger losses can't be told apart.
  double left_of(double damage, const kyr_damage::Reason& reason = {}) {
    player.set_health(20);
    kyr_util::deal_damage(player, damage, reason);
    return damage - (20 - player.health());
  }
};

const Test slow_harm{
    "poison spares the last heart's half, withering and frost don't, regeneration heals", [] {
      Stage stage;
      struct Row {
        Name effect;
        int level;
        double health, seconds, left;
      };
      // Poison takes 3 down to 1 and stays there for the rest of the ten seconds, while withering
      // takes 1 down to 0. The deadly row comes last.
      for (const Row& row : std::initializer_list<Row>{
               {"poison", 1, 4, 2.7, 2},
               {"poison", 1, 3, 10, 1},
               {"withering", 2, 5, 3, 2},
               {"frost", 1, 5, 2, 3},
               {"regeneration", 2, 5, 2.6, 7},
               {"withering", 1, 1, 3, 0},
           }) {
        // Giving an effect fails on a target without health, so health is set before the effect as
        // well as in health_after.
        stage.player.set_health(row.health);
        give_effect_by_level(row.effect, stage.player, row.level, 60);
        SAME(stage.health_after(row.health, row.seconds), row.left);
        // Without the reset, an effect of one row would go on working during the next.
        _reset_effects(stage.player);
      }
    }};

const Test shields{
    "absorption and resistance take their share of every hit, frost ends in fire", [] {
      Stage stage;
      // Level 1 soaks up 4 damage in total: the first hit uses 3, the second gets the last 1, the
      // third gets nothing.
      give_effect_by_level("absorption", stage.player, 1, 60);
      SAME(stage.left_of(3), 3);
      SAME(stage.left_of(6), 1);
      SAME(stage.left_of(6), 0);
      _reset_effects(stage.player);
      // Level 2 keeps off 4 of 10 damage. Level 9 replaces it because it is stronger, and the full
      // 10 is kept off.
      give_effect_by_level("resistance", stage.player, 2, 60);
      SAME(stage.left_of(10), 4);
      give_effect_by_level("resistance", stage.player, 9, 60);
      SAME(stage.left_of(10), 10);
      _reset_effects(stage.player);
      give_effect_by_level("frost", stage.player, 1, 60);
      SAME(stage.player.physics().speed, 0.9);
      SAME(hud_of(stage.player).back().second.content, "kyr_potions_frost_hud.png");
      // The burning hit costs no health here, yet it puts an end to the frost. The short wait lets
      // a step pass before speed and HUD are checked.
      SAME(stage.left_of(5, {.type = "in_fire"}), 5);
      stage.anna.wait(0.1);
      CHECK(!has_effect(stage.player, "frost") && stage.player.physics().speed == 1);
      CHECK(hud_of(stage.player).back().second.content != "kyr_potions_frost_hud.png");
    }};

const Test blows{
    "the strong hit harder with their own hands, the weak softer", [] {
      Stage stage;
      Player bob = Hand(stage.game, "bob").player();
      // Strength adds 6 to the blow, so 10 becomes 16 and left_of gives 10 - 16 = -6.
      give_effect_by_level("strength", bob, 2, 60);
      SAME(stage.left_of(10, {.type = "player", .direct = bob}), -6);
      // Both effects count together: (10 + 6) * 0.5 = 8 damage, which leaves 2.
      give_effect("weakness", bob, 0.5, 60);
      SAME(stage.left_of(10, {.type = "player", .direct = bob}), 2);
      // Bob is the source but not the direct cause, so neither his strength nor his weakness
      // touches the arrow's 10 damage.
      SAME(stage.left_of(10, {.type = "arrow", .direct = stage.player, .source = bob}), 0);
    }};

const Test bodies{
    "effects move bodies, and leave them as they were", [] {
      Stage stage;
      struct Row {
        Name effect;
        int level;
        double speed, jump, gravity;
      };
      for (const Row& row : std::initializer_list<Row>{
               {"swiftness", 2, 1.4, 1, 1},
               {"slowness", 2, 0.7, 1, 1},
               {"leaping", 3, 1, 2.5, 1},
               {"slow_falling", 1, 1, 1, 0.5},
           }) {
        give_effect_by_level(row.effect, stage.player, row.level, 60);
        const Physics now = stage.player.physics();
        // Speed is compared with a tolerance because factors such as 1 + 0.4 are rounded in
        // floating point; jump and gravity are compared exactly.
        CHECK(std::abs(now.speed - row.speed) < 1e-9 && now.jump == row.jump && now.gravity == row.gravity);
        clear_effect(stage.player, row.effect);
        const Physics then = stage.player.physics();
        CHECK(then.speed == 1 && then.jump == 1 && then.gravity == 1);
      }
      give_effect_by_level("health_boost", stage.player, 2, 60);
      // Two levels add 8 to the usual 20, and clearing the effect must take the maximum back down.
      SAME(stage.player.hp_max(), 28);
      clear_effect(stage.player, "health_boost");
      SAME(stage.player.hp_max(), 20);

      // From 40 nodes up there is room to fall for the whole two seconds. The speed must then lie
      // between 2 and 4 downwards, far less than a free fall would reach.
      const Vec pos = stage.player.pos() + Vec{0, 40, 0};
      give_effect_by_level("slow_falling", stage.player, 1, 60);
      stage.anna.go(pos).wait(2);
      CHECK(std::abs(stage.player.velocity().y + 3) < 1);
    }};

const Test levitation{
    "levitation lifts players and creatures as fast as it says, however long a step is", [] {
      Stage stage;
      for (const bool is_cow : {false, true})
        for (const double step : {0.05, 0.1, 0.2})
          for (const int level : {1, 2}) {
            Object lifted = is_cow ? add_entity({3, 8.5, 3}, "mobs_yrm:cow") : Object(stage.player);
            stage.player.set_pos({0, 8.5, 0});
            // Lets the player or cow settle first, so that the rise is measured from rest.
            stage.anna.wait(1);
            const double ground = lifted.pos().y;
            give_effect_by_level("levitation", lifted, level, 60);
            stage.anna.wait(5, step);
            // The expected rise is 0.9 nodes a second for one level: 4.5 after five seconds at
            // level 1 and 9 at level 2, give or take half a node. The step length must not change
            // this.
            const double risen = lifted.pos().y - ground;
            // Both sides hold the same case as text. A wrong rise adds its value to the left side,
            // so a failure shows the case and the height reached.
            SAME(cat(is_cow, " ", step, " ", level, std::abs(risen - level * 4.5) < 0.5 ? "" : cat(" rose ", risen)),
                values(is_cow, step, level));
            _reset_effects(lifted);
            if (is_cow) lifted.remove();
          }
    }};

const Test glow{
    "others see a mark over who glows, smaller from afar", [] {
      Stage stage;
      Player bob = Hand(stage.game, "bob").player();
      give_effect_by_level("glowing", stage.player, 1, 60);
      // Moves bob along x and reads the newest HUD element he sees, giving its scale rounded to a
      // tenth, or 0 when that element is no waypoint. The step is tiny, enough to run the update
      // while hardly any time passes.
      const auto mark = [&](double distance) {
        bob.set_pos(stage.player.pos() + Vec{distance, 0, 0});
        stage.game.step(0.001);
        const HudElement& last = hud_of(bob).back().second;
        return last.kind == HudElement::waypoint ? std::round(last.scale_x * 10) / 10 : 0;
      };
      // The mark shrinks with distance and is gone at 31. The last pair goes back to 3 to show
      // that it returns.
      for (const auto& [distance, scale] : {std::pair{3, 4.0}, {12, 3.0}, {29, 1.1}, {31, 0.0}, {3, 4.0}})
        SAME(mark(distance), scale);
      clear_effect(stage.player, "glowing");
      SAME(mark(3), 0);
    }};

const Test screen{
    "players see their effects from the right, with level and time", [] {
      Stage stage;
      // Joins the contents of the effect HUD into one string in the order of its elements. Blank
      // and empty slots are skipped, and the resize suffix and common prefix are cut off to keep
      // the expected text short.
      const auto shown = [&] {
        std::string all;
        for (const auto& [id, element] : hud_of(stage.player))
          if (element.z_index == 100 && element.content != "blank.png" && !element.content.empty())
            all += replace_all(replace_all(element.content, "^[resize:128x128", ""), "kyr_potions_effect_", "") + " ";
        return all;
      };
      give_effect_by_level("invisibility", stage.player, 1, INF);
      give_effect_by_level("leaping", stage.player, 4, 65.4);
      // A factor of -0.2 belongs to no level that can be written as a numeral, hence the question
      // marks. Endless time shows as ∞, and 65.4 seconds as 1:05.
      give_effect("fatigue", stage.player, -0.2, 9);
      SAME(shown(), "invisibility.png ∞ leaping.png IV 1:05 fatigue.png ??? 0:09 ");
      stage.anna.wait(1);
      // Fatigue has to move up into the place that leaping leaves.
      clear_effect(stage.player, "leaping");
      SAME(shown(), "invisibility.png ∞ fatigue.png ??? 0:08 ");
      // With the second before, 9.1 seconds have passed, just over the 9 that fatigue was given
      // for.
      stage.anna.wait(8.1);
      SAME(shown(), "invisibility.png ∞ ");
    }};

const Test hearts{
    "hearts show what harms and heals", [] {
      Stage stage;
      const auto shows = [&](std::string_view icon) {
        return std::ranges::any_of(hud_of(stage.player), [&](const auto& entry) {
          return entry.second.content == icon;
        });
      };
      CHECK(shows("hudbars_icon_health.png"));
      // Effects pile up here without a reset: withering takes the icon over from poison, and
      // regeneration then shows in its form for withering.
      give_effect_by_level("poison", stage.player, 1, 60);
      CHECK(shows("hbhunger_icon_health_poison.png"));
      give_effect_by_level("withering", stage.player, 1, 60);
      CHECK(shows("kyr_potions_icon_wither.png"));
      give_effect_by_level("regeneration", stage.player, 1, 60);
      CHECK(shows("kyr_potions_icon_regen_wither.png"));
      _reset_effects(stage.player);
      CHECK(shows("hudbars_icon_health.png"));
      // Six levels of 4 points each make 24, on a bar that runs to 40.
      give_effect_by_level("absorption", stage.player, 6, 60);
      const auto bar = hb::get_hudbar_state(stage.player, "absorption");
      CHECK(bar && bar->value == 24 && bar->max == 40);
    }};

const Test speed{
    "haste and fatigue change how fast items dig, until they end", [] {
      Stage stage;
      Hand& anna = stage.anna;
      const Pos stone = node_at(stage.player.pos()) + Pos{2, 0, 0};
      force_node(stone);
      set_node(stone, {"kyr_core:stone"});
      const ItemStack pick = kyr_enchanting::enchant("kyr_tools:pick_wood", "sharpness", 2);
      anna.holds(pick).aim(stone);
      // Dig time before any effect. Later times are divided by it, so the expected numbers don't
      // depend on the pick or the stone.
      const double usual = *anna.dig_time();
      // Level 0 gives nothing and measures the effects already present. The hit and the short wait
      // come before the reading, so the tool in hand can take on the new speed.
      const auto time_with = [&](Name effect, int level) {
        if (level) give_effect_by_level(effect, stage.player, level, 60);
        anna.hit();
        anna.wait(0.1);
        return std::round(*anna.dig_time() / usual * 1000) / 1000;
      };
      // Haste 1 digs 1.2 times as fast, 1 / 1.2 = 0.833, and giving it twice must not add up.
      // Haste 2 gives 1 / 1.4 = 0.714.
      SAME(time_with("haste", 1), 0.833);
      SAME(time_with("haste", 1), 0.833);
      SAME(time_with("haste", 2), 0.714);
      // Haste 2 is still on, so both count: 0.714 / 0.3 = 2.381. Without haste it is 1 / 0.3 =
      // 3.333.
      SAME(time_with("fatigue", 1), 2.381);
      clear_effect(stage.player, "haste");
      CHECK(anna.player().wielded() == pick);
      SAME(time_with("fatigue", 1), 3.333);
      anna.holds(kyr_enchanting::enchant(anna.player().wielded(), "mending", 1));  // it stays as slow
      SAME(time_with("fatigue", 1), 3.333);
      anna.holds(pick);
      // On dry ground conduit power changes nothing. In water it doubles the speed, halving 3.333
      // to 1.667.
      SAME(time_with("conduit_power", 5), 3.333);
      set_node(node_at(stage.player.pos()), {"kyr_core:water_source"});
      anna.wait(0.1);
      SAME(time_with("conduit_power", 5), 1.667);
      give_effect_by_level("fatigue", stage.player, 4, 60);
      // Fatigue 4 drives the dig time up to its upper limit, and the punch interval of the bare
      // hand to its own.
      SAME(time_with({}, 0), std::round(LONGEST_MINING_TIME / usual * 1000) / 1000);
      SAME(double(stage.player.inventory().get("hand", 1).tool_caps().interval), LONGEST_PUNCH_INTERVAL);
      kyr_gamemode::set_gamemode(stage.player, "creative");
      CHECK(stage.player.wielded() == pick);
      CHECK(get_total_fatigue(stage.player) == 0 && get_total_haste(stage.player) == 1);
    }};

const Test fire{
    "fire and campfires go out where a potion breaks", [] {
      Stage stage;
      const Pos pos = node_at(stage.player.pos()) + Pos{3, 0, 0};
      const auto light = [&] {
        set_node(pos, {"kyr_fire:fire"});
        set_node(pos + Pos{0, 0, 2}, {"kyr_fire:fire"});
        set_node(pos + Pos{1, 0, 0}, {"kyr_campfires:campfire_lit", 3});
      };
      light();
      // The default reach puts out the fire at pos and the campfire one node away, but not the
      // fire two nodes away. The campfire must keep its byte, 3, when its node changes.
      CHECK(_extinguish_nearby_fire(pos));
      const Node campfire = get_node(pos + Pos{1, 0, 0});
      SAME(cat(node_name(pos), " ", campfire.name, " ", int(campfire.byte)), "air kyr_campfires:campfire 3");
      SAME(node_name(pos + Pos{0, 0, 2}), "kyr_fire:fire");
      light();
      CHECK(_extinguish_nearby_fire(pos, 2));
      SAME(node_name(pos + Pos{0, 0, 2}), "air");
      // Everything in reach is out by now, so the call has to report that it found nothing.
      CHECK(!_extinguish_nearby_fire(pos, 2));
    }};

const Test command{
    "/effect gives, lists, heals and removes", [] {
      Stage stage;
      set_privileges("anna", {"server"});
      struct Row {
        const char *words, *answer;
      };
      // Rows run in order on one player and build on each other: poison is given before it is
      // removed. The second removal gets the same answer because clear_effect returns true for a
      // known effect that the target doesn't have.
      for (const Row& row :
          std::initializer_list<Row>{
              {"", "Missing effect parameter!"},
              {"swiftness", "Missing or invalid duration parameter!"},
              {"nosuch 10", "nosuch is not an available status effect."},
              {"swiftness -5", "Missing or invalid duration parameter!"},
              {"swiftness 10 x", "Invalid level parameter!"},
              {"absorption 10 -1", "Invalid level parameter!"},
              {"swiftness 10 F", "Missing or invalid factor parameter when level is F!"},
              {"swiftness 30 0", "Giving effect Swiftness to player anna failed."},
              {"swiftness INF 2 NOPART", "Swiftness effect on level 2 given to player anna for INF seconds."},
              {"poison 20 F 0.5", "Poison effect given to player anna for 20 seconds with factor of 0.5."},
              {"invisibility 30 NOPART", "Invisiblity effect given to player anna for 30 seconds."},
              {"heal 0", "Missing or invalid heal amount parameter!"},
              {"heal 0.5", "Player anna healed by 1 HP."},
              {"heal -3", "Player anna harmed by -3 HP."},
              {"remove", "Missing effect parameter!"},
              {"remove poison", "Removed effect poison from player anna"},
              {"remove poison", "Removed effect poison from player anna"},
              {"remove nosuch", "nosuch is not an available status effect."},
          })
        SAME(plain_text(stage.anna.say(cat("/effect ", row.words))), row.answer);
      // Healing by 1 finds health full at 20, then the heal of -3 takes it to 17.
      SAME(stage.player.health(), 17);
      // These point at the live values and hold good only until the effects are cleared, so the
      // check after the clear asks has_effect anew.
      const EffectValues *swift = get_effect(stage.player, "swiftness"),
                         *hidden = get_effect(stage.player, "invisibility");
      CHECK(
          swift && swift->dur == INF && swift->factor == 0.4 && swift->no_particles && hidden && hidden->no_particles);
      SAME(plain_text(stage.anna.say("/effect clear")), "Effects cleared for player anna");
      CHECK(!has_effect(stage.player, "swiftness"));
      // Healing must not bring back a player whose health is 0.
      stage.player.set_health(0);
      SAME(plain_text(stage.anna.say("/effect heal 5")), "Giving effect heal to player anna failed.");
      CHECK(stage.anna.say("/effect list").starts_with("heal, invisibility, poison, "));
    }};

}  // namespace
}  // namespace tarnwick::kyr_potions
