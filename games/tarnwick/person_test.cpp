// What a person reads who plays in the terminal.
#include "engine/testing/fill.h"
#include "engine/testing/type_lines.h"
#include "engine/base/settings.h"
#include "engine/terminal/called.h"
#include "testing/flat_land.h"
#include "testing/typist.h"
#include "kyr_hunger/kyr_hunger.h"

namespace tarnwick {
namespace {

// In single steps, and all that is told meanwhile.
std::string wait(Person& person, double seconds) {
  // The time is typed in steps of 0.1 s, so there is no long wait that news could cut short. The
  // words that tell how long a step took are cut out of each answer, and what is left is news. The
  // sum of the steps isn't exact: ten times 0.1 adds up to a little less than 1, so wait(anna, 1)
  // takes eleven steps.
  std::string told;
  for (double passed = 0; passed < seconds; passed += 0.1)
    told += replace_all(person.line("wait 0.1"), "waited 0.1 s", "");
  return told;
}

// There are two halves: a bed that is used by day, at clock 0.4, and a fall from y 40 to the
// ground, on which feet stand at y 8.5. Between them a quiet wait shows that the refusal of the
// bed isn't told a second time.
const Test told{
    "who plays is told of wounds, of texts on the screen and of forms that open", [] {
      Typist anna;
      wait(anna, 1);
      type_lines(anna, {"go 0 0", "clock 0.4", "give kyr_beds:bed_red_bottom", "turn 0 50", "place"});
      // The refusal may come with the line itself or a moment after it, so both answers are joined
      // before they are searched.
      CHECK(contains(anna.line("place") + wait(anna, 0.5), "You can only sleep at night"));
      SAME(wait(anna, 2), "");  // once is enough

      anna.line("go 10 40 10");
      // The wound, the death and the form with its button must all come within these five seconds,
      // each as text of its own.
      const std::string fall = wait(anna, 5);
      CHECK(contains(fall, "health 0 of 20") && contains(fall, "You died.") && contains(fall, "button respawn"));
      // While the form of the dead is open, go is answered with a hint at the button. After the
      // press the player has all 20 health again.
      CHECK(contains(anna.line("go 0 0"), "press respawn"));
      anna.line("press respawn");
      SAME(anna.hand().player().health(), 20);
    }};

// One chest is followed through placing, opening, closing and opening again, and after it a cart
// with a chest in it. An inner name would show up behind the word "form ", which is why the
// answers are searched for that word.
const Test finding{
    "who plays is told what they get, and forms are shown without their inner names", [] {
      Typist anna;
      type_lines(anna, {"go 0 0", "give kyr_chests:chest", "give kyr_tools:shovel_wood"});
      SAME(wait(anna, 1), "");  // they know what was given
      type_lines(anna, {"slot 2", "turn 0 60"});
      std::string dug = anna.line("dig");
      // What is dug has to reach the pockets before it can be told, so the two seconds after the
      // blow count as part of the answer.
      dug += wait(anna, 2);
      CHECK(contains(dug, "you get "));
      type_lines(anna, {"slot 1", "turn 180 50", "place"});
      const std::string chest = anna.line("place");
      CHECK(contains(chest, "list main") && !contains(chest, "form "));
      anna.line("close");
      const std::string again = anna.line("place; form");
      CHECK(contains(again, "list main") && !contains(again, "form "));
      // The first and the last place where the title stands are the same, so it isn't told twice,
      // though the line both opens the form and asks for it.
      SAME(again.find("Chest\n"), again.rfind("Chest\n"));
      type_lines(anna, {"close", "give kyr_minecarts:chest_minecart", "slot 1", "turn 90 50", "place"});
      CHECK(contains(anna.line("aim minecart"), "aims at Minecart with Chest"));
      const std::string cart = anna.line("place");  // it opens a moment later
      // Three things are kept out or asked for here: the rows of the cart must be told, no
      // "nothing changes" may slip in because the form opens late, and the cart's name may not
      // stand there without what it carries.
      CHECK(contains(cart, "3 rows of 9") && !contains(cart, "nothing changes") && !contains(cart, "Minecart \n"));
    }};

// The two places looked at lie 40 nodes off on both axes, at (2960,8,2960) and (3040,8,3040).
// There is no wait between the line and the question, so the land has to be there as soon as go
// has answered.
const Test arriving{
    "who goes far away finds all the land around them there at once", [] {
      Typist anna;
      anna.line("go 3000 9 3000");
      for (const int away : {-40, 40}) SAME(find_node({3000 + away, 8, 3000 + away}).has_value(), true);
    }};

// The hand is moved directly here and not by a typed line. That makes "dig; walk dirt" the first
// line of the test, and what it brings must already be told in its own answer.
const Test first_line{
    "who has just come reads what their first line brought", [] {
      Typist anna;
      anna.hand().go(0, 0).turn(0, 60);
      CHECK(contains(anna.line("dig; walk dirt"), "you get Dirt"));
    }};

// The same search is typed twice. The first answer has to show the page, the second has to say in
// its place that nothing has changed. The third answer is of another kind: a button whose form is
// open already is answered with the name of that form.
const Test pages{
    "who presses something reads the page, and when it stays as it was, then that", [] {
      Typist anna;
      const std::string search = "press filter door search";
      anna.line("press recipe book");
      CHECK(contains(anna.line(search), "door"));
      SAME(anna.line(search), "nothing changes on the form");
      SAME(anna.line("press recipes"), "nothing changes; Recipe book is open already");
    }};

const Test sowing{
    "who sows a field goes on to where nothing grows yet, until it is full", [] {
      // Twelve fields lie in a row along z, and one line is repeated twelve times. Of the 20 seeds
      // 8 must be left. A round that led back to a field already sown would place nothing and
      // leave 9 or more.
      constexpr int places = 12;
      Typist anna;
      anna.line("go 0 0; clock 0.4; give kyr_farming:wheat_seeds 20; slot seeds");
      for (int z = 1; z <= places; ++z) {
        // The wet soil takes the place of the ground's top layer at y 8, and the node above it is
        // emptied so that a seed can stand there.
        set_node({1, 8, z}, {"kyr_farming:soil_wet"});
        set_node({1, 9, z}, {"air"});
      }
      anna.line(cat(places, " walk farmland; place seeds"));
      SAME(anna.hand().player().wielded().count, 20 - places);
      // Once the last field is sown, a plain aim at farmland has to explain why there is none left
      // to choose.
      CHECK(contains(anna.line("aim farmland"), "something grows on all the farmland"));
    }};

// One set of pockets goes through the whole test, so the order of the lines counts. The diorite
// lies in the crafting grid first and in the chest afterwards, and the later answers speak of it
// as lying there already. New checks belong at the end, or the expected answers after them change.
const Test several_names{
    "several things can be moved in one line; what is no name of several moves nothing", [] {
      Typist anna;
      for (const char* item : {"kyr_core:diorite", "kyr_core:iron_ingot", "kyr_tools:sword_stone", "kyr_core:wood"})
        anna.line(cat("give ", item));
      anna.line("form");
      // There is an iron ingot and a stone sword, but no iron sword. The two words must not be
      // shared out between those two things.
      CHECK(contains(anna.line("move iron sword craft"), "there is no iron sword here"));
      CHECK(contains(anna.line("move diorite gold craft"), "there is no gold here"));
      // The answer follows the order in which the things were named, and "and" between two names
      // is no part of either.
      CHECK(anna.line("move oak planks and diorite craft").starts_with("Oak Wood Planks: craft; Diorite: craft"));
      for (const char* item :
          {"kyr_tools:axe_wood", "kyr_tools:pick_wood", "kyr_tools:pick_iron", "kyr_tools:shovel_stone"})
        anna.line(cat("give ", item));
      anna.line("set 1 9 0 kyr_chests:chest; aim chest; place");
      SAME(anna.line("move wooden axe wooden pickaxe chest"), "Wooden Axe: chest; Wooden Pickaxe: chest");
      SAME(anna.line("move shovel stone sword chest"), "Stone Shovel: chest; Stone Sword: chest");
      // The granite in the middle is missing, and what stands before and after it is moved all the
      // same. What was moved is told first, and then what wasn't.
      SAME(anna.line("move diorite granite iron pickaxe chest"),
          "Diorite: chest; Iron Pickaxe: chest; there is no granite here to move");
      SAME(anna.line("move iron pickaxe from chest"), "Iron Pickaxe: main");
      // One of three can still be moved here, so the answer begins with that. In the next line
      // neither of two can be, and so the answer begins with "can't".
      SAME(anna.line("move cobble diorite iron pickaxe chest"),
          "Iron Pickaxe: chest; there is no cobble here to move; "
          "there is no other diorite to move: it lies there already");
      SAME(anna.line("move diorite iron pickaxe chest"),
          "can't: there is no other diorite to move: it lies there already; "
          "there is no other iron pickaxe to move: it lies there already");
      type_lines(anna, {"give \"kyr_core:cobble 9\"", "give \"kyr_core:stick 9\""});
      // A number counts for the name right behind it: 5 of the nine cobblestones and 2 of the nine
      // sticks go into the chest.
      SAME(anna.line("move 5 cobblestone 2 stick chest"), "5 Cobblestone: chest; 2 Stick: chest");
      type_lines(anna, {"close", "give kyr_core:coal_lump", "give kyr_core:stick", "form"});
      // Without a diamond the line has to leave the stick where it is. The next line shows that it
      // did, as it makes torches of that same stick and the coal.
      SAME(anna.line("move diamond stick craft 1 3"), "can't: there is no diamond here to move");
      SAME(anna.line("move coal stick craft 1 3"), "Coal: craft; Stick: craft\nresult: 4 Torch");
    }};

// The words of each line could be divided in more than one way, and the items in the pockets
// invite the wrong one. "egg stone pickaxe" has to become an egg and a stone pickaxe, though an
// iron pickaxe lies there as well, and "dirt coarse dirt" has to become two things and not three.
const Test names_of_two_words{
    "of several names, none is cut in two, and nothing is moved that nobody has named", [] {
      struct Row {
        const char *items, *line, *answer;
      };
      // Each row has the items that are given, the names behind "move" and the whole answer. Two
      // rows ask for a pickaxe that isn't there: then neither the iron ingot nor the stone pickaxe
      // may be taken in its place.
      const Row rows[] = {
          {"kyr_throwing:egg kyr_tools:pick_stone kyr_tools:pick_iron", "egg stone pickaxe",
              "Egg: chest; Stone Pickaxe: chest"},
          {"kyr_core:ladder kyr_fences:fence", "ladder oak fence", "Ladder: chest; Oak Fence: chest"},
          {"kyr_core:dirt kyr_core:coarse_dirt", "dirt coarse dirt", "Dirt: chest; Coarse Dirt: chest"},
          {"kyr_core:diorite kyr_core:iron_ingot kyr_core:ironblock", "diorite iron block",
              "Diorite: chest; Block of Iron: chest"},
          {"kyr_core:diorite kyr_core:iron_ingot kyr_tools:pick_stone", "diorite iron pickaxe",
              "Diorite: chest; there is no iron pickaxe here to move"},
          {"kyr_core:sand kyr_tools:pick_stone kyr_tools:pick_iron", "sand stone pickaxe",
              "Sand: chest; Stone Pickaxe: chest"},
          {"kyr_throwing:egg kyr_tools:pick_stone", "egg gibberish pickaxe",
              "can't: there is no gibberish pickaxe here to move"},
      };
      // Each row has a typist of its own, so that nothing from the row before lies in the pockets
      // or in the chest.
      for (const Row& row : rows) {
        Typist anna;
        for (const std::string& item : split(row.items, " ")) anna.line("give " + item);
        anna.line("set 1 9 0 kyr_chests:chest; aim chest; place");
        SAME(anna.line(cat("move ", row.line, " chest")), row.answer);
      }
    }};

// A wall three nodes wide and two high stands at x 2, between the player at x 0 and the piece of
// coal at x 3. The ore lies in the open on the other side, at x -6. The ore would have to be dug,
// so "you get Coal" from a walk alone means that the piece was chosen.
const Test pieces_first{
    "who goes to some coal picks up the piece behind a step, and leaves the ore over there", [] {
      Typist anna;
      anna.line("go 0 0; clock 0.4");
      for (int z = -1; z <= 1; ++z)
        for (int y = 9; y <= 10; ++y) set_node({2, y, z}, {"kyr_core:stone"});
      set_node({-6, 9, 0}, {"kyr_core:stone_with_coal"});
      add_item({3, 9, 0}, ItemStack("kyr_core:coal_lump"));
      anna.line("wait 1");
      CHECK(contains(anna.line("walk coal"), "you get Coal"));
    }};

// The trunk is four logs high at x 3. Leaves lie on top of it and at x 2, on the side from which
// the player looks, so that they are met first. Each of the three lines takes one more log, which
// is why the trunk needs at least three.
const Test trunks{
    "a trunk is meant by its kind, and by what others call it, not the leaves before it", [] {
      Typist anna;
      anna.line("go 0 0; clock 0.4");
      for (int y = 9; y <= 12; ++y) set_node({3, y, 0}, {"kyr_core:tree"});
      for (const Pos leaves : {Pos{3, 13, 0}, Pos{2, 11, 0}, Pos{2, 11, 1}}) set_node(leaves, {"kyr_core:leaves"});
      for (const char* line : {"dig oak", "dig log", "dig oak log"}) CHECK(contains(anna.line(line), "dug Oak Wood"));
    }};

// The free place at (0,10,1) has stone to its east and to its north, so either wall could carry
// what is placed, here a torch. The direction faced has to decide: 4 is expected for the northern
// wall and 2 for the eastern one.
const Test walls{
    "a lever in a corner hangs on the wall that one faces", [] {
      Typist anna;
      anna.line("go 0 0; give kyr_torches:torch 2; slot torch");
      for (const Pos wall : {Pos{1, 10, 1}, Pos{0, 10, 2}}) set_node(wall, {"kyr_core:stone"});
      const struct {
        const char* turn;
        int byte;
      } rows[] = {{"turn north", 4}, {"turn east", 2}};
      for (const auto& row : rows) {
        // The torch of the row before is taken away, as otherwise the place would be filled and
        // the second row would read the old direction.
        set_node({0, 10, 1}, {"air"});
        anna.line(row.turn);
        anna.line("place 0 10 1");
        SAME(static_cast<int>(get_node({0, 10, 1}).byte), row.byte);
      }
    }};

const Test own_things{
    "who has placed a chest finds back to it, and reads of a box in their pockets that something is in it", [] {
      Typist anna;
      // Three diamonds go into a box that stands on the ground, and the box is then dug and picked
      // up again. What lay in it has to come along in the item: one stack, and in it three
      // diamonds.
      anna.line(
          "go 0 0; clock 0.4; give kyr_chests:chest; give kyr_chests:violet_shulker_box; give kyr_core:diamond 3");
      anna.line(
          "aim 2 8 0; place chest; aim 0 8 2; place shulker box; aim shulker box; place; move diamond box; close");
      anna.line("dig shulker box; walk items");
      CHECK(contains(anna.line("stacks"), "Purple Shulker Box (holds 1 stack)"));
      CHECK(contains(anna.line("tips shulker box"), "In it: 3 Diamond"));
      // From 80 nodes away the chest placed at the beginning has to be found again, by its name
      // alone.
      anna.line("go 80 0");
      CHECK(contains(anna.line("walk chest"), "aims at Chest"));
    }};

// The order of the lines counts. Digging brings the advice and leaves the cart standing, so that
// tips still finds it. The last line is the advice itself, typed just as it was told, and it has
// to work. Its final "keys" lets go of sneak.
const Test carts_taken_along{
    "who wants to dig a cart reads how it is taken along, and tips tells about the one over there", [] {
      Typist anna;
      anna.line("go 0 0; give kyr_minecarts:rail; give kyr_minecarts:minecart; aim 0 8 2; place rail; aim rail");
      anna.line("place minecart");
      CHECK(contains(anna.line("dig minecart"), "keys sneak; hit minecart; keys"));
      CHECK(contains(anna.line("tips minecart"), "Minecart\n"));
      CHECK(contains(anna.line("keys sneak; hit minecart; keys"), "Minecart is gone"));
    }};

// The box stands in the open, two nodes north. The creature is five nodes south, behind a wall
// five nodes wide and four high. As the box alone can be seen, a search that takes the next best
// match for the word would end at it.
const Test named_after_creatures{
    "who strikes at a shulker that they don't see leaves the box alone that is named after it", [] {
      Typist anna;
      anna.line("go 0 0; clock 0.4");
      set_node({0, 9, 2}, {"kyr_chests:violet_shulker_box_small"});
      for (int x = -2; x <= 2; ++x)
        for (int y = 9; y <= 12; ++y) set_node({x, y, -3}, {"kyr_core:stone"});
      add_entity({0, 8.5, -5}, "mobs_yrm:shulker");
      CHECK(contains(anna.line("hit shulker"), "you see no shulker near you"));
      // Aiming with a bow in the hand is checked as well, as it has to answer just like the blow
      // did.
      CHECK(contains(anna.line("give kyr_bows:bow; slot bow; aim shulker"), "you see no shulker near you"));
    }};

// A log lies in the first slot and two planks in the grid, spread over slots 1 and 3, which makes
// four sticks. The second log is dropped where the player stands, so that it may reach the pockets
// while the sticks are being moved.
const Test made_while_picking_up{
    "who takes sticks out of the grid reads so, though a log comes to them from the ground at that moment", [] {
      Typist anna;
      type_lines(anna, {"give kyr_core:tree", "give kyr_core:wood 2", "form", "move planks craft 1 3"});
      add_item(anna.hand().player().pos() + Vec{0, 0.5, 0}, ItemStack("kyr_core:tree"));
      // The answer has to begin with the sticks: a difference between the pockets before and after
      // would have the log in it, too.
      CHECK(anna.line("move result").starts_with("4 Stick: main"));
      // This shows that the log really came in the meantime; without it the check above would
      // prove nothing.
      SAME(anna.hand().stacks("main")[0].to_text(), "kyr_core:tree 2");
    }};

const Test sleepless{
    "who can't sleep reads why", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      type_lines(anna, {"go 0 0", "clock 0.9", "give kyr_beds:bed_red_bottom", "turn east", "aim 2 8 0", "place"});
      anna.line("aim bed");
      // The bed is placed and aimed at from afar. Its own refusal comes first, and below it the
      // line that leads there, so that the reader knows what to type next.
      SAME(anna.line("place"), "You can't sleep, the bed's too far away!\nwalk bed leads there");

      // The second bed lies on a pillar of three stones, at y 12, while feet on the ground are at
      // y 8.5. Here walking up to it doesn't help, and the answer has to say so, with the name and
      // the place of the bed.
      for (int y = 9; y <= 11; ++y) set_node({-4, y, 0}, {"kyr_core:stone"});
      set_node({-4, 12, 0}, {"kyr_beds:bed_red_bottom"});
      type_lines(anna, {"go -2 0", "turn west", "aim -4 12 0"});
      CHECK(contains(anna.line("walk bed"), "still out of reach: Red Bed at (-4,12,0)"));
    }};

const Test fishing{
    "who fishes is told when something bites, in time to reel it in", [] {
      Typist anna;
      // The rod breaks, and the fish is told all the same.
      type_lines(anna, {"go 0 0", "clock 0.4", "give \"kyr_fishing:fishing_rod 1 65000\"", "turn west"});
      // The pool is measured from the feet. It is 15 nodes long and three wide, from 16 to 2 nodes
      // west, with its water one node below the feet. The nodes above it are emptied so that the
      // line can fly.
      const Pos feet = node_at(anna.hand().player().pos());
      for (int x = -16; x < -1; ++x)
        for (int z = -1; z <= 1; ++z) {
          set_node(feet + Pos{x, 0, z}, {"air"});
          set_node(feet + Pos{x, -1, z}, {"kyr_core:water_source"});
        }
      SAME(anna.line("place"), "Flying bobber appears");
      anna.line("wait 1");
      // The first letter is left out, as the word may begin with a capital or a small one.
      CHECK(anna.line("place").ends_with("obber is gone"));
      anna.line("place");
      const std::string told = anna.line("wait 60");  // ends in time
      // The bite has to cut the sixty seconds short. A wait that ran to its end would come too
      // late, as the fish is gone by then.
      CHECK(contains(told, "stopped by \"Something bites!\""));
      wait(anna, 0.4);
      CHECK(contains(anna.line("place; wait 0.5"), "you get "));

      // In a row, and then a boat is put in from the bank.
      anna.line("give kyr_fishing:fishing_rod; give kyr_boats:boat; slot rod; aim water");
      // Three rounds of casting, waiting, reeling in and a second's pause. No round may break off,
      // or the answer wouldn't begin with the full count.
      const std::string row = anna.line("3 place; wait 60; place; wait 1");
      // When the check holds, both sides of SAME are equal. When it fails, the answer itself is
      // compared, so that the failure shows what was told. Many tests below are written in this
      // way.
      SAME(row.starts_with("3 times; ") ? "" : row, "");
      CHECK(contains(anna.line("aim water"), "out of reach"));
      const std::string afloat = anna.line("place boat");
      // The water is too far off for the hand, and the boat has to get there all the same. Either
      // it is seen to appear, or the hand is empty because it was placed.
      SAME(contains(afloat, "Boat appears") || contains(afloat, "in the hand: nothing") ? "" : afloat, "");
    }};

// Of glass, round the place where one arrives, and full of water up to that height.
void fill_tank(int top) {
  // The tank measures seven by seven nodes outside and five by five inside. A column is wall when
  // the greater of its two distances from the middle is 3, so the corners are glass, too. A top of
  // 21 gives water from 9 to 21, which is 13 nodes deep. There is no lid.
  for (int x = -3; x <= 3; ++x)
    for (int z = -3; z <= 3; ++z)
      for (int y = 9; y <= top; ++y)
        set_node({x, y, z}, {std::max(std::abs(x), std::abs(z)) == 3 ? "kyr_core:glass" : "kyr_core:water_source"});
}

// The door stands inside the tank, at x 2 beside the bottom, so it is near to the diver while the
// surface is far above. A search for the nearest way to air that trusts doors would lead down to
// it.
const Test up_past_door{
    "who holds the jump key comes up to the open air, and isn't led down to their door", [] {
      Typist anna;
      anna.line("go 0 0; clock 0.4");
      fill_tank(21);
      set_node({2, 9, 0}, {"kyr_doors:wooden_door_b_2", 3});
      set_node({2, 10, 0}, {"kyr_doors:wooden_door_t_2", 3});
      anna.line("go -1 11 0; keys sneak");
      // Sinks until the warning comes. Nothing else ends the loop, so the test relies on "lack of
      // air" being told sooner or later.
      while (!contains(anna.line("wait 1"), "lack of air")) {
      }
      const std::string told = anna.line("keys jump; wait 5");
      // The water's top layer is y 21, so a swimmer at the surface is at y 20 and a fraction,
      // which is what ",20" looks for. A hint to swim somewhere else would be wrong while the key
      // already leads up.
      SAME(contains(told, "swim to") || !contains(anna.line("look"), ",20") ? told + anna.line("look") : "", "");
    }};

// The effect is given together with a number of seconds, 4, and the wait of 5 outlasts it. The
// other run ends it by a death instead. Both have to give back the interval of 0.62 s, which is
// read from the tips of the sword itself.
const Test tired_sword{
    "a sword that has struck with a tired arm is as quick as before once the arm is rested, also after a death", [] {
      for (const char* end : {"wait 5", "say /kill"}) {
        Typist anna;
        type_lines(anna,
            {"go 0 0; clock 0.5", "give kyr_tools:sword_iron", "slot sword", "say /summon mobs_yrm:cow 0,9,2",
                "say /effect fatigue 4 3", "hit cow", end});
        // After a death the sword lies on the ground and has to be fetched before its tips can be
        // read.
        if (contains(end, "kill")) anna.line("press respawn; walk items; slot sword");
        const std::string told = anna.line("tips iron sword");
        SAME(contains(told, "Full punch interval: 0.62s") ? "" : told, "");
      }
    }};

const Test rising{
    "who rises for air isn't stopped by the lack of it, unless a ceiling keeps them down", [] {
      // The same tank is used twice, with water 26 nodes deep. In the second run a sheet of glass
      // at y 20 covers the whole inside, so the way up ends there and the air above is out of
      // reach.
      for (const bool has_lid : {false, true}) {
        Typist anna;
        anna.line("go 0 0; clock 0.4");
        fill_tank(34);
        if (has_lid)
          for (int x = -2; x <= 2; ++x)
            for (int z = -2; z <= 2; ++z) set_node({x, 20, z}, {"kyr_core:glass"});
        anna.line("go 0 9 0; keys sneak");
        // Uses up breath at the bottom until 6 or less is left. The bound of 60 rounds, half a
        // second each, keeps the loop from running for ever if breath never falls.
        for (int i = 0; i < 60 && anna.hand().player().breath() > 6; ++i) wait(anna, 0.5);
        const std::string told = anna.line("keys jump; wait 14; keys");
        // The case stands on both sides, so that a failure tells which of the two runs it was. The
        // wait has to be broken off exactly when there is a lid.
        SAME(values(has_lid, contains(told, "stopped by lack of air")), values(has_lid, has_lid));
      }
    }};

// Breath is brought down to 5 at the bottom both times, and the depth alone differs. With a top of
// 12 the water is 4 nodes deep and the rest of the breath is enough. With 34 it is 26 nodes deep,
// and the warning has to come.
const Test digs_on_without_air{
    "who digs on at the bottom of deep water reads when their breath no longer lasts for the way up", [] {
      for (const int high : {12, 34}) {
        Typist anna;
        anna.line("go 0 0; clock 0.4");
        fill_tank(high);
        anna.line("go 0 9 0; keys sneak");
        for (int i = 0; i < 60 && anna.hand().player().breath() > 5; ++i) wait(anna, 0.5);
        // Digging a block of the tank's floor takes time below water, and that is what has to be
        // weighed against the way up.
        const std::string told = anna.line("go 0 9 0; keys sneak; dig 0 8 1");
        SAME(contains(told, "come up at once") == (high == 34) ? "" : told, "");
      }
    }};

const Test dives_on_with_half_a_breath{
    "who dives with half of their breath left turns round while the rest lasts for the way up", [] {
      Typist anna;
      anna.line("go 0 0; clock 0.4");
      // The tank reaches up to y 60, far above the ground, so the land there is made ready before
      // nodes are set in it.
      force_node({0, 60, 0});
      fill_tank(60);
      // The dive begins near the surface, at y 56, with breath already used up in steps of 0.1 s
      // that warnings don't break off. Then sneak takes the diver down, and the way back grows
      // with each second.
      anna.line("go 0 56 0; wait 13 0.1");
      anna.line("keys sneak");
      const std::string told = anna.line("wait 9");
      SAME(contains(told, "come up at once") ? "" : told, "");
      anna.line("keys jump; wait 15");
      // Full health after the rise means that the warning came while the remaining breath still
      // covered the way.
      SAME(anna.hand().player().health(), 20);
    }};

const Test rises_behind_shield{
    "who rises in water behind their shield may look down at what comes after them", [] {
      Typist anna;
      anna.line("go 0 0; clock 0.4");
      fill_tank(20);
      anna.line("give kyr_tools:sword_iron; give kyr_shields:shield; move shield offhand; slot sword; go 0 9 0");
      // Both keys are held at once: place for the shield and jump for the rise. The view points
      // steeply down meanwhile. From y 9 the diver has to come above 15 within four seconds, so
      // neither the shield nor the view may hold them back.
      std::string told = anna.line("turn down 75; keys place jump; wait 4");
      SAME(anna.hand().player().pos().y > 15 ? "" : told, "");
      told = anna.line("wait 4") + anna.line("look");  // at the surface, too
      SAME(contains(told, "you hold up your shield") ? "" : told, "");
    }};

// The basin is sunk into the ground and is seven by seven nodes inside. From below it has a stone
// floor at y 2, sand at 3, water from 4 to 7 and ice at 8, level with the land around. There is no
// opening.
const Test digs_below_ice{
    "who digs below the ice until their air is short reads what keeps them from it", [] {
      Typist anna;
      anna.line("go 0 0; clock 0.4");
      for (int x = -4; x <= 4; ++x)
        for (int z = -4; z <= 4; ++z)
          for (int y = 2; y <= 8; ++y) {
            // The outer ring is stone at every height, the bottom layer too, so that the water
            // can't run off.
            const bool is_wall = std::max(std::abs(x), std::abs(z)) == 4 || y == 2;
            set_node({x, y, z},
                {is_wall     ? "kyr_core:stone"
                    : y == 3 ? "kyr_core:sand"
                    : y == 8 ? "kyr_core:ice"
                             : "kyr_core:water_source"});
          }
      anna.line("go 0 4 0");
      // Sixty rounds are more than the 49 nodes of sand in the basin, so it isn't the count that
      // ends this line. The answer has to name both the reason and the ice that bars the way up.
      const std::string told = anna.line("60 dig sand");
      SAME(contains(told, "stopped by lack of air") && contains(told, "Ice at ") ? "" : told, "");
    }};

const Test digs_pillars_in_pond{
    "who digs one thing after the other under water is stopped before they drown, also when they swim up between", [] {
      // The two waits differ by a tenth of a second, so that the digging begins at a slightly
      // different point of the breath. A limit that is off by one step may show in one run and not
      // in the other.
      for (const char* before : {"wait 8.2", "wait 8.3"}) {
        Typist anna;
        anna.line("go 0 0; clock 0.4");
        for (int x = -6; x <= 6; ++x)
          for (int z = -6; z <= 6; ++z)
            for (int y = 1; y <= 8; ++y) {
              // Clay stands where x and z are both divisible by 3, which inside the walls means
              // -3, 0 and 3. The nine places lie three nodes apart, so the digger has to swim from
              // one to the next.
              const bool is_wall = std::max(std::abs(x), std::abs(z)) == 6 || y == 1,
                         is_pillar = x % 3 == 0 && z % 3 == 0 && y <= 2 + std::abs(x + z) % 3;
              set_node({x, y, z}, {is_wall ? "kyr_core:stone" : is_pillar ? "kyr_core:clay" : "kyr_core:water_source"});
            }
        type_lines(anna, {"go 1 2 1", before});
        const std::string told = anna.line("30 dig clay");
        // Two things are asked together: the line was broken off for want of air, and that was
        // early enough for all 20 health to be left.
        SAME(values(before, contains(told, "stopped by lack of air") ? "" : told, anna.hand().player().health()),
            values(before, "", 20));
      }
    }};

const Test hissing{
    "a stalker that is about to explode is told in time to run", [] {
      Typist anna;
      type_lines(anna, {"go 0 0", "clock 0.4", "give mobs_yrm:stalker", "turn 0 50", "place"});
      // The wait must end as the hissing begins. Ten seconds in one piece would have the blast in
      // them as well.
      CHECK(contains(anna.line("wait 10"), "stopped by \"Something hisses!\""));
      // Takes the player twelve nodes away at once, as somebody would run. Full health three
      // seconds later shows that there was still time when the hiss was told.
      anna.hand().player().set_pos(anna.hand().player().pos() + Vec{12, 1, 0});
      wait(anna, 3);
      SAME(anna.hand().player().health(), 20);
    }};

// The cow stands seven nodes ahead as the target, and the stalker close beside the archer. The bow
// is drawn for three seconds, so that the hissing begins while the shot is under way. A line that
// is interrupted there may give its reason, but it may not sound as if the shot had been
// impossible.
const Test shot_past_fuse{
    "an arrow that flies as something begins to hiss is told, and no refusal", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "clock 0.4", "turn north", "give kyr_bows:bow", "give \"kyr_bows:arrow 9\"", "slot bow",
              "say /summon mobs_yrm:cow 0,9,7", "say /summon mobs_yrm:stalker 3,9,1", "aim cow"});
      const std::string told = anna.line("place 3");
      SAME(contains(told, "stopped by \"Something hisses!\"") && !contains(told, "can't: ") ? "" : told, "");
    }};

