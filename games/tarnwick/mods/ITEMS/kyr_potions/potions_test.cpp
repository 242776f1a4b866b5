/*
 * Plays short games and compares what happens with expected texts and numbers. Each test sets up
 * its own game, directly or through a Device or a Meadow, so nothing carries over from one test to
 * the next. The small functions at the top make stacks of a given strength and write strengths and
 * effects as text, so that a whole state is compared in one go. Many expected numbers follow from
 * the factors in potions.h and the rows of the potion list, so a change of balance there has to be
 * reckoned through here as well.
 */
#include "engine/testing/refusal.h"
#include "testing/dispenser.h"
#include "testing/meadow.h"
#include "kyr_bows/kyr_bows.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_potions/parts.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::kyr_potions {
namespace {

// The strength goes in through set_strength, so these stacks carry the same metadata as brewed
// ones. Without a strength the result is a plain potion.
ItemStack potion(Name name, Strength strength = {}) {
  ItemStack stack(name);
  set_strength(stack, strength);
  return stack;
}
// Writes name, potent and plus, as in "kyr_potions:slowness 3 0". An empty stack gives "nothing",
// which is how the brewing test sees that an ingredient did nothing.
std::string strength_text(const ItemStack& stack) {
  const Strength strength = strength_of(stack);
  return stack.empty() ? "nothing" : cat(stack.name, " ", strength.potent, " ", strength.plus);
}
// Shows the whole duration and not the time left, so a test may wait a little without changing the
// text. Effects come in the order of registered_effects(), and times are rounded to hundredths.
std::string effects_of(Object object) {
  std::string all;
  for (const Effect* effect : registered_effects())
    if (const EffectValues* values = get_effect(object, effect->name))
      all += cat(
          effect->name, " ", get_effect_level(object, effect->name), " ", std::round(values->dur * 100) / 100, "; ");
  return all;
}

const Test doses{
    "stronger potions work at higher levels and for a shorter time, longer ones longer", [] {
      Game game("tarnwick");
      struct Row {
        Name potion;
        Strength strength;
        const char* doses;
      };
      // Three steps of plus multiply by (8/3)^3, about 18.96: 180 seconds become 3413.33 and the
      // 10 of the poison 189.63. Four steps of potent divide by 16, so the same 10 seconds become
      // 0.625, shown as 0.63.
      for (const Row& row :
          std::initializer_list<Row>{
              {"swiftness", {}, "swiftness 1 180; "},
              {"swiftness", {0, 1}, "swiftness 1 480; "},
              {"swiftness", {1, 0}, "swiftness 2 90; "},
              {"swiftness", {1, 1}, "swiftness 2 240; "},
              {"slowness", {3, 0}, "slowness 4 11.25; "},
              {"night_vision", {1, 0}, "night_vision 1 180; "},
              {"stone_cloak", {1, 0}, "resistance 4 10; slowness 6 10; "},
              {"ominous", {}, "bad_omen 1 6000; "},
              {"trolling", {4, 0}, "night_vision 1 180; strength 5 11.25; swiftness 2 180; poison 5 0.63; "},
              {"trolling", {0, 3},
                  "night_vision 1 3413.33; strength 1 3413.33; swiftness 2 3413.33; poison 1 189.63; "},
          }) {
        std::string doses;
        // Reads the entries from the registered item, so this also covers the uses_level that
        // registration filled in.
        for (const EffectEntry& entry : *item_def(Name(cat("kyr_potions:", row.potion))).fields[_effect_list]) {
          const Dose dose = dose_of(entry, row.strength);
          doses += cat(entry.effect, " ", dose.level, " ", std::round(dose.seconds * 100) / 100, "; ");
        }
        SAME(doses, row.doses);
      }
      // 28 plain rows, six special potions, the stone cloak and the ominous one. Water isn't among
      // them, and a new potion in the list raises the number.
      SAME(registered_potions().size(), 36);
      SAME(plain_text(ItemStack("kyr_potions:trolling_lingering").short_description()),
          "Lingering Mighty Potion of Trolling");
      SAME(plain_text(ItemStack("kyr_potions:swiftness_arrow").short_description()), "Arrow of Swiftness");
      CHECK(find_item("kyr_potions:glowing_splash") && !find_item("kyr_potions:glowing_arrow"));
      CHECK(!find_item("kyr_potions:ominous_splash"));
    }};

const Test refused{
    "potions that make no sense don't register", [] {
      Game game("tarnwick");
      // The second definition has a _longdesc, so its unknown effect is the one thing left to
      // refuse. If nothing were thrown, told would stay empty and the comparison would fail.
      for (const auto& [def, why] : std::initializer_list<std::pair<PotionDef, const char*>>{
               {{}, "Unable to register potion: name is nil"},
               {{.name = "x", ._longdesc = "x", ._effect_list = {{.effect = "nosuch"}}},
                   "Unable to register potion: effect not registered"},
           }) {
        std::string told;
        try {
          register_potion(def);
        } catch (const std::exception& error) {
          told = error.what();
        }
        SAME(told, why);
      }
    }};

const Test drinking{
    "a potion is drunk with time and leaves its bottle", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      Player player = anna.player();
      // The key stays down, because drinking takes time: after one second nothing has happened
      // yet, and after two the effect is there and the bottle is empty.
      anna.holds(potion("kyr_potions:swiftness", {1, 0})).aim_at_nothing().keys({Key::place}).place();
      anna.wait(1);
      SAME(effects_of(player), "");
      anna.wait(1);
      SAME(effects_of(player), "swiftness 2 90; ");
      SAME(player.wielded().name, "kyr_potions:glass_bottle");
      kyr_hunger::set_hunger(player, 10);  // no recovery
      player.set_health(5);
      // The privilege is there for the chat command that follows.
      set_privileges("anna", {"interact", "server"});
      anna.say("/gamemode creative");
      // Level 2 heals 2 * 4 = 8 HP, from 5 to 13. In creative mode this takes at most 0.2 seconds,
      // and the potion stays in the hand.
      anna.holds(potion("kyr_potions:healing", {1, 0})).place();
      anna.wait(0.2);
      SAME(player.health(), 13);
      SAME(player.wielded().name, "kyr_potions:healing");
    }};

