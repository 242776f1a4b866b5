#include "kyr_burning/kyr_burning.h"
#include "engine/base/settings.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "mobs_yrm/parts.h"

namespace tarnwick::mobs_yrm {
namespace {

constexpr double ground = 8.5, one_up = 9.5;

struct Pasture {
  Game game{"tarnwick"};
  Hand anna{game, "anna"};
  Object cow;
  Pasture() : cow((force_node({3, 9, 3}), add_entity({3, ground, 3}, "mobs_yrm:cow"))) {}
  void lure(Vec to, double seconds, Name food = "kyr_farming:wheat_item") { anna.go(to).holds(food).wait(seconds); }
  // Out of an egg that she places on the ground before her. It is hers, unless she sneaks.
  Object hatch(const char* kind, double yaw = 0, bool is_wild = false) {
    const Name name = cat("mobs_yrm:", kind);
    if (is_wild) anna.keys({Key::sneak});
    anna.holds(name).turn(yaw, 60).place();
    anna.keys({});
    Object hatched;
    for (const Object object : objects_near(anna.player().pos(), 4))
      if (object.is(name) && (!hatched || object.id() > hatched.id())) hatched = object;
    CHECK(hatched);
    return hatched;
  }
  void shoot_husk() {
    anna.holds("kyr_bows:bow").give({"kyr_bows:arrow", 1});
    for (const char* line : {"aim husk", "place 0.5"}) anna.line(line);
  }
  std::vector<Object> three_dogs() { return {hatch("wolf", 0), hatch("wolf", 120), hatch("wolf", 240)}; }
};

const Test steps{
    "a cow follows wheat up a step of the land, and down again", [] {
      Pasture pasture;
      for (int x = -2; x <= 8; ++x)
        for (int z = 6; z <= 12; ++z) set_node({x, 9, z}, {"kyr_core:dirt_with_grass"});
      pasture.lure({3, one_up, 11}, 12);
      CHECK(pasture.cow.pos().y > one_up - 0.1);
      pasture.lure({3, ground, 2}, 12);
      CHECK(pasture.cow.pos().y < ground + 0.1);
    }};

const Test cliffs{
    "animals that follow food, and pets, don't fall to their death from a cliff", [] {
      for (const char* kind : {"cow", "sheep", "horse", "llama", "cat"}) {
        Pasture pasture;
        pasture.cow.remove();
        force_node({3, 24, 3});
        for (int x = 0; x <= 7; ++x)
          for (int z = 0; z <= 7; ++z) set_node({x, 24, z}, {"kyr_core:stone"});
        pasture.anna.go({2, 24.5, 2});
        const Object animal = pasture.hatch(kind, 0, kind != std::string_view("cat"));
        const double health = kyr_mobs::mob_of(animal)->health;
        pasture.lure({11, ground, 3}, 10);
        const kyr_mobs::Mob* after = kyr_mobs::mob_of(animal);
        SAME(cat(kind, !after ? " died" : after->health < health ? " fell" : ""), kind);
      }
    }};

const Test overgrown{
    "animals that follow food, and pets, don't take the vines on a cliff for ground", [] {
      for (const char* kind : {"cow", "wolf", "cat"}) {
        Pasture pasture;
        pasture.cow.remove();
        force_node({3, 24, 3});
        for (int z = 0; z <= 7; ++z) {
          for (int x = 0; x <= 7; ++x) set_node({x, 24, z}, {"kyr_core:stone"});
          for (int y = 24; y > 20; --y) set_node({8, y, z}, {"kyr_core:vine", 3});
        }
        pasture.anna.go({2, 24.5, 2});
        const Object animal = pasture.hatch(kind);
        pasture.lure({14, 24.5, 3}, 0);
        set_node({14, 24, 3}, {"kyr_core:stone"});
        pasture.anna.go({14, 24.5, 3});
        double lowest = animal.pos().y;
        for (int i = 0; i < 100 && animal; ++i) {
          pasture.anna.wait(0.1);
          lowest = std::min(lowest, animal ? animal.pos().y : 0);
        }
        SAME(cat(kind, lowest < 24 ? " fell" : ""), kind);
      }
    }};

const Test house_with_shaft{
    "dogs that wait in a house don't fall down its ladder shaft, nor through an open trapdoor", [] {
      for (const Node& on_wall : {Node{"kyr_core:ladder", 3}, Node{"kyr_doors:trapdoor_open", 1}}) {
        Pasture pasture;
        pasture.cow.remove();
        settings().set("active_block_range", 2);
        for (int x = -4; x <= 4; ++x)
          for (int z = -4; z <= 4; ++z)
            for (int y = 9; y <= 22; ++y) {
              const bool is_room = y > 20 && std::abs(x) < 4 && std::abs(z) < 4, is_shaft = x == 2 && z == 0 && y <= 20;
              force_node({x, y, z});
              set_node({x, y, z}, is_room ? Node{"air"} : is_shaft ? on_wall : Node{"kyr_core:stone"});
            }
        pasture.anna.go({-2, 20.5, -2}).wait(1);
        for (int i = 0; i < 3; ++i) pasture.anna.line("say /spawn_mob wolf:var<tamed=true>::var<owner=anna>:");
        pasture.anna.wait(900, 0.1);
        const std::vector<Object> near = objects_near({0, 20.5, 0}, 8);
        SAME(std::ranges::count_if(near, [](Object dog) { return dog.is("mobs_yrm:wolf") && dog.pos().y > 20; }), 3);
      }
    }};

const Test ledges{
    "llamas that are led down a mountain land on each ledge, and come down unhurt", [] {
      Pasture pasture;
      pasture.cow.remove();
      for (int x = -4; x < 8; ++x)
        for (int z = 0; z <= 6; ++z)
          for (int y = 9; y <= 17 - 2 * std::max(0, x - 3); ++y) set_node({x, y, z}, {"kyr_core:stone"});
      for (int z = 0; z <= 6; ++z) set_node({-4, 18, z}, {"kyr_core:stone"});  // none strolls off before it sees her
      double lost = 0;
      for (int i = 0; i < 3; ++i) {
        const Object llama = add_entity({-3, 17.5, 3}, "mobs_yrm:llama");
        const double health = kyr_mobs::mob_of(llama)->health;
        pasture.lure({2, 17.5, 3}, 2);
        pasture.anna.line("walk 12 3");
        pasture.anna.wait(6);
        CHECK(llama.pos().x > 8);
        lost += health - kyr_mobs::mob_of(llama)->health;
      }
      SAME(lost, 0);
    }};

const Test gap{
    "pets that run to their owner stop in time before a gap between them", [] {
      Pasture pasture;
      pasture.cow.remove();
      for (const int x : {3, 20}) force_node({x, 24, 3});
      for (int x = 0; x <= 20; ++x)
        for (int z = 0; z <= 7; ++z)
          if (x < 14 || x > 17) set_node({x, 24, z}, {"kyr_core:stone"});
      std::vector<Object> pets;
      for (const double x : {1, 2, 3, 4, 5}) {
        pasture.anna.go({x, 24.5, x});
        pets.push_back(pasture.hatch("wolf"));
      }
      pasture.anna.go({19, 24.5, 3}).wait(8);
      for (const Object pet : pets) CHECK(pet && pet.pos().y > 24);
    }};

const Test burning_bank{
    "pets don't leap over a ditch into the fire behind it", [] {
      Pasture pasture;
      pasture.cow.remove();
      for (const int x : {3, 20}) force_node({x, 24, 3});
      for (int x = 0; x <= 28; ++x)
        for (int z = 0; z <= 7; ++z) {
          if (x != 10) set_node({x, 24, z}, {"kyr_nether:netherrack"});
          if (x >= 13 && x <= 18) set_node({x, 25, z}, {"kyr_fire:eternal_fire"});
        }
      std::vector<Object> pets;
      for (const double z : {1, 2, 3, 4, 5}) {
        pasture.anna.go({z / 2, 24.5, z});
        pets.push_back(pasture.hatch("wolf"));
      }
      pasture.anna.go({22, 24.5, 3}).wait(12);
      for (const Object pet : pets) SAME(pet ? kyr_burning::is_burning(pet) : true, false);
    }};

// None of them is hurt on so many ways there and back.
void walk_three_dogs(Pasture& pasture, Vec start, int times, std::initializer_list<const char*> there_and_back) {
  pasture.anna.go(start - Vec{0, 0.5, 0}).wait(1);
  const std::vector<Object> dogs = pasture.three_dogs();
  for (int i = 0; i < times; ++i)
    for (const char* line : there_and_back) pasture.anna.line(line);
  for (const Object dog : dogs) SAME(dog ? kyr_mobs::mob_of(dog)->health : 0, 10);
}

const Test lava_cave{
    "dogs that follow their owner through a cave, along the steep shore of its lake of lava, don't get into that", [] {
      Pasture pasture;
      pasture.cow.remove();
      settings().set("active_block_range", 3);
      // L: lava, a figure: the height of the ground, #: rock
      constexpr std::string_view cave[] = {
          "012235#############",
          "L01234#############",
          "L011235############",
          "LL01234############",
          "LL001235###########",
          "LLL0123455#########",
          "LLLL0123458########",
          "LLLL01234588#######",
          "LLLLL01234588######",
          "LLLLLL01245688#####",
          "#L1000012345787####",
          "#22LLLL012346788#88",
          "##LLLLL012335678888",
          "###LLLLL01234567887",
          "###LLLLLL1124567877",
          "####LLLLL0123456766",
          "####LLLLLL113345666",
          "####LLLLLL013345666",
          "####LLLLLL012345666",
          "###LLLLLLL012345666",
          "###LLLLLLL01234566#",
          "###LLLLLL01233456##",
          "###LLLLL01223456###",
          "###LLLL0123456#####",
      };
      for (const int x : {3, 18})
        for (const int z : {3, 18}) force_node({x, 24, z});
      for (int z = 0; z < 24; ++z)
        for (int x = 0; x < 19; ++x) {
          const char c = cave[z][x];
          const int top = c == 'L' ? 24 : c == '#' ? 34 : 24 + c - '0';
          for (int y = 23; y <= top; ++y) set_node({x, y, z}, {c == 'L' ? "kyr_core:lava_source" : "kyr_core:stone"});
        }
      walk_three_dogs(pasture, {3, 28, 1}, 15, {"walk 13 28 21", "walk 4 28 0"});
    }};

const Test burning_valley{
    "dogs that follow their owner up and down among fires neither hop nor slide into those", [] {
      Pasture pasture;
      pasture.cow.remove();
      settings().set("active_block_range", 3);
      for (const int x : {3, 18}) force_node({x, 24, 3});
      for (int x = 0; x <= 28; ++x)
        for (int z = 0; z <= 12; ++z) {
          const int up = (x / 2 + z / 3) % 3;
          for (int y = 24; y <= 24 + up; ++y) set_node({x, y, z}, {"kyr_nether:soul_sand"});
          if (x > 2 && x < 26 && (x * 3 + z * 5) % 11 == 0) set_node({x, 25 + up, z}, {"kyr_blackstone:soul_fire"});
        }
      walk_three_dogs(pasture, {1, 28, 6}, 12, {"walk 27 26 6", "walk 1 26 6"});
    }};

const Test river{
    "a cow follows wheat through a river, and a cat its owner", [] {
      for (const char* kind : {"cow", "cat"}) {
        Pasture pasture;
        pasture.cow.remove();
        for (int x = 0; x <= 15; ++x)
          for (int z = 5; z <= 12; ++z)
            for (const int y : {6, 7, 8}) set_node({x, y, z}, {"kyr_core:water_source"});
        pasture.anna.go({8, ground, 2});
        const Object animal = pasture.hatch(kind, 0, kind != std::string_view("cat"));
        pasture.lure({8, ground, 14}, 15);
        SAME(cat(kind, animal.pos().z > 8 ? " comes" : " stays"), cat(kind, " comes"));
      }
    }};

const Test bank{
    "cows, sheep and llamas that are led through a lake get out over a bank two high", [] {
      for (const char* kind : {"cow", "sheep", "llama"}) {
        Pasture pasture;
        pasture.cow.remove();
        for (int x = -6; x <= 8; ++x)
          for (int z = -2; z <= 6; ++z) {
            set_node({x, 7, z}, {"kyr_core:water_source"});
            set_node({x, 6, z}, {"kyr_core:sand"});
            set_node({x, 8, z}, {"air"});
          }
        const Object animal = add_entity({1, 6.5, 2}, cat("mobs_yrm:", kind));
        pasture.lure({1, ground, 12}, 25);
        SAME(values(kind, animal.pos().y > ground - 0.1), values(kind, true));
      }
    }};

const Test pier{
    "animals that are called from a pier wait beside it, and don't drown below the planks", [] {
      Pasture pasture;
      for (int x = -9; x <= 9; ++x)
        for (int z = -9; z <= 9; ++z) {
          for (int y = 4; y <= 8; ++y) force_node({x, y, z}), set_node({x, y, z}, {"kyr_core:water_source"});
          if (std::abs(x) <= 2 && std::abs(z) <= 2) set_node({x, 9, z}, {"kyr_core:wood"});
        }
      pasture.cow.set_pos({6, 8, 6});
      pasture.lure({0, one_up, 0}, 40);
      CHECK(pasture.cow && kyr_mobs::mob_of(pasture.cow)->health == 10);
    }};

const Test stands_still{
    "who stands still and holds out food isn't pushed away by those who come for it", [] {
      for (const auto& [animal, food] :
          {std::pair("mobs_yrm:chicken", "kyr_farming:wheat_seeds"), {"mobs_yrm:rabbit", "kyr_farming:carrot_item"},
              {"mobs_yrm:wolf", "kyr_mobitems:bone"}, {"mobs_yrm:sheep", "kyr_farming:wheat_item"}}) {
        Pasture pasture;
        pasture.cow.remove();
        for (const double x : {1, 5}) add_entity({x, ground, 3}, animal);
        const Vec stand{3, ground, 8};
        pasture.anna.go(stand).holds({food}).wait(60);
        SAME(values(animal, distance(pasture.anna.player().pos(), stand) < 0.5), values(animal, true));
      }
    }};

const Test fences{
    "a fence holds a cow, whatever is held out to it", [] {
      Pasture pasture;
      for (int i = 0; i <= 4; ++i)
        for (const Pos post : {Pos{1 + i, 9, 1}, Pos{1 + i, 9, 5}, Pos{1, 9, 1 + i}, Pos{5, 9, 1 + i}})
          set_node(post, {"kyr_fences:fence"});
      for (const Vec outside : {Vec{3, ground, 8}, Vec{8, ground, 3}, Vec{3, ground, -2}}) {
        pasture.lure(outside, 10);
        const Vec pos = pasture.cow.pos();
        CHECK(pos.x > 1 && pos.x < 5 && pos.z > 1 && pos.z < 5);
      }
    }};

const Test hopping{
    "rabbits and chickens don't climb over the fence or wall of their pen onto the rocks behind it", [] {
      for (const auto& [animal, barrier] :
          {std::pair("mobs_yrm:rabbit", "kyr_fences:fence"), {"mobs_yrm:chicken", "kyr_walls:cobble"}}) {
        Pasture pasture;
        pasture.cow.remove();
        for (int x = 0; x <= 6; ++x)
          for (int z = 0; z <= 6; ++z) {
            const int inward = std::min({x, z, 6 - x, 6 - z});
            if (inward < 2) set_node({x, 9, z}, {inward ? Name(barrier) : Name("kyr_core:stone")});
          }
        std::vector<Object> herd;
        for (int i = 0; i < 12; ++i) herd.push_back(add_entity({2.0 + i % 3, ground, 2.0 + i % 4 / 2}, animal));
        pasture.anna.go({3, ground, -6}).wait(60);
        const auto outside = std::ranges::count_if(herd, [](Object o) {
          return std::abs(o.pos().x - 3) > 2 || std::abs(o.pos().z - 3) > 2;
        });
        SAME(values(animal, outside), values(animal, 0));
      }
    }};

const Test flooded{
    "a fence holds animals that float over their flooded pasture, also when they are called from outside", [] {
      struct Row {
        Name mob;
        const char* food;
        bool young;
      };
      for (const Row& row : {Row{"mobs_yrm:pig", "kyr_farming:carrot_item", false},
               Row{"mobs_yrm:chicken", "kyr_farming:wheat_seeds", false},
               Row{"mobs_yrm:chicken", "kyr_farming:wheat_seeds", true},
               Row{"mobs_yrm:cow", "kyr_farming:wheat_item", true}}) {
        Pasture pasture;
        pasture.cow.remove();
        for (int x = 0; x <= 8; ++x)
          for (int z = 0; z <= 8; ++z) {
            const bool is_edge = x == 0 || x == 8 || z == 0 || z == 8;
            set_node({x, 9, z}, {is_edge ? Name("kyr_fences:fence") : Name("kyr_core:water_source")});
          }
        std::vector<Object> herd;
        for (const double x : {2, 3, 5})
          for (const double z : {2, 3, 6})
            herd.push_back(
                row.young ? kyr_mobs::spawn_child({x, ground, z}, row.mob) : add_entity({x, ground, z}, row.mob));
        pasture.anna.go({4, ground, 10}).holds({row.food}).wait(40);
        const auto outside = std::ranges::count_if(herd, [](Object o) {
          return std::abs(o.pos().x - 4) > 4 || std::abs(o.pos().z - 4) > 4;
        });
        SAME(values(row.mob, row.young, outside), values(row.mob, row.young, 0));
      }
    }};

const Test hot{
    "who leads animals past a fire, magma, cacti or thorns finds them unhurt beside them", [] {
      struct Row {
        Name harm;
        Pos at;
        Name ground = "kyr_core:dirt_with_grass";
      };
      for (const Row& row : {Row{"kyr_campfires:campfire_lit", {3, 9, 8}}, Row{"kyr_nether:magma", {3, 8, 8}},
               Row{"kyr_fire:eternal_fire", {3, 9, 8}, "kyr_nether:netherrack"},
               Row{"kyr_core:cactus", {3, 9, 8}, "kyr_core:sand"}, Row{"kyr_farming:sweet_berry_bush_3", {3, 9, 8}}})
        for (const auto& [animal, food] :
            {std::pair("mobs_yrm:cow", "kyr_farming:wheat_item"), {"mobs_yrm:chicken", "kyr_farming:wheat_seeds"}}) {
          Pasture pasture;
          pasture.cow.remove();
          for (const int x : {-1, 0, 1}) {
            set_node(row.at + Pos{x, -1, 0}, {row.ground});
            set_node(row.at + Pos{x, 0, 0}, {row.harm});
          }
          const Object led = add_entity({3.1, ground, 3}, animal);
          const double health = kyr_mobs::mob_of(led)->health;
          pasture.anna.go({3, ground, 14}).holds({food}).wait(12);
          const kyr_mobs::Mob* mob = kyr_mobs::mob_of(led);
          SAME(values(row.harm, animal, mob && mob->health == health, mob && led.pos().z > 9),
              values(row.harm, animal, true, true));
        }
    }};

const Test too_hot{
    "an animal that has stepped on magma gets off it, also when its leader stands beside it", [] {
      for (const auto& [animal, food] :
          {std::pair("mobs_yrm:pig", "kyr_farming:carrot_item"), {"mobs_yrm:sheep", "kyr_farming:wheat_item"}}) {
        Pasture pasture;
        pasture.cow.remove();
        for (const int x : {2, 3, 4}) set_node({x, 8, 3}, {"kyr_nether:magma"});
        const Object led = add_entity({3, ground, 3}, animal);
        pasture.anna.go({3, ground, 4.5}).holds({food});
        pasture.anna.wait(20, 0.1);
        const bool is_off = led && node_name(node_at(led.pos()).below()) != "kyr_nether:magma";
        SAME(values(animal, is_off), values(animal, true));
      }
    }};

const Test pens{
    "the young ones stay in their pen when they are grown, also when somebody stands at its fence with food", [] {
      struct Row {
        Name mob;
        const char* food;
        Name floor = "kyr_core:dirt_with_grass";
      };
      for (const Row& row :
          {Row{"mobs_yrm:cow", "kyr_farming:wheat_item"}, Row{"mobs_yrm:chicken", "kyr_farming:wheat_seeds"},
              Row{"mobs_yrm:chicken", "kyr_farming:wheat_seeds", "kyr_hoppers:hopper"},
              Row{"mobs_yrm:rabbit", "kyr_farming:carrot_item"}, Row{"mobs_yrm:horse", "kyr_core:apple"}})
        for (const Vec at_fence : {Vec{3, ground, 6}, Vec{5.5, ground, 5.5}}) {
          Pasture pasture;
          pasture.cow.remove();
          for (int x = 2; x <= 4; ++x)
            for (int z = 2; z <= 4; ++z)
              if (x != 3 || z != 3) set_node({x, 9, z}, {"kyr_fences:fence"});
          set_node({3, 8, 3}, {row.floor});
          const Object young = kyr_mobs::spawn_child({3, ground, 3}, row.mob);
          kyr_mobs::mob_of(young)->hornytimer = 55;
          pasture.anna.go(at_fence).holds({row.food}).wait(15);
          SAME(values(row.mob, kyr_mobs::mob_of(young)->child), values(row.mob, false));
          const Vec pos = young.pos();
          CHECK(std::abs(pos.x - 3) < 0.9 && std::abs(pos.z - 3) < 0.9 && pos.y < ground + 0.1);
        }
    }};

const Test stable{
    "a calf that presses against the closed door of its stable is still inside when it has grown up", [] {
      Pasture pasture;
      pasture.cow.remove();
      Hand& anna = pasture.anna;
      for (int i = 1; i <= 5; ++i)
        for (const int y : {9, 10})
          for (const Pos wall : {Pos{i, y, 1}, {i, y, 5}, {1, y, i}, {5, y, i}}) set_node(wall, {"kyr_core:wood"});
      for (const int y : {9, 10}) set_node({3, y, 1}, {"air"});
      anna.go({3, ground, -1}).turn(0, 0).holds("kyr_doors:wooden_door").aim({3, 8, 1}, {0, 1, 0}).place();
      const Object young = kyr_mobs::spawn_child({3, ground, 2}, "mobs_yrm:cow");
      kyr_mobs::mob_of(young)->hornytimer = 50;
      anna.go({3, ground, -2}).holds("kyr_farming:wheat_item").wait(15);
      SAME(kyr_mobs::mob_of(young)->child, false);
      CHECK(young.pos().z > 1);
    }};

const Test among_bushes{
    "animals that roam among berry bushes and cacti go round them", [] {
      for (const char* animal : {"cow", "wolf", "sheep"}) {
        Pasture pasture;
        pasture.cow.remove();
        for (int i = 0; i <= 10; ++i)
          for (const Pos wall : {Pos{i, 9, 0}, {i, 9, 10}, {0, 9, i}, {10, 9, i}}) set_node(wall, {"kyr_fences:fence"});
        for (const Pos bush : {Pos{3, 9, 3}, {7, 9, 3}, {3, 9, 7}, {5, 9, 5}})
          set_node(bush, {"kyr_farming:sweet_berry_bush_3"});
        set_node({7, 9, 7}, {"kyr_core:cactus"});
        const Object object = add_entity({5, ground, 2}, cat("mobs_yrm:", animal));
        const double health = kyr_mobs::mob_of(object)->health;
        pasture.anna.go({13, ground, 5}).wait(240);
        const kyr_mobs::Mob* mob = kyr_mobs::mob_of(object);
        CHECK(mob && mob->health > health * 0.8);  // somebody may have pushed it
        CHECK(distance(object.pos(), {5, ground, 2}) > 0.5);
      }
    }};

const Test hedge{
    "a herd roams on both sides of a hedge of berry bushes and hardly bleeds, and a cow leaves a ring of them", [] {
      Pasture pasture;
      pasture.cow.remove();
      for (int i = 0; i <= 10; ++i)
        for (const Pos wall : {Pos{i, 9, 0}, {i, 9, 10}, {0, 9, i}, {10, 9, i}}) set_node(wall, {"kyr_fences:fence"});
      for (const int x : {1, 2, 3, 7, 8, 9}) set_node({x, 9, 5}, {"kyr_farming:sweet_berry_bush_3"});
      std::vector<Object> herd;
      for (const double x : {2, 5, 8}) herd.push_back(add_entity({x, ground, 2}, "mobs_yrm:cow"));
      pasture.anna.go({5, ground, 12}).wait(800);
      double health = 0;
      for (const Object cow : herd)
        if (const kyr_mobs::Mob* mob = kyr_mobs::mob_of(cow)) health += mob->health;
      CHECK(health > 16);  // of 30

      for (const int x : {-8, -7, -6, -5, -4})
        for (const int z : {4, 5, 6, 7, 8})
          if (std::abs(x + 6) == 2 || std::abs(z - 6) == 2) set_node({x, 9, z}, {"kyr_farming:sweet_berry_bush_3"});
      const Object cow = add_entity({-6, ground, 6}, "mobs_yrm:cow");
      const auto is_out = [cow] { return std::abs(cow.pos().x + 6) > 2.5 || std::abs(cow.pos().z - 6) > 2.5; };
      for (int i = 0; i < 600 && !is_out(); ++i) pasture.anna.go({-2, ground, 6}).wait(1);
      CHECK(is_out());
    }};

const Test island{
    "those who stroll about on an island in lava, many together, don't get into it", [] {
      for (const char* kind : {"cow", "zombified_piglin"})
        for (const int depth : {0, 1}) {  // of the lava below the shore
          Pasture pasture;
          pasture.cow.remove();
          force_node({7, 24, 7});
          for (int x = 0; x <= 15; ++x)
            for (int z = 0; z <= 15; ++z)
              for (int y = 20; y <= 24; ++y) {
                const bool is_land = x >= 3 && x <= 11 && z >= 3 && z <= 11;
                if (is_land) set_node({x, y, z}, {"kyr_core:stone"});
                else if (y <= 24 - depth) set_node({x, y, z}, {"kyr_core:lava_source"});
              }
          set_node({7, 29, 7}, {"kyr_core:glass"});
          pasture.anna.go({7, 29.5, 7});
          std::vector<Object> herd;
          for (const double x : {5, 7, 9})
            for (const double z : {6, 8}) herd.push_back(add_entity({x, 24.5, z}, cat("mobs_yrm:", kind)));
          int got_in = 0;
          for (int second = 0; second < 200; ++second) {
            pasture.anna.wait(1);
            got_in += std::ranges::any_of(herd, [](Object o) { return !o || o.pos().y < 24.3; });
          }
          SAME(values(kind, depth, got_in), values(kind, depth, 0));
        }
    }};

const Test bird{
    "a parrot follows its owner out of a high room by the doorway", [] {
      for (const int height : {3, 5}) {
        Pasture pasture;
        pasture.cow.remove();
        for (int x = 0; x <= 6; ++x)
          for (int z = 1; z <= 7; ++z)
            for (int y = 9; y <= 9 + height; ++y)
              if (y == 9 + height || x == 0 || x == 6 || z == 1 || z == 7) set_node({x, y, z}, {"kyr_core:wood"});
        for (const int y : {9, 10}) set_node({3, y, 1}, {"air"});
        pasture.anna.go({3, ground, 4});
        const Object parrot = pasture.hatch("parrot");
        pasture.anna.wait(10);
        for (int z = 3; z >= -8; --z) pasture.anna.go({3, ground, static_cast<double>(z)}).wait(0.3);
        pasture.anna.wait(4);
        SAME(values(height, parrot.pos().z < 1), values(height, true));
      }
    }};

const Test over_lava{
    "a parrot that has flown through vines on a bank goes on flying over the lava behind it", [] {
      constexpr int bank = 12, lake = 9;
      Pasture pasture;
      pasture.cow.remove();
      settings().set("active_block_range", 4);
      for (const int x : {-10, 0, 10, 20}) force_node({x, bank, 0});
      for (int z = -lake; z <= lake; ++z) {
        for (int x = 6; x <= 16; ++x) set_node({x, 8, z}, {"kyr_core:lava_source"});
        for (int x = -8; x <= 5; ++x) set_node({x, bank, z}, {"kyr_core:stone"});
        for (int x = 3; x <= 5; ++x)
          for (const int up : {1, 2}) set_node({x, bank + up, z}, {"kyr_crimson:twisting_vines"});
      }
      set_node({14, bank, 0}, {"kyr_core:stone"});
      pasture.anna.go({-4, bank + 0.5, 0});
      const Object parrot = pasture.hatch("parrot");
      double lowest = bank;
      for (const double x : {14, -4, 14, -4}) {
        pasture.anna.go({x, bank + 0.5, 0});
        for (int i = 0; i < 60 && parrot; ++i) {
          pasture.anna.wait(0.1);
          if (parrot) lowest = std::min(lowest, parrot.pos().y);
        }
      }
      SAME(values(parrot ? "flies" : "died", lowest < bank - 1), values("flies", false));
    }};

const Test dive{
    "pets wait at the surface while their owner dives deep, and don't drown", [] {
      constexpr int top = 44;
      for (const char* kind : {"parrot", "wolf", "cat"}) {
        Pasture pasture;
        pasture.cow.remove();
        settings().set("active_block_range", 4);
        for (int x = -5; x <= 5; ++x)
          for (int z = -5; z <= 5; ++z)
            for (int y = 9; y <= top + 2; ++y) {
              const int off = std::max(std::abs(x), std::abs(z));
              if (y <= top || off == 5) set_node({x, y, z}, {off > 2 ? "kyr_core:stone" : "kyr_core:water_source"});
            }
        pasture.anna.go({3, top + 0.5, 0}).wait(1);
        const Object pet = pasture.hatch(kind);
        const auto health = [&] { return pet ? kyr_mobs::mob_of(pet)->health : 0; };
        const double before = health();
        pasture.anna.go({0, 10, 0}).keys({Key::sneak}).wait(25);
        SAME(values(kind, health()), values(kind, before));
      }
    }};

const Test kindled{
    "a dog gets out of a fire that has come upon it, also when more burns beside it, and from the corner of a room",
    [] {
      for (const Node& beside : {Node{"kyr_blackstone:soul_fire"}, Node{"kyr_core:glass"}}) {
        int left = 0;
        constexpr int dogs = 6;
        for (int i = 0; i < dogs; ++i) {
          Pasture pasture;
          pasture.cow.remove();
          pasture.anna.go({5, ground, 4});
          const Object dog = pasture.hatch("wolf");
          pasture.anna.go({9, ground, 5}).wait(1);
          const Pos at = node_at(dog.pos());
          for (const Pos fire : {Pos{0, 0, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}}) {
            set_node((at + fire).below(), {"kyr_blackstone:soul_soil"});
            const Node there = fire.x > 0 || fire.z > 0 ? beside : Node{"kyr_blackstone:soul_fire"};
            set_node(at + fire, there);
            if (there.name == "kyr_core:glass") set_node((at + fire).above(), there);
          }
          pasture.anna.wait(5);
          left += dog && !group(node_name(node_at(dog.pos())), "fire");
        }
        SAME(values(beside.name, left), values(beside.name, dogs));
      }
    }};

const Test bites_in_fire{
    "a dog that bites its foe leaves the fire that has come upon it, and then bites on", [] {
      int burnt = 0;
      for (int round = 0; round < 8; ++round) {
        Pasture pasture;
        pasture.cow.remove();
        pasture.anna.go({5, ground, 4});
        const Object shulker = pasture.hatch("shulker"), dog = pasture.hatch("wolf", 90);
        pasture.anna.holds({}).aim(shulker).hit();
        const auto bites = [&] { return distance(dog.pos(), shulker.pos()) < 2; };
        for (int i = 0; i < 50 && !bites(); ++i) pasture.anna.wait(0.1);
        const Pos at = node_at(dog.pos());
        set_node(at.below(), {"kyr_blackstone:soul_soil"});
        set_node(at, {"kyr_blackstone:soul_fire"});
        pasture.anna.wait(2);
        burnt += !dog || node_at(dog.pos()) == at;
      }
      SAME(burnt, 0);
    }};

const Test moat{
    "dogs go for a foe behind fires or lava, but not into those", [] {
      for (const Node& moat : {Node{"kyr_core:lava_source"}, Node{"kyr_blackstone:soul_fire"}}) {
        Pasture pasture;
        pasture.cow.remove();
        for (const int x : {3, 18}) force_node({x, 24, 3});
        for (int x = 0; x <= 20; ++x)
          for (int z = 0; z <= 12; ++z) {
            const int off = std::max(std::abs(x - 14), std::abs(z - 6));
            const bool is_moat = off == 2 || off == 3;
            for (const int y : {23, 24}) set_node({x, y, z}, {"kyr_blackstone:soul_soil"});
            if (is_moat) set_node({x, group(moat.name, "fire") ? 25 : 24, z}, moat);
          }
        pasture.anna.go({14, 24.5, 5});
        pasture.hatch("husk");
        pasture.anna.go({3, 24.5, 6}).wait(0.5);
        const std::vector<Object> dogs = pasture.three_dogs();
        pasture.anna.go({8, 24.5, 6});
        double nearest = 20;
        for (int second = 0; second < 10; ++second) {
          if (second % 5 == 0) pasture.shoot_husk();
          pasture.anna.wait(1);
          for (const Object dog : dogs) nearest = std::min(nearest, dog ? distance(dog.pos(), {14, 24.5, 6}) : 20);
        }
        for (const Object dog : dogs)
          SAME(values(moat.name, nearest < 6, dog ? kyr_mobs::mob_of(dog)->health : 0), values(moat.name, true, 10));
      }
    }};

const Test between_fires{
    "who is wider than the gap between two fires gets out, and whom fire and lava don't hurt roams there", [] {
      const auto leaves = [](const char* animal, Name around, std::initializer_list<Pos> sides) {
        Pasture pasture;
        pasture.cow.remove();
        for (const Pos side : sides) set_node(Pos{5, 9, 5} + side, {around});
        const Object object = add_entity({5, ground, 5}, cat("mobs_yrm:", animal));
        pasture.anna.go({-15, ground, 5});
        for (int i = 0; i < 50 && distance(object.pos(), {5, ground, 5}) < 3; ++i) pasture.anna.wait(1);
        if (distance(object.pos(), {5, ground, 5}) < 3) check_failed(__FILE__, __LINE__, cat(animal, " stays"));
      };
      constexpr Name fire = "kyr_fire:eternal_fire";
      for (const char* wide : {"horse", "iron_golem"}) leaves(wide, fire, {{1, 0, 0}, {-1, 0, 0}});
      leaves("zombified_piglin", fire, {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}});
      leaves("strider", "kyr_core:lava_source",
          {{0, 0, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {1, 0, 1}, {-1, 0, -1}, {1, 0, -1}, {-1, 0, 1}});
    }};

const Test under_leaves{
    "a calf that grows up below low leaves in the corner of its pen comes to who holds wheat once the leaves are gone",
    [] {
      Pasture pasture;
      pasture.cow.remove();
      Hand& anna = pasture.anna;
      for (int i = 0; i <= 6; ++i)
        for (const Pos wall : {Pos{i, 9, 0}, {i, 9, 6}, {0, 9, i}, {6, 9, i}}) set_node(wall, {"kyr_fences:fence"});
      for (int x = 1; x <= 5; ++x)
        for (int z = 1; z <= 5; ++z) set_node({x, 10, z}, {"kyr_core:leaves"});
      const Object young = kyr_mobs::spawn_child({4.8, ground, 4.8}, "mobs_yrm:cow");
      kyr_mobs::mob_of(young)->hornytimer = 50;
      anna.go({7.2, ground, 7.2}).holds("kyr_farming:wheat_item").wait(15);
      SAME(kyr_mobs::mob_of(young)->child, false);
      for (int x = 1; x <= 5; ++x)
        for (int z = 1; z <= 5; ++z) remove_node({x, 10, z});
      anna.go({3, ground, -1}).wait(12);
      CHECK(young.pos().x > 0 && young.pos().z > 0 && young.pos().z < 3);
    }};

const Test herd_home{
    "two animals that are led home side by side come in by the open door or gate, and stay behind it when it is shut",
    [] {
      struct Row {
        Name wall, entrance;
        const char* animal;
      };
      for (const Row& row :
          {Row{"kyr_core:wood", "kyr_doors:wooden_door", "cow"}, Row{"kyr_core:wood", "kyr_doors:wooden_door", "llama"},
              Row{"kyr_fences:fence", "kyr_fences:fence_gate", "sheep"}}) {
        Pasture pasture;
        pasture.cow.remove();
        Hand& anna = pasture.anna;
        for (int i = 0; i <= 6; ++i)
          for (const int y : {9, 10})
            for (const Pos wall : {Pos{i, y, 1}, {i, y, 7}, {0, y, 1 + i}, {6, y, 1 + i}}) set_node(wall, {row.wall});
        for (const int y : {9, 10}) set_node({3, y, 1}, {"air"});
        anna.go({3, ground, -1}).turn(0, 0).holds(row.entrance).aim({3, 8, 1}, {0, 1, 0}).place();
        anna.aim({3, 9, 1}).place();
        const std::vector<Object> herd{add_entity({2.5, ground, -1}, cat("mobs_yrm:", row.animal)),
            add_entity({3.5, ground, -1}, cat("mobs_yrm:", row.animal))};
        const auto inside = [&] {
          return std::ranges::count_if(herd, [](Object o) { return o.pos().z > 1 && o.pos().z < 7; });
        };
        anna.holds("kyr_farming:wheat_item").line("walk 3 6");
        anna.wait(8);
        SAME(values(row.animal, row.entrance, inside()), values(row.animal, row.entrance, 2));
        anna.go({3, ground, 3}).aim({3, 9, 1}).place();
        anna.go({3, ground, -1.5}).wait(15);
        SAME(values(row.animal, row.entrance, inside()), values(row.animal, row.entrance, 2));
      }
    }};

const Test doorstep{
    "a cow and a villager get over the doorstep of a house", [] {
      for (const char* animal : {"cow", "villager"}) {
        Pasture pasture;
        pasture.cow.remove();
        Hand& anna = pasture.anna;
        for (int x = 0; x <= 6; ++x)
          for (int z = 1; z <= 7; ++z)
            for (const int y : {9, 10, 11})
              if (y == 9 || x == 0 || x == 6 || z == 1 || z == 7) set_node({x, y, z}, {"kyr_core:wood"});
        for (const int y : {10, 11}) set_node({3, y, 1}, {"air"});
        anna.go({3, ground + 1, 3}).turn(180, 0).holds("kyr_doors:wooden_door").aim({3, 9, 1}, {0, 1, 0}).place();
        anna.aim({3, 10, 1}).place();
        const Object guest = add_entity({3, ground, -1}, cat("mobs_yrm:", animal));
        anna.go({3, ground + 1, 5}).holds(*animal == 'c' ? "kyr_farming:wheat_item" : "kyr_farming:bread").wait(10);
        SAME(values(animal, guest.pos().z > 1), values(animal, true));
      }
    }};

const Test out_of_house{
    "four sheep come out of a house by a doorway one wide, with a door and without one", [] {
      for (const bool has_door : {false, true})
        for (const double aside : {-1.0, 0.0, 1.0}) {
          Pasture pasture;
          pasture.cow.remove();
          Hand& anna = pasture.anna;
          for (int i = 0; i <= 6; ++i)
            for (const int y : {9, 10})
              for (const Pos wall : {Pos{i, y, 1}, {i, y, 7}, {0, y, 1 + i}, {6, y, 1 + i}})
                set_node(wall, {"kyr_core:stone"});
          for (const int y : {9, 10}) set_node({3, y, 7}, {"air"});
          anna.go({3, ground, 9}).turn(180, 0);
          if (has_door) {
            anna.holds("kyr_doors:wooden_door").aim({3, 8, 7}, {0, 1, 0}).place();
            anna.aim({3, 9, 7}).place();
          }
          std::vector<Object> herd;
          for (const Vec place : {Vec{1, ground, 6}, {1, ground, 5}, {2 + aside / 2, ground, 2}, {5, ground, 3}})
            herd.push_back(add_entity(place, "mobs_yrm:sheep"));
          anna.go({3 + aside, ground, 14}).holds("kyr_farming:wheat_item").wait(45);
          const auto outside = std::ranges::count_if(herd, [](Object o) { return o.pos().z > 7.5; });
          SAME(values(has_door, aside, outside), values(has_door, aside, 4));
        }
    }};

const Test small_pens{
    "a cow comes so far into a small pen or stable after the wheat that one can shut it up there", [] {
      struct Row {
        Name wall, entrance;
      };
      for (const auto& [wall, entrance] :
          {Row{"kyr_fences:fence", "kyr_fences:fence_gate"}, Row{"kyr_core:wood", "kyr_doors:wooden_door"}})
        for (const double from : {1, 0, -1}) {
          Pasture pasture;
          Hand& anna = pasture.anna;
          for (int i = 0; i <= 3; ++i)
            for (const int y : {9, 10})
              for (const Pos side : {Pos{2 + i, y, 6}, {2 + i, y, 9}, {2, y, 6 + i}, {5, y, 6 + i}})
                if (side.x != 3 || side.z != 6) set_node(side, {wall});
          anna.go({3, ground, 4}).turn(0, 0).holds(entrance).aim({3, 8, 6}, {0, 1, 0}).place();
          anna.aim({3, 9, 6}).place();
          pasture.cow.set_pos({3, ground, from});
          anna.holds("kyr_farming:wheat_item").line("walk 4 8");
          anna.wait(4);
          anna.go({3, ground, 4}).aim({3, 9, 6}).place();
          anna.wait(3);
          const Vec pos = pasture.cow.pos();
          SAME(values(entrance, from, pos.z > 6 && pos.z < 9), values(entrance, from, true));
        }
    }};

const Test shut_in_gate{
    "a gate that is shut around an animal doesn't let it out: it stays on the side of its middle", [] {
      for (const char* animal : {"mobs_yrm:cow", "mobs_yrm:llama", "mobs_yrm:chicken"})
        for (const double side : {0.05, 0.1}) {
          Pasture pasture;
          pasture.cow.remove();
          for (int i = 0; i <= 4; ++i)
            for (const Pos post : {Pos{1 + i, 9, 1}, Pos{1 + i, 9, 5}, Pos{1, 9, 1 + i}, Pos{5, 9, 1 + i}})
              set_node(post, {"kyr_fences:fence"});
          const Pos gate{3, 9, 1};
          set_node(gate, {"air"});
          pasture.anna.go({3, ground, -1})
              .turn(0, 0)
              .holds("kyr_fences:fence_gate")
              .aim(gate.below(), {0, 1, 0})
              .place();
          pasture.anna.aim(gate).place();
          const Object led = add_entity({3, ground, 1 + side}, animal);
          pasture.anna.aim(gate).place();
          pasture.anna.go({3, ground, -6}).wait(20);
          SAME(values(animal, side, led.pos().z > 1), values(animal, side, true));
        }
    }};

const Test thrown_up{
    "neither a blow nor an egg that hits it throws a chicken over the fence of its pen", [] {
      constexpr double fence = 1.5;
      for (const char* weapon : {"", "kyr_throwing:egg"}) {
        Pasture pasture;
        pasture.cow.remove();
        const Object hen = add_entity({3, ground, 3}, "mobs_yrm:chicken");
        pasture.anna.go({3, ground, 5}).holds(ItemStack(weapon)).wait(0.5);
        pasture.anna.aim(hen);
        if (*weapon) pasture.anna.use();
        else pasture.anna.hit();
        double highest = 0;
        for (int step = 0; step < 40; ++step) {
          pasture.anna.wait(0.1);
          highest = std::max(highest, hen.pos().y - ground);
        }
        SAME(values(weapon, highest > 0.5, highest < fence), values(weapon, true, true));
      }
    }};

const Test cells{
    "a chick that eggs throw up to the ceiling stays in its cell when it grows up there", [] {
      Pasture pasture;
      pasture.cow.remove();
      for (const Pos side : {Pos{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}})
        for (const int y : {9, 10}) set_node(Pos{3, y, 3} + side, {"kyr_core:glass"});
      set_node({3, 11, 3}, {"kyr_core:stone"});
      const Vec below_ceiling{3.4, 10.1, 3.4};
      Object young = kyr_mobs::spawn_child(below_ceiling, "mobs_yrm:chicken");
      kyr_mobs::mob_of(young)->hornytimer = 59;
      pasture.anna.go({3, ground, 7});
      for (int blow = 0; blow < 30 && kyr_mobs::mob_of(young)->child; ++blow) {
        young.set_pos(below_ceiling);
        pasture.anna.wait(0.1);
      }
      SAME(kyr_mobs::mob_of(young)->child, false);
      CHECK(std::abs(young.pos().x - 3) < 0.5 && std::abs(young.pos().z - 3) < 0.5);
    }};

// Creatures move only around players; here, not far.
struct Home {
  static constexpr double range = 24;
  Game game{GameOptions{
      .game = "tarnwick",
      .settings = {{"mg_name", "flat"}, {"active_block_range", "3"}, {"kyr_mob_active_range", cat(range)},
          {"time_speed", "0"}},
      .pass_errors_on = true,
  }};
  Hand anna{game, "anna"};
  Home() {
    for (int x = -48; x <= 48; x += 16)
      for (int z = -48; z <= 48; z += 16) force_node({x, 9, z});
    anna.go({0, 8.5, 0});
  }
};

const Test at_home{
    "animals stay around a player who stays at home", [] {
      Home home;
      std::vector<Object> herd;
      for (const char* kind : {"sheep", "cow", "pig", "chicken", "horse"})
        for (const double side : {-4, 4}) herd.push_back(add_entity({side, 8.5, 0}, cat("mobs_yrm:", kind)));
      for (int minute = 0; minute < 10; ++minute) {
        home.anna.wait(60);
        for (const Object animal : herd) CHECK(distance(animal.pos(), home.anna.player().pos()) < Home::range);
      }
    }};

const Test far_fights{
    "a golem that is attacked far away from everybody defends itself", [] {
      Home home;
      set_time_of_day(0);
      Object golem = add_entity({Home::range + 6, 8.5, 0}, "mobs_yrm:iron_golem"),
             zombie = add_entity({Home::range + 3, 8.5, 0}, "mobs_yrm:zombie");
      zombie.punch(golem, 1, ToolCaps{.damage = {{"fleshy", 1}}}, {0, 0, 0});
      golem.punch(zombie, 1, ToolCaps{.damage = {{"fleshy", 1}}}, {0, 0, 0});
      home.anna.wait(20);
      CHECK(golem && !zombie);
    }};

const Test portal_in_village{
    "villagers and golems stroll round a lit portal, and who is led to it goes through", [] {
      Pasture pasture;
      pasture.cow.remove();
      constexpr int yard = 12, frame = 6;
      for (int x = 0; x <= yard; ++x)
        for (int z = 0; z <= yard; ++z)
          for (int y = 9; y <= 15; ++y) {
            const bool is_fence = y == 9 && (x == 0 || x == yard || z == 0 || z == yard);
            set_node({x, y, z}, {is_fence ? "kyr_fences:fence" : "air"});
          }
      for (int x = 4; x <= 7; ++x)
        for (int y = 8; y <= 12; ++y)
          if (x == 4 || x == 7 || y == 8 || y == 12) set_node({x, y, frame}, {"kyr_core:obsidian"});
      Hand& anna = pasture.anna;
      anna.go({5, ground, 3}).holds("kyr_fire:flint_and_steel").aim({5, 8, frame}, {0, 1, 0}).place();
      std::vector<Object> people;
      for (const auto& [kind, x] : {std::pair("villager", 2), {"villager", 4}, {"villager", 7}, {"iron_golem", 9}}) {
        anna.go({double(x), ground, 2});
        people.push_back(pasture.hatch(kind, 0, true));
      }
      const auto stay = [&] {
        return std::ranges::count_if(people, [](Object one) { return one && one.pos().y > 0; });
      };
      anna.go({14, ground, 6}).wait(600);
      SAME(stay(), std::ssize(people));
      for (int i = 0; i < 10 && stay() == std::ssize(people); ++i)
        pasture.lure({5.5, ground, i % 2 ? frame - 2.0 : frame + 4.0}, 8, "kyr_farming:bread");
      CHECK(stay() < std::ssize(people));
    }};

const Test left_in_peace{
    "nobody hunts a creature that can't move, since no player is near", [] {
      Home home;
      set_time_of_day(0);
      for (const auto& [hunter, prey] :
          {std::pair("zombie", "villager"), {"pillager", "villager"}, {"iron_golem", "zombie"}, {"wolf", "sheep"}}) {
        Object near = add_entity({Home::range - 2, 8.5, 0}, cat("mobs_yrm:", hunter)),
               far = add_entity({Home::range + 4, 8.5, 0}, cat("mobs_yrm:", prey));
        const double health = kyr_mobs::mob_of(far)->health;
        home.anna.wait(20);
        SAME(values(prey, far ? kyr_mobs::mob_of(far)->health : 0), values(prey, health));
        near.remove();
        far.remove();
      }
    }};

const Test strolls{
    "animals in a pen stroll about in it, and don't press against its fence", [] {
      for (const char* fence : {"kyr_fences:fence", "kyr_walls:cobble"}) {
        Pasture pasture;
        pasture.cow.remove();
        constexpr int wide = 6, deep = 12, minutes = 5;
        for (int x = 0; x <= wide; ++x)
          for (int z = 0; z <= deep; ++z)
            if (x == 0 || x == wide || z == 0 || z == deep) set_node({x, 9, z}, {Name(fence)});
        std::vector<Object> sheep;
        for (int i = 0; i < 6; ++i) sheep.push_back(add_entity({2.0 + i % 3, ground, 3.0 + i}, "mobs_yrm:sheep"));
        pasture.anna.go({-4, ground, 5});
        int looks = 0, beside_fence = 0;
        for (int second = 0; second < minutes * 60; ++second) {
          pasture.anna.wait(1);
          for (const Object one : sheep) {
            constexpr double near = 1.2;
            const Vec pos = one.pos();
            ++looks;
            beside_fence += pos.x < near || pos.x > wide - near || pos.z < near || pos.z > deep - near;
          }
        }
        SAME(values(fence, beside_fence * 2 < looks ? 0 : beside_fence * 100 / looks), values(fence, 0));
      }
    }};

const Test flight{
    "a struck animal runs away along the edge of a high place or a lake of lava, and not over it", [] {
      for (const bool is_lava : {false, true})
        for (const char* kind : {"cow", "rabbit", "horse"}) {
          Game game(GameOptions{.game = "tarnwick", .settings = {{"active_block_range", "3"}}});
          Hand anna(game, "anna");
          constexpr int far = 6, lake = 9;
          for (const int x : {-3, 3})
            for (const int z : {-3, 3}) force_node({x, 24, z});
          for (int x = -lake; x <= lake; ++x)
            for (int z = -lake; z <= lake; ++z) {
              const bool is_land = std::abs(x) <= far && std::abs(z) <= far;
              if (!is_land && !is_lava) continue;
              set_node({x, 23, z}, {"kyr_core:stone"});
              set_node({x, 24, z}, {is_land ? Name("kyr_core:stone") : Name("kyr_core:lava_source")});
            }
          anna.go({0, 24.5, 2});
          for (const double x : {0, 1, 2}) {
            Object animal = add_entity({x, 24.5, 4}, cat("mobs_yrm:", kind));
            anna.aim(animal).hit();
            double farthest = 0;
            for (int i = 0; i < 40 && animal; ++i) {
              anna.wait(0.1);
              if (animal) farthest = std::max(farthest, distance(animal.pos(), anna.player().pos()));
            }
            SAME(values(kind, is_lava, animal && animal.pos().y > 24, farthest > 3), values(kind, is_lava, true, true));
            if (animal) animal.remove();
          }
        }
    }};

const Test flutters{
    "struck chickens and horses run away along lava, also through grass, above a bank and from out of the air", [] {
      for (const auto& [kind, height] : {std::pair("chicken", 8), {"chicken", 7}, {"horse", 8}, {"horse", 7}}) {
        Game game(GameOptions{.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"active_block_range", "3"}}});
        Hand anna(game, "anna");
        for (const int x : {-3, 3})
          for (const int z : {-3, 3}) force_node({x, 9, z});
        anna.go({0, 8.5, -1});
        for (int x = -5; x <= 5; ++x) {
          for (int z = 0; z <= 2; ++z) set_node({x, 9, z}, {"kyr_flowers:tallgrass"});
          for (int z = 3; z <= 5; ++z) {
            set_node({x, 8, z}, {"air"});
            set_node({x, height, z}, {"kyr_core:lava_source"});
          }
        }
        for (int blow = 1; blow <= 9; ++blow) {
          Object animal = add_entity({0, 8.5, 1}, cat("mobs_yrm:", kind));
          anna.wait(0.1 * blow, 0.1);
          anna.aim(animal).hit();
          double runs = 0;
          for (int i = 0; i < 40 && animal; ++i) {
            const Vec before = animal.pos();
            anna.wait(0.1);
            if (animal) runs += distance(before, animal.pos());
          }
          SAME(values(kind, height, blow, animal && animal.pos().y > 8, runs > 7),
              values(kind, height, blow, true, true));
          if (animal) animal.remove();
        }
      }
    }};

}  // namespace
}  // namespace tarnwick::mobs_yrm