// The stalker is called up at two distances, so that the fuse begins at another moment of the
// shooting. The final answer is compared as a whole: nothing but the death may be in it, neither a
// hiss nor a stop.
const Test shot_fuse{
    "who shoots a stalker that has begun to hiss reads that it dies, and is stopped by no hiss of the dead", [] {
      for (const int away : {5, 6}) {
        Typist anna;
        type_lines(
            anna, {"go 0 0", "clock 0.4", "turn north", "give kyr_bows:bow", "give \"kyr_bows:arrow 9\"", "slot bow"});
        anna.line(cat("say /summon mobs_yrm:stalker 0,9,", away));
        std::string told;
        // Up to four shots, as one may miss or not be enough. The loop ends with the first answer
        // that tells of the death.
        for (int i = 0; i < 4 && !contains(told, "dies"); ++i) told = anna.line("aim stalker; place 1");
        SAME(told, "Stalker dies");
      }
    }};

const Test full_pockets{
    "who has killed a cow and has no room for its meat goes on to the next cow", [] {
      Typist anna;
      type_lines(anna, {"go 0 0", "clock 0.4", "give kyr_tools:sword_diamond"});
      // The sword and 35 full stacks make 36, so no slot is free for the meat.
      for (int i = 0; i < 35; ++i) anna.line("give \"kyr_core:cobble 64\"");
      // The second cow is called up after the first has died. The walk has to lead to it, nine
      // nodes north, and not end at the meat that can't be picked up.
      type_lines(anna, {"slot sword", "say /summon mobs_yrm:cow 0,9,2", "9 hit cow", "say /summon mobs_yrm:cow 0,9,9"});
      const std::string told = anna.line("walk cow");
      SAME(contains(told, "aims at Cow") ? "" : told, "");
    }};

const Test shut_out{
    "who gets to no chest, as its house is shut, reads that they haven't opened it nor looked into it", [] {
      Typist anna;
      type_lines(anna, {"go 0 0", "clock 0.4"});
      // The house is a closed box of glass, five by five nodes and four high, with the chest in
      // its middle. The chest can be seen from outside, but there is no way to it.
      for (int x = -2; x <= 2; ++x)
        for (int y = 9; y <= 12; ++y)
          for (int z = 4; z <= 8; ++z)
            if (std::abs(x) == 2 || y == 12 || z == 4 || z == 8) set_node({x, y, z}, {"kyr_core:glass"});
      set_node({0, 9, 6}, {"kyr_chests:chest"});
      const std::string told = anna.line("walk chest; place; look");
      // After the walk has failed, the two commands behind it would act on something else, so they
      // have to be named as left out.
      SAME(contains(told, "not done: place; look") ? "" : told, "");
    }};

const Test broken_off{
    "who is stopped by a hiss reads what of their line wasn't done, and then all that hissed and blew up in its order",
    [] {
      {
        // The braces end anna's play before ben's begins.
        Typist anna;
        type_lines(anna, {"go 0 0", "clock 0.4", "say /summon mobs_yrm:stalker 0,9,4"});
        // The hiss ends the first command, and the two behind it are listed in their order, so
        // that they can be typed again if they are still wanted.
        CHECK(contains(anna.line("wait 10; hit stalker; walk back 4"), "; not done: hit stalker; walk back 4"));
      }
      Typist ben;
      type_lines(ben,
          {"go 0 0", "clock 0.4", "turn north", "say /summon mobs_yrm:stalker 0,9,3",
              "say /summon mobs_yrm:stalker 0,9,-3"});
      const std::string told = ben.line("wait 4 0.1");
      // Two stalkers come from opposite sides. The hissing has to stand before the blast, as it
      // happened.
      const std::size_t hiss = told.find("Something hisses! "), blast = told.find("Something blows up!");
      // Takes the rest of the line on which the first hiss stands, where both directions are
      // expected. The min keeps substr within the answer when there was no hiss at all, as it
      // would throw otherwise.
      const std::string places = told.substr(std::min(hiss, told.size()), told.find('\n', hiss) - hiss);
      const bool are_two = contains(places, " ahead") && contains(places, " behind you");
      SAME(hiss < blast && are_two ? "" : told, "");
    }};

const Test steps_back_from_hiss{
    "who types a blow and the way back after it steps back, also when the blow ends in a hiss", [] {
      // The second stalker stands one node aside and one or two nodes behind the first, so that
      // one of them may begin to hiss while the other is being struck.
      for (const char* second : {"1,9,3", "1,9,4"}) {
        Typist anna;
        type_lines(
            anna, {"go 0 0", "clock 0.4", "turn north", "give iron sword", "say /summon mobs_yrm:stalker 0,9,2"});
        anna.line(cat("say /summon mobs_yrm:stalker ", second));
        anna.line("wait 1 0.1");
        std::string all;
        // Each round strikes, steps back eight nodes and then goes up to them again. The answers
        // to the blows are gathered, and in none of them may the way back be reported as not done.
        for (int i = 0; i < 6; ++i) {
          all += anna.line("hit stalker; walk back 8") + "\n";
          anna.line("walk stalker");
        }
        SAME(contains(all, "not done: walk back 8") ? all : "", "");
        SAME(anna.hand().player().health(), 20);
      }
    }};

// The apple is dropped first, at z 12, and the stick later, at z 4. The walk leads north from 0 to
// 20 and meets the stick first, so the order of dropping would give the wrong answer.
const Test finds_in_order{
    "who picks up several things on a walk reads of them in the order in which they lay there", [] {
      Typist anna;
      type_lines(anna,
          {"give kyr_core:stick", "give kyr_core:apple", "turn north", "go 0 12", "drop apple", "go 0 4", "drop stick",
              "go 0 0", "wait 2"});
      const std::string told = anna.line("walk 20");
      SAME(told.find("you get Stick") < told.find("you get Apple") ? "" : told, "");
    }};

// Zombie and sheep stand two nodes to either side of the player, equally near. The zombie has to
// be told with its direction, both in answer to a look and at the end of one step. The sheep does
// no harm and isn't worth a word there.
const Test hunter_beside{
    "who has a monster beside them reads so when they look, and at the end of a walk", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "clock 0", "say /summon mobs_yrm:zombie 2,9,0", "say /summon mobs_yrm:sheep -2,9,0", "wait 2"});
      const std::string seen = anna.line("turn north; look"), walked = anna.line("walk 1");
      // Cuts out the line that begins with the zombie and looks for a direction in that line
      // alone, so that one belonging to something else can't pass for it.
      const auto tells = [](const std::string& told) {
        const std::size_t at = told.find("\nZombie, ");
        const std::string place = at == told.npos ? "" : told.substr(at, told.find('\n', at + 1) - at);
        return (contains(place, "to the ") || contains(place, "behind you")) && !contains(told, "Sheep");
      };
      SAME(tells(seen) ? "" : seen, "");
      SAME(tells(walked) ? "" : walked, "");
    }};

const Test fetched{
    "who has died fetches by one line all that lies where they died", [] {
      Typist anna;
      type_lines(anna, {"go 0 0", "clock 0.4"});
      // Twelve different items are given, one of each, so twelve is the number that must be
      // carried at the end.
      for (const char* item : {"dirt", "stone", "cobble", "sand", "gravel", "wood", "stick", "coal_lump", "apple",
               "tree", "glass", "ladder"})
        anna.line(cat("give kyr_core:", item));
      type_lines(anna, {"say /kill anna", "press respawn", "go 0 -9", "wait 1"});
      // The player comes back nine nodes south of where things lie scattered, and a single line
      // has to bring all of them.
      const std::string told = anna.line("walk items");
      int carried = 0;
      for (const ItemStack& stack : anna.hand().stacks("main")) carried += stack.count;
      // If some are missing, the failure shows how many came, what was told, and what still lies
      // within 20 nodes.
      SAME(carried == 12 ? "" : cat(carried, " after ", told, "\n", anna.line("objects 20")), "");
      // Two apples are dropped on opposite sides, and then the pockets are filled with swords.
      // That there is no room has to be told with the name of the apple once, though two of them
      // lie there.
      type_lines(anna,
          {"give kyr_core:apple", "turn north", "drop apple 1", "turn south", "drop apple 1",
              "40 give kyr_tools:sword_iron", "wait 2"});
      const std::string full = anna.line("walk items");
      SAME(contains(full, "you have no room for Apple") && !contains(full, "Apple, Apple") ? "" : full, "");
    }};

// Five things lie around and 34 swords leave two of 36 slots free. The three common things lie
// between 5 and 7 nodes away, the enchanted pickaxe at 9 and the diamond sword at 11. Going by
// distance would fill both slots with the wrong ones.
const Test best_first{
    "who hasn't room for all that lies around fetches what is enchanted or rare first, also when it lies farther off",
    [] {
      Typist anna;
      const struct {
        const char *item, *place;
      } things[] = {{"kyr_core:stick", "5 0"}, {"kyr_core:apple", "-5 0"}, {"kyr_core:cobble", "5 4"},
          {"kyr_tools:pick_iron_enchanted", "0 9"}, {"kyr_tools:sword_diamond", "0 11"}};
      anna.line("clock 0.4; turn north");
      // For each thing: give it, go to its place and drop it there. The pockets are empty again
      // before the swords come.
      for (const auto& [item, place] : things)
        for (const std::string& line : {cat("give ", item), cat("go ", place), std::string("drop")}) anna.line(line);
      type_lines(anna, {"go 0 0", "34 give kyr_tools:sword_iron", "wait 2"});
      const std::string told = anna.line("walk items");
      SAME(contains(told, "you get Iron Pickaxe") && contains(told, "you get Diamond Sword") ? "" : told, "");
    }};

// The things lie near z -12, and the player comes back to z -29. The wall at z -27 is seven nodes
// wide and three high, 21 of the 30 cobblestones, and hides them. That the player died there has
// to be enough to look behind it.
const Test fetched_from_far{
    "who comes back to where they died fetches also what lies behind a wall", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 -12", "clock 0.4", "give kyr_core:stick", "give kyr_core:apple", "wait 1", "say /kill anna",
              "press respawn", "go 0 -29", "give \"kyr_core:cobble 30\"", "place cobblestone -3 9 -27 3 11 -27"});
      const std::string told = anna.line("walk items");
      SAME(contains(told, "you get Stick") && contains(told, "you get Apple") ? "" : told, "");
    }};

// There are two runs, one in which the stick was simply dropped and one in which it was left by a
// death. It lies about z 20, and the apple is dropped near the place where the player goes
// afterwards.
const Test farther_off{
    "who picks up all that lies near only reads of what lies farther off, also where they died", [] {
      for (const bool dies : {false, true}) {
        Typist anna;
        // A short range makes the land around the stick go idle while the player is away from it.
        settings().set("active_block_range", 3);
        type_lines(anna,
            {"go 0 20", "clock 0.4", "give kyr_core:stick", "wait 1", dies ? "say /kill anna" : "drop stick",
                dies ? "press respawn" : "wait 1", dies ? "go 0 -5" : "go 0 7", "turn north", "give kyr_core:apple",
                "drop apple", "walk back 3", "wait 1"});
        const std::string told = anna.line("walk items");
        const bool is_told = contains(told, "you get Apple") && contains(told, "Stick lies farther off: walk ");
        // A place south of z 15 shows that the player hasn't set out for the stick on their own,
        // but was told the way to it instead.
        SAME(is_told && anna.hand().player().pos().z < 15 ? "" : told, "");
      }
    }};

const Test rolled_away{
    "who kills a sheep on a hill finds the wool that rolls down the slope, out of their sight", [] {
      // Three seeds let the wool fly off in different ways.
      for (int random = 0; random < 3; ++random) {
        Typist anna;
        anna.line(cat("random ", random));
        type_lines(anna, {"go 0 0", "clock 0.4"});
        // The hill is level at y 24 up to z 2 and falls by one node with each step north from
        // there. At z 10 its top is at 24 - 8 = 16, and at z 18 it is down at the ground's own
        // height, 8. The sheep stands right where the slope begins.
        for (int z = -3; z <= 18; ++z)
          for (int x = -9; x <= 9; ++x)
            for (int y = 9; y <= 24 - std::max(z - 2, 0); ++y) set_node({x, y, z}, {"kyr_core:stone"});
        type_lines(anna,
            {"go 0 24.5 0", "give diamond sword", "say /summon mobs_yrm:sheep 0,25,2", "wait 0.5", "slot sword",
                "hit sheep", "hit sheep"});
        const std::string told = anna.line("walk items");
        SAME(contains(told, "you get White Wool") ? "" : told, "");
      }
    }};

// The frame hangs on the south side of the upper of two stones, at z 3. What is in it is an item
// and is seen as one, but it doesn't lie about. So it may be aimed at by name, while a walk to
// items finds nothing.
const Test framed{
    "who looks for what lies about isn't led to what hangs in a frame, in sight or behind them", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "clock 0.4", "give stone 9", "give item frame", "give diamond pickaxe", "place stone 0 9 4",
              "place stone 0 10 4", "aim 0 10 4 -z; place item frame", "aim item frame; place diamond pickaxe"});
      SAME(anna.line("aim item frame"), "aims at Item Frame \"Diamond Pickaxe\" at (0,10,3) from the south");
      SAME(anna.line("walk items"), "can't: no items can be seen from here");
      // From 40 nodes south and with the back turned, the frame is no longer in sight. What is
      // remembered of it mustn't count as an item lying there either.
      type_lines(anna, {"walk 0 -40", "turn south"});
      SAME(anna.line("walk items"), "can't: no items can be seen from here");
    }};

// Here both can be seen, the box two nodes ahead to the right and the creature eight nodes ahead.
// The single word has to mean the creature although the box is nearer. As the creature is out of
// the hand's reach, the blow is answered with the line that leads there.
const Test named_after_creature{
    "who aims at a shulker or strikes at it doesn't mean the shulker box beside them", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "clock 0.4", "give purple shulker box", "place purple shulker box 1 9 2",
              "say /summon mobs_yrm:shulker 0,9,8", "wait 0.5"});
      CHECK(contains(anna.line("aim shulker"), "looks at Shulker, 8 ahead"));
      CHECK(contains(anna.line("hit shulker"), "walk shulker first"));
      CHECK(contains(anna.line("aim shulker box"), "aims at Purple Shulker Box"));
    }};

const Test place_of_death{
    "who has died far away reads where, as long as their things lie there", [] {
      Typist anna;
      // The player falls from y 60 at x 60 and dies on the ground there, which gives the place
      // (60,9,0).
      type_lines(anna, {"go 0 0", "clock 0.4", "give kyr_core:cobble", "go 60 60 0", "wait 9", "press respawn"});
      const std::string told = anna.line("walk items"), way = "walk 60 9 0";
      // The answer has to give the place, the line that leads there and what still lies there. The
      // line is kept in a variable because it is typed below just as it was told.
      SAME(
          contains(told, cat("you died at (60,9,0): ", way, " leads there; still there: Cobblestone")) ? "" : told, "");
      anna.line(way);
      CHECK(contains(anna.line("walk items"), "you get Cobblestone"));
      anna.line("go 0 0");
      // Once the cobblestone has been fetched, nothing lies at that place any more, and it mustn't
      // be brought up again.
      CHECK(!contains(anna.line("walk items"), "you died"));
    }};

const Test fallen_down_shaft{
    "who has died on a ladder reads where their things have fallen to, until they have fetched them", [] {
      Typist anna;
      settings().set("active_block_range", 4);
      type_lines(anna, {"go 30 0", "clock 0.4", "give kyr_core:cobble"});
      // The shaft is 59 nodes deep, from y 8 down to -50, with a ladder in every node. Each place
      // is made ready first, as the depth isn't loaded around a player on the ground.
      for (int y = -50; y <= 8; ++y) {
        force_node({30, y, 0});
        set_node({30, y, 0}, {"kyr_core:ladder", 2});
      }
      anna.line("go 30 -2 0; wait 3");
      // The death comes at y -2, upon the ladder. What was carried drops from there down the
      // shaft, far from the place of death.
      anna.hand().player().set_health(0);
      type_lines(anna, {"wait 9", "press respawn", "go 0 0", "wait 5"});
      // The height behind "walk 30 -" is left open: it has to be below zero, but the test doesn't
      // fix where exactly the things came to rest.
      const std::string told = anna.line("walk items"),
                        way = "you died at (30,-2,0), and what you had fell down from there: walk 30 -";
      SAME(contains(told, way) ? "" : told, "");
      anna.line("walk 30 -50 0");
      // The pockets themselves are asked here, as the cobblestone may have been picked up on the
      // way without a word that could be relied on.
      CHECK(anna.hand().player().inventory().contains("main", ItemStack("kyr_core:cobble")));
      anna.line("go 0 0");
      CHECK(!contains(anna.line("walk items"), "you died"));
    }};

