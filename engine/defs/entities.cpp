/*
 * Keeps the entity definitions of a game and finds them by name or alias. They live in a deque,
 * which doesn't move them as it grows, so pointers to them stay valid.
 */
#include <deque>
#include <stdexcept>
#include "engine/base/per_game.h"
#include "engine/defs/entity_def.h"
#include "engine/defs/loading.h"
#include "engine/defs/name_table.h"

namespace engine {
namespace {

struct EntityList {
  std::deque<EntityDef> defs;
  std::vector<EntityDef*> all;
  NameTable<EntityDef*> by_name;
};
PerGame<EntityList> entity_list;

}  // namespace

void register_entity(Name name, const EntityDef& def) {
  name = registered_name(name);
  if (name.empty()) throw std::logic_error("an entity must have a name");
  // A name registered again is overwritten in place, keeping its address and its position in the
  // order.
  EntityDef*& known = entity_list->by_name[name];
  if (!known) entity_list->all.push_back(known = &entity_list->defs.emplace_back());
  *known = def;
  known->name = name;
  known->module = loading_module();
}
EntityDef* find_entity_def(Name name) {
  // The limit ends a ring of aliases.
  for (int i = 0; i < 32 && !name.empty(); ++i, name = alias_target(name))
    if (EntityDef* def = entity_list->by_name.find(name)) return def;
  return nullptr;
}
std::vector<EntityDef*> all_entity_defs() { return entity_list->all; }

}  // namespace engine
