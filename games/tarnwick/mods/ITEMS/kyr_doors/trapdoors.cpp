// trapdoors.cpp: panels that lie in the lower or the upper part of a node, and stand at its side when open.
#include "corvels/corvels.h"
#include "doc/doc.h"
#include "kyr_doors/kyr_doors.h"
#include "kyr_util/kyr_util.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_doors {
namespace {

// Builds three nodes out of one trapdoor description: the closed panel under the plain name, and
// the open forms "_open" and "_ladder". A click, where hands may open it, or a corvel signal leads
// to toggle, which reads the node's "trapdoor" group (1 closed, 2 open) and puts the opposite form
// in its place. The node's byte holds the facing and is carried along, so the panel returns to the
// half and side it had before. Name and noises are bound into the handlers at registration.
struct Noise {
  Name open, close;
};

// Above a ladder it can be climbed.
const char* open_form(Pos pos) { return group(get_node(pos.below()), "ladder") ? "_ladder" : "_open"; }

void toggle(Pos pos, const Node& node, Name trapdoor, const Noise& noise) {
  const bool closes = group(node, "trapdoor") == 2;
  play_sound({closes ? noise.close : noise.open}, {.pos = Vec(pos), .gain = 0.3, .distance = 16}, true);
  // Closing yields the plain name from either open form. Opening looks for the ladder below at
  // that moment to choose between "_open" and "_ladder".
  set_node(pos, {cat(trapdoor, closes ? "" : open_form(pos)), node.byte, node.light});
}

// The closed panel's box lies at the bottom of its node, so aiming high turns the facing upside
// down to bring it to the top.
Answer place(ItemStack& stack, Object placer, const Pointed& pointed) {
  const int facing = kyr_util::facing_from(placer, pointed.above);
  return place_item(
      stack, placer, pointed, kyr_util::aims_high(placer, pointed) ? kyr_util::upside_down(facing) : facing)
      .stack;
}

std::optional<bool> rotate(Pos pos, const Node& node, Object, int mode) {
  // Other modes get an empty answer and leave the node as it is.
  if (mode != screwdriver::ROTATE_AXIS) return {};
  set_node(pos, {node.name, kyr_util::upside_down(node.byte)});
  return true;
}

}  // namespace

void register_trapdoor(Name name, const Trapdoor& trapdoor) {
  // Checked before the first registration, so a bad description leaves none of the three nodes
  // behind.
  if (!trapdoor.groups.size() || trapdoor.tile_front.empty())
    throw std::logic_error(cat("the trapdoor ", name, " needs groups and a front"));
  const bool by_hand = !trapdoor.only_redstone_can_open;
  const Noise noise{trapdoor.sound_open.empty() ? Name("doors_door_open") : trapdoor.sound_open,
      trapdoor.sound_close.empty() ? Name("doors_door_close") : trapdoor.sound_close};
  const std::string front = trapdoor.tile_front.str(),
                    side = trapdoor.tile_side.empty() ? front : trapdoor.tile_side.str();
  // Name and noise are captured by value, because the handlers outlive this call.
  const auto toggles = [name, noise](Pos pos, const Node& node) { toggle(pos, node, name, noise); };
  // Closed panels act when power comes on, open ones when it goes off. Power coming on therefore
  // leaves a panel that was already opened by hand as it is.
  const auto obeys = [&](bool closed) {
    corvel::Effector effector{};
    if (closed) effector.action_on = toggles;
    else effector.action_off = toggles;
    return corvel::corvels({.effector = effector});
  };

  ItemDef def{
      .groups = trapdoor.groups,
      .sounds = trapdoor.sounds,
      .draw = Draw::boxes,
      .alpha = Alpha::clip,
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .sunlight_passes = true,
      .ground_content = false,
      .fields = {_kyr_hardness(trapdoor.hardness), _kyr_blast_resistance(trapdoor.blast_resistance), on_rotate(rotate)},
  };
  def.groups.set("corvel_ignore_opaque_dig", 1);
  def.groups.set("deco_block", 1);
  if (by_hand) def.on_rightclick = toggles;

  // What was set on def so far holds for all forms. From here the closed form has its own copy,
  // and def itself becomes the open ones.
  ItemDef closed = def;
  closed.description = trapdoor.description;
  closed.inventory_image = trapdoor.inventory_image;
  closed.wield_image = trapdoor.wield_image;
  closed.stack_max = 64;
  closed.groups.set("trapdoor", 1);
  closed.tiles = {front, front + "^[transformFY", side, side, side, side};
  closed.node_box = {{-0.5, -0.5, -0.5, 0.5, -5.0 / 16, 0.5}};
  closed.on_place = place;
  closed.fields.add(obeys(true));
  closed.fields.add(_tt_help(by_hand ? S("Openable by players and redstone power") : S("Openable by redstone power")));
  const Text usual =
      by_hand
          ? S("Trapdoors are horizontal barriers which can be opened or closed, and climbed like a ladder when "
              "open above one. They occupy the upper or lower part of a block, depending on how they have been placed. "
              "This trapdoor can be opened or closed by hand or redstone power.")
          : S("Trapdoors are horizontal barriers which can be opened or closed, and climbed like a ladder when "
              "open above one. They occupy the upper or lower part of a block, depending on how they have been placed. "
              "This trapdoor can only be opened or closed by redstone power.");
  closed.fields.add(_doc_items_longdesc(trapdoor.longdesc.empty() ? usual : trapdoor.longdesc));
  if (!trapdoor.usagehelp.empty()) closed.fields.add(_doc_items_usagehelp(trapdoor.usagehelp));
  else if (by_hand)
    closed.fields.add(
        _doc_items_usagehelp(S("To open or close this trapdoor, rightclick it or send a redstone signal to it.")));
  register_node(cat(":", name), closed);

  def.short_description = S("@1 (open)", trapdoor.description);
  // This 2 is what toggle takes as open, so both open forms must carry it.
  def.groups.set("trapdoor", 2);
  def.groups.set("not_in_creative_inventory", 1);
  def.tiles = {side, side + "^[transformR180", side + "^[transformR270", side + "^[transformR90",
      front + "^[transform46", front + "^[transformFY"};
  // From 5/16 to 8/16 the panel is 3/16 thick, like the closed one, but upright.
  def.node_box = {{-0.5, -0.5, 5.0 / 16, 0.5, 0.5, 0.5}};
  def.drop = name;
  def.fields.add(obeys(false));
  // Registered before def becomes climbable, so this form can't be climbed.
  register_node(cat(":", name, "_open"), def);
  def.climbable = true;
  // Whoever touches the ladder below comes past, since it is as thin as that.
  def.collision_box = {{-0.5, -0.5, 7.0 / 16, 0.5, 0.5, 0.5}};
  register_node(cat(":", name, "_ladder"), def);
  doc::add_entry_alias("nodes", name, "nodes", cat(name, "_open"));
}

}  // namespace tarnwick::kyr_doors
