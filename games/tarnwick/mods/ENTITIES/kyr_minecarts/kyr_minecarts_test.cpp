/*
 * Plays minecarts in a running game with simulated players: rails are laid, carts are placed,
 * pushed, driven and picked up, and the checks read nodes, entities and cart records. Most tests
 * start from a Railway, whose line() makes a straight track northwards, whose put() returns the
 * record of the new cart, and whose push() sets it going. Events need game time, so a check
 * follows a wait that is long enough for them. A few tests build their own Game on a TestFolder
 * instead, among them those that restart the world.
 */
#include "corvels/corvels.h"
#include "engine/mapgen/mapgen.h"
#include "engine/testing/test_folder.h"
#include "testing/flat_land.h"
#include "testing/meadow.h"
#include "kyr_minecarts/kyr_minecarts.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_minecarts {
namespace {

// The track starts at `at` and runs towards growing z, so offsets along it are plain z numbers.
// The helpers move anna about and change what she holds: a test that needs her somewhere, or with
// something in her hand, has to see to it after the call.
struct Railway : kyr_core::Meadow {
  Railway() { anna.go(Vec(at) + Vec{-4, -0.5, -4}); }
  // Places the rail by hand on top of the node below, looking straight down from above it. That
  // node has to be there already, which is why tests set stone first where a rail is to lie
  // higher.
  void lay(Pos pos, Name rail = "kyr_minecarts:rail_v2") {
    anna.go(Vec(pos) + Vec{0, 1.5, 0}).turn(0, 90).slot(1).holds(rail).aim(pos.below(), {0, 1, 0}).place();
  }
  // Gives the shape and the byte in short, such as "rail_corner 0" or "rail 1". The byte belongs
  // to the check, as the same shape lies in several directions.
  std::string shape(Pos pos) {
    const Node node = get_node(pos);
    return cat(replace_all(node.name.str(), "kyr_minecarts:rail_v2", "rail"), " ", int(node.byte));
  }
  // Northwards from the middle, between two blocks.
  void line(int length, Name rail = "kyr_minecarts:rail_v2") {
    // One forced node for each 16 along the line: a length of 110 gives 0, 16 and so on up to 96.
    // Long tracks go far beyond where anna stands.
    for (int z = 0; z <= length; z += 16) force_node(at + north * z);
    for (int z = 0; z < length; ++z) set_node(at + north * z, {rail, 0});
    // The stones at -1 and at `length` close the track, so a cart turns back or stops there and
    // doesn't roll off. The last rail is at length - 1.
    for (const int end : {-1, length}) set_node(at + north * end, {"kyr_core:stone"});
  }
  CartData& put(int z, Name type = "kyr_minecarts:minecart") { return put(at + north * z, type); }
  CartData& put(Pos rail, Name type = "kyr_minecarts:minecart") {
    // The new cart is found by comparing the records from before and after, as placing by hand
    // returns nothing. This also works when other carts are on the track.
    const std::vector<CartData*> before = carts();
    anna.go(Vec(rail) + Vec{2, -0.5, 0}).slot(1).holds(type).aim(rail, {0, 1, 0}).place();
    for (CartData* cart : carts())
      if (!std::ranges::count(before, cart)) return *cart;
    // Ends the test at once if the placing failed, before a wrong record is used.
    throw std::logic_error("no cart has come");
  }
  static Object entity(const CartData& cart) { return kyr_util::get_entity_from_uuid(cart.uuid); }
  // With the bare hand from two nodes away: to the north when she stands in the south.
  void push(const CartData& cart, Pos from) {
    // The cart must be on rails, or there is no position to read. The same holds for pick_up().
    const Vec pos = *get_cart_position(cart);
    // `from` is the side where she stands, so south sends the cart north. Slot 2 has to be empty
    // for a bare hand: tests that fill it move its content into the cart first.
    anna.go(pos + Vec(from) * 2 - Vec{0, 0.5, 0}).slot(2).wait(1);  // a punch soon after another has no force
    anna.aim(entity(cart)).hit();
    // Steps three nodes aside to the east, so that she isn't in the way when the cart comes back.
    anna.go(pos + Vec{3, -0.5, 0});
  }
  void pick_up(const CartData& cart) {
    // Sneaking makes the punch take the cart along; without the key it would be a push. The keys
    // are let go afterwards, or she would go on sneaking in the next steps.
    anna.go(*get_cart_position(cart) + Vec{2, -0.5, 0}).keys({Key::sneak}).wait(0.1);
    anna.aim(entity(cart)).hit();
    anna.keys({});
  }
  // Puts a redstone block at pos by hand, on the node below it, and gives the circuits a second to
  // react. What is to get the power must lie beside that place or be reached from there.
  void give_power(Pos pos) {
    anna.go(Vec(pos) + Vec{2, -0.5, 0})
        .slot(1)
        .holds("corvels_torch:redstoneblock")
        .aim(pos.below(), {0, 1, 0})
        .place();
    wait(1, 0.1);
  }
  // Counts entities of the plain cart, near or far. Carts with a chest, furnace or TNT have other
  // names and don't count.
  int shown() {
    return static_cast<int>(
        std::ranges::count_if(all_entities(), [](Object o) { return o.is("kyr_minecarts:minecart"); }));
  }
};

const Test shapes{
    "rails bend, branch, cross and climb to those around them", [] {
      Railway railway;
      const Pos at = railway.at;
      railway.lay(at);
      railway.lay(at + south);
      // The second rail lies south of the first, so both run along z, which is byte 0.
      SAME(railway.shape(at), "rail 0");
      railway.lay(at + east);
      // The middle rail is joined in the south and bends to the new one in the east: SOUTH | EAST
      // is "_corner" with byte 0. The new rail has the middle in the west and gets byte 1.
      SAME(railway.shape(at), "rail_corner 0");
      SAME(railway.shape(at + east), "rail 1");
      railway.lay(at + north);
      // The corner isn't a straight any more and can't bend. The new rail in the north leads to
      // it, so it is reshaped as a branch: NORTH | SOUTH | EAST is "_tee_off" with byte 0.
      SAME(railway.shape(at), "rail_tee_off 0");
      const Pos hill = at + Pos{2, 1, 0};
      set_node(hill.below(), {"kyr_core:stone"});
      railway.lay(hill);
      // The new rail lies one higher and further east, so the rail before it gets its low end in
      // the west and rises to the east, which is 1.
      SAME(railway.shape(at + east), "rail_sloped 1");
    }};

const Test junction{
    "a line that is laid across the end of another one becomes a T-junction, at which carts turn left", [] {
      Railway railway;
      const Pos at = railway.at;
      for (int z = 0; z < 5; ++z) railway.lay(at + north * z);
      // Leaves out 0, where the end of the first line already lies. That rail ends up with
      // neighbours in the north, west and east and becomes the junction.
      for (const int x : {-3, -2, -1, 1, 2, 3}) railway.lay(at + east * x);
      const CartData& cart = railway.put(3);
      railway.push(cart, north);
      railway.wait(1.5, 0.1);
      // Pushed from the north it comes southwards, and left of south is east.
      SAME(cart.dir, east);
    }};

const Test turns_at_top{
    "a track that is laid up a slope turns at its top", [] {
      Railway r;
      // The top is one node east and one higher than `at`. Two stones carry it and the rail north
      // of it.
      const Pos top = r.at.above() + east;
      for (int z = 0; z < 2; ++z) set_node(top.below() + north * z, {"kyr_core:stone"});
      for (const Pos rail : {r.at + west, r.at, top, top + north}) r.lay(rail);
      // The rail at the foot rises to the east, byte 1. The one at the top joins the slope in the
      // west with the rail in the north: NORTH | WEST is "_corner" with byte 2.
      SAME(values(r.shape(r.at), r.shape(top)), values("rail_sloped 1", "rail_corner 2"));
    }};

const Test buffer{
    "a chest at the end of a track stops carts, however fast they come", [] {
      Railway railway;
      constexpr int length = 30;
      railway.line(length);
      const Pos chest = railway.at + north * length;
      set_node(chest, {"kyr_chests:chest"});
      Hand& anna = railway.anna;
      // The starts lie between 28 and 5 nodes from the last rail, so the carts reach the chest at
      // different speeds. The position must be exactly that of the last rail, at z = 29. `start`
      // stands on both sides of the comparison so that a failure names it.
      for (const int start : {1, 3, 5, 8, 12, 16, 20, 24}) {
        const CartData& cart = railway.put(start);
        anna.aim(railway.entity(cart)).place();
        anna.turn(0, 0).keys({Key::up}).wait(10);
        SAME(values(start, *get_cart_position(cart)), values(start, Vec(chest + south)));
        // She gets off before she picks up the cart, and the track is free again for the next
        // start.
        anna.keys({Key::sneak}).wait(0.3);
        railway.pick_up(cart);
      }
    }};

const Test cactus{
    "a cactus stands beside a track, and a cart that comes past breaks at it", [] {
      Railway railway;
      railway.line(10);
      const Pos cactus = railway.at + north * 5 + east;
      // The sand comes first, because a cactus needs it to stand on, and the cactus is placed by
      // hand so that the rules for placing it are tried beside a rail.
      set_node(cactus.below(), {"kyr_core:sand"});
      railway.anna.go(cactus + Pos{2, 0, 0}).holds("kyr_core:cactus").aim(cactus.below(), {0, 1, 0}).place();
      railway.push(railway.put(1), south);
      // Looks every tenth of a second for up to five seconds, and goes on as soon as the cart is
      // gone.
      for (int i = 0; i < 50 && !carts().empty(); ++i) railway.wait(0.1, 0.1);
      SAME(carts().size(), 0u);
      // The cart has to lie there as one item, and the cactus must have outlasted the collision.
      SAME(railway.lying("kyr_minecarts:minecart"), 1);
      SAME(node_name(cactus), "kyr_core:cactus");
    }};

const Test spilled{
    "what a cart carries past a cactus lies beside the track, and isn't destroyed by the cactus", [] {
      Railway railway;
      Hand& anna = railway.anna;
      railway.line(10);
      const Pos cactus = railway.at + north * 5 + east;
      set_node(cactus.below(), {"kyr_core:sand"});
      set_node(cactus, {"kyr_core:cactus"});
      const CartData& cart = railway.put(1, "kyr_minecarts:chest_minecart");
      const Name goods[] = {"kyr_core:diamond", "kyr_core:gold_ingot", "kyr_core:emerald", "kyr_core:stick",
          "kyr_core:apple", "kyr_core:bowl", "kyr_core:paper"};
      int slot = 0;
      // Seven goods fill slots 1 to 7, and slot 8 is left for the empty hand that opens the cart.
      // The loop below moves 1 to 7, which also empties slot 2 for the push.
      for (const Name item : goods) anna.slot(++slot).holds(item);
      anna.slot(++slot).aim(railway.entity(cart)).place();
      anna.wait(0.2);
      for (int i = 1; i < slot; ++i) anna.line(cat("move main ", i));
      anna.line("close");
      railway.push(cart, south);
      railway.wait(5, 0.1);
      SAME(carts().size(), 0u);
      // Exactly one of each has to lie there: none destroyed by the cactus, and none doubled.
      for (const Name item : goods) SAME(cat(item, " ", railway.lying(item)), cat(item, " 1"));
      SAME(railway.lying("kyr_minecarts:minecart"), 1);
    }};

const Test directions{
    "a cart follows corners, points, slopes and zigzags", [] {
      Railway railway;
      const Pos at = railway.at;
      // A cart comes to the rail with heading `from` and must leave it with heading `to`. The
      // shape and the byte are set directly, so the rows don't depend on how rails join.
      struct Row {
        const char* rail;
        int byte;
        Pos from, to;
      };
      // Some rows show special cases: a cart that comes to a straight rail from the side is turned
      // along it, "_tee_off" and "_tee_on" send the same northbound cart different ways, and a
      // slope adds one to y.
      for (const Row& row : {Row{"", 0, north, north}, Row{"", 1, north, west}, Row{"_corner", 0, north, east},
               Row{"_corner", 0, west, south}, Row{"_corner", 1, east, south}, Row{"_tee_off", 0, north, east},
               Row{"_tee_on", 0, north, north}, Row{"_tee_on", 0, south, east}, Row{"_cross", 0, west, west},
               Row{"_sloped", 0, north, {0, 1, 1}}}) {
        set_node(at, {cat("kyr_minecarts:rail_v2", row.rail), row.byte});
        SAME(get_rail_direction(at, row.from), row.to);
      }
      set_node(at, {"kyr_minecarts:rail_v2_corner", 0});
      set_node(at + east, {"kyr_minecarts:rail_v2_corner", 2});
      // The first corner turns north into east and the second turns east into north. The old
      // heading is back after two steps, so both become one diagonal step.
      SAME(get_rail_direction(at, north), Pos{1, 0, 1});
      // Almost straight down, with a little north in it: the downward slope to the north fits
      // best, and its level part keeps the cart moving along a track.
      SAME(snap_direction({0, -9.81, 0.1}), Pos{0, -1, 1});
      for (const int z : {-1, 2}) set_node(at + Pos{0, 0, z}, {"kyr_core:stone"});
      for (const int z : {0, 1}) set_node(at + Pos{0, 0, z}, {"kyr_minecarts:rail_v2", 0});
      // Stone in the south turns the cart north, and from the next rail stone in the north would
      // turn it south again. That second step equals the old heading but goes straight back, so it
      // must not be added: north plus south would be no way at all.
      SAME(get_rail_direction(at, south), north);  // between two walls
    }};

const Test rolling{
    "a pushed cart rolls to the end, over a detector, and is shown to whoever comes there", [] {
      Railway railway;
      const Pos detector = railway.at + north * 4;
      railway.line(8);
      set_node(detector, {"kyr_minecarts:detector_rail_v2", 0});
      CartData& cart = railway.put(0);
      railway.push(cart, south);
      // The detector is on for a short time while the cart is there, so it is looked at after each
      // tenth of a second. At the end it has to be off again.
      bool detected = false;
      for (int i = 0; i < 60; ++i) {
        railway.wait(0.1, 0.1);
        detected |= corvel::is_receptor_on(node_name(detector));
      }
      CHECK(detected && !corvel::is_receptor_on(node_name(detector)));
      // Takes away the entity but not the record. With anna close by, the record has to get a new
      // entity within the wait.
      railway.entity(cart).remove();
      railway.wait(6);
      CHECK(railway.entity(cart));
    }};

const Test once{
    "a cart that was taken away far from where it was last seen doesn't come back there", [] {
      Railway railway;
      constexpr int length = 110;
      railway.line(length, "kyr_minecarts:golden_rail_v2_on");
      // The last five rails have no power, so that the cart can come to rest at the end and be
      // picked up.
      for (int z = length - 5; z < length; ++z) set_node(railway.at + north * z, {"kyr_minecarts:rail_v2", 0});
      CartData& cart = railway.put(0);
      // Nobody pushes it: the stone behind the first rail and the powered rails set it going. Anna
      // stays behind, so it leaves the part of the world that she sees.
      railway.wait(30, 0.1);
      CHECK(cart.connected_at && cart.connected_at->z > railway.at.z + 60);
      SAME(railway.shown(), 0);  // its entity sleeps on the way
      railway.anna.go(*get_cart_position(cart) + Vec{3, -0.5, 0});
      railway.wait(20, 0.1);
      SAME(railway.shown(), 1);
      railway.pick_up(cart);
      SAME(railway.lying("kyr_minecarts:minecart"), 1);
      // Walks back along the whole track, from z = 110 by steps of 16 down to 14. An old entity
      // that was stored on the way would wake up when she comes near, and be counted.
      for (int z = length; z >= 0; z -= 16) {
        railway.anna.go(Vec(railway.at + north * z) + Vec{3, -0.5, 0});
        railway.wait(1, 0.1);
        SAME(railway.shown(), 0);
      }
      CHECK(carts().empty());
    }};

const Test open_end{
    "a cart that rolls off the open end of its line unseen is found there, and not where it was last seen", [] {
      Railway railway;
      constexpr int length = 110;
      const Pos end = railway.at + north * length;
      railway.line(length, "kyr_minecarts:golden_rail_v2_on");
      // Takes away the stone at the end, so that the cart leaves the rails there.
      set_node(end, {"air"});
      const CartData& cart = railway.put(0);
      railway.wait(30, 0.1);
      SAME(railway.shown(), 0);
      // An entity stored halfway must not come back to life, as its cart has gone on without it.
      railway.anna.go(Vec(railway.at + north * 50) + Vec{3, -0.5, 0}).wait(10, 0.1);  // where it fell asleep
      SAME(railway.shown(), 0);
      railway.anna.go(Vec(end) + Vec{3, -0.5, 0}).wait(10, 0.1);
      SAME(railway.shown(), 1);
      // Reads the entity and not get_cart_position(), which gives nothing for a cart off the
      // rails.
      CHECK(railway.entity(cart).pos().z > end.z);
    }};

const Test last_seen{
    "a hopper takes nothing out of a cart that was sent off while nobody was there, and that a friend now looks into",
    [] {
      Railway railway;
      constexpr int length = 110, all = 64;
      railway.line(length);
      // A powered rail every ten nodes keeps the cart going, and the last rails are plain.
      for (int z = 5; z < length - 2; z += 10) set_node(railway.at + north * z, {"kyr_minecarts:golden_rail_v2_on", 0});
      const Pos hopper = railway.at.below();
      set_node(hopper, {"kyr_hoppers:hopper"});
      CartData& cart = railway.put(0, "kyr_minecarts:chest_minecart");
      railway.anna.aim(railway.entity(cart)).place();
      railway.wait(0.2, 0.1);
      railway.anna.slot(2).holds(cat("kyr_core:diamond ", all));
      SAME(railway.anna.move("main", 2), all);
      railway.anna.line("close");
      // She leaves for the far end first and waits, so the cart's surroundings are no longer seen
      // when the first rail gets power.
      railway.anna.go(Vec(railway.at + north * length) + Vec{3, -0.5, 0}).wait(3);
      set_node(railway.at, {"kyr_minecarts:golden_rail_v2_on", 0});
      railway.wait(50, 0.1);
      CHECK(railway.entity(cart) && cart.connected_at->z > railway.at.z + length / 2);
      Hand& hand = railway.anna;
      // The same hand plays both: join() brings bob in, and as() switches between them. Bob looks
      // into the cart at the far end while anna goes back to the hopper at the start, where the
      // cart was last seen.
      hand.join("bob");
      hand.go(*get_cart_position(cart) + Vec{3, -0.5, 0}).aim(railway.entity(cart)).place();
      hand.wait(0.2);
      hand.as("anna");
      hand.go(Vec(railway.at) + Vec{3, -0.5, 0}).wait(3);
      hand.as("bob");
      hand.line("close");
      hand.wait(0.2);
      // The hopper may have taken some before the cart set out, so both places are added up. More
      // than 64 would mean that the hopper drew from an outdated cart, fewer that something was
      // lost.
      int diamonds = 0;
      for (const std::string& item : cart.inventory) diamonds += ItemStack::read(item).count;
      for (const ItemStack& stack : inventory(hopper).list("main")) diamonds += stack.count;
      SAME(diamonds, all);
    }};

const Test switched_off{
    "a hopper that is switched off takes nothing out of the carts that pass over it", [] {
      Railway railway;
      railway.line(12);
      const Pos hopper = railway.at + north * 5 + Pos{0, -1, 0};
      set_node(hopper, {"kyr_hoppers:hopper_disabled"});
      CartData& cart = railway.put(0, "kyr_minecarts:chest_minecart");
      railway.anna.aim(railway.entity(cart)).place();
      railway.wait(0.2, 0.1);
      railway.anna.slot(2).holds("kyr_core:diamond 20");
      SAME(railway.anna.move("main", 2), 20);
      railway.anna.line("close");
      // Pushed from the north it runs against the stone at -1, turns back and then passes over the
      // hopper at 5.
      railway.push(cart, north);
      railway.wait(6, 0.1);
      // Shows that the cart has passed the hopper; otherwise an empty hopper would prove nothing.
      CHECK(cart.connected_at->z > hopper.z);
      CHECK(inventory(hopper).empty("main"));
    }};

const Test leaving_detectors{
    "a detector that a cart leaves by turning back or by being picked up switches off", [] {
      Railway railway;
      constexpr int length = 30;
      railway.line(length, "kyr_minecarts:detector_rail_v2");
      CartData& cart = railway.put(0);
      // Counts the detectors that are on along the whole track, wherever the cart is.
      const auto pressed = [&] {
        int count = 0;
        for (int z = 0; z < length; ++z) count += corvel::is_receptor_on(node_name(railway.at + north * z));
        return count;
      };
      railway.push(cart, south);
      railway.wait(25, 0.1);
      SAME(cart.velocity, 0);
      SAME(pressed(), 1);
      // The cart rests between two rails. Turning there moves its anchor to the next rail, so the
      // detector that knows of it is no longer the anchor, which is the case to be tried.
      CHECK(cart.distance > 0);
      railway.push(cart, north);
      railway.wait(0.1, 0.1);
      railway.pick_up(cart);
      SAME(pressed(), 0);
    }};

const Test pushed_rail{
    "a cart goes along with its rail when a piston pushes that", [] {
      Railway railway;
      railway.wait(5);  // circuits rest after a start
      const Pos rail = railway.at, piston = rail + west;
      railway.line(3);
      // The piston lies west of the first rail, and the stone ends of the line lie north and
      // south, so the rail can move to the east.
      set_node(piston, {"corvels_pistons:piston_normal_off", 3});
      const CartData& cart = railway.put(0);
      railway.give_power(piston.above());
      SAME(node_name(rail + east), "kyr_minecarts:rail_v2");
      // The cart must sit exactly on the moved rail, not only near it.
      SAME(railway.entity(cart).pos(), Vec(rail + east));
    }};

const Test dug_detectors{
    "a wire on the bank beside a detector goes out when that is dug under a cart", [] {
      Railway railway;
      railway.line(3);
      // The wire lies on a stone east of the detector, one node higher than the rail. The detector
      // is the last rail before the stone at the end, where the cart comes to rest.
      const Pos detector = railway.at + north * 2, wire = (detector + east).above();
      set_node(detector, {"kyr_minecarts:detector_rail_v2", 0});
      set_node(wire.below(), {"kyr_core:stone"});
      railway.anna.go(Vec(wire) + Vec{1, -1.5, 0}).holds("corvels:redstone").aim(wire.below(), {0, 1, 0}).place();
      CartData& cart = railway.put(0);
      railway.push(cart, south);
      railway.wait(6, 0.1);
      CHECK(corvel::is_power_on(wire));
      // Digs the rail under the standing cart: no cart rolls away here to switch the detector off.
      railway.anna.aim(detector).dig_now();
      railway.wait(1, 0.1);
      CHECK(corvel::is_power_off(wire));
    }};

const Test riding{
    "a player drives a cart and leaves it by sneaking; sneaking punches take it along", [] {
      Railway railway;
      Hand& anna = railway.anna;
      railway.line(8);
      CartData& cart = railway.put(0);
      const Object entity = railway.entity(cart);
      anna.aim(entity).place();
      CHECK(anna.player().parent() == entity);
      // Yaw 0 looks north, along the track, so the held key drives the cart forward.
      anna.turn(0, 0).keys({Key::up});
      railway.wait(1, 0.1);
      CHECK(cart.velocity > 1);
      anna.keys({Key::sneak});
      railway.wait(0.3, 0.1);
      CHECK(!anna.player().parent());
      anna.keys({});
      railway.wait(10);
      railway.pick_up(cart);
      SAME(railway.lying("kyr_minecarts:minecart"), 1);
      CHECK(carts().empty());
    }};

const Test cramped{
    "who leaves a cart in a narrow cutting doesn't end up in the rock", [] {
      Railway railway;
      Hand& anna = railway.anna;
      railway.line(2);
      const Object entity = railway.entity(railway.put(0));
      anna.aim(entity).place();
      const Pos rail = node_at(entity.pos());
      std::string left;
      // The walls are added one after another at head height and stay, so the free sides get
      // fewer: south, east, west, north.
      for (const Pos wall : {Pos{0, 0, -1}, Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}}) {
        if (!anna.player().parent()) anna.go(Vec(rail) + Vec{0, 0.5, 0}).aim(entity).place();
        set_node(rail + wall.above(), {"kyr_core:stone"});
        anna.keys({Key::sneak}).wait(0.1);
        anna.keys({});
        // Notes where she stands, relative to the rail. With south shut, and then east too, she
        // gets off to the west; with west shut as well, to the north; with all four shut she stays
        // on the rail.
        left += cat(node_at(anna.player().pos()) - rail, " ");
      }
      SAME(left, "(-1,0,0) (-1,0,0) (0,0,1) (0,0,0) ");
      SAME(anna.player().health(), 20);
      anna.go(Vec(rail) + Vec{0, 0.5, 0}).aim(entity).place();
      // Now the node above the rail is stone as well. It isn't fixed where she ends up, but there
      // has to be room for her.
      set_node(rail.above(), {"kyr_core:stone"});
      anna.keys({Key::sneak}).wait(0.1);
      CHECK(!anna.player().parent() && has_place(anna.player().pos()));
    }};

