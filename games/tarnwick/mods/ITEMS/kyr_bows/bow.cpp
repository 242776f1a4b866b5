// bow.cpp: drawn as long as the key is held, shot when it is let go. The stage shows in the picture of the stack.
#include "engine/client/seen.h"
#include "kyr_bows/charge.h"
#include "kyr_bows/parts.h"
#include "kyr_burning/kyr_burning.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_fovapi/kyr_fovapi.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_tools/kyr_tools.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_bows {
namespace {

// Turns the time a key is held into the speed and damage of an arrow. hold begins the charge and
// raises its stage; release works out the strike, calls shoot, wears the bow down and resets. The
// charge is kept per player in state->charges, while the mark set by arm and the picture of the
// stage lie in the metadata of the stack. Both have to be cleared together, which is what reset
// does, whether after a shot, a change of slot, a join or a leave. shoot_arrow also serves the
// dispenser, which passes no bow.
constexpr Name bow = "kyr_bows:bow";
constexpr Name old_stages[] = {"kyr_bows:bow_0", "kyr_bows:bow_1", "kyr_bows:bow_2"};
constexpr const char* image = "inventory_image";
constexpr Micros stage_1 = 200'000, full = 500'000;
constexpr double most_speed = 40, least_speed = 4, most_damage = 9;

struct State {
  Charges charges{"kyr_bows:use_bow", true};
};
PerGame<State> state;

bool is_bow(const ItemStack& stack) { return plain_name(stack.name) == bow; }
bool is_old(const ItemStack& stack) { return std::ranges::count(old_stages, plain_name(stack.name)); }

void show_stage(Player player, int stage) {
  ItemStack held = player.wielded();
  // The picture in the metadata stands in for the item's own, so an enchanted bow needs the
  // overlay added here or it would look plain while drawn.
  held.meta().set(
      image, cat("kyr_bows_bow_", stage, ".png", plain_name(held.name) == held.name ? "" : kyr_enchanting::overlay));
  player.set_wielded(held);
}

void short_reset(Player player) { state->charges.end(player); }
void reset_bows(Player player) {
  change_stacks(player, [](ItemStack& stack) {
    // Renaming comes first, so that an old stage counts as a bow in the next line and loses its
    // mark and picture too. like keeps the enchanted form of the name.
    if (is_old(stack)) stack.rename(like(stack.name, bow));
    if (!is_bow(stack) || !stack.has_meta()) return is_bow(stack);
    for (const char* key : {active, image}) stack.meta().remove(key);
    return true;
  });
}
void reset(Player player) {
  short_reset(player);
  reset_bows(player);
}

void hold(Player player, Key key, double seconds) {
  if (!is_charging_key(key) || (!is_creative(player.name()) && !ammunition(player, "ammo_bow"))) return;
  const ItemStack held = player.wielded();
  Charge* charge = state->charges.of(player);
  if (!charge) {
    // The zoom key readies the bow at once. The place key needs the mark that arm left on the
    // stack, or the consent of is_readied_by_key when a click never reached arm.
    if (!is_bow(held) ||
        (key != Key::zoom && held.meta().text(active) != "true" && !is_readied_by_key(player, seconds)))
      return;
    show_stage(player, 0);
    return state->charges.begin(player);
  }
  // The charge belongs to the slot it began in; moving to a second bow does not carry the drawn
  // time over.
  if (charge->slot != player.wield_slot() || !is_bow(held)) return reset(player);
  // Both limits count from the start of the draw: 0.1 s gives stage 0, 0.3 s stage 1, and 0.5 s or
  // more stage 2.
  const Micros drawn = state->charges.held_for(player);
  const int stage = drawn >= full ? 2 : drawn >= stage_1 ? 1 : 0;
  // The stack is written only when the stage rises, not at every call while the key is down.
  if (stage <= charge->stage) return;
  charge->stage = stage;
  show_stage(player, stage);
}

// False: there was nothing to shoot.
bool shoot(Player player, double speed, Strike strike) {
  const int slot = ammunition(player, "ammo_bow");
  const ItemStack held = player.wielded();
  const Name first = slot ? player.inventory().at("main", slot).name : Name();
  // With infinity a regular arrow is named but not taken. Other kinds of arrow are still used up.
  // Slot 0 means there is no ammunition, and then take_ammunition decides: a creative player still
  // gets an arrow, others an empty name.
  const bool spares = slot && kyr_enchanting::has_enchantment(held, "infinity") && group(first, "ammo_bow_regular");
  const Name item = spares ? first : take_ammunition(player, slot);
  if (item.empty()) return false;
  shoot_arrow({
      .arrow_item = item,
      .pos = player.pos() + Vec{0, engine::shot_height, 0},
      .dir = player.look_dir(),
      .shooter = player,
      .power = speed,
      .damage = strike.damage,
      .is_critical = strike.is_critical,
      .bow = held,
      .collectable = !spares && !is_creative(player.name()),
  });
  return true;
}

void release(Player player, Key key) {
  if (!is_charging_key(key) || !is_bow(player.wielded())) return;
  const bool is_ready = player.wielded().meta().text(active) == "true" || key == Key::zoom;
  // Without the mark or the zoom key, a short click shoots nothing. A player without a charge has
  // held for 0, so he ends here too.
  if (!is_ready && state->charges.held_for(player) < longest_click) return reset(player);
  if (!state->charges.of(player))
    log_warning("[kyr_bows] Player ", player.name(), " fires arrow with non-numeric bow_load!");
  // Capping the time makes every longer hold equal to full, which the comparison below relies on.
  // Half of it, 250000, gives a ratio of 0.5, so speed 20 and damage 4, the floor of 4.5. Very
  // short draws still get speed 4 and damage 1.
  const Micros drawn = std::min(state->charges.held_for(player), full);
  const double ratio = static_cast<double>(drawn) / full;
  const Strike partly{std::max(1.0, std::floor(most_damage * ratio)), false};
  // full_strike is rolled only for a full draw. When there was nothing to shoot, the bow is not
  // worn.
  if (shoot(player, std::max(least_speed, most_speed * ratio), drawn == full ? full_strike(player) : partly)) {
    ItemStack held = player.wielded();
    wear_down(held, player);
    player.set_wielded(held);
  }
  // Comes last, because the charge that held_for reads is gone afterwards, and because the worn
  // stack put back above still carries the mark and the picture.
  reset(player);
}

ItemDef bow_def(Text picture) {
  return {
      .description = S("Bow"),
      .groups = {{"bow", 1}, {"cannot_block", 1}, {"enchantability", 1}},
      .inventory_image = picture,
      .wield_scale = kyr_vars::tool_wield_scale,
      .stack_max = 1,
      .touch = "short_dig_long_place",
      .fields = {kyr_util::_kyr_uses(durability)},
  };
}

}  // namespace

