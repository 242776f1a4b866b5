/*
 * Plays through what crystals do in a running game: standing on obsidian, setting each other off,
 * respecting protection, and calling the portal and the dragon back. Most steps go through a
 * player's hand, but one test spawns its four crystals directly. Crystals are counted over all
 * entities in the world, so each test starts a game of its own. The last two tests place their
 * rings around the exit portal, 3 nodes from its middle, and differ in whether the settings allow
 * a dragon.
 */
#include "testing/meadow.h"
#include "kyr_end/kyr_end.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_portals/kyr_portals.h"

namespace tarnwick::kyr_end {
namespace {

std::vector<Object> crystals() {
  std::vector<Object> all = all_entities();
  std::erase_if(all, [](Object object) { return !object.is("kyr_end:crystal"); });
  return all;
}

const Test chain{
    "crystals stand on obsidian, and one that is hit sets off the next", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos ground = meadow.at.below();
      anna.go(Vec(meadow.at) + Vec{0, 0, -2}).holds("kyr_end:crystal 5").aim(ground, {0, 1, 0}).place();
      // The ground here is not obsidian yet, so nothing is placed and none of the five is used up.
      SAME(anna.player().wielded().count, 5);
      for (const Pos side : {Pos{0, 0, 0}, Pos{2, 0, 0}}) set_node(ground + side, {"kyr_core:obsidian"});
      anna.aim(ground, {0, 1, 0}).place();
      anna.aim(ground + Pos{2, 0, 0}, {0, 1, 0}).place();
      SAME(anna.player().wielded().count, 3);
      SAME(crystals().size(), 2);
      // Two rows of three along both sides of the pair, within reach of the blasts. Each block
      // must end up as a dropped item, so the explosions may not destroy what they break.
      const std::vector<Pos> gold{{0, 0, 1}, {1, 0, 1}, {2, 0, 1}, {0, 0, -1}, {1, 0, -1}, {2, 0, -1}};
      for (const Pos aside : gold) set_node(meadow.at + aside, {"kyr_core:goldblock"});
      anna.heard();
      anna.aim(crystals()[0]).hit();
      meadow.wait(1);
      CHECK(crystals().empty());
      // Just one crystal was hit, so the second bang must come from the first one's blast.
      SAME(std::ranges::count_if(anna.heard(), [](const std::string& sound) { return contains(sound, "tnt_explode"); }),
          2);
      SAME(meadow.lying("kyr_core:goldblock"), gold.size());
    }};

const Test last_shot{
    "a crystal whose blast kills who hit it is gone when they come back", [] {
      // With a small active range, the place of the blast goes to sleep once the player respawns
      // far away.
      Game game(
          {.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"active_block_range", "2"}}, .pass_errors_on = true});
      Hand anna(game, "anna");
      const Vec there{300, 8.5, 3};
      anna.go(there);
      set_node({300, 8, 5}, {"kyr_core:obsidian"});
      anna.holds("kyr_end:crystal").aim(Pos{300, 8, 5}, {0, 1, 0}).place();
      anna.holds("kyr_bows:bow").give("kyr_bows:arrow");
      anna.aim(crystals().at(0)).place(1);
      // Gives the arrow and the blast up to two seconds, and stops at the player's death.
      for (int step = 0; step < 20 && anna.player().health() > 0; ++step) anna.wait(0.1);
      anna.press("respawn");
      anna.wait(5);
      // Makes sure that the player really was away; otherwise coming back would prove nothing.
      CHECK(distance(anna.player().pos(), there) > 200);
      anna.go(there).wait(2);
      CHECK(crystals().empty());
    }};

const Test protects{
    "nobody sets a crystal where they may not build", [] {
      kyr_core::Meadow meadow;
      const Pos ground = meadow.at.below();
      set_node(ground, {"kyr_core:obsidian"});
      // Every place now counts as protected from everybody, so the refusal can't depend on who
      // asks.
      is_protected.replace([](Pos, const std::string&) { return true; });
      meadow.anna.go(Vec(meadow.at) + Vec{0, 0, -2}).holds("kyr_end:crystal 5").aim(ground, {0, 1, 0}).place();
      CHECK(crystals().empty() && meadow.anna.player().wielded().count == 5);
    }};

