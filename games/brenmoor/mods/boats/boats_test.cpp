#include "engine/mapgen/mapgen.h"
#include "engine/testing/refusal.h"
#include "testing/meadow.h"

namespace brenmoor::boats {
namespace {

constexpr Pos at = Meadow::at;

Object find() {
  for (const Object object : all_entities())
    if (object.is("boats:boat")) return object;
  return {};
}

// From the bank, onto the water before her.
void launch(Hand& anna) {
  anna.go(Vec(at) - Vec{0, 0.5, 2}).turn(0, 30).holds("boats:boat").aim(at.below(), {0, 1, 0}).place();
}

const Test rowing{
    "a boat floats, is rowed, cruises by itself and is taken out of the water", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      meadow.cover(at - Pos{7, 1, 7}, at + Pos{7, -1, 30}, "default:water_source");
      launch(anna);
      Object boat = find();
      CHECK(boat && anna.player().wielded().empty());
      anna.wait(1);
      SAME(boat.pos().y, at.y - 0.5);

      const Player player = anna.player();
      anna.aim(boat).place();
      CHECK(player.parent() == boat);
      anna.aim_at_nothing();
      SAME(refusal([&] { anna.line("dig"); }), "there is nothing to dig");
      anna.keys({Key::up}).wait(1);
      CHECK(boat.velocity().z > 1.5 && boat.velocity().z < 2);
      anna.keys({Key::up, Key::down}).wait(0.3);
      anna.keys({}).wait(0.5);
      CHECK(contains(plain_text(join(anna.told(), "")), "Boat cruise mode on") && boat.velocity().z > 2.2);
      anna.keys({Key::down}).wait(4);
      CHECK(boat.velocity().z < -1);
      const double yaw = boat.yaw();
      anna.keys({Key::left}).wait(0.3);
      CHECK(boat.yaw() < yaw);  // backwards it turns the other way

      Hand ben(meadow.game, "ben");
      ben.go(boat.pos() + Vec{1, 0, 0}).aim(boat).hit();
      anna.wait(0.3);
      CHECK(find());
      anna.keys({}).aim(boat).hit();
      anna.wait(0.3);
      CHECK(!find() && !player.parent() && player.inventory().contains("main", "boats:boat"));
    }};

const Test looking{
    "a boat is walked to where its driver looks, like their own feet", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      meadow.cover(at - Pos{30, 1, 30}, at + Pos{30, -1, 30}, "default:water_source");
      anna.go(Vec(at)).turn(0, 60).holds("boats:boat").aim(at.below(), {0, 1, 0}).place();
      anna.aim(find()).place();
      const std::pair<const char*, Vec> turns[] = {{"east", {1, 0, 0}}, {"back", {-1, 0, 0}}, {"north", {0, 0, 1}}};
      for (const auto& [side, way] : turns) {
        const Vec before = anna.player().pos();
        anna.line(cat("turn ", side));
        anna.line("walk 12");
        SAME(values(side, distance(anna.player().pos() - before, way * 12) < 3), values(side, true));
      }
    }};

const Test harbour{
    "who holds a boat looks at a spring, not at its stream, and reads in which of two boats a friend sits", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      meadow.cover(at + Pos{0, -1, 2}, at + Pos{0, -1, 5}, "air");
      set_node(at + Pos{0, -1, 6}, {"default:water_source"});
      anna.go(Vec(at) - Vec{0, 0.5, 0}).holds("boats:boat").wait(6);
      CHECK(contains(anna.line("aim water"), "Water Source"));
      Hand ben(meadow.game, "ben");
      for (const int x : {-2, 2}) add_entity(Vec(at) + Vec{1.0 * x, 0, 5}, "boats:boat");
      ben.go(Vec(at) + Vec{-2, -0.5, 3}).aim(find()).place();
      anna.turn(0, 0).wait(0.5);
      const std::string seen = anna.line("look");
      CHECK(contains(seen, "ben sits there") && !contains(seen, "2 of them"));
    }};

const Test returning{
    "who gets out of a boat stands on it, and who leaves the game in it sits in it again, until they get off", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      meadow.cover(at - Pos{7, 6, 7}, at + Pos{7, -1, 7}, "default:water_source");
      launch(anna);
      for (const bool leaves : {false, true}) {
        anna.wait(1);
        anna.aim(find()).place();
        if (leaves) anna.leave(), anna.join("anna");
        else anna.place();
        anna.wait(6);
        CHECK(anna.player().parent() == (leaves ? find() : Object()) && anna.player().pos().y > at.y - 0.5);
      }
      anna.leave(), anna.join("anna");
      meadow.cover(at - Pos{3, 0, 3}, at + Pos{3, 0, 3}, "default:stone");  // a low bridge
      anna.aim(find()).place();
      CHECK(!anna.player().parent() && has_place(anna.player().pos()));
      anna.wait(0.5);
      CHECK(!anna.player().parent());
    }};

