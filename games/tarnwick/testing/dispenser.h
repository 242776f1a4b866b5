// A dispenser or dropper that a player has placed on the floor of a circuit, with its power beside it.
#pragma once
#include "testing/circuit.h"

namespace tarnwick::kyr_dispensers {

struct Device : corvel::Circuit {
  const Pos front = at + Pos{0, 0, 1}, power = at - Pos{1, 0, 0};
  explicit Device(void (*define)() = nullptr, Name launcher = "kyr_dispensers:dispenser") : Circuit(define) {
    Hand builder(game, "builder");
    builder.go(Vec(front) + Vec{0, -0.5, 2}).holds(launcher).aim(at.below(), {0, 1, 0}).place();
    builder.leave();
  }
  void fill(std::initializer_list<ItemStack> stacks) { inventory(at).set_list("main", stacks); }
  void signal() {
    put(power, {"corvels_torch:redstoneblock"});
    wait(0.4);
    take(power);
    wait(0.2);
  }
  std::string contents() {
    std::string text;
    for (const ItemStack& stack : inventory(at).list("main"))
      if (!stack.empty()) text += stack.to_text() + ", ";
    return text;
  }
  // What it has thrown, and takes it away.
  std::string thrown() {
    std::string text;
    for (Object object : all_entities())
      if (const std::string* item = object[item_entity::itemstring]) {
        text += *item + ", ";
        object.remove();
      }
    return text;
  }
};

}  // namespace tarnwick::kyr_dispensers
