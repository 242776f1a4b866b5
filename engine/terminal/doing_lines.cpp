// Lines that do something; each answer tells what has changed.
#include "engine/terminal/typed.h"
#include <cmath>
#include <map>
#include <set>
#include "engine/base/clock.h"
#include "engine/client/hud.h"
#include "engine/server/play.h"
#include "engine/server/steps.h"
#include "engine/terminal/called.h"
#include "engine/terminal/draw_form.h"
#include "engine/terminal/look.h"

namespace engine::typed {
namespace {

constexpr double lid_seconds = 0.3;  // what opens takes a moment until one sees inside

// Whole sentences, and pictures that say what they are, such as an effect; not how far a bar is filled.
std::set<std::string> signs_over_view(Player player) {
  std::set<std::string> signs;
  for (const auto& [_, element] : hud_of(player)) {
    const bool is_text = element.kind == HudElement::text;
    if (!is_visible(element) || (!is_text && element.kind != HudElement::image)) continue;
    const std::string words = plain_text(is_text ? element.content : element.name);
    const bool is_sentence = words.ends_with('.') || words.ends_with('!');
    if (!words.empty() && (is_text ? is_sentence : !words.ends_with('%'))) signs.insert(words);
  }
  return signs;
}

// What there is to see of one moment: what somebody does is told by what has changed in it.
struct Moment {
  std::string held, form, target, seat;
  std::map<int, std::string> bars;
  std::set<std::string> signs;
  std::map<std::uint64_t, std::string> near;  // who and what is there
  Vec eyes;                                   // they sink when somebody lies down
  Node under{}, above{};
  double health = 0;
  const char* end = " is gone";  // what is told when the target is there no more

