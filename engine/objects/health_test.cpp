/*
 * Checks how a player's health changes when callbacks alter the loss, write into the reason or set
 * the health again from inside. Each test builds a Hospital with one player. The callbacks it adds
 * stay in force for its later calls.
 */
#include "engine/objects/body.h"
#include "engine/testing/small_world.h"

namespace engine {
namespace {

struct Hospital {
  SmallWorld world;
  Player ann = add_player("ann", "");
  ~Hospital() { remove_player(ann); }
};

inline constexpr Field<double> armour{"armour"};

const Test fractions{
    "any loss costs at least one, and rules and observers share one record and see the old health", [] {
      Hospital h;
      h.ann.set_health(19.5);
      SAME(h.ann.health(), 19);
      static std::string seen;
      // Going from 19 to 15 asks for -4, which becomes -0.8 here.
      on_health_change.modifiers.add([](Player, double change, HealthReason& reason) {
        reason.fields.set(armour, 5);
        return change * 0.2;
      });
      on_health_change.modifiers.add([](Player player, double change, HealthReason& reason) {
        return player.health() < 10 ? 0 : change;
      });
      on_health_change.observers.add([](Player player, double change, HealthReason& reason) {
        seen += values(player.health(), change, reason.type, reason.fields[armour].value_or(0)) + "; ";
      });
      HealthReason reason{.type = "fall"};
      h.ann.set_health(15, reason);
      h.ann.set_health(18.9);  // no change
      SAME(seen, "19 -0.8 fall 5; ");
      SAME(h.ann.health(), 18);
      // -30 becomes -6, which leaves 12. The second modifier would stop the loss if it saw a
      // health below 10.
      h.ann.set_health(-12);
      h.ann.set_health(NAN);  // the rules see all 30 that are lost
      SAME(h.ann.health(), 12);
    }};

const Test death{
    "who dies in a rule's hands dies once, and a lowered maximum cuts the health", [] {
      Hospital h;
      static int deaths, observed;
      deaths = observed = 0;
      on_health_change.observers.add([](Player player) {
        if (++observed == 1) player.set_health(0);
      });
      on_die.add([](Player player) { ++deaths, player.set_health(0); });
      h.ann.set_health(19);
      // The observer's own call is the second one observed and kills her. The outer call then
      // finds her at 0 and runs no second death.
      CHECK(h.ann.health() == 0 && deaths == 1 && observed == 2);
      h.ann.set_health(5);
      h.ann.change_properties([](Properties& p) { p.hp_max = 3; });
      // The third observed change is the rise to 5; the cut to the new maximum runs no observer.
      SAME(cat(h.ann.health(), " ", observed), "3 3");
      on_die.add([](Player player) { remove_player(player); });
      h.ann.set_health(0);
      CHECK(deaths == 2 && !h.ann);
    }};

}  // namespace
}  // namespace engine
