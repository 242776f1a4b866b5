// How tools dig, hit and wear out.
#include <algorithm>
#include <map>
#include "engine/base/per_game.h"
#include "engine/base/value.h"
#include "engine/defs/loading.h"
#include "engine/items/stack.h"

namespace engine {
namespace {

constexpr const char* caps_key = "tool_capabilities";

Value to_value(const ToolCaps& caps) {
  Value damage = Value::table(), groups = Value::table();
  for (const DamageGroup& d : caps.damage) damage.set(d.name.str(), d.amount);
  for (const DigGroup& g : caps.groups) {
    Value times = Value::table();
    for (double time : g.times) times.add(time);
    groups.add(
        Value::table({{"group", g.group.str()}, {"times", times}, {"uses", g.uses}, {"max_level", int(g.max_level)}}));
  }
  return Value::table({{"interval", double(caps.interval)}, {"max_drop_level", caps.max_drop_level}, {"damage", damage},
      {"punch_uses", caps.punch_uses}, {"groups", groups}});
}

ToolCaps to_caps(const Value& value) {
  ToolCaps caps{
      .interval = value["interval"].number(1),
      .max_drop_level = value["max_drop_level"].whole(),
      .punch_uses = value["punch_uses"].whole(),
  };
  for (const auto& [name, amount] : value["damage"].entries()) caps.damage.add({Name(name.text()), amount.number()});
  for (const auto& [_, group] : value["groups"].entries()) {
    DigGroup g{
        .group = Name(group["group"].text()),
        .uses = group["uses"].whole(),
        .max_level = group["max_level"].whole(1),
    };
    for (const auto& [_, time] : group["times"].entries()) g.times.add(time.number(-1));
    caps.groups.add(g);
  }
  return caps;
}

// Capabilities that stacks carry, read once for each text.
struct ReadCaps {
  std::map<std::string, const ToolCaps*, std::less<>> read;
};
PerGame<ReadCaps> read_caps;

// The wear of a tool that lasts so many uses after some more of them; 65536 = broken. Counts whole uses, so that no
// rounding adds up. A wear has no more than 65536 steps, and so has the longest life.
int worn(int wear, long long uses, int times) {
  if (uses <= 0) return wear;
  uses = std::min(uses, 65536LL);
  const long long used = (wear * uses + 65535) / 65536 + times;
  return static_cast<int>(std::clamp(used * 65536 / uses, 0LL, 65536LL));
}

}  // namespace

const ToolCaps& ItemStack::tool_caps() const {
  if (has_meta())
    if (const std::string& text = meta().text(caps_key); !text.empty()) {
      const ToolCaps*& caps = read_caps->read[text];
      if (!caps)
        if (const Value value = deserialize(text); value.is_table() && fault(to_caps(value)).empty())
          caps = keep(to_caps(value));
      if (caps) return *caps;
    }
  static constexpr ToolCaps none{};
  if (const ToolCaps* caps = def().tool) return *caps;
  const ToolCaps* hand = item_def(Name()).tool;
  return hand ? *hand : none;
}
void ItemStack::set_tool_caps(const ToolCaps* caps) { meta().set(caps_key, caps ? serialize(to_value(*caps)) : ""); }

void ItemStack::wear_by_uses(int uses, int times) {
  if (!empty()) add_wear(worn(wear, uses, times) - wear);
}
void ItemStack::add_wear(int amount) {
  if (empty()) return;
  wear = std::clamp(wear + amount, 0, 65536);
  if (wear > 65535) clear();
}

DigParams dig_params(const Groups& groups, const ToolCaps& caps, int present_wear) {
  const int level = groups["level"], immediate = groups["dig_immediate"];
  const auto names = [&](Name group) {
    return std::any_of(caps.groups.begin(), caps.groups.end(), [&](const DigGroup& g) { return g.group == group; });
  };
  if ((immediate == 2 || immediate == 3) && !names("dig_immediate"))
    return {true, immediate == 3 ? 0 : 0.5, 0, "dig_immediate"};

  DigParams best;
  for (const DigGroup& g : caps.groups) {
    const int rating = groups[g.group], above = g.max_level - level;
    if (rating < 1 || above < 0 || static_cast<std::size_t>(rating) > g.times.size()) continue;
    double time = g.times[static_cast<std::size_t>(rating - 1)];
    if (time < 0) continue;
    time /= std::max(1, above);
    if (best.diggable && time >= best.time) continue;
    long long uses = g.uses;
    for (int i = 0; i < above && uses < 65536; ++i) uses *= 3;
    best = {true, time, worn(present_wear, uses, 1) - present_wear, g.group};
  }
  return best;
}

double punch_damage(const Groups& armor, const ToolCaps& caps, std::optional<double> since_last) {
  if (armor["immortal"] > 0) return 0;
  double damage = 0;
  for (const DamageGroup& d : caps.damage) damage += d.amount * armor[d.name] / 100;
  const double interval = caps.interval;
  return since_last && interval > 0 ? damage * std::clamp(*since_last / interval, 0.0, 1.0) : damage;
}

}  // namespace engine
