// beds.cpp: two nodes that come and go together.
#include "doc/doc.h"
#include "engine/defs/losses.h"
#include "kyr_beds/parts.h"
#include "kyr_dye/kyr_dye.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_beds {
namespace {

// Set by register_bed() on the bottom half, and read in destruct_bed() to know what to leave
// behind. It is empty for a bed without a recipe.
constexpr Field<Name> _kyr_beds_drop{"_kyr_beds_drop"};
// Holds a position just while dig_bed() removes the node there, so that destruct_bed() can tell a
// creative dig from others.
struct State {
  std::set<Pos> creative_digs{};
};
PerGame<State> state;

bool is_top(Name half) { return half.str().ends_with("_top"); }
bool is_bottom(Name half) { return half.str().ends_with("_bottom"); }
Pos toward(int facing) { return node_at(facing_direction(facing)); }
// A node whose name has no definition counts as not replaceable, so a bed doesn't overwrite it.
bool replaceable(Pos pos) {
  const ItemDef* def = find_item(get_node(pos).name);
  return def && def->buildable_to;
}
// In a low room they couldn't get out of it.
bool somebody_stands_at(Pos pos) {
  return std::ranges::any_of(players(), [&](Player player) {
    return player.health() > 0 && node_at(player.pos()) == pos;
  });
}
bool refused(Pos pos, Object player) {
  return !has_privilege(player.name(), "protection_bypass") && kyr_util::check_position_protection(pos, player);
}

// Lays both halves or changes nothing. It checks the head alone: the caller has to make sure that
// pos is free and allowed.
bool place_bed(Name bottom, Object player, Pos pos, int facing) {
  const Pos head = pos + toward(facing);
  if (refused(head, player) || !replaceable(head) || somebody_stands_at(head)) return false;
  // Both halves get the same facing. get_bed_next_node() finds one from the other by it, and
  // rotate() refuses a pair in which it differs.
  set_node(pos, {bottom, facing});
  set_node(head, {replace_all(bottom.str(), "_bottom", "_top"), facing});
  return true;
}

Answer place(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  // The node that was clicked answers first, so a click on something usable doesn't put a bed
  // beside it.
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  const Pos pos = replaceable(pointed.under) ? pointed.under : pointed.above;
  if (refused(pos, placer) || !replaceable(pos)) return stack;
  const int facing = direction_facing(yaw_direction(placer.yaw()));
  // Tries the way the player looks, then the two sides, and the opposite way last. With facing 3
  // the order is 3, 0, 2, 1. The stack shrinks once, after the first that fits; when none does, it
  // comes back as it was.
  for (const int turn : {0, 1, 3, 2}) {
    if (!place_bed(stack.name, placer, pos, (facing + turn) % 4)) continue;
    if (!is_creative(placer.name())) stack.take();
    break;
  }
  return stack;
}

// Without a digger there is neither a protection check nor a creative mode, and the bed drops as
// usual.
bool dig_bed(Pos pos, const Node&, Object digger) {
  if (digger && kyr_util::check_position_protection(pos, digger)) return false;
  const bool creative = digger && is_creative(digger.name());
  // The mark has to stand while remove_node() runs, since destruct_bed() looks for it from in
  // there. It is erased right after, or a later bed at this place would leave nothing.
  if (creative) state->creative_digs.insert(pos);
  remove_node(pos);
  state->creative_digs.erase(pos);
  return true;
}

// Runs once for each half, whichever goes first. Removing one half removes its partner, whose own
// call then finds the first place empty and stops there. The drop is left to the bottom half, so a
// bed gives one item and not two.
void destruct_bed(Pos pos, const Node& old) {
  // The node at pos is gone by now, so the facing has to come from the old node and not from the
  // world.
  const Pos partner = get_bed_next_node(pos, old);
  check_falling_soon(partner);  // what lay on that half
  const Name there = node_name(partner);
  if (is_top(old.name)) {
    if (is_bottom(there)) remove_node(partner);
    return;
  }
  if (is_top(there)) remove_node(partner);
  const Name* drop = item_def(old).fields[_kyr_beds_drop];
  // Both places are looked up, because the player may have dug the top: then its position is the
  // one marked, and this call for the bottom sees it as the partner.
  const bool for_nothing = state->creative_digs.contains(pos) || state->creative_digs.contains(partner);
  if (drop && !drop->empty() && !for_nothing) add_item(Vec(partner), *drop);
}

// The half that was clicked stays and the other swings around it. A bottom at (0,9,0) with facing
// 0 has its top at (0,9,1); turned to 1, the top goes to (1,9,0). When something is in the way or
// protected, nothing moves.
std::optional<bool> rotate(Pos pos, const Node& node, Object user, int mode, int new_byte) {
  if (mode != screwdriver::ROTATE_FACE) return false;
  const Pos partner = get_bed_next_node(pos, node);
  const Node other = get_node(partner);
  const bool top = is_top(node.name);
  // Goes on only with a whole bed: the other half must be of the opposite kind and lie the same
  // way, else an unrelated node would be moved.
  if (!(top ? is_bottom(other.name) : is_top(other.name)) || other.byte != node.byte) return false;
  const Pos next = top ? pos - toward(new_byte) : pos + toward(new_byte);
  if (kyr_util::check_position_protection(partner, user) || !replaceable(next)) return false;
  if (kyr_util::check_position_protection(next, user)) return false;
  // swap_node() and not remove_node(), which would run destruct_bed() and so take away the other
  // half and drop an item.
  swap_node(partner, {"air", 0});
  swap_node(pos, {node.name, new_byte});
  swap_node(next, {other.name, new_byte});
  return true;
}

// The two settings are read when a bed is registered, so the text keeps to the values they had
// then.
std::string default_help() {
  const bool respawn = settings().flag("enable_bed_respawn", true),
             skip = settings().flag("enable_bed_night_skip", true);
  const Text about_respawn =
      respawn
          ? S("By using a bed, you set the starting point for your next life. If you die, you will start your next "
              "life at this bed, unless it is obstructed or destroyed.")
          : S("You have heard of other worlds in which a bed would set the start point for your next life. But "
              "this world is not one of them.");
  const Text about_night =
      skip ? S("Sleeping allows you to skip the night. The night is skipped when all players in this world went to "
               "sleep. The night is skipped after sleeping for a few seconds. Thunderstorms can be skipped in the same "
               "manner.")
           : S("In this world, going to bed won't skip the night, but it will skip thunderstorms.");
  return cat(
      S("Beds allow you to sleep at night and make the time pass faster."), "\n", about_respawn, "\n", about_night);
}
Text default_usage() {
  return S(
      "To use a bed, stand close to it and right-click the bed to sleep in it. Sleeping only works when the sun "
      "sets, at night or during a thunderstorm. The bed must also be clear of any danger. In the Nether and in "
      "the End it blows up.");
}

struct Color {
  const char *id, *description;
};
// Each id goes into the names of the bed, its wool and its picture, and has to be found among
// kyr_dye::colors as well.
constexpr Color colors[] = {
    {"red", "Red"},
    {"blue", "Blue"},
    {"cyan", "Cyan"},
    {"grey", "Grey"},
    {"silver", "Light Grey"},
    {"black", "Black"},
    {"yellow", "Yellow"},
    {"green", "Green"},
    {"magenta", "Magenta"},
    {"orange", "Orange"},
    {"purple", "Purple"},
    {"brown", "Brown"},
    {"pink", "Pink"},
    {"lime", "Lime"},
    {"light_blue", "Light Blue"},
    {"white", "White"},
};

}  // namespace

