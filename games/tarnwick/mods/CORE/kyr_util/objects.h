// Players and entities alike: hurting them, naming them, what they carry and may change.
#pragma once
#include "kyr_damage/kyr_damage.h"

namespace tarnwick::kyr_util {

// Objects and items. An entity may take damage in its own way.
inline constexpr Field<Handler<void(Object self, double damage, const kyr_damage::Reason&)>> takes_damage{
    "deal_damage"};
inline constexpr Field<int> _kyr_uses{"_kyr_uses"};  // of an item that digs nothing, such as a bow
void deal_damage(Object target, double damage, const kyr_damage::Reason& reason = {});
double get_hp(Object object);                         // of mobs too, which count their health themselves
double calculate_durability(const ItemStack& stack);  // how many uses a new one has; enchantments give it more
void use_item_durability(ItemStack& stack, int uses);
// What an entity carries, when others may look into it: where it lies, or how to make it when it is first needed.
inline constexpr Field<Handler<Inventory*(Object self)>> carried{"inventory"};
inline constexpr Field<Handler<Inventory*(Object self)>> create_inventory{"create_inventory"};
Inventory* get_inventory(Object object, bool create = false);  // of a player or entity; nothing when it has none
ItemStack get_wielded_item(Object object);                     // of a player; empty for all others
std::string get_object_name(Object object);                    // its own, else that of its kind
Object replace_mob(Object object, Name entity);                // a new one stands in its place and looks the same way
std::optional<Pointed> get_pointed_thing(Player player, bool liquids = false);  // the first node within 5 nodes
Vec get_object_center(Object object);
// Only a bone that stands in place of the model's own is moved, and only when it would look different. Radians.
void set_bone_position(Object object, Name bone, std::optional<Vec> position, std::optional<Vec> rotation = {});
// True: it is protected against the player, and that counts as a violation.
bool check_area_protection(Pos corner, Pos other_corner, Object player = {}, double spacing = 4);
bool check_position_protection(Pos pos, Object player = {});

}  // namespace tarnwick::kyr_util
