// How things are called before a player: by their descriptions, never by the names that the code uses.
#pragma once
#include "engine/objects/player.h"

namespace engine {

std::string called(Name item);               // "Oak Wood"; made from the name itself when it has no description
Pos lower_half_at(Pos pos);                  // of the upper half of a door the lower one, which is clicked for both
std::string called_at(Pos pos);              // what stands there; the upper half of a door is the door
std::string called(const ItemStack& stack);  // "5 Stone", "Wooden Pickaxe, 78% left", "nothing"
// Neither enchanted nor named at an anvil: such a one goes before those that are missed.
bool is_plain(const ItemStack& stack);
std::vector<ItemStack> packed_in(const ItemStack& box);  // what it carries in it
std::string called(Object object);                       // "Zombie", a player's name, what the item is that lies there
std::string called(const Pointed& what);                 // what is aimed at, with all that it tells: `Sign "Home"`
std::string with_name(const ItemStack& stack);           // "5 Stone (ground:stone)", for those who want to `give` it
std::string with_name(Object object);

bool is_open_door(Pos pos);       // where its name doesn't say so
bool is_creature(Object object);  // or a player
bool lives(Object object);        // or breaks after some blows; what lies on the ground doesn't
double health_of(Object object);  // creatures may keep their own
// "anna and Pig sit there": cats like carts, too; "" when nobody does.
std::string told_riders(Object seat, Object left_out = {});
std::string told_armor(Object creature);  // " with Golden Helmet and Iron Boots"; ""
bool can_be_seen(Object object);          // not what only carries a picture or a text, such as that of a sign

// Texts that a player reads as one line: without colours and without breaks.
std::string one_line(std::string_view text);
std::string rounded(double number);    // at most one decimal
std::string place_text(Vec pos);       // "(1.5,8.5,0)"
std::string compass_text(double yaw);  // "north-west"
// "facing north", and for a cart that rolls, perhaps backwards, "going south".
std::string way_of(Object object, const char* faces = "facing ", const char* goes = "going ");

}  // namespace engine
