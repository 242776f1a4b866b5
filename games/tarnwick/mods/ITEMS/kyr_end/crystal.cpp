// crystal.cpp: crystals that explode when they are hit. Four of them around the exit portal bring back the dragon.
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_damage/kyr_damage.h"
#include "kyr_end/parts.h"
#include "kyr_explosions/kyr_explosions.h"
#include "kyr_structures/kyr_structures.h"
#include "kyr_util/kyr_util.h"
#include "kyr_worlds/kyr_worlds.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::kyr_end {
namespace {

constexpr Name crystal = "kyr_end:crystal";
// Also shown to players as the radius in the item's tooltip.
constexpr double explosion_strength = 6;
constexpr Pos directions[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
constexpr double seconds_per_turn = 4;

// Set before the blast, so that a crystal can go off only once.
constexpr Field<bool> _exploded{"_exploded"};
constexpr Field<double> spin{"spin"};
// A beam knows both its ends, and both ends know the beam; link_beam ties them and on_deactivate
// unties them.
constexpr Field<Object> dragon_end{"dragon"}, crystal_end{"crystal"};

struct State {
  bool only_peaceful;
};
PerGame<State> state;

// A radius of 0 finds just a crystal at this exact position, which is where spawn_crystal puts it.
// An empty object means there is none.
Object find_crystal(Pos pos) {
  for (const Object object : objects_near(Vec(pos), 0))
    if (object.is(crystal)) return object;
  return {};
}

// Without a puncher it only breaks with a bang.
void crystal_explode(Object self, Object puncher = {}) {
  // Blasts can hit other crystals, whose own blasts hit back. The mark ends this: if A sets off B,
  // then B's blast finds A marked and nothing more happens.
  if (self[_exploded]) return;
  self.set(_exploded, true);
  kyr_damage::Reason reason;
  if (puncher) {
    kyr_damage::from_punch(reason, puncher);
    kyr_damage::finish_reason(reason);
  }
  kyr_explosions::explode(
      self.pos() + Vec{0, 1.5, 0}, puncher ? explosion_strength : 1, {.drop_chance = 1}, self, reason.source);
  self.remove();  // at once: whom it kills may be far away in the next step, and it asleep
}

void try_to_bring_dragon(Pos pos) {
  // Runs after every new crystal and gives up quietly until the fourth one completes the ring.
  if (kyr_worlds::pos_to_dimension(Vec(pos)) != "end") return;
  const auto is_portal = [pos](Pos side) { return node_name(pos + side) == "kyr_portals:portal_end"; };
  const auto side = std::ranges::find_if(directions, is_portal);
  if (side == std::end(directions)) return;
  // The portal node beside the crystal shows the way in. A crystal 3 nodes out along +X finds it
  // toward -X, and three steps that way lead to the middle. From there all four places are looked
  // up again, including the new crystal's own.
  const Pos middle = pos + *side * 3;
  std::vector<Object> crystals;
  for (const Pos direction : directions) {
    const Object found = find_crystal(middle + direction * 3);
    if (!found) return;
    crystals.push_back(found);
  }
  const std::vector<Object> around = objects_near(Vec(pos), 64);
  // With a dragon within 64 nodes the crystals stay as they are and can still be used.
  if (std::ranges::any_of(around, [](Object object) { return object.is("mobs_yrm:enderdragon"); })) return;
  if (!state->only_peaceful)
    for (const Object object : around)
      if (object.is_player()) kyr_achievements::unlock(object.name(), "kyr:theEndAgain");
  // No puncher, so these go off with strength 1 instead of 6.
  for (const Object each : crystals) crystal_explode(each);
  const auto& structures = kyr_structures::registered_structures();
  Random random(static_cast<std::int64_t>(world_seed()));
  const auto portal = structures.find("end_exit_portal");
  // The middle lies one above the position the portal is placed at. Placing it anew with the
  // summoned handler is the last step of the call.
  if (portal != structures.end())
    kyr_structures::place_structure(middle.below(), portal->second, random, kyr_structures::summoned);
}

Answer place(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  const Name ground = node_name(pointed.under);
  if (kyr_util::check_position_protection(pointed.under, placer)) return stack;
  // The crystal goes into the position of the block itself, so this is also where one that stands
  // there already is found.
  if (find_crystal(pointed.under) || (ground != "kyr_core:obsidian" && ground != "kyr_core:bedrock")) return stack;
  if (!is_creative(placer.name())) stack.take();
  spawn_crystal(pointed.under);
  return stack;
}

void stretch_beam(Object self, double seconds) {
  // Runs in every step and lays the beam between its two ends. Once either of them is missing or
  // gone, the beam removes itself.
  const Object* dragon = self[dragon_end];
  const Object* crystal = self[crystal_end];
  if (!dragon || !crystal || !*dragon || !*crystal) return self.remove();
  // A full turn takes 4 seconds, so a step of 0.5 seconds adds an eighth of a turn.
  const double turned = self[spin].value_or(0) + seconds * 2 * M_PI / seconds_per_turn;
  self.set(spin, turned);
  const Vec from = dragon->pos() + Vec{0, 4, 0}, to = crystal->pos() + Vec{0, 2, 0}, way = to - from;
  // The cube is centred on the halfway point and stretched along its own Z axis, which the
  // rotation points from the dragon to the crystal. With the ends 10 apart it is 10 long and
  // reaches 5 to each side.
  self.set_pos((from + to) / 2);
  self.set_rotation({std::atan2(way.y, std::hypot(way.x, way.z)), std::atan2(-way.x, way.z), turned});
  self.change_properties([&](Properties& properties) { properties.visual_size = Vec{0.5, 0.5, length(way)}; });
}

void link_beam(Object self, Object dragon, Object crystal) {
  self.set(dragon_end, dragon);
  self.set(crystal_end, crystal);
  dragon.set(beam, self);
  crystal.set(beam, self);
}

}  // namespace

void load_crystal() {
  state->only_peaceful = settings().flag("only_peaceful_mobs", false);
  const Text how = S(
      "End Crystals are explosive devices. They can be placed on Obsidian or Bedrock. Ignite them by a "
      "punch or a hit with an arrow. End Crystals can also be used to spawn the Ender Dragon by placing "
      "one at each side of the End Exit Portal.");
  const Text usage = S(
      "Place the End Crystal on Obsidian or Bedrock, then punch it or hit it with an arrow to cause a huge and "
      "probably deadly explosion. To Spawn the Ender Dragon, place one at each side of the End Exit Portal.");
  const Text side_of_beam = "kyr_end_crystal_beam.png", top_of_beam = cat(side_of_beam, "^[transformR90");
  register_craftitem(crystal,
      {
          .description = S("End Crystal"),
          .inventory_image = "kyr_end_crystal_item.png",
          .stack_max = 64,
          .on_place = place,
          .fields = {_tt_help(cat(S("Ignited by a punch or a hit with an arrow"), "\n",
                         S("Explosion radius: @1", explosion_strength))),
              _doc_items_longdesc(how), _doc_items_usagehelp(usage)},
      });
  register_alias("kyr_end_crystal:end_crystal", crystal);
  constexpr Name g = "kyr_core:glass";
  register_shaped(crystal, {{g, g, g}, {g, "kyr_end:ender_eye", g}, {g, "kyr_mobitems:ghast_tear", g}});
  register_entity(crystal,
      {
          .properties =
              {
                  .physical = true,
                  .collides_with_objects = false,
                  .collision_box = Box{-1, 0.5, -1, 1, 2.5, 1},
                  .visual = Visual::mesh,
                  .visual_size = Vec{6, 6, 6},
                  .mesh = "kyr_end_crystal.b3d",
                  .textures = {"kyr_end_crystal.png"},
              },
          .armor = {{"immortal", 1}},
          .on_activate = [](Object self) { self.set_animation({.first = 0, .last = 120, .speed = 25}); },
          .on_punch =
              [](Object self, Object puncher) {
                crystal_explode(self, puncher);
                return true;
              },
          .fields = {wex_projectile::_hittable_by_projectile(true)},
      });
  register_entity("kyr_end:crystal_beam",
      {
          .properties =
              {
                  .physical = false,
                  .pointable = false,
                  .visual = Visual::cube,
                  .textures = {top_of_beam, top_of_beam, side_of_beam, side_of_beam, "blank.png", "blank.png"},
                  .saved = false,
              },
          .on_step = stretch_beam,
          .on_deactivate =
              [](Object self) {
                // Clears the beam at both ends as far as they still exist, so that neither holds
                // on to one that is gone.
                for (const Field<Object>* end : {&dragon_end, &crystal_end})
                  if (const Object* object = self[*end]; object && *object) object->set(beam, Object());
              },
      });
}

void spawn_crystal(Pos pos) {
  // The crystal must be in the world before the ring is checked, or the fourth would not count
  // itself.
  add_entity(Vec(pos), crystal);
  try_to_bring_dragon(pos);
}

// Takes the beam first, then the dragon, then the crystal.
constinit Replaceable<void(Object, Object, Object)> init_crystal_beam{link_beam};

}  // namespace tarnwick::kyr_end
