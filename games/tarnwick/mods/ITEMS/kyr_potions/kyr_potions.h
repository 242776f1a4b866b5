// Status effects of players and mobs. Code gives them with a factor (a speed, the seconds between two hits, ...),
// players think in levels: I, II, III. Of two of one kind the stronger one stays, at least as long as the weaker one
// had left. Potions and brewing: potions.h.
#pragma once
#include "kyr_damage/kyr_damage.h"

namespace tarnwick::kyr_potions {

inline constexpr double INF = std::numeric_limits<double>::infinity();  // seconds of an effect without an end

// False when nothing was given: no such effect, nobody who could have it, or a stronger one is there.
bool give_effect(Name effect, Object object, double factor, double seconds, bool no_particles = false);
bool give_effect_by_level(Name effect, Object object, double level, double seconds, bool no_particles = false);
bool clear_effect(Object object, Name effect);            // false when there is no such effect
void _reset_effects(Object object, bool set_hud = true);  // ends them all

// What one effect is on one player or mob. The record is live: whoever asks for it may change it.
struct EffectValues {
  double dur = 0, timer = 0;  // seconds in all, and those that are over; the timer of one without an end stands still
  double factor = 0;          // of effects that have one
  double step = 0, hit_timer = 0;  // seconds between two hits, and since the last one
  bool no_particles = false;
  int hud_index = 0;  // the place on the player's screen, from 1

  // What single effects remember.
  bool blocked = false;               // conduit power: out of the water
  double absorb = 0;                  // absorption: damage still to absorb
  double flash = 0;                   // darkness: where the fog begins, and
  bool flashdir = false;              // whether it rises
  bool high = false;                  // nausea: the wide view
  int vignette = 0;                   // frost, blindness: the picture over the view
  std::optional<Vec> old_size{};      // invisibility: of a mob
  std::map<Object, int> waypoints{};  // glowing: the mark that each player sees
};
bool has_effect(Object object, Name effect);
EffectValues* get_effect(Object object, Name effect);  // nothing without it; valid until it ends
int get_effect_level(Object object, Name effect);      // 0 without it

// Short for give_effect.
struct Giver {
  Name effect;
  bool operator()(Object object, double factor, double seconds) const {
    return give_effect(effect, object, factor, seconds);
  }
};
inline constexpr Giver strength_func{"strength"}, leaping_func{"leaping"}, weakness_func{"weakness"},
    swiftness_func{"swiftness"}, slowness_func{"slowness"}, withering_func{"withering"}, poison_func{"poison"},
    regeneration_func{"regeneration"}, bad_omen_func{"bad_omen"}, invisiblility_func{"invisibility"},
    water_breathing_func{"water_breathing"}, fire_resistance_func{"fire_resistance"}, night_vision_func{"night_vision"};

// At once. Below 0 it harms; the undead take one for the other. False when nothing happened.
bool healing_func(Object object, double amount, Object by = {});
void make_invisible(Object object, bool hide);
// The fire at a place and beside it, or in a square that reaches so far. True when there was any.
bool _extinguish_nearby_fire(Vec pos, std::optional<double> radius = {});
void _use_potion(Object object, Text color);               // is heard and seen to drink
inline constexpr Field<std::string> _thrower{"_thrower"};  // of a thrown potion: the player
bool is_obj_hit(Object thrown, Vec pos);                   // whether it has met a mob or another player

// Haste and fatigue change what items can do. 0 and 1 = neither faster nor slower.
inline constexpr double LONGEST_MINING_TIME = 300, LONGEST_PUNCH_INTERVAL = 10;
double get_total_haste(Object object);
double get_total_fatigue(Object object);
// Those of an item, scaled; valid until the game ends.
const ToolCaps& apply_haste_fatigue(const ToolCaps& caps, double haste, double fatigue);
ItemStack hf_update_internal(ItemStack hand, Object object);  // the item of the bare hand as this one has it
void update_haste_and_fatigue(Player player);                 // when they punch
void _reset_haste_fatigue_item_meta(Player player);           // all items are as usual until then

// Effects are registered while modules load. Wrong ones throw.
struct EffectDef {
  Name name;
  Text description;
  Handler<std::string(double factor)> get_tt;     // the line in tooltips
  Text icon;                                      // not given: "MODULE_effect_NAME.png"
  Handler<bool(Object)> res_condition;            // true: immune to it
  Handler<void(Object, double factor)> on_start;  // with a factor also when it is given again
  Handler<void(Object, double factor)> on_load;   // it comes back with its player or mob
  Handler<void(double seconds, Object, double factor, double duration)> on_step;
  Handler<void(Object, double factor, double duration)> on_hit_timer;
  bool timer_uses_factor;                   // the factor is the time between two hits,
  Maybe<double> hit_timer_step;             // or this
  Handler<void(Object)> on_end, after_end;  // before and after its values go; may run once more without them
  Handler<void(Object)> on_save_effect;     // drops what must not be saved
  Text particle_color;                      // "#3000EE" unless given
  bool uses_factor;
  Maybe<double> lvl1_factor, lvl2_factor;  // 1 and twice the first; a second one that is lower: less is stronger
  Maybe<Name> damage_modifier;             // changes hits with this flag, all for "",
  bool dmg_mod_is_type;                    // or those of this type
  Handler<std::optional<double>(double damage, EffectValues&)> modifier_func;  // what is left of it; not given: nothing
  Default<-50.0> modifier_priority;
  struct ItemSpeed {
    bool factor_is_positive;  // 0.2 stands for 1.2 times as fast; else the factor itself counts
  };
  Maybe<ItemSpeed> affects_item_speed;
};
void register_effect(const EffectDef& def);

struct Effect : EffectDef {
  bool inv_factor;  // a smaller factor is the stronger one
  double level_to_factor(double level) const;
  double factor_to_level(double factor) const;  // a whole number, or infinite
  double a, b;                                  // of the curve between both
};
const Effect* find_effect(Name effect);
const std::vector<const Effect*>& registered_effects();  // in the order of registration

// Asked before any effect is given: true = immune to it.
void register_generic_resistance_predicate(Handler<bool(Object, Name effect)> predicate);

// While the predicate is true, the hearts of the player's health bar look like this. Low priorities are asked first.
struct HpModifier {
  Handler<bool(Player)> predicate;
  Text icon;
  Maybe<double> priority;
};
void register_hp_hudbar_modifier(const HpModifier& modifier);

// Mobs. Every one has the field, which holds its effects as they were saved; entities without it have none.
inline constexpr Field<Value> _kyr_potions{"_kyr_potions"};
inline constexpr Field<bool> is_boss{"is_boss"};                // knows no effects
inline constexpr Field<bool> harmed_by_heal{"harmed_by_heal"};  // undead
void _load_entity_effects(Object mob);                          // from that field, when it wakes
void save_entity_effects(Object mob);                           // into it, before it is saved

// The same for players, with their metadata. It happens by itself when they join and leave.
void _load_player_effects(Player player);
void _save_player_effects(Player player);
void _clear_cached_effect_data(Object object);  // nothing runs: the effects are only forgotten
// What is seen of effects: the icons on the player's screen, made when they join, and a particle around who has one.
void potions_init_icons(Player player);
void potions_set_hud(Player player);
void _add_spawner(Object object, Text color);

}  // namespace tarnwick::kyr_potions
