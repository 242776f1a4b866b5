// Raids: who carries a bad omen into a village brings illagers upon it, wave after wave.
#pragma once
#include "kyr_events/kyr_events.h"

namespace tarnwick::kyr_raids {

// A village is a red bed within 32 nodes with a villager near it; answers where the bed stands.
std::optional<Pos> find_village(Vec pos);
std::optional<Pos> find_bed(Vec pos);
bool find_villager(Vec pos);

// An attacker who idles goes on to one of the villagers, or to the village when nobody is left there.
void drive_on(Object attacker, Vec village);

bool spawn_raid(kyr_events::Event& event);  // its next wave; true when nobody came

// The captain of a raid carries a banner over its head. Whoever slays it gets the banner and the bad omen.
void promote_to_raidcaptain(Object mob);  // no effect for what is no mob
bool is_raidcaptain_near(Vec pos);
void register_possible_raidcaptain(Name mob);  // a registered mob; no effect for others
void drop_obanner(Vec pos);
inline constexpr Field<bool> _raidcaptain{"_raidcaptain"}, raidmob{"raidmob"};  // of mobs; the latter came with a raid

}  // namespace tarnwick::kyr_raids
