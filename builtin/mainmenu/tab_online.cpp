// "Join Game": find a server and join it.
#include <algorithm>
#include "builtin/mainmenu/game_theme.h"
#include "builtin/mainmenu/mainmenu.h"
#include "engine/base/per_game.h"
#include "engine/base/settings.h"
#include "engine/server/joining.h"

namespace mainmenu {
namespace {

using Servers = std::vector<server_entry>;

// A name match beats a description match that stands less than 50 places before it in the list.
// See search_server_list for the sum.
constexpr int points_for_name = 50;
constexpr std::size_t clients_in_tooltip = 5;

struct OnlineTab {
  std::string search_for;
  // table_form fills this anew at each drawing with copies of the entries, so a click is looked up
  // in what was drawn, even if the lists have changed since.
  std::map<int, server_entry> lookup;  // by the row in which it is drawn; headings have none
};
PerGame<OnlineTab> online_tab;

// Null for a heading or a row that isn't there. The pointer leads into the lookup and dies when
// table_form next clears it, so what must outlive a redraw has to be copied.
const server_entry* entry_in(int row) {
  const auto found = online_tab->lookup.find(row);
  return found == online_tab->lookup.end() ? nullptr : &found->second;
}

// The settings name the chosen server.
bool is_selected(const server_entry& entry) {
  return entry.is_at(settings().text("address"), read_whole(settings().text("remote_port")).value_or(0));
}

// Searches the whole public list first, then the favourites, so a server that is in both is
// described by the public list. A running search has no influence here. Null if the settings name
// no listed server, as with an address typed by hand.
const server_entry* find_selected_server() {
  for (const Servers* servers : {&*serverlistmgr::servers(), &serverlistmgr::get_favorites()})
    if (const auto found = std::ranges::find_if(*servers, is_selected); found != servers->end()) return &*found;
  return nullptr;
}
// Null forgets the choice together with its description.
void set_selected_server(const server_entry* entry) {
  if (!entry) {
    settings().remove("address");
    settings().remove("remote_port");
    start_request().server_description.clear();
    return;
  }
  start_request().server_description = entry->description;
  // The description is already taken over at this point: an entry without an address can still
  // show its text as a hint, while the server chosen before stays in the settings.
  if (entry->address.empty() || !entry->port) return;
  settings().set("address", entry->address);
  settings().set("remote_port", entry->port);
}

struct Sections {
  Servers favorites, public_, incompatible;
};
// Favourites that aren't in the list follow those that are, unless something is searched for.
Sections get_sorted_servers() {
  Sections sorted;
  // A copy, from which the loop strikes out what it meets in the list. What is left at the end are
  // the favourites that the list lacks.
  Servers favorites = serverlistmgr::get_favorites();
  const std::optional<Servers>& found = menudata().search_result;
  // Each entry is copied, since its flags are set and it is then moved away. The shared lists stay
  // as they are.
  for (server_entry entry : found ? *found : *serverlistmgr::servers()) {
    const auto favorite = std::ranges::find_if(serverlistmgr::get_favorites(), [&](const server_entry& f) {
      return f.is_at(entry.address, entry.port);
    });
    entry.is_favorite = favorite != serverlistmgr::get_favorites().end();
    entry.is_compatible = is_server_protocol_compat(entry.proto_min, entry.proto_max);
    std::erase_if(favorites, [&](const server_entry& f) { return f.is_at(entry.address, entry.port); });
    // Being a favourite counts for more than the protocol: an incompatible favourite is shown
    // under the favourites and not under the incompatible servers.
    Servers& others = entry.is_compatible ? sorted.public_ : sorted.incompatible;
    (entry.is_favorite ? sorted.favorites : others).push_back(std::move(entry));
  }
  if (!found) std::ranges::move(favorites, std::back_inserter(sorted.favorites));
  return sorted;
}

// Every keyword must be in the name, or every one in the description.
std::optional<Servers> search_server_list(const std::string& text) {
  const Servers& servers = *serverlistmgr::servers();
  const std::vector<std::string> keywords = split(replace_all(text, "\t", " "), " ");
  // No value means that there is no search and the whole list is shown, while an empty vector
  // means that nothing was found and the table stays empty. A list with a single entry is never
  // filtered.
  if (servers.size() < 2 || keywords.empty()) return {};
  // Only the server's words are lowered here, so the caller must pass a text that is already in
  // lower case.
  const auto holds_all = [&](const std::string& words) {
    return std::ranges::all_of(keywords, [&](const std::string& k) { return contains(lower(words), k); });
  };
  Servers found;
  for (std::size_t i = 0; i < servers.size(); ++i) {
    const bool by_name = holds_all(servers[i].name);
    if (!by_name && !holds_all(servers[i].description)) continue;
    found.push_back(servers[i]);
    // Earlier servers get more points. Of 4 servers, the first gets 3 for its description, while
    // the third gets 1 + 50 = 51 for its name and comes before it.
    found.back().points = static_cast<int>(servers.size() - 1 - i) + by_name * points_for_name;
  }
  // Points are equal only if a name match stands exactly 50 places after a description match. The
  // stable sort then keeps the order of the list.
  std::ranges::stable_sort(found, std::greater(), &server_entry::points);
  return found;
}

std::string picture(const char* file) { return defaulttexturedir() + file; }

// The text comes from the tab's state and not from the last input, so it is still there after a
// redraw. submit_join_game asks for these buttons by the same names.
std::string search_form() {
  return cat("field[0.25,0.25;7,0.75;search_for;;", form_escape(online_tab->search_for), "]",
      menu_button(7.3, 0.25, 0.75, {"search", picture("search.png"), "", S("Search").str()}),
      menu_button(8.1, 0.25, 0.75, {"clear", picture("clear.png"), "", S("Clear").str()}),
      menu_button(8.9, 0.25, 0.75, {"refresh", picture("refresh.png"), "", S("Refresh").str()}));
}

std::string columns_form() {
  // Numbers the pictures from 1 in the order given and keeps 0 for the blank one. The cells of the
  // table hold these numbers, so changing the order of the files changes what the rows show: in
  // the first column 5, 6 and 7 are the icons of the three headings.
  const auto icons = [](Text tooltip, std::initializer_list<const char*> files) {
    std::string column = cat("image,tooltip=", form_escape(tooltip), ",0=", form_escape(picture("blank.png")));
    int number = 0;
    for (const char* file : files) column += cat(",", ++number, "=", form_escape(picture(file)));
    return column;
  };
  return cat("table_columns[",
      icons(S("Ping"), {"server_ping_4.png", "server_ping_3.png", "server_ping_2.png", "server_ping_1.png",
                           "server_favorite.png", "server_public.png", "server_incompatible.png"}),
      ";color,span=1;text;color,span=1;text;", icons(S("Creative mode"), {"server_flags_creative.png"}), ";",
      icons(S("Damage / PvP"), {"server_flags_damage.png", "server_flags_pvp.png"}), ";color,span=1;text]");
}

std::string table_form() {
  const Sections sorted = get_sorted_servers();
  const struct {
    const Servers& servers;
    const char *icon, *color;
    Text caption;
  } sections[] = {
      {sorted.favorites, "5", "#ffff00", S("Favorites")},
      {sorted.public_, "6", "#4bdd42", S("Public Servers")},
      {sorted.incompatible, "7", grey, S("Incompatible Servers")},
  };
  online_tab->lookup.clear();
  std::vector<std::string> rows;
  int selected = 0;
  for (const auto& section : sections) {
    if (section.servers.empty()) continue;
    // A heading must fill all nine columns of columns_form, empty ones included. With one comma
    // too few or too many, the cells of the rows after it would shift.
    rows.push_back(cat(section.icon, ",", section.color, ",", form_escape(section.caption), ",,,0,0,,"));
    for (const server_entry& entry : section.servers) {
      rows.push_back(render_serverlist_row(entry));
      // Taken after the row is added, so rows count from 1. With a heading in row 1 the first
      // server is in row 2, and the lookup has no entry for 1.
      const int row = static_cast<int>(rows.size());
      online_tab->lookup[row] = entry;
      // The first matching row wins, and 0 selects none.
      if (!selected && is_selected(entry)) selected = row;
    }
  }
  return cat(columns_form(), "table[0.25,1.25;9.4,5.6;servers;", join(rows, ","), ";", selected, "]");
}

std::string clients_tooltip(const server_entry& server) {
  std::vector<std::string> names = server.clients_list;
  // Six clients give five names and "...", while five are shown without the dots.
  if (names.size() > clients_in_tooltip) {
    names.resize(clients_in_tooltip);
    names.push_back("...");
  }
  return S("Clients:\n$1", join(names, "\n"));
}
std::string selected_server_form(const server_entry& server) {
  std::string form;
  if (!server.clients_list.empty())
    form += menu_button(
        12.9, 3.7, 0.75, {"server_clients", picture("server_view_clients.png"), "", clients_tooltip(server)});
  if (!server.url.empty())
    form += menu_button(13.7, 3.7, 0.75, {"server_url", picture("server_url.png"), "", S("Open server website").str()});
  // The server passed in is the one that the settings name, so asking whether a favourite is
  // selected tells whether this server is one. Just one of the two buttons is drawn.
  const bool is_favorite = std::ranges::any_of(serverlistmgr::get_favorites(), is_selected);
  return form +
         menu_button(14.5, 3.7, 0.75,
             is_favorite
                 ? MenuButton{"favorite_delete", picture("server_favorite_delete.png"), "", S("Remove favorite").str()}
                 : MenuButton{"favorite_add", picture("server_favorite.png"), "", S("Add favorite").str()});
}

std::string join_form() {
  const auto field = [](const char* place, const char* name, Text label, const char* setting) {
    return cat("field[", place, ";", name, ";", form_escape(label), ";", form_escape(settings().text(setting)), "]");
  };
  // Null doesn't empty the form: address and port come from the settings, and only the buttons for
  // a listed server are left out.
  const server_entry* selected = find_selected_server();
  const std::string& description = start_request().server_description;  // also a hint why there are no servers
  std::string form = cat("box[9.75,0;5.75,7.1;#666666]", field("10,0.5;3.6,0.75", "address", S("Address"), "address"),
      field("13.75,0.5;1.5,0.75", "port", S("Port"), "remote_port"), "label[10,1.6;",
      form_escape(S("Server Description")), "]box[10,1.8;5.25,1.8;#999999]");
  if (!description.empty()) form += cat("textarea[10,1.8;5.25,1.8;;;", form_escape(description), "]");
  if (selected) form += selected_server_form(*selected);
  form += cat(field("10,5;2.5,0.75", "name", S("Name"), "name"), "masked_field[12.75,5;2.5,0.75;password;",
      form_escape(S("Password")), "]", "button[12.75,6.1;2.5,0.75;login;", form_escape(S("Login")), "]");
  if (settings().flag("enable_split_login_register", false))
    form += cat("button[10,6.1;2.5,0.75;register;", form_escape(S("Register")), "]");
  return form;
}

std::string join_game_form() {
  // Comes before the table, which groups the servers by whether their protocol fits.
  common_update_cached_supp_proto();
  return cat(search_form(), table_form(), join_form());
}

// As it is typed: without a zero before it. 0 = no port.
int typed_port(std::string_view text) {
  text = trim(text);
  // Gives 0 for "05", "-5" and "5x" instead of reading a part of them. Spaces around the number
  // were trimmed before.
  if (text.starts_with('0') || text.find_first_not_of("0123456789") != text.npos) return 0;
  return read_port(read_whole(text).value_or(0));
}

// For a double click. If the protocol doesn't fit, neither the request nor the chosen server
// changes. An entry without an address fills the request but starts nothing.
void join_clicked(const server_entry& entry, const FormFields& fields) {
  if (!is_server_protocol_compat_or_error(entry.proto_min, entry.proto_max)) return;
  request_server(entry.address, entry.port, &entry, fields["name"], fields["password"], "");
  if (entry.address.empty() || !entry.port) return;
  set_selected_server(&entry);
  start_from_menu();
}

void log_in(const std::string& address, int port, const server_entry* entry, const FormFields& fields) {
  request_server(address, port, entry, fields["name"], fields["password"],
      settings().flag("enable_split_login_register", false) ? "login" : "any");
  // A server typed by hand has no entry, so its favourite consists of just the address and the
  // port.
  serverlistmgr::add_favorite(entry ? *entry : server_entry{.address = address, .port = port});
  // Without an entry the protocol versions aren't known here, so there is nothing to compare.
  if (entry && !is_server_protocol_compat_or_error(entry->proto_min, entry->proto_max)) return;
  settings().set("address", address);
  settings().set("remote_port", port);
  start_from_menu();
}

void begin_to_register(const std::string& address, int port, const server_entry* entry) {
  if (entry && !is_server_protocol_compat_or_error(entry->proto_min, entry->proto_max)) return;
  // The dialog gets a copy of the entry, because the pointer leads into the lookup, which the next
  // drawing of the table replaces.
  open_menu_dialog(create_register_dialog(address, port, entry ? std::optional(*entry) : std::nullopt));
}

// What concerns the chosen server. False when it is none of that.
bool use_selected_server(const FormFields& fields) {
  const server_entry* selected = find_selected_server();
  if (fields.has("favorite_delete")) {
    // Goes by the row selected in the table, not by the server in the settings. The entry is the
    // lookup's own copy, so it can still be used after the favourite is deleted, and the server
    // stays chosen.
    if (const server_entry* entry = entry_in(selected_row("servers"))) {
      serverlistmgr::delete_favorite(*entry);
      set_selected_server(entry);
    }
  } else if (!selected) {
    return false;
  } else if (fields.has("favorite_add")) {
    serverlistmgr::add_favorite(*selected);
  } else if (fields.has("server_url")) {
    offer_web_address(selected->url);
  } else if (fields.has("server_clients")) {
    open_menu_dialog(create_clientslist_dialog(*selected));
  } else {
    return false;
  }
  return true;
}

// The order of the questions matters: the name comes first, then a click in the table, the buttons
// of the chosen server, the search, and joining last. The first that applies ends the call.
bool submit_join_game(const FormFields& fields) {
  if (const std::string* name = fields.find("name")) {
    // An empty name is let through here. A bad one stops whatever was pressed, even a refresh,
    // before it can get into the settings.
    const std::string why_not = name->empty() ? "" : why_no_name(*name);
    if (!why_not.empty()) {
      tell_in_menu(why_not);
      return false;  // what was typed can be corrected
    }
    start_request().player_name = *name;
    settings().set("name", *name);
  }
  const FormEvent in_table = form_event(fields["servers"]);
  // A click on a heading finds no entry and falls through to the questions below.
  if (const server_entry* clicked = in_table.kind != FormEvent::none ? entry_in(in_table.index) : nullptr) {
    if (in_table.kind == FormEvent::double_click) join_clicked(*clicked, fields);
    else set_selected_server(clicked);
    return true;
  }
  if (use_selected_server(fields)) return true;

  std::optional<Servers>& found = menudata().search_result;
  if (fields.has("clear")) {
    online_tab->search_for.clear();
    found.reset();
    return true;
  }
  // Must be asked before the login: Enter in the search field would otherwise count as key_enter
  // below and try to join.
  if (fields.has("search") || fields.enter() == "search_for") {
    online_tab->search_for = fields["search_for"];
    found = search_server_list(lower(online_tab->search_for));
    // Chooses the server with the most points, or none if nothing matches. When there was no
    // search at all, the choice stays as it was.
    if (found) set_selected_server(found->empty() ? nullptr : &found->front());
    return true;
  }
  if (fields.has("refresh")) {
    serverlistmgr::sync();
    return true;
  }

  const std::string& address = fields["address"];
  const int port = typed_port(fields["port"]);
  const bool logs_in = fields.has("login") || fields.has("key_enter");
  if (!logs_in && !fields.has("register")) return false;
  if (address.empty() || !port) {
    tell_in_menu(S("A server has an address and a port from 1 to 65535.").str());
    return false;
  }
  const server_entry* entry = entry_in(selected_row("servers"));
  // The row may be selected while another address was typed. Then the entry's name, description
  // and protocol versions don't belong to the server that is to be joined.
  if (entry && !entry->is_at(address, port)) entry = nullptr;
  if (logs_in) log_in(address, port, entry, fields);
  else begin_to_register(address, port, entry);
  return true;
}

void enter_join_game() {
  mm_game_theme::set_engine();
  serverlistmgr::sync();
}

}  // namespace

void request_server(const std::string& address, int port, const server_entry* entry, const std::string& name,
    const std::string& password, const std::string& login_mode) {
  // Replaces the whole request, so what isn't named here, such as an earlier error, falls back to
  // its default. The new value is complete before it is assigned, so the arguments may refer to
  // parts of the old one.
  start_request() = {
      .player_name = name,
      .password = password,
      .address = address,
      .port = port,
      .server_name = entry ? entry->name : "",
      .server_description = entry ? entry->description : "",
      .login_mode = login_mode,
  };
}

MenuTab join_game_tab() {
  return {"online", S("Join Game").str(), join_game_form, submit_join_game, enter_join_game, [] {}};
}

}  // namespace mainmenu
