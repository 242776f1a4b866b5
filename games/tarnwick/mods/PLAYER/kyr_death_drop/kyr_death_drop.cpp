#include "kyr_armor/kyr_armor.h"
#include "kyr_death_drop/kyr_death_drop.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_death_drop {
namespace {

struct DroppedList {
  Handler<Inventory*(Player)> inventory;
  Name name;
  bool drop;
};
struct State {
  std::vector<DroppedList> lists;
};
PerGame<State> state;

// Most things are thrown from above the point. Under a low ceiling that is in the rock, where they would rise.
void drop(ItemStack stack, Player player, Vec pos) {
  constexpr Vec up_to_the_hand{0, 1.2, 0};
  const Vec from = node_name(node_at(pos + up_to_the_hand)) == "air" ? pos : pos - up_to_the_hand;
  const auto& handler = stack.def().on_drop;
  if (const Answer left = handler ? handler(stack, player, from) : drop_item(stack, player, from)) stack = *left;
  add_item(pos, stack);
}

// The air around that is joined to the place: nothing lies behind a wall.
std::vector<Pos> joined_air(Pos middle) {
  constexpr int far = 3;
  std::vector<Pos> found{middle};
  for (std::size_t i = 0; i < found.size(); ++i)
    for (const Pos side : {Pos{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}}) {
      const Pos next = found[i] + side;
      const bool is_near = std::max(std::abs(next.x - middle.x), std::abs(next.z - middle.z)) <= far;
      if (is_near && node_name(next) == "air" && !std::ranges::count(found, next)) found.push_back(next);
    }
  if (node_name(middle) != "air") found.erase(found.begin());
  return found;
}

Vec spot_near(const std::vector<Pos>& spots, Vec pos) {
  if (!spots.empty()) pos = spots[static_cast<std::size_t>(random_int(0, static_cast<int>(spots.size()) - 1))];
  return pos + Vec{random_real(-0.5, 0.5), random_real(-0.5, 0.5), random_real(-0.5, 0.5)};
}

// The items lie around the place. What is cursed is gone, and so is everything in the depths of the void.
void lose_items(Player player) {
  if (settings().flag("kyr_keepInventory", false)) return;
  kyr_potions::_reset_haste_fatigue_item_meta(player);  // what lies on the ground isn't tired
  const Vec pos = player.pos();
  const bool lost = kyr_worlds::is_in_void(pos).deadly;
  for (const DroppedList& list : std::vector(state->lists)) {
    Inventory* inventory = list.inventory ? list.inventory(player) : &player.inventory();
    if (!inventory || !inventory->has_list(list.name)) continue;
    const std::vector<ItemStack> stacks = inventory->list(list.name);
    inventory->set_list(list.name, std::vector<ItemStack>(stacks.size()));
    if (lost || !list.drop) continue;
    const std::vector<Pos> spots = joined_air(node_at(pos));
    for (const ItemStack& stack : stacks)
      if (!stack.empty() && !kyr_enchanting::has_enchantment(stack, "curse_of_vanishing"))
        drop(stack, player, spot_near(spots, pos));
  }
  kyr_armor::update(player);
}

const Module module{
    "kyr_death_drop", {.needs = {"kyr_worlds"}}, [] {
      for (const Name own : {Name("main"), Name("craft"), Name("armor"), Name("offhand")})
        register_dropped_list({}, own, true);
      on_die.add(lose_items);
    }};

}  // namespace

void register_dropped_list(Handler<Inventory*(Player)> inventory, Name list, bool drop) {
  state->lists.push_back({inventory, list, drop});
}

}  // namespace tarnwick::kyr_death_drop
