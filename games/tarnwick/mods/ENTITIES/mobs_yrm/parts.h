// What the creatures' files share.
#pragma once
#include "kyr_mobs/kyr_mobs.h"
#include "mobs_yrm/mobs_yrm.h"

namespace tarnwick::mobs_yrm {

using kyr_mobs::Frames;
using kyr_mobs::Looting;
using kyr_mobs::Mob;
using kyr_mobs::MobDef;
using kyr_mobs::MobDrop;

void load_axolotl();
void load_squid();
void load_tropical_fish();
void load_guardians();
void load_endermite();
void load_silverfish();
void load_blaze();
void load_ender_dragon();
void load_llama();
void load_pillager();
void load_wither();
void load_animals();
void load_monsters();
void load_golems();

inline constexpr double usual_hearing = 16;  // nodes

// Changes one of the textures that it shows, counted from 0.
void show_texture(Mob& mob, std::size_t slot, Text texture);

// In a bucket of water: true when the player holds one, whether or not the creature is in it now.
bool scoop(Mob& mob, Player player, Name filled_bucket, Name achievement);

// One thing in the player's hand becomes another one, or nothing. In creative mode it stays.
void exchange(Player player, const ItemStack& gets);

// villagers.cpp
void keep_hours(Mob& villager, double seconds);  // it goes home at dusk and in the rain
bool has_free_bed(const Mob& villager);          // for a child
void watch_steps(Mob& villager);                 // strolling, it goes down nowhere that it couldn't come up again
void tell_untamed(Name mob);                     // catalogue.cpp: to those who look at it
void be_shorn(MobDef& def);                      // animals.cpp: by players with shears

// mounts.cpp: where a rider sits, and how fast the mount goes.
struct Seat {
  Vec at{0, 12.7, -5}, eyes{0, 6, 0};
  double forward = 4, reverse = 2, accel = 4;
};
void carry_riders(MobDef& def, const Seat& seat);  // steered by the keys; its click must call mount
void mount(Mob& mob, Player player);               // or off
void be_ridden_by_owner(MobDef& def, const Seat& seat, bool wears_armor);  // once it is tame and wears a saddle
void be_ridden_with(MobDef& def, const Seat& seat, Name stick);            // whoever saddles it and holds that
void tell_gear();  // saddles that are missing, and armour, to those who look at a tame horse

// Those who live in water swim through these.
inline constexpr Name water = "kyr_core:water_source", river_water = "kyrx_core:river_water_source";

// Biomes by land. Each has others named after it: "Plains_ocean", "Plains_underground".
inline constexpr Name lands[] = {"BirchForest", "BirchForestM", "ColdTaiga", "Desert", "ExtremeHills", "ExtremeHills+",
    "ExtremeHillsM", "FlowerForest", "Forest", "IcePlains", "IcePlainsSpikes", "Jungle", "JungleEdge", "JungleEdgeM",
    "JungleM", "MegaSpruceTaiga", "MegaTaiga", "Mesa", "MesaBryce", "MesaPlateauF", "MesaPlateauFM", "MushroomIsland",
    "Plains", "RoofedForest", "Savanna", "SavannaM", "StoneBeach", "SunflowerPlains", "Swampland", "Taiga"};
template <class Lands, class... Suffix> void add_biomes(List<Name>& biomes, const Lands& lands, Suffix... suffixes) {
  for (const char* suffix : {suffixes...})
    for (const Name land : lands) biomes.add(Name(cat(land, suffix)));
}

}  // namespace tarnwick::mobs_yrm
