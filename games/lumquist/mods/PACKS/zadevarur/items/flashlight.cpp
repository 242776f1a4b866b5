// The flashlight lights up the air where its owner looks. Its battery is its wear: it empties while it is lit in the
// hand, and fills up while it is off.
#include "engine/client/seen.h"
#include "engine/defs/clicked.h"
#include "player_info/player_info.h"
#include "tulm_util/tulm_util.h"
#include "wield_display/wield_display.h"
#include "zadevarur/core/sounds.h"
#include "zadevarur/parts.h"

namespace lumquist::br_core {
namespace {

constexpr Name off = "br_core:flashlight", lit = "br_core:flashlight_on", glow = "tulm_util:light_node_9";
// Wear runs from 0, a full battery, to fullwear - 1, an empty one.
constexpr int fullwear = 65536;
constexpr double seconds_lit = 60, seconds_to_charge = 10;
constexpr Field<Name> _alternate{"_alternate"};  // what it becomes when it is switched

struct Flashlights {
  // Those whose flashlights are charged at each step. Whoever has none that is off drops out, and
  // comes back by switching one off, putting a lit one away or joining.
  std::set<Object> recharging;
};
PerGame<Flashlights> flashlights;

void switch_over(ItemStack& stack) {
  if (const Name* other = stack.def().fields[_alternate]) stack.rename(*other);
}

void change_wear(ItemStack& stack, double by) {
  stack.wear = std::clamp(stack.wear + static_cast<int>(std::lround(by)), 0, fullwear - 1);
}

void use_flashlight(ItemStack& stack, Object user) {
  switch_over(stack);
  play_sound({"br_flashlight_click", br_sounds::master}, {.object = user, .distance = 10}, true);
  if (stack.name == off && user) flashlights->recharging.insert(user);
}

// False when there is nothing to charge.
bool charge(Player player, double seconds) {
  if (!player) return false;
  bool any = false;
  Inventory& own = player.inventory();
  for (int slot = 1; slot <= own.size("main"); ++slot) {
    ItemStack stack = own.get("main", slot);
    if (stack.name != off) continue;
    // A full flashlight counts too, so its owner stays on the list as long as it is off.
    any = true;
    if (stack.wear == 0) continue;
    // An empty battery is full again after ten seconds: a step of 0.1 seconds takes off 65536 / 10
    // * 0.1, rounded to 655.
    change_wear(stack, -fullwear / seconds_to_charge * seconds);
    own.set("main", slot, stack);
  }
  return any;
}

// Only air is turned into light, so no other node is overwritten. A light that is already there
// just has its timer set anew, which keeps it lit while the beam rests on it.
void light_up(Pos pos) {
  const Name there = node_name(pos);
  if (there == "air") set_node(pos, {glow});
  else if (there != glow) return;
  set_timer(pos, 1, 0.7);
}

// At most six lights between the eye and the first wall.
void shine(Player player) {
  constexpr int reach = 15, lights = 5;
  const auto* const record = player_info::get(player);
  const Vec eye = player.pos() + (record ? record->eye_offset : Vec{0, 1.75, 0}), look = player.look_dir();
  int free = reach;
  for (int i = 0; i <= reach && !group(get_node(node_at(eye + look * i)), "full_solid"); ++i) free = i;
  // The lights are spread evenly over the free way, but at least one node apart. With all 15 nodes
  // free they are 3 apart and there are six, the first at the eye. With a wall at the fourth node,
  // free is 3, and four lights stand at 0, 1, 2 and 3.
  const double apart = std::max(static_cast<double>(free) / lights, 1.0);
  for (int j = 0; j <= std::min(free, lights); ++j) light_up(node_at(eye + look * (j * apart)));
}

Answer burn(Player player, double seconds, const ItemStack& held) {
  ItemStack stack = held;
  // An empty battery switches the flashlight off before any more light is made.
  if (stack.wear >= fullwear - 1) {
    switch_over(stack);
    return stack;
  }
  // One second adds 65536 / 60, about 1092, so a full battery lasts a minute.
  change_wear(stack, fullwear / seconds_lit * seconds);
  shine(player);
  return stack;
}

// Taking another item in hand must not leave a lit flashlight behind, as burn runs only for the
// one that is held.
Answer put_away(Player player, const ItemStack& held) {
  flashlights->recharging.insert(player);
  ItemStack stack = held;
  switch_over(stack);
  return stack;
}

// Called once for each state. Both are tools of their own, and _alternate leads from one to the
// other, so switch_over keeps the stack and its wear and changes only the name.
void register_flashlight(Name name, const char* image, Name other) {
  register_tool(name,
      ItemDef{
          .description = tulm_util::desc(S("Flashlight"), "blue"),
          .groups = {{"flashlight", 1}},
          .inventory_image = image,
          .wield_image = cat("[combine:32x64:0,22=", image),
          .wield_scale = Vec{3, 5, 2},
          .tool = keep(ToolCaps{.damage = {{"fleshy", 1}}}),
          .on_place = use_flashlight,
          .on_secondary_use = use_flashlight,
          .fields = {_alternate(other),
              battery("it lasts a minute, and fills up within ten seconds while the light is off"),
              wield_display::_wield_display_offset({0, 5, 1}), wield_display::_wield_display_rotation({-90, -45, -90})},
      });
}

}  // namespace

void load_flashlight() {
  register_flashlight(off, "br_flashlight_off.png", lit);
  register_flashlight(lit, "br_flashlight.png", off);
  tulm_util::register_on_wield(
      {.name = lit, .on_change_to_item = {}, .on_change_from_item = put_away, .on_step = burn});
  // A glance lights the way at once, without using the battery.
  on_glance.add([](Player player) {
    if (player.wielded().name == lit) shine(player);
  });
  // Everybody is listed on joining, since a flashlight may have come back half empty. The first
  // step removes those who have nothing to charge.
  on_join.add([](Player player) { flashlights->recharging.insert(player); });
  on_step.add([](double seconds) {
    std::erase_if(flashlights->recharging, [=](Object player) { return !charge(player, seconds); });
  });
}

}  // namespace lumquist::br_core