  Moment(Hand& hand, const Pointed& what)
      : held(called(hand.player().wielded())), form(hand.form_name()), eyes(hand.player().eye_pos()) {
    if (const Object seated_on = hand.player().parent()) seat = called(seated_on);
    for (const OverView& seen : over_view(hand.player()))
      if (seen.is_bar && !seen.words.starts_with("health") && !seen.words.starts_with("breath"))
        bars[seen.id] = seen.words;  // those two are told by themselves
    signs = signs_over_view(hand.player());
    for (const Object object : objects_near(hand.player().pos(), 5))
      if (can_be_seen(object)) near[object.id()] = called(object);
    if (what.kind == Pointed::node) {
      under = get_node(what.under);
      above = get_node(what.above);
    }
    if (const Object object = what.target()) {
      target = called(object);
      if (lives(object)) health = health_of(object);
      if (is_creature(object)) end = " dies";
    }
  }
};

void tell_change(std::vector<std::string>& lines, Pos pos, const Node& before, const Node& now) {
  const std::string name = called(now.name);
  if (before.name == now.name && before.byte == now.byte) return;
  if (now.name == "air") return lines.push_back(cat(called(before.name), " at ", pos, " is gone"));
  lines.push_back(called(before.name) == name ? cat(name, " at ", pos, " changes") : cat(name, " at ", pos));
}

// Does something and tells what became of what was aimed at, of the hand, the bars and the open form.
template <class F> std::string changes(Hand& hand, F act) {
  const Pointed what = hand.target();
  const Moment before(hand, what);
  act();
  const Moment after(hand, what);
  std::vector<std::string> lines;
  if (what.kind == Pointed::node) {
    tell_change(lines, what.under, before.under, after.under);
    tell_change(lines, what.above, before.above, after.above);
  }
  const bool is_broken = before.health > 0 && after.health <= 0;
  if (!before.target.empty() && (after.target.empty() || is_broken)) lines.push_back(before.target + before.end);
  else if (after.health != before.health) lines.push_back(cat(after.target, " health ", rounded(after.health)));
  if (after.held != before.held) lines.push_back(cat("in the hand: ", after.held));
  for (const auto& [id, words] : after.bars)
    if (const auto old = before.bars.find(id); old == before.bars.end() || old->second != words) lines.push_back(words);
  if (after.form != before.form)
    lines.push_back(after.form.empty() ? "the form closes" : cat("form ", quoted(after.form)));
  if (after.seat != before.seat)
    lines.push_back(after.seat.empty() ? cat("you get off: ", before.seat) : cat("you ride: ", after.seat));
  if (distance(before.eyes, after.eyes) > 1) lines.push_back(where_words(hand.player()));
  if (lines.empty())  // such as of a potion in creative mode, or why one can't sleep
    std::ranges::set_difference(after.signs, before.signs, std::back_inserter(lines));
  if (lines.empty())  // such as a bobber, and in creative mode a boat
    for (const auto& [id, name] : after.near)
      if (!before.near.contains(id)) lines.push_back(cat(name, " appears"));
  return lines_of(
      lines, what.kind == Pointed::nothing ? "nothing changes; you aim at nothing within reach" : "nothing changes");
}

}  // namespace

std::string move(Hand& hand, Words& words) {
  const std::string from = list_called(hand.player(), words.word("LIST"));
  const int from_slot = words.whole("SLOT");
  int moved = 0;
  if (!words.left()) {
    moved = hand.move(from, from_slot);
  } else {
    const std::string to = list_called(hand.player(), words.word("LIST"));
    const int to_slot = words.whole("SLOT"), count = words.left() ? words.whole("COUNT") : 0;
    moved = hand.move(from, from_slot, to, to_slot, count);
  }
  hand.wait(moment);
  return cat("moved ", moved);
}

std::string dig(Hand& hand, Words& words) {
  const bool now = words.left();
  if (now && words.word("now") != "now") refuse("write dig or dig now");
  const Pointed what = hand.target();
  const ItemStack held = hand.player().wielded();
  if (what.kind == Pointed::node && held.def().on_use)
    return cat("you use ", called(held.name), ": ", use(hand, words));
  const std::string name = called(node_name(what.under));
  const double before = exact_world_age();
  const bool is_dug = now ? hand.dig_now() : hand.dig();
  if (hand.player().health() <= 0) return "you die";
  if (!is_dug) refuse(cat(name, " at ", what.under, " can't be dug"));
  return cat("dug ", name, " at ", what.under, " in ", rounded(exact_world_age() - before), " s; ", aimed(hand));
}

std::string press(Hand& hand, Words& words) {
  const auto fields = fields_entered(visible_form(hand.player()), words);
  const bool was_open = !hand.form_name().empty();
  hand.press(fields);
  hand.wait(moment);
  if (!hand.form_name().empty()) return cat("form ", quoted(hand.form_name()));
  return was_open ? "the form closes" : "pressed";
}

std::string give(Hand& hand, Words& words) {
  std::string item = words.word("ITEM");
  while (words.left()) item += " " + words.word("ITEM");
  const ItemStack stack = ItemStack::read(item);
  if (stack.empty()) refuse(cat("\"", item, "\" is no item"));
  hand.give(stack);
  return cat("got ", with_name(stack));
}

// With all its force, so it waits until the weapon is ready again. A blow or a shot takes a moment; then one sees what
// it did.
std::string hit(Hand& hand, Words&) {
  check_alive(hand);
  if (hand.target().kind == Pointed::object)
    hand.wait(std::ceil(seconds_to_full_blow(hand.player()) / moment) * moment);
  return changes(hand, [&] {
    hand.hit();
    hand.wait(moment);
  });
}

std::string use(Hand& hand, Words&) {
  return changes(hand, [&] {
    hand.use();
    hand.wait(moment);
  });
}

namespace {

// What keeps the held node from being placed, such as a plant beside which one looks at the ground.
std::string in_the_way(Hand& hand) {
  const Pointed what = hand.target();
  if (what.kind != Pointed::node || hand.player().wielded().def().kind != ItemKind::node) return "";
  const bool goes_into_it = def_at(what.under).buildable_to;
  if (!goes_into_it && what.above == node_at(hand.player().eye_pos())) return "; your own head is in the way";
  if (goes_into_it || def_at(what.above).buildable_to) return "";
  return cat("; ", called(node_name(what.above)), " at ", what.above, " is in the way");
}

}  // namespace

std::string place(Hand& hand, Words& words) {
  const std::optional<double> seconds = words.left() ? std::optional(words.number("SECONDS")) : std::nullopt;
  if (seconds && !(*seconds > 0 && *seconds <= 60)) refuse("SECONDS must be more than 0 and at most 60");
  const Pointed what = hand.target();
  const auto beside = [&] { return what.kind == Pointed::node ? node_name(what.above) : Name(); };
  const Name before = beside();
  const bool opens = what.kind == Pointed::node && def_at(what.under).on_rightclick;
  const std::string told = changes(hand, [&] {
    if (seconds) hand.place(*seconds);
    else hand.place();
    if (!seconds) hand.wait(moment);  // such as for a cart with a chest, which opens a moment later
    if (opens && hand.form_name().empty()) hand.wait(lid_seconds);
  });
  // What was placed stands before what was aimed at: the next click meets it.
  if (beside() != before) look_again(hand);
  const ItemDef& held = hand.player().wielded().def();
  if (seconds && told.starts_with("nothing changes") && held.groups["food"])
    return "nothing changes; eating takes hunger, two seconds, and a pause after the last meal";
  if (seconds || !told.starts_with("nothing changes")) return told;
  if (held.on_use && !held.on_place) return "nothing changes; try use";  // such as what is thrown
  return told == "nothing changes" ? told + in_the_way(hand) : told;
}

}  // namespace engine::typed
