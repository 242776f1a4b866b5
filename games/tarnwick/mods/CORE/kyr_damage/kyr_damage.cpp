/*
 * Turns the engine's changes of health into damage with a typed reason. For players, modify lets
 * the registered modifiers lessen a loss, observe passes it to the damage callbacks, and die runs
 * the death callbacks. All three take their Reason from from_engine, which builds it once and
 * keeps it in the fields of the engine's reason, so that a change made in one step is seen in the
 * next. The run functions take any object, not just players.
 */
#include "kyr_damage/kyr_damage.h"
#include "engine/client/seen.h"

namespace tarnwick::kyr_damage {
namespace {

struct Type {
  Name name;
  Flags flags;
  const char* called = "";  // what one reads when nobody is to blame
};
// load copies the flags into the state, but the texts are read from here, so a type registered
// elsewhere has no text of its own.
constexpr Type types[] = {
    {"in_fire", {.is_fire = true}, "fire"},
    {"lightning_bolt", {.is_lightning = true}, "lightning"},
    {"on_fire", {.is_fire = true, .bypasses_armor = true}, "fire"},
    {"lava", {.is_fire = true}, "lava"},
    {"hot_floor", {.is_fire = true}, "hot ground"},
    {"in_wall", {.bypasses_armor = true}, "no air in here"},
    {"drown", {.bypasses_armor = true}, "no air"},
    {"starve", {.bypasses_armor = true, .bypasses_magic = true}, "hunger"},
    {"cactus", {}, "a cactus"},
    {"sweet_berry", {}, "thorns"},
    {"fall", {.bypasses_armor = true}, "a fall"},
    {"fly_into_wall", {.bypasses_armor = true}, "a wall"},
    {"out_of_world",
        {
            .bypasses_armor = true,
            .bypasses_magic = true,
            .bypasses_invulnerability = true,
            .bypasses_totem = true,
        },
        "the void"},
    {"generic", {.bypasses_armor = true}},
    {"magic", {.is_magic = true, .bypasses_armor = true}, "magic"},
    {"dragon_breath", {.is_magic = true, .bypasses_armor = true}, "dragon breath"},
    {"wither", {.bypasses_armor = true}, "withering"},
    {"wither_skull", {.is_magic = true, .is_explosion = true}, "a wither skull"},
    {"anvil", {}, "a falling anvil"},
    {"falling_node", {}, "a falling block"},
    {"mob", {}, "a blow"},
    {"player", {}, "a blow"},
    {"arrow", {.is_projectile = true}, "an arrow"},
    {"fireball", {.is_fire = true, .is_projectile = true}, "a fireball"},
    {"thorns", {.is_magic = true}, "thorns"},
    {"explosion", {.is_explosion = true}, "an explosion"},
    {"cramming", {.bypasses_armor = true}, "a crowd"},
    {"fireworks", {.is_explosion = true}, "fireworks"},
};

// Lower priorities run first; the order is settled once, when all modules are loaded.
struct Registered {
  Modifier modifier;
  double priority;
};
struct State {
  bool enabled = true;
  std::vector<Registered> modifiers;
  std::map<Name, Flags> types;
  std::vector<Handler<void(Object, double, Reason&)>> on_damage;
  std::vector<Handler<void(Object, Reason&)>> on_death;
};
PerGame<State> state;

constexpr Field<Reason> cached{"_kyr_cached_reason"};
constexpr Field<Name> last{"kyr_damage:last"};  // what hurt them

// An explicit type wins over the engine's. For a punch this also fills in who struck, as
// from_punch writes into the reason. Lava is asked before fire, so a node in both groups counts as
// lava.
Name type_of(HealthReason& engine, Reason& reason) {
  if (const Name* type = engine.fields[_kyr_type]) return *type;
  if (engine.type == "fall" || engine.type == "drown") return engine.type;
  if (engine.type == "punch") {
    from_punch(reason, engine.by);
    return reason.type;
  }
  if (engine.type == "node_damage" && group(engine.node, "lava")) return "lava";
  if (engine.type == "node_damage" && group(engine.node, "fire")) return "in_fire";
  return "generic";
}

// The engine counts losses as negative, modifiers count damage as positive: a change of -6 goes in
// as 6, and if 2 is left, -2 comes out. Healing passes unchanged, and the dead lose nothing more.
double modify(Player player, double change, HealthReason& engine) {
  // Also those who died before damage was switched off come back to life.
  if (!state->enabled) return engine.type == "respawn" ? change : 0;
  if (change >= 0) return change;
  if (player.health() <= 0) return 0;
  Reason& reason = from_engine(engine);
  const double left = run_modifiers(player, -change, reason);
  engine.by = reason.source;  // the archer rather than the arrow, also when armour takes it all
  return -left;
}

void observe(Player player, double change, HealthReason& engine) {
  if (!state->enabled || player.health() <= 0 || change >= 0) return;
  Reason& reason = from_engine(engine);
  // Remembered on the player, because wound_called is given only the object and no reason.
  player.set(last, reason.type);
  run_damage_callbacks(player, -change, reason);
}

void die(Player player, HealthReason& engine) {
  run_death_callbacks(player, from_engine(engine));
  log_action("Player ", player.name(), " died at ", round_away(player.pos()));
}

void load() {
  state->enabled = settings().flag("enable_damage", true);
  for (const Type& type : types) register_type(type.name, type.flags);
  on_health_change.modifiers.add(modify);
  on_health_change.observers.add(observe);
  on_die.add(die);
  // Falls back to the previous answer if no wound is noted, the type isn't in the table or its
  // text is empty, as for generic.
  engine::wound_called.wrap([](auto previous, Object who) -> std::string {
    const Name* wound = who[last];
    const auto* type = wound ? std::ranges::find(types, *wound, &Type::name) : std::end(types);
    const bool is_plain = type == std::end(types) || !*type->called;
    return is_plain ? previous(who) : type->called;
  });
  // The stable sort keeps modifiers of equal priority in the order of their registration.
  on_mods_loaded.add([] { std::ranges::stable_sort(state->modifiers, {}, &Registered::priority); });
}

const Module module{"kyr_damage", {}, load};

}  // namespace

void register_on_damage(Handler<void(Object, double, Reason&)> f) { state->on_damage.push_back(f); }
void register_on_death(Handler<void(Object, Reason&)> f) { state->on_death.push_back(f); }

// One that is added after the sort runs last, whatever its priority.
void register_modifier(Modifier modifier, double priority) { state->modifiers.push_back({modifier, priority}); }
void register_type(Name type, const Flags& flags) { state->types[type] = flags; }
const Flags* find_type(Name type) {
  const auto found = state->types.find(type);
  return found == state->types.end() ? nullptr : &found->second;
}

// A modifier that returns nothing leaves the damage as it is. Once the damage is 0 the remaining
// ones aren't called, so they can't rely on seeing every blow.
double run_modifiers(Object object, double damage, Reason& reason) {
  for (std::size_t i = 0; i < state->modifiers.size() && damage != 0; ++i)
    if (const auto left = state->modifiers[i].modifier(object, damage, reason)) damage = *left;
  return damage;
}
void run_damage_callbacks(Object object, double damage, Reason& reason) {
  for (const auto& f : state->on_damage) f(object, damage, reason);
}
void run_death_callbacks(Object object, Reason& reason) {
  for (const auto& f : state->on_death) f(object, reason);
}

// For an arrow, direct is the arrow itself and source its shooter, unless a source is already set.
// If nothing identifies the puncher, the type stays as it was.
void from_punch(Reason& reason, Object puncher) {
  reason.direct = puncher;
  if (puncher.is_player()) {
    reason.type = "player";
    return;
  }
  if (const Name* own = puncher[_kyr_type]) reason.type = *own;
  else if (puncher[_is_arrow]) reason.type = "arrow";
  else if (puncher[_is_fireball]) reason.type = "fireball";
  else if (puncher[is_mob]) reason.type = "mob";
  if (const Object* shooter = puncher[_source_object]; shooter && !reason.source) reason.source = *shooter;
}

// Sets the same field as observe, so that wound_called finds a text for damage that didn't pass
// through there.
void note_wound(Object who, Name type, Object by) {
  who.set(last, type);
  who.set(engine::wounded_by, by);
}

// Needs the final type, since the flags are looked up by it and replace any set before. An unknown
// type has no flags; without a source, whoever struck directly is to blame.
void finish_reason(Reason& reason) {
  if (!reason.source) reason.source = reason.direct;
  const Flags* flags = find_type(reason.type);
  reason.flags = flags ? *flags : Flags{};
}

Reason& from_engine(HealthReason& engine) {
  if (engine.fields.find(cached.name)) return engine.fields.get(cached);
  Reason reason;
  // A reason that the caller supplies is taken as it is, and type_of isn't asked.
  if (const Reason* given = engine.fields[_kyr_reason]) reason = *given;
  else reason.type = type_of(engine, reason);
  // Points into the engine's reason, so it must not be used after that is gone.
  reason.engine = &engine.fields;
  finish_reason(reason);
  engine.fields.set(cached, reason);
  // Returns the stored reason rather than the local one, so that callers change what later steps
  // will read.
  return engine.fields.get(cached);
}

}  // namespace tarnwick::kyr_damage
