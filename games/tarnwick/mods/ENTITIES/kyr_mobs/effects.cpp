// effects.cpp: what players hear and see of a mob: sounds, particles, colours, pictures of its model,
// and where it looks.
#include "kyr_mobs/parts.h"

namespace tarnwick::kyr_mobs {
namespace {

// Counted in steps, not seconds: step_opinion_sound draws once per call.
constexpr int idle_sound_once_in = 70;
constexpr double child_pitch = 1.5;
constexpr double look_radius = 8, look_at_once = 4;  // nodes
// Both are compared with sum(), the absolute turns about the three axes added up, in radians.
constexpr double least_turn = 0.02, relaxed = 0.05;

struct State {
  bool blood = !settings().flag("mobs_disable_blood", false);
  double transfer_distance = settings().number("player_transfer_distance", 128);
  std::map<std::string, std::map<Object, std::vector<int>>> active_particlespawners;  // by player and mob
};
PerGame<State> shared;

std::string joined(const std::vector<std::string>& texts) { return join(texts, ""); }

// In -π to π.
double wrapped(double angle) { return std::remainder(angle, 2 * M_PI); }

bool is_alike(const Mob& mob, Object other) { return other != mob.object && other.is(mob.name); }

// Takes the first one that qualifies, not the nearest. A player within 4 nodes catches its eye at
// once; for others within 8 the chance is curiosity / 150 per call, so 1 in 150 at the default of
// 1.
Object look_for_someone(const Mob& mob) {
  constexpr double always_looks = 150;  // a mob that is so curious looks at the first one that it meets
  const Vec pos = mob.object.pos();
  for (const Object other : objects_near(pos, look_radius)) {
    const bool is_player = other.is_player();
    if (is_player && distance(pos, other.pos()) < look_at_once) return other;
    if ((is_player || is_alike(mob, other)) && random_real() * always_looks <= mob.curiosity) return other;
  }
  return {};
}

// A sleeping mob looks at nobody. Otherwise the target of an attack comes first, then whom it
// follows; boredom can end other looks, with a chance of curiosity / 833 per step.
void choose_what_to_look_at(Mob& mob, double seconds) {
  constexpr double always_bored = 833;  // and one that is so curious looks away in the next step
  Object& target = mob._locked_object;
  if (mob.order == "sleep") {
    target = {};
    return;
  }
  const bool bored = random_real() * always_bored <= mob.curiosity;
  if (mob.state == "attack" && mob.attack) target = mob.target_time_lost ? Object() : mob.attack;
  else if (mob.following) target = mob.following;
  else if (target && bored) target = {};
  // The timer is asked last, so it is consulted just while the mob has no target.
  if (!target && kyr_util::check_dtime_timer(mob.object, seconds, "step_look_for_someone", 0.2))
    target = look_for_someone(mob);
}

struct Turn {
  double pitch, yaw;
};
// The angles are for the bone, relative to the body, or to the mount if the mob rides. The head
// makes 0.8 of the full turn: for somebody at a right angle that is 72 degrees, within the default
// limit of about 119. Looking up gives a negative pitch.
Turn turn_toward(const Mob& mob, Object target) {
  const Mob* other = mob_of(target);
  const double eyes = target.is_player() ? Player(target).eye_height() * 0.8 : other ? other->head_eye_height : 1.5;
  const Object base = mob.object.parent() ? mob.object.parent() : mob.object;
  const Vec way = direction(mob.object.pos() + Vec{0, mob.head_eye_height, 0}, target.pos() + Vec{0, eyes, 0});
  const double yaw = wrapped(std::atan2(way.x, way.z) + base.yaw()) * 0.8;
  // Rounding could push way.y just past 1, and asin would then give NaN.
  const double pitch = -std::asin(std::clamp(way.y, -1.0, 1.0)) * mob.head_pitch_multiplier * 0.8;
  return {
      std::clamp(pitch, -mob.head_max_pitch, mob.head_max_pitch), std::clamp(yaw, -mob.head_max_yaw, mob.head_max_yaw)};
}

double sum(Vec v) { return std::abs(v.x) + std::abs(v.y) + std::abs(v.z); }

// Runs when a player leaves, through load_effects(). Entries go by name: if they stayed,
// check_particlespawners would take the particles as shown when the player comes back, and add
// none.
void forget_player(Player player) {
  for (const auto& [_, spawners] : shared->active_particlespawners[player.name()])
    for (const int id : spawners) remove_spawner(id);
  shared->active_particlespawners.erase(player.name());
}

}  // namespace

// The radius serves as the highest speed along each axis, not as a distance. With go_down the
// vertical speed starts between 0 and that, so nothing sets out downwards.
void effect(Vec pos, double amount, const char* texture, const Puff& puff) {
  const double r = puff.radius;
  add_spawner({
      .pos = pos,
      .velocity = {{-r, puff.go_down ? 0 : -r, -r}, {r, r, r}},
      .acceleration = Vec{0, puff.gravity, 0},
      .life = {0.1, 1},
      .size = {puff.min_size, puff.max_size},
      .amount = amount,
      .seconds = 0.25,
      .texture = texture,
      .glow = puff.glow,
  });
}

// A young mob without sounds_child uses the grown one's sounds at 1.5 times the pitch: 0.6 becomes
// 0.9, give or take 0.05. The distance comes from the grown one's sounds in either case. Whatever
// is played holds back opinion sounds for a second, but not the others.
void Mob::mob_sound(Sound MobSounds::*which, bool is_opinion, bool fixed_pitch) {
  const MobSounds& own = child && sounds_child ? *sounds_child : sounds;
  const Sound& sound = own.*which;
  if (sound.name.empty() || (is_opinion && opinion_sound_cooloff > 0)) return;
  SoundPlace place{.object = object, .gain = 1.0, .distance = sounds.distance};
  if (!fixed_pitch)
    place.pitch = own.base_pitch * (child && !sounds_child ? child_pitch : 1) + random_int(-10, 10) * 0.005;
  play_sound(sound, place, true);
  opinion_sound_cooloff = 1;
}

void Mob::step_opinion_sound(double seconds) {
  // Leaving here also stops the countdown, so the cool-off doesn't run down during an attack.
  if (state == "attack" || state == "gowp") return;
  if (opinion_sound_cooloff > 0) opinion_sound_cooloff -= seconds;
  if (random_int(1, idle_sound_once_in) == 1) mob_sound(&MobSounds::random, true);
}

void Mob::add_texture_mod(const std::string& modifier) {
  // Adding a modifier twice keeps one copy, so a single removal is enough to clear it.
  if (std::ranges::find(texture_mods, modifier) == texture_mods.end()) texture_mods.push_back(modifier);
  object.set_texture_modifier(joined(texture_mods));
}
void Mob::remove_texture_mod(const std::string& modifier) {
  if (std::erase(texture_mods, modifier)) object.set_texture_modifier(joined(texture_mods));
}

void Mob::set_textures(const List<Text>& textures) {
  worn_textures = textures;
  object.change_properties([&textures](Properties& p) { p.textures = textures; });
}

void Mob::damage_effect(double damage) {
  if (!shared->blood || damage <= 0) return;
  const Vec pos = middle_of(*this);
  // A large drop stands for 2 damage and a small one for the odd 1: damage of 5 gives two large
  // and one small. Less than 1 gives none.
  const auto bleed = [&pos](double drops, double size) {
    const Puff puff{.min_size = size, .max_size = size, .radius = 1.75, .gravity = 0, .go_down = true};
    if (drops >= 1) effect(pos, std::floor(drops), "mobs_blood.png", puff);
  };
  bleed(std::floor(damage / 2), 2);
  bleed(std::fmod(damage, 2), 1);
}

// Must not be called while the player already sees this mob's particles, or they would be doubled;
// check_particlespawners makes sure of that.
void Mob::add_particlespawners(const std::string& player) {
  std::vector<int>& spawners = shared->active_particlespawners[player][object];
  for (const Particles* kind : particlespawners) {
    // The kind is shared, so the mob and the player are filled in on a copy.
    Particles particles = *kind;
    particles.attached = object;
    particles.to = player;
    spawners.push_back(add_spawner(particles));
  }
}
void Mob::remove_particlespawners(const std::string& player) {
  auto& of_player = shared->active_particlespawners[player];
  const auto found = of_player.find(object);
  if (found == of_player.end()) return;
  for (const int id : found->second) remove_spawner(id);
  of_player.erase(found);
}
void Mob::check_particlespawners(double seconds) {
  if (!particlespawners.size()) return;
  if (_particle_timer >= 1) {
    _particle_timer = 0;
    const double reach = shared->transfer_distance;
    for (const Player player : players()) {
      // A transfer distance of 0 means that there is no limit.
      const bool near = reach == 0 || distance(player.pos(), object.pos()) < reach;
      const bool shown = shared->active_particlespawners[player.name()].contains(object);
      if (near && !shown) add_particlespawners(player.name());
      else if (!near && shown) remove_particlespawners(player.name());
    }
  }
  _particle_timer += seconds;
}

// "jockey" replaces whatever is wanted while the mob is attached; once it is detached, the jockey
// is forgotten. A movement that already plays isn't started afresh, except while dying. Without
// frames for the wanted movement a living mob keeps the one it has.
void Mob::set_animation(Name wanted, bool fixed_frame) {
  if (wanted.empty() || !animation.frames.size()) return;
  if (!jockey.empty()) {
    if (object.parent()) wanted = "jockey";
    else jockey = {};
  }
  const bool dying = state == "die";
  if (dying && wanted != "die" && wanted != "stand") return;
  if (fly && wanted == "walk" && flight_check()) wanted = "fly";
  if (!dying && wanted == _current_animation) return;
  const Frames* frames = animation.find(wanted);
  if (!frames && !dying) return;
  _current_animation = wanted;
  if (!frames) return;
  object.set_animation({
      .first = frames->first,
      .last = fixed_frame ? frames->first : frames->last,
      .speed = frames->speed != 0 ? frames->speed : animation.speed_normal,
      .loop = !frames->once,
  });
}

void Mob::check_head_swivel(double seconds) {
  if (head_swivel.empty()) return;
  choose_what_to_look_at(*this, seconds);
  const Vec old = object.bone(head_swivel).rotation.value;
  Vec rotation{0, 0, 0};
  if (_locked_object && _locked_object.health() > 0) {
    const Turn wanted = turn_toward(*this, _locked_object);
    // Less of the gap is kept in a fight, so the head turns faster then.
    const double share = 1 - kyr_util::kept(state == "attack" && attack ? 0.75 : 0.95, seconds);
    // Undoes the sign and the offset that are put in below; the two places must match.
    const double old_yaw = wrapped((head_yaw == 'y' ? old.y : -old.z) - head_yaw_offset);
    const double pitch = old.x + (wanted.pitch - old.x) * share;
    const double yaw = old_yaw + (wanted.yaw - old_yaw) * share + head_yaw_offset;
    rotation = head_yaw == 'y' ? Vec{pitch, yaw, 0} : Vec{pitch, 0, -yaw};
  } else if (sum(old) > relaxed) {
    rotation = old * kyr_util::kept(0.9, seconds);
  }
  // Small changes aren't sent, so the head stops a little short. If a step keeps nine tenths of
  // the rotation, the way back ends once the sum is below 0.2.
  if (sum(old - rotation) < least_turn) return;
  // head_bone_position is optional in the definition, but must hold a value by now.
  object.set_bone(head_swivel, {.position = {*head_bone_position, true, 0.1}, .rotation = {rotation, true, 0.1}});
}

// Also adds the acceleration to the velocity, so it matters for movement even when
// frame_speed_multiplier is 0.
void Mob::set_animation_speed(double seconds) {
  const Vec v = object.velocity();
  if (frame_speed_multiplier != 0) {
    const bool moves = std::abs(v.x) + std::abs(v.z) > 0.5;
    const double speed = (std::abs(v.x) + 0.833 * std::abs(v.z)) / std::max(1.0, run_velocity);
    object.set_animation_speed(moves ? speed * animation.walk_speed * frame_speed_multiplier : 25);
  }
  // This is 1 when the step keeps just kept_of_speed; the more it keeps, the less of acc is added.
  const double share = (1 - kyr_util::kept(kept_of_speed, seconds)) / (1 - kept_of_speed);
  if (acc != Vec{0, 0, 0}) object.set_velocity(v + acc * share);
}

void load_effects() { on_leave.add(forget_player); }

}  // namespace tarnwick::kyr_mobs
