/*
 * Turns a TNT node into an entity that falls, blinks and explodes once its fuse has burnt for
 * BOOMTIMER seconds. Tools, fire, redstone, blasts, dispensers and burning arrows all go through
 * ignite, which takes the node away and adds the entity of the same name. From then on wake runs
 * on activation and burn_down at each step. They share the timer field: burn_down counts it up,
 * get_staticdata saves it and wake reads it back.
 */
#include "kyr_tnt/kyr_tnt.h"
#include "corvels/corvels.h"
#include "doc/doc.h"
#include "kyr_burning/kyr_burning.h"
#include "kyr_explosions/kyr_explosions.h"
#include "kyr_fire/kyr_fire.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::tnt {
namespace {

constexpr Name node = "kyr_tnt:tnt";
constexpr Field<double> timer{"timer"}, blinktimer{"blinktimer"};
constexpr Field<bool> blinkstatus{"blinkstatus"};  // it flashes now
constexpr const char* ignition = "tnt_ignite";
constexpr const char* flash = "^kyr_tnt_blink.png";
constexpr double strength = 4;
// Goes into the help texts; the blast itself is given strength.
constexpr int shown_radius = 3;

// The sideways speed is 0.02 at every angle. With the pull of -10 from wake, the upward 2 lifts it
// about 0.2 nodes for 0.4 seconds, in which it drifts 0.008 nodes. That is less than the 0.02 that
// the collision box leaves free on each side of a hole.
void hop(Object self) {
  const double turn = random_real(0, 2 * M_PI);
  self.set_velocity({0.02 * std::cos(turn), 2, 0.02 * std::sin(turn)});
}

// Lit TNT that has slept, or was saved with the world, burns on from where it was.
void wake(Object self, const std::string& data) {
  // get_staticdata writes a number even for a new fuse, so saved TNT doesn't hop again. Data
  // without a number means that it was just lit.
  if (const std::optional<double> burnt = read_number(data)) self.set(timer, *burnt);
  else hop(self);
  self.set_acceleration({0, -10, 0});
  // Must agree with blinkstatus, which starts as true; otherwise the first change in burn_down
  // would show nothing.
  self.set_texture_modifier(flash);
}

void burn_down(Object self, double seconds) {
  smoke_step(self.pos());
  double& blink = self.get(blinktimer);
  blink += seconds;
  // Subtracting the period keeps the remainder: with steps of 0.1 the sum gets to 0.3, the flash
  // changes and 0.05 carries over. A step changes it once at most, however long it is.
  if (blink > BLINKTIMER) {
    blink -= BLINKTIMER;
    const bool flashes = !self[blinkstatus];
    self.set(blinkstatus, flashes);
    self.set_texture_modifier(flashes ? flash : "");
  }
  double& burnt = self.get(timer);
  burnt += seconds;
  if (burnt <= BOOMTIMER) return;
  // The entity is handed to explode, so it is removed afterwards.
  kyr_explosions::explode(self.pos(), strength, {}, self);
  self.remove();
}

// Where there is no room for it, such as before a torch, the dispenser keeps it.
Answer dispense(ItemStack& stack, Pos front, const Node& there) {
  if (!item_def(there).buildable_to) return stack;
  // Set first, so that ignite finds TNT to take away here as everywhere else.
  set_node(front, {node});
  ignite(front);
  return {};
}

void load() {
  caption_sound(ignition, S("Something hisses!"), BOOMTIMER);  // also a stalker
  // Chooses the help text and nothing more here, since explode is called the same way in both
  // cases. It is read at load, so a later change leaves the text as it is.
  const bool griefing = settings().flag("kyr_explosions_griefing", true);
  const Text top = "default_tnt_top.png", bottom = "default_tnt_bottom.png", side = "default_tnt_side.png";
  const std::string help =
      griefing
          ? S("An explosive device. When it explodes, it will hurt living beings and destroy blocks around it. TNT has "
              "an explosion radius of @1. With a small chance, blocks may drop as an item (as if being mined) rather "
              "than being destroyed. TNT can be ignited by tools, explosions, fire, lava and redstone signals.",
                shown_radius)
          : S("An explosive device. When it explodes, it will hurt living beings. TNT has an explosion radius of @1. "
              "TNT can be ignited by tools, explosions, fire, lava and redstone signals.",
                shown_radius);
  register_node(node,
      ItemDef{
          .description = S("TNT"),
          .groups = {{"dig_immediate", 3}, {"tnt", 1}, {"rover_takable", 1}, {"flammable", -1}},
          .sounds = kyr_sounds::node_sound_wood_defaults(),
          .tiles = {top, bottom, side},
          .light_passes = true,
          .ground_content = false,
          .fields =
              {
                  _tt_help(cat(S("Ignited by tools, explosions, fire, lava, redstone power"), "\n",
                      S("Explosion radius: @1", shown_radius))),
                  _doc_items_longdesc(help),
                  _doc_items_usagehelp(S(
                      "Place the TNT and ignite it with one of the methods above. Quickly get in safe distance. The "
                      "TNT will start to be affected by gravity and explodes in 4 seconds.")),
                  corvel::corvels({
                      .receptor = {},
                      .effector =
                          corvel::Effector{
                              .action_on = [](Pos pos) { ignite(pos); },
                              .action_off = {},
                              .action_change = {},
                              .rules = corvel::rules::alldirs,
                          },
                      .conductor = {},
                  }),
                  on_blast([](Pos pos) {
                    // The fuse starts at 2.5 to 3.5 of its 4 seconds, so TNT caught in a blast
                    // follows 0.5 to 1.5 seconds later instead of at once.
                    if (const Object lit = ignite(pos)) lit.set(timer, BOOMTIMER - random_real(0.5, 1.5));
                  }),
                  _on_ignite([](Object, const Pointed& pointed) {
                    ignite(pointed.under);
                    return true;
                  }),
                  kyr_fire::_on_burn([](Pos pos) { ignite(pos); }),
                  _on_dispense([](ItemStack& stack, Pos, Pos front, const Node& there) {
                    return dispense(stack, front, there);
                  }),
                  wex_projectile::of_node({[](Object arrow, Vec pos) {
                    if (kyr_burning::is_burning(arrow)) ignite(node_at(pos));
                  }}),
              },
      });
  register_entity(node,
      EntityDef{
          .properties =
              {
                  .physical = true,
                  .collides_with_objects = false,
                  .collision_box = Box{-0.48, -0.5, -0.48, 0.48, 0.5, 0.48},  // it fits into a hole
                  .visual = Visual::cube,
                  .textures = {top, bottom, side, side, side, side},
              },
          .armor = {{"immortal", 1}},
          .on_activate = wake,
          .on_step = burn_down,
          .get_staticdata = [](Object self) { return cat(self[timer].value_or(0)); },
          .fields = {tnt_knockback(true), blinkstatus(true)},
      });
  constexpr Name g = "kyr_mobitems:gunpowder", s = "group:sand";
  register_shaped(node, {{g, s, g}, {s, g, s}, {g, s, g}});
  doc::sub::identifier::register_object(node, "nodes", node);
}

const Module module{"kyr_tnt",
    {
        .needs = {"corvels", "kyr_burning", "kyr_explosions", "kyr_fire", "kyr_sounds", "kyr_util", "wex_projectile",
            "doc"},
    },
    load};

}  // namespace

// The node goes first, or the physical entity would start inside a block, and the neighbours are
// checked when the place is already empty. The node is lost even if no entity could be made, so
// test the result before using it.
Object ignite(Pos pos) {
  lose_node(pos);
  play_sound({ignition}, {.pos = Vec(pos), .distance = 15}, true);
  const Object lit = add_entity(Vec(pos), node);
  check_falling_around(pos);
  return lit;
}

// Each call adds one particle, so the smoke gets denser with more steps per second. It starts at
// the top of the entity's box and rises about 0.15 to 0.8 nodes, by speed times life.
void smoke_step(Vec pos) {
  add_particle({
      .pos = pos + Vec{0, 0.5, 0},
      .velocity = Vec{random_real(-0.1, 0.1), random_real(1, 2), random_real(-0.1, 0.1)},
      .acceleration = Vec{0, -0.1, 0},
      .life = random_real(0.15, 0.4),
      .size = random_real(1, 2),
      .texture = "kyr_particles_smoke.png",
  });
}

}  // namespace tarnwick::tnt
