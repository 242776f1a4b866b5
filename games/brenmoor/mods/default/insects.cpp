/*
 * Registers every insect as two nodes, a visible and a hidden one, that take each other's place as
 * the light changes. Each starts a timer when it is constructed; when the timer runs out, the node
 * checks the light, swaps itself if the other's time has come, and starts the timer again. The
 * first look comes after one second, later ones every 30 seconds.
 */
#include "default/insects.h"

namespace brenmoor {
namespace {

constexpr int twilight = 11;
constexpr double next_look = 30;

// A light of exactly 11 suits both kinds, so at that level insects of the day and of the night are
// both out. Where the light is unknown it counts as 0, that is, as night.
bool is_its_time(Pos pos, bool comes_by_day) {
  const int light = light_at(pos).value_or(0);
  return comes_by_day ? light >= twilight : light <= twilight;
}

}  // namespace

void wake_insect(Pos pos) {
  constexpr double first_look = 1;
  start_timer(pos, first_look);
}

void register_insect(const Insect& insect) {
  const Text image = insect.image + ".png";
  register_node(insect.visible,
      ItemDef{
          .description = S(insect.description),
          .groups = {{"catchable", 1}},
          .inventory_image = image,
          .wield_image = image,
          .draw = Draw::plant,
          .tiles = {Tile(insect.image + "_animated.png", 16, 16, insect.seconds_of_flutter)},
          .waving = 1,
          .light_passes = true,
          .sunlight_passes = true,
          .light_source = insect.glow,
          .walkable = false,
          .pointable = false,
          .buildable_to = true,
          .floodable = true,
          .selection_box = {{-0.1, -0.1, -0.1, 0.1, 0.1, 0.1}},
          .on_construct = wake_insect,
          .on_timer =
              [hidden = insect.hidden, by_day = insect.comes_by_day](Pos pos) {
                // The callback outlives the Insect passed in, so it works on captured values and
                // not on the reference.
                if (!is_its_time(pos, by_day)) set_node(pos, {hidden});
                start_timer(pos, next_look);
              },
      });
  ItemDef hidden = default_::unseen_node(insect.image + ".png");
  hidden.buildable_to = insect.gives_way_when_hidden;
  hidden.floodable = true;
  hidden.on_construct = wake_insect;
  hidden.on_timer = [visible = insect.visible, by_day = insect.comes_by_day](Pos pos) {
    if (is_its_time(pos, by_day)) set_node(pos, {visible});
    // Needed even when nothing was swapped: without it the node would look once and never again.
    start_timer(pos, next_look);
  };
  if (insect.hidden_description) hidden.description = S(insect.hidden_description);
  register_node(insect.hidden, hidden);
}

}  // namespace brenmoor
