// The inventory form of players: pages with tabs, which modules add.
#pragma once
#include <map>
#include "brenmoor.h"

namespace brenmoor::br_pages {

// What a player looks at. The tabs are those that this player may see, written anew with every form.
struct Context {
  std::string page{};
  std::vector<std::string> nav{}, nav_titles{};
  int nav_idx = 1;  // of the present page among the tabs
};

struct Page {
  std::string name{};                                         // given by the registration
  std::string title{};                                        // of its tab, escaped for forms
  Handler<std::string(Player, Context&, const Page&)> get{};  // the whole form, as a rule by make_formspec
  Handler<bool(Player, Context&, const Page&)> is_in_nav{};   // not given: everybody sees the tab
  Handler<void(Player, Context&, const Page&)> on_enter{}, on_leave{};
  Handler<bool(Player, Context&, const FormFields&, const Page&)> on_player_receive_fields{};
};
// Names are "module:page". Both throw when that can't be.
void register_page(const std::string& name, const Page& page);
void override_page(const std::string& name, const Page& changes);  // only what is given changes
const std::map<std::string, Page>& pages();
const std::vector<std::string>& pages_unordered();  // their names, in the order of the tabs
std::map<std::string, Context>& contexts();         // by player
bool& enabled();                                    // false: the framework keeps out of all forms

extern Replaceable<std::string(Player, const Context&, const std::vector<std::string>& titles, int current)> get_nav_fs;
extern Replaceable<std::string(
    Player, const Context&, const std::string& content, bool show_inv, const std::optional<std::string>& size)>
    make_formspec;
extern Replaceable<std::string(Player)> get_homepage_name;
extern Replaceable<std::string(Player, Context&)> get_formspec;
extern Replaceable<Context&(Player)> get_or_create_context;
extern Replaceable<void(Player, const Context&)> set_context;
extern Replaceable<void(Player, Context*)> set_player_inventory_formspec;  // nullptr: with the player's own context
extern Replaceable<void(Player, const std::string& page)> set_page;
extern Replaceable<std::string(Player)> get_page;

// What pages with a search take from its field: short, in small letters, without control characters.
std::string search_text(const std::string& typed);
extern const char* const close_button;  // below the inventory

}  // namespace brenmoor::br_pages
