/*
 * Builds small scenes on a meadow, lets time pass and checks which nodes and items are left. The
 * rules act by chance, so the longer waits are many times the mean time a rule needs, its interval
 * times its chance; a slower rule needs a longer wait here. Scenes within one test share the same
 * ground and are set apart so that they don't disturb each other, and later steps often build on
 * what earlier ones left.
 */
#include "kyr_biomes/kyr_biomes.h"
#include "testing/meadow.h"
#include "kyr_item_entity/kyr_item_entity.h"

namespace tarnwick::kyr_core {
namespace {

const Test hardening{
    "lava and water harden where they meet", [] {
      // The water's place is relative to the lava. The row with {1, 0, 1} is the case where they
      // touch only at an edge and both stay as they are.
      struct Row {
        Node lava;
        Pos water;
        Name lava_becomes, water_becomes;
      } rows[] = {
          {{"kyr_core:lava_source"}, {1, 0, 0}, "kyr_core:obsidian", "kyr_core:water_source"},
          {{"kyr_core:lava_source"}, {0, 1, 0}, "kyr_core:obsidian", "kyr_core:water_source"},
          {{"kyr_core:lava_source"}, {0, -1, 0}, "kyr_core:lava_source", "kyr_core:stone"},
          {{"kyr_core:lava_source"}, {1, 0, 1}, "kyr_core:lava_source", "kyr_core:water_source"},
          {{"kyr_core:lava_flowing", 7}, {0, 0, -1}, "kyr_core:cobble", "kyr_core:water_source"},
          {{"kyr_core:lava_flowing", 7}, {0, 1, 0}, "kyr_core:cobble", "kyr_core:water_source"},
      };
      Meadow meadow;
      // Two up, so that the glass box, five nodes each way, stands on the ground without replacing
      // it. Filling it anew also clears away the row before.
      const Pos at = meadow.at + Pos{0, 2, 0};
      for (const Row& row : rows) {
        // Closed in, so that neither flows away before the other one notices.
        meadow.cover(at - Pos{2, 2, 2}, at + Pos{2, 2, 2}, "kyr_core:glass");
        set_node(at + row.water, {"kyr_core:water_source"});
        set_node(at, row.lava);
        // Lava cooling has an interval of one second and no chance, so one second is enough.
        meadow.wait(1);
        const std::string which = cat(row.lava.name, " and water at ", row.water, ": ");
        SAME(values(which, node_name(at)), values(which, row.lava_becomes));
        SAME(values(which, node_name(at + row.water)), values(which, row.water_becomes));
      }
    }};

const Test walled_up{
    "who stands in lava that hardens comes out on top of it, and so does their dog", [] {
      for (const Node& lava : {Node{"kyr_core:lava_source"}, Node{"kyr_core:lava_flowing", 7}}) {
        Meadow meadow;
        // One pit for the player and one for the wolf, three apart, so that a search within 2 of
        // one pit doesn't find who is in the other.
        const Pos pits[] = {meadow.at, meadow.at + Pos{3, 0, 0}};
        for (const Pos pit : pits)
          for (const Pos side : {Pos{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}})
            for (const int y : {0, 1}) set_node(pit + side + Pos{0, y, 0}, {"kyr_core:stone"});
        // She stands on the rim, which is two high, and puts the wolf on the floor of the pit.
        meadow.anna.go(pits[1] + Pos{0, 2, -1}).holds("mobs_yrm:wolf").aim(pits[1].below(), {0, 1, 0}).place();
        meadow.anna.go(pits[0]);
        for (const Pos pit : pits) {
          set_node(pit, lava);
          // Takes the place of a wall stone beside the lava, which makes the lava harden around
          // whoever stands in it.
          set_node(pit + Pos{0, 0, 1}, {"kyr_core:water_source"});
        }
        meadow.wait(1.5, 0.1);
        for (const Pos pit : pits) {
          // Stays 0 if nobody is found, so a victim that has died or vanished fails the check as
          // well.
          double height = 0;
          for (const Object one : objects_near(pit, 2))
            if (one.is_player() || one.is("mobs_yrm:wolf")) height = one.pos().y + one.collision_box().y0 - pit.y;
          SAME(values(lava.name, pit, height > 0.49), values(lava.name, pit, true));
        }
      }
    }};

const Test poured{
    "water poured at one's own feet, or beside them, saves who burns in a deep stream of lava", [] {
      for (const Pos aside : {Pos{0, 0, 0}, Pos{1, 0, 0}}) {
        Meadow meadow;
        const Pos feet = meadow.at, water = feet + aside;
        // A closed stone room, three nodes each way inside, with a ceiling of lava sources, so
        // that lava falls on every place in it.
        meadow.cover(feet - Pos{2, 1, 2}, feet + Pos{2, 3, 2}, "kyr_core:stone");
        meadow.cover(feet - Pos{1, 0, 1}, feet + Pos{1, 2, 1}, "air");
        meadow.cover(feet + Pos{-1, 3, -1}, feet + Pos{1, 3, 1}, "kyr_core:lava_source");
        meadow.wait(20);  // it runs down
        meadow.anna.go(feet).holds("kyr_buckets:bucket_water").wait(0.5, 0.1);
        // The answer to the command is kept for the message, to show whether the water was placed
        // at all.
        const std::string told = meadow.anna.line(cat("place water bucket ", water.x, " ", water.y, " ", water.z));
        meadow.wait(3, 0.1);
        const Player anna = meadow.anna.player();
        const double health = anna.health();
        meadow.wait(10, 0.1);
        // Burning for a moment is allowed. After three seconds she must be alive, lose no more
        // health in the next ten, and stand where there is room for her.
        const bool is_safe = health > 0 && anna.health() >= health && has_place(anna.pos());
        // Compares with an empty text so that a failure prints the whole story: where the water
        // went, what was answered, both health values and the last position.
        SAME(is_safe ? "" : cat(aside, ": ", told, ", ", health, " ", anna.health(), " ", anna.pos()), "");
      }
    }};

const Test droplets{
    "open lava throws glowing drops where particles are set to full, and nowhere else", [] {
      // The setting just below full must show no drops, which proves that the setting decides and
      // not the lava alone.
      for (const char* particles : {"high", "full"}) {
        Game game(GameOptions{
            .game = "tarnwick",
            .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}, {"kyr_node_particles", particles}},
            .pass_errors_on = true,
        });
        Hand anna(game, "anna");
        for (int x = 0; x < 5; ++x)
          for (int z = 0; z < 5; ++z) {
            force_node({x, 8, z});
            set_node({x, 8, z}, {"kyr_core:lava_source"});
          }
        anna.go({10, 9, 10}).wait(120, 1);
        const auto all = anna.heard();
        const auto is_drop = [](const std::string& line) {
          return line.find("kyr_particles_lava.png") != std::string::npos;
        };
        // The string_view makes this compare the letters; two plain char pointers would compare
        // addresses.
        SAME(values(particles, std::any_of(all.begin(), all.end(), is_drop)),
            values(particles, particles == std::string_view("full")));
      }
    }};