const Test no_ground{
    "who leaves a cart at the end of a raised track stays on the track", [] {
      Railway railway;
      Hand& anna = railway.anna;
      const Pos end = railway.at.above(12);
      // A bridge twelve nodes up and one node wide: beside the rails there is nothing to stand on.
      for (const int x : {-1, 0, 1, 2}) set_node(end + Pos{x, -1, 0}, {"kyr_core:stone"});
      for (const int x : {0, 1, 2}) set_node(end + east * x, {"kyr_minecarts:rail_v2", 1});
      set_node(end + west, {"kyr_core:stone"});
      anna.go(Vec(end) + Vec{2, 0, 0}).holds("kyr_minecarts:minecart").aim(end).place();
      anna.aim(railway.entity(*carts().at(0))).place();
      anna.wait(0.5);
      CHECK(anna.player().parent());
      anna.keys({Key::sneak}).wait(0.3);
      anna.keys({}).wait(2);
      // Two seconds are enough to fall from the bridge, so her height shows whether she got off
      // onto the track.
      CHECK(!anna.player().parent() && anna.player().pos().y > end.y - 1);
    }};

// Four corners and the rails between them, `side` nodes from one to the next.
void lay_ring(Pos corner, int side) {
  const std::string rail = "kyr_minecarts:golden_rail_v2_on";
  for (int i = 1; i < side; ++i) {
    for (const int z : {0, side}) set_node(corner + Pos{i, 0, z}, {rail, 1});
    for (const int x : {0, side}) set_node(corner + Pos{x, 0, i}, {rail, 0});
  }
  set_node(corner, {rail + "_corner", 3});
  set_node(corner + Pos{side, 0, 0}, {rail + "_corner", 2});
  set_node(corner + Pos{side, 0, side}, {rail + "_corner", 1});
  set_node(corner + Pos{0, 0, side}, {rail + "_corner", 0});
}

