// kyr_bows.cpp: what bows and crossbows have in common.
#include "kyr_bows/parts.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_luck/kyr_luck.h"
#include "kyr_util/kyr_util.h"
#include "tt/tt.h"

namespace tarnwick::kyr_bows {
namespace {

// Registers the arrows, bows, rockets and crossbows and holds the steps the weapons share. arm
// marks a stack as readied, which the hold functions look for. ammunition and take_ammunition find
// and remove the arrow, full_strike rolls the damage, launch creates the projectile, and wear_down
// follows a shot. plain_name and like let the weapons change their item's name without losing the
// enchanted ending.
constexpr std::string_view enchanted = "_enchanted";

void load() {
  load_arrows();
  load_bow();
  load_rockets();
  load_crossbow();
}

const Module module{"kyr_bows",
    {
        .needs = {"kyr_burning", "kyr_enchanting", "kyr_fovapi", "kyr_luck", "kyr_util", "wex_projectile", "doc",
            "kyr_achievements", "kyr_core", "tt", "wex_fireworks"},
    },
    load};

}  // namespace

Answer arm(ItemStack& stack, Object user, const Pointed& pointed) {
  // A click that the node answers does not ready the weapon.
  if (pointed.kind == Pointed::node)
    if (const Answer clicked = kyr_util::call_if_meant(stack, user, pointed)) return clicked;
  stack.meta().set(active, "true");
  return stack;
}
Answer does_nothing(ItemStack& stack, Object, const Pointed&) { return stack; }

Name plain_name(Name item) {
  const std::string name = item.str();
  return name.ends_with(enchanted) ? Name(name.substr(0, name.size() - enchanted.size())) : item;
}
// Takes the ending from present and the rest from plain: "kyr_bows:bow_1_enchanted" with
// "kyr_bows:bow" gives "kyr_bows:bow_enchanted".
Name like(Name present, Name plain) { return plain_name(present) == present ? plain : Name(cat(plain, enchanted)); }

Strike full_strike(Player player) {
  const double drawn = random_int(1, 5) + kyr_luck::get_luck(player.name());
  // Without luck only a roll of 5 is critical, one in five, for 10 damage. With luck 5 the sum is
  // 6 to 10, so it is critical every time, and a sum of 10 gives 11.
  return drawn > 4 ? Strike{10 + std::floor((drawn - 5) / 5), true} : Strike{9, false};
}

int ammunition(Player player, Name group_name) {
  const Inventory& inventory = player.inventory();
  for (int slot = 1; slot <= inventory.size("main"); ++slot)
    if (const ItemStack& stack = inventory.at("main", slot); !stack.empty() && group(stack.name, group_name))
      return slot;
  return 0;
}

Name take_ammunition(Player player, int slot) {
  const bool creative = is_creative(player.name());
  // Creative players shoot the usual arrow when they carry none; for others the empty name means
  // there is nothing to shoot.
  if (!slot) return creative ? arrow : Name();
  ItemStack stack = player.inventory().get("main", slot);
  const Name item = stack.name;
  if (!creative) {
    stack.take();
    player.inventory().set("main", slot, stack);
  }
  return item;
}

void wear_down(ItemStack& stack, Player player, int times) {
  if (is_creative(player.name())) return;
  // Unbreaking 3 spreads the wear over four times as many uses.
  stack.wear_by_uses(durability * (kyr_enchanting::get_enchantment(stack, "unbreaking") + 1), times);
  tt::reload_itemstack_description(stack);
}

Object launch(const Shot& shot, double usual_speed) {
  Object made = wex_projectile::create(cat(shot.arrow_item, "_entity"),
      {
          .pos = shot.pos,
          .dir = shot.dir,
          .velocity = shot.power.value_or(usual_speed),
          .owner = shot.shooter,
      });
  if (!made) return made;
  made.set(_source_object, shot.shooter);
  made.set(_damage, shot.damage);
  made.set(wex_projectile::_is_critical, shot.is_critical);
  made.set(wex_projectile::_collectable, shot.collectable);
  made.set(_arrow_item, shot.arrow_item.str());
  return made;
}

}  // namespace tarnwick::kyr_bows
