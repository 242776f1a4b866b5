// nodes_technical.cpp: invisible blocks that bound and light maps, and the void between the dimensions.
#include "kyr_colors/kyr_colors.h"
#include "kyr_core/parts.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_core {
namespace {

// Level 0 counts as well, so there are fifteen light nodes, and use_light wraps round with a
// modulus of 15.
constexpr int brightest = 14;

// The common base of the barriers, the lights and the void. The one image serves the inventory and
// the hand, and flash shows it again in the world. Walkable stays at its default here, so a block
// that can be passed through has to turn it off itself.
ItemDef invisible_def(Text description, Text image, Groups groups) {
  return {
      .description = description,
      .groups = groups,
      .inventory_image = image,
      .wield_image = image,
      .draw = Draw::airlike,
      .tiles = {"blank.png"},
      .light_passes = true,
      .sunlight_passes = true,
      .ground_content = false,
      .drop = nothing,
      .fields = {_kyr_hardness(-1), _kyr_blast_resistance(36000008), on_blast([] {})},
  };
}

// The player sees for a moment where it went.
void flash(Pos pos, Object placer) {
  // The particle is sent to one player by name, so any other placer has nobody to show it to.
  if (!placer.is_player()) return;
  // The texture comes from the definition of the node at pos. This must therefore run once the
  // node stands there, which is why it is hooked in as after_place.
  add_particle({
      .pos = Vec(pos),
      .life = 1,
      .size = 8,
      .texture = def_at(pos).inventory_image.str(),
      .glow = 14,
      .to = placer.name(),
  });
}

// The order of the checks matters: a right click on the pointed node goes first, so a player
// without the privilege can still use that node with a barrier in hand. A refusal gives the stack
// back unchanged.
Answer place_barrier(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  if (has_privilege(placer.name(), "maphack")) return place_item(stack, placer, pointed, {}).stack;
  tell(placer.name(), "Placement denied. You need the “maphack” privilege to place barriers.");
  return stack;
}

void register_barrier() {
  ItemDef def = invisible_def(S("Barrier"), "kyr_core_barrier.png",
      {{"creative_breakable", 1}, {"not_in_creative_inventory", 1}, {"not_solid", 1}});
  def.on_place = place_barrier;
  def.after_place = flash;
  def.fields.add(_doc_items_longdesc(S(
      "Barriers are invisible walkable blocks. They are used to create boundaries of "
      "adventure maps and the like. Monsters and animals won't appear on barriers, "
      "and fences do not connect to barriers. Other blocks can be built on them.")));
  def.fields.add(_doc_items_usagehelp(
      S("When you hold a barrier in hand, you reveal all placed barriers in a short distance around you.")));
  register_node("kyr_core:barrier", def);
}

// Only map generation makes these.
void refuse_placement(ItemDef& def, const char* message) {
  def.placement_prediction = Text("");
  // The lambda keeps just the pointer, so message must outlive the definition; the callers pass
  // string literals. It places nothing and tells the player why.
  def.on_place = [message](ItemStack&, Object placer, const Pointed&) {
    tell(placer.name(), colored(kyr_colors::RED, message));
  };
  // What can't be pointed at can't be dug or clicked by hand either.
  def.pointable = false;
  def.fields.add(_doc_items_create_entry(false));
}

// It reuses the barrier's image, tinted about half way to magenta and mirrored. Unlike the void it
// stays walkable by default, and it hurts whoever is in it.
void register_realm_barrier() {
  ItemDef def = invisible_def(S("Realm Barrier"), "kyr_core_barrier.png^[colorize:#FF00FF:127^[transformFX",
      {{"not_in_creative_inventory", 1}, {"not_solid", 1}});
  def.damage_per_second = 8;
  refuse_placement(def, "You can't just place a realm barrier by hand!");
  register_node("kyr_core:realm_barrier", def);
}

void register_void() {
  ItemDef def = invisible_def(S("Void"), "kyr_core_void.png", {{"not_in_creative_inventory", 1}});
  def.walkable = false;
  refuse_placement(def, "You can't just place the void by hand!");
  register_node("kyr_core:void", def);
}

// The group holds the level plus one, so even the light of level 0 has a value of 1 and passes.
bool is_light_block(Name node) { return group(node, "light_block") > 0; }
Name light_name(int level) { return cat("kyr_core:light_", level); }

// Takes away the light that is pointed at; anywhere else the light in the hand gets brighter,
// and dark after the brightest.
Answer use_light(int level, ItemStack& stack, Object user, const Pointed& pointed) {
  // Sneaking turns the removal off, so a player can change the light in hand while pointing at a
  // placed one.
  if (pointed.kind == Pointed::node && is_light_block(node_name(pointed.under)) && !Player(user).holds(Key::sneak)) {
    // In a protected place the light stays, and the stack isn't changed either, because the return
    // follows in both cases.
    if (!kyr_util::check_position_protection(pointed.under, user)) dig_at(pointed.under);
    return stack;
  }
  // Level 13 becomes 14, and 14 becomes 15 % 15 = 0. The whole stack is renamed, not one item of
  // it.
  stack.rename(light_name((level + 1) % (brightest + 1)));
  return stack;
}

void register_lights() {
  // Built once and copied into each light's on_place. It gets the test for lights because they are
  // buildable_to, which lets ordinary placing replace them.
  const auto place = kyr_util::bypass_buildable_to(is_light_block);
  for (int level = 0; level <= brightest; ++level) {
    ItemDef def = invisible_def(S("Light"), cat("kyr_core_light_", level, ".png"),
        {{"creative_breakable", 1}, {"not_solid", 1}, {"light_block", level + 1}});
    def.walkable = false;
    def.buildable_to = true;
    def.light_source = level;
    def.placement_prediction = Text("");
    def.on_place = [place](ItemStack& stack, Object placer, const Pointed& pointed) -> Answer {
      if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
      return place(stack, placer, pointed, {});
    };
    // The level is captured by value, so each node knows its own brightness without parsing its
    // name.
    def.on_use = [level](ItemStack& stack, Object user, const Pointed& pointed) {
      return use_light(level, stack, user, pointed);
    };
    def.after_place = flash;
    def.fields.add(
        _doc_items_longdesc(S("Lights are invisible blocks. They are used to light up adventure maps and the like.")));
    def.fields.add(_doc_items_usagehelp(
        S("When you hold a light in hand, you reveal all placed lights in a short distance around you.")));
    register_node(light_name(level), def);
  }
}

}  // namespace

void load_technical_nodes() {
  register_barrier();
  register_realm_barrier();
  register_lights();
  register_void();
}

}  // namespace tarnwick::kyr_core
