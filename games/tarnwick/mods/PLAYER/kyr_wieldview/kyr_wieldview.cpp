/*
 * Hangs an entity on players that shows the item in their hand. On each step a missing view is
 * made once something is held, and an existing one is brought up to date. The item last shown is
 * kept in a field of the entity, so an unchanged hand ends the work early. The map ties players to
 * their views and loses its entry as they leave.
 */
#include "kyr_wieldview/kyr_wieldview.h"

namespace tarnwick::kyr_wieldview {
namespace {

constexpr Name entity = "kyr_wieldview:wieldview";
constexpr Field<Name> _item{"_item"};  // held when it was last changed

struct State {
  std::map<Player, Object> views;
};
PerGame<State> state;

void show(Object view, Name held) {
  if (const Name* last = view[_item]; last && *last == held) return;
  view.set(_item, held);
  const Name* instead = item_def(held).fields[_kyr_wieldview_item];
  // A substitute without a name hides the view, as it makes the entity invisible below.
  const Name seen = instead ? *instead : held;
  view.change_properties([&](Properties& p) {
    const ItemDef* def = find_item(seen);
    p.glow = def ? def->light_source : 0;
    p.item = seen;
    p.visible = !seen.empty();
  });
}

// Made when there is something to see, and again after it was unloaded.
void update() {
  for (const Player player : players()) {
    Object& view = state->views[player];
    const Name held = player.wielded().name;
    // A new view is still invisible; the next step fills it.
    if (view) show(view, held);
    else if (!held.empty() && (view = add_entity(player.pos(), entity))) view.attach(player, "Wield_Item");
  }
}

void load() {
  constexpr Box box{-0.21, -0.21, -0.21, 0.21, 0.21, 0.21};
  register_entity(entity,
      {
          .properties =
              {
                  .hp_max = 1,
                  .collides_with_objects = false,
                  .collision_box = box,
                  .selection_box = box,
                  .pointable = false,
                  .visual = Visual::wielditem,
                  .visual_size = Vec{0.21, 0.21, 0.21},
                  .visible = false,
                  .saved = false,
              },
      });
  on_step.add(update);
  on_leave.add([](Player player) {
    if (auto left = state->views.extract(player)) left.mapped().remove();
  });
}

const Module module{"kyr_wieldview", {}, load};

}  // namespace
}  // namespace tarnwick::kyr_wieldview
