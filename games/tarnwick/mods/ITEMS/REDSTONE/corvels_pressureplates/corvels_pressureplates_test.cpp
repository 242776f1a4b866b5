#include "testing/circuit.h"
#include "kyr_item_entity/kyr_item_entity.h"

namespace tarnwick::corvel {
namespace {

constexpr Name oak = "corvels_pressureplates:pressure_plate_wood_off",
               stone = "corvels_pressureplates:pressure_plate_stone_off";

const Test pressing{
    "a plate is down while something of its kind is on it, and one second longer", [] {
      Circuit c([] {
        EntityDef cart{.properties = {.physical = true, .collision_box = Box{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5}}};
        register_entity(":try:cart", cart);
        cart.fields.add(is_mob(true));
        register_entity(":try:cow", cart);
        cart.properties.physical = false;
        register_entity(":try:ghost", EntityDef{.properties = cart.properties});
      });
      Hand anna(c.game, "anna");
      const Pos at = c.at;
      struct Row {
        Name plate, what;
        double x;
        bool pressed;
      };
      for (const Row& row : std::initializer_list<Row>{
               {oak, "item", 0, true},
               {stone, "item", 0, false},
               {oak, "try:cart", 0.9, true},
               {oak, "try:cart", 15.0 / 16, false},
               {stone, "try:cart", 0, false},
               {stone, "try:cow", 0, true},
               {oak, "try:ghost", 0, false},
               {stone, "anna", 0, true},
           }) {
        anna.go(Vec(at) + Vec{0, -0.5, 6});
        set_node(at, {row.plate});
        const Vec place = Vec(at) + Vec{row.x, 0, 0};
        Object what = anna.player();
        if (row.what == "item") {
          what = add_item(place, "kyr_core:dirt");
          what.set(kyr_item_entity::random_velocity, 0);
        } else if (row.what != "anna") what = add_entity(place, row.what);
        else what.set_pos(place - Vec{0, 0.5, 0});
        c.wait(1.2);  // an item falls down first
        SAME(is_power_on(at), row.pressed);
        if (!what.is_player()) what.remove();
        else what.set_pos(Vec(at) + Vec{0, -0.5, 6});
        c.wait(0.8);
        SAME(is_power_on(at), row.pressed);
        c.wait(0.8);
        CHECK(is_power_off(at));
      }
      // A rider isn't on the plate, but what it rides is.
      set_node(at, {stone});
      Object cart = add_entity(at, "try:cart");
      anna.player().attach(cart);
      c.wait(0.6);
      CHECK(is_power_off(at));
      cart.remove();
    }};

const Test clicked{
    "a click presses a plate for a moment, and another one for longer", [] {
      Circuit c;
      Hand anna(c.game, "anna");
      c.put(c.at, {oak});
      c.put(c.at + Pos{1, -1, 0}, {"corvels:wire_00000000_off"});
      anna.go(Vec(c.at) + Vec{0, -0.5, 3}).aim(c.at).place();
      c.wait(1.1);
      CHECK(is_power_on(c.at) && is_power_on(c.at + Pos{1, -1, 0}));
      anna.place();
      c.wait(1);
      CHECK(is_power_on(c.at));
      c.wait(0.6);
      CHECK(is_power_off(c.at) && is_power_off(c.at + Pos{1, -1, 0}));
      anna.aim(c.at).place();
      anna.dig_now();
      c.wait();
      CHECK(is_power_off(c.at + Pos{1, -1, 0}));
    }};

}  // namespace
}  // namespace tarnwick::corvel
