// mobs.cpp: who lives in a structure, and comes again after its death.
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_structures/parts.h"

namespace tarnwick::kyr_structures {
namespace {

constexpr const char* marked = "spawnblock";
constexpr double strolls = 64;  // nodes, from where they have come

struct State {
  std::set<Name> inhabitants;  // of structures, those who come again
};
PerGame<State> state;

std::vector<kyr_mobs::Mob*> inhabitants_near(Pos place) {
  std::vector<kyr_mobs::Mob*> all;
  for (const Object object : objects_near(Vec(place), strolls))
    if (kyr_mobs::Mob* mob = kyr_mobs::mob_of(object); mob && state->inhabitants.contains(mob->name))
      all.push_back(mob);
  return all;
}

// Those who sleep aren't seen: a building of which only a part is awake would fill up with others.
bool is_building_awake(Pos place) {
  constexpr int aside = 20, high = 32;
  for (const int x : {-aside, aside})
    for (const int y : {-high, high})
      for (const int z : {-aside, aside})
        if (const Pos corner = place + Pos{x, y, z}; is_generated(corner) && !is_active(corner)) return false;
  return true;
}

// At buildings of older worlds up to a hundred have gathered. Those may go as other creatures do, once nobody is near.
void thin_crowd(const StructureSpawn& spawn, const std::vector<kyr_mobs::Mob*>& inhabitants) {
  constexpr int crowd = 2;  // times the limit
  for (std::size_t i = crowd * std::size_t(spawn.limit); i < inhabitants.size(); ++i)
    if (inhabitants[i]->name == spawn.name) inhabitants[i]->can_despawn = true;
}

bool may_spawn(Name mob) {
  const kyr_mobs::MobDef* def = kyr_mobs::find_mob(mob);
  return def && !(is_peaceful() && def->spawn_class == "hostile");
}

bool has_room(const StructureSpawn& spawn, Pos place) {
  const Name there = node_name(place);
  if (spawn.type_of_spawning != "water") return there == "air";
  return there == "kyr_core:water_source" || there == "kyrx_core:river_water_source";
}

void spawn_again(const StructureSpawn& spawn, Pos pos, int objects) {
  if (!has_meta(pos) || meta(pos).text(marked).empty()) return;
  const std::vector<kyr_mobs::Mob*> inhabitants = inhabitants_near(pos.above());
  thin_crowd(spawn, inhabitants);
  if (objects > spawn.limit + settings().number("kyr_mob_cap_animal", 10)) return;
  if (objects > settings().number("kyr_mob_cap_player", 75)) return;
  const Pos place = pos.above();
  if (!has_room(spawn, place)) return;
  const Biome* biome = biome_here(place);
  if (spawn.biomes.size() && biome && !std::ranges::count(spawn.biomes, biome->name)) return;
  if (std::ssize(inhabitants) >= spawn.limit) return;  // also those who have gone out
  const kyr_mobs::MobDef* def = kyr_mobs::find_mob(spawn.name);
  if (!is_building_awake(place)) return;
  if (def && (!def->can_spawn || def->can_spawn(place))) add_entity(Vec(place), spawn.name);
}

}  // namespace

std::vector<Object> spawn_mobs(Name mob, const Filters& on, Pos corner, Pos other_corner, int most, bool in_water) {
  std::vector<Pos> places =
      in_water ? find_nodes(corner, other_corner, on) : find_nodes_under_air(corner, other_corner, on);
  if (in_water) std::erase_if(places, [](Pos pos) { return !group(get_node(pos.above()), "water"); });
  shuffle(places);
  const bool allowed = may_spawn(mob);
  std::vector<Object> added;
  for (const Pos pos : places) {
    if (allowed && std::ssize(added) < most)
      if (const Object object = add_entity(Vec(pos.above()), mob)) added.push_back(object);
    meta(pos).set(marked, "yes");
  }
  return added;
}

void let_stay(const std::vector<Object>& masters) {
  for (const Object master : masters)
    if (kyr_mobs::Mob* mob = kyr_mobs::mob_of(master)) mob->can_despawn = false;
}

void register_structure_spawn(const StructureSpawn& spawn) {
  if (!settings().flag("mobs_spawn", true)) return;
  state->inhabitants.insert(spawn.name);
  register_periodic({
      .label = cat("Spawn ", spawn.name),
      .nodes = spawn.spawnon,
      .interval = spawn.interval,
      .chance = double(spawn.chance),
      .min_y = spawn.y_min,
      .max_y = spawn.y_max,
      .action = [spawn](Pos pos, const Node&, int, int around) { spawn_again(spawn, pos, around); },
  });
}

}  // namespace tarnwick::kyr_structures
