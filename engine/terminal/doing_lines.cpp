// Lines that do something; each answer tells what has changed.
#include "engine/terminal/typed.h"
#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <set>
#include "engine/base/clock.h"
#include "engine/base/per_game.h"
#include "engine/client/bursts.h"
#include "engine/client/hud.h"
#include "engine/client/records.h"
#include "engine/client/seen.h"
#include "engine/defs/clicked.h"
#include "engine/defs/losses.h"
#include "engine/defs/ripe.h"
#include "engine/server/builtin_commands.h"
#include "engine/server/play.h"
#include "engine/server/steps.h"
#include "engine/terminal/alarm.h"
#include "engine/terminal/approach.h"
#include "engine/terminal/building.h"
#include "engine/terminal/called.h"
#include "engine/terminal/draw_form.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/form_lists.h"
#include "engine/terminal/flight.h"
#include "engine/terminal/harming.h"
#include "engine/terminal/holding.h"
#include "engine/terminal/journey.h"
#include "engine/terminal/look.h"
#include "engine/terminal/moment.h"
#include "engine/terminal/walk.h"
#include "engine/terminal/way.h"

namespace engine::typed {
namespace {

constexpr double at_feet = 2.5;
constexpr double lid_seconds = 0.3;  // what opens takes a moment until one sees inside

using Heard = std::shared_ptr<const Effect>;
Heard last_heard(Player player) {
  const std::vector<Heard>& all = waiting_effects(player);
  return all.empty() ? Heard() : all.back();
}
// Of a bell, say, one hears what it does.
std::string sound_since(const Heard& last, const Moment& before) {
  const std::vector<Heard>& all = waiting_effects(before.player);
  for (auto effect = all.rbegin(); effect != all.rend() && *effect != last; ++effect) {
    const std::optional<Vec> from = (*effect)->place.pos;
    const bool is_its_own = from && before.aim.kind == Pointed::node && node_at(*from) == before.aim.under;
    const bool is_knock =
        is_its_own &&
        ((*effect)->what.name == def_at(before.aim.under).sounds.dig.name ||
            contains((*effect)->what.name.text(), "_dig_"));
    if ((*effect)->kind == Effect::sound && is_its_own && !is_knock)
      return cat("you hear: ", sound_words((*effect)->what));
  }
  return "";
}

// Such as a bucket that somebody has filled with their pockets full.
bool is_left_lying(Player player, Object thing) {
  const std::string* item = thing ? thing[item_entity::itemstring] : nullptr;
  return item && !player.inventory().has_room("main", ItemStack::read(*item));
}

struct Spoken {
  std::map<std::string, std::string> about;  // for each player what they did it to when the game last said something
};
PerGame<Spoken> spoken;

// What stands over the view since somebody has tried to sleep says nothing about the stone that they click on next.
void leave_out_old_words(std::vector<std::string>& lines, const Moment& before, const Moment& after) {
  const std::string thing = cat(before.shown, before.target.name);
  std::string& about = spoken->about[before.player.name()];
  if (after.sentences != before.sentences) about = thing;
  else if (about != thing) std::erase_if(lines, [&](const auto& line) { return after.sentences.contains(line); });
}

// A dog sits down at a click, whatever is in the hand.
std::string told_refusal(Object creature, const ItemStack& offered) {
  const std::vector<Name> food = creature ? food_of(creature) : std::vector<Name>();
  if (food.empty() || !is_food(offered) || std::ranges::count(food, offered.name)) return "";
  return cat(called(creature), " doesn't want ", called(offered.name), ", but likes ", called(food.front()));
}

// Does something and tells what came of it, or "nothing changes" and why.
template <class F, class G>
std::string changes(Hand& hand, F act, G why_not, bool listens = true, bool strikes = false) {
  Moment before(hand.player(), hand.target());
  if (strikes && before.target.is_creature) before.afloat.clear();  // orbs and arrows that end there are no answer
  const Heard last = last_heard(hand.player());
  const LeftLying lying(hand.player(), node_at(hand.player().pos()));
  act();
  note_finds_left(hand.player(), lying);  // as of who fishes with their pockets full
  const Moment after(hand.player(), before.aim);
  std::vector<std::string> lines = outcome_since(before, after);
  leave_out_old_words(lines, before, after);
  const bool is_told = after.target.condition != before.target.condition && after.target.health == before.target.health;
  if (const std::string refusal = is_told ? told_refusal(before.aim.target(), before.player.wielded()) : "";
      !refusal.empty())
    lines.push_back(refusal);
  for (const auto& [id, thing] : after.near)
    if (!before.near.contains(id) && thing.away < at_feet && is_left_lying(before.player, Object(id)))
      lines.push_back(cat("you have no room for ", thing.name));
  const bool falls_shut = before.under.name != after.under.name,  // the lid of a chest, by itself
      is_tuned = lines.size() == 1 && lines[0].ends_with(" changes");
  const std::string sound = listens && !falls_shut && (lines.empty() || is_tuned) ? sound_since(last, before) : "";
  if (!sound.empty()) lines.push_back(sound);
  if (!lines.empty()) return join(lines, "\n");
  std::string why = why_not(before);
  if (why.empty() && before.aim.kind == Pointed::node) why = cat("you aim at ", called_at(before.aim.under));
  return cat("nothing changes", why.empty() ? "" : "; ", why);
}

// Who or what they aim at, when it is there still.
std::string why_unmoved(const Moment& before) {
  if (before.aim.kind == Pointed::nothing) return "you aim at nothing within reach";
  if (before.aim.kind == Pointed::node)
    if (const std::string owner = other_owner(before.player, before.aim.under); !owner.empty())
      return cat(called_at(before.aim.under), " belongs to ", owner);
  if (before.aim.kind == Pointed::node)
    if (const auto* keeper = def_at(before.aim.under).fields[kept_shut_by])
      if (const std::optional<Pos> lid = (*keeper)(before.aim.under))
        return cat(called_at(*lid), " above it keeps it shut");
  const Object target = before.aim.target();
  const std::string riders = target ? told_riders(target) : "";
  if (target && target == before.player.parent() && !is_creature(target)) return "you sit there yourself";
  if (!riders.empty() && !is_creature(target)) return riders;
  if (const Object own = before.player.parent(); own && own != target && target && target[seats])
    return cat("you sit on ", called(own), ": get off first");
  const std::string state = target ? state_words(target) : "";
  const ItemStack held = before.player.wielded();
  if (target && held.def().kind != ItemKind::tool && is_sated(target, held))
    return cat(called(target), " has eaten enough");
  if (target && state.empty()) return cat("you aim at ", called(target));
  return state.empty() ? "" : cat(called(target), ": ", state);
}

// Whoever only looks towards it would break the window before it.
bool is_aimed_at(Hand& hand, Words words) {
  const bool is_named = !read_number(Words(words).word("NAME")) && Words(words).word("NAME") != "object";
  return is_named ? is_called(hand.target(), words.rest("NAME")) : hand.target().kind != Pointed::nothing;
}

// Who shoots, eats or strikes on horseback doesn't mean the horse. A cart is pushed by a blow.
void look_past_seat(Hand& hand) {
  const Object seat = hand.player().parent();
  if (seat && is_creature(seat) && hand.target().target() == seat) hand.aim_at_nothing();
}

// The head of a zombie that lies there, for who says "zombie".
bool is_piece(const Pointed& thing, const std::string& wanted) {
  if (is_named_after_creature(thing, wanted)) return true;
  return thing.target() && thing.target()[item_entity::itemstring] && fit(wanted, called(thing)) < Fit::by_end;
}

// Who sees a ball of fire come strikes it in the one moment in which it is at hand.
bool await_missile(Hand& hand, const std::string& name) {
  constexpr double longest = 9;  // s
  const Player player = hand.player();
  Object missile = missile_coming(player);
  if (!missile || fit(name, called(missile)) == Fit::no) return false;
  const auto is_far = [&] { return !refuse_pointing(player, pointed_object(missile)).empty(); };
  // What bursts beside them meanwhile, or flies ahead of it, is no reason to let it come.
  const double least = player.health() / 2;
  wait_a_moment(hand, longest, [&] {
    const Object next = missile_coming(player);
    if (next) missile = next;
    return next && is_far() && player.health() > least;
  });
  if (!missile || is_far()) return false;
  hand.aim(missile);
  return true;
}

// Who says "wolf" means the wild one.
void look_past_companions(Hand& hand, const std::string& name) {
  constexpr int near = 16;
  const Player player = hand.player();
  const Object met = hand.target().target();
  if (!met || !is_companion(met) || hunts(met, player)) return;
  for (const Pointed& other : things_called(player, name, near)) {
    const Object wild = other.target();
    if (!wild || !is_creature(wild) || is_companion(wild) || !can_see(player, other)) continue;
    const std::string text = cat("object ", wild.id());
    Words words(text);
    const std::string told = aim(hand, words);
    const Pos there = node_at(wild.pos());
    if (hand.target().target() != wild) refuse(cat(told, "; walk ", there.x, " ", there.z, " first"));
    return;
  }
}

// "hit zombie" turns to it first.
void aim_at_named(Hand& hand, Words& words) {
  if (!words.left()) return;
  if (words.left() == 1 && read_number(Words(words).word("NAME")))
    refuse("a number before the line does it so many times: 3 hit zombie");
  const Words wanted = words;
  const std::string name = Words(wanted).rest("NAME");
  if (await_missile(hand, name)) return;
  const auto seen = find_in_sight(hand.player(), name);
  if (seen && is_piece(*seen, name)) refuse(cat("you see no ", name, " near you, only ", called(*seen)));
  if (seen) refuse_harmless_other(hand, *seen, name, "hit");
  const std::string told = aim(hand, words);
  if (is_named_after_creature(hand.target(), name))
    refuse(cat("you see no ", name, " near you, only ", called(hand.target())));
  if (!is_aimed_at(hand, wanted)) refuse(cat(told, "; walk ", name, " first"));
  refuse_harmless_other(hand, hand.target(), name, "hit");
  look_past_companions(hand, name);
}

// Whoever says "grass" means the tuft over there, not the block of earth at their feet that has it in its name, and who
// says "wood" a tree, not the post beside their door. Nothing when the near one is meant.
std::optional<Pointed> meant_elsewhere(Player player, const Pointed& near, const std::string& wanted) {
  constexpr int near_enough = 24, in_sight = 64;
  if (near.kind != Pointed::node) return {};
  const bool is_bare = is_post(wanted, near.under), is_house = is_bare && is_post_of_house(wanted, near);
  const auto fit_of = [&](Name name) {
    return std::max(fit(wanted, called(name)), is_kind_of_tree(wanted, name) ? Fit::by_end : Fit::no);
  };
  const Node node = get_node(near.under);
  const Fit fits = fit_of(node.name);
  if (!is_bare && fits == Fit::whole) return {};
  for (const ItemStack& drop : node_drops(node))
    if (!is_bare && fit_of_item(wanted, drop.name) >= Fit::by_end) return {};
  for (const Pointed& thing : things_called(player, wanted, is_house ? in_sight : near_enough)) {
    if (thing.kind != Pointed::node) continue;
    const Fit there = fit_of(node_name(thing.under));
    if (!is_bare && (there <= fits || there < Fit::by_end)) return {};  // the best ones come first
    if (is_bare && (is_post(wanted, thing.under) || is_left_hanging(player, thing.under))) continue;
    if (can_see(player, thing)) return thing;
  }
  return {};
}

// Whoever says "wheat" harvests it, and leaves what still grows. That has names of its own.
bool is_too_young(const Pointed& thing, const std::string& wanted) {
  if (thing.kind != Pointed::node) return false;
  const Name* ripe = def_at(thing.under).fields[ripens_into];
  return ripe && fit_of_item(wanted, *ripe) != Fit::no;
}

// Grass grows on it, and it is none: nobody who wants seeds digs up the floor of their house.
bool is_turf(const Pointed& thing, const std::string& wanted) {
  if (thing.kind != Pointed::node || !group(get_node(thing.under), "soil")) return false;
  const auto is_it = [&](const ItemStack& drop) { return fit_of_item(wanted, drop.name) != Fit::no; };
  return fit(wanted, called_at(thing.under)) == Fit::by_phrase &&
         std::ranges::none_of(node_drops(get_node(thing.under)), is_it);
}

// Who harvests apples takes neither the trees nor the planks of their house, which only have that in their names.
bool is_named_after(const Pointed& thing, const std::string& wanted) {
  if (thing.kind != Pointed::node || fit(wanted, called_at(thing.under)) != Fit::by_phrase) return false;
  const auto gives_it = [&](const ItemStack& drop) { return fit_of_item(wanted, drop.name) >= Fit::by_end; };
  const auto is_it = [&](const ItemDef* item) {
    return item->kind == ItemKind::node && fit(wanted, called(item->name)) == Fit::whole;
  };
  return std::ranges::none_of(node_drops(get_node(thing.under)), gives_it) && std::ranges::any_of(all_items(), is_it);
}
std::optional<Pointed> find_by_whole_name(Player player, const std::string& wanted) {
  constexpr int far = 64;
  for (const Pointed& thing : things_called(player, wanted, far)) {
    if (fit(wanted, called(thing)) != Fit::whole) return {};  // the best ones come first
    if (can_see(player, thing)) return thing;
  }
  return {};
}

// Over it one may have come; over a trunk nobody does.
bool carries_feet(Player player, Pos pos) {
  const ItemDef& def = def_at(pos);
  return def.walkable && !def.groups["tree"] && has_room(player, Vec(pos) + Vec{0, 0.5, 0});
}
// Without it the next step is too high.
bool leads_up(Player player, Pos pos) {
  constexpr Pos higher[] = {{1, 1, 0}, {-1, 1, 0}, {0, 1, 1}, {0, 1, -1}};
  return carries_feet(player, pos) && std::ranges::any_of(higher, [&](Pos step) {
    return carries_feet(player, pos + step);
  });
}

// Whether there is one within reach that can be dug; what lies on the ground can't. The walls of a mine come before its
// floor, that before the steps that lead out, and what one stands on comes last.
bool aim_at_dug(Hand& hand, const std::string& wanted) {
  const Player player = hand.player();
  std::vector<Pointed> near = things_called(player, wanted, static_cast<int>(reach(player)) + 1);
  // Of two chests or crafting tables one means that at which one looks, and never the full one beside it.
  const Pointed seen = hand.target();
  const auto is_seen = [&](const Pointed& thing) { return thing.kind == Pointed::node && thing.under == seen.under; };
  const bool is_used =
      seen.kind == Pointed::node && (has_meta(seen.under) || is_clicked(seen.under)) && !is_too_young(seen, wanted);
  if (is_used && std::ranges::any_of(near, is_seen)) return true;
  const auto spares = [&](bool (*is_needed)(Player, Pos)) {
    std::ranges::stable_partition(near, [&](const Pointed& thing) {
      return thing.kind != Pointed::node || !is_needed(player, thing.under);
    });
  };
  spares(carries_feet);
  spares(leads_up);
  spares([](Player digger, Pos pos) { return !loss_of_find(digger, pos).empty(); });
  spares(stands_on);
  return std::ranges::any_of(near, [&](const Pointed& thing) {
    const bool lies_there = thing.target() && thing.target()[item_entity::itemstring];  // also high up on leaves
    return !lies_there && !can_be_picked_up(player, thing) && !is_too_young(thing, wanted) && look_at(hand, thing);
  });
}

// When the rest of a trunk hangs out of reach, one goes on to the next tree; in a wood its crown shows where it stands.
std::optional<Pointed> find_other_tree(Player player, const std::string& wanted, const std::vector<Pos>& given_up) {
  constexpr int near = 40, far = 64;
  for (const int radius : {near, far}) {
    std::optional<Pointed> hidden;
    for (const Pointed& thing : things_called(player, wanted, radius)) {
      const bool is_tree = thing.kind == Pointed::node && group(get_node(thing.under), "tree");
      if (!is_tree || is_at_one_of(given_up, thing.under) || is_post_of_house("tree", thing)) continue;
      if (is_left_hanging(player, thing.under)) continue;
      if (can_see(player, thing)) return thing;
      if (!hidden && !is_post("tree", thing.under)) hidden = thing;
    }
    if (hidden) return hidden;
  }
  return {};
}

// The hand gets to a trunk through its leaves. False when none of them is within reach.
bool dig_leaves_before(Hand& hand, const Pointed& trunk) {
  const Player player = hand.player();
  const auto leaves = lies_behind(player.eye_pos(), middle_of(trunk));
  const bool is_free = !leaves || !group(get_node(*leaves), "leaves");
  return !is_free && look_at(hand, pointed_node(*leaves, *leaves)) && hand.dig();
}

// Who has come down into a bush whose trunk they took can't climb out of it.
bool dig_out_of_bush(Hand& hand, Vec goal) {
  constexpr std::size_t widest = 4;
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  std::vector<Pos> room{node_at(hand.player().pos() + Vec{0, 0.1, 0})}, walls;
  for (std::size_t i = 0; i < room.size(); ++i)
    for (const Pos side : sides) {
      const Pos next = room[i] + side;
      if (std::ranges::count(room, next)) continue;
      (def_at(next).walkable || def_at(next.above()).walkable ? walls : room).push_back(next);
      if (room.size() > widest) return false;
    }
  std::ranges::stable_sort(walls, {}, [&](Pos wall) { return distance(Vec(wall), goal); });
  for (const Pos wall : walls)
    for (const Pos leaves : {wall.above(), wall})
      if (group(get_node(leaves), "leaves") && look_at(hand, pointed_node(leaves, leaves))) return hand.dig();
  return false;
}

Name lighter_of(Pos pos) {
  const auto lighter = def_at(pos).fields[lit_by];
  return lighter ? *lighter : Name();
}

// Such as shears, which no boat notices.
bool strikes_nothing(const ItemStack& held) {
  const ToolCaps* caps = held.def().tool;
  return caps && std::ranges::none_of(caps->damage, [](const DamageGroup& group) { return group.amount > 0; });
}

// Or one would throw the snowball that has just come into the hand, eat the berries, or set fire to their bush or to
// the TNT that one means to take up.
void free_hand(Hand& hand, bool digs = true) {
  const Player player = hand.player();
  const Name torch = digs && hand.target().kind == Pointed::node ? lighter_of(hand.target().under) : Name();
  const bool strikes_thing = !digs && hand.target().target() && !is_creature(hand.target().target());
  const auto is_used = [&](int slot) {
    const ItemStack stack = player.inventory().get("main", slot);
    if (strikes_thing && strikes_nothing(stack)) return true;
    return (!torch.empty() && stack.name == torch) || (stack.def().on_use && !(digs && stack.def().groups["hoe"]));
  };
  if (!is_used(player.wield_slot())) return;
  const auto damage_of = [&](int slot) {
    const ItemStack stack = player.inventory().get("main", slot);
    int damage = 0;
    if (stack.def().groups["weapon"] && !is_used(slot))
      for (const DamageGroup& group : stack.tool_caps().damage) damage += group.amount;
    return damage;
  };
  int best = 1;  // of the weapons, for who has shot so far
  for (int slot = 2; slot <= hotbar(player).slots; ++slot)
    if (damage_of(slot) > damage_of(best)) best = slot;
  if (!digs && is_creature(hand.target().target()) && damage_of(best) > 0) {
    hand.slot(best);
    return;
  }
  for (const bool is_empty : {true, false})
    for (int slot = 1; slot <= hotbar(player).slots; ++slot)
      if (player.inventory().get("main", slot).empty() == is_empty && !is_used(slot)) {
        hand.slot(slot);
        return;
      }
}

// With some hoes one digs nothing, and takes another thing into the hand for all but the ground.
bool tills_by_click(const ItemStack& held) { return held.def().groups["hoe"] && held.def().on_use; }

// What one had in the hand before the work comes back into it.
class HandFilledAgain {
 public:
  explicit HandFilledAgain(Hand& hand) : hand_(hand), slot_(hand.player().wield_slot()) {}
  ~HandFilledAgain() {
    static_cast<void>(refuses([&] {
      if (hand_.player().wield_slot() != slot_) hand_.slot(slot_);
    }));
  }
  HandFilledAgain(const HandFilledAgain&) = delete;
  HandFilledAgain& operator=(const HandFilledAgain&) = delete;