const Test meeting{
    "carts that meet or turn back at a bend stay on their track", [] {
      Railway railway;
      const Pos at = railway.at;
      // The corner joins north and east, and the cart is put right on it. A push from the north
      // must send it out along the rails in the east, with z unchanged.
      set_node(at, {"kyr_minecarts:rail_v2_corner", 3});
      set_node(at + north, {"kyr_minecarts:rail_v2", 0});
      for (const int x : {1, 2, 3}) set_node(at + east * x, {"kyr_minecarts:rail_v2", 1});
      const CartData& cart = railway.put(0);
      railway.push(cart, north);
      railway.wait(0.5, 0.1);
      CHECK(cart.connected_at && cart.connected_at->x > at.x && cart.connected_at->z == at.z);

      // The ring reaches from z = -8 to -2, clear of the first track. Both carts start on its west
      // side and are pushed away from each other, so they meet on the way round.
      lay_ring(at - Pos{0, 0, 8}, 6);
      const CartData& one = railway.put(-6);
      railway.push(one, north);
      const CartData& other = railway.put(-4);
      railway.push(other, south);
      railway.anna.go(Vec(at) + Vec{-5, 0, 0});
      railway.wait(60, 0.1);
      // Powered rails keep them going for a minute; a cart that missed a bend would have no anchor
      // any more.
      CHECK(one.connected_at && other.connected_at);
    }};

