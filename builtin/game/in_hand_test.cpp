// Whatever players hold and use is neither doubled nor lost, in every game.
#include "engine/module_api.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "engine/terminal/person.h"

namespace builtin {
namespace {

using namespace engine;

// Clicks with the items of each game, and tries the give commands, on a small floor in otherwise
// empty land. begin() resets the floor, the objects and Ann's lists and hands her a stack; after
// the click, belongings() tells what became of the items and look() what became of the nodes and
// other objects. A test needs begin() before each try, or traces of the last one would be counted.
constexpr Pos spot{0, 60, 0};
constexpr int around = 4;
constexpr double near = 30, healthy = 20;

// Visits 9 by 7 by 9 nodes around the spot. The flag is true for the two lowest layers, y = 58 and
// 59, so the spot itself is the first node above the floor.
template <class F> void for_each_node(F f) {
  for (int x = -around; x <= around; ++x)
    for (int y = -2; y <= around; ++y)
      for (int z = -around; z <= around; ++z) f(spot + Pos{x, y, z}, y < 0);
}

// What somebody has, and what lies around; not what the hand itself is.
std::vector<ItemStack> belongings(Player player) {
  std::vector<ItemStack> all;
  for (const Name list : std::vector(player.inventory().lists()))
    if (list != "hand")
      for (const ItemStack& stack : player.inventory().list(list)) all.push_back(stack);
  // Dropped items count as kept while they lie within 30 of the spot. Objects without an item text
  // are left to look().
  for (const Object object : objects_near(Vec(spot), near))
    if (const std::string* lying = object[item_entity::itemstring]) all.push_back(ItemStack(*lying));
  std::erase_if(all, [](const ItemStack& stack) { return stack.empty(); });
  return all;
}

// Ann on a floor in the empty air, with nothing but these.
void begin(Hand& ann, const ItemStack& held) {
  for_each_node([](Pos pos, bool is_floor) { set_node(pos, {is_floor ? resolve("mapgen_stone") : Name("air")}); });
  for (Object object : objects_near(Vec(spot), near))
    if (!object.is_player()) object.remove();
  ann.go({1, 59.5, 1});
  // The test of use takes any health below this as a sign that the item had an effect, so each try
  // must start from the same value.
  ann.player().set_health(healthy);
  for (const Name list : std::vector(ann.player().inventory().lists()))
    if (list != "hand") ann.player().inventory().set_list(list, {});
  ann.slot(1).holds(held);
}

// The nodes, and whoever is there.
std::string look() {
  std::string all;
  for_each_node([&](Pos pos, bool) { all += cat(node_name(pos), int{get_node(pos).byte}, " "); });
  // Lying items are left out because belongings() counts them; if they showed here, a dropped item
  // would pass for a change that excuses a loss.
  for (const Object object : objects_near(Vec(spot), near))
    if (!object[item_entity::itemstring]) all += cat(object.entity_name(), " ");
  return all;
}

// Goes by the start of a group's name, whatever its value. Food may be eaten at full health and
// leave no other trace, so its loss needs this excuse.
bool is_food(const ItemDef& def) {
  return std::ranges::any_of(def.groups, [](const Group& group) { return group.name.starts_with("food"); });
}

const Test given{
    "of what is given, all that doesn't fit lies there, and whoever gave it is told", [] {
      for (const char* name : {"tarnwick", "brenmoor", "lumquist"}) {
        Game game({.game = name, .settings = {{"mg_name", "singlenode"}, {"active_block_range", "1"}}});
        Hand ann(game, "ann");
        begin(ann, {});
        const std::string stone = resolve("mapgen_stone").str();
        Inventory& pockets = ann.player().inventory();
        // Slots count from 1. With a foreign item in each, the stone finds neither an empty slot
        // nor a stack to join.
        for (int slot = 1; slot <= pockets.size("main"); ++slot) pockets.set("main", slot, "unknown:thing");
        CHECK(contains(ann.say(cat("/give ann ", stone, " 200")), "What finds no room lies on the ground."));
        int count = 0;
        // Sums over stacks, as 200 may lie there in several.
        for (const ItemStack& stack : belongings(ann.player())) count += stack.name == stone ? stack.count : 0;
        SAME(cat(name, " ", count), cat(name, " 200"));
      }
    }};

const Test named{
    "one gives things by the names that players read, and learns which one is meant when several fit", [] {
      const struct {
        const char *game, *line, *answer;
      } rows[] = {
          {"tarnwick", "/give ann diamond", "ann got Diamond."},
          {"tarnwick", "/give ann 5 torches", "ann got 5 Torch."},
          {"tarnwick", "give saddle", "got Saddle (kyr_mobitems:saddle)"},
          {"tarnwick", "/give ann iron boots 0", "There is no item \"iron boots 0\"."},
          {"brenmoor", "give diamond 3", "got 3 Diamond (default:diamond)"},
          {"brenmoor", "/give ann pickaxe", "Several items are called \"pickaxe\": "},
      };
      for (const auto& row : rows) {
        Game game({.game = row.game, .settings = {{"mg_name", "singlenode"}, {"active_block_range", "1"}}});
        Person ann(game);
        ann.line("join ann");
        const std::string answer = ann.line(row.line);
        // Compares only the expected part, but on failure shows the whole answer.
        SAME(contains(answer, row.answer) ? row.answer : answer, row.answer);
      }
    }};

const Test held{
    "what players use is neither doubled nor lost", [] {
      int count = 0;
      const auto check = [&](Hand& ann, const ItemDef& def, const char* how, void (Hand::*click)()) {
        // Three where they stack, one for a tool that doesn't: with more than one, both a loss and
        // a doubling show in the count.
        const ItemStack stack(def.name, std::min(3, ItemStack(def.name).stack_max()));
        begin(ann, stack);
        const std::string before = look();
        static_cast<void>(refuses([&] { ann.aim(spot.below(), {0, 1, 0}); }));
        static_cast<void>(refuses([&] { (ann.*click)(); }));
        ann.close();
        ++count;
        int left = 0, others = 0;
        for (const ItemStack& one : belongings(ann.player())) (one.name == def.name ? left : others) += one.count;
        const bool is_eaten = is_food(def) || ann.player().health() < healthy;
        const bool did_something = others > 0 || is_eaten || look() != before;
        // Having as many as before is right even if nothing happened, and having more never is.
        // Fewer need a reason: of 3 blocks, 2 left is right if one now stands in the land, but
        // with no change, no other item and nothing eaten it is reported as "2 of 3".
        const bool is_right = left == stack.count || (left < stack.count && did_something);
        SAME(cat(def.name, how, is_right ? "" : cat(left, " of ", stack.count)), cat(def.name, how));
      };
      for (const char* name : {"tarnwick", "brenmoor", "lumquist"}) {
        Game game({
            .game = name,
            .settings = {{"mg_name", "singlenode"}, {"active_block_range", "2"}, {"time_speed", "0"}},
        });
        Hand ann(game, "ann");
        for (const ItemDef* def : all_items()) {
          if (def->name.empty() || def->groups["not_in_creative_inventory"]) continue;
          check(ann, *def, " placed: ", &Hand::place);
          check(ann, *def, " used: ", &Hand::use);
        }
      }
      // Each item is checked twice, so this asks for more than 1000 items over the three games and
      // fails if the loops skip too much.
      CHECK(count > 2000);
    }};

const Test opened{
    "whatever is in the hand, a click opens a chest", [] {
      struct Case {
        const char *game, *chest;
      };
      for (const auto& [name, chest] : {Case{"tarnwick", "kyr_chests:chest"}, Case{"brenmoor", "default:chest"}}) {
        Game game({.game = name, .settings = {{"mg_name", "singlenode"}, {"active_block_range", "1"}}});
        Hand ann(game, "ann");
        std::string shut;
        for (const ItemDef* def : all_items()) {
          if (def->name.empty() || def->groups["not_in_creative_inventory"]) continue;
          begin(ann, def->name);
          // begin() has just cleared the spot, so each item meets a new chest.
          set_node(spot, {chest});
          ann.aim(spot, {0, 1, 0}).place();
          ann.wait(0.3);  // a lid takes its time
          const bool turns_it = def->name == "screwdriver:screwdriver";
          // Gathers the names, so that one failure lists all items that kept the chest shut.
          if (ann.form_name().empty() && !turns_it) shut += cat(" ", def->name);
          // A form left open would make the next item pass without opening anything.
          ann.close();
        }
        SAME(shut, "");
      }
    }};

}  // namespace
}  // namespace builtin
