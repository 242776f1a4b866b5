/*
 * Keeps the achievements of a game and what players have reached of them, announces new ones and
 * shows them in a form. Progress is read from the world's store when a player is first asked
 * about, then lives in memory and is written back at each change. Crafting comes in through
 * on_craft and is counted until there is enough; then it takes the same way as a direct call,
 * through unlock_achievement. Pressing a row of the form draws it anew with that row chosen.
 */
#include "engine/server/achievements.h"
#include <algorithm>
#include "engine/client/chat.h"
#include "engine/client/forms.h"
#include "engine/server/commands.h"
#include "engine/server/play.h"
#include "engine/world/store.h"

namespace engine {
namespace {

constexpr std::string_view form_of = "__builtin:achievements:";  // then the name of the player whose they are

// An id leaves crafted when it enters ids, as its count is of no more use then.
struct Reached {
  std::set<std::string> ids;
  std::map<std::string, int> crafted;  // on the way to others
};
struct AchievementList {
  // In the order of registration, which is also the order of the rows in the form.
  std::vector<const Achievement*> all;
  std::unordered_map<std::string, Reached> players;
};
PerGame<AchievementList> achievement_list;

std::string key_of(const std::string& player) { return "achievements " + player; }

// The stored progress is read before anybody gets the entry, so a later save can't overwrite it
// with an empty one. References to entries last while others are added, as the map is an
// unordered_map.
Reached& reached_by(const std::string& player) {
  const auto [known, is_new] = achievement_list->players.try_emplace(player);
  Reached& reached = known->second;
  if (!is_new) return reached;
  const Value stored = deserialize(store().get(Store::world, key_of(player)).value_or(""));
  for (const auto& [_, id] : stored["ids"].entries()) reached.ids.insert(id.text());
  for (const auto& [id, count] : stored["crafted"].entries()) reached.crafted[id.text()] = count.whole();
  return reached;
}
void save(const std::string& player) {
  const Reached& reached = reached_by(player);
  Value crafted;
  for (const auto& [id, count] : reached.crafted) crafted.set(id, count);
  const Value all =
      Value::table({{"ids", Value::list({reached.ids.begin(), reached.ids.end()})}, {"crafted", crafted}});
  store().put(Store::world, key_of(player), serialize(all));
}

void count_crafted(const ItemStack& made, Player player) {
  for (const Achievement* a : achievement_list->all) {
    if (a->craft.empty() || !matches(made.name, a->craft) || has_achievement(player.name(), a->id)) continue;
    int& count = reached_by(player.name()).crafted[a->id.str()];
    // Counts items, not craftings: a recipe that makes 4 at once reaches a craft_count of 3 in one
    // go.
    count += made.count;
    // Unlocking saves by itself and erases the entry that count refers to, so count mustn't be
    // used after it.
    if (count >= a->craft_count) unlock_achievement(player.name(), a->id);
    else save(player.name());
  }
}

// One of them, on the right side of the form.
std::string details(const Achievement& a, bool is_reached) {
  // Leaves before title, icon and description are written, so none of them gets into the form's
  // text.
  if (a.secret && !is_reached) return cat("label[5.5,0.8;", form_escape(S("A secret").c_str()), "]");
  // "a, b" with both, and just the one without a comma when the other is empty.
  const std::string kind = cat(a.type, a.type.empty() || a.group.empty() ? "" : ", ", a.group);
  return cat("image[5.5,0.8;1.5,1.5;", form_escape(a.icon), "]label[7.2,0.8;", form_escape(a.title), "]label[7.2,1.4;",
      form_escape(kind), "]textarea[5.5,2.6;6,4;;;", form_escape(a.description), "]");
}

// chosen counts from 0, the rows of the form from 1. Past the end, as in an empty list, the right
// side stays empty.
void show(const std::string& player, Player to, std::size_t chosen) {
  const std::vector<const Achievement*>& all = achievement_list->all;
  const std::set<std::string>& reached = achievements_of(player);
  std::vector<std::string> lines;
  int count = 0;
  // Goes through the registered ones, so a stored id that the game no longer has isn't counted in
  // the heading.
  for (const Achievement* a : all) {
    const bool has = reached.contains(a->id.text());
    count += has;
    // Escaped one by one before they are joined: a comma in a title would otherwise begin another
    // row.
    lines.push_back(cat(has ? "+ " : "- ", form_escape(a->secret && !has ? S("A secret") : a->title)));
  }
  const std::string heading = S("Achievements of @1: @2 of @3", player, count, all.size());
  show_form(to, cat(form_of, player),
      cat("size[12,8]label[0,0;", form_escape(heading), "]text_list[0,0.8;5,6.2;which;", join(lines, ","), ";",
          chosen + 1, "]", chosen < all.size() ? details(*all[chosen], reached.contains(all[chosen]->id.text())) : "",
          "exit_button[4.5,7.2;3,0.8;close;", form_escape(S("Close").c_str()), "]"));
}

// The first one that a game registers brings the rest about.
void begin() {
  on_craft.add([](const ItemStack& made, Player player) { count_crafted(made, player); });
  on_form.add([](Player reader, const std::string& form, const FormFields& fields) {
    if (!form.starts_with(form_of)) return false;
    // The form's name tells whose list it is, as the reader may be somebody else. Row 2 becomes
    // chosen = 1.
    const int row = form_event(fields["which"]).index;
    if (row > 0 && !fields.quit()) show(form.substr(form_of.size()), reader, static_cast<std::size_t>(row) - 1);
    return true;
  });
}

}  // namespace

void register_achievement(Name id, const Achievement& achievement) {
  // Has to come before the list is added to, as an empty list is the sign that the callbacks are
  // still to be set.
  if (achievement_list->all.empty()) begin();
  Achievement* kept = keep(achievement);
  kept->id = id;
  // Registering an id again replaces the achievement in its old row instead of adding a second
  // one.
  const auto known = std::ranges::find(achievement_list->all, id, &Achievement::id);
  if (known == achievement_list->all.end()) achievement_list->all.push_back(kept);
  else *known = kept;
}

void unlock_achievement(const std::string& player, Name id) {
  const auto found = std::ranges::find(achievement_list->all, id, &Achievement::id);
  // The insertion comes last, so unknown ids and names without an account leave no trace; it fails
  // for an id already reached, which makes this happen once.
  if (found == achievement_list->all.end() || !read_account(player) || !reached_by(player).ids.insert(id.str()).second)
    return;
  const Achievement& a = **found;
  reached_by(player).crafted.erase(id.str());
  save(player);
  tell_all(S("@1 has reached \"@2\".", player, a.title));
  if (a.on_unlock) guarded("on_unlock of", id, [&] { a.on_unlock(player, a); });
}

const std::set<std::string>& achievements_of(const std::string& player) { return reached_by(player).ids; }

void show_achievements(const std::string& player, const std::string& to, Name chosen) {
  const auto& all = achievement_list->all;
  // An unknown or empty id chooses the first row. Only the reader has to be in the game.
  const auto found = std::ranges::find(all, chosen, &Achievement::id);
  if (const Player reader = find_player(to))
    show(player, reader, found == all.end() ? 0 : static_cast<std::size_t>(found - all.begin()));
}

}  // namespace engine
