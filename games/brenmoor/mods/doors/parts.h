// What doors, trapdoors and fence gates share.
#pragma once
#include "default/default.h"
#include "doors/doors.h"

namespace brenmoor::doors {

void replace_old_owner_information(Pos pos);  // once it was kept elsewhere
bool can_dig_door(Pos pos, Object digger);
bool is_doors_upper_node(Pos pos);

void load_hidden_node();                      // the upper part of every door
std::set<Name>& known_doors();
std::set<Name>& known_trapdoors();

inline bool ends_with(Name name, std::string_view ending) { return std::string_view(name.text()).ends_with(ending); }
Name with_module(Name name);                  // "doors:" in front of one that has none
Sounds or_wooden(const Sounds& sounds);
void set_owner(Pos pos, Object placer, Text description);
// It belongs to its placer, has a lock, and no explosion harms it. The text is what others read who offer a skeleton key.
void protect(ItemDef& def, const char* refusal);

enum class Move : bool { close, open };
void sound(Pos pos, const Noise& noise, Move move);

}  // namespace brenmoor::doors