const Test washing{
    "water washes saplings away and lava burns them", [] {
      Meadow meadow;
      const Pos at = meadow.at;
      set_node(at, {"kyr_core:sapling"});
      // Stands away from the first sapling and waits for the lava.
      set_node(at + Pos{3, 0, 3}, {"kyr_core:sapling"});
      set_node(at + Pos{1, 0, 0}, {"kyr_core:water_source"});
      meadow.wait(2);
      CHECK(!group(get_node(at), "sapling"));
      SAME(meadow.lying("kyr_core:sapling"), 1);
      set_node(at + Pos{3, 1, 3}, {"kyr_core:lava_source"});
      // Burning has a chance of 5 each second, so 60 seconds are twelve times the mean.
      meadow.wait(60);
      CHECK(!group(get_node(at + Pos{3, 0, 3}), "sapling"));
      // Still the one that the water washed out: burn_away gives no drops.
      SAME(meadow.lying("kyr_core:sapling"), 1);
    }};

// How many of them stand upon each other.
int height(Pos pos, Name plant) {
  int n = 0;
  while (node_name(pos.above(n)) == plant) ++n;
  return n;
}

const Test columns{
    "cactus and cane grow three blocks high; cactus topples at a wall, cane falls with what bears it", [] {
      Meadow meadow;
      const Pos cactus = meadow.at, cane = cactus + Pos{0, 0, 2}, dry = cactus + Pos{0, 0, -2};
      set_node(cactus.below(), {"kyr_core:sand"});
      // Diagonal to the soil under the cane, the farthest place that grow_cane still accepts.
      set_node(cane + Pos{1, -1, 1}, {"kyr_core:water_source"});
      meadow.anna.holds("kyr_core:cactus").aim(cactus.below(), {0, 1, 0}).place();
      meadow.anna.holds("kyr_core:reeds").aim(cane.below(), {0, 1, 0}).place();
      meadow.anna.holds("kyr_core:reeds").aim(dry.below(), {0, 1, 0}).place();
      // Without water near, the cane can't even be placed.
      SAME(node_name(dry), "air");
      // Lies within the 0.9 that prick reaches; without its random speed it can't slide out of
      // that.
      add_item(Vec(cactus) + Vec{0.6, 0, 0}, "kyr_core:stick").set(kyr_item_entity::random_velocity, 0);
      meadow.wait(2);
      SAME(meadow.lying("kyr_core:stick"), 0);
      // Twenty times the mean of 25 * 40 seconds, for two steps of growth. The checks for exactly
      // 3 also show that growth stops there.
      meadow.wait(25 * 40 * 20, 5);
      SAME(height(cactus, "kyr_core:cactus"), 3);
      SAME(height(cane, "kyr_core:reeds"), 3);

      // Touches the second block only, so that one and the third fall and the first remains.
      set_node(cactus + Pos{1, 1, 0}, {"kyr_core:stone"});
      meadow.wait(1);
      SAME(height(cactus, "kyr_core:cactus"), 1);
      // Digs the ground and not the cane, so drop_canes_above has to take the whole column.
      meadow.anna.aim(cane.below()).dig();
      SAME(height(cane, "kyr_core:reeds"), 0);
    }};

