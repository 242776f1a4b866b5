/*
 * Plants seagrass by turning the ground under water into a node that is soil and plant in one, so
 * the water above stays in place. Players hold one craft item, and load_seagrass registers one
 * rooted node for each entry of floors. Placing looks up the pointed ground in that same table and
 * sets the node whose name planted makes, so both sides depend on that name. Digging puts the bare
 * ground back.
 */
#include "doc/doc.h"
#include "kyr_ocean/kyr_ocean.h"

namespace tarnwick::kyr_ocean {
namespace {

// The two are added, so a planted node carries either 3 or 3 + 8 = 11.
constexpr int shape = 3, shifted = 8;  // in the parameter byte

std::string planted(const Floor& floor) { return cat("kyr_ocean:seagrass_", floor.surface); }

Answer place(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node || !placer) return stack;
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  const Node above = get_node(pointed.above);
  // The plant goes on the top face, so the node above must lie higher than the one pointed at, and
  // it must be a water source: flowing water is refused.
  if (pointed.above.y <= pointed.under.y || !group(above, "water") || item_def(above).liquid != Liquid::source)
    return stack;
  if (kyr_util::check_area_protection(pointed.under, pointed.above, placer)) return stack;
  const Name ground = node_name(pointed.under);
  for (const Floor& floor : floors) {
    // When no entry matches the ground, the loop ends without a change and the item is kept.
    if (floor.node != ground) continue;
    const Name name = planted(floor);
    if (const Sound& sound = item_def(name).sounds.place; !sound.name.empty())
      play_sound({sound.name, 0.5}, {.pos = Vec(pointed.under)}, true);
    // The pointed ground itself is replaced. Half of the plants get the shifted variant, chosen at
    // random.
    set_node(pointed.under, {name, one_in(2) ? shape + shifted : shape});
    if (!is_creative(placer.name())) stack.take();
    break;
  }
  return stack;
}

}  // namespace

void load_seagrass() {
  register_craftitem("kyr_ocean:seagrass",
      ItemDef{
          .description = S("Seagrass"),
          .groups = {{"deco_block", 1}, {"compostability", 30}},
          .inventory_image = "kyr_ocean_seagrass_item.png",
          .wield_image = "kyr_ocean_seagrass_item.png",
          .on_place = place,
          .fields = {why_in_vain(why_not_rooted), _tt_help(S("Grows in water on dirt, sand, gravel")),
              _doc_items_create_entry(false)},
      });
  for (const Floor& floor : floors) {
    // Tiles and sounds come from the definition of the ground, so the floor nodes have to be
    // registered before load_seagrass runs.
    const ItemDef& ground = item_def(floor.node);
    // Dug in the usual way the plant yields nothing; shears have a drop of their own. after_dig
    // keeps its own copy of the ground's name, because it runs long after this loop.
    ItemDef def{
        .groups = {{"handy", 1}, {"shearsy", 1}, {"deco_block", 1}, {"plant", 1}, {"seagrass", 1},
            {"not_in_creative_inventory", 1}},
        .inventory_image = "kyr_ocean_seagrass_item.png",
        .wield_image = "kyr_ocean_seagrass_item.png",
        .sounds = planted_sounds(ground),
        .draw = Draw::rooted_plant,
        .tiles = ground.tiles,
        .special_tiles = {Tile("kyr_ocean_seagrass.png", 16, 16, 1.0)},
        .byte_kind = ByteKind::mesh_option,
        .place_byte = shape,
        .light_passes = true,
        .selection_box = {{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5}, {-0.5, 0.5, -0.5, 0.5, 1.3, 0.5}},
        .drop = nothing,
        .after_dig = [node = floor.node](Pos pos) { set_node(pos, {node}); },
        .fields = {_kyr_hardness(0), _kyr_blast_resistance(0), _kyr_shears_drop({"kyr_ocean:seagrass"})},
    };
    // The node on dirt carries the help entry for all grounds, and the others become aliases of
    // it.
    if (floor.node == "kyr_core:dirt") {
      def.fields.set(_doc_items_entry_name(S("Seagrass")));
      def.fields.set(_doc_items_longdesc(S("Seagrass grows inside water on top of dirt, sand or gravel.")));
      def.fields.set(_doc_items_image("kyr_ocean_seagrass_item.png"));
      def.fields.set(_doc_items_create_entry(true));
    } else {
      // The grounds other than dirt join the falling nodes, and each names its bare ground as the
      // alternative.
      def.groups.set("falling_node", 1);
      def.fields.set(_kyr_falling_node_alternative(floor.node));
      def.fields.set(_doc_items_create_entry(false));
      doc::add_entry_alias("nodes", "kyr_ocean:seagrass_dirt", "nodes", planted(floor));
    }
    register_node(planted(floor), def);
  }
  doc::add_entry_alias("nodes", "kyr_ocean:seagrass_dirt", "craftitems", "kyr_ocean:seagrass");
}

}  // namespace tarnwick::kyr_ocean
