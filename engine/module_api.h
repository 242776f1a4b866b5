// What most modules of a game use: the tour of the engine. Where a header speaks for several sources, it names them.
#pragma once
#include "engine/base/files.h"           // files of the world and of the game
#include "engine/base/log.h"             // the log
#include "engine/base/per_game.h"        // a module's state, fresh at every start of a game
#include "engine/base/random.h"          // random sources
#include "engine/client/chat.h"          // lines of chat
#include "engine/client/effects.h"       // sounds and particles
#include "engine/client/forms.h"         // forms, and what players enter in them
#include "engine/client/hud.h"           // what lies over the view
#include "engine/client/sky.h"           // sky, sun, clouds, fog
#include "engine/items/crafting.h"       // recipes, cooking, fuel
#include "engine/mapgen/mapgen.h"        // how new land comes into being; a place where somebody can stand
#include "engine/server/achievements.h"  // achievements
#include "engine/server/commands.h"      // chat commands and privileges
#include "engine/server/module.h"        // how a module announces itself
#include "engine/server/play.h"          // what players do: placing, digging, dropping, eating; nodes that are lost
#include "engine/server/server.h"        // the running game: steps, periodic actions, settings of the world
#include "engine/world/buffer.h"         // reading and writing many nodes at once
#include "engine/world/schematic.h"      // pieces of land in files
#include "engine/world/world.h"          // nodes: reading, writing, metadata, timers, light, searches
// They bring along: engine/defs/item_def.h (definitions of items and nodes), engine/defs/entity_def.h (of entities),
// engine/objects/objects.h and player.h (who is in the world).
// Not here, as few need them: engine/mapgen/biomes.h (ores, plants, biomes).
