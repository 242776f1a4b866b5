/*
 * Walks along a strip of land at height -200 and examines the dungeons that generation puts there.
 * Two of the tests start a game with a fixed seed, step 80 nodes at a time along x, force the land
 * to exist and search the chunk around that spot. One of them reads the chests and compares two
 * runs, the other sends a player over the stairs. The last test needs no land: it registers an
 * entry and asks for the loot at chosen heights and dungeon types.
 */
#include "testing/meadow.h"
#include <numbers>
#include "dungeon_loot/dungeon_loot.h"
#include "engine/mapgen/biomes.h"

namespace brenmoor::dungeon_loot {
namespace {

const Test found{
    "dungeons hold the same chests every time, against a wall, with what belongs there", [] {
      std::string first;
      // The second pass builds the game anew from the same seed, and its text must equal what the
      // first pass left in first.
      for (int time = 0; time < 2; ++time) {
        Game game{GameOptions{
            .game = "brenmoor",
            .seed = 5,
            .settings = {{"mg_name", "v7"}, {"active_block_range", "1"}},
            .pass_errors_on = true,
            .define = [] { limits().CHESTS_MIN = 2; },
        }};
        std::string seen;
        // At most 20 chunks are visited, x from 0 to 1520. The length of seen is looked at between
        // chunks, so a chunk that was begun is read to its end.
        for (int x = 0; x < 1600 && seen.size() < 400; x += 80) {
          force_node({x, -200, 0});
          const auto [low, high] = chunk_at({x, -200, 0});
          for (const Pos pos : find_nodes(low, high, {"default:chest"})) {
            seen += cat(pos, " ");
            // The byte of a chest holds its facing, and the node on that side is where the wall
            // must be.
            const Pos wall = node_at(Vec(pos) + facing_direction(get_node(pos).byte));
            if (node_name(wall) == "air")
              check_failed(__FILE__, __LINE__, cat("the chest at ", pos, " has no wall behind it"));
            int stacks = 0;
            for (const ItemStack& stack : inventory(pos).list("main")) {
              if (stack.empty()) continue;
              ++stacks;
              seen += cat(stack.to_text(), " ");
              // Neither deep nor shallow.
              CHECK(stack.name != "default:obsidian" && stack.name != "default:sand" && stack.name != "default:dirt");
              // Other items pass whatever their wear is. A tool must lie between both bounds, so
              // one with wear 0 fails.
              CHECK(stack.def().kind != ItemKind::tool || (stack.wear >= 13107 && stack.wear <= 49151));
            }
            CHECK(stacks <= limits().STACKS_PER_CHEST_MAX);
          }
        }
        // Without this, two passes that found no chest would compare equal and the test would
        // prove nothing.
        CHECK(seen.size() > 100);
        // Skipped in the first pass, when first is still empty.
        if (time) SAME(seen, first);
        first = seen;
      }
    }};

const Test stairs{
    "who finds a dungeon walks up and down its stairs", [] {
      Game game{GameOptions{
          .game = "brenmoor",
          .seed = 5,
          .settings = {{"mg_name", "v7"}, {"active_block_range", "1"}},
          .pass_errors_on = true,
      }};
      Hand anna(game, "anna");
      int climbed = 0;
      for (int x = 0; x < 1600 && climbed < 10; x += 80) {
        force_node({x, -200, 0});
        const auto [low, high] = chunk_at({x, -200, 0});
        for (const Pos stair : find_nodes(low, high, {"group:stair"})) {
          const Vec up = facing_direction(get_node(stair).byte);
          const auto is_stair = [](Pos pos) { return group(node_name(pos), "stair") != 0; };
          // The second condition keeps the middle of a flight out: the air above a lower stair is
          // no floor.
          const auto is_floor = [&](Pos pos) { return node_name(pos) == "air" && !is_stair(pos.below()); };
          const Pos below = node_at(Vec(stair) - up);
          // Climbs one forward and one up until the flight ends. With stairs at (0,0,0) and
          // (1,1,0) that rise along x, above begins at (1,1,0), which is a stair, and ends at
          // (2,2,0).
          Pos above = node_at(Vec(stair) + up).above();
          while (is_stair(above)) above = node_at(Vec(above) + up).above();
          if (!is_floor(below) || !is_floor(above)) continue;  // in the middle of a flight, or at a corner
          ++climbed;
          const auto walk = [&](Pos from, Vec way, Pos to) {
            // Half a node is taken off because a position is the middle of a node and her feet
            // belong at its bottom.
            anna.go(Vec(from) - Vec{0, 0.5, 0}).turn(yaw_of(way) * 180 / std::numbers::pi, 0).keys({Key::up});
            // A flight that rises n nodes is n + 1 nodes long on the level, so this allows 0.2 of
            // a node more. For one stair it is 2.2 / 4 = 0.55 seconds for 2 nodes.
            anna.wait((std::abs(to.y - from.y) + 1.2) / 4);  // she walks 4 nodes a second
            // Her feet are on the border between two nodes; the 0.1 makes the rounding choose the
            // upper one. Only the height is compared.
            if (node_at(anna.player().pos() + Vec{0, 0.1, 0}).y != to.y)
              check_failed(__FILE__, __LINE__, cat("from ", from, " she came to ", anna.player().pos(), ", not ", to));
          };
          walk(below, up, above);
          walk(above, -up, below);
        }
      }
      // Keeps the test from passing when hardly a stair was found.
      CHECK(climbed > 3);
    }};

const Test registry{
    "heights and kinds of dungeons decide what may be found", [] {
      Game game("brenmoor");
      register_(Entry{.name = "try:thing", .chance = 1, .y = Range{-5, 5}, .types = {"ice"}});
      const auto has = [](int y, Name type, Name item) {
        return std::ranges::count(_internal_get_loot(y, type), item, &Entry::name) > 0;
      };
      // The upper height counts as inside: 5 is found and 6 is not. Height 0 would fit, but the
      // type is wrong.
      CHECK(has(5, "ice", "try:thing") && !has(6, "ice", "try:thing") && !has(0, "normal", "try:thing"));
      CHECK(has(-600, "normal", "default:mese") && !has(-600, "normal", "default:sand"));
      CHECK(has(10, "sandstone", "default:cactus") && has(10, "sandstone", "default:dirt") &&
            !has(10, "ice", "default:dirt"));
    }};

}  // namespace
}  // namespace brenmoor::dungeon_loot
