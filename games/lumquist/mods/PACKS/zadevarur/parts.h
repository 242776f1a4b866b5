// The files of the module, in the order in which they load: their callbacks run in this order, too.
#pragma once
#include "engine/defs/id_set.h"
#include "engine/mapgen/chunk_buffer.h"
#include "zadevarur/br_core.h"

namespace lumquist::br_core {
void load_creative();
void load_core();
void load_sounds();
void load_spawn();
void load_level_tracker();
void load_achievements();
void load_credits();
void load_mapgen();
void load_rebirth();
void load_scare();
void load_achievement_formspec();
void load_flashlight();
void load_relocator();
void load_main_nodes();
void load_fixtures();
void load_loot_sources();
void load_portals();  // and rifts
void load_water();

void record_level(const std::string& player, int level);  // where the game last saw the player
bool is_on_the_way(Player player);                        // to the level of that record, after joining or dying

// By load_mapgen. The last two only when the world is built by them.
void load_registry();
void load_levels();  // the catalogue
void load_main_generator();
void load_ryokou_generator();

bool has_level_skies();  // else the generator shows one sky and one light everywhere

using BuildChunk = Handler<void(Pos low, Pos high)>;
std::map<std::string, BuildChunk>& generators();

// What generators share. Samples of noises between 0 and 1 decide, so that a world is always built alike.
std::size_t draw(double sample, std::size_t count);  // a place in a list, from 0
std::string room_file(const std::string& name);      // the schematic of that name
Turn turn_of(std::string_view rotation);
Turn drawn_turn(double sample);
void place_room(ChunkBuffer& chunk, Pos corner, const std::string& file, Turn turn);
void finish_chunk(ChunkBuffer& chunk);
}  // namespace lumquist::br_core
