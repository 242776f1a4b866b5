/*
 * Checks the order in which states end: the constructor of House uses `ground`, so `ended` must
 * name the house first.
 */
#include "engine/base/per_game.h"
#include "engine/testing/check.h"

namespace engine {
namespace {

std::string ended;
struct Ground {
  ~Ground() { ended += "ground "; }
};
PerGame<Ground> ground;
struct House {
  House() { *ground; }
  ~House() { ended += "house "; }
};
PerGame<House> house;

const Test order{
    "a state ends before those that it was made with", [] {
      begin_keeping();
      *house;
      end_keeping();
      SAME(ended, "house ground ");
    }};

}  // namespace
}  // namespace engine
