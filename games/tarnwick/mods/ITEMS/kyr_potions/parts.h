// The files of the module, in the order in which they load, and what they share.
#pragma once
#include "kyr_potions/potions.h"

namespace tarnwick::kyr_potions {

void load_effects();      // giving, steps, saving
void load_effect_hud();   // hearts, icons, the absorption bar
void load_effect_list();  // what each effect does
void load_item_speed();   // haste, fatigue, conduit power
void load_command();
void load_splash();
void load_lingering();
void load_potion_list();
void load_bottles();
void load_brewing();

// Ten steps of 0.1 s are a whole second.
inline bool reached(double time, double end) { return to_micros(time) >= to_micros(end); }

// Than the one that somebody has already.
bool is_weaker(const Effect& effect, double factor, const EffectValues& present);

// The player's screen.
void show_time(Player player, const EffectValues& values);
std::string level_text(const Effect& effect, const EffectValues& values);  // "II"
std::string time_text(const EffectValues& values);                         // "1:26"

// Players and mobs gain health, up to their full one; nobody else does.
bool heal(Object object, double amount, Name why);
void breathe(Player player);   // as if the head were in the air
bool has_mind(Object object);  // a player or mob: whom potions reach

ItemDef variant_item(const Variant& variant, Text description, const std::string& image, Groups groups);
std::string bottle_image(Text color);  // of what is drunk

// Gives one effect of a potion. It lasts as long as that of a drunk one, so many times.
struct Share {
  double variable = 1;  // unless its duration is fixed
  double always = 1;
};
bool give_dose(Object object, const EffectEntry& entry, Strength strength, Share share = {});

// Of a flying bottle or arrow.
inline constexpr Field<int> _potency{"_potency"}, _plus{"_plus"};
Strength flying_strength(Object object);
Object thrower_of(Object flying);  // or who shot it; nobody: a dispenser

// Splash and lingering potions fly alike; only what they do where they break differs.
struct Bottle {
  const char* suffix;  // of the item's name
  Name group;
  const char* image;
  Text help;  // stands before that of the potion
};
using Breaks = Handler<void(Vec pos, Strength strength, Object by)>;
void register_thrown(
    Name potion, Text description, Text color, const Variant& variant, const Bottle& bottle, Breaks breaks);
Particles droplets(Name potion, const Variant& variant, Text color);  // with their texture alone
Variant water_bottle(Text longdesc);                                  // the potion "water"
inline constexpr const char* colorize = "^[colorize:";

}  // namespace tarnwick::kyr_potions
