// inventory.cpp: the pages on which creative players find every item, and the slot that takes what they don't want.
#include "br_pages/br_pages.h"
#include "creative/parts.h"

namespace brenmoor::creative {
namespace {

// no_match is also a limit: a text that is 999 or more characters longer than the filter counts as
// not found.
constexpr int columns = 8, rows = 4, on_page = columns * rows, no_match = 999;

// The caches are keyed by the address of a table, and the tabs point to the four tables here, so
// these must not move while the game runs.
struct State {
  std::map<std::string, Record> records;
  std::map<const std::vector<Name>*, std::vector<Name>> caches;  // what of a table may be shown
  std::vector<Name> all, nodes, tools, craftitems;
  std::string formspec_add;
};
PerGame<State> state;

std::string list_of(const std::string& player) { return cat("creative_", player); }

// Nothing can be moved within this list or put into it. Taking is judged by who takes at that
// moment, so a revoked privilege works at once though the list remains.
void make_list(const std::string& name) {
  create_detached(list_of(name),
      {
          .allow_move = [](Inventory&, Name, int, Name, int, int, Player) { return 0; },
          .allow_put = [](Inventory&, Name, int, const ItemStack&, Player) { return 0; },
          .allow_take = [](Inventory&, Name, int, const ItemStack&,
                            Player taker) { return is_creative(taker.name()) ? unlimited : 0; },
          .on_take =
              [name](Inventory&, Name, int, const ItemStack& stack) {
                if (!stack.empty()) log_action(name, " takes ", stack.name, " from creative inventory");
              },
      },
      name);
}

// The blank record has no old_filter and no old_content, so the next update_creative_inventory is
// sure to fill the new list.
Record& new_record(const std::string& name) {
  make_list(name);
  return state->records[name] = {};
}

// Which of the three smaller tables an item belongs to: a group counts before the way in which it was registered.
std::vector<Name>* table_of(const ItemDef& def) {
  // An item registered as a node but with the group craftitem is not kindless and goes to
  // craftitems. With several of these groups, node wins over tool and tool over craftitem.
  const bool kindless = !def.groups.has("node") && !def.groups.has("tool") && !def.groups.has("craftitem");
  const auto is = [&](Name group, ItemKind kind) { return def.groups.has(group) || (kindless && def.kind == kind); };
  if (is("node", ItemKind::node)) return &state->nodes;
  if (is("tool", ItemKind::tool)) return &state->tools;
  if (is("craftitem", ItemKind::craftitem)) return &state->craftitems;
  return nullptr;
}

// Has to run once, after the last item is registered and before a page is first shown, because
// cache_of doesn't look at a table again.
void sort_items() {
  for (const ItemDef* def : all_items()) {
    state->all.push_back(def->name);
    if (std::vector<Name>* table = table_of(*def)) table->push_back(def->name);
  }
}

// Sifts a table at the first call and returns the same result from then on. Entries of a std::map
// stay in place, so the reference holds while other tables are added.
const std::vector<Name>& cache_of(const std::vector<Name>& items) {
  const auto [found, is_new] = state->caches.try_emplace(&items);
  if (is_new)
    for (const Name name : items)
      if (const ItemDef& def = item_def(name); def.groups["not_in_creative_inventory"] != 1 && !def.description.empty())
        found->second.push_back(name);
  return found->second;
}

// The smaller, the closer.
int match(const std::string& text, const std::string& filter) {
  // Anything matches an empty filter equally well. Otherwise the value is the number of surplus
  // characters: for "stone", "Stone" gives 0 and "Cobblestone" 11 - 5 = 6. Only the text is put in
  // lower case, so the filter must be already.
  if (filter.empty()) return 0;
  return contains(lower(text), filter) ? static_cast<int>(text.size() - filter.size()) : no_match;
}
// The best of three values counts: the plain description, its translation and the item name. Only
// the first line of a description is searched, so notes below it find nothing.
int match(const ItemDef& def, const std::string& filter, const std::string& language) {
  const auto first_line = [](const std::string& text) { return text.substr(0, text.find('\n')); };
  const int plain = match(first_line(plain_text(def.description)), filter);
  if (plain == 0) return 0;
  const int foreign = language.empty() ? plain : match(first_line(translate(def.description, language)), filter);
  return std::min({plain, foreign, match(def.name.str(), filter)});
}

// A page

std::string button(const char* name, double x, const Text& tip) {
  // One name yields the icon, the field and the tooltip: "next" sends the field creative_next,
  // which answer looks for.
  return cat("image_button[", x, ",4.1;0.8,0.8;creative_", name, "_icon.png;creative_", name, ";]tooltip[creative_",
      name, ";", form_escape(tip), "]");
}

std::string page_form(Player player, br_pages::Context& context, const std::vector<Name>& items) {
  const std::string& name = player.name();
  // Must come first: it creates the record and the list if there are none, and it sets the size
  // from which the pages are counted.
  update_creative_inventory(name, items);
  const Record& record = state->records[name];
  const std::string list = cat("detached:", form_escape(list_of(name)), ";main");
  // With 65 items and start_i 64 this gives page 64 / 32 + 1 = 3 of (65 + 31) / 32 = 3.
  const int page = record.start_i / on_page + 1, pages = std::max(1, (record.size + on_page - 1) / on_page);
  std::string text;
  if (record.size == 0) text = cat("label[3,2;", form_escape(S("No items to show.")), "]");
  text += cat("field[0.1,4.1;2.2,0.8;creative_filter;;", form_escape(record.filter), "]",
      "field_close_on_enter[creative_filter;false]field_enter_after_edit[creative_filter;true]");
  text +=
      button("search", 2.4, S("Search")) + button("clear", 3.2, S("Reset")) + button("prev", 4.1, S("Previous page"));
  text += cat("label[5,4.3;", page, " / ", pages, "]") + button("next", 6.1, S("Next page"));
  // The order of the list rings decides where a shift-click sends a stack: from the main list to
  // the trash, from the store to the main list.
  text += cat("image[7,4.1;0.8,0.8;creative_trash_icon.png]list[detached:trash;main;7,4.1;1,1;]", "list[", list,
      ";0,0;", columns, ",", rows, ";", record.start_i, "]",
      "listring[current_player;main]listring[detached:trash;main]listring[current_player;main]listring[", list, "]",
      state->formspec_add, br_pages::close_button);
  return br_pages::make_formspec(player, context, text, true, {});
}

// Only the first field that fits is acted on. A search is tested before quitting, so it counts
// even if the form closes with it. A new filter or a reset goes back to the first item, since the
// old start may lie beyond the shorter list.
void answer(Player player, const FormFields& fields) {
  Record& record = state->records[player.name()];
  if (fields.has("creative_clear")) {
    record.start_i = 0;
    record.filter.clear();
  } else if ((fields.has("creative_search") || fields.enter() == "creative_filter") && fields.has("creative_filter")) {
    record.start_i = 0;
    record.filter = br_pages::search_text(fields["creative_filter"]);
  } else if (fields.quit()) {
    return;
  } else if (fields.has("creative_prev")) {
    record.start_i -= on_page;
    // Before the first page comes the last: for 65 items 64 / 32 * 32 = 64. With no items the
    // division rounds towards zero and start_i stays 0.
    if (record.start_i < 0) record.start_i = std::max(0, (record.size - 1) / on_page * on_page);
  } else if (fields.has("creative_next")) {
    record.start_i += on_page;
    if (record.start_i >= record.size) record.start_i = 0;
  }
  // Builds the form again through page_form, which also refills the list if the filter has
  // changed.
  br_pages::set_player_inventory_formspec(player, nullptr);
}

}  // namespace

Record& init_creative_inventory(Player player) { return new_record(player.name()); }

void update_creative_inventory(const std::string& name, const std::vector<Name>& items) {
  const auto found = state->records.find(name);
  const Player player = find_player(name);
  Record& record = found == state->records.end() ? new_record(name) : found->second;
  // Turning a page changes neither filter nor table, so the list is left as it is and only start_i
  // moves in the form.
  if (record.old_filter == record.filter && record.old_content == &items) return;
  record.old_filter = record.filter;
  record.old_content = &items;

  // The player may be offline; then only plain descriptions and names are searched.
  const std::string language = player ? player.language() : "";
  std::vector<std::pair<std::string, Name>> shown;
  for (const Name item : cache_of(items)) {
    const int value = match(item_def(item), record.filter, language);
    // The value leads the sort key as text, so 6 is written 06 to come before 12. Equal values are
    // ordered by item name.
    if (value < no_match) shown.emplace_back(cat(value < 10 ? "0" : "", value, item), item);
  }
  std::ranges::sort(shown, {}, &std::pair<std::string, Name>::first);
  std::vector<ItemStack> stacks;
  for (const auto& [_, item] : shown) stacks.emplace_back(item);
  record.size = static_cast<int>(stacks.size());
  Inventory* list = find_detached(list_of(name));
  list->set_size("main", 0);
  list->set_list("main", std::move(stacks));
}

// Only the address of items is kept, so a table may still be empty now and be filled later.
void register_tab(const std::string& name, Text title, const std::vector<Name>& items) {
  br_pages::register_page(cat("creative:", name),
      {
          .title = form_escape(title),
          .get = [items = &items](
                     Player player, br_pages::Context& context) { return page_form(player, context, *items); },
          .is_in_nav = [](Player player) { return is_creative(player.name()); },
          .on_enter =
              [](Player player) {
                // Uses find, because [] would add a record without a list, and
                // update_creative_inventory makes a list only where the record is missing.
                if (const auto record = state->records.find(player.name()); record != state->records.end())
                  record->second.start_i = 0;
              },
          .on_player_receive_fields =
              [](Player player, br_pages::Context&, const FormFields& fields) { answer(player, fields); },
      });
}

std::string& formspec_add() { return state->formspec_add; }

void load_inventory() {
  // Whatever lands in the slot is deleted at once, so one slot can serve all players.
  create_detached("trash",
      {
          .on_put = [](Inventory& trash, Name list, int slot) { trash.set(list, slot, {}); },
      })
      .set_size("main", 1);
  // The tabs below are registered while their tables are empty; sort_items fills them when the
  // other mods have added their items.
  on_mods_loaded.add(sort_items);
  register_tab("all", S("All"), state->all);
  register_tab("nodes", S("Nodes"), state->nodes);
  register_tab("tools", S("Tools"), state->tools);
  register_tab("craftitems", S("Items"), state->craftitems);
  br_pages::get_homepage_name.wrap([](auto previous, Player player) {
    return is_creative(player.name()) ? std::string("creative:all") : previous(player);
  });
}

}  // namespace brenmoor::creative
