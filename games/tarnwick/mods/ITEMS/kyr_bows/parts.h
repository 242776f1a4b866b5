#pragma once
#include "kyr_bows/kyr_bows.h"

namespace tarnwick::kyr_bows {

inline constexpr Name arrow = "kyr_bows:arrow";

void load_arrows();
void load_bow();
void load_rockets();
void load_crossbow();

ItemDef arrow_item(Text image, const Groups& groups);  // with the texts of arrows
Answer dispense_arrow(ItemStack& stack, Pos dispenser, Pos front, const Node&, Pos direction);

// What bows and crossbows have in common
inline constexpr int durability = 385;
inline constexpr double usual_knockback = 4.875;
inline constexpr const char* active = "active";  // in the stack's metadata: it may be drawn with the place key
Answer arm(ItemStack& stack, Object user, const Pointed& pointed);
Answer does_nothing(ItemStack& stack, Object user, const Pointed& pointed);
Name plain_name(Name item);           // without what enchanted ones add to it
Name like(Name present, Name plain);  // enchanted when the present one is
struct Strike {
  double damage;
  bool is_critical;
};
Strike full_strike(Player player);              // of a fully drawn one
int ammunition(Player player, Name group);      // its slot in the list "main", 0 = none
Name take_ammunition(Player player, int slot);  // "" = there is none; creative players lose nothing
void wear_down(ItemStack& stack, Player player, int times = 1);
Object launch(const Shot& shot, double usual_speed);  // the arrow as it flies off, without enchantments
template <class F> void change_stacks(Player player, F change) {
  Inventory& inventory = player.inventory();
  for (int slot = 1; slot <= inventory.size("main"); ++slot) {
    ItemStack stack = inventory.get("main", slot);
    if (!stack.empty() && change(stack)) inventory.set("main", slot, stack);
  }
}

}  // namespace tarnwick::kyr_bows
