/*
 * Registers flowers, mushrooms and waterlilies as items, as decorations of new land and, but for
 * the lilies, as plants that spread. load() runs it all: it picks the decorations by map
 * generator, then registers the nodes and the two periodic rules. The table flower_rows feeds both
 * the flower nodes and their decorations, so a new row reaches both. load_flowers also fills the
 * list that datas() hands out, which is empty until then. The rules call flower_spread and
 * mushroom_spread, so a replacement of either takes effect without registering anything again.
 */
#include "flowers/flowers.h"
#include "engine/mapgen/biomes.h"

namespace brenmoor::flowers {
namespace {

struct State {
  std::vector<Flower> datas;
};
PerGame<State> state;

// Flowers need light of at least 13, both where they stand and where they sow. Mushrooms spread at
// 3 or less, and die at exactly 15.
constexpr int growing_light = 13, brightest_shade = 3, sunlight = 15;
// Passed to light_at as the time of day, so a spot in the open does not count as shade merely
// because it is night.
constexpr double noon = 0.5;

// Selection boxes in sixteenths of a node.
struct FlowerRow {
  // Goes into the node name and the image name alike: "rose" gives flowers:rose and
  // flowers_rose.png.
  Name name;
  const char* description;
  // Sixteenths counted from the middle of the node, so a negative top lies in its lower half.
  int half_width, top;
  Name color;
  // Used by register_decorations alone; the v6 decorations share one fixed seed.
  int seed;
  bool classic;
};
constexpr FlowerRow flower_rows[] = {
    // name, description, half its width, its top, colour, seed, also in classic worlds
    {"rose", "Red Rose", 2, 5, "color_red", 436, true},
    {"tulip", "Orange Tulip", 2, 3, "color_orange", 19822, true},
    {"dandelion_yellow", "Yellow Dandelion", 4, -2, "color_yellow", 1220999, true},
    {"chrysanthemum_green", "Green Chrysanthemum", 4, -1, "color_green", 800081, false},
    {"geranium", "Blue Geranium", 2, 2, "color_blue", 36662, true},
    {"viola", "Viola", 5, -1, "color_violet", 1133, true},
    {"dandelion_white", "White Dandelion", 5, -2, "color_white", 73133, true},
    {"tulip_black", "Black Tulip", 2, 3, "color_black", 42, false},
};

// A retired name and the one that now answers for it, so that worlds and recipes with the old name
// still resolve.
struct Alias {
  Name old, name;
};
constexpr Alias flower_aliases[] = {
    {"flowers:flower_rose", "flowers:rose"},
    {"flowers:flower_tulip", "flowers:tulip"},
    {"flowers:flower_dandelion_yellow", "flowers:dandelion_yellow"},
    {"flowers:flower_geranium", "flowers:geranium"},
    {"flowers:flower_viola", "flowers:viola"},
    {"flowers:flower_dandelion_white", "flowers:dandelion_white"},
};
constexpr Alias mushroom_aliases[] = {
    {"flowers:mushroom_spores_brown", "flowers:mushroom_brown"},
    {"flowers:mushroom_spores_red", "flowers:mushroom_red"},
    {"flowers:mushroom_fertile_brown", "flowers:mushroom_brown"},
    {"flowers:mushroom_fertile_red", "flowers:mushroom_red"},
    {"mushroom:brown_natural", "flowers:mushroom_brown"},
    {"mushroom:red_natural", "flowers:mushroom_red"},
};

// The box stands on the floor of the node, centred on it. The rose with 2 and 5 reaches from
// -0.125 to 0.125 sideways and from -0.5 to 0.3125 in height. The parameters are doubles, so the
// divisions keep their fractions.
Box upright(double half_width, double top) {
  return {-half_width / 16, -0.5, -half_width / 16, half_width / 16, top / 16, half_width / 16};
}

// The common ground of flowers and mushrooms. It returns a fresh definition, which the caller may
// still change before registering it, as with waving or on_use. As the plant is buildable_to,
// placing another node there replaces it.
ItemDef plant(Text description, Text image, const Box& selection, const Groups& groups) {
  return {
      .description = description,
      .groups = groups,
      .inventory_image = image,
      .wield_image = image,
      .sounds = default_::node_sound_leaves_defaults(),
      .draw = Draw::plant,
      .tiles = {Tile(image)},
      .light_passes = true,
      .sunlight_passes = true,
      .walkable = false,
      .buildable_to = true,
      .selection_box = {selection},
  };
}

void load_flowers() {
  for (const FlowerRow& row : flower_rows) {
    // The group "flora" matters beyond looks: it puts the flower under the periodic rule in
    // load(), and counts it against the limit in spread_flower.
    const Flower flower{row.name, S(row.description), upright(row.half_width, row.top),
        {{row.color, 1}, {"flammable", 1}, {"snappy", 3}, {"flower", 1}, {"flora", 1}, {"attached_node", 1}}};
    state->datas.push_back(flower);
    ItemDef def = plant(flower.description, cat("flowers_", row.name, ".png"), flower.selection_box, flower.groups);
    // Set here and not in plant(), because mushrooms use that too and keep still.
    def.waving = 1;
    register_node(cat("flowers:", row.name), def);
  }
}

void load_mushrooms() {
  const auto add =
      [](const char* color, const char* description, const Box& selection, const Groups& groups, double health) {
        ItemDef def = plant(S(description), cat("flowers_mushroom_", color, ".png"), selection, groups);
        // Captures health by value, since the handler is called long after add has returned. A
        // negative number hurts: the red mushroom costs 5, the brown one gives 1.
        def.on_use = [health](ItemStack& stack, Object user, const Pointed& pointed) {
          return eat_item(stack, user, pointed, health, {});
        };
        register_node(cat("flowers:mushroom_", color), def);
      };
  add("red", "Red Mushroom", upright(4, -1), {{"mushroom", 1}, {"snappy", 3}, {"attached_node", 1}, {"flammable", 1}},
      -5);
  add("brown", "Brown Mushroom", upright(3, -2),
      {{"mushroom", 1}, {"food_mushroom", 1}, {"snappy", 3}, {"attached_node", 1}, {"flammable", 1}}, 1);
}

// An unknown node has no definition and counts as occupied.
bool can_build_into(Pos pos) {
  const ItemDef* def = find_item(node_name(pos));
  return def && def->buildable_to;
}

// It lies on the water, in the cell above it. One can look past a fence or a door in that cell.
Answer place_waterlily(ItemStack& stack, Object placer, const Pointed& pointed) {
  // Each refusal hands the stack back as it came, so no lily is lost.
  if (pointed.kind != Pointed::node) return stack;
  const Node water = get_node(pointed.under);
  const ItemDef& def = item_def(water);
  // A node with its own right-click keeps it, and no lily is placed then, whatever the handler
  // answers.
  if (def.on_rightclick) {
    const Answer clicked = def.on_rightclick(pointed.under, water, placer, stack, pointed);
    return clicked ? clicked : stack;
  }
  // The water must be a source and the cell above it replaceable. This test is what stops a lily
  // from overwriting a door when one clicks the water past it.
  if (def.liquid != Liquid::source || group(water, "water") <= 0 || !can_build_into(pointed.above)) return stack;
  // Lilies are buildable_to themselves, so the test above lets them through. Without this line a
  // second click would put a lily in place of the first and use up another item.
  if (matches(node_name(pointed.above), {"flowers:waterlily", "flowers:waterlily_waving"})) return stack;
  const std::string& player = placer.name();
  // Asked for the cell that would change, not for the water below it. It comes after the other
  // refusals, so a click that could place nothing records no violation.
  if (is_protected(pointed.above, player)) {
    tell(player, "Node is protected");
    record_violation(pointed.above, player);
    return stack;
  }
  // The lily takes its movement from the water it lies on. The number from 0 to 3 on the next line
  // turns it one of four ways.
  const bool waves = def.waving == default_::surface_waves;
  set_node(pointed.above, {waves ? Name("flowers:waterlily_waving") : Name("flowers:waterlily"), random_int(0, 3)});
  if (!is_creative(player)) stack.take();
  return stack;
}

void load_waterlilies() {
  // Without liquids_pointable the click would pass through the water to the ground. The leaf is
  // 1/64 thick and floats 1/64 above the floor of its cell, and the selection box ends level with
  // its top.
  ItemDef lily{
      .description = S("Waterlily"),
      .groups = {{"snappy", 3}, {"flower", 1}, {"flammable", 1}},
      .inventory_image = "flowers_waterlily.png",
      .wield_image = "flowers_waterlily.png",
      .liquids_pointable = true,
      .sounds = default_::node_sound_leaves_defaults(),
      .placement_prediction = Text(""),
      .on_place = place_waterlily,
      .draw = Draw::boxes,
      .tiles = {"flowers_waterlily.png", "flowers_waterlily_bottom.png"},
      .alpha = Alpha::clip,
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .walkable = false,
      .buildable_to = true,
      .floodable = true,
      .node_box = {{-0.5, -31.0 / 64, -0.5, 0.5, -15.0 / 32, 0.5}},
      .selection_box = {{-7.0 / 16, -0.5, -7.0 / 16, 7.0 / 16, -7.5 / 16, 7.0 / 16}},
  };
  register_node("flowers:waterlily", lily);
  // From here on the same definition serves the waving kind. That one drops the still lily and is
  // kept out of the creative inventory, so players only ever hold one item for both.
  lily.waving = default_::surface_waves;
  lily.drop = "flowers:waterlily";
  lily.groups.set("not_in_creative_inventory", 1);
  register_node("flowers:waterlily_waving", lily);
}

// The list must not be empty. The bounds are inclusive, so five places give an index from 0 to 4.
Pos any_of(const std::vector<Pos>& places) {
  return places[static_cast<std::size_t>(random_int(0, static_cast<int>(places.size()) - 1))];
}

// Meadows stay sparse: where enough grows already, nothing is added. On the sand of deserts plants dry up.
void spread_flower(Pos pos, const Node& plant) {
  const Node soil = get_node(pos.below());
  // Plain default:sand is let off here, but fails the soil test next, so a flower on it just stays
  // as it is.
  if (group(soil, "sand") == 1 && soil.name != "default:sand") {
    set_node(pos, {"default:dry_shrub"});
    return;
  }
  // A position whose light is not known counts as dark.
  if (!group(soil, "soil") || light_at(pos).value_or(0) < growing_light) return;
  constexpr Pos reach{4, 4, 4};
  // The count takes in the plant itself, in a cube nine nodes wide. With two others it is 3 and
  // the flower spreads; with three others it is 4 and nothing happens.
  if (count_nodes(pos - reach, pos + reach, {"group:flora"}) > 3) return;
  const std::vector<Pos> soils = find_nodes_under_air(pos - reach, pos + reach, {"group:soil"});
  // Up to three draws, and none if the list is empty, which keeps any_of within its rule. The list
  // is not refreshed, so one place can be drawn twice and fewer than three flowers appear.
  for (std::size_t i = 0; i < std::min<std::size_t>(3, soils.size()); ++i) {
    const Pos place = any_of(soils);
    // Light is measured above the ground, where the flower will stand, and the ground must be the
    // very kind the parent grows on.
    if (light_at(place.above()).value_or(0) >= growing_light && node_name(place) == soil.name &&
        soil.name != "default:desert_sand")
      set_node(place.above(), {plant.name});
  }
}

// They shun the light of day, and full sunlight kills them.
void spread_mushroom(Pos pos, const Node& mushroom) {
  if (light_at(pos, noon).value_or(0) > brightest_shade) {
    // This asks for the light of the present moment. At night a mushroom in the open therefore
    // survives, but the return below still keeps it from spreading.
    if (light_at(pos) == sunlight) remove_node(pos);
    return;
  }
  // The ground may lie from two below to one above the mushroom, so the new one stands from one
  // below to two above it.
  const std::vector<Pos> grounds =
      find_nodes_under_air(pos - Pos{1, 2, 1}, pos + Pos{1, 1, 1}, {"group:soil", "group:tree"});
  if (grounds.empty()) return;
  const Pos place = any_of(grounds).above();
  // Unknown light counts as full sun here, though as dark for the parent above: in doubt the
  // parent stays and nothing new is planted.
  if (light_at(place, noon).value_or(sunlight) <= brightest_shade) set_node(place, {mushroom.name});
}

// Holds what the decorations share; callers add biomes, neighbours or an offset to the result.
Decoration decoration(Name name, Name node, List<Name> on, int min_y, int max_y, const NoiseParams& noise) {
  return {
      .name = name,
      .on = on,
      .square = 16,
      .noise = noise,
      .min_y = min_y,
      .max_y = max_y,
      .nodes = {node},
  };
}
Decoration waterlilies(Name name, double spread) {
  Decoration lilies =
      decoration(name, "flowers:waterlily_waving", {"default:dirt"}, 0, 0, even_noise(-0.12, 0.3, spread, 33, 3, 0.7));
  // Gives generated lilies the same four directions as those placed by hand. The offset lifts them
  // one node above where a plant on the dirt would stand, which leaves room for a layer of water.
  lilies.max_byte = 3;
  lilies.offset = 1;
  return lilies;
}
constexpr Name mushrooms[] = {"flowers:mushroom_brown", "flowers:mushroom_red"};

void load() {
  // The v6 set names no biomes and goes by ground, height, noise and nearby trees. The other set
  // names biomes for each decoration.
  if (map_setting("mg_name") == "v6") register_mgv6_decorations();
  else register_decorations();
  for (const Alias& alias : flower_aliases) register_alias(alias.old, alias.name);
  load_flowers();
  // The action is a lambda around flower_spread, so the function is looked up at each run and not
  // fixed at registration. The mushroom rule below works the same way.
  register_periodic({
      .label = "Flower spread",
      .nodes = {"group:flora"},
      .interval = 13,
      .chance = 300.0,
      .action = [](Pos pos, const Node& plant) { flower_spread(pos, plant); },
  });
  load_mushrooms();
  register_periodic({
      .label = "Mushroom spread",
      .nodes = {"group:mushroom"},
      .interval = 11,
      .chance = 150.0,
      .action = [](Pos pos, const Node& mushroom) { mushroom_spread(pos, mushroom); },
  });
  for (const Alias& alias : mushroom_aliases) register_alias(alias.old, alias.name);
  load_waterlilies();
}

const Module module{"flowers", {.needs = {"default"}}, load};

}  // namespace

const std::vector<Flower>& datas() { return state->datas; }
// Initialised at compile time, so both are ready before the initialisers of other source files
// run.
constinit Replaceable<void(Pos, const Node&)> flower_spread{spread_flower}, mushroom_spread{spread_mushroom};

void register_mgv6_decorations() {
  // Takes the classic rows only, which leaves out the green chrysanthemum and the black tulip. All
  // of them get the same noise.
  for (const FlowerRow& flower : flower_rows)
    if (const Name name = cat("flowers:", flower.name); flower.classic)
      register_decoration(
          decoration(name, name, {"default:dirt_with_grass"}, 1, 30, even_noise(0, 0.006, 100, 436, 3, 0.6)));
  for (const Name mushroom : mushrooms) {
    Decoration under_trees =
        decoration(mushroom, mushroom, {"default:dirt_with_grass"}, 1, 30, even_noise(0, 0.04, 100, 7133, 3, 0.6));
    // Asks for at least one tree trunk next to the spot, which brings the mushrooms into the shade
    // they need.
    under_trees.next_to = {"default:tree"};
    under_trees.next_to_count = 1;
    register_decoration(under_trees);
  }
  register_decoration(waterlilies("flowers:waterlily", 100));
}

void register_decorations() {
  for (const FlowerRow& flower : flower_rows) {
    const Name name = cat("flowers:", flower.name);
    // Each flower brings its own seed, so the kinds have their patches in different places.
    Decoration meadow = decoration(
        name, name, {"default:dirt_with_grass"}, 1, 31000, even_noise(-0.02, 0.04, 200, flower.seed, 3, 0.6));
    meadow.biomes = {"grassland", "deciduous_forest"};
    register_decoration(meadow);
  }
  for (const Name mushroom : mushrooms) {
    Decoration forest = decoration(mushroom, mushroom,
        {"default:dirt_with_grass", "default:dirt_with_coniferous_litter"}, 1, 31000,
        even_noise(0, 0.006, 250, 2, 3, 0.66));
    forest.biomes = {"deciduous_forest", "coniferous_forest"};
    register_decoration(forest);
  }
  // Only the decoration has this name; the node it sets is still flowers:waterlily_waving.
  Decoration lilies = waterlilies("default:waterlily", 200);
  lilies.biomes = {"rainforest_swamp", "savanna_shore", "deciduous_forest_shore"};
  register_decoration(lilies);
}

}  // namespace brenmoor::flowers
