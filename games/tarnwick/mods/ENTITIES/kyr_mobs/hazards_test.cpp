/*
 * Puts mobs into a small prepared world and checks what their surroundings cost them: harmful
 * nodes, lava, cactus, water, opaque nodes, sunlight, rain and the edge of the land. Most tests
 * set nodes, put a mob with World::put and compare the text from World::look, which joins the
 * health lost with the log of fires lit meanwhile. That log is shared through state and emptied by
 * each look, so looks must follow one another. The tests of fences and of swimmers build a Game of
 * their own without define, and so meet the mobs as the game itself defines them.
 */
#include "engine/mapgen/biomes.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_burning/kyr_burning.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_weather/kyr_weather.h"

namespace tarnwick::kyr_mobs {
namespace {

struct State {
  std::string log;
};
PerGame<State> state;

// Health of 50 outlasts the losses of a whole test, and with walk_chance 0 do_states_stand returns
// before the mob could set out, so it stays on the node under test.
constexpr MobDef usual{
    .textures = {},
    .collisionbox = {-0.3, 0, -0.3, 0.3, 1.8, 0.3},
    .hp_min = 50,
    .hp_max = 50,
    .jump = false,
    .walk_chance = 0,
};

void define() {
  clear_biomes();  // deserts have no rain
  clear_decorations();
  register_mob(":try:cow", usual);
  // The cow, horse and ghast share one definition, collision box included, so their differing
  // reach in the cactus test comes from their names.
  register_mob("mobs_yrm:horse", usual);
  register_mob("mobs_yrm:ghast", usual);
  register_node(":try:thorns", ItemDef{.walkable = false, .damage_per_second = 3});
  register_node(":try:glass", ItemDef{});
  // Notes for how long a mob is set on fire, then passes the call on, so it burns as usual. Lava
  // thus shows as "8 burns 10": 8 health lost at once, then a fire of 10 seconds.
  kyr_burning::set_on_fire.wrap([](auto previous, Object object, double seconds) {
    state->log += cat(" burns ", seconds);
    previous(object, seconds);
  });
}

struct World {
  Game game{"tarnwick", define};
  Hand anna{game, "anna"};
  World() {
    anna.go({9, 8.5, 9});
    set_time_of_day(0.5);
  }
  Mob& put(Name mob, Vec pos = {3, 8.5, 3}) { return *mob_of(add_entity(pos, mob)); }
  // Glass all around the place of a mob: it stays there, and so do liquids.
  void wall_in() {
    for (const int y : {9, 10, 11})
      for (const Pos side : {Pos{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}})
        set_node(Pos{3, y, 3} + side, {"kyr_core:glass"});
    // The lid leaves a cell two nodes high, 9 and 10. A mob of 1.8 put at 8.5 reaches up to 10.3
    // and so fits in, its head in node 10.
    set_node({3, 11, 3}, {"kyr_core:glass"});
  }
  // What one look at its surroundings costs a mob.
  std::string look(const Mob& mob) {
    const double before = mob.health;
    // Just over a second, so that one look falls into the wait. The digits expected below count on
    // one look per call.
    anna.wait(1.1);
    // The exchange hands over the log and clears it, else a fire would be reported again by the
    // next look.
    return cat(before - mob.health, std::exchange(state->log, ""));
  }
  // Joins the results without a gap, so a digit stands for a look: "0022" means two looks without
  // harm and two that cost 2 each.
  std::string looks(const Mob& mob, int count) {
    std::string all;
    while (count-- > 0) all += look(mob);
    return all;
  }
};

const Test nodes{
    "what a mob stands in and on hurts it", [] {
      World world;
      world.wall_in();
      struct Row {
        Name on, in, above;
        void (*change)(Mob&);
        const char* costs;
      };
      const auto same = [](Mob&) {};
      // Setting lava_damage to 0 also keeps the mob from being lit, hence "0" without a burn.
      // Magma harms from below, through the node stood on, and fire_damage 0 turns that off.
      for (const Row& row : {Row{"kyr_core:stone", "air", "air", same, "0"},
               Row{"kyr_core:stone", "kyr_core:lava_source", "air", same, "8 burns 10"},
               Row{"kyr_core:stone", "kyr_core:lava_source", "air", [](Mob& m) { m.lava_damage = 0; }, "0"},
               Row{"kyr_core:stone", "kyr_core:water_source", "air", same, "0"},
               Row{"kyr_core:stone", "kyr_core:water_source", "air", [](Mob& m) { m.water_damage = 2; }, "2"},
               Row{"kyr_core:stone", "kyr_fire:fire", "air", same, "1 burns 5"},
               Row{"kyr_nether:magma", "air", "air", same, "1"},
               Row{"kyr_nether:magma", "air", "air", [](Mob& m) { m.fire_damage = 0; }, "0"},
               Row{"kyr_core:stone", "try:thorns", "air", same, "3"}}) {
        set_node({3, 8, 3}, {row.on});
        set_node({3, 9, 3}, {row.in});
        set_node({3, 10, 3}, {row.above});
        Mob& mob = world.put("try:cow");
        row.change(mob);
        SAME(world.look(mob), row.costs);
        // Despite its name, standing_under is compared with the node at height 10, around the
        // mob's head, not with one beneath it.
        SAME(values(mob.standing_on, mob.standing_in, mob.standing_under), values(row.on, row.in, row.above));
        // The next row needs a new mob with full health, neither burning nor changed by this row.
        mob.object.remove();
      }
    }};

const Test pressed{
    "whom a flow of lava presses to a fence or its gate dies in it", [] {
      for (const Name bar : {"kyr_fences:fence", "kyr_fences:fence_gate"}) {
        Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"active_block_range", "2"}}});
        Hand anna(game, "anna");
        // Two stone walls, two nodes high, leave a lane at x = 3 that is closed at z = 1. Lava
        // poured in at z = 2 can flow only towards the villager at z = 5 and the bar behind it at
        // z = 6.
        for (const int y : {9, 10}) {
          for (int z = 1; z <= 7; ++z)
            for (const int x : {2, 4}) set_node({x, y, z}, {"kyr_core:stone"});
          set_node({3, y, 1}, {"kyr_core:stone"});
        }
        anna.go({3, 8.5, 3}).holds(bar).aim(Pos{3, 8, 6}, {0, 1, 0}).place();
        const Object villager = add_entity({3, 8.5, 5}, "mobs_yrm:villager");
        // From the top of the wall at x = 2, out of reach of the lava, she pours it onto the floor
        // at the closed end.
        anna.holds("kyr_buckets:bucket_lava").go({2.4, 10.5, 2}).aim(Pos{3, 8, 2}, {0, 1, 0}).place();
        anna.wait(7);  // by the burns alone it would still live
        // The bar must still stand, or nothing would have held the villager in the flow. An Object
        // whose entity is gone tests as false.
        SAME(values(node_name({3, 9, 6}), !villager), values(bar, true));
      }
    }};