 private:
  Hand& hand_;
  int slot_;
};

bool is_outside(Pos pos) { return natural_light_at(pos, 0.5) == 15; }

// Nobody goes far for an ore that they have passed an hour ago, only as none is here. In a wood the next tree is meant.
void stay_in_mine(Player player, const std::string& wanted) {
  constexpr double near = 24;
  const auto passed = find_passed(player, wanted);
  if (!passed || group(get_node(passed->under), "tree")) return;
  if (is_outside(node_at(player.eye_pos())) && is_outside(passed->under.above())) return;
  const auto will_do = [&](Vec feet) { return distance(feet, passed->under) < reach(player); };
  const Way way = find_way(player, passed->under, will_do);
  if (way.arrives && length_of(way, player.pos()) <= near) return;
  remember_told(player, passed->under);
  refuse(cat("no ", wanted, " can be seen from here; walk ", wanted, " goes to the one that you have passed, ",
      std::lround(distance(player.pos(), passed->under)), " away, at ", passed->under));
}

// Nor do they leave their mine without a word for one that they see far off.
void ask_before_far_one(Player player, const Pointed& seen) {
  constexpr double near = 24;
  const bool is_tree = seen.kind != Pointed::node || group(get_node(seen.under), "tree");
  if (is_tree || sees_daylight(node_at(player.eye_pos())) || is_asked_about(player, seen.under)) return;
  const Way way = find_way(player, seen.under, [&](Vec feet) { return distance(feet, seen.under) < reach(player); });
  const double length = way.arrives ? length_of(way, player.pos()) : 0;
  if (length <= near) return;
  ask_about(player, seen.under);
  refuse(cat("the way to ", called(seen), " at ", seen.under, " is about ", std::lround(length),
      " long: type it again to take it"));
}

// They stand before it then, so that a click opens it, unless their step has done so.
void stay_before_door(Hand& hand, Pos goal, Pos door) {
  if (opens_before(hand, door)) return;
  refuse(cat("still out of reach: ", called_at(goal), " at ", goal, "; ", told_door(door), told_key(hand, door)));
}

// From a shut room they would look for a way to one tree after the other, all in vain, or go down into their mine, as
// that comes nearer to the tree than their door does.
void stay_in_room(Hand& hand, Pos tree, const std::string& wanted) {
  const Player player = hand.player();
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  const Pos head = node_at(player.eye_pos());
  const bool is_tree_outside = std::ranges::any_of(sides, [&](Pos side) { return sees_daylight(tree + side); });
  if (!is_tree_outside || is_outside(head)) return;
  const auto will_do = [&](Vec feet) { return distance(feet, tree) < reach(player); };
  if (sees_daylight(head) || leads_into_daylight(player, player.pos())) {
    constexpr double so_much_shorter = 0.5;
    const Way open = find_way(player, tree, will_do);
    const double longest = open.arrives ? so_much_shorter * length_of(open, player.pos()) : any_height;
    if (const auto way = door_on_way(player, tree, will_do, longest)) stay_before_door(hand, tree, way->node);
    return;
  }
  const auto door = door_before(player, tree, will_do);
  if (!door) refuse(unseen(player, wanted));
  stay_before_door(hand, tree, *door);
}

// Who says "ore" means one that their pickaxe can dig, when they see some, and whose find doesn't burn in lava below
// it. Who says "iron" doesn't mean their door.
bool go_to_other_ore(Hand& hand, const Pointed& best, const std::string& wanted) {
  constexpr int in_sight = 24, most_ways = 6;
  const auto is_vain = [&](const Pointed& thing) { return !told_vain_work(hand.player(), thing.under, true).empty(); };
  const auto kind = [](const Pointed& thing) { return split(called(thing), " ").back(); };
  const auto burns = [&](const Pointed& thing) { return !loss_of_find(hand.player(), thing.under).empty(); };
  int ways = 0;
  const auto is_close = [&](const Pointed& thing) {
    if (++ways > most_ways) return false;
    const auto will_do = [&](Vec feet) { return distance(feet, thing.under) < reach(hand.player()); };
    const Way way = find_way(hand.player(), thing.under, will_do);
    return way.arrives && length_of(way, hand.player().pos()) <= in_sight;
  };
  if (best.kind != Pointed::node || (!is_vain(best) && !burns(best))) return false;
  for (const Pointed& thing : things_called(hand.player(), wanted, in_sight)) {
    if (thing.kind != Pointed::node || kind(thing) != kind(best) || is_vain(thing) || burns(thing)) continue;
    if (!can_see(hand.player(), thing) || (burns(best) && !is_close(thing))) continue;
    if (reach_from_ledge(hand, thing)) return true;
    if (way_into_pit(hand.player(), thing)) continue;
    approach(hand, thing);
    return distance(hand.player().eye_pos(), thing.under) < reach(hand.player()) && look_at(hand, thing);
  }
  return false;
}

// "dig wood" goes there when there is none within reach. What lies on the way is picked up first.
void go_to_named(Hand& hand, Words& words) {
  constexpr int most_ways = 10, most_leaves = 16, near = 24, most_given_up = 3, most_pieces = 64;
  if (!words.left()) return;
  const Thinking thinking;
  const bool is_counted = read_number(Words(words).word("NAME")).has_value();
  if (is_counted && words.left() <= 2) refuse("a number before the line does it so many times: 3 dig wood");
  if (is_counted) refuse("write a name, a place as in 3 9 1, or two places");
  const std::string wanted = words.rest("NAME");
  const std::size_t last = wanted.rfind(' ');
  const bool ends_with_number = last != wanted.npos && read_number(wanted.substr(last + 1));
  if (ends_with_number && !find_in_sight(hand.player(), wanted))  // "wallpaper 0" is there, "wood 3" isn't
    refuse("a number before the line does it so many times: 3 dig wood");
  std::string away;
  std::optional<Vec> asked;
  const Vec agreed = place_asked_about(hand.player());
  std::vector<Pos> given_up;  // trees
  std::set<std::string> out_of_reach;
  const auto is_far = [&](const Pointed& thing) {
    return distance(hand.player().eye_pos(), middle_of(thing)) > reach(hand.player());
  };
  const auto go_to_other_tree = [&] {
    const auto tree = find_other_tree(hand.player(), wanted, given_up);
    if (tree) stay_in_room(hand, tree->under, wanted);
    if (tree) approach(hand, *tree);
    if (tree && is_far(*tree)) given_up.push_back(tree->under);
    return tree.has_value();
  };
  for (int i = 0, leaves = 0, pieces = 0; i < most_ways && given_up.size() < most_given_up; ++i) {
    free_hand(hand);
    const bool is_near = aim_at_dug(hand, wanted);
    const Pointed what = hand.target();
    if (is_near && go_to_other_ore(hand, what, wanted)) return;
    auto other = is_near ? meant_elsewhere(hand.player(), what, wanted) : std::nullopt;
    if (is_near && !other && is_turf(what, wanted))
      refuse(cat("no ", wanted, " grows here that you see; dig ", lower(called_at(what.under)), " digs the ground"));
    if (is_near && !other && is_post_of_house(wanted, what) && (is_framed(what.under) || is_hewn(what.under)))
      refuse(unseen(hand.player(), wanted));
    if (is_near && !other && !is_named_after(what, wanted)) return;
    std::string goal = wanted;
    const auto seen = find_in_sight(hand.player(), wanted);
    if (!is_near && !seen) stay_in_mine(hand.player(), wanted);
    if (!is_near && seen) ask_before_far_one(hand.player(), *seen);
    if (!is_near && seen && go_to_other_ore(hand, *seen, wanted)) return;
    if (const auto found = is_near ? std::optional(what) : seen; !other && found && is_named_after(*found, wanted)) {
      other = find_by_whole_name(hand.player(), wanted);
      if (!other) refuse(cat("no ", wanted, " can be seen; dig ", lower(called_at(found->under)), " digs that"));
    }
    const int around = seen && given_up.empty() ? static_cast<int>(reach(hand.player())) + 1 : near;
    const auto trunk =
        is_near || leaves >= most_leaves ? std::nullopt : trunk_in_leaves(hand.player(), wanted, around, given_up);
    if (trunk) {
      if (is_far(*trunk)) approach(hand, *trunk);
      if (is_far(*trunk) && dig_out_of_bush(hand, trunk->under)) {
        ++leaves;
        --i;
      } else if (is_far(*trunk)) {
        given_up.push_back(trunk->under);  // what others have left up there is no tree to fell
      } else if (dig_leaves_before(hand, *trunk)) {
        ++leaves;
        --i;
      } else if (!look_at(hand, *trunk)) {
        given_up.push_back(trunk->under);
      }
      continue;
    }
    if (seen && is_too_young(*seen, wanted)) {
      goal = called(*def_at(seen->under).fields[ripens_into]);
      if (!find_in_sight(hand.player(), goal))
        refuse(cat("no ripe ", wanted, " can be seen; dig ", lower(called(*seen)), " takes what still grows"));
    } else if (seen && seen->kind == Pointed::node && def_at(seen->under).liquid != Liquid::none &&
               !def_at(seen->under).diggable) {
      refuse(cat(called(*seen), " can't be dug; a bucket takes it"));
    } else if (seen && seen->kind == Pointed::node && !is_near) {  // nobody walks there for nothing
      const bool tills = tills_by_click(hand.player().wielded()) && group(get_node(seen->under), "soil");
      if (!tills && tills_by_click(hand.player().wielded())) free_hand(hand, false);
      if (const std::string vain = told_vain_work(hand.player(), seen->under, true); !vain.empty()) refuse(vain);
      if (!tills && !dig_time(hand.player(), seen->under))
        refuse(cat(called(*seen), " at ", seen->under, why_undug(hand.player(), *seen)));
      if (reach_from_ledge(hand, *seen)) return;
      if (way_into_pit(hand.player(), *seen))
        refuse(cat("no way leads back from ", called(*seen), " at ", seen->under, "; walk ", wanted, " goes there"));
    } else if (!seen && !is_near) {  // then it leads back to what they have passed
      const auto passed = find_passed(hand.player(), goal);
      const std::string vain = passed ? told_vain_work(hand.player(), passed->under, true) : "";
      if (!vain.empty()) refuse(vain);
    }
    // Where one has felled for a while, the nearest wood hangs out of reach.
    const auto hangs = [&](const Pointed& thing) {
      return thing.kind == Pointed::node && is_left_hanging(hand.player(), thing.under);
    };
    const bool is_felled =
        !is_near && (seen ? hangs(*seen) : std::ranges::any_of(things_called(hand.player(), wanted, near), hangs));
    if (is_felled && go_to_other_tree()) continue;
    const Vec before = hand.player().pos();
    const int carried = count_carried(hand.player());
    const Approach way = other && goal == wanted ? approach(hand, *other) : approach(hand, goal);
    const bool is_told_again = !way.still_away.empty() && !out_of_reach.insert(way.still_away).second;
    const bool gets_on = distance(before, hand.player().pos()) > 1 && !is_told_again;  // and not to and fro
    if (count_carried(hand.player()) > carried && pieces++ < most_pieces) --i;  // of a whole harvest much lies there
    away = way.still_away;
    asked = way.asked;
    if (asked) ask_about(hand.player(), agreed);  // to try the next one is no answer
    const Pointed best = hand.target();           // it may be what one stands on, while lesser ones lie around
    const bool is_found = is_near && !gets_on && best.kind == Pointed::node && fit(wanted, called(best)) != Fit::no;
    if (is_found && !meant_elsewhere(hand.player(), best, wanted)) return;
    if (way.stopped_by.empty() && (way.still_away.empty() || (gets_on && !way.asked))) continue;
    if (is_near && look_at(hand, what)) return;
    const bool is_left = seen && is_at_one_of(given_up, seen->under);
    const auto clears_way = [&] {  // a log may lie among leaves, too
      return (!is_left && dig_leaves_before(hand, *seen)) || (!gets_on && dig_out_of_bush(hand, middle_of(*seen)));
    };
    if (seen && leaves < most_leaves && clears_way()) {
      ++leaves;
      --i;
      continue;
    }
    const std::string why =
        way.stopped_by.empty()
            ? cat("still out of reach: ", way.still_away)
            : cat("you are stopped by ", way.stopped_by, seen ? cat(" on the way to ", called(*seen)) : "");
    if (!way.stopped_by.empty() && way.stopped_by != "a deep drop") refuse(why);
    const bool is_piece = seen && can_be_picked_up(hand.player(), *seen);  // it may lie among the leaves of a fir
    if (is_piece || (seen && seen->kind == Pointed::node && group(get_node(seen->under), "tree"))) {
      given_up.push_back(node_at(middle_of(*seen)));
      if (go_to_other_tree()) continue;
      if (leaves < most_leaves && trunk_in_leaves(hand.player(), wanted, near, given_up)) continue;
    }
    if (way.kept_from) {
      const Approach by_map = find_obstacle(hand, way);
      if (by_map.still_away.empty()) continue;
      refuse(cat("still out of reach: ", by_map.still_away));
    }
    if (way.asked) ask_about(hand.player(), *way.asked);  // and not about the tree that was tried since
    refuse(why);
  }
  if (asked) ask_about(hand.player(), *asked);
  if (!away.empty()) refuse(cat("still out of reach: ", away));
  for (const Pos tree : given_up) {  // such as from within one's shut house
    const auto will_do = [&](Vec feet) { return distance(feet, tree) < reach(hand.player()); };
    if (const auto door = door_before(hand.player(), tree, will_do)) stay_before_door(hand, tree, *door);
  }
  const auto left = find_in_sight(hand.player(), wanted);
  if (left && left->target()) refuse(cat("what is called ", wanted, " lies on the ground; you can't pick it up"));
  refuse(cat("you get to no ", wanted, " here; walk on and try again"));
}

// Who has just come into a world stands in the air, and what they aim at there may be out of reach on the ground.
void land_first(Hand& hand) {
  constexpr double longest = 2;  // s
  const auto is_over_hole = [&] {
    return !hand.player().parent() && !glides(hand.player()) && !ground_under(hand.player().pos(), 0.1);
  };
  if (is_over_hole()) hand.wait(moment);
  // Who stands on the edge of a hole doesn't fall.
  wait_while(hand, longest, [&] { return is_over_hole() && !course_of(hand.player()).on_ground; });
}

// Whoever goes to bed right after they have come into a world stands still all the while, as far as they know.
void come_to_rest(Hand& hand) {
  constexpr double longest = 1, still = 0.1;  // s, and nodes a second
  wait_a_moment(hand, longest, [&] { return length(hand.player().velocity()) > still; });
}

// Who digs up what they stand on falls in, and doesn't stay on the edge of the hole.
void stand_above(Hand& hand, const Pointed& what) {
  constexpr double leeway = 0.19;  // so far from the middle the shoulders still go down
  const Player player = hand.player();
  const Vec feet = player.pos();
  const double aside = std::max(std::abs(feet.x - what.under.x), std::abs(feet.z - what.under.z));
  const double deep = feet.y - what.under.y;  // a node deeper than the next one lies in a pit beside them
  if (what.kind != Pointed::node || deep < 0 || deep > 1 || aside > 0.5 || aside < leeway) return;
  const double yaw = player.look_yaw() * degrees, pitch = player.look_pitch() * degrees;
  walk_onto(hand, {1.0 * what.under.x, feet.y, 1.0 * what.under.z});
  hand.turn(yaw, pitch);
  if (hand.target().under != what.under) look_at(hand, what);
}

// Who keeps to the surface of the water bobs up, and away from the clay below it, while they dig.
bool dig_under_water(Hand& hand, const Pointed& what) {
  constexpr double longest_dive = 2, close = 1;  // s, and so much nearer than one reaches
  const Player player = hand.player();
  const Controls before = player.controls();
  if (!swims(player) || what.kind != Pointed::node || refuse_pointing(player, what).empty()) return false;
  Controls down = before;
  down.set(Key::jump, false);
  down.set(Key::sneak);
  hand.keys(down);
  const auto is_far = [&] { return distance(player.eye_pos(), what.under) > reach(player) - close; };
  wait_a_moment(hand, longest_dive, is_far);
  const bool is_dug = look_at(hand, what) && hand.dig();
  hand.keys(before);
  return is_dug;
}

// "3 9 1" or "3 9 1 3 9 5": a place, or two corners.
std::optional<std::pair<Pos, Pos>> read_corners(Words words) {
  if (words.left() != 3 && words.left() != 6) return {};
  const bool are_two = words.left() == 6;
  for (Words numbers = words; numbers.left();)
    if (!read_number(numbers.word("X"))) return {};
  const Pos corner = words.pos();
  return std::pair(corner, are_two ? words.pos() : corner);
}

// The name in "ladder 3 9 1", and in "ladder 3 9 1 3 12 1"; or "".
std::string take_name_before_corners(Words& words) {
  if (!words.left() || read_number(Words(words).word("NAME"))) return "";
  for (const int numbers : {6, 3}) {
    Words rest = words;
    std::string name;
    while (rest.left() > numbers) name += cat(name.empty() ? "" : " ", rest.word("NAME"));
    if (name.empty() || !read_corners(rest)) continue;
    words = rest;
    return name;
  }
  return "";
}

}  // namespace

namespace {

// Gravel on its way down can't be dug yet.
void let_gravel_land(Hand& hand) {
  constexpr double longest = 1;  // s
  const double near = reach(hand.player());
  const auto falls = [](Object object) { return object[falling_entity::node] != nullptr; };
  const auto is_coming = [&] { return std::ranges::any_of(objects_near(hand.player().eye_pos(), near), falls); };
  wait_a_moment(hand, longest, is_coming);
}

std::vector<Object> items_near(Vec place) {
  constexpr double near = 3;  // a bed drops at its other half
  std::vector<Object> items = objects_near(place, near);
  std::erase_if(items, [](Object object) { return !object[item_entity::itemstring]; });
  return items;
}

// Who digs up their bed and goes on with the next line takes it along, and not the stone from the way in its place.
std::string told_not_taken(Hand& hand, Pos hole, const std::vector<Object>& before) {
  constexpr double longest = 1.5, comes_from = 2;  // s, and nodes
  const Player player = hand.player();
  std::vector<Object> dropped;
  const auto look = [&] {
    dropped = items_near(hole);
    std::erase_if(dropped, [&](Object item) {
      return std::ranges::count(before, item) || !can_be_seen(item) || is_left_lying(player, item);
    });
    return !dropped.empty();
  };
  wait_while(hand, longest, [&] {
    return look() && distance(player.pos() + Vec{0, 1, 0}, dropped.front().pos()) < comes_from;
  });
  if (player.health() <= 0 || !look()) return "";
  return cat(called(dropped.front()), " lies at ", node_at(dropped.front().pos()), ": walk items fetches it; ");
}

// In a narrow tunnel one's dog stands at one's own place, before what one digs, and a parrot flies there.
void dig_past_pet(Hand& hand) {
  constexpr double at_own_place = 0.7;
  const Player player = hand.player();
  const Object met = hand.target().target();
  if (!met || !is_creature(met) || met == player.parent()) return;
  const bool is_at_feet = std::hypot(met.pos().x - player.pos().x, met.pos().z - player.pos().z) <= at_own_place;
  const auto behind = is_at_feet || is_pet(met) ? node_ahead(player) : std::nullopt;
  if (behind) hand.aim(behind->under, behind->above - behind->under);
}

}  // namespace

std::string dig(Hand& hand, Words& words) {
  check_alive(hand);
  const HandFilledAgain filled(hand);
  const std::string name_there = take_name_before_corners(words);
  if (const auto corners = read_corners(words)) {
    free_hand(hand, false);
    return dig_between(hand, corners->first, corners->second, name_there);
  }
  const bool now = words.left() == 1 && Words(words).word("now") == "now";
  const bool is_named = !now && words.left();
  if (is_named && glides(hand.player()) && is_high_up(hand.player())) refuse("you glide: land first");
  const Captions heard = captions_of(hand.player());
  if (is_named || hand.target().kind == Pointed::nothing) land_first(hand);
  if (!now) let_gravel_land(hand);
  if (!now) go_to_named(hand, words);
  // A fuse that has begun to burn in the last moment of the way doesn't wait for the work.
  if (const std::string begun = newly_heard(hand.player(), heard); !begun.empty())
    refuse(cat("you are stopped by ", begun));
  if (!is_named) dig_past_pet(hand);
  constexpr double longest_fall = 1;  // s
  wait_a_moment(hand, longest_fall, [&] {
    return !glides(hand.player()) && falls_onto(hand.player(), hand.target().under);
  });
  stand_above(hand, hand.target());
  if (hand.target().kind == Pointed::node) free_hand(hand);
  const Pointed what = hand.target();
  if (const ItemStack hoe = hand.player().wielded(); what.kind == Pointed::node && hoe.def().groups["hoe"]) {
    Words none("");  // the name was that of the node
    const std::string tilled = hoe.def().on_use ? use(hand, none) : "nothing changes";
    if (!tilled.starts_with("nothing changes")) return cat("you use ", called(hoe.name), ": ", tilled);
    if (hoe.def().on_use) free_hand(hand, false);
  }
  const ItemStack held = hand.player().wielded();
  if (what.kind == Pointed::node && held.def().on_use)
    refuse(cat("you would use ", called(held.name), " and not dig; take something else into the hand"));
  const std::string name = called(node_name(what.under));
  const bool in_vain = what.kind == Pointed::node && is_dug_in_vain(hand.player(), held, what.under);
  if (in_vain && !now)
    if (const std::string vain = told_vain_work(hand.player(), what.under, is_named); !vain.empty()) refuse(vain);
  constexpr double minutes = 60;  // s
  if (const double time = in_vain && !now ? dig_time(hand.player(), what.under).value_or(0) : 0;
      time > minutes && !is_asked_about(hand.player(), what.under)) {
    ask_about(hand.player(), what.under);
    refuse(
        cat(name, " takes ", rounded(time), " s and drops nothing, as the tool is too weak: type it again to dig it"));
  }
  if (!now && what.kind == Pointed::node) {
    if (const std::string danger = danger_below(hand.player(), what.under); !danger.empty()) {
      warn_of_digging(hand.player(), what.under);
      refuse(danger);
    }
    const std::string sting = wound_by_digging(hand.player(), what.under),
                      wound = sting.empty() ? wound_below(hand.player(), what.under) : sting;
    // Who turns from what they were asked about to another node hasn't agreed to what waits behind that.
    const bool is_agreed = is_asked_about(hand.player(), what.under) && place_asked_about(hand.player()) == what.under;
    const auto is_only_way_down = [&] {  // `walk` has named it, and its depth
      const auto fall = least_fall_off_tree(hand.player());
      return fall && node_at(fall->from).below() == what.under;
    };
    if (!wound.empty() && !is_agreed && (!sting.empty() || !is_only_way_down())) {
      ask_about(hand.player(), what.under);
      refuse(cat(wound, ": type it again to dig it"));
    }
    if (!wound.empty()) forget_question(hand.player(), {});  // below may lie another cave
    std::string loss = !is_agreed ? lava_onto_digger(hand.player(), what.under) : "";
    if (loss.empty() && !in_vain) lean_over_find(hand, what.under);
    if (loss.empty() && !is_agreed && !in_vain) loss = loss_of_find(hand.player(), what.under);
    if (!loss.empty()) {
      ask_about(hand.player(), what.under);
      refuse(cat(loss, ": type it again to dig it"));
    }
  }
  constexpr double little_work = 1;  // s; such as snow that only lies in the way
  const bool is_little = in_vain && dig_time(hand.player(), what.under).value_or(0) < little_work;
  // Gravel above it comes down, and is what one digs next.
  const bool is_followed = !now && what.kind == Pointed::node && group(node_name(what.under.above()), "falling_node");
  const double before = exact_world_age();
  const LeftLying lying(hand.player(), what.under);
  const bool is_furniture = !now && what.kind == Pointed::node && is_clicked(what.under) && def_at(what.under).walkable;
  const std::vector<Object> items = items_near(what.under);
  bool is_dug = now ? hand.dig_now() : hand.dig();
  if (!is_dug && !now) is_dug = dig_under_water(hand, what);
  // An apple may have fallen into the empty hand meanwhile.
  if (!is_dug && held.empty() && !hand.player().wielded().empty() && called(node_name(what.under)) == name) {
    free_hand(hand);
    is_dug = hand.dig();
  }
  if (hand.player().health() <= 0) return "you die";
  if (!is_dug && called(node_name(what.under)) == name)  // a lid may have fallen shut
    refuse(cat(name, " at ", what.under, why_undug(hand.player(), what)));
  if (!is_dug) {  // such as one's own bones, which give out all at once
    look_again(hand);
    return cat(name, " at ", what.under, " is gone; ", aimed(hand));
  }
  const std::string seconds = rounded(exact_world_age() - before);
  const std::string full = lying.told();
  note_finds_left(hand.player(), lying);
  wait_a_moment(hand, longest_fall, [&] { return is_followed && !def_at(what.under).walkable; });
  std::string inflow = told_inflow(what.under);
  if (inflow.empty() && !now) inflow = told_burnt(hand, what.under);
  const std::string not_taken = is_furniture && full.empty() ? told_not_taken(hand, what.under, items) : "";
  return cat("dug ", name, " at ", what.under, " in ", seconds, " s; ", not_taken,
      is_little      ? "it drops nothing to this tool; "
      : in_vain      ? "it drops nothing: the tool is too weak; "
      : full.empty() ? ""
                     : cat(full, "; "),
      inflow, inflow.empty() ? "" : "; ", aimed(hand));
}

// The button that has opened the window before somebody.
struct Opener {
  std::string form, words;
};
static constexpr Field<Opener> opener{"opener"};

std::string press(Hand& hand, Words& words) {
  const std::string wanted = words.left() ? Words(words).rest("FIELD") : "", before = hand.form_name();
  Pressed fields;
  try {
    fields = fields_entered(visible_form(hand.player()), words);
  } catch (const std::runtime_error&) {
    const Opener* last = hand.player()[opener];
    if (!last || before.empty() || last->form != before || fit(wanted, last->words) == Fit::no) throw;
    return cat("nothing changes; ", last->words, " is open already");
  }
  const std::string pressed = words_on_field(visible_form(hand.player()), fields.front().first);
  const bool was_open = !before.empty();
  const bool is_typed = is_only_typed(visible_form(hand.player()), fields);
  for (const Pressed& click : clicks_on(visible_form(hand.player()), fields)) hand.press(click);
  hand.wait(moment);
  if (hand.form_name() != before) hand.player().set(opener, Opener{hand.form_name(), pressed});
  if (is_typed) return "written into the form; one of its buttons sends it";
  if (!hand.form_name().empty()) return cat("form ", quoted(hand.form_name()));
  return was_open ? "the form closes" : "pressed";
}

std::string give(Hand& hand, Words& words) {
  std::string item = words.word("ITEM");
  while (words.left()) item += " " + words.word("ITEM");
  const ItemStack stack = item_asked_for(item);
  hand.give(stack);
  return cat("got ", with_name(stack));
}

namespace {

// A bucket looks for water by itself. A fern before it hides it, also one in which somebody's own head is.
std::optional<Pos> plant_before_water(const Moment& before) {
  constexpr double arm = 5;
  std::optional<Pos> plant;
  for (const Hit& hit : cast_ray(before.eyes, before.eyes + before.player.look_dir() * arm, false, true)) {
    const ItemDef& met = def_at(hit.what.under);
    if (met.liquid == Liquid::source) return plant;
    if (met.walkable) return {};
    if (met.liquid == Liquid::none && !plant) plant = hit.what.under;
  }
  return {};
}

// What keeps the held thing from its place, such as a plant beside which one looks at the ground.
std::string in_the_way(const Moment& before) {
  const ItemStack held = before.player.wielded();
  if (held.def().on_secondary_use && held.def().kind != ItemKind::node)
    if (const auto plant = plant_before_water(before)) return cat(called_at(*plant), " at ", *plant, " is in the way");
  if (before.aim.kind != Pointed::node || held.empty()) return "";
  const std::string no_hold = cat("there is ", no_room_for(held.def()));
  const Pos above = before.aim.above;
  const bool is_node = held.def().kind == ItemKind::node, goes_into_it = def_at(before.aim.under).buildable_to;
  if (is_node && goes_into_it) return no_hold;
  const bool is_free = is_node ? def_at(above).buildable_to : node_name(above) == "air";
  if (!is_free) return cat(called_at(above), " at ", above, " is in the way");
  const bool is_solid = is_node && held.def().walkable;
  if (is_solid && above == node_at(before.eyes)) return "your own head is in the way";
  const Pos feet = node_at(before.pos + Vec{0, 0.1, 0});
  const bool is_at_body = above.x == feet.x && above.z == feet.z && above.y >= feet.y && above.y < before.eyes.y;
  if (is_solid && is_at_body) return "you stand there yourself";
  if (const std::string other = who_stands_at(before.player, above, held.def()); !other.empty())
    return cat(other, " stands there");
  const bool looks_at_side = above.y == before.aim.under.y;
  if (is_node && looks_at_side && lacks_ground(above, held.def()))  // as below a ledge
    return cat(called(held.name), " lies on the ground, and you see only the side of ", called_at(before.aim.under));
  return is_node ? no_hold : "";
}

// Another one beside them that blows up within so many seconds.
Object other_fuse_ending(Player player, Object struck, double seconds) {
  constexpr double near = 5;
  for (const BurningFuse& burning : fuses_heard_by(player)) {
    const Object other = burning.source;
    if (!other || other == struck || distance(burning.place, player.pos()) > near) continue;
    if (const auto left = seconds_until_blast(player, other); left && *left < seconds) return other;
  }
  return {};
}

constexpr double last_moment = 0.15;  // then one strikes with what force there is
bool is_about_to_blow_up(Player player, Object creature) {
  return seconds_until_blast(player, creature).value_or(last_moment) < last_moment;
}

// By blows as `hit` deals them: after whole moments, and in the last one with what force there is.
bool dies_within(double seconds, Object creature, Player player) {
  constexpr double numb = 0.6, ready = 1e-6;  // seconds; after a blow
  const ToolCaps weapon = caps_of(player);
  double damage = 0, health = health_of(creature), rest = seconds_to_full_blow(player);
  for (const DamageGroup& group : weapon.damage) damage += group.amount * creature.armor()[group.name] / 100;
  const double interval = std::max(numb, double{weapon.interval});
  for (double left = seconds; left > moment / 2; left -= moment) {
    const double rested = interval - std::max(0.0, rest);
    const bool is_last = left < last_moment, is_full = rest <= ready;
    rest -= moment;
    if (!is_full && (!is_last || rested < numb)) continue;
    health -= damage * rested / interval;
    if (health <= 0) return true;
    if (!is_full) return false;
    left += held_up_by_blow;
    rest = interval - moment;
  }
  return false;
}

// A tired arm takes half a minute: who is struck meanwhile may do something else. Answers what they have done instead
// of the blow.
std::string wait_for_weapon(Hand& hand) {
  constexpr double soon = 1.5, ready = 1e-6, flight = 1.1;
  const double health = hand.player().health();
  const Captions heard = harmless_captions_of(hand.player());
  const Object target = hand.target().target();
  const std::optional<double> until_blast = seconds_until_blast(hand.player(), target);
  const bool has_time = until_blast > flight && seconds_to_full_blow(hand.player()) < ready;  // for a blow before that
  const bool is_too_late = until_blast && !has_time && !dies_within(*until_blast, target, hand.player());
  const Object other = other_fuse_ending(hand.player(), target, flight + seconds_to_full_blow(hand.player()));
  if (const Object fuse = is_too_late ? target : other) {
    constexpr double a_step = 1;
    const std::string name = called(target), first = called(fuse);
    const Vec place = hand.player().pos();
    run_from_fuses(hand);  // or strikes it down, where no way leads off
    if (hand.player().health() <= 0) return "you die";
    if (!target) return cat(name, " is gone");  // it has blown up
    if (health_of(target) <= 0) return cat(name, " dies");
    if (distance(hand.player().pos(), place) > a_step) {
      remember_flight(hand.player(), target);
      refuse(cat("you ran from ", first, ", which would have blown up first; walk ", lower(name), " leads back to it"));
    }
  }
  const auto is_lit = [&] { return std::ranges::count(fuses_heard_by(hand.player()), target, &BurningFuse::source); };
  const auto heed_missile = [&] {
    const std::string missile = told_new_missile(hand.player());
    if (!missile.empty()) refuse(cat("you are stopped by ", missile));
  };
  heed_missile();
  for (double left = seconds_to_full_blow(hand.player()); left > ready; left = seconds_to_full_blow(hand.player())) {
    if (left > soon && hand.player().health() < health)
      refuse(cat("you are struck; it takes ", rounded(left), " s more until your arm has its force again"));
    if (const std::string hiss = newly_hissing(hand.player(), heard); !hiss.empty() && !is_lit())
      refuse(cat("you are stopped by ", hiss));
    heed_missile();
    if (is_about_to_blow_up(hand.player(), target)) break;  // with what force there is
    hand.wait(moment);
  }
  return "";
}

// A friend may just have struck it.
void wait_for_target(Hand& hand) {
  constexpr double longest = 1;  // others may go on striking it
  const Object target = hand.target().target();
  for (double left = longest; left > 0 && target && is_numb(target); left -= moment) hand.wait(moment);
}

}  // namespace

// With all its force, so it waits until the weapon is ready again. A blow or a shot takes a moment; then one sees what
// it did.
std::string hit(Hand& hand, Words& words) {
  check_alive(hand);
  if (!words.left()) look_past_seat(hand);
  aim_at_named(hand, words);
  ask_before_harm(hand.player(), hand.target().target(), "hit");
  // Carts may stand inside of each other: who sits in one of them means their own.
  const Object seat = hand.player().parent(), met = hand.target().target();
  if (seat && met && met != seat && called(met) == called(seat) && distance(met.pos(), seat.pos()) < 0.5)
    hand.aim(seat);
  const HandFilledAgain filled(hand);
  const bool meets = hand.target().kind != Pointed::nothing;  // else they read what throws the egg in their hand
  if (meets) free_hand(hand, false);
  const ItemStack weapon = hand.player().wielded();
  if (meets && weapon.def().on_use)
    refuse(cat("you would use ", called(weapon.name), " and not hit; take something else into the hand"));
  const bool is_missile = hand.target().target() && hand.target().target() == missile_coming(hand.player());
  if (hand.target().kind == Pointed::object && !is_missile) {  // any blow sends that back
    if (const std::string done = wait_for_weapon(hand); !done.empty()) return done;
    wait_for_target(hand);
  }
  const auto hits_mount = [&] { return seat && is_creature(seat) && met != seat && hand.target().target() == seat; };
  if (hits_mount() && met) static_cast<void>(refuses([&] { hand.aim(met); }));  // it has moved under them meanwhile
  if (hits_mount()) refuse(cat("your ", called(seat), " is in the way"));
  constexpr double pushed = 0.1;
  bool is_far = false;  // before the blow, which pushes them away
  Vec place_before_blow{0, 0, 0};
  std::string dented;  // a cart, say, that needs more blows
  std::string blown_up;
  std::string told = changes(
      hand,
      [&] {
        const Pointed what = hand.target();
        const bool has_fled = what.kind == Pointed::object && !refuse_pointing(hand.player(), what).empty();
        is_far = has_fled || (what.target() && is_out_of_arm(hand.player(), what.target()));
        if (what.target()) place_before_blow = what.target().pos();
        const Object thing = has_fled || is_creature(what.target()) ? Object() : what.target();
        const double whole = thing ? thing.health() : 0;
        if (!has_fled) {
          hand.hit();
          remember_blow(hand.player(), what.target());
        }
        if (thing && thing.health() < whole) dented = called(thing);
        const std::string hissing = seconds_until_blast(hand.player(), what.target()) ? called(what) : "";
        hand.wait(moment);
        if (!what.target()) blown_up = hissing;
      },
      [&](const Moment& before) -> std::string {
        const Object target = before.aim.target();
        if (before.aim.kind == Pointed::node && hand.dig_time()) return "dig digs it";
        if (target && target.is_player() && distance(target.pos(), place_before_blow) > pushed)  // by a shield, say
          return cat(called(target), " is pushed back, and shows no wound");
        if (target && is_far) {
          const std::string depth = told_depth(before.player, target.pos());
          return cat(called(target), " is too far away", depth.empty() ? "; walk there first" : depth);
        }
        if (target && !is_creature(target) && length(target.velocity()) > 1)
          return cat(called(target), " is under way already");
        const bool is_on_rails = runs_on_rails(target) && group(get_node(node_at(target.pos())), "rail");
        if (is_on_rails && is_pushed_aside(before.player, target.pos()))
          return cat(called(target), " is struck from the side: stand before or behind it, on its rails");
        if (is_on_rails) return cat(called(target), " stands before ", buffer_before(before.player, target.pos()));
        if (runs_on_rails(target)) return cat(called(target), " runs on rails only");
        // A wound may have healed in the same moment.
        const auto hurts = [](const DamageGroup& group) { return group.amount > 0; };
        const bool is_harmless = std::ranges::none_of(caps_of(before.player).damage, hurts);
        const std::string why = is_harmless ? cat("; nobody is hurt with ", before.held_kind) : "";
        return target && is_creature(target) ? cat(called(target), " shows no wound", why) : why_unmoved(before);
      },
      true, true);
  if (!dented.empty() && told.ends_with(" runs on rails only")) told = cat(dented, " gives way a little: hit it again");
  if (const std::string death = cat(blown_up, " dies"); !blown_up.empty() && told.starts_with(death))
    told.replace(0, death.size(), cat(blown_up, " is gone"));
  constexpr double usual = 3;  // who is wearied strikes hardly anybody
  const double tired = seconds_to_full_blow(hand.player());
  return tired > usual ? cat("your arm is tired: it needs ", rounded(tired), " s between two blows\n", told) : told;
}

namespace {

// Whom somebody looks at, however far away, and all that was there when they began to shoot.
struct BeforeShot {
  explicit BeforeShot(Player player) : held(player.wielded()), heard(last_heard(player)) {
    constexpr double nearly = 0.99;  // the cosine of eight degrees
    const Vec eye = player.eye_pos();
    const Object aimed_at = creature_aimed_at(player);
    double best = nearly;
    for (const Object object : objects_near(eye, far)) {
      there[object.id()] = {called(object), is_creature(object) ? health_of(object) : 0, object.pos()};
      const Vec middle = middle_of(pointed_object(object)), above = point_to_shoot(player, middle);
      constexpr double surely = 2;
      const double ahead =
          object == aimed_at
              ? surely
              : std::max(dot(player.look_dir(), direction(eye, middle)), dot(player.look_dir(), direction(eye, above)));
      const bool is_meant =
          is_creature(object) && health_of(object) > 0 && object != player && object != player.parent() && ahead > best;
      if (!is_meant || !can_see(player, pointed_object(object))) continue;
      best = ahead;
      goal = object;
      name = called(object);
      health = health_of(object);
    }
  }

