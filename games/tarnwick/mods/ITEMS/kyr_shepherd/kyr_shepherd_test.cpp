#include "engine/testing/check.h"
#include "engine/testing/hand.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_shepherd {
namespace {

const Test midnight{"at midnight a staff and a sheep brighten the sky, but only in the last days of the year", [] {
  Game game("tarnwick", [] { register_entity(":mobs_yrm:sheep", {}); });
  Hand anna(game, "anna");
  const Pos pos{3, 9, 0};
  force_node(pos);
  anna.go(pos).holds("kyr_shepherd:shepherd_staff");
  add_entity(Vec(pos) + Vec{1, 0, 0}, "mobs_yrm:sheep");
  const auto special = [&](double time) {
    set_time_of_day(time), anna.wait(0.2);
    return anna.player().meta().whole("kyr_shepherd:special") == 1;
  };
  CHECK(!special(0.01));
  SAME(special(0), kyr_util::is_it_christmas());
  anna.wait(45.2);
  SAME(special(0.01), false);
}};

}  // namespace
}  // namespace tarnwick::kyr_shepherd
