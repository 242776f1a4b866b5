// Command blocks run chat commands for each signal, in the name of whoever placed them. Minecarts can carry one: it
// keeps its texts in its own way.
#pragma once
#include "tarnwick.h"

namespace tarnwick::corvel::commandblock {

// Holds the texts "commands", one a line without a slash, and "commander".
struct Memory {
  std::function<std::string(const char* key)> read;                     // "" for what was never written
  std::function<bool(const char* key, const std::string& text)> write;  // false: there is no such block any more
};

void initialize(const Memory& memory);
void place(const Memory& memory, Object placer);
std::string resolve_commands(
    const std::string& commands, const Memory& memory, Vec pos);  // "@p" and the like become names
// What is wrong with them, in red, also for this player to write; "" = nothing.
std::string check_commands(const std::string& commands, const std::string& player = "");
void action_on(const Memory& memory, Vec pos);                                     // runs them
void handle_rightclick(const Memory& memory, Player player, const BelongsTo& of);  // shows the editor

}  // namespace tarnwick::corvel::commandblock
