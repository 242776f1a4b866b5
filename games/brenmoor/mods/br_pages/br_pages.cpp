/*
 * Builds the inventory form of players from registered pages and routes the form's answers back to
 * them. set_player_inventory_formspec asks get_formspec, which lists the tabs and calls the page's
 * get; that can draw through make_formspec and get_nav_fs. answer turns a tab press into set_page,
 * or passes the fields to the current page. A Context per player carries the current page and tabs
 * between these steps, from first use until the player leaves. The steps call each other through
 * Replaceable objects, so swapping one changes it for the rest too.
 */
#include "br_pages/br_pages.h"
#include <stdexcept>
#include "default/default.h"

namespace brenmoor::br_pages {
namespace {

constexpr const char *tabs = "br_pages_nav_tabs", *crafting = "br_pages:crafting", *missing = "404";
constexpr std::size_t longest_search = 128;

struct State {
  std::map<std::string, Page> pages;
  // The map sorts by name, so the order of registration, which is the order of the tabs, needs its
  // own list.
  std::vector<std::string> order;
  std::map<std::string, Context> contexts;
  bool enabled = true;
};
PerGame<State> state;

Page* find_page(const std::string& name) {
  const auto found = state->pages.find(name);
  return found == state->pages.end() ? nullptr : &found->second;
}

bool is_empty(const Page& page) {
  return page.title.empty() && !page.get && !page.is_in_nav && !page.on_enter && !page.on_leave &&
         !page.on_player_receive_fields;
}

std::string tab_row(Player, const Context&, const std::vector<std::string>& titles, int current) {
  if (titles.size() < 2) return "";
  return cat("tabheader[0,0;", tabs, ";", join(titles, ","), ";", current, ";true;false]");
}

std::string page_form(Player player, const Context& context, const std::string& content, bool show_inv,
    const std::optional<std::string>& size) {
  const std::string inventory =
      show_inv
          ? cat(default_::get_hotbar_bg(0, 5.2),
                "list[current_player;main;0,5.2;8,1;]"
                "list[current_player;main;0,6.35;8,3;8]")
          : "";
  return cat(size.value_or("size[8,10.1]"), get_nav_fs(player, context, context.nav_titles, context.nav_idx), inventory,
      content);
}

// Writes three fields that belong together: names and titles share their index, and nav_idx counts
// from 1. With crafting, recipes, a hidden page and pets registered in that order, pets is tab 3.
// A current page that isn't among the tabs leaves tab 1 marked.
void list_tabs(Player player, Context& context) {
  std::vector<std::string> names, titles;
  int current = 1;
  for (const std::string& name : state->order) {
    const Page& page = state->pages[name];
    if (page.is_in_nav && !page.is_in_nav(player, context, page)) continue;
    names.push_back(name);
    titles.push_back(page.title);
    if (name == context.page) current = static_cast<int>(names.size());
  }
  context.nav = names;
  context.nav_titles = titles;
  context.nav_idx = current;
}

std::string form_of(Player player, Context& context) {
  // Has to come before get, as make_formspec reads the titles and the index from the context.
  list_tabs(player, context);
  const Page* page = find_page(context.page);
  if (!page) page = find_page(missing);
  if (page) return page->get(player, context, *page);

  const std::string old = context.page, home = get_homepage_name(player);
  // Without a 404 page, an unknown page gives way to the homepage. If the homepage is the unknown
  // one, another try would only come back here, so the form stays empty.
  if (old == home) {
    log_error("[br_pages] Couldn't find ", old, ", which is also the old page");
    return "";
  }
  if (!find_page(home)) throw std::logic_error("[br_pages] Invalid homepage");
  context.page = home;
  log_warning("[br_pages] Couldn't find ", old, " so switching to homepage");
  return get_formspec(player, context);
}

Context& context_of(Player player) {
  const auto found = state->contexts.find(player.name());
  if (found != state->contexts.end()) return found->second;
  // The reference stays valid while other players are added, as std::map doesn't move its
  // elements. It ends when the player leaves and the context is erased.
  return state->contexts[player.name()] = {.page = get_homepage_name(player)};
}

void show_page(Player player, const std::string& name) {
  Context& context = get_or_create_context(player);
  // on_leave still finds the old page name in the context, on_enter the new one. An unknown name
  // is stored all the same, and get_formspec deals with it when the form is drawn.
  if (const Page* old = find_page(context.page); old && old->on_leave) old->on_leave(player, context, *old);
  context.page = name;
  if (const Page* page = find_page(name); page && page->on_enter) page->on_enter(player, context, *page);
  set_player_inventory_formspec(player, nullptr);
}

bool answer(Player player, const std::string& form, const FormFields& fields) {
  if (!form.empty() || !state->enabled) return false;
  const auto found = state->contexts.find(player.name());
  if (found == state->contexts.end()) {
    // Without a context there is no current page to receive the fields, so they are dropped and a
    // fresh form is sent.
    set_player_inventory_formspec(player, nullptr);
    return false;
  }
  Context& context = found->second;
  if (fields.has(tabs) && !context.nav.empty()) {
    const auto tab = read_whole(fields[tabs]);
    // The number comes from the client: with three tabs, 0, 9, x and 1.5 are turned down here and
    // don't reach the page.
    if (!tab || *tab < 1 || *tab > static_cast<long long>(context.nav.size())) return false;
    // Copied, because drawing the new page writes nav anew while the name is still referred to.
    const std::string name = context.nav[static_cast<std::size_t>(*tab - 1)];
    if (find_page(name)) set_page(player, name);
    return false;
  }
  const Page* page = find_page(context.page);
  return page && page->on_player_receive_fields && page->on_player_receive_fields(player, context, fields, *page);
}

void load() {
  register_page(crafting,
      {
          .title = form_escape(S("Crafting")),
          .get =
              [](Player player, Context& context) {
                const std::string grid =
                    "list[current_player;craft;1.75,0.5;3,3;]"
                    "image[4.75,1.5;1,1;br_pages_crafting_arrow.png]"
                    "list[current_player;craftpreview;5.75,1.5;1,1;]"
                    "listring[current_player;main]listring[current_player;craft]";
                return make_formspec(player, context, grid + close_button, true, {});
              },
      });
  on_join.add([](Player player) {
    if (state->enabled) set_player_inventory_formspec(player, nullptr);
  });
  on_leave.add([](Player player) { state->contexts.erase(player.name()); });
  on_form.add(answer);
}

const Module module{"br_pages", {.needs = {"default"}}, load};

}  // namespace

void register_page(const std::string& name, const Page& page) {
  if (name.empty()) throw std::logic_error("Invalid br_pages page. Requires a name");
  // Comes before the test for get, so that a definition with nothing in it gets its own message.
  if (is_empty(page)) throw std::logic_error("Invalid br_pages page. Requires a def[inition] table");
  if (!page.get) throw std::logic_error("Invalid br_pages page. Def requires a get function.");
  if (find_page(name))
    throw std::logic_error(cat("Attempt to register already registered br_pages page \"", name, "\""));
  state->pages[name] = page;
  state->pages[name].name = name;
  state->order.push_back(name);
}

void override_page(const std::string& name, const Page& changes) {
  if (name.empty()) throw std::logic_error("Invalid br_pages page override. Requires a name");
  if (is_empty(changes)) throw std::logic_error("Invalid br_pages page override. Requires a def[inition] table");
  Page* page = find_page(name);
  if (!page) throw std::logic_error(cat("Attempt to override br_pages page \"", name, "\" which does not exist."));
  // An empty field means no change, so an override can't clear a title or take a handler away.
  // Name and place among the tabs stay as registered.
  if (!changes.title.empty()) page->title = changes.title;
  if (changes.get) page->get = changes.get;
  if (changes.is_in_nav) page->is_in_nav = changes.is_in_nav;
  if (changes.on_enter) page->on_enter = changes.on_enter;
  if (changes.on_leave) page->on_leave = changes.on_leave;
  if (changes.on_player_receive_fields) page->on_player_receive_fields = changes.on_player_receive_fields;
}

const std::map<std::string, Page>& pages() { return state->pages; }
const std::vector<std::string>& pages_unordered() { return state->order; }
std::map<std::string, Context>& contexts() { return state->contexts; }
bool& enabled() { return state->enabled; }

// constinit has these objects ready before any dynamic initialisation, so other files may replace
// them that early. The defaults touch the state only when called.
constinit Replaceable<std::string(Player, const Context&, const std::vector<std::string>&, int)> get_nav_fs{tab_row};
constinit Replaceable<std::string(Player, const Context&, const std::string&, bool, const std::optional<std::string>&)>
    make_formspec{page_form};
constinit Replaceable<std::string(Player)> get_homepage_name{[](Player) { return std::string(crafting); }};
constinit Replaceable<std::string(Player, Context&)> get_formspec{form_of};
constinit Replaceable<Context&(Player)> get_or_create_context{context_of};
constinit Replaceable<void(Player, const Context&)> set_context{[](Player player, const Context& context) {
  state->contexts[player.name()] = context;
}};
constinit Replaceable<void(Player, Context*)> set_player_inventory_formspec{[](Player player, Context* context) {
  set_inventory_form(player, get_formspec(player, context ? *context : get_or_create_context(player)));
}};
constinit Replaceable<void(Player, const std::string&)> set_page{show_page};
constinit Replaceable<std::string(Player)> get_page{[](Player player) {
  // Looks up without creating, so asking for the page doesn't make a context.
  const auto found = state->contexts.find(player.name());
  return found == state->contexts.end() ? get_homepage_name(player) : found->second.page;
}};

std::string search_text(const std::string& typed) {
  std::string text = cut_text(typed, longest_search);
  // Tab and line feed stay. The unsigned type matters: as signed char, the bytes of UTF-8 letters
  // beyond ASCII would be negative, thus below 32, and be erased.
  std::erase_if(text, [](unsigned char c) { return (c < 32 && c != '\t' && c != '\n') || c == 127; });
  return lower(text);
}
const char* const close_button = "exit_button[3,9.7;2,0.75;quit;Close]";

}  // namespace brenmoor::br_pages
