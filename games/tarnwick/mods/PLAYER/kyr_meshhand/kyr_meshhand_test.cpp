/*
 * Checks the hands through a running game with a simulated player, each test starting a game of
 * its own. The first changes the game mode and compares the hand's name, reach and digging; the
 * second fills in a small set of skins and compares the ids and textures made from them.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_gamemode/kyr_gamemode.h"
#include "kyr_meshhand/kyr_meshhand.h"
#include "kyr_skins/kyr_skins.h"

namespace tarnwick::kyr_meshhand {
namespace {

const Test modes{
    "the bare hand follows the game mode: how far it reaches, how fast it digs, what it harvests", [] {
      Game game(GameOptions{
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}, {"kyr_enable_skin_customization", "false"}},
      });
      Hand anna(game, "anna");
      anna.go({0, 8.5, 0});
      const auto hand = [&] { return cat(anna.player().inventory().get("hand", 1).name, " ", reach(anna.player())); };
      SAME(hand(), "kyr_meshhand:hand_surv 4.5");
      set_node({1, 9, 0}, {"kyr_core:stone"});
      anna.aim({1, 9, 0}).dig();
      // The stone was dug but left nothing behind: the hand breaks it without harvesting it.
      CHECK(anna.player().inventory().empty("main"));
      kyr_gamemode::set_gamemode(anna.player(), "creative");
      // Nobody calls update_player() here, so this also checks the callback for game mode changes.
      SAME(hand(), "kyr_meshhand:hand_crea 10");
      set_node({1, 9, 0}, {"kyr_core:obsidian"});
      // The default of kyr_creative_dig_speed, even for obsidian. No dig time at all would show up
      // as -1.
      SAME(anna.aim({1, 9, 0}).dig_time().value_or(-1), 0.2);
      // refuse_place() must have removed the node by the time the next line looks.
      set_node({0, 12, 0}, {"kyr_meshhand:hand_surv"});
      SAME(node_name({0, 12, 0}), "air");
    }};

const Test skins{
    "each skin has its arms, in two widths and two game modes", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      kyr_skins::Looks& looks = kyr_skins::looks();
      looks.textures[kyr_skins::base] = {"body.png"};
      looks.masks = {{"body.png", "mask.png"}};
      looks.simple_skins = {{0, {"robot.png", true}}};
      const std::vector<kyr_skins::HandSkin> all = kyr_skins::get_skin_list();
      SAME(all.size(), 14);
      SAME(cat(all[1].id, " ", all[1].texture), "bodyEEB592FF_male_crea mask.png^[colorize:#EEB592FF:alpha^body.png");
      SAME(all[13].id, "robot_female_surv");
      kyr_skins::Skin& skin = kyr_skins::player_skins(anna.player());
      skin.slim_arms = false;
      skin.textures[kyr_skins::base] = "body.png";
      // The color has its alpha in front, FF 8D471D, while the id below has it at the end, 8D471D
      // FF.
      skin.colors[kyr_skins::base] = 0xFF8D471D;
      SAME(kyr_skins::get_node_id_by_player(anna.player()), "body8D471DFF_male_surv");
      // The simple skin wins over the body set above, and its own arm width counts: the id says
      // female although slim_arms is false.
      skin.simple_skins_id = "robot.png";
      SAME(kyr_meshhand::hand_of(anna.player()), "kyr_meshhand:robot_female_surv");
    }};

}  // namespace
}  // namespace tarnwick::kyr_meshhand
