// mobs_yrm.cpp: what the creatures have in common.
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_buckets/kyr_buckets.h"
#include "kyr_util/kyr_util.h"
#include "mobs_yrm/parts.h"

namespace tarnwick::mobs_yrm {
namespace {

// Made once for each game. The sea lies at 1 when the map has no such setting, and a fraction is
// cut off.
struct State {
  int water_level = static_cast<int>(read_number(map_setting("water_level")).value_or(1));
  WitherCounts withers{};
};
PerGame<State> state;

void load() {
  load_axolotl();
  load_squid();
  load_tropical_fish();
  load_guardians();
  load_endermite();
  load_silverfish();
  load_blaze();
  load_ender_dragon();
  load_llama();
  load_pillager();
  load_wither();
  load_animals();
  load_monsters();
  load_golems();
}

const Module module{"mobs_yrm", {.needs = {"kyr_mobs", "kyr_entity_invs", "kyr_wip"}}, load};

}  // namespace

int water_level() { return state->water_level; }
WitherCounts& wither_counts() { return state->withers; }

// Works on a copy and sets the whole list again. A slot beyond its end changes no picture.
void show_texture(Mob& mob, std::size_t slot, Text texture) {
  std::vector<Text> shown(mob.worn_textures.begin(), mob.worn_textures.end());
  if (slot < shown.size()) shown[slot] = texture;
  mob.set_textures(shown);
}

// Swaps one held item for gets. From a stack of 1 the new item takes its place in the hand; from
// 16, 15 stay and gets goes to the main list, or to the ground where that is full. In creative
// mode the held stack stays whole.
void exchange(Player player, const ItemStack& gets) {
  ItemStack held = player.wielded();
  const bool is_used_up = !is_creative(player.name());
  if (is_used_up) held.take();
  if (is_used_up && held.empty()) {
    player.set_wielded(gets);
    return;
  }
  player.set_wielded(held);
  if (gets.empty()) return;
  if (const ItemStack rest = player.inventory().add("main", gets); !rest.empty()) add_item(player.pos(), rest);
}

// False means the hand holds no water bucket and nothing was changed.
bool scoop(Mob& mob, Player player, Name filled_bucket, Name achievement) {
  const ItemStack held = player.wielded();
  if (held.name != "kyr_buckets:bucket_water" && held.name != "kyr_buckets:bucket_river_water") return false;
  ItemStack bucket = kyr_buckets::refilled(held, filled_bucket);
  kyr_buckets::keep_look(bucket, mob.object);
  // The look was read from the creature above, so it may go now, but only once the bucket is
  // really in the hand.
  if (player.set_wielded(bucket)) kyr_util::remove_entity(mob.object);
  kyr_achievements::unlock(player.name(), achievement);
  return true;
}

}  // namespace tarnwick::mobs_yrm
