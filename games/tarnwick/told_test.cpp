// What lines answer: what has happened, or why nothing has.
#include "engine/testing/type_lines.h"
#include "engine/terminal/person.h"
#include "tarnwick.h"
#include "testing/flat_land.h"
#include "testing/typist.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick {
namespace {

// The key place is held for a second and let go by the bare "keys", which throws the spear. If the
// throw counted as wear or loss of a tool, a message about it would turn up in one of the next
// answers, so the test looks at the wait that follows.
const Test spear{
    "a thrown spear isn't worn out", [] {
      Game game("tarnwick");
      Person anna(game, true);
      // The last line leaves the key place down, and it stays down across lines until another
      // "keys" line says otherwise. That is why the wait of one second comes as a line of its own.
      type_lines(anna, {"join anna", "clock 0.4", "give wex_weaponry:spear_iron", "turn 0 20", "keys place"});
      anna.line("wait 1");
      anna.line("keys");
      // The whole answer is compared here, not a part of it. One more word about the spear, and be
      // it on a second line, makes the test fail.
      SAME(anna.line("wait 1"), "waited 1 s");
    }};

// One scene of the large tables below: lines to type into a new game, and words that the answer to
// the last of them has to contain. Tests that need an exact answer, or look at the world
// afterwards, don't use it and write out their own steps.
struct Row {
  // Typed from first to last. With an empty list the answer would stay empty, and only an empty
  // "last" could be found in it.
  std::vector<const char*> lines;
  const char* last;  // in the answer to the last one

  // Each call makes a game of its own, so rows can't disturb one another and may stand in any
  // order. Anna starts at (0,8.5,0): the ground nodes lie at y = 8, their upper side is at 8.5,
  // and the first free node above them is y = 9. That is why rows put things at y = 9 and dig
  // holes at y = 8.
  void check() const {
    Game game("tarnwick");
    Person anna(game, true);
    // The start that all rows share. Clock 0.4 is by day, as the rows on beds show, which are told
    // that one can only sleep at night. A row that needs the dark sets the clock itself.
    type_lines(anna, {"join anna", "go 0 0", "clock 0.4", "wait 1"});
    std::string answer;
    // The answer is overwritten with each line, so only the last one is looked at; to check an
    // earlier one, end the row there. The typed line goes before it as "> line", which also
    // belongs to the text that is searched. Thanks to this a row can ask for "\nused Iron Hoe":
    // there is a line break before the answer even when those are its first words.
    for (const char* line : lines) answer = cat("> ", line, "\n", anna.line(line));
    // When the words are found, both sides are empty and equal. When they are missing, the whole
    // answer is compared with "", so the mismatch carries what was really said. The tests below
    // use the same form, and turn it round, as in "? told : \"\"", where words must not appear.
    SAME(contains(answer, last) ? "" : answer, "");
  }
};

// The death has to fall into the time that the move takes: what is already in the barrel must be
// told as moved, and the death as well. An answer that gave only the death would leave her to look
// for her things on the ground.
const Test dying{
    "who dies while they fill a barrel reads that their things went into the barrel", [] {
      Game game("tarnwick");
      Person anna(game, true);
      type_lines(anna, {"join anna", "go 0 0", "set 2 9 0 kyr_barrels:barrel_closed"});
      // Eight different kinds, which can't share a stack, so "move all" has eight stacks to carry
      // over and not just one.
      for (const char* item : {"dirt", "stone", "cobble", "sand", "gravel", "wood", "stick", "coal_lump"})
        anna.line(cat("give kyr_core:", item));
      type_lines(anna, {"aim barrel", "place", "set 0 9 0 kyr_core:lava_source"});
      // 23 waits of 0.1 s make 2.3 s in the lava at her feet. She has to be badly burnt by then
      // but still alive, since "you died" is looked for in the answer to the move and not in those
      // to the waits. If the damage by lava or her health changes, this number has to change with
      // it.
      for (int i = 0; i < 23; ++i) anna.line("wait 0.1");
      const std::string answer = anna.line("move all barrel");
      // Both parts must be in the one answer: something went to the barrel, and she died.
      SAME(contains(answer, ": barrel\n") && contains(answer, "you died") ? "" : answer, "");
    }};

// Two cases with the same three in a row. First the wolf isn't yet in the line when she aims, and
// gets into it while she draws; then it is there from the start. The words differ: "has come into
// the line" against "stands in the line".
const Test dog_in_line{
    "an archer reads that their own wolf stands in the line, and doesn't shoot it", [] {
      Game game("tarnwick");
      Person anna(game, true);
      // A bone doesn't tame a wolf for certain, so the line that feeds it is repeated 30 times,
      // with 60 bones in the hand. The number before a line says how often it is typed.
      type_lines(anna,
          {"join anna", "go 0 0", "clock 0.4", "wait 1", "say /summon mobs_yrm:wolf 0,9,3",
              "give \"kyr_mobitems:bone 60\"", "30 aim wolf; place", "give kyr_bows:bow", "give kyr_bows:arrow"});
      anna.line("aim wolf");
      // The wolf may have moved since it was summoned, so everything after this is placed from
      // where it really is and not from (0,9,3).
      const Vec wolf = anna.hand().target().target().pos();
      // Five nodes before the wolf. With the cow two nodes behind it, that makes 5 + 2 = 7, the "7
      // ahead" in the answers below.
      anna.line(cat("go ", wolf.x, " ", wolf.y, " ", wolf.z - 5));
      anna.line(cat("say /summon mobs_yrm:cow ", wolf + Vec{0, 1, 2}));  // it comes down while the bow is drawn
      anna.line("slot bow");
      // The cow is still in the air at this moment, and the look to it passes over the wolf. So
      // nothing is said of the wolf yet.
      SAME(anna.line("aim cow"), "looks at Cow, 7 ahead, out of reach");
      // While the bow is drawn, the cow comes down behind the wolf, and the line to it sinks with
      // it. The shot has to be called off at its end, not just checked at its beginning.
      SAME(anna.line("place 1"), "can't: Wolf has come into the line to Cow");
      // The same line as before, but the cow stands on the ground now, so the wolf is told as soon
      // as she aims.
      SAME(anna.line("aim cow"), "looks at Cow, 7 ahead, out of reach; Wolf stands in the line");
      SAME(anna.line("place 1"), "can't: Wolf stands in the line to Cow");
    }};

// The golem and the villager aren't hers, unlike the wolf above, and still hold back the shot.
// They stand at z = 4, halfway to the cow at z = 8.
const Test golem_in_line{
    "an archer doesn't shoot the golem or the villager who stands between them and their prey", [] {
      for (const char* between : {"iron_golem", "villager"}) {
        Game game("tarnwick");
        Person anna(game, true);
        // A braced list in a loop needs elements of one type. As cat() gives a std::string, the
        // plain words beside it are wrapped in one, too.
        for (const std::string& line : {std::string("join anna"), std::string("go 0 0"), std::string("clock 0.4"),
                 std::string("wait 1"), cat("say /summon mobs_yrm:", between, " 0,9,4"),
                 std::string("say /summon mobs_yrm:cow 0,9,8"), std::string("give kyr_bows:bow"),
                 std::string("give kyr_bows:arrow"), std::string("slot bow"), std::string("aim cow")})
          anna.line(line);
        const std::string told = anna.line("place 1");
        // Both wordings will do, for the one between can walk: it may stand in the line from the
        // start or get into it while she draws.
        SAME(contains(told, "in the line to Cow") || contains(told, "into the line to Cow") ? "" : told, "");
      }
    }};

// A horse that belongs to nobody is a warning and no ban. The warning ends the line, so "place 1"
// after the semicolon isn't done; typed again by itself, it shoots, and the arrow meets the horse.
const Test animal_in_line{
    "an archer who aims at a zombie reads of the horse before it, and shoots when they want to all the same", [] {
      // A Typist has joined as anna already, so the lines begin without "join anna".
      Typist anna;
      type_lines(anna,
          {"go 0 0", "clock 0", "turn north", "give kyr_bows:bow", "give kyr_bows:arrow", "slot bow",
              "say /summon mobs_yrm:horse 0,9,3", "say /summon mobs_yrm:zombie 0,9,8"});
      // The two are set in the order in which they stand, so the warning is read before the shot.
      // Swapped, the bare "place 1" would come while she hasn't aimed at the zombie yet.
      const std::string warned = anna.line("aim zombie; place 1"), shot = anna.line("place 1");
      // The first answer must name both the horse and what was left undone, the second must show
      // that the horse was hit.
      const bool is_told = contains(warned, ", behind Horse; not done: place 1") && contains(shot, "Horse health");
      SAME(is_told ? "" : cat(warned, "\n", shot), "");
    }};

// She stands on a single stone whose upper side is at 16.5, with the ground at 8.5: the cow is 8
// nodes below her and hardly more than a node aside. From so steep an angle a small error in the
// aim puts the arrow into the ground beside it.
const Test below_feet{
    "an archer at the edge of a pit hits who stands on its ground half a node aside, and not the ground", [] {
      Typist anna;
      // The stone at z = 0 reaches to z = 0.5. At z = 0.7 her middle is already past its edge
      // while she is still held by it, so the stone isn't in the way when she looks down at
      // (0.2,9,1.2).
      type_lines(anna,
          {"set 0 16 0 kyr_core:stone", "go 0 16.5 0.7", "clock 0.4", "turn north", "give kyr_bows:bow",
              "give kyr_bows:arrow", "slot bow", "say /summon mobs_yrm:cow 0.2,9,1.2", "aim cow"});
      const std::string told = anna.line("place 1");
      SAME(contains(told, "Cow health") ? "" : told, "");
    }};

// First she is told where the creature is and which line leads there; then that very line is
// typed, and after it the same "walk cow" works.
const Test far_creature{
    "who names a creature that is too far away to walk up to it reads how they get there", [] {
      Typist anna;
      // Must be set before the lines are typed, as they are to run with this value.
      settings().set("active_block_range", 8);
      // Seven points along the way, z = 0, 15, 30 and so on up to 90, so that the stretch on which
      // the cows stand is kept up although nobody is near it.
      for (int z = 0; z <= 90; z += 15) force_node({0, 9, z});
      // The cow at 90 is summoned before the one at 75. If the answer went by the order in which
      // they appeared and not by distance, it would name 90.
      type_lines(anna, {"go 0 0", "clock 0.4", "say /summon mobs_yrm:cow 0,9,90", "say /summon mobs_yrm:cow 0,9,75"});
      // The answer holds a line to type, "walk 0 75", with the numbers of the nearer cow.
      SAME(anna.line("walk cow"), "can't: Cow is still 75 away: walk 0 75 leads there");
      anna.line("walk 0 75");
      const std::string told = anna.line("walk cow");
      SAME(contains(told, "aims at Cow") ? "" : told, "");
    }};

// The apple makes the horse hers. Feeding it takes her up to it, so "go 0 0" brings her back to
// where horse and cow stand one behind the other, at 4 and at 8.
const Test horse_in_line{
    "nobody throws a harmful potion at their own horse in the line", [] {
      Game game("tarnwick");
      Person anna(game, true);
      type_lines(anna,
          {"join anna", "go 0 0", "clock 0.4", "wait 1", "say /summon mobs_yrm:horse 0,9,4",
              "say /summon mobs_yrm:cow 0,9,8", "give kyr_core:apple", "aim horse; place", "go 0 0",
              "give kyr_potions:poison_splash", "slot poison", "aim cow"});
      // The exact answer, so nothing else may have happened: had the potion been thrown, there
      // would be more to tell.
      SAME(anna.line("use"), "can't: Horse stands in the line to Cow");
    }};

// The target is 12 ahead and the cow 15, so the arrow does stop before the cow. But she has aimed
// at the target, and what she aims at isn't an obstacle.
const Test target_before_cow{
    "whoever hits the target at which they have aimed isn't told that it keeps the arrow from a cow behind it", [] {
      Game game("tarnwick");
      Person anna(game, true);
      type_lines(anna,
          {"join anna", "go 0 0", "clock 0.4", "wait 1", "set 0 9 12 kyr_target:target_off", "give kyr_bows:bow",
              "give kyr_bows:arrow", "slot bow", "say /summon mobs_yrm:cow 0,9,15", "aim target"});
      const std::string told = anna.line("place 1");
      // Turned round: the answer is good when the words are missing, and it is shown when they are
      // there.
      SAME(contains(told, "in the line") ? told : "", "");
    }};

// At which they look afterwards.
Object tame_wolf(Person& anna) {
  // The wolf is fed up to 30 times, since one bone may not be enough. "join anna" is among the
  // lines, so this wants a Person who hasn't joined yet and not a Typist.
  type_lines(anna,
      {"join anna", "go 0 0", "clock 0.4", "wait 1", "say /summon mobs_yrm:wolf 0,9,3", "give \"kyr_mobitems:bone 60\"",
          "30 aim wolf; place", "aim wolf"});
  // This is what the last line has aimed at. If another line is put behind "aim wolf", the callers
  // may get something else than the wolf.
  return anna.hand().target().target();
}

// The lava goes where the wolf stands. The answer has to name the pet and the cause of its death.
const Test fallen_pet{
    "whose wolf dies before their eyes reads it, and of what", [] {
      Game game("tarnwick");
      Person anna(game, true);
      // A position on the ground has y = 8.5, right on the border between the nodes 8 and 9. Half
      // a node more leads clearly into the node in which the wolf stands.
      const Vec wolf = tame_wolf(anna).pos() + Vec{0, 0.5, 0};
      anna.line(cat("set ", node_at(wolf).x, " 9 ", node_at(wolf).z, " kyr_core:lava_source"));
      std::string told;
      // Up to 9 waits of 5 s, 45 s together. The answers are added up, as a wait may be cut short
      // by something else and the death may be told in a later one.
      for (int i = 0; i < 9 && !contains(told, "dies"); ++i) told += anna.line("wait 5");
      // In lava it also catches fire, and either of the two may deal the last blow.
      SAME(contains(told, "your Wolf dies: lava") || contains(told, "your Wolf dies: fire") ? "" : told, "");
    }};

// Two deaths of the same kind within one wait are told in one line with their number, instead of
// the same line twice or just the first.
const Test fallen_pets{
    "whose pets die together reads of each of them", [] {
      Game game("tarnwick");
      Person anna(game, true);
      // The second wolf is summoned after the first one was fed, and the feeding is repeated for
      // it. At the end she goes to z = -6, out of the search below.
      type_lines(anna,
          {"join anna", "go 0 0", "clock 0.4", "wait 1", "give \"kyr_mobitems:bone 60\"",
              "say /summon mobs_yrm:wolf 0,9,3", "30 aim wolf; place", "say /summon mobs_yrm:wolf 2,9,3",
              "30 aim wolf; place", "go 0 -6"});
      // The search reaches 5 nodes round (1,9,2). Anna at (0,8.5,-6) is about 8 away from there,
      // so she isn't among those found and no lava is set at her feet. Whoever moves her nearer
      // must make the radius smaller.
      for (const Object pet : objects_near({1, 9, 2}, 5))
        set_node(node_at(pet.pos() + Vec{0, 0.5, 0}), {"kyr_core:lava_source"});
      // One wait for both. With two waits each death could be told by itself, and the number would
      // never be needed.
      const std::string told = anna.line("wait 5");
      SAME(contains(told, "your Wolf dies (2 of them): ") ? "" : told, "");
    }};

// The death is told as soon as it happens, while the body still lies there. Her way off and back
// again passes through the moment at which the wolf is gone for good, and that must not count as a
// second death.
const Test pet_left_dying{
    "who is gone before their dying wolf lies still reads of it once, and not again when they come back", [] {
      Game game("tarnwick");
      Person anna(game, true);
      const Object wolf = tame_wolf(anna);
      set_node(node_at(wolf.pos() + Vec{0, 0.5, 0}), {"kyr_core:lava_source"});
      std::string told;
      // Steps of 0.1 s, up to 10 s, and each answer replaces the one before. The loop ends with
      // the very answer that tells the death, so hardly any time passes before she leaves; with
      // steps of 5 s the wolf would long lie still.
      for (int i = 0; i < 100 && !contains(told, "dies"); ++i) told = anna.line("wait 0.1");
      SAME(contains(told, "your Wolf dies: lava") || contains(told, "your Wolf dies: fire") ? "" : told, "");
      told.clear();
      // 300 nodes are far enough to lose sight of it, and z = -6 is near enough to see it again.
      // All four answers are gathered, so it doesn't matter at which of them a second report would
      // come.
      for (const char* line : {"go 0 300", "wait 5", "go 0 -6", "wait 5"}) told += anna.line(line);
      SAME(contains(told, "dies") ? told : "", "");
    }};

// The key place commands a dog to sit or to stand up, and it also eats, draws and empties. With
// such a thing in the hand the key has to be for the thing, also when the look meets the dog.
const Test passed_pet{
    "a dog before which somebody eats, draws a bow or empties a bucket isn't told to sit", [] {
      Game game("tarnwick");
      Person anna(game, true);
      tame_wolf(anna);
      // One more "place" is a command to it and would turn it over. So it is given only if the
      // wolf sits after the taming, and the test starts with a standing one.
      if (contains(anna.line("aim wolf"), "sits")) anna.line("place");
      // The hunger of 5 lets her eat; with a full stomach the bread would be refused and prove
      // nothing. The last line turns her look back to the wolf.
      type_lines(anna,
          {"give kyr_farming:bread", "give kyr_bows:bow", "give kyr_bows:arrow", "give kyr_buckets:bucket_water",
              "say /hunger anna 5", "aim wolf"});
      // Three ways to name the thing: taken into the hand by a line before, named by a part of its
      // name, and named in full with the time left out.
      for (const char* line : {"slot bread; place 2", "place bow 1", "place water bucket"}) {
        anna.line(line);
        const std::string told = anna.line("aim wolf");
        // It must still be the wolf at which she aims, and it must not sit. The line is put before
        // the answer, as the three differ only by it.
        SAME(contains(told, "aims at Wolf") && !contains(told, "sits") ? "" : cat(line, ": ", told), "");
      }
    }};

// Her dog sits, and ben stands beside it with a sword.
struct DogAndKiller {
  // The order of the members matters. They are made from top to bottom: the game, then anna, who
  // needs it, and then ben, for whose sake tame_dog() types lines as anna. If ben stood higher,
  // tame_dog() would use an anna who doesn't exist yet.
  Game game{"tarnwick"};
  Person anna{game, true};
  Hand ben;

  // The scene is complete when the constructor returns: the dog is tame and sits, and ben aims at
  // it. The tests only have to take anna away and call kill().
  DogAndKiller() : ben(tame_dog()) {}
  // Two blows with the diamond sword, at what ben has aimed at since the beginning. The second
  // between them is longer than the full punch interval of 0.62 s that a row further down reads
  // from this kind of sword, so the second blow has its force again.
  void kill() {
    ben.hit();
    ben.wait(1);
    ben.hit();
  }

