// corvels_mvps.cpp: nothing is pushed yet.
#include "corvels_mvps/corvels_mvps.h"

namespace tarnwick::corvel {
namespace {

const Module module{"corvels_mvps", {.needs = {"corvels"}}};

}  // namespace

constinit Callbacks<void(const std::vector<MovedNode>&)> on_mvps_move;
void register_mvps_stopper(Name) {}
void register_mvps_unsticky(Name, PushRule) {}
void register_mvps_dropper(Name, PushRule) {}
void register_mvps_unmov(Name) {}
bool is_mvps_stopper(const Node&) { return false; }
bool is_mvps_unsticky(const Node&, Pos, const Stack&, std::size_t) { return false; }
bool is_mvps_dropper(const Node&, Pos, const Stack&, std::size_t) { return false; }
bool is_mvps_unmov(Name) { return false; }
bool mvps_unsticky(Name) { return false; }
Collected mvps_get_stack(Pos, Pos, int, std::optional<Pos>) { return {}; }
Push mvps_push(Pos, Pos, int, const std::string&, Pos) { return {}; }
Push mvps_pull_single(Pos, Pos, int, const std::string&, Pos) { return {}; }
void mvps_process_stack(const Stack&) {}
void mvps_move_objects(Pos, Pos, const Stack&) {}
void mvps_set_owner(Pos, Object) {}
bool is_pushing() { return false; }

}  // namespace tarnwick::corvel
