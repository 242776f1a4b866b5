// Walking, looking and building by typed lines, over land with its dangers.
#include <cmath>
#include <functional>
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/testing/fill.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "engine/terminal/person.h"
#include "engine/testing/test_folder.h"
#include "engine/testing/type_lines.h"
#include "kyr_spawn/kyr_spawn.h"
#include "tarnwick.h"
#include "testing/flat_land.h"

namespace tarnwick {
namespace {

// Grass at the height 8 for as far as one sees; anna stands at (0,8.5,0) and looks to the north.
struct Plain {
  Game game{GameOptions{
      .game = "tarnwick",
      .settings = {{"mg_name", "flat"}, {"kyr_superflat_classic", "true"}, {"active_block_range", "2"},
          {"time_speed", "0"}},
      .pass_errors_on = true,
  }};
  Hand anna{game, "anna"};

  Plain() {
    set_time_of_day(0.5);
    start();
  }
  void start() {
    anna.go(0, 0).turn(0, 0);
    anna.wait(0.2);
  }
  std::string line(const std::string& typed) {
    try {
      return anna.line(typed);
    } catch (const std::runtime_error& error) {
      return cat("can't: ", error.what());
    }
  }
  double health() { return anna.player().health(); }
  void wait_for_breath(double left) {  // as they stay under water
    while (anna.player().breath() > left) anna.wait(0.1);
  }
};

constexpr Name air = "air", stone = "kyr_core:stone", lava = "kyr_core:lava_source";

void go_below_covered_stairs(Plain& plain) {
  fill({-2, -14, -2}, {2, 7, 24}, stone);
  for (int up = 0; up < 19; ++up) fill({0, up - 10, up}, {0, up - 6, up}, air);
  plain.anna.go({0, -10.5, 0}).wait(0.2);
}

const Test narrow_step{
    "whose way to a portal turns on a single step doesn't run over that step", [] {
      Plain plain;
      fill({0, 9, 0}, {0, 9, 5}, stone);
      for (const int x : {-1, 2}) fill({x, 10, 3}, {x, 14, 3}, "kyr_core:obsidian");
      for (const int y : {10, 14}) fill({0, y, 3}, {1, y, 3}, "kyr_core:obsidian");
      fill({0, 11, 3}, {1, 13, 3}, "kyr_portals:portal");
      for (const int z : {2, 4}) set_node({1, 10, z}, {"kyr_core:obsidian"});
      plain.anna.go({3, 8.5, 0}).wait(0.2);
      plain.line("walk portal");
      SAME(node_name(node_at(plain.anna.player().pos() + Vec{0, 0.1, 0})), "kyr_portals:portal");
    }};

const Test shared_portal{
    "who walks to a portal in whose one half a friend stands gets into the other", [] {
      Plain plain;
      fill({-1, 8, 5}, {2, 8, 5}, "kyr_core:obsidian");
      for (const int x : {-1, 2}) fill({x, 9, 5}, {x, 12, 5}, "kyr_core:obsidian");
      fill({0, 12, 5}, {1, 12, 5}, "kyr_core:obsidian");
      fill({0, 9, 5}, {1, 11, 5}, "kyr_portals:portal");
      Hand ben(plain.game, "ben");
      ben.go({0, 8.5, 5}).wait(0.2);
      plain.line("walk portal");
      SAME(node_at(plain.anna.player().pos() + Vec{0, 0.1, 0}), (Pos{1, 9, 5}));
    }};

const Test walled_portal{
    "who goes to a portal that is walled in reads what is in the way, and not to walk into it", [] {
      Plain plain;
      fill({-1, 8, 2}, {2, 12, 4}, "kyr_core:obsidian");
      fill({0, 9, 2}, {1, 11, 2}, "kyr_core:cobble");
      fill({0, 9, 3}, {1, 11, 3}, air);  // obsidian that goes puts out a portal beside it
      fill({0, 9, 3}, {1, 11, 3}, "kyr_portals:portal");
      const std::string told = plain.line("walk 0 9 3");
      SAME(contains(told, "Cobblestone at (") && contains(told, " is in the way") ? "" : told, "");
    }};

const Test full_portal{
    "who finds a friend in either half of a portal reads who keeps them out of it", [] {
      Plain plain;
      for (const int x : {-1, 0, 1, 2}) fill({x, 8, 5}, {x, 12, 5}, "kyr_core:obsidian");
      fill({0, 9, 5}, {1, 11, 5}, air);
      plain.anna.go({0, 8.5, 2});
      type_lines(plain, {"give kyr_fire:flint_and_steel", "aim 0 8 5", "place"});
      Hand ben(plain.game, "ben"), carl(plain.game, "carl");
      ben.go({0, 8.5, 5});
      carl.go({1, 8.5, 5});
      plain.anna.go({1, 8.5, -3}).wait(0.1);
      const std::string told = plain.line("walk portal");
      SAME(contains(told, "; carl stands there") ? "" : told, "");
    }};

const Test past_bamboo{
    "who has jumped up beside a bamboo, behind which they can't go on, walks back down", [] {
      Plain plain;
      fill({0, 9, 0}, {1, 9, 0}, "kyr_core:dirt");
      fill({0, 10, 0}, {0, 12, 0}, "kyr_bamboo:bamboo");
      fill({1, 9, 1}, {1, 11, 1}, "kyr_core:jungleleaves");
      plain.anna.go({0.19, 8.5, 1}).turn(180, 0).wait(0.2);
      plain.line("keys up jump");
      plain.line("wait 0.7");
      plain.line("keys");
      CHECK(plain.anna.player().pos().y > 9);
      CHECK(contains(plain.line("walk 6 0"), "at (6,8.5,0)"));
    }};

const Test dark_cave{
    "who shoots out of a dark corner of a cave has a name, and can be aimed at", [] {
      Plain plain;
      fill({-3, 8, -3}, {3, 13, 15}, stone);
      fill({-2, 9, -2}, {2, 12, 14}, air);
      plain.anna.wait(1);
      add_entity({1, 8.5, 12}, "mobs_yrm:skeleton");
      CHECK(contains(plain.line("look"), "Skeleton, 12 ahead"));
      CHECK(contains(plain.line("aim skeleton"), "Skeleton"));
    }};

const Test upside_down{
    "who looks at the body of a cow that hangs upside down sees the cow there", [] {
      Plain plain;
      ItemStack tag("kyr_mobs:nametag");
      tag.meta().set("name", "Brillowmarch");
      const Object cow = add_entity({0, 8.5, 3}, "mobs_yrm:cow");
      plain.anna.holds(tag).aim(cow).place();
      plain.anna.wait(0.1);
      type_lines(plain, {"turn north", "turn down 20"});
      const std::string told = plain.line("look");
      SAME(contains(told, "aims at Cow") ? "" : told, "");
    }};

const Test shot_at_button{
    "who names the place of a button far off in a dark room looks there, and presses it by an arrow", [] {
      Plain plain;
      fill({-2, 8, -2}, {2, 13, 17}, stone);
      fill({-1, 9, -1}, {1, 12, 16}, air);
      set_node({0, 11, 16}, {"corvels_button:button_wood_off", 4});
      type_lines(plain, {"go 0 8.5 0", "give kyr_bows:bow", "give kyr_bows:arrow", "slot bow"});
      SAME(plain.line("aim 0 11 16"), "looks at Oak Button, 16 ahead, out of reach");
      type_lines(plain, {"place 1.2", "wait 1"});
      SAME(node_name({0, 11, 16}), "corvels_button:button_wood_on");
    }};

const Test behind_door{
    "who stands in a doorway isn't struck once somebody has closed the door", [] {
      Plain plain;
      fill({-3, 9, 3}, {3, 12, 3}, stone);
      fill({0, 9, 3}, {0, 10, 3}, air);
      plain.anna.holds("kyr_doors:wooden_door");
      plain.line("place 0 9 3");
      Hand ben(plain.game, "ben");
      ben.go({-1.5, 8.5, 1}).aim({0, 9, 3}).place();
      const Object zombie = add_entity({0.2, 8.5, 3}, "mobs_yrm:zombie");
      CHECK(contains(plain.line(cat("walk object ", zombie.id())), "aims at Zombie"));
      SAME(plain.line("hit"), "Zombie health 19");
      ben.aim({0, 9, 3}).place();
      CHECK(!contains(plain.line("hit"), "health"));
    }};

const Test windfall{
    "who digs by name picks up all that lies there from the harvest before", [] {
      Plain plain;
      int all = 0;
      for (int x = -8; x <= 8; x += 4)
        for (int z = -8; z <= 8; z += 4, ++all) add_item({1.0 * x, 9, 1.0 * z}, ItemStack("kyr_farming:carrot_item"));
      plain.line("dig carrot");
      int carried = 0;
      for (const ItemStack& stack : plain.anna.stacks("main")) carried += stack.count;
      SAME(carried, all);
    }};

const Test diamond{
    "who tunnels with a pickaxe of stone stops before a diamond, which it would spoil", [] {
      Plain plain;
      fill({0, 9, 3}, {0, 10, 7}, stone);
      fill({0, 9, 5}, {0, 10, 5}, "kyr_core:stone_with_diamond");
      type_lines(plain, {"give kyr_tools:pick_stone", "turn north", "keys dig"});
      for (const char* line : {"walk 8", "wait 20", "walk 8"}) {
        const std::string told = plain.line(line);
        plain.line("keys dig");  // and who begins with it
        SAME(contains(told, "stopped by Diamond Ore, which would drop nothing") ? "" : told, "");
      }
      SAME(node_name({0, 9, 5}), "kyr_core:stone_with_diamond");
      type_lines(plain, {"wait 1", "turn south 0"});
      SAME(plain.line("wait 2"), "waited 2 s");
      fill({-1, 9, 4}, {-4, 10, 4}, stone);
      type_lines(plain, {"turn west", "walk 3"});  // the key is still down
      SAME(node_at(plain.anna.player().pos()).x, -3);
      type_lines(plain, {"walk 0 4", "turn north"});
      plain.line("keys");
      CHECK(contains(plain.line("dig"), "dug Diamond Ore"));
    }};

const Test shore{
    "who names a place on land from their boat is told to get off first", [] {
      Plain plain;
      for (int x = 0; x <= 70; x += 16) force_node({x, 8, 0});
      fill({3, 8, -6}, {70, 8, 6}, "kyr_core:water_source");
      fill({0, 8, -1}, {3, 8, 1}, "kyr_core:water_source");  // a bay
      plain.anna.go(6, 8);
      type_lines(plain, {"give kyr_boats:boat", "aim 6 8 5", "place", "aim boat", "place"});
      for (const char* from : {"walk 6 5", "walk 67 2"}) {
        plain.line(from);
        const std::string told = plain.line("walk -30 20");
        SAME(contains(told, "stopped by the shore: get off first") ? "" : told, "");
      }
      fill({30, 8, -6}, {34, 8, 6}, "kyr_core:ice");
      for (const int depth : {1, 2}) {
        fill({3, 9 - depth, -6}, {29, 8, 6}, "kyr_core:water_source");
        if (depth > 1) fill({30, 7, -6}, {34, 7, 6}, "kyr_core:water_source");
        type_lines(plain, {"walk 28 0", "turn 270 0", "walk 5"});
        const std::string told = plain.line("walk 100 0");
        SAME(contains(told, "stopped by Ice: get off first; a boat placed on it glides there") ? "" : told, "");
      }
    }};

const Test in_passing{
    "who has walked past the gap in a wall goes back to what stands behind it", [] {
      Plain plain;
      fill({2, 9, 2}, {2, 12, 30}, stone);
      fill({2, 9, -30}, {2, 12, -2}, stone);
      set_node({9, 9, 0}, {"kyr_chests:chest"});
      plain.line("walk 0 -9");
      plain.line("walk 0 12");
      CHECK(contains(plain.line("walk chest"), "aims at Chest at (9,9,0)"));
    }};

const Test opened{
    "who has opened a chest goes back to it another day, from far away, though others stand nearer", [] {
      const TestFolder folder;
      Game game(GameOptions{
          .game = "tarnwick",
          .world = folder / "world",
          .settings = {{"mg_name", "flat"}, {"kyr_superflat_classic", "true"}},
      });
      Hand anna(game);
      type_lines(anna,
          {"join anna", "go 0 0", "clock 0.4", "set 0 9 2 kyr_chests:chest", "set 0 9 -2 kyr_chests:chest", "aim 0 9 2",
              "place", "close", "walk 150 0", "restart", "join anna"});
      Person person(game);
      person.line("as anna");
      const std::string far = person.line("walk chest; say hello");
      SAME(contains(far, "150 away, at (0,9,2): type it again to go there") && !contains(far, "hello") ? "" : far, "");
      const std::string told = anna.line("walk chest");
      SAME(contains(told, "aims at Chest at (0,9,2)") ? "" : told, "");
      CHECK(contains(anna.line("place"), "form"));
      type_lines(anna, {"close", "go 1200 0"});
      const std::string refusal = person.line("walk chest");  // and no offer of a way that is too long
      SAME(contains(refusal, "leads a part of the way") ? "" : refusal, "");
    }};

const Test behind_own_door{
    "who stands before the shut door of their house means the table in there, and none far off in the open", [] {
      Plain plain;
      fill({-3, 9, 2}, {3, 12, 8}, stone);
      fill({-2, 9, 3}, {2, 11, 7}, air);
      set_node({2, 9, 6}, {"kyr_crafting_table:crafting_table"});
      fill({-22, 9, -9}, {-22, 9, -9}, "kyr_crafting_table:crafting_table");
      plain.anna.go({0, 8.5, 4}).wait(0.2);
      type_lines(plain, {"walk crafting table", "place", "close"});
      fill({0, 9, 2}, {0, 10, 2}, air);
      plain.anna.go({0, 8.5, 1}).holds("kyr_doors:wooden_door");
      type_lines(plain, {"turn north", "place 0 9 2", "go 0 8.5 -1"});
      const std::string told = plain.line("walk crafting table");
      SAME(contains(told, "the closed Oak Door at (0,9,2) is in the way") ? "" : told, "");
    }};

const Test back_way{
    "who is in their hall under the land reads of its shut door, and isn't led out through the mine", [] {
      Plain plain;
      constexpr int floor = -6, up = 15, mine = 25;
      fill({-mine - 1, floor - 2, -mine - 1}, {4, 7, 4 + up}, stone);
      fill({-2, floor, -2}, {2, floor + 2, 2}, air);
      fill({0, floor, 3}, {0, floor + 1, 3}, air);
      fill({-mine, floor, 0}, {-3, floor + 1, 0}, air);
      fill({-mine, floor, -mine}, {-mine, floor + 1, 0}, air);
      fill({-mine, floor, -mine}, {0, floor + 1, -mine}, air);
      for (int step = 0; step <= up; ++step)
        for (const int begin : {4, -mine})
          fill({0, floor + step, begin + step}, {0, floor + step + 2, begin + step}, air);
      plain.anna.go({0, floor - 0.5, 1}).holds("kyr_doors:wooden_door");
      type_lines(plain, {"turn north", "place 0 -6 3", "go 0 -6.5 0"});
      const std::string told = plain.line("walk 0 12 5");
      SAME(contains(told, "the closed Oak Door at (0,-6,3) is in the way") ? "" : told, "");
    }};

const Test asked_behind{
    "who is asked a question behind what they have done reads what to type again", [] {
      Plain plain;
      set_node({0, 9, 2}, {"kyr_chests:chest"});
      Person ben(plain.game);
      type_lines(ben, {"join ben", "go 0 0", "walk chest", "place", "close", "go 150 0"});
      const std::string told = ben.line("dig 151 8 0; walk chest");
      SAME(contains(told, ": type \"walk chest\" again to go there") ? "" : told, "");
      ben.line("walk chest");
      CHECK(ben.hand().player().pos().x < 140);
    }};

const Test agreed_once{
    "who was asked before the long way to their chest, and is stopped on it, isn't asked again", [] {
      Plain plain;
      set_node({0, 9, 2}, {"kyr_chests:chest"});
      type_lines(plain, {"walk chest", "place", "close", "go 150 0"});
      fill({149, 9, -1}, {151, 11, 1}, stone);
      fill({150, 9, 0}, {150, 10, 0}, air);
      CHECK(contains(plain.line("walk chest"), "type it again to go there"));
      for (int i = 0; i < 2; ++i) {
        const std::string told = plain.line("walk chest");
        SAME(contains(told, "Stone at (149,") ? "" : told, "");
        plain.line("turn left 9");
      }
    }};

const Test room_under_water{
    "a diver gets into their dry room on the bottom by its open door, and doesn't end on its roof", [] {
      Plain plain;
      fill({-5, 9, -2}, {5, 18, 11}, stone);
      fill({-4, 9, -1}, {4, 18, 10}, "kyr_core:water_source");
      fill({-2, 11, 5}, {2, 14, 9}, "kyr_core:glass");
      fill({-1, 12, 6}, {1, 13, 8}, air);
      set_node({0, 12, 5}, {"kyr_doors:wooden_door_b_2", 3});
      set_node({0, 13, 5}, {"kyr_doors:wooden_door_t_2", 3});
      plain.anna.go({0, 13, 2});
      const std::string told = plain.line("walk 0 12 7");
      SAME(contains(told, "at (0,11.5,7)") ? "" : told, "");
    }};

const Test far_room_under_water{
    "who swims on the bottom with almost all their breath goes straight to a dry room as far as that lasts", [] {
      Plain plain;
      fill({-2, 8, -2}, {2, 40, 21}, stone);
      fill({-1, 9, -1}, {1, 39, 20}, "kyr_core:water_source");
      fill({-1, 40, -1}, {1, 40, 20}, air);
      fill({-1, 9, 16}, {1, 12, 20}, "kyr_core:glass");
      fill({0, 9, 17}, {0, 11, 19}, air);
      set_node({0, 9, 16}, {"kyr_doors:wooden_door_b_2", 3});
      set_node({0, 10, 16}, {"kyr_doors:wooden_door_t_2", 3});
      plain.anna.go({0, 8.5, 0});
      plain.line("keys sneak");
      plain.wait_for_breath(9);
      plain.line("keys");
      const std::string told = plain.line("walk 0 9 18");
      SAME(contains(told, "at (0,8.5,18)") ? "" : told, "");
    }};

// Below a lid, with a room at one end and two open doors on the way there.
struct ShutSea : Plain {
  ShutSea() {
    force_node({0, 8, 71});
    fill({-3, 8, -3}, {3, 25, 71}, stone);
    fill({-2, 9, -2}, {2, 24, 70}, "kyr_core:water_source");
    fill({-2, 9, 64}, {2, 12, 70}, "kyr_core:glass");
    fill({-1, 9, 65}, {1, 11, 69}, air);
    for (const int z : {22, 43, 64}) {
      set_node({0, 9, z}, {"kyr_doors:wooden_door_b_2", 3});
      set_node({0, 10, z}, {"kyr_doors:wooden_door_t_2", 3});
    }
  }
};

const Test doors_on_bottom{
    "who walks home from far off below closed ice swims from one door with air to the next, and not up to the ice", [] {
      ShutSea sea;
      sea.anna.go({0, 8.5, 0}).wait(3, 0.1);
      const std::string told = sea.line("walk 0 9 67");
      SAME(contains(told, "at (0,8.5,67)") ? "" : told, "");
      SAME(sea.anna.player().health(), 20);
    }};

const Test bed_in_sea_room{
    "who names the place of their bed in their room on the bottom of the sea stays in there", [] {
      ShutSea sea;
      fill({-2, 25, -2}, {2, 25, 70}, "kyr_core:water_source");
      fill({-1, 11, 65}, {1, 11, 69}, "kyr_core:glass");
      set_node({1, 9, 68}, {"kyr_core:stone"});
      sea.anna.go({0, 8.5, 67}).wait(0.2);
      const std::string told = sea.line("walk 1 68");
      SAME(sea.anna.player().pos().z > 65 && contains(told, "Stone at (1,9,68) is in the way") ? "" : told, "");
    }};

const Test low_lintel{
    "who floats half a node above the floor before their open door under water swims in below its lintel", [] {
      ShutSea sea;
      sea.anna.go({0, 9, 62}).turn(0, 0);
      sea.line("aim door; place");
      const std::string told = sea.line("walk 4");
      SAME(told.starts_with("at (0,8.5,66)") ? "" : told, "");
    }};

const Test door_in_hollow{
    "who dives with the sneak key held gets into the door for air that stands a step below the sea floor beside it",
    [] {
      ShutSea sea;
      fill({-2, 25, -2}, {2, 25, 70}, "kyr_core:water_source");
      fill({-2, 9, 44}, {2, 9, 46}, "kyr_core:gravel");
      set_node({0, 9, 43}, {"kyr_doors:wooden_door_b_1", 1});
      set_node({0, 10, 43}, {"kyr_doors:wooden_door_t_1", 1});
      sea.anna.go({0, 25.3, 43});
      sea.line("keys sneak");
      const std::string told = sea.line("walk 0 9 43");
      SAME(distance(sea.anna.player().pos(), {0, 8.5, 43}) < 0.4 ? "" : told, "");
    }};

const Test shaft_below_door{
    "who dives for a rung below the door for air in the sea floor gets in, and out again up to the waves", [] {
      Plain plain;
      fill({-8, -2, -8}, {8, 9, 8}, stone);
      fill({-7, 10, -7}, {7, 20, 7}, "kyr_core:water_source");
      fill({0, -1, 0}, {0, 9, 0}, air);
      for (int y = -1; y <= 9; ++y) set_node({0, y, 0}, {"kyr_core:ladder", 2});
      set_node({0, 10, 0}, {"kyr_doors:wooden_door_b_1"});
      set_node({0, 11, 0}, {"kyr_doors:wooden_door_t_1"});
      for (const Pos goal : {Pos{0, 10, 0}, {0, 5, 0}}) {
        plain.anna.go({-5, 15, 4}).wait(0.1);
        type_lines(plain, {"keys sneak", "wait 1"});
        const std::string told = plain.line(cat("walk 0 ", goal.y, " 0"));
        type_lines(plain, {"keys", "wait 3"});
        const Player anna = plain.anna.player();
        SAME(values(goal, distance(anna.pos(), Vec(goal)) < 1.6 && anna.breath() == 10 ? "" : told), values(goal, ""));
        const std::string out = plain.line("walk 5 5");
        SAME(values(goal, anna.pos().y > 19 ? "" : out), values(goal, ""));
      }
    }};

const Test below_only_rung{
    "whose head is in the air of the only rung in a flooded ceiling stays there as they wait, and doesn't float up "
    "through it",
    [] {
      Plain plain;
      fill({-2, 8, -2}, {2, 25, 2}, stone);
      fill({-1, 9, -1}, {1, 24, 1}, "kyr_core:water_source");
      fill({-1, 16, -1}, {1, 16, 1}, stone);
      set_node({0, 16, 0}, {"kyr_core:ladder", 2});
      plain.anna.go({0, 14.4, 0}).wait(0.1);
      type_lines(plain, {"keys", "wait 10"});
      const Player anna = plain.anna.player();
      SAME(values(std::round(anna.pos().y * 2) / 2, anna.breath()), values(14.5, 10));
      plain.anna.go({1, 9, 1}).wait(0.1);
      plain.line("keys sneak");
      plain.wait_for_breath(5);
      const std::string told = plain.line("walk 0 15 0");
      SAME(anna.pos().y > 14 && anna.pos().y < 15 ? "" : told, "");
    }};

const Test tunnel_past_rover{
    "who keeps their eyes on the ground as a rover is near digs their tunnel level all the same", [] {
      Plain plain;
      fill({-2, -12, -4}, {34, 7, 20}, stone);
      for (const Pos cave : {Pos{0, -10, -3}, {30, -10, 0}}) fill(cave, cave + Pos{0, 2, 3}, air);
      plain.anna.go({0, -10.5, -3});
      type_lines(plain,
          {"give kyr_tools:pick_diamond", "slot pick", "say /enchant anna efficiency 4",
              "say /summon mobs_yrm:rover 30,-10,1", "walk 0 -10 0", "keys dig"});
      const std::string told = plain.line("walk 8");
      SAME(told.starts_with("at (0,-10.5,8)") ? "" : told, "");
    }};

const Test out_along_bottom{
    "who leaves their room below the ice swims along the bottom from door to door, and only as far as they come back",
    [] {
      ShutSea sea;
      sea.anna.go({0, 8.5, 68}).wait(0.2);
      sea.line("keys sneak");
      const std::string told = sea.line("walk 0 9 10");
      SAME(distance(sea.anna.player().pos(), {0, 8.5, 10}) < 0.3 ? "" : told, "");
      const std::string farther = sea.line("walk 0 9 -1");
      const Vec feet = sea.anna.player().pos();
      SAME(contains(farther, "stopped by lack of air") && feet.y < 10 && feet.z > 2 ? "" : farther, "");
      sea.line("walk 0 9 22");
      SAME(values(sea.anna.player().breath(), sea.health()), values(10, 20));
    }};

const Test breath_with_sneak_key{
    "who comes to a door for breath with the diver's sneak key held goes on along the bottom", [] {
      Plain plain;
      for (const int z : {0, 16}) force_node({0, 8, z});
      fill({-5, 8, -5}, {5, 15, 25}, "kyr_core:glass");
      fill({-4, 9, -4}, {4, 14, 24}, "kyr_core:water_source");
      set_node({0, 9, -3}, {"kyr_doors:wooden_door_b_2", 3});
      set_node({0, 10, -3}, {"kyr_doors:wooden_door_t_2", 3});
      plain.anna.go({0, 8.5, 0}).wait(0.1);
      type_lines(plain, {"keys sneak", "wait 13 0.1"});
      const std::string told = plain.line("walk 0 19");
      const Vec feet = plain.anna.player().pos();
      SAME(feet.z > 10 && feet.y < 9 ? "" : told, "");
    }};

const Test down_flooded_shaft{
    "who dives down a deep flooded shaft to the room beside its foot breathes at the door halfway", [] {
      Plain plain;
      for (const int y : {8, -8, -24, -40}) force_node({0, y, 0});
      fill({-2, -34, -2}, {4, 8, 2}, stone);
      fill({0, -33, 0}, {0, 8, 0}, "kyr_core:water_source");
      fill({2, -33, 0}, {2, -32, 0}, air);
      for (const int y : {-33, -12}) {
        set_node({1, y, 0}, {"kyr_doors:wooden_door_b_2"});
        set_node({1, y + 1, 0}, {"kyr_doors:wooden_door_t_2"});
      }
      plain.anna.go({0, 5, 0}).wait(0.1);
      plain.line("keys sneak");
      const std::string told = plain.line("walk 2 -33 0");
      SAME(distance(plain.anna.player().pos(), {2, -33.5, 0}) < 0.3 ? "" : told, "");
      SAME(plain.health(), 20);
    }};

const Test from_room_to_room{
    "who walks from one dry room of their house on the bottom to the other with the sneak key held stays dry", [] {
      Plain plain;
      force_node({0, 8, 16});
      fill({-6, 9, -1}, {6, 16, 16}, stone);
      fill({-5, 9, 0}, {5, 15, 15}, "kyr_core:water_source");
      fill({-5, 9, 0}, {5, 12, 14}, "kyr_core:glass");
      for (const int z : {1, 10}) fill({-4, 9, z}, {4, 11, z + 3}, air);
      fill({4, 9, 5}, {4, 10, 9}, air);
      fill({-5, 9, 6}, {2, 12, 8}, "kyr_core:water_source");
      for (const int z : {5, 9}) {
        set_node({-2, 9, z}, {"kyr_doors:wooden_door_b_2", 3});
        set_node({-2, 10, z}, {"kyr_doors:wooden_door_t_2", 3});
      }
      plain.anna.go({-2, 8.5, 3}).wait(0.2);
      plain.line("keys sneak");
      bool gets_wet = false;
      on_step.add([&](double) { gets_wet |= node_name(node_at(plain.anna.player().eye_pos())) != air; });
      const std::string told = plain.line("walk -2 9 12");
      SAME(distance(plain.anna.player().pos(), {-2, 8.5, 12}) < 0.3 ? "" : told, "");
      CHECK(!gets_wet);
    }};

const Test items_in_sunken_hall{
    "who picks up what lies on the roof of a sunken hall isn't led down into it, but reads what lies there", [] {
      Plain plain;
      fill({-9, 8, -9}, {9, 20, 9}, stone);
      fill({-8, 9, -8}, {8, 20, 8}, "kyr_core:water_source");
      fill({-6, 9, -6}, {6, 14, 6}, stone);
      fill({-5, 9, -5}, {5, 13, 5}, "kyr_core:water_source");
      fill({3, 14, 3}, {4, 14, 4}, "kyr_core:water_source");
      type_lines(plain,
          {"give \"kyr_core:cobble 3\"", "go 0 8.5 3", "turn south", "drop 3 cobble", "wait 2", "go 0 14.5 0",
              "keys sneak", "wait 1"});
      const std::string told = plain.line("walk items");
      SAME(contains(told, "Cobblestone lies farther off: walk ") && plain.anna.player().pos().y > 14 ? "" : told, "");
    }};

const Test ashore_with_sneak_key{
    "who comes out of the water with the diver's sneak key still down opens their chest, whatever is in the hand, and "
    "builds onto it once they press the key for that",
    [] {
      ShutSea sea;
      set_node({1, 9, 69}, {"kyr_chests:chest"});
      set_node({1, 9, 44}, {"kyr_chests:chest"});
      type_lines(sea, {"give \"kyr_core:cobble 9\"", "slot cobble", "go 0 8.5 40", "keys sneak"});
      for (const char* line : {"walk 0 9 43", "walk 0 9 67"}) {  // in the air of a door, and in their room
        sea.line(line);
        sea.line("aim chest");
        const std::string told = sea.line("place");
        SAME(told.starts_with("form kyr_chests:") ? "" : told, "");
        SAME(values(line, sea.anna.player().holds(Key::sneak)), values(line, contains(line, "43")));
        sea.line("close");
      }
      type_lines(sea, {"keys sneak", "aim chest", "place"});
      SAME(sea.anna.player().wielded().count, 8);
    }};

const Test behind_pane{
    "who names the air of a door behind the pane of their room below the ice, close by, swims round to it and back",
    [] {
      ShutSea sea;
      fill({-2, 9, 70}, {2, 12, 70}, "kyr_core:water_source");
      fill({-1, 9, 69}, {1, 11, 69}, "kyr_core:glass");  // a pane, and the door on the other side
      fill({-2, 9, 64}, {-2, 12, 69}, "kyr_core:water_source");
      fill({-1, 9, 65}, {-1, 12, 69}, "kyr_core:glass");
      set_node({0, 9, 70}, {"kyr_doors:wooden_door_b_2", 3});
      set_node({0, 10, 70}, {"kyr_doors:wooden_door_t_2", 3});
      for (const char* keys : {"keys", "keys sneak"}) {
        sea.anna.go({0, 8.5, 67}).wait(0.2);
        sea.line(keys);
        for (const Vec goal : {Vec{0, 8.5, 70}, {0, 8.5, 67}}) {
          const std::string told = sea.line(cat("walk 0 9 ", goal.z));
          SAME(values(keys, distance(sea.anna.player().pos(), goal) < 0.5 ? "" : told), values(keys, ""));
        }
      }
    }};

const Test taken_air{
    "who gets no farther as a friend stands in the only air on their way reads that", [] {
      ShutSea sea;
      type_lines(sea, {"join ben", "go 0 8.5 43", "as anna", "go 0 8.5 22"});
      const std::string told = sea.line("walk 0 9 67");
      SAME(contains(told, "; ben stands in the air on the way, at (0,9,43)") ? "" : told, "");
    }};

const Test there_without_air{
    "who comes to the place one step aside that they name, and is far from air there, isn't stopped by that", [] {
      ShutSea sea;
      sea.anna.go({0.8, 8.5, 2.5});
      sea.wait_for_breath(8);
      sea.anna.wait(1, 0.1);  // they breathe out on the way
      const std::string told = sea.line("walk 0 9 3");
      SAME(!contains(told, "stopped by") && contains(told, "keeps you from the air") ? "" : told, "");
    }};

const Test air_of_one_ladder{
    "who has dived a few steps off the air of a single ladder comes back to it, and doesn't rise to the lid", [] {
      ShutSea sea;
      set_node({2, 9, 12}, {"kyr_core:stone"});
      set_node({2, 11, 6}, {"kyr_core:ladder", 2});
      sea.anna.go({2, 9.5, 12});
      sea.wait_for_breath(7);
      const std::string told = sea.line("walk 2 10 6");
      SAME(distance(sea.anna.player().pos(), {2, 9.5, 6}) < 0.5 ? "" : told, "");
      CHECK(sea.anna.player().breath() >= 5);
    }};

const Test air_between{
    "who sets out under water with half of their breath gets it at a door on their way, and doesn't pass that", [] {
      ShutSea sea;
      sea.anna.go({0, 8.5, 17});
      sea.wait_for_breath(5);
      sea.line("keys sneak");
      const std::string told = sea.line("walk 0 9 36");
      SAME(distance(sea.anna.player().pos(), {0, 8.5, 36}) < 1 ? "" : told, "");
      CHECK(sea.anna.player().breath() >= 5);
    }};

const Test straight_to_door{
    "who has most of their breath swims straight to a door for air below a ceiling, and not up and down again", [] {
      Plain sea;
      fill({-6, 8, -6}, {6, 16, 21}, "kyr_core:glass");
      fill({-5, 9, -5}, {5, 15, 20}, "kyr_core:water_source");
      set_node({0, 9, 14}, {"kyr_doors:wooden_door_b_2", 3});
      set_node({0, 10, 14}, {"kyr_doors:wooden_door_t_2", 3});
      sea.anna.go({1, 8.5, 0});
      sea.wait_for_breath(8);
      const std::string told = sea.line("walk 0 9 14");
      SAME(distance(sea.anna.player().pos(), {0, 8.5, 14}) < 1 ? "" : told, "");
      CHECK(sea.anna.player().breath() >= 4);
    }};

const Test up_from_door{
    "who swims up from the air of a door in deep water gets their breath there first", [] {
      Plain plain;
      fill({-3, 8, -3}, {3, 44, 9}, stone);
      fill({-2, 9, -2}, {2, 44, 8}, "kyr_core:water_source");
      fill({0, 45, 9}, {0, 45, 9}, "kyr_crafting_table:crafting_table");
      plain.anna.go({0, 8.5, 1}).holds("kyr_doors:wooden_door").aim(Pos{0, 8, 0}, {0, 1, 0}).place();
      plain.anna.go({0, 8.5, 1});
      plain.wait_for_breath(2);
      plain.anna.go({0, 8.5, 0});
      const std::string told = plain.line("walk crafting table");
      SAME(plain.anna.player().health() == 20 && contains(told, "aims at Crafting Table") ? "" : told, "");
    }};

const Test door_above_hole{
    "who comes up through a hole beside which a door holds air gets on at once, and breathes there on a long way", [] {
      for (const int top : {30, 52}) {
        Plain plain;
        force_node({0, 48, 0});
        fill({-5, 8, -5}, {5, top, 5}, stone);
        fill({-4, 9, -4}, {4, top, 4}, "kyr_core:water_source");
        fill({-4, 14, -4}, {4, 14, 4}, stone);
        fill({0, 14, 0}, {1, 14, 1}, "kyr_core:water_source");
        fill({-1, 14, -1}, {-1, 14, 0}, "kyr_core:water_source");
        set_node({0, 15, -1}, {"kyr_doors:wooden_door_b_1", 3});
        set_node({0, 16, -1}, {"kyr_doors:wooden_door_t_1", 3});
        plain.anna.go({0, 9, 3}).wait(0.2);
        const std::string told = plain.line(cat("walk 0 ", top, " -1"));
        const Player anna = plain.anna.player();
        SAME(values(top, anna.pos().y > top, anna.health(), told), values(top, true, 20, told));
        CHECK(anna.breath() >= (top == 30 ? 5 : 2));
      }
    }};

const Test blows_in_deep{
    "who fetches things before an elder guardian, or swims to the air beside them, reads of its first blow", [] {
      const struct {
        Vec diver;
        double breath;
        const char* typed;
      } cases[] = {{{0, 8.5, 10}, 10, "walk items"}, {{1, 10.5, 14}, 5, "walk 0 9 10"}};
      for (const auto& [diver, breath, typed] : cases)
        for (int seed = 0; seed < 6; ++seed) {
          Plain sea;
          seed_random(seed);
          fill({-5, 8, -3}, {5, 13, 25}, "kyr_core:glass");
          fill({-4, 9, -2}, {4, 12, 24}, "kyr_core:water_source");
          set_node({0, 9, 10}, {"kyr_doors:wooden_door_b_2", 3});
          set_node({0, 10, 10}, {"kyr_doors:wooden_door_t_2", 3});
          sea.anna.go(diver);
          sea.wait_for_breath(breath);
          for (const char* thing : {"kyr_core:diamond", "kyr_core:cobble", "kyr_core:coal_lump"})
            add_item({0, 9, 14}, ItemStack(thing));
          sea.anna.go({0, 8.5, 17});
          sea.line("say /spawn_mob guardian_elder");
          sea.anna.go(diver);
          for (int i = 0; i < 80 && sea.health() == 20; ++i) sea.anna.wait(0.1);
          sea.anna.wait(0.7 + 0.1 * seed, 0.1);  // until shortly before the next blow
          constexpr double blow = 8;
          const double health = sea.health();
          const std::string told = sea.line(typed);
          SAME(sea.health() >= health - blow ? "" : cat(typed, " ", seed, ": ", told), "");
        }
    }};

const Test up_past_guarded_air{
    "who is short of air deep in the open sea comes up, and not down to the door beside which a guardian waits", [] {
      for (int seed = 0; seed < 4; ++seed) {
        Plain sea;
        seed_random(seed);
        fill({-5, 8, -1}, {5, 31, 25}, "kyr_core:glass");
        fill({-4, 9, 0}, {4, 31, 24}, "kyr_core:water_source");
        set_node({0, 9, 12}, {"kyr_doors:wooden_door_b_2", 3});
        set_node({0, 10, 12}, {"kyr_doors:wooden_door_t_2", 3});
        sea.anna.go({0, 9.5, 3});
        sea.wait_for_breath(5);
        sea.anna.go({0, 8.5, 20});
        sea.line("say /spawn_mob guardian_elder");
        sea.anna.go({0, 10.5, 2});
        const std::string told = sea.line("walk 0 32 -1");
        SAME(sea.anna.player().pos().y > 25 ? "" : cat(seed, ": ", told), "");
      }
    }};

const Test floating_things{
    "who fetches what floats in the sea sets out at once, and doesn't wait for it to lie still", [] {
      Plain sea;
      fill({-5, 4, -3}, {5, 8, 12}, "kyr_core:water_source");
      for (const Vec place : {Vec{0, 8, 5}, {2, 8, 7}, {-2, 8, 8}}) add_item(place, ItemStack("kyr_core:cobble"));
      sea.anna.go({0, 8, 0}).wait(3);
      const double before = exact_world_age();
      sea.line("walk items");
      SAME(sea.anna.player().wielded().count, 3);
      constexpr double soon = 8;  // seconds, for the 10 nodes; who waits for each takes six more
      CHECK(exact_world_age() - before < soon);
    }};

const Test shield_stays_up{
    "a diver who is short of air keeps their shield up before who strikes them, and holds it up again in the air", [] {
      Plain sea;
      seed_random(1);
      fill({-4, 8, -1}, {4, 17, 24}, "kyr_core:glass");
      fill({-3, 9, 0}, {3, 16, 23}, "kyr_core:water_source");
      set_node({0, 9, 10}, {"kyr_doors:wooden_door_b_2", 3});
      set_node({0, 10, 10}, {"kyr_doors:wooden_door_t_2", 3});
      sea.anna.go({0, 8.5, 12}).holds("kyr_shields:shield");
      sea.wait_for_breath(5);
      sea.anna.go({0, 8.5, 15});
      sea.line("say /spawn_mob guardian_elder");
      sea.anna.go({0, 8.5, 12}).turn(0, 0);
      sea.line("keys place");
      const std::string told = sea.line("wait 4");
      SAME(contains(told, "stopped by a blow") && sea.anna.player().holds(Key::place) ? "" : told, "");
      const std::string next = sea.line("wait 1");
      SAME(contains(next, "you swim to (0,9,10)") && sea.anna.player().holds(Key::place) ? "" : next, "");
    }};

const Test home_from_guardian{
    "who flees from an elder guardian into their room on the bottom of the sea loses no time above its door", [] {
      constexpr int scenes = 8;
      std::string deaths;
      for (int seed = 0; seed < scenes; ++seed) {
        Plain sea;
        seed_random(seed);
        fill({-5, 8, -5}, {5, 22, 13}, "kyr_core:glass");
        fill({-4, 9, -4}, {4, 21, 12}, "kyr_core:water_source");
        fill({-2, 9, 8}, {2, 12, 12}, stone);
        fill({-1, 9, 9}, {1, 11, 11}, air);
        set_node({0, 9, 8}, {"kyr_doors:wooden_door_b_2", 3});
        set_node({0, 10, 8}, {"kyr_doors:wooden_door_t_2", 3});
        sea.anna.go({0, 8.5, 0});
        sea.wait_for_breath(5);
        sea.anna.go({-2, 11.5, 0.5});
        sea.line("say /spawn_mob guardian_elder");
        sea.anna.go({-2, 11.5, 4});
        sea.line("keys sneak");
        for (int i = 0; i < 9 && sea.health() > 0 && sea.anna.player().pos().z < 10; ++i) sea.line("walk 0 9 11");
        if (sea.health() <= 0) deaths += cat(" ", seed);
      }
      SAME(deaths, "");
    }};

const Test behind_shield_to_air{
    "who is short of air below a lid swims to it behind their shield, before who strikes them", [] {
      constexpr int scenes = 6;
      std::string deaths;
      for (int seed = 0; seed < scenes; ++seed) {
        Plain sea;
        seed_random(seed);
        fill({-5, 8, -5}, {5, 20, 13}, "kyr_core:glass");
        fill({-4, 9, -4}, {4, 19, 12}, "kyr_core:water_source");
        set_node({1, 9, 3}, {"kyr_doors:wooden_door_b_2", 3});
        set_node({1, 10, 3}, {"kyr_doors:wooden_door_t_2", 3});
        sea.anna.go({0, 8.5, 8}).holds("kyr_shields:shield");
        sea.wait_for_breath(4);
        sea.anna.go({0, 13.5, 9.5});
        sea.line("say /spawn_mob guardian_elder");
        sea.anna.go({0, 13.5, 6}).turn(0, 0);
        sea.line("keys place jump");
        for (int i = 0; i < 14; ++i) sea.line("wait 1");
        if (sea.health() <= 0) deaths += cat(" ", seed);
      }
      SAME(deaths, "");
    }};

const Test shield_into_air{
    "a diver who holds up a shield gets into the air of a door beside them, though slowly, and doesn't rise", [] {
      ShutSea sea;
      sea.anna.go({0, 10.5, 20}).holds("kyr_shields:shield").wait(0.2);
      sea.line("keys place");
      const std::string told = sea.line("walk 0 9 22");
      SAME(distance(sea.anna.player().pos(), {0, 8.5, 22}) < 0.5 ? "" : told, "");
    }};

const Test under_edge_of_ice{
    "who sneaks from the ice into open water dives there to a place under the ice behind it, and doesn't climb onto it",
    [] {
      Plain plain;
      fill({-3, 8, -3}, {3, 19, 12}, stone);
      fill({-2, 9, -2}, {2, 18, 11}, "kyr_core:water_source");
      fill({-2, 19, -2}, {2, 19, 11}, "kyr_core:ice");
      fill({-2, 19, 1}, {2, 19, 3}, "kyr_core:water_source");
      plain.anna.go({0, 19.5, 0}).wait(0.2);
      plain.line("keys sneak");
      const std::string told = plain.line("walk 0 12 4");
      SAME(distance(plain.anna.player().pos(), {0, 11.5, 4}) < 1 ? "" : told, "");
    }};

const Test mine_below_lake{
    "a diver who names a place at head height in their mine below the lake, or one in its wall, goes home into it", [] {
      for (const char* typed : {"walk 0 2 15", "walk 0 2 16"}) {
        Plain plain;
        fill({-10, 0, -1}, {4, 8, 20}, stone);
        fill({-3, 5, 0}, {3, 8, 19}, "kyr_core:water_source");
        fill({-8, 1, 15}, {0, 2, 15}, air);
        for (int y = 1; y <= 8; ++y) set_node({-8, y, 15}, {"kyr_core:ladder", 3});
        plain.anna.go({0, 4.5, 2}).wait(0.2);
        plain.line("keys sneak");
        const std::string told = plain.line(typed);
        SAME(distance(plain.anna.player().pos(), {0, 0.5, 15}) < 1.5 ? "" : cat(typed, ": ", told), "");
      }
    }};

const Test far_with_potion{
    "who needs no air under water, as they have drunk a potion, swims on along the bottom to where they want", [] {
      Plain plain;
      fill({-2, 8, -1}, {2, 14, 51}, stone);
      fill({-1, 9, 0}, {1, 13, 50}, "kyr_core:water_source");
      plain.anna.go({0, 8.5, 1}).wait(0.2);
      type_lines(plain, {"say /effect water_breathing 600", "keys sneak"});
      const std::string told = plain.line("walk 0 9 48");
      SAME(distance(plain.anna.player().pos(), {0, 8.5, 48}) < 1 ? "" : told, "");
    }};

const Test dug_door{
    "who is short of breath where they have just dug a door swims to the next one, as water runs into that place", [] {
      Plain plain;
      fill({-3, 8, -3}, {16, 18, 3}, stone);
      fill({-2, 9, -2}, {15, 17, 2}, "kyr_core:water_source");
      for (const int x : {0, 10}) {
        set_node({x, 9, 0}, {"kyr_doors:wooden_door_b_1", 1});
        set_node({x, 10, 0}, {"kyr_doors:wooden_door_t_1", 1});
      }
      type_lines(plain, {"go 2 9 0", "wait 6", "dig door"});
      const std::string told = plain.line("wait 9");
      SAME(contains(told, "you swim to (10,9,0)") ? "" : told, "");
      CHECK(plain.anna.player().breath() > 5);  // with no way round by the place of the door
    }};

const Test ladder_from_stalker{
    "who hangs under their hatch when a stalker hisses climbs on down to their bed, and not out to it", [] {
      Plain plain;
      fill({-3, -8, -3}, {3, 7, 3}, stone);
      for (int y = -6; y <= 8; ++y) set_node({0, y, 0}, {"kyr_core:ladder", 5});
      fill({1, -6, -1}, {2, -4, 1}, air);
      plain.anna.go({0, 7.5, 0}).wait(0.3, 0.1);
      type_lines(plain, {"say /summon mobs_yrm:stalker 0,9,3", "say /summon mobs_yrm:stalker 3,9,0"});
      const std::string heard = plain.line("wait 9");
      const std::string told = plain.line("walk 2 -6 0");
      SAME(contains(heard, "hisses") && contains(told, "at (2,-6.5,0)") ? "" : cat(heard, "\n", told), "");
      SAME(plain.anna.player().health(), 20);
    }};

const Test on_sunken_bed{
    "who stands on a bed or table in a flooded room reads of the way to the air while they have breath for it", [] {
      for (const char* under : {"kyr_beds:bed_red_bottom", "kyr_enchanting:table"}) {
        Plain plain;
        fill({-3, -5, -3}, {11, 8, 3}, stone);
        fill({-2, -4, -2}, {2, -2, 2}, "kyr_core:water_source");
        fill({2, -4, 0}, {10, -2, 0}, "kyr_core:water_source");
        fill({10, -4, 0}, {10, 8, 0}, "kyr_core:water_source");
        set_node({-2, -4, 0}, {under});
        plain.anna.go({-2, -3.2, 0});
        const std::string told = plain.line("wait 60");
        SAME(contains(told, "walk 10 0 leads up") ? "" : cat(under, ": ", told), "");
      }
    }};

const Test out_of_dry_room{
    "who stands in their dry room before its open door dives out of it when they sneak", [] {
      Plain plain;
      fill({-5, 9, -6}, {5, 18, 11}, stone);
      fill({-4, 9, -5}, {4, 18, 10}, "kyr_core:water_source");
      fill({-2, 9, 5}, {2, 12, 9}, "kyr_core:glass");
      fill({-1, 9, 6}, {1, 10, 8}, air);
      set_node({0, 9, 5}, {"kyr_doors:wooden_door_b_2", 3});
      set_node({0, 10, 5}, {"kyr_doors:wooden_door_t_2", 3});
      plain.anna.go({0, 8.5, 6}).wait(0.2);
      plain.line("keys sneak");
      const std::string told = plain.line("walk 0 9 1");
      SAME(contains(told, "at (0,8.5,1)") ? "" : told, "");
    }};

const Test door_on_sea_bed{
    "who breathes in an open door on the bottom goes on along it when they sneak, and not up for air", [] {
      for (const char* line : {"walk 4", "walk 0 9 4"}) {
        Plain plain;
        fill({-5, 9, -5}, {5, 24, 7}, stone);
        fill({-4, 9, -4}, {4, 24, 6}, "kyr_core:water_source");
        set_node({0, 9, 0}, {"kyr_doors:wooden_door_b_2", 3});
        set_node({0, 10, 0}, {"kyr_doors:wooden_door_t_2", 3});
        plain.anna.go({0, 8.5, 0}).turn(0, 0);
        plain.line("keys sneak");
        const std::string told = plain.line(line);
        SAME(contains(told, "at (0,8.5,4)") ? "" : told, "");
      }
    }};

const Test breathes_on_the_way{
    "a diver whose breath is too short for their way gets it first in the air of a door, and goes the short way", [] {
      constexpr struct {
        int from, breath;
        const char *line, *end;
      } rows[] = {{3, 6, "walk 0 17", "at (0,40.5,17)"}, {0, 4, "walk 0 9 13", "at (0,8.5,13)"}};
      for (const auto& [from, breath, line, end] : rows) {
        Plain plain;
        fill({-3, 9, -3}, {3, 40, 18}, stone);
        fill({-2, 9, -2}, {2, 40, 15}, "kyr_core:water_source");
        fill({-1, 9, 12}, {1, 12, 14}, "kyr_core:glass");
        fill({0, 9, 13}, {0, 11, 13}, air);
        for (const int z : {0, 12}) {
          set_node({0, 9, z}, {"kyr_doors:wooden_door_b_2", 3});
          set_node({0, 10, z}, {"kyr_doors:wooden_door_t_2", 3});
        }
        plain.anna.go({0, 8.5, 3});
        plain.line("keys sneak");
        plain.wait_for_breath(breath);
        plain.line("keys");
        plain.anna.go({0, 8.5, 1.0 * from});
        const std::string told = plain.line(line);
        SAME(values(told.substr(0, std::string(end).size()), plain.health()), values(end, 20));
      }
    }};

const Test short_of_breath{
    "a diver who has come to a chest opens it, and doesn't go up for air first", [] {
      Plain plain;
      fill({-4, 9, -4}, {4, 19, 4}, stone);
      fill({-3, 9, -3}, {3, 19, 3}, "kyr_core:water_source");
      set_node({3, 9, 0}, {"kyr_chests:chest"});
      plain.anna.go({0, 8.5, 0}).wait(0.5);
      plain.anna.player().set_breath(5);
      plain.anna.line("keys sneak");
      const std::string told = plain.anna.line("walk chest");
      SAME(contains(told, "aims at Chest") ? "" : told, "");
      CHECK(contains(plain.line("place"), "form"));
    }};

const Test low_leaves{
    "who can't step up to a log for the leaves over their own head reads which to dig", [] {
      Plain plain;
      fill({-1, 9, -1}, {1, 11, 4}, stone);
      fill({0, 9, 0}, {0, 10, 0}, air);
      fill({0, 10, 1}, {0, 11, 3}, air);
      set_node({0, 11, 0}, {"kyr_core:leaves"});
      add_item({0, 10, 3}, ItemStack("kyr_core:sprucetree"));
      plain.anna.wait(0.5);
      const std::string told = plain.line("walk spruce wood");
      SAME(contains(told, "dig (0,11,0) takes away the leaves before it") ? "" : told, "");
    }};

const Test into_a_house{
    "who can't get to a chest or an ore that they see in a house reads what is missing on the way", [] {
      Plain plain;
      fill({-3, 9, 3}, {3, 13, 9}, stone);
      fill({-2, 11, 4}, {2, 12, 8}, air);
      fill({0, 11, 3}, {0, 12, 3}, air);
      fill({2, 11, 3}, {2, 12, 3}, "kyr_core:glass");
      set_node({2, 11, 5}, {"kyr_chests:chest"});
      plain.anna.go({2, 8.5, -4}).wait(0.2);
      for (int i = 0; i < 2; ++i) {  // however often they ask
        const std::string told = plain.line("walk chest");
        SAME(contains(told, "is too high; place a block before it, at (0,9,2)") ? "" : told, "");
      }
      set_node({2, 11, 5}, {"kyr_copper:stone_with_copper"});
      plain.anna.go({2, 8.5, -4}).holds("kyr_tools:pick_iron").wait(0.2);
      const std::string told = plain.line("dig copper ore");
      SAME(contains(told, "is too high; place a block before it, at (0,9,2)") ? "" : told, "");
    }};

const Test through_chink{
    "an ore at which one looks through a chink is aimed at and dug before another that lies in the open", [] {
      Plain plain;
      for (const Pos wall : {Pos{1, 0, 0}, Pos{1, 0, 2}, Pos{2, 0, 2}})
        fill(wall + Pos{0, 9, 0}, wall + Pos{0, 12, 0}, stone);
      const Pos near{2, 10, 2};
      for (const Pos ore : {near, Pos{-8, 9, 0}}) set_node(ore, {"kyr_core:stone_with_coal"});
      plain.anna.go({0, 8.5, 0.1}).turn(311, 0).holds("kyr_tools:pick_iron");
      CHECK(contains(plain.line("aim coal ore"), cat("aims at Coal Ore at ", near)));
      plain.line("dig coal ore");
      SAME(node_name(near), "air");
    }};

const Test picked_bush{
    "who wants berries climbs to a ripe bush rather than to go back to the one that they have picked", [] {
      Plain plain;
      for (int x = 6; x <= 12; ++x) fill({x, 9, -2}, {x, x + 3, 2}, stone);
      set_node({12, 16, 0}, {"kyr_farming:sweet_berry_bush_3"});
      set_node({0, 9, 3}, {"kyr_farming:sweet_berry_bush_3"});
      type_lines(plain, {"walk berry", "place"});
      const std::string told = plain.line("walk berry");
      SAME(contains(told, "aims at Sweet Berry Bush (Stage 3) at (12,16,0)") ? "" : told, "");
    }};

const Test beside_bush{
    "who leans over the edge of a block, beside a bush that pricks, gets away from it unhurt", [] {
      Plain plain;
      set_node({5, 9, 5}, {stone});
      set_node({5, 9, 4}, {"kyr_farming:sweet_berry_bush_3"});
      plain.anna.go({5.67, 9.5, 4.39}).wait(0.2);
      CHECK(plain.line("walk 0 8").starts_with("at (0,8.5,8)"));
      SAME(plain.health(), 20.0);
    }};

const Test furnished{
    "who comes home to a bed at whose head furniture stands goes to its foot, and doesn't stay outside", [] {
      Plain plain;
      fill({-1, 9, -1}, {4, 11, 4}, stone);
      fill({0, 9, 0}, {3, 10, 3}, air);
      fill({4, 9, 2}, {4, 10, 2}, air);
      type_lines(plain,
          {"set 0 9 0 kyr_beds:bed_red_top 3", "set 1 9 0 kyr_beds:bed_red_bottom 3", "clock 0.9", "go 3 2", "walk bed",
              "place", "close", "go -12 1"});
      for (const Pos table : {Pos{1, 9, 1}, {2, 9, 1}, {0, 9, 2}, {1, 9, 2}})
        set_node(table, {"kyr_crafting_table:crafting_table"});
      const std::string told = plain.line("walk home");
      SAME(contains(told, "aims at Red Bed") ? "" : told, "");
    }};

const Test own_node{
    "who names the place at which they stand steps into its middle", [] {
      Plain plain;
      for (const Vec off : {Vec{0.4, 8.5, 0.3}, Vec{-0.2, 8.5, 0.4}}) {
        plain.anna.go(off).wait(0.2);
        const std::string told = plain.line("walk 0 0");
        SAME(told.starts_with("at (0,8.5,0)") ? "" : told, "");
      }
    }};

const Test open_side{
    "who comes home to a bed between two rooms goes in where there is a way, and not before the wall of the other room",
    [] {
      Plain plain;
      fill({0, 9, 0}, {8, 11, 4}, stone);
      fill({4, 9, 1}, {7, 10, 3}, air);  // without a door
      fill({0, 9, 1}, {2, 10, 2}, air);
      type_lines(plain,
          {"set 3 9 1 kyr_beds:bed_red_top 2", "set 3 9 2 kyr_beds:bed_red_bottom 2", "set 3 10 1 air",
              "set 3 10 2 air", "clock 0.9", "go 2 9 1", "walk bed", "place", "close", "go 30 2"});
      const std::string told = plain.line("walk home");
      SAME(contains(told, "aims at Red Bed") ? "" : told, "");
    }};

const Test past_chink{
    "who comes home from far away goes in by the door, and doesn't stop at a chink through which they see their bed",
    [] {
      const TestFolder folder;
      Game game(flat_land(folder));
      Hand anna(game, "anna");
      anna.go(40, 14);
      fill({2, 9, 2}, {9, 11, 15}, stone);
      fill({3, 9, 3}, {8, 10, 14}, air);
      fill({6, 9, 15}, {6, 10, 15}, air);
      set_node({4, 10, 2}, {air});
      type_lines(anna,
          {"set 5 9 3 kyr_beds:bed_red_top 2", "set 5 9 4 kyr_beds:bed_red_bottom 2", "clock 0.9", "go 6 9 6",
              "walk bed", "place", "close", "clock 0.4", "go 200 -20", "restart", "join anna"});
      const std::string told = anna.line("walk home");
      SAME(contains(told, "aims at Red Bed") ? "" : told, "");
      fill({6, 9, 15}, {6, 10, 15}, stone);
      type_lines(anna, {"go 200 -20", "restart", "join anna"});
      const std::string kept_out = anna.line("walk home");
      SAME(contains(kept_out, "Stone at") && contains(kept_out, "is in the way") ? "" : kept_out, "");
    }};

const Test put_out{
    "who goes to a fire that water puts out meanwhile reads that it is gone", [] {
      Plain plain;
      fill({-1, 8, 24}, {1, 8, 24}, "kyr_nether:netherrack");
      set_node({0, 9, 24}, {"kyr_fire:fire"});
      set_node({0, 9, 27}, {"kyr_core:water_source"});
      const std::string told = plain.line("walk fire");
      SAME(told.ends_with("Fire is gone") ? "" : told, "");
    }};

const Test that_one{
    "who types a name and a place means that thing there", [] {
      Plain plain;
      for (const int z : {4, 40}) {
        fill({0, 9, z + 1}, {0, 11, z + 1}, stone);
        fill({0, 9, z}, {0, 11, z}, "kyr_core:ladder");
      }
      CHECK(contains(plain.line("aim ladder 0 10 4"), "aims at Ladder at (0,10,4)"));
      const std::string told = plain.line("walk to the ladder 0 9 40");
      SAME(contains(told, "aims at Ladder at (0,9,40)") ? "" : told, "");
      SAME(plain.line("walk furnace 0 9 40"), "can't: no furnace is at (0,9,40)");
      for (const int x : {3, 20}) add_entity({1.0 * x, 9, 38}, "mobs_yrm:cow");
      const std::string met = plain.line("walk cow 20.5 9.5 38");
      SAME(contains(met, "aims at Cow") && plain.anna.player().pos().x > 14 ? "" : met, "");
    }};

const Test under_lava{
    "nobody sees what lies under lava, but under water one does", [] {
      for (const bool is_lava : {false, true}) {
        Plain plain;
        fill({-1, 8, 2}, {1, 8, 5}, is_lava ? lava : Name("kyr_core:water_source"));
        set_node({0, 7, 4}, {"kyr_core:stone_with_gold"});
        plain.anna.wait(0.2);
        SAME(contains(plain.line("aim gold ore"), "no gold ore can be seen from here"), is_lava);
      }
    }};

const Test swims_straight{
    "who swims over a lake goes straight there, in whatever direction it lies", [] {
      Plain plain;
      fill({-20, 7, -20}, {50, 8, 50}, "kyr_core:water_source");
      const auto seconds_to = [&](const char* place) {
        plain.anna.go({0, 8.5, 0}).wait(1);
        const double before = exact_world_age();
        plain.line(cat("walk ", place));
        return exact_world_age() - before;
      };
      const double along = seconds_to("0 38");
      CHECK(seconds_to("27 27") < along * 1.2 && seconds_to("34 17") < along * 1.2);
    }};

const Test onto_own_roof{
    "who names a place in a house on the map goes in by the door, or reads that it is closed, and not onto the roof",
    [] {
      Plain plain;
      fill({-3, 9, -3}, {3, 12, 3}, stone);
      fill({-2, 9, -2}, {2, 11, 2}, air);
      fill({0, 9, 3}, {0, 10, 3}, air);
      for (int up = 0; up < 4; ++up) fill({4, 9, up - 3}, {4, 9 + up, up - 3}, stone);  // onto the roof
      plain.anna.go({-8, 8.5, 0}).wait(0.2);
      CHECK(contains(plain.line("walk 0 -1"), "at (0,8.5,-1)"));
      plain.anna.go({0, 8.5, 5}).turn(180, 0).wait(0.2);
      plain.line("give kyr_doors:wooden_door");
      plain.line("place oak door 0 9 3");
      plain.anna.go({-8, 8.5, 0}).wait(0.2);
      CHECK(contains(plain.line("walk 0 -1"), "the closed Oak Door at (0,9,3) is in the way"));
    }};

const Test on_brought_earth{
    "who arrives on a hill that wasn't there before isn't told of the land below it, but on a high roof they are", [] {
      Plain plain;
      for (const auto& [node, is_told] :
          {std::pair("kyr_core:dirt_with_grass", false), std::pair("kyr_core:wood", true)}) {
        fill({2, 9, -3}, {9, 22, 3}, node);
        plain.anna.go({4, 22.5, 0}).wait(0.2);
        SAME(values(node, contains(plain.line("walk 7 0"), "the land lies 14 below you")), values(node, is_told));
      }
    }};

const Test roof_of_tower{
    "who wants onto the roof of a tower from its upper floor isn't led down and out to build a pillar there", [] {
      Plain plain;
      constexpr int floor = 34, roof = 39;
      fill({-3, 9, -3}, {3, roof, 3}, stone);
      fill({-2, 9, -2}, {2, floor - 2, 2}, air);
      fill({-2, floor, -2}, {2, roof - 1, 2}, air);
      fill({0, 9, 3}, {0, 10, 3}, air);
      for (int y = 9; y < floor; ++y) set_node({0, y, -2}, {"kyr_core:ladder", 5});
      plain.anna.go({0, floor - 0.5, 0}).wait(0.2);
      const std::string told = plain.line(cat("walk 0 ", roof + 1, " 0"));
      SAME(contains(told, "at least 30 blocks are missing") ? "" : told, "");
      CHECK(plain.anna.player().pos().y > floor - 1);
    }};

const Test into_a_pit{
    "nobody walks to a place in a pit without a word that no way leads back", [] {
      Plain plain;
      fill({8, 7, -1}, {12, 8, 1}, air);
      const std::string told = plain.line("walk 11 0");
      SAME(
          told, "at (0,8.5,0), facing 270 (east); no way leads back from there: type it again to take it all the same");
      plain.line("walk 11 0");
      CHECK(plain.anna.player().pos().y < 7);
    }};

const Test thing_in_a_pit{
    "who goes to a thing in a pit is asked first, too", [] {
      Plain plain;
      fill({8, 7, -3}, {16, 8, 3}, air);
      set_node({12, 7, 0}, {"kyr_chests:chest"});
      plain.anna.go({5, 8.5, 0}).wait(0.2);
      CHECK(contains(plain.line("walk chest"), "no way leads back from there"));
      CHECK(contains(plain.line("walk chest"), "aims at Chest"));
      // One that stands high above its floor, and which they have opened before.
      fill({7, 6, -6}, {19, 8, 6}, air);
      fill({12, 6, 0}, {14, 8, 0}, stone);
      fill({13, 6, -1}, {13, 8, 1}, stone);
      set_node({13, 10, 0}, {"kyr_chests:chest"});
      for (const bool knows_it : {false, true}) {
        plain.anna.go({3, 8.5, 0}).wait(0.2);
        plain.line("walk 5 0");
        CHECK(contains(plain.line("walk chest"), "no way leads back from there"));
        CHECK(contains(plain.line("walk chest"), "aims at Chest"));
        if (!knows_it) plain.line("place");
      }
    }};

const Test ore_before_ledge{
    "who digs an ore that they reach from the edge of their ledge doesn't go down into the cave for it", [] {
      for (const bool is_wide : {false, true}) {
        Plain plain;
        fill({-4, 9, -4}, {24, 30, 4}, stone);
        fill({0, 21, 0}, {5, 22, 0}, air);
        fill({6, 19, is_wide ? -3 : 0}, {is_wide ? 20 : 9, 22, is_wide ? 3 : 0}, air);
        set_node({8, 23, 0}, {"kyr_core:stone_with_iron"});
        set_node({8, 19, 0}, {"kyr_torches:torch", 1});
        plain.anna.go({1, 20.5, 0}).turn(270, 0).wait(0.2);
        plain.line("give kyr_tools:pick_iron");
        const std::string told = plain.line("dig iron");
        SAME(contains(told, "dug Iron Ore at (8,23,") ? "" : told, "");
        SAME(plain.anna.player().pos().y, 20.5);
      }
    }};

const Test low_ceiling{
    "who hangs on a ladder under a low ceiling reads that this is in the way", [] {
      Plain plain;
      fill({-3, 9, -3}, {3, 14, 5}, stone);
      for (const int y : {9, 10}) set_node({0, y, 0}, {"kyr_core:ladder", 5});
      set_node({0, 11, 0}, {air});
      fill({0, 11, 1}, {0, 12, 5}, air);
      plain.anna.go({0, 8.5, 0}).wait(0.2);
      for (const char* line : {"walk 0 11 3", "walk 0 3"})
        CHECK(contains(plain.line(line), "Stone at (0,12,0) is in the way"));
    }};

const Test before_own_door{
    "who stands before the closed door of a house doesn't run round it first", [] {
      Plain plain;
      fill({-4, 9, 3}, {4, 12, 16}, stone);
      fill({-3, 9, 4}, {3, 11, 15}, air);
      fill({0, 9, 3}, {0, 10, 3}, air);
      plain.anna.go({0, 8.5, 2}).wait(0.2);
      plain.anna.holds("kyr_doors:wooden_door");
      plain.line("place 0 9 3");
      const double before = exact_world_age();
      CHECK(contains(plain.line("walk 0 9 15"), "the closed Oak Door at (0,9,3) is in the way"));
      CHECK(exact_world_age() - before < 5);
    }};

const Test own_cow{
    "who digs a tunnel neither strikes their own animals nor opens the chest beside the one they mean", [] {
      Plain plain;
      fill({-1, 9, -1}, {1, 11, 20}, stone);
      fill({0, 9, 0}, {0, 10, 7}, air);
      for (const char* item : {"mobs_yrm:cow", "kyr_tools:pick_iron"}) plain.anna.give(ItemStack(item));
      type_lines(plain, {"aim 0 8 3 +y", "place cow", "slot pickaxe", "turn north", "keys dig"});
      CHECK(contains(plain.line("walk 12"), "at (0,8.5,12)"));
      CHECK(
          contains(plain.line("objects 30"), "Cow (mobs_yrm:cow)") && contains(plain.line("objects 30"), "health 10"));
      plain.anna.go({20, 8.5, 0}).wait(0.2);
      plain.line("keys");
      for (const int x : {19, 21}) set_node({x, 9, 2}, {"kyr_chests:chest"});
      plain.line("aim 21 9 2");
      CHECK(contains(plain.line("dig chest"), "dug Chest at (21,9,2)"));
    }};

const Test long_way_round{
    "who is told of a long way round to a place or thing close by takes it when they ask once more", [] {
      constexpr Name glass = "kyr_core:glass";
      Plain plain;
      for (const int x : {-13, 13}) fill({x, 9, -1}, {x, 10, 11}, glass);
      for (int z = -1; z <= 11; z += 2) fill({-12, 9, z}, {12, 10, z}, glass);
      for (const int z : {1, 3, 5, 7, 9}) {
        const int gap = z % 4 == 1 ? 12 : -12;
        fill({gap, 9, z}, {gap, 10, z}, air);
      }
      CHECK(contains(plain.line("walk 0 10"), "at (0,8.5,0)"));
      CHECK(contains(plain.line("walk 0 10"), "at (0,8.5,10)"));
      set_node({0, 9, -1}, {"kyr_core:diamondblock"});
      set_node({1, 9, -1}, {"kyr_farming:pumpkin"});
      for (const char* line : {"walk pumpkin", "walk diamond"})  // the one says nothing about the other
        SAME(contains(plain.line(line), "long: type it again to take it") ? "" : line, "");
      CHECK(contains(plain.line("walk diamond"), "aims at Block of Diamond"));
      plain.anna.go({0, 8.5, 10}).wait(0.2);
      CHECK(contains(plain.line("dig pumpkin"), "long: type it again to take it"));
      CHECK(contains(plain.line("dig pumpkin"), "dug Pumpkin"));

      plain.anna.go({0, 8.5, 10}).wait(0.2);
      Person runner(plain.game);  // who types all of it again
      runner.hand().as("anna");
      const char* run = "keys aux1; walk diamond; keys";
      CHECK(contains(runner.line(run), "long: type it again to take it"));
      CHECK(contains(runner.line(run), "aims at Block of Diamond"));
    }};

const Test new_chest{
    "place opens the chest that has just been placed", [] {
      Plain plain;
      plain.line("give kyr_chests:chest");
      plain.line("place chest 1 9 2");
      plain.line("place");
      CHECK(!plain.anna.form_name().empty());
    }};

const Test dug_floor{
    "a walk leads over the holes that ore has left in the floor of a tunnel", [] {
      Plain plain;
      fill({-3, 9, -3}, {12, 15, 3}, stone);
      fill({0, 12, 0}, {10, 13, 0}, air);
      fill({3, 9, 0}, {3, 11, 0}, air);
      fill({5, 10, 0}, {5, 11, 0}, air);
      fill({10, 12, 1}, {10, 13, 1}, air);
      plain.anna.go({0, 11.5, 0}).wait(0.2);
      SAME(plain.line("walk 10 12 1").substr(0, 14), "at (10,11.5,1)");
      SAME(plain.line("walk 0 12 0").substr(0, 13), "at (0,11.5,0)");
    }};

const Test stepping_stones{
    "a walk leads over stepping stones, and lands on each", [] {
      Plain plain;
      fill({-1, 9, -2}, {1, 16, 12}, stone);
      fill({0, 12, 0}, {0, 15, 10}, air);
      for (int z = 1; z < 10; z += 2) fill({0, 10, z}, {0, 11, z}, air);
      plain.anna.go({0, 11.5, 0}).wait(0.2);
      SAME(plain.line("walk 0 10").substr(0, 14), "at (0,11.5,10)");
    }};

const Test steep_slope{
    "a walk climbs a steep slope by jumps from corner to corner", [] {
      Plain plain;
      for (int x = 0; x <= 7; ++x)
        for (int z = 0; z <= 7; ++z) fill({x, 9, z}, {x, 20 + 2 * z - x, z}, stone);
      plain.anna.go({0, 20.5, 0}).wait(0.2);
      SAME(plain.line("walk 6 6").substr(0, 13), "at (6,26.5,6)");
    }};

const Test narrow_ledge{
    "past a corner a walk lands on a ledge with walls on two sides, and goes on up there", [] {
      Plain plain;
      fill({-4, 9, -4}, {2, 18, 4}, stone);
      fill({-3, 12, -4}, {-1, 18, 4}, air);
      fill({0, 14, -1}, {0, 18, -1}, air);
      fill({0, 15, -2}, {0, 18, -2}, air);
      fill({0, 16, -3}, {0, 18, -3}, air);
      fill({-1, 12, 0}, {-1, 13, 0}, stone);
      plain.anna.go({-1, 13.5, 0}).wait(0.2);
      SAME(plain.line("walk 0 16 -3").substr(0, 14), "at (0,15.5,-3)");
    }};

const Test branch_over_step{
    "what hangs over one's head before a step is in the way, and not the wall behind", [] {
      Plain plain;
      fill({-2, 9, 1}, {2, 13, 4}, stone);
      fill({0, 10, 1}, {0, 11, 1}, air);
      set_node({0, 11, 0}, {"kyr_core:dirt"});
      plain.anna.go({0, 8.5, 0.1}).wait(0.2);
      CHECK(contains(plain.line("walk 0 10 1"), "Dirt at (0,11,0) is in the way"));
    }};

const Test leaping{
    "who has drunk a potion of leaping climbs a single step", [] {
      Plain plain;
      fill({-8, 9, 4}, {8, 9, 5}, stone);
      plain.line("say /effect leaping 60 2");
      SAME(plain.line("walk 0 5").substr(0, 12), "at (0,9.5,5)");
      fill({-8, 12, 5}, {8, 13, 5}, stone);  // the lintel of a door, and the wall over it
      plain.start();
      SAME(plain.line("walk 0 6").substr(0, 12), "at (0,8.5,6)");
    }};

const Test hillside{
    "who walks down a steep hill is never hurt by a fall", [] {
      Plain plain;
      Random random(5);
      constexpr int side = 14;
      for (int steepest = 1; steepest <= 3; ++steepest)
        for (int hill = 0; hill < 4; ++hill) {
          int height[side + 1][side + 1];
          for (int x = 0; x <= side; ++x)
            for (int z = 0; z <= side; ++z) {
              const int behind = x ? height[x - 1][z] : 40, beside = z ? height[x][z - 1] : 40;
              height[x][z] = std::max(9, std::min(behind, beside) - static_cast<int>(random.next(0, steepest)));
              fill({x, 9, z}, {x, 42, z}, air);
              fill({x, 9, z}, {x, height[x][z], z}, stone);
            }
          plain.anna.go({0, height[0][0] + 0.5, 0}).wait(0.3);
          plain.line("walk 14 14");
          SAME(plain.health(), 20);
        }
    }};

const Test bridge{
    "who sneaks backwards and builds has a bridge, from wherever they begin", [] {
      Plain plain;
      fill({0, 30, 0}, {0, 30, 3}, stone);
      for (const int begin : {1, 3}) {
        plain.anna.go(Vec{0, 30.5, 1.0 * begin}).turn(180, 80).holds(ItemStack(stone, 64));
        plain.line("keys sneak down place");
        plain.line("wait 10");
        SAME(plain.anna.player().pos().y, 30.5);
        CHECK(plain.anna.player().pos().z > 6);
      }
    }};

const Test bridge_to_vines{
    "who builds a bridge backwards stops before vines that hang there, and doesn't climb down them", [] {
      Plain plain;
      fill({0, 30, 0}, {0, 30, 3}, stone);
      fill({0, 33, 8}, {0, 33, 8}, stone);
      fill({0, 31, 8}, {0, 32, 8}, "kyr_crimson:weeping_vines");
      plain.anna.go(Vec{0, 30.5, 3}).turn(180, 80).holds(ItemStack(stone, 64));
      plain.line("keys sneak down place");
      const std::string told = plain.line("wait 20");
      SAME(contains(told, "stopped by Weeping Vines at (0,31,8) behind you") ? "" : told, "");
      SAME(plain.anna.player().pos().y, 30.5);
    }};

const Test walk_to_vines{
    "who wants farther than their bridge leads stops on its end, and not in the vines that hang behind it", [] {
      for (const char* walk : {"walk 0 40", "walk 0 31 40"}) {
        Plain plain;
        fill({0, 30, 0}, {0, 30, 7}, stone);
        fill({0, 33, 8}, {0, 33, 8}, stone);
        fill({0, 29, 8}, {0, 32, 8}, "kyr_crimson:weeping_vines");
        plain.anna.go({0, 30.5, 4}).wait(0.2);
        plain.line(walk);
        SAME(values(walk, node_at(plain.anna.player().pos())), values(walk, Pos{0, 31, 7}));
      }
    }};

const Test straight_on_to_vines{
    "who walks straight on stops before vines or a ladder that end in the air, and may step onto those that lead down",
    [] {
      constexpr Name vines = "kyr_crimson:weeping_vines", ladder = "kyr_core:ladder";
      constexpr int edge = 7, on_it = 8;
      const struct {
        Name thing;
        int low, high;  // of it, behind the edge of the floor at the height 30
        const char *keys, *line;
        int end;
      } rows[] = {{vines, 27, 30, "keys", "walk 40", edge}, {vines, 27, 30, "keys dig", "walk 40", edge},
          {vines, 28, 33, "keys", "walk 4", edge}, {vines, 31, 33, "keys", "walk 5", edge},
          {vines, 10, 30, "keys", "walk 4", edge}, {ladder, 27, 30, "keys", "walk 4", edge},
          {vines, 9, 30, "keys", "walk 4", on_it}, {ladder, 9, 30, "keys", "walk 4", on_it}};
      for (const auto& [thing, low, high, keys, typed, end] : rows) {
        Plain plain;
        fill({0, 30, 0}, {0, 30, 7}, stone);
        if (thing == ladder) fill({0, low, 9}, {0, high, 9}, stone);
        for (int y = low; y <= high; ++y) set_node({0, y, 8}, {thing, 4});
        if (low == 10) set_node({0, 8, 8}, {lava});
        plain.anna.go({0, 30.5, 4}).wait(0.2);
        plain.line(keys);
        const std::string told = plain.line(typed);
        const Vec feet = plain.anna.player().pos();
        SAME(values(keys, typed, thing, low, std::lround(feet.z), std::lround(feet.y + 0.5),
                 contains(told, "a deep drop")),
            values(keys, typed, thing, low, end, 31, end == edge));
      }
    }};

const Test off_top_of_ladder{
    "who hangs at the top of a ladder, level with the floor behind it, walks straight on onto that floor", [] {
      Plain plain;
      fill({0, 9, 3}, {0, 11, 6}, stone);
      for (int y = 9; y <= 11; ++y) set_node({0, y, 2}, {"kyr_core:ladder", 5});
      plain.anna.go({0, 11.5, 2}).wait(0.2);
      plain.line("turn north");
      SAME(plain.line("walk 3"), "at (0,11.5,5), facing 0 (north)");
    }};

const Test bridge_from_vines{
    "nobody builds a bridge from the top of vines, down which they would climb, but from the edge before them", [] {
      const struct {
        double begin;
        const char *hangs, *called;
      } rows[] = {{7, "kyr_crimson:weeping_vines", "Weeping Vines"}, {8, "kyr_crimson:weeping_vines", "Weeping Vines"},
          {8, "kyr_core:ladder", "Ladder"}};
      for (const auto& [begin, hangs, called] : rows) {
        Plain plain;
        fill({0, 30, 0}, {0, 30, 7}, stone);
        for (int y = 20; y <= 30; ++y) set_node({0, y, 8}, {hangs, 5});
        plain.anna.go({0, 30.5, begin}).turn(180, 81).holds(ItemStack(stone, 64));
        plain.line("keys sneak down place");
        const std::string told = plain.line("wait 10");
        const Vec feet = plain.anna.player().pos();
        const bool is_told = contains(told, cat(called, " at (0,30,8) under you"));
        SAME(values(begin, std::lround(2 * feet.y), is_told, feet.z > 12), values(begin, 61, begin == 8, begin == 7));
      }
    }};

const Test slab_bridge{
    "a bridge of slabs goes on from a slab, and nobody puts a block into their own body there", [] {
      Plain plain;
      const Name slab = "kyr_stairs:slab_cobble";
      set_node({0, 30, 0}, {slab});
      plain.anna.go(Vec{0, 30, 0}).turn(180, 90).holds(ItemStack(stone, 64)).wait(0.3);
      CHECK(contains(plain.line("place"), "you stand there yourself"));
      plain.anna.turn(180, 81).holds(ItemStack(slab, 64));
      plain.line("keys sneak down place");
      plain.line("wait 9");
      SAME(plain.anna.player().pos().y, 30);
      CHECK(plain.anna.player().pos().z > 6);
    }};

const Test into_the_end{
    "whoever walks to a portal to the End steps into it, though lava lies below", [] {
      Plain plain;
      fill({-1, 7, 3}, {1, 7, 5}, lava);
      fill({-1, 8, 3}, {1, 8, 5}, "kyr_portals:portal_end");
      for (int x = -1; x <= 1; ++x) set_node({x, 8, 2}, {"kyr_portals:end_portal_frame_eye"});
      plain.line("walk portal");
      CHECK(contains(plain.line("look"), "you are in the End"));
    }};

const Test flooded_shaft{
    "whose way out of a mine leads up through water goes on when they have come up", [] {
      Plain plain;
      fill({-3, 9, -3}, {3, 17, 5}, stone);
      fill({0, 9, 0}, {0, 10, 2}, air);
      fill({0, 9, 3}, {0, 17, 3}, "kyr_core:water_source");
      plain.anna.wait(3);
      plain.line("walk 2 -2");
      SAME(node_at(plain.anna.player().pos() + Vec{0, 0.1, 0}), (Pos{2, 18, -2}));
    }};

const Test under_a_beam{
    "a bucket takes water of which only the lower part shows below a beam", [] {
      Plain plain;
      set_node({0, 10, 2}, {stone});
      set_node({0, 9, 3}, {"kyr_core:water_source"});
      plain.anna.holds("kyr_buckets:bucket_empty");
      plain.line("aim water");
      plain.line("place");
      SAME(plain.anna.player().wielded().name, "kyr_buckets:bucket_water");
    }};

const Test full_pockets{
    "who goes to something for which they have no room reads that", [] {
      Plain plain;
      for (int slot = 0; slot < 36; ++slot) plain.line("give \"kyr_core:cobble 64\"");
      give_or_drop({}, {3, 9, 0}, ItemStack("kyr_core:stick"));
      SAME(plain.line("walk stick"), "can't: you have no room for Stick");
    }};

const Test past_the_edge{
    "whose goal lies just past an edge stops on it, also beside a slope onto which they might yet turn", [] {
      Plain plain;
      fill({0, 30, 0}, {1, 30, 1}, stone);
      for (int z = 0; z <= 2; ++z) set_node({-1, 29 - z, z}, {stone});
      plain.anna.go(Vec{0.997, 30.5, 0}).turn(30, 0).wait(0.2);
      SAME(plain.line("walk 2"), "at (0,30.5,1), facing 30 (north-west); stopped by a deep drop");
      plain.line("keys sneak");
      CHECK(contains(plain.line("walk 2"), "stopped by the edge, as you sneak"));

      // Beyond a hole, and a little lower, there is a ledge.
      plain.line("keys");
      fill({10, 30, 0}, {10, 30, 1}, stone);
      fill({10, 29, 3}, {10, 29, 4}, stone);
      for (const double top : {30.5, 31.5}) {
        plain.anna.go(Vec{10, 30.5, 0}).turn(0, 0).wait(0.2);
        SAME(plain.line("walk 2"), cat("at (10,", top, ",1), facing 0 (north); stopped by a deep drop"));
        set_node({10, 31, 1}, {stone});  // now it lies behind a step up
      }
    }};

const Test rim_beside_chests{
    "who hangs on the rim of a hole beside a row of chests gets off it along the rim, and then to the place they name",
    [] {
      Plain plain;
      fill({0, 6, -2}, {0, 8, 4}, air);
      fill({1, 9, 0}, {1, 9, 1}, "kyr_chests:chest");
      fill({-2, 11, -3}, {3, 11, 5}, stone);  // so low that nobody gets onto a chest
      for (const double past : {0.8, 1.2, 1.6}) {
        for (const std::string& typed :
            {std::string("go 1 8.5 -1"), std::string("turn west"), std::string("keys sneak up"), std::string("wait 2"),
                std::string("turn north"), cat("wait ", past), std::string("keys")})
          plain.line(typed);
        const std::string told = plain.line("walk 5 -5");
        if (!told.starts_with("at (5,8.5,-5)")) SAME(cat("after ", past, " s: ", told), "at (5,8.5,-5)");
      }
    }};

const Test lava_beside_corner{
    "who is held up by a corner doesn't step aside into lava", [] {
      const struct {
        std::vector<Pos> stones, lava;
        const char* turn;
      } rows[] = {
          {{{0, 10, -1}, {1, 9, 1}}, {{-1, 8, 0}, {1, 8, 0}}, "turn 346"},
          {{{1, 10, 0}, {1, 11, 2}, {2, 9, 1}}, {{0, 8, 1}}, "turn 300"},
      };
      for (const auto& row : rows) {
        Plain plain;
        for (const Pos pos : row.stones) set_node(pos, {stone});
        for (const Pos pos : row.lava) set_node(pos, {lava});
        plain.line(row.turn);
        const std::string told = plain.line("walk 3");
        SAME(contains(told, "in Lava Source") ? told : "", "");
      }
    }};

const Test hole_before_bridge{
    "who can't jump over a hole below a lintel crosses it right beside there", [] {
      Plain plain;
      fill({-4, 13, -4}, {3, 19, 8}, stone);
      fill({-2, 15, -1}, {-1, 18, 0}, air);
      fill({-1, 12, -1}, {-1, 14, 0}, air);
      fill({0, 15, -1}, {0, 16, 6}, air);
      set_node({-2, 17, -1}, {stone}), set_node({-2, 18, -1}, {stone});
      plain.anna.go({-2, 14.5, 0}).wait(0.2);
      CHECK(plain.line("walk 0 15 5").starts_with("at (0,14.5,5)"));
    }};

const Test pillar_behind_gap{
    "who walks off a cliff doesn't fly over a gap onto a lower pillar, from which no way leads back", [] {
      Plain plain;
      fill({-1, 40, -3}, {1, 40, 0}, stone);
      fill({0, 20, 2}, {0, 37, 2}, stone);
      for (const double z : {0, -3}) {
        plain.anna.go({0, 40.5, z}).wait(0.2);
        SAME(plain.line("walk 20"), "at (0,40.5,0), facing 0 (north); stopped by a deep drop");
      }
      plain.line("turn south");
      CHECK(contains(plain.line("walk back 20"), "at (0,40.5,0)"));
      fill({-3, 37, 2}, {3, 37, 9}, stone);  // a floor is another matter
      plain.line("turn north");
      CHECK(contains(plain.line("walk 6"), "at (0,37.5,"));
    }};

const Test dangers{
    "a walk ends before what would hurt, in the middle of the last good node", [] {
      const struct {
        const char* danger;
        void (*build)(Plain& plain);
        const char* answer;
      } rows[] = {
          {"lava behind low ground",
              [](Plain& p) {
                fill({0, 8, 3}, {0, 8, 6}, air);
                fill({0, 7, 5}, {0, 7, 6}, lava);
              },
              "at (0,7.5,4), facing 0 (north); stopped by Lava Source"},
          {"lava below a bank",
              [](Plain& p) {
                fill({0, 8, 4}, {0, 8, 5}, air);
                fill({0, 7, 4}, {0, 7, 5}, lava);
              },
              "at (0,8.5,3), facing 0 (north); stopped by Lava Source"},
          {"a cliff behind a step",
              [](Plain& p) {
                fill({-1, 30, 0}, {1, 30, 3}, stone);
                set_node({0, 31, 3}, {stone});
                p.anna.go({0, 30.5, 0}).wait(0.2);
              },
              "at (0,31.5,3), facing 0 (north); stopped by a deep drop"},
          {"a slope that gets steeper",
              [](Plain& p) {
                constexpr int tops[] = {40, 40, 39, 37, 34, 31, 28, 25, 22, 19, 16};
                for (int z = 0; z <= 10; ++z) fill({-1, tops[z] - 4, z}, {1, tops[z], z}, stone);
                p.anna.go({0, 40.5, 0}).wait(0.2);
              },
              nullptr},
          {"thorns",
              [](Plain& p) {
                set_node({0, 9, 3}, {"kyr_farming:sweet_berry_bush_3"});
              },
              "at (0,8.5,2), facing 0 (north); stopped by Sweet Berry Bush (Stage 3)"},
          {"a cactus",
              [](Plain& p) {
                set_node({0, 8, 3}, {"kyr_core:sand"}), set_node({0, 9, 3}, {"kyr_core:cactus"});
              },
              "at (0,8.5,2), facing 0 (north); stopped by Cactus"},
          {"hot ground",
              [](Plain& p) {
                set_node({0, 8, 3}, {"kyr_nether:magma"});
              },
              "at (0,8.5,2), facing 0 (north); stopped by Magma Block"},
      };
      for (const auto& row : rows) {
        Plain plain;
        row.build(plain);
        const std::string answer = plain.line("walk 12");
        if (row.answer) SAME(cat(row.danger, ": ", answer), cat(row.danger, ": ", row.answer));
        plain.anna.wait(2);
        SAME(cat(row.danger, " ", plain.health()), cat(row.danger, " 20"));
      }
    }};

const Test lava_behind_stream{
    "who wades down a stream comes to stand before the lava behind it, and not over its edge", [] {
      for (const double begin : {0.0, 3.4, 7.0}) {
        Plain plain;
        fill({-1, 9, -1}, {1, 9, 8}, stone);
        fill({0, 9, 0}, {0, 9, 8}, air);
        set_node({0, 9, 0}, {"kyr_core:water_source"});
        plain.anna.wait(9);  // it comes seven nodes far
        fill({0, 8, 8}, {0, 8, 9}, lava);
        plain.anna.go({0, 8.5, begin}).turn(0, 0).wait(1);
        const std::string told = plain.line("walk 9");
        SAME(contains(told, ",7), facing 0 (north); stopped by Lava Source") ? "" : told, "");
        plain.anna.wait(9);
        SAME(plain.health(), 20);
      }
    }};

const Test up_to_somebody{
    "who walks to somebody comes near enough to hit them", [] {
      Plain plain;
      Hand bob(plain.game, "bob");
      bob.go(Vec{0, 8.5, 3.3});
      plain.line("walk bob");
      CHECK(contains(plain.line("hit"), "bob health "));
      for (int blow = 0; blow < 12; ++blow) {  // who is well fed may heal in the moment of a blow
        plain.anna.go(Vec{0, 8.5, 0});
        bob.go(Vec{0, 8.5, 2.8}).wait(0.7);
        SAME(values(blow, contains(plain.line("hit bob"), "too far away")), values(blow, false));
      }
    }};

const Test past_somebody{
    "who walks to a place goes round those who stand in the way, also when they began at one place", [] {
      Plain plain;
      Hand ben(plain.game, "ben");
      for (const int z : {4, 0}) {
        ben.go(Vec{0, 8.5, 1.0 * z}).wait(0.2);
        plain.anna.go(Vec{0, 8.5, 0}).wait(0.2);
        CHECK(plain.line("walk 0 8").starts_with("at (0,8.5,8)"));
      }
    }};

const Test next_tree{
    "who has dug a tree as far up as they reach goes to the next one, also when it stands far away", [] {
      Plain plain;
      fill({0, 9, 3}, {0, 18, 3}, "kyr_core:tree");
      force_node({0, 9, 43});
      fill({0, 9, 43}, {0, 12, 43}, "kyr_core:tree");
      for (int i = 0; i < 8; ++i) plain.line("dig wood");
      CHECK(plain.anna.player().pos().z > 35);
    }};

const Test hanging_trunk{
    "who walks to wood passes the trunk that hangs out of reach", [] {
      Plain plain;
      fill({0, 15, 3}, {0, 18, 3}, "kyr_core:tree");
      force_node({0, 9, 43});
      fill({0, 9, 43}, {0, 12, 43}, "kyr_core:tree");
      plain.line("walk wood");
      CHECK(plain.anna.player().pos().z > 35);
    }};

const Test rowing{
    "in a boat a walk leads to a place behind one or behind a bank, and ends there", [] {
      Plain plain;
      for (int x = -24; x <= 24; x += 16)
        for (const int z : {40, 56}) force_node({x, 9, z});
      fill({-25, 8, -25}, {25, 8, 60}, "kyr_core:water_source");
      type_lines(plain, {"give kyr_boats:boat", "aim 0 8 2", "place", "aim boat", "place"});
      CHECK(!!plain.anna.player().parent());
      plain.line("walk -10 -18");
      plain.anna.wait(2);
      CHECK(distance(plain.anna.player().pos(), {-10, 8.5, -18}) < 3);
      fill({-25, 8, 18}, {18, 9, 24}, stone);
      plain.line("walk -10 50");  // round a tongue of land
      plain.anna.wait(2);
      CHECK(distance(plain.anna.player().pos(), {-10, 8.5, 50}) < 3);
    }};

const Test canal{
    "a boat gets from a lake into a canal as narrow as itself, round its bend and back, but not up a waterfall", [] {
      constexpr Name water = "kyr_core:water_source";
      const auto boarded = [](Plain& plain) {
        fill({-6, 7, -7}, {6, 8, 6}, water);
        plain.anna.go({0, 8.5, -8}).turn(0, 30);
        type_lines(plain, {"give kyr_boats:boat", "place boat 2 8 -5", "aim boat", "place"});
        CHECK(!!plain.anna.player().parent());
      };
      {
        Plain plain;
        boarded(plain);
        fill({0, 8, 7}, {0, 8, 20}, water);
        fill({1, 8, 20}, {10, 8, 20}, water);
        plain.line("walk 10 20");
        CHECK(distance(plain.anna.player().pos(), {10, 8.5, 20}) < 2);
        plain.line("walk 4 -3");
        CHECK(distance(plain.anna.player().pos(), {4, 8.5, -3}) < 2);
        // To a shut house behind the beach.
        fill({-3, 9, 24}, {3, 12, 30}, stone);
        fill({-2, 9, 25}, {2, 11, 29}, air);
        set_node({0, 10, 24}, {"kyr_doors:wooden_door_t_1"});
        set_node({0, 9, 24}, {"kyr_doors:wooden_door_b_1"});
        CHECK(contains(plain.line("walk 0 27"), "get off first"));
      }
      Plain plain;
      boarded(plain);
      fill({0, 8, 7}, {0, 8, 20}, air);
      fill({0, 7, 7}, {0, 7, 20}, water);
      plain.anna.wait(2);
      plain.line("walk 0 20");
      CHECK(distance(plain.anna.player().pos(), {0, 7.5, 20}) < 2);
      CHECK(contains(plain.line("walk 4 -3"), "no water in sight leads nearer, so get off first"));
      CHECK(plain.anna.player().pos().y > 7.3);
    }};

const Test railway{
    "in a minecart a walk leads along the rails, back too, and ends there, or before who stands on them", [] {
      Plain plain;
      for (const int x : {-10, 10, 30}) force_node({x, 9, 0});
      for (int x = -8; x <= 30; ++x) set_node({x, 9, 0}, {"kyr_minecarts:rail_v2", 1});
      plain.anna.go({-2, 8.5, 0}).turn(-90, 0);
      type_lines(plain, {"give kyr_minecarts:minecart", "aim 0 9 0", "place", "aim minecart", "place"});
      const auto is_at = [&](double x) {
        plain.anna.wait(3);
        return std::abs(plain.anna.player().pos().x - x) < 2;
      };
      plain.line("walk 10");
      CHECK(is_at(10));
      plain.line("walk 2 0");
      CHECK(is_at(2));
      plain.line("walk 20 0");
      CHECK(is_at(20));
      plain.line("join finn");
      plain.line("go 10 0");
      plain.line("as anna");
      const std::string told = plain.line("walk 0 0");
      SAME(contains(told, "stopped by finn; 1") ? "" : told, "");
    }};

const Test out_of_lava{
    "who stands in lava walks out of it, and on while they burn", [] {
      Plain plain;
      fill({-2, 8, 2}, {2, 8, 6}, lava);
      plain.anna.go({0, 8, 4}).turn(0, 0);
      SAME(plain.line("walk back 5"), "at (0,8.5,-1), facing 0 (north)");
      SAME(plain.line("walk back 9"), "at (0,8.5,-10), facing 0 (north)");
    }};

const Test under_a_house{
    "who swims below their house on piles comes up beside it and climbs in, before they are out of breath", [] {
      Plain plain;
      fill({-8, 1, -8}, {8, 9, 8}, "kyr_core:water_source");
      fill({-2, 10, -2}, {2, 10, 2}, "kyr_core:wood");
      plain.anna.go({0, 7.5, 0});
      CHECK(plain.line("walk 0 11 0").starts_with("at (0,10.5,0), facing"));
      SAME(plain.health(), 20);
    }};

const Test nearest_way_out_of_lava{
    "who stands in lava gets out where that is nearest, also when their goal lies behind it", [] {
      const auto tunnel = [](Plain& p, Pos begin, Pos end) {
        fill({-2, 9, -10}, {2, 12, 20}, stone);
        fill({0, 9, -10}, {0, 10, 20}, air);
        fill(begin, end, lava);
      };
      const struct {
        const char* where;
        std::function<void(Plain& plain)> build;
        Vec feet;
        const char* walk;
      } rows[] = {
          {"a tunnel flooded from ahead",
              [&](Plain& p) {
                tunnel(p, {0, 9, 5}, {0, 9, 9});
              },
              {0, 8.5, 5}, "walk 0 16"},
          {"a tunnel flooded from behind",
              [&](Plain& p) {
                tunnel(p, {0, 9, 1}, {0, 9, 5});
              },
              {0, 8.5, 5}, "walk 0 -9"},
          {"a tunnel flooded up to its end",
              [&](Plain& p) {
                tunnel(p, {0, 9, 5}, {0, 10, 20});
              },
              {0, 8.5, 5}, "walk 4"},
          {"a lake",
              [](Plain& p) {
                fill({-9, 8, 1}, {9, 8, 6}, lava);
              },
              {0, 8.2, 1}, "walk 0 16"},
          {"a pool with a rim",
              [](Plain& p) {
                fill({-4, 9, 0}, {4, 9, 7}, stone);
                fill({-3, 9, 1}, {3, 9, 6}, air);
                fill({-3, 8, 1}, {3, 8, 6}, lava);
              },
              {0, 8.2, 2}, "walk 0 16"},
          {"over the middle of a lake",
              [](Plain& p) {
                fill({-9, 8, -4}, {9, 8, 4}, lava);
              },
              {0, 10, 0}, "walk 0 16"},
          {"a pit in a low tunnel, whose floor lies a node above the lava",
              [&](Plain& p) {
                tunnel(p, {0, 8, 0}, {0, 8, 3});
                fill({-2, 7, -10}, {2, 7, 20}, stone);
                fill({0, 11, -10}, {0, 11, 20}, air);
                fill({0, 9, -10}, {0, 9, -1}, stone);
                fill({0, 9, 4}, {0, 9, 20}, stone);
              },
              {0, 7.5, 1}, "walk 0 9"},
          {"a pool below vines and a low ceiling",
              [](Plain& p) {
                fill({-1, 8, -1}, {1, 8, 1}, lava);
                fill({-4, 11, -4}, {4, 11, 4}, stone);
                fill({0, 9, 0}, {0, 10, 0}, "kyr_crimson:weeping_vines");
              },
              {0, 7.5, 0}, "walk 3 0"},
      };
      for (const auto& row : rows) {
        Plain plain;
        row.build(plain);
        plain.anna.go(row.feet);
        plain.line(row.walk);
        const Pos feet = node_at(plain.anna.player().pos() + Vec{0, 0.1, 0});
        SAME(values(row.where, plain.health() > 8, def_at(feet).damage_per_second), values(row.where, true, 0));
      }
    }};

const Test back_out_of_lava{
    "whom a blow throws off their doorstep into lava gets back onto it at once, and not out at the other side", [] {
      Plain plain;
      fill({-3, 8, -6}, {3, 8, 0}, air);
      fill({0, 8, 0}, {0, 8, 0}, lava);
      plain.anna.go({0, 8.4, -0.4});
      double farthest = 0;
      on_step.add([&](double) { farthest = std::min(farthest, plain.anna.player().pos().z); });
      plain.line("walk 0 9 1");
      SAME(values(farthest > -0.6, plain.health() > 8, node_at(plain.anna.player().pos())),
          values(true, true, Pos{0, 9, 1}));
    }};

const Test hatch_in_ice{
    "who comes over the ice to the hatch above their ladder is soon down it, and doesn't slide round it", [] {
      constexpr double soon = 5;  // seconds, two of them on the ladder
      Plain plain;
      fill({-8, 8, -8}, {8, 8, 8}, "kyr_core:ice");
      for (int y = 2; y <= 8; ++y) set_node({0, y, 0}, {"kyr_core:ladder", 3});
      for (const Vec start : {Vec{-1.6, 8.5, 1.6}, {3, 8.5, -3}, {-2, 8.5, -2}}) {
        plain.anna.go(start).wait(0.2);
        const auto begin = step_time();
        plain.line("walk 0 3 0");
        const double seconds = static_cast<double>(step_time() - begin) / 1e6;
        SAME(values(start, plain.anna.player().pos().y < 3, seconds < soon), values(start, true, true));
      }
    }};

// A house on the bottom of the frozen sea, from which a ladder leads up to a hatch in the ice.
struct SunkenHouse : Plain {
  explicit SunkenHouse(bool is_open) {
    for (const int x : {-16, 0, 16}) force_node({x, -8, 0});
    fill({-9, -11, -5}, {19, 8, 6}, stone);
    fill({-8, -10, -4}, {18, 7, 5}, "kyr_core:water_source");
    fill({-8, 8, -4}, {18, 8, 5}, "kyr_core:ice");
    fill({-2, -10, -3}, {4, -8, 1}, stone);
    fill({-1, -10, -2}, {3, -9, 0}, air);
    fill({0, -10, 1}, {0, 8, 1}, "kyr_core:tree");  // a mast
    for (int y = -10; y <= 8; ++y) set_node({0, y, 0}, {"kyr_core:ladder", 4});
    set_node({0, 9, 0}, {is_open ? "kyr_doors:trapdoor_open" : "kyr_doors:trapdoor"});
    anna.go({2, -10.5, -1}).wait(0.2);
  }
  bool has_all_air() { return anna.player().breath() == anna.player().properties().breath_max; }
};

const Test ladder_in_sea{
    "whose ladder stands in the sea climbs in its air, also while they sneak, and reads of the hatch that is shut", [] {
      const struct {
        bool is_open;
        const char *keys, *line, *told;
      } rows[] = {
          {true, "keys", "walk 0 7 0", "at (0,6."},
          {true, "keys", "walk 3 9 3", "at (3,8.5,3)"},
          {true, "keys sneak", "walk 0 4 0", "at (0,3."},
          {false, "keys", "walk 0 7 0", "at (0,6."},
          {false, "keys", "walk 30 9 3", "Trapdoor at (0,9,0) is in the way"},
          {false, "keys", "walk 12 0", "Trapdoor at (0,9,0) is in the way"},
      };
      for (const auto& row : rows) {
        SunkenHouse house(row.is_open);
        house.line(row.keys);
        const std::string told = house.line(row.line);
        const double height = house.anna.player().pos().y;
        SAME(contains(told, row.told) ? "" : cat(row.line, ": ", told), "");
        CHECK(house.has_all_air());
        house.line("wait 2");
        const double sunk = height - house.anna.player().pos().y;
        SAME(values(row.keys, row.line, std::abs(sunk) < 0.2 ? 0 : sunk), values(row.keys, row.line, 0));
      }
    }};

const Test door_below_ladder{
    "who comes down their ladder into a room doesn't fall into the door that stands under its last rung", [] {
      SunkenHouse house(true);
      fill({-1, -14, -1}, {1, -11, 1}, stone);
      set_node({0, -12, 0}, {"kyr_doors:wooden_door_b_2", 3});
      set_node({0, -11, 0}, {"kyr_doors:wooden_door_t_2", 3});
      for (int i = 0; i < 8; ++i) {  // from each they come down at another moment of a step
        house.anna.go({0, 3.4 - 0.04 * i, 0}).wait(0.1);
        const std::string told = house.line("walk 2 -10 -1");
        SAME(contains(told, "at (2,-10.5,-1)") ? "" : told, "");
      }
    }};

const Test dives_to_ladder{
    "who holds the sneak key in a hole in the ice dives to a ladder below it, and doesn't go there over the ice", [] {
      SunkenHouse house(true);
      fill({8, 8, 0}, {8, 8, 0}, "kyr_core:water_source");
      house.anna.go({8.3, 8.5, 0}).wait(0.2);
      house.line("keys sneak");
      const std::string told = house.line("walk 0 2 0");
      SAME(contains(told, "at (0,1.") ? "" : told, "");
      CHECK(contains(house.line("heard"), "bubble"));
    }};

const Test into_hole_in_ice{
    "who holds the sneak key gets into their hole in the ice, from its rim or some steps away, and down to the place",
    [] {
      Plain plain;
      fill({-10, -9, -10}, {10, 8, 10}, stone);
      fill({-9, -8, -9}, {9, 6, 9}, "kyr_core:water_source");
      fill({-9, 7, -9}, {9, 8, 9}, "kyr_core:ice");
      fill({0, 7, 0}, {0, 8, 0}, "kyr_core:water_source");
      for (const Vec start : {Vec{0.1, 8.5, -0.2}, {2, 8.5, 0}, {7, 8.5, 4}}) {
        plain.line("keys");
        plain.anna.go(start).wait(0.2);
        plain.line("keys sneak");
        const std::string told = plain.line("walk 0 0 0");
        SAME(values(start, contains(told, "at (0,-0.") ? "" : told), values(start, ""));
      }
    }};

const Test beside_hole_in_ice{
    "who names a place deep under the ice dives to it by the hole beside it, and reads which ice to dig without one",
    [] {
      Plain plain;
      fill({-10, -9, -10}, {10, 8, 10}, stone);
      fill({-9, -8, -9}, {9, 6, 9}, "kyr_core:water_source");
      fill({-9, 7, -9}, {9, 8, 9}, "kyr_core:ice");
      set_node({0, -8, 2}, {"kyr_doors:wooden_door_b_2", 3});
      set_node({0, -7, 2}, {"kyr_doors:wooden_door_t_2", 3});
      for (const Name hole : {Name("kyr_core:water_source"), Name("kyr_core:ice")}) {
        fill({0, 7, 0}, {0, 8, 0}, hole);
        plain.anna.go({-1, 8.5, -2}).wait(0.2);
        plain.line("keys sneak");
        const std::string told = plain.line("walk 0 -8 2");
        const bool is_told = contains(told, "Ice under you is in the way: dig 0 8 2 0 7 2 opens it");
        SAME((hole == "kyr_core:ice" ? is_told : contains(told, "at (0,-8.5,2)")) ? "" : told, "");
      }
    }};

const Test from_rim_of_hole{
    "who names a place deep under the ice, and sneaks over the rim of their hole, dives there by one line", [] {
      Plain plain;
      fill({-3, -9, -18}, {11, 8, 14}, stone);
      fill({-2, -8, -17}, {10, 7, 13}, "kyr_core:water_source");
      fill({-2, 8, -17}, {10, 8, 13}, "kyr_core:ice");
      for (const int x : {1, 8}) set_node({x, 8, 0}, {"kyr_core:water_source"});
      plain.line("keys sneak");
      const std::string told = plain.line("walk -1 -8 0");
      SAME(distance(plain.anna.player().pos(), {-1, -8, 0}) < 3 ? "" : told, "");
    }};

const Test round_corners_of_ruin{
    "who dives through the storeys of a sunken ruin loses no breath at each corner, and gets to the air of their door",
    [] {
      Plain plain;
      constexpr int bottom = -8, wide = 2;
      fill({-3, bottom - 1, -3}, {3, 8, 3}, stone);
      fill({-2, bottom, -wide}, {2, 7, wide}, "kyr_core:water_source");
      fill({-2, 8, -wide}, {2, 8, wide}, "kyr_core:ice");
      set_node({0, 8, wide}, {"kyr_core:water_source"});
      for (const Pos hole : {Pos{0, 3, -wide}, {0, -1, wide}, {0, -5, -wide}}) {
        fill({-2, hole.y, -wide}, {2, hole.y, wide}, stone);
        set_node(hole, {"kyr_core:water_source"});
      }
      set_node({0, bottom, 0}, {"kyr_doors:wooden_door_b_2", 3});
      set_node({0, bottom + 1, 0}, {"kyr_doors:wooden_door_t_2", 3});
      plain.line("keys sneak");
      const std::string told = plain.line("walk 0 -8 0");
      SAME(contains(told, "at (0,-8.5,0)") ? "" : told, "");
      SAME(plain.health(), 20);
    }};

const Test off_melted_ice{
    "who has dug away the ice on which they stand dives from there at once", [] {
      Plain plain;
      fill({-10, -9, -10}, {10, 8, 10}, stone);
      fill({-9, -8, -9}, {9, 7, 9}, "kyr_core:water_source");
      fill({-9, 8, -9}, {9, 8, 9}, "kyr_core:ice");
      type_lines(plain, {"dig 0 8 0", "keys sneak"});
      const std::string told = plain.line("walk 0 -8 0");
      SAME(contains(told, "at (0,-8.") ? "" : told, "");
    }};

const Test onto_ladder_in_sea{
    "who holds the sneak key gets down the step before their hatch, and off the top of a ladder under water", [] {
      SunkenHouse house(true);
      fill({0, 8, -3}, {0, 8, -1}, air);  // a hollow beside the ladder
      fill({0, 7, -3}, {0, 7, -1}, "kyr_core:ice");
      fill({10, -1, 1}, {10, 0, 1}, stone);
      for (const int y : {-1, 0}) set_node({10, y, 0}, {"kyr_core:ladder", 4});
      const struct {
        Vec start;
        const char *line, *told;
      } rows[] = {{{0, 8.5, -4}, "walk 2 -10 -1", "at (2,-10.5,-1)"}, {{10, 0.4963, -0.443}, "walk 10 0 0", "at (10,"}};
      for (const auto& [start, line, end] : rows) {
        house.line("keys");
        house.anna.go(start);
        house.line("keys sneak");
        const std::string told = house.line(line);
        SAME(contains(told, end) && !contains(told, "stopped") ? "" : told, "");
      }
    }};

const Test sneaks_on{
    "who sneaks drops as many as they name, and holds no key any more when they come back to life", [] {
      Plain plain;
      type_lines(plain, {"give \"kyr_core:dirt 8\"", "keys sneak"});
      CHECK(plain.line("drop 3 dirt").starts_with("you drop 3 Dirt; in the hand: 5 Dirt"));
      CHECK(plain.anna.player().holds(Key::sneak));
      type_lines(plain, {"say /kill anna", "press respawn"});
      CHECK(plain.health() == 20 && !plain.anna.player().controls().bits);
    }};

const Test home_past_stalker{
    "who runs from a stalker on their way into a house reads of it, and of no long way by the back door", [] {
      for (const Pos stalker : {Pos{0, 9, 2}, {1, 9, 2}, {-1, 9, 2}}) {
        Plain plain;
        plain.anna.go(0, 60).wait(0.2);
        fill({-3, 9, 8}, {3, 12, 14}, stone);
        fill({-2, 9, 9}, {2, 11, 13}, air);
        fill({-1, 9, 15}, {1, 12, 75}, stone);
        fill({0, 9, 14}, {0, 10, 75}, air);
        fill({0, 9, 8}, {0, 10, 8}, air);
        plain.start();
        plain.line(cat("say /summon mobs_yrm:stalker ", stalker.x, ",9,", stalker.z));
        Person typist(plain.game);
        type_lines(typist, {"as anna", "wait 3"});
        const std::string told = typist.line("walk 0 9 12");
        SAME(told.starts_with("at (0,8.5,12)") || contains(told, "hisses") ? "" : told, "");
      }
    }};

const Test chest_behind_door{
    "who has opened the door before the chest they want is led on to that one, though another one shows far off", [] {
      Plain plain;
      fill({-3, 9, 4}, {5, 12, 8}, stone);
      fill({-2, 9, 5}, {4, 11, 7}, air);
      fill({0, 9, 4}, {0, 10, 4}, air);
      set_node({3, 10, 4}, {"kyr_core:glass"});
      type_lines(plain, {"give kyr_doors:wooden_door", "go 0 9 1", "place door 0 9 4"});
      set_node({3, 9, 6}, {"kyr_chests:chest"});
      set_node({0, 9, -24}, {"kyr_chests:chest"});
      plain.anna.go({3, 8.5, 0}).turn(0, 0).wait(0.2);
      std::string told = plain.line("walk chest");
      SAME(contains(told, "the closed Oak Door at (0,9,4) is in the way; place opens it") ? "" : told, "");
      plain.line("place");
      told = plain.line("walk chest");
      SAME(contains(told, "aims at Chest at (3,9,6)") ? "" : told, "");
    }};

const Test charge_on_way{
    "who walks past TNT that burns lets it blow up first, from far enough", [] {
      for (const Pos charge : {Pos{1, 9, 12}, Pos{-1, 9, 15}}) {
        Plain plain;
        set_node(charge, {"kyr_tnt:tnt"});
        plain.anna.go(Vec(charge) - Vec{2, 0.5, 0}).wait(0.2);
        for (const std::string& typed : {std::string("give kyr_fire:flint_and_steel"), std::string("slot flint"),
                 cat("aim ", charge.x, " 9 ", charge.z), std::string("place"), std::string("go 0 0")})
          plain.line(typed);
        const std::string told = plain.line("walk 0 30");
        SAME(told == "at (0,8.5,30), facing 0 (north)" && plain.health() == 20 ? "" : told, "");
      }
    }};

const Test charge_beside_them{
    "who is in the reach of TNT that burns, or has a stalker or lava behind them, comes past it unhurt", [] {
      const struct {
        Pos charge;
        Vec feet;
        const char *behind, *walk;
      } cases[] = {
          {{3, 9, 0}, {1, 8.5, 0}, "", "walk 20 0"},
          {{3, 9, 0}, {0, 8.5, 0}, "", "walk 30 0"},
          {{2, 9, 14}, {0, 8.5, 0}, "say /summon mobs_yrm:stalker 0,9,-5", "walk 0 40"},
          {{2, 9, 14}, {0, 8.5, 0}, "set 0 9 -2 kyr_core:lava_source", "walk 0 40"},
      };
      for (const auto& [charge, feet, behind, walk] : cases) {
        Plain plain;
        plain.line("clock 0");
        set_node(charge, {"kyr_tnt:tnt"});
        plain.anna.go(Vec(charge) - Vec{2, 0.5, 0}).wait(0.2);
        for (const std::string& typed : {std::string("give kyr_fire:flint_and_steel"), std::string("slot flint"),
                 cat("aim ", charge.x, " 9 ", charge.z), std::string("place")})
          plain.line(typed);
        plain.anna.go(feet);
        if (*behind) plain.line(behind);
        const std::string told = plain.line(walk);
        plain.anna.wait(3);
        SAME(plain.health() == 20 && !contains(told, "stopped") ? "" : told, "");
      }
    }};

// Out of whose shelter the way leads round a corner, and there zombies wait.
const Test out_of_shelter{
    "whoever comes out of their shelter before many monsters goes back in and reads of them, but a few stop nobody",
    [] {
      for (const int zombies : {1, 6}) {
        Plain plain;
        fill({-3, 9, -3}, {3, 12, 3}, stone);
        fill({-2, 9, -2}, {2, 11, 2}, air);
        fill({3, 9, -1}, {3, 10, -1}, air);
        plain.line("clock 0");
        for (int i = 0; i < zombies; ++i) add_entity({2.0 * i - 4, 8.5, 14}, "mobs_yrm:zombie");
        plain.anna.go({0, 8.5, 0}).wait(0.2);
        const std::string told = plain.line("walk 0 8");
        const bool is_back =
            contains(told, " more, which come after you: type it again") &&
            distance(plain.anna.player().pos(), {0, 8.5, 0}) < 1.5;
        SAME(is_back == (zombies > 1) && plain.health() == 20 ? "" : told, "");
        plain.line("walk 0 8");
        SAME(std::max(std::abs(plain.anna.player().pos().x), plain.anna.player().pos().z) > 3, true);
      }
    }};

const Test into_their_midst{
    "who comes out of a long tunnel, or over open land, into the midst of many monsters reads of them first", [] {
      const struct {
        bool is_in_tunnel;
        const char* walk;
        bool is_stopped;
      } ways[] = {{true, "walk -8 0", true}, {false, "walk 0 30", true}, {false, "walk 0 -30", false}};
      for (const auto& [is_in_tunnel, walk, is_stopped] : ways) {
        Plain plain;
        if (is_in_tunnel) fill({-3, 9, -24}, {3, 12, 0}, stone);
        if (is_in_tunnel) fill({0, 9, -24}, {0, 10, 0}, air);
        plain.line("clock 0");
        for (int i = 0; i < 6; ++i) add_entity({2.0 * i - 5, 8.5, 13}, "mobs_yrm:zombie");
        plain.anna.go({0, 8.5, is_in_tunnel ? -23.0 : 0.0}).wait(0.2);
        const std::string told = plain.line(walk);
        SAME(contains(told, " more, which come after you: type it again") == is_stopped ? "" : told, "");
        SAME(plain.health(), 20);
      }
    }};

const Test other_monsters{
    "who has read of many monsters, and soon comes to as many others elsewhere, reads of those, too", [] {
      Plain plain;
      plain.line("clock 0");
      for (const double x : {0.0, 70.0}) {
        plain.anna.go({x, 8.5, 0}).wait(1);
        for (int i = 0; i < 6; ++i) add_entity({x + 2 * i - 5, 8.5, 13}, "mobs_yrm:zombie");
        plain.anna.wait(0.2);
        const std::string told = plain.line(cat("walk ", x, " 30"));
        SAME(contains(told, " more, which come after you: type it again") ? "" : told, "");
      }
    }};

const Test house_before_zombies{
    "who has opened their door before many zombies and walks on stays in, and shuts it", [] {
      Plain plain;
      fill({-3, 9, -3}, {3, 12, 3}, stone);
      fill({-2, 9, -2}, {2, 11, 2}, air);
      fill({0, 9, 3}, {0, 10, 3}, air);
      type_lines(plain, {"give kyr_doors:wooden_door", "go 0 8.5 0", "place door 0 9 3", "clock 0"});
      for (int i = 0; i < 6; ++i) add_entity({2.0 * i - 4, 8.5, 14}, "mobs_yrm:zombie");
      std::string told;
      for (const char* line : {"aim door", "place", "walk 0 8", "wait 9"}) told += plain.line(line) + "\n";
      SAME(contains(told, "more, which come after you") && plain.health() == 20 ? "" : told, "");
    }};

// Among stalkers, some of which stand before it.
const Test refuge_near{
    "who is chased by stalkers gets down their ladder, up their tower or into their house, and shuts its door", [] {
      const struct {
        const char* name;
        Pos goal;
        void (*build)();
      } rows[] = {
          {"tower", {0, 17, 0},
              [] {
                fill({-1, 9, -1}, {1, 16, 1}, stone);
                for (int y = 9; y <= 16; ++y) set_node({0, y, 2}, {"kyr_core:ladder", 5});
              }},
          {"cellar", {2, 1, 0},
              [] {
                fill({-3, 0, -3}, {3, 8, 3}, stone);
                fill({-2, 1, -2}, {2, 3, 2}, air);
                for (int y = 1; y <= 8; ++y) set_node({0, y, 0}, {"kyr_core:ladder", 5});
              }},
          {"house", {0, 9, 0},
              [] {
                fill({-3, 9, -3}, {3, 12, 3}, stone);
                fill({-2, 9, -2}, {2, 11, 2}, air);
                fill({0, 9, 3}, {0, 10, 3}, air);
              }},
      };
      for (const auto& [name, goal, build] : rows) {
        Plain plain;
        build();
        if (name == std::string("house"))
          type_lines(plain, {"give kyr_doors:wooden_door", "go 0 8.5 0", "place door 0 9 3"});
        plain.anna.go({0, 8.5, 11});
        for (const auto& [x, z] : {std::pair{4, 6}, {-4, 6}, {0, 16}, {5, 10}})
          plain.line(cat("say /summon mobs_yrm:stalker ", x, ",9,", z));
        plain.line("wait 0.3");
        std::string told;
        const auto is_there = [&] { return distance(plain.anna.player().pos(), Vec(goal) - Vec{0, 0.5, 0}) < 1; };
        for (int lines = 0; lines < 4 && !is_there(); ++lines)
          told += plain.line(cat("walk ", goal.x, " ", goal.y, " ", goal.z)) + "\n";
        plain.line("wait 9");
        SAME(is_there() && plain.health() == 20 ? "" : cat(name, ": ", told), "");
      }
    }};

const Test taken_house{
    "who is chased to their shut door doesn't open it to a stalker", [] {
      Plain plain;
      fill({-3, 9, -3}, {3, 12, 3}, stone);
      fill({-2, 9, -2}, {2, 11, 2}, air);
      fill({0, 9, 3}, {0, 10, 3}, air);
      type_lines(plain, {"give kyr_doors:wooden_door", "go 0 8.5 0", "place door 0 9 3", "go 0 8.5 9", "clock 0"});
      type_lines(plain, {"say /summon mobs_yrm:zombie 3,9,16", "say /summon mobs_yrm:stalker 1,9,1", "wait 0.3"});
      std::string told;
      for (int i = 0; i < 2; ++i) told += plain.line("walk 0 9 0") + "\n";
      SAME(contains(told, "place opens it") && plain.anna.player().pos().z > 3 ? "" : told, "");
    }};

const Test pen_in_house{
    "who is chased home opens their shut door, also when they keep a zombie villager in a pen there", [] {
      Plain plain;
      fill({-3, 9, -5}, {3, 12, 3}, stone);
      fill({-2, 9, -4}, {2, 11, 2}, air);
      fill({-2, 9, -2}, {2, 9, -2}, "kyr_fences:fence");
      fill({0, 9, 3}, {0, 10, 3}, air);
      type_lines(plain,
          {"give kyr_doors:wooden_door", "go 0 8.5 0", "place door 0 9 3", "go 0 8.5 10", "clock 0",
              "say /summon mobs_yrm:villager_zombie 0,9,-4", "say /summon mobs_yrm:zombie 0,9,15", "wait 0.2"});
      const std::string told = plain.line("walk 0 9 1");
      SAME(plain.anna.player().pos().z < 2 ? "" : told, "");
    }};

const Test shut_before_monsters{
    "who has shut their door before monsters reads that they have to open it, and who waits outside", [] {
      Plain plain;
      fill({-3, 9, -3}, {3, 12, 3}, stone);
      fill({-2, 9, -2}, {2, 11, 2}, air);
      fill({0, 9, 3}, {0, 10, 3}, air);
      type_lines(plain, {"give kyr_doors:wooden_door", "go 0 8.5 0", "place door 0 9 3", "clock 0"});
      for (const int x : {-3, -1, 0, 1, 3}) plain.line(cat("say /summon mobs_yrm:zombie ", x, ",9,10"));
      type_lines(plain, {"wait 0.2", "aim door", "place"});
      for (const char* words : {"open the door, and then type it again", "monsters wait outside"}) {
        const std::string told = plain.line("walk 0 20");
        SAME(contains(told, words) ? "" : told, "");
      }
    }};

const Test stalker_in_stairs{
    "nobody walks down narrow stairs in which a stalker stands, and one reads why", [] {
      Plain plain;
      fill({-1, -6, 0}, {1, 8, 18}, stone);
      for (int z = 1; z <= 12; ++z) fill({0, 9 - z, z}, {0, std::min(8, 11 - z), z}, air);
      fill({0, -3, 13}, {0, -1, 17}, air);
      type_lines(plain,
          {"clock 0.3", "go 0 8.5 -4", "say /summon mobs_yrm:stalker 0,4,5", "say /summon mobs_yrm:stalker 0,9,-14",
              "wait 0.2"});
      const std::string told = plain.line("walk 0 -3 16");
      SAME(contains(told, "Stalker, which stands in the narrow passage ahead") ? "" : told, "");
      for (int i = 0; i < 3; ++i) plain.line("walk 0 -3 16");
      SAME(plain.health(), 20);
    }};

const Test stalker_in_way_out{
    "who reads of a stalker in the narrow stairs out of their mine gets past it by the same line", [] {
      Plain plain;
      fill({-2, -6, 0}, {2, 8, 22}, stone);
      for (int z = 1; z <= 12; ++z) fill({0, 9 - z, z}, {0, std::min(8, 12 - z), z}, air);
      fill({0, -3, 13}, {0, -2, 20}, air);
      type_lines(plain, {"clock 0", "go 0 -3.5 19", "say /summon mobs_yrm:stalker 0,1,8", "wait 0.2"});
      std::string told = plain.line("walk 0 9 -4");
      SAME(contains(told, "type it again to wait for it") ? "" : told, "");
      for (int i = 0; i < 12 && plain.anna.player().pos().y < 8; ++i) told += plain.line("walk 0 9 -4") + "\n";
      SAME(plain.anna.player().pos().y > 8 ? "" : told, "");
    }};

const Test run_on_stairs{
    "who runs down their stairs doesn't turn round on each of them, and is sooner at their foot than who walks", [] {
      Plain plain;
      fill({-2, -6, 0}, {2, 8, 22}, stone);
      for (int z = 1; z <= 12; ++z) fill({0, 9 - z, z}, {0, std::min(8, 12 - z), z}, air);
      fill({0, -3, 13}, {0, -2, 20}, air);
      double seconds[2] = {0, 0};  // walking, and running
      for (const int away : {4, 5, 6, 7, 8})
        for (const bool runs : {false, true}) {
          plain.line(runs ? "keys aux1" : "keys");
          plain.anna.go({0, 8.5, -1.0 * away}).wait(0.2);
          const double begun = exact_world_age();
          plain.line("walk 0 -3 19");
          seconds[runs] += exact_world_age() - begun;
        }
      SAME(seconds[1] < seconds[0] ? "" : cat(seconds[1], " s, and not less than ", seconds[0]), "");
    }};

const Test run_ashore{
    "who runs through a pond gets out of it at once, however high they bob at its bank", [] {
      Plain plain;
      fill({-20, 4, -12}, {20, 8, 12}, "kyr_core:water_source");
      for (const int x : {2, 4, 5, 6, 8}) {
        for (const std::string& line : {std::string("keys"), cat("go ", x, " -", 14 + x % 4), std::string("keys aux1")})
          plain.line(line);
        const double begun = exact_world_age();
        plain.line("walk 0 16");
        const double seconds = exact_world_age() - begun;
        SAME(values(x, seconds < 9.6 ? 0 : seconds), values(x, 0));
      }
    }};

const Test wall_in_way_out{
    "who carries stone reads how to shut a stalker out of their narrow stairs, and lives behind that wall", [] {
      Plain plain;
      fill({-2, -6, 0}, {2, 8, 22}, stone);
      for (int z = 1; z <= 12; ++z) fill({0, 9 - z, z}, {0, std::min(8, 12 - z), z}, air);
      fill({0, -3, 13}, {0, -2, 20}, air);
      type_lines(plain,
          {"clock 0", "give \"kyr_core:cobble 9\"", "go 0 -2.5 11", "say /summon mobs_yrm:stalker 0,4,5", "wait 0.2"});
      const std::string told = plain.line("walk 0 9 -4");
      const std::size_t begin = told.find("place cobblestone"), end = told.find(" shuts it out");
      SAME(begin < end && end < told.size() ? "" : told, "");
      const std::string placed = plain.line(told.substr(begin, end - begin));
      SAME(contains(placed, "; 2 left") ? placed : "", "");  // only a gap through which nothing comes
      for (int i = 0; i < 6; ++i) plain.line("wait 10");
      const std::string again = plain.line("walk 0 9 -4");
      SAME(contains(again, "Cobblestone at") ? "" : again, "");
      SAME(plain.health(), 20);
    }};

const Test stalker_in_pit{
    "who has waited in vain for a stalker in the pit of their tunnel reads that a way round it is to be dug", [] {
      Plain plain;
      fill({-2, 5, 0}, {2, 12, 30}, stone);
      fill({0, 9, 0}, {0, 10, 28}, air);
      fill({0, 7, 10}, {0, 8, 10}, air);
      type_lines(plain, {"clock 0", "go 0 8.5 1", "say /summon mobs_yrm:stalker 0,7,10", "wait 0.2"});
      std::string told;
      for (int i = 0; i < 9; ++i) told += plain.line("walk 0 9 26") + "\n";
      SAME(contains(told, "dig a way round it") ? "" : told, "");
    }};

const Test shut_from_within{
    "who is chased home by a spider opens their shut door, shuts it behind them, and goes on up to their bed", [] {
      Plain plain;
      fill({-3, 9, -3}, {3, 15, 3}, stone);
      fill({-2, 9, -2}, {2, 14, 2}, air);
      fill({-2, 11, -2}, {2, 11, 0}, "kyr_core:wood");
      for (int y = 9; y <= 11; ++y) set_node({2, y, 1}, {"kyr_core:ladder", 2});
      fill({0, 9, 3}, {0, 10, 3}, air);
      type_lines(plain,
          {"give kyr_doors:wooden_door", "go 0 8.5 0", "place door 0 9 3", "go 0 8.5 9", "clock 0",
              "say /summon mobs_yrm:spider 0,9,15", "wait 0.3"});
      std::string told;
      for (int i = 0; i < 3 && plain.anna.player().pos().y < 11; ++i) told += plain.line("walk 0 12 0") + "\n";
      SAME(plain.anna.player().pos().y > 11 ? "" : told, "");
      SAME(contains(plain.line("aim door"), "(open") ? told : "", "");
    }};

const Test tower_among_archers{
    "who is chased to their tower among archers looks up before half of their health is gone", [] {
      Plain plain;
      fill({-1, 9, -1}, {1, 16, 1}, stone);
      for (int y = 9; y <= 16; ++y) set_node({0, y, 2}, {"kyr_core:ladder", 5});
      type_lines(plain,
          {"clock 0", "go 4 8.5 12", "say /summon mobs_yrm:stalker 4,9,10", "say /summon mobs_yrm:skeleton -4,9,6",
              "say /summon mobs_yrm:skeleton -3,9,5", "wait 0.3"});
      std::string told;
      for (int i = 0; i < 2; ++i) {
        const double before = plain.health();
        told = plain.line("walk 0 17 0");
        SAME(plain.health() > before / 2 ? "" : told, "");
      }
    }};

// Between them and the top of a hill.
void begin_chase_uphill(Plain& plain, int aside) {
  for (int up = 1; up <= 12; ++up) fill({-48, 8 + up, 8 + 2 * up}, {48, 8 + up, 60}, stone);
  plain.line("clock 0.4");
  for (const int x : {-4, -2, 0, 2, 4}) plain.line(cat("say /summon mobs_yrm:stalker ", x + aside, ",9,6"));
}

const Test pack_of_stalkers{
    "who runs to and fro before several stalkers reads how many they are, and how one gets on", [] {
      Plain plain;
      begin_chase_uphill(plain, 0);
      std::string told;
      for (int i = 0; i < 6 && !contains(told, " of them: type it again to run on"); ++i)
        told = plain.line("walk 0 45");
      SAME(contains(told, "you run from") ? "" : told, "");
    }};

const Test hiss_beside_lava{
    "who runs from a stalker beside lava stays out of it, and who is in it gets out at the nearest bank", [] {
      const struct {
        const char* walk;
        Vec feet;
        double stalker, least_health;
      } rows[] = {
          {"walk 0 -16", {0, 8.5, 0.45}, -1.5, 20},  // leaning over it
          {"walk 10", {0, 8.5, 0.45}, -2.5, 20},
          {"walk 0 -16", {0, 8.2, 1}, -0.5, 8},
          {"walk back 10", {0, 8.2, 1}, -1.5, 8},
      };
      for (const bool rides : {false, true})
        for (const auto& [walk, feet, stalker, least_health] : rows) {
          Plain plain;
          plain.anna.go(0, -20).wait(0.2);
          Person typist(plain.game);
          typist.line("as anna");
          if (rides)
            type_lines(typist,
                {"say /summon mobs_yrm:horse 0,9,-18", "give kyr_core:apple", "give kyr_mobitems:saddle",
                    "slot apple; aim horse; place", "slot saddle; aim horse; place", "slot 5; aim horse; place"});
          fill({-9, 8, 1}, {9, 8, 9}, lava);
          plain.line(cat("say /summon mobs_yrm:stalker 0,9,", stalker));
          const Player anna = plain.anna.player();
          if (Object horse = anna.parent()) horse.set_pos(feet);
          else plain.anna.go(feet);
          plain.anna.turn(0, 0).wait(0.3);
          plain.line(walk);
          plain.anna.wait(1.5);
          const Object runner = rides ? anna.parent() : Object(anna);
          SAME(values(rides, walk, !!runner, runner && runner.pos().z < 1, anna.health() >= least_health),
              values(rides, walk, true, true, true));
        }
    }};

const Test beside_waterfall{
    "a horse beside a thin fall of water doesn't swim in it, and goes round what is too high for it", [] {
      constexpr Name water = "kyr_core:water_source";
      Plain plain;
      plain.anna.go(0, -20).wait(0.2);
      Person typist(plain.game);
      type_lines(typist,
          {"as anna", "say /summon mobs_yrm:horse 0,9,-18", "give kyr_core:apple", "give kyr_mobitems:saddle",
              "slot apple; aim horse; place", "slot saddle; aim horse; place", "slot 5; aim horse; place"});
      fill({-9, 9, 2}, {9, 10, 9}, stone);
      fill({10, 9, 2}, {11, 9, 9}, stone);  // a step up to it
      fill({-2, 13, -1}, {0, 13, 1}, stone);
      fill({-1, 4, 0}, {-1, 8, 0}, air);
      set_node({-1, 13, 0}, {water});
      plain.anna.wait(4);
      Object horse = plain.anna.player().parent();
      horse.set_pos({-0.5, 8.5, 0.7});
      plain.anna.turn(0, 0).wait(0.3);
      plain.line("walk 0 11 6");
      SAME(values(horse.pos().y > 10, horse.pos().z > 4), values(true, true));
    }};

const Test lava_behind{
    "whom lava reaches in their tunnel gets away from it on the side to which they go", [] {
      for (const int above : {0, 1}) {  // it comes out of the wall behind them, or out of the ceiling
        Plain plain;
        fill({-3, 9, -3}, {3, 13, 30}, stone);
        fill({0, 9, 0}, {0, 10, 28}, air);
        plain.anna.go({0, 8.5, 3}).wait(0.2);
        set_node({0, 9 + 2 * above, above ? 3 : 2}, {lava});
        for (int i = 0; i < 100 && node_name({0, 9, 3}) == air; ++i) plain.anna.wait(0.1);
        plain.line("walk 0 9 25");
        SAME(values(above, plain.health() > 5, plain.anna.player().pos().z > 6), values(above, true, true));
      }
    }};

const Test lava_ahead{
    "whom lava reaches from the side to which they go turns back from it", [] {
      Plain plain;
      fill({-3, 9, -3}, {3, 13, 30}, stone);
      fill({0, 9, 0}, {0, 10, 28}, air);
      plain.anna.go({0, 8.5, 14}).wait(0.2);
      set_node({0, 9, 15}, {lava});
      for (int i = 0; i < 100 && node_name({0, 9, 14}) == air; ++i) plain.anna.wait(0.1);
      plain.line("walk 0 9 25");
      SAME(values(plain.health() > 5, plain.anna.player().pos().z < 13), values(true, true));
    }};

const Test on_ledge{
    "what lies on a ledge is fetched by the steps that lead up there", [] {
      Plain plain;
      for (int step = 1; step <= 3; ++step) fill({step, 9, 0}, {step, 8 + step, 0}, stone);
      fill({4, 9, -4}, {4, 11, 4}, stone);
      plain.anna.holds("kyr_core:cobble 5").go({4, 11.5, 0});
      type_lines(plain, {"turn north", "drop", "wait 2", "walk -4 0"});
      CHECK(plain.anna.player().pos().y < 9);
      plain.line("walk cobblestone");
      CHECK(plain.anna.player().inventory().contains("main", "kyr_core:cobble 5"));
    }};

const Test lava_in_floor{
    "whoever has lava in the floor of their tunnel goes up to it and reads that it is in the way", [] {
      Plain plain;
      fill({-9, 9, 1}, {9, 12, 20}, stone);
      fill({0, 9, 1}, {0, 10, 11}, air);
      fill({0, 8, 6}, {0, 8, 7}, lava);
      SAME(plain.line("walk 0 9 11"), "at (0,8.5,5), facing 0 (north); 6 left: Lava Source at (0,8,6) is in the way");
      fill({0, 9, 7}, {0, 10, 11}, stone);
      CHECK(contains(plain.line("walk 0 9 6"), "1 left: Lava Source at (0,8,6) is in the way"));

      // In the Nether, to a portal somewhat lower, which the tunnel reaches after a hill.
      const int floor = -29000;
      plain.anna.go({0, floor + 0.5, 0}).wait(1);
      fill({-3, floor - 9, -3}, {3, floor + 9, 70}, "kyr_nether:netherrack");
      for (int z = 0; z <= 60; ++z) {
        const int up = z < 5 ? 1 : z < 10 ? 2 : z < 40 ? 3 : std::max(43 - z, -3);
        fill({0, floor + up, z}, {0, floor + up + 2, z}, air);
      }
      fill({0, floor + 2, 24}, {0, floor + 2, 25}, "kyr_nether:nether_lava_source");
      plain.anna.go({0, floor + 0.5, 0}).wait(0.2);
      CHECK(contains(
          plain.line(cat("walk 0 ", floor - 3, " 60")), "37 left: Nether Lava Source at (0,-28998,24) is in the way"));
    }};

const Test lava_in_mine{
    "who goes from the land to the end of their mine, into which lava has run, comes to stand before that", [] {
      Plain plain;
      fill({-2, -12, 1}, {2, 7, 42}, stone);
      for (int down = 0; down <= 18; ++down) fill({0, 8 - down, 2 + down}, {0, 11 - down, 2 + down}, air);
      fill({0, -10, 21}, {0, -9, 40}, air);
      fill({0, -10, 38}, {0, -10, 40}, lava);
      plain.anna.wait(10);
      const std::string told = plain.line("walk 0 -10 40");
      SAME(
          values(plain.anna.player().pos().y, contains(told, "Lava at (0,-10,35) is in the way")), values(-10.5, true));
    }};

const Test no_way_out{
    "a walk doesn't end in a pen, a hole or on a ledge that it can't leave again, and who is in one reads which fence "
    "is "
    "in the way",
    [] {
      Plain plain;
      fill({-1, 9, -1}, {1, 11, 1}, stone);  // a hill, from which one jumps over the fence
      fill({-3, 9, -3}, {3, 9, -3}, "kyr_fences:fence");
      fill({-2, 9, 2}, {2, 9, 8}, "kyr_fences:fence");
      fill({-1, 9, 2}, {1, 9, 7}, air);
      fill({-1, 9, 11}, {1, 12, 13}, stone);  // nobody gets into the middle of it
      fill({-20, 9, 9}, {20, 10, 9}, stone);
      plain.anna.go({0, 11.5, 0}).wait(0.2);
      plain.line("walk 0 12");
      const Vec feet = plain.anna.player().pos();
      CHECK(feet.y > 9 || std::abs(feet.x) > 2 || feet.z > 8);
      plain.anna.go({0, 8.5, 4}).wait(0.2);
      CHECK(contains(plain.line("walk 0 -20"), "Oak Fence at "));
    }};

const Test into_field{
    "who would jump off a bank into their fenced field for some seeds is asked first, also when it has a pond", [] {
      for (const bool has_pond : {false, true}) {
        Plain plain;
        fill({-4, 9, 2}, {4, 9, 8}, "kyr_fences:fence");
        fill({-3, 9, 3}, {3, 9, 7}, air);
        fill({-4, 9, 9}, {4, 9, 9}, stone);
        if (has_pond) set_node({2, 8, 5}, {"kyr_core:water_source"});
        add_item({0, 9, 5}, ItemStack("kyr_farming:wheat_seeds"));
        plain.anna.wait(1);
        const std::string told = plain.line("walk items");
        SAME(contains(told, "no way leads back from there: type it again") ? "" : told, "");
        CHECK(plain.anna.player().pos().z < 2 || plain.anna.player().pos().z > 8);
      }
    }};

const Test gems_over_lava{
    "who digs diamonds beside them over lava leans over each hole, and none falls in", [] {
      constexpr int many = 16;
      Plain plain;
      fill({-1, 6, 0}, {2, 7, many}, lava);
      fill({1, 8, 0}, {1, 8, many}, "kyr_core:stone_with_diamond");
      plain.line("give kyr_tools:pick_diamond");
      for (int z = 0; z < many; ++z) {
        plain.anna.go({0, 8.5, 1.0 * z}).wait(0.2);
        plain.line(cat("dig 1 8 ", z));
      }
      int diamonds = 0;
      for (const ItemStack& stack : plain.anna.stacks("main"))
        if (stack.name == Name("kyr_core:diamond")) diamonds += stack.count;
      SAME(diamonds, many);
    }};

const Test hidden_by_rock{
    "whoever picks up all that lies there also fetches what a rock hides from where they have come meanwhile", [] {
      Plain plain;
      fill({0, 9, 3}, {0, 12, 9}, stone);
      for (const double x : {-5, 6}) add_item({x, 9, 5}, ItemStack("kyr_core:diamond"));
      plain.anna.wait(1);
      plain.line("walk items");
      SAME(plain.anna.stacks("main").front().count, 2);
    }};

const Test harvest_in_pen{
    "whoever picks up what lies in a pen is led to its gate, and from the top of its fence goes down there unasked",
    [] {
      const struct {
        Vec start;
        const char* told;
      } rows[] = {
          {{0, 8.5, 12}, "the closed Oak Fence Gate at (0,9,2) is in the way; place opens it"}, {{4, 10, 5}, "at (0"}};
      for (const auto& row : rows) {
        Plain plain;
        fill({-4, 9, 2}, {4, 9, 8}, "kyr_fences:fence");
        fill({-3, 9, 3}, {3, 9, 7}, air);
        set_node({0, 9, 2}, {"kyr_fences:fence_gate"});
        add_item({0, 9, 5}, ItemStack("kyr_farming:wheat_seeds"));
        plain.anna.go(row.start).wait(1);
        const std::string told = plain.line("walk items");
        SAME(contains(told, row.told) && !contains(told, "no way leads back") ? "" : told, "");
      }
    }};

const Test exact{
    "a walk ends where it says, climbs steps at a slant, and goes through doors and into portals", [] {
      Plain plain;
      for (int i = 0; i < 4; ++i) plain.line("walk 1");
      SAME(plain.line("walk back 4"), "at (0,8.5,0), facing 0 (north)");
      SAME(plain.line("walk right 0.3"), "at (0.3,8.5,0), facing 0 (north)");
      CHECK(contains(plain.line("walk 3 1.5 3"), "; it lies 7 below you"));
      fill({-4, 9, 3}, {4, 9, 3}, stone);
      plain.start();
      plain.line("turn 20");
      SAME(plain.line("walk 5"), "at (-2,8.5,5), facing 20 (north)");

      // Beside the middle of the row her shoulder would hang on the frame.
      fill({-4, 9, 3}, {4, 10, 3}, stone);
      fill({0, 9, 3}, {0, 10, 3}, air);
      plain.start();
      type_lines(plain, {"give kyr_doors:wooden_door", "aim 0 8 3 +y", "place", "aim door", "place", "walk right 0.3"});
      CHECK(contains(plain.line("walk 6"), "at (0,8.5,6), facing 0 (north)"));
      // The open door leaves hardly more room than she needs, and none on one side.
      for (const Vec from : {Vec{0.296, 8.5, 1.194}, Vec{0.391, 8.5, 1.318}, Vec{0.376, 8.5, 6.481}}) {
        const double ahead = from.z < 3 ? 0 : 180;
        plain.anna.go(from).turn(ahead, 0);
        const std::string walk = plain.line("walk 5");
        SAME(contains(walk, "stopped") ? walk : "", "");
      }
      plain.anna.go(Vec{0, 8.5, 6});

      plain.anna.say("/spawnportal 0 9 12");
      plain.anna.wait(0.5);
      CHECK(contains(plain.line("walk portal"), "at (0,8.5,12)"));
    }};

const Test off_a_ladder{
    "from the top of a ladder one steps down on its open side", [] {
      Plain plain;
      fill({0, 9, -1}, {0, 10, -1}, stone);
      for (const int y : {9, 10}) set_node({0, y, 0}, {"kyr_core:ladder", 5});
      plain.anna.go({0, 10.5, 0}).wait(0.2);
      SAME(plain.line("walk 1"), "at (0,8.5,1), facing 0 (north)");

      fill({-1, 9, -1}, {1, 12, 1}, stone);  // a shaft, dug deeper than the ladder
      fill({0, 9, 0}, {0, 12, 0}, air);
      for (const int y : {11, 12}) set_node({0, y, 0}, {"kyr_core:ladder", 5});
      plain.anna.go({0, 11.5, 0}).wait(0.2);
      CHECK(contains(plain.line("walk 0 9 0"), "no way leads back from there"));
      CHECK(contains(plain.line("walk 0 9 0"), "at (0,8.5,0)"));
      set_node({0, 10, 0}, {"kyr_core:ladder", 5});  // and back up, by a jump onto it
      CHECK(contains(plain.line("walk 1 13 0"), "at (1,12.5,0)"));
      set_node({0, 9, 0}, {stone});
      fill({0, 9, 1}, {0, 11, 1}, air);  // the last stair, one below its foot
      plain.anna.go({0, 8.5, 1}).wait(0.2);
      CHECK(contains(plain.line("walk 1 13 0"), "at (1,12.5,0)"));

      fill({10, 12, -1}, {10, 14, -1}, stone);
      for (const int y : {13, 14}) set_node({10, y, 0}, {"kyr_core:ladder", 5});
      plain.anna.go({10, 13, 0}).wait(0.2);
      CHECK(contains(plain.line("walk 10 4"), "at (10,8.5,4)"));  // four above the ground one lets go
    }};

const Test two_ladders{
    "from a ladder in the floor of a low room one gets onto the floor, also beside the foot of the next ladder", [] {
      const struct {
        const char* line;
        Pos end;
      } rows[] = {{"walk 4 9 0", {4, 9, 0}}, {"walk 1 17 0", {1, 17, 0}}, {"walk 1 9 0", {1, 9, 0}}};
      for (const auto& [line, end] : rows) {
        Plain plain;
        fill({-2, 0, -2}, {6, 16, 2}, stone);
        fill({1, 9, 0}, {5, 10, 0}, air);
        fill({0, 1, 0}, {0, 10, 0}, air);
        for (int y = 1; y <= 8; ++y) set_node({0, y, 0}, {"kyr_core:ladder", 5});
        for (int y = 9; y <= 16; ++y) set_node({1, y, 0}, {"kyr_core:ladder", 5});
        plain.anna.go({0, 1.5, 0}).wait(0.2);
        const std::string told = plain.line(line);
        const Vec feet = plain.anna.player().pos();
        SAME(std::abs(feet.x - end.x) < 0.5 && std::abs(feet.y + 0.5 - end.y) < 1 ? "" : cat(line, ": ", told), "");
      }
    }};

const Test beside_animal{
    "who stops right beside an animal stands there at once, though it pushes them a little", [] {
      for (const char* animal : {"mobs_yrm:pig", "mobs_yrm:cow"}) {
        Plain plain;
        fill({-1, 9, -1}, {1, 10, 1}, "kyr_core:glass");
        fill({0, 9, 0}, {0, 10, 0}, air);
        add_entity({0, 8.5, 0}, animal);
        plain.anna.wait(0.5);
        const auto begin = step_time();
        plain.line("walk 1");
        SAME(step_time() - begin < 2'000'000 ? "" : cat(animal, ": ", (step_time() - begin) / 1'000'000, " s"), "");
      }
    }};

const Test ladder_past_lava{
    "whoever hangs on a ladder beside lava climbs on past it, up and down", [] {
      Plain plain;
      fill({-2, -12, -2}, {2, 8, 2}, stone);
      fill({0, -11, 0}, {0, 8, 0}, air);
      for (int y = -11; y <= 8; ++y) set_node({0, y, 0}, {"kyr_core:ladder", 5});
      set_node({0, -2, 1}, {lava});
      for (const int goal : {9, -11})
        for (const double from : {-1.0, -1.8, -2.6, -3.2}) {
          plain.anna.go({0, from, 0});
          const std::string told = plain.line(cat("walk 0 ", goal, " ", goal > 0 ? 2 : 0));
          SAME(contains(told, "stopped by") ? cat("from ", from, ": ", told) : "", "");
          CHECK(std::abs(plain.anna.player().pos().y + 0.5 - goal) < 1);
        }
    }};

const Test edge_with_vines{
    "who steps off mud below hanging vines isn't held up by them", [] {
      for (const int lowest : {9, 10}) {
        Plain plain;
        fill({-20, 9, -20}, {20, 9, 0}, "kyr_mud:mud");
        fill({-20, lowest, 1}, {20, 12, 1}, "kyr_core:vine");
        plain.anna.go({0, 9.5, 0}).wait(0.2);
        const std::string told = plain.line("walk 0 12");
        SAME(contains(told, "stopped by") ? cat("from ", lowest, ": ", told) : "", "");
      }
    }};

const Test broken_ladder{
    "who climbs a ladder in which a piece is missing goes up to there, and reads it", [] {
      Plain plain;
      fill({-1, 9, 5}, {1, 20, 7}, stone);
      for (int y = 9; y <= 20; ++y)
        if (y != 14) set_node({0, y, 4}, {"kyr_core:ladder", 4});
      CHECK(contains(plain.line("walk 0 21 6"), "the ladder ends at (0,13,4)"));
      CHECK(plain.anna.player().pos().y > 11);
      set_node({0, 14, 4}, {"kyr_core:ladder", 4});
      CHECK(contains(plain.line("walk 0 21 6"), "at (0,20.5,6)"));
    }};

const Test low_passage{
    "whose tunnel is too low where it leads down a step reads which block to dig", [] {
      Plain plain;
      fill({-2, 9, 4}, {2, 15, 12}, stone);
      fill({0, 11, 6}, {0, 12, 7}, air);
      fill({0, 10, 8}, {0, 11, 10}, air);
      plain.anna.go({0, 10.5, 6}).wait(0.2);
      CHECK(contains(plain.line("walk 0 10 10"), "Stone at (0,12,8) is in the way"));
      fill({0, 12, 8}, {0, 12, 8}, air);
      SAME(plain.line("walk 0 10 10"), "at (0,9.5,10), facing 0 (north)");
    }};

const Test lava_under_tunnel{
    "who stands beside lava at the end of their tunnel isn't told to dig down to it", [] {
      Plain plain;
      fill({-4, 9, -4}, {4, 18, 14}, stone);
      fill({0, 12, 0}, {0, 14, 3}, air);
      fill({0, 11, 4}, {0, 13, 10}, air);
      fill({0, 10, 4}, {0, 10, 4}, "kyr_core:lava_source");
      plain.anna.go({0, 11.5, 3}).wait(0.2);
      const std::string told = plain.line("walk 0 10 6");
      SAME(contains(told, "dig opens it") ? told : "", "");
    }};

const Test snow_before_door{
    "who wants out onto the snow before their open door reads that it is in the way, and not the lintel", [] {
      Plain plain;
      fill({-3, 9, -2}, {3, 11, 4}, "kyr_core:wood");
      fill({-2, 9, -1}, {2, 10, 3}, air);
      fill({0, 9, -2}, {0, 10, -2}, air);
      set_node({0, 9, -3}, {"kyr_core:snowblock"});
      plain.anna.go({0, 8.5, 1}).wait(0.2);
      CHECK(contains(plain.line("walk 0 9 -3"), "Snow at (0,9,-3) is in the way"));
    }};

const Test shut_way_round{
    "whose only way is long and shut reads so before they set out, and at its end no more than what shuts it", [] {
      Plain plain;
      for (int z = 0; z <= 66; z += 16)
        for (const int x : {0, 16})
          for (const int y : {-16, 0}) force_node({x, y, z});
      fill({-2, -16, -2}, {18, 7, 66}, stone);
      fill({0, -10, 0}, {0, -9, 64}, air);
      fill({0, -10, 64}, {16, -9, 64}, air);
      fill({16, -12, 0}, {16, -9, 64}, air);
      fill({16, -12, 62}, {16, -12, 64}, stone);
      fill({16, -11, 63}, {16, -11, 64}, stone);
      fill({8, -10, 64}, {8, -9, 64}, "kyr_core:cobble");
      fill({5, -11, 63}, {7, -9, 63}, air);  // a niche that lies a step lower
      fill({5, -11, 62}, {7, -9, 62}, air);
      plain.anna.go({0, -10.5, 0}).wait(0.2);
      CHECK(contains(plain.line("walk 16 -12 0"), " long, and you have to dig on it: type it again"));
      const std::string told = plain.line("walk 16 -12 0");
      CHECK(contains(told, "Cobblestone at (8,"));
      CHECK(!contains(told, "under you"));
    }};

const Test pillar_in_hole{
    "who came up into their tunnel by a pillar that fills the hole reads what leads down again", [] {
      Plain plain;
      fill({-4, 9, -8}, {4, 18, 12}, stone);
      fill({0, 9, 0}, {0, 11, 10}, air);
      fill({0, 12, -6}, {0, 14, 0}, air);
      fill({0, 12, -6}, {0, 12, -1}, stone);
      fill({0, 9, 0}, {0, 12, 0}, "kyr_core:cobble");
      plain.anna.go({0, 12.5, 0}).wait(0.2);
      plain.line("give kyr_tools:pick_iron");
      const std::string told = plain.line("walk 0 9 8"), way = "turn down 90; 3 dig";
      SAME(contains(told, cat("; a way leads on under you: ", way, " opens it")) ? "" : told, "");
      for (const auto& [place, rail] :
          {std::pair(Pos{0, 13, 0}, "kyr_minecarts:rail_v2"), {Pos{0, 12, 0}, "kyr_minecarts:rail_v2_sloped"}}) {
        const Node before = get_node(place);
        set_node(place, {rail});
        const std::string on_rails = plain.line("walk 0 9 8");
        SAME(contains(on_rails, "is in the way") && !contains(on_rails, "under you") ? "" : on_rails, "");
        set_node(place, before);
      }
      type_lines(plain, {"turn down 90", "dig", "dig", "dig", "wait 1", "walk 0 9 8"});
      CHECK(distance(plain.anna.player().pos(), {0, 8.5, 8}) < 1);
    }};

const Test beside_shaft{
    "who stands one node too high above the floor of a shaft reads that one blow leads down", [] {
      Plain plain;
      fill({-4, 9, -8}, {4, 18, 12}, stone);
      fill({0, 9, 1}, {1, 11, 10}, air);
      fill({1, 9, 0}, {1, 14, 0}, air);
      fill({0, 13, -6}, {0, 14, 0}, air);
      plain.anna.go({0, 12.5, 0}).wait(0.2);
      plain.line("give kyr_tools:pick_iron");
      const std::string told = plain.line("walk 0 9 8");
      SAME(contains(told, "; a way leads on under you: turn down 90; 1 dig opens it") ? "" : told, "");
      type_lines(plain, {"turn down 90", "dig", "wait 1", "walk 0 9 8", "walk 0 9 8"});
      CHECK(distance(plain.anna.player().pos(), {0, 8.5, 8}) < 1);
    }};

const Test rock_over_deep_cave{
    "who names a place in the rock isn't led through the deep caves below it, and reads that it lies there", [] {
      Plain plain;
      constexpr int level = -6, deep = 20;
      fill({-2, level - deep - 2, -2}, {44, 7, deep + 2}, stone);
      fill({0, level, 0}, {3, level + 1, 0}, air);
      for (int down = 0; down <= deep; ++down) fill({0, level - down, down}, {0, level - down + 2, down}, air);
      fill({0, level - deep, deep}, {36, level - deep + 1, deep}, air);
      fill({36, level - deep, 0}, {36, level - deep + 1, deep}, air);
      for (const int height : {level, level - 4}) {
        plain.anna.go({0, level - 0.5, 0}).wait(0.2);
        const std::string told = plain.line(cat("walk 40 ", height, " 0"));
        SAME(contains(told, "37 left: it lies in the rock") ? "" : told, "");
        CHECK(distance(plain.anna.player().pos(), {3, level - 0.5, 0}) < 1);
      }
    }};

const Test high_ladder{
    "who can't reach the lowest rung reads where to place a block, and then climbs, whatever the way round is", [] {
      Plain plain;
      fill({-2, 9, 4}, {2, 20, 7}, stone);
      for (int y = 12; y <= 20; ++y) set_node({0, y, 3}, {"kyr_core:ladder", 4});
      plain.line("give \"kyr_core:cobble 9\"");
      CHECK(contains(plain.line("walk 0 21 5"), "is too high; place 2 blocks before it, at (0,9,3)"));
      type_lines(plain, {"slot cobblestone", "turn down 90", "keys jump place", "wait 1.8", "keys", "wait 1"});
      CHECK(contains(plain.line("walk 0 21 5"), "at (0,20.5,5)"));
    }};

const Test door_leaf{
    "a walk leads round the leaf of an open door that stands free", [] {
      Plain plain;
      plain.line("give kyr_doors:wooden_door");
      plain.line("place door 0 9 3; aim 0 9 3; place");
      for (const char* there : {"walk 0 9 6", "walk 0 9 0", "walk 3 9 3", "walk -3 9 3"})
        SAME(contains(plain.line(there), "in the way") ? there : "", "");
    }};

const Test dip_before_door{
    "who comes to a doorway down a step beside it turns there, and doesn't run past it", [] {
      for (const int begin : {-2, -3, -4, -5}) {
        Plain plain;
        fill({-1, 9, -8}, {-1, 12, 8}, stone);
        fill({-1, 9, 0}, {-1, 10, 0}, air);
        fill({0, 8, 0}, {0, 8, 6}, air);
        plain.anna.go({0, 8.5, 1.0 * begin}).wait(0.2);
        const double start = exact_world_age();
        CHECK(contains(plain.line("walk -4 9 0"), "at (-4,8.5,0)"));
        const double seconds = exact_world_age() - start, slow = 2 + 0.25 * (4 - begin);
        SAME(seconds > slow ? cat("from ", begin, " it took ", seconds) : "", "");
      }
    }};

const Test pit_before_door{
    "who names a place beyond the pit in their doorway reads which floor is missing, and not of the wall beside it",
    [] {
      for (const auto& [begin, line, missing] :
          {std::tuple{-1, "walk 0 12", "(0,8,4)"}, {-1, "walk 0 9 12", "(0,8,4)"}, {12, "walk 0 0", "(0,8,6)"}}) {
        Plain plain;
        fill({-4, 9, -4}, {4, 12, 4}, stone);
        fill({-3, 9, -3}, {3, 11, 3}, air);
        for (const int x : {-1, 1}) fill({x, 9, 5}, {x, 11, 6}, stone);
        fill({0, 6, 4}, {0, 10, 6}, air);
        plain.anna.go({0, 8.5, 1.0 * begin}).wait(0.2);
        const std::string told = plain.line(line);
        SAME(contains(told, cat("a block is missing in the floor, at ", missing)) ? "" : told, "");
      }
    }};

const Test loft_at_night{
    "nobody leaves their house at night, unasked, to read that outside a step up to their loft is missing", [] {
      Plain plain;
      fill({-4, 9, -4}, {4, 16, 4}, stone);
      fill({-3, 9, -3}, {3, 11, 3}, air);
      fill({-3, 13, -3}, {3, 15, 3}, air);
      fill({0, 9, -4}, {0, 10, -4}, air);   // the door
      fill({0, 13, -4}, {0, 14, -4}, air);  // a window above it
      set_time_of_day(0.95);
      plain.anna.wait(0.2);
      const std::string told = plain.line("walk 0 13 2");
      SAME(contains(told, "that is out in the night: type it again to go there") ? "" : told, "");
      CHECK(plain.anna.player().pos().z > -4);
      plain.line("walk 0 13 2");
      CHECK(plain.anna.player().pos().z < -4);
    }};

const Test next_bush{
    "who has picked a bush goes on to the next ripe one, also when that is far away", [] {
      Plain plain;
      for (const int z : {3, 40}) set_node({0, 9, z}, {"kyr_farming:sweet_berry_bush_3"});
      type_lines(plain, {"walk berry", "place", "walk berry"});
      CHECK(plain.anna.player().pos().z > 36);
    }};

const Test hopper_in_floor{
    "a walk leads both ways over hoppers, cauldrons and chests that lie in the floor of a low passage", [] {
      const char *hopper = "kyr_hoppers:hopper", *chest = "kyr_chests:chest", *cauldron = "kyr_cauldrons:cauldron";
      for (const auto& [first, second] : {std::pair{hopper, chest}, {hopper, hopper}, {cauldron, cauldron}}) {
        Plain plain;
        fill({-12, 9, -2}, {12, 12, 2}, stone);
        fill({-6, 9, 0}, {6, 10, 0}, air);
        set_node({0, 8, 0}, {first});
        set_node({-1, 8, 0}, {second});
        plain.anna.go({3, 8.5, 0}).wait(0.2);
        for (const char* there : {"walk -5 9 0", "walk 5 9 0"})
          SAME(contains(plain.line(there), " left") ? cat(there, " over ", first, " and ", second) : "", "");
      }
    }};

const Test passed_by{
    "the long way to what was seen in passing is taken by the second line", [] {
      Plain plain;
      for (int x = -80; x <= 80; x += 16)
        for (const int z : {-16, 0}) force_node({x, 8, z});
      fill({-65, 9, 3}, {65, 11, 3}, stone);
      set_node({5, 9, 6}, {"kyr_core:stone_with_coal"});
      type_lines(plain, {"go 5 9", "wait 1 0.1", "walk coal", "go 5 0", "wait 1 0.1"});
      CHECK(contains(plain.line("dig coal"), "Coal Ore would drop nothing") && plain.anna.player().pos().z < 1);
      CHECK(contains(plain.line("walk coal"), "type it again to take it"));
      CHECK(contains(plain.line("walk coal"), "aims at Coal Ore"));
    }};

const Test own_threshold{
    "who opens the door in whose frame they stand still looks ahead, and walks in", [] {
      Plain plain;
      fill({-4, 9, -12}, {4, 12, 3}, stone);
      fill({-3, 9, -11}, {3, 11, 2}, air);
      fill({0, 9, 3}, {0, 10, 3}, air);
      plain.anna.holds("kyr_doors:wooden_door");
      plain.line("place 0 9 3");
      plain.anna.go({4, 8.5, 7}).wait(0.2);
      type_lines(plain, {"walk 0 9 -2", "walk 1", "place"});
      SAME(plain.line("walk 3").substr(0, 12), "at (0,8.5,0)");
    }};

const Test narrow_hole{
    "what has fallen into a hole too narrow for anybody stays there, and the rest of it is picked up", [] {
      Plain plain;
      fill({0, 7, 0}, {2, 7, 0}, air);
      set_node({2, 8, 0}, {air});
      add_item({0, 7, 0}, ItemStack("kyr_core:cobble"));
      for (const int x : {-5, 8}) add_item({1.0 * x, 9, 0}, ItemStack("kyr_core:cobble"));
      for (int i = 0; i < 2; ++i) plain.line("walk cobblestone");
      CHECK(plain.anna.player().inventory().contains("main", "kyr_core:cobble 2"));
    }};

const Test on_crown{
    "nobody climbs a tree to get a little nearer to what they can't reach from there either", [] {
      Plain plain;
      for (int step = 1; step <= 9; ++step) fill({step, 9, 0}, {step, 8 + step, 0}, stone);
      fill({10, 17, -3}, {16, 17, 3}, "kyr_core:leaves");
      set_node({13, 16, 0}, {"kyr_core:tree"});
      plain.anna.go({13, 8.5, 3}).wait(0.2);
      const std::string told = plain.line("walk wood");
      SAME(contains(told, "still out of reach: ") ? "" : told, "");
      CHECK(node_name(node_at(plain.anna.player().pos() - Vec{0, 0.1, 0})) != "kyr_core:leaves");
    }};

const Test off_crown{
    "who stands on a tree from which no way leads down reads where the least fall does, and gets on by it", [] {
      Plain plain;
      fill({-2, 16, -2}, {2, 16, 2}, "kyr_core:leaves");
      fill({1, 9, 1}, {1, 10, 1}, "kyr_core:dirt");
      fill({0, 14, 0}, {0, 15, 0}, "kyr_core:tree");
      plain.anna.go({0, 16.5, 0}).wait(0.2);
      const std::string way = "; only a fall of 6 leads down from these leaves: walk 1 17 1; turn down 90; dig";
      for (const char* line : {"walk 9 0", "walk 9"}) {
        const std::string told = plain.line(line);
        SAME(told.ends_with(way) ? "" : told, "");
      }
      type_lines(plain, {"walk 1 17 1", "turn down 90", "dig", "wait 2"});
      const std::string told = plain.line("walk 9 0");
      SAME(told.starts_with("at (9,8.5,0), facing ") && !contains(told, ";") ? "" : told, "");
    }};

const Test crown_over_water{
    "who stands on a tree over water digs a hole into its leaves, and swims on", [] {
      Plain plain;
      fill({-3, 4, -3}, {3, 8, 3}, "kyr_core:water_source");
      fill({-2, 14, -2}, {2, 14, 2}, "kyr_core:leaves");
      fill({0, 4, 0}, {0, 13, 0}, "kyr_core:tree");
      plain.anna.go({0, 14.5, 0}).wait(0.2);
      CHECK(contains(plain.line("walk 9 0"), "; only a hole leads down from these leaves: walk "));
    }};

const Test tunnel_to_lava{
    "whose tunnel meets lava goes back before it comes", [] {
      Plain plain;
      fill({-2, 9, 3}, {2, 12, 15}, stone);
      fill({0, 9, 9}, {0, 10, 12}, lava);
      type_lines(plain, {"give kyr_tools:pick_diamond", "keys dig"});
      CHECK(contains(plain.line("walk 12"), "stopped by "));
      plain.anna.wait(6);
      SAME(plain.health(), 20.0);
    }};

const Test window_at_end{
    "whoever digs a tunnel opens no more than they walk, and so leaves the window at its end whole", [] {
      Plain plain;
      fill({-2, 9, 1}, {2, 12, 9}, "kyr_core:dirt");
      fill({0, 9, 9}, {0, 10, 9}, "kyr_core:glass");
      type_lines(plain, {"give kyr_tools:shovel_diamond", "keys dig", "walk 8"});
      SAME(node_at(plain.anna.player().pos()).z, 8);
      SAME(count_nodes({0, 9, 9}, {0, 10, 9}, {"kyr_core:glass"}), 2);
    }};

const Test step_in_tunnel{
    "who digs a tunnel climbs the floor of a cave that their tool digs for nothing, but stops before a diamond", [] {
      const struct {
        Name step, tool;
        const char* end;
      } rows[] = {{stone, "kyr_tools:shovel_iron", "at (0,9.5,12)"},
          {"kyr_core:stone_with_diamond", "kyr_tools:pick_stone", "at (0,8.5,8)"}};
      for (const auto& row : rows) {
        Plain plain;
        fill({-2, 9, 3}, {2, 13, 5}, "kyr_core:dirt");
        fill({-2, 9, 9}, {2, 9, 14}, row.step);
        for (const std::string& line : {cat("give ", row.tool), std::string("keys dig")}) plain.line(line);
        const std::string told = plain.line("walk 12");
        SAME(contains(told, row.end) ? "" : told, "");
      }
    }};

const Test tunnel_to_cave{
    "whose tunnel meets a cave or an edge stops there, and leaves what stands behind them", [] {
      Plain plain;
      fill({-2, 9, 1}, {2, 13, 12}, stone);
      fill({0, 9, 6}, {0, 13, 9}, air);
      fill({0, 12, 1}, {0, 13, 2}, air);
      plain.anna.go({0, 11.5, 1}).wait(0.2);
      type_lines(plain, {"give kyr_tools:pick_diamond", "keys dig"});
      CHECK(contains(plain.line("walk 9"), "stopped by a step 3 deep"));
      CHECK(contains(plain.line("walk 1"), "at (0,8.5,6)"));  // who wants to go on does so
      fill({20, 20, 0}, {20, 20, 1}, stone);
      fill({20, 21, 0}, {20, 22, 0}, stone);
      plain.anna.go({20, 20.5, 1}).turn(0, 0).wait(0.2);
      for (int i = 0; i < 2; ++i) CHECK(contains(plain.line("walk 9"), "stopped by a deep drop"));
      SAME(node_name({20, 22, 0}), stone);
      for (int z = 1; z <= 8; ++z) fill({39, 9, z}, {41, 17 - z, z}, stone);  // a slope leads down, and up again
      plain.anna.go({40, 16.5, 1}).turn(0, 0).wait(0.2);
      SAME(plain.line("walk 7").substr(0, 13), "at (40,9.5,8)");
    }};

const Test closed_pit{
    "who walks straight ahead stops before a pit from which no way leads back, and goes on over land and into a shaft",
    [] {
      Plain plain;
      const std::string pit = "stopped by a step 2 deep, from which no way leads back up";
      fill({-1, 6, 4}, {1, 6, 6}, stone);
      fill({-1, 7, 4}, {1, 8, 6}, air);
      CHECK(contains(plain.line("walk 20"), pit));
      CHECK(plain.line("walk 1").starts_with("at (0,6.5,4)"));
      plain.anna.go({0, 8.5, 0}).turn(0, 0).wait(0.2);
      for (const int y : {7, 8}) set_node({1, y, 5}, {"kyr_core:ladder", 3});
      CHECK(plain.line("walk 5").starts_with("at (0,6.5,5)"));
      fill({18, 9, -2}, {22, 10, 2}, stone);
      plain.anna.go({20, 10.5, 0}).turn(0, 0).wait(0.2);
      CHECK(plain.line("walk 9").starts_with("at (20,8.5,9)"));
      fill({39, 6, 2}, {41, 6, 4}, stone);  // a fence at its edge, from which it is only a step
      fill({39, 7, 2}, {41, 8, 4}, air);
      set_node({40, 7, 1}, {"kyr_fences:fence"});
      set_node({40, 8, 1}, {air});
      plain.anna.go({40, 8.5, 0}).turn(0, 0).wait(0.2);
      CHECK(contains(plain.line("walk 9"), pit));
      CHECK(plain.line("walk 1").starts_with("at (40,8,1)"));
      CHECK(plain.line("walk 1").starts_with("at (40,6.5,2)"));
    }};

const Test closed_hall_behind_gap{
    "who comes to a gap before a lower floor reads that no way leads back, before the same line takes them there", [] {
      for (const double start : {0, -1}) {  // so that they come to the edge in either stride
        Plain plain;
        fill({-3, 2, -3}, {3, 8, 14}, stone);
        fill({-2, -1, 4}, {2, 8, 4}, air);
        fill({-2, 7, 5}, {2, 8, 13}, air);
        plain.anna.go({0, 8.5, start}).wait(0.2);
        const std::string told = plain.line("walk 9");
        SAME(contains(told, "from which no way leads back up; walk 2 takes it") ? "" : told, "");
        CHECK(plain.line("walk 9").starts_with("at (0,6.5,12)"));
      }
    }};

const Test sneaker_at_edge{
    "who sneaks and names a place below the edge reads that it is the sneaking that holds them", [] {
      Plain plain;
      fill({-2, 9, -2}, {2, 12, 2}, stone);
      fill({-1, 10, -1}, {1, 12, 2}, air);  // open to the north
      plain.anna.go({0, 9.5, 0}).wait(0.2);
      plain.line("keys sneak");
      CHECK(contains(plain.line("walk 0 9 8"), "stopped by the edge, as you sneak"));
      plain.line("keys");
      CHECK(plain.line("walk 0 9 8").starts_with("at (0,8.5,8)"));
    }};

const Test followed_by_lava{
    "who digs a tunnel stops before the lava that runs after them has come", [] {
      Plain plain;
      fill({-2, 8, 1}, {2, 12, 30}, stone);
      fill({0, 9, 1}, {0, 10, 9}, air);
      plain.anna.go({0, 8.5, 9}).wait(0.2);
      set_node({0, 9, 5}, {"kyr_nether:nether_lava_source"});
      type_lines(plain, {"give kyr_tools:pick_stone", "keys dig"});
      CHECK(contains(plain.line("walk 12"), "stopped by Flowing Nether Lava"));
      SAME(plain.health(), 20.0);
      CHECK(contains(plain.line("walk 12"), "stopped by "));  // and whoever digs on isn't led back into it
      CHECK(plain.health() > 0);
    }};

const Test long_tunnel{
    "who holds the dig key at the end of their tunnel digs on towards a place however far ahead", [] {
      Plain plain;
      constexpr int deep = -20;
      for (int z = 0; z <= 130; z += 16) force_node({0, deep, z});
      fill({-2, deep - 2, -2}, {2, deep + 3, 130}, stone);
      fill({0, deep, 0}, {0, deep + 1, 4}, air);
      plain.anna.go({0, deep - 0.5, 0}).wait(0.2);
      type_lines(plain, {"give kyr_tools:pick_diamond", "keys dig"});
      const std::string line = cat("walk 0 ", deep, " 125"), led = plain.line(line);
      SAME(led.ends_with("type it again to dig on") ? "" : led, "");
      plain.anna.go({0, deep - 0.5, 3.1}).wait(0.2);  // a step before its end
      const std::string told = plain.line(line);
      SAME(told.starts_with("at (0,-20.5,103), ") && contains(told, "; 22 left") ? "" : told, "");
    }};

const Test cellar{
    "who wants wood in their shut house is led to its door, and not down into the cellar, which lies nearer to it", [] {
      Plain plain;
      fill({-1, 3, -1}, {13, 8, 4}, stone);
      fill({-1, 9, -1}, {1, 11, 4}, stone);
      fill({0, 9, 0}, {0, 10, 4}, air);
      set_node({-1, 10, 1}, {"kyr_core:glass"});
      for (int step = 0; step < 4; ++step) fill({step, 8 - step, 0}, {step, 10 - step, 0}, air);
      fill({4, 5, 0}, {12, 6, 0}, air);
      fill({13, 9, -1}, {15, 13, 1}, "kyr_core:leaves");
      fill({14, 9, 0}, {14, 12, 0}, "kyr_core:tree");
      set_node({5, 24, 5}, {"kyr_core:tree"});  // which others have left hanging
      plain.anna.go({0, 8.5, 2}).wait(0.2);
      type_lines(plain, {"give kyr_doors:wooden_door", "place door 0 9 4"});
      const std::string told = plain.line("dig wood");
      SAME(contains(told, "; the closed Oak Door at (0,9,4) is in the way; place opens it") ? "" : told, "");
      plain.line("place");
      CHECK(contains(plain.line("dig wood"), "dug Oak Wood"));
    }};

const Test past_portals{
    "who walks to something else goes round the portals on the way", [] {
      Plain plain;
      fill({-3, 9, 3}, {3, 9, 7}, "kyr_portals:portal_end");
      fill({0, 9, 9}, {0, 10, 9}, "kyr_core:tree");
      CHECK(contains(plain.line("walk wood"), "aims at Oak Wood"));
      CHECK(plain.anna.player().pos().z > 7);
      CHECK(!contains(plain.line("walk 0 5"), "at (0,"));
      plain.anna.wait(0.5);
      CHECK(plain.anna.player().pos().y < 0);  // into a portal goes only who wants to
    }};

const Test chases{
    "a walk to a creature ends within reach of it, and one to a thing picks that up", [] {
      Plain plain;
      plain.anna.say("/spawn_mob cow");
      plain.anna.go(0, -12).turn(0, 0);
      SAME(plain.line("aim cow"), "looks at Cow, 12 ahead, out of reach");
      CHECK(contains(plain.line("walk cow"), "; aims at Cow"));

      plain.anna.go(20, 0);
      fill({20, 9, 7}, {20, 10, 7}, stone);
      type_lines(plain, {"give wex_weaponry:spear_iron", "turn north", "place 1.2", "wait 1", "walk spear", "wait 1"});
      CHECK(contains(plain.line("stacks"), "Iron Spear"));
      plain.line("turn south");
      plain.line("drop");
      plain.anna.wait(2);
      plain.anna.go(26, 0);
      plain.line("walk spear");
      CHECK(contains(plain.line("stacks"), "Iron Spear"));
    }};

const Test hissing_quarry{
    "who walks up to a stalker stops at its hiss, instead of striking at what is about to blow up", [] {
      Plain plain;
      plain.line("say /summon mobs_yrm:stalker 0,9,9");
      CHECK(contains(plain.line("walk stalker"), "stopped by \"Something hisses!\""));
    }};

const Test quarry_after_its_hiss{
    "who has got away from a hissing stalker walks up to it again, near enough for a blow, and kills it unhurt", [] {
      for (const int end : {-4, -6, -8}) {
        Plain plain;
        type_lines(plain, {"give iron sword", "say /summon mobs_yrm:stalker 0,9,9", "walk stalker", "wait 1"});
        plain.line(cat("walk 0 ", end));
        std::string blow;
        for (int i = 0; i < 8 && !contains(blow, "dies"); ++i) {
          const std::string told = plain.line("walk stalker");
          SAME(contains(told, "aims at Stalker") ? "" : told, "");
          blow = plain.line("hit stalker");
        }
        SAME(values(end, blow, plain.anna.player().health()), values(end, "Stalker dies", 20));
      }
    }};

const Test last_moment{
    "who strikes at a stalker again and again kills it with any weapon, and steps back when it would blow up first",
    [] {
      for (const char* weapon : {"stone axe", "iron axe", "stone sword", "wooden axe", "stone pickaxe"}) {
        Plain plain;
        plain.line(cat("give ", weapon));
        plain.line("say /summon mobs_yrm:stalker 2,9,1");
        std::string blow;
        for (int i = 0; i < 20 && !contains(blow, "dies"); ++i) {
          blow = plain.line("hit stalker");
          if (contains(blow, "you ran")) plain.line("walk stalker");
        }
        SAME(values(weapon, blow, plain.anna.player().health()), values(weapon, "Stalker dies", 20));
      }
    }};

const Test blows_from_the_hiss_on{
    "who strikes a stalker from its hiss on kills it before it blows up, and doesn't run from the last blow", [] {
      for (const int height : {0, 1}) {  // on which it stands, with a wall behind it
        Plain plain;
        fill({-2, 9, 2}, {2, 14, 4}, stone);
        fill({0, 9 + height, 2}, {0, 14, 2}, air);
        plain.line("give iron sword");
        plain.line(cat("say /summon mobs_yrm:stalker 0,", 9 + height, ",2"));
        plain.line("wait 9");
        std::string told;
        for (int blows = 0; blows < 4; ++blows) told = plain.line("hit stalker");
        SAME(values(height, told, plain.health()), values(height, "Stalker dies", 20));
      }
    }};

const Test back_to_quarry{
    "who has run from a stalker goes back to that one, though it is behind a wall and another one in sight", [] {
      Plain plain;
      fill({-3, 9, -3}, {3, 11, 4}, stone);
      fill({-2, 9, -2}, {2, 11, 3}, air);
      fill({3, 9, -2}, {3, 10, -2}, air);
      fill({23, 9, -3}, {25, 11, -1}, "kyr_core:glass");
      fill({24, 9, -2}, {24, 10, -2}, air);
      plain.anna.go({1, 8.5, -2}).wait(1);
      plain.line("say /summon mobs_yrm:stalker 24,9,-2");
      plain.line("say /summon mobs_yrm:stalker 1,9,0");
      std::string told;
      for (int i = 0; i < 9 && !contains(told, "you ran from Stalker"); ++i) told = plain.line("hit stalker");
      SAME(contains(told, "you ran from Stalker") ? "" : told, "");
      told = plain.line("walk stalker");
      SAME(plain.anna.player().pos().x < 9 ? "" : told, "");
    }};

const Test two_stalkers{
    "who strikes one of two stalkers runs before the other one blows up", [] {
      for (const char* weapon : {"iron sword", "stone axe"})
        for (const char* places : {"0,9,1 0,9,2", "1,9,1 -1,9,1", "0,9,0 0,9,0"}) {
          Plain plain;
          plain.line(cat("give ", weapon));
          for (const std::string& place : split(places, " ")) plain.line(cat("say /summon mobs_yrm:stalker ", place));
          plain.line("wait 0.5");
          std::string told;
          for (int i = 0; i < 6 && !contains(told, "you ran from Stalker"); ++i) told = plain.line("hit stalker");
          const bool has_run =
              contains(told, "you ran from Stalker") && distance(plain.anna.player().pos(), {0, 8.5, 0}) > 3;
          plain.anna.wait(2, 0.1);
          SAME(values(weapon, places, has_run ? "" : told, plain.health()), values(weapon, places, "", 20));
        }
    }};

const Test chased_uphill{
    "who is chased by several stalkers gets home up a hill, and isn't driven to and fro below it", [] {
      for (const int aside : {0, 2, 4}) {
        Plain plain;
        begin_chase_uphill(plain, aside);
        std::string all;
        const auto is_home = [&] { return distance(plain.anna.player().pos(), {0, 20.5, 45}) < 2; };
        for (int lines = 0; lines < 14 && !is_home(); ++lines) all += plain.line("walk 0 45") + "\n";
        SAME(is_home() && plain.health() == 20 ? "" : all, "");
      }
    }};

const Test hiss_on_a_wall{
    "who runs from a stalker on top of a high wall doesn't run over its edge", [] {
      for (const int from : {-3, 3})
        for (const char* walk : {"walk 15 -15", "walk -15 15", "walk 0 -12"}) {
          Plain plain;
          fill({-6, 20, -1}, {6, 20, 1}, stone);
          plain.anna.go({0, 20.5, 0}).wait(1);
          plain.line(cat("say /summon mobs_yrm:stalker ", from, ",21,0"));
          type_lines(plain, {"wait 5", walk});
          plain.line("say /clearmobs");
          plain.anna.wait(2, 0.1);
          SAME(values(from, walk, plain.health()), values(from, walk, 20));
        }
    }};

const Test hiss_before_lava{
    "who walks up to lava beside a stalker turns back before it blows up", [] {
      for (const int side : {-2, 2}) {
        Plain plain;
        fill({-3, 8, 3}, {3, 8, 6}, lava);
        plain.line(cat("say /summon mobs_yrm:stalker ", side, ",9,2"));
        type_lines(plain, {"wait 5", "turn north", "walk 10"});
        plain.anna.wait(2, 0.1);
        SAME(values(side, plain.health()), values(side, 20));
      }
    }};

const Test hiss_above_a_step{
    "who jumps at a step when a stalker hisses above it runs back out of its reach", [] {
      Plain plain;
      fill({-3, 9, 8}, {3, 9, 40}, stone);
      fill({-3, 10, 10}, {3, 10, 40}, stone);
      for (const double behind : {3.5, 4.0, 4.5, 5.0}) {
        plain.start();
        plain.line(cat("say /summon mobs_yrm:stalker 0,11,", 8 + behind));
        const std::string told = plain.line("walk 0 35");
        plain.anna.wait(2, 0.1);
        SAME(cat(behind, contains(told, "stopped by \"Something hisses!\"") ? " hisses " : told, plain.health()),
            cat(behind, " hisses ", 20));
        plain.line("say /clearmobs");
      }
    }};

const Test niche{
    "from the mouth of a niche in a hillside a walk leads into it, and not onto the hill above", [] {
      Game game(GameOptions{.game = "tarnwick", .seed = 65004, .pass_errors_on = true});
      Hand anna(game, "anna");
      anna.go({1281, 72.5, -93}).wait(0.5);
      for (int x = 1276; x <= 1279; ++x)
        for (int y = 73; y <= 74; ++y) remove_node({x, y, -93});
      anna.go({1279, 72.5, -93}).line("walk 1277 -93");
      CHECK(distance(anna.player().pos(), {1277, 72.5, -93}) < 0.6);
    }};

const Test hiss_on_the_way_down{
    "who runs down steep stairs past a stalker gets away from it, and doesn't turn round beside it", [] {
      Plain plain;
      for (int up = 0; up < 24; ++up) fill({-1, 9, up}, {1, 8 + up, up}, stone);
      for (const int below : {3, 5, 7}) {
        plain.anna.go({0, 22.5, 14}).wait(0.5);
        plain.line(cat("say /summon mobs_yrm:stalker 0,", 23 - below, ",", 14 - below));
        plain.line("walk 0 9 -15");
        plain.anna.wait(1.5, 0.1);
        SAME(values(below, plain.health()), values(below, 20));
        plain.line("say /clearmobs");
      }
    }};

const Test hiss_on_a_hillside{
    "who walks past a stalker in the hills isn't held up beside it by steps and corners until it blows up", [] {
      Game game(GameOptions{.game = "tarnwick", .seed = 65004, .pass_errors_on = true});
      Hand anna(game, "anna");
      set_time_of_day(0.4);
      const struct {
        const char *stalker, *start, *goal;
      } walks[] = {
          {"1322 -99", "1331 -105", "1264 -105"},
          {"1234 -106", "1233 -100", "1296 -103"},
          {"1328 -33", "1336 -31", "1273 -38"},
          {"1326 -69", "1323 -75", "1271 -72"},
      };
      for (const auto& [stalker, start, goal] : walks) {
        for (const std::string& line : {cat("go ", stalker), cat("wait 1"), cat("say /summon mobs_yrm:stalker"),
                 cat("go ", start), cat("walk ", goal)})
          anna.line(line);
        anna.wait(1, 0.1);
        SAME(cat(start, " ", anna.player().health()), cat(start, " ", 20));
        anna.line("say /clearmobs all");
        anna.player().set_health(20);
      }
    }};

const Test hiss_before_a_wall{
    "who runs from a stalker against a wall runs on beside it", [] {
      Plain plain;
      fill({-4, 9, 2}, {4, 11, 2}, stone);
      for (const int x : {-1, 0, 1}) {
        plain.start();
        plain.line(cat("say /summon mobs_yrm:stalker ", x, ",9,-4"));
        plain.line("wait 5");
        plain.line("walk 10");
        plain.anna.wait(1, 0.1);
        SAME(values(x, plain.health()), values(x, 20));
        plain.line("say /clearmobs all");
        plain.anna.player().set_health(20);
      }
    }};

const Test hiss_at_a_crossing{
    "who runs from a stalker at a crossing doesn't run into the arms of the zombies on one side of it", [] {
      for (const int side : {1, -1}) {
        Plain plain;
        set_time_of_day(0);
        fill({-14, 9, -14}, {14, 13, 8}, stone);
        fill({-12, 9, 0}, {12, 11, 1}, air);
        fill({-1, 9, -12}, {1, 11, 0}, air);
        type_lines(plain, {"go 0 8.5 0", "say /summon mobs_yrm:stalker 0,9,-5", "wait 5"});
        for (const int away : {4, 5, 6}) plain.line(cat("say /summon mobs_yrm:zombie ", side * away, ",9,", away % 2));
        const std::string told = plain.line("walk 0 -10");
        SAME(plain.health() == 20 && side * plain.anna.player().pos().x < -2 ? "" : told, "");
      }
    }};

const Test banks{
    "a walk leads ashore over a bank, and up a hill as near as one gets to a tree", [] {
      Plain plain;
      fill({-3, 9, -3}, {3, 9, 3}, stone);
      fill({-2, 3, -2}, {2, 8, 2}, "kyr_core:water_source");
      fill({-2, 9, -2}, {2, 9, 2}, air);
      for (int z = 6; z <= 12; ++z) fill({-9, 9, z}, {9, z + 3, 12}, stone);
      fill({0, 16, 12}, {0, 19, 12}, "kyr_core:tree");
      plain.anna.go({0, 8.3, 0}).wait(0.2);
      plain.line("turn north");
      SAME(plain.line("aim ground"), "can't: you swim, and no ground is within reach");
      plain.line("walk 0 12");
      CHECK(distance(plain.anna.player().pos(), {0, 14.5, 11}) < 0.1);
    }};

const Test snowed_in{
    "whose doorway has snow before it that is too high to step onto reads so", [] {
      Plain plain;
      fill({-2, 9, -2}, {2, 11, 2}, stone);
      fill({-1, 9, -1}, {1, 10, 1}, air);
      fill({0, 9, -2}, {0, 10, -2}, air);
      fill({-4, 9, -5}, {4, 9, -3}, "kyr_core:snow_3");
      fill({0, 9, -7}, {0, 10, -7}, stone);
      CHECK(contains(plain.line("walk 0 -5"), "Top Snow at (0,9,-3) is in the way"));
      // So little of it that one only can't pass under the lintel, and steps that lead onto the roof.
      fill({-4, 9, -5}, {4, 9, -3}, "kyr_core:snow_2");
      for (int up = 0; up < 3; ++up) fill({3, 9, up - 2}, {3, 9 + up, up - 2}, stone);
      plain.anna.go({0, 9, -4}).wait(0.2);
      CHECK(contains(plain.line("walk 0 9 0"), "Top Snow at (0,9,-3) is in the way"));
      fill({3, 9, -2}, {3, 11, 0}, air);
      fill({0, 9, -1}, {0, 10, -1}, stone);
      const std::string to_pillar = plain.line("walk 0 -1");
      SAME(contains(to_pillar, "Top Snow at (0,9,-3) is in the way, under you") ? "" : to_pillar, "");
    }};

const Test on_stilts{
    "who swims below the hole in the floor of their house and names a table in it gets out beside the table", [] {
      Plain plain;
      fill({4, 4, -3}, {10, 13, 3}, stone);
      fill({5, 5, -2}, {9, 8, 2}, "kyr_core:water_source");
      fill({5, 10, -2}, {9, 11, 2}, air);
      set_node({6, 9, 0}, {air});
      for (int x = 5; x <= 9; ++x) set_node({x, 10, 1}, {"kyr_crafting_table:crafting_table"});
      plain.anna.go({6, 8, 0}).wait(0.5);
      const std::string told = plain.line("walk 7 10 1");
      SAME(contains(told, "at (7,9.5,0)") ? "" : told, "");
    }};

const Test foot_of_cliff{
    "who names the place of a tree below a cliff comes down to its foot by the stairs", [] {
      Plain plain;
      fill({-12, 9, -12}, {12, 13, 4}, stone);
      for (int down = 0; down < 5; ++down) fill({-12 + down, 13 - down, 5}, {-12 + down, 13, 5}, air);
      for (int down = 0; down < 5; ++down) fill({-12 + down, 9, 5}, {-12 + down, 12 - down, 5}, stone);
      fill({0, 9, 6}, {0, 12, 6}, "kyr_core:tree");
      plain.anna.go({0, 13.5, 0}).wait(0.2);
      const std::string told = plain.line("walk 0 6");
      SAME(contains(told, "1 left: Oak Wood") ? "" : told, "");
    }};

const Test closed_doors{
    "whose way is barred by a closed door, gate or trapdoor reads which one, on both sides of it", [] {
      const struct {
        const char* barred_by;
        void (*build)(Plain& plain);
        Vec inside;
      } rows[] = {
          {"Oak Door at (0,9,3)",
              [](Plain& p) {
                fill({-3, 9, 3}, {3, 11, 9}, stone);
                fill({-2, 9, 4}, {2, 10, 8}, air);
                fill({0, 9, 3}, {0, 10, 3}, air);
                type_lines(p, {"give kyr_doors:wooden_door", "aim 0 8 3 +y", "place"});
              },
              {0, 8.5, 6}},
          {"Oak Fence Gate at (0,9,3)",
              [](Plain& p) {
                fill({-3, 9, 3}, {3, 9, 9}, "kyr_fences:fence");
                fill({-2, 9, 4}, {2, 9, 8}, air);
                set_node({0, 9, 3}, {"kyr_fences:fence_gate"});
              },
              {0, 8.5, 6}},
          {"Oak Trapdoor at (0,13,6)",
              [](Plain& p) {
                fill({-2, 9, 4}, {2, 13, 10}, stone);
                fill({0, 9, 6}, {0, 10, 9}, air);
                for (int y = 9; y <= 12; ++y) set_node({0, y, 6}, {"kyr_core:ladder", 5});
                set_node({0, 13, 6}, {"kyr_doors:trapdoor", 20});
              },
              {0, 8.5, 9}},
      };
      for (const auto& row : rows) {
        Plain plain;
        row.build(plain);
        const std::string wanted = cat(" left: the closed ", row.barred_by, " is in the way; place opens it");
        plain.anna.go(row.inside).wait(0.2);
        if (const std::string out = plain.line("walk 0 -5"); !out.ends_with(wanted)) SAME(out, wanted);
        if (!contains(row.barred_by, "Trapdoor"))
          SAME(node_name(node_at(plain.anna.player().pos() + Vec{0, 0.1, 0})), "air");
        for (int i = 0; i < 2 && !contains(row.barred_by, "Trapdoor"); ++i)  // one faces it, and opens and shuts it
          CHECK(!contains(plain.line("place"), "nothing changes"));
        if (contains(row.barred_by, "Trapdoor")) continue;  // one stands on it, as near as the map tells
        plain.anna.go({6, 8.5, 6}).wait(0.2);
        if (const std::string in = plain.line("walk 0 6"); !in.ends_with(wanted)) SAME(in, wanted);
        SAME(node_name(node_at(plain.anna.player().pos() + Vec{0, 0.1, 0})), "air");  // and no leaf touches them
      }
    }};

const Test shut_yard{
    "who comes from afar to a place in their shut house stands before the shut gate of its yard", [] {
      Plain plain;
      fill({-12, 9, -12}, {12, 11, 12}, stone);
      fill({-11, 9, -11}, {11, 11, 11}, air);
      fill({-4, 9, -4}, {4, 12, 4}, stone);
      fill({-3, 9, -3}, {3, 11, 3}, air);
      fill({0, 9, -4}, {0, 10, -4}, air);
      type_lines(plain, {"give kyr_doors:wooden_door", "aim 0 8 -4 +y", "place"});
      fill({5, 9, -12}, {5, 11, -12}, air);
      set_node({5, 9, -12}, {"kyr_fences:fence_gate"});
      plain.anna.go({30, 8.5, -110}).wait(0.2);
      const std::string told = plain.line("walk 1 1");
      SAME(contains(told, "the closed Oak Fence Gate at (5,9,-12) is in the way") ? "" : told, "");
    }};

const Test under_a_roof{
    "who names a place on their covered stairs stops there, and one in their house on a slope is no roof", [] {
      Plain plain;
      go_below_covered_stairs(plain);
      const std::string up_stairs = plain.line("walk 0 6"), down_stairs = plain.line("walk 0 2");
      SAME(contains(up_stairs, "at (0,-4.5,6)") ? "" : up_stairs, "");
      SAME(contains(down_stairs, "at (0,-8.5,2)") ? "" : down_stairs, "");

      fill({27, 4, -10}, {33, 4, 12}, stone);
      fill({28, 5, -9}, {32, 12, 4}, air);
      for (int up = 0; up < 4; ++up) fill({28, 5, up - 9}, {28, 8 - up, up - 9}, stone);  // up to the land
      fill({28, 5, 6}, {32, 7, 10}, air);
      fill({30, 5, 5}, {30, 6, 5}, air);
      type_lines(plain,
          {"go 30 4.5 2", "wait 0.2", "give kyr_doors:wooden_door", "aim 30 4 5 +y", "place", "aim 30 5 5", "place"});
      const std::string at_home = plain.line("walk 31 8");
      SAME(contains(at_home, "at (31,4.5,8)") ? "" : at_home, "");
    }};

const Test on_stairs{
    "rails that are laid from corner to corner along covered stairs don't lie on one another", [] {
      Plain plain;
      go_below_covered_stairs(plain);
      plain.line("give \"kyr_minecarts:rail_v2 60\"");
      plain.line("place rail 0 -10 1 0 2 12");
      int rails = 0;
      for (int z = 1; z <= 12; ++z) {
        const int here = count_nodes({0, -10, z}, {0, 7, z}, {"group:rail"});
        CHECK(here <= 1);
        rails += here;
      }
      CHECK(rails >= 3);
    }};

const Test hole_in_ice{
    "who swims out of a wreck below the ice gets over a plank with hardly any room above it, and up by the hole", [] {
      constexpr Name water = "kyr_core:water_source", wood = "kyr_core:wood";
      Plain plain;
      fill({-5, 1, -5}, {5, 7, 9}, water);
      fill({-5, 8, -5}, {5, 8, 9}, "kyr_core:ice");
      fill({0, 2, 1}, {4, 8, 7}, wood);
      fill({1, 3, 2}, {3, 7, 6}, water);
      fill({0, 4, 3}, {0, 6, 5}, water);
      fill({-1, 5, 0}, {3, 5, 0}, wood);
      set_node({0, 8, 0}, {water});
      for (const Vec start : {Vec{1.5, 3.2, 4.5}, {2, 4, 4}, {2.5, 3.2, 3}}) {
        plain.anna.go({0, 8.5, -20}).wait(15);
        plain.anna.go(start);
        const std::string told = plain.line("walk -15 30");
        SAME(told.starts_with("at (-15,8.5,30), facing ") ? "" : told, "");
      }
    }};

const Test stays_in_mine{
    "who names in their mine what they have passed on the land stays there, and a walk leads there later on, too", [] {
      Plain plain;
      fill({-2, 9, -3}, {2, 40, 46}, stone);
      fill({0, 11, 30}, {0, 12, 44}, air);
      for (int down = 0; down < 30; ++down) fill({0, 40 - down, down}, {0, 42 - down, down}, air);
      set_node({1, 41, -1}, {"kyr_crafting_table:crafting_table"});
      plain.anna.go({0, 40.5, -2}).wait(0.3);
      plain.line("walk 0 11 29");
      const Vec before = plain.anna.player().pos();
      CHECK(before.y < 12);
      const std::string told = plain.line("dig crafting table");
      SAME(contains(told, "walk crafting table goes to the one that you have passed") ? "" : told, "");
      SAME(plain.anna.player().pos(), before);
      for (int i = 0; i < 4; ++i) type_lines(plain, {"walk 0 11 44", "walk 0 11 30"});
      const std::string later = plain.line("walk crafting table");
      SAME(contains(later, "aims at Crafting Table at (1,41,-1)") ? "" : later, "");
    }};

const Test carried_by_air{
    "who is lifted by a potion or falls into the void reads at once that no walk leads on", [] {
      const struct {
        const char *begin, *then;
      } rows[] = {
          {"say /effect levitation 25 1", "wait 0.1"},
          {"say /effect levitation 25 1", "wait 1"},
          {"say /effect levitation 25 1", "wait 4"},
          {"go 0 -20000 0", "wait 3"},
      };
      for (const auto& row : rows) {
        Plain plain;
        Person person(plain.game);
        type_lines(person, {"as anna", row.begin, row.then});
        const double before = exact_world_age();
        const std::string told = person.line("walk 20 20");
        const bool is_refused = contains(told, "through the air") || contains(told, "lifts you into the air");
        SAME(is_refused ? "" : told, "");
        const double took = exact_world_age() - before;
        SAME(took < 0.6 ? "" : cat(row.then, " took ", took), "");
      }
    }};

const Test cave_in{
    "whose tunnel is shut by gravel that has come down reads where it lies", [] {
      Plain plain;
      fill({-3, 9, 3}, {3, 15, 12}, stone);
      fill({0, 9, 3}, {0, 10, 10}, air);
      fill({0, 12, 6}, {0, 13, 6}, "kyr_core:gravel");
      plain.anna.go({0, 8.5, 9}).wait(0.2);
      plain.line("give kyr_tools:pick_diamond");
      plain.line("dig 0 11 6");
      plain.line("wait 2");
      SAME(plain.line("walk 0 -5"),
          "at (0,8.5,7), facing 180 (south), 66 down; 12 left: Gravel at (0,9,6) is in the way");
    }};

// As the README tells.
void cut_stairs(Plain& plain, int steps) {
  for (int i = 0; i < steps; ++i) type_lines(plain, {"turn south", "dig", "turn south 55", "dig", "dig", "walk 1"});
}

const Test stairs{
    "stairs lead down and up again, whether the ground is bare, covered by snow or grass, or falls away", [] {
      for (const Name cover : {air, Name("kyr_core:snow"), Name("kyr_flowers:tallgrass")})
        for (const int fall : {0, 1}) {
          Plain plain;
          for (int z = -8; z <= 12; ++z) {
            const int top = 20 - fall * std::max(10 - z, 0);
            fill({-4, 9, z}, {4, top, z}, stone);
            fill({-4, top + 1, z}, {4, top + 1, z}, cover);
          }
          set_node({0, 21, 10}, {air});
          plain.anna.go({0, 20.5, 10}).wait(0.2);
          plain.line("give kyr_tools:pick_diamond");
          cut_stairs(plain, 6);
          const double deepest = plain.anna.player().pos().y;
          plain.line("walk 0 10");
          SAME(values(cover, fall, deepest, plain.anna.player().pos().y), values(cover, fall, 14.5, 20.5));
        }
    }};

const Test heights{
    "who names a height stays in the mine for a place in its wall, and comes up to a furnace on the hill above", [] {
      Plain plain;
      fill({-4, 9, -8}, {4, 20, 12}, stone);
      plain.anna.go({0, 20.5, 10}).wait(0.2);
      plain.line("give kyr_tools:pick_diamond");
      fill({0, 21, 1}, {0, 22, 1}, "kyr_furnaces:furnace");
      cut_stairs(plain, 9);
      plain.line("walk 3 12 1");
      SAME(plain.anna.player().pos().y, 11.5);
      plain.line("walk 0 1");
      plain.line("walk 0 22 1");
      SAME(plain.anna.player().pos().y, 20.5);
    }};

const Test deep_mine{
    "who names a place in the rock, or one above their shaft, stays in the mine", [] {
      Plain plain;
      fill({-12, -24, -34}, {12, 8, 12}, stone);
      plain.anna.go({0, 8.5, 10}).wait(0.2);
      plain.line("give kyr_tools:pick_diamond");
      for (int i = 0; i < 12; ++i) type_lines(plain, {"turn down 90", "dig"});
      cut_stairs(plain, 12);
      fill({1, -3, 9}, {8, -2, 9}, air);  // a cave leads into the daylight
      fill({5, -3, 5}, {8, 8, 9}, air);
      const Vec deepest = plain.anna.player().pos();
      plain.line(cat("walk 0 ", std::lround(deepest.y + 0.5), " ", std::lround(deepest.z) - 15));
      SAME(plain.anna.player().pos().y, deepest.y);
      fill({-1, 11, 9}, {1, 11, 11}, "kyr_core:leaves");
      plain.line("walk 0 10");
      SAME(node_at(plain.anna.player().pos() + Vec{0, 0.1, 0}), (Pos{0, -3, 10}));
    }};

const Test into_rock{
    "who names a place in the rock beside their tunnel reads how to dig there, and with the key held comes there", [] {
      for (const char* place : {"0 -16 12", "0 12", "5 -16 9"}) {
        Plain plain;
        fill({-8, -24, -12}, {8, 7, 16}, stone);
        fill({0, -16, -8}, {0, -15, 2}, air);
        fill({0, -14, -8}, {0, 4, -8}, air);  // up there little rock is left, but behind them
        plain.anna.go({0, -16.5, 0}).wait(0.2);
        plain.line("give kyr_tools:pick_diamond");
        const std::string told = plain.line(cat("walk ", place));
        SAME(contains(told, cat("keys dig; walk ", place, " digs there")) ? "" : told, "");
        CHECK(plain.anna.player().pos().z > -1);
        plain.line("keys dig");
        const std::string there = plain.line(cat("walk ", place));
        SAME(contains(there, " left") ? there : "", "");
        SAME(plain.anna.player().pos().y, -16.5);
      }
    }};

const Test past_webs{
    "who stands among cobwebs beside the rails of a mineshaft gets on along them, below the webs", [] {
      Plain plain;
      fill({-8, -24, -12}, {8, 7, 16}, stone);
      fill({-1, -16, 0}, {1, -14, 10}, air);
      fill({-1, -16, 3}, {1, -15, 3}, "kyr_fences:fence");
      fill({-1, -14, 3}, {1, -14, 3}, "kyr_core:wood");
      fill({-1, -16, 0}, {1, -14, 2}, "kyr_core:cobweb");
      set_node({0, -15, 3}, {"kyr_core:cobweb"});
      fill({0, -16, 0}, {0, -16, 10}, "kyr_minecarts:rail_v2");
      plain.anna.go({1, -16.5, 2}).wait(0.2);
      const std::string told = plain.line("walk 0 -16 10");
      SAME(node_at(plain.anna.player().pos() + Vec{0, 0.1, 0}) == Pos{0, -16, 10} ? "" : told, "");
    }};

const Test fallen_in{
    "who can't get to a rail in a mineshaft that has fallen in reads what is in the way, not that it lies in the rock",
    [] {
      Plain plain;
      fill({-8, -24, -12}, {8, 7, 16}, stone);
      fill({-1, -16, 0}, {1, -14, 10}, air);
      fill({0, -16, 0}, {0, -16, 10}, "kyr_minecarts:rail_v2");
      fill({-1, -16, 5}, {1, -14, 5}, "kyr_core:cobble");
      plain.anna.go({1, -16.5, 2}).wait(0.2);
      const std::string told = plain.line("walk 0 -16 8");
      SAME(contains(told, "Cobblestone at (1,-16,5) is in the way") ? "" : told, "");
    }};

const Test torch_on_wall{
    "who digs away the wall on which they have just hung a torch reads why it is dark, and one on the floor stays", [] {
      const struct {
        int down;
        bool falls;
      } torches[] = {{60, true}, {90, false}};
      for (const auto& [down, falls] : torches) {
        Plain plain;
        fill({-8, -24, -12}, {8, 7, 16}, stone);
        fill({0, -16, 0}, {0, -15, 0}, air);
        plain.anna.go({0, -16.5, 0}).wait(0.2);
        for (const std::string line : {"give kyr_tools:pick_diamond", "give kyr_torches:torch", "turn north 0"})
          plain.line(line);
        plain.line(cat("turn down ", down));
        type_lines(plain, {"place torch", "slot diamond pickaxe", "turn north", "keys dig"});
        const std::string told = plain.line("walk 3");
        SAME(contains(told, "Torch at (0,-16,0) has come down") == falls ? "" : told, "");
        SAME(node_name({0, -16, 0}) == "air", falls);
      }
    }};

const Test ore_round_corner{
    "who digs ore asks before the long way to one that hangs close by behind a wall, and takes it when told again", [] {
      Plain plain;
      for (const int x : {-62, 62}) plain.anna.go(x, 0).wait(0.2);
      plain.start();
      fill({-62, 9, 3}, {62, 10, 3}, stone);
      set_node({0, 14, 8}, {"kyr_core:stone_with_coal"});
      plain.line("give kyr_tools:pick_diamond");
      const std::string question = plain.line("dig coal");
      SAME(contains(question, "long: type it again to take it") ? "" : question, "");
      CHECK(plain.anna.player().pos().z < 3);
      plain.line("dig coal");
      SAME(node_name({0, 14, 8}), "air");
    }};

const Test into_cave{
    "who digs on from their tunnel to a place that lies in a closed cave comes there, and isn't led up onto the land",
    [] {
      Plain plain;
      fill({-8, -24, -12}, {8, 7, 16}, stone);
      fill({0, -16, -8}, {0, -15, 2}, air);
      fill({0, -14, -8}, {0, 4, -8}, air);
      fill({-1, -16, 10}, {1, -14, 13}, air);
      plain.anna.go({0, -16.5, 0}).wait(0.2);
      type_lines(plain, {"give kyr_tools:pick_diamond", "keys dig", "walk 0 12"});
      SAME(node_at(plain.anna.player().pos() + Vec{0, 0.1, 0}), (Pos{0, -16, 12}));
    }};

const Test filled_shaft{
    "who is deep in a mine without a way out reads how to cut stairs, also where they lead on, and gets up by them",
    [] {
      const struct {
        int floor, lines;
        Name beside;  // onto a post of an old mine one couldn't jump
      } mines[] = {{-20, 2, stone}, {-4, 1, "kyr_fences:fence"}};
      for (const auto& [floor, lines, beside] : mines) {
        Plain plain;
        fill({-12, -24, -12}, {12, 7, 12}, stone);
        fill({0, floor, -1}, {0, floor + 1, 1}, air);
        fill({1, floor, 0}, {1, floor + 1, 0}, beside);
        plain.anna.go({0, floor - 0.5, 0}).wait(0.2);
        plain.line("give kyr_tools:pick_diamond");
        for (int i = 0; i < lines; ++i) {
          const std::string told = plain.line("walk 0 30"), begin = "; 9 turn up 90", end = " cuts stairs up";
          SAME(contains(told, begin) && contains(told, end) ? "" : told, "");
          const std::size_t from = told.find(begin) + 2;
          Person typist(plain.game);
          typist.line("as anna");
          typist.line(told.substr(from, told.find(end) - from));
        }
        SAME(plain.anna.player().pos().y, floor - 0.5 + 9 * lines);
      }
    }};

const Test shut_house_over_mine{
    "who names a place ahead in their mine is asked before they go up to the closed door of their house, farther off",
    [] {
      Plain plain;
      constexpr int deep = 20;
      fill({-3, 6 - deep, -deep - 3}, {3, 7, 16}, stone);
      for (int up = 0; up <= deep; ++up) fill({0, 9 - deep + up, -up}, {0, 12 - deep + up, -up}, air);
      fill({-2, 9, -deep - 4}, {2, 13, -deep + 4}, stone);
      fill({-1, 9, -deep - 3}, {1, 12, -deep + 3}, air);
      fill({0, 5, -deep + 3}, {0, 8, -deep + 1}, air);
      set_node({0, 9, -deep - 4}, {"kyr_doors:wooden_door_b_1", 0});
      set_node({0, 10, -deep - 4}, {"kyr_doors:wooden_door_t_1", 0});
      const Vec start{0, 8.5 - deep, 0};
      plain.anna.go(start).wait(0.2);
      const std::string told = plain.line("walk 0 12");
      SAME(contains(told, ": type it again to take it") ? "" : told, "");
      CHECK(distance(plain.anna.player().pos(), start) < 1);
      const std::string then = plain.line("walk 0 12");
      SAME(contains(then, "Door at (0,9,-24) is in the way") ? "" : then, "");
    }};

const Test end_of_tunnel{
    "who names a place in the rock beyond their tunnel comes to its end, and not out onto the land", [] {
      Plain plain;
      fill({-2, -12, -60}, {2, 7, 2}, stone);
      for (int step = 0; step < 17; ++step) fill({0, 8 - step, -step}, {0, 10 - step, -step}, air);
      fill({0, -8, -26}, {0, -7, -17}, air);
      for (const int beyond : {9, 30}) {
        plain.anna.go({0, -8.5, -18}).wait(0.2);
        plain.line(cat("walk 0 -8 ", -26 - beyond));
        SAME(values(beyond, node_at(plain.anna.player().pos() + Vec{0, 0.1, 0})), values(beyond, Pos{0, -8, -26}));
      }
      fill({0, -8, -22}, {0, -7, -22}, "kyr_core:cobble");
      plain.anna.go({0, 8.5, 6}).wait(0.2);
      CHECK(contains(plain.line("walk 0 -8 -26"), "Cobblestone at (0,-8,-22) is in the way"));
    }};

const Test under_grass{
    "who stands under the last earth over their stairs and names a far place again isn't led down and up once more",
    [] {
      Plain plain;
      fill({-2, -14, -2}, {2, 7, 24}, stone);
      for (int up = 0; up <= 15; ++up) fill({0, up - 10, up}, {0, std::min(up - 7, 6), up}, air);
      plain.anna.go({0, -10.5, 0}).wait(0.2);
      CHECK(contains(plain.line("walk 0 -40"), "is in the way"));
      const Micros before = step_time();
      CHECK(contains(plain.line("walk 0 -40"), "is in the way"));
      CHECK(step_time() - before < to_micros(2));
    }};

const Test far_plug{
    "who is kept from a place by earth at the far end of their tunnel stays where they are, and is led there only when "
    "they say so once more",
    [] {
      Plain plain;
      fill({-2, -14, -30}, {2, 7, 24}, stone);
      fill({0, -10, -18}, {0, -9, 0}, air);
      for (int up = 0; up <= 15; ++up) fill({0, up - 10, up}, {0, std::min(up - 7, 6), up}, air);
      plain.anna.go({0, -10.5, -18}).wait(0.2);
      const std::string told = plain.line("walk 0 -40");
      SAME(contains(told, "is in the way; from there it is ") ? "" : told, "");
      SAME(std::lround(plain.anna.player().pos().z), -18L);
      plain.line("walk 0 -40");
      CHECK(plain.anna.player().pos().z > 10);
    }};

const Test furnace_behind_hatch{
    "who gets to their furnace over a closed hatch isn't told that it is out of reach", [] {
      Plain plain;
      fill({-30, 9, 4}, {30, 11, 4}, stone);  // round which it is far
      fill({-1, 9, 3}, {1, 11, 3}, stone);
      fill({0, 10, 3}, {0, 10, 4}, air);
      set_node({0, 9, 3}, {"kyr_doors:spruce_trapdoor", 20});
      set_node({0, 9, 4}, {"kyr_furnaces:furnace"});
      const std::string told = plain.line("walk furnace"), wanted = "aims at Furnace";
      SAME(contains(told, wanted) ? wanted : told, wanted);
    }};

const Test below_the_roof{
    "who goes to a place on the map of the Nether comes onto firm ground there, and not onto its roof", [] {
      constexpr int roof = -28'940, floor = -29'000, away = 30;
      Plain plain;
      plain.anna.go({0, floor + 0.5, 0});
      fill({away - 2, floor - 2, -2}, {away + 2, roof, 2}, "kyr_nether:netherrack");
      plain.line(cat("go ", away, " 0"));
      const Vec feet = plain.anna.player().pos();
      CHECK(feet.y < roof && std::abs(feet.x - away) < 20);
      plain.anna.wait(1);
      SAME(plain.anna.player().pos(), feet);
      SAME(plain.health(), 20);
    }};

const Test tunnel_in_nether{
    "who digs in the Nether to a place in the rock digs straight there, and not along a way round", [] {
      constexpr int floor = -29000, length = 20, aside = 8;
      Plain plain;
      plain.anna.go({0, floor + 0.5, 0}).wait(1);
      fill({-3, floor - 3, -3}, {aside + 3, floor + 12, length + 3}, "kyr_nether:netherrack");
      fill({0, floor + 1, 0}, {aside, floor + 2, 0}, air);
      for (int z = 0; z <= length; ++z) {
        const int up = std::min(z, 5);
        fill({aside, floor + 1 + up, z}, {aside, floor + 3 + up, z}, air);
      }
      fill({0, floor + 6, length}, {aside, floor + 7, length}, air);
      plain.anna.go({0, floor + 0.5, 0}).wait(0.2);
      type_lines(plain, {"give kyr_tools:pick_diamond", "keys dig"});
      plain.line(cat("walk 0 ", length));
      SAME(node_at(plain.anna.player().pos() + Vec{0, 0.1, 0}), (Pos{0, floor + 1, length}));
      SAME(node_name({0, floor + 1, length / 2}), air);
    }};

const Test to_and_fro{
    "who is stopped in the Nether, and types the same line again, goes on along the same way", [] {
      constexpr int floor = -29000, end = 130, aside = 12, back = -4, rock = 33, behind_rock = 75, blind = 52;
      Plain plain;
      for (const int z : {0, end / 2, end}) plain.anna.go({0, floor + 0.5, 1.0 * z}).wait(1);
      fill({-aside - 3, floor - 3, back - 3}, {aside + 3, floor + 6, end + 3}, "kyr_nether:netherrack");
      const auto dig = [&](int x, int z, int to_x, int to_z) { fill({x, floor + 1, z}, {to_x, floor + 2, to_z}, air); };
      dig(0, back, 0, rock);  // there, and on round the rock
      dig(0, rock, aside, rock);
      dig(aside, rock, aside, behind_rock);
      dig(0, behind_rock, aside, behind_rock);
      dig(0, behind_rock, 0, end);
      dig(-aside, back, 0, back);  // from behind them into the rock, where it ends
      dig(-aside, back, -aside, blind);
      dig(-aside, blind, 0, blind);
      plain.anna.go({0, floor + 0.5, 0}).wait(0.2);
      plain.line("say /effect poison 60 3");
      double before = 0;
      for (int i = 0; i < 2; ++i) {
        const std::string told = plain.line(cat("walk 0 ", end));
        const double now = plain.anna.player().pos().z;
        SAME(contains(told, "stopped by a wound") && now > before ? "" : told, "");
        before = now;
      }
      for (int i = 0; i < 8; ++i) plain.line(cat("walk 0 ", end));
      SAME(node_at(plain.anna.player().pos() + Vec{0, 0.1, 0}), (Pos{0, floor + 1, end}));
    }};

const Test running_lava{
    "nobody walks up to lava that still runs towards them", [] {
      Plain plain;
      fill({-3, 8, -3}, {3, 13, 30}, stone);
      fill({0, 9, 0}, {0, 10, 12}, air);
      plain.anna.go({0, 8.5, 4}).wait(0.2);
      set_node({0, 9, 12}, {"kyr_nether:nether_lava_source"});
      for (int i = 0; i < 100 && node_name({0, 9, 8}) == air; ++i) plain.anna.wait(0.1);
      plain.line("walk 0 40");
      SAME(values(plain.health(), plain.anna.player().pos().z < 5.5), values(20.0, true));
    }};

const Test tunnel_between_rows{
    "who stands between two rows digs their tunnel along one of them, and opens no lava beside the other", [] {
      Plain plain;
      fill({-3, 9, 1}, {4, 12, 20}, stone);
      fill({2, 9, 4}, {2, 10, 4}, lava);
      plain.line("give kyr_tools:pick_diamond");
      plain.anna.go({0.4, 8.5, 0}).wait(0.2);
      plain.line("keys dig");
      SAME(plain.line("walk 16").substr(0, 13), "at (0,8.5,16)");
    }};

const Test lava_into_dead_end{
    "past lava that runs towards their dead end people get out while they can", [] {
      for (const double seconds : {0.1, 0.5}) {
        Plain plain;
        fill({-8, 8, -3}, {8, 14, 12}, stone);
        fill({-4, 9, 0}, {0, 10, 0}, air);  // in which the lava comes
        fill({0, 9, -1}, {0, 11, 0}, air);  // where they stand
        for (int up = 1; up <= 3; ++up) fill({up, 9 + up, 0}, {up, 12 + up, 0}, air);
        plain.anna.go({0, 8.5, -1}).wait(0.2);
        set_node({-4, 10, 0}, {lava});
        while (node_name({-1, 9, 0}) == air) plain.anna.wait(0.1);
        plain.anna.wait(seconds);
        plain.line("walk 3 12 0");
        SAME(values(plain.anna.player().pos().x > 2.5, plain.health() > 16), values(true, true));
      }
    }};

const Test closed_mine{
    "who has closed their mine for the night, or jumped down a ledge in it, reads what keeps them from the way out",
    [] {
      Plain plain;
      fill({-3, -24, -34}, {3, 8, 12}, stone);
      plain.anna.go({0, 8.5, 10}).wait(0.2);
      plain.line("give kyr_tools:pick_diamond");
      cut_stairs(plain, 12);
      fill({0, 6, 7}, {0, 8, 7}, "kyr_core:cobble");
      CHECK(contains(plain.line("walk 0 20"), "Cobblestone at (0,6,7) is in the way"));
      fill({0, 6, 7}, {0, 8, 7}, air);
      fill({0, -9, -4}, {0, -1, -3}, air);
      plain.anna.go({0, -9.5, -4}).wait(0.2);
      cut_stairs(plain, 6);
      CHECK(
          contains(plain.line("walk 0 20"), "the step onto Stone at (0,-4,-2) is too high; place 5 blocks before it"));
      SAME(node_at(plain.anna.player().pos() + Vec{0, 0.1, 0}), (Pos{0, -9, -3}));
      fill({0, -9, -3}, {0, -6, -3}, stone);
      plain.anna.go({0, -5.5, -3}).wait(0.2);
      CHECK(contains(plain.line("walk 0 20"), "the step onto Stone at (0,-4,-2) is too high; place a block before it"));
    }};

const Test dug_steps{
    "who has dug the foot of their stairs away reads of it from the tunnel that leads under them, too", [] {
      Plain plain;
      fill({-2, -14, -4}, {2, 7, 24}, stone);
      fill({0, -11, -1}, {0, -10, 14}, air);
      for (int up = 0; up <= 16; ++up) fill({0, -8 + up, up}, {0, -5 + up, up}, air);
      fill({0, -9, -1}, {0, -5, -1}, air);
      plain.anna.go({0, -11.5, 14}).wait(0.2);
      CHECK(contains(plain.line("walk 0 9 30"), "place 2 blocks before it, at (0,-11,-1)"));
    }};

const Test one_block{
    "in a long mine whoever walks home goes up to the one block that is missing or too many, and reads of it", [] {
      Plain plain;
      fill({-2, -26, -32}, {2, 7, 20}, stone);
      fill({0, -21, -30}, {0, -20, -10}, air);
      for (int up = 0; up <= 29; ++up) fill({0, -21 + up, up - 10}, {0, -18 + up, up - 10}, air);
      const auto told = [&] {
        plain.anna.go({0, -21.5, -30}).wait(0.2);
        return plain.line("walk 0 9 30");
      };
      CHECK(contains(told(), "at (0,8.5,30)"));
      fill({0, -17, -5}, {0, -13, -5}, "kyr_core:cobble");
      CHECK(contains(told(), "Cobblestone at (0,-16,-5) is in the way"));
      fill({0, -26, -5}, {0, -13, -5}, air);
      CHECK(contains(told(), "a step is missing, at (0,-17,-5)"));
    }};

const Test wide_shaft{
    "at the bottom of a shaft two wide one reads how to build up to its top, but not in a cutting that lacks one step",
    [] {
      constexpr const char* all =
          "all others up this shaft are, too: turn down 90, and keys jump place builds under you";
      Plain plain;
      fill({-2, -24, -2}, {3, 7, 30}, stone);
      fill({0, -18, 0}, {1, 8, 0}, air);
      set_node({1, -19, 0}, {air});
      plain.anna.go({0, -18.5, 0}).wait(0.2);
      const std::string told = plain.line("walk 0 9 50");
      SAME(contains(told, "a step is missing, at (1,-18,0)") && contains(told, all) ? "" : told, "");
      type_lines(plain,
          {"give \"kyr_core:cobble 64\"", "slot cobble", "turn down 90", "keys jump place", "wait 30", "wait 30"});
      CHECK(plain.anna.player().pos().y > 8);

      for (int up = 0; up <= 26; ++up) fill({0, -18 + up, up}, {0, 8, up}, air);
      fill({0, -24, 5}, {0, -13, 5}, air);
      plain.line("keys");
      plain.anna.go({0, -14.5, 4}).wait(0.2);
      const std::string gap = plain.line("walk 0 9 50");
      SAME(contains(gap, "a step is missing, at (0,-14,5)") && !contains(gap, all) ? "" : gap, "");
    }};

const Test gateway{
    "who walks to a gateway once more, from wherever they are, comes to where a pearl gets in, and looks at it", [] {
      Plain plain;
      plain.anna.say("/spawnstruct end_gateway_portal");
      for (const Pos start : {Pos{0, 8, 12}, Pos{12, 8, 0}, Pos{0, 8, -16}, Pos{12, 8, 12}}) {
        plain.anna.go(start.x, start.z).turn(0, 0).wait(0.2);
        const std::string told = plain.line("walk gateway");
        SAME(contains(told, "looks at End Gateway Portal") ? "" : told, "");
        SAME(plain.line("walk gateway"), told);
      }
    }};

const Test own_way_from_shaft{
    "at the bottom of an open shaft, too, whoever walks home is led to the gap in their own stairs, not into a cave",
    [] {
      Plain plain;
      for (int z = -32; z <= 48; z += 16)
        for (const int x : {-16, 0}) force_node({x, -40, z});
      fill({-10, -46, -32}, {2, 7, 40}, stone);
      const auto dig_stairs = [&](int x, int begin) {
        fill({x, -41, -30}, {x, -40, begin}, air);
        for (int up = 0; up <= 49; ++up) fill({x, -41 + up, up + begin}, {x, -38 + up, up + begin}, air);
      };
      dig_stairs(-8, -10);
      fill({-8, -41, -30}, {0, -40, -30}, air);
      fill({0, -41, -30}, {0, 8, -30}, air);
      plain.anna.go({-8, 8.5, 42}).wait(0.2);
      CHECK(contains(plain.line("walk -2 -41 -30"), "at (-2,-41.5,-30)"));
      dig_stairs(0, -28);
      for (const Pos gap : {Pos{-8, -46, -5}, Pos{0, -46, -23}}) fill(gap, gap.above(13), air);
      for (const Vec start : {Vec{-8, -41.5, -14}, Vec{0, -41.5, -30}}) {
        plain.anna.go(start).wait(0.2);
        const std::string told = plain.line("walk 0 9 50");
        SAME(contains(told, "a step is missing, at (-8,-37,-5)") ? "" : told, "");
      }
    }};

const Test shut_below_ledge{
    "whose way into their mine is shut below a ledge is asked whether they want down there, and led to the block", [] {
      Plain plain;
      fill({-2, -9, 0}, {2, 7, 20}, stone);
      for (int deep = 1; deep <= 10; ++deep) fill({0, 9 - deep, deep}, {0, 12 - deep, deep}, air);
      fill({0, -4, 11}, {0, 1, 11}, air);
      fill({0, -4, 12}, {0, -3, 17}, air);
      fill({0, -4, 13}, {0, -3, 13}, "kyr_core:cobble");
      CHECK(contains(plain.line("walk 0 -4 17"), "no way leads back from there: type it again"));
      const std::string told = plain.line("walk 0 -4 17");
      SAME(told.starts_with("at (0,-4.5,12)") && contains(told, "Cobblestone at (0,-4,13) is in the way") ? "" : told,
          "");
    }};

const Test items_below_ledge{
    "whose things lie in a cave below a ledge is asked whether they want down there, and then fetches them", [] {
      for (const char* line : {"walk items", "walk apple"}) {
        Plain plain;
        fill({-3, -12, -3}, {3, 7, 14}, stone);
        fill({0, -4, 0}, {0, -3, 6}, air);
        fill({-1, -7, 7}, {1, -3, 11}, air);
        add_item({0, -7, 9}, ItemStack("kyr_core:apple"));
        plain.anna.go({0, -4.5, 5}).turn(0, 30).wait(0.5);
        const std::string question = plain.line(line);
        SAME(contains(question, "no way leads back from there: type it again") ? "" : question, "");
        CHECK(plain.anna.player().pos().y > -5);
        const std::string told = plain.line(line);
        SAME(contains(plain.line("stacks"), "Apple") ? "" : told, "");
      }
    }};

const Test edge_over_cave{
    "whose stairs end high in a cave stops there on the way to its floor, and doesn't go back up to dig elsewhere", [] {
      Plain plain;
      fill({-5, -32, -12}, {9, 7, 24}, stone);
      for (int up = 0; up < 19; ++up) fill({0, up - 20, up}, {0, up - 17, up}, air);
      fill({-2, -28, -8}, {2, -17, -1}, air);
      // Another way into the cave, shut by one stone at the top of the stairs.
      for (int up = 0; up < 27; ++up) fill({6, up - 28, up - 8}, {6, up - 25, up - 8}, air);
      fill({3, -28, -8}, {5, -26, -8}, air);
      fill({2, -2, 18}, {5, 0, 18}, air);
      for (const double height : {-20.5, -14.5}) {
        plain.anna.go({0, height, height + 20.5}).wait(0.2);
        const std::string told = plain.line("walk 0 -28 -5");
        SAME(contains(told, "at (0,-20.5,0)") && contains(told, "stopped by a deep drop") ? "" : told, "");
      }
    }};

const Test built_over_mine{
    "who has come up over blocks that now shut their stairs below is asked, and led to them, when they want down", [] {
      Plain plain;
      fill({-2, -12, 0}, {2, 7, 14}, stone);
      for (int deep = 1; deep <= 10; ++deep) fill({0, 9 - deep, deep}, {0, 12 - deep, deep}, air);
      fill({0, -3, 11}, {0, 1, 11}, air);
      fill({0, -2, 12}, {0, 1, 12}, air);
      for (int z = 10; z >= 5; --z) fill({0, z - 14, z}, {0, z - 12, z}, air);  // back below themselves
      fill({0, -3, 10}, {0, -2, 10}, "kyr_core:cobble");
      CHECK(contains(plain.line("walk 0 -9 5"), "no way leads back from there: type it again"));
      const std::string told = plain.line("walk 0 -9 5");
      if (!contains(told, "Cobblestone at (0,-3,10) is in the way")) SAME(told, "");
    }};

const Test ladder_over_cave{
    "who climbs down a ladder that ends high in a cave holds on to it, and reads how high", [] {
      Plain plain;
      fill({-9, -26, -9}, {9, 7, 9}, stone);
      fill({-7, -24, -7}, {7, -9, 7}, air);
      for (int y = -8; y <= 8; ++y) set_node({0, y, 0}, {"kyr_core:ladder", 5});
      plain.anna.go({0, 8.5, 2}).wait(0.2);
      CHECK(contains(plain.line("walk 5 -24 5"), "the ladder ends at (0,-8,0), 16 above the ground"));
      plain.line("wait 2");
      CHECK(plain.anna.player().pos().y > -9);
    }};

const Test ladder_over_shaft{
    "who steps off the last rung of a ladder into a room doesn't fall down the shaft below it", [] {
      for (int x = 0; x < 12; ++x) {  // from each they come down the ladder at another moment of a step
        Plain plain;
        fill({-2, -14, -2}, {2, 7, 7}, stone);
        fill({0, -12, 0}, {0, 8, 0}, air);
        fill({0, 0, 1}, {0, 1, 5}, air);
        for (int y = 0; y <= 8; ++y) set_node({0, y, 0}, {"kyr_core:ladder", 5});
        plain.anna.go({0.3 * x, 8.5, 6 + 0.37 * x}).wait(0.2);
        const std::string told = plain.line("walk 0 0 4");
        SAME(contains(told, "at (0,-0.5,4)") ? "" : told, "");
      }
    }};

const Test dusk{
    "a far walk stops an hour before it gets dark, unless they are almost home, and goes on when it is typed again",
    [] {
      constexpr double five_in_the_evening = 17.0 / 24;
      const struct {
        bool leads_home;
        int far;
        bool stops;
      } ways[] = {{false, 780, true}, {true, 780, true}, {true, 300, false}};
      for (const auto [leads_home, far, stops] : ways) {
        Plain plain;
        settings().set("time_speed", 72);
        settings().set("mobs_spawn", "false");
        set_time_of_day(five_in_the_evening);
        if (leads_home) {
          force_node({0, 9, far + 10});
          fill({0, 9, far + 10}, {0, 9, far + 10}, "kyr_beds:bed_red_bottom");
          kyr_spawn::set_spawn_pos(plain.anna.player(), Pos{0, 9, far + 10});
        }
        const std::string line = cat("walk 0 ", far), told = plain.line(line), again = plain.line(line);
        SAME(contains(told, "stopped by dusk") == stops ? "" : told, "");
        SAME(contains(again, cat("at (0,8.5,", far, ")")) ? "" : again, "");
      }
    }};

const Test evening{
    "who sets out on a far way in the evening or by night is asked first, but not below ground, nor when hunted", [] {
      constexpr double noon = 0.5, evening = 18.4 / 24, night = 22.0 / 24;
      const struct {
        double time;
        const char *line, *asked;
        bool is_below, is_hunted;
      } rows[] = {{noon, "walk 0 240", "", false, false},
          {evening, "walk 0 240", "it gets dark in 40 minutes", false, false}, {evening, "walk 0 40", "", false, false},
          {night, "walk 0 240", "it is night", false, false}, {night, "walk 0 150", "", false, false},
          {night, "walk 0 240", "", false, true}, {evening, "walk 0 3 240", "", true, false},
          {night, "walk 0 3 240", "", true, false}};
      for (const auto& row : rows) {
        Plain plain;
        settings().set("time_speed", 72);
        settings().set("mobs_spawn", "false");
        set_time_of_day(row.time);
        if (row.is_below) {
          fill({-1, 2, -1}, {1, 5, 241}, stone);
          fill({0, 3, 0}, {0, 4, 240}, air);
          plain.anna.go({0, 2.5, 0}).wait(1);
        }
        if (row.is_hunted) add_entity({0, 8.5, -12}, "mobs_yrm:zombie");
        plain.anna.wait(1);
        const std::string told = plain.line(row.line);
        const bool is_right =
            contains(told, "type it again to take it") == (*row.asked != 0) && contains(told, row.asked);
        SAME(is_right ? "" : cat(row.line, " at ", row.time * 24, ": ", told), "");
        if (*row.asked) CHECK(contains(plain.line(row.line), "at (0,8.5,240)"));
      }
    }};

const Test dry_house{
    "who dives over their dry house isn't told to open its roof to the sea for what lies in it", [] {
      Plain plain;
      fill({-5, 9, -5}, {5, 16, 5}, stone);
      fill({-4, 9, -4}, {4, 16, 4}, "kyr_core:water_source");
      fill({-2, 9, -2}, {2, 11, 2}, stone);
      fill({-1, 9, -1}, {1, 10, 1}, air);
      add_item({0, 9, 0}, ItemStack("kyr_core:wood"));
      plain.anna.go({0, 14, 0}).wait(1);
      const std::string told = plain.line("walk items");
      SAME(contains(told, "still out of reach") && !contains(told, "dig ") ? "" : told, "");
    }};

const Test flooded_stairs{
    "who has let water run into their own stairs still walks up and down them", [] {
      for (const int height : {3, 4, 6}) {  // at their feet, before their head, out of the ceiling
        Plain plain;
        fill({-1, -12, -24}, {1, 8, 0}, stone);
        for (int step = 0; step < 14; ++step) fill({0, 8 - step, -step}, {0, 10 - step, -step}, air);
        fill({0, -5, -22}, {0, -4, -13}, air);
        set_node({0, height, -5}, {"kyr_core:water_source"});
        plain.anna.go({0, -5.5, -22}).wait(4);
        plain.line("walk 0 3");
        SAME(plain.anna.player().pos().y, 8.5);
        plain.line("walk 0 -5 -22");
        SAME(values(height, node_at(plain.anna.player().pos() + Vec{0, 0.1, 0})), values(height, Pos{0, -5, -22}));
      }
    }};

const Test gravel_in_tunnel{
    "gravel that has come down far ahead in one's own tunnel is named, before the long way round through caves", [] {
      Plain plain;
      fill({-2, -24, -2}, {46, 7, 46}, stone);
      fill({0, -20, 0}, {44, -19, 0}, air);
      fill({44, -20, 0}, {44, -19, 44}, air);  // round: the long way
      fill({0, -20, 44}, {44, -19, 44}, air);
      fill({0, -20, 0}, {0, -19, 44}, air);
      fill({2, -20, 1}, {42, -12, 42}, air);  // a cavern beside it, in which one could look for long
      plain.anna.go({0, -20.5, 0}).wait(0.5);
      type_lines(plain, {"walk 0 -20 42", "walk 44 -20 44", "walk 44 -20 0", "walk 0 -20 0"});
      fill({0, -20, 30}, {0, -19, 30}, "kyr_core:gravel");
      const std::string told = plain.line("walk 0 -20 42");
      SAME(contains(told, "Gravel at (0,-20,30) is in the way; the way round it is about") ? "" : told, "");
      CHECK(contains(plain.line("walk 0 -20 42"), "at (0,-20.5,42)"));
    }};

const Test flooded_tunnel{
    "water that has filled a piece of a tunnel up to its ceiling is dived through, to and fro", [] {
      Plain plain;
      fill({-12, 0, -2}, {12, 7, 2}, stone);
      fill({-10, 3, 0}, {10, 4, 0}, air);
      fill({-2, 3, 0}, {10, 4, 0}, "kyr_core:water_source");
      fill({4, 5, 0}, {10, 5, 0}, air);
      plain.anna.go({-9, 2.5, 0}).wait(2);
      CHECK(contains(plain.line("walk 8 4 0"), "at (8,"));
      SAME(plain.line("walk -9 3 0").substr(0, 13), "at (-9,2.5,0)");
    }};

const Test pocket_in_tunnel{
    "who floats in the air under the roof of a long flooded tunnel, or has dived off it, swims out and goes on", [] {
      for (const char* keys : {"keys jump; wait 2; keys", "keys sneak; wait 1; keys"}) {
        Plain plain;
        for (const int up : {0, 1, 2}) fill({up - 32, 9 + up, -1}, {32 - up, 9 + up, 1}, stone);
        fill({-1, 12, -1}, {1, 12, 1}, stone);
        fill({-30, 9, 0}, {30, 10, 0}, "kyr_core:water_source");
        for (const int x : {-30, 30}) set_node({x, 11, 0}, {"kyr_core:water_source"});
        set_node({0, 11, 0}, {air});
        plain.anna.go({0, 9.7, 0}).wait(0.2);
        plain.line(keys);
        SAME(values(keys, plain.line("walk 50 9 0")), values(keys, "at (50,8.5,0), facing 270 (east)"));
        SAME(plain.health(), 20);
      }
    }};

const Test place_in_rock{
    "who names a place in the rock comes to stand above it, and isn't led into a cave that ends near it", [] {
      Plain plain;
      fill({-4, -24, -4}, {24, 7, 4}, stone);
      for (int step = 0; step < 14; ++step) fill({23 - step, 8 - step, 0}, {23 - step, 11 - step, 0}, air);
      plain.anna.go({0, 8.5, 12}).wait(0.2);
      SAME(plain.line("walk 2 -8 0").substr(0, 12), "at (2,8.5,0)");
    }};

const Test deep_dive{
    "who runs out of air deep in a shaft breathes beside it first; from the top one reads that it takes a dive", [] {
      Plain plain;
      fill({-3, -26, -3}, {3, 7, 6}, stone);
      fill({0, -24, 1}, {0, -21, 4}, air);
      fill({0, -24, 0}, {0, 8, 0}, "kyr_core:water_source");
      plain.anna.go({0, 8.5, 6}).wait(5);
      CHECK(contains(plain.line("walk 0 -16 0"), "it lies under water, and keys sneak dives"));
      plain.anna.go({0, -24.5, 0});
      plain.line("keys sneak");
      while (plain.anna.player().breath() > 2) plain.anna.wait(0.5);
      plain.line("keys");
      CHECK(contains(plain.line("walk 0 6"), "at (0,8.5,6)"));
      SAME(plain.health(), 20);
    }};

const Test sunken_chest{
    "who stands on a sunken chest, which is lower than a block, comes up from there", [] {
      Plain plain;
      fill({-3, 0, -3}, {3, 8, 6}, stone);
      fill({0, 4, 0}, {0, 8, 0}, "kyr_core:water_source");
      set_node({0, 3, 0}, {"kyr_chests:chest_small"});
      plain.anna.go({0, 3.4, 0}).wait(0.3);
      CHECK(contains(plain.line("walk 0 5"), "at (0,8.5,5)"));
    }};

const Test hut_in_lake{
    "who swims before a hut on stilts reads how to build up to it, and gets there that way", [] {
      Plain plain;
      fill({-8, 9, -8}, {8, 15, 8}, stone);
      fill({-7, 9, -7}, {7, 15, 7}, "kyr_core:water_source");
      fill({-2, 17, 0}, {2, 17, 3}, "kyr_core:wood");
      for (const int x : {-2, 2}) fill({x, 9, 3}, {x, 16, 3}, "kyr_core:tree");
      plain.anna.go({0, 14.5, -1}).wait(1);
      const std::string told = plain.line("walk 0 18 2"),
                        wanted = "place 8 blocks before it, from the bottom at (0,9,-1)";
      SAME(contains(told, wanted) ? wanted : told, wanted);
      type_lines(plain,
          {"give \"kyr_core:cobble 20\"", "keys sneak", "wait 4", "turn down 90", "keys jump place", "wait 9", "keys"});
      SAME(plain.line("walk 0 18 2"), "at (0,17.5,2), facing 0 (north)");
    }};

const Test up_a_waterfall{
    "who comes up through a flooded shaft leaves it at its top, also when the way leads back there", [] {
      Plain plain;
      fill({-4, 9, 4}, {4, 20, 12}, stone);
      fill({-4, 21, 6}, {4, 26, 12}, stone);
      fill({0, 9, 4}, {0, 10, 5}, air);
      fill({0, 9, 6}, {0, 20, 6}, "kyr_core:water_source");
      fill({0, 21, 6}, {0, 22, 6}, air);
      plain.line("walk 3 4");
      SAME(plain.anna.player().pos().y, 20.5);
      // And through a hole in a ceiling, out of which the water falls.
      fill({-2, 19, -12}, {2, 20, -8}, stone);
      fill({0, 19, -10}, {0, 19, -10}, air);
      fill({0, 20, -10}, {0, 20, -10}, "kyr_core:water_source");
      plain.anna.go({4, 8.5, -10}).wait(12);
      plain.line("walk 0 21 -9");
      SAME(plain.anna.player().pos().y, 20.5);
    }};

const Test down_a_waterfall{
    "who comes to a shaft full of falling water sinks down it and swims up again, as long as they have the air", [] {
      for (const int deep : {15, 34, 38}) {
        Plain plain;
        const int top = 8 + deep;
        fill({-2, 9, -1}, {2, top, 8}, stone);
        fill({0, 9, 4}, {0, top, 4}, air);
        fill({0, 9, 5}, {0, 10, 7}, air);
        set_node({0, top, 4}, {"kyr_core:water_source"});
        plain.anna.go({0, top + 0.5, 1}).wait(40);
        plain.line("walk 0 9 7");
        const double low = plain.anna.player().pos().y;
        plain.anna.wait(10);
        plain.line(cat("walk 0 ", top + 1, " 1"));
        SAME(
            values(deep, low < 9, plain.anna.player().pos().y, plain.health()), values(deep, deep < 36, top + 0.5, 20));
      }
    }};

const Test tunnel_to_waterfall{
    "whose tunnel leads into a high waterfall stops before it", [] {
      Plain plain;
      fill({-1, 20, 0}, {1, 33, 5}, stone);
      fill({0, 30, 1}, {0, 31, 5}, air);
      set_node({0, 33, 6}, {"kyr_core:water_source"});
      plain.anna.go({0, 29.5, 1}).wait(20);
      SAME(plain.line("walk 9"), "at (0,29.5,5), facing 0 (north); stopped by a deep drop");
    }};

const Test fall_below_fall{
    "nobody sinks down two waterfalls, or swims up both, when their breath lasts for one only", [] {
      for (const int spring : {35, 34}) {  // the lower one, at the second height with a low ceiling between them
        Plain plain;
        force_node({0, 48, 0});
        fill({-2, 9, -1}, {2, 58, 10}, stone);
        fill({0, 33, 4}, {0, 58, 4}, air);
        fill({0, 9, 5}, {0, spring, 5}, air);
        fill({0, 9, 6}, {0, 10, 9}, air);
        for (const Pos top : {Pos{0, 58, 4}, Pos{0, spring, 5}}) set_node(top, {"kyr_core:water_source"});
        plain.anna.go({0, 58.5, 1}).wait(45);
        for (int i = 0; i < 2; ++i) plain.line("walk 0 9 7");
        const double down = plain.health();
        plain.anna.go({0, 8.5, 9}).wait(20);
        for (int i = 0; i < 2; ++i) plain.line("walk 0 59 1");
        SAME(values(spring, down, plain.health()), values(spring, 20, 20));
      }
    }};

const Test after_dive{
    "who has just come up from a dive gets their breath before they sink down a waterfall", [] {
      Plain plain;
      fill({-2, 9, -1}, {2, 34, 8}, stone);
      fill({0, 9, 4}, {0, 34, 4}, air);
      fill({0, 9, 5}, {0, 10, 7}, air);
      set_node({0, 34, 4}, {"kyr_core:water_source"});
      plain.anna.go({0, 34.5, 1}).wait(40);
      plain.anna.go({0, 20, 4}).wait(10);
      plain.anna.go({0, 34.5, 1});
      const double breath = plain.anna.player().breath();
      const std::string told = plain.line("walk 0 9 7");
      SAME(values(breath <= 5, contains(told, "at (0,8."), plain.health()), values(true, true, 20));
    }};

const Test deep_wait{
    "who waits deep under water looks up while their air still lasts for the way, and not earlier than they need", [] {
      constexpr struct {
        int deep, breath;
        const char* drunk = "";
      } rows[] = {{5, 5}, {24, 6}, {38, 9}, {38, 10, "say /effect water_breathing 90"}};
      for (const auto& row : rows) {
        Plain plain;
        force_node({0, 48, 0});
        fill({-2, 9, -2}, {2, 50, 2}, stone);
        fill({-1, 50 - row.deep, -1}, {1, 50, 1}, "kyr_core:water_source");
        plain.anna.go(Pos{0, 50 - row.deep, 0});
        if (*row.drunk) plain.line(row.drunk);
        plain.line("wait 30");
        const double breath = plain.anna.player().breath();
        plain.line("wait 25");
        SAME(values(row.deep, breath, plain.health()), values(row.deep, row.breath, 20));
      }
    }};

const Test halfway_down{
    "who is in the midst of a waterfall goes on down and out of it, and not up to a top that is farther", [] {
      struct Row {
        int top, from;
        double seconds;
        const char* typed;
      };
      for (const Row& row : {Row{34, 14, 0.5, "walk 0 9 7"}, Row{54, 29, 10, "walk 0 9 4"}}) {
        Plain plain;
        force_node({0, 48, 0});
        fill({-2, 9, -1}, {2, row.top, 8}, stone);
        fill({0, 9, 4}, {0, row.top, 4}, air);
        fill({0, 9, 5}, {0, 10, 7}, air);
        set_node({0, row.top, 4}, {"kyr_core:water_source"});
        plain.anna.go({0, row.top + 0.5, 1}).wait(45);
        plain.anna.go({0, row.from - 0.2, 4}).keys({Key::jump, Key::sneak}).wait(row.seconds);
        plain.anna.keys({});
        const std::string told = plain.line(row.typed);
        SAME(contains(told, "at (0,8.") && plain.health() == 20 ? "" : told, "");
      }
    }};

const Test up_a_lava_fall{
    "who can swim in lava doesn't climb up inside a lava fall on the way to a shore, where they would drown", [] {
      Plain plain;
      fill({-4, 4, -4}, {4, 32, 8}, stone);
      fill({-3, 6, -3}, {3, 8, 3}, lava);
      fill({-3, 9, -3}, {3, 31, 3}, air);
      fill({0, 9, 4}, {0, 32, 4}, lava);
      fill({0, 31, 5}, {0, 32, 8}, air);
      plain.line("give kyr_potions:fire_resistance");
      plain.line("place potion 2");
      plain.anna.go({0, 7.5, 0}).wait(0.2);
      plain.line("walk 0 20");
      CHECK(plain.anna.player().pos().y < 10);
      SAME(plain.anna.player().breath(), 10);
    }};

const Test shut_pen{
    "who is shut in by fences or low walls reads which of them is too high, and not that the air above it is missing",
    [] {
      for (const char* ring : {"kyr_fences:fence", "kyr_walls:cobble"}) {
        Plain plain;
        for (int i = -3; i <= 3; ++i)
          for (const Pos post : {Pos{i, 9, -3}, Pos{i, 9, 3}, Pos{-3, 9, i}, Pos{3, 9, i}}) set_node(post, {ring});
        const std::string far = plain.line("walk 0 45"), near = plain.line("walk 0 17");
        CHECK(contains(far, "is too high; place a block before it") && contains(far, ",9,"));
        CHECK(contains(near, ",9,3) is in the way"));
      }
    }};

const Test trees_far_round{
    "who wants wood and types it again is led the long way to the tree about which they were asked", [] {
      Plain plain;
      fill({-46, 9, 3}, {46, 11, 3}, "kyr_core:glass");
      fill({20, 9, 3}, {20, 11, 30}, stone);
      for (const int x : {1, 9, 17}) fill({x, 9, 8}, {x, 11, 8}, "kyr_core:tree");
      plain.anna.go({10, 8.5, 0}).wait(0.2);
      CHECK(contains(plain.line("dig wood"), "type it again to take it"));
      CHECK(contains(plain.line("dig wood"), "dug Oak Wood"));
    }};

const Test fire_past_corner{
    "who jumps past the corner of a hole doesn't go through the fire on its other side, nor over lava", [] {
      for (const auto& [harm, height] : {std::pair("kyr_fire:eternal_fire", 9), {"kyr_core:lava_source", 8}}) {
        Plain plain;
        fill({-1, 7, 0}, {-1, 8, 0}, air);
        for (const Pos pool : {Pos{1, 8, 0}, {5, 8, 1}}) set_node(pool, {lava});
        set_node({0, height, -1}, {harm});
        plain.anna.wait(0.1);
        const std::string told = plain.line("walk 6 9 -2");
        SAME(values(harm, plain.health(), contains(told, "at (6,8.5,-2)") ? "" : told), values(harm, 20, ""));
      }
    }};

const Test corner_of_pen{
    "what lies in the corner of a pen is picked up from within, and nobody climbs its fence for it", [] {
      Plain plain;
      for (int i = -3; i <= 3; ++i)
        for (const Pos fence : {Pos{i, 9, -3}, Pos{i, 9, 3}, Pos{-3, 9, i}, Pos{3, 9, i}})
          set_node(fence, {"kyr_fences:fence"});
      set_node({0, 9, -3}, {air});
      set_node({4, 9, 0}, {"kyr_chests:chest_small"});  // from which one could get onto the fence
      add_item({-2.6, 9, 2.6}, ItemStack("kyr_core:stick")).set_velocity({0, 0, 0});
      plain.anna.wait(1);
      plain.line("walk stick");
      CHECK(plain.anna.player().inventory().contains("main", ItemStack("kyr_core:stick")));
      SAME(plain.anna.player().pos().y, 8.5);
    }};

const Test friend_in_tunnel{
    "who meets a friend in a narrow tunnel isn't led round them over the land", [] {
      Plain plain;
      fill({-1, 9, -30}, {1, 10, 30}, stone);
      fill({0, 9, -30}, {0, 10, 30}, air);
      plain.anna.go({0, 8.5, -5}).wait(0.2);
      Hand ben(plain.game, "ben");
      ben.go({0, 8.5, 0}).wait(0.2);
      CHECK(contains(plain.line("walk 0 9 6"), "stopped by ben"));
      SAME(node_at(plain.anna.player().pos() + Vec{0, 0.1, 0}), (Pos{0, 9, -1}));
      // They have come through one portal and are pressed against each other: one gets away all the same.
      plain.anna.go(ben.player().pos() - Vec{0, 0, 0.6});
      CHECK(plain.line("walk 0 9 -6").starts_with("at (0,8.5,-6)"));
    }};

const Test under_a_waterfall{
    "whose tunnel runs below a stream that has come in by the ceiling walks through it, both ways", [] {
      Plain plain;
      fill({-1, 9, 1}, {1, 16, 16}, stone);
      fill({0, 9, 2}, {0, 10, 15}, air);
      fill({0, 11, 8}, {0, 16, 9}, air);
      for (const int z : {8, 9}) set_node({0, 14, z}, {"kyr_core:water_source"});
      plain.anna.go({0, 8.5, 2}).wait(15);
      for (const int z : {15, 2}) {
        plain.line(cat("walk 0 9 ", z));
        SAME(node_at(plain.anna.player().pos() + Vec{0, 0.1, 0}), (Pos{0, 9, z}));
      }
    }};

const Test below_stream{
    "who comes to the mouth of their tunnel in a stream dives under its lintel, and isn't carried off over it", [] {
      Plain plain;
      for (int z = -32; z <= 112; z += 16)
        for (const int x : {-2, 2}) force_node({x, 9, z});
      fill({-2, 9, -27}, {2, 14, 111}, stone);
      for (int z = -26; z <= 12; ++z) fill({-1, z > 3 ? 12 : 11, z}, {1, 14, z}, air);
      fill({0, 9, 4}, {0, 11, 4}, air);
      fill({0, 9, 5}, {0, 10, 110}, air);
      for (const int x : {-1, 0, 1}) set_node({x, 12, 8}, {"kyr_core:water_source"});
      plain.anna.go({0, 10.5, -26}).wait(15);
      SAME(plain.line("walk 0 9 108"), "at (0,8.5,108), facing 0 (north)");
    }};

const Test down_from_pillar{
    "who has built a pillar in a cave to reach some ore walks home from there, and isn't asked whether they come back",
    [] {
      Plain plain;
      fill({-2, -2, -2}, {2, 7, 14}, stone);
      for (int up = 0; up <= 10; ++up) fill({0, up - 1, up}, {0, up + 2, up}, air);
      fill({-1, -1, -1}, {1, 3, 0}, air);
      fill({0, -1, -1}, {0, 0, -1}, "kyr_core:cobble");
      plain.anna.go({0, 0.5, -1}).wait(0.2);
      SAME(plain.line("walk 0 9 20"), "at (0,8.5,20), facing 0 (north)");
    }};

const Test weak_tool{
    "no diamonds are lost to a tool that is too weak, also when their place is named", [] {
      Plain plain;
      set_node({0, 9, 2}, {"kyr_core:stone_with_diamond"});
      plain.line("give kyr_tools:pick_stone");
      CHECK(contains(plain.line("dig 0 9 2"), "would drop nothing: the tool is too weak"));
      SAME(node_name({0, 9, 2}), "kyr_core:stone_with_diamond");
    }};

const Test winged_swimmer{
    "who wears wings swims as well as others", [] {
      Game game(GameOptions{.game = "tarnwick", .seed = 5, .pass_errors_on = true});
      Hand anna(game, "anna");
      type_lines(anna, {"go 0 0", "wait 1", "give kyr_armor:elytra", "place elytra"});
      CHECK(anna.line("walk 60 0").starts_with("at (60,"));
    }};

void build_room_with_iron_door(Plain& plain) {
  fill({-3, 9, -2}, {3, 11, 4}, stone);
  fill({-2, 9, -1}, {2, 11, 3}, air);
  fill({0, 9, -2}, {0, 10, -2}, air);
  plain.anna.go({0, 8.5, 0});
  plain.line("give kyr_doors:iron_door");
  plain.line("place iron door 0 9 -2");
}

const Test door_with_plate{
    "a walk leads over a plate and through the door that it opens", [] {
      Plain plain;
      build_room_with_iron_door(plain);
      set_node({0, 9, -1}, {"corvels_pressureplates:pressure_plate_stone_off"});
      for (const int aside : {-1, 0, 1}) {
        plain.anna.go({2, 8.5, 2}).wait(2);
        plain.line(cat("walk ", aside, " -7"));
        SAME(values(aside, node_at(plain.anna.player().pos()).z), values(aside, -7));
      }
      fill({-2, -10, -34}, {2, 7, -7}, stone);
      for (int deep = 1; deep <= 14; ++deep) fill({0, 9 - deep, -8 - deep}, {0, 12 - deep, -8 - deep}, air);
      fill({0, -5, -30}, {0, -4, -22}, air);
      fill({0, -5, -26}, {0, -4, -26}, "kyr_core:cobble");
      plain.anna.go({2, 8.5, 2}).wait(2);
      CHECK(contains(plain.line("walk 0 -5 -30"), "Cobblestone at (0,-5,-26) is in the way"));
    }};

const Test way_over_wall{
    "who can't open their iron door gets out over the wall, also when they name the height of the place", [] {
      Plain plain;
      build_room_with_iron_door(plain);
      for (const int y : {9, 10, 11}) set_node({0, y, 3}, {"kyr_core:ladder", 4});
      plain.anna.go({0, 8.5, 0}).wait(0.2);
      CHECK(contains(plain.line("walk 0 9 -7"), "at (0,8.5,-7)"));
    }};

const Test furnace_behind_plate{
    "who has seen the furnace in a house gets back to it through the door that opens on its plate", [] {
      Plain plain;
      build_room_with_iron_door(plain);
      for (const int z : {-3, -1}) set_node({0, 9, z}, {"corvels_pressureplates:pressure_plate_stone_off"});
      set_node({2, 9, 3}, {"kyr_furnaces:furnace"});
      plain.anna.go({0, 8.5, 1}).wait(2);
      plain.line("walk furnace");
      plain.line("walk -2 -12");
      plain.anna.wait(2);
      SAME(contains(plain.line("walk furnace"), "aims at Furnace"), true);
    }};

const Test two_doors_with_plates{
    "one line leads in or out through two doors with plates, one behind the other", [] {
      Plain plain;
      fill({-4, 9, -4}, {4, 12, 6}, stone);
      fill({-3, 9, -3}, {3, 11, 0}, air);
      fill({-3, 9, 2}, {3, 11, 5}, air);
      for (const int z : {-4, 1}) {
        fill({0, 9, z}, {0, 10, z}, air);
        plain.anna.go({0, 8.5, z + 2.0});
        plain.line("give kyr_doors:iron_door");
        plain.line(cat("place iron door 0 9 ", z));
        for (const int side : {-1, 1}) set_node({0, 9, z + side}, {"corvels_pressureplates:pressure_plate_stone_off"});
      }
      set_node({2, 9, 4}, {"kyr_furnaces:furnace"});
      plain.anna.go({0, 8.5, 4}).wait(2);
      plain.line("walk furnace");
      for (const Pos outside : {Pos{0, 9, -12}, Pos{30, 9, 30}}) {
        plain.line(cat("walk ", outside.x, " ", outside.z));
        SAME(node_at(plain.anna.player().pos()), outside);
        CHECK(contains(plain.line("walk furnace"), "aims at Furnace"));
      }
    }};

const Test door_with_button{
    "who opens a door with a button gets through before it shuts, from whichever side they have come to it", [] {
      Plain plain;
      build_room_with_iron_door(plain);
      plain.line("give corvels_button:button_stone_off");
      plain.line("place stone button 1 10 -1");
      plain.anna.wait(5);
      for (const int aside : {-1, 1}) {
        plain.anna.go({0, 8.5, 1}).wait(2);
        for (const std::string& line : {cat("walk ", aside, " 0"), std::string("walk 0 0"), std::string("aim 1 10 -1"),
                 std::string("place"), std::string("walk 0 -7")})
          plain.line(line);
        SAME(values(aside, node_at(plain.anna.player().pos()).z), values(aside, -7));
      }
    }};

const Test trap_on_way{
    "a walk keeps off the plates of a trap, also with its shoulder, and steps on one where the way is no wider", [] {
      const struct {
        const char* what;
        std::vector<Pos> plates;
        const char* line;
        bool goes_off;
      } cases[] = {
          {"on the way across", {{-1, 9, -1}}, "walk -2 9 -2", false},
          {"beside a bend", {{-1, 9, 0}}, "walk -3 9 -1", false},
          {"straight ahead", {{0, 9, -2}, {1, 9, -2}}, "walk 0 9 -4", false},
          {"all across", {{-4, 9, -2}, {-3, 9, -2}, {-2, 9, -2}, {-1, 9, -2}, {0, 9, -2}, {1, 9, -2}}, "walk 0 9 -4",
              true},
          {"named", {{0, 9, -2}}, "walk 0 9 -2", true},
      };
      for (const auto& [what, plates, line, goes_off] : cases) {
        Plain plain;
        fill({-5, 9, -5}, {2, 11, 1}, stone);
        fill({-4, 9, -4}, {1, 11, 0}, air);
        for (const Pos plate : plates) {
          set_node(plate.below(), {"kyr_tnt:tnt"});
          set_node(plate, {"corvels_pressureplates:pressure_plate_stone_off"});
        }
        plain.anna.go({0, 8.5, 0}).wait(5);
        plain.line(line);
        plain.anna.wait(0.5);
        const bool is_lit = std::ranges::any_of(plates, [](Pos plate) {
          return node_name(plate.below()) != "kyr_tnt:tnt";
        });
        SAME(values(what, is_lit), values(what, goes_off));
        const Pos end = node_at(plain.anna.player().pos() + Vec{0, 0.1, 0});
        if (!goes_off) SAME(values(what, cat("walk ", end.x, " ", end.y, " ", end.z)), values(what, line));
      }
    }};

const Test long_back_way{
    "who has a plate on both sides of their door goes in and out there, however long the back way is", [] {
      for (const int long_way : {20, 60}) {
        Plain plain;
        fill({-3, 9, -2}, {3, 11, 4}, stone);
        fill({-2, 9, -1}, {2, 11, 3}, air);
        fill({-1, 9, 4}, {1, 11, long_way}, stone);
        fill({0, 9, 4}, {0, 11, long_way}, air);
        fill({0, 9, -2}, {0, 10, -2}, air);
        plain.anna.go({0, 8.5, 0});
        plain.line("give kyr_doors:iron_door");
        plain.line("place iron door 0 9 -2");
        for (const int z : {-1, -3}) set_node({0, 9, z}, {"corvels_pressureplates:pressure_plate_stone_off"});
        plain.anna.go({2, 8.5, 2}).wait(5);
        for (const char* place : {"0 -7", "0 0"}) {
          const double before = exact_world_age();
          CHECK(contains(plain.line(cat("walk ", place)), cat("at (0,8.5,", place + 2, ")")));
          CHECK(exact_world_age() - before < 8);
          plain.anna.wait(2);  // it closes
        }
      }
    }};

const Test far_plate{
    "who has wired a plate some steps before their iron door goes out over it", [] {
      Plain plain;
      fill({-4, 9, -2}, {4, 12, 8}, stone);
      fill({-3, 9, -1}, {3, 11, 7}, air);
      fill({0, 9, -2}, {0, 10, -2}, air);
      plain.anna.go({0, 8.5, 0});
      plain.line("give kyr_doors:iron_door");
      plain.line("place iron door 0 9 -2");
      for (const int z : {-1, 0}) set_node({0, 9, z}, {"corvels:wire_00000000_off"});
      set_node({0, 9, 1}, {"corvels_pressureplates:pressure_plate_stone_off"});
      plain.anna.go({0, 8.5, 6}).wait(5);
      CHECK(contains(plain.line("walk 0 -7"), "at (0,8.5,-7)"));
    }};

const Test own_shut_door{
    "who names a place in their closed yard reads of the door before them, and doesn't go all round the wall first",
    [] {
      Plain plain;
      fill({-4, 9, -20}, {4, 12, -2}, stone);
      fill({-3, 9, -19}, {3, 12, -3}, air);
      fill({0, 9, -2}, {0, 10, -2}, air);
      plain.line("give kyr_doors:wooden_door");
      plain.line("place oak door 0 9 -2");
      const double before = exact_world_age();
      CHECK(contains(plain.line("walk 1 -18"), "the closed Oak Door at (0,9,-2) is in the way"));
      CHECK(exact_world_age() - before < 3);
    }};

const Test block_before_creature{
    "who goes to a creature in a low tunnel reads which block lies between", [] {
      Plain plain;
      fill({-2, 9, -9}, {2, 12, 2}, stone);
      fill({0, 9, -8}, {0, 10, 1}, air);
      fill({0, 9, -3}, {0, 9, -3}, "kyr_fences:fence");
      set_node({0, 9, -1}, {"kyr_core:cobble"});
      add_entity({0, 8.5, -4}, "mobs_yrm:cow");
      CHECK(contains(plain.line("walk cow"), "Cobblestone at (0,9,-1) is in the way"));
    }};

const Test vines_over_abyss{
    "who hangs on vines over an abyss of the Nether reads of the drop, not of the rock over their head", [] {
      Plain plain;
      constexpr int high = -28960;
      for (int z = 0; z <= 48; z += 16) force_node({0, high, z});
      fill({-3, high - 20, -3}, {3, high + 9, 40}, air);
      fill({-3, high + 2, -3}, {3, high + 2, 40}, "kyr_nether:netherrack");
      fill({0, high - 3, 0}, {0, high + 1, 0}, "kyr_crimson:twisting_vines");
      plain.anna.go({0, high - 0.5, 0}).wait(0.2);
      CHECK(contains(plain.line("walk 0 30"), "stopped by a deep drop"));
    }};

const Test own_plug{
    "who has closed their tunnel for the night reads in the morning what is in the way", [] {
      Plain plain;
      fill({-9, 9, -3}, {9, 13, 3}, stone);
      fill({-8, 9, 0}, {8, 10, 0}, air);
      fill({0, 9, 0}, {1, 10, 0}, "kyr_core:cobble");
      plain.anna.go({-6, 8.5, 0}).wait(0.2);
      CHECK(contains(plain.line("walk 8 9 0"), "Cobblestone at (0,9,0) is in the way"));
    }};

const Test own_chest{
    "who has put a chest before their open door reads that, and digs it next, not the wall", [] {
      Plain plain;
      fill({-2, 9, -2}, {2, 11, 2}, "kyr_core:wood");
      fill({-1, 9, -1}, {1, 10, 1}, air);
      fill({0, 9, -2}, {0, 10, -2}, air);
      set_node({0, 9, -1}, {"kyr_chests:chest_small"});
      CHECK(contains(plain.line("walk 0 -12"), "Chest at (0,9,-1) is in the way"));
      plain.line("dig");
      SAME(node_name({0, 9, -1}), air);
    }};

const Test own_pillar{
    "whoever walks to where their pillar stands is told of it, not of sand beside a pit that leads below it", [] {
      Plain plain;
      fill({0, 7, 5}, {2, 8, 5}, "kyr_core:sand");
      fill({3, 7, 5}, {4, 8, 5}, air);
      fill({0, 9, 5}, {0, 14, 5}, stone);
      CHECK(contains(plain.line("walk 0 5"), "1 left: Stone at (0,9,5) is in the way"));
    }};

const Test door_above{
    "who finds no way on in a mine isn't sent to the door of the house above it", [] {
      Plain plain;
      fill({-1, 9, -3}, {1, 14, 6}, stone);
      fill({0, 9, -3}, {0, 10, 2}, air);
      set_node({0, 9, -3}, {"kyr_doors:wooden_door_b_1"});
      set_node({0, 10, -3}, {"kyr_doors:wooden_door_t_1"});
      for (int step = 0; step < 5; ++step) fill({2, 9, 1 + step}, {2, 13 - step, 1 + step}, stone);
      CHECK(contains(plain.line("walk 0 5"), "the closed Oak Door at (0,9,-3) is in the way"));
      CHECK(!contains(plain.line("walk 0 9 5"), "Oak Door"));
    }};

const Test closed_hatch{
    "who has shut the hatch in the floor of their mine reads of it, and doesn't go past it", [] {
      Plain plain;
      fill({-3, -15, -3}, {3, 7, 16}, stone);
      fill({0, -4, 0}, {0, -3, 8}, air);
      fill({0, -12, 4}, {0, -11, 12}, air);
      for (int y = -12; y <= -6; ++y) set_node({0, y, 4}, {"kyr_core:ladder", 5});
      set_node({0, -5, 4}, {"kyr_doors:trapdoor", 20});
      plain.anna.go({0, -4.5, 0}).wait(0.2);
      CHECK(contains(plain.line("walk 0 -12 12"), "the closed Oak Trapdoor at (0,-5,4) is in the way"));
    }};

const Test between_rungs{
    "who hangs between two rungs of a ladder finds the way down, under a low ceiling", [] {
      Plain plain;
      fill({-3, 9, -2}, {2, 14, 2}, stone);
      fill({-2, 9, 0}, {-1, 11, 0}, air);
      for (int y = 10; y <= 14; ++y) set_node({0, y, 0}, {"kyr_core:ladder", 2});
      plain.anna.go({0, 10.475, 0});
      CHECK(contains(plain.line("walk -2 9 0"), "at (-2,8.5,0)"));
    }};

const Test edge_of_magma{
    "who leans over the edge of a magma block steps down beside it, and not back onto it", [] {
      Plain plain;
      fill({0, 9, -2}, {0, 9, 0}, stone);
      set_node({0, 9, 1}, {"kyr_nether:magma"});
      plain.anna.go({0, 9.5, -1}).wait(0.2);
      plain.line("walk right 0.7");
      plain.line("walk 1.9");
      CHECK(contains(plain.line("walk 6 6"), "at (6,8.5,6)"));
    }};

const Test own_shaft{
    "who names the place above their own shaft reads at its bottom what is missing up to there", [] {
      Plain plain;
      fill({-3, -2, -3}, {3, 7, 9}, stone);
      fill({0, 1, 0}, {0, 2, 6}, air);
      fill({0, 1, 0}, {0, 8, 0}, air);
      plain.anna.go({0, 0.5, 6}).wait(0.2);
      CHECK(contains(plain.line("walk 0 0"), "at (0,0.5,0), facing 180 (south); the step onto Grass Block"));
      fill({0, 1, 0}, {0, 6, 0}, stone);  // all but two of them are built
      plain.anna.go({0, 6.5, 0}).wait(0.2);
      for (const char* typed : {"walk 0 0", "walk 0 9 0"})
        CHECK(contains(plain.line(typed), "place a block before it"));
    }};

const Test niche_of_shaft{
    "who names a place in a niche at the bottom of their shaft comes there, and doesn't mean the land above it", [] {
      Plain plain;
      fill({-3, -5, -3}, {5, 7, 3}, stone);
      fill({0, -3, 0}, {0, 8, 0}, air);
      fill({0, -3, 0}, {2, -2, 0}, air);
      fill({0, -3, -2}, {0, -2, 0}, air);
      plain.anna.go({0, -3.5, 0}).wait(0.2);
      SAME(plain.line("walk 2 0"), "at (2,-3.5,0), facing 270 (east)");
      SAME(plain.line("walk 0 -2"), "at (0,-3.5,-2), facing 135 (south-west)");
    }};

const Test shut_stairs{
    "who names a place on their own stairs, out of which nothing leads, comes there", [] {
      Plain plain;
      fill({-2, -12, -2}, {2, 7, 16}, stone);
      for (int up = 0; up < 12; ++up) fill({0, -10 + up, 2 + up}, {0, -7 + up, 2 + up}, air);
      plain.anna.go({0, -10.5, 2}).wait(0.2);
      SAME(plain.line("walk 0 9"), "at (0,-3.5,9), facing 0 (north); the land lies 12 above you, at (0,9,9)");
    }};

const Test comes_up_first{
    "who has dived until their air is short comes up on the way, and isn't stopped below the surface", [] {
      Plain plain;
      fill({-4, -8, -4}, {4, 8, 24}, stone);
      fill({-3, -7, -3}, {3, 8, 23}, "kyr_core:water_source");
      plain.anna.go({0, -6.5, 0});
      type_lines(plain, {"keys sneak", "wait 8", "keys"});
      SAME(contains(plain.line("walk 0 20"), "lack of air"), false);
      SAME(node_at(plain.anna.player().pos()).z, 20);
    }};

const Test refused_below{
    "who is short of air on the way to what they want to dig comes up as soon as they wait", [] {
      Plain plain;
      fill({-3, 1, -3}, {3, 8, 24}, stone);
      fill({-2, 2, -2}, {2, 8, 23}, "kyr_core:water_source");
      fill({0, 1, 6}, {0, 1, 6}, "kyr_core:sand");
      plain.anna.go({0, 1.5, 0}).wait(0.2);
      plain.line("keys sneak");
      plain.wait_for_breath(6);
      type_lines(plain, {"wait 1.5", "keys"});
      const std::string told = plain.line("dig sand");
      SAME(contains(told, "stopped by lack of air on the way to Sand") ? "" : told, "");
      type_lines(plain, {"wait 30", "wait 30"});
      SAME(values(plain.health(), plain.anna.player().breath()), values(20, 10));
    }};

const Test below_ice{
    "a diver whose hole has frozen over reads that the ice above them can be broken, and gets their breath there", [] {
      Plain plain;
      fill({-4, -4, -4}, {4, 8, 64}, stone);
      fill({-3, -3, -3}, {3, 7, 63}, "kyr_core:water_source");
      fill({-3, 8, -3}, {3, 8, 63}, "kyr_core:ice");
      plain.anna.go({0, 4.5, 0}).wait(0.2);
      const std::string told = plain.line("walk 0 60"), hole = cat("walk 0 ", node_at(plain.anna.player().pos()).z);
      CHECK(contains(told, "stopped by lack of air"));
      CHECK(contains(told, "turn up 90; dig breaks it"));
      for (const std::string& line : {std::string("turn up 90"), std::string("dig"), hole}) plain.line(line);
      SAME(get_node(node_at(plain.anna.player().eye_pos())).name, air);  // at once
      plain.line("wait 6");
      CHECK(plain.anna.player().breath() == plain.anna.player().properties().breath_max);
    }};

const Test under_jetty{
    "who is short of air below their jetty and names a place on it comes up onto it, and not below it", [] {
      Plain plain;
      fill({-4, 1, -4}, {14, 8, 4}, stone);
      fill({-3, 2, -3}, {13, 8, 3}, "kyr_core:water_source");
      fill({6, 9, -3}, {13, 9, 3}, "kyr_core:wood");
      plain.anna.go({9, 3.5, 0}).wait(0.2);
      type_lines(plain, {"wait 12 0.1", "walk 11 0"});
      SAME(node_at(plain.anna.player().pos() + Vec{0, 0.1, 0}), (Pos{11, 10, 0}));
    }};

const Test waits_under_deck{
    "who only waits below their deck until their air is short comes up beside it, and doesn't drown there", [] {
      Plain plain;
      fill({-9, 2, -9}, {9, 8, 9}, stone);
      fill({-8, 3, -8}, {8, 8, 8}, "kyr_core:water_source");
      fill({-3, 8, -8}, {3, 8, 4}, "kyr_core:wood");
      plain.anna.go({0, 4.5, 0}).wait(0.2);
      CHECK(contains(plain.line("wait 60"), "lack of air; Oak Wood Planks at (0,8,0) keeps you from the air"));
      type_lines(plain, {"wait 60", "wait 60"});
      CHECK(plain.health() == 20 && plain.anna.player().breath() == plain.anna.player().properties().breath_max);
    }};

const Test waits_under_boat{
    "who waits in the water right under their boat comes up beside it", [] {
      Plain plain;
      fill({-5, 0, -5}, {5, 8, 5}, stone);
      fill({-4, 1, -4}, {4, 8, 4}, "kyr_core:water_source");
      plain.anna.go({0, 8.5, -3}).turn(0, 30);
      type_lines(plain, {"give kyr_boats:boat", "place boat 0 8 0"});
      plain.anna.go({0, 2.5, 0}).wait(0.2);
      CHECK(contains(plain.line("wait 60"), "Oak Boat above you keeps you from the air"));
      type_lines(plain, {"wait 60", "wait 60"});
      const Player anna = plain.anna.player();
      CHECK(plain.health() == 20 && anna.breath() == anna.properties().breath_max);
    }};

const Test niche_below{
    "who swims up a flooded shaft that is too high for them gets their breath in the niche below", [] {
      for (const char* back : {"wait 60", "walk 2 0"}) {
        Plain plain;
        for (int y = -48; y < 8; y += 10) force_node({0, y, 0});
        fill({-2, -50, -2}, {4, 8, 2}, stone);
        fill({0, -48, 0}, {0, 8, 0}, "kyr_core:water_source");
        fill({1, -48, 0}, {3, -47, 0}, air);
        set_node({1, -48, 0}, {"kyr_doors:wooden_door_b_1"});  // keeps the water out, and leaves the way free
        set_node({1, -47, 0}, {"kyr_doors:wooden_door_t_1"});
        plain.anna.go({0, -48.5, 0}).wait(0.2);
        plain.anna.player().set_health(10);
        plain.line("keys jump");
        CHECK(contains(plain.line("wait 40"), "walk 1 -48 0 leads down to air 20 nodes from here"));
        plain.line(back);
        CHECK(plain.anna.player().pos().y < -46 && plain.health() >= 10);
      }
    }};

const Test lid_too_hard{
    "who lacks air below what they can't break in time reads where they can, and the named lines lead out there", [] {
      struct Row {
        const char* what;
        std::function<void(Plain& plain)> build;
      };
      const Row rows[] = {
          {"obsidian, and ice around it",
              [](Plain& plain) {
                fill({-1, 3, -1}, {1, 3, 1}, "kyr_core:obsidian");
              }},
          {"a gate in the water",
              [](Plain& plain) {
                fill({-1, 3, -1}, {1, 3, 1}, stone);
                set_node({0, 3, 0}, {"kyr_fences:fence_gate"});
              }},
          {"a shut gate in the water below the only way up",
              [](Plain& plain) {
                fill({-5, 3, -5}, {5, 8, 5}, stone);
                fill({0, 4, 0}, {0, 8, 0}, "kyr_core:water_source");
                set_node({0, 3, 0}, {"kyr_fences:fence_gate"});
              }},
          {"an open hatch in the water below the only way up",
              [](Plain& plain) {
                fill({-5, 3, -5}, {5, 8, 5}, stone);
                fill({0, 4, 0}, {0, 8, 0}, "kyr_core:water_source");
                set_node({0, 3, 0}, {"kyr_doors:trapdoor_open"});
              }},
          {"an iron hatch",
              [](Plain&) {
                set_node({0, 8, 0}, {"kyr_doors:iron_trapdoor"});
              }},
          {"stone for the pickaxe in the pocket",
              [](Plain& plain) {
                fill({-5, 3, -5}, {5, 4, 5}, stone);
                type_lines(plain, {"give kyr_tools:shovel_iron", "give kyr_tools:pick_iron"});
              }},
          {"stone for the bare hand",
              [](Plain& plain) {
                fill({-5, 3, -5}, {5, 3, 5}, stone);
              }},
      };
      for (const Row& row : rows) {
        Plain plain;
        fill({-6, -3, -6}, {6, 8, 6}, stone);
        fill({-5, -2, -5}, {5, 7, 5}, "kyr_core:water_source");
        fill({-5, 8, -5}, {5, 8, 5}, "kyr_core:ice");
        row.build(plain);
        plain.anna.go({0, -1.5, 0}).wait(0.1);
        std::string told, all;
        for (int i = 0; i < 9 && !contains(told, "waited 60 s"); ++i) {
          const auto end = told.find(" breaks it"), from = told.rfind("air: ", end);
          const bool is_at_hand = end != told.npos && !contains(told, "wait 9 leads");
          const std::string named = is_at_hand ? told.substr(from + 5, end - from - 5) : "wait 9";
          told.clear();
          for (const std::string& line : split(named, "; ")) told += plain.line(line) + "\n";
          all += cat(named, ": ", told);
        }
        SAME(values(row.what, plain.health(), plain.anna.player().breath(), all), values(row.what, 20, 10, all));
      }
    }};

const Test boat_in_hole{
    "who has dived below the ice and finds a boat in the only hole reads how to get out, and does", [] {
      Plain plain;
      fill({-6, -4, -6}, {6, 8, 6}, stone);
      fill({-5, -3, -5}, {5, 7, 5}, "kyr_core:water_source");
      fill({-5, 8, -5}, {5, 8, 5}, "kyr_core:ice");
      fill({0, 8, 0}, {0, 8, 0}, "kyr_core:water_source");
      plain.anna.go({0, 8.5, -3}).turn(0, 30);
      type_lines(plain, {"give kyr_boats:boat", "place boat 0 8 0"});
      struct Below {
        int x;
        const char *told, *opens;
      };
      for (const Below& below : {Below{3, "turn up 90; dig breaks it", "dig"},
               Below{0, "9 hit oak boat takes it out of the way", "hit oak boat"}}) {
        set_node({3, 8, 0}, {"kyr_core:ice"});
        plain.anna.go({below.x, 2.5, 0}).wait(0.2);
        plain.line("wait 60");
        CHECK(contains(plain.line("wait 60"), below.told));
        type_lines(plain, {"turn up 90", below.opens, below.opens, below.opens, "wait 9", "wait 9"});
        SAME(values(plain.health(), plain.anna.player().breath()), values(20, 10));
      }
    }};

const Test friend_below_ice{
    "a friend who is short of air below the ice swims to the hole while one waits for them", [] {
      Plain plain;
      fill({-2, -2, -2}, {14, 8, 2}, stone);
      fill({-1, -1, -1}, {13, 7, 1}, "kyr_core:water_source");
      fill({-1, 8, -1}, {13, 8, 1}, "kyr_core:ice");
      set_node({0, 8, 0}, {"kyr_core:water_source"});
      type_lines(plain, {"join ben", "go 10 0 0", "as anna", "go 0 9 -4"});
      CHECK(contains(plain.line("wait 60"), "and walk 0 0 leads up 1"));
      plain.line("wait 60");
      const Player ben = find_player("ben");
      SAME(values(ben.health(), ben.breath()), values(20, 10));
    }};

const Test two_at_hole{
    "of two friends who come to the same hole in the ice at once, each gets their breath there", [] {
      for (const double far : {5, 6}) {
        Plain plain;
        fill({-8, -2, -8}, {8, 8, 8}, stone);
        fill({-7, -1, -7}, {7, 6, 7}, "kyr_core:water_source");
        fill({-7, 7, -7}, {7, 8, 7}, "kyr_core:packed_ice");
        fill({0, 7, 0}, {0, 8, 0}, "kyr_core:water_source");
        plain.line("join ben");
        plain.anna.go({far, 6.5 - far, 0});
        plain.line("as anna");
        plain.anna.go({-far, 6.5 - far, 0});
        for (int i = 0; i < 4; ++i) plain.line("wait 30");
        const Player anna = plain.anna.player(), ben = find_player("ben");
        SAME(values(far, anna.health(), anna.breath(), ben.health(), ben.breath()), values(far, 20, 10, 20, 10));
      }
    }};

const Test two_at_ladder{
    "of two friends who come to the foot of the same ladder under water, the first climbs on for the other", [] {
      struct Row {
        int lowest, wall;
        const char *anna, *ben;
      };
      constexpr int west = 2, north = 5;
      for (const Row& row : {Row{1, west, "go -2 1 2", "go 2 1 2"}, Row{4, west, "go -2 1 2", "go 2 1 2"},
               Row{1, north, "go 0 1 3", "go 0 1 -3"}, Row{1, north, "go -2 1 2", "go 2 1 2"}}) {
        Plain plain;
        fill({-5, -1, -5}, {5, 10, 5}, stone);
        fill({-3, 1, -3}, {3, 3, 3}, "kyr_core:water_source");
        fill({0, 4, 0}, {0, 10, 0}, "kyr_core:water_source");
        for (int y = row.lowest; y <= 10; ++y) set_node({0, y, 0}, {"kyr_core:ladder", row.wall});
        type_lines(plain, {row.anna, "keys sneak", "join ben", row.ben, "keys sneak", "as anna"});
        for (int i = 0; i < 4; ++i) plain.line("wait 60");
        SAME(values(row.lowest, row.wall, plain.health(), find_player("ben").health()),
            values(row.lowest, row.wall, 20, 20));
      }
    }};

const Test shared_air{
    "two friends who are short of air breathe side by side in one door or on one short ladder under water", [] {
      struct Row {
        const char* what;
        int turned, deep;
        const char *anna, *ben;
      };
      for (const Row& row : {Row{"door", 1, 9, "go 3 9 0", "go 0 9 -1"}, Row{"door", 3, 9, "go 0 9 -3", "go 1 9 0"},
               Row{"door", 0, 9, "go 2 10 2", "go 1 9 0"}, Row{"ladder", 4, 3, "go 3 10 -1", "go 4 9 -3"}}) {
        Plain plain;
        fill({-6, 8, -6}, {6, 9 + row.deep, 6}, stone);
        fill({-5, 9, -5}, {5, 8 + row.deep, 5}, "kyr_core:water_source");
        if (row.what == std::string("door")) {
          set_node({0, 9, 0}, {"kyr_doors:wooden_door_b_1", row.turned});
          set_node({0, 10, 0}, {"kyr_doors:wooden_door_t_1", row.turned});
        } else {
          fill({0, 9, 1}, {0, 8 + row.deep, 1}, stone);
          for (int y = 9; y < 9 + row.deep; ++y) set_node({0, y, 0}, {"kyr_core:ladder", row.turned});
        }
        const char* keys = row.what == std::string("door") ? "keys sneak" : "keys";
        type_lines(plain, {"join ben", row.ben, keys, "as anna", row.anna, keys});
        for (int i = 0; i < 8; ++i) plain.line("wait 9");
        SAME(values(row.what, row.turned, plain.anna.player().breath(), find_player("ben").breath()),
            values(row.what, row.turned, 10, 10));
      }
    }};

const Test three_share_air{
    "three friends share the air of one door or short ladder under water: who has enough swims out for a while", [] {
      for (const bool is_ladder : {false, true}) {
        Plain plain;
        type_lines(plain, {"join ben", "join cat"});
        fill({-6, 8, -6}, {6, 18, 6}, stone);
        fill({-5, 9, -5}, {5, 17, 5}, "kyr_core:water_source");
        if (is_ladder) {
          fill({0, 9, 1}, {0, 13, 1}, stone);
          for (int y = 9; y <= 11; ++y) set_node({0, y, 0}, {"kyr_core:ladder", 4});
        } else {
          set_node({0, 9, 0}, {"kyr_doors:wooden_door_b_1", 0});
          set_node({0, 10, 0}, {"kyr_doors:wooden_door_t_1", 0});
        }
        type_lines(plain, {"as anna", "go 3 9 0", "as ben", "go 1 9 1", "as cat", "go 2 9 2"});
        for (int i = 0; i < 12; ++i) plain.line("wait 9");
        SAME(values(is_ladder, find_player("anna").health(), find_player("ben").health(), find_player("cat").health()),
            values(is_ladder, 20, 20, 20));
      }
    }};

const Test makes_room_afloat{
    "a friend who floats above a diver makes room, and neither sinks afterwards nor slides off the ice", [] {
      for (const bool on_ice : {false, true}) {
        Plain plain;
        fill({-4, 9, -4}, {4, 20, 4}, on_ice ? air : stone);
        const int wide = on_ice ? 0 : 3;
        if (on_ice) fill({-1, 9, -1}, {1, 20, 1}, stone);
        if (on_ice) fill({-1, 20, -1}, {1, 20, 1}, "kyr_core:ice");
        fill({-wide, 10, -wide}, {wide, 20, wide}, "kyr_core:water_source");
        type_lines(plain, {"join ben", "go 0 20.4 0", "keys jump", "wait 1", "as anna", "go 0 13 0", "keys sneak"});
        const Player ben = find_player("ben");
        double lowest = ben.pos().y;
        for (int i = 0; i < 20; ++i) {
          plain.line("wait 2");
          lowest = std::min(lowest, ben.pos().y);
        }
        CHECK(lowest > 19.5 && ben.health() == 20 && plain.health() == 20);
      }
    }};

const Test gets_out_of_water{
    "who is short of air below the ice gets out by the only hole, whatever is in the way there", [] {
      struct Row {
        const char* what;
        Vec start;
        std::function<void(Plain& plain)> build;
      };
      const auto hatch = [](int turned) {
        return [turned](Plain&) { set_node({0, 8, 0}, {"kyr_doors:trapdoor_open", turned}); };
      };
      const Row rows[] = {
          {"the leaf of a hatch to the north", {0, 5.2, 0.08}, hatch(0)},
          {"the leaf of a hatch to the east", {0.08, 5.2, 0}, hatch(1)},
          {"a friend", {0, 3.5, 0},
              [](Plain& plain) {
                type_lines(plain, {"join ben", "go 0 9 0", "keys jump", "wait 2", "as anna"});
              }},
          {"a friend on their head", {0, 5.2, 0},
              [](Plain& plain) {
                type_lines(plain, {"join ben", "as anna"});
                find_player("ben").set_pos({0, 7.05, 0});
              }},
          {"a ladder", {0, 3.5, 3},
              [](Plain&) {
                set_node({0, 8, 0}, {"kyr_core:ladder", 2});
              }},
          {"pits in the bottom", {0, 4.5, 10},
              [](Plain& plain) {
                fill({-5, -1, -5}, {5, 4, 11}, stone);
                for (int z = -4; z <= 10; z += 2) fill({-5, 4, z}, {5, 4, z}, "kyr_core:water_source");
              }},
          {"a fast swimmer", {0, 3.5, -4},
              [](Plain& plain) {
                plain.anna.turn(0, 0);
                plain.line("keys up aux1");
              }},
      };
      for (const Row& row : rows)
        for (const bool waits : {true, false}) {
          Plain plain;
          fill({-6, -2, -6}, {6, 8, 12}, stone);
          fill({-5, -1, -5}, {5, 7, 11}, "kyr_core:water_source");
          fill({-5, 7, -5}, {5, 8, 11}, "kyr_core:ice");
          fill({0, 7, 0}, {0, 8, 0}, "kyr_core:water_source");
          row.build(plain);
          plain.anna.go(row.start).wait(0.1);
          std::string told;
          for (int i = 0; i < 4 && !contains(told, "lack of air"); ++i) told = plain.line("wait 60");
          const auto named = told.find("walk ");
          const std::string line =
              waits || named == told.npos ? "wait 60" : told.substr(named, told.find(" leads", named) - named);
          for (const std::string& typed : {line, line, std::string("wait 6")}) told += "\n" + plain.line(typed);
          const Player anna = plain.anna.player();
          SAME(values(row.what, anna.health(), anna.breath(), told), values(row.what, 20, 10, told));
        }
    }};

const Test waits_far_from_hole{
    "who waits below the ice until their air is short reads where their hole is, though it is far, and gets there", [] {
      Plain plain;
      fill({-6, -6, -6}, {6, 8, 24}, stone);
      fill({-5, -5, -5}, {5, 6, 23}, "kyr_core:water_source");
      fill({-5, 7, -5}, {5, 8, 23}, "kyr_core:ice");
      fill({0, 7, 0}, {0, 8, 0}, "kyr_core:water_source");
      plain.anna.go({0, -4.5, 17}).wait(0.2);
      CHECK(contains(plain.line("wait 60"), "and walk 0 0 leads up 20 nodes from here"));
      type_lines(plain, {"wait 60", "wait 60"});
      SAME(values(plain.health(), plain.anna.player().breath()),
          values(20, plain.anna.player().properties().breath_max));
    }};

const Test pocket_below{
    "who is short of air below the ice gets down to the ladders or the door that hold some, and stays there", [] {
      struct Row {
        const char* what;
        int y;
        Name lower, upper;
        int byte;
      };
      const Row rows[] = {
          {"ladders on a mast", 4, "kyr_core:ladder", "kyr_core:ladder", 3},
          {"ladders on the bottom", 0, "kyr_core:ladder", "kyr_core:ladder", 3},
          {"a door", 0, "kyr_doors:wooden_door_b_2", "kyr_doors:wooden_door_t_2", 3},
      };
      for (const Row& row : rows)
        for (const Vec start : {Vec{0, 7, 0}, Vec{-3, 10, 2}})  // right above it and aside
          for (const bool waits : {true, false}) {
            Plain plain;
            fill({-6, -1, -6}, {6, 14, 6}, stone);
            fill({-5, 0, -5}, {5, 13, 5}, "kyr_core:water_source");
            fill({-5, 14, -5}, {5, 14, 5}, "kyr_core:ice");
            fill({1, 0, 0}, {1, 6, 0}, "kyr_core:wood");
            set_node({0, row.y, 0}, {row.lower, row.byte});
            set_node({0, row.y + 1, 0}, {row.upper, row.byte});
            plain.anna.go(start).wait(0.1);
            plain.line("keys sneak jump");  // keeps the height
            const std::string told = plain.line("wait 30");
            const std::string named = cat("walk 0 ", row.y, " 0");
            std::string all = told;
            const std::vector<std::string> lines{
                waits ? "wait 9" : named, named, "wait 30", "keys sneak", "wait 2", named, "wait 30"};
            for (const std::string& line : lines) all += "\n" + plain.line(line);
            SAME(values(row.what, start, contains(told, named), plain.health(), plain.anna.player().breath(), all),
                values(row.what, start, true, 20, 10, all));
          }
    }};

const Test swims_far_from_hole{
    "who swims far from their hole in the ice is warned in time, and each line that they may type then leads back", [] {
      for (const bool dives : {true, false})
        for (const char* back : {"wait 60", "walk 0 0"}) {
          Plain plain;
          for (const int z : {0, 16, 32}) force_node({0, -8, z});
          fill({-3, -7, -3}, {3, 8, 32}, stone);
          fill({-2, -6, -2}, {2, 7, 31}, "kyr_core:water_source");
          fill({-2, 8, -2}, {2, 8, 31}, "kyr_core:ice");
          set_node({0, 8, 0}, {"kyr_core:water_source"});
          plain.anna.go(dives ? Vec{0, 7.5, 0} : Vec{0, -6.5, 30}).wait(0.1);
          std::string told;
          if (dives)
            for (const char* line : {"keys sneak", "wait 3", "walk 30"}) told = plain.line(line);
          else told = plain.line("wait 60");
          CHECK(contains(told, "stopped by lack of air") && contains(told, "and walk 0 0 leads up "));
          plain.line(back);
          const Player anna = plain.anna.player();
          SAME(values(dives, back, anna.health(), node_at(anna.pos()).z, node_name(node_at(anna.eye_pos()))),
              values(dives, back, 20, 0, air));
        }
    }};

const Test frozen_hole{
    "whose hole in the ice has frozen over isn't sent to one that is too far away, but rises and reads how to dig", [] {
      Plain plain;
      fill({-3, -6, -6}, {3, 8, 66}, stone);
      fill({-2, -5, -5}, {2, 6, 65}, "kyr_core:water_source");
      fill({-2, 7, -5}, {2, 7, 65}, "kyr_core:ice");
      fill({-2, 8, -5}, {2, 8, 65}, "air");
      set_node({0, 7, 60}, {"kyr_core:water_source"});
      plain.line("give kyr_tools:pick_iron");
      plain.anna.go({0, -4.5, 0}).wait(0.2);
      CHECK(contains(plain.line("wait 60"), "wait 9 leads up to it, and there turn up 90; dig breaks it"));
      CHECK(contains(plain.line("wait 9"), "turn up 90; dig breaks it"));
      type_lines(plain, {"slot pickaxe", "turn up 90", "dig", "wait 9", "wait 9"});
      SAME(values(plain.health(), plain.anna.player().breath()), values(20, 10));
    }};

const Test shut_hatch{
    "who is short of air below a shut hatch reads how it opens, and gets out by it", [] {
      Plain plain;
      fill({-1, 2, -1}, {1, 9, 1}, stone);
      fill({0, 3, 0}, {0, 8, 0}, "kyr_core:water_source");
      set_node({0, 9, 0}, {"kyr_doors:trapdoor"});
      plain.anna.go({0, 4.5, 0}).wait(0.2);
      CHECK(contains(plain.line("wait 60"), "from the air: aim 0 9 0; place opens it"));
      type_lines(plain, {"aim 0 9 0", "place", "wait 9"});
      SAME(plain.health(), 20);
    }};

const Test held_below{
    "who dives, walks or digs with a held key lets go of it when their air gets short, and rises", [] {
      for (const char* work : {"keys sneak; wait 30", "keys sneak; walk 6", "keys dig; wait 30"}) {
        Plain plain;
        fill({-4, -3, -4}, {4, 8, 12}, stone);
        fill({-3, -2, -3}, {3, 8, 11}, "kyr_core:water_source");
        plain.anna.go({0, -1.5, 0}).wait(0.2);
        std::string told;
        for (const std::string& line : split(work, "; ")) told += plain.line(line);
        for (int i = 0; i < 3; ++i) told += plain.line("wait 30");
        const Player anna = plain.anna.player();
        SAME(values(work, contains(told, "you let go of the keys"), plain.health(), anna.breath()),
            values(work, true, 20, anna.properties().breath_max));
      }
    }};

const Test friend_held_below{
    "a friend who has dived with a held key rises before they drown while somebody else's line runs", [] {
      Plain plain;
      fill({-4, -3, -4}, {4, 8, 4}, stone);
      fill({-3, -2, -3}, {3, 8, 3}, "kyr_core:water_source");
      plain.anna.go({8, 8.5, 0}).wait(0.2);
      type_lines(plain, {"join ben", "go 0 -1 0", "keys sneak", "as anna"});
      for (int i = 0; i < 4; ++i) plain.line("wait 60");
      SAME(find_player("ben").health(), 20);
    }};

const Test beside_hole{
    "a diver without air who names a place right beside their hole in the ice comes up through that", [] {
      Plain plain;
      fill({-4, 9, -4}, {4, 30, 4}, stone);
      fill({-3, 9, -3}, {3, 28, 3}, "kyr_core:water_source");
      fill({-3, 29, -3}, {3, 30, 3}, "kyr_core:ice");
      fill({0, 29, 0}, {0, 30, 0}, "kyr_core:water_source");
      plain.anna.go({2, 24.5, 1}).wait(0.2);
      type_lines(plain, {"wait 13 0.1", "walk 1 0"});
      type_lines(plain, {"walk 1 0", "wait 3"});
      CHECK(plain.anna.player().breath() > 5 && plain.health() > 10);
    }};

const Test diver{
    "who has dived to a thing that they can't reach stays below while the air lasts", [] {
      Plain plain;
      fill({-4, -6, -4}, {4, 8, 4}, stone);
      fill({-3, -5, -3}, {3, 8, 3}, "kyr_core:water_source");
      fill({-3, -4, -3}, {3, -4, 3}, "kyr_core:glass");
      add_item({1, -5, 1}, ItemStack("kyr_core:apple"));
      plain.anna.go({0, -3.5, 0}).wait(0.2);
      CHECK(contains(plain.line("walk apple"), "still out of reach: Apple"));
      CHECK(plain.anna.player().pos().y < -2);
    }};

const Test under_ceiling{
    "a diver gets what has floated up to the ceiling of their room or of the one below, and doesn't go up for it", [] {
      for (const double feet : {-7.5, -1.5}) {
        Plain plain;
        fill({-4, -9, -4}, {6, 8, 4}, stone);
        fill({-3, -8, -3}, {3, -3, 3}, "kyr_core:water_source");
        fill({-3, -1, -3}, {3, 3, 3}, "kyr_core:water_source");
        fill({5, -8, -1}, {5, 8, 1}, "kyr_core:water_source");  // up to the meadow
        fill({4, -8, 0}, {4, 0, 0}, "kyr_core:water_source");   // a door from each of them
        for (const int z : {-2, 0, 2}) add_item({-2, -4, z}, ItemStack("kyr_core:apple"));
        plain.line("say /effect water_breathing 600");
        plain.anna.go({0, feet, 0}).wait(3);
        plain.line("walk items");
        SAME(values(feet, contains(plain.line("stacks"), "3 Apple"), plain.anna.player().pos().y < -2),
            values(feet, true, true));
      }
    }};

const Test own_depth{
    "a diver who has left their boat stays where they are while they wait, strike and drink, as long as they have air",
    [] {
      Plain plain;
      fill({-4, -7, -4}, {4, 8, 12}, stone);
      fill({-3, -6, -3}, {3, 8, 11}, "kyr_core:water_source");
      plain.anna.go({0, 8.5, 0}).turn(0, 30);
      type_lines(plain,
          {"give kyr_boats:boat", "place boat 0 8 2", "aim boat", "place", "walk 0 5", "keys sneak", "wait 1", "keys",
              "walk 0 9", "keys sneak", "wait 3", "keys"});
      const double depth = plain.anna.player().pos().y;
      for (const char* line : {"wait 2", "give kyr_mobitems:milk_bucket", "place milk 2", "2 hit"}) {
        plain.line(line);
        const double height = plain.anna.player().pos().y;
        if (std::abs(height - depth) > 0.3) SAME(cat(line, " leads to ", height), cat("stays at ", depth));
      }
      CHECK(depth < 5);
      type_lines(plain, {"wait 30", "wait 30"});
      SAME(values(plain.health(), node_name(node_at(plain.anna.player().eye_pos()))), values(20, air));
    }};

const Test house_kept_whole{
    "who still holds the dig key goes into their house by its door, and digs nothing of it on the way", [] {
      Plain plain;
      constexpr int half = 4;
      fill({-half, 9, -half}, {half, 11, half}, "kyr_core:dirt");
      fill({1 - half, 9, 1 - half}, {half - 1, 11, half - 1}, "air");
      fill({1 - half, 9, 0}, {1, 11, 0}, "kyr_core:dirt");  // between two rooms
      fill({-2, 9, -half}, {-2, 10, -half}, "air");
      const auto whole = [&] {
        int nodes = 0;
        for (int x = -half; x <= half; ++x)
          for (int z = -half; z <= half; ++z)
            for (int y = 8; y <= 11; ++y) nodes += get_node({x, y, z}).name != "air";
        return nodes;
      };
      const int before = whole();
      plain.anna.go({8, 8.5, -8}).holds("kyr_tools:shovel_diamond").wait(0.2);
      type_lines(plain, {"keys dig", "walk -2 2", "keys"});
      SAME(values(node_at(plain.anna.player().pos()).z, whole()), values(2, before));
    }};

const Test come_up{
    "who has dived and come up stays at the surface while they wait, and doesn't sink, also in a shallow pond", [] {
      for (const int deep : {2, 20}) {
        Plain plain;
        fill({-4, 9, -4}, {4, 30, 4}, stone);
        fill({-3, 31 - deep, -3}, {3, 30, 3}, "kyr_core:water_source");
        plain.anna.go({0, 30.5, 0}).wait(1);
        type_lines(plain,
            {"keys sneak", "wait 2", "keys jump", "wait 4", "keys", "wait 10", "wait 10", "wait 20", "keys sneak",
                "wait 4", "keys", "wait 60", "stacks", "wait 60", "stacks"});
        SAME(values(deep, plain.anna.player().pos().y > 29.5, plain.health()), values(deep, true, 20));
      }
    }};

const Test digs_at_surface{
    "who swims with the dig key and lets go of it stays at the surface", [] {
      Plain plain;
      fill({-4, -4, -4}, {4, 8, 12}, stone);
      fill({-3, -3, -3}, {3, 8, 11}, "kyr_core:water_source");
      plain.anna.go({0, 8.5, 0});
      type_lines(plain, {"keys jump", "keys dig", "walk 5", "keys", "wait 10"});
      CHECK(plain.anna.player().pos().y > 7.5);
    }};

const Test across_the_sea{
    "who has dived goes to a chest farther away on the sea floor without coming up first", [] {
      Plain plain;
      fill({-4, -1, -4}, {4, 8, 24}, stone);
      fill({-3, 0, -3}, {3, 8, 23}, "kyr_core:water_source");
      set_node({0, 0, 16}, {"kyr_chests:chest"});
      plain.anna.go({0, -0.5, 0}).wait(0.2);
      const std::string told = plain.line("walk chest");
      SAME(values(contains(told, "aims at Chest"), plain.anna.player().breath() > 5), values(true, true));
    }};

const Test own_cellar{
    "who names a place in their own cellar doesn't mean the meadow above it", [] {
      Plain plain;
      fill({-4, 2, -8}, {4, 7, 8}, stone);
      fill({-2, 3, 2}, {2, 5, 6}, air);
      for (int up = 0; up < 6; ++up) fill({0, 3 + up, 1 - up}, {0, 8, 1 - up}, air);  // stairs into daylight
      fill({2, 9, 6}, {2, 13, 6}, "kyr_core:tree");
      plain.anna.go({0, 2.5, 2}).wait(0.2);
      CHECK(contains(plain.line("walk 2 6"), "at (2,2.5,6)"));
    }};

const Test lit_mine{
    "who names a place in their own mine goes there, also when daylight falls in by a shaft", [] {
      Plain plain;
      fill({-2, -7, -14}, {3, 7, 11}, stone);
      for (int up = 0; up <= 12; ++up) fill({0, up - 4, -up}, {0, up - 1, -up}, air);  // stairs to the land
      fill({0, -4, 1}, {0, -2, 3}, air);
      fill({0, -3, 4}, {0, -1, 4}, air);
      fill({0, -2, 5}, {0, 0, 9}, air);
      fill({1, -4, 2}, {1, 8, 2}, air);
      plain.anna.go({0, -4.5, 0}).wait(0.2);
      CHECK(contains(plain.line("walk 0 9"), "at (0,-2.5,9)"));
    }};

const Test land_over_hollow{
    "who names a place on the map comes to stand on the land there, not in the hollow under it", [] {
      Plain plain;
      fill({-4, -2, -4}, {4, 7, 9}, stone);
      fill({-3, -1, -3}, {3, 8, 3}, air);
      fill({-3, -1, 4}, {3, 1, 8}, air);
      for (int y = -1; y <= 8; ++y) set_node({0, y, -3}, {"kyr_core:ladder", 5});
      plain.anna.go({2, -1.5, 0}).wait(0.2);
      CHECK(contains(plain.line("walk 0 6"), "at (0,8.5,6)"));
    }};

const Test in_the_air{
    "who names a place high in the air goes to the land below it, and isn't asked for a long way", [] {
      Plain plain;
      CHECK(contains(plain.line("walk 0 60 60"), "at (0,8.5,60), facing 0 (north); there is nothing to stand on"));
    }};

const Test thing_before_door{
    "who wants out of their house reads of the closed door and of what lies before it, and not of the wall", [] {
      const struct {
        Name thing;
        const char* called;
      } rows[] = {{"kyr_core:snow_2", "Top Snow"}, {"kyr_stairs:slab_wood", "Oak Wood Slab"}};
      for (const auto& row : rows) {
        Plain plain;
        fill({-3, 9, -3}, {3, 12, 3}, stone);
        fill({-2, 9, -2}, {2, 11, 2}, air);
        set_node({0, 9, 3}, {"kyr_doors:wooden_door_b_1"});
        set_node({0, 10, 3}, {"kyr_doors:wooden_door_t_1"});
        fill({-3, 9, 4}, {3, 9, 8}, row.thing);
        const std::string shut = plain.line("walk 3 9"), door = " left: the closed Oak Door at (0,9,3) is in the way";
        SAME(contains(shut, cat(door, ", with ", row.called, " at (0,9,4) before it; place opens it")) ? "" : shut, "");
        plain.line("place");
        const std::string open = plain.line("walk 3 9");
        SAME(contains(open, cat(" left: ", row.called, " at (0,9,4) is in the way")) ? "" : open, "");
      }
    }};

const Test far_round_door{
    "who stands before a closed door reads of it, and goes far round it only when they say so once more", [] {
      Plain plain;
      fill({-30, 9, 3}, {30, 12, 3}, stone);
      set_node({0, 9, 3}, {"kyr_doors:wooden_door_b_1"});
      set_node({0, 10, 3}, {"kyr_doors:wooden_door_t_1"});
      CHECK(contains(plain.line("walk 0 7"),
          "the closed Oak Door at (0,9,3) is in the way; place opens it; the way round it is about"));
      CHECK(contains(plain.line("walk 0 7"), "at (0,8.5,7)"));
    }};

const Test way_out{
    "who digs a lot of stone at the foot of their own stairs can climb them again", [] {
      for (const bool is_hall : {false, true}) {
        Plain plain;
        fill({-8, 9, -8}, {8, 16, 12}, is_hall ? "kyr_core:dirt" : stone);
        plain.anna.go({0, 16.5, 10}).wait(0.2);
        plain.line("give kyr_tools:pick_diamond");
        cut_stairs(plain, 5);
        if (is_hall) {  // with a floor of stone, and one step
          fill({-2, 12, 1}, {2, 13, 5}, air);
          fill({-2, 10, 1}, {2, 11, 5}, stone);
          set_node({0, 12, 6}, {stone});
        }
        for (int i = 0; i < (is_hall ? 6 : 30); ++i) plain.line("dig stone");
        plain.line("walk 0 10");
        SAME(values(is_hall, plain.anna.player().pos().y), values(is_hall, 16.5));
      }
    }};

const Test hall_with_hole{
    "who names a hole in the floor of their hall stops beside it, and doesn't climb the stairs out of the mine", [] {
      Plain plain;
      fill({-30, -24, -8}, {10, 7, 8}, stone);
      fill({-6, -12, -6}, {6, -9, 6}, air);
      for (int step = 1; step <= 20; ++step) fill({-6 - step, step - 12, 0}, {-6 - step, step - 9, 0}, air);
      fill({-3, -20, -6}, {6, -17, 6}, air);  // a cave
      fill({3, -16, 0}, {3, -13, 0}, air);
      plain.anna.go({0, -12.5, 0}).wait(0.2);
      CHECK(contains(plain.line("walk 3 0"), "at (2,-12.5,0)"));
    }};

const Test in_the_way_at_the_end{
    "who names lava, or a place behind a closed door beside them, reads which it is", [] {
      Plain plain;
      fill({4, 6, -1}, {6, 8, 1}, lava);
      CHECK(contains(plain.line("walk 5 7 0"), "Lava Source is there"));
      fill({-12, 9, 3}, {-6, 12, 9}, stone);
      fill({-11, 9, 4}, {-7, 11, 8}, air);
      set_node({-9, 9, 3}, {"kyr_doors:wooden_door_b_1"});
      set_node({-9, 10, 3}, {"kyr_doors:wooden_door_t_1"});
      plain.anna.go({-9, 8.5, 6}).wait(0.2);
      CHECK(contains(plain.line("walk -9 2"), "the closed Oak Door at (-9,9,3) is in the way"));
    }};

const Test leaf_before_door{
    "whose doorway is shut by a single leaf reads that, and not of the wall of their hut", [] {
      Plain plain;
      fill({-3, 9, -3}, {3, 12, 3}, stone);
      fill({-2, 9, -2}, {2, 11, 2}, air);
      fill({0, 9, 3}, {0, 10, 3}, air);
      for (const Pos beside : {Pos{-1, 9, 4}, {1, 9, 4}}) fill(beside, beside.above(3), stone);
      fill({0, 10, 4}, {0, 11, 4}, "kyr_core:leaves");
      CHECK(contains(plain.line("walk 0 -20"), "Oak Leaves at (0,10,4) is in the way"));
    }};

const Test shut_in_nether{
    "whose stairs are shut in the Nether reads by what, and isn't led to a place far below the goal", [] {
      Plain plain;
      constexpr int low = -28990, stairs = 10, end = 20;
      for (int x = 0; x <= end; x += 16) force_node({x, low, 0});
      fill({-3, low - 3, -3}, {end + 5, low + stairs + 6, 6}, "kyr_nether:netherrack");
      fill({0, low, 0}, {2, low + 2, 3}, air);
      fill({3, low, 0}, {end, low + 1, 0}, air);
      for (int step = 0; step <= stairs; ++step) fill({3 + step, low + step, 3}, {3 + step, low + step + 3, 3}, air);
      fill({3 + stairs, low + stairs, 0}, {end, low + stairs + 2, 3}, air);
      fill({9, low + 6, 3}, {9, low + 9, 3}, "kyr_core:cobble");
      plain.anna.go({1, low - 0.5, 1}).wait(0.2);
      const std::string told = plain.line(cat("walk ", end, " ", low + stairs, " 0"));
      CHECK(told.starts_with("at (8,-28985.5,3)") && contains(told, "Cobblestone at (9,-28984,3) is in the way"));
    }};

const Test by_place_of_portal{
    "who names the place of their portal in the Nether comes into it, and not onto its frame", [] {
      Plain plain;
      constexpr int low = -28990;
      force_node({0, low, 0});
      fill({-6, low - 3, -3}, {6, low + 12, 16}, "kyr_nether:netherrack");
      fill({-4, low - 2, -1}, {4, low + 35, 14}, air);  // too high for a room
      fill({-1, low - 2, 5}, {1, low - 2, 8}, "kyr_nether:netherrack");
      for (int up = 0; up < 5; ++up) fill({0, low + up - 2, 9}, {0, low + up - 2, 13 - up}, "kyr_nether:netherrack");
      plain.line(cat("say /spawnportal 0 ", low, " 6 1"));
      plain.anna.go({0, low + 2.5, 9}).wait(0.2);
      plain.line("walk 0 6");
      SAME(node_at(plain.anna.player().pos() + Vec{0, 0.1, 0}), (Pos{0, low, 6}));
    }};

const Test broken_stairs{
    "who has dug a step out of their stairs comes up to there, and reads which block is too high", [] {
      Plain plain;
      fill({-2, -20, -30}, {2, 7, 2}, stone);
      for (int step = 0; step < 25; ++step) fill({0, 8 - step, -step}, {0, 10 - step, -step}, air);
      set_node({0, -3, -10}, {air});
      plain.anna.go({0, -15.5, -24}).wait(0.2);
      CHECK(contains(plain.line("walk 0 20"), "the step onto Stone at (0,-2,-9) is too high"));
      SAME(node_at(plain.anna.player().pos()).z, -10);
      set_node({0, -4, -10}, {air});
      plain.anna.go({0, -15.5, -24}).wait(0.2);
      CHECK(
          contains(plain.line("walk 0 20"), "a step is missing, at (0,-3,-10): place NAME with these numbers lays it"));
      fill({0, -16, -27}, {0, -15, -25}, air);  // a gallery, and below its floor a cell
      fill({0, -19, -27}, {0, -18, -26}, air);
      const Vec before = plain.anna.player().pos();
      plain.anna.go({0, -19.5, -26}).wait(0.2);
      CHECK(!contains(plain.line("walk 0 20"), "too high"));
      plain.anna.go(before).wait(0.2);
      type_lines(plain, {"give kyr_core:cobble", "place cobblestone 0 -3 -10"});
      CHECK(plain.line("walk 0 20").starts_with("at (0,8.5,20)"));
      set_node({0, 3, -4}, {air});  // where daylight falls in
      plain.anna.go({0, -15.5, -24}).wait(0.2);
      CHECK(contains(plain.line("walk 0 20"),
          "the step onto Stone at (0,4,-3) is too high; place a block before it, at (0,3,-4)"));
    }};

const Test out_of_shaft{
    "who builds their way up out of a shaft stays on top, and reads what is still missing there", [] {
      Plain plain;
      fill({-3, -10, -3}, {23, 7, 23}, stone);
      fill({0, -1, 0}, {21, 8, 21}, air);
      for (const int x : {0, 1, 2}) fill({x, -1, 0}, {x, 5 - 2 * x, 0}, stone);
      plain.anna.go({0, 5.5, 0}).wait(0.2);
      plain.line("give \"kyr_core:cobble 2\"");
      CHECK(contains(plain.line("walk 10 26"), "is too high; place 2 blocks before it, at (0,6,0)"));
      type_lines(plain, {"turn down 90", "keys jump place", "wait 0.9", "keys"});
      CHECK(contains(plain.line("walk 10 26"), "is too high; place a block before it, at (0,7,0)"));
    }};

const Test open_shaft{
    "who has fallen into a cave reads which step leads back up, and isn't sent into an open shaft without a way out",
    [] {
      Plain plain;
      fill({-2, -20, -32}, {2, 7, 2}, stone);
      for (int step = 0; step < 10; ++step) fill({0, 8 - step, -step}, {0, 10 - step, -step}, air);
      fill({0, -7, -29}, {0, 1, -10}, air);
      fill({0, -7, -29}, {0, 8, -28}, air);
      plain.anna.go({0, -7.5, -11}).wait(0.2);
      CHECK(
          contains(plain.line("walk 0 -60"), "the step onto Stone at (0,-2,-9) is too high; place 5 blocks before it"));
    }};

const Test bank_beside_pen{
    "who jumps up a bank and turns there doesn't fly over the fence beside it into a pen that nothing leads out of",
    [] {
      constexpr const char* bank[] = {"2    ", " 1   ", " 1   ", " 12  ", " 1121"};  // how high it is
      Plain plain;
      for (int z = 0; z < 5; ++z)
        for (int x = 0; x < 5; ++x)
          if (bank[z][x] != ' ') fill({6 + x, 9, z - 2}, {6 + x, 8 + bank[z][x] - '0', z - 2}, stone);
      for (int i = 0; i <= 5; ++i)
        for (const Pos fence : {Pos{4 + i, 9, 3}, Pos{4 + i, 9, 8}, Pos{4, 9, 3 + i}, Pos{9, 9, 3 + i}})
          set_node(fence, {"kyr_fences:fence"});
      fill({9, 9, 9}, {9, 10, 9}, stone);
      set_node({10, 9, 9}, {stone});
      plain.anna.go({6, 8.5, -5}).wait(0.2);
      CHECK(contains(plain.line("walk 9 15"), "at (9,8.5,15)"));
    }};

const Test pits{
    "who runs and jumps over rough land doesn't fall into pits beside the way, out of which none leads", [] {
      constexpr const char* land[] = {"#######", "#-o-oo#", "#-^^-o#", "#--o-^#", "#-o-o-#", "#######"};
      Plain plain;
      for (int z = 0; z < 6; ++z)
        for (int x = 0; x < 7; ++x) {
          const char what = land[z][x];
          fill({x, 9, z}, {x, what == 'o' ? 9 : what == '-' ? 12 : what == '^' ? 13 : 16, z}, stone);
        }
      plain.anna.go({1, 12.5, 1}).wait(0.2);
      plain.line("walk 5 4");
      SAME(plain.anna.player().pos().y, 12.5);
    }};

const Test friend_ahead{
    "who walks or digs behind a friend stops before them, and neither pushes nor strikes them", [] {
      Plain plain;
      fill({0, 30, 0}, {0, 30, 5}, stone);
      Hand ben(plain.game, "ben");
      ben.go({0, 30.5, 5}).wait(0.2);
      for (const char* keys : {"keys", "keys dig"}) {
        plain.anna.go({0, 30.5, 0}).turn(0, 0).wait(0.2);
        plain.line(keys);
        for (int i = 0; i < 3; ++i) CHECK(contains(plain.line("walk 10"), "stopped by ben"));
        SAME(values(ben.player().pos(), ben.player().health()), values(Vec{0, 30.5, 5}, 20.0));
      }
    }};

const Test behind_friend{
    "who can't get past a friend in a tunnel looks towards what lies behind them", [] {
      Plain plain;
      fill({-1, 9, -4}, {1, 11, 10}, stone);
      fill({0, 9, -3}, {0, 10, 9}, air);
      plain.anna.go({0, 8.5, 1}).turn(0, 0);
      type_lines(plain, {"give kyr_core:stick", "drop stick", "wait 1"});
      Hand ben(plain.game, "ben");
      ben.go({0, 8.5, 0.3}).wait(0.2);
      plain.anna.go({0, 8.5, -3}).wait(0.2);
      const std::string told = plain.line("walk stick");
      SAME(contains(told, "(north)") && contains(told, "stopped by ben") ? "" : told, "");
    }};

const Test below_a_boulder{
    "a walk to a place that is taken ends beside it, not in the cave below, into which some daylight falls", [] {
      Plain plain;
      fill({-5, -6, -6}, {7, 11, 19}, stone);
      fill({-4, 9, -5}, {6, 11, 18}, air);
      fill({0, 9, 4}, {0, 11, 4}, stone);
      for (int down = 1; down <= 10; ++down) fill({2, 9 - down, 4 + down}, {2, 9, 4 + down}, air);
      fill({0, -1, 4}, {1, 1, 14}, air);
      plain.anna.wait(0.2);
      CHECK(contains(plain.line("walk 0 4"), "1 left: Stone at (0,9,4) is in the way"));
    }};

const Test below_a_tree{
    "a walk to a place where a tree stands ends beside it, not in the cave under it", [] {
      Plain plain;
      fill({-3, 0, -3}, {3, 11, 32}, stone);
      fill({-2, 9, -2}, {2, 11, 31}, air);
      fill({0, 9, 4}, {0, 11, 4}, "kyr_core:tree");
      fill({0, 2, 4}, {0, 4, 21}, air);
      for (const int mouth : {22, 8}) {  // into the second one daylight falls as far as under the tree
        for (int up = 0; up <= 6; ++up) fill({0, 2 + up, mouth + up}, {0, 8, mouth + up}, air);
        plain.anna.go({0, 8.5, 0}).wait(0.2);
        CHECK(contains(plain.line("walk 0 4"), "1 left: Oak Wood at (0,9,4) is in the way"));
      }
    }};

const Test felled_firs{
    "who looks for wood below the top of a felled fir goes on to the next one", [] {
      Plain plain;
      for (const Pos fir : {Pos{0, 9, 6}, Pos{0, 9, 36}}) {
        const int lowest = fir.z == 6 ? 8 : 0;
        fill(fir + Pos{-1, lowest, -1}, fir + Pos{1, 10, 1}, "kyr_core:spruceleaves");
        fill(fir + Pos{0, lowest, 0}, fir + Pos{0, 9, 0}, "kyr_core:sprucetree");
      }
      CHECK(contains(plain.line("dig wood"), "dug Spruce Wood"));
    }};

const Test on_a_hill{
    "who looks for wood finds the tree on the hill behind a hut", [] {
      Plain plain;
      for (int up = 0; up < 8; ++up) fill({-3, 9 + up, 10 + up}, {3, 9 + up, 24}, "kyr_core:dirt");
      fill({0, 17, 20}, {0, 19, 20}, "kyr_core:acaciatree");
      fill({-1, 20, 19}, {1, 20, 21}, "kyr_core:acacialeaves");
      fill({6, 9, 8}, {6, 11, 8}, "kyr_core:tree");
      fill({6, 12, 8}, {9, 12, 11}, "kyr_core:wood");
      const std::string dug = plain.line("dig wood");
      SAME(contains(dug, "dug Acacia Wood") ? "" : dug, "");
    }};

const Test fungus{
    "a huge fungus is a tree to whoever looks for wood", [] {
      Plain plain;
      fill({0, 9, 12}, {0, 14, 12}, "kyr_crimson:crimson_hyphae");
      fill({-1, 13, 11}, {1, 15, 11}, "kyr_nether:nether_wart_block");
      fill({-1, 15, 11}, {1, 15, 13}, "kyr_nether:nether_wart_block");
      CHECK(contains(plain.line("dig wood"), "dug Crimson Hyphae"));
    }};

const Test in_a_bush{
    "who has come down into a bush gets out of it through its leaves to the next tree", [] {
      struct Row {
        int height, room;  // of the next tree, and in the bush
      };
      for (const auto [height, room] : {Row{3, 1}, Row{9, 1}, Row{3, 2}}) {
        Plain plain;
        fill({-1, 9, -1}, {1, 10, room}, "kyr_core:leaves");
        fill({0, 9, 0}, {0, 10, room - 1}, air);
        fill({0, 9, 9}, {0, 9 + height, 9}, "kyr_core:tree");
        fill({-1, 10 + height, 8}, {1, 10 + height, 10}, "kyr_core:leaves");
        const std::string dug = plain.line("dig wood");
        SAME(contains(dug, "dug Oak Wood") ? "" : dug, "");
      }
    }};

const Test stump{
    "who looks for wood takes the stump at the bank beside them, and doesn't run to a top that hangs far off", [] {
      Plain plain;
      fill({0, 9, 2}, {0, 9, 2}, "kyr_core:tree");
      fill({1, 9, 2}, {1, 9, 2}, "kyr_core:dirt");
      fill({0, 17, 30}, {0, 17, 30}, "kyr_core:tree");
      fill({0, 18, 30}, {0, 18, 30}, "kyr_core:leaves");
      CHECK(plain.line("dig wood").starts_with("dug Oak Wood at (0,9,2)"));
    }};

const Test harvest{
    "who digs a crop by its name leaves the plants that still grow", [] {
      Plain plain;
      for (const std::string name : {"wheat", "carrot"}) {
        const Name ripe = cat("kyr_farming:", name);
        fill({-2, 8, 1}, {2, 8, 9}, "kyr_farming:soil_wet");
        fill({-2, 9, 1}, {2, 9, 9}, cat(ripe, "_4"));
        for (const int z : {3, 8}) set_node({0, 9, z}, {ripe});
        plain.start();
        for (int i = 0; i < 3; ++i) plain.line(cat("dig ", name));
        SAME(count_nodes({-2, 9, 1}, {2, 9, 9}, {air}), 2);
        CHECK(contains(plain.line("dig premature"), "dug Premature"));
      }
    }};

const Test remains{
    "whoever kills an animal gets what it leaves by their next line", [] {
      for (const char* next : {"walk beef", "walk cow"}) {
        Plain plain;
        plain.anna.say("/spawn_mob cow");
        plain.anna.go(0, -3).turn(0, 0).holds("kyr_tools:sword_diamond");
        plain.line("walk cow");
        while (!contains(plain.line("hit cow"), "dies")) plain.line("walk cow");
        plain.line(next);
        SAME(cat(next, contains(plain.line("stacks"), "Raw Beef") ? "" : ": no beef"), next);
      }
    }};

const Test joined{
    "a walk to things that become one stack on the way brings that stack", [] {
      Plain plain;
      for (int i = 0; i < 20; ++i) {
        add_item({0, 9, 16}, ItemStack("kyr_core:flint"));
        plain.anna.wait(0.1);
      }
      plain.line("walk flint");
      CHECK(contains(plain.line("stacks"), "Flint"));
    }};

const Test planks{
    "who digs oak wood spares the planks of their house", [] {
      Plain plain;
      fill({-1, 9, 2}, {1, 10, 2}, "kyr_core:wood");
      for (const char* wood : {"wood", "oak wood"})
        SAME(plain.line(cat("dig ", wood)),
            cat("can't: no ", wood, " can be seen from here; did you mean Oak Wood Planks?"));
    }};

const Test pit{
    "a long walk goes round a pit out of which nobody climbs", [] {
      Plain plain;
      for (const int x : {-12, 12})
        for (const int z : {40, 60}) force_node({x, 10, z});
      fill({-12, 9, -2}, {12, 11, 60}, stone);
      fill({-5, 9, 26}, {5, 11, 46}, air);
      plain.anna.go({0, 11.5, 0}).wait(0.2);
      CHECK(contains(plain.line("walk 0 58"), ", facing 0 (north)"));
      CHECK(distance(plain.anna.player().pos(), {0, 11.5, 58}) < 1);
    }};

const Test deep_bay{
    "a long walk leads round a deep bay of rock, and not into it first", [] {
      Plain plain;
      for (const int x : {-32, 0, 32})
        for (int z = 0; z <= 144; z += 16) force_node({x, 10, z});
      fill({-15, 9, 20}, {-15, 12, 110}, stone);
      fill({35, 9, 20}, {35, 12, 110}, stone);
      fill({-15, 9, 110}, {35, 12, 110}, stone);
      const Micros before = step_time();
      SAME(plain.line("walk 0 130"), "at (0,8.5,130), facing 0 (north)");
      const double fastest = 130 / 4.3;
      CHECK(step_time() - before < to_micros(1.5 * fastest));
    }};

const Test storeys{
    "a walk to a place in a house leads in by the door when the height is told, and up again onto the roof", [] {
      Plain plain;
      fill({-2, 9, 4}, {2, 11, 8}, stone);
      fill({-1, 9, 5}, {1, 10, 7}, air);
      fill({0, 9, 8}, {0, 10, 8}, air);
      for (int step = 0; step < 2; ++step) fill({0, 9, 2 + step}, {0, 9 + step, 3}, stone);
      CHECK(contains(plain.line("walk 0 9 6"), "at (0,8.5,6)"));
      CHECK(contains(plain.line("walk 0 12 6"), "at (0,11.5,6)"));
      fill({0, 9, 8}, {0, 10, 8}, stone);
      CHECK(contains(plain.line("walk 0 9 6"), "it lies 3 below you"));
    }};

const Test mine{
    "a walk to a place in a mine leads down its stairs, and not over the land above", [] {
      Plain plain;
      fill({-1, -27, -31}, {1, 7, 45}, stone);
      for (int step = 0; step < 30; ++step) fill({0, 8 - step, step - 30}, {0, 10 - step, step - 30}, air);
      fill({0, -21, 0}, {0, -20, 45}, air);
      plain.anna.go({0, 8.5, -31}).wait(0.2);
      SAME(plain.line("walk 0 -21 45"), "at (0,-21.5,45), facing 0 (north)");
      SAME(plain.line("walk 0 9 -31"), "at (0,8.5,-31), facing 180 (south)");
      fill({0, -19, 40}, {0, -17, 45}, air);
      fill({0, -21, 20}, {0, -20, 20}, stone);
      CHECK(contains(plain.line("walk 0 -19 45"), "Stone at (0,-21,20) is in the way"));  // a little above the floor
      plain.anna.go({9, 8.5, 8}).wait(0.2);                                               // nearly above its floor
      CHECK(contains(plain.line("walk 0 -21 4"), "at (0,-21.5,4)"));
      fill({0, -14, -9}, {0, -13, -9}, stone);  // the stairs are blocked, and below them lies a cave
      fill({0, -24, -30}, {0, -22, 0}, air);
      plain.anna.go({0, -21.5, 2}).wait(0.2);
      CHECK(contains(plain.line("walk 0 9 -31"), "at (0,-21.5,"));
    }};

const Test stays_outdoors{
    "who walks over the land to a place that can't be climbed doesn't go into the cave below it", [] {
      Plain plain;
      fill({-2, -7, 2}, {2, 7, 40}, stone);
      fill({-3, 9, 35}, {3, 14, 41}, stone);
      for (int step = 0; step < 14; ++step) fill({0, 8 - step, 3 + step}, {0, 8, 3 + step}, air);
      fill({0, -5, 17}, {0, -3, 38}, air);
      CHECK(contains(plain.line("walk 0 38"), ",8.5,"));
    }};

const Test brook{
    "a walk leads through a brook under a low ceiling", [] {
      Plain plain;
      fill({-1, 9, -1}, {1, 12, 16}, stone);
      fill({0, 10, 0}, {0, 10, 15}, air);
      fill({0, 9, 0}, {0, 9, 15}, "kyr_core:water_source");
      for (const int z : {0, 14}) fill({0, 11, z}, {0, 12, z + 1}, air);
      plain.anna.go({0, 9, 0}).wait(0.2);
      plain.line("walk 0 15");
      SAME(std::round(plain.anna.player().pos().z), 15.0);
    }};

const Test pouring{
    "a bucket is emptied into the pit that is named, of which only a part shows", [] {
      Plain plain;
      type_lines(plain, {"set 0 8 2 air", "give kyr_buckets:bucket_water", "place 0 8 2"});
      SAME(node_name({0, 8, 2}), Name("kyr_core:water_source"));
    }};

const Test roof{
    "a roof under the crown of a tree is closed from inside, above one's own head last", [] {
      Plain plain;
      fill({-2, 9, -2}, {2, 10, 2}, stone);
      fill({-1, 9, -1}, {1, 10, 1}, air);
      fill({-1, 12, -1}, {1, 12, 1}, "kyr_core:leaves");
      type_lines(plain, {"give \"kyr_core:cobble 64\"", "place -2 11 -2 2 11 2"});
      SAME(count_nodes({-2, 11, -2}, {2, 11, 2}, {"kyr_core:cobble"}), 25);
    }};

const Test slabs{
    "a roof of slabs that is built from inside lies even", [] {
      Plain plain;
      fill({-4, 9, -4}, {4, 11, 4}, stone);
      fill({-3, 9, -3}, {3, 11, 3}, air);
      plain.line("give \"kyr_stairs:slab_cobble 64\"");
      for (const Vec from : {Vec{2.5, 8.5, -0.7}, Vec{1.9, 8.5, 0.5}, Vec{2, 8.5, 0.8}}) {
        plain.anna.go(from);
        plain.line("place -3 11 -3 3 11 3");
        SAME(count_nodes({-3, 11, -3}, {3, 11, 3}, {"kyr_stairs:slab_cobble_top"}), 0);
        fill({-3, 11, -3}, {3, 11, 3}, air);
      }
    }};

const Test on_the_sea_bed{
    "who holds the sneak key dives from the surface to what grows in the sea bed", [] {
      Plain plain;
      fill({-4, -3, -4}, {14, 8, 4}, "kyr_core:water_source");
      set_node({10, -4, 0}, {"kyr_ocean:sea_pickle_1_dead_brain_coral_block"});
      for (const double bobbing : {0.0, 2.2, 2.4}) {
        plain.anna.go({0, 8.2, 0}).wait(0.2);
        plain.line("keys jump");
        plain.anna.wait(bobbing);
        plain.line("keys sneak");
        const std::string told = plain.line("walk sea pickle");
        SAME(contains(told, "aims at Sea Pickle at (10,-4,0)") ? "" : told, "");
      }
    }};

const Test far_on_sea_floor{
    "who holds the sneak key dives at once to a place far away on the sea floor, also from the edge of the ice", [] {
      Plain plain;
      fill({-13, -17, -5}, {25, 11, 47}, stone);
      fill({-12, 9, -4}, {24, 11, 46}, air);
      fill({-12, -16, -4}, {24, 8, 46}, "kyr_core:water_source");
      fill({-12, 8, -4}, {24, 8, 0}, "kyr_core:ice");
      plain.line("say /effect water_breathing 600");
      for (const Vec from : {Vec{0, 8.2, 2}, Vec{0, 8.5, 0}}) {
        plain.line("keys");
        plain.anna.go(from).wait(0.2);
        plain.line("keys sneak");
        const std::string told = plain.line("walk 8 -16 43");
        SAME(contains(told, "at (8,-16.") ? "" : told, "");
      }
      plain.anna.go({0, 8.5, 0}).turn(0, 0).wait(0.2);
      type_lines(plain, {"keys sneak up", "wait 1", "keys", "walk 0 1"});  // from over its edge
      CHECK(plain.anna.player().pos().z > 0.95);
    }};

const Test sunken{
    "a walk to what has sunk dives for it, by any of its names, and comes up again", [] {
      Plain plain;
      fill({-4, 9, 1}, {4, 12, 9}, stone);
      fill({-2, 9, 3}, {2, 12, 7}, "kyr_core:water_source");
      plain.anna.go({0, 12.5, 2}).turn(0, 0);
      type_lines(plain, {"give kyr_core:cobble", "drop", "wait 6", "walk cobble"});
      CHECK(contains(plain.line("stacks"), "Cobblestone"));
      CHECK(node_name(node_at(plain.anna.player().eye_pos())) == air);
      set_node({0, 8, 5}, {"kyr_chests:chest"});
      CHECK(contains(plain.line("walk chest"), "away; keys sneak dives"));
      type_lines(plain, {"keys sneak", "wait 2", "walk chest"});
      CHECK(contains(plain.line("look"), "aims at Chest"));
      plain.line("keys jump");
      plain.anna.wait(5);
      plain.line("give \"kyr_core:cobble 64\"");
      for (int step = 0; step < 15; ++step) {  // they bob on the water
        plain.anna.wait(0.1);
        const double before = exact_world_age();
        CHECK(contains(plain.line("place cobble -2 9 3 2 9 7"), "out of reach"));
        CHECK(exact_world_age() - before < 2);
      }
    }};

const Test dived{
    "who has dived gets under water round a mast, and comes up for the next place when they run out of air", [] {
      for (const char* keys : {"keys", "keys sneak"}) {
        Plain plain;
        fill({-8, 9, -8}, {8, 14, 8}, stone);
        fill({-7, 9, -7}, {7, 14, 7}, "kyr_core:water_source");
        fill({0, 9, 0}, {0, 18, 0}, "kyr_core:tree");
        const auto walk = [&](const std::string& place) {
          plain.line(cat("walk ", place));
          return node_at(plain.anna.player().pos() + Vec{0, 0.1, 0});
        };
        plain.anna.go({2, 8.5, 0}).wait(0.2);
        plain.line(keys);
        SAME(walk("-1 0"), Pos{-1, 9, 0});
        SAME(walk("1 9 0"), Pos{1, 9, 0});
        SAME(walk("3 6 1"), Pos{3, 9, 1});  // which lies buried in the bottom
        plain.line("keys sneak");
        plain.line("wait 30");  // ends by the lack of air
        SAME(walk("-4 0").x, -4);
        SAME(node_name(node_at(plain.anna.player().eye_pos())), air);
      }
    }};

const Test comes_up{
    "who waits on the bottom of the sea comes up when the air gets short, whatever they look at meanwhile", [] {
      Plain plain;
      fill({-4, 9, -4}, {4, 13, 4}, stone);
      fill({-3, 9, -3}, {3, 13, 3}, "kyr_core:water_source");
      plain.anna.go({0, 8.5, 0}).wait(0.2);
      type_lines(plain, {"keys sneak", "wait 1", "keys", "wait 30", "look", "wait 30"});
      SAME(node_name(node_at(plain.anna.player().eye_pos())), air);
      SAME(plain.anna.player().health(), 20);
    }};

const Test along_the_bottom{
    "who sneaks under water walks along the bottom, up and down with it", [] {
      for (const auto& [nodes, floor] : {std::pair(9, 2), std::pair(5, 4)}) {
        Plain plain;
        fill({-3, 1, -1}, {3, 8, 15}, stone);
        fill({-2, 2, 0}, {2, 8, 14}, "kyr_core:water_source");
        fill({-2, 2, 4}, {2, 3, 7}, stone);  // a bank
        plain.anna.go({0, 1.5, 1}).turn(0, 0);
        plain.line("keys sneak");
        plain.line(cat("walk ", nodes));
        const Vec feet = plain.anna.player().pos();
        SAME(values(nodes, std::lround(feet.z), node_at(feet + Vec{0, 0.4, 0}).y), values(nodes, nodes + 1, floor));
      }
    }};

const Test brought_away{
    "who walks to the place of a portal stops where it has brought them", [] {
      Plain plain;
      fill({-1, 8, 3}, {1, 8, 5}, "kyr_portals:portal_end");
      const std::string told = plain.line("walk 0 8 4");
      SAME(contains(told, "stopped by a journey") && !contains(told, "left") ? "" : told, "");
      const Vec feet = plain.anna.player().pos();
      CHECK(std::hypot(feet.x - 100, feet.z) < 1);  // and not over the edge of the platform in the End
    }};

const Test quay{
    "who has sunk beside a quay walks onto it, and not under it", [] {
      Plain plain;
      fill({-8, 9, -8}, {8, 14, 8}, stone);
      fill({-7, 9, -7}, {7, 14, 7}, "kyr_core:water_source");
      fill({-7, 15, 0}, {7, 15, 2}, "kyr_wood:wood");
      plain.anna.go({0, 9.5, -4}).wait(0.2);
      CHECK(contains(plain.line("walk 0 1"), "at (0,15.5,1)"));
    }};

const Test out_of_pit{
    "who sits in a pit on a hill reads what is missing also when they name a place that nobody has seen yet", [] {
      Plain plain;
      for (int up = 0; up < 10; ++up) fill({up - 12, 9 + up, up - 12}, {12 - up, 9 + up, 12 - up}, stone);
      fill({0, 15, 0}, {0, 18, 0}, air);
      plain.anna.go({0, 14.5, 0}).wait(0.2);
      CHECK(contains(plain.line("walk 0 250"), "place 3 blocks before it"));
    }};

const Test gap_gone_round{
    "who misses a block for their way isn't asked to fill the gaps that they get round", [] {
      Plain plain;
      fill({-2, 9, -20}, {2, 10, 30}, stone);
      fill({-2, 9, 5}, {2, 10, 6}, air);
      for (const int z : {-16, 26}) set_node({3, 9, z}, {stone});  // a step down, and one up again
      fill({-1, 11, 19}, {1, 13, 21}, stone);
      plain.anna.go({0, 10.5, 0}).wait(0.2);
      CHECK(contains(plain.line("walk 0 14 20"), "place 2 blocks before it"));
    }};

const Test steep_mountain{
    "who finds no way up a steep mountain isn't led to and fro below it for a day, but asked or told what is missing",
    [] {
      Game game({.game = "tarnwick", .seed = 71002, .settings = {{"mobs_spawn", "false"}}});
      Hand anna(game, "anna");
      anna.go(2502, 3221).wait(1);
      const Micros begin = step_time();
      const std::string told = anna.line("walk 2262 3669");
      CHECK(contains(told, "type it again to take it") || contains(told, "is too high"));
      CHECK(step_time() - begin < to_micros(600));
    }};

const Test round_land{
    "a boat takes the long way round an island, also when it lies in a bay", [] {
      Plain plain;
      const auto flood = [&](Pos corner, Pos other) {
        for (int x = corner.x; x <= other.x; x += 16)
          for (int z = corner.z; z <= other.z; z += 16) force_node({x, 8, z});
        fill(corner, other, "kyr_core:water_source");
      };
      flood({-100, 8, -4}, {8, 8, 8});
      flood({-100, 8, 8}, {-88, 8, 88});
      flood({-100, 8, 76}, {8, 8, 88});
      plain.anna.go({0, 8.5, 9}).turn(180, 30);
      type_lines(plain, {"give kyr_boats:boat", "place boat 2 8 6", "aim boat", "place"});
      CHECK(!!plain.anna.player().parent());
      plain.line("walk 0 82");
      const Vec end = plain.anna.player().pos();
      CHECK(distance({end.x, 0, end.z}, {0, 0, 82}) < 2);
    }};

const Test out_of_bay{
    "a boat finds its way out of a bay to a place ashore, from where it lies nearest to it at first", [] {
      Plain plain;
      for (int x = -16; x <= 96; x += 16)
        for (int z = -16; z <= 128; z += 16) force_node({x, 8, z});
      fill({-4, 8, 2}, {4, 8, 30}, "kyr_core:water_source");  // the bay, and home lies to the north of it
      fill({-4, 8, 2}, {80, 8, 8}, "kyr_core:water_source");
      fill({72, 8, 8}, {80, 8, 110}, "kyr_core:water_source");
      fill({4, 8, 102}, {80, 8, 110}, "kyr_core:water_source");
      plain.anna.go({0, 8.5, 1}).turn(0, 30);
      type_lines(plain, {"give kyr_boats:boat", "place boat 0 8 4", "aim boat", "place"});
      CHECK(!!plain.anna.player().parent());
      plain.line("walk 0 26");
      plain.line("walk 0 106");
      const Vec end = plain.anna.player().pos();
      CHECK(distance({end.x, 0, end.z}, {0, 0, 106}) < 8);
    }};

const Test under_fire{
    "a boat glides on when somebody shoots at who sits in it", [] {
      Plain plain;
      for (int z = 0; z <= 128; z += 16) force_node({0, 8, z});
      fill({-2, 8, 1}, {2, 8, 130}, "kyr_core:water_source");
      plain.anna.go({0, 8.5, 0}).turn(0, 30);
      type_lines(plain, {"give kyr_boats:boat", "place boat 0 8 3", "aim boat", "place"});
      set_time_of_day(0);
      for (const int z : {10, 14, 18, 22, 26})  // some of them miss
        for (const double x : {-4, 4}) add_entity({x, 8.5, 1.0 * z}, "mobs_yrm:skeleton");
      CHECK(contains(plain.line("walk 0 120"), "stopped by a wound"));
      const double struck_at = plain.anna.player().pos().z;
      plain.anna.wait(1);
      CHECK(plain.anna.player().pos().z > struck_at + 2);
    }};

const Test risen{
    "who digs clay under water gets it, though it floats up", [] {
      Plain plain;
      fill({-8, 9, -8}, {8, 14, 8}, stone);
      fill({-7, 9, -7}, {7, 14, 7}, "kyr_core:water_source");
      set_node({5, 9, 4}, {"kyr_core:clay"});
      plain.anna.go({2, 8.5, 0}).wait(0.2);
      type_lines(plain, {"give kyr_tools:shovel_diamond", "dig clay", "walk clay"});
      CHECK(contains(plain.line("stacks"), "Clay Ball"));
    }};

const Test afloat{
    "who leaves the game as a swimmer is still afloat some time after they come back", [] {
      Plain plain;
      fill({-4, 9, 1}, {4, 12, 9}, stone);
      fill({-2, 9, 3}, {2, 12, 7}, "kyr_core:water_source");
      plain.anna.go({0, 12.5, 2}).turn(0, 0);
      plain.line("walk 3");
      plain.anna.leave();
      plain.anna.join("anna");
      plain.anna.wait(60);
      SAME(plain.health(), 20);
    }};

const Test without_boat{
    "who has steered a boat, gets off and takes it up is still afloat some time later", [] {
      Plain plain;
      fill({-4, 9, 1}, {4, 12, 16}, stone);
      fill({-2, 9, 3}, {2, 12, 14}, "kyr_core:water_source");
      plain.anna.go({0, 12.5, 2}).turn(0, 30);
      type_lines(plain,
          {"give kyr_boats:boat", "place boat 0 12 5", "aim boat", "place", "walk 0 10", "keys sneak", "wait 1", "keys",
              "hit boat", "hit boat", "hit boat"});
      CHECK(!plain.anna.player().parent() && contains(plain.line("stacks"), "Boat"));
      plain.anna.wait(60);
      SAME(plain.health(), 20);
    }};

const Test same_ladder{
    "who climbs towards a friend on the same ladder is stopped by them at once", [] {
      for (const auto& [from, to] : {std::pair(-14, 5), std::pair(5, -14)}) {
        Plain plain;
        fill({-2, -16, -2}, {2, 7, 2}, stone);
        for (int y = -14; y <= 7; ++y) set_node({0, y, 0}, {"kyr_core:ladder", 5});
        Hand ben(plain.game, "ben");
        ben.go({0, -4.5, 0});
        plain.anna.go({0, from - 0.5, 0}).wait(0.2);
        const double before = exact_world_age();
        const std::string told = plain.line(cat("walk 0 ", to, " 0"));
        SAME(contains(told, "stopped by ben") ? "" : told, "");
        CHECK(exact_world_age() - before < 20);
      }
    }};

const Test hole_in_roof{
    "who is in their house, with a hole in its roof, leaves by one dig before the door and not by a pillar behind it",
    [] {
      Plain plain;
      fill({-2, 7, -1}, {2, 10, 3}, stone);
      fill({-1, 8, 0}, {1, 9, 2}, air);
      set_node({0, 10, 2}, {air});
      plain.anna.go({0, 7.5, 1}).turn(0, 0).wait(0.2);
      for (int y : {8, 9}) set_node({0, y, 3}, {air});
      type_lines(plain, {"give kyr_doors:wooden_door", "place door 0 8 3"});
      const std::string told = plain.line("walk 0 12");
      SAME(contains(told, "is in the way, with Grass Block at (0,8,4) before it; place opens it") ? "" : told, "");
      type_lines(plain, {"aim door", "place", "dig 0 8 4", "walk 0 12"});
      SAME(node_at(plain.anna.player().pos()).z, 12);
    }};

const Test passenger{
    "whose friend takes up the boat in which they sit stays afloat, though they do nothing", [] {
      Plain plain;
      fill({-4, 9, 1}, {4, 12, 16}, stone);
      fill({-2, 9, 3}, {2, 12, 14}, "kyr_core:water_source");
      plain.anna.go({0, 12.5, 2}).turn(0, 30);
      plain.line("give kyr_boats:boat");
      plain.line("place boat 0 12 4");
      Hand ben(plain.game, "ben");
      ben.go({0, 12.5, 2});
      type_lines(ben, {"aim boat", "place"});
      CHECK(ben.player().parent());
      type_lines(plain, {"aim boat", "keys dig", "wait 9", "keys"});
      CHECK(!ben.player().parent());
      plain.anna.wait(60);
      SAME(ben.player().health(), 20);
    }};

const Test mud{
    "who wades on mud climbs ashore", [] {
      Plain plain;
      fill({-2, 9, -1}, {2, 9, 9}, stone);
      fill({-1, 9, 1}, {1, 9, 4}, "kyr_core:water_source");
      fill({-1, 8, 1}, {1, 8, 4}, "kyr_mud:mud");
      plain.anna.go({0, 8.5, 2}).wait(0.5);
      CHECK(contains(plain.line("walk 0 8"), "at (0,9.5,8)"));
    }};

const Test sea_floor{
    "who walks on the bottom of the sea stops while they have air for the way up", [] {
      Plain plain;
      for (const int z : {20, 40, 60}) force_node({0, 9, z});
      fill({-2, 9, -2}, {2, 12, 62}, stone);
      fill({-1, 9, -1}, {1, 12, 61}, "kyr_core:water_source");
      plain.anna.go({0, 8.6, 0});
      plain.line("keys sneak");
      CHECK(contains(plain.line("walk 60"), "stopped by lack of air"));
    }};

const Test step_behind_rail{
    "who stands on a rail before a high step reads that the rail has to go first", [] {
      Plain plain;
      fill({-2, 9, -2}, {2, 10, 2}, stone);
      fill({0, 9, 0}, {0, 10, 0}, air);
      fill({0, 9, 0}, {0, 9, 0}, "kyr_minecarts:rail_v2");
      plain.anna.go({0, 8.7, 0}).wait(0.2);
      CHECK(contains(plain.line("walk 0 45"), "place a block before it, at (0,9,0), once Rail is gone from there"));
    }};

const Test rim_of_hole{
    "who comes down a step in full run and lands on the rim of a hole goes on, and not into it", [] {
      Plain plain;
      fill({-10, 9, -10}, {10, 9, 10}, stone);
      fill({-10, 10, 0}, {0, 10, 10}, stone);
      fill({-10, 10, -1}, {-3, 10, -1}, stone);
      fill({4, 9, -10}, {10, 9, 10}, air);
      fill({1, 8, -3}, {1, 9, -3}, air);
      plain.anna.go({-7, 10.5, 0}).wait(0.2);
      CHECK(contains(plain.line("walk 7 -2"), "at (7,8.5,-2)"));
    }};

const Test cart_in_tunnel{
    "who comes to a cart or boat that fills their tunnel reads what takes it away", [] {
      const struct {
        const char *give, *ground, *aim, *place, *advice;
        std::vector<const char*> lines;
      } table[] = {
          {"give kyr_minecarts:minecart", "kyr_minecarts:rail_v2", "aim 0 9 6", "place minecart",
              "stopped by Minecart; 9 left; keys sneak; hit minecart; keys takes it",
              {"keys sneak", "hit minecart", "keys"}},
          {"give kyr_boats:boat", "air", "aim 0 8 6", "place boat",
              "stopped by Oak Boat; 9 left; 9 hit oak boat takes it", std::vector<const char*>(9, "hit oak boat")},
      };
      Plain plain;
      for (const auto& row : table) {
        fill({-2, 9, 2}, {2, 12, 16}, stone);
        fill({0, 9, 3}, {0, 10, 14}, air);
        fill({0, 9, 6}, {0, 9, 6}, row.ground);
        plain.anna.go({0, 8.5, 4}).wait(0.2);
        type_lines(plain, {row.give, row.aim, row.place});
        const std::string told = plain.line("walk 0 9 14");
        if (!contains(told, row.advice)) SAME(told, row.advice);
        for (const char* line : row.lines) plain.line(line);
        CHECK(contains(plain.line("walk 0 9 14"), "at (0,8.5,14)"));
      }
    }};

const Test portal_behind_lava{
    "nobody gets into a portal through the lava that runs past it", [] {
      Plain plain;
      plain.line("say /spawnportal 0 9 0");
      for (const int z : {-2, 1}) fill({-6, 9, z}, {7, 10, z}, stone);
      type_lines(plain, {"set 3 9 -1 kyr_core:lava_source", "go -8 -1", "wait 9", "wait 9"});
      for (const Vec from : {Vec{-4, 8.5, -1}, Vec{-3, 10.5, -2}}) {  // also from the top of the wall beside it
        plain.anna.go(from);
        const std::string told = plain.line("walk nether portal");
        SAME(contains(told, "Flowing Lava is in the way") && plain.health() == 20 ? "" : told, "");
      }
    }};

const Test portal_of_arrival{
    "who has come through a portal finds back to it, also from where it can't be seen", [] {
      Plain plain;
      type_lines(plain, {"say /spawnportal 0 9 6", "walk portal", "wait 20"});
      const Vec arrival = plain.anna.player().pos();
      CHECK(arrival.y < -10'000);
      plain.anna.go(arrival + Vec{85, 22, 0}).wait(1);
      const std::string told = plain.line("walk portal");
      SAME(contains(told, "Nether Portal at (") ? "" : told, "");
    }};

const Test among_leaves{
    "who stands where a trunk has been reads which of the leaves around them to dig", [] {
      Plain plain;
      fill({-1, 9, -1}, {1, 11, 1}, "kyr_core:spruceleaves");
      fill({0, 9, 0}, {0, 12, 0}, air);
      plain.anna.go({0, 8.5, 0}).wait(0.2);
      CHECK(contains(plain.line("walk 0 45"), "Spruce Leaves at (0,9,1) is in the way"));
      type_lines(plain, {"dig", "walk 0 45", "dig"});
      CHECK(contains(plain.line("walk 0 45"), "at (0,8.5,45)"));
    }};

const Test under_leaves{
    "who can't get at a log that lies under leaves reads which of them to dig, and then gets it", [] {
      Plain plain;
      fill({-4, 9, 3}, {4, 9, 11}, stone);
      fill({-4, 11, 3}, {4, 12, 11}, "kyr_core:spruceleaves");
      give_or_drop({}, {0, 10, 5}, ItemStack("kyr_core:sprucetree"));
      CHECK(contains(plain.line("walk wood"), "; dig (0,11,3) takes away the leaves before it"));
      type_lines(plain, {"dig 0 11 3", "walk wood", "dig 0 11 4", "walk wood"});
      CHECK(plain.anna.player().inventory().contains("main", ItemStack("kyr_core:sprucetree")));
    }};

const Test ore_in_niche{
    "ore is dug from where the hand gets to it, and one goes on from what stands behind glass", [] {
      constexpr Name coal = "kyr_core:stone_with_coal";
      Plain plain;
      plain.line("give kyr_tools:pick_iron");
      fill({8, 9, 7}, {13, 11, 11}, stone);
      fill({9, 9, 11}, {9, 11, 11}, air);   // from here it would show between two corners that touch
      fill({11, 9, 10}, {11, 9, 11}, air);  // a niche beside it, too low to stand in
      set_node({10, 9, 10}, {coal});
      plain.anna.go({11, 8.5, 16});
      CHECK(contains(plain.line("dig coal"), "dug Coal Ore at (10,9,10)"));

      plain.start();
      fill({2, 9, 2}, {8, 13, 8}, "kyr_core:glass");
      for (const Pos ore : {Pos{5, 10, 5}, Pos{-12, 9, 5}}) set_node(ore, {coal});
      CHECK(contains(plain.line("dig coal"), "dug Coal Ore at (-12,9,5)"));
      const Vec here = plain.anna.player().pos();
      CHECK(contains(plain.line("dig coal"), "still out of reach: Coal Ore at (5,10,5)"));
      CHECK(distance(plain.anna.player().pos(), here) < 1);
    }};

const Test names{
    "names are whole words, and the one that the held thing can act on comes first", [] {
      Plain plain;
      type_lines(plain,
          {"set 0 8 2 kyr_farming:soil_wet", "set 0 9 2 kyr_farming:wheat_6", "set 1 8 3 kyr_farming:soil_wet",
              "set 1 8 2 air", "set 0 8 3 kyr_farming:soil_wet", "set 0 9 3 kyr_farming:wheat"});
      CHECK(contains(plain.line("aim mature wheat"), "Mature Wheat Plant at (0,9,3)"));
      plain.line("give \"kyr_farming:wheat_seeds 5\"");
      CHECK(contains(plain.line("aim farmland"), "at (1,8,3) from above"));
      CHECK(contains(plain.line("place"), "at (1,9,3)"));
      SAME(plain.line("aim ature wheat"),
          "can't: no ature wheat can be seen from here; did you mean Mature Wheat Plant?");
      plain.line("set 3 9 3 kyr_villages:stonebrickcarved");
      SAME(plain.line("aim villager"), "can't: no villager can be seen from here");
      plain.line("set 2 9 0 kyr_mushrooms:mushroom_red");
      SAME(plain.line("aim bed"), "can't: no bed can be seen from here");
    }};

const Test feeding{
    "who feeds animals by name goes on to the hungry one", [] {
      for (const auto& [line, times] : {std::pair("aim cow", 10), std::pair("walk cow", 2)}) {
        Plain plain;
        fill({-2, 9, 1}, {2, 9, 1}, "kyr_core:glass");
        fill({-2, 9, 4}, {2, 9, 4}, "kyr_core:glass");
        fill({0, 9, 2}, {0, 9, 3}, "kyr_core:glass");
        for (const double x : {-1, 1}) add_entity({x, 8.5, 2.5}, "mobs_yrm:cow");
        plain.anna.go({0, 9.5, 2.5}).wait(0.2);
        plain.line("give \"kyr_farming:wheat_item 5\"");
        std::set<std::uint64_t> fed;
        for (int i = 0; i < times; ++i) {
          plain.line(line);
          fed.insert(plain.anna.target().object_id);
          plain.line("place");
        }
        SAME(fed.size(), 2u);
      }
    }};

const Test fishing_by_name{
    "who holds a rod and aims at water throws the bobber into it, and not onto the land before a farther pond", [] {
      Plain plain;
      fill({-1, 8, 2}, {1, 8, 7}, "kyr_core:water_source");
      fill({8, 8, -1}, {9, 8, 1}, "kyr_core:water_source");
      type_lines(plain, {"give kyr_fishing:fishing_rod", "aim water", "place", "wait 3 0.1"});
      const std::string near = plain.line("objects 16");
      CHECK(contains(near, "kyr_fishing:bobber_entity"));
    }};

const Test small_pond{
    "the bobber of who aims at water falls into a small pond some way off, and into a hole of one node", [] {
      for (const auto& [from, to] :
          {std::pair(Pos{-1, 8, 6}, Pos{1, 8, 8}), {{-1, 8, 12}, {1, 8, 13}}, {{0, 8, 3}, {0, 8, 3}}}) {
        Plain plain;
        fill(from, to, "kyr_core:water_source");
        type_lines(plain, {"give kyr_fishing:fishing_rod", "aim water", "place", "wait 3 0.1"});
        const std::string near = plain.line("objects 16");
        SAME(contains(near, "kyr_fishing:bobber_entity") ? "" : near, "");
      }
    }};

const Test own_fishing_hole{
    "who has dug a hole in the ice to fish throws the bobber into it, and not over the ice at a larger one", [] {
      Plain plain;
      fill({-4, 8, -4}, {4, 8, 12}, "kyr_core:ice");
      fill({2, 8, 1}, {3, 8, 2}, "kyr_core:water_source");
      fill({-2, 8, 6}, {2, 8, 12}, "kyr_core:water_source");
      type_lines(plain, {"give kyr_fishing:fishing_rod", "aim water", "place", "wait 3 0.1"});
      const std::string near = plain.line("objects 16");
      SAME(contains(near, "kyr_fishing:bobber_entity") ? "" : near, "");
    }};

const Test aim_below{
    "who has looked at the ground below their feet walks on the way they went", [] {
      Plain plain;
      type_lines(plain, {"set 3 9 12 kyr_flowers:poppy", "walk poppy", "walk 3", "aim grass"});
      CHECK(contains(plain.line("walk 2"), "at (3,8.5,16), facing 0 (north)"));
    }};

const Test sight{
    "one sees past grass and through glass, but not through walls, and no one who is invisible", [] {
      Plain plain;
      plain.anna.say("/spawn_mob pig");
      plain.anna.go(0, -6).turn(0, 0);
      const auto sees = [&] { return contains(plain.line("look"), "Pig, 6 ahead"); };
      const struct {
        Name before;
        bool sees;
      } rows[] = {{"kyr_flowers:tallgrass", true}, {"kyr_core:glass", true}, {stone, false}};
      for (const auto& row : rows) {
        fill({-1, 9, -2}, {1, 10, -2}, row.before);
        SAME(cat(row.before, " ", sees()), cat(row.before, " ", row.sees));
      }
      fill({-1, 9, -2}, {1, 10, -2}, air);

      set_node({0, 9, -4}, {stone});
      set_node({0, 10, -4}, {stone});
      set_node({0, 10, -3}, {"kyr_core:goldblock"});
      SAME(plain.line("aim 0 10 -3"), "can't: (0,10,-3) lies behind Stone");

      Hand bert(plain.game, "bert");
      bert.go(20, 0).holds("kyr_potions:invisibility").turn(0, -80);
      plain.anna.go(20, -4).turn(0, 0);
      CHECK(contains(plain.line("look"), "bert, "));
      bert.place(2);
      CHECK(!contains(plain.line("look"), "bert"));
    }};

const Test at_one_place{
    "who walks to a place where a friend stands stops beside them, and doesn't push them to the edge", [] {
      Plain plain;
      fill({0, 29, -9}, {0, 29, 0}, "kyr_core:stone");
      type_lines(plain, {"go 0 30 -9", "walk 0 0", "join ben", "go 0 30 -9", "wait 0.5"});
      CHECK(plain.line("walk 0 0").ends_with("; anna stands there"));
      plain.line("wait 5");
      SAME(std::lround(10 * find_player("anna").pos().z), 0);
    }};

const Test on_a_bed{
    "who walks to a friend on a bed stops beside it, and from its edge walks away again", [] {
      Plain plain;
      set_node({0, 9, 5}, {"kyr_beds:bed_red_top"});
      type_lines(plain, {"walk 0 9 5", "join ben", "go 0 -2", "wait 0.5"});
      CHECK(plain.line("walk 0 9 5").ends_with("; anna stands there"));
      type_lines(plain, {"go 0 9.1 4.4", "wait 0.5"});
      CHECK(plain.line("walk 2 -3").starts_with("at (2,8.5,-3)"));
    }};

const Test narrow_shaft{
    "in a narrow shaft the ground is looked for on all sides", [] {
      Plain plain;
      fill({-2, 9, -1}, {1, 11, 1}, stone);
      fill({-1, 9, 0}, {0, 11, 0}, air);
      type_lines(plain, {"give kyr_core:cobble", "turn south", "aim ground", "place"});
      SAME(node_name({-1, 9, 0}), "kyr_core:cobble");
    }};

const Test behind_leaves{
    "who can't get up to a bush for the leaves around it reaches past them, or is told so", [] {
      Plain plain;
      fill({-1, 9, 5}, {1, 10, 7}, "kyr_core:leaves");
      set_node({0, 9, 5}, {air});
      set_node({0, 9, 6}, {"kyr_farming:sweet_berry_bush_3"});
      CHECK(contains(plain.line("walk berry"), "aims at Sweet Berry Bush"));

      plain.line("go 0 0");
      fill({-1, 9, 3}, {1, 10, 4}, "kyr_core:leaves");
      fill({0, 9, 3}, {0, 9, 4}, air);  // through which one sees it only from far away
      const std::string walk = plain.line("walk berry");
      SAME(contains(walk, "still out of reach: Sweet Berry Bush") && walk.ends_with("Leaves") ? "" : walk, "");
    }};

const Test hanging_wood{
    "whose nearest wood hangs out of reach goes on to the next tree", [] {
      Plain plain;
      fill({3, 8, -6}, {15, 8, 6}, lava);
      set_node({9, 10, 0}, {"kyr_core:tree"});
      fill({-14, 9, 0}, {-14, 11, 0}, "kyr_core:tree");
      CHECK(contains(plain.line("dig wood"), "dug Oak Wood at (-14,"));
    }};

const Test snow_field{
    "who stands on blocks of snow digs them, also while thin snow lies around", [] {
      Plain plain;
      fill({-6, 8, -6}, {6, 8, 6}, "kyr_core:snowblock");
      fill({-6, 9, 2}, {6, 9, 6}, "kyr_core:snow");
      plain.line("give kyr_tools:shovel_iron");
      for (int i = 0; i < 3; ++i) CHECK(contains(plain.line("dig snow"), "dug Snow"));
    }};

const Test frames{
    "frames side by side hang on the wall, and not on each other", [] {
      Plain plain;
      fill({-3, 9, 3}, {3, 12, 3}, stone);
      plain.line("give \"kyr_itemframes:item_frame 2\"");
      type_lines(plain, {"place item frame -1 10 2", "place item frame 0 10 2", "dig -1 10 2", "wait 1"});
      SAME(node_name({0, 10, 2}), "kyr_itemframes:item_frame");
    }};

const Test window{
    "nobody builds through a closed window, whatever grows or lies outside", [] {
      for (const Name outside : {air, Name("kyr_flowers:tallgrass"), Name("kyr_core:snow")}) {
        Plain plain;
        fill({-4, 9, 2}, {4, 13, 2}, "kyr_core:glass");
        set_node({0, 9, 4}, {outside});
        plain.line("give kyr_core:cobble");
        SAME(plain.line("place cobblestone 0 9 4"), "can't: (0,9,4) lies behind Glass");
      }
    }};

const Test building{
    "held keys dig and build, and one line builds or digs between two corners", [] {
      Plain plain;
      plain.line("give kyr_tools:pick_iron");
      fill({0, 9, 2}, {0, 10, 4}, stone);
      plain.line("keys dig");
      SAME(plain.line("walk 6").substr(0, 12), "at (0,8.5,6)");
      plain.line("keys");

      plain.start();
      type_lines(plain, {"give \"kyr_core:cobble 64\"", "slot 2", "turn down 90", "keys jump place", "wait 5", "keys"});
      plain.anna.wait(1);
      CHECK(plain.anna.player().pos().y > 12);

      plain.anna.go(-20, 0);
      set_node({-20, 9, 0}, {"kyr_core:snow"});  // it gives way
      type_lines(plain, {"turn down 90", "keys jump place", "wait 5", "keys"});
      CHECK(plain.anna.player().pos().y > 12);

      plain.anna.go(-24, 0);  // a line for each block
      type_lines(plain, {"turn down 90", "keys jump", "place", "place", "place", "place", "keys"});
      SAME(node_name({-24, 12, 0}), "kyr_core:cobble");

      plain.anna.go(20, 0);
      SAME(plain.line("place 18 9 3 22 11 3"), "placed 15 Cobblestone");
      plain.line("slot 1");
      CHECK(contains(plain.line("dig 19 9 3 21 10 3"), "dug 6 Cobblestone in "));
      SAME(plain.line("dig 20 9 9"), "can't: there is nothing to dig");

      plain.anna.go({30.3, 8.5, 0.2});
      plain.line("walk 3");
      plain.line("turn down 90");
      for (int i = 0; i < 3; ++i) plain.line("dig");
      plain.anna.wait(1);
      SAME(plain.anna.player().pos().y, 5.5);
    }};

const Test closing_gate{
    "whose gate closes before they are through stays there, and doesn't set out on the long way round", [] {
      Plain plain;
      constexpr Name torch = "corvels_torch:corvel_torch_on_wall", piston = "corvels_pistons:piston_up_normal_off";
      fill({-20, 9, 8}, {20, 11, 8}, stone);
      for (const int x : {-20, 20}) fill({x, 9, -14}, {x, 11, 7}, stone);
      fill({0, 9, 8}, {0, 10, 8}, air);
      for (const Pos free : {Pos{1, 8, 8}, Pos{2, 9, 8}}) set_node(free, {air});
      set_node({0, 8, 8}, {piston});
      set_node({1, 8, 8}, {torch, 2});
      corvel::on_placenode({1, 8, 8}, {torch, 2});
      plain.anna.go(2, 5).wait(4);
      type_lines(plain, {"give corvels_button:button_wood_off", "place oak button 2 9 8"});
      const auto set_out = [&](const char* wait, const char* walk) {
        plain.anna.go(1, 6).wait(2);
        type_lines(plain, {"aim button", "place", wait});
        return plain.line(walk);
      };
      for (const char* walk : {"walk 0 20", "walk 0 9 20"}) {
        CHECK(contains(set_out("wait 1.3", walk), "the only way there is about"));
        CHECK(plain.anna.player().pos().z < 8);
        CHECK(contains(set_out("wait 0.2", walk), "at (0,8.5,20)"));
      }
    }};

const Test sunken_ship{
    "who has come up against the ceiling of a sunken ship dives again and finds the way out", [] {
      Plain plain;
      constexpr Name water = "kyr_core:water_source";
      fill({-5, 9, -5}, {9, 17, 5}, stone);
      fill({-4, 10, -4}, {8, 17, 4}, water);
      fill({-2, 10, -2}, {2, 15, 2}, "kyr_core:wood");
      fill({-1, 10, -1}, {1, 14, 1}, water);
      fill({2, 10, 0}, {2, 11, 0}, water);
      plain.anna.go({-1, 9.5, 0});
      type_lines(plain, {"keys jump", "wait 2", "keys"});
      CHECK(plain.anna.player().pos().y > 12);
      const std::string told = plain.line("walk 6 17 0");
      if (!contains(told, "at (6,17")) SAME(told, "");
    }};

const Test friend_at_rest{
    "whoever comes from afar goes round a friend, also when they would have rested where that one stands", [] {
      Plain plain;
      Hand ben(plain.game, "ben");
      fill({-32, 9, 28}, {47, 9, 47}, stone);
      ben.go({0, 9.5, 28}).wait(0.2);
      plain.anna.go(0, -32).wait(0.2);
      SAME(plain.line("walk 0 46"), "at (0,9.5,46), facing 0 (north)");
    }};

const Test house_on_slope{
    "who names a place on the land below their house goes down to it, and not along the wall above it", [] {
      Plain plain;
      fill({-3, 9, -3}, {3, 12, 3}, stone);
      fill({-3, 16, -3}, {3, 16, 3}, stone);
      fill({4, 9, 3}, {33, 12, 3}, stone);
      for (int i = 1; i <= 4; ++i) fill({3 + i, 9, 0}, {3 + i, 13 - i, 0}, stone);
      plain.anna.go({0, 12.5, 0}).wait(0.2);
      SAME(plain.line("walk 35 0"), "at (35,8.5,0), facing 270 (east)");
    }};

const Test ladder_on_stairs{
    "whose stairs have a step that is too high reads that a ladder helps, as a block only moves the gap", [] {
      Plain plain;
      for (const Pos top : {Pos{1, 9, 0}, Pos{2, 10, 0}, Pos{3, 12, 0}, Pos{4, 13, 0}, Pos{5, 13, 0}})
        fill({top.x, 9, 0}, top, stone);
      plain.anna.go(0, 0).wait(0.2);
      CHECK(contains(plain.line("walk 5 14 0"), "place a ladder before it, at (2,11,0)"));
      plain.line("give kyr_core:ladder");
      plain.line("place ladder 2 11 0");
      SAME(plain.line("walk 5 14 0"), "at (5,13.5,0), facing 270 (east)");
    }};

const Test portal_above_floor{
    "who names the place of a portal that stands a step above the floor steps up into it, also from soul sand", [] {
      for (const char* ground : {"kyr_nether:netherrack", "kyr_nether:soul_sand"}) {
        Plain plain;
        const int floor = -29000;
        plain.anna.go({0, floor + 0.5, 0}).wait(1);
        fill({-9, floor - 3, -9}, {9, floor + 12, 9}, ground);
        fill({-6, floor, -6}, {6, floor + 6, 6}, air);
        fill({-1, floor, 3}, {2, floor + 4, 3}, "kyr_core:obsidian");
        fill({0, floor + 1, 3}, {1, floor + 3, 3}, air);
        fill({0, floor + 1, 3}, {1, floor + 3, 3}, "kyr_portals:portal");
        plain.anna.go({0, floor - 0.5, 1}).wait(0.2);
        const std::string told = plain.line("walk 0 3");
        SAME(node_name(node_at(plain.anna.player().pos() + Vec{0, 0.1, 0})) == "kyr_portals:portal" ? "" : told, "");
      }
    }};

const Test low_step{
    "who can't step up for a block over their head reads of that, and not of the drop beside it", [] {
      Plain plain;
      const int floor = -29000;
      constexpr Name netherrack = "kyr_nether:netherrack";
      plain.anna.go({0, floor + 0.5, 0}).wait(0.2);
      fill({-5, floor - 9, -5}, {5, floor + 5, 5}, air);
      for (const Pos pos : {Pos{0, -1, 0}, Pos{0, 2, 0}, Pos{0, 0, -1}, Pos{-1, 0, -1}, Pos{-2, 0, -1}})
        set_node(pos.above(floor), {netherrack});
      plain.anna.go({0, floor - 0.5, 0}).wait(0.2);
      const std::string told = plain.line("walk -1 -1");
      SAME(contains(told, cat("Netherrack at (0,", floor + 2, ",0) is in the way")) ? "" : told, "");
      plain.anna.holds("kyr_tools:pick_iron").line(cat("dig 0 ", floor + 2, " 0"));
      const std::string up = plain.line("walk -1 -1");
      SAME(node_at(plain.anna.player().pos() + Vec{0, 0.1, 0}) == Pos{-1, floor + 1, -1} ? "" : up, "");
    }};

const Test low_way_off_sand{
    "who stands on soul sand before a passage too low for them reads which block is in its "
    "way, also of what lies there",
    [] {
      Plain plain;
      fill({-3, 6, -3}, {3, 12, 5}, stone);
      fill({0, 9, 0}, {0, 10, 0}, air);
      fill({0, 8, 1}, {0, 9, 1}, air);
      fill({0, 8, 2}, {0, 10, 2}, air);
      set_node({0, 8, 0}, {"kyr_nether:soul_sand"});
      add_item({0, 8, 2}, ItemStack("kyr_core:gold_nugget"));
      plain.anna.go({0, 8.5, 0}).wait(0.5);
      for (const char* line : {"walk 0 8 1", "walk gold nugget"}) {
        const std::string told = plain.line(line);
        SAME(contains(told, "(0,10,1) is in the way") || contains(told, "dig 0 10 1 first") ? "" : told, "");
      }
    }};

const Test past_portal{
    "who goes to a place behind a lit portal, and has no other way, passes through it and stays in this world", [] {
      Plain plain;
      fill({-3, 9, -3}, {4, 13, 6}, "kyr_core:obsidian");
      fill({-2, 9, -2}, {3, 13, 5}, air);
      fill({-1, 8, 6}, {2, 8, 6}, "kyr_core:obsidian");
      fill({0, 9, 6}, {1, 11, 6}, air);
      plain.anna.go(0, 3).holds("kyr_fire:flint_and_steel").aim({0, 8, 6}, {0, 1, 0}).place();
      SAME(node_name({1, 11, 6}), "kyr_portals:portal");
      for (const char* there : {"9", "3"}) {
        SAME(plain.line(cat("walk 0 ", there)).substr(0, 12), cat("at (0,8.5,", there, ")"));
        plain.anna.wait(4);
        SAME(std::round(plain.anna.player().pos().z), std::stod(there));
      }
    }};

const Test soul_sand_stairs{
    "whose stairs of soul sand have a step that is too high reads of a block, as no ladder holds there", [] {
      Plain plain;
      for (const Pos top : {Pos{1, 9, 0}, Pos{2, 10, 0}, Pos{3, 11, 0}, Pos{4, 13, 0}, Pos{5, 13, 0}})
        fill({top.x, 9, 0}, top, "kyr_nether:soul_sand");
      plain.anna.go(0, 0).wait(0.2);
      const std::string told = plain.line("walk 5 14 0");
      SAME(contains(told, "place a block before it, at (3,12,0): turn down 90, and keys jump place builds") ? "" : told,
          "");
      type_lines(plain, {"give kyr_core:cobble", "turn down 90", "keys jump place", "wait 0.8", "keys"});
      SAME(plain.line("walk 5 14 0"), "at (5,13.4,0), facing 270 (east)");
    }};

const Test plug_in_tunnel{
    "who holds the dig key digs through a stone in their tunnel, and isn't led round it", [] {
      Plain plain;
      fill({-3, -20, -3}, {43, 7, 13}, stone);
      for (const int z : {0, 10}) fill({0, -10, z}, {40, -9, z}, air);
      for (const int x : {0, 40}) fill({x, -10, 1}, {x, -9, 9}, air);  // the way round
      fill({5, -10, 0}, {5, -9, 0}, "kyr_core:cobble");
      plain.anna.go({0, -10.5, 0}).holds("kyr_tools:pick_diamond").wait(0.2);
      plain.line("keys dig");
      CHECK(plain.line("walk 9 -10 0").starts_with("at (9,-10.5,0)"));
    }};

const Test ladder_in_floor_of_hall{
    "who is short of air in a flooded hall gets down their ladder in its floor, below the first rung of which one "
    "breathes",
    [] {
      for (const char* line : {"walk 0 10 0", "wait 60"}) {
        Plain plain;
        fill({-6, 9, -6}, {6, 24, 6}, stone);
        fill({-5, 14, -5}, {5, 19, 5}, "kyr_core:water_source");
        for (int y = 9; y <= 13; ++y) set_node({0, y, 0}, {"kyr_core:ladder", 2});
        plain.anna.go({0, 17.5, 0});
        plain.line("give kyr_tools:pick_iron");
        plain.line("wait 9");  // until half of the breath is left
        plain.line(line);
        plain.line("wait 3");
        SAME(values(line, plain.health(), plain.anna.player().pos().y < 13), values(line, 20, true));
      }
    }};

const Test beside_portal{
    "who hurries round the portal to the End in their room doesn't run into it", [] {
      Plain plain;
      fill({-4, 8, 0}, {-2, 8, 2}, "kyr_portals:portal_end");
      fill({0, 9, 1}, {0, 9, 2}, "kyr_beds:bed_white_bottom");
      plain.line("say /effect swiftness 60 3");
      CHECK(plain.line("walk -1 9 4").starts_with("at (-1,8.5,4)"));
    }};

const Test magma_overhead{
    "who climbs a step under a magma block isn't kept from it: that burns feet only", [] {
      Plain plain;
      fill({0, 9, 2}, {0, 9, 2}, stone);
      fill({0, 12, 0}, {0, 12, 1}, "kyr_nether:magma");
      CHECK(plain.line("walk 0 10 2").starts_with("at (0,9.5,2)"));
    }};

const Test pillar_below_vines{
    "who builds under hanging vines that they can't reach, as the walk has told them, climbs those to the ledge", [] {
      Plain plain;
      fill({-9, 9, 3}, {9, 13, 9}, stone);
      fill({-9, 9, 1}, {-1, 13, 2}, stone);
      fill({1, 9, 1}, {9, 13, 2}, stone);
      fill({-9, 9, -3}, {9, 13, -3}, stone);
      set_node({0, 17, 2}, {stone});
      for (int y = 16; y >= 11; --y) set_node({0, y, 2}, {"kyr_crimson:weeping_vines"});
      plain.anna.holds({"kyr_core:cobble", 9}).wait(0.2);
      CHECK(contains(plain.line("walk 0 14 6"), "turn down 90, and keys jump place builds under you"));
      type_lines(plain, {"turn down 90", "keys jump place", "wait 1.4", "keys"});
      SAME(plain.line("walk 0 14 6"), "at (0,13.5,6), facing 0 (north)");
    }};

const Test begun_pillar{
    "who has built one of the two blocks before a ledge is told of the other, and not of a ladder", [] {
      Plain plain;
      fill({3, 9, -9}, {9, 11, 9}, stone);
      plain.anna.holds("kyr_core:cobble").wait(0.2);
      CHECK(contains(plain.line("walk 5 12 0"), "place 2 blocks before it, at (2,9,0)"));
      type_lines(plain, {"turn down 90", "keys jump place", "wait 0.8", "keys"});
      SAME(plain.anna.player().pos().y, 9.5);
      CHECK(contains(plain.line("walk 5 12 0"), "place a block before it, at (2,10,0)"));
    }};

const Test edge_after_sneaking{
    "who has sneaked to the very edge, as of their bridge, doesn't walk over it", [] {
      Plain plain;
      fill({0, 9, 0}, {0, 17, 0}, stone);
      for (int steps = 3; steps <= 6; ++steps) {
        plain.anna.go({0, 17.5, 0}).wait(0.3);
        plain.line("turn west");
        for (int i = 0; i < steps; ++i) type_lines(plain, {"keys sneak up", "wait 0.1", "keys"});
        CHECK(contains(plain.line("walk 10"), "stopped by a deep drop"));
        SAME(plain.anna.player().pos().y, 17.5);
      }
    }};

}  // namespace
}  // namespace tarnwick
