/*
 * Puts a player and a cow into a small flat game, lets the player strike with weapons registered
 * for the purpose, and compares what is lost, worn, heard or set moving with expected figures. A
 * World holds the game, the player and the cow together, and hit() and hit_after() are the two
 * ways to deal a blow in it. The tables build a new World for each row, so that swing timing and
 * the cow's short immunity don't leak from one case into the next.
 */
#include "engine/client/records.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_potions/kyr_potions.h"

namespace tarnwick::kyr_mobs {
namespace {

// With fleshy at 100 the cow takes a weapon's damage unscaled, so a full blow of 8 costs it 8 of
// its 50 health.
void define() {
  register_mob(":try:cow",
      {
          .collisionbox = {-0.4, 0, -0.4, 0.4, 1.2, 0.4},
          .hp_min = 50,
          .hp_max = 50,
          .armor = {{"fleshy", 100}, {"water_vulnerable", 50}},
          .passive = true,
      });
  // The three weapons share these capabilities and differ in reach and groups alone. The interval
  // of 1.0 is what a full swing takes: half a second after a blow the sword does 8 * 0.5 = 4.
  const ToolCaps* caps = keep(ToolCaps{.interval = 1.0, .damage = {{"fleshy", 8}}, .punch_uses = 100});
  register_tool(":try:sword", ItemDef{.tool = caps});
  register_tool(":try:lance", ItemDef{.range = 6.0, .tool = caps});
  register_tool(":try:hammer", ItemDef{.groups = {{"hammer", 1}}, .tool = caps});
}

struct World {
  // The order of these members counts: the hand and the cow need a running game. The initialiser
  // of mob then loads the spot, places the player two nodes from it and adds the cow, in that
  // order.
  Game game;
  Hand anna{game, "anna"};
  Mob& mob;
  explicit World(const char* creative = "false")
      : game({
            .game = "tarnwick",
            .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}, {"creative_mode", creative}},
            .pass_errors_on = true,
            .define = define,
        }),
        mob((force_node({3, 9, 3}), anna.go({3, 8.5, 5}), *mob_of(add_entity({3, 8.5, 3}, "try:cow")))) {}
  // Gives the health lost, so healing shows as a negative number. Every call hands over a new
  // stack, so wear never adds up over several hits.
  double hit(const char* weapon = "try:sword") {
    const double before = mob.health;
    anna.holds(ItemStack(weapon)).aim(mob.object).hit();
    return before - mob.health;
  }
  // The same, so soon after a blow at somebody else.
  double hit_after(double seconds) {
    // The first blow has to land on another cow: it starts the player's swing anew, but leaves the
    // tested cow open to the next hit.
    Object other = add_entity(anna.player().pos() + Vec{2, 0, 0}, "try:cow");
    anna.holds("try:sword").aim(other).hit();
    anna.wait(seconds);
    other.remove();
    return hit();
  }
};

const Test damage{
    "a hit hurts by its weapon, its swing, the armour and the strength behind it", [] {
      // A since_last below 1 goes through hit_after(), and change runs before any blow is struck.
      struct Row {
        double since_last;
        void (*change)(World&);
        double hurt;
      };
      for (const Row& row :
          {Row{1, [](World&) {}, 8}, Row{0.5, [](World&) {}, 4}, Row{0, [](World&) {}, 1.6},
              Row{1,
                  [](World& w) {
                    w.mob.object.set_armor({{"fleshy", 50}});
                  },
                  4},
              Row{1, [](World& w) { kyr_potions::give_effect("strength", w.anna.player(), 1.5, 10); }, 12},
              Row{1,
                  [](World& w) {
                    // Two entries name the sword, and the expected 2 shows that the first match
                    // counts. The figure replaces the weapon's 8.
                    w.mob.immune_to = {{"try:lance", 1}, {"try:sword", 2}, {"try:sword", 3}};
                  },
                  2},
              Row{1,
                  [](World& w) {
                    // A negative immunity heals. -1.5 comes out as -2, which takes the cow from 50
                    // to 52, above its hp_max.
                    w.mob.immune_to = {{"try:sword", -1.5}};
                  },
                  -2},
              Row{1, [](World& w) { w.mob.do_punch = [](Mob&) { return false; }; }, 0},
              Row{1,
                  [](World& w) {
                    // 3.5 nodes away is too far for the sword, which has no range of its own. The
                    // lance reaches from the same place in the next test.
                    w.anna.go({3, 8.5, 6.5});
                  },
                  0}}) {
        World world;
        row.change(world);
        SAME(row.since_last < 1 ? world.hit_after(row.since_last) : world.hit(), row.hurt);
      }
    }};