const Test spreading{
    "grass spreads over dirt in the light, dies under what is opaque, and paths bear no solid block", [] {
      Meadow meadow;
      const Pos dirt = meadow.at + Pos{0, -1, 0}, covered = dirt + Pos{3, 0, 3}, path = dirt + Pos{0, 0, 2};
      set_node(dirt, {"kyr_core:dirt"});
      set_node(covered.above(), {"kyr_core:stone"});
      set_node(path, {"kyr_core:grass_path"});
      // Placed by hand, because turn_to_dirt_below runs on placing; the path must be dirt at once,
      // before any waiting.
      meadow.anna.holds("kyr_core:stone").aim(path, {0, 1, 0}).place();
      SAME(node_name(path), "kyr_core:dirt");
      // Ten times the mean for spreading, 30 * 20 seconds, and fifteen times the mean of 8 * 50
      // for grass to die under the stone.
      meadow.wait(30 * 20 * 10, 5);
      SAME(node_name(dirt), "kyr_core:dirt_with_grass");
      SAME(node_name(covered), "kyr_core:dirt");
      SAME(node_name(path), "kyr_core:dirt");
    }};

const Test old_grass{
    "dry grass of older worlds becomes grass when its land wakes", [] {
      Meadow meadow;
      const Pos at = meadow.at.below();
      set_node(at, {"kyr_core:dirt_with_dry_grass", 5});
      // Far enough away for the land to fall asleep; the replacement runs when it is loaded again
      // on her return.
      meadow.anna.go({500, 20, 0}).wait(3);
      meadow.anna.go(meadow.at).wait(3);
      const Node now = get_node(at);
      SAME(now.name, "kyr_core:dirt_with_grass");
      SAME(int{now.byte}, 5);
    }};