const Test fallen_off_tower{
    "who has died on a tower or a bridge is led to what has fallen beside it, and picks it up", [] {
      // 0 builds a single block and 12 a bridge of 25 nodes, both at y 38. The things fall off the
      // one at once, while the other gives them a long floor on which some may stay.
      for (const int half_length : {0, 12}) {
        Typist anna;
        settings().set("active_block_range", 4);
        type_lines(anna, {"go 40 0", "clock 0.4", "give kyr_core:cobble", "give stick"});
        for (int x = 40 - half_length; x <= 40 + half_length; ++x) set_node({x, 38, 0}, {"kyr_core:stone"});
        type_lines(anna, {"go 40 38.5 0; wait 1", "say /kill anna", "wait 9", "press respawn", "go 0 0; wait 5"});
        const std::string told = anna.line("walk items"), words = " had fell down from there: ";
        SAME(contains(told, words) ? "" : told, "");
        // The line to type is cut out of the answer. It begins right behind the words searched for
        // and is as long as the stretch from its "walk " to " leads".
        anna.line(told.substr(told.find(words) + words.size(), told.rfind(" leads") - told.rfind("walk ")));
        const std::string fetched = anna.line("walk items");
        // If nothing was picked up, both answers are shown, as the first one holds the way that
        // was taken.
        SAME(contains(fetched, "you get") ? "" : cat(told, "\n", fetched), "");
      }
    }};

// The trunk stands far below, so that "dig tree" names something that exists but can't be reached
// from the air.
const Test refused_in_dive{
    "who dives on their wings falls no farther by a line that is refused in the air", [] {
      Typist anna;
      type_lines(anna,
          {"set 3 9 3 kyr_core:tree", "go 0 0", "give kyr_armor:elytra", "place elytra", "go 0 300 0", "wait 0.5",
              "keys jump; wait 0.1; keys", "turn down 90", "wait 2"});
      const Player player = anna.hand().player();
      const double height = player.pos().y;
      // Makes sure that the dive is well under way: still higher than 60 and faster than 20 nodes
      // a second downwards. At such a speed even one step of time would show.
      CHECK(height > 60 && player.velocity().y < -20);
      type_lines(anna, {"walk 20 0", "walk items", "dig", "dig tree"});
      // The height is compared for equality, not within a margin. No time at all may pass in the
      // four lines that are refused.
      SAME(player.pos().y, height);
    }};

const Test things_behind_wall{
    "who has died behind a long wall is asked before the long way there, however many things lie there", [] {
      Typist anna;
      settings().set("active_block_range", 4);
      anna.line("go 0 4; wait 1");
      for (const char* name : {"stick", "kyr_core:cobble", "kyr_core:coal_lump", "kyr_core:iron_ingot"})
        anna.line(cat("give ", name, "; wait 1"));
      // The wall is 121 nodes long and three high, at z 2. It separates the things at z 4 from the
      // player, who comes back to z 0. The way round leads past one of its ends, at x 60 or -60,
      // for things that lie four nodes away.
      for (int x = -60; x <= 60; ++x)
        for (int y = 9; y <= 11; ++y) {
          force_node({x, y, 2});
          set_node({x, y, 2}, {"kyr_core:stone"});
        }
      type_lines(anna, {"say /kill", "wait 1", "press respawn", "go 0 0; wait 1"});
      const std::string told = anna.line("walk items");
      // The first line has to leave the player at the start and ask. The same line typed once more
      // is the answer yes, and then all is fetched without another question for each thing.
      SAME(contains(told, "at (0,8.5,0)") && contains(told, "long: type it again to take it") ? "" : told, "");
      const std::string fetched = anna.line("walk items");
      SAME(contains(fetched, "you get Stick") && contains(fetched, "Iron Ingot") ? "" : fetched, "");
    }};

// A repeated line runs the same walk again, which looks just like the answer to the question. It
// mustn't count as one: after the first line the player still has to be at the start. The line
// typed anew by hand does count.
const Test question_in_round{
    "who repeats a walk is asked before a long way round, and the next round is no answer", [] {
      Typist anna;
      for (int x = -60; x <= 60; ++x)
        for (int y = 9; y <= 11; ++y) {
          force_node({x, y, 2});
          set_node({x, y, 2}, {"kyr_core:stone"});
        }
      // One line repeats a single walk, the other a walk joined to a turn, as the question has to
      // break off both kinds.
      for (const char* line : {"3 walk 0 4", "3 turn north; walk 0 5"}) {
        anna.line("go 0 0; wait 1");
        const std::string told = anna.line(line);
        SAME(contains(told, "at (0,8.5,0)") && contains(told, "long: type it again to take it") ? "" : told, "");
        CHECK(!contains(anna.line(line), "at (0,8.5,0)"));
      }
    }};

const Test bridge_gone{
    "who comes back where a bridge over the void is gone, or one over lava, isn't left to fall", [] {
      Typist anna;
      // The first bridge hangs over the void, far below the ground. The second is at y 11, three
      // nodes above a lake of lava that is 15 by 15 nodes wide.
      for (const Pos bridge : {Pos{330, -27001, 0}, Pos{200, 11, 0}}) {
        force_node(bridge);
        if (bridge.y > 0)
          for (int x = -7; x <= 7; ++x)
            for (int z = -7; z <= 7; ++z) set_node({bridge.x + x, 8, z}, {"kyr_nether:nether_lava_source"});
        set_node(bridge, {"kyr_core:stone"});
        // ben leaves the game while he stands on the bridge. It is taken away while he is gone, so
        // he would come back with nothing under his feet.
        for (const std::string& line : {std::string("join ben"),
                 cat("go ", bridge.x, " ", bridge.y + 0.5, " ", bridge.z), std::string("wait 1"), std::string("leave")})
          anna.line(line);
        set_node(bridge, {"air"});
        type_lines(anna, {"join ben", "wait 4", "wait 4", "wait 4"});  // a wound ends a line
        // His health has to be untouched after up to twelve seconds. The place of the bridge
        // stands on both sides to tell the two cases apart.
        SAME(values(bridge, find_player("ben").health()), values(bridge, 20));
        anna.line("leave");
      }
    }};

const Test risen_things{
    "who has drowned is led back to their things also when those have floated up", [] {
      Typist anna;
      settings().set("active_block_range", 4);
      anna.line("go 0 0; wait 1");
      // The well has walls of stone and five by five nodes of water, 32 nodes deep, from y 9 to
      // 40. The player dies at its bottom, and the stick has 20 seconds to rise before it is
      // looked for.
      for (int x = 5; x <= 11; ++x)
        for (int z = -3; z <= 3; ++z)
          for (int y = 9; y <= 40; ++y) {
            const bool is_wall = x == 5 || x == 11 || std::abs(z) == 3;
            set_node({x, y, z}, {is_wall ? "kyr_core:stone" : "kyr_core:water_source"});
          }
      type_lines(anna, {"give stick; wait 1", "go 8 9 0", "say /kill", "wait 1", "press respawn", "wait 20"});
      const std::string told = anna.line("walk items");
      // Either answer will do: the place of death is told, or the stick itself is found or named.
      SAME(contains(told, "you died at (8,9,0)") || contains(told, "Stick") ? "" : told, "");
    }};

const Test fetched_by_friend{
    "whose things a friend has fetched from where they died isn't sent there any more", [] {
      Typist anna;
      type_lines(anna, {"go 0 0", "clock 0.4", "give kyr_core:cobble", "go 200 60 0", "wait 9", "press respawn"});
      // First it is made sure that anna is sent to the place, so that the silence at the end means
      // something.
      CHECK(contains(anna.line("wait 1; walk items"), "you died at (200,9,0)"));
      type_lines(anna, {"join ben", "go 200 9", "wait 1"});
      CHECK(contains(anna.line("walk items"), "you get Cobblestone"));
      // "as anna" goes back to the one who died. ben has the cobblestone now, so nothing of hers
      // is left there to be told.
      const std::string told = anna.line("as anna; walk items");
      SAME(contains(told, "no items") && !contains(told, "you died") ? "" : told, "");
    }};

const Test blast_before_shield{
    "who holds up a shield before a stalker reads that it blows up, and isn't held up by the shield", [] {
      Typist anna;
      type_lines(anna, {"go 0 0", "clock 0.4", "give kyr_shields:shield", "keys place"});
      // Compared as a whole: with nobody near, the wait runs its full two seconds, and the raised
      // shield is told at its end without breaking it off.
      SAME(anna.line("wait 2"), "waited 2 s\nyou hold up your shield");
      type_lines(anna, {"keys", "wait 0.5", "say /summon mobs_yrm:stalker 0,9,3", "aim stalker", "keys place"});
      // Two waits of the same length follow each other. The first is stopped by the hiss and the
      // second by the blast, and between them the key for the shield stays down. Full health at
      // the end shows that the shield was up when it mattered.
      CHECK(contains(anna.line("wait 10"), "stopped by \"Something hisses!\""));
      const std::string told = anna.line("wait 10");
      CHECK(contains(told, "stopped by \"Something blows up!\"") && contains(told, "Something blows up! "));
      SAME(anna.hand().player().health(), 20);
    }};

const Test held_through_blast{
    "a shield that is held up for some seconds stays up when a stalker hisses", [] {
      Typist anna;
      type_lines(anna, {"go 0 0", "clock 0.4", "give kyr_shields:shield", "say /summon mobs_yrm:stalker 0,9,3"});
      // One command holds the key for six seconds, and in that time the stalker comes from three
      // nodes away, hisses and blows up. As the blast stands in the same answer, the hiss didn't
      // end the command, which would have lowered the shield.
      CHECK(contains(anna.line("aim stalker; place 6"), "Something blows up!"));
      SAME(anna.hand().player().health(), 20);
    }};

const Test hides_from_late_fuse{
    "who lets go of their shield to strike what is about to blow up is behind it again in time", [] {
      // The shield is lowered at four moments after the hiss, from 0.4 to 1.2 s. The two blows
      // that follow take time of their own, and the later they begin the less is left of the fuse.
      for (const double late : {0.4, 0.7, 1.0, 1.2}) {
        Typist anna;
        type_lines(anna,
            {"go 0 0", "clock 0.4", "turn north", "give kyr_tools:sword_iron", "give kyr_shields:shield",
                "move shield offhand", "slot sword", "say /summon mobs_yrm:stalker 0,9,4", "keys place", "aim stalker",
                "wait 10"});
        anna.line(cat("wait ", late));
        // Makes sure that the fuse still burns at that moment, or the rest would prove nothing.
        CHECK(contains(anna.line("look"), "hissing"));
        const std::string told = anna.line("keys; hit stalker; hit stalker; keys place");
        SAME(values(late, anna.hand().player().health() == 20 ? "" : told), values(late, ""));
      }
    }};

const Test hides_in_dead_end{
    "whose way leads nowhere when something hisses beside them takes to their shield, though they hold a stone", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "clock 0.4", "turn north", "give \"kyr_core:cobble 20\"", "give kyr_shields:shield",
              "move shield offhand"});
      // The cell is three by three nodes inside and two high, with a roof at y 11. The stalker is
      // called up inside it, in the corner beside the player, so that there is nowhere to run.
      for (int x = -2; x <= 2; ++x)
        for (int z = -2; z <= 2; ++z)
          for (int y = 9; y <= 11; ++y)
            if (std::abs(x) == 2 || z == -2 || z == 2 || y == 11) set_node({x, y, z}, {"kyr_core:stone"});
      anna.line("say /summon mobs_yrm:stalker 1,9,1");
      anna.line("wait 10");
      anna.line("wait 0.7");
      // The goal lies outside the cell, so the walk can't be done, and the rest of the fuse has to
      // be spent behind the shield.
      const std::string told = anna.line("walk 0 9");
      SAME(anna.hand().player().health() == 20 ? "" : told, "");
      // The shield is raised with the same key that places blocks. All 20 cobblestones must still
      // be there, so none was set down by mistake.
      SAME(called(anna.hand().player().wielded()), "20 Cobblestone");
    }};

// The door stands two nodes north. The shield goes up while the player looks south, and then the
// turn brings the door before them with the key still held. A key that is held on mustn't work
// like a new click, so the shut door is expected as it was.
const Test shield_before_door{
    "who raises their shield and then turns to a door doesn't open it", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "clock 0.4", "turn north", "give kyr_doors:wooden_door", "place 0 9 2", "give kyr_shields:shield",
              "slot shield", "turn south", "keys place", "turn north", "wait 1"});
      SAME(cat(node_name({0, 9, 2})), "kyr_doors:wooden_door_b_1");
    }};

const Test shield_or_cobblestone{
    "who raises their shield with a block in their hand reads that the key may place it", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "clock 0", "turn north", "give kyr_core:cobble", "give kyr_shields:shield", "move shield offhand",
              "slot cobblestone", "turn up 80"});
      // While nobody threatens the player, the line is answered with nothing but itself. With a
      // zombie near, the same line means the shield, and then the answer has to explain why it
      // stays down.
      SAME(anna.line("keys place"), "keys place");
      anna.line("say /summon mobs_yrm:zombie 0,9,5");
      anna.line("wait 1");
      const std::string told = anna.line("keys place");
      SAME(contains(told, "your shield stays down where Cobblestone can be placed") ? "" : told, "");
    }};

// There is a single cobblestone, so the hand is empty after it. That news mustn't cut off the
// turns behind it: twice to the right from north makes 180 degrees, which is south.
const Test last_block_in_line{
    "who places their last block in the middle of a joined line also does what is repeated behind it", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "turn north", "turn down 45", "give kyr_core:cobble", "give kyr_tools:sword_iron", "slot sword"});
      const std::string told = anna.line("place cobblestone; 2 turn right");
      SAME(contains(told, "in the hand: nothing") && contains(told, "facing 180 (south)") ? "" : told, "");
    }};

// The shield is at the other arm and the bow in the hand, and both answer to the same key. No
// arrow is given, so the hint has to come from the bow being held and the zombie coming near.
const Test shield_or_bow{
    "who means to raise their shield with a bow in the hand, as something comes after them, reads that they draw it",
    [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "clock 0", "turn north", "give kyr_bows:bow", "give kyr_shields:shield", "move shield offhand",
              "slot bow", "say /summon mobs_yrm:zombie 0,9,5", "wait 1"});
      const std::string told = anna.line("keys place");
      SAME(contains(told, "your shield stays down, as the key draws your Bow") ? "" : told, "");
    }};

// Two stones on top of each other stand two nodes ahead, too high to step onto, so a walk of three
// nodes ends at them. The place key was held before the walk, and it must still be held after it
// was stopped.
const Test shield_at_wall{
    "who walks against a wall with their shield up still holds it up there", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "clock 0.4", "turn north", "set 0 9 2 kyr_core:stone", "set 0 10 2 kyr_core:stone",
              "give kyr_shields:shield", "slot shield", "keys place", "wait 1"});
      CHECK(contains(anna.line("walk 3"), "stopped by Stone"));
      const std::string told = anna.line("look");
      SAME(contains(told, "you hold up your shield") ? "" : told, "");
    }};

// With a sword in the hand and a shield at the arm.
struct Fighter : Typist {
  // The loop's variable hides the method of the same name, which is why the call needs this->. The
  // shield goes to the other arm before the sword is chosen, so that the sword is what the hand
  // holds in the end.
  Fighter() {
    for (const char* line : {"go 0 0", "clock 0.5", "turn north", "give kyr_tools:sword_iron",
             "give kyr_shields:shield", "move shield offhand", "slot sword"})
      this->line(line);
  }
};

// The player stands at (-1,3) and looks south past the bush at (0,0), with the stalker behind it.
// A tenth of a second of walking leaves them still gliding as they take aim, so the direction has
// to be found again from where they come to rest.
const Test shield_before_bush{
    "who has glided on since they took aim still hides behind their shield, also before a bush with berries", [] {
      Fighter anna;
      type_lines(anna,
          {"go -1 8.5 3; turn south", "set 0 9 0 kyr_farming:sweet_berry_bush_3",
              "say /summon mobs_yrm:stalker 0,9,0.6", "wait 3", "keys up; wait 0.1; keys place; aim stalker; wait 2"});
      const std::string told = anna.line("look");
      SAME(contains(told, "health 20") && contains(told, "you hold up your shield") ? "" : told, "");
    }};

const Test shield_before_fuse{
    "behind their shield people turn with what hisses, and a line that it stops doesn't lower it", [] {
      // In the first case the stalker comes from behind, and the shield helps only if the player
      // turns. In the second it comes from ahead, but the line ends with "keys", which would lower
      // the shield if it were carried out after the hiss has stopped the wait.
      const std::pair<const char*, const char*> cases[] = {
          {"say /summon mobs_yrm:stalker 0,9,-5", "keys place; wait 30"},
          {"say /summon mobs_yrm:stalker 0,9,6", "keys place; wait 30; keys"}};
      for (const auto& [stalker, waits] : cases) {
        Fighter anna;
        type_lines(anna, {stalker, waits, "wait 2"});
        const std::string told = anna.line("look");
        SAME(contains(told, "health 20") ? "" : told, "");
      }
    }};

const Test shield_before_first_fuse{
    "whom stalkers attack from all sides holds their shield to the one that blows up first", [] {
      for (const int random : {7, 8}) {
        Fighter anna;
        anna.line(cat("random ", random));
        // One comes from the left, one from the right and one from behind, at different distances.
        // A shield covers one side, so the order in which the fuses end decides where it has to
        // point.
        for (const char* place : {"-5,9,2", "5,9,2", "1,9,-8"}) anna.line(cat("say /summon mobs_yrm:stalker ", place));
        anna.line("keys place; wait 9");
        // Each wait may be cut short by a hiss or a blast. With many of them all three have had
        // their turn before health is compared.
        for (int i = 0; i < 15; ++i) anna.line("wait 9");
        SAME(values(random, anna.hand().player().health()), values(random, 20));
      }
    }};

// From "join ben" on the lines are ben's, while anna's key stays down. The stalker comes for her
// during his waits, and the place where he stands is out of its way. Then "as anna" asks her how
// she is and whether the shield is still up.
const Test friend_behind_shield{
    "who holds up their shield stays behind it also while a friend does something", [] {
      Fighter anna;
      type_lines(anna, {"keys place; wait 1", "join ben", "go -4 -8", "say /summon mobs_yrm:stalker 0,9,6"});
      for (int i = 0; i < 5; ++i) anna.line("wait 3");
      const std::string told = anna.line("as anna; look");
      SAME(contains(told, "health 20") && contains(told, "you hold up your shield") ? "" : told, "");
    }};

// The first stalker already hisses when the player moves away from it. The second is called up two
// nodes to the east of the new place. Neither the order of the fuses nor that of their coming may
// decide, but the distance.
const Test nearer_fuse{
    "of two stalkers that hiss people strike the one beside them, also when the other one began first", [] {
      Fighter anna;
      anna.line("say /summon mobs_yrm:stalker 0,9,4");
      anna.line("wait 9");
      anna.line("go 0 -2");
      anna.line("say /summon mobs_yrm:stalker 2,9,-2");
      anna.line("wait 0.3");
      const std::string told = anna.line("aim stalker");
      // The stalker may have come a step nearer meanwhile, so x 2 and x 1 are both taken for the
      // second one.
      SAME(told.starts_with("aims at Stalker at (1") || told.starts_with("aims at Stalker at (2") ? "" : told, "");
    }};

// The player is put down on the bed from y 11.5 and still bounces 0.3 s later. The stone at
// (1,11,1) gives the roof's block at (0,11,1) a neighbour to be placed against. The stalker starts
// three or four nodes to the west, so the hiss comes at slightly different moments.
const Test hiss_on_bed{
    "who closes their roof while they still bounce on their bed reads at once what hisses beside them", [] {
      for (const int away : {3, 4}) {
        Typist anna;
        for (const std::string& line : {std::string("go 0 0; clock 0.5; turn north"),
                 std::string("give kyr_beds:bed_white_bottom; place bed 0 9 1"),
                 std::string("set 1 11 1 kyr_core:stone"), std::string("give \"kyr_core:cobble 20\"; slot cobblestone"),
                 cat("say /summon mobs_yrm:stalker -", away, ",9,1"), std::string("wait 1"), std::string("go 0 11.5 1"),
                 std::string("wait 0.3")})
          anna.line(line);
        const std::string told = anna.line("place cobblestone 0 11 1");
        // The hiss must stand in the answer to the placing itself, and the blast mustn't: reading
        // of both at once would be too late.
        SAME(contains(told, "hisses") && !contains(told, "blows up") ? "" : told, "");
      }
    }};

// The fight may stop the wait, and then the "keys" behind it is never carried out, so the place
// key is still held. Nobody runs well with a raised shield, so the walk has to let go of it first.
const Test flight_from_shield{
    "who would have lowered their shield behind a wait does so as soon as they run", [] {
      for (const int random : {2, 7, 8}) {
        Fighter anna;
        anna.line(cat("clock 0.9; random ", random));
        type_lines(
            anna, {"say /summon mobs_yrm:vindicator 0,9,5", "keys place; wait 9; keys", "walk 0 -30", "walk 0 -30"});
        const Player player = anna.hand().player();
        // Both are asked: that the player lives, and that they got as far as z -29 of the 30 nodes
        // they wanted to go.
        SAME(values(random, player.health() > 0, player.pos().z < -29), values(random, true, true));
      }
    }};

const Test steps_over_lava{
    "who is pursued up bare steps one node wide neither falls into the lava beside them nor is caught", [] {
      for (const int random : {8, 21, 22}) {
        Typist anna;
        // The steps are a single column of stones, each one higher than the last: y 8 at z 3 and y
        // 28 at z 23. From z 8 on lava lies on the ground two nodes wide on both sides, so a step
        // aside means a fall into it.
        for (int z = 3; z <= 23; ++z) set_node({0, z + 5, z}, {"kyr_core:stone"});
        for (const int x : {-2, -1, 1, 2})
          for (int z = 8; z <= 23; ++z) set_node({x, 9, z}, {"kyr_core:lava_source"});
        anna.line(cat("go 0 0; wait 1; clock 0.9; random ", random));
        for (const char* place : {"-2,9,-4", "0,9,-3", "2,9,-4"}) anna.line(cat("say /summon mobs_yrm:zombie ", place));
        anna.line("wait 9");
        // Wounds may stop the walk, so it is typed again, up to ten times, until the player is
        // nearly at the top.
        for (int i = 0; i < 10 && anna.hand().player().pos().z < 22; ++i) anna.line("walk 0 29 23");
        const Player player = anna.hand().player();
        // x rounded to the nearest node is 0, which means that they are still on the steps and not
        // beside them.
        SAME(values(random, player.health() > 0, std::lround(player.pos().x)), values(random, true, 0));
      }
    }};

// The door was opened by a click of the same key that raises the shield. Three seconds later the
// key goes down again with the door still before the player. The walk to z 3 leads through the
// doorway at z 2, so arriving there shows that the door stayed open.
const Test shield_before_open_door{
    "who has opened a door raises their shield before it later, too, and doesn't shut it", [] {
      Fighter anna;
      anna.line("give kyr_doors:wooden_door; place door 0 9 2; slot sword");
      const std::string told = anna.line("aim door; place; wait 3; keys place; wait 2; walk 3");
      SAME(contains(told, "you hold up your shield") && contains(told, "at (0,8.5,3)") ? "" : told, "");
    }};

const Test shield_in_water{
    "who walks back behind their shield holds it up in a river, too", [] {
      Typist anna;
      // The river is three nodes wide and two deep, and runs from z -2 to -12 behind the player.
      // Eight nodes backwards end in the middle of it, so the shield is asked for in the water.
      for (int x = -1; x <= 1; ++x)
        for (int z = -12; z <= -2; ++z)
          for (const int y : {7, 8}) set_node({x, y, z}, {"kyr_core:water_source"});
      type_lines(anna,
          {"go 0 0", "clock 0.4", "turn north", "give kyr_shields:shield", "slot shield", "keys place; wait 1",
              "walk back 5", "walk back 3"});
      const std::string told = anna.line("look");
      SAME(contains(told, "you hold up your shield") ? "" : told, "");
    }};

// There is no wait between the click that opens the door and the key that is held for the shield.
// Taken as a second click, the latter would shut the door and the walk would end before it.
// Opening, shield and the place beyond the door are all asked for.
const Test shield_in_doorway{
    "who opens a door and raises their shield at once doesn't shut it again", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "clock 0.4", "turn north", "give kyr_doors:wooden_door", "place 0 9 2", "give kyr_shields:shield",
              "slot shield", "aim door"});
      const std::string told = anna.line("place; keys place; wait 1; walk 3");
      SAME(contains(told, "opens") && contains(told, "you hold up your shield") && contains(told, "at (0,8.5,3)")
               ? ""
               : told,
          "");
    }};

