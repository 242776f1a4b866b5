// sleeping.cpp: who lies in bed, what they see there, and the night that is skipped when enough of them sleep.
#include "engine/mapgen/spawn_point.h"
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_beds/parts.h"
#include "kyr_explosions/kyr_explosions.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_player/kyr_player.h"
#include "kyr_spawn/kyr_spawn.h"
#include "kyr_title/kyr_title.h"
#include "kyr_util/kyr_util.h"
#include "kyr_weather/kyr_weather.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_beds {
namespace {

// The second string serves twice: as the key of the flag in the player's meta, and as the name
// under which the speed and jump factors are set and later removed. Both uses must keep the same
// spelling in lay_down(), stand_up() and the join handler.
constexpr const char *form_name = "kyr_beds_form", *sleeping = "kyr_beds:sleeping";
// Mobs that keep nobody awake, even where their type is "monster": threatens() looks here before
// it looks at the type.
constexpr Name monster_exceptions[] = {"mobs_yrm:ghast", "mobs_yrm:enderdragon", "mobs_yrm:killer_bunny",
    "mobs_yrm:slime_big", "mobs_yrm:slime_small", "mobs_yrm:slime_tiny", "mobs_yrm:magma_cube_big",
    "mobs_yrm:magma_cube_small", "mobs_yrm:magma_cube_tiny", "mobs_yrm:shulker"};
constexpr double chat_window = 10;

struct Sleeper {
  Vec pos;  // where they stood
  Pos bed;  // its foot
};
// in_bed decides who counts as asleep, by player name. The flag in the player's meta and the
// factors follow it but can outlast it, which is why the join handler in load_sleeping() clears
// them. messages, button_used and window belong together and are reset together when the chat
// window ends.
struct State {
  std::map<std::string, Sleeper> in_bed{};
  std::map<std::string, int> messages{};  // in the present chat window
  bool button_used = false;
  double window = 0;
  // Read once, when the state is made, unlike the percentage, which is read at each call. A limit
  // of 0 or less means no limit, see chat().
  int chat_limit = static_cast<int>(settings().number("chat_message_limit_per_10sec", 8));
};
PerGame<State> state;

double percentage() { return settings().number("kyr_playersSleepingPercentage", 100); }
bool skips_nights() { return settings().flag("enable_bed_night_skip", true); }
// A percentage above 100 turns skipping off, thunder included. With the night skip disabled a
// thunderstorm can still be slept through.
bool can_skip() { return percentage() <= 100 && (skips_nights() || kyr_weather::get_weather() == "thunder"); }

// Nobody waits for the dead, who may take their time.
int players_in_overworld(const std::vector<Player>& all) {
  return static_cast<int>(std::ranges::count_if(all, [](Player player) {
    return player.health() > 0 && kyr_worlds::pos_to_dimension(player.pos()) == "overworld";
  }));
}
// With 50 percent and three living players in the overworld, one sleeper gives 33.3 and is too
// few, two give 66.7 and are enough. A count of 0 is caught before the division; then one sleeper
// suffices.
bool check_in_beds(const std::vector<Player>& all) {
  const int count = players_in_overworld(all), asleep = static_cast<int>(state->in_bed.size());
  return asleep > 0 && (count == 0 || percentage() <= 100.0 * asleep / count);
}

std::string sleep_form(const std::vector<Player>& all) {
  // A lone player in a single-player game counts as asleep as soon as skipping is possible,
  // without a count of beds. Everybody else needs check_in_beds() as well.
  const bool alone = single_player() && all.size() == 1, skips = can_skip(),
             asleep = alone ? skips : skips && check_in_beds(all);
  std::string text;
  if (!alone) text = cat(S("Players in bed: @1/@2", state->in_bed.size(), players_in_overworld(all)), "\n");
  else if (!skips) text = cat(S("You're in bed."), "\n");
  if (!skips) text += S("Note: Night skip is disabled.");
  else if (asleep) text += S("You're sleeping.");
  else if (percentage() == 100) text += S("You will fall asleep when all players are in bed.");
  else text += S("You will fall asleep when @1% of all players are in bed.", percentage());
  std::string form = cat("size[12,5;true]no_prefix[]bgcolor[", asleep ? "#000000FF" : "#00000080",
      ";true]label[0.5,0.5;", form_escape(text), "]exit_button[4,3;4,0.75;leave;",
      form_escape(asleep ? S("Abort sleep") : S("Leave bed")), "]");
  // The chat field and its buttons are left out when there is nobody to talk to.
  if (alone) return form;
  form += cat("field[0.2,4.5;9,1;chatmessage;", form_escape(S("Chat:")), ";]button[9.2,4.2;2.8,1;chatsubmit;",
      form_escape(S("Send")), "]");
  if (skips && !asleep) form += cat("button[9.2,3;2.8,1;defaultmessage;", form_escape(S("zzZ")), "]");
  return form;
}

// Everybody in bed sees the same form, so it is built once. A caller can pass its own list of
// players, as the leave handler does to count without the one who is going.
void update_formspecs(bool finished, const std::vector<Player>& all = players()) {
  const std::string form = finished ? "" : sleep_form(all);
  // The loop runs over a copy because submit() answers a closed form with stand_up(), which erases
  // from in_bed.
  for (const auto& [name, sleeper] : std::map(state->in_bed)) {  // who loses the form gets up
    const Player player = find_player(name);
    if (!player) continue;
    if (finished) close_form(player, form_name);
    else show_form(player, form_name, form);
  }
}

// Puts back what lay_down() changed. Without an entry in in_bed the player is not moved, but look,
// factors, flag and animation are still reset. For somebody who leaves the game only the place is
// put right; the flag and the factors stay set until the join handler clears them.
void stand_up(Player player, bool leaves = false) {
  if (const auto found = state->in_bed.find(player.name()); found != state->in_bed.end()) {
    const Sleeper sleeper = found->second;
    // The entry goes before the move, and the copy above keeps the bed and the old place usable
    // after the erase.
    state->in_bed.erase(found);
    player.set_pos(place_beside_bed(player, Vec(sleeper.bed), sleeper.pos));
  }
  if (leaves) return;
  player.set_eye_offsets({});
  if (player.look_pitch() > 0) player.set_look(player.look_yaw(), 0);
  kyr_player::player_attached(player.name()) = false;
  for (const Factor factor : {Factor::speed, Factor::jump}) remove_factor(player, factor, sleeping);
  player.meta().set(sleeping, "false");
  hud_flags(player).wielditem = true;
  kyr_player::player_set_animation(player, "stand", 30);
}

// Whoever has been taken elsewhere, by a teleport or into a seat, lies in no bed any more.
void wake_those_away() {
  // lay_down() puts the sleeper half a node from the foot and 0.1 up, about 0.51 away, so 2 leaves
  // room for small shifts without waking anybody.
  constexpr double far_from_bed = 2;
  const auto all = state->in_bed;
  for (const auto& [name, sleeper] : all) {
    const Player player = find_player(name);
    if (!player || (!player.parent() && distance(player.pos(), Vec(sleeper.bed)) <= far_from_bed)) continue;
    // Erased before stand_up(), which would otherwise find the entry and carry the player back
    // beside the bed.
    state->in_bed.erase(name);
    stand_up(player);
    // stand_up() has just cleared this mark, but somebody with a parent is still attached to it,
    // so it is set again.
    if (player.parent()) kyr_player::player_attached(name) = true;
    close_form(player, form_name);
    update_formspecs(false);
  }
}

// Height narrows the radius of 8 that obstacle() searches: a monster 6 nodes above the head is
// found there but ignored here. The piglin is judged by its state alone, so its type does not
// matter and it disturbs sleep only while it attacks.
bool threatens(Object object, Pos head) {
  constexpr Name piglin = "mobs_yrm:zombified_piglin";
  const kyr_mobs::Mob* mob = kyr_mobs::mob_of(object);
  if (!mob || std::abs(object.pos().y - head.y) > 5 || std::ranges::count(monster_exceptions, object.entity_name()))
    return false;
  return object.is(piglin) ? mob->state == "attack" : mob->type == "monster";
}

// What keeps somebody from sleeping in that bed; "" = nothing.
Text obstacle(Player player, Pos head, Pos foot) {
  const Vec pos = player.pos();
  if (!is_night() && kyr_weather::get_weather() != "thunder")
    return S("You can only sleep at night or during a thunderstorm.");
  // Being within 2 nodes of either half is enough.
  if (distance(pos, Vec(head)) > 2 && distance(pos, Vec(foot)) > 2)
    return S("You can't sleep, the bed's too far away!");
  // The foot stands for the whole bed, so the sleepers' entries are compared by it, whichever half
  // was clicked.
  for (const auto& [name, sleeper] : state->in_bed)
    if (sleeper.bed == foot) return S("This bed is already occupied!");
  if (length(player.velocity()) > 0.125) return S("You have to stop moving before going to bed!");
  for (const Object object : objects_near(Vec(head), 8))
    if (threatens(object, head)) return S("You can't sleep now, monsters are nearby!");
  // The space above both halves must be free to lie in, and nothing there may hurt.
  const ItemDef &over_head = def_at(head.above()), &over_foot = def_at(foot.above());
  if (over_head.walkable || over_foot.walkable) return S("You can't sleep, the bed is obstructed!");
  if (over_head.damage_per_second > 0 || over_foot.damage_per_second > 0) return S("It's too dangerous to sleep here!");
  return {};
}

// Returns the reason for a refusal, or an empty text once the player lies in bed. The respawn
// position is set before obstacle() is asked, so a click by day or with monsters about still moves
// it.
Text lay_down(Player player, Pos head) {
  const int facing = get_node(head).byte;
  const Vec way = facing_direction(facing);
  // The byte of the head node gives the direction from foot to head, so the foot is one step back.
  const Pos foot = node_at(Vec(head) - way);
  if (settings().flag("enable_bed_respawn", true) && kyr_spawn::set_spawn_pos(player, head)) {
    tell(player.name(), S("New respawn position set!").str());
    kyr_achievements::unlock(player.name(), "kyr:sweetDreams");
  }
  if (const Text why = obstacle(player, head, foot); !why.empty()) return why;
  // The place is noted before set_pos() below moves the player, since stand_up() needs to know
  // where they stood.
  state->in_bed[player.name()] = {player.pos(), foot};
  player.set_eye_offsets({.first = {0, -13, 0}});
  constexpr double yaws[] = {M_PI, M_PI / 2, 0, -M_PI / 2};  // by the direction of the bed
  // The remainder keeps the index within the four yaws: a byte of 6 gives 6 % 4 = 2 and so a yaw
  // of 0.
  player.set_look(yaws[facing % 4], 0);
  player.meta().set(sleeping, "true");
  for (const Factor factor : {Factor::speed, Factor::jump}) set_factor(player, factor, sleeping, 0);
  // Half a step back from the head is the middle of the bed, where its two halves meet.
  player.set_pos(Vec(head) - way / 2 + Vec{0, 0.1, 0});
  kyr_player::player_attached(player.name()) = true;
  hud_flags(player).wielditem = false;
  kyr_player::player_set_animation(player, "lay", 0);
  return {};
}

// Skipping

}  // namespace