const Test decay{
    "leaves fall once their trunk is gone; those that somebody has placed stay", [] {
      Meadow meadow;
      const Pos at = meadow.at, low = at - Pos{4, 0, 4}, high = at + Pos{4, 8, 4};
      generate_tree(at, BIRCH_TREE_ID);
      const Pos own = at + Pos{1, 0, 2};
      meadow.anna.holds("kyr_core:birchleaves").aim(own.below(), {0, 1, 0}).place();
      const int before = count_nodes(low, high, {"group:leaves"});
      // Takes only the foot of the trunk. The rest still holds the leaves, so none may be missing
      // after 300 seconds.
      meadow.anna.aim(at).dig();
      meadow.wait(300, 5);
      SAME(count_nodes(low, high, {"group:leaves"}), before);
      for (Pos trunk : find_nodes(low, high, {"group:tree"})) dig_at(trunk, meadow.anna.player());
      // All but the one she placed: it has no trunk either, but doesn't count as orphaned.
      CHECK(count_nodes(low, high, {"group:orphan_leaves"}) == before - 1);
      int dropped = 0;  // what lies there doesn't last as long as the leaves
      for (int minute = 0; minute < 10; ++minute) {
        meadow.wait(60, 5);
        // An item that lies there for more than a minute is counted again, which is fine since the
        // sum only has to be above zero.
        dropped += meadow.lying("kyr_core:stick") + meadow.lying("kyr_core:birchsapling");
      }
      SAME(count_nodes(low, high, {"group:leaves"}), 1);
      SAME(node_name(own), "kyr_core:birchleaves");
      CHECK(dropped > 0);
    }};

const Test freezing{
    "in snowy lands still water freezes under the open sky, and ice melts beside a lamp", [] {
      // The registrations are handed to the meadow as its setup. Clearing the other biomes leaves
      // snowland as the only one, so the whole meadow is cold.
      Meadow meadow([] {
        register_node(":try:lamp", ItemDef{.light_passes = true, .light_source = 14});
        clear_biomes();
        register_biome({.name = "try:snowland", .fields = {kyr_biomes::_kyr_biome_type("snowy")}});
      });
      const Pos open = meadow.at + Pos{0, -1, 0}, roofed = open + Pos{4, 0, 4}, lit = open + Pos{-6, 0, -6},
                ice = lit + Pos{2, 0, 0};
      for (const Pos water : {open, roofed, lit}) set_node(water, {"kyr_core:water_source"});
      set_node(ice, {"kyr_core:ice"});
      // Three above the water, it keeps the full light of the sky from it, and 14 or less isn't
      // enough for freeze.
      set_node(roofed.above(3), {"kyr_core:stone"});
      // Two steps from the water and two from the ice, so its 14 arrives as 12 at both, above the
      // 10 at which freeze gives up. The melted ice therefore stays water.
      set_node(lit + Pos{1, 1, 0}, {"try:lamp"});
      // Eight times the mean for freezing, 32 * 8 seconds, and sixteen times the mean for melting.
      meadow.wait(32 * 8 * 8, 4);
      SAME(node_name(open), "kyr_core:ice");
      for (const Pos water : {roofed, lit, ice}) SAME(node_name(water), "kyr_core:water_source");
    }};

const Test flooding{
    "water that falls into a field washes away what stands around its foot, and what lay on that", [] {
      Meadow meadow;
      const Pos at = meadow.at, spring = at + Pos{0, 3, 0}, beside[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
      for (const Pos side : beside) {
        // Glass around the spring leaves the water no way but down.
        set_node(spring + side, {"kyr_core:glass"});
        set_node(at + side, {"kyr_farming:wheat"});
      }
      set_node(at + Pos{-1, 0, 0}, {"kyr_wool:white_carpet"});
      // The rail rests on the carpet, so it must go when the carpet is washed away, though no
      // water flows into its own place.
      meadow.anna.holds("kyr_minecarts:rail_v2").aim(at + Pos{-1, 0, 0}, {0, 1, 0}).place();
      SAME(node_name(at + Pos{-1, 1, 0}), "kyr_minecarts:rail_v2");
      // Beside the fall above its foot, nothing is washed away.
      set_node(at + Pos{1, 1, 0}, {"kyr_core:stone"});
      // Next to the falling water at the same height. That water has more water below it, so
      // runs_sideways refuses and the torch stays.
      set_node(at + Pos{1, 2, 0}, {"kyr_torches:torch", 1});
      set_node(spring, {"kyr_core:water_source"});
      meadow.wait(15);
      for (const Pos side : beside) CHECK(group(get_node(at + side), "water"));
      SAME(node_name(at + Pos{-1, 1, 0}), "air");
      SAME(node_name(at + Pos{1, 2, 0}), "kyr_torches:torch");
    }};

}  // namespace
}  // namespace tarnwick::kyr_core
