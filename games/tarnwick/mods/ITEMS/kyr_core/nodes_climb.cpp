// nodes_climb.cpp: ladders and vines, and the trapdoors above them. How vines grow is in vines.cpp.
#include "kyr_core/parts.h"
#include "kyr_util/kyr_util.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_core {
namespace {

// On walls only, never on floors or under ceilings.
ItemStack place_at_wall(const ItemStack& stack, Object placer, const Pointed& pointed) {
  // Pointing at a floor or a ceiling gives two positions of different height. The stack then goes
  // back unchanged, and nothing is placed.
  if (pointed.under.y != pointed.above.y) return stack;
  const Placed placed = place_node(stack, placer, pointed, {});
  // place_node reports a position only for a node it has placed, so a refused placement makes no
  // sound.
  if (placed.pos) play_sound({stack.def().sounds.place.name, 1.0}, {.pos = Vec(pointed.above)}, true);
  return placed.stack;
}

// The clicked node has the first say: if its own right-click handler answers, no ladder is placed.
// After that the node must be in the solid group, and place_at_wall makes the last check, that the
// face is a side.
Answer place_ladder(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  if (pointed.kind != Pointed::node || !group(get_node(pointed.under), "solid")) return stack;
  return place_at_wall(stack, placer, pointed);
}

// Unlike for ladders, the wall is judged by supports_vines from its name and not by the solid
// group. The kind is tested first here, so the right-click handler is asked only when a node is
// pointed at.
Answer place_vine(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  return supports_vines(get_node(pointed.under).name) ? place_at_wall(stack, placer, pointed) : stack;
}

// A vine that has just been placed only knows its wall.
void take_biome_color(Pos pos) {
  const Node vine = get_node(pos);
  // The byte holds the wall in its low three bits, with values 0 to 5, and the colour above them.
  // From 6 on a colour is already there and stays. Colour 3 on wall 2 gives 3 * 8 + 2 = 26, which
  // a later call leaves alone.
  if (vine.name != "kyr_core:vine" || vine.byte >= 6) return;
  if (const int color = kyr_util::get_palette_indexes_from_pos(pos).foliage)
    swap_node(pos, {vine.name, color * 8 + vine.byte});
}

// What hung from it comes down too, as far as no wall holds it.
bool dig_vine(Pos pos, const Node& vine, Object digger) {
  // The vine goes first, so that the check of the next one no longer finds it above. The answer
  // given back is that of this dig alone, not of those further down.
  const bool dug = dig_node(pos, vine, digger);
  const Pos below = pos.below();
  // Each call goes one node down, and the chain ends at the first node that is no vine or that is
  // still supported. What hangs below a supported vine therefore stays.
  if (const Node next = get_node(below); next.name == "kyr_core:vine" && !check_vines_supported(below, next))
    dig_vine(below, next, digger);
  return dug;
}

// Only turning the face is allowed; for the other modes false is returned and the ladder stays as
// it is. The name is kept, and only the byte with the wall changes.
bool rotate_ladder(Pos pos, const Node& ladder, Object, int mode) {
  if (mode != screwdriver::ROTATE_FACE) return false;
  return swap_node(pos, {ladder.name, screwdriver::rotate.wallmounted(pos, ladder, mode)});
}

void after_placing(Pos pos) { update_trapdoor(pos, "place"); }
// Another ladder or vine may have taken its place.
void after_removing(Pos pos) {
  // By now the position holds whatever came after the removed node. If a ladder replaces a vine,
  // the way up is unbroken and the trapdoor keeps its climbable form.
  if (!group(get_node(pos), "ladder")) update_trapdoor(pos, "destruct");
}

}  // namespace

