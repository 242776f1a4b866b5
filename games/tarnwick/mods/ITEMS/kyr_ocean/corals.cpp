// corals.cpp: five species, alive while they touch a water source. What dies stays dead.
#include "doc/doc.h"
#include "kyr_ocean/kyr_ocean.h"

namespace tarnwick::kyr_ocean {
namespace {

struct Species {
  const char *id, *name;
};
constexpr Species all_species[] = {{"tube", "Tube Coral"}, {"brain", "Brain Coral"}, {"bubble", "Bubble Coral"},
    {"fire", "Fire Coral"}, {"horn", "Horn Coral"}};
// The values index kinds, so both lists must keep the same order. A new kind needs a row at the
// same place.
enum Kind { block, plant, fan };
struct KindRow {
  const char *suffix, *words;
  Name group;
  int byte;
};
constexpr KindRow kinds[] = {{"_coral_block", " Block", "coral_block", 0}, {"_coral", "", "coral_plant", 1},
    {"_coral_fan", " Fan", "coral_fan", 4}};
// These values are stored as group ratings. Both differ from zero, so a bare test of the group
// finds coral in either state, and a comparison tells the living from the dead.
constexpr int alive = 1, dead = 2;
constexpr Name water = "kyr_core:water_source";

std::string name_of(const Species& species, Kind kind, int state) {
  return cat("kyr_ocean:", state == dead ? "dead_" : "", species.id, kinds[kind].suffix);
}
Text image_of(const Species& species, Kind kind, int state) {
  return cat("kyr_ocean_", state == dead ? "dead_" : "", species.id, kinds[kind].suffix, ".png");
}

// Compares ratings, not names. The ground must be a bare coral block, since planted nodes lack the
// coral_block group, and its state and species must be those of the stack. Living tube coral has
// coral 1 and species 1: it fits a tube block with coral_block 1, but not the dead one with 2, nor
// a brain block of species 2.
bool fits(const ItemStack& stack, const Node& ground) {
  return group(ground, "coral_block") && group(stack.name, "coral") == group(ground, "coral_block") &&
         group(stack.name, "coral_species") == group(ground, "coral_species");
}

// The node under the plant is itself replaced, so the place to check and to set is pointed.under,
// not pointed.above. A right-click action of that node comes first and ends the call when it
// answers. Each refusal returns the stack as it was.
Answer place(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node || !placer) return stack;
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  // Only a click on the top face passes: from a side, above.y equals under.y, and from below it is
  // less.
  if (pointed.above.y <= pointed.under.y || !fits(stack, get_node(pointed.under)) ||
      kyr_util::refuse_protected(stack, placer, pointed))
    return stack;
  const ItemDef& def = stack.def();
  const int byte = def.place_byte.given() ? int(def.place_byte) : 1;
  // Adding 8 gives a second form of the same shape, picked at random: a plant gets 1 or 9, a fan 4
  // or 12. A byte of 8 or more is kept as given.
  set_node(pointed.under, {stack.name, byte < 8 && one_in(2) ? byte + 8 : byte});
  if (const Sound& sound = def.sounds.place; !sound.name.empty())
    play_sound({sound.name, 0.5}, {.pos = Vec(pointed.under)}, true);
  if (!is_creative(placer.name())) stack.take();
  return stack;
}

// The drop of a living coral is its dead form, so the same entry serves digging and dying.
// Changing the drop in definition therefore changes what the coral turns into. The byte is carried
// over, so a plant keeps its form when it dies.
void die(Pos pos, const Node& node) {
  const ItemDef* def = find_item(node.name);
  if (def && def->drop.kind == Drop::item) set_node(pos, {Name(def->drop.item_text.str()), node.byte});
}

// Looks only at the node above, and only a water source counts; flowing water doesn't keep the
// plant alive. Since the node draws plant and block together, the block below is dead from then on
// too.
void let_plants_die(Pos pos, const Node& node) {
  if (group(node, "coral") == alive && node_name(pos.above()) != water) die(pos, node);
}
// One source at any of the six faces is enough to live. Blocks with a plant on them aren't handled
// here, as they carry the group of the plant and not coral_block.
void let_blocks_die(Pos pos, const Node& node) {
  if (group(node, "coral") != alive) return;
  for (const Pos side : {Pos{0, 1, 0}, Pos{-1, 0, 0}, Pos{1, 0, 0}, Pos{0, 0, -1}, Pos{0, 0, 1}, Pos{0, -1, 0}})
    if (node_name(pos + side) == water) return;
  die(pos, node);
}

Fields help(Kind kind, int state) {
  const Text needs = S("Needs water to live"), grows = S("Grows on coral block of same species");
  if (state == dead) {
    if (kind == block) return {_doc_items_create_entry(false)};
    return {_doc_items_create_entry(false), _tt_help(grows)};
  }
  if (kind == block)
    return {_doc_items_longdesc(S("Coral blocks live in the oceans and need a water source next to them to survive. "
                                  "Without water, they die off.")),
        _tt_help(needs)};
  return {
      _doc_items_longdesc(
          kind == plant
              ? S("Corals grow on top of coral blocks and need to be inside a water source to survive. "
                  "Without water, it will die off, as well as the coral block below.")
              : S("Corals fans grow on top of coral blocks and need to be inside a water source to "
                  "survive. Without water, it will die off, as well as the coral block below.")),
      _tt_help(cat(grows, "\n", needs))};
}

// Builds all three kinds in both states. The state becomes the rating of two groups, coral and the
// group of the kind, which fits and the two death actions read. Rating is the number of the
// species and must be the same for its blocks, plants and fans, or nothing could be planted.
ItemDef definition(const Species& species, int rating, Kind kind, int state) {
  const KindRow& row = kinds[kind];
  const Text image = image_of(species, kind, state);
  ItemDef def{
      .description = S(cat(state == dead ? "Dead " : "", species.name, row.words).c_str()),
      .groups = {{"coral", state}, {row.group, state}, {"coral_species", rating}},
      .fields = help(kind, state),
  };
  if (state == alive) def.drop = name_of(species, kind, dead);
  if (state == alive || kind == fan) def.fields.set(_kyr_silk_touch_drop(true));
  def.fields.set(_kyr_hardness(kind == block ? 1.5 : 0));
  def.fields.set(_kyr_blast_resistance(kind == block ? 6 : 0));
  // Blocks are complete here. What follows is for plants and fans, which are dug at once and draw
  // a block of their own species and state beneath them.
  if (kind == block) {
    def.groups.set("pickaxey", 1);
    def.groups.set("building_block", 1);
    def.tiles = {Tile(image.str())};
    def.sounds = kyr_sounds::node_sound_dirt_defaults();
    return def;
  }
  def.groups.set("dig_immediate", 3);
  def.groups.set("deco_block", 1);
  def.inventory_image = image;
  def.draw = Draw::rooted_plant;
  def.tiles = {Tile(image_of(species, block, state).str())};
  def.special_tiles = {Tile(image.str())};
  def.byte_kind = ByteKind::mesh_option;
  def.place_byte = row.byte;
  def.light_passes = true;
  def.selection_box = {{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5}, {-0.5, 0.5, -0.5, 0.5, 1.0, 0.5}};
  def.sounds = coral_plant_sounds();
  def.placement_prediction = Text("");
  def.on_place = place;
  def.fields.set(why_in_vain(why_not_planted));
  // Digging removes the whole node, so the block is put back afterwards. Its name is worked out
  // now and kept by value, because the callback outlives the arguments of this call. If coral
  // already stands at the position, it is left alone.
  def.after_dig = [below = Name(name_of(species, block, state))](Pos pos) {
    if (!group(get_node(pos), "coral")) set_node(pos, {below});
  };
  return def;
}

}  // namespace

void load_corals() {
  // Counting starts before the first registration, so tube is 1 and horn is 5, and no species
  // shares the 0 of a node without the group.
  int rating = 0;
  for (const Species& species : all_species) {
    ++rating;
    for (const Kind kind : {block, plant, fan})
      for (const int state : {alive, dead}) {
        register_node(name_of(species, kind, state), definition(species, rating, kind, state));
        doc::add_entry_alias("nodes", name_of(species, kind, alive), "nodes", name_of(species, kind, state));
      }
  }
  // Plants and blocks need separate actions because they ask for water in different places: above
  // for these, at any face for blocks.
  register_periodic({
      .label = "Coral plant / coral fan death",
      .nodes = {"group:coral_plant", "group:coral_fan"},
      .interval = 17,
      .chance = 5.0,
      .catch_up = false,
      .action = let_plants_die,
  });
  register_periodic({
      .label = "Coral block death",
      .nodes = {"group:coral_block"},
      .interval = 17,
      .chance = 5.0,
      .catch_up = false,
      .action = let_blocks_die,
  });
}

}  // namespace tarnwick::kyr_ocean
