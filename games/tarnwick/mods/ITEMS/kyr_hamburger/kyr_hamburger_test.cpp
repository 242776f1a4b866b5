/*
 * Plays the luring through with a test player in a meadow: clicks go in by hand, and the results
 * are read from the villager's position or from the line that the click answers with. The first
 * test watches movement, the second the wording.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_hamburger {
namespace {

const Test lures{
    "a villager goes after a hamburger, and eats nothing that it is clicked with", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      anna.go(Vec(meadow.at) + Vec{-4, -0.5, 0})
          .holds("mobs_yrm:villager")
          .aim(meadow.at + Pos{-6, -1, 0}, {0, 1, 0})
          .place();
      std::vector<Object> villagers = all_entities();
      std::erase_if(villagers, [](Object object) { return !object.is("mobs_yrm:villager"); });
      SAME(villagers.size(), 1);
      const Object villager = villagers.at(0);
      // It sits down at one click, and gets up at the next.
      for (const Name offered : {"kyr_tools:sword_diamond", "kyr_tools:sword_diamond", "kyr_hamburger:hamburger"}) {
        // Both sword clicks set nofollow, so the single hamburger click that follows clears it and
        // the villager comes along.
        anna.go(villager.pos() + Vec{1.5, 0, 0}).holds(offered).aim(villager).place();
        SAME(anna.player().wielded().name, offered);
      }
      anna.go(Vec(meadow.at) + Vec{5, -0.5, 0});
      // Keeps the smallest distance seen, since the villager need not stand still once it has
      // arrived. It starts about eleven away.
      double nearest = 100;
      for (int i = 0; i < 100; ++i) {
        meadow.wait(0.2, 0.1);
        nearest = std::min(nearest, distance(villager.pos(), anna.player().pos()));
      }
      CHECK(nearest < 4);
    }};

const Test answers{
    "who clicks a villager with a hamburger reads whether it comes along, and one's own villager sits down, too", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      anna.go(Vec(meadow.at) + Vec{2, -0.5, 0});
      const auto click = [&anna] {
        anna.holds("kyr_hamburger:hamburger").wait(0.3);
        anna.line("aim villager");
        return anna.line("place");
      };
      // Added without a placer, unlike the villager below that comes from Anna's hand and reads as
      // tame.
      Object stranger = add_entity(Vec(meadow.at) - Vec{0, 0.5, 0}, "mobs_yrm:villager");
      for (const char* told : {"Villager: stays here", "Villager: follows the hamburger"}) SAME(click(), told);
      // Has to go first, or "aim villager" could pick either of the two.
      stranger.remove();
      anna.holds("mobs_yrm:villager").aim(meadow.at.below(), {0, 1, 0}).place();
      for (const char* told : {"Villager: tame, stays here", "Villager: tame, sits"}) SAME(click(), told);
    }};

}  // namespace
}  // namespace tarnwick::kyr_hamburger
