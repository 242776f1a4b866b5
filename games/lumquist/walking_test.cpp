// Walking through the levels by typed lines.
#include "engine/testing/type_lines.h"
#include "engine/terminal/called.h"
#include "engine/terminal/hand.h"
#include "engine/terminal/person.h"
#include "testing/levels.h"
#include "zadevarur/br_core.h"

namespace lumquist {
namespace {

// Expects exact places: ten nodes east from x = 420 end at 430, and the body settles half a node
// lower than it was put. In the channel it is enough that the ladder is found and aimed at.
const Test pools{
    "who walks swims through the pools of the levels, and finds the ladder out of the channel", [] {
      Game game(with_levels());
      Hand anna(game, "anna");
      anna.wait(1);
      // The level comes first and the place second, because changing the level moves the player.
      // The wait lets the body come to rest before it turns.
      const auto stand = [&](const char* level, const char* place) {
        for (const std::string& line :
            {std::string(level), cat("go ", place), std::string("wait 1 0.1"), std::string("turn east")})
          anna.line(line);
      };
      stand("say /level 37", "420 5908 400");
      SAME(anna.line("walk 10"), "at (430,5907.5,400), facing 270 (east)");
      stand("say /level 12", "9 1907 -52");
      CHECK(contains(anna.line("walk ladder"), "aims at Ladder steel 0 at (7,"));
    }};

// The walk must end with the eyes on the alarm itself, as the wall right beside it would be just
// as near.
const Test alarm{
    "who aims at an alarm on the wall looks at it, and not at the wall beside it", [] {
      GameOptions options = with_levels();
      options.seed = 3;
      Game game(options);
      Hand anna(game, "anna");
      type_lines(anna, {"say /level 62", "wait 1", "walk alarm"});
      // A turn by nothing changes no direction, but its answer tells what is aimed at.
      const std::string seen = anna.line("turn left 0");  // what the look meets
      // Compares with an empty text, so that a failure prints all that was seen instead of a bare
      // "false".
      SAME(contains(seen, "aims at Fire alarm") ? "" : seen, "");
    }};

// Goes through a table of ways that each need something special: a stair's edge, a rail, a ladder,
// or the right storey where a roof or basement lies at the same x and z.
const Test edges{
    "a walk leads on from the edge of a stair, round a rail, down the ladder into a channel and up again, and from "
    "where a little daylight falls into dark halls",
    [] {
      // The last column is only the beginning of the answer. "at (12047," leaves the height open,
      // and the last way may end at x = -18 though -17 was asked for.
      const struct {
        int seed;
        const char *level, *begin, *walk, *arrives;
      } ways[] = {
          {12, "say /level 167", "go 18118.7 26711.1 357.24", "walk 18148 357", "at (18148,26704.5,357)"},
          {33, "say /level 5", "go 11698 778.5 154", "walk 11712 156", "at (11712,779.5,156)"},
          {12, "say /level 12", "go 12004 1911 149", "walk 12047 149", "at (12047,"},
          {33, "say /level 12", "go 1387 1906 -3", "walk 1387 -20", "at (1387,1909.5,-20)"},
          {31337, "say /level 17", "go 283 2694 215", "walk 320 250", "at (320,2693.4,250)"},
          // A ladder that hangs a node off the catwalk, 14 nodes above the ground.
          {1234, "say /level 17", "go 233 2708.5 399", "walk 233 2704 397", "at (233,2703"},
          {1234, "say /level 17", "go 233 2706.5 397", "walk 233 2709 399", "at (233,2708.5,399)"},
          {5, "say /level 154", "go 0 24609.5 0", "walk 30 0", "at (30,24609.5,0)"},      // not the roof
          {4242, "say /level 0", "go -17 -4.5 80", "walk -17 112", "at (-18,-4.5,112)"},  // nor the basement
      };
      // The seed decides how the halls are built, so each way needs a game of its own.
      for (const auto& way : ways) {
        GameOptions options = with_levels();
        options.seed = way.seed;
        Game game(options);
        Hand anna(game, "anna");
        anna.wait(1);
        type_lines(anna, {way.level, way.begin, "wait 0.5 0.1"});
        // SAME is reached only after a mismatch; it then shows the whole answer beside the
        // expected beginning.
        if (const std::string told = anna.line(way.walk); !told.starts_with(way.arrives)) SAME(told, way.arrives);
      }
    }};

// Covers three answers: a way without return has to be confirmed, the way down from the roof says
// nothing about blocks, and a detour is announced with its length.
const Test out_of_reach{
    "who wants onto a roof or over a courtyard reads how long the way is, and whether one leads back; nobody is asked "
    "for blocks that they don't have",
    [] {
      GameOptions options = with_levels();
      options.seed = 61202;
      Game game(options);
      Hand anna(game, "anna");
      anna.wait(1);
      // Gives back the answer to the walk alone. The long wait gives the map around the new place
      // time to appear.
      const auto walks = [&](const char* level, const char* place, const char* walk) {
        for (const std::string& line : {cat("say /level ", level), cat("go ", place), std::string("wait 5")})
          anna.line(line);
        return anna.line(walk);
      };
      CHECK(contains(walks("96", "0 15338 0", "walk 0 15400 60"), "none leads back: type it again to take it"));
      // Begins on the roof by its own "go", since the walk before was only announced and not
      // taken.
      CHECK(!contains(walks("96", "0 15399.5 60", "walk 0 15338 0"), "block"));
      // From -96 to 96 in steps of 16 there are 13 places on each axis, so 169 blocks are made.
      // They lie around the middle between start and goal (x: -748 and -780, so -764), which lets
      // the search see the whole detour.
      constexpr int seen = 96;
      for (int x = -seen; x <= seen; x += 16)
        for (int z = -seen; z <= seen; z += 16) force_node({x - 764, 4980, z + 1275});
      CHECK(contains(walks("31", "-748 4980 1262", "walk -780 1285"), "the only way there is about 1"));
    }};

// Builds a closed box around the goal and expects the walk to end at its wall, on the storey where
// it began.
const Test shut_room{
    "who wants into a room that is shut comes to its wall, and not to the floor below", [] {
      GameOptions options = with_levels();
      // The number is larger than a signed 64-bit integer can hold, hence the suffix.
      options.seed = 14437229847284974745u;
      Game game(options);
      Hand anna(game, "anna");
      type_lines(anna, {"say /level 167", "go 7 26704.5 -17", "wait 5"});
      constexpr Pos room{13, 26705, 13};
      for (int x = -3; x <= 3; ++x)
        for (int y = -1; y <= 4; ++y)
          for (int z = -3; z <= 3; ++z) {
            // Air fills 5 x 4 x 5 nodes and the layer around them is concrete. An offset of (2, 0,
            // 2) is inside, (3, 0, 0) is wall, y = -1 the floor and y = 4 the ceiling.
            const bool is_inside = std::abs(x) < 3 && y >= 0 && y < 4 && std::abs(z) < 3;
            set_node(room + Pos{x, y, z}, {is_inside ? "air" : "br_core:concrete_white"});
          }
      CHECK(contains(anna.line("walk 13 26705 12"), "is in the way"));
      // The same height as at the start: a place below the room would be near the goal too, but is
      // no way into it.
      SAME(anna.player().pos().y, 26704.5);
    }};

// The goal lies 50 nodes below the start, and the straight way down is closed, so the search has
// to find stairs among many known halls.
const Test far_stairs{
    "a walk leads to another storey by stairs that are far away, also when one has seen all the halls around", [] {
      constexpr int seen = 80, deep = 56;
      GameOptions options = with_levels();
      options.seed = 5;
      Game game(options);
      Hand anna(game, "anna");
      anna.wait(1);
      type_lines(anna, {"say /level 31", "go -1 4989.5 0"});
      // One node in each block is enough to make it. That is 11 x 11 columns at the heights 4990,
      // 4974, 4958 and 4942; the last block reaches down to 4928 and so holds the goal at 4940.
      for (int x = -seen; x <= seen; x += 16)
        for (int z = -seen; z <= seen; z += 16)
          for (int y = 0; y <= deep; y += 16) force_node({x, 4990 - y, z});
      // A long detour is only announced at first. The same line typed again takes it, so the order
      // of these two checks matters.
      CHECK(contains(anna.line("walk 7 4940 -42"), "the only way there is about "));
      CHECK(anna.line("walk 7 4940 -42").starts_with("at (7,4939.5,-42)"));
    }};

// Knowing the storey above must not draw the walk upwards: the goal has to be reached at y =
// 26704.5, where the walk began.
const Test own_floor{
    "a far place that is free on one's own floor is looked for there, also where the floor above is known", [] {
      GameOptions options = with_levels();
      options.seed = 7001;
      Game game(options);
      Hand anna(game, "anna");
      type_lines(anna, {"say /level 167", "go 250 26704.5 20", "wait 1"});
      // Makes 10 x 11 columns in two layers. 26704 is the lowest node of its block, so adding 16
      // gives the block right above.
      for (int x = 128; x <= 272; x += 16)
        for (int z = -112; z <= 48; z += 16)
          for (const int up : {0, 16}) force_node({x, 26704 + up, z});
      CHECK(contains(anna.line("walk 181 -60"), "at (181,26704.5,-60)"));
    }};

// From z = 1367 to 1400 there are 33 nodes, and all 33 are left: the walk stops at the window and
// doesn't let the body fall.
const Test high_up{
    "who looks down from a window reads that only a drop leads on", [] {
      GameOptions options = with_levels();
      options.seed = 301;
      Game game(options);
      Hand anna(game, "anna");
      anna.wait(1);
      type_lines(anna, {"say /level 31", "go -69 4990.5 1367", "wait 0.5 0.1"});
      CHECK(contains(anna.line("walk -69 1400"), "stopped by a deep drop; 33 left"));
    }};

// The wider active range replaces the 1 of with_levels. The first walk brings the portal into
// sight, and the second has to remember it; arriving on level 167 proves that the portal was
// entered.
const Test high_portal{
    "a walk to a portal that was seen on the way leads into its room, and not onto the roof above it", [] {
      GameOptions options = with_levels({{"active_block_range", "4"}});
      options.seed = 99;
      Game game(options);
      Hand anna(game, "anna");
      anna.wait(1);
      type_lines(anna, {"go 1204.4 24609.5 1292", "wait 1 0.1", "turn east", "walk 1234 1292", "walk portal"});
      SAME(br_core::get_level(anna.player().pos()), 167);
    }};

// The hand gets no name here, so that joining happens by a typed line whose answer can be compared
// with the real place.
const Test newcomer{
    "who joins for the first time reads where the game has put them", [] {
      Game game(with_levels());
      Hand anna(game);
      const std::string joined = anna.line("join anna");
      SAME(joined, cat("joined anna at ", place_text(anna.player().pos())));
    }};

// The portal stands 3 nodes ahead, but the walk is 30 long, so most of it is still to go when the
// player is carried off.
const Test arrival{
    "who walks into a portal stands still at its other end", [] {
      Game game(with_levels());
      Hand anna(game, "anna");
      anna.wait(1);
      type_lines(anna,
          {"go 0 -4 0", "wait 1 0.1", "turn north", "set 0 -4 3 br_core:portal_0", "set 0 -3 3 br_core:portal_0",
              "walk 30"});
      SAME(br_core::get_level(anna.player().pos()), 1);
      // A walk that went on would end near z = 30, which is 27 away and fails; standing still
      // leaves the player within 5.
      CHECK(std::abs(anna.player().pos().z - 3) < 5);
    }};

// The number of the level is 0 before and after, so it can't show the move. The answer itself has
// to tell of it.
const Test nearby{
    "whom a portal brings to another place of the same level, they are told so", [] {
      Game game(with_levels());
      Hand anna(game, "anna");
      anna.wait(1);
      type_lines(anna, {"go 0 -4 0", "wait 1 0.1", "set 0 -4 3 br_core:portal_1", "set 0 -3 3 br_core:portal_1"});
      CHECK(contains(anna.line("walk portal"), "the portal has brought you here"));
      SAME(br_core::get_level(anna.player().pos()), 0);
    }};

// The other end lies so close that the player could walk straight back in. The walk has to end
// after the first passage.
const Test back_and_forth{
    "whom a portal puts down a step before itself, they are told so, and not led into it again and again", [] {
      GameOptions options = with_levels();
      options.seed = 4411;
      Game game(options);
      Person anna(game);
      type_lines(anna, {"join anna", "wait 1", "/level 12", "go -60 1910.5 1190", "turn north", "random 87"});
      const std::string walked = anna.line("walk portal");
      SAME(contains(walked, "the portal has brought you here") ? "" : walked, "");
      // Holding the key to go on may still lead into the portal, and then the change of place must
      // be told as well.
      CHECK(contains(anna.line("keys up; wait 1"), "you are somewhere else"));
    }};

// The portal is right in front of the player, so only its being invisible can keep it out of the
// answer.
const Test invisible{
    "who looks for a portal isn't told of one that nobody can see", [] {
      Game game(with_levels());
      Hand anna(game, "anna");
      anna.wait(1);
      type_lines(anna, {"go 0 -4 0", "wait 1 0.1", "turn north", "set 0 -4 3 br_core:portal_1_invis"});
      std::string answer;
      // A refusal may come as an exception or as an answer; both end up in the same text for the
      // check.
      try {
        answer = anna.line("walk portal");
      } catch (const std::runtime_error& error) {
        answer = error.what();
      }
      SAME(answer, "no portal can be seen from here");
    }};

// Concrete closes all four sides at the heights -4 and -3, where the body is. To the north the
// node at -2 stays open, so that the portal, three nodes tall and 22 away, can be seen but not
// reached.
const Test behind_glass{
    "who can't get to a portal far off reads so, and isn't taken for carried away", [] {
      Game game(with_levels());
      Hand anna(game, "anna");
      anna.wait(1);
      type_lines(anna,
          {"go 0 -4 0", "wait 1 0.1", "turn north", "set 0 -4 22 br_core:portal_0", "set 0 -3 22 br_core:portal_0",
              "set 0 -2 22 br_core:portal_0", "set 0 -4 1 br_core:concrete_white", "set 0 -3 1 br_core:concrete_white",
              "set 0 -1 1 br_core:concrete_white", "set -1 -4 0 br_core:concrete_white",
              "set 1 -4 0 br_core:concrete_white", "set 0 -4 -1 br_core:concrete_white",
              "set -1 -3 0 br_core:concrete_white", "set 1 -3 0 br_core:concrete_white",
              "set 0 -3 -1 br_core:concrete_white"});
      CHECK(contains(anna.line("walk portal"), "still out of reach: "));
    }};

// One name has to come up in each place: when an item is given, chosen by a part of its name,
// lying in the world, or refused for digging.
const Test names{
    "things are called alike on the wall, on the ground and in the pocket", [] {
      Game game(with_levels());
      Hand anna(game, "anna");
      anna.wait(1);
      SAME(anna.line("give br_core:ladder_steel_0"), "got Ladder steel 0 (br_core:ladder_steel_0)");
      CHECK(contains(anna.line("say /give anna br_core:concrete_grey 3"), "anna got 3 Concrete grey."));
      // Far more than can be handed out at once: the answer must name the limit and not claim a
      // success.
      CHECK(contains(anna.line("say /give anna br_core:concrete_grey 200000"), " of them can be given at once"));
      SAME(anna.line("slot ladder"), "slot 2 Ladder steel 0");
      type_lines(anna, {"go 0 -4 0", "wait 1 0.1", "set 0 -4 2 br_core:loot_area_0"});
      SAME(called(get_node({0, -4, 2}).name), "Loot area 0");
      Person ben(game);
      ben.line("join ben");
      CHECK(ben.line("dig light").starts_with("can't: Ceiling light 0 at ("));
    }};

// Starts 8 nodes short of the bound at x = 30928.
const Test edge{
    "the relocator leads nobody out of the world", [] {
      Game game(with_levels());
      Hand anna(game, "anna");
      type_lines(anna, {"wait 1", "slot relocator", "go 30920 -4 0", "wait 1 0.1"});
      // Each use begins where the last one ended, so the place is checked after every one and not
      // just at the end.
      for (int i = 0; i < 20; ++i) {
        anna.line("place");
        CHECK(anna.player().pos().x < 30928);
      }
    }};

// Uses the relocator 40 times on each of two levels without waiting in between, so that many uses
// begin in the middle of a fall.
const Test falling{
    "who is relocated while they still fall from the last time, or into a pool, is told where they are", [] {
      Game game(with_levels());
      Hand anna(game, "anna");
      for (const char* level : {"say /level 31", "say /level 37"}) {
        type_lines(anna, {level, "wait 1", "slot relocator"});
        for (int i = 0; i < 40; ++i) {
          const Vec from = anna.player().pos();
          const std::string told = anna.line("place");  // at times there is no other place
          // More than 2 nodes count as relocated; a shorter way may come from falling or drifting
          // alone.
          const bool is_moved = distance(from, anna.player().pos()) > 2;
          // Fails only if the player was moved and yet reads "nothing changes". Where nobody was
          // moved, either answer is right.
          SAME(is_moved && contains(told, "nothing changes") ? told : "", "");
        }
      }
    }};

// While sneak is held, the relocator must do nothing and say why, the second time as well as the
// first.
const Test sneaking{
    "the relocator minds the sneak key from the moment when it is held or let go, and that is told", [] {
      Game game(with_levels());
      Hand anna(game, "anna");
      type_lines(anna, {"wait 1", "say /level 12", "wait 1", "slot relocator", "keys sneak"});
      for (int i = 0; i < 2; ++i)
        SAME(anna.line("place"), "nothing changes; you hold the sneak key, and keys lets it go");
      // Without names after it, the line lets all keys go, and the next use has to work at once.
      anna.line("keys");
      CHECK(anna.line("place").starts_with("at ("));
    }};

// Both are put at the same place, so the distance is nothing and the friend must be described as
// beside one.
const Test told{
    "each level is told, but no time, and a friend in the same place is beside one", [] {
      Game game(with_levels());
      Person anna(game, true);
      type_lines(anna, {"join ben", "go 3 1 3", "wait 1", "join anna", "go 3 1 3", "wait 1"});
      const std::string seen = anna.line("look");
      // On a failure the missing words are shown against the whole look.
      for (const char* words : {"\nyou are on level 0\n", "ben, beside you"})
        SAME(contains(seen, words) ? words : seen, words);
      // The clock would appear as an hour with a colon.
      CHECK(!contains(seen, "11:"));
    }};

// The battery lasts 60 seconds, so a wait of 65 is sure to see it run out. The message has to come
// within the answer to that wait.
const Test flashlight{
    "whose flashlight goes out reads that it is empty, and what fills it", [] {
      Game game(with_levels());
      Person anna(game, true);
      type_lines(anna, {"join anna", "wait 1", "slot 1", "place"});
      const std::string told = anna.line("wait 65 0.1");
      SAME(contains(told, "its battery is empty: it lasts a minute, and fills up") ? "" : told, "");
    }};

// One person plays both: ben stays on level 2 while anna, on level 17, does the waiting.
const Test steps_elsewhere{
    "who is on another level isn't held up by the steps that a friend hears behind them", [] {
      Game game(with_levels());
      Person anna(game, true);
      type_lines(anna, {"join ben", "say /level 2", "join anna", "say /level 17", "wait 1"});
      // Each wait must last its full 60 seconds; one cut short by ben's footsteps would answer
      // something else.
      for (int i = 0; i < 4; ++i) SAME(anna.line("wait 60"), "waited 60 s");
      // Shows that the steps were really heard in that time, as otherwise the waits above would
      // prove nothing.
      CHECK(contains(anna.line("as ben"), "You hear footsteps."));
    }};

}  // namespace
}  // namespace lumquist
