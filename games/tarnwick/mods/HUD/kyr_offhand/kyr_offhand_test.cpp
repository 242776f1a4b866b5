/*
 * Checks that stone is refused and a shield accepted, then follows the shield's picture and wear
 * bar beside the hotbar. As update runs on steps, the test waits briefly after each change before
 * it looks at the elements.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_offhand/kyr_offhand.h"

namespace tarnwick::kyr_offhand {
namespace {

// Picks the off-hand's elements by their place, left of -290 from the middle. Cutting the
// picture's name at "^" drops colors and sizes, so the two wear bars differ only in their scale.
std::string shown(Player player) {
  std::string text;
  for (const auto& [_, e] : hud_of(player))
    if (e.offset_x < -290 && e.x == 0.5) text += cat(e.content.substr(0, e.content.find('^')), " ", e.scale_x, ", ");
  return text;
}

const Test slot{
    "only what belongs there goes into the off-hand; the screen shows it and its wear", [] {
      Game game("tarnwick", [] {
        // The leading colon isn't part of the name: below, the item is "try:shield".
        register_tool(
            ":try:shield", {.description = "Shield", .groups = {{"offhand_item", 1}}, .inventory_image = "shield.png"});
      });
      Hand anna(game, "anna");
      Player player = anna.player();
      anna.give("kyr_core:stone");
      anna.give("try:shield");
      CHECK(refuses([&] { anna.move("main", 1, "offhand", 1); }));  // stone is no shield
      CHECK(contains(anna.form(), "slot_shield.png"));
      anna.move("main", 2, "offhand", 1);
      SAME(get_offhand(player).name, "try:shield");
      CHECK(!contains(anna.form(), "slot_shield.png"));
      anna.wait(0.1);
      SAME(shown(player), "kyr_offhand_slot.png 0.46875, shield.png 0.375, ");

      // All elements but the two of the off-hand, slot and item, to tell later whether anything
      // was left behind.
      const std::size_t others = hud_of(player).size() - 2;
      // A fifth of the full wear leaves four fifths of the bar: 32 of 40.
      player.inventory().set("offhand", 1, ItemStack("try:shield", 1, 65535 / 5));
      anna.wait(0.1);
      SAME(shown(player), "kyr_offhand_slot.png 0.46875, shield.png 0.375, kyr_wear_bar.png 40, kyr_wear_bar.png 32, ");
      player.inventory().set("offhand", 1, "try:shield");
      anna.wait(0.1);
      // A fresh shield has to take both parts of the bar away, so only slot and item are left.
      SAME(hud_of(player).size(), others + 2);
      anna.move("offhand", 1, "main", 2);
      anna.wait(0.1);
      SAME(hud_of(player).size(), others);
    }};

}  // namespace
}  // namespace tarnwick::kyr_offhand