// 0.25 of a day is 6000 of 24000 units, past the 5458 at which is_night() ends.
void skip_night() { skip_to_time_of_day(0.25); }
void kick_players() {
  // A copy, since stand_up() erases each sleeper from in_bed during the loop.
  const auto all = state->in_bed;
  for (const auto& [name, sleeper] : all)
    if (const Player player = find_player(name); player) stand_up(player);
  update_formspecs(false);
}

void sleep() {
  if (!can_skip()) return;
  const bool thunder = kyr_weather::get_weather() == "thunder";
  if (thunder) {
    // Moves the clock to the end of the storm, each remaining second counting as 72 of the day's
    // 24000 units. With 100 seconds left at 0.8 this gives 0.8 + 0.3 = 1.1, and taking off the
    // whole day leaves 0.1.
    const double time = time_of_day() + (kyr_weather::end_time() - exact_world_age()) * 72 / 24000;
    skip_to_time_of_day(time - std::floor(time));
  } else if (!is_night()) {
    return;
  }
  // Asked anew because the storm branch may have moved the clock into the night: 0.1 is 2400
  // units, still dark, so the night is skipped too if that is enabled.
  if (is_night() && skips_nights()) skip_night();
  kick_players();
  if (kyr_weather::get_weather() != "none") kyr_weather::change_weather("none");  // a clear sky ends in its own time
}

