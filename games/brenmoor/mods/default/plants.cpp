// plants.cpp: cactus, papyrus and what grows on the ground.
#include "default/parts.h"

namespace brenmoor::default_ {
namespace {

constexpr int seedling_light = 13;
// Wait before another try when the ground is unknown or the light is below seedling_light.
constexpr double seedling_retry_seconds = 300;

// Each stage is a node; the first one is the item of all.
struct Grass {
  Name name;
  const char* description;
  int stages;
  Group groups[7];
  // The stage whose picture the item shows, then the upper edge of the selection box for the first
  // stage and for the others, in sixteenths. The box starts at -8, so a first_top of -5 makes it 3
  // sixteenths high.
  int pictured_stage, first_top, top;
  double large_scale;
};
constexpr Grass grasses[] = {
    {"grass", "Grass", 5,
        {{"snappy", 3}, {"flora", 1}, {"attached_node", 1}, {"grass", 1}, {"normal_grass", 1}, {"flammable", 1}}, 3, -5,
        -3, 1},
    {"dry_grass", "Savanna Grass", 5,
        {{"snappy", 3}, {"flammable", 3}, {"flora", 1}, {"attached_node", 1}, {"grass", 1}, {"dry_grass", 1}}, 3, -3,
        -1, 1},
    {"fern", "Fern", 3,
        {{"snappy", 3}, {"flammable", 3}, {"flora", 1}, {"grass", 1}, {"fern", 1}, {"attached_node", 1}}, 1, -4, -4, 2},
    {"marram_grass", "Marram Grass", 3,
        {{"snappy", 3}, {"flammable", 3}, {"flora", 1}, {"grass", 1}, {"marram_grass", 1}, {"attached_node", 1}}, 1, -4,
        -4, 1},
};

// Registers one node per stage, such as default:fern_1 to default:fern_3. Players carry the first
// one; placing it picks a stage at random, and the others drop it again when dug.
void register_grass(const Grass& grass) {
  // Holds its own copy of the name, because on_place keeps this lambda after register_grass has
  // returned.
  const auto stage_name = [name = cat("default:", grass.name, "_")](int stage) { return Name(cat(name, stage)); };
  const auto image = [&](int stage) { return cat("default_", grass.name, "_", stage, ".png"); };
  for (int stage = 1; stage <= grass.stages; ++stage) {
    ItemDef def = plant(S(grass.description), image(stage), upright(6, -8, stage == 1 ? grass.first_top : grass.top));
    def.groups = groups_in(grass.groups);
    def.waving = 1;
    def.buildable_to = true;
    if (stage == 1) {
      def.inventory_image = def.wield_image = image(grass.pictured_stage);
      def.on_place =
          [stage_name, stages = grass.stages](ItemStack& stack, Object placer, const Pointed& pointed) -> Answer {
        // A node that can be built over is replaced itself; otherwise the grass goes to the node
        // above the one clicked.
        const Name there = node_name(def_at(pointed.under).buildable_to ? pointed.under : pointed.above);
        for (int stage = 1; stage <= stages; ++stage)
          if (there == stage_name(stage)) return stack;  // another height isn't worth the grass
        // Places a separate item of the drawn stage. One that comes back empty was placed, and
        // then one is taken from the player's stack; if placing failed, the stack keeps its count.
        if (place_item(stage_name(random_int(1, stages)), placer, pointed, {}).stack.empty()) stack.take();
        return stack;
      };
    } else {
      def.groups.add({"not_in_creative_inventory", 1});
      // Every length gives back the first stage, so planting and digging neither gains nor loses
      // grass.
      def.drop = stage_name(1);
      def.visual_scale = grass.large_scale;
    }
    register_node(stage_name(stage), def);
  }
}

// Runs when the seedling's timer ends, with three results: wrong ground removes the seedling,
// missing light or unknown ground starts the timer again, and sand with light of at least 13 lets
// the cactus grow.
void grow_seedling(Pos pos) {
  const auto ground = find_node(pos.below());
  // Ground that can't be read is no proof of wrong ground, so the seedling waits instead of dying.
  if (!ground) return start_timer(pos, seedling_retry_seconds);
  if (!group(*ground, "sand")) {
    remove_node(pos);
    return;
  }
  // Unknown light counts as darkness.
  if (light_at(pos).value_or(0) < seedling_light) return start_timer(pos, seedling_retry_seconds);
  log_action("A large cactus seedling grows into a largecactus at ", pos);
  grow_large_cactus(pos);
}

void load_cacti() {
  register_node("default:cactus",
      ItemDef{
          .description = S("Cactus"),
          .groups = {{"choppy", 3}},
          .sounds = node_sound_wood_defaults(),
          .on_place = rotate_node,
          .tiles = {"default_cactus_top.png", "default_cactus_top.png", "default_cactus_side.png"},
          .byte_kind = ByteKind::facing,
      });
  ItemDef seedling = plant(S("Large Cactus Seedling"), "default_large_cactus_seedling.png", upright(5, -8, 8));
  // As an attached node the seedling drops off when the node that carries it is gone.
  seedling.groups = {{"choppy", 3}, {"dig_immediate", 3}, {"attached_node", 1}};
  seedling.sounds = node_sound_wood_defaults();
  // As long as single cacti need on average to grow as many nodes: seedlings are no faster way to them.
  seedling.on_construct = [](Pos pos) { start_timer(pos, random_int(1859, 3719)); };
  seedling.on_timer = grow_seedling;
  seedling.on_place = [](ItemStack& stack, Object placer, const Pointed& pointed) -> Answer {
    return sapling_on_place(stack, placer, pointed, "default:large_cactus_seedling", {-2, -1, -2}, {2, 5, 2}, 4);
  };
  register_node("default:large_cactus_seedling", seedling);
}

}  // namespace

// Definition of a node that can't be seen, touched, pointed at or dug and that leaves nothing
// behind. The overlay on its image lets it be told apart in an inventory.
ItemDef unseen_node(const std::string& image) {
  const Text shown = image + "^default_invisible_node_overlay.png";
  return {
      .groups = {{"not_in_creative_inventory", 1}},
      .inventory_image = shown,
      .wield_image = shown,
      .draw = Draw::airlike,
      .light_passes = true,
      .sunlight_passes = true,
      .walkable = false,
      .pointable = false,
      .diggable = false,
      .drop = nothing,
  };
}

// The common base of the small plants: one image serves as item, in the hand and in the world. It
// sets no groups, so each caller must add those that make the plant diggable. The selection box is
// for pointing alone; players walk through.
ItemDef plant(Text description, Text image, const Box& selection) {
  return {
      .description = description,
      .inventory_image = image,
      .wield_image = image,
      .sounds = node_sound_leaves_defaults(),
      .draw = Draw::plant,
      .tiles = {Tile(image)},
      .light_passes = true,
      .sunlight_passes = true,
      .walkable = false,
      .selection_box = {selection},
  };
}

void load_plants() {
  load_cacti();

  ItemDef papyrus = plant(S("Papyrus"), "default_papyrus.png", upright(6, -8, 8));
  papyrus.groups = {{"snappy", 3}, {"flammable", 2}};
  papyrus.after_dig = [](Pos pos, const Node& node, const OldMeta&, Object digger) { dig_up(pos, node, digger); };
  register_node("default:papyrus", papyrus);

  ItemDef shrub = plant(S("Dry Shrub"), "default_dry_shrub.png", upright(6, -8, 4));
  shrub.groups = {{"snappy", 3}, {"flammable", 3}, {"attached_node", 1}};
  shrub.waving = 1;
  shrub.byte_kind = ByteKind::mesh_option;
  // The byte selects the shape in which the plant is drawn; a shrub that is placed gets this one.
  shrub.place_byte = 4;
  shrub.buildable_to = true;
  register_node("default:dry_shrub", shrub);

  ItemDef jungle_grass = plant(S("Jungle Grass"), "default_junglegrass.png", upright(6, -8, 8));
  jungle_grass.groups = {
      {"snappy", 3}, {"flora", 1}, {"attached_node", 1}, {"grass", 1}, {"junglegrass", 1}, {"flammable", 1}};
  // Enlarges the drawing and leaves the selection box at 12 by 16 sixteenths.
  jungle_grass.visual_scale = 1.69;
  jungle_grass.waving = 1;
  jungle_grass.buildable_to = true;
  register_node("default:junglegrass", jungle_grass);

  // The four rows make 5 + 5 + 3 + 3 = 16 nodes.
  for (const Grass& grass : grasses) register_grass(grass);
}

}  // namespace brenmoor::default_
