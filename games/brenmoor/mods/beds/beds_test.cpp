/*
 * Plays with beds in whole games through the hands of players, who lay, turn and dig them, sleep,
 * die and join again, and then looks at nodes, positions, forms and remembered spawns. Three tests
 * start from a meadow where a bed is already laid and it is midnight; one uses the bare meadow.
 * The last sets up a server game in its own folder, because it needs a spawn file before the start
 * and a restart at the end. The waits between action and check let the game do its steps.
 */
#include "beds/beds.h"
#include "testing/meadow.h"
#include "engine/testing/test_folder.h"

namespace brenmoor::beds {
namespace {

constexpr Pos at = Meadow::at, head{at.x, at.y, at.z + 1};

struct Bedroom : Meadow {
  explicit Bedroom(void (*define)() = nullptr) : Meadow(define) {
    // Two nodes before the bed's place and looking along z, so that the head comes to lie at z +
    // 1.
    anna.go(Vec(at) - Vec{0, 0.5, 2}).turn(0, 0);
    put_bed();
    set_time_of_day(0);
  }
  // Aims at the top of the node below, so the foot lands at `at`.
  void put_bed() { anna.slot(1).holds("beds:bed").aim(at.below(), {0, 1, 0}).place(); }
  std::string halves() { return cat(node_name(at), " ", node_name(head)); }
};

const Test halves{
    "a bed needs room for both halves, which go together and turn together", [] {
      Bedroom room;
      Hand& anna = room.anna;
      SAME(room.halves(), "beds:bed_bottom beds:bed_top");
      CHECK(anna.player().wielded().empty());
      // Lies within the head's node, so it has to outlast the turn and go when the bed is dug.
      spawn()["old"] = Vec(head) + Vec{0, 0.1, -0.4};
      anna.holds("screwdriver:screwdriver").aim(at).use();
      SAME(cat(node_name(head), " ", node_name(at + Pos{1, 0, 0}), " ", int{get_node(at).byte}), "air beds:bed_top 1");
      CHECK(spawn().contains("old"));
      anna.aim(at).place();  // the axis: refused
      SAME(int{get_node(at).byte}, 1);
      anna.holds({}).aim(at).dig();
      SAME(cat(node_name(at), " ", node_name(at + Pos{1, 0, 0})), "air air");
      CHECK(!spawn().contains("old"));
      // The dug bed may lie on the ground or be back in the slot; together there must be exactly
      // one.
      SAME(room.lying("beds:bed_bottom") + anna.player().inventory().get("main", 1).count, 1);
      set_node(head, {"default:stone"});
      room.put_bed();
      SAME(room.halves(), "air default:stone");
    }};

const Test friend_there{
    "neither half of a bed is laid into a friend", [] {
      Meadow meadow;
      // Bedroom would lay its bed before ben could stand in the way.
      Hand ben(meadow.game, "ben");
      ben.go(Vec(head) - Vec{0, 0.5, 0});
      meadow.anna.go(Vec(at) - Vec{0, 0.5, 2}).turn(0, 0);
      meadow.anna.slot(1).holds("beds:bed").aim(at.below(), {0, 1, 0}).place();
      SAME(node_name(head), "air");
    }};

const Test night{
    "who sleeps alone wakes in the morning where they stood, and finds home to their bed", [] {
      Bedroom room;
      Hand& anna = room.anna;
      const Player player = anna.player();
      const Vec stood = player.pos();
      set_time_of_day(0.5);
      anna.aim(at).place();
      CHECK(contains(plain_text(join(anna.told(), "")), "You can only sleep at night."));
      // The very end of the day interval already counts as night.
      set_time_of_day(0.805);
      anna.aim(at).place();
      SAME(player.pos(), Vec(at) + Vec{0, 0.07, 0.5});
      CHECK(player.physics().gravity == 0 && !can_dig(at) && anna.form_name().empty());
      anna.wait(2.5);
      CHECK(
          std::abs(time_of_day() - 0.23) < 0.01 && distance(player.pos(), stood) < 0.1 && player.physics().speed == 1);
      anna.line("walk 5 back");
      CHECK(contains(anna.line("walk home"), "aims at Simple Bed"));
      // A respawn leads back to the bed.
      anna.go({20, 119, 20});
      Player(player).set_health(0);
      Player(player).respawn();
      SAME(player.pos(), Vec(at) + Vec{0, 0.07, 0.5});
      // Overwriting the foot runs destruct_bed, which takes the spawn away.
      set_node(at, {"air"});
      CHECK(spawn().empty());
    }};

const Test low_rooms{
    "who dies or leaves in bed comes back into their low room, also when a chest stands before the bed", [] {
      Bedroom room;
      Hand& anna = room.anna;
      const Vec stood = anna.player().pos();
      // A closed room, inside one node wide, four long and two high. Above the bed less than one
      // and a half nodes are left, too low to stand in, and the chest fills the place before the
      // foot. That leaves the spot where anna stood.
      for (const int side : {-1, 1}) room.cover(at + Pos{side, 0, -3}, at + Pos{side, 1, 2}, "default:stone");
      for (const int end : {-3, 2}) room.cover(at + Pos{0, 0, end}, at + Pos{0, 1, end}, "default:stone");
      room.cover(at + Pos{-1, 2, -3}, at + Pos{1, 2, 2}, "default:stone");
      set_node(at - Pos{0, 0, 1}, {"default:chest"});
      anna.aim(at).place();
      anna.leave();
      anna.join("anna");
      anna.wait(0.5);
      SAME(anna.player().pos(), stood);
      anna.aim(at).place();
      anna.wait(3);
      CHECK(time_of_day() > 0.2);
      anna.go({20, 119, 20});
      anna.player().set_health(0);
      Player(anna.player()).respawn();
      SAME(anna.player().pos(), stood);
    }};

const Test together{
    "on a server more than half of the players can end the night", [] {
      const TestFolder folder;
      // A serialized table, which the start turns into lines of text with one decimal, 2.25
      // becoming 2.2, and keeps as a backup.
      write_file(folder / "beds_player_spawns", serialize(Value::table({{"eve", Vec{1, 2.25, 3}}})));
      Game game(GameOptions{
          .game = "brenmoor",
          .world = folder,
          .server = true,
          .settings = {{"mg_name", "singlenode"}},
          .pass_errors_on = true,
      });
      SAME(read_file(folder / "beds_spawns").value_or(""), "1.0 2.2 3.0 eve\n");
      CHECK(file_exists(folder / "beds_player_spawns.backup") && !file_exists(folder / "beds_player_spawns"));
      Hand anna(game, "anna"), ben(game, "ben"), eve(game, "eve");
      force_node(at);
      Meadow::cover(at - Pos{4, 1, 4}, at + Pos{4, -1, 4}, "default:stone");
      for (const int x : {0, 2}) {
        set_node(at + Pos{x, 0, 0}, {"beds:bed_bottom", 0});
        set_node(head + Pos{x, 0, 0}, {"beds:bed_top", 0});
      }
      for (Hand* hand : {&anna, &ben, &eve}) hand->go(Vec(at) + Vec{-2, -0.5, -1}).wait(0.2);
      set_time_of_day(0);
      // One of three isn't more than half, so the form has no button to force the night; with ben
      // it is two of three.
      on_rightclick(at, anna.player());
      SAME(anna.form_name(), "beds_form");
      CHECK(contains(plain_text(anna.form()), "1 of 3 players are in bed") && !contains(anna.form(), "force"));
      on_rightclick(at, ben.player());
      CHECK(contains(plain_text(join(ben.told(), "")), "This bed is already occupied!"));
      on_rightclick(at + Pos{2, 0, 0}, ben.player());
      ben.press("force");
      SAME(bed_position().size(), 0);
      CHECK(distance(anna.player().pos(), ben.player().pos()) > 0.9);  // they had stood at the same place
      CHECK(std::abs(time_of_day() - 0.23) < 0.01);
      CHECK(contains(anna.form(), "Good morning."));
      anna.wait(3);
      SAME(anna.form_name(), "");

      set_time_of_day(0);
      on_rightclick(at, anna.player());
      on_rightclick(at + Pos{2, 0, 0}, ben.player());
      eve.player().set_health(0);
      game.run(2.5);
      CHECK(bed_position().empty() && time_of_day() > 0.2);  // nobody waits for the dead
      eve.player().respawn();

      set_time_of_day(0);
      on_rightclick(at, anna.player());
      on_rightclick(at + Pos{2, 0, 0}, ben.player());
      // Her leaving turns two of three into two of two, and the night passes without the button.
      eve.leave();
      game.run(0.1);
      CHECK(contains(plain_text(anna.form()), "2 of 2 players are in bed"));
      game.run(2.5);
      CHECK(bed_position().empty() && time_of_day() > 0.2);
      const std::string lines = read_file(folder / "beds_spawns").value_or("");
      // The line for eve came from the first file and stays, though she hasn't slept in this game.
      CHECK(contains(lines, "8.0 118.1 8.5 anna\n") && contains(lines, "eve"));
      game.restart();
      // Read back from the file and so rounded: 118.07 has become 118.1.
      SAME(spawn().at("anna"), Vec{8, 118.1, 8.5});
    }};

}  // namespace
}  // namespace brenmoor::beds
