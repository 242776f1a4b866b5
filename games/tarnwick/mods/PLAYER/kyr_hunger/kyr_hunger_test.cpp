/*
 * Plays out hunger, healing and eating with a simulated player and compares what is left in
 * levels, health and hand. `set_levels` brings a player to a known state and `levels` reads it
 * back as one text; `healths` does the like for health over some seconds. A meal is begun by
 * `place` and goes on while the place key is held and game time passes, so the waits are chosen
 * around the length of a meal. Each test makes a game of its own.
 */
#include "engine/base/clock_state.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_gamemode/kyr_gamemode.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_hunger {
namespace {

constexpr double ground = 8.5;

std::string levels(Player player) {
  return cat(get_hunger(player), " ", get_saturation(player), " ", get_exhaustion(player));
}
// Food goes first because it limits the saturation set after it.
void set_levels(Player player, double hunger, double saturation, double exhaustion = 0) {
  set_hunger(player, hunger);
  set_saturation(player, saturation);
  set_exhaustion(player, exhaustion);
}

const Test effort{
    "effort takes saturation first, then food, one step at a time", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Player player = anna.player();
      SAME(levels(player), "20 5 0");
      struct Row {
        double hunger, saturation, exhaustion, increase;
        const char* after;
      };
      for (const Row& row :
          {Row{20, 5, 3950, 100, "20 3.5 0"}, {20, 5, 0, 6000, "20 3.5 0"}, {20, 1, 0, 4000, "20 0 0"},
              {20, 0, 0, 4000, "19 0 0"}, {0, 0, 0, 4000, "0 0 0"}, {20, 5, 10, 30, "20 5 40"}}) {
        set_levels(player, row.hunger, row.saturation, row.exhaustion);
        CHECK(exhaust("anna", row.increase));
        SAME(levels(player), row.after);
      }
      set_levels(player, 6, 5);
      // Names of nobody online answer false instead of failing.
      CHECK(saturate("anna", 10) && !saturate("nobody", 1) && !exhaust("nobody", 1));
      SAME(levels(player), "6 6 0");
      player.meta().set("kyr_hunger:hunger", "plenty");
      SAME(get_hunger(player), 20);

      Hand berta(game, "berta");
      anna.go({0, ground, 0});
      berta.go({1, ground, 0});
      set_levels(player, 20, 5);
      set_levels(berta.player(), 20, 5);
      anna.aim(berta.player()).hit();
      // Anna pays for the attack, Berta for the damage, 100 each.
      SAME(levels(player), "20 5 100");
      SAME(levels(berta.player()), "20 5 100");
      dig_at({0, 8, 0}, player);
      SAME(levels(player), "20 5 105");
    }};

// Health after each second.
std::string healths(Hand& hand, double health, int seconds, int each = 1) {
  hand.player().set_health(health);
  std::string all;
  // A larger `each` waits longer between two readings, so 4 seconds at 4 give a single number.
  for (int i = 0; i < seconds; i += each) {
    hand.wait(each);
    all += cat(hand.player().health(), " ");
  }
  return all;
}

