// Lines about what one carries: into the hand, from list to list, away. Things are called by name or by their slots.
#include "engine/terminal/typed.h"
#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <set>
#include "engine/client/hud.h"
#include "engine/client/records.h"
#include "engine/defs/clicked.h"
#include "engine/defs/losses.h"
#include "engine/items/crafting.h"
#include "engine/objects/body.h"
#include "engine/objects/sight.h"
#include "engine/server/play.h"
#include "engine/terminal/alarm.h"
#include "engine/terminal/approach.h"
#include "engine/terminal/building.h"
#include "engine/terminal/called.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/form_lists.h"

namespace engine::typed {
namespace {

struct Slot {
  std::string list;
  int number = 0;
};

// A list may vanish with the node that has it.
std::vector<ItemStack> stacks_of(Player player, const std::string& list) try {
  return stacks_in(player, list);
} catch (const std::runtime_error&) {
  return {};
}

ItemStack stack_in(Player player, const Slot& slot) {
  const std::vector<ItemStack> stacks = stacks_of(player, slot.list);
  const bool is_there = slot.number >= 1 && slot.number <= std::ssize(stacks);
  return is_there ? stacks[static_cast<std::size_t>(slot.number) - 1] : ItemStack();
}

std::vector<Slot> full_slots(Player player, const std::vector<std::string>& lists) {
  std::vector<Slot> slots;
  for (const std::string& list : lists) {
    const std::vector<ItemStack> stacks = stacks_of(player, list);
    for (std::size_t i = 0; i < stacks.size(); ++i)
      if (!stacks[i].empty()) slots.push_back({list, static_cast<int>(i) + 1});
  }
  return slots;
}

// A Block of Iron, for who says "iron".
bool is_made_of(const std::string& wanted, const std::string& title) {
  return contains(title, " of ") && !lower(title).starts_with(lower(wanted));
}

bool are_worn_at_same_place(const ItemStack& a, const ItemStack& b) {
  constexpr Name pieces[] = {"armor_head", "armor_torso", "armor_legs", "armor_feet"};
  return std::ranges::any_of(pieces, [&](Name piece) {
    return !a.empty() && !b.empty() && group(a.name, piece) && group(b.name, piece);
  });
}
// Armour for a place where they wear nothing yet; a pumpkin on the head is none.
bool is_missing_armor(Player player, const ItemStack& piece) {
  const std::vector<ItemStack> worn = stacks_of(player, "armor");
  const auto is_taken = [&](const ItemStack& other) { return are_worn_at_same_place(piece, other); };
  const bool is_armor = are_worn_at_same_place(piece, piece) && !group(piece.name, "non_combat_armor_head");
  return is_armor && std::ranges::none_of(worn, is_taken);
}
bool lacks_armor_in_pocket(Player player) {
  const std::vector<ItemStack> carried = stacks_of(player, "main");
  return std::ranges::any_of(carried, [&](const ItemStack& piece) { return is_missing_armor(player, piece); });
}

// Those stacks that fit best. An iron pickaxe is no iron: who asks for some doesn't want to lose it. Flint and steel is
// both, when there is no flint or steel alone.
// Who puts away what is "golden" means all such things, while a hand takes only what is sure.
enum class Meant : std::uint8_t { what_is_sure, all, what_is_worn };
std::vector<Slot> slots_with(Player player, const std::string& wanted, const std::vector<std::string>& lists,
    Meant meant = Meant::what_is_sure) {
  Fit best = Fit::by_group;
  std::vector<Slot> found, tools;
  for (const Slot& slot : full_slots(player, lists)) {
    const ItemStack stack = stack_in(player, slot);
    if (meant == Meant::what_is_worn && !stack.def().groups["armor"]) continue;
    const std::string title = called(stack.peek(1));
    const std::string own = title.substr(0, std::min(title.find(" ("), title.find(", ")));  // without its state
    const bool is_tool = stack.def().kind == ItemKind::tool, is_both = is_tool && contains(own, " and ");
    Fit by_kind = fit_of_item(wanted, stack.name);
    if (own != called(stack.name)) by_kind = std::min(by_kind, Fit::by_end);  // a banner with a name of its own
    Fit fits = std::max({fit(wanted, title), fit(wanted, own), by_kind});
    if (is_both && fits < Fit::whole) fits = std::min(fits, Fit::by_words);
    if (is_made_of(wanted, own) && fits < Fit::whole) fits = std::min(fits, Fit::by_phrase);
    const bool is_material = is_tool && fits == Fit::by_phrase && meant != Meant::what_is_worn;
    if (is_material) tools.push_back(slot);
    if (fits < best || is_material) continue;
    if (fits > best) found.clear();
    best = fits;
    found.push_back(slot);
  }
  // An "apple fence" is an Apple Wood Fence rather than an Apple Wood Fence Gate.
  const auto words_of_name = [&](const Slot& slot) { return split(called(stack_in(player, slot).name), " ").size(); };
  if (best == Fit::by_words && !found.empty()) {
    const std::size_t fewest = words_of_name(*std::ranges::min_element(found, {}, words_of_name));
    std::erase_if(found, [&](const Slot& slot) { return words_of_name(slot) > fewest; });
  }
  std::ranges::stable_partition(found, [&](const Slot& slot) {  // who makes something of iron means ingots
    return !is_made_of(wanted, called(stack_in(player, slot).name));
  });
  // But "fishing" is a rod: nothing else is called so.
  const auto is_one_kind = [&](const Slot& slot) {
    return stack_in(player, slot).name == stack_in(player, tools.front()).name;
  };
  const auto is_called_so = [&](const ItemDef* item) { return fit(wanted, called(item->name)) >= Fit::by_end; };
  const bool is_beginning =
      meant == Meant::all
          ? found.empty() || best == Fit::by_phrase
          : found.empty() && !tools.empty() && std::ranges::all_of(tools, is_one_kind);
  if (is_beginning && std::ranges::none_of(all_items(), is_called_so))
    found.insert(found.end(), tools.begin(), tools.end());
  return found;
}

// One's own pockets first.
std::vector<std::string> lists_beside(Player player, const std::vector<FormList>& left_out) {
  std::vector<std::string> lists{"main"};
  for (const FormList& list : lists_in_view(player))
    if (list.name != "main") lists.push_back(list.name);
  std::erase_if(lists, [&](const std::string& name) {
    return std::ranges::find(left_out, name, &FormList::name) != left_out.end();
  });
  return lists;
}

// "spruce wood" is a log and no plank, and "apple" neither a golden one nor the planks of its tree, wherever that
// matters.
template <class F>
void leave_out_others(Player player, const std::string& wanted, std::vector<Slot>& found, F matters) {
  const auto is_it = [&](Name item) { return fit(wanted, called(item)) == Fit::whole; };
  const auto is_other = [&](const Slot& slot) {
    const ItemStack stack = stack_in(player, slot);
    return matters(stack) && !is_it(stack.name);
  };
  const auto other = std::ranges::find_if(found, is_other);
  if (other == found.end()) return;
  // Nobody eats the egg of a salmon: who says "salmon" then means the cooked one. An egg takes no other name either: a
  // "shulker" in one's pockets is a box.
  const bool is_eaten = is_food(stack_in(player, *other));
  const bool has_own_name = std::ranges::any_of(all_items(), [&](const ItemDef* item) {
    return is_it(item->name) && !item->groups["spawn_egg"] && (!is_eaten || is_food(ItemStack(item->name)));
  });
  if (has_own_name) std::erase_if(found, is_other);
}

// "; Diamond Pickaxe lies in craft: move pickaxe main takes it", or what else may be meant.
std::string told_elsewhere(Player player, const std::string& wanted) {
  constexpr std::string_view ways[] = {"up", "down", "left", "right", "north", "south", "east", "west"};
  const std::size_t last = std::min(wanted.rfind(' '), wanted.size());
  const std::string way = wanted.substr(std::min(last + 1, wanted.size()));
  if (std::ranges::count(ways, way) && !slots_with(player, wanted.substr(0, last), {"main"}).empty())
    return cat("; turn ", way, way == "up" || way == "down" ? " 90" : "", " first");
  const auto seen = find_in_sight(player, wanted);
  if (seen && seen->kind == Pointed::node && is_clicked(seen->under) && !is_picked_bare(wanted, node_name(seen->under)))
    return cat("; aim ", wanted, "; place uses the one over there");
  if (seen && can_be_picked_up(player, *seen) && seen->target()[item_entity::itemstring])
    return cat("; ", called(*seen), " lies ", direction_words(player, seen->target().pos() - player.pos()), ": walk ",
        wanted, " picks it up");
  const std::vector<FormList> lists = lists_in_view(player);
  std::vector<std::string> names{"craft"};
  for (const FormList& list : lists)
    if (list.name != "main") names.push_back(list.name);
  std::vector<Slot> found = slots_with(player, wanted, names);
  std::erase_if(found, [&](const Slot& slot) {  // what isn't meant in their pockets isn't meant there
    return std::ranges::count(stacks_of(player, "main"), stack_in(player, slot).name, &ItemStack::name) > 0;
  });
  if (found.empty()) return meant(wanted, names_carried(player));
  const auto list = std::ranges::find(lists, found.front().list, &FormList::name);
  return cat("; ", called(stack_in(player, found.front()).peek(1)), " lies in ",
      list == lists.end() ? found.front().list : list->shown, ": move ", wanted, " main takes it");
}

enum class Purpose : std::uint8_t { use, hold_place_key, drop };

bool looks_at_liquid(Player player) {
  const Vec eye = player.eye_pos();
  const std::vector<Hit> hits = cast_ray(eye, eye + player.look_dir() * reach(player), false, true);
  return !hits.empty() && def_at(hits.front().what.under).liquid != Liquid::none;
}
bool pours_harm(const ItemStack& stack, Pos pos) {
  const auto* poured = stack.def().fields[pours];
  return poured && item_def((*poured)(pos)).damage_per_second > 0;
}

// Who holds the place key eats, or loads a crossbow; who shoots wants one that is loaded.
void choose_for(Purpose purpose, Player player, std::vector<Slot>& found) {
  const auto prefer = [&](auto is_right) {
    const auto is_other = [&](const Slot& slot) { return !is_right(stack_in(player, slot)); };
    if (!std::ranges::all_of(found, is_other)) std::erase_if(found, is_other);
  };
  if (purpose == Purpose::hold_place_key) {
    prefer(is_food);
    prefer([](const ItemStack& stack) { return !called(stack.name).starts_with("Raw "); });
    prefer(std::not_fn(is_loaded));
  }
  if (purpose == Purpose::drop) prefer(is_plain);
  if (purpose != Purpose::use) return;
  prefer(is_loaded);
  // Before water a bucket is there to scoop it, and nobody pours lava who doesn't say so.
  if (looks_at_liquid(player)) prefer([](const ItemStack& stack) { return !stack.def().fields[pours]; });
  prefer([&](const ItemStack& stack) { return !pours_harm(stack, node_at(player.pos())); });
  const auto lasts = [&](const Slot& slot) { return lifetime(stack_in(player, slot)); };
  const double longest = found.empty() ? 0 : lasts(*std::ranges::max_element(found, {}, lasts));
  prefer([&](const ItemStack& tool) { return lifetime(tool) == longest; });
}

// What a hand does that looks for something in its pockets: what lies deeper than the hotbar goes there first.
int take_into_hand(Hand& hand, const std::string& wanted, Purpose purpose) {
  const Player player = hand.player();
  std::vector<Slot> found = slots_with(player, wanted, {"main"});
  leave_out_others(player, wanted, found, [&](const ItemStack& stack) {
    const std::string title = called(stack.name);
    const std::size_t load = title.find(" with ");  // a cart with a chest is no chest
    const bool is_load = load != title.npos && fit(wanted, title.substr(0, load)) == Fit::no;
    const bool is_named_after = fit(wanted, title) == Fit::by_phrase && !contains(title, " and ");
    return is_load || is_named_after || stack.def().groups["food"] != 0;  // food would be eaten
  });
  if (found.empty()) refuse(cat("you carry no ", wanted, told_elsewhere(player, wanted)));
  choose_for(purpose, player, found);
  const int slots = hotbar(player).slots, held = player.wield_slot();
  const auto is_held = [&](const Slot& slot) { return slot.number == held; };
  const Slot chosen = std::ranges::any_of(found, is_held) ? Slot{"main", held} : found.front();
  int slot = chosen.number;
  if (slot > slots) {
    const auto is_tool = [&](int at) { return player.inventory().get("main", at).def().kind == ItemKind::tool; };
    slot = held;
    for (int other = slots; other >= 1 && is_tool(slot); --other)  // tools stay at hand
      if (!is_tool(other)) slot = other;
    for (int free = slots; free >= 1; --free)
      if (player.inventory().get("main", free).empty()) slot = free;
    move_in_pockets(hand, chosen.number, slot);
    hand.wait(moment);
  }
  hand.slot(slot);
  return slot;
}

}  // namespace

bool is_food(const ItemStack& stack) {
  return !stack.empty() && (stack.def().groups["food"] || stack.def().groups["eatable"]);
}

bool is_loaded(const ItemStack& stack) { return stack.def().groups["crossbow"] && contains(called(stack), "(loaded"); }

// A time behind the name is that of a meal: "healing 2" is drunk and not thrown.
bool take_named(Hand& hand, Words& words) {
  std::string name;
  for (Words next = words; next.left() && !read_number(next.word("NAME")); next = words)
    name += cat(name.empty() ? "" : " ", words.word("NAME"));
  // Beside a place, or alone, there is a number too many in "carpet 3 0 9 1": one carries such a carpet.
  if (!name.empty() && words.left() % 3 == 1) {
    Words rest = words;
    const std::string numbered = cat(name, " ", rest.word("NAME"));
    const std::set<std::string> carried = names_carried(hand.player());
    if (std::ranges::any_of(carried, [&](const std::string& own) { return fit(numbered, own) != Fit::no; })) {
      name = numbered;
      words = rest;
    }
  }
  if (!name.empty()) take_into_hand(hand, name, words.left() == 1 ? Purpose::hold_place_key : Purpose::use);
  return !name.empty();
}

// For the bare hand.
static int find_free_slot(Player player) {
  for (int slot = 1; slot <= hotbar(player).slots; ++slot)
    if (player.inventory().get("main", slot).empty()) return slot;
  refuse("no slot of your hotbar is empty");
}

std::string slot(Hand& hand, Words& words) {
  constexpr std::string_view bare[] = {"nothing", "hand", "empty hand", "bare hand"};
  const bool is_number = words.left() == 1 && read_number(Words(words).word("N"));
  const std::optional<Pointed> goal = met_far_ahead(hand.player());
  int slot = 0;
  if (is_number) {
    hand.slot(slot = words.whole("N"));
  } else if (const std::string name = words.rest("N, or the name of what you carry,"); std::ranges::count(bare, name)) {
    hand.slot(slot = find_free_slot(hand.player()));
  } else {
    slot = take_into_hand(hand, name, Purpose::use);
  }
  aim_again(hand, goal);
  return cat("slot ", slot, " ", called(hand.player().wielded()));
}

// Who sneaks would throw away only one, however many they name.
class Standing {
 public:
  Standing(Player player, bool stands) : player_(player), held_(player.controls()) {
    Controls keys = held_;
    keys.set(Key::sneak, held_[Key::sneak] && !stands);
    set_controls(player, keys);
  }
  ~Standing() { set_controls(player_, held_); }
  Standing(const Standing&) = delete;
  Standing& operator=(const Standing&) = delete;