const Test cactus{
    "a cactus pricks from afar, large mobs from farther away", [] {
      World world;
      set_node({3, 8, 3}, {"kyr_core:sand"});
      set_node({3, 9, 3}, {"kyr_core:cactus"});
      set_node({3, 10, 3}, {"kyr_core:cactus"});
      struct Row {
        Name mob;
        Vec pos;
        const char* costs;
      };
      // The pairs close in on each reach, measured from the middle of the cactus: the cow is
      // pricked at 1 but not at 1.1, the horse at 1.1 but not at 1.2, the ghast at 1.2 but not at
      // 1.3. The first row stands on top of the cactus.
      for (const Row& row :
          {Row{"try:cow", {3, 10.5, 3}, "2"}, Row{"try:cow", {4, 8.5, 3}, "2"}, Row{"try:cow", {4.1, 8.5, 3}, "0"},
              Row{"mobs_yrm:horse", {4.1, 8.5, 3}, "2"}, Row{"mobs_yrm:horse", {4.2, 8.5, 3}, "0"},
              Row{"mobs_yrm:ghast", {4.2, 8.5, 3}, "2"}, Row{"mobs_yrm:ghast", {4.3, 8.5, 3}, "0"}}) {
        Mob& mob = world.put(row.mob, row.pos);
        SAME(world.look(mob), row.costs);
        mob.object.remove();
      }
    }};

const Test breath{
    "land mobs drown in water and fish on land, once their breath is used up", [] {
      World world;
      world.wall_in();
      Mob& cow = world.put("try:cow");
      set_node({3, 9, 3}, {"kyr_core:water_source"});
      set_node({3, 10, 3}, {"kyr_core:water_source"});
      // Breath falls by one a look, and the look that brings it to 0 costs the first 4 health.
      // Here that is the fifteenth, so the sixteenth costs 4 as well.
      SAME(world.looks(cow, 16), "0000000000000044");
      set_node({3, 10, 3}, {"air"});
      world.looks(cow, 3);
      // With its head in air the cow regains one breath a look, from 0 to 3.
      SAME(cow.breath, 3);
      cow.breathes_in_water = true;
      world.looks(cow, 3);
      SAME(cow.breath, 6);
      set_node({3, 9, 3}, {"air"});
      // A breather of water now loses breath in air: from 6 it reaches 0 at the sixth look, so
      // five are free and two cost 4.
      SAME(world.looks(cow, 7), "0000044");
      // A breath_max of -1 turns drowning off, even though its breath is used up by now.
      cow.breath_max = -1;
      SAME(world.looks(cow, 2), "00");
    }};

