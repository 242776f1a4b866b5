// orbs.cpp: experience that lies in the world, and flies to players who come near.
#include "kyr_experience/parts.h"

namespace tarnwick::kyr_experience {
namespace {

constexpr double reach = 7.25, life = 300, collect_height = 0.8, collected_within = 0.8;
constexpr int most_in_orb = 32767, most_orbs = 100, frames = 14;

// The only thing that is saved with an orb. Its age and its collector begin anew when it wakes
// again.
constexpr Field<int> _xp{"_xp"};
constexpr Field<double> age{"age"};
constexpr Field<bool> collected{"collected"};  // those who collect items set these two
constexpr Field<std::string> collector{"collector"};
// What was last told to the engine; the defaults fit a fresh orb. Comparing with it leaves
// velocity and acceleration alone as long as nothing changes.
struct Motion {
  bool moving_state = true, slippery_state = false, physical_state = true;
};
constexpr Field<Motion> motion{"kyr_experience:motion"};

struct State {
  Vec gravity{0, -settings().number("movement_gravity", 9.81), 0};
};
PerGame<State> state;

// The more it is worth, the larger it is drawn.
constexpr int size_to_xp[] = {2, 6, 16, 36, 72, 148, 306, 616, 1236, 2476, most_in_orb};
double xp_to_size(int xp) {
  // The first entry that isn't below the worth decides: 17 points find 36, the fourth entry, and
  // give 0.2 + 3 * 0.039 = 0.317.
  constexpr double smallest = 0.2, step = (0.59 - 0.2) / 10;
  const auto row = std::ranges::lower_bound(size_to_xp, xp);
  return row == std::end(size_to_xp) ? smallest : smallest + step * static_cast<double>(row - size_to_xp);
}

void set_physics(Object self, bool on) {
  // follow asks for this at every step; without the early return the orb would be stopped each
  // time.
  if (self.get(motion).physical_state == on) return;
  self.get(motion).physical_state = on;
  self.change_properties([on](Properties& p) { p.physical = on; });
  self.set_velocity({0, 0, 0});
  self.set_acceleration(on ? state->gravity : Vec{0, 0, 0});
}
void enable_physics(Object self) { set_physics(self, true); }
void disable_physics(Object self) { set_physics(self, false); }

void activate(Object self, const std::string& data) {
  // The text comes from throw_orbs or from the saved data. One that can't be read makes an orb
  // worth 0.
  const int xp = static_cast<int>(read_number(data).value_or(0));
  self.set(_xp, xp);
  self.set_velocity({0, 2, 0});
  self.set_armor({{"immortal", 1}});
  self.set_acceleration(state->gravity);
  self.change_properties([size = xp_to_size(xp)](Properties& p) {
    p.visual_size = Vec{size, size, size};
    p.glow = 14;
  });
  self.set_sprite({.x = 1, .y = random_int(1, frames), .frames = frames, .seconds = 0.05});
}

// How near it came to that point since the last step.
double nearest_on_way(Object self, Player player, Vec point, double seconds) {
  // Seen from the player, the orb moved along `way` and is now at `back` from the point. If it is
  // 2 past the point after a way of 4, `behind` is 8 / 16 = 0.5, and going back by half the way
  // gives a distance of 0. The clamp keeps to this one step, and a way of 0 must not be divided
  // by.
  const Vec way = (self.velocity() - player.velocity()) * seconds, back = self.pos() - point;
  const double whole = dot(way, way), behind = whole == 0 ? 0 : std::clamp(dot(back, way) / whole, 0.0, 1.0);
  return length(back - way * behind);
}

// False when the player is gone, dead or too far away.
bool follow(Object self, Player player, double seconds) {
  if (!player || player.health() <= 0 || distance(player.pos(), self.pos()) >= reach) return false;
  disable_physics(self);
  self.set_acceleration({0, 0, 0});
  const Vec target = player.pos() + Vec{0, collect_height, 0};
  // It is so fast that it could fly past them between two steps, to and fro for ever.
  if (nearest_on_way(self, player, target, seconds) < collected_within) {
    // The worth is read from the orb, so it has to be given before the orb is removed. The answer
    // is true here as well, and step then leaves the removed orb alone.
    add_xp(player, self[_xp].value_or(0));
    self.remove();
    return true;
  }
  // The nearer, the faster: 13 at a distance of 7, 19 at 1. The player's own velocity is added, so
  // running away doesn't help.
  self.set_velocity(direction(self.pos(), target) * (20 - distance(self.pos(), target)) + player.velocity());
  return true;
}

// It slides over ice, and lies still on other ground.
void slide(Object self) {
  // The box of the orb reaches 0.2 down, so 0.25 looks just below it.
  const std::optional<Node> below = find_node(node_at(self.pos() - Vec{0, 0.25, 0}));
  const ItemDef* ground = below ? find_item(below->name) : nullptr;
  const Vec v = self.velocity();
  const int slippery = ground && ground->walkable ? ground->groups["slippery"] : 0;
  bool moving = (ground && !ground->walkable) || v != Vec{0, 0, 0};
  if (slippery != 0 && std::max(std::abs(v.x), std::abs(v.z)) > 0.2) {
    // The more slippery, the weaker the brake: a value of 4 gives 0.5, and 16 gives 0.2.
    const double friction = 4.0 / (slippery + 4);
    self.set_acceleration({-v.x * friction, 0, -v.z * friction});
  } else if (ground && ground->walkable && v.y == 0) {
    moving = false;
  }
  Motion& before = self.get(motion);
  // Only a change of state goes further, so a lying orb isn't stopped anew at each step.
  if (before.moving_state == moving && before.slippery_state == (slippery != 0)) return;
  before.moving_state = moving;
  before.slippery_state = slippery != 0;
  self.set_acceleration(moving ? state->gravity : Vec{0, 0, 0});
  if (!moving) self.set_velocity({0, 0, 0});
}

void step(Object self, double seconds) {
  if (self[collected]) {
    const std::string& name = self.get(collector);
    // The second step of letting go: when the player was lost, the name was cleared first, and now
    // the mark follows. An orb that follows somebody doesn't age.
    if (name.empty()) return self.set(collected, false);
    if (follow(self, find_player(name), seconds)) return;
    self.set(collector, "");
    enable_physics(self);
  }
  if ((self.get(age) += seconds) > life) return self.remove();
  if (self.get(motion).physical_state) slide(self);
}

std::optional<std::vector<Object>> throw_orbs(Vec pos, int total) {
  const auto sideways = [] { return random_int(-2, 2) * random_real(); };
  std::vector<Object> orbs;
  for (int thrown = 0; thrown < total && orbs.size() < most_orbs;) {
    // The first bound lets the amounts end exactly at the total. The second favours large orbs: of
    // 100 points with 60 thrown, it draws from 1 to 70 and cuts that to the 40 that are left.
    const int xp = std::min(total - thrown, random_int(1, std::min(most_in_orb, total - thrown / 2)));
    Object orb = add_entity(pos, "kyr_experience:orb", std::to_string(xp));
    // Orbs that were added before this one stay in the world.
    if (!orb) return std::nullopt;
    // Replaces the push straight up that activate gave it.
    orb.set_velocity({sideways(), random_int(2, 5), sideways()});
    orbs.push_back(orb);
    thrown += xp;
  }
  return orbs;
}

}  // namespace

void load_orbs() {
  register_entity("kyr_experience:orb",
      EntityDef{
          .properties =
              {
                  .hp_max = 1,
                  .physical = true,
                  .collides_with_objects = false,
                  .collision_box = Box{-0.2, -0.2, -0.2, 0.2, 0.2, 0.2},
                  .pointable = false,
                  .visual = Visual::sprite,
                  .visual_size = Vec{0.4, 0.4, 0.4},
                  .textures = {"kyr_experience_orb.png"},
                  .sprite_columns = 1,
                  .sprite_rows = frames,
              },
          .on_activate = activate,
          .on_step = step,
          .get_staticdata = [](Object self) { return std::to_string(self[_xp].value_or(0)); },
      });
}

// Ready before any code runs at the start of the program, whatever the order in which files are
// initialised.
constinit Replaceable<std::optional<std::vector<Object>>(Vec, int)> throw_xp{throw_orbs};

}  // namespace tarnwick::kyr_experience
