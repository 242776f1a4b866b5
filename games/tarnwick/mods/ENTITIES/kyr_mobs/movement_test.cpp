/*
 * Sets mobs down in small flat worlds, lets time pass through a player's hand and checks where
 * they went, how high they got and in what state they are. Tables of rows get a new world for each
 * row, so that no node or mob is left over from the row before. Nodes are centred on whole
 * numbers: the ground ends at y = 8, a mob upon it stands at 8.5, and heights such as 8.4 or 9
 * tell a fall or a hop from plain walking. What is compared often carries the row's own values, so
 * a failure names its row.
 */
#include "engine/mapgen/biomes.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {
namespace {

// 0.8 wide, so it fits a lane of one node; its lowest side is at 0, so a mob's position is also
// where its feet are.
constexpr Box body{-0.4, 0, -0.4, 0.4, 1.4, 0.4};

void define() {
  clear_decorations();  // over a fallen tree beside it a cow gets out of a fence
  register_mob(":try:cow", {.type = "animal", .collisionbox = body, .fear_height = 4, .follow = {"kyr_core:apple"}});
  register_mob(":try:wolf", {.type = "animal", .collisionbox = body});
  // It can fly in water sources alone: on land its flight check fails, and that is what sets off
  // the flopping.
  register_mob(
      ":try:fish", {.collisionbox = {-0.2, 0, -0.2, 0.2, 0.8, 0.2}, .fly = true, .fly_in = {"kyr_core:water_source"}});
}

// A mob at 3, 3 on the flat land looks to +z; one step before it lies z = 4.
struct World {
  // Must stay above the hand, which is built from it: members are made in the order in which they
  // are declared.
  Game game;
  Hand anna{game, "anna"};
  explicit World(const char* griefing = "true", const char* range = "1")
      : game({
            .game = "tarnwick",
            .settings = {{"mg_name", "flat"}, {"active_block_range", range}, {"mobs_griefing", griefing}},
            .pass_errors_on = true,
            .define = define,
        }) {
    force_node({3, 9, 3});
    anna.go({12, 8.5, 12});
  }
  // Both the object and the mob's own turning are set to 0, or a turn that is still under way
  // could lead it off +z.
  Mob& put(Name name, Vec pos = {3, 8.5, 3}) {
    Mob& mob = *mob_of(add_entity(pos, name));
    mob.object.set_yaw(0);
    mob.set_yaw(0);
    return mob;
  }
};

// Glass around a lane that is one node wide and leads to +z.
void build_lane() {
  // Closed at z = 1 and open at z = 12. The walls reach from y = 9 to 12, far higher than a hop,
  // so +z is the one way to go.
  for (int z = 1; z <= 12; ++z)
    for (int y = 9; y <= 12; ++y)
      for (const int x : {2, 3, 4}) set_node({x, y, z}, {x != 3 || z == 1 ? Name("kyr_core:glass") : Name("air")});
}

const Test pits{
    "a mob that wanders about goes down a step, but not where it would fall deep, burn or drown", [] {
      struct Row {
        int depth;
        Name floor;
        double fear;
        bool goes;
      };
      constexpr Name stone = "kyr_core:stone", lava = "kyr_core:lava_source", water = "kyr_core:water_source";
      // With two nodes dug out the ground is y = 6 and the drop 8.6 + 0.4 - 6 = 3, less than the 4
      // it fears. With five it is y = 3, below where the search ends, which counts as free fall. A
      // fear of 0 switches that check off, so it goes down the same pit.
      for (const Row& row : {Row{2, stone, 4, true}, Row{5, stone, 4, false}, Row{5, stone, 0, true},
               Row{1, lava, 4, false}, Row{1, water, 4, false}}) {
        World world;
        build_lane();
        for (int z = 5; z <= 8; ++z)
          for (int y = 8; y > 2; --y) set_node({3, y, z}, {y > 8 - row.depth ? Name("air") : row.floor});
        // Lava and water come up to the brim, level with the ground: here it is the liquid that
        // must hold the mob back, not the depth.
        if (row.floor != stone)
          for (int z = 5; z <= 8; ++z) set_node({3, 8, z}, {row.floor});
        Mob& mob = world.put("try:cow");
        mob.fear_height = row.fear;
        double lowest = 9;
        for (int second = 0; second < 60; ++second) {
          world.anna.wait(1);
          // A mob that is gone counts as having been at 0, so one that burned or drowned can't
          // pass for one that stayed out.
          lowest = std::min(lowest, mob.object ? mob.object.pos().y : 0);
        }
        SAME(values(row.depth, row.floor, row.fear, lowest < 8.4), values(row.depth, row.floor, row.fear, row.goes));
      }
    }};

const Test jumps{
    "a mob hops onto blocks and leaps over gaps, but neither onto thin ones nor over fences", [] {
      struct Row {
        Name mob, front, above;
        int gap;
        void (*change)(Mob&);
        const char* goes;
      };
      constexpr Name air = "air", stone = "kyr_core:stone", cow = "try:cow", husk = "mobs_yrm:husk";
      const auto same = [](Mob&) {};
      // Snow and carpet are crossed without a hop, since do_jump leaves them to plain walking. A
      // second stone shuts the space above the first for a cow that isn't fighting. Fences and
      // walls are refused even in a fight, which is why the husk gets a row with a wall.
      for (const Row& row :
          {Row{cow, air, air, 0, same, "over"}, Row{cow, stone, air, 0, same, "over, hops"},
              Row{cow, stone, air, 0, [](Mob& m) { m.jump = false; }, "stays"},
              Row{cow, stone, stone, 0, same, "stays"}, Row{cow, "kyr_core:snow", air, 0, same, "over"},
              Row{cow, "kyr_wool:white_carpet", air, 0, same, "over"},
              Row{cow, "kyr_fences:fence", air, 0, same, "stays"}, Row{husk, "kyr_walls:cobble", air, 0, same, "stays"},
              Row{husk, air, air, 1, same, "over, hops"}, Row{husk, air, air, 2, same, "stays"}}) {
        World world;
        build_lane();
        set_node({3, 9, 6}, {row.front});
        set_node({3, 10, 6}, {row.above});
        for (int z = 6; z < 6 + row.gap; ++z)
          for (int y = 8; y > 2; --y) set_node({3, y, z}, {air});
        Mob& mob = world.put(row.mob);
        row.change(mob);
        // She draws the cow with the apple and the husk as its prey. A cow halts 3 nodes from her,
        // at about z = 10, well past the obstacle at 6.
        world.anna.go({3, 8.5, 13}).holds({"kyr_core:apple"});
        double highest = 0;
        // Looks every tenth of a second, as a hop is over too soon to be caught by a look at the
        // end.
        for (int step = 0; step < 80; ++step) {
          world.anna.wait(0.1);
          highest = std::max(highest, mob.object.pos().y);
        }
        const std::string what = cat(row.mob, " ", row.front, " ", row.above, " ", row.gap, ": ");
        // Over means past the far side of the block, z = 6.5, or for a gap of one node past 7.5,
        // so that hanging at the edge doesn't count.
        SAME(cat(what, mob.object.pos().z > 6.5 + row.gap ? "over" : "stays", highest > 9 ? ", hops" : ""),
            cat(what, row.goes));
      }
    }};

const Test hops{
    "a mob that can't walk hops where it is, and turns after four times", [] {
      World world;
      Mob& mob = world.put("try:cow");
      // With no chance to walk it may jump with nothing before it, and without speed to the side
      // each jump adds to the count that ends in a turn.
      mob.walk_chance = 0;
      mob.pause_timer = 1000;
      // One hop is a rise above 9 and a landing below 8.6; waiting for both keeps a single hop
      // from being counted twice.
      const auto hop = [&](int times) {
        const double before = mob.object.yaw();
        while (times-- > 0) {
          while (mob.object.pos().y < 9) world.anna.wait(0.1);
          while (mob.object.pos().y > 8.6) world.anna.wait(0.1);
        }
        return mob.object.yaw() == before ? "looks there" : "turns";
      };
      SAME(hop(3), "looks there");
      // The count lives on in the mob between the calls: these are the fourth and fifth hops, and
      // the fourth makes it turn.
      SAME(hop(2), "turns");
    }};

const Test sight{
    "monsters see players through what they could walk through", [] {
      for (const auto& [between, sees] : {std::pair("air", true), {"kyr_flowers:poppy", true},
               {"kyr_core:water_source", true}, {"kyr_core:stone", false}}) {
        World world;
        build_lane();
        // Three nodes high and as wide as the lane, so no line of sight passes beside or over
        // them.
        for (const int y : {9, 10, 11}) set_node({3, y, 6}, {Name(between)});
        const Mob& husk = world.put("mobs_yrm:husk");
        world.anna.go({3, 8.5, 9}).wait(0.5);
        SAME(values(between, husk.attack == world.anna.player()), values(between, sees));
      }
    }};

const Test following{
    "an animal comes to who holds what it likes, and keeps a little away", [] {
      World world;
      Mob& mob = world.put("try:cow");
      mob.walk_chance = 1;
      world.anna.go({3, 8.5, 11}).holds(ItemStack("kyr_core:apple"));
      world.anna.wait(8);
      CHECK(mob.following == world.anna.player());
      // It starts 8 nodes away and should halt at about 3; the bounds leave one node to either
      // side.
      const double apart = distance(mob.object.pos(), world.anna.player().pos());
      CHECK(apart > 2 && apart < 4);
      invis().insert("anna");
      world.anna.wait(0.3);
      CHECK(!mob.following);
      invis().clear();
      world.anna.wait(0.3);
      CHECK(mob.following);
      world.anna.holds(ItemStack());
      world.anna.wait(0.3);
      CHECK(!mob.following);
      // Her hand is still empty, so from here on it is the owner's name alone that decides whom it
      // follows.
      mob.type = "npc";
      mob.owner = "anna";
      mob.order = "follow";
      world.anna.wait(0.3);
      CHECK(mob.following);
      mob.owner = "bert";
      world.anna.wait(0.3);
      CHECK(!mob.following);
    }};

const Test fleeing{
    "a mob runs from what it fears, when it sees it", [] {
      World world;
      Mob &mob = world.put("try:cow"), &wolf = world.put("try:wolf", {3, 8.5, 7});
      wolf.pause_timer = 100;
      mob.runaway_from = {"try:wolf"};
      // Hides the wolf at z = 7 from the cow at z = 3: fear alone must not make it run, it has to
      // see the wolf.
      for (int x = 0; x < 7; ++x)
        for (const int y : {9, 10, 11}) set_node({x, y, 5}, {"kyr_core:stone"});
      mob.walk_chance = 0;
      world.anna.wait(0.5);
      SAME(mob.state, "stand");
      for (int x = 0; x < 7; ++x)
        for (const int y : {9, 10, 11}) set_node({x, y, 5}, {"air"});
      world.anna.wait(3);
      SAME(mob.state, "runaway");
      // The wolf is on the side of +z, so away from it is -z: from 3 it has to get below 0.
      CHECK(mob.object.pos().z < 0);
      mob.state = "stand";
      mob.runaway_from = {"player"};
      // She is now of a kind that it fears and stands 3 nodes away, but an owner is left out
      // before the list is looked at.
      mob.owner = "anna";
      world.anna.go(mob.object.pos() + Vec{0, 0, 3}).wait(0.5);
      SAME(mob.state, "stand");
    }};

const Test eating{
    "a mob eats what grows, unless its kind or the world objects", [] {
      struct Row {
        const char *griefing, *left;
        std::optional<bool> answer;
      };
      // No answer from on_replace lets it eat just as true does, since an empty optional doesn't
      // equal false. In the last row the world's rule forbids it, whatever the kind says.
      for (const Row& row : {Row{"true", "kyr_core:dirt", {}}, Row{"true", "kyr_core:dirt", true},
               Row{"true", "kyr_core:stone", false}, Row{"false", "kyr_core:stone", {}}}) {
        World world(row.griefing);
        set_node({3, 8, 3}, {"kyr_core:stone"});
        Mob& mob = world.put("try:cow");
        // Keeps it from jumping, and it eats only while it has no speed up or down.
        mob.order = "stand";
        // One in one: no call is lost to chance.
        mob.replace_rate = 1;
        mob.replace_what = {{"kyr_core:stone", "kyr_core:dirt", -1}};
        mob.replace_delay = 0.5;
        mob.on_replace = [answer = row.answer](Mob&) { return answer; };
        world.anna.wait(3);
        SAME(node_name({3, 8, 3}), row.left);
      }
    }};

const Test bitten{
    "a mob eats nothing that was put in place of its food meanwhile", [] {
      World world("true");
      set_node({3, 8, 3}, {"kyr_core:stone"});
      Mob& mob = world.put("try:cow");
      mob.order = "stand";
      mob.replace_rate = 1;
      mob.replace_what = {{"kyr_core:stone", "kyr_core:dirt", -1}};
      mob.replace_delay = 0.5;
      // Static, so that the lambda reaches it without a capture; it outlives the test, hence the
      // reset below.
      static bool bites;
      bites = false;
      mob.on_replace = [] {
        bites = true;
        return true;
      };
      // Stops within about 0.1 seconds of the bite, while the 0.5 seconds until the node changes
      // are still running.
      for (int step = 0; step < 30 && !bites; ++step) world.anna.wait(0.1);
      SAME(values(bites, node_name({3, 8, 3})), values(true, "kyr_core:stone"));
      set_node({3, 8, 3}, {"kyr_core:diamondblock"});
      // Longer than the delay, so the change has come due and found another name than that of the
      // stone it bit.
      world.anna.wait(0.6);
      SAME(node_name({3, 8, 3}), "kyr_core:diamondblock");
    }};

const Test flops{
    "a fish on land flops about until it is back in the water", [] {
      World world;
      Mob& fish = world.put("try:fish");
      fish.hp_max = fish.health = 100;
      double highest = 0;
      for (int i = 0; i < 25; ++i) {
        world.anna.wait(0.1);
        highest = std::max(highest, fish.object.pos().y);
      }
      SAME(fish.state, "flop");
      CHECK(highest > 9);
      // A pool of three by three nodes, two deep, around the place where the fish is put back.
      for (int x = 2; x <= 4; ++x)
        for (int z = 2; z <= 4; ++z)
          for (const int y : {7, 8}) set_node({x, y, z}, {"kyr_core:water_source"});
      fish.object.set_pos({3, 7.5, 3});
      fish.walk_chance = 0;
      world.anna.wait(2);
      // Flopping had set a pull downwards; with the state alone put right it would still sink.
      SAME(values(fish.state, fish.object.acceleration()), "stand (0,0,0)");
    }};

const Test herds{
    "the cows of a herd look the same way, all of them, and not where the sheep does", [] {
      for (const int count : {3, 4}) {
        World world("true", "2");
        // A ring of fence, which cows don't jump, keeps the herd together and within view of each
        // other.
        for (int x = 0; x <= 15; ++x)
          for (int z = 0; z <= 15; ++z)
            if (x == 0 || x == 15 || z == 0 || z == 15) set_node({x, 9, z}, {"kyr_fences:fence"});
        std::vector<Object> cows;
        for (int i = 0; i < count; ++i) cows.push_back(world.put("mobs_yrm:cow", {i + 2, 8.5, i + 2}).object);
        // The last cow is what the others are measured against, so it leaves the list: its cosine
        // with itself would always be 1.
        const Object sheep = world.put("mobs_yrm:sheep", {5, 8.5, 2}).object, last = cows.back();
        cows.pop_back();
        constexpr int looks = 600;
        double with_cow = 0, with_sheep = 0;  // 1: always the same way, 0: any, -1: the opposite
        for (int i = 0; i < looks; ++i) {
          world.anna.wait(1);
          for (const Object cow : cows) {
            with_cow += std::cos(cow.yaw() - last.yaw());
            with_sheep += std::cos(cow.yaw() - sheep.yaw());
          }
        }
        // An average cosine of 0.3: for three cows 600 * 2 * 0.3 = 360 out of 1200. Herds that
        // look about at random would come out near 0.
        const double share = looks * (count - 1) * 0.3;
        SAME(values(count, with_cow > share, with_sheep < share), values(count, true, true));
      }
    }};

const Test in_love{
    "two cows in love come to each other from afar", [] {
      World world("true", "4");
      std::vector<Object> cows;
      // 12 nodes apart, so they have to walk to each other before there can be a calf.
      for (const double x : {-3, 9}) cows.push_back(world.put("mobs_yrm:cow", {x, 8.5, 3}).object);
      for (const Object cow : cows)
        world.anna.holds({"kyr_farming:wheat_item"}).go(cow.pos() + Vec{0, 0, 2}).aim(cow).place();
      world.anna.go({12, 8.5, 12});
      const auto is_cow = [](Object object) { return object.is("mobs_yrm:cow"); };
      // Ends as soon as a third cow is there, the calf, and gives up after 30 seconds.
      for (int second = 0; second < 30 && std::ranges::count_if(all_entities(), is_cow) < 3; ++second)
        world.anna.wait(1);
      SAME(std::ranges::count_if(all_entities(), is_cow), 3);
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
