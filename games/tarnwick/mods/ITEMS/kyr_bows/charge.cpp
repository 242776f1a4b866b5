// charge.cpp: who holds a weapon ready, and since when.
#include "kyr_bows/charge.h"
#include "kyr_fovapi/kyr_fovapi.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_bows {

// Keeps one charge per player name, and with it the slower pace and the nearer view. begin and end
// set and remove these together, so an entry should not be erased in another way. end also works
// without an entry.
Charge* Charges::of(Player player) {
  const auto found = by_player_.find(player.name());
  return found == by_player_.end() ? nullptr : &found->second;
}

void Charges::begin(Player player) {
  by_player_[player.name()] = {.since = step_time(), .slot = player.wield_slot()};
  set_factor(player, Factor::speed, slowing_, pace_);
  if (zooms_) kyr_fovapi::apply_modifier(player, drawn_view);
}

void Charges::end(Player player) {
  by_player_.erase(player.name());
  remove_factor(player, Factor::speed, slowing_);
  if (zooms_) kyr_fovapi::remove_modifier(player, drawn_view);
}

Micros Charges::held_for(Player player) {
  const Charge* charge = of(player);
  // Without a charge this is 0, so callers need no check of their own.
  return charge ? std::max<Micros>(step_time() - charge->since, 0) : 0;
}

std::vector<Player> Charges::distracted(bool (*is_weapon)(const ItemStack&)) {
  std::vector<Player> all;
  for (const Player player : players()) {
    const Charge* charge = of(player);
    if (charge && (charge->slot != player.wield_slot() || !is_weapon(player.wielded()))) all.push_back(player);
  }
  return all;
}

bool is_readied_by_key(Player player, double seconds_held) {
  constexpr double just_now = 0.25;
  const bool is_new = seconds_held < just_now;
  const Vec eye = player.eye_pos();
  // The ray can meet the player himself first, so he is skipped; the first other hit decides. A
  // creature readies the weapon at any time, a node only within the first 0.25 s.
  for (const Hit& hit : cast_ray(eye, eye + player.look_dir() * reach(player), true, player.wielded().def()))
    if (hit.what.target() != player)
      return hit.what.kind == Pointed::object || (is_new && !kyr_util::is_meant(hit.what.under, player.wielded()));
  return is_new;
}

}  // namespace tarnwick::kyr_bows