 private:
  const Player player_;
  const Controls held_;
};

std::string drop(Hand& hand, Words& words) {
  check_alive(hand);
  bool is_counted = words.left() && read_number(Words(words).word("COUNT"));
  int count = is_counted ? words.whole("COUNT") : 0;
  std::string name = words.left() ? words.rest("NAME") : "";
  const std::size_t last = std::min(name.rfind(' '), name.size());
  const auto behind = last < name.size() && !is_counted ? read_whole(name.substr(last + 1)) : std::nullopt;
  if (behind && slots_with(hand.player(), name, {"main"}).empty()) {  // "dirt 3", and no "wallpaper 3"
    is_counted = true;
    count = static_cast<int>(std::clamp<long long>(*behind, 0, 1'000'000));
    name.resize(last);
  }
  if (is_counted && count < 1) refuse("COUNT must be at least 1");
  const bool is_all = name.starts_with("all ");
  if (!name.empty() && name != "all") take_into_hand(hand, is_all ? name.substr(4) : name, Purpose::drop);
  constexpr int whole_stack = 0;
  const ItemStack kind = hand.player().wielded();
  if (kind.empty()) refuse("your hand is empty; drop NAME throws away what you carry");
  const int carried = count_carried(hand.player());
  int left = count - kind.count;
  {
    const Standing standing(hand.player(), is_counted || is_all);
    hand.drop(count);
    while ((is_all || left > 0) && take_next_stack(hand, kind)) {
      const int next = hand.player().wielded().count;
      hand.drop(left > 0 && left < next ? left : whole_stack);
      left -= next;
    }
  }
  const int gone = carried - count_carried(hand.player());
  hand.wait(moment);
  return cat("you drop ", gone, " ", called(kind.peek()), "; in the hand: ", called(hand.player().wielded()));
}

// What somebody sees stand there, as the item that it is in a pocket.
static ItemStack item_of_seen(Player player, const std::string& wanted) {
  const std::optional<Pointed> seen = find_in_sight(player, wanted);
  if (!seen) return {};
  if (const std::string* item = seen->target() ? seen->target()[item_entity::itemstring] : nullptr)
    return ItemStack(*item);
  const std::string name = seen->target() ? called(seen->target()) : called_at(seen->under);
  for (const ItemDef* item : all_items())
    if (!item->groups["not_in_creative_inventory"] && called(item->name) == name) return ItemStack(item->name);
  return {};
}

std::string tips(Hand& hand, Words& words) {
  const Player player = hand.player();
  ItemStack stack = player.wielded();
  Words given = words;
  const std::string list = words.left() ? words.word("LIST") : "";
  const auto slot = words.left() == 1 ? read_whole(Words(words).word("SLOT")) : std::nullopt;
  if (slot) {
    const std::vector<ItemStack> all = hand.stacks(list_called(player, list));
    if (*slot < 1 || *slot > std::ssize(all)) refuse(cat(list, " has the slots 1 to ", all.size()));
    stack = all[static_cast<std::size_t>(*slot) - 1];
  } else if (given.left()) {
    const std::string wanted = given.rest("NAME");
    const std::vector<Slot> found = slots_with(player, wanted, lists_beside(player, {}));
    stack = found.empty() ? item_of_seen(player, wanted) : stack_in(player, found.front());
    if (stack.empty()) refuse(cat("you see no ", wanted, " among the items here"));
  }
  if (stack.empty()) return "there is nothing";
  const std::string told = plain_text(stack.description()), title = told.substr(0, told.find('\n'));
  const bool is_inner = find_item(title.substr(0, title.find(' '))) != nullptr;  // what has no title has its name there
  const Text* filled_by = stack.def().fields[battery];
  std::vector<std::string> inside;
  for (const ItemStack& part : packed_in(stack)) inside.push_back(called(part));
  return cat(is_inner ? called(stack.peek(1)) + told.substr(title.size()) : told,
      filled_by ? cat("\nIts battery: ", *filled_by) : "", inside.empty() ? "" : cat("\nIn it: ", join(inside, ", ")));
}

namespace {

std::string shown_name(const std::vector<FormList>& lists, const std::string& list) {
  const auto known = std::ranges::find(lists, list, &FormList::name);
  return known == lists.end() ? list : known->shown;
}
std::string shown_name(Player player, const std::string& list) { return shown_name(lists_in_view(player), list); }

std::string why_no_slot(Player player, const Slot& slot) {
  const std::ptrdiff_t slots = std::ssize(stacks_of(player, slot.list));
  const bool is_there = slot.number >= 1 && slot.number <= slots;
  return is_there || !slots ? "" : cat(shown_name(player, slot.list), " has the slots 1 to ", slots);
}

// Moves stacks and remembers what came of it. Meanwhile the hand digs and places nothing, whatever keys are held.
class Moving {
 public:
  explicit Moving(Hand& hand)
      : hand_(hand),
        was_open_(!hand.form_name().empty()),
        held_keys_(hand.player().controls()),
        heard_(harmless_captions_of(hand.player())),
        lists_(lists_in_view(hand.player())) {
    Controls free = held_keys_;
    for (const Key button : {Key::dig, Key::place}) free.set(button, false);
    hand.keys(free);
  }
  ~Moving() {
    static_cast<void>(refuses([&] { hand_.keys(held_keys_); }));
  }
  Moving(const Moving&) = delete;
  Moving& operator=(const Moving&) = delete;

