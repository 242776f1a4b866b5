// crossbow.cpp: drawn in stages, each of them an item; loaded, it waits in its stack until it is shot.
#include "doc/doc.h"
#include "engine/client/seen.h"
#include "kyr_bows/charge.h"
#include "kyr_bows/parts.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_tools/kyr_tools.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_bows {
namespace {

// Draws, loads and shoots a crossbow, whose state is mostly the name of its item. hold moves it
// from the plain item through the three stages, release turns the last stage into the loaded one
// and stores the arrow's name in the metadata, and a later press of the dig key shoots it.
// state->charges holds only the time and slot of a draw in progress. A reset turns stages back
// into the plain item but leaves a loaded crossbow as it is, so its arrow is kept.
constexpr Name crossbow = "kyr_bows:crossbow", loaded = "kyr_bows:crossbow_loaded";
constexpr Name stages[] = {"kyr_bows:crossbow_0", "kyr_bows:crossbow_1", "kyr_bows:crossbow_2"};
constexpr const char* load_of = "arrow";
constexpr double shot_speed = 68;

struct State {
  Charges charges{"kyr_bows:use_crossbow", false};
};
PerGame<State> state;

// Gives -1 for whatever is not a stage, which includes the plain and the loaded crossbow. The
// enchanted form of a stage counts like the stage itself.
int stage_of(const ItemStack& stack) {
  const auto found = std::ranges::find(stages, plain_name(stack.name));
  return found == std::end(stages) ? -1 : static_cast<int>(found - stages);
}
bool is_drawn(const ItemStack& stack) { return stage_of(stack) >= 0; }
// Both times count from the start of the draw, not from the stage before. Without the enchantment
// they are 0.35 s and 0.9 s; with quick_charge 3 they are 0.155 s and 0.51 s.
Micros needed(const ItemStack& stack, int stage) {
  const int quick = kyr_enchanting::get_enchantment(stack, "quick_charge");
  return stage == 1 ? 350'000 - 65'000 * quick : 900'000 - 130'000 * quick;
}

void short_reset(Player player) { state->charges.end(player); }
void reset_crossbows(Player player) {
  change_stacks(player, [](ItemStack& stack) {
    // A stage becomes a plain crossbow first, so that the next line lets it through and its mark
    // is removed as well. A loaded one has another plain name and is left alone.
    if (stage_of(stack) >= 0) stack.rename(like(stack.name, crossbow));
    if (plain_name(stack.name) != crossbow) return false;
    if (stack.has_meta()) stack.meta().remove(active);
    return true;
  });
}
void reset(Player player) {
  short_reset(player);
  reset_crossbows(player);
}

void draw_to(Player player, int stage) {
  ItemStack held = player.wielded();
  // The stage is used as an index into stages, so it must be 0, 1 or 2. like carries the enchanted
  // form over to the new name.
  held.rename(like(held.name, stages[stage]));
  player.set_wielded(held);
  play_sound({cat("kyr_bows_crossbow_drawback_", stage)}, {.pos = player.pos(), .distance = 12}, true);
}

void hold(Player player, Key key, double seconds) {
  if (!is_charging_key(key)) return;
  const ItemStack held = player.wielded();
  const Charge* charge = state->charges.of(player);
  if (!charge) {
    if (plain_name(held.name) != crossbow) return;
    if (key != Key::zoom && held.meta().text(active) != "true" && !is_readied_by_key(player, seconds)) return;
    // Asked only at the start of a draw. The arrow itself is not taken before release, so one that
    // has gone meanwhile is noticed there.
    if (!is_creative(player.name()) && !ammunition(player, "ammo_crossbow")) return;
    // The name has to change along with the start of the charge: distracted looks for a drawn
    // stage and would end the charge of a plain crossbow at the next step.
    draw_to(player, 0);
    return state->charges.begin(player);
  }
  if (charge->slot != player.wield_slot()) return reset(player);
  const int stage = stage_of(held);
  // Goes up by one stage per call, even when the time would do for both; the next call does the
  // rest. At stage 2 it waits for release.
  if ((stage == 0 || stage == 1) && state->charges.held_for(player) >= needed(held, stage + 1))
    draw_to(player, stage + 1);
}

void release(Player player, Key key) {
  if (!is_charging_key(key)) return;
  // Letting go too early costs no arrow, since ammunition is taken only below.
  if (stage_of(player.wielded()) != 2) return reset(player);
  const Name item = take_ammunition(player, ammunition(player, "ammo_crossbow"));
  if (item.empty()) return reset(player);
  ItemStack held = player.wielded();
  held.meta().set(load_of, item.text());
  // The charge is not ended here. A loaded crossbow is no drawn stage, so the check at the next
  // step finds the player distracted and resets him, which ends the slowing.
  held.rename(like(held.name, loaded));
  player.set_wielded(held);
  play_sound({"kyr_bows_crossbow_load"}, {.pos = player.pos(), .distance = 16}, true);
}

// False: there is nothing in it.
bool shoot_load(Player player, const ItemStack& held) {
  const std::string& item = held.meta().text(load_of);
  if (item.empty()) return false;
  // Rolled once per shot, so with multishot the three arrows share the same damage and are all
  // critical or none.
  const Strike strike = full_strike(player);
  Shot shot{
      .arrow_item = item,
      .pos = player.pos() + Vec{0, engine::shot_height, 0},
      .dir = player.look_dir(),
      .shooter = player,
      .damage = strike.damage,
      .is_critical = strike.is_critical,
      .bow = held,
  };
  if (kyr_enchanting::has_enchantment(held, "multishot")) {  // one to each side
    // The axis stands at a right angle to the look and leans with its pitch. Looking level, with
    // pitch 0, it is (0, 1, 0), and the side arrows turn by 10 degrees, which is pi / 18, to the
    // left and right.
    const double pitch = player.look_pitch(), side = player.look_yaw() + M_PI / 2;
    const Vec axis{std::cos(side) * std::sin(pitch), std::cos(pitch), std::sin(side) * std::sin(pitch)};
    const Vec ahead = shot.dir, turn = axis * (M_PI / 18);
    for (const double way : {1, -1}) {
      shot.dir = rotate(ahead, turn * way);
      shoot_arrow_crossbow(shot);
    }
    shot.dir = ahead;
  }
  // Set after the side arrows have left, so that it applies to the middle one alone.
  shot.collectable = true;
  shoot_arrow_crossbow(shot);
  return true;
}

void shoot(Player player, Key key) {
  ItemStack held = player.wielded();
  if (key != Key::dig || plain_name(held.name) != loaded) return;
  // Has to run before the load is removed from the metadata, because the arrow's name is read from
  // there.
  const bool has_shot = shoot_load(player, held);
  held.rename(like(held.name, crossbow));
  held.meta().remove(load_of);
  // Multishot wears the crossbow as three shots would. A loaded one without an arrow in it only
  // turns back into a plain one, unworn.
  if (has_shot) wear_down(held, player, kyr_enchanting::has_enchantment(held, "multishot") ? 3 : 1);
  player.set_wielded(held);
  // The mark from arm survives loading, since resets pass over a loaded crossbow. Now that the
  // name is plain again, it is removed here; otherwise the next draw would start as if already
  // readied.
  reset(player);
}

ItemDef crossbow_def(Text image, const Groups& groups) {
  return {
      .description = S("Crossbow"),
      .groups = groups,
      .inventory_image = image,
      .wield_scale = kyr_vars::tool_wield_scale,
      .stack_max = 1,
      .touch = "short_dig_long_place",
      .on_use = does_nothing,
  };
}

}  // namespace

