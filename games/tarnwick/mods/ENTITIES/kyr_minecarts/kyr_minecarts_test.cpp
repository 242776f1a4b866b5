#include "corvels/corvels.h"
#include "kyr_core/meadow.h"
#include "kyr_minecarts/kyr_minecarts.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_minecarts {
namespace {

struct Railway : kyr_core::Meadow {
  Railway() { anna.go(Vec(at) + Vec{-4, -0.5, -4}); }
  void lay(Pos pos, Name rail = "kyr_minecarts:rail_v2") { anna.go(Vec(pos) + Vec{0, 1.5, 0}).turn(0, 90).slot(1).holds(rail).aim(pos.below(), {0, 1, 0}).place(); }
  std::string shape(Pos pos) {
    const Node node = get_node(pos);
    return cat(replace_all(node.name.str(), "kyr_minecarts:rail_v2", "rail"), " ", int(node.byte));
  }
  CartData& put(Pos rail, Pos way, Name type = "kyr_minecarts:minecart") {
    const std::string uuid = create_minecart(type, rail, way);
    add_entity(Vec(rail), type, cart_staticdata(uuid));
    return *get_cart_data(uuid);
  }
  // Along z, from the middle on.
  void line(int length) {
    for (int i = 0; i < length; ++i) set_node(at + Pos{0, 0, i}, {"kyr_minecarts:rail_v2", 0});
    for (const int end : {-1, length}) set_node(at + Pos{0, 0, end}, {"kyr_core:stone"});
  }
};

const Test shapes{"rails bend, branch, cross and climb to those around them", [] {
  Railway railway;
  const Pos at = railway.at;
  railway.lay(at), railway.lay(at + south);
  SAME(railway.shape(at), "rail 0");
  railway.lay(at + east);
  SAME(railway.shape(at), "rail_corner 0");
  SAME(railway.shape(at + east), "rail 1");
  railway.lay(at + north);
  SAME(railway.shape(at), "rail_tee_off 0");
  const Pos hill = at + Pos{2, 1, 0};
  set_node(hill.below(), {"kyr_core:stone"});
  railway.lay(hill);
  SAME(railway.shape(at + east), "rail_sloped 1");
}};

const Test directions{"a cart follows corners, points, slopes and zigzags", [] {
  Railway railway;
  const Pos at = railway.at;
  struct Row { const char* rail; int byte; Pos from, to; };
  for (const Row& row : {Row{"", 0, north, north}, Row{"", 1, north, west}, Row{"_corner", 0, north, east}, Row{"_corner", 0, west, south}, Row{"_corner", 1, east, south},
                         Row{"_tee_off", 0, north, east}, Row{"_tee_on", 0, north, north}, Row{"_tee_on", 0, south, east}, Row{"_cross", 0, west, west}, Row{"_sloped", 0, north, {0, 1, 1}}}) {
    set_node(at, {cat("kyr_minecarts:rail_v2", row.rail), row.byte});
    SAME(get_rail_direction(at, row.from), row.to);
  }
  set_node(at, {"kyr_minecarts:rail_v2_corner", 0});
  set_node(at + east, {"kyr_minecarts:rail_v2_corner", 2});
  SAME(get_rail_direction(at, north), Pos{1, 0, 1});
  SAME(snap_direction({0, -9.81, 0.1}), Pos{0, -1, 1});
  for (const int z : {-1, 2}) set_node(at + Pos{0, 0, z}, {"kyr_core:stone"});
  for (const int z : {0, 1}) set_node(at + Pos{0, 0, z}, {"kyr_minecarts:rail_v2", 0});
  SAME(get_rail_direction(at, south), north);  // between two walls
}};

const Test rolling{"a pushed cart rolls to the end, over a detector, and comes back into sight", [] {
  Railway railway;
  const Pos at = railway.at;
  railway.line(8);
  set_node(at + Pos{0, 0, 4}, {"kyr_minecarts:detector_rail_v2", 0});
  CartData& cart = railway.put(at, north);
  railway.wait(0.5);
  cart.controls.impulse = 6;
  bool detected = false;
  for (int i = 0; i < 40; ++i) railway.wait(0.1, 0.1), detected |= corvel::is_receptor_on(node_name(at + Pos{0, 0, 4}));
  CHECK(detected && !corvel::is_receptor_on(node_name(at + Pos{0, 0, 4})));
  CHECK(cart.connected_at && cart.dir == south);

  const std::string uuid = cart.uuid;
  kyr_util::get_entity_from_uuid(uuid).remove();
  railway.wait(6);
  CHECK(kyr_util::get_entity_from_uuid(uuid));

  const int seq = cart.seq;
  railway.anna.go(Vec(at) + Vec{0, 0, -60});
  railway.wait(12);
  CHECK(!kyr_util::get_entity_from_uuid(uuid));
  SAME(cart.seq, seq);  // no others lie asleep there
}};

const Test riding{"a player drives a cart and leaves it by sneaking; sneaking punches take it along", [] {
  Railway railway;
  Hand& anna = railway.anna;
  const Pos at = railway.at;
  railway.line(8);
  anna.go(Vec(at) + Vec{2, -0.5, 0}).slot(1).holds("kyr_minecarts:minecart").turn(0, 0).aim(at, {0, 1, 0}).place();
  CartData& cart = *carts().at(0);
  const Object entity = kyr_util::get_entity_from_uuid(cart.uuid);
  anna.aim(entity).place();
  CHECK(anna.player().parent() == entity);
  anna.turn(0, 0).keys({Key::up});
  railway.wait(1, 0.1);
  CHECK(cart.velocity > 1);
  anna.keys({Key::sneak});
  railway.wait(0.3, 0.1);
  CHECK(!anna.player().parent());
  railway.wait(10);
  anna.go(entity.pos() + Vec{2, 0, 0}).aim(entity).hit();
  SAME(railway.lying("kyr_minecarts:minecart"), 1);
  CHECK(carts().empty());
}};

const Test rejoining{"who leaves in a cart sits in it again, also where others have stayed", [] {
  Railway railway;
  Hand &anna = railway.anna, bob(railway.game, "bob");
  bob.go(Vec(railway.at) + Vec{3, -0.5, 3});
  railway.line(8);
  const Object entity = kyr_util::get_entity_from_uuid(railway.put(railway.at, north).uuid);
  anna.go(Vec(railway.at) + Vec{2, -0.5, 0}).aim(entity).place();
  CHECK(anna.player().parent() == entity);
  anna.leave();
  bob.wait(1);
  anna.join("anna");
  bob.wait(1);
  CHECK(anna.player().parent() == entity);
}};

const Test cargo{"a hopper fills a cart with a chest that stands below it; slow carts link into trains", [] {
  Railway railway;
  const Pos at = railway.at;
  railway.line(8);
  set_node(at.above(), {"kyr_hoppers:hopper"});
  inventory(at.above()).set("main", 1, "kyr_core:dirt 3");
  CartData &cart = railway.put(at, north, "kyr_minecarts:chest_minecart"), &other = railway.put(at + Pos{0, 0, 4}, north);
  railway.wait(6);
  CHECK(inventory(at.above()).empty("main"));
  railway.game.save();
  CHECK(!cart.inventory.empty());
  cart.controls.impulse = 2;
  railway.wait(4, 0.1);
  kill_cart(cart);
  SAME(railway.lying("kyr_core:dirt"), 3);
  CHECK(other.connected_at);
}};

}  // namespace
}  // namespace tarnwick::kyr_minecarts
