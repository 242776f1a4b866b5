// The main road of the game, walked by a player's hand in a generated world: from the first tree to the dragon's egg,
// and home. Long walks and repeated gathering are left out; each kind of work is done once.
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::main_road {
namespace {

// Plays one seeded game from end to end through a simulated hand. Road holds the running game and
// the player, and its small moves build on each other: find nodes, stand where they can be
// reached, then dig, craft, shoot or fight. The free functions after it are the stages; they share
// one Road and rely on the items, the place and the portals that earlier stages left, so their
// order in the test at the end matters. What can't be done ends the walk through give_up, which
// throws, while CHECK and SAME test what a stage has reached.
constexpr Name
    table = "kyr_crafting_table:crafting_table",
    furnace = "kyr_furnaces:furnace", stick = "kyr_core:stick", cobble = "kyr_core:cobble",
    iron = "kyr_core:iron_ingot", diamond = "kyr_core:diamond", obsidian = "kyr_core:obsidian",
    bucket = "kyr_buckets:bucket_empty", eye = "kyr_end:ender_eye", frame = "kyr_portals:end_portal_frame",
    frame_with_eye = "kyr_portals:end_portal_frame_eye", sword = "kyr_tools:sword_diamond",
    pick = "kyr_tools:pick_diamond", bow = "kyr_bows:bow", strong_food = "kyr_core:apple_gold_enchanted",
    egg = "kyr_end:dragon_egg", torch = "kyr_torches:torch";
// A node's position is its middle, so feet that stand in a node are half a node lower: in the node
// at y = 10 they are at 9.5.
constexpr Vec feet_to_ground{0, -0.5, 0};

// Being noreturn, it can be the last statement of a function that has to return a value.
[[noreturn]] void give_up(const std::string& why) { throw std::runtime_error(why); }

std::vector<Object> all_of(Name kind) {
  std::vector<Object> all = all_entities();
  std::erase_if(all, [&](Object object) { return !object.is(kind); });
  return all;
}

// The order of the members matters: anna needs the running game, and home is read through anna, so
// it must be initialized after both.
struct Road {
  Game game{{.game = "tarnwick", .seed = 1, .settings = {{"active_block_range", "4"}}, .pass_errors_on = true}};
  Hand anna{game, "anna"};
  const Vec home = player().pos();

  Player player() { return anna.player(); }
  Pos here() { return node_at(player().pos()); }
  bool is_in(Name dimension) { return kyr_worlds::pos_to_dimension(player().pos()) == dimension; }

  // What she carries

  int has(Name item) {
    // The item may be a group such as "group:wood", so different kinds can add up. Only the main
    // list counts: what is worn or lies in the craft grid doesn't.
    int count = 0;
    for (const ItemStack& stack : anna.stacks("main"))
      if (!stack.empty() && matches(stack.name, {item})) count += stack.count;
    return count;
  }
  // Lets mine() notice a gain without knowing what a node drops, which may be something other than
  // the node itself.
  int has_in_all() {
    int count = 0;
    for (const ItemStack& stack : anna.stacks("main")) count += stack.count;
    return count;
  }
  // Slots count from 1, hence the index plus one. A missing item throws, with the last message she
  // was sent as a hint to the cause, so callers needn't test the result.
  int slot_of(Name item) {
    const std::vector<ItemStack> all = anna.stacks("main");
    for (std::size_t slot = 0; slot < all.size(); ++slot)
      if (!all[slot].empty() && matches(all[slot].name, {item})) return static_cast<int>(slot) + 1;
    const std::vector<std::string> told = anna.told();
    give_up(cat("she has no ", item, "; the last that she read: ", told.empty() ? "" : told.back()));
  }
  // Only the first nine slots can be held in the hand. An item in slot 4 is chosen where it lies;
  // one in slot 14 is first moved to slot 9, and slot 9 is chosen. It returns the hand so that
  // aiming and placing can follow in one chain.
  Hand& take(Name item) {
    constexpr int last_of_hotbar = 9;
    const int slot = slot_of(item);
    if (slot > last_of_hotbar) anna.move("main", slot, "main", last_of_hotbar);
    return anna.slot(std::min(slot, last_of_hotbar));
  }
  // Aims at nothing first, so that the held item is used by itself and not on a node in front of
  // her. The empty key set at the end lets go of the key.
  void hold_place_key(double seconds) {
    anna.aim_at_nothing().place();
    anna.keys({Key::place}).wait(seconds);
    anna.keys({});
  }
  void eat() {
    take(strong_food);
    hold_place_key(1.8);
  }
  void stay_alive() {
    if (player().health() < 14) eat();
  }

  // Where she goes

  std::vector<Pos> around(const Filters& what, int radius = 60) {
    // The search covers a cube with her in the middle: radius 60 means 121 nodes along each edge,
    // and its corners are farther away than 60. Nearest first is a promise that walk_to, set_down
    // and others build on, as they take the first that suits.
    const Pos middle = here(), reach{radius, radius, radius};
    std::vector<Pos> all = find_nodes(middle - reach, middle + reach, what);
    std::ranges::sort(all, {}, [&](Pos pos) { return distance(Vec(pos), Vec(middle)); });
    return all;
  }
  // Room for feet and head, and something below that carries. Only plain air counts as room, so a
  // spot with water, grass or a torch in it is refused.
  static bool can_stand(Pos feet) {
    return node_name(feet) == "air" && node_name(feet.above()) == "air" && def_at(feet.below()).walkable;
  }
  void stand(Pos feet) {
    anna.go(Vec(feet) + feet_to_ground);
    anna.aim_at_nothing();
  }
  // On firm ground, with nothing between.
  std::optional<Pos> place_beside(Pos node) {
    // Her eye above the middle of the node her feet are in: 1.6 above the floor, less the half
    // node from floor to middle.
    constexpr Vec eye{0, 1.1, 0};
    std::vector<Pos> all;
    // Her feet may be up to three nodes lower or two higher than the node. Its own column is left
    // out, so she never stands on top of it or straight under it.
    for (int x = -3; x <= 3; ++x)
      for (int y = -3; y <= 2; ++y)
        for (int z = -3; z <= 3; ++z)
          if ((x != 0 || z != 0) && can_stand(node + Pos{x, y, z})) all.push_back(node + Pos{x, y, z});
    std::ranges::sort(all, {}, [&](Pos pos) { return distance(Vec(pos), Vec(node)); });
    for (const Pos feet : all) {
      // The first thing the ray meets must be the node itself, or something else would be hit
      // instead. Liquids have to count as hits too, because make_obsidian walks to water and lava
      // this way.
      const std::vector<Hit> met = cast_ray(Vec(feet) + eye, Vec(node), false, true);
      if (!met.empty() && met[0].what.under == node) return feet;
    }
    return {};
  }
  // Returns the node that was sought, not the place where she stands. Nodes that can't be reached
  // are passed over, so it need not be the nearest one.
  Pos walk_to(const Filters& what, int radius = 60) {
    for (const Pos node : around(what, radius))
      if (const auto feet = place_beside(node)) {
        stand(*feet);
        return node;
      }
    give_up(cat("nothing of the kind can be reached near ", here()));
  }
  // Sorted by distance from the place and not from her, so it works from far away as well. The
  // ground found is at most 12 nodes off along each axis.
  void walk_near(Pos place) {
    const Pos reach{12, 12, 12};
    std::vector<Pos> all = find_nodes_under_air(place - reach, place + reach, {"group:solid"});
    std::ranges::sort(all, {}, [&](Pos pos) { return distance(Vec(pos), Vec(place)); });
    for (const Pos ground : all)
      if (can_stand(ground.above())) return stand(ground.above());
    give_up(cat("nobody can stand near ", place));
  }
  // With room for something four wide and five high, two steps to the north.
  Pos walk_to_flat_ground() {
    const auto fits = [](Pos feet) {
      // With the feet at x = 0, the box runs from x = -1 to 2, five nodes up and from z = 0 to 2:
      // 60 nodes, all of them air. The floor is the layer of 4 by 3 = 12 nodes right below, all
      // solid. build_portal and fight_rovers both place things inside this box.
      const Pos low = feet + Pos{-1, 0, 0}, high = feet + Pos{2, 4, 2};
      return count_nodes(low, high, {"air"}) == 4 * 5 * 3 &&
             count_nodes(low.below(), high.below(5), {"group:solid"}) == 4 * 3;
    };
    for (const Pos ground : around({"group:grass_block"}))
      if (fits(ground.above())) {
        stand(ground.above());
        return ground.above();
      }
    give_up(cat("there is no flat ground near ", here()));
  }
  // Over land that comes into being as she comes near.
  void travel_to(double x, double z) {
    // Goes down the column from high above, loading node after node, until one isn't air. That may
    // be a treetop or water as well as soil; she is put on top of it.
    Pos ground = node_at({x, 150, z});
    while (force_node(ground).name == "air") --ground.y;
    stand(ground.above());
  }

  // What she does

  void look(Vec at) {
    constexpr double degrees = 180 / M_PI;
    // Measured from the eye, as that is where the line of sight begins. Yaw 0 looks along +z and
    // grows towards -x, so a target due +x gives -90 degrees. Pitch is negative upwards: a target
    // as high as it is far gives -45.
    const Vec way = at - player().eye_pos();
    anna.turn(std::atan2(-way.x, way.z) * degrees, -std::atan2(way.y, std::hypot(way.x, way.z)) * degrees);
  }
  void dig(Pos node) {
    // What isn't walkable, such as air, is passed over in silence, so that callers can go through
    // a row of nodes without asking which are already open.
    if (def_at(node).walkable && !anna.aim(node).dig()) give_up(cat(node_name(node), " at ", node, " can't be dug"));
  }
  // Digs it, picks up what comes of it and goes back.
  void mine(Pos node) {
    // Both the name and the count are taken before digging, since afterwards the node is gone. If
    // nothing has reached her after a second, she goes to the hole to pick it up, and only then
    // gives up.
    const int before = has_in_all();
    const Vec stood = player().pos();
    const Name name = node_name(node);
    dig(node);
    anna.wait(1);
    if (has_in_all() == before) anna.go(Vec(node) + feet_to_ground).wait(2);
    if (has_in_all() == before) give_up(cat("nothing came of ", name));
    anna.go(stood);
  }
  // Through the rock, from the nearest cave that isn't lower.
  Pos tunnel_to(const Filters& what) {
    constexpr int farthest = 14;
    // Starting points are at the height of the goal or above it, never below, because the tunnel
    // only runs level or downwards.
    const Pos low{-farthest, 0, -farthest}, high{farthest, farthest, farthest};
    std::optional<std::pair<Pos, Pos>> best;
    const auto length_of = [](const std::pair<Pos, Pos>& way) { return distance(Vec(way.first), Vec(way.second)); };
    // Tries every pair of a goal and an air node near it and keeps the shortest. The cheap test of
    // can_stand comes before the comparison of lengths.
    for (const Pos node : around(what, 75))
      for (const Pos air : find_nodes(node + low, node + high, {"air"}))
        if (const std::pair way{air, node}; can_stand(air) && (!best || length_of(way) < length_of(*best))) best = way;
    if (!best) give_up(cat("no cave leads to such a thing near ", here()));
    auto [feet, goal] = *best;
    stand(feet);
    // Along x first, then z, then down. From (0, 2, 0) to (2, 0, 0) the feet pass (1, 2, 0), (2,
    // 2, 0) and (2, 1, 0). At each step head room is cleared before the feet. The goal itself is
    // left standing, so that the caller can mine it and have its yield counted.
    while (feet != goal) {
      if (feet.x != goal.x) feet.x += goal.x > feet.x ? 1 : -1;
      else if (feet.z != goal.z) feet.z += goal.z > feet.z ? 1 : -1;
      else --feet.y;
      for (const Pos node : {feet.above(), feet}) {
        if (node == goal) return goal;
        dig(node);
      }
      stand(feet);
    }
    return goal;
  }

  Pos set_down(Name item) {
    for (const Pos spot : around({"air"}, 3)) {
      // Her own two nodes are left out, as she is in the way there, and the item needs a floor
      // whose top it can be placed on.
      if (spot == here() || spot == here().above() || !def_at(spot.below()).walkable) continue;
      take(item);
      // A refused try only means that the next spot is tried. One that isn't refused counts only
      // if the spot is no longer air.
      if (refuses([&] { anna.aim(spot.below(), {0, 1, 0}).place(); })) continue;
      if (node_name(spot) != "air") return spot;
    }
    give_up(cat("there is no room for ", item));
  }
  // Row by row, "" = nothing there. A large grid needs the crafting table.
  void craft(std::initializer_list<Name> grid, Name result) {
    // Compared with the count at the end, so it works when she already has some of the result, or
    // when the result is a group.
    const int before = has(result);
    int slot = 0;
    for (const Name item : grid) {
      // Counts empty places too, so that later items keep their position in the grid. Each filled
      // place gets exactly one item, and slot_of is asked anew each time because a move may have
      // emptied a slot.
      ++slot;
      if (!item.empty()) anna.move("main", slot_of(item), "craft", slot, 1);
    }
    anna.move("craftpreview", 1);
    if (has(result) <= before) give_up(cat(result, " wasn't made"));
  }
  void craft_at_table(std::initializer_list<Name> grid, Name result) {
    // The table is used from where it was set down and then mined, so that the same one serves
    // every later recipe. The window must be closed before she digs.
    const Pos place = set_down(table);
    anna.aim(place).place();
    craft(grid, result);
    anna.close();
    mine(place);
  }

  // Until one of them leaves what she wants. `meet` finds another one when there is none.
  template <class Meet> void fight(Name creature, Name prize, Meet meet) {
    // A dropped item is an entity that carries its stack as text, so the stack is read back to
    // learn its name. Objects without that field are no items.
    const auto is_prize = [&](Object object) {
      const std::string* held = object[item_entity::itemstring];
      return held && ItemStack::read(*held).name == prize;
    };
    // One act per round, at most 300: a prize on the ground comes before the next enemy, and a new
    // enemy is sought only when neither is near. Eating changes what she holds, so the sword is
    // taken again before each stroke.
    for (int i = 0; i < 300 && !has(prize); ++i) {
      stay_alive();
      const std::vector<Object> near = objects_near(player().pos(), 40);
      const auto lies = std::ranges::find_if(near, is_prize);
      const auto enemy = std::ranges::find_if(near, [&](Object object) { return object.is(creature); });
      if (lies != near.end()) {
        anna.go(lies->pos()).wait(1);
      } else if (enemy != near.end()) {
        if (distance(enemy->pos(), player().pos()) > 3) anna.go(enemy->pos() + Vec{0.8, 0, 0.8});
        take(sword);
        // A refused stroke doesn't end the fight; the next round looks at the surroundings afresh.
        static_cast<void>(refuses([&] { anna.aim(*enemy).hit(); }));
        anna.wait(0.7);
      } else {
        meet();
        anna.wait(0.5);
      }
    }
    CHECK(has(prize) > 0);
  }
  void shoot(Object target, Vec where) {
    take(bow);
    anna.aim_at_nothing().place();
    // The key is held to draw the bow, and she looks at the target only just before letting go, so
    // that the arrow follows where it has moved meanwhile. The target may have vanished during the
    // wait, hence the test.
    anna.keys({Key::place}).wait(1.1);
    if (target) look(target.pos() + where);
    anna.keys({}).wait(0.1);
  }
};

void gather_wood_and_stone(Road& road) {
  Hand& anna = road.anna;
  road.mine(road.walk_to({"group:tree"}));
  CHECK(road.has("group:tree") == 1);
  // The sticks take two planks and the table four, six in all, so a second trunk is turned into
  // planks as well.
  anna.give("kyr_core:tree");
  const Name wood = "group:wood";
  road.craft({"group:tree"}, wood);
  road.craft({"group:tree"}, wood);
  road.craft({wood, "", wood, ""}, stick);
  road.craft({wood, wood, wood, wood}, table);
  anna.give("kyr_core:wood 20");
  road.craft_at_table({wood, wood, wood, "", stick, "", "", stick, ""}, "kyr_tools:pick_wood");
  const Pos stone = road.walk_to({"kyr_core:stone"});
  road.take("kyr_tools:pick_wood");
  road.mine(stone);
  CHECK(road.has(cobble) == 1);
}

void melt_iron(Road& road) {
  Hand& anna = road.anna;
  const Pos place = road.set_down(furnace);
  // Names the furnace's own lists by its position: at (3, 7, -2) the input is "node:3,7,-2:src".
  const std::string lists = cat("node:", place.x, ",", place.y, ",", place.z, ":");
  anna.aim(place).place();
  anna.move("main", road.slot_of("kyr_raw_ores:raw_iron"), lists + "src", 1);
  anna.move("main", road.slot_of("group:wood"), lists + "fuel", 1);
  anna.wait(12);
  anna.move(lists + "dst", 1);
  anna.close();
  CHECK(road.has(iron) == 1);
}

// Each pick is needed for the next ore: stone for iron, iron for diamond. What is given in between
// only saves repeated gathering.
void make_tools(Road& road) {
  Hand& anna = road.anna;
  anna.give("kyr_core:cobble 20");
  anna.give("kyr_core:stick 10");
  road.craft_at_table({cobble, cobble, cobble, "", stick, "", "", stick, ""}, "kyr_tools:pick_stone");
  road.craft_at_table({cobble, cobble, cobble, cobble, "", cobble, cobble, cobble, cobble}, furnace);
  const Pos ore = road.walk_to({"kyr_core:stone_with_iron"});
  road.take("kyr_tools:pick_stone");
  road.mine(ore);
  anna.go(road.home);
  melt_iron(road);
  // One melted ingot and seven given make eight; the pick and the bucket take three each.
  anna.give("kyr_core:iron_ingot 7");
  road.craft_at_table({iron, iron, iron, "", stick, "", "", stick, ""}, "kyr_tools:pick_iron");
  road.craft_at_table({iron, "", iron, "", iron, ""}, bucket);
  road.take("kyr_tools:pick_iron");
  road.mine(road.tunnel_to({"kyr_core:stone_with_diamond", "kyr_deepslate:deepslate_with_diamond"}));
  anna.go(road.home);
  CHECK(road.has(diamond) >= 1);
  // The four given and the one she mined just suffice: three for the pick and two for the sword.
  anna.give("kyr_core:diamond 4");
  road.craft_at_table({diamond, diamond, diamond, "", stick, "", "", stick, ""}, pick);
  road.craft_at_table({"", diamond, "", "", diamond, "", "", stick, ""}, sword);
}

// Armor and food of somebody who has dug and enchanted for some days.
void prepare_for_fights(Road& road) {
  for (const char* piece : {"helmet", "chestplate", "leggings", "boots"}) {
    const ItemStack armor = kyr_enchanting::enchant(cat("kyr_armor:", piece, "_netherite"), "protection", 4);
    road.anna.give(armor);
    // Using a piece with nothing in front of her puts it on. It then leaves the main list, which
    // is what the check sees.
    road.take(armor.name).aim_at_nothing().place();
    CHECK(!road.has(armor.name));
  }
  road.anna.give(cat(strong_food, " 64"));
  road.anna.give(cat(bow));
  road.anna.give("kyr_bows:arrow 64");
  road.anna.give("kyr_bows:arrow 64");
}

void make_obsidian(Road& road) {
  Hand& anna = road.anna;
  const auto use_bucket = [&](Name which, Pos liquid) {
    road.take(which);
    road.look(Vec(liquid));
    anna.place();
  };
  use_bucket(bucket, road.walk_to({"kyr_core:water_source"}, 90));
  const Pos lava = road.walk_to({"kyr_core:lava_source"}, 75);
  use_bucket("kyr_buckets:bucket_water", lava);
  // Time for the water to reach the lava and harden it. Then the water is taken up again and gets
  // as long to run off, because place_beside accepts only air to stand in.
  anna.wait(3);
  use_bucket(bucket, lava);
  anna.wait(3);
  const Pos hard = road.walk_to({obsidian}, 5);
  road.take(pick);
  road.mine(hard);
  CHECK(road.has(obsidian) == 1);
}

// Upright beside her, four wide and five high, and lit. The first portal node.
Pos build_portal(Road& road) {
  Hand& anna = road.anna;
  // With the one she mined she has 14, exactly the frame: four below, four on each side and two
  // between them at the top.
  anna.give("kyr_core:obsidian 13");
  anna.go(road.home);
  const Pos corner = road.walk_to_flat_ground() + Pos{-1, 0, 2};
  // Each node is placed on the face of one that is already there, the face being the difference of
  // the two positions. So the order is floor, sides from below upwards, then the top from the left
  // side inwards.
  const auto put = [&](Pos spot, Pos against) { road.take(obsidian).aim(against, spot - against).place(); };
  for (int x = 0; x <= 3; ++x) put(corner + Pos{x, 0, 0}, corner + Pos{x, -1, 0});
  for (const int x : {0, 3})
    for (int y = 1; y <= 4; ++y) put(corner + Pos{x, y, 0}, corner + Pos{x, y - 1, 0});
  for (const int x : {1, 2}) put(corner + Pos{x, 4, 0}, corner + Pos{x - 1, 4, 0});
  anna.give("kyr_core:flint");
  anna.give(cat(iron));
  road.craft({iron, "kyr_core:flint"}, "kyr_fire:flint_and_steel");
  // The fire is lit on the frame's lower edge, in the opening of two by three nodes. That spot
  // becomes the portal node that is returned.
  road.take("kyr_fire:flint_and_steel").aim(corner + Pos{1, 0, 0}, {0, 1, 0}).place();
  return corner + Pos{1, 1, 0};
}

void go_through(Road& road, Pos portal, Name dimension) {
  SAME(node_name(portal).text(), "kyr_portals:portal");
  // She has to remain standing in the portal until it carries her over, for which she gets up to
  // 60 seconds. She must arrive inside a portal again, as the test keeps that place for the way
  // back.
  road.stand(portal);
  for (int i = 0; i < 60 && !road.is_in(dimension); ++i) road.anna.wait(1);
  CHECK(road.is_in(dimension));
  SAME(node_name(road.here()).text(), "kyr_portals:portal");
}

void fight_blazes(Road& road) {
  constexpr double size_of_outpost = 45;
  const Vec portal = road.player().pos();
  const std::vector<Pos> ground = road.around({"kyr_nether:netherrack"});
  // Far enough that the outpost put down there doesn't cover the portal, which she needs to get
  // home.
  const auto far = std::ranges::find_if(ground, [&](Pos pos) {
    return distance(Vec(pos), portal) > size_of_outpost && Road::can_stand(pos.above());
  });
  if (far == ground.end()) give_up("there is nowhere to walk in the underworld");
  road.stand(far->above());
  road.anna.say("/spawnstruct nether_outpost");  // as if she had walked until she found one
  road.anna.wait(5);
  road.walk_to({"kyr_mobspawners:spawner"});
  // Nothing to do when no blaze is near: she waits beside the spawner for the next one.
  road.fight("mobs_yrm:blaze", "kyr_mobitems:blaze_rod", [] {});
}

void fight_rovers(Road& road) {
  road.anna.give("mobs_yrm:rover 20");  // as if she had walked until she met them
  road.fight("mobs_yrm:rover", "kyr_throwing:ender_pearl", [&] {
    road.anna.go(road.home);
    const Pos plain = road.walk_to_flat_ground();
    // Within the floor that walk_to_flat_ground has checked, so there are five nodes of air above
    // the spot.
    road.take("mobs_yrm:rover").aim(plain.below() + Pos{1, 0, 1}, {0, 1, 0}).place();
  });
}

// Which way an eye flies from where she stands, seen from above.
Vec throw_eye(Road& road) {
  const Vec from = road.player().pos();
  road.take(eye).aim_at_nothing().use();
  road.anna.wait(1);
  const std::vector<Object> flying = all_of(eye);
  // An eye still in flight from an earlier throw would make the direction ambiguous, so exactly
  // one is accepted.
  if (flying.size() != 1) give_up("no eye flies");
  CHECK(contains(road.anna.line("objects 40"), "Eye of Ender"));
  // The height is dropped before normalizing, because only the direction over land matters for the
  // crossing.
  const Vec way = flying[0].pos() - from;
  return normalize(Vec{way.x, 0, way.z});
}

// Two eyes from two places show it: where their ways cross. On the other side another one may be nearer.
Pos find_stronghold(Road& road) {
  const Vec from = road.player().pos(), way = throw_eye(road);
  for (const double apart : {200, -200}) {
    // At right angles to the first way, 200 nodes to one side of the start and, if need be, 200 to
    // the other.
    const Vec aside = Vec{-way.z, 0, way.x} * apart;
    road.travel_to(from.x + aside.x, from.z + aside.z);
    const Vec between = road.player().pos() - from, other = throw_eye(road);
    // Directions more than about 26 degrees apart are taken to lead to different strongholds.
    if (dot(way, other) < 0.9) continue;
    // How far along the first way the second one crosses it. With way (0, 0, 1), between (-200, 0,
    // 0) and other (0.196, 0, 0.981), it is -196.2 / -0.196, about 1000 nodes.
    const double share = (between.x * other.z - between.z * other.x) / (way.x * other.z - way.z * other.x);
    return node_at(from + way * share);
  }
  give_up("the eyes fly to many places");
}

void open_end_portal(Road& road) {
  Hand& anna = road.anna;
  road.craft({"kyr_mobitems:blaze_rod"}, "kyr_mobitems:blaze_powder");
  road.craft({"kyr_mobitems:blaze_powder", "kyr_throwing:ender_pearl"}, eye);
  // With the crafted one at least 16. Even if up to three throws cost one each, 13 remain for the
  // twelve frames.
  anna.give(cat(eye, " 15"));
  const Pos place = find_stronghold(road);
  road.travel_to(place.x, place.z);
  // Loads the column under her node by node down to the bedrock, so that what lies deep below
  // exists before the frames are sought.
  for (int y = road.here().y; y > kyr_vars::vars().mg_bedrock_overworld_max; --y) force_node({place.x, y, place.z});
  anna.wait(3);
  const std::vector<Pos> frames = road.around({frame, frame_with_eye}, 130);
  SAME(frames.size(), 12);
  for (const Pos place : frames) {
    if (node_name(place) == frame_with_eye) continue;
    const auto feet = road.place_beside(place);
    if (!feet) give_up(cat("nobody can stand beside ", place));
    road.stand(*feet);
    // Asked before each eye is set: the portal must stay shut as long as a frame is still empty.
    CHECK(road.around({"kyr_portals:portal_end"}, 9).empty());
    road.take(eye).aim(place, {0, 1, 0}).place();
  }
}

void fall_into_portal(Road& road, Name dimension) {
  const std::vector<Pos> portal = road.around({"kyr_portals:portal_end"}, 40);
  if (portal.empty()) give_up("there is no portal");
  // Moves her three nodes above the portal and lets her fall in. It serves both for the way into
  // the end and for the way home.
  road.anna.go(Vec(portal[0]) + Vec{0, 3, 0}).wait(2);
  CHECK(road.is_in(dimension));
}

// One that no bars protect. The farther away it is, the higher she aims.
void shoot_crystal(Road& road) {
  std::vector<Object> crystals = all_of("kyr_end:crystal");
  std::erase_if(crystals, [](Object one) {
    return find_node_near(one.pos(), 5, {"panes:bar_flat", "panes:bar"}).has_value();
  });
  if (crystals.empty()) give_up("all crystals are behind bars");
  const Object lowest = std::ranges::min(crystals, {}, [](Object one) { return one.pos().y; });
  // Raises the aim by 0.7 after each shot, from 0 to 19.6, so at most 29 arrows fly. The object
  // turns false once the crystal is gone, which ends the loop and is also what the check asks.
  for (double lift = 0; lift < 20 && lowest; lift += 0.7) {
    road.stay_alive();
    road.shoot(lowest, {0, 1.5 + lift, 0});
    road.anna.wait(1);
  }
  CHECK(!lowest);
}

// walk_near searches up to 12 nodes around this spot, so she ends at least two nodes from the
// portal's middle along x.
Pos beside_exit() { return kyr_vars::vars().mg_end_exit_portal_pos + Pos{-14, 0, 0}; }

void slay_dragon(Road& road) {
  constexpr Vec its_middle{0, 4, 0};
  const Name dragon = "mobs_yrm:enderdragon";
  force_node(kyr_vars::vars().mg_end_exit_portal_pos);
  road.walk_near(beside_exit());
  road.anna.wait(1);
  SAME(all_of(dragon).size(), 1);
  shoot_crystal(road);
  for (int i = 0; i < 400 && !all_of(dragon).empty(); ++i) {
    road.stay_alive();
    const Object enemy = all_of(dragon)[0];
    // Measured from her eye to the dragon's middle, not its position: beyond 5 she shoots, closer
    // she strikes. The dragon is looked up anew each round, since it moves all the time.
    if (distance(enemy.pos() + its_middle, road.player().eye_pos()) > 5) {
      road.shoot(enemy, its_middle);
      continue;
    }
    road.take(sword);
    static_cast<void>(refuses([&] { road.anna.aim(enemy).hit(); }));
    road.anna.wait(0.7);
  }
  CHECK(all_of(dragon).empty());
}

// It flees from the hand, but breaks loose when it falls on a torch.
void take_egg(Road& road) {
  Hand& anna = road.anna;
  road.walk_near(beside_exit());  // the dragon may have thrown her far away
  std::vector<Pos> eggs{road.walk_to({egg}, 40)};
  // On bedrock nobody can undermine it: she strikes it again.
  const auto is_on_bedrock = [&] {
    // Looks at the 3 by 4 by 3 nodes from three below the egg up to its own height. All that is
    // dug later, and the node that carries the torch, lies in there.
    return count_nodes(eggs[0] - Pos{1, 3, 1}, eggs[0] + Pos{1, 0, 1}, {"kyr_core:bedrock"}) > 0;
  };
  // Strikes at least once, even if the egg lies well from the start, because its flight is itself
  // to be tested.
  do {
    const Pos first = eggs[0];
    road.walk_near(first);
    road.take(pick).aim(first).hit();
    anna.wait(3);
    road.walk_near(first);
    eggs = road.around({egg}, 40);
    if (eggs.empty()) give_up("the egg is gone");
    CHECK(eggs[0] != first);
  } while (is_on_bedrock());
  const Pos ground = eggs[0].below(), hollow = ground.below(), beside = eggs[0] + Pos{1, 0, 0};
  road.stand(beside);
  // A shaft beside the egg, with her sinking along. For an egg at y = 60 she digs 61, 60, 59 and
  // 58 and ends standing at 58, level with the hollow under the egg's ground.
  for (Pos pos = beside.above(); pos.y >= hollow.y; --pos.y) {
    road.dig(pos);
    if (pos.y <= beside.y) road.stand(pos);
  }
  road.dig(hollow);
  anna.give(cat(torch));
  // The torch must stand in the hollow before the ground above it goes, or the egg would land
  // whole. It falls from 60 to the torch at 58 and breaks into an item.
  road.take(torch).aim(hollow.below(), {0, 1, 0}).place();
  road.take(pick);
  road.dig(ground);
  anna.wait(3);
  SAME(road.has(egg), 1);
}

const Test road{
    "a player's way leads from the first tree to the dragon's egg, and home", [] {
      Road road;
      gather_wood_and_stone(road);
      make_tools(road);
      prepare_for_fights(road);
      make_obsidian(road);
      go_through(road, build_portal(road), "nether");
      // Kept before she leaves the portal, since the fight takes her far from it.
      const Pos way_back = road.here();
      fight_blazes(road);
      go_through(road, way_back, "overworld");
      fight_rovers(road);
      open_end_portal(road);
      fall_into_portal(road, "end");
      slay_dragon(road);
      take_egg(road);
      fall_into_portal(road, "overworld");
      for (const Name reached : {"kyr:theNether", "kyr:enterEndPortal", "kyr:freeTheEnd"})
        CHECK(has_achievement("anna", reached));
    }};

}  // namespace
}  // namespace tarnwick::main_road
