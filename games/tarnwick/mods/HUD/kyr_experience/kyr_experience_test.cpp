/*
 * Plays through the whole life of experience in small games of their own: how points turn into
 * levels, what callbacks and the command do with them, and how orbs and bottles carry them through
 * the world. Most cases set points or throw orbs directly, let some time pass, and then compare
 * the player's points. The distances and waiting times are chosen around the reach and the
 * lifetime of an orb, so changing those means changing the cases, too.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_experience/kyr_experience.h"

namespace tarnwick::kyr_experience {
namespace {

std::string shown(Player player) {
  std::string text;
  for (const auto& [_, e] : hud_of(player)) {
    if (e.name == "level") text += cat(e.name, " ", e.content);
    if (e.name.starts_with("experience")) text += e.name + ", ";
  }
  return text;
}
long orbs() {
  return std::ranges::count_if(all_entities(), [](Object o) { return o.is("kyr_experience:orb"); });
}

const Test levels{
    "levels begin where they should, and the bar keeps its share when a level is spent", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Player player = anna.player();
      SAME(shown(player), "experience 0%, level ");
      // Pairs on both sides of a border: level 1 begins at 1 + 6 = 7 points, level 17 at 394 and
      // level 32 at 1628, and one point less is still the level below.
      constexpr struct {
        int xp, level;
      } table[] = {
          {0, 0}, {6, 0}, {7, 1}, {352, 16}, {393, 16}, {394, 17}, {1507, 31}, {1627, 31}, {1628, 32}, {2920, 40}};
      for (const auto& [xp, level] : table) {
        set_xp(player, xp);
        SAME(cat(xp, " ", get_level(player)), cat(xp, " ", level));
      }
      set_xp(player, 30);
      SAME(shown(player), "experience 22%, level 3");
      // The bar was at 3 / 13; the same share of the 11 points between 16 and 27 leaves 18.
      set_level(player, 2);
      SAME(get_xp(player), 18);
    }};

const Test gains{
    "callbacks take their part of what is gained, and one sound tells of it", [] {
      // Registered in the reverse of their priorities, so that the result is right only if they
      // are sorted.
      Game game("tarnwick", [] {
        register_on_add_xp([](Player, int) { return std::optional(1000); }, 5);
        register_on_add_xp([](Player, int xp) { return xp == 4 ? std::optional(0) : std::nullopt; });
        register_on_add_xp([](Player, int xp) { return xp == 3 ? std::optional(4) : std::nullopt; }, -5);
      });
      Hand anna(game, "anna");
      // Joining starts the pause between sounds; it has to be over before the first gain.
      anna.wait(1);
      anna.heard();
      // The lowest priority turns 3 into 4, the next turns 4 into 0, and the one that would make
      // it 1000 isn't asked any more.
      add_xp(anna.player(), 3);
      SAME(get_xp(anna.player()), 0);
      // The first two leave 7 alone, and the last makes it 1000. It falls into the same step as
      // the gain before, so it makes no second sound.
      add_xp(anna.player(), 7);
      SAME(get_xp(anna.player()), 1000);
      const std::vector<std::string> heard = anna.heard();
      SAME(std::ranges::count_if(heard, [](const std::string& line) { return contains(line, "kyr_experience"); }), 1);
    }};

const Test command{
    "the command gives experience, and says what is wrong", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      // The points carry over from line to line: 5, then 1005, which is level 26 as that begins at
      // 997 and the next at 1089. Taking 2000 stops at 0.
      constexpr struct {
        const char *line, *answer;
      } table[] = {
          {"/xp 5", "Added 5 XP to anna, total: 5, experience level: 0"},
          {"/xp", "Added 1000 XP to anna, total: 1005, experience level: 26"},
          {"/xp anna -2000", "Added -2000 XP to anna, total: 0, experience level: 0"},
          {"/xp a b c", "Error: Too many parameters!"},
          {"/xp anna much", "Error: Incorrect value of XP"},
          {"/xp 2.7", "Error: Incorrect value of XP"},
          {"/xp 1e300", "Error: Incorrect value of XP"},
          {"/xp bert 5", "Error: Player not found"},
      };
      for (const auto& [line, answer] : table) SAME(plain_text(anna.say(line)), answer);
    }};

const Test mending{
    "what is taken from a player doesn't wear out what they would mend with it", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      ItemStack pick = kyr_enchanting::enchant(ItemStack("kyr_tools:pick_iron"), "mending", 1);
      pick.wear = 1000;
      anna.holds(pick).say("/xp 300");
      SAME(anna.player().wielded().wear, 0);
      // How much the repair used up isn't fixed here, so the rest is measured; exactly 200 less
      // must remain after it.
      const int rest = get_xp(anna.player());
      anna.say("/xp -200");
      SAME(cat(anna.player().wielded().wear, " ", get_xp(anna.player())), cat("0 ", rest - 200));
    }};

const Test death{
    "who dies leaves everything as orbs, which fly to the next one who comes", [] {
      Game game("tarnwick");
      Hand bert(game, "bert"), anna(game, "anna");
      // Far beyond the reach of 7.25, so that the orbs are still there to be counted when anna
      // dies.
      bert.go({40, 9, 0});
      anna.go({0, 9, 0});
      set_xp(anna.player(), 100);
      anna.player().set_health(0);
      SAME(get_xp(anna.player()), 0);
      CHECK(orbs() > 0);
      bert.go({3, 9, 0});
      bert.wait(10);
      SAME(get_xp(bert.player()), 100);
      SAME(orbs(), 0);
    }};

const Test gathering{
    "all orbs near a player reach them at once, wherever they were thrown", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.go({0, 8.5, 0}).wait(1);
      // The farthest orbs lie 5 and 2.5 to the side, about 5.6 away and still within reach. Points
      // go back to 0 for each distance, so every round must bring all 30.
      for (const double away : {0.5, 1.0, 2.0, 3.0, 5.0}) {
        set_xp(anna.player(), 0);
        for (int i = 0; i < 30; ++i) throw_xp({away, 8.5, away / 2}, 1);
        anna.wait(1);
        SAME(cat(away, " ", get_xp(anna.player())), cat(away, " 30"));
      }
    }};

const Test kept{
    "an orb that lay there while nobody was near still has its worth", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.go({0, 8.5, 0});
      // 12 away is out of reach, so nothing is collected before anna leaves.
      throw_xp({12, 8.5, 0}, 17);
      anna.wait(1);
      anna.go({0, 8.5, 300}).wait(3);
      // Nothing is loaded any more, so the orbs that she finds on her return come from their saved
      // data.
      CHECK(all_entities().empty());
      anna.go({12, 8.5, 0}).wait(3);
      SAME(get_xp(anna.player()), 17);
    }};

const Test life{
    "an orb lies still, and vanishes after five minutes", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.go({0, 9, 0});
      // The dead collect nothing, so the orb can lie 5 away from her undisturbed. She had no
      // points, so her death leaves no orbs of its own.
      anna.player().set_health(0);
      CHECK(throw_xp({5, 10, 0}, 0)->empty());
      SAME(throw_xp({5, 10, 0}, 1)->size(), 1);
      anna.wait(10);
      const auto lying = [] {
        for (const Object o : all_entities())
          if (o.is("kyr_experience:orb")) return o;
        return Object();
      };
      SAME(values(lying().velocity(), lying().acceleration()), "(0,0,0) (0,0,0)");
      // With the 10 seconds before, the orb is now 299 seconds old, just below its 300; five more
      // take it past them.
      game.run(289, 1);
      CHECK(lying());
      game.run(5, 1);
      CHECK(!lying());
    }};

const Test bottle{
    "a thrown bottle breaks on the ground and leaves some experience", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.go({0, 9, 0}).turn(0, 0).holds("kyr_experience:bottle 2").use();
      SAME(anna.player().wielded().count, 1);
      anna.wait(3);
      // Three seconds may be enough for the orbs to have reached her, so either counts.
      CHECK(orbs() > 0 || get_xp(anna.player()) > 0);
    }};

}  // namespace
}  // namespace tarnwick::kyr_experience
