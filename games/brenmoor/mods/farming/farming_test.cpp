/*
 * Plays through the life of a field: tilling, sowing, wetting, growth, harvest and what may
 * displace a crop. Most tests set nodes in a meadow, let a player or the passing of time act on
 * them and compare the node that results. Growth is driven by calling grow_plant directly, so that
 * no test waits for a timer. The last test registers its own plants while a game loads and reads
 * back their definitions.
 */
#include "engine/terminal/called.h"
#include "testing/meadow.h"
#include "farming/farming.h"

namespace brenmoor::farming {
namespace {

// Soil goes here and the plant at Meadow::at, right above it.
constexpr Pos ground = Meadow::at.below();

const Test tilling{
    "a hoe tills what has open sky above it, and breaks after its last use", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      anna.go(Vec(Meadow::at) + Vec{0, 0, -2}).holds("farming:hoe_wood").aim(ground);
      struct Row {
        Name before, after;
      };
      // The first three are tilled, each into its own soil. Snowy dirt and soil that is already
      // tilled stay as they are.
      for (const Row& row : {
               Row{"default:dirt_with_coniferous_litter", "farming:soil"},
               Row{"default:dry_dirt_with_dry_grass", "farming:dry_soil"},
               Row{"default:desert_sand", "farming:desert_sand_soil"},
               Row{"default:dirt_with_snow", "default:dirt_with_snow"},
               Row{"farming:soil_wet", "farming:soil_wet"},
           }) {
        set_node(ground, {row.before});
        anna.use();
        SAME(node_name(ground), row.after);
      }
      set_node(ground, {"default:dirt"});
      // Anything but air above the dirt is enough to refuse, here a tuft of grass.
      set_node(Meadow::at, {"default:grass_1"});
      anna.use();
      SAME(node_name(ground), "default:dirt");
      remove_node(Meadow::at);
      // Three of the 30 uses went to the rows that were tilled, and the refused tries cost none.
      // So i starts at 4, and the hoe must be in hand before each use up to the thirtieth.
      for (int i = 4; i <= 30; ++i) {
        SAME(anna.player().wielded().name, "farming:hoe_wood");
        set_node(ground, {"default:dirt"});
        anna.use();
      }
      CHECK(anna.player().wielded().empty());
    }};

const Test lawn{
    "who places seeds on the lawn reads what soil they need, and sows them once it is tilled", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // Here the player acts through typed lines, so the answers in words are tested too.
      for (const char* line : {"give wheat seed", "give stone hoe", "aim ground"}) anna.line(line);
      CHECK(contains(anna.line("place wheat seed"), "seeds go into free soil that a hoe has tilled"));
      anna.line("use hoe");
      CHECK(contains(anna.line("place wheat seed"), "Wheat Seed at "));
    }};

const Test wetting{
    "tilled soil is wet near water, dries out, and is lost unless something grows on it", [] {
      Meadow meadow;
      const Pos high = Meadow::at.above(20);
      struct Row {
        Name soil, above;
        int water;
        const char* expected;
      };
      // The number is the distance of the water along both x and z: at 3 it still wets the soil,
      // at 4 no longer. Dry soil turns to dirt when bare but stays under a seed, and wet soil
      // under a crop first becomes dry. Stone on top turns it to dirt even near water.
      const Row rows[] = {
          {"farming:soil", "air", 3, "farming:soil_wet"},
          {"farming:soil", "air", 4, "default:dirt"},
          {"farming:dry_soil", "farming:seed_wheat", 4, "farming:dry_soil"},
          {"farming:desert_sand_soil_wet", "farming:cotton_3", 4, "farming:desert_sand_soil"},
          {"farming:soil_wet", "default:stone", 3, "default:dirt"},
      };
      for (const Row& row : rows) {
        set_node(high.below(), {"default:stone"});
        set_node(high, {row.soil});
        set_node(high.above(), {row.above});
        const Pos water = high + Pos{row.water, -1, row.water};
        // Stone below and on four sides keeps the water from flowing closer to the soil, which
        // would spoil the distance.
        for (const Pos side : {Pos{0, -1, 0}, Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}, Pos{0, 0, -1}})
          set_node(water + side, {"default:stone"});
        set_node(water, {"default:water_source"});
        meadow.game.run(400, 1);
        // Put on both sides of the comparison, so that a failure shows which row it was.
        const std::string which = cat(row.soil, " ", row.above, " ", row.water, ": ");
        SAME(values(which, node_name(high)), values(which, row.expected));
        // Clears the place for the next row. It reaches to 5 because the stone beside water at 4
        // stands there.
        Meadow::cover(high - Pos{1, 1, 1}, high + Pos{5, 1, 5}, "air");
      }
    }};

