// Crops: chains of nodes, from the first stage to the full-grown plant. They grow on farmland.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_farming {

struct Plant {
  Name identifier, full_grown;
  List<Name> names;  // the stages before it
  double interval;   // seconds between two tries
  int chance;        // one plant in so many is tried
};
void add_plant(const Plant& plant);
// True when it grew. Each stage needs luck, which good soil brings; bone meal needs none.
bool grow_plant(Name identifier, Pos pos, const Node& node, int stages, bool ignore_light_water = false);

// What seeds do on farmland; nothing where they can't be planted.
Answer place_seed(ItemStack& stack, Object placer, const Pointed& pointed, Name plant);

// Stems that grow blocks beside them.
struct Gourd {
  Name stem;                    // full-grown
  const char* connected_stem;   // with "_r", "_l", "_t" or "_b": where its gourd lies
  ItemDef stem_def;             // only what is its own
  Drop stem_drop;
  Name gourd;
  ItemDef gourd_def;
  double interval;
  int chance;
  Text connected_texture;
};
void add_gourd(const Gourd& gourd);

}  // namespace tarnwick::kyr_farming