const Test way{
    "four crystals around the way out of the End call its portal anew; gateways lead to the outer islands and back",
    [] {
      Game game({
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"chunksize", "2"}, {"active_block_range", "1"},
              {"only_peaceful_mobs", "true"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      // The ring is measured from one above the stored portal position, the same middle that the
      // crystals work out for themselves.
      const Pos middle = kyr_vars::vars().mg_end_exit_portal_pos.above();
      anna.go(Vec(middle) + Vec{8, 6, 0});
      game.run(3, 0.5);
      const auto portals = [&] {
        return count_nodes(middle - Pos{8, 8, 8}, middle + Pos{8, 8, 8}, {"kyr_portals:portal_end"});
      };
      const int open = portals();
      CHECK(open > 8);
      // Takes one node out of the open portal. The count can only come back to its old value if
      // the portal is placed again.
      swap_node(middle + Pos{1, 0, 1}, {"air"});
      // Stands right where a crystal goes off. Its diamond must not vanish: it may lie around as
      // an item or still be in the barrel.
      const Pos barrel = middle + Pos{3, 1, 1};
      set_node(barrel, {"kyr_barrels:barrel_closed"});
      inventory(barrel).set("main", 1, "kyr_core:diamond");
      for (const Pos side : {Pos{3, 0, 0}, Pos{-3, 0, 0}, Pos{0, 0, 3}, Pos{0, 0, -3}}) spawn_crystal(middle + side);
      game.run(3, 0.5);
      CHECK(crystals().empty());
      SAME(portals(), open);
      const auto is_diamond = [](Object object) {
        const std::string* item = object[item_entity::itemstring];
        return item && *item == "kyr_core:diamond";
      };
      CHECK(std::ranges::any_of(all_entities(), is_diamond) || !inventory(barrel).empty("main"));

      kyr_portals::spawn_gateway_portal();
      const Pos gateway{96, -26925, 0};
      // Waits up to 10 seconds for the gateway to appear, and the loop further down gives the
      // journey up to 30.
      for (int i = 0; i < 20 && node_name(gateway) != "kyr_portals:portal_gateway"; ++i) game.run(0.5, 0.1);
      anna.go(Vec(gateway) + Vec{0, -0.5, 0.8});
      const Vec start = anna.player().pos();
      for (int i = 0; i < 60 && distance(anna.player().pos(), start) < 100; ++i) game.run(0.5, 0.1);
      CHECK(distance(anna.player().pos(), start) > 600);
      const std::string& there = meta(gateway).text("kyr_portals:gateway_destination");
      const auto far = read_pos(there);
      CHECK(far && std::hypot(far->x, far->z) >= 767);
      // The gateway on the far side must lead back to the first one.
      SAME(meta(node_at(*far)).text("kyr_portals:gateway_destination"), cat(gateway));
      // Back to the island, not onto the gateway high above it.
      anna.go(*far + Vec{0, -0.5, 0.8});
      for (int i = 0; i < 60 && distance(anna.player().pos(), Vec(gateway)) > 200; ++i) game.run(0.5, 0.1);
      CHECK(anna.player().pos().y < gateway.y - 40);
    }};

const Test again{
    "who has slain the dragon calls another one with four crystals", [] {
      Game game({
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"chunksize", "2"}, {"active_block_range", "2"},
              {"enable_damage", "false"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      const Pos middle = kyr_vars::vars().mg_end_exit_portal_pos.above();
      const auto dragons = [] {
        std::vector<Object> all = all_entities();
        std::erase_if(all, [](Object object) { return !object.is("mobs_yrm:enderdragon"); });
        return all;
      };
      anna.go(Vec(middle) + Vec{8, 6, 0});
      game.run(3);
      SAME(dragons().size(), 1);
      kyr_mobs::mob_of(dragons()[0])->damage_mob("generic", 1000);
      game.run(5);
      CHECK(dragons().empty());
      anna.slot(1).holds("kyr_end:crystal 4");
      for (const Pos side : {Pos{3, 0, 0}, Pos{-3, 0, 0}, Pos{0, 0, 3}, Pos{0, 0, -3}}) {
        // Checked before each of the four, so that three crystals are shown not to be enough.
        CHECK(dragons().empty());
        anna.go(Vec(middle + side) + Vec{0, 1.5, 0}).aim(middle + side, {0, 1, 0}).place();
      }
      game.run(3);
      SAME(dragons().size(), 1);
      // Given here because only_peaceful_mobs is not set and the player stands within 64 nodes of
      // the last crystal.
      CHECK(has_achievement("anna", "kyr:theEndAgain"));
    }};

}  // namespace
}  // namespace tarnwick::kyr_end
