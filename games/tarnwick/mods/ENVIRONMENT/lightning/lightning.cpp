/*
 * Picks a place for a strike, lets others lead it elsewhere or call it off, and then lands it with
 * sound, flash, damage and fire. A strike without a place tries random columns round a random
 * player. The callbacks are asked one after another, each seeing the place the one before it
 * chose, and nothing happens in the world until all have answered.
 */
#include "lightning/lightning.h"
#include "kyr_fire/kyr_fire.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::lightning {

// Set up before any code runs, so other files can add to it at whatever point they start.
constinit Callbacks<Fate(Vec, Vec, const std::vector<Object>&)> on_strike;

namespace {

constexpr double hits_within = 3, damage = 5, height = 100;
constexpr int farthest = 100, tries = 40, looks_up = 60, looks_down = 80;

// What the sky shines on in this column. Where nothing is loaded there is nobody to see a strike.
std::optional<Pos> under_the_sky(Pos from) {
  for (Pos pos = from.above(looks_up); pos.y > from.y - looks_down; pos.y -= 1) {
    if (!is_loaded(pos) || def_at(pos).draw == Draw::airlike) continue;
    // Only the topmost thing in the column counts; if the noon sun doesn't reach it fully, the
    // column is given up.
    if (natural_light_at(pos.above(), 0.5) == 15) return pos.above();
    return {};
  }
  return {};
}

std::optional<Vec> somewhere() {
  if (players().empty()) return {};
  const Player near = players()[static_cast<std::size_t>(random_int(0, static_cast<int>(players().size()) - 1))];
  for (int i = 0; i < tries; ++i) {
    const Pos away{random_int(-farthest, farthest), 0, random_int(-farthest, farthest)};
    if (const auto pos = under_the_sky(node_at(near.pos()) + away)) return *pos;
  }
  return {};
}

Vec sky_above(Vec pos) { return pos + Vec{0, height, 0}; }

void land(Vec pos) {
  play_sound({"lightning_thunder", 10}, {.pos = pos, .distance = 500}, true);
  add_particle({
      .pos = pos + Vec{0, height / 2, 0},
      .life = 0.2,
      .size = height * 10,
      .upright = true,
      .texture = "lightning_lightning.png",
      .glow = 14,
  });
  for (Object object : objects_near(pos, hits_within)) {
    const bool lives = object.is_player() || object[is_mob];  // carts and boats would break, and lose what they carry
    // Looks half a node above the object's position, to read the light round its body and not in
    // the ground.
    const bool is_under_roof = natural_light_at(node_at(object.pos() + Vec{0, 0.5, 0}), 0.5) < 15;
    if (lives && !is_under_roof) kyr_util::deal_damage(object, damage, {.type = "lightning_bolt"});
  }
  const Pos ground = node_at(pos).below();
  kyr_fire::set_fire(pointed_node(ground, ground.above()));
}

const Module module{"lightning", {.needs = {"kyr_fire", "kyr_util"}}};

}  // namespace

bool strike(std::optional<Vec> at) {
  if (!at) at = somewhere();
  if (!at) return false;
  Vec pos = *at;
  for (const auto& ask : on_strike.all()) {
    Fate fate;
    // The objects are sought anew each time, as the place may have moved.
    guarded("on_strike", [&] { fate = ask(pos, sky_above(pos), objects_near(pos, hits_within)); });
    if (fate.is_off) return false;
    if (fate.pos) pos = *fate.pos;
  }
  land(pos);
  return true;
}

}  // namespace tarnwick::lightning