 private:
  Hand tame_dog() {
    // Anna joins here, so a test that uses this scene doesn't type "join anna" at its start.
    const Object wolf = tame_wolf(anna);
    // The dog has to sit, or it would follow anna when she goes and ben would strike at nothing.
    // "place" turns it over, so it is typed only when the dog doesn't sit yet.
    if (!contains(anna.line("aim wolf"), "sits")) anna.line("place");
    Hand killer(game, "ben");
    // Two nodes beside the dog, near enough to strike. The aim is set now and kept until kill().
    killer.go(wolf.pos() + Vec{0, 0, 2}).holds("kyr_tools:sword_diamond").aim(wolf);
    return killer;
  }
};

// She is 90 nodes off, so she can't see the death. The report says "far away" and names ben, who
// did it, in the place where the other tests read lava or fire.
const Test pet_at_home{
    "whose dog is killed at home, far from them, reads it too", [] {
      DogAndKiller scene;
      Person& anna = scene.anna;
      // This has to come before kill(), for the point is that she is far away at that moment.
      anna.line("go 0 90");
      scene.kill();
      const std::string told = anna.line("wait 1");
      SAME(contains(told, "your Wolf dies far away: ben") ? "" : told, "");
    }};

// Nobody can be told anything while they are out of the game, so it has to be kept until they come
// back, and be dropped once it was told.
const Test pet_without_owner{
    "whose dog is killed while they are out of the game reads it once when they come back", [] {
      DogAndKiller scene;
      Person& anna = scene.anna;
      anna.line("leave");
      scene.kill();
      // Anna has left, so it is ben who lets the time pass in which the death takes its course.
      scene.ben.wait(1);
      // The news may stand in the answer to the join itself or in what "told" lists, and either
      // place will do. So both answers are put together and searched as one.
      const std::string words = "Died while you were away: Wolf", told = cat(anna.line("join anna"), anna.line("told"));
      SAME(contains(told, words) ? "" : told, "");
      anna.line("leave");
      // Leaving and joining a second time must bring nothing more, in neither of the two.
      CHECK(!contains(cat(anna.line("join anna"), anna.line("told")), words));
    }};

// With wheat in the hand.
void tame_horse(Person& anna) {
  // As in tame_wolf(), "join anna" is among the lines, so the caller must not have joined. The
  // wheat is the first thing she gets and therefore lies in the hand.
  type_lines(anna,
      {"join anna", "go 0 0", "clock 0.4", "wait 1", "give \"kyr_farming:wheat_item 60\"",
          "say /summon mobs_yrm:horse 0,9,3"});
  // The condition types "aim horse" anew each time, since the horse walks about, and its answer
  // tells whether the horse is tame. Only if not, she feeds it. So at the end she looks at the
  // horse, and "place" by itself would go to it. After 30 tries the loop gives up.
  for (int i = 0; i < 30 && !contains(anna.line("aim horse"), "tame, has no saddle"); ++i) anna.line("place");
}

// The horse follows the wheat that tame_horse() leaves in her hand. On a short way it keeps up, on
// a long one it doesn't, and she should learn where it was lost.
const Test outrun_horse{
    "who leads their horse by its food and outruns it reads where it was, and none when it keeps up", [] {
      Game game("tarnwick");
      Person anna(game, true);
      tame_horse(anna);
      // 20 nodes and no report: that it lags a little isn't worth a word.
      CHECK(!contains(anna.line("walk 0 -20"), "has fallen behind"));
      // From z = -20 to -140, 120 nodes in one line. The report gives a position, of which only
      // the opening bracket is compared, since where the horse gives up isn't the same each time.
      const std::string told = anna.line("walk 0 -140");
      SAME(contains(told, "your Horse has fallen behind, at (") ? "" : told, "");
      // It was told once and is still behind. Walking on must not repeat it.
      CHECK(!contains(anna.line("walk 5"), "has fallen behind"));
    }};

// The place of the horse must outlast both the distance, at which it can't be seen any more, and a
// restart of the game.
const Test left_horse{
    "who has left their horse somewhere finds it again by its name, also after a restart", [] {
      // The folder keeps the world over the restart. It is declared before the game, so it is also
      // destroyed after it and is there as long as the game needs it.
      const TestFolder folder;
      Game game(flat_land(folder));
      Person anna(game, true);
      tame_horse(anna);
      // With slot 9 the wheat leaves her hand, or the horse would come after her. Then 400 nodes
      // lie between them before the game is started again, and she has to join anew.
      type_lines(anna, {"place", "slot 9", "go 0 -400", "wait 3", "restart", "join anna"});
      const std::string question = anna.line("walk horse");
      // Only the first two digits are compared. The horse stands a few nodes from where it was
      // summoned, at z = 3: from z = -400 that is about 403, and with some steps aside it stays
      // within 400 to 409.
      SAME(contains(question, "no horse can be seen from here, and the nearest of yours is 40") ? "" : question, "");
      std::string told;
      // The first "walk horse" only answered with what is known. Typed again it leads there, and
      // as the way is long, up to eight lines may be needed until she stands before it.
      for (int i = 0; i < 8 && !contains(told, "aims at Horse"); ++i) told = anna.line("walk horse");
      SAME(contains(told, "aims at Horse") ? "" : told, "");
    }};

// A single blow beside her. The wound is news once; that the wolf still has 9 a second later is
// none.
const Test wounded_pet{
    "whose dog is hurt beside them reads of it once", [] {
      Game game("tarnwick");
      Person anna(game, true);
      type_lines(anna,
          {"join anna", "go 0 0", "clock 0.4", "wait 1", "give \"kyr_mobitems:bone 60\"",
              "say /summon mobs_yrm:wolf 0,9,3", "30 aim wolf; place", "slot 9"});
      // The feeding line aimed at the wolf last, and "slot 9" doesn't turn her look, so the target
      // is still the wolf.
      const Object wolf = anna.hand().target().target();
      Hand ben(game, "ben");
      // Ben holds nothing, so his fist takes one point: from 10 down to the 9 in the report.
      ben.go(wolf.pos() + Vec{0, 0, 2}).aim(wolf).hit();
      const std::string told = anna.line("wait 1");
      SAME(contains(told, "your Wolf: health 9") ? "" : told, "");
      CHECK(!contains(anna.line("wait 1"), "your Wolf"));
    }};

// She is 90 nodes away and reads three things in one: that it is hers and far off, what health is
// left to it, and that a fall was the cause.
const Test pet_in_valley{
    "whose dog falls from a height far behind them reads of it", [] {
      Game game("tarnwick");
      Person anna(game, true);
      const Object wolf = tame_wolf(anna);
      // A dog that doesn't sit would follow her or walk off the narrow tower before its floor is
      // dug.
      if (!contains(anna.line("aim wolf"), "sits")) anna.line("place");
      // Two dirt nodes in the air at y = 15. The one at x = 3 is for the wolf, the one at x = 4
      // for ben, who needs a floor of his own when he digs hers away.
      const Pos tower{3, 15, 3};
      for (const int x : {3, 4}) set_node({x, tower.y, tower.z}, {"kyr_core:dirt"});
      // Half a node above the middle is the upper side of the dirt, and 0.01 more keeps the wolf
      // from being set into it.
      teleport(wolf, Vec(tower) + Vec{0, 0.51, 0});
      Hand ben(game, "ben");
      ben.go(Vec(tower) + Vec{1, 0.5, 0});
      anna.line("go 0 90");
      // Up to here nothing has hurt the wolf, so there must be no report; neither moving it up
      // there nor her own way counts.
      CHECK(!contains(anna.line("wait 1"), "your Wolf"));
      // The wolf falls from 15.5 to the ground at 8.5, which is 7 nodes, and has 8 of its 10 left.
      ben.aim(tower).dig();
      const std::string told = anna.line("wait 3");
      SAME(contains(told, "your Wolf, far away: health 8: a fall") ? "" : told, "");
      CHECK(!contains(anna.line("wait 1"), "your Wolf"));
    }};

// The first of several tables with the same form. A row can be read as a story: the lines make a
// small scene near (0,9,0), the last one does what the row is about, and the words below are what
// she must be able to read. Many rows are the counterpart of another, such as the rail with a free
// end, on which the cart moves off, and the one between two stones, on which nothing changes.
const Test told{
    "what somebody does is told, and when nothing happens, then why", [] {
      // Some numbers come back in many rows. Pockets hold 36 stacks of 64, which is 2304
      // cobblestone, so that amount leaves no room at all; 2240 are 35 stacks and leave one slot,
      // 2176 leave two. In "kyr_tools:pick_wood 1 65000" the last number is the wear: so high that
      // the tool breaks with the next use. A number after a node, as in "rail_v2 1", says how it
      // is turned. "go" with two numbers finds the ground, with three it also takes the height.
      const Row rows[] = {
          {{"set 2 9 0 kyr_core:stone", "give kyr_itemframes:item_frame", "aim 2 9 0", "place", "give kyr_core:stick",
               "aim frame", "place", "slot 2", "place"},
              "you get Stick"},
          {{"set 0 9 3 kyr_core:stone_with_gold", "set 5 9 5 kyr_core:stone_with_coal", "give kyr_tools:pick_stone",
               "dig ore"},
              "dug Coal Ore"},
          {{"set 1 9 0 kyr_core:stone", "set 1 10 0 kyr_core:stone", "set -1 9 0 kyr_core:stone",
               "set -1 10 0 kyr_core:stone", "set 0 9 1 kyr_core:stone", "set 0 10 1 kyr_core:stone",
               "set 0 9 -1 kyr_core:stone", "set 0 10 -1 kyr_core:stone", "give \"kyr_core:cobble 9\"",
               "place cobblestone 0 11 1", "place cobblestone 0 11 0"},
              "placed 1 Cobblestone"},
          {{"set 2 9 0 kyr_core:stone", "give kyr_itemframes:item_frame", "aim 2 9 0", "place", "give kyr_core:stick",
               "place stick 1 9 0"},
              "Item Frame at (1,9,0) is in the way; to use Stick on it: aim 1 9 0; place"},
          {{"set 2 7 0 kyr_core:stone_with_diamond", "give kyr_torches:torch", "place torch 2 7 0"},
              "can't: (2,7,0) lies behind Grass Block"},
          {{"say /summon mobs_yrm:villager 0,9,2", "give \"kyr_farming:bread 9\"", "aim villager", "place",
               "aim villager", "place"},
              "Villager has eaten enough"},
          {{"set 0 9 2 kyr_minecarts:rail_v2", "set 0 9 3 kyr_minecarts:rail_v2", "give kyr_minecarts:minecart",
               "aim 0 9 2", "place", "aim minecart", "hit"},
              "Minecart moves off"},
          {{"set 0 9 1 kyr_minecarts:rail_v2", "set 0 9 2 kyr_minecarts:rail_v2", "set 0 9 3 kyr_core:stone",
               "give kyr_minecarts:minecart", "aim 0 9 2", "place", "aim minecart", "hit"},
              "Minecart rolls back from Stone at (0,9,3)"},
          {{"set 3 9 2 kyr_minecarts:rail_v2 1", "set 4 9 2 kyr_minecarts:rail_v2 1",
               "set 5 9 2 kyr_minecarts:rail_v2 1", "set 6 9 2 kyr_minecarts:rail_v2 1",
               "set 7 9 2 kyr_minecarts:rail_v2 1", "set 8 9 2 kyr_core:stone", "go 9 9 4",
               "give kyr_minecarts:minecart", "aim 7 9 2", "place", "aim minecart", "place", "turn west", "keys up",
               "wait 0.6", "look"},
              "Minecart goes west"},
          {{"set 0 9 1 kyr_core:stone", "set 0 9 2 kyr_minecarts:rail_v2", "set 0 9 3 kyr_core:stone",
               "give kyr_minecarts:minecart", "aim 0 9 2", "place", "aim minecart", "hit"},
              "nothing changes; Minecart stands before Stone at (0,9,3)"},
          {{"set 4 9 0 kyr_core:water_source", "wait 9", "give kyr_crafting_table:crafting_table", "aim ground",
               "place table"},
              "Crafting Table at ("},
          {{"set 0 9 2 kyr_minecarts:rail_v2", "give kyr_minecarts:minecart", "place minecart 0 9 2"},
              "Rail at (0,9,2) is in the way; to use Minecart on it: aim 0 9 2; place"},
          {{"give \"mobs_yrm:sheep 2\"", "give kyr_tools:shears", "place sheep 2 9 0", "place sheep 2 9 3",
               "slot shears", "walk sheep; place", "walk sheep; place"},
              "aims at Sheep (tame, likes Wheat)"},
          {{"give mobs_yrm:wolf", "turn 0 60", "place", "give \"kyr_mobitems:bone 30\"", "aim wolf", "20 place"},
              "Wolf: tame"},
          {{"set 0 9 2 kyr_flowers:tallgrass", "give kyr_torches:torch", "turn 0 30", "place torch"},
              "Torch at (0,9,2)"},
          {{"set 0 9 2 kyr_flowers:tallgrass", "give kyr_lanterns:lantern_floor", "turn 0 30", "place lantern"},
              "Lantern at (0,9,2)"},
          {{"set 0 30 0 kyr_stairs:slab_stone", "go 0 30 0", "give kyr_stairs:slab_stone", "aim 0 30 0 +y", "place"},
              "Double Polished Stone"},
          {{"set 0 10 5 kyr_core:stone", "set 0 10 3 kyr_core:water_source", "give kyr_buckets:bucket_lava", "go 0 0",
               "aim 0 10 5", "place"},
              "Lava Source at (0,10,3)"},
          {{"give 4 repeater"}, "got 4 Redstone Repeater (corvels_delayer:delayer_off_1)"},
          {{"give oak fence gate 2"}, "got 2 Oak Fence Gate (kyr_fences:fence_gate)"},
          {{"give detector rail"}, "got Detector Rail (kyr_minecarts:detector_rail_v2)"},
          {{"set 0 30 0 kyr_stairs:slab_stone", "set 0 32 0 kyr_stairs:slab_stone_top", "go 0 30 0; turn north"},
              "at (0,30,0); at"},
          {{"set 2 9 0 kyr_enchanting:table", "wait 1", "give kyr_tools:sword_iron", "give kyr_tools:axe_iron",
               "aim 2 9 0", "place", "move sword", "move axe"},
              "there is no room for Iron Axe"},
          {{"set 2 9 0 kyr_enchanting:table", "wait 1", "give kyr_books:book", "give kyr_tools:axe_iron", "aim 2 9 0",
               "place", "move book", "move axe"},
              "there is no room for Iron Axe"},
          {{"set 2 9 0 kyr_chests:chest_small", "give kyr_mobitems:saddle", "aim chest; place", "move saddle chest",
               "close", "give kyr_mobitems:saddle", "give \"kyr_core:cobble 2240\"", "aim chest; place", "move all"},
              "there is no room for Saddle"},
          {{"give kyr_mobitems:mutton", "move raw iron"}, "there is no raw iron here to move"},
          {{"give kyr_armor:helmet_iron", "move helmet helmet", "move helmet helmet"}, "there is no other helmet"},
          {{"set 0 9 2 kyr_chests:chest", "give \"kyr_core:cobble 99\"", "aim chest", "place",
               "move all cobblestone chest"},
              "99 Cobblestone: chest"},
          {{"set 0 9 2 kyr_chests:chest", "give \"kyr_core:dirt 70\"", "aim chest", "place",
               "move 9 dirt chest; move 9 dirt chest"},
              "18 Dirt: chest"},
          // What lies at their feet is picked up as soon as a slot is free.
          {{"set 0 9 2 kyr_chests:chest", "give \"kyr_core:dirt 40\"", "give \"kyr_core:cobble 2240\"", "turn down 90",
               "drop 24 cobblestone", "give \"kyr_core:cobble 24\"", "wait 2", "aim chest", "place",
               "move 64 dirt chest"},
              "40 Dirt: chest"},
          {{"give kyr_fishing:fishing_rod", "place 0 9 2"}, "\nused Fishing Rod"},
          {{"give kyr_farming:hoe_iron", "place 0 9 2"}, "\nused Iron Hoe"},
          {{"give kyr_heads:zombie", "turn 0 20", "drop", "wait 1", "hit zombie"},
              "you see no zombie near you, only Zombie Head"},
          {{"say /summon mobs_yrm:zombified_piglin 0,9,9", "walk piglin"},
              "you see no piglin near you, only Zombified Piglin: walk zombified piglin if you mean that"},
          {{"give \"kyr_core:dirt 67\"", "give \"kyr_core:cobble 2176\"", "turn down 90", "drop 24 cobblestone",
               "give \"kyr_core:cobble 24\"", "slot 2", "wait 2", "place -2 9 2 2 9 2"},
              "placed 5 Dirt"},
          {{"give kyr_minecarts:chest_minecart", "place chest 0 9 2"}, "you carry no chest"},
          {{"set 0 8 3 kyr_farming:soil_wet", "set 0 9 3 kyr_farming:wheat", "dig wheat; place seeds"},
              "ahead: walk seeds picks it up"},
          {{"say /summon mobs_yrm:sheep 0,9,2", "give kyr_tools:shears", "9 walk sheep; hit sheep"}, "once; "},
          {{"say /spawn_mob wolf", "aim wolf"}, "Wolf (not tame yet, likes Bone)"},
          {{"say /spawn_mob wolf", "give \"kyr_mobitems:bone 30\"", "30 aim wolf; place", "give kyr_mobitems:porkchop",
               "slot porkchop", "aim wolf; place"},
              "Wolf doesn't want Raw Porkchop, but likes Raw Beef"},
          {{"say /spawn_mob cow", "objects"}, ", likes Wheat, facing"},
          {{"give \"kyr_tools:pick_iron 1 64000\"", "say /pulverize"}, "> say /pulverize\nAn item was pulverized."},
          {{"set 0 9 0 kyr_minecarts:rail_v2", "give kyr_minecarts:chest_minecart", "aim 0 9 0; place",
               "give \"kyr_core:cobble 9\"", "slot cobblestone", "turn down 90; keys jump sneak place; wait 1"},
              "hit it away first"},
          {{"say /summon mobs_yrm:rover 0,9,8", "aim rover", "turn up 6", "wait 5"},
              "waited 0.1 s; stopped by \"You looked a Rover in the face"},
          {{"set 0 9 2 kyr_composters:composter", "set 0 10 2 kyr_core:stone", "give kyr_mobitems:bone",
               "aim composter", "place"},
              "Composter does nothing with Bone"},
          {{"set 0 9 9 kyr_farming:sweet_berry_bush_3", "dig berry"}, "dug Sweet Berry Bush"},
          {{"give mobs_yrm:wolf", "place wolf 0 9 2", "say /summon mobs_yrm:wolf 2,9,4", "give kyr_mobitems:bone",
               "aim wolf"},
              "Wolf (not tame yet"},
          {{"say /spawn_mob wolf", "turn 0 70", "dig"}, "dug Grass Block at (0,8,"},
          {{"set 0 9 2 kyr_core:dirt", "give mobs_yrm:parrot", "place parrot 0 9 1", "turn 0 35", "dig"},
              "dug Dirt at (0,9,2)"},
          {{"give mobs_yrm:wolf", "place wolf 0 9 2", "give kyr_torches:torch", "turn 0 40", "place torch"},
              "Torch at (0,9,2)"},
          {{"say /summon mobs_yrm:llama 0,9,2", "give \"kyr_farming:wheat_item 30\"", "30 aim llama; place",
               "give kyr_chests:chest", "aim llama", "place chest"},
              "Llama: tame, stays here when you feed it\nin the hand: nothing"},
          {{"say /effect darkness 60 2", "say /summon mobs_yrm:cow 0,9,23", "aim cow"}, "no cow can be seen from here"},
          {{"say /spawn_mob horse", "go 0 -2", "turn 0", "give kyr_mobitems:saddle", "aim horse", "place"},
              "nothing changes; Horse: not tame yet, likes Wheat"},
          {{"give kyr_beds:bed_red_bottom", "turn 0 60", "place", "aim bed", "place", "place"},
              "You can only sleep at night"},
          {{"give kyr_beds:bed_red_bottom", "turn 0 60", "place", "aim bed", "place", "go 0 -29000 0", "look"},
              "you are in the Nether\nhome is in the Overworld, at (0,"},
          {{"give kyr_beds:bed_red_bottom", "turn 0 60", "place", "aim bed", "place", "go 0 40.5 0", "look"},
              "2 to the north, 32 below"},
          {{"give kyr_tools:pick_diamond", "say /spawnportal 0 9 6 0", "go 0 4", "walk portal",
               "turn east; keys dig; walk 12", "look"},
              "aims at Nether Portal"},
          {{"say /spawn_mob horse", "go 0 -2", "give \"kyr_farming:wheat_item 40\"", "40 aim horse; place",
               "give kyr_mobitems:saddle", "slot saddle", "aim horse; place", "slot 9", "aim horse; place",
               "say /spawnportal 0 9 8 0", "walk portal", "turn west", "wait 9"},
              "you are in the Nether; step out of the portal to the east or west"},
          {{"say /spawnportal 0 9 6 0", "go 0 4", "walk portal", "wait 9", "wait 9"},
              "you are in the Overworld; step out of the portal to the north or south, or it carries you on"},
          {{"say /spawnportal 0 9 6 0", "set -1 8 7 kyr_core:lava_source", "set 0 8 7 kyr_core:lava_source",
               "set 1 8 7 kyr_core:lava_source", "set 2 8 7 kyr_core:lava_source", "go 0 4", "walk portal", "wait 9",
               "wait 9"},
              "you are in the Overworld; step out of the portal to the south, or it carries you on"},
          {{"set 2 9 0 kyr_core:stone_with_gold", "give kyr_tools:pick_stone", "aim 2 9 0", "dig"},
              "it drops nothing: the tool is too weak"},
          {{"set 2 9 0 kyr_core:stone_with_gold", "give kyr_tools:pick_stone", "aim 2 9 0"}, "it drops nothing"},
          {{"set 2 9 0 kyr_chests:chest", "set 2 10 0 kyr_core:stone", "give kyr_core:dirt", "aim chest", "place"},
              "Stone above it keeps it shut"},
          {{"give \"kyr_chests:chest 2\"", "aim 3 8 0 +y", "place", "aim 3 8 1 +y", "place",
               "set 3 10 1 kyr_core:stone", "aim 3 9 0", "place"},
              "Stone above it keeps it shut"},
          {{"set 2 9 0 kyr_chests:ender_chest_small", "set 2 10 0 kyr_core:stone", "aim chest", "place"},
              "Stone above it keeps it shut"},
          {{"set 2 9 0 kyr_core:stone_with_coal", "give kyr_torches:torch", "give \"kyr_tools:pick_wood 1 64000\"",
               "give kyr_tools:pick_stone", "slot torch", "dig coal"},
              "take Stone Pickaxe into the hand first"},
          {{"set 2 9 0 kyr_core:stone", "give \"kyr_tools:pick_wood 1 65000\"", "aim 2 9 0", "dig"},
              "your Wooden Pickaxe is worn out"},
          {{"give kyr_core:stick", "give kyr_tools:pick_wood", "99 slot pickaxe; set 0 9 2 kyr_core:stone; dig 0 9 2"},
              "your Wooden Pickaxe is worn out"},
          {{"set 2 9 0 kyr_core:stone", "give \"kyr_tools:pick_iron_enchanted 1 65500\"", "aim 2 9 0", "dig"},
              "your Iron Pickaxe (enchanted) is worn out"},
          {{"give \"kyr_armor:chestplate_iron 1 65400\"", "place chestplate 1", "set 0 8 0 kyr_nether:magma", "wait 5"},
              "your Iron Chestplate is worn out"},
          {{"give \"kyr_armor:chestplate_iron 1 59900\"", "place chestplate 1", "set 0 8 0 kyr_nether:magma", "wait 2"},
              "your Iron Chestplate is nearly worn out"},
          {{"give \"kyr_armor:helmet_leather 1 59000\"", "place helmet", "set 0 8 0 kyr_nether:magma", "wait 9 0.1"},
              "your Leather Cap is worn out"},
          {{"set 2 9 0 corvels_noteblock:noteblock", "give kyr_core:wood", "aim note block", "place wood"},
              "Oak Wood Planks at (1,9,0)"},
          {{"set 0 8 3 corvels_delayer:delayer_off_1", "give kyr_core:wood", "aim repeater", "place wood"},
              "Oak Wood Planks at "},
          {{"set 0 9 4 kyr_enchanting:table", "wait 1", "walk book"}, "no book can be seen"},
          {{"set 2 9 0 kyr_chests:chest", "aim chest; place; move all; close"}, "closed"},
          {{"9 dig grass; walk seeds"}, "9 times"},  // though not each tuft gives some
          {{"give kyr_fire:flint_and_steel", "slot 2", "slot flint"}, "slot 1 Flint and Steel"},
          {{"give kyr_tools:pick_stone", "give kyr_tools:pick_iron", "slot iron pick"}, "slot 2 Iron Pickaxe"},
          {{"set 3 8 0 air", "set 3 7 0 air", "set 3 6 0 air", "give kyr_core:dirt", "go 3 6 0", "drop 1", "go 0 0",
               "set 3 8 0 kyr_core:glass", "set 3 7 0 kyr_core:glass", "set 2 8 0 kyr_core:glass",
               "set 2 7 0 kyr_core:glass", "set 1 8 0 kyr_core:glass", "dig dirt"},
              "dug Grass Block"},  // though a piece of dirt shows below the glass
          {{"go 0 40 0", "aim ground"}, "you are in the air"},
          {{"join ben", "go 0 10.5 0", "wait 1", "aim ground"}, "aims at Grass Block at (0,8,1)"},  // from anna's head
          {{"set 0 9 3 kyr_composters:composter_ready", "aim composter", "place", "walk bone meal"},
              "you get Bone Meal"},
          {{"set 0 8 2 kyr_farming:soil_wet", "set 0 9 2 kyr_farming:wheat", "set 0 8 3 kyr_farming:soil_wet",
               "set 0 9 3 kyr_farming:wheat_1", "give kyr_bone_meal:bone_meal", "aim wheat", "place"},
              "Premature Wheat Plant"},
          {{"set 0 9 3 kyr_core:jungletree", "set 0 10 3 kyr_core:jungletree", "set 0 9 2 kyr_cocoas:cocoa_3",
               "set 0 10 2 kyr_cocoas:cocoa_2", "aim cocoa"},
              "aims at Mature Cocoa Pod"},
          {{"set 0 9 2 kyr_farming:sweet_berry_bush_1", "dig berry"}, "no ripe berry can be seen"},
          {{"set 0 9 1 kyr_core:stone", "set 0 10 1 kyr_core:stone", "set 0 10 0 kyr_torches:torch_wall 4",
               "give \"kyr_core:cobble 9\"", "turn down 90", "keys jump place", "wait 9"},
              "stopped by Torch at your feet"},
          {{"set 0 8 0 kyr_stairs:slab_stone", "give \"kyr_core:cobble 9\"", "turn down 90", "wait 1",
               "keys jump place", "wait 1.4"},
              "stopped by Polished Stone Slab under you, which is too low to jump from"},
          {{"set 0 9 3 kyr_furnaces:furnace_active", "set 0 9 14 kyr_furnaces:furnace", "walk furnace"},
              "aims at Burning Furnace"},
          {{"give kyr_tools:sword_iron", "give kyr_tools:pick_iron", "give kyr_tools:pick_stone",
               "give kyr_tools:axe_iron", "give kyr_tools:axe_stone", "give kyr_tools:shovel_iron",
               "give kyr_tools:shovel_stone", "give kyr_tools:pick_gold", "give kyr_tools:axe_gold",
               "give kyr_farming:bread", "place bread 2"},
              "in the hand again: Iron Sword"},
          {{"set 0 9 0 kyr_torches:torch", "give \"kyr_core:cobble 9\"", "turn down 90", "keys jump place", "wait 1"},
              "stopped by Torch at your feet"},
          {{"set 0 12 0 kyr_core:stone", "set 0 11 0 kyr_crimson:weeping_vines", "give \"kyr_core:cobble 9\"",
               "turn down 90", "keys jump place", "wait 9"},
              "stopped by Weeping Vines at (0,11,0) before your eyes: dig 0 11 0 takes it away"},
          {{"give kyr_buckets:bucket_water", "set 0 9 0 kyr_fire:fire", "place water bucket 0 9 0"},
              "placed 1 Water Source"},
          {{"give kyr_buckets:bucket_empty", "set 0 9 0 kyr_core:water_source", "place bucket 0 9 0"},
              "took 1 Water Source"},
          {{"give kyr_buckets:bucket_water", "join ben", "go 0 2", "as anna", "place water bucket 0 9 2"},
              "placed 1 Water Source"},
          {{"set 0 8 0 kyr_farming:soil_wet", "give kyr_farming:wheat_seeds", "place wheat seeds 0 9 0"},
              "placed 1 Premature Wheat Plant"},
          {{"give kyr_doors:wooden_door", "place door 0 9 0"}, "(0,9,0) is where you stand"},
          {{"set 0 10 8 kyr_core:water_source", "set 0 11 8 kyr_core:stone", "set 0 10 7 kyr_core:stone",
               "set 0 10 9 kyr_core:stone", "set 1 10 8 kyr_core:stone", "set -1 10 8 kyr_core:stone", "wait 9",
               "aim water"},
              "looks at Flowing Water"},
          {{"set 0 9 2 kyr_core:dirt", "set 0 10 2 kyr_core:dirt", "give \"kyr_core:cobble 2304\"", "turn north",
               "keys dig; walk 3; keys"},
              "you have no room for what you dig"},
          {{"set 0 9 2 kyr_core:stone_with_diamond", "set 0 10 2 kyr_core:stone", "give kyr_tools:pick_diamond",
               "give \"kyr_core:dirt 2240\"", "slot 1", "turn north", "keys dig; walk 5; keys"},
              "stopped by a find: you have no room for Diamond"},
          {{"set 0 8 2 kyr_core:water_source", "give \"kyr_buckets:bucket_empty 3\"", "give \"kyr_core:cobble 2240\"",
               "aim water", "place"},
              "you have no room for Water Bucket"},
          {{"say /spawn_mob cow", "give kyr_tools:shears", "hit cow"}, "nobody is hurt with Shears"},
          {{"turn east 30 up"}, "facing 270 (east), 30 up"},
          {{"give kyr_tools:shears", "turn north", "say /summon mobs_yrm:skeleton 0,9,2.5",
               "say /summon kyr_experience:orb 0,9.5,1.2", "hit skeleton"},
              "Skeleton shows no wound"},  // though the orb is gone
          {{"set 2 9 0 kyr_chests:chest", "give \"kyr_core:dirt 9\"", "aim chest", "place", "move 5 dirt chest",
               "move dirt"},
              "write also to which list"},
          {{"set 0 9 2 kyr_minecarts:rail_v2", "give kyr_minecarts:minecart", "aim 0 9 2", "place", "aim minecart",
               "place", "join ben", "go 0 0", "aim minecart", "place"},
              "anna sits there"},
          {{"give kyr_boats:boat", "place boat 0 9 3", "say /summon mobs_yrm:pig 0.3,9,3", "wait 1", "aim boat; place"},
              "; Pig sits there, too"},
          {{"set 0 5 3 kyr_chests:chest", "set 0 6 3 kyr_core:water_source", "set 0 7 3 kyr_core:water_source",
               "set 0 8 3 kyr_core:water_source", "give kyr_boats:boat", "place boat 0 8 3", "aim boat; place",
               "walk chest"},
              "; keys sneak gets you off and dives"},
          {{"give kyr_boats:boat", "place boat 0 9 3", "say /summon mobs_yrm:pig 0.3,9,3", "wait 1", "aim boat; place",
               "join ben", "go 3 3", "aim boat; place"},
              "nothing changes; anna and Pig sit there"},
          {{"set 0 9 2 kyr_minecarts:rail_v2", "set 1 9 3 kyr_minecarts:rail_v2", "give \"kyr_minecarts:minecart 2\"",
               "aim 1 9 3", "place", "slot minecart", "aim 0 9 2", "place", "aim minecart", "place", "join ben",
               "go 0 0", "aim minecart", "place"},
              "you ride: Minecart"},
          {{"set 0 9 2 kyr_minecarts:rail_v2", "give kyr_minecarts:minecart", "aim 0 9 2", "place", "aim minecart",
               "place", "aim minecart", "place"},
              "you sit there yourself"},
          {{"set 0 9 2 kyr_minecarts:rail_v2", "give kyr_minecarts:minecart", "aim 0 9 2", "place",
               "give kyr_boats:boat", "place boat -1 9 2", "aim boat; place", "aim minecart", "place"},
              "you sit on Oak Boat: get off first"},
          {{"set 0 9 2 kyr_minecarts:rail_v2", "give kyr_minecarts:chest_minecart", "aim 0 9 2", "place",
               "give \"kyr_core:cobble 9\"", "aim minecart", "place", "move 4 cobblestone chest", "move cobblestone"},
              "you carry some, too"},
          {{"set 0 8 3 kyr_core:water_source", "set 0 9 0 kyr_flowers:double_fern",
               "set 0 10 0 kyr_flowers:double_fern_top", "give kyr_buckets:bucket_empty", "aim water", "place"},
              "Large Fern (Top Part) at (0,10,0) is in the way"},
          {{"set 0 8 2 kyr_core:water_source", "dig water"}, "Water Source can't be dug; a bucket takes it"},
      };
      // Each row gets a new game, so the table takes its time, but a row can be added, moved or
      // taken out without a look at its neighbours.
      for (const Row& row : rows) row.check();
    }};

// Digging on in a row is convenient until something valuable would be left lying. The first
// diamond has to stop her; if she types the line again, she has decided, and the same kind must
// not stop her a second time. Clay is no find and holds up nothing.
const Test find_in_row{
    "who digs in one line and has no room for a find is stopped by it, once for each kind, and not by clay", [] {
      // Three steps of a tunnel to the north, each two nodes high: diamond at the bottom of the
      // first and at the top of the second, clay in the third. 35 stacks of dirt and the pickaxe
      // fill all 36 slots, so nothing that she digs finds room.
      const std::vector<const char*> vein = {"set 0 9 2 kyr_core:stone_with_diamond", "set 0 10 2 kyr_core:stone",
          "set 0 9 3 kyr_core:stone", "set 0 10 3 kyr_core:stone_with_diamond", "set 0 9 4 kyr_core:clay",
          "set 0 10 4 kyr_core:clay", "give kyr_tools:pick_diamond", "give \"kyr_core:dirt 2240\"", "slot 1",
          "turn north"};
      // Like Row, but without the lines that make the vein, which are the same for each of them
      // and are put before these below.
      struct Digging {
        std::vector<const char*> lines;
        const char* last;
      };
      // The ways of digging on: repeated single digs, a range of nodes, and a held key while she
      // walks. The first two come in pairs, the line once and the same line twice. In the fifth
      // the find ends the whole line, so "turn back; walk 2" isn't done. In the last she only
      // walks on, with the key still down, and reaches z = 5, behind the clay.
      const Digging diggings[] = {
          {{"9 dig; dig; walk 1"}, "stopped by a find: you have no room for Diamond"},
          {{"9 dig; dig; walk 1", "9 dig; dig; walk 1"}, "dug Clay; at (0,8.5,1), "},
          {{"dig 0 9 2 0 10 4"}, "stopped by a find: you have no room for Diamond; "},
          {{"dig 0 9 2 0 10 4", "dig 0 9 2 0 10 4"}, "you have no room for Clay Ball, Cobblestone, Diamond"},
          {{"keys dig; walk 4; turn back; walk 2"}, "not done: turn back; walk 2"},
          {{"keys dig; walk 4", "walk 4"}, "at (0,8.5,5), facing 0 (north)"},
      };
      for (const Digging& digging : diggings) {
        // The row takes a copy of the vein, so the lines added next don't pile up from one digging
        // to the other.
        Row row{vein, digging.last};
        row.lines.insert(row.lines.end(), digging.lines.begin(), digging.lines.end());
        row.check();
      }
    }};

// The pit is two nodes deep, y = 8 and 7 at z = 3: easy to step into, and too deep to climb out
// of.
const Test unread_pit{
    "a walk that stops before a pit from which no way leads back ends its line", [] {
      // "walk 6" stops at its edge. Had the rest of the line been carried out, "walk 3" would have
      // led on from a place where she didn't expect to stand.
      Row{{"set 0 8 3 air", "set 0 7 3 air", "turn north", "walk 6; walk 3"}, "not done: walk 3"}.check();
    }};

// Digging the sand away would take time in which she can't breathe. Walking out of it costs none,
// if the answer knows the right side: to the north lava waits two nodes ahead, so the way has to
// lead south.
const Test buried{
    "who is buried by sand beside their stairs reads the way out that costs no breath", [] {
      Typist anna;
      // She stands at (0,8.5,0), so the sand at y = 9 and 10 fills the nodes of her feet and of
      // her head.
      type_lines(
          anna, {"go 0 0", "set 0 8 2 kyr_core:lava_source", "set 0 9 0 kyr_core:sand", "set 0 10 0 kyr_core:sand"});
      // No chest was set here. The line only gives the game an occasion to answer, and the way out
      // has to come with it, whatever she has typed.
      const std::string told = anna.line("aim chest"), way = "turn south; walk 2";
      SAME(contains(told, cat("buried you: ", way, " gets you out")) ? "" : told, "");
      // The advice is typed as it stands, so it also has to be a valid line, and not just good
      // words.
      anna.line(way);
      // The same line again, now from outside the sand: the warning has to be gone.
      CHECK(!contains(anna.line("aim chest"), "buried"));
    }};

// The floor is five planks at y = 40, more than 30 nodes above the ground. A wolf that sits
// doesn't step aside when its plank is dug.
const Test floor_of_dog{
    "who digs the floor from under a dog that was told to sit, over a drop, is asked first", [] {
      Typist anna;
      // From x = -2 to 2: anna stands at one end, the wolf on the plank at x = 1, so she can reach
      // its floor without standing on it herself.
      for (int x = -2; x <= 2; ++x) set_node({x, 40, 0}, {"kyr_core:wood"});
      // With slot 9 the hand is empty, and "aim wolf; place" makes the wolf sit. The waits let it
      // come down on the planks first.
      type_lines(anna,
          {"go -2 40.5 0", "give mobs_yrm:wolf", "place wolf 1 41 0", "wait 1", "slot 9", "aim wolf; place", "wait 1"});
      // One line, one question: nothing is typed a second time here, so the plank isn't meant to
      // be dug.
      const std::string told = anna.line("dig 1 40 0");
      SAME(contains(told, "Wolf stands on Oak Wood Planks") ? "" : told, "");
    }};

// The word "wolf" is meant for the one that may be struck. As long as her own is the only one, she
// is asked; as soon as a wild one is there, the blow goes to that without a question.
const Test spared{
    "who strikes a wolf means the wild one, and is asked before they strike their own dog", [] {
      Typist anna;
      type_lines(anna, {"go 0 0", "give mobs_yrm:wolf", "place wolf 0 9 2", "wait 1"});
      // Her own dog is the nearest and the only wolf, two nodes ahead.
      CHECK(contains(anna.line("hit wolf"), "Wolf is tame: type it again to hit it"));
      anna.line("say /summon mobs_yrm:wolf 2,9,2");
      // The same words as before, and they aren't taken for the repetition that was asked for: the
      // wild wolf is struck.
      CHECK(contains(anna.line("hit wolf"), "Wolf health"));
      // This tells the tame one from the wild one by its health: it still has all 10.
      CHECK(contains(anna.line("objects 9"), "health 10, tame"));
      // With a friend's dog it is the same, also for arrows. Each is asked about by itself.
      type_lines(anna,
          {"say /clearmobs all", "join ben", "go 0 40", "give mobs_yrm:wolf", "place wolf 0 9 42", "as anna", "go 4 42",
              "give kyr_bows:bow", "give \"kyr_bows:arrow 9\"", "slot bow", "aim wolf"});
      // The blow was asked about before, with another dog. A shot at ben's dog is a new question,
      // with the name of its owner in it.
      const std::string asked = anna.line("place 1");
      SAME(contains(asked, "belongs to ben: type it again to shoot it") ? "" : asked, "");
      // The arrow hasn't been shot: the dog has lost nothing.
      CHECK(contains(anna.line("objects 9"), "health 10, tame"));
    }};

// Vines, ladders and scaffolding carry who hangs in them, and some of them fall when their
// neighbour is dug. So the question isn't just whether the dug node is the one at her feet, but
// whether anything is left there that holds her.
const Test hold_over_drop{
    "who digs the vine or ladder that holds them over lava or a deadly drop is asked first", [] {
      // Rows use these two pointers and not words of their own, as the test below finds out by the
      // pointer what kind of row it has.
      const char *drop = "below you waits a deep drop", *lava = "below you waits Lava Source";
      // A column of the thing from low to high at x = 0, z = 0, where she hangs in it and what she
      // digs. An example: vines from 40 to 44 with her feet at 42. If 43 goes, everything below it
      // falls and she with it; if 41 goes, 42 still holds her and nothing is asked.
      const struct {
        const char* thing;
        // low and high both belong to the column. feet is the height of the node in which she
        // hangs, not a position.
        int low, high, feet;
        Pos dug;
        const char* told;  // "" = it still holds them
      } rows[] = {{"kyr_crimson:weeping_vines", 40, 44, 42, {0, 42, 0}, drop},
          {"kyr_crimson:weeping_vines", 40, 44, 42, {0, 43, 0}, drop},
          {"kyr_crimson:weeping_vines", 40, 44, 42, {0, 41, 0}, ""},
          {"kyr_crimson:weeping_vines", 13, 16, 13, {0, 13, 0}, lava},
          {"kyr_crimson:weeping_vines", 9, 12, 11, {0, 11, 0}, ""}, {"kyr_core:ladder 4", 40, 44, 40, {0, 40, 0}, drop},
          {"kyr_core:ladder 4", 40, 44, 41, {0, 41, 0}, ""},
          {"kyr_bamboo:scaffolding", 40, 43, 40, {0, 39, 0}, drop},  // which falls with its floor
          {"kyr_bamboo:scaffolding", 10, 13, 10, {0, 9, 0}, lava}, {"kyr_bamboo:scaffolding", 9, 12, 9, {0, 8, 0}, ""}};
      // A new Typist for each row, so that no column, lava or open question is left over from the
      // row before.
      for (const auto& row : rows) {
        Typist anna;
        // This compares addresses and not words. It works because the rows hold the very pointer
        // "lava"; a row with the same words written out again might not be recognised, and would
        // get no lava.
        const bool is_over_lava = row.told == lava;
        if (is_over_lava) set_node({0, 8, 0}, {"kyr_core:lava_source"});
        // Something has to be above the column, from which the vines hang down.
        set_node({0, row.high + 1, 0}, {"kyr_core:wood"});
        // In the scaffolding rows the dug node lies right under the column, as 39 under 40. This
        // is the floor on which it is built, and it has to be there before the first piece is set.
        if (row.dug.y < row.low) set_node(row.dug, {"kyr_core:wood"});
        // From the top down, since a vine hangs from what is above it: started at the bottom, the
        // lower ones would have nothing to hang from.
        for (int y = row.high; y >= row.low; --y) {
          // Ladders need a wall, so each piece gets one at z = 1 before it is set. Vines go
          // without, and a wall beside them would only give her another hold.
          if (!std::string(row.thing).ends_with("vines")) set_node({0, y, 1}, {"kyr_core:wood"});
          anna.line(cat("set 0 ", y, " 0 ", row.thing));
        }
        // The node at feet begins half a node below its middle. 0.4 below is just inside it, so
        // she is in that node and not in the one under it.
        anna.line(cat("go 0 ", row.feet - 0.4, " 0"));
        const std::string told = anna.line(cat("dig ", row.dug.x, " ", row.dug.y, " ", row.dug.z));
        // A row with an empty "told" can't count as asked, whatever the answer says. Else the
        // reason must be the right one, a drop or lava.
        const bool is_asked = *row.told && contains(told, "you hang by ") && contains(told, row.told);
        // Two things must fit at once. She is asked exactly when the row has words for it, and the
        // node still stands exactly when she was asked. So a row without words also fails if the
        // node was refused, and one with words if it was dug in spite of the question.
        SAME(is_asked == (*row.told != 0) && is_asked == (node_name(row.dug) != "air") ? "" : told, "");
      }
      // A friend's ladder falls with the wall on which it hangs.
      Typist anna;
      // Ben's ladder at (0,40,0) leans on the wood at (0,40,1), and anna stands behind that on her
      // own floor at z = 2. What she digs is the wood and not the ladder, and ben hangs on the
      // other side, so she has to be told what hangs on it.
      type_lines(anna,
          {"set 0 39 2 kyr_core:wood", "set 0 40 1 kyr_core:wood", "set 0 40 0 kyr_core:ladder 4", "go 0 39.5 2",
              "join ben", "go 0 39.6 0", "as anna"});
      const std::string told = anna.line("dig 0 40 1");
      SAME(contains(told, "ben hangs by Oak Wood Planks, and below it waits a deep drop: type it again") ? "" : told,
          "");
    }};

// The same question for a friend, by depth. The ground is at 8.5. From planks at 40 it is a deep
// drop, from 15 it is 15.5 - 8.5 = 7 nodes, which wound, and from 11 it is 3 nodes, for which
// nobody is asked.
const Test floor_of_friend{
    "who digs the floor from under a friend over a drop is asked first", [] {
      // The first two rows dig the same plank, once by its numbers and once by aiming at it, so
      // that neither way gets past the question.
      const struct {
        int height;
        const char *line, *told;
      } rows[] = {{40, "dig 0 40 0", "below it waits a deep drop: type it again to dig it"},
          {40, "aim planks 0 40 0; dig", "below it waits a deep drop: type it again to dig it"},
          {15, "dig 0 15 0", "below it waits a fall of 7 nodes, which wounds: type it again"}, {11, "dig 0 11 0", ""}};
      for (const auto& row : rows) {
        Typist anna;
        // Three planks: anna stands on the one at x = -2, ben on the one at x = 0. "as anna" then
        // gives the next lines to her.
        for (int x = -2; x <= 0; ++x) set_node({x, row.height, 0}, {"kyr_core:wood"});
        anna.line(cat("go -2 ", row.height + 0.5, " 0"));
        anna.line("join ben");
        anna.line(cat("go 0 ", row.height + 0.5, " 0"));
        anna.line("as anna");
        // Where a question is expected, the first line only asks, and the plank has to be there
        // still. The same line typed again below is the answer to it.
        if (*row.told) {
          const std::string told = anna.line(row.line);
          SAME(contains(told, cat("ben stands on Oak Wood Planks, and ", row.told)) ? "" : told, "");
          SAME(node_name({0, row.height, 0}), "kyr_core:wood");
        }
        // For rows with a question this is the second time, for the last row the first. After it
        // the plank is gone in either case.
        anna.line(row.line);
        SAME(node_name({0, row.height, 0}), "air");
      }
    }};

// A swimmer floats with a part of the body above the water, and the height of that part changes.
// Whether the fire goes out must not hang on the moment at which it is looked at.
const Test put_out{
    "who burns and swims out onto the water is put out there, however high they float", [] {
      Typist anna;
      // A pool five nodes wide, eleven long and four deep, whose water is level with the ground,
      // so she walks onto it without a step.
      for (int x = -2; x <= 2; ++x)
        for (int z = 2; z <= 12; ++z)
          for (int y = 5; y <= 8; ++y) set_node({x, y, z}, {"kyr_core:water_source"});
      // The fire at her feet burns her for a second, then four nodes bring her from the bank out
      // onto the water.
      type_lines(anna, {"go 0 0", "set 0 9 0 kyr_fire:fire", "wait 1", "turn north; walk 4"});
      const std::string told = anna.line("walk 4");
      // The second walk is wholly on the water, and in its answer no word of fire may be left.
      SAME(contains(told, "fire") ? told : "", "");
    }};

// "walk water" stops at the bank by itself, for who only wants to fill a bucket or to fish. Who
// burns wants to get in. Poison is there as the counterpart: it hurts as well, but water doesn't
// help against it.
const Test to_water{
    "who burns and walks to water gets into it, also before the first wound; who is only poisoned stays on the bank",
    [] {
      for (const bool burns : {true, false}) {
        Typist anna;
        // A pool two nodes deep, from x = 8 on, so there is a way of several nodes to it, on which
        // she goes on burning.
        for (int x = 8; x <= 12; ++x)
          for (int z = -2; z <= 2; ++z)
            for (const int y : {7, 8}) set_node({x, y, z}, {"kyr_core:water_source"});
        // 0.4 s in the lava sets her on fire, and then she leaves it at once, before she has lost
        // health. The walk can't wait for a wound to know that she burns.
        if (burns) type_lines(anna, {"set 0 9 0 kyr_core:lava_source", "go 0 9 0", "wait 0.4", "go 0 9 4"});
        else type_lines(anna, {"say /effect poison 30 1", "go 0 9 4", "wait 3"});
        const std::string told = anna.line("walk water");
        // The node in which she stands afterwards is a liquid exactly when she burnt. The flag is
        // compared along with the answer, so a mismatch shows which of the two cases it was.
        SAME(values(burns, (def_at(node_at(find_player("anna").pos())).liquid != Liquid::none) == burns ? "" : told),
            values(burns, ""));
      }
    }};

// With a diamond pickaxe netherrack breaks at once, so she falls while the key is still held, and
// there is hardly a moment to look at what comes next. The last node over the lava has to be
// spared all the same.
const Test fast_pickaxe{
    "whose pickaxe is through a node in an instant holds it before the lava below, however thick the rock is", [] {
      for (const int thick : {2, 3}) {
        Typist anna;
        type_lines(anna, {"go 0 0", "give kyr_tools:pick_diamond", "slot pickaxe"});
        // For thick = 2 this sets netherrack at y = 8 and 7 and lava at 6, for thick = 3 the lava
        // comes at 5. With two thicknesses it is tested that the check holds after one node dug
        // and after two.
        for (int deep = 0; deep <= thick; ++deep)
          set_node({0, 8 - deep, 0}, {deep < thick ? "kyr_nether:netherrack" : "kyr_core:lava_source"});
        const std::string told = anna.line("turn down 90; keys dig; wait 9");
        // The warning alone isn't enough: it would be no use if it came when she already burns.
        SAME(contains(told, "below Netherrack waits Lava Source") && !contains(told, "burn") ? "" : told, "");
      }
    }};

// What falls into lava is lost. So of several ores the one on firm ground comes first, even if it
// is farther off; for the one above the lava she is asked, and if she insists, she reads what
// became of the find.
const Test ore_over_lava{
    "who digs for ore takes the one whose find would burn last, is asked before it, and reads that it has burnt", [] {
      // Three nodes off and over the pit.
      constexpr Pos over_lava{0, 10, 3};
      // The other ore is 4 or 12 nodes away, in the other direction. In both cases the ore over
      // the lava is the nearer one, so a choice by distance alone would fail.
      for (const Pos on_ground : {Pos{0, 9, -4}, Pos{0, 9, -12}}) {
        Typist anna;
        type_lines(anna, {"go 0 0", "give kyr_tools:pick_iron", "slot pickaxe"});
        // A pit of 5 by 5 nodes, open from y = 5 to 8, with lava on its floor at 4. It is wide
        // enough that the find can't come to lie beside it.
        for (int x = -2; x <= 2; ++x)
          for (int z = 1; z <= 5; ++z)
            for (int y = 4; y <= 8; ++y) set_node({x, y, z}, {y == 4 ? "kyr_core:lava_source" : "air"});
        for (const Pos ore : {over_lava, on_ground}) set_node(ore, {"kyr_core:stone_with_iron"});
        // Three ways to the same question. The first line digs twice: once for the ore on the
        // ground, and then it is asked about the other. The second line aims at it and digs, the
        // third holds the key down.
        const std::string asked = anna.line("dig iron ore; dig iron ore"), aimed = anna.line("aim iron ore; dig"),
                          held = anna.line("keys dig; wait 5; keys");
        for (const std::string& told : {asked, aimed, held})
          SAME(contains(told, "would fall into Lava Source and burn") ? "" : told, "");
        // After all three the one on the ground is dug and the one over the lava still hangs
        // there.
        SAME(cat(node_name(on_ground), " ", node_name(over_lava)), "air kyr_core:stone_with_iron");
        // The line is typed twice, since the first may be met by the question once more. At the
        // second at the latest the ore is dug.
        anna.line("dig iron ore");
        const std::string told = anna.line("dig iron ore");
        SAME(contains(told, "Lava Source has burnt what you dug") ? "" : told, "");
      }
    }};

// Here the lava isn't below the ore but right behind it. While the ore is in its place, it is the
// fourth wall of the lava; dug away, the lava runs to where the find has just dropped.
const Test ore_beside_lava{
    "who digs for ore is asked before lava beside it runs into the hole and burns their find", [] {
      constexpr Pos ore{0, 9, 2}, lava{0, 9, 3};
      // By name, by numbers and by aim: the question must come on all three ways.
      for (const char* line : {"dig diamond", "dig 0 9 2", "aim diamond; dig"}) {
        Typist anna;
        // Stone on the three other sides, so that the lava can't run anywhere before the ore is
        // dug. Without it, it would spread over the ground on its own and the scene would be
        // another.
        for (const Pos wall : {Pos{1, 9, 3}, Pos{-1, 9, 3}, Pos{0, 9, 4}}) set_node(wall, {"kyr_core:stone"});
        set_node(lava, {"kyr_core:lava_source"});
        set_node(ore, {"kyr_core:stone_with_diamond"});
        type_lines(anna, {"go 0 0", "give kyr_tools:pick_diamond", "slot pickaxe"});
        const std::string told = anna.line(line);
        SAME(contains(told, "would burn what you dig") ? "" : told, "");
        // The ore is still there: she was asked before, and not told afterwards.
        SAME(node_name(ore), "kyr_core:stone_with_diamond");
      }
    }};

// Redstone dust is something that can be placed as well as carried. The question goes by what
// becomes of the find, so that makes no difference: it would burn like other finds.
const Test redstone_over_lava{
    "who digs for redstone over lava is asked first, though its dust can be laid down", [] {
      Typist anna;
      type_lines(anna, {"go 0 0", "give kyr_tools:pick_iron", "slot pickaxe"});
      // A shaft one node wide: free from y = 5 to 8 with lava at 4. The ore hangs at y = 10 above
      // it, and y = 9 is free anyway.
      for (int y = 4; y <= 8; ++y) set_node({0, y, 3}, {y == 4 ? "kyr_core:lava_source" : "air"});
      set_node({0, 10, 3}, {"kyr_core:stone_with_redstone"});
      const std::string told = anna.line("dig redstone");
      SAME(contains(told, "would fall into Lava Source and burn") ? "" : told, "");
    }};

// Four kinds of pets, each in a game of its own: what was first told of dogs must hold for those
// one can ride, too.
const Test hurt_beside_them{
    "whose horse is hurt beside them reads it, as of their dog", [] {
      for (const char* kind : {"horse", "donkey", "llama", "wolf"}) {
        Typist anna;
        // Wrapped in std::string, as the list needs one type and cat() gives a string. The animal
        // is placed from her hand, and slot 9 then leaves the hand empty.
        for (const std::string& line :
            {std::string("go 0 0"), cat("give mobs_yrm:", kind), cat("place ", kind, " 0 9 3"), std::string("slot 9")})
          anna.line(line);
        // This makes the animal the target which the next line reads; "place horse 0 9 3" left her
        // looking at the ground.
        anna.line(cat("aim ", kind));
        const Object pet = anna.hand().target().target();
        Hand ben(anna.game, "ben");
        ben.go(pet.pos() + Vec{0, 0, 2}).aim(pet).hit();
        const std::string told = anna.line("wait 1");
        // The name isn't compared, since it is another in each round. "your" and ": health " are
        // the same for all four, and the kind is put before the answer for a mismatch.
        SAME(contains(told, ": health ") && contains(told, "your ") ? "" : cat(kind, ": ", told), "");
      }
    }};

// Both horses are tame, so only their owners tell them apart. Anna stands at (2,0): ben's horse is
// 2 nodes away at (2,9,2), her own at (0,9,3) more than 3. The nearer one would be the wrong one.
const Test horse_of_friend{
    "who walks or looks to a horse means their own before a friend's", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "give mobs_yrm:horse", "place horse 0 9 3", "join ben", "go 3 0", "give mobs_yrm:horse",
              "place horse 2 9 2", "as anna", "slot 9", "go 2 0"});
      // Aiming and walking have to choose in the same way, or she would look at one horse and walk
      // to the other.
      for (const char* line : {"aim horse", "walk horse"}) {
        const std::string told = anna.line(line);
        SAME(contains(told, "belongs to anna") ? "" : told, "");
      }
    }};