  // The whole stack unless a count is given. What lies there may change places with it.
  int to_slot(const Slot& from, const Slot& to, int count = 0) {
    const ItemStack stack = stack_in(player(), from), there = stack_in(player(), to);
    const bool is_part = count && count < stack.count, is_other = !there.empty() && !there.same_kind(stack);
    const std::string why_not =
        is_part && is_other
            ? cat(shown(to.list), " ", to.number, " holds ", called(there.peek(1)),
                  to.list == "craft" ? "; move all takes out what lies there" : "")
            : why_no_slot(player(), to);
    if (refusal_.empty()) refusal_ = why_not;
    if (!why_not.empty()) return 0;
    int moved = click([&] { return hand_.move(from.list, from.number, to.list, to.number, count); });
    const bool is_gone = hand_.moved().is_gone;
    if (is_endless_ && count && moved > count) moved -= throw_away(to, moved - count);
    if (const std::string worn = worn_there(stack, there); !moved && to.list != "main" && !worn.empty())
      refusal_ = worn;
    if (!moved) return 0;
    add(taken(from, stack), moved, to.list, is_gone);
    if (!there.empty() && !there.same_kind(stack) && stack_in(player(), from).same_kind(there))
      add(there, there.count, from.list, is_gone);
    return moved;
  }