const Test out_of_a_curve{
    "a cart that stands in a curve is pushed on from every side, and leaves by the end to which its driver looks", [] {
      Railway railway;
      Hand& anna = railway.anna;
      const Pos at = railway.at;
      // The ends of the corner lie south and east. A push from the south points north, where there
      // is no rail, and has to go around to the east; one from the east goes around to the south.
      set_node(at, {"kyr_minecarts:rail_v2_corner", 0});
      for (int i = 1; i < 8; ++i) {
        set_node(at + south * i, {"kyr_minecarts:rail_v2", 0});
        set_node(at + east * i, {"kyr_minecarts:rail_v2", 1});
      }
      struct Row {
        Pos from, leaves;  // pushed from there, or driven by who looks away from there
        double yaw;
      };
      for (const std::string way : {"hits", "walks", "drives"})
        for (const Row& row : {Row{north, south, 180}, Row{west, east, 270}, Row{south, east, 0}, Row{east, south, 90}})
          for (const double put_from : {90, 180}) {
            anna.turn(put_from, 40);
            const CartData& cart = railway.put(at);
            if (way == "hits") railway.push(cart, row.from);
            else if (way == "walks") anna.go(Vec(at) + Vec(row.from) * 1.6 - Vec{0, 0.5, 0});
            else anna.aim(railway.entity(cart)).place();
            if (way != "hits") anna.turn(row.yaw, 0).keys({Key::up}).wait(0.4);
            anna.keys({}).wait(0.4);
            // More than a tenth of a node along the expected arm counts as leaving: growing x for
            // east, falling z for south.
            const Vec moved = *get_cart_position(cart) - Vec(at);
            const bool leaves = row.leaves == east ? moved.x > 0.1 : moved.z < -0.1;
            SAME(values(way, row.from, leaves), values(way, row.from, true));
            // A driver has to get off first, or she would still sit in the cart that she picks up.
            if (way == "drives") anna.keys({Key::sneak}).wait(0.3);
            railway.pick_up(cart);
          }
    }};

