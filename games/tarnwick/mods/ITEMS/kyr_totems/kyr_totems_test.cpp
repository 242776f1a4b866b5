/*
 * Deals damage to a player with a totem in each hand and follows health, both stacks, the picture
 * on the screen and the achievement from hit to hit. The steps build on each other, so their order
 * matters.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_totems {
namespace {

const Test saves{
    "a totem in either hand saves from one deadly hit, but not from the void", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      Player player = anna.player();
      Inventory& own = player.inventory();
      anna.holds("kyr_totems:totem");
      own.set("offhand", 1, "kyr_totems:totem");
      const auto hit = [&](double damage, Name type = "magic") {
        kyr_util::deal_damage(player, damage, {.type = type});
        // Health, then what is left in the hand, then in the off-hand.
        return values(player.health(), player.wielded().count, own.get("offhand", 1).count);
      };
      SAME(hit(5), "15 1 1");
      const auto is_totem = [](const auto& element) { return element.second.content == "kyr_totems_totem.png"; };
      const auto pictures = [&] { return std::ranges::count_if(hud_of(player), is_totem); };
      SAME(hit(25), "1 0 1");
      SAME(pictures(), 1);
      // Health 1 and damage 1 is deadly again, so the off-hand pays now; the picture must not be
      // doubled.
      SAME(hit(1), "1 0 0");
      SAME(pictures(), 1);
      // Just longer than the three seconds that the picture stays.
      anna.wait(3.2);
      SAME(pictures(), 0);
      CHECK(has_achievement("anna", "kyr:postMortal"));
      anna.holds("kyr_totems:totem");
      SAME(hit(20, "out_of_world"), "0 0 0");
    }};

}  // namespace
}  // namespace tarnwick::kyr_totems
