// bottle.cpp: the Bottle o' Enchanting breaks where it lands and leaves a little experience.
#include "kyr_experience/parts.h"
#include "kyr_luck/kyr_luck.h"
#include "kyr_target/kyr_target.h"

namespace tarnwick::kyr_experience {
namespace {

constexpr Field<double> _luck{"_luck"};
// Where the bottle was at its last step. The next step looks along the whole way from there, so
// this must be set before the first one.
constexpr Field<Vec> _last_pos{"_last_pos"};
constexpr double speed = 10, gravity = 9.81;

// Both hands and dispensers throw through here. Without a user no luck is stored, and the bottle
// later counts it as 0.
void throw_xp_bottle(Vec pos, Vec direction, Player user = {}) {
  play_sound({"kyr_throwing_throw", 0.4}, {.pos = pos, .distance = 16}, true);
  Object bottle = add_entity(pos, "kyr_experience:bottle");
  bottle.set_velocity(direction * speed);
  // Besides falling, the bottle is slowed against the direction of the throw: thrown level along x
  // it starts at 10 and loses 3 a second.
  bottle.set_acceleration({-3 * direction.x, -gravity, -3 * direction.z});
  if (user) bottle.set(_luck, kyr_luck::get_luck(user.name()));
}

void use(ItemStack& stack, Object user) {
  const Player player = user;
  if (!player) return;
  throw_xp_bottle(player.pos() + Vec{0, 1.5, 0}, player.look_dir(), player);
  if (!is_creative(player.name())) stack.take();
}

bool is_open(Pos pos) {
  return matches(node_name(pos), {"air", "kyr_portals:portal", "kyr_portals:portal_end", "group:liquid"});
}

// The first thing on its way of this step, which may be longer than a floor is thick.
struct Landing {
  // Just in front of the face that was struck, so that the orbs come out in the open and not
  // inside the node.
  Vec pos;
  Pos node;
};
std::optional<Landing> landing(Vec from, Vec to) {
  constexpr double before_face = 0.01;
  for (const Hit& hit : cast_ray(from, to, false))
    if (!is_open(hit.what.under)) return Landing{hit.point + hit.normal * before_face, hit.what.under};
  // The ray met nothing closed, but the bottle may still have ended up inside a closed node; then
  // it breaks right there.
  if (is_open(node_at(to))) return {};
  return Landing{to, node_at(to)};
}

void fly(Object self) {
  const Vec now = self.pos();
  // Reads the old position, so it has to come before the next line overwrites it.
  const std::optional<Landing> landed = landing(*self[_last_pos], now);
  self.set(_last_pos, now);
  if (!landed) return;
  const Vec pos = landed->pos;
  play_sound({"kyr_potions_breaking_glass"}, {.pos = pos, .distance = 16}, true);
  // The luck loses its fraction and shifts the whole range: with a luck of 2.5, 3 to 11 becomes 5
  // to 13.
  throw_xp(pos, random_int(3, 11) + static_cast<int>(self[_luck].value_or(0)));
  add_spawner({
      .pos = {pos + Vec{-0.1, 0.5, -0.1}, pos + Vec{0.1, 0.6, 0.1}},
      .velocity = {{-2, 0, -2}, {2, 2, 2}},
      .life = {0.5, 1.25},
      .size = {1, 2},
      .amount = 50,
      .seconds = 0.1,
      .collides = true,
      .texture = "kyr_particles_effect.png^[colorize:blue:127",
  });
  if (node_name(landed->node) == "kyr_target:target_off") kyr_target::hit(landed->node, 0.4);
  // Comes last, since the luck above is still read from the bottle.
  self.remove();
}

}  // namespace

void load_bottle() {
  register_entity("kyr_experience:bottle",
      EntityDef{
          .properties =
              {
                  .hp_max = 1,
                  .collision_box = Box{-0.1, -0.1, -0.1, 0.1, 0.1, 0.1},
                  .pointable = false,
                  .visual = Visual::sprite,
                  .visual_size = Vec{0.35, 0.35, 0.35},
                  .textures = {"kyr_experience_bottle.png"},
              },
          // One that wakes again falls to the ground, too.
          .on_activate =
              [](Object self) {
                // Without this the first step would read a position that was never set.
                self.set(_last_pos, self.pos());
                self.set_acceleration({0, -gravity, 0});
              },
          .on_step = fly,
      });
  register_craftitem("kyr_experience:bottle",
      ItemDef{
          .description = S("Bottle o' Enchanting"),
          .inventory_image = "kyr_experience_bottle.png",
          .wield_image = "kyr_experience_bottle.png",
          .stack_max = 64,
          .on_use = use,
          .fields = {_doc_items_longdesc(S("Throw the bottle (“use”), and some experience comes out where it breaks.")),
              _on_dispense([](ItemStack&, Pos dispenser, Pos, const Node&, Pos direction) {
                // A node reaches 0.5 from its centre, so 0.51 starts the bottle just outside the
                // dispenser's face.
                throw_xp_bottle(dispenser + 0.51 * Vec(direction), direction);
              })},
      });
}

}  // namespace tarnwick::kyr_experience