// The house is 13 by 6 nodes and four high. It has two doorways, one in the south at x 0 and one
// in the east at z 5. Right behind the southern one lies rubble, three nodes wide and two high.
const Test round_house{
    "before monsters nobody is led round their house because a stone lies behind its door", [] {
      Typist anna;
      for (int x = -6; x <= 6; ++x)
        for (int z = 2; z <= 7; ++z)
          for (int y = 9; y <= 12; ++y) {
            // Both doorways are two nodes high, and the walls go on above them. The rubble is set
            // inside the house, so the doorway itself stays free and the player can stand in it.
            const bool is_outside = std::abs(x) == 6 || z == 2 || z == 7 || y == 12;
            const bool is_doorway = (x == 0 && z == 2) || (x == 6 && z == 5);
            const bool is_rubble = z == 3 && std::abs(x) <= 1;
            if ((is_outside && !(is_doorway && y < 11)) || (is_rubble && y < 11))
              set_node({x, y, z}, {"kyr_core:stone"});
          }
      type_lines(anna, {"go 0 8.5 2", "clock 0.9", "turn north", "say /summon mobs_yrm:zombie 0,9,-9", "wait 0.5"});
      const std::string told = anna.line("walk 0 9 4");
      // The goal is two nodes away, but the one way to it leads outside and round to the eastern
      // door, past the zombie. The player has to stay where they are and be asked.
      SAME(contains(told, "at (0,8.5,2)") && contains(told, "type it again to take it") ? "" : told, "");
    }};

// Five cows stand in a row six nodes ahead, and the stalker is ten nodes behind them with glass
// before it. A list that keeps to what is nearest would be full of cows, and the one danger would
// be missing.
const Test stalker_behind_herd{
    "who looks reads of the stalker behind their cows", [] {
      Typist anna;
      anna.line("go 0 0; clock 0.5; turn north");
      for (const int x : {-3, -2, 0, 2, 3}) anna.line(cat("say /summon mobs_yrm:cow ", x, ",9,6"));
      for (const int y : {9, 10}) set_node({1, y, 14}, {"kyr_core:glass"});
      anna.line("say /summon mobs_yrm:stalker 1,9,16");
      const std::string told = anna.line("look");
      // If it fails, the answer is shown from the place of the player on, without what comes
      // before it.
      SAME(contains(told, "Cow, ") && contains(told, "Stalker, 16 ahead") ? "" : told.substr(told.rfind("at (")), "");
    }};

const Test pursued_up_stairs{
    "who is pursued up stairs loses no time between two lines, nor on any step", [] {
      Typist anna;
      // The stairs are one node wide between walls. At x 0 the topmost node is z + 5 and at x 1
      // and -1 it is z + 10. At z 10, for example, the step is at 15 and the walls reach up to 20.
      for (int z = 3; z <= 27; ++z)
        for (int x = -1; x <= 1; ++x)
          for (int y = 9; y < z + 11; ++y)
            if (x != 0 || y < z + 6) set_node({x, y, z}, {"kyr_core:stone"});
      anna.line("go 0 0; clock 0.9");
      for (const char* place : {"-2,9,-4", "0,9,-3", "2,9,-4"}) anna.line(cat("say /summon mobs_yrm:zombie ", place));
      anna.line("wait 9");
      for (int i = 0; i < 5; ++i) anna.line("walk 0 33 27");
      // The stairs run from z 3 to 27. After five lines the player has to be more than half way
      // up, with three zombies behind them all the time.
      CHECK(anna.hand().player().pos().z > 16);
    }};

// Poison and blows come at the same time. The poison takes health through the shield and is told
// in lines that begin with "health ", while stopped blows have to be told as blows without a
// wound.
const Test poisoned_behind_shield{
    "who is poisoned reads which blows their shield has stopped", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "clock 0", "turn north", "give kyr_shields:shield", "slot shield",
              "say /summon mobs_yrm:zombie 0,9,3", "say /effect poison 60 1", "keys place"});
      std::string told;
      for (int i = 0; i < 6; ++i) told += anna.line("wait 2") + "\n";
      SAME(contains(told, "Zombie strikes, ") && contains(told, "health ") ? "" : told, "");
      // No line about lost health may name the zombie, as its blows were stopped and the poison
      // alone took that health.
      for (const std::string& line : split(told, "\n"))
        if (line.starts_with("health ")) SAME(contains(line, "Zombie") ? line : "", "");
    }};

// The shield points north and the zombie comes from the south, so the shield is of no use. The
// command would hold it up for 20 seconds, and the first wound has to end that, so that the player
// can turn.
const Test struck_behind_shield{
    "who holds up a shield and is struck from behind looks up", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "clock 0", "turn north", "give kyr_shields:shield", "slot shield",
              "say /summon mobs_yrm:zombie 0,9,-3"});
      const std::string told = anna.line("place 20");
      SAME(contains(told, "stopped by a wound") ? "" : told, "");
    }};

const Test hissing_on_the_way{
    "who hears a fuse on a walk stops there, and has the time to turn round; a walk to a place does so itself", [] {
      // Both walks lead north from z -9 past the stalker at z 3. The plain one stops with it ahead
      // and leaves the rest to the player. The one with a goal turns back by itself, so that the
      // stalker is behind them when the answer is read.
      for (const auto& [walk, where] : {std::pair("walk 30", " ahead"), std::pair("walk 0 50", " behind you")}) {
        Typist anna;
        type_lines(anna, {"go 0 0", "clock 0.4", "give mobs_yrm:stalker", "aim 0 8 3", "place", "go 0 -9"});
        const std::string told = anna.line(walk);
        CHECK(contains(told, "stopped by \"Something hisses!\""));
        CHECK(contains(told, "\nSomething hisses! ") && contains(told, where));
        // The number told has to be the distance at the end of the line, not that at which the
        // hiss was first heard, so it is compared with where the stalker is now.
        for (const Object object : all_entities())  // it has followed them since
          if (object.is("mobs_yrm:stalker"))
            CHECK(
                contains(told, cat("hisses! ", std::lround(distance(object.pos(), anna.hand().player().pos())), " ")));
        // The first player has to turn and run by a line of their own. The second is on their way
        // already, and two more seconds show that it was far enough.
        anna.line(contains(told, " ahead") ? "turn back; walk 10" : "wait 2");
        SAME(anna.hand().player().health(), 20);
      }
    }};

// Five blocks of planks lie in a row beside the player, to be dug with the bare hand in one line.
// None of them takes long enough to look dangerous by itself, so the hiss has to be heard between
// them and during each.
const Test hissing_at_work{
    "who hears a fuse stops digging, though each block takes three seconds only", [] {
      Typist anna;
      type_lines(anna, {"go 0 0", "clock 0.4", "give mobs_yrm:stalker", "aim 0 8 3", "place"});
      for (int z = -2; z <= 2; ++z) set_node({-1, 9, z}, {"kyr_core:wood"});
      CHECK(contains(anna.line("dig -1 9 -2 -1 9 2"), "stopped by \"Something hisses!\""));
      SAME(anna.hand().player().health(), 20);
    }};

// The shaft is five nodes deep, but the player stands at x 0.4, at its edge. Looking straight down
// they can't dig on as they mean to. Four such rounds may waste time, and two walks must still be
// enough to get away.
const Test hissing_at_shaft{
    "who stands on the edge of their shaft and digs on in vain loses no time in which something blows up", [] {
      for (const int away : {2, 3}) {
        Typist anna;
        for (int y = 4; y <= 8; ++y) set_node({0, y, 0}, {"air"});
        type_lines(anna, {"go 0.4 8.5 0", "clock 0.45", "wait 1"});
        anna.line(cat("say /summon mobs_yrm:stalker 0,9,", away));
        const std::string told = anna.line("4 turn down 90; dig");
        for (int i = 0; i < 2; ++i) anna.line("walk 12 -12");
        SAME(anna.hand().player().health() == 20 ? "" : cat(away, ": ", told), "");
      }
    }};

// Flat land with nothing on it but a trunk.
struct Clearing {
  // The order of these two members counts: anna is built on the game, so it has to be made before
  // her and to go after her. Fixed seed, flat land, no decorations and no creatures of its own
  // leave nothing there but what a test sets.
  Game game{GameOptions{
      .game = "tarnwick",
      .seed = 5,
      .settings = {{"mg_name", "flat"}, {"mg_flags", "nodecorations"}, {"mobs_spawn", "false"}},
  }};
  Person anna{game};
  // With a height of 0 no log is set at all, and then the place given for the trunk makes no
  // difference.
  Clearing(Pos trunk, int high) {
    anna.hand().join("anna");
    anna.line("go 0 0");
    for (int i = 0; i < high; ++i) set_node(trunk.above(i), {"kyr_core:tree"});
  }
};

const Test hissing_over_wall{
    "who has jumped to lay the first block of their roof closes it, though a stalker beside the wall hisses", [] {
      Clearing clearing({9, 9, 0}, 0);
      Person& anna = clearing.anna;
      // Four walls, two nodes high, stand round the player and leave the top open. The first block
      // of the roof goes on the northern wall, at (0,11,1), and the second is put against it, at
      // (0,11,0), right over the head.
      for (const Pos wall : {Pos{1, 9, 0}, Pos{-1, 9, 0}, Pos{0, 9, 1}, Pos{0, 9, -1}})
        for (const int up : {0, 1}) set_node(wall.above(up), {"kyr_core:stone"});
      type_lines(anna, {"clock 0.5", "give \"kyr_core:cobble 9\"", "say /summon mobs_yrm:stalker 3,9,0", "wait 2"});
      // The player has jumped to reach that high and reads of the hiss in the same answer. The
      // next line has to close the roof and not start a flight, as within walls there is nowhere
      // to go.
      CHECK(contains(anna.line("place 0 11 1"), "Something hisses!"));
      anna.line("place 0 11 0");
      SAME(node_name({0, 11, 0}), "kyr_core:cobble");
    }};

// The first stalker is right behind the player at the start and the second waits at z 100. One
// walk leads past both moments, so having heard the first mustn't make them deaf to the second.
const Test hissing_twice{
    "who has got away from one fuse on a long walk hears the next one", [] {
      Clearing clearing({9, 9, 0}, 0);
      Person& anna = clearing.anna;
      constexpr int steps = 10;
      for (int z = 0; z <= 112; z += 16) force_node({0, 20, z});
      // A ramp rises by one node with each step up to z 10. From there on a single layer at y 18
      // goes on like a bridge up to z 110. At z 2 the ramp's top is y 10, which is why the player
      // starts at 10.5.
      for (int z = 1; z <= 110; ++z)
        for (int x = -1; x <= 1; ++x)
          for (int y = z > steps ? 8 + steps : 9; y <= 8 + std::min(z, steps); ++y)
            set_node({x, y, z}, {"kyr_core:stone"});
      type_lines(anna,
          {"clock 0.5", "go 0 10.5 2", "say /summon mobs_yrm:stalker 0,9,-3", "say /summon mobs_yrm:stalker 0,19,100",
              "turn north"});
      const std::string told = anna.line("walk 0 18.5 110");
      CHECK(contains(told, "stopped by \"Something hisses!\""));
      SAME(anna.hand().player().health(), 20);
    }};

const Test hissing_in_the_way{
    "who walks on after a hiss gets away from what stands in the way with its fuse, and doesn't push against it", [] {
      Clearing clearing({9, 9, 0}, 0);
      Person& anna = clearing.anna;
      constexpr int steps = 12;  // up a steep slope
      // The slope rises one node with each step up to z 12 and is level at y 20 from there to z
      // 24. The stalker stands upon it at z 9, where the top is y 17, and so between the player
      // and their goal.
      for (int z = 0; z <= 2 * steps; ++z)
        for (int x = -4; x <= 4; ++x)
          for (int y = 9; y <= 8 + std::min(z, steps); ++y) set_node({x, y, z}, {"kyr_core:stone"});
      type_lines(anna, {"clock 0.5", "go 0 -2", "say /summon mobs_yrm:stalker 0,18,9"});
      for (int i = 0; i < 5; ++i) {
        anna.line("walk 0 20");
        // Health is asked after each of the five lines, so the walk has to avoid the blast in
        // whichever of them it comes.
        SAME(anna.hand().player().health(), 20);
      }
    }};

const Test hissing_behind{
    "who flees from a stalker that keeps up with them isn't stopped by its next hiss behind a corner", [] {
      for (const int corner : {4, 6}) {
        Clearing clearing({9, 9, 0}, 0);
        Person& anna = clearing.anna;
        // The lane is one node wide. It leads north along x 0 from a dead end at z -5 to the
        // corner, and from there east. The goal at x 20 is on the second part, so the stalker is
        // out of sight for a while after the turn.
        for (int x = -1; x <= 21; ++x)
          for (int z = -5; z <= corner + 1; ++z) {
            const bool is_lane = x == 0 ? z > -5 && z <= corner : z == corner && x > 0;
            for (const int y : {9, 10, 11}) set_node({x, y, z}, {is_lane ? "air" : "kyr_core:stone"});
          }
        // Slowness lets the stalker keep up, so that its fuse may go out and begin again behind
        // the player. They run from it already, and to stop for another hiss would give it the
        // time it needs.
        type_lines(anna,
            {"clock 0.5", "go 0 8.5 0", "say /effect slowness 60 2", "say /summon mobs_yrm:stalker 0,9,-3", "wait 5"});
        const std::string told = anna.line(cat("walk 20 9 ", corner));
        // Two things are asked with the corner beside them: the walk wasn't stopped, and no health
        // was lost.
        SAME(values(corner, contains(told, "stopped by") ? told : "", anna.hand().player().health()),
            values(corner, "", 20));
      }
    }};

const Test hissing_in_cave{
    "who turns their back on a fuse in a narrow cave and walks gets round what stands in their way there", [] {
      constexpr int wide = 5, north = 4;
      // Each cave is drawn in seven rows, from z 4 in the north to z -2 in the south. A dot is
      // floor, a dash a step of one node, and # a wall.
      const struct {
        int stalker;       // how far east it stands
        const char* rows;  // from north to south: floor, steps and walls
      } caves[] = {
          {-1, ".-.##  #...-  -...#  .....  ...-.  -...#  ....."},
          {1, "##.#.  ....#  .#.#.  ##...  ##.#.  #-...  -#--#"},
      };
      for (const auto& [stalker, rows] : caves) {
        Clearing clearing({9, 9, 0}, 0);
        Person& anna = clearing.anna;
        for (int x = -3; x <= 3; ++x)
          for (int z = -3; z <= north + 1; ++z) {
            const bool is_inside = std::abs(x) < 3 && z > -3 && z <= north;
            // A row has five characters and two spaces, so rows begin seven characters apart, and
            // x -2 is the first character. For x 0 and z 3 that is 1 * 7 + 0 + 2 = 9, the middle
            // of the second row. All around the drawing counts as wall.
            const char there = is_inside ? rows[(north - z) * (wide + 2) + x + 2] : '#';
            // Walls reach from y 9 to 12 and steps fill y 9 alone. For floor the loop runs up to 8
            // and so sets nothing.
            for (int y = 9; y <= (there == '#' ? 12 : there == '-' ? 9 : 8); ++y)
              set_node({x, y, z}, {"kyr_core:stone"});
          }
        for (const std::string& line : {std::string("clock 0.5"), std::string("go 0 8.5 0"), std::string("turn south"),
                 cat("say /summon mobs_yrm:stalker ", stalker, ",9,3"), std::string("wait 10")})
          anna.line(line);
        // The player looks south while the fuse burns in the north. Two walks have to lead round
        // the steps and corners in time.
        for (int i = 0; i < 2; ++i) anna.line("walk 10");
        SAME(cat(rows, ": ", anna.hand().player().health()), cat(rows, ": ", 20));
      }
    }};

const Test hissing_at_small_work{
    "beside a fuse nobody waits for things that may fall down, nor clicks on until their pockets are empty", [] {
      // In the first case there is nothing to pick up, and waiting for something to fall would
      // take the time of the fuse. In the second the pockets are full of tools that would go into
      // the chest one after the other.
      const std::vector<const char*> cases[] = {
          {"say /summon mobs_yrm:stalker 0,9,4", "wait 10", "walk items"},
          {"set 1 9 0 kyr_chests:chest", "aim chest; place", "say /summon mobs_yrm:stalker 0,9,5", "move all chest"},
      };
      for (const std::vector<const char*>& lines : cases) {
        Clearing clearing({9, 9, 0}, 0);
        Person& anna = clearing.anna;
        anna.line("clock 0.5");
        // Thirty pickaxes lie in thirty slots, so moving all of them is long work if it is done
        // click by click.
        for (int i = 0; i < 30; ++i) anna.line("give kyr_tools:pick_wood");
        for (const char* line : lines) anna.line(line);
        // What is left after the line has to be enough to close the form, turn and run.
        anna.line("close; turn south; walk 10");
        SAME(cat(lines.back(), ": ", anna.hand().player().health()), cat(lines.back(), ": ", 20));
      }
    }};

const Test hissing_above_lava{
    "who jumps from a ledge above lava when something hisses there doesn't fall into it", [] {
      constexpr int wide = 11;
      // From north to south: the height of the floor, walls and lava.
      const std::string rows =
          "8654445####86443345###85432223####53222124####3110001####210LLLL0###20LLLLLLL##20LLLLLLL###0LLLLLLL"
          "###LLLLLLLL###0LLLLLLL";
      // A digit d stands for a topmost node at y 9 + d. For x 3 in row 3 that is 2, so the node is
      // at 11 and the player is put at 11.5. It may be asked only where a digit stands.
      const auto floor = [&](int x, int row) { return 9 + rows[row * wide + x] - '0'; };
      const struct {
        // Player and stalker are both given as column and row in the drawing. Rows become z with
        // the sign turned, so row 3 lies at z -3.
        int x, row, stalker_x, stalker_row;
      } places[] = {{3, 3, 7, 4}, {3, 4, 1, 2}, {5, 3, 6, 4}, {6, 3, 5, 2}, {7, 2, 5, 3}, {8, 3, 4, 1}};
      for (const auto& [x, row, stalker_x, stalker_row] : places) {
        Typist anna;
        type_lines(anna, {"go 0 0", "clock 0.5"});
        for (int i = -1; i <= wide; ++i)
          for (int k = -1; k <= wide; ++k) {
            // One more line of columns on each side is wall, so that nobody leaves the drawn land
            // over its edge. The order of the conditions keeps the index inside the string.
            const char there = std::min(i, k) < 0 || std::max(i, k) == wide ? '#' : rows[k * wide + i];
            // Under lava no stone is set, as the loop from 9 to 8 doesn't run. The source lies at
            // y 9 instead, upon the flat ground.
            const int top = there == 'L' ? 8 : there == '#' ? 19 : floor(i, k);
            for (int y = 9; y <= top; ++y) set_node({i, y, -k}, {"kyr_core:stone"});
            if (there == 'L') set_node({i, 9, -k}, {"kyr_core:lava_source"});
          }
        anna.line(cat("go ", x, " ", floor(x, row) + 0.5, " ", -row));
        anna.line(
            cat("say /summon mobs_yrm:stalker ", stalker_x, ",", floor(stalker_x, stalker_row) + 1, ",", -stalker_row));
        std::string told = anna.line("wait 10");
        for (int i = 0; i < 4; ++i) told += anna.line("walk 5 9.5 -10");
        // Having been in lava at any time shows in one of the answers, so all five are searched,
        // and not just the health at the end.
        SAME(values(x, row, stalker_x, stalker_row, contains(told, "in Lava") ? told : ""),
            values(x, row, stalker_x, stalker_row, ""));
      }
    }};

// In each tunnel the stalker stands between the player and where they want to go. An apple is in
// the hand and the sword in the pockets, so the advice has to name the sword that is there and not
// what is held.
const Test hissing_in_dead_end{
    "whose only way leads past a stalker kills it on their walk, or reads how to do that in time", [] {
      const struct {
        int end;  // of the tunnel behind them
        const char* line;
      } tunnels[] = {{0, "walk 0 40"}, {0, "dig chest"}, {-25, "walk 0 9 8"}};
      for (const auto& [end, line] : tunnels) {
        Clearing clearing({9, 9, 0}, 0);
        Person& anna = clearing.anna;
        // With an end of 0 the tunnel is air from z 0 to 4, with the chest at 4. With -25 it
        // reaches from there to 9, with the chest at 9, so that there is room to step back. It is
        // one node wide and three high.
        for (int z = end - 1; z <= 10; ++z)
          for (int x = -1; x <= 1; ++x)
            for (int y = 9; y <= 12; ++y)
              set_node({x, y, z}, {x == 0 && y < 12 && z >= end && z < (end ? 10 : 5) ? "air" : "kyr_core:stone"});
        set_node({0, 9, end ? 9 : 4}, {"kyr_chests:chest"});
        for (const char* before : {"clock 0.5", "go 0 8.5 0", "turn north", "give kyr_core:apple",
                 "give kyr_tools:sword_stone", "slot apple", "say /summon mobs_yrm:stalker 0,9,3"})
          anna.line(before);
        std::string told;
        const auto is_dead = [&] { return contains(told, "Stalker dies") || contains(told, "you have killed it"); };
        // The line may kill the stalker by itself, or it may answer with the advice. Either ends
        // the loop, and three tries are the most.
        for (int i = 0; i < 3 && !is_dead() && !contains(told, "Stalker stands in the way"); ++i)
          told = anna.line(line);
        if (!is_dead()) {
          // The advice has to name the weapon, the target and the number of blows, and is then
          // followed to the word. If it tells to wait for the hiss first, that is done as well.
          CHECK(contains(told, "slot stone sword; hit stalker kills it before it blows up, with 4 blows"));
          anna.line("slot stone sword");
          if (contains(told, "wait until it hisses beside you")) anna.line("wait 10");
          for (int i = 0; i < 6 && !is_dead(); ++i) told = anna.line("hit stalker");
        }
        SAME(cat(line, ": ", is_dead() ? "" : told, anna.hand().player().health()), cat(line, ": ", 20));
      }
    }};

const Test hissing_before_the_exit{
    "who meets a stalker in their mine gets past it, or at least away from it, whatever they strike with", [] {
      const struct {
        const char* weapon;
        // Both are values of z: where the tunnel ends behind the player, who starts at z 18, and
        // where the stalker waits on their way out.
        int end, stalker;  // of the tunnel behind them, and before them
        bool comes_home;
      } mines[] = {{"kyr_tools:sword_stone", 24, 8, true}, {"kyr_tools:sword_stone", 19, 12, true},
          {"kyr_torches:torch", 19, 15, false}, {"kyr_tools:pick_stone", 18, 15, false}};
      for (const auto& [weapon, end, stalker, comes_home] : mines) {
        Clearing clearing({9, 9, -9}, 0);
        Person& anna = clearing.anna;
        for (int z = 1; z <= 26; ++z)
          for (int x = -6; x <= 2; ++x)
            for (int y = 9; y <= 16; ++y) {
              // The floor is at y 9 up to z 8, then rises to 10, 11 and 12, and stays there from z
              // 11 on.
              const int floor = 9 + std::clamp(z - 8, 0, 3);  // stairs, and then a bend
              // From the south the lane leads along x 0 to z 14, turns west at z 15 as far as x
              // -4, and goes on north there up to the end. It is one node wide, so nobody gets
              // past a stalker without striking it or luring it away.
              const bool is_lane = z <= 14 ? x == 0 : z == 15 ? x <= 0 && x >= -4 : x == -4 && z <= end;
              set_node({x, y, z}, {is_lane && y >= floor && y <= floor + 2 ? "air" : "kyr_core:stone"});
            }
        const int x = stalker > 15 ? -4 : 0;
        for (const std::string& line : {cat("clock 0.5"), cat("go -4 11.5 18"), cat("give ", weapon), cat("slot 1"),
                 cat("say /summon mobs_yrm:stalker ", x, ",", stalker > 10 ? 12 : 9, ",", stalker)})
          anna.line(line);
        for (int i = 0; i < 3; ++i) anna.line("walk 0 9 -5");
        const Player player = anna.hand().player();
        // Full health is asked in each mine. That the player comes out, to a z below 0, is asked
        // only where the weapon and the place allow it.
        SAME(values(weapon, stalker, player.health(), player.pos().z < 0 || !comes_home),
            values(weapon, stalker, 20, true));
      }
    }};

const Test lava_fall{
    "who backs into a fall of lava at the end of a low passage walks out of it again", [] {
      for (const double later : {0.1, 0.2, 0.3, 0.4, 0.5}) {  // the first burn comes a moment sooner or later
        Clearing clearing({9, 9, 0}, 0);
        Person& anna = clearing.anna;
        force_node({0, -20, 0});
        // The shaft is 14 nodes deep, with a source at its top at y -3. From its side a passage
        // two nodes high leads north at y -8 and -7. Twenty seconds let the lava run down past its
        // mouth.
        for (int y = -16; y <= -3; ++y) set_node({0, y, 0}, {y == -3 ? "kyr_nether:nether_lava_source" : "air"});
        for (int z = 1; z <= 7; ++z)
          for (const int y : {-8, -7}) set_node({0, y, z}, {"air"});
        anna.line("wait 20");
        anna.line(cat("go 0 -8.5 2; wait ", later));
        // The player creeps south into the fall for two seconds, and burns. Then they turn round,
        // and a walk of four nodes has to get them out although they stand in lava as it begins.
        anna.line("turn south; keys sneak up; wait 2; keys");
        anna.line("turn north; walk 4");
        // More than 8 of 20 must be left for each of the five delays, so the way out may not lose
        // time to the wounds on it.
        SAME(values(later, anna.hand().player().health() > 8), values(later, true));
      }
    }};

