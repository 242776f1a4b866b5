/*
 * Checks the rules by which the world changes, in two ways. Some tests let time pass in a meadow
 * until the periodic rules and leaf timers have done their work; others call cool_lava,
 * grow_cactus or grow_papyrus directly and so don't depend on chance. Where a test runs through a
 * table of rows, the place is built anew for each row, because the rows share one meadow.
 */
#include "testing/meadow.h"

namespace brenmoor::default_ {
namespace {

constexpr Pos at = Meadow::at;

// Builds upwards from the bottom; the byte is the same for the whole column.
void stack(Pos bottom, Name node, int count, int byte = 0) {
  for (int i = 0; i < count; ++i) set_node(bottom.above(i), {node, byte});
}
// Counts the plants within ten nodes from the ground and doesn't ask whether they are connected,
// so a plant above a gap counts too.
int height(Name node) { return count_nodes(at, at.above(9), {node}); }

const Test lava{
    "lava that touches water becomes stone, its sources obsidian", [] {
      Meadow meadow;
      Meadow::cover(at - Pos{4, 2, 4}, at + Pos{4, -1, 4}, "default:stone");
      // Three pools, at x -3, 0 and 3, each with ice right beside it.
      for (int x = -3; x <= 3; x += 3) {
        set_node(at + Pos{x, -1, 0}, {"default:lava_source"});
        set_node(at + Pos{x, -1, 1}, {"default:ice"});
      }
      // A fourth source, two nodes from the nearest ice. With stone between them nothing cools it,
      // so it must still be lava at the end.
      set_node(at + Pos{0, -1, 3}, {"default:lava_source"});
      // Enough for twenty rounds of the cooling rule, which runs every two seconds and acts by
      // chance.
      meadow.anna.wait(40);
      SAME(count_nodes(at - Pos{4, 1, 4}, at + Pos{4, 0, 4}, {"default:obsidian"}), 3);
      SAME(node_name(at + Pos{0, -1, 3}), "default:lava_source");

      // Flowing lava is cooled by a direct call, so the result and the sound are there without
      // waiting.
      set_node(at, {"default:lava_flowing"});
      cool_lava(at, get_node(at));
      SAME(node_name(at), "default:stone");
      SAME(meadow.anna.heard().back(), cat("sound default_cool_lava gain 0.2 at ", at));
    }};

const Test walled_up{
    "who pours water beside them into the lava in which they burn isn't walled in", [] {
      int saved = 0;
      // One depth only covers the feet, the other goes higher. With four seeds each that makes
      // eight runs, each in a new meadow.
      for (const int deep : {1, 3})
        for (int chance = 0; chance < 4; ++chance) {  // some burn before the lava is cold
          Meadow meadow;
          seed_random(chance);
          // A block of stone, hollowed out to a shaft of 3 by 3, which is then filled with lava
          // from the bottom to the given depth.
          Meadow::cover(at - Pos{2, 1, 2}, at + Pos{2, 3, 2}, "default:stone");
          Meadow::cover(at - Pos{1, 0, 1}, at + Pos{1, 3, 1}, "air");
          Meadow::cover(at - Pos{1, 0, 1}, at + Pos{1, deep - 1, 1}, "default:lava_source");
          meadow.anna.go(at).holds("bucket:bucket_water");
          meadow.anna.line(cat("place water bucket ", at.x + 1, " ", at.y, " ", at.z));
          meadow.anna.wait(10, 0.1);
          const Player anna = meadow.anna.player();
          const bool is_alive = anna.health() > 0;
          saved += is_alive;
          // Whoever has died passes here. A survivor must have room at the place where they stand,
          // or the message names depth and position.
          SAME(!is_alive || has_place(anna.pos()) ? "" : cat(deep, " deep: ", anna.pos()), "");
        }
      // If nobody lived through any of the eight runs, the check above would have proved nothing.
      CHECK(saved > 0);
    }};

const Test columns{
    "cactus and papyrus grow four nodes high, each on its soil and in the light", [] {
      Meadow meadow;
      struct Row {
        Name plant, soil;
        // Water is the distance of a source along x, at the height of the soil, and roof the
        // height of a stone above the lowest plant; 0 means none. Before and after are heights of
        // the column.
        int byte, water, roof, before, after;
      } rows[] = {
          {"default:cactus", "default:sand", 0, 0, 0, 3, 4},
          {"default:cactus", "default:sand", 0, 0, 0, 4, 4},
          {"default:cactus", "default:dirt", 0, 0, 0, 1, 1},
          {"default:cactus", "default:desert_sand", 4, 0, 0, 1, 1},  // it lies on its side
          {"default:cactus", "default:sand", 0, 0, 3, 3, 3},
          {"default:papyrus", "default:dirt", 0, 3, 0, 1, 2},
          {"default:papyrus", "default:dirt", 0, 4, 0, 1, 1},
          {"default:papyrus", "default:sand", 0, 1, 0, 1, 1},
      };
      for (const Row& row : rows) {
        // Six nodes are enough to clear the last row's column of at most four and its roof at
        // three. The ground is renewed next, which also fills the hole where water was.
        stack(at, "air", 6);
        Meadow::cover(at - Pos{5, 1, 5}, at + Pos{5, -1, 5}, "default:dirt_with_grass");
        set_node(at.below(), {row.soil});
        if (row.water) set_node(at + Pos{row.water, -1, 0}, {"default:water_source"});
        // In the row with a roof, three cactuses reach right up to the stone, so there is no air
        // for a fourth.
        if (row.roof) set_node(at.above(row.roof), {"default:stone"});
        stack(at, row.plant, row.before, row.byte);
        (row.plant == "default:cactus" ? grow_cactus : grow_papyrus)(at, get_node(at));
        SAME(
            cat(row.plant, " on ", row.soil, " ", height(row.plant)), cat(row.plant, " on ", row.soil, " ", row.after));
      }
    }};

const Test cutting{
    "who cuts papyrus takes what stands above the cut, as far as it is allowed", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      anna.go(at + Pos{2, 0, 0});
      is_protected.replace([](Pos pos, const std::string&) { return pos == at.above(4); });
      // Five plants, with only the topmost protected. Cutting the second takes the third and
      // fourth along and stops at the fifth.
      stack(at, "default:papyrus", 5);
      CHECK(dig_at(at.above(), anna.player()));
      SAME(height("default:papyrus"), 2);  // the lowest one and the protected one
      SAME(node_name(at.above(4)), "default:papyrus");
    }};

const Test ground{
    "bare dirt turns into what grows beside or above it, and back where it is covered", [] {
      Meadow meadow;
      // The fourth row shows that a neighbour counts more than the plant above, the fifth that
      // covered dirt stays bare even beside grass.
      struct Row {
        Name ground, above, beside, becomes;
      } rows[] = {
          {"default:dirt", "default:grass_3", "default:stone", "default:dirt_with_grass"},
          {"default:dirt", "default:dry_grass_3", "default:stone",
              "default:dirt_with_grass"},  // dry grass is grass, too
          {"default:dirt", "default:snow", "default:stone", "default:dirt_with_snow"},
          {"default:dirt", "default:grass_3", "default:dirt_with_snow", "default:dirt_with_snow"},
          {"default:dirt", "default:stone", "default:dirt_with_grass", "default:dirt"},
          {"default:dirt_with_grass", "default:glass", "default:stone", "default:dirt_with_grass"},
          {"default:dirt_with_grass", "default:stone", "default:stone", "default:dirt"},
          {"default:dry_dirt_with_dry_grass", "default:stone", "default:stone", "default:dry_dirt"},
          {"default:dirt_with_snow", "default:water_source", "default:stone", "default:dirt"},
      };
      for (const Row& row : rows) {
        // Stone all around removes what the last row left, so that only the chosen neighbour can
        // spread.
        Meadow::cover(at - Pos{1, 1, 1}, at + Pos{1, 0, 1}, "default:stone");
        set_node(at, {row.ground});
        set_node(at + Pos{0, 0, 1}, {row.beside});
        set_node(at.above(), {row.above});
        // Grass spreads and fades by a small chance, so the time is long: 400 intervals of the
        // spreading rule and 300 of the fading one.
        meadow.anna.wait(2400, 6);
        SAME(cat(row.ground, " under ", row.above, ": ", node_name(at)),
            cat(row.ground, " under ", row.above, ": ", row.becomes));
      }
    }};

const Test leaves{
    "placed leaves stay; natural ones fall with their last trunk, but never their own item", [] {
      Meadow meadow;
      meadow.anna.holds("default:leaves").aim(at.below(), {0, 1, 0}).place();
      SAME(int(get_node(at).byte), 1);
      set_node(at + Pos{1, 1, 0}, {"default:tree"});
      // A second trunk, four nodes from the leaves along x and thus just outside their radius of
      // 3. It must not hold them.
      set_node(at + Pos{-3, 1, 0}, {"default:tree"});
      // The highest of these leaves is three above the trunk, the farthest that felling it
      // reaches.
      for (int i = 0; i < 3; ++i) set_node(at + Pos{1, 2 + i, 0}, {"default:leaves"});
      set_node(at + Pos{2, 2, 0}, {"default:apple"});
      meadow.anna.go(at - Pos{7, 0, 7});
      remove_node(at + Pos{1, 1, 0});
      // One second more than the longest time a loosened leaf can take.
      meadow.anna.wait(13);
      // The one that is left is the placed leaf. It was in reach of the felled trunk as well, but
      // its byte of 1 spared it.
      SAME(count_nodes(at - Pos{4, 0, 4}, at + Pos{4, 8, 4}, {"default:leaves"}), 1);
      SAME(Meadow::lying("default:leaves"), 0);
      SAME(Meadow::lying("default:apple"), 1);
    }};

}  // namespace
}  // namespace brenmoor::default_
