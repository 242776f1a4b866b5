// Carts, boats and beds: however a player leaves one, both are free.
#include "beds/beds.h"
#include "testing/meadow.h"
#include "player_api/player_api.h"

namespace brenmoor::player_api {
namespace {

constexpr Pos at = Meadow::at;

// A meadow with a cart on rails, a boat on water and a bed, each set down by anna, and a second
// player who tries whether a seat is free again.
struct Yard : Meadow {
  Hand ben{game, "ben"};

  Yard() {
    cover(at + Pos{2, -1, 2}, at + Pos{7, -1, 7}, "default:water_source");
    for (const int z : {-1, 0, 1}) set_node(at + Pos{0, 0, z}, {"carts:rail"});
    anna.go(Vec(at) + Vec{2, -0.5, 0}).holds("carts:cart").aim(at).place();
    anna.go(Vec(at) + Vec{1, -0.5, 4}).holds("boats:boat").aim(at + Pos{2, -1, 2}, {0, 1, 0}).place();
    anna.go(Vec(at) + Vec{-4, -0.5, -6}).turn(0, 0).holds("beds:bed").aim(at + Pos{-4, -1, -4}, {0, 1, 0}).place();
    anna.holds({});
    set_privileges("anna", {"interact", "home"});
    // Her home lies away from the rails, the water and the bed, so that going there really takes
    // her off the seat.
    anna.go(Vec(at) + Vec{-6, -0.5, 6}).say("/sethome");
    set_time_of_day(0);
    anna.wait(0.5);
  }
  // Gives the first entity of that name, or an empty object; the yard has one cart and one boat.
  static Object find(Name entity) {
    for (const Object object : all_entities())
      if (object.is(entity)) return object;
    return {};
  }
  // Stands beside the vehicle first, since it may have moved or the hand may be elsewhere after
  // the last way of leaving.
  static void board(Hand& hand, Object vehicle) {
    hand.go(vehicle.pos() + Vec{-1.5, 0.5, 0}).wait(0.1);
    hand.aim(vehicle).place();
  }
};

// One way to get off a seat without using the seat itself; the name tells in a failed comparison
// which one it was.
struct Way {
  const char* name;
  void (*leave)(Yard&);
};
constexpr Way ways[] = {
    {"home",
        [](Yard& yard) {
          SAME(plain_text(yard.anna.say("/home")), "Teleported to home!");
          CHECK(distance(yard.anna.player().pos(), Vec(at) + Vec{-6, -0.5, 6}) < 0.2);
        }},
    {"by death",
        [](Yard& yard) {
          yard.anna.player().set_health(0);
          yard.anna.player().respawn();
        }},
    {"out of the game", [](Yard& yard) { yard.anna.leave(); }},
};

// Any trace of a seat counts: a parent, the attached flag or a speed of 0. A player who isn't in
// the game doesn't sit.
bool sits(const std::string& name) {
  const Player player = find_player(name);
  return player && (player.parent() || player_attached()[name] || player.physics().speed == 0);
}

const Test seats{
    "however a player leaves a cart or a boat, both are free", [] {
      for (const Name kind : {"carts:cart", "boats:boat"}) {
        Yard yard;
        const Object vehicle = yard.find(kind);
        // All ways share one vehicle, so a seat that one of them left taken would also spoil the
        // next.
        for (const Way& way : ways) {
          yard.board(yard.anna, vehicle);
          SAME(cat(kind, " ", yard.anna.player().parent() == vehicle), cat(kind, " true"));
          yard.anna.wait(0.3);
          way.leave(yard);
          yard.ben.wait(0.2);
          SAME(cat(kind, " ", way.name, " ", sits("anna")), cat(kind, " ", way.name, " false"));
          yard.board(yard.ben, vehicle);
          SAME(cat(kind, " ", way.name, " ", yard.ben.player().parent() == vehicle), cat(kind, " ", way.name, " true"));
          // Using the vehicle a second time lets ben off, so that it is empty for the next round.
          yard.ben.aim(vehicle).place();
          if (!find_player("anna")) yard.anna.join("anna");
          yard.anna.wait(0.3);
        }
        yard.board(yard.anna, vehicle);
        constexpr Name cart = "carts:cart", boat = "boats:boat";
        // She changes from one vehicle straight to the other. The old one must let go without
        // clearing the flag that the new one needs.
        const Object other = yard.find(kind == boat ? cart : boat);
        yard.anna.aim(other).place();
        yard.ben.wait(0.3);
        CHECK(yard.anna.player().parent() == other && player_attached()["anna"]);
        yard.board(yard.ben, vehicle);
        CHECK(yard.ben.player().parent() == vehicle);
        // A vehicle that vanishes under its rider must free her too.
        Object(other).remove();
        yard.ben.wait(0.2);
        CHECK(!sits("anna"));
      }
    }};

const Test beds{
    "however a player leaves a bed, both are free", [] {
      Yard yard;
      Hand& anna = yard.anna;
      const Pos foot = at + Pos{-4, 0, -4};
      for (const Way& way : ways) {
        // Every round starts beside the bed, as home, respawn or a new join put her elsewhere.
        anna.go(Vec(foot) + Vec{-1.5, -0.5, 0}).wait(0.3);
        anna.aim(foot).place();
        // The bed can't be dug while somebody lies in it, which serves here as the sign that it is
        // taken.
        CHECK(!brenmoor::beds::can_dig(foot) && sits("anna"));
        way.leave(yard);
        yard.ben.wait(0.2);
        SAME(values(way.name, sits("anna"), brenmoor::beds::can_dig(foot)), values(way.name, false, true));
        if (!find_player("anna")) anna.join("anna");
      }
      const Vec stood = Vec(foot) + Vec{-1.5, -0.5, 0};
      anna.go(stood).wait(0.3);
      anna.aim(foot).place();
      // Fire takes the place of the bed's foot while she lies there; she must get up where she
      // stood before.
      set_node(foot, {"fire:basic_flame"});
      yard.ben.wait(0.2);
      CHECK(!sits("anna") && distance(anna.player().pos(), stood) < 0.2);
    }};

}  // namespace
}  // namespace brenmoor::player_api