// Opening a trapdoor takes away the floor as digging does, though the node stays. It is asked
// about both for a friend and for herself.
const Test trapdoor_over_drop{
    "who opens a trapdoor over a drop on which somebody stands is asked first", [] {
      for (const bool is_own : {false, true}) {
        Typist anna;
        // The plank is her own floor in the round in which ben stands on the trapdoor. In the
        // other round she is on the trapdoor herself and doesn't use it.
        set_node({-2, 40, 0}, {"kyr_core:wood"});
        set_node({0, 40, 0}, {"kyr_doors:trapdoor", 20});
        anna.line(cat("go ", is_own ? 0 : -2, " 40.5 0"));
        if (!is_own) {
          anna.line("join ben");
          anna.line("go 0 40.5 0");
          anna.line("as anna");
        }
        // From the trapdoor she has to look straight down at it, from beside it she can aim by
        // name.
        const char* line = is_own ? "turn down 90; place" : "aim trapdoor; place";
        const std::string told = anna.line(line);
        const std::string who = is_own ? "you stand" : "ben stands";
        SAME(contains(told, cat(who, " on Oak Trapdoor, and below it waits a deep drop: type it again")) ? "" : told,
            "");
        // The first time it stays shut, as the closed one has another name than the open one.
        SAME(node_name({0, 40, 0}), "kyr_doors:trapdoor");
        anna.line(line);
        // The repeated line opens it, as "type it again" promised.
        SAME(node_name({0, 40, 0}), "kyr_doors:trapdoor_open");
      }
    }};

