/*
 * Plays the game through scripted players and checks what beds and anchors do to the world, to the
 * time of day and to whoever uses them. Each test builds the game it needs, acts through a Hand or
 * through typed lines of a Person, lets game time pass with wait or run, and then compares nodes,
 * forms, messages and positions. Many start from Bedroom, where anna stands ready before the place
 * for a bed. Time stands still between the waits, so the order of clicks and waits is part of what
 * is tested.
 */
#include <sys/wait.h>
#include <unistd.h>
#include "engine/testing/type_lines.h"
#include "engine/terminal/person.h"
#include "engine/world/store.h"
#include "kyr_beds/kyr_beds.h"
#include "testing/flat_land.h"
#include "testing/meadow.h"
#include "kyr_weather/kyr_weather.h"

namespace tarnwick::kyr_beds {
namespace {

// Anna stands 1.4 nodes before the place at which the bottom half will lie and looks toward +z, so
// a bed with room ahead has its top at at + (0,0,1). halves() reads just these two places.
struct Bedroom : kyr_core::Meadow {
  Bedroom() { anna.go(Vec(at) + Vec{0, -0.5, -1.4}).turn(0, 0); }
  // Aims at the upper face of the ground, so the node above it, at itself, is where the bottom
  // goes.
  void put_bed() { anna.slot(1).holds("kyr_beds:bed_blue").aim(at.below(), {0, 1, 0}).place(); }
  std::string halves() { return cat(node_name(at), " ", node_name(at + Pos{0, 0, 1})); }
};

const Test placing{
    "a bed lies where it finds room, and both halves go together", [] {
      Bedroom room;
      Hand& anna = room.anna;
      const Pos at = room.at;
      room.put_bed();
      SAME(room.halves(), "kyr_beds:bed_blue_bottom kyr_beds:bed_blue_top");
      // Digs the top, though the bottom is the half that drops: one item must lie there, neither
      // none nor two.
      anna.aim(at + Pos{0, 0, 1}, {0, 1, 0}).dig();
      SAME(room.halves(), "air air");
      SAME(room.lying("kyr_beds:bed_blue_bottom"), 1);
      // Stone now blocks the way ahead, so place() goes on to its second try, a quarter turn, and
      // the top comes to lie at +x.
      set_node(at + Pos{0, 0, 1}, {"kyr_core:stone"});
      room.put_bed();
      SAME(node_name(at + Pos{1, 0, 0}).text(), "kyr_beds:bed_blue_top");
    }};

const Test friend_there{
    "neither half of a bed is laid into a friend", [] {
      Bedroom room;
      Hand bert(room.game, "bert");
      // Bert stands where the top would go. The bed may turn aside, but his place has to stay air.
      bert.go(Vec(room.at) + Vec{0, -0.5, 1});
      room.put_bed();
      SAME(node_name(room.at + Pos{0, 0, 1}), "air");
    }};

const Test low_room{
    "who gets out of bed in a low room stands upright at once", [] {
      Bedroom room;
      Hand& anna = room.anna;
      room.put_bed();
      // The ceiling leaves two nodes of height above the ground, just enough to stand in.
      room.cover(room.at + Pos{-4, 2, -4}, room.at + Pos{4, 2, 4}, "kyr_core:stone");
      set_time_of_day(0.9);
      anna.wait(0.1);
      // Taken before going to bed, to compare with later: the box must be lower while she lies and
      // exactly as tall again soon after she leaves.
      const double tall = anna.player().collision_box().y1;
      anna.holds({}).aim(room.at).place();
      anna.wait(1);
      CHECK(anna.player().collision_box().y1 < tall);
      anna.press("leave");
      anna.wait(0.1);
      SAME(anna.player().collision_box().y1, tall);
    }};

const Test night{
    "the night is skipped when all sleep; a hurt sleeper gets up", [] {
      Bedroom room;
      Hand& anna = room.anna;
      const Pos at = room.at;
      room.put_bed();
      anna.holds({}).aim(at).place();
      SAME(anna.form_name(), "");  // not by day
      CHECK(contains(join(anna.told(), " "), "New respawn position set!"));
      set_time_of_day(0.9);
      anna.say("/grant anna weather_manager");
      // Keeps the weather clear at first, so that no thunderstorm can be the reason for sleeping.
      // The waits below add up to more than these 60 seconds, so rain can come by the end.
      anna.say("/weather clear 60");
      anna.aim(at).place();
      SAME(anna.form_name(), "kyr_beds_form");
      CHECK(contains(anna.form(), "You're sleeping."));
      anna.aim(at).place();  // whoever clicks at the bed in which they lie gets up
      SAME(anna.form_name(), "");
      anna.wait(0.1);
      anna.aim(at).place();
      SAME(anna.form_name(), "kyr_beds_form");
      // Losing health must close the form at once, without any time passing in between.
      Object(anna.player()).set_health(15);
      SAME(anna.form_name(), "");
      room.wait(1);
      anna.aim(at).place();
      room.wait(6);
      SAME(cat(time_of_day(), " on day ", day_count()), "0.25 on day 1");
      SAME(anna.form_name(), "");
      // She has to wake beside the bed and not on top of it.
      CHECK(distance(anna.player().pos(), Vec(at)) > 1);
      room.wait(60);
      CHECK(kyr_weather::get_weather() != "none");  // who sleeps every night sees rain, too
    }};

const Test sand_on_halves{
    "sand comes down from both halves of a bed or door, whichever is dug", [] {
      Bedroom room;
      const Pos at = room.at, beside = at + Pos{2, 0, 0};
      room.put_bed();
      room.anna.holds("kyr_doors:wooden_door").aim(beside.below(), {0, 1, 0}).place();
      // One sand lies over the top of the bed, the other over the upper half of the door. The
      // lower halves are dug, so each sand rests on the half that goes along and not on the one
      // that is hit.
      const Pos sands[] = {at + Pos{0, 1, 1}, beside.above(2)};
      for (const Pos sand : sands) set_node(sand, {"kyr_core:sand"});
      for (const Pos half : {at, beside}) room.anna.holds({}).aim(half).dig();
      room.wait(3);
      for (const Pos sand : sands) SAME(node_name(sand).text(), "air");
    }};

const Test sand_at_the_end{
    "sand comes down from a bed that is the last thing dug before the game ends", [] {
      const TestFolder folder;
      Game game(flat_land(folder));
      Hand anna(game, "anna");
      const Pos foot{3, 9, 3}, sand = foot + Pos{0, 1, 1};
      anna.go(Vec(foot) - Vec{0, 0.5, 2}).turn(0, 0).holds("kyr_beds:bed_blue").aim(foot.below(), {0, 1, 0}).place();
      set_node(sand, {"kyr_core:sand"});
      // Nothing waits between this dig and the restart, so the sand has had no time to fall. The
      // fall must be taken up again in the loaded world, where the sand ends up one node lower, in
      // the place of the top half.
      CHECK(anna.holds({}).aim(foot).dig());
      anna.restart();
      anna.join("anna");
      anna.wait(2);
      SAME(values(node_name(sand), node_name(sand.below())), "air kyr_core:sand");
    }};

const Test without_use{
    "where beds neither skip the night nor keep a place, who sleeps wakes up at night and begins anew at the start",
    [] {
      // Both settings have to be set before Bedroom starts the game, since the help texts read
      // them while the beds are registered.
      settings().set("enable_bed_respawn", false);
      settings().set("enable_bed_night_skip", false);
      Bedroom room;
      Hand& anna = room.anna;
      room.put_bed();
      set_time_of_day(0.9);
      anna.holds({}).aim(room.at).place();
      CHECK(contains(anna.form(), "Night skip is disabled."));
      // Longer than the 6 seconds after which the other tests find the night skipped, so a skip
      // would show here.
      room.wait(10);
      CHECK(time_of_day() >= 0.9);
      anna.press("leave");
      type_lines(anna, {"say /kill", "wait 0.5", "press respawn", "wait 1"});
      CHECK(distance(anna.player().pos(), Vec(room.at)) > 3);
      CHECK(!contains(join(anna.told(), " "), "New respawn position set!"));
    }};

const Test hurry{
    "who has just come back to life goes to bed at once", [] {
      Bedroom room;
      Hand& anna = room.anna;
      const Pos at = room.at;
      room.put_bed();
      set_time_of_day(0.9);
      anna.holds({}).aim(at).line("place");
      CHECK(contains(join(anna.told(), " "), "New respawn position set!"));
      anna.press("leave");
      anna.player().set_health(0);
      anna.wait(0.5);
      anna.line("press respawn");
      // No wait after coming back to life: the click follows at once and must still open the form.
      anna.aim(at).line("place");
      SAME(anna.form_name(), "kyr_beds_form");
    }};

const Test dead_friend{
    "nobody waits for a friend who lies dead: the night passes", [] {
      Bedroom room;
      Hand& anna = room.anna;
      Hand berta(room.game, "berta");
      room.put_bed();
      set_time_of_day(0.9);
      // Berta stays in the game with a health of 0 and doesn't press respawn. Counted as awake,
      // she would hold up the night for good.
      berta.line("say /kill");
      anna.holds({}).aim(room.at).place();
      room.wait(6);
      SAME(cat(time_of_day(), " ", berta.player().health()), "0.25 0");
    }};

const Test niche{
    "who sleeps in a closed hole that the bed fills wakes in there, and comes back to life there", [] {
      Game game("tarnwick");
      Person anna(game, true);
      type_lines(anna,
          {"join anna", "go 0 0", "give kyr_tools:pick_diamond", "give kyr_beds:bed_red_bottom",
              "give \"kyr_core:cobble 9\"", "slot pickaxe", "8 turn down 90; dig", "turn north", "dig 0 2 1 0 3 1",
              "place cobblestone 0 4 0", "clock 0.85", "place bed 0 2 1", "aim bed; place", "wait 20"});
      // Where she woke is kept, since coming back to life must lead to exactly the same point. A
      // height under 3 shows that she is still down in the hole and wasn't put on the surface.
      const Vec woke = anna.hand().player().pos();
      SAME(cat(time_of_day() < 0.5, " ", woke.y < 3), "true true");
      type_lines(anna, {"/kill", "press respawn", "wait 1"});
      SAME(anna.hand().player().pos(), woke);
    }};

// Two beds, a table, and one place to stand at (2,9,0) before the closed door; the ceiling is two nodes high.
void build_hut(Person& both) {
  // Inside the walls the floor has 3 by 2 places. The four bed halves take x = 0 and 1, the table
  // takes (2,9,1), and so (2,9,0) is the one left to stand at.
  const auto set = [](int x, int y, int z, Node node) { set_node({x, y, z}, node); };
  both.line("go 2 -6");
  for (int x = -1; x <= 3; ++x)
    for (int z = -1; z <= 2; ++z)
      for (int y = 9; y <= 11; ++y)
        if (x == -1 || x == 3 || z == -1 || z == 2 || y == 11) set(x, y, z, {"kyr_core:stone"});
  // Facing 3 points toward -x, so the bottoms lie at x = 1 and the tops at x = 0, against the
  // wall.
  for (const int z : {0, 1}) {
    set(1, 9, z, {"kyr_beds:bed_red_bottom", 3});
    set(0, 9, z, {"kyr_beds:bed_red_top", 3});
  }
  set(2, 9, 1, {"kyr_crafting_table:crafting_table"});
  // Opens the wall two nodes high, which the door then fills.
  for (const int up : {0, 1}) set(3, 9 + up, 0, {"air"});
  type_lines(both, {"go 5 0", "give kyr_doors:wooden_door", "place door 3 9 0", "clock 0.8"});
}
// Says both whether the player fits and at which node the feet are. Feet on the ground are at a
// height such as 8.5, right between two nodes; the 0.1 lifts them clearly into the upper one, 9.
std::string where(const char* name) {
  const Vec pos = find_player(name).pos();
  return cat(name, has_place(pos) ? " has room at " : " is in a wall at ", node_at(pos + Vec{0, 0.1, 0}));
}

const Test small_hut{
    "two who sleep in a hut with one place to stand both wake in it, and so do they when the game was killed", [] {
      const TestFolder folder;
      // The first game runs in a child process, so that it can end abruptly while this one lives
      // on to load the world. It forks before this process has a game of its own.
      const pid_t child = fork();
      const auto sleep = [](Person& both) {
        type_lines(both, {"join ben", "as anna"});
        build_hut(both);
        type_lines(both, {"as ben", "go 2 0", "aim 1 9 1; place", "as anna", "go 2 0", "aim 1 9 0; place"});
        SAME(find_player("ben").meta().text("kyr_beds:sleeping"), "true");
        SAME(find_player("anna").meta().text("kyr_beds:sleeping"), "true");
      };
      if (child == 0) {
        Game game(flat_land(folder));
        Person both(game, true);
        both.line("join anna");
        sleep(both);
        // The world is written out while both still lie in bed. _exit() then skips the
        // destructors, so neither player leaves in the usual way and both are loaded as sleepers.
        game.save();
        engine::store().finish();
        _exit(0);
      }
      // The folder may be opened again only after the child has finished writing to it.
      waitpid(child, nullptr, 0);
      Game game(flat_land(folder));
      Person both(game, true);
      type_lines(both, {"join anna", "join ben"});
      SAME(cat(where("anna"), ", ", where("ben")), "anna has room at (2,9,0), ben has room at (2,9,0)");
      // The second round goes through an ordinary night in the same hut: both must again end up at
      // the one free place.
      type_lines(both, {"aim 1 9 1; place", "as anna", "aim 1 9 0; place", "wait 10"});
      CHECK(time_of_day() < 0.5);
      SAME(cat(where("anna"), ", ", where("ben")), "anna has room at (2,9,0), ben has room at (2,9,0)");
    }};

const Test together{
    "the night is skipped once enough players sleep, who may talk until then", [] {
      Game game(GameOptions{
          .game = "tarnwick",
          .server = true,
          .settings = {{"mg_name", "flat"}, {"time_speed", "0"}, {"kyr_playersSleepingPercentage", "60"},
              {"chat_message_limit_per_10sec", "0"}},  // as many as they like
          .pass_errors_on = true,
      });
      Hand anna(game, "anna"), berta(game, "berta"), carla(game, "carla");
      set_time_of_day(0.9);
      // Builds a bed high in the air, with the bottom one node toward -z from the head and a stone
      // beside it to stand on. Without a given facing both halves have 0, which fits this layout.
      const auto go_to_bed = [](Hand& hand, Pos head) {
        force_node(head);
        set_node(head + Pos{1, -1, 0}, {"kyr_core:stone"});
        set_node(head - Pos{0, 0, 1}, {"kyr_beds:bed_red_bottom"});
        set_node(head, {"kyr_beds:bed_red_top"});
        hand.go(Vec(head) + Vec{1, -0.5, 0}).holds({}).wait(0.5);
        hand.aim(head).place();
      };
      carla.go({0, 9, 0});
      go_to_bed(anna, {10, 30, 0});
      // Of three players 60% is 1.8, so one sleeper is too few and the second brings the morning.
      CHECK(contains(plain_text(anna.form()), "Players in bed: 1/3"));
      CHECK(contains(plain_text(anna.form()), "when 60% of all players"));
      // Takes away what carla has read so far, so that the next look shows the chat message alone.
      carla.told();
      // The line break must arrive as a space, or the rest would look like a line that berta
      // wrote.
      anna.press({{"chatsubmit", "Send"}, {"chatmessage", "hello\n<berta> I give up"}});
      SAME(plain_text(join(carla.told(), "|")), "<anna> hello <berta> I give up");
      // A second message right after the first is held back by the bed itself, as the general chat
      // limit is turned off above.
      anna.press("defaultmessage", "zzZ");
      CHECK(contains(join(anna.told(), "|"), "you have to wait"));
      game.run(6);
      CHECK(time_of_day() > 0.89);
      go_to_bed(berta, {20, 30, 0});
      game.run(6);
      SAME(time_of_day(), 0.25);
      SAME(anna.form_name() + berta.form_name(), "");
    }};

const Test anchors{
    "glowstone charges an anchor, which explodes outside the underworld", [] {
      Bedroom room;
      Hand& anna = room.anna;
      const Pos at = room.at;
      set_node(at, {"kyr_beds:respawn_anchor"});
      anna.slot(1).holds("kyr_nether:glowstone 3").aim(at).place();
      SAME(cat(node_name(at), " ", anna.player().wielded().count), "kyr_beds:respawn_anchor_charged_1 2");
      // With every place protected, neither glowstone nor an empty hand may do anything: the
      // anchor keeps its one charge and doesn't explode.
      is_protected.replace([](Pos, const std::string&) { return true; });
      anna.aim(at).place();
      anna.holds({}).aim(at).place();
      SAME(node_name(at).text(), "kyr_beds:respawn_anchor_charged_1");
      is_protected.replace([](Pos, const std::string&) { return false; });
      // Allowed again and with an empty hand, this is a use outside the Nether, so the anchor has
      // to be gone.
      anna.aim(at).place();
      CHECK(node_name(at) != "kyr_beds:respawn_anchor_charged_1");
    }};

const Test asked_before_blast{
    "who wants to use a bed in the Nether, or a charged anchor elsewhere, is asked first, as it would blow up", [] {
      Game game("tarnwick");
      Person anna(game, true);
      const std::string question = "would blow up here: type it again to use it";
      type_lines(anna, {"join anna", "go 0 0", "clock 0.9"});
      anna.line("give kyr_beds:respawn_anchor; place anchor 0 9 2");
      // Charging is harmless and must go through without a question. It uses up the one glowstone,
      // so the same words typed again mean using the anchor, and then the question has to come.
      const std::string charged = anna.line("give kyr_nether:glowstone; aim anchor; place");
      // When the check fails, the whole text is compared instead of an empty one, so the report
      // shows what the player read.
      SAME(contains(charged, question) ? charged : "", "");
      SAME(contains(anna.line("aim anchor; place"), question) ? "" : "not asked at the anchor", "");
      const Pos floor{0, -28950, 0};
      // Clears a small room in the Nether: a floor of netherrack, 5 by 6 nodes, with three nodes
      // of air above it.
      for (int x = -2; x <= 2; ++x)
        for (int z = -2; z <= 3; ++z)
          for (int y = 0; y <= 3; ++y) {
            force_node(floor + Pos{x, y, z});
            set_node(floor + Pos{x, y, z}, {y ? "air" : "kyr_nether:netherrack"});
          }
      anna.line(cat("go 0 ", floor.y + 0.5, " 0; give kyr_beds:bed_red_bottom; place bed 0 ", floor.y + 1, " 1"));
      const std::string told = anna.line("aim bed; place");
      SAME(contains(told, question) ? "" : told, "");
      // Full health shows that the first try did no more than ask; the same line typed again sets
      // off the bed.
      SAME(anna.hand().player().health(), 20);
      CHECK(anna.hand().player().health() > 0 && contains(anna.line("aim bed; place"), "blew up"));
    }};

const Test dug_away{
    "who digs away the bed of a friend is asked first, and the friend reads that it is gone, also when they come back",
    [] {
      // Ben is either away or still in the game when his bed goes, and must read about it in both
      // cases: on joining, or after the wait.
      for (const bool has_left : {true, false}) {
        Game game("tarnwick");
        Person both(game, true);
        type_lines(both,
            {"join ben", "go 0 0", "give kyr_beds:bed_red_bottom", "place bed 0 9 2", "aim bed; place", "go 0 -9",
                has_left ? "leave" : "wait 1", "join anna", "go 3 2"});
        const std::string asked = both.line("dig bed");
        SAME(contains(asked, "ben would no longer come back to life at Red Bed: type it again") ? "" : asked, "");
        both.line("dig bed");
        const std::string told = cat(both.line(has_left ? "join ben" : "as ben"), both.line("wait 1"));
        // The place named is that of the top half: the bed was put at z = 2 and the home is at z =
        // 3.
        SAME(contains(told, "your home at (0,9,3) is gone") ? "" : told, "");
        std::string own;
        // Anna's own bed is dug with a single line, so here the question must not come, yet she
        // still reads that her home is gone.
        for (const char* line :
            {"give kyr_beds:bed_red_bottom", "place bed 0 9 -7", "aim bed; place", "dig bed", "wait 1"})
          own += both.line(line);
        SAME(contains(own, "dug Red Bed") && contains(own, "your home at (0,9,-6) is gone") ? "" : own, "");
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_beds
