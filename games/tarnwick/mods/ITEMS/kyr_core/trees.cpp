// trees.cpp: grown trees. Most are drawn in the folder "schematics"; worlds of the classic generator have an oak, a
// spruce and a jungle tree of their own, which are built node by node.
#include "kyr_core/parts.h"

namespace tarnwick::kyr_core {
namespace {

// A tree of the folder. Its lowest layer lies in the ground.
struct Drawn {
  // The part of the file name between "kyr_core_" and ".mts".
  std::string name;
  Pos corner;  // the lowest one, seen from the sapling
  Turn turn = Turn::random;
};

// The saplings give way once its drawing is read. When it can't be read, nothing changes.
bool plant(Pos pos, const Drawn& tree, const std::vector<Pos>& saplings = {}) {
  const auto drawing = read_schematic(cat(module_folder("kyr_core"), "/schematics/kyr_core_", tree.name, ".mts"));
  if (!drawing) return false;
  for (const Pos sapling : saplings) remove_node(sapling);
  return place_schematic(pos + tree.corner, *drawing, {.turn = tree.turn});
}

Drawn oak() { return {"oak_classic", {-2, -1, -2}}; }
// Once in 12 the round balloon, otherwise one of four large oaks. Odd forms reach 3 from the trunk
// and even ones 4, so form 2 starts at -4; a reach that doesn't fit the drawing would shift the
// trunk off the sapling.
Drawn balloon_oak() {
  if (random_int(1, 12) == 1) return {"oak_balloon", {-2, -1, -2}};
  const int form = random_int(1, 4), reach = form % 2 ? 3 : 4;
  return {cat("oak_large_", form), {-reach, -1, -reach}};
}
Drawn birch() { return {"birch", {-2, -1, -2}}; }
Drawn spruce() { return {cat("spruce_", random_int(1, 3)), {-3, -1, -3}, Turn::by_0}; }
// The corner of a square has the lower x and the higher z, so the trunk goes on towards lower z.
// That is why z starts one lower than x here, as for dark oak and the huge jungle tree.
Drawn huge_spruce() { return {cat("spruce_huge_", random_int(1, 4)), {-4, -1, -5}, Turn::by_0}; }
Drawn acacia() {
  // One reach for each drawing, in the order of their numbers: form 5 takes reaches[4], which is
  // 5.
  constexpr int reaches[] = {5, 4, 4, 3, 5, 3, 3};
  const int form = random_int(1, 7), reach = reaches[form - 1];
  return {cat("acacia_", form), {-reach, -1, -reach}};
}
Drawn dark_oak() { return {"dark_oak", {-3, -1, -4}}; }
Drawn jungle_tree() { return {"jungle_tree", {-2, -1, -2}}; }
Drawn huge_jungle_tree() { return {cat("jungle_tree_huge_", random_int(1, 2)), {-6, -1, -7}}; }

bool is_classic_world() { return map_setting("mg_name") == "v6"; }

// Writes the trunk and leaves of one tree where there is room for them.
class Growing {
 public:
  // All changes stay in the buffer until write is called. The positions asked for must lie between
  // low and high, as nothing here checks them.
  Growing(Pos low, Pos high, Name trunk, Name leaves)
      : buffer_(low, high), trunk_(id_of(trunk)), leaves_(id_of(leaves)), snow_(id_of("kyr_core:snow")) {}
  void write() { buffer_.write(); }

  bool is_free(Pos pos) const { return id(pos) == air_id || id(pos) == ignore_id; }
  bool is_free_or_snow(Pos pos) const { return is_free(pos) || id(pos) == snow_; }
  bool is_leaf(Pos pos) const { return id(pos) == leaves_; }
  void trunk(Pos pos) { set(pos, trunk_); }
  void leaf(Pos pos) { set(pos, leaves_); }

