// Portals open and close where players have set things up: all of them stand there afterwards, or lie around.
#include <map>
#include "engine/mapgen/mapgen.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_portals/parts.h"
#include "kyr_spawn/kyr_spawn.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_portals {
namespace {

// Checks that what players have set up is still there, or lies around, after a portal has opened,
// closed or been rebuilt. Each test works in a fresh Field, a flat world with one player. There
// cover sets these things down in turn and counts in set_up what was truly placed, the test brings
// the portal about, and check digs up the rest and compares. cover has to come before the event
// and check after it, since set_up, low and high pass from one to the other.
constexpr Name things[] = {"kyr_barrels:barrel_closed", "kyr_signs:wall_sign", "kyr_itemframes:item_frame",
    "kyr_beds:bed_red_bottom", "kyr_banners:banner_item_blue", "kyr_chests:chest", "kyr_chests:violet_shulker_box"};
// Put into whatever takes it, and counted as an eighth kind beside the seven things.
constexpr Name inside = "kyr_core:diamond";

struct Field {
  Game game{GameOptions{
      .game = "tarnwick",
      .settings = {{"mg_name", "flat"}, {"chunksize", "2"}, {"active_block_range", "2"}, {"time_speed", "0"},
          {"enable_damage", "false"}},
      .pass_errors_on = true,
  }};
  Hand anna{game, "anna"};
  std::map<std::string, int> set_up{};
  Pos low{}, high{};

  // Thing beside thing on the ground there, placed and filled by hand; a frame hangs on the barrel beside it.
  void cover(Pos middle, int reach, int up = 2) {
    low = middle - Pos{reach, 2, reach};
    high = middle + Pos{reach, up, reach};
    std::size_t next = 0;
    for (const Pos ground : find_nodes_under_air(low, high, {"group:pickaxey", "group:shovely", "kyr_core:bedrock"})) {
      // The index moves on even when placing fails, so a thing that is refused does not hold up
      // the others.
      const Name thing = things[next++ % std::size(things)];
      const bool hangs = thing == "kyr_itemframes:item_frame";
      // Over ground (8,8,8) a frame is aimed at the +x side of (7,9,8) and so hangs in (8,9,8),
      // where another thing would stand.
      const Pos side = hangs ? Pos{1, 0, 0} : Pos{0, 1, 0}, on = hangs ? ground.above() - side : ground;
      anna.go(Vec(ground) + Vec{0, 2.5, 0}).holds(thing).keys({Key::sneak});
      if (refuses([&] { anna.aim(on, side).place(); }) || !anna.player().wielded().empty()) continue;
      ++set_up[thing.str()];
      if (inventory(ground.above()).lists().empty()) continue;
      anna.keys({}).holds(inside).aim(ground.above()).place();
      // Where a form opens, the diamond is moved in through it; where none does, the placing
      // itself must have used it up. An empty hand shows either.
      if (!anna.form_name().empty()) anna.move("main", 1);
      anna.close();
      if (anna.player().wielded().empty()) ++set_up[inside.str()];
      // A diamond that was not taken must not stay with the player, where check would count it.
      anna.holds({});
    }
    anna.keys({});
  }

  void travel(Vec to, Name dimension) {
    anna.go(to);
    for (int i = 0; i < 80 && kyr_worlds::pos_to_dimension(anna.player().pos()) != dimension; ++i) anna.wait(0.5);
    SAME(kyr_worlds::pos_to_dimension(anna.player().pos()), dimension);
  }

