/*
 * Registers the bell and carries out its stroke. A right-click and a signal from the corvels side
 * both end in ring_once(), so the two ways cannot drift apart. The stroke plays the sound and then
 * sends the mobs around on their way to the place it was given.
 */
#include "corvels/corvels.h"
#include "kyr_bells/kyr_bells.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_wip/kyr_wip.h"

namespace tarnwick::kyr_bells {
namespace {

// Used for the sound as well as for the search, so whoever is called is within hearing of the
// bell.
constexpr double earshot = 150;

void load() {
  corvel::Roles roles{};
  roles.effector = corvel::Effector{.action_on = [](Pos pos) { ring_once(pos); }, .rules = corvel::rules::flat};
  register_node("kyr_bells:bell",
      ItemDef{
          .description = S("Bell"),
          .groups = {{"pickaxey", 2}, {"deco_block", 1}, {"dig_by_piston", 1}},
          .inventory_image = "kyr_bells_bell.png",
          .sounds = kyr_sounds::node_sound_metal_defaults(),
          .draw = Draw::boxes,
          .tiles = {"kyr_bells_bell_top.png", "kyr_bells_bell_bottom.png", "kyr_bells_bell_side.png"},
          .alpha = Alpha::clip,
          .light_passes = true,
          .ground_content = false,
          .node_box = {{-0.5, -0.5, -0.5, 0.5, -6.0 / 16, 0.5},
              {-6.0 / 16, -6.0 / 16, -6.0 / 16, 6.0 / 16, 6.0 / 16, 6.0 / 16},
              {-2.0 / 16, 6.0 / 16, -2.0 / 16, 2.0 / 16, 0.5, 2.0 / 16}},
          .on_rightclick = [](Pos pos) { ring_once(pos); },
          .fields = {_kyr_hardness(5), _kyr_blast_resistance(5), corvel::corvels(roles)},
      });
  kyr_wip::register_wip_item("kyr_bells:bell");
}

const Module module{"kyr_bells", {.needs = {"kyr_mobs", "kyr_sounds", "kyr_wip", "corvels"}}, load};

}  // namespace

void ring_once(Vec pos) {
  play_sound({"kyr_bells_bell_stroke", 1.5}, {.pos = pos, .distance = earshot}, true);
  // Objects that are no mobs yield null and are passed by, as are mobs of other types than "npc".
  for (const Object object : objects_near(pos, earshot))
    if (kyr_mobs::Mob* mob = kyr_mobs::mob_of(object); mob && mob->type == "npc") mob->gopath(pos);
}

}  // namespace tarnwick::kyr_bells
