/*
 * Runs the shared helpers inside a whole game, with small nodes and items under the prefix "try"
 * that are registered before the game begins. A simulated player turns, holds, places and digs,
 * and game.run() lets the seconds pass that timers and step handlers need. The checks then read
 * the nodes, the inventory, the messages and the field of view. The tests that place nodes share
 * one position high above the origin, and each begins a new game of its own.
 */
#include "engine/testing/check.h"
#include "engine/terminal/called.h"
#include "engine/terminal/hand.h"
#include "tulm_util/tulm_util.h"

namespace lumquist::tulm_util {
namespace {

const Test names{
    "what is described by its name, or by that of its block, is called in words", [] {
      Game game("lumquist");
      SAME(called(Name("br_core:concrete_white_stair")), "Concrete white stair");
      SAME(called(ItemStack("br_core:concrete_white_stair")), "Concrete white stair");
      SAME(called(Name("br_core:door_handle_0_outer")), "Door handle 0 outer");
    }};

const Test shapes{
    "slabs, stairs and posts are made of a block and burn shorter", [] {
      Game game("lumquist", [] {
        // Fuel 7 and full_solid 1 are there to be changed: the slab must burn for less and must
        // not count as a full block.
        register_node(":try:log",
            ItemDef{.description = "Log", .groups = {{"fuel", 7}, {"full_solid", 1}}, .tiles = {"log.png"}});
        // Leaving out "stair" makes its absence below a result of the list. The quarter isn't
        // among the shapes that register_all_shapes() makes, so it is registered by itself.
        register_all_shapes("try:log", {"stair"});
        register_quarter("try:log");
      });
      const ItemDef& slab = item_def("try:log_slab");
      SAME(slab.description, "Log slab");
      // Of the block's fuel 7 the slab keeps 3, which is half of it rounded down, and the post
      // below keeps 1.
      CHECK(slab.groups["slab"] == 1 && slab.groups["item_try_slab"] == 1 && slab.groups["full_solid"] == 0 &&
            slab.groups["fuel"] == 3);
      CHECK(*slab.fields[_full_block] == "try:log" && item_def("try:log_post").groups["fuel"] == 1);
      CHECK(find_item("try:log_post_t") && find_item("try:log_quarter") && !find_item("try:log_stair"));
      const ItemStack log("try:log"), none;
      // Three logs in a row give six slabs, while the same three on the diagonal of a grid three
      // wide give three posts. The empty stacks hold the other six places.
      SAME(craft_result(Method::normal, 3, {log, log, log}).output.to_text(), "try:log_slab 6");
      SAME(craft_result(Method::normal, 3, {log, none, none, none, log, none, none, none, log}).output.to_text(),
          "try:log_post 3");
      // A shape takes its properties from its block, so a block that nobody registered must be
      // refused.
      CHECK(refuses([] { register_slab("try:nothing"); }));
    }};

constexpr Pos here{0, 20, 0};

const Test turning{
    "nodes turn to what they are placed against, to groups and to walls", [] {
      Game game("lumquist", [] {
        register_node(
            ":try:pipe", ItemDef{.byte_kind = ByteKind::facing, .node_box = {sixteenths(-2, -8, -2, 2, 8, 2)}});
        register_node(":try:wall", ItemDef{.groups = {{"solid", 1}}});
      });
      force_node(here);
      Hand anna(game, "anna");
      anna.turn(-90, 0);  // to +x
      // The byte is the direction of the top times 4, plus quarter turns. Against the node below,
      // the top is up and looking to +x adds a turn: 0 * 4 + 1 = 1, or 0 without yaw. Flipped, the
      // top is down: 5 * 4 + 1 = 21. Against the node at +x, the top points away from it, to -x: 4
      // * 4 + 1 = 17.
      struct {
        Pos against;
        RotateFlags flags;
        int byte;
      } cases[] = {{here.below(), {}, 1}, {here.below(), {.no_yaw = true}, 0}, {here.below(), {.vflip = true}, 21},
          {here + Pos{1, 0, 0}, {}, 17}};
      for (const auto& c : cases) {
        // Placed anew for each case, so that no turn is left over from the one before.
        set_node(here, {"try:pipe"});
        rotate_and_place_against(here, anna.player(), {}, pointed_node(c.against, here), c.flags);
        SAME(get_node(here).byte + 0, c.byte);
      }
      set_node(here.below(), {"try:wall"});
      set_node(here.above(), {"try:wall"});
      // Walls stand both below and above, and the one below wins: byte 0 is upright without a
      // turn.
      CHECK(rotate_to_group(here, "solid") && get_node(here).byte == 0);
      SAME(has_vertically(here, "solid").count, 2);
      set_node(here + Pos{1, 0, 0}, {"try:wall"});
      CHECK(rotate_to_any_walkable(here) && get_node(here).byte == 1);
      // By now there are walls below, above and at +x. Only the last is at a side, and all three
      // count as adjacent, whether they are found by name or by group.
      CHECK(has_to_side(here, "try:wall").count == 1 && has_adjacent(here, "solid").count == 3);
      // With x and y equally long, x is taken. The chosen axis keeps its length, 0.5 or 0.9, and
      // isn't made a unit vector.
      CHECK(get_face_dir_vector({0.5, 0.5, 0.2}) == Vec{0.5, 0, 0} &&
            get_face_dir_vector({0.1, 0.9, 0.2}) == Vec{0, 0.9, 0});
      CHECK(has_pointable_node_at(here.above()) && !has_pointable_node_at(here.above(3)));
    }};

struct Placing {
  const char* item;
  // A plain function pointer is enough as the lambdas capture nothing, and it lets the table be
  // constexpr.
  ItemStack (*place)(ItemStack, Object, const Pointed&);
};
constexpr Placing placings[] = {
    {"try:plant",
        [](ItemStack stack, Object placer, const Pointed& pointed) {
          return only_place_above_buildable_to(stack, placer, pointed, {"solid"});
        }},
    {"try:stair", [](ItemStack stack, Object placer, const Pointed& pointed) {
       return rotate_and_place_stair(stack, placer, pointed);
     }}};

const Test borders{
    "nothing is placed where others may build alone", [] {
      Game game("lumquist", [] {
        register_node(":try:wall", ItemDef{.groups = {{"solid", 1}}});
        for (const Placing& way : placings)
          register_node(cat(":", way.item),
              ItemDef{
                  .on_place = [place = way.place](ItemStack& stack, Object placer, const Pointed& pointed) -> Answer {
                    return place(stack, placer, pointed);
                  },
              });
      });
      Hand anna(game, "anna");
      // The stack has to shrink when something is placed, or the count of 1 expected below would
      // never be reached.
      anna.say("/creative off");
      force_node(here);
      set_node(here, {"try:wall"});
      static int violations;
      // Set apart from the declaration, because a static is initialised only once and a second run
      // in the same process would go on from the old count.
      violations = 0;
      on_violation.add([] { ++violations; });
      // The protected round comes first: each of the two items is refused once, which makes 2
      // violations. The round on free ground must add none, so the same 2 is expected after both.
      for (const bool mine : {false, true}) {
        is_protected.replace([mine](Pos, const std::string&) { return !mine; });
        for (const auto& [name, _] : placings) {
          // Two items are held and the top face of the wall is aimed at, so the new node belongs
          // right above it. Success leaves 1 in the hand, and a refusal leaves both.
          anna.go(Vec(here) + Vec{0, 1, 1.5}).slot(1).holds(cat(name, " 2")).aim(here, {0, 1, 0}).place();
          SAME(node_name(here.above()), mine ? name : "air");
          SAME(anna.player().wielded().count, mine ? 1 : 2);
          // Clears the place for the next item, which is aimed at the same spot.
          remove_node(here.above());
        }
        SAME(violations, 2);
      }
    }};

const Test holding{
    "an item hears when it comes into the hand and leaves it, and may change where it was left", [] {
      Game game("lumquist", [] {
        register_craftitem(":try:lamp_on", {});
        register_craftitem(":try:lamp", {});
        register_on_wield({
            .name = "try:lamp_on",
            .on_change_to_item = [](Player player) { player.meta().set("lit", 1); },
            .on_change_from_item = [](Player, const ItemStack&) -> Answer { return ItemStack("try:lamp"); },
        });
      });
      Hand anna(game, "anna");
      anna.slot(2).holds("try:lamp_on");
      // Changes of the held item are noticed in a server step and not at the moment of the change,
      // so time has to pass before each check.
      game.run(0.2);
      CHECK(anna.player().meta().has("lit"));
      anna.slot(3);
      game.run(0.2);
      // The hand is on slot 3 by now, but the answer of on_change_from_item has to land in slot 2,
      // where the lamp was left.
      SAME(anna.player().inventory().get("main", 2).name, "try:lamp");
    }};

const Test view_factors{
    "factors of the field of view are multiplied, and the first of a tag stays", [] {
      Game game("lumquist");
      const Player anna = Hand(game, "anna").player();
      set_fov(anna, {.tag = "run", .fov = 1.13});
      set_fov(anna, {.tag = "zoom", .fov = 0.5});
      // The tag "run" is taken, so the factor 3 is ignored and the product stays 1.13 * 0.5 =
      // 0.565.
      set_fov(anna, {.tag = "run", .fov = 3});
      SAME(anna.fov().value, 1.13 * 0.5);
      unset_fov(anna, "run");
      unset_fov(anna, "zoom");
      // With no factor left the value is 0, which stands for the usual field of view, and not 1.
      SAME(anna.fov().value, 0);
    }};

const Test drops{
    "tools decide what drops, and what has no room falls down", [] {
      Game game("lumquist", [] {
        register_node(":try:ore", ItemDef{.groups = {{"cracky", 3}, {"dig_immediate", 3}}});
        register_tool(":try:pick", {});
        register_tool(":try:magnet", {});
        // The ore is cracky 3. The hand reaches only level 1 and gets nothing, while the pick
        // reaches 3 and gets the ore. The magnet has the level of the hand, but its _on_get_drops
        // decides on two.
        register_tool_cap("__hand", {.groupcaps = {{"cracky", 1}}, .overriding = {}, ._on_get_drops = {}});
        register_tool_cap("try:pick", {.groupcaps = {{"cracky", 3}}, .overriding = {}, ._on_get_drops = {}});
        register_tool_cap("try:magnet",
            {
                .groupcaps = {{"cracky", 1}},
                .overriding = {},
                ._on_get_drops =
                    [](const ItemStack&, const Node&, const std::vector<ItemStack>&) {
                      return std::optional(std::vector<ItemStack>{"try:ore 2"});
                    },
            });
      });
      force_node(here);
      Hand anna(game, "anna");
      struct {
        const char* tool;
        int gets;
      } cases[] = {{"", 0}, {"try:pick", 1}, {"try:magnet", 2}};
      for (const auto& c : cases) {
        anna.slot(1).holds(c.tool);
        set_node(here, {"try:ore"});
        // Takes away the ore of the case before, so that the count after digging is that of this
        // tool alone.
        const int before = static_cast<int>(anna.player().inventory().remove("main", "try:ore 99").count);
        dig_at(here, anna.player());
        CHECK(before >= 0 && anna.player().inventory().remove("main", "try:ore 99").count == c.gets);
      }
    }};

const Test light{
    "painted light goes out by itself", [] {
      Game game("lumquist");
      force_node(here);
      Hand anna(game, "anna");
      keep_active(here);
      game.run(0.3);
      set_node(here.above(3), {"tulm_util:light_node_9"});
      set_node(here.above(4), {"tulm_util:light_node_9"});
      // Of 1 second 0.7 are already over, so this light has 0.3 left and is gone after the 0.5
      // that follow. The other has its full 5 seconds and outlasts them, but not the 5 more that
      // come next.
      set_timer(here.above(4), 1, 0.7);
      game.run(0.5);
      CHECK(node_name(here.above(3)) == "tulm_util:light_node_9" && node_name(here.above(4)) == "air");
      game.run(5);
      SAME(node_name(here.above(3)), "air");
      did_abm("growth");
      // The one call of did_abm() shows up in the first count. The second count is 0, as each
      // covers only its own stretch of time.
      for (const char* count : {"growth : 1", "growth : 0"}) {
        anna.told();
        CHECK(contains(anna.say("/serverinfo"), "  Server step avg\n0.1\nWorld Path: "));
        // The command answers at once, but the counts come about five seconds later as messages of
        // their own.
        game.run(5.2);
        CHECK(contains(join(anna.told(), "\n"), count));
      }
    }};

}  // namespace
}  // namespace lumquist::tulm_util
