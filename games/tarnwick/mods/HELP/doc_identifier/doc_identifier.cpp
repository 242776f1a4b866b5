// doc_identifier.cpp: the lookup tool opens the help about whatever is punched with it. It points at liquids or through
// them; using it changes that.
#include "doc/doc.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::doc {
namespace {

// Two items make up one tool. Solid is the one with the recipes and the help entry; using either
// on something without a right-click action of its own swaps it for the other.
constexpr Name solid = "doc_identifier:identifier_solid", liquid = "doc_identifier:identifier_liquid";

struct Documented {
  Name category, id;
};
struct State {
  // Keyed by entity name; the value is the category and id of the entry to open for that entity.
  std::map<Name, Documented> registered_objects;
};
PerGame<State> state;

// The text area and the button are placed from the height, so a longer message only needs a larger
// one: at 4 the button sits at 3.5, at the default 2 it sits at 1.5.
void show_message(const std::string& player, std::string_view message, double height = 2) {
  show_form(find_player(player), "doc_identifier:error_missing_item_info",
      cat("size[10,", height, "]textarea[0.5,0.2;10,", height - 0.2, ";;;", form_escape(message), "]exit_button[3.75,",
          height - 0.5, ";3,1;okay;", form_escape(S("OK")), "]"));
}

// An empty name means that not even an identifier is known; the message then ends after the
// general reasons.
void show_undefined(const std::string& player, const std::string& name = "") {
  std::string text = cat(S("Error: This node, item or object is undefined. This is always an error."), "\n",
      S("This can happen for the following reasons:"), "\n", S("• The mod which is required for it is not enabled"),
      "\n", S("• The author of the game or a mod has made a mistake"), "\n\n");
  // The part before the first colon is taken as the mod, so "try:thing" gives "try". A name
  // without a colon, or with one at the very start, names no mod and skips this sentence.
  if (const std::size_t colon = name.find(':'); colon != name.npos && colon > 0) {
    const std::string mod = name.substr(0, colon);
    text += has_module(mod) ? S("It appears to originate from the mod “@1”, which is enabled.", mod)
                            : S("It appears to originate from the mod “@1”, which is not enabled!", mod);
    text += "\n";
  }
  if (!name.empty()) text += S("Its identifier is “@1”.", name);
  show_message(player, text, 4);
}

// The checks go from the least known to the best known: a node without a definition, then
// "ignore", which stands for a place that isn't loaded, and only then the search for an entry.
void identify_node(const std::string& player, Pos pos) {
  const Name node = get_node(pos).name;
  if (!find_item(node)) return show_undefined(player, node.str());
  if (node == "ignore")
    return show_message(player,
        S("This block cannot be identified because the world has not materialized at this "
          "point yet. Try again in a few seconds."));
  if (entry_exists("nodes", node)) return show_entry(player, "nodes", node, true);
  show_message(player, S("No help entry for this block could be found."));
}

// Here the entry is looked for before the definition, unlike in identify_node. The first category
// that has the item wins, and "unknown" is reported as undefined even if it has a definition.
void identify_item(const std::string& player, Name item) {
  for (const Name category : {"nodes", "tools", "craftitems"})
    if (entry_exists(category, item)) return show_entry(player, category, item, true);
  if (!find_item(item) || item == "unknown") return show_undefined(player, item.str());
  show_message(player, S("No help entry for this item could be found."));
}

// Players and the two built-in entities are dealt with first, since they stand for something else
// than their own entity name: a dropped item is looked up as the item it carries, a falling node
// as its block.
void identify_object(const std::string& player, Object object) {
  if (object.is_player()) return show_message(player, S("This is a player."));
  const Name name = object.entity_name();
  if (name.empty()) return show_undefined(player);
  if (name == "__builtin:item") {
    // The field may be missing; an empty string is then read in its place and the name of that
    // stack is looked up.
    const std::string* item = object[item_entity::itemstring];
    return identify_item(player, ItemStack::read(item ? *item : "").name);
  }
  if (name == "__builtin:falling_node") {
    const Node* node = object[falling_entity::node];
    // If the node is missing or has no entry, no form opens at all.
    if (node && entry_exists("nodes", node->name)) show_entry(player, "nodes", node->name, true);
    return;
  }
  // A registered entity is handled before its definition is checked. An entry in "mobs" under the
  // entity's own name goes before the one it was registered with.
  if (const auto documented = state->registered_objects.find(name); documented != state->registered_objects.end()) {
    if (entry_exists("mobs", name)) return show_entry(player, "mobs", name, true);
    return show_entry(player, documented->second.category, documented->second.id, true);
  }
  if (!find_entity_def(name)) return show_undefined(player, name.str());
  show_message(player, S("No help entry for this object could be found."));
}

// Pointing at nothing matches neither kind, so no form opens. The stack is handed back as it came,
// so the tool is neither used up nor worn.
Answer identify(ItemStack& stack, Object user, const Pointed& pointed) {
  if (pointed.kind == Pointed::node) identify_node(user.name(), pointed.under);
  if (pointed.kind == Pointed::object) identify_object(user.name(), pointed.target());
  return stack;
}

// Chests, doors and the like are used as with any other item.
Answer become(Name other, ItemStack& stack, Object user, const Pointed& pointed) {
  // The thing pointed at has the first say: if it answers the click, that answer is returned and
  // the tool keeps its mode. Without this, opening a door would also switch the tool.
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, user, pointed)) return clicked;
  stack.rename(other);
  return stack;
}
// The handler of the solid tool, which turns it into the liquid one. solid_mode does the reverse;
// both exist because a handler has no parameter for the target name.
Answer liquid_mode(ItemStack& stack, Object user, const Pointed& pointed) {
  return become(liquid, stack, user, pointed);
}
Answer solid_mode(ItemStack& stack, Object user, const Pointed& pointed) { return become(solid, stack, user, pointed); }

