#include "kyr_burning/kyr_burning.h"
#include "kyr_core/meadow.h"
#include "kyr_damage/kyr_damage.h"

namespace tarnwick::kyr_boats {
namespace {

Object find(Name entity) {
  for (const Object object : all_entities()) if (object.is(entity)) return object;
  return {};
}

const Test boats{"a boat carries its driver over water, keeps a chest and drops when it is broken", [] {
  kyr_core::Meadow meadow;
  Hand& anna = meadow.anna;
  const Pos at = meadow.at;
  meadow.cover(at - Pos{8, 1, 8}, at + Pos{8, -1, 8}, "kyr_core:water_source");
  anna.go(Vec(at) + Vec{0, 0, -3}).slot(1).holds("kyr_boats:chest_boat_spruce").aim(at.below(), {0, 1, 0}).place();
  Object boat = find("kyr_boats:chest_boat");
  meadow.wait(1, 0.1);
  CHECK(boat.pos().y > at.y - 1.2 && boat.pos().y < at.y);

  anna.aim(boat).keys({Key::sneak}).place();
  meadow.wait(0.2, 0.1);
  anna.slot(2).holds("kyr_core:diamond 3");
  SAME(anna.move("main", 2), 3);
  anna.close();
  anna.keys({}).aim(boat).place();
  CHECK(anna.player().parent() == boat);
  const Vec start = boat.pos();
  anna.keys({Key::up});
  meadow.wait(3, 0.1);
  CHECK(distance(start, boat.pos()) > 3);
  anna.keys({Key::sneak});
  meadow.wait(0.2, 0.1);
  CHECK(!anna.player().parent());

  boat.set_health(0);
  meadow.wait(0.2);
  SAME(cat(meadow.lying("kyr_boats:chest_boat_spruce"), " ", meadow.lying("kyr_core:diamond")), "1 3");
}};

struct State { double hurt = 0; };
PerGame<State> state;

const Test burning{"whoever steps into fire burns until the time is over or water puts it out", [] {
  kyr_core::Meadow meadow([] { kyr_damage::on_damage.add([](Object, double damage, kyr_damage::Reason& why) { if (why.type == "on_fire") state->hurt += damage; }); });
  Player player = meadow.anna.player();
  const Pos at = meadow.at;
  set_node(at, {"kyr_fire:eternal_fire"});
  meadow.anna.go(Vec(at) - Vec{0, 0.5, 0});
  meadow.wait(0.2, 0.1);
  CHECK(kyr_burning::is_burning(player) && find("kyr_burning:fire"));
  SAME(*player[kyr_burning::burn_time], 8.0);
  meadow.anna.go(Vec(at) + Vec{3, -0.5, 0});
  meadow.wait(3, 0.1);
  SAME(state->hurt, 3);
  set_node(at + Pos{3, 0, 0}, {"kyr_core:water_source"});
  meadow.wait(0.3, 0.1);
  CHECK(!kyr_burning::is_burning(player) && !find("kyr_burning:fire"));
}};

const Test paintings{"a painting takes the free wall, and comes down with a punch", [] {
  kyr_core::Meadow meadow;
  Hand& anna = meadow.anna;
  const Pos at = meadow.at;
  struct Row { Pos far_corner; const char* size; };
  for (const Row& row : {Row{{-2, 2, 0}, "2 2"}, Row{{-3, 2, 0}, "4 3"}, Row{{0, 0, 0}, "1 1"}}) {
    meadow.cover(at - Pos{4, 0, 0}, at + Pos{1, 4, 0}, "air");
    meadow.cover(at, at + row.far_corner, "kyr_core:stone");
    meadow.cover(at + row.far_corner, at, "kyr_core:stone");
    for (int x = row.far_corner.x; x <= 0; ++x) for (int y = 0; y <= row.far_corner.y; ++y) set_node(at + Pos{x, y, 0}, {"kyr_core:stone"});
    anna.go(Vec(at) + Vec{0, -0.5, 2}).slot(1).holds("kyr_paintings:painting").aim(at, {0, 0, 1}).place();
    Object painting = find("kyr_paintings:painting");
    const Vec size = *painting.properties().visual_size;
    SAME(cat(std::ceil(size.x), " ", std::ceil(size.y)), row.size);
    anna.aim(painting).hit();
    CHECK(!find("kyr_paintings:painting"));
  }
  SAME(meadow.lying("kyr_paintings:painting"), 3);
}};

}  // namespace
}  // namespace tarnwick::kyr_boats
