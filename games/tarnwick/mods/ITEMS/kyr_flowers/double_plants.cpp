// double_plants.cpp: plants of two nodes, one upon the other. Where one half goes, the other one goes with it.
#include "doc/doc.h"
#include "kyr_flowers/parts.h"

namespace tarnwick::kyr_flowers {
namespace {

struct DoublePlant {
  Name name;
  const char *desc, *longdesc;
  const char *bottom, *top, *item;  // images, without what all their names have in common
  // In sixteenths of a node. The radius goes out from the middle to each side; top_height is
  // measured from the centre of the upper node, not from its floor.
  int radius, top_height;
  const char* sheared = nullptr;  // grasses only: what shears make of each half
  // Whatever has no sheared item counts as a flower, which decides groups, drops, colouring and
  // bone meal in half_of.
  bool is_flower() const { return !sheared; }
};
constexpr Name sunflower = "kyr_flowers:sunflower";
constexpr DoublePlant plants[] = {
    {"kyr_flowers:peony", "Peony",
        "A peony is a large plant which occupies two blocks. It is mainly used in dye production.", "paeonia_bottom",
        "paeonia_top", "paeonia_top", 5, 6},
    {"kyr_flowers:rose_bush", "Rose Bush",
        "A rose bush is a large plant which occupies two blocks. It is safe to touch it. Rose bushes are mainly used "
        "in dye production.",
        "rose_bottom", "rose_top", "rose_top", 5, 1},
    {"kyr_flowers:lilac", "Lilac",
        "A lilac is a large plant which occupies two blocks. It is mainly used in dye production.", "syringa_bottom",
        "syringa_top", "syringa_top", 5, 6},
    {sunflower, "Sunflower",
        "A sunflower is a large plant which occupies two blocks. It is mainly used in dye production.",
        "sunflower_bottom", "", "sunflower_front", 6, 6},
    {"kyr_flowers:double_grass", "Double Tallgrass",
        "Double tallgrass is a variant of tall grass and occupies two blocks. It can be harvested for wheat seeds.",
        "grass_bottom", "grass_top", "grass_inv", 6, 4, "kyr_flowers:tallgrass 2"},
    {"kyr_flowers:double_fern", "Large Fern",
        "Large fern is a variant of fern and occupies two blocks. It can be harvested for wheat seeds.", "fern_bottom",
        "fern_top", "fern_inv", 5, 5, "kyr_flowers:fern 2"},
};

Text image(const char* part) { return cat("kyr_flowers_double_plant_", part, ".png"); }
Name top_of(Name plant) { return cat(plant, "_top"); }

// A node without a definition counts as taken, so nothing unknown is overwritten.
bool is_free(const ItemDef* def) { return def && def->buildable_to; }

// Sets both halves or neither: every check comes before the first set_node, and a failed one
// returns the stack with nothing placed.
Answer place(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node || !placer) return stack;
  // A node that answers to clicks itself goes first; only without such an answer is the plant
  // placed.
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  const ItemDef* under = find_item(node_name(pointed.under));
  if (!under) return stack;
  // If the node pointed at can be built over, the plant takes its place; otherwise it goes to the
  // neighbouring position. The top is always the node above that.
  const Pos bottom = under->buildable_to ? pointed.under : pointed.above, top = bottom.above();
  const bool is_flower = group(stack.name, "flower");
  if (!is_free(find_item(node_name(bottom))) || !is_free(find_item(node_name(top))) ||
      !may_grow(bottom, get_node(bottom.below()), is_flower))
    return stack;
  // The border of a protected area may run between the two halves, so both are asked about.
  for (Pos half : {bottom, top})
    if (kyr_util::check_position_protection(half, placer)) return stack;
  // Taken at the bottom and used for both halves, so they can't differ in tint. Flowers have no
  // palette and get 0.
  const int color = is_flower ? 0 : get_palette_color_from_pos(bottom);
  set_node(bottom, {stack.name, color});
  set_node(top, {top_of(stack.name), color});
  finish_placing(stack, placer, bottom);
  return stack;
}

// For the hook that runs once a half isn't there any more, whatever took it away.
Handler<void(Pos)> takes_along(Name half, Pos way, Name other_half) {
  return [=](Pos pos) {
    if (node_name(pos) != half && node_name(pos + way) == other_half) remove_node(pos + way);
  };
}

// What both halves have in common.
ItemDef half_of(const DoublePlant& plant) {
  ItemDef def{
      .groups = {{"deco_block", 1}, {"dig_by_water", 1}, {"destroy_by_lava_flow", 1}, {"dig_by_piston", 1},
          {"flammable", 2}, {"fire_encouragement", 60}, {"fire_flammability", 100}, {"plant", 1},
          {"non_mycelium_plant", 1}, {"compostability", plant.name == "kyr_flowers:double_grass" ? 50 : 65}},
      .sounds = kyr_sounds::node_sound_leaves_defaults(),
      .draw = Draw::plant,
      .light_passes = true,
      .sunlight_passes = true,
      .walkable = false,
  };
  const auto add_groups = [&](std::initializer_list<Group> groups) {
    for (const Group& g : groups) def.groups.set(g.name, g.rating);
  };
  if (plant.is_flower()) {
    add_groups({{"flower", 1}, {"place_flowerlike", 1}, {"dig_immediate", 3}});
    def.drop = plant.name;
    // Bone meal drops another item of the flower and leaves the plant standing. The name is copied
    // into the handler, which outlives this call.
    def.fields.set(_on_bone_meal([name = plant.name](ItemStack&, Object, const Pointed& pointed) {
      add_item(pointed.under, name);
      return true;
    }));
  } else {
    add_groups({{"place_flowerlike", 2}, {"handy", 1}, {"shearsy", 1}, {"grass_palette", 1}});
    def.palette = grass_palette;
    def.byte_kind = ByteKind::color;
    // Without shears a grass gives wheat seeds by chance or fortune rules, not itself; only the
    // sheared item brings back a plant.
    def.drop = wheat_seed_drop();
    def.fields.set(_kyr_shears_drop({plant.sheared}));
    def.fields.set(_kyr_fortune_drop(fortune_wheat_seed_drop()));
  }
  return def;
}

// Builds the two nodes from one table row. The bottom bears the plain name and is the item players
// hold; the top is hidden from the creative inventory and comes into the world through place.
void register_double_plant(const DoublePlant& plant) {
  const Name top_name = top_of(plant.name);
  // Five sixteenths give 0.3125, so the box is 0.625 wide.
  const double radius = plant.radius / 16.0;

  ItemDef bottom = half_of(plant);
  bottom.description = S(plant.desc);
  // Only the bottom depends on the ground. The top isn't in this group and follows through
  // takes_along instead.
  bottom.groups.set("attached_node", 1);
  bottom.groups.set("double_plant", 1);
  bottom.inventory_image = bottom.wield_image = image(plant.item);
  bottom.placement_prediction = Text("");
  bottom.on_place = place;
  bottom.tiles = {Tile(image(plant.bottom))};
  bottom.selection_box = {{-radius, -0.5, -radius, radius, 0.5, radius}};
  // The bottom looks one node up for its partner, and the top one node down.
  bottom.after_destruct = takes_along(plant.name, {0, 1, 0}, top_name);
  bottom.fields.set(_doc_items_longdesc(S(plant.longdesc)));
  bottom.fields.set(_doc_items_usagehelp(S(usage)));

  ItemDef top = half_of(plant);
  top.description = cat(bottom.description, " ", S("(Top Part)"));
  top.groups.set("double_plant", 2);
  top.groups.set("not_in_creative_inventory", 1);
  top.tiles = {Tile(image(plant.top))};
  // The box starts at the node's floor, -0.5. For the rose bush it ends at 1 / 16 = 0.0625, for
  // the peony at 6 / 16 = 0.375.
  top.selection_box = {{-radius, -0.5, -radius, radius, plant.top_height / 16.0, radius}};
  top.after_destruct = takes_along(top_name, {0, -1, 0}, plant.name);
  top.fields.set(_doc_items_create_entry(false));

  // The whole sunflower is drawn at its lower half.
  if (plant.name == sunflower) {
    bottom.draw = Draw::mesh;
    bottom.mesh = "kyr_flowers_sunflower.obj";
    bottom.alpha = Alpha::clip;
    bottom.tiles = {Tile(image("sunflower_bottom")), Tile(image("sunflower_bottom")), Tile(image("sunflower_front")),
        Tile(image("sunflower_back"))};
    // Nothing is drawn here, but the node must stay: it keeps the space taken, and takes_along
    // needs it to tie the halves together.
    top.draw = Draw::airlike;
    top.tiles = {};
  }
  // Registered last, so that the sunflower's changes to both definitions are included.
  register_node(plant.name, bottom);
  register_node(top_name, top);
  // The top has no help entry of its own, so its name leads to that of the bottom.
  doc::add_entry_alias("nodes", plant.name, "nodes", top_name);
}

}  // namespace

void load_double_plants() {
  for (const DoublePlant& plant : plants) register_double_plant(plant);
}

}  // namespace tarnwick::kyr_flowers
