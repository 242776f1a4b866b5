/*
 * Gives registered entities an inventory that players open as a form, by wrapping the handlers in
 * their definitions. At rest the contents are texts in _items; load_inv turns them into a detached
 * inventory named by _inv_id, and while that exists it holds the true contents. save_inv writes
 * them back and removes it, which happens when the last viewer closes the form, or when the entity
 * is deactivated or drops its things. The map of opened forms records who is looking into which
 * entity.
 */
#include "kyr_entity_invs/kyr_entity_invs.h"
#include "kyr_formspec/kyr_formspec.h"
#include "kyr_util/kyr_util.h"
#include "wex_legacy/wex_legacy.h"

namespace tarnwick::kyr_entity_invs {
namespace {

// Upper bound for a size read back in wake: a stored 100 becomes 54, a negative one 0.
constexpr int most_slots = 54;  // whatever is written in a stored entity
constexpr double reach = 5;
constexpr Field<Text> _inv_title{"_inv_title"};

// The entity is kept beside its viewers because a closing form brings just the id, and save_inv
// needs the object.
struct Opened {
  Object entity{};
  std::set<std::string> viewers{};
};
struct State {
  std::map<std::string, Opened> opened{};  // by inventory id
};
PerGame<State> state;

// Who may use it

int reachable(Player player, Name id, int count) {
  // Looks for the entity by its id around the player at the moment of each move. The result is the
  // number of items allowed, so 0 refuses the move once the entity is gone or out of reach.
  for (const Object object : objects_near(player.pos(), reach))
    if (const std::string* own = object[_inv_id]; own && *own == id.text()) return count;
  return 0;
}

DetachedDef rules(Name id) {
  const auto may_use = [id](Inventory&, Name, int, const ItemStack& stack, Player player) {
    return reachable(player, id, stack.count);
  };
  return {
      .allow_move =
          [id](Inventory&, Name, int, Name, int, int count, Player player) { return reachable(player, id, count); },
      .allow_put = may_use,
      .allow_take = may_use,
  };
}

// What lasts

void drop_items(Object self) {
  const auto* items = self[_items];
  if (!items) return;
  // Copied first, because removing the field ends what the pointer refers to. With the field gone,
  // a second call, as when death is followed by removal, drops nothing twice.
  const std::vector<std::string> all = *items;
  self.fields().remove(_items.name);
  const auto aside = [] { return random_real(-0.5, 0.5); };
  for (const std::string& item : all)
    if (!item.empty()) add_item(self.pos() + Vec{aside(), aside(), aside()}, ItemStack::read(item));
}

// Runs after the entity's own activation. Without a stored id the entity is new: it gets one made
// from time, place and a random number, so that two created together at one spot still differ, and
// keeps the size from its definition.
void wake(Object self, const std::string& text) {
  const Value data = deserialize(text);
  if (data["_inv_id"].text().empty())
    return self.set(_inv_id, cat("entity_inv_", sha1(cat(world_age(), self.pos(), random_real()))));
  self.set(_inv_id, data["_inv_id"].text());
  self.set(_inv_size, std::clamp(data["_inv_size"].whole(), 0, most_slots));
  std::vector<std::string> items;
  // Stored lists count from 1.
  for (std::size_t i = 1; i <= data["_items"].size(); ++i) items.push_back(data["_items"][i].text());
  self.set(_items, items);
}

// Who looks inside mustn't lose anything when the world is saved meanwhile.
std::vector<std::string> items_to_save(Object self) {
  // While the inventory is live, _items is out of date, so the live contents go first. Entities
  // with a save handler of their own are left to _items here.
  const auto live = self[_kyr_entity_invs_save_items] ? std::nullopt : live_items(self);
  if (live) return *live;
  return self[_items] ? *self[_items] : std::vector<std::string>();
}

std::string save(Object self, const std::string& own) {
  if (own == "remove") return own;  // a mob that has died: what it carried lies there already
  Value data = deserialize(own);
  // The three keys below are added to the entity's own table, where wake finds them again;
  // anything but a table has no room for them.
  if (!data.is_table())
    throw std::runtime_error(cat(
        "kyr_entity_invs currently only works with entities that return a (serialized) table in get_staticdata. ",
        self.entity_name(), " returned: ", own));
  const std::vector<std::string> items = items_to_save(self);
  data.set("_inv_id", *self[_inv_id]);
  data.set("_inv_size", self[_inv_size].value_or(0));
  data.set("_items", Value::list({items.begin(), items.end()}));
  return serialize(data);
}

// The form

int rows_for(int slots) {
  // Prefers full rectangles: 15 slots make 3 rows of 5, 10 make 2 of 5, 5 stay in one row. Above
  // 18 it is 3 rows in any case, and from 10 to 18 at least 2.
  if (slots > 18 || (slots > 8 && slots % 3 == 0)) return 3;
  if (slots > 9 || (slots > 3 && slots % 2 == 0)) return 2;
  return 1;
}

std::string form(const std::string& id, const std::string& title, int size) {
  using namespace kyr_formspec;
  // Rounded up so that the last slots find a place: 11 slots in 2 rows need 6 columns.
  const int rows = rows_for(size), columns = (size + rows - 1) / rows;
  const auto list = [](const std::string& place, double x, double y, int w, int h, int first = 0) {
    return cat(get_itemslot_bg(x, y, w, h), "list[", place, ";main;", x, ",", y, ";", w, ",", h, ";", first, "]");
  };
  // The entity's list is centred in a width of 9: 5 columns start at x = 2. The player's slots
  // from 9 on stand above the first nine, and the listring lets shift-click move stacks between
  // the two inventories.
  return cat("size[9,8.75]", label(0, 0, title), list(cat("detached:", id), (9 - columns) / 2.0, 0.5, columns, rows),
      label(0, 4, S("Inventory")), list("current_player", 0, 4.5, 9, 3, 9), list("current_player", 0, 7.74, 9, 1),
      "listring[detached:", id, ";main]listring[current_player;main]");
}

void close(const std::string& id, const std::string& player) {
  const auto found = state->opened.find(id);
  // Forms of other kinds come here too, as the closing handler passes on whatever name it gets.
  if (found == state->opened.end()) return;
  found->second.viewers.erase(player);
  if (!found->second.viewers.empty()) return;
  // Taken out before the erase, which ends the entry that found points to.
  const Object entity = found->second.entity;
  state->opened.erase(found);
  save_inv(entity);
}

void close_all(Player player) {
  // The ids are collected first, because close erases from the map that the loop walks through.
  std::vector<std::string> ids;
  for (const auto& [id, opened] : state->opened)
    if (opened.viewers.contains(player.name())) ids.push_back(id);
  for (const std::string& id : ids) close(id, player.name());
}

void load() {
  on_form_closed.add([](Player player, const std::string& name) { close(name, player.name()); });
  // Also those whose form is still on its way.
  on_leave.add([](Player player) { close_all(player); });
  on_die.add([](Player player) { close_all(player); });
}

const Module module{"kyr_entity_invs", {.needs = {"kyr_formspec", "kyr_util", "wex_legacy"}}, load};

}  // namespace

void register_inv(Name entity, Text title, const Options& options) {
  EntityDef* def = find_entity_def(entity);
  if (!def) throw std::logic_error(cat("kyr_entity_invs.register_inv called with invalid entity: ", entity));
  // A copy from before the changes: each wrapper below keeps the old handler from it and calls it
  // as well.
  const EntityDef own = *def;
  def->fields.set(_inv_title(title));
  if (options.size) def->fields.set(_inv_size(options.size));
  // Others that ask for the entity's inventory come in here, and it is built from _items on
  // demand, without a viewer.
  def->fields.set(kyr_util::create_inventory([](Object self) { return load_inv(self, self[_inv_size].value_or(0)); }));
  def->on_activate = [before = own.on_activate](Object self, const std::string& data, double asleep) {
    before(self, data, asleep);
    // The entity's own activation may have removed it.
    if (self) wake(self, data);
  };
  if (!options.no_rightclick)
    def->on_rightclick = [before = own.on_rightclick, no_sneak = options.no_sneak](Object self, Object clicker) {
      const Player player(clicker);
      const bool sneaks = player && player.holds(Key::sneak);
      // By default sneaking opens the form and a plain click goes to the entity's own handler.
      // With no_sneak, a player's click does both.
      if (player && (no_sneak || sneaks)) show_inv_form(self, player);
      if (no_sneak || !sneaks) before(self, clicker);
    };
  def->get_staticdata = [before = own.get_staticdata](Object self) { return save(self, before(self)); };
  def->on_deactivate = [before = own.on_deactivate](Object self, bool removed) {
    // Before the drop, because drop_items reads _items and not the live inventory. An entity that
    // is merely unloaded keeps its things.
    save_inv(self);
    if (removed) drop_items(self);
    before(self, removed);
  };
  def->on_death = [before = own.on_death](Object self, Object killer) {
    if (!self[is_mob]) drop_inv(self);
    before(self, killer);
  };
}

Inventory* load_inv(Object entity, int size) {
  const std::string* id = entity[_inv_id];
  if (!id) return nullptr;
  // The live one is handed out as it is; building it anew from _items would undo what has been
  // moved since.
  if (Inventory* live = find_detached(*id)) return live;
  std::vector<std::string> items = entity[_items] ? *entity[_items] : std::vector<std::string>();
  if (const auto* load = entity[_kyr_entity_invs_load_items]) items = (*load)(entity);
  wex_legacy::Lists lists{{"main", {}}};
  std::vector<ItemStack>& stacks = lists[0].second;
  for (const std::string& item : items) stacks.push_back(ItemStack::read(item));
  // Old item names are converted while the stacks are still in a plain list, before anybody can
  // see them.
  wex_legacy::convert_inventory_lists(lists);
  Inventory& live = create_detached(*id, rules(*id));
  live.set_size("main", size);
  // Slots count from 1, the vector from 0. With fewer stacks than slots, the rest stay empty.
  for (int slot = 1; slot <= std::min<int>(size, std::ssize(stacks)); ++slot) live.set("main", slot, stacks[slot - 1]);
  return &live;
}

std::optional<std::vector<std::string>> live_items(Object entity) {
  const std::string* id = entity[_inv_id];
  const Inventory* live = id ? find_detached(*id) : nullptr;
  if (!live) return {};
  // An empty list means a live inventory without slots; no value at all means that none is live.
  std::vector<std::string> items;
  for (const ItemStack& stack : live->list("main")) items.push_back(stack.to_text());
  return items;
}

// Does nothing if no inventory is live, so several handlers may call it one after another. The
// contents must be read before the inventory is removed.
void save_inv(Object entity) {
  const auto items = live_items(entity);
  if (!items) return;
  if (const auto* store = entity[_kyr_entity_invs_save_items]) (*store)(entity, *items);
  else entity.set(_items, *items);
  remove_detached(*entity[_inv_id]);
}

void drop_inv(Object entity) {
  save_inv(entity);
  drop_items(entity);
}

void show_inv_form(Object entity, Player player, const std::string& after_title) {
  const std::string* id = entity[_inv_id];
  if (!id) return;
  // Entered before the form is sent, so that a player who leaves or dies during the delay below is
  // still found by close_all.
  Opened& opened = state->opened[*id];
  opened.entity = entity;
  opened.viewers.insert(player.name());
  const int size = entity[_inv_size].value_or(0);
  load_inv(entity, size);
  const Text* title = entity[_inv_title];
  const std::string text = form(*id, cat(title ? *title : Text(), after_title.empty() ? "" : " ", after_title), size);
  // Captures a copy of the id, as the pointer leads into the entity's fields. The form bears the
  // id as its name, by which close finds the entry. The player may be gone by then, hence the
  // test.
  after(0.05, [player, entity, id = *id, text] {
    if (player) show_form(player, id, text, {.entity = entity});
  });
}

// Goes by viewers, unlike live_items: an inventory that was loaded without a form doesn't count.
bool is_looked_into(Object entity) {
  const std::string* id = entity[_inv_id];
  return id && state->opened.contains(*id);
}

}  // namespace tarnwick::kyr_entity_invs
