// What holds for everything that players can place, use or meet, in every game: its form is left in every way there is,
// and what lies in it comes out when it is dug.
#include <map>
#include <set>
#include "engine/client/form_parse.h"
#include "engine/client/records.h"
#include "engine/module_api.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"

namespace builtin {
namespace {

using namespace engine;

// Puts things at one fixed spot, or into the player's hand, acts on them as a player would, and
// compares texts that describe the outcome. in_every_game starts three games in turn and hands
// each test a player; tidy then rebuilds the floor around the spot, and put_there, take_into_hand
// or bring_creature sets the scene. Helpers that return false mean that the case doesn't apply,
// and the tests skip it; a minimum count at the end of most tests catches too many skips. The
// trials share the spot, so each has to begin with a fresh scene.
constexpr Pos spot{0, 60, 0}, beside{1, 59, 1}, pushed_to{1, 60, 0};
// Seconds between leaving a form and looking at the node again. A container that has another node
// name while it is open must have its old one back by then.
constexpr double until_lids_shut = 1.5;
constexpr Name only_for_hoppers = "kyr_composters:composter";  // what they bring is compost at once
constexpr const char* probe = "mapgen_stone";

constexpr struct {
  const char* how;
  void (*leave)(Hand&);
} leavings[] = {
    {"escape", [](Hand& hand) { hand.close(); }},
    {"a click at the world", [](Hand& hand) { hand.aim(beside).hit(); }},
    {"another form",
        [](Hand& hand) {
          // The second form takes the place of the first and is then closed itself. Ends are
          // counted by form name, so the end of "another" isn't mistaken for one of the first.
          show_form(hand.player(), "another", "size[1,1]");
          hand.close();
        }},
    {"death",
        [](Hand& hand) {
          hand.player().set_health(0);
          hand.wait(0.1);
          // Brings the player back to life, since the same hand goes on to the next way.
          hand.press("respawn");
        }},
    {"leaving the game",
        [](Hand& hand) {
          hand.leave();
          // Joins again under the same name, so that the lists can be compared and the next way
          // has a player.
          hand.join("ann");
        }},
};

// What a form belongs to is taken away, or its player is.
constexpr struct {
  const char* how;
  void (*lose)(Hand&);
} losses[] = {
    {"its thing is gone",
        [](Hand& hand) {
          remove_node(spot);
          for (Object object : objects_near(Vec(spot), 2))
            if (!object.is_player()) object.remove();
          // Goes from slot 1 to 2 or from 2 to 1, so that a form belonging to the held item loses
          // it too. Removing the node and the creatures wouldn't touch that one.
          hand.slot(3 - hand.player().wield_slot());
        }},
    {"its player is elsewhere",
        [](Hand& hand) {
          // 40 nodes from the spot, on the x axis.
          hand.go({40, 59.5, 0});
          hand.slot(3 - hand.player().wield_slot());
        }},
    {"its player may touch nothing",
        [](Hand& hand) {
          const std::string name = hand.player().name();
          const Privileges all = privileges_of(name);
          set_privileges(name, {});
          // Given back with no wait between, so the form has to close because of the loss itself,
          // and stay closed. The next item also needs a player who may place things.
          set_privileges(name, all);
        }},
};

// How often each form has ended, by its name. The callback added in in_every_game counts up, and
// leave_in_every_way clears the counts just before the form is left.
struct Heard {
  std::map<std::string, int> ends;
};
PerGame<Heard> heard;

// The list "hand" says what the bare hand can do.
void empty_pockets(Player player) {
  Inventory& own = player.inventory();
  for (const Name list : own.lists())
    if (list != "hand") own.set_list(list, {});
}

// A floor in the empty air, and Ann on it with nothing in her hands.
void tidy(Hand& hand) {
  // Solid up to height 59 and air from 60 to 63, so the spot at height 60 rests on the floor.
  // Objects are cleared from a wider box, because drops and creatures can get beyond the floor.
  for (int x = -3; x <= 3; ++x)
    for (int z = -3; z <= 3; ++z)
      for (int y = 57; y <= 63; ++y) set_node({x, y, z}, {y <= 59 ? resolve(probe) : Name("air")});
  for (Object object : objects_in({-9, 50, -9}, {9, 70, 9}))
    if (!object.is_player()) object.remove();
  hand.go({2, 59.5, 0});
  empty_pockets(hand.player());
}

// The lists of the player's own that belong to a form: how large each is, and what lies in it.
std::string other_lists(Player player) {
  std::string all;
  const Inventory& own = player.inventory();
  for (const Name list : own.lists()) {
    // "main" is left out because things taken back from a form may land there. What remains reads
    // like "craft 9; " for an empty list of nine slots, so both a changed size and a leftover
    // thing show up as a difference.
    if (list == "main" || list == "hand" || list == "craftpreview" || list == "enderchest") continue;
    all += cat(list, " ", own.size(list), own.empty(list) ? "; " : " with something in it; ");
  }
  return all;
}

void fill_own_lists(Hand& hand) {
  hand.give(cat(probe, " 9"));
  for (const FormElement& e : visible_form(hand.player())) {
    if (e.type != "list" || e.part(0) != "current_player" || e.part(1) == "main") continue;
    // Moves one piece from the first slot of the main list into the first slot of the form's list.
    // A list may refuse it, as one for results would; then it just stays as it was.
    const auto put = [&] { hand.move("main", 1, e.part(1), 1, 1); };
    static_cast<void>(refuses(put));
  }
}

bool opens_form(Hand& hand) {
  if (refuses([&] { hand.aim(spot).place(); })) return false;
  hand.wait(0.5);
  return !hand.form_name().empty();
}

// By hand, as players place it; false when it can't be.
bool put_there(Hand& hand, Name item) {
  tidy(hand);
  hand.holds(item);
  if (refuses([&] { hand.aim(spot - Pos{0, 1, 0}, {0, 1, 0}).place(); })) return false;
  // Placing may itself open a form. It is closed here so that opens_form sees only what a click on
  // the finished block brings.
  hand.close();
  // Takes away what is left of the stack, so that later counts find only what came out of the
  // block.
  empty_pockets(hand.player());
  hand.wait(0.2);
  return node_name(spot) != "air";
}

bool opens_form_in_hand(Hand& hand) {
  hand.aim_at_nothing();
  // Some items open their form with one button and some with the other. The first that works ends
  // the search, with the form still open.
  for (const auto press : {&Hand::place, &Hand::use}) {
    static_cast<void>(refuses([&] { (hand.*press)(); }));
    hand.wait(0.1);
    if (!hand.form_name().empty()) return true;
  }
  return false;
}

bool opens_form_of_creature(Hand& hand) {
  for (const Object met : objects_near(Vec(spot), 2)) {
    if (met.is_player() || refuses([&] { hand.aim(met).place(); })) continue;
    hand.wait(0.1);
    if (!hand.form_name().empty()) return true;
  }
  return false;
}

// Before each way `prepare` brings about the same, and `open` opens the form. False when there is none.
template <class Prepare, class Open> bool leave_in_every_way(Hand& hand, Name item, Prepare prepare, Open open) {
  // The scene is built anew for each way, since the way before may have changed it. The first
  // round also finds out whether there is a form at all: if not, nothing has been compared yet and
  // the caller counts nothing.
  for (const auto& [how, leave] : leavings) {
    if (!prepare(hand, item)) return false;
    // Taken before the form opens, as opening may swap the node or make lists for the form.
    const std::string before = cat(node_name(spot), "; ", other_lists(hand.player()));
    if (!open(hand)) return false;
    const std::string form = hand.form_name();
    fill_own_lists(hand);
    // Only ends from here on count. The expected text asks for exactly one: 0 means that the end
    // was missed, and 2 that it was told twice.
    heard->ends.clear();
    leave(hand);
    hand.wait(until_lids_shut);
    SAME(cat(item, " left by ", how, ": ", heard->ends[form], " end; ", node_name(spot), "; ",
             other_lists(hand.player())),
        cat(item, " left by ", how, ": 1 end; ", before));
  }
  for (const auto& [how, lose] : losses) {
    // The results of prepare and open aren't looked at here: the loop above has already seen both
    // succeed for this item in each of its ways.
    prepare(hand, item);
    const std::string before = other_lists(hand.player());
    open(hand);
    fill_own_lists(hand);
    lose(hand);
    hand.wait(0.1);
    // Besides having no form on the server's side, the player must have been told that it closes;
    // otherwise it would still be on the screen.
    const bool is_told = contains(join(hand.told(), "|"), "form closes.");
    // The form name should be empty by now. If it isn't, it stands in the text and the comparison
    // fails. The node is left out, as one of the losses removes it.
    SAME(cat(item, ", ", how, ": ", hand.form_name(), is_told ? "closes, " : "", other_lists(hand.player())),
        cat(item, ", ", how, ": closes, ", before));
  }
  return true;
}

bool take_into_hand(Hand& hand, Name item) {
  tidy(hand);
  hand.holds(item);
  return true;
}
bool bring_creature(Hand& hand, Name creature) {
  tidy(hand);
  // False when no such creature could be added, which makes leave_in_every_way give up on it.
  return static_cast<bool>(add_entity(Vec(spot), creature));
}

template <class F> void in_every_game(F f) {
  for (const char* name : {"tarnwick", "brenmoor", "lumquist"}) {
    Game game({
        .game = name,
        .settings = {{"mg_name", "singlenode"}, {"active_block_range", "1"}, {"time_speed", "0"}},
    });
    // Added once in each game, after that game has been made, and counting into the record that
    // belongs to it.
    on_form_closed.add([](Player, const std::string& form) { ++heard->ends[form]; });
    Hand hand(game, "ann");
    f(hand);
  }
}

// What players can have and place, but for what does nothing there.
std::vector<Name> blocks() {
  std::vector<Name> names;
  for (const ItemDef* def : all_items()) {
    // A block with none of these three callbacks is passed over, which keeps plain building blocks
    // out of the slow trials by hand.
    const bool acts = def->on_rightclick || def->on_construct || def->after_place;
    const bool can_be_had = !def->groups["not_in_creative_inventory"];
    if (def->kind == ItemKind::node && acts && can_be_had) names.push_back(def->name);
  }
  return names;
}

const Test forms{
    "whatever form is open ends once, and nothing stays in it, however players leave it", [] {
      int of_blocks = 0, of_items = 0, of_creatures = 0;
      in_every_game([&](Hand& hand) {
        // Each true result adds one. The sums run over the three games together, so a kind that
        // only one of them has is enough for its part of the check below.
        for (const Name item : blocks()) of_blocks += leave_in_every_way(hand, item, put_there, opens_form);
        for (const ItemDef* def : all_items())
          if (def->kind != ItemKind::node && (def->on_use || def->on_secondary_use))
            of_items += leave_in_every_way(hand, def->name, take_into_hand, opens_form_in_hand);
        for (const EntityDef* def : all_entity_defs())
          if (def->on_rightclick)
            of_creatures += leave_in_every_way(hand, def->name, bring_creature, opens_form_of_creature);
      });
      CHECK(of_blocks > 30 && of_items > 3 && of_creatures > 0);
      log_action(of_blocks, " blocks, ", of_items, " items and ", of_creatures, " creatures with forms");
    }};

constexpr const char* mark = "of old times";  // borne by whatever is put into a container

int marks_in(const std::string& text) {
  int count = 0;
  // The search goes on one character after the last find. The mark can't overlap itself, so each
  // one is counted once, also when several lie in the text of a single stack.
  for (auto at = text.find(mark); at != text.npos; at = text.find(mark, at + 1)) ++count;
  return count;
}
int marks_in(const std::vector<ItemStack>& stacks) {
  int count = 0;
  for (const ItemStack& stack : stacks) count += marks_in(stack.to_text());
  return count;
}

ItemStack marked(Name item, int wear = 0) {
  ItemStack stack(item, 1, wear);
  // The mark lies in the metadata, so a thing that comes back with its name but without its
  // metadata counts as lost.
  stack.meta().set("memory", mark);
  return stack;
}

// Something that this list takes, a worn tool if it can be. Nothing: it takes nothing from players.
ItemStack gift_for(Name list, Player player) {
  const auto& allow_put = item_def(node_name(spot)).allow_put;
  // Without an allow_put callback the list is taken to accept anything. With one, a result above 0
  // for the first slot means that it accepts.
  const auto takes = [&](const ItemStack& stack) { return !allow_put || allow_put(spot, list, 1, stack, player) > 0; };
  for (const bool tools : {true, false})
    for (const ItemDef* def : all_items()) {
      // The last condition makes the first round look at tools only and the second at the rest.
      if (def->name.empty() || def->groups["not_in_creative_inventory"] || (def->kind == ItemKind::tool) != tools)
        continue;
      const ItemStack gift = marked(def->name, tools ? 1000 : 0);
      if (takes(gift)) return gift;
    }
  return {};
}

// How many lists were filled.
int fill(Player player) {
  Inventory& inside = inventory(spot);
  int filled = 0;
  // Walks over a copy of the names, so that the loop doesn't depend on the inventory while it is
  // being changed.
  for (const Name list : std::vector(inside.lists())) {
    const ItemStack gift = gift_for(list, player);
    if (gift.empty() || !inside.size(list)) continue;
    // Set directly and not moved by hand; only allow_put has been asked. One gift goes into each
    // list, so the number returned is also the number of marks to be found later.
    inside.set(list, 1, gift);
    ++filled;
  }
  return filled;
}

int marks_inside(Pos pos) {
  int count = 0;
  for (const Name list : std::vector(inventory(pos).lists())) count += marks_in(inventory(pos).list(list));
  return count;
}

// How many gifts lie around, are in somebody's hands, or in a container that was pushed as a whole. Some containers
// carry what lies in them: there it is again where they are placed.
int count_gifts(Hand& hand, Name container) {
  int count = marks_in(hand.stacks("main"));
  ItemStack carrier;
  for (const Object object : objects_near(Vec(spot), 16)) {
    // Null for objects that aren't lying items, such as creatures. These become an empty stack,
    // which adds nothing.
    const std::string* item = object[item_entity::itemstring];
    const ItemStack lying(item ? *item : "");
    // A dropped container with metadata isn't counted by its text, but set aside and placed again
    // below. What counts is whether players get the contents back, not whether they are written
    // down somewhere.
    if (lying.name == container && lying.has_meta()) carrier = lying;
    else count += marks_in(lying.to_text());
  }
  if (has_meta(pushed_to)) count += marks_inside(pushed_to);
  if (carrier.empty()) return count;
  // The old block may still be there in part, and an explosion may have taken the floor, so both
  // are put right before the carrier is placed.
  set_node(spot, {"air"});
  set_node(spot.below(), {resolve(probe)});
  hand.go({2, 59.5, 0});
  hand.holds(carrier).aim(spot - Pos{0, 1, 0}, {0, 1, 0}).place();
  return count + marks_inside(spot);
}

// Two lines are typed into every field, once with each button and once with Enter. Others read them in the chat, and in
// the names of things.
template <class Prepare, class Open> int type_two_lines(Hand& hand, Name item, Prepare prepare, Open open) {
  constexpr const char *typed = "one\n<ann> two", *second = "<ann> two";
  int count = 0;
  // With two buttons there are three rounds: 0 and 1 press one button each, and 2 sends the fields
  // alone, as Enter does. Round 3 is past the end and returns the count.
  for (std::size_t next = 0;; ++next) {
    // Set up again in each round, because pressing a button may close the form, use up things or
    // change the block.
    if (!prepare(hand, item)) return count;
    // A form that gives names to things needs something inside to name.
    if (has_meta(spot)) fill(hand.player());
    if (!open(hand)) return count;
    std::vector<std::pair<std::string, std::string>> fields;
    std::vector<std::string> buttons;
    for (const FormElement& e : visible_form(hand.player())) {
      if (e.type == "field" || e.type == "textarea") fields.emplace_back(e.name, typed);
      if (contains(e.type, "button")) buttons.push_back(e.name);
    }
    // A field without a name has no key under which its text could be sent.
    std::erase_if(fields, [](const auto& field) { return field.first.empty(); });
    if (fields.empty() || next > buttons.size()) return count;
    if (next < buttons.size()) fields.emplace_back(buttons[next], "");
    // Throws away what was said so far, so that the text read below comes from this press.
    static_cast<void>(hand.told());
    static_cast<void>(refuses([&] { hand.press(fields); }));
    hand.wait(0.2);
    std::string read = join(hand.told(), "\n");
    for (const ItemStack& stack : hand.stacks("main")) read += cat("\n", stack.description());
    if (has_meta(spot))
      for (const Name list : std::vector(inventory(spot).lists()))
        for (const ItemStack& stack : inventory(spot).list(list)) read += cat("\n", stack.description());
    hand.close();
    const bool is_split = std::ranges::any_of(split(plain_text(read), "\n"), [&](const std::string& line) {
      // The typed text holds this after a line break. If the break survives, a line begins with it
      // and looks as if ann had said it; kept in one line, it follows "one" and does no such
      // thing.
      return line.starts_with(second);
    });
    SAME(cat(item, is_split ? ": a second line" : ""), item.str());
    ++count;
  }
}

const Test words{
    "what players type into a form stays in its line, wherever others read it", [] {
      int count = 0;
      in_every_game([&](Hand& hand) {
        for (const Name item : blocks()) count += type_two_lines(hand, item, put_there, opens_form);
        for (const ItemDef* def : all_items())
          if (def->kind != ItemKind::node && (def->on_use || def->on_secondary_use))
            count += type_two_lines(hand, def->name, take_into_hand, opens_form_in_hand);
      });
      CHECK(count > 10);
    }};

ItemStack any_pickaxe() {
  // The first in the order of all_items(), so repeated calls in one game give the same tool. The
  // test built_over relies on that when it takes the pickaxe away again.
  for (const ItemDef* def : all_items())
    if (def->kind == ItemKind::tool && def->groups["pickaxe"]) return def->name;
  return {};
}

bool dig_it(Hand& hand) {
  hand.holds(any_pickaxe());
  return !refuses([&] { hand.aim(spot); }) && hand.dig();
}

// With what players blow things up with, lit by hand beside it.
bool blow_it_up(Hand& hand) {
  constexpr struct {
    Name charge, lighter;
  } charges[] = {{"kyr_tnt:tnt", "kyr_fire:flint_and_steel"}, {"tnt:tnt", "default:torch"}};
  constexpr Pos by_side{0, 59, 1}, shelter{14, 60, 0};
  constexpr int longest_fuse = 100;
  if (group(node_name(spot), "falling_node")) return false;  // it falls with what lies in it
  for (const auto& [charge, lighter] : charges) {
    // The first charge that the game has decides: the loop returns after it, whether or not the
    // block went.
    if (!find_item(charge)) continue;
    hand.holds(charge).aim(by_side, {0, 1, 0}).place();
    // The charge stands on the floor node by_side, one node above it, and that is where the
    // lighter is aimed.
    hand.holds(lighter).aim(by_side.above());
    if (lighter == "default:torch") hand.hit();
    else hand.place();
    empty_pockets(hand.player());
    // The floor made by tidy ends at x = 3, so the shelter needs a node of its own to stand on. It
    // is 14 nodes from the spot, out of the way of the blast.
    set_node(shelter.below(), {resolve(probe)});
    hand.go(Vec(shelter));
    const Name there = node_name(spot);
    // Waits at most 100 * 0.1 = 10 seconds, and stops as soon as the block is gone, before its
    // drops have lain about for long.
    for (int i = 0; i < longest_fuse && node_name(spot) == there; ++i) hand.wait(0.1);
    return node_name(spot) != there;
  }
  return false;
}

// The first of these that the game has.
Name known(std::initializer_list<Name> names) {
  for (const Name name : names)
    if (find_item(name)) return name;
  return {};
}

bool wash_it_away(Hand& hand) {
  const Name before = node_name(spot);
  const Name water = known({"kyr_core:water_source", "default:water_source"});
  if (water.empty()) return false;
  // Poured above the block, so that the water comes down on it. Blocks that withstand it still
  // have their name after a second, and the case is skipped.
  set_node(spot.above(), {water});
  hand.wait(1);
  return node_name(spot) != before;
}

// By flames on all sides. It is asked at once, before they reach what has fallen out.
bool burn_it(Hand& hand) {
  constexpr int longest = 300;
  const Name before = node_name(spot), flame = known({"kyr_fire:fire", "fire:basic_flame"});
  if (flame.empty() || group(before, "flammable") <= 0) return false;
  for (int i = 0; i < longest && node_name(spot) == before; ++i) {
    // Lit again in each round, as flames may go out or move on before the block catches fire. The
    // rounds add up to 300 * 0.5 = 150 seconds at most.
    for (const Pos side : {Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}, Pos{0, 0, -1}}) set_node(spot + side, {flame});
    hand.wait(0.5, 0.5);
  }
  return node_name(spot) != before;
}

// By a piston beside it, whose power is placed by hand.
bool push_it(Hand& hand) {
  constexpr Pos piston = spot - Pos{1, 0, 0};
  constexpr std::uint8_t to_east = 3;
  const Name before = node_name(spot), name = known({"corvels_pistons:piston_normal_off"});
  if (name.empty()) return false;
  // The piston stands west of the spot and faces it, so the block moves one node east, to
  // pushed_to. That is where count_gifts looks for a container that was moved with its contents.
  set_node(piston, {name, to_east});
  hand.holds("corvels_torch:redstoneblock").aim(piston, {0, 1, 0}).place();
  empty_pockets(hand.player());
  hand.wait(0.5);
  return node_name(spot) != before;
}

// As all do that build or grow over land.
bool build_over(Pos pos) { return make_room(pos) && set_node(pos, {resolve(probe)}); }

constexpr struct {
  const char* how;
  bool (*remove)(Hand&);  // false: it still stands there
} removals[] = {
    {" dug: ", dig_it},
    {" blown up: ", blow_it_up},
    {" washed away: ", wash_it_away},
    {" burnt: ", burn_it},
    {" pushed: ", push_it},
    {" built over: ", [](Hand&) { return build_over(spot); }},
};

const Test containers{
    "what lies in a container comes out of it whole and once, however it goes", [] {
      int count = 0;
      in_every_game([&](Hand& hand) {
        for (const Name item : blocks()) {
          for (const auto& [how, remove] : removals) {
            // Leaves the loop over the removals: a block that can't be placed or has no metadata
            // won't do better with the next one. A removal that doesn't work on it only skips to
            // the next.
            if (item == only_for_hoppers || !put_there(hand, item) || !has_meta(spot)) break;
            const int filled = fill(hand.player());
            if (!filled) break;
            if (!remove(hand)) continue;
            ++count;
            // Compares marks with filled lists. With three lists filled, 2 would mean that a gift
            // was lost and 4 that one was doubled.
            SAME(values(item, how, count_gifts(hand, item)), values(item, how, filled));
          }
        }
      });
      CHECK(count > 60);
    }};

// By a fall: its ground goes, and whatever it was made of, it falls like sand.
bool let_it_fall(Hand& hand) {
  const Name sand = known({"kyr_core:sand", "default:sand"});
  if (sand.empty()) return false;
  // Only the node changes here; it falls once the ground below it is dug, so the block leaves
  // without having been dug, blown up or pushed itself.
  swap_node(spot, {sand});
  hand.holds(any_pickaxe()).aim(spot.below()).dig_now();
  return true;
}

constexpr struct {
  const char* how;
  bool (*remove)(Hand&);
} ways_to_go[] = {{" dug", dig_it}, {" blown up", blow_it_up}, {" pushed", push_it}, {" fallen", let_it_fall}};

const Test hanging{
    "what stands or hangs on a block comes down when the block goes, however it goes", [] {
      int count = 0;
      in_every_game([&](Hand& hand) {
        std::set<std::string> known_kinds;  // what looks and hangs alike comes down alike
        for (const ItemDef* def : all_items()) {
          if (!def->groups["attached_node"] || def->groups["not_in_creative_inventory"]) continue;
          // One side and the top. Both are clear of the charge, which blow_it_up puts at z = 1,
          // and of the piston at x = -1.
          for (const Pos side : {Pos{0, 0, -1}, Pos{0, 1, 0}}) {
            const std::string kind = cat(def->groups["attached_node"], " ", static_cast<int>(def->draw), " ",
                static_cast<int>(def->byte_kind), " ", side);
            for (const auto& [how, remove] : ways_to_go) {
              if (known_kinds.contains(kind + how)) continue;
              tidy(hand);
              set_node(spot, {resolve(probe)});
              hand.holds(def->name);
              if (refuses([&] { hand.aim(spot, side).place(); })) break;
              hand.close();
              const Pos place = spot + side;
              const Name hung = node_name(place);
              if (hung == "air") break;
              empty_pockets(hand.player());
              if (!remove(hand)) continue;
              hand.wait(0.5);
              // Noted only after the block has really gone. If an item of this kind couldn't be
              // placed or the way failed, the next alike gets its turn.
              known_kinds.insert(kind + how);
              ++count;
              const Node left = get_node(place);
              // It may stay if something else still supports it. Wrong is only the same node in
              // the same place with nothing to hold it.
              const bool hangs_on = left.name == hung && !has_support(place, left);
              SAME(cat(def->name, " on a block ", how, hangs_on ? " stays in the air" : ""),
                  cat(def->name, " on a block ", how));
            }
          }
        }
      });
      CHECK(count > 50);
    }};

// All that there is around the spot.
std::string look_around() {
  std::string all;
  for (int x = -1; x <= 1; ++x)
    for (int z = -1; z <= 1; ++z)
      for (int y = 58; y <= 62; ++y) {
        const Pos pos{x, y, z};
        const Node node = get_node(pos);
        // Name and byte together, so that a mere turn or a change of level also counts as a
        // change.
        all += cat(node.name, " ", int{node.byte}, ", ");
        if (!has_meta(pos)) continue;
        for (const auto& [key, value] : meta(pos).fields()) all += cat(key, "=", value, ", ");
        for (const Name list : std::vector(inventory(pos).lists()))
          for (const ItemStack& stack : inventory(pos).list(list)) all += stack.to_text() + ", ";
      }
  return cat(all, objects_near(Vec(spot), 3).size());
}

const Test twice{
    "placing changes something or costs nothing", [] {
      constexpr Name soils[] = {"mapgen_stone", "kyr_core:dirt_with_grass", "kyr_core:sand",
          "kyr_crimson:warped_nylium", "default:dirt_with_grass", "default:sand"};
      int count = 0;
      in_every_game([&](Hand& hand) {
        for (const ItemDef* def : all_items()) {
          if (def->name.empty() || def->groups["not_in_creative_inventory"]) continue;
          // Tries the soils in turn until the item stands on one, as plants, for example, may need
          // a certain ground. After that the break below leaves the rest out, and the item counts
          // once.
          for (const Name soil : soils) {
            if (!find_item(resolve(soil))) continue;
            tidy(hand);
            set_node(spot.below(), {resolve(soil)});
            hand.holds(cat(def->name, " 9"));
            const auto click = [&] {
              static_cast<void>(refuses([&] {
                // The first click goes to the floor, as the spot is empty. Once something stands
                // there, the same click goes to that thing, as when a player clicks again.
                if (node_name(spot) == "air") hand.aim(spot.below(), {0, 1, 0}).place();
                else hand.aim(spot).place();
              }));
              hand.close();
            };
            click();
            if (node_name(spot) == "air") continue;
            for (int more = 0; more < 2; ++more) {
              const std::string before = look_around();
              const int held = hand.player().wielded().count;
              click();
              // If nine were given and one was placed, 8 are held. A further click that leaves the
              // surroundings as they were must leave 8. Where something did change, any cost is
              // accepted.
              if (look_around() == before)
                SAME(cat(def->name, " ", hand.player().wielded().count), cat(def->name, " ", held));
            }
            ++count;
            break;
          }
        }
      });
      CHECK(count > 1000);
    }};

// What does something to blocks. Not bone meal and compost, which work by chance.
constexpr Name used_on_blocks[] = {"kyr_dye:red", "kyr_dye:black", "kyr_mobitems:glow_ink_sac", "kyr_honey:honeycomb",
    "kyr_potions:glass_bottle", "kyr_potions:water", "kyr_buckets:bucket_water", "kyr_buckets:bucket_empty",
    "kyr_end:ender_eye", "kyr_nether:glowstone", "kyr_fire:fire_charge", "kyr_mobitems:beef", "kyr_jukebox:record_1",
    "kyr_books:written_book", "dye:red", "bucket:bucket_empty", "bucket:bucket_water", "vessels:glass_bottle"};

const Test used_twice{
    "what is used on a block changes something or costs nothing", [] {
      int count = 0;
      in_every_game([&](Hand& hand) {
        for (const Name block : blocks()) {
          if (block == only_for_hoppers) continue;
          for (const Name item : used_on_blocks) {
            if (!find_item(item) || !put_there(hand, block)) continue;
            // As many as fit in one stack, but no more than three: an item that doesn't stack is
            // held once.
            hand.holds(cat(item, " ", std::min(3, ItemStack(item).stack_max())));
            for (int times = 0; times < 3 && !hand.player().wielded().empty(); ++times) {
              const std::string before = look_around();
              const int held = hand.player().wielded().count;
              if (refuses([&] { hand.aim(spot).place(); })) break;
              hand.close();
              ++count;
              const ItemStack left = hand.player().wielded();
              // A different item in the hand means that it was exchanged, as a full bucket for an
              // empty one, and then counts can't be compared. Nor is a cost wrong when the block
              // has changed.
              if (left.name != item || look_around() != before) continue;
              SAME(cat(item, " on ", block, ": ", left.count), cat(item, " on ", block, ": ", held));
            }
          }
        }
      });
      CHECK(count > 3000);
    }};

// Where the nodes are that belong to what has just been placed.
std::vector<Pos> placed_nodes() {
  // tidy has left only air in these two layers, so whatever is found here came with the placing,
  // including the second half of a thing two nodes long or high.
  std::vector<Pos> found;
  for (int x = -1; x <= 1; ++x)
    for (int z = -1; z <= 1; ++z)
      for (int y = 60; y <= 61; ++y)
        if (node_name({x, y, z}) != "air") found.push_back({x, y, z});
  return found;
}

// In the pockets and on the ground.
std::vector<ItemStack> items_left(Hand& hand) {
  std::vector<ItemStack> all = hand.stacks("main");
  for (const Object object : objects_near(Vec(spot), 16))
    if (const std::string* lying = object[item_entity::itemstring]) all.push_back(ItemStack::read(*lying));
  std::erase_if(all, [](const ItemStack& stack) { return stack.empty(); });
  return all;
}
int count_left(Hand& hand) {
  int count = 0;
  for (const ItemStack& stack : items_left(hand)) count += stack.count;
  return count;
}

const Test built_over{
    "what players have placed is there as an item, with all its parts, when something is built over one of them", [] {
      int count = 0;
      in_every_game([&](Hand& hand) {
        for (const ItemDef* def : all_items()) {
          const Name item = def->name;
          if (item.empty() || def->groups["not_in_creative_inventory"] || !put_there(hand, item) || !dig_it(hand))
            continue;
          hand.wait(0.1);
          // The pickaxe may be lying in the main list and would be counted as one of the things
          // that came out.
          hand.player().inventory().remove("main", any_pickaxe());
          // Only things that come back as exactly one of themselves are tested further. The count
          // is asked first, so there is a first stack to look at when its name is read.
          if (count_left(hand) != 1 || items_left(hand)[0].name != item || !put_there(hand, item)) continue;
          // The list of parts is made once, from the placing just above. Inside the loop the thing
          // is placed anew for each part, as the part before has been destroyed.
          for (const Pos part : placed_nodes()) {
            if (!put_there(hand, item)) break;
            const std::size_t others = placed_nodes().size() - 1;
            build_over(part);
            hand.wait(0.1);
            // For a thing of two nodes, others is 1. Afterwards the stone stands in one place, so
            // one node less that one gives 0; if the other half had stayed, it would be 2 - 1 = 1.
            SAME(cat(item, " at ", part, ": ", count_left(hand), " and ", placed_nodes().size() - 1, " of ", others),
                cat(item, " at ", part, ": 1 and 0 of ", others));
            ++count;
          }
        }
      });
      CHECK(count > 800);
    }};

// Ann stands in a tunnel two nodes high, her face to its end.
const Test heads{
    "nobody puts a thing into their own head", [] {
      in_every_game([&](Hand& hand) {
        const Pos head = spot.above();
        std::vector<std::string> held_in;
        for (const ItemDef* def : all_items()) {
          if (def->groups["not_in_creative_inventory"] || (def->kind != ItemKind::node && !def->on_place)) continue;
          tidy(hand);
          // Closes the tunnel above the head and in front of head and feet. A thing placed against
          // the upper front node would have to go where the head is.
          for (const Pos wall : {head.above(), Pos{0, 60, 1}, Pos{0, 61, 1}}) set_node(wall, {resolve(probe)});
          hand.go(Vec{0, 59.5, 0.1}).holds(def->name);
          if (refuses([&] { hand.aim(Pos{0, 61, 1}, {0, 0, -1}).place(); })) continue;
          hand.close();
          // Relative to the middle of the head's node, to be compared with the node's boxes.
          const Vec eye = hand.player().eye_pos() - Vec(head);
          const auto holds = [eye](const Box& b) {
            const bool is_pane = std::min(b.x1 - b.x0, b.z1 - b.z0) < 0.2;  // turns when it stands beside something
            return !is_pane && eye.x > b.x0 && eye.x < b.x1 && eye.y > b.y0 && eye.y < b.y1 && eye.z > b.z0 &&
                   eye.z < b.z1;
          };
          // Things that one can walk through don't shut anybody in, so only solid ones count, and
          // of these only where a box really surrounds the eye; half a block beside it passes.
          const bool is_inside = def_at(head).walkable && std::ranges::any_of(node_boxes(head), holds);
          if (is_inside) held_in.push_back(def->name.str());
        }
        // Compared once per game, so that a failure names all the items found in it together.
        SAME(join(held_in, ", "), "");
      });
    }};

}  // namespace
}  // namespace builtin