const Test in_vain{
    "nobody loses a weak potion under a stronger one without being asked", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      // Returns what the command told, or the text of its refusal if it told nothing, so that both
      // outcomes can be checked in the same way.
      const auto drink = [&](Strength strength, double pause) {
        anna.wait(pause, 0.1);
        anna.holds(potion("kyr_potions:strength", strength)).aim_at_nothing();
        std::string told;
        const std::string refused = refusal([&] { told = anna.line("place 2"); });
        return told.empty() ? refused : told;
      };
      CHECK(contains(drink({1, 0}, 0), "Glass Bottle"));
      // The sword is in hand while the potion is asked for by name. The refusal must leave the
      // sword in hand and the potion in its slot.
      anna.holds("kyr_potions:strength").give("kyr_tools:sword_iron");
      anna.slot(2).wait(3);
      // Strength II lasts 90 seconds and a few have passed, so the text stops after "1:2" and
      // leaves the last digit open.
      const std::string asked = "Potion of Strength would do nothing while Strength II (1:2";
      SAME(refusal([&] { anna.line("place strength 2"); }).substr(0, asked.size()), asked);
      SAME(anna.player().wielded().name, "kyr_tools:sword_iron");  // with which they go on fighting
      SAME(anna.slot(1).player().wielded().name, "kyr_potions:strength");
      // A potion of the same strength isn't weaker than what is at work, so it is drunk without a
      // question.
      CHECK(contains(drink({1, 0}, 0), "Glass Bottle"));  // as strong
      // The first try is refused with a question, and the same command again drinks the potion,
      // although the stronger effect is still at work.
      CHECK(drink({}, 25).ends_with(": type it again to drink it"));
      CHECK(contains(drink({}, 0), "Glass Bottle"));
      const EffectValues& strong = *get_effect(anna.player(), "strength");
      // One second before the end, less time is left than drinking takes, so stronger_than returns
      // "" and nothing is asked. The pause is worked out before the wait starts, while the effect
      // is still there.
      CHECK(contains(drink({}, strong.dur - strong.timer - 1), "Glass Bottle"));  // the strong one ends meanwhile
      SAME(effects_of(anna.player()).substr(0, 10), "strength 1");
    }};

