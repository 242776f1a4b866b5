/*
 * Puts two discs into two stacked jukeboxes and follows the text on the player's screen and the
 * place where each disc ends up. The steps build on each other, since the second disc goes in
 * while the first message may still be up.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_jukebox {
namespace {

const Test music{
    "a disc plays for whoever puts it in, under its old name too, and comes out again", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      set_node(at, {"kyr_jukebox:jukebox"});
      const auto message = [&] {
        for (const auto& [_, element] : hud_of(anna.player()))
          if (element.name == "Now playing") return plain_text(element.content);
        return std::string();
      };
      anna.go(Vec(at) + Vec{0, 0, -2}).holds("kyr_jukebox:record_4").aim(at).place();
      CHECK(anna.player().wielded().empty());
      CHECK(message().starts_with("Now playing: "));
      // The disc went in as record_4 and lies in the box under its present name.
      SAME(inventory(at).get("main", 1).to_text(), "kyr_jukebox:record_far");
      const std::string first = message();
      meadow.wait(3);
      set_node(at.above(), {"kyr_jukebox:jukebox"});
      anna.holds("kyr_jukebox:record_mall").aim(at.above()).place();
      meadow.wait(3);
      CHECK(message() != first && !message().empty());
      meadow.wait(3);
      // The message was still up 3 seconds after the second disc went in and is gone after 6.
      SAME(message(), "");
      remove_node(at.above());
      // A stick is no disc, so using it on the full box only throws the disc out.
      anna.holds("kyr_core:stick").aim(at).place();
      SAME(meadow.lying("kyr_jukebox:record_far"), 1);
      CHECK(inventory(at).empty("main"));
    }};

}  // namespace
}  // namespace tarnwick::kyr_jukebox
