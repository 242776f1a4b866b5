// trees.cpp: how saplings are planted and grow. Most trees are drawn in the folder "schematics"; worlds of the classic
// generator have three of their own, which are built node by node.
#include <map>
#include <stdexcept>
#include "default/parts.h"

namespace brenmoor::default_ {
namespace {

// The light a sapling needs at its own place, checked when it is due to grow and not when it is
// planted.
constexpr int needed_light = 13;
constexpr double retry_seconds = 300;

// Keyed by the name of the sapling's node and held per game, so one game's registrations do not
// show up in another.
struct Saplings {
  std::map<Name, SaplingGrowth> growths;
};
PerGame<Saplings> saplings;

bool is_snow_nearby(Pos pos) { return find_node_near(pos, 1, {"group:snowy"}).has_value(); }

// Reads the sapling's name from the map at the moment of growing, so the position is all a timer
// has to know. The calls below need no test for empty functions, because register_sapling_growth
// fills in the missing ones.
void grow(Pos pos) {
  const Name sapling = node_name(pos);
  const auto found = saplings->growths.find(sapling);
  if (found == saplings->growths.end())
    return log_warning("default.grow_sapling called on undefined sapling ", sapling);
  // Failing is not final: the default on_grow_failed starts the timer again, for another try after
  // 300 seconds.
  if (!found->second.can_grow(pos)) return found->second.on_grow_failed(pos);
  log_action("Growing sapling ", sapling, " at ", pos);
  found->second.grow(pos);
}

bool can_plant_into(const std::optional<Node>& node) {
  // No node at the position, or one without a definition, counts as a place that cannot be
  // planted.
  const ItemDef* def = node ? find_item(node->name) : nullptr;
  return def && def->buildable_to && !def->groups["plant"];  // crops stay
}

// From the sapling to the lowest corner of the drawing. Roots push ground aside, but no cellar and what stands in it.
void place(Pos sapling, Pos corner, const char* drawing, Turn turn = Turn::by_0) {
  place_schematic(sapling + corner, cat(module_folder("default"), "/schematics/", drawing, ".mts"),
      {
          .turn = turn,
          .may_overwrite =
              [sapling](Pos pos) {
                const ItemDef& there = def_at(pos);
                // The sapling's own place is allowed by position, whatever its definition says.
                // Natural stone gives way as ground content, unless is_set_up reports the place;
                // bricks and cobble do not.
                return pos == sapling || there.buildable_to || (there.ground_content && !is_set_up(pos));
              },
      });
}
// Draws anew at each call, with even chances.
const char* large_or_small(const char* large, const char* small) { return random_real() > 0.5 ? large : small; }

// The nodes around one growing tree.
class Growing {
 public:
  // The two corners have to enclose all that the tree will read or write, and each caller works
  // them out from the height it has drawn. Nothing reaches the map before write is called.
  Growing(Pos low, Pos high) : buffer_(low, high) {}
  void write() { buffer_.write(); }
  // Compares ids and not names, since ids are what the buffer holds.
  bool is(Pos pos, std::initializer_list<Name> nodes) const {
    const std::uint16_t id = buffer_.ids[buffer_.index(pos)];
    return std::ranges::any_of(nodes, [&](Name node) { return id == id_of(node); });
  }
  // "ignore" is what the buffer shows where the map is not loaded, and it counts as free.
  bool is_free(Pos pos) const { return is(pos, {"air", "ignore"}); }
  void put(Pos pos, Name node) {
    const std::size_t at = buffer_.index(pos);
    buffer_.ids[at] = id_of(node);
    // Clears what the previous node kept there, such as a direction, which would mean something
    // else for the new one.
    buffer_.bytes[at] = 0;
  }

