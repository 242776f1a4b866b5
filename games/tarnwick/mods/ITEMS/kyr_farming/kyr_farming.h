// Crops: chains of nodes, from the first stage to the full-grown plant. They grow on farmland.
#pragma once
#include <unordered_map>
#include "tarnwick.h"

namespace tarnwick::kyr_farming {

struct Plant {
  Name identifier, full_grown;
  List<Name> names;  // the stages before it
  double interval;   // seconds between two tries
  int chance;        // one plant in so many is tried
};
void add_plant(const Plant& plant);
// By their identifiers, with the interval that the settings make of it: 0 = they don't grow by themselves.
const std::unordered_map<Name, Plant>& plant_lists();
// True when it grew. Each stage needs luck, which good soil brings; bone meal needs none.
bool grow_plant(Name identifier, Pos pos, const Node& node, int stages, bool ignore_light_water = false);

// What seeds do on farmland; nothing where they can't be planted.
Answer place_seed(ItemStack& stack, Object placer, const Pointed& pointed, Name plant);
// What is seed and food at once is eaten where it can't be planted.
Handler<Answer(ItemStack&, Object placer, const Pointed&)> get_seed_or_eat_callback(Name plant, double hp_change);

// Stems that grow blocks beside them.
struct Gourd {
  Name stem;                   // full-grown
  const char* connected_stem;  // with "_r", "_l", "_t" or "_b": where its gourd lies
  ItemDef stem_def;            // what it leaves open is as with other stems
  Drop stem_drop;              // of the bent stems, and of the straight one unless its definition has a drop
  Name gourd;
  ItemDef gourd_def;
  double interval;
  int chance;
  Text connected_texture;
};
void add_gourd(const Gourd& gourd);

// The colour of a stem: it goes from the first, at step 1, to the last.
struct Rgb {
  int r, g, b;
};
std::string stem_color(const Rgb& startcolor, const Rgb& endcolor, int step, int step_count);

}  // namespace tarnwick::kyr_farming