const Test hissing_on_arrival{
    "who hears a fuse as they come to a tree doesn't begin to cut it", [] {
      // The stalker is called up on either side of the trunk at x -14, a few nodes north of it.
      // The player comes from x 0 and hears it as they get there. The eight rounds of cutting
      // would take far longer than the fuse.
      for (const char* place : {"go -13 6", "go -16 6"}) {
        Clearing clearing({-14, 9, 0}, 3);
        type_lines(clearing.anna, {place, "wait 1", "say /spawn_mob stalker", "go 0 0"});
        CHECK(contains(clearing.anna.line("8 dig wood; walk wood"), "stopped by \"Something hisses!\""));
        SAME(clearing.anna.hand().player().health(), 20);
      }
    }};

// The stalker is called up seven nodes away, and 1.7 seconds bring it close before the meal
// begins. So the hiss falls into the eating of two apples, which has to be broken off while there
// is still time to be out of reach.
const Test hissing_at_a_meal{
    "who hears a fuse stops eating", [] {
      Clearing clearing({-14, 9, 0}, 0);
      type_lines(clearing.anna,
          {"go 0 7", "wait 1", "say /spawn_mob stalker", "go 0 0", "give \"kyr_core:apple_gold 3\"", "wait 1.7"});
      CHECK(contains(clearing.anna.line("place golden apple 2"), "stopped by \"Something hisses!\""));
      SAME(clearing.anna.hand().player().health(), 20);
    }};

// Each row has a thing, the line that uses it, and words that can stand there only if the use went
// on to its end. The wounds by magic have to be told in the same answer, but without breaking
// anything off.
const Test wounds_at_a_meal{
    "who is poisoned, with a shield in the other hand, eats and drinks on, or holds the shield up", [] {
      for (const auto& [thing, line, done] : {
               std::tuple("kyr_core:apple_gold", "place golden apple 2", "Absorption"),
               std::tuple("kyr_mobitems:milk_bucket", "place milk 2", "in the hand: Empty Bucket"),
               std::tuple("kyr_shields:shield", "place 3", "you hold up your shield"),
           }) {
        Typist anna;
        for (const char* before : {"go 0 0", "clock 0.4", "give kyr_shields:shield", "move shield offhand"})
          anna.line(before);
        for (const std::string& before : {cat("give ", thing), std::string("say /effect poison 60 2")})
          anna.line(before);
        // The shield at the other arm answers to the same key as the meal. It must neither take
        // the place of eating nor be counted as what was done.
        const std::string told = anna.line(line);
        SAME(contains(told, done) && contains(told, "magic") && !contains(told, "stopped by") ? "" : told, "");
      }
    }};

const Test known_pain{
    "who is hurt by magic, and has read of it, builds on in one line, but looks up from waiting if it can kill", [] {
      for (const char* effect : {"poison", "withering"}) {
        Typist anna;
        for (const std::string& line : {std::string("go 0 0"), std::string("clock 0.4"),
                 std::string("give \"kyr_core:cobble 64\""), cat("say /effect ", effect, " 60 2")})
          anna.line(line);
        // The first wound is news and has to end the wait. What follows builds on the player
        // having read of it.
        CHECK(contains(anna.line("wait 9"), "stopped by a wound"));
        // Two walls of five by three nodes, 30 cobblestones, are laid in one line. The wounds are
        // told at the end, but each of them would be a poor reason to leave a wall half built.
        const std::string told = anna.line("slot cobblestone; place -2 9 2 2 11 2; turn back; place -2 9 -2 2 11 -2");
        SAME(contains(told, "magic") && !contains(told, "stopped by") ? "" : told, "");
        // Waiting gets nothing done, so a second look is worth it where health can run out. Poison
        // is expected to let the wait go on and withering to stop it.
        SAME(contains(anna.line("wait 4"), "stopped by a wound"), effect == std::string("withering"));
      }
    }};

const Test home_or_cave{
    "of two furnaces of their own somebody goes to the one in their house, and not down into a cave", [] {
      Typist anna;
      // A ladder leads down at x 0, with a shaft of air beside it at x 1 that ends on stone at y
      // -26. The first furnace gets a niche at (2,-25,2) at its foot.
      for (int y = -26; y <= 8; ++y)
        for (const int x : {0, 1}) {
          force_node({x, y, 2});
          set_node({x, y, 2}, x ? Node{y == -26 ? "kyr_core:stone" : "air"} : Node{"kyr_core:ladder", 3});
        }
      for (const int y : {-25, -24}) set_node({2, y, 2}, {"air"});
      // From the start the cave's furnace is about 34 nodes away in a straight line and the other
      // one 42. Distance alone would choose the wrong one, so the way down has to count for more.
      type_lines(anna,
          {"clock 0.4", "give \"kyr_furnaces:furnace 2\"", "go 1 -25.5 2", "place furnace 2 -25 2", "go 42 0",
              "place furnace 42 9 2", "go 0 0"});
      // Makes sure that the furnace in the cave is really there to choose.
      SAME(node_name({2, -25, 2}), "kyr_furnaces:furnace");
      const std::string told = anna.line("walk furnace");
      SAME(contains(told, "aims at Furnace at (42,9,2)") ? "" : told, "");
    }};

const Test roof_from_above{
    "who digs the block under them and lays the roof in one line leaves no hole over their head", [] {
      Typist anna;
      // The walls form a ring of five by five nodes and three high, so the roof's nine blocks fill
      // the opening inside them at y 11.
      for (int x = -2; x <= 2; ++x)
        for (int z = -2; z <= 2; ++z)
          for (int y = 9; y <= 11; ++y)
            if (std::max(std::abs(x), std::abs(z)) == 2) set_node({x, y, z}, {"kyr_core:cobble"});
      type_lines(anna,
          {"clock 0.4", "give kyr_tools:pick_iron", "give \"kyr_core:cobble 20\"", "set 0 9 0 kyr_core:cobble",
              "go 0 9.5 0", "wait 0.5"});
      // Digging takes the block from under the feet and lowers the player from 9.5 to 8.5. The
      // roof has to wait for that fall: before it the head is still where the middle block
      // belongs. All nine have to be placed in the end.
      const std::string told = anna.line("slot iron pickaxe; turn down 90; dig; place cobblestone -1 11 -1 1 11 1");
      SAME(contains(told, "placed 9 Cobblestone") ? "" : told, "");
    }};

const Test boat_over_house{
    "who comes over the ice by boat gets off above their cellar, and climbs down", [] {
      Typist anna;
      // A sheet of ice leads west over the ground up to the house. Beside it, at z 2, a ladder
      // goes down from y 8 to 2, and a room of three nodes lies at its foot.
      for (int x = -4; x <= 24; ++x)
        for (int z = -3; z <= 1; ++z) set_node({x, 8, z}, {"kyr_core:ice"});
      for (int y = 2; y <= 8; ++y) {
        force_node({0, y, 2});
        set_node({0, y, 2}, {"kyr_core:ladder", 4});
      }
      for (int x = -1; x <= 1; ++x)
        for (const int y : {2, 3}) set_node({x, y, 1}, {"air"});
      type_lines(anna,
          {"clock 0.4", "give kyr_chests:chest", "give kyr_boats:boat", "go 0 2 1", "place chest 1 2 1", "go 20 0",
              "place boat 20 9 -2", "aim boat; place"});
      const std::string told = anna.line("walk chest");
      // A single walk has to contain it all: sail over the ice, get off at the ladder, climb down
      // and aim at the chest.
      SAME(contains(told, "aims at Chest at (1,2,1)") && contains(told, "you get off") ? "" : told, "");
    }};

const Test blast_at_a_meal{
    "a blast that hurts nobody doesn't stop a meal", [] {
      Clearing clearing({-14, 9, 0}, 0);
      // The TNT is lit 20 nodes away, and the player goes back before it blows up. After 2.5
      // seconds the rest of its fuse falls into the meal. The blast has to be told, but it took no
      // health and gives no reason to stop.
      type_lines(clearing.anna,
          {"set 0 9 20 kyr_tnt:tnt", "give kyr_fire:flint_and_steel", "go 0 18", "wait 0.5", "aim tnt; place", "go 0 0",
              "give \"kyr_core:apple_gold 3\"", "wait 2.5"});
      const std::string told = clearing.anna.line("place golden apple 2");
      SAME(contains(told, "Something blows up!") && !contains(told, "stopped by") ? "" : told, "");
    }};

const Test last_log{
    "with a good axe one gets the highest log of a tree, too, which is still falling", [] {
      Clearing clearing({0, 9, 3}, 6);
      // 48 rounds are far more than the six logs, so the cutting ends by itself. A quick axe takes
      // the logs from under the topmost one faster than it comes down, and it mustn't be given up
      // as out of reach while it still falls.
      type_lines(clearing.anna, {"give kyr_tools:axe_diamond", "slot axe"});
      CHECK(!contains(clearing.anna.line("48 dig wood; walk wood"), "out of reach"));
    }};

// The answers are compared as a whole, so no refusal and no other remark may stand beside them.
// The wolf comes from an item that calls up a creature, and the boat is an entity as well, so
// neither shows as a new node.
const Test called_up{
    "in creative mode, too, one reads that a wolf or a boat stands where it was placed", [] {
      Typist anna;
      type_lines(anna, {"go 0 0", "say /gamemode creative", "give mobs_yrm:wolf", "give kyr_boats:boat"});
      SAME(anna.line("place wolf 0 9 3"), "placed 1 Wolf");
      SAME(anna.line("place boat 2 9 2"), "placed 1 Oak Boat");
    }};

const Test no_nearer{
    "a walk that leads no nearer isn't done eight times", [] {
      Clearing clearing({0, 9, 5}, 3);
      // The diamond lies on top of a trunk of three logs. Its speed is set to zero so that it
      // stays up there.
      add_item({0, 12, 5}, ItemStack("kyr_core:diamond")).set_velocity({0, 0, 0});
      clearing.anna.line("wait 1");
      const std::string told = clearing.anna.line("8 walk diamond");
      // The first walk leads up to the trunk. The second begins where the first has ended and gets
      // no nearer, and so the other six are left out.
      SAME(told.starts_with("2 times; ") && contains(told, "still out of reach: Diamond") ? "" : told, "");
    }};

const Test reading{
    "time stands while somebody reads and thinks; a furnace burns while they wait", [] {
      Typist anna;
      wait(anna, 1);
      type_lines(anna,
          {"go 0 0", "give kyr_furnaces:furnace", "give kyr_core:coal_lump 2", "give kyr_core:stone_with_iron",
              "turn 0 50", "place", "aim furnace"});
      CHECK(contains(anna.line("place"), "list fuel"));
      // The exact age of the world is kept and compared for equality after eight lines that only
      // read, aim or choose. Not even a single step may pass in them.
      const double before = exact_world_age();
      type_lines(anna, {"look", "form", "stacks", "tips", "objects", "help", "aim furnace", "slot 1"});
      SAME(exact_world_age(), before);
      // The furnace was placed from the first slot, so coal and iron lie in slots 2 and 3. Each
      // line is put before its answer, so that a failure names it.
      for (const char* line : {"place", "move main 2 fuel 1", "move main 3 src 1"})
        SAME(cat(line, ": ", anna.line(line)).find("can't"), std::string::npos);
      // Waiting does let time pass, and 12 seconds are enough for one ingot while the fire still
      // burns.
      anna.line("wait 12");
      const std::string form = anna.line("form");
      CHECK(contains(form, "list output slot 1\n  1: Iron Ingot") && contains(form, "fire "));
    }};

const Test waiting{
    "a wound ends the waiting, and one reads how long it was; a step makes it go on", [] {
      Typist anna;
      type_lines(anna, {"go 0 0", "clock 0.9", "wait 1", "give mobs_yrm:zombie", "turn 0 50", "place"});
      const std::string told = anna.line("wait 60");
      // The answer begins with the time that really passed, then gives the reason, and the wound
      // itself stands on a line below.
      CHECK(told.starts_with("waited ") && contains(told, "s; stopped by a wound\nhealth "));
      anna.line("turn back 180");
      // After turning their back, the player has to read where the zombie is as seen from there,
      // which is behind them.
      CHECK(contains(anna.line("wait 60"), ": Zombie, 1 behind you"));
      // Waiting in steps of 0.1 s has to reach the full two seconds, although the zombie still
      // strikes.
      CHECK(contains(anna.line("wait 2 0.1"), "waited 2 s"));
    }};

const Test short_work{
    "who digs for some seconds is called by a friend's wound, and looks up before they are dead themselves", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "clock 0.9", "give \"kyr_crafting_table:crafting_table 4\"", "place crafting table 0 9 2",
              "join ben", "go 0 30", "wait 1", "give mobs_yrm:zombie", "turn 0 50", "place", "as anna", "slot 9",
              "aim crafting table"});
      // The table takes a few seconds by hand. ben, thirty nodes away, is wounded in that time,
      // and anna's work has to stop for it.
      CHECK(contains(anna.line("dig crafting table"), "stopped by a wound of ben"));

      // For the second part the first zombie is taken away and two new ones are set behind anna
      // herself.
      type_lines(anna,
          {"say /clearmobs all", "say /summon mobs_yrm:zombie 0,9,-1", "say /summon mobs_yrm:zombie 1,9,-1", "wait 3"});
      double health = 20;
      // Digs until health is down to 10 or less, nine lines at the most. The last of them started
      // above 10 and has to end with more than 4 left, so one line may not cost more than that.
      for (int i = 0; i < 9 && health > 10; ++i) {
        anna.line("dig crafting table");
        health = anna.hand().player().health();
      }
      CHECK(health > 4);
    }};

const Test dug_out{
    "who is stuck in a trunk, or whose friend is, digs the way free, though that hurts meanwhile", [] {
      // At 0 the trunk is set where anna stands, and at 3 where ben does. Either way it is anna
      // who digs.
      for (const int far : {0, 3}) {
        Typist anna;
        for (const std::string& line : {std::string("go 0 0"), std::string("join ben"), std::string("go 0 3"),
                 cat("set 0 9 ", far, " kyr_core:tree"), cat("set 0 10 ", far, " kyr_core:tree"),
                 std::string("as anna")})
          anna.line(line);
        const Player stuck = find_player(far ? "ben" : "anna");
        // Lets the trunk hurt until half of the health is gone. The bound of 99 waits ends the
        // loop if it never does.
        for (int i = 0; i < 99 && stuck.health() > 10; ++i) anna.line("wait 0.5");
        // The log at head height takes the air, so that is the one to dig first. The wounds that
        // go on meanwhile are known and mustn't end the work, as the work is what ends them.
        const std::string told = anna.line(cat("dig 0 10 ", far));
        SAME(contains(told, "dug 1 Oak Wood") ? "" : told, "");
        SAME(stuck.health() > 3, true);
      }
    }};

const Test round_the_house{
    "who walks into a house by a door on its other side stops at the first wound on the way round", [] {
      Typist anna;
      type_lines(anna, {"go 0 14", "clock 0.9", "give kyr_doors:wooden_door"});
      // The house is seven by seven nodes and four high. Its one doorway is in the north, at z 10,
      // while the player comes from the south. The two zombies wait at both corners beside the
      // door, so either way round leads to one of them.
      for (int x = -3; x <= 3; ++x)
        for (int z = 4; z <= 10; ++z)
          for (int y = 9; y <= 12; ++y) {
            const bool is_inside = std::abs(x) < 3 && z > 4 && z < 10 && y < 12,
                       is_doorway = x == 0 && z == 10 && y < 11;
            if (!is_inside && !is_doorway) set_node({x, y, z}, {"kyr_core:wood"});
          }
      type_lines(anna,
          {"place oak door 0 9 10", "go 0 0", "say /summon mobs_yrm:zombie 5,9,10",
              "say /summon mobs_yrm:zombie -5,9,10"});
      const std::string told = anna.line("walk 0 7");
      // If the door were named, the player would have gone on to it through the blows.
      SAME(contains(told, "stopped by a wound") && !contains(told, "Oak Door") ? "" : told, "");
    }};

const Test hiss_beside_friend{
    "who eats reads of the stalker that hisses beside their friend, far out of earshot", [] {
      Typist anna;
      // The stalker is called up three nodes beyond ben, who is 40 nodes from anna. She can't hear
      // it herself, so what ends her meal has to come from what ben hears.
      type_lines(anna,
          {"go 0 0", "clock 0.4", "give kyr_farming:bread", "join ben", "go 0 40",
              "say /summon mobs_yrm:stalker 0,9,43", "as anna"});
      std::string told;
      // Four tries, as a meal may be over before the fuse begins.
      for (int i = 0; i < 4 && !contains(told, "ben"); ++i) told = anna.line("place bread 2");
      SAME(contains(told, "hisses!\" beside ben") ? "" : told, "");
    }};

const Test friends{
    "nobody is killed while only their friend's lines are done: those end with the first wound", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "clock 0.9", "join ben", "go 0 30", "wait 1", "give mobs_yrm:zombie", "turn 0 50", "place",
              "as anna"});
      // anna has no enemy near her. The wait has to end because of the zombie beside ben, who
      // can't do anything while her lines are carried out.
      CHECK(contains(anna.line("wait 60"), "stopped by a wound of ben"));
      CHECK(contains(anna.line("walk 0 -190"), "stopped by a wound of ben"));  // the next but one, as anna knows
      CHECK(contains(anna.line("wait 60"), "stopped by a wound of ben"));      // now each counts
      // Three lines of hers may cost ben twelve of his twenty health together, and no more.
      CHECK(find_player("ben").health() >= 8);
      CHECK(contains(anna.line("as ben"), " of 20: Zombie, "));
      CHECK(anna.hand().player().health() >= 5);
      type_lines(anna, {"go 0 90", "wait 2", "as anna", "go 0 92"});
      // The wounds that anna gives ben herself are no surprise to her, so both blows have to be
      // done.
      CHECK(contains(anna.line("2 hit ben"), "2 times"));

      type_lines(
          anna, {"say /clearmobs all", "as ben", "go 0 150", "wait 1", "say /spawn_mob stalker", "walk 8", "as anna"});
      // ben stands about 150 nodes away, and the stalker has followed him. The hiss is told with
      // his name, as without it anna would look for the stalker beside herself.
      CHECK(contains(anna.line("wait 60"), "hisses!\" beside ben"));

      for (const char* line :  // now she hears it, too, from farther away
          {"say /clearmobs all", "as ben", "go 0 150", "as anna", "go 0 157", "wait 1", "as ben", "turn north",
              "say /summon mobs_yrm:stalker 0,9,147", "as anna"})
        anna.line(line);
      CHECK(contains(anna.line("wait 60"), "hisses!\" beside ben"));

      // A column of water 13 nodes deep, into which ben sinks while anna waits.
      for (int y = -4; y <= 8; ++y) set_node({40, y, 90}, {"kyr_core:water_source"});
      type_lines(anna, {"say /clearmobs all", "as ben", "go 40 8 90", "as anna"});
      CHECK(contains(anna.line("wait 60"), "stopped by ben's lack of air"));

      // Whoever lies dead is in no danger any more.
      type_lines(anna,
          {"as ben", "go 0 150", "say /kill ben", "join carl", "go 0 152", "wait 1", "say /spawn_mob stalker", "walk 8",
              "as anna"});
      CHECK(contains(anna.line("wait 60"), "hisses!\" beside carl"));
    }};

// There are three parts, each begun with a clean field. In the first the wound is a friend's, in
// the second it is anna's own, and in the third nobody is hurt yet but the fuse burns already when
// the meal is ordered.
const Test meal{
    "a meal ends for a friend's wound and for what hisses already; one's own wounds end only a second helping", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "clock 0.9", "join ben", "go 0 30", "wait 1", "give mobs_yrm:zombie", "turn 0 50", "place",
              "as anna", "give \"kyr_farming:bread 20\""});
      CHECK(contains(anna.line("place bread 10"), "you are stopped by a wound of ben"));

      type_lines(anna, {"say /clearmobs all", "give mobs_yrm:zombie", "turn 0 50", "place zombie", "wait 10"});
      CHECK(contains(anna.line("place bread 10"), "you are stopped by a wound"));
      // One portion may be finished under blows, but not ten. So much health has to be left that
      // the next line can still save her.
      CHECK(anna.hand().player().health() >= 8);

      type_lines(anna, {"say /clearmobs all", "say /summon mobs_yrm:stalker 0,9,2", "wait 10"});
      CHECK(contains(anna.line("place bread 2"), "you are stopped by what hisses beside you"));
    }};

// ben is played last.
void join_ben_far_from(Typist& anna, int north, int random = 0) {
  // After "join ben" the lines are his, so he is the one who goes north. Callers who want anna
  // next have to type "as anna" first. The seed comes before all else, so that the whole run
  // follows from it.
  for (const std::string& line : {cat("random ", random), std::string("clock 0.4"), std::string("go 0 0"),
           std::string("join ben"), cat("go 0 ", north)})
    anna.line(line);
}

const Test both_in_danger{
    "who runs from a stalker stops in time for the friend beside whom another one hisses, and both get away", [] {
      struct Ways {
        const char *north, *south, *other_stalker;
      };
      // One pair of lines goes to a place and the other goes ahead by a number of nodes, as both
      // kinds of walk have to stop for the friend. anna's stalker starts three or nine nodes from
      // her, so that the two fuses overlap differently.
      for (const Ways ways :
          {Ways{"walk 0 150", "walk 0 -150", "0,9,3"}, {"turn north; walk 30", "turn south; walk 30", "0,9,9"}})
        for (int random = 0; random < 4; ++random) {
          Typist anna;
          join_ben_far_from(anna, 45, random);
          type_lines(anna, {"say /summon mobs_yrm:stalker 0,9,48", "wait 5", "as anna"});
          anna.line(cat("say /summon mobs_yrm:stalker ", ways.other_stalker));
          anna.line("as ben");
          const std::string told = anna.line(ways.north);
          // ben's own walk has to be broken off by a hiss, or there would be no moment at which
          // anna could be played.
          SAME(contains(told, "hisses") ? "" : told, "");
          // From here the two are played in turns, four rounds of one walk each. Both must come
          // out with full health.
          for (int i = 0; i < 4; ++i) type_lines(anna, {"as anna", ways.south, "as ben", ways.north});
          SAME(values(find_player("anna").health(), find_player("ben").health()), values(20, 20));
        }
    }};

const Test old_blast{
    "who types for their friend again reads of no hiss and no blast that were over long before", [] {
      Typist anna;
      // The blast is met by ben's shield, eight nodes from anna, who could hear it, too. The waits
      // behind it let more than 20 seconds pass. Her first line afterwards mustn't bring it up as
      // if it had just happened.
      type_lines(anna,
          {"go 0 0", "clock 0.4", "join ben", "go 8 0", "give kyr_shields:shield", "slot shield", "turn north",
              "say /summon mobs_yrm:stalker 8,9,4", "aim stalker; keys place; wait 9", "wait 9", "wait 9", "wait 20"});
      const std::string told = anna.line("as anna; walk 0 -5");
      SAME(contains(told, "hisses") || contains(told, "blows up") ? told : "", "");
    }};

const Test tunnel_elsewhere{
    "who hasn't got to where their tunnel should begin doesn't dig it elsewhere", [] {
      Typist anna;
      type_lines(anna, {"go 0 0", "clock 0.4", "turn north", "give kyr_tools:pick_iron"});
      // The rock is seven nodes wide, six high and 19 deep. The place the walk should lead to,
      // (0,12,9), lies inside it and can't be reached.
      for (int x = -3; x <= 3; ++x)
        for (int z = 2; z <= 20; ++z)
          for (int y = 9; y <= 14; ++y) set_node({x, y, z}, {"kyr_core:stone"});
      const std::string told = anna.line("walk 0 12 9; slot pickaxe; 2 turn north; dig; turn north 30; dig; walk 1");
      // The digging was meant for a place inside the rock. Done from outside, it would open the
      // wall at head height, so the node at (0,10,2) has to be whole and the rest of the line
      // reported as not done.
      SAME(contains(told, "not done: ") && node_name({0, 10, 2}) == "kyr_core:stone" ? "" : told, "");
    }};