// More rows in the form of Row: doors, clothes, mounts, tools, sounds and wounds. Several rows ask
// for "nothing changes" with a reason behind it, which is the case that is easily forgotten: the
// key was pressed, the game did nothing, and she has to learn why.
const Test told_too{
    "who opens, wears, rides, lays or strikes something reads what came of it", [] {
      // In a range like "place fence 0 9 2 2 9 2" the two corners are both included, so it names
      // three nodes here. The count in the answer is what was really placed: with a poppy in the
      // middle node it is 2, and the rest of the answer says what became of the third. Heights
      // like -28000 and -29000 lie in other dimensions, where an eye shows no way and a portal
      // leads elsewhere.
      const Row rows[] = {
          {{"set 0 10 1 kyr_core:stone", "set 0 10 0 kyr_core:ladder 2", "give kyr_torches:torch", "turn 0", "place"},
              "Ladder at (0,10,0) is in the way"},
          {{"give kyr_doors:wooden_door", "turn 0 50", "place", "aim door", "place"}, " opens"},
          {{"set 1 9 2 kyr_core:stone", "set 3 9 2 kyr_core:stone", "give kyr_doors:wooden_door", "place door 2 9 2"},
              "it stands across the gap, which stays open"},
          {{"set 1 9 2 kyr_core:stone", "set 4 9 2 kyr_core:stone", "go 2 0", "give \"kyr_doors:wooden_door 2\"",
               "place door 2 9 2", "aim door", "place", "place door 3 9 2"},
              "dig it, shut Oak Door (open) at (2,9,2), and place it"},
          {{"set 1 9 2 kyr_flowers:poppy", "give \"kyr_fences:fence 9\"", "place fence 0 9 2 2 9 2"},
              "placed 2 Oak Fence; Poppy at (1,9,2) is in the way"},
          {{"set 1 9 2 kyr_flowers:poppy", "give \"corvels:wire_00000000_off 9\"", "place redstone 0 9 2 2 9 2"},
              "placed 2 Redstone; Poppy at (1,9,2) is in the way"},
          {{"set 1 9 2 kyr_core:tree", "give \"kyr_minecarts:rail_v2 9\"", "place rail 0 9 2 2 9 2"},
              "placed 2 Rail; Oak Wood at (1,9,2) is in the way"},
          {{"set 0 9 2 kyr_flowers:poppy", "set 2 9 2 kyr_flowers:poppy", "give \"kyr_core:cobble 9\"",
               "place cobblestone -1 9 2 2 9 2"},
              "placed 2 Cobblestone; Poppy at (0,9,2) is in the way; Poppy at (2,9,2) is in the way"},
          {{"set 1 9 2 kyr_flowers:poppy", "give \"kyr_core:cobble 9\"", "place cobblestone 0 9 2 2 9 2",
               "place cobblestone 0 9 2 2 9 2"},
              "Poppy at (1,9,2) is in the way"},
          {{"set 1 9 2 kyr_core:stone", "give \"kyr_core:cobble 9\"", "place cobblestone 0 9 2 2 9 2"},
              "placed 2 Cobblestone; what stood there stays: 1 Stone"},
          {{"set 1 9 2 kyr_core:stone", "give \"kyr_flowers:poppy 9\"", "place poppy 0 9 2 2 9 2"},
              "placed 2 Poppy; what stood there stays: 1 Stone"},
          {{"give kyr_core:dirt", "give \"kyr_core:stone 5\"", "drop all stone"}, "in the hand: nothing"},
          {{"give kyr_end:ender_eye", "turn 0", "place"}, "nothing changes; try use"},
          {{"give kyr_end:ender_eye", "turn down 60", "place"}, "; try use"},
          {{"give kyr_end:ender_eye", "turn 0", "use"}, "Eye of Ender flies to the "},
          {{"go 0 -28000 0", "give kyr_end:ender_eye", "use"}, "it shows no way in this dimension"},
          {{"set 0 9 2 kyr_portals:end_portal_frame_eye", "set 2 9 3 kyr_portals:end_portal_frame",
               "give kyr_end:ender_eye", "aim 0 9 2", "place"},
              "nothing changes; this frame has its eye; the next empty one is at (2,9,3)"},
          {{"set 0 9 1 kyr_beds:bed_white_bottom", "set 0 9 2 kyr_beds:bed_white_top", "dig white bed; walk 3 -3"},
              "White Bed lies at (0,9,2): walk items fetches it"},
          {{"say /effect heal -12", "give kyr_potions:healing_splash", "turn down 60", "use"},
              "breaks 1 ahead: health 1"},
          {{"set 0 9 2 kyr_chests:chest", "give kyr_armor:elytra", "aim chest", "place elytra"},
              "in the hand: nothing"},
          {{"give kyr_farming:hoe_wood", "use hoe 2 8 1 2 8 3"}, "used Wood Hoe"},
          {{"give kyr_tools:shovel_wood", "place shovel 1 8 1 2 8 3; aim 2 8 3"}, "Grass Path"},
          {{"set 1 8 3 kyr_core:cobweb", "set 1 9 3 kyr_core:stone", "dig 0 8 3 0 8 4"}, "dug 2 Grass Block"},
          {{"give kyr_buckets:bucket_lava", "give kyr_buckets:bucket_empty", "give kyr_core:stick",
               "set 0 8 2 kyr_core:water_source", "slot stick", "aim water; place bucket"},
              "in the hand: Water Bucket"},
          {{"clock 0.9", "say /summon mobs_yrm:rover 10,9,30", "walk 5"}, "eyes on the ground, as Rover is near"},
          {{"say /xp 60", "set 0 9 2 kyr_enchanting:table", "give kyr_tools:pick_iron", "aim 0 9 2; place",
               "move pickaxe item"},
              "1 Lapis Lazuli (missing)"},
          {{"turn back 40"}, "turn left 40 or turn right 40"},
          {{"set 0 8 12 air", "set 0 8 13 air", "set 0 7 12 air", "set 0 7 13 air", "give kyr_bows:bow",
               "say /summon mobs_yrm:zombie 0,7,13", "wait 0.3 0.1", "aim zombie"},
              "behind Grass Block at "},
          {{"set 0 8 0 kyr_core:water_source", "set 0 7 0 kyr_core:water_source", "set 0 6 0 kyr_core:water_source",
               "set 0 5 0 kyr_core:sandstone", "wait 2", "walk 0 5 0"},
              "; keys sneak dives"},
          {{"give kyr_bows:bow", "give kyr_bows:arrow", "turn 0 -45", "place bow 1.2"}, "Arrow appears"},
          {{"say /effect swiftness 60"}, "seconds.\nSwiftness"},
          {{"set 0 9 2 kyr_bells:bell", "aim bell", "place"}, "you hear: bell stroke"},
          {{"set 0 8 3 kyr_core:stone", "set 0 9 3 corvels_noteblock:noteblock", "aim note block", "3 place"},
              "you hear: bass drum, 9 semitones lower"},
          {{"say /summon mobs_yrm:cow 0,9,2", "give kyr_potions:healing", "aim cow", "place 2"}, "look away from Cow"},
          {{"set 0 9 3 kyr_core:stone", "give corvels_walllever:wall_lever_off", "place lever 0 9 2",
               "give kyr_buckets:bucket_water", "slot bucket", "go 1.4 8.5 0.4", "aim lever", "place"},
              "Lever (on)"},
          {{"give kyr_tools:pick_wood", "move wood craft"}, "there is no wood here to move"},
          {{"give kyr_armor:helmet_iron", "turn up 60", "place", "give kyr_armor:helmet_diamond", "place"},
              "you wear something else there"},
          {{"set 0 9 2 kyr_minecarts:rail_v2", "give kyr_minecarts:minecart", "aim 0 9 2", "place", "aim cart"},
              "did you mean Minecart?"},
          {{"set 2 9 0 kyr_furnaces:furnace", "give kyr_core:wood", "aim furnace", "place", "place"},
              "nothing changes; you look into it already"},
          {{"give kyr_tools:pick_iron", "give \"kyr_core:cobble 2240\"", "set 2 9 0 kyr_enchanting:table",
               "dig enchanting table"},
              "you have no room for Enchanting Table"},
          {{"set 2 9 0 kyr_anvils:anvil", "give kyr_mobs:nametag", "aim anvil", "place", "move tag input 1",
               "press name Bessie", "move output", "close", "say /spawn_mob cow", "aim cow", "place", "walk bessie"},
              "aims at Cow \"Bessie\""},
          {{"set 2 9 0 kyr_cake:cake", "aim cake", "place"}, "nothing changes; eating takes hunger"},
          {{"set 2 9 0 kyr_anvils:anvil", "give kyr_tools:sword_iron", "aim anvil", "place", "move sword input 1",
               "press name Mia", "move output", "close", "turn north", "drop", "wait 1", "aim mia"},
              "looks at Mia, "},
          {{"set 2 9 0 kyr_anvils:anvil", "give kyr_tools:sword_iron", "aim anvil", "place", "move sword input 1",
               "press name Mia", "move output", "close", "turn north", "drop", "wait 1", "walk mia"},
              "you get Mia"},
          {{"set 2 9 0 kyr_core:wood", "dig oak wood"}, "no oak wood can be seen"},
          {{"go 0 60 0", "give wex_fireworks:rocket", "wait 1", "place"}, "nothing changes; try use"},
          {{"set 0 8 0 kyr_nether:magma", "wait 5"}, "health 19 of 20: hot ground"},
          {{"set 0 9 2 kyr_beehives:bee_nest_5", "give kyr_potions:glass_bottle", "aim bee nest", "place"},
              " of 20: bees"},
          {{"give wex_fireworks:rocket", "aim 0 8 1", "place", "wait 4"}, " of 20: an explosion"},
          {{"set 0 9 1 kyr_mushrooms:mushroom_red", "turn 0", "give kyr_core:wood", "aim ground", "place"},
              "Oak Wood Planks at ("},
          {{"set 0 9 1 kyr_mushrooms:mushroom_red", "set 0 9 -1 kyr_mushrooms:mushroom_red",
               "set 1 9 0 kyr_mushrooms:mushroom_red", "set -1 9 0 kyr_mushrooms:mushroom_red", "give kyr_core:wood",
               "aim ground", "place"},
              "Oak Wood Planks at ("},
          {{"set 2 9 0 kyr_composters:composter_3", "set 9 9 0 kyr_composters:composter", "walk composter"}, "(2,9,0)"},
          {{"set 2 9 0 kyr_composters:composter", "give kyr_core:wood", "aim composter", "place"},
              "nothing changes; Composter does nothing with Oak Wood Planks"},
          {{"set 2 9 0 kyr_composters:composter", "give kyr_core:wood", "aim composter", "place planks"},
              "Oak Wood Planks at (1,9,0)"},
          {{"set 0 9 2 kyr_doors:wooden_door_b_1", "set 1 8 2 air", "set 1 9 2 air", "set 1 9 3 air",
               "give kyr_core:wood", "place 1 9 2"},
              "you don't see the side of Oak Door that would hold it"},
          {{"set 2 8 0 kyr_farming:soil_wet", "set 1 8 0 air", "give kyr_farming:wheat_seeds", "aim 2 8 0 -x", "place"},
              "Premature Wheat Plant (Stage 1) at (2,9,0)"},
          {{"give kyr_farming:wheat_seeds", "aim 2 8 0", "place"}, "Wheat Seeds: Grows on farmland"},
          {{"set 2 9 0 kyr_core:bedrock", "give kyr_torches:torch", "dig 2 9 0 2 9 1"}, "(Bedrock) can't be dug"},
          {{"set 2 9 0 kyr_core:stone", "set 2 9 1 kyr_core:dirt", "give kyr_tools:shovel_iron",
               "give kyr_tools:pick_iron", "dig 2 9 0 2 9 1"},
              "1 left: Stone would drop nothing: take Iron Pickaxe"},
          {{"set 2 9 0 kyr_core:gravel", "set 2 10 0 kyr_core:gravel", "set 2 11 0 kyr_core:gravel",
               "set 3 9 0 kyr_core:gravel", "set 3 10 0 kyr_core:gravel", "set 3 11 0 kyr_core:gravel",
               "give kyr_tools:shovel_diamond", "dig 2 9 0 3 11 0"},
              "dug 6 Gravel in "},
          {{"set 2 8 0 kyr_core:water_source", "set 2 7 0 kyr_core:water_source", "set 3 8 0 kyr_core:water_source",
               "set 3 7 0 kyr_core:water_source", "give \"kyr_core:sand 9\"", "place 2 8 0 3 8 0"},
              "placed 2 Sand"},
          {{"set 1 8 0 kyr_core:water_source", "give kyr_buckets:bucket_empty", "place 1 8 0"}, "took 1 Water Source"},
          {{"set 2 9 0 corvels_noteblock:noteblock", "aim note block", "2 place", "heard"}, "sound d at (2,9,0)"},
          {{"set 2 9 0 kyr_core:stone", "give kyr_tools:pick_iron", "dig 2 9 0", "heard"},
              "sound dig stone at (2,9,0)"},
          {{"give \"kyr_chests:chest 2\"", "place chest 2 9 0", "place chest 2 9 1", "give kyr_core:stone", "aim chest",
               "place", "move stone"},
              "Stone: chest"},
          {{"set 2 9 0 kyr_furnaces:furnace", "set 2 10 0 kyr_core:stone", "give kyr_farming:bread", "aim furnace",
               "place bread 2"},
              "eating takes hunger"},
          {{"give \"kyr_core:cobble 2304\"", "3 turn down 60; dig"}, "you have no room for Dirt, Coarse Dirt"},
          {{"give \"kyr_core:cobble 2304\"", "go 0 8.5 0.4", "turn down 90", "drop 5", "give \"kyr_core:cobble 5\"",
               "set 0 9 1 kyr_core:glass", "wait 1", "dig glass"},
              " s; aims at"},
          {{"say /spawnportal 0 9 6 0", "set 0 10 6 air", "give kyr_fire:flint_and_steel", "go 0 3", "aim 0 12 6",
               "place"},
              "Nether Portal at (0,9,6)"},
          {{"give kyr_doors:wooden_door", "place door 0 9 2", "go 0 8.5 2", "aim 0 9 2 +y", "place; place"},
              "(0,9,2) opens; Oak Door at (0,9,2) closes"},
          {{"set 0 9 2 kyr_furnaces:furnace", "give \"kyr_core:tree 9\"", "give \"kyr_core:wood 6\"", "aim furnace",
               "place", "move 9 oak input; move wood fuel"},
              "6 Oak Wood Planks: fuel"},
          {{"set 0 11 0 kyr_core:stone", "go 0 9 0"}, "at (0,8.5,0)"},
          {{"set 0 9 2 kyr_core:dirt", "2 dig 0 9 2; aim redstone"}, "dug 1 Dirt in "},
          {{"give kyr_core:cobble", "turn up 90", "drop", "look"}, "Cobblestone, beside you"},
          {{"set 0 9 2 kyr_core:water_source", "wait 3", "look"}, "you are in Flowing Water"},
          {{"set 0 9 3 kyr_core:snowblock", "set 0 10 3 kyr_core:snowblock", "give kyr_farming:pumpkin_face",
               "go 0 11 1.5", "aim 0 10 3 +y", "place"},
              "Snow Golem appears"},
          {{"set 2 9 0 kyr_core:cobweb", "set 2 10 0 kyr_core:cobweb", "set 2 11 0 kyr_core:cobweb", "go 2 11.5 0",
               "walk 2 9 0"},
              "at (2,8.7,0)"},
          {{"give kyr_farming:wheat_seeds", "say /summon mobs_yrm:pig 0,10.1,2", "place 0 9 2"},
              "(0,9,2) has no room for it"},
          {{"set 2 9 0 kyr_anvils:anvil", "give \"kyr_tools:pick_iron 1 9000\"", "give kyr_core:iron_ingot",
               "aim anvil", "place", "move pickaxe input 1", "move ingot input 2"},
              "output: Iron Pickaxe"},
          {{"give mobs_yrm:horse", "turn 0 60", "place", "give \"kyr_farming:wheat_item 40\"", "40 aim horse; place",
               "slot 9", "aim horse"},
              "has no saddle"},
          {{"set 0 9 2 kyr_minecarts:rail_v2", "give kyr_minecarts:minecart", "aim 0 9 2", "place", "give mobs_yrm:pig",
               "place pig 0 9 1", "wait 5", "look"},
              "Minecart, 2 ahead, Pig sits there"},
          {{"set 0 9 2 kyr_core:dirt", "set 0 10 2 kyr_core:dirt", "set 0 9 3 kyr_core:dirt",
               "set 0 10 3 kyr_core:dirt", "give kyr_tools:shovel_iron", "give kyr_torches:torch",
               "turn north; keys dig; walk 3; keys; turn back; place torch"},
              "nothing is placed: you aim at nothing"},
          {{"/gamemode creative", "give mobs_yrm:cow", "place cow 2 9 0", "give kyr_farming:wheat_item", "slot wheat",
               "aim cow; place"},
              "Cow has eaten"},
          {{"/gamemode creative", "set 0 10 0 kyr_core:water_source", "give kyr_buckets:bucket_empty", "slot bucket",
               "turn up 30", "place"},
              "Water Source at (0,10,0) is gone"},
          {{"set 0 9 0 kyr_flowers:tallgrass", "set 1 8 0 kyr_core:water_source", "set 2 8 0 kyr_core:water_source",
               "give kyr_torches:torch", "give kyr_boats:boat", "slot torch", "aim water", "place boat", "objects 4"},
              "(kyr_boats:boat) at (1,"},
          {{"/gamemode creative", "set 0 9 2 kyr_minecarts:rail_v2", "give kyr_minecarts:furnace_minecart",
               "aim 0 9 2; place", "give kyr_core:coal_lump", "slot coal", "aim minecart", "place"},
              "Minecart with Furnace looks different now"},
          {{"/gamemode creative", "set 0 9 2 kyr_campfires:campfire_lit", "give kyr_mobitems:beef", "slot beef",
               "aim campfire", "place"},
              "Campfire \"Raw Beef\""},
          {{"give kyr_bows:bow", "give kyr_bows:arrow", "join ben", "go -1.5 8.5 5", "turn east", "keys up sneak",
               "as anna", "aim ben; place 1.2"},
              "ben health"},
          {{"say /summon mobs_yrm:cow 0,9,20", "say /summon mobs_yrm:llama 0,9,9", "aim object 3"}, "looks at Llama"},
          {{"say /spawn_mob llama", "aim llama"}, "Llama (not tame yet, likes Wheat)"},
          {{"give mobs_yrm:llama", "turn 0 60", "place", "aim llama"}, ", likes Hay Bale)"},
          {{"give mobs_yrm:sheep", "give kyr_tools:shears", "place sheep 2 9 0", "aim sheep; place shears",
               "aim sheep"},
              "Sheep (tame, shorn, likes Wheat)"},
          {{"/gamemode creative", "give kyr_farming:bread", "turn 0 -30", "place bread 2"},
              "in creative mode a meal isn't used up"},
          {{"/gamemode creative", "move main 12 trash"}, "main 12 is empty"},
          {{"give kyr_farming:melon_item", "move melon main 29", "give kyr_armor:helmet_gold", "place helmet",
               "move golden helmet main 29"},
              "Melon Slice lies in that slot already"},
          {{"set 0 60 0 kyr_core:bedrock", "go 0 61 0", "wait 1", "turn down 90", "dig"},
              "can't: Bedrock at (0,60,0) can't be dug"},
          {{"set 0 9 2 kyr_core:stone", "set 0 10 2 kyr_core:stone", "give kyr_minecarts:rail_v2", "aim 0 10 2",
               "place rail"},
              "Rail lies on the ground, and you see only the side of Stone"},
          {{"set 1 8 2 air", "give \"kyr_minecarts:rail_v2 9\"", "place rail 0 9 2 2 9 2"},
              "placed 2 Rail; 1 left: (1,9,2) has nothing below to lie on"},
          {{"set 0 9 2 kyr_minecarts:rail_v2", "set 0 9 3 kyr_minecarts:rail_v2", "give kyr_minecarts:minecart",
               "aim 0 9 2; place", "aim minecart; place", "turn north; keys up; wait 9; keys", "walk 9 20"},
              "stopped by Minecart, which runs on rails only: get off first"},
          {{"set 0 9 2 kyr_minecarts:rail_v2", "set 0 9 3 kyr_minecarts:rail_v2", "set 0 9 6 kyr_core:stone",
               "give kyr_minecarts:minecart", "aim 0 9 2; place", "aim minecart; place",
               "turn north; keys up; wait 9; keys", "walk 9 20"},
              "stopped by Minecart, which runs on rails only: get off first"},
          {{"walk 0 2000"}, "2000 nodes to the north, more than 1000; walk 0 900 leads a part of the way"},
          {{"set 0 9 2 kyr_furnaces:furnace", "give \"kyr_core:tree 2\"", "give \"kyr_core:wood 9\"", "aim furnace",
               "place", "move oak wood input", "move planks fuel", "move oak fuel"},
              "there is no other oak to move: it lies there already"},
          {{"set 0 9 3 kyr_core:snowblock", "set 0 10 3 kyr_core:snowblock", "give kyr_farming:pumpkin_face",
               "place pumpkin 0 11 3"},
              "placed 1 Carved Pumpkin; Snow Golem appears"},
          {{"give kyr_doors:iron_door", "place door 0 9 2", "aim door", "place"},
              "nothing changes; Iron Door: Openable by redstone power"},
          {{"set 2 9 0 kyr_doors:iron_trapdoor", "aim 2 9 0", "place"},
              "nothing changes; Iron Trapdoor: Openable by redstone power"},
          {{"set 2 9 0 kyr_core:cobble", "set 2 9 1 kyr_core:cobble", "set 2 9 2 kyr_core:mossycobble",
               "count 2 9 0 2 9 2 Cobblestone"},
              "count 2"},
          {{"count 2 9 0 2 9 2 cobblestoen"}, "can't: there is no node \"cobblestoen\""},
          {{"set 0 9 2 kyr_chests:chest", "give kyr_core:apple_gold", "aim chest", "/summon mobs_yrm:stalker 2,9,0",
               "place golden apple 2"},
              "can't: you are stopped by \"Something hisses!"},
      };
      for (const Row& row : rows) row.check();
    }};

