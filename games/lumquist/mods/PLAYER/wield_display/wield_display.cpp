/*
 * Shows what players hold by attaching an entity to their model. Each player has one display, made
 * on joining and remembered with the item it last showed. In every step the held item is compared
 * with that one, and only a new item changes the entity's look and place. When the player leaves,
 * record and entity go together.
 */
#include "wield_display/wield_display.h"

namespace lumquist::wield_display {
namespace {

constexpr Name entity = "wield_display:wield_ENTITY", nothing_held = "wield_display:empty";

struct Display {
  // An empty hand has an empty name, which differs from this one, so the first update after init
  // always sets the entity up.
  Name last_wield = nothing_held;
  Object ent{};
};
struct State {
  std::map<Object, Display> player;
};
PerGame<State> state;

void attach(Object ent, Player player, const Placement& at) { ent.attach(player, at.bone, at.offset, at.rotation); }

// Those that were saved with the world belong to nobody.
void remove_stray(Object self) {
  // Each display asks this about itself in every step; one that no record knows removes itself.
  if (std::ranges::none_of(state->player, [&](const auto& known) { return known.second.ent == self; })) self.remove();
}

void load() {
  constexpr Box box{-0.125, -0.125, -0.125, 0.125, 0.125, 0.125};
  register_craftitem(nothing_held, {.wield_image = "blank.png"});
  register_entity(entity,
      {
          .properties = {.collision_box = box,
              .pointable = false,
              .visual = Visual::wielditem,
              .visible = false,
              .item = nothing_held},
          .on_step = remove_stray,
      });
  on_join.add(init);
  on_leave.add([](Player player) {
    // Taking the record out of the map yields the entity to remove and leaves nothing behind for a
    // player who is gone.
    if (auto left = state->player.extract(player)) left.mapped().ent.remove();
  });
  on_step.add([] {
    for (const Player player : std::vector(players())) update(player);
  });
}

const Module module{"wield_display", {.needs = {"br_player_model"}}, load};

}  // namespace

Placement get_wield_def(Name item) {
  Placement placement;
  const ItemDef* const def = find_item(item);
  if (!def) return placement;
  // Each field replaces its own default, so an item may set the offset alone and keep the usual
  // bone, rotation and scale. An unknown item gets all the defaults.
  if (const auto* own = def->fields[_wield_display_bone]) placement.bone = *own;
  if (const auto* own = def->fields[_wield_display_offset]) placement.offset = *own;
  if (const auto* own = def->fields[_wield_display_rotation]) placement.rotation = *own;
  if (const auto* own = def->fields[_wield_display_scale]) placement.scale = *own;
  return placement;
}

// Where the land isn't there yet the display comes later.
void init(Player player) {
  Display& display = state->player[player];
  // The old entity goes first, so that a second call doesn't leave two displays on one player.
  display.ent.remove();
  // A new record also forgets the last item, which makes the next update dress the new entity.
  display = {.ent = add_entity(player.pos(), entity)};
  if (display.ent) attach(display.ent, player, get_wield_def(nothing_held));
}

void update(Player player) {
  // Tried again in every step until the entity can be made, and again if it gets lost.
  if (!state->player[player].ent) init(player);
  Display& display = state->player[player];
  const Name held = player.wielded().name;
  if (!display.ent || held == display.last_wield) return;
  display.last_wield = held;
  const Placement placement = get_wield_def(held);
  const std::string* const instead = item_def(held).fields[_wield_display_textures];
  display.ent.change_properties([&](Properties& p) {
    p.item = instead ? Text(*instead) : held.empty() ? Text(nothing_held) : Text(held);
    p.visual_size = placement.scale;
    // With an empty hand the entity stays attached and is only hidden, ready for the next item.
    p.visible = !held.empty();
  });
  // Bone, offset and rotation may differ from item to item, so it is attached anew for each.
  attach(display.ent, player, placement);
}

}  // namespace lumquist::wield_display
