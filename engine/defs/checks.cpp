// Faults in definitions that would show much later, and somewhere else.
#include <cmath>
#include <stdexcept>
#include "engine/base/text.h"
#include "engine/defs/item_def.h"
#include "engine/defs/loading.h"

namespace engine {
namespace {

// Zero passes; NaN and infinity don't.
bool sensible(double number) { return std::isfinite(number) && number >= 0; }

std::string fault(const Drop& drop) {
  if (drop.max_items < 0) return "drops less than 0 items";
  for (const DropEntry& entry : drop.entries)
    if (!(entry.rarity > 0)) return "has a drop with a rarity that isn't above 0";
  return "";
}

// Gives the first fault found as the end of a sentence, which check_definition puts behind the
// name; "" means none.
std::string fault(const ItemDef& def) {
  const std::string_view name = def.name.text();
  // Name and kind must come together or both be missing: the nameless item of kind none passes as
  // the bare hand.
  if (name.empty() != (def.kind == ItemKind::none))
    return name.empty() ? "must have a name" : "must be a node, tool or craft item";
  // As unsigned char, the bytes of UTF-8 letters are 128 or more; a signed char would make them
  // negative and so control characters.
  for (unsigned char c : name)
    if (c < ' ') return "has a control character in its name";
  if (def.stack_max < 1 || def.stack_max > 65535)
    return cat("has a stack size of ", int(def.stack_max), ", which isn't between 1 and 65535");
  if (!sensible(def.range)) return "has no sensible range";
  for (const Group& g : def.groups)
    if (g.name.empty()) return "has a group without a name";
  if (def.light_source < 0 || def.light_source > 14)
    return cat("has a light source of ", def.light_source, ", which isn't between 0 and 14");
  const std::string tool = def.tool ? fault(*def.tool) : "";
  return tool.empty() ? fault(def.drop) : tool;
}

}  // namespace

// Uses of 0 pass. Dig times and damage need only be finite, so negative ones pass too.
std::string fault(const ToolCaps& tool) {
  if (!sensible(tool.interval)) return "has no sensible punch interval";
  if (tool.punch_uses < 0) return "has less than 0 punch uses";
  for (const DigGroup& g : tool.groups) {
    if (g.group.empty()) return "has a dig group without a name";
    if (g.uses < 0) return cat("has less than 0 uses for ", g.group);
    for (double time : g.times)
      if (!std::isfinite(time)) return cat("has no sensible dig time for ", g.group);
  }
  for (const DamageGroup& d : tool.damage) {
    if (d.name.empty()) return "does damage without a name";
    if (!std::isfinite(d.amount)) return cat("does no sensible damage to ", d.name);
  }
  return "";
}

// Throws at the first fault: a stack_max of 0 ends in "has a stack size of 0, which isn't between
// 1 and 65535".
void check_definition(const ItemDef& def) {
  if (const std::string text = fault(def); !text.empty())
    throw std::logic_error(cat(def.name.empty() ? Name("the bare hand") : def.name, " ", text));
}

}  // namespace engine
