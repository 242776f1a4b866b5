// doc.cpp: the registry of entries, and what each player has discovered, which lasts in the world's file "doc.vq".
#include "doc/parts.h"
#include "engine/base/files.h"
#include "engine/server/saving.h"

namespace tarnwick::doc {
namespace {

using Id = std::pair<Name, Name>;  // of an entry: its category and its own

// All that one game knows of the help. The maps hold their records in place, and a std::map
// doesn't move its elements when others are added, so a pointer to a category's or a player's
// record stays good while more are registered. An alias maps its own pair of names to the pair of
// the entry it opens.
struct State {
  std::map<Name, CategoryRecord> categories;
  std::map<Id, Id> aliases;
  // An id may stand here without a category being registered under it, so whoever walks the order
  // must reckon with find_category returning null.
  std::vector<Name> order{"basics", "nodes", "tools", "craftitems", "advanced", "mobs"};
  bool order_was_set = false;
  std::map<std::string, PlayerRecord> players;
};
PerGame<State> state;

// Places count from one. A category that the order doesn't name is put at its end: with the six
// ids of the default order, a new "try" gets place 7.
int place_in_order(Name category) {
  const auto found = std::ranges::find(state->order, category);
  // The place is worked out before push_back, which may move the vector's elements and leave the
  // iterator dangling.
  const int place = static_cast<int>(found - state->order.begin()) + 1;
  if (found == state->order.end()) state->order.push_back(category);
  return place;
}

// The entries that a player sees who has discovered nothing.
int open_entries(Name category) {
  const CategoryRecord* record = find_category(category);
  return record ? record->entry_count - record->hidden_count : 0;
}

// Makes the count together with the set, so that a caller who adds to the set can raise a count
// that is there. A count that exists is left alone.
std::set<Name>& viewed_in(StoredData& data, Name category) {
  data.viewed_count.try_emplace(category, 0);
  return data.viewed[category];
}
// The count starts at the entries that are open to everybody, and only hidden ones raise it later.
// With 4 entries of which 2 are hidden it starts at 2, and is 3 once one of them is revealed.
std::set<Name>& revealed_in(StoredData& data, Name category) {
  data.revealed_count.try_emplace(category, open_entries(category));
  return data.revealed[category];
}

// The time is noted for mark_entry_as_revealed, which stays silent if the last sound was too
// recent.
void play_reveal_sound(const std::string& player, PlayerRecord& record) {
  play_sound({"doc_reveal", 0.2}, {.to = player}, true);
  record.last_reveal_sound = wall_time();
}

// Saving
Value flags(const std::map<Name, std::set<Name>>& sets) {
  std::vector<Value::Entry> categories;
  for (const auto& [category, ids] : sets) {
    std::vector<Value::Entry> entries;
    // A set becomes a table with its ids as keys and true as each value; read_flags turns it back.
    for (const Name id : ids) entries.emplace_back(id, true);
    categories.emplace_back(category, Value::table(std::move(entries)));
  }
  return Value::table(std::move(categories));
}
Value numbers(const std::map<Name, int>& counts) {
  std::vector<Value::Entry> entries;
  for (const auto& [category, count] : counts) entries.emplace_back(category, count);
  return Value::table(std::move(entries));
}
Value to_value(const StoredData& data) {
  Value value = Value::table({{"viewed", flags(data.viewed)}, {"viewed_count", numbers(data.viewed_count)},
      {"revealed", flags(data.revealed)}, {"revealed_count", numbers(data.revealed_count)}});
  // Written only if the player has ever used the checkbox, so that "never chosen" remains distinct
  // from "switched off".
  if (data.notify_on_reveal) value.set("notify_on_reveal", *data.notify_on_reveal);
  return value;
}

// The reverse of flags. An id whose flag is false is dropped, and a category without a single true
// flag gets no set.
std::map<Name, std::set<Name>> read_flags(const Value& value) {
  std::map<Name, std::set<Name>> sets;
  for (const auto& [category, ids] : value.entries())
    for (const auto& [id, is_set] : ids.entries())
      if (is_set.flag()) sets[category.text()].insert(id.text());
  return sets;
}

// Makes sense only with a world folder: loading and saving both return early when there is none.
std::string state_file() { return world_folder() + "/doc.vq"; }

// The next save would write over what may still be rescued by hand.
void keep_damaged_file(const std::string& text) {
  const std::string kept = unused_path(state_file() + ".damaged");
  const bool is_kept = write_file(kept, text);
  log_error("[doc] doc.vq can't be read: players begin without what they have discovered. ",
      is_kept ? "It is kept as " : "It can't be kept as ", kept, ".");
}

// Without a world folder or a file, players simply start with nothing. A first line that isn't
// empty but holds no table of players goes to keep_damaged_file, and no player is read from it.
void load_from_file() {
  const auto text = world_folder().empty() ? std::nullopt : read_file(state_file());
  if (!text) return;
  log_action("[doc] doc.vq opened.");
  // Only the first line is read. Without a line break, find gives npos and substr takes the whole
  // text.
  const std::string line = text->substr(0, text->find('\n'));
  if (line.empty()) return;
  const Value players = deserialize(line)["players_stored_data"];
  if (!players.is_table()) return keep_damaged_file(*text);
  for (const auto& [name, data] : players.entries()) {
    // This also makes the player's record, by which joined later tells a returning player from a
    // new one.
    StoredData& stored = state->players[name.text()].stored_data;  // its counts are made anew when the player joins
    stored.viewed = read_flags(data["viewed"]);
    stored.revealed = read_flags(data["revealed"]);
    for (const auto& [category, count] : data["viewed_count"].entries())
      stored.viewed_count[category.text()] = count.whole();
    for (const auto& [category, count] : data["revealed_count"].entries())
      stored.revealed_count[category.text()] = count.whole();
    if (const Value& notify = data["notify_on_reveal"]) stored.notify_on_reveal = notify.flag();
  }
  log_action("[doc] doc.vq successfully read.");
}

// Entries may have come and gone since the player was last here.
void count_anew(StoredData& data) {
  // Both counts must go first, as viewed_in and revealed_in only set a starting value where there
  // is none. The sets stay whole: ids of entries that are gone now aren't counted, but will be
  // again if the entries return.
  data.viewed_count.clear();
  data.revealed_count.clear();
  for (const auto& [category, record] : state->categories) {
    std::set<Name>& viewed = viewed_in(data, category);
    std::set<Name>& revealed = revealed_in(data, category);
    for (const auto& [id, entry] : record.entries) {
      // What has been viewed counts as revealed too. The id goes into the set before the check for
      // hidden entries below, so that a hidden entry the player has read is counted as well.
      if (viewed.contains(id)) {
        ++data.viewed_count[category];
        revealed.insert(id);
      }
      // Open entries are in the starting value already, so only hidden ones are added. With 4
      // entries, 2 of them hidden and one of those revealed, the count goes from 2 to 3.
      if (*entry.hidden && revealed.contains(id)) ++data.revealed_count[category];
    }
  }
}

// A new player needs no counting: the counts are made when they are first asked for. A record that
// came from the file, or from an earlier visit, is counted against the entries registered now.
void joined(Player player) {
  const auto [found, is_new] = state->players.try_emplace(player.name());
  if (!is_new) count_anew(found->second.stored_data);
}

void load() {
  // The records must be there before joined can run, or a returning player would be taken for a
  // new one.
  load_from_file();
  on_join.add(joined);
  on_leave.add([] { save_to_file(); });
  on_saving.add([] {
    // This handler writes only if some player has changed since the last save, while leaving and
    // shutdown write in any case.
    if (std::ranges::any_of(state->players, [](const auto& player) { return player.second.has_news; })) save_to_file();
  });
  on_shutdown.add([] {
    log_action("[doc] Server shuts down. Player data is about to be saved.");
    save_to_file();
  });
  load_forms();
}

const Module module{"doc", {}, load};

}  // namespace

// Null for a player who has neither joined nor stood in the file. Nothing here removes records, so
// the pointer outlives later joins.
PlayerRecord* record_of(const std::string& player) {
  const auto found = state->players.find(player);
  return found == state->players.end() ? nullptr : &found->second;
}
const std::vector<Name>& category_order() { return state->order; }
const CategoryRecord* find_category(Name id) {
  const auto found = state->categories.find(id);
  return found == state->categories.end() ? nullptr : &found->second;
}

// A real entry wins over an alias of the same name. An alias is followed once only: if x3 leads to
// x2, which is itself an alias, x3 finds nothing. The result carries the entry's real names, and
// everything stored about players uses those, so an entry isn't counted twice under two names.
std::optional<Resolved> get_entry(Name category, Name id) {
  const auto find = [](Name in, Name wanted) -> const Entry* {
    const CategoryRecord* record = find_category(in);
    const auto found = record ? record->entries.find(wanted) : std::map<Name, Entry>::const_iterator();
    // The record is checked first, since without one the iterator belongs to no map and must not
    // be compared.
    return record && found != record->entries.end() ? &found->second : nullptr;
  };
  if (const Entry* entry = find(category, id)) return Resolved{category, id, entry};
  const auto alias = state->aliases.find({category, id});
  if (alias == state->aliases.end()) return {};
  const auto [real_category, real_id] = alias->second;
  const Entry* entry = find(real_category, real_id);
  return entry ? std::optional(Resolved{real_category, real_id, entry}) : std::nullopt;
}

bool add_category(Name id, const Category& category) {
  // The first registration stands. Refusing comes before place_in_order, so a refused id leaves no
  // trace in the order.
  if (id.empty() || state->categories.contains(id)) return false;
  state->categories[id] = {.entries = {}, .def = category, .order_position = place_in_order(id)};
  return true;
}

bool add_entry(Name category, Name id, const Entry& entry) {
  const auto found = state->categories.find(category);
  if (found == state->categories.end()) return false;
  CategoryRecord& record = found->second;
  Entry added = entry;
  // From here on hidden has a value, which is why the other functions dereference it without
  // asking.
  added.hidden = entry.hidden.value_or(record.def.hide_entries_by_default);
  record.hidden_count += *added.hidden;
  ++record.entry_count;
  if (added.name.empty()) log_warning("[doc] Nameless entry added. Entry ID: ", id);
  record.entries[id] = std::move(added);
  return true;
}

void add_entry_alias(Name category, Name id, Name alias_category, Name alias) {
  // The target isn't checked, so an alias may be given before its entry is added; get_entry looks
  // for it at each call. A second alias of the same name replaces the first.
  state->aliases[{alias_category, alias}] = {category, id};
}

void set_category_order(const std::vector<Name>& categories) {
  state->order = categories;
  // Categories that the new list leaves out are appended to it. If it names two and a third is
  // registered, the third gets place 3.
  for (auto& [id, record] : state->categories) record.order_position = place_in_order(id);
  // The exchange returns the old flag, so the first call is silent. Later calls warn, but their
  // order is applied all the same.
  if (std::exchange(state->order_was_set, true)) log_warning("[doc] doc.set_category_order was called again!");
}

bool entry_exists(Name category, Name id) { return get_entry(category, id).has_value(); }
const Category* get_category_definition(Name category) {
  const CategoryRecord* record = find_category(category);
  return record ? &record->def : nullptr;
}
const Entry* get_entry_definition(Name category, Name id) {
  const auto found = get_entry(category, id);
  return found ? found->entry : nullptr;
}
int get_category_count() { return static_cast<int>(state->categories.size()); }
int get_entry_count(Name category) {
  const CategoryRecord* record = find_category(category);
  return record ? record->entry_count : 0;
}

// The insertion tells whether the entry is new to the player, so that viewing it twice raises the
// count once. An alias is counted under the real category.
void mark_entry_as_viewed(const std::string& player, Name category, Name id) {
  const auto entry = get_entry(category, id);
  PlayerRecord* record = record_of(player);
  if (!entry || !record) return;
  if (viewed_in(record->stored_data, entry->category).insert(entry->id).second) {
    ++record->stored_data.viewed_count[entry->category];
    record->entry_textlist_needs_updating = record->has_news = true;
  }
  // Reading a hidden entry reveals it. For an open one, or one already revealed, this call changes
  // no count.
  mark_entry_as_revealed(player, entry->category, entry->id);
}

void mark_entry_as_revealed(const std::string& player, Name category, Name id) {
  const auto entry = get_entry(category, id);
  PlayerRecord* record = record_of(player);
  if (!entry || !record) return;
  std::set<Name>& revealed = revealed_in(record->stored_data, entry->category);
  // Open entries are part of the starting count and must not raise it again, and neither may a
  // hidden one that is revealed twice.
  if (!*entry->entry->hidden || !revealed.insert(entry->id).second) return;
  ++record->stored_data.revealed_count[entry->category];
  record->entry_textlist_needs_updating = record->has_news = true;
  // A player who has never chosen hears nothing, as an empty optional isn't equal to true.
  if (record->stored_data.notify_on_reveal != true) return;
  // Several reveals in quick succession make one sound. The first has no earlier time to compare
  // with and always plays.
  if (!record->last_reveal_sound || wall_time() - *record->last_reveal_sound >= 1) play_reveal_sound(player, *record);
}

void mark_all_entries_as_revealed(const std::string& player) {
  PlayerRecord* record = record_of(player);
  if (!record) return;
  bool any = false;
  for (const auto& [category, registered] : state->categories) {
    std::set<Name>& revealed = revealed_in(record->stored_data, category);
    for (const auto& [id, entry] : registered.entries)
      if (revealed.insert(id).second) {
        any = true;
        // Adds 1 for a hidden entry and 0 for an open one, which goes into the set but was counted
        // from the start. The call of revealed_in above has made sure that the count has its
        // starting value.
        record->stored_data.revealed_count[category] += *entry.hidden;
      }
  }
  if (!any) return tell(player, S("All help entries are already revealed.").str());
  record->entry_textlist_needs_updating = record->has_news = true;
  // Played whatever the player's setting is, since the player is told of the result here anyway.
  play_reveal_sound(player, *record);
  tell(player, S("All help entries revealed!").str());
}

bool entry_viewed(const std::string& player, Name category, Name id) {
  const auto entry = get_entry(category, id);
  const PlayerRecord* record = record_of(player);
  if (!entry || !record) return false;
  // Looks without making a set, so that a mere question leaves the record as it was.
  const auto viewed = record->stored_data.viewed.find(entry->category);
  return viewed != record->stored_data.viewed.end() && viewed->second.contains(entry->id);
}

bool entry_revealed(const std::string& player, Name category, Name id) {
  const auto entry = get_entry(category, id);
  const PlayerRecord* record = record_of(player);
  if (!entry) return false;
  // Asked before the record is needed: an open entry is revealed to everybody, even to somebody
  // without a record.
  if (!*entry->entry->hidden) return true;
  if (!record) return false;
  const auto revealed = record->stored_data.revealed.find(entry->category);
  return revealed != record->stored_data.revealed.end() && revealed->second.contains(entry->id);
}

std::optional<int> get_viewed_count(const std::string& player, Name category) {
  PlayerRecord* record = record_of(player);
  if (!record) return {};
  // Called for its effect: it makes the count if there is none, so the lookup below finds a proper
  // starting value. The result is empty only for an unknown player; an unknown category gives 0.
  viewed_in(record->stored_data, category);
  return record->stored_data.viewed_count[category];
}
std::optional<int> get_revealed_count(const std::string& player, Name category) {
  PlayerRecord* record = record_of(player);
  if (!record) return {};
  revealed_in(record->stored_data, category);
  return record->stored_data.revealed_count[category];
}
std::optional<int> get_hidden_count(const std::string& player, Name category) {
  const auto revealed = get_revealed_count(player, category);
  // Whatever isn't revealed is hidden: 4 entries with 3 revealed leave 1.
  return revealed ? std::optional(get_entry_count(category) - *revealed) : std::nullopt;
}

Selection get_selection(const std::string& player) {
  const PlayerRecord* record = record_of(player);
  return record && record->category ? Selection{record->category, record->entry} : Selection{};
}

void save_to_file() {
  if (world_folder().empty()) return;
  std::vector<Value::Entry> players;
  // All records are written, also those of players who haven't joined since the file was read. The
  // file is replaced as a whole, so leaving them out would lose their discoveries.
  for (auto& [name, record] : state->players) {
    players.emplace_back(name, to_value(record.stored_data));
    record.has_news = false;
  }
  const std::string text = serialize(Value::table({{"players_stored_data", Value::table(std::move(players))}}));
  if (write_file(state_file(), text)) log_action("[doc] Wrote player data into ", state_file(), ".");
  else log_error("[doc] Failed to write player data into ", state_file(), ".");
}

}  // namespace tarnwick::doc