const Test weapons{
    "a hit mob can't be hurt again at once; weapons wear, and reach as far as they say", [] {
      World world;
      world.anna.go({3, 8.5, 6.5});
      SAME(world.hit("try:lance"), 8);
      SAME(world.hit("try:lance"), 0);  // nobody can hurt it again at once
      world.anna.wait(0.4);
      SAME(world.hit("try:lance"), 0);
      world.anna.wait(0.2);
      // About 0.6 seconds after the blow that hurt, the immunity is over, but the vain blow 0.2
      // seconds ago restarted the swing: 8 * 0.2 = 1.6.
      SAME(world.hit("try:lance"), 1.6);  // a short swing
      world.anna.wait(0.1);
      // The wear of the last blow alone, as hit() renewed the stack: one of the 100 uses.
      SAME(world.anna.player().wielded().wear, 655);
    }};

const Test tall_ones{
    "a creature can be hit wherever its body is, however high above its feet", [] {
      World world;
      world.mob.object.change_properties([](Properties& p) {
        // The box begins three nodes above the feet and its front is at z = 5, so the sword now
        // reaches from where it missed the ordinary cow.
        p.collision_box = Box{-2, 3, -2, 2, 5, 2};
        p.selection_box = p.collision_box;
      });
      world.anna.go({3, 8.5, 6.5});  // before its nose
      SAME(world.hit(), 8);
    }};

const Test noises{
    "hits are heard, but not those with blocks or armour", [] {
      World world;
      for (const auto& [weapon, sound] :
          {std::pair("try:sword", "default_punch"), {"kyr_core:stone", ""}, {"kyr_armor:boots_iron", ""}}) {
        world.anna.wait(1);  // after the last blow
        // Empties what was collected so far, so that only this blow's sounds are compared.
        take_effects(world.anna.player());
        world.hit(weapon);
        std::string heard;
        for (const auto& effect : take_effects(world.anna.player())) heard += effect->what.name.str();
        SAME(heard, sound);
      }
    }};

const Test creative{
    "a creative player kills with one hit", [] {
      World world("true");
      // The 50 health plus a short swing's 8 * 0.1 = 0.8: health may end below zero.
      SAME(world.hit_after(0.1), 50.8);
      world.anna.wait(0.1);
      SAME(values(world.mob.state, world.anna.player().wielded().wear), "die 0");
    }};

const Test pushes{
    "a full swing throws a mob up, and back when somebody runs or has a hammer", [] {
      struct Row {
        double since_last;
        const char* weapon;
        double runs, up, back;
      };
      for (const Row& row : {Row{1, "try:sword", 0, 5.25, 0}, Row{0.5, "try:sword", 0, 0, 0},
               Row{1, "try:hammer", 0, 5.25, 9}, Row{1, "try:sword", 4, 5.25, 1.6}}) {
        World world;
        // Towards the cow, which stands at the lower z.
        world.anna.player().set_velocity({0, 0, -row.runs});
        if (row.since_last < 1) world.hit_after(row.since_last);
        else world.hit(row.weapon);
        const Vec v = world.mob.object.velocity();
        // Away from the player is towards lower z, hence the minus sign.
        SAME(cat(v.y, " ", std::round(-v.z * 100) / 100), cat(row.up, " ", row.back));
        SAME(values(world.mob.pause_timer, world.mob._kb_turn), row.up > 0 ? "0.25 true" : "0 false");
        // Longer than the pause of 0.25, so the push must be over by then.
        world.anna.wait(0.3);
        SAME(values(world.mob.frame_speed_multiplier, world.mob._kb_turn), "1 false");
      }
    }};

const Test flight{
    "a skittish mob runs away from who hits it", [] {
      World world;
      world.mob.runaway = true;
      world.hit();
      world.anna.wait(4);
      SAME(world.mob.state, "runaway");
      // The cow began at z = 3 with the player at z = 5, so fleeing means a falling z.
      CHECK(world.mob.object.pos().z < 2 && world.mob.object.velocity().z < -2);
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
