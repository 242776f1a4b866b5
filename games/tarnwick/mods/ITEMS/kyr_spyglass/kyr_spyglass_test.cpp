/*
 * Holds and releases the place and zoom keys with a spyglass in hand and compares what the player
 * sees after each change: the scope picture, the field of view and the flag for the wielded item.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"

namespace tarnwick::kyr_spyglass {
namespace {

const Test zoom{
    "a spyglass zooms as long as one of its keys is held", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Player player = anna.player();
      const auto sees = [&](std::initializer_list<Key> keys) {
        anna.keys(keys).wait(0.2);
        const auto is_scope = [](const auto& element) { return element.second.content == "kyr_spyglass_scope.png"; };
        const bool scope = std::ranges::any_of(hud_of(player), is_scope);
        return cat(scope, " ", player.fov().value, " ", hud_flags(player).wielditem);
      };
      anna.holds("kyr_spyglass:spyglass").turn(0, -60);
      const std::string usual = sees({});
      SAME(sees({Key::place}), "true 8 false");
      SAME(sees({Key::place, Key::zoom}), "true 8 false");
      SAME(sees({Key::zoom}), "true 8 false");
      SAME(sees({}), usual);
      sees({Key::zoom});
      // The zoom key is still down here, so the view has to return to `usual` through the change
      // of slot alone.
      anna.slot(2);
      SAME(sees({Key::zoom}), usual);
    }};

}  // namespace
}  // namespace tarnwick::kyr_spyglass
