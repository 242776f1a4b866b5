// Chat commands: their table, and what happens when one is typed.
#include <algorithm>
#include "engine/base/per_game.h"
#include "engine/defs/loading.h"
#include "engine/server/builtin_commands.h"
#include "engine/server/commands.h"
#include "engine/server/server.h"

namespace engine {
namespace {

// Keeps one table of chat commands per game and runs typed lines against it. Registration fills
// the table, and lookups walk through it in order. A typed line is cut into name and parameter,
// the name is looked up, the caller's privileges are checked, and only then does the handler run,
// so each way out gives an answer to show.
struct CommandList {
  std::vector<Command*> commands;
};
PerGame<CommandList> command_list;

Command* find_typed(std::string_view name) {
  for (Command* c : command_list->commands)
    if (name == c->name.text()) return c;
  return nullptr;
}

}  // namespace

void register_command(Name name, const Command& command) {
  Command* known = find_command(name);
  // A known command is overwritten in place: it keeps its position, and pointers from find_command
  // see the new content.
  if (!known) command_list->commands.push_back(known = keep(Command{}));
  *known = command;
  // Set after the copy, which would otherwise replace both with what the caller's struct holds.
  known->name = name;
  known->module = loading_module();
}
void unregister_command(Name name) {
  std::erase_if(command_list->commands, [&](const Command* c) { return c->name == name; });
}
Command* find_command(Name name) {
  for (Command* c : command_list->commands)
    if (c->name == name) return c;
  return nullptr;
}
const std::vector<Command*>& all_commands() { return command_list->commands; }

CommandAnswer run_command(const std::string& caller, const std::string& line) {
  const std::string_view typed = std::string_view(line).substr(line.starts_with('/'));
  const std::size_t blank = std::min(typed.find(' '), typed.size());
  const Command* found = find_typed(typed.substr(0, blank));
  if (!found) return {false, cat("There is no command \"/", typed.substr(0, blank), "\". \"/help\" lists them.")};
  const Command command = *found;  // it may remove or replace itself
  if (const std::vector<std::string> missing = missing_privileges(caller, command.privileges); !missing.empty()) {
    const std::string way =
        has_privilege(caller, "server") ? cat("; say /grant ", caller, " ", missing.front(), " first") : "";
    return {false,
        cat("You aren't allowed to run \"/", command.name, "\". Missing privileges: ", join(missing, ", "), way)};
  }
  // For "/help", blank is 4, the size, and blank + 1 would make substr throw; capped, the
  // parameter is "".
  const std::string parameter(typed.substr(std::min(blank + 1, typed.size())));
  // Stands when the handler ends without an answer.
  CommandAnswer answer{false, cat("\"/", command.name, "\" has failed.")};
  guarded("command", command.name, [&] { answer = command.run(caller, parameter); });
  return answer;
}

}  // namespace engine
