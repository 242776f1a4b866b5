#include "engine/terminal/person.h"
#include <algorithm>
#include <cctype>
#include <cmath>
#include <span>
#include <stdexcept>
#include "engine/base/clock.h"
#include "engine/base/interrupt.h"
#include "engine/client/effects.h"
#include "engine/mapgen/spawn_point.h"
#include "engine/objects/body.h"
#include "engine/terminal/alarm.h"
#include "engine/terminal/building.h"
#include "engine/terminal/called.h"
#include "engine/terminal/diving.h"
#include "engine/terminal/flight.h"
#include "engine/terminal/draw_form.h"
#include "engine/terminal/form_lists.h"
#include "engine/terminal/holding.h"
#include "engine/terminal/journey.h"
#include "engine/terminal/look.h"
#include "engine/terminal/several.h"
#include "engine/terminal/typed.h"
#include "engine/terminal/walk.h"
#include "engine/terminal/way.h"

namespace engine {
namespace {

using Lines = std::span<const std::string_view>;

constexpr std::string_view typed_again = "type it again";  // ends a question

// Who does one of these has finished reading what they carry.
constexpr std::string_view doings[] = {"walk", "go", "keys", "dig", "hit", "place", "use", "drop", "close"};
// What is carried after these is known to who did them.
constexpr std::string_view handling[] = {"move", "press", "close", "give", "drop"};
// Who does one of these wants to be somewhere else, or in another state.
constexpr std::string_view travelling[] = {
    "go", "say", "press", "join", "as", "leave", "restart", "drop", "clock", "set"};
// After these something may lie there to be picked up.
constexpr std::string_view gathering[] = {"dig", "walk"};
constexpr std::string_view gets_finds[] = {"dig", "place"};  // who fishes gets saddles
// Who does one of these doesn't want to do it once more.
constexpr std::string_view done_once[] = {"dig", "hit", "place", "use", "drop", "walk", "move", "press"};
// These wear tools out.
constexpr std::string_view straining[] = {"dig", "hit", "use", "keys", "wait"};
// What one aims at before a deed needs no word once that is done.
constexpr std::string_view aiming[] = {"aim", "turn", "slot"};

bool is_command(std::string_view line) { return line.starts_with("/") || line.starts_with("say /"); }

std::string first_word(std::string_view line) {
  line = trim(line);
  const std::string_view word = line.substr(0, line.find_first_of(" \t#"));
  return typed::is_speech(word) ? "say" : std::string(word);
}
bool is_one_of(Lines lines, const std::string& line) { return std::ranges::count(lines, first_word(line)) > 0; }

// The form itself is shown to a person, so its name says nothing more.
std::string without_form_name(const std::string& answer, const std::string& form, bool is_shown) {
  std::vector<std::string> lines = split(answer, "\n", true);
  std::erase(lines, cat("form ", quoted(form)));
  if (is_shown) std::erase(lines, "pressed");
  return join(lines, "\n");
}

constexpr std::string_view stopped_by = "; stopped by ";

// Who has only turned their head since still reads what has stopped their walk.
std::string reason_still_told(const std::string& halted, const std::string& here) {
  const auto place = [](const std::string& told) { return told.substr(0, told.find(", facing ")); };
  const std::size_t at = halted.find(stopped_by);
  if (at == halted.npos || place(halted) != place(here)) return "";
  return halted.substr(at, halted.find_first_of(";\n", at + 1) - at);
}

// Who is poisoned or burns still builds, strikes and holds up a shield. Who only waits, or digs, may think of something
// better.
bool bears_pain(Player player, const std::string& line) {
  constexpr std::string_view idle[] = {"wait", "dig"};
  return !is_one_of(idle, line) || (player.holds(Key::place) && raises_shield(player));
}

constexpr std::string_view in_flight = "which flies towards you";

// A walk that ends at a wall may go on as another line; one that ends before lava doesn't.
bool ends_before_danger(const std::string& answer) {
  if (contains(answer, digs_it_anyway)) return true;  // and the next round would have agreed to it unread
  if (contains(answer, in_flight)) return true;
  const std::size_t at = answer.find(stopped_by);
  if (at == answer.npos) return false;
  const std::string rest = answer.substr(at + stopped_by.size()), by = rest.substr(0, rest.find_first_of(";\n"));
  const bool is_hurt = by == "a wound" || by == "a blow";
  if (is_hurt || by == deep_drop || by.ends_with(no_way_back) || by.ends_with(past_hunters) ||
      contains(by, passage_ahead) || by.starts_with("dusk"))
    return true;
  if (by.starts_with("a find")) return true;
  return std::ranges::any_of(all_items(), [&](const ItemDef* item) {
    return item->damage_per_second > 0 && called(item->name) == by;
  });
}

// Whoever cuts stairs wants to climb them again, and may meet a cave.
std::string end_of_stairs(Player player, const std::string& line) {
  const std::string step = line == "walk 1" ? step_without_return(player, player.look_yaw()) : "";
  return step.empty() ? "" : cat("stopped by ", step);
}

// Ends a line that goes on after it. Its answer then tells of the find there, and not twice.
std::string end_by_find(Player player, std::string& answer, bool goes_on) {
  const std::string find = take_find_left(player);
  if (find.empty() || !goes_on) return "";
  const std::string no_room_for = find.substr(find.find(no_room));
  answer = replace_all(answer, cat("; ", no_room_for), "");
  std::vector<std::string> lines = split(answer, "\n", true);
  std::erase_if(lines, [&](const std::string& line) { return line.starts_with(no_room_for); });
  answer = join(lines, "\n");
  return cat("stopped by ", find);
}

// "Lava Source runs into the hole", or has burnt what they dug: nobody digs on then.
std::string inflow_told(const std::string& answer) {
  for (const std::string& part : split(answer, "; "))
    if (part.ends_with(runs_in) || part.ends_with(has_burnt)) return part;
  return "";
}

// "result: 4 Planks", of a grid for crafting as of an anvil.
std::vector<std::string> results_in_view(Player player) {
  std::vector<std::string> results;
  for (const FormList& list : lists_in_view(player)) {
    if (list.kind != "result" && list.kind != "output") continue;
    for (const ItemStack& stack : stacks_in(player, list.name))
      if (!stack.empty()) results.push_back(cat(list.shown, ": ", called(stack)));
  }
  return results;
}

// That it was said is read in the chat.
bool is_said(const std::string& line, const std::string& answer) {
  return first_word(line) == "say" && answer == "said";
}

// Forms and sentences stand in lines of their own.
bool is_whole(const std::string& told) { return contains(told, "\n") || told.ends_with('.') || told.ends_with('!'); }

// A sentence tells what came of it after all, or why nothing did.
void answer_by_sentence(std::string& answer, const std::vector<std::string>& told) {
  if (answer.starts_with("nothing changes") && std::ranges::any_of(told, is_whole)) answer.clear();
}

// A place that stands in the answer isn't told again.
void leave_out_place(std::vector<std::string>& news, Vec pos, const std::string& answer) {
  const std::string place = cat("at ", place_text(pos));
  for (std::string& told : news)
    if (contains(answer, place) && told == cat("you are somewhere else, ", place)) told = "you are somewhere else";
  if (contains(answer, "; the portal has brought you here")) std::erase(news, "you are somewhere else");
}

void add_lines(std::vector<std::string>& all, const std::string& text) {
  if (!text.empty() && !std::ranges::count(all, text)) all.push_back(text);
}

// Whose air gets short while they dig, eat or build reads where there is some, as after a walk.
void tell_air(Player player, std::string& answer) {
  constexpr std::string_view semicolon = "; ";
  const std::string told = typed::told_lid(player);
  if (!contains(answer, told)) answer += cat(answer.empty() ? "" : "\n", told.substr(semicolon.size()));
}

}  // namespace

namespace {

// "walk 120 -40" and "walk home": those lead to the same place from everywhere.
bool leads_to_place(const std::string& line) {
  const std::vector<std::string> words = split(line, " ");
  if (words.size() < 2 || words[0] != "walk") return false;
  return words[1] == "home" || (words.size() > 2 && std::all_of(words.begin() + 1, words.end(), [](const auto& word) {
    return read_number(word).has_value();
  }));
}

}  // namespace

void Person::take_up_tour(Several& several) {
  constexpr double near = 24;  // whom they had to fight there, say; who has died begins anew
  std::string name;
  Vec here;
  refuses([&] {
    name = hand_.player().name();
    here = hand_.player().pos();
  });
  const bool is_tour =
      several.lines.size() > 1 && several.once.empty() && several.times == 1 &&
      std::ranges::all_of(several.lines, leads_to_place);
  if (!is_tour) return;
  const bool is_same = tour_.typed == last_ && tour_.name == name && distance(tour_.stopped_at, here) < near;
  if (!is_same || tour_.done >= several.lines.size()) tour_ = {last_, name};
  several.lines.erase(several.lines.begin(), several.lines.begin() + static_cast<std::ptrdiff_t>(tour_.done));
}

std::string Person::line(const std::string& typed) {
  could_do_ = true;
  try {
    const std::string text = trim(typed).empty() && !is_script_ ? last_ : typed;
    Several several = take_apart(text);
    if (several.lines.empty()) return "";
    last_ = text;
    take_up_tour(several);
    if (!seen_) refuses([&] { seen_.emplace(hand_.player()); });  // what was there before their first line
    const double begun = exact_world_age();
    std::string answer =
        !several.once.empty() ? do_some_once(several)
        : several.is_one() && tour_.typed != last_
            ? do_one(several.lines[0])
            : do_several(several);
    if (exact_world_age() > begun) refuses([&] { tell_air(hand_.player(), answer); });
    return answer;
  } catch (const std::runtime_error& error) {
    could_do_ = false;
    return cat("can't: ", error.what());
  }
}

namespace {

// What has just fallen down beside somebody comes to them by itself a moment later.
void wait_for_drops(Hand& hand) {
  constexpr double near = 2, longest = 1.5;
  const auto comes = [&] {
    const Player player = hand.player();
    return player.health() > 0 &&
           std::ranges::any_of(objects_near(player.pos() + Vec{0, 1, 0}, near), [&](Object object) {
             const std::string* item = object[item_entity::itemstring];
             return item && can_be_seen(object) && player.inventory().has_room("main", ItemStack(*item));
           });
  };
  // And who has dug up what they stood on falls down: what they say next, they say from there. Nobody waits for who
  // falls into the void, rises, or can still glide on.
  const auto is_over_hole = [&] {
    const Player player = hand.player();
    return !player.parent() && player.velocity().y <= 0 && !glides(player) && !ground_under(player.pos(), 0.1) &&
           lands_soon(player);
  };
  if (is_over_hole()) hand.wait(typed::moment);
  const auto falls = [&] { return is_over_hole() && !course_of(hand.player()).on_ground; };
  wait_while(hand, longest, [&] { return comes() || falls(); });
}

// Whom a command or a portal has taken far away sees at once what lies near by there.
void show_new_land(Player player, Vec from, double seconds) {
  constexpr int near = 48;
  constexpr double fastest = 30;  // nodes a second, by one's own way
  if (distance(from, player.pos()) > near + fastest * seconds) bring_land_around(node_at(player.pos()), near);
}

std::string stop_after(double seconds) { return cat("you stop after ", rounded(seconds), " s"); }

}  // namespace

// "the only way there is about 214 long: type it again to take it"; 0 for other questions, and after a danger.
static double length_asked(const std::string& answer) {
  constexpr std::string_view about = " is about ", question = " long: type it again";
  const std::size_t end = answer.rfind(question), at = answer.rfind(about, end);
  if (end == answer.npos || at == answer.npos || contains(answer, "stopped by")) return 0;
  const std::size_t first = at + about.size();
  return read_number(answer.substr(first, end - first)).value_or(0);
}

// Who has said yes to a way isn't asked again on it, whatever they did meanwhile, unless it has grown longer.
bool Person::has_agreed(const std::string& line, const std::string& answer) {
  constexpr double near = 4, little = 10;
  const double length = length_asked(answer);
  return length > 0 && agreed_ && agreed_->name == hand_.player().name() && agreed_->line == line &&
         length < agreed_->length + little && distance(agreed_->place, place_asked_about(hand_.player())) < near;
}

// Who is told to type it again types all of it, such as "keys aux1; walk home".
Person::Done Person::do_line(const std::string& line) {
  std::string name;
  refuses([&] { name = hand_.player().name(); });
  constexpr std::string_view waiting[] = {"wait", "aim", "turn"};
  if (!name.empty() && shielded_ == name && !typed::only_tells(line) && !is_one_of(waiting, line)) {
    shielded_.clear();
    if (first_word(line) != "keys") refuses([&] { hand_.line("keys"); });
  }
  const bool is_same = question_ && (question_->typed == last_ || question_->rest == last_) && question_->name == name;
  if (is_same && question_->line == line) {
    refuses([&] { typed::ask_once_more(hand_.player(), line, question_->place); });
    if (question_->length > 0) agreed_ = question_;
  }
  if ((is_same && question_->line == line) || (!is_same && is_one_of(doings, line))) question_.reset();
  Done done = do_unasked(line);
  if (has_agreed(line, done.answer)) {
    typed::ask_once_more(hand_.player(), line, place_asked_about(hand_.player()));
    done = do_unasked(line);
  }
  if (contains(done.answer, typed_again))
    question_ = {last_, line, place_asked_about(hand_.player()), length_asked(done.answer), name};
  return done;
}

Person::Done Person::do_unasked(const std::string& line) {
  const double before = exact_world_age();
  std::optional<Vec> from;
  refuses([&] { from = hand_.player().pos(); });
  try {
    if (first_word(line) != "told") {
      const Done done{hand_.line(line)};
      if (from) refuses([&] { show_new_land(hand_.player(), *from, exact_world_age() - before); });
      return done;
    }
    take_told();
    return {typed::lines_of(std::exchange(told_[hand_.player().name()], {}), "told nothing")};
  } catch (const std::exception& error) {
    if (!interrupted) return {error.what(), true};
    refuses([&] { hand_.keys({}); });
    return {stop_after(exact_world_age() - before), true};
  }
}

// Who ends the game by a command reads the farewell, as all others do.
std::string Person::last_answer(const std::string& line, const std::string& answer) {
  std::vector<std::string> told;
  refuses([&] { told = take_told(); });  // nobody may be there any more
  if (told.empty() || !is_said(line, answer)) told.insert(told.begin(), answer);
  return join(told, "\n");
}

std::string Person::do_one(const std::string& line) {
  const std::string word = first_word(line);
  const bool presses = word == "press" && seen_;
  if (presses) drawn_ = draw_form(hand_.player());
  const Done done = do_line(line);
  if (is_one_of(gets_finds, line)) refuses([&] { take_find_left(hand_.player()); });  // its answer tells of it
  if (presses) form_.clear();  // what lies in its lists may change and the form itself not, as on an anvil
  could_do_ = !done.refused;
  std::string answer = done.refused && !interrupted ? cat("can't: ", done.answer) : done.answer;
  if (game_->wants_to_stop()) return last_answer(line, answer);

  if (is_one_of(gathering, line)) refuses([&] { wait_for_drops(hand_); });
  if (is_one_of(doings, line)) reads_ = false;
  if (word == "form" && seen_ && !done.refused) {  // it has just been shown
    reads_ = hand_.form_name().empty();            // of a window that closes they don't go on to their pockets
    form_name_ = hand_.form_name();
    form_ = hand_.form();
    drawn_ = draw_form(hand_.player());
  }
  know_about(line);
  if (answer == "pressed") look_at_pockets();
  std::vector<std::string> all = news(is_one_of(straining, line));
  tell_result(line, all);
  if (!is_script_) answer = without_form_name(answer, form_name_, !all.empty());
  const bool is_same = word == "press" && !is_script_ && all.empty() && (answer.empty() || answer == "pressed");
  if (is_same) answer = "nothing changes on the form";  // such as with an enchantment that one can't pay
  if (is_command(line) && is_said(line, answer) && all.empty()) answer = "done";  // some answer nothing
  answer_by_sentence(answer, all);
  if (seen_) leave_out_place(all, seen_->pos, answer);
  // A command answers in the chat as well, and who speaks reads it there.
  const bool is_told = word == "say" && std::ranges::count(all, answer);
  if (!is_told && !(is_said(line, answer) && !is_script_) && !answer.empty()) {
    for (const std::string& told : split(answer, "\n")) std::erase(all, told);
    all.insert(all.begin(), answer);
  }
  return join(all, "\n");
}

namespace {

// Who hasn't got to the chest that they wanted to open doesn't put what they hold before their own feet. A rod reaches
// far.
bool clicks_in_vain(Hand& hand, const std::string& answer, const std::string& next) {
  if (next == "place" && answer.ends_with(", out of reach")) {
    const ItemStack held = hand.player().wielded();
    return !held.def().on_secondary_use || typed::is_food(held);
  }
  if (contains(answer, typed_again)) return true;  // they haven't set out yet
  const bool shoots = next.starts_with("place ") && hand.player().wielded().def().groups["weapon_ranged"];
  if (shoots && contains(answer, ", behind ")) return true;
  const bool is_missed = contains(answer, "still out of reach: ") || answer.ends_with(" is gone");
  return is_missed && (next == "place" || next == "use");
}

// Who hasn't got to where they wanted to dig a tunnel or stairs doesn't do so elsewhere. What is right before them, or
// what they aim at, they dig.
bool digs_elsewhere(const std::string& answer, const std::string& walk, const std::vector<std::string>& rest) {
  constexpr long long few = 2;  // nodes
  // "9 left: ...", and "stopped by Minecart; 9 left", but no tool with "9% left".
  std::size_t end = answer.find(" left");
  while (end != answer.npos && (end == 0 || !std::isdigit(static_cast<unsigned char>(answer[end - 1]))))
    end = answer.find(" left", end + 1);
  if (first_word(walk) != "walk" || end == answer.npos || std::ranges::count(rest, walk)) return false;
  const std::size_t blank = answer.rfind(' ', end - 1);
  const auto nodes = read_whole(answer.substr(blank + 1, end - blank - 1));
  if (!nodes || *nodes <= few || (!rest.empty() && rest.front() == "dig")) return false;
  const auto aims = [](const std::string& line) { return first_word(line) == "aim"; };
  return std::ranges::none_of(rest, aims) && std::ranges::any_of(rest, [](const std::string& line) {
    return line == "dig" || line == "keys dig";
  });
}

// Who digs several in one line would read only at the end that they were all lost.
std::string vain_work_ahead(Hand& hand) {
  std::string vain;
  static_cast<void>(refuses([&] {
    if (const Pointed what = hand.target(); what.kind == Pointed::node)
      vain = told_vain_work(hand.player(), what.under, true);
  }));
  return vain;
}

}  // namespace

namespace {

struct Find {
  long long count = 0;  // 0: it tells of none
  std::string_view name{};
};
// "you get 2 Sweet Berry"
Find find_told(std::string_view told) {
  constexpr std::string_view getting = "you get ";
  if (!told.starts_with(getting)) return {};
  told.remove_prefix(getting.size());
  const std::size_t blank = told.find(' ');
  const auto count = read_whole(told.substr(0, blank));
  return count && blank != told.npos ? Find{*count, told.substr(blank + 1)} : Find{1, told};
}

}  // namespace

namespace {

std::map<Name, int> count_pockets(Hand& hand) {
  std::map<Name, int> counts;
  static_cast<void>(refuses([&] {
    for (const ItemStack& stack : hand.stacks("main"))
      if (!stack.empty()) counts[stack.name] += stack.count;
  }));
  return counts;
}

// Who digs and then walks to what falls down may have it already, or in a moment: it comes to them by itself.
bool has_come(Hand& hand, const std::string& wanted, const std::map<Name, int>& before) {
  static_cast<void>(refuses([&] { wait_for_drops(hand); }));
  return std::ranges::any_of(count_pockets(hand), [&](const auto& item) {
    const auto had = before.find(item.first);
    const bool is_more = item.second > (had == before.end() ? 0 : had->second);
    return is_more && fit_of_item(wanted, item.first) != Fit::no;
  });
}

// Whether nothing would come of typing it once more.
bool is_last_round(const std::string& answer, const std::string& line, const std::string& walked, bool is_alone) {
  if (contains(answer, "; nobody is hurt with ")) return true;      // after whom they would run over the hills
  if (is_alone && line == "hit") return contains(answer, " dies");  // behind it a friend may stand
  return is_alone && first_word(line) == "walk" && answer == walked;
}

// Who strikes, and has typed that they walk back then, does so at the hiss of what they strike, and not only once they
// have read of it.
bool steps_back_from_hiss(Hand& hand, const Captions& heard, const std::string& told, const std::string& next) {
  bool steps_back = false;
  static_cast<void>(refuses([&] {
    const std::string hiss = newly_hissing(hand.player(), heard);
    steps_back = !hiss.empty() && contains(told, cat("stopped by ", hiss)) && typed::is_retreat(hand.player(), next);
  }));
  return steps_back;
}

// Who has typed a blow behind the waiting would believe that they have struck. Keys are let go all the same.
std::string left_undone(std::vector<std::string> lines) {
  std::erase_if(lines, [](const std::string& line) { return line.empty() || line == "keys"; });
  return lines.empty() ? "" : cat("not done: ", join(lines, "; "));
}

// Also those of what is repeated then: "walk 9 4; 5 turn north; dig; walk 1".
std::vector<std::string> lines_after(const std::string& line, const Several& several, const std::string& next) {
  std::vector<std::string> rest(&line + 1, &several.lines.back() + 1);
  for (std::string more : split(next, "; ")) {
    more.erase(0, more.find_first_not_of("0123456789 "));
    rest.push_back(more);
  }
  return rest;
}

// At once, or with what they take into the hand for it: "slot sword; 3 hit fireball".
bool strikes_next(std::span<const std::string> lines, const std::string& last) {
  const auto strikes = [](const std::string& line) {
    return first_word(line.substr(std::min(line.find_first_not_of("0123456789 "), line.size()))) == "hit";
  };
  const auto next = std::ranges::find_if(lines, [](const std::string& line) { return !is_one_of(aiming, line); });
  return strikes(next == lines.end() ? last : *next);
}

}  // namespace

// "type "walk 9 4" again": or they would dig the holes before it once more.
std::string Person::told_rest(const Several& several, const std::string& next, const std::string& told) {
  const auto asks = question_ ? std::ranges::find(several.lines, question_->line) : several.lines.end();
  const bool are_done = std::any_of(several.lines.begin(), asks, [](const auto& line) {
    return is_one_of(done_once, line);
  });
  if (several.times > 1 || asks == several.lines.end() || !are_done || !contains(told, typed_again)) return told;
  std::vector<std::string> rest(asks, several.lines.end());
  if (!next.empty()) rest.push_back(next);
  question_->rest = join(rest, "; ");
  return replace_all(told, typed_again, cat("type \"", question_->rest, "\" again"));
}

// Ends with the first line that can't be done, a wound or a danger.
std::string Person::do_several(const Several& several, const std::string& next) {
  Outcome of_all(several.times > 1), of_first(false);  // which is told like the only one when it is broken off
  const double begun = exact_world_age();
  std::string shown, end, walked;  // what was typed to read something, why it ends, and the last answer
  int done = 0;
  const auto add = [&](const std::string& answer, bool is_moved = false) {
    of_all.add(answer, is_moved);
    if (!done) of_first.add(answer, is_moved);
  };
  std::string halted;  // the answer of the last walk that something has stopped
  bool is_refused = false, is_alarmed = false, is_in_vain = false, is_stopped = false;
  std::set<std::string> answered;
  const std::string* broken_off = nullptr;
  double breath = 0;
  refuses([&] { breath = hand_.player().breath(); });
  bool is_in_dry_tunnel = false;
  refuses([&] { is_in_dry_tunnel = is_dry_in_dark(hand_.player()); });
  bool is_on_tour = tour_.typed == last_;
  const bool cuts_stairs = several.times > 1 && std::ranges::count(several.lines, "dig");
  for (; done < several.times && !is_alarmed && !is_in_vain; ++done) {
    shown.clear();
    const auto holds_tool = [&] {
      bool holds = false;
      refuses([&] { holds = hand_.player().wielded().def().kind == ItemKind::tool; });
      return holds;
    };
    const bool had_tool = holds_tool();
    const std::map<Name, int> carried = count_pockets(hand_);
    auto digs_left = std::ranges::count(several.lines, "dig");
    for (const std::string& line : several.lines) {
      if (cuts_stairs) refuses([&] { end = end_of_stairs(hand_.player(), line); });
      const bool digs_on = several.times > 1 && first_word(line) == "dig";
      if (digs_on && end.empty())
        refuses([&] {
          if (is_beside_fuse(hand_.player())) end = cat("stopped by ", still_hisses);
          else if (is_stopped_by_lack_of_air(hand_.player(), breath)) end = "stopped by lack of air";
        });
      if (is_in_dry_tunnel && first_word(line) == "dig" && end.empty())
        refuses([&] {
          if (const std::string water = water_come_in(hand_.player()); !water.empty()) end = cat("stopped by ", water);
        });
      if (!end.empty()) {
        is_alarmed = true;
        broken_off = &line;
        break;
      }
      std::optional<Alarm> alarm;
      if (!is_one_of(travelling, line))
        refuses([&] { alarm.emplace(hand_.player(), bears_pain(hand_.player(), line)); });
      Captions heard;
      refuses([&] { heard = harmless_captions_of(hand_.player()); });
      const std::string vain = line == "dig" ? vain_work_ahead(hand_) : "";
      Done now = vain.empty() ? do_line(line) : Done{vain, true};
      const bool goes_on = &line != &several.lines.back() || done + 1 < several.times;
      std::string find;
      if (is_one_of(gets_finds, line)) refuses([&] { find = end_by_find(hand_.player(), now.answer, goes_on); });
      const bool arrives =
          !now.refused && !contains(now.answer, stopped_by) && !contains(now.answer, typed_again) &&
          !contains(now.answer, " left: ");
      is_on_tour = is_on_tour && arrives;
      if (is_on_tour) ++tour_.done;
      if (game_->wants_to_stop()) return last_answer(line, now.answer);
      know_about(line);
      for (const std::string& part : split(now.answer, "\n")) answered.insert(part);
      if (contains(now.answer, stopped_by)) halted = now.answer;
      is_refused = now.refused;
      std::string form;
      refuses([&] { form = hand_.form_name(); });  // after a restart nobody is there
      // Of the stone in the way of a stair some may be gone already.
      const bool is_clear = is_refused && line == "dig" && now.answer == "there is nothing to dig";
      if (is_clear && --digs_left > 0) {
        is_refused = false;
        continue;
      }
      // Not every tuft of grass gives seeds.
      const bool is_for_drops =
          is_refused && first_word(line) == "walk" && &line != several.lines.data() &&
          first_word((&line)[-1]) == "dig" && contains(now.answer, " can be seen from here");
      if (is_for_drops && (several.times > 1 || has_come(hand_, line.substr(line.find(' ') + 1), carried))) {
        is_refused = false;
        continue;
      }
      const bool is_last = &line == &several.lines.back(),
                 is_vain = !is_refused && ((!is_last && clicks_in_vain(hand_, now.answer, (&line)[1])) ||
                                              digs_elsewhere(now.answer, line, lines_after(line, several, next)));
      if (is_refused) end = interrupted ? stop_after(exact_world_age() - begun) : now.answer;
      else if (typed::only_tells(line))
        shown += (is_script_ ? now.answer : without_form_name(now.answer, form, false)) + "\n";
      else if (!is_one_of(aiming, line) || is_last || is_vain) {
        const std::string told = is_script_ ? now.answer : without_form_name(now.answer, form, false);
        add(is_said(line, now.answer) ? "" : told, first_word(line) == "move");
      }
      if (alarm && !is_last && first_word(line) == "wait") take_awaited(hand_.player());  // the next line reels it in
      std::string rings = alarm ? alarm->rings() : "";
      if (!is_last && steps_back_from_hiss(hand_, heard, cat(now.answer, stopped_by, rings), (&line)[1])) {
        rings.clear();
        if (is_refused) add(now.answer);
        is_refused = false;
        end.clear();
      }
      if (!rings.empty() && !is_refused && !contains(now.answer, "stopped by ")) end = cat("stopped by ", rings);
      const std::string inflow = inflow_told(now.answer);
      if (!inflow.empty()) end = inflow;
      if (end.empty()) end = find;
      const bool strikes_back =
          contains(now.answer, in_flight) && strikes_next({&line + 1, &several.lines.back() + 1}, next);
      is_stopped =
          !rings.empty() || !inflow.empty() || !find.empty() || (ends_before_danger(now.answer) && !strikes_back);
      is_alarmed = is_stopped || is_vain;
      if (is_refused || is_alarmed) {
        broken_off = &line;
        break;
      }
      is_in_vain |= contains(now.answer, "it drops nothing: the tool is too weak");  // or the whole vein is lost
      is_in_vain |= contains(now.answer, typed_again);  // which the next round wouldn't have read
      is_in_vain |= several.times > 1 && is_last_round(now.answer, line, walked, several.lines.size() == 1);
      is_in_vain |=
          several.times > 1 && had_tool && first_word(line) == "place" &&
          hand_.player().wielded().empty();  // such as their rod
      walked = now.answer;
    }
    if (is_refused) break;
  }
  // Whoever wanted to let go at the end does so all the same, or their hand would dig on through a furnace.
  // But nobody lowers their shield before who strikes or hisses.
  bool is_behind_shield = false;
  refuses([&] {
    const Player player = hand_.player();
    is_behind_shield =
        player.holds(Key::place) && !player.holds(Key::dig) && raises_shield(player) && is_hunted(player);
  });
  const bool lets_go = broken_off && std::ranges::count(std::span(broken_off, &several.lines.back() + 1), "keys");
  if (lets_go && !is_behind_shield) add(do_line("keys").answer);
  else if (lets_go) refuses([&] { shielded_ = hand_.player().name(); });
  could_do_ = !is_refused || done > 0;
  is_broken_off_ = broken_off || is_in_vain;

  reads_ = false;
  const auto has = [&](Lines some) {
    return std::ranges::any_of(several.lines, [&](const std::string& line) { return is_one_of(some, line); });
  };
  if (has(gathering) && !is_alarmed) refuses([&] { wait_for_drops(hand_); });
  if (answered.contains("pressed") && first_word(several.lines.back()) == "press") look_at_pockets();
  std::vector<std::string> all = news(has(straining));
  tell_result(several.lines.back(), all);
  constexpr std::string_view getting = "you get ";
  std::erase_if(all, [&](const std::string& told) {
    const bool is_in_hand =  // such as the one bucket that was filled
        find_told(told).count == 1 && answered.contains(cat("in the hand: ", told.substr(getting.size())));
    return is_in_hand || answered.contains(told) || (is_whole(told) && contains(shown, told));
  });
  // What wasn't picked up still lies there.
  long long got = 0;
  for (const std::string& told : all) got += find_told(told).count;
  const Outcome& outcome = done ? of_all : of_first;
  if (seen_) leave_out_place(all, seen_->pos, join(outcome.lines(false), "\n"));
  std::vector<std::string> short_ones, long_ones;
  if (several.times > 1 && done > 0) short_ones.push_back(done == 1 ? "once" : cat(done, " times"));
  for (std::string told : outcome.lines(got < outcome.dug())) {
    // How much they got in all follows, and isn't more by what the last round gave them.
    const Find find = find_told(told);
    const auto is_sum = [&](const std::string& sum) { return find_told(sum).name == find.name; };
    if (find.count && std::ranges::any_of(all, is_sum)) continue;
    // The last round may have led them on before it was broken off.
    if (several.times > 1 && told.starts_with("at ("))
      refuses([&] {
        const std::string here = where_words(hand_.player());
        if (!told.starts_with(here)) told = here;
        if (!contains(told, stopped_by)) told += reason_still_told(halted, here);
      });
    add_lines(short_ones, told);
  }
  for (const std::string& told : all) add_lines(is_whole(told) ? long_ones : short_ones, told);
  const bool is_told = done > 0 && std::ranges::any_of(short_ones, [&](const auto& told) {
    return contains(told, end);
  });
  if (!end.empty() && !is_told) short_ones.push_back(is_refused && !done && !interrupted ? cat("can't: ", end) : end);
  if (several.times == 1)
    for (std::string& told : short_ones) answer_by_sentence(told, long_ones);
  const bool is_asked =  // and typing all of it again does the rest, too
      std::ranges::any_of(answered, [](const std::string& told) { return contains(told, typed_again); });
  if (is_alarmed && !is_asked && !is_refused && several.times == 1) {
    std::vector<std::string> rest(several.lines.begin() + (broken_off - several.lines.data()) + 1, several.lines.end());
    rest.push_back(next);
    short_ones.push_back(left_undone(rest));
  }
  std::erase(short_ones, "");
  long_ones.insert(long_ones.begin(), join(short_ones, "; "));
  if (!shown.empty()) long_ones.insert(long_ones.begin(), shown.substr(0, shown.size() - 1));
  std::erase(long_ones, "");
  if (tour_.typed == last_) refuses([&] { tour_.stopped_at = hand_.player().pos(); });
  return told_rest(several, next, join(long_ones, "\n"));
}

std::string Person::do_some_once(const Several& several) {
  const std::string before = do_several({.lines = several.once}, cat(several.times, " ", join(several.lines, "; ")));
  if (is_broken_off_ || game_->wants_to_stop()) return before;
  const std::string after = do_several({.times = several.times, .lines = several.lines});
  return cat(before, before.empty() ? "" : is_whole(before) ? "\n" : "; ", after);
}

namespace {

// In their order, and those that follow each other together: "Something hisses! 3 ahead, 5 behind you".
std::vector<std::string> sounds_told(Player player, std::span<const HeardCaption> sounds) {
  constexpr double near = 24;
  constexpr std::size_t most = 3;  // of a chain of explosions
  std::vector<std::string> told;
  while (!sounds.empty()) {
    const std::string words = sounds.front().words;
    const auto end = std::ranges::find_if(sounds, [&](const HeardCaption& s) { return s.words != words; });
    std::vector<std::string> places;
    for (const HeardCaption& sound : std::span(sounds.begin(), end))
      if (sound.place) {  // who hissed has followed them since
        const Vec way = (sound.source ? sound.source.pos() : *sound.place) - player.pos();
        if (length(way) < near) add_lines(places, direction_words(player, way));
      }
    const std::size_t more = places.size() > most ? places.size() - most : 0;
    places.resize(places.size() - more);
    told.push_back(
        cat(plain_text(words), places.empty() ? "" : " ", join(places, ", "), more ? cat(" and ", more, " more") : ""));
    sounds = {end, sounds.end()};
  }
  return told;
}

}  // namespace

std::vector<std::string> Person::take_told() {
  constexpr std::size_t most = 1000;
  std::vector<std::string> lines;
  for (const std::string& line : hand_.told()) lines.push_back(plain_text(line));
  std::vector<std::string>& all = told_[hand_.player().name()];
  all.insert(all.end(), lines.begin(), lines.end());
  if (all.size() > most) all.erase(all.begin(), all.end() - most);
  return lines;
}

// Whoever stands beside them may be in a fight while they type for themselves.
void Person::tell_friends(Player player, std::vector<std::string>& news) {
  std::map<std::string, double> now;
  for (const Player& other : players())
    if (other != player) now[other.name()] = other.health();
  const bool has_looked = seen_ && seen_->player == player;
  for (const auto& [name, health] : now) {
    const auto before = friends_.find(name);
    if (!has_looked || before == friends_.end() || health >= before->second || health <= 0) continue;
    const Object by = last_attacker(find_player(name));
    if (by != player)
      add_lines(news,
          cat(name, ": health ", rounded(health), " of ", find_player(name).hp_max(),
              by && by != find_player(name) ? cat(": ", called(by)) : ""));
  }
  friends_ = std::move(now);
}

std::vector<std::string> Person::news(bool strains) {
  constexpr Micros recently = 15'000'000;
  std::vector<std::string> news;
  try {
    news = take_told();
    const Player player = hand_.player();
    const Moment now(player);
    std::vector<HeardCaption> heard = take_captions(player);
    if (seen_ && seen_->player != player)  // who comes back to them reads of no hiss that is long over
      std::erase_if(heard, [](const HeardCaption& sound) {
        return sound.is_heard_by_others && step_time() - sound.at > recently;
      });
    for (const std::string& told : sounds_told(player, heard)) add_lines(news, told);
    tell_friends(player, news);
    if (!seen_ || seen_->player != player) {
      form_name_.clear();
      reads_ = false;  // that was the other one, in their own pockets
      if (seen_) left_.insert_or_assign(seen_->player.id(), *std::exchange(seen_, {}));
      if (const auto since = left_.extract(player.id())) seen_ = since.mapped();
    }
    tell_defence_in_dead_end(player);
    if (seen_)  // who comes has seen nothing yet, but isn't told what is always there
      for (const std::string& more : news_since(*seen_, now, strains)) add_lines(news, more);
    const auto noticed = take_noticed(player);
    if (seen_)
      for (const auto& [kind, words] : noticed)
        if (!seen_->texts.contains(kind) && !now.texts.contains(kind) && !was_held(*seen_, words))
          add_lines(news, words);
    if (const auto home = noticed.find(told_of_home); !seen_ && home != noticed.end()) add_lines(news, home->second);
    if (leaves_behind(player)) news.emplace_back("you have no room for what you dig");
    seen_ = now;
    tell_form(news);
  } catch (const std::runtime_error&) {  // nobody is told anything after "leave"
  }
  return news;
}

// Of what somebody does to that very end they know it already.
void Person::know_about(const std::string& line) {
  if (first_word(line) == "restart") {  // nobody is there any more
    seen_.reset();
    left_.clear();
  }
  if (!seen_ || !seen_->player) return;
  const Moment now(seen_->player);
  seen_->held_since.insert(now.held_since.begin(), now.held_since.end());
  if (is_one_of(handling, line)) seen_->carried = now.carried;
  if (is_command(line))  // it may take away what is nearly worn out
    std::erase_if(seen_->carried, [&](const auto& had) { return !now.carried.contains(had.first); });
  if (is_one_of(handling, line) || first_word(line) == "slot") {
    seen_->slot = now.slot;
    seen_->held = now.held;
    seen_->held_kind = now.held_kind;
  }
  if (is_one_of(travelling, line)) {
    seen_->pos = now.pos;
    seen_->times_carried = now.times_carried;
    seen_->days = now.days;
    seen_->age = now.age;
  }
}

// Who presses a button there wants to see what it shows.
void Person::look_at_pockets() {
  if (reads_ || !hand_.form_name().empty()) return;
  reads_ = true;
  form_.clear();
  drawn_.clear();
}

// What comes of the things that somebody lays out.
void Person::tell_result(const std::string& last_line, std::vector<std::string>& news) {
  if (first_word(last_line) == "walk")
    refuses([&] {
      const Object aimed_at = hand_.target().target();
      add_lines(news, hunters_at_hand(hand_.player(), [&](Object hunter) { return hunter == aimed_at; }));
    });
  constexpr std::string_view laying_out[] = {"move", "press"};
  std::vector<std::string> now;
  refuses([&] { now = results_in_view(hand_.player()); });
  const std::vector<std::string> known = std::exchange(results_, now);
  if (!is_one_of(laying_out, last_line)) return;
  for (const std::string& result : now) {
    const bool is_shown = std::ranges::any_of(news, [&](const std::string& told) {  // by the form itself
      return contains(told, "\n") && contains(told, result.substr(result.find(": ")));
    });
    if (!is_shown && !std::ranges::count(known, result)) add_lines(news, result);
  }
}

// One that opens, and what looks different in one that they know.
void Person::tell_form(std::vector<std::string>& news) {
  const std::string name = hand_.form_name(), form = hand_.form();
  const bool opens = !name.empty() && name != form_name_, changes = (reads_ || !name.empty()) && form != form_;
  if (opens || changes) {
    const std::string before = std::exchange(drawn_, draw_form(hand_.player()));
    if (const std::string part = opens ? drawn_ : changed_part(before, drawn_); !part.empty()) news.push_back(part);
  }
  form_name_ = name;
  form_ = form;
}

}  // namespace engine
