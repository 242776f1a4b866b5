// Carts, boats, mounts and beds: however a player leaves one, both are free.
#include "testing/meadow.h"
#include "kyr_player/kyr_player.h"

namespace tarnwick::kyr_player {
namespace {

// A meadow with one vehicle of each kind and a llama. Anna rides and leaves; bob then tries
// whether the vehicle is free for somebody else.
struct Yard : kyr_core::Meadow {
  Hand bob{game, "bob"};

  Yard() {
    cover(at + Pos{2, -1, 2}, at + Pos{7, -1, 7}, "kyr_core:water_source");
    set_node(at, {"kyr_minecarts:rail_v2", 0});
    // Stone at both ends of the single rail gives the cart no way on.
    for (const Pos end : {at + Pos{0, 0, 1}, at - Pos{0, 0, 1}}) set_node(end, {"kyr_core:stone"});
    anna.go(Vec(at) + Vec{2, -0.5, 0}).holds("kyr_minecarts:minecart").aim(at).place();
    anna.go(Vec(at) + Vec{1, -0.5, 4}).holds("kyr_boats:boat").aim(at + Pos{4, -1, 4}, {0, 1, 0}).place();
    anna.holds("kyr_boats:chest_boat").aim(at + Pos{2, -1, 7}, {0, 1, 0}).place();
    const Object llama = add_entity(Vec(at) + Vec{-4, 0, -4}, "mobs_yrm:llama");
    for (Hand* hand : {&anna, &bob}) hand->go(Vec(at) + Vec{-2, 0, -4});
    anna.holds("kyr_farming:wheat_item").aim(llama).place();  // tame from now on
    // With empty hands, so that place acts on the vehicle and doesn't use up an item.
    anna.holds({});
    anna.wait(0.5);
  }
  // The first entity of this kind, or an empty object when there is none.
  Object find(Name entity) {
    for (const Object object : all_entities())
      if (object.is(entity)) return object;
    return {};
  }
  static void board(Hand& hand, Object vehicle) {
    hand.keys({}).go(vehicle.pos() + Vec{-1.5, 0.5, 0}).aim(vehicle).place();
  }
};

struct Way {
  const char* name;
  void (*leave)(Yard&, Object vehicle);
};
// Removing the vehicle has to stay last, as the ways before it share the same one.
constexpr Way ways[] = {
    {"by a teleport", [](Yard& yard, Object) { yard.anna.say("/teleport 0,30,0"); }},
    {"by death",
        [](Yard& yard, Object) {
          yard.anna.player().set_health(0);
          yard.anna.wait(0.1);
          // Death alone must free the rider, before any respawn.
          CHECK(!yard.anna.player().parent());
          yard.anna.player().respawn();
        }},
    {"out of the game", [](Yard& yard, Object) { yard.anna.leave(); }},
    {"because it is gone", [](Yard&, Object vehicle) { vehicle.remove(); }},
};

const Test seats{
    "however a player leaves a cart, a boat or a mount, both are free", [] {
      for (const Name kind : {"kyr_minecarts:minecart", "kyr_boats:boat", "kyr_boats:chest_boat", "mobs_yrm:llama"}) {
        // A new yard for each kind, since the last way destroys the vehicle.
        Yard yard;
        set_privileges("anna", {"interact", "teleport"});
        const Object vehicle = yard.find(kind);
        for (const Way& way : ways) {
          yard.board(yard.anna, vehicle);
          // Kind and way are part of the compared texts so that a failure names its case.
          SAME(cat(kind, " ", yard.anna.player().parent() == vehicle), cat(kind, " true"));
          yard.anna.wait(0.3);
          way.leave(yard, vehicle);
          // Bob does the waiting, as anna may be out of the game by now.
          yard.bob.wait(0.1);
          const Player anna = find_player("anna");
          // A seat leaves three traces: the parent, the attached mark and moved eyes. Any one of
          // them counts as still sitting; a player who is gone doesn't sit.
          const bool sits =
              anna && (anna.parent() || player_attached("anna") || anna.eye_offsets().first != Vec{0, 0, 0});
          SAME(cat(kind, " ", way.name, sits ? ": still sits" : ""), cat(kind, " ", way.name));
          // Bob has nothing to board once the vehicle is removed, and for the llama only anna is
          // checked.
          if (vehicle && kind != "mobs_yrm:llama") {
            yard.board(yard.bob, vehicle);
            SAME(cat(kind, " ", way.name, " ", yard.bob.player().parent() == vehicle),
                cat(kind, " ", way.name, " true"));
            // Bob has to be off again before anna boards for the next way.
            yard.bob.go(Vec(yard.at) + Vec{-5, 0, 5}).wait(0.1);
          }
          if (!anna) yard.anna.join("anna");
          yard.anna.wait(0.5);
        }
      }
    }};

const Test beds{
    "who is taken out of bed lies no more", [] {
      Yard yard;
      Hand& anna = yard.anna;
      set_privileges("anna", {"interact", "teleport"});
      const Pos bed = yard.at + Pos{-4, 0, 4};
      anna.go(Vec(bed) + Vec{0, -0.5, -2}).turn(0, 0).holds("kyr_beds:bed_red").aim(bed.below(), {0, 1, 0}).place();
      set_time_of_day(0);
      anna.holds({});
      anna.go(Vec(bed) + Vec{-1, -0.5, 0}).wait(0.5);
      anna.aim(bed).place();
      // In bed the mark is set and walking speed is 0. Both have to be undone by the teleport
      // below, or she would arrive unable to walk.
      CHECK(player_attached("anna") && anna.player().physics().speed == 0);
      anna.wait(0.1);
      SAME(anna.player().collision_box().y1, 0.8);  // lying, as others see
      anna.say("/teleport 0,30,0");
      anna.wait(0.2);
      CHECK(!player_attached("anna") && anna.player().physics().speed > 0);
      // Leaves room for what she falls in the 0.2 seconds after arriving.
      CHECK(distance(anna.player().pos(), {0, 30, 0}) < 2);
    }};

}  // namespace
}  // namespace tarnwick::kyr_player
