// kyr_enchanting.cpp: what stacks remember of their enchantments, which items take which, and the enchanted twins.
#include "kyr_enchanting/parts.h"
#include "kyr_armor/kyr_armor.h"
#include "kyr_colors/kyr_colors.h"
#include "kyr_util/kyr_util.h"
#include "tt/tt.h"

namespace tarnwick::kyr_enchanting {
namespace {

constexpr const char *enchantments_key = "kyr_enchanting:enchantments", *hash_key = "groupcaps_hash";
// How far haste and fatigue have scaled what a tool can do. Without its own capabilities it is no longer scaled.
constexpr const char* scaling_keys[] = {"kyr_potions:haste", "kyr_potions:fatigue"};
constexpr Name enchanted_book_alias = "kyr_books:book_enchanted";

struct State {
  std::map<Name, Enchantment> enchantments;
};
PerGame<State> state;

// An empty list matches nothing, so an enchantment without `disallow` bars no item.
bool in_any(Name item, const List<Name>& groups) {
  return std::ranges::any_of(groups, [&](Name each) { return group(item, each) > 0; });
}

std::optional<tt::Line> enchantments_snippet(Name, const ToolCaps*, const ItemStack* stack) {
  if (!stack) return {};
  std::string text;
  // Enchantments that nobody has registered stay on the stack but are not shown.
  for (const auto& [id, level] : get_enchantments(*stack))
    if (find_enchantment(id)) text += get_colorized_enchantment_description(id, level) + "\n";
  if (text.empty()) return {};
  // Without an original description in the definition, the newline after the last enchantment is
  // cut off.
  if (!stack->def().fields[tt::_tt_original_description]) text.pop_back();
  return tt::Line{text, ""};
}

// Wears as the plain item does, and picks up what has changed about its digging.
decltype(ItemDef::after_use) used_by_twin(const ItemDef& plain) {
  // The handler and the sound are copied, since this function outlives the reference to the plain
  // definition.
  return [own = plain.after_use, sound = plain.sounds.breaks](
             ItemStack& stack, Object user, const Node& node, const DigParams& dig) -> Answer {
    // A handler of the item's own takes the place of the usual wear, and a stack that it answers
    // with replaces this one. Otherwise wear is added, except for players in creative mode.
    if (own) {
      if (const Answer instead = own(stack, user, node, dig)) stack = *instead;
    } else if (!user.is_player() || !is_creative(user.name())) {
      stack.add_wear(dig.wear);
      if (stack.empty() && !sound.name.empty()) play_sound(sound, {.pos = user.pos(), .gain = 0.5}, true);
    }
    // Comes last, so that it sees the stack as the wear, or the handler's answer, has left it.
    update_groupcaps(stack);
    return {};
  };
}

ItemDef twin_of(const ItemDef& plain) {
  ItemDef twin = plain;
  for (Text* image : {&twin.inventory_image, &twin.wield_image})
    if (!image->empty()) *image = cat(*image, overlay);
  // The group "enchanted" makes `can_enchant_freshly` false for the twin, so it gets no twin of
  // its own.
  for (const char* name : {"not_in_creative_inventory", "not_in_craft_guide", "enchanted"}) twin.groups.set(name, 1);
  if (const kyr_armor::WornTexture* worn = plain.fields[kyr_armor::_kyr_armor_texture]; worn && !worn->image.empty())
    twin.fields.set(kyr_armor::_kyr_armor_texture(Text(cat(worn->image, overlay))));
  twin.after_use = used_by_twin(plain);
  return twin;
}

// What melts down or burns does so enchanted, too.
void share_furnace() {
  for (const Recipe& recipe : all_recipes()) {
    const bool is_for_furnace = recipe.method != Method::normal;
    const Name twin = is_for_furnace ? get_enchanted_itemstring(recipe.items.front()) : Name();
    // Books are left out because their twin is the one enchanted book, which is not a variant of a
    // single item.
    if (twin.empty() || is_book(twin)) continue;
    if (recipe.method == Method::fuel) register_fuel(twin, recipe.seconds);
    else register_cooking(recipe.output.to_text(), twin, recipe.seconds);
  }
}

// A carrot hangs on an enchanted rod, too. What remains a thing that can be enchanted, such as boots that are dyed, has
// recipes of its own.
void share_crafting() {
  for (const Recipe& recipe : all_recipes()) {
    // An output with a twin of its own can be enchanted itself; such recipes are passed over.
    if (recipe.method != Method::normal || !get_enchanted_itemstring(recipe.output.name).empty()) continue;
    std::vector<Name> items = recipe.items;
    // All ingredients that have a twin are swapped at once, so a recipe with two of them gets one
    // new form and no mixed ones.
    for (Name& item : items)
      if (const Name twin = is_book(item) ? Name() : get_enchanted_itemstring(item); !twin.empty()) item = twin;
    // Nothing was swapped, and registering it would just repeat the recipe.
    if (items == recipe.items) continue;
    const Text output = recipe.output.to_text();
    if (recipe.width == 0) {
      register_shapeless(output, items);
      continue;
    }
    const auto width = static_cast<std::size_t>(recipe.width);
    List<List<Name>> rows{};
    // The flat list is cut into rows: six items at width 3 give the rows 0 to 2 and 3 to 5. This
    // counts on a list whose length is a multiple of the width.
    for (std::size_t row = 0; row < items.size(); row += width) rows.add({&items[row], width});
    register_shaped(output, rows);
  }
}

// The twins are gathered first and registered after the walk, so that registering does not add to
// the items being walked. The recipes come last, because they look twins up through the field that
// is set here.
void register_twins() {
  std::vector<std::pair<Name, ItemDef>> others, tools;
  for (const ItemDef* def : all_items()) {
    if (!can_enchant_freshly(def->name) || is_book(def->name)) continue;
    const Name twin = cat(def->name, "_enchanted");
    // The field must be set before `twin_of` copies the definition. The twin then names itself as
    // its twin, which is how `set_enchanted_itemstring` knows that there is nothing left to do.
    edit_item(def->name).fields.set(_kyr_enchanting_enchanted_tool(twin));
    (def->kind == ItemKind::tool ? tools : others).emplace_back(cat(":", twin), twin_of(item_def(def->name)));
  }
  for (const auto& [name, def] : others) register_craftitem(name, def);
  for (const auto& [name, def] : tools) register_tool(name, def);
  share_furnace();
  share_crafting();
}

void load() {
  load_catalogue();
  load_commands();
  load_hooks();
  // With "enchantability" 1 the book can take further enchantments, and as its own twin it keeps
  // its name when it gets them.
  register_craftitem(enchanted_book,
      ItemDef{
          .description = S("Enchanted Book"),
          .groups = {{"enchanted", 1}, {"not_in_creative_inventory", 1}, {"enchantability", 1}},
          .inventory_image = cat("kyr_enchanting_book_enchanted.png", overlay),
          .stack_max = 1,
          .fields = {_kyr_enchanting_enchanted_tool(enchanted_book),
              _doc_items_longdesc(
                  S("At an anvil, an enchanted book gives its enchantments to what is laid in with it."))},
      });
  register_alias(enchanted_book_alias, enchanted_book);
  // Waits until the other modules are loaded, so that their items and recipes get twins too.
  on_mods_loaded.add(register_twins);
  tt::register_priority_snippet(enchantments_snippet);
  load_table();
  load_table_book();
}

const Module module{"kyr_enchanting",
    {.needs = {"kyr_experience", "kyr_playerplus", "kyr_util", "tt", "kyr_formspec", "kyr_sounds", "screwdriver"}},
    load};

}  // namespace

int get_enchantment(const ItemStack& stack, Name enchantment) {
  const Enchantments all = get_enchantments(stack);
  const auto found = all.find(enchantment);
  return found == all.end() ? 0 : found->second;
}

// Entries with an empty id or a level that is no number are skipped, so damaged metadata costs
// just those entries.
Enchantments get_enchantments(const ItemStack& stack) {
  Enchantments all;
  if (!stack.has_meta()) return all;
  const Value stored = deserialize(stack.meta().text(enchantments_key));
  for (const auto& [id, level] : stored.entries())
    if (!id.text().empty() && level.kind() == Value::Kind::number) all[id.text()] = level.whole();
  return all;
}

// The levels have to be stored before `load_enchantments`, which reads them back from the stack.
// The item's name is not touched; `enchant` sees to the twin.
void set_enchantments(ItemStack& stack, const Enchantments& enchantments) {
  Value stored = Value::table();
  for (const auto& [id, level] : enchantments) stored.set(id, level);
  stack.meta().set(enchantments_key, enchantments.empty() ? "" : serialize(stored));
  load_enchantments(stack);
}

void turn_into(ItemStack& stack, Name item) {
  stack.rename(item);
  // A stack with neither metadata nor wear holds nothing that was derived from its old name, so it
  // is left without metadata.
  if (!stack.has_meta() && !stack.wear) return;
  kyr_armor::reload_picture(stack);
  load_enchantments(stack);
}

// Books merely carry enchantments, so none takes effect on them and just their description is
// renewed. For other items the old traces go first, and the description is written last, since
// `unload_enchantments` may have removed it.
void load_enchantments(ItemStack& stack) {
  if (!is_book(stack.name)) {
    unload_enchantments(stack);
    reload_tool_caps(stack);
  }
  tt::reload_itemstack_description(stack);
}

// Removes what was derived from the enchantments, not the stored levels: `reload_tool_caps` can
// build all of it again from them.
void unload_enchantments(ItemStack& stack) {
  if (!stack.has_meta()) return;
  stack.set_tool_caps(nullptr);
  Metadata& own = stack.meta();
  own.remove(hash_key);
  for (const char* key : scaling_keys) own.remove(key);
  // With a name in the metadata, the description stays.
  if (own.text("name").empty()) own.remove("description");
}

// Works on its own copy and checks nothing; `can_enchant` has to be asked before. A level that is
// there already is replaced, not added to: sharpness 3 enchanted with 5 becomes 5.
ItemStack enchant(ItemStack stack, Name enchantment, int level) {
  set_enchanted_itemstring(stack);
  Enchantments all = get_enchantments(stack);
  all[enchantment] = level;
  set_enchantments(stack, all);
  return stack;
}

void reload_tool_caps(ItemStack& stack) {
  if (!stack.has_meta()) return;
  // Back to what the definition says before the handlers run. Otherwise they would build on
  // abilities that are already enchanted, and every reload would add to them again.
  stack.set_tool_caps(nullptr);
  stack.meta().remove(hash_key);
  for (const auto& [id, level] : get_enchantments(stack))
    if (const Enchantment* enchantment = find_enchantment(id)) enchantment->on_enchant(stack, level);
  // Has to follow the handlers, as they may change the capabilities that it looks at.
  update_groupcaps(stack);
}

std::map<Name, Enchantment>& enchantments() { return state->enchantments; }
const Enchantment* find_enchantment(Name id) {
  const auto found = state->enchantments.find(id);
  return found == state->enchantments.end() ? nullptr : &found->second;
}

std::string get_enchantment_description(Name id, int level) {
  const Enchantment* enchantment = find_enchantment(id);
  if (!enchantment) return {};
  // Where there is but one level, the number is left out.
  return enchantment->max_level == 1 ? enchantment->name.str() : cat(enchantment->name, " ", kyr_util::to_roman(level));
}

std::string get_colorized_enchantment_description(Name id, int level) {
  const Enchantment* enchantment = find_enchantment(id);
  const bool curse = enchantment && enchantment->curse;
  return colored(curse ? kyr_colors::RED : kyr_colors::GRAY, get_enchantment_description(id, level));
}

bool is_book(Name item) { return item == book || item == enchanted_book || item == enchanted_book_alias; }

// Gives "" for unknown items and those without a twin, and for a twin its own name.
Name get_enchanted_itemstring(Name item) {
  const ItemDef* def = find_item(item);
  const Name* twin = def ? def->fields[_kyr_enchanting_enchanted_tool] : nullptr;
  return twin ? *twin : Name();
}
void set_enchanted_itemstring(ItemStack& stack) {
  const Name twin = get_enchanted_itemstring(stack.name);
  if (!twin.empty() && twin != stack.name) turn_into(stack, twin);
}

Support item_supports_enchantment(Name item, Name id) {
  const Enchantment* enchantment = find_enchantment(id);
  if (!enchantment || !is_enchantable(item)) return {};
  // Books take every known enchantment, whatever its groups say; a treasure is supported but not
  // primary.
  if (is_book(item)) return {true, !enchantment->treasure};
  // `disallow` wins over the other groups: an item that is in a primary group and in a disallowed
  // one is not supported.
  if ((enchantment->requires_tool && item_def(item).kind != ItemKind::tool) || in_any(item, enchantment->disallow))
    return {};
  const bool primary = in_any(item, enchantment->primary);
  return {primary || in_any(item, enchantment->secondary), primary};
}

// The order of the tests decides which error is told when several apply, and callers rely on it:
// once "incompatible" comes back, the level is known to be there. With a highest level of 5, 6 is
// too high with "5" as `extra`, 0 is too small and -1 is invalid.
Check can_enchant(const ItemStack& stack, Name id, std::optional<int> level) {
  const Enchantment* enchantment = find_enchantment(id);
  if (!enchantment) return {"enchantment invalid"};
  if (stack.empty()) return {"item missing"};
  const Support support = item_supports_enchantment(stack.name, id);
  if (!support.supported) return {"item not supported"};
  if (!level || *level < 0) return {"level invalid"};
  if (*level > enchantment->max_level) return {"level too high", cat(enchantment->max_level)};
  if (*level < 1) return {"level too small", "1"};
  const Enchantments present = get_enchantments(stack);
  // An enchantment stands in its own way, even at a lower level, so this path never raises one.
  if (present.contains(id)) return {"incompatible", get_enchantment_description(id, present.at(id))};
  if (!is_book(stack.name))
    for (const Name other : enchantment->incompatible)
      if (present.contains(other)) return {"incompatible", get_enchantment_description(other, present.at(other))};
  return {.primary = support.primary};
}

}  // namespace tarnwick::kyr_enchanting
