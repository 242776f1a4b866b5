// trapdoors.cpp: panels that lie at the bottom of their node and stand at its side when open.
#include "doors/parts.h"

namespace brenmoor::doors {
namespace {

// Both are an eighth thick: the lying one from -0.5 to -0.375 in height, the standing one from
// 0.375 to 0.5 in depth.
constexpr Box lying{-0.5, -0.5, -0.5, 0.5, -6.0 / 16, 0.5}, standing{-0.5, -0.5, 6.0 / 16, 0.5, 0.5, 0.5};
constexpr std::string_view open_ending = "_open";
// Another field than that of the doors, so door_toggle refuses trapdoors and trapdoor_toggle
// refuses doors.
constexpr Field<DoorField> panel{"trapdoor"};

}  // namespace

void register_trapdoor(Name given, const TrapdoorDef& trapdoor) {
  const Name name = with_module(given), open_name = cat(name, open_ending);
  const std::string front = trapdoor.tile_front.str(), side = trapdoor.tile_side.str();
  // A box given for one state alone is ignored, and both nodes keep the usual panel.
  const bool own_boxes = trapdoor.nodebox_opened.kind && trapdoor.nodebox_closed.kind;

  ItemDef def = trapdoor.node;
  def.sounds = or_wooden(def.sounds);
  def.draw = Draw::boxes;
  if (def.alpha == Alpha::automatic) def.alpha = Alpha::clip;
  def.byte_kind = ByteKind::facing;
  def.light_passes = true;
  def.ground_content = false;
  def.on_rightclick = [](Pos pos, const Node& node, Object clicker) { trapdoor_toggle(pos, node, clicker); };
  def.fields.set(panel(door_field(name, trapdoor)));
  if (trapdoor.protected_) {
    protect(def, {"You do not own this trapdoor.", "a locked trapdoor"});
    def.after_place = [description = def.description](Pos pos, Object placer) {
      set_owner(pos, placer, description);
      // True keeps the item in the stack of a creative player.
      return is_creative(placer.name());
    };
  } else {
    def.fields.set(on_blast([name](Pos pos) {
      remove_node(pos);
      return std::vector<ItemStack>{ItemStack(name)};
    }));
  }

  // Copied once the shared parts are complete, so that rights, sounds and explosions work alike
  // for both nodes.
  ItemDef open = def;
  open.groups.set("not_in_creative_inventory", 1);
  // The standing panel shows its edges on the first four faces and its front on the last two,
  // while the lying one has its front above and below.
  open.tiles = {side, side + "^[transform2", side + "^[transform3", side + "^[transform1", front + "^[transform46",
      front + "^[transform6"};
  open.node_box = own_boxes ? trapdoor.nodebox_opened : Boxes{standing};
  open.selection_box = {standing};
  open.drop = name;
  register_node(cat(":", open_name), open);

  def.tiles = {front, front + "^[transformFY", side, side, side, side};
  def.node_box = own_boxes ? trapdoor.nodebox_closed : Boxes{lying};
  def.selection_box = {lying};
  register_node(cat(":", name), def);
  known_trapdoors().insert({name, open_name});
}

bool trapdoor_toggle(Pos pos, const std::optional<Node>& given, Object clicker) {
  const Node node = given ? *given : get_node(pos);
  replace_old_owner_information(pos);
  if (clicker && !default_::can_interact_with_node(clicker, pos)) return false;
  const DoorField* kind = item_def(node).fields[panel];
  if (!kind) return false;
  // The name alone tells the state; unlike doors, trapdoors keep none in their metadata.
  const bool opens = !ends_with(node.name, open_ending);
  play_move(pos, *kind, opens);
  // The field holds the closed name for both nodes, so closing needs no cutting of the ending. The
  // byte stays, and with it the side at which the panel stands.
  swap_node(pos, {opens ? Name(cat(kind->name, open_ending)) : kind->name, node.byte, node.light});
  return true;
}

}  // namespace brenmoor::doors