  // Whoever aims at a cow doesn't mean their friend before it, nor their dog.
  void refuse_friend_in_line(Player player) const {
    const Burst* burst = held.def().fields[bursts];
    const bool does_good = burst && !burst->hurts;
    if (!goal || goal.is_player() || !held.def().fields[shoots_at] || does_good) return;
    if (const Object met = friend_in_line(player, goal)) refuse(cat(called(met), " stands in the line to ", name));
    if (keeper_of(goal) != player.name()) ask_before_harm(player, goal, "shoot");  // their own take no harm
  }

  // An arrow that hits at once is never seen, but one hears the bow.
  bool is_heard(Player player) const {
    constexpr double own = 2;
    const std::vector<Heard>& all = waiting_effects(player);
    for (auto effect = all.rbegin(); effect != all.rend() && *effect != heard; ++effect) {
      const std::optional<Vec> from = (*effect)->place.pos;
      const std::string sound = (*effect)->kind == Effect::sound ? (*effect)->what.name.str() : "";
      const bool is_shot = sound.ends_with("_shoot") || sound.ends_with("_throw");
      if (is_shot && from && distance(*from, player.eye_pos()) < own) return true;
    }
    return false;
  }

  enum Missile : std::uint8_t { flies, sticks, gone };  // it is gone when it has hit somebody
  Missile missile(Player player) const {
    Missile found = gone;
    for (const Object object : shot_by(player)) {
      if (object.velocity() != Vec{0, 0, 0}) return flies;
      found = sticks;
    }
    return found;
  }
  std::vector<Object> shot_by(Player player) const {
    std::vector<Object> things = objects_near(player.pos(), far);
    std::erase_if(things, [&](Object object) {
      const bool is_thing = !is_creature(object) && !object[item_entity::itemstring] && !object.parent();
      return !is_thing || there.contains(object.id());
    });
    return things;
  }