// Two kinds of far shots. An arrow over a low wall at z = 7 must still reach the husk behind it at
// 12. A thrown potion falls more steeply and may come down too early, or so near that it hurts who
// throws it; then she is told instead.
const Test shots{
    "who shoots or throws far hits what they aim at, or reads why not", [] {
      // The last two rows belong together. The first "use" at the stone three nodes ahead is
      // refused with its reason, and the second one, typed again, throws: the hand is empty then.
      // The row with the pearl compares only the first digits of where she comes out, as the throw
      // isn't exact to the last digit.
      const Row rows[] = {
          {{"set -1 9 7 kyr_core:stone", "set 0 9 7 kyr_core:stone", "set 1 9 7 kyr_core:stone", "give kyr_bows:bow",
               "give kyr_bows:arrow", "say /summon mobs_yrm:husk 0,9,12", "aim husk", "place 1"},
              "Husk health "},
          {{"set 0 8 16 kyr_core:water_source", "give kyr_throwing:ender_pearl", "aim 0 8 16", "use", "wait 2"},
              "at (0,8.6,14"},
          {{"give kyr_potions:harming_splash", "say /summon mobs_yrm:cow 0,9,21", "aim cow", "use"},
              "Cow is too far away: it would come down "},
          {{"give kyr_potions:harming_splash", "set 0 9 3 kyr_core:stone", "aim stone", "use"}, "and hurt you, too"},
          {{"give kyr_potions:harming_splash", "set 0 9 3 kyr_core:stone", "aim stone", "use", "use"},
              "in the hand: nothing"},
      };
      for (const Row& row : rows) row.check();
    }};

// How long a meal takes is a setting, so the answer can't name a fixed time. It must name one that
// suffices, and holding the key that long must really do it.
const Test slow_eaters{
    "who eats slowly by their setting reads for how long the key is to be held, and eats so", [] {
      // The game is made with its settings, as they have to be there from the start. An eating
      // delay of 5 is meant to lead to "6 seconds or more": the delay itself and some time to
      // spare.
      Game game({
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"kyr_superflat_classic", "true"}, {"active_block_range", "3"},
              {"kyr_eating_delay", "5"}},
          .pass_errors_on = true,
      });
      Person anna(game, true);
      // The poisoning makes her hungry within three seconds. Without hunger the bread would be
      // refused for another reason, and the time would not be tested.
      type_lines(
          anna, {"join anna", "go 0 0", "say /effect food_poisoning 60 50", "wait 3", "give \"kyr_farming:bread 2\""});
      const std::string told = anna.line("place bread 2");
      // Two seconds are too short here, and the answer says which time would do.
      SAME(contains(told, "eating takes hunger, 6 seconds or more") ? "" : told, "");
      const std::string eaten = anna.line("place bread 6");
      // Of the two pieces of bread one is left, or the change of her hunger is told; either shows
      // that the other piece was eaten.
      SAME(contains(eaten, "in the hand: 1 Bread") || contains(eaten, "hunger") ? "" : eaten, "");
    }};

// A long wait has to end by itself when a fireball comes, early enough to type a line and strike
// it. The wait of 60 is an upper bound and not a time that passes.
const Test struck_back{
    "who types it while a fireball flies strikes it back", [] {
      Game game(wide_land());
      Person anna(game, true);
      // The ghast hangs 25 nodes ahead, at a height of 14, in the direction in which "turn 0"
      // makes her look.
      type_lines(anna, {"join anna", "go 0 0", "turn 0", "say /summon mobs_yrm:ghast 0,14,25"});
      const std::string told = anna.line("wait 60");
      SAME(contains(told, "stopped by Fireball, which flies towards you") ? "" : told, "");
      // The wait in the same line gives the fireball the time to fly back.
      anna.line("hit fireball; wait 9");
      // This proves the way back and not just the blow: the achievement is looked up in the game
      // itself, so no words of an answer are needed.
      CHECK(has_achievement("anna", "kyr:fireball_redir_serv"));
    }};

// Three ghasts beside one another at x = -6, 0 and 6 shoot each at its own time. The stop must
// come for each fireball anew, also when another one has just been struck.
const Test several_ghasts{
    "before several ghasts one is told of each fireball, and strikes them back one after the other", [] {
      Game game(wide_land());
      Person anna(game, true);
      type_lines(anna,
          {"join anna", "go 0 0", "turn 0", "say /summon mobs_yrm:ghast 0,14,25", "say /summon mobs_yrm:ghast 6,14,25",
              "say /summon mobs_yrm:ghast -6,14,25"});
      std::string all;
      // Six rounds of waiting and striking. It isn't checked what each answer says; they are kept
      // for the case that it goes wrong.
      for (int i = 0; i < 6; ++i)
        for (const char* line : {"wait 60", "hit fireball"}) all += anna.line(line) + "\n";
      // Her full health of 20 is the measure: had one fireball been missed or told too late, she
      // would have lost some.
      SAME(anna.hand().player().health() == 20 ? "" : all, "");
    }};

// While she walks she has to be warned just as when she waits, and the walk has to end there.
const Test fireball_at_walker{
    "who walks up to a ghast is stopped by the fireball that flies at them", [] {
      Game game(wide_land());
      Person anna(game, true);
      type_lines(anna, {"join anna", "go 0 0", "turn 0", "say /summon mobs_yrm:ghast 0,14,40"});
      std::string told;
      // It isn't known when the ghast shoots, so she goes to and fro: to z = 8 in the even rounds
      // and back to 0 in the odd ones, up to 60 times or until something stops her.
      for (int i = 0; i < 60 && !contains(told, "stopped by"); ++i) told = anna.line(i % 2 ? "walk 0 0" : "walk 0 8");
      SAME(contains(told, "stopped by Fireball, which flies towards you") ? "" : told, "");
      // She was stopped before it hit her, not by the hit.
      SAME(anna.hand().player().health(), 20);
    }};

// Here the line has a second part, "wait 0.5". When the walk is cut short by a fireball, the wait
// must be left out and named as not done; half a second of waiting could be just the time she
// needs.
const Test fireball_in_line{
    "who is stopped on their way by a fireball reads so, and doesn't wait for it first", [] {
      Game game(wide_land());
      Person anna(game, true);
      type_lines(anna, {"join anna", "go 0 0", "turn 0"});
      std::string told;
      for (int i = 0; i < 40 && !contains(told, "not done: wait 0.5"); ++i) {
        // A new ghast in the rounds 0, 8, 16, 24 and 32, since the earlier ones may have been
        // struck by their own fireballs or have flown off.
        if (i % 8 == 0) anna.line("say /summon mobs_yrm:ghast 0,14,40");
        told = anna.line(i % 2 ? "walk 0 0; wait 0.5" : "walk 0 8; wait 0.5");
        // "; waited" means that the walk went through and the line got as far as its wait. Then a
        // fireball that comes in this round isn't the case looked for, and it is struck away so
        // that she lives on to the next round.
        if (contains(told, "; waited")) anna.line("hit fireball");
      }
      // Both in one answer: what stopped her and what was left undone.
      SAME(contains(told, "stopped by Fireball") && contains(told, "not done: wait 0.5") ? "" : told, "");
    }};

// Three kinds of work that hold a key for a while. A key that is held must not keep her from being
// warned.
const Test fireball_at_worker{
    "who strikes, digs or eats is stopped by the fireball that flies at them", [] {
      for (const char* work : {"hit cow", "dig obsidian", "place bread 9"}) {
        Game game(wide_land());
        Person anna(game, true);
        // A whole stack of bread, so that the meal can be tried in many rounds, and a pickaxe for
        // the obsidian, which takes long even with this one.
        type_lines(anna,
            {"join anna", "go 0 0", "turn 0", "give \"kyr_farming:bread 64\"", "give kyr_tools:pick_diamond",
                "slot pickaxe", "say /summon mobs_yrm:ghast 0,14,25"});
        std::string told;
        for (int i = 0; i < 60 && !contains(told, "stopped by"); ++i) {
          // There has to be something to work on in each round: the cow may be dead and the
          // obsidian dug. For the bread the obsidian is set as well, and does no harm there.
          anna.line(contains(work, "cow") ? "say /summon mobs_yrm:cow -1,9,1" : "set 0 9 2 kyr_core:obsidian");
          told = anna.line(work);
        }
        SAME(contains(told, "stopped by Fireball, which flies towards you") ? "" : cat(work, ": ", told), "");
        SAME(anna.hand().player().health(), 20);
      }
    }};

// One Person plays both of them: after "join ben" it is ben who types, while anna stays at (0,0)
// as the target. Ben is 20 nodes aside and reads that the fireball flies at anna, by her name.
const Test fireball_at_friend{
    "whom a fireball flies at is told, also to a friend", [] {
      Game game(wide_land());
      Person ben(game, true);
      type_lines(ben, {"join anna", "go 0 0", "join ben", "go -20 0", "say /summon mobs_yrm:ghast 0,14,25"});
      const std::string told = ben.line("wait 60");
      SAME(contains(told, "stopped by Fireball, which flies towards anna") ? "" : told, "");
    }};

// The answer must not just say that ice is in the way but which line helps, and that line has to
// work as it is.
const Test under_ice{
    "whose things float under the ice reads that they have to dig through it", [] {
      Typist anna;
      // A pool of 3 by 3 nodes, two deep and level with the ground, with a lid of ice at y = 9
      // above it.
      for (int x = -1; x <= 1; ++x)
        for (int z = 7; z <= 9; ++z) {
          for (const int y : {7, 8}) set_node({x, y, z}, {"kyr_core:water_source"});
          set_node({x, 9, z}, {"kyr_core:ice"});
        }
      // She is put into the water below the ice to drop the bone there, then back on land. In the
      // three seconds of waiting the bone floats up until the ice holds it.
      type_lines(anna, {"go 0 6.5 8", "give kyr_mobitems:bone", "drop", "go 0 5", "wait 3"});
      const std::string told = anna.line("walk items");
      // The advice has the form ": dig ... first". The place where it begins is kept, as the line
      // is cut out of the answer from here.
      const std::size_t way = told.find(": dig ");
      SAME(way != told.npos && contains(told, ", behind Ice") ? "" : told, "");
      // Two characters further on the line itself begins, behind the colon and the space, and it
      // ends before " first". So from "x: dig 0 9 8 first" comes "dig 0 9 8", and this is typed.
      anna.line(told.substr(way + 2, told.find(" first") - way - 2));
      anna.line("walk items");
      // It is the pocket that counts in the end, not what she was told on the way.
      CHECK(anna.hand().player().inventory().contains("main", "kyr_mobitems:bone"));
    }};

