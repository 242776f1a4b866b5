// What a node leaves behind when it is dug.
#include <algorithm>
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/items/stack.h"

namespace engine {
namespace {

bool fits(const List<Text>& tools, Name tool) {
  return tools.size() == 0 || std::any_of(tools.begin(), tools.end(), [&](std::string_view wanted) {
    return wanted.starts_with('~') ? contains(tool.text(), wanted.substr(1)) : resolve(Name(wanted)) == tool;
  });
}

ItemStack colored(ItemStack item, int color) {
  if (color > 0) item.meta().set("palette_index", color);
  return item;
}

}  // namespace

std::vector<ItemStack> node_drops(const Node& node, Name tool) { return node_drops(node, tool, item_def(node).drop); }

std::vector<ItemStack> node_drops(const Node& node, Name tool, const Drop& drop) {
  const int color = palette_index(item_def(node), node.byte);
  std::vector<ItemStack> drops;
  const auto add = [&](ItemStack item) {
    if (!item.empty()) drops.push_back(std::move(item));
  };
  if (drop.kind == Drop::itself) add(colored(ItemStack(resolve(node.name)), color));
  if (drop.kind == Drop::item) add(ItemStack::read(drop.item_text));
  int taken = 0;
  for (const DropEntry& entry : drop.entries) {
    if (drop.max_items > 0 && taken == drop.max_items) break;
    if (!fits(entry.tools, resolve(tool)) || (entry.rarity > 1 && !one_in(entry.rarity))) continue;
    ++taken;
    for (std::string_view item : entry.items) add(colored(ItemStack::read(item), entry.inherit_color ? color : 0));
  }
  return drops;
}

}  // namespace engine
