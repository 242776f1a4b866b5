// throwing.cpp: a spear is raised while the key is held, flies when it is let go, and lies there afterwards.
#include "engine/client/seen.h"
#include "kyr_bows/charge.h"
#include "kyr_bows/kyr_bows.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_tools/kyr_tools.h"
#include "kyr_util/kyr_util.h"
#include "wex_weaponry/parts.h"

namespace tarnwick::wex_weaponry {
namespace {

constexpr Name entity = "wex_weaponry:spear_entity";
constexpr const char *active = "active", *image = "inventory_image";
// One second in microseconds. Holding the key longer adds no power.
constexpr Micros full = 1'000'000;

constexpr Field<double> _flat_time{"_flat_time"};  // seconds without falling or rising

struct State {
  // Who is raising a spear, in which slot and for how long.
  kyr_bows::Charges raised{"kyr_bows:use_bow", true};
};
PerGame<State> state;

bool is_spear(const ItemStack& stack) { return !stack.empty() && group(stack.name, "spear"); }

// Takes back both marks of a raised spear: the turned picture from hold and the readiness from
// ready. It changes only the stack it is given, so the caller has to put that back.
void lower(ItemStack& stack) {
  stack.meta().remove(image);
  stack.meta().set(active, "0");
}

void end_raise(Player player) { state->raised.end(player); }
void reset(Player player) {
  end_raise(player);
  Inventory& inventory = player.inventory();
  // Goes through the whole main list, since the raised spear may no longer be in the hand when the
  // player has changed the slot. Spears without metadata were never raised and are skipped.
  for (int slot = 1; slot <= inventory.size("main"); ++slot) {
    ItemStack stack = inventory.get("main", slot);
    if (!is_spear(stack) || !stack.has_meta()) continue;
    lower(stack);
    inventory.set("main", slot, stack);
  }
}

void hold(Player player, Key key, double seconds) {
  ItemStack held = player.wielded();
  if (!kyr_bows::is_charging_key(key) || !is_spear(held)) return;
  const kyr_bows::Charge* charge = state->raised.of(player);
  const bool is_ready = std::as_const(held).meta().whole(active) == 1;
  // Raising begins at once with the zoom key or after ready has marked the spear; otherwise
  // kyr_bows decides whether the key was held long enough.
  if (!charge && (key == Key::zoom || is_ready || kyr_bows::is_readied_by_key(player, seconds))) {
    // Built from the picture of the definition, not from the one in the metadata, so raising it
    // again doesn't turn it twice.
    held.meta().set(image, cat(held.def().inventory_image, "^[transformR90"));
    player.set_wielded(held);
    return state->raised.begin(player);
  }
  // Without a charge the marks are cleared as well, not only after a change of slot.
  if (!charge || charge->slot != player.wield_slot()) reset(player);
}

// One that is worn out flies once more, and is gone then.
void throw_held(Player player, double power) {
  ItemStack spear = player.wielded();
  // Name and damage are read before the wear, which may leave the stack empty. An iron spear has
  // 7, so half the power makes 3.5.
  const double damage = spear.def().fields[_kyr_spear_thrown_damage].value_or(0) * power;
  const Name name = spear.name;
  if (!is_creative(player.name())) kyr_util::use_item_durability(spear, 1);
  const bool comes_back = !spear.empty();
  if (comes_back) lower(spear);
  const Vec from = player.pos() + Vec{0, engine::shot_height, 0};
  const wex_projectile::Options options{
      .pos = from, .dir = player.look_dir(), .velocity = throw_speed * power, .owner = player};
  Object thrown = wex_projectile::create(entity, options);
  // The hand is emptied only at the end and the spear here is a copy, so the player keeps it when
  // the entity can't be added.
  if (!thrown) return;
  thrown.change_properties([&](Properties& p) { p.item = name; });
  thrown.set(kyr_mobs::_shooter, player);
  thrown.set(_source_object, player);
  thrown.set(kyr_bows::_damage, damage);
  thrown.set(wex_projectile::_is_critical, false);
  thrown.set(wex_projectile::_startpos, from);
  thrown.set(wex_projectile::_collectable, comes_back);
  if (comes_back) thrown.set(wex_projectile::_arrow_item, spear.to_text());
  play_sound({"kyr_bows_bow_shoot"}, {.pos = from, .distance = 16}, true);
  player.set_wielded({});
}

void release(Player player, Key key) {
  const ItemStack held = player.wielded();
  if (!kyr_bows::is_charging_key(key) || !is_spear(held)) return;
  const bool is_ready = held.meta().whole(active) == 1 || key == Key::zoom;
  // A short press on a spear that isn't ready counts as a click and throws nothing.
  if (!is_ready && state->raised.held_for(player) < kyr_bows::longest_click) return reset(player);
  // The cast comes before the division, as whole numbers would give 0 for anything under a second.
  // After 0.4 seconds the power is 0.4 and the speed 12. The charge must still exist here, so it
  // is ended afterwards.
  throw_held(player, static_cast<double>(std::min(state->raised.held_for(player), full)) / full);
  end_raise(player);
}

bool slides(Object self, double seconds) {
  const Vec* last = self[wex_projectile::_last_pos];
  if (!last) return false;
  double& flat = self.get(_flat_time);
  // Compares with the position of the step before, and any rise or fall sets the count back to
  // zero. With steps of 0.1 seconds the third level one in a row reaches 0.3 and removes the
  // spear, whereupon drop_back leaves the item.
  flat = std::abs(self.pos().y - last->y) > 0.0001 ? 0 : flat + seconds;
  if (flat < 0.25) return false;
  kyr_util::remove_entity(self);
  return true;
}

// Runs at any removal through _on_remove, also when its time is over. replace_with_item_drop sets
// _picked_up before it removes the entity itself, so a second call from there does nothing.
void drop_back(Object self) {
  if (!self[wex_projectile::_picked_up]) wex_projectile::replace_with_item_drop(self, self.pos());
}

}  // namespace

Answer ready(ItemStack& stack, Object user, const Pointed& pointed) {
  // What was clicked goes first: if it has an answer of its own, the spear isn't made ready.
  if (const Answer clicked = kyr_util::call_if_meant(stack, user, pointed)) return clicked;
  stack.meta().set(active, 1);
  return stack;
}

void load_throwing() {
  using namespace wex_projectile;
  EntityDef def = kyr_bows::arrow_entity();
  def.properties.visual = Visual::wielditem;
  def.properties.visual_size = {{-0.5, -0.5, -0.5}};
  def.properties.item = "wex_weaponry:spear_wood";
  def.on_activate = [wake = def.on_activate](Object self, const std::string& data, double seconds) {
    wake(self, data, seconds);
    // Read after the arrow's own handler, which may also have removed the object. Without a stored
    // item it keeps the wooden look.
    const std::string* item = self ? self[_arrow_item] : nullptr;
    if (item) self.change_properties([&](Properties& p) { p.item = ItemStack::read(*item).name; });
  };
  Projectile kind = *def.fields[_wex_projectile];
  // The order matters: the grace distance is asked before anybody is hit, entities come before
  // nodes, and slides comes last, for a spear whose step none of the others has ended.
  kind.behaviors = {sticks, burns, has_tracer, has_owner_grace_distance, raycast_collides_with_entities,
      collides_with_solids, slides};
  kind.pitch_offset = M_PI / 4;
  // Has to be set before register_, which reads the kind from the definition.
  def.fields.set(_wex_projectile(kind));
  def.fields.set(kyr_util::_on_remove(drop_back));
  register_(entity, def);

  on_hold.add(hold);
  on_release.add([](Player player, Key key) { release(player, key); });
  on_step.add([] {
    for (const Player player : state->raised.distracted(is_spear)) reset(player);
  });
  // Only the charge ends here; the inventory isn't touched, unlike in reset.
  on_join.add([](Player player) { end_raise(player); });
  on_leave.add([](Player player) { end_raise(player); });
}

}  // namespace tarnwick::wex_weaponry