// Reads the facing from the world, so the half has to be still there. For one already removed,
// get_bed_next_node() takes the old node instead.
Pos get_bed_top(Pos bottom) { return bottom + toward(get_node(bottom).byte); }
Pos get_bed_bottom(Pos top) {
  const Pos way = toward(get_node(top).byte), bottom = top - way;
  static constexpr const char* label = "[Beds]";
  if (settings().flag("kyr_logging_default", false)) {
    kyr_util::kyr_log(cat("Dir: ", way), label, true);
    kyr_util::kyr_log(cat("bed_bottom: ", bottom), label, true);
    kyr_util::kyr_log(cat("Bed bottom node name:", node_name(bottom)), label, true);
  }
  return bottom;
}
// The facing points from the bottom to the top, so a top looks back against it. Whatever doesn't
// end in "_top" is taken for a bottom.
Pos get_bed_next_node(Pos pos, const Node& half) {
  return is_top(half.name) ? pos - toward(half.byte) : pos + toward(half.byte);
}

// One definition serves both halves. The top is registered first, and what is set after that holds
// for the bottom alone, which is also the item that players carry. A change meant for both has to
// come before the top is registered.
void register_bed(const Bed& bed) {
  Sounds wooden = kyr_sounds::node_sound_wood_defaults();
  wooden.footstep = kyr_sounds::node_sound_wool_defaults().footstep;
  const Name bottom = cat(bed.name, "_bottom"), top = cat(bed.name, "_top");
  ItemDef def{
      .groups = {{"handy", 1}, {"flammable", -1}, {"bed", 2}, {"dig_by_piston", 1}, {"bouncy", 66},
          {"fall_damage_add_percent", -50}, {"not_in_creative_inventory", 1}},
      .sounds = bed.sounds.value_or(wooden),
      .draw = Draw::mesh,
      .tiles = bed.tiles,
      .mesh = "kyr_beds_bed_top.obj",
      .alpha = Alpha::opaque,
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .ground_content = false,
      .selection_box = {{-0.5, -0.5, -0.5, 0.5, 0.06, 0.5}},
      .collision_box = {{-0.5, -0.5, -0.5, 0.5, 0.06, 0.5}},
      .drop = nothing,
      .after_destruct = destruct_bed,
      .on_dig = dig_bed,
      .on_rightclick =
          [](Pos pos, const Node& node, Object clicker) {
            const Player player(clicker);
            if (player) on_rightclick(pos, player, is_top(node.name));
          },
      .fields = {_kyr_hardness(0.2), _kyr_blast_resistance(0.2), on_rotate(rotate),
          engine::blows_up([](Object, Pos pos) { return explodes_at(pos); })},
  };
  register_node(top, def);
  def.description = bed.description;
  def.inventory_image = bed.inventory_image;
  def.wield_image = bed.wield_image.empty() ? bed.inventory_image : bed.wield_image;
  def.mesh = "kyr_beds_bed_bottom.obj";
  def.stack_max = 1;
  // The top keeps 2 in this group, so the number tells the halves apart.
  def.groups.set("bed", 1);
  def.groups.set("not_in_creative_inventory", 0);
  def.groups.set("deco_block", 1);
  def.placement_prediction = Text("");
  def.on_place = place;
  // On the bottom alone, yet it also runs when the top is dug, since destruct_bed() then removes
  // the bottom.
  def.on_destruct = wake_from;
  def.fields.add(_tt_help(S("Allows you to sleep")));
  // The plain drop of both halves is nothing; destruct_bed() drops this name instead. It is the
  // alias registered below, which leads to the bottom half.
  def.fields.add(_kyr_beds_drop(bed.recipe.size() ? bed.name : Name()));
  def.fields.add(_doc_items_longdesc(bed.longdesc.empty() ? Text(default_help()) : bed.longdesc));
  def.fields.add(_doc_items_usagehelp(bed.usagehelp.empty() ? default_usage() : bed.usagehelp));
  if (bed.entry_name.empty()) def.fields.add(_doc_items_create_entry(false));
  else def.fields.add(_doc_items_entry_name(bed.entry_name));
  register_node(bottom, def);
  register_alias(bed.name, bottom);
  if (bed.recipe.size()) register_shaped(bed.name, bed.recipe);
  doc::add_entry_alias("nodes", bottom, "nodes", top);
}

