#include "binoculars/binoculars.h"
#include "engine/defs/clicked.h"

namespace brenmoor::binoculars {
namespace {

constexpr Name item = "binoculars:binoculars";
constexpr double seconds_between = 4.7, with_binoculars = 10, in_creative_mode = 15;  // degrees

void update(Player player) {
  double fov = 0;
  if (player.inventory().contains("main", ItemStack(item))) fov = with_binoculars;
  else if (is_creative(player.name())) fov = in_creative_mode;
  // Clients load the whole model anew when a property is written.
  if (player.properties().zoom_fov != fov) player.change_properties([&](Properties& p) { p.zoom_fov = fov; });
}

void cycle() {
  after(seconds_between, cycle);
  for (const Player player : players()) update_player_property(player);
}

void load() {
  register_craftitem(item,
      ItemDef{
          .description = cat(S("Binoculars"), "\n", S("Use with 'Zoom' key")),
          .groups = {{"tool", 1}},
          .inventory_image = "binoculars_binoculars.png",
          .stack_max = 1,
          .on_use =
              [](ItemStack&, Object user) {
                if (const Player player(user); player) update_player_property(player);
              },
          .fields = {why_in_vain([](Object, const Pointed&) { return std::string("keys zoom looks through them"); })},
      });
  constexpr Name glass = "default:obsidian_glass", bronze = "default:bronze_ingot";
  register_shaped(item, {{glass, "", glass}, {bronze, bronze, bronze}, {glass, "", glass}});
  on_join.add([](Player player) { update_player_property(player); });
  after(seconds_between, cycle);
}

const Module module{"binoculars", {.needs = {"creative", "default"}}, load};

}  // namespace

constinit Replaceable<void(Player)> update_player_property{update};

}  // namespace brenmoor::binoculars