// A bottle falls there and breaks on the ground. Its thrower stands so near that it can't hit anybody before.
void break_at(Player thrower, Vec pos, Name item, Strength strength = {}) {
  // The flying entity is created directly, half a node up and moving down, so the place where it
  // breaks doesn't depend on anybody's aim.
  const Object bottle = wex_projectile::create(
      cat(item, "_flying"), {.pos = pos + Vec{0, 0.5, 0}, .dir = Vec{0, -1, 0}, .velocity = 10, .owner = thrower});
  // Only potent reaches the bottle; a plus passed to break_at makes no difference to it.
  bottle.set(_potency, strength.potent);
}

const Test thrower{
    "who dies of a splash potion reads who threw it", [] {
      for (const char* thrower : {"bert", "Witch"}) {
        Game game("tarnwick");
        Hand anna(game, "anna");
        anna.go({0, 8.5, 0}).wait(1);
        const Vec there{0, 8.5, 5};
        if (std::string_view(thrower) == "Witch") add_entity(there, "mobs_yrm:witch");
        else Hand(game, "bert").go(there).holds("kyr_potions:harming_splash").turn(180, 0).use();
        // Up to a hundred seconds, as it isn't certain when the witch throws something harmful.
        // The loop ends as soon as anna is dead.
        for (int i = 0; i < 100 && anna.player().health() > 0; ++i) {
          // At 1 HP the next harm kills, whatever its size.
          if (anna.player().health() > 1) anna.player().set_health(1);  // what a witch throws is a matter of luck
          anna.wait(1);
        }
        SAME(join(anna.told(), " ").substr(0, 99), cat("anna was killed by ", thrower, " using magic"));
      }
    }};

const Test splashing{
    "a splash potion works the longer the nearer it breaks", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.wait(0.5);
      const Player player = anna.player();
      // The most that a splash gives is 180 * 0.75 = 135 seconds. The further rows are 0.875, 0.5
      // and 0.25 of that, and beyond four nodes nothing arrives.
      for (const auto& [distance, effects] : std::initializer_list<std::pair<double, const char*>>{
               {0.5, "swiftness 1 135; "},
               {1.2, "swiftness 1 118.13; "},
               {2, "swiftness 1 67.5; "},
               {3.9, "swiftness 1 33.75; "},
               {4.1, ""},
           }) {
        break_at(player, player.pos() + Vec{distance, 0, 0}, "kyr_potions:swiftness_splash");
        anna.wait(0.1);
        SAME(effects_of(player), effects);
        // Without this, the effect of one row would still be there in the next, and the last row
        // couldn't find an empty text.
        _reset_effects(player);
      }
      // Level 2 takes 12 HP, of which a splash passes on 0.75. That is 9, so 11 of 20 are left.
      break_at(player, player.pos(), "kyr_potions:harming_splash", {1, 0});
      anna.wait(0.1);
      SAME(player.health(), 11);

      const Pos fire = node_at(player.pos()) + Pos{1, 0, 0};
      set_node(fire, {"kyr_fire:fire"});
      // Water gives no effect to look for; what it does to the fire beside the player shows that
      // it broke.
      break_at(player, player.pos(), "kyr_potions:water_splash");
      anna.wait(0.1);
      SAME(node_name(fire), "air");
    }};

