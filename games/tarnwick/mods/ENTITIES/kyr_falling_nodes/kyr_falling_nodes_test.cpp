/*
 * Plays through falls in running games and compares what is left: node names, stored data, items,
 * health and a text log. Each test opens its own world, builds a column, starts the fall by
 * digging the support or calling check_falling_around, lets time pass with wait, and only then
 * looks. The callbacks registered in define write into the log of the running game, so a test that
 * reads it has to pass define and to clear the log after building its scene.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "engine/testing/test_folder.h"
#include "testing/meadow.h"
#include "kyr_falling_nodes/kyr_falling_nodes.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_falling_nodes {
namespace {

struct State {
  std::string log;
};
PerGame<State> state;

// The leading colon belongs to registration only; the tests then place these nodes as "try:torch"
// and so on.
void define() {
  register_node(":try:torch", ItemDef{.walkable = false});
  // The box reaches up to 1, half a node into the cell above, so whatever lands on it comes to
  // rest in that upper cell.
  register_node(
      ":try:fence", ItemDef{.groups = {{"fence", 1}}, .collision_box = {{-0.125, -0.5, -0.125, 0.125, 1, 0.125}}});
  // The group "float" is what sets it apart from sand: it stays on water where sand takes the
  // water's place.
  register_node(":try:powder", ItemDef{.groups = {{"falling_node", 1}, {"float", 1}}});
  register_node(":try:layers", ItemDef{.groups = {{"falling_node", 1}}, .byte_kind = ByteKind::level, .leveled = 8});
  register_node(":try:anvil",
      ItemDef{
          .groups = {{"falling_node", 1}, {"falling_node_damage", 1}, {"anvil", 1}, {"crush_after_fall", 1}},
          .fields = {_kyr_after_falling([](Pos pos, double depth) {
            state->log += cat("fell ", depth, " to ", pos, ", ");
          })},
      });
  // Limited to the column at x 4, z 0 that the landing test uses, and air is left out, so that
  // digs elsewhere don't disturb the expected text.
  on_dig.add([](Pos pos, const Node& old) {
    if (old.name != "air" && pos.x == 4 && pos.z == 0) state->log += cat("dug ", old.name, ", ");
  });
  kyr_damage::register_on_damage([](Object, double damage, kyr_damage::Reason& reason) {
    state->log += cat(reason.type, " ", damage, ", ");
  });
}

// What the column holds from the ground upwards, and the items that lie there.
std::string column(Pos ground) {
  // Cells come first, from the bottom up, then the items. These are removed once counted, so the
  // next row of the table starts without them.
  std::vector<std::string> all;
  for (int i = 1; i <= 8; ++i)
    if (const Name name = node_name(ground.above(i)); name != "air") all.push_back(cat(i, " ", name));
  for (Object object : objects_near(ground.above(2), 3))
    if (const std::string* item = object[item_entity::itemstring]) {
      all.push_back(cat("item ", *item));
      object.remove();
    }
  return join(all, ", ");
}

const Test rider{
    "who stands on sand that falls comes down on top of it", [] {
      Game game("tarnwick");
      Hand anna(game, "anna"), ben(game, "ben");
      for (int deep = 1; deep <= 4; ++deep) {
        // Each depth gets its own column, 8 nodes from the last. At depth 3 the wood is at y 11
        // and the sand at 12, so she stands at 12.5; the sand drops to 9 and she has to end on its
        // top at 9.5 with full health.
        const Pos support{4, 8 + deep, 8 * deep};
        force_node(support.above(3));
        set_node(support, {"kyr_core:wood"});
        set_node(support.above(), {"kyr_core:sand"});
        anna.go(Vec(support) + Vec{0, 1.5, 0});
        ben.go({2, 8.5, 8.0 * deep}).aim(support).dig();
        anna.wait(2);
        SAME(values(deep, anna.player().pos(), anna.player().health()), values(deep, Vec{4, 9.5, 8.0 * deep}, 20.0));
      }
    }};

const Test landing{
    "what falls becomes a node again, breaks, floats or crushes, by what it meets", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      anna.go({-5, 8.5, 0});
      const Pos ground{4, 8, 0};
      struct Row {
        Name node, below;
        const char *result, *log;
      };
      // The anvil starts 6 above the ground, at y 14. Over a torch it reaches y 9 and logs a depth
      // of 5. The fence's top is at y 10, so the centre of a full node would stop at 10.5, 3.5
      // below the start, and the log is to say 3.
      for (const Row& row : {Row{"kyr_core:sand", "air", "1 kyr_core:sand", ""},
               Row{"kyr_core:sand", "kyr_core:snow", "1 kyr_core:sand", "dug kyr_core:snow, "},
               Row{"kyr_core:sand", "try:torch", "1 try:torch, item kyr_core:sand", ""},
               Row{"kyr_core:sand", "kyr_core:water_source", "1 kyr_core:sand", "dug kyr_core:water_source, "},
               Row{"try:powder", "kyr_core:water_source", "1 kyr_core:water_source, 2 try:powder", ""},
               Row{"kyr_core:sand", "try:fence", "1 try:fence, 2 kyr_core:sand", ""},
               Row{"kyr_core:sand", "kyr_fences:fence_gate", "1 kyr_fences:fence_gate, 2 kyr_core:sand", ""},
               Row{"try:anvil", "try:torch", "1 try:anvil", "dug try:torch, fell 5 to (4,9,0), "},
               Row{"try:anvil", "try:fence", "1 try:fence, 2 try:anvil", "fell 3 to (4,10,0), "}}) {
        for (int i = 1; i <= 8; ++i) set_node(ground.above(i), {"air"});
        // Stone on all four sides of the lowest cell leaves water in it nowhere to flow sideways.
        for (const Pos side : {Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}, Pos{0, 0, -1}})
          set_node(ground.above() + side, {"kyr_core:stone"});
        set_node(ground.above(), {row.below});
        set_node(ground.above(6), {row.node});
        // The name and the sticks have to travel with the node; the check after the wait finds
        // them where it landed.
        meta(ground.above(6)).set("name", "mine");
        inventory(ground.above(6)).set_size("input", 1);
        inventory(ground.above(6)).set("input", 1, ItemStack("kyr_core:stick", 3));
        check_falling_around(ground.above(6));
        // Cleared after the scene is built, so that only what happens during the wait is compared.
        state->log.clear();
        anna.wait(3);
        SAME(state->log, row.log);
        // Only the two lowest cells can hold what landed. Where it broke into an item neither cell
        // has its name, and nothing is compared.
        for (int i = 1; i <= 2; ++i)
          if (const Pos at = ground.above(i); node_name(at) == row.node) {
            SAME(meta(at).text("name"), "mine");
            SAME(inventory(at).get("input", 1).to_text(), "kyr_core:stick 3");
          }
        SAME(column(ground), row.result);
      }
      // A torch on a post breaks it too.
      for (int i = 1; i <= 8; ++i) set_node(ground.above(i), {"air"});
      set_node(ground.above(), {"try:fence"});
      set_node(ground.above(2), {"try:torch"});
      set_node(ground.above(6), {"kyr_core:sand"});
      check_falling_around(ground.above(6));
      anna.wait(3);
      SAME(column(ground), "1 try:fence, 2 try:torch, item kyr_core:sand");
      // Layers fill the lower node up first, and none is lost or gained.
      for (int i = 1; i <= 8; ++i) set_node(ground.above(i), {"air"});
      // 40 and 40 make 80 levels. The lower node takes 64, which is full, and the other 16 stay in
      // the node above.
      set_node(ground.above(), {"try:layers", 40});
      set_node(ground.above(6), {"try:layers", 40});
      check_falling_around(ground.above(6));
      anna.wait(3);
      SAME(cat(level_at(ground.above()), " ", level_at(ground.above(2))), "64 16");
    }};

// From some heights a step ends exactly between two cells.
const Test one_deep{
    "sand lands one node lower when the block under it is dug, at any height", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      // Each round builds one node higher, and its stone at dug.below() replaces the sand that the
      // round before left there. She stands at y - 0.5, on top of the stone beside it.
      for (int y = 8; y < 40; ++y) {
        const Pos dug{2, y, 0};
        force_node(dug);
        set_node({0, y - 1, 0}, {"kyr_core:stone"});
        set_node(dug.below(), {"kyr_core:stone"});
        set_node(dug, {"kyr_core:dirt"});
        set_node(dug.above(), {"kyr_core:sand"});
        anna.go({0, y - 0.5, 0}).aim(dug).dig();
        anna.wait(1);
        SAME(cat(y, " ", node_name(dug)), cat(y, " kyr_core:sand"));
      }
    }};

const Test asleep{
    "a block that falls while the world is closed lands later with all that it holds", [] {
      TestFolder folder;
      // A world folder is given so that the world is still there after the restart.
      Game game(GameOptions{
          .game = "tarnwick",
          .world = folder,
          .settings = {{"mg_name", "flat"}},
          .pass_errors_on = true,
          .define = define,
      });
      Hand anna(game, "anna");
      anna.go({0, 8.5, 0});
      // From y 30 to 9 is 21 nodes, the depth expected in the log at the end, so the height at
      // which the fall began must outlast the restart too.
      const Pos start{4, 30, 0}, end{4, 9, 0};
      force_node(start);
      set_node(start, {"try:anvil"});
      inventory(start).set_size("input", 2);
      inventory(start).set("input", 2, ItemStack("kyr_core:stick", 3));
      meta(start).set("name", "mine");
      check_falling_around(start);
      // Under a gravity of 9.81, half a second covers little more than one node, so the anvil is
      // still in the air when the world closes.
      anna.wait(0.5);
      anna.restart();
      anna.join("anna");
      anna.wait(5);
      SAME(node_name(end), "try:anvil");
      SAME(meta(end).text("name"), "mine");
      SAME(inventory(end).get("input", 2).to_text(), "kyr_core:stick 3");
      SAME(state->log, "fell 21 to (4,9,0), ");
    }};

const Test hurting{
    "an anvil hurts by the depth of its fall, and a helmet takes a quarter", [] {
      Game game("tarnwick", [] {
        define();
        register_tool(":try:helmet", ItemDef{.groups = {{"combat_armor", 1}, {"kyr_armor_uses", 100}}});
      });
      Hand anna(game, "anna");
      anna.go({0, 8.5, 0});
      Player player = anna.player();
      kyr_hunger::set_hunger(player, 10);  // too little to heal
      // Drops an anvil on her from the given height and returns the greatest loss of health seen.
      // The anvil of the fall before is removed first, as it lies in the cell she stands in.
      const auto fall = [&](int height) {
        player.set_health(20);
        remove_node({0, 9, 0});
        set_node({0, 9 + height, 0}, {"try:anvil"});
        state->log.clear();
        check_falling_around({0, 9 + height, 0});
        double hurt = 0;  // before it heals
        // Looks every tenth of a second for 3 seconds, since health that has come back by the end
        // would hide the damage.
        for (int i = 0; i < 30; ++i) {
          anna.wait(0.1, 0.02);
          hurt = std::max(hurt, 20 - player.health());
        }
        return hurt;
      };
      SAME(fall(1), 0);
      const double bare = fall(6);
      CHECK(bare >= 9 && bare <= 10);
      CHECK(contains(state->log, "anvil ") && contains(state->log, "fell 6 to (0,9,0)"));
      player.inventory().set_size("armor", 5);
      player.inventory().set("armor", 2, "try:helmet");
      // Three quarters of 9 to 10 is 6.75 to 7.5, which lies within the bounds checked next.
      const double with_helmet = fall(6);
      CHECK(with_helmet >= 6 && with_helmet <= 8);
      CHECK(player.inventory().get("armor", 2).wear > 0);
    }};

const Test buried{
    "whoever has their feet in sand that has fallen into a shaft under water comes up again", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      // A block of stone 3 wide and 8 high is laid first, and its middle column is then replaced
      // by water; the other way round the stone would fill the shaft.
      meadow.cover(at - Pos{1, 0, 1}, at + Pos{1, 7, 1}, "kyr_core:stone");
      meadow.cover(at, at.above(7), "kyr_core:water_source");
      // Her feet are 0.3 below the middle of the lowest cell, so they are inside the sand once it
      // is set there.
      anna.go(Vec(at) - Vec{0, 0.3, 0});
      set_node(at, {"kyr_core:sand"});
      anna.keys({Key::jump}).wait(10);
      CHECK(anna.player().pos().y > at.y + 6);
    }};

}  // namespace
}  // namespace tarnwick::kyr_falling_nodes
