#include "engine/server/game.h"
#include "engine/server/server.h"
#include "engine/testing/check.h"

namespace engine {
namespace {

const Test starts{"a game starts, steps and ends, and the next one begins afresh", [] {
  for (int round = 0; round < 2; ++round) {
    Game game("proving");
    CHECK(has_module("ground") && has_module("cake") && !has_module("nowhere"));
    SAME(modules()[0], "ground");
    int steps = 0, late = 0;
    on_step.add([&](double) { ++steps; });
    after(0.25, [&] { late = steps; });
    game.run(1);
    SAME(steps, 10);
    SAME(late, 2);
  }
}};

}  // namespace
}  // namespace engine
