// The settings that a world brings along: those of its file "world.vq" and those of its map.
#pragma once
#include "engine/server/game.h"

namespace engine {

void open_world(const GameOptions& options);

}  // namespace engine