const Test on_mobs{
    "potions reach mobs; the undead are harmed by what heals", [] {
      Game game("tarnwick", [] {
        // Lowest and highest health are the same, so no chance enters, and a mob set to 10 HP can
        // be healed as well as harmed.
        const kyr_mobs::MobDef cow{.textures = {{"x"}}, .hp_min = 20, .hp_max = 20};
        kyr_mobs::MobDef zombie = cow, wither = cow;
        zombie.harmed_by_heal = true;
        wither.is_boss = true;
        kyr_mobs::register_mob(":try:cow", cow);
        kyr_mobs::register_mob(":try:zombie", zombie);
        kyr_mobs::register_mob(":try:wither", wither);
      });
      Hand anna(game, "anna");
      anna.wait(0.5);
      // Six nodes away, so that the splash doesn't reach anna, who counts as the thrower.
      const Vec pos = anna.player().pos() + Vec{6, 0, 0};
      // Starts each mob at 10 HP, and reads its health before removing it, so that the next one
      // stands there alone. The extra seconds are for effects that work bit by bit.
      const auto health_after = [&](Name mob, Name item, double seconds = 0) {
        Object object = add_entity(pos, mob);
        object.set(health, 10);
        break_at(anna.player(), pos, item);
        game.run(0.1 + seconds);
        const double left = *object[health];
        object.remove();
        return left;
      };
      // Healing gives 4 * 0.75 = 3 HP to the cow and takes as much from the zombie. Harming gives
      // the zombie 6 * 0.75 = 4.5.
      SAME(health_after("try:cow", "kyr_potions:healing_splash"), 13);
      SAME(health_after("try:zombie", "kyr_potions:healing_splash"), 7);
      SAME(health_after("try:zombie", "kyr_potions:harming_splash"), 14.5);
      // The cow loses 2 HP in these 2.8 seconds. The zombie isn't hurt by poison, nor the boss by
      // withering, so both stay at 10.
      SAME(health_after("try:cow", "kyr_potions:poison_splash", 2.7), 8);
      SAME(health_after("try:zombie", "kyr_potions:poison_splash", 2.7), 10);
      SAME(health_after("try:wither", "kyr_potions:withering_splash", 2.7), 10);
    }};

const Test lingering{
    "a lingering potion serves who stands in its cloud and is used up by it", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.wait(0.5);
      Player player = anna.player();
      // A middling hunger keeps the player from recovering, which would count as services of the
      // cloud.
      kyr_hunger::set_hunger(player, 10);
      const Vec pos = player.pos();
      // Each service heals 4 * 0.25 = 1 HP, so the health gained from 1 is the number of services.
      // The 35 seconds let the cloud run its course before the next one is made.
      const auto services = [&](Vec from) {
        player.set_pos(pos);
        player.set_health(1);
        break_at(player, from, "kyr_potions:healing_lingering");
        anna.wait(35);
        return player.health() - 1;
      };
      SAME(services(pos), 7);
      // Near the edge the cloud serves once, where its middle served seven times.
      SAME(services(pos + Vec{3.5, 0, 0}), 1);
      break_at(player, pos, "kyr_potions:poison_lingering");
      anna.wait(1);
      // Of the 45 seconds of poison a cloud gives a quarter, 11.25.
      SAME(effects_of(player), "poison 1 11.25; ");
    }};

const Test throwing{
    "a thrown potion breaks on whom it hits, far from who threw it; dispensers throw too", [] {
      kyr_dispensers::Device dispenser;
      Hand anna(dispenser.game, "anna");
      const Player bob = anna.join("bob");
      const Vec before_it = Vec(dispenser.front) + Vec{0, -0.5, 4};
      // Bob joined last and goes to the spot before the dispenser; then the commands pass back to
      // anna, who stands seven nodes to the side and turns towards him.
      anna.go(before_it).as("anna");
      anna.go(before_it - Vec{7, 0, 0}).turn(-90, 0);
      const ItemStack poison = potion("kyr_potions:poison_splash", {2, 0});
      anna.holds(poison).aim_at_nothing().use();
      CHECK(anna.player().wielded().empty());
      // Joins the two levels, first bob's and then anna's. "30" means level 3 for bob, from a
      // potent strength of 2, and nothing for anna, who stands too far off.
      const auto poisoned = [&] {
        dispenser.wait(1);
        return cat(get_effect_level(bob, "poison"), get_effect_level(anna.player(), "poison"));
      };
      SAME(poisoned(), "30");

      // Clears the poison of the first bottle, so that the second check can pass only through what
      // the dispenser throws.
      _reset_effects(bob);
      dispenser.fill({poison});
      dispenser.signal();
      SAME(poisoned(), "30");
    }};