Object shoot_arrow_crossbow(const Shot& shot) {
  Object made = launch(shot, shot_speed);
  if (!made) return made;
  // Without the enchantment this is 0, and strike then removes the arrow at its first hit on a
  // creature.
  if (!shot.bow.empty()) made.set(_piercing, kyr_enchanting::get_enchantment(shot.bow, "piercing"));
  made.set(wex_projectile::_knockback, usual_knockback);
  play_sound({"kyr_bows_crossbow_shoot"}, {.pos = shot.pos, .distance = 16}, true);
  return made;
}

void load_crossbow() {
  const Groups groups{{"weapon", 1}, {"weapon_ranged", 1}, {"crossbow", 1}, {"cannot_block", 1}, {"enchantability", 1}};
  const std::string help = cat(S("Crossbows are ranged weapons to shoot arrows at your foes."), "\n",
      S("The speed and damage of the arrow increases the longer you charge. The regular damage of the arrow is between "
        "1 and 9. At full charge, there's also a 20% chance of a critical hit, dealing 10 damage instead."));
  for (const bool full : {false, true}) {
    ItemDef def = crossbow_def(full ? "kyr_bows_crossbow_3.png" : "kyr_bows_crossbow.png", groups);
    if (full)  // two of them would make one, and one arrow would be lost
      for (const char* name : {"not_in_creative_inventory", "disable_repair"}) def.groups.set(name, 1);
    def.range = 4;
    def.on_place = def.on_secondary_use = arm;
    // Replaces the whole list of fields, so whatever crossbow_def might add to it would be lost
    // here.
    def.fields = {
        kyr_util::_kyr_uses(326),
        engine::shoots_at(shot_speed),
        _tt_help(S("Launches arrows")),
        _doc_items_durability(cat(durability)),
        _doc_items_longdesc(help),
        _doc_items_usagehelp(
            full ? S("To use the crossbow, you first need to have at least one arrow anywhere in your inventory "
                     "(unless in Creative Mode). Hold down the right mouse button to charge, release to load an arrow "
                     "into the chamber, then to shoot press left mouse (“use”).")
                 : S("To use the crossbow, you first need to have at least one arrow anywhere in your inventory "
                     "(unless in Creative Mode). Hold down the right mouse button (or zoom key) to charge, release to "
                     "load an arrow into the chamber, then to shoot press left mouse (“use”).")),
    };
    register_tool(full ? loaded : crossbow, def);
  }
  for (int stage = 0; stage < 3; ++stage) {
    ItemDef def = crossbow_def(cat("kyr_bows_crossbow_", stage, ".png"),
        {{"not_in_creative_inventory", 1}, {"not_in_craft_guide", 1}, {"cannot_block", 1}, {"bow", 1},
            {"enchantability", 1}});
    def.range = 0;
    // A stage is already being drawn, so a click on it must not mark it again as arm would.
    def.on_place = def.on_secondary_use = does_nothing;
    // A half drawn crossbow falls as a plain one. The charge ends at once and does not wait for
    // the check at the next step.
    def.on_drop = [](ItemStack& stack, Object dropper, Vec pos) {
      if (const Player player(dropper); player) short_reset(player);
      stack.meta().remove(active);
      stack.rename(like(stack.name, crossbow));
      return drop_item(stack, dropper, pos);
    };
    def.fields = {kyr_util::_kyr_uses(durability), _doc_items_create_entry(false)};
    register_tool(stages[stage], def);
    doc::add_entry_alias("tools", crossbow, "tools", stages[stage]);
  }
  constexpr Name k = "kyr_core:stick", s = "kyr_mobitems:string";
  register_shaped(crossbow, {{k, "kyr_core:iron_ingot", k}, {s, arrow, s}, {"", k, ""}});
  on_press.add(shoot);
  on_hold.add(hold);
  on_release.add([](Player player, Key key) { release(player, key); });
  // Catches a change of slot or item without a key event, and also ends the charge after loading.
  on_step.add([] {
    for (const Player player : state->charges.distracted(is_drawn)) reset(player);
  });
  // A draw cut short by the end of a session leaves a stage in the inventory, which becomes a
  // plain crossbow here.
  on_join.add(reset);
  on_leave.add(reset);
}

}  // namespace tarnwick::kyr_bows