const Test growing{
    "a seed sprouts on any tilled soil that suits it, its stages grow on wet soil in daylight", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      anna.go(Vec(Meadow::at) + Vec{0, 0, -2}).holds("farming:seed_wheat 9");
      const Pos plant = Meadow::at;
      // Gives name, byte and whether a timer runs, as in "farming:wheat_1 3 goes on".
      const auto now = [&] {
        return cat(get_node(plant).name, " ", int{get_node(plant).byte}, timer_at(plant) ? " goes on" : "");
      };
      anna.aim(ground, {0, 1, 0}).place();
      SAME(now(), "air 0");
      // Sowing asks only for tilled soil. Wheat wants "grassland", so this seed can be set on
      // desert soil but will not sprout there.
      set_node(ground, {"farming:desert_sand_soil"});
      anna.place();
      SAME(now(), "farming:seed_wheat 1 goes on");
      SAME(anna.player().wielded().count, 8);
      // The old timer is stopped first, so a timer seen afterwards was started by grow_plant
      // itself.
      const auto grow = [&] {
        stop_timer(plant);
        grow_plant(plant);
      };
      grow();
      // On soil that doesn't suit it the seed stays and no new timer is started.
      SAME(now(), "farming:seed_wheat 1");
      set_node(ground, {"farming:soil"});
      grow();
      // Dry soil is enough for sprouting, once it is of the right kind.
      SAME(now(), "farming:wheat_1 3 goes on");
      grow();
      // A stage on dry soil doesn't grow but keeps its timer, so it tries again later.
      SAME(now(), "farming:wheat_1 3 goes on");
      set_node(ground, {"farming:soil_wet"});
      // The soil is wet now, so only the dark of midnight holds the plant back.
      set_time_of_day(0);
      grow();
      SAME(now(), "farming:wheat_1 3 goes on");
      set_time_of_day(0.5);
      // Seven calls lead from stage 1 to stage 8. The eighth finds the plant ripe and must change
      // nothing, and no timer goes on.
      for (int i = 0; i < 8; ++i) grow();
      SAME(cat(now(), ", ", called(node_name(plant))), "farming:wheat_8 3, Wheat (8)");
      int wheat = 0;
      for (int i = 0; i < 1000; ++i)
        for (const ItemStack& drop : node_drops(get_node(plant))) wheat += drop.name == "farming:wheat";
      // The expected mean is one and a half wheat for each ripe plant, 1500 in 1000 drops, with
      // room for chance.
      CHECK(wheat > 1400 && wheat < 1600);
    }};

const Test spared{
    "no other plant takes the place of a crop, but walls and water do, and leave the harvest", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      anna.go(Vec(Meadow::at) + Vec{0, 0, -2});
      set_node(ground, {"farming:soil_wet"});
      // Each thing is tried on the top of the soil and on the crop itself, with a fresh ripe crop
      // each time.
      for (const char* held :
          {"farming:seed_wheat", "default:sapling", "default:apple", "flowers:rose", "default:cobble"})
        for (const Pos aim : {ground, Meadow::at}) {
          set_node(Meadow::at, {"farming:wheat_8", 3});
          anna.holds(cat(held, " 2")).aim(aim, {0, 1, 0});
          refuses([&] { anna.place(); });
          // What can't be walked through takes the crop's place: one of the two is used up and the
          // wheat goes to the player. Everything else must leave crop, stack and inventory as they
          // were.
          const bool is_wall = item_def(Name(held)).walkable;
          SAME(cat(held, " ", node_name(Meadow::at)), cat(held, " ", is_wall ? held : "farming:wheat_8"));
          SAME(anna.player().wielded().count, is_wall ? 1 : 2);
          SAME(anna.player().inventory().contains("main", "farming:wheat"), is_wall);
        }
      set_node(Meadow::at, {"farming:wheat_8", 3});
      anna.holds("bucket:bucket_water").aim(Meadow::at).place();
      SAME(node_name(Meadow::at), "default:water_source");
      // Water washes the crop out, so the harvest lies on the ground and not in her inventory.
      CHECK(meadow.lying("farming:wheat") > 0);
    }};

const Test seeds{
    "who digs grass for its seeds goes to the tufts, past dirt that has grass on it and grass that lies there", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // Farther away than the other things called grass, the ground at her feet and the item two
      // nodes off, so going to the nearest match would fail.
      const Pos tuft = Meadow::at + Pos{0, 0, 6};
      const std::pair<const char*, const char*> lands[] = {
          {"default:dirt_with_grass", "default:grass_3"}, {"default:dry_dirt_with_dry_grass", "default:dry_grass_3"}};
      // Inside this loop ground is the name of a node and hides the position of the same name.
      for (const auto& [ground, grass] : lands) {
        Meadow::cover(Meadow::at - Pos{7, 1, 7}, Meadow::at + Pos{7, -1, 7}, ground);
        set_node(tuft, {grass});
        add_item(Vec(Meadow::at) + Vec{0, 0, 2}, "default:grass_1");
        anna.go(Meadow::at).holds({}).wait(1.5);
        // The first letter is left out so that "Grass" and "grass" both match; the position
        // decides.
        CHECK(contains(anna.line("dig grass"), cat("rass at ", tuft)));
      }
    }};

const Test registration{
    "a plant of one stage is ripe at once; without stages there is none", [] {
      Game game("brenmoor", [] {
        // An empty plant has 0 steps, so nothing is registered and the result is empty.
        CHECK(!register_plant("try:none", {}));
        const auto leek = register_plant("try:leek", {.steps = 1, .fertility = {"grassland"}});
        SAME(cat(leek->seed, " ", leek->harvest), "try:seed_leek try:leek");
      });
      // No description was given, so the name is made from the part after the colon.
      SAME(item_def("try:leek").description, "Leek");
      // The first stage is also the last, so it has no next one.
      CHECK(!item_def("try:leek_1").fields[next_plant] && !registered_plants().contains("none"));
      // The second entry of a ripe stage's drop falls one time in two.
      SAME(double{item_def("try:leek_1").drop.entries[1].rarity}, 2);
      const auto burns = [](Name item) { return craft_result(Method::fuel, 1, {ItemStack(item)}).seconds; };
      SAME(cat(burns("stairs:stair_straw"), " ", burns("stairs:slab_straw")), "2 1");
    }};

}  // namespace
}  // namespace brenmoor::farming