const Test swimmers{
    "animals that swim for minutes don't drown", [] {
      Game game({.game = "tarnwick", .seed = 2, .settings = {{"mobs_spawn", "false"}}});
      Hand anna(game, "anna");
      anna.go(10, -600);
      anna.wait(1);
      // Indices 0 to 2 are llamas and 3 to 5 cows; a failure prints the indices of those hurt.
      std::vector<Mob*> animals;
      for (const char* animal : {"mobs_yrm:llama", "mobs_yrm:cow"})
        for (int i = 0; i < 3; ++i) animals.push_back(mob_of(add_entity({14, 1, -600}, animal)));
      std::string hurt;
      std::vector<double> before;
      for (const Mob* animal : animals) before.push_back(animal->health);
      anna.wait(150, 0.1);
      // Something for her to stand on, 66 nodes from where the animals were put, so the last
      // minute passes with her far away.
      set_node({80, 1, -600}, {"kyr_core:stone"});
      anna.go({80, 2, -600}).wait(60, 0.1);
      for (std::size_t i = 0; i < animals.size(); ++i)
        if (!animals[i]->object || animals[i]->health < before[i]) hurt += cat(i, " ");
      SAME(hurt, "");
    }};

const Test stuck{
    "a mob suffocates inside opaque nodes, from the third look on", [] {
      World world;
      world.wall_in();
      Mob& cow = world.put("try:cow");
      const auto in = [&](Name node) {
        set_node({3, 9, 3}, {node});
        return world.looks(cow, 4);
      };
      // The stone fills node 9, around the legs, while the head in node 10 stays free: that is
      // enough to suffocate.
      SAME(in("kyr_core:stone"), "0022");
      SAME(in("air"), "0000");
      // Again two free looks, since the time in air has set the count back. Glass lets a mob live
      // although it is as solid as stone.
      SAME(in("kyr_core:stone"), "0022");
      SAME(in("kyr_core:glass"), "0000");
      cow.suffocation = false;
      SAME(in("kyr_core:stone"), "0000");
    }};

const Test sun{
    "sunlight burns some mobs, unless rain or a helmet shields them", [] {
      World world;
      struct Row {
        double light, sunlight;
        bool ignites, rain;
        Name helmet;
        const char* costs;
      };
      // Rain shields from all three kinds of harm. A helmet is tried against sunlight_damage and
      // ignition, and a plain stone serves as one.
      for (const Row& row : {Row{0, 0, false, false, "", "0"}, Row{2, 0, false, false, "", "2"},
               Row{2, 0, false, true, "", "0"}, Row{0, 3, false, false, "", "3"},
               Row{0, 3, false, false, "kyr_core:stone", "0"}, Row{0, 0, true, false, "", "0 burns 10"},
               Row{0, 3, true, true, "", "0"}, Row{0, 0, true, false, "kyr_core:stone", "0"}}) {
        kyr_weather::change_weather(row.rain ? Name("rain") : Name("none"));
        // The weather has changed before the mob comes, so its look doesn't fall under that of the
        // row before.
        world.anna.wait(1.2);
        Mob& mob = world.put("try:cow");
        mob.light_damage = row.light;
        mob.sunlight_damage = row.sunlight;
        mob.ignited_by_sunlight = row.ignites;
        mob.armor_list.helmet = row.helmet;
        SAME(world.look(mob), row.costs);
        mob.object.remove();
      }
      // At midnight no sunlight can add to the loss, so the 1 comes from the rain.
      set_time_of_day(0);
      kyr_weather::change_weather("rain");
      world.anna.wait(1.2);
      Mob& mob = world.put("try:cow");
      mob.rain_damage = 1;
      SAME(world.look(mob), "1");
    }};

const Test edge{
    "a mob beyond the edge of the land vanishes silently", [] {
      World world;
      world.put("try:cow");
      // The cow stands at x and z 3, but its height of 8.5 is now beyond the edge: height counts
      // like the other axes.
      kyr_vars::vars().mapgen_edge_max = 5;
      world.anna.wait(1.1);
      // No entity at all may remain, so dropped items would fail this too.
      SAME(all_entities().size(), 0);
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
