// Held buttons: who holds the left one goes on digging and hitting, who holds the right one goes on placing.
#pragma once
#include "engine/terminal/hand.h"

namespace engine {

class LeftLying;

// The keys stay down, as with Hand::keys. From now on the buttons among them do their work while time passes.
void hold_buttons(Hand& hand, Controls keys);
void note_door_click(Player player, Pos door);  // a button that is held at once from then on doesn't turn it again
bool are_buttons_held(Player player);
bool spares_ore(Player player);  // whether it has come to one that their tool would spoil
inline constexpr const char* told_spared = ", which would drop nothing to this tool; dig digs it all the same";
std::optional<Pos> dug_by_held_key(Player player);  // the node at which they are
// Who has been told what waits below a node, and then presses the dig key on it, has agreed to that.
void warn_of_digging(Player player, Pos pos);
bool has_agreed_to_dig(Player player, Pos pos);
void begin_held_work(Hand& hand, double seconds);  // before a step of the game
void end_held_work(Hand& hand, double seconds);    // after it
// Whether they have dug something since they were last asked for which they have no room.
bool leaves_behind(Player player);
// Who has no room for what they dig is stopped by a find such as a diamond, once for each kind.
bool note_finds_left(Player player, const LeftLying& lying);  // whether there is a new one
std::string take_find_left(Player player);                    // "a find: you have no room for Diamond", or ""

double height_of(const ItemDef& def);  // of its top above the middle of its node: above a slab or a rail there is room
// Whether a thing would go into their own legs or head there, and reach higher than a carpet, say.
bool fills_own_body(Player player, Pos place, const ItemDef& thing, double low = 0.1);
// A friend or an animal into whom it would go; else "".
std::string who_stands_at(Player builder, Pos place, const ItemDef& thing);
bool stands_in_the_way(Player player, const Pointed& what, const ItemStack& held);
// Nobody means their own legs, in which the block would hold them. Who stands at the edge of the next place is no bar.
bool builds_into_own_legs(Player player, const Pointed& what);

bool is_pet(Object object);                        // nobody who digs means it
std::optional<Pointed> node_ahead(Player player);  // that they would dig if nobody stood before it
bool bears_shield(Player player);                  // at the arm
bool raises_shield(Player player);                 // with the place key, unless they look at a chest, say
// What the held key is for: who raises their shield behind their own dog doesn't tell it to sit.
Pointed past_pet(Player player, const Pointed& what);

// Whoever is still falling onto that node lands first: a fast pickaxe opens the ground faster than one falls.
bool falls_onto(Player player, Pos pos);

}  // namespace engine
