// kyr_armor_stand.cpp: a stand shows armour. The pieces lie in the node; an entity that is made anew with its block
// wears them.
#include "corvels_mvps/corvels_mvps.h"
#include "kyr_armor/kyr_armor.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_armor_stand {
namespace {

constexpr Name stand = "kyr_armor_stand:armor_stand", entity = "kyr_armor_stand:armor_entity",
               old_entity = "old_armor_stand:armor_entity";
constexpr int slot_count = 5;

constexpr Field<Pos> node_pos{"kyr_armor_stand:node_pos"};

// Null once the node is no stand any more. The entity's step then removes it, and no other node's
// inventory is touched.
Inventory* pieces_of(Object self) {
  const Pos* pos = self[node_pos];
  return pos && node_name(*pos) == stand ? &inventory(*pos) : nullptr;
}

void face(Object self, const Node& node) { self.set_yaw(yaw_of(facing_direction(node.byte))); }

// Finds the entity or makes it, so repeated calls don't add a second one; placing, loading,
// clicking and turning all come through here. A new one dresses itself as it is activated.
Object display_at(Pos pos) {
  for (const Object object : objects_near(pos, 0))
    if (object.is(entity)) return object;
  const Object display = add_entity(pos, entity);
  face(display, get_node(pos));
  return display;
}

void dress(Object self) {
  self.set_armor({{"immortal", 1}});
  // pieces_of finds the node by this position, so it must be set first.
  self.set(node_pos, round_away(self.pos()));
  if (Inventory* pieces = pieces_of(self)) {
    pieces->set_size("armor", slot_count);
    for (const kyr_armor::Element& element : kyr_armor::elements) {  // older stands had a list for each
      const Name list = cat("armor_", element.key);
      // An old list holds its piece in slot 1. Once that is in the shared list, size 0 does away
      // with the old one, so a later activation finds nothing to move and can't overwrite newer
      // pieces.
      if (!pieces->has_list(list)) continue;
      pieces->set("armor", element.index, pieces->get(list, 1));
      pieces->set_size(list, 0);
    }
  }
  kyr_armor::update(self);
}

// Goes through elements in their order and takes the first piece found; a bare stand gives an
// empty stack. The slot is cleared before on_unequip, since that redraws the stand from its
// inventory.
ItemStack take_top_piece(Pos pos) {
  for (const kyr_armor::Element& element : kyr_armor::elements) {
    const ItemStack piece = inventory(pos).get("armor", element.index);
    if (piece.empty()) continue;
    inventory(pos).set("armor", element.index, {});
    kyr_armor::on_unequip(piece, display_at(pos));
    return piece;
  }
  return {};
}

// The returned stack goes to the clicker's hand. An iron helmet on the stand and a single golden
// one in the hand change places; two golden ones stay in the hand, as equip swaps only single
// items. Where protection applies, nothing moves.
Answer swap_piece(Pos pos, const Node&, Object clicker, ItemStack& stack) {
  if (kyr_util::check_position_protection(pos, clicker)) return stack;
  return stack.empty() ? take_top_piece(pos) : kyr_armor::equip(stack, display_at(pos), true);
}

void drop_pieces(Pos pos) {
  for (const ItemStack& piece : inventory(pos).list("armor"))
    if (!piece.empty()) add_item(Vec(pos) + Vec{random_int(-5, 5) / 10.0, 0, random_int(-5, 5) / 10.0}, piece);
}

std::optional<bool> turn(Pos pos, const Node& node, Object, int mode) {
  if (mode != screwdriver::ROTATE_FACE) return false;
  const Node turned{node.name, (node.byte + 1) % 4};
  // swap_node keeps the inventory and runs neither on_destruct nor on_construct; set_node would
  // drop the pieces at every turn. The entity has a yaw of its own and is turned afterwards. The
  // byte runs from 0 to 3, so 3 goes back to 0.
  swap_node(pos, turned);
  face(display_at(pos), turned);
  return true;
}

void register_stand() {
  register_node(stand,
      ItemDef{
          .description = S("Armor Stand"),
          .groups = {{"handy", 1}, {"deco_block", 1}, {"dig_by_piston", 1}, {"attached_node", 1}},
          .inventory_image = "kyr_armor_stand_item.png",
          .wield_image = "kyr_armor_stand_item.png",
          .stack_max = 16,
          .sounds = kyr_sounds::node_sound_wood_defaults(),
          .draw = Draw::mesh,
          .tiles = {"default_wood.png", "kyr_stairs_stone_slab_top.png"},
          .mesh = "old_armor_stand.obj",
          .byte_kind = ByteKind::facing,
          .light_passes = true,
          .walkable = false,
          .ground_content = false,
          .selection_box = {{-0.5, -0.5, -0.5, 0.5, 1.4, 0.5}},
          .on_construct = display_at,
          .on_destruct = drop_pieces,
          .on_rightclick = swap_piece,
          .fields =
              {
                  _kyr_hardness(2),
                  on_rotate(turn),
                  clicked_with([](const ItemStack& held) {
                    // An empty hand counts too, because it takes the top piece.
                    return held.empty() || held.def().fields[kyr_armor::_kyr_armor_element] != nullptr;
                  }),
                  _tt_help(S("Displays pieces of armor")),
                  _doc_items_longdesc(S(
                      "An armor stand is a decorative object which can display different pieces of armor. Anything "
                      "which players can wear as armor can also be put on an armor stand.")),
                  _doc_items_usagehelp(S(
                      "Just place an armor item on the armor stand. To take the top piece of armor from the armor "
                      "stand, select your hand and use the place key on the armor stand.")),
              },
      });
  constexpr Name stick = "kyr_core:stick";
  register_shaped(stand, {{stick, stick, stick}, {"", stick, ""}, {stick, "kyr_stairs:slab_stone", stick}});
  register_alias("old_armor_stand:armor_stand", stand);
}

void load() {
  register_stand();
  register_entity(entity,
      EntityDef{
          .properties =
              {
                  .physical = true,
                  .collision_box = {{-0.1, -0.4, -0.1, 0.1, 1.3, 0.1}},
                  .pointable = false,
                  .visual = Visual::mesh,
                  .visual_size = {{1, 1, 1}},
                  .mesh = "old_armor_entity.obj",
                  .textures = {"blank.png"},
                  .saved = false,
              },
          .on_activate = dress,
          .on_step =
              [](Object self) {
                if (!pieces_of(self)) self.remove();
              },
          .fields = {description(S("Armor Stand")), kyr_util::carried(pieces_of),
              kyr_armor::update_armor([](Object self, const kyr_armor::View& view) {
                self.change_properties([&](Properties& p) { p.textures = {view.texture}; });
              })},
      });
  // The leading colon lets a module register a name outside its own prefix. Old entities remove
  // themselves, and display_at supplies the new kind.
  register_entity(cat(":", old_entity),
      EntityDef{
          .properties = {.saved = false},
          .on_activate =
              [](Object self) {
                log_action("[kyr_armor_stand] Removing legacy entity: ", old_entity);
                self.remove();
              },
      });
  // The entity isn't saved, so it has to be made again at every load of its block, not just at the
  // first.
  register_load_action({
      .name = "kyr_armor_stand:respawn_entities",
      .label = "Respawn armor stand entities",
      .nodes = {stand},
      .every_time = true,
      .action = [](Pos pos) { display_at(pos); },
  });
  corvel::register_mvps_unmov(entity);
}

const Module module{
    "kyr_armor_stand", {.needs = {"kyr_armor", "kyr_sounds", "kyr_util", "screwdriver", "corvels_mvps"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_armor_stand
