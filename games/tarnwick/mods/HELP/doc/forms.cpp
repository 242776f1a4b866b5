// forms.cpp: the help as players browse it, in three tabs: the categories, the entries of one,
// and the page of an entry.
#include "doc/parts.h"

namespace tarnwick::doc {
namespace {

constexpr double WIDTH = FORMSPEC::WIDTH, HEIGHT = FORMSPEC::HEIGHT;
// That is 4 columns of 9 rows, so up to 36 categories get buttons.
constexpr int button_rows = 9, most_buttons = 4 * button_rows;  // more categories are listed instead
constexpr const char *not_viewed = "#00FFFF", *viewed_color = "#FFFFFF", *hidden_color = "#999999",
                     *error_color = "#FF0000", *nameless_viewed = "#FF4444";
constexpr const char *main_form = "doc:main", *category_form = "doc:category", *entry_form = "doc:entry";
// The category's id follows this prefix in the button's name, and press_main cuts it off again.
constexpr std::string_view category_button = "doc_button_category_";

// Escapes the text itself, so callers pass it plain; escaping it before would show the signs of
// the escape.
std::string label(double x, double y, std::string_view text) {
  return cat("label[", x, ",", y, ";", form_escape(text), "]");
}
std::string button(double x, double y, double w, const char* name, Text caption) {
  return cat("button[", x, ",", y, ";", w, ",1;", name, ";", form_escape(caption), "]");
}
std::string to_categories(double y) { return button(0, y, 3, "doc_button_goto_main", S("Go to category list")); }

// An entry without a name is shown with its id, so that it can still be found and told apart.
std::string title_of(const Entry& entry, Name id) {
  return entry.name.empty() ? S("Nameless entry (@1)", id) : entry.name.str();
}

// The head that all three forms share. Tabs count from one, and a click on one comes back in the
// field doc_header as "1", "2" or "3", which process_form reads.
std::string formspec_core(int tab = 1) {
  return cat("size[", WIDTH, ",", HEIGHT, "]tabheader[0,0;doc_header;", form_escape(S("Category list")), ",",
      form_escape(S("Entry list")), ",", form_escape(S("Entry")), ";", tab, ";false;false]");
}

// Draws one of three things: only a greeting if there are no categories, a grid of buttons for up
// to most_buttons of them, or a text list for more.
std::string formspec_main(const PlayerRecord& player) {
  const int count = get_category_count();
  std::string greeting = S("This is the help.").str();
  if (count) greeting += "\n" + S("Please select a category you wish to learn more about:").str();
  std::string text = cat("textarea[0.35,0;", WIDTH, ",1;;;", form_escape(greeting), "]");
  if (!count) return text;
  const auto checkbox = [&](double x, double y) {
    return cat("checkbox[", x, ",", y, ";doc_setting_notify_on_reveal;",
        form_escape(S("Play notification sound when new help is available")), ";",
        player.stored_data.notify_on_reveal == true, "]");
  };
  if (count > most_buttons) {
    std::vector<std::string> names;
    // Ids without a category are listed too, under their bare id. Skipping them would shift the
    // lines, and both order_position and press_main take line n to be place n of category_order.
    for (const Name id : category_order()) {
      const CategoryRecord* category = find_category(id);
      names.push_back(form_escape(category ? category->def.name : Text(id)));
    }
    const CategoryRecord* selected = player.category ? find_category(*player.category) : nullptr;
    return text +
           cat("text_list[0,1;", WIDTH - 0.2, ",", HEIGHT - 2, ";doc_mainlist;", join(names, ","),
               selected ? cat(";", selected->order_position) : "", "]",
               button(0, HEIGHT - 1, 3, "doc_button_goto_category", S("Show category")), checkbox(3.5, HEIGHT - 1));
  }
  // The integer division rounds the number of columns up: 10 categories give (10 + 8) / 9 = 2
  // columns, each 7.5 wide.
  const double width = WIDTH / ((count + button_rows - 1) / button_rows);
  int at = 0;
  for (const Name id : category_order()) {
    const CategoryRecord* category = find_category(id);
    if (!category) continue;
    const std::string name = cat(category_button, id);
    // Fills column by column. Button 10, counted from 0, goes into column 10 / 9 = 1 and, below
    // the greeting, row 10 % 9 + 1 = 2. The first division must stay one of integers.
    text += button(at / button_rows * width, at % button_rows + 1, width, name.c_str(), category->def.name);
    if (!category->def.description.empty())
      text += cat("tooltip[", name, ";", form_escape(category->def.description), "]");
    // Counts only the buttons drawn, so an id in the order without a category leaves no gap.
    ++at;
  }
  return text + checkbox(0, HEIGHT - 0.5);
}

// Compares the titles as plain text, so that marks for colour or translation don't decide the
// order. Only the title is compared: entries with the same title come in no particular order.
std::vector<Name> ids_by_title(const CategoryRecord& category) {
  std::vector<std::pair<std::string, Name>> titles;
  for (const auto& [id, entry] : category.entries) titles.emplace_back(plain_text(entry.name), id);
  std::ranges::sort(titles, {}, &std::pair<std::string, Name>::first);
  std::vector<Name> ids;
  for (const auto& [_, id] : titles) ids.push_back(id);
  return ids;
}

// Entries that the category doesn't tell apart stay in the order of their titles.
std::vector<Name> get_sorted_entry_names(const CategoryRecord& category) {
  const SortingData& data = category.def.sorting_data;
  std::vector<Name> sorted;
  // These ids come from the category's definition and may name entries that don't exist;
  // generate_entry_list leaves those out.
  if (category.def.sorting == Sorting::custom) sorted.assign(data.first.begin(), data.first.end());
  for (const Name id : ids_by_title(category)) {
    const SortedEntry entry{id, &category.entries.at(id)};
    // Without a reason to stand elsewhere, an entry goes to the end, behind those whose titles
    // come before its own.
    auto place = sorted.end();
    // Insertion sort: the entry is put before the first one that it goes before. If it goes before
    // none it stays last, which keeps equals in the order of their titles. Here sorted holds only
    // ids of the category itself, so at finds each of them.
    if (category.def.sorting == Sorting::function)
      place = std::ranges::find_if(sorted, [&](Name other) {
        return data.goes_before(entry, {other, &category.entries.at(other)});
      });
    else if (std::ranges::find(sorted, id) != sorted.end()) continue;
    sorted.insert(place, id);
  }
  return sorted;
}

// Returns the text made last time unless something has changed or another category was listed.
// Building it also fills entry_ids, where line n of the list is element n - 1; entry_at and the
// page buttons rely on that. The category must exist, as callers have checked.
const std::string& generate_entry_list(Name id, const std::string& name, PlayerRecord& player) {
  if (!player.entry_textlist_needs_updating && player.listed == id && player.category == id)
    return player.entry_textlist;
  const CategoryRecord& category = *find_category(id);
  player.entry_ids.clear();
  std::vector<std::string> lines;
  for (const Name entry_id : get_sorted_entry_names(category)) {
    const auto entry = category.entries.find(entry_id);
    // Only entries that the player may read get a line. Ids in a custom order that belong to no
    // entry fall out here too.
    if (entry == category.entries.end() || !entry_revealed(name, id, entry_id)) continue;
    player.entry_ids.push_back(entry_id);
    const bool viewed = entry_viewed(name, id, entry_id), nameless = entry->second.name.empty();
    lines.push_back(
        color_escape(
            nameless ? (viewed ? nameless_viewed : error_color)
            : viewed ? viewed_color
                     : not_viewed) +
        form_escape(title_of(entry->second, entry_id)));
  }
  player.entry_textlist = cat("text_list[0,1;", WIDTH - 0.2, ",", HEIGHT - 2, ";doc_catlist;", join(lines, ","),
      player.catsel ? cat(";", player.catsel) : "", "]");
  player.listed = id;
  player.entry_textlist_needs_updating = false;
  return player.entry_textlist;
}

std::string no_category() {
  return label(0, 0, S("Help > (No Category)")) +
         label(0, 0.5, S("You haven't chosen a category yet. Please choose one in the category list first.")) +
         to_categories(1);
}

// For a player with a record only, since the optionals are dereferenced. With 4 entries, none
// viewed and 2 hidden, 4 - 0 - 2 = 2 are new.
std::string counts(Name id, const std::string& name) {
  const int total = get_entry_count(id), viewed = *get_viewed_count(name, id), hidden = *get_hidden_count(name, id),
            fresh = total - viewed - hidden;
  std::string text = S("Number of entries: @1", total) + "\n";
  if (viewed >= total) return text + S("All entries read.").str();
  text += colored(not_viewed, S("New entries: @1", fresh));
  return hidden > 0 ? text + "\n" + colored(hidden_color, S("Hidden entries: @1", hidden)) : text;
}

// Deals with the cases that have no list first: no category chosen or known, a category without
// entries, and one whose entries are all still hidden from this player.
std::string formspec_category(std::optional<Name> id, const std::string& name, PlayerRecord& player) {
  const CategoryRecord* category = id ? find_category(*id) : nullptr;
  if (!category) return no_category();
  const std::string heading = label(0, 0, S("Help > @1", category->def.name));
  if (!category->entry_count) return heading + label(0, 0.5, S("This category is empty.")) + to_categories(1.5);
  if (!*get_revealed_count(name, *id))
    return heading +
           label(0, 0.5,
               cat(S("Currently all entries in this category are hidden from you."), "\n",
                   S("Unlock new entries by progressing in the game."))) +
           to_categories(1.5);
  return heading + label(0, 0.5, S("This category has the following entries:")) +
         generate_entry_list(*id, name, player) + button(0, HEIGHT - 1, 3, "doc_button_goto_entry", S("Show entry")) +
         label(WIDTH - 4, HEIGHT - 1, counts(*id, name));
}

std::string formspec_entry_navigation() {
  const auto turn = [](double x, const char* name, const char* caption, Text tip) {
    return cat(
        "button[", x, ",", HEIGHT - 0.5, ";1,1;", name, ";", caption, "]tooltip[", name, ";", form_escape(tip), "]");
  };
  return turn(WIDTH - 2, "doc_button_goto_prev", "<", S("Show previous entry")) +
         turn(WIDTH - 1, "doc_button_goto_next", ">", S("Show next entry"));
}

// Doesn't ask whether the player may read the entry: show_entry has asked before, and the list
// offers revealed entries only.
std::string formspec_entry(std::optional<Name> id, std::optional<Name> entry_id, const std::string& name) {
  const CategoryRecord* category = id ? find_category(*id) : nullptr;
  if (!category) return no_category();
  // Past the end stands both for no entry chosen and for an id that the category doesn't have, so
  // one check covers the two.
  const auto entry = entry_id ? category->entries.find(*entry_id) : category->entries.end();
  if (entry == category->entries.end()) {
    const std::string heading = label(0, 0, S("Help > @1 > (No Entry)", category->def.name));
    if (!category->entry_count)
      return heading + label(0, 0.5, S("This category does not have any entries.")) + to_categories(1.5);
    return heading + label(0, 0.5, S("You haven't chosen an entry yet. Please choose one in the entry list first.")) +
           button(0, 1.5, 3, "doc_button_goto_category", S("Go to entry list"));
  }
  return "style_type[textarea;textcolor=#FFFFFF]" +
         label(0, 0, S("Help > @1 > @2", category->def.name, title_of(entry->second, entry->first))) +
         category->def.build_formspec(entry->second.data, name) + formspec_entry_navigation();
}

// These forms have names of their own, which process_form doesn't take, so their button changes
// nothing in the player's record.
void show_error(const std::string& name, const char* form, std::string_view message) {
  show_form(find_player(name), form,
      cat("size[8,6]textarea[0.25,0;8,6;;", form_escape(message), ";]exit_button[3,5;2,1;okay;", form_escape(S("OK")),
          "]"));
}
// True means that the error has been shown and the caller must stop, or its own form would take
// the error's place.
bool refuse_without_categories(const std::string& name) {
  if (get_category_count()) return false;
  show_error(name, "doc:error_no_categories",
      cat(colored(error_color, S("Error: No help available.")), "\n\n",
          S("No categories have been registered, but they are required to provide help."), "\n",
          S("The help core doesn't come with help contents on its own, it needs additional help mods to add help "
            "content. Please make sure such mods are enabled on for this world, and try again."),
          "\n\n", S("Recommended mods: doc_basics, doc_items, doc_identifier.")));
  return true;
}

void show_main(const std::string& name, PlayerRecord& player) {
  show_form(find_player(name), main_form, formspec_core(1) + formspec_main(player));
}
void show_list(const std::string& name, PlayerRecord& player) {
  show_form(find_player(name), category_form, formspec_core(2) + formspec_category(player.category, name, player));
}
void show_page(const std::string& name, std::optional<Name> category, std::optional<Name> entry) {
  show_form(find_player(name), entry_form, formspec_core(3) + formspec_entry(category, entry, name));
}
// At its first pictures.
void open_page(const std::string& name, PlayerRecord& player, std::optional<Name> entry) {
  // Set before the page is drawn, so that an entry doesn't open at the pictures where the last one
  // was left.
  player.galidx = 1;
  show_page(name, player.category, entry);
  // Does nothing if the category no longer has such an entry.
  if (player.category && entry) mark_entry_as_viewed(name, *player.category, *entry);
}

// The kept list has the chosen line marked in it, so it must be made anew when the choice is
// dropped.
void deselect_entry(PlayerRecord& player) {
  player.catsel = 0;
  player.entry.reset();
  player.entry_textlist_needs_updating = true;
}
void select_category(PlayerRecord& player, Name id) {
  // The entry and its line belong to the category shown until now and mean nothing in another.
  deselect_entry(player);
  player.category = id;
}
// Turns a line of the list, counted from one, into its entry. The number may come straight from a
// form, so 0 and anything beyond the last line give nothing.
std::optional<Name> entry_at(const PlayerRecord& player, int place) {
  return place >= 1 && place <= static_cast<int>(player.entry_ids.size())
             ? std::optional(player.entry_ids[place - 1])
             : std::nullopt;
}

void press_main(const std::string& name, PlayerRecord& player, const FormFields& fields) {
  for (const auto& [field, _] : fields.all) {
    if (!field.starts_with(category_button)) continue;
    const Name id = field.substr(category_button.size());
    // An id that no category has is passed over, and the selection stays as it was.
    if (!find_category(id)) continue;
    select_category(player, id);
    show_list(name, player);
  }
  if (fields.has("doc_mainlist")) {
    const FormEvent event = form_event(fields["doc_mainlist"]);
    const std::vector<Name>& order = category_order();
    // The index is what the form sent, so it is checked before it is used. Lines count from one,
    // the vector from zero.
    if (event.index >= 1 && event.index <= static_cast<int>(order.size()) &&
        (event.kind == FormEvent::changed || event.kind == FormEvent::double_click)) {
      select_category(player, order[event.index - 1]);
      // A single click only selects the category; a double click opens its list as well.
      if (event.kind == FormEvent::double_click) show_list(name, player);
    }
  }
  if (fields.has("doc_button_goto_category")) {
    // Only the entry is dropped. The category chosen in the list above stays, and show_list shows
    // it.
    deselect_entry(player);
    show_list(name, player);
  }
  if (fields.has("doc_setting_notify_on_reveal")) {
    player.stored_data.notify_on_reveal = fields["doc_setting_notify_on_reveal"] == "true";
    // Without this the handler for regular saving wouldn't see the change.
    player.has_news = true;
  }
}

void press_category(const std::string& name, PlayerRecord& player, const FormFields& fields) {
  // With no line chosen, catsel is 0 and entry_at gives nothing; the page then says that no entry
  // is chosen.
  if (fields.has("doc_button_goto_entry") && player.category) open_page(name, player, entry_at(player, player.catsel));
  if (fields.has("doc_button_goto_main")) show_main(name, player);
  if (!fields.has("doc_catlist")) return;
  const FormEvent event = form_event(fields["doc_catlist"]);
  const std::optional<Name> entry = entry_at(player, event.index);
  const bool opens = event.kind == FormEvent::double_click;
  // A line that doesn't exist, such as 999 in a list of two, leaves the earlier choice untouched,
  // as does an event that is neither a change nor a double click.
  if (!entry || (event.kind != FormEvent::changed && !opens)) return;
  player.catsel = event.index;
  player.entry = entry;
  // The list is kept as text with its marked line, so a new choice means making it anew.
  player.entry_textlist_needs_updating = true;
  if (opens && player.category) open_page(name, player, entry);
}

void turn_page(const std::string& name, PlayerRecord& player, int by) {
  const auto entry = player.catsel && player.category ? entry_at(player, player.catsel + by) : std::nullopt;
  if (!entry) return;
  player.catsel += by;
  player.entry = entry;
  open_page(name, player, entry);
}

void press_entry(const std::string& name, PlayerRecord& player, const FormFields& fields) {
  // One button is dealt with per form, the first found in this order.
  if (fields.has("doc_button_goto_main")) return show_main(name, player);
  if (fields.has("doc_button_goto_category")) return show_list(name, player);
  if (fields.has("doc_button_goto_next")) return turn_page(name, player, 1);
  if (fields.has("doc_button_goto_prev")) return turn_page(name, player, -1);
  if (fields.has("doc_button_gallery_prev")) {
    // Going back takes a whole step of galrows, and only if that leaves galidx at 1 or above: with
    // a step of 3, from 4 to 1, but not from 1.
    if (player.galidx > player.galrows) player.galidx -= player.galrows;
  } else if (fields.has("doc_button_gallery_next")) {
    // Goes on only if there is something at the new place. With galrows 3 and maxgalidx 4, it goes
    // from 1 to 4 and then stays, as 7 is too far.
    if (player.galidx + player.galrows <= player.maxgalidx) player.galidx += player.galrows;
  } else {
    // Other fields don't cause the page to be sent again.
    return;
  }
  // Not open_page, which would set galidx back to 1 and undo the step.
  show_page(name, player.category, player.entry);
}

// Returns false for forms that aren't one of the three and for players without a record, and true
// once a form was dealt with here.
bool process_form(Player by, const std::string& form, const FormFields& fields) {
  const std::string& name = by.name();
  PlayerRecord* player = record_of(name);
  if (!player || (form != main_form && form != category_form && form != entry_form)) return false;
  // A click on a tab is dealt with alone; other fields that come with it are ignored.
  if (fields.has("doc_header")) {
    const std::string& tab = fields["doc_header"];
    if (tab == "1") show_main(name, *player);
    else if (tab == "2") show_list(name, *player);
    else if (tab == "3") open_page(name, *player, player->entry);
  } else {
    if (form == main_form) press_main(name, *player, fields);
    if (form == category_form) press_category(name, *player, fields);
    if (form == entry_form) press_entry(name, *player, fields);
  }
  return true;
}

}  // namespace

void load_forms() {
  on_form.add(process_form);
  register_command("helpform",
      {
          .description = S("Open a window providing help entries about the game engine and more"),
          .run =
              [](const std::string& caller) {
                show_doc(caller);
                return CommandAnswer();
              },
      });
  register_privilege("help_reveal",
      {
          .description = S("Allows you to reveal all hidden help entries with /help_reveal"),
          .for_single_player = false,
      });
  register_command("help_reveal",
      {
          .description = S("Reveal all hidden help entries to you"),
          .privileges = {"help_reveal"},
          .run =
              [](const std::string& caller) {
                // The player is told of the result in there, so the command itself has nothing to
                // answer.
                mark_all_entries_as_revealed(caller);
                return CommandAnswer();
              },
      });
}

void show_doc(const std::string& name) {
  PlayerRecord* player = record_of(name);
  // The record is checked first, so a name without one is shown nothing, not even the error.
  if (player && !refuse_without_categories(name)) show_main(name, *player);
}

void show_category(const std::string& name, Name category) {
  PlayerRecord* player = record_of(name);
  if (!player || refuse_without_categories(name)) return;
  // The category isn't checked here. For an unknown one the list tab says that none is chosen.
  select_category(*player, category);
  show_list(name, *player);
}

// Opens an entry from outside the help, also by an alias, and leaves the record as if the player
// had picked it from the list, so that the buttons for the next and previous entry work from
// there.
void show_entry(const std::string& name, Name category, Name id, bool ignore_hidden) {
  PlayerRecord* player = record_of(name);
  if (!player || refuse_without_categories(name)) return;
  const auto entry = get_entry(category, id);
  // The player's selection is left as it was; the page shows the category, if there is one,
  // without an entry.
  if (!entry) return show_page(name, category, std::nullopt);
  // With ignore_hidden the entry opens even if it is still secret, and is revealed for good by the
  // marking below.
  if (!ignore_hidden && !entry_revealed(name, category, id))
    return show_error(name, "doc:error_hidden",
        cat(colored(error_color, S("Error: Access denied.")), "\n\n",
            S("Access to the requested entry has been denied; this entry is secret. You may unlock access by "
              "progressing in the game. Figure out on your own how to unlock this entry.")));
  // The real names, not the alias: entry_ids and the sets of what was viewed know only those.
  player->category = entry->category;
  player->entry = entry->id;
  // Must come before the list is made, as viewing a hidden entry reveals it and only revealed
  // entries get a line.
  mark_entry_as_viewed(name, entry->category, entry->id);
  player->entry_textlist_needs_updating = true;
  generate_entry_list(entry->category, name, *player);
  player->catsel = static_cast<int>(std::ranges::find(player->entry_ids, entry->id) - player->entry_ids.begin()) + 1;
  player->galidx = 1;
  show_page(name, player->category, player->entry);
}

}  // namespace tarnwick::doc
