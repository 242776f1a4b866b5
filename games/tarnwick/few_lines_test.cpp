// What a hand does in a moment takes a line or two. Each test types these lines in land as it is made.
#include "engine/testing/fill.h"
#include "engine/testing/type_lines.h"
#include "engine/terminal/person.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_init/kyr_vars.h"

namespace tarnwick {
namespace {

// Somebody who stands on a meadow in the forenoon, with some things.
struct Afield {
  // The seed is fixed because the tests name places by their coordinates. The game is declared
  // before the person, who is built from it and has to be destroyed first.
  Game game{GameOptions{.game = "tarnwick", .seed = 1, .pass_errors_on = true}};
  Person anna{game};
  // Grows with each call of types() and is emptied only by a test that does so itself. A test that
  // repeats a check has to clear it, or an earlier answer would satisfy the later check.
  std::string answers;

  // Items are given in the order of the list, which some tests use: the first one lands in slot 1.
  // The quotes keep a name and its count together, as in "kyr_core:wood 12".
  Afield(std::initializer_list<const char*> items, const char* place = "go 129 21") {
    // A clock of 0.35 is 0.35 * 24 = 8.4 hours, so about 8:24, when it is light and beds can't be
    // slept in.
    type_lines(anna, {"join anna", place, "wait 1", "clock 0.35"});
    for (const char* item : items) anna.line(cat("give \"", item, "\""));
  }
  void types(std::initializer_list<const char*> lines) {
    // The mark "> " before each typed line lets a test cut out the last answer by searching for it
    // from the end.
    for (const char* line : lines) answers += cat("> ", line, "\n", anna.line(line), "\n");
  }
  // Nodes are centred on whole numbers, so somebody on ground at y 17 stands at 17.5, right on the
  // border of two nodes. The added 0.1 makes it 17.6, which belongs to node 18, the one their feet
  // are in.
  Pos feet() { return node_at(anna.hand().player().pos() + Vec{0, 0.1, 0}); }
  void fill(Pos low, Pos high, Name node) {  // from where they stand
    // Both corners count from the node of the feet: y -1 is the ground, 0 the feet and 1 the head.
    // Later fills overwrite earlier ones, so a test lays down the rock first and then cuts rooms
    // into it.
    engine::fill(feet() + low, feet() + high, node);
  }
  int carried(Name item) {
    // Only the main list counts. What lies in the crafting grid or its result, or is worn as
    // armor, is missing from the sum, and tests use that to see that something has left the pack.
    int all = 0;
    for (const ItemStack& stack : anna.hand().stacks("main"))
      if (stack.name == item) all += stack.count;
    return all;
  }
  // What was typed and answered, when it didn't go well.
  std::string unless(bool is_well) const { return is_well && !contains(answers, "can't: ") ? "" : answers; }
};

const Test tools{
    "a wooden pickaxe takes three lines, and five wooden tools fifteen", [] {
      // Nine sticks are just enough: 2 each for pickaxe, axe, shovel and hoe, and 1 for the sword.
      // The planks come to 3 + 3 + 1 + 2 + 2 = 11 of 12.
      Afield field({"kyr_core:wood 12", "kyr_core:stick 9", "kyr_crafting_table:crafting_table"});
      field.types({"place table 129 18 23", "aim table", "place"});
      // The grid is counted row by row, so 1-3 is the top row, and 5 and 8 are the middle column
      // below it.
      field.types({"move planks craft 1-3", "move stick craft 5 8", "move result"});
      field.types({"move planks craft 1 2 4", "move stick craft 5 8", "move result"});
      field.types({"move planks craft 1", "move stick craft 4 7", "move result"});
      field.types({"move planks craft 1 4", "move stick craft 7", "move result"});
      field.types({"move planks craft 1 2", "move stick craft 5 8", "move result"});
      bool has_all = true;
      // The conversion to std::string makes this a comparison of the text; two bare pointers would
      // be compared by address. The hoe alone comes from the farming mod.
      for (const char* tool : {"pick", "axe", "shovel", "sword", "hoe"})
        has_all &= field.carried(cat(tool == std::string("hoe") ? "kyr_farming:" : "kyr_tools:", tool, "_wood")) == 1;
      // Comparing with "" makes a failed check print all that was typed and answered. unless()
      // also fails on any "can't: ", so tests in which a refusal belongs to the right outcome look
      // at the answers directly.
      SAME(field.unless(has_all), "");
    }};

const Test mixed_wood{
    "who has two kinds of wood makes planks of one, then of the other, and then keeps them", [] {
      Afield field({"kyr_core:tree 3", "kyr_core:acaciatree 2"});
      // Three logs give 12 planks and two give 8. There is one round more than there are kinds of
      // wood, so a last round that laid out the planks would lower these sums.
      field.types({"3 move wood craft; move result"});
      SAME(field.unless(field.carried("kyr_core:wood") == 12 && field.carried("kyr_core:acaciawood") == 8), "");
    }};

const Test berries{
    "who picks several bushes in one line reads how much they got in all", [] {
      Afield field({});
      field.types({"set 128 18 24 kyr_farming:sweet_berry_bush_3", "set 134 18 25 kyr_farming:sweet_berry_bush_3",
          "2 walk berry; place"});
      // The amount is read from the pack, so the check holds however many berries the bushes gave.
      // The line break belongs to it because types() ends each answer with one.
      const std::string sum = cat("; you get ", field.carried("kyr_farming:sweet_berry"), " Sweet Berry\n");
      // The first and the last place of the words are the same only if they occur once, so a sum
      // for each bush on its own would fail here.
      const bool is_told_once = field.answers.find("you get") == field.answers.rfind("you get");
      SAME(field.unless(is_told_once && field.answers.ends_with(sum)), "");
    }};

const Test other_wood{
    "who has no more spruce wood doesn't lay out its planks, nor their blast furnace for a furnace", [] {
      Afield field({"kyr_core:sprucetree 4", "kyr_blast_furnace:blast_furnace"});
      // The first round uses up all four logs for 16 planks, and the second has none left. Then
      // "furnace" must not be taken to mean the blast furnace, so both counts have to stay as they
      // are.
      field.types({"2 move spruce wood craft; move result", "move furnace craft 1", "close"});
      CHECK(contains(field.answers, "did you mean Blast Furnace?"));
      CHECK(field.carried("kyr_core:sprucewood") == 16 && field.carried("kyr_blast_furnace:blast_furnace") == 1);
    }};

const Test last_sticks{
    "who has no sticks left doesn't lay out those that the planks in the grid would make", [] {
      Afield field({"kyr_core:wood 2"});
      // In the grid of two by two, slot 3 lies below slot 1, so the two planks already show four
      // sticks as the result. Those aren't in the pack yet and must not count as sticks at hand.
      field.types({"move planks craft 1 3", "move stick craft 4"});
      CHECK(contains(field.answers, "there is no stick here"));
      SAME(field.carried("kyr_core:stick"), 0);
      // Without a target the same word does reach the result, and the four sticks come into the
      // pack.
      field.types({"move stick"});
      SAME(field.carried("kyr_core:stick"), 4);
    }};

const Test refilled{
    "what comes from the ground into an empty pocket isn't laid out with the rest", [] {
      // 2240 cobblestone are 35 stacks of 64, which together with the diamond fill all 36 slots.
      // Moving the diamond away frees its slot, and the 9 pieces on the ground can slip into it
      // while the line is still being carried out.
      Afield field({"kyr_core:diamond", "kyr_core:cobble 2240"});
      add_item(field.anna.hand().player().pos(), ItemStack("kyr_core:cobble 9"));
      field.types({"wait 2", "move diamond craft 1-3"});
      SAME(contains(field.answers, "Diamond: craft") && !contains(field.answers, "Cobble") ? "" : field.answers, "");
    }};

const Test at_hand{
    "who eats something out of their pack keeps the pickaxe at hand", [] {
      // The pickaxe is in slot 1, and 512 cobblestone are 8 stacks that fill slots 2 to 9. The
      // apple thus lies in slot 10, outside the row at hand, and has to change places with
      // something.
      Afield field({"kyr_tools:pick_iron", "kyr_core:cobble 512", "kyr_core:apple"});
      field.types({"slot pickaxe", "slot apple"});
      // The slot itself is checked, because a pickaxe that was swapped away would still be
      // somewhere in the pack.
      CHECK(field.anna.hand().player().inventory().get("main", 1).name == "kyr_tools:pick_iron");
    }};

const Test with_both_hands{
    "who still holds the digging key keeps the table at which they work, and reads each recipe whole", [] {
      Afield field({"kyr_core:wood 12", "kyr_crafting_table:crafting_table"});
      // The dig key is pressed before the table is opened and isn't let go. The waits here and
      // after the planks are laid out give a key that still worked the time to break the table.
      field.types({"place table 129 18 23", "aim table", "keys dig", "place", "wait 5"});
      field.types({"move planks craft 1 4", "wait 5", "move result"});
      SAME(field.unless(field.carried("kyr_core:stick") == 4), "");
      field.types({"press recipe book", "press kyr_doors:wooden_door_inv"});
      // The button is asked for right after the door, and its answer has to name its own place in
      // the grid, although the door's recipe has planks in that place as well.
      const std::string button = field.anna.line("press corvels_button:button_wood_off_inv");
      SAME(contains(button, " in row 1, column 1") ? "" : button, "");
    }};

const Test before_a_chest{
    "a door that is named is placed before a chest, which stays closed, and before a bed by day", [] {
      for (const char* furniture : {"kyr_chests:chest", "kyr_beds:bed_red_top"}) {
        Afield field({"kyr_doors:wooden_door"});
        // The chest or the bed stands two nodes ahead on the ground, where the place key would use
        // it if nothing were named.
        set_node({129, 18, 23}, {furniture});
        field.types({"aim 129 18 23", "place door"});
        // A count of 0 shows that the door was placed, and an empty form name that the chest
        // wasn't opened on the way.
        SAME(field.unless(field.carried("kyr_doors:wooden_door") == 0 && field.anna.hand().form_name().empty()), "");
      }
    }};

const Test before_a_furnace{
    "who is hungry eats before a furnace or chest, also while they look into it", [] {
      Afield field({"kyr_farming:bread 2"});
      // Hunger is set once for both rounds, low enough that the bread of the first round leaves
      // room for that of the second.
      kyr_hunger::set_hunger(field.anna.hand().player(), 4);
      for (const char* furniture : {"kyr_furnaces:furnace", "kyr_chests:chest"}) {
        set_node({129, 18, 23}, {furniture});
        // Counted anew in each round: 2 loaves leave 1 before the furnace, and 1 leaves 0 before
        // the chest.
        const int left = field.carried("kyr_farming:bread") - 1;
        // The fifth letter tells the two apart, 'f' for "kyr_furnaces". Before the furnace the
        // bread is named, and before the chest the bare line has to eat what is in the hand. The
        // short "place" before it comes without a time to hold the key.
        field.types({"slot bread", "aim 129 18 23", "place", furniture[4] == 'f' ? "place bread 2" : "place 2"});
        SAME(field.unless(field.carried("kyr_farming:bread") == left), "");
      }
    }};

const Test cook{
    "who has some cooked meat left lays the raw into the furnace", [] {
      Afield field({"kyr_mobitems:porkchop 6", "kyr_mobitems:cooked_porkchop 2"});
      set_node({129, 18, 23}, {"kyr_furnaces:furnace"});
      // "porkchop" fits both the raw and the cooked meat. The furnace has to get all six raw
      // pieces, and the two cooked ones have to stay in the pack.
      field.types({"aim furnace", "place", "move porkchop input", "close"});
      SAME(field.unless(field.carried("kyr_mobitems:porkchop") == 0), "");
      SAME(field.carried("kyr_mobitems:cooked_porkchop"), 2);
    }};

const Test over_soil{
    "who eats berries by name doesn't plant them in the ground at which they look", [] {
      Afield field({"kyr_farming:sweet_berry 2"});
      kyr_hunger::set_hunger(field.anna.hand().player(), 10);
      // A berry that was planted would leave the hunger at 10, so the 11 in the answer shows that
      // it was eaten.
      field.types({"aim ground", "place berry 2"});
      SAME(field.unless(contains(field.answers, "hunger 11")), "");
    }};

const Test golden{
    "who has no more apples doesn't eat the golden one for an apple", [] {
      Afield field({"kyr_core:apple_gold"});
      kyr_hunger::set_hunger(field.anna.hand().player(), 10);
      // "apple" is part of the name of the golden one, too. The line has to be refused with a
      // hint, so the test wants that hint and an unchanged count.
      field.types({"place apple 2"});
      CHECK(contains(field.answers, "did you mean Golden Apple?"));
      SAME(field.carried("kyr_core:apple_gold"), 1);
    }};

const Test cooked{
    "who has cooked rabbit or mutton eats that, and neither the raw one nor an egg", [] {
      const struct {
        const char *carried, *line, *eaten;
      } table[] = {
          {"kyr_mobitems:cooked_rabbit", "place rabbit 2", "kyr_mobitems:cooked_rabbit"},
          {"kyr_mobitems:mutton", "place mutton 2", "kyr_mobitems:cooked_mutton"},
      };
      for (const auto& row : table) {
        // In the first row both names are the same, so two cooked rabbits are carried; in the
        // second it is one raw and one cooked mutton. Either way exactly one of the cooked kind
        // has to go.
        Afield field({row.carried, row.eaten});
        kyr_hunger::set_hunger(field.anna.hand().player(), 10);
        const int before = field.carried(row.eaten);
        field.types({row.line});
        SAME(field.unless(field.carried(row.eaten) == before - 1), "");
      }
    }};

const Test before_a_foe{
    "who eats or dresses by name does so with a cow or a foe before them", [] {
      Afield field({"kyr_farming:bread", "kyr_armor:boots_iron"});
      // Hunger below its full value is needed, since bread isn't eaten by somebody who is full.
      kyr_hunger::set_hunger(field.anna.hand().player(), 10);
      field.types({"say /spawn_mob cow", "aim cow", "place bread 2"});
      SAME(field.unless(field.carried("kyr_farming:bread") == 0), "");
      field.types({"aim cow", "place iron boots"});
      // Boots that are put on leave the main list for the armor, which carried() doesn't count.
      SAME(field.unless(field.carried("kyr_armor:boots_iron") == 0), "");
    }};

const Test sword_after_meal{
    "who eats in a fight strikes with the sword again", [] {
      Afield field({"kyr_tools:sword_diamond", "kyr_farming:bread 2"});
      kyr_hunger::set_hunger(field.anna.hand().player(), 10);
      // Only the bread is named in the second line, so the sword has to come back into the hand
      // without being asked for.
      field.types({"slot sword", "place bread 2"});
      SAME(field.unless(field.carried("kyr_farming:bread") == 1), "");
      SAME(field.anna.hand().player().wielded().name, "kyr_tools:sword_diamond");
    }};

const Test from_afar{
    "an archer reads what the arrow did to whom they looked at", [] {
      Afield field({"kyr_bows:bow", "kyr_bows:arrow 2"});
      // The cow appears near z 21 and they move on to z 33, about twelve nodes away. The bow is
      // drawn for 1.2 and then let go. The arrow may kill or only wound, so either report is
      // accepted.
      field.types({"say /spawn_mob cow", "go 129 33", "aim cow", "place 1.2"});
      SAME(field.unless(contains(field.answers, "Cow dies") || contains(field.answers, "Cow health")), "");
    }};

const Test next_stack{
    "who builds goes on with the next stack of the same, in a row and in a pillar", [] {
      Afield field({"kyr_core:cobble 5"});
      // Slot 12 lies outside the row at hand, so the cobblestone has to be fetched from the pack.
      field.anna.hand().move("main", 1, "main", 12);
      field.types({"give \"kyr_core:cobble 4\"", "place cobble 127 18 23 131 18 23"});
      // The row from x 127 to 131 takes five of the 5 + 4 = 9 pieces.
      SAME(field.unless(field.carried("kyr_core:cobble") == 4), "");
      // Three of the four pieces left go to slot 12. The pillar gets to 0 only if it goes on with
      // the other stack when the one in the hand runs out.
      field.anna.hand().move("main", 1, "main", 12, 3);
      field.types({"turn down 90", "keys jump place", "wait 6", "keys"});
      SAME(field.unless(field.carried("kyr_core:cobble") == 0), "");
    }};

const Test onto_a_hopper{
    "what is placed by its place stands on a hopper, which stays closed", [] {
      Afield field({"kyr_hoppers:hopper", "kyr_furnaces:furnace"});
      // The hopper itself is the only thing below the place named for the furnace. Using the place
      // key on it must put the furnace on top instead of opening a form.
      field.types({"place hopper 129 18 23", "place furnace 129 19 23"});
      SAME(field.unless(field.carried("kyr_furnaces:furnace") == 0 && field.anna.hand().form_name().empty()), "");
    }};

const Test over_a_track{
    "a torch that is placed above a rail goes onto the wall behind it", [] {
      Afield field({"kyr_torches:torch"});
      set_node({129, 18, 23}, {"kyr_minecarts:rail_v2"});
      // The wall is two high, so there is stone behind the rail as well as behind the place for
      // the torch. The node has to become the wall form of the torch, not the one that stands on a
      // floor.
      for (const int y : {18, 19}) set_node({129, y, 24}, {"kyr_core:stone"});
      field.types({"place torch 129 19 23"});
      SAME(field.unless(node_name({129, 19, 23}) == "kyr_torches:torch_wall"), "");
    }};

const Test below_a_chain{
    "a lantern that is placed below a chain hangs from it, also beside a wall", [] {
      Afield field({"kyr_lanterns:lantern_floor"});
      set_node({129, 20, 23}, {"kyr_lanterns:chain"});
      // There is stone beside all three heights, so the wall offers itself as a support, too. The
      // chain above the place has to win, which the ceiling form of the lantern shows.
      for (const int y : {18, 19, 20}) set_node({129, y, 24}, {"kyr_core:stone"});
      field.types({"place lantern 129 19 23"});
      SAME(field.unless(node_name({129, 19, 23}) == "kyr_lanterns:lantern_ceiling"), "");
    }};

const Test in_a_fir{
    "who looks for wood beside a fir reads that its leaves hide the trunk, and gets it through them", [] {
      Afield field({});
      // A block of leaves, three by three and four high, with a trunk at its middle from y 18 to
      // 20. From z 21 only leaves can be seen.
      for (int x = 128; x <= 130; ++x)
        for (int z = 23; z <= 25; ++z)
          for (int y = 18; y <= 21; ++y)
            set_node({x, y, z}, {x == 129 && z == 24 && y < 21 ? "kyr_core:sprucetree" : "kyr_core:spruceleaves"});
      field.types({"aim spruce wood"});
      CHECK(contains(field.answers, "dig leaves"));
      field.types({"3 dig spruce wood"});
      // The trunk has just three logs, and each round has to get one, so leaves dug on the way
      // must not use up a round.
      SAME(contains(field.answers, "3 times") ? "" : field.answers, "");
    }};

const Test snowballs{
    "who has picked up a snowball digs on with the bare hand", [] {
      Afield field({"kyr_throwing:snowball 3"});
      set_node({129, 18, 23}, {"kyr_core:tree"});
      // The stack of snowballs is in the hand when the digging begins, and it must not keep the
      // log from being dug.
      field.types({"slot snowball", "dig oak wood"});
      SAME(field.unless(contains(field.answers, "dug Oak Wood")), "");
    }};

const Test before_a_wall{
    "a painting that is placed just above the ground hangs on the wall", [] {
      Afield field({"kyr_paintings:painting"});
      for (const int y : {18, 19}) set_node({129, y, 24}, {"kyr_core:stone"});
      // At y 18 the ground lies right below the place and offers itself as a support, but a
      // painting needs the wall at z 24. It doesn't become a node that could be looked up, so the
      // pack tells whether it hangs.
      field.types({"place painting 129 18 23"});
      SAME(field.unless(field.carried("kyr_paintings:painting") == 0), "");
    }};

const Test fists{
    "each blow of a bare hand is felt, however fast it is", [] {
      Afield field({});
      // The second blow follows the first at once, and neither of the two answers may say that it
      // changed nothing.
      field.types({"say /spawn_mob cow", "hit cow", "hit cow"});
      SAME(field.unless(!contains(field.answers, "nothing changes")), "");
    }};

const Test butcher{
    "a cow takes one line, also when it runs away before a blow", [] {
      Afield field({"kyr_tools:shovel_wood"});
      for (int cows = 0; cows < 6; ++cows) {
        // Cleared for each cow, or the "Cow dies" of the first would pass for all six.
        field.answers.clear();
        field.types({"go 129 21", "say /spawn_mob cow", "40 walk cow; hit"});
        // A cow may run to where there is hardly a way to it. That answer is accepted, because the
        // test is about the hunt and not about the land.
        const bool fell_into_cave = contains(field.answers, "the only way there is about ");
        SAME(contains(field.answers, "Cow dies") || fell_into_cave ? "" : field.answers, "");
      }
    }};

const Test vein{
    "no ore is lost to a tool that is too weak, unless somebody digs it alone", [] {
      Afield field({"kyr_tools:pick_stone"});
      for (int x = 128; x <= 130; ++x) set_node({x, 18, 23}, {"kyr_core:stone_with_gold"});
      const auto left = [] { return count_nodes({128, 18, 23}, {130, 18, 23}, {"kyr_core:stone_with_gold"}); };
      // A stone pickaxe breaks gold ore but gets nothing from it. A repeat count or a second dig
      // in the same line doesn't show that the loss is meant, so all three nodes have to stay.
      field.types({"3 dig gold", "3 dig", "dig; dig"});
      SAME(left(), 3);
      // A single dig typed alone is taken as meant, and so one of the three goes.
      field.types({"dig"});
      SAME(left(), 2);
    }};

const Test pieces{
    "who digs by name picks up what lies there, and doesn't dig the ground below it", [] {
      Afield field({"kyr_core:flint"});
      field.types({"turn north", "drop flint", "dig flint"});
      // Both ways to fail are joined: something was dug, or the flint didn't come back. The flint
      // lies on the ground, so a dig that went by the node under it would say "dug ".
      SAME(contains(field.answers, "dug ") || !field.carried("kyr_core:flint") ? field.answers : "", "");
    }};

const Test round_corner{
    "what lies behind a wall close by is found and picked up", [] {
      Afield field({"kyr_core:flint", "kyr_core:cobble 10"});
      // The wall is five wide and two high and takes all ten cobblestones. It stands between them
      // at z 18 and the flint to the north, so the way to it leads round an end.
      field.types({"turn north", "drop flint", "walk back 3", "place cobblestone 127 18 21 131 19 21", "walk flint"});
      SAME(field.unless(field.carried("kyr_core:flint") == 1), "");
    }};

const Test golem{
    "who gives a golem its head in creative mode reads that it was placed", [] {
      Afield field({"kyr_farming:pumpkin_face"});
      // One iron block below and three in a row above it make the body, and the pumpkin at y 20
      // completes it.
      field.types({"/gamemode creative", "set 129 18 24 kyr_core:ironblock", "set 128 19 24 kyr_core:ironblock"});
      field.types({"set 129 19 24 kyr_core:ironblock", "set 130 19 24 kyr_core:ironblock"});
      field.types({"slot pumpkin", "place 129 20 24"});
      // The blocks turn into the golem, and in creative mode the stack doesn't shrink, so neither
      // the place nor the pack shows that the pumpkin was placed. The answer has to know it in
      // another way.
      SAME(field.unless(contains(field.answers, "placed 1 Carved Pumpkin")), "");
    }};

const Test long_arm{
    "who puts a cart onto rails far away in creative mode reads that it stands there", [] {
      Afield field({"kyr_minecarts:minecart", "kyr_minecarts:rail_v2"});
      // The rail lies at z 28, seven nodes from where they stand, which only the longer reach of
      // creative mode allows.
      field.types({"/gamemode creative", "slot rail", "place 129 18 28", "aim rail; place minecart"});
      SAME(contains(field.answers, "Minecart appears") ? "" : field.answers, "");
    }};

const Test off_cart{
    "who sits in a cart gets off by sneaking, and walks away", [] {
      Afield field({"kyr_minecarts:minecart", "kyr_minecarts:rail_v2"});
      field.types({"place rail 129 18 22", "aim rail; place minecart", "aim minecart; place", "keys sneak", "keys"});
      // The answer alone would not prove it: parent() has to be empty, too, which means that they
      // are no longer attached to the cart.
      SAME(field.unless(contains(field.answers, "you get off") && !field.anna.hand().player().parent()), "");
    }};

const Test next_wall{
    "who types the line for their walls again goes on with the next one", [] {
      Afield field({"kyr_core:cobble 9"});
      field.types({"place cobble 128 18 23 130 18 23"});
      // The first half names the wall that already stands and must neither cost a stone nor end
      // the line. The second half then takes three more, so 9 - 3 - 3 = 3 are left.
      field.types({"place 128 18 23 130 18 23; place 131 18 20 131 18 22"});
      SAME(field.unless(field.carried("kyr_core:cobble") == 3), "");
    }};

const Test pond{
    "boats and lilies go onto the water whose place is named", [] {
      Afield field({"kyr_boats:boat", "kyr_flowers:waterlily 2"});
      // Four nodes of the ground become water, with air above them, so that nothing that grows
      // there is in the way.
      for (const Pos pos : {Pos{128, 17, 23}, Pos{129, 17, 23}, Pos{129, 17, 24}, Pos{130, 17, 24}}) {
        set_node(pos, {"kyr_core:water_source"});
        set_node(pos.above(), {"air"});
      }
      // The first lily names the water itself and the second the air above it. Both have to end up
      // at y 18, on top of the water.
      field.types({"place lily 128 17 23", "place lily 129 18 23", "place boat 130 17 24"});
      SAME(field.unless(field.carried("kyr_flowers:waterlily") + field.carried("kyr_boats:boat") == 0), "");
      SAME(cat(node_name({128, 18, 23}), " ", node_name({129, 18, 23})), "kyr_flowers:waterlily kyr_flowers:waterlily");
    }};

const Test far_away{
    "a place that is too far away is out of reach, whatever is there", [] {
      Afield field({"kyr_core:cobble 10"});
      // Nothing is said about the node at such a place; the distance alone has to decide.
      for (const char* line : {"place 900 18 900", "dig 900 18 900"})
        CHECK(contains(field.anna.line(line), "out of reach"));
    }};

const Test unreached{
    "who doesn't get to a chest builds nothing instead of opening it", [] {
      Afield field({"kyr_core:wood 9", "kyr_core:glass 9"});
      // The chest is closed in by glass on both sides, in front and above, and by stone behind. It
      // can be seen through the glass but not reached. The glass takes 1 + 1 + 6 = 8 of the 9
      // pieces.
      field.types({"set 129 18 25 kyr_chests:chest", "place glass 128 18 25", "place glass 130 18 25"});
      field.types({"place glass 128 18 24 130 19 24", "set 129 18 26 kyr_core:stone", "set 129 19 25 kyr_core:glass"});
      // The walk ends before the glass with planks in the hand. A "place" that was carried out all
      // the same would build with them, which a count below 9 would show.
      field.types({"slot planks", "walk chest; place; move all main"});
      SAME(field.carried("kyr_core:wood") == 9 && contains(field.answers, "still out of reach") ? "" : field.answers,
          "");
    }};

const Test own_feet{
    "nobody builds into their own feet, but when they jump under them, and who has a block there finds every way", [] {
      Afield field({"kyr_core:wood 9"});
      // Looking straight down, the only free place on the ground is the node in which they stand.
      field.types({"turn down 90; place planks"});
      SAME(field.unless(contains(field.answers, "you stand there yourself")), "");
      // In the air the node below is free, so the planks go under them, and they come down on top
      // at y 18.5.
      field.types({"keys jump; place; keys; wait 1"});
      SAME(field.unless(contains(field.answers, "Planks at (129,18,21)")), "");
      SAME(field.anna.hand().player().pos().y, 18.5);
      // Standing at 18.5, they have their feet in node 19, where this block now is. The walk has
      // to get out of it and go the whole way; " left" in the answer would tell of a rest.
      field.types({"set 129 19 21 kyr_core:wood", "walk 129 31"});
      SAME(field.unless(!contains(field.answers, " left")), "");
    }};

const Test late_dirt{
    "who holds the place key with a tool in the hand builds from the moment they hold dirt", [] {
      Afield field({"kyr_tools:pick_iron", "kyr_core:dirt 9"});
      // With the pickaxe in the hand the held keys build nothing for three seconds. After the
      // change to dirt the same keys have to build without being pressed again.
      field.types({"slot pickaxe", "turn down 90", "keys jump place; wait 3", "slot dirt", "wait 3", "keys", "wait 1"});
      // From 17.5 it takes three blocks to get above 20. The keys were let go and a second has
      // passed, so this isn't the top of a jump.
      SAME(field.unless(field.anna.hand().player().pos().y > 20), "");
    }};

const Test lake{
    "a bridge over a lake goes on where seagrass grows", [] {
      // This needs a certain lake, so it makes a world of its own by its seed, without mobs that
      // could disturb the long wait.
      Game game({.game = "tarnwick", .seed = 8123, .settings = {{"mobs_spawn", "false"}}, .pass_errors_on = true});
      Person anna(game);
      // They look east and go backwards, with sneak to stay on the edge and place held to lay
      // planks behind them. From x -273 they have to get past -280, which is more than seven nodes
      // of bridge.
      type_lines(anna,
          {"join anna", "go -273 -252", "give \"kyr_core:birchwood 64\"", "turn east 81; keys sneak down place",
              "wait 10"});
      CHECK(anna.hand().player().pos().x < -280);
    }};

const Test clay{
    "who swims dives for the clay that they reach only now and then from the surface", [] {
      Game game({.game = "tarnwick", .seed = 4, .settings = {{"mobs_spawn", "false"}}, .pass_errors_on = true});
      Person anna(game);
      type_lines(anna, {"join anna", "go -622 -1395", "wait 1"});
      const std::string told = anna.line("dig clay");
      // The answer has to begin with the success; a report of any trouble before it would fail,
      // and is then printed in full.
      SAME(told.starts_with("dug Clay at ") ? "" : told, "");
    }};

const Test lavafall{
    "who walks through the Nether leaps past a corner, and not into the lava that has begun to fall beside it", [] {
      Game game({.game = "tarnwick",
          .seed = 76237,
          .settings = {{"mobs_spawn", "false"}, {"kyr_disabled_structures", ""}},
          .pass_errors_on = true});
      Person anna(game);
      type_lines(anna, {"join anna", "go -116 -29022.5 -108", "wait 1", "go -99 -29022.5 -114.9"});
      std::string told;
      // A walk may end before its goal, so the same line is typed up to the third time. What
      // counts is that they are alive and have come from x -99 to beyond -40.
      for (int i = 0; i < 3; ++i) told += anna.line("walk 0 -50") + "\n";
      const Player player = anna.hand().player();
      SAME(player.health() > 0 && player.pos().x > -40 ? "" : told, "");
    }};

const Test burrow{
    "who has dug a hole for the night and looks up reads how to close it", [] {
      Afield field({"kyr_core:dirt 9", "kyr_tools:shovel_diamond"});
      field.types({"slot shovel", "2 turn down 90; dig", "slot dirt", "turn up 90; place"});
      // Without this advice the rest makes no sense. Comparing the answers with "" fails here and
      // prints them.
      if (!contains(field.answers, "one node deeper")) return SAME(field.answers, "");
      field.types({"slot shovel", "turn down 90; dig", "slot dirt", "turn up 90; place"});
      // Only the last answer is searched, since the earlier one may also speak of a hole.
      const std::string told = field.answers.substr(field.answers.rfind("> "));
      // The line is cut out of the advice, from "place 129" up to the words after it, and typed as
      // it stands, so the test fails if the advice doesn't work.
      const std::size_t line = told.find("place 129"), end = told.find(" closes the hole");
      if (end == std::string::npos) return SAME(field.answers, "");
      // The string that is cut out here is a temporary. It lives until types() has returned, so
      // the pointer to its text stays valid for the call.
      field.types({told.substr(line, end - line).c_str(), "look"});
      SAME(field.unless(def_at(node_at(field.anna.hand().player().pos()).above(2)).walkable), "");
    }};

const Test fuses{
    "who runs from TNT isn't stopped by the next fuse behind them", [] {
      Afield field({"kyr_fire:flint_and_steel", "kyr_tnt:tnt 2"});
      // Two pieces stand side by side and only one is lit by hand, so that the other starts to
      // hiss while they are already on the run.
      field.types(
          {"place tnt 129 18 24 129 18 25", "aim tnt", "place flint and steel", "turn south; wait 1.5", "walk 30"});
      // The lines before may speak of a fuse, too, so only the answer to the last one, the flight,
      // is looked at.
      const std::string flight = field.answers.substr(field.answers.rfind("> "));
      SAME(contains(flight, "Something hisses!") && !contains(flight, "stopped by") ? "" : field.answers, "");
    }};

const Test posts{
    "who wants wood fells a tree, and not the post of their hut", [] {
      Afield field({"kyr_core:tree"}, "go 200 200");
      field.types({"turn down 40; place wood"});
      // Remembers the log they have just set, which they are still looking at, and makes sure that
      // it is one before the digging starts.
      const Pos post = field.anna.hand().target().under;
      CHECK(group(get_node(post), "tree"));
      field.types({"3 dig wood"});
      // unless() also wants no refusal, so the wood has to come from real trees nearby and not
      // from giving up.
      SAME(field.unless(group(get_node(post), "tree")), "");
    }};

const Test lost_piece{
    "who wants wood goes on to the next tree when a log has fallen where they can't get", [] {
      Game game{GameOptions{.game = "tarnwick", .seed = 777, .pass_errors_on = true}};
      Person anna{game};
      type_lines(anna, {"join anna", "go 47 -190", "wait 1"});
      const std::string told = anna.line("8 dig wood; walk wood");
      // The count stands at the beginning only if all eight rounds were carried out. A round that
      // kept trying for the lost log would end the line earlier.
      SAME(told.starts_with("8 times") ? "" : told, "");
    }};

const Test logs{
    "eight logs take one line", [] {
      Afield field({}, "go 200 200");
      field.types({"8 dig wood; walk wood"});
      int wood = 0;
      // Counted by group and not by name, because the trees at this place may be of more than one
      // kind.
      for (const ItemStack& stack : field.anna.hand().stacks("main"))
        if (group(stack.name, "tree")) wood += stack.count;
      SAME(field.unless(wood == 8), "");
    }};

const Test village{
    "who wants wood in a village goes to the next tree, and not to the posts of the houses", [] {
      Afield field({}, "go 254 92");
      // They come to the village first and wait, and then go to a height that is given, so that
      // they stand among the houses.
      field.types({"wait 5", "go 282 23.5 100", "dig wood"});
      SAME(field.unless(contains(field.answers, "dug Acacia Wood")), "");
    }};

const Test shut_in{
    "who wants wood and sits in their shut house reads which door is in the way", [] {
      Game game(GameOptions{
          .game = "tarnwick",
          .seed = 5,
          .settings = {{"mg_name", "flat"}, {"mg_flags", "nodecorations"}, {"mobs_spawn", "false"}},
      });
      Person anna(game);
      type_lines(anna, {"join anna", "go 0 0", "wait 1", "give kyr_doors:wooden_door"});
      const Name leaves = "kyr_core:leaves", wood = "kyr_core:tree";
      // Each tree is a trunk of four logs with leaves on all sides and on top, three by three in
      // all. They stand outside the house, which reaches only from -2 to 2.
      for (const Pos trunk : {Pos{4, 9, 8}, Pos{-4, 9, 8}, Pos{0, 9, 10}})  // within their leaves
        for (int x = -1; x <= 1; ++x)
          for (int z = -1; z <= 1; ++z)
            for (int up = 0; up <= 4; ++up) set_node(trunk + Pos{x, up, z}, {x || z || up == 4 ? leaves : wood});
      for (int x = -2; x <= 2; ++x)
        for (int z = -2; z <= 2; ++z) {
          const bool is_wall = std::max(std::abs(x), std::abs(z)) == 2;
          // The walls are the ring where x or z is 2 away from the middle. At y 12 the roof covers
          // the inside as well, and y 10 is left out, which lets them see the trees.
          for (const int y : {9, 11, 12})  // between them are the windows
            if (is_wall || y == 12) set_node({x, y, z}, {"kyr_core:stone"});
        }
      // Makes room for the lower half of the door; the upper half goes into the open row at y 10.
      set_node({0, 9, 2}, {"air"});
      anna.line("place door 0 9 2");
      CHECK(contains(anna.line("dig wood"), "the closed Oak Door at (0,9,2) is in the way; place opens it"));
    }};

// Flat land on which nothing grows.
struct Bare {
  // The flat world has its ground at y 8, so whoever stands on it has their feet in node 9, the
  // height at which the tests begin to build. Without decorations and mobs, a tree is there only
  // if a test sets it.
  Game game{GameOptions{
      .game = "tarnwick",
      .seed = 5,
      .settings = {{"mg_name", "flat"}, {"mg_flags", "nodecorations"}, {"mobs_spawn", "false"}},
  }};
  Person anna{game};
  Bare() { type_lines(anna, {"join anna", "go 0 0", "wait 1"}); }
};

const Test log_in_wall{
    "who wants wood leaves the log that stands in their wall, though the crown of its tree is above it", [] {
      Bare land;
      Person& anna = land.anna;
      // Three logs with a single node of leaves on top, so that by its crown alone it passes for a
      // tree.
      const auto grow = [](Pos pos) {
        for (int up = 0; up < 3; ++up) set_node(pos.above(up), {"kyr_core:tree"});
        set_node(pos.above(3), {"kyr_core:leaves"});
      };
      grow({0, 9, 3});
      // Planks on both sides, as high as the trunk, make the first tree part of a wall five wide.
      for (int y = 9; y < 12; ++y)
        for (const int x : {-2, -1, 1, 2}) set_node({x, y, 3}, {"kyr_core:wood"});
      CHECK(contains(anna.line("dig wood"), "only a log in a wall at (0,"));
      // The second one stands free, on the other side of them. Its three logs are all that three
      // rounds may bring.
      grow({0, 9, -9});
      CHECK(contains(anna.line("3 dig wood; walk wood"), "you get 3 Oak Wood"));
      SAME(node_name({0, 10, 3}), "kyr_core:tree");
    }};

const Test log_cabin{
    "who fells the tree before their log cabin leaves its walls and its roof", [] {
      Bare land;
      // Walls and roof are of the same logs as a tree, five by five and four high, so the kind of
      // node can't tell them apart.
      for (int x = -2; x <= 2; ++x)
        for (int z = 3; z <= 7; ++z)
          for (int y = 9; y <= 12; ++y)
            if (y == 12 || std::abs(x) == 2 || z == 3 || z == 7) set_node({x, y, z}, {"kyr_core:tree"});
      // The crown covers x 2 to 6 at y 13 and so lies on the edge of the roof at x 2. Leaves above
      // a log therefore don't make it part of a tree here.
      for (int x = 2; x <= 6; ++x)  // its crown hangs over their roof
        for (int z = 1; z <= 5; ++z) set_node({x, 13, z}, {"kyr_core:leaves"});
      // Set after the leaves, so the topmost log takes the place of the middle of the crown. These
      // five logs are the whole yield: eight are asked for, and then the answer has to name the
      // wall as the reason to stop.
      for (int y = 9; y <= 13; ++y) set_node({4, y, 3}, {"kyr_core:tree"});
      const std::string told = land.anna.line("8 dig wood; walk wood");
      SAME(contains(told, "you get 5 Oak Wood") && contains(told, "only a log in a wall at ") ? "" : told, "");
    }};

const Test row_of_trees{
    "who fells trees that stand side by side gets the wood of all of them", [] {
      Bare land;
      // Seven trunks without a gap look like a wall, but each has leaves on top. Twelve logs are
      // more than two trunks of four hold, so at least three have to be felled.
      for (int x = -3; x <= 3; ++x) {
        for (int y = 9; y <= 12; ++y) set_node({x, y, 4}, {"kyr_core:tree"});
        set_node({x, 13, 4}, {"kyr_core:leaves"});
      }
      const std::string told = land.anna.line("12 dig wood");
      SAME(contains(told, "12 times") ? "" : told, "");
    }};

const Test tree_behind_wall{
    "who fells a wood takes the next tree that stands free, and not the nearer one to which the way is long", [] {
      Bare land;
      // Glass hides nothing, so the tree at z 8 is in sight and nearer, but the way to it leads
      // round an end of the wall, thirty nodes off.
      fill({-30, 9, 4}, {30, 11, 4}, "kyr_core:glass");
      for (const Pos foot : {Pos{0, 9, 8}, {12, 9, -5}}) fill(foot, foot.above(2), "kyr_core:tree");
      const double began = exact_world_age();
      const std::string told = land.anna.line("dig wood");
      // The x of 12 tells which tree it was. The limit on the time of the world fails a search
      // that first goes along the wall.
      SAME(contains(told, "dug Oak Wood at (12,") && exact_world_age() - began < 10 ? "" : told, "");
    }};

const Test pieces_in_rock{
    "who picks up what lies there loses no time with pieces that all lie in the rock around them", [] {
      Bare land;
      Person& anna = land.anna;
      // A solid block of rock, into which a tunnel along x and then three small holes are cut.
      fill({-12, 9, -12}, {12, 14, 12}, "kyr_core:stone");
      fill({-8, 9, 0}, {8, 10, 0}, "air");
      // The holes lie above the tunnel and beside it, each closed on all sides. They go into one
      // after the other to drop coal there, so the pieces are near but can't be reached.
      for (const Pos hole : {Pos{0, 12, 1}, {-4, 12, 1}, {4, 12, -1}}) {
        set_node(hole, {"air"});
        anna.hand().go(Vec(hole) - Vec{0, 0.5, 0});
        type_lines(anna, {"give \"kyr_core:coal_lump 2\"", "drop coal"});
      }
      anna.hand().go(Vec{0, 8.5, 0}).wait(2);
      const double began = exact_world_age();
      const std::string told = anna.line("walk items");
      // One piece is named and the other two are only counted. Less than a second may pass, so
      // there is no time to try a way to each of them.
      SAME(contains(told, "and 2 more") && exact_world_age() - began < 1 ? "" : told, "");
    }};

const Test far_tree{
    "who has felled the trees beside a village takes no house apart", [] {
      Bare land;
      Person& anna = land.anna;
      // Three logs with planks beside them and no leaves above: a post, not a tree.
      for (int y = 9; y < 12; ++y) {
        set_node({3, y, 9}, {"kyr_core:tree"});
        set_node({4, y, 9}, {"kyr_core:wood"});
      }
      SAME(anna.line("8 dig wood; walk wood"),
          "can't: no tree can be seen from here, only a post of a house at (3,10,9); walk on; dig 3 10 9 would "
          "take that");
      force_node({0, 9, -40});
      // A real tree with leaves on top, 40 nodes away on the other side.
      for (int y = 9; y < 12; ++y) set_node({0, y, -40}, {"kyr_core:tree"});
      set_node({0, 12, -40}, {"kyr_core:leaves"});
      for (const char* line : {"dig wood", "dig oak wood"}) {
        // Before each line they go back beside the post, so that it is the nearest log each time.
        // The x of 0 in the answer shows that the far tree was taken instead of the post at x 3.
        anna.line("walk 3 7");
        CHECK(contains(anna.line(line), "dug Oak Wood at (0,"));
      }
    }};

const Test tower_of_logs{
    "who has felled the last tree doesn't go into a tower of logs in sight to take it apart", [] {
      Bare land;
      Person& anna = land.anna;
      for (int y = 9; y <= 15; ++y)
        for (int x = 20; x <= 24; ++x)
          for (int z = 0; z <= 4; ++z) {
            // The tower is five by five, from x 20 to 24 and z 0 to 4. A remainder of 0 by 4 in
            // both directions is a corner, and in one of them a wall.
            const bool is_post = x % 4 == 0 && z % 4 == 0, is_wall = x % 4 == 0 || z % 4 == 0;
            const bool is_door = x == 20 && z == 2 && y < 11;
            // Left out are the inside, a doorway two high, and above y 13 all but the posts, which
            // therefore end in the open like a trunk.
            if (!is_wall || is_door || (y > 13 && !is_post)) continue;
            // Its posts stand free below and above, and planks hold them in the middle.
            const char* wall = y < 13 ? "kyr_core:stripped_oak" : "kyr_core:darkwood";
            set_node({x, y, z}, {is_post ? "kyr_core:darktree" : y < 13 && z == 4 ? "air" : wall});
          }
      const std::string told = anna.line("dig wood");
      const Vec pos = anna.hand().player().pos();
      // They have to be still near x 0, for the tower begins at 20; a refusal after a walk into it
      // would not be enough.
      SAME(told.starts_with("can't: no tree can be seen from here") && pos.x < 2 ? "" : cat(told, pos), "");
    }};

const Test unpicked{
    "who goes to a bush or a field several times goes to those that are left", [] {
      Bare land;
      Person& anna = land.anna;
      // Bushes stand on the ground at y 9, while the fields are the ground itself at y 8, so the
      // wheat is looked for one above.
      constexpr Pos bushes[] = {{3, 9, 0}, {9, 9, 0}, {9, 9, 6}}, fields[] = {{3, 8, -3}, {4, 8, -3}, {3, 8, -7}};
      for (const Pos bush : bushes) set_node(bush, {"kyr_farming:sweet_berry_bush_3"});
      for (const Pos field : fields) set_node(field, {"kyr_farming:soil_wet"});
      // There are as many rounds as bushes. Going back to the nearest one would leave another
      // still at stage 3 instead of 1.
      anna.line("3 walk berry; place");
      for (const Pos bush : bushes) SAME(node_name(bush), "kyr_farming:sweet_berry_bush_1");
      anna.line("give \"kyr_farming:wheat_seeds 3\"");
      anna.line("3 walk farmland; place seeds");
      for (const Pos field : fields) SAME(node_name(field.above()), "kyr_farming:wheat_1");
    }};

const Test shaft{
    "a shaft of thirty nodes takes one line, and the way up two", [] {
      Afield field({"kyr_tools:pick_iron", "kyr_core:cobble 9"});
      const double above = field.anna.hand().player().pos().y;
      field.types({"30 turn down 90; dig"});
      const double below = field.anna.hand().player().pos().y;
      // One line to take the stone and one to climb. The keys stay down, and 40 seconds are more
      // than the climb should need, so the pillar has to end by itself at the rim.
      field.types({"slot cobblestone", "keys jump place; wait 40"});
      const double rim = field.anna.hand().player().pos().y;
      SAME(field.unless(below < above - 28 && std::abs(rim - above) < 2), "");  // and not on into the sky
      // More than 0 must be left, or the pillar might have ended only because the stone ran out.
      const int left = field.carried("kyr_core:cobble");
      field.types({"turn down 50; wait 1"});
      SAME(field.unless(left > 0 && field.carried("kyr_core:cobble") == left), "");  // nor placed afterwards
    }};

const Test through_a_ceiling{
    "who digs a hole below their feet reads what comes of the next line when they have landed", [] {
      Afield field({"kyr_tools:pick_iron"});
      const Pos ground = node_at(field.anna.hand().player().pos() - Vec{0, 0.5, 0});
      // Three nodes of air below the ground. After the dig they fall through four and come to
      // stand at ground - 3.5.
      for (int deep = 1; deep <= 3; ++deep) set_node(ground.below(deep), {"air"});
      field.types({"turn down 90; dig"});
      // Read right after the line and without a wait, so the line itself has to last until they
      // have landed.
      CHECK(field.anna.hand().player().pos().y < ground.y - 3.4);
    }};

const Test above_a_gorge{
    "who digs straight down stops above lava and above a deadly drop, and goes on into a shallow cave", [] {
      const struct {
        // What fills the cave, which begins three nodes below the ground. Two nodes of rock stay
        // between, and the fourth round would dig where the second has already opened the way.
        const char* below;
        // How many layers the cave has. The node that is dug adds one to the fall: 4 layers make a
        // fall of 5, which is let through, and 5 make the 6 that the answer tells of.
        int deep;
        const char* told;  // "" = they fall in
      } rows[] = {{"air", 25, "waits a deep drop"}, {"air", 4, ""}, {"air", 5, "waits a fall of 6 nodes"},
          {"kyr_core:lava_source", 5, "waits Lava Source"}, {"kyr_core:water_source", 25, ""}};
      for (const auto& row : rows) {
        Afield field({"kyr_tools:pick_iron"});
        const Pos ground = node_at(field.anna.hand().player().pos() - Vec{0, 0.5, 0});
        for (int deep = 3; deep <= row.deep + 2; ++deep) set_node(ground.below(deep), {row.below});
        field.types({"4 turn down 90; dig", "wait 5"});
        const bool is_told = contains(field.answers, " waits "),
                   is_deep = field.anna.hand().player().pos().y < ground.y - 3;
        // Exactly one of the two has to happen, a warning or a fall, and a warning has to be the
        // one of its row. Water lets them fall in however deep it is.
        SAME(
            is_told == (*row.told != 0) && is_told != is_deep && contains(field.answers, row.told) ? "" : field.answers,
            "");
        CHECK(field.anna.hand().player().health() == 20);
      }
    }};

const Test agreed_drop{
    "who reads of a deep drop and types the line named there digs through, and nobody else does", [] {
      const struct {
        int deep;
        std::initializer_list<const char*> lines;
        bool falls;
      } rows[] = {{15, {"dig", "keys dig; wait 5"}, true}, {15, {"keys dig; wait 5", "keys dig", "wait 5"}, true},
          {8, {"keys dig; wait 5", "keys dig; wait 5"}, true}, {15, {"9 keys dig; wait 5"}, false},
          {15, {"keys dig", "wait 5", "wait 5"}, false},
          {15, {"dig", "turn up 90; keys dig", "turn down 90", "wait 5"}, false}};
      for (const auto& row : rows) {
        Afield field({"kyr_tools:pick_iron"});
        const Pos ground = node_at(field.anna.hand().player().pos() - Vec{0, 0.5, 0});
        for (int deep = 1; deep <= row.deep; ++deep) set_node(ground.below(deep), {"air"});
        field.types({"turn down 90"});
        field.types(row.lines);
        CHECK(contains(field.answers, "; keys dig; wait 5 digs it all the same"));
        // Half the depth tells a fall from standing at the top. Dividing by 2.0 keeps the
        // fraction: 15 gives 7.5, not 7.
        SAME((field.anna.hand().player().pos().y < ground.y - row.deep / 2.0) == row.falls ? "" : field.answers, "");
      }
    }};

const Test lid_over_lava{
    "who digs a lid over lava from the edge above it is told, stays on the edge, and then digs as the answer says", [] {
      Afield field({"kyr_tools:pick_iron"});
      // The lid lies two below the ground on which they stand and one to the north. The two nodes
      // above it are cleared, so they look down on it from an edge.
      const Pos ground = node_at(field.anna.hand().player().pos() - Vec{0, 0.5, 0}),
                lid = ground.below(2) + Pos{0, 0, 1};
      set_node(lid.above(2), {"air"});
      set_node(lid.above(), {"air"});
      set_node(lid, {"kyr_core:cobble"});
      for (const Pos lava : {lid.below(), lid + Pos{1, 0, 0}}) set_node(lava, {"kyr_core:lava_source"});
      // With sneak held they come to the very edge without falling, and then look down steeply
      // enough to see the lid.
      field.types({"turn north; turn down 45; keys sneak; walk 0.6; keys; turn down 75"});
      const double height = field.anna.hand().player().pos().y;
      const std::string aim = cat("aim ", lid.x, " ", lid.y, " ", lid.z);
      // Twice the lid has to stay, once with the aim in the line and once without. The last line
      // is the one that the answer gives, and only that one digs it.
      field.types({(aim + "; dig").c_str(), "dig", (aim + "; keys dig; wait 5").c_str()});
      // Exactly the same height shows that they neither fell nor climbed; the lid may be gone only
      // because it was dug.
      SAME(
          node_name(lid) != "kyr_core:cobble" && field.anna.hand().player().pos().y == height ? "" : field.answers, "");
    }};

const Test through_cave{
    "who agrees to a fall into a cave digs on at its floor", [] {
      Afield field({"kyr_tools:pick_iron"});
      const Pos ground = node_at(field.anna.hand().player().pos() - Vec{0, 0.5, 0});
      for (int deep = 3; deep <= 13; ++deep) set_node(ground.below(deep), {"air"});
      // The first line stops above the cave of eleven layers. The same line typed again agrees to
      // the fall, and the rounds it has left go on at the floor, where they bring up stone.
      field.types({"6 turn down 90; dig", "6 turn down 90; dig", "wait 2"});
      SAME(contains(field.answers, "dug Stone") ? "" : field.answers, "");
    }};

const Test lava_lake{
    "who digs the floor over a lake of lava leaves the piece on which they stand", [] {
      Afield field({"kyr_tools:pick_diamond"});
      for (int x = 126; x <= 132; ++x)
        for (int z = 18; z <= 24; ++z) {
          // A sum of distances below 2 gives a cross of five nodes: the one below their feet and
          // its four neighbours. All else is stone, with lava under the whole floor.
          set_node({x, 17, z}, {std::abs(x - 129) + std::abs(z - 21) < 2 ? "kyr_core:obsidian" : "kyr_core:stone"});
          set_node({x, 16, z}, {"kyr_core:lava_source"});
        }
      // By name, as an area, and by its own place: each way has to spare the node under their
      // feet, so exactly one of the five is left.
      field.types({"dig obsidian", "dig obsidian", "dig 128 17 20 130 17 22", "dig 129 17 21", "dig obsidian"});
      CHECK(field.anna.hand().player().health() == 20 && node_name({129, 17, 21}) == "kyr_core:obsidian");
      SAME(count_nodes({126, 17, 18}, {132, 17, 24}, {"kyr_core:obsidian"}), 1);
    }};

const Test under_lava{
    "who digs at a vein stops as soon as lava runs in", [] {
      Afield field({"kyr_tools:pick_iron"});
      for (const int z : {23, 24}) set_node({129, 19, z}, {"kyr_core:stone_with_coal"});
      // The lava lies on top of the nearer coal, so the first blow lets it in. The coal behind has
      // to stay, also when the line is typed again.
      set_node({129, 20, 23}, {"kyr_core:lava_source"});
      field.types({"9 dig coal", "9 dig coal"});
      SAME(contains(field.answers, "Lava Source runs into the hole") ? "" : field.answers, "");
      CHECK(node_name({129, 19, 24}) == "kyr_core:stone_with_coal" && field.anna.hand().player().health() == 20);
    }};

const Test under_sea{
    "who digs a room under the sea stops when it comes in, and a second time they dig on, as at a shore", [] {
      Afield field({"kyr_tools:pick_diamond"});
      const Pos feet = field.feet();
      // Rock all round, then the sea, gravel under it and the room in which they stand, each cut
      // into the one before. The gravel lies over the part that is to be dug, so it falls first
      // and the water follows.
      field.fill({-3, -1, -3}, {3, 5, 6}, "kyr_core:stone");
      field.fill({-2, 4, -2}, {2, 4, 5}, "kyr_core:water_source");
      field.fill({-1, 2, 2}, {1, 3, 4}, "kyr_core:gravel");
      field.fill({-1, 0, -1}, {1, 1, 1}, "air");
      const Pos low = feet + Pos{-1, 0, 2}, high = feet + Pos{1, 1, 4};
      const std::string line = cat("dig ", low.x, " ", low.y, " ", low.z, " ", high.x, " ", high.y, " ", high.z);
      field.types({line.c_str()});
      SAME(contains(field.answers, "Flowing Water runs into the hole; ") ? "" : field.answers, "");
      // The stop has to come before the water gets to where they stand.
      SAME(node_name(feet), "air");
      // Without this, the words of the first answer would fail the check of the second.
      field.answers.clear();
      field.types({line.c_str()});
      SAME(field.unless(!contains(field.answers, "runs into")), "");
    }};

const Test sea_behind_sand{
    "who digs under the sea stops as soon as it comes in behind the sand that falls first", [] {
      struct Row {
        const char* line;
        int sand;  // how far above their feet it begins
      };
      const Row rows[] = {
          {"turn north; keys dig; walk 9", 2}, {"12 turn up 90; dig; turn north; dig; turn up 45; dig; walk 1", 5},
          {"dig", 2},  // two wide, and three into the wall
      };
      for (const auto& [line, sand] : rows) {
        Afield field({"kyr_tools:pick_diamond"});
        const Pos feet = field.feet();
        field.fill({-4, -1, -3}, {4, 12, 12}, "kyr_core:stone");
        // The sand reaches from its row's height up to y 7, and the sea lies on it. It falls into
        // whatever is dug below it, so the water shows only when the sand has come down.
        field.fill({-3, sand, 3}, {3, 7, 11}, "kyr_core:sand");
        field.fill({-3, 8, -2}, {3, 12, 11}, "kyr_core:water_source");
        field.fill({-1, 0, -1}, {1, 1, 2}, "air");
        // A tunnel that is flooded already, behind a door.
        field.fill({1, 0, 4}, {1, 1, 4}, "kyr_core:water_source");
        set_node(feet + Pos{1, 0, 3}, {"kyr_doors:wooden_door_b_2", 3});
        set_node(feet + Pos{1, 1, 3}, {"kyr_doors:wooden_door_t_2", 3});
        // The row that is only "dig" becomes an area two wide, two high and three deep, since its
        // numbers depend on where they stand. string_view compares the text and not the pointers.
        const std::string typed =
            std::string_view(line) == "dig"
                ? cat("dig ", feet.x - 1, " ", feet.y, " ", feet.z + 3, " ", feet.x, " ", feet.y + 1, " ", feet.z + 5)
                : line;
        field.types({typed.c_str()});
        const bool is_told =
            contains(field.answers, "stopped by Flowing Water") || contains(field.answers, "runs into the hole");
        // The line and the answers stand on both sides only to be printed when the check fails.
        // What is compared is that they were told and that they still have enough breath.
        SAME(values(line, is_told, field.anna.hand().player().breath() >= 8, field.answers),
            values(line, true, true, field.answers));
      }
    }};

const Test through_ice{
    "who digs a hole through thick ice does so by one line, though it turns into water", [] {
      Afield field({"kyr_tools:pick_diamond"});
      const Pos ice = field.feet() + Pos{0, -1, 2};
      // Two layers of ice with water below. Dug ice can leave water in its place, and the second
      // layer has to be dug through that and counted.
      for (const int deep : {0, 1, 2})
        set_node(ice - Pos{0, deep, 0}, {deep < 2 ? "kyr_core:ice" : "kyr_core:water_source"});
      field.types({cat("dig ", ice.x, " ", ice.y, " ", ice.z, " ", ice.x, " ", ice.y - 1, " ", ice.z).c_str()});
      SAME(field.unless(contains(field.answers, "dug 2 Ice")), "");
    }};

const Test gravel{
    "who digs at gravel that falls down waits for it, and goes on when it lies", [] {
      Afield field({"kyr_tools:shovel_diamond"});
      const Pos feet = node_at(field.anna.hand().player().pos() + Vec{0, 0.1, 0});
      // Six pieces on top of each other, more than the four rounds need. Each dig at the bottom
      // brings the rest down, so the next round has to wait for it.
      for (int y = 0; y <= 5; ++y) set_node(feet + Pos{1, y, 0}, {"kyr_core:gravel"});
      field.types({"turn east", "4 dig"});
      SAME(field.unless(contains(field.answers, "4 times")), "");
    }};

const Test snow{
    "snow that lies in the way of a pickaxe doesn't end a line", [] {
      Afield field({"kyr_tools:pick_stone"});
      const Pos feet = node_at(field.anna.hand().player().pos() + Vec{0, 0.1, 0});
      // Three thin layers side by side, one for each round, with a pickaxe in the pack that isn't
      // the tool for snow.
      for (const int x : {-1, 0, 1}) set_node(feet + Pos{x, 0, 1}, {"kyr_core:snow"});
      field.types({"3 dig snow"});
      SAME(field.unless(contains(field.answers, "3 times")), "");
    }};

const Test low_cave{
    "a pillar ends below the ceiling of a cave, and one reads what is above", [] {
      Afield field({"kyr_core:cobble 20"});
      // The ceiling at y 23 leaves the five nodes from 18 to 22. Two of them are for the body, so
      // the pillar can have no more than three blocks, though twenty are carried.
      for (int x = 128; x <= 130; ++x)
        for (int z = 20; z <= 22; ++z) set_node({x, 23, z}, {"kyr_core:stone"});
      field.types({"turn down 90", "keys jump place; wait 20"});
      SAME(field.unless(contains(field.answers, "stopped by Stone above you")), "");
      field.types({"keys jump place; wait 5", "keys"});  // now there is no room for a single one
      const Vec feet = field.anna.hand().player().pos();
      // A block set in spite of the ceiling would be in their own feet, so that node has to be
      // air.
      SAME(node_name(node_at(feet + Vec{0, 0.1, 0})), "air");
    }};

const Test tunnel{
    "a tunnel, ten long and two high, takes two lines", [] {
      Afield field({"kyr_tools:pick_iron"});
      // Twenty nodes down they are in the rock, so the tunnel begins without open ground or trees
      // in its way.
      field.types({"20 turn down 90; dig"});
      const Vec from = field.anna.hand().player().pos();
      field.types({"turn east", "keys dig; walk 10"});
      const Vec to = field.anna.hand().player().pos();
      // The height has to be exactly as before: the floor wasn't dug away, and no step was
      // climbed.
      SAME(field.unless(to.x > from.x + 9.5 && to.y == from.y), "");
    }};

const Test under_gravel{
    "who digs a tunnel with the bare hand stops at once when gravel falls on their head", [] {
      Afield field({"kyr_tools:pick_iron"});
      // Slot 9 is far from the pickaxe in slot 1, so the hand is empty.
      field.types({"20 turn down 90; dig", "turn east", "slot 9"});
      const Pos head = node_at(field.anna.hand().player().eye_pos());
      // The gravel is put right where their eyes are, and wood ahead makes the work slow for a
      // bare hand. Digging on would cost health the whole time, so at most a little may be lost.
      set_node(head, {"kyr_core:gravel"});
      for (const Pos ahead : {head, head.below()}) set_node(ahead + Pos{1, 0, 0}, {"kyr_core:tree"});
      field.types({"keys dig; walk 5; keys"});
      SAME(field.anna.hand().player().health() > 18 ? "" : field.answers, "");
    }};

const Test counting{
    "who places and digs the same again and again reads how much it was in all", [] {
      Afield field({"kyr_core:dirt 9"});
      const Pos beside = node_at(field.anna.hand().player().pos() + Vec{1, 0.1, 0});
      const std::string places = cat("place ", beside.x, " ", beside.y, " ", beside.z),
                        digs = cat("dig ", beside.x, " ", beside.y, " ", beside.z);
      // The same node is placed and dug three times, so at the end nothing has changed; the sum
      // has to come from counting each round.
      CHECK(contains(field.anna.line(cat("3 ", places, "; ", digs)), "placed 3 Dirt"));
      const std::string above = cat("place ", beside.x, " ", beside.y + 1, " ", beside.z);
      // Two places in one line are added up as well, and nothing else may stand in the answer.
      SAME(field.anna.line(cat(places, "; ", above)), "placed 2 Dirt");
    }};

const Test letting_go{
    "who wants to let go of the keys after a walk does so as well when lava ends it", [] {
      Afield field({});
      set_node({129, 18, 23}, {"kyr_core:lava_source"});
      // The lava ends the line during the walk, but the last part lets go of the key and has to be
      // carried out all the same.
      field.types({"turn north", "keys dig; walk 4; keys"});
      CHECK(contains(field.answers, "stopped by Lava Source") && !field.anna.hand().player().holds(Key::dig));
    }};

const Test lava_at_end{
    "who opens lava with the last blow of their tunnel reads of it, and sees it come", [] {
      Afield field({"kyr_tools:pick_iron"});
      field.types({"20 turn down 90; dig"});
      const Pos feet = node_at(field.anna.hand().player().pos() + Vec{0, 0.1, 0});
      // Beside the last node of the six, at the height of the head, so that only the final blow
      // opens it.
      set_node(feet + Pos{6, 1, 1}, {"kyr_core:lava_source"});
      field.types({"turn east", "keys dig; walk 6; keys"});
      SAME(field.unless(contains(field.answers, "stopped by Lava Source")), "");
      // Time for the lava to flow in. They have to see it and still have all their health, so they
      // can't have stayed where it comes.
      field.types({"wait 20", "look"});  // it has run into the tunnel
      SAME(field.unless(contains(field.answers, "\nFlowing Lava, ")), "");
      SAME(field.anna.hand().player().health(), 20);
    }};

const Test lava_and_dog{
    "who opens lava in their tunnel closes the hole at once when their dog is with them", [] {
      // Beside the tunnel at head height, on its other side at foot height, and above its ceiling.
      for (const Pos lava : {Pos{7, 1, 1}, Pos{7, 0, -1}, Pos{7, 2, 0}}) {  // from where their tunnel begins
        // Taming takes an unknown number of bones, so there are plenty. The ice and the diamond
        // blocks are there as wrong choices for closing the hole.
        Afield field({"kyr_tools:pick_iron", "kyr_mobitems:bone 60", "kyr_core:ice 64", "kyr_core:diamondblock 64"});
        field.types({"20 turn down 90; dig", "turn east", "keys dig; walk 3; keys"});
        // They have already gone three nodes, so this is the beginning of the tunnel, from which
        // the lava and the dog are placed.
        const Pos feet = node_at(field.anna.hand().player().pos() + Vec{0, 0.1, 0}) - Pos{3, 0, 0};
        set_node(feet + lava, {"kyr_core:lava_source"});
        field.anna.line(cat("say /summon mobs_yrm:wolf ", feet.x + 1, ",", feet.y, ",", feet.z));
        field.types({"slot bone", "40 aim wolf; place", "slot iron pickaxe", "turn east", "keys dig; walk 9; keys"});
        SAME(field.unless(contains(field.answers, "stopped by Lava Source")), "");
        // Neither ice nor diamond blocks may be spent, so the hole has to be closed with the stone
        // they have dug.
        SAME(values(field.carried("kyr_core:ice"), field.carried("kyr_core:diamondblock")), values(64, 64));
        field.types({"wait 20"});
        const int lava_left = count_nodes(feet, feet + Pos{6, 1, 0}, {"kyr_core:lava_source", "kyr_core:lava_flowing"});
        const bool lives = !contains(field.answers, "your Wolf");
        // After the wait no lava may be in the first seven nodes of the tunnel, nothing may have
        // been told of the dog, and the pickaxe has to be back in the hand that placed the stone.
        SAME(values(lava_left, lives ? "" : field.answers, field.anna.hand().player().wielded().name),
            values(0, "", "kyr_tools:pick_iron"));
      }
    }};

const Test worn_out{
    "nobody digs on with the bare hand when the pickaxe breaks in a tunnel", [] {
      // A tool breaks when its wear goes beyond 65535, so at 64000 the stone pickaxe lasts for
      // only a few nodes.
      Afield field({"kyr_tools:pick_iron", "kyr_tools:pick_stone 1 64000"});
      field.types({"20 turn down 90; dig", "slot stone pickaxe", "turn east", "keys dig; walk 10"});
      SAME(contains(field.answers, "stopped by an empty hand: there is no Stone Pickaxe") ? "" : field.answers, "");
      // Now there are an iron, a gold, a plain diamond and an enchanted diamond pickaxe in the
      // pack, and an empty slot in the hand. The answer has to name the iron one.
      field.types({"give kyr_tools:pick_diamond", "slot diamond pickaxe", "say /enchant anna efficiency 3", "slot 9",
          "give kyr_tools:pick_diamond", "give kyr_tools:pick_gold"});
      field.types({"keys dig; walk 10"});
      SAME(contains(field.answers, "take Iron Pickaxe into the hand first") ? "" : field.answers, "");
      // With no tool left there is nothing to advise. The first line only asks whether they mean
      // it, and the same line typed again digs with the bare hand.
      field.types({"say /clearinv", "keys dig; walk 3"});
      SAME(contains(field.answers, "type it again to dig it") ? "" : field.answers, "");
      const double before = field.anna.hand().player().pos().x;
      field.types({"keys dig; walk 3"});
      SAME(field.anna.hand().player().pos().x > before + 2.5 ? "" : field.answers, "");
    }};

const Test chest{
    "all out of a chest takes one line, and all into it, too", [] {
      Afield field({"kyr_chests:chest", "kyr_core:coal_lump 9", "kyr_core:stick 70", "kyr_torches:torch 5"});
      field.types({"place chest 129 18 23", "aim chest", "place", "move all chest"});
      // Remembered before the chest is emptied again, because at the end the pack looks the same
      // as if nothing had been moved. Seventy sticks are more than one stack of 64.
      const bool is_in = !field.carried("kyr_core:stick");
      field.types({"move all"});
      SAME(
          field.unless(is_in && field.carried("kyr_core:stick") == 70 && field.carried("kyr_core:coal_lump") == 9), "");
    }};

const Test zombie{
    "a zombie takes two lines", [] {
      Afield field({"mobs_yrm:zombie", "kyr_tools:sword_iron"});
      // A clock of 0.9 is about 21:36, so the sun doesn't burn the zombie before the sword does
      // its work. Twenty rounds are an upper bound; the fight may end sooner.
      field.types({"clock 0.9", "place zombie 129 18 24", "slot sword", "20 walk zombie; hit"});
      SAME(field.unless(contains(field.answers, "Zombie dies")), "");
    }};

const Test second_zombie{
    "who has killed one of two zombies goes to the other, and not for what the first has left", [] {
      Game game(GameOptions{
          .game = "tarnwick",
          .seed = 5,
          .settings = {{"mg_name", "flat"}, {"mg_flags", "nodecorations"}, {"mobs_spawn", "false"}},
      });
      Person anna(game);
      // The first zombie dies two nodes to the north and what it leaves lies there. The second
      // comes eight nodes to the south, so the remains are nearer than it is.
      type_lines(anna,
          {"join anna", "go 0 0", "clock 0", "wait 1", "give kyr_tools:sword_diamond", "/summon mobs_yrm:zombie 0,9,2",
              "3 hit zombie", "/summon mobs_yrm:zombie 0,9,-8", "wait 0.5 0.1"});
      const std::string told = anna.line("walk zombie");
      SAME(contains(told, "aims at Zombie") ? "" : told, "");
    }};

const Test attacked{
    "who is bitten at long work looks up from it, and doesn't dig on until they die", [] {
      Afield field({"mobs_yrm:zombie", "kyr_core:obsidian", "kyr_tools:pick_iron"});
      // Slot 4 is the first after the three things that were given and is empty, so the obsidian
      // takes the bare hand very long, and the zombie has time to bite.
      field.types({"clock 0.9", "place zombie 129 18 24", "place obsidian 129 18 23", "slot 4", "dig obsidian"});
      // The wound has to stop a large dig just as well, even with the right tool: five by two by
      // five nodes. Both answers have to say what was left undone or has to wait.
      field.types({"slot pick", "dig 127 16 19 131 17 23"});
      CHECK(field.anna.hand().player().health() > 10);
      CHECK(contains(field.answers, "left: ") && contains(field.answers, "has to wait: you are stopped by a wound"));
    }};

const Test wheat{
    "harvesting and sowing twenty wheat takes four lines", [] {
      Afield field({});
      // Five by four makes the twenty fields, ripe wheat on wet soil.
      for (int x = 127; x <= 131; ++x)
        for (int z = 22; z <= 25; ++z) {
          set_node({x, 17, z}, {"kyr_farming:soil_wet"});
          set_node({x, 18, z}, {"kyr_farming:wheat"});
        }
      // The seeds lie scattered after the harvest, so they are walked to in several rounds before
      // going back to where the whole field is in reach.
      field.types({"dig 127 18 22 131 18 25", "9 walk seeds", "walk 129 21", "place seeds 127 18 22 131 18 25"});
      SAME(field.unless(count_nodes({127, 18, 22}, {131, 18, 25}, {"kyr_farming:wheat_1"}) == 20), "");
    }};

const Test held_button{
    "who still holds the placing key builds where they say, and reads what is too high", [] {
      Afield field({"kyr_core:cobble 9"});
      // The key is still down from the line before when the column of five is asked for. Heights
      // 18 to 20 can be reached, which takes 9 - 6 = 3 stones, and 21 is the first that can't.
      field.types({"keys place", "slot cobblestone; place 129 18 23 129 22 23"});
      SAME(field.unless(field.carried("kyr_core:cobble") == 6), "");
      SAME(contains(field.answers, "(129,21,23) can't be reached from here") ? "" : field.answers, "");
    }};

const Test hut{
    "a hut of five by five with a roof and a door takes ten lines", [] {
      Afield field({"kyr_core:wood 64", "kyr_doors:wooden_door"});
      // They stand inside, at z 21, and build round themselves. The doorway is dug from the
      // finished front, so the door comes last.
      field.types({"place planks 127 18 19 131 20 19", "place 127 18 23 131 20 23", "place 127 18 20 127 20 22",
          "place 131 18 20 131 20 22", "place 128 20 20 130 20 22", "dig 129 18 19 129 19 19", "place door 129 18 19"});
      const int planks = count_nodes({127, 18, 19}, {131, 20, 23}, {"kyr_core:wood"});
      // Front and back have 15 each and the two sides 9 each, which makes 48. The roof adds 9, and
      // the doorway takes 2 away.
      SAME(field.unless(planks == 48 + 9 - 2 && node_name({129, 18, 19}) == "kyr_doors:wooden_door_b_1"), "");
    }};

const Test way_home{
    "who is shut in a cave and places the blocks of which they read comes home", [] {
      Game game(GameOptions{.game = "tarnwick", .seed = 5, .settings = {{"kyr_disabled_structures", ""}}});
      Person anna(game);
      // They go to the goal first and wait there, and only then into the cave, from which the way
      // home has to be found.
      type_lines(anna, {"join anna", "go 0 0", "wait 8", "go -47 -21 58", "wait 1", "give \"kyr_core:cobble 9\""});
      // An answer may ask for the same line again before it goes on. That is done once here, so
      // that the loop below sees only the result of the walk.
      const auto walk_home = [&] {
        const std::string told = anna.line("walk 0 0");
        return contains(told, "type it again") ? anna.line("walk 0 0") : told;
      };
      std::string told = walk_home();
      // As long as the answer names a place before the goal where they are stuck, they build a
      // short pillar under themselves and try again, three times at most.
      for (int i = 0; i < 3 && contains(told, "before it, at"); ++i) {
        anna.line("slot cobblestone; turn down 90; keys jump place; wait 1.6; keys");
        told = walk_home();
      }
      CHECK(contains(told, "at (0,2.5,0)"));
    }};

const Test nether{
    "walks through the Nether end before its dangers", [] {
      Afield field({});
      // Half way between floor and ceiling of the Nether, where there is open space with ledges
      // and lava.
      const double middle = (kyr_vars::vars().mg_nether_min + kyr_vars::vars().mg_nether_max) / 2;
      for (int x = 0; x < 5; ++x) {
        // Five starts, 60 nodes apart, from x 0 to 240. The four walks of each go on from where
        // the last one ended, so they lead through different land.
        field.anna.hand().go(place_to_stand({x * 60.0, middle, 0}, 60));
        for (const char* way : {"north", "east", "south", "west"}) field.types({cat("turn ", way).c_str(), "walk 12"});
      }
      // Checked only once at the end, after twenty walks. unless() prints them all when any health
      // is missing.
      SAME(field.unless(field.anna.hand().player().health() == 20), "");
    }};

}  // namespace
}  // namespace tarnwick