const Test poured{
    "a dispenser pours water on dirt, throws the bottle into the open, and keeps it before a wall", [] {
      kyr_dispensers::Device dispenser;
      struct Row {
        Name front;
        const char *becomes, *inside, *thrown;
      };
      // Each row names the node in front, what becomes of it, what is left in the dispenser and
      // what flew out. The second expects an empty dispenser although the first left a glass
      // bottle, so fill has to start afresh each time.
      for (const Row& row : {Row{"kyr_core:dirt", "kyr_mud:mud", "kyr_potions:glass_bottle, ", ""},
               Row{"air", "air", "", "kyr_potions:water, "},
               Row{"kyr_core:stone", "kyr_core:stone", "kyr_potions:water, ", ""}}) {
        set_node(dispenser.front, {row.front});
        dispenser.fill({"kyr_potions:water"});
        dispenser.signal();
        SAME(cat(node_name(dispenser.front), "; ", dispenser.contents(), "; ", dispenser.thrown()),
            cat(row.becomes, "; ", row.inside, "; ", row.thrown));
      }
    }};

const Test arrows{
    "a tipped arrow gives three quarters of what its potion gives", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.wait(0.5);
      kyr_hunger::set_hunger(anna.player(), 10);  // no recovery
      // The arrow itself has a damage of 0, so that what the player loses comes from the potion on
      // its tip.
      const auto hit_by = [&](Name arrow) {
        kyr_bows::shoot_arrow(
            {.arrow_item = arrow, .pos = anna.player().pos() + Vec{0, 1, -4}, .power = 20, .damage = 0});
        anna.wait(0.4);
      };
      hit_by("kyr_potions:leaping_arrow");
      hit_by("kyr_potions:harming_arrow");
      // 180 seconds * 0.75 = 135. The instant harm of the second arrow leaves no effect, so
      // leaping stands alone.
      SAME(effects_of(anna.player()), "leaping 1 135; ");
      SAME(anna.player().health(), 14);
    }};

const Test quiver{
    "tipped arrows tell how long they work, and join those in the slot when one picks them up again", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      // Two of the five are dropped, and three stay in the slot that they have to join again.
      anna.holds("kyr_potions:slowness_arrow 5").drop(2);
      meadow.wait(1, 0.1);
      // Only dropped items have an itemstring, so this finds the arrows and walks up to them.
      for (const Object object : all_entities())
        if (object[item_entity::itemstring]) anna.go(object.pos());
      // Looks every tenth of a second, because the arrows are on their way into the bag for a
      // moment only, and must have a proper name there too.
      for (int step = 0; step < 20; ++step) {
        meadow.wait(0.1, 0.1);
        CHECK(!contains(anna.line("objects"), " nothing "));  // what flies into the bag
      }
      SAME(meadow.lying("kyr_potions:slowness_arrow"), 0);
      // All five in one stack: the arrows picked up match those that stayed.
      SAME(anna.player().wielded().count, 5);
      // Slowness lasts 90 seconds, of which an arrow gives 67.5, shown as 1:07.
      CHECK(contains(plain_text(anna.player().wielded().description()), "Slowness (1:07)"));
    }};

