// targeting.cpp: whom mobs fight, and when they let go.
#include "kyr_mobs/chasing.h"

namespace tarnwick::kyr_mobs {
namespace {

constexpr double forgets_after = 15;  // seconds out of sight
constexpr double looks_after_every = 5, loses_at = 128;
// Who shoots from beyond its sight is seen up to there, until it has come near. So is whom a pet's owner has shot.
constexpr Field<double> sees_archer_to{"kyr_mobs:sees_archer_to"};
constexpr double archer_may_move = 8;  // nodes
// A pet's next ones, while it still bites the first.
constexpr Field<std::vector<Object>> struck_by_owner{"kyr_mobs:struck_by_owner"};

// Whom it couldn't get at, as a golem in a cage; and until when it takes no notice of them, unless they come out.
constexpr Field<std::map<Object, Micros>> left_alone{"kyr_mobs:left_alone"};
constexpr double leaves_alone_for = 60;  // seconds

// Far from all players creatures stand still: this one could neither flee nor fight.
bool is_helpless(Object other) {
  Mob* mob = mob_of(other);
  return mob && !mob->is_awake();
}

bool leaves_alone(Mob& mob, Object other) {
  if (is_helpless(other)) return true;
  const std::map<Object, Micros>* known = mob.object[left_alone];
  const auto found = known ? known->find(other) : decltype(known->end()){};
  return known && found != known->end() && step_time() < found->second && !runs_up_to(mob, other.pos());
}

bool is_prey(Mob& mob, Object other) {
  if (other == mob.object || leaves_alone(mob, other)) return false;
  const Mob* other_mob = mob_of(other);
  const bool is_player = other.is_player();
  const Name type = other_mob ? other_mob->type : Name(), name = is_player ? Name("player") : other.entity_name();
  const bool hunts_players = mob.type == "monster" || mob._aggro;
  if (is_player && (!hunts_players || invis().contains(other.name()) || !mob.object_in_range(other))) return false;
  if (mob.specific_attack.size() && !is_among(name, mob.specific_attack)) return false;
  return is_player || (mob.attack_npcs && type == "npc") || (mob.attack_animals && type == "animal") ||
         (mob.extra_hostile && !mob.attack_exception(other));
}

// Monsters look for prey, and who guards people for monsters.
bool looks_for(Mob& mob, Object other) {
  const Mob* foe = mob_of(other);
  if (mob.type == "npc") return mob.attacks_monsters && foe && foe->type == "monster" && !leaves_alone(mob, other);
  return mob.type == "monster" && !mob.passive && !mob.day_docile() && is_prey(mob, other);
}

// On a way that it has found, by a door perhaps. It would leave that and run against the wall between them.
bool walks_to(const Mob& mob, Object foe) {
  constexpr double near = 6;
  return mob.state == "gowp" && mob._target && distance(*mob._target, foe.pos()) < near;
}

// Whatever it does, it turns to this one. When it may not, it goes on.
void turn_against(Mob& mob, Object target) {
  const Name before = std::exchange(mob.state, Name());
  mob.do_attack(target);
  if (mob.state.empty()) mob.state = before;
}

bool knows_of(Mob& mob, Object target) {
  if (mob.object_in_range(target)) {
    mob.object.fields().remove(sees_archer_to.name);
    return true;
  }
  const std::optional<double> far = mob.object[sees_archer_to];
  return far && distance(mob.object.pos(), target.pos()) <= *far;
}

void look_out_for(Mob& mob, Object archer) {
  mob.object.set(sees_archer_to, distance(mob.object.pos(), archer.pos()) + archer_may_move);
}

void fight_for_owner(Mob& pet, Object foe) {
  if (pet.attack == foe || pet.state == "die") return;
  if (pet.state != "attack") return pet.do_attack(foe);
  std::vector<Object>& next = pet.object.get(struck_by_owner);
  if (!pet.owner.empty() && std::ranges::find(next, foe) == next.end()) next.push_back(foe);
}

void fight_next(Mob& pet) {
  if (!pet.object[struck_by_owner]) return;
  for (const Object foe : std::exchange(pet.object.get(struck_by_owner), {})) {
    if (!foe || foe.health() <= 0 || pet.order == "sit" || !pet.object_in_range(foe)) continue;
    fight_for_owner(pet, foe);
  }
}

}  // namespace

bool Mob::day_docile() { return docile_by_day && time_of_day > 0.2 && time_of_day < 0.8; }

void Mob::do_attack(Object target) {
  if (state == "attack" || state == "die") return;
  if (target.is_player() && !settings().flag("enable_damage", true)) return;
  attack = target;
  state = "attack";
  path = {.stuck_timer = looks_for_way_every};  // at once
}

// Of those that others of its type don't fight yet; when there is none, it joins in, also against somebody whom it
// wouldn't hunt by itself: a stalker may help a zombie against a villager. It doesn't when its fellows have lost sight
// of their foe: else they would remind each other for ever.
void Mob::monster_attack() {
  if (!rules().damage || passive || state == "attack" || day_docile()) return;
  if (tamed) return;  // it fights for its owner, if at all
  const std::vector<Object> around = objects_near(object.pos(), view_range);
  std::vector<Object> taken, in_sight;
  for (const Object other : around) {
    const Mob* mob = mob_of(other);
    const bool fights = mob && mob->type == type && !mob->passive && mob->state == "attack" && mob->attack;
    if (!fights || mob->attack == object || leaves_alone(*this, mob->attack)) continue;
    taken.push_back(mob->attack);
    if (mob->target_time_lost == 0 && !walks_to(*this, mob->attack)) in_sight.push_back(mob->attack);
  }
  Object choice = nearest_visible(*this, around, [&](Object other) {
    return std::ranges::find(taken, other) == taken.end() && is_prey(*this, other);
  });
  if (!choice && !in_sight.empty())
    choice = in_sight[static_cast<std::size_t>(random_int(1, static_cast<int>(in_sight.size()))) - 1];
  if (choice) do_attack(choice);
}

void Mob::npc_attack() {
  if (type != "npc" || !attacks_monsters || state == "attack") return;
  const Object monster = nearest_visible(*this, objects_near(object.pos(), view_range), [this](Object other) {
    return looks_for(*this, other);
  });
  if (monster) do_attack(monster);
}

// Players are waited for. A guard lets those be, too, who are shut off beside its foe, as in the same cave: it would
// stay there for ever, for one after the other.
bool leave_alone(Mob& mob) {
  constexpr double beside = 6;
  const Object foe = mob.attack;
  const std::vector<Object> around = objects_near(mob.object.pos(), mob.view_range);
  const auto is_shut_off = [&mob](Object other) {
    return !other.is_player() && looks_for(mob, other) && !can_get_to(mob, other.pos());
  };
  const Object other = nearest_visible(mob, around, [&mob, foe](Object other) {
    return other != foe && looks_for(mob, other) && can_get_to(mob, other.pos());
  });
  const bool is_out_of_reach = is_shut_off(foe), is_guard = mob.type == "npc" && mob.attack_type == "dogfight";
  if (!other && !is_out_of_reach) return false;
  const auto let_be = [&mob](Object one) {
    mob.object.get(left_alone)[one] = step_time() + to_micros(leaves_alone_for);
  };
  if (is_out_of_reach) let_be(foe);
  for (const Object one : around)
    if (is_guard && distance(one.pos(), foe.pos()) < beside && is_shut_off(one)) let_be(one);
  mob.clear_aggro();
  if (other) mob.do_attack(other);
  return true;
}

std::optional<bool> watch_target(Mob& mob) {
  // Who has got off is meant, and not the horse that they leave.
  if (const Ridden* last = mob.object[strikes_seat];
      last && last->seat == mob.attack && last->rider.parent() != last->seat)
    mob.attack = last->rider;
  const Object target = mob.attack;
  const bool is_hidden = target.is_player() && invis().contains(target.name());
  const bool is_there = target && knows_of(mob, target) && target.health() > 0 && !is_hidden;
  const bool sees = is_there && mob.target_visible(mob.object.pos());
  const auto now = static_cast<double>(game_seconds());
  if (sees) mob.target_time_lost = 0;
  else if (mob.target_time_lost == 0) mob.target_time_lost = now;
  if (is_there && (sees || now - mob.target_time_lost <= forgets_after)) return sees;
  mob.clear_aggro();
  fight_next(mob);
  return {};
}

void Mob::clear_aggro() {
  stand();
  attack = {};
  _aggro = false;
  target_time_lost = 0;
  v_start = false;
  timer = blinktimer = 0;
  path.way.clear();
  object.fields().remove(sees_archer_to.name);
}

void Mob::check_aggro(double seconds) {
  if (!_aggro || !attack.id()) return;
  if (_check_aggro_timer > looks_after_every) {
    _check_aggro_timer = 0;
    const std::optional<Vec> pos = attack.find_pos();
    if (!pos || distance(*pos, object.pos()) > loses_at) {
      _aggro = false;
      attack = {};
      state = "stand";
    }
  }
  _check_aggro_timer += seconds;
}

// A blast is a punch by oneself, which nobody is angry about. Shots anger those around whom they hit, as blows do.
void answer_hit(Mob& victim, Object weapon, bool is_deadly) {
  const Object hitter = who_is_behind(weapon);
  if (hitter == victim.object) return;
  const std::string& hitter_name = hitter.name();
  const bool is_shot = weapon != hitter;
  const bool defends_itself =
      !victim.passive && victim.state != "flop" && (!victim.child || victim.type == "monster") &&
      victim.owner != hitter_name && !invis().contains(hitter_name) && !is_deadly;
  if (defends_itself) {
    if (is_shot) look_out_for(victim, hitter);
    turn_against(victim, hitter);
    victim._aggro = true;
  }

  const std::optional<Vec> pos = hitter.find_pos(), from = weapon.find_pos();
  if (!pos || !from) return;
  for (const Object other : objects_near(*from, victim.view_range)) {
    Mob* mob = mob_of(other);
    if (!mob || mob->state == "attack" || mob->owner == hitter_name) continue;
    if (mob->tamed && mob->owner_loyal) continue;  // it fights for its owner alone
    const bool is_alike = mob->name == victim.name && (mob->group_attack || mob->group_attack_for.size());
    const bool joins_in = is_among(victim.name, mob->group_attack_for);
    if (!is_alike && !joins_in) continue;
    if (!is_alike) mob->_aggro = true;
    if (is_shot) look_out_for(*mob, hitter);
    mob->do_attack(hitter);
  }
  if (!hitter.is_player()) return;  // wild ones are loyal to nobody, and not to who has no name
  // A slip of the hand doesn't cost somebody's pet, or a villager, their life.
  if (!victim.owner.empty() || (victim.type == "npc" && victim.passive)) return;
  for (const Object other : objects_near(*pos, victim.view_range)) {
    Mob* mob = mob_of(other);
    const bool is_at_hand = mob && mob->owner == hitter_name && mob->owner_loyal && mob->order != "sit";
    if (mob == &victim || !is_at_hand) continue;
    if (is_shot && mob->state != "attack") look_out_for(*mob, victim.object);
    fight_for_owner(*mob, victim.object);
  }
}

}  // namespace tarnwick::kyr_mobs
