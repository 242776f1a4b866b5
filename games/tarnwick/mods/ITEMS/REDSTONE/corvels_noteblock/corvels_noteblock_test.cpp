/*
 * Uses a note block as a player and reads back the new note and what that player heard. Each row
 * sets a ground node and a starting note, places once and compares note, colour and sound. After
 * the rows the block is powered without being used, and then used with glass on top. The later
 * steps go on from the last row, with dirt below and note 24.
 */
#include "testing/circuit.h"

namespace tarnwick::corvel {
namespace {

const Test plays{
    "a note block plays the next note when it is used, on the instrument below, and only below air", [] {
      Circuit c;
      Hand anna(c.game, "anna");
      const Pos at = c.at, below = at.below();
      anna.go(Vec(at) + Vec{2, -0.5, 0});
      struct Row {
        Name below;
        int note;
        const char *sound, *color;
      };
      for (const Row& row : std::initializer_list<Row>{
               {"kyr_core:goldblock", 12, "corvels_noteblock_bell", "#7F007F"},
               {"kyr_core:stone", 24, "corvels_noteblock_bass_drum pitch 2", "#00E21C"},
               {"kyr_core:wood", 0, "corvels_noteblock_bass_guitar pitch 0.5", "#00FF00"},
               {"kyr_core:dirt", 7, "corvels_noteblock_g", "#DF1F00"},
               {"kyr_core:dirt", 24, "corvels_noteblock_b2 pitch 1.0594630943593", "#00E21C"},
           }) {
        set_node(below, {row.below});
        // The block starts one note early, modulo 25: 11 for an expected 12, and 24 for an
        // expected 0, which makes the use wrap round.
        set_node(at, {"corvels_noteblock:noteblock", (row.note + 24) % 25});
        // Empties what has been heard so far, so that the checks below see this use alone.
        anna.heard();
        anna.aim(at, {1, 0, 0}).place();
        SAME(int{get_node(at).byte}, row.note);
        const std::string heard = join(anna.heard(), "\n");
        CHECK(contains(heard, row.color));
        CHECK(contains(heard, row.sound));
      }
      c.put(at - Pos{1, 0, 0}, {"corvels_torch:redstoneblock"});
      anna.heard();
      c.wait();
      CHECK(contains(join(anna.heard(), "\n"), "corvels_noteblock_b2"));
      // With glass above, the use still moves the note on from 24 to 0, but no sound may follow.
      set_node(at.above(), {"kyr_core:glass"});
      anna.place();
      SAME(int{get_node(at).byte}, 0);
      CHECK(!contains(join(anna.heard(), "\n"), "corvels_noteblock_"));
    }};

}  // namespace
}  // namespace tarnwick::corvel
