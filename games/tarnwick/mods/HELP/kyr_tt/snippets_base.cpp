// snippets_base.cpp: how well tools dig and hit, and what blocks do to those who stand in or on them.
#include "kyr_tt/parts.h"
#include "tt/numbers.h"

namespace tarnwick::kyr_tt {
namespace {

constexpr Field<bool> _tt_food{"_tt_food"};
constexpr Field<double> _tt_food_hp{"_tt_food_hp"};

// The stack is null when the item in general is described; then the full number of uses is told,
// without what is left.
std::string mining(const ItemDef& def, const ToolCaps& caps, const ItemStack* stack) {
  if (!caps.groups.size()) return "";
  std::string text;
  if (const Text word = tt::dig_speed(def.groups["dig_speed_class"]); !word.empty())
    add_line(text, S("Mining speed: @1", word));
  // Durability is taken from the first group alone. The check at the top makes sure that there is
  // one.
  const DigGroup& digs = caps.groups[0];
  // An item with a durability text for its help page gets no computed line here.
  if (!def.fields[_doc_items_durability] && digs.uses > 0) {
    // The test for unlimited uses comes first, so such a tool shows no fraction even when a stack
    // is given. Otherwise a stack with wear 32768 of a tool with 60 uses shows "30/60", and the
    // item in general "60 uses".
    const double uses = tt::uses_at(digs);
    add_line(text,
        S("Durability: @1",
            uses >= tt::unlimited_uses ? S("Unlimited uses").str()
            : stack                    ? cat(uses_left(uses, stack->wear), "/", uses)
                                       : S("@1 uses", uses)));
  }
  add_line(text, S("Block breaking strength: @1", caps.max_drop_level));
  return text;
}

std::string hitting(const ToolCaps& caps) {
  std::string text;
  // Other damage groups aren't told. A negative amount heals, so -4 reads "Healing: 4".
  for (const DamageGroup& damage : caps.damage)
    if (damage.name == "fleshy")
      add_line(text, damage.amount >= 0 ? S("Damage: @1", damage.amount) : S("Healing: @1", -damage.amount));
  // Told for any damage group, even if none of them is "fleshy".
  if (caps.damage.size()) add_line(text, S("Full punch interval: @1s", tt::decimals(caps.interval, 2)));
  return text;
}

Lines tool_snippet(Name item, const ToolCaps* caps, const ItemStack* stack) {
  const ItemDef* def = find_item(item);
  if (!def || !caps) return {};
  std::string first = mining(*def, *caps, stack), second = hitting(*caps);
  // Weapons tell first how they hit, other tools how they dig.
  if (def->groups["weapon"] == 1) std::swap(first, second);
  if (!second.empty()) add_line(first, second);
  return lines(first);
}

Lines food_snippet(Name item) {
  const ItemDef* def = find_item(item);
  if (!def || !def->fields[_tt_food]) return {};
  std::string text = S("Food item").str();
  // The line with the points is left out if the field isn't set; "Food item" stands regardless.
  if (const auto points = def->fields[_tt_food_hp]) add_line(text, S("+@1 food points", *points));
  return lines(text);
}

// Gathers lines in different colours, so each is coloured as it is added and the whole is returned
// as already coloured.
Lines block_snippet(Name item) {
  const ItemDef* def = find_item(item);
  if (!def) return {};
  const Groups& groups = def->groups;
  std::string text;
  const auto add = [&](const char* color, std::string_view line) { add_line(text, colored(color, line)); };

  // The sign decides between harm and healing: -2 is told as "Contact healing: 2 per second". Zero
  // adds no line.
  if (const int damage = def->damage_per_second; damage > 0)
    add(tt::COLOR_DANGER, S("Contact damage: @1 per second", damage));
  else if (damage < 0) add(tt::COLOR_GOOD, S("Contact healing: @1 per second", -damage));
  if (def->drowning) add(tt::COLOR_DANGER, S("Drowning damage: @1", def->drowning));

  // The plus sign is part of the text, as a positive number prints without one: 20 gives "+20%",
  // while -50 brings its own sign. The case of -100 must be asked before the general negative one.
  if (const int percent = groups["fall_damage_add_percent"]; percent > 0)
    add(tt::COLOR_DANGER, S("Fall damage: +@1%", percent));
  else if (percent == -100) add(tt::COLOR_GOOD, S("No fall damage"));
  else if (percent < 0) add(tt::COLOR_DEFAULT, S("Fall damage: @1%", percent));

  const bool no_jump = groups["disable_jump"] == 1;
  // A climbable block is told as such before anything else; the other wordings depend on whether
  // one stands in a liquid.
  if (def->climbable) add(tt::COLOR_DEFAULT, no_jump ? S("Climbable (only downwards)") : S("Climbable"));
  else if (no_jump && def->liquid == Liquid::none) add(tt::COLOR_DEFAULT, S("No jumping"));
  else if (no_jump) add(tt::COLOR_DEFAULT, groups["fake_liquid"] ? S("No rising") : S("No swimming upwards"));

  if (groups["slippery"] >= 1) add(tt::COLOR_DEFAULT, S("Slippery"));
  if (const int percent = groups["bouncy"]; percent >= 1) add(tt::COLOR_DEFAULT, S("Bouncy (@1%)", percent));
  if (def->light_source >= 1) add(tt::COLOR_DEFAULT, S("Luminance: @1", def->light_source));
  if (text.empty()) return {};
  // The empty colour keeps apply_snippets from wrapping these lines in its default green.
  return tt::Line{text, ""};
}

}  // namespace

// The order here is the order of lines in a tooltip: digging and hitting, then food, then what
// blocks do.
void load_base_snippets() {
  tt::register_snippet(tool_snippet);
  tt::register_snippet(food_snippet);
  tt::register_snippet(block_snippet);
}

}  // namespace tarnwick::kyr_tt
