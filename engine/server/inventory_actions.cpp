// A player moves items: within the own inventory, into nodes and detached inventories, and out of them. Whatever the
// callbacks answer or do, no item is doubled and none gets lost, unless a list says `unlimited`.
#include "engine/server/inventory_actions.h"
#include <algorithm>
#include "engine/base/guarded.h"
#include "engine/client/form_parse.h"
#include "engine/client/records.h"
#include "engine/server/commands.h"
#include "engine/server/steps.h"
#include "engine/server/wants.h"

namespace engine {

// Makes "Wall torch" of "ground:wall_torch". Without a colon rfind gives npos, and npos + 1 is 0,
// so the whole name is used. The cast to unsigned char is needed because toupper isn't defined for
// negative values.
std::string words_in(Name name) {
  const std::string text = name.str();
  std::string words = replace_all(text.substr(text.rfind(':') + 1), "_", " ");
  if (!words.empty()) words.front() = static_cast<char>(std::toupper(static_cast<unsigned char>(words.front())));
  return words;
}
// A description that is empty or merely repeats the item's name is replaced by words made from the
// name. Of a longer one the first line counts, so that it fits into a sentence.
std::string shown_name(const ItemStack& stack) {
  const std::string words = plain_text(stack.short_description());
  return words.empty() || words == stack.name.str() ? words_in(stack.name) : words.substr(0, words.find('\n'));
}

namespace {

bool is_own(const Place& place) { return place.kind == Place::player; }
// The name is left out of account for a player's own place: it may be empty or hold the player's
// name and means the same inventory. refuse_slot turns away the name of anybody else.
bool same_place(const Place& a, const Place& b) {
  return a.kind == b.kind && (a.kind == Place::player || (a.kind == Place::node ? a.pos == b.pos : a.name == b.name));
}
std::string slot_text(const SlotAt& at) {
  const std::string slot = cat(at.list, " ", at.slot);
  if (is_own(at.place)) return slot;
  return at.place.kind == Place::node ? cat(slot, " of ", at.place.pos) : cat(slot, " of ", at.place.name);
}

// Callbacks may remove an inventory, so it is looked up anew after each of them.
Inventory* inventory_at(Player player, const Place& place) {
  switch (place.kind) {
    case Place::player: return player ? &player.inventory() : nullptr;
    case Place::node: return has_meta(place.pos) ? &inventory(place.pos) : nullptr;
    case Place::detached: return find_detached(place.name);
  }
  return nullptr;
}
ItemStack stack_at(Player player, const SlotAt& at) {
  const Inventory* inventory = inventory_at(player, at.place);
  return inventory ? inventory->get(at.list, at.slot) : ItemStack();
}
// Tells an empty slot from one that is gone, which stack_at answers alike with an empty stack.
// Slots count from 1: in a list of 8, neither 0 nor 9 is there.
bool is_there(Player player, const SlotAt& at) {
  const Inventory* inventory = inventory_at(player, at.place);
  return inventory && at.slot >= 1 && at.slot <= inventory->size(at.list);
}
void set_stack(Player player, const SlotAt& at, const ItemStack& stack) {
  if (Inventory* inventory = inventory_at(player, at.place)) inventory->set(at.list, at.slot, stack);
}

// What an element of a form means by its place and list.
// One that makes no sense means a detached inventory without a name.
SlotAt list_of(Player player, const FormElement& e) {
  const std::string& place = e.part(0);
  const Name list(e.part(1));
  const OpenForm* form = open_form(player);
  if (place == "current_player") return {{}, list};
  // "context" means the node at which the form was opened, so without such a node it falls through
  // to the nameless inventory at the end.
  if (place == "context" && form && form->node) return {{Place::node, *form->node, {}}, list};
  // 9 is the length of "detached:", and 5 below that of "node:". A position that can't be read
  // ends in the nameless inventory too.
  if (place.starts_with("detached:")) return {{Place::detached, {}, place.substr(9)}, list};
  const auto pos = place.starts_with("node:") ? read_pos(std::string_view(place).substr(5)) : std::nullopt;
  return pos ? SlotAt{{Place::node, node_at(*pos), {}}, list} : SlotAt{{Place::detached, {}, {}}, list};
}

// Whether the form in view shows this list, or sends there what is clicked with shift. Before a game has given the
// inventory a form, all own ones are in view.
bool sees_list(Player player, const SlotAt& at) {
  if (is_own(at.place) && form_in_view(player).text.empty()) return true;
  return std::ranges::any_of(visible_form(player), [&](const FormElement& e) {
    if (e.type != "list" && e.type != "listring") return false;
    const SlotAt shown = list_of(player, e);
    return same_place(shown.place, at.place) && shown.list == at.list;
  });
}
bool stands_before(Player player, Pos pos) {
  constexpr double leeway = 2;
  // Measured from the eyes, with some room for a player who moves while the click is on its way:
  // at a reach of 4, a node 6 away still counts.
  return is_active(pos) && distance(player.eye_pos(), pos) <= reach(player) + leeway;
}

// An empty text means that nothing stands against the slot. This looks at who the player is and
// what the form shows; how many items may go is asked later, by ask_take, ask_put and ask_move.
Refusal refuse_slot(Player player, const SlotAt& at, bool takes) {
  const Place& place = at.place;
  if (is_own(place) && !place.name.empty() && place.name != player.name())
    return cat("that is the inventory of ", place.name);
  if (is_own(place) && at.list == "hand") return "the list hand can't be changed by hand";
  if (place.kind == Place::node) {
    if (takes && !has_privilege(player.name(), "interact"))
      return cat(player.name(), " may not touch anything (privilege interact)");
    // All three must hold: a form is open, the node is near, and this very list is shown. That is
    // asked before is_there, so the answer doesn't give away which slots a node out of view has.
    if (!open_form(player) || !stands_before(player, place.pos) || !sees_list(player, at))
      return cat(player.name(), " doesn't see what is in ", place.pos);
  }
  if (place.kind == Place::detached) {
    const DetachedRules* rules = detached_rules(place.name);
    if (!rules) return cat("there is no detached inventory ", place.name);
    if (!rules->viewer.empty() && rules->viewer != player.name())
      return cat(player.name(), " doesn't see ", place.name);
  }
  if (!is_there(player, at)) return cat("there is no slot ", slot_text(at));
  // A node's list has passed this test above, so what fails here is an own or a detached one.
  if (sees_list(player, at)) return "";
  const std::string why = cat("the form in view doesn't show ", slot_text(at));
  if (contains(form_in_view(player).text, "tabheader[")) return why + "; form shows its tabs, press another one";
  return open_form(player) ? why + "; close leaves it" : why;
}

InventoryAction taking(const SlotAt& at, const ItemStack& stack) {
  return {
      .kind = InventoryAction::take,
      .from_list = at.list,
      .to_list = {},
      .from_slot = at.slot,
      .to_slot = 0,
      .count = stack.count,
      .stack = stack,
  };
}
InventoryAction putting(const SlotAt& at, const ItemStack& stack) {
  return {
      .kind = InventoryAction::put,
      .from_list = {},
      .to_list = at.list,
      .from_slot = 0,
      .to_slot = at.slot,
      .count = stack.count,
      .stack = stack,
  };
}
// Carries no stack, unlike taking and putting: a callback that wants to know the item has to look
// into the inventory. When it is asked, the item still lies in from_slot; when it is told, it has
// left.
InventoryAction moving(const SlotAt& from, const SlotAt& to, int count) {
  return {
      .kind = InventoryAction::move,
      .from_list = from.list,
      .to_list = to.list,
      .from_slot = from.slot,
      .to_slot = to.slot,
      .count = count,
      .stack = {},
  };
}

// Hands over the rules of a node or a detached inventory, and what its functions take first.
template <class F> void with_rules(const Place& place, F f) {
  // f is called with other types for a node than for a detached inventory, which is why the
  // callers hand over lambdas with auto parameters. For a player's own place nothing is called,
  // and neither for a detached inventory that is gone. A permission then stays at its full count,
  // and the mover's later look at the slots stops the move.
  if (place.kind == Place::node) f(def_at(place.pos), place.pos);
  if (place.kind != Place::detached) return;
  if (const DetachedRules* rules = detached_rules(place.name)) f(rules->def, *find_detached(place.name));
}

// What a permission callback answers; one that fails allows nothing.
template <class F> int answer_of(F f) {
  // Stays 0 when f throws, as the assignment is then never reached.
  int answer = 0;
  guarded("permission of an inventory", [&] { answer = f(); });
  return answer;
}

Permission ask_take(Player player, const SlotAt& at, const ItemStack& stack) {
  if (is_own(at.place)) return ask_rules(player, taking(at, stack));
  // Starts at the whole stack, so a place without an allow_take gives everything; an answer can
  // change that through hear().
  Permission allowed{stack.count};
  with_rules(at.place, [&](const auto& rules, auto& where) {
    if (rules.allow_take)
      allowed.hear(answer_of([&] { return rules.allow_take(where, at.list, at.slot, stack, player); }));
  });
  return allowed;
}
Permission ask_put(Player player, const SlotAt& at, const ItemStack& stack) {
  if (is_own(at.place)) return ask_rules(player, putting(at, stack));
  Permission allowed{stack.count};
  with_rules(at.place, [&](const auto& rules, auto& where) {
    if (rules.allow_put)
      allowed.hear(answer_of([&] { return rules.allow_put(where, at.list, at.slot, stack, player); }));
  });
  return allowed;
}
// One question covers both slots, as they lie in the same place; from.place therefore stands for
// the two. Only the count is handed back, so keeps plays no part in moves within one inventory.
int ask_move(Player player, const SlotAt& from, const SlotAt& to, int count) {
  if (is_own(from.place)) return ask_rules(player, moving(from, to, count)).count;
  Permission allowed{count};
  with_rules(from.place, [&](const auto& rules, auto& where) {
    if (!rules.allow_move) return;
    allowed.hear(
        answer_of([&] { return rules.allow_move(where, from.list, from.slot, to.list, to.slot, count, player); }));
  });
  return allowed.count;
}

void tell_moved(Player player, const SlotAt& from, const SlotAt& to, int count) {
  if (is_own(from.place)) return tell_rules(player, moving(from, to, count));
  with_rules(from.place, [&](const auto& rules, auto& where) {
    if (rules.on_move)
      guarded("on_move", [&] { rules.on_move(where, from.list, from.slot, to.list, to.slot, count, player); });
  });
}
// Nodes and detached inventories hear of it first, then the rules of the player's own.
void tell_carried(Player player, const SlotAt& from, const SlotAt& to, const ItemStack& stack) {
  with_rules(from.place, [&](const auto& rules, auto& where) {
    if (rules.on_take) guarded("on_take", [&] { rules.on_take(where, from.list, from.slot, stack, player); });
  });
  // The rules of the target are looked up after on_take has run, so a detached inventory that
  // on_take removed is passed over.
  with_rules(to.place, [&](const auto& rules, auto& where) {
    if (rules.on_put) guarded("on_put", [&] { rules.on_put(where, to.list, to.slot, stack, player); });
  });
  if (is_own(from.place)) tell_rules(player, taking(from, stack));
  if (is_own(to.place)) tell_rules(player, putting(to, stack));
}

bool is_forbidden(Player player, const SlotAt& at) {
  return at.place.kind == Place::node && is_protected(at.place.pos, player.name());
}
// Which of the two sides has refused isn't always known.
MoveResult refused(Player player, const SlotAt& from, const SlotAt& to, const ItemStack& stack, bool stays = false) {
  if (is_forbidden(player, from) || is_forbidden(player, to)) return {0, "this place is protected"};
  stays |= is_own(from.place) && is_own(to.place) && to.list == "main";  // pockets take everything
  return {0, cat(shown_name(stack), stays ? " can't be taken from there" : " doesn't belong there")};
}
MoveResult changed_meanwhile() { return {0, "the slots have changed meanwhile"}; }

// Some or all of a stack, onto equal ones or into an empty slot.
MoveResult move_part(Player player, const SlotAt& from, const SlotAt& to, const ItemStack& stack, int wanted) {
  const bool within = same_place(from.place, to.place);
  ItemStack there = stack_at(player, to);
  // With 95 of at most 99 in the slot, 4 fit, and of 30 wanted only 4 are asked for. An empty slot
  // has room for at least one, even if stack_max() is lower.
  const int room = there.empty() ? std::max(1, stack.stack_max()) : there.free_space();
  ItemStack asked = stack.peek(std::min(wanted, room));
  if (asked.empty()) return {0, cat(slot_text(to), " is full")};

  // Both begin with the full count, so within one inventory, where put isn't asked, it doesn't
  // lower the result.
  Permission take{asked.count}, put{asked.count};
  if (within) {
    take.count = ask_move(player, from, to, asked.count);
  } else {
    take = ask_take(player, from, asked);
    // An endless source hands over its stack as it lies there, however many were asked for.
    if (take.keeps && take.count == asked.count) {
      // Example: 1 of an endless 10 is wanted. An empty slot gets all 10, one with room for 4 gets
      // 4. This must come before ask_put, so that the target is asked about the number that really
      // arrives.
      asked = there.empty() ? stack : stack.peek(room);
      take.count = asked.count;
    }
    put = ask_put(player, to, asked);
  }
  // Both sides must agree: if 10 may be taken but only 4 put, 4 are moved.
  const int count = std::min(take.count, put.count);
  // Asked once more for the sake of a better answer, nothing is moved here. A list that gives its
  // stack only whole refuses 1 of 5 but would let 5 go.
  if (count <= 0 && within && asked.count < stack.count && ask_move(player, from, to, stack.count) > 0)
    return {0, cat(asked.count, " ", shown_name(stack), " can't be taken by itself")};
  if (count <= 0) return refused(player, from, to, stack, take.count <= 0 && !within);

  // The callbacks may have changed the slots: what counts is what lies there now.
  ItemStack source = stack_at(player, from);
  there = stack_at(player, to);
  // The source may hold more or less than before, as long as it is the same kind and covers the
  // count. The target is judged by whether the items still fit, just below.
  if (!is_there(player, from) || !is_there(player, to) || source.count < count || !source.same_kind(stack))
    return changed_meanwhile();
  // source and there are copies, so a return before set_stack leaves both inventories as they are.
  const ItemStack moved = source.take(count);
  if (!put.keeps && there.empty()) there = moved;
  else if (!put.keeps && !there.add(moved).empty()) return changed_meanwhile();
  // A source that keeps its stack isn't lessened, and a target that keeps its own doesn't get the
  // items, so they vanish. The callbacks are told only after both slots are written.
  if (!take.keeps) set_stack(player, from, source);
  if (!put.keeps) set_stack(player, to, there);
  if (within) tell_moved(player, from, to, count);
  else tell_carried(player, from, to, moved);
  // The slot is read again after on_put, because a detached inventory may clear there what it has
  // just received.
  const bool vanishes = to.place.kind == Place::detached && (put.keeps || stack_at(player, to).empty());
  return {.count = count, .to = to.list, .is_gone = vanishes, .is_endless = take.keeps};
}

// Two whole stacks change places, so each of them is asked for.
MoveResult swap_stacks(
    Player player, const SlotAt& from, const SlotAt& to, const ItemStack& stack, const ItemStack& there) {
  // Compares whole stacks and not just their kind, as each permission was given for exactly these.
  // A swap can't go halfway, so one item more or less is enough to give it up.
  const auto unchanged = [&] {
    return is_there(player, from) && is_there(player, to) && stack_at(player, from) == stack &&
           stack_at(player, to) == there;
  };
  if (same_place(from.place, to.place)) {
    // Anything below the full count refuses the swap: if 9 of 10 may go, the tenth would have no
    // slot left.
    if (ask_move(player, from, to, stack.count) < stack.count) return refused(player, from, to, stack);
    if (ask_move(player, to, from, there.count) < there.count)
      return {0, cat(shown_name(there), " lies in that slot already")};
    if (!unchanged()) return changed_meanwhile();
    set_stack(player, from, there);
    set_stack(player, to, stack);
    tell_moved(player, from, to, stack.count);
    tell_moved(player, to, from, there.count);
    return {stack.count};
  }

  const Permission take = ask_take(player, from, stack), put = ask_put(player, to, stack);
  if (take.count < stack.count || put.count < stack.count)
    return refused(player, from, to, stack, take.count < stack.count);
  if (put.keeps) {  // what is put there vanishes, so nothing comes back
    if (!unchanged()) return changed_meanwhile();
    if (!take.keeps) set_stack(player, from, {});
    tell_carried(player, from, to, stack);
    return {stack.count};
  }
  // The way back needs two permissions of its own. Nothing has been written so far, so a refusal
  // here leaves both stacks where they are.
  const Permission take_back = ask_take(player, to, there), put_back = ask_put(player, from, there);
  // A slot that keeps its stack has no room for the other one, unless that one vanishes there.
  const bool fits = !take_back.keeps && (!take.keeps || put_back.keeps);
  if (take_back.count < there.count || put_back.count < there.count || !fits)
    return refused(player, to, from, there, take_back.count < there.count);
  if (!unchanged()) return changed_meanwhile();
  set_stack(player, to, stack);
  // An endless source goes on showing its stack. Otherwise the other stack takes its place, or the
  // slot is left empty if what is put there vanishes.
  if (!take.keeps) set_stack(player, from, put_back.keeps ? ItemStack() : there);
  tell_carried(player, from, to, stack);
  tell_carried(player, to, from, there);
  return {stack.count};
}

}  // namespace

constinit Callbacks<std::optional<int>(Player, Inventory&, const InventoryAction&)> allow_inventory_action;
constinit Callbacks<void(Player, Inventory&, const InventoryAction&)> on_inventory_action;

Permission ask_rules(Player player, const InventoryAction& action) {
  Permission allowed{action.count};
  for (const auto& f : allow_inventory_action.all()) {
    // Begins as 0 so that a callback that fails forbids the action. One that returns nothing has
    // no opinion and leaves the permission as it is. Every callback is asked, also after one has
    // said no.
    std::optional<int> answer = 0;
    guarded("allow_inventory_action", [&] { answer = f(player, player.inventory(), action); });
    if (answer) allowed.hear(*answer);
  }
  return allowed;
}
void tell_rules(Player player, const InventoryAction& action) {
  on_inventory_action.run("on_inventory_action", player, player.inventory(), action);
}

MoveResult move_items(Player player, const SlotAt& from, const SlotAt& to, int count) {
  if (!player) return {0, "nobody is there"};
  press_keys(player);  // or the first step of who came here takes back what they lay out now
  if (player.health() <= 0) return {0, cat(player.name(), " is dead")};
  if (Refusal no = refuse_slot(player, from, true); !no.empty()) return {0, no};
  if (Refusal no = refuse_slot(player, to, false); !no.empty()) return {0, no};
  if (is_own(to.place) && to.list == "craftpreview") return {0, "nothing can be put into the list craftpreview"};
  // The preview isn't moved like other stacks: take_crafted does the crafting and brings the
  // result to the target, so none of the steps below apply.
  if (is_own(from.place) && from.list == "craftpreview") {
    MoveResult crafted = take_crafted(player, to, count);
    crafted.to = to.list;
    return crafted;
  }
  // Without this, 10 items moved onto themselves would double: the source copy is written back as
  // 0, then the target copy as 10 + 10. As same_place goes by the place and not the player's name,
  // two spellings of the own inventory are caught as well.
  if (same_place(from.place, to.place) && from.list == to.list && from.slot == to.slot)
    return {0, "that is the same slot"};

  const ItemStack stack = stack_at(player, from), there = stack_at(player, to);
  if (stack.empty()) return {0, cat(slot_text(from), " is empty")};
  // 0 or less means the whole stack, and a count above what lies there is cut down to it.
  const int wanted = count > 0 ? std::min(count, stack.count) : stack.count;
  MoveResult result;
  // Part of a stack can't trade places with another kind, because the rest would still fill the
  // slot: 5 of 10 stones onto a stick are refused, all 10 are swapped.
  if (there.empty() || there.same_kind(stack)) result = move_part(player, from, to, stack, wanted);
  else if (wanted == stack.count) result = swap_stacks(player, from, to, stack, there);
  else return {0, cat(slot_text(to), " holds something else")};
  if (result.count) open_inventory(player);
  // Done after a refusal as well, since the callbacks that were asked may have changed the
  // inventory.
  update_craft_preview(player);
  return result;
}

namespace {

// Where a click with shift sends what lies there, the nearest list first.
std::vector<SlotAt> ways_out(Player player, const SlotAt& from) {
  // From any list but the player's own main there is one way, into main. From main the lists of
  // the form's ring are tried.
  const SlotAt pockets{{}, "main"};
  const auto is_list = [](const SlotAt& a) {
    return [&a](const SlotAt& b) { return same_place(a.place, b.place) && a.list == b.list; };
  };
  if (!is_list(pockets)(from)) return {pockets};
  std::vector<SlotAt> ring;
  for (const FormElement& e : visible_form(player))
    if (e.type == "listring") ring.push_back(list_of(player, e));
  // Turns the ring until it begins with the clicked list, which is then erased. From main in a
  // ring of chest, main, craft this leaves craft, chest.
  if (const auto here = std::ranges::find_if(ring, is_list(from)); here != ring.end()) std::ranges::rotate(ring, here);
  std::erase_if(ring, is_list(from));
  return ring;
}

bool is_wanted(const SlotAt& way, const ItemStack& stack) {
  if (way.place.kind != Place::node) return true;
  const auto* asked = def_at(way.place.pos).fields[wants];
  // A node without the field wants takes part with all items; its permission callbacks are still
  // asked when something is moved.
  return !asked || (*asked)(way.place.pos, way.list, stack);
}

}  // namespace

MoveResult move_along_ring(Player player, const SlotAt& from) {
  if (!is_there(player, from)) return {0, cat("there is no slot ", slot_text(from))};
  const ItemStack clicked = stack_at(player, from);
  if (clicked.empty()) return {0, cat(slot_text(from), " is empty")};
  const bool crafts = is_own(from.place) && from.list == "craftpreview";
  std::vector<SlotAt> ways = ways_out(player, from);
  if (ways.empty()) return {0, cat("the form has no list to which ", from.list, " could go")};
  // Taken out before anything is tried, so that an unwanted item gets the answer that it doesn't
  // belong there, and not that there is no room.
  std::erase_if(ways, [&](const SlotAt& way) { return !is_wanted(way, clicked); });
  if (ways.empty()) return {0, cat(shown_name(clicked), " doesn't belong there")};

  const MoveResult no_room{0, cat("there is no room for ", shown_name(clicked))};
  MoveResult all = no_room;
  bool is_taken = false;  // the slot for such items, by another one; one's own slots take many kinds
  for (const SlotAt& way : ways) {
    const bool takes_all = is_own(way.place) && way.list == "main";  // where it finds no room, there is none
    const Inventory* inventory = inventory_at(player, way.place);
    const int slots = inventory ? inventory->size(way.list) : 0;
    // Two rounds through the list: first onto stacks of the same kind, then into empty slots, so
    // that no new stack is begun while an old one has room.
    for (const bool into_empty : {false, true})
      for (int slot = 1; slot <= slots; ++slot) {
        // What comes out may be followed by something else, which stays, and by more than was there at the click.
        const ItemStack stack = stack_at(player, from);
        // The source is read anew for every slot, and the loop ends when another kind lies there
        // or as much has gone as was clicked. Crafting has no such count and goes on while the
        // same result comes out.
        if (!stack.same_kind(clicked) || (!crafts && all.count >= clicked.count)) return all;
        const SlotAt to{way.place, way.list, slot};
        const ItemStack there = stack_at(player, to);
        // In a slot of another place, an item of a different def().kind doesn't count as being in
        // the way. If only such items are met, the answer stays what the last refusal said.
        const bool is_alike = is_own(to.place) || there.def().kind == stack.def().kind;
        is_taken |= !takes_all && !there.empty() && !there.same_kind(stack) && is_alike;
        if (there.empty() != into_empty || !(into_empty || there.same_kind(stack))) continue;
        // Asks for what is still left: of 10 clicked, after 4 have gone, 6.
        MoveResult moved = move_items(player, from, to, crafts ? stack.stack_max() : clicked.count - all.count);
        if (!moved.count && (is_forbidden(player, from) || is_forbidden(player, to))) return moved;
        // A refusal is kept only while nothing has moved. If 4 went into the first slot and the
        // second refuses, the result still says 4.
        if (moved.count || !all.count) {
          moved.count += all.count;
          all = moved;
        }
        // An endless source never runs down and would fill slot after slot.
        if (all.is_endless) return all;
      }
    // The first list that took something is the last one tried, so a stack isn't spread over
    // several lists; what didn't fit stays where it was.
    if (all.count) return all;
  }
  return is_taken ? no_room : all;
}

// The item's own rule decides what becomes of the stack: it answers the rest.
Refusal drop_wielded(Player player, int count) {
  if (!player) return "nobody is there";
  if (player.health() <= 0) return cat(player.name(), " is dead");
  const SlotAt hand{{}, "main", player.wield_slot()};
  const ItemStack held = stack_at(player, hand);
  if (held.empty()) return "there is nothing in the hand";
  ItemStack given = held.peek(count > 0 ? count : held.count);
  // The rules may allow fewer than were asked for. Only that many go to the handler, and with 0
  // the stack is empty and the drop is refused.
  given.count = ask_rules(player, taking(hand, given)).count;
  if (given.empty()) return cat(shown_name(held), " can't be dropped");

  const ItemStack asked = given;
  const auto& handler = held.def().on_drop;
  guarded("dropping", held.name, [&] {
    const Answer answer = handler ? handler(given, player, player.pos()) : drop_item(given, player, player.pos());
    // No answer leaves given as it was, and so does a handler that fails. Both then equal asked
    // below, which means that nothing was dropped.
    if (answer) given = *answer;
  });
  if (given == asked) return cat(shown_name(held), " can't be dropped");
  ItemStack now = stack_at(player, hand);  // the handler may have changed it
  // First all that was handed over is taken off, then the handler's rest is added. With 10 in the
  // hand, 5 asked and 2 given back, the hand goes to 5 and then to 7. If the handler put another
  // kind into the hand, nothing is taken off it.
  if (now.same_kind(held)) now.take(asked.count);
  const ItemStack rest = now.add(given);
  set_stack(player, hand, now);
  // What the hand can't hold, such as a rest of another kind, goes to the player elsewhere or to
  // the ground.
  give_or_drop(player, player.pos(), rest);
  // Tells only what is really gone: 5 asked and 2 given back make 3. A rest of another kind
  // doesn't count, so then all 5 are told as taken.
  tell_rules(player, taking(hand, asked.peek(asked.count - (given.same_kind(asked) ? given.count : 0))));
  return "";
}

}  // namespace engine
