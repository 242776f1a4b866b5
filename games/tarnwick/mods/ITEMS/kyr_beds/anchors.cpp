// anchors.cpp: glowstone charges a respawn anchor, and each new life at it costs a charge.
#include "corvels_mvps/corvels_mvps.h"
#include "engine/defs/losses.h"
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_beds/parts.h"
#include "kyr_explosions/kyr_explosions.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_spawn/kyr_spawn.h"
#include "kyr_util/kyr_util.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_beds {
namespace {

constexpr Name anchor = "kyr_beds:respawn_anchor", glowstone = "kyr_nether:glowstone";
constexpr int most = 4;

// No charge gives the plain name without a suffix, so that is also the name of the item;
// charged(3) is "kyr_beds:respawn_anchor_charged_3".
Name charged(int charges) { return charges ? Name(cat(anchor, "_charged_", charges)) : anchor; }

bool adds_charge(const ItemStack& held, int charges) { return held.name == glowstone && charges < most; }
bool works_at(Pos pos) { return kyr_worlds::pos_to_dimension(Vec(pos)) == "nether"; }

// Charging comes before using. Glowstone on a full anchor adds nothing, so there it counts like
// any other item and the anchor is used. The stack is returned after charging alone; the other
// ways out give an empty Answer.
Answer use(Pos pos, Player player, ItemStack& stack, int charges) {
  if (!adds_charge(stack, charges) && !charges) return {};
  // Asked ahead of both charging and use, so in a protected place the anchor neither takes
  // glowstone nor explodes.
  if (kyr_util::check_position_protection(pos, player)) return {};
  if (adds_charge(stack, charges)) {
    set_node(pos, {charged(charges + 1)});
    stack.take();
    return stack;
  }
  if (!works_at(pos)) {
    kyr_explosions::explode(Vec(pos), 5, {.drop_chance = 0.0, .fire = true});
    return {};
  }
  tell(player.name(), S("New respawn position set!").str());
  kyr_spawn::set_spawn_pos(player, pos);
  if (charges == most) kyr_achievements::unlock(player.name(), "kyr:notQuiteNineLives");
  return {};
}

}  // namespace

void load_anchors() {
  for (int charges = 0; charges <= most; ++charges) {
    // Brightness grows with the charges: 3, 7 and 11 for the first three, and 4 * 4 - 1 = 15 is
    // cut down to 14. An empty anchor is dark.
    ItemDef def{
        .description = S("Respawn Anchor"),
        .groups = {{"pickaxey", 1}, {"material_stone", 1}},
        .sounds = kyr_sounds::node_sound_stone_defaults(),
        .tiles = {charges ? Tile("respawn_anchor_top_on.png^[noalpha", 16, 16, 2) : Tile("respawn_anchor_top_off.png"),
            "respawn_anchor_bottom.png", cat("respawn_anchor_side", charges, ".png")},
        .alpha = Alpha::blend,
        .light_source = charges ? std::min(4 * charges - 1, 14) : 0,
        .drop = anchor,
        .on_rightclick = [charges](Pos pos, const Node&, Object clicker, ItemStack& stack) -> Answer {
          const Player player(clicker);
          if (!player) return {};
          return use(pos, player, stack, charges);
        },
        .fields = {_kyr_hardness(22.5)},
    };
    // The condition has to agree with the way through use() that ends in explode(): nothing to
    // charge with, and not in the Nether. The empty anchor gets no such field, as use() returns
    // early for it.
    if (charges)
      def.fields.add(engine::blows_up([charges](Object user, Pos pos) {
        return !adds_charge(Player(user).wielded(), charges) && !works_at(pos);
      }));
    if (!charges) {
      def.fields.add(_doc_items_longdesc(
          S("A respawn anchor is where you come back to life in the Nether. Elsewhere it blows up when it is used.")));
      def.fields.add(_doc_items_usagehelp(S(
          "Use glowstone on it: each one charges it for a life, up to 4. Then use it with anything else in your hand "
          "to make it your starting point.")));
    }
    // An empty anchor has no use but being charged, so glowstone is the one item named here.
    if (!charges) def.fields.add(clicked_with([](const ItemStack& held) { return held.name == glowstone; }));
    if (charges) def.groups.add({"not_in_creative_inventory", 1});
    register_node(charged(charges), def);
    corvel::register_mvps_stopper(charged(charges));
  }
  constexpr Name o = "kyr_core:crying_obsidian", g = glowstone;
  register_shaped(anchor, {{o, o, o}, {g, g, g}, {o, o, o}});
}

}  // namespace tarnwick::kyr_beds
