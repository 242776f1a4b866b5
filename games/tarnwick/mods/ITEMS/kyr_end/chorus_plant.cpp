// chorus_plant.cpp: the tree of the End. Live flowers grow into stems that bear new flowers, until they are too old or
// have no room; its fruit takes whoever eats it somewhere else.
#include <deque>
#include <set>
#include "doc/doc.h"
#include "kyr_end/parts.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_end {
namespace {

constexpr Name live_flower = "kyr_end:chorus_flower", dead_flower = "kyr_end:chorus_flower_dead",
               stem = "kyr_end:chorus_plant", fruit = "kyr_end:chorus_fruit", popped = "kyr_end:chorus_fruit_popped",
               end_stone = "kyr_end:end_stone";
// A flower that would come out at this age is set as a dead one. Only growing sideways adds to the
// age, so a flower of age 4 still grows upward alive, but its side flowers are dead.
constexpr int MAX_FLOWER_AGE = 5;
// Level neighbours only. Growth picks one of them by a random number from 1 to 4, less one, so the
// count must stay in step with that range.
constexpr Pos sides[] = {{-1, 0, 0}, {1, 0, 0}, {0, 0, -1}, {0, 0, 1}};

struct State {
  std::set<Pos> falling_apart;  // these are being removed: their own loss sets off nothing more
  // Shared by all periodic growth, which therefore draws from one sequence that starts from the
  // world's seed.
  Random growth{static_cast<std::int64_t>(world_seed())};
};
PerGame<State> state;

// Growth

bool has_room(Pos above) {
  // The place above a flower and its four level neighbours must all be plain air; a node that
  // could be built over still counts as an obstacle.
  return node_name(above) == "air" && std::ranges::all_of(sides, [&](Pos side) {
    return node_name(above + side) == "air";
  });
}

// The stems right below a flower, four at most, and whether any of them branches.
struct Trunk {
  int height;
  bool branches;
};
// Walks down from the flower and stops at the first node that is no stem. With three stems below,
// the second of which has a stem beside it, the result is height 3 and branching. Without a stem
// right below, it is height 0 and not branching.
Trunk trunk_below(Pos flower) {
  Trunk trunk{};
  while (trunk.height < 4 && node_name(flower.below(trunk.height + 1)) == stem) {
    ++trunk.height;
    for (Pos side : sides) trunk.branches = trunk.branches || node_name(flower.below(trunk.height) + side) == stem;
  }
  return trunk;
}

// In percent, by height and whether it branches; the highest branching ones grow no more.
constexpr int upward_chance[][2] = {{100, 100}, {100, 100}, {60, 50}, {40, 25}, {20, 0}};

// Where new flowers come, and how old they are.
struct Growth {
  std::vector<Pos> places;
  int age;
};
Growth next_flowers(Pos pos, int age, Random& random) {
  const Trunk trunk = trunk_below(pos);
  // The height is between 0 and 4, which fits the five rows of the table. A flower on two stems
  // goes up in 60 of 100 cases, or in 50 when they branch.
  const int chance = upward_chance[trunk.height][trunk.branches];
  // No places at all means that the flower dies: the caller turns it into a dead one.
  if (!has_room(pos.above()) || !chance) return {{}, age};
  if (random.next(1, 100) <= chance) return {{pos.above()}, age};
  Growth growth{{}, age + 1};
  // A branching trunk may draw 0 tries, which also ends in death. The same side can be drawn twice
  // and then stands in the list twice; the caller skips the second, as the first flower is there
  // by then. Here only the node under the new place is looked at, and whether the place itself is
  // free is left to the caller.
  for (std::int64_t left = trunk.branches ? random.next(0, 3) : random.next(1, 4); left > 0; --left) {
    const Pos place = pos + sides[random.next(1, 4) - 1];
    if (node_name(place.below()) == "air") growth.places.push_back(place);
  }
  return growth;
}

// Placing

// A click on the target's own handler goes first, then the rule; the usual placement leaves out the placer's sound.
template <class Rule> Answer place_by(ItemStack& stack, Object placer, const Pointed& pointed, Rule may_stand) {
  // The stack goes back unchanged whenever the rule or the pointing rules out a placement.
  if (pointed.kind != Pointed::node) return stack;
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  // When the node pointed at gives way to building, the new node goes into its place; otherwise it
  // goes in front of it. The rule gets the target first and the node on the other side second.
  const bool into = def_at(pointed.under).buildable_to;
  if (!may_stand(into ? pointed.under : pointed.above, into ? pointed.above : pointed.under)) return stack;
  const Placed placed = place_node(stack, placer, pointed, {});
  if (placed.pos) play_sound(kyr_sounds::node_sound_wood_defaults().place, {.pos = *placed.pos}, true);
  return placed.stack;
}

bool flower_may_stand(Pos pos) {
  // On a stem or end stone the sides don't matter. Hanging free over air it needs exactly one stem
  // beside it, so a gap between two stems is refused.
  const Name below = node_name(pos.below());
  if (below == stem || below == end_stone) return true;
  return below == "air" && std::ranges::count_if(sides, [&](Pos side) { return node_name(pos + side) == stem; }) == 1;
}
Answer place_flower(ItemStack& stack, Object placer, const Pointed& pointed) {
  return place_by(stack, placer, pointed, [](Pos target, Pos) { return flower_may_stand(target); });
}
Answer place_stem(ItemStack& stack, Object placer, const Pointed& pointed) {
  // A stem asks only about the node it is set against, not about what lies below. The group takes
  // in live and dead flowers too, as all three nodes carry it.
  return place_by(stack, placer, pointed, [](Pos, Pos support) {
    const Name node = node_name(support);
    return node == end_stone || group(node, "chorus_plant") > 0;
  });
}

// The fruit

bool is_safe(Pos pos) {
  const ItemDef& def = def_at(pos);
  return !def.walkable && def.liquid == Liquid::none && def.damage_per_second <= 0;
}

// Down from a place to the ground, which must have room for a person above it.
std::optional<Pos> landing_below(Pos from) {
  // The first walkable node on the way down decides, even if it is no good. Ground at t = 6 is six
  // below the start and is taken if the two nodes over it are free of liquid and harm. Ground at t
  // = 0 or 1 is refused, since the start then lies in it or right on it. Void, unknown or unloaded
  // nodes end the search.
  for (int t = 0; t <= 16; ++t) {
    const Pos pos = from.below(t);
    const Name node = node_name(pos);
    const ItemDef* def = find_item(node);
    if (!def || node == "kyr_core:void" || node == "ignore") return {};
    if (!def->walkable) continue;
    return t >= 2 && is_safe(pos.above()) && is_safe(pos.above(2)) ? std::optional(pos) : std::nullopt;
  }
  return {};
}

// Draws up to 16 places from a cube that reaches 8 nodes each way, and takes the first with good
// ground below. If none has it, the player stays and no sound is played.
void random_teleport(Player player) {
  constexpr int attempts = 16, reach = 8;
  const Vec p = player.pos();
  // Feet rest on a node's upper face, at half a unit, so rounding up gives the node they are in:
  // 8.5 becomes 9.
  const Pos middle{node_at(p).x, static_cast<int>(std::ceil(p.y)), node_at(p).z};
  for (int i = 0; i < attempts; ++i) {
    const auto near = [](int at) { return random_int(at - reach, at + reach); };
    const int x = near(middle.x), y = near(middle.y), z = near(middle.z);
    const std::optional<Pos> ground = landing_below({x, y, z});
    if (!ground) continue;
    // Nodes are centred on whole numbers, so ground at height 64 has its top at 64.5.
    const Vec to = Vec(*ground) + Vec{0, 0.5, 0};
    teleport(player, to);
    play_sound({"kyr_end_teleport", 0.8}, {.pos = to, .distance = 16}, true);
    return;
  }
}

// Definitions

// Lava takes a part without digging it.
void fall_apart_at_lava(Pos lost) {
  constexpr Pos one{1, 1, 1};
  // A place that holds a chorus part again has lost nothing, as when a growing flower was replaced
  // by its stem. Without lava in the 3 by 3 by 3 cube around it the loss came some other way, and
  // digging and blasts have handlers of their own.
  if (group(get_node(lost), "chorus_plant") || !count_nodes(lost - one, lost + one, {"group:lava"})) return;
  detach_chorus_plant(lost);
}

// What all three nodes have in common.
ItemDef chorus_node(Text description, Text longdesc) {
  // Each way to lose a part leads to detach_chorus_plant: after_dig for digging, on_blast for
  // explosions, after_destruct for lava. The last waits with after(0), because it must see what
  // stands in the place afterwards. Callers add to the returned definition before they register
  // it.
  return ItemDef{
      .description = description,
      .groups = {{"handy", 1}, {"axey", 1}, {"deco_block", 1}, {"dig_by_piston", 1}, {"destroy_by_lava_flow", 1},
          {"chorus_plant", 1}},
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .draw = Draw::boxes,
      .light_passes = true,
      .sunlight_passes = true,
      .after_destruct = [](Pos pos) { after(0, [pos] { fall_apart_at_lava(pos); }); },
      .after_dig = check_detach_chorus_plant,
      .fields = {_kyr_hardness(0.4), _kyr_blast_resistance(0.4), on_blast(check_blast_chorus_plant),
          _doc_items_longdesc(longdesc)},
  };
}

// A cube with a plate on each face.
constexpr Box flower_boxes[] = {{-0.375, -0.375, -0.375, 0.375, 0.375, 0.375},
    {-0.375, 0.375, -0.375, 0.375, 0.5, 0.375}, {-0.375, -0.5, -0.375, 0.375, -0.375, 0.375},
    {0.375, -0.375, -0.375, 0.5, 0.375, 0.375}, {-0.5, -0.375, -0.375, -0.375, 0.375, 0.375},
    {-0.375, -0.375, 0.375, 0.375, 0.375, 0.5}, {-0.375, -0.375, -0.5, 0.375, 0.375, -0.375}};

// A cube with an arm toward each neighbour that it holds on to.
Boxes stem_boxes() {
  constexpr double arm = 0.1875;
  Boxes boxes{Boxes::connected, {{-0.25, -0.25, -0.25, 0.25, 0.25, 0.25}}};
  // The sides go up, down, -Z, -X, +Z, +X. Each arm starts at the face of the cube, 0.25 from the
  // centre, and ends at the edge of the node, so that it meets its neighbour.
  boxes.sides[0] = {{-arm, 0.25, -arm, arm, 0.5, arm}};
  boxes.sides[1] = {{-arm, -0.5, -0.25, arm, -0.25, 0.25}};
  boxes.sides[2] = {{-arm, -arm, -0.5, arm, arm, -0.25}};
  boxes.sides[3] = {{-0.5, -arm, -arm, -0.25, arm, arm}};
  boxes.sides[4] = {{-arm, -arm, 0.25, arm, arm, 0.5}};
  boxes.sides[5] = {{0.25, -arm, -arm, 0.5, arm, arm}};
  return boxes;
}

void register_nodes() {
  constexpr Box whole{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5};
  ItemDef flower = chorus_node(S("Chorus Flower"),
      S("A chorus flower is the living part of a chorus plant. It grows step by step "
        "into a tall plant. It may die of old age, and it dies when it can't grow."));
  flower.placement_prediction = Text("");
  flower.on_place = place_flower;
  flower.tiles = {"kyr_end_chorus_flower.png"};
  flower.node_box = {Boxes::fixed_, {flower_boxes, std::size(flower_boxes)}};
  // The whole node can be pointed at, although the shape leaves its edges open.
  flower.selection_box = {whole};
  flower.fields.add(_tt_help(S("Grows on end stone")));
  flower.fields.add(_doc_items_usagehelp(S(
      "Place it and wait for it to grow. It can only be placed on top of end stone, on top of a "
      "chorus plant stem, or at the side of exactly one chorus plant stem.")));
  register_node(live_flower, flower);

  ItemDef dead = chorus_node(S("Dead Chorus Flower"),
      S("This is part of a chorus plant. It doesn't grow. Harvest it "
        "to get a fresh chorus flower, which can grow again."));
  dead.groups.add({"not_in_creative_inventory", 1});
  dead.tiles = {"kyr_end_chorus_flower_dead.png"};
  dead.node_box = {Boxes::fixed_, {flower_boxes, std::size(flower_boxes)}};
  dead.selection_box = {whole};
  dead.drop = live_flower;
  register_node(dead_flower, dead);

  ItemDef plant = chorus_node(S("Chorus Plant Stem"),
      S("The stem holds a chorus plant together. It needs end stone as its soil and is grown from chorus flowers."));
  plant.placement_prediction = Text("");
  plant.on_place = place_stem;
  plant.tiles = {"kyr_end_chorus_plant.png"};
  plant.node_box = stem_boxes();
  // End stone is no part of the plant but holds it, so stems reach an arm toward it as well.
  plant.connects_to = {"group:chorus_plant", end_stone};
  plant.drop = {1, {{{"kyr_end:chorus_fruit"}, 2}}};
  plant.fields.add(_doc_items_usagehelp(S("The stem attaches itself to end stone and other chorus blocks.")));
  register_node(stem, plant);
}

void register_fruit() {
  // Serves both with and without a node pointed at, so the fruit can be eaten either way. The 4 is
  // the same as in the eatable group below and should change along with it.
  const kyr_util::PlaceHandler eat = [](ItemStack& stack, Object user, const Pointed& pointed) {
    return kyr_hunger::eat_with_effect(stack, user, pointed, 4, random_teleport);
  };
  register_craftitem(fruit,
      ItemDef{
          .description = S("Chorus Fruit"),
          .groups = {{"food", 2}, {"transport", 1}, {"eatable", 4}, {"can_eat_when_full", 1}},
          .inventory_image = "kyr_end_chorus_fruit.png",
          .wield_image = "kyr_end_chorus_fruit.png",
          .on_place = eat,
          .on_secondary_use = eat,
          .fields = {_kyr_saturation(2.4), _tt_help(S("Randomly teleports you when eaten")),
              _doc_items_longdesc(S(
                  "A chorus fruit is an edible fruit of the chorus plant, which grows in the End. Eating it "
                  "teleports you to the top of a random solid block nearby, unless you would end up inside a liquid, "
                  "a solid or a harmful block. The teleport may fail when there are few or no such places."))},
      });
  register_craftitem(popped,
      ItemDef{
          .description = S("Popped Chorus Fruit"),
          .groups = {{"craftitem", 1}},
          .inventory_image = "kyr_end_chorus_fruit_popped.png",
          .wield_image = "kyr_end_chorus_fruit_popped.png",
          .fields = {_doc_items_longdesc(doc::sub::items::temp::craftitem())},
      });
  register_cooking(popped, fruit, 10);
}

}  // namespace

