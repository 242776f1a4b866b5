/*
 * Builds pieces of worlds and checks which nodes end up where. The first test makes its own level
 * out of a small room file, so that single positions can be foretold. The second counts floor,
 * markers and crates in chunks of level 167, and the third looks at a world that is one maze.
 * force_node comes first in each, so that the area exists before it is read.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "engine/testing/test_folder.h"
#include "zadevarur/br_core.h"

namespace lumquist::br_core {
namespace {

constexpr int bottom = level_bottom(3);

void register_marks() {
  // The leading colon permits a prefix other than the mod's own and is no part of the name, as the
  // later checks for try:wall show.
  register_node(":try:wall", ItemDef{.groups = {{"solid", 1}, {"full_solid", 1}}});
  register_node(":try:place", ItemDef{.groups = {{"clear_after_mapgen", 1}}});
  register_node(":try:crate", {});
  // Counts up instead of setting a flag, so that a second run on the same crate would show as 2.
  register_on_generate_node("try:crate", [](Pos pos) { meta(pos).set("filled", meta(pos).whole("filled") + 1); });
}

// Segments of 40 nodes: a floor with a crate and a mark, and above it a second storey that one entry leaves out.
void write_rooms(const TestFolder& folder) {
  // 1 + 2 + 37 = 40 nodes: the crate stands at x = 1, the mark at x = 2.
  const std::string row(40, 'W'), rest = cat(".cm", std::string(37, '.'), "\n");
  std::string floor = "W try:wall\nc try:crate\nm try:place\n\nlayer 0\n", things = "\nlayer 1\n";
  for (int z = 0; z < 40; ++z) {
    floor += row + "\n";
    // Rows run from the far side to the near one: the last one written is found at z = 0 of a
    // segment.
    things += z == 39 ? rest : std::string(40, '.') + "\n";
  }
  // The empty layer 19 makes the room 20 high, like the segheight of the biome.
  write_file(folder / "room.mts", floor + things + "\nlayer 19\n");
}

const Test generator{
    "a level is built of segments, whatever size of chunks is wished, and what was marked in them is done", [] {
      const TestFolder folder;
      write_rooms(folder);
      Game game({
          .game = "lumquist",
          .world = folder,
          .seed = 1,
          .settings = {{"mg_name", "v7"}, {"chunksize", "3"}, {"active_block_range", "1"}},
          .pass_errors_on = true,
          .define =
              [] {
                register_marks();
                register_level({.level = 3, .segsize = 40});
                const std::string file = world_folder() + "/room.mts";
                // The first entry fits layer 1 only and keeps layer 2 empty, the second fits
                // layers 2 and 3. So floors lie at 0 and 40, with air at 20 and 60.
                register_biome({
                    .level = 3,
                    .segheight = 20,
                    .schems = {{.name = file, .vertical_segments = {1}, .rotation = "0", .skip_above = 1},
                        {.name = file, .vertical_segments = {0, 1, 1}, .rotation = "0"}},
                });
              },
      });
      SAME(map_setting("mg_name"), "singlenode");
      const Pos corner{-32, bottom, -32};
      SAME(force_node(corner).name, "try:wall");
      for (const Pos segment : {corner, corner + Pos{40, 0, 0}, corner + Pos{40, 0, 40}}) {
        SAME(node_name(segment), "try:wall");
        SAME(node_name(segment.above(20)), "air");
        SAME(node_name(segment.above(40)), "try:wall");
        SAME(node_name(segment.above(60)), "air");
        // The mark stood here and has been cleared by its group.
        SAME(node_name(segment + Pos{2, 1, 0}), "air");
        SAME(meta(segment + Pos{1, 1, 0}).whole("filled"), 1);
      }
      SAME(node_name({7, bottom + 7, -9}), "br_core:null_node");
      SAME(force_node({0, bottom + 80, 0}).name, "air");
      SAME(force_node({0, bottom + 160, 0}).name, "air");
    }};

const Test loot{
    "crates stand in level 167, in some of the places that are meant for them", [] {
      Game game({
          .game = "lumquist",
          .seed = 1,
          .settings = {{"mg_name", "v7"}, {"active_block_range", "1"}, {"br_enable_loot_crates", "true"}},
          .pass_errors_on = true,
      });
      int crates = 0;
      for (const int x : {0, 80, 160}) {
        // 80 nodes apart, so each round gets another chunk.
        const auto [low, high] = chunk_at({x, level_bottom(167), 0});
        SAME(force_node(low).name, "br_core:concrete_ruined_grey");
        SAME(count_nodes(low, {high.x, low.y, high.z}, {"br_core:concrete_ruined_grey"}), 80 * 80);
        SAME(count_nodes(low, high, {"group:clear_after_mapgen", "group:init_loot_crate"}), 0);
        crates += count_nodes(low, high, {"br_core:loot_crate"});
      }
      // Chance decides on each place, so only the sum of three chunks is bounded.
      CHECK(crates > 0 && crates < 60);
    }};

const Test maze{
    "a world may be one maze at every height", [] {
      const TestFolder folder;
      write_file(folder / "_world_storage.txt", "return {br_mapgen=\"ryokou\"}");
      Game game({
          .game = "lumquist",
          .world = folder,
          .seed = 1,
          .settings = {{"mg_name", "v7"}, {"active_block_range", "1"}},
          .pass_errors_on = true,
      });
      for (const int y : {-500, 5000}) {
        force_node({0, y, 0});
        const auto [low, high] = chunk_at({0, y, 0});
        // A chunk has 80 * 80 * 80 = 512000 nodes, so this asks for about 2 percent.
        CHECK(count_nodes(low, high, {"br_core:concrete_dirty_grey"}) > 10000);
      }
      Hand anna(game, "anna");
      for (const char* place : {"/level 12", "/level 96"}) {
        game.run(0.5);
        // Read before each command, so the second round shows that level 12 did not bring its own
        // plain sky.
        SAME(cat(view(anna.player()).sky.day_sky, " ", *view(anna.player()).day_night_ratio), "#b1b2b1 0.7");
        anna.say(place);
      }
    }};

}  // namespace
}  // namespace lumquist::br_core
