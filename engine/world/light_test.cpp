/*
 * Holds the light of the map against a slow calculation that looks at the whole world again and
 * again. Random writes, batches, relighting and returning blocks all have to end in exactly the
 * light that Reference finds. Two more tests cover stored land above a cave and the course of the
 * day. The random numbers start from fixed seeds, so a failure comes back on the next run.
 */
#include <memory>
#include "engine/base/random.h"
#include "engine/mapgen/mapgen.h"
#include "engine/server/game.h"
#include "engine/testing/check.h"
#include "engine/testing/test_folder.h"
#include "engine/world/map.h"
#include "engine/world/world.h"

namespace engine {
namespace {

// A small world of 2 x 2 x 2 blocks with nothing around it but the sky.
constexpr int side = 32;
// The game goes first, since the constructor and the functions that reach into the map need it
// running.
struct SmallWorld {
  Game game{GameOptions{
      .game = "proving",
      .settings = {{"mg_name", "singlenode"}, {"chunksize", "1"}},
      .pass_errors_on = true,
  }};
  SmallWorld() {
    each([](Pos p) {
      // One cell in each block is enough to bring all eight into being.
      if (p.x % 16 == 0 && p.y % 16 == 0 && p.z % 16 == 0) force_node(p);
    });
  }

  template <class F> static void each(F f) {
    for (int z = 0; z < side; ++z)
      for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) f(Pos{x, y, z});
  }
  static bool inside(Pos p) { return p.x >= 0 && p.y >= 0 && p.z >= 0 && p.x < side && p.y < side && p.z < side; }
};

// Plainly right and slow: looks at every cell again until nothing changes.
struct Reference {
  // All light starts at 0 and can only rise, so the loop in the constructor comes to an end.
  std::vector<int> sun = std::vector<int>(side * side * side), lamps = sun;
  static std::size_t at(Pos p) { return static_cast<std::size_t>(p.x + side * (p.y + side * p.z)); }

  Reference() {
    std::vector<const ItemDef*> defs(sun.size());
    SmallWorld::each([&](Pos p) { defs[at(p)] = &def_at(p); });
    for (bool again = true; again;) {
      again = false;
      SmallWorld::each([&](Pos p) {
        const ItemDef& def = *defs[at(p)];
        int s = 0, l = def.light_source;
        if (def.light_passes)
          for (Pos d : {Pos{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}}) {
            // Outside the world there is full sun above and darkness on the other sides, as the
            // map is expected to treat land that was never made.
            const bool in = SmallWorld::inside(p + d), above = d.y > 0;
            const int its_sun = in ? sun[at(p + d)] : above ? 15 : 0;
            // Full sun from above stays 15 where sunlight passes; all other light loses one.
            s = std::max(s, above && its_sun == 15 && def.sunlight_passes ? 15 : its_sun - 1);
            l = std::max(l, in ? lamps[at(p + d)] - 1 : 0);
          }
        // Both values are written even if only one rose. The other can't have fallen, because its
        // neighbours never do.
        if (s > sun[at(p)] || l > lamps[at(p)]) {
          sun[at(p)] = s;
          lamps[at(p)] = l;
          again = true;
        }
      });
    }
  }

