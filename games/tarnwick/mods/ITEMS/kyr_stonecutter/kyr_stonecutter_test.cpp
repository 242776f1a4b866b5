/*
 * Plays the stonecutter through a player's hand and checks its recipes. The first two tests place
 * the block, which opens the form, then lay stone into the input, press a cut and take the output,
 * once by slots and once by typed lines. The last one registers its own nodes and recipes while
 * the game loads and looks only at the counts that follow from them.
 */
#include "testing/meadow.h"
#include "kyr_stonecutter/kyr_stonecutter.h"

namespace tarnwick::kyr_stonecutter {
namespace {

const Test cutting{
    "blocks are cut at their ratio, one or a stack at a time, and go back to their owner", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      set_node(meadow.at, {"kyr_stonecutter:stonecutter"});
      anna.holds("kyr_core:stone 10").aim(meadow.at).place();
      SAME(anna.form_name(), "kyr_stonecutter:stonecutter");
      anna.move("main", anna.player().wield_slot(), "stonecutter_input", 1);
      // Input and output as one text; an empty slot leaves its side blank, so two empty ones read
      // as a lone comma.
      const auto slots = [&] {
        return cat(anna.stacks("stonecutter_input")[0].to_text(), ", ", anna.stacks("stonecutter_output")[0].to_text());
      };
      anna.press("kyr_stairs__slab_stone_rough", "2");
      SAME(slots(), "kyr_core:stone 10, kyr_stairs:slab_stone_rough 2");
      // The first press sets the size to 1 and the second to 64, which offers all 10 stone as 20
      // slabs.
      anna.press("__switch_stack");
      anna.press("__switch_stack");
      SAME(slots(), "kyr_core:stone 10, kyr_stairs:slab_stone_rough 20");
      // 3 slabs would be one and a half cuts, while the 6 below cost 3 stone.
      CHECK(refuses([&] { anna.move("stonecutter_output", 1, "main", 9, 3); }));
      SAME(anna.move("stonecutter_output", 1, "main", 9, 6), 6);
      SAME(slots(), "kyr_core:stone 7, kyr_stairs:slab_stone_rough 14");
      // Leaves room for 4 of the 14 slabs here, so the other 10 have to find another place.
      anna.player().inventory().set("main", 9, "kyr_stairs:slab_stone_rough 60");
      SAME(anna.move("stonecutter_output", 1), 14);  // of which the pockets have room for 4 in one place
      SAME(slots(), ", ");
      anna.holds("kyr_core:stone 7").move("main", anna.player().wield_slot(), "stonecutter_input", 1);
      // Closing must bring the 7 stone back to the main list without cutting them.
      anna.close();
      SAME(slots(), ", ");
      CHECK(anna.player().inventory().contains("main", "kyr_core:stone 7"));
    }};

const Test typed{
    "a cut is pressed by its name without its number, and one more of it is no lack of room", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      set_node(meadow.at, {"kyr_stonecutter:stonecutter"});
      anna.holds("kyr_core:stone 3").aim(meadow.at).place();
      anna.line("move stone input");
      anna.line("press \"stone bricks\"");
      SAME(anna.line("move output"), "Stone Bricks: main");
    }};

const Test chains{
    "what comes of a cut can be cut on at once", [] {
      Game game("tarnwick", [] {
        // The leading colon lets a name be registered under a prefix other than that of the mod
        // being loaded.
        for (const char* name : {":try:a", ":try:b", ":try:c", ":try:d"}) register_node(name, {});
        // The middle link comes first, so that the next call has to extend it forwards and the
        // last one backwards.
        register_recipe("try:b", "try:c", 2);
        register_recipe("try:a", "try:b", 3);
        register_recipe("try:c", "try:d");
      });
      SAME(cat(recipe("try:a", "try:c"), " ", recipe("try:a", "try:d"), " ", recipe("try:b", "try:d"), " ",
               recipe("try:d", "try:a")),
          "6 6 2 0");
      SAME(recipe("kyr_core:stone", "kyr_stairs:slab_stonebrick"), 2);
    }};

}  // namespace
}  // namespace tarnwick::kyr_stonecutter
