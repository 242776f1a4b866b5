// capabilities.cpp: efficiency digs faster, unbreaking lasts longer. What follows from them is written on the tool,
// with a mark by which a later look sees whether it still holds.
#include "kyr_autogroup/kyr_autogroup.h"
#include "kyr_enchanting/kyr_enchanting.h"

namespace tarnwick::kyr_enchanting {
namespace {

// Writes dig groups that fit a tool's enchantments onto the stack. update_groupcaps takes the
// groups for the tool and its efficiency from digging_of, which computes them once per game for
// each such pair, together with a short hash. A stack that already bears that hash is left alone.
struct Digging {
  List<DigGroup> groups;
  std::string hash;
};
struct State {
  // Unbreaking is not in the key, as it is multiplied in later on a copy.
  std::map<std::pair<Name, int>, Digging> known;
};
PerGame<State> state;

std::string hash_of(const List<DigGroup>& groups) {
  std::string text;
  for (const DigGroup& group : groups) {
    text += cat(group.group, " ", group.uses, " ", int(group.max_level), ":");
    for (const double time : group.times) text += cat(" ", time);
    text += "\n";
  }
  return sha1(text).substr(0, 8);
}

const Digging& digging_of(Name tool, int efficiency) {
  const auto [found, is_new] = state->known.try_emplace({tool, efficiency});
  if (is_new) {
    found->second.groups = kyr_autogroup::get_groupcaps(tool, efficiency);
    found->second.hash = hash_of(found->second.groups);
  }
  // References into a std::map stay valid when entries are added, so callers may hold this one.
  return found->second;
}

}  // namespace

void update_groupcaps(ItemStack& stack) {
  constexpr const char* hash_key = "groupcaps_hash";
  if (stack.empty() || stack.def().kind != ItemKind::tool || !stack.def().tool) return;
  const int efficiency = get_enchantment(stack, "efficiency"), unbreaking = get_enchantment(stack, "unbreaking");
  if (efficiency == 0 && unbreaking == 0) return;
  const Digging& digging = digging_of(stack.name, efficiency);
  if (stack.meta().text(hash_key) == digging.hash) return;
  ToolCaps caps = stack.tool_caps();
  std::vector<DigGroup> groups(digging.groups.begin(), digging.groups.end());
  // Unbreaking 3 gives four times the uses. The copy keeps the shared entry unmultiplied.
  for (DigGroup& group : groups) group.uses *= 1 + unbreaking;
  caps.groups = groups;
  stack.set_tool_caps(&caps);
  stack.meta().set(hash_key, digging.hash);
}

}  // namespace tarnwick::kyr_enchanting