const Test without_hunger{
    "without hunger everybody heals as the well-fed do", [] {
      Game game({
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"kyr_enable_hunger", "false"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      SAME(healths(anna, 10, 18, 18), "14 ");
    }};

const Test health{
    "the well-fed heal, the starving lose all but one point", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Player player = anna.player();
      anna.go({0, ground, 0}).wait(4.2);
      set_levels(player, 20, 3);
      SAME(healths(anna, 15, 4, 4), "17 ");  // 3 of saturation pay two points
      SAME(get_saturation(player), 0);
      set_levels(player, 20, 0);
      // Each point costs one of food, so 20, 19 and 18 pay for three, and at 17 healing stops
      // although time is left.
      SAME(healths(anna, 10, 18, 18), "13 ");
      SAME(levels(player), "17 0 0");
      set_levels(player, 0, 0);
      // From 3 two ticks lead to 1, and there starving stops.
      SAME(healths(anna, 3, 13, 13), "1 ");
      set_levels(player, 10, 0);
      SAME(healths(anna, 5, 5, 5), "5 ");
    }};

const Test no_damage{
    "nobody gets hungry where nothing hurts, and food is eaten all the same", [] {
      Game game(GameOptions{
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}, {"enable_damage", "false"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      CHECK(!active() && !exhaust("anna", 5000) && !set_hunger(anna.player(), 3));
      SAME(levels(anna.player()), "20 5 0");
      anna.holds("kyr_core:apple 2").aim_at_nothing().place();
      SAME(anna.player().wielded().to_text(), "kyr_core:apple 2");  // a meal takes its time here, too
      anna.keys({Key::place}).wait(1.8);
      SAME(anna.player().wielded().to_text(), "kyr_core:apple");
    }};

const Test meals{
    "a meal takes its time, can be interrupted, and is given up when it takes too long", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Player player = anna.player();
      anna.go({0, ground, 0});
      const auto begin = [&](const char* food, double hunger) {
        // Three seconds without the key let an open meal lapse and the pause after the last one
        // pass.
        anna.keys({}).wait(3);
        set_levels(player, hunger, 0);
        anna.slot(1).holds(food).aim_at_nothing().place();
      };
      const auto hold = [&](double seconds) {
        anna.keys({Key::place}).wait(seconds);
        anna.keys({});
        return player.wielded().to_text();
      };

      begin("kyr_core:apple 3", 10);
      SAME(hold(1.5), "kyr_core:apple 3");
      CHECK(is_eating("anna") && player.physics().speed < 0.5 && !hud_flags(player).wielditem);
      // The key was let go without any time passing, so this goes on with the same meal and ends
      // it after 1.7 seconds in all.
      SAME(hold(0.2), "kyr_core:apple 2");
      SAME(levels(player), "14 2.4 0");
      CHECK(!is_eating("anna") && player.physics().speed == 1 && hud_flags(player).wielditem);
      anna.place();  // too soon after the last meal
      SAME(hold(1.7), "kyr_core:apple 2");

      begin("kyr_core:apple 3", 10);
      hold(1);
      anna.wait(0.5);
      CHECK(!is_eating("anna"));
      // The second before the break still counts, or 0.7 would be too short.
      SAME(hold(0.7), "kyr_core:apple 2");
      begin("kyr_core:apple 3", 10);
      hold(1);
      anna.wait(1.4);
      // After 1.4 seconds the meal is given up, so 0.7 only begins a new one and no apple is gone.
      SAME(hold(0.7), "kyr_core:apple 3");

      begin("kyr_core:apple 3", 10);  // another slot interrupts it too
      anna.slot(2).holds("kyr_core:stick");
      SAME(hold(1), "kyr_core:stick");
      anna.slot(1);
      SAME(hold(1.3), "kyr_core:apple 3");

      begin("kyr_core:apple 3", 20);
      SAME(hold(1.7), "kyr_core:apple 3");
      // Who is full can't eat a plain apple, but the golden one is eaten all the same.
      begin("kyr_core:apple_gold 3", 20);
      SAME(hold(1.7), "kyr_core:apple_gold 2");

      is_creative.replace([](const std::string&) { return true; });
      begin("kyr_core:apple 3", 10);
      // One apple was eaten at once inside `begin`, and this is the second: 10 + 4 + 4 = 18.
      anna.place();
      SAME(levels(player), "18 4.8 0");
      SAME(player.wielded().to_text(), "kyr_core:apple 3");
    }};

const Test one_click{
    "who clicks once with food in the hand reads how to eat", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      set_hunger(anna.player(), 10);
      anna.holds("kyr_core:apple").aim_at_nothing();
      SAME(anna.line("place"), "nothing changes; place 2 eats or drinks");
    }};

const Test pause{
    "the pause between two meals passes with the game, however fast that runs", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      set_hunger(anna.player(), 5);
      // Wall time now goes its own way, so a pause measured by it would not match the game seconds
      // waited below, and the second apple could be refused.
      use_real_wall_time(true);
      anna.holds("kyr_core:apple 3").aim_at_nothing();
      for (int meal = 0; meal < 2; ++meal) {
        anna.keys({Key::place}).place();
        anna.wait(1.8);
        anna.keys({}).wait(3);
      }
      use_real_wall_time(false);
      SAME(anna.player().wielded().to_text(), "kyr_core:apple");
    }};

const Test haste{
    "whoever eats again at once does so when the pause is over", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      set_hunger(anna.player(), 5);
      anna.holds("kyr_core:apple 3").aim_at_nothing();
      CHECK(contains(anna.line("place 2"), "2 Apple"));
      // The food is 5 + 4 + 4 = 13, so the second apple was eaten although the command came
      // straight after the first.
      SAME(anna.line("place 2"), "in the hand: Apple\nhunger 13");
    }};

const Test second_thoughts{
    "whoever has only clicked, or let go too early, eats a moment later all the same", [] {
      for (const char* first : {"place", "place 1"})
        for (const double pause : {0.2, 1.0, 2.0}) {
          Game game("tarnwick");
          Hand anna(game, "anna");
          set_hunger(anna.player(), 5);
          anna.holds("kyr_core:apple 3").aim_at_nothing();
          anna.line(first);
          anna.wait(pause);
          // Food of 9 with two apples left means one meal in all, so the first click ate nothing.
          // The case stands in both texts to name it when they differ.
          SAME(cat(first, " ", pause, " ", anna.line("place 2")),
              cat(first, " ", pause, " in the hand: 2 Apple\nhunger 9"));
        }
    }};

const Test creative{
    "who drinks a potion in creative mode, where the bottle stays, reads what it does", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      kyr_gamemode::set_gamemode(anna.player(), "creative");
      anna.holds("kyr_potions:swiftness").aim_at_nothing();
      SAME(anna.line("place 2"), "Swiftness");
    }};