const Test brewing{
    "ingredients turn potions into others, longer or stronger ones", [] {
      Game game("tarnwick");
      // Brews a single bottle and writes the result as text, with "nothing" for an ingredient that
      // does not work on it.
      const auto brew = [](Name ingredient, Name name, Strength strength = {}) {
        return strength_text(get_alchemy(ingredient, potion(name, strength)));
      };
      const Name redstone = "corvels:wire_00000000_off", glowstone = "kyr_nether:glowstone_dust";
      const Name eye = "kyr_potions:fermented_spider_eye";
      SAME(brew("kyr_core:sugar", "kyr_potions:awkward"), "kyr_potions:swiftness 0 0");
      SAME(brew("kyr_core:sugar", "kyr_potions:river_water"), "kyr_potions:mundane 0 0");
      SAME(brew(redstone, "kyr_potions:water"), "kyr_potions:mundane 0 0");
      SAME(brew("kyr_mobitems:gunpowder", "kyr_potions:water"), "kyr_potions:water_splash 0 0");
      SAME(brew("kyr_mobitems:gunpowder", "kyr_potions:awkward"), "kyr_potions:awkward_splash 0 0");
      SAME(brew("kyr_mobitems:gunpowder", "kyr_potions:ominous"), "nothing");
      SAME(brew("kyr_potions:dragon_breath", "kyr_potions:poison_splash", {1, 0}), "kyr_potions:poison_lingering 1 0");
      // Water has a splash form to throw, but dragon's breath makes nothing of it.
      SAME(brew("kyr_potions:dragon_breath", "kyr_potions:water_splash"), "nothing");
      // Inverting keeps the strength as it was and, as the next line shows, the form too.
      SAME(brew(eye, "kyr_potions:swiftness", {1, 0}), "kyr_potions:slowness 1 0");
      SAME(brew(eye, "kyr_potions:glowing_lingering"), "kyr_potions:darkness_lingering 0 0");
      // Longer and stronger exclude each other: redstone takes the potent step away and sets plus
      // to 1. A potion that is already longer gives nothing, so the ingredient isn't wasted.
      SAME(brew(redstone, "kyr_potions:swiftness", {1, 0}), "kyr_potions:swiftness 0 1");
      SAME(brew(redstone, "kyr_potions:swiftness", {0, 1}), "nothing");
      // Glowstone goes straight to the potion's own stronger level, here 4, so potent is 3, and
      // the plus is gone.
      SAME(brew(glowstone, "kyr_potions:slowness", {0, 1}), "kyr_potions:slowness 3 0");
      SAME(brew(glowstone, "kyr_potions:night_vision"), "nothing");
      // Redstone works on the drinkable form; a splash potion has to be made longer before
      // gunpowder is added.
      SAME(brew(redstone, "kyr_potions:swiftness_splash"), "nothing");
      SAME(brew({}, "kyr_potions:water"), "nothing");
      CHECK(get_alchemy("kyr_core:sugar", {}).empty());
    }};

const Test recipes_refused{
    "an ingredient is brewed in one way only", [] {
      Game game("tarnwick");
      std::string why;
      try {
        // Sugar already turns the awkward potion into swiftness, so a second result for it must
        // throw, even though the potion is another one.
        register_awkward_brew("kyr_core:sugar", "kyr_potions:poison");
      } catch (const std::exception& error) {
        why = error.what();
      }
      SAME(why, "Attempt to register the same ingredient twice!");
    }};

