/*
 * Keeps older functions working on top of the present ones; two of them log that they are
 * deprecated.
 */
#include "default/legacy.h"

namespace brenmoor::default_ {

void register_falling_node(Name node, Text, std::source_location caller) {
  log_error("called at ", caller.file_name(), ":", caller.line());
  log_error("WARNING: default.register_falling_node is deprecated");
  // An unknown node is passed over, but the warnings are logged all the same.
  if (find_item(node)) edit_item(node).groups.set("falling_node", 1);
}

void spawn_falling_node(Pos pos, Name node) {
  const Object falling = add_entity(pos, "__builtin:falling_node");
  // Does nothing more if the entity has no such function.
  if (const auto* set_node = falling[falling_entity::set_node]) (*set_node)(falling, {node, 0}, {});
}

std::optional<Pos> intersects_protection(Pos low, Pos high, const std::string& player, double interval) {
  log_warning("default.intersects_protection is deprecated: ask protected_in instead");
  return protected_in(low, high, player, interval);
}

}  // namespace brenmoor::default_