const Test leftovers{
    "what is left of a meal joins what one carries of it, and modules hear what was eaten", [] {
      Game game("tarnwick", [] {
        const auto eat = [](ItemStack& stack, Object user, const Pointed& pointed) {
          return eat_item(stack, user, pointed, 2, "kyr_core:bowl");
        };
        // Eaten at once thanks to `no_eat_delay`, so one `place` is a whole meal below.
        register_craftitem(
            ":try:soup", {.groups = {{"no_eat_delay", 1}, {"food", 3}}, .stack_max = 8, .on_secondary_use = eat});
      });
      Hand anna(game, "anna");
      const Player player = anna.player();
      set_hunger(player, 5);
      std::string eaten;
      on_eat.add(
          [&eaten](double food, const ItemStack&, ItemStack& left, Object, const Pointed&, const ItemStack& before) {
            eaten += cat(food, " ", before.to_text(), ">", left.to_text(), " ");
          });
      anna.holds("try:soup 2").aim_at_nothing().place();
      SAME(player.wielded().to_text(), "try:soup");
      // The hand still holds soup, so the bowl goes to the next slot; the second bowl joins it
      // there and the hand ends empty.
      SAME(anna.stacks("main")[1].to_text(), "kyr_core:bowl");
      anna.place();
      SAME(cat(player.wielded().to_text(), ", ", anna.stacks("main")[1].to_text()), ", kyr_core:bowl 2");
      // The handler sees the stack as it was before and as it is left; for the last soup that is
      // the bowl, before it moves to the other.
      SAME(eaten, "2 try:soup 2>try:soup 2 try:soup>kyr_core:bowl ");
      SAME(get_hunger(player), 9);
    }};

const Test effects{
    "an effect belongs to the food whose meal was begun, and comes once that is eaten", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Player player = anna.player();
      // Begins a meal from that slot and keeps the key down, with no time passing yet.
      const auto click = [&](int slot) { anna.slot(slot).aim_at_nothing().keys({Key::place}).place(); };
      const auto rest = [&] { anna.keys({}).wait(3); };
      const auto held = [&] { return player.wielded().to_text(); };
      anna.slot(1).holds("kyr_sus_stew:stew");
      anna.slot(2).holds("kyr_core:apple_gold");
      anna.slot(3).holds("kyr_mobitems:milk_bucket");

      click(1);
      click(2);  // the stew's meal has begun
      anna.wait(1.8);
      SAME(held(), "kyr_core:apple_gold");
      // The golden apple was only clicked while the stew's meal was open, so it is neither eaten
      // nor felt.
      CHECK(!kyr_potions::has_effect(player, "absorption"));
      rest();
      click(2);
      click(3);
      // Back to the slot whose meal was begun, so that it can be finished; the click on the milk
      // in between changes nothing.
      anna.slot(2).wait(1.8);
      SAME(held(), "");
      CHECK(kyr_potions::has_effect(player, "absorption"));
      rest();
      click(3);
      anna.wait(1.8);
      SAME(held(), "kyr_buckets:bucket_empty");
      // This time the milk's own meal ran to its end, and its effect takes the absorption away.
      CHECK(!kyr_potions::has_effect(player, "absorption"));
    }};

const Test last_drink{
    "who dies of a drink leaves its bottle, and comes back with nothing", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.go({8, ground, 8}).wait(1);   // whatever falls stays near enough to be awake
      set_levels(anna.player(), 10, 0);  // too little to heal
      anna.player().set_health(2);
      anna.holds("kyr_potions:harming").aim_at_nothing().keys({Key::place}).place();
      anna.wait(1.8);
      SAME(anna.player().health(), 0);
      std::string lying;
      for (const Object object : all_entities())
        if (const std::string* item = object[item_entity::itemstring]) lying += ItemStack::read(*item).name.str();
      // Just the bottle: the drink was used up before the death dropped what was left of it.
      SAME(lying, "kyr_potions:glass_bottle");
      anna.player().respawn();
      CHECK(anna.player().wielded().empty());
    }};

const Test bad_food{
    "bad food may poison, and each bite makes it worse", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      // Skips the delay and adds no food points, so only the poisoning is tested.
      const auto bite = [&](Name food) { eat(0, {}, food, anna.player(), {}); };
      bite("kyr_fishing:pufferfish_raw");
      SAME(kyr_potions::get_effect_level(anna.player(), "food_poisoning"), 3);
      bite("kyr_fishing:pufferfish_raw");
      SAME(kyr_potions::get_effect_level(anna.player(), "food_poisoning"), 6);
      int poisoned = 0;
      for (int i = 0; i < 300; ++i) {
        // Without this one poisoning would be counted again with the bites after it.
        kyr_potions::_reset_effects(anna.player());
        bite("kyr_mobitems:chicken");
        poisoned += kyr_potions::has_effect(anna.player(), "food_poisoning");
      }
      // The band is wide since chance decides: it takes between about 17 and 43 percent of the 300
      // bites.
      CHECK(poisoned > 50 && poisoned < 130);
    }};

}  // namespace
}  // namespace tarnwick::kyr_hunger
