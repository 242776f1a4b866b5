/*
 * Generates small worlds and checks what stands in them: node counts, places, light, and a hash of
 * whole chunks. The first test runs full games with the v7 generator; the rest build a Flat world,
 * whose setup function makes the settings and registrations before force_node asks for land. With
 * chunksize 2 the chunk at the origin spans -16 to 15, so one full layer is 32 * 32 = 1024 nodes,
 * the count that many checks expect. Setup functions are plain function pointers, so values that
 * vary between runs reach them through static variables.
 */
#include <set>
#include "engine/mapgen/biomes.h"
#include "engine/mapgen/chunk_buffer.h"
#include "engine/mapgen/pipeline.h"
#include "engine/server/game.h"
#include "engine/server/server.h"
#include "engine/testing/check.h"
#include "engine/world/map.h"
#include "engine/testing/small_world.h"

namespace engine {
namespace {

GameOptions hills(std::uint64_t seed) {
  return {
      .game = "proving",
      .seed = seed,
      .settings = {{"mg_name", "v7"}, {"chunksize", "2"}, {"active_block_range", "1"}},
      .pass_errors_on = true,
  };
}

// Everything but what trees may reach into from next door.
std::uint64_t content_of(Pos chunk) {
  // Left out at the sides in x and z only; y is taken in full, so 26 * 32 * 26 nodes are hashed.
  constexpr int reach = 3;
  std::uint64_t n = 0;
  for (int z = reach; z < 32 - reach; ++z)
    for (int y = 0; y < 32; ++y)
      for (int x = reach; x < 32 - reach; ++x) {
        const Node node = get_node(chunk + Pos{x, y, z});
        // Multiplying after each node makes the result depend on the order, so the same nodes in
        // other places give another number.
        n = (n ^ node.name.number() ^ static_cast<std::uint64_t>(node.byte)) * 0x9E3779B97F4A7C15u;
      }
  return n;
}

const Test order{
    "the same seed makes the same land, in whatever order its chunks come", [] {
      std::vector<Pos> chunks;
      // Low corners of 3 * 3 * 3 neighbouring chunks: i = 14 gives {2, 1, 1} * 32 - 16 = {48, 16,
      // 16}.
      for (int i = 0; i < 27; ++i) chunks.push_back(Pos{i % 3, i / 3 % 3, i / 9} * 32 - Pos{16, 16, 16});
      std::vector<std::uint64_t> first, second, other;
      {
        Game game(hills(5));
        for (Pos chunk : chunks) force_node(chunk);
        for (Pos chunk : chunks) first.push_back(content_of(chunk));
      }
      {
        Game game(hills(5));
        want_chunks(chunks);  // on all cores
        // From last to first, the reverse of the first game. The hashes below still follow the
        // order of the list, or the two vectors couldn't be compared.
        for (std::size_t i = chunks.size(); i-- > 0;) force_node(chunks[i]);
        for (Pos chunk : chunks) second.push_back(content_of(chunk));
      }
      CHECK(first == second);
      Game game(hills(6));
      for (Pos chunk : chunks) {
        force_node(chunk);
        other.push_back(content_of(chunk));
      }
      CHECK(first != other);
    }};

// A flat world with decorations of its own on its ground at height 8.
struct Flat : SmallWorld {
  explicit Flat(void (*define)()) : SmallWorld(define, -1) {}
};
void flat_ground() {
  set_map_setting("mg_name", "flat", true);
  set_map_setting("mg_flags", "nocaves,nodungeons", true);
  set_map_setting("chunksize", "2", true);
  register_node("a:stone", ItemDef{});
  register_node("a:grass", ItemDef{});
  register_node("a:plant", ItemDef{.light_passes = true, .walkable = false});
  register_node("a:post", ItemDef{});
  register_node("a:lamp", ItemDef{.light_source = 14});
  register_node("a:water", ItemDef{.walkable = false, .liquid = Liquid::source});
  register_alias("mapgen_stone", "a:stone");
  register_alias("mapgen_dirt_with_grass", "a:grass");
}
constexpr Pos corner{-16, -16, -16}, end{15, 15, 15};

// A plant on every place of the grass, but for what the case changes.
Decoration plants() { return {.on = {"a:grass"}, .square = 16, .fill = 10, .nodes = {"a:plant"}}; }
Decoration plants(void (*change)(Decoration&)) {
  Decoration d = plants();
  change(d);
  return d;
}

const Test placing{
    "decorations stand where they should", [] {
      struct Case {
        const char* what;
        void (*add)();
        Name node;
        int count;
        int y;
      };
      // Ground at 8 puts the first free node at 9; posts or water three high take 9 to 11, so what
      // stands upon them is at 12. The 1024 of the last case includes the outermost places, some
      // of whose neighbours lie in the next chunk.
      const Case table[] = {
          {"every place of the ground", [] { register_decoration(plants()); }, "a:plant", 1024, 9},
          {"in the place of the surface node",
              [] { register_decoration(plants([](Decoration& d) { d.offset = -1, d.force = true; })); }, "a:plant",
              1024, 8},
          {"not where something stands",
              [] {
                register_decoration({.on = {"a:grass"}, .square = 16, .fill = 10, .nodes = {"a:post"}});
                register_decoration(plants());
              },
              "a:plant", 0, 9},
          {"on every floor, so upon what came before",
              [] {
                register_decoration({.on = {"a:grass"}, .square = 16, .fill = 10, .nodes = {"a:post"}, .height = 3});
                register_decoration({.on = {"a:post"}, .square = 16, .fill = 10, .nodes = {"a:plant"}, .floors = true});
              },
              "a:plant", 1024, 12},
          {"on a lake, but not inside of it",
              [] {
                register_decoration({.on = {"a:grass"}, .square = 16, .fill = 10, .nodes = {"a:water"}, .height = 3});
                register_decoration(
                    {.on = {"a:water"}, .square = 16, .fill = 10, .nodes = {"a:plant"}, .force = true, .floors = true});
              },
              "a:plant", 1024, 12},
          {"not at other heights", [] { register_decoration(plants([](Decoration& d) { d.max_y = 7; })); }, "a:plant",
              0, 9},
          {"next to enough others only",
              [] { register_decoration(plants([](Decoration& d) { d.next_to = {"a:grass"}, d.next_to_count = 9; })); },
              "a:plant", 0, 9},
          {"with 8 around it at its own height",
              [] { register_decoration(plants([](Decoration& d) { d.next_to = {"a:grass"}, d.next_to_count = 8; })); },
              "a:plant", 1024, 9},
      };
      for (const Case& c : table) {
        // Static, as the setup lambda can capture nothing, and assigned apart from its
        // declaration, since an initializer would run for the first case only.
        static void (*add)();
        add = c.add;
        Flat world([] { flat_ground(), add(); });
        force_node({0, 0, 0});
        const std::vector<Pos> found = find_nodes(corner, end, {c.node});
        // found[0] is read only once the count has matched and isn't 0, so it exists.
        if (std::ssize(found) != c.count || (c.count && found[0].y != c.y))
          check_failed(__FILE__, __LINE__,
              cat(c.what, ": ", static_cast<int>(found.size()), " at ", found.empty() ? Pos{} : found[0]));
      }
    }};

const Test edges{
    "rock goes on beyond the edge of a chunk, and what grows out of it bears more", [] {
      Flat world([] {
        flat_ground();
        // Would put a lamp in place of stone at an open floor or ceiling. Stone here lies under
        // grass or goes on into the next chunk, so a lamp would mean that a chunk's edge was taken
        // for a surface.
        register_decoration({
            .on = {"a:stone"},
            .square = 16,
            .fill = 10,
            .nodes = {"a:lamp"},
            .offset = -1,
            .force = true,
            .floors = true,
            .ceilings = true,
        });
        // Ten posts on ground 8 fill 9 to 18 and cross the chunk's top at 15. The plants at 19
        // thus belong to the chunk above, which holds no grass itself.
        register_decoration({.on = {"a:grass"}, .square = 16, .fill = 10, .nodes = {"a:post"}, .height = 10});
        register_decoration({.on = {"a:post"}, .square = 16, .fill = 10, .nodes = {"a:plant"}, .floors = true});
      });
      for (int y : {-20, 0, 20}) force_node({0, y, 0});
      SAME(count_nodes({-16, -48, -16}, end, {"a:lamp"}), 0);
      SAME(count_nodes({-16, 19, -16}, {15, 19, 15}, {"a:plant"}), 1024);
    }};

const Test share{
    "a fill ratio is the share of the ground", [] {
      Flat world([] {
        flat_ground();
        set_map_setting("chunksize", "5", true);
        register_decoration({.on = {"a:grass"}, .square = 16, .fill = 0.1, .nodes = {"a:plant"}});
      });
      force_node({0, 0, 0});
      // One layer of the chunk is 80 * 80 = 6400 places. 640 random picks hit about 609 different
      // ones, and the bounds leave room on both sides of that.
      const int count = count_nodes({-32, 9, -32}, {47, 9, 47}, {"a:plant"});
      CHECK(count > 520 && count < 680);  // 640 tries, some at the same place
    }};

const Test across{
    "a tree at the edge of a chunk is whole, whichever side is made first", [] {
      for (int first : {0, 1}) {
        Flat world([] {
          flat_ground();
          static const auto tree = parse_schematic("P a:post force\nL a:plant\nlayer 1\nLLL\nLPL\nLLL\n");
          register_decoration({
              .on = {"a:grass"},
              .square = 16,
              .fill = 0.02,
              .schematic = tree.get(),
              .centre_x = true,
              .centre_z = true,
          });
        });
        for (int i = 0; i < 9; ++i) {
          const int at = first ? 8 - i : i;
          // Nine chunks, forwards or backwards: at = 5 gives {24, 0, -8}, which lies in the chunk
          // that begins at {16, -16, -16}.
          force_node(Pos{at % 3, 0, at / 3} * 32 - Pos{40, 0, 40});
        }
        int trees = 0, at_edge = 0;
        // The chunks reach from -48 to 47. Staying within -40 to 40 leaves out trees that would
        // stick out into land that wasn't made.
        for (Pos post : find_nodes({-40, 9, -40}, {40, 9, 40}, {"a:post"})) {
          ++trees;
          // The last and the first column of a chunk in x, below 0 too: -17 & 31 is 15 and -16 &
          // 31 is 16.
          at_edge += (post.x & 31) == 15 || (post.x & 31) == 16;
          // Where trees overlap, a forced post may stand in place of a neighbour's plant, so both
          // names count towards the nine.
          SAME(count_nodes(post - Pos{1, 0, 1}, post + Pos{1, 0, 1}, {"a:plant", "a:post"}), 9);
        }
        CHECK(trees > 20 && at_edge > 0);
      }
    }};

const Test ores{
    "ores keep to their heights and hosts, and about to their number", [] {
      Flat world([] {
        flat_ground();
        set_map_setting("chunksize", "5", true);
        register_ore({
            .kind = OreKind::scatter,
            .ore = "a:post",
            .in = {"a:stone"},
            .scarcity = 500,
            .count = 4,
            .size = 3,
            .max_y = -10,
        });
        register_ore({.kind = OreKind::stratum, .ore = "a:lamp", .in = {"a:stone"}, .min_y = 0, .max_y = 2});
      });
      force_node({0, 0, 0});
      // Heights -32 to -10 are 23 layers: 147200 / 500 gives 294 clusters, at 4 nodes each about
      // 1176, and 883 to 1469 pass.
      const int clusters = 80 * 80 * 23 / 500, found = count_nodes({-32, -32, -32}, {47, 47, 47}, {"a:post"});
      CHECK(found > clusters * 3 && found < clusters * 5);
      SAME(count_nodes({-32, -9, -32}, {47, 47, 47}, {"a:post"}), 0);
      SAME(count_nodes({-32, -32, -32}, {47, 47, 47}, {"a:lamp"}), 80 * 80 * 3);
    }};

const Test buffer{
    "a generator of the game changes the chunk through its buffer; light that it sets is there to stay", [] {
      Flat world([] {
        flat_ground();
        // One place in a square of 32 * 32, as 1024 / 1024 = 1. The empty schematic places no
        // node, so the decoration only marks where the callback puts its post.
        report_decoration(register_decoration({
            .name = "mark",
            .on = {"a:grass"},
            .square = 32,
            .fill = 1.0 / 1024,
            .schematic = keep(Schematic{}),
        }));
        register_on_generated([](Pos low, Pos high) {
          if (low != corner) return;
          ChunkBuffer& chunk = chunk_buffer();
          for (Pos mark : placed_decorations(decoration_id("mark"))) chunk.ids[chunk.index(mark)] = id_of("a:post");
          // A tunnel of 16 nodes inside the rock, where no daylight comes, so the 15 found later
          // can only be the light set here.
          for (int x = -8; x < 8; ++x) chunk.ids[chunk.index(x, 0, 0)] = air_id;
          chunk.set_light(15, 0);
          chunk.light_up(low, high, false);
          chunk.write();
        });
      });
      force_node({0, 0, 0});
      SAME(count_nodes(corner, end, {"a:post"}), 1);
      SAME(*natural_light_at({0, 0, 0}, 0.5), 15);
      // Opening and closing the rock over the tunnel disturbs the light there, and what the
      // callback set has to outlast it.
      set_node({0, 1, 0}, {"air"});
      set_node({0, 1, 0}, {"a:stone"});
      SAME(*natural_light_at({0, 0, 0}, 0.5), 15);
      force_node({0, -17, 0});  // its neighbour below arrives
      SAME(*natural_light_at({0, 0, 0}, 0.5), 15);
      // Outside the callback no chunk is being made, and asking for the buffer throws.
      CHECK(refuses<std::logic_error>([&] { chunk_buffer(); }));
    }};

const Test set_light{
    "light that a generator sets lasts, whether or not it is computed afterwards", [] {
      static bool computed;
      for (const bool first : {false, true}) {
        computed = first;
        Flat world([] {
          flat_ground();
          register_on_generated([](Pos low, Pos high) {
            if (low != corner) return;
            ChunkBuffer& chunk = chunk_buffer();
            chunk.ids[chunk.index(0, 0, 0)] = air_id;
            if (computed) chunk.light_up(low, high);
            // Comes last, after light_up or without it, so its 9 is what must remain in both runs.
            chunk.set_light(0, 9);
            chunk.write();
          });
        });
        force_node({0, 0, 0});
        // Stone takes the place of the lit air, and when the air returns it must have its 9 again,
        // though it lies in rock with no sky or lamp near.
        set_node({0, 0, 0}, {"a:stone"});
        set_node({0, 0, 0}, {"air"});
        SAME(*light_at({0, 0, 0}), 9);
      }
    }};

const Test dust{
    "snow lies on all ground and all trees, also where those end at the top of a chunk or above it", [] {
      struct Row {
        int ground, trees;
      };
      // Snow is due at ground + trees + 1, that is 15, 16, 16 and 19: once in the chunk's top
      // layer, then three times in the chunk above. Both orders are tried, as either chunk may be
      // the first to be made.
      for (const Row& row : {Row{14, 0}, {15, 0}, {12, 3}, {12, 6}})
        for (const int first : {0, 20}) {
          static Row land;
          land = row;
          Flat world([] {
            flat_ground();
            set_map_setting("mgflat_ground_level", number_text(land.ground), true);
            register_biome({.name = "cold",
                .top = "a:grass",
                .filler = "a:stone",
                .stone = "a:stone",
                .dust = "a:plant",
                .top_depth = 1});
            if (land.trees)
              register_decoration(
                  {.on = {"a:grass"}, .square = 16, .fill = 10, .nodes = {"a:post"}, .height = land.trees});
          });
          force_node({0, first, 0});
          force_node({0, 20 - first, 0});
          const int above = row.ground + row.trees + 1;
          SAME(values(row.ground, row.trees, first, count_nodes({-16, above, -16}, {15, above, 15}, {"a:plant"})),
              values(row.ground, row.trees, first, 1024));
        }
    }};

const Test buried{
    "a cave stays dark while the hill above it isn't there yet", [] {
      Flat world([] {
        flat_ground();
        set_map_setting("mgflat_ground_level", "40", true);
        register_on_generated([](Pos low, Pos high) {
          ChunkBuffer& chunk = chunk_buffer();
          // The topmost layer, with nothing made above it yet. Ground at 40 means 25 more nodes of
          // hill to come, so this opening mustn't be lit as if it lay under the sky.
          chunk.ids[chunk.index(0, high.y, 0)] = air_id;
          chunk.light_up(low, high);
          chunk.write();
        });
      });
      force_node({0, 0, 0});
      SAME(*natural_light_at({0, 15, 0}, 0.5), 0);
    }};

const Test dungeons{
    "dungeons are closed, joined and reported by a place on their floor", [] {
      Flat world([] {
        flat_ground();
        set_map_setting("chunksize", "5", true);
        set_map_setting("mgflat_ground_level", "100", true);
        set_map_setting("mg_flags", "nocaves,dungeons", true);
        register_node("a:cobble", ItemDef{});
        register_node("a:stair", ItemDef{});
        register_alias("mapgen_cobble", "a:cobble");
        register_alias("mapgen_stair_cobble", "a:stair");
        register_on_generated([] {
          const std::vector<Pos> rooms = placed_dungeons();
          if (rooms.empty()) return;
          // All air that can be reached from the first room: the others lie in it, and around it are walls.
          std::vector<Pos> reached{rooms[0]};
          std::set<Pos> seen{rooms[0]};
          std::string around;
          // Breadth first: reached is both queue and result, read by index because push_back may
          // move its elements. The limit ends a search that leaks out into open air.
          for (std::size_t i = 0; i < reached.size() && reached.size() < 20000; ++i)
            for (Pos side : {Pos{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {0, -1, 0}, {0, 1, 0}}) {
              const Pos to = reached[i] + side;
              const Name name = node_name(to);
              if (name == "air") {
                if (seen.insert(to).second) reached.push_back(to);
              } else if (!contains(around, name.text())) around += name.str() + " ";
            }
          // Names gather in the order they are met, hence both orders of cobble and stairs.
          // Another name here means a gap in the walls.
          CHECK(around == "a:cobble " || around == "a:cobble a:stair " || around == "a:stair a:cobble ");
          for (Pos room : rooms) {
            CHECK(seen.contains(room));
            SAME(node_name(room.below()), "a:cobble");
          }
        });
      });
      int found = 0;
      for (int i = 0; i < 6; ++i) {
        force_node({i * 80, 0, 0});
        // Spans just the chunk made now: i = 1 gives 48 to 127 in x. A chunk counts once, however
        // much cobble it has.
        found += !find_nodes({i * 80 - 32, -32, -32}, {i * 80 + 47, 47, 47}, {"a:cobble"}).empty();
      }
      // If none of the six had a dungeon, the checks in the callback would have passed over
      // nothing.
      CHECK(found > 0);
    }};

}  // namespace
}  // namespace engine
