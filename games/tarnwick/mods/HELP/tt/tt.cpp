/*
 * Builds tooltips by asking a list of snippets, in order, for lines to put below a name. Once all
 * modules have loaded, the lines for each item in general are written into its definition, and the
 * bare name is kept in a field beside it. Refreshing a stack starts again from that bare name, so
 * lines don't pile up, and stores the result in the stack's metadata. A snippet has to be
 * registered before the modules are done loading if its lines are to show on items that were never
 * refreshed.
 */
#include "tt/tt.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::tt {
namespace {

std::optional<Line> help_snippet(Name item) {
  const ItemDef* def = find_item(item);
  const Text* help = def ? def->fields[_tt_help] : nullptr;
  return help ? std::optional(Line{help->str()}) : std::nullopt;
}

struct State {
  // The help text is in the list from the start, so it comes before the lines of snippets added in
  // the normal way.
  std::vector<Snippet> registered_snippets{help_snippet};
};
PerGame<State> state;

// An empty description stays empty, so items that mean to show no name don't get a tooltip made of
// lines alone.
bool should_change(Name item) {
  if (item.empty() || item == "air" || item == "ignore" || item == "unknown") return false;
  const ItemDef* def = find_item(item);
  return def && !def->description.empty() && !def->fields[_tt_ignore];
}

std::string apply_snippets(std::string text, Name item, const ToolCaps* caps, const ItemStack* stack) {
  for (const Snippet& snippet : state->registered_snippets)
    if (const std::optional<Line> line = snippet(item, caps, stack)) {
      // A line without a colour gets the default; an empty colour means that the text is taken as
      // it is.
      const std::string color = line->color.value_or(COLOR_DEFAULT);
      text += "\n" + (color.empty() ? line->text : colored(color, line->text));
    }
  return text;
}

void append_snippets() {
  for (const ItemDef* item : all_items()) {
    if (!should_change(item->name)) continue;
    const Text name = item->description;
    const std::string text = apply_snippets(name.str(), item->name, item->tool, nullptr);
    // Items for which no snippet had a line are left untouched and get no original description;
    // name_of then takes their description as the name.
    if (text == name) continue;
    ItemDef& def = edit_item(item->name);
    def.description = text;
    def.fields.set(_tt_original_description(name));
  }
}

// The name of one stack: the given one, or for potions with their strength behind it.
std::string name_of(const ItemStack& stack) {
  const Metadata& meta = stack.meta();
  // A given name replaces the item's own, and for potions the strength as well.
  if (const std::string& given = meta.text("name"); !given.empty()) return colored(NAME_COLOR, given);
  const ItemDef& def = stack.def();
  const Text* original = def.fields[_tt_original_description];
  std::string name = (original ? *original : def.description).str();
  if (def.groups["_kyr_potion"] != 1) return name;
  const int potent = static_cast<int>(meta.whole("kyr_potions:potion_potent")),
            plus = static_cast<int>(meta.whole("kyr_potions:potion_plus"));
  std::string strength;
  // Potent 1 is the second level and adds " II"; plus 2 adds " ++".
  if (potent > 0) strength += " " + kyr_util::to_roman(potent + 1);
  if (plus > 0) strength += " " + std::string(static_cast<std::size_t>(plus), '+');
  return name.insert(std::min(name.find('\n'), name.size()), strength);  // further lines aren't part of the name
}

void refresh(ItemStack& stack) {
  const ItemDef& def = stack.def();
  // Such items write their whole description themselves, so no snippet is asked.
  if (const auto* generate = def.fields[_kyr_generate_description]) return (*generate)(stack);
  if (!should_change(stack.name)) return;
  const ItemStack& asked = stack;
  const std::string text = apply_snippets(name_of(asked), stack.name, def.tool ? &stack.tool_caps() : nullptr, &asked);
  // A text equal to that of the item isn't stored, which keeps plain stacks free of metadata. If
  // the stack has a description already, it is overwritten even so, else an outdated one would
  // stay.
  if (text != def.description || !asked.meta().text("description").empty()) stack.meta().set("description", text);
}

// A tool that was made from two worn ones still tells what one of them did.
Answer describe_crafted(const ItemStack& result) {
  // An empty answer leaves the crafted result as it is.
  if (result.def().kind != ItemKind::tool || !result.has_meta()) return {};
  ItemStack stack = result;
  // Goes through the replaceable function, so whatever replaces refresh also serves crafted tools.
  reload_itemstack_description(stack);
  return stack;
}

const Module module{
    "tt", {}, [] {
      on_mods_loaded.add(append_snippets);
      // The prediction gets the same handler, so the preview shows the tooltip that the crafted
      // tool will have.
      on_craft.add(describe_crafted);
      on_craft_predict.add(describe_crafted);
    }};

}  // namespace

constinit Replaceable<void(ItemStack&)> reload_itemstack_description{refresh};

void register_snippet(Snippet snippet) { state->registered_snippets.push_back(snippet); }
// Inserting at the front means that the snippet registered last comes first, ahead of the help
// text.
void register_priority_snippet(Snippet snippet) {
  state->registered_snippets.insert(state->registered_snippets.begin(), snippet);
}

}  // namespace tarnwick::tt