const Test tight_bend{
    "a cart goes through a tight bend and up the slope behind it, but not through one that stands in the bend", [] {
      Railway railway;
      const Pos at = railway.at, top = at + Pos{-3, 1, 2};
      struct Piece {
        Pos offset;
        const char* shape;
        int byte;
      };
      // Westwards, then south, west and north through three corners in a row, then up the slope to
      // the north. The corners touch, so the cart cuts them diagonally and must still find the way
      // on to the slope.
      for (const Piece& piece : {Piece{{0, 0, 0}, "", 1}, Piece{{-1, 0, 0}, "", 1}, Piece{{-2, 0, 0}, "_corner", 0},
               Piece{{-2, 0, -1}, "_corner", 2}, Piece{{-3, 0, -1}, "_corner", 3}, Piece{{-3, 0, 0}, "_sloped", 0},
               Piece{{-3, 1, 1}, "", 0}, Piece{{-3, 1, 2}, "", 0}})
        set_node(at + piece.offset, {cat("kyr_minecarts:rail_v2", piece.shape), piece.byte});
      // Two stones carry the upper rails, and the third closes the track, so the cart rests
      // exactly on the last rail.
      for (const Pos block : {top.below() + south, top.below(), top + north}) set_node(block, {"kyr_core:stone"});
      const CartData& cart = railway.put(0);
      railway.push(cart, east);
      railway.wait(5, 0.1);
      SAME(*get_cart_position(cart), Vec(top));
      const Pos corner = at + Pos{-2, 0, -1};
      const CartData& standing = railway.put(corner);
      railway.push(railway.put(0), east);
      railway.wait(2, 0.1);
      // The standing cart must have been moved by more than a node: the other one took it along
      // and didn't pass through it.
      CHECK(distance(*get_cart_position(standing), Vec(corner)) > 1);
    }};

const Test standing_cart{
    "a cart takes along one that stands, also right before it, on a detector or on a rail laid anew", [] {
      constexpr int start = 2, far = 7;
      struct Row {
        int stands;
        Name rail;
        bool laid_anew;
      };
      // The standing cart is five nodes ahead, right before the other, on a detector, or on a rail
      // that was taken away and laid again under it.
      for (const Row& row : {Row{far, "kyr_minecarts:rail_v2", false}, Row{start + 1, "kyr_minecarts:rail_v2", false},
               Row{far, "kyr_minecarts:detector_rail_v2", false}, Row{far, "kyr_minecarts:rail_v2", true}}) {
        Railway railway;
        railway.line(20);
        const Pos rail = railway.at + north * row.stands;
        set_node(rail, {row.rail});
        const CartData& front = railway.put(row.stands);
        if (row.laid_anew) {
          // Without its rail the cart loses its anchor and has to find the new rail by itself. The
          // wait on both sides gives it time to do so.
          remove_node(rail);
          railway.wait(1, 0.1);
          set_node(rail, {row.rail});
          railway.wait(1, 0.1);
        }
        const CartData& rear = railway.put(start);
        railway.push(rear, south);
        railway.wait(4, 0.1);
        // The order on the track counts: the front cart must have moved on and the rear one must
        // still be behind it.
        const double rear_z = get_cart_position(rear)->z, front_z = get_cart_position(front)->z;
        CHECK(front_z > rail.z + 1 && rear_z < front_z);
      }
    }};

const Test alone{
    "a cart goes on around its ring while nobody is near", [] {
      const TestFolder folder;
      Game game(
          GameOptions{.game = "tarnwick", .world = folder, .settings = {{"mg_name", "flat"}}, .pass_errors_on = true});
      Hand anna(game, "anna");
      const Pos corner{2, 9, 4};
      anna.go({0, 8.5, 4});
      // Four powered corners that touch, the smallest ring: the cart is in a bend all the time.
      lay_ring(corner, 1);
      anna.holds("kyr_minecarts:chest_minecart").aim(corner).place();
      anna.slot(2).wait(1);
      anna.aim(kyr_util::get_entity_from_uuid(carts().at(0)->uuid)).hit();
      anna.wait(2);
      anna.leave();
      // Five minutes without a player. The record must still be on the rails and fast, though no
      // entity shows it.
      game.run(300);
      const CartData& cart = *carts().at(0);
      CHECK(cart.connected_at && cart.velocity > 5);
    }};

const Test rejoining{
    "who leaves the game in a cart sits in it again, unless somebody else has taken the seat", [] {
      for (const bool is_taken : {false, true}) {
        Railway railway;
        Hand &anna = railway.anna, bob(railway.game, "bob");
        railway.line(8);
        const Object entity = railway.entity(railway.put(0));
        anna.aim(entity).place();
        CHECK(anna.player().parent() == entity);
        anna.leave();
        // Bob stands by the cart while anna is away, and in the second run he sits down in it.
        bob.go(entity.pos() + Vec{2, -0.5, 0}).wait(1);
        if (is_taken) bob.aim(entity).place();
        SAME(bob.player().parent() == entity, is_taken);
        anna.join("anna");
        // The seat has to be right at once and not a moment later, so it is looked at before time
        // passes, and again after a second in case something changes it then.
        anna.line("look");  // without waiting
        SAME(anna.player().parent() == entity, !is_taken);
        bob.wait(1);
        SAME(anna.player().parent() == entity, !is_taken);
      }
    }};

const Test off_at_once{
    "who has come back and got off their cart at once isn't put into it when they come the next time", [] {
      Railway railway;
      Hand& anna = railway.anna;
      Hand bob(railway.game, "bob");
      railway.line(8);
      const Object entity = railway.entity(railway.put(0));
      anna.aim(entity).place();
      anna.leave();
      bob.go(entity.pos() + Vec{2, -0.5, 0}).wait(1);
      anna.join("anna");
      // Sneaks right after coming back, through the line interface. She has to be out of the cart,
      // and the memory of her seat has to be gone too.
      for (const char* line : {"keys sneak", "wait 1", "keys"}) anna.line(line);
      CHECK(!anna.player().parent());
      anna.leave();
      // The second return shows that memory: if it were still kept, she would be put into the cart
      // again.
      anna.join("anna");
      anna.wait(1);
      CHECK(!anna.player().parent());
    }};

// Whom one follows, that one leads.
bool links_match() {
  return std::ranges::all_of(carts(), [](const CartData* cart) {
    const CartData *front = get_cart_data(cart->ahead), *rear = get_cart_data(cart->behind);
    return (!front || front->behind == cart->uuid) && (!rear || rear->ahead == cart->uuid);
  });
}

