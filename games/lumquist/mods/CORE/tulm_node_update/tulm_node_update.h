// Nodes that are dug, placed or punched start a wave: neighbours may react, and then pass it on.
#pragma once
#include <map>
#include "lumquist.h"

namespace lumquist::tulm_node_update {

struct Update {
  Pos pos;
  Name cause;  // "dig", "place" or "punch"
  Object user;
  int count;                      // how many more calls the wave may make
  Value payload{};                // goes along with the wave
  std::optional<Pos> last_pos{};  // where it came from
};
// Answers what the wave carries on from here; nothing or false ends it.
inline constexpr Field<Handler<Value(const Update&)>> _on_node_update{"_on_node_update"};

// Called for every node that is updated; true = the wave goes on.
using UpdateFunction = Handler<bool(Pos, Name cause, Object user, int count)>;
void register_on_node_update(const std::string& name, UpdateFunction f);  // in place of the one of that name
std::map<std::string, UpdateFunction>& update_functions();

bool update_node_propagate(const Update& from, double delay = 0.1);  // false: too many in this step
// True: it reacted; false: the wave is spent.
std::optional<bool> update_node(const Update& update, double delay = 0.1);

}  // namespace lumquist::tulm_node_update