// Three things in a pool 11 nodes long, at x = 0, 3 and 5. One hole isn't enough for them, so
// "walk items" has to tell anew after each hole which node to dig next.
const Test spread_under_ice{
    "whose things have spread under the ice stands where they are to dig, and gets them all", [] {
      Typist anna;
      for (int x = -2; x <= 8; ++x)
        for (int z = 7; z <= 9; ++z) {
          for (const int y : {7, 8}) set_node({x, y, z}, {"kyr_core:water_source"});
          set_node({x, 9, z}, {"kyr_core:ice"});
        }
      // The order bone, apple, diamond is that of the places from west to east, and she ends up at
      // x = 3, in the middle of the bank.
      type_lines(anna,
          {"give kyr_mobitems:bone", "give kyr_core:diamond", "give kyr_core:apple", "go 0 6.5 8", "drop bone",
              "go 3 6.5 8", "drop apple", "go 5 6.5 8", "drop diamond", "go 3 5", "wait 3"});
      std::string told;
      // Up to six rounds, twice as many as there are things: some rounds dig a hole, others fetch
      // what can be reached. An answer without ": dig " has no line to type, and the next round
      // just goes on.
      for (int i = 0; i < 6; ++i) {
        const std::string answer = anna.line("walk items");
        told += answer + "\n";
        const std::size_t way = answer.find(": dig ");
        if (way != answer.npos) told += anna.line(answer.substr(way + 2, answer.find(" first") - way - 2)) + "\n";
      }
      // All three have to be in her pockets. If one is missing, the whole exchange is shown.
      for (const Name item : {"kyr_mobitems:bone", "kyr_core:apple", "kyr_core:diamond"})
        SAME(anna.hand().player().inventory().contains("main", item) ? "" : told, "");
    }};

// The hole is one node, and the thing floats at its very edge, half below the ice beside it. Who
// walks to the thing in a straight line stands on that ice and never gets to it; she has to step
// into the hole.
const Test beside_rim{
    "who has dug through the ice above a thing gets into the hole for it, also when it floats beside the rim", [] {
      Typist anna;
      for (int x = -3; x <= 4; ++x)
        for (int z = 5; z <= 11; ++z) {
          for (const int y : {7, 8}) set_node({x, y, z}, {"kyr_core:water_source"});
          set_node({x, 9, z}, {"kyr_core:ice"});
        }
      // The hole is dug at (1,9,8), which reaches from 0.5 to 1.5 in x and from 7.5 to 8.5 in z.
      // The stick at x = 0.55, z = 7.6 lies only 0.05 and 0.1 inside that.
      const Vec beside_rim{0.55, 8.3, 7.6};
      Object stick = add_item(beside_rim, ItemStack("kyr_core:stick"));
      type_lines(anna, {"go -3 8", "wait 1"});
      // Set back to the exact place after the wait, for the test hangs on a few hundredths of a
      // node. The speed goes first, so that it doesn't drift on from there.
      stick.set_velocity({0, 0, 0});  // it has drifted
      stick.set_pos(beside_rim);
      type_lines(anna, {"walk stick", "dig 1 9 8", "walk items"});
      CHECK(anna.hand().player().inventory().contains("main", "kyr_core:stick"));
    }};

// Something that hisses is a reason to jump off when one walks or stands. In a rolling cart she is
// past it sooner than she could get off, so the message of the game is passed on, but no advice is
// added.
const Test past_stalker{
    "who rolls past a stalker in a cart isn't told to get off", [] {
      Typist anna;
      // 40 rails to the north. Each fourth one, beginning with z = 0, is a powered one that drives
      // the cart, so it keeps its speed until it is past the stalker.
      for (int z = 0; z < 40; ++z) {
        force_node({0, 9, z});
        set_node({0, 9, z}, {z % 4 ? "kyr_minecarts:rail_v2" : "kyr_minecarts:golden_rail_v2_on"});
      }
      type_lines(anna,
          {"go 1 0", "give kyr_minecarts:minecart", "aim 0 9 0; place minecart", "aim minecart; place",
              "say /summon mobs_yrm:stalker 2,9,15", "turn north", "keys up", "wait 1"});
      const std::string told = anna.line("wait 2");
      // The message must be there, as it proves that the stalker has noticed her. Without that,
      // the missing name would prove nothing.
      SAME(contains(told, "Something hisses!") && !contains(told, "Stalker") ? "" : told, "");
    }};

// A word can fit several things, and the rows fix which of them wins: the lever that can be pulled
// over one that lies on the ground, a trunk over leaves, a tool that still lasts over one nearly
// broken. In the row with the four pickaxes the diamond one has a wear of 65000, and so slot 3
// with the iron one is taken.
const Test named{
    "names and numbers lead to what is meant by them: the lever on the wall, the cart on its rails, a row of a list",
    [] {
      // The rows with "help" and "form" tie the help to the game: what it advises, as the line
      // that takes a cart along, is typed in a row of its own here and has to work.
      const Row rows[] = {
          {{"set 0 9 3 kyr_core:stone", "give \"corvels_walllever:wall_lever_off 3\"", "place lever 0 9 2",
               "aim lever; place", "go 0 -16", "turn south", "drop 1 lever", "go 0 -4", "turn west", "aim lever"},
              "looks at Lever (on)"},  // and not at the one that lies there
          {{"set 0 9 2 kyr_core:stone", "give \"kyr_minecarts:rail_v2 3\"", "give kyr_minecarts:minecart",
               "place rail 2 9 0 2 9 2", "aim 2 9 1", "place minecart", "aim minecart; place",
               "keys sneak; wait 1; keys", "keys sneak; hit minecart; keys"},
              "you get Minecart"},  // as help cart tells
          {{"give kyr_tools:pick_wood", "give kyr_tools:pick_gold", "give kyr_tools:pick_iron",
               "give \"kyr_tools:pick_diamond 1 65000\"", "slot 1", "slot pickaxe"},
              "slot 3 Iron Pickaxe"},
          {{"set 0 9 6 kyr_core:tree", "set 0 10 6 kyr_core:tree", "set 0 11 6 kyr_core:leaves", "walk trees"},
              "aims at Oak Wood"},
          {{"set -1 8 5 kyr_core:water_source", "set 0 8 5 kyr_core:water_source", "set 1 8 5 kyr_core:water_source",
               "set 0 9 4 kyr_core:reeds", "set 0 10 4 kyr_core:reeds", "give kyr_buckets:bucket_empty",
               "walk water; aim water; place bucket"},
              "in the hand: Water Bucket"},
          {{"set -1 8 5 kyr_core:water_source", "set 0 8 5 kyr_core:water_source", "set 1 8 5 kyr_core:water_source",
               "set 0 9 4 kyr_core:reeds", "give kyr_buckets:bucket_empty", "walk water; place"},
              "in the hand: Water Bucket"},
          {{"set 0 11 0 kyr_core:stone", "give kyr_crafting_table:crafting_table", "turn up 61", "place crafting table",
               "node 0 9 1"},
              "kyr_crafting_table:crafting_table"},
          {{"set 0 9 6 kyr_deepslate:deepslate_with_redstone", "give kyr_tools:pick_stone",
               "2 turn north; keys dig; walk 10; keys; turn east"},
              "stopped by Deepslate Redstone Ore"},
          {{"help cart"}, "keys sneak; hit minecart; keys takes it along"},
          {{"help sword"}, "slot sword takes yours into the hand"},
          {{"form", "press help", "press blocks", "press 2 Air 3"}, "Help > Blocks > Air"},
      };
      for (const Row& row : rows) row.check();
    }};

// She stands in a closed room while trees grow outside. She can't see them and shouldn't be sent
// along the walls in search of a way; the answer has to come at once, and if a door would help,
// name it.
const Test shut_in{
    "who wants wood in a shut, dark room is told so at once, or which door is in the way", [] {
      for (const bool has_door : {false, true}) {
        Game game("tarnwick");
        Person anna(game, true);
        // One trunk hangs high up at (5,24,5), which the room hides as well.
        type_lines(anna, {"join anna", "go 0 0", "clock 0.4", "set 5 24 5 kyr_core:tree"});
        // Four trunks outside, at x = 8, 16, 24 and 32, each four nodes high from y = 9 to 12. So
        // there is wood, and the answer can't be that there is none at all.
        for (int x = 8; x <= 32; x += 8)
          for (int y = 9; y <= 12; ++y) anna.line(cat("set ", x, " ", y, " 0 kyr_core:tree"));
        // The stone leaves free what has x = 0, z from 0 to 3 and y of 9 or 10: a passage one node
        // wide, four long and two high, closed on all sides and above.
        for (int x = -1; x <= 1; ++x)
          for (int z = -1; z <= 4; ++z)
            for (int y = 9; y <= 11; ++y)
              if (x || z < 0 || z > 3 || y > 10) anna.line(cat("set ", x, " ", y, " ", z, " kyr_core:stone"));
        if (has_door) {
          // First the wall at z = 4 is opened over two nodes, then the door is placed into the
          // gap. It stands shut.
          type_lines(anna, {"set 0 9 4 air", "set 0 10 4 air", "give kyr_doors:wooden_door", "place door 0 9 4"});
        }
        const std::string answer = anna.line("dig wood");
        // Without a door nothing she could do leads to wood, so it is enough that none can be
        // seen. With a door there is a way, and what keeps her from it is named with its place.
        const char* why = has_door ? "; the closed Oak Door at (0,9,4) is in the way" : "no wood can be seen from here";
        SAME(contains(answer, why) ? "" : answer, "");
      }
    }};

// These answers are compared as a whole, since the point is what they leave out. A Row can't do
// that: it only looks whether some words are there.
const Test brief{
    "an answer names nothing twice, nor what is no longer held, nor a bush without berries", [] {
      // In the first row the pickaxe replaces the sword, and the answer doesn't speak of the sword
      // any more. In the second the place has a bush, but without berries it doesn't count as
      // berry. In the third the water is named once.
      const struct {
        std::vector<const char*> lines;
        const char* last;  // the whole answer to the last one
      } table[] = {
          {{"give kyr_tools:sword_stone", "give kyr_tools:pick_stone", "slot sword", "slot pickaxe"},
              "slot 2 Stone Pickaxe"},
          {{"set 2 9 0 kyr_farming:sweet_berry_bush_1", "place berry 2"}, "can't: you carry no berry"},
          {{"give kyr_buckets:bucket_river_water", "aim 0 8 3", "place river water bucket"},
              "River Water Source at (0,9,3)\nin the hand: Empty Bucket"},
      };
      for (const auto& row : table) {
        Game game("tarnwick");
        Person anna(game, true);
        type_lines(anna, {"join anna", "go 0 0", "clock 0.4", "wait 1"});
        // No "> line" is put before the answer here, unlike in Row, or the exact comparison would
        // fail.
        std::string answer;
        for (const char* line : row.lines) answer = anna.line(line);
        SAME(answer, row.last);
      }
    }};

// With the whole armour a bite may take no health at all, and if only lost health were noticed,
// she would wait on while the armour wears away. So a blow stops her also when it doesn't hurt.
const Test armoured{
    "whose armour takes every bite looks up at each, before it is worn out", [] {
      Game game("tarnwick");
      Person anna(game, true);
      type_lines(anna, {"join anna", "go 0 0", "clock 0"});
      // Four pieces, each given and put on in one line. With one of them missing, a bite could get
      // through, and the test would be of an ordinary wound.
      for (const char* piece : {"helmet", "chestplate", "leggings", "boots"})
        anna.line(cat("give kyr_armor:", piece, "_netherite; place ", piece));
      anna.line("/summon mobs_yrm:spider 2,9,0");
      // Twice, so that not only the first blow stops the wait.
      for (int i = 0; i < 2; ++i) {
        const std::string told = anna.line("wait 9");
        SAME(contains(told, "stopped by a blow") && contains(told, "Spider strikes, ") ? "" : told, "");
      }
      // The repetition ends with the first blow as well. If the line ran through, the answer would
      // say "8 times".
      const std::string several = anna.line("8 wait 3");
      SAME(contains(several, "stopped by a blow") && !contains(several, "8 times") ? "" : several, "");
    }};

// What can't succeed is told before it costs anything: a tool that is too weak, a hand without
// blocks, a shot with something in its way. In the row with the coal she may not even have walked
// there: the last line finds her at her start.
const Test for_nothing{
    "who would dig or build in vain is told so before", [] {
      // In the rows with a bow the place of the stone is part of the answer, as the first stone on
      // the way decides. The arrow would pass stones beside the line, and so the row with two of
      // them names the one at (1,10,1), on the side of the sheep.
      const Row rows[] = {
          {{"set 2 9 0 kyr_core:stone_with_diamond", "give kyr_tools:pick_gold", "dig diamond"},
              "can't: Diamond Ore would drop nothing"},
          {{"set 0 9 9 kyr_core:stone_with_coal", "give kyr_torches:torch", "dig coal", "look"}, "at (0,8.5,0)"},
          {{"turn down 90", "keys jump place", "wait 5"}, "stopped by your empty hand"},
          {{"give kyr_minecarts:rail_v2", "turn down 90", "keys jump place", "wait 5"}, "Rail, which builds no pillar"},
          {{"set 1 11 0 kyr_core:stone", "give \"kyr_core:cobble 9\"", "go 0.3 8.5 0", "turn down 90",
               "keys jump place", "wait 5"},
              "stopped by Stone at (1,11,0) above you"},
          {{"set 0 9 2 kyr_core:stone", "set 0 10 2 kyr_core:stone", "set 0 11 2 kyr_core:stone", "give kyr_bows:bow",
               "/summon mobs_yrm:cow 2.6,9,9", "aim cow"},
              "behind Stone at (0,10,2)"},
          {{"set -1 10 1 kyr_core:stone", "set 1 10 1 kyr_core:stone", "give kyr_bows:bow",
               "/summon mobs_yrm:sheep 2,8.5,8", "aim sheep"},
              "behind Stone at (1,10,1)"},
          {{"give kyr_bows:bow", "keys dig"}, "Bow digs nothing: take something else into the hand"},
          {{"set 2 9 0 kyr_furnaces:furnace", "give \"kyr_core:wood 4\"", "aim furnace", "place",
               "move 1 planks craft 1-4"},
              "there is no list \"craft\" here"},
          {{"set 2 9 0 kyr_furnaces:furnace", "use furnace"}, "aim furnace; place uses the one over there"},
      };
      for (const Row& row : rows) row.check();
    }};

// Lines like "wait 60 0.1" and "wait 9 0.5" last long, and what happens in between can be over
// when they end: a totem that flashes, a boat that breaks, a horse that dies. It still has to be
// in the answer.
const Test soon_over{
    "what shows or happens only for a moment within a long line is told, and why a wearied arm hardly strikes", [] {
      // The last two rows are about the same sword. Under fatigue the blow is weak, and she reads
      // that her arm needs time. Then the effect is cleared and the sword passes through a chest
      // and back, after which it shows its usual interval of 0.62 s again.
      const Row rows[] = {
          {{"set 0 60 0 kyr_core:stone", "give kyr_totems:totem", "go 2 60 0", "wait 9 0.5"}, "a totem has saved you"},
          {{"say /spawn_mob horse", "go 0 -2", "give kyr_core:apple", "give kyr_mobitems:saddle",
               "slot apple; aim horse; place", "slot saddle; aim horse; place", "slot 9; aim horse; place",
               "set 0 9 0 kyr_core:lava_source", "wait 60 0.1"},
              "your Horse dies"},
          {{"say /spawn_mob horse", "give kyr_core:apple", "give kyr_mobitems:saddle", "slot apple; aim horse; place",
               "slot saddle; aim horse; place", "slot 9; aim horse; place", "clock 0",
               "say /summon mobs_yrm:zombie 0,9,4", "wait 60"},
              "stopped by a wound of your Horse\nyour Horse: health "},
          {{"say /summon mobs_yrm:llama 0,9,3", "give \"kyr_farming:wheat_item 9\"", "9 aim llama; place",
               "slot 9; aim llama; place", "slot wheat; aim llama; place"},
              "you get off: Llama"},
          {{"set 0 8 2 kyr_core:water_source", "set 0 8 3 kyr_core:water_source", "give kyr_boats:boat",
               "aim water; place", "aim boat; place", "say /summon mobs_yrm:vindicator 0,9,6", "wait 60"},
              "your Oak Boat breaks"},
          {{"set 0 8 2 kyr_core:water_source", "set 0 8 3 kyr_core:water_source", "give kyr_boats:boat",
               "aim water; place", "aim boat; place", "aim boat; keys dig; wait 6"},
              "waited 6 s; you get Oak Boat"},
          {{"say /summon mobs_yrm:cow 0,9,2", "give kyr_bows:bow", "give kyr_beds:bed_white_bottom",
               "give kyr_tools:sword_iron", "slot bow", "hit cow"},
              "Cow health 4"},
          {{"say /summon mobs_yrm:cow 0,9,2", "say /effect fatigue 60 3", "give kyr_tools:sword_diamond", "hit cow"},
              "your arm is tired: it needs "},
          {{"say /summon mobs_yrm:cow 0,9,2", "say /effect fatigue 60 3", "give kyr_tools:sword_diamond", "hit cow",
               "set 2 9 1 kyr_chests:chest_small", "aim chest; place", "move sword chest; close", "say /effect clear",
               "aim chest; place", "move sword main; close", "wait 1; tips sword"},
              "Full punch interval: 0.62s"},
      };
      for (const Row& row : rows) row.check();
    }};

