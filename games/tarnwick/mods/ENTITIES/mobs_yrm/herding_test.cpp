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
  void lure(Vec to, double seconds) { anna.go(to).holds({"kyr_farming:wheat_item"}).wait(seconds); }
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

}  // namespace
}  // namespace tarnwick::mobs_yrm