 private:
  Buffer buffer_;
};

// How a tree with a round crown looks: size is how far leaves may reach sideways from the trunk
// and below its top, and clusters is how many extra clumps are scattered there.
struct Broadleaf {
  Name trunk, leaves;
  int size, clusters;
  bool apples;
};

// Builds the trunk, then a solid block of leaves around its top, then random clumps. The buffer
// needs room for size nodes to each side and one above the height.
void add_trunk_and_leaves(Growing& tree, Pos pos, int height, const Broadleaf& kind) {
  tree.put(pos, kind.trunk);
  // Something solid in the way is left standing, and the trunk goes on above it. With a height of
  // 4 the trunk fills the sapling's place and up to three nodes above.
  for (int y = 1; y < height; ++y)
    if (const Pos at = pos.above(y); tree.is(at, {"air", "ignore", kind.leaves})) tree.put(at, kind.trunk);
  // Fills free places only, so the trunk and earlier leaves stay as they are. For a tree with
  // apples each place has a chance of one in eight to become an apple.
  const auto fill = [&](Pos low, Pos high) {
    for (int z = low.z; z <= high.z; ++z)
      for (int y = low.y; y <= high.y; ++y)
        for (int x = low.x; x <= high.x; ++x)
          if (tree.is_free({x, y, z}))
            tree.put({x, y, z}, kind.apples && one_in(8) ? Name("default:apple") : kind.leaves);
  };
  const Pos top = pos.above(height);
  // For a size of 2 this is 3 by 3 nodes wide and 4 high, and ends one above the trunk's top.
  fill(top - Pos{1, kind.size, 1}, top + Pos{1, 1, 1});
  for (int i = 0; i < kind.clusters; ++i) {
    // The upper bound is one less than the size because a clump is two nodes wide: with size 2, x
    // is at most 1 and the clump ends at 2, the edge of the buffer.
    const int x = random_int(-kind.size, kind.size - 1), y = random_int(-kind.size, 0),
              z = random_int(-kind.size, kind.size - 1);
    fill(top + Pos{x, y, z}, top + Pos{x + 1, y + 1, z + 1});
  }
}

void grow_classic_apple_tree(Pos pos, bool apples) {
  const int height = random_int(4, 5);
  Growing tree(pos - Pos{2, 0, 2}, pos + Pos{2, height + 1, 2});
  add_trunk_and_leaves(tree, pos, height, {"default:tree", "default:leaves", 2, 8, apples});
  tree.write();
}

class Pine : public Growing {
 public:
  // Three to each side for the widest layer, and three above the top for the snow on the tip.
  Pine(Pos pos, Pos top, bool snow) : Growing(pos - Pos{3, 0, 3}, top + Pos{3, 3, 3}), snow_(snow) {}
  void needles(Pos pos) {
    // Snow may be replaced, because a lower branch may already have left its cover where a higher
    // one now grows.
    if (is(pos, {"air", "ignore", "default:snow"})) put(pos, "default:pine_needles");
  }
  void cover(Pos pos) {
    // Covers free places only, so snow does not replace needles that are already there.
    if (snow_ && is_free(pos)) put(pos, "default:snow");
  }
  void branch(Pos pos) {
    needles(pos);
    cover(pos.above());
  }
  void layer(Pos middle, int radius) {
    for (int x = -radius; x <= radius; ++x)
      for (int z = -radius; z <= radius; ++z)
        if (random_real() < 0.95 - 0.05 * radius) branch(middle + Pos{x, 0, z});
  }

