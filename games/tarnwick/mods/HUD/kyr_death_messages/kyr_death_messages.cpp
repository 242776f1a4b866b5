/*
 * Tells everybody how a player died. load copies the table of texts into the state, where
 * messages() lets others change them, and registers two handlers with kyr_damage. The damage
 * handler, note_assist, remembers for five seconds who hurt somebody; the death handler lets
 * message choose the most telling text from the reason, its source and that memory.
 */
#include "kyr_colors/kyr_colors.h"
#include "kyr_death_messages/kyr_death_messages.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_death_messages {
namespace {

constexpr double ASSIST_TIMEOUT_SEC = 5;

// The texts for one type of damage: @1 is the victim, @2 the killer or the one who hurt the victim
// before, @3 the item. message passes over an empty one.
struct Row {
  Name type;
  const char *plain, *assist, *killer, *item;
};
constexpr Row rows[] = {
    {"in_fire", "@1 went up in flames", "@1 walked into fire whilst fighting @2", "", ""},
    {"lightning_bolt", "@1 was struck by lightning", "@1 was struck by lightning whilst fighting @2", "", ""},
    {"on_fire", "@1 burned to death", "@1 was burnt to a crisp whilst fighting @2", "", ""},
    {"lava", "@1 tried to swim in lava", "@1 tried to swim in lava to escape @2", "", ""},
    {"hot_floor", "@1 discovered the floor was lava", "@1 walked into danger zone due to @2", "", ""},
    {"in_wall", "@1 suffocated in a wall", "@1 suffocated in a wall whilst fighting @2", "", ""},
    {"drown", "@1 drowned", "@1 drowned whilst trying to escape @2", "", ""},
    {"starve", "@1 starved to death", "@1 starved to death whilst fighting @2", "", ""},
    {"cactus", "@1 was pricked to death", "@1 walked into a cactus whilst trying to escape @2", "", ""},
    {"fall", "@1 hit the ground too hard", "@1 hit the ground too hard whilst trying to escape @2", "", ""},
    {"fly_into_wall", "@1 experienced kinetic energy", "@1 experienced kinetic energy whilst trying to escape @2", "",
        ""},
    {"out_of_world", "@1 fell out of the world", "@1 didn't want to live in the same world as @2", "", ""},
    {"generic", "@1 died", "@1 died because of @2", "", ""},
    {"magic", "@1 was killed by magic", "@1 was killed by magic whilst trying to escape @2",
        "@1 was killed by @2 using magic", "@1 was killed by @2 using @3"},
    {"dragon_breath", "@1 was roasted in dragon breath", "", "@1 was roasted in dragon breath by @2", ""},
    {"wither", "@1 withered away", "@1 withered away whilst fighting @2", "", ""},
    {"wither_skull", "@1 was killed by magic", "", "@1 was shot by a skull from @2", ""},
    {"anvil", "@1 was squashed by a falling anvil", "@1 was squashed by a falling anvil whilst fighting @2", "", ""},
    {"falling_node", "@1 was squashed by a falling block", "@1 was squashed by a falling block whilst fighting @2", "",
        ""},
    {"mob", "", "", "@1 was slain by @2", "@1 was slain by @2 using @3"},
    {"player", "", "", "@1 was slain by @2", "@1 was slain by @2 using @3"},
    {"arrow", "", "", "@1 was shot by @2", "@1 was shot by @2 using @3"},
    {"fireball", "", "", "@1 was fireballed by @2", "@1 was fireballed by @2 using @3"},
    {"thorns", "", "", "@1 was killed trying to hurt @2", "@1 tried to hurt @2 and died by @3"},
    {"explosion", "@1 blew up", "", "@1 was blown up by @2", "@1 was blown up by @2 using @3"},
    {"cramming", "@1 was squished too much", "@1 was squashed by @2", "", ""},
    {"fireworks", "@1 went off with a bang", "", "", "@1 went off with a bang due to a firework fired by @2 from @3"},
    {"sweet_berry", "@1 died a sweet death", "@1 was poked to death by a sweet berry bush whilst trying to escape @2",
        "", ""},
};

// Who has hurt somebody a short while ago.
struct Assist {
  std::string name;
  Delayed job;
};
struct State {
  std::map<Name, Messages> messages;
  std::map<Object, Assist> assist;
};
PerGame<State> state;

// Only an item that somebody gave a name is worth telling.
std::string item_text(Object killer) {
  const ItemStack item = kyr_util::get_wielded_item(killer);
  const std::string& name = item.meta().text("name");
  // Without a name the result is empty, and message turns to the text that names just the killer.
  if (name.empty()) return "";
  const std::string text = cat("[", typed_line(name), "]");
  return kyr_enchanting::is_enchanted(item.name) ? colored(kyr_colors::AQUA, text) : text;
}

// TNT, and an arrow or spear whose shooter is gone, are called as their items.
std::string name_of_killer(Object killer) {
  const std::string name = kyr_util::get_object_name(killer);
  // A result that differs from the entity's own name is a real name and is used as it is.
  if (name != killer.entity_name().str()) return name;
  constexpr std::string_view ending = "_entity";
  // "a:dart_entity", for example, is looked up as the item "a:dart".
  const ItemDef* item = find_item(name.ends_with(ending) ? name.substr(0, name.size() - ending.size()) : name);
  const Name shown = Name(killer.properties().item);
  if (!item && !shown.empty()) item = find_item(shown);  // a spear
  // If no item is found either, the bare entity name remains.
  return item ? ItemStack(item->name).short_description() : name;
}

// Tries the texts from the most to the least detailed: killer with item, killer, assist, plain. A
// firework fired from an unnamed item, for example, has neither a killer nor an assist text and
// ends at "went off with a bang".
std::string message(Object dead, const kyr_damage::Reason& reason) {
  const std::string victim = kyr_util::get_object_name(dead);
  // An unknown type gets an empty set here, so it falls through to the last line, which shows the
  // type itself.
  const Messages& set = state->messages[reason.type];
  if (reason.source) {
    const std::string killer = name_of_killer(reason.source), item = item_text(reason.source);
    if (!set.item.empty() && !item.empty()) return S(set.item.c_str(), victim, killer, item);
    if (!set.killer.empty()) return S(set.killer.c_str(), victim, killer);
  }
  const auto assist = state->assist.find(dead);
  if (!set.assist.empty() && assist != state->assist.end()) return S(set.assist.c_str(), victim, assist->second.name);
  if (!set.plain.empty()) return S(set.plain.c_str(), victim);
  return cat("kyr_death_messages.messages.", reason.type, " ", victim);
}

void note_assist(Object hurt, double damage, const kyr_damage::Reason& reason) {
  // Expects the health from before the blow. A deadly blow isn't noted: with health 4 and damage
  // 4, an earlier entry stays as the assist. Players are remembered as the source for whomever
  // they hurt, but a creature that hurts a player isn't.
  if (hurt.health() - damage <= 0 || !reason.source || !(reason.source.is_player() || !hurt.is_player())) return;
  Assist& assist = state->assist[hurt];
  // Otherwise the old timer would erase the new entry too early: after hits at 0 and 3 seconds it
  // would go at 5 instead of 8.
  assist.job.cancel();
  assist = {kyr_util::get_object_name(reason.source), after(ASSIST_TIMEOUT_SEC, [hurt] { state->assist.erase(hurt); })};
}

void load() {
  // The order must be that of the fields in both Row and Messages; as these are all strings, a
  // swap would still compile.
  for (const auto& [type, plain, assist, killer, item] : rows) state->messages[type] = {plain, assist, killer, item};
  kyr_damage::register_on_death([](Object dead, kyr_damage::Reason& reason) {
    // Old things and creatures may have names of several lines, and a second one could look like that of somebody else.
    if (settings().flag("kyr_showDeathMessages", true) && dead.is_player())
      tell_all(replace_all(message(dead, reason), "\n", " "));
  });
  kyr_damage::register_on_damage(note_assist);
}

const Module module{"kyr_death_messages", {.needs = {"kyr_damage"}}, load};

}  // namespace

// The map itself, not a copy: message reads it at each death, so a change counts from the next
// one.
std::map<Name, Messages>& messages() { return state->messages; }

}  // namespace tarnwick::kyr_death_messages
