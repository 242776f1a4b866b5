// saplings.cpp: saplings gather three stages, a day or a step in the light each, and then give way to a tree that has
// room. How trees look is in trees.cpp.
#include "kyr_cherry_blossom/kyr_cherry_blossom.h"
#include "kyr_core/parts.h"

namespace tarnwick::kyr_core {
namespace {

// Light under 9 counts as dark, and a sapling whose stage reaches 3 turns into a tree.
constexpr int treelight = 9, stages = 3;

// Where alone and square are both set, as for spruce and jungle, the square is tried first and the
// lone tree is what remains when it fails.
struct Species {
  Name sapling;
  int tree;
  int soil;            // the rating of soil that it needs
  bool alone, square;  // grows from one sapling, from four
  const char* label;
  double interval;
  Name load_action;
};
constexpr Species all_species[] = {
    {"kyr_core:sapling", OAK_TREE_ID, 1, true, false, "Oak tree growth", 25, "kyr_core:lbm_oak"},
    {"kyr_core:darksapling", DARK_OAK_TREE_ID, 2, false, true, "Dark oak tree growth", 25, "kyr_core:lbm_dark_oak"},
    {"kyr_core:junglesapling", JUNGLE_TREE_ID, 1, true, true, "Jungle tree growth", 25, "kyr_core:lbm_jungle_tree"},
    {"kyr_core:acaciasapling", ACACIA_TREE_ID, 2, true, false, "Acacia tree growth", 20, "kyr_core:lbm_acacia"},
    {"kyr_core:sprucesapling", SPRUCE_TREE_ID, 1, true, true, "Spruce tree growth", 25, "kyr_core:lbm_spruce"},
    {"kyr_core:birchsapling", BIRCH_TREE_ID, 1, true, false, "Birch tree growth", 25, "kyr_core:lbm_birch"},
};

// The clear space that one form of a tree needs, counted from the layer above the sapling.
struct Room {
  int tree;
  bool two_by_two, balloon;
  int width, height;
};
constexpr Room rooms[] = {
    {OAK_TREE_ID, false, false, 3, 5},
    {OAK_TREE_ID, false, true, 7, 11},
    {BIRCH_TREE_ID, false, false, 3, 6},
    {SPRUCE_TREE_ID, false, false, 5, 11},
    {SPRUCE_TREE_ID, true, false, 6, 20},
    {JUNGLE_TREE_ID, false, false, 3, 8},
    {JUNGLE_TREE_ID, true, false, 8, 23},
    {ACACIA_TREE_ID, false, false, 7, 8},
    {DARK_OAK_TREE_ID, true, false, 4, 7},
};

// Looks the space up by tree and form. A form without a row can't grow: dark oak has a row for two
// by two alone, so a single one gets false.
bool check_tree_growth(Pos pos, int tree, TreeForm form = {}) {
  for (const Room& r : rooms)
    if (r.tree == tree && r.two_by_two == form.two_by_two && r.balloon == form.balloon)
      return check_growth_width(pos, r.width, r.height);
  return false;
}

// A node without a definition blocks the tree, and a group with a rating of 0 doesn't count.
bool gives_way(const Node& node) {
  if (node.name == "air") return true;
  const ItemDef* def = find_item(node.name);
  return def && std::ranges::any_of(def->groups, [](const Group& g) {
    return g.rating &&
           (g.name == "leaves" || g.name == "wood" || g.name == "tree" || g.name == "plant" || g.name == "dirt" ||
               g.name == "torch" || g.name == "bark");
  });
}

// One of the four squares that the sapling may belong to. The corner is the one with the lower x and the higher z.
bool grow_from_square(Pos pos, const Species& species) {
  // Each row assumes another place for pos within the square and lists the four offsets from
  // there, the corner first, as the tree is placed by it.
  constexpr Pos squares[4][4] = {
      {{0, 0, 0}, {1, 0, 0}, {1, 0, -1}, {0, 0, -1}},
      {{-1, 0, 0}, {0, 0, 0}, {0, 0, -1}, {-1, 0, -1}},
      {{-1, 0, 1}, {0, 0, 0}, {-1, 0, 0}, {0, 0, 1}},
      {{0, 0, 1}, {0, 0, 0}, {1, 0, 1}, {1, 0, 0}},
  };
  for (const auto& square : squares) {
    const Pos corner = pos + square[0];
    if (!std::ranges::all_of(square, [&](Pos d) { return node_name(pos + d) == species.sapling; })) continue;
    // Want of room here doesn't end the search, as the sapling may belong to another full square.
    if (!check_tree_growth(corner, species.tree, {.two_by_two = true})) continue;
    std::vector<Pos> saplings;
    for (const Pos d : square) saplings.push_back(pos + d);
    return grow_into_tree(saplings, corner, species.tree, {.two_by_two = true});
  }
  return false;
}

bool grow_alone(Pos pos, int tree, TreeForm form = {}) {
  return check_tree_growth(pos, tree, form) && grow_into_tree({pos}, pos, tree, form);
}

void grow_tree(Pos pos, const Species& species) {
  // Each attempt that fails leaves the saplings to the next: four spruces without room for the
  // huge tree can still yield a small one, and a balloon oak, tried once in 12, falls back to the
  // plain oak.
  if (species.square && grow_from_square(pos, species)) return;
  if (species.tree == OAK_TREE_ID && random_int(1, 12) == 1 && grow_alone(pos, species.tree, {.balloon = true})) return;
  if (species.alone) grow_alone(pos, species.tree);
}

// In the dark a sapling only catches up on days that its block was asleep.
void sapling_grow_action(Pos pos, const Species& species) {
  Metadata& sapling = meta(pos);
  const std::optional<int> light = light_at(pos);
  // The mark "grown" outlasts a failed attempt, so a sapling that had no room at its third stage
  // isn't tried again.
  if (sapling.has("grown") || !light) return;
  const bool is_dark = *light < treelight;
  const double now = day_count() + time_of_day();
  const std::optional<double> last = read_number(sapling.text("last_gametime"));
  // Written before the tests of light and soil, so time spent in the dark or on poor soil is used
  // up with each visit and doesn't pile up.
  sapling.set("last_gametime", now);
  const double passed = last ? now - *last : 1;
  // Darkness now may just be night. Growth goes on if at least 1.2 days have passed since a
  // recorded visit and the place is bright enough at midday.
  if (is_dark && (!last || passed < 1.2 || light_at(pos, 0.5).value_or(0) < treelight)) return;
  if (group(get_node(pos.below()), "soil_sapling") < species.soil) return;

  // A visit in the light counts for one stage even after a few seconds; a gap of 2.5 days counts
  // for two.
  const long long stage = sapling.whole("stage") + std::max(1LL, static_cast<long long>(std::floor(passed)));
  if (stage < stages) return sapling.set("stage", stage);
  sapling.set("grown", "true");
  grow_tree(pos, species);
}

}  // namespace

bool check_growth_width(Pos pos, int width, int height) {
  // An even width reaches one farther towards higher x and z: 3 gives -1 to 1, 4 gives -1 to 2.
  const int low = -((width - 1) / 2), high = width / 2;
  for (int y = 1; y <= height; ++y)
    for (int z = low; z <= high; ++z)
      for (int x = low; x <= high; ++x)
        if (!gives_way(get_node(pos + Pos{x, y, z}))) return false;
  return true;
}

// For the species of the table, true means that the sapling was known, not that it grew.
bool grow_sapling(Pos pos, const Node& node) {
  for (const Species& species : all_species)
    if (node.name == species.sapling) {
      sapling_grow_action(pos, species);
      return true;
    }
  return node.name == "kyr_cherry_blossom:cherrysapling" && kyr_cherry_blossom::generate_cherry_tree(pos);
}

void load_saplings() {
  for (const Species& species : all_species) {
    // The reference points into the table, which lives as long as the program, so the action may
    // keep it.
    const auto grow = [&species = species](Pos pos) { sapling_grow_action(pos, species); };
    register_periodic(PeriodicAction{
        .label = species.label,
        .nodes = {species.sapling},
        .neighbours = {"group:soil_sapling"},
        .interval = species.interval,
        .chance = 2,
        .action = grow,
    });
    // Runs the same step when land is loaded, where the days since "last_gametime" are made good
    // at once.
    register_load_action(LoadAction{
        .name = species.load_action,
        .label = species.label,
        .nodes = {species.sapling},
        .every_time = true,
        .action = grow,
    });
  }
}

}  // namespace tarnwick::kyr_core
