// Potions: drunk, thrown, left as a cloud, or shot on the tip of an arrow. The potion "swiftness" is the item
// "kyr_potions:swiftness", with "_splash", "_lingering" and "_arrow" after its name the other forms.
#pragma once
#include "kyr_potions/kyr_potions.h"

namespace tarnwick::kyr_potions {

inline constexpr double POTENT_FACTOR = 2, PLUS_FACTOR = 8.0 / 3, INV_FACTOR = 0.5;  // of a duration, for each step
inline constexpr double DURATION = 180, DURATION_INV = DURATION * INV_FACTOR, DURATION_POISON = 45;
inline constexpr double SPLASH_FACTOR = 0.75, LINGERING_FACTOR = 0.25;

// How strong a stack of potions is: levels above the first one, and steps that it lasts longer.
struct Strength {
  int potent = 0, plus = 0;
};
Strength strength_of(const ItemStack& potion);
void set_strength(ItemStack& potion, Strength strength);  // and its description

struct EffectEntry {
  Name effect;
  Maybe<bool> uses_level;  // a stronger potion gives a higher level, for a shorter time; not given: as the effect
  Default<1> level, level_scaling;  // of a plain potion, and what each of its levels adds
  Default<180.0> dur;
  Default<true> dur_variable;  // else it always lasts so long
  bool effect_stacks;          // the level is added to what is there
};
struct Dose {
  int level;
  double seconds;
};
Dose dose_of(const EffectEntry& entry, Strength strength);

struct PotionDef {
  Name name;
  Text desc_prefix, desc_suffix;                   // around "Potion"
  Text _tt;                                        // a line of the tooltip,
  Handler<std::string(double level)> _dynamic_tt;  // and one that depends on the level
  Text _longdesc;                                  // needed with effects
  Default<1> stack_max;
  Text image, color;  // the image is made from the colour unless given
  Groups groups;      // of the drinkable one, in place of the usual ones
  bool nocreative;
  List<EffectEntry> _effect_list;
  Maybe<bool> uses_level;  // not given: as its effects
  Default<true> drinkable, has_splash, has_lingering;
  bool has_arrow;
  Maybe<bool> has_potent;                          // it can be brewed stronger; not given: when it uses levels
  Default<2> default_potent_level;                 // of the stronger one
  Default<1> default_extend_level;                 // steps of the longer one
  Handler<void(Player, int level)> custom_on_use;  // once it is drunk
  // On everybody whom any form reaches, with who threw or shot it; true = it did something.
  Handler<bool(Object, double level, int plus, Object by)> custom_effect;
  Handler<void(Vec pos, int level)> custom_splash_effect;  // where the bottle breaks
  // In each second of the cloud; true shortens its life.
  Handler<bool(Vec pos, double radius, int level)> custom_linger_effect;
};
void register_potion(const PotionDef& def);  // while modules load; throws when it makes no sense

// What all forms of a potion share. `register_potion` makes those that a potion has; here they are one by one, of the
// module that loads: "NAME_splash", "NAME_lingering" and "NAME_arrow".
struct Variant {
  Text _tt;
  Handler<std::string(double level)> _dynamic_tt;
  Text _longdesc;
  bool no_effect;  // the help says nothing but that
  bool nocreative;
  List<EffectEntry> _effect_list;
  bool uses_level, has_potent, has_plus;
  int _default_potent_level, _default_extend_level;
  Handler<bool(Object, double level, int plus, Object by)> custom_effect;
  Handler<void(Vec pos, int level)> on_splash;
  Handler<bool(Vec pos, double radius, int level)> while_lingering;
  bool instant;  // has no effects that last
};
void register_splash(Name name, Text description, Text color, const Variant& variant);
void register_lingering(Name name, Text description, Text color, const Variant& variant);
void register_arrow(Name name, Text description, Text color, const Variant& variant);

struct Potion {
  Name item;  // the drinkable one
  bool has_splash, has_lingering, has_arrow;
};
const Potion* find_potion(Name item);
const std::vector<Potion>& registered_potions();

// On the items of all forms.
inline constexpr Field<List<EffectEntry>> _effect_list{"_effect_list"};
inline constexpr Field<Handler<std::string(double level)>> _dynamic_tt{"_dynamic_tt"};
inline constexpr Field<bool> uses_level{"uses_level"}, has_potent{"has_potent"}, has_plus{"has_plus"};
inline constexpr Field<int> _default_potent_level{"_default_potent_level"},
    _default_extend_level{"_default_extend_level"};

// Brewing. What the ingredient makes of a bottle; empty when nothing comes of it.
ItemStack get_alchemy(Name ingredient, const ItemStack& potion);

// While modules load. Each ingredient and potion once; throws otherwise.
using Brews = std::map<Name, Name>;  // what goes in, and what comes out
void register_ingredient_potion(Name potion, const Brews& by_ingredient);
void register_water_brew(Name ingredient, Name potion);
void register_awkward_brew(Name ingredient, Name potion);
void register_mundane_brew(Name ingredient, Name potion);
void register_thick_brew(Name ingredient, Name potion);
void register_table_modifier(Name ingredient, const Brews& by_potion);
void register_inversion_recipe(Name potion, Name inverted);  // by a fermented spider eye, in all forms
void register_meta_modifier(Name ingredient, Handler<ItemStack(const ItemStack& potion)> modify);

}  // namespace tarnwick::kyr_potions
