/*
 * Plays whole raids in a small game with simulated players and checks what these see, hear and
 * earn. The fixture lays out a lawn with a red bed; a test then usually settles a villager, gives
 * a player the bad omen and lets a little over ten seconds pass until the raid is there. From then
 * on the tests take the raiders away and wait a moment to bring on the next wave. Progress is read
 * from the number of running events, the bar on the screen and the marks on the mobs. Game time
 * passes only in the waits, so each check depends on the wait before it.
 */
#include "engine/base/clock_state.h"
#include "engine/terminal/look.h"
#include "engine/terminal/hand.h"
#include "engine/testing/check.h"
#include "engine/testing/test_folder.h"
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_bows/kyr_bows.h"
#include "kyr_events/kyr_events.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_raids/kyr_raids.h"

namespace tarnwick::kyr_raids {
namespace {

// Their order is that of the digits in the expected waves below: 4110 means four pillagers, one
// vindicator, one witch and no evoker.
constexpr Name illagers[] = {"mobs_yrm:pillager", "mobs_yrm:vindicator", "mobs_yrm:witch", "mobs_yrm:evoker"};

// The game stands before the player in the members, because members are built in that order and
// the player joins a game that must already run.
struct Village {
  Game game;
  Hand anna;
  explicit Village(std::map<std::string, std::string> more = {}, const std::string& world = "")
      : game(options(std::move(more), world)), anna(game, "anna") {
    constexpr int far = 40;  // raiders come from 32 nodes away
    // Steps of 8 are shorter than the 16 nodes of a map block, so no block on the way is left out;
    // the heights 8 and 18 lie in two blocks, one above the other.
    for (int x = -far; x <= far; x += 8)
      for (int z = -far; z <= far; z += 8) {
        force_node({x, 8, z});
        force_node({x, 18, z});
      }
    // Nodes are centred on whole numbers, so this floor at 8 ends at 8.5, the height at which
    // players and mobs are put down.
    for (int x = -far; x <= far; ++x)
      for (int z = -far; z <= far; ++z) swap_node({x, 8, z}, {"kyr_core:dirt_with_grass"});
    anna.go({0, 8.5, 0});
    swap_node({2, 9, 2}, {"kyr_beds:bed_red_bottom"});
  }
  static GameOptions options(std::map<std::string, std::string> more, const std::string& world) {
    // Inserting keeps the keys that are already there, so a test that asks for an
    // active_block_range of 5 gets 5 and not the 4 given here. With a time_speed of 0 the time of
    // day stays where a test sets it.
    more.insert({{"mg_name", "singlenode"}, {"active_block_range", "4"}, {"time_speed", "0"}});
    return {.game = "tarnwick", .world = world, .settings = more, .pass_errors_on = true};
  }
  // Takes a new list at each call and finds only raiders who are awake. A test that wants to
  // follow the same raiders has to keep the list.
  std::vector<Object> mobs(Field<bool> marked = raidmob) {
    std::vector<Object> found = all_entities();
    std::erase_if(found, [&](Object object) { return !object[marked]; });
    return found;
  }
  // A villager who can't walk away.
  void settle() {
    // The glass stands two nodes high on all four sides of the villager's place, and is there
    // before the villager is.
    for (const Pos side : {Pos{3, 9, 4}, Pos{5, 9, 4}, Pos{4, 9, 3}, Pos{4, 9, 5}})
      for (const Pos pos : {side, side.above()}) swap_node(pos, {"kyr_core:glass"});
    add_entity({4, 8.5, 4}, "mobs_yrm:villager");
  }
  // Takes the raiders out of the world without a fight. The next wave needs game time to come, so
  // a wait has to follow.
  void slay() {
    for (Object mob : mobs()) mob.remove();
  }
  // Joins all words on the screen and cuts from the raid's title on, so the percentage comes along
  // and two calls can be compared for the strength left. Empty when there is no bar.
  std::string bar_as_seen() {  // "Raid: Wave 2 / 5 85%"
    std::string all;
    for (const OverView& seen : over_view(anna.player())) all += " " + seen.words;
    const std::size_t raid = all.find("Raid: ");
    return raid == all.npos ? "" : all.substr(raid);
  }
  // Reads the title alone from the player's screen elements, for tests that care about the wave
  // but not about the strength left.
  std::string bar() {
    for (const auto& [_, element] : hud_of(anna.player()))
      if (element.content.starts_with("Raid: ")) return element.content;
    return "none";
  }
};

// Rockets rise before they burst.
std::string low_bursts(const std::vector<std::string>& heard) {
  // Counted apart from the low ones, or silence would pass for rockets that all burst high enough.
  int all = 0;
  std::string low;
  for (const std::string& line : heard) {
    const std::size_t at = line.find(" at (");
    if (!contains(line, "sound kyr_bows_firework") || at == line.npos) continue;
    ++all;
    // A position that can't be read counts as low, so it shows up in the failure. Skipping four
    // characters leaves the text from the bracket on.
    if (const auto pos = read_pos(line.substr(at + 4)); !pos || pos->y < 20) low += line + "\n";
  }
  return all == 0 ? "nothing to hear" : low.empty() ? "none low" : low;
}

// Goes from an omen without a village through all waves to the celebration. The bed alone must not
// do: the first check fails if a raid starts before the villager is there.
const Test raid{
    "a bad omen brings a raid upon a village: wave after wave, then fame and fireworks", [] {
      Village village;
      Hand& anna = village.anna;
      for (int x = 0; x <= 4; ++x)
        for (int z = 0; z <= 4; ++z) set_node({x, 13, z}, {"kyr_core:wood"});  // beds stand in houses
      kyr_potions::give_effect_by_level("bad_omen", anna.player(), 2, 10000);
      anna.wait(10.5);
      CHECK(!find_village({0, 9, 0}) && kyr_events::running_events() == 0);
      village.settle();
      anna.wait(10.5);
      SAME(kyr_events::running_events(), 1);
      // A second bearer of the omen joins while the raid runs; the count of events at the end
      // shows that no further raid is left over from it.
      Hand bob(village.game, "bob");
      bob.go({1, 8.5, 0});
      kyr_potions::give_effect_by_level("bad_omen", bob.player(), 5, 10000);  // as after a captain's death
      std::string waves;
      // Six rounds, one more than the five waves which the bar announces for an omen of level 1 in
      // other tests. The sixth group equals the fifth.
      for (int wave = 0; wave < 6; ++wave) {
        // A kind that is missing from the wave reads as 0, which keeps each group at four digits.
        std::map<Name, int> count;
        for (const Object mob : village.mobs()) ++count[mob.entity_name()];
        for (const Name mob : illagers) waves += cat(count[mob]);
        waves += " ";
        if (wave == 0) CHECK(!village.mobs(_raidcaptain).empty());
        village.slay();
        anna.wait(0.2);
      }
      SAME(waves, "5100 4300 4110 5230 5511 5511 ");
      CHECK(has_achievement("anna", "kyr:hero_of_the_village") && !kyr_potions::has_effect(anna.player(), "bad_omen"));
      // Takes away what was heard during the fight, so that only the sounds of the next 20 seconds
      // are judged.
      anna.heard();
      anna.wait(20);
      SAME(kyr_events::running_events(), 0);
      SAME(low_bursts(anna.heard()), "none low");
    }};

// Three players stand 30 nodes out on three sides, close to where raiders come from, which leaves
// the side towards negative z free.
const Test surprise{
    "no wave of raiders appears beside those who defend the village", [] {
      Village village;
      village.settle();
      kyr_potions::give_effect_by_level("bad_omen", village.anna.player(), 2, 10000);
      Hand bert(village.game, "bert"), carl(village.game, "carl");
      village.anna.go({30, 8.5, 0});
      bert.go({0, 8.5, 30});
      carl.go({-30, 8.5, 0}).wait(10.5);
      // The first wave came during the wait above, so the first one looked at is the second.
      for (int wave = 2; wave <= 5; ++wave) {
        village.slay();
        carl.wait(0.2);
        // Without raiders the distances below would hold for nothing.
        CHECK(!village.mobs().empty());
        for (const Object raider : village.mobs())
          for (const Player player : players()) CHECK(distance(raider.pos(), player.pos()) > 20);
      }
    }};

const Test caught{
    "raiders who are caught where nobody sees them come from another side after some minutes", [] {
      Village village;
      village.settle();
      kyr_potions::give_effect_by_level("bad_omen", village.anna.player(), 1, 10000);
      // A shorter wait than elsewhere leaves the raiders less time to scatter before the glass
      // goes up.
      village.anna.wait(10.2);
      const Pos pit = node_at(village.mobs().at(0).pos());
      // Builds a square ring of glass, seven nodes wide and four high, round the first raider;
      // five by five nodes stay free inside.
      for (int x = -3; x <= 3; ++x)
        for (int z = -3; z <= 3; ++z)
          for (int y = 0; y <= 3; ++y)
            if (std::max(std::abs(x), std::abs(z)) == 3) swap_node(pit + Pos{x, y, z}, {"kyr_core:glass"});
      // Counts who is less than 3 nodes from the middle along both axes, that is within the ring.
      // Height doesn't matter.
      const auto count_caught = [&] {
        return std::ranges::count_if(village.mobs(), [&](Object raider) {
          const Vec away = raider.pos() - Vec(pit);
          return std::max(std::abs(away.x), std::abs(away.z)) < 3;
        });
      };
      const auto caught = count_caught();
      CHECK(caught >= 5);
      // A minute alone must not move them: the count has to be the same as before.
      village.anna.go({-30, 8.5, -30}).wait(60, 0.1);
      SAME(count_caught(), caught);
      // Gives them up to 400 more seconds and stops as soon as the ring is empty.
      for (int i = 0; i < 40 && count_caught(); ++i) village.anna.wait(10, 0.1);
      SAME(count_caught(), 0);
    }};

const Test in_the_jungle{
    "a raid goes on where most sides of the village have no grass, or none has any", [] {
      // The first round keeps a strip of grass at x from 20 on and z from -5 to 5, so only one
      // side has any; the second round turns all of it to podzol.
      for (const bool has_meadow : {true, false}) {
        Village village;
        for (int x = -40; x <= 40; ++x)
          for (int z = -40; z <= 40; ++z)
            if (!has_meadow || x < 20 || std::abs(z) > 5) swap_node({x, 8, z}, {"kyr_core:podzol"});
        village.settle();
        kyr_potions::give_effect_by_level("bad_omen", village.anna.player(), 1, 10000);
        village.anna.wait(10.5);
        std::string waves;
        for (int wave = 0; wave < 4; ++wave) {
          // The title is noted before the wave is taken away, so a wave that failed to come would
          // show as a repeated number or as none.
          waves += village.bar() + "|";
          village.slay();
          village.anna.wait(0.2);
        }
        SAME(waves, "Raid: Wave 1 / 5|Raid: Wave 2 / 5|Raid: Wave 3 / 5|Raid: Wave 4 / 5|");
      }
    }};

const Test restarted{
    "a raid goes on after a restart, with the raiders who were left", [] {
      // Declared before the village, so the folder outlives the game that keeps its world there.
      const TestFolder folder;
      Village village({{"active_block_range", "5"}}, folder);  // who walks farther goes to sleep
      Hand& anna = village.anna;
      village.settle();
      kyr_potions::give_effect_by_level("bad_omen", anna.player(), 1, 10000);
      anna.wait(10.5);
      village.slay();
      anna.wait(0.2);
      // Leaves six of seven raiders, so the bar is no longer full and a raid that began its wave
      // anew after the restart would show another percentage.
      village.mobs().at(0).remove();
      anna.wait(0.2);
      SAME(cat(village.bar(), " ", village.mobs().size()), "Raid: Wave 2 / 5 6");
      const std::string bar = village.bar_as_seen();
      for (Object object : all_entities())
        if (object.is("mobs_yrm:villager")) object.remove();  // as when they have fled
      anna.restart();
      anna.join("anna");
      // Waits at most 11 seconds and stops at the first sight of the bar, so that its very first
      // value is compared; a second later it must still be the same.
      for (int i = 0; i < 110 && village.bar_as_seen().empty(); ++i) anna.wait(0.1);
      SAME(village.bar_as_seen(), bar);
      SAME(cat(village.bar(), " ", village.mobs().size()), "Raid: Wave 2 / 5 6");
      anna.wait(1);
      SAME(village.bar_as_seen(), bar);
      village.slay();
      anna.wait(0.3);
      SAME(village.bar(), "Raid: Wave 3 / 5");
    }};

// Anna leaves for a second bed at the far edge, where no villager was settled, and the game
// restarts there. The raid has to stay with the first bed.
const Test won{
    "a raid goes on at its village for who comes back to a bed of their own, and once it is won it stays so", [] {
      const TestFolder folder;
      Village village({{"active_block_range", "5"}}, folder);
      Hand& anna = village.anna;
      // The ground ends at 40, so the place for the farther raider has to be made first.
      force_node({60, 8, 0});
      for (const int x : {28, 60}) swap_node({x, 8, 0}, {"kyr_core:stone"});
      swap_node({-39, 9, 2}, {"kyr_beds:bed_red_bottom"});
      village.settle();
      kyr_potions::give_effect_by_level("bad_omen", anna.player(), 1, 10000);
      anna.wait(10.5);
      // Four waves are taken away, which leaves the fifth and last one standing.
      for (int wave = 1; wave < 5; ++wave) {
        village.slay();
        anna.wait(0.2);
      }
      std::vector<Object> raiders = village.mobs();
      for (std::size_t i = 2; i < raiders.size(); ++i) raiders[i].remove();
      // The range of 5 counts map blocks of 16 nodes. From -38, in block -3, the raider at 28 is
      // four blocks away and wakes; the one at 60 is six away and sleeps on.
      raiders[0].set_pos({28, 8.5, 0});
      raiders[1].set_pos({60, 8.5, 0});
      anna.go({-38, 8.5, 0}).wait(3);
      anna.restart();
      anna.join("anna");
      anna.wait(11);
      SAME(cat(village.bar(), " ", village.mobs().size()), "Raid: Wave 5 / 5 1");  // the other one sleeps
      // Only the raider who is awake goes. The raid counts as won all the same.
      village.slay();
      anna.wait(1);
      CHECK(has_achievement("anna", "kyr:hero_of_the_village"));
      // From here the raider at 60 is three blocks away and wakes. It is counted as a mob again,
      // but must not bring the bar back.
      anna.go({0, 8.5, 0}).wait(12);
      SAME(cat(village.bar(), " ", village.mobs().size()), "none 1");
    }};

const Test far_side{
    "the bar of a raid to which one comes back counts all raiders, also those whose land wakes later", [] {
      Village village;
      Hand& anna = village.anna;
      village.settle();
      kyr_potions::give_effect_by_level("bad_omen", anna.player(), 1, 10000);
      anna.wait(10.5);
      const std::string bar = village.bar_as_seen();
      const std::vector<Object> raiders = village.mobs();
      // Deals the six raiders out in turn to x -36 and x 12, five nodes apart in z from -12 to 13.
      for (std::size_t i = 0; i < raiders.size(); ++i)
        Object(raiders[i]).set_pos({i % 2 ? 12.0 : -36.0, 8.5, 5.0 * i - 12});
      // At 300 she is far from all of them. At 28 one half is 16 nodes away in x and the other 64,
      // so their land needn't wake at the same time; at 0 she is between them.
      for (const int x : {300, 28, 0}) {  // on a pillar, where nobody fights with her
        force_node({x, 13, 0});
        swap_node({x, 13, 0}, {"kyr_core:stone"});
        anna.go({1.0 * x, 13.5, 0}).wait(x ? 12 : 4);
      }
      SAME(cat(village.bar_as_seen(), " ", village.mobs().size()), cat(bar, " 6"));
    }};

const Test asleep{
    "raiders whose land falls asleep aren't beaten: the raid waits until somebody comes back", [] {
      // With a range of 1 the land sleeps soon after she walks off, and raiders vanish from the
      // list of entities without being slain.
      Village village({{"active_block_range", "1"}}, "");
      Hand& anna = village.anna;
      village.settle();
      kyr_potions::give_effect_by_level("bad_omen", anna.player(), 1, 10000);
      anna.wait(10.5);
      for (const int x : {-38, 0, 38, 0}) {
        anna.go({1.0 * x, 8.5, 0}).wait(5);
        // Heals her at each stop, or the raiders could kill her before the round is over.
        anna.player().set_health(20);
        SAME(cat(x, " ", village.bar()), cat(x, " Raid: Wave 1 / 5"));
      }
    }};

const Test heroes{
    "those who defend a village are its heroes, also when the one who brought the raid has died", [] {
      Village village;
      Hand& anna = village.anna;
      village.settle();
      Hand bert(village.game, "bert");
      bert.go({0, 8.5, 2});
      kyr_potions::give_effect_by_level("bad_omen", anna.player(), 1, 10000);
      anna.wait(10.5);
      SAME(village.bar(), "Raid: Wave 1 / 5");
      // The bringer dies and comes back to life, then both go far away until no event runs. Only
      // Bert returns, so the raid has to be taken up for somebody who never had the omen.
      anna.player().set_health(0);
      anna.player().respawn();
      anna.go({300, 8.5, 0});
      bert.go({300, 8.5, 0}).wait(12);
      SAME(kyr_events::running_events(), 0);
      bert.go({0, 8.5, 2}).wait(12);
      SAME(kyr_events::running_events(), 1);  // those who are left go on
      for (int wave = 0; wave < 5; ++wave) {
        village.slay();
        bert.wait(0.2);
      }
      // Fame goes to the one who was there at the end, not to the one who brought the raid.
      SAME(values(
               has_achievement("anna", "kyr:hero_of_the_village"), has_achievement("bert", "kyr:hero_of_the_village")),
          "false true");
    }};

const Test archers{
    "who shoots a captain gets the omen, as with a sword", [] {
      Village village;
      Hand& anna = village.anna;
      // No other captain is near, so this pillager becomes one by itself.
      const Object captain = add_entity({0, 8.5, 8}, "mobs_yrm:pillager");
      // One arrow with a damage of 5 is then enough to kill it.
      kyr_mobs::mob_of(captain)->health = 1;
      kyr_bows::shoot_arrow({.arrow_item = "kyr_bows:arrow",
          .pos = {0, 10, 2},
          .dir = {0, 0, 1},
          .shooter = anna.player(),
          .power = 30,
          .damage = 5});
      anna.wait(1);
      // No villager was settled here, so no raid starts that would use up the omen before it is
      // checked.
      CHECK(has_achievement("anna", "kyr:voluntary_exile") && kyr_potions::has_effect(anna.player(), "bad_omen"));
    }};

const Test march{
    "raiders come to the village and hunt the villagers, even though the players keep far away", [] {
      // Mobs are active within 16 nodes of a player, and at height 30 she is more than 21 above
      // the ground. Raiders who need a player near them would stand still.
      Village village(std::map<std::string, std::string>{{"kyr_mob_active_range", "16"}});
      village.settle();
      village.anna.go({2, 30, 2});  // nobody to fight with on the way
      swap_node({2, 29, 2}, {"kyr_core:stone"});
      kyr_potions::give_effect_by_level("bad_omen", village.anna.player(), 1, 10000);
      village.anna.wait(50);
      int arrived = 0;
      // Adds one for each raider within 16 nodes of the bed; they started about 32 away.
      for (const Object mob : village.mobs()) arrived += distance(mob.pos(), {2, 9, 2}) < 16;
      CHECK(arrived >= 5);
      // A new villager in the open, 28 nodes from the bed, whom the raiders have to seek out. Once
      // slain, the object may be gone or still lie there with no health, and both count.
      const Object villager = add_entity({-26, 8.5, 2}, "mobs_yrm:villager");
      village.anna.wait(60);
      CHECK(!villager || villager.health() <= 0);
    }};

const Test guards{
    "iron golems fight for their village in a raid, even though the players keep far away", [] {
      Village village(std::map<std::string, std::string>{{"kyr_mob_active_range", "16"}});
      village.settle();
      // Up there she takes no part in the fight, so a change of the bar can't be her doing.
      village.anna.go({2, 30, 2});
      swap_node({2, 29, 2}, {"kyr_core:stone"});
      add_entity({-3, 8.5, 0}, "mobs_yrm:iron_golem");
      kyr_potions::give_effect_by_level("bad_omen", village.anna.player(), 1, 10000);
      village.anna.wait(10.5);
      const std::string bar = village.bar_as_seen();
      village.anna.wait(60);
      CHECK(village.bar_as_seen() != bar);
    }};

const Test doors{
    "a raider in a house comes out by the door to whom the others fight outside", [] {
      Village village;
      Hand& anna = village.anna;
      village.settle();
      kyr_potions::give_effect_by_level("bad_omen", anna.player(), 1, 10000);
      anna.wait(10.5);
      const std::vector<Object> raiders = village.mobs();
      // Walls and a flat roof of stone from -12 to -6, with the floor left as it is. The door then
      // takes the place of two stones in the west wall.
      for (int x = -12; x <= -6; ++x)
        for (int z = -12; z <= -6; ++z)
          for (int y = 9; y <= 12; ++y)
            if (x == -12 || x == -6 || z == -12 || z == -6 || y == 12) swap_node({x, y, z}, {"kyr_core:stone"});
      swap_node({-12, 9, -9}, {"kyr_doors:wooden_door_b_1", 1});
      swap_node({-12, 10, -9}, {"kyr_doors:wooden_door_t_1", 1});
      // Keeps two raiders: the first goes into the house, the second outside, where the fences
      // hold it.
      for (std::size_t i = 0; i < raiders.size(); ++i)
        if (Object raider = raiders[i]; i > 1) raider.remove();
        else raider.set_pos(i == 0 ? Vec{-8, 8.5, -9} : Vec{-3, 8.5, 0});
      for (const Pos side : {Pos{-4, 9, 0}, Pos{-2, 9, 0}, Pos{-3, 9, -1}, Pos{-3, 9, 1}})
        swap_node(side, {"kyr_fences:fence"});
      // She has to last 40 seconds next to the raiders without fighting back.
      kyr_potions::give_effect_by_level("resistance", anna.player(), 5, 10000);
      // She stands east of the house and the door is in the west, so the raider must first turn
      // away from her to reach her.
      anna.go({-4, 8.5, -9});
      anna.wait(40);
      const Vec pos = Object(raiders[0]).pos();
      // The outer faces of the walls are at -12.5 and -5.5; beyond any of them the raider is out.
      CHECK(pos.x < -12.5 || pos.x > -5.5 || pos.z < -12.5 || pos.z > -5.5);
    }};

const Test captains{
    "whoever slays a captain gets its banner and the omen; an illager that finds such a banner leads the next raid",
    [] {
      Village village;
      Hand& anna = village.anna;
      // The first finds no captain near and becomes one. The second, 11 nodes away, finds the
      // first and stays a plain pillager.
      const Object first = add_entity({4, 8.5, 4}, "mobs_yrm:pillager"),
                   second = add_entity({15, 8.5, 4}, "mobs_yrm:pillager");
      CHECK(first[_raidcaptain] && !second[_raidcaptain]);
      // The one child is the banner it carries.
      SAME(first.children().size(), 1);
      kyr_mobs::Mob& mob = *kyr_mobs::mob_of(first);
      // The health must be gone before the check for death, which then credits the puncher with
      // the kill.
      mob.health = 0;
      mob.check_for_death({.cause = "hit", .puncher = anna.player()});
      CHECK(has_achievement("anna", "kyr:voluntary_exile"));
      SAME(kyr_potions::get_effect_level(anna.player(), "bad_omen"), 5);
      anna.wait(3);
      // Counts banners that lie about as items, known by the start of their description without
      // colours. One on a captain's head is no item and isn't counted.
      const auto banners = [] {
        int count = 0;
        for (const Object object : all_entities())
          if (const std::string* text = object[item_entity::itemstring])
            count += plain_text(ItemStack::read(*text).description()).starts_with("Ominous Banner\nCyan Lozenge");
        return count;
      };
      SAME(banners(), 1);
      anna.go({0, 8.5, 4});
      // Puts the dropped things at the feet of the second pillager, who has to pick up the banner:
      // it leads from then on and nothing lies there any more.
      for (Object object : all_entities())
        if (object[item_entity::itemstring]) object.set_pos(second.pos());
      anna.wait(3);
      SAME(values(second[_raidcaptain], banners()), "true 0");
    }};

const Test new_year{
    "in the first hour of a year everybody is greeted with fireworks", [] {
      Village village;
      Hand& anna = village.anna;
      set_time_of_day(0.5);
      const Calendar now = calendar();
      // Goes back by whole hours to hour 0 of day 1: on day 3 at hour 5 that is 53 hours. The
      // minutes stay, so one hour more surely leaves the first hour.
      set_wall_time(wall_time() - ((now.day - 1) * 24 + now.hour) * 3600);
      anna.told();
      anna.wait(25);
      const auto lines = anna.told();
      // The greeting must come once, not again with each rocket or check.
      SAME(std::ranges::count_if(lines, [](const std::string& line) { return contains(line, "Happy New Year"); }), 1);
      SAME(low_bursts(anna.heard()), "none low");
      SAME(kyr_events::running_events(), 1);
      set_wall_time(wall_time() + 3600);
      anna.wait(1);
      SAME(kyr_events::running_events(), 0);
    }};

const Test siege{
    "some nights zombies besiege a village, where that is switched on", [] {
      for (const bool on : {false, true}) {
        Village village(
            on ? std::map<std::string, std::string>{{"kyr_raids_zombie_siege", "true"}}
               : std::map<std::string, std::string>());
        village.settle();
        // Seeks the first day whose own random numbers begin with a 1 out of 10, so the chance is
        // settled beforehand and each run is the same.
        int day = 0;
        while (Random(day).next(1, 10) != 1) ++day;
        // 0.05 of a day is 1:12 at night, and no siege may begin then even where it is switched
        // on. 0.02 is about 0:29, when it must.
        start_clocks({.age = 100, .time_of_day = 0.05, .day = day});
        village.anna.wait(11);
        SAME(kyr_events::running_events(), 0);
        set_time_of_day(0.02);
        village.anna.wait(11);
        SAME(kyr_events::running_events(), on ? 1 : 0);
        int zombies = 0;
        for (const Object object : all_entities()) zombies += object.is("mobs_yrm:zombie");
        // Switched on, there are one to twenty zombies; switched off, not a single one.
        CHECK(on ? zombies > 0 && zombies <= 20 : zombies == 0);
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_raids
