// What players and others wear.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_armor {

// How a worn piece looks: always the same, or by what wears it.
struct WornTexture {
  WornTexture() = default;
  WornTexture(const char* image) : image(image), of() {}
  WornTexture(Text image) : image(image), of() {}
  WornTexture(Handler<std::string(Object wearer, const ItemStack&)> of) : image(), of(of) {}
  Text image;
  Handler<std::string(Object wearer, const ItemStack&)> of;
};

// Any item with an element can be worn in its place: "head", "torso", "legs" or "feet".
inline constexpr Field<Name> _kyr_armor_element{"_kyr_armor_element"};
inline constexpr Field<WornTexture> _kyr_armor_texture{"_kyr_armor_texture"};
// Mobs of that kind notice the wearer from so many times their usual distance.
inline constexpr Field<Name> _kyr_armor_mob_range_mob{"_kyr_armor_mob_range_mob"};
inline constexpr Field<double> _kyr_armor_mob_range_factor{"_kyr_armor_mob_range_factor"};
inline constinit Replaceable<std::optional<double>(Player wearer, Name mob)> player_view_range_factor;  // nothing = 1

// When it is put on and taken off.
inline constexpr Field<Handler<void(Object wearer, const ItemStack&)>> _on_equip{"_on_equip"}, _on_unequip{"_on_unequip"};
// Looks at what is worn, after it has changed.
inline constinit Replaceable<void(Object)> update;

// One of them goes into its place when that is free; with `swap` the whole stack, for what was there. Answers what is left.
inline constinit Replaceable<ItemStack(const ItemStack&, Object wearer, bool swap)> equip{
    [](const ItemStack& stack, Object, bool) { return stack; }};
// From the hand into its place when that is free.
inline constinit Replaceable<Answer(ItemStack&, Object player, const Pointed&)> equip_on_use;

// Trims: patterns on armour, in the colour of a mineral.
inline constinit Replaceable<void(ItemStack&, const std::string& trim, const std::string& color)> trim;
inline constinit Replaceable<bool(const ItemStack&)> is_trimmed;
inline constinit Replaceable<bool(Name item)> is_blacklisted;            // it can't be trimmed
inline constinit Replaceable<void(ItemStack&)> reload_trim_inv_image;    // after its name has changed
inline constinit Replaceable<Answer(ItemStack&)> wash_leather_armor;     // nothing for what is no leather armour

}  // namespace tarnwick::kyr_armor
