/*
 * Lets players into the game, passes on what they type as commands or chat, and sees them out
 * again. join_game refuses a name before it changes anything, then adds the player and runs the
 * callbacks; leave_game runs its own callbacks first and saves afterwards. A kick is only queued,
 * and run_leaves carries it out later through leave_game. Bans, queued kicks, parting words,
 * recent chat times and the wanted shutdown share one Entrance per game, of which only the ban
 * list goes to the store.
 */
#include "engine/server/joining.h"
#include <algorithm>
#include <deque>
#include <stdexcept>
#include "engine/base/per_game.h"
#include "engine/base/translate.h"
#include "engine/base/value.h"
#include "engine/client/chat.h"
#include "engine/client/forms.h"
#include "engine/objects/body.h"
#include "engine/server/accounts.h"
#include "engine/server/saving.h"
#include "engine/server/server.h"
#include "engine/world/store.h"

namespace engine {
namespace {

constexpr std::size_t longest_name = 20;
constexpr double lines_within = 10;  // seconds
constexpr int newest_form = 6;       // what the player's screen can show: all that forms hold

struct Entrance {
  std::vector<std::string> banned;
  std::vector<std::pair<std::string, std::string>> to_kick;  // player, reason
  std::map<std::string, std::string> parting_words;
  std::map<std::string, std::deque<Micros>> spoken;
  Shutdown shutdown;
  Delayed shutdown_call;
  Entrance() {
    const Value stored = deserialize(store().get(Store::world, "bans").value_or(""));
    for (const auto& [_, name] : stored.entries()) banned.push_back(name.text());
  }
  void save_bans() { store().put(Store::world, "bans", serialize(Value::list({banned.begin(), banned.end()}))); }
};
PerGame<Entrance> entrance;

bool allowed_name(const std::string& name) {
  // Bytes outside ASCII match none of the ranges, so a name with accents is refused, as are dots,
  // slashes and spaces.
  return !name.empty() && name.size() <= longest_name && std::all_of(name.begin(), name.end(), [](unsigned char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' || c == '_';
  });
}

// Nobody is kept out of their own world.
bool is_owner(const std::string& name) { return name == (single_player() ? "singleplayer" : settings().text("name")); }
// The owner is asked about first, so an owner's name that stands in the list has no effect.
bool is_banned(const std::string& name) {
  return !is_owner(name) && std::count(entrance->banned.begin(), entrance->banned.end(), name);
}

constexpr const char* left_seat = "left_seat";

void note_seat(Player player) {
  const Object seat = player.parent();
  // Only a seat with takes_back is noted, because look_for_seat calls that same function to put
  // the player on it again.
  if (seat.def() && seat.def()->fields[takes_back])
    player.meta().set(left_seat, serialize(Value::table({{"kind", seat.entity_name()}, {"pos", seat.pos()}})));
}

// It wakes a moment after they have come. Who gets off it stays off.
void look_for_seat(Player player, Name kind, Vec pos, int tries) {
  constexpr double drifted = 2;
  // With five tries it looks at 5, 4, 3, 2 and 1 and gives up at 0. A player who left meanwhile,
  // or sits on something already, ends the search early.
  if (!player || player.parent() || tries == 0) return;
  Object seat;
  // Several objects of the kind may be near, so the one closest to the noted place wins.
  for (const Object object : objects_near(pos, drifted))
    if (object.is(kind) && (!seat || distance(object.pos(), pos) < distance(seat.pos(), pos))) seat = object;
  if (const auto* takes = seat.def() ? seat.def()->fields[takes_back] : nullptr) (*takes)(seat, player);
  // The values are captured as copies, since this call is long over when the next try runs.
  if (!player.parent()) after(0, [=] { look_for_seat(player, kind, pos, tries - 1); });
}

void return_to_seat(Player player) {
  constexpr int tries = 5;
  const Value seat = deserialize(player.meta().text(left_seat));
  // Forgotten before the search begins. note_seat writes only for those who sit, so an old note
  // would otherwise put back on the seat somebody who later left on foot.
  player.meta().remove(left_seat);
  if (const std::optional<Vec> pos = seat["pos"].pos()) look_for_seat(player, seat["kind"].text(), *pos, tries);
}

CommandAnswer speak(const std::string& player, const std::string& text) {
  if (!has_privilege(player, "shout")) return {false, "You aren't allowed to speak in chat."};
  const int limit = static_cast<int>(settings().number("chat_message_limit_per_10sec", 8));
  // The times of this player's lines within the last 10 seconds, oldest in front. Eight lines at
  // second 0 block a ninth until second 10, when their age reaches the bound and they drop out.
  std::deque<Micros>& spoken = entrance->spoken[player];
  while (!spoken.empty() && step_time() - spoken.front() >= to_micros(lines_within)) spoken.pop_front();
  // A limit of 0 or less means no limit.
  if (limit > 0 && static_cast<int>(spoken.size()) >= limit)
    return {false, cat("You may send ", limit, " lines in 10 seconds. Wait a moment.")};
  // A refused line isn't counted, so trying again too early doesn't lengthen the wait.
  spoken.push_back(step_time());
  const std::string spoken_line = format_chat(player, text);
  log_action("CHAT: ", spoken_line);
  tell_all(spoken_line);
  return {};
}

}  // namespace

std::string why_no_name(const std::string& name) {
  if (allowed_name(name)) return "";
  return cat("\"", name, "\" can't be a player's name: use up to ", longest_name, " letters, digits, \"-\" and \"_\"");
}

// A building, or the hill on which it stands, may still be laid over the place where newcomers begin.
static void look_after_newcomer(Player player) {
  constexpr double soon = 0.2;  // seconds
  // The starting place is kept to tell who has moved: a player who is one node or more away from
  // it is left alone, even when buried.
  after(soon, [player, begin = player.pos()] {
    const bool is_buried =
        player && def_at(node_at(player.pos())).walkable && def_at(node_at(player.eye_pos())).walkable;
    if (is_buried && distance(player.pos(), begin) < 1) find_place_of_return(player);
  });
}

Player join_game(const std::string& name) {
  if (const std::string why = why_no_name(name); !why.empty()) throw std::runtime_error(why);
  if (find_player(name)) throw std::runtime_error(cat(name, " is in the game already"));
  if (is_banned(name)) throw std::runtime_error(cat(name, " is banned"));
  // Only names without an account are compared. "ann" is refused when "Ann" exists, while Ann
  // herself has an account and passes.
  if (const std::string other = read_account(name) ? "" : similar_account(name); !other.empty())
    throw std::runtime_error(
        cat("there is a player \"", other, "\": a name may not differ in its capital letters alone"));

  // Words left from an earlier kick are thrown away here, or they could be handed out after a
  // later, ordinary leaving.
  take_parting_words(name);
  // Nothing stored means a newcomer, which decides below between on_new_player and a search for
  // the place of return.
  const std::string stored = stored_player(name);
  const std::optional<long long> last_login = log_in(name);
  const Player player = add_player(name, stored);
  set_joining(player, true);
  client_of(player).last_login = last_login;
  client_of(player).language = own_language();
  client_of(player).form_version = newest_form;
  if (stored.empty()) on_new_player.run("on_new_player", player);
  if (stored.empty()) look_after_newcomer(player);
  else find_place_of_return(player);
  log_action(name, " joins the game");
  on_join.run("on_join", player, last_login);
  // Comes after on_join, so a player whom a callback has seated already stays there: look_for_seat
  // stops when there is a parent.
  return_to_seat(player);
  set_joining(player, false);
  return player;
}

void leave_game(Player player, bool timed_out) {
  if (!player) return;
  if (player.health() > 0) close_form(player, "");  // the dead stay dead: leaving their form would bring them back
  disconnect_player(player);
  log_action(player.name(), timed_out ? " lost the connection" : " leaves the game");
  // Before on_leave, because a callback may take the player off the seat.
  note_seat(player);
  on_leave.run("on_leave", player, timed_out);
  note_place_of_leaving(player);
  // After the callbacks, so that what they change on the player is saved too.
  save_player(player);
  // A kick still in the queue would otherwise hit the same name if it joined again before the next
  // run_leaves.
  std::erase_if(entrance->to_kick, [&](const auto& kicked) { return kicked.first == player.name(); });
  remove_player(player);
}

CommandAnswer say(const std::string& player, const std::string& typed) {
  const std::string line = typed_line(typed);
  if (line.starts_with("/")) {
    // Commands go neither through on_chat nor through the limit on chat lines.
    const CommandAnswer answer = run_command(player, line);
    if (!answer.text.empty()) tell(player, answer.text);
    return answer;
  }
  // Modules hear a line before the privilege and the limit are checked, so a swallowed line
  // doesn't count toward the limit. The first that returns true ends the matter, and later ones
  // don't hear it.
  for (const auto& f : on_chat.all()) {
    bool swallowed = false;
    guarded("on_chat", [&] { swallowed = f(player, line); });
    if (swallowed) return {};
  }
  const CommandAnswer answer = speak(player, line);
  if (!answer.text.empty()) tell(player, answer.text);
  return answer;
}

std::string ban_list() { return join(entrance->banned, ", "); }
bool ban(const std::string& player) {
  // Only names with an account can be banned; a second ban of the same name returns false and
  // kicks nobody.
  if (!read_account(player) || is_banned(player) || is_owner(player)) return false;
  entrance->banned.push_back(player);
  entrance->save_bans();
  kick(player, "You are banned.");
  return true;
}
bool unban(const std::string& name) {
  if (!std::erase(entrance->banned, name)) return false;
  entrance->save_bans();
  return true;
}

// The player stays in the game until run_leaves. False means that nobody of that name is here.
bool kick(const std::string& player, const std::string& reason) {
  if (!find_player(player)) return false;
  entrance->to_kick.emplace_back(player, reason);
  return true;
}
void run_leaves() {
  // The queue is emptied before the loop, since leave_game erases from it and callbacks may add to
  // it. Kicks added meanwhile wait for the next run.
  for (const auto& [name, reason] : std::exchange(entrance->to_kick, {})) {
    log_action(name, " is sent away", reason.empty() ? "" : ": ", reason);
    const Player player = find_player(name);
    // Somebody queued twice is gone by the second entry.
    if (!player) continue;
    const std::string words = reason.empty() ? S("You were sent away.").str() : S("You were sent away: @1", reason);
    // Translated before leave_game, while the player and the language are still at hand.
    entrance->parting_words[name] = translate(words, player.language());
    leave_game(player);
  }
}
std::string take_parting_words(const std::string& name) {
  // extract takes the entry out of the map, so the words are given once and a second call returns
  // "".
  const auto words = entrance->parting_words.extract(name);
  return words ? words.mapped() : "";
}

void request_shutdown(const std::string& message, bool reconnect, double delay) {
  // A later request replaces one that is still waiting, so only the newest message and delay
  // count.
  entrance->shutdown_call.cancel();
  const auto stop = [message, reconnect] {
    entrance->shutdown = {true, reconnect, message};
    if (!message.empty()) tell_all(message);
  };
  // A delay of 0 or less stops at once, within this call.
  if (delay > 0) entrance->shutdown_call = after(delay, stop);
  else stop();
}
const Shutdown& shutdown_wanted() { return entrance->shutdown; }

}  // namespace engine
