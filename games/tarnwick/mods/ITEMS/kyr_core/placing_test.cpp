/*
 * Plays through placing, leaf decay and melting ice in a small test world. Each test makes its own
 * Meadow, sets nodes around meadow.at, lets the player anna place or dig where that matters, and
 * then compares node names, metadata or the stack in her hand. Rows within a test share that one
 * world, so the steps put back or overwrite what earlier ones left.
 */
#include "testing/meadow.h"
#include "kyr_init/kyr_vars.h"

namespace tarnwick::kyr_core {
namespace {

// Grounds with one odd trait each: a slab that fills just the lower half, a sand whose group value
// is 2 and not 1, and a chest that records a right click. The leading colon permits a name outside
// the loading module's prefix.
void define() {
  register_node(":try:slab", ItemDef{.node_box = {{-0.5, -0.5, -0.5, 0.5, 0, 0.5}}});
  register_node(":try:coarse_sand", ItemDef{.groups = {{"sand", 2}}});
  register_node(":try:chest", ItemDef{.on_rightclick = [](Pos pos) { meta(pos).set("opened", 1); }});
}

const Test grounds{
    "snow, plants and ladders stand on their ground only; what has a use of its own is used instead", [] {
      Meadow meadow(define);
      const Pos ground = meadow.at.below(), at = meadow.at;
      struct Row {
        Name item, ground;
        bool stands;
        // Counted from the place of the plant. The default height of 5 means that no water is set;
        // a row that wants some must stay below it.
        Pos water{0, 5, 0};
        Name wet = "kyr_core:water_source";
      };
      // The rows with reeds fix the reach of water: diagonal to the ground is enough, two nodes
      // off isn't, and frosted ice beside the reeds themselves counts as water.
      for (const Row& row : {Row{"kyr_core:snow", "kyr_core:stone", true}, Row{"kyr_core:snow", "try:slab", false},
               Row{"kyr_core:snow", "kyr_mud:mud", false}, Row{"kyr_core:snow", "try:chest", false},
               Row{"kyr_core:sapling", "try:chest", false}, Row{"kyr_core:sapling", "kyr_mud:mud", true},
               Row{"kyr_core:cactus", "kyr_core:redsand", true}, Row{"kyr_core:cactus", "try:coarse_sand", false},
               Row{"kyr_core:cactus", "kyr_core:dirt", false}, Row{"kyr_core:reeds", "kyr_core:dirt", false},
               Row{"kyr_core:reeds", "kyr_core:dirt", true, {1, -1, 1}},
               Row{"kyr_core:reeds", "kyr_core:dirt", false, {2, -1, 0}},
               Row{"kyr_core:reeds", "kyr_core:dirt", true, {-1, 0, 0}, "kyr_core:frosted_ice_0"}}) {
        set_node(ground, {row.ground});
        const Pos wet = at + row.water;
        // Kept so that the water can be taken back after the row and doesn't help the next one.
        const Node before = get_node(wet);
        if (row.water.y < 5) set_node(wet, {row.wet});
        // Two items in hand show the cost: one is left after a success, both after a refusal.
        meadow.anna.holds({row.item, 2}).aim(ground, {0, 1, 0}).place();
        // Added to both sides of the comparison so that a failure names its row.
        const std::string which = cat(row.item, " on ", row.ground, " ", row.water, ": ");
        SAME(values(which, node_name(at)), values(which, row.stands ? row.item : Name("air")));
        SAME(values(which, meadow.anna.player().wielded().count), values(which, row.stands ? 1 : 2));
        // The chest is set anew for each row, so the mark comes from this click.
        if (row.ground == "try:chest") SAME(meta(ground).whole("opened"), 1);
        remove_node(at);
        if (row.water.y < 5) set_node(wet, before);
      }
      set_node(ground, {"kyr_core:sand"});
      set_node(at, {"kyr_core:water_source"});
      meadow.anna.holds("kyr_core:reeds").aim(ground, {0, 1, 0}).place();
      // The sand below and the water don't help: reeds must not take the place of the water
      // itself.
      CHECK(group(get_node(at), "water"));
    }};

const Test last_layer{
    "the last layer in the hand is used up on other snow", [] {
      Meadow meadow;
      set_node(meadow.at, {"kyr_core:snow"});
      meadow.anna.holds("kyr_core:snow").aim(meadow.at, {0, 1, 0}).place();
      SAME(node_name(meadow.at), "kyr_core:snow_2");
      CHECK(meadow.anna.player().wielded().empty());
      // Seven layers and an item of three are more than a node holds, so a full block results. It
      // costs one item of the five, and the aim from before still applies.
      set_node(meadow.at, {"kyr_core:snow_7"});
      meadow.anna.holds({"kyr_core:snow_3", 5}).place();
      SAME(cat(node_name(meadow.at), " ", meadow.anna.player().wielded().to_text()),
          "kyr_core:snowblock kyr_core:snow_3 4");
    }};

const Test reach{
    "only trunks that go make leaves fall, and only leaves within six nodes", [] {
      Meadow meadow;
      // near is at distance 6 on all three axes, the furthest corner still held; far is one step
      // too far on a single axis.
      const Pos at = meadow.at, near = at + Pos{6, 6, -6}, far = at + Pos{7, 0, 0};
      const auto left = [&](Name trunk, Name other) {
        // Set again in every call, because an earlier one may have turned them into orphans. They
        // carry no player mark, as nobody placed them.
        for (Pos leaf : {near, far}) set_node(leaf, {"kyr_core:leaves"});
        set_node(at, {trunk});
        set_node(at.above(), {other});
        remove_node(at);
        const auto falls = [](Pos leaf) { return group(get_node(leaf), "orphan_leaves") ? "falls " : "stays "; };
        return cat(falls(near), falls(far));
      };
      SAME(left("kyr_core:stripped_oak", "air"), "stays stays ");
      SAME(left("kyr_core:tree", "kyr_core:stripped_birch"), "stays stays ");
      // The bark block above is no trunk, so near falls; far stays because it lies outside the
      // search.
      SAME(left("kyr_core:tree", "kyr_core:tree_bark"), "falls stays ");
      meadow.anna.holds("kyr_tools:shears").go(near + Pos{1, 0, 1}).aim(near).dig_now();
      // near is an orphan by now, yet the shears must yield one block of living leaves. An orphan
      // item would add 10 to the sum.
      SAME(meadow.lying("kyr_core:leaves") + meadow.lying("kyr_core:leaves_orphan") * 10, 1);
    }};

const Test frost{
    "frosted ice takes its neighbours along when it melts, and leaves nothing in the Nether", [] {
      Meadow meadow;
      const Pos at = meadow.at;
      // The neighbours start at stage 0, so any change in them within this time comes from the
      // melting centre.
      for (const Pos d : {Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}}) set_node(at + d, {"kyr_core:frosted_ice_0"});
      set_node(at, {"kyr_core:frosted_ice_3"});
      while (node_name(at) == "kyr_core:frosted_ice_3") meadow.wait(0.1, 0.1);
      SAME(node_name(at), "kyr_core:water_source");
      for (const Pos d : {Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}})
        CHECK(node_name(at + d) != "kyr_core:frosted_ice_0");

      // No player is there, so the place has to be loaded and kept active for the ice to age.
      const Pos nether{0, kyr_vars::vars().mg_nether_min + 20, 0};
      force_node(nether);
      keep_active(nether);
      set_node(nether, {"kyr_core:frosted_ice_3"});
      meadow.wait(60);
      SAME(node_name(nether), "air");
    }};

}  // namespace
}  // namespace tarnwick::kyr_core