  void compare(const char* when) const {
    int wrong = 0;
    SmallWorld::each([&](Pos p) {
      const int is = get_node(p).light, should = sun[at(p)] | lamps[at(p)] << 4;
      // Only the first wrong cell is described, so one mistake doesn't flood the output; the count
      // of all follows below.
      if (is != should && !wrong++)
        check_failed(__FILE__, __LINE__,
            cat(when, ": light at ", p, " is ", is & 15, "/", is >> 4, ", not ", should & 15, "/", should >> 4));
    });
    SAME(wrong, 0);
  }
};

constexpr Name kinds[] = {"ground:stone", "ground:glass", "ground:water", "ground:torch"};
// Mostly air and stone, so that there are caves and shafts.
Name some_node(Random& random) {
  const auto n = random.next(0, 99);
  // 55 in a hundred are air and 37 stone. The last 8 are shared out among glass, water and
  // torches: 92 % 3 + 1 is 3, a torch.
  return n < 55 ? Name("air") : kinds[n < 92 ? 0 : n % 3 + 1];
}
Pos some_place(Random& random, int low = 0, int high = side - 1) {
  return {static_cast<int>(random.next(low, high)), static_cast<int>(random.next(low, high)),
      static_cast<int>(random.next(low, high))};
}
// The block must be loaded, as the pointer is used without a test.
void write(Pos p, Name name) { write_cell(*find_block(block_of(p)), cell_of(p), id_of(name), 0); }

const Test writes{
    "light is the same whichever way a world was built", [] {
      SmallWorld world;
      Random random(1);
      SmallWorld::each([&](Pos p) {
        // About a third of the cells keep what they had.
        if (random.next(0, 2)) write(p, some_node(random));
      });
      Reference().compare("after filling");
      for (int round = 0; round < 2; ++round) {
        for (int i = 0; i < 200; ++i) write(some_place(random), some_node(random));
        Reference().compare("after changes");
        for (const Name name : {Name("ground:stone"), Name("air"), Name("ground:torch")}) {
          std::vector<Pos> places;
          // The same place may come up twice, so the batch also covers duplicates.
          for (int i = 0; i < 500; ++i) places.push_back(some_place(random));
          set_nodes(places, {name});
        }
        Reference().compare("after writing many at once");
      }
      relight({0, 0, 0}, {31, 31, 31});
      Reference().compare("after relighting");
      SmallWorld::each([&](Pos p) {
        // Any byte may stand here, even light without an origin. Relighting has to clear that as
        // well as fill in what is missing.
        find_block(block_of(p))->light[cell_of(p)] = static_cast<std::uint8_t>(random.next(0, 255));
      });
      relight({0, 0, 0}, {31, 31, 31});
      Reference().compare("after repairing");
    }};

const Test arrivals{
    "a block that comes back has the light that its neighbours have now", [] {
      SmallWorld world;
      Random random(2);
      SmallWorld::each([&](Pos p) { write(p, some_node(random)); });
      for (int round = 0; round < 4; ++round) {
        // The rounds take the blocks (0,0,0), (1,0,1), (0,1,0) and (1,1,1), so both lower and
        // upper blocks go and come back.
        const Pos at{round & 1, round >> 1, round & 1};
        Block& block = *find_block(at);
        // Copies are needed, because the block is gone after unloading. Its light is deliberately
        // put back as it was, although the surroundings change in between.
        const std::vector<std::uint16_t> ids(block.ids, block.ids + Block::cells);
        const std::vector<std::uint8_t> light(block.light, block.light + Block::cells);
        unload_block(at);
        for (int i = 0; i < 400; ++i)
          if (const Pos p = some_place(random); block_of(p) != at) write(p, some_node(random));
        Block& again = make_block(at);
        std::copy(ids.begin(), ids.end(), again.ids);
        std::copy(light.begin(), light.end(), again.light);
        // This has to come before light_arrived, which passes over blocks that aren't generated.
        again.generated = true;
        again.recount();
        light_arrived(again);
        Reference().compare("after the arrival");
      }
    }};

const Test under_stored_land{
    "no sun shines into a cave while the land above it is only stored", [] {
      // Both cells lie at the top of their blocks, with y 31 just below the border at 32, and side
      // by side across the border between x 15 and 16. So the land over them is in other blocks.
      constexpr Pos cave{15, 31, 0}, next_block{16, 31, 0};
      const TestFolder folder;
      Game game({
          .game = "proving",
          .world = folder,
          .settings = {{"mg_name", "flat"}, {"mgflat_ground_level", "40"}},
          .pass_errors_on = true,
      });
      for (const Pos pos : {cave, next_block}) {
        force_node(pos);
        remove_node(pos);
      }
      game.restart();
      for (const Pos pos : {cave, next_block}) SAME(load_node(pos).name, "air");
      // Neither the sky nor the other cave may have lit them: the stored blocks above have to
      // count as cover.
      for (const Pos pos : {cave, next_block}) SAME(get_node(pos).light, 0);
    }};

const Test daylight{
    "the sun fades toward the night, lamps don't", [] {
      SmallWorld world;
      const Pos open{5, 20, 5};
      const struct {
        double time;
        int light;
      } table[] = {{0.5, 15}, {0.25, 15}, {0.775, 10}, {0, 4}, {0.1875, 4}, {0.9, 4}};
      for (const auto& [time, light] : table) SAME(*light_at(open, time), light);
      write(open, "ground:torch");
      SAME(*light_at(open, 0), 14);
      // The torch lets the sun through, so the natural light is still that of the night and leaves
      // out the 14.
      SAME(*natural_light_at(open, 0), 4);
      CHECK(!light_at({500, 0, 0}, 0.5));
    }};

}  // namespace
}  // namespace engine