const Test trains{
    "a slow cart takes along one that stands; the train comes to rest, and can be taken apart", [] {
      Railway railway;
      railway.line(40);
      CartData &rear = railway.put(0), &front = railway.put(14);
      railway.push(rear, south);
      railway.wait(10, 0.1);
      // The rear cart has run into the standing one and follows it, and the front one moves.
      CHECK(rear.ahead == front.uuid && front.velocity > 0);
      railway.wait(30, 0.1);
      SAME(cat(rear.velocity, " ", front.velocity), "0 0");
      const double gap = *distance_between_cars(rear, front);
      // The cars stand neither inside each other nor far apart, and in the same order as before.
      CHECK(gap > 0.8 && gap < 2.5 && front.connected_at->z > rear.connected_at->z);

      // Placed six nodes before the front car and pushed back against it, so it meets the train
      // from the other end.
      CartData& third = railway.put(front.connected_at->z - railway.at.z + 6);
      railway.push(third, north);
      railway.wait(5, 0.1);
      CHECK(links_match());
      railway.wait(40, 0.1);
      for (const CartData* cart : carts()) SAME(cart->velocity, 0);

      // Taking away the other two must free the rear car of its links: it then rolls and comes to
      // rest like a single cart.
      railway.pick_up(front);
      railway.pick_up(third);
      // Pushed towards the longer part of the track, so there is room to roll.
      railway.push(rear, rear.connected_at->z < railway.at.z + 20 ? south : north);
      railway.wait(0.5, 0.1);
      CHECK(rear.velocity > 1);
      railway.wait(40, 0.1);
      SAME(rear.velocity, 0);
    }};

const Test parking{
    "a parked cart stays where its driver has got off, until they walk into it", [] {
      Railway railway;
      Hand& anna = railway.anna;
      railway.line(20);
      CartData& cart = railway.put(8);
      anna.aim(railway.entity(cart)).place();
      CHECK(anna.player().parent());
      anna.keys({Key::sneak});
      railway.wait(0.5, 0.1);
      anna.keys({});
      railway.wait(3, 0.1);
      CHECK(!anna.player().parent());
      // The driver still stands beside it after getting off, and that alone must not move it by
      // the least bit.
      SAME(*get_cart_position(cart), Vec(railway.at + north * 8));
      // Walking into it is something else: she faces the cart, holds the key, and it must roll
      // more than three nodes.
      anna.aim(railway.entity(cart)).keys({Key::up});
      railway.wait(2, 0.1);
      CHECK(distance(*get_cart_position(cart), Vec(railway.at + north * 8)) > 3);
    }};

const Test pushed_by_others{
    "a parked cart rolls when somebody else walks into it, while its driver stands by", [] {
      // Runs twice with the roles exchanged, so that the result doesn't hang on which of the two
      // joined first.
      for (const bool anna_drives : {true, false}) {
        Railway railway;
        Hand bert(railway.game, "bert");
        Hand &driver = anna_drives ? railway.anna : bert, &other = anna_drives ? bert : railway.anna;
        railway.line(20);
        CartData& cart = railway.put(8);
        const Vec stop = *get_cart_position(cart);
        other.go(stop + Vec{6, -0.5, 0});
        driver.go(stop + Vec{1, -0.5, 0}).aim(railway.entity(cart)).place();
        driver.keys({Key::sneak}).wait(0.5);
        // The driver stands within 0.8 nodes of the cart, and it stays put. The other then walks
        // into it from the south.
        driver.keys({}).go(stop + Vec{0.8, -0.5, 0}).wait(1);
        SAME(*get_cart_position(cart), stop);
        other.go(stop - Vec(north) * 0.8 - Vec{0, 0.5, 0}).aim(railway.entity(cart)).keys({Key::up}).wait(2);
        CHECK(distance(*get_cart_position(cart), stop) > 3);
      }
    }};

const Test powered_rails{
    "rails with power speed carts up, and brake them without", [] {
      Railway railway;
      railway.line(30);
      for (int z = 4; z < 8; ++z) set_node(railway.at + north * z, {"kyr_minecarts:golden_rail_v2", 0});
      CartData& cart = railway.put(0);
      railway.push(cart, south);
      railway.wait(3, 0.1);
      SAME(cart.velocity, 0);
      // It has to stop on the first rails without power, before z = 6, and not roll on over them.
      CHECK(cart.connected_at->z < railway.at.z + 6);
      railway.pick_up(cart);

      railway.wait(4);  // signals rest while the world loads
      railway.give_power(railway.at + Pos{1, 0, 5});
      // The block lies beside rail 5, but rail 6 is looked at: the power must pass on from rail to
      // rail.
      SAME(node_name(railway.at + north * 6), "kyr_minecarts:golden_rail_v2_on");
      CartData& other = railway.put(0);
      railway.push(other, south);
      double fastest = 0;
      // The speed falls again after the powered stretch, so the highest value is kept. It has to
      // be well above a push and at most SPEED_MAX, which is 10.
      for (int i = 0; i < 30; ++i) {
        railway.wait(0.1, 0.1);
        fastest = std::max(fastest, other.velocity);
      }
      CHECK(fastest > 7 && fastest <= SPEED_MAX);
    }};

const Test turned{
    "a cart that was put on a single rail follows the track that is then laid across", [] {
      Railway railway;
      const Pos at = railway.at;
      railway.lay(at);
      const CartData& cart = railway.put(at);
      railway.wait(0.3, 0.1);
      // A single rail gives no hint of the direction, so it is read from the cart. Exchanging x
      // and z turns (0, 0, 1) into (1, 0, 0).
      const Pos across{cart.dir.z, 0, cart.dir.x};
      for (int away = 1; away < 4; ++away)
        for (const Pos rail : {at + across * away, at - across * away}) railway.lay(rail);
      railway.push(cart, across);
      railway.wait(0.4, 0.1);
      // The cart has left its first rail and is on another one. A cart that kept the old heading
      // would have rolled off the track.
      CHECK(*cart.connected_at != at && is_rail(*cart.connected_at));
    }};

const Test train_leaves{
    "two carts that wait one behind the other at the end of a line leave when the rails get power", [] {
      Railway railway;
      railway.line(30);
      for (int z = 0; z < 2; ++z) set_node(railway.at + north * z, {"kyr_minecarts:golden_rail_v2", 0});
      railway.wait(4);
      const CartData &first = railway.put(0), &second = railway.put(10);
      // The second cart rolls south to the first, which waits before the stone at the end on a
      // rail without power.
      railway.push(second, north);
      railway.wait(4, 0.1);
      railway.give_power(railway.at + Pos{1, 0, 1});
      railway.wait(1, 0.1);
      // Both must get past the powered rails, so the one in the rear mustn't be left behind.
      for (const CartData* cart : {&first, &second}) CHECK(cart->connected_at->z > railway.at.z + 2);
    }};

const Test driven{
    "rails with power speed up a cart as much while its rider drives", [] {
      Railway railway;
      railway.line(30);
      for (int z = 4; z < 8; ++z) set_node(railway.at + north * z, {"kyr_minecarts:golden_rail_v2", 0});
      railway.wait(4);
      railway.give_power(railway.at + Pos{1, 0, 5});
      const CartData& cart = railway.put(3);
      railway.anna.aim(railway.entity(cart)).place();
      railway.anna.turn(0, 0).keys({Key::up});
      railway.wait(1, 0.1);
      CHECK(cart.velocity > 5);
    }};

const Test fast_cart{
    "rails without power stop a cart at its highest speed, too", [] {
      Railway railway;
      railway.line(70);
      // Eight rails without power, reached after a run of more than thirty nodes. The speed is
      // checked before, so that the brakes are tried near the maximum.
      for (int z = 34; z < 42; ++z) set_node(railway.at + north * z, {"kyr_minecarts:golden_rail_v2", 0});
      const CartData& cart = railway.put(0);
      railway.anna.aim(railway.entity(cart)).place();
      railway.anna.turn(0, 0).keys({Key::up}).wait(4);
      CHECK(cart.velocity > 9);
      // She lets go of the key, as driving on would work against the brakes.
      railway.anna.keys({}).wait(3);
      SAME(cart.velocity, 0);
    }};