// An open trapdoor can be climbed while a ladder or vine leads up to it.
void update_trapdoor(Pos pos, Name event) {
  const Pos above = pos.above();
  const Node trapdoor = get_node(above);
  // Open trapdoors have the group value 2, in the plain and in the climbable form alike. A closed
  // one has another value and is left alone.
  if (group(trapdoor, "trapdoor") != 2) return;
  // The two forms differ only in the end of their name. On "place", try:door_open becomes
  // try:door_ladder; on any other event the change goes the other way.
  const std::string_view from = event == "place" ? "open" : "ladder", to = event == "place" ? "ladder" : "open";
  std::string name = trapdoor.name.str();
  // A trapdoor already in the wanted form does not end in the old word, so repeated events change
  // nothing.
  if (!name.ends_with(from)) return;
  name.replace(name.size() - from.size(), from.size(), to);
  swap_node(above, {name});
}

void load_nodes_climb() {
  // Ladder and vine share these boxes. The ladder also collides with them, whereas the vine is not
  // walkable and needs no collision box.
  const Boxes at_wall(Boxes::wall_mounted, {});  // a sixteenth deep
  // The two hooks keep the trapdoor above in step with the ladder: after_place makes it climbable,
  // after_destruct takes that back.
  register_node("kyr_core:ladder",
      ItemDef{
          .description = S("Ladder"),
          .groups = {{"handy", 1}, {"axey", 1}, {"attached_node", 1}, {"deco_block", 1}, {"dig_by_piston", 1},
              {"ladder", 1}},
          .inventory_image = "default_ladder.png",
          .wield_image = "default_ladder.png",
          .sounds = kyr_sounds::node_sound_wood_defaults(),
          .placement_prediction = Text(""),
          .on_place = place_ladder,
          .draw = Draw::signlike,
          .tiles = {"default_ladder.png"},
          .byte_kind = ByteKind::wall_mounted,
          .light_passes = true,
          .sunlight_passes = true,
          .climbable = true,
          .ground_content = false,
          .node_box = at_wall,
          .selection_box = at_wall,
          .collision_box = at_wall,
          .after_destruct = after_removing,
          .after_place = after_placing,
          .fields = {_doc_items_longdesc(S("A ladder lets you climb straight up and down. It can only be placed on the "
                                           "sides of solid blocks.")),
              _kyr_hardness(0.4), _kyr_blast_resistance(0.4), on_rotate(rotate_ladder)},
      });

  // A vine is buildable_to, so another node can be put straight into its place; after_removing
  // then looks at that node before it touches the trapdoor. The palette is laid on an image of 16
  // by 2 pixels, 32 in all, one for each value that the five colour bits of the byte can take.
  register_node("kyr_core:vine",
      ItemDef{
          .description = S("Vines"),
          .groups = {{"handy", 1}, {"axey", 1}, {"shearsy", 1}, {"swordy", 1}, {"deco_block", 1}, {"dig_by_piston", 1},
              {"destroy_by_lava_flow", 1}, {"compostability", 50}, {"flammable", 2}, {"fire_encouragement", 15},
              {"fire_flammability", 100}, {"foliage_palette_wallmounted", 1}, {"ladder", 1}},
          .inventory_image = "kyr_core_vine.png",
          .wield_image = "kyr_core_vine.png",
          .palette = "[combine:16x2:0,0=kyr_core_palette_foliage.png",
          .color = "#48B518",
          .sounds = kyr_sounds::node_sound_leaves_defaults(),
          .placement_prediction = Text(""),
          .on_place = place_vine,
          .draw = Draw::signlike,
          .tiles = {"kyr_core_vine.png"},
          .byte_kind = ByteKind::color_wall_mounted,
          .light_passes = true,
          .sunlight_passes = true,
          .walkable = false,
          .climbable = true,
          .buildable_to = true,
          .node_box = at_wall,
          .selection_box = at_wall,
          .drop = nothing,
          .on_construct = take_biome_color,
          .after_destruct = after_removing,
          .after_place = after_placing,
          .on_dig = dig_vine,
          .fields = {_doc_items_longdesc(S("Vines can be climbed like a ladder. They hang on the sides of solid blocks "
                                           "that fill a whole cube, and slowly grow and spread by themselves.")),
              _kyr_hardness(0.2), _kyr_blast_resistance(0.2), _kyr_shears_drop(true), on_rotate({})},
      });
}

}  // namespace tarnwick::kyr_core