Object shoot_arrow(const Shot& shot) {
  Object made = launch(shot, most_speed);
  // Nothing may be set on an arrow that could not be created; callers get the empty object back.
  if (!made) return made;
  if (!shot.bow.empty()) {
    const int power = kyr_enchanting::get_enchantment(shot.bow, "power");
    const int punch = kyr_enchanting::get_enchantment(shot.bow, "punch");
    // Power 1 adds 0.5 and power 5 adds 1.5, so a full strike of 9 becomes 10.5. Without the
    // enchantment the damage set by launch stays.
    if (power) made.set(_damage, shot.damage + (power + 1) / 4.0);
    // Punch 2 gives 48. This value replaces the usual knockback and is not added to it.
    made.set(wex_projectile::_knockback, punch ? 24 * punch : usual_knockback);
    if (kyr_enchanting::has_enchantment(shot.bow, "flame"))
      kyr_burning::set_on_fire(made, std::numeric_limits<double>::infinity());
  }
  // An item can bring its own textures for the arrow in flight; without them the entity keeps
  // those it was registered with.
  if (const List<Text>* images = item_def(shot.arrow_item).fields[_arrow_image])
    made.change_properties([&](Properties& p) { p.textures = *images; });
  play_sound({"kyr_bows_bow_shoot"}, {.pos = shot.pos, .distance = 16}, true);
  return made;
}

void load_bow() {
  ItemDef def = bow_def("kyr_bows_bow.png");
  // Added here and not in bow_def, because the old stages are built from bow_def as well and
  // should not count as weapons.
  for (const Group& group : {Group{"weapon", 1}, Group{"weapon_ranged", 1}}) def.groups.add(group);
  def.range = 4;
  def.on_place = def.on_secondary_use = arm;
  def.on_use = does_nothing;
  def.fields.add(engine::shoots_at(most_speed));
  def.fields.add(_tt_help(S("Launches arrows")));
  def.fields.add(_doc_items_longdesc(cat(S("Bows are ranged weapons to shoot arrows at your foes."), "\n",
      S("The speed and damage of the arrow increases the longer you charge. The regular damage of the arrow is between "
        "1 and 9. At full charge, there's also a 20% chance of a critical hit, dealing 10 damage instead."))));
  def.fields.add(_doc_items_usagehelp(S(
      "To use the bow, you first need to have at least one arrow anywhere in your inventory (unless in Creative "
      "Mode). Hold down the right mouse button (or the zoom key) to charge, release to shoot.")));
  def.fields.add(_doc_items_durability(cat(durability)));
  register_tool(bow, def);

  // Stages were items of their own once.
  for (const Name stage : old_stages) {
    ItemDef old = bow_def("kyr_bows_bow.png^wex_unknown.png");
    for (const Group& group : {Group{"not_in_creative_inventory", 1}, Group{"not_in_craft_guide", 1}})
      old.groups.add(group);
    old.range = 0;
    old.on_use = old.on_place = [](ItemStack& stack, Object user) {
      if (const Player player(user); player) reset(player);
      return Answer(stack);
    };
    // Ends the charge and turns the stack back before it falls, so that a usual bow without the
    // mark lies on the ground.
    old.on_drop = [](ItemStack& stack, Object dropper, Vec pos) {
      if (const Player player(dropper); player) short_reset(player);
      stack.meta().remove(active);
      stack.rename(like(stack.name, bow));
      return drop_item(stack, dropper, pos);
    };
    old.fields.add(_doc_items_create_entry(false));
    register_tool(stage, old);
  }

  constexpr Name k = "kyr_core:stick", s = "kyr_mobitems:string";
  // The same recipe twice, mirrored, so that the string may be on either side.
  register_shaped(bow, {{"", k, s}, {k, "", s}, {"", k, s}});
  register_shaped(bow, {{s, k, ""}, {s, "", k}, {s, k, ""}});
  register_fuel("group:bow", 15);
  register_alias("kyr_throwing:bow", bow);
  kyr_fovapi::register_modifier({.name = drawn_view, .fov_factor = 0.8, .time = 1, .reset_time = 0.3});
  on_hold.add(hold);
  on_release.add([](Player player, Key key) { release(player, key); });
  // release does nothing when the hand no longer holds a bow, so without this check someone who
  // switched away and then let go would stay slowed and zoomed.
  on_step.add([] {
    for (const Player player : state->charges.distracted(is_bow)) reset(player);
  });
  // Joining also cleans the stacks: marks and pictures left from an unfinished draw go, and old
  // stages become bows.
  on_join.add(reset);
  on_leave.add(reset);
}

}  // namespace tarnwick::kyr_bows