void load_chorus_plant() {
  register_nodes();
  register_fruit();
  // One step for one flower at a time. The flowers it returns are left alone here and wait for
  // their own turn.
  register_periodic({
      .label = "Chorus plant growth",
      .nodes = {live_flower},
      .interval = 35,
      .chance = 4.0,
      .action = [](Pos pos, const Node& flower) { grow_chorus_plant_step(pos, flower, state->growth); },
  });
}

// The flower's byte holds its age, and the new flowers get theirs the same way. Returns just the
// live flowers that were set, so that a caller can go on from them.
std::vector<Pos> grow_chorus_plant_step(Pos pos, const Node& flower, Random& random) {
  const Growth growth = next_flowers(pos, flower.byte, random);
  std::vector<Pos> alive;
  for (Pos place : growth.places) {
    if (!def_at(place).buildable_to) continue;  // a flower of the same step, or what somebody has built
    if (growth.age >= MAX_FLOWER_AGE) {
      set_node(place, {dead_flower});
      continue;
    }
    set_node(place, {live_flower, growth.age});
    alive.push_back(place);
  }
  // Comes last and asks for the places that were drawn, not for those that were filled: a flower
  // whose places were all built up still becomes a stem. It dies only if nothing was drawn.
  set_node(pos, {growth.places.empty() ? dead_flower : stem});
  return alive;
}

