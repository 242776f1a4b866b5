// What a person reads who plays in the terminal.
#include "engine/terminal/person.h"
#include "kyr_hunger/kyr_hunger.h"

namespace tarnwick {
namespace {

std::string wait(Person& person, double seconds) {
  std::string told;
  for (double passed = 0; passed < seconds; passed += 0.1) told += person.pass_time();
  return told;
}

const Test told{
    "who plays is told of wounds, of texts on the screen and of forms that open", [] {
      Game game("tarnwick");
      Person anna(game);
      anna.hand().join("anna");
      wait(anna, 1);
      for (const char* line : {"go 0 0", "clock 0.4", "give kyr_beds:bed_red_bottom", "turn 0 50", "place"})
        anna.line(line);
      CHECK(contains(anna.line("place") + wait(anna, 0.5), "You can only sleep at night"));
      SAME(wait(anna, 2), "");  // once is enough

      anna.line("go 10 40 10");
      const std::string fall = wait(anna, 5);
      CHECK(contains(fall, "health 0 of 20") && contains(fall, "You died.") && contains(fall, "button respawn"));
      anna.line("press respawn");
      SAME(anna.hand().player().health(), 20);
    }};

const Test finding{
    "who plays is told what they get, and forms are shown without their inner names", [] {
      Game game("tarnwick");
      Person anna(game);
      anna.hand().join("anna");
      for (const char* line : {"go 0 0", "give kyr_chests:chest", "give kyr_tools:shovel_wood"}) anna.line(line);
      SAME(wait(anna, 1), "");  // they know what was given
      for (const char* line : {"slot 2", "turn 0 60"}) anna.line(line);
      std::string dug = anna.line("dig");
      dug += wait(anna, 2);
      CHECK(contains(dug, "you get "));
      for (const char* line : {"slot 1", "turn 180 50", "place"}) anna.line(line);
      const std::string chest = anna.line("place");
      CHECK(contains(chest, "list main") && !contains(chest, "form "));
      for (const char* line : {"close", "give kyr_minecarts:chest_minecart", "slot 1", "turn 90 50", "place"})
        anna.line(line);
      CHECK(contains(anna.line("aim minecart"), "aims at Minecart with Chest"));
      const std::string cart = anna.line("place");  // it opens a moment later
      CHECK(contains(cart, "3 rows of 9") && !contains(cart, "nothing changes"));
    }};

const Test sleepless{
    "who can't sleep reads why", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      for (const char* line :
          {"go 0 0", "clock 0.9", "give kyr_beds:bed_red_bottom", "turn east", "aim 2 8 0", "place"})
        anna.line(line);
      anna.line("aim bed");
      SAME(anna.line("place"), "You can't sleep, the bed's too far away!");
    }};

const Test fishing{
    "who fishes is told when something bites, in time to reel it in", [] {
      Game game("tarnwick");
      Person anna(game);
      anna.hand().join("anna");
      for (const char* line : {"go 0 0", "clock 0.4", "give kyr_fishing:fishing_rod", "turn west"}) anna.line(line);
      const Pos feet = node_at(anna.hand().player().pos());
      for (int x = -16; x < -1; ++x)
        for (int z = -1; z <= 1; ++z) {
          set_node(feet + Pos{x, 0, z}, {"air"});
          set_node(feet + Pos{x, -1, z}, {"kyr_core:water_source"});
        }
      SAME(anna.line("place"), "Flying bobber appears");
      std::string told;
      for (int i = 0; i < 400 && !contains(told, "Something bites!"); ++i) told = anna.pass_time();
      CHECK(contains(told, "Something bites!"));
      wait(anna, 0.4);
      CHECK(contains(anna.line("place") + wait(anna, 0.5), "you get "));
    }};

const Test hissing{
    "a stalker that is about to explode is told in time to run", [] {
      Game game("tarnwick");
      Person anna(game);
      anna.hand().join("anna");
      for (const char* line : {"go 0 0", "clock 0.4", "give mobs_yrm:stalker", "turn 0 50", "place"}) anna.line(line);
      std::string told;
      for (int i = 0; i < 100 && !contains(told, "Something hisses!"); ++i) told += anna.pass_time();
      CHECK(contains(told, "Something hisses!"));
      anna.hand().player().set_pos(anna.hand().player().pos() + Vec{12, 1, 0});
      wait(anna, 3);
      SAME(anna.hand().player().health(), 20);
    }};

const Test reading{
    "time stands while somebody reads a chest, and goes on before a furnace that burns", [] {
      Game game("tarnwick");
      Person anna(game);
      anna.hand().join("anna");
      wait(anna, 1);
      for (const char* line : {"go 0 0", "give kyr_chests:chest", "give kyr_furnaces:furnace",
               "give kyr_core:coal_lump 2", "give kyr_core:stone_with_iron", "turn 0 50", "place"})
        anna.line(line);
      const auto runs = [&] {
        const double before = exact_world_age();
        wait(anna, 1);
        return exact_world_age() > before;
      };
      CHECK(runs());
      CHECK(
          contains(anna.line("aim chest"), "aims at Chest") && contains(anna.line("place"), "list main slots 1 to 9"));
      CHECK(!runs());
      anna.line("close");
      CHECK(runs());

      for (const char* line : {"slot 2", "turn 180 50", "place", "aim furnace", "place"}) anna.line(line);
      CHECK(!runs());
      for (const char* line : {"move main 3 fuel 1", "move main 4 src 1"})
        SAME(cat(line, ": ", anna.line(line)).find("can't"), std::string::npos);
      CHECK(runs());
      wait(anna, 12);
      const std::string form = anna.line("form");
      CHECK(contains(form, "list dst slot 1\n  1: Iron Ingot") && contains(form, "fire "));
    }};

const Test eating{
    "place 2 eats, a bow needs it too, and a blow tells how hurt its target is", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.go(0, 0);
      for (const char* line :
          {"give kyr_core:apple 2", "give kyr_bows:bow", "give kyr_bows:arrow 2", "give mobs_yrm:pig"})
        anna.line(line);
      kyr_hunger::set_hunger(anna.player(), 10);
      const std::string meal = anna.line("place 2");
      CHECK(contains(meal, "in the hand: Apple") && contains(meal, "hunger 14"));
      anna.line("slot 2");
      anna.line("turn up 60");
      anna.line("place 1.5");
      CHECK(contains(anna.line("stacks"), "main 3: Arrow "));

      for (const char* line : {"slot 4", "turn north", "turn 0 50", "place", "aim pig"}) anna.line(line);
      CHECK(contains(anna.line("hit"), "Pig health 9"));
    }};

}  // namespace
}  // namespace tarnwick