const Test turning{
    "a boat that still glides back a little sails ahead to where a walk leads", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      meadow.cover(at - Pos{7, 1, 7}, at + Pos{30, -1, 7}, "default:water_source");
      launch(anna);
      anna.aim(find()).place();
      anna.keys({Key::down}).wait(0.3);
      const std::string told = anna.line(cat("walk ", at.x + 20, " ", at.z));
      SAME(contains(told, "Boat faces east") && !contains(told, "left") ? "" : told, "");
    }};

const Test canal{
    "a walk leads out of a canal that the water of a lake runs down into, and back in", [] {
      for (const int wide : {1, 2}) {
        Meadow meadow;
        Hand& anna = meadow.anna;
        meadow.cover(at - Pos{8, 4, 4}, at + Pos{30, -1, 6}, "default:stone");
        meadow.cover(at + Pos{4, -3, -3}, at + Pos{29, -1, 5}, "default:water_source");
        const Pos house = at - Pos{3, 0, 0};
        meadow.cover(house.below(2), at + Pos{3, -1, wide - 1}, "air");
        anna.go(Vec(house) - Vec{1, 0.5, 0}).turn(-90, 0).wait(15);
        anna.holds("boats:boat").aim(house.below(2), {0, 1, 0}).place();
        anna.wait(1);
        anna.aim(find()).place();
        const auto is_at = [&](Pos place) {
          anna.line(cat("walk ", place.x, " ", place.z));
          anna.keys({}).wait(1);
          return anna.player().parent() && std::hypot(find().pos().x - place.x, find().pos().z - place.z) < 2.5;
        };
        SAME(values(wide, is_at(at + Pos{18, 0, 0})), values(wide, true));
        CHECK(is_at(house));
      }
    }};

const Test parting{
    "who gets off a boat under way, or leaves the game in it, finds it where they were", [] {
      for (const bool leaves : {false, true}) {
        Meadow meadow;
        Hand& anna = meadow.anna;
        meadow.cover(at - Pos{3, 1, 3}, at + Pos{3, -1, 40}, "default:water_source");
        launch(anna);
        anna.wait(1);
        anna.aim(find()).place();
        anna.keys({Key::up}).wait(2);
        if (leaves) {
          anna.leave();
          anna.join("anna");
        } else {
          anna.aim(find()).place();
        }
        anna.keys({}).wait(3);
        CHECK(bool(anna.player().parent()) == leaves && distance(anna.player().pos(), find().pos()) < 2);
      }
    }};

const Test aground{
    "who boards a boat reads how it is steered, and who runs aground on what", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      meadow.cover(at - Pos{3, 1, 3}, at + Pos{3, -1, 3}, "default:water_source");
      launch(anna);
      anna.wait(1);
      CHECK(contains(anna.aim(find()).line("place"), "keys left and right steer it"));
      CHECK(contains(anna.line("walk 20"), "stopped by Dirt with Grass"));
    }};

const Test elsewhere{
    "under water a boat rises, on land it lies still", [] {
      Meadow meadow;
      meadow.cover(at - Pos{3, 1, 3}, at + Pos{0, 3, 3}, "default:water_source");
      Object low = add_entity(Vec(at) - Vec{2, 0, 0}, "boats:boat"),
             dry = add_entity(Vec(at) + Vec{4, 0.5, 0}, "boats:boat", "3");
      low.set_velocity({0, -0.5, 0});
      dry.set_velocity({3, 0, 0});
      meadow.anna.wait(0.5);
      CHECK(low.velocity().y > 0);
      SAME(dry.velocity().x, 0);
    }};

const Test ashore{
    "one walk leads from the ground of a lake onto its shore", [] {
      Meadow meadow;
      constexpr Pos ground = Meadow::at - Pos{0, 5, 0};
      Meadow::cover(ground - Pos{2, 1, 2}, ground + Pos{2, 4, 2}, "default:stone");
      Meadow::cover(ground - Pos{1, 0, 1}, ground + Pos{1, 3, 1}, "default:water_source");
      Meadow::cover(ground + Pos{-1, 4, -1}, ground + Pos{1, 4, 1}, "air");
      meadow.anna.go(ground + Pos{1, 0, 0}).turn(-90, 0);
      SAME(contains(meadow.anna.line("walk 4"), "stopped"), false);
      CHECK(meadow.anna.player().pos().y > ground.y + 4);
    }};

}  // namespace
}  // namespace brenmoor::boats