namespace {

void recheck_in_beds();
// The check renews itself while somebody lies in bed and ends when in_bed is empty. A click on a
// bed starts it again.
void recheck_later() {
  if (!state->in_bed.empty()) after(5, recheck_in_beds);
}
void recheck_in_beds() {
  if (check_in_beds(players())) {
    // If the night can be skipped the forms are closed before sleep() gets everybody up; otherwise
    // they are merely refreshed. Whoever is still in bed afterwards is shown the form again.
    update_formspecs(can_skip());
    sleep();
  }
  if (!state->in_bed.empty()) update_formspecs(false);
  recheck_later();
}

// The form

void chat(Player player, const std::string& message) {
  // One message from anybody blocks the button for everybody until the window ends. At 3.4 seconds
  // into the window the wait shown is 6.6 rounded up, 7.
  if (state->button_used)
    return tell(player.name(),
        S("Sorry, but you have to wait @1 seconds until you may use this button again!",
            std::ceil(chat_window - state->window)));
  const int limit = state->chat_limit;
  int& count = state->messages[player.name()];
  if (limit > 0 && count >= limit)
    return tell(player.name(), cat(S("You exceeded the maximum number of messages per 10 seconds!"), " (", limit, ")"));
  // Counted before the privilege is checked, so attempts without "shout" use up the limit too,
  // though they do not block the button for others.
  ++count;
  if (!has_privilege(player.name(), "shout"))
    return tell(
        player.name(), S("You are missing the 'shout' privilege! It's required in order to talk in chat...").str());
  state->button_used = true;
  tell_all(format_chat(player.name(), message.empty() ? S("Hey! Would you guys mind sleeping?").str() : message));
}

bool submit(Player player, const std::string& form, const FormFields& fields) {
  if (form != form_name) return false;
  // Typed text counts only with the send button. Without text and without the ready-made message
  // nothing is said, and the form may still be a request to get up.
  const std::string message = fields.has("chatsubmit") ? typed_line(fields["chatmessage"]) : "";
  if (!message.empty() || fields.has("defaultmessage")) {
    chat(player, message);
    return true;
  }
  // Closing the form gets the player up just as the leave button does.
  if (fields.quit() || fields.has("leave")) {
    stand_up(player);
    update_formspecs(false);
  }
  return true;
}

void say_who_sleeps() {
  // Rounded up to whole players: 50 percent of three is 1.5, so two are needed, which agrees with
  // check_in_beds().
  const int needed = static_cast<int>(std::ceil(percentage() * players_in_overworld(players()) / 100));
  for (const Player player : players()) {
    if (state->in_bed.contains(player.name()) || kyr_worlds::pos_to_dimension(player.pos()) != "overworld") continue;
    if (kyr_title::params_get(player)) kyr_title::clear(player);
    kyr_title::set(player, "actionbar",
        {
            .text = S("@1/@2 players currently in bed.", state->in_bed.size(), needed),
            .color = "white",
            .stay = 60,
        });
  }
}

}  // namespace

