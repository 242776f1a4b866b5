/*
 * Plays through the inventory screens as a simulated player and compares what lies in the lists,
 * or what the drawn form says, with the expected text. The tests start games of their own, so
 * nothing carries over from one to the next. The first ones are about when the crafting grid is
 * emptied and made small again, then come clicks with shift, survival tabs, and the creative
 * catalogue with its search, pages and trash. Where ways or items are listed in a table, its rows
 * run one after the other in the same game, and later rows rely on what earlier ones left.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_gamemode/kyr_gamemode.h"
#include "kyr_inventory/kyr_inventory.h"
#include "kyr_util/kyr_util.h"
#include "testing/typist.h"

namespace tarnwick::kyr_inventory {
namespace {

// The name of the catalogue ends in that of the player, so it fits only a hand that has joined as
// "anna".
const std::string items = "detached:creative_anna:main", trash = "detached:trash:main";

void become_creative(Hand& anna) { kyr_gamemode::set_gamemode(anna.player(), "creative"); }

// Both are two nodes away from {0, 9, 0}, where the tests put the player before they aim at one of
// them.
constexpr Pos table{2, 9, 0}, chest{0, 9, 2};

// "2x2 empty", and what lies in the first slot of the player's own.
std::string grid(Player player) {
  // The height is worked out from the list's size: 9 slots at width 3 read as 3x3, 4 slots at
  // width 2 as 2x2. A size changed without its width would show, as 4 slots at width 3 give 3x1.
  const Inventory& own = player.inventory();
  const int width = own.width("craft");
  return cat(width, "x", own.size("craft") / width, own.empty("craft") ? " empty, " : " filled, ",
      own.get("main", 1).to_text());
}

// The stone lies in slot 9, which exists only in the 3x3 grid. If the list were cut to 4 slots
// before it was emptied, the stone would be lost, and the second comparison of a round would miss
// it in the first slot of the inventory.
const Test grids{
    "however the crafting table is left, its grid is given back and small again", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      force_node(table);
      set_node(table, {"kyr_crafting_table:crafting_table"});
      set_node(chest, {"kyr_chests:chest"});
      // The name of the way goes into both compared texts, so that a failure tells which row it
      // was.
      constexpr struct {
        const char* how;
        void (*leave)(Hand&);
      } ways[] = {
          {"escape", [](Hand& hand) { hand.close(); }},
          {"a button", [](Hand& hand) { hand.press("__kyr_craftguide"); }},
          {"a click at the chest", [](Hand& hand) { hand.aim(chest).place(); }},
          {"leaving", [](Hand& hand) { hand.leave(), hand.join("anna"); }},
      };
      for (const auto& [how, leave] : ways) {
        // Every round fills slot 1 anew, because the stone has to be the only thing that can turn
        // up there afterwards.
        anna.go({0, 9, 0}).slot(1).holds("kyr_core:stone 3").aim(table).place();
        anna.move("main", 1, "craft", 9);
        // All three stones are in the grid now. An empty stack has an empty text, so nothing
        // follows the comma.
        SAME(cat(how, ": ", grid(anna.player())), cat(how, ": 3x3 filled, "));
        leave(anna);
        SAME(cat(how, ": ", grid(anna.player())), cat(how, ": 2x2 empty, kyr_core:stone 3"));
        // The button and the chest leave another form open, which has to be gone before the next
        // round clicks at the table.
        anna.close();
      }
    }};

// Building the survival screen calls shrink_grid, which must hold back while the form of the
// crafting table is open. Without that check the stone would jump out of the grid in the middle of
// crafting.
const Test behind{
    "a screen that is rebuilt behind the open crafting table leaves its grid alone", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      force_node(table);
      set_node(table, {"kyr_crafting_table:crafting_table"});
      anna.player().inventory().set("armor", 2, "kyr_armor:helmet_iron");
      anna.go({0, 9, 0}).slot(1).holds("kyr_core:stone 3").aim(table).place();
      anna.move("main", 1, "craft", 9);
      kyr_util::deal_damage(anna.player(), 2, {.type = "mob"});  // wears the helmet, and so changes the player's look
      // Gives the game time to rebuild the screen; compared at once, the grid might be intact just
      // because nothing had happened yet.
      anna.wait(1);
      SAME(grid(anna.player()), "3x3 filled, ");
    }};

// Here the grid has its small size all along, so the larger size can't be what gives the wood
// back: leaving the screen for another form has to do it.
const Test own_grid{
    "who has left the help with something in the own grid finds it in the inventory", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.slot(1).holds("kyr_core:wood 3");
      anna.move("main", 1, "craft", 1);
      anna.press("__kyr_doc");
      anna.close();
      SAME(grid(anna.player()), "2x2 empty, kyr_core:wood 3");
      // The same wood goes back into the grid to show that crafting still works after the detour.
      // The pause lets the preview follow the grid.
      anna.move("main", 1, "craft", 1);
      anna.wait(0.1);
      // A move without a target stands for a click with shift. It crafts until the wood is used
      // up: 3 wood become 3 buttons.
      anna.move("craftpreview", 1);
      SAME(anna.stacks("main")[0].to_text(), "corvels_button:button_wood_off 3");
    }};

// No form is closed by name here. The game has to conclude from a step, a blow or a click that the
// player is no longer looking at the inventory, and then give back the stone.
const Test shut{
    "who walks, clicks or opens something else has left the own grid", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      force_node(chest);
      set_node(chest, {"kyr_chests:chest"});
      constexpr struct {
        const char* how;
        void (*leave)(Hand&);
      } ways[] = {
          {"a step", [](Hand& hand) { hand.keys({Key::up}).wait(0.1); }},
          {"a blow", [](Hand& hand) { hand.aim(chest).hit(); }},
          {"a chest", [](Hand& hand) { hand.aim(chest).place(); }},
      };
      for (const auto& [how, leave] : ways) {
        // Empty controls let go of the key that the first way holds down; otherwise the player
        // would walk on and leave the grid in later rounds, too. The step has also moved them,
        // hence the way back to the start.
        anna.keys(Controls()).go({0, 9, 0}).slot(1).holds("kyr_core:stone 3");
        // Slot 4 is the last one of the 2x2 grid.
        anna.move("main", 1, "craft", 4);
        leave(anna);
        SAME(cat(how, ": ", grid(anna.player())), cat(how, ": 2x2 empty, kyr_core:stone 3"));
        anna.close();
      }
    }};

// The counterpart to the test above: there a pressed key means that the grid was left, but a
// swimmer needs one just to stay up, and that must not count.
const Test swimmer{
    "who has swum somewhere crafts there: the key that keeps them afloat takes nothing out of the grid", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      // A pool of 3x3x3 nodes around x = 4, z = 0, its top layer at y = 8. The walk below ends in
      // its middle.
      for (const int x : {3, 4, 5})
        for (const int z : {-1, 0, 1})
          for (const int y : {6, 7, 8}) {
            force_node({x, y, z});
            set_node({x, y, z}, {"kyr_core:water_source"});
          }
      anna.go({0, 9, 0}).slot(1).holds("kyr_core:wood 9");
      anna.line("walk 4 0");
      anna.line("move planks craft 1-4");
      // Wood in all four slots of the small grid makes a crafting table. A preview of one shows
      // that no slot was emptied meanwhile.
      SAME(anna.stacks("craftpreview")[0].to_text(), "kyr_crafting_table:crafting_table");
    }};

// The order of the rows matters. The iron helmet takes the armor slot, so the golden one finds it
// filled and ends in the grid; the shield goes to the off-hand; coal can't be worn and takes the
// next free slot of the grid, the second.
const Test shift{
    "a click with shift puts on what can be worn, and takes off into the pockets alone", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      constexpr struct {
        Name item;
        const char* list;
        int slot;
      } table[] = {
          {"kyr_armor:helmet_iron", "armor", 2},
          {"kyr_armor:helmet_gold", "craft", 1},
          {"kyr_shields:shield", "offhand", 1},
          {"kyr_core:coal_lump", "craft", 2},
      };
      // Slots count from 1 here, and the helmet lies in slot 2 of "armor", where worn_slot looks
      // for it as well.
      Inventory& own = anna.player().inventory();
      for (const auto& [item, list, slot] : table) {
        anna.holds(item).move("main", 1);
        SAME(own.get(list, slot).name, item);
      }
      // With every pocket full, a click with shift on something worn must be refused, not sent on
      // into the grid or another list.
      for (int i = 1; i <= own.size("main"); ++i) own.set("main", i, "kyr_core:stone");
      for (const auto& [item, list, slot] : table) {
        CHECK(refuses([&] { anna.move(list, slot); }));
        // Slot 5 becomes the only free one, so the item has to land there. It then fills the slot,
        // and the next round starts with full pockets again.
        own.set("main", 5, {});
        anna.move(list, slot);
        SAME(own.get("main", 5).name, item);
      }

      // What the grid makes of the rest isn't asked for.
      own.set_list("main", {});
      // The count equals the slot: 1 wood in slot 1 and 3 wood in slot 3, one above the other in a
      // grid two wide.
      for (const int slot : {1, 3}) own.set("craft", slot, {"kyr_core:wood", slot});
      anna.wait(0.1);
      // One craft takes a wood from each slot and yields 4 sticks. Slot 1 is then empty, so it
      // ends there, with 2 wood left in slot 3.
      SAME(anna.move("craftpreview", 1), 4);
      SAME(cat(own.get("main", 1).to_text(), ", ", own.get("craft", 3).to_text()), "kyr_core:stick 4, kyr_core:wood 2");

      become_creative(anna);
      // The tab "inv" of the creative screen has to send a helmet to the body as the survival
      // screen does.
      anna.press("inv");
      anna.slot(1).holds("kyr_armor:helmet_iron").move("main", 1);
      SAME(own.get("armor", 2).name, "kyr_armor:helmet_iron");
    }};

// Collects the ids of the tabs whose handler ran, in order, each followed by a space.
struct State {
  std::string handled;
};
PerGame<State> state;

// The id is captured by value, since the functions outlive this call. Without the inventory below
// it, the page differs visibly from the main tab.
SurvivalTab tab(Name id, bool open) {
  return {
      .id = id,
      .description = id,
      .item_icon = "kyr_core:stone",
      .build = [id](Player) { return cat("label[0,0;page of ", id, "]"); },
      .handle = [id](Player, const FormFields&) { state->handled += cat(id, " "); },
      .access = [open](Player) { return open; },
      .show_inventory = false,
  };
}

// With "main" in place already, "pets", "locked" and the four letters make seven tabs, the most
// there may be, so "g" is refused for its number. The second "pets" is refused earlier, for its
// id.
const Test tabs{
    "survival tabs: who may see one gets there, and its fields are handled", [] {
      Game game("tarnwick", [] {
        register_survival_inventory_tab(tab("pets", true));
        register_survival_inventory_tab(tab("locked", false));
        CHECK(refuses([] { register_survival_inventory_tab(tab("pets", true)); }));
        for (const Name id : {"c", "d", "e", "f"}) register_survival_inventory_tab(tab(id, true));
        CHECK(refuses([] { register_survival_inventory_tab(tab("g", true)); }));
      });
      Hand anna(game, "anna");
      // The press must lead nowhere: the form still shows the hotbar, which only the main tab has
      // here.
      anna.press("tab_locked");
      CHECK(contains(draw_form(anna.player()), "list main slots 1 to 9"));
      anna.press("tab_pets");
      CHECK(contains(draw_form(anna.player()), "page of pets") && !contains(draw_form(anna.player()), "list main"));
      // One press both switches to the tab and is passed to its handler, so "pets" appears once.
      // "locked" must not appear, although its field was sent.
      SAME(state->handled, "pets ");
    }};

// "press search items" opens the catalogue by the caption of its tab, and the later lines name
// items the same way.
const Test by_name{
    "who names what they take in creative mode gets one kind of it, and as many as they say", [] {
      Typist anna;
      for (const char* line : {"/gamemode creative", "form", "press search items"}) anna.line(line);
      // The counts of the filled slots in order: 5 levers and a bed read "5 1 ".
      const auto carried = [&] {
        std::string text;
        for (const ItemStack& stack : anna.hand().stacks("main")) text += stack.empty() ? "" : cat(stack.count, " ");
        return text;
      };
      // The answer and the counts are joined without a space, hence "main5".
      const std::string told = anna.line("move 5 lever main");
      SAME(cat(told, carried()), "5 Lever: main5 ");
      anna.line("move bed main");
      SAME(carried(), "5 1 ");
      // A number adds that many, none fills up the stack: 5 levers become 8, then 64. The bed
      // stays a single one.
      anna.line("move 3 lever main; move lever main");
      SAME(carried(), "64 1 ");
    }};

const Test taking{
    "creative players take what they want, whole stacks or one, and throw it away", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Inventory& own = anna.player().inventory();
      // Before the change of mode, neither the catalogue nor the trash may take part in a move.
      CHECK(refuses([&] { anna.move(items, 1, "main", 1); }));
      anna.give("kyr_core:stone 3");
      CHECK(refuses([&] { anna.move("main", 1, trash, 1); }));

      become_creative(anna);
      // Mixed case on purpose: the search has to ignore it.
      anna.press("search", "AppLE");
      SAME(anna.stacks(items)[0].to_text(), "kyr_core:apple");
      // Taking the single apple shown gives a whole stack of 64, and the catalogue keeps its own.
      anna.move(items, 1, "main", 2);
      SAME(cat(own.get("main", 2).to_text(), ", ", anna.stacks(items)[0].to_text()),
          "kyr_core:apple 64, kyr_core:apple");
      // The two counts make up one stack: 3 + 61 = 64.
      SAME(anna.line("move 3 apple main"), "3 Apple: main");
      SAME(anna.line("move apple"), "61 Apple: main");
      // The catalogue gives but takes nothing back; the trash is there for that.
      CHECK(refuses([&] { anna.move("main", 1, items, 1); }));
      CHECK(contains(draw_form(anna.player()), "slot 1 for trash"));
      // What is thrown away must be gone from both ends, the pocket and the trash.
      anna.move("main", 1, trash, 1);
      CHECK(own.get("main", 1).empty() && anna.stacks(trash)[0].empty());

      // The switch is pressed on the inventory tab, and then the search is opened anew. From here
      // on a take yields one item, not 64.
      anna.press("inv");
      anna.press("__switch_stack");
      anna.press("nix");
      anna.press("search", "kyr_core:apple");
      anna.move(items, 1, "main", 1);
      SAME(own.get("main", 1).to_text(), "kyr_core:apple");

      // Who comes back finds the same search.
      anna.leave();
      anna.join("anna");
      CHECK(contains(draw_form(anna.player()), "= kyr_core:apple"));
      SAME(anna.stacks(items)[0].to_text(), "kyr_core:apple");
    }};

const Test pages{
    "the creative screen turns its pages, up to the last one", [] {
      // The group with value 0 must not hide a leaf, and 1 must. The last item has no description.
      // The 46 visible leaves are more than one page holds.
      Game game("tarnwick", [] {
        for (int i = 0; i < 46; ++i)
          register_craftitem(
              cat(":try:leaf", i), {.description = "Leaf", .groups = {{"not_in_creative_inventory", 0}}});
        register_craftitem(":try:leaf_hidden", {.description = "Leaf", .groups = {{"not_in_creative_inventory", 1}}});
        register_craftitem(":try:leaf_nameless", {});
      });
      Hand anna(game, "anna");
      become_creative(anna);
      // Takes the digit before the slash and four more characters, as in "1 / 2", so it reads page
      // numbers of one digit only.
      const auto page = [&] {
        const std::string form = draw_form(anna.player());
        const std::size_t at = form.find(" / ");
        return at == form.npos ? "none" : form.substr(at - 1, 5);
      };
      anna.press("search", "try:leaf");
      std::string seen = page();
      for (const char* button : {"creative_next", "creative_next", "creative_prev", "creative_prev"}) {
        anna.press(button);
        seen += ", " + page();
      }
      // "Next" on the last page and "previous" on the first change nothing, hence the two
      // repetitions.
      SAME(seen, "1 / 2, 2 / 2, 2 / 2, 1 / 2, 1 / 2");
      anna.press("search", "no such thing");
      // A search that finds nothing still counts as one page.
      SAME(page(), "1 / 1");
      anna.press("inv");
      SAME(page(), "none");
    }};

// The setting "creative_mode" alone makes the player creative; nobody changes the game mode here.
const Test creative_world{
    "in creative worlds nothing is used up, and players get only what they lack", [] {
      const std::map<std::string, std::string> settings{
          {"mg_name", "flat"}, {"active_block_range", "1"}, {"creative_mode", "true"}};
      Game game(GameOptions{.game = "tarnwick", .settings = settings, .pass_errors_on = true});
      Hand anna(game, "anna");
      const Pos pos{3, 9, 0};
      force_node(pos);
      set_node(pos.below(), {"kyr_core:stone"});
      anna.go({0, 9, 0}).holds("kyr_core:dirt").aim(pos.below(), {0, 1, 0}).place();
      SAME(node_name(pos), "kyr_core:dirt");
      // The only dirt has been placed and yet is still in the hand.
      SAME(anna.player().wielded().count, 1);
      anna.slot(2).aim(pos).dig_now();
      anna.aim(pos.below()).dig_now();
      // The dug dirt isn't added, as the player has some. Cobble is new to them and goes into slot
      // 2.
      SAME(cat(anna.stacks("main")[0].to_text(), ", ", anna.stacks("main")[1].to_text()),
          "kyr_core:dirt, kyr_core:cobble");
      set_node(pos, {"kyr_core:dirt"});
      // Dug without a player, the node drops its item as usual, which is the one object nearby.
      dig_at(pos);
      SAME(objects_near(pos, 1).size(), 1);
    }};

}  // namespace
}  // namespace tarnwick::kyr_inventory