// A table of single cases without a common theme but one: something has happened, or was held
// back, that the picture alone would show and the words might leave out.
const Test late{
    "potions, wings, curses, frames and the void are told, too", [] {
      // Several rows use the curse of binding, with which boots can't be taken off again. They try
      // each way round it: putting on other ones, naming the slot, and moving the cursed ones out.
      // In the rows with "keys place; walk 4" the key builds at each step; the count left in the
      // hand shows how many were laid: of 9 rails 4 are left, so 5 lie there. In the one with
      // seeds 6 of 9 are left, one for each of the three fields.
      const Row rows[] = {
          {{"join ben", "go 0 2", "give kyr_tools:sword_iron", "wait 1", "hit anna", "wait 1", "join carl", "go 2 -3",
               "give kyr_tools:sword_iron", "hit anna", "as anna"},
              ", and ben, "},
          {{"join ben", "go 0 2", "give kyr_tools:sword_iron", "as anna", "go 0 6", "give kyr_tools:sword_iron",
               "wait 1", "/summon mobs_yrm:cow 0,9,4", "as ben", "hit cow", "as anna", "hit cow"},
              "Cow dies"},  // she waits until it feels another blow
          {{"go 0 2", "turn south", "give kyr_shields:shield", "slot shield", "keys place; wait 0.5", "join ben",
               "go 0 -1", "give kyr_tools:sword_iron", "wait 1", "hit anna"},
              "anna is pushed back, and shows no wound"},
          {{"give mobs_yrm:spider", "place spider 0 9 3", "go 0 -6", "give kyr_mobitems:spider_eye", "turn north 60",
               "slot eye", "drop", "wait 1", "aim spider"},
              "looks at Spider, "},
          {{"set 0 40 0 kyr_core:dirt_with_grass", "go 0 40.5 0", "dig grass"}, "dig grass block digs the ground"},
          {{"give kyr_tools:pick_diamond", "move diamond pickaxe", "slot diamond pickaxe"},
              "Diamond Pickaxe lies in craft: move diamond pickaxe main takes it"},
          {{"give \"kyr_core:apple_gold 2\"", "move 1 golden apple craft", "slot apple"},
              "you carry no apple; did you mean Golden Apple?"},
          {{"give kyr_mobitems:mutton", "move raw iron input"}, "there is no raw iron here to move"},
          {{"give \"kyr_core:tree 2\"", "move wood craft", "move all result"}, "Oak Wood Planks: main"},
          {{"give kyr_armor:boots_iron", "slot boots", "say /enchant anna curse_of_binding", "place boots",
               "give kyr_armor:boots_diamond", "move diamond boots armor"},
              "Iron Boots (enchanted) can't be taken off"},
          {{"give kyr_armor:boots_iron", "slot boots", "say /enchant anna curse_of_binding", "place boots",
               "give kyr_armor:boots_diamond", "move boots armor 5"},
              "Iron Boots (enchanted) can't be taken off"},
          {{"give \"kyr_core:tree 3\"", "move wood craft", "give \"kyr_core:cobble 2240\"", "give \"kyr_core:wood 60\"",
               "move result"},
              "4 Oak Wood Planks: main; there is no room for more"},
          {{"set 3 8 0 kyr_core:water_source", "set 4 8 0 kyr_core:water_source", "set 3 8 1 kyr_core:water_source",
               "set 4 8 1 kyr_core:water_source", "set 3 9 1 air", "give kyr_boats:boat", "aim 3 8 0", "place",
               "give kyr_buckets:bucket_empty", "aim water", "place"},
              "in the hand: Water Bucket"},
          {{"give kyr_fishing:fishing_rod", "slot 3", "slot fishing"}, "slot 1 Fishing Rod"},
          {{"give kyr_armor:boots_iron", "slot boots", "say /enchant anna curse_of_binding", "place boots",
               "give kyr_armor:boots_diamond", "move iron boots main"},
              "Iron Boots can't be taken from there"},
          {{"give kyr_core:stick", "give kyr_armor:boots_iron", "slot boots", "say /enchant anna curse_of_binding",
               "place boots", "move armor 5"},
              "Iron Boots can't be taken from there"},
          {{"give kyr_fishing:fishing_rod", "slot fishing", "say /enchant anna lure", "give kyr_crimson:warped_fungus",
               "move fishing craft 1", "move fungus craft 4", "move result"},
              "Warped fungus on a Stick: main"},
          {{"give kyr_armor:boots_iron", "move boots armor", "give kyr_armor:boots_iron", "move boots armor"},
              "you wear Iron Boots already"},
          {{"set 2 9 0 kyr_core:stone", "give kyr_itemframes:item_frame", "aim 2 9 0", "place", "give kyr_core:stick",
               "aim frame", "place", "give kyr_tools:pick_iron", "slot pickaxe", "aim frame; place"},
              "Item Frame \"Iron Pickaxe\""},
          {{"give kyr_potions:swiftness", "give kyr_potions:leaping", "place swiftness 2", "place leaping 2"},
              "\nLeaping"},
          {{"set 0 9 0 kyr_flowers:tallgrass", "give kyr_farming:hoe_iron", "walk grass block; place"}, "Farmland"},
          {{"say /effect food_poisoning 60 50", "give kyr_farming:bread", "wait 3", "place bread 1.3"},
              "\nnothing is eaten: eating takes hunger, two seconds or more"},
          {{"set 2 9 0 kyr_farming:sweet_berry_bush_0", "say /effect food_poisoning 60 50", "give kyr_farming:bread",
               "wait 3", "aim bush", "place 2"},
              "\nnothing is eaten: eating takes hunger"},
          {{"give kyr_armor:chestplate_iron", "place chestplate", "give kyr_armor:elytra", "form", "move elytra armor"},
              "Elytra: armor; Iron Chestplate: main"},
          {{"give kyr_armor:boots_iron", "slot boots", "say /enchant anna curse_of_binding", "place boots", "form",
               "move boots main"},
              "Iron Boots can't be taken from there"},
          {{"clock 0.9", "turn 0 60", "give mobs_yrm:husk", "place husk", "say /effect fatigue 60 3",
               "give kyr_tools:sword_wood", "slot sword", "hit husk", "5 hit husk"},
              "until your arm has its force again"},
          {{"go 5000 -27000 5000", "go 5010 5010"}, "there is no ground at 5010 5010"},
          {{"set 0 9 2 kyr_cauldrons:cauldron_1", "give kyr_buckets:bucket_lava", "aim cauldron; place lava"},
              "nothing changes; "},
          {{"set 0 9 3 kyr_core:cobble", "set 0 10 3 kyr_core:cobble", "say /gamemode creative",
               "give kyr_itemframes:item_frame", "give kyr_core:stone", "aim 0 10 3; place item frame",
               "aim item frame; place stone", "aim item frame"},
              "Item Frame \"Stone\""},
          {{"set 0 9 6 kyr_core:stone", "set 0 9 5 kyr_core:stone", "say /effect leaping 60 1", "walk 0 5", "look"},
              "at (0,9.5,5)"},
          {{"give kyr_tools:pick_iron", "turn south 50", "keys dig; walk 3", "say /kill", "press respawn", "wait 2"},
              "waited 2 s"},
          {{"give kyr_core:dirt", "give \"kyr_core:wood 9\"", "slot dirt", "turn down 90", "keys jump place; wait 9",
               "walk 5 0", "slot planks", "aim ground; wait 2", "slot planks"},
              "9 Oak Wood Planks"},
          {{"give \"kyr_core:wood 9\"", "turn down 90", "keys jump place; wait 3", "go 5 5", "wait 3", "look"},
              "at (5,8.5,5), facing"},
          {{"give \"kyr_minecarts:rail_v2 9\"", "turn north 90; keys place; walk 4", "keys", "slot rail"}, "4 Rail"},
          {{"set 0 8 1 kyr_farming:soil_wet", "set 0 8 2 kyr_farming:soil_wet", "set 0 8 3 kyr_farming:soil_wet",
               "give \"kyr_farming:wheat_seeds 9\"", "turn north 70; keys place; walk 4", "keys", "slot seeds"},
              "6 Wheat Seeds"},
          {{"say /kill", "keys sneak", "press respawn", "look"}, "health 20"},
          {{"give \"kyr_signs:wall_sign 3\"", "aim ground; place sign", "press text \"Lake\" done", "aim sign"},
              "Lake"},
          {{"give kyr_core:stone", "turn down 90", "keys place; wait 2"}, "keys jump place builds under you"},
          {{"give kyr_core:stone", "turn down 90", "place 2"}, "keys jump place builds under you"},
          {{"give \"kyr_core:sprucetree 2\"", "give \"kyr_core:tree 6\"", "move wood craft"}, "6 Oak Wood"},
          {{"say /spawnstruct nether_portal_open", "wait 1", "go 5 5", "wait 1", "say /spawn_mob horse",
               "give \"kyr_farming:wheat_item 5\"", "give kyr_mobitems:saddle", "slot wheat; aim horse; place",
               "slot saddle; aim horse; place", "slot 9", "aim horse; place", "walk portal", "wait 9", "look"},
              "you are in the Nether"},
          {{"give kyr_core:cobble", "turn east 10", "drop cobble", "go -4 3", "say /spawn_mob horse",
               "give \"kyr_farming:wheat_item 5\"", "give kyr_mobitems:saddle", "slot wheat; aim horse; place",
               "slot saddle; aim horse; place", "slot 9", "aim horse; place", "walk cobblestone"},
              "you get Cobblestone"},
          {{"set -1 9 0 kyr_fences:fence_gate 3", "set -1 9 1 kyr_fences:fence", "set 1 9 1 kyr_fences:fence",
               "go 0 -1", "say /summon mobs_yrm:horse 0.1,8.5,0.5", "give kyr_farming:wheat_item",
               "give kyr_mobitems:saddle", "slot wheat; aim horse; place", "slot saddle; aim horse; place",
               "slot 9; aim horse; place", "walk 0 -6"},
              "Horse faces south"},
          {{"set 0 9 2 kyr_chests:chest_small", "aim chest; place", "close", "keys sneak", "aim chest; place"},
              "type keys first"},
          {{"give kyr_farming:potato_item", "slot potatoes"}, "slot 1 Potato"},
          {{"say /spawn_mob wolf", "aim wolves"}, "aims at Wolf"},
          {{"set 1 9 1 kyr_farming:pumpkin", "give kyr_tools:shears", "slot shears; aim pumpkin; place"},
              "Carved Pumpkin at (1,9,1)"},
          {{"set 0 8 1 air", "set 0 7 1 air", "set 0 6 1 kyr_minecarts:rail_v2",
               "say /summon kyr_minecarts:minecart 0,6,1", "turn 0 70", "aim minecart"},
              "aims at Minecart at (0,6.1,1)"},
          {{"say /summon kyr_minecarts:minecart 0,9,2", "wait 1", "hit minecart"}, "gives way a little: hit it again"},
          {{"give kyr_core:stick", "slot 2", "drop"}, "your hand is empty"},
          {{"give \"kyr_core:dirt 9\"", "drop dirt 3"}, "in the hand: 6 Dirt"},
          {{"give kyr_core:dirt", "place dirt down"}, "turn down 90 first"},
          {{"set 0 9 2 kyr_minecarts:rail_v2", "give kyr_minecarts:minecart", "aim 0 9 2; place", "give kyr_core:dirt",
               "aim minecart", "place dirt"},
              "Dirt at ("},
          {{"give kyr_core:stick", "slot hand"}, "slot 2 nothing"},
          {{"give kyr_farming:wheat_seeds", "place wheat"}, "you carry no wheat; did you mean Wheat Seeds?"},
          {{"set 0 8 2 kyr_core:water_source", "give kyr_boats:boat", "give kyr_chests:chest", "slot boat", "aim water",
               "place chest"},
              "Chest at (0,8,2)"},
          {{"set 0 7 5 kyr_core:lava_source", "set 0 8 5 kyr_portals:portal_end", "walk 0 5"},
              "walk end portal goes into it"},
          {{"set 0 10 1 kyr_chests:chest_small", "give kyr_hoppers:hopper", "keys sneak", "aim chest; place"},
              "your own head is in the way"},
          {{"set 0 9 2 kyr_furnaces:furnace", "give kyr_core:coal_lump", "give kyr_core:iron_ingot",
               "aim furnace; place", "move coal fuel", "move ingot fuel"},
              "move fuel main takes it out"},
          {{"give kyr_bows:crossbow", "give kyr_bows:crossbow_loaded", "slot 9", "slot crossbow"},
              "slot 2 Crossbow (loaded)"},
          {{"give kyr_bows:crossbow_loaded", "give kyr_bows:crossbow", "give kyr_bows:arrow", "place crossbow 2"},
              "in the hand: Crossbow (loaded)"},
          {{"set 0 9 2 kyr_furnaces:furnace", "give kyr_fire:flint_and_steel", "aim furnace; place flint"}, "Furnace"},
          {{"give kyr_tools:pick_diamond", "slot pickaxe", "set -3 5 0 air",
               "9 turn west; dig; turn west 55; dig; dig; walk 1"},
              "stopped by a step 2 deep"},
          {{"give kyr_tools:pick_diamond", "slot pickaxe", "6 turn west; dig; turn west 55; dig; dig; walk 1",
               "turn north; keys dig; walk 5; keys", "6 turn east; dig; turn east 55; dig; dig; walk 1",
               "turn south; keys dig; walk 3; keys", "set -6 3 3 kyr_core:gravel", "set -6 4 3 kyr_core:gravel",
               "walk 0 0"},
              "66 down; 7 left: Gravel at (-6,3,3) is in the way"},
          {{"give \"kyr_core:ladder 9\"", "give kyr_tools:pick_diamond", "slot pickaxe", "4 turn down 90; dig",
               "turn east 60; place ladder"},
              "Ladder at (0,"},
          {{"give kyr_tools:pick_iron", "set 0 9 2 kyr_core:stone", "set 0 10 2 kyr_core:stone",
               "set 0 9 3 kyr_core:lava_source", "set 0 10 3 kyr_core:lava_source", "dig 0 9 2 0 10 2"},
              "Lava Source runs into the hole; 1 left"},
          {{"give kyr_tools:pick_diamond", "set 0 8 3 kyr_core:obsidian", "set 0 8 4 kyr_core:obsidian",
               "set 0 7 3 kyr_core:lava_source", "set 0 7 4 kyr_core:lava_source", "2 dig obsidian", "2 dig obsidian"},
              "once; dug Obsidian; Lava Source has burnt what you dug"},
          {{"set -3 8 2 kyr_core:water_source", "set 2 8 2 kyr_core:lava_source", "set -2 8 2 air", "set -1 8 2 air",
               "set 1 8 2 air", "set 0 8 2 kyr_core:cobble", "give kyr_tools:pick_iron", "wait 9",
               "3 dig 0 8 2; wait 5"},
              "3 times"},
      };
      // As above, a new game for each row. Rows with a second and third player type "join ben" and
      // "as anna" to change who acts, and the last answer is that of whoever was named last.
      for (const Row& row : rows) row.check();
    }};

// More single cases, many of them in pairs with a small difference: ben in the line to the cow
// holds back the shot, and ben moved up to anna by "/tp ben" doesn't; a wall two nodes high hides
// the cow, and a fence is shot over.
const Test late_too{
    "what lies, hangs, burns or sits somewhere is named by what one aims, and told when it is in the way", [] {
      // Slots matter in the rows on pockets. "give" 64 and then 20 cobblestone makes two stacks,
      // 84 together, and after 70 are dropped 14 are left in the hand. In the slab row two layers
      // of three are placed one above the other, and the count of the upper one has to be 3: they
      // must not have been joined to whole blocks with the lower ones.
      const Row rows[] = {
          {{"give kyr_potions:healing_splash", "give kyr_potions:healing", "place healing 2"}, "Glass Bottle"},
          {{"give \"kyr_farming:wheat_item 2\"", "say /summon mobs_yrm:cow 0,9,2", "say /summon mobs_yrm:cow 1,9,2",
               "wait 1", "aim object 2", "place", "aim object 4", "place", "wait 12", "objects 20"},
              "still young"},
          {{"give kyr_potions:health_boost", "place 2", "wait 0.2", "look"}, " of 24  experience"},
          {{"say /gamemode creative", "say /effect swiftness 60", "wait 1", "give kyr_mobitems:milk_bucket",
               "place milk 2"},
              "\nin creative mode a meal isn't used up"},
          {{"say /gamemode creative", "press brew", "move potion of absorption main 1",
               "move \"potion of absorption +\" main 2", "close", "slot potion of absorption +"},
              "slot 2 Potion of Absorption +"},
          {{"give \"kyr_stairs:slab_wood 20\"", "place slab 2 9 -1 2 9 1", "place slab 2 10 -1 2 10 1",
               "count 2 10 -1 2 10 1 kyr_stairs:slab_wood"},
              "3"},
          {{"give kyr_buckets:bucket_lava", "set 3 8 0 air", "set 2 9 0 kyr_core:water_source",
               "place lava bucket 3 8 0"},
              "lies behind Water Source"},
          {{"set 0 8 0 kyr_core:stone", "set 0 9 0 kyr_core:gravel", "set 0 10 0 kyr_core:gravel",
               "set 0 11 0 kyr_core:stone", "set 1 10 0 kyr_core:stone", "set -1 10 0 kyr_core:stone",
               "set 0 10 1 kyr_core:stone", "set 0 10 -1 kyr_core:stone", "give kyr_tools:shovel_iron", "dig gravel"},
              "dug Gravel at (0,10,0)"},
          {{"give \"kyr_core:wood 4\"", "give \"kyr_core:acaciawood 6\"", "set 2 9 0 kyr_crafting_table:crafting_table",
               "aim table; place", "move planks craft 1-6"},
              "6 Acacia Wood Planks: craft"},
          {{"say /spawn_mob cow", "give kyr_bows:bow", "give kyr_bows:arrow", "go 0 -10", "join ben", "go 0 -5",
               "as anna", "aim cow; place 1"},
              "ben stands in the line to Cow"},
          {{"say /summon mobs_yrm:cow 0,9,8", "give kyr_bows:bow", "give kyr_bows:arrow", "join ben", "go 0 0",
               "as anna", "say /tp ben", "aim cow; place 1"},
              "Cow health"},
          {{"set 0 9 2 kyr_core:tree", "set 0 10 2 kyr_core:tree", "set 0 11 2 kyr_core:tree",
               "say /summon mobs_yrm:cow 1.8,9,6", "give kyr_bows:bow", "give kyr_bows:arrow", "aim cow; place 1"},
              "looks at Cow, 6 ahead, behind Oak Wood at (0,10,2)"},
          {{"say /summon mobs_yrm:cow 0,9,9", "set 0 9 7 kyr_core:stone", "set 0 10 7 kyr_core:stone",
               "give kyr_bows:bow", "give kyr_bows:arrow", "aim object 2; place 1"},
              "looks at Cow, 9 ahead, behind Stone at (0,10,7)"},
          {{"give \"kyr_fences:fence 3\"", "place fence -1 9 2 1 9 2", "say /summon mobs_yrm:cow 0,9,5",
               "give kyr_bows:bow", "give kyr_bows:arrow", "aim cow; place 1"},
              "Cow health"},
          {{"give kyr_signs:wall_sign", "aim ground; place sign", "press text \"Lake\" done", "aim sign; place",
               "press text \"\" done", "aim sign; place"},
              "= \"\""},
          {{"set 0 9 1 kyr_core:stone", "set 0 10 1 kyr_core:stone", "set 0 9 0 kyr_core:ladder 4",
               "set 0 10 0 kyr_core:ladder 4", "give \"kyr_core:cobble 9\"", "turn down 90",
               "keys jump place; wait 12"},
              "stopped by Ladder at your feet"},
          {{"give \"kyr_core:cobble 9\"", "join ben", "go 1 2", "as anna", "place cobblestone 0 9 2 2 9 2"},
              "1 left: (1,9,2) is where ben stands"},
          {{"give kyr_beds:bed_red_bottom", "clock 0.85", "aim ground; place bed", "aim bed; place", "wait 600"},
              "stopped by getting out of bed"},
          {{"set 1 9 2 kyr_core:dirt", "give \"kyr_fences:fence 9\"", "place fence 0 9 2 2 9 2"},
              "Dirt at (1,9,2) is in the way"},
          {{"set 0 9 2 kyr_beehives:beehive_5", "give \"kyr_potions:glass_bottle 2\"", "give \"kyr_core:cobble 2240\"",
               "slot bottle; aim beehive; place"},
              "your pockets are full"},
          {{"set 7 9 0 kyr_chests:chest", "give kyr_farming:bread", "aim chest; place"}, "looks at Chest, 7 ahead"},
          {{"set 0 9 2 kyr_beehives:bee_nest_5", "give kyr_potions:glass_bottle", "aim bee nest", "place"},
              "Bees sting you!"},
          {{"give kyr_bows:bow", "place 2"}, "nothing changes; you have no arrows"},
          {{"give kyr_bows:bow", "give kyr_bows:rocket", "place 2"}, "nothing changes; your arrows don't fit it"},
          {{"set 2 9 0 kyr_core:stone", "set 2 10 0 kyr_core:stone", "set 2 11 0 kyr_core:stone",
               "give kyr_core:cobble", "place 2 12 0"},
              "stand higher, where you see the top of Stone"},
          {{"set 0 9 2 kyr_beds:bed_red_bottom 2", "set 0 9 1 kyr_beds:bed_red_top 2", "set -1 9 2 kyr_chests:chest 3",
               "set -1 9 1 kyr_furnaces:furnace 3", "set -1 9 0 kyr_core:stone", "set -1 10 0 kyr_core:stone",
               "set -1 10 1 kyr_core:stone", "aim chest; place"},
              "list chest"},
          {{"give kyr_tools:sword_iron", "go 0 2", "say /spawn_mob cow", "join ben", "go 0 3", "as anna", "go 0 0",
               "aim cow; 5 hit"},
              "2 times; Cow dies"},
          {{"give \"kyr_minecarts:rail_v2 9\"", "set 0 9 3 kyr_torches:torch 1", "turn north", "slot rail",
               "4 walk 1; turn down 90; place rail"},
              "once nothing changed: you stand there yourself"},
          {{"wait 6", "set 2 8 3 kyr_core:dirt", "set 1 8 3 kyr_core:water_source", "set 2 9 3 kyr_core:reeds",
               "set 2 10 3 kyr_core:reeds", "set 4 10 3 kyr_core:stone",
               "set 3 10 3 corvels_pistons:piston_normal_off 1", "set 3 11 3 kyr_observers:observer_off 3",
               "give corvels:wire_00000000_off", "go 6 0", "place 4 11 3", "set 0 10 2 kyr_core:stone", "go 0 10.5 2",
               "wait 1", "give \"kyr_core:reeds 5\"", "place sugar canes 2 11 3"},
              "placed 1 Sugar Canes"},
          {{"give kyr_armor:chestplate_iron", "heard", "place chestplate", "go 9 0", "heard"}, "(0,8.5,0)"},
          {{"set 3 5 0 kyr_core:water_source", "set 3 6 0 kyr_core:water_source", "set 3 7 0 kyr_core:water_source",
               "set 3 8 0 kyr_core:water_source", "say /summon mobs_yrm:salmon 3,5,0", "go 3 8 0", "wait 1",
               "walk salmon", "hit salmon"},
              "Salmon is too far away; keys sneak dives"},
          {{"set 0 9 2 kyr_armor_stand:armor_stand", "walk 0 9 2"}, "stopped by Armor Stand"},
          {{"set 0 9 3 kyr_jukebox:jukebox", "join ben", "go 0 4", "as anna", "give kyr_jukebox:record_13",
               "aim jukebox; place", "wait 1", "aim jukebox; place"},
              "Music Disc comes out"},
          {{"set 3 3 0 kyr_core:water_source", "set 3 4 0 kyr_core:water_source", "set 3 5 0 kyr_core:water_source",
               "set 3 6 0 kyr_core:water_source", "set 3 7 0 air", "set 3 8 0 air", "give \"kyr_core:cobble 9\"",
               "go 3 6 0", "wait 1", "turn down 90", "keys jump place", "wait 4"},
              "lays a block there first"},
          {{"set 1 10 3 kyr_core:stone", "give kyr_doors:wooden_door", "place door 0 10 3"},
              "placed 1 Oak Door; a gap stays open under it, at (0,9,3)"},
          {{"set 2 9 0 kyr_core:dirt", "give kyr_core:iron_ingot", "aim 2 9 0", "keys dig", "move ingot craft 1"},
              "result: 9 Iron Nugget"},
          {{"give \"kyr_core:cobble 64\"", "give \"kyr_core:cobble 20\"", "drop 70 cobblestone"},
              "in the hand: 14 Cobblestone"},
          {{"set 0 8 3 kyr_core:water_source", "set 0 7 3 kyr_core:water_source", "walk 0 3", "set 0 8 3 air",
               "set 0 7 3 air", "wait 1.2", "look"},
              "at (0,6.5,3"},
          {{"give \"kyr_minecarts:rail_v2 4\"", "place rail 1 9 -2 1 9 3", "count 1 9 -2 1 9 1 kyr_minecarts:rail_v2"},
              "4"},
          {{"set 2 10 1 kyr_core:stone", "set 1 10 1 kyr_core:ladder 2", "dig ladder 1 10 1"}, "dug 1 Ladder"},
          {{"set 2 9 0 kyr_core:stone", "dig ladder 2 9 0"}, "there is no ladder to dig, but Stone"},
          {{"give kyr_armor:chestplate_iron", "place chestplate", "wait 1", "say /kill anna", "look"}, "health 0  exp"},
          {{"give kyr_core:stick", "move stick main"}, "it lies there already"},
          {{"give wheat", "give wheat seeds", "move wheat craft 1", "move 2 wheat craft 1 2"}, "it lies there already"},
          {{"give kyr_core:wood", "move planks craft 1", "give \"kyr_core:dirt 2304\"", "move result"},
              "there is no room for Oak Button"},
          {{"set 1 9 0 kyr_bamboo:bamboo", "set 2 10 0 kyr_core:stone", "set 1 10 0 kyr_core:vine 4", "go 0.5 9.35 0",
               "wait 1", "look"},
              "at (0.5,8.5,0)"},
          {{"set 2 9 0 kyr_core:stone", "give kyr_beds:bed_red_bottom", "turn 0 60", "place bed", "aim bed; place",
               "aim 2 9 0; place"},
              "nothing changes; your hand is empty"},
          {{"give kyr_core:cobble", "move cobblestone chest"}, "there is no list \"chest\" here"},
          {{"set 2 10 0 kyr_core:leaves", "give \"kyr_core:cobble 9\"", "place cobblestone 2 9 -1 2 10 1"},
              "Oak Leaves at (2,10,0) is in the way"},
          {{"set 0 11 0 kyr_core:stone", "give \"kyr_core:cobble 9\"", "turn down 90", "keys jump place", "wait 2"},
              "stopped by Stone above you"},
          {{"give \"kyr_core:cobble 9\"", "turn down 90", "join ben", "go 0 11 0", "wait 1", "as anna",
               "keys jump place", "wait 3"},
              "stopped by ben above you"},
          {{"give kyr_bows:crossbow", "give kyr_bows:arrow", "say /summon mobs_yrm:cow 0,9,9", "aim cow; place 2",
               "join ben", "go 0 8", "hit cow", "wait 8", "as anna", "use"},
              "Cow "},
          {{"set 1 9 3 kyr_core:stone", "set 1 10 3 kyr_core:stone", "give kyr_bows:crossbow", "give kyr_bows:arrow",
               "turn 90", "place 2", "say /summon mobs_yrm:piglin 0.9,9,9", "aim piglin", "use"},
              "Piglin health"},
          {{"set 0 9 6 kyr_core:stone", "give kyr_bows:crossbow", "give kyr_bows:arrow", "turn 90", "place 2",
               "say /summon mobs_yrm:piglin 0,9,7.5", "aim piglin", "use"},
              "Piglin health"},
          {{"give \"kyr_throwing:snowball 9\"", "hit", "aim 0 8 4; hit", "dig 3 9 3", "use"},
              "in the hand: 8 Snowball"},
          {{"give kyr_bows:crossbow", "give kyr_bows:arrow", "turn 90", "place 2", "say /summon mobs_yrm:chicken 0,9,2",
               "aim chicken", "use"},
              "Chicken dies"},
          {{"give kyr_bows:crossbow", "give kyr_bows:crossbow", "give \"kyr_bows:arrow 2\"", "turn 90", "place 2",
               "slot 2", "place 2", "use", "slot 1", "use"},
              "no longer loaded"},
          {{"give wex_fireworks:rocket", "turn 90", "use"}, "nothing changes; it drives only those who glide"},
          {{"give kyr_armor:elytra", "place elytra", "give wex_fireworks:rocket", "turn 90 -30",
               "keys jump; wait 0.5; keys; wait 0.1; keys jump; wait 0.1", "use rocket; wait 1", "look"},
              ", in the air"},  // as the help on wings says
          {{"go 0 900 0", "give kyr_armor:elytra", "place elytra", "turn 90 30", "wait 1", "keys jump", "wait 1",
               "give \"wex_fireworks:rocket 2\"", "slot rocket", "use", "use"},
              "nothing changes; the last one still drives you"},
          {{"set 0 9 2 kyr_bamboo:scaffolding", "set 0 10 2 kyr_bamboo:scaffolding", "give kyr_bamboo:scaffolding",
               "aim 0 10 2", "place"},
              "nothing changes; it is built up from its foot"},
          {{"give kyr_mobitems:mutton", "turn 90", "set 3 9 3 kyr_farming:soil", "place mutton 60"},
              "nothing changes; eating takes hunger"},
          {{"set 1 8 0 kyr_core:water_source", "set 2 8 0 kyr_core:water_source", "give kyr_boats:boat", "aim 2 7 0",
               "place", "objects 4"},
              "Oak Boat (kyr_boats:boat) at (1,8.4,0)"},
          {{"set 1 8 0 kyr_core:water_source", "set 2 8 0 kyr_core:water_source", "give kyr_flowers:waterlily",
               "aim 2 7 0", "place"},
              "Lily Pad at (1,9,0)"},
          {{"set 3 8 0 kyr_core:water_source", "set 4 8 0 kyr_core:water_source", "set 3 8 1 kyr_core:water_source",
               "set 4 8 1 kyr_core:water_source", "give kyr_boats:boat", "aim 3 8 0", "place", "aim boat; place",
               "give kyr_buckets:bucket_empty", "slot bucket", "aim water; place"},
              "in the hand: Water Bucket"},
          {{"give kyr_tools:pick_iron", "give kyr_torches:torch", "3 turn down 90; dig", "wait 1", "turn east",
               "aim ground; place torch"},
              "Torch at (0,6,0)"},
          {{"give \"kyr_minecarts:rail_v2 20\"", "place rail 2 9 0 9 10 0"}, ",9,0) is out of reach"},
          {{"set 0 40 0 kyr_core:stone", "set 1 41 0 kyr_core:stone", "set 0 41 0 kyr_core:ladder 2",
               "give kyr_tools:pick_iron", "go 0 40.5 0", "turn down 90; dig", "wait 2", "look"},
              "at (0,40.5,0)"},
      };
      // The order of these rows carries no meaning, and none relies on what another has built.
      for (const Row& row : rows) row.check();
    }};

