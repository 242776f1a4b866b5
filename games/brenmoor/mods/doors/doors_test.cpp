/*
 * Plays with doors, trapdoors and gates in small games and compares node names, facing bytes and
 * metadata with the expected text. A Hand acts for the people: it walks, holds an item, aims, and
 * then places or uses, and the aim and the item carry over to the next step. Steps within a test
 * build on the nodes that earlier ones left, so their order matters. Three tests go through a
 * table of rows, and the last one runs two games one after the other on the same world folder.
 */
#include "testing/meadow.h"
#include "doors/doors.h"
#include "engine/testing/test_folder.h"

namespace brenmoor::doors {
namespace {

// Gives the name and the byte, such as "doors:door_wood_a 0"; for these nodes the byte is the
// facing.
std::string there(Pos pos) { return cat(get_node(pos).name, " ", int{get_node(pos).byte}); }

const Test doors{
    "a door opens about its hinge, the second leaf to the other side, and goes as a whole", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at, right = at + Pos{1, 0, 0};
      anna.go(Vec(at) + Vec{0, 0, -2}).holds("doors:door_wood 9");
      // Stone where the upper half would go must make place_door give up and leave the lower place
      // as air too.
      set_node(at.above(), {"default:stone"});
      anna.aim(at.below(), {0, 1, 0}).place();
      SAME(there(at), "air 0");
      remove_node(at.above());
      anna.place();
      // The first door now stands to the left of the new one, which makes this the second leaf:
      // suffix "_b", and a hidden node turned to (0 + 3) % 4 = 3.
      anna.go(Vec(right) + Vec{0, 0, -2}).aim(right.below(), {0, 1, 0}).place();
      SAME(there(at) + " " + there(at.above()), "doors:door_wood_a 0 doors:hidden 0");
      SAME(there(right) + " " + there(right.above()), "doors:door_wood_b 0 doors:hidden 3");

      anna.aim(at).place();
      anna.aim(right).place();
      // The leaves turn opposite ways: (0 + 1) % 4 = 1 for the left one and (0 + 3) % 4 = 3 for
      // the right one.
      SAME(there(at) + " " + there(right), "doors:door_wood_c 1 doors:door_wood_d 3");
      // A door that is open refuses to open again, and the hidden node doesn't count as a door.
      CHECK(get(at)->state() && !get(at)->open() && !get(at.above()));
      CHECK(get(at)->close() && get(right)->toggle());
      SAME(there(at) + " " + there(right), "doors:door_wood_a 0 doors:door_wood_b 0");
      // Two of nine doors were placed; the refused attempt cost none.
      SAME(anna.player().wielded().count, 7);

      CHECK(dig_at(at, anna.player()));
      // Counted after the digging, so that the difference shows what the explosion alone drops.
      const int lying = meadow.lying("doors:door_wood");
      meadow.blast(right);
      SAME(meadow.lying("doors:door_wood") - lying, 1);
      for (const Pos pos : {at, right}) SAME(there(pos) + there(pos.above()), "air 0air 0");

      set_node(at, {"doors:door_glass_b", 2});  // as drawings of buildings place it
      // No state is stored, so the suffix decides: "_b" is state 2 and opens to 3, and the byte
      // becomes (2 + 3) % 4 = 1.
      CHECK(door_toggle(at));
      SAME(there(at), "doors:door_glass_d 1");
      set_node(at, {"doors:door_glass_a", 4});
      // A byte above 3 isn't one of the four facings of a door, so the toggle refuses.
      CHECK(!door_toggle(at));
    }};

const Test locks{
    "a steel door and a steel trapdoor obey their owner and matching keys only", [] {
      Game game{GameOptions{
          .game = "brenmoor",
          .server = true,
          .settings = {{"mg_name", "singlenode"}},
          .pass_errors_on = true,
      }};
      Hand anna(game, "anna");
      const Pos at{8, 20, 8};
      force_node(at);
      Meadow::cover(at - Pos{4, 1, 4}, at + Pos{4, -1, 4}, "default:stone");
      struct Row {
        Name item;
        const char *closed, *opened, *refusal;
      };
      for (const Row& row : {
               Row{"doors:door_steel", "doors:door_steel_a", "doors:door_steel_c", "You do not own this locked door."},
               Row{"doors:trapdoor_steel", "doors:trapdoor_steel", "doors:trapdoor_steel_open",
                   "You do not own this trapdoor."},
           }) {
        // The same Hand plays both people, so each row has to switch back from bob.
        anna.as("anna");
        anna.go(Vec(at) + Vec{0, 0, -2}).holds(row.item).aim(at.below(), {0, 1, 0}).place();
        SAME(node_name(at), row.closed);
        SAME(plain_text(meta(at).text("infotext")),
            cat(plain_text(item_def(row.item).description.str()), "\nOwned by anna"));
        anna.holds("keys:skeleton_key").aim(at).use();
        const ItemStack key = anna.player().wielded();
        SAME(key.name, "keys:key");
        SAME(plain_text(key.description()), cat("Key to anna's ", plain_text(item_def(row.item).description.str())));
        anna.place();
        SAME(node_name(at), row.opened);
        // Closed again, so that a success of bob's attempts below would show in the name of the
        // node.
        anna.place();

        if (!find_player("bob")) anna.join("bob");
        anna.as("bob");
        anna.go(Vec(at) + Vec{0, 0, -2}).holds("default:torch").aim(at);
        CHECK(contains(anna.line("place"), " belongs to anna"));
        SAME(node_name(at), row.closed);
        anna.told();
        anna.holds("keys:skeleton_key").use();
        SAME(anna.player().wielded().name, "keys:skeleton_key");
        SAME(plain_text(anna.told().back()), row.refusal);
        // A key that carries no secret opens nothing.
        anna.holds("keys:key").place();
        SAME(node_name(at), row.closed);
        CHECK(!dig_at(at, anna.player()));
        // Bob now holds the key made for anna, which is enough without owning the node.
        anna.holds(key).place();
        SAME(node_name(at), row.opened);
        // The field is there but holds an empty callback, so an explosion does nothing to it.
        CHECK(!*item_def(get_node(at)).fields[on_blast]);
        remove_node(at);
      }
    }};

const Test panels{
    "trapdoors and gates open in place and drop the closed one", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      anna.go(Vec(at) + Vec{0, 0, -2}).holds({});
      struct Row {
        Name closed, opened;
      };
      for (const Row& row : {
               Row{"doors:trapdoor", "doors:trapdoor_open"},
               Row{"doors:gate_wood_closed", "doors:gate_wood_open"},
           }) {
        set_node(at, {row.closed, 3});
        anna.aim(at).place();
        SAME(there(at), cat(row.opened, " 3"));
        SAME(node_drops(get_node(at))[0].to_text(), row.closed);
        anna.place();
        SAME(there(at), cat(row.closed, " 3"));
      }
    }};

