// hooks.cpp: enchantments that act by themselves: knockback and fire aspect on hit players, frost walker and mending.
#include "kyr_burning/kyr_burning.h"
#include "kyr_enchanting/parts.h"
#include "kyr_experience/kyr_experience.h"
#include "kyr_sprint/kyr_sprint.h"
#include "kyr_util/kyr_util.h"
#include "tt/tt.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::kyr_enchanting {
namespace {

constexpr double reach_of_players = 3;

double along(Vec velocity, Vec direction) { return velocity.x * direction.x + velocity.z * direction.z; }

// Speeds are in nodes a second. Who stands is lifted off the ground, or no push would carry them far.
double push_by_player(Player hit, Player hitter, Vec direction, double push) {
  constexpr double by_level = 3.22;                       // of the enchantment; a hammer counts as one more
  constexpr double usual_lift = 6.4, enchanted_lift = 7;  // for a level blow, more for one from above
  constexpr double weak = 1.5, weak_gains = 4.875;        // bare hands push, too
  constexpr double fair = 6.19, fair_gains = 0.609375;
  constexpr double run_up = 0.515625, sprint = 0.6875;  // of the hitter's own speed
  constexpr double sinks_after = 0.25, sinks = 0.375;   // so many seconds later this share of the lift is taken back
  constexpr double charge = 4.3, charging_keeps = 0.6;  // who runs into the blow while striking is thrown less far
  const ItemStack weapon = hitter.wielded();
  const int level = get_enchantment(weapon, "knockback");
  push += by_level * (level + group(weapon.name, "hammer"));

  const Vec velocity = hit.velocity();
  const bool invulnerable = hit.meta().whole("kyr_damage:invulnerable") > 0;
  double lift = 0;
  if (std::abs(velocity.y) <= 0.01 && !invulnerable) {
    lift = (level == 0 ? usual_lift : enchanted_lift) * std::abs(direction.y - 1);
    hit.add_velocity({0, lift, 0});
    if (push <= weak) push += weak_gains;
    else if (push <= fair) push += fair_gains;
  }
  const double against = along(velocity, direction);
  if (against < 0) hit.add_velocity({-velocity.x, 0, -velocity.z});
  if (const Vec run = hitter.velocity(); along(run, direction) > 0)
    push += std::hypot(run.x, run.z) * (kyr_sprint::is_sprinting(hitter.name()) ? sprint : run_up);
  after(sinks_after, [hit, slowed = (velocity.y + lift) * -sinks] { Object(hit).add_velocity({0, slowed, 0}); });
  if (against < -charge && hit.holds(Key::up) && hit.holds(Key::dig)) push *= charging_keeps;
  return invulnerable ? 0 : push;
}

// Several archers throw nobody higher than one, or they would die from the fall.
void push_by_arrow(Player hit, Vec direction, double push) {
  constexpr double lift = 4;
  const double up = std::clamp(lift - hit.velocity().y, 0.0, lift);
  hit.add_velocity(normalize({direction.x, 0, direction.z}) * push + Vec{0, up, 0});
}

void burn_by_fire_aspect(Player hit, Object hitter) {
  constexpr double seconds_by_level = 4;
  if (!hitter.is_player() || distance(hitter.pos(), hit.pos()) > reach_of_players) return;
  const int level = get_enchantment(hitter.wielded(), "fire_aspect");
  if (level > 0) kyr_burning::set_on_fire(hit, level * seconds_by_level);
}

void freeze_water(Pos, const Node&, Player player) {
  const int level = get_enchantment(player.inventory().get("armor", 5), "frost_walker");
  if (level <= 0) return;
  const int radius = std::min(level + 2, 1011);
  const Vec below = player.pos() - Vec{0, 0.1, 0}, corner(radius, 0, radius);
  for (const Pos water :
      find_nodes_under_air(node_at(below - corner), node_at(below + corner), {"kyr_core:water_source"}))
    if (distance(water, below) <= radius) set_node(water, {"kyr_core:frosted_ice_0"});
}

// Experience repairs one of the things that its finder wears and holds, two uses a point; the rest is theirs.
std::optional<int> mend(Player player, int xp) {
  struct Slot {
    Name list;
    int slot;
    double wear_by_point;
  };
  Inventory& inventory = player.inventory();
  std::vector<Slot> worn;
  for (const Slot& each : {Slot{"main", player.wield_slot()}, Slot{"armor", 2}, Slot{"armor", 3}, Slot{"armor", 4},
           Slot{"armor", 5}, Slot{"offhand", 1}}) {
    const ItemStack& stack = inventory.at(each.list, each.slot);
    if (stack.empty() || stack.wear <= 0 || !has_enchantment(stack, "mending")) continue;
    const double uses = kyr_util::calculate_durability(stack) / (get_enchantment(stack, "unbreaking") + 1);
    if (uses > 0) worn.push_back({each.list, each.slot, 2 * 65535 / uses});
  }
  if (worn.empty()) return xp;
  const Slot& chosen = worn[random_int(0, static_cast<int>(worn.size()) - 1)];
  ItemStack stack = inventory.get(chosen.list, chosen.slot);
  const double wear = stack.wear - xp * chosen.wear_by_point;
  stack.wear = static_cast<int>(std::floor(std::max(wear, 0.0)));
  tt::reload_itemstack_description(stack);
  inventory.set(chosen.list, chosen.slot, stack);
  return wear < 0 ? static_cast<int>(std::floor(-wear / chosen.wear_by_point + 0.5)) : 0;
}

}  // namespace

void load_hooks() {
  knockback.wrap([](auto usual, Player hit, Object hitter, std::optional<double> since_last, const ToolCaps& caps,
                     Vec direction, double far, double damage) -> double {
    const double push = usual(hit, hitter, since_last, caps, direction, far, damage);
    if (hitter.is_player()) return far <= reach_of_players ? push_by_player(hit, hitter, direction, push) : 0;
    const auto more = hitter[wex_projectile::_knockback];
    if (!more) return push;
    push_by_arrow(hit, direction, push + *more / 4);
    return 0;
  });
  on_punch_player.add([](Player hit, Object hitter) -> std::optional<double> {
    burn_by_fire_aspect(hit, hitter);
    return {};
  });
  on_walk.add(freeze_water);
  kyr_experience::register_on_add_xp(mend);
}

}  // namespace tarnwick::kyr_enchanting
