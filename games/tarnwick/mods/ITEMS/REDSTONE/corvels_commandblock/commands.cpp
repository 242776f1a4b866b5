// commands.cpp: what is written in a command block, and how it is run.
#include "corvels_commandblock/parts.h"
#include "doc/doc.h"
#include "kyr_colors/kyr_colors.h"

namespace tarnwick::corvel::commandblock {
namespace {

// The form's name carries its number behind this prefix, and submit() cuts the prefix off again by
// its length.
constexpr const char *commands_key = "commands", *commander_key = "commander", *form_prefix = "commandblock_";

// Without a space find() gives npos and substr() takes the whole line, so a command without
// parameters is its own name.
std::string_view name_in(std::string_view line) { return line.substr(0, line.find(' ')); }
// The first word must equal a registered name exactly. A leading slash counts as part of it, so
// “/note” gives null even where “note” exists.
const Command* command_in(std::string_view line) {
  for (const Command* command : all_commands())
    if (name_in(line) == command->name.text()) return command;
  return nullptr;
}

// Whom the signs stand for.
struct Names {
  // The first three are empty when nobody is online; resolve() takes that as a reason to drop a
  // line that needs one of them.
  std::string nearest, farthest, any, commander;
};
Names names_at(Vec pos, const std::string& commander) {
  const std::vector<Player>& online = players();
  // An empty list has no nearest player to read a name from, and the draw below would get the
  // range 0 to -1.
  if (online.empty()) return {.commander = commander};
  const auto nearer = [pos](Player a, Player b) { return distance(a.pos(), pos) < distance(b.pos(), pos); };
  // The random player is drawn once for a whole text, so “@r” means the same one in all its lines.
  // With one player online, nearest, farthest and random are the same.
  return {std::ranges::min_element(online, nearer)->name(), std::ranges::max_element(online, nearer)->name(),
      online[random_int(0, static_cast<int>(online.size()) - 1)].name(), commander};
}

// Nothing when nobody has that name now.
std::optional<std::string> resolve(const std::string& line, const Names& names) {
  // Goes from left to right once, so signs inside an inserted name aren't replaced again. “@@n”
  // becomes “@n”: one “@” is copied, the other skipped, and “n” is then plain text. An “@” at the
  // end or before another letter stays.
  std::string resolved;
  for (std::size_t i = 0; i < line.size(); ++i) {
    const std::string* name = nullptr;
    if (line[i] == '@' && i + 1 < line.size()) switch (line[i + 1]) {
        case '@': resolved += line[i++]; continue;
        case 'n':
        case 'p': name = &names.nearest; break;
        case 'f': name = &names.farthest; break;
        case 'r': name = &names.any; break;
        case 'c':
          // Added here and not through name, since an empty commander doesn't drop the line.
          resolved += names.commander;
          ++i;
          continue;
      }
    if (!name) resolved += line[i];
    else if (name->empty()) return {};
    else resolved += *name, ++i;
  }
  return resolved;
}

// The editors that players have open.
struct Shown {
  Memory memory;
  std::string player;
  // What show_editor() decided when it drew the form. submit() takes no text from a form that was
  // only for reading.
  bool editable;
  BelongsTo of;
};
struct State {
  std::map<int, Shown> forms;
  // Raised before use, so the first form gets 1 and 0 can stand for “no such form” in submit().
  int last = 0;
  bool enabled = settings().flag("kyr_enable_commandblocks", true);
};
PerGame<State> state;

void forget_forms_of(const std::string& player) {
  std::erase_if(state->forms, [&](const auto& form) { return form.second.player == player; });
}

// Notes the form under a new number before showing it. Number 7 is shown as “commandblock_7”, and
// from that name submit() finds the memory to write to.
void show_editor(const Memory& memory, Player player, const BelongsTo& of, const std::string& commands) {
  const std::string &name = player.name(), commander = memory.read(commander_key);
  // Protection is asked only where the texts belong to a node; the other two conditions hold
  // everywhere.
  const bool editable =
      is_creative(name) && !(of.node && is_protected(*of.node, name)) && has_privilege(name, "maphack");
  // For those who may only read, the field gets no name, so it offers no “commands” for submit()
  // to store.
  const std::string area = cat("textarea[0.5,0.5;8.5,4;", editable ? commands_key : "", ";",
      form_escape(S("Commands:")), ";", form_escape(commands), "]");
  std::string form = "size[9,5]";
  if (editable) form += cat(area, "exit_button[3.3,4.4;2,1;submit;", form_escape(S("Submit")), "]");
  else form += commands.empty() ? cat("label[0.5,0.5;", form_escape(S("No commands.")), "]") : area;
  const std::string whose =
      commander.empty() ? S("Error: No commander! Block must be replaced.").str() : S("Commander: @1", commander);
  form += cat("image_button[8,4.4;1,1;doc_button_icon_lores.png;doc;]tooltip[doc;", form_escape(S("Help")), "]",
      "label[0,4;", form_escape(whose), "]");
  // Keeps one editor for each player at most. The number of an older form is then unknown, and a
  // late answer to it finds no memory.
  forget_forms_of(name);
  const int id = ++state->last;
  state->forms[id] = {memory, name, editable, of};
  show_form(player, cat(form_prefix, id), form, of);
}

void submit(const std::string& player, const std::string& form, const FormFields& fields) {
  if (fields.has("doc")) return doc::show_entry(player, "nodes", "corvels_commandblock:commandblock_off", true);
  const std::string gone = S("Editing the command block has failed! The command block is gone.").str();
  const auto id = read_whole(std::string_view(form).substr(std::strlen(form_prefix)));
  const auto shown = state->forms.find(static_cast<int>(id.value_or(0)));
  if (!fields.has(commands_key) && shown != state->forms.end() &&
      shown->second.editable) {  // it ends without an answer
    const Memory& memory = shown->second.memory;
    // Writes the same text back only to learn from the result whether the block still exists.
    if (!memory.write(commands_key, memory.read(commands_key))) tell(player, gone);
  }
  if (!(fields.has("submit") || fields.has("key_enter_field")) || !fields.has(commands_key)) return;
  // Rights can change while the form is open, so privilege and Creative Mode are asked again here.
  if (!has_privilege(player, "maphack"))
    return tell(player, S("Access denied. You need the “maphack” privilege to edit command blocks.").str());
  if (!is_creative(player))
    return tell(player,
        S("Editing the command block has failed! You can only change the command block in Creative Mode!").str());
  if (shown == state->forms.end()) return tell(player, gone);
  if (shown->second.player != player || !shown->second.editable) return;
  // Copied first, because erase() destroys the entry. Once it is gone, the same form can't be
  // submitted a second time.
  const Memory memory = shown->second.memory;
  const BelongsTo of = shown->second.of;
  state->forms.erase(shown);
  const std::string &commands = fields[commands_key], wrong = check_commands(commands, player);
  if (!wrong.empty()) {
    tell(player, wrong);
    return show_editor(memory, find_player(player), of, commands);  // with what was typed, to mend it
  }
  // The commands go first: if the block is gone, this returns before a commander is written.
  if (!memory.write(commands_key, commands)) return tell(player, gone);
  memory.write(commander_key, player);  // they run with the rights of who wrote them
}

}  // namespace

void load_commands() {
  on_leave.add([](Player player) { forget_forms_of(player.name()); });
  // Forms with another prefix get false and are left alone.
  on_form.add([](Player player, const std::string& form, const FormFields& fields) {
    if (!form.starts_with(form_prefix)) return false;
    submit(player.name(), form, fields);
    return true;
  });
}

void initialize(const Memory& memory) {
  for (const char* key : {commands_key, commander_key}) memory.write(key, "");
}

// Without a placer the commander stays as initialize() left it, and the editor then says that
// there is none.
void place(const Memory& memory, Object placer) {
  if (placer) memory.write(commander_key, placer.name());
}

std::string resolve_commands(const std::string& commands, const Memory& memory, Vec pos) {
  const Names names = names_at(pos, memory.read(commander_key));
  std::vector<std::string> lines = split(commands, "\n", true);
  // A line that can't be resolved is blanked, not removed, so the other lines keep their places.
  // action_on() passes over blank lines: with nobody online “say @p” is skipped, and the lines
  // after it still run.
  for (std::string& line : lines) line = resolve(line, names).value_or("");
  return join(lines, "\n");
}

std::string check_commands(const std::string& commands, const std::string& player) {
  const auto error = [](const std::string& text) { return colored(kyr_colors::RED, text); };
  for (const std::string& line : split(commands, "\n")) {
    const std::string_view name = name_in(line);
    const Command* command = command_in(line);
    if (!command)
      return error(
          name.starts_with('/')
              ? S("Error: The command “@1” does not exist; your command block has not been changed. Use the “help” "
                  "chat command for a list of available commands. Hint: Try to remove the leading slash.",
                    name)
              : S("Error: The command “@1” does not exist; your command block has not been changed. Use the “help” "
                  "chat command for a list of available commands.",
                    name));
    // Without a player only the names of the commands are checked.
    if (player.empty()) continue;
    const std::vector<std::string> missing = missing_privileges(player, command->privileges);
    if (!missing.empty())
      return error(S("Error: You have insufficient privileges to use the command “@1” (missing privilege: @2)! The "
                     "command block has not been changed.",
          name, missing.front()));
  }
  return "";
}

// Ends at the first line that isn't known or not allowed to the commander.
void action_on(const Memory& memory, Vec pos) {
  if (!state->enabled) return;
  const std::string commander = memory.read(commander_key);
  // The whole text is read and resolved before the first command runs, so a command that changes
  // this block's text has no effect on the run under way.
  for (const std::string& line : split(resolve_commands(memory.read(commands_key), memory, pos), "\n")) {
    const Command* command = command_in(line);
    // Asked at each run, since the commander may have lost a privilege after the text was stored.
    if (!command || !missing_privileges(commander, command->privileges).empty()) return;
    run_command(commander, "/" + line);
  }
}

void handle_rightclick(const Memory& memory, Player player, const BelongsTo& of) {
  const std::string& name = player.name();
  if (!state->enabled) return tell(name, S("Command blocks are not enabled on this server").str());
  // Whoever clicks gets the form; show_editor() decides whether it can be changed.
  show_editor(memory, player, of, memory.read(commands_key));
}

}  // namespace tarnwick::corvel::commandblock
