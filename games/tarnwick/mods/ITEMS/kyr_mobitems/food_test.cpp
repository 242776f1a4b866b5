/*
 * Lets a player at hunger 10 eat a spider eye and then drink milk in a running game. It checks
 * that poison comes and goes, and that the wielded stack ends as an empty bucket.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_potions/kyr_potions.h"

namespace tarnwick::kyr_mobitems {
namespace {

const Test foods{
    "a spider eye poisons, and milk ends all effects and leaves its bucket", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const auto eat = [&](const ItemStack& food) {
        // The place key stays down during the wait because eating is delayed; releasing it
        // afterwards makes the next food a new press.
        anna.holds(food).aim_at_nothing().keys({Key::place}).place();
        anna.wait(2);
        anna.keys({}).wait(1);
      };
      kyr_hunger::set_hunger(anna.player(), 10);
      eat("kyr_mobitems:spider_eye 2");
      CHECK(kyr_potions::has_effect(anna.player(), "poison"));
      eat("kyr_mobitems:milk_bucket");
      CHECK(!kyr_potions::has_effect(anna.player(), "poison"));
      SAME(anna.player().wielded().to_text(), "kyr_buckets:bucket_empty");
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobitems
