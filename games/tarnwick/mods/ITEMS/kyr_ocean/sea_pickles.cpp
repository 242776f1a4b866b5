// sea_pickles.cpp: they glow under water, on dead brain coral, the more of them the brighter.
#include "doc/doc.h"
#include "kyr_ocean/kyr_ocean.h"

namespace tarnwick::kyr_ocean {
namespace {

// lit and unlit double as the rating of the group "sea_pickle", and the code below tests that
// group for truth, so neither of them may become 0.
constexpr int sizes = 4, lit = 1, unlit = 2;
constexpr Name ground = "kyr_ocean:dead_brain_coral_block", item = "kyr_ocean:sea_pickle_1_dead_brain_coral_block";
constexpr const char* ground_image = "kyr_ocean_dead_brain_coral_block.png";
// These fields link the eight nodes: a lit one names its unlit twin in _off, an unlit one its lit
// twin in _on, and _next names the same state one size up.
constexpr Field<Name> _kyr_sea_pickle_off{"_kyr_sea_pickle_off"}, _kyr_sea_pickle_on{"_kyr_sea_pickle_on"},
    _kyr_sea_pickle_next{"_kyr_sea_pickle_next"};

// name_of(2, unlit) gives "kyr_ocean:sea_pickle_2_off_dead_brain_coral_block". For size 1 and lit
// the result has to equal item, which the drops and the help aliases refer to.
std::string name_of(int size, int state) {
  return cat("kyr_ocean:sea_pickle_", size, state == unlit ? "_off" : "", "_dead_brain_coral_block");
}

Answer place(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node || !placer) return stack;
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  if (kyr_util::refuse_protected(stack, placer, pointed)) return stack;
  const Node node = get_node(pointed.under);
  if (node.name == ground) {
    // The pickle and its coral are one node, so it replaces the ground and leaves the water above
    // where it is. That water decides the first state.
    set_node(pointed.under, {name_of(1, group(get_node(pointed.above), "water") ? lit : unlit), node.byte});
  } else if (const Name* next = group(node, "sea_pickle") ? item_def(node).fields[_kyr_sea_pickle_next] : nullptr) {
    set_node(pointed.under, {*next, node.byte});
  } else {
    return stack;
  }
  if (!is_creative(placer.name())) stack.take();
  return stack;
}

void follow_water(Pos pos, const Node& node) {
  const bool water = group(get_node(pos.above()), "water");
  // A node that is already in the right state lacks the field asked for here, so other is null and
  // the node is not set again.
  const Name* other = item_def(node).fields[water ? _kyr_sea_pickle_on : _kyr_sea_pickle_off];
  if (other) set_node(pos, {*other, node.byte});
}

ItemDef definition(int size, int state) {
  const std::string image = cat("kyr_ocean_sea_pickle_", size, state == lit ? "_anim.png" : "_off.png");
  // An inventory image stands still, so a single frame is cut from the animated strip and laid
  // over the coral.
  const Text overlaid =
      state == lit ? cat(ground_image, "^(", image, "^[verticalframe:2:1)") : cat(ground_image, "^", image);
  const Text shown = size == 1 && state == lit ? Text("kyr_ocean_sea_pickle_item.png") : overlaid;
  // Light grows by 3 with the size and is capped: 6, 9, 12, then 14 in place of 15. The upper
  // selection box grows by an eighth of a node, its top going from 0.75 at size 1 to 1.125 at size
  // 4.
  ItemDef def{
      .groups = {{"dig_immediate", 3}, {"deco_block", 1}, {"sea_pickle", state}},
      .inventory_image = shown,
      .wield_image = shown,
      .sounds = coral_plant_sounds(),
      .placement_prediction = Text(""),
      .draw = Draw::rooted_plant,
      .tiles = {ground_image},
      .special_tiles = {state == lit ? Tile(image, 16, 16, 1.7) : Tile(image)},
      .light_passes = true,
      .light_source = state == lit ? std::min(14, 6 + 3 * (size - 1)) : 0,
      .selection_box = {{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5},
          {-0.15, 0.5, -0.15, 0.15, 0.5 + 2 / 16.0 + size * 2 / 16.0, 0.15}},
      .drop = cat(item, " ", size),
      .after_dig =
          [](Pos pos) {
            // Digging takes coral and pickle together, so the bare coral is put back, unless a sea
            // pickle stands there again.
            if (!group(get_node(pos), "sea_pickle")) set_node(pos, {ground});
          },
      .fields = {_kyr_hardness(0), _kyr_blast_resistance(0)},
  };
  if (state == lit) def.groups.set("compostability", 65);
  if (size > 1 || state == unlit) def.groups.set("not_in_creative_inventory", 1);
  def.fields.set(state == lit ? _kyr_sea_pickle_off(name_of(size, unlit)) : _kyr_sea_pickle_on(name_of(size, lit)));
  if (size < sizes) def.fields.set(_kyr_sea_pickle_next(name_of(size + 1, state)));
  // Size 1 in its lit state is the item that players hold, so it alone gets the placing code and
  // the help texts.
  if (size == 1 && state == lit) {
    def.description = S("Sea Pickle");
    def.on_place = place;
    def.fields.set(why_in_vain(why_not_planted));
    def.fields.set(_tt_help(
        cat(S("Glows in the water"), "\n", S("4 possible sizes"), "\n", S("Grows on dead brain coral block"))));
    def.fields.set(_doc_items_longdesc(S(
        "Sea pickles grow on dead brain coral blocks and provide light when "
        "underwater. They come in 4 sizes that vary in brightness.")));
    def.fields.set(_doc_items_usagehelp(S(
        "It can only be placed on top of dead brain coral blocks. Placing a sea "
        "pickle on another sea pickle will make it grow and brighter.")));
  } else if (state == lit) {
    def.fields.set(_doc_items_create_entry(false));
  }
  return def;
}

}  // namespace

void load_sea_pickles() {
  for (int size = 1; size <= sizes; ++size)
    for (const int state : {lit, unlit}) {
      register_node(name_of(size, state), definition(size, state));
      // The other seven nodes share the help entry of the item.
      if (size > 1 || state == unlit) doc::add_entry_alias("nodes", item, "nodes", name_of(size, state));
    }
  // Nothing here reacts at once when the water above comes or goes. This periodic action catches
  // up with it, so a pickle may show the old state for a while.
  register_periodic({
      .label = "Sea pickle update",
      .nodes = {"group:sea_pickle"},
      .interval = 17,
      .chance = 5.0,
      .catch_up = false,
      .action = follow_water,
  });
}

}  // namespace tarnwick::kyr_ocean
