// What happens to certain nodes once the land around them is finished.
#include "zadevarur/parts.h"

namespace lumquist::br_core {
namespace {

struct GenerateHooks {
  std::set<Name> names;
  std::map<Name, std::vector<Handler<void(Pos)>>> hooks;
};
PerGame<GenerateHooks> generate_hooks;

}  // namespace

void register_on_generate_node(Name node, Handler<void(Pos)> f) {
  generate_hooks->names.insert(node);
  generate_hooks->hooks[node].push_back(f);
}
void on_generate_node(Name node, Pos pos) {
  if (const auto found = generate_hooks->hooks.find(node); found != generate_hooks->hooks.end())
    for (const Handler<void(Pos)>& f : found->second) f(pos);
}
const std::set<Name>& get_on_generate_node_list() { return generate_hooks->names; }

}  // namespace lumquist::br_core