const Test worn_out_rod{
    "who fishes again and again stops when their rod is worn out", [] {
      Typist anna;
      for (int x = -3; x <= 3; ++x)
        for (int z = 2; z <= 9; ++z) set_node({x, 8, z}, {"kyr_core:water_source"});
      // The number behind the rod is its wear, so high that the rod can't last for nine casts.
      type_lines(anna, {"go 0 0", "clock 0.4", "give \"kyr_fishing:fishing_rod 1 65000\"", "turn north 10"});
      const std::string told = anna.line("9 place; wait 60; place; wait 1");
      // The rounds have to end with the reason. Going on without a rod would click on the water
      // with whatever the hand holds then.
      SAME(contains(told, "worn out") && !contains(told, "9 times") ? "" : told, "");
    }};

const Test far_flight{
    "who goes on while their friend runs from a stalker reads where the friend has got to", [] {
      Typist anna;
      join_ben_far_from(anna, 60);
      type_lines(anna, {"as anna", "say /summon mobs_yrm:stalker 0,9,63"});
      std::string told;
      // anna types short waits, up to thirty, while ben runs on his own. At some point he has got
      // so far that his new place is worth telling. His health shows that the flight went well.
      for (int i = 0; i < 30 && !contains(told, "ben runs from what hisses, and is at ("); ++i)
        told = anna.line("wait 3");
      CHECK(contains(told, "ben runs from what hisses, and is at ("));
      SAME(find_player("ben").health(), 20);
    }};

const Test end_of_ladder{
    "who hangs on the last piece of a ladder isn't told to lean out, which would throw them off", [] {
      Typist anna;
      // Two stones hang in the air with one piece of ladder on each, at y 19 and 20. Below them is
      // no wall, so the pieces asked for at 18 and 17 have nothing to hold on to.
      type_lines(anna,
          {"go 0 0", "clock 0.4", "set 0 19 1 kyr_core:stone", "set 0 20 1 kyr_core:stone",
              "set 0 19 0 kyr_core:ladder 4", "set 0 20 0 kyr_core:ladder 4", "give \"kyr_core:ladder 3\"",
              "go 0 19.6 0"});
      const std::string told = anna.line("place ladder 0 18 0 0 17 0");
      // Leaning out helps where a wall goes on below. Here it would mean letting go of the last
      // piece eleven nodes above the ground, so the advice mustn't appear.
      SAME(contains(told, "can't be reached") && !contains(told, "leans out") ? "" : told, "");
    }};

const Test friend_in_water{
    "a friend who floats near the shore, or sits in a boat there, gets away from a stalker", [] {
      for (const bool sails : {false, true})
        for (int random = 0; random < 3; ++random) {
          Typist anna;
          join_ben_far_from(anna, 40, random);
          // The lake is 25 by 25 nodes and five deep, and its southern shore is at z 37. ben is
          // three nodes out, and the stalker comes to the shore from the land side.
          for (int x = -12; x <= 12; ++x)
            for (int z = 38; z <= 62; ++z)
              for (int y = 4; y <= 8; ++y) set_node({x, y, z}, {"kyr_core:water_source"});
          if (sails) type_lines(anna, {"give kyr_boats:boat", "go 0 36", "aim 0 8 38; place boat", "aim boat; place"});
          else type_lines(anna, {"go 0 7 40", "wait 3"});
          // Makes sure that each run is what it claims to be: with a boat ben is attached to
          // something, and without one he isn't.
          SAME(!!find_player("ben").parent(), sails);
          type_lines(anna, {"as anna", "say /summon mobs_yrm:stalker 0,9,35"});
          for (int i = 0; i < 10; ++i) anna.line("wait 2");
          SAME(find_player("ben").health(), 20);
        }
    }};

const Test friend_in_saddle{
    "a friend who sits on an animal or lies in bed gets up and runs from a stalker, and reads where the animal stands",
    [] {
      const struct {
        // The lines that bring ben onto the animal or into the bed, and the words he has to read
        // when he is played again. The horse needs a saddle first and the llama none.
        std::vector<std::string> before;
        const char* told;
      } rows[] = {
          {{"say /spawn_mob horse:var<tamed=true>::var<owner=ben>:", "wait 0.5", "give kyr_mobitems:saddle",
               "slot saddle", "aim horse; place", "slot 9", "aim horse; place"},
              "you get off Horse at (8,9,45) to run"},
          {{"say /spawn_mob llama:var<tamed=true>::var<owner=ben>:", "wait 0.5", "aim llama; place"},
              "you get off Llama at (8,9,45) to run"},
          {{"clock 0.9", "give kyr_beds:bed_red_bottom", "turn 0 50", "place", "aim bed; place"}, ""},
      };
      // Each row is played with two stalkers, one from the south and one from the north-east, so
      // that the flight leads different ways.
      for (const auto& row : rows)
        for (const char* stalker : {"8,9,40", "12,9,47"}) {
          Typist anna;
          join_ben_far_from(anna, 45);
          std::string last = anna.line("go 8 45; wait 0.5");
          for (const std::string& line : row.before) last += anna.line(line);
          // The answers on the way there are gathered to make sure that ben really rides or lies
          // down before the danger comes.
          SAME(contains(last, "you ride") || contains(last, "Leave bed") ? "" : last, "");
          const Player ben = find_player("ben");
          for (const std::string& line : {std::string("as anna"), cat("say /summon mobs_yrm:stalker ", stalker)})
            anna.line(line);
          for (int i = 0; i < 8; ++i) anna.line("wait 2");
          // He must be unhurt and no longer attached to anything, as the flight is made on foot.
          SAME(values(ben.health(), !!ben.parent()), values(20, false));
          const std::string told = anna.line("as ben");
          SAME(contains(told, row.told) ? "" : told, "");
          const Vec before = ben.pos();
          anna.line("say /clearmobs stalker");
          anna.line("walk 5");
          // Afterwards he must be free to move: of five nodes more than four have to be covered,
          // which wouldn't happen if he were still held in the bed or the saddle.
          CHECK(distance(before, ben.pos()) > 4);
        }
    }};

const Test busy_friend{
    "a friend who holds keys lets go of them and runs from a stalker, and who swims ashore doesn't hop about there",
    [] {
      // Three keys that each hinder a flight: sneak slows it down, place goes on with the meal,
      // and jump keeps a swimmer afloat. For the last one a pond of five by five nodes is set
      // under ben.
      for (const std::string keys : {"keys sneak", "give \"kyr_core:apple 9\"; keys place", "keys jump"}) {
        Typist anna;
        join_ben_far_from(anna, 45);
        if (keys == "keys jump")
          for (int x = 6; x <= 10; ++x)
            for (int z = 43; z <= 47; ++z) set_node({x, 8, z}, {"kyr_core:water_source"});
        anna.line(cat("go 8 45; ", keys));
        type_lines(anna, {"as anna", "say /summon mobs_yrm:stalker 8,9,49"});
        for (int i = 0; i < 8; ++i) anna.line("wait 2");
        const Player ben = find_player("ben");
        // All control bits have to be 0 at the end: the old key was let go, and those used for
        // running are up again, too.
        SAME(values(ben.health(), ben.controls().bits), values(20, 0));
        CHECK(distance(ben.pos(), {8, 8.5, 45}) > 5);
      }
    }};

const Test lost_dog{
    "who walks on while their dog dies beside them stops at that, and can go on then", [] {
      Typist anna;
      type_lines(anna, {"go 0 0", "give mobs_yrm:wolf", "place wolf 0 9 3", "aim wolf"});
      // What the hand points at gives the wolf itself, whose place is needed for the lava.
      const Object dog = anna.hand().target().target();
      // The lava is put where the wolf stands, so that it dies while the player already walks the
      // other way.
      set_node(node_at(dog.pos() + Vec{0, 0.5, 0}), {"kyr_core:lava_source"});
      const std::string told = anna.line("turn south; walk 40");
      SAME(contains(told, "stopped by the death of your Wolf") ? "" : told, "");
      // The death is told once. The next walk has to run to its end.
      CHECK(!contains(anna.line("walk 10"), "stopped"));
    }};

const Test tower_top{
    "a friend who runs from a stalker on top of a tower stays there", [] {
      for (int random = 0; random < 3; ++random) {
        Typist anna;
        join_ben_far_from(anna, 60, random);
        // The top of the tower is five by five nodes at y 30, so feet on it are at 30.5. The
        // stalker is called up on it, two nodes from ben, and there is little room to run.
        for (int x = -2; x <= 2; ++x)
          for (int z = 58; z <= 62; ++z) set_node({x, 30, z}, {"kyr_core:stone"});
        type_lines(anna, {"go 0 31 60", "as anna", "say /summon mobs_yrm:stalker 1,31,62"});
        double lowest = 31;
        const Player ben = find_player("ben");
        // The lowest height is noted second by second. It is no longer looked at once ben is hurt,
        // so the loop ends then.
        for (int i = 0; i < 40 && ben.health() == 20; ++i) {  // a blast would throw him down
          lowest = std::min(lowest, ben.pos().y);
          anna.line("wait 1");
        }
        // Anything below 30 would mean that he ran over the edge by himself, which costs more than
        // he could win.
        CHECK(lowest > 30);
      }
    }};

// The inner names are slime_small and baby_zombie. Who helps in a hurry types "slime" or "zombie",
// and either has to be found, though the creature is ben's enemy and not the player's.
const Test friend_to_help{
    "who helps a friend strikes what fights them by its short name", [] {
      for (const char* foe : {"slime_small", "baby_zombie"}) {
        Typist anna;
        for (const std::string& line :
            {std::string("clock 0.9"), std::string("go 3 0"), std::string("join ben"), std::string("go 0 0"),
                cat("say /summon mobs_yrm:", foe, " 0,9,3"), std::string("wait 10"), std::string("as anna")})
          anna.line(line);
        const std::string told = anna.line(contains(foe, "slime") ? "hit slime" : "hit zombie");
        SAME(contains(told, "can't") ? told : "", "");
      }
    }};

const Test plain_one_first{
    "who throws away or stows a tool keeps the enchanted one, also when they hold it", [] {
      Typist anna;
      // The first pickaxe is enchanted while it is in the hand, and the second comes with some
      // wear. Both have the same name, so the name can't tell which one is meant.
      type_lines(anna,
          {"give kyr_tools:pick_diamond", "slot pickaxe", "say /enchant anna efficiency 3",
              "give \"kyr_tools:pick_diamond 1 9000\""});
      // One of the two is asked for, and the worn one has to go, though the enchanted one is in
      // the hand and in the first slot. The same holds for dropping.
      SAME(anna.line("move 1 diamond pickaxe craft"), "Diamond Pickaxe, 86% left: craft");
      anna.line("move 1 diamond pickaxe main");
      CHECK(anna.line("drop diamond pickaxe").starts_with("you drop 1 Diamond Pickaxe, 86% left;"));
    }};

const Test golden_things{
    "who puts on what is golden, or iron, puts on all that is worn, and stows all of it", [] {
      Typist anna;
      for (const char* item : {"tools:pick_gold", "core:apple_gold", "farming:carrot_item_gold", "armor:boots_gold",
               "armor:leggings_gold", "core:iron_ingot", "armor:helmet_iron", "armor:chestplate_iron", "chests:chest"})
        anna.line(cat("give kyr_", item));
      // A pickaxe, an apple and a carrot are golden as well, but none of them is worn. The answer
      // has to begin with the two pieces of armor and nothing before them.
      CHECK(anna.line("move golden armor").starts_with("Golden Boots, Golden Leggings: armor"));
      CHECK(anna.line("move iron armor").starts_with("Iron Helmet, Iron Chestplate: armor"));
      type_lines(anna, {"move armor", "place chest 0 9 2", "aim chest", "place"});
      // For a chest everything golden counts, whatever it is for, and all five things are told in
      // one answer.
      SAME(anna.line("move golden chest"),
          "Golden Apple, Golden Carrot, Golden Pickaxe, Golden Leggings, Golden Boots: chest");
      SAME(anna.line("move iron chest"), "Iron Ingot: chest");
    }};

const Test better_armor{
    "who puts on better armor wears all of it, and takes it off in one line, also with armor for a horse", [] {
      Typist anna;
      for (const char* item : {"armor:boots_iron", "armor:helmet_iron", "armor:boots_diamond", "armor:helmet_diamond",
               "mobitems:diamond_horse_armor"})
        anna.line(cat("give kyr_", item));
      anna.line("move iron armor");
      // Each place on the body holds one piece, so the better one changes places with what is worn
      // there. That makes four moves for two pieces, told pair by pair.
      SAME(anna.line("move diamond armor"),
          "Diamond Boots: armor; Iron Boots: main; Diamond Helmet: armor; Iron Helmet: main");
      anna.line("give kyr_armor:leggings_iron");
      // The same three words do one of two things. While a place is free for which a piece lies in
      // the pockets, they put it on. Once nothing more can be put on, they take off what is worn.
      // The armor for a horse must not count as such a piece.
      CHECK(anna.line("move armor").starts_with("Iron Leggings: armor"));
      SAME(anna.line("move armor"), "Diamond Helmet, Iron Leggings, Diamond Boots: main");
      // Both helmets match the name, but there is one head. The better one goes on, and the answer
      // says why the other stays.
      SAME(anna.line("move helmet armor"), "Diamond Helmet: armor; the rest stays: you wear Diamond Helmet");
      type_lines(anna,
          {"move diamond helmet armor", "move diamond boots armor", "drop 9 leggings", "drop 9 iron helmet",
              "drop 9 iron boots", "give kyr_farming:pumpkin_face"});
      SAME(anna.line("move armor"), "Diamond Helmet, Diamond Boots: main");  // and no pumpkin
      type_lines(anna, {"drop 9 diamond helmet", "give kyr_armor:elytra"});
      // The wings are worn, too, so with them in the pockets the line puts on again before it
      // takes off.
      CHECK(anna.line("move armor").ends_with(": armor"));
      SAME(anna.line("move armor"), "Elytra, Diamond Boots: main");
    }};

const Test way_out_of_fire{
    "who burns in their own cell digs their way out, and so does who frees a friend", [] {
      for (const bool is_friend : {false, true}) {
        Typist anna;
        type_lines(anna, {"go 0 0", "clock 0.4", "wait 1"});
        // The cell is a single column of air, closed all round with planks and with a roof at y
        // 11. In the second run ben is inside and anna stands three nodes south of it.
        for (int y = 9; y <= 11; ++y)
          for (int x = -1; x <= 1; ++x)
            for (int z = -1; z <= 1; ++z)
              if (x != 0 || z != 0 || y == 11) set_node({x, y, z}, {"kyr_core:wood"});
        if (is_friend) type_lines(anna, {"join ben", "go 0 0", "as anna", "go 0 -3"});
        // The fire is put at the feet, after everybody is in place. The next loop lets it burn
        // until half of the health is gone, and it ends only by that.
        set_node({0, 9, 0}, {"kyr_fire:eternal_fire"});
        const Player burning = find_player(is_friend ? "ben" : "anna");
        while (burning.health() > 10) anna.line("wait 0.5 0.1");
        const std::string told = anna.line("dig 0 10 -1");
        // The answer begins with what was dug, so the wounds, ben's or her own, didn't end the
        // work before it was done.
        SAME(told.starts_with("dug 1 ") ? "" : told, "");
      }
    }};

const Test shaft_beside_lava{
    "who digs down beside lava is stopped there however often they go on", [] {
      Typist anna;
      // The lava lies at y 6, one node to the side. Digging down from the ground at 8 bares it
      // with the third block.
      type_lines(anna, {"go 0 0", "set 1 6 0 kyr_core:lava_source", "give kyr_tools:pick_iron", "turn down 90"});
      // Four lines go on as if nothing had been told. The fifth still has to be refused for the
      // same reason, and no health may be lost, so asking often doesn't count as consent here.
      for (int i = 0; i < 4; ++i) anna.line("keys dig; wait 9");
      const std::string told = anna.line("keys dig; wait 9");
      SAME(contains(told, "stopped by Lava Source beside ") && find_player("anna").health() == 20 ? "" : told, "");
    }};

const Test cell_in_lava{
    "who has poured water in a lake of lava reads in their cell that it lies behind the rock, and which way saves", [] {
      Typist anna;
      // The lake is five by five nodes and four deep, within a ring of stone. The player is put
      // into the middle of it and pours out the water at once.
      for (int x = -3; x <= 3; ++x)
        for (int z = -3; z <= 3; ++z)
          for (int y = 9; y <= 12; ++y)
            set_node({x, y, z}, {std::max(std::abs(x), std::abs(z)) < 3 ? "kyr_core:lava_source" : "kyr_core:stone"});
      type_lines(anna,
          {"give kyr_buckets:bucket_water", "give kyr_tools:pick_iron", "go 0 9 0", "turn down 90; place water",
              "wait 9", "wait 9", "wait 9", "slot pickaxe"});
      const char* way = "turn down 90; dig";
      // Up and to the side the rock is thin, with lava behind it. Both lines have to name the lava
      // and the one direction that is free, which is down.
      for (const char* wall : {"turn up 90; dig", "turn east; dig"}) {
        const std::string told = anna.line(wall);
        SAME(contains(told, "Lava Source lies behind") && contains(told, way) ? "" : told, "");
      }
      std::string out;
      // Four blocks down and then east with the key held, which leads below the lake and out under
      // its rim.
      for (const char* line : {way, way, way, way, "turn east; keys dig; walk 9", "keys; wait 30"})
        out += anna.line(line);
      const Player player = find_player("anna");
      // The ring stands at x 3, so x 5 is beyond it. More than half of the health has to be left
      // as well.
      SAME(player.pos().x > 5 && player.health() > 10 ? "" : out, "");
    }};

const Test long_work_under_blows{
    "who is struck again and again while they dig obsidian stops, however little is left of it", [] {
      Typist anna;
      // The zombies start thirteen nodes away and arrive while the obsidian, which takes long even
      // with this pickaxe, is being dug. That most of the work is already done is no reason to let
      // them strike on.
      type_lines(anna,
          {"go 0 0", "clock 0.9", "give kyr_tools:pick_diamond", "set 0 9 2 kyr_core:obsidian", "turn north", "wait 1",
              "say /summon mobs_yrm:zombie 2,9,-13", "say /summon mobs_yrm:zombie -2,9,-13"});
      const std::string told = anna.line("dig obsidian");
      SAME(contains(told, "stopped by a wound") && find_player("anna").health() > 10 ? "" : told, "");
    }};

const Test begins_to_fall{
    "who begins to fall deep while they wait or shoot looks up before they hit the ground", [] {
      Typist anna;
      fill({0, 40, 0}, {0, 40, 0}, "kyr_core:stone");
      // The stone under the feet is replaced by air, so the fall begins without a step of the
      // player's own.
      type_lines(anna, {"go 0 41 0", "wait 1", "set 0 40 0 air"});
      const std::string told = anna.line("wait 9");
      // The fall starts at 40.5 and would go down to 8.5. It has to be told above y 30, within its
      // first third, while there is time to do something.
      SAME(contains(told, "stopped by a deep fall") && find_player("anna").pos().y > 30 ? "" : told, "");
    }};

const Test slides_on{
    "who has landed with wings reads how fast they slide on", [] {
      Typist anna;
      // Wings, a start from y 70, a dive to gain speed and then a flat glide, so that the landing
      // is fast but harmless.
      type_lines(anna,
          {"go 0 45 0", "give kyr_armor:elytra", "move elytra armor 3", "close", "go 0 70 0", "keys up; wait 0.7",
              "keys up jump; wait 0.3; keys up", "turn down 35; wait 1.5", "turn up 23; wait 1"});
      // Waits in steps of 0.1 s until the feet are on the ground, at y 8.5. 60 of them are the
      // most.
      for (int i = 0; i < 60 && find_player("anna").pos().y > 8.6; ++i) anna.line("wait 0.1");
      const std::string told = anna.line("look");
      // The speed has to be told although the player stands on the ground and holds no key that
      // leads there, as they would slide into whatever comes next.
      SAME(contains(told, "at (0,8.5,") && contains(told, " nodes a second, facing ") ? "" : told, "");
    }};

const Test folds_wings{
    "whose wings fold on a ledge looks up as they slide over its edge, also in the middle of a long wait", [] {
      Typist anna;
      // The ledge lies high up and far off, so the land along it is made ready in strides of 16
      // nodes, the width of a map block.
      for (int z = 64; z <= 128; z += 16) force_node({0, 40, z});
      // The ledge is nine nodes wide and reaches from z 70 to 125 at y 40. Beyond it the ground is
      // more than 30 nodes below.
      fill({-4, 40, 70}, {4, 40, 125}, "kyr_core:stone");
      type_lines(anna,
          {"go 0 45 0", "give kyr_armor:elytra", "move elytra armor 3", "close", "go 0 90 -60", "keys up; wait 0.7",
              "keys up jump; wait 0.3; keys up", "turn down 18; wait 1", "wait 2.3"});
      // Landing, sliding and the edge all lie within this one wait of ten seconds. It began in the
      // air, so the fall after the landing has to be seen as a new one.
      const std::string told = anna.line("turn up 18; wait 10");
      SAME(contains(told, "stopped by a deep fall") ? "" : told, "");
    }};

const Test end_of_world{
    "who glides against the end of the world is told of the ground there, and lands softly", [] {
      Typist anna;
      type_lines(anna,
          {"give kyr_armor:elytra", "place elytra", "go 30850 150 0", "turn east", "turn down 20",
              "keys jump; wait 0.3; keys"});
      std::string told = anna.line("wait 30");
      // At the edge of the map the flight is held up and sinks, though the wings point ahead. The
      // wait has to end with a word about the ground before it is reached.
      SAME(contains(told, "the ground, which comes near") ? "" : told, "");
      // Turning away from the edge gives room for a proper landing, and the answers are kept for
      // the failure.
      for (const char* line : {"turn west", "wait 30", "wait 30", "wait 30"}) told += anna.line(line) + "\n";
      SAME(find_player("anna").health() > 15 ? "" : told, "");
    }};

const Test falls_while_eating{
    "who eats as they are carried over an edge reads of the deep fall", [] {
      Typist anna;
      // A single stone at y 60 is all there is to stand on. The effect is given before the meal so
      // that the player is hungry enough to eat.
      type_lines(anna,
          {"set 0 60 0 kyr_core:stone", "go 0 61 0", "wait 1", "give \"kyr_farming:bread 9\"",
              "say /effect food_poisoning 30 9", "wait 9"});
      // 0.8 seconds of walking are enough to leave the one stone. The fall has begun when the meal
      // is ordered, so it has to be noticed at its start as well as during the bites.
      anna.line("turn north; keys up; wait 0.8; keys");  // and is in the air already
      const std::string told = anna.line("place bread 9");
      SAME(contains(told, "stopped by a deep fall") ? "" : told, "");
    }};

const Test falls_towards_lava{
    "who is carried over an edge above lava reads so at once, as there is a moment left for wings or a pearl", [] {
      Typist anna;
      // The lava lies at ground height below the whole way that the player could take, 32 nodes
      // under the stone.
      fill({-3, 8, -3}, {3, 8, 40}, "kyr_nether:nether_lava_source");
      type_lines(anna, {"set 0 40 0 kyr_core:stone", "go 0 41 0", "wait 1", "turn north; keys up"});
      const std::string told = anna.line("wait 9");
      // The time told begins with a 1, so the wait ends soon after the edge, and the reason names
      // the lava and not just the depth.
      SAME(contains(told, "waited 1") && contains(told, "stopped by a fall into Nether Lava") ? "" : told, "");
    }};

const Test boat_on_lava{
    "who is about to set their boat on lava reads that it would burn", [] {
      Typist anna;
      // The obsidian boat is given in place of a wooden one, as its name might suggest that lava
      // does it no harm.
      type_lines(anna, {"go 0 0", "set 0 8 2 kyr_core:lava_source", "give kyr_boats:boat_obsidian", "slot boat"});
      const std::string told = anna.line("aim lava; place");
      SAME(contains(told, "Obsidian Boat would burn on Lava Source") ? "" : told, "");
      // The refusal comes before the click, so the boat must still be the first thing in the
      // pockets.
      SAME(anna.hand().stacks("main").front().name, "kyr_boats:boat_obsidian");
    }};

const Test lava_runs_up{
    "who waits while lava runs up to them looks up before it reaches them", [] {
      Typist anna;
      // The source lies three nodes away on flat ground, and what flows from it comes nearer bit
      // by bit. The wait has to end while there is still a node between.
      type_lines(anna, {"go 0 0", "set 3 9 0 kyr_core:lava_source"});
      const std::string told = anna.line("wait 30");
      SAME(contains(told, "stopped by Flowing Lava, which runs towards you") ? "" : told, "");
      // Nine nodes to the other side are out of its reach, and full health shows that no burn came
      // first.
      anna.line("walk -9 0; wait 9");
      SAME(find_player("anna").health(), 20);
    }};

