// Placing and digging, as players do it.
#include "engine/module_api.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"

namespace engine {
namespace {

// Walks through one full cycle: five stones in the hand, one placed, the same one dug again. The
// dig must take the time that was announced for it, and the stone must come back as an item.
const Test digging{
    "a node is placed where a player aims, and dug for as long as it takes", [] {
      Game game("proving");
      Hand hand(game, "ann");
      hand.go({0, 8.5, 0}).holds("ground:stone 5").aim({2, 8, 0});
      hand.place();
      SAME(node_name({2, 9, 0}), "ground:stone");
      SAME(hand.player().wielded().to_text(), "ground:stone 4");

      hand.holds("ground:pick").aim({2, 9, 0});
      // Without a dig time the value would be -1, which fails the comparison, so an undiggable
      // node can't pass unnoticed.
      SAME(hand.dig_time().value_or(-1), 1.0);
      const double before = exact_world_age();
      CHECK(hand.dig());
      // Compared in tenths of a second: a dig that took 1.0 s gives 10. A small deviation from the
      // length of the steps is rounded away.
      SAME(std::round((exact_world_age() - before) * 10), 10);
      SAME(node_name({2, 9, 0}), "air");
      CHECK(hand.player().inventory().contains("main", "ground:stone 1"));
      hand.holds("ground:stick").aim({2, 8, 0});
      CHECK(hand.dig());  // the hand digs it when the stick can't
    }};

// What the definitions and the rules hear, in one line.
struct Trace {
  std::string heard;
  void add(std::string_view what) {
    // The first entry gets no space before it, so the expected strings can be written as plain
    // words between spaces.
    heard += heard.empty() ? "" : " ";
    heard += what;
  }
  // Empties the record while handing it out, so each comparison sees only what was called since
  // the one before.
  std::string take() { return std::exchange(heard, ""); }
};

// Every handler writes a word into the trace, often with what it sees at that moment: the node in
// the world, the count of the stack, the wear of the tool. The compared string thus fixes both the
// order of the calls and the state that each may rely on.
const Test order{
    "placing and digging call everybody in a fixed order", [] {
      // Made before the game and so destroyed after it: the definitions and rules below hold
      // references to it.
      Trace trace;
      Game game("proving");
      Hand hand(game, "ann");
      ItemDef& def = edit_item("ground:glass");
      def.on_construct = [&](Pos) { trace.add("construct"); };
      // Runs when the node stands there already but the item hasn't been taken yet, hence
      // `after_place:3:ground:glass` for a stack of three. False lets the item be taken.
      def.after_place = [&](Pos pos, Object, ItemStack& stack) {
        trace.add(cat("after_place:", stack.count, ":", node_name(pos)));
        return false;
      };
      // A handler of its own takes the place of the default, so it has to call punch_node itself.
      // Without that call `on_punch_node` would be missing from the trace.
      def.on_punch = [&](Pos pos, const Node& node, Object puncher, const Pointed& pointed) {
        trace.add("punch");
        punch_node(pos, node, puncher, pointed);
      };
      def.can_dig = [&](Pos) {
        trace.add("can_dig");
        return true;
      };
      // Last chance to carry something from the node over to its item: the old metadata is handed
      // in, and what is written to the drops reaches the digger. drops[0] needs at least one drop,
      // which glass gives here.
      def.keep_metadata = [&](Pos, const Node&, const OldMeta& old, std::vector<ItemStack>& drops) {
        trace.add("keep_metadata");
        drops[0].meta().set("description", old.text("words"));
      };
      // The pair shows the moment of removal: on_destruct still finds glass at the position,
      // after_destruct finds air.
      def.on_destruct = [&](Pos pos) { trace.add(cat("destruct:", node_name(pos))); };
      def.after_destruct = [&](Pos pos) { trace.add(cat("after_destruct:", node_name(pos))); };
      // The node and its metadata are gone from the world by now, so both come as arguments;
      // `hello` can still be read from them.
      def.after_dig = [&](Pos, const Node& old, const OldMeta& meta, Object digger) {
        trace.add(cat("after_dig:", old.name, ":", meta.text("words"), ":", digger.name()));
      };
      // Wears the tool itself, by the amount that the dig worked out. The handler of drops below
      // then looks at the wielded stack and must find it worn already, which fixes that wear comes
      // before drops.
      edit_item("ground:pick").after_use = [&](ItemStack& stack, Object, const Node&, const DigParams& params) {
        trace.add("after_use");
        stack.add_wear(params.wear);
      };
      // Has to call the previous handler: that one gives the glass to the digger, and the check of
      // the description further down depends on it.
      handle_drops.wrap([&](auto previous, Pos pos, const std::vector<ItemStack>& drops, Object digger) {
        trace.add(cat("drops:", node_name(pos), ":", digger.wielded().wear > 0 ? "worn" : "unworn"));
        previous(pos, drops, digger);
      });
      // Only the position under test is noted. The same function may be asked about neighbours
      // too, which would make the trace depend on what lies around. Its answer must be passed on,
      // as callers learn from it whether the node fell.
      check_falling.wrap([&](auto previous, Pos pos) {
        if (pos == Pos{2, 9, 0}) trace.add("falling");
        return previous(pos);
      });
      // Read by the first rule at each call, so the same handler can let the item go in the first
      // round and keep it in the second.
      bool keep = false;
      // Sees the new node, the old one and the stack before anything is taken from it: glass, air
      // and 3.
      on_place.add([&](Pos, const Node& placed, Object, const Node& old, const ItemStack& stack) {
        trace.add(cat("on_place:", placed.name, ":", old.name, ":", stack.count));
        return keep;
      });
      // Takes only the argument it needs. It stands after the rule that may answer true, to show
      // that such an answer doesn't end the round.
      on_place.add([&](Pos) {
        trace.add("on_place_2");
        return false;
      });
      on_punch_node.add([&](Pos) { trace.add("on_punch_node"); });
      on_dig.add([&](Pos, const Node& old) { trace.add(cat("on_dig:", old.name)); });

      hand.go({0, 8.5, 0}).holds("ground:glass 3").aim({2, 8, 0});
      hand.place();
      SAME(trace.take(), "construct after_place:3:ground:glass on_place:ground:glass:air:3 on_place_2 falling");
      // 3 - 1: neither after_place nor a rule asked to keep the item.
      SAME(hand.player().wielded().count, 2);
      // Written after placing, so that keep_metadata and after_dig have something to find when the
      // node is dug.
      meta({2, 9, 0}).set("words", "hello");

      hand.holds("ground:pick").aim({2, 9, 0});
      CHECK(hand.dig_now());
      // "falling" comes twice: once with the punch that starts the dig, and once at the very end,
      // when the node is gone and everybody has heard of it.
      SAME(trace.take(),
          "punch on_punch_node falling can_dig keep_metadata after_use drops:ground:glass:worn destruct:ground:glass "
          "after_destruct:air after_dig:ground:glass:hello:ann on_dig:ground:glass falling");
      // The second slot holds the dug glass, with the text that keep_metadata copied from the node
      // into its description.
      SAME(hand.stacks("main")[1].description(), "hello");

      keep = true;  // one rule is enough to keep the item, and the others are still asked
      hand.holds("ground:glass 3").aim({2, 8, 0});
      hand.place();
      SAME(trace.take(), "construct after_place:3:ground:glass on_place:ground:glass:air:3 on_place_2 falling");
      // Still 3, though the node was placed: the first rule answered true.
      SAME(hand.player().wielded().count, 3);
    }};

// Bob stands at a height of 8.5, so his feet are in the node at y = 9 and his head is in the one
// at y = 10. The first stone may go to his feet; the second, aimed at the top of the first, would
// go into his head and must not appear.
const Test refused{
    "nobody places a block into a head, nor what stands there already", [] {
      Game game("proving");
      Hand bob(game, "bob"), ann(game, "ann");
      bob.go({3, 8.5, 0});
      ann.go({0, 8.5, 0}).holds("ground:stone 5");
      ann.aim({3, 8, 0}, {0, 1, 0}).place();  // his feet, where he may step out
      ann.aim({3, 9, 0}, {0, 1, 0}).place();
      SAME(cat(node_name({3, 9, 0}), " ", node_name({3, 10, 0})), "ground:stone air");
      // Glass now gives way to whatever is built there, so aiming at a glass node with glass in
      // the hand would replace it with itself.
      edit_item("ground:glass").buildable_to = true;
      ann.holds("ground:glass 5").aim({0, 8, 2}, {0, 1, 0}).place();
      ann.aim({0, 9, 2}).place();
      // 5 - 1: the first glass was placed; the second try would have changed nothing, so it must
      // not cost an item.
      SAME(ann.player().wielded().count, 4);
    }};

const Test sounds{
    "who places or digs makes no sound for itself", [] {
      Game game("proving");
      edit_item("ground:stone").sounds = {.dug = {"crack"}, .place = {"thud"}, .place_failed = {"click"}};
      edit_item("ground:grass").sounds = {.footstep = {"rustle"}, .dig = {"scratch"}};
      Hand bob(game, "bob"), ann(game, "ann");
      // Both stand at the same spot, so distance can't be the reason why one hears what the other
      // doesn't.
      bob.go({0, 8.5, 0});
      ann.go({0, 8.5, 0}).holds("ground:stone").aim({2, 8, 0}).place();
      ann.holds("ground:pick").aim({2, 9, 0}).dig_now();
      // Ann has placed and dug by now, but the sounds of both went to the others only.
      SAME(join(ann.heard(), ", "), "");
      // Reading the sounds also empties the list, so they are kept here for the two checks.
      const std::string heard = join(bob.heard(), ", ");
      CHECK(contains(heard, "thud") && contains(heard, "crack"));

      // A try that fails is heard by who makes it; hits and steps are heard by all.
      place_node("ground:stone", ann.player(), pointed_node({2, 8, 0}, {2, 7, 0}), {});
      // What ann heard stands before the slash, what bob heard after it. The click has no
      // position, and bob's side stays empty.
      SAME(cat(join(ann.heard(), ", "), "/", join(bob.heard(), ", ")), "sound click/");
      ann.aim({2, 8, 0}).hit();
      SAME(join(bob.heard(), ", "), "sound scratch at (2,8,0)");
      // Throws away what is left from the hit, so that only footsteps are counted below.
      ann.heard();
      ann.turn(0, 0).keys({Key::up}).wait(2);
      // Unlike with placing and digging, ann hears her own steps as well: four for each of the
      // two.
      CHECK(ann.heard().size() == 4 && bob.heard().size() == 4);
    }};

// Each row puts a node at {2, 9, 0}, lets the player place an item there and compares what stands
// there afterwards, with its direction.
const Test targets{
    "where a node goes and how it is turned", [] {
      Game game("proving");
      Hand hand(game, "ann");
      const struct {
        const char* item;
        Pos under, above;
        // What stands at {2, 9, 0} before the item is placed.
        const char* there;
        // What stands at `at` afterwards. The loop takes it for a success when this is the item's
        // own name, so a row for a refusal must expect some other node.
        const char* placed;
        Pos at;
        int byte;
      } cases[] = {
          {"ground:stone", {2, 8, 0}, {2, 9, 0}, "air", "ground:stone", {2, 9, 0}, 0},
          // Built into what it points at.
          {"ground:stone", {2, 9, 0}, {2, 10, 0}, "loose:grass", "ground:stone", {2, 9, 0}, 0},
          {"ground:stone", {2, 8, 0}, {2, 9, 0}, "ground:torch", "ground:torch", {2, 9, 0}, 0},  // occupied
          // Unknown nodes are solid.
          {"ground:stone", {2, 8, 0}, {2, 9, 0}, "gone:away", "gone:away", {2, 9, 0}, 0},
          {"ground:stick", {2, 8, 0}, {2, 9, 0}, "air", "air", {2, 9, 0}, 0},           // no node
          {"ground:torch", {2, 8, 0}, {2, 9, 0}, "air", "ground:torch", {2, 9, 0}, 1},  // hangs on the ground
          {"loose:front_hook", {2, 8, 0}, {2, 9, 0}, "air", "air", {2, 9, 0}, 0},       // nothing in front of it
          // It looks away from the placer.
          {"loose:floor_hook", {2, 8, 0}, {2, 9, 0}, "air", "loose:floor_hook", {2, 9, 0}, 1},
          {"loose:ceiling_hook", {2, 8, 0}, {2, 9, 0}, "air", "air", {2, 9, 0}, 0},  // no ceiling
      };
      for (const auto& c : cases) {
        // Two items, so that a success leaves one and a refusal two.
        hand.go({0, 8.5, 0}).holds(ItemStack::read(cat(c.item, " 2")));
        // Set anew for each row; otherwise the node placed by the row before would still be in the
        // way.
        set_node({2, 9, 0}, {Name(std::string_view(c.there))});
        // No byte is given, so a direction that the table expects, such as 1 for the torch, has to
        // come from place_node itself.
        const Placed placed = place_node(hand.player().wielded(), hand.player(), pointed_node(c.under, c.above), {});
        const Node now = get_node(c.at);
        // The item's name is on both sides only to show which row went wrong.
        SAME(cat(c.item, " ", now.name, " ", int(now.byte)), cat(c.item, " ", c.placed, " ", c.byte));
        SAME(placed.stack.count, std::string_view(c.placed) == c.item ? 1 : 2);
        // A position is answered only when a node was placed; for a refusal it has to be empty,
        // not merely unchanged.
        CHECK(placed.pos.has_value() == (std::string_view(c.placed) == c.item));
      }
    }};

const Test rotation{
    "what is rotated stands, hangs or lies with its top toward the placer", [] {
      Game game("proving");
      Hand hand(game, "ann");
      // Makes the byte of glass hold its direction, which is what the rows compare.
      edit_item("ground:glass").byte_kind = ByteKind::facing;
      constexpr int north = 0, west = 90;  // degrees of yaw: +z and -x
      const struct {
        // The side of the stone that is aimed at: up for the floor, down for the ceiling, the
        // others for walls. The new node goes to the stone's position plus this.
        Pos side;
        double yaw;
        // Sneaking swaps standing and lying: seen from the north rows, the floor then gives 8, as
        // the wall does otherwise, and the wall gives 0, as the floor does. `unturned` ignores
        // where the placer looks: looking west gives 0 instead of 3 on the floor, and 20 instead
        // of 21 at the ceiling.
        bool sneaks, unturned;
        int byte;
      } cases[] = {
          {{0, 1, 0}, north, false, false, 0},
          {{0, 1, 0}, west, false, false, 3},
          {{0, 1, 0}, west, false, true, 0},
          {{0, -1, 0}, north, false, false, 20},
          {{0, -1, 0}, west, false, false, 21},
          {{0, -1, 0}, west, false, true, 20},
          {{0, 0, -1}, north, false, false, 8},
          {{1, 0, 0}, west, false, false, 12},
          {{0, 1, 0}, north, true, false, 8},
          {{0, 0, -1}, north, true, false, 0},
      };
      for (const auto& c : cases) {
        hand.go({0, 12, -3}).turn(c.yaw, 0);
        // The keys are set in both cases, so that sneaking can't last from one row into the next.
        if (c.sneaks) hand.keys({Key::sneak});
        else hand.keys({});
        const Pos under{0, 14, 0}, above = under + c.side;
        // These are the four places that the sides in the table lead to. Clearing them removes the
        // glass of earlier rows, which would otherwise block the place or be read as a new result.
        set_nodes({{0, 13, 0}, {0, 15, 0}, {0, 14, -1}, {1, 14, 0}}, {"air"});
        set_node(under, {"ground:stone"});
        const ItemStack rest =
            rotate_and_place("ground:glass 2", hand.player(), pointed_node(under, above), {.force_facing = c.unturned});
        SAME(cat(c.side, " ", c.yaw, ": ", int(get_node(above).byte)), cat(c.side, " ", c.yaw, ": ", c.byte));
        SAME(rest.count, 1);
      }
    }};

// Each wrong aim goes through all three ways in, since a client may send any of them without the
// others: pressing to place, pressing to dig and finishing a dig. Each must answer with a reason
// and change nothing.
const Test refusals{
    "what comes from a client isn't believed", [] {
      Game game({.game = "proving", .server = true, .settings = {{"mg_name", "flat"}}, .pass_errors_on = true});
      Hand hand(game, "ann");
      hand.go({0, 8.5, 0}).holds("ground:stone 5");
      const Player ann = hand.player();
      set_node({2, 9, 2}, {"ground:water"});
      const struct {
        Pointed aim;
        // Part of the expected refusal; the rest of the text isn't fixed here.
        const char* why;
      } cases[] = {
          {pointed_node({2, 8, 0}, {2, 10, 0}), "is no side of"},
          {pointed_node({2, 8, 0}, {2, 8, 0}), "is no side of"},
          {pointed_node({6, 8, 0}, {6, 9, 0}), "out of reach"},
          {pointed_node({2, 9, 0}, {2, 10, 0}), "can't be aimed at"},  // air
          {pointed_node({2, 9, 2}, {2, 10, 2}), "can't be aimed at"},  // water
          {pointed_node({2, 2000, 0}, {2, 2001, 0}), "nothing is loaded"},
          {pointed_object(Object(12345)), "nobody to aim at"},
          {pointed_object(ann), "nobody to aim at"},
      };
      // Eight aims by three calls make 24 refusals. SAME is reached only for a wrong one, to show
      // its whole text beside the expected part.
      for (const auto& c : cases)
        for (const Refusal& refusal : {press_place(ann, c.aim), press_dig(ann, c.aim), finish_dig(ann, c.aim)})
          if (!contains(refusal, c.why)) SAME(refusal, c.why);
      SAME(ann.wielded().count, 5);

      // An aim with nothing wrong in itself, so the refusals from here on come from protection and
      // privileges alone.
      const Pointed ground = pointed_node({2, 8, 0}, {2, 9, 0});
      // Covers both the aimed node and the place above it, as both have x = 2.
      is_protected.replace([](Pos pos, const std::string& player) { return pos.x == 2 && player == "ann"; });
      int violations = 0;
      on_violation.add([&](Pos) { ++violations; });
      press_place(ann, ground);
      CHECK(!finish_dig(ann, ground).empty());
      // One from the try to place and one from the try to dig: protection is reported once for
      // each.
      SAME(violations, 2);
      SAME(values(node_name({2, 8, 0}), node_name({2, 9, 0}), ann.wielded().count), "ground:grass air 5");

      // Replaces the whole set, so ann loses "interact" and keeps only the right to speak.
      set_privileges("ann", {"shout"});
      CHECK(contains(press_place(ann, ground), "interact"));
      CHECK(contains(press_dig(ann, ground), "interact"));
    }};

// A handler gets a stack to change, but may also change the inventory or answer another stack. The
// rows check which of these wins, by counting everything in the list afterwards.
const Test handlers_in_hand{
    "what a handler does to the stack in the hand sticks, and nothing is doubled or lost", [] {
      Game game("proving");
      Hand hand(game, "ann");
      hand.go({0, 8.5, 0}).aim({2, 8, 0});
      Player ann = hand.player();
      ItemDef& stick = edit_item("ground:stick");
      // Starts each row afresh with five sticks and full health, uses them once with the given
      // handler, and answers every stack left in "main". Looking at the whole list shows lost or
      // doubled items wherever they end up.
      const auto used = [&](const auto& handler) {
        ann.inventory().clear();
        ann.set_health(20);
        hand.holds("ground:stick 5");
        stick.on_use = handler;
        hand.use();
        std::string all;
        for (const ItemStack& stack : hand.stacks("main"))
          if (!stack.empty()) all += cat(all.empty() ? "" : ", ", stack.to_text());
        return all;
      };
      using Use = Handler<Answer(ItemStack&, Object, const Pointed&)>;
      SAME(used(Use([](ItemStack& stack) { stack.take(2); })), "ground:stick 3");
      SAME(used(Use([](ItemStack& stack) { return Answer("ground:stone"); })), "ground:stone");
      // An empty stack is an answer too and empties the hand; giving no answer, as in the first
      // row, keeps the changed stack.
      SAME(used(Use([](ItemStack& stack) { return Answer(ItemStack()); })), "");
      // The handler has put stones in the hand and left its own stack alone, so the five sticks
      // must not be written back over them.
      SAME(used(Use([](ItemStack& stack, Object user) { user.set_wielded("ground:stone 2"); })), "ground:stone 2");
      // More of the same lands in the very slot whose stack the handler holds.
      SAME(used(Use([](ItemStack& stack, Object user) {
        // The slot grows from 5 to 12 while the handler's stack is still 5. Taking one must come
        // off what lies there now: 12 - 1 = 11. Writing back the 4 would lose the seven.
        user.inventory().add("main", "ground:stick 7");
        stack.take();
      })),
          "ground:stick 11");
      // One that has changed the slot itself may answer what lies there now.
      SAME(used(Use([](ItemStack&, Object user) {
        // The slot holds 5 + 7 = 12 and the answer is that same stack. It replaces the slot and
        // isn't added to it.
        user.inventory().add("main", "ground:stick 7");
        return Answer(user.wielded());
      })),
          "ground:stick 12");
      // Called when placing is pressed with nothing aimed at. It adds stones to an empty inventory
      // and also answers a stick for the hand, so both claim room: the stick must end up in the
      // first slot and the stones, not lost, in the second.
      edit_item("").on_secondary_use = [](ItemStack&, Object user) {
        user.inventory().add("main", "ground:stone 3");
        return Answer("ground:stick");
      };
      ann.inventory().clear();
      hand.aim_at_nothing().place();
      SAME(cat(hand.stacks("main")[0].to_text(), " ", hand.stacks("main")[1].to_text()), "ground:stick ground:stone 3");
      hand.aim({2, 8, 0});
      // Who dies of it has dropped the stack already.
      SAME(used(Use([](ItemStack& stack, Object user) { stack.take(), user.inventory().clear(), user.set_health(0); })),
          "");
    }};

const Test wear{
    "a pick wears by digging and breaks at its last use", [] {
      Game game("proving");
      Hand hand(game, "ann");
      hand.go({0, 8.5, 0}).holds("ground:pick");
      for (int dug = 0; dug < 60; ++dug) {  // 20 uses, three times as many on soft nodes
        // Asked before each of the 60 digs, so a pick that breaks too early fails here; the check
        // after the loop catches one that breaks too late.
        CHECK(!hand.player().wielded().empty());
        set_node({2, 8, 0}, {"ground:stone"});
        hand.aim({2, 8, 0});
        CHECK(hand.dig_now());
      }
      CHECK(hand.player().wielded().empty());
      // From here on every player counts as creative, and the same dig must leave the new pick at
      // wear 0.
      is_creative.replace([](const std::string&) { return true; });
      hand.holds("ground:pick");
      set_node({2, 8, 0}, {"ground:stone"});
      CHECK(hand.aim({2, 8, 0}).dig_now());
      SAME(hand.player().wielded().wear, 0);
    }};

const Test eating{
    "eating takes one item, heals and leaves what is left over", [] {
      Game game("proving");
      Hand hand(game, "ann");
      Player ann = hand.player();
      // Answers in one line what stays in the hand, what landed in the first slot and the health,
      // which starts at 10. The stack is a copy, since eat_item changes the one it gets.
      const auto eat = [&](ItemStack stack, const ItemStack& replacement) {
        ann.inventory().clear();
        ann.set_health(10);
        const Answer rest = eat_item(stack, ann, {}, 3, replacement);
        return cat(rest->to_text(), " + ", hand.stacks("main")[0].to_text(), " health ", ann.health());
      };
      // Two milks still fill the hand, so the bucket goes into the inventory; 10 + 3 = 13.
      SAME(eat("chest:milk 3", "chest:bucket"), "chest:milk 2 + chest:bucket health 13");
      // The last milk leaves the hand empty, so the bucket is the answer itself and the first slot
      // stays empty.
      SAME(eat("chest:milk", "chest:bucket"), "chest:bucket +  health 13");
      // An answer from a rule takes the place of eating: with 6 milks the health stays 10 and the
      // stone is what remains. With 5 the rule answers nothing, and eating goes on as usual.
      on_eat.add([](double, const ItemStack&, ItemStack& stack) {
        return stack.count > 5 ? Answer("ground:stone") : Answer();
      });
      SAME(eat("chest:milk 6", {}), "ground:stone +  health 10");
      SAME(eat("chest:milk 5", {}), "chest:milk 4 +  health 13");
    }};

const Test dropping{
    "what is thrown away leaves the hand, unless a rule keeps it", [] {
      Game game("proving");
      Hand hand(game, "ann");
      hand.go({0, 8.5, 0});
      // Starts with five stones each time and tells whether the drop was refused, what lies in the
      // world and what is left in the hand. The thrown entities are removed, so that the next drop
      // doesn't count them again.
      const auto drop = [&](int count) {
        hand.holds("ground:stone 5");
        std::string all;
        try {
          hand.drop(count);
        } catch (const std::runtime_error&) {
          all = "refused, ";
        }
        for (Object object : all_entities()) {
          all += cat("thrown ", *object[item_entity::itemstring], ", ");
          object.remove();
        }
        return cat(all, "left ", hand.player().wielded().count);
      };
      // A count of 0 means the whole stack.
      SAME(drop(0), "thrown ground:stone 5, left 0");
      SAME(drop(2), "thrown ground:stone 2, left 3");
      // Throws one item at a time and keeps the rest: from 5, one is thrown and 4 stay. Given a
      // single item it answers nothing, which means that all stays in the hand, and the drop
      // counts as refused.
      drop_item.wrap([](auto previous, const ItemStack& stack, Object dropper, Vec pos) {
        if (stack.count == 1) return Answer();
        previous(stack.peek(1), dropper, pos);
        return Answer(stack.peek(stack.count - 1));
      });
      SAME(drop(0), "thrown ground:stone, left 4");
      SAME(drop(1), "refused, left 5");
      // Dropping counts as an inventory action too, so a limit of 0 items refuses it.
      allow_inventory_action.add([] { return 0; });
      SAME(drop(0), "refused, left 5");
    }};

}  // namespace
}  // namespace engine
