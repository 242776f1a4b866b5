/*
 * Kills mobs in several ways and checks what is left: loot, experience, sounds and the body. The
 * kinds are variants of one cow. A test puts a mob into a World, harms it, lets time pass and
 * compares the text from remains() with the expected one. The boss's on_die writes to the same
 * log, so that text shows the hook's entry ahead of the loot.
 */
#include "testing/meadow.h"
#include "kyr_burning/kyr_burning.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_experience/kyr_experience.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {
namespace {

struct State {
  std::string log;
  bool seen_to = false;
};
PerGame<State> state;

void define() {
  register_craftitem(":try:meat", ItemDef{});
  register_craftitem(":try:steak", ItemDef{});
  register_cooking("try:steak", "try:meat");
  // The default hp_max is 10 too, and the bounds of experience and of meat are equal, so a cow's
  // health and loot don't vary and the tests can compare exact texts.
  const MobDef cow{
      .type = "animal",
      .textures = {{"cow.png"}},
      .collisionbox = {-0.4, 0, -0.4, 0.4, 1.2, 0.4},
      .sounds = {.damage = {"ow"}, .death = {"argh"}},
      .hp_min = 10,
      .xp_min = 3,
      .xp_max = 3,
      .drops = {{"try:meat", 1, 2, 2}, {"try:nothing_known"}},
  };
  register_mob(":try:cow", cow);
  MobDef other = cow;
  other.type = "monster";
  register_mob(":try:zombie", other);
  other.instant_death = true;
  register_mob(":try:ghost", other);
  // Starting again from the cow keeps the monster type and the instant death out of the next
  // kinds.
  other = cow;
  other.animation = {{{"die", 191, 192, 15, true}}};
  register_mob(":try:actor", other);
  other = cow;
  // The test sets seen_to before the death, so one kind covers both answers.
  other.on_die = [](Mob&, Vec, const Cause& cause) {
    state->log += cat("dies of ", cause.cause, ", ");
    return state->seen_to;
  };
  register_mob(":try:boss", other);
}

struct World {
  Game game{"tarnwick", define};
  Hand anna{game, "anna"};
  World() { anna.go({0, 8.5, 0}); }
  Mob& put(Name mob) { return *mob_of(add_entity({3, 8.5, 3}, mob)); }
  // What is left of it, and takes it away.
  std::string remains() {
    // Adds what anna has already gathered to what take_experience() answers, so it doesn't matter
    // how much reached her. Hers goes back to 0 for the next call.
    const int xp = kyr_core::take_experience() + kyr_experience::get_xp(anna.player());
    kyr_experience::set_xp(anna.player(), 0);
    if (xp) state->log += cat("xp ", xp, ", ");
    // The map sorts by name and adds up stacks, so two single pieces of meat read "2 try:meat", in
    // whatever order they are found.
    std::map<std::string, int> items;
    for (const Object object : objects_near({3, 8.5, 3}, 4))
      if (const std::string* item = object[item_entity::itemstring]) {
        items[ItemStack(*item).name.str()] += ItemStack(*item).count;
        Object(object).remove();
      }
    for (const auto& [name, count] : items) state->log += cat(count, " ", name, ", ");
    return std::exchange(state->log, "");
  }
};

const Test loot{
    "what a mob leaves depends on what killed it, and on its age", [] {
      World world;
      const auto fall = [&world](Mob& mob) {
        mob.object.set_pos({3, 28.5, 3});
        world.anna.wait(3);
      };
      const auto lava = [&world](Mob& mob) {
        // The mob may go while anna waits, so the loop asks this handle first and looks up the mob
        // anew each time.
        const Object object = mob.object;
        set_node({3, 8, 3}, {"kyr_core:lava_source"});
        while (object && mob_of(object)->health > 0) world.anna.wait(0.1);
        set_node({3, 8, 3}, {"kyr_core:stone"});  // or its drops burn
      };
      // The first blow leaves it so much health.
      const auto hit = [&world](Mob& mob, double left) {
        mob.health = mob.old_health = left + 1;
        world.anna.go({3, 8.5, 5})
            .holds(kyr_enchanting::enchant("kyr_core:stick", "fire_aspect", 1))
            .aim(mob.object)
            .hit();
        // With 2 health left this gives the fire 3 seconds to finish the mob; with 0 left the blow
        // itself has killed it.
        world.anna.go({3, 8.5, 8}).wait(left + 1);
      };
      // Fire cooks the meat, and a mob that dies of lava or of burning gives no experience, though
      // one killed by the burning stick's blow does. A young animal leaves nothing, a young
      // monster as much as a grown one.
      const struct {
        Name mob;
        bool child;
        std::function<void(Mob&)> kill;
        const char* left;
      } rows[] = {
          {"try:cow", false, fall, "xp 3, 2 try:meat, "},
          {"try:cow", false, lava, "2 try:steak, "},
          {"try:cow", false, [&](Mob& mob) { hit(mob, 2); }, "2 try:steak, "},  // then it burns
          {"try:cow", false, [&](Mob& mob) { hit(mob, 0); }, "xp 3, 2 try:steak, "},
          {"try:cow", true, fall, ""},
          {"try:zombie", true, fall, "xp 3, 2 try:meat, "},
      };
      for (const auto& row : rows) {
        Mob& mob = world.put(row.mob);
        mob.child = row.child;
        // It has to stay where the lava is put and where remains() searches.
        mob.walk_chance = 0;
        mob.jump = false;
        row.kill(mob);
        world.anna.wait(2);
        SAME(world.remains(), row.left);
      }
      // Nothing in this test takes the replacement back, so this case comes after the rows. Health
      // below zero without a blow still kills; the meat drops, but a creative player gets no
      // experience.
      is_creative.replace([](const std::string&) { return true; });
      world.put("try:cow").health = -5;
      world.anna.wait(2);
      SAME(world.remains(), "2 try:meat, ");
    }};

const Test hook{
    "a creature may see to its own death", [] {
      World world;
      for (const bool seen_to : {false, true}) {
        state->seen_to = seen_to;
        Mob& mob = world.put("try:boss");
        world.anna.heard();
        mob.damage_mob("cactus", 100);
        // No time passes after the blow: the loot must be there at once, while the body still lies
        // there.
        SAME(cat(world.remains(), mob.object ? "lies there" : "gone"),
            seen_to ? "dies of cactus, gone" : "dies of cactus, xp 3, 2 try:meat, lies there");
        world.anna.wait(2);
        SAME(world.remains(), "");
        SAME(contains(join(world.anna.heard(), "|"), "mob_poof"), !seen_to);
      }
    }};

const Test body{
    "the body lies there for a while, as long as its last movement takes", [] {
      World world;
      struct Row {
        Name mob;
        double until, gone;
      };
      // Both times count from the death: the body must still be there at the first and gone by the
      // second. -1 stands for a mob that leaves no body at all.
      for (const Row& row : {Row{"try:ghost", -1, 0}, Row{"try:actor", 0.5, 0.7}, Row{"try:cow", 1.4, 1.6}}) {
        const Object object = world.put(row.mob).object;
        mob_of(object)->damage_mob("fall", 20);
        SAME(bool(object), row.until >= 0);
        if (row.until >= 0) {
          world.anna.wait(row.until);
          CHECK(object && object.parent() == Object());
          // Without a "die" movement the cow is tipped over; the actor has one and stays upright.
          SAME(object.rotation().z > 1, row.mob == "try:cow");
        }
        // Waits for the rest alone: 0.7 - 0.5 = 0.2 seconds for the actor, and 0 for the ghost.
        world.anna.wait(row.gone - std::max(row.until, 0.0));
        CHECK(!object);
      }
    }};

const Test hurt{
    "a hurt mob cries and turns red for a second; a healed one doesn't", [] {
      World world;
      Mob& mob = world.put("try:cow");
      world.anna.wait(0.1);
      world.anna.heard();
      // Fractions of damage are dropped: 0.9 takes nothing, and 2.7 takes 2, which leaves 8 of 10.
      SAME(values(mob.damage_mob("fall", 0.9), mob.health), "false 10");
      mob.damage_mob("fall", 2.7);
      SAME(values(mob.health, mob.object.texture_modifier()), "8 ^[colorize:#d42222:175");
      CHECK(contains(join(world.anna.heard(), "|"), "sound ow"));
      world.anna.wait(1.1);
      SAME(mob.object.texture_modifier(), "");
      mob.health = 30;
      world.anna.wait(0.1);
      // Health above the maximum comes back down to 10. The two spaces enclose an empty texture
      // modifier.
      SAME(values(mob.health, mob.object.texture_modifier(), world.anna.heard().size()), "10  0");
    }};

const Test looting{
    "the looting enchantment gives more of common drops and makes rare ones likelier", [] {
      World world;
      Mob& mob = world.put("try:cow");
      // Counts objects on the ground, not the sizes of their stacks. The mob stays alive, so one
      // cow serves for all 400 rounds.
      const auto average = [&](const MobDrop& drop, int level) {
        int count = 0;
        for (int i = 0; i < 400; ++i) {
          mob.drops = {drop};
          mob.drop_items(false, level);
          for (const Object object : all_entities())
            if (object.is("__builtin:item")) {
              ++count;
              Object(object).remove();
            }
        }
        return count / 400.0;
      };
      const auto near = [](double is, double expected) { return std::abs(is - expected) < 0.3; };
      // 0 to 2 pieces average 1, and level 3 adds 0 to 3 more, 1.5 on average. The next two checks
      // have a chance that is practically nil: the bonus goes with it, unless
      // looting_ignore_chance is set.
      CHECK(near(average({"try:meat", 1, 0, 2, Looting::common}, 3), 2.5));
      CHECK(near(average({"try:meat", 1e9, 1, 1, Looting::common}, 3), 0));
      CHECK(near(
          average({.name = "try:meat", .chance = 1e9, .looting = Looting::common, .looting_ignore_chance = true}, 3),
          1.5));
      // Factor 0.5 times level 2 adds 1 to the chance, which makes the drop certain.
      CHECK(near(average({"try:meat", 1e9, 2, 2, Looting::rare, 0.5}, 2), 2));
      CHECK(near(
          average({.name = "try:meat", .looting_chance_function = [](int level) { return level / 4.0; }}, 2), 0.5));
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