const Test down_a_slope{
    "who is carried down a steep slope looks up while they can still stop, though the ground is always near", [] {
      Typist anna;
      for (int z = 0; z <= 48; z += 16) force_node({0, 60, z});
      // Each step north lies two nodes lower, from y 60 at z 0 to y 10 at z 25. At a run the feet
      // hardly touch it. Each single drop is small, and only their sum shows that this is a deep
      // fall.
      for (int z = 0; z <= 25; ++z) fill({-2, 60 - 2 * z, z}, {2, 60 - 2 * z, z}, "kyr_core:stone");
      type_lines(anna, {"go 0 61 0", "wait 1", "turn north; keys up aux1"});
      const std::string told = anna.line("wait 9");
      SAME(contains(told, "stopped by a deep fall") && find_player("anna").health() > 10 ? "" : told, "");
    }};

const Test meal_beside_lava{
    "who eats while lava runs up to them looks up before it reaches them", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "give \"kyr_farming:bread 9\"", "say /effect food_poisoning 9 9", "wait 9",
              "set 3 9 0 kyr_core:lava_source"});
      // The meal is ordered twice. The second time the lava is already close as the line begins,
      // so it has to be noticed at once and not just between two bites.
      const std::string told = anna.line("place bread 9"), again = anna.line("place bread 9");
      SAME(contains(told, "Lava") && contains(again, "Lava") ? "" : cat(told, again), "");
      SAME(find_player("anna").health(), 20);
    }};

const Test tunnel_at_lava{
    "who begins a tunnel right before a lake of lava is told, and doesn't open it", [] {
      // With 9 the lava behind the stone is two nodes high, with 10 it is a single layer at head
      // height, which a look at the feet alone would miss.
      for (const int low : {9, 10}) {  // before the feet, or before the head alone
        Typist anna;
        // A block of stone three nodes thick stands two nodes north. The lava takes the place of
        // its middle layer, so that one node of stone at z 2 is all there is before it.
        fill({-1, 9, 2}, {1, 12, 4}, "kyr_core:stone");
        fill({-1, low, 3}, {1, 10, 3}, "kyr_core:lava_source");
        type_lines(anna, {"go 0 1", "give kyr_tools:pick_iron", "slot pickaxe", "turn north"});
        const std::string told = anna.line("keys dig; walk 30");
        SAME(contains(told, "stopped by Lava Source behind Stone") ? "" : told, "");
        // The upper of the two blocks is dug first in a tunnel. It has to be whole, as the warning
        // is worth nothing once it is open.
        SAME(node_name({0, 10, 2}), "kyr_core:stone");
      }
    }};

const Test lava_onto_burning{
    "who burns already looks up before the lava that runs onto them takes half of their health", [] {
      Typist anna;
      // Three seconds in lava set the player on fire, and then they are moved to a place where
      // another source hangs over their head. Its lava needs a while to come down to them.
      type_lines(anna,
          {"go 0 0", "set 0 9 0 kyr_nether:nether_lava_source", "wait 3", "set 0 9 0 air", "go 30 0",
              "set 30 12 0 kyr_nether:nether_lava_source"});
      std::string told;
      // The fire may end some of the waits before the lava does, so up to nine are tried until one
      // names it.
      for (int i = 0; i < 9 && !contains(told, "Lava"); ++i) told = anna.line("wait 9");
      SAME(contains(told, "stopped by Flowing Nether Lava") && find_player("anna").health() > 10 ? "" : told, "");
    }};

const Test poisoned_on_the_way{
    "who is poisoned and goes from one item to the next looks up before most of their health is gone", [] {
      Typist anna;
      type_lines(anna, {"go 0 0", "say /effect poison 60 2", "wait 0.1"});
      const char* things[] = {"diamond", "stick", "coal_lump", "iron_ingot", "emerald"};
      // The five things lie in a ring, 8 to 13 nodes from the start and about as far from each
      // other, so a single line has a long way to go.
      constexpr Pos places[] = {{0, 9, 8}, {10, 9, 8}, {10, 9, -4}, {0, 9, -12}, {-12, 9, 0}};
      for (int i = 0; i < 5; ++i) add_item(places[i], ItemStack(cat("kyr_core:", things[i])));
      const std::string told = anna.line("walk items");
      // Poison alone ends no walk to a single thing. Here the ways add up, and more than half of
      // the health must be left when the line ends.
      SAME(find_player("anna").health() > 10 ? "" : told, "");
    }};

const Test second_fall{
    "who begins to wait as they come down a step looks up when they fall deep after it", [] {
      Typist anna;
      for (int z = 0; z <= 32; z += 16) force_node({0, 40, z});
      // The floor ends at z 12, 32 nodes above the ground. The player starts in the air at y 43,
      // so the wait begins during a harmless drop of two and a half nodes.
      fill({-1, 40, -1}, {1, 40, 12}, "kyr_core:stone");
      type_lines(anna, {"go 0 43 0", "turn north", "keys up"});
      const std::string told = anna.line("wait 30");
      // That first drop mustn't be taken for the deep one, nor may it hide the one that follows
      // after some seconds of walking.
      SAME(contains(told, "stopped by a deep fall") ? "" : told, "");
    }};

const Test glides_into_low_tunnel{
    "who glides into a tunnel one node high, and lies there when the wings fold, breathes", [] {
      Typist anna;
      for (int z = 0; z <= 80; z += 16) force_node({0, 9, z});
      // The ground is at y 8 and the stone at y 10, so one node between them is left free, too low
      // to stand up in.
      fill({-3, 10, 20}, {3, 10, 60}, "kyr_core:stone");
      type_lines(anna,
          {"give kyr_armor:elytra", "place elytra", "give wex_fireworks:rocket", "go 0 20 -18", "turn north",
              "turn down 12", "keys jump; wait 0.3; keys", "wait 2", "use; wait 0.3"});
      std::string told;
      for (int i = 0; i < 4; ++i) told += anna.line("wait 9");
      const Player player = find_player("anna");
      // More than 21 in z means that the player did get under the stone. With full health, their
      // head wasn't taken to be inside it.
      SAME(player.health() == 20 && player.pos().z > 21 ? "" : cat(told, player.pos()), "");
    }};

const Test ground_comes_near{
    "who dives with wings, and looks up as they are told, lands softly, also when they have dived on at first", [] {
      // Three dives, from shallow to nearly straight down, and each once with the first warning
      // heeded and once with it ignored. That makes six runs.
      for (const char* dive : {"turn down 30", "turn down 60", "turn down 88"})
        for (const bool dives_on : {false, true}) {
          Typist anna;
          type_lines(anna,
              {"give kyr_armor:elytra", "place elytra", "give wex_fireworks:rocket", "slot rocket", "go 0 250 0",
                  "turn north", "turn up 50", "keys jump; wait 0.3; keys", "use; wait 2", "turn north", dive});
          std::string told;
          // Who dives on types a second wait after the first warning, and the advice of the later
          // answer is the one that counts, as it fits the speed reached by then.
          for (int i = 0; i < (dives_on ? 2 : 1); ++i) told = anna.line("wait 9");
          const std::string_view advice = " looks level, and lands softly";
          const std::size_t begin = told.find("turn up "), end = told.find(advice);
          CHECK(begin != told.npos && end != told.npos);
          // The line is cut out of the answer, from "turn up " to the words that promise a soft
          // landing, and typed as it stands. So the angle isn't known to the test but has to be
          // the right one.
          anna.line(told.substr(begin, end - begin));
          for (int i = 0; i < 3; ++i) told += anna.line("wait 9");
          SAME(find_player("anna").health() == 20 ? "" : cat(dive, ": ", told), "");
        }
    }};

const Test way_out_by_hand{
    "who is shut in with a zombie digs their way out through planks, though it takes some blows", [] {
      Typist anna;
      // The cell is a solid block of planks that is hollowed out by the next line to three by
      // three nodes, two high.
      fill({-2, 9, -1}, {2, 11, 3}, "kyr_core:wood");
      fill({-1, 9, 0}, {1, 10, 2}, "air");
      type_lines(anna, {"clock 0.9", "go 0 9 1", "say /summon mobs_yrm:zombie 1,9,0"});
      // Both blocks belong to one way out, and blows may end a line before they are through. The
      // line is typed up to six times and has to go on with what is left.
      for (int i = 0; i < 6; ++i) anna.line("dig 0 9 3 0 10 3");
      SAME(values(node_name({0, 9, 3}), node_name({0, 10, 3}), find_player("anna").health() > 0), "air air true");
    }};

const Test waits_on{
    "who has read that they burn and waits once more isn't stopped each second, only when half of their health is gone",
    [] {
      Typist anna;
      // Half a second close to the lava sets the player on fire, and then they are taken away from
      // it, so that the burning alone is left.
      type_lines(anna, {"go 0 0", "set 0 9 3 kyr_core:lava_source", "wait 1", "go 0 9 2.6", "wait 0.5", "go 0 9 -8"});
      CHECK(contains(anna.line("wait 30"), "stopped by a wound"));
      const std::string told = anna.line("wait 30");
      // Two endings are right: the whole thirty seconds, or a stop at exactly half of the health.
      // Any other stop would be a wound already known.
      SAME(told.starts_with("waited 30 s") || find_player("anna").health() == 10 ? "" : told, "");
    }};

const Test full_creel{
    "who fishes on with their pockets full is stopped by each new kind of catch for which they have no room", [] {
      Typist anna;
      fill({-4, 8, 2}, {4, 8, 15}, "kyr_core:water_source");
      type_lines(anna, {"go 0 0", "give kyr_fishing:fishing_rod", "turn north"});
      // 35 stacks of dirt and the rod fill all 36 slots, so each catch stays outside.
      for (int i = 0; i < 35; ++i) anna.line("give \"kyr_core:dirt 64\"");
      const std::string told = anna.line("9 slot rod; aim water; place; wait 60; place");
      // The nine rounds have to break off by themselves, as the bite and the catch would otherwise
      // be wasted again and again.
      SAME(contains(told, " appears; stopped by a find: you have no room for ") ? "" : told, "");
    }};

const Test trench_to_lava{
    "who would let lava into their own trench is asked first, and from its rim they dig freely", [] {
      for (const bool is_in_trench : {true, false}) {
        Typist anna;
        // The trench is two nodes long at y 8. Then comes one stone, and behind it two nodes of
        // lava at the same height.
        fill({0, 8, 0}, {0, 8, 1}, "air");
        set_node({0, 8, 2}, {"kyr_core:stone"});
        fill({0, 8, 3}, {0, 8, 4}, "kyr_core:lava_source");
        type_lines(anna, {"give kyr_tools:pick_diamond", is_in_trench ? "go 0 8 0" : "go 1 9 1", "wait 1"});
        // The same stone is dug from inside the trench and from its rim, one node higher. The lava
        // would run to the player's feet only in the first case, so the question has to depend on
        // where they stand.
        SAME(contains(anna.line("dig 0 8 2"), "would run onto you: type it again to dig it"), is_in_trench);
      }
    }};

const Test friend_in_danger{
    "of several friends who hear a fuse the one beside it is named", [] {
      Typist anna;
      // ben is at 140 and carl at 150, where the stalker is called up, and carl then walks on with
      // it behind him. Both may hear it, but the name told has to be that of the one who is in
      // danger.
      type_lines(anna,
          {"go 0 0", "clock 0.4", "join ben", "go 0 140", "join carl", "go 0 150", "wait 1", "say /spawn_mob stalker",
              "walk 8", "as anna"});
      CHECK(contains(anna.line("wait 60"), "hisses!\" beside carl"));
    }};

const Test far_blast{
    "a blast beside somebody dead, which a friend only hears from far away, keeps nobody from what they do", [] {
      Typist anna;
      // carl lights the TNT beside him and dies before it goes off. ben is 48 nodes from it and
      // unharmed, and anna is far from all of this.
      type_lines(anna,
          {"go 0 0", "clock 0.4", "join ben", "go 0 190", "join carl", "go 0 140", "give kyr_tnt:tnt",
              "place tnt 0 9 142", "give kyr_fire:flint_and_steel", "slot flint", "aim tnt", "place", "say /kill carl",
              "as anna"});
      // Compared as a whole: her ten seconds have to pass without a word. The blast isn't lost, as
      // ben's own next line tells of it.
      SAME(anna.line("wait 10"), "waited 10 s");
      CHECK(contains(anna.line("as ben"), "Something blows up!"));
    }};

const Test walled_in{
    "who digs through to a friend by a held key doesn't go on to beat them", [] {
      Typist anna;
      // Two blocks of earth separate the friends, who stand in line at z 0 and z 2. Once the earth
      // is gone, the held key would go on to whatever is before the hand, and that is ben.
      for (const int y : {9, 10}) set_node({0, y, 1}, {"kyr_core:dirt"});
      type_lines(anna,
          {"go 0 0", "clock 0.4", "join ben", "go 0 2", "as anna", "give kyr_tools:pick_iron", "slot pickaxe",
              "turn north", "keys dig", "wait 3"});
      const Player ben = find_player("ben");
      // ben must still stand at z 2 with all his health, so he was neither struck nor pushed back,
      // while the block at head height is gone.
      SAME(values(node_name({0, 10, 1}), node_at(ben.pos()).z, ben.health()), values("air", 2, 20));
    }};

const Test slow_mount{
    "who sits on a llama between two stalkers gets off and runs: it is too slow, also on open land", [] {
      for (int random = 0; random < 3; ++random) {
        Typist anna;
        for (const std::string& line : {cat("random ", random), std::string("clock 0.4"), std::string("go 0 0"),
                 std::string("say /spawn_mob llama:var<tamed=true>::var<owner=anna>:"), std::string("wait 0.5"),
                 std::string("aim llama; place")})
          anna.line(line);
        // Makes sure that the player really sits on the llama before the stalkers come.
        CHECK(anna.hand().player().parent());
        // One stalker stands before and one behind, each three nodes away. The walk has to decide
        // by itself to leave the llama, as its speed wouldn't be enough to get out from between
        // them.
        type_lines(
            anna, {"say /summon mobs_yrm:stalker 0,9,-3", "say /summon mobs_yrm:stalker 0,9,3", "wait 1", "walk 0 30"});
        SAME(anna.hand().player().health(), 20);
      }
    }};

const Test from_running_horse{
    "who strikes from a running horse hits whom they name, and never the horse under them", [] {
      Typist anna;
      type_lines(anna,
          {"random 3", "clock 0.4", "wait 1", "go 0 8.5 0",
              "say /spawn_mob horse:var<tamed=true>::var<owner=anna>:", "wait 0.5", "give kyr_mobitems:saddle",
              "slot saddle", "aim horse", "place", "give kyr_tools:sword_iron", "slot sword", "aim horse", "place"});
      const Object horse = anna.hand().player().parent();
      CHECK(horse);
      // The horse's health is noted before and compared at the end, so a single stray blow in any
      // of the six rides would show.
      const double health = health_of(horse);
      // Each ride goes another way and has its own zombie and pig to strike at. The horse moves on
      // while the rider aims, so its body comes between the eye and the target.
      for (const char* way : {"south", "north-west", "north", "east", "south-west", "west"})
        for (const std::string& line : {std::string("say /spawn_mob zombie:var<passive=true>:"),
                 std::string("say /spawn_mob pig"), cat("turn ", way), std::string("keys up"), std::string("wait 0.3"),
                 std::string("hit zombie"), std::string("wait 0.1"), std::string("hit pig"), std::string("keys"),
                 std::string("say /clearmobs zombie"), std::string("say /clearmobs pig")})
          anna.line(line);
      SAME(health_of(horse), health);
    }};

const Test friend_in_fight{
    "who types short lines reads at once when the friend beside them is wounded", [] {
      Typist anna;
      // The zombie is called up between anna and ben, who has been played last. Then anna types
      // on.
      type_lines(anna,
          {"clock 0.1", "go 6 0", "join ben", "go 0 0", "say /summon mobs_yrm:zombie 0,9,2", "as anna",
              "wait 0.1 0.1"});
      std::string told;
      // Each line takes a moment only, far less than a wait. The news about ben has to come with
      // one of the first twelve, and it has to name who struck him.
      for (int i = 0; i < 12 && !contains(told, "ben: health "); ++i) told = anna.line("turn down 45; dig");
      SAME(contains(told, "ben: health ") && contains(told, " of 20: Zombie") ? "" : told, "");
    }};

const Test digs_on{
    "who digs several times stops before what hisses beside them already", [] {
      Typist anna;
      type_lines(anna, {"go 0 0", "clock 0.4", "wait 1", "say /summon mobs_yrm:stalker 0,9,3", "turn north", "wait 9"});
      // After nine seconds the fuse already burns when the line is typed. The turn is harmless,
      // but of the eight rounds none may begin as if nothing were there.
      const std::string told = anna.line("turn down 90; 8 dig");
      SAME(contains(told, "stopped by what hisses beside you") ? "" : told, "");
    }};

const Test side_by_side{
    "what somebody digs or builds with a held key goes on while a friend is played, and ends where it would hurt", [] {
      // This is the block before ben's head, which the first row digs away and others have to
      // leave.
      constexpr Pos wall{0, 10, 1};
      const struct {
        // For each row: the tool given, the keys held, lines that change the land before, the
        // place to look at afterwards with the node expected there, and what ben has to read about
        // it.
        const char *tool, *keys;
        std::vector<std::string> before;
        Pos place;
        const char *node, *told;
      } rows[] = {
          {"kyr_tools:pick_iron", "turn north; keys dig", {}, wall, "air", ""},
          {"kyr_core:cobble 20", "turn down 90; keys jump place", {}, {0, 11, 0}, "kyr_core:cobble", ""},
          {"kyr_tools:pick_iron", "turn north; keys dig", {"set 0 10 2 kyr_core:lava_source"}, wall, "kyr_core:stone",
              "you let go of the keys: Lava Source beside Stone"},
          {"kyr_tools:pick_iron", "turn down 90; keys dig", {"set 0 7 0 kyr_core:lava_source"}, {0, 8, 0},
              "kyr_core:dirt_with_grass", "you let go of the keys"},
          {"kyr_tools:pick_wood", "turn north; keys dig", {"set 0 10 1 kyr_core:stone_with_diamond"}, wall,
              "kyr_core:stone_with_diamond", "you let go of the keys"},
          {"\"kyr_tools:pick_wood 1 65500\"", "turn north; keys dig", {"set 0 10 2 kyr_core:stone"}, {0, 10, 2},
              "kyr_core:stone", "you let go of the keys: an empty hand: there is no Wooden Pickaxe left in it"},
      };
      for (const auto& row : rows) {
        Typist anna;
        for (const std::string& line : {std::string("go 6 0"), std::string("join ben"), std::string("go 0 0"),
                 std::string("set 0 10 1 kyr_core:stone"), cat("give ", row.tool)})
          anna.line(line);
        // These come after the stone is set, so that a row can put something else in its place, as
        // the one with the diamond does.
        for (const std::string& line : row.before) anna.line(line);
        // anna is played for four seconds, in which ben's keys stay down. What he does in that
        // time has to go on or be ended without a line of his own.
        type_lines(anna, {row.keys, "as anna", "wait 4"});
        const std::string told = anna.line("as ben");
        SAME(values(row.keys, node_name(row.place), contains(told, row.told) ? "" : told),
            values(row.keys, row.node, ""));
      }
    }};

const Test left_walking{
    "whose friend is played walks on with a held key, but neither over an edge nor into lava", [] {
      // At 16 the path of six nodes hangs in the air and simply ends. At 8 it is level with the
      // ground, and lava lies right behind its end at z 6.
      for (const int height : {16, 8}) {
        Typist anna;
        type_lines(anna, {"go 6 0", "join ben"});
        for (int z = 0; z < 6; ++z) anna.line(cat("set 0 ", height, " ", z, " kyr_core:stone"));
        if (height == 8) anna.line("set 0 8 6 kyr_core:lava_source");
        for (const std::string& line : {cat("go 0 ", height, ".5 0"), std::string("turn north; keys up")})
          anna.line(line);
        type_lines(anna, {"as anna", "wait 4"});
        CHECK(contains(anna.line("as ben"), "you let go of the keys"));
        const Player ben = anna.hand().player();
        // The height is unchanged, so he didn't fall. A z above 3 shows that he did walk on, and
        // full health that he stopped in time.
        SAME(values(ben.pos().y, ben.pos().z > 3, ben.health()), values(height + 0.5, true, 20));
      }
    }};

const Test dog_in_shaft{
    "whose dog stands in their shaft makes room for it, builds up there, and doesn't tell it to sit", [] {
      Typist anna;
      // Up to thirty bones are offered to tame the wolf. The rest of them is dropped before the
      // cobblestones come, so that the slot can be found by its name.
      type_lines(anna,
          {"go 0 0", "clock 0.4", "wait 1", "say /summon mobs_yrm:wolf 0,9,3", "give \"kyr_mobitems:bone 60\"",
              "30 aim wolf; place", "drop", "give \"kyr_core:cobble 64\""});
      const Pos wolf = node_at(anna.hand().target().target().pos() + Vec{0, 0.1, 0});
      // Stones are set eight nodes high on all four sides of the wolf, which gives a shaft one
      // node wide with the wolf at its bottom.
      for (const Pos side : {Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}, Pos{0, 0, -1}})
        for (int up = 0; up < 8; ++up) set_node(wolf.above(up) + side, {"kyr_core:stone"});
      // The eastern side can't be dug at the bottom, so the advice has to choose another one. The
      // test expects the western one, at wolf.x - 1.
      set_node(wolf + Pos{1, 0, 0}, {"kyr_core:bedrock"});
      anna.line(cat("go ", Vec(wolf) - Vec{0, 0.5, 0}));
      // A wolf that sits is told to stand by a click, so that it can step aside later.
      if (contains(anna.line("aim wolf"), "sits")) anna.line("place");
      const std::string builds = "slot cobblestone; turn down 90; keys jump place; wait 60";
      const std::string told = anna.line(builds);
      SAME(contains(told, cat("Wolf below you: dig ", wolf.x - 1, " ")) ? "" : told, "");
      // The advice is followed, and the building is typed twice, as the wolf may need the first
      // time to move into the niche.
      for (const std::string& line : {std::string("give kyr_tools:pick_iron"), std::string("slot pickaxe"),
               cat("dig ", wolf.x - 1, " ", wolf.y, " ", wolf.z), builds, builds})
        anna.line(line);
      CHECK(anna.hand().player().pos().y > wolf.y + 5);
    }};

const Test pillar{
    "who has jumped up and built below themselves lands before they lean out, and stays on their pillar", [] {
      // The six lengths differ by a tenth of a second, so the keys are let go at different points
      // of the jump: on the way up, on the way down or on the ground.
      for (const double seconds : {3.0, 3.1, 3.2, 3.3, 3.4, 3.5}) {
        Typist anna;
        type_lines(anna, {"go 0 0", "give \"kyr_core:dirt 20\"", "slot dirt"});
        const double ground = anna.hand().player().pos().y;
        anna.line(cat("turn down 90; keys jump place; wait ", seconds, "; keys"));
        anna.line("turn north; keys sneak up; wait 1");
        // More than two nodes above the start means that the player still stands on what they
        // built. Leaning out too early, in the air, would carry them past the edge.
        SAME(values(seconds, anna.hand().player().pos().y > ground + 2), values(seconds, true));
      }
    }};

const Test fort{
    "who walls themselves in by one line stands in a closed fort, and on the ground", [] {
      // The places lie off the middle of a node in several directions, so the body reaches towards
      // other nodes. In the last two rows the line begins in the middle of a jump.
      const struct {
        const char *place, *before;
      } rows[] = {{"go 0 0", ""}, {"go -0.26 8.5 0.04", ""}, {"go 0.34 8.5 0.25", ""}, {"go -0.17 8.5 -0.34", ""},
          {"go 0 0", "keys jump; wait 0.2; "}, {"go 0.4 8.5 -0.4", "keys jump; wait 0.4; "}};
      for (const auto& [place, before] : rows) {
        Typist anna;
        type_lines(anna, {place, "give \"kyr_core:cobble 64\""});
        const std::string told = anna.line(cat(before, "place cobblestone -1 9 -1 1 11 1"));
        // The box from (-1,9,-1) to (1,11,1) has 27 nodes. Less the two in which the player
        // stands, 25 have to be cobblestone, with the roof among them.
        const int walls = count_nodes({-1, 9, -1}, {1, 11, 1}, {"kyr_core:cobble"});
        const std::string inside = cat(node_name({0, 9, 0}), " ", node_name({0, 10, 0}));
        SAME(walls == 25 && inside == "air air" ? "" : cat(place, ": ", before, told), "");
      }
    }};

