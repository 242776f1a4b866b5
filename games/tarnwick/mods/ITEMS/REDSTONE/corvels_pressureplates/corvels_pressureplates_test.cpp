/*
 * These tests put a plate into a circuit, bring a thing or a click onto it, and read the power
 * after waits that lie just before and just after the moment when the plate has to go up. The
 * first walks through a table of plates and visitors, the second measures clicks with a wire
 * beside the plate, and the third takes the player far away and reads plate and lamp later. Time
 * passes only through the waits, so their lengths are part of what is checked.
 */
#include "engine/testing/test_folder.h"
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
        // The fields are added to the same definition after the cart is registered, so the cow
        // differs from the cart by the mob mark alone.
        cart.fields.add(is_mob(true));
        register_entity(":try:cow", cart);
        // The ghost takes over just the properties, not the mob mark, and so stands for an entity
        // that is neither physical nor a mob.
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
        // Between the rows she waits six nodes away, so that she doesn't press the plate herself.
        anna.go(Vec(at) + Vec{0, -0.5, 6});
        set_node(at, {row.plate});
        const Vec place = Vec(at) + Vec{row.x, 0, 0};
        Object what = anna.player();
        if (row.what == "item") {
          what = add_item(place, "kyr_core:dirt");
          // Without this the item would fly off to a random side instead of falling onto the
          // plate.
          what.set(kyr_item_entity::random_velocity, 0);
        } else if (row.what != "anna") what = add_entity(place, row.what);
        else what.set_pos(place - Vec{0, 0.5, 0});
        c.wait(1.2);  // an item falls down first
        SAME(is_power_on(at), row.pressed);
        // A player can't be removed like an entity, so she walks off.
        if (!what.is_player()) what.remove();
        else what.set_pos(Vec(at) + Vec{0, -0.5, 6});
        c.wait(0.8);
        // It is 0.8 seconds since the plate was left, so a pressed one is still down; after the
        // next wait it is 1.6 seconds, and it must be up.
        SAME(is_power_on(at), row.pressed);
        c.wait(0.8);
        CHECK(is_power_off(at));
      }
      // A rider isn't on the plate, but what it rides is.
      set_node(at, {stone});
      // The cart by itself doesn't press stone, as a row above shows, so a signal here could come
      // only from the player attached to it.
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
      // The moment lasts longer than 1.1 seconds, and less than the 1.6 that pass after the second
      // click.
      c.wait(1.1);
      CHECK(is_power_on(c.at) && is_power_on(c.at + Pos{1, -1, 0}));
      anna.place();
      // This is 2.1 seconds after the first click and 1 after the second: the second has to count
      // from its own time.
      c.wait(1);
      CHECK(is_power_on(c.at));
      c.wait(0.6);
      CHECK(is_power_off(c.at) && is_power_off(c.at + Pos{1, -1, 0}));
      anna.aim(c.at).place();
      // Dug while it is pressed, the plate has to take back its power, or the wire would stay on
      // with no source.
      anna.dig_now();
      c.wait();
      CHECK(is_power_off(c.at + Pos{1, -1, 0}));
    }};

const Test left{
    "a plate goes up in time also when whoever was on it is carried far away, but not under what stays there", [] {
      struct Row {
        const char* by;
        bool restarts, stays;
      };
      for (const Row& row : std::initializer_list<Row>{{"a click", false, false}, {"anna", false, false},
               {"anna", true, false}, {"an item", false, true}, {"an item", true, true}}) {
        // Each row gets a world of its own, which the circuit is given so that the restart finds
        // the same nodes again.
        const TestFolder world;
        Circuit c(nullptr, world);
        Hand anna(c.game, "anna");
        // The lamp is behind a repeater, so it shows whether the plate's change was also passed
        // on, not just whether the plate's node changed.
        const Pos plate = c.at, repeater = plate + Pos{1, 0, 0}, lamp = plate + Pos{2, 0, 0};
        c.put(plate, {oak});
        c.put(repeater, {"corvels_delayer:delayer_off_1", 1});
        c.put(lamp, {"corvels_lightstone:lightstone_off"});
        // Otherwise the place would stay active after she has left, and the test would miss its
        // point.
        keep_active(c.at, false);
        const Vec beside = Vec(plate) + Vec{0, -0.5, 2};
        anna.go(beside).wait(1);
        const std::string by = row.by;
        if (by == "a click") anna.aim(plate).place();
        else if (by == "anna") anna.go(Vec(plate) - Vec{0, 0.4, 0}).wait(0.6);
        else {
          add_item(Vec(plate), "kyr_core:dirt").set(kyr_item_entity::random_velocity, 0);
          anna.wait(2);
        }
        anna.go(500, 0);
        if (row.restarts) {
          c.game.restart();
          anna.join("anna");
        }
        anna.wait(10);
        const auto state = [&](Pos pos) { return load_node(pos).name.str().ends_with("_on"); };
        // The lamp has to agree with the plate: both off where nothing stayed, both on above an
        // item that still lies there, also after a restart.
        SAME(values(row.by, row.restarts, state(plate), state(lamp)),
            values(row.by, row.restarts, row.stays, row.stays));
      }
    }};

}  // namespace
}  // namespace tarnwick::corvel
