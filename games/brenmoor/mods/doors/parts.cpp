/*
 * Holds what hinged doors and trapdoors have in common: the sets of their node names, ownership,
 * locks and the methods of Door. Registration fills the sets through known_doors and
 * known_trapdoors, and get looks up the node at a place in them. Door::toggle then hands over to
 * door_toggle or trapdoor_toggle, which make the change. An owner kept in the older field is moved
 * before the right is asked.
 */
#include "doors/parts.h"

namespace brenmoor::doors {
namespace {

struct State {
  std::set<Name> doors, trapdoors;
};
PerGame<State> state;

// Only the owner gets a secret. The first one offered is stored, and later calls return that same
// one, so keys made at different times carry the same secret.
std::optional<Lock> lend_secret(Pos pos, Object player, const std::string& offered, const LockTexts& texts) {
  replace_old_owner_information(pos);
  Metadata& lock = meta(pos);
  const std::string owner = lock.text("owner");
  if (owner != player.name()) {
    record_violation(pos, player.name());
    tell(player.name(), S(texts.refusal).str());
    return {};
  }
  if (lock.text("key_lock_secret").empty()) lock.set("key_lock_secret", offered);
  return Lock{lock.text("key_lock_secret"), S(texts.description).str(), owner};
}

}  // namespace

std::set<Name>& known_doors() { return state->doors; }
std::set<Name>& known_trapdoors() { return state->trapdoors; }
const std::set<Name>& registered_doors() { return state->doors; }
const std::set<Name>& registered_trapdoors() { return state->trapdoors; }

void replace_old_owner_information(Pos pos) {
  if (!has_meta(pos)) return;
  Metadata& door = meta(pos);
  const std::string owner = door.text("doors_owner");
  if (!owner.empty()) {
    door.set("owner", owner);
    door.remove("doors_owner");
  }
}

bool can_dig_door(Pos pos, Object digger) {
  replace_old_owner_information(pos);
  return default_::can_interact_with_node(digger, pos);
}

bool is_doors_upper_node(Pos pos) { return node_name(pos) == "doors:hidden"; }

Name with_module(Name name) { return contains(name.text(), ":") ? name : Name(cat("doors:", name)); }

// One named sound among these four keeps the whole set; its gaps aren't filled with wooden ones.
Sounds or_wooden(const Sounds& sounds) {
  for (const Sound& sound : {sounds.footstep, sounds.dig, sounds.dug, sounds.place})
    if (!sound.name.empty()) return sounds;
  return default_::node_sound_wood_defaults();
}

void set_owner(Pos pos, Object placer, Text description) {
  meta(pos).set("owner", placer.name());
  meta(pos).set("infotext", cat(description, "\n", S("Owned by @1", placer.name())));
}

void protect(ItemDef& def, const LockTexts& texts) {
  def.can_dig = can_dig_door;
  def.fields.set(on_blast({}));
  // The player is passed on, so the toggle itself still asks for the right or the key.
  def.fields.set(on_key_use([](Pos pos, Object player) {
    if (const auto door = get(pos)) door->toggle(player);
  }));
  def.fields.set(on_skeleton_key_use([texts](Pos pos, Object player, const std::string& offered) {
    return lend_secret(pos, player, offered, texts);
  }));
}

void play_move(Pos pos, const DoorField& kind, bool opens) {
  // The bool serves as index: 0 for closing and 1 for opening, the order in which door_field fills
  // the arrays.
  play_sound({kind.sounds[opens], kind.gains[opens]}, {.pos = Vec(pos), .distance = 10}, true);
}

std::optional<Door> get(Pos pos) {
  const Name name = node_name(pos);
  if (!state->doors.contains(name) && !state->trapdoors.contains(name)) return {};
  return Door{pos};
}

bool Door::state() const {
  const Name name = node_name(pos);
  if (registered_trapdoors().contains(name)) return ends_with(name, "_open");
  // Odd states are open. A door without metadata counts as closed.
  return has_meta(pos) && meta(pos).whole("state") % 2 == 1;
}
bool Door::toggle(Object player) const {
  const bool is_trapdoor = registered_trapdoors().contains(node_name(pos));
  return is_trapdoor ? trapdoor_toggle(pos, {}, player) : door_toggle(pos, {}, player);
}
// The state is asked first, because the toggle would close a door that is open already.
bool Door::open(Object player) const { return !state() && toggle(player); }
bool Door::close(Object player) const { return state() && toggle(player); }

}  // namespace brenmoor::doors
