/*
 * Puts one thing after another in a player's hand and reads from the entity attached to them which
 * item it shows and how brightly. The view is also removed, to see it made again, and has to be
 * gone once the player has left.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_wieldview/kyr_wieldview.h"

namespace tarnwick::kyr_wieldview {
namespace {

const Test views{
    "others see what is held, but for what is shown in its own way", [] {
      Game game("tarnwick", [] { register_craftitem(":try:shield", {.fields = {_kyr_wieldview_item(Name())}}); });
      Hand anna(game, "anna");
      anna.go({0, 8.5, 0});
      const auto seen = [&]() -> std::string {
        // One step makes the view and a later one fills it, so a single step would be too short.
        anna.wait(0.2);
        for (const Object held : anna.player().children())
          if (const Properties& p = held.properties(); held.is("kyr_wieldview:wieldview"))
            return p.visible ? cat(p.item, " ", p.glow) : "nothing";
        return "no view";
      };
      anna.holds("kyr_nether:glowstone");
      SAME(seen(), "kyr_nether:glowstone 14");
      CHECK(contains(anna.line("objects"), "with Glowstone"));
      anna.holds("try:shield");
      SAME(seen(), "nothing");
      CHECK(!contains(anna.line("objects"), "with"));
      anna.holds("kyr_core:stick");
      SAME(seen(), "kyr_core:stick 0");
      anna.holds({});
      SAME(seen(), "nothing");
      // Leaves the map with a handle to something gone, as unloading would.
      for (Object held : anna.player().children()) held.remove();
      anna.holds("kyr_core:dirt");
      SAME(seen(), "kyr_core:dirt 0");
      anna.leave();
      game.step();
      SAME(objects_near({0, 8.5, 0}, 5).size(), 0);
    }};

}  // namespace
}  // namespace tarnwick::kyr_wieldview
