/*
 * Holds two separate things by player name: the nodes around those connected, renewed on a timer,
 * and tables that modules keep for good. The first live from join to leave. The second are read
 * from storage when first asked for, changed in memory and written back on saving.
 */
#include "engine/server/saving.h"
#include "kyr_playerinfo/kyr_playerinfo.h"

namespace tarnwick::kyr_playerinfo {
namespace {

constexpr double period = 0.5;

struct Part {
  Name Surroundings::*node;
  double height;
};
// With feet at 8.5 the heights give 8.4, 7.4, 8.7, 9.9 and 10.4, which are nodes 8, 7, 9, 10 and
// 10.
constexpr Part body[] = {
    {&Surroundings::node_stand, -0.1},
    {&Surroundings::node_stand_below, -1.1},
    {&Surroundings::node_feet, 0.2},
    {&Surroundings::node_head, 1.4},
    {&Surroundings::node_head_top, 1.9},
};

using ModuleData = std::map<std::string, Value>;
struct State {
  Metadata& storage = module_storage("kyr_playerinfo");
  std::map<std::string, Surroundings> connected;
  std::map<std::string, ModuleData> data;
  double since_look = 0;
};
PerGame<State> state;

Name look_at(Vec point) {
  const std::optional<Node> node = find_node(node_at(point));
  return node && find_item(node->name) ? node->name : Name("air");
}

void look(double seconds) {
  if ((state->since_look += seconds) < period) return;
  state->since_look = 0;
  for (const Player player : players())
    if (Surroundings* around = surroundings(player.name()))
      for (const Part& part : body) around->*part.node = look_at(player.pos() + Vec{0, part.height, 0});
}

// Writes only players asked for since the start; what is stored of others stays as it is.
void save() {
  for (const auto& [player, modules] : state->data) {
    Value all = Value::table();
    for (const auto& [module, table] : modules) all.set(module, table);
    state->storage.set(player, serialize(all));
  }
}

void load() {
  on_join.add([](Player player) { state->connected.try_emplace(player.name()); });
  on_leave.add([](Player player) { state->connected.erase(player.name()); });
  on_step.add(look);
  on_saving.add(save);
}

const Module module{"kyr_playerinfo", {}, load};

}  // namespace

Surroundings* surroundings(const std::string& player) {
  const auto found = state->connected.find(player);
  return found == state->connected.end() ? nullptr : &found->second;
}

Value& get_mod_meta(const std::string& player, const std::string& module) {
  const auto [of_player, is_new] = state->data.try_emplace(player);
  // Reading storage again later would overwrite changes not yet saved.
  if (is_new) {
    const Value stored = deserialize(state->storage.text(player));
    for (const auto& [name, table] : stored.entries()) of_player->second[name.text()] = table;
  }
  Value& table = of_player->second[module];
  if (!table.is_table()) table = Value::table();
  return table;
}

}  // namespace tarnwick::kyr_playerinfo