const Test halted{
    "a cart that loses its power as it sets out does so again when the power comes back", [] {
      Railway railway;
      Hand& anna = railway.anna;
      railway.line(10);
      set_node(railway.at, {"kyr_minecarts:golden_rail_v2", 0});
      const CartData& cart = railway.put(0);
      railway.wait(4);  // signals rest while the world loads
      const Pos lever = railway.at + west;
      anna.go(Vec(lever) - Vec{2, 0.5, 0}).slot(2).holds("corvels_walllever:wall_lever_off");
      anna.aim(lever.below(), {0, 1, 0}).place();
      // Each use of the lever changes it: on for 0.2 seconds, off for 3, then on again for 4.
      // Until the last change the cart must not have got beyond the first node.
      for (const double seconds : {0.2, 3.0, 4.0}) {
        CHECK(get_cart_position(cart)->z < railway.at.z + 1);
        anna.aim(lever).place();
        railway.wait(seconds, 0.1);
      }
      CHECK(get_cart_position(cart)->z > railway.at.z + 3);
    }};

const Test activated{
    "over a powered activator rail riders are thrown out and TNT is lit", [] {
      Railway railway;
      Hand& anna = railway.anna;
      railway.line(12);
      set_node(railway.at + north * 6, {"kyr_minecarts:activator_rail_v2", 0});
      railway.wait(5);  // signals rest while the world loads
      // The block beside the activator rail is powered before the carts come, so both runs meet it
      // switched on.
      railway.give_power(railway.at + Pos{1, 0, 6});

      CartData& plain = railway.put(0);
      anna.aim(railway.entity(plain)).place();
      anna.turn(0, 0).keys({Key::up});
      railway.wait(4, 0.1);
      CHECK(!anna.player().parent());
      anna.keys({});
      railway.pick_up(plain);

      CartData& bomb = railway.put(0, "kyr_minecarts:tnt_minecart");
      railway.push(bomb, south);
      // Goes twenty nodes away from the explosion. That no cart is left shows that the TNT went
      // off.
      anna.go(Vec(railway.at) + Vec{20, 0, 0});
      railway.wait(8, 0.1);
      CHECK(carts().empty());
    }};

const Test furnaces{
    "a furnace cart with coal pushes itself", [] {
      Railway railway;
      railway.line(30);
      CartData& cart = railway.put(0, "kyr_minecarts:furnace_minecart");
      railway.anna.holds("kyr_core:coal_lump 10").aim(railway.entity(cart));
      for (int i = 0; i < 10; ++i) railway.anna.place();
      // All ten lumps are used up, and the burning time of the whole pile is in the record.
      SAME(cat(railway.anna.player().wielded().count, " ", cart.fueltime), "0 1620");
      railway.wait(3, 0.1);
      // No push was given, so the speed comes from the furnace alone, and it stays close to 4.
      CHECK(cart.velocity >= 3.9 && cart.velocity < 4.2);
    }};

const Test fuses{
    "lit TNT, in a cart or not, burns on after a restart", [] {
      const TestFolder folder;
      Game game(
          GameOptions{.game = "tarnwick", .world = folder, .settings = {{"mg_name", "flat"}}, .pass_errors_on = true});
      Hand anna(game, "anna");
      // One TNT rides in a cart and one is a plain block, eight nodes apart. Both are lit by hand.
      const Pos rail{4, 10, 4}, block{-4, 10, 4};
      for (const Pos pos : {rail, block}) {
        force_node(pos);
        set_node(pos.below(), {"kyr_core:obsidian"});
      }
      set_node(rail, {"kyr_minecarts:rail_v2", 0});
      set_node(block, {"kyr_tnt:tnt"});
      anna.go(Vec(rail) + Vec{2, -0.5, 0}).slot(2).holds("kyr_minecarts:tnt_minecart").aim(rail, {0, 1, 0}).place();
      anna.slot(1).holds("kyr_fire:flint_and_steel");
      anna.aim(kyr_util::get_entity_from_uuid(carts().at(0)->uuid)).place();
      anna.go(Vec(block) + Vec{-2, -0.5, 0}).aim(block).place();
      // Part of the fuse burns before the restart and the rest after it, so the time left has to
      // be stored.
      anna.wait(3);
      anna.restart();
      anna.join("anna");
      anna.go({0, 10, 30}).wait(2);
      CHECK(carts().empty());
      // Looks for burning TNT entities as well, since the block has no cart record that could
      // tell.
      CHECK(std::ranges::none_of(all_entities(), [](Object o) { return o.is("kyr_tnt:tnt"); }));
    }};

const Test no_stowaway{
    "an animal by the rails stays out of a cart in which somebody sits", [] {
      Railway railway;
      railway.line(12);
      Hand& anna = railway.anna;
      const CartData& cart = railway.put(5);
      anna.aim(railway.entity(cart)).place();
      CHECK(!!anna.player().parent());
      const Object pig = add_entity(railway.entity(cart).pos() + Vec{0.9, 0, 0}, "mobs_yrm:pig");
      // Puts the pig back beside the cart every tenth of a second for five seconds, so that it
      // can't walk off and has many chances to get in.
      for (int i = 0; i < 50; ++i) {
        Object(pig).set_pos(railway.entity(cart).pos() + Vec{0.9, 0, 0});
        anna.wait(0.1);
      }
      CHECK(pig && !pig.parent());
    }};

const Test taken_along{
    "an animal rolls along with its cart while nobody sees them, and is there when the cart is seen again", [] {
      constexpr int length = 110;
      // Four cases: anna stays at the start or waits at the far end, and the pig is there before
      // the cart or comes after it.
      for (const bool waits_at_end : {false, true})
        for (const bool pig_was_first : {false, true}) {
          Railway railway;
          Hand& anna = railway.anna;
          railway.line(length);
          for (int z = 5; z < length - 2; z += 10)
            set_node(railway.at + north * z, {"kyr_minecarts:golden_rail_v2_on", 0});
          const auto add_pig = [&] {
            const Pos beside = railway.at + west;
            anna.go(Vec(beside) + Vec{-2, -0.5, 0})
                .slot(1)
                .holds("mobs_yrm:pig")
                .aim(beside.below(), {0, 1, 0})
                .place();
          };
          if (pig_was_first) add_pig();
          const CartData& cart = railway.put(0);
          if (!pig_was_first) add_pig();
          // The pig gets in by itself when it is close, which may take a moment, so this waits up
          // to five seconds for it.
          for (int i = 0; i < 50 && railway.entity(cart).children().empty(); ++i) railway.wait(0.1, 0.1);
          SAME(railway.entity(cart).children().size(), 1u);
          railway.push(cart, south);
          if (waits_at_end) anna.go(Vec(railway.at + north * length) + Vec{3, -0.5, 0});
          railway.wait(30, 0.1);
          anna.go(*get_cart_position(cart) + Vec{3, -0.5, 0});
          railway.wait(6, 0.1);
          CHECK(cart.connected_at->z > railway.at.z + 60);
          const std::vector<Object> riders = railway.entity(cart).children();
          CHECK(riders.size() == 1 && riders[0].is("mobs_yrm:pig"));
          // One pig in the whole world: the one in the cart, and no copy at the place where it was
          // last seen.
          SAME(std::ranges::count_if(all_entities(), [](Object o) { return o.is("mobs_yrm:pig"); }), 1);
          anna.go(Vec(railway.at) + Vec{3, -0.5, 0}).wait(3);
          // Back at the start there must be no pig, or the old one has been stored there and has
          // woken up again.
          SAME(std::ranges::count_if(all_entities(), [](Object o) { return o.is("mobs_yrm:pig"); }), 0);
        }
    }};

