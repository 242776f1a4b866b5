/*
 * Types chat commands as a player would and compares both the answers and the state of the game
 * afterwards. The first test sets a node in land that hasn't been generated and looks again later.
 * The second runs a table of good and bad lines in one game, so later rows see what earlier ones
 * did. The third follows the fly privilege through joining, a change by somebody else and joining
 * again.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "tarnwick.h"

namespace tarnwick::kyr_commands {
namespace {

const Test new_land{
    "what the command sets where nobody has been stays, also when an igloo comes there with the land", [] {
      Game game({.game = "tarnwick", .seed = 72019, .settings = {{"active_block_range", "1"}}});
      Hand anna(game, "anna");
      set_privileges("anna", {"interact", "give", "server"});
      SAME(plain_text(anna.say("/setblock 917,8,765 kyr_core:goldblock")), "kyr_core:goldblock spawned.");
      // Leaves time for anything that would still overwrite the node, before it is read again.
      anna.wait(2);
      SAME(force_node({917, 8, 765}).name, "kyr_core:goldblock");
    }};

const Test commands{
    "commands do what they say, and refuse the rest without changing anything", [] {
      // The leading colon lets a name be registered that doesn't begin with the current mod's
      // name; it isn't part of the name, so the rows say "try:node".
      Game game("tarnwick", [] { register_node(":try:node", {}), register_craftitem(":try:stick", {}); });
      Hand anna(game, "anna");
      force_node({10, 12, -5});
      set_privileges("anna", {"interact", "give", "server"});
      struct Row {
        const char *line, *answer;
      };
      // The order of the last rows matters: the mode is asked for while it is still survival, then
      // changed. The checks after the loop rely on creative mode being on.
      for (const Row& row :
          {Row{"/setblock 10,12,-5 try:node", "try:node spawned."},
              Row{"/setblock 10 12 -5 try:node 4", "try:node 4 spawned."},
              Row{"/setblock 500,64,500 try:node", "try:node spawned."},
              Row{"/setblock 10 try:node", "Invalid parameters (see /help setblock)"},
              Row{"/setblock 10,12 try:node", "Invalid parameters (see /help setblock)"},
              Row{"/setblock 1,1,1 try:stick", "Invalid node"},
              Row{"/setblock 99999,1,1 try:node", "Invalid parameters (see /help setblock)"},
              Row{"/playsound", "Sound name is invalid!"}, Row{"/playsound x nobody", "Target is invalid!"},
              Row{"/summon", "Invalid usage, see /help summon."}, Row{"/kill bert", "Player bert does not exist."},
              Row{"/gamemode Creative", "Gamemode Creative does not exist."},
              Row{"/gamemode", "Gamemode for player anna: survival"},
              Row{"/gamemode creative", "Gamemode for player anna: creative"}})
        SAME(plain_text(anna.say(row.line)), row.answer);
      // Set by the first two rows; none of the refused lines may have changed it.
      SAME(node_name({10, 12, -5}), "try:node");
      CHECK(is_creative("anna") && !is_creative("") && !is_creative("bert"));
      // Creative mode also shows in the item that serves as her hand.
      CHECK(contains(anna.player().inventory().get("hand", 1).name.text(), "_crea"));
      CHECK(!find_command("shutdown") && find_command("stop") && find_command("tp") && !find_command("spawnentity"));
      // Without a name the command is aimed at anna herself.
      anna.say("/kill");
      SAME(anna.player().health(), 0);
    }};

const Test flying{
    "flying follows the mode until somebody grants or revokes it", [] {
      Game game(GameOptions{
          .game = "tarnwick",
          .server = true,
          .settings = {{"mg_name", "flat"}, {"creative_mode", "true"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      const auto may_fly = [] { return stored_account("anna")->privileges.contains("fly"); };
      // Nobody granted this: joining in creative mode did.
      CHECK(may_fly());
      // Leaves out "fly" in the name of somebody else, which counts as a decision. Joining again
      // must not bring the privilege back, though the mode is still creative.
      set_privileges("anna", {"interact"}, "boss");
      anna.leave();
      anna.join("anna");
      CHECK(!may_fly());
    }};

}  // namespace
}  // namespace tarnwick::kyr_commands