// Both tools are registered from one definition, which is changed in between. What isn't set
// again, such as the range, the description and on_use, is the same for both.
void load() {
  ItemDef tool{
      .description = S("Lookup Tool"),
      .inventory_image = "doc_identifier_identifier.png",
      .wield_image = "doc_identifier_identifier.png",
      .range = 10,
      .on_place = liquid_mode,
      .on_secondary_use = liquid_mode,
      .on_use = identify,
      .fields = {_tt_help(S("Show help for pointed thing")), _doc_items_hidden(false),
          _doc_items_longdesc(S(
              "This useful little helper can be used to quickly learn more about one's closer "
              "environment. It identifies and analyzes blocks, items and other things and it shows "
              "extensive information about the thing on which it is used.")),
          _doc_items_usagehelp(S(
              "Punch any block, item or other thing that you wish to learn more about. This will open up the "
              "appropriate help entry. The tool comes in two modes which are changed by using. In liquid mode, this "
              "tool points to liquids as well while in solid mode this is not the case."))},
  };
  register_tool(solid, tool);

  // Only the solid tool is meant to be found in the creative inventory and the craft guide, as the
  // liquid one is reached by using it.
  tool.groups = {{"not_in_creative_inventory", 1}, {"not_in_craft_guide", 1}, {"disable_repair", 1}};
  tool.inventory_image = tool.wield_image = "doc_identifier_identifier_liquid.png";
  tool.liquids_pointable = true;
  tool.on_place = tool.on_secondary_use = solid_mode;
  // This replaces the whole list of fields, so the tooltip and the help texts of the solid tool
  // don't carry over, and no second entry is made.
  tool.fields = {_doc_items_create_entry(false)};
  register_tool(liquid, tool);

  register_alias("doc_identifier:identifier", solid);
  // The liquid tool has no entry of its own; with the alias its name leads to the page of the
  // solid one.
  add_entry_alias("tools", solid, "tools", liquid);

  constexpr Name stick = "group:stick";
  register_shaped(solid, {{stick, stick}, {"", stick}, {stick, ""}});
  register_shaped(solid, {{"kyr_core:glass"}, {stick}});
}

const Module module{"doc_identifier", {.needs = {"doc"}}, load};

}  // namespace

// Registering the same entity again replaces the earlier entry. Whether the entry exists isn't
// checked here.
void sub::identifier::register_object(Name entity, Name category, Name id) {
  state->registered_objects[entity] = {category, id};
}

}  // namespace tarnwick::doc
