/*
 * Shoots test projectiles in a real game and checks what becomes of them. The handlers given to
 * the kinds write into a state that belongs to the running game, and the tests compare that text
 * after letting time pass. Shots are added as plain entities and have to be switched on by hand,
 * or they vanish in their first step. The tests cover flight time and homing, the choice of
 * handler by what is hit, the way back after a punch, and the type of damage.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_mobs/kyr_mobs.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::kyr_mobs {
namespace {

struct State {
  std::string log, damage;
};
PerGame<State> state;

// The ball has a handler for whatever it can hit, the spit just one for objects, so the two show
// which handler is chosen and what happens if it is missing.
void define() {
  register_mob(
      ":try:cow", {.textures = {{"cow.png"}}, .collisionbox = {-0.4, 0, -0.4, 0.4, 1.4, 0.4}, .walk_chance = 0});
  register_arrow(":try:ball",
      {
          .velocity = 10,
          .hit_player = [](Object, Player) { state->log += "player"; },
          .hit_mob = [](Object, Object) { state->log += "mob"; },
          .hit_object = [](Object, Object) { state->log += "object"; },
          .hit_node = [](Object, Vec, const Node& node) { state->log += node.name.str(); },
          .drop = true,
          .homing = true,
          ._lifetime = 2,
          .damage = {{"fleshy", 5}},
      });
  register_arrow(":try:spit", {.hit_object = [](Object, Object) { state->log += "object"; }});
  // The ball drops an item under its own entity name, so there must be an item of that name.
  register_craftitem(":try:ball", ItemDef{});
  // The name "magic" is a known type of damage and "stones" isn't.
  for (const Name type : {Name("magic"), Name("stones")})
    register_arrow(cat(":try:", type), {.hit_player = get_arrow_damage_func(3, type)});
  kyr_damage::register_on_damage([](Object, double damage, kyr_damage::Reason& reason) {
    state->damage += cat(reason.type, damage, " ");
  });
}

// The game has to be declared before anna, who is made from it: members are built in the order of
// their declaration.
struct World {
  Game game{"tarnwick", define};
  Hand anna{game, "anna"};
  World() {
    force_node({3, 9, 3});
    anna.go({9, 8.5, 9});
  }
  // Sets the switch, which stands for the launch.
  Object shoot(Name kind) {
    Object ball = add_entity({3, 10, 3}, kind);
    ball.set(switch_, true);
    return ball;
  }
};

const Test flight{
    "a projectile that nobody launched vanishes; others fly for their time and turn to their target", [] {
      World world;
      const Object lost = add_entity({3, 10, 3}, "try:ball");
      Object ball = world.shoot("try:ball");
      Object target = world.shoot("try:spit");
      // From (3,10,3) this is 4 up and 3 along, 5 in all, so the direction is (0, 0.8, 0.6) and at
      // speed 10 the velocity (0, 8, 6).
      target.set_pos({3, 14, 6});
      ball.set(_target, target);
      world.anna.wait(0.1);
      CHECK(!lost && ball);
      SAME(ball.velocity(), Vec{0, 8, 6});
      // Makes 1.8 seconds in all, just under the lifetime of 2; the next wait goes past it to 2.3.
      world.anna.wait(1.7);
      CHECK(ball);
      world.anna.wait(0.5);
      CHECK(!ball);
    }};

const Test hits{
    "a projectile tells what it hits, and is gone then", [] {
      World world;
      const Object cow = add_entity({4, 8.5, 9}, "try:cow");
      const Pos stone{12, 9, 9}, water{14, 9, 9};
      set_node(stone, {"kyr_core:stone"});
      set_node(water, {"kyr_core:water_source"});
      // An empty expected text means that no handler wrote anything and the shot is gone all the
      // same.
      const struct {
        Name kind;
        Vec target;
        const char* expected;
      } rows[] = {
          {"try:ball", world.anna.player().pos() + Vec{0, 1, 0}, "player"},
          {"try:spit", world.anna.player().pos() + Vec{0, 1, 0}, ""},
          {"try:ball", cow.pos() + Vec{0, 0.5, 0}, "mob"},
          {"try:spit", cow.pos() + Vec{0, 0.5, 0}, "object"},
          {"try:ball", Vec(stone), "kyr_core:stone"},
          {"try:ball", Vec(water), " flies on"},
      };
      for (const auto& [kind, target, expected] : rows) {
        // Starts 3 nodes before the target, so at speed 10 it arrives after 0.3 of the 0.6
        // seconds.
        Object shot = add_entity(target - Vec{0, 0, 3}, kind);
        shot.set(switch_, true);
        shot.set_velocity({0, 0, 10});
        world.anna.wait(0.6);
        // The exchange empties the log for the next row.
        SAME(cat(kind, ": ", std::exchange(state->log, ""), shot ? " flies on" : ""), cat(kind, ": ", expected));
        shot.remove();
      }
      // The hit on the stone is the only one that drops the item: hits on the player and the cow
      // just remove the ball.
      SAME(std::ranges::count_if(all_entities(),
               [](Object o) {
                 const std::string* item = o[item_entity::itemstring];
                 return item && *item == "try:ball";
               }),
          1);
    }};

const Test reflected{
    "a hit sends a projectile back, and its shooter is no longer safe from it", [] {
      World world;
      Hand& anna = world.anna;
      // It comes down to her from somebody in the air, whom it passes without harm.
      const Vec meets = anna.player().eye_pos() - Vec{0, 0, 2.5}, back = direction(anna.player().pos(), meets);
      // The cow is 4 nodes from the meeting point and the ball starts at 7, so at speed 7 it
      // passes the cow after less than half a second, within the grace time, and reaches Anna
      // after one.
      const Pos shooter = node_at(meets + back * 4);
      set_node(shooter.below(), {"kyr_core:stone"});
      const Object cow = add_entity(Vec(shooter) - Vec{0, 0.5, 0}, "try:cow");
      Object ball = add_entity(meets + back * 7, "try:ball");
      ball.set(switch_, true);
      ball.set(wex_projectile::_owner, kyr_util::get_entity_id(cow));
      ball.set_velocity(back * -7);
      anna.wait(1);
      SAME(state->log, "");
      anna.aim(ball).hit();
      // The 4 nodes back take about 0.6 seconds, so the ball is still younger than 2 seconds when
      // it hits. The cow is hit because the owner has changed, not because the grace time is over.
      anna.wait(0.8);
      SAME(state->log, "mob");
    }};

const Test damage{
    "a shot of an unknown kind of damage counts as an arrow", [] {
      World world;
      for (const Name kind : {Name("try:magic"), Name("try:stones")}) {
        Object shot = add_entity(world.anna.player().pos() + Vec{0, 1, -3}, kind);
        shot.set(switch_, true);
        shot.set_velocity({0, 0, 10});
        world.anna.wait(1);
      }
      // The damage stays 3 for both; only the unknown type is replaced.
      SAME(state->damage, "magic3 arrow3 ");
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