  // A click with shift.
  int across(const Slot& from) {
    const ItemStack stack = stack_in(player(), from);
    const int moved = click([&] { return hand_.move(from.list, from.number); });
    if (!moved && refusal_.ends_with(" is full")) refusal_ = cat("there is no room for ", called(stack.peek(1)));
    if (moved) add(taken(from, stack), moved, target_of(from), hand_.moved().is_gone);
    return moved;
  }

  // Onto equal stacks first, then into empty slots. In a list of one slot it takes the place of what lay there before.
  // `changes_all`: they put on other armor, and not only what is missing.
  int into(const Slot& from, const std::vector<FormList>& lists, int count, bool changes_all) {
    const ItemStack stack = stack_in(player(), from);
    const bool is_made = from.list == "craftpreview";
    const int wanted = count ? count : is_made ? stack.stack_max() : stack.count;
    int moved = 0;
    for (const bool is_free : {false, true})
      for (const FormList& list : lists) {
        const int slots = static_cast<int>(stacks_of(player(), list.name).size());
        for (int slot = 1, more = 0; slot <= slots && moved < wanted; slot += more ? 0 : 1) {
          const Slot to{list.name, slot};
          const ItemStack there = stack_in(player(), to);
          const bool fits = (is_free && there.empty()) || (there.same_kind(stack) && there.free_space());
          const bool is_left = stack_in(player(), from).same_kind(stack);  // or something came there from the ground
          more = fits && is_left ? to_slot(from, to, count || is_made ? wanted - moved : 0) : 0;
          moved += more;  // an endless source gives one stack at a time
        }
      }
    if (!moved && !changes_all && lists[0].name != "main")
      for (const ItemStack& worn : stacks_of(player(), lists[0].name))
        if (!worn_there(stack, worn).empty()) refusal_ = cat("you wear ", called(worn));
    if (moved || (has_moved() && !changes_all) || lists.size() != 1) return moved;
    // Where even an empty slot doesn't take it, each is for things of its own kind, as with armour. What this line has
    // put there stays.
    const int slots = static_cast<int>(stacks_of(player(), lists[0].name).size());
    if (slots != 1 && refusal_.empty()) return 0;
    for (int slot = 1; slot <= slots && !moved; ++slot) {
      const ItemStack there = stack_in(player(), {lists[0].name, slot});
      const bool is_new = std::ranges::any_of(parts_, [&](const Part& part) { return part.kind.same_kind(there); });
      if (is_new && !worn_there(stack, there).empty()) {
        refusal_ = cat("you wear ", called(there));
        return 0;
      }
      if (!there.empty()) moved = to_slot(from, {lists[0].name, slot}, count);
    }
    if (!moved) tell_taken_place(stack, lists[0].name);
    return moved;
  }

  const std::string& refusal() const { return refusal_; }
  const std::string& stopped_by() const { return stopped_by_; }  // what hisses
  bool has_moved() const { return !parts_.empty(); }
  bool is_endless() const { return is_endless_; }  // where they come from

  // "9 Coal: fuel"
  std::string told() const {
    std::vector<std::string> lines;
    std::string last;
    for (const Part& part : parts_) {
      ItemStack stack = part.kind;
      stack.count = 1;
      const std::string words = cat(part.count > 1 ? cat(part.count, " ") : "", called(stack));
      if (part.to == last) lines.back().insert(lines.back().size() - last.size() - 2, cat(", ", words));
      else lines.push_back(cat(words, ": ", part.to));
      last = part.to;
    }
    if (was_open_ && hand_.form_name().empty()) lines.push_back("the form closes");
    return join(lines, "; ");
  }

 private:
  struct Part {
    ItemStack kind;
    int count;
    std::string to;
  };

  Player player() const { return hand_.player(); }

  template <class F> int click(F move) try {
    if (stopped_by_.empty()) stopped_by_ = newly_hissing(player(), heard_);
    if (!stopped_by_.empty()) refuse(cat("you are stopped by ", stopped_by_));
    carried_ = stacks_of(player(), "main");
    const int moved = move();
    // An endless list may give a whole stack for each item.
    const bool is_given = hand_.moved().is_endless && !hand_.moved().is_gone;
    is_endless_ |= is_given;
    received_ = stacks_of(player(), "main");
    const int given = is_given ? count_of(received_) - count_of(carried_) : moved;
    hand_.wait(moment);
    return given;
  } catch (const std::runtime_error& error) {
    if (refusal_.empty()) refusal_ = error.what();
    return 0;
  }

  // An endless list gives whole stacks, and who wants five of them doesn't want to keep the rest.
  int throw_away(const Slot& from, int count) {
    for (const FormList& list : lists_in_view(player()))
      if (list.kind == "trash")
        if (const int gone = click([&] { return hand_.move(from.list, from.number, list.name, 1, count); }))
          return gone;
    return 0;
  }

  // What lies there and doesn't change places, such as a cursed helmet.
  void tell_taken_place(const ItemStack& stack, const std::string& list) {
    const std::vector<ItemStack> there = stacks_of(player(), list);
    if (there.size() == 1 && !there[0].empty())
      refusal_ = cat(called(there[0].peek(1)), " lies there already; move ", shown(list), " main takes it out");
    if (list == "main") return;
    for (const ItemStack& worn : there)
      if (const std::string told = worn_there(stack, worn); !told.empty()) refusal_ = told;
  }

  // "" when the two aren't worn at the same place.
  static std::string worn_there(const ItemStack& stack, const ItemStack& worn) {
    if (!are_worn_at_same_place(stack, worn)) return "";
    return worn.name == stack.name
               ? cat("you wear ", called(worn), " already")
               : cat(called(worn), " can't be taken off");
  }

  static int count_of(const std::vector<ItemStack>& stacks) {
    int count = 0;
    for (const ItemStack& stack : stacks) count += stack.count;
    return count;
  }

  // What one makes may be another thing once it is taken, as painted banners are.
  ItemStack taken(const Slot& from, const ItemStack& stack) const {
    if (from.list != "craftpreview") return stack;
    for (std::size_t slot = 0; slot < std::min(received_.size(), carried_.size()); ++slot)
      if (received_[slot].count > carried_[slot].count) return received_[slot];
    return stack;
  }