const Test next_bed{
    "whose friend lies in the nearer of two beds goes round it, up to the free one", [] {
      Typist anna;
      // A ring of stone two nodes high leaves a space of three by three nodes. The two beds fill x
      // 0 and 1 next to each other and point in opposite directions, so x 2 and the row at z -1
      // are what is left to walk on.
      for (int x = -1; x <= 3; ++x)
        for (int z = -2; z <= 2; ++z)
          if (x < 0 || x > 2 || z < -1 || z > 1)
            for (const int y : {9, 10}) set_node({x, y, z}, {"kyr_core:stone"});
      type_lines(anna,
          {"clock 0.9", "set 0 9 0 kyr_beds:bed_red_bottom 0", "set 0 9 1 kyr_beds:bed_red_top 0",
              "set 1 9 1 kyr_beds:bed_red_bottom 2", "set 1 9 0 kyr_beds:bed_red_top 2", "go 2 0", "aim 1 9 0; place",
              "join ben", "go 2 0"});
      // anna sleeps in the bed at x 1, which ben meets first. He has to go round it in that narrow
      // space and lie down in the other.
      const std::string told = anna.line("walk bed; place");
      SAME(contains(told, "sleeping") ? "" : told, "");
    }};

const Test beds{
    "friends who go to bed by the same line each find one of their own", [] {
      Typist anna;
      // Three beds stand side by side before both of them. anna takes one by "walk bed; place",
      // and when ben types the same words, they have to lead him to one that is free.
      type_lines(anna,
          {"go 0 0", "clock 0.9", "give \"kyr_beds:bed_red_bottom 3\"", "turn 0 0", "place bed 0 9 2",
              "place bed 1 9 2", "place bed -1 9 2", "walk bed; place"});
      type_lines(anna, {"join ben", "go 0 0"});
      CHECK(contains(anna.line("walk bed; place"), "You're sleeping."));
    }};

const Test high_bed{
    "who comes home to a bed that reaches out over the edge of the floor goes up to it, and can sleep", [] {
      Typist anna;
      // A floor of planks lies at y 10, with one lower plank at its western end as a step. The bed
      // is placed on its last node, at x 0, and turned east, so that its other half hangs over the
      // edge.
      for (int x = -4; x <= 0; ++x) set_node({x, x < -3 ? 9 : 10, 4}, {"kyr_core:wood"});
      type_lines(anna,
          {"go -1 10.5 4", "clock 0.9", "give kyr_beds:bed_red_bottom", "turn east", "place bed 0 11 4",
              "aim bed; place", "close"});
      for (const char* line : {"walk home; place", "walk bed; place"}) {
        // The player comes from the side where the bed hangs out, six nodes east and on the
        // ground. The nearest point of the bed is out of reach from there, so the way has to lead
        // round to the step.
        anna.line("go 6 4");
        const std::string answer = anna.line(line);
        SAME(contains(answer, "You're sleeping.") ? "" : answer, "");
        anna.line("close");
      }
      // In a village they may mean another bed.
      anna.line("go 300 0");
      // 300 nodes from it the plain word for a bed may mean another one, so it has to be asked
      // first. "home" would need no such question about which bed is meant.
      const std::string question = anna.line("walk bed");
      CHECK(contains(question, "your own is ") && contains(question, "type it again to go there"));
    }};

const Test far_home{
    "who has slept far from their house since reads how far home is before they set out, and only then", [] {
      Typist anna;
      // The bed at x 3 becomes home, and the player is then moved to x 420, more than 400 nodes
      // from it.
      type_lines(anna,
          {"give kyr_beds:bed_red_bottom", "clock 0.9", "turn east", "place bed 3 9 0", "aim bed; place", "close",
              "clock 0.4", "go 420 0"});
      const std::string question = anna.line("walk home");
      CHECK(contains(question, "home, Red Bed, is 41") && contains(question, "type it again to go there"));
      // Nobody has set out yet: the first line brought the question alone.
      CHECK(anna.hand().player().pos().x > 419);
      anna.line("walk home");
      // Typed again, the line has to lead off. How far it gets before something stops it is left
      // open, as long as x is below 400.
      CHECK(anna.hand().player().pos().x < 400);
      // From 200 nodes the same line has to go without a question, and all the way.
      type_lines(anna, {"go 200 0", "walk home"});
      CHECK(anna.hand().player().pos().x < 10);
    }};

const Test in_lava{
    "who has fallen into lava, or stands where it has run, reads that they are in it and what leads out", [] {
      Typist anna;
      // In nine seconds the lava has run from its source at x 13 to the node at 12, where the
      // player is put.
      type_lines(anna, {"set 13 9 0 kyr_core:lava_source", "wait 9", "go 12 9 0"});
      CHECK(contains(anna.line("look"), "in Flowing Lava"));
      // The pool is five by five nodes and two deep, sunk into the ground, so that the player is
      // inside it and can't simply step out.
      for (int x = -2; x <= 2; ++x)
        for (int z = 4; z <= 8; ++z)
          for (const int y : {7, 8}) set_node({x, y, z}, {"kyr_core:lava_source"});
      anna.line("go 0 8 6");
      CHECK(contains(anna.line("look"), "in Lava Source"));
      // Any command typed there has to be answered with the way out first. The line it names is
      // then typed as it is, and has to save the player.
      CHECK(contains(anna.line("dig"), "you are in Lava Source, and walk 5 gets you out"));
      anna.line("walk 5");
      CHECK(anna.hand().player().health() > 0 && !contains(anna.line("look"), "in Lava Source"));
    }};

const Test two_tables{
    "who digs a crafting table takes that at which they look, not their neighbour's", [] {
      Typist anna;
      // Both tables are within reach, and the second has a stone on top of it. One is aimed at and
      // then dug by the name that fits both, so what was aimed at has to decide.
      for (const Pos table : {Pos{0, 9, 2}, Pos{2, 9, 2}}) set_node(table, {"kyr_crafting_table:crafting_table"});
      set_node({2, 10, 2}, {"kyr_core:stone"});
      type_lines(anna, {"go 0 0", "aim crafting table", "dig crafting table"});
      SAME(values(node_name({0, 9, 2}), node_name({2, 9, 2})), values("air", "kyr_crafting_table:crafting_table"));
    }};

const Test fleeing{
    "who runs from blows gets away by one line, unless they take much of their health; poison hides no blow", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "clock 0.9", "say /effect slowness 60 4", "give mobs_yrm:zombie", "turn 0 50", "place",
              "wait 60"});
      // One line has to be enough to get 40 nodes away, though the first blows fall while the
      // player sets out. At most 6 health may be lost until then.
      CHECK(contains(anna.line("walk 0 40"), "at (0,8.5,40)"));
      CHECK(anna.hand().player().health() >= 14);

      anna.hand().player().set_health(20);
      // Now poison hurts as well and takes health again and again. The zombie's blows have to be
      // told by name among those wounds and may not pass for more of the poison.
      type_lines(anna, {"go 0 -60", "say /effect poison 60 1", "say /spawn_mob zombie", "go 0 -63", "wait 3"});
      const std::string told = anna.line("walk 0 -40");
      SAME(contains(told, "Zombie") ? "" : told, "");
      CHECK(anna.hand().player().health() >= 10);

      type_lines(anna, {"say /clearmobs all", "say /effect clear", "say /effect poison 60 1"});
      anna.hand().player().set_health(20);
      anna.line("wait 3");
      // With the zombie gone the poison alone is left. A hundred nodes are long enough for it to
      // take much health, so this walk has to be broken off, with at least 8 left.
      CHECK(contains(anna.line("walk 0 100"), "stopped by a wound"));
      CHECK(anna.hand().player().health() >= 8);
    }};

const Test swarm{
    "who is ringed by tiny slimes gets away up their stairs in a line or two, though some bite", [] {
      Typist anna;
      anna.line("go 0 0");
      // Seven steps, five nodes wide, rise from z 2 to z 8. Step n is n nodes high, so the last
      // one has its top at y 15 and feet on it are in node 16.
      for (int step = 1; step <= 7; ++step)
        for (int x = -2; x <= 2; ++x)
          for (int up = 0; up < step; ++up) set_node({x, 9 + up, step + 1}, {"kyr_core:stone"});
      // The slimes are put on all eight nodes around the player, so there is no free side to start
      // from.
      for (const char* place : {"1,9,0", "-1,9,0", "0,9,1", "0,9,-1", "1,9,1", "-1,9,1", "1,9,-1", "-1,9,-1"})
        anna.line(cat("/summon mobs_yrm:slime_tiny ", place));
      type_lines(anna, {"wait 3", "wait 1", "wait 1", "walk 0 8", "walk 0 8"});
      // Two lines are the most, and the end of the stairs has to be reached exactly. A stop at
      // each small bite would need many more.
      SAME(node_at(anna.hand().player().pos()), (Pos{0, 16, 8}));
    }};

const Test blows{
    "a blow waits until the weapon is ready, so that each has its full force", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "clock 0.4", "give mobs_yrm:iron_golem", "turn 0 50", "place", "give kyr_tools:sword_stone",
              "aim golem"});
      // The two blows are typed right after each other, with no wait between. Both take the same 5
      // health, from 100 to 95 and to 90, so the second must have waited for the sword by itself.
      // A blow struck too early would take less.
      const std::string first = anna.line("hit"), second = anna.line("hit");
      CHECK(contains(first, "health 95") && contains(second, "health 90"));
    }};

// Fatigue makes the arm need far longer to be ready again. Without an enemy it is right to wait
// for it, but here the zombie would strike meanwhile, so the answer has to come early and say what
// is missing.
const Test tired{
    "whose arm is tired isn't kept waiting for it while somebody strikes them", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "clock 0.9", "say /effect fatigue 60 3", "give mobs_yrm:zombie", "turn 0 50", "place",
              "give kyr_tools:sword_wood", "slot sword", "hit zombie"});
      CHECK(contains(anna.line("hit zombie"), "until your arm has its force again"));
      CHECK(anna.hand().player().health() >= 14);
    }};

// The ghast is called up right over the archer, who looks straight up. The arrow is on its way for
// a moment only, and its hit has to be told in the same answer as the shot.
const Test close_shots{
    "who shoots somebody close above them reads that it hit", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "clock 0.4", "give kyr_bows:bow", "give \"kyr_bows:arrow 9\"", "slot bow", "turn up 90",
              "say /summon mobs_yrm:ghast 0,15,0"});
      CHECK(contains(anna.line("place 1.2"), "Ghast health 1"));
    }};

const Test narrow_escapes{
    "whom a totem saves with one heart left reads it at once, and may take the next one", [] {
      Typist anna;
      type_lines(anna, {"go 0 0", "clock 0.9", "give kyr_totems:totem", "slot totem"});
      // With a single heart's half left the next blow is deadly, and the totem in the hand is used
      // up by it. Health is higher afterwards than before, so a look at the difference alone would
      // miss that there was a blow at all.
      anna.hand().player().set_health(1);
      anna.line("say /summon mobs_yrm:zombie 0,9,2");
      const std::string told = anna.line("wait 20");
      SAME(contains(told, "stopped by a wound") && contains(told, "after a deadly blow: Zombie") ? "" : told, "");
    }};

const Test far_shots{
    "who aims at something far away hits it, though what they shoot or throw falls on its way", [] {
      const struct {
        // What is typed, how far north the crystal stands, and how high; 8 is the level of the
        // ground. Some rows change to another slot between aiming and shooting, so the aim has to
        // be right for the weapon that is used in the end.
        std::vector<const char*> lines;
        int away, height = 8;
      } rows[] = {{{"give kyr_bows:bow", "slot bow", "aim crystal", "place 1.2", "wait 2"}, 30},
          {{"give wex_weaponry:spear_iron", "slot spear", "aim crystal", "place 1.5", "wait 2"}, 25},
          {{"give kyr_bows:bow", "slot bow", "aim crystal", "place 1.2", "wait 2"}, 39, 40},  // on a pillar
          {{"give kyr_throwing:snowball", "slot snowball", "aim crystal", "use", "wait 2"}, 20},
          {{"give kyr_bows:bow", "slot 9", "aim crystal", "place bow 1.2", "wait 2"}, 30},
          {{"give kyr_bows:bow", "slot 9", "aim crystal", "slot bow", "place 1.2", "wait 2"}, 30},
          {{"give kyr_throwing:snowball", "slot 9", "aim crystal", "use snowball", "wait 2"}, 20},
          {{"give kyr_potions:harming_splash", "slot harming", "aim crystal", "use", "wait 2"}, 10}};
      for (const auto& row : rows) {
        Typist anna;
        type_lines(anna, {"go 0 0", "clock 0.4", "give \"kyr_bows:arrow 2\""});
        // The range is short, and yet what is shot has to fly on and hit.
        settings().set("active_block_range", "3");
        anna.line("wait 1");
        // Three by three nodes of obsidian lie at the crystal's height. In the row with 40 that is
        // a platform high in the air.
        for (int x = -1; x <= 1; ++x)
          for (int z = -1; z <= 1; ++z) set_node({x, row.height, row.away + z}, {"kyr_core:obsidian"});
        add_entity(Pos{0, row.height, row.away}, "kyr_end:crystal");
        std::string told;
        for (const char* line : row.lines) told += anna.line(line) + "\n";
        // The crystal blows up when it is hit, which can be told from afar and doesn't depend on
        // finding the arrow.
        SAME(contains(told, "Something blows up!") ? "" : told, "");
      }
    }};

const Test thrown_in_tunnel{
    "who throws a potion in a low tunnel hits who stands there, and not the ceiling above their own head", [] {
      Typist anna;
      anna.line("go 0 0");
      // The tunnel is one node wide and two high, with its ceiling at y 11. A throw that rises as
      // on open land would burst right there, beside the one who threw it.
      for (int z = -1; z <= 12; ++z)
        for (const Pos wall : {Pos{-1, 9, z}, Pos{-1, 10, z}, Pos{1, 9, z}, Pos{1, 10, z}, Pos{0, 11, z}})
          set_node(wall, {"kyr_core:stone"});
      const Object golem = add_entity({0, 8.5, 7}, "mobs_yrm:iron_golem");
      anna.line("wait 0.2");
      type_lines(anna, {"give kyr_potions:harming_splash", "slot harming", "aim golem", "use", "wait 1"});
      // The golem has 100 health when it is whole, so anything less shows that the potion reached
      // it. The thrower must not have been touched by it.
      CHECK(engine::health_of(golem) < 100);
      SAME(anna.hand().player().health(), 20);
    }};

const Test windows{
    "a window keeps the hand from what stands behind it, and nobody breaks it to get there", [] {
      Typist anna;
      anna.hand().go({0, 8.5, 0}).turn(0, 0);
      // The window is three nodes wide and two high, right before the player. The chest and the
      // pig behind it are near enough to be reached if it weren't there.
      for (int x = -1; x <= 1; ++x)
        for (int y = 9; y <= 10; ++y) set_node({x, y, 1}, {"kyr_core:glass"});
      set_node({0, 9, 2}, {"kyr_chests:chest"});
      add_entity({1, 8.5, 2}, "mobs_yrm:pig");
      anna.line("wait 0.2");
      SAME(anna.line("aim chest"), "looks at Chest, 2 ahead, behind Glass");
      SAME(anna.line("place"), "nothing changes; your hand is empty");
      CHECK(contains(anna.line("hit pig"), "ahead, behind Glass"));
      // To dig is different from a click: the chest has to be dug, but round the glass, which the
      // last check finds unbroken.
      CHECK(contains(anna.line("dig chest"), "dug Chest"));
      SAME(node_name({0, 9, 1}), "kyr_core:glass");
    }};

const Test unpaid{
    "who presses a button reads what came of it, also when nothing changes", [] {
      Typist anna;
      anna.hand().go({0, 8.5, 0}).turn(0, 0);
      set_node({0, 9, 2}, {"kyr_enchanting:table"});
      type_lines(anna, {"wait 0.2", "give \"kyr_books:book 2\"", "aim enchanting table", "place"});
      // Two books are given and the table takes one, so the answer has to tell of both the one
      // that went in and the one that didn't.
      CHECK(contains(anna.line("move book item"), "Book: enchanting_item; there is no room for the rest"));
      // The button for the first offer does nothing here, as there is nothing to pay with. An
      // answer that only repeated the form would leave that to be guessed.
      SAME(anna.line("press 1"), "nothing changes on the form");
      type_lines(anna, {"move all", "give kyr_tools:sword_iron", "give kyr_tools:sword_iron"});
      // The same holds for two swords that lie in different slots, and not just for one stack.
      CHECK(contains(anna.line("move sword"), "there is no room for the rest"));

      anna.line("close");
      set_node({0, 9, 2}, {"kyr_anvils:anvil"});
      type_lines(anna, {"aim anvil", "place", "move sword input 1"});
      // On the anvil a button carries a text, and the new name has to show at once in the list
      // with the result.
      CHECK(contains(anna.line("press name Fang"), "1: Fang"));
    }};

const Test riding{
    "an archer on horseback shoots past the horse, and a click gets off", [] {
      Typist anna;
      // Forty ears of wheat and forty clicks are there to tame the horse, and a saddle comes after
      // that. An empty slot is chosen before the last click, so that it means to mount.
      type_lines(anna,
          {"go 0 0", "clock 0.4", "give mobs_yrm:horse", "turn 0 50", "place", "give \"kyr_farming:wheat_item 40\"",
              "40 aim horse; place", "give kyr_mobitems:saddle", "slot saddle", "aim horse", "place", "slot 9",
              "aim horse", "place", "give kyr_bows:bow", "give \"kyr_bows:arrow 4\""});
      anna.line("slot bow");
      const std::string shot = anna.line("place 1.2");
      // The horse's head is in the way of the shot. The rider must still sit there and the horse
      // must not be hurt.
      CHECK(anna.hand().player().parent() && !contains(shot, "Horse health"));
      // Under a rider, aiming at the horse and clicking has to mean getting off, although the
      // horse is far too near for an ordinary aim.
      CHECK(contains(anna.line("aim horse; place"), "you get off: Horse"));
    }};

const Test arrows{
    "whatever lies about, one reads of the pig behind it, and arrows are told together", [] {
      Typist anna;
      // Eight arrows are shot into the ground a little ahead, and the pig is set nine nodes away,
      // beyond them.
      type_lines(
          anna, {"go 0 0", "turn 0 30", "give kyr_bows:bow", "give \"kyr_bows:arrow 8\"", "8 place 1", "turn 0 0"});
      add_entity(anna.hand().player().pos() + Vec{0, 0, 9}, "mobs_yrm:pig");
      const std::string seen = anna.line("look");
      // Eight lines for eight arrows would push the pig out of the list, so they have to be
      // counted in one.
      CHECK(contains(seen, "(8 of them)") && contains(seen, "Pig, 9 ahead"));
      for (const std::string thing : {"apple", "clay_lump", "coal_lump", "diamond", "emerald", "flint"}) {
        anna.line("give kyr_core:" + thing);
        anna.line("drop");
      }
      // Six different things lie about now, which can't be told together like the arrows. The pig
      // still has to be named among them.
      CHECK(contains(anna.line("look"), "Pig, "));
    }};

const Test arrows_too{
    "who picks up all items gets the arrows that stick in the ground, too", [] {
      // Arrows that stick in the ground are no items that lie there, so the search for items has
      // to know them as well. All three have to be back in the pockets.
      Typist anna;
      type_lines(anna,
          {"go 0 0", "turn 0 20", "give kyr_bows:bow", "give \"kyr_bows:arrow 3\"", "3 place 1", "walk items",
              "wait 1"});
      SAME(contains(anna.line("stacks"), "3 Arrow") ? "" : anna.line("stacks"), "");
    }};

const Test eating{
    "place 2 eats, a bow needs it too, and a blow tells how hurt its target is", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.go(0, 0);
      type_lines(anna, {"give kyr_core:apple 2", "give kyr_bows:bow", "give kyr_bows:arrow 2", "give mobs_yrm:pig"});
      // Hunger is set to 10 so that there is room for the meal. One apple of the two raises it to
      // 14, and the other is left in the hand.
      kyr_hunger::set_hunger(anna.player(), 10);
      const std::string meal = anna.line("place 2");
      CHECK(contains(meal, "in the hand: Apple") && contains(meal, "hunger 14"));
      anna.line("slot 2");
      anna.line("turn up 60");
      anna.line("place 1.5");
      // The drawn bow has used one of the two arrows, so the stack in the third slot is told
      // without a number.
      CHECK(contains(anna.line("stacks"), "main 3: Arrow "));

      type_lines(anna, {"slot 4", "turn north", "turn 0 50", "place", "aim pig"});
      // The blow with the hand takes one health from the pig, and its new health has to stand in
      // the answer.
      CHECK(contains(anna.line("hit"), "Pig health 9"));
    }};

const Test meal_in_cart{
    "who sits in a cart eats before a door or a chest as on foot, and opens neither", [] {
      Typist anna;
      // The cart stands on a rail one node north. The door and the chest are three nodes away,
      // near enough to be opened by the key that also eats.
      type_lines(anna,
          {"go 0 0", "set 0 9 1 kyr_minecarts:rail_v2", "give kyr_minecarts:minecart", "aim rail; place",
              "aim minecart; place", "give \"kyr_farming:bread 2\"", "set 0 9 3 kyr_doors:wooden_door_b_1",
              "set 0 10 3 kyr_doors:wooden_door_t_1", "set 3 9 0 kyr_chests:chest"});
      const Player player = anna.hand().player();
      for (const char* what : {"door", "chest"}) {
        // Hunger is set back to 10 before each meal, so that 15 has to be reached by the one bread
        // eaten then.
        kyr_hunger::set_hunger(player, 10);
        const std::string told = anna.line(cat("aim ", what, "; place bread 2"));
        SAME(contains(told, "hunger 15") ? "" : told, "");
        anna.line("wait 3");
      }
      // The player still sits in the cart, no form has opened and the door is the same node as
      // before: the key did nothing but feed them.
      CHECK(player.parent() && anna.hand().form_name().empty() && node_name({0, 9, 3}) == "kyr_doors:wooden_door_b_1");
    }};

const Test friends_at_home{
    "who comes back into their world sees at once what stands around them", [] {
      TestFolder folder;
      // The world is kept in a folder, as it has to be there again after the restart. Errors are
      // passed on so that one in the game fails the test.
      Game game(
          GameOptions{.game = "tarnwick", .world = folder, .settings = {{"mg_name", "flat"}}, .pass_errors_on = true});
      Person person(game);
      person.line("join anna");
      person.line("go 8 8");
      // Nine cats stand in three rows of three, up to 18 nodes from the player on either axis, and
      // so in several blocks of the map.
      for (const int x : {-10, 8, 26})
        for (const int z : {-10, 8, 26}) add_entity({1.0 * x, 8.5, 1.0 * z}, "mobs_yrm:cat");
      person.line("wait 1");
      person.line("restart");
      person.line("join anna");
      // Split at "Cat", a text with nine cats falls into ten parts. There is no wait after the
      // second join, so all of them have to be there with the first line.
      SAME(split(person.line("objects 40"), "Cat").size(), 10);
    }};

const Test tour{
    "who is stopped between two far places and repeats their line goes on to the second one, and then begins anew", [] {
      // The day is written as a fraction, so 17.73 hours are about 0.739. At a time speed of 72 an
      // hour of the game takes 50 seconds, and 18:00 is 13.5 seconds away, which falls into the
      // second, long walk.
      constexpr double before_dusk = 17.73 / 24;
      Typist anna;
      settings().set("time_speed", 72);
      settings().set("mobs_spawn", "false");
      set_time_of_day(before_dusk);
      anna.hand().go(0, 0);
      const std::string first = anna.line("walk 0 30; walk 0 -200");
      SAME(contains(first, "stopped by dusk") ? "" : first, "");
      // An empty line repeats the one before. Its first place has been reached already, so it has
      // to go on to the second and not back to z 30.
      const std::string rest = anna.line("");
      SAME(rest.starts_with("at (0,8.5,-200)") ? "" : rest, "");
      // Another line comes between, and it is noon again. Now the same words are a new tour, and
      // it has to begin at the first place.
      anna.line("look");
      set_time_of_day(0.5);
      const std::string again = anna.line("walk 0 30; walk 0 -200");
      SAME(again.starts_with("at (0,8.5,30)") ? "" : again, "");
    }};

}  // namespace
}  // namespace tarnwick