  // Digs up what still stands, and looks at all that lies there, was collected, or fell through the portal.
  void check(const char* what, std::vector<Pos> places = {}) {
    // If one kind was never placed, the counts below would agree without having tested it.
    SAME(set_up.size(), std::size(things) + 1);
    const Pos above = high + Pos{0, 3, 0};
    anna.go(Vec(above)).wait(0.2);
    // One layer higher than was covered, since a thing stands on top of the ground found there.
    for (int x = low.x; x <= high.x; ++x)
      for (int y = low.y; y <= high.y + 1; ++y)
        for (int z = low.z; z <= high.z; ++z)
          if (has_meta({x, y, z}) || is_set_up({x, y, z})) dig_at({x, y, z});
    std::map<std::string, int> found;
    const auto count = [&](const ItemStack& stack) {
      if (!set_up.contains(stack.name.str())) return;
      found[stack.name.str()] += stack.count;
      // A box dug up with its diamond carries it in its metadata, so one stack counts for both.
      if (stack.has_meta()) found[inside.str()] += contains(stack.to_text(), inside.text());
    };
    places.push_back(above);
    for (const Pos place : places) {
      anna.go(Vec(place)).wait(0.5);
      for (const Object object : objects_near(Vec(place), 30))
        if (const std::string* lying = object[item_entity::itemstring]) count(ItemStack::read(*lying));
    }
    // Counted once, after the last place, as items may be picked up at each stop.
    for (const ItemStack& stack : anna.stacks("main")) count(stack);
    for (const auto& [thing, number] : set_up)
      SAME(cat(what, ": ", thing, " ", found[thing]), cat(what, ": ", thing, " ", number));
  }
};

const Test forced{
    "a portal that is forced gives out what stood in its place", [] {
      Field field;
      field.cover({8, 9, 8}, 4);
      SAME(field.anna.say("/spawnportal 8 9 8"), "Spawned!");
      SAME(node_name({8, 9, 8}), portal);
      field.check("forced");
    }};

const Test from_nether{
    "what stands at home is there when a portal opens for who comes from the underworld", [] {
      Field field;
      field.cover({8, 9, 8}, 6);
      // x and z of 1 in the nether become 8 in the overworld, so the exit is sought right where
      // the things stand.
      field.anna.say("/spawnportal 1 -29000 1");
      field.travel({1, -29000.5, 1}, "overworld");
      field.check("at home");
    }};

const Test to_nether{
    "what stands in the underworld is there when a portal opens anew", [] {
      Field field;
      field.anna.say("/spawnportal 8 9 8");
      field.travel({8, 8.5, 8}, "nether");
      const Pos first = node_at(field.anna.player().pos());
      // Without its obsidian the portal goes out and is no exit any more, so the second journey
      // needs a new one, among the things set down in between.
      for (int x = -4; x <= 4; ++x)
        for (int y = -1; y <= 5; ++y)
          for (int z = -4; z <= 4; ++z)
            if (node_name(first + Pos{x, y, z}) == obsidian) set_node(first + Pos{x, y, z}, {"air"});
      field.anna.wait(0.2);
      CHECK(node_name(first) != portal);
      field.cover(first, 4);
      field.travel({8, 8.5, 8}, "nether");
      field.check("in the underworld");
    }};

const Test ring{
    "what stands in a ring of eyes comes out of it when it opens", [] {
      Field field;
      const Pos corner{6, 9, 6};
      struct Place {
        int x, z, facing;
      };
      // Twelve frames, three to a side with one facing for each side, around a hole of 3x3 whose
      // middle is (8,9,8).
      constexpr Place places[] = {{0, 1, 1}, {0, 2, 1}, {0, 3, 1}, {1, 4, 2}, {2, 4, 2}, {3, 4, 2}, {4, 3, 3},
          {4, 2, 3}, {4, 1, 3}, {3, 0, 0}, {2, 0, 0}, {1, 0, 0}};
      for (const Place& place : places)
        set_node(corner + Pos{place.x, 0, place.z}, {"kyr_portals:end_portal_frame", place.facing});
      // Done before the eyes are put in, so that the hole is filled when the last one opens the
      // portal.
      field.cover({8, 9, 8}, 4);
      for (const Place& place : places) {
        const Pos pos = corner + Pos{place.x, 0, place.z};
        field.anna.go(Vec(pos) + Vec{0, 2.5, 0}).holds("kyr_end:ender_eye").aim(pos, {0, 1, 0}).place();
      }
      SAME(node_name({8, 9, 8}), "kyr_portals:portal_end");
      // What fell through the new portal lies at the platform of the End, so that is searched too.
      field.check("in the ring", {vars().mg_end_platform_pos.above(3)});
    }};

const Test platform{
    "what stands on the platform of the End is there when somebody comes again", [] {
      Field field;
      set_node({8, 9, 8}, {"kyr_portals:portal_end"});
      field.travel({8, 8.5, 8}, "end");
      field.anna.wait(3);
      // Set down between two arrivals, so that the second one meets the things on the platform.
      field.cover(vars().mg_end_platform_pos, 3);
      field.anna.go({8, 12, 30});
      field.travel({8, 8.5, 8}, "end");
      field.anna.wait(3);
      field.check("on the platform");
    }};

const Test exit_portal{
    "what stands around the way out of the End is there when the dragon dies, and when it is called back", [] {
      const auto dragon = [] {
        for (const Object object : all_entities())
          if (object.is("mobs_yrm:enderdragon")) return object;
        return Object();
      };
      // Two worlds: in the first the dragon dies after the things are set down; in the second it
      // is dead before that, and four crystals call it back.
      for (const bool calls : {false, true}) {
        Field field;
        const Pos middle = vars().mg_end_exit_portal_pos.above();
        field.anna.go(Vec(middle) + Vec{8, 6, 0}).wait(3);
        CHECK(dragon());
        const auto die = [&] {
          kyr_mobs::mob_of(dragon())->damage_mob("generic", 1000);
          field.anna.wait(5);
          CHECK(!dragon());
        };
        if (calls) die();
        field.cover(middle, 4, 6);
        constexpr Pos sides[] = {{3, 0, 0}, {-3, 0, 0}, {0, 0, 3}, {0, 0, -3}};
        for (const Pos side : sides) dig_at(middle + side.above());
        // low lies 2 below the middle, so this counts the air from 1 to 6 nodes above it, 6 layers
        // of 9x9. A smaller number afterwards tells that something new stands there.
        const auto on_rim = [&] { return count_nodes(field.low + Pos{0, 3, 0}, field.high, {"air"}); };
        const int room = on_rim();
        if (calls) {
          for (const Pos side : sides) {
            field.anna.go(Vec(middle + side) + Vec{0, 2.5, 0}).holds("kyr_end:crystal").aim(middle + side, {0, 1, 0});
            field.anna.place();
          }
          field.anna.wait(3);
          CHECK(dragon());
        } else {
          die();
        }
        SAME(on_rim(), calls ? room : room - 1);  // the egg of the first dragon
        field.check(calls ? "around the closed way out" : "around the open way out",
            {node_at(kyr_spawn::get_world_spawn_pos())});
      }
    }};

const Test gateway{
    "what stands where a gateway opens lies there", [] {
      Field field;
      // spawn_gateway_portal is given no place; this is where the gateway is expected, and the
      // node is compared below.
      const Pos middle{96, -26925, 0};
      for (int x = -6; x <= 6; ++x)
        for (int z = -6; z <= 6; ++z) {
          // The floor is the lowest layer that cover looks at, so the things stand one node below
          // the middle, right under the gateway.
          force_node(middle + Pos{x, -2, z});
          set_node(middle + Pos{x, -2, z}, {obsidian});
        }
      field.cover(middle, 3);
      spawn_gateway_portal();
      field.anna.wait(3);
      SAME(node_name(middle), "kyr_portals:portal_gateway");
      // What has fallen into it lies where one comes out.
      const auto is_out = [&] { return field.anna.player().pos().x > 600; };
      field.anna.go(Vec(middle) + Vec{0, 0.6, 0});
      for (int i = 0; i < 40 && !is_out(); ++i) field.anna.wait(0.5);
      CHECK(is_out());
      field.check("at the gateway", {node_at(field.anna.player().pos())});
    }};

}  // namespace
}  // namespace tarnwick::kyr_portals