  void add(const ItemStack& stack, int count, const std::string& list, bool is_gone) {
    const std::string to = is_gone ? "thrown away" : shown(list);
    const auto same = std::ranges::find_if(parts_, [&](const Part& part) {
      return part.to == to && part.kind.same_kind(stack);
    });
    if (same != parts_.end()) same->count += count;
    else parts_.push_back({stack, count, to});
  }

  // The form may close meanwhile, as for who dies.
  std::string shown(const std::string& list) const { return shown_name(lists_, list); }

  // The result names only the last part of a list; one's own "main" isn't that of a chest. A large chest takes things
  // in by a list that it doesn't show.
  std::string target_of(const Slot& from) const {
    const std::string to = hand_.moved().to.str();
    if (from.list != "main") return to;
    const std::vector<FormList> lists = lists_in_view(player());
    for (const FormList& known : lists)
      if (known.name != "main" && known.name.substr(known.name.rfind(':') + 1) == to) return known.name;
    const auto other = std::ranges::find_if(lists, [](const FormList& list) { return contains(list.name, ":"); });
    return other == lists.end() ? to : other->name;
  }

  Hand& hand_;
  bool was_open_;
  Controls held_keys_;
  const Captions heard_;
  bool is_endless_ = false;
  std::vector<FormList> lists_;                    // as they were called at the beginning
  std::vector<ItemStack> carried_{}, received_{};  // before the last click, and right after it
  std::vector<Part> parts_;
  std::string refusal_, stopped_by_;
};

// "5" or "1-3"; none when it is no number.
std::vector<int> read_slots(const std::string& word) {
  constexpr int most = 1000;
  const std::size_t dash = word.find('-', 1);
  const auto first = read_whole(word.substr(0, dash)),
             last = dash == word.npos ? first : read_whole(word.substr(dash + 1));
  std::vector<int> slots;
  if (first && last && *last - *first < most)
    for (long long slot = *first; slot <= *last; ++slot) slots.push_back(static_cast<int>(slot));
  return slots;
}

// What a line with `move` says: "3 planks craft 1-3".
struct Wanted {
  int count = 0;  // 0 = as many as there are, into several slots one each
  std::string what;
  std::optional<Slot> from;  // when it is called by its slot
  std::vector<FormList> to;
  std::vector<int> slots;
};

// Where it goes stands last: the longest name of a list that leaves something to move.
void read_target(Player player, std::vector<std::string>& words, Wanted& wanted) {
  const std::size_t least = wanted.from ? 0 : 1;
  for (std::size_t first = least; first < words.size(); ++first) {
    const std::string name = join({words.begin() + static_cast<std::ptrdiff_t>(first), words.end()}, " ");
    wanted.to = lists_called(player, name);
    if (wanted.to.empty() && contains(name, ":")) wanted.to = {{name, name, name, ""}};
    if (wanted.to.empty()) continue;
    words.resize(first);
    return;
  }
}

Wanted read_wanted(Player player, Words& given) {
  Wanted wanted;
  std::vector<std::string> words;
  while (given.left()) words.push_back(given.word("NAME"));
  // "move cobble into the chest"
  constexpr std::string_view between[] = {"to", "into", "in", "the"};
  std::erase_if(words, [&](const std::string& word) { return std::ranges::count(between, word) > 0; });
  if (words.empty()) refuse("write what to move and where to, as in move planks craft 1-3");
  const auto number = [&](std::size_t at) { return at < words.size() ? read_whole(words[at]) : std::nullopt; };
  const auto take_first = [&](int count) { words.erase(words.begin(), words.begin() + count); };
  const bool is_slot =
      number(1) &&
      (contains(words[0], ":") || !lists_called(player, words[0]).empty() ||
          player.inventory().has_list(Name(words[0])));
  if (is_slot) {
    wanted.from = Slot{list_called(player, words[0]), static_cast<int>(*number(1))};
    take_first(2);
  } else if (number(0) && words.size() > 1) {
    wanted.count = static_cast<int>(std::clamp<long long>(*number(0), 0, 1'000'000));
    if (wanted.count < 1) refuse("COUNT must be at least 1");
    take_first(1);
  }
  std::vector<std::string> numbers;
  while (!words.empty() && !read_slots(words.back()).empty()) {
    numbers.insert(numbers.begin(), words.back());
    words.pop_back();
  }
  // Behind a slot, the second number is a count.
  if (wanted.from && numbers.size() == 2 && read_whole(numbers[1])) {
    wanted.count = static_cast<int>(*read_whole(numbers[1]));
    if (wanted.count < 1) refuse("COUNT must be at least 1");
    numbers.pop_back();
  }
  for (const std::string& part : numbers)
    for (const int slot : read_slots(part)) wanted.slots.push_back(slot);
  const std::string all = join(words, " ");
  // "crafting table" is an item, while "coast template" is the template "coast" for the list called so, and "book
  // books" no written book.
  const bool is_item =
      !wanted.from && numbers.empty() &&
      std::ranges::any_of(slots_with(player, all, lists_beside(player, {})), [&](const Slot& slot) {
        const ItemStack one = stack_in(player, slot).peek(1);
        const Fit fits = std::max(fit(all, called(one)), fit_of_item(all, one.name));
        return fits != Fit::by_words && fits != Fit::by_inner_part;
      });
  if (!is_item) read_target(player, words, wanted);
  if (words.size() > 1 && words.back() == "from" && !wanted.to.empty()) {  // "move stick from chest"
    words.pop_back();
    wanted.to = lists_called(player, "main");
  }
  if (words.size() > 1 && !wanted.count)
    if (const auto count = read_whole(words.back()); count && *count > 0) {  // "planks 3 craft"
      wanted.count = static_cast<int>(std::min(*count, 1'000'000LL));
      words.pop_back();
    }
  wanted.what = join(words, " ");
  if (wanted.what.starts_with("all ")) wanted.what.erase(0, 4);  // all stacks are meant anyway
  if (wanted.from && !words.empty())
    refuse(cat("there is no list \"", wanted.what, "\" here; there are ", names_of_lists(player)));
  if (!numbers.empty() && wanted.to.empty() && words.size() > 1) {
    const std::string thing = join({words.begin(), words.end() - 1}, " ");
    const auto is_here = [&](const std::string& name) {
      return !slots_with(player, name, lists_beside(player, {})).empty();
    };
    if (!is_here(wanted.what) && is_here(thing))  // such as the grid, while a furnace is open
      refuse(cat("there is no list \"", words.back(), "\" here; there are ", names_of_lists(player)));
  }
  if (!numbers.empty() && wanted.to.empty())
    refuse(cat("write also to which list: there are ", names_of_lists(player)));
  return wanted;
}

// What lies in the open form, or in one's own grid. What one wears stays on.
std::vector<std::string> lists_to_empty(Player player) {
  std::vector<std::string> lists;
  for (const FormList& list : lists_in_view(player))
    if (list.name == "craft" || (open_form(player) && list.name != "main" && list.name != "craftpreview"))
      lists.push_back(list.name);
  return lists;
}

bool only_gives(const FormList& list) { return list.kind == "output" || list.kind == "result"; }

// Such as a chest, also on wheels, and neither what a furnace has made nor all that creative players choose from.
bool is_store(Player player, const std::string& list) {
  constexpr std::size_t few = 3;  // as on an enchanting table, whose lists are one's own like that of an ender chest
  const OpenForm* open = open_form(player);
  const bool is_opened = open && (open->of.node || open->of.entity),
             is_large = list.starts_with("node:") || stacks_of(player, list).size() > few;
  return is_opened && is_large && list != "main" && list != "craft" &&
         std::ranges::any_of(lists_in_view(player), [&](const FormList& known) {
           return known.name == list && !only_gives(known);
         });
}

// "" when none of it lies where it is to go.
std::string told_there(Player player, const Wanted& wanted, const std::string& what) {
  std::vector<std::string> goals;
  for (const FormList& list : wanted.to) goals.push_back(list.name);
  const bool lies_there = !slots_with(player, what, goals).empty();
  return lies_there ? cat("there is no other ", what, " to move: it lies there already") : "";
}

// Why there is nothing called so to move: it lies there already, or the chest for it isn't open.
std::string why_not_moved(Player player, const Wanted& wanted) {
  if (const std::string told = told_there(player, wanted, wanted.what); !told.empty()) return told;
  const auto is_item = [](const std::string& words) {
    return std::ranges::any_of(all_items(), [&](const ItemDef* def) {
      return fit(words, called(def->name)) == Fit::whole;
    });
  };
  const bool is_whole = is_item(wanted.what);
  for (std::size_t end = wanted.what.rfind(' '); !is_whole && end != wanted.what.npos && wanted.to.empty() && end > 0;
       end = wanted.what.rfind(' ', end - 1)) {
    const std::string list = wanted.what.substr(end + 1), thing = wanted.what.substr(0, end);
    const std::vector<Slot> found = slots_with(player, thing, lists_beside(player, {}));
    if (found.empty() && is_item(thing))
      return cat("there is no ", thing, " here to move; the lists are ", names_of_lists(player));
    if (!found.empty() && meant(list, {called(stack_in(player, found.front()).name)}).empty())
      return cat("there is no list \"", list, "\" here; there are ", names_of_lists(player));
  }
  const std::string slip = meant(wanted.what, names_carried(player));
  return cat("there is no ", wanted.what, " here to move",
      slip.empty() ? cat("; the lists are ", names_of_lists(player)) : slip);
}

// What somebody has laid in stays there as long as they carry more of it, or some lies where it is to go: the wood in a
// furnace isn't its fuel. Out of its output they may take some before.
void leave_laid_in(Player player, const Wanted& wanted, std::vector<std::string>& lists) {
  const auto is_it = [&](const Slot& slot) {
    return fit(wanted.what, called(stack_in(player, slot).name)) >= Fit::by_words;
  };
  std::vector<std::string> known{"main"};
  if (wanted.slots.empty()) known.push_back(wanted.to.front().name);
  if (!std::ranges::count(lists, "main") || std::ranges::none_of(slots_with(player, wanted.what, known), is_it)) return;
  for (const FormList& list : lists_in_view(player))
    if (list.name != "main" && !only_gives(list)) std::erase(lists, list.name);
}

// What is called so: stacks, or else a list with all that it holds.
std::vector<Slot> sources(Player player, const Wanted& wanted) {
  if (const auto& slot = wanted.from) {
    if (const std::string why = why_no_slot(player, *slot); !why.empty()) refuse(why);
    if (stack_in(player, *slot).empty()) refuse(cat(shown_name(player, slot->list), " ", slot->number, " is empty"));
    return {*slot};
  }
  const bool has_target = !wanted.to.empty();
  if (wanted.what == "all" || wanted.what == "everything") {
    const bool is_taken = !has_target || wanted.to.front().name == "main";
    return full_slots(player, is_taken ? lists_to_empty(player) : std::vector<std::string>{"main"});
  }
  std::vector<std::string> lists = lists_beside(player, wanted.to);
  // What the grid makes is taken out of it, and not laid into it again.
  const bool is_laid_out = has_target && wanted.to.front().name == "craft";
  if (is_laid_out) std::erase(lists, "craftpreview");
  // Without a target it comes to whoever asks, if there is some out there.
  if (!has_target) std::ranges::stable_partition(lists, [](const std::string& list) { return list != "main"; });
  // "move helmet helmet" puts it on, and doesn't take it off again.
  const std::string& what = wanted.what;
  const std::string one = what.substr(0, what.size() / 2);
  if (!has_target && what == cat(one, " ", one)) {
    lists = {"main"};
    if (slots_with(player, what, lists).empty()) refuse(cat("there is no other ", one, " to move"));
  }
  if (has_target) leave_laid_in(player, wanted, lists);
  const bool is_put_on = !has_target && what == "armor" && lacks_armor_in_pocket(player);
  if (is_put_on) lists = {"main"};
  const bool is_worn = what == "armor" || (has_target && wanted.to.front().name == "armor");  // and not that of a horse
  std::vector<Slot> found = is_worn ? slots_with(player, what, lists, Meant::what_is_worn) : std::vector<Slot>();
  if (is_put_on)
    std::erase_if(found, [&](const Slot& slot) { return !is_missing_armor(player, stack_in(player, slot)); });
  if (found.empty())
    found = slots_with(player, what, lists, has_target && !is_laid_out ? Meant::all : Meant::what_is_sure);
  // Planks are made of wood: who lays out "wood" again doesn't want to lose them.
  if (is_laid_out && wanted.slots.empty() && lower(wanted.what) == "wood") {
    found = full_slots(player, lists);
    std::erase_if(found, [&](const Slot& slot) { return !group(stack_in(player, slot).name, "tree"); });
  }
  // Who has no furnace left doesn't want to make a smoker of their blast furnace.
  if (is_laid_out && !found.empty()) {
    const ItemStack other = stack_in(player, found.front());
    leave_out_others(player, wanted.what, found, [](const ItemStack&) { return true; });
    if (found.empty() && !slots_with(player, wanted.what, {"craft"}).empty()) refuse(why_not_moved(player, wanted));
    if (found.empty())
      refuse(cat("there is no ", wanted.what, " here to move; did you mean ", called(other.name), "?"));
  }
  // Into the chest or out of it?
  const bool is_stored = !has_target && !found.empty() && is_store(player, found.front().list),
             is_carried = std::ranges::find(found, "main", &Slot::list) != found.end();
  if (is_stored && is_carried)
    refuse(cat("you carry some, too; write also to which list: there are ", names_of_lists(player)));
  if (!has_target && !found.empty())
    std::erase_if(found, [list = found.front().list](const Slot& slot) { return slot.list != list; });
  if (found.empty() && wanted.slots.size() == 1 && wanted.to.front().name != "craft")
    found = slots_with(player, wanted.what, {wanted.to.front().name});
  std::ranges::stable_partition(found, [&](const Slot& slot) { return is_plain(stack_in(player, slot)); });
  if (!found.empty()) return found;
  std::vector<std::string> named;
  const auto is_goal = [&](const std::string& name) {
    return std::ranges::find(wanted.to, name, &FormList::name) != wanted.to.end();
  };
  for (const FormList& list : lists_called(player, wanted.what))
    if (!is_goal(list.name)) named.push_back(list.name);
  if (named.empty()) refuse(why_not_moved(player, wanted));
  found = full_slots(player, named);
  const bool makes_nothing = wanted.what == "result" && !full_slots(player, {"craft"}).empty();
  const char* why =
      makes_nothing ? ": what lies in the grid makes nothing; press recipes tells how things are made" : "";
  if (found.empty()) refuse(cat(wanted.what, " is empty", why));
  return found;
}

// Into each slot as many, from one stack after the other. The first slot that stays without; 0 = none.
int fill_slots(Player player, Moving& moving, const Wanted& wanted, const std::vector<Slot>& from) {
  const FormList& list = wanted.to.front();
  const bool is_each = wanted.slots.size() > 1 || (list.name == "craft" && !wanted.from);
  const int each = wanted.count ? wanted.count : is_each ? 1 : 0;  // 0 = a whole stack
  int first_without = 0;
  std::vector<Name> kinds;  // into a slot that is empty by now something else may come from the ground
  for (const Slot& source : from) kinds.push_back(stack_in(player, source).name);
  for (const int slot : wanted.slots) {
    int moved = 0;
    for (std::size_t i = 0; i < from.size(); ++i)
      for (int more = 1; more && (!moved || moved < each);) {
        const Slot& source = from[i];
        const bool is_there = !stack_in(player, source).empty() && stack_in(player, source).name == kinds[i];
        more = wanted.from || is_there ? moving.to_slot(source, {list.name, slot}, each ? each - moved : 0) : 0;
        moved += more;
        if (!moving.is_endless()) break;  // such a source gives one item at a time
      }
    if (!moved && !first_without) first_without = slot;
  }
  return first_without;
}

// Oak and acacia make nothing together: what lies in the grid already goes on, if there is enough of it, and otherwise
// a kind that fills all the slots.
void keep_one_kind(Player player, const Wanted& wanted, std::vector<Slot>& from) {
  std::map<Name, int> counts;
  for (const Slot& slot : from) counts[stack_in(player, slot).name] += stack_in(player, slot).count;
  const auto kind_of = [&](const Slot& slot) { return stack_in(player, slot).name; };
  const auto count = [&](const Slot& slot) { return counts[kind_of(slot)]; };
  const int needed = static_cast<int>(wanted.slots.size()) * std::max(1, wanted.count);
  const auto is_enough = [&](const Slot& slot) { return count(slot) >= needed; };
  const std::vector<ItemStack> grid = stacks_of(player, "craft");
  const auto goes_on = [&](const Slot& slot) {
    return is_enough(slot) && std::ranges::count(grid, kind_of(slot), &ItemStack::name) > 0;
  };
  auto chosen = std::ranges::find_if(from, goes_on);
  if (chosen == from.end()) chosen = std::ranges::find_if(from, is_enough);
  if (wanted.slots.empty()) chosen = std::ranges::max_element(from, {}, count);
  if (chosen == from.end()) return;  // some things are made of any wood
  const Name kind = kind_of(*chosen);
  std::erase_if(from, [&](const Slot& slot) { return kind_of(slot) != kind; });
}

}  // namespace

// In a row of things, "shovel stone" isn't a Stone Shovel: it is a shovel, and a stone sword, say.
static bool stands_in_order(const std::string& wanted, const std::string& title) {
  constexpr std::string_view of = " of ";  // a Block of Iron is an iron block as well
  if (const std::size_t at = title.find(of); at != title.npos)
    if (stands_in_order(wanted, cat(title.substr(at + of.size()), " ", title.substr(0, at)))) return true;
  const std::vector<std::string> words = words_of_name(title);
  std::ptrdiff_t last = -1;
  for (const std::string& word : words_of_name(wanted)) {
    const std::ptrdiff_t at = std::ranges::find(words, word) - words.begin();
    if (at == std::ssize(words)) return true;  // it goes by another name
    if (at <= last) return false;
    last = at;
  }
  return true;
}

struct Named {
  struct Thing {
    std::string name;
    int count;
  };
  std::vector<Thing> here;
  std::vector<std::string> missing;
};

// How far a name is from what it may mean: the worse it fits, the farther, and farthest when none of it is here.
struct Meaning {
  bool is_here = false;
  int off = 0;
};
static std::optional<Meaning> meaning_of(
    Player player, const std::string& name, const std::vector<std::string>& lists) {
  constexpr int missing = 5;
  Fit best = Fit::no;
  const auto try_item = [&](Name item) {
    const std::string title = called(item);
    const Fit fits = std::max(fit(name, title), fit_of_item(name, item));
    if (fits > best && stands_in_order(name, title)) best = fits;
  };
  const auto off = [&] { return static_cast<int>(Fit::whole) - static_cast<int>(best); };
  const std::vector<Slot> found = slots_with(player, name, lists);
  if (!found.empty() && stands_in_order(name, called(stack_in(player, found.front()).name))) {
    try_item(stack_in(player, found.front()).name);
    return Meaning{true, off()};
  }
  for (const ItemDef* item : all_items()) try_item(item->name);
  if (best <= Fit::by_inner_part) return {};  // nobody calls so what they don't even see
  return Meaning{false, missing + off()};
}

// "diorite andesite granite" are three things, while "oak planks" is one, and so is an "iron sword", also when there is
// none. Who puts things away does so with all that they have of them, while a recipe lacks what is missing.
static Named names_in(Player player, const Wanted& wanted) {
  const bool is_named =
      !wanted.from && !wanted.to.empty() && contains(wanted.what, " ") && lists_called(player, wanted.what).empty();
  const std::vector<std::string> lists = lists_beside(player, wanted.to);
  std::vector<std::string> words = split(wanted.what, " ");
  const bool is_twice = std::set(words.begin(), words.end()).size() < words.size();  // "dirt coarse dirt"
  const auto is_item = [&](const ItemDef* item) { return fit(wanted.what, called(item->name)) != Fit::no; };
  const auto is_one = [&] {
    return !slots_with(player, wanted.what, lists).empty() || std::ranges::any_of(all_items(), is_item);
  };
  if (!is_named || (!is_twice && is_one())) return {};
  std::erase(words, "and");
  const auto name_of = [&](std::size_t first, std::size_t last) {
    return join(
        {words.begin() + static_cast<std::ptrdiff_t>(first), words.begin() + static_cast<std::ptrdiff_t>(last)}, " ");
  };
  const auto count_at = [&](std::size_t at) {  // "5 cobblestone 2 stick"
    const auto number = at + 1 < words.size() ? read_whole(words[at]) : std::nullopt;
    return static_cast<int>(std::clamp(number.value_or(0), 0LL, 1'000'000LL));
  };
  // From the last word to the first: where the name that begins there ends, so that all behind it is understood best,
  // in as few names as that takes. "egg stone pickaxe" is an egg, and no egg stone.
  struct Reading {
    std::size_t last = 0;  // nowhere: these words mean nothing
    Meaning meaning{};
    int off = 0;  // in all
  };
  constexpr int each_name = 10, not_understood = 1000;
  constexpr std::size_t longest = 8;
  std::vector<Reading> readings(words.size() + 1);
  for (std::size_t at = words.size(); at-- > 0;) {
    const std::size_t first = count_at(at) ? at + 1 : at;
    readings[at].off = static_cast<int>(words.size() - at) * not_understood;
    for (std::size_t last = std::min(words.size(), first + longest); last > first; --last) {
      const auto meaning = meaning_of(player, name_of(first, last), lists);
      const int off = meaning ? each_name + meaning->off + readings[last].off : readings[at].off;
      if (off < readings[at].off) readings[at] = {last, *meaning, off};
    }
  }
  Named names;
  int count = wanted.count;
  for (std::size_t at = 0; at < words.size(); at = readings[at].last) {
    const std::size_t first = count_at(at) ? at + 1 : at;
    if (first > at) count = count_at(at);
    const auto& [last, meaning, off] = readings[at];
    if (at == 0 && (!last || last == words.size())) return {};
    if (!last) refuse(cat("there is no ", name_of(first, words.size()), " here to move"));
    if (meaning.is_here) names.here.push_back({name_of(first, last), count});
    else names.missing.push_back(name_of(first, last));
  }
  return names;
}

static std::string told_missing(Player player, const Wanted& wanted, const Named& names) {
  std::vector<std::string> told;
  for (const std::string& name : names.missing) {
    const std::string there = told_there(player, wanted, name);
    told.push_back(there.empty() ? cat("there is no ", name, " here to move") : there);
  }
  return join(told, "; ");
}

static std::string move_wanted(Hand& hand, Wanted wanted);

std::string move(Hand& hand, Words& words) {
  check_alive(hand);
  constexpr std::string_view ways[] = {"forward", "ahead", "back", "left", "right", "north", "south", "east", "west"};
  if (words.left() && std::ranges::count(ways, Words(words).word("NAME"))) refuse("move is for items; walk 5 goes on");
  turn_to_pockets(hand);
  const Wanted wanted = read_wanted(hand.player(), words);
  const Named names = names_in(hand.player(), wanted);
  if (names.here.empty() && names.missing.empty()) return move_wanted(hand, wanted);
  const std::string missing = told_missing(hand.player(), wanted, names);
  const bool is_laid_out = wanted.to.front().name == "craft";
  const bool is_each = names.here.size() == wanted.slots.size();  // "coal stick craft 1 3"
  if (!missing.empty() && (names.here.empty() || is_laid_out || (!wanted.slots.empty() && !is_each))) refuse(missing);
  if (!wanted.slots.empty() && !is_each) refuse("write as many slots as things, or a line for each");
  std::vector<std::string> told;
  std::optional<std::runtime_error> refused;
  std::size_t moved = 0;
  for (const auto& [name, count] : names.here) {
    Wanted one = wanted;
    one.what = name;
    one.count = count;
    if (is_each) one.slots = {wanted.slots[told.size()]};
    try {
      told.push_back(move_wanted(hand, one));
      ++moved;
    } catch (const std::runtime_error& error) {
      told.push_back(cat(name, ": ", error.what()));
      if (!refused) refused = error;
    }
  }
  if (!moved) throw *refused;
  if (!missing.empty()) told.push_back(missing);
  return join(told, "; ");
}

static std::string move_wanted(Hand& hand, Wanted wanted) {
  const Player player = hand.player();
  // "move all output" takes out what lies where nobody can put anything.
  const bool is_all = wanted.what == "all" || wanted.what == "everything";
  if (is_all && wanted.slots.empty() && !wanted.to.empty() && std::ranges::all_of(wanted.to, only_gives)) {
    wanted.what = wanted.to.front().shown;
    wanted.to.clear();
  }
  if (std::ranges::any_of(wanted.to, [](const auto& list) { return list.name == "craftpreview"; }))
    refuse("nothing can be put there; move result takes what the grid makes");
  std::vector<Slot> from = sources(player, wanted);
  if (from.empty()) return "nothing changes; there is nothing to move";  // and who types more behind it goes on
  const bool is_crafted = !wanted.from && !wanted.to.empty() && wanted.to.front().name == "craft";
  if (is_crafted && wanted.what != "all") keep_one_kind(player, wanted, from);
  // Of raw and cooked meat a furnace takes the raw.
  if (!wanted.to.empty() && stacks_of(player, wanted.to.front().name).size() == 1)
    std::ranges::stable_partition(from, [&](const Slot& slot) {
      return static_cast<bool>(craft_result(Method::cooking, 1, {stack_in(player, slot)}));
    });
  std::ranges::stable_partition(from, [](const Slot& slot) { return slot.list == "main"; });
  std::vector<ItemStack> before;
  for (const Slot& slot : from) before.push_back(stack_in(player, slot));
  Moving moving(hand);
  std::string rest;
  if (!wanted.slots.empty()) {
    if (const int without = fill_slots(player, moving, wanted, from))
      rest = cat("; nothing for slot ", without, moving.refusal().empty() ? "" : cat(": ", moving.refusal()));
  } else {
    if (wanted.count && wanted.to.empty()) {  // a click with shift takes all
      if (from.front().list == "main") refuse(cat("write also to which list: there are ", names_of_lists(player)));
      wanted.to = lists_called(player, "main");
    }
    // With a click a second helmet would go into the grid.
    if (wanted.to.empty() && wanted.what == "armor" && from.front().list == "main")
      wanted.to = lists_called(player, "armor");
    int left = wanted.count;
    const bool changes_all =
        !is_all && !wanted.to.empty() && wanted.to.front().name == "armor" && lists_called(player, wanted.what).empty();
    std::set<Name> fitting;
    for (std::size_t i = 0; i < from.size(); ++i) {
      if (stack_in(player, from[i]).name != before[i].name) continue;  // something else has come there from the ground
      const int moved = wanted.to.empty() ? moving.across(from[i]) : moving.into(from[i], wanted.to, left, changes_all);
      if (moved > 0) fitting.insert(before[i].name);
      if (moved > 0 && moving.is_endless() && !is_all) break;  // nobody wants a bed of each colour
      const int due = wanted.count ? std::min(left, before[i].count) : before[i].count;
      if (wanted.count && (left -= moved) <= 0) break;
      // Some slots fill again by themselves: those of a stonecutter, and all that creative players choose from.
      const bool has_rest = moved < due && stack_in(player, from[i]).same_kind(before[i]);
      if (rest.empty() && has_rest && from[i].list != "craftpreview")
        rest = fitting.contains(before[i].name) || moving.refusal().empty()
                   ? "; there is no room for the rest"
                   : cat("; the rest stays: ", moving.refusal());
      const bool is_made = from[i].list == "craftpreview" && stack_in(player, from[i]).same_kind(before[i]),
                 has_room = player.inventory().has_room("main", before[i]);
      if (is_made && !has_room && !moved)
        refuse(cat("there is no room for ", called(before[i]), before[i].count > 1 ? ", which come together" : ""));
      if (is_made && !has_room) rest = "; there is no room for more";
    }
  }
  if (!moving.stopped_by().empty()) rest = cat("; stopped by ", moving.stopped_by());
  if (!moving.has_moved()) refuse(moving.refusal().empty() ? "there is no room for it" : moving.refusal());
  return moving.told() + rest;
}

}  // namespace engine::typed