bool is_night(std::optional<double> time) {
  const double units = std::fmod(time.value_or(time_of_day()) * 24000, 24000);
  return units > 18541 || units < 5458;
}

void kick_player(Player player) {
  if (!state->in_bed.contains(player.name())) return;
  // Once the entry is gone, update_formspecs() passes this player by, so the form closed below is
  // not shown to them again.
  stand_up(player);
  update_formspecs(false);
  close_form(player, form_name);
}

void wake_from(Pos bottom) {
  // The return matters: kick_player() erases the very entry the loop stands on, so the loop must
  // not go on.
  for (const auto& [name, sleeper] : state->in_bed)
    if (sleeper.bed == bottom) return kick_player(find_player(name));
}

bool explodes_at(Pos pos) {
  const Name dimension = kyr_worlds::pos_to_dimension(Vec(pos));
  return dimension == "nether" || dimension == "end";
}

void on_rightclick(Pos pos, Player player, bool is_top) {
  // A click by somebody already lying down does nothing; they get up through the form.
  if (player.meta().text(sleeping) == "true") return;
  if (explodes_at(pos)) {
    // Protection is asked only here, where the bed would be destroyed. Sleeping in a bed does not
    // depend on it.
    if (kyr_util::check_position_protection(pos, player)) return;
    remove_node(pos);  // the other half goes with it
    return kyr_explosions::explode(Vec(pos), 5, {.drop_chance = 1.0, .fire = true});
  }
  if (state->in_bed.contains(player.name())) {
    stand_up(player);
  } else if (const Text why = lay_down(player, is_top ? pos : get_bed_top(pos)); !why.empty()) {
    kyr_title::set(player, "actionbar", {.text = why.str(), .color = "white", .stay = 60});
  } else {
    say_who_sleeps();
  }
  update_formspecs(false);
  recheck_later();
}

void load_sleeping() {
  on_join.add([](Player player) {
    // The flag is still set if the player left while asleep, since stand_up() then stops before
    // clearing it. Left at "true" it would make on_rightclick() ignore every bed.
    if (player.meta().text(sleeping) == "true") player.meta().set(sleeping, "false");
    const Vec pos = player.pos();
    if (group(get_node(node_at(pos)), "bed") && !has_place(pos))  // who slept when the world stopped
      player.set_pos(place_beside_bed(player, pos, pos));
    for (const Factor factor : {Factor::speed, Factor::jump}) remove_factor(player, factor, sleeping);
    update_formspecs(false);
  });
  on_leave.add([](Player player) {
    stand_up(player, true);
    std::vector<Player> rest = players();
    // The one who leaves may still be among the players here and must not count towards the number
    // needed.
    std::erase(rest, player);
    recheck_later();
    update_formspecs(false, rest);
  });
  on_health_change.observers.add([](Player player, double change) {
    // Healing also changes health; only a loss wakes the sleeper.
    if (change < 0) kick_player(player);
  });
  on_form.add(submit);
  on_step.add([](double seconds) {
    wake_those_away();
    // Sleepers are looked after at each step, but the counters below are cleared only once the
    // window has run its 10 seconds.
    if ((state->window += seconds) < chat_window) return;
    state->window = 0;
    state->messages.clear();
    state->button_used = false;
  });
}

}  // namespace tarnwick::kyr_beds
