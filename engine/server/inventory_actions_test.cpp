// Moving items between inventories, and the crafting grid.
#include <algorithm>
#include "engine/module_api.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"

namespace engine {
namespace {

// Plays a player's moves through a Hand and compares what lies in the slots afterwards, the reason
// given for a refusal and the callbacks heard on the way. Most of it stands before one open chest,
// whose form before_chest widens so that the crafting grid and two detached inventories can be
// reached as well. A refused move throws, and why_not turns that into text, so moves and refusals
// are compared alike. The cases within a test build on each other: slots, rules and answers left
// by one are the start of the next, so their order matters.
constexpr Pos chest{2, 9, 0};
const std::string in_chest = "node:2,9,0:main";

// Ann stands before an open chest.
Hand before_chest(Game& game) {
  // The form gets its extra lists before the chest is opened, because a move is refused for a list
  // that the open form doesn't show. The detached inventories "shelf" and "brief" needn't exist
  // yet; tests that use them create them later.
  Hand hand(game, "ann");
  hand.go({0, 8.5, 0});
  set_node(chest, {"chest:chest"});
  meta(chest).set("formspec",
      meta(chest).text("formspec") +
          "list[current_player;craft;0,7;3,3]"
          "list[detached:shelf;main;4,7;4,2]list[detached:brief;main;4,9;4,1]");
  hand.aim(chest).place();
  return hand;
}

// Gives "moved N", or the message of the refusal. A count of 0 asks for as much as the rules and
// the room allow: with 6 stones and a chest that accepts 3, it gives "moved 3". Errors other than
// std::runtime_error pass through and fail the test.
std::string why_not(
    Hand& hand, const std::string& from, int from_slot, const std::string& to, int to_slot, int count = 0) {
  try {
    return cat("moved ", hand.move(from, from_slot, to, to_slot, count));
  } catch (const std::runtime_error& error) {
    return error.what();
  }
}

// Random moves run against callbacks that rearrange the very lists being moved between, and the
// sum of all items is compared after each move.
const Test conserved{
    "however items are moved, and whatever the callbacks do, none is doubled or lost", [] {
      Game game("proving");
      Hand hand = before_chest(game);
      Inventory& own = hand.player().inventory();
      // Covers negative answers, 0, parts of a stack and more than a slot of stone holds.
      // Permission::hear turns a negative answer other than `unlimited` into 0.
      const auto random_answer = [] { return random_int(-3, 90); };
      // Swaps two slots in about one call of four. It only rearranges, so the total stays the
      // same, but a stack may lie elsewhere once the callback returns. Both slots may be the same,
      // which changes nothing.
      const auto shuffled = [](Inventory& inventory, Name list) {
        if (!one_in(4)) return;
        const int a = random_int(1, inventory.size(list)), b = random_int(1, inventory.size(list));
        // A copy, since the next line overwrites slot a.
        const ItemStack at_a = inventory.get(list, a);
        inventory.set(list, a, inventory.get(list, b));
        inventory.set(list, b, at_a);
      };
      Inventory& shelf = create_detached("shelf",
          {
              .allow_move =
                  [&](Inventory& inventory, Name from) {
                    shuffled(inventory, from);
                    return random_answer();
                  },
              .allow_put =
                  [&](Inventory& inventory, Name list) {
                    shuffled(inventory, list);
                    return random_answer();
                  },
              .allow_take =
                  [&](Inventory& inventory, Name list) {
                    shuffled(inventory, list);
                    return random_answer();
                  },
              .on_put = [&](Inventory& inventory, Name list) { shuffled(inventory, list); },
          });
      // The form draws 4 by 2 slots for this list and the loop below picks up to slot 7, so with a
      // size of 6 some moves name a slot that doesn't exist.
      shelf.set_size("main", 6);
      edit_item("chest:chest").allow_put = [&](Pos pos, Name list) {
        shuffled(inventory(pos), list);
        return random_answer();
      };
      allow_inventory_action.add([&](Player, Inventory& inventory) {
        shuffled(inventory, "main");
        // Half of the calls have no opinion, which is a different answer from 0.
        return one_in(2) ? std::optional(random_answer()) : std::nullopt;
      });
      on_inventory_action.add([&](Player, Inventory& inventory) { shuffled(inventory, "main"); });

      // The lists that total() counts. A list that items could reach but that is missing here
      // would look like a loss. The preview of the grid stays out, as the loop doesn't move from
      // it.
      const struct {
        Inventory* inventory;
        Name list;
      } lists[] = {{&own, "main"}, {&own, "craft"}, {&inventory(chest), "main"}, {&shelf, "main"}};
      // Chosen for the edges: 60 and 7 overflow a stone stack of 64, 90 is beyond it from the
      // start, and the worn pick must not be mixed with the fresh one.
      constexpr const char* items[] = {"ground:stone 60", "ground:stone 7", "chest:bucket 15", "ground:pick",
          "ground:pick 1 500", "ground:stone 90"};
      for (const auto& [inventory, list] : lists)
        for (int slot = 1; slot <= 5; ++slot) inventory->set(list, slot, ItemStack::read(items[random_int(0, 5)]));
      // Counts by name and wear, so a pick that lost its wear would show as a difference. The map
      // is sorted, so equal contents give equal text wherever they lie.
      const auto total = [&] {
        std::map<std::string, int> counts;
        for (const auto& [inventory, list] : lists)
          for (const ItemStack& stack : inventory->list(list))
            if (!stack.empty()) counts[cat(stack.name, " ", stack.wear)] += stack.count;
        std::string all;
        for (const auto& [name, count] : counts) all += cat(name, ": ", count, "\n");
        return all;
      };
      const std::string before = total();
      int moved = 0;
      const std::string names[] = {"main", "craft", in_chest, "detached:shelf:main"};
      for (int i = 0; i < 20'000; ++i) {
        // Both may be the same list, and even the same slot. The count goes from -1 to 70, so it
        // may be negative, 0 or more than the stack has.
        const int from = random_int(0, 3), to = random_int(0, 3);
        const std::string result =
            why_not(hand, names[from], random_int(1, 7), names[to], random_int(1, 7), random_int(-1, 70));
        moved += result.starts_with("moved");
        // Stops at the first difference, and reports the round and its result along with both
        // sums.
        if (total() != before) return SAME(cat(i, " ", result, "\n", total()), before);
      }
      // If nearly all moves were refused, the sums would agree without proving anything.
      CHECK(moved > 2000);
    }};

const Test permissions{
    "both sides are asked, and a refused move changes nothing", [] {
      std::string heard;
      Game game("proving");
      Hand hand = before_chest(game);
      Inventory &own = hand.player().inventory(), &there = inventory(chest);
      ItemDef& def = edit_item("chest:chest");
      // 99 is no limit for the stacks moved under it here; each case lowers the one answer it is
      // about and has to raise it again.
      int may_put = 99, may_take = 99, may_move = 99;
      // Empty means that the rule has no opinion, 0 that it refuses.
      std::optional<int> own_rule;
      const auto note = [&](std::string_view what, Name list, int slot, const ItemStack& stack) {
        heard += cat(what, " ", list, slot, " ", stack.to_text(), "; ");
      };
      def.allow_put = [&](Pos, Name list, int slot, const ItemStack& stack) {
        note("put?", list, slot, stack);
        return may_put;
      };
      def.allow_take = [&](Pos, Name list, int slot, const ItemStack& stack) {
        note("take?", list, slot, stack);
        return may_take;
      };
      def.allow_move = [&](Pos, Name from, int from_slot, Name, int to_slot, int count) {
        heard += cat("move? ", from, from_slot, " ", to_slot, " ", count, "; ");
        return may_move;
      };
      def.on_put = [&](Pos, Name list, int slot, const ItemStack& stack) { note("put", list, slot, stack); };
      def.on_take = [&](Pos, Name list, int slot, const ItemStack& stack) { note("take", list, slot, stack); };
      // Indexed by action.kind, so the order has to match the values of that enumeration.
      constexpr const char* kinds[] = {"move", "put", "take"};
      allow_inventory_action.add([&](Player, Inventory&, const InventoryAction& action) {
        heard += cat("own ", kinds[action.kind], "?; ");
        return own_rule;
      });
      on_inventory_action.add([&](Player, Inventory&, const InventoryAction& action) {
        heard += cat("own ", kinds[action.kind], "; ");
      });
      const auto set = [&](const char* mine, const char* theirs) {
        own.set("main", 1, ItemStack::read(mine));
        there.set("main", 1, ItemStack::read(theirs));
        // Forgets what was heard before, so that the log starts with the next move.
        heard.clear();
      };
      const auto both = [&] { return cat(own.get("main", 1).to_text(), " / ", there.get("main", 1).to_text()); };

      set("ground:stone 10", "");
      SAME(why_not(hand, "main", 1, in_chest, 1, 4), "moved 4");
      SAME(both(), "ground:stone 6 / ground:stone 4");
      // Seen from the own inventory, putting into the chest is a take. Both sides are asked about
      // the 4 stones before anything moves, the own one first; afterwards the chest hears the news
      // first.
      SAME(heard, "own take?; put? main1 ground:stone 4; put main1 ground:stone 4; own take; ");
      may_put = 3;
      // 6 stones are left and the chest accepts 3, so 3 stay and the chest has 4 + 3 = 7.
      SAME(why_not(hand, "main", 1, in_chest, 1), "moved 3");
      own_rule = 0;
      CHECK(contains(why_not(hand, "main", 1, in_chest, 1), "can't be taken"));
      SAME(both(), "ground:stone 3 / ground:stone 7");
      own_rule.reset();
      may_put = 99;

      // Stacks of two kinds change places whole, or not at all.
      set("ground:stone 5", "ground:stick 9");
      // 2 of 5 stones can't change places with the sticks, because the other 3 would still lie in
      // the slot.
      CHECK(contains(why_not(hand, "main", 1, in_chest, 1, 2), "something else"));
      // One less than the 9 sticks that would have to come out, so the exchange fails as a whole,
      // and the stones stay too.
      may_take = 8;
      CHECK(contains(why_not(hand, "main", 1, in_chest, 1), "Stick can't be taken from there"));
      SAME(both(), "ground:stone 5 / ground:stick 9");
      may_take = 99;
      SAME(why_not(hand, "main", 1, in_chest, 1), "moved 5");
      SAME(both(), "ground:stick 9 / ground:stone 5");
      own.set("main", 2, "ground:stone");
      heard.clear();
      SAME(why_not(hand, "main", 1, "main", 2), "moved 9");
      SAME(heard, "own move?; own move?; own move; own move; ");  // who wears armour hears of both pieces
      own.set("main", 2, {});

      // An endless source keeps its stack, a bin swallows what is put there.
      may_take = unlimited;
      // Refuses anything put into the chest. Taking from it still works, but an exchange, which
      // would put the stick there, fails below.
      may_put = 0;
      set("", "ground:pick");
      SAME(why_not(hand, in_chest, 1, "main", 1), "moved 1");
      SAME(both(), "ground:pick / ground:pick");
      // An empty slot gets the whole stack, even 99 stones. A slot with 50 takes 64 - 50 = 14. The
      // source keeps its stack in each case.
      const struct {
        const char *mine, *theirs;
        int moved;
        const char* then;
      } endless[] = {{"", "ground:stone 60", 60, "ground:stone 60"}, {"", "ground:stone 99", 99, "ground:stone 99"},
          {"ground:stone 50", "ground:stone 60", 14, "ground:stone 64"}};
      for (const auto& c : endless) {
        set(c.mine, c.theirs);
        // The stack as it lies there, though one was asked for.
        SAME(why_not(hand, in_chest, 1, "main", 1, 1), cat("moved ", c.moved));
        SAME(both(), cat(c.then, " / ", c.theirs));
      }
      set("ground:stick", "ground:pick");
      CHECK(contains(why_not(hand, in_chest, 1, "main", 1), "Stick doesn't belong there"));
      may_take = 99;
      // The stick leaves the player and the pick in the chest stays as it was, so a bin needs no
      // exchange although its slot holds another kind.
      may_put = unlimited;
      SAME(why_not(hand, "main", 1, in_chest, 1), "moved 1");
      SAME(both(), " / ground:pick");

      // The other side may vanish while it is asked.
      create_detached("brief", {.allow_put = [] {
        // The inventory removes itself from within its own callback, then allows the move. The 99
        // must not count any more, and the stones have to stay with the player.
        remove_detached("brief");
        return 99;
      }}).set_size("main", 1);
      set("ground:stone 5", "");
      CHECK(contains(why_not(hand, "main", 1, "detached:brief:main", 1), "changed meanwhile"));
      SAME(both(), "ground:stone 5 / ");

      set("ground:stone 60", "ground:stone 50");
      may_put = 99;
      // 60 + 50 is more than 64, so 14 move. The next try finds no room at all and is refused
      // instead of moving 0.
      SAME(why_not(hand, "main", 1, in_chest, 1), "moved 14");
      CHECK(contains(why_not(hand, "main", 1, in_chest, 1), "full"));

      // With the slot empty, only the answer of the chest can be the reason for the refusal.
      there.set("main", 1, {});
      may_put = 0;
      SAME(why_not(hand, "main", 1, in_chest, 1), "Stone doesn't belong there");
      // may_put is still 0, yet the message is the one about protection, which therefore comes
      // before the chest's own answer.
      is_protected.replace([](Pos, const std::string&) { return true; });
      SAME(why_not(hand, "main", 1, in_chest, 1), "this place is protected");
    }};

const Test unseen{
    "a player moves nothing in inventories that aren't open", [] {
      Game game("proving");
      Hand hand = before_chest(game);
      hand.give("ground:stone 5");
      create_detached("bobs", {}, "bob").set_size("main", 4);
      // The list has a slot, so the refusal isn't due to its size.
      hand.player().inventory().set_size("hand", 1);
      // Each move starts at slot 1 of `from`. Slots count from 1, so 0 is as wrong as 9, and
      // "main" to "main" 1 is a move onto itself.
      const struct {
        std::string from, to;
        int slot;
        const char* why;
      } cases[] = {
          {"main", "detached:bobs:main", 1, "doesn't see"},
          {"main", "detached:none:main", 1, "no detached inventory"},
          {"main", "hand", 1, "hand"},
          {"main", "craftpreview", 1, "craftpreview"},
          {"main", in_chest, 9, "no slot"},
          {"main", in_chest, 0, "no slot"},
          {"main", "node:2,8,0:main", 1, "doesn't see"},
          {"main", "main", 1, "same slot"},
          {in_chest, "main", 1, "empty"},
      };
      for (const auto& c : cases)
        if (const std::string why = why_not(hand, c.from, 1, c.to, c.slot); !contains(why, c.why)) SAME(why, c.why);
      hand.player().inventory().set_size("altar", 1);  // a list of another form
      CHECK(contains(why_not(hand, "main", 1, "altar", 1), "doesn't show"));
      hand.close();
      CHECK(contains(why_not(hand, "main", 1, in_chest, 1), "doesn't see"));
      // Opening the form again makes the same chest reachable, which shows that the refusal before
      // came from closing it.
      hand.aim(chest).place();
      SAME(why_not(hand, "main", 1, in_chest, 1, 1), "moved 1");
      // The form isn't closed here; walking away is enough to lose sight of the chest.
      hand.player().set_pos({30, 8.5, 0});
      CHECK(contains(why_not(hand, "main", 1, in_chest, 1), "doesn't see"));
    }};

const Test ring{
    "a click with shift takes a stack to the next list of the form", [] {
      Game game("proving");
      Hand hand = before_chest(game);
      Inventory &own = hand.player().inventory(), &there = inventory(chest);
      own.set("main", 4, "ground:stone 50");
      there.set("main", 2, "ground:stone 40");
      there.set("main", 5, "ground:stone 60");
      // Without a target the stack goes to the next list of the ring. Started stacks are filled
      // first: 24 go to slot 2 and 4 to slot 5, both then 64, and the other 22 to the empty slot
      // 1.
      SAME(hand.move("main", 4), 50);
      SAME(cat(there.get("main", 1).count, " ", there.get("main", 2).count, " ", there.get("main", 5).count),
          "22 64 64");
      SAME(hand.move(in_chest, 2), 64);
      SAME(own.get("main", 1).to_text(), "ground:stone 64");
      CHECK(refuses([&] { hand.move("main", 9); }));

      // A furnace names the player's list between each two of its own. Nothing moves within one.
      const std::string rings = "listring[current_player;main]listring[context;none]listring[current_player;main]";
      const std::string form = meta(chest).text("formspec");
      // The ring leads from the player's list through one that isn't there back to the same list.
      // Slot 1 holds 64 stones, so the refusal isn't for want of items.
      meta(chest).set("formspec", "list[current_player;main;0,0;8,4]" + rings);
      CHECK(refuses([&] { hand.move("main", 1); }));
      meta(chest).set("formspec", form);

      edit_item("chest:chest").allow_take = [] { return unlimited; };  // an endless source fills one slot, not all
      SAME(hand.move(in_chest, 5), 64);
      // 64 stones from before and one more stack of 64 make 128. Without the limit of one slot, an
      // endless source would go on until the list is full.
      CHECK(own.contains("main", "ground:stone 128") && !own.contains("main", "ground:stone 129"));

      hand.close();
      set_inventory_form(hand.player(),
          "list[current_player;craftpreview;0,0;1,1]listring[current_player;craftpreview]"
          "list[current_player;main;0,1;8,4]listring[current_player;main]");
      own.clear();
      own.set("craft", 1, "chest:milk 3");
      own.set("craft", 2, "ground:stick 9");
      // The grid was written directly and not by a move, so the server gets a moment to work out
      // the preview.
      hand.wait(0.1);
      // The 3 milk are the limit, not the 9 sticks: three rounds of 2 cheese make 6.
      SAME(hand.move("craftpreview", 1), 6);  // all that the grid is good for
      SAME(own.get("main", 1).to_text(), "chest:cheese 6");
      // While milk is left in its slot, the emptied bucket has to go to the main list, which
      // happens in the first two of three rounds.
      CHECK(own.contains("main", "chest:bucket 2"));
    }};

const Test crafting{
    "the grid shows what it makes, uses up one of each and keeps what is left over", [] {
      Game game("proving");
      Hand hand(game, "ann");
      Inventory& own = hand.player().inventory();
      const auto grid = [&] {
        std::string all;
        for (const ItemStack& stack : own.list("craft"))
          if (!stack.empty()) all += stack.to_text() + ", ";
        return all + "-> " + own.get("craftpreview", 1).to_text();
      };
      hand.give("chest:milk 3");
      hand.give("ground:stick 2");
      // The milk and the sticks lie at slots 5 and 9 here and at 1 and 2 in the test before; both
      // give cheese.
      hand.move("main", 1, "craft", 5, 1);
      hand.move("main", 2, "craft", 9);
      SAME(grid(), "chest:milk, ground:stick 2, -> chest:cheese 2");
      SAME(hand.move("craftpreview", 1, "main", 3), 2);
      // The bucket takes the slot of the last milk, and one of the two sticks is gone.
      SAME(grid(), "chest:bucket, ground:stick, -> ");

      // Two of them: the empty bucket finds no room beside the full one.
      own.set("craft", 5, "chest:milk 2");
      hand.wait(0.1);
      SAME(grid(), "chest:milk 2, ground:stick, -> chest:cheese 2");
      SAME(hand.move("craftpreview", 1, "main", 3), 2);
      SAME(grid(), "chest:milk, -> ");
      CHECK(own.contains("main", "chest:bucket 1") && own.contains("main", "chest:cheese 4"));

      own.set("craft", 9, "ground:stick");
      // 63 + 2 doesn't fit into the slot, so nothing is made and the grid keeps its ingredients.
      own.set("main", 3, "chest:cheese 63");
      CHECK(contains(why_not(hand, "craftpreview", 1, "main", 3), "no room"));
      SAME(grid(), "chest:milk, ground:stick, -> chest:cheese 2");

      // Rules may change the result, and put back what was used up.
      on_craft_predict.add([](const ItemStack& result) {
        return result.name == "chest:cheese" ? Answer("ground:stone") : Answer();
      });
      on_craft.add([](const ItemStack& result, Player, const std::vector<ItemStack>& old, Inventory& inventory) {
        // `old` counts from 0 and slots from 1, so old[4] is what lay in slot 5.
        inventory.set("craft", 5, old[4]);
        return Answer(ItemStack("ground:stone", result.count));
      });
      hand.wait(0.1);
      own.set("craft", 9, "ground:stick 3");
      hand.wait(0.1);
      SAME(grid(), "chest:milk, ground:stick 3, -> ground:stone");
      // The milk is put back after each round, so a single one lasts for all three and the sticks
      // set the limit. The preview shows one stone, but on_craft gives as many as the recipe's 2
      // cheese.
      SAME(hand.move("craftpreview", 1, "main", 10, 6), 6);  // three times two
      SAME(grid(), "chest:milk, -> ");
      SAME(own.get("main", 10).to_text(), "ground:stone 6");
    }};

}  // namespace
}  // namespace engine