  // Of whom one sees only a corner, a trunk or a post beside the line may catch each arrow.
  std::string obstacle(Player player) const {
    constexpr double short_of = 1, half = 0.2, low = 0.1;  // nodes; half of the arrow's breadth, nearly of its height
    const Vec eye = player.eye_pos();
    const auto aimed_at = thing_aimed_at(player);
    const bool is_at_node = aimed_at && aimed_at->kind == Pointed::node;  // whoever stands behind it
    if (!goal || is_at_node || missile(player) != sticks) return "";
    for (const Object arrow : shot_by(player)) {
      if (distance(eye, arrow.pos()) + short_of > distance(eye, goal.pos())) continue;
      for (const double x : {0.0, -half, half})
        for (const double z : {0.0, -half, half})
          if (const Pos node = node_at(arrow.pos() + Vec{x, -low, z}); def_at(node).walkable)
            return cat(called_at(node), " at ", node, " stands in the line to ", name);
    }
    return "";
  }

  // "Husk health 11" of somebody else who has stepped into the line. The dead are gone at once, and leave things that
  // fly about.
  std::string other_wound(Player player) const {
    constexpr double aside = 2, on_foot = 8;  // an arrow falls on its way; so far one gets while a bow is drawn
    const Vec eye = player.eye_pos();
    const bool has_hit = missile(player) == gone;
    for (const auto& [id, was] : there) {
      const Object object(id);
      const double left = object ? health_of(object) : 0;
      if (object == player || id == goal.id() || left >= was.health) continue;
      const Vec to = (object ? middle_of(pointed_object(object)) : was.pos) - eye;
      const double ahead = dot(to, player.look_dir());
      const bool is_in_line =
          ahead > 0 && ahead < far / 2 && length(to - player.look_dir() * ahead) < (object ? aside : on_foot);
      if (is_in_line && (!object || (has_hit && can_see(player, pointed_object(object))))) return wound(was.name, left);
    }
    return "";
  }
  static std::string wound(const std::string& name, double left) {
    return cat(name, left > 0 ? cat(" health ", rounded(left)) : " dies");
  }