const Test cargo{
    "hoppers fill carts, and what carts carry lasts over a restart until they are picked up", [] {
      const TestFolder folder;
      Game game(
          GameOptions{.game = "tarnwick", .world = folder, .settings = {{"mg_name", "flat"}}, .pass_errors_on = true});
      Hand anna(game, "anna");
      const Pos at{4, 10, 4};
      force_node(at);
      set_node(at.below(), {"kyr_core:stone"});
      set_node(at, {"kyr_minecarts:rail_v2", 0});
      // The hopper stands above the rail and holds three pieces of dirt, which it has to pass down
      // into the cart.
      set_node(at.above(), {"kyr_hoppers:hopper"});
      inventory(at.above()).set("main", 1, "kyr_core:dirt 3");
      anna.go(Vec(at) + Vec{2, -0.5, 0}).holds("kyr_minecarts:chest_minecart").aim(at, {0, 1, 0}).place();
      anna.wait(6);
      CHECK(inventory(at.above()).empty("main"));
      anna.aim(kyr_util::get_entity_from_uuid(carts().at(0)->uuid)).place();
      anna.wait(0.2);
      anna.slot(2).holds("kyr_core:diamond 2");
      SAME(anna.move("main", 2), 2);
      anna.restart();
      anna.join("anna");
      anna.wait(3);
      anna.go(Vec(at) + Vec{2, -0.5, 0}).keys({Key::sneak}).wait(0.1);
      anna.aim(kyr_util::get_entity_from_uuid(carts().at(0)->uuid)).hit();
      // Adds up the items that lie about by name, since one kind may lie there in several stacks.
      std::map<std::string, int> lying;
      for (const Object object : all_entities())
        if (const std::string* held = object[item_entity::itemstring])
          lying[ItemStack::read(*held).name.str()] += ItemStack::read(*held).count;
      // Dirt from the hopper and diamonds put in by hand both last over the restart, and the chest
      // of the cart lies there too.
      SAME(cat(lying["kyr_core:dirt"], " ", lying["kyr_core:diamond"], " ", lying["kyr_chests:chest"]), "3 2 1");
    }};

const Test newcomers{
    "a cart that is set right after a start is another one than those that stood there", [] {
      const TestFolder folder;
      // The first start places no cart. The second sets one at z = 4, the third one at z = 8
      // beside it.
      for (int start = 0; start < 3; ++start) {  // the first one makes the land
        Game game(flat_land(folder));
        Hand anna(game, "anna");
        for (const int z : {4, 8}) {
          force_node({8, 10, z});
          set_node({8, 9, z}, {"kyr_core:stone"});
          set_node({8, 10, z}, {"kyr_minecarts:rail_v2", 0});
        }
        anna.go({10, 9.5, 6});
        if (start > 0) anna.holds("kyr_minecarts:minecart").aim({8, 10, 4 * start}, {0, 1, 0}).place();
        anna.wait(5);
        std::set<int> places;
        for (const CartData* cart : carts()) places.insert(node_at(*get_cart_position(*cart)).z);
        // A new cart that took over the identity of a stored one would replace its record, and
        // there would be one place too few.
        SAME(std::ssize(places), start);
      }
    }};

const Test stations{
    "a cart that brake rails have stopped before a block leaves at the first press of the button", [] {
      // Different distances make the cart stop at different points of the brake rails, or be
      // thrown back a little by the stone behind them.
      for (const int from : {3, 9, 14, 18}) {
        Railway railway;
        railway.line(24);
        for (int z = 0; z < 2; ++z) set_node(railway.at + north * z, {"kyr_minecarts:golden_rail_v2", 0});
        const CartData& cart = railway.put(from);
        railway.push(cart, north);
        railway.anna.wait(12);
        const double stands = get_cart_position(cart)->z - railway.at.z;
        railway.give_power(railway.at + east);
        railway.anna.wait(2);
        // More than a node from where it stood within two seconds. The start and the place are
        // compared too, so that a failure shows them.
        SAME(values(from, stands, get_cart_position(cart)->z - railway.at.z > stands + 1), values(from, stands, true));
      }
    }};

const Test seen{
    "detector rails notice a cart that was under way at a restart for as long as any other", [] {
      // One count for the run without a restart, then one for the run with it.
      std::vector<int> lit;  // tenths of a second
      for (const bool restarts : {false, true}) {
        const TestFolder folder;
        Game game(flat_land(folder));
        Hand anna(game, "anna");
        constexpr Pos at{8, 10, -8};
        const Pos lamp = at + Pos{1, 0, 14};
        for (int z = 0; z < 30; ++z) {
          force_node(at + north * z);
          set_node((at + north * z).below(), {"kyr_core:stone"});
          const bool detects = z >= 12 && z < 17;
          set_node(at + north * z, {detects ? "kyr_minecarts:detector_rail_v2" : "kyr_minecarts:rail_v2", 0});
        }
        for (int z = 12; z < 17; ++z) set_node(at + Pos{1, 0, z}, {"corvels:wire_00000000_off"});
        // Takes the place of the wire at z = 14, so it has to be set after the wires.
        set_node(lamp, {"corvels_lightstone:lightstone_off"});
        anna.go(Vec(at) + Vec{2, -0.5, 0}).wait(5);
        anna.holds("kyr_minecarts:minecart").aim(at, {0, 1, 0}).place();
        anna.go(Vec(at) + Vec{0, -0.5, -2}).slot(2).wait(1);
        anna.aim(kyr_util::get_entity_from_uuid(carts().at(0)->uuid)).hit();
        anna.go(Vec(at) + Vec{4, -0.5, 0}).wait(1);
        if (restarts) {
          anna.restart();
          anna.join("anna");
        }
        // The reference stays valid for this run, as the next entry is added in the next one.
        int& count = lit.emplace_back();
        for (int i = 0; i < 150; ++i) {
          // Fifteen seconds, counted by tenths in which the lamp is on.
          anna.wait(0.1);
          count += node_name(lamp) == "corvels_lightstone:lightstone_on";
        }
      }
      CHECK(lit[0] > 5);
      // Two tenths of a second may differ, as the restart shifts the steps a little.
      CHECK(std::abs(lit[0] - lit[1]) <= 2);
    }};

const Test shut{
    "a cart doesn't go through a door that a piston shuts before it", [] {
      Railway railway;
      // The piston lies two nodes east of the door and pushes the stone between them onto the
      // track.
      const Pos door = railway.at + north * 4, piston = door + east * 2, power = piston.above();
      railway.line(12);
      railway.wait(4);
      CartData* cart = nullptr;
      // The cart is a little further on in the second run, so the door shuts at two different
      // moments of its approach.
      for (const int tenths : {5, 6}) {
        if (cart) railway.pick_up(*cart);
        // Puts the track back and sets the stone and the piston anew, since the first run has left
        // the stone in the doorway.
        set_node(door, {"kyr_minecarts:rail_v2"});
        set_node(door + east, {"kyr_core:stone"});
        set_node(piston, {"corvels_pistons:piston_normal_off", 1});
        cart = &railway.put(1);
        railway.push(*cart, south);
        railway.wait(0.1 * tenths, 0.1);
        // The cart must still be before the door when it shuts, or the test would say nothing.
        CHECK(railway.entity(*cart).pos().z < door.z);
        set_node(power, {"corvels_torch:redstoneblock"});
        // Tells the circuits of the new block, so that the piston moves now.
        corvel::on_placenode(power, get_node(power));
        railway.wait(5, 0.1);
        SAME(node_name(door), "kyr_core:stone");
        CHECK(railway.entity(*cart).pos().z < door.z);
        remove_node(power);
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_minecarts