 private:
  bool snow_;
};

void grow_classic_pine_tree(Pos pos, bool snow) {
  const Pos top = pos.above(random_int(9, 13));
  Pine tree(pos, top, snow);
  // The cone of the tip: radius 3 one below the top, 2 at the top and 1 just above it.
  for (int radius = 3; radius >= 1; --radius) tree.layer(top.above(2 - radius), radius);
  tree.needles(top.above(1));
  tree.needles(top.above(2));
  tree.cover(top.above(3));

  // Starts at the lowest height a clump can have, so the first draw sets it properly.
  int highest = -6;
  // Twenty flat clumps of 2 by 2 nodes, five or six below the top, make the lower ring of
  // branches.
  for (int i = 0; i < 20; ++i) {
    const int x = random_int(-3, 2), y = random_int(-6, -5), z = random_int(-3, 2);
    highest = std::max(highest, y);
    for (const Pos part : {Pos{0, 0, 0}, Pos{1, 0, 0}, Pos{0, 0, 1}, Pos{1, 0, 1}})
      tree.branch(top + Pos{x, y, z} + part);
  }
  // Closes the ring with two smaller layers above its highest clump: if that is at -5, they lie at
  // -4 and -3.
  tree.layer(top.above(highest + 1), 2);
  tree.layer(top.above(highest + 2), 1);

  // The trunk comes last, so that it can push through the needles and snow laid down before. The
  // sapling's place is set without a test, as the sapling is not among the nodes that may be
  // replaced.
  tree.put(pos, "default:pine_tree");
  for (Pos at = pos.above(); at.y <= top.y; at = at.above())
    if (tree.is(at, {"air", "ignore", "default:pine_needles", "default:snow"})) tree.put(at, "default:pine_tree");
  tree.write();
}

}  // namespace

bool can_grow(Pos pos) {
  const auto soil = find_node(pos.below());
  // A place whose light is not known counts as dark, and a missing node below counts as no soil,
  // so the sapling waits.
  return soil && group(*soil, "soil") && light_at(pos).value_or(0) >= needed_light;
}

void on_grow_failed(Pos pos) { start_timer(pos, retry_seconds); }

// Set up at compile time, so it is usable before any start-up code runs. Whatever grows saplings
// through it follows a later replacement.
constinit Replaceable<void(Pos)> grow_sapling{grow};

// Adds or replaces the way a sapling grows. A missing grow function throws before anything is
// stored, while the other two fall back to the defaults above.
void register_sapling_growth(Name sapling, const SaplingGrowth& growth) {
  if (!growth.grow) throw std::logic_error(cat(sapling, " needs a function that grows it"));
  SaplingGrowth& stored = saplings->growths[sapling] = growth;
  if (!stored.can_grow) stored.can_grow = can_grow;
  if (!stored.on_grow_failed) stored.on_grow_failed = on_grow_failed;
}

const std::map<Name, SaplingGrowth>& sapling_growth_defs() { return saplings->growths; }

// Plants a sapling if the place, its support and the protection allow it, and returns the stack
// that is left. The corners low and high are relative to the sapling and span the space the grown
// tree will need.
ItemStack sapling_on_place(
    ItemStack stack, Object placer, const Pointed& pointed, Name sapling, Pos low, Pos high, double interval) {
  if (pointed.kind != Pointed::node) return stack;
  if (const Answer clicked = click_pointed_node(stack, placer, pointed)) return *clicked;
  Pos pos = pointed.under;
  // Tries the clicked node first, such as grass to be replaced, and only if that fails moves pos
  // to the place in front of it. The code below relies on this assignment.
  if (!can_plant_into(find_node(pos)) && !can_plant_into(find_node(pos = pointed.above))) return stack;
  if (!has_support(pos, {sapling, 0})) return stack;
  const std::string& name = placer.name();
  if (is_protected(pos, name)) {
    record_violation(pos, name);
    return stack;
  }
  // The sapling itself may be allowed here, but a tree would grow into someone's area, so it is
  // refused now and the player is told why.
  if (protected_in(pos + low, pos + high, name, interval)) {
    record_violation(pos, name);
    tell(name, S("@1 will intersect protection on growth.", stack.description()));
    return stack;
  }

  if (placer) log_player_action(placer, "places node", sapling, "at", pos);
  // Read before the node is set, because the handlers below get to see what was there.
  const Node old = find_node(pos).value_or(Node{}), placed{sapling, 0};
  set_node(pos, placed);
  bool keep_item = is_creative(name);
  if (const auto& after_place = item_def(sapling).after_place) keep_item |= after_place(pos, placer, stack, pointed);
  // The |= has no short cut, so every handler runs even when an earlier one has already asked to
  // keep the item.
  for (const auto& f : on_place.all()) keep_item |= f(pos, placed, placer, old, stack, pointed);
  if (!keep_item) stack.take();
  return stack;
}

constinit Replaceable<void(Pos, bool)> grow_tree{grow_classic_apple_tree}, grow_pine_tree{grow_classic_pine_tree};

// The classic jungle tree, with size 3 and 30 clumps. Its buffer starts one node lower than that
// of the apple tree, to hold the roots.
void grow_jungle_tree(Pos pos) {
  const int height = random_int(8, 12);
  Growing tree(pos - Pos{3, 1, 3}, pos + Pos{3, height + 1, 3});
  add_trunk_and_leaves(tree, pos, height, {"default:jungletree", "default:jungleleaves", 3, 30, false});
  for (int x = -1; x <= 1; ++x)
    for (int z = -1; z <= 1; ++z) {
      // Leaves out about one root in three, so that the foot looks uneven.
      if (random_int(1, 3) == 1) continue;
      const Pos root = pos + Pos{x, 0, z};
      // A root prefers to fill a gap below the ground line; where there is ground, it lies beside
      // the trunk if that place is free.
      if (tree.is_free(root.below())) tree.put(root.below(), "default:jungletree");
      else if (tree.is_free(root)) tree.put(root, "default:jungletree");
    }
  tree.write();
}

void grow_new_apple_tree(Pos pos) { place(pos, {-3, -1, -3}, "apple_tree_from_sapling", Turn::random); }
void grow_new_jungle_tree(Pos pos) { place(pos, {-2, -1, -2}, "jungle_tree_from_sapling", Turn::random); }
// Begins five nodes below the sapling, where the other trees begin one below.
void grow_new_emergent_jungle_tree(Pos pos) {
  place(pos, {-3, -5, -3}, "emergent_jungle_tree_from_sapling", Turn::random);
}
constinit Replaceable<void(Pos)> grow_new_pine_tree{[](Pos pos) {
  place(pos, {-2, -1, -2}, large_or_small("pine_tree_from_sapling", "small_pine_tree_from_sapling"));
}};
constinit Replaceable<void(Pos)> grow_new_snowy_pine_tree{[](Pos pos) {
  place(pos, {-2, -1, -2}, large_or_small("snowy_pine_tree_from_sapling", "snowy_small_pine_tree_from_sapling"),
      Turn::random);
}};
void grow_new_acacia_tree(Pos pos) { place(pos, {-4, -1, -4}, "acacia_tree_from_sapling", Turn::random); }
void grow_new_aspen_tree(Pos pos) { place(pos, {-2, -1, -2}, "aspen_tree_from_sapling"); }
void grow_bush(Pos pos) { place(pos, {-1, -1, -1}, "bush"); }
// Starts at the sapling's own height, so unlike the other bushes it leaves the soil alone.
void grow_blueberry_bush(Pos pos) { place(pos, {-1, 0, -1}, "blueberry_bush"); }
void grow_acacia_bush(Pos pos) { place(pos, {-1, -1, -1}, "acacia_bush"); }
void grow_pine_bush(Pos pos) { place(pos, {-1, -1, -1}, "pine_bush"); }
void grow_large_cactus(Pos pos) { place(pos, {-2, -1, -2}, "large_cactus", Turn::random); }

// Chooses how each sapling grows by the map generator, so it needs that setting to be known. The
// load action at the end gives old saplings a timer of 300 to 1500 seconds, drawn one by one so
// that a forest does not grow all at once.
void load_trees() {
  if (map_setting("mg_name") == "v6") {
    // One tree in four bears apples. The call goes through grow_tree when the sapling grows, so a
    // replacement made after loading still counts.
    register_sapling_growth("default:sapling", {.grow = [](Pos pos) { grow_tree(pos, random_int(1, 4) == 1); }});
    register_sapling_growth("default:junglesapling", {.grow = grow_jungle_tree});
    register_sapling_growth(
        "default:pine_sapling", {.grow = [](Pos pos) { grow_pine_tree(pos, is_snow_nearby(pos)); }});
  } else {
    register_sapling_growth("default:sapling", {.grow = grow_new_apple_tree});
    register_sapling_growth("default:junglesapling", {.grow = grow_new_jungle_tree});
    register_sapling_growth("default:pine_sapling",
        {
            .grow =
                [](Pos pos) {
                  // Snow is looked for when the tree grows, so a sapling planted before the snow
                  // came still turns into a snowy pine.
                  if (is_snow_nearby(pos)) grow_new_snowy_pine_tree(pos);
                  else grow_new_pine_tree(pos);
                },
        });
  }
  // From here on the saplings grow the same way with every generator.
  register_sapling_growth("default:acacia_sapling", {.grow = grow_new_acacia_tree});
  register_sapling_growth("default:aspen_sapling", {.grow = grow_new_aspen_tree});
  register_sapling_growth("default:bush_sapling", {.grow = grow_bush});
  register_sapling_growth("default:blueberry_bush_sapling", {.grow = grow_blueberry_bush});
  register_sapling_growth("default:acacia_bush_sapling", {.grow = grow_acacia_bush});
  register_sapling_growth("default:pine_bush_sapling", {.grow = grow_pine_bush});
  register_sapling_growth("default:emergent_jungle_sapling", {.grow = grow_new_emergent_jungle_tree});

  // In old worlds they grew without timers.
  register_load_action({
      .name = "default:convert_saplings_to_node_timer",
      .nodes = {"default:sapling", "default:junglesapling", "default:pine_sapling", "default:acacia_sapling",
          "default:aspen_sapling"},
      .action = [](Pos pos) { start_timer(pos, random_int(300, 1500)); },
  });
}

}  // namespace brenmoor::default_