  struct Seen {
    std::string name;
    double health;  // 0: it is no creature
    Vec pos;
  };
  static constexpr double far = 64;
  ItemStack held;
  Heard heard;
  std::map<std::uint64_t, Seen> there;
  Object goal;
  std::string name;
  double health = 0;
};

// Who loads their crossbow keeps an eye on the cow, which walks on. Else they would shoot whoever has come there.
struct Prey {
  Object animal;
  std::string name;
  double yaw, pitch;  // of the look that was on it
};
struct Watched {
  std::map<std::string, Prey> prey;  // of each player
};
PerGame<Watched> watched;

// Whom a shot would meet, however far away: it flies in a bow.
Object met_by_shot(Player player) {
  constexpr double stretch = 4;
  Vec from = place_of_shot(player, player.look_dir(), 0);
  for (double away = stretch; away <= BeforeShot::far; away += stretch) {
    const Vec to = place_of_shot(player, player.look_dir(), away);
    for (const Hit& hit : cast_ray(from, to))
      if (const Object met = hit.what.target(); met != player && met != player.parent()) return met;
    from = to;
  }
  return {};
}

void watch_prey(Player player, const BeforeShot& shot) {
  watched->prey.erase(player.name());
  if (shot.goal && !shot.goal.is_player() && met_by_shot(player) == shot.goal)
    watched->prey[player.name()] = {shot.goal, shot.name, player.look_yaw(), player.look_pitch()};
}

void turn_to_prey(Hand& hand) {
  const Player player = hand.player();
  const auto found = watched->prey.extract(player.name());
  if (!found || !player.wielded().def().groups["crossbow"]) return;
  const Prey& prey = found.mapped();
  if (player.look_yaw() != prey.yaw || player.look_pitch() != prey.pitch) return;
  const Pointed animal = pointed_object(prey.animal);
  if (prey.animal && can_see(player, animal)) turn_to(hand, animal);
  else if (const Object met = met_by_shot(player); met && met.is_player())
    refuse(cat(called(met), " stands there now, and ", prey.name, " is gone"));
}

// Podzol, say, gives earth once it is dug up.
std::string why_not_tilled(const Moment& before) {
  const auto can_be_tilled = [](const ItemDef& def) { return def.groups["cultivatable"] > 0; };
  const bool tills = before.aim.kind == Pointed::node && before.player.wielded().def().groups["hoe"];
  if (!tills || can_be_tilled(def_at(before.aim.under))) return "";
  for (const ItemStack& drop : node_drops(get_node(before.aim.under)))
    if (can_be_tilled(drop.def()))
      return cat("no hoe tills ", called_at(before.aim.under), ": dig it, and place the ", called(drop.name),
          " that it gives");
  return "";
}

std::string why_in_vain_here(const Moment& before) {
  const auto* why = before.player.wielded().def().fields[why_in_vain];
  return why ? (*why)(before.player, before.aim) : why_not_tilled(before);
}

// Of a bow or crossbow; "" of all else.
std::string why_not_shot(Player player) {
  const ItemStack held = player.wielded();
  const bool is_crossbow = held.def().groups["crossbow"];
  if (!is_crossbow && !held.def().groups["bow"]) return "";
  if (is_loaded(held)) return "it is loaded: use shoots";
  const auto carries = [&](const char* kind) {
    return std::ranges::any_of(player.inventory().list("main"), [&](const ItemStack& stack) {
      return stack.def().groups[kind] != 0;
    });
  };
  if (!is_creative(player.name()) && !carries(is_crossbow ? "ammo_crossbow" : "ammo_bow"))
    return carries("ammo") ? "your arrows don't fit it" : "you have no arrows";
  return is_crossbow ? "place 2 loads it" : "place 2 draws it";
}

// Who shoots watches where it flies.
std::string with_hit(Hand& hand, const BeforeShot& before, const std::string& told) {
  constexpr double longest = 1;  // s
  const Player player = hand.player();
  const bool shows_nothing = told.starts_with("nothing changes");  // as when it hits at once
  const bool is_heard = before.is_heard(player);
  if (!is_heard && (shows_nothing || before.name.empty())) return told;
  const auto is_goal_hurt = [&] {
    return !before.name.empty() && (!before.goal || health_of(before.goal) < before.health);
  };
  wait_a_moment(hand, before.name.empty() ? 0 : longest, [&] {
    return !is_goal_hurt() && before.missile(player) == BeforeShot::flies;
  });
  std::string wound;
  if (is_goal_hurt()) wound = BeforeShot::wound(before.name, before.goal ? health_of(before.goal) : 0);
  else if (is_heard) wound = before.other_wound(player);
  if (wound.empty()) wound = before.obstacle(player);
  if (wound.empty()) return shows_nothing ? "you shoot, and see nobody hurt" : told;
  const bool is_told = is_goal_hurt() && contains(told, before.name);
  return is_told ? told : shows_nothing ? wound : cat(told, "\n", wound);
}

// What points at water meets it before the ground below it. Who has looked at the water over the grass on the bank
// doesn't want their boat in the grass, either.
void aim_at_water_before(Hand& hand) {
  const Player player = hand.player();
  const ItemDef& held = player.wielded().def();
  const auto is_liquid = [](Pos pos) { return def_at(pos).liquid != Liquid::none; };
  const Pointed aim = hand.target();
  const Vec eye = player.eye_pos();
  const bool is_on_land = aim.kind == Pointed::node && !is_liquid(aim.under) && !is_clicked(aim.under);
  if (!held.liquids_pointable || !is_on_land || is_liquid(node_at(eye))) return;
  for (const Hit& hit : cast_ray(eye, eye + player.look_dir() * reach(player), false, held)) {
    if (is_liquid(hit.what.under)) {
      look_at(hand, hit.what);
      return;
    }
    if (!def_at(hit.what.under).buildable_to || held.kind == ItemKind::node) return;
  }
}

}  // namespace

// A potion is gone once it is thrown: they are asked first when it breaks short of whom they aim at, or at their feet.
static void refuse_vain_throw(Player player) {
  constexpr double hardly = 1.5;  // at the edge it does next to nothing
  const Burst* burst = player.wielded().def().fields[bursts];
  const std::optional<Vec> end = burst ? end_of_shot(player) : std::nullopt;
  if (!end || is_asked_about(player, *end)) return;
  const Object goal = creature_aimed_at(player);
  const double away = distance(player.pos(), *end);
  const bool falls_short = goal && away + burst->around - hardly < distance(player.pos(), goal.pos()),
             hurts_them = burst->hurts && !goal && away < burst->around;
  if (!falls_short && !hurts_them) return;
  ask_about(player, *end);
  refuse(cat(falls_short ? cat(called(goal), " is too far away: it would come down ", std::lround(away), " ahead")
                         : cat("it would break ", std::lround(away), " ahead, and hurt you, too"),
      "; type it again to throw it all the same"));
}

// What shows a way is gone a moment later: "Eye of Ender flies to the north-east".
static std::string told_guide(Player player, Name item) {
  constexpr double near = 5, level = 0.5;
  for (const Object object : objects_near(player.eye_pos(), near)) {
    const Vec way = object.velocity();
    if (object.entity_name() != item || way == Vec{0, 0, 0}) continue;
    const bool is_steep = std::hypot(way.x, way.z) < level * std::abs(way.y);
    const std::string where = !is_steep ? cat("to the ", compass_text(yaw_of(way))) : way.y < 0 ? "down" : "up";
    return cat("\n", called(item), " flies ", where);
  }
  const auto* why = find_entity_def(item) ? item_def(item).fields[why_in_vain] : nullptr;
  const std::string told = why ? (*why)(player, {}) : "";
  return told.empty() ? "" : cat("\n", told);
}

// Where a potion breaks that reaches who throws it, as when they want to be healed.
static std::optional<Vec> end_beside_thrower(Player player) {
  const Burst* burst = player.wielded().def().fields[bursts];
  const std::optional<Vec> end = burst ? end_of_shot(player) : std::nullopt;
  return end && distance(player.pos(), *end) < burst->around ? end : std::nullopt;
}

std::string use(Hand& hand, Words& words) {
  check_alive(hand);
  const std::optional<Pointed> goal = met_far_ahead(hand.player());
  take_named(hand, words);
  aim_again(hand, goal);
  if (const auto corners = read_corners(words)) {
    const auto [first, last] = *corners;
    if (first != last && hand.player().wielded().def().on_place) return place_between(hand, first, last);
    if (first != last) refuse(cat("use works on one place at a time: use ", first.x, " ", first.y, " ", first.z));
    aim(hand, words);
  } else {
    turn_to_prey(hand);
  }
  aim_at_water_before(hand);
  const BeforeShot before_shot(hand.player());
  before_shot.refuse_friend_in_line(hand.player());
  refuse_vain_throw(hand.player());
  const Name held = hand.player().wielded().name;
  const std::optional<Vec> breaks = end_beside_thrower(hand.player());
  const double health = hand.player().health();
  std::string told = changes(
      hand,
      [&] {
        hand.use();
        hand.wait(moment);
        wait_a_moment(hand, breaks ? 1 : 0, [&] { return before_shot.missile(hand.player()) == BeforeShot::flies; });
      },
      [](const Moment& before) {
        for (const std::string& why : {why_not_shot(before.player), why_in_vain_here(before)})
          if (!why.empty()) return why;
        const std::string obstacle = in_the_way(before);
        return obstacle.empty() ? why_unmoved(before) : obstacle;
      });
  if (const Player player = hand.player(); breaks && !told.starts_with("nothing changes"))
    told += cat("\n", called(held), " breaks ", direction_words(player, *breaks - player.pos()),
        player.health() > health ? cat(": health ", rounded(player.health()), " of ", player.hp_max()) : "");
  return cat(with_hit(hand, before_shot, told), told_guide(hand.player(), held));
}

namespace {

bool looks_into(Player player, const Pointed& what) {
  const OpenForm* open = open_form(player);
  if (!open || what.kind == Pointed::nothing) return false;
  if (what.kind == Pointed::object) return open->of.entity && open->of.entity == what.target();
  return open->node == what.under || open->of.node == what.under;
}

// "Wheat Seeds: Grows on farmland"
std::string what_it_needs(const ItemStack& stack) {
  const std::vector<std::string> lines = split(plain_text(stack.description()), "\n");
  const bool is_told = lines.size() > 1 && !lines[1].starts_with("(");  // that is how to get a cart back
  return cat(called(stack.name), is_told ? cat(": ", lines[1]) : " doesn't go there");
}

// "Iron Door: Openable by redstone power", as the item tells from which it was placed.
std::string how_it_opens(Pos door) {
  const std::string name = called_at(door);
  for (const ItemDef* item : all_items()) {
    if (called(item->name) != name) continue;
    const std::vector<std::string> lines = split(plain_text(ItemStack(item->name).description()), "\n");
    if (lines.size() > 1) return cat(name, ": ", lines[1]);
  }
  return "";
}

// Doors, beds and levers care for no thing in the hand.
bool works_by_itself(const Pointed& what) {
  const ItemDef& def = def_at(what.under);
  const bool is_switched = def.groups["button"] || def.groups["switch"];
  return what.kind == Pointed::node && (is_door(def) || def.groups["bed"] || is_switched);
}

struct Meals {
  std::map<std::string, double> last;  // when each of them has eaten something, or has only begun to
};
PerGame<Meals> meals;

// The game may want a pause after a meal, and a meal that was broken off takes a while to end. Whoever goes on eating
// clicks once more then.
void eat(Hand& hand, double seconds) {
  constexpr double longest_pause = 2.5;
  const Player player = hand.player();
  const ItemStack food = player.wielded();
  const auto has_eaten = [&] { return player && player.wielded() != food; };
  const auto last = meals->last.find(player.name());
  const bool is_soon = last != meals->last.end() && exact_world_age() - last->second < longest_pause;
  hand.place(seconds);
  if (is_soon && !has_eaten() && player.health() > 0 && !is_creative(player.name())) hand.place(seconds);
  constexpr double whole_meal = 1.7;
  if (has_eaten() || seconds < whole_meal) meals->last[player.name()] = exact_world_age();
}

// Who changes to another thing lets no arrow fly.
void put_bow_away(Hand& hand) {
  const Player player = hand.player();
  for (int slot = 1; slot <= hotbar(player).slots; ++slot)
    if (!player.inventory().get("main", slot).def().fields[shoots_at]) {
      hand.slot(slot);
      return;
    }
}

// Who draws a bow, or raises a spear, keeps their eyes on whom they aim at, and on whoever runs into the line.
void draw_bow(Hand& hand, double seconds) {
  const Player player = hand.player();
  const BeforeShot shot(player);
  const int slot = player.wield_slot();
  const bool is_aimed_at = shot.goal && met_by_shot(player) == shot.goal;
  double left = seconds;
  std::string in_line;
  hand.place(seconds, [&] {
    const Pointed prey = pointed_object(shot.goal);
    if (is_aimed_at && shot.goal && can_see(player, prey)) turn_to(hand, prey);
    left -= moment;
    if (left > moment / 2 || !shot.goal || shot.goal.is_player()) return;
    const Object met = friend_in_line(player, shot.goal);
    if (!met) return;
    in_line = called(met);
    put_bow_away(hand);
  });
  if (in_line.empty()) return;
  hand.slot(slot);
  hand.wait(moment);
  refuse(cat(in_line, " has come into the line to ", shot.name));
}

void hold_place_key(Hand& hand, double seconds) {
  const ItemStack held = hand.player().wielded();
  if (is_food(held)) eat(hand, seconds);
  else if (held.def().fields[shoots_at] && !held.def().groups["crossbow"]) draw_bow(hand, seconds);
  else hand.place(seconds);
}

// Who says what to place doesn't want to open what they look at.
void place_past(Hand& hand, std::optional<double> seconds = {}) {
  if (hand.player().parent()) return;  // they would get off
  const Controls before = hand.player().controls();
  Controls keys = before;
  keys.set(Key::sneak);
  hand.keys(keys);
  hand.wait(moment);
  std::string stopped;  // such as a meal by what hisses
  try {
    seconds ? hold_place_key(hand, *seconds) : hand.place();
  } catch (const std::runtime_error& error) {
    if (seconds) stopped = error.what();
  }
  hand.wait(moment);
  hand.keys(before);
  if (!stopped.empty()) refuse(stopped);
}

void close_lid(Hand& hand) {  // or one would place onto an open one
  hand.close();
  hand.wait(lid_seconds);
}

bool is_bucket(const ItemDef& thing) { return contains(cat(thing.name), "bucket"); }

// Tools and buckets are for what one aims at, or for nothing.
bool is_built(const ItemDef& thing) {
  return thing.kind == ItemKind::node || (thing.kind == ItemKind::craftitem && thing.on_place && !is_bucket(thing));
}

constexpr std::string_view not_used_up = "in creative mode a meal isn't used up";

// What somebody means by the place key.
struct Click {
  Pointed what;
  std::optional<double> seconds;
  bool is_named;         // the thing in the hand was
  bool opens, was_open;  // what they aim at, and a form before
  bool builds;           // and doesn't want to open anything
};

void press_place_key(Hand& hand, const Click& click) {
  const auto is_seen = [&] { return click.what.kind == Pointed::node ? called(click.what) : ""; };
  const Node clicked = get_node(click.what.under);
  const Name beside = node_name(click.what.above);
  const std::string seen = is_seen();  // such as what hangs in a frame
  const ItemStack held = hand.player().wielded();
  if (click.builds && works_by_itself(click.what)) return place_past(hand);
  if (click.is_named && click.seconds && click.was_open) hand.close();
  // Before a furnace, too. Who eats in the saddle has looked away from it: the sneak key would get them off.
  const bool eats_in_seat = is_food(held) && hand.player().parent();
  if (click.is_named && click.seconds && click.opens && !eats_in_seat) return place_past(hand, click.seconds);
  if (click.seconds) {
    hold_place_key(hand, *click.seconds);
  } else {
    // A diver holds the sneak key to stay down, and not to build onto the chest. Ashore they need it no more.
    const Player player = hand.player();
    const Controls keys = player.controls();
    const bool is_for_water = is_kept_down_by_key(player), is_object = click.what.kind == Pointed::object,
               is_diver = sneaks_as_diver(player) ||
                          (keys[Key::sneak] && is_under_water(player.pos()) && !is_built(held.def())),
               dives = (click.opens || is_object) && !click.builds && is_diver;
    Controls free = keys;
    free.set(Key::sneak, false);
    if (dives) hand.keys(free);
    hand.place();
    if (dives && is_for_water && !player.parent()) hand.keys(keys);
    if (is_food(held)) meals->last[hand.player().name()] = exact_world_age();
    hand.wait(moment);  // such as for a cart with a chest, which opens a moment later
  }
  if (click.opens && hand.form_name().empty()) hand.wait(lid_seconds);
  const Node now = get_node(click.what.under);
  const ItemStack left = hand.player().wielded();
  const bool is_placed = node_name(click.what.above) != beside;  // such as a sign, on which one writes then
  const bool has_done = now.name != clicked.name || now.byte != clicked.byte || left != held || is_seen() != seen,
             has_opened = !hand.form_name().empty();
  if (!click.builds || left.empty() || is_placed || (!has_opened && (!click.opens || has_done))) return;
  if (has_opened) close_lid(hand);
  place_past(hand);
}

// A boat goes onto the water and not into its place, and so does a lily.
std::optional<Pos> water_for_held(Player player, Pos place) {
  const auto takes_it = [&](Pos pos) {
    return def_at(pos).liquid == Liquid::source && can_aim_at(def_at(pos), player.wielded().def());
  };
  if (takes_it(place)) return place;
  const bool lies_on_it = node_name(place) == "air" && !player.wielded().def().fields[pours];  // such as a boat
  return lies_on_it && takes_it(place.below()) ? std::optional(place.below()) : std::nullopt;
}

// What takes the place of grass stands on the ground there, also when one looks at the grass from the side: a torch
// can't lean on it.
void press_place_key_through_grass(Hand& hand, const Click& click) {
  const ItemDef &met = def_at(click.what.under), &held = hand.player().wielded().def();
  const bool gives_way = click.what.kind == Pointed::node && met.buildable_to && met.liquid == Liquid::none;
  if (!gives_way || held.kind != ItemKind::node || click.seconds) return press_place_key(hand, click);
  const double yaw = hand.player().look_yaw() * degrees, pitch = hand.player().look_pitch() * degrees;
  refuses([&] { hand.aim(click.what.under, {0, 1, 0}); });
  press_place_key(hand, click);
  hand.turn(yaw, pitch);
}

// Who has dug themselves in for the night looks up to the sky, which holds no block.
std::string how_to_close_hole(Player player) {
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  const Pos head = node_at(player.pos()).above(), lid = head.above();
  const auto holds = [](Pos middle) { return [middle](Pos side) { return def_at(middle + side).walkable; }; };
  const bool is_in_hole = std::ranges::all_of(sides, holds(head)) && !def_at(lid).walkable;
  if (player.look_pitch() > -0.7 || !is_in_hole) return "";
  if (!std::ranges::any_of(sides, holds(lid))) return "one node deeper the hole can be closed above you";
  return cat("place ", lid.x, " ", lid.y, " ", lid.z, " closes the hole above you");
}

constexpr std::string_view shut_by_sneaking = "who holds the sneak key opens nothing: type keys first";

std::string why_not_placed(const Moment& before, const Click& click) {
  const ItemStack stack = before.player.wielded();
  const ItemDef& held = stack.def();
  const bool has_target = static_cast<bool>(before.aim.target()), aims = before.aim.kind != Pointed::nothing;
  // Whatever is in the hand, the click was meant for the chest, unless somebody sneaks to build there, or wants to eat.
  const bool opens = click.opens && !(before.player.holds(Key::sneak) && is_built(held));
  const bool eats = is_food(stack) && click.seconds;
  if (const Object seat = before.player.parent(); seat && opens && click.builds)
    return cat(
        "you sit on ", called(seat), ", where the click is for ", called_at(click.what.under), ": get off first");
  if (const std::string why = opens && !eats ? why_unmoved(before) : ""; !why.empty()) return why;
  if (opens && is_food(ItemStack(node_name(click.what.under)))) return "eating takes hunger";  // as from a cake
  if (opens && before.player.holds(Key::sneak)) return std::string(shut_by_sneaking);
  const bool is_clicked_door = before.aim.kind == Pointed::node && !click.builds && is_door(def_at(before.aim.under));
  if (const std::string how = is_clicked_door && !opens ? how_it_opens(before.aim.under) : ""; !how.empty()) return how;
  if (stack.empty() && before.aim.kind == Pointed::node && !opens) return "your hand is empty";
  const bool is_drawn = click.seconds && (held.groups["weapon_ranged"] || held.groups["shield"]);
  if (const auto met = is_drawn ? met_by_click(before.player, before.player.look_dir()) : std::nullopt)
    return cat("your look meets ", called_at(*met), " at ", *met, ", for which the key is");
  if (const std::string why = why_not_shot(before.player); !why.empty()) return why;
  if (held.on_use && !(held.on_place && aims)) return "try use";  // what is thrown, and food in some games
  if (is_food(stack)) {
    const ItemDef& node = before.aim.kind == Pointed::node ? def_at(before.aim.under) : item_def("air");
    const auto* does = node.fields[clicked_with];
    const bool takes_click = !click.is_named && node.on_rightclick && (!does || (*does)(stack, before.aim.under));
    const Object target = before.aim.target();
    if (has_target && (is_creature(target) ? is_sated(target, stack) : !told_riders(target).empty()))
      return why_unmoved(before);
    if (const std::string refusal = told_refusal(target, stack); !refusal.empty() && !click.seconds) return refusal;
    if (has_target || takes_click)
      return cat("to eat or drink, look away from ", has_target ? before.target.name : called_at(before.aim.under));
    if (click.seconds && is_creative(before.player.name())) return std::string(not_used_up);
    const long seconds = std::max(2L, std::lround(seconds_of_meal() + 0.8));
    if (!click.seconds) return cat("place ", seconds, " eats or drinks");
    const std::string enough = seconds == 2 ? "two" : cat(seconds);
    return cat("eating takes hunger, ", enough, " seconds or more, and a pause after the last meal");
  }
  if (held.groups["armor"] && held.kind != ItemKind::node && !opens && !has_target)
    return "you wear something else there; form shows its slot, and move puts this one there";
  const bool is_only_clicked =
      opens && !click.builds && !(click.is_named && click.seconds) && !before.player.holds(Key::sneak);
  if (const std::string why = why_in_vain_here(before); !why.empty()) return why;
  const std::string obstacle = is_only_clicked ? "" : in_the_way(before),
                    why = obstacle.empty() ? why_unmoved(before) : obstacle;
  if (!why.empty() && !aims && held.kind == ItemKind::node) {
    const std::string lid = how_to_close_hole(before.player);
    return cat(why, "; ", lid.empty() ? "aim ground looks down" : lid);
  }
  if (!why.empty()) return why;
  const bool is_full = std::ranges::none_of(before.player.inventory().list("main"), &ItemStack::empty);
  if (is_only_clicked && !stack.empty())
    return cat(called_at(click.what.under), " does nothing with ", called(ItemStack(stack.name)),
        is_full ? "; your pockets are full" : "");  // a hive gives its honey then
  const bool is_placed = stack.empty() || held.kind == ItemKind::node || held.on_place;
  const bool is_tool = held.kind == ItemKind::tool && held.tool;
  if (!is_placed) return cat(called(held.name), " can't be placed", is_tool ? "; dig and hit work with it" : "");
  return is_sown(held) ? cat(what_it_needs(stack), held.on_use ? "; try use" : "") : "";
}

// The keys of two doors are called alike, and one finds out which of them fits.
template <class F> void try_others_like(Hand& hand, const ItemStack& held, F fits) {
  const int in_hand = hand.player().wield_slot();
  const auto is_key = [](const ItemStack& stack) { return fit("key", called(stack.name)) >= Fit::by_end; };
  const std::vector<ItemStack> carried = hand.stacks("main");
  for (int slot = 1; slot <= std::ssize(carried); ++slot) {
    const ItemStack& other = carried[static_cast<std::size_t>(slot) - 1];
    const bool is_alike = other.name == held.name || (is_key(other) && is_key(held));
    const bool is_like = is_alike && other.has_meta() && !other.same_kind(held);
    if (slot == in_hand || !is_like) continue;
    move_in_pockets(hand, slot, in_hand);
    if (fits()) return;
  }
}

// Who has looked out over the water to fish there puts their boat in beside them.
void aim_at_nearer_water(Hand& hand) {
  constexpr double in_sight = 24;
  const Player player = hand.player();
  const ItemDef& held = player.wielded().def();
  if (!held.liquids_pointable || hand.target().kind != Pointed::nothing) return;
  const Vec eye = player.eye_pos();
  const std::vector<Hit> hits = cast_ray(eye, eye + player.look_dir() * in_sight, false, held);
  std::optional<Pos> met;
  if (!hits.empty()) met = hits.front().what.under;
  // Who has fished looks over the water.
  const auto aimed = thing_aimed_at(player);
  if (aimed && aimed->kind == Pointed::node && def_at(aimed->under).liquid != Liquid::none) met = aimed->under;
  if (!met || def_at(*met).liquid == Liquid::none) return;
  Words water(called_at(*met));
  refuses([&] { aim(hand, water); });
}

// A dog would only sit down at the click. What it eats is for it, and what can be ridden may carry a chest.
bool is_built_past(Object pet, const ItemStack& held) {
  const bool is_ridden = pet.def() && pet.def()->fields[takes_back];
  return is_pet(pet) && !is_ridden && !std::ranges::count(food_of(pet), held.name);
}

// Who says what to build doesn't want to get into the cart that stands there, or out of it.
void aim_past_cart(Hand& hand) {
  const Player player = hand.player();
  const Object met = hand.target().target();
  if (!met || (is_creature(met) && met != player.parent() && !is_built_past(met, player.wielded()))) return;
  if (const auto behind = node_ahead(player)) hand.aim(behind->under, behind->above - behind->under);
  else hand.aim_at_nothing();
}

bool is_ceiling(const Pointed& what) { return what.kind == Pointed::node && what.above.y < what.under.y; }

// Who looks up at the low ceiling above them has room for it only before their feet.
void aim_before_feet(Hand& hand) {
  constexpr double ahead = 0.5;
  const Player player = hand.player();
  if (!is_ceiling(hand.target()) || !builds_into_own_legs(player, hand.target())) return;
  const double yaw = player.look_yaw(), pitch = player.look_pitch();
  Words ground("ground");
  refuses([&] { aim(hand, ground); });
  const Pointed floor = hand.target();
  const bool is_before_them =
      floor.kind == Pointed::node && dot(yaw_direction(yaw), Vec(floor.above) - player.pos()) > ahead;
  if (!is_before_them || builds_into_own_legs(player, floor)) hand.turn(yaw * degrees, pitch * degrees);
}

bool has_room_behind(Player player) {
  constexpr double half = 0.5;  // of the step back
  const Vec back = yaw_direction(player.look_yaw()) * -half;
  return has_room(player, player.pos() + back) && has_room(player, player.pos() + back * 2);
}

// Whatever is in the hand: a chest or a door, and no frame in which that would hang.
bool opens_for_all(const ItemDef& thing) {
  constexpr int with_lists = 2;
  return thing.groups["container"] >= with_lists || is_door(thing);
}

// Who fishes in a pond full of fish means the bobber.
void look_past_fish(Hand& hand) {
  const Object met = hand.target().target();
  const bool is_in_water = is_creature(met) && is_swum_in(def_at(node_at(met.pos())));
  if (is_in_water && hand.player().wielded().def().groups["fishing_rod"]) hand.aim_at_nothing();
}

}  // namespace

static std::string place_held(Hand& hand, Words& words, bool is_named) {
  const bool was_open = !hand.form_name().empty();
  if (const auto corners = read_corners(words)) {
    const auto water = corners->first == corners->second ? water_for_held(hand.player(), corners->first) : std::nullopt;
    if (!water) return place_between(hand, corners->first, corners->second);
    aim(hand, words = Words(cat(water->x, " ", water->y, " ", water->z)));
  }
  const std::optional<double> seconds = words.left() ? std::optional(words.number("SECONDS")) : std::nullopt;
  if (words.left() && read_number(Words(words).word("X")))
    refuse("a place has three numbers, and a wall has six; a name stands before them: place torch 3 9 1");
  if (words.left()) refuse("a number before the line does it so many times: 3 place wood");
  if (seconds && !(*seconds > 0 && *seconds <= 60)) refuse("SECONDS must be more than 0 and at most 60");
  if (seconds) look_past_seat(hand);
  // Who looks into a chest with bread in the hand means the bread, as if they had named it.
  if (seconds && was_open && !hand.player().wielded().empty()) is_named = true;
  if (!is_named && !seconds && lies_in_bed(hand.player())) hand.turn(hand.player().look_yaw() * degrees, 90);
  aim_at_field(hand);
  aim_at_water_before(hand);
  if (!seconds) aim_at_nearer_water(hand);
  look_past_fish(hand);
  const ItemDef& named = hand.player().wielded().def();
  if (is_named && !seconds && (named.kind == ItemKind::node || is_bucket(named))) aim_past_cart(hand);
  if (is_named && !seconds && named.kind == ItemKind::node) aim_before_feet(hand);
  const Pointed what = hand.target();
  const ItemStack held = hand.player().wielded();
  const bool wears = is_named && !seconds && held.def().groups["armor"] && held.def().kind != ItemKind::node;
  const bool is_shut_away = wears && what.kind == Pointed::node && opens_for_all(def_at(what.under));
  const bool opens = what.kind == Pointed::node && is_clicked(what.under) && !is_shut_away,
             eats = seconds && is_food(held), builds = is_named && !seconds && is_built(held.def());
  if (!seconds && !builds && !is_shut_away && looks_into(hand.player(), what))
    return "nothing changes; you look into it already; close leaves it";
  constexpr int rise = 10;  // moments, as they may be falling from the last jump
  const auto is_too_low = [&] { return !opens && builds_into_own_legs(hand.player(), what); };
  const auto jumps = [&] { return hand.player().holds(Key::jump) || hand.player().velocity().y > 0; };
  for (int i = 0; i < rise && jumps() && is_too_low(); ++i) hand.wait(moment);
  if (is_too_low()) {
    constexpr double steep = 0.8;
    const bool looks_down = hand.player().look_pitch() > steep;
    return cat("nothing changes; you stand there yourself; ",
        held.def().groups["bed"] || is_ceiling(what) ? "aim ground looks beside you"
        : looks_down                                 ? "keys jump place builds under you"
        : has_room_behind(hand.player())
            ? "walk back 1 makes room"
            : "dig makes room before you");
  }
  if (!opens || builds) ask_before_pouring(hand.player(), what);
  ask_before_boat_burns(hand.player(), what);
  const Pos goal = def_at(what.under).buildable_to ? what.under : what.above;
  if (what.kind == Pointed::node && held.def().kind == ItemKind::node && (builds || !opens))
    if (const std::string other = who_stands_at(hand.player(), goal, held.def()); !other.empty())
      return cat("nothing changes; ", other, " stands there");
  if (opens && !builds) ask_before_blast(hand.player(), what.under);
  if (opens && !builds && is_door(def_at(what.under)) && !is_asked_about(hand.player(), what.under))
    if (const std::string wound = wound_by_opening(hand.player(), what.under); !wound.empty()) {
      ask_about(hand.player(), what.under);
      refuse(cat(wound, ": type it again to open it"));
    }
  if (eats && (is_named || !opens)) ask_before_drinking_in_vain(hand.player());
  if (was_open && (builds || is_shut_away)) close_lid(hand);
  if (opens && !builds && def_at(what.under).groups["bed"]) come_to_rest(hand);

  const auto beside = [&] { return what.kind == Pointed::node ? node_name(what.above) : Name(); };
  const Name before = beside();
  std::optional<BeforeShot> before_shot;
  if (seconds && !eats) before_shot.emplace(hand.player());
  const bool is_only_loaded = held.def().groups["crossbow"];
  if (before_shot && is_only_loaded) watch_prey(hand.player(), *before_shot);
  else if (before_shot) before_shot->refuse_friend_in_line(hand.player());
  // Who says what to eat or wear means neither the ground, as with berries, nor whoever stands before them.
  const bool is_for_oneself =
      (eats && what.kind != Pointed::nothing) || is_shut_away || (wears && what.kind == Pointed::object);
  const bool looks_away = is_named && is_for_oneself && (!opens || hand.player().parent());
  if (looks_away) hand.aim_at_nothing();
  const Click click{what, seconds, is_named, opens, was_open, builds};
  const Captions heard = harmless_captions_of(hand.player());
  std::string stopped;  // by what hisses, say: an arrow flies all the same, and bread may be eaten by then
  const auto press_or_stop = [&] {
    constexpr std::string_view by = "you are ";
    try {
      press_place_key_through_grass(hand, click);
    } catch (const std::runtime_error& error) {
      const std::string why = error.what();
      if (!seconds || !why.starts_with("you are stopped by ")) throw;
      stopped = why.substr(by.size());
    }
  };
  const auto press_key = [&] {
    return changes(
        hand, press_or_stop, [&](const Moment& then) { return why_not_placed(then, click); },
        !builds);  // or they would hear the barrel past which they place it
  };
  const bool sneaks = hand.player().holds(Key::sneak);
  std::string told = press_key();
  const auto is_in_vain = [&] { return told.starts_with("nothing changes"); };
  if (is_named && opens && is_in_vain() && !other_owner(hand.player(), what.under).empty())
    try_others_like(hand, held, [&] {
      told = press_key();
      return !is_in_vain();
    });
  if (told == cat("your ", called(held.name), " changes"))  // drawn a little, and let go again
    if (const std::string why = why_not_shot(hand.player()); !why.empty()) told = cat("nothing changes; ", why);
  if (told.ends_with(not_used_up)) told = not_used_up;  // though milk may end an effect
  // In a fight much else happens, and who thinks that they have drunk their potion dies.
  const Player player = hand.player();
  const bool is_left = player.wielded() == held && player.health() > 0 && !is_creative(player.name());
  if (eats && is_left && !told.starts_with("nothing changes"))
    told += cat("\nnothing is eaten: ",
        hand.form_name().empty() ? why_not_placed(Moment(player, what), click) : "the click opens a window");
  // What they have dug comes to them meanwhile.
  if (builds && !opens && is_left && what.kind != Pointed::object && told.starts_with("you get "))
    told += cat("\nnothing is placed: ", why_not_placed(Moment(player, what), click));
  const std::string riders = what.target() && what.target() != player.parent() ? told_riders(what.target()) : "";
  if (!riders.empty() && !is_creature(what.target()) && !contains(told, riders)) told += cat("\n", riders);
  if (beside() != before) remember_placed(player, what.above);
  // What was placed stands before what was aimed at: the next click meets it.
  if (beside() != before && item_def(before).buildable_to) {  // and no upper half of the door that opens
    look_again(hand);
    const Pointed placed = pointed_node(what.above, what.above);
    const bool can_open = is_clicked(placed.under) && hand.form_name().empty();
    if (can_open && hand.target().under != placed.under) look_at(hand, placed);  // past a leaf that hangs before it
  }
  if (looks_away && !look_at(hand, what)) look_again(hand);
  if (opens && def_at(what.under).groups["bed"] && contains(told, "too far away")) told += "\nwalk bed leads there";
  if (opens && looks_into(player, what)) remember_opened(player, what.under);
  if (opens && !builds && is_door(def_at(what.under))) note_door_click(player, what.under);
  if (sneaks && opens && !builds && told.starts_with("nothing changes") && !contains(told, shut_by_sneaking))
    told += cat("; ", shut_by_sneaking);
  if (sneaks && !hand.player().holds(Key::sneak) && hand.player().health() > 0) told += "\nyou let go of the sneak key";
  if (before_shot) told = with_hit(hand, *before_shot, told);
  const bool is_own_hiss = stopped.starts_with("stopped by \"") && stopped.ends_with('"');  // and not beside a friend
  if (is_own_hiss && newly_heard(player, heard).empty()) stopped.clear();                   // it was shot
  if (!stopped.empty() && told.starts_with("nothing changes")) refuse(cat("you are ", stopped));
  return stopped.empty() ? told : cat(told, "; ", stopped);
}

std::string place(Hand& hand, Words& words) {
  check_alive(hand);
  const Player player = hand.player();
  const int slot = player.wield_slot();
  const ItemStack held = player.wielded();
  const std::string weapon = held.def().groups["weapon"] ? called(held) : "";
  const std::optional<Pointed> goal = met_far_ahead(player);
  const bool is_named = take_named(hand, words), eats = is_named && is_food(player.wielded());
  aim_again(hand, goal);
  const auto take_weapon = [&] {  // who eats in a fight goes on with the sword, and not with bread
    if (!eats || weapon.empty() || player.wielded() == held || player.health() <= 0) return false;
    hand.slot(slot);
    // Between nothing but tools the bread has taken its place.
    const std::vector<ItemStack> carried = hand.stacks("main");
    const auto sword = std::ranges::find(carried, held);
    if (player.wielded() != held && sword != carried.end())
      static_cast<void>(refuses([&] {
        move_in_pockets(hand, static_cast<int>(sword - carried.begin()) + 1, slot);
        hand.wait(moment);
      }));
    return player.wielded() == held;
  };
  std::string told;
  try {
    told = place_held(hand, words, is_named);
  } catch (const std::runtime_error&) {
    take_weapon();
    throw;
  }
  return take_weapon() ? cat(told, "\nin the hand again: ", weapon) : told;
}

}  // namespace engine::typed
