// Containers that players open.
#pragma once
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_util {

// Who may change the node may move items in it, and the log tells who did: "anna moves stuff in barrel at (1,2,3)".
void guard_container(ItemDef& def, Name what, Name moves = "in");
// Its list "main" lies there when it is dug or blown up. An explosion leaves nothing of the container itself.
void spill_contents(ItemDef& def);
void scatter(Pos pos, const OldMeta& of_container, std::initializer_list<Name> lists);
// For blast handlers: the node goes, what these lists held lies there, and the node itself too when the explosion drops it.
void blow_up(Pos pos, bool drops, std::initializer_list<Name> lists);

// Workstations with two inputs and an output that only shows what would come out: nothing can be put there, and from there
// it may go back only into a free input. `use_inputs` takes so many items from each input but one.
void guard_workstation(ItemDef& def);
void use_inputs(Pos pos, int count, int except_slot = 0);

void close_forms_near(Pos pos, const std::string& form);  // of those who are within 30 nodes

}  // namespace tarnwick::kyr_util