 private:
  std::uint16_t id(Pos pos) const { return buffer_.ids[buffer_.index(pos)]; }
  void set(Pos pos, std::uint16_t id) {
    const std::size_t at = buffer_.index(pos);
    // The byte is cleared too, or the new node would inherit the colour or turn of the old one.
    buffer_.ids[at] = id;
    buffer_.bytes[at] = 0;
  }
  Buffer buffer_;
  std::uint16_t trunk_, leaves_, snow_;
};

// A square of leaves around the trunk, thinner at the rim of the tree.
void add_spruce_layer(Growing& tree, Pos middle, int radius) {
  // Wider layers are thinner: a radius of 1 fills about 90 in 100 places, a radius of 3 about 80.
  for (int x = -radius; x <= radius; ++x)
    for (int z = -radius; z <= radius; ++z)
      if (const Pos pos = middle + Pos{x, 0, z}; random_real() < 0.95 - 0.05 * radius && tree.is_free_or_snow(pos))
        tree.leaf(pos);
}

// The trunk goes in before the leaves, and as fill takes free places alone, it stays whole. It
// ends one below top.
void add_trunk_and_leaves(Growing& tree, Pos pos, int height, int size, int clusters) {
  tree.trunk(pos);
  for (int y = 1; y < height; ++y)
    if (const Pos at = pos.above(y); tree.is_free(at) || tree.is_leaf(at)) tree.trunk(at);
  const Pos top = pos.above(height);
  const auto fill = [&](Pos low, Pos high) {
    for (int z = low.z; z <= high.z; ++z)
      for (int y = low.y; y <= high.y; ++y)
        for (int x = low.x; x <= high.x; ++x)
          if (tree.is_free({x, y, z})) tree.leaf({x, y, z});
  };
  fill(top - Pos{1, 3, 1}, top + Pos{1, 1, 1});
  for (int i = 0; i < clusters; ++i) {
    // Each cluster is a cube of two, so with a size of 3 the leaves stay within 3 of the trunk and
    // at most one above top. The buffer of the caller must cover that.
    const int x = random_int(-size, size - 1), y = random_int(-size, 0);
    const Pos corner = top + Pos{x, y, random_int(-size, size - 1)};
    fill(corner, corner + Pos{1, 1, 1});
  }
}

// Needles turn the ground around a huge spruce into podzol, surely near the trunk, here and there farther away.
void spread_podzol(Pos pos) {
  constexpr int reach = 6;
  Pos middle = pos;
  if (node_name(pos + Pos{0, 1, 1}) == "kyr_core:sprucetree") ++middle.z;
  if (node_name(pos + Pos{1, 1, 0}) == "kyr_core:sprucetree") ++middle.x;
  for (Pos dirt :
      find_nodes_under_air(middle - Pos{reach, reach, reach}, middle + Pos{reach, reach, reach}, {"group:dirt"})) {
    const Pos d = dirt - middle;
    // Leaves out the four corner columns, which rounds off the patch.
    if (std::abs(d.x) == reach && std::abs(d.z) == reach) continue;
    // The random factor is below 1, so dirt within 3 nodes turns for certain, and at a distance of
    // 6 about half of it.
    if (random_real() * distance(dirt, middle) < 3) set_node(dirt, {"kyr_core:podzol"});
  }
}

// A classic oak needs a column of air, even of its own leaves' kind.
constexpr int classic_oak_height = 5;
// Looks at the four nodes above pos but not at pos itself, where the sapling may still stand.
bool is_air_above(Pos pos) {
  for (int y = 1; y < classic_oak_height; ++y)
    if (node_name(pos.above(y)) != "air") return false;
  return true;
}

// What builds such a tree node by node; nothing when it is drawn.
using Builder = void (*)(Pos);
Builder classic_tree(int type, TreeForm form) {
  if (!is_classic_world()) return nullptr;
  // Comes before the test of the form, so in a classic world a balloon oak becomes the classic oak
  // as well.
  if (type == OAK_TREE_ID) return generate_v6_oak_tree;
  if (form.two_by_two) return nullptr;
  if (type == SPRUCE_TREE_ID) return generate_v6_spruce_tree;
  if (type == JUNGLE_TREE_ID) return generate_v6_jungle_tree;
  return nullptr;
}

using Choice = Drawn (*)();
// Returns the function and not its result, so that the random form is drawn when it is called and
// grow_into_tree can recognise huge_spruce.
Choice drawn_tree(int type, TreeForm form) {
  switch (type) {
    case OAK_TREE_ID: return form.balloon ? balloon_oak : oak;
    case DARK_OAK_TREE_ID: return dark_oak;
    case SPRUCE_TREE_ID: return form.two_by_two ? huge_spruce : spruce;
    case ACACIA_TREE_ID: return acacia;
    case JUNGLE_TREE_ID: return form.two_by_two ? huge_jungle_tree : jungle_tree;
    case BIRCH_TREE_ID: return birch;
    default: return nullptr;
  }
}

}  // namespace

// Without known light at pos nothing happens. False means that the saplings still stand, so the
// caller may try another form.
bool grow_into_tree(const std::vector<Pos>& saplings, Pos pos, int type, TreeForm form) {
  if (!light_at(pos)) return false;
  if (const auto build = classic_tree(type, form)) {
    if (type == OAK_TREE_ID && !is_air_above(pos)) return false;
    // They must go after the test for air, so that a failure spares them, but before build, as the
    // classic oak wants air at pos itself.
    for (const Pos sapling : saplings) remove_node(sapling);
    build(pos);
  } else if (const auto choose = drawn_tree(type, form)) {
    if (!plant(pos, choose(), saplings)) return false;
    if (choose == huge_spruce) spread_podzol(pos);
  }
  update_sapling_foliage_colors(pos);
  return true;
}

void generate_tree(Pos pos, int type, TreeForm form) { grow_into_tree({}, pos, type, form); }

// These place the drawing directly: no test of light, no classic trees, and no colouring of the
// leaves afterwards.
void generate_oak_tree(Pos pos) { plant(pos, oak()); }
void generate_balloon_oak_tree(Pos pos) { plant(pos, balloon_oak()); }
void generate_birch_tree(Pos pos) { plant(pos, birch()); }
void generate_spruce_tree(Pos pos) { plant(pos, spruce()); }
void generate_huge_spruce_tree(Pos pos) {
  if (plant(pos, huge_spruce())) spread_podzol(pos);
}
void generate_acacia_tree(Pos pos) { plant(pos, acacia()); }
void generate_dark_oak_tree(Pos pos) { plant(pos, dark_oak()); }
void generate_jungle_tree(Pos pos) { plant(pos, jungle_tree()); }
void generate_huge_jungle_tree(Pos pos) { plant(pos, huge_jungle_tree()); }

void generate_v6_oak_tree(Pos pos) {
  if (node_name(pos) != "air" || !is_air_above(pos)) return;
  for (int y = 0; y < classic_oak_height; ++y) set_node(pos.above(y), {"kyr_core:tree"});
  const auto leaf = [&](Pos at) {
    if (node_name(at) == "air") set_node(at, {"kyr_core:leaves"});
  };
  const auto perhaps = [] { return random_int(1, 5) <= 4; };
  for (int y = 3; y <= 5; ++y)
    for (int x = -2; x <= 2; ++x)
      for (int z = -2; z <= 2; ++z) {
        // Counts on how many sides a place lies at the rim: (1, 1) gets a leaf for certain, (2, 0)
        // four times in five, and the corner (2, 2) none.
        const int outer = (std::abs(x) == 2) + (std::abs(z) == 2);
        if (outer == 0 || (outer == 1 && perhaps())) leaf(pos + Pos{x, y, z});
      }
  if (perhaps()) leaf(pos.above(6));
}

void generate_v6_spruce_tree(Pos pos) {
  const int height = random_int(9, 13);
  const Pos top = pos.above(height);
  Growing tree(pos - Pos{3, 0, 3}, top + Pos{3, 3, 3}, "kyr_core:sprucetree", "kyr_core:spruceleaves");
  const auto leaf = [&](Pos at) {
    if (tree.is_free_or_snow(at)) tree.leaf(at);
  };
  // The crown narrows upwards: radius 3 one below top, 2 at top, 1 above it.
  for (int radius = 3; radius >= 1; --radius) add_spruce_layer(tree, top.above(2 - radius), radius);
  leaf(top.above(1));
  leaf(top.above(2));

  // Starts at the lowest height a cluster can have. The two layers that follow sit on the highest
  // cluster: if that is at -5, they lie at -4 and -3.
  int highest = -6;
  for (int i = 0; i < 20; ++i) {
    const int x = random_int(-3, 2), y = random_int(-6, -5);
    const Pos corner = top + Pos{x, y, random_int(-3, 2)};
    highest = std::max(highest, y);
    for (const Pos d : {Pos{0, 0, 0}, Pos{1, 0, 0}, Pos{0, 0, 1}, Pos{1, 0, 1}}) leaf(corner + d);
  }
  add_spruce_layer(tree, top.above(highest + 1), 2);
  add_spruce_layer(tree, top.above(highest + 2), 1);

  // The trunk comes last here and cuts through the leaves, which is why leaves count as room for
  // it.
  tree.trunk(pos);
  for (int y = 1; y <= height; ++y)
    if (const Pos at = pos.above(y); tree.is_free_or_snow(at) || tree.is_leaf(at)) tree.trunk(at);
  tree.write();
}

void generate_v6_jungle_tree(Pos pos) {
  const int height = random_int(8, 12);
  Growing tree(pos - Pos{3, 1, 3}, pos + Pos{3, height + 1, 3}, "kyr_core:jungletree", "kyr_core:jungleleaves");
  add_trunk_and_leaves(tree, pos, height, 3, 30);
  for (int z = -1; z <= 1; ++z)
    for (int x = -1; x <= 1; ++x) {
      // Two places in three get a root, in the ground if there is a gap below, otherwise beside
      // the trunk. The buffer starts one below pos for their sake.
      if (random_int(1, 3) < 2) continue;
      const Pos root = pos + Pos{x, 0, z};
      if (tree.is_free(root.below())) tree.trunk(root.below());
      else if (tree.is_free(root)) tree.trunk(root);
    }
  tree.write();
}

// Trees are drawn without colours: leaves and vines take that of their biome when they are written anew. Leaves that
// somebody has placed stay marked.
void update_sapling_foliage_colors(Pos pos) {
  for (Pos foliage : find_nodes(
           pos - Pos{8, 0, 8}, pos + Pos{8, 30, 8}, {"group:foliage_palette", "group:foliage_palette_wallmounted"})) {
    // Has to be read before set_node, which wipes the metadata along with the mark.
    const bool is_placed = has_meta(foliage) && meta(foliage).whole("player_leaves") == 1;
    const Node node = get_node(foliage);
    set_node(foliage, {node.name, node.byte});
    if (is_placed) make_player_leaves(foliage);
  }
}

}  // namespace tarnwick::kyr_core