// Two observers face each other and switch without end, so something changes near her at each
// moment. If each change during a blow were taken for its result, she would read that she has set
// off the machine.
const Test beside_machine{
    "who strikes a chest beside a running machine isn't told that they did what the machine does", [] {
      // In both modes, as a blow does something different in them: in creative mode it could dig
      // the chest at once.
      for (const char* mode : {"survival", "creative"}) {
        Game game("tarnwick");
        Person anna(game, true);
        type_lines(anna,
            {"join anna", "go 0 0", "clock 0.4", "wait 6", "set 2 9 0 kyr_chests:chest", "set 2 10 0 kyr_core:stone",
                "set -2 9 0 kyr_observers:observer_off", "set -2 9 1 kyr_observers:observer_off 2",
                "give kyr_core:dirt", "slot dirt"});
        anna.line(cat("/gamemode ", mode));
        anna.line("aim chest");
        // The observer's name changes when it switches, so it tells whether the machine has run
        // during the blow.
        const Name before = node_name({-2, 9, 0});
        // The exact answer: her blow has done nothing, and the right line for the chest is named.
        SAME(anna.line("hit"), "nothing changes; dig digs it");
        // Without this the test could pass with a machine that stands still. It must have switched
        // between the two looks.
        CHECK(node_name({-2, 9, 0}) != before);
      }
    }};

// Here what she meant and what she meets have come apart: she has walked on from where she aimed,
// something else lies nearer, or her line can't do what she wants. The answer follows where she
// looks now, or gives the line that does it.
const Test beside_the_mark{
    "who has gone on, or meant something else than what is nearest, reads what helps", [] {
      // In the rows with two similar creatures the name decides. "piglin" isn't taken for the
      // zombified one, which would be roused by a blow; there she has to type the full name. With
      // "zombie" a zombie villager will do.
      const Row rows[] = {
          {{"set 0 9 1 kyr_minecarts:rail_v2", "aim rail", "keys up; wait 0.5; keys", "look"}, "aims at Grass Block"},
          {{"set 0 9 2 kyr_core:stone", "aim stone", "keys right; wait 0.6; keys", "look"}, "aims at Grass Block"},
          {{"set 0 9 1 kyr_core:stone", "set 0 10 2 kyr_core:dirt", "aim stone", "keys jump; wait 0.3", "look"},
              "aims at Dirt at (0,10,2)"},
          {{"set 0 8 2 kyr_core:water_source", "set 0 8 3 kyr_core:water_source", "give kyr_boats:boat",
               "give kyr_tools:shears", "aim water; place boat", "slot shears", "hit boat"},
              "Oak Boat health "},
          {{"give kyr_minecarts:minecart", "set 1 9 1 kyr_minecarts:rail_v2", "aim 1 9 1; place", "aim minecart",
               "keys right; wait 0.8; keys", "look"},
              " at (3,"},
          {{"set 0 8 2 kyr_core:water_source", "set 0 8 3 kyr_core:water_source", "set 0 8 4 kyr_core:water_source",
               "set 4 8 0 kyr_core:water_source", "give kyr_fishing:fishing_rod", "say /summon mobs_yrm:pig 0,9,1.5",
               "aim water; place"},
              "bobber appears"},
          {{"give kyr_fishing:fishing_rod", "say /summon mobs_yrm:pig 0,9,2", "aim pig; place"}, "aim water"},
          {{"give \"kyr_core:coal_lump 2\"", "turn 0 0", "drop 2", "wait 1", "walk back 4", "walk 2 coal"},
              "you get 2 Coal"},
          {{"set 0 8 2 kyr_core:water_source", "set 0 8 3 kyr_core:water_source", "give kyr_boats:chest_boat",
               "aim water; place", "aim boat; place"},
              "keys sneak; aim oak chest boat; place opens its chest"},
          {{"set 0 9 1 kyr_core:stone", "set 0 10 1 kyr_core:stone", "set 0 9 -1 kyr_core:stone",
               "set 0 10 -1 kyr_core:stone", "give kyr_furnaces:furnace", "turn north 40", "place furnace"},
              "dig makes room before you"},
          {{"set 0 8 3 kyr_core:snow_2", "set 0 9 3 kyr_core:snow_2", "dig 0 8 3"}, "dig 0 9 3 first"},
          {{"set -1 9 2 kyr_minecarts:rail_v2 1", "set 0 9 2 kyr_minecarts:rail_v2 1",
               "set 1 9 2 kyr_minecarts:rail_v2 1", "give kyr_minecarts:minecart", "aim 0 9 2; place", "hit minecart"},
              "is struck from the side"},
          {{"set 2 9 0 kyr_core:stone", "dig 2 9 0"}, "aim 2 9 0, and then dig as a line of its own"},
          {{"set 0 9 2 kyr_core:obsidian", "aim obsidian", "dig", "dig"}, "dug Obsidian"},
          {{"give kyr_core:stick", "turn north 0", "drop", "wait 1", "set 0 14 0 kyr_core:stone", "go 0 14.5 0",
               "walk stick"},
              "a deep drop is all round you"},
          {{"say /summon mobs_yrm:zombified_piglin 0,9,2", "hit piglin"},
              "only Zombified Piglin: hit zombified piglin"},
          {{"say /summon mobs_yrm:villager_zombie 0,9,2", "hit zombie"}, "Zombie Villager health "},
          {{"say /summon mobs_yrm:zombified_piglin 0,9,2", "hit zombified piglin"}, "Zombified Piglin health "},
          {{"set 0 9 2 kyr_core:podzol", "give kyr_farming:hoe_iron", "aim podzol", "place"},
              "no hoe tills Podzol: dig it, and place the Dirt that it gives"},
      };
      for (const Row& row : rows) row.check();
    }};

// The key place also picks ripe berries. So a bush between her and her aim takes the key for
// itself, and the shield or the bow gets nothing of it.
const Test behind_berries{
    "who aims past a bush that bears berries draws their bow and raises their shield, or reads what keeps it down", [] {
      // First the bush stands beside the line and the shield goes up. In the third row it is right
      // in the look: the shield stays down, and the answer gives a way out, "turn up 20". The
      // fourth types just that and sees the shield raised.
      const Row rows[] = {
          {{"set 1 9 1 kyr_farming:sweet_berry_bush_3", "set 1 9 2 kyr_core:cobble", "give kyr_shields:shield",
               "aim cobblestone", "keys place", "wait 0.5"},
              "you hold up your shield"},
          {{"set 0 9 1 kyr_farming:sweet_berry_bush_3", "give kyr_bows:bow", "give \"kyr_bows:arrow 3\"",
               "say /summon mobs_yrm:chicken 0,8.5,2", "aim chicken; place bow 2"},
              "Chicken "},
          {{"set 0 9 1 kyr_farming:sweet_berry_bush_3", "set 0 8 2 kyr_core:cobble", "give kyr_shields:shield",
               "aim cobblestone", "keys place"},
              "your shield stays down: your look meets Sweet Berry Bush (Stage 3) at (0,9,1), for which the key is; "
              "turn up 20 raises it"},
          {{"set 0 9 1 kyr_farming:sweet_berry_bush_3", "set 0 8 2 kyr_core:cobble", "give kyr_shields:shield",
               "aim cobblestone", "keys place", "turn up 20", "wait 0.5"},
              "you hold up your shield"},
      };
      for (const Row& row : rows) row.check();
    }};

// A skull in flight belongs to the Wither and is nearer than he is. His name must still lead to
// him.
const Test skull{
    "who aims at the Wither doesn't look at the skull that he has just shot at them", [] {
      Game game("tarnwick");
      Person anna(game, true);
      type_lines(anna, {"join anna", "go 0 0", "clock 0.4", "say /summon mobs_yrm:wither 0,12,20"});
      // A wall at z = 8 from x = -6 to 6 and y = 9 to 16, without its middle column. It keeps him
      // at a distance, so skull and Wither stay apart long enough to be told from each other.
      for (int x = -6; x <= 6; ++x)  // he shoots through the gap, which is too narrow for himself
        for (int y = 9; y <= 16; ++y)
          if (x != 0) set_node({x, y, 8}, {"kyr_core:obsidian"});
      // In nodes from her eyes. Small enough that the skull is clearly before him, who is behind
      // the wall.
      constexpr double near = 4;
      // Looks anew at each call, since the skull moves quickly and may be gone a moment later.
      const auto comes_near = [&] {
        return std::ranges::any_of(objects_near(anna.hand().player().eye_pos(), near), [](Object object) {
          return object.entity_name() == "mobs_yrm:wither_skull";
        });
      };
      // Up to 300 steps of 0.1 s. It waits by the hand and not by a typed line, so nothing is told
      // and nothing stops the wait before the skull is near.
      for (int i = 0; i < 300 && !comes_near(); ++i) anna.hand().wait(0.1);
      // The loop may also end because its 300 steps are over. Then the check below would prove
      // nothing, so it is made sure that a skull is there.
      CHECK(comes_near());
      CHECK(anna.line("aim wither").starts_with("looks at Wither,"));
    }};

// The same for the dragon, but here the ball of fire isn't waited for: it is set by hand at z = 3,
// between her and the dragon at 12.
const Test spat_fire{
    "who aims at the dragon doesn't look at the ball of fire before it", [] {
      Typist anna;
      type_lines(anna, {"go 0 0", "say /summon mobs_yrm:enderdragon 0,14,12"});
      Object fire = add_entity(Vec{0, 11, 3}, "mobs_yrm:dragon_fireball");
      // Set on the ball right after it was added and before the next line is typed, so that it is
      // in this state when she aims.
      fire.set(kyr_mobs::switch_, true);
      const std::string told = anna.line("aim dragon");
      SAME(told.starts_with("looks at Ender Dragon,") ? "" : told, "");
    }};

// Three looks: a free crystal, the same one behind glass, and then a second one that is farther
// away but has no glass before it. The choice has to go to the one that an arrow can reach.
const Test caged{
    "an archer reads that panes high above them would catch their arrow, and aims at a crystal without any", [] {
      Game game({.game = "tarnwick", .settings = {{"active_block_range", "4"}}});
      Person anna(game, true);
      // She stands on a single stone at a height of 59.5, so the crystal at 86 is well above her
      // and she looks up at it from a slant.
      type_lines(anna,
          {"join anna", "go 0 0", "clock 0.4", "set 0 59 0 kyr_core:stone", "go 0 59.5 0", "set 22 90 16 air",
              "give kyr_bows:bow", "say /summon kyr_end:crystal 22,86,16", "wait 0.5"});
      // From her feet it is 22 nodes in x, 26.5 up and 16 in z, and the root of 484 + 702 + 256 is
      // about 38.
      SAME(anna.line("aim crystal"), "looks at End Crystal, 38 ahead, out of reach");
      // Two walls of glass, three nodes wide and three high: one at x = 20 with z from 14 to 16,
      // one at z = 14 with x from 20 to 22. They meet in a corner towards her and leave the other
      // sides open, which she doesn't see.
      for (int i = 20; i <= 22; ++i)
        for (int y = 86; y <= 88; ++y)
          for (const Pos pane : {Pos{20, y, i - 6}, Pos{i, y, 14}}) set_node(pane, {"kyr_core:glass"});
      // The distance stays, but "out of reach" gives way to what matters more, the glass, with the
      // place at which the arrow would meet it.
      SAME(anna.line("aim crystal"), "looks at End Crystal, 38 ahead, behind Glass at (20,86,15)");
      type_lines(anna, {"say /summon kyr_end:crystal 22,86,-20", "wait 0.5"});
      // Now the other crystal is taken, although it is 40 away and the first one 38.
      SAME(anna.line("aim crystal"), "looks at End Crystal, 40 ahead, out of reach");
    }};

// He must neither stay below a tower nor hover beside a thin pillar without hitting. The test
// looks at her health, and not at where he is.
const Test comes_over{
    "a Wither comes to whom he sees on a tower or a thin pillar, and hits them there", [] {
      // side is the distance from the middle to the edge, high the number of layers. {2, 4} is a
      // block of 5 by 5 nodes, 4 high; {0, 20} a single column of 20.
      struct Tower {
        int side, high;
      };
      for (const auto [side, high] : {Tower{2, 4}, Tower{0, 20}}) {
        Game game(GameOptions{.game = "tarnwick", .settings = {{"active_block_range", "3"}}});
        Person anna(game, true);
        type_lines(anna, {"join anna", "go 0 0", "clock 0.4", "wait 1"});
        // Twelve points, 16 nodes apart in each direction, round the place of the fight and above
        // it, so that he finds his surroundings kept up wherever he flies.
        for (const int x : {-8, 8, 24})
          for (const int z : {-8, 8})
            for (const int y : {20, 36}) force_node({x, y, z});
        for (int x = -side; x <= side; ++x)
          for (int z = -side; z <= side; ++z)
            for (int y = 9; y < 9 + high; ++y) set_node({x, y, z}, {"kyr_core:obsidian"});
        // The ground is at 8.5, so the top of the tower is at 8.5 + high: 12.5 for the low one and
        // 28.5 for the pillar.
        anna.line(cat("go 0 ", 8.5 + high, " 0"));
        anna.line("say /summon mobs_yrm:wither 3,9,13");
        Player player = anna.hand().player();
        // 15 seconds for his way to her. Her health is filled up at each step, so that a hit from
        // afar neither kills her nor counts.
        for (int i = 0; i < 150; ++i) {  // a skull may meet her while he is still on his way
          player.set_health(20);
          anna.hand().wait(0.1);
        }
        player.set_health(20);
        // From here on her health isn't filled up any more. Within 15 seconds she must have lost
        // some of it, and the loop ends with the first hit.
        for (int i = 0; i < 150 && player.health() == 20; ++i) anna.hand().wait(0.1);
        // The height goes along on both sides, so a mismatch tells which tower it was.
        SAME(values(high, player.health() < 20), values(high, true));
      }
    }};

// She has aimed at the cow, and the husk appears after that. The arrow meets him, and the answer
// must tell of his wound instead of a miss.
const Test stepped_in{
    "an archer reads whom their arrow met when somebody has stepped into its way", [] {
      for (const char* husk : {"say /summon mobs_yrm:husk 0,9,6", "say /summon mobs_yrm:husk 0,9,8"}) {
        Game game("tarnwick");
        Person anna(game, true);
        type_lines(anna, {"join anna", "go 0 0", "clock 0.4", "wait 1"});
        // Two walls at x = -1 and 1, two nodes high, from z = 1 to 14. The husk and the cow can't
        // step aside between them, so the three stay in one line.
        for (int z = 1; z <= 14; ++z)
          for (const Pos wall : {Pos{-1, 9, z}, Pos{1, 9, z}, Pos{-1, 10, z}, Pos{1, 10, z}})
            set_node(wall, {"kyr_core:stone"});
        // The husk comes last, after "aim cow". Put before it, he would be told as standing in the
        // line, which is another case.
        type_lines(
            anna, {"give kyr_bows:bow", "give kyr_bows:arrow", "say /summon mobs_yrm:cow 0,9,13", "aim cow", husk});
        const std::string told = anna.line("place 2");
        // Only the first digit of his health is compared, so any two-digit value from 10 to 19
        // will do as well: how hard the arrow strikes isn't fixed to the point.
        SAME(contains(told, "Husk health 1") ? "" : told, "");
      }
    }};

// The same message could reach the answer twice: once by the line that caused it, and once by one
// that gathers what the game has said meanwhile.
const Test once{
    "what the game says is told once, also by several lines in one", [] {
      Game game("tarnwick");
      Person anna(game);
      type_lines(anna, {"join anna", "go 0 0", "clock 0.4", "give kyr_beds:bed_red_bottom", "turn 0 60", "place"});
      // Left out of the check, since its answer also speaks of the new home.
      anna.line("aim bed; place");  // the first time it also becomes home
      for (const char* line : {"place", "walk bed; place"}) {
        // The message was already given by the line before. After these 20 seconds the next one
        // can't be mistaken for what is left of it.
        anna.line("wait 20");
        const std::string answer = anna.line(line), words = "You can only sleep";
        // Found from the front and from the back at the same place means that the words are there
        // exactly once. That they are there at all has to be asked first, as both searches would
        // agree on "not found", too.
        const bool is_once = contains(answer, words) && answer.find(words) == answer.rfind(words);
        SAME(is_once ? "" : answer, "");
      }
    }};

// In a fast flight she is somewhere else after each step, without having been moved by anything
// but her wings. The answer must be the plain one, with no word of a new place.
const Test flight{
    "who flies fast isn't told to be somewhere else", [] {
      Game game("tarnwick");
      Person anna(game, true);
      // She starts at a height of 900, so there is room to fly for the six seconds here and the
      // two below.
      type_lines(anna,
          {"join anna", "go 0 900 0", "give kyr_armor:elytra", "place elytra", "turn 90 30", "wait 1", "keys jump",
              "wait 6"});
      SAME(anna.line("wait 2"), "waited 2 s");
    }};

// The anchor itself looks the same afterwards, so a look at the node would find no change. The
// message of the game is what has happened, and it has to stand alone.
const Test anchored{
    "who makes a respawn anchor their home reads that, and not that nothing changes", [] {
      Game game("tarnwick");
      Person anna(game, true);
      // The stone at -29002 is the floor, and the anchor is set one above it, two nodes ahead of
      // her.
      type_lines(anna,
          {"join anna", "go 0 -29000 0", "set 0 -29002 0 kyr_core:stone", "wait 1",
              "set 0 -29001 2 kyr_beds:respawn_anchor_charged_1", "aim anchor"});
      SAME(anna.line("place"), "New respawn position set!");
    }};

}  // namespace
}  // namespace tarnwick
