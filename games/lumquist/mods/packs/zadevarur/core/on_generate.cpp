// What happens to certain nodes once the land around them is finished.
#include "zadevarur/parts.h"

namespace lumquist::br_core {
namespace {

struct State {
  std::set<Name> names;
  std::map<Name, std::vector<Handler<void(Pos)>>> hooks;
};
PerGame<State> state;

}  // namespace

void register_on_generate_node(Name node, Handler<void(Pos)> f) {
  state->names.insert(node);
  state->hooks[node].push_back(f);
}
void on_generate_node(Name node, Pos pos) {
  if (const auto found = state->hooks.find(node); found != state->hooks.end())
    for (const Handler<void(Pos)>& f : found->second) f(pos);
}
const std::set<Name>& get_on_generate_node_list() { return state->names; }

}  // namespace lumquist::br_core
