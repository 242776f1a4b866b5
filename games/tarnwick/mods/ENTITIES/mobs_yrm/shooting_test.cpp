/*
 * These tests start a small game for each case, put a player and creatures into it, and let time
 * run in short steps. What happened is then read from the health of either side, or from a
 * creature's state or position. Several tests put the player back at every step, so that blows and
 * falls can't move her and spoil the distances. Where a table or a loop gives the cases, each one
 * gets a new game, and its inputs stand on both sides of the comparison, so that a failure shows
 * which case it was.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "mobs_yrm/parts.h"

namespace tarnwick::mobs_yrm {
namespace {

const Test heights{
    "who shoots hits those in sight who stand higher or lower or look over a parapet, but not through glass", [] {
      constexpr Name stone = "kyr_core:stone", glass = "kyr_core:glass";
      // Heights count nodes of stone above the flat ground, and the distance runs along z. The
      // parapet is listed from the bottom up. The two skeleton rows differ only in the glass, so
      // the glass alone must account for the different result.
      const struct {
        Name shooter;
        int away, its_ground, her_ground;
        List<Name> parapet;
        bool hits;
      } rows[] = {
          {"mobs_yrm:shulker", 8, 0, 1, {}, true},
          {"mobs_yrm:shulker", 5, 2, 0, {}, true},
          {"mobs_yrm:blaze", 5, 3, 0, {}, true},
          {"mobs_yrm:pillager", 7, 0, 3, {}, true},
          {"mobs_yrm:skeleton", 12, 0, 4, {stone}, true},
          {"mobs_yrm:pillager", 12, 0, 4, {stone}, true},
          {"mobs_yrm:witch", 12, 0, 1, {stone}, true},
          {"mobs_yrm:wither", 15, 0, 4, {stone}, true},
          {"mobs_yrm:skeleton", 12, 0, 4, {stone, glass}, false},
      };
      for (const auto& row : rows) {
        // Griefing is off so that a wither can't break the platforms or the parapet and get its
        // hit that way.
        Game game({
            .game = "tarnwick",
            .settings = {{"mg_name", "flat"}, {"active_block_range", "2"}, {"mobs_griefing", "false"}},
            .pass_errors_on = true,
        });
        Hand anna(game, "anna");
        set_time_of_day(0);
        for (const int z : {3, 18}) force_node({3, 9, z});
        const auto raise = [](int from_z, int to_z, int height) {
          for (int x = -8; x <= 14; ++x)
            for (int y = 9; y < 9 + height; ++y)
              for (int z = from_z; z <= to_z; ++z) set_node({x, y, z}, {stone});
        };
        // She stands on z -6 to 4 and the shooter on 7 to 20, which leaves a gap at 5 and 6. A
        // height of 0 sets nothing.
        raise(-6, 4, row.her_ground);
        raise(7, 20, row.its_ground);
        // The first free node above her platform: with a height of 4 the stone fills 9 to 12, and
        // the parapet begins at 13. A second node, such as the glass, goes to 14, in front of her
        // head.
        int top = 9 + row.her_ground;
        for (const Name node : row.parapet) {
          for (int x = -8; x <= 14; ++x) set_node({x, top, 4}, {node});
          ++top;
        }
        // In the row with a distance of 7 she stands at the very edge of her platform, so that
        // less of its stone lies between her and the pillager below. The shooter's place is
        // counted from hers and moves along.
        const Vec at{3, 8.5 + row.her_ground, row.away == 7 ? 4.0 : 3.0};
        anna.go(at);
        add_entity({3, 8.5 + row.its_ground, at.z + row.away}, row.shooter);
        // Up to 20 seconds, ended by the first harm. A row that expects no hit runs through all of
        // them.
        for (int step = 0; step < 200 && anna.player().health() == 20; ++step) anna.go(at).wait(0.1);
        const bool is_hit = anna.player().health() < 20;
        SAME(values(row.shooter, row.her_ground, is_hit), values(row.shooter, row.her_ground, row.hits));
      }
    }};

const Test within_a_sword{
    "a wither comes so near to whom it fights in the open that a sword reaches it", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.go({3, 8.5, 3}).holds("kyr_tools:sword_diamond");
      const Object wither = add_entity({3, 9, 15}, "mobs_yrm:wither");
      // It starts 12 nodes away and has this time to come near. If it kept its distance, the blow
      // below would miss and its health would stay whole.
      anna.wait(4, 0.1);
      anna.aim(wither).hit();
      CHECK(kyr_mobs::mob_of(wither)->health < 300);
    }};

const Test out_of_a_hall{
    "a wither breaks out of a closed hall after whom it fights, where creatures may break anything", [] {
      for (const bool may_break : {true, false}) {
        Game game({
            .game = "tarnwick",
            .settings = {{"mg_name", "flat"}, {"active_block_range", "2"},
                {"mobs_griefing", may_break ? "true" : "false"}},
            .pass_errors_on = true,
        });
        Hand anna(game, "anna");
        for (const int z : {3, 18}) force_node({3, 9, z});
        // Only the shell is set, leaving 7 by 5 by 7 nodes free inside. The floor at 8 replaces
        // the ground.
        for (int x = -1; x <= 7; ++x)
          for (int y = 8; y <= 14; ++y)
            for (int z = -1; z <= 7; ++z)
              if (x == -1 || x == 7 || y == 8 || y == 14 || z == -1 || z == 7) set_node({x, y, z}, {"kyr_core:stone"});
        // She begins inside with it, so that it can take her for its enemy, and is then moved 11
        // nodes beyond the wall.
        anna.go({1, 8.5, 1});
        const Object wither = add_entity({5, 9, 5}, "mobs_yrm:wither");
        anna.wait(0.5, 0.1);
        anna.go({3, 8.5, 18});
        for (int step = 0; step < 300 && anna.player().health() == 20; ++step) anna.go({3, 8.5, 18}).wait(0.1);
        // She must be hurt exactly when breaking is allowed, so the setting is itself the expected
        // result.
        SAME(values(may_break, anna.player().health() < 20), values(may_break, may_break));
        // She never strikes it, so this limits what being shut in or breaking out may cost it.
        CHECK(kyr_mobs::mob_of(wither)->health > 240);
      }
    }};

const Test out_of_a_wood{
    "a wither that sees whom it fights breaks the branches that keep it from them", [] {
      Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"active_block_range", "2"}}});
      Hand anna(game, "anna");
      for (const int z : {3, 18}) force_node({3, 9, z});
      for (int x = 0; x <= 6; ++x)
        for (int z = 0; z <= 6; ++z) {
          // The edge hangs one node lower than the middle: two free nodes are left beneath it,
          // enough to see her through, and three further in.
          const bool is_edge = x == 0 || x == 6 || z == 0 || z == 6;
          for (int y = is_edge ? 11 : 12; y <= 13; ++y) set_node({x, y, z}, {"kyr_core:darkleaves"});
        }
      const Object wither = add_entity({3, 8.5, 3}, "mobs_yrm:wither");
      // More than the 19 nodes between them at the start. To get below 10 it must pass z 12, well
      // clear of the leaves, which end at 6.
      double nearest = 20;
      for (int step = 0; step < 150; ++step) {
        anna.go({3, 8.5, 22}).wait(0.1);
        nearest = std::min(nearest, distance(wither.pos(), anna.player().pos()));
      }
      CHECK(nearest < 10);
    }};

const Test far_prey{
    "a tame wolf goes for what its owner has shot from afar", [] {
      Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"active_block_range", "3"}}});
      Hand anna(game, "anna");
      for (const int z : {3, 18, 30}) force_node({3, 9, z});
      anna.go({3, 8.5, 3});
      const Object wolf = add_entity({5, 8.5, 3}, "mobs_yrm:wolf");
      // One bone may not be enough, so she offers up to 60, each time going after the wolf, which
      // may have moved.
      for (int i = 0; i < 60 && !kyr_mobs::mob_of(wolf)->tamed; ++i) {
        anna.holds("kyr_mobitems:bone").go(wolf.pos() - Vec{0, 0, 2}).aim(wolf).place();
        anna.wait(0.1);
      }
      const Object bear = add_entity({3, 8.5, 26}, "mobs_yrm:polar_bear");
      anna.holds("kyr_bows:bow").give({"kyr_bows:arrow", 9});
      for (const char* line : {"aim polar bear", "place 1.2", "aim polar bear", "place 1.2"}) anna.line(line);
      // Taken after her own arrows, so that any further loss below is not counted as theirs. The
      // check that follows makes sure that at least one of them hit.
      const double shot = kyr_mobs::mob_of(bear)->health;
      CHECK(shot < kyr_mobs::mob_of(bear)->hp_max);
      anna.wait(8, 0.1);
      // The bear may be dead and gone by now, which counts as success and must be tested before
      // its health is read.
      CHECK(!bear || kyr_mobs::mob_of(bear)->health < shot);
    }};

const Test own_pet{
    "who shoots while their own wolf stands in the way does it no harm, but a wild one", [] {
      for (const bool is_own : {true, false}) {
        Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"active_block_range", "2"}}});
        Hand anna(game, "anna");
        anna.go({3, 8.5, 3}).holds("mobs_yrm:wolf").aim(Pos{3, 8, 6});
        // Placed while sneaking, the wolf is a wild one; otherwise it belongs to her.
        if (!is_own) anna.keys({Key::sneak});
        anna.place();
        // The sneak key is let go before she shoots. Flame makes the test cover burning as well as
        // the arrow's own harm.
        anna.keys({}).holds(kyr_enchanting::enchant("kyr_bows:bow", "flame", 1)).give("kyr_bows:arrow");
        // Fetched before the shot, while the wolf is the only entity; an arrow in flight would be
        // another.
        const Object wolf = all_entities().at(0);
        anna.aim(wolf).place(1.2);
        anna.wait(2, 0.1);
        const kyr_mobs::Mob* mob = kyr_mobs::mob_of(wolf);
        // A wolf that died has no mob any more and counts as harmed.
        SAME(values(is_own, mob && mob->health == mob->hp_max), values(is_own, is_own));
      }
    }};

const Test from_afar{
    "who hurts a creature from afar has it and its companions after them, or it flees", [] {
      // The last column gives first what the creature that was hit does, then its companion. A
      // snowball hits without harm, so both golems stay calm.
      const struct {
        Name mob;
        const char* weapon;
        std::vector<const char*> lines;
        int away;
        const char* does;
      } rows[] = {
          {"mobs_yrm:zombified_piglin", "kyr_bows:bow", {"place 1.2"}, 14, "attack attack"},
          {"mobs_yrm:zombified_piglin", "kyr_bows:bow", {"place 1.2"}, 20, "attack attack"},
          {"mobs_yrm:iron_golem", "kyr_bows:crossbow", {"place 2", "use"}, 8, "attack attack"},
          {"mobs_yrm:iron_golem", "kyr_potions:harming_splash", {"use"}, 5, "attack attack"},
          {"mobs_yrm:iron_golem", "kyr_throwing:snowball", {"use"}, 5, "calm calm"},
          {"mobs_yrm:cow", "kyr_bows:bow", {"place 1.2"}, 14, "runaway calm"},
      };
      for (const auto& row : rows) {
        Game game({
            .game = "tarnwick",
            .settings = {{"mg_name", "flat"}, {"active_block_range", "2"}},
            .pass_errors_on = true,
        });
        Hand anna(game, "anna");
        for (const int z : {3, 18, 30}) force_node({3, 9, z});
        anna.go({3, 8.5, 3});
        const Vec there{3, 8.5, 3.0 + row.away};
        // The companion stands 3 nodes to the side, out of the line of the shot, so that its state
        // comes from the other one's hurt.
        const Object mob = add_entity(there, row.mob), companion = add_entity(there + Vec{3, 0, 0}, row.mob);
        anna.holds(row.weapon).give({"kyr_bows:arrow", 9});
        anna.line(cat("aim ", row.mob));
        for (const char* line : row.lines) anna.line(line);
        anna.wait(1);
        // Standing, walking and the like may change by chance, so every state but these two is
        // taken as calm.
        const auto does = [](Object who) {
          const Name state = kyr_mobs::mob_of(who)->state;
          return state == "attack" || state == "runaway" ? state : Name("calm");
        };
        SAME(values(row.mob, row.weapon, row.away, does(mob), does(companion)),
            values(row.mob, row.weapon, row.away, row.does));
      }
    }};

}  // namespace
}  // namespace tarnwick::mobs_yrm