void load_beds() {
  constexpr Name red = "kyr_beds:bed_red_bottom", w = "group:wood";
  for (const Color& color : colors) {
    const Name name = cat("kyr_beds:bed_", color.id), wool = cat("kyr_wool:", color.id);
    register_bed({
        .name = name,
        .description = S(cat(color.description, " Bed").c_str()),
        .inventory_image = cat("kyr_beds_bed_", color.id, "_inv.png"),
        .tiles = {cat("kyr_beds_bed_", color.id, ".png")},
        .recipe = {{wool, wool, wool}, {w, w, w}},
        .entry_name = name == "kyr_beds:bed_red" ? S("Bed") : Text(),
    });
    const auto id_of = [](const kyr_dye::Color& each) { return std::string_view(each.id); };
    // The result is used without asking whether anything was found, so a new color needs its dye
    // first.
    const auto dye = std::ranges::find(kyr_dye::colors, std::string_view(color.id), id_of);
    register_shapeless(cat(name, "_bottom"), {"kyr_beds:bed_white_bottom", dye->dye});
    // Of these beds just the red one has a page of its own, named "Bed"; both halves of the others
    // lead to it.
    if (name != "kyr_beds:bed_red")
      for (const char* half : {"_bottom", "_top"}) doc::add_entry_alias("nodes", red, "nodes", cat(name, half));
  }
  register_alias("beds:bed_bottom", red);
  register_alias("beds:bed_top", "kyr_beds:bed_red_top");
}

}  // namespace tarnwick::kyr_beds
