#include "corvels/circuit.h"
#include "corvels_button/corvels_button.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::corvel {
namespace {

constexpr Name wire = "corvels:wire_00000000_off";
constexpr Name stone = "corvels_button:button_stone_off", oak = "corvels_button:button_wood_off";

// A button at the side of a block, and a wire behind it.
struct Wall : Circuit {
  const Pos button = at + Pos{1, 0, 0}, behind = at - Pos{1, 0, 0};
  explicit Wall(void (*define)() = nullptr) : Circuit(define) {
    put(at, {"kyr_core:stone"});
    put(behind, {wire});
  }
  // For how many tenths of a second the wire has power.
  int pulse() {
    int steps = 0;
    for (int i = 0; i < 40; ++i) game.step(), steps += is_power_on(behind);
    return steps;
  }
};

const Test presses{"a button powers the block behind it for its time, and pressing it again changes nothing", [] {
  Wall wall;
  Hand anna(wall.game, "anna");
  anna.go(Vec(wall.button) + Vec{2, -0.5, 0});
  for (const auto& [button, tenths] : {std::pair{stone, 10}, {oak, 15}}) {
    wall.put(wall.button, {button, 3});
    anna.aim(wall.button).place();
    wall.wait(0.3);
    CHECK(is_power_on(wall.behind));
    push_button(wall.button, get_node(wall.button));
    CHECK(std::abs(3 + wall.pulse() - tenths) <= 1);
    SAME(there(wall.button), cat(button, " 3"));
  }
  SAME(plain_text(item_def(oak).fields[_tt_help]->str()),
       "Provides redstone power when pushed\nPush duration: 1.5s\nPushable by arrow");
  // Digging a pressed one ends its signal.
  anna.aim(wall.button).place();
  wall.wait(0.3);
  anna.dig_now();
  wall.wait(0.3);
  CHECK(is_power_off(wall.behind));
}};

const Test arrows{"an arrow presses wooden buttons, and holds them while it stays", [] {
  Wall wall([] { register_entity(":kyr_bows:arrow_entity", {}); });
  Object arrow = add_entity(wall.button, "kyr_bows:arrow_entity");
  const auto hit = [&](Name button) {
    wall.put(wall.button, {button, 3});
    const Vec point = Vec(wall.button) + Vec{-0.3, 0.2, 0};
    item_def(button).fields[wex_projectile::of_node]->on_collide(arrow, point, get_node(wall.button), item_def(button));
  };
  hit(stone);
  SAME(wall.pulse(), 0);
  hit(oak);
  SAME(wall.pulse(), 40);
  arrow.remove();
  wall.wait(1.6);
  SAME(wall.pulse(), 0);
}};

}  // namespace
}  // namespace tarnwick::corvel
