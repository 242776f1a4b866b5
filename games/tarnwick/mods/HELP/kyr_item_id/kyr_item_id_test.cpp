/*
 * Checks the short names by starting a game with a few made-up items and resolving aliases against
 * it. The debug setting is on, so that the tooltip line can be checked as well.
 */
#include "kyr_item_id/kyr_item_id.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"

namespace tarnwick::kyr_item_id {
namespace {

void define() {
  register_craftitem(":own:thing", {.description = "Thing"});
  register_craftitem(":other:gadget", {.description = "Gadget"});
  // Without a description tt skips this item, so it must end up with no alias.
  register_craftitem(":other:nameless", {});
  set_mod_namespace("own");
  set_mod_namespace("other", "word");
}

const Test ids{
    "items are known by short names in two namespaces", [] {
      Game game({
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"kyr_item_id_debug", "true"}},
          .define = define,
      });
      constexpr struct {
        // Where both names are equal, no alias is expected and resolve gives the name back
        // unchanged.
        const char *alias, *item;
      } known[] = {{"dunvale:stone", "kyr_core:stone"}, {"ostrevan:stone", "kyr_core:stone"},
          {"dunvale:black_wool", "kyr_wool:black"}, {"dunvale:cobble_wall", "kyr_walls:cobble"},
          {"ostrevan:thing", "ostrevan:thing"}, {"own:thing", "own:thing"}, {"word:gadget", "other:gadget"},
          {"ostrevan:gadget", "other:gadget"}, {"dunvale:gadget", "dunvale:gadget"},
          {"word:nameless", "word:nameless"}};
      for (const auto& [alias, item] : known) SAME(resolve(alias), item);
      // The line shows the name in the chosen namespace, "word", not the registered one.
      SAME(item_def("other:gadget").description, cat("Gadget\n", colored("#555555", "word:gadget")));
    }};

}  // namespace
}  // namespace tarnwick::kyr_item_id