void grow_chorus_plant(Pos pos, std::optional<Node> node, Random& random) {
  // Anything but a live flower is replaced by a new one of age 0; a flower that is there already
  // keeps its age.
  if ((node ? node->name : node_name(pos)) != live_flower) set_node(pos, {live_flower});
  // Grows the whole plant at once, round by round. Each round takes a step for every flower of the
  // last one, and the exchange empties next for the round after. It ends when a round leaves no
  // live flower.
  for (std::vector<Pos> flowers{pos}, next; !flowers.empty(); flowers = std::exchange(next, {}))
    for (Pos flower : flowers)
      for (Pos grown : grow_chorus_plant_step(flower, get_node(flower), random)) next.push_back(grown);
}

// Removes what lost its hold when the node at start_pos went. With a digger the parts are dug in
// their name, otherwise they are just lost.
void detach_chorus_plant(Pos start_pos, Object digger) {
  constexpr Pos neighbours[] = {{0, 1, 0}, {0, 0, 1}, {-1, 0, 0}, {0, 0, -1}, {1, 0, 0}, {0, -1, 0}};
  std::set<Pos>& falling_apart = state->falling_apart;
  // Digging a part below calls the after_dig handler, which comes back here with that part.
  // Without this return each part would start a search of its own in the middle of the removal.
  if (falling_apart.contains(start_pos)) return;
  falling_apart.clear();

  // All that hangs together on one side of the place; nothing when it touches end stone.
  const auto loose_parts = [&](Pos from) {
    std::vector<Pos> found;
    // The lost place counts as visited, so the search can't cross it and join two sides that only
    // hung together there.
    std::set<Pos> visited{start_pos};
    for (std::deque<Pos> queue{from}; !queue.empty(); queue.pop_front()) {
      const Pos pos = queue.front();
      if (!visited.insert(pos).second) continue;
      const Name node = node_name(pos);
      // One touch of end stone anywhere holds up everything found so far, so the whole side stays.
      if (node == end_stone) return std::vector<Pos>();
      if (group(node, "chorus_plant") != 1) continue;
      found.push_back(pos);
      for (Pos side : neighbours)
        if (!visited.contains(pos + side)) queue.push_back(pos + side);
    }
    return found;
  };
  // Each side is judged alone: a branch can fall while the trunk below stays. Parts of one side
  // are gone before the next is searched, so a piece that touches the place from two sides is not
  // taken twice.
  for (Pos side : neighbours)
    for (Pos part : loose_parts(start_pos + side)) {
      // Must come before the removal, which may call back at once.
      falling_apart.insert(part);
      if (digger) dig_node(part, {stem}, digger);
      else lose_node(part);
    }
  falling_apart.clear();
}

void check_detach_chorus_plant(Pos pos, const Node&, const OldMeta&, Object digger) {
  detach_chorus_plant(pos, digger);
}

void check_blast_chorus_plant(Pos pos) {
  // The blast leaves the removal to this handler. No digger is passed on, so the rest is lost
  // rather than dug.
  remove_node(pos);
  detach_chorus_plant(pos);
}

}  // namespace tarnwick::kyr_end
