// What doors, trapdoors and fence gates share.
#pragma once
#include "default/default.h"
#include "doors/doors.h"

namespace brenmoor::doors {

void replace_old_owner_information(Pos pos);  // once it was kept elsewhere
bool can_dig_door(Pos pos, Object digger);
bool is_doors_upper_node(Pos pos);

void load_hidden_node();  // the upper part of every door
std::set<Name>& known_doors();
std::set<Name>& known_trapdoors();

inline bool ends_with(Name name, std::string_view ending) { return std::string_view(name.text()).ends_with(ending); }
Name with_module(Name name);  // "doors:" in front of one that has none
Sounds or_wooden(const Sounds& sounds);
void set_owner(Pos pos, Object placer, Text description);
// It belongs to its placer, has a lock, and no explosion harms it. Others who offer a skeleton key read the refusal.
struct LockTexts {
  const char *refusal, *description;
};
void protect(ItemDef& def, const LockTexts& texts);

// Of the definition of a door or a trapdoor.
template <class Def> DoorField door_field(Name name, const Def& def) {
  return {name, {def.sound_close, def.sound_open}, {def.gain_close, def.gain_open}};
}
void play_move(Pos pos, const DoorField& kind, bool opens);

}  // namespace brenmoor::doors
