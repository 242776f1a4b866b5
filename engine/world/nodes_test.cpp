/*
 * Checks what writing a node does to its handlers, its metadata and its light byte-side neighbours
 * in the store. Handlers append to a shared string what they see at their position, so that one
 * comparison covers both their order and the state of the world at each call. Each test builds a
 * SmallWorld with the definitions it needs, then writes through set_node, swap_node, remove_node
 * or set_nodes. The later tests follow metadata: how long references stay good, how copies travel
 * and how names last through packing.
 */
#include "engine/base/log.h"
#include "engine/base/per_game.h"
#include "engine/testing/small_world.h"

namespace engine {
namespace {

constexpr Pos here{0, 0, 0}, there{1, 0, 0};

// What the handlers saw, in their order.
struct State {
  std::string seen;
};
PerGame<State> state;
// Reads the node's name at the time of the call, which shows whether a handler ran before or after
// the cell changed.
void note(std::string_view what, Pos pos) {
  state->seen += cat(state->seen.empty() ? "" : ", ", what, " ", node_name(pos));
}

// A node whose handlers write down what stands at their position.
ItemDef noted() {
  // The destruct handler also looks for the field "key", to show that metadata is still there when
  // it runs.
  return ItemDef{
      .on_construct = [](Pos pos) { note("construct", pos); },
      .on_destruct = [](Pos pos) { note(meta(pos).text("key") == "" ? "destruct" : "destruct with meta", pos); },
      .after_destruct = [](Pos pos, const Node& old) { note(cat("after ", old.name), pos); },
  };
}

const Test order{
    "a full write runs the old node's handlers around the change, then the new node's; a swap runs none", [] {
      SmallWorld world([] { register_node("a:old", noted()), register_node("a:new", noted()); });
      CHECK(set_node(here, {"a:old", 3}));
      meta(here).set("key", "value");
      CHECK(set_node(here, {"a:new"}));
      // The first entry is from placing a:old; the other three are from the second write. "after
      // a:old a:new" is the old node as handed over, then the one that stands there by now.
      SAME(state->seen, "construct a:old, destruct with meta a:old, after a:old a:new, construct a:new");
      // The new node came without a byte, and a full write doesn't keep the old 3.
      SAME(int{get_node(here).byte}, 0);
      CHECK(!has_meta(here));

      state->seen.clear();
      swap_node(here, {"a:old", 7});
      swap_node(here, {"a:new"});
      // The second swap gives no byte, so the 7 of the first stays.
      SAME(int{get_node(here).byte}, 7);
      CHECK(state->seen.empty());
      CHECK(remove_node(here));
      SAME(state->seen, "destruct a:new, after a:new air");
    }};

const Test unwritable{
    "nothing is written where the world isn't generated", [] {
      SmallWorld world;
      CHECK(!set_node({100, 0, 0}, {"air"}) && !swap_node({100, 0, 0}, {"air"}) && !remove_node({100, 0, 0}));
      SAME(get_node({100, 0, 0}).name, "ignore");
      CHECK(!find_node({100, 0, 0}) && !is_loaded({100, 0, 0}));
      // Writing there is allowed but goes into an entry that all outside places share. The next
      // call of meta empties it, so (200, 0, 0) doesn't show the field.
      meta({100, 0, 0}).set("lost", 1);
      CHECK(!has_meta({100, 0, 0}) && !meta({200, 0, 0}).has("lost"));
    }};

const Test things{
    "what is no node can't be written into the world, in whichever way", [] {
      SmallWorld world([] { register_craftitem("a:gem", ItemDef{}), register_tool("a:pick", ItemDef{}); });
      // The empty name is refused for having no definition, the other two for their kind. All
      // three ways of writing have to refuse, and the air stays.
      for (const Name thing : {"a:gem", "a:pick", ""}) {
        CHECK(!set_node(here, {thing}));
        CHECK(!swap_node(here, {thing}));
        CHECK(!set_nodes({here, there}, {thing}));
        SAME(cat(node_name(here), " ", node_name(there)), "air air");
      }
    }};

const Test lamp{
    "a destruct handler that changes its own node changes nothing about the write", [] {
      SmallWorld world([] {
        // The swap within on_destruct runs no handlers, and the write goes on with the definition
        // it took at the start. So after_destruct of the lit lamp runs and is told "lamp:lit",
        // though the dark one stood there last.
        register_node("lamp:lit",
            ItemDef{
                .on_destruct = [](Pos pos) { swap_node(pos, {"lamp:dark"}); },
                .after_destruct = [](Pos pos, const Node& old) { note(old.name.text(), pos); },
            });
        // Would run only if the write took the dark lamp for the node it replaces.
        register_node(
            "lamp:dark", ItemDef{.on_destruct = [](Pos) { throw std::logic_error("the dark lamp was never placed"); }});
      });
      set_node(here, {"lamp:lit"});
      set_node(here, {"lamp:lit"});
      SAME(node_name(here), "lamp:lit");
      SAME(state->seen, "lamp:lit lamp:lit");
    }};

const Test halves{
    "two halves that remove each other go once each", [] {
      SmallWorld world([] {
        // Removing one half calls this for it, then for the partner, whose handler still sees the
        // first half and removes it again. That inner removal finds the handler already running,
        // so it writes air without calling any handler.
        const auto remove_partner = [](Pos pos) {
          const Pos partner = pos == here ? there : here;
          note("destruct", pos);
          if (node_name(partner) == "door:half") remove_node(partner);
        };
        register_node(
            "door:half", ItemDef{.on_destruct = remove_partner, .after_destruct = [](Pos pos) { note("after", pos); }});
        // Writes twice to its own place. The ash is another definition, so its handler does run
        // when it is removed.
        register_node(
            "self:removing", ItemDef{.on_destruct = [](Pos pos) { set_node(pos, {"self:ash"}), remove_node(pos); }});
        register_node("self:ash", ItemDef{.on_destruct = [](Pos pos) { note("destruct", pos); }});
      });
      set_nodes({here, there}, {"door:half"});
      remove_node(here);
      SAME(node_name(here), "air");
      SAME(node_name(there), "air");
      // The partner's removal finishes within the first half's on_destruct, so both "destruct"
      // come before both "after". Each half has one of each.
      SAME(state->seen, "destruct door:half, destruct door:half, after air, after air");
      state->seen.clear();
      set_node(here, {"self:removing"});
      remove_node(here);
      SAME(node_name(here), "air");
      // Just once: the outer removal goes on as that of self:removing, not of another ash.
      SAME(state->seen, "destruct self:ash");
    }};

const Test replaced{
    "a node that replaces itself while it is made stays replaced; one that was overwritten isn't made", [] {
      SmallWorld world([] {
        register_node("fire:fire", ItemDef{.on_construct = [](Pos pos) { set_node(pos, {"fire:portal"}); }});
        register_node("fire:portal", ItemDef{.on_construct = [](Pos pos) { meta(pos).set("made", 1); }});
        register_node(
            "fire:stone", ItemDef{.after_destruct = [](Pos pos, const Node&) { set_node(pos, {"fire:ash"}); }});
        register_node("fire:ash", noted());
        register_node("fire:glass", noted());
      });
      // The portal is written from within the fire's on_construct, with its own on_construct, and
      // nothing of the outer write follows that could undo it.
      set_node(here, {"fire:fire"});
      SAME(node_name(here), "fire:portal");
      SAME(meta(here).whole("made"), 1);

      set_node(there, {"fire:stone"});
      set_node(there, {"fire:glass"});
      SAME(node_name(there), "fire:ash");
      // The stone's after_destruct puts ash over the glass, so the glass is destructed without
      // ever having been constructed: the outer write sees another id in the cell and leaves out
      // on_construct.
      SAME(state->seen, "destruct fire:glass, after fire:glass fire:ash, construct fire:ash");
    }};

const Test held{
    "a reference to metadata stays good while the node is written anew", [] {
      SmallWorld world([] { register_node("a:chest", ItemDef{}); });
      set_node(here, {"a:chest"});
      Metadata& old = meta(here);
      Inventory& slots = inventory(here);
      old.set("owner", "anna");
      slots.set_size("main", 4);
      // The entry is emptied but not erased, so both references still point to it and read as
      // empty.
      remove_node(here);
      SAME(old.text("owner"), "");
      SAME(slots.size("main"), 0);
      set_node(here, {"a:chest"});
      meta(here).set("owner", "ben");
      // meta found the same entry again, so the old reference sees the new owner.
      SAME(old.text("owner"), "ben");
      // The position is on the list from being cleared, but the entry has a field again and must
      // stay.
      forget_empty_meta();
      SAME(meta(here).text("owner"), "ben");
    }};

const Test travels{
    "metadata and inventories travel as a copy", [] {
      SmallWorld world([] { register_node("a:chest", ItemDef{}), register_craftitem("a:gem", ItemDef{}); });
      set_node(here, {"a:chest"});
      meta(here).set("owner", "anna");
      inventory(here).set_size("main", 3);
      inventory(here).set("main", 2, {"a:gem", 5});
      inventory(here).set_width("main", 2);
      const OldMeta copy = copy_meta(here);
      SAME(copy.text("owner"), "anna");
      // Slots count from 1 in an inventory and from 0 in a copied list, so slot 2 is at [1].
      SAME(copy.list("main")[1].count, 5);
      restore_meta(there, copy);
      SAME(inventory(there).get("main", 2).count, 5);
      SAME(cat(inventory(there).size("main"), " ", inventory(there).width("main")), "3 2");
      // The corners are given high one first on purpose. The result is sorted, so here, with the
      // lower x, comes before there.
      CHECK(nodes_with_meta({5, 5, 5}, {-5, -5, -5}) == std::vector{here, there});
      restore_meta(there, {});
      CHECK(!has_meta(there));
    }};

const Test nameless{
    "a node without a definition keeps its name through writing and the store", [] {
      SmallWorld world([] { register_node("a:known", ItemDef{}); });
      clear_log();
      CHECK(!set_node(here, {Name()}) && !swap_node(here, {Name()}));
      set_node(here, {"gone:lamp", 5});
      // Two lines for the empty name and one for "gone:lamp". From then on the name has an id, so
      // writing it to the other place adds none.
      SAME(log_lines().size(), 3);  // told where it happens
      set_node(there, get_node(here));
      SAME(log_lines().size(), 3);
      SAME(node_name(there), "gone:lamp");
      CHECK(!find_item(node_name(there)));
      // Packed blocks hold names, not ids, so even a name without a definition comes back.
      const std::string stored = pack_block(*find_block({0, 0, 0}));
      const auto block = unpack_block({0, 0, 0}, stored);
      SAME(item_of_id(block->ids[cell_of(here)]).name, "gone:lamp");
    }};

}  // namespace
}  // namespace engine
