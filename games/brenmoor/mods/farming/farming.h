// Fields: soil that is tilled and kept wet, and plants that grow on it.
#pragma once
#include <map>
#include <optional>
#include "brenmoor.h"

namespace brenmoor::farming {

struct Plant {
  Text description;          // of the seed
  Text harvest_description;  // not given: the plant's own name
  Text inventory_image;      // of the seed
  int steps;                 // stages of growth; without them there is no plant
  Default<1> minlight;       // in which a stage grows
  Default<14> maxlight;
  List<Name> fertility;  // groups: the soil needs one of them for the seed to sprout
  Groups groups;         // of the harvest
  ByteKind byte_kind;    // of the stages
  Maybe<int> byte;
};
struct Registered {
  Name seed, harvest;
};
// "MODULE:PLANT" is the harvest, "MODULE:seed_PLANT" the seed, "MODULE:PLANT_1" and so on are the stages.
std::optional<Registered> register_plant(Name name, Plant plant);
const std::map<Name, Plant>& registered_plants();  // by the plant's own name, with all that was filled in

// Sets a seed on tilled soil. Nothing: protected.
Answer place_seed(ItemStack& stack, Object placer, const Pointed& pointed, Name seed);
bool can_grow(Pos pos);                    // the soil below is wet
extern Replaceable<void(Pos)> grow_plant;  // what the timers of seeds and stages call

// On the nodes that it grows.
inline constexpr Field<Name> next_plant{"next_plant"};
inline constexpr Field<List<Name>> fertility{"fertility"};  // of seeds only
inline constexpr Field<int> minlight{"minlight"}, maxlight{"maxlight"};
inline constexpr Field<int> stage_byte{"stage_byte"};                 // of the next stage
inline constexpr Field<Handler<bool(Pos)>> own_can_grow{"can_grow"};  // in place of the function above

struct Hoe {
  Text description, inventory_image;
  Default<30> max_uses;
  List<List<Name>> recipe;
  Name material;  // makes the usual recipe when there is no other
  Groups groups;
};
void register_hoe(Name name, const Hoe& hoe);
// Tills the soil that is pointed at. Nothing: it can't be tilled.
Answer hoe_on_use(ItemStack& stack, Object user, const Pointed& pointed, int uses);

}  // namespace brenmoor::farming
