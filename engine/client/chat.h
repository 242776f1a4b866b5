// Chat lines, and files offered to players while they play.
#pragma once
#include "engine/base/closure.h"
#include "engine/objects/player.h"

namespace engine {

void tell(const std::string& player, const std::string& text);  // no effect when not connected
void tell_all(const std::string& text);
extern Replaceable<std::string(const std::string& player, const std::string& text)> format_chat;
extern Callbacks<bool(const std::string& player, const std::string& text)> on_chat;  // true = swallowed

// A file of the world folder. False when it is missing; `done` comes later, for each player who has it.
bool offer_media(
    const std::string& path, const std::string& player = "", Closure<void(const std::string& player)> done = {});

}  // namespace engine
