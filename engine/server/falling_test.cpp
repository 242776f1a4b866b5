// Nodes that lose their hold.
#include "engine/module_api.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "engine/testing/test_folder.h"

namespace engine {
namespace {

// Adds up the counts in the stacks, not the entities: one item of "ground:stone 40" makes 40.
// Objects without an itemstring give a null pointer and are passed over.
int items_near(Vec pos, Name item, double radius = 2) {
  int count = 0;
  for (const Object object : objects_near(pos, radius))
    if (const std::string* held = object[item_entity::itemstring]; held && ItemStack::read(*held).name == item)
      count += ItemStack::read(*held).count;
  return count;
}

const Test supports{
    "an attached node drops when what it hangs on goes, and only then", [] {
      Game game("proving");
      Hand(game, "ann").go({0, 8.5, 0});
      const Pos pos{0, 20, 0};
      constexpr Pos sides[] = {{0, 1, 0}, {0, -1, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
      // The byte turns the node, and support is the neighbour it then hangs on, as an offset from
      // pos. A wall_hook at byte 1 hangs on {0, -1, 0}, the node below it; a front_hook at the
      // same byte on {1, 0, 0}.
      const struct {
        Name node;
        int byte;
        Pos support;
      } cases[] = {
          {"loose:wall_hook", 0, {0, 1, 0}},
          {"loose:wall_hook", 1, {0, -1, 0}},
          {"loose:wall_hook", 2, {1, 0, 0}},
          {"loose:wall_hook", 3, {-1, 0, 0}},
          {"loose:wall_hook", 4, {0, 0, 1}},
          {"loose:wall_hook", 5, {0, 0, -1}},
          {"loose:front_hook", 0, {0, 0, 1}},
          {"loose:front_hook", 1, {1, 0, 0}},
          {"loose:front_hook", 2, {0, 0, -1}},
          {"loose:front_hook", 3, {-1, 0, 0}},
          {"loose:front_hook", 6, {0, 1, 0}},
          {"loose:front_hook", 4, {0, -1, 0}},
          {"loose:front_hook", 24, {0, 0, 1}},  // looks nowhere
          {"loose:floor_hook", 2, {0, -1, 0}},
          {"loose:ceiling_hook", 0, {0, 1, 0}},
          {"loose:grass", 0, {0, -1, 0}},
      };
      for (const auto& c : cases) {
        for (const Pos side : sides) set_node(pos + side, {"ground:stone"});
        set_node(pos, {c.node, c.byte});
        // Five of the six neighbours go first, and the node has to outlast them. Nothing waits
        // between dig_at and the checks, so the drop must have happened when dig_at returns.
        for (const Pos side : sides)
          if (side != c.support) dig_at(pos + side);
        SAME(node_name(pos), c.node);
        dig_at(pos + c.support);
        SAME(node_name(pos), "air");
        SAME(items_near(pos, c.node), 1);
        // Six cases in a row use wall_hook: the item of the first, left lying, would make the
        // second count 2 instead of 1.
        for (Object object : objects_near(pos, 3)) object.remove();
      }
    }};

const Test tower{
    "a whole tower falls when its foot is dug, and stands again below", [] {
      Game game("proving");
      // Game("proving") starts with 1, which is raised here as the tower reaches from y 13 to y
      // 45. The game noted the former value of this key at its start, so its end undoes this line
      // as well.
      settings().set("active_block_range", 3);
      Hand hand(game, "ann");
      hand.go({0, 8.5, 3});
      constexpr int height = 33;
      set_node({0, 12, 0}, {"ground:stone"});
      for (int i = 0; i < height; ++i) set_node({0, 13 + i, 0}, {"ground:sand"});
      dig_at({0, 12, 0});
      SAME(count_nodes({0, 9, 0}, {0, 100, 0}, {"ground:sand"}), 0);
      hand.wait(10);
      // The sand stood from 13 to 45; with the ground's top at 8 it must fill 9 to 41 without a
      // gap. The next check makes sure that none of it broke into an item.
      SAME(count_nodes({0, 9, 0}, {0, 8 + height, 0}, {"ground:sand"}), height);
      SAME(items_near({0, 9, 0}, "ground:sand", 100), 0);
    }};

const Test landing{
    "where falling nodes come to rest, and what they are made of there", [] {
      Game game("proving");
      // At y 9 this box reaches up to y 10, half a node above the top of a full cube and into the
      // cell in which the sand has to settle.
      edit_item("ground:glass").collision_box = {{-0.125, -0.5, -0.125, 0.125, 1, 0.125}};
      Hand hand(game, "ann");
      hand.go({0, 8.5, 3});
      // The text in then gives the nodes at y 9 and y 10 with their bytes. For snow the bytes add
      // up: 3 and 4 make 7 in one node, while 6 and 4 make 10, of which 8 stay below and 2 lie on
      // top.
      const struct {
        const char* below;
        int below_byte;
        const char* falls;
        int byte;
        const char* then;
      } cases[] = {
          {"air", 0, "ground:sand", 0, "ground:sand 0 / air 0"},
          {"ground:torch", 1, "ground:sand", 0, "ground:torch 1 / air 0"},            // breaks into an item
          {"loose:grass", 0, "ground:sand", 0, "ground:sand 0 / air 0"},              // buries it
          {"ground:water", 0, "ground:sand", 0, "ground:sand 0 / air 0"},             // sinks
          {"ground:water", 0, "loose:powder", 0, "ground:water 0 / loose:powder 0"},  // floats
          {"ground:glass", 0, "ground:sand", 0, "ground:glass 0 / ground:sand 0"},    // as high as a fence
          {"loose:snow", 3, "loose:snow", 4, "loose:snow 7 / air 0"},                 // lies down on its like
          {"loose:snow", 6, "loose:snow", 4, "loose:snow 8 / loose:snow 2"},
      };
      for (const auto& c : cases) {
        for (int y = 9; y < 20; ++y) set_node({0, y, 0}, {"air"});
        set_node({0, 9, 0}, {Name(std::string_view(c.below)), c.below_byte});
        set_node({0, 14, 0}, {Name(std::string_view(c.falls)), c.byte});
        meta({0, 14, 0}).set("words", "kept");
        CHECK(check_falling({0, 14, 0}));
        hand.wait(3);
        const Node low = get_node({0, 9, 0}), high = get_node({0, 10, 0});
        SAME(cat(c.falls, " on ", c.below, ": ", low.name, " ", int(low.byte), " / ", high.name, " ", int(high.byte)),
            cat(c.falls, " on ", c.below, ": ", c.then));
        const int broke = std::string_view(c.below) == "ground:torch";
        SAME(items_near({0, 10, 0}, Name(std::string_view(c.falls))), broke);
        if (low.name == "ground:sand") SAME(meta({0, 9, 0}).text("words"), "kept");
        // The sand item of the torch case would otherwise be counted in the next one, where 0 is
        // expected.
        for (Object object : objects_near({0, 10, 0}, 3))
          if (!object.is_player()) object.remove();
      }
    }};

const Test on_the_ground{
    "items on the ground merge, are collected and vanish in time", [] {
      Game game("proving");
      Hand hand(game, "ann");
      hand.go({0, 8.5, 0});
      const auto lying = [&] {
        std::string all;
        for (const Object object : all_entities())
          if (const std::string* item = object[item_entity::itemstring]) all += cat(all.empty() ? "" : ", ", *item);
        return all;
      };
      CHECK(!add_item({5, 9, 0}, {}));
      // A game may wrap what the engine's own definition does.
      EntityDef& def = *find_entity_def("__builtin:item");
      std::string set;
      // The old function is copied into before while the lambda is made, so replacing the field
      // doesn't lose it. It has to run first, as itemstring is read right after it.
      def.fields.set(item_entity::set_item(
          [&, before = *def.fields[item_entity::set_item]](Object self, const std::optional<std::string>& item) {
            before(self, item);
            set = *self[item_entity::itemstring];
          }));
      add_item({5, 9, 0}, "ground:stone 40");
      SAME(set, "ground:stone 40");
      add_item({5.5, 9, 0}, "ground:stone 20");
      add_item({5, 9, 0.5}, "ground:stone 10");  // would be too many
      add_item({5, 9, 0.5}, "ground:stick");
      hand.wait(2);
      std::string merged = lying();
      // 40 and 20 became one stack of 60; with the 10 and the stick that makes three entries.
      // Their order isn't counted on, so the text is searched and not compared.
      CHECK(contains(merged, "ground:stick") && contains(merged, "ground:stone 10") && split(merged, ", ").size() == 3);

      hand.go({5, 8.5, 0.3}).wait(0.2);
      SAME(lying(), "");
      SAME(values(hand.player().inventory().contains("main", "ground:stone 70"),
               hand.player().inventory().contains("main", "ground:stone 71")),
          "true false");

      hand.holds("ground:pick").drop();  // not back at once, although it lands at the feet
      hand.turn(0, 90).wait(0.5);
      SAME(lying(), "ground:pick");
      // The player goes far away first, so that time and not collecting empties the ground.
      hand.go({20, 8.5, 20}).wait(901, 1);
      SAME(lying(), "");
    }};

const Test through_a_restart{
    "what falls or lies on the ground goes on after a restart", [] {
      TestFolder folder;
      Game game({.game = "proving", .world = folder / "", .settings = {{"mg_name", "flat"}}, .pass_errors_on = true});
      Hand hand(game, "ann");
      hand.go({0, 8.5, 3});
      // The age is close to its end: 0.5 s before the restart and 5 s after it make 895.5, and the
      // last 6 s make 901.5. An age that began anew would leave the stone lying at the last check.
      add_item({5, 9, 0}, "ground:stone 40").set(item_entity::age, 890);
      set_node({0, 30, 0}, {"ground:sand"});
      meta({0, 30, 0}).set("words", "kept");
      inventory({0, 30, 0}).set_size("main", 2);
      inventory({0, 30, 0}).set("main", 2, "ground:stick 3");
      check_falling({0, 30, 0});
      hand.wait(0.5);
      SAME(all_entities().size(), 2);
      hand.restart();
      hand.join("ann");
      hand.wait(5);
      SAME(cat(node_name({0, 9, 0}), " ", meta({0, 9, 0}).text("words"), " ",
               inventory({0, 9, 0}).get("main", 2).to_text()),
          "ground:sand kept ground:stick 3");
      SAME(items_near({5, 9, 0}, "ground:stone"), 40);
      hand.wait(6);
      SAME(items_near({5, 9, 0}, "ground:stone"), 0);
    }};

}  // namespace
}  // namespace engine
