#include "engine/client/records.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {
namespace {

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
      });
  register_mob(":try:cat",
      {
          .textures = {{"cat.png"}},
          .collisionbox = {-0.4, 0, -0.4, 0.4, 1.2, 0.4},
          .sounds = {.random = {"meow"}},
          .sounds_child = MobSounds{.random = {"mew"}, .base_pitch = 2},
      });
}

struct World {
  Game game{"tarnwick", define};
  Hand anna{game, "anna"};
  World() {
    force_node({3, 9, 3});
    anna.go({9, 8.5, 9});
  }
  Mob& put(Name mob) { return *mob_of(add_entity({3, 8.5, 3}, mob)); }
};

const Test sounds{
    "mobs have their own voices; young ones sound higher", [] {
      World world;
      const auto hear = [&](Mob& mob, bool child, bool is_opinion) {
        mob.child = child;
        take_effects(world.anna.player());
        mob.mob_sound(&MobSounds::random, is_opinion);
        const auto heard = take_effects(world.anna.player());
        return heard.empty()
                   ? ""
                   : cat(heard[0]->what.name, " ", std::round(heard[0]->place.pitch.value_or(1) * 5) / 5, " ",
                         heard[0]->place.distance);
      };
      Mob &cow = world.put("try:cow"), &cat = world.put("try:cat");
      SAME(hear(cow, false, false), "moo 0.6 16");
      SAME(hear(cow, false, true), "");  // it has just spoken
      SAME(hear(cow, true, false), "moo 1 16");
      SAME(hear(cat, false, false), "meow 1 10");
      SAME(hear(cat, true, false), "mew 2 10");
    }};

const Test pictures{
    "a mob shows the movement that it is asked for, if it has it", [] {
      World world;
      Mob &cow = world.put("try:cow"), &mount = world.put("try:cat");
      const auto shown = [&](Name wanted, bool fixed = false) {
        cow.set_animation(wanted, fixed);
        const Object::Animation a = cow.object.animation();
        return cat(a.first, "-", a.last, " ", a.speed, a.loop ? "" : " once");
      };
      SAME(shown("walk"), "20-40 30");
      SAME(shown("run"), "20-40 30");
      SAME(shown("stand", true), "0-0 15");
      SAME(shown("stand"), "0-0 15");
      cow.jockey = "try:cat";
      cow.object.attach(mount.object);
      SAME(shown("walk"), "50-60 15");
      cow.object.detach();
      SAME(shown("walk"), "20-40 30");
      cow.state = "die";
      SAME(shown("walk"), "20-40 30");
      SAME(shown("die"), "70-80 10 once");
    }};

const Test colors{
    "colours lie over a mob once each, in their order", [] {
      World world;
      Mob& cow = world.put("try:cow");
      for (const char* modifier : {"^[a", "^[b", "^[a"}) cow.add_texture_mod(modifier);
      SAME(cow.object.texture_modifier(), "^[a^[b");
      cow.remove_texture_mod("^[c");
      cow.remove_texture_mod("^[a");
      SAME(cow.object.texture_modifier(), "^[b");
    }};

const Test blood{
    "blood flows by the damage", [] {
      World world;
      Mob& cow = world.put("try:cow");
      struct Row {
        double damage;
        const char* drops;
      };
      for (const Row& row : {Row{5, "2 of 2, 1 of 1, "}, Row{2, "1 of 2, "}, Row{1.5, "1 of 1, "}, Row{0.5, ""}}) {
        take_effects(world.anna.player());
        cow.damage_effect(row.damage);
        std::string drops;
        for (const auto& effect : take_effects(world.anna.player()))
          drops += cat(effect->particles.amount, " of ", effect->particles.size.low, ", ");
        SAME(drops, row.drops);
      }
    }};

const Test heads{
    "a mob turns its head to who stands near it, as far as it can, and nearly back when it is alone", [] {
      World world;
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
        cow.pause_timer = 1000;
        cow.head_yaw = row.axis;
        const auto turned = [&] {
          world.anna.wait(20);
          const Vec turn = cow.object.bone("head").rotation.value * (18 / M_PI);
          return values(std::lround(turn.x) * 10, std::lround(turn.y) * 10, std::lround(turn.z) * 10);
        };
        world.anna.go(row.to);
        SAME(turned(), row.turned);
        cow.curiosity = 100;  // it soon looks away
        world.anna.go({15, 8.5, 15});
        const std::string back = turned();
        CHECK(back == "0 0 0" || back == "-10 0 0" || back == "0 10 0" || back == "0 0 -10");
        cow.object.remove();
      }
    }};

const Test dust{
    "players see the particles of mobs nearby, until either of them goes", [] {
      World world;
      const auto seen = [&] {
        world.anna.wait(1.2);
        return lasting_effects(world.anna.player()).size();
      };
      Mob& cow = world.put("try:cow");
      SAME(seen(), 1);
      world.game.save();
      SAME(seen(), 1);
      cow.object.remove();
      SAME(seen(), 0);
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
