// kyr_shields.cpp: holding up a shield, and what it stops. Its bearer walks slowly and can't touch anything meanwhile.
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_inventory/kyr_inventory.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_offhand/kyr_offhand.h"
#include "kyr_shields/parts.h"
#include "kyr_util/kyr_util.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::kyr_shields {
namespace {

constexpr int durability = 336, least_damage_to_wear = 3;
constexpr const char *revoked_key = "kyr_shields:interact_revoked", *speed_factor = "shield_speed";
constexpr auto lowered = Hand{};

struct Bearing {
  Hand blocking = lowered;
  int hud = -1;
  bool places = false;  // a node, with the key that is still down
  int clicks = 0;       // that have ended
};
constexpr Field<Bearing> bearing{"kyr_shields:bearing"};

void raise_soon(Player player, Hand hand) {
  after(0.05, [player, hand, clicks = player.get(bearing).clicks] {
    // A short click raises nothing, nor do several in a row.
    if (!player || !player.holds(Key::place) || player.get(bearing).clicks != clicks) return;
    player.get(bearing).blocking = hand;
    show(player, hand, hand);
  });
}

// The place key may be meant for what is pointed at, also over the grass before it.
bool means_node(Player player) {
  const Vec eye = player.pos() + Vec{0, player.eye_height(), 0};
  for (const Hit& hit : cast_ray(eye, eye + player.look_dir() * 5, false, true)) {
    const ItemDef& node = def_at(hit.what.under);
    const Pos at = hit.what.under;
    const bool has_form =
        (node.groups["container"] > 1 && !node.on_rightclick) ||
        (has_meta(at) && !meta(at).text("formspec").empty());  // such as an anvil
    const ItemStack held = player.wielded();
    if (has_form || kyr_util::is_meant(hit.what.under, held) || held.def().kind == ItemKind::node) return true;
    if (!node.buildable_to) return false;
  }
  return false;
}

void decide(Player player) {
  Hand& blocking = player.get(bearing).blocking;
  if (!player.holds(Key::place)) {
    blocking = lowered;
    player.get(bearing).places = false;
    return;
  }
  if (player.get(bearing).places || means_node(player)) return;
  const bool in_off_hand = wielding_shield(player, off_hand);
  if (wielding_shield(player, main_hand)) {
    if (!blocking) raise_soon(player, main_hand);
    else if (!in_off_hand) blocking = main_hand;
  } else if (in_off_hand) {
    if (group(player.wielded().name, "cannot_block") == 1) return;
    if (!blocking) raise_soon(player, off_hand);
    else blocking = off_hand;
  } else {
    blocking = lowered;
  }
}

// Who blocks can't dig, place or use anything. What was taken away is noted with the player.
void take_interact(Player player) {
  const bool held = has_privilege(player.name(), "interact");
  player.meta().set(revoked_key, held);
  Privileges privileges = stored_account(player.name()).value_or(Account()).privileges;
  if (held && privileges.erase("interact")) set_privileges(player.name(), privileges);
}
void give_interact_back(Player player) {
  if (player.meta().whole(revoked_key) == 0 || has_privilege(player.name(), "interact")) return;
  player.meta().set(revoked_key, 0);
  Privileges privileges = stored_account(player.name()).value_or(Account()).privileges;
  privileges.insert("interact");
  set_privileges(player.name(), privileges);
}

void stop_blocking(Player player) {
  give_interact_back(player);
  remove_factor(player, Factor::speed, speed_factor);
  int& hud = player.get(bearing).hud;
  if (hud < 0) return;
  remove_hud(player, std::exchange(hud, -1));
  lower(player);
  hud_flags(player).wielditem = true;
}

void show_view(Player player, const Blocking& blocking) {
  int& hud = player.get(bearing).hud;
  if (hud < 0) {
    hud = add_hud(player,
        {
            .x = 0.5,
            .y = 0.5,
            .name = "you hold up your shield",
            .scale_x = -101,
            .scale_y = -101,
            .z_index = -200,
        });
    set_factor(player, Factor::speed, speed_factor, 0.5);
    take_interact(player);
  }
  const bool left = blocking.hand == off_hand;
  const char* glow = kyr_enchanting::is_enchanted(blocking.shield.name) ? kyr_enchanting::overlay : "";
  if (HudElement* view = find_hud(player, hud)) {
    view->content = cat("kyr_shield_hud.png", glow, left ? "^[transform4" : "");
    view->offset_x = left ? -100 : 100;
  }
  hud_flags(player).wielditem = left;
}

void step() {
  for (const Player player : std::vector(players())) {
    decide(player);
    if (const auto blocking = is_blocking(player)) show_view(player, *blocking);
    else stop_blocking(player);
    for (const Hand hand : {off_hand, main_hand}) show(player, hand, player.get(bearing).blocking);
  }
}

// Towards whoever dealt or shot it, even when he is gone by now.
std::optional<Vec> way_to_origin(Player player, Object direct) {
  const Object* shooter = direct[_source_object];
  if (shooter && *shooter) return shooter->pos() - player.pos();
  if (const Vec* saved = direct[kyr_mobs::_saved_shooter_pos]) return *saved - player.pos();
  if (const Vec* start = direct[wex_projectile::_startpos]) return *start - player.eye_pos();  // of a dispenser's, say
  const auto pos = direct.find_pos();
  return pos ? std::optional(*pos - player.pos()) : std::nullopt;
}

void wear(Player player, Blocking blocking) {
  blocking.shield.wear_by_uses(durability * (kyr_enchanting::get_enchantment(blocking.shield, enchantments[1]) + 1));
  if (blocking.hand == main_hand) {
    player.set_wielded(blocking.shield);
    return;
  }
  player.inventory().set("offhand", 1, blocking.shield);
  kyr_inventory::update_inventory_formspec(player);
}

bool is_in_the_way(Player player, const kyr_damage::Reason& reason) {
  if (!is_blocking(player) || std::ranges::find(types, reason.type) == std::end(types) || !reason.direct) return false;
  const auto way = way_to_origin(player, reason.direct);
  return way && dot(player.look_dir(), *way) >= 0;
}

std::optional<double> stop_hit(Object object, double damage, kyr_damage::Reason& reason) {
  const Player player = object;
  if (!is_in_the_way(player, reason)) return {};
  if (!is_creative(player.name()) && damage >= least_damage_to_wear) wear(player, *is_blocking(player));
  play_sound({"kyr_block"}, {.pos = player.pos(), .distance = 16}, true);
  return 0;
}

void load() {
  load_items();
  load_entity();
  on_step.add(step);
  on_place.add([](Pos, const Node&, Object placer) {
    if (placer.is_player()) placer.get(bearing).places = true;
  });
  on_release.add([](Player player, Key key) {
    if (key != Key::place) return;
    player.get(bearing).places = false;
    ++player.get(bearing).clicks;
  });
  on_leave.add([](Player player) { stop_blocking(player); });  // while away, they may lose it for good
  on_join.add([](Player player) { stop_blocking(player); });   // who was there when the world broke off
  on_die.add([](Player player) {
    stop_blocking(player);
    if (!settings().flag("kyr_keepInventory", false)) hide(player);
  });
  // When somebody else takes it away, the end of blocking doesn't bring it back.
  on_revoke.add([](const std::string& name, const std::string& by, const std::string& privilege) {
    if (by.empty() || privilege != "interact") return;
    if (const Player player = find_player(name)) player.meta().set(revoked_key, 0);
  });
  // Those who have all privileges by the way they play must be able to lose this one.
  if (PrivilegeDef* interact = find_privilege("interact")) {
    interact->for_single_player = false;
    interact->for_admin = false;
  }
  constexpr double before_armor = -1;  // which would wear by what the shield stops
  kyr_damage::register_modifier(stop_hit, before_armor);
}

const Module module{"kyr_shields", {.needs = {"kyr_enchanting", "kyr_util"}}, load};

}  // namespace

ItemStack held_in(Player player, Hand hand) {
  return hand == off_hand ? player.inventory().get("offhand", 1) : player.wielded();
}

std::optional<Blocking> is_blocking(Object object) {
  const Player player = object;
  const Bearing* now = player[bearing];
  if (!now || !now->blocking || !wielding_shield(player, now->blocking)) return {};
  return Blocking{now->blocking, held_in(player, now->blocking)};
}

bool wielding_shield(Object object, Hand hand) {
  return object.is_player() && contains(held_in(object, hand).name.text(), "kyr_shields:shield");
}

bool stops(Object target, Object hitter) {
  kyr_damage::Reason reason;
  kyr_damage::from_punch(reason, hitter);
  return is_in_the_way(target, reason);
}

}  // namespace tarnwick::kyr_shields
