// effects.cpp: who has which effects, how strong and for how long.
#include <deque>
#include "engine/server/saving.h"
#include "kyr_potions/parts.h"

namespace tarnwick::kyr_potions {
namespace {

// An effect together with the objects that have it now. The map is ordered, which step relies on
// to find its place again after entries vanish.
struct Kind {
  Effect effect;
  std::map<Object, EffectValues> on;
};
struct State {
  // A deque keeps its elements where they are when more are appended. by_name, registered and the
  // damage modifiers hold pointers or references into it, so a vector would not do.
  std::deque<Kind> kinds;
  std::unordered_map<Name, Kind*> by_name;
  std::vector<const Effect*> registered;
  // Each returns true when the object is immune to the named effect.
  std::vector<Handler<bool(Object, Name)>> predicates;
};
PerGame<State> state;

Kind* find_kind(Name name) {
  const auto found = state->by_name.find(name);
  return found == state->by_name.end() ? nullptr : found->second;
}
// The pointer is good until the entry is erased. Callbacks can end effects, so look the values up
// again after running one.
EffectValues* find_values(Kind& kind, Object object) {
  const auto found = kind.on.find(object);
  return found == kind.on.end() ? nullptr : &found->second;
}

// Words of the chat command.
constexpr Name reserved[] = {"list", "heal", "remove", "clear"};

// Names that an effect's damage_modifier can use to pick hits by a flag of their reason.
constexpr struct {
  Name name;
  bool kyr_damage::Flags::*flag;
} flags[] = {
    {"is_fire", &kyr_damage::Flags::is_fire},
    {"is_lightning", &kyr_damage::Flags::is_lightning},
    {"is_magic", &kyr_damage::Flags::is_magic},
    {"is_explosion", &kyr_damage::Flags::is_explosion},
    {"is_projectile", &kyr_damage::Flags::is_projectile},
    {"bypasses_armor", &kyr_damage::Flags::bypasses_armor},
    {"bypasses_magic", &kyr_damage::Flags::bypasses_magic},
    {"bypasses_invulnerability", &kyr_damage::Flags::bypasses_invulnerability},
    {"bypasses_totem", &kyr_damage::Flags::bypasses_totem},
};

// Needs a damage_modifier to be set, which holds because register_effect hooks up only effects
// that have one. An empty name matches all hits; otherwise it is compared with the damage type or
// looked up in flags, where an unknown name matches nothing.
bool changes_hit(const EffectDef& def, const kyr_damage::Reason& reason) {
  const Name which = *def.damage_modifier;
  if (which.empty()) return true;
  if (def.dmg_mod_is_type) return reason.type == which;
  return std::ranges::any_of(flags, [&](const auto& f) { return f.name == which && reason.flags.*f.flag; });
}

// Returns no value when the effect has no bearing on the hit. If it does, but modifier_func gives
// nothing, the result is 0 instead.
std::optional<double> modify_damage(Kind& kind, Object object, double damage, const kyr_damage::Reason& reason) {
  EffectValues* values = find_values(kind, object);
  if (!values || reason.flags.bypasses_magic || !changes_hit(kind.effect, reason)) return {};
  return kind.effect.modifier_func(damage, *values).value_or(0);
}

// Levels 1 and 2 lie on a line or, when less is stronger, on a curve a / level + b.
void set_curve(Effect& effect) {
  // Solves for a and b so that both given factors are met. Factors 0.2 and 0.4 give the line a =
  // 0.2, b = 0. Factors 2.5 and 1.2 give the curve a = 2 * 1.3 = 2.6, b = 2.4 - 2.5 = -0.1, and
  // 2.6 / 2 - 0.1 is 1.2 again. A missing second factor counts as twice the first.
  const double first = effect.lvl1_factor.value_or(1), second = effect.lvl2_factor.value_or(2 * first);
  // Equal factors would make a zero, and factor_to_level divides by it.
  if (first == second) throw std::runtime_error("Can't extrapolate levels from lvl1 and lvl2 bearing the same factor");
  effect.inv_factor = first > second;
  effect.a = effect.inv_factor ? 2 * (first - second) : second - first;
  effect.b = effect.inv_factor ? 2 * second - first : 2 * first - second;
}

// The dead are refused, and so are bosses and creatures without the _kyr_potions field, in which
// their effects are saved. After that the general predicates and the effect's own res_condition
// can still object.
bool target_valid(const Effect& effect, Object object) {
  if (object.health() <= 0) return false;
  if (!object.is_player() && (object[is_boss] || !object[_kyr_potions])) return false;
  if (std::ranges::any_of(state->predicates, [&](const auto& immune) { return immune(object, effect.name); }))
    return false;
  return !effect.res_condition(object);
}

// Seconds between two calls of on_hit_timer. With timer_uses_factor the factor itself is that
// time.
double hit_interval(const Effect& effect, double factor) {
  return effect.timer_uses_factor ? factor : effect.hit_timer_step.value_or(0);
}

void refresh_hud(Object object) {
  if (object.is_player()) potions_set_hud(object);
}

// The order matters to callbacks: on_end can still read the values, while after_end finds them
// gone and can work out what remains.
void end_effect(Kind& kind, Object object) {
  kind.effect.on_end(object);
  kind.on.erase(object);
  kind.effect.after_end(object);
}

// For poison this is _EF_poison in a creature's saved table and kyr_potions:_EF_poison in a
// player's metadata. Changing either format would orphan effects already saved.
std::string key_of(const Effect& effect) { return cat("_EF_", effect.name); }
std::string player_key_of(const Effect& effect) { return cat("kyr_potions:", key_of(effect)); }

// What happens here may end the effect or kill who has it.
void step_effect(Kind& kind, Object object, double seconds) {
  const Effect& effect = kind.effect;
  EffectValues* values = find_values(kind, object);
  // Endless effects don't age, though their hit timer below still runs.
  if (values->dur != INF) values->timer += seconds;
  if (!values->no_particles && object.find_pos()) _add_spawner(object, effect.particle_color);
  if (effect.on_step) {
    effect.on_step(seconds, object, values->factor, values->dur);
    // on_step may have ended the effect, which would leave the old pointer dangling.
    values = find_values(kind, object);
  }
  // The time is added inside the condition, and at most one hit falls in a step. With an interval
  // of 1.25 and steps of 0.5 the hit comes at 1.5; the timer then restarts from 0, without the
  // 0.25 left over.
  if (effect.on_hit_timer && values && reached(values->hit_timer += seconds, values->step)) {
    effect.on_hit_timer(object, values->factor, values->dur);
    values = find_values(kind, object);
    if (values) values->hit_timer = 0;
  }
  // Values are null here if a callback ended the effect. The cleanup runs then too, so on_end and
  // after_end must cope with an object that no longer has the effect.
  if (!values || reached(values->timer, values->dur) || !object.find_pos()) {
    end_effect(kind, object);
    // Otherwise the copy written by the last save would stay in the metadata until the next one.
    if (object.is_player()) Player(object).meta().remove(player_key_of(effect));
    refresh_hud(object);
  } else if (object.is_player()) {
    show_time(object, *values);
  }
}

void step(double seconds) {
  for (Kind& kind : state->kinds) {
    Object last;
    // Goes on from the last key instead of advancing an iterator, since a step may erase the
    // current entry or, by a death, others too. Callbacks must not register effects, as appending
    // to the deque would invalidate the outer loop.
    for (auto next = kind.on.begin(); next != kind.on.end(); next = kind.on.upper_bound(last)) {
      last = next->first;
      guarded("step of effect", kind.effect.name, [&] { step_effect(kind, last, seconds); });
    }
  }
}

// Saving and loading both walk this table and the next, so a new field of EffectValues needs a row
// to outlast a save.
constexpr struct {
  const char* key;
  double EffectValues::*member;
} numbers[] = {
    {"dur", &EffectValues::dur},
    {"timer", &EffectValues::timer},
    {"factor", &EffectValues::factor},
    {"step", &EffectValues::step},
    {"hit_timer", &EffectValues::hit_timer},
    {"absorb", &EffectValues::absorb},
    {"flash", &EffectValues::flash},
};
constexpr struct {
  const char* key;
  bool EffectValues::*member;
} switches[] = {
    {"no_particles", &EffectValues::no_particles},
    {"blocked", &EffectValues::blocked},
    {"flashdir", &EffectValues::flashdir},
    {"high", &EffectValues::high},
};

// Switches are written only when set, and old_size only when there is one, which keeps the saved
// table small.
Value to_value(const EffectValues& values) {
  Value stored = Value::table();
  for (const auto& [key, member] : numbers) stored.set(key, values.*member);
  for (const auto& [key, member] : switches)
    if (values.*member) stored.set(key, true);
  if (values.old_size) stored.set("old_size", *values.old_size);
  return stored;
}

// Replaces whatever values the object has for this effect. It runs neither target_valid nor
// on_load; the callers see to on_load.
void load_values(Kind& kind, Object object, const Value& stored) {
  EffectValues values;
  for (const auto& [key, member] : numbers) values.*member = stored[key].number();
  for (const auto& [key, member] : switches) values.*member = stored[key].flag();
  values.old_size = stored["old_size"].pos();
  // A record without a factor gets that of level 1. This has to come before step, whose own
  // fallback may be derived from the factor.
  values.factor = stored["factor"].number(kind.effect.level_to_factor(1));
  values.step = stored["step"].number(hit_interval(kind.effect, values.factor));
  kind.on[object] = values;
}

// Older worlds kept some effects under names of their own.
constexpr struct {
  const char* key;
  Name effect;
} legacy_keys[] = {
    {"_is_invisible", "invisibility"},
    {"_is_poisoned", "poison"},
    {"_is_regenerating", "regeneration"},
    {"_is_strong", "strength"},
    {"_is_weak", "weakness"},
    {"_is_water_breathing", "water_breathing"},
    {"_is_leaping", "leaping"},
    {"_is_swift", "swiftness"},
    {"_is_cat", "night_vision"},
    {"_is_fire_proof", "fire_resistance"},
    {"_has_bad_omen", "bad_omen"},
    {"_is_withering", "withering"},
};

}  // namespace

// With a = 0.2 and b = 0, level 3 gives 0.6. On the curve with a = 2.6 and b = -0.1, level 4 gives
// 0.65 - 0.1 = 0.55. Level 0 is set apart there because it would divide by zero.
double Effect::level_to_factor(double level) const {
  if (!inv_factor) return a * level + b;
  return level == 0 ? 0 : a / level + b;
}
// Reverses level_to_factor and rounds to the nearest whole level: 0.45 on a line with a = 0.2 and
// b = 0 is 2.25, so level 2. The curve nears b without reaching it, so a factor equal to b counts
// as an infinite level.
double Effect::factor_to_level(double factor) const {
  if (!inv_factor) return std::round((factor - b) / a);
  return factor == b ? INF : std::round(a / (factor - b));
}

// All checks throw before the state is touched, so a refused effect leaves nothing behind. Name
// and description are required; icon and particle colour get defaults.
void register_effect(const EffectDef& def) {
  const auto refuse = [](const std::string& why) { throw std::runtime_error(why); };
  if (def.name.empty()) refuse("Unable to register effect: name is nil");
  if (std::ranges::count(reserved, def.name))
    refuse(cat("Unable to register effect: ", def.name, " is a reserved word"));
  if (find_kind(def.name)) refuse(cat("Effect named ", def.name, " already registered!"));
  if (def.description.empty()) refuse("Unable to register effect: description is not a string");
  Effect effect{def};
  // The default takes in the module being loaded, as in kyr_potions_effect_poison.png, so the
  // result depends on who registers the effect.
  if (effect.icon.empty()) effect.icon = cat(loading_module(), "_effect_", def.name, ".png");
  if (effect.particle_color.empty()) effect.particle_color = "#3000EE";
  if (effect.uses_factor) set_curve(effect);
  // Effects without a factor are given 0 by give_effect_by_level, which would then be their
  // interval.
  if (effect.on_hit_timer && effect.timer_uses_factor && !effect.uses_factor)
    refuse("Uses factor but does not use factor?");
  if (effect.on_hit_timer && !effect.timer_uses_factor && !effect.hit_timer_step)
    refuse("If hit_timer does not use factor, hit_timer_step must be defined");
  Kind& kind = state->kinds.emplace_back(Kind{effect, {}});
  state->by_name[def.name] = &kind;
  state->registered.push_back(&kind.effect);
  if (!def.damage_modifier) return;
  // The modifier keeps a reference to the stored kind, not to the local effect, and so sees
  // whoever has the effect when a hit lands.
  kyr_damage::register_modifier(
      [&kind](Object object, double damage, kyr_damage::Reason& reason) {
        return modify_damage(kind, object, damage, reason);
      },
      def.modifier_priority);
}

const Effect* find_effect(Name name) {
  const Kind* kind = find_kind(name);
  return kind ? &kind->effect : nullptr;
}
const std::vector<const Effect*>& registered_effects() { return state->registered; }

// Predicates are asked when an effect is given. Effects already present, or loaded from a save,
// are not tested against them.
void register_generic_resistance_predicate(Handler<bool(Object, Name)> predicate) {
  if (!predicate) throw std::runtime_error("Attempted to register non-function as a predicate");
  state->predicates.push_back(predicate);
}

// On a falling curve the larger factor is the weaker one: 2.5 loses to a present 1.2. Equal
// factors are not weaker, and effects without a factor can't be, so giving those again renews
// them.
bool is_weaker(const Effect& effect, double factor, const EffectValues& present) {
  return effect.uses_factor && (effect.inv_factor ? factor > present.factor : factor < present.factor);
}

// Gives a new effect or renews a present one, and returns false if the name is unknown, the target
// is refused or a stronger effect is present.
bool give_effect(Name name, Object object, double factor, double seconds, bool no_particles) {
  Kind* kind = find_kind(name);
  if (!kind || !target_valid(kind->effect, object)) return false;
  const Effect& effect = kind->effect;
  EffectValues* values = find_values(*kind, object);
  const bool is_new = !values;
  if (is_new) values = &kind->on[object];
  // Set before the strength check, so even a refused weaker dose changes whether particles show.
  values->no_particles = no_particles;
  if (!is_new && is_weaker(effect, factor, *values)) return false;
  // Renewing keeps the longer of the new time and the time left. With 10 of 60 seconds left, 30
  // more make 30, but 5 more leave 10. The timer restarts, while hit_timer runs on, so a new dose
  // does not put off the next hit.
  values->dur = is_new ? seconds : std::max(seconds, values->dur - values->timer);
  values->timer = 0;
  if (effect.uses_factor) values->factor = factor;
  values->step = hit_interval(effect, factor);
  // on_start runs again when an effect with a factor is renewed, so it must bear being called
  // repeatedly without an end in between.
  if (is_new || effect.uses_factor) effect.on_start(object, factor);
  refresh_hud(object);
  return true;
}

// Turns the level into a factor and hands over to give_effect. Level 0 is refused before the name
// is even looked up, so it logs no warning.
bool give_effect_by_level(Name name, Object object, double level, double seconds, bool no_particles) {
  if (level == 0) return false;
  const Effect* effect = find_effect(name);
  if (!effect) {
    log_warning("[kyr_potions] Trying to give unknown effect ", name);
    return false;
  }
  return give_effect(name, object, effect->uses_factor ? effect->level_to_factor(level) : 0, seconds, no_particles);
}

bool has_effect(Object object, Name name) { return get_effect(object, name); }
// Hands out the live values, not a copy: changes take hold at once, and the pointer dies with the
// effect.
EffectValues* get_effect(Object object, Name name) {
  Kind* kind = find_kind(name);
  return kind ? find_values(*kind, object) : nullptr;
}
// Returns 0 for an object without the effect, and 1 for effects that know no factor.
int get_effect_level(Object object, Name name) {
  const EffectValues* values = get_effect(object, name);
  if (!values) return 0;
  const Effect* effect = find_effect(name);
  constexpr double most = 1e9;  // stands for an infinite level
  // The clamp comes before the cast because converting infinity to int is undefined.
  return effect->uses_factor ? static_cast<int>(std::clamp(effect->factor_to_level(values->factor), -most, most)) : 1;
}

// True means that the name is known, not that the object had the effect.
bool clear_effect(Object object, Name name) {
  Kind* kind = find_kind(name);
  if (!kind) {
    log_warning("[kyr_potions] Tried to remove an effect that is not registered: ", dump(name));
    return false;
  }
  if (kind->on.contains(object)) end_effect(*kind, object);
  refresh_hud(object);
  return true;
}

// Works in three passes over the kinds, so that no after_end runs while some other effect still
// has values. after_end is called for kinds the object never had as well. Pass set_hud as false
// before the icons exist, as on joining.
void _reset_effects(Object object, bool set_hud) {
  for (Kind& kind : state->kinds)
    if (kind.on.contains(object)) kind.effect.on_end(object);
  _clear_cached_effect_data(object);
  for (Kind& kind : state->kinds) kind.effect.after_end(object);
  if (set_hud) refresh_hud(object);
}

void _add_spawner(Object object, Text color) {
  const Vec pos = object.pos();
  const Range drift{{-0.1, 0, -0.1}, {0.1, 0.1, 0.1}};
  add_spawner({
      .pos = {pos + Vec{-0.2, 1, -0.2}, pos + Vec{0.2, 2, 0.2}},
      .velocity = drift,
      .acceleration = drift,
      .life = {0.5, 1},
      .size = {0.5, 1},
      .texture = cat("kyr_particles_effect.png", colorize, color, ":127"),
  });
}

// Kinds the player doesn't have are written as an empty value, which overwrites what an earlier
// save left there.
void store_effects(Player player) {
  for (Kind& kind : state->kinds) {
    const EffectValues* values = find_values(kind, player);
    player.meta().set(player_key_of(kind.effect), serialize(values ? to_value(*values) : Value()));
  }
}
// Used on leaving: on_save_effect gets its turn first. The regular save calls store_effects
// directly and so skips those callbacks.
void _save_player_effects(Player player) {
  for (Kind& kind : state->kinds)
    if (kind.on.contains(player)) kind.effect.on_save_effect(player);
  store_effects(player);
}

void _load_player_effects(Player player) {
  for (const auto& [key, effect] : legacy_keys) {
    Kind* kind = find_kind(effect);
    if (const Value stored = deserialize(player.meta().text(key)); stored.is_table() && kind)
      load_values(*kind, player, stored);
    player.meta().remove(key);
  }
  // Runs after the old names, so a record under the present key wins over an old one. on_load is
  // called here once for either source.
  for (Kind& kind : state->kinds) {
    const Value stored = deserialize(player.meta().text(player_key_of(kind.effect)));
    if (stored.is_table()) load_values(kind, player, stored);
    if (const EffectValues* values = find_values(kind, player)) kind.effect.on_load(player, values->factor);
  }
}

// Drops the values without calling on_end or after_end. Callers that need the effects undone have
// to do that themselves, as _reset_effects does.
void _clear_cached_effect_data(Object object) {
  for (Kind& kind : state->kinds) kind.on.erase(object);
  if (object.is_player()) Player(object).meta().set("night_vision", 0);
}

void _load_entity_effects(Object mob) {
  const Value* stored = mob[_kyr_potions];
  if (!stored || !mob.find_pos()) return;
  // Works on a copy, so nothing that on_load does to the creature's field can disturb the reading.
  const Value effects = *stored;
  for (Kind& kind : state->kinds) {
    const Value& values = effects[key_of(kind.effect)];
    if (!values.is_table()) continue;
    load_values(kind, mob, values);
    kind.effect.on_load(mob, kind.on[mob].factor);
  }
}

// Creatures without the field are left alone. The new table replaces the old one whole, so effects
// that have ended drop out.
void save_entity_effects(Object mob) {
  if (!mob[_kyr_potions]) return;
  Value effects = Value::table();
  for (Kind& kind : state->kinds) {
    if (!kind.on.contains(mob)) continue;
    kind.effect.on_save_effect(mob);
    // Looked up after on_save_effect, which may have changed or ended the effect.
    if (const EffectValues* values = find_values(kind, mob)) effects.set(key_of(kind.effect), to_value(*values));
  }
  mob.set(_kyr_potions, effects);
}

void load_effects() {
  on_step.add(step);
  on_join.add([](Player player) {
    // Clears leftovers before loading, and leaves the HUD alone until the icons have been set up
    // two lines further on.
    _reset_effects(player, false);
    _load_player_effects(player);
    potions_init_icons(player);
    potions_set_hud(player);
  });
  on_leave.add([](Player player) {
    // Saving has to come first, since clearing drops the values it reads.
    _save_player_effects(player);
    _clear_cached_effect_data(player);
  });
  on_die.add([](Player player) { _reset_effects(player); });
  on_saving.add([] {
    for (const Player player : players()) store_effects(player);
  });
}

}  // namespace tarnwick::kyr_potions
