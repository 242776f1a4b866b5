// ice_and_snow.cpp: ice that melts, frosted ice that ages within seconds, and snow that grows layer by layer.
#include "doc/doc.h"
#include "kyr_core/parts.h"
#include "kyr_util/kyr_util.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_core {
namespace {

// The common base of ice, packed ice and frosted ice. It leaves out the clear look and the pickaxe
// group, which the callers add where they want them.
ItemDef ice_def(Text description, Text texture, Text longdesc) {
  return {
      .description = description,
      .groups = {{"handy", 1}, {"slippery", 3}, {"ice", 1}},
      .sounds = kyr_sounds::node_sound_ice_defaults(),
      .tiles = {texture.c_str()},
      .drop = nothing,
      .fields = {_kyr_hardness(0.5), _kyr_blast_resistance(0.5), _doc_items_longdesc(longdesc)},
  };
}

// Light passes in either case. The setting, off unless turned on, affects just the way the block
// is drawn.
void make_clear(ItemDef& ice) {
  ice.light_passes = true;
  if (settings().flag("kyr_translucent_ice", false)) {
    ice.draw = Draw::glasslike;
    ice.alpha = Alpha::blend;
  }
}

void register_ice() {
  ItemDef ice = ice_def(S("Ice"), "default_ice.png",
      S("Ice is a slippery block of cold places. Near light sources with a light of 12 or more it melts. When it "
        "melts, or breaks on top of another block, water is left."));
  // These groups and the silk touch field are added before the copy for packed ice is taken, so
  // both blocks have them.
  ice.groups.add({"pickaxey", 1});
  ice.groups.add({"building_block", 1});
  ice.fields.add(_kyr_silk_touch_drop(true));
  // The copy has to be taken at this point: made after the next two lines, packed ice would let
  // light through and would call melt_ice when dug.
  ItemDef packed = ice;
  make_clear(ice);
  ice.after_dig = melt_ice;
  register_node("kyr_core:ice", ice);

  packed.description = S("Packed Ice");
  packed.tiles = {"kyr_core_ice_packed.png"};
  // `set` replaces the text that came along with the copy of ice.
  packed.fields.set(_doc_items_longdesc(S("Packed ice is a compressed form of ice. It is opaque and never melts.")));
  register_node("kyr_core:packed_ice", packed);
}

// The index is the age. The names must stay in this order, since ageing means moving to the next
// index.
constexpr Name frosted_ice[] = {
    "kyr_core:frosted_ice_0", "kyr_core:frosted_ice_1", "kyr_core:frosted_ice_2", "kyr_core:frosted_ice_3"};
// The last index of the array above. The loops below rely on it, so a further stage needs a new
// name and a higher number here.
constexpr int oldest_ice = 3;
constexpr double ageing_seconds = 1.5;

// Nothing for what has melted meanwhile.
void age_frosted_ice(Pos pos) {
  // The age is read from the node itself and not passed in, so the same function works for
  // neighbours of whatever age.
  const Name name = node_name(pos);
  for (int age = 0; age < oldest_ice; ++age)
    if (name == frosted_ice[age]) {
      swap_node(pos, {frosted_ice[age + 1]});
      return;
    }
  // pass_time collects its list before the middle node melts, and the middle node is in that list.
  // When the loop reaches it, it is water or gone, and this line makes the second call harmless.
  if (name != frosted_ice[oldest_ice]) return;
  if (kyr_worlds::pos_to_dimension(pos) == kyr_worlds::nether) remove_node(pos);
  else set_node(pos, {"kyr_core:water_source"});
  // Comes after the change, so that nodes which rested on the ice are checked against what is
  // there now.
  check_falling_around(pos);
}

// Light speeds it up where little ice is left. What melts takes a step of its neighbours with it.
bool pass_time(Pos pos, int age) {
  // The box is 3x3x3 around the position and includes the node itself, so a size below 4 means at
  // most two frosted neighbours.
  const std::vector<Pos> all = find_nodes(pos - Pos{1, 1, 1}, pos + Pos{1, 1, 1}, {"group:frosted_ice"});
  // The older the ice, the less light it takes: above 11 at age 0, above 8 at age 3. Unknown light
  // counts as 0 and is never enough. Failing that, a step has a chance of one in three, which at
  // 1.5 seconds a try makes about 4.5 seconds on average.
  if ((all.size() < 4 && light_at(pos).value_or(0) > 11 - age) || one_in(3)) {
    age_frosted_ice(pos);
    // `age` is what the node was before this step, so 3 means that it has just melted. Neighbours
    // of age 3 melt too, but the reaction stops there, because age_frosted_ice does not call back
    // into this function.
    if (age == oldest_ice)
      for (Pos other : all) age_frosted_ice(other);
  }
  // Looked up again after the change: true while frosted ice of some age is left, false once it
  // has melted and there is nothing more to time.
  return group(get_node(pos), "frosted_ice");
}

void register_frosted_ice() {
  for (int age = 0; age <= oldest_ice; ++age) {
    ItemDef def = ice_def(S("Frosted Ice"), cat("kyr_core_frosted_ice_", age, ".png"),
        S("Frosted ice is a short-lived solid block. It melts into a water source within a few seconds."));
    def.groups.add({"frosted_ice", 1});
    def.groups.add({"not_in_creative_inventory", 1});
    make_clear(def);
    def.ground_content = false;
    def.on_construct = [](Pos pos) { start_timer(pos, ageing_seconds); };
    // Each of the four nodes captures its own age, which is how pass_time learns it without
    // comparing names.
    def.on_timer = [age](Pos pos, double) { return pass_time(pos, age); };
    // Ages 1 to 3 get no help page of their own; their entries lead to the page of age 0.
    if (age > 0) {
      def.fields.remove("_doc_items_longdesc");
      def.fields.add(_doc_items_create_entry(false));
      doc::add_entry_alias("nodes", frosted_ice[0], "nodes", frosted_ice[age]);
    }
    register_node(frosted_ice[age], def);
  }
}

// The rating of the group top_snow is the number of layers, from 1 to this number. place_snow adds
// these ratings up.
constexpr int most_layers = 8;
// The first height has no number in its name: 1 gives kyr_core:snow, 3 gives kyr_core:snow_3.
Name snow_name(int layers) { return layers == 1 ? Name("kyr_core:snow") : Name(cat("kyr_core:snow_", layers)); }

void play_snow(Pos pos) { play_sound(kyr_sounds::node_sound_snow_defaults().place, {.pos = Vec(pos)}, true); }

// Snow lies on solid ground or raises the snow that lies there already. From eight layers on it is a full block; a
// ninth layer is given back, what goes beyond is lost.
Answer place_snow(int layers, ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  // The clicked node goes first: if its own right-click handler has an answer, no snow is placed.
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  // Snow layers are buildable_to, so clicking one makes that node the target and raises it. With a
  // node that cannot be replaced, the target is the place in front of the face.
  const Pos target = def_at(pointed.under).buildable_to ? pointed.under : pointed.above;
  if (const int present = group(get_node(target), "top_snow")) {
    const int sum = layers + present;
    // Renaming a copy keeps `stack` as it was, for the returns below that hand it back and for its
    // name, which is needed again at the end.
    ItemStack higher = stack;
    // One layer on 4 gives snow_5; one layer on 7 makes 8 and so becomes the snow block, not
    // snow_8.
    higher.rename(sum < most_layers ? snow_name(sum) : Name("kyr_core:snowblock"));
    Placed placed = place_item(higher, placer, pointed, {});
    if (!placed.pos) return stack;
    play_snow(pointed.under);
    if (sum == most_layers + 1) return stack;
    // What is left of the copy still bears the name of the higher snow. Without this line a player
    // who put one layer on another would hold two-layer snow afterwards.
    placed.stack.rename(stack.name);
    return placed.stack;
  }
  // Fresh snow needs a rating of exactly 1 in the group solid beneath it; otherwise the stack
  // comes back unchanged.
  if (group(get_node(target.below()), "solid") != 1) return stack;
  play_snow(target.below());
  return place_node(stack, placer, pointed, {}).stack;
}

// The base of the layers and the full block. The one number is used for hardness and blast
// resistance alike.
ItemDef snow_def(double hardness, Drop drop) {
  return {
      .groups = {{"shovely", 2}, {"snow_cover", 1}},
      .sounds = kyr_sounds::node_sound_snow_defaults(),
      .tiles = {"default_snow.png"},
      .drop = drop,
      .on_construct = on_snow_construct,
      .after_destruct = after_snow_destruct,
      .fields = {_kyr_hardness(hardness), _kyr_blast_resistance(hardness), _doc_items_hidden(false)},
  };
}

void register_top_snow() {
  for (int layers = 1; layers <= most_layers; ++layers) {
    // One snowball more than there are layers: 2 for the lowest, 9 for the highest.
    ItemDef def = snow_def(0.1, cat("kyr_throwing:snowball ", layers + 1));
    for (const Group group : {Group{"attached_node", 1}, {"deco_block", 1}, {"dig_by_piston", 1}, {"top_snow", layers}})
      def.groups.add(group);
    def.wield_scale = Vec{1, 1, layers};
    def.placement_prediction = Text("");
    def.on_place = [layers](ItemStack& stack, Object placer, const Pointed& pointed) {
      return place_snow(layers, stack, placer, pointed);
    };
    // The box starts at the floor of the node and gains an eighth per layer: one layer ends at
    // -0.375, four end at 0. Eight would fill the node, so that height keeps the default shape.
    if (layers < most_layers) {
      def.draw = Draw::boxes;
      def.node_box = {{-0.5, -0.5, -0.5, 0.5, -0.5 + layers / 8.0, 0.5}};
    }
    def.light_passes = def.sunlight_passes = true;
    def.walkable = layers > 1;
    def.buildable_to = def.floodable = true;
    // The ground beneath may be in its snowed form, which has to be undone when a flood takes the
    // snow away.
    def.on_flood = [](Pos pos, const Node&, const Node&) {
      clear_snow_dirt(pos.below(), get_node(pos.below()));
      return false;
    };
    // Gives back as many single layers as lay there: three layers yield 3 of kyr_core:snow, not
    // one snow_3.
    def.fields.add(_kyr_silk_touch_drop({cat("kyr_core:snow ", layers)}));
    // Description and help belong to the lowest height; the entries of the others are aliases that
    // lead to it.
    if (layers == 1) {
      def.description = S("Top Snow");
      def.fields.add(_tt_help(S("Stackable")));
      def.fields.add(_doc_items_longdesc(S(
          "Top snow is a layer of snow. It melts near light sources other than the "
          "sun with a light of 12 or more, and none falls there. It comes in 8 heights; from the second on "
          "you can walk on it. It drops 2 to 9 snowballs, more the higher it lies.")));
      def.fields.add(_doc_items_usagehelp(
          S("Top snow can only be placed on full solid blocks, and on other top snow, which it raises.")));
    } else {
      def.fields.add(_doc_items_create_entry(false));
      doc::add_entry_alias("nodes", snow_name(1), "nodes", snow_name(layers));
    }
    register_node(snow_name(layers), def);
  }
}

// Unlike the layers it is not in top_snow, so place_snow treats it as ordinary ground and never
// tries to raise it.
void register_snow_block() {
  ItemDef def = snow_def(0.2, "kyr_throwing:snowball 4");
  def.description = S("Snow");
  def.groups.add({"building_block", 1});
  def.fields.add(_kyr_silk_touch_drop(true));
  def.fields.add(
      _doc_items_longdesc(S("This is a full block of snow. Snow of this thickness is found in very cold areas.")));
  register_node("kyr_core:snowblock", def);
}

}  // namespace

void load_ice_and_snow() {
  register_ice();
  register_frosted_ice();
  register_top_snow();
  register_snow_block();
}

}  // namespace tarnwick::kyr_core