const Test old_doors{
    "doors of an earlier kind become today's, each on the side of its hinge", [] {
      const TestFolder folder;
      const auto options = [&](void (*define)()) {
        return GameOptions{
            .game = "brenmoor",
            .world = folder,
            .settings = {{"mg_name", "singlenode"}},
            .pass_errors_on = true,
            .define = define,
        };
      };
      struct Row {
        Pos pos;
        Name old;
        // Metadata of the earlier kind: 1 puts the hinge on the right.
        int right;
        // Name, byte and stored state of the lower node as one text, then the hidden node above
        // it.
        const char *now, *top;
      };
      const Row rows[] = {
          {{1, 20, 1}, "try:door_b_1", 0, "try:door_a 2 0", "doors:hidden 2"},
          {{3, 20, 1}, "try:door_b_1", 1, "try:door_a 2 3", "doors:hidden 2"},
          {{5, 20, 1}, "try:door_b_2", 0, "try:door_b 2 1", "doors:hidden 1"},
          {{7, 20, 1}, "try:door_b_2", 1, "try:door_b 2 2", "doors:hidden 1"},
      };
      {
        // Only this first game knows the old nodes. The second one registers "try:door", whose
        // load action replaces them.
        Game game(options([] {
          register_node(":try:door_b_1", {});
          register_node(":try:door_b_2", {});
        }));
        for (const Row& row : rows) {
          force_node(row.pos);
          set_node(row.pos, {row.old, 2});
          meta(row.pos).set("right", row.right);
        }
        game.step();
      }
      Game game(options([] { register_("try:door", {.node = {.groups = {{"choppy", 1}}}}); }));
      for (const Row& row : rows) load_node(row.pos);
      keep_active(rows[0].pos);
      game.step();
      for (const Row& row : rows) {
        SAME(cat(there(row.pos), " ", meta(row.pos).text("state")), row.now);
        SAME(there(row.pos.above()), row.top);
      }
    }};

}  // namespace
}  // namespace brenmoor::doors
