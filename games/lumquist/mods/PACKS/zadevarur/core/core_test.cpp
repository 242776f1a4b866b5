/*
 * Runs the game with players who join, leave, die and use commands, and checks the level they are
 * recorded on, the sky they see and the things they carry. The level is recorded while the game
 * runs, so most checks after a move let a little time pass first. Most tests start from the
 * options of rooms(), while the one for developers takes the game as it comes. Nodes and items
 * named "try:" are made up for a single test, through the function that rooms() is given.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "engine/testing/test_folder.h"
#include "zadevarur/br_core.h"
#include "zadevarur/core/achievements.h"

namespace lumquist::br_core {
namespace {

// The function is a plain pointer, so a lambda passed here can't capture anything. Without one,
// the game runs with its own definitions alone.
GameOptions rooms(void (*define)() = nullptr) {
  return {
      .game = "lumquist",
      .seed = 1,
      .settings = {{"mg_name", "singlenode"}, {"active_block_range", "1"}},
      .pass_errors_on = true,
      .define = define,
  };
}

const Test changes{
    "players change levels, see other skies and remember where they were", [] {
      Game game(rooms());
      Hand anna(game, "anna");
      // No step has run yet, so check_levels hasn't found the level. Half a second later it has.
      SAME(*br_spawn::recorded_level("anna"), -1);
      game.run(0.5);
      SAME(*br_spawn::recorded_level("anna"), 0);
      SAME(view(anna.player()).sky.base_color, "#001");
      SAME(plain_text(anna.say("/level 12")), "Going to level 12");
      SAME(get_level(anna.player().pos()), 12);
      SAME(*view(anna.player()).day_night_ratio, 0.2);
      anna.leave();
      // The recorded level is the one she stands on, so check_levels sees no change. welcome has
      // to bring the sky back.
      anna.join("anna");
      SAME(values(*view(anna.player()).day_night_ratio, view(anna.player()).sky.base_color), "0.2 #001");
      CHECK(level_tracker::has_visited(anna.player(), 12) && !level_tracker::has_visited(anna.player(), 17));
      // Each fails in its own way: 3 is in range but doesn't exist, 181 is out of range, and "abc"
      // and the missing number are read as -1.
      for (const char* wrong : {"/level 3", "/level 181", "/level -1", "/level abc", "/level"})
        SAME(strip_colors(anna.say(wrong)),
            "List of levels: \n0, 1, 2, 5, 12, 17, 31, 37, 45, 51, 62, 96, 154, 167, 180\nThis level: 12");

      anna.say("/level 96");
      game.run(0.1);
      // The city's cycle lasts 600 s and starts at 240 s here: sin(3.14 * 240 / 600) is about
      // 0.951.
      CHECK(std::abs(*view(anna.player()).day_night_ratio - 0.951) < 0.001);
      anna.go({0, level_bottom(4) + 30, 0});  // no such level
      game.run(0.2);
      // check_levels skips heights without a level, so the record still names the last one that
      // exists.
      SAME(*br_spawn::recorded_level("anna"), 96);
      // She arrives at x 0 and z 0 without the command, and still has to end up near 50, 50.
      anna.go({0, level_bottom(180) + 60, 0});
      game.run(0.1);
      CHECK(std::abs(anna.player().pos().x - 50) < 1 && std::abs(anna.player().pos().z - 50) < 1);
    }};

const Test daylight{
    "day and night of the city go on where the world left them", [] {
      const TestFolder folder;
      GameOptions options = rooms();
      options.world = folder;
      Game game(options);
      Hand anna(game, "anna");
      game.run(0.5);
      anna.say("/level 96");
      // The stone gives her something to stand on during the long run that follows.
      const Pos feet = node_at(anna.player().pos());
      set_node(feet, {"kelv_stone:stone"});
      anna.go(feet.above());
      game.run(400, 10);  // from 240 s over the end of the cycle
      // 240 s and 400 s make 640 s, which is 40 s into the next cycle, so the light is about 0.21.
      CHECK(std::abs(*view(anna.player()).day_night_ratio - std::sin(3.14 * 40 / 600)) < 0.01);
      game.restart();
      anna.join("anna");
      game.run(0.2);
      CHECK(*view(anna.player()).day_night_ratio < 0.06);
      SAME(view(anna.player()).sky.day_sky, "#80aed9");
      anna.say("/level 12");
      game.run(0.2);
      // Off the city's level the light is fixed again, and its cycle has no more say.
      SAME(*view(anna.player()).day_night_ratio, 0.2);
    }};

const Test death{
    "who dies on a level comes back on it, and has been nowhere else", [] {
      Game game(rooms());
      Hand anna(game, "anna");
      game.run(0.5);
      anna.say("/level 45");
      game.run(0.2);
      anna.player().set_health(0);
      anna.player().respawn();
      game.run(0.5);
      CHECK(get_level(anna.player().pos()) == 45 && *br_spawn::recorded_level("anna") == 45);
      // Being somewhere on the level isn't enough: the height has to be within one node of where
      // the level puts its arrivals.
      CHECK(std::abs(anna.player().pos().y - br_spawn::get_level_y(45)) <= 1);
      anna.say("/level 180");
      game.run(0.2);
      anna.player().set_health(0);
      anna.player().respawn();
      game.run(3);
      // Coming from level 180 to level 0 earns this one. Had the respawn led through level 0, even
      // for a moment, she would have it now.
      CHECK(!achievements::has(anna.player(), "Rebirth"));
    }};

const Test developers{
    "developers are warned for seven seconds, unless they don't want it", [] {
      // Without the options of rooms() the game runs in developer mode, which welcome needs to
      // show the warning and the minimap.
      Game game("lumquist");
      Hand anna(game, "anna");
      const auto warning = [&] {
        return std::ranges::any_of(hud_of(anna.player()), [](const auto& element) {
          return element.second.content.starts_with("WARNING: DEV MODE / CREATIVE ACTIVE\n");
        });
      };
      CHECK(warning() && hud_flags(anna.player()).minimap);
      // Past the timer of 7 s that removes both elements.
      game.run(7.5);
      CHECK(!warning());
      // The same mark that "/creative ignore" sets. welcome reads it at the next join.
      anna.player().meta().set("seen_creative_warning", "true");
      anna.leave();
      anna.join("anna");
      CHECK(!warning());
    }};

const Test basics{
    "the relocator can't be thrown away, other things can; who comes back has it and a flashlight again", [] {
      Game game(rooms([] { register_craftitem(":try:stone", {}); }));
      Hand anna(game, "anna");
      game.run(0.5);
      anna.slot(1).holds("br_core:relocator");
      CHECK(refuses([&] { anna.drop(); }));
      SAME(anna.player().wielded().name, "br_core:relocator");
      anna.holds("try:stone").drop();
      CHECK(anna.player().wielded().empty());
      anna.say("/clearinv");
      // With all six slots full, equip can bring the relocator back only by pushing a stack of
      // stones out.
      for (int slot = 1; slot <= 6; ++slot) anna.slot(slot).holds("try:stone 99");
      anna.leave();
      anna.join("anna");
      CHECK(anna.player().inventory().contains("main", "br_core:relocator"));
      anna.say("/clearinv");
      anna.player().set_health(0);
      anna.player().respawn();
      // The inventory was empty, so each item of the kit lies in its own slot, 1 and 6.
      SAME(anna.line("stacks"), "main 1: Flashlight (br_core:flashlight)\nmain 6: Relocator (br_core:relocator)");
      anna.give(ItemStack("br_core:concrete_black_ls"));
      SAME(anna.line("tips concrete"), "Concrete black ls");
    }};

const Test walls{
    "who stands in a wall is freed, who falls through one isn't", [] {
      Game game(rooms([] {
        // The wall is in the group full_solid and the stair isn't, so the two can be told apart as
        // things to be stuck in.
        register_node(":try:wall", ItemDef{.groups = {{"full_solid", 1}}});
        register_node(":try:stair", {});
      }));
      Hand anna(game, "anna");
      game.run(0.5);
      const Pos at{0, 600, 0};
      force_node(at);
      // Fills the nodes from 599 to 602, so feet and head are both inside.
      for (int y = -1; y <= 2; ++y) set_node(at.above(y), {"try:wall"});
      anna.go({0, 599.5, 0});
      br_spawn::unstuck(anna.player());
      // Called directly, it has to choose the very first place it tries, two nodes away in a fixed
      // direction.
      const Vec freed = anna.player().pos(), first = Vec{0.5, 599.5, 0.5} + yaw_direction(1.897) * 2;
      CHECK(distance(freed, first) < 0.01);
      anna.go({0, 599.5, 0});
      // From here on nobody calls unstuck. The running game has to notice by itself that she is
      // stuck.
      game.run(2.2);
      CHECK(std::hypot(anna.player().pos().x, anna.player().pos().z) > 1);
      set_node(at.above(), {"try:stair"});  // with the feet in a block and the head in a stair
      anna.go({0, 599.5, 0});
      game.run(2.2);
      CHECK(std::hypot(anna.player().pos().x, anna.player().pos().z) > 1);
      // A block of 11 by 13 by 11 nodes around her: the near places are all walled up, so the
      // search has to go on until it is more than 5 nodes away.
      for (int x = -5; x <= 5; ++x)
        for (int y = -6; y <= 6; ++y)
          for (int z = -5; z <= 5; ++z) set_node(at + Pos{x, y, z}, {"try:wall"});
      anna.go(at);
      game.run(2.2);
      CHECK(std::hypot(anna.player().pos().x, anna.player().pos().z) > 5);
    }};

}  // namespace
}  // namespace lumquist::br_core
