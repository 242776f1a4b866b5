// trees.cpp: grown trees. Most are drawn in the folder "schematics"; worlds of the classic generator have an oak, a
// spruce and a jungle tree of their own, which are built node by node.
#include "kyr_core/parts.h"

namespace tarnwick::kyr_core {
namespace {

// From the position to the lowest corner of the drawing, whose lowest layer lies in the ground.
void plant(Pos pos, Pos corner, const std::string& tree, Turn turn = Turn::random) {
  place_schematic(pos + corner, cat(module_folder("kyr_core"), "/schematics/kyr_core_", tree, ".mts"), {.turn = turn});
}

bool is_classic_world() { return map_setting("mg_name") == "v6"; }

// Writes the trunk and leaves of one tree where there is room for them.
class Growing {
 public:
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
    buffer_.ids[at] = id;
    buffer_.bytes[at] = 0;
  }
  Buffer buffer_;
  std::uint16_t trunk_, leaves_, snow_;
};

// A square of leaves around the trunk, thinner at the rim of the tree.
void add_spruce_layer(Growing& tree, Pos middle, int radius) {
  for (int x = -radius; x <= radius; ++x)
    for (int z = -radius; z <= radius; ++z)
      if (const Pos pos = middle + Pos{x, 0, z}; random_real() < 0.95 - 0.05 * radius && tree.is_free_or_snow(pos))
        tree.leaf(pos);
}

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
    if (std::abs(d.x) == reach && std::abs(d.z) == reach) continue;
    if (random_real() * distance(dirt, middle) < 3) set_node(dirt, {"kyr_core:podzol"});
  }
}

}  // namespace

void generate_tree(Pos pos, int type, TreeForm form) {
  if (!light_at(pos)) return;
  const bool classic = is_classic_world();
  switch (type) {
    case OAK_TREE_ID:
      if (classic) generate_v6_oak_tree(pos);
      else if (form.balloon) generate_balloon_oak_tree(pos);
      else generate_oak_tree(pos);
      break;
    case DARK_OAK_TREE_ID: generate_dark_oak_tree(pos); break;
    case SPRUCE_TREE_ID:
      if (form.two_by_two) generate_huge_spruce_tree(pos);
      else if (classic) generate_v6_spruce_tree(pos);
      else generate_spruce_tree(pos);
      break;
    case ACACIA_TREE_ID: generate_acacia_tree(pos); break;
    case JUNGLE_TREE_ID:
      if (form.two_by_two) generate_huge_jungle_tree(pos);
      else if (classic) generate_v6_jungle_tree(pos);
      else generate_jungle_tree(pos);
      break;
    case BIRCH_TREE_ID: generate_birch_tree(pos); break;
  }
  update_sapling_foliage_colors(pos);
}

void generate_oak_tree(Pos pos) { plant(pos, {-2, -1, -2}, "oak_classic"); }

void generate_balloon_oak_tree(Pos pos) {
  if (random_int(1, 12) == 1) return plant(pos, {-2, -1, -2}, "oak_balloon");
  const int form = random_int(1, 4), reach = form % 2 ? 3 : 4;
  plant(pos, {-reach, -1, -reach}, cat("oak_large_", form));
}

void generate_birch_tree(Pos pos) { plant(pos, {-2, -1, -2}, "birch"); }

void generate_spruce_tree(Pos pos) { plant(pos, {-3, -1, -3}, cat("spruce_", random_int(1, 3)), Turn::by_0); }

void generate_huge_spruce_tree(Pos pos) {
  plant(pos, {-4, -1, -5}, cat("spruce_huge_", random_int(1, 4)), Turn::by_0);
  spread_podzol(pos);
}

void generate_acacia_tree(Pos pos) {
  constexpr int reaches[] = {5, 4, 4, 3, 5, 3, 3};
  const int form = random_int(1, 7), reach = reaches[form - 1];
  plant(pos, {-reach, -1, -reach}, cat("acacia_", form));
}

void generate_dark_oak_tree(Pos pos) { plant(pos, {-3, -1, -4}, "dark_oak"); }

void generate_jungle_tree(Pos pos) { plant(pos, {-2, -1, -2}, "jungle_tree"); }

void generate_huge_jungle_tree(Pos pos) { plant(pos, {-6, -1, -7}, cat("jungle_tree_huge_", random_int(1, 2))); }

// It needs a column of air, even of its own leaves' kind.
void generate_v6_oak_tree(Pos pos) {
  constexpr int height = 5;
  for (int y = 0; y < height; ++y)
    if (node_name(pos.above(y)) != "air") return;
  for (int y = 0; y < height; ++y) set_node(pos.above(y), {"kyr_core:tree"});
  const auto leaf = [&](Pos at) {
    if (node_name(at) == "air") set_node(at, {"kyr_core:leaves"});
  };
  const auto perhaps = [] { return random_int(1, 5) <= 4; };
  for (int y = 3; y <= 5; ++y)
    for (int x = -2; x <= 2; ++x)
      for (int z = -2; z <= 2; ++z) {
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
  for (int radius = 3; radius >= 1; --radius) add_spruce_layer(tree, top.above(2 - radius), radius);
  leaf(top.above(1));
  leaf(top.above(2));

  int highest = -6;
  for (int i = 0; i < 20; ++i) {
    const int x = random_int(-3, 2), y = random_int(-6, -5);
    const Pos corner = top + Pos{x, y, random_int(-3, 2)};
    highest = std::max(highest, y);
    for (const Pos d : {Pos{0, 0, 0}, Pos{1, 0, 0}, Pos{0, 0, 1}, Pos{1, 0, 1}}) leaf(corner + d);
  }
  add_spruce_layer(tree, top.above(highest + 1), 2);
  add_spruce_layer(tree, top.above(highest + 2), 1);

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
    const bool is_placed = has_meta(foliage) && meta(foliage).whole("player_leaves") == 1;
    const Node node = get_node(foliage);
    set_node(foliage, {node.name, node.byte});
    if (is_placed) make_player_leaves(foliage);
  }
}

}  // namespace tarnwick::kyr_core
