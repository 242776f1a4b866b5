/*
 * Answers the chat commands that come with the server. A handler gets the name of the caller and
 * mostly the rest of the line as plain text, takes it apart, checks it, acts and returns success
 * or failure with a text. Privileges that a command needs in any case stand with its registration
 * at the end; where they depend on what was typed, as for teleporting somebody else, the handler
 * asks for them itself. Checks come before the log and the change, so that what is refused leaves
 * neither. Items typed by their shown names are looked up by item_asked_for, which throws when it
 * finds none or several.
 */
#include "engine/server/builtin_commands.h"
#include <algorithm>
#include <map>
#include "engine/base/fit.h"
#include "engine/client/chat.h"
#include "engine/items/crafting.h"
#include "engine/server/accounts.h"
#include "engine/server/inventory_actions.h"
#include "engine/server/play.h"
#include "engine/server/server.h"
#include "engine/world/map.h"

namespace engine {
namespace {

using Words = std::vector<std::string>;
CommandAnswer refuse(const std::string& why) { return {false, why}; }
CommandAnswer not_online(const std::string& name) { return refuse(cat("Player ", name, " is not online.")); }

// "name rest of the line"
std::pair<std::string, std::string> first_word(std::string_view text) {
  // Without this a leading blank would make the first word empty.
  text = trim(text);
  // With no blank, find gives npos and min turns that into the length: the whole text is the first
  // word and the rest is empty. "ann  stone 5" gives "ann" and "stone 5".
  const std::size_t blank = std::min(text.find(' '), text.size());
  return {std::string(text.substr(0, blank)), std::string(trim(text.substr(blank)))};
}

// A player by name, else the caller.
Player named_or(const std::string& caller, std::string_view name) {
  // Nobody is found if the player isn't online, so callers must test the result before they use
  // it.
  return find_player(name.empty() ? caller : std::string(name));
}

// One line of help, as in "/kill [<name>]: Kill player or yourself".
std::string usage(const Command& command) {
  return cat("/", command.name, command.parameters.empty() ? "" : " ", command.parameters, ": ", command.description);
}

// With nothing typed it lists what the caller has the privileges for; "all" or the name of a
// command shows also what the caller may not use. "privs" lists privileges instead of commands.
CommandAnswer help(const std::string& caller, const std::string& parameter) {
  std::string_view about = trim(parameter);
  // So "/help /give" works like "/help give".
  if (about.starts_with('/')) about.remove_prefix(1);
  std::vector<std::string> lines;
  if (about == "privs") {
    for (const PrivilegeDef* p : all_privileges()) lines.push_back(cat(p->name, ": ", p->description));
  } else {
    for (const Command* c : all_commands())
      if (about.empty() ? missing_privileges(caller, c->privileges).empty() : about == "all" || about == c->name.text())
        lines.push_back(usage(*c));
  }
  if (lines.empty()) return refuse(cat("There is no command \"/", about, "\"."));
  std::sort(lines.begin(), lines.end());
  return {true, join(lines, "\n")};
}

CommandAnswer message(const std::string& caller, const std::string& parameter) {
  const auto [to, text] = first_word(parameter);
  if (text.empty()) return refuse("Invalid usage, see /help msg.");
  if (!find_player(to)) return not_online(to);
  // The whole text goes into the log, not just that a message was sent.
  log_action("DM from ", caller, " to ", to, ": ", text);
  tell(to, cat("DM from ", caller, ": ", text));
  return {true, "Message sent."};
}

// "X,Y,Z", "to_name", "name X,Y,Z" or "name to_name".
CommandAnswer run_teleport(const std::string& caller, const std::string& parameter) {
  std::string who = caller, where(trim(parameter));
  // The whole is tried as a position first, and only otherwise split at its first blank into who
  // and where. first_word returns copies, so where can be read and assigned in one statement.
  if (!read_pos(where) && where.find(' ') != where.npos) std::tie(who, where) = first_word(where);
  // Only when nothing was typed: the text is trimmed, so a split leaves something for both parts.
  if (where.empty()) return refuse("Invalid usage, see /help teleport.");
  // The privilege of the command covers only the caller, who may also give their own name.
  if (who != caller && !has_privilege(caller, "server"))
    return refuse("You aren't allowed to teleport others. Missing privileges: server");
  Player player = find_player(who), target = find_player(where);
  if (!player) return not_online(who);
  // A player of that name goes before a reading as a position.
  const std::optional<Vec> pos = target ? target.pos() : read_pos(where);
  // Neither a player nor a position, so it is answered as the name of somebody who isn't there.
  if (!pos) return not_online(where);
  // is_finite comes first, so that node_at never gets infinity or NaN. The place of a player isn't
  // checked.
  if (!target && !(is_finite(*pos) && in_limits(node_at(*pos)))) return refuse("That lies outside the world.");
  teleport(player, *pos);
  return {true, cat("Teleporting ", who, " to ", target ? target.name() : pos_text(*pos), ".")};
}

CommandAnswer clear_inventory(const std::string& caller, const std::string& parameter) {
  const std::string_view who = trim(parameter);
  // The command is registered without privileges, as everybody may empty their own slots; for
  // those of others it is asked here.
  if (!who.empty() && who != caller && !has_privilege(caller, "server"))
    return refuse("You aren't allowed to clear the inventory of others. Missing privileges: server");
  Player player = named_or(caller, who);
  if (!player) return not_online(std::string(who));
  // The preview goes with the grid, or it would still show what the removed items could make.
  // Other lists stay as they are.
  for (const Name list : {Name("main"), Name("craft"), Name("craftpreview")}) player.inventory().set_list(list, {});
  log_action(caller, " clears the inventory of ", player.name());
  return {true, cat("The slots and the crafting grid of ", player.name(), " are empty now.")};
}

CommandAnswer kill(const std::string& caller, const std::string& parameter) {
  Player player = named_or(caller, trim(parameter));
  if (!player) return not_online(std::string(trim(parameter)));
  if (!settings().flag("enable_damage", true)) return refuse("Players can't be killed: damage is switched off.");
  // Otherwise somebody who is still dead would be logged and reported as killed once more.
  if (player.health() <= 0) return refuse(cat(player.name(), " is already dead."));
  log_action(caller, " kills ", player.name(), " by command");
  player.set_health(0);
  return {true, cat(player.name(), " is dead.")};
}

// Those that fit best. Of several that are called alike, the one that players make: others are the same thing in
// another state, or of an older kind.
std::vector<Name> items_called(std::string_view typed, bool is_hidden = false) {
  // The smaller pair wins: false sorts before true, so an item with a recipe beats one without,
  // and among equals the shorter name wins.
  const auto rank = [](Name item) { return std::pair(recipes_of(item).empty(), item.str().size()); };
  // The best fit so far. It starts at a level that doesn't count itself: the test below takes only
  // what fits better than by_inner_name.
  Fit best = Fit::by_inner_name;
  // One item for each title, so that things called alike don't make the answer ambiguous.
  std::map<std::vector<std::string>, Name> by_title;
  for (const ItemDef* item : all_items()) {
    // The first pass looks only at items of the creative inventory, the second, with is_hidden,
    // only at the others.
    if ((item->groups["not_in_creative_inventory"] != 0) != is_hidden) continue;
    const std::string title = shown_name(ItemStack(item->name));
    const Fit fits = fit(typed, title);
    if (fits < best || fits <= Fit::by_inner_name) continue;
    // What was gathered until now fits worse than this one and is dropped; equally good fits are
    // added.
    if (fits > best) by_title.clear();
    best = fits;
    // try_emplace leaves an entry that is there and gives a reference to it, so the next line can
    // put a better item in its place. On equal rank the first one stays.
    Name& name = by_title.try_emplace(words_of_name(title), item->name).first->second;
    if (rank(item->name) < rank(name)) name = item->name;
  }
  // A title with just the typed words settles it, even if longer titles fit as well.
  if (const auto exact = by_title.find(words_of_name(typed)); exact != by_title.end()) return {exact->second};
  std::vector<Name> items;
  for (const auto& [title, name] : by_title) items.push_back(name);
  // Hidden items are tried only if nothing else fits. The second call has is_hidden set and so
  // can't call again.
  return items.empty() && !is_hidden ? items_called(typed, true) : items;
}

CommandAnswer give(const std::string& caller, const std::string& parameter) {
  const auto [name, item] = first_word(parameter);
  if (item.empty()) return refuse("Invalid usage, see /help give.");
  const Player player = find_player(name);
  if (!player) return not_online(name);
  ItemStack stack;
  try {
    stack = item_asked_for(item);
  } catch (const std::runtime_error& error) {
    const std::string why = error.what();
    // The errors of item_asked_for start small and have no full stop, so that they can stand
    // inside a sentence; here they become one.
    return refuse(cat(upper(why.substr(0, 1)), why.substr(1), "."));
  }
  constexpr int most_stacks = 1000;  // with more on the ground the game stands still
  // The limit follows the size of a stack: 1000 for an item that doesn't stack, 99000 for one with
  // 99 to a stack.
  if (const int most = most_stacks * stack.stack_max(); stack.count > most)
    return refuse(cat("At most ", most, " of them can be given at once."));
  log_action(caller, " gives ", stack.to_text(), " to ", name);
  // Asked before the giving, since the new items take up room themselves. The hint also comes if
  // only a part finds no room.
  const char* left = player.inventory().has_room("main", stack) ? "" : " What finds no room lies on the ground.";
  give_or_drop(player, player.pos(), stack);
  return {true, cat(name, " got ", stack.count > 1 ? cat(stack.count, " ") : "", shown_name(stack), ".", left)};
}

CommandAnswer spawn_entity(const std::string& caller, const std::string& parameter) {
  const auto [name, where] = first_word(parameter);
  if (name.empty()) return refuse("Invalid usage, see /help spawnentity.");
  Player player = find_player(caller);
  // The caller's own place is needed only if no position was typed; with one, the caller needn't
  // be online.
  const std::optional<Vec> pos = where.empty() ? player.find_pos() : read_pos(where);
  if (!pos)
    return where.empty() ? refuse("Unable to spawn entity, player is nil.") : refuse(cat("Invalid position: ", where));
  const auto& defs = all_entity_defs();
  // The name must be complete. One without its prefix isn't spawned but answered with a hint:
  // "writer" would lead to "diary:writer". Of several such names the first is shown.
  if (std::none_of(defs.begin(), defs.end(), [&](const EntityDef* def) { return def->name.text() == name; })) {
    const auto whole = std::ranges::find_if(defs, [&](const EntityDef* def) {
      return def->name.str().ends_with(cat(":", name));
    });
    return refuse(cat(
        "There is no entity \"", name, "\".", whole == defs.end() ? "" : cat(" Did you mean ", (*whole)->name, "?")));
  }
  if (!add_entity(*pos, name)) return refuse(cat(name, " can't be spawned there."));
  log_action(caller, " spawns ", name, " at ", *pos);
  return {true, cat(name, " spawned.")};
}

CommandAnswer pulverize(const std::string& caller) {
  Player player = find_player(caller);
  if (!player) return not_online(caller);
  if (player.wielded().empty()) return refuse("There is nothing in your hand.");
  // Logged first: after the next line the hand is empty and the log couldn't tell what was in it.
  log_action(caller, " pulverizes ", player.wielded().to_text());
  player.set_wielded({});
  return {true, "An item was pulverized."};
}

CommandAnswer ban_player(const std::string& caller, const std::string& parameter) {
  const std::string name(trim(parameter));
  // Without a name this only lists, while unban refuses an empty one.
  if (name.empty()) return {true, ban_list().empty() ? "Nobody is banned." : cat("Banned: ", ban_list())};
  if (name == caller) return refuse("You can't ban yourself.");  // nobody might be left to lift it
  // ban only tells that it failed, so the answer names all the reasons there can be.
  if (!ban(name))
    return refuse(
        cat(name, " can't be banned: there is no such player, the world is theirs, or the ban is there already."));
  log_action(caller, " bans ", name);
  return {true, cat(name, " is banned.")};
}
CommandAnswer unban_player(const std::string& caller, const std::string& parameter) {
  const std::string name(trim(parameter));
  if (name.empty()) return refuse("Invalid usage, see /help unban.");
  if (!unban(name)) return refuse(cat(name, " isn't banned."));
  log_action(caller, " lifts the ban of ", name);
  return {true, cat(name, " may join again.")};
}

CommandAnswer shut_down(const std::string& caller, const std::string& parameter) {
  auto [first, rest] = first_word(parameter);
  const std::optional<double> delay = read_number(first);
  // A number in front is the delay and the rest the message: "60 back soon" waits 60 seconds and
  // says "back soon". Without a number the whole text is the message and the shutdown comes at
  // once, as it does with 0.
  const std::string text = delay ? rest : std::string(trim(parameter));
  const bool is_later = delay && *delay > 0;
  const std::string shuts_down = "*** The server shuts down", end = text.empty() ? "." : cat(": ", text);
  log_action(caller, " shuts the server down");
  tell_all(cat(shuts_down, is_later ? cat(" in ", *delay, " seconds") : "", end));
  const std::string farewell = text.empty() ? shuts_down + end : text;
  // The farewell goes along only with a delay; without one, tell_all has just said it.
  request_shutdown(is_later ? farewell : "", false, delay.value_or(0));
  // No text for the caller, as tell_all has announced it already.
  return {};
}

// Does the work of both grant and revoke. The player needs an account but needn't be online.
CommandAnswer change_privileges(const std::string& caller, const std::string& parameter, bool grant) {
  const auto [name, privilege] = first_word(parameter);
  if (privilege.empty()) return refuse(cat("Invalid usage, see /help ", grant ? "grant" : "revoke", "."));
  if (!read_account(name)) return refuse(cat("There is no player ", name, "."));
  // Starts from what is stored in the account and not from privileges_of, which also counts what a
  // player has for other reasons; that would otherwise be written into the account.
  Privileges chosen, after = stored_account(name).value_or(Account()).privileges;
  for (const PrivilegeDef* p : all_privileges())
    if (privilege == "all" || privilege == p->name.text()) chosen.insert(p->name.str());
  if (!grant && after.contains(privilege)) chosen.insert(privilege);  // of a module that is gone
  // Reached if the word is neither "all", nor a known privilege, nor, when revoking, one that the
  // account still holds.
  if (chosen.empty()) return refuse(cat("There is no privilege \"", privilege, "\". \"/help privs\" lists them."));
  // Of use only for granting, which stores the whole new set; revoking hands over just the chosen
  // ones.
  after.insert(chosen.begin(), chosen.end());
  // Kept from before the change, so that the player is told only if something really became
  // different.
  const Privileges before = privileges_of(name);
  log_action(caller, grant ? " grants " : " revokes ", privilege, grant ? " to " : " from ", name);
  if (grant) set_privileges(name, after, caller);
  else take_privileges(name, chosen, caller);
  const Privileges now = privileges_of(name);  // some that everybody has can't be taken
  if (name != caller && now != before)
    tell(name, cat(caller, grant ? " granted you: " : " took from you: ", privilege));
  // Some of what was to be taken is still there afterwards, which the answer must explain.
  const bool keeps_some = !grant && std::ranges::any_of(chosen, [&](const std::string& p) { return now.contains(p); });
  // The first reason that applies is given: playing alone, then being the one who runs the server,
  // and else what everybody has.
  const char* why =
      !keeps_some       ? ""
      : single_player() ? ". Without --server everybody may do all that"
      : name == settings().text("name")
          ? ". Whoever runs the server keeps them"
          : ". Some of them everybody has here";
  return {true, cat("Privileges of ", name, ": ", join({now.begin(), now.end()}, ", "), why)};
}
CommandAnswer grant(const std::string& caller, const std::string& parameter) {
  return change_privileges(caller, parameter, true);
}
CommandAnswer revoke(const std::string& caller, const std::string& parameter) {
  return change_privileges(caller, parameter, false);
}

// Reads the account, so it also works for players who aren't online.
CommandAnswer privileges(const std::string& caller, const std::string& parameter) {
  const std::string name = trim(parameter).empty() ? caller : std::string(trim(parameter));
  if (!read_account(name)) return refuse(cat("There is no player ", name, "."));
  const Privileges held = privileges_of(name);
  return {true, cat("Privileges of ", name, ": ", join({held.begin(), held.end()}, ", "))};
}

// As a share of the day: hour and minute, or thousandths of an hour, as in 18:30 or 18500.
std::optional<double> read_time(std::string_view text) {
  // "18:30" gives (18 + 30 / 60) / 24 and "18500" gives 18500 / 24000, both about 0.771.
  constexpr double hours = 24, minutes = 60, thousand = 1000;
  const Words parts = split(text, ":", true);
  // What isn't a whole number becomes -1 and is refused together with negative ones.
  const auto first = static_cast<double>(read_whole(parts[0]).value_or(-1));
  if (first < 0) return {};
  // A number alone is never an hour: "18" means 18 thousandths of one, about a minute past
  // midnight.
  if (parts.size() == 1 && first < hours * thousand) return first / (hours * thousand);
  // Also catches a single number of 24000 or more, so midnight is 0 or 0:00 and the result stays
  // below 1.
  if (parts.size() != 2 || first >= hours) return {};
  const auto minute = static_cast<double>(read_whole(parts[1]).value_or(-1));
  if (minute < 0 || minute >= minutes) return {};
  return (first + minute / minutes) / hours;
}

CommandAnswer time(const std::string& caller, const std::string& parameter) {
  if (trim(parameter).empty()) {
    // Cut down to whole minutes: 0.753 of a day is 1084.32, so 1084, which shows as 18:04 with the
    // zero put in.
    const int minutes = static_cast<int>(time_of_day() * 24 * 60);
    return {true, cat("It is ", minutes / 60, ":", minutes % 60 < 10 ? "0" : "", minutes % 60, ".")};
  }
  // Everybody may ask for the time, so the privilege is needed only from here on.
  if (!has_privilege(caller, "server")) return refuse("You aren't allowed to set the time. Missing privileges: server");
  const std::optional<double> share = read_time(trim(parameter));
  if (!share) return refuse("Invalid time: write hour and minute, as in 18:30.");
  set_time_of_day(*share);
  log_action(caller, " sets the time to ", trim(parameter));
  return {true, "The time has changed."};
}

}  // namespace

// Takes the exact name of an item, or its shown name with a count before or after it. The result
// is never empty: no match, or several, ends in a runtime_error whose text can be shown to the
// player.
ItemStack item_asked_for(const std::string& typed) {
  constexpr std::size_t most = 8;
  const ItemStack exact = ItemStack::read(typed);
  // An exact name wins, and the search by titles is skipped. It must also be known, else the words
  // are tried as a title.
  if (!exact.empty() && exact.known()) return exact;
  std::string words(trim(typed)), count = "1";
  std::vector<Name> items;
  const std::size_t first = words.find(' '), last = words.rfind(' ');
  // The test for npos comes first, as a text without blanks has no last word to split off.
  const bool is_last = last != words.npos && read_whole(words.substr(last + 1));
  if (is_last || (first != words.npos && read_whole(words.substr(0, first)))) {
    // A number at the end goes before one in front: "3 stone 5" asks for 5 of "3 stone".
    count = is_last ? words.substr(last + 1) : words.substr(0, first);
    words = is_last ? words.substr(0, last) : words.substr(first + 1);
    items = items_called(words);
  }
  // Also the way for a text without a number. For "block 2" the title "block" with count 2 is
  // tried first, and only if nothing fits, "block 2" with count 1.
  if (items.empty()) {  // the number may be a part of the name
    words = trim(typed);
    count = "1";
    items = items_called(words);
  }
  const ItemStack stack = items.empty() ? ItemStack() : ItemStack::read(cat(items[0], " ", count));
  // Tested before the number of matches, so that an empty stack is never returned, even if an item
  // was found.
  if (stack.empty()) throw std::runtime_error(cat("there is no item \"", typed, "\""));
  if (items.size() == 1) return stack;
  std::vector<std::string> titles;
  for (const Name item : items) titles.push_back(shown_name(ItemStack(item)));
  if (titles.size() > most) titles.resize(most);
  // Counted after the cut: of 11 items 8 are named, and "and 3 more" follows.
  const std::size_t others = items.size() - titles.size();
  throw std::runtime_error(cat(
      "several items are called \"", words, "\": ", join(titles, ", "), others ? cat(" and ", others, " more") : ""));
}

// The texts here are what help shows. All privileges in a list are needed, not just one of them.
void register_builtin_commands() {
  register_command("help",
      {
          .parameters = "[all | privs | <command>]",
          .description = "List commands or privileges, or tell about one command",
          .run = help,
      });
  register_command("msg",
      {
          .parameters = "<name> <message>",
          .description = "Send a message to one player",
          .privileges = {"shout"},
          .run = message,
      });
  register_command("teleport",
      {
          .parameters = "<X>,<Y>,<Z> | <to_name> | <name> <X>,<Y>,<Z> | <name> <to_name>",
          .description = "Teleport to a position or player",
          .privileges = {"teleport"},
          .run = run_teleport,
      });
  // No privileges here, as with time further down: the handler asks for "server" only when it is
  // needed.
  register_command("clearinv",
      {
          .parameters = "[<name>]",
          .description = "Clear the inventory of yourself or another player",
          .run = clear_inventory,
      });
  // Needs "server" even for killing oneself, as the handler makes no difference.
  register_command("kill",
      {
          .parameters = "[<name>]",
          .description = "Kill player or yourself",
          .privileges = {"server"},
          .run = kill,
      });
  register_command("give",
      {
          .parameters = "<name> <item> [<count>]",
          .description = "Give items to a player",
          .privileges = {"give"},
          .run = give,
      });
  register_command("spawnentity",
      {
          .parameters = "<entity> [<X>,<Y>,<Z>]",
          .description = "Spawn entity at given (or your) position",
          .privileges = {"give", "interact"},
          .run = spawn_entity,
      });
  // Its handler takes only the caller, so nothing typed after the name of the command reaches it.
  register_command("pulverize", {.description = "Destroy the item in your hand", .run = pulverize});
  register_command("ban",
      {
          .parameters = "[<name>]",
          .description = "Ban a player, or list the bans",
          .privileges = {"ban"},
          .run = ban_player,
      });
  register_command(
      "unban", {.parameters = "<name>", .description = "Lift a ban", .privileges = {"ban"}, .run = unban_player});
  register_command("shutdown",
      {
          .parameters = "[<seconds>] [<message>]",
          .description = "Shut the server down",
          .privileges = {"server"},
          .run = shut_down,
      });
  register_command("grant",
      {
          .parameters = "<name> (<privilege> | all)",
          .description = "Give a privilege to a player",
          .privileges = {"server"},
          .run = grant,
      });
  register_command("revoke",
      {
          .parameters = "<name> (<privilege> | all)",
          .description = "Take a privilege from a player",
          .privileges = {"server"},
          .run = revoke,
      });
  register_command("privs",
      {
          .parameters = "[<name>]",
          .description = "Show the privileges of yourself or another player",
          .run = privileges,
      });
  register_command("time",
      {
          .parameters = "[<hour>:<minute> | <thousandths of an hour>]",
          .description = "Show or set the time of day",
          .run = time,
      });
}

}  // namespace engine
