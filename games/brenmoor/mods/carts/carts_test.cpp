/*
 * Builds short tracks on a meadow, sets carts rolling by the blows of one or two players and
 * checks where and how fast they are after some time. Track lays rails relative to the position at
 * and places the cart. The first case asks the functions for directions directly; the later ones
 * mostly let time pass and look at the cart. Several expected numbers follow from a push of 2
 * nodes a second and a friction of 0.4.
 */
#include "carts/carts.h"
#include "engine/mapgen/mapgen.h"
#include "engine/terminal/picture.h"
#include "engine/testing/test_folder.h"
#include "testing/meadow.h"

namespace brenmoor::carts {
namespace {

constexpr Pos at = Meadow::at;
constexpr Pos ahead{0, 0, 1};

struct Track : Meadow {
  Track() { anna.go(Vec(at) - Vec{2, 0.5, 6}); }
  static void lay(std::initializer_list<Pos> rails, Name rail = "carts:rail") {
    for (const Pos pos : rails) set_node(at + pos, {rail});
  }
  Object cart() {
    for (const Object object : all_entities())
      if (object.is("carts:cart")) return object;
    return {};
  }
  // The cart in the first slot is placed from two nodes before it. The one returned is the first
  // found in the world, so there should be no other.
  Object put_cart(Pos pos) {
    anna.go(Vec(pos) - Vec{0, 0.5, 2}).turn(0, 30).slot(1).holds("carts:cart").aim(pos).place();
    return cart();
  }
};

std::string way(const Way& found) { return cat(found.dir, found.last_switch ? cat(" ", *found.last_switch) : ""); }

const Test ways{
    "rails lead ahead, up and down slopes, and to where the keys say", [] {
      Track track;
      track.lay({{0, 0, 0}, {0, 0, 1}, {-1, 0, 0}, {0, 1, 2}});
      const Vec pos(at);
      Controls keys;
      SAME(way(get_rail_direction(pos, ahead, keys, 0, {})), "(0,0,1)");
      keys.set(Key::left);
      SAME(way(get_rail_direction(pos, ahead, keys, 0, {})), "(-1,0,0) 1");
      // The key is still held from the last node, where it chose left: it doesn't count twice, and
      // the way leads on.
      SAME(way(get_rail_direction(pos, ahead, keys, 1, {})), "(0,0,1)");
      SAME(way(get_rail_direction(pos + Vec{0, 0, 1}, ahead, {}, 0, {})), "(0,1,1)");
      SAME(way(get_rail_direction(pos + Vec{0, 1, 2}, ahead, {}, 0, {})), "(0,0,0)");
      // Without a last switch it may turn back, so the end of the track leads down again and not
      // to (0,0,0).
      SAME(way(get_rail_direction(pos + Vec{0, 1, 2}, {0, 1, 1}, {}, {}, {})), "(0,-1,-1)");
      set_node(at + ahead, {"tnt:gunpowder"});
      CHECK(!is_rail(at + ahead));
      // Of equal parts z wins; in the next line x is the greater one, and a fall of 0.5 makes y
      // -1.
      SAME(velocity_to_dir({1, 0, -1}), Pos{0, 0, -1});
      SAME(velocity_to_dir({2, -0.5, 1}), Pos{1, -1, 0});
      track.lay({{0, 0, 1}, {0, 0, 2}, {0, 0, 3}, {0, 0, 4}, {0, 0, 5}});
      // It has strayed three nodes aside. After 0.4 nodes of way it belongs at the first node,
      // after 10 at the third, where path_distance_max ends the search.
      SAME(pathfinder(pos + Vec{3, 0, 0}, at, ahead, 0.4, {}, 0, {})->pos, at + ahead);
      SAME(pathfinder(pos + Vec{3, 0, 0}, at, ahead, 10, {}, 0, {})->pos, at + ahead * 3);
      CHECK(!pathfinder(pos + Vec{0, 0, 2}, at, ahead, 10, {}, 0, {}));
    }};

const Test driving{
    "who sits in a cart pushes it by a blow, the way they look, until it is fast", [] {
      Track track;
      for (int z = -30; z <= 6; ++z) track.lay({{0, 0, z}});
      const Object cart = track.put_cart(at);
      track.anna.aim(cart).place();
      track.anna.wait(0.2);
      track.anna.turn(180, 0).aim(cart);
      SAME(track.anna.line("hit"), "Cart moves off");
      // The blows add to the speed till it is above punch_speed_max, 5; from then on those of the
      // rider do nothing.
      for (int i = 0; i < 5; ++i) track.anna.line("hit");
      SAME(track.anna.line("hit"), "nothing changes; Cart is under way already");
    }};

const Test turning_off{
    "who gets into a cart reads how it turns off at a junction, and does so", [] {
      Track track;
      for (int z = -3; z <= 6; ++z) track.lay({{0, 0, z}});
      track.lay({{-1, 0, 2}, {-2, 0, 2}});
      const Object cart = track.put_cart(at - Pos{0, 0, 2});
      CHECK(contains(track.anna.aim(cart).line("place"), "keys left or keys right turns off"));
      track.anna.turn(0, 0).line("hit cart");
      track.anna.line("keys left");
      track.anna.wait(3, 0.1);
      CHECK(cart.pos().x < at.x);
    }};

const Test parting{
    "who leaves the game in a rolling cart rolls on in it when they come back", [] {
      // Once with the game running on and once after a restart, when left_at has to come from the
      // saved data.
      for (const bool restarts : {false, true}) {
        const TestFolder world;
        Game game{GameOptions{.game = "brenmoor", .world = world, .settings = {{"mg_name", "singlenode"}}}};
        Hand anna(game, "anna");
        force_node(at);
        for (int z = -4; z <= 30; ++z) Meadow::cover(at + Pos{0, -1, z}, at + Pos{0, -1, z}, "default:stone");
        for (int z = -4; z <= 30; ++z) Track::lay({{0, 0, z}});
        anna.go(Vec(at) - Vec{0, 0.5, 2}).turn(0, 30).holds("carts:cart").aim(at).place();
        anna.line("aim cart");
        anna.place();
        anna.wait(0.2);
        anna.turn(0, 0).line("hit cart");
        anna.wait(1);
        const double left_at = anna.player().parent().pos().z;
        anna.leave();
        if (restarts) anna.restart();
        else game.step(1);
        anna.join("anna");
        anna.wait(0.2);
        // At no more than 2 nodes a second the 0.2 seconds since the return make 0.4 at most.
        CHECK(anna.player().parent().pos().z < left_at + 0.5);  // it waited
        anna.wait(3);
        CHECK(anna.player().parent().pos().z > left_at + 2);
      }
    }};

const Test station{
    "two friends whose carts stop at the same place each ride on and get off", [] {
      Track track;
      // From the start at z -1 to the end at z 4 are 5 nodes, as far as a push of 2 rolls with
      // friction 0.4: 2 * 2 / (2 * 0.4) = 5. So both carts stop at one place.
      for (int z = -4; z <= 4; ++z) track.lay({{0, 0, z}});
      Hand ben(track.game, "ben");
      for (Hand* rider : {&track.anna, &ben}) {
        rider->go(Vec(at) + Vec{-2, -0.5, -1}).turn(0, 30).slot(1).holds("carts:cart").aim(at - ahead).place();
        rider->line("aim cart");
        rider->place();
        rider->wait(0.3);
        rider->turn(0, 0).line("hit cart");
        rider->wait(8);
        CHECK(rider->player().parent());
      }
      for (Hand* rider : {&ben, &track.anna}) {
        // The first click lets them out, the second takes them in again; that both carts are
        // within half a node must not seat them in the friend's.
        for (const bool sits : {false, true}) {
          rider->line("aim cart");
          rider->place();
          SAME(static_cast<bool>(rider->player().parent()), sits);
          rider->wait(0.3);
        }
        const Object seat = rider->player().parent();
        rider->turn(180, 0).line("hit cart");
        rider->wait(0.2);
        CHECK(seat.velocity().z < 0);
        rider->wait(8);
      }
      // Who takes their cart along leaves the friend theirs.
      ben.line("aim cart");
      ben.place();
      ben.wait(0.3);
      // Ben has got out, so the cart that is free is meant, and anna's is left alone.
      ben.keys({Key::sneak}).line("hit cart");
      CHECK(ben.player().inventory().contains("main", "carts:cart"));
      CHECK(track.anna.player().parent());
    }};

const Test rolling{
    "a pushed cart rolls to the end of its track and takes along what lies there", [] {
      Track track;
      Hand& anna = track.anna;
      for (int z = -4; z <= 6; ++z) track.lay({{0, 0, z}});
      Object cart = track.put_cart(at - ahead * 4);
      CHECK(cart && anna.player().wielded().empty());
      const Object coal = add_item(Vec(at - ahead * 4), "default:coal_lump");
      SAME(anna.aim(cart).line("hit"), "Cart moves off");
      anna.wait(0.1);
      CHECK(cart.velocity().z > 1.5 && coal.parent() == cart);
      anna.go(Vec(at) + Vec{5, -0.5, 0}).wait(1);
      // After 1.1 seconds of friction: 2 - 0.4 * 1.1 = 1.56. It stands after 2 / 0.4 = 5 seconds,
      // and the wait below lasts longer than what remains of them.
      const double speed = cart.velocity().z;
      CHECK(speed > 1.2 && speed < 1.8);  // it slows down
      anna.wait(5);
      SAME(cart.velocity(), Vec{0, 0, 0});
      anna.go(cart.pos() + Vec{0.8, 0, 0}).wait(0.3);
      CHECK(coal.parent() == cart);  // who stands beside it doesn't collect it
      for (int z = -4; z <= 6; ++z) track.lay({{0, 0, z}}, "carts:powerrail");
      anna.go(cart.pos() - Vec{0, 0, 1.5}).aim(cart).hit();
      anna.go(cart.pos() + Vec{1.5, 0, 0});
      double fastest = 0;
      for (int i = 0; i < 50; ++i) {
        anna.wait(0.1);
        fastest = std::max(fastest, length(cart.velocity()));
      }
      // Near speed_max, 7; a little more is allowed, since the speed is cut only when the cart
      // reaches a node.
      CHECK(fastest > 6.5 && fastest < 7.8);
      CHECK(is_rail(node_at(cart.pos())));  // it turns back at both ends
      for (int z = -4; z <= 6; ++z) track.lay({{0, 0, z}}, "carts:brakerail");
      anna.wait(5);
      SAME(cart.velocity(), Vec{0, 0, 0});
      anna.go(cart.pos() + Vec{2, 0, 0}).keys({Key::sneak}).wait(0.1);
      anna.aim(cart).hit();
      anna.keys({}).wait(0.2);
      CHECK(!track.cart() && anna.player().inventory().contains("main", "carts:cart"));
      CHECK(!coal.parent());
    }};

const Test steep{
    "where a track ends on a slope, the cart comes to rest on its last rail", [] {
      Track track;
      constexpr int high = 8;
      // Stairs of stone with a rail on each step, falling from height 8 at z 0 to 1 at z 7, the
      // last one.
      for (int z = 0; z < high; ++z) {
        set_node(at + Pos{0, high - 1 - z, z}, {"default:stone"});
        track.lay({{0, high - z, z}});
      }
      Object cart = add_entity(Vec(at) + Vec{0, high, 0}, "carts:cart");
      cart.set_velocity({0, 0, 2});
      track.anna.wait(40);
      SAME(cart.pos(), at + Pos{0, 1, high - 1});
    }};

const Test dip{
    "where the track dips by a node, a cart comes to rest on the rail there, also with its rider", [] {
      for (const bool with_rider : {false, true}) {
        Track track;
        Hand& anna = track.anna;
        // Down one node at z 0 and up again at once: on both sides the way climbs, so the cart
        // would swing to and fro without the check for the lowest place.
        for (int z = -2; z <= 2; ++z) track.lay({{0, z == 0 ? -1 : 0, z}}, "carts:brakerail");
        const Object cart = track.put_cart(at - ahead);
        if (with_rider) anna.aim(cart).place();
        anna.wait(1);
        SAME(anna.turn(0, 0).line("hit cart"), "Cart moves off");
        anna.wait(8);
        SAME(cart.pos(), at.below());
        SAME(cart.velocity(), Vec{0, 0, 0});
      }
    }};

const Test flat{
    "one looks over rails, trails and ladders that lie on the ground, and through an open gate", [] {
      Meadow meadow;
      // 9 * 5 / 2 = 22 is the middle pixel: row 2, column 4, both counted from 0.
      constexpr int width = 9, height = 5, middle = width * height / 2;
      meadow.anna.go(at + Pos{2, 0, 0}).turn(90, 30);
      const auto seen = [&] { return take_picture(meadow.anna.player(), width, height).pixels[middle]; };
      const std::uint32_t ground = seen();
      struct Row {
        Name node;
        bool hides;
      };
      for (const auto& [node, hides] :
          {Row{"carts:rail", false}, Row{"tnt:gunpowder", false}, Row{"default:ladder_wood", false},
              Row{"doors:gate_wood_open", false}, Row{"doors:gate_wood_closed", true}, Row{"default:cobble", true}}) {
        set_node(at, {node, 1});
        SAME(cat(node, " ", seen() != ground), cat(node, " ", hides));
      }
    }};

const Test riding{
    "players ride a cart, and take it up a curve", [] {
      Track track;
      Hand& anna = track.anna;
      track.lay(
          {{0, 0, 0}, {0, 0, 1}, {0, 0, 2}, {0, 0, 3}, {1, 0, 3}, {2, 0, 3}, {3, 0, 3}, {4, 0, 3}}, "carts:powerrail");
      Object cart = track.put_cart(at);
      anna.aim(cart).place();
      const Player player = anna.player();
      CHECK(player.parent() == cart);
      anna.join("ben");
      anna.go(cart.pos() - Vec{0, 0, 1.5}).aim(cart).hit();
      anna.as("anna");
      anna.wait(1.1);
      // Exactly equal, because roll_on puts the cart onto the middle of the rail across its way.
      SAME(cart.pos().z, at.z + 3);
      CHECK(cart.pos().x > at.x && player.parent() == cart);
      // Stone over the cart leaves no room to get up there, so the player has to be put where
      // there is space.
      const Pos roof = node_at(cart.pos()).above();
      track.cover(roof - Pos{1, 0, 1}, roof + Pos{1, 0, 1}, "default:stone");
      anna.aim(cart).place();
      CHECK(has_place(player.pos()));
      CHECK(!player.parent() && player.eye_offsets().first == (Vec{0, 0, 0}));
    }};

}  // namespace
}  // namespace brenmoor::carts
