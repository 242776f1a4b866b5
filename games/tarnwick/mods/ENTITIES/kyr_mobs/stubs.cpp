/*
 * Lets code that needs the mob interface link and run with mobs that do nothing by themselves.
 * What works is the way from a definition to a live mob: register_mob keeps the definition and
 * registers an entity, whose activation looks the definition up and hangs a Mob on the object,
 * where mob_of finds it. The steps and checks of Mob return at once with false, zero or nothing.
 */
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {
namespace {

// A std::map doesn't move its elements when it grows, so a pointer from find_mob stays good while
// more kinds are registered.
struct State { std::map<Name, MobDef> mobs; std::vector<MobDef*> in_order; std::set<std::string> invis; };
PerGame<State> state;
constexpr Field<Mob> live{"kyr_mobs:mob"};

const Module module{"kyr_mobs", {.needs = {"kyr_util"}}};

}  // namespace

void register_mob(Name name, MobDef def) {
  // The name goes in first, so that the stored copy has it too.
  def.name = name, state->mobs[name] = def;
  // Activation uses what find_mob returns without a check, so the definition has to be stored
  // before an entity of this name comes to life.
  register_entity(name, EntityDef{.on_activate = [](Object self) { self.set(live, Mob(self, *find_mob(self.entity_name()))); }, .fields = {is_mob(true)}});
}
MobDef* find_mob(Name name) { const auto found = state->mobs.find(name); return found == state->mobs.end() ? nullptr : &found->second; }
const std::vector<MobDef*>& registered_mobs() { return state->in_order; }
// The field gives read access, but callers change the mob through this pointer, hence the cast.
// They must expect null for an object that carries no mob.
Mob* mob_of(Object object) { return const_cast<Mob*>(object[live]); }

// The definition is copied into the mob, so changing one mob leaves the registered kind and its
// fellows as they were.
Mob::Mob(Object object, const MobDef& def) : MobDef(def), object(object), health(object.fields().get(tarnwick::health)) {}
void Mob::mob_activate(const std::string&, double) {}
std::string Mob::get_staticdata() { return {}; }
void Mob::leave() {}
void Mob::on_step(double, const Moved&) {}
bool Mob::do_states(double, bool) { return {}; }
bool Mob::outside_limits() { return {}; }
void Mob::update_tag() {}
void Mob::jock_to(Name, Vec, Vec) {}
bool Mob::player_in_active_range() { return {}; }
void Mob::check_suspend(bool) {}
bool Mob::object_in_range(Object) { return {}; }
Vec Mob::collision() { return {0, 0, 0}; }
void Mob::set_speed(double) {}
double Mob::speed() { return {}; }
// An empty optional, which a caller can tell from a turn by 0.
std::optional<double> Mob::turn_by(double, double) { return {}; }
std::optional<double> Mob::turn_in_direction(double, double, double) { return {}; }
std::optional<double> Mob::set_yaw(double, double) { return {}; }
void Mob::check_smooth_rotation(double) {}
void Mob::update_roll() {}
bool Mob::flight_check() { return {}; }
void Mob::check_entity_cramming() {}
bool Mob::falling(Vec, const Moved&) { return {}; }
void Mob::check_water_flow() {}
bool Mob::check_for_death(const Cause&) { return {}; }
bool Mob::damage_mob(Name, double) { return {}; }
bool Mob::check_dying() { return {}; }
bool Mob::check_death_and_slow_mob() { return {}; }
void Mob::drop_items(bool, int) {}
void Mob::mob_sound(Sound MobSounds::*, bool, bool) {}
void Mob::step_opinion_sound(double) {}
void Mob::add_texture_mod(const std::string&) {}
void Mob::remove_texture_mod(const std::string&) {}
void Mob::damage_effect(double) {}
void Mob::add_particlespawners(const std::string&) {}
void Mob::remove_particlespawners(const std::string&) {}
void Mob::check_particlespawners(double) {}
void Mob::set_animation(Name, bool) {}
void Mob::check_head_swivel(double) {}
void Mob::set_animation_speed() {}
void Mob::set_textures(const List<Text>&) {}
bool Mob::step_damage(double, Vec) { return {}; }
bool Mob::do_env_damage() { return {}; }
bool Mob::deal_light_damage(Vec, double) { return {}; }
void Mob::set_armor_texture() {}
void Mob::check_item_pickup() {}

std::set<std::string>& invis() { return state->invis; }
// The second argument isn't used: the answer is the definition of the node that is there, whatever
// it is.
const ItemDef& node_ok(Vec pos, Name) { return def_at(node_at(pos)); }
Name fallback_node() { return "kyr_core:dirt"; }
// Agrees with outside_limits, which says false: no place is out of bounds.
bool within_limits(Vec, double) { return true; }
void effect(Vec, double, const char*, const Puff&) {}
void death_effect(Vec, double, const Box&, bool) {}
void register_arrow(Name name, const MobArrow&) { register_entity(name, EntityDef{}); }
void update_arrow(Object, double) {}
// Gives a function that does nothing and not an empty handler, so the result can be called.
Handler<void(Object, Object)> get_arrow_damage_func(double, Name) { return [](Object, Object) {}; }
// The item gets the mob's own name. Its group is what marks it as an egg.
void register_egg(Name mob, Text description, const char*, const char*, bool, bool) {
  register_craftitem(mob, ItemDef{.description = description, .groups = {{"spawn_egg", 1}}});
}
void register_conversion(Name, Name) {}
void strip_staticdata(Value&) {}

}  // namespace tarnwick::kyr_mobs
