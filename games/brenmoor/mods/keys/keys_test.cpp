/*
 * Follows one stack of skeleton keys from the first cut to the last, then looks at the secrets and
 * at the use of a finished key. The stack of three is spent step by step, so each use must find
 * the state the one before it left.
 */
#include "testing/meadow.h"

namespace brenmoor::keys {
namespace {

const Test cutting{
    "skeleton keys become keys of one lock, wherever there is room for them", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      // Bare ground has no lock, so the stack must still hold three.
      anna.go(Vec(at) + Vec{0, 0, -2}).holds("keys:skeleton_key 3").aim(at.below()).use();
      SAME(anna.player().wielded().count, 3);
      anna.holds("doors:trapdoor_steel").aim(at.below(), {0, 1, 0}).place();
      CHECK(contains(anna.holds("keys:skeleton_key 3").aim(at).line("use"), "you get Key"));
      Inventory& inventory = anna.player().inventory();
      const ItemStack first = inventory.get("main", 2);
      SAME(anna.player().wielded().to_text() + first.name.str(), "keys:skeleton_key 2keys:key");
      SAME(first.meta().text("secret").size(), 16u);
      // Fills every slot but the one in the hand, so the next key has nowhere to go and drops to
      // the ground.
      for (int slot = 2; slot <= inventory.size("main"); ++slot) inventory.set("main", slot, "default:stone 99");
      anna.use();
      SAME(meadow.lying("keys:key"), 1);
      // One skeleton key is left, and turns into the key in the hand. Its secret must equal that
      // of the first, as both come from the same lock.
      anna.use();
      SAME(anna.player().wielded().meta().text("secret"), first.meta().text("secret"));

      const std::string secret = first.meta().text("secret");
      const Pos other = at + Pos{1, 0, 0};
      set_node(other, {"doors:trapdoor_steel"});
      meta(other).set("owner", "anna");
      for (const Pos lock : {at, other}) {
        meta(lock).set("key_lock_secret", "");
        // The seed is the same before each cut. Secrets that still differ show that they do not
        // come from the seeded generator.
        seed_random(1);
        anna.holds("keys:skeleton_key").aim(lock).use();
        CHECK(anna.player().wielded().meta().text("secret") != secret);
      }
      CHECK(meta(at).text("key_lock_secret") != meta(other).text("key_lock_secret"));

      anna.aim(at).holds(first);
      // Puts the first secret back, since the loop has given this lock another and the first key
      // would no longer fit.
      meta(at).set("key_lock_secret", secret);
      anna.keys({Key::sneak}).place();  // past the door's own handler, by the key's
      SAME(node_name(at), "doors:trapdoor_steel_open");
      add_item(Vec(at) - Vec{0, 0, 1}, first);
      CHECK(contains(anna.holds({}).line("aim trapdoor"), "aims at Steel Trapdoor"));  // not at the nearer key to it
    }};

}  // namespace
}  // namespace brenmoor::keys
