// boats.cpp: a rowing boat for one.
#include "default/default.h"
#include "engine/defs/harm.h"
#include "engine/mapgen/getting_out.h"
#include "player_api/player_api.h"

namespace brenmoor::boats {
namespace {

constexpr Name boat = "boats:boat";
constexpr double pull = 2, turn = 0.9;  // of the keys, a second

struct Boat {
  std::string driver{};
  double v = 0;  // along its yaw
  bool auto_ = false;
};
constexpr Field<Boat> own{"boats:own"};

int sign(double number) { return number > 0 ? 1 : number < 0 ? -1 : 0; }
bool is_water(Vec pos) { return group(get_node(node_at(pos)), "water") != 0; }

void board(Object self, Object clicker) {
  Player player(clicker);
  if (!player) return;
  Boat& it = self.get(own);
  const std::string name = player.name();
  if (it.driver == name) {
    player.detach();
    player_api::set_animation(player, "stand", 30, {});
  } else if (it.driver.empty()) {
    player.attach(self, {}, {0.5, 1, -3});
    it.driver = name;
    player_api::player_attached()[name] = true;
    after(0.2, [player, self] {
      if (player.parent() == self) player_api::set_animation(player, "sit", 30, {});
    });
    player.set_look(self.yaw(), player.look_pitch());
  }
}

// However they left it: also by death, a teleport or for another seat. They stand on it then; who hangs between its
// boards would sink through them.
void leave(Object self, Object child) {
  Boat& it = self.get(own);
  if (!child.is_player() || child.name() != it.driver) return;
  child.set_pos(place_to_get_out(self, child));
  player_api::player_attached()[it.driver] = false;
  it.driver.clear();
  it.auto_ = false;
  self.set_velocity({0, self.velocity().y, 0});  // or it would sail off without them
}

void punch(Object self, Object puncher) {
  Player player(puncher);
  Boat& it = self.get(own);
  if (!player) return;
  if (it.driver == player.name()) player.detach();
  if (!it.driver.empty()) return;
  if (!is_creative(player.name()) || !player.inventory().contains("main", ItemStack(boat)))
    give_or_drop(player, self.pos(), boat);
  self.remove();
}

void steer(Object self, Boat& it, Player driver, double seconds) {
  const Controls keys = driver.controls();
  const bool ahead = keys[Key::up], back = keys[Key::down];
  if (ahead && back) {
    if (!std::exchange(it.auto_, true)) tell(it.driver, S("Boat cruise mode on").str());
  } else if (back) {
    it.v -= pull * seconds;
    if (std::exchange(it.auto_, false)) tell(it.driver, S("Boat cruise mode off").str());
  } else if (ahead || it.auto_) {
    it.v += pull * seconds;
  }
  const double way = it.v < -0.001 ? -turn : turn;
  if (keys[Key::left]) self.set_yaw(self.yaw() + way * seconds);
  else if (keys[Key::right]) self.set_yaw(self.yaw() - way * seconds);
}

void step(Object self, double seconds) {
  Boat& it = self.get(own);
  const Vec velocity = self.velocity();
  it.v = std::hypot(velocity.x, velocity.z) * sign(it.v);
  const Player driver = it.driver.empty() ? Player() : find_player(it.driver);
  if (driver) steer(self, it, driver, seconds);
  if (!driver && it.v == 0 && velocity == Vec{0, 0, 0}) return;

  const double drag = seconds * sign(it.v) * (0.01 + 0.0796 * it.v * it.v);
  it.v = std::abs(it.v) <= std::abs(drag) ? 0 : it.v - drag;

  Vec pos = self.pos();
  const Vec bottom = pos - Vec{0, 0.5, 0};
  double up = velocity.y, pulled_up = 0;
  if (!is_water(bottom)) {
    const ItemDef* ground = find_item(node_name(node_at(bottom)));
    const bool on_land = !ground || ground->walkable;
    if (on_land) it.v = 0;
    pulled_up = on_land ? 1 : -9.8;
  } else if (is_water(bottom + Vec{0, 1, 0})) {
    if (up >= 5) up = 5;
    else pulled_up = up < 0 ? 20 : 5;
  } else if (std::abs(up) < 1) {
    pos.y = std::floor(pos.y) + 0.5;
    up = 0;
    self.set_pos(pos);
  }
  self.set_velocity({-std::sin(self.yaw()) * it.v, up, std::cos(self.yaw()) * it.v});
  self.set_acceleration({0, pulled_up, 0});
}

Answer place(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (const Answer clicked = default_::click_pointed_node(stack, placer, pointed)) return clicked;
  if (pointed.kind != Pointed::node || !group(get_node(pointed.under), "water")) return stack;
  Object made = add_entity(Vec(pointed.under) + Vec{0, 0.5, 0}, boat);
  if (!made) return stack;
  if (placer) made.set_yaw(placer.yaw());
  if (!is_creative(placer.name())) stack.take();
  return stack;
}

void load() {
  register_entity(boat,
      {
          .properties =
              {
                  .physical = true,
                  // With a lower top it sinks through the ground.
                  .collision_box = Box{-0.5, -0.35, -0.5, 0.5, 0.3, 0.5},
                  .visual = Visual::mesh,
                  .mesh = "boats_boat.obj",
                  .textures = {"default_wood.png"},
              },
          .on_activate =
              [](Object self, const std::string& data) {
                self.set_armor({{"immortal", 1}});
                self.get(own).v = read_number(data).value_or(0);
              },
          .on_step = step,
          .on_punch = punch,
          .on_rightclick = board,
          .get_staticdata = [](Object self) { return number_text(self.get(own).v); },
          .on_detach_child = leave,
          .fields = {engine::rises_in_water(true), engine::glances_off(true), engine::takes_back(board)},
      });
  register_craftitem(boat,
      {
          .description = S("Boat"),
          .groups = {{"flammable", 2}},
          .inventory_image = "boats_inventory.png",
          .wield_image = "boats_wield.png",
          .wield_scale = Vec{2, 2, 1},
          .liquids_pointable = true,
          .on_place = place,
      });
  on_leave.add([](Player player) {
    if (player.parent().is(boat)) player.detach();
  });
  constexpr Name wood = "group:wood";
  register_shaped(boat, {{"", "", ""}, {wood, "", wood}, {wood, wood, wood}});
  register_fuel(boat, 20);
}

const Module module{"boats", {.needs = {"creative", "default", "player_api"}}, load};

}  // namespace
}  // namespace brenmoor::boats
