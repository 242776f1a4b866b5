// world_rules.cpp: the world changes by itself. Lava hardens, cactus and papyrus grow, grass spreads and fades, cobble
// gets mossy, and leaves fall when their tree is gone.
#include <stdexcept>
#include "default/parts.h"
#include "engine/mapgen/hardening.h"

namespace brenmoor::default_ {
namespace {

// The light applies to cactus and papyrus as well as to spreading grass. The height counts the
// whole column, its lowest node included.
constexpr int growing_light = 13, highest_column = 4;
// Used twice: to pick the papyrus worth looking at, and to test the node right under it.
constexpr Name papyrus_soils[] = {"default:dirt", "default:dirt_with_grass", "default:dirt_with_dry_grass",
    "default:dirt_with_rainforest_litter", "default:dry_dirt", "default:dry_dirt_with_dry_grass"};

struct Moss {
  Name node, becomes;
};
// A new pair works without further changes, as load_world_rules also takes the nodes to watch from
// this table.
constexpr Moss moss_correspondences[] = {
    {"default:cobble", "default:mossycobble"},
    {"stairs:slab_cobble", "stairs:slab_mossycobble"},
    {"stairs:stair_cobble", "stairs:stair_mossycobble"},
    {"stairs:stair_inner_cobble", "stairs:stair_inner_mossycobble"},
    {"stairs:stair_outer_cobble", "stairs:stair_outer_mossycobble"},
    {"walls:cobble", "walls:mossycobble"},
};

struct WorldRules {
  bool in_dig_up = false;  // what is dug there must not dig on by itself
  // Read from the settings when the rules are created; decay_leaf uses it to let the specks of a
  // leaf fall.
  double gravity = settings().number("movement_gravity", 9.81);
};
PerGame<WorldRules> world_rules;

// The empty name stands for anything that isn't lava.
Name rock_of(const Node& lava) {
  if (!group(lava, "lava")) return {};
  return lava.name == "default:lava_source" ? Name("default:obsidian") : Name("default:stone");
}

// harden() gets the rock for this node and also rock_of itself, so that it can ask the same about
// other nodes.
void harden_lava(Pos pos, const Node& lava) {
  harden(pos, rock_of(lava), rock_of);
  play_sound({"default_cool_lava", 0.2}, {.pos = Vec(pos), .distance = 16}, true);
}

// One more on top of the column that stands here.
bool grow_column(Pos pos, Name plant) {
  // Climbs from the given node, so afterwards pos is the first place above the plants. Three
  // cactuses give height 3 and a fourth is set there, if that place is air and light enough. At
  // four the loop stops and nothing grows.
  int height = 0;
  for (; node_name(pos) == plant && height < highest_column; pos = pos.above()) ++height;
  if (height == highest_column || node_name(pos) != "air" || light_at(pos).value_or(0) < growing_light) return false;
  return set_node(pos, {plant});
}

bool add_cactus(Pos pos, const Node& cactus) {
  // A byte of 4 or more means the cactus lies on its side. As sand must be right below, only the
  // lowest cactus of a column makes it grow.
  return cactus.byte < 4 && group(get_node(pos.below()), "sand") && grow_column(pos, "default:cactus");
}

bool add_papyrus(Pos pos, const Node&) {
  const Pos soil = pos.below();
  // Water is looked for around the soil, not the plant: three nodes away is near enough, four is
  // not.
  return matches(node_name(soil), papyrus_soils) && find_node_near(soil, 3, {"group:water"}) &&
         grow_column(pos, "default:papyrus");
}

bool keep_leaves(Pos pos, Object placer, ItemStack&, const Pointed&) {
  // Byte 1 marks leaves as placed by a player, and loosen_leaves passes over them. What isn't a
  // player leaves the byte as it is.
  if (placer.is_player()) set_node(pos, {node_name(pos), 1});
  return false;
}

void spread_grass(Pos pos, const Node&) {
  // Light comes first, so dirt under stone stays bare even beside grass.
  if (light_at(pos.above()).value_or(0) < growing_light) return;
  // A neighbour decides before the plant above does: dirt under grass but beside snowy dirt
  // becomes snowy.
  if (const auto neighbour = find_node_near(pos, 1, {"group:spreading_dirt_type"})) {
    set_node(pos, {node_name(*neighbour)});
    return;
  }
  // The group grass is asked before dry_grass, so a plant that belongs to both makes green grass.
  const Name above = node_name(pos.above());
  if (above == "default:snow") set_node(pos, {"default:dirt_with_snow"});
  else if (group(above, "grass")) set_node(pos, {"default:dirt_with_grass"});
  else if (group(above, "dry_grass")) set_node(pos, {"default:dirt_with_dry_grass"});
}

void fade_grass(Pos pos, const Node& ground) {
  const Name above = node_name(pos.above());
  const ItemDef* cover = find_item(above);
  // Glass lets light through and isn't liquid, so the ground stays. Water lets light through but
  // is liquid, so grass fades under it, as it does under stone. An unknown node or "ignore" tells
  // nothing about the cover and changes nothing.
  if (!cover || above == "ignore" || ((cover->light_passes || cover->sunlight_passes) && cover->liquid == Liquid::none))
    return;
  set_node(pos, {ground.name == "default:dry_dirt_with_dry_grass" ? Name("default:dry_dirt") : Name("default:dirt")});
}

void grow_moss(Pos pos, const Node& cobble) {
  // The byte is carried over, so a stair keeps its direction when it gets mossy.
  for (const Moss& moss : moss_correspondences)
    if (cobble.name == moss.node) set_node(pos, {moss.becomes, cobble.byte});
}

// Runs when a trunk is gone, but removes nothing itself: it gives the leaves within the radius a
// timer of 2 to 12 seconds, in tenths. Leaves whose timer already runs keep it, so felling the
// next trunk doesn't put off their fall.
void loosen_leaves(Pos trunk, const LeafDecay& decay) {
  const Pos reach{decay.radius, decay.radius, decay.radius};
  for (const Pos leaf : find_nodes(trunk - reach, trunk + reach, decay.leaves))
    if (get_node(leaf).byte != 1 && !timer_at(leaf)) start_timer(leaf, random_int(20, 120) / 10.0);
}

void decay_leaf(Pos pos, const LeafDecay& decay) {
  // Asked only now, as another trunk may still be in reach. Such a leaf stays, without a new
  // timer, until a trunk near it is removed.
  if (find_node_near(pos, decay.radius, decay.trunks)) return;
  // Read before the node is removed, since both the drops and the specks need it.
  const Node leaf = get_node(pos);
  // A drop that is itself one of the decaying nodes is lost, unless it has the group
  // leafdecay_drop. So leaves vanish, while saplings and apples fall, scattered by up to half a
  // node.
  for (const ItemStack& item : node_drops(leaf))
    if (!std::ranges::count(decay.leaves, item.name) || group(item.name, "leafdecay_drop"))
      add_item(Vec(pos) + Vec{random_real(-0.5, 0.5), random_real(-0.5, 0.5), random_real(-0.5, 0.5)}, item);
  // The place has to be empty before its neighbours are checked for falling.
  remove_node(pos);
  check_falling_around(pos);
  constexpr Vec half{0.5, 0.5, 0.5};
  add_spawner({
      .pos = {pos - half, pos + half},
      .velocity = {{-0.5, -1, -0.5}, {0.5, 0, 0.5}},
      .acceleration = Vec{0, -world_rules->gravity, 0},
      .size = 0,
      .amount = 8,
      .seconds = 0.001,
      .node = leaf.name,
  });
}

}  // namespace

// The periodic rules below call these through lambdas, so a replacement made after loading still
// takes effect.
constinit Replaceable<void(Pos, const Node&)> cool_lava{harden_lava};
constinit Replaceable<bool(Pos, const Node&)> grow_cactus{add_cactus}, grow_papyrus{add_papyrus};
constinit Replaceable<bool(Pos, Object, ItemStack&, const Pointed&)> after_place_leaves{keep_leaves};

void dig_up(Pos pos, const Node& node, Object digger, int max_height) {
  // Digging a node above can lead back here through that node's own handler. The flag ends such a
  // call at once and leaves the whole column to the outer loop.
  if (world_rules->in_dig_up || !digger) return;
  world_rules->in_dig_up = true;
  // Clears the flag however the function is left, even by an exception; otherwise no column could
  // be dug up again in this game.
  struct End {
    ~End() { world_rules->in_dig_up = false; }
  } end;
  // Goes upwards and stops at the first node that is of another kind or can't be dug, so what
  // stands above a protected node stays.
  for (int y = 1; y <= max_height; ++y) {
    const Node above = get_node(pos.above(y));
    if (above.name != node.name || !dig_node(pos.above(y), above, digger)) break;
  }
}

// Empty lists or a radius of 0 are refused while loading. Both handlers hold their own copy of
// decay, since the argument may be gone when they run. A node has room for one rule: registering
// it again replaces the earlier handler.
void register_leafdecay(const LeafDecay& decay) {
  if (!decay.trunks.size() || !decay.leaves.size() || !decay.radius)
    throw std::logic_error("leaves decay around trunks, within a radius");
  for (const Name trunk : decay.trunks)
    edit_item(trunk).after_destruct = [decay](Pos pos) { loosen_leaves(pos, decay); };
  for (const Name leaves : decay.leaves) edit_item(leaves).on_timer = [decay](Pos pos) { decay_leaf(pos, decay); };
}

void load_world_rules() {
  // Switched off, lava no longer hardens by itself, but cool_lava can still be called.
  if (settings().flag("enable_lavacooling", true))
    register_periodic({
        .label = "Lava cooling",
        .nodes = {"default:lava_source", "default:lava_flowing"},
        .neighbours = {"group:cools_lava", "group:water"},
        .interval = 2,
        .chance = 2.0,
        .catch_up = false,
        .action = [](Pos pos, const Node& node) { cool_lava(pos, node); },
    });
  // Sand as a neighbour may also lie beside the cactus, so add_cactus looks again at the node
  // below.
  register_periodic({
      .label = "Grow cactus",
      .nodes = {"default:cactus"},
      .neighbours = {"group:sand"},
      .interval = 12,
      .chance = 83.0,
      .action = [](Pos pos, const Node& node) { grow_cactus(pos, node); },
  });
  register_periodic({
      .label = "Grow papyrus",
      .nodes = {"default:papyrus"},
      .neighbours = {papyrus_soils, std::size(papyrus_soils)},
      .interval = 14,
      .chance = 71.0,
      .action = [](Pos pos, const Node& node) { grow_papyrus(pos, node); },
  });
  register_periodic({
      .label = "Grass spread",
      .nodes = {"default:dirt"},
      .neighbours = {"air", "group:grass", "group:dry_grass", "default:snow"},
      .interval = 6,
      .chance = 50.0,
      .catch_up = false,
      .action = spread_grass,
  });
  register_periodic({
      .label = "Grass covered",
      .nodes = {"group:spreading_dirt_type", "default:dry_dirt_with_dry_grass"},
      .interval = 8,
      .chance = 50.0,
      .catch_up = false,
      .action = fade_grass,
  });
  List<Name> cobbles{};
  for (const Moss& moss : moss_correspondences) cobbles.add(moss.node);
  register_periodic({
      .label = "Moss growth",
      .nodes = cobbles,
      .neighbours = {"group:water"},
      .interval = 16,
      .chance = 200.0,
      .catch_up = false,
      .action = grow_moss,
  });
}

}  // namespace brenmoor::default_