const Test bottles{
    "bottles take water from sources and cauldrons, and give it back", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.wait(0.5);
      const Pos pos = node_at(anna.player().pos()) + Pos{2, 0, 0};
      // Starts with an empty bag and a fresh node each time, and returns the node and then the
      // stacks. The module names are cut out at the end to keep the expected texts short.
      const auto use = [&](const char* item, const char* node) {
        anna.player().inventory().clear();
        set_node(pos, {node});
        anna.holds(item).aim(pos).place();
        anna.wait(0.1);
        std::string all = cat(node_name(pos), ":");
        for (const ItemStack& stack : anna.stacks("main"))
          if (!stack.empty()) all += cat(" ", stack.name, " ", stack.count);
        return replace_all(replace_all(all, "kyr_potions:", ""), "kyr_cauldrons:", "");
      };
      SAME(use("kyr_potions:glass_bottle", "kyr_core:water_source"), "kyr_core:water_source: water 1");
      SAME(use("kyr_potions:glass_bottle", "kyrx_core:river_water_source"),
          "kyrx_core:river_water_source: river_water 1");
      // One bottle of the sixteen is filled, which takes one level from the cauldron and needs a
      // second slot for the water.
      SAME(use("kyr_potions:glass_bottle 16", "kyr_cauldrons:cauldron_3"), "cauldron_2: glass_bottle 15 water 1");
      SAME(use("kyr_potions:glass_bottle", "kyr_cauldrons:cauldron_1r"), "cauldron: river_water 1");
      SAME(use("kyr_potions:glass_bottle", "kyr_cauldrons:cauldron"), "cauldron: glass_bottle 1");
      SAME(use("kyr_potions:river_water", "kyr_cauldrons:cauldron"), "cauldron_1r: glass_bottle 1");
      // River water poured onto ordinary water adds a level and becomes ordinary; in an empty
      // cauldron it stays river water.
      SAME(use("kyr_potions:river_water", "kyr_cauldrons:cauldron_1"), "cauldron_2: glass_bottle 1");
      // At level 3 the cauldron is full, so the potion stays in the hand.
      SAME(use("kyr_potions:water", "kyr_cauldrons:cauldron_3"), "cauldron_3: water 1");
      SAME(use("kyr_potions:water", "kyr_core:dirt"), "kyr_mud:mud: glass_bottle 1");
      SAME(use("kyr_potions:water", "kyr_doors:trapdoor"),
          "kyr_doors:trapdoor_open: water 1");  // one click, and no gulp
      // From here on everything is protected, so cases that should change a node have to come
      // before this line.
      is_protected.replace([](Pos, const std::string&) { return true; });
      SAME(use("kyr_potions:water", "kyr_core:dirt"), "kyr_core:dirt: water 1");
      SAME(use("kyr_potions:glass_bottle", "kyr_cauldrons:cauldron_3"), "cauldron_3: glass_bottle 1");
    }};

const Test legacy{
    "potions of older worlds are identified by using them", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      struct Row {
        const char *old, *now;
      };
      // The strengths come from the potions themselves: slowness has level 4 as its stronger one,
      // so "_2" gives potent 3, while healing gets 1. The last item has no strength in its name
      // and stays as it is.
      for (const Row& row : std::initializer_list<Row>{
               {"kyr_potions:swiftness_plus_splash", "kyr_potions:swiftness_splash 0 1"},
               {"kyr_potions:slowness_2", "kyr_potions:slowness 3 0"},
               {"kyr_potions:healing_2_arrow", "kyr_potions:healing_arrow 1 0"},
               {"kyr_potions:compat_potion", "kyr_potions:compat_potion 0 0"},
           }) {
        anna.holds(cat(row.old, " 3")).aim_at_nothing().place();
        anna.wait(0.1);
        SAME(strength_text(anna.player().wielded()), row.now);
        // The whole stack changes at once, with nothing lost or split off.
        SAME(anna.player().wielded().count, 3);
      }
      anna.holds("kyr_potions:night_vision_plus").aim_at_nothing().place();
      // The "+" shows that the description was rebuilt for the new strength.
      CHECK(plain_text(anna.player().wielded().description()).starts_with("Potion of Night Vision +\n"));
    }};

const Test roses{
    "whoever stands in a wither rose withers", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.wait(0.5);
      // The small step up makes sure that this is the node where the feet are, and not the ground
      // below.
      const Pos pos = node_at(anna.player().pos() + Vec{0, 0.2, 0});
      set_node(pos, {"kyr_flowers:wither_rose"});
      anna.wait(5);
      CHECK(has_effect(anna.player(), "withering"));
      remove_node(pos);
      // The rose gives its effect for a short while at a time, so it ends soon after the flower is
      // gone.
      anna.wait(2.6);
      CHECK(!has_effect(anna.player(), "withering"));
    }};

}  // namespace
}  // namespace tarnwick::kyr_potions
