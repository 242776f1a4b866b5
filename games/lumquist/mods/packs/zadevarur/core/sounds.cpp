/*
 * Accepts level sounds and requests to play or stop them without effect; looking up a tag gives
 * nullptr, so callers must check the result.
 */
#include "zadevarur/core/sounds.h"
#include "zadevarur/parts.h"

namespace lumquist::br_core {

void register_level_sound(const LevelSoundDefinition&) {}
void sound_play(const std::string&, Player, const TaggedSoundSpec&) {}
const std::vector<RunningSound>* sound_get_tag(const std::string&, Player) { return nullptr; }
void sound_stop_tag(const std::string&, Player, const TaggedSoundSpec*) {}

void load_sounds() {}

}  // namespace lumquist::br_core
