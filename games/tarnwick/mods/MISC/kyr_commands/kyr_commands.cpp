// kyr_commands.cpp: the game's own chat commands, and second names for those that every game has.
#include "engine/mapgen/mapgen.h"
#include "engine/server/steps.h"
#include "kyr_colors/kyr_colors.h"
#include "kyr_damage/kyr_damage.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_commands {
namespace {

// Without a parameter the caller is the victim. All refusals come before the health is touched:
// damage switched off, no such player, or one who is dead already.
CommandAnswer kill(const std::string& caller, const std::string& parameter) {
  if (settings().flag("enable_damage") == false)
    return {false, S("Players can't be killed right now, damage has been disabled.").str()};
  const std::string name = parameter.empty() ? caller : parameter;
  Player victim = find_player(name);
  if (!victim) return {false, S("Player @1 does not exist.", name)};
  if (victim.health() <= 0)
    return {false, name == caller ? S("You are already dead").str() : S("@1 is already dead", name)};
  // The type goes along with the reason, so whoever handles the change of health through
  // kyr_damage's field sees "out_of_world" and not a blow by the caller.
  HealthReason reason;
  reason.fields.set(kyr_damage::_kyr_type, Name("out_of_world"));
  victim.set_health(0, reason);
  if (name == caller) log_action(name, " committed suicide using /kill");
  else log_action(caller, " killed ", name, " using /kill");
  return {};
}

// Reads a number and one of the separators behind it; spaces may follow. Nothing when either is missing.
std::optional<double> take_number(std::string_view& rest, std::string_view separators) {
  // If everything left could belong to a number, the search finds no end and the whole length is
  // taken. For "10,12,-5 try:node" the end is 2 and the number 10.
  const std::size_t end = std::min(rest.find_first_not_of("0123456789.-"), rest.size());
  const auto number = read_number(rest.substr(0, end));
  // The end is compared with the length first, because a separator must really be there. On
  // failure `rest` stays as it was.
  if (!number || end == rest.size() || !contains(separators, rest.substr(end, 1))) return {};
  // Skips the one separator and any spaces after it, so "10, 12" reads like "10,12". If nothing
  // else follows, `rest` becomes empty, which setblock refuses.
  rest.remove_prefix(std::min(rest.find_first_not_of(' ', end + 1), rest.size()));
  return number;
}

// "X,Y,Z NODE" or "X Y Z NODE".
CommandAnswer setblock(const std::string&, const std::string& parameter) {
  const CommandAnswer invalid{false, S("Invalid parameters (see /help setblock)").str()};
  std::string_view rest = parameter;
  // The order matters: each call takes its number off the front of `rest`, and what remains after
  // z is the node. Behind z only a space will do. In "10,12 try:node" the third call meets
  // "try:node", finds no number, and the command is refused.
  const auto x = take_number(rest, ", "), y = take_number(rest, ", "), z = take_number(rest, " ");
  if (!x || !y || !z || rest.empty()) return invalid;
  // Read as an item stack, so a count may follow the name. "try:node 4" still sets a single node,
  // since only the name is used below, but the answer repeats the text as it was typed.
  const ItemStack node = ItemStack::read(rest);
  const ItemDef* def = find_item(node.name);
  // The item must exist and be a node; a craft item can't be placed in the world.
  if (node.empty() || !def || def->kind != ItemKind::node) return {false, S("Invalid node").str()};
  const Pos pos = node_at({*x, *y, *z});
  force_node(pos);  // nobody may have been there yet
  // New land may still have things to come, such as an igloo. They must be finished before the
  // node is set, or they could overwrite it.
  finish_new_land();
  // Fails for positions outside the world, such as x = 99999, and that counts as a wrong
  // parameter.
  if (!set_node(pos, {def->name})) return invalid;
  return {true, S("@1 spawned.", rest)};
}

// The seed is sent as a message of its own, so the answer stays empty.
CommandAnswer seed(const std::string& caller, const std::string&) {
  tell(caller, cat("Seed: [", colored(kyr_colors::GREEN, map_setting("seed")), "]"));
  return {};
}

// Only the first word names the mob; without a space the whole text is taken. An unknown name is
// no monster, so it reaches the spawning command, which has to deal with it.
bool is_monster(const std::string& parameter) {
  const kyr_mobs::MobDef* mob = kyr_mobs::find_mob(Name(parameter.substr(0, parameter.find(' '))));
  return mob && mob->type == "monster";
}

CommandAnswer say(const std::string& caller, const std::string& message) {
  if (message.empty()) return {false, S("Invalid usage, see /help say.").str()};
  tell_all(cat("[", caller, "] ", message));
  return {};
}

// Builds one message with a line for each player who is in the game now.
CommandAnswer list(const std::string& caller, const std::string&) {
  std::string names;
  for (const Player player : players()) names += player.name() + "\n";
  tell(caller, names);
  return {};
}

CommandAnswer playsound(const std::string&, const std::string& parameter) {
  const std::vector<std::string> words = split(parameter, " ");
  // An empty parameter splits into no words at all, so this must come before words[0] is read. The
  // next check does the same for words[1]. Further words are ignored.
  if (words.empty()) return {false, S("Sound name is invalid!").str()};
  if (words.size() < 2 || !stored_account(words[1])) return {false, S("Target is invalid!").str()};
  play_sound({Name(words[0])}, {.to = words[1]}, true);
  return {};
}

// Changes nothing; it only points to the commands that do the clearing.
CommandAnswer clear(const std::string&, const std::string&) {
  return {true,
      join({S("To clear inventory use /clearinv or /clearinventory").str(), S("To clear mobs use /clearmobs").str(),
               S("To clear the weather use /weather clear").str(),
               S("Clearing the chat is not possible, you can hide the chat using \"Toggle chat log\" key (default F2) "
                 "on PC or the chat icon on the mobile version")
                   .str()},
          "\n")};
}

void rename_command(Name old, Name now) {
  if (const Command* known = find_command(old)) {
    // The copy has to be made before unregistering, because `known` points to the command that is
    // about to be removed.
    const Command copy = *known;
    unregister_command(old);
    register_command(now, copy);
  }
}

void register_second_names() {
  struct SecondName {
    Name now, known;
  };
  // On each line the new name comes first, then the command it stands for. Both stay usable, and a
  // command that isn't registered is skipped.
  static constexpr SecondName names[] = {{"?", "help"}, {"pardon", "unban"}, {"tell", "msg"}, {"w", "msg"},
      {"tp", "teleport"}, {"clearinventory", "clearinv"}};
  for (const SecondName& name : names)
    if (const Command* known = find_command(name.known)) register_command(name.now, Command(*known));
  // Unlike the names above this one is moved: "shutdown" is gone afterwards.
  rename_command("shutdown", "stop");
}

void load() {
  // A "kill" command that is registered already has to make way for the game's own.
  unregister_command("kill");
  register_command("kill",
      {
          .parameters = S("[<name>]"),
          .description = S("Kill player or yourself"),
          .privileges = {"server"},
          .run = kill,
      });
  register_command("setblock",
      {
          .parameters = S("<X>,<Y>,<Z> <NodeString>"),
          .description = S("Set node at given position"),
          .privileges = {"give", "interact"},
          .run = setblock,
      });
  register_command("seed", {.description = S("Displays the world seed"), .run = seed});
  // Must come before the lookup below, which finds the command under its new name only.
  rename_command("spawnentity", "summon");
  // Puts checks in front of the command without replacing it. The lambda keeps the earlier
  // function in `spawn` before `run` is overwritten, so the last line calls that one and not
  // itself.
  if (Command* summon = find_command("summon"))
    summon->run = [spawn = summon->run](const std::string& caller, const std::string& parameter) -> CommandAnswer {
      if (parameter.empty()) return {false, S("Invalid usage, see /help summon.").str()};
      if (settings().flag("only_peaceful_mobs", false) && is_monster(parameter))
        return {false, S("Only peaceful mobs allowed!").str()};
      return spawn(caller, parameter);
    };
  register_command("say",
      {
          .parameters = S("<message>"),
          .description = S("Send a message to every player"),
          .privileges = {"announce"},
          .run = say,
      });
  register_command("list", {.description = S("Show who is logged on"), .run = list});
  register_command("playsound",
      {
          .parameters = S("<sound> <target>"),
          .description = S("Play a sound. Arguments: <sound>: name of the sound. <target>: Target."),
          .privileges = {"server"},
          .run = playsound,
      });
  // Everything below depends on this setting, including the move from "shutdown" to "stop". The
  // commands above are there in any case.
  if (!settings().flag("kyr_builtin_commands_overide", true)) return;
  // Whoever may ban may also see the list. The privileges are copied now, so later changes to
  // "ban" don't reach "banlist".
  const Command* ban = find_command("ban");
  register_command("banlist",
      {
          .description = S("List bans"),
          .privileges = ban ? ban->privileges : List<Name>{},
          .run =
              [](const std::string&, const std::string&) {
                // The list is read at each call, so it shows the bans of that moment.
                return CommandAnswer{true, S("Ban list: @1", ban_list())};
              },
      });
  register_command("clear", {.description = S("List clear commands"), .run = clear});
  register_second_names();
}

const Module module{"kyr_commands", {.needs = {"kyr_damage"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_commands
