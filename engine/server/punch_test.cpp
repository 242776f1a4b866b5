/*
 * Blows of a known sword are dealt to entities and players, and health, push, wear and the calls
 * of the rules are compared. Each test builds its own Ring: a small world with the definitions
 * from define(), and two players, of whom ann holds the sword. The blows go straight to
 * Object::punch with a copy of the sword's abilities, while the wear lands on the stack in ann's
 * hand.
 */
#include "engine/base/settings.h"
#include "engine/objects/body.h"
#include "engine/server/server.h"
#include "engine/testing/small_world.h"

namespace engine {
namespace {

void define() {
  // Against the ghoul a full blow does 6 * 50% + 2 * 200% = 7.
  const ToolCaps sword{.interval = 2, .damage = {{"fleshy", 6}, {"holy", 2}}, .punch_uses = 3};
  register_tool("a:sword", {.tool = keep(ToolCaps(sword))});
  register_entity("a:ghoul", {.armor = {{"fleshy", 50}, {"holy", 200}}});
  register_entity("a:ghost", {.on_punch = [](Object self) {
    self.set_velocity({0, 1, 0});
    return true;
  }});
}

struct Ring {
  // Comes first, because the players and the sword below need a world; it is also destroyed last,
  // after the destructor has removed the players.
  SmallWorld world{define};
  Player ann = add_player("ann", ""), bob = add_player("bob", "");
  const ToolCaps sword = item_def("a:sword").tool ? *item_def("a:sword").tool : ToolCaps{};
  Ring() { ann.set_wielded("a:sword"); }
  ~Ring() {
    remove_player(ann);
    remove_player(bob);
  }
};

const Test entities{
    "a blow hurts an entity by its armour and wears the tool, unless the entity deals with it", [] {
      Ring ring;
      Object ghoul = add_entity({0, 0, 0}, "a:ghoul"), ghost = add_entity({0, 0, 0}, "a:ghost");
      ghoul.punch(ring.ann, 1.0, ring.sword, {0, 0, 1});  // half of 3 + 4
      SAME(ghoul.health(), 6);
      ghost.punch(ring.ann, {}, ring.sword, {0, 0, 1});
      SAME(values(ghost.health(), ghost.velocity()), "10 (0,1,0)");
      ghoul.set_armor({{"fleshy", 100}, {"immortal", 1}});
      ghoul.punch(ring.ann, {}, ring.sword, {0, 0, 1});
      SAME(ghoul.health(), 6);
      // A third of the full wear of 65535. Only the first blow counted: the ghost dealt with its
      // own, and the ghoul was immortal at the third.
      SAME(ring.ann.wielded().wear, 21845);
      ghoul.set_armor({{"fleshy", 100}});
      ghoul.punch(ring.ann, {}, ring.sword, {0, 0, 1});
      CHECK(!ghoul && !ring.ann.wielded().empty());
      ring.bob.punch(ring.ann, {}, ring.sword, {0, 0, 1});
      CHECK(ring.ann.wielded().empty());
    }};

const Test people{
    "rules say what a blow does to a player, who is pushed by the damage", [] {
      Ring ring;
      Player ann = ring.ann, bob = ring.bob;
      bob.punch(ann, {}, ring.sword, {0, 0, 1});
      SAME(values(bob.health(), bob.velocity()), "14 (0,0,6)");
      // Static, so that the rules can count without capturing anything.
      static int asked;
      asked = 0;
      on_punch_player.add([](Player, Object, std::optional<double>, const ToolCaps&, Vec, double) {
        ++asked;
        return std::optional(5.0);
      });
      on_punch_player.add([](Player, Object, std::optional<double>, const ToolCaps&, Vec, double damage) {
        ++asked;
        // Answers only because it is told 6, and not the 5 of the rule before.
        return damage == 6 ? std::optional(0.5) : std::nullopt;
      });
      on_punch_player.add([](Player) {
        ++asked;
        return std::optional<double>();
      });
      bob.punch(ann, {}, ring.sword, {0, 0, 1});
      // The push of 0.5 is below 1, so the velocity stays as it was.
      SAME(values(bob.health(), bob.velocity(), asked), "13 (0,0,6) 3");
      bob.set_armor({{"immortal", 1}});
      bob.punch(ann, {}, ring.sword, {0, 0, 1});
      settings().set("enable_pvp", false);
      bob.set_armor({{"fleshy", 100}});
      bob.punch(ann, {}, ring.sword, {0, 0, 1});
      // The immortal bob's rules were asked, 3 + 3 = 6; with fights between players off, nobody
      // was asked.
      SAME(cat(bob.health(), " ", asked), "13 6");
      settings().remove("enable_pvp");
    }};

}  // namespace
}  // namespace engine
