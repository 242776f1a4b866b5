/*
 * Checks the bars by reading them back from the player's HUD as one line of text. The first test
 * adds dynamic bars through update_boss and sees them vanish a step later; the second follows
 * static bars through changes, removal, timeout and leaving.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_bossbars/kyr_bossbars.h"

namespace tarnwick::kyr_bossbars {
namespace {

// "Raid 67%, " for each bar from the top.
std::string shown(Player player) {
  // Sorted by offset, a row's text at 0 comes before its picture at 25, and the next row begins at
  // 40.
  std::map<double, std::string> rows;
  for (const auto& [_, e] : hud_of(player))
    if (e.align_y == 1 && e.x == 0.5 && e.y == 0)
      rows[e.offset_y] = e.kind == HudElement::text ? e.content + " " : e.name + ", ";
  std::string text;
  for (const auto& [_, row] : rows) text += row;
  return text;
}

const Test dynamic{
    "dynamic bars last one step; equal ones are counted, and the nearest boss stands highest", [] {
      Game game("tarnwick", [] { register_entity(":try:boss", {.properties = {.hp_max = 3}}); });
      Hand anna(game, "anna");
      anna.go({0, 9, 0});
      const auto boss = [](Vec pos, int health) {
        Object object = add_entity(pos, "try:boss");
        object.set_health(health);
        update_boss(object, "Boss", "red");
      };
      force_node({0, 9, 81});
      boss({0, 9, 20}, 3);
      boss({0, 9, 10}, 3);
      boss({0, 9, 5}, 2);
      // Beyond the 80 nodes of sight, so it adds no bar.
      boss({0, 9, 81}, 1);
      anna.wait(0.1);
      SAME(shown(anna.player()), "Boss 66%, Boss x2 100%, ");
      anna.wait(0.1);
      SAME(shown(anna.player()), "");
      Object weak = add_entity({0, 9, 5}, "try:boss");
      weak.change_properties([](Properties& p) { p.hp_max = 0; });
      weak.set_health(0);
      update_boss(weak, "Shadow", "red");
      anna.wait(0.1);
      SAME(shown(anna.player()), "Shadow 0%, ");
    }};

const Test static_{
    "static bars last until they are removed or their time is over; four of them have room", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Player player = anna.player();
      std::vector<int> ids;
      for (int i = 1; i <= 5; ++i)
        ids.push_back(add_bar(player, {.color = "blue", .text = std::to_string(i), .percentage = 50}, false, i));
      // Priority 0 puts it on top, which leaves three of the four rows for the numbered bars.
      add_bar(player, {.color = "white", .text = "short", .timeout = 0.5}, false, 0);
      anna.wait(0.1);
      SAME(shown(player), "short 0%, 1 50%, 2 50%, 3 50%, ");
      update_bar(ids[1], {.text = "two", .percentage = 66.7}, 9);
      // Bar 1 still appears in the next check, because a removed bar is dropped after the drawing.
      remove_bar(ids[0]);
      anna.wait(0.1);
      SAME(shown(player), "short 0%, 1 50%, 3 50%, 4 50%, ");
      // By now more than 0.5 seconds have passed, so "short" is gone, and "two" stands last with
      // priority 9.
      anna.wait(0.6);
      SAME(shown(player), "3 50%, 4 50%, 5 50%, two 66%, ");
      anna.leave();
      anna.join("anna");
      anna.wait(0.1);
      SAME(shown(anna.player()), "");
      // Leaving has removed this bar, so the call must find nothing and do no harm.
      update_bar(ids[2], {.text = "gone"});
    }};

}  // namespace
}  // namespace tarnwick::kyr_bossbars
