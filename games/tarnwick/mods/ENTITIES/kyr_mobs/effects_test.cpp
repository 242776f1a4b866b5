/*
 * Checks what a player hears and sees of mobs: voices, pictures of the model, the red colour,
 * blood, turned heads and lasting particles. A World holds one player, and its strike() lands a
 * single blow and hands back the effects that reached her, from which the tests on sounds and
 * blood pick theirs. The others read the state of the mob's object, or the effects that last,
 * after letting time pass.
 */
#include <set>
#include "engine/client/records.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {
namespace {

// The cow has no voice for its young and the cat has one, which covers both ways to find a child's
// sound. With 50 health they outlive the blows, and a curiosity of 0 leaves the cow looking at
// players within 4 nodes.
void define() {
  register_mob(":try:cow",
      {
          .textures = {{"cow.png"}},
          .collisionbox = {-0.4, 0, -0.4, 0.4, 1.2, 0.4},
          .head_swivel = "head",
          .curiosity = 0,
          .animation = {{{"stand", 0, 10}, {"walk", 20, 40, 30}, {"jockey", 50, 60}, {"die", 70, 80, 10, true}}},
          .sounds = {.random = {"moo"}, .damage = {"ow"}, .distance = 16, .base_pitch = 0.6},
          .particlespawners = {keep(Particles{.seconds = 0, .texture = "dust.png"})},
          .hp_min = 50,
          .hp_max = 50,
      });
  register_mob(":try:cat",
      {
          .textures = {{"cat.png"}},
          .collisionbox = {-0.4, 0, -0.4, 0.4, 1.2, 0.4},
          .sounds = {.damage = {"hiss"}},
          .sounds_child = MobSounds{.damage = {"mew"}, .base_pitch = 2},
          .hp_min = 50,
          .hp_max = 50,
      });
  for (const int damage : {5, 2, 1})
    register_tool(
        cat(":try:stick_", damage), ItemDef{.tool = keep(ToolCaps{.interval = 1.0, .damage = {{"fleshy", damage}}})});
}

struct World {
  Game game{"tarnwick", define};
  Hand anna{game, "anna"};
  World() {
    force_node({3, 9, 3});
    // About 8.5 nodes from the mob, just outside the radius in which it looks for somebody.
    anna.go({9, 8.5, 9});
  }
  Mob& put(Name mob) { return *mob_of(add_entity({3, 8.5, 3}, mob)); }
  // All that anna sees and hears of one blow.
  std::vector<std::shared_ptr<const Effect>> strike(Mob& mob, int damage = 2) {
    // 1.5 seconds is more than the sticks' interval of 1, so the blow has its full strength.
    anna.go(mob.object.pos() + Vec{0, 0, 2}).wait(1.5);
    // The answer is dropped, so that what came before the blow doesn't count.
    take_effects(anna.player());
    anna.holds(cat("try:stick_", damage)).aim(mob.object).hit();
    anna.wait(0.1);
    return take_effects(anna.player());
  }
};

const Test sounds{
    "mobs have their own voices; young ones sound higher", [] {
      World world;
      const auto hear = [&](Name mob, bool child) {
        Mob& struck = world.put(mob);
        struck.child = child;
        std::string heard;
        for (const auto& effect : world.strike(struck))
          if (effect->kind == Effect::sound && effect->place.object == struck.object &&
              effect->what.name != "default_punch")
            heard += cat(effect->what.name, " ", std::round(effect->place.pitch.value_or(1) * 5) / 5, " ",
                effect->place.distance);
        struck.object.remove();
        return heard;
      };
      SAME(hear("try:cow", false), "ow 0.6 16");
      SAME(hear("try:cow", true), "ow 1 16");
      SAME(hear("try:cat", false), "hiss 1 10");
      // The pitch is the 2 of sounds_child as it stands, without the factor for young mobs.
      SAME(hear("try:cat", true), "mew 2 10");
    }};

const Test pictures{
    "a mob shows what it does, if it has a movement for it", [] {
      World world;
      Mob &cow = world.put("try:cow"), &mount = world.put("try:cat");
      // A ring of fences three nodes away on each side, so that the cow can walk but not leave.
      for (int i = -3; i <= 3; ++i)
        for (const Pos wall : {Pos{i, 0, -3}, Pos{i, 0, 3}, Pos{-3, 0, i}, Pos{3, 0, i}})
          set_node(Pos{3, 9, 3} + wall, {"kyr_fences:fence"});
      std::set<std::string> all;
      const auto shown = [&] {
        const Object::Animation a = cow.object.animation();
        return cat(a.first, "-", a.last, a.loop ? "" : " once");
      };
      // One look a second for a minute gives it time to both stand and walk; the set keeps each
      // picture once.
      for (int i = 0; i < 60; ++i) {
        all.insert(shown());
        world.anna.wait(1);
      }
      SAME(join(std::vector(all.begin(), all.end()), " "), "0-10 20-40");
      // Both are needed: without a parent set_animation would clear the jockey.
      cow.jockey = "try:cat";
      cow.object.attach(mount.object);
      all.clear();
      for (int i = 0; i < 20; ++i) {
        world.anna.wait(1);
        all.insert(shown());
      }
      SAME(join(std::vector(all.begin(), all.end()), " "), "50-60");
      cow.object.detach();
      // As much health as the next blow takes, so that it dies.
      cow.health = cow.old_health = 5;
      world.strike(cow, 5);
      SAME(shown(), "70-80 once");
    }};

const Test colors{
    "a struck mob turns red for a second, however often it is struck", [] {
      World world;
      Mob& cow = world.put("try:cow");
      world.strike(cow);
      const std::string red = cow.object.texture_modifier();
      CHECK(contains(red, "colorize"));
      // The second blow falls while the first one's red still lasts; the modifier must stay the
      // same, not be put on twice.
      world.anna.wait(0.6);
      world.anna.aim(cow.object).hit();
      SAME(cow.object.texture_modifier(), red);
      world.anna.wait(1.5);
      SAME(cow.object.texture_modifier(), "");
    }};

const Test blood{
    "blood flows by the damage", [] {
      World world;
      Mob& cow = world.put("try:cow");
      struct Row {
        int damage;
        const char* drops;
      };
      for (const Row& row : {Row{5, "2 of 2, 1 of 1, "}, Row{2, "1 of 2, "}, Row{1, "1 of 1, "}}) {
        std::string drops;
        for (const auto& effect : world.strike(cow, row.damage))
          if (contains(effect->particles.texture, "blood"))
            drops += cat(effect->particles.amount, " of ", effect->particles.size.low, ", ");
        SAME(drops, row.drops);
      }
    }};

const Test heads{
    "a mob turns its head to who stands near it, as far as it can, and nearly back when it is alone", [] {
      World world;
      // Something for anna to stand on in the second row, above the mob.
      set_node({3, 11, 5}, {"kyr_core:stone"});
      const struct {
        Vec to;
        char axis;
        const char* turned;
      } rows[] = {
          {{3, 8.5, 6.5}, 'y', "0 0 0"},
          {{3, 11.5, 5}, 'y', "-20 0 0"},
          {{6.5, 8.5, 3}, 'y', "0 50 0"},
          {{3.1, 8.5, -0.5}, 'y', "0 100 0"},
          {{6.5, 8.5, 3}, 'z', "0 0 -50"},
      };
      for (const auto& row : rows) {
        Mob& cow = world.put("try:cow");
        cow.object.set_yaw(0);
        cow.set_yaw(0);
        // The body must keep its direction, since the expected turns are relative to it.
        cow.pause_timer = 1000;
        cow.head_yaw = row.axis;
        const auto turned = [&] {
          world.anna.wait(20);
          // Rounds to tens of degrees: 18 / π gives tens, and the 10 below makes degrees of them.
          const Vec turn = cow.object.bone("head").rotation.value * (18 / M_PI);
          return values(std::lround(turn.x) * 10, std::lround(turn.y) * 10, std::lround(turn.z) * 10);
        };
        // Sideways the aim is 72 degrees, and 50 is expected, because the head stops when its
        // steps get too small. Behind the mob the limit of about 119 applies in the same way and
        // gives 100; the 0.1 off the line decides to which side it turns.
        world.anna.go(row.to);
        SAME(turned(), row.turned);
        cow.curiosity = 100;  // it soon looks away
        world.anna.go({15, 8.5, 15});
        const std::string back = turned();
        // The way back stops early too, so one step of 10 degrees may remain.
        CHECK(back == "0 0 0" || back == "-10 0 0" || back == "0 10 0" || back == "0 0 -10");
        cow.object.remove();
      }
    }};

const Test dust{
    "players see the particles of mobs nearby, until either of them goes", [] {
      World world;
      const auto seen = [&] {
        // Longer than the second between two checks of who is near.
        world.anna.wait(1.2);
        return lasting_effects(world.anna.player()).size();
      };
      Mob& cow = world.put("try:cow");
      SAME(seen(), 1);
      // Saving must neither end the particles nor add a second set.
      world.game.save();
      SAME(seen(), 1);
      cow.object.remove();
      SAME(seen(), 0);
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
