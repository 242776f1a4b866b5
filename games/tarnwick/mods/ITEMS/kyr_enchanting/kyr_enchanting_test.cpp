/*
 * Checks the enchanting rules inside a running game: tool values, digging, who may carry what,
 * combining, random offers and the chat commands. Each test starts its own Game, builds stacks
 * with the helper with() or the module's functions, and compares them as short texts or as whole
 * capabilities. Several tests are tables of rows, in which one loop runs the same call on each row
 * and compares the answer with the last column. A new case there is mostly a new row, but its text
 * has to follow the format that the loop puts together.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_autogroup/kyr_autogroup.h"
#include "kyr_enchanting/kyr_enchanting.h"

namespace tarnwick::kyr_enchanting {
namespace {

// The first entry of the group decides, and a group that the item doesn't have counts as 0, so a
// missing bonus shows up in the compared text as 0.
double damage(const ItemStack& stack, Name group) {
  for (const DamageGroup& each : stack.tool_caps().damage)
    if (each.name == group) return each.amount;
  return 0;
}
// Gives "name: id level, id level". The parts are sorted so that the text doesn't depend on the
// order in which get_enchantments yields them. Even without enchantments it holds the name and ":
// ", so it is never empty.
std::string carried(const ItemStack& stack) {
  std::vector<std::string> all;
  for (const auto& [id, level] : get_enchantments(stack)) all.push_back(cat(id, " ", level));
  std::ranges::sort(all);
  return cat(stack.name, ": ", join(all, ", "));
}
// Takes the stack by value, so the caller's own stack stays as it was. The stack first becomes its
// enchanted twin and then gets the enchantments, the same order as when a player takes an offer at
// the table. No rule is asked here, which lets tests build a sharpness of 7.
ItemStack with(ItemStack stack, const Enchantments& enchantments) {
  set_enchanted_itemstring(stack);
  set_enchantments(stack, enchantments);
  return stack;
}

const Test twins{
    "an enchanted item is its purple twin, and hits as its enchantments say", [] {
      Game game("tarnwick");
      // Wear of 500 goes in at the start, so that the check further down can tell whether it
      // outlives the change to the enchanted name.
      ItemStack sword = enchant(enchant(ItemStack("kyr_tools:sword_diamond", 1, 500), "sharpness", 5), "unbreaking", 2);
      SAME(carried(sword), "kyr_tools:sword_diamond_enchanted: sharpness 5, unbreaking 2");
      CHECK(sword.wear == 500 &&
            item_def(sword.name).inventory_image.str() == "default_tool_diamondsword.png^[colorize:purple:50");
      // Setting the same enchantments again must not pile up their effects. Sharpness 5 makes 7
      // into 9.5 and unbreaking 2 makes 1562 uses into 1562 * 3 = 4686; a second helping on top of
      // the first would change both numbers.
      for (int i = 0; i < 3; ++i) {
        SAME(cat(damage(sword, "fleshy"), " ", sword.tool_caps().punch_uses), "9.5 4686");
        set_enchantments(sword, get_enchantments(sword));
      }
      // set_enchantments replaces the whole set. Sharpness and unbreaking are gone, so the damage
      // is back at 7 and the uses at 1562, and smite brings 2.5 against the undead alone.
      set_enchantments(sword, {{"smite", 1}});
      SAME(cat(damage(sword, "fleshy"), " ", damage(sword, "undead"), " ", sword.tool_caps().punch_uses), "7 2.5 1562");
      CHECK(get_enchanted_itemstring("kyr_tools:shears") == "kyr_tools:shears_enchanted" &&
            get_enchanted_itemstring("kyr_core:stick").empty());

      // Text that can't be read back as a table counts as no enchantments at all, and a single
      // lookup then gives level 0.
      sword.meta().set("kyr_enchanting:enchantments", "return {");
      CHECK(get_enchantments(sword).empty() && get_enchantment(sword, "smite") == 0);
    }};

const Test digging{
    "efficiency digs faster, unbreaking lasts longer, also once it is in use", [] {
      Game game("tarnwick");
      const Name pick = "kyr_tools:pick_diamond";
      // Takes the groups that kyr_autogroup gives for the efficiency, multiplies their uses by
      // times and expects the stack to have just these. As should begins as a copy of the stack's
      // own capabilities, only the groups can make the two differ.
      const auto same_groups = [&](const ItemStack& stack, int efficiency, int times) {
        List<DigGroup> expected = kyr_autogroup::get_groupcaps(pick, efficiency);
        ToolCaps is = stack.tool_caps(), should = is;
        std::vector<DigGroup> groups(expected.begin(), expected.end());
        for (DigGroup& group : groups) group.uses *= times;
        should.groups = groups;
        return is == should;
      };
      CHECK(same_groups(with(pick, {{"efficiency", 3}}), 3, 1));
      // Unbreaking multiplies the uses by its level plus one: level 2 gives 3 times as many, level
      // 1 in the next check gives 2 times. Efficiency is in the expected groups already.
      CHECK(same_groups(with(pick, {{"efficiency", 3}, {"unbreaking", 2}}), 3, 3));
      CHECK(same_groups(with(pick, {{"unbreaking", 1}}), 0, 2));
      // Fortune changes neither speed nor uses, so no hash of the digging groups is stored with
      // the item.
      CHECK(with(pick, {{"fortune", 1}}).meta().text("groupcaps_hash").empty());

      Hand anna(game, "anna");
      // Makes a pick whose stored capabilities are gone and whose hash doesn't match. Digging with
      // it has to bring the right groups back.
      ItemStack stale = with(pick, {{"unbreaking", 1}});
      stale.set_tool_caps(nullptr);
      stale.meta().set("groupcaps_hash", "old");
      force_node({2, 9, 0});
      set_node({2, 9, 0}, {"kyr_core:stone"});
      anna.holds(stale).aim({2, 9, 0}).dig();
      const ItemStack used = anna.player().wielded();
      // The wear shows that the pick was really used for the dig; without it a dig that never
      // happened could pass unnoticed. The stack is read from the hand again, because stale is
      // only the test's own copy.
      CHECK(used.wear > 0 && same_groups(used, 0, 2));
    }};

const Test rules{
    "who can carry what", [] {
      Game game("tarnwick");
      // The answer is the error, a space, the extra text and " primary" where that is set. A lone
      // " " therefore means allowed but not primary, and "  primary" with two spaces means allowed
      // and primary.
      struct Row {
        ItemStack stack;
        Name id;
        std::optional<int> level;
        const char* answer;
      };
      // The sword and the book both carry smite, which shows where they differ: sharpness is
      // refused on the sword as incompatible, but allowed on the book. Smite itself is refused on
      // both, as they have it already.
      const ItemStack sword = "kyr_tools:sword_iron", enchanted_sword = with(sword, {{"smite", 1}}),
                      bound = with(enchanted_book, {{"smite", 2}});
      // Some rows also fix the order of the checks: frost_walker without a level is answered with
      // the item and not with the level, so the item is looked at first. A level of -1 is invalid,
      // while 0 is a number that is too small.
      for (const Row& row :
          {Row{sword, "warmth", 1, "enchantment invalid "}, Row{{}, "sharpness", 1, "item missing "},
              Row{sword, "frost_walker", {}, "item not supported "},
              Row{"kyr_core:stick", "sharpness", 1, "item not supported "},
              Row{sword, "sharpness", {}, "level invalid "}, Row{sword, "sharpness", -1, "level invalid "},
              Row{sword, "sharpness", 6, "level too high 5"}, Row{sword, "sharpness", 0, "level too small 1"},
              Row{enchanted_sword, "smite", 2, "incompatible Smite I"},
              Row{enchanted_sword, "sharpness", 2, "incompatible Smite I"},
              Row{bound, "smite", 1, "incompatible Smite II"}, Row{bound, "sharpness", 5, "  primary"},
              Row{bound, "mending", 1, " "}, Row{sword, "sharpness", 5, "  primary"},
              Row{"kyr_tools:axe_iron", "sharpness", 1, " "}, Row{sword, "mending", 1, " "},
              Row{"kyr_tools:shears", "silk_touch", 1, " "}}) {
        const Check check = can_enchant(row.stack, row.id, row.level);
        SAME(cat(check.error, " ", plain_text(check.extra), check.primary ? " primary" : ""), row.answer);
      }
      // Sharpness shows its level as a Roman numeral, silk touch shows its name alone.
      SAME(cat(plain_text(get_enchantment_description("sharpness", 4)), ", ",
               plain_text(get_enchantment_description("silk_touch", 1))),
          "Sharpness IV, Silk Touch");
    }};

const Test combining{
    "enchantments pass from the second item to the first, as far as they fit", [] {
      Game game("tarnwick");
      const Name sword = "kyr_tools:sword_iron", pick = "kyr_tools:pick_iron";
      struct Row {
        ItemStack first, second;
        const char* result;
      };
      // In the first row two times sharpness 3 make 4, looting moves over, smite gives way to the
      // sharpness that is there, and fortune doesn't fit a sword. The rows with "" are those where
      // nothing would change, such as 5 with 5, 2 with 1, or 7 with 7, and the one where sword and
      // pick are different items.
      for (const Row& row :
          {Row{with(sword, {{"sharpness", 3}}),
               with(enchanted_book, {{"sharpness", 3}, {"smite", 2}, {"looting", 1}, {"fortune", 1}}),
               "kyr_tools:sword_iron_enchanted: looting 1, sharpness 4"},
              Row{with(sword, {{"sharpness", 5}}), with(sword, {{"sharpness", 5}}), ""},
              Row{with(sword, {{"sharpness", 2}}), with(sword, {{"sharpness", 1}}), ""},
              Row{with(sword, {{"sharpness", 7}}), with(sword, {{"sharpness", 7}}), ""},
              Row{sword, with(pick, {{"unbreaking", 1}}), ""},
              Row{sword, with(sword, {{"sharpness", 2}}), "kyr_tools:sword_iron_enchanted: sharpness 2"},
              Row{with(enchanted_book, {{"smite", 1}}), with(enchanted_book, {{"sharpness", 1}, {"mending", 1}}),
                  "kyr_enchanting:book_enchanted: mending 1, smite 1"}}) {
        ItemStack stack = row.first;
        // An empty result stands for a refusal, after which the first stack must be as it was. If
        // combine succeeds where "" is expected, the comparison fails, since carried never gives
        // an empty text.
        if (combine(stack, row.second)) SAME(carried(stack), row.result);
        else CHECK(!*row.result && stack == row.first);
      }
    }};

const Test chance{
    "the table gives only what an item is made for, and each level only from its strength on", [] {
      Game game("tarnwick");
      // The fixed seed makes each run draw the same, so the exact lists below can be compared.
      Random random(3);
      // Sets drop the repeats and keep their entries in order, which is why the expected lists are
      // alphabetical.
      std::set<std::string> on_swords, at_first_strength, treasures;
      for (int i = 0; i < 2000; ++i) {
        if (const auto found = generate_random_enchantments("kyr_tools:sword_iron", 30, {.random = &random}))
          for (const auto& [id, level] : found->enchantments) on_swords.insert(id.str());
        // With the least possible bonus the strength is 2 here, give or take.
        if (const auto found = generate_random_enchantments("kyr_tools:sword_stone", 0.4, {.random = &random}))
          for (const auto& [id, level] : found->enchantments) at_first_strength.insert(cat(id, " ", level));
        // Unlike the draw for the table, this one can also give curse_of_vanishing. Mending is
        // named as excluded and must be absent from the result.
        const ItemStack lucky = enchant_uniform_randomly("kyr_tools:sword_iron", {"mending"}, &random);
        for (const auto& [id, level] : get_enchantments(lucky)) treasures.insert(id.str());
      }
      SAME(join({on_swords.begin(), on_swords.end()}, " "),
          "bane_of_arthropods fire_aspect knockback looting sharpness smite unbreaking");
      SAME(join({at_first_strength.begin(), at_first_strength.end()}, " "), "sharpness 1");
      SAME(join({treasures.begin(), treasures.end()}, " "),
          "bane_of_arthropods curse_of_vanishing fire_aspect knockback looting sharpness smite unbreaking");
      // Shears can take silk touch, as the rules test shows, but a random draw offers them
      // nothing. An item that is enchanted already gets nothing either, unless the caller asks to
      // ignore that.
      CHECK(!generate_random_enchantments("kyr_tools:shears", 30) &&
            !generate_random_enchantments("kyr_tools:sword_iron_enchanted", 30));
      const Chance many{
          .treasure = true,
          .no_reduced_bonus_chance = true,
          .ignore_already_enchanted = true,
          .random = &random,
      };
      CHECK(get_enchantments(enchant_randomly(enchanted_book, 30, many)).size() > 1);
    }};

const Test commands{
    "/enchant keeps to the rules, /forceenchant only to what is possible", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      set_privileges("anna", {"give", "interact"});
      // The answer is what the command says, followed by the enchantments if the held item
      // changed.
      struct Row {
        ItemStack held;
        const char *line, *answer;
      };
      const ItemStack sword = "kyr_tools:sword_iron", smiter = with(sword, {{"smite", 1}});
      // For /enchant the item is checked before the level: "frost_walker x" on a sword is refused
      // because of the sword. /forceenchant doesn't mind the sword and so gets as far as the "x".
      // It also goes beyond the highest level and lets sharpness stand beside smite.
      for (const Row& row :
          {
              Row{sword, "/enchant anna", "Usage: /enchant <player> <enchantment> [<level>]"},
              Row{sword, "/enchant berta sharpness", "Player 'berta' cannot be found."},
              Row{sword, "/enchant anna warmth", "There is no such enchantment 'warmth'."},
              Row{{}, "/enchant anna sharpness", "The target doesn't hold an item."},
              Row{sword, "/enchant anna frost_walker x", "The selected enchantment can't be added to the target item."},
              Row{sword, "/enchant anna sharpness 2.5", "'2.5' is not a valid number"},
              Row{sword, "/enchant anna sharpness 7",
                  "The number you have entered (7) is too big, it must be at most 5."},
              Row{sword, "/enchant anna sharpness 0",
                  "The number you have entered (0) is too small, it must be at least 1."},
              Row{smiter, "/enchant anna sharpness 2", "Sharpness II can't be combined with Smite I."},
              Row{sword, "/enchant anna  sharpness", "Enchanting succeded. sharpness 1"},
              Row{"kyr_core:stick", "/forceenchant anna sharpness", "The target item is not enchantable."},
              Row{sword, "/forceenchant anna frost_walker x", "'x' is not a valid number."},
              Row{smiter, "/forceenchant anna sharpness 9", "Enchanting succeded. sharpness 9, smite 1"},
          }) {
        const ItemStack before = anna.holds(row.held).player().wielded();
        const std::string answer = plain_text(anna.say(row.line));
        const ItemStack after = anna.player().wielded();
        // Cuts the name and its colon off the text of carried but keeps the space, so "Enchanting
        // succeded." and " sharpness 1" join to one line. A refused command that altered the item
        // all the same would get this tail too, and fail.
        SAME(after == before ? answer : cat(answer, carried(after).substr(after.name.str().size() + 1)), row.answer);
      }
      // Of ten books one is enchanted and stays in the hand, and the other nine go to the main
      // inventory. The 35 characters cover name, count 1, wear 0 and the brace where the metadata
      // begins.
      anna.holds("kyr_books:book 10").say("/enchant anna sharpness");
      SAME(anna.player().wielded().to_text().substr(0, 35), "kyr_enchanting:book_enchanted 1 0 {");
      CHECK(anna.player().inventory().contains("main", "kyr_books:book 9"));
    }};

}  // namespace
}  // namespace tarnwick::kyr_enchanting
