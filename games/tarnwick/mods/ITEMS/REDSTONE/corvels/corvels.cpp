// corvels.cpp: signals aren't sent yet.
#include "corvels/queue.h"

namespace tarnwick::corvel {
namespace {

const Module module{"corvels"};
constexpr Rules usual{};

}  // namespace

Rules Rules::in_groups(std::initializer_list<List<Rule>> groups) { return {}; }
Links rules::buttonlike_get(const Node&) { return buttonlike; }
Links rules::wallmounted_get(const Node&) { return floor; }
void receptor_on(Pos) {}
void receptor_on(Pos, Links) {}
void receptor_off(Pos) {}
void receptor_off(Pos, Links) {}
Power is_powered(Pos) { return {}; }
Power is_powered(Pos, const Rule&) { return {}; }
const Receptor* get_receptor(Name) { return nullptr; }
const Effector* get_effector(Name) { return nullptr; }
const Conductor* get_conductor(Name) { return nullptr; }
bool is_receptor_on(Name) { return false; }
bool is_receptor_off(Name) { return false; }
bool is_effector_on(Name) { return false; }
bool is_effector_off(Name) { return false; }
bool is_conductor_on(const Node&, const Rule*) { return false; }
bool is_conductor_off(const Node&, const Rule*) { return false; }
bool is_power_on(Pos, const Rule*) { return false; }
bool is_power_off(Pos, const Rule*) { return false; }
const Rules& receptor_get_rules(const Node&) { return usual; }
const Rules& effector_get_rules(const Node&) { return usual; }
const Rules& conductor_get_rules(const Node&) { return usual; }
const Rules* get_any_outputrules(const Node&) { return nullptr; }
const Rules* get_any_inputrules(const Node&) { return nullptr; }
std::vector<Rule> get_any_rules(const Node&) { return {}; }
void register_node(Name, const ItemDef&, Closure<void(ItemDef&)>, Closure<void(ItemDef&)>) {}
Name flipstate(Pos, const Node&) { return {}; }
void on_placenode(Pos, const Node&) {}
void on_dignode(Pos, const Node&) {}
std::vector<ItemStack> on_blastnode(Pos) { return {}; }
bool do_overheat(Pos) { return false; }
void do_cooldown(Pos) {}
double get_heat(Pos) { return 0; }
void register_autoconnect_hook(Name, Handler<void(Pos, const Node&)>) {}
void move_node(Pos, Pos) {}
void queue::add_function(Name, Handler<void(Pos, const Params&)>) {}
void queue::add_action(Action) {}

}  // namespace tarnwick::corvel
