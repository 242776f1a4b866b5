// Words for those who only read, where a sound must not be missed: a fish bites, a fuse burns.
#pragma once
#include <set>
#include "engine/objects/player.h"

namespace engine {

void caption_sound(Name sound, Text words);
std::set<std::string> take_captions(Player player);    // of what they have heard since the last time
const std::set<std::string>& captions(Player player);  // the same, and they stay
std::optional<Vec> place_of_caption(Player player, const std::string& caption);  // where its sound came from

}  // namespace engine
