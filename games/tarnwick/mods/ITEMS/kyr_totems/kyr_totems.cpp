// kyr_totems.cpp: whoever holds a totem survives one deadly hit.
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_colors/kyr_colors.h"
#include "kyr_inventory/kyr_inventory.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_totems {
namespace {

constexpr Name totem = "kyr_totems:totem";
constexpr const char* colors[] = {"98BF22", "C49E09", "337D0B", "B0B021", "1E9200"};
// The particles are the total for one rescue, shared out among the spawners.
constexpr int textures = 4, particles = 100, full_breath = 10;

// It holds the id that add_hud gave, and its mere presence tells show_overlay that a picture is
// already up.
constexpr Field<int> overlay{"kyr_totems:overlay"};  // the picture on the screen while it is there

// Adds a spawner for each pair of texture and colour: 4 * 5 = 20 spawners with 100 / 20 = 5
// particles each. The division is of whole numbers, so with more than 100 pairs the amount would
// be 0.
void add_particles(Vec pos) {
  for (int i = 1; i <= textures; ++i)
    for (const char* color : colors)
      add_spawner({
          .pos = {pos - Vec{0, 1, 0}, pos + Vec{0, 1, 0}},
          .velocity = {{-1.5, 0, -1.5}, {1.5, 1.5, 1.5}},
          .acceleration = {{0, -0.1, 0}, {0, -1, 0}},
          .life = {1, 3},
          .size = {1, 2},
          .amount = particles / (textures * static_cast<int>(std::size(colors))),
          .seconds = 1,
          .collides = true,
          .vanishes = true,
          .texture = cat("kyr_particles_totem", i, ".png^[colorize:#", color),
          .glow = 10,
      });
}

void show_overlay(Player player) {
  // A second rescue while the picture is up adds neither a picture nor a timer, so the picture
  // goes three seconds after the first rescue.
  if (player[overlay]) return;
  player.set(overlay,
      add_hud(player,
          {
              .x = 0.5,
              .y = 1,
              .name = "a totem has saved you",
              .content = "kyr_totems_totem.png",
              .offset_y = -178,
              .scale_x = 17,
              .scale_y = 17,
              .z_index = 100,
          }));
  // The player may be gone when the time is up, hence the check. The id has to be read before the
  // field is removed, and removing the field lets the next rescue show a picture again.
  after(3, [player] {
    if (!player) return;
    remove_hud(player, *player[overlay]);
    player.fields().remove(overlay.name);
  });
}

// In the hand, else in the off-hand. False when neither holds one.
bool use_totem(Player player) {
  // In creative mode the totem still saves, but the shortened stack is never written back, so the
  // totem stays.
  const bool keeps = is_creative(player.name());
  // The hand goes first; the off-hand is looked at only when the hand holds something else, so one
  // hit costs one totem at most.
  if (ItemStack held = player.wielded(); held.name == totem) {
    held.take();
    if (!keeps) player.set_wielded(held);
    return true;
  }
  ItemStack held = player.inventory().get("offhand", 1);
  if (held.name != totem) return false;
  held.take();
  if (!keeps) {
    player.inventory().set("offhand", 1, held);
    // The form is rebuilt after the slot has its new stack, so that it doesn't show the spent
    // totem.
    kyr_inventory::update_inventory_formspec(player);
  }
  return true;
}

// Changes the damage of a deadly hit so that one health point remains. An empty result leaves the
// damage as it was. With health 15 and damage 25 it uses up a totem and returns 14, which leaves
// 1.
std::optional<double> save(Object object, double damage, kyr_damage::Reason& reason) {
  Player player = object;
  // use_totem has to come last, because it takes the totem: the tests before it make sure that a
  // harmless hit, or one that bypasses totems, costs nothing. A hit that would leave exactly 0
  // counts as deadly.
  if (!player || reason.flags.bypasses_totem || player.health() - damage > 0 || !use_totem(player)) return {};
  // Breath of 10 or less becomes 10; a higher value is left alone.
  if (player.breath() < full_breath + 1) player.set_breath(full_breath);
  kyr_achievements::unlock(player.name(), "kyr:postMortal");
  play_sound({"kyr_totems_totem"}, {.pos = player.pos(), .distance = 16}, true);
  add_particles(player.pos());
  show_overlay(player);
  // Counts one more escape for the player; a field not yet set counts as 0.
  player.set(engine::escapes, player[engine::escapes].value_or(0) + 1);
  return player.health() - 1;
}

void load() {
  register_craftitem(totem,
      ItemDef{
          .description = S("Totem of Undying"),
          .groups = {{"combat_item", 1}, {"offhand_item", 1}},
          .inventory_image = "kyr_totems_totem.png",
          .wield_image = "kyr_totems_totem.png",
          .stack_max = 1,
          .fields =
              {
                  _tt_help(colored(kyr_colors::GREEN, S("Protects you from death while wielding it").str())),
                  _doc_items_longdesc(
                      S("A totem of undying is a rare artifact which may save you from certain death.")),
                  _doc_items_usagehelp(S(
                      "The totem only works while you hold it in your hand. If you receive fatal "
                      "damage, you are saved from death and you get a second chance with 1 HP. The "
                      "totem is destroyed in the process, however.")),
              },
      });
  register_alias("mobs_yrm:totem", totem);
  kyr_damage::register_modifier(save, 1000);
}

// The damage module is needed first, since load hands it the modifier.
const Module module{"kyr_totems", {.needs = {"kyr_damage"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_totems
