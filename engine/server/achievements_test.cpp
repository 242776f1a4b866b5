/*
 * Plays a game that registers two achievements, one reached by crafting and one secret, with ann
 * and bob as its players. It follows the count through a restart, unlocks for somebody who has
 * left, and reads the forms that ann gets.
 */
#include "engine/module_api.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "engine/testing/test_folder.h"

namespace engine {
namespace {

std::string all_of(const std::string& player) {
  const std::set<std::string>& ids = achievements_of(player);
  return join({ids.begin(), ids.end()}, " ");
}

const Test reached{
    "achievements are reached once, by crafting too, and last", [] {
      const TestFolder folder;
      // Static, so that on_unlock can add to it without a capture; hence it has to be cleared,
      // too.
      static std::string said;
      said.clear();
      Game game({
          .game = "proving",
          .world = folder,
          .settings = {{"mg_name", "flat"}},
          .pass_errors_on = true,
          .define =
              [] {
                register_achievement("cheese", {.title = "Say Cheese", .craft = "chest:cheese", .craft_count = 3});
                // The comma and the brackets in the title mean something in a form's text, so
                // finding it whole below shows that it was escaped.
                register_achievement("moon",
                    {
                        .title = "The Moon, [at last]",
                        .description = "Go there.",
                        .secret = true,
                        .on_unlock = [](const std::string& player,
                                         const Achievement& a) { said += cat(player, " ", a.id, "; "); },
                    });
              },
      });
      Hand ann(game, "ann"), bob(game, "bob");
      const auto craft = [&] {
        ann.player().inventory().set("craft", 1, "chest:milk");
        ann.player().inventory().set("craft", 2, "ground:stick");
        ann.wait(0.1);
        ann.move("craftpreview", 1, "main", 1);
      };
      craft();
      SAME(all_of("ann"), "");
      // The count so far has to come back from the store: the two craftings that follow add to it
      // to make up the 3.
      ann.restart();
      ann.join("ann");
      craft();
      craft();
      SAME(all_of("ann"), "cheese");
      SAME(join(ann.told(), "|"), "ann has reached \"Say Cheese\".");

      // bob hasn't joined again since the restart, but his account is enough.
      unlock_achievement("bob", "moon");
      unlock_achievement("bob", "moon");  // who isn't there
      for (const char* nobody : {"", "carl"}) unlock_achievement(nobody, "moon");
      unlock_achievement("ann", "mars");
      SAME(said, "bob moon; ");

      show_achievements("ann", "ann");
      // Row 2 is the moon, registered second.
      ann.press("which", "2");
      CHECK(contains(draw_form(ann.player()), "A secret") && !contains(draw_form(ann.player()), "Moon"));
      // What counts is whether bob has it, whose list this is, so ann can read the secret here.
      show_achievements("bob", "ann", "moon");
      CHECK(contains(draw_form(ann.player()), "The Moon, [at last]") && contains(draw_form(ann.player()), "Go there."));
      ann.press("close");
      SAME(ann.form_name(), "");
    }};

}  // namespace
}  // namespace engine
