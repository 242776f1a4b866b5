// Reading and writing single nodes.
#include <algorithm>
#include "engine/base/guarded.h"
#include "engine/base/log.h"
#include "engine/base/per_game.h"
#include "engine/world/later_light.h"
#include "engine/world/map.h"

namespace engine {
namespace {

// A stack of the on_destruct handlers that are running now, the innermost last.
struct Destroying {
  std::vector<std::pair<Pos, const ItemDef*>> being_destroyed;
};
PerGame<Destroying> destroying;

// A name that neither a definition nor anything stored has is a slip of some module. It is told where it happens, not
// when the world is saved. Nothing for no name at all, and for a tool or another thing that can't stand in the world.
std::optional<std::uint16_t> id_to_write(Pos pos, Name name) {
  // id_of_stored gives a new name an id, so the count grows. If it is the same afterwards, the
  // name was known. An unknown name is therefore logged at its first write only.
  const std::size_t known = id_count();
  if (!name.empty())
    if (const std::uint16_t id = id_of_stored(name); id_count() == known) {
      const ItemKind kind = item_of_id(id).kind;
      if (kind != ItemKind::tool && kind != ItemKind::craftitem) return id;
      log_error("The item \"", name, "\" is written at ", pos, ", but it is no node.");
      return {};
    }
  log_error("A node \"", name, "\" is written at ", pos, ", but there is none of that name.");
  // An unknown name is written all the same, under the id it just got; only the empty name is
  // refused.
  return name.empty() ? std::nullopt : std::optional(id_of_stored(name));
}

// The order is what handlers rely on: on_destruct still sees the old node and its metadata,
// after_destruct sees the new node, and on_construct comes last. The name is resolved before all
// of them, so a refused write changes nothing.
bool write_node(Pos pos, const Node& node) {
  Block* block = block_with(pos);
  if (!block) return false;
  const std::optional<std::uint16_t> id = id_to_write(pos, node.name);
  if (!id) return false;
  const int cell = cell_of(pos);
  // Taken before on_destruct runs, as that handler may change the cell; after_destruct is still
  // told of the node that stood here at first.
  const Node old = get_node(pos);
  const ItemDef& old_def = item_of_id(block->ids[cell]);
  const ItemDef& def = item_of_id(*id);
  // False when this is a write from within the old node's own on_destruct. The cell is still
  // written, but after_destruct is left to the outer write.
  const bool is_first = run_destruct(pos, old_def);
  forget_node(*block, cell);
  write_cell(*block, cell, *id, static_cast<std::uint8_t>(node.byte));
  if (is_first && old_def.after_destruct)
    guarded("after_destruct", old.name, [&] { old_def.after_destruct(pos, old); });
  // An after-destruct handler may have put another node here.
  if (def.on_construct && block->ids[cell] == *id) guarded("on_construct", def.name, [&] { def.on_construct(pos); });
  return true;
}

bool write_air(Pos pos) { return write_node(pos, {"air"}); }

// Few nodes have handlers. The light of all others waits for the last of them.
bool write_all(const std::vector<Pos>& positions, const Node& node) {
  // Null for an empty or unknown name. Then each position goes through write_node, which logs and
  // refuses or gives the name an id.
  const ItemDef* def = node.name.empty() ? nullptr : find_item(node.name);
  std::optional<LaterLight> later;
  bool all = true;
  for (Pos pos : positions) {
    Block* block = block_with(pos);
    const int cell = cell_of(pos);
    const ItemDef& old = item_of_id(block ? block->ids[cell] : ignore_id);
    // Whatever needs a check, a message or a handler takes the full way. The waiting light is
    // ended before it, so that no handler runs in between.
    if (!block || !def || def->kind != ItemKind::node || def->on_construct || old.on_destruct || old.after_destruct) {
      later.reset();
      // No short cut here: after a failure the remaining positions are still written.
      all &= write_node(pos, node);
      continue;
    }
    if (!later) later.emplace();
    forget_node(*block, cell);
    write_cell(*block, cell, def->id, static_cast<std::uint8_t>(node.byte));
  }
  return all;
}

// Runs no handlers and leaves metadata and timers alone. Without a given byte the old one stays: a
// node with byte 7 that is swapped for a bare name keeps 7.
bool exchange_node(Pos pos, const Node& node) {
  Block* block = block_with(pos);
  if (!block) return false;
  const std::optional<std::uint16_t> id = id_to_write(pos, node.name);
  if (!id) return false;
  const int cell = cell_of(pos);
  write_cell(*block, cell, *id, node.byte.given() ? static_cast<std::uint8_t>(node.byte) : block->bytes[cell]);
  return true;
}

}  // namespace

// remove_node and set_nodes start out with functions that call write_node itself, so putting
// something else into set_node doesn't change them.
constinit Replaceable<bool(Pos, const Node&)> set_node{write_node}, add_node{write_node}, swap_node{exchange_node};
constinit Replaceable<bool(Pos)> remove_node{write_air};
constinit Replaceable<bool(const std::vector<Pos>&, const Node&)> set_nodes{write_all};

void forget_node(Block& block, int cell) {
  if (!block.extras.empty()) clear_extra(block, cell);
  if (!block.timers.empty()) block.timers.erase(static_cast<std::uint16_t>(cell));
}
// Returns false only if the handler of this definition is already running for this position, which
// stops a handler that writes to its own place from calling itself without end. The same
// definition elsewhere, or another one here, still runs.
bool run_destruct(Pos pos, const ItemDef& def) {
  if (!def.on_destruct) return true;
  auto& running = destroying->being_destroyed;
  const std::pair<Pos, const ItemDef*> self{pos, &def};
  if (std::find(running.begin(), running.end(), self) != running.end()) return false;
  running.push_back(self);
  // Takes the entry off on each way out. Nested calls end before the outer one, so the last entry
  // is this call's own.
  struct Done {
    ~Done() { destroying->being_destroyed.pop_back(); }
  } done;
  guarded("on_destruct", def.name, [&] { def.on_destruct(pos); });
  return true;
}

Name node_name(Pos pos) { return def_at(pos).name; }
const ItemDef& def_at(Pos pos) { return item_of_id(id_at(pos)); }
Node load_node(Pos pos) {
  load_block(block_of(pos));
  return get_node(pos);
}

// Asks only for what is in memory, while is_generated goes through load_block.
bool is_loaded(Pos pos) { return find_block(block_of(pos)); }
bool is_generated(Pos pos) {
  const Block* block = load_block(block_of(pos));
  return block && block->generated;
}
bool is_active(Pos pos) {
  const Block* block = find_block(block_of(pos));
  return block && block->active;
}

}  // namespace engine
