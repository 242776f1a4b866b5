// However long the steps of a game are, whatever moves comes as far in a second.
#include "testing/meadow.h"

namespace tarnwick {
namespace {

struct Lake : kyr_core::Meadow {
  static constexpr Pos shore{8, 17, 2};
  Lake() {
    cover(shore - Pos{6, 5, 4}, shore + Pos{6, 0, 46}, "kyr_core:stone");
    cover(shore - Pos{5, 4, 3}, shore + Pos{5, 0, 45}, "kyr_core:water_source");
    cover(shore + Pos{10, 0, -4}, shore + Pos{14, 0, 46}, "kyr_core:stone");
  }
  Object find(Name entity) {
    for (const Object object : all_entities())
      if (object.is(entity)) return object;
    return {};
  }
};

// Multiplies the distance by the yaw after a second of steering, so that one number shows a change
// in either; a boat that stood still gives 0.
double row(Lake& lake, double step) {
  Hand& anna = lake.anna;
  anna.keys({})
      .go(Vec(lake.shore) + Vec{0, 0.5, -2})
      .turn(0, 0)
      .slot(1)
      .holds("kyr_boats:boat")
      .aim(lake.shore)
      .place();
  Object boat = lake.find("kyr_boats:boat");
  anna.wait(1);
  anna.aim(boat).place();
  anna.wait(0.5);
  const Vec start = boat.pos();
  anna.keys({Key::up}).wait(5, step);
  // How far it coasts with no key held counts as well.
  anna.keys({}).wait(2, step);
  const double far = distance(start, boat.pos());
  anna.keys({Key::left}).wait(1, step);
  const double turned = boat.yaw();
  boat.remove();
  return far * turned;
}

double ride(Lake& lake, double step) {
  Hand& anna = lake.anna;
  anna.keys({}).go(Vec(lake.shore) + Vec{12, 0.5, 0}).turn(0, 0).slot(1).holds("mobs_yrm:horse");
  anna.aim(lake.shore + Pos{12, 0, 3}, {0, 1, 0}).place();
  anna.wait(0.3);
  Object horse = lake.find("mobs_yrm:horse");
  anna.slot(2).holds("kyr_mobitems:saddle").aim(horse).place();
  anna.aim(horse).place();
  anna.turn(0, 0).wait(1);
  const Vec start = horse.pos();
  anna.keys({Key::up}).wait(3, step);
  const double far = distance(start, horse.pos());
  horse.remove();
  return far;
}

double swim(Lake& lake, double step) {
  lake.anna.go(Vec(lake.shore)).turn(0, 0).keys({Key::up}).wait(4, step);
  return lake.anna.player().pos().z - lake.shore.z;
}

double glide(Lake& lake, double step) {
  // The run before left the wings on; without them each run starts with the same plain fall.
  lake.anna.player().inventory().set("armor", 3, {});
  lake.anna.go(Vec(lake.at) + Vec{0, 50, 0}).turn(0, 5).wait(0.2);
  lake.anna.player().inventory().set("armor", 3, "kyr_armor:elytra");
  lake.anna.wait(0.2);
  lake.anna.keys({Key::jump}).wait(0.1);
  const Vec start = lake.anna.player().pos();
  lake.anna.keys({}).wait(5, step);
  return distance(lake.anna.player().pos(), start);
}

double float_up(Lake& lake, double step) {
  lake.anna.keys({}).go(Vec(lake.at)).say("/effect levitation 3 1");
  lake.anna.wait(3, step);
  const double height = lake.anna.player().pos().y - lake.at.y;
  // Comes after the height is read, so it adds nothing to the result.
  lake.anna.wait(1);
  return height;
}

double sink(Lake& lake, double step) {
  lake.anna.go(Vec(lake.shore) + Vec{0, 3, 0}).turn(0, 90).holds("kyr_core:diamond").drop();
  lake.anna.go(Vec(lake.at) + Vec{0, 0, 30}).wait(1.4, step);
  Object diamond = lake.find("__builtin:item");
  // Nodes are centred on whole numbers, so the water ends half a node above shore.y, at 17.5. A
  // diamond still above that gives a negative depth.
  const double depth = lake.shore.y + 0.5 - diamond.pos().y;
  diamond.remove();
  return depth;
}

const Test lengths{
    "boats, riders, swimmers, wings, potions and what falls into the water lead as far at any length of the steps", [] {
      struct Way {
        const char* what;
        double (*go)(Lake&, double step);
        double least;
      };
      for (const Way& way : {Way{"a boat", row, 8}, Way{"a horse", ride, 8}, Way{"levitation", float_up, 2},
               Way{"a swimmer", swim, 4}, Way{"wings", glide, 15}, Way{"a diamond", sink, 0.3}}) {
        Lake lake;
        const double usual = way.go(lake, 0.1);
        // Without this, something that hardly moves could pass as the same at each step.
        CHECK(usual > way.least);
        for (const double step : {0.05, 0.2}) {
          const double other = way.go(lake, step);
          // Less than a tenth more or less is the same: 21.5 for a usual 20 is off by 0.075 and
          // passes, 22.5 is off by 0.125 and the text then shows both numbers.
          SAME(cat(way.what, ": ", std::abs(other / usual - 1) < 0.1 ? "the same" : cat(other, " for ", usual)),
              cat(way.what, ": the same"));
        }
      }
    }};

}  // namespace
}  // namespace tarnwick
