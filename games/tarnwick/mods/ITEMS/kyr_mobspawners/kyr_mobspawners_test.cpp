/*
 * Sets up a spawner for a mob made for this test and moves a player out of and into its range. It
 * counts entities by name: one doll from the start, no mobs while she is far away, four when she
 * is near, and no doll once the block is gone.
 */
#include "testing/meadow.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_mobspawners/kyr_mobspawners.h"

namespace tarnwick::kyr_mobspawners {
namespace {

int count(Name entity) {
  int found = 0;
  for (const Object object : all_entities()) found += object.is(entity);
  return found;
}

const Test cage{
    "a spawner shows its mob and makes up to four of it while somebody is near", [] {
      kyr_core::Meadow meadow([] { kyr_mobs::register_mob(":try:cow", {.textures = {{"cow.png"}}}); });
      const Pos at = meadow.at;
      set_node(at, {"kyr_mobspawners:spawner"});
      setup_spawner(at, {.mob = "try:cow"});
      SAME(count("kyr_mobspawners:doll"), 1);
      // Thirty blocks are beyond the default distance of 15.
      meadow.anna.go(Vec(at) + Vec{30, 0, 0});
      meadow.wait(5);
      SAME(count("try:cow"), 0);
      meadow.anna.go(Vec(at) + Vec{5, 0, 0});
      // Longer than the 2 seconds between two looks for players.
      meadow.wait(3);
      SAME(count("try:cow"), 4);
      remove_node(at);
      SAME(count("kyr_mobspawners:doll"), 0);
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobspawners
