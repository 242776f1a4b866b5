/*
 * Decides who sees the minimap and the radar. The flags are worked out anew when a player joins,
 * when the kit is used, and every 5.3 seconds for everyone, which catches kits gained or lost in
 * between. All three ways go through update_hud_flags, so a replacement of it governs them all.
 */
#include "map/map.h"

namespace brenmoor::map {
namespace {

constexpr double seconds_between = 5.3;
constexpr Name kit = "map:mapping_kit";

// Creative players need no kit, and have the radar, too.
void update(Player player) {
  const bool creative = is_creative(player.name());
  HudFlags& flags = hud_flags(player);
  flags.minimap = creative || player.inventory().contains("main", ItemStack(kit));
  flags.minimap_radar = creative;
}

void cycle() {
  // The timer fires once, so each run has to order the next.
  after(seconds_between, cycle);
  for (const Player player : players()) update_hud_flags(player);
}

void load() {
  register_craftitem(kit,
      ItemDef{
          .description = cat(S("Mapping Kit"), "\n", S("Use with 'Minimap' key")),
          .groups = {{"flammable", 3}, {"tool", 1}},
          .inventory_image = "map_mapping_kit.png",
          .stack_max = 1,
          .on_use = [](ItemStack&, Object user) { update_hud_flags(user); },
      });
  const Name paper = "default:paper", ingot = "default:steel_ingot";
  register_shaped(
      kit, {{"default:glass", paper, "group:stick"}, {ingot, paper, ingot}, {"group:wood", paper, "dye:black"}});
  register_fuel(kit, 5);
  on_join.add([](Player player) { update_hud_flags(player); });
  after(seconds_between, cycle);
}

const Module module{"map", {.needs = {"default"}}, load};

}  // namespace

constinit Replaceable<void(Player)> update_hud_flags{update};

}  // namespace brenmoor::map
