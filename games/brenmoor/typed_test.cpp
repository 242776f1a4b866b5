// What typed lines answer when things are opened, picked up, used and slept in.
#include "engine/terminal/called.h"
#include "engine/terminal/person.h"
#include "testing/meadow.h"
#include "engine/testing/refusal.h"
#include "engine/testing/type_lines.h"

namespace brenmoor {
namespace {

const Test torch_for_coal{
    "nobody walks to a coal ore that they can't dig with what they hold", [] {
      Meadow meadow;
      set_node(meadow.at, {"default:stone_with_coal"});
      meadow.anna.holds("default:torch").go(meadow.at + Pos{0, 0, -7});
      // The answer has to name the ore, what is in the hand and a tool that would do, so that the
      // player knows what to change.
      SAME(refusal([&] { meadow.anna.line("dig coal"); }),
          cat("Coal Ore at ", meadow.at, " can't be dug with Torch; Wooden Pickaxe digs it"));
      // She was set down 7 nodes before the ore, so the same z afterwards shows that she was
      // turned away before the first step.
      SAME(meadow.anna.player().pos().z, meadow.at.z - 7.0);
    }};

const Test after_recipes{
    "who has looked up a recipe takes the next stack out of their bags, too, as they build on", [] {
      Meadow meadow;
      Person anna(meadow.game);
      anna.hand().as("anna");
      anna.hand().go(meadow.at + Pos{0, 0, -3});
      // One plank is split off into slot 11, and the recipes are opened and closed again before
      // she builds, so the form must leave nothing behind that keeps the planks from being found.
      type_lines(anna, {"give default:wood", "give default:wood", "move 1 planks main 11", "press recipes", "close"});
      SAME(anna.line(cat("place planks ", meadow.at.x, " ", meadow.at.y, " ", meadow.at.z)),
          "placed 1 Apple Wood Planks");
    }};

const Test hoe_for_grass{
    "who has a hoe in the hand walks to grass and leaves, digs them, and has the hoe again", [] {
      for (const char* name : {"default:junglegrass", "default:jungleleaves"}) {
        Meadow meadow;
        set_node(meadow.at, {name});
        meadow.anna.holds("farming:hoe_wood").go(meadow.at + Pos{0, 0, -7});
        // called() gives the name that players read, and lower() makes it small, so the line is
        // typed as a player would type it. The 7 nodes between them make the line walk before it
        // digs.
        meadow.anna.line(cat("dig ", lower(called(Name(name)))));
        SAME(node_name(meadow.at), "air");
        // Whatever item did the digging, the hoe must be the one in the hand when the line is
        // done.
        SAME(meadow.anna.player().wielded().name, "farming:hoe_wood");
      }
    }};

const Test torch_at_tnt{
    "who digs up TNT or gunpowder with a torch in the hand doesn't light it, and who hits it does", [] {
      for (const char* name : {"tnt:tnt", "tnt:gunpowder"}) {
        Meadow meadow;
        set_node(meadow.at, {name});
        meadow.anna.holds("default:torch").aim(meadow.at);
        // Digging has to take the node away as it is, with the torch still in the hand afterwards.
        meadow.anna.line("dig");
        SAME(node_name(meadow.at), "air");
        SAME(meadow.anna.player().wielded().name, "default:torch");
        // The first half has dug the node away, so it is set anew. After the hit it is enough that
        // the old name is gone, as burning TNT and burning gunpowder are different nodes.
        set_node(meadow.at, {name});
        meadow.anna.aim(meadow.at).line("hit");
        CHECK(node_name(meadow.at) != Name(name));
      }
    }};

const Test wounds{
    "who is wounded reads by what", [] {
      struct Case {
        Name node;
        const char* cause;
      };
      for (const auto& [node, cause] : {Case{"fire:basic_flame", ": Fire"}, {"tnt:tnt", ": an explosion"}}) {
        Meadow meadow;
        Person anna(meadow.game);
        anna.hand().as("anna");
        set_node(meadow.at, {node});
        // She stands right in the fire, but 2 nodes from the TNT, which has to be lit with a torch
        // before it can wound her.
        anna.hand().go(meadow.at + Pos{0, 0, node == "tnt:tnt" ? -2 : 0});
        if (node == "tnt:tnt") anna.hand().holds("default:torch").aim(meadow.at).hit();
        std::string told;
        // The wound may come in any of the 8 seconds, so the answers are joined before the cause
        // is looked for.
        for (int second = 0; second < 8; ++second) told += anna.line("wait 1");
        // Where the cause is missing, the whole text becomes one side of the comparison, which
        // tells more than a bare CHECK. Other tests below do the same.
        SAME(contains(told, cause) ? "" : told, "");
      }
    }};

const Test answers{
    "a typed click tells what came of it: an open chest, tilled soil, a thing picked up, a place in bed", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at, ground = at.below();
      // Aims through a typed line, so that reading the coordinates is tested along with the click
      // that follows.
      const auto aim = [&](Pos pos) { anna.line(cat("aim ", pos.x, " ", pos.y, " ", pos.z)); };
      anna.go(at + Pos{0, 0, -2});

      set_node(at, {"default:chest"});
      aim(at);
      CHECK(contains(anna.line("place"), "form default:chest"));
      // The form is closed before its chest goes, so that the steps after it begin without one.
      anna.line("close");
      remove_node(at);

      anna.holds("farming:hoe_wood");
      aim(ground);
      // With a hoe in the hand, dig on the grass below uses the tool. The answer must name both
      // the hoe and the soil that has come of it.
      const std::string tilled = anna.line("dig");
      CHECK(contains(tilled, "you use Wooden Hoe") && contains(tilled, "Soil at "));

      set_node(at, {"default:tree"});
      aim(at);
      CHECK(contains(anna.line("dig"), "dug "));

      // The stones left and right make a doorway. They are taken away further down, so that the
      // door can also be reached from its side.
      for (const int x : {-1, 1}) set_node(at + Pos{x, 0, 0}, {"default:stone"});
      anna.holds("doors:door_wood").go(at + Pos{0, 0, -1}).turn(0, 0);
      anna.line(cat("place door ", at.x, " ", at.y, " ", at.z));
      anna.go(at + Pos{1, 0, -1}).line("aim door");
      CHECK(contains(anna.line("place"), "opens"));
      CHECK(contains(anna.line("aim door"), "Wooden Door (open)"));
      for (const int x : {-1, 1}) remove_node(at + Pos{x, 0, 0});
      // The door is open by now, so the first round expects it to close and the second to open
      // again. The fence set at the end of the first round stands behind it in the second.
      for (const bool is_open : {false, true}) {  // from its side, now that it stands free or before a fence
        anna.go(at + Pos{2, 0, 0}).line("aim door");
        CHECK(contains(anna.line("place"), is_open ? "opens" : "closes"));
        SAME(contains(anna.line("aim door"), "(open)"), is_open);
        set_node(at + Pos{0, 0, 1}, {"default:fence_wood"});
      }
      // These trunks, one of them in the place of the fence, leave just the right side of the door
      // free. She then stands on the one in front, a node higher than the foot of the door.
      for (const Pos trunk : {Pos{0, 0, 1}, {0, 0, -1}, {-1, 0, 0}}) set_node(at + trunk, {"default:tree"});
      for (const bool is_open : {false, true}) {  // from above, in a corner out of which no way leads
        anna.go(at + Pos{0, 1, -1}).line("aim door");
        CHECK(contains(anna.line("place"), is_open ? "opens" : "closes"));
        SAME(contains(anna.line("aim door"), "(open)"), is_open);
      }
      for (const int z : {-1, 1}) remove_node(at + Pos{0, 0, z});
      // The door takes two nodes, one above the other, so both heights are cleared along with the
      // last trunk.
      for (int x = -1; x <= 1; ++x)
        for (int y = 0; y < 2; ++y) remove_node(at + Pos{x, y, 0});
      anna.go(at + Pos{0, 0, -2});

      anna.holds("");
      // The second after this lets the apple come to rest, so that the aim doesn't go to a place
      // it has already left.
      add_item(Vec(at), ItemStack("default:apple"));
      anna.wait(1);
      anna.line("aim apple");
      CHECK(contains(anna.line("hit"), "Apple is gone"));
      set_node(at, {"carts:rail"});
      anna.holds("carts:cart");
      aim(at);
      anna.line("place");
      anna.holds("");
      anna.line("aim cart");
      CHECK(!contains(anna.line("hit"), "gone"));  // pushed only
      // The same hit does two things to a cart: without the sneak key it pushes it, with the key
      // it takes it up. A plain "keys" afterwards lets go again.
      anna.line("keys sneak");
      anna.line("aim cart");
      CHECK(contains(anna.line("hit"), "Cart is gone"));
      anna.line("keys");

      // Who comes back to life in a bed stands where they will lie.
      anna.holds("");
      set_node(at, {"beds:bed_bottom", 0});
      set_node(at + Pos{0, 0, 1}, {"beds:bed_top", 0});
      // 0.9 of a day is past half past nine in the evening, when a bed can be slept in.
      set_time_of_day(0.9);
      anna.go(Vec(at) + Vec{0, 0.07, 0.5}).turn(180, 60);
      aim(at);
      CHECK(contains(anna.line("place"), "you lie in bed"));
      // Walking doesn't get anybody out of bed; the answer has to name the click that does.
      CHECK(contains(anna.line(cat("walk ", at.x + 5, " ", at.z)), "place gets you up"));
    }};

const Test turned{
    "who turns a trapdoor or a chest with a screwdriver reads that it is turned, and not that it opens", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const std::string at = cat(meadow.at.x, " ", meadow.at.y, " ", meadow.at.z);
      anna.go(meadow.at + Pos{0, 0, -2});
      for (const char* node : {"doors:trapdoor", "default:chest"}) {
        // Clears away the trapdoor of the round before; in the first round the place is empty
        // already.
        remove_node(meadow.at);
        anna.holds(node).line(cat("place ", at));
        anna.holds("screwdriver:screwdriver").line(cat("aim ", at));
        // Both nodes have a click of their own that opens them, so use has to reach the
        // screwdriver and the answer has to come from it.
        const std::string told = anna.line("use");
        SAME(contains(told, " is turned") ? "" : told, "");
      }
    }};

const Test exact_names{
    "things are found by the names that `stacks` tells, which leave no doubt", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // The written book comes first, into slot 1. Its name begins with "default:book", so a
      // search that took the first name with that beginning would stop there instead of at slot 2.
      type_lines(anna, {"give default:book_written", "give default:book", "give default:torch"});
      SAME(anna.line("slot default:book"), "slot 2 Book");
      SAME(anna.line("slot default:book_written"), "slot 1 Book with Text");
      // These go to slots 4 and 5. "acacia_wood" is also the end of the fence's name in slot 4,
      // yet the planks, whose name after the colon is just that, have to win.
      type_lines(anna, {"give default:fence_acacia_wood", "give default:acacia_wood"});
      SAME(anna.line("slot acacia_wood"), "slot 5 Acacia Wood Planks");
      // The gate in slot 6 comes before the fence in slot 7, and neither name has "apple" right
      // before "fence". The words have to be matched one by one, and the gate passed over.
      type_lines(anna, {"give doors:gate_wood_closed", "give default:fence_wood"});
      SAME(anna.line("slot apple fence"), "slot 7 Apple Wood Fence");
      set_node(meadow.at, {"default:stone"});
      anna.go(meadow.at + Pos{0, 0, -2}).aim(meadow.at);
      anna.line("place default:torch");
      CHECK(contains(anna.line("aim default:torch"), "aims at Torch at "));
    }};

const Test door_halves{
    "who aims at the upper half of a door aims at the door, open or shut", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      anna.go(meadow.at + Pos{0, 0, -2});
      // cat() writes the position in its own form, with brackets and commas, so the typed line has
      // to understand that as well as three bare numbers.
      for (const std::string& line : {std::string("give doors:door_steel"), cat("place ", meadow.at)}) anna.line(line);
      for (int i = 0; i < 2; ++i) {
        CHECK(contains(anna.line(cat("aim ", meadow.at.above())), "aims at Steel Door"));
        // The click swings the door, so the second round aims at its upper half in the other
        // state.
        anna.line("place");
      }
    }};

const Test harvest{
    "who aims at wheat or cotton means the ripe plant, and digs no younger one", [] {
      Meadow meadow;
      const Pos at = meadow.at;
      meadow.anna.go(at + Pos{0, 0, -1});
      for (const std::string crop : {"wheat", "cotton"}) {
        // The ripe stage is put farthest from her, at z 2, behind two younger plants, so that
        // taking the nearest one would fail.
        const char* stages[] = {"_5", "_6", "_8"};
        for (int z = 0; z < 3; ++z) {
          set_node(at + Pos{0, -1, z}, {"farming:soil_wet"});
          set_node(at + Pos{0, 0, z}, {cat("farming:", crop, stages[z])});
        }
        const std::string first = meadow.anna.line("aim " + crop);
        SAME(contains(first, "(8)") ? "" : first, "");
        meadow.anna.line("dig");
        // The ripe plant is gone and stages 5 and 6 still stand, so asking for the crop by name
        // has to be refused rather than answered with one of them.
        CHECK(refuses([&] { meadow.anna.line("dig " + crop); }));
      }
    }};

const Test no_meal{
    "who pushes a cart with an apple in the hand doesn't eat it", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      set_node(meadow.at, {"carts:rail"});
      // A second rail behind the first gives the cart somewhere to go when it is pushed away from
      // her.
      set_node(meadow.at + Pos{0, 0, 1}, {"carts:rail"});
      anna.holds("carts:cart").go(meadow.at + Pos{0, 0, -1}).aim(meadow.at).place();
      anna.wait(0.2);
      anna.holds("default:apple 3");
      CHECK(contains(anna.line("hit cart"), "Cart moves off"));
      // The count is part of the check: 3 apples before the hit, and 3 after it.
      CHECK(anna.player().inventory().contains("main", "default:apple 3"));
    }};

const Test used_or_hit{
    "who strikes at the air with an apple in the hand reads that it is used otherwise", [] {
      Meadow meadow;
      // -90 looks straight up, as 90 looks straight down, so that there is neither a node nor an
      // object to hit.
      meadow.anna.holds("default:apple").turn(0, -90);
      SAME(refusal([&] { meadow.anna.line("hit"); }), "there is nothing to hit; use throws or uses what you hold");
    }};

const Test short_room{
    "who places a bed right before a wall reads that it needs two places", [] {
      Meadow meadow;
      const Pos at = meadow.at;
      Person anna(meadow.game);
      anna.hand().as("anna");
      // The bed's second half would have to go here, one node beyond the place she aims at.
      set_node(at + Pos{0, 0, 1}, {"default:stone"});
      anna.hand().holds("beds:bed_bottom").go(at + Pos{0, 0, -1}).aim(at.below());
      // Once for the place she looks at and once for a place given in numbers; the reason for the
      // refusal has to be the same.
      for (const std::string& line : {std::string("place bed"), cat("place bed ", at.x, " ", at.y, " ", at.z)})
        CHECK(contains(anna.line(line), "no room for it: a bed needs two free places"));
      // With the stone gone the same words succeed, which shows that nothing but the wall was in
      // the way.
      remove_node(at + Pos{0, 0, 1});
      CHECK(contains(anna.line("place bed"), "Simple Bed at "));
    }};

const Test in_bed{
    "who lies in bed reads how to get up, and does so wherever they look; then they aim at what they see", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      anna.holds("beds:bed_bottom").go(meadow.at + Pos{0, 0, -1}).aim(meadow.at.below());
      anna.line("place bed");
      // 0 is midnight; the meadow's clock stands still, so it stays night until the test is over.
      set_time_of_day(0);
      anna.wait(1);
      // Kept so that getting up can be compared with where she was before she lay down.
      const Vec stood = anna.player().pos();
      anna.line("aim bed");
      anna.line("place");
      CHECK(contains(anna.line("walk 20 20"), "stopped by your bed; place gets you up"));
      // She looks away from the bed, straight up, so the next place can't count on aiming at it
      // and must get her up all the same.
      anna.line("turn up 90");
      anna.line("place");
      SAME(anna.player().pos(), stood);

      anna.line("aim bed");
      anna.line("place");
      anna.line("wait 5");
      // What she aims at after sleeping is noted before she moves. Turning by 0 changes nothing
      // but makes her look anew, and if the aim was up to date both names are the same.
      const std::string aimed = called(anna.target());
      anna.line("turn left 0");  // and look once more
      SAME(aimed, called(anna.target()));
    }};

const Test dive{
    "who holds the sneak key on the water walks over its ground", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      // A basin 5 nodes deep, from 5 to 1 below at, and long enough toward +z for the walk of 6.
      Meadow::cover(at - Pos{2, 5, 2}, at + Pos{2, -1, 12}, "default:water_source");
      // 0.8 below at is inside the topmost layer of water, so she begins swimming and not on the
      // ground.
      anna.go(Vec(at) - Vec{0, 0.8, 0}).turn(0, 0);
      anna.line("keys sneak");
      anna.line("walk 6");
      // The bed of the water lies at at.y - 5.5. Being lower than at.y - 4 means that she went
      // along the ground, and z shows that she covered more than 5 of the 6 nodes.
      CHECK(anna.player().pos().y < at.y - 4 && anna.player().pos().z > at.z + 5);
    }};

const Test sunken{
    "who bobs on the water dives for what lies at its bottom, whenever they ask", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      // First a block of stone, then the water inside it: the basin keeps a wall and a floor one
      // node thick, with water 6 deep.
      Meadow::cover(at + Pos{1, -7, -2}, at + Pos{8, -1, 2}, "default:stone");
      Meadow::cover(at + Pos{2, -6, -1}, at + Pos{7, -1, 1}, "default:water_source");
      for (int i = 0; i < 8; ++i) {
        // Stands beside the basin, turned toward it, so that the dropped stone falls into the
        // water. Four seconds are then left for it to sink.
        anna.go(Vec(at) - Vec{0, 0.5, 0}).turn(270, 20).keys({}).holds("default:cobble").drop();
        anna.wait(4);
        // The wait grows from 1 to 1.7 seconds over the eight rounds, so that the line comes at a
        // different moment of the bobbing each time.
        anna.go(at + Pos{5, 0, 0}).keys({Key::jump}).wait(1 + i * 0.1);
        anna.line("walk cobblestone");
        SAME(anna.player().inventory().contains("main", ItemStack("default:cobble")), true);
      }
    }};

const Test thin_snow{
    "a walk leads onto a block with a little snow on it", [] {
      Meadow meadow;
      const Pos at = meadow.at;
      meadow.anna.go(at + Pos{0, 0, -2}).wait(0.2);
      set_node(at, {"default:dirt"});
      set_node(at.above(), {"default:snow"});
      meadow.anna.line(cat("walk ", at.x, " ", at.z));
      // The top of the dirt is at at.y + 0.5; being higher than that means that she stands on the
      // snow as well.
      CHECK(meadow.anna.player().pos().y > at.y + 0.5);
    }};

const Test out_of_a_mine{
    "a place on the map is the ground there, also for whoever is far below it", [] {
      Meadow meadow(nullptr, "flat");
      // A flat world has land to come back to, while the usual meadow is a small island in the
      // air.
      meadow.anna.line("go 0 -1300 0");
      // Two numbers are x and z, so the height has to be looked up. If her own height of about
      // -1300 were kept, she would stay in the rock.
      meadow.anna.line("go 3 5");
      CHECK(meadow.anna.player().pos().y > 0);
    }};

const Test long_stairs{
    "stairs of 140 steps lead home from a deep mine, and down again", [] {
      // With the top at y 9, step 140 has its feet at y -131 and z -140, which is where the last
      // line of the test sends her.
      constexpr int steps = 140;
      Meadow meadow(nullptr, "flat");
      for (int step = 0; step <= steps; ++step) {
        const Pos feet{0, 9 - step, -step};
        force_node(feet);
        // The stone must not rise above the grass at y 8. At step 2 the feet are at y 7 and the
        // upper end is 7 + min(4, 1) = 8; from step 5 on it is 4 nodes above the feet.
        Meadow::cover(feet + Pos{-1, -1, 0}, feet + Pos{1, std::min(4, step - 1), 0}, "default:stone");
        Meadow::cover(feet, feet.above(2), "air");
      }
      meadow.anna.go({0, 9 - steps, -steps}).wait(60, 1);  // the land far above is forgotten meanwhile
      // 8.5 is the upper face of the ground at y 8. Just the beginning is compared, as the answer
      // may go on after it.
      CHECK(meadow.anna.line("walk 0 5").starts_with("at (0,8.5,5)"));
      SAME(meadow.anna.line("walk 0 -131 -140"), "at (0,-131.5,-140), facing 180 (south)");
    }};

const Test winding_stairs{
    "winding stairs lead deep down, and home again as soon as a step that has fallen away is there", [] {
      // Each leg has 60 steps: the first and the third go toward +x, the second toward -z. So the
      // foot is at x 120, y 9 - 180 = -171 and z -60.
      constexpr int steps = 180, leg = 60, broken = 100;
      Meadow meadow(nullptr, "flat");
      std::vector<Pos> stairs{{0, 9, 0}};
      for (int step = 0; step < steps; ++step)
        stairs.push_back(stairs.back() + (step / leg == 1 ? Pos{0, -1, -1} : Pos{1, -1, 0}));
      for (const Pos feet : stairs) {
        force_node(feet);
        // Here the stone reaches one node to each side, also over the neighbouring steps. That is
        // why it is laid for the whole stairs before any air is cut.
        Meadow::cover(feet - Pos{1, 1, 1}, feet + Pos{1, std::min(4, 8 - feet.y), 1}, "default:stone");
      }
      // A loop of its own, after the last stone: cut in the loop above, the air of one step would
      // be filled again by the stone of the next.
      for (const Pos feet : stairs) Meadow::cover(feet, feet.above(2), "air");
      meadow.anna.go({0, 8.5, 5}).wait(60, 1);
      // Down to the foot, up to the first corner at step 60, and down again, so that both
      // directions are walked below ground before anything is broken.
      for (const Pos place : {Pos{120, -171, -60}, Pos{60, -51, 0}, Pos{120, -171, -60}}) {
        meadow.anna.line(cat("walk ", place.x, " ", place.y, " ", place.z));
        // Feet rest exactly on the border between two nodes; 0.1 more makes the rounding give the
        // node she stands in and not the one under her.
        SAME(node_at(meadow.anna.player().pos() + Vec{0, 0.1, 0}), place);
      }
      for (int y = -171; y <= 40; ++y) force_node({121, y, -60});
      Meadow::cover({121, -171, -60}, {121, 40, -60}, "air");  // daylight falls onto the foot
      // The block under the feet of step 100 is taken away. Coming from below she can still walk
      // into the gap, but from there the next step is 2 nodes high.
      const Pos gap = stairs[broken].below();
      set_node(gap, {"air"});
      CHECK(contains(meadow.anna.line("walk 0 5"), "is too high; place a block before it"));
      SAME(node_at(meadow.anna.player().pos() + Vec{0, 0.1, 0}), gap);
      meadow.anna.holds("default:cobble");
      // Looking straight down while jumping and placing puts the cobblestone under her own feet,
      // which fills the gap she stands in.
      type_lines(meadow.anna, {"turn down 90", "keys jump place", "wait 1", "keys"});
      CHECK(meadow.anna.line("walk 0 5").starts_with("at (0,8.5,5)"));
    }};

const Test from_end_of_world{
    "who swims at the end of the world finds the way home", [] {
      // The fixed seed gives the same land and water in each run, on which the way home depends.
      Game game{GameOptions{.game = "brenmoor", .seed = 76235, .pass_errors_on = true}};
      Person anna(game);
      for (const char* line : {"join anna", "go 30927 1.8 3000", "wait 1"}) anna.line(line);
      // The 2 in front does the line twice, so the second walk can go on from where the first one
      // ended.
      const std::string told = anna.line("2 walk 30620 2900");
      // The goal is at x 30620, so less than 30625 means that she has come to within 5 nodes of it
      // from the east.
      SAME(find_player("anna").pos().x < 30625 ? "" : told, "");
    }};

const Test holes_in_stairs{
    "who stands below their long stairs reads which block to place, though higher up there is another hole", [] {
      constexpr int steps = 60, hole = 20;
      Meadow meadow(nullptr, "flat");
      Hand& anna = meadow.anna;
      // The node for her feet at a step: stair(0) is (0,9,0) and stair(60) is (-60,-51,0).
      const auto stair = [](int step) { return Pos{-step, 9 - step, 0}; };
      for (int step = 0; step <= steps; ++step) {
        force_node(stair(step));
        // Five nodes of stone below each step leave enough to cut holes into. The upper end stays
        // at y 8 or lower, under the open sky.
        Meadow::cover(stair(step) + Pos{-1, -5, -1}, stair(step) + Pos{1, std::min(4, step - 1), 1}, "default:stone");
      }
      for (int step = 0; step <= steps; ++step) Meadow::cover(stair(step), stair(step).above(2), "air");
      anna.go({0, 8.5, 5}).wait(0.2);
      anna.line("walk -60 -51 0");
      SAME(node_at(anna.player().pos() + Vec{0, 0.1, 0}), stair(steps));
      // stair(20) is (-20,-11,0), so this takes away y -13 and -12, the tread and the block below
      // it. Two blocks are missing there.
      Meadow::cover(stair(hole) + Pos{0, -2, -1}, stair(hole) + Pos{1, -1, 1}, "air");  // also under the next stair
      // Takes the ground from under her feet: 12 nodes, from y -63 to -52, are now air below the
      // last step.
      Meadow::cover(stair(steps).below(12), stair(steps), "air");
      anna.wait(1);
      const auto walk_home = [&](const std::string& wanted) {
        const std::string told = anna.line("walk 0 9 5");
        // Nothing is compared when the answer fits; otherwise SAME gets both texts, the one told
        // and the one wanted.
        if (!contains(told, wanted)) SAME(told, wanted);
      };
      const auto build = [&](int blocks) {
        // She holds exactly as many blocks as she is to lay, so the pillar ends by itself however
        // long the keys are held.
        anna.holds(ItemStack("default:cobble", blocks));
        type_lines(anna, {"turn down 90", "keys jump place", "wait 15", "keys"});
      };
      walk_home("place 12 blocks before it, at (-60,-63,0)");
      // One block fewer than asked for. 11 fill y -63 to -53, so the next answer has to count anew
      // and ask for the last one at y -52.
      build(11);
      walk_home("place a block before it, at (-60,-52,0)");
      build(1);
      // With the lower hole filled, the walk gets on to step 20, and now the upper hole is what it
      // has to tell of.
      walk_home("place 2 blocks before it, at (-20,-13,0)");
      build(2);
      walk_home("at (0,8.5,5)");
    }};

const Test shut_house{
    "who comes home from their mine, and has shut the house above it, reads what is in the way", [] {
      constexpr int steps = 30, broken = 10;
      Meadow meadow(nullptr, "flat");
      for (int step = 0; step <= steps; ++step) {
        const Pos feet{0, 4 - step, -step};
        force_node(feet);
        // A slice one node thin along z, so the stone of one step can't fill the air of the step
        // before. Here the top of the stairs is at y 4, below the grass.
        Meadow::cover(feet + Pos{-1, -1, 0}, feet + Pos{1, std::min(4, step + 4), 0}, "default:stone");
        Meadow::cover(feet, feet.above(2), "air");
      }
      Meadow::cover({0, 4, 0}, {0, 5, 3}, "air");  // the house, under the grass
      const auto walk_home = [&](int from) {
        // Puts her at the given step of the stairs; 3.5 is the floor at step 0, and each further
        // step is one node lower and one node farther toward -z.
        meadow.anna.go({0, 3.5 - from, -1.0 * from}).wait(1);
        return meadow.anna.line("walk 0 4 3");
      };
      // The tread of step 10, at (0,-7,-10). With it gone she stands one lower, and the tread of
      // step 9 at (0,-6,-9) is then 2 nodes up; this is the one the answer names.
      const Pos tread{0, 3 - broken, -broken};
      set_node(tread, {"air"});
      CHECK(contains(walk_home(steps), "the step onto Stone at (0,-6,-9) is too high"));
      // The broken step is mended first, so that the shut wall is the one thing left that can stop
      // her.
      set_node(tread, {"default:stone"});
      // Three cobblestones close the passage at step 1 over its whole height, from the feet at y 3
      // to the node above her head.
      Meadow::cover({0, 3, -1}, {0, 5, -1}, "default:cobble");
      CHECK(contains(walk_home(steps), "Cobblestone at (0,3,-1) is in the way"));
    }};

const Test deep_shaft{
    "from the mouth of a shaft one gets to every depth of it, however wide the land is", [] {
      constexpr int known = 112, bottom = -40;
      Meadow meadow(nullptr, "flat");
      // Touches one node in each block of 16 nodes. 15 by 15 blocks of land are then there, and a
      // search that spreads over them all would be busy long before it goes down the shaft.
      for (int x = -known; x <= known; x += 16)
        for (int z = -known; z <= known; z += 16) force_node({x, 8, z});
      for (int y = bottom; y <= 8; ++y) {
        force_node({0, y, 0});
        Meadow::cover({-1, y, -1}, {1, y, 1}, "default:stone");
        // The slice of stone is laid first and the ladder put into its middle, so the shaft is
        // closed on all four sides.
        set_node({0, y, 0}, {"default:ladder_wood", 4});
      }
      Meadow::cover({-1, 9, -1}, {3, 11, 1}, "air");
      // Both goals lie above the bottom at -40, so she has to stop on the ladder partway down and
      // not merely let herself fall.
      for (const int y : {-36, -33}) {
        meadow.anna.go({3, 8.5, 0}).wait(0.2);
        meadow.anna.line(cat("walk 0 ", y, " 0"));
        CHECK(std::abs(meadow.anna.player().pos().y - y) < 2);
      }
    }};

const Test wide_mine{
    "out of a mine with wide caverns a walk leads home onto the hill, by a shaft that lies the other way", [] {
      // 20 storeys of 5 nodes each have their floors from y -125 up to -30, with the tunnel at
      // -135. The shaft is at x 310 + 70 + 100 = 480, while the goal at x 300 lies on the other
      // side of the mine.
      constexpr int caverns = 20, west = 310, wide = 70, storey = 5, lowest = -125, tunnel = lowest - 10,
                    shaft = west + wide + 100;
      Meadow meadow(nullptr, "v7");
      for (int x = west - 16; x <= shaft + 16; x += 16)
        for (int z = -16; z <= wide + 16; z += 16)
          for (int y = tunnel - 16; y <= 32; y += 16) force_node({x, y, z});
      meadow.anna.go(shaft, wide).wait(1);
      // The height of the ground at the shaft, which the generator decides. It sets how far up the
      // ladder and its casing have to go.
      const int land = node_at(meadow.anna.player().pos() - Vec{0, 0.1, 0}).y;
      const auto ladder = [](int x, int z, int low, int high) {
        for (int y = low; y <= high; ++y) set_node({x, y, z}, {"default:ladder_wood", 4});
      };
      // Solid stone first, over whatever the generator has made there, so that the caverns cut
      // below have no other way out.
      Meadow::cover({west - 1, lowest - 1, -1}, {west + wide + 1, -20, wide + 1}, "default:stone");
      Meadow::cover({west + wide - 1, tunnel - 1, wide - 1}, {shaft + 1, land - 1, wide + 1}, "default:stone");
      for (int i = 0; i < caverns; ++i) {
        // end is 70 for an even storey and 69 for an odd one, so a ladder arrives beside the one
        // that leads on and not under it.
        const int floor = lowest + storey * i, end = wide - i % 2;
        Meadow::cover({west, floor, 0}, {west + wide, floor + 2, wide}, "air");
        // The ladder ends at the floor of the storey above. The topmost cavern gets none, so
        // climbing through the mine is a dead end.
        if (i < caverns - 1) ladder(west + end, wide, floor, floor + storey);
      }
      Meadow::cover({west + wide, tunnel, wide}, {shaft, tunnel + 1, wide}, "air");
      ladder(west + wide, wide, tunnel, lowest);
      ladder(shaft, wide, tunnel, land);
      // She starts 5 nodes from the ladder up into the caverns and 95 from the shaft, so the
      // nearer way is the wrong one.
      meadow.anna.go({west + wide + 5, tunnel - 0.5, wide}).wait(1);
      const std::string told = meadow.anna.line("walk 300 0");
      // A walk this long may stop and ask for the same line again, which is a proper answer here
      // and no failure.
      if (contains(told, "type it again")) meadow.anna.line("walk 300 0");
      SAME(node_at(meadow.anna.player().pos()), (Pos{300, 21, 0}));
    }};

const Test turning_stairs{
    "who has missed a step of steep stairs that turn goes up more carefully", [] {
      Meadow meadow;
      const Pos at = meadow.at;
      // The tops of the columns, in nodes above at; the first index goes toward +x, the second
      // toward -z. Columns start at 5, so where a 0 stands the loop below doesn't run and there is
      // a gap to fall through.
      constexpr int lowest = 5, tops[4][5] = {{0, 0, 5, 6, 6}, {5, 6, 8, 9, 8}, {5, 6, 7, 7, 6}, {5, 5, 5, 5, 0}};
      for (int x = 0; x < 4; ++x)
        for (int z = 0; z < 5; ++z)
          for (int y = lowest; y <= tops[x][z]; ++y) set_node(at + Pos{x - 2, y, 1 - z}, {"default:dirt"});
      // The start is tops[1][1] = 6. Straight ahead is an 8, two nodes up, so the way turns aside
      // over the 6 and the 7 of the next row before it comes to 8 and 9.
      meadow.anna.go(Vec(at) + Vec{-1, 6.5, 0}).wait(0.2);
      meadow.anna.line(cat("walk ", at.x - 1, " ", at.z - 2));
      // The goal is tops[1][3] = 9, so her feet have to be in the node at height 10.
      SAME(node_at(meadow.anna.player().pos() + Vec{0, 0.1, 0}), at + Pos{-1, 10, -2});
    }};

const Test sowing{
    "who holds seeds aims at the field on which nothing grows", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos near = meadow.at.below(), far = near + Pos{0, 0, 1};
      for (const Pos soil : {near, far}) set_node(soil, {"farming:soil_wet"});
      // The nearer field bears ripe wheat already, so "soil" has to mean the one behind it,
      // although the plant stands in between.
      set_node(near.above(), {"farming:wheat_8", 3});
      anna.go(meadow.at + Pos{0, 0, -1}).holds("farming:seed_wheat");
      anna.line("aim soil");
      anna.line("place");
      SAME(node_name(far.above()), "farming:seed_wheat");
    }};

const Test from_the_air{
    "who has just come and still falls gets the wood that is then out of reach", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // 5 nodes up and 3 to the side, higher than she can reach from the ground.
      const Pos trunk = meadow.at + Pos{3, 5, 0};
      set_node(trunk, {"default:tree"});
      // The ground is half a node below at, so she is still in the air when the line is typed.
      anna.go(Vec(meadow.at) + Vec{0, 0, 0});
      // The second dig runs just when the first has failed, and its answer is then what the
      // comparison gets.
      SAME(contains(anna.line("dig wood"), "dug Apple Tree") ? "" : anna.line("dig wood"), "");
    }};

const Test door{
    "who looks back at the door of their house and wants wood goes to a tree", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // A tree of 4 trunks and some leaves, 6 nodes behind her. The door, with wood in its name,
      // is much nearer and is what she looks at.
      meadow.cover(meadow.at + Pos{0, 0, -8}, meadow.at + Pos{0, 3, -8}, "default:tree");
      set_node(meadow.at + Pos{0, 4, -8}, {"default:leaves"});
      anna.go(Vec(meadow.at) + Vec{0, -0.5, -2}).turn(0, 30).holds("doors:door_wood").aim(meadow.at.below()).place();
      anna.line("aim door");
      const std::string told = anna.line("dig wood");
      SAME(contains(told, "dug Apple Tree") ? "" : told, "");
    }};

const Test after_the_recipes{
    "who has looked up a recipe lays something into the grid at once", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      anna.line("give default:tree");
      anna.line("press recipes");
      anna.line("press powerrail");  // the form shows "carts:powerrail"
      // No close is typed before this, so the move has to find the crafting grid while a recipe is
      // still being looked at.
      CHECK(contains(anna.line("move tree craft"), "craft"));
    }};

const Test pockets_of_others{
    "who has closed their pockets isn't shown them because a friend looks into theirs", [] {
      Meadow meadow;
      Person anna(meadow.game, false);
      // Clara closes her form before ben joins, and ben leaves his open on the recipes. Going back
      // to clara must not bring up what ben has open.
      type_lines(anna, {"join clara", "form", "close", "join ben", "form", "press recipes"});
      const std::string told = anna.line("as clara");
      // Here the text is passed on when the word is found, the other way round than in the
      // neighbouring tests: clara's answer must show no list.
      SAME(contains(told, "list") ? told : "", "");
    }};

const Test shelf{
    "books go into a shelf, and not out of it, when somebody says so again", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      anna.go(meadow.at + Pos{0, 0, -2}).holds("default:bookshelf").aim(meadow.at.below()).place();
      anna.holds("default:book 3").aim(meadow.at).place();
      SAME(anna.line("move 1 book shelf"), "Book: books");
      // Without a number the 2 books that are left go in together, which empties the hand for the
      // next check.
      anna.line("move book shelf");
      // The pockets have no book any more, but the shelf has 3. The line has to be refused and not
      // carried out the other way round.
      CHECK(refuses([&] { anna.line("move 2 book shelf"); }));
      SAME(anna.stacks("main").front().count, 0);

      ItemStack chronicle("default:book_written");
      chronicle.meta().set("description", "\"Chronicle\" by anna");
      // A written book with a title of its own now lies in the shelf too; "book" has to mean the
      // plain ones in her hand all the same.
      inventory(meadow.at).set("books", 9, chronicle);
      anna.holds("default:book 2").line("move book books");
      SAME(anna.stacks("main").front().count, 0);
    }};

const Test friends_head{
    "who would build into a friend's head reads who stands there", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos head = meadow.at.above();
      // This Hand is gone at the end of the line, but ben stays in the game and keeps standing
      // there.
      Hand(meadow.game, "ben").go(meadow.at).wait(0.5);
      // Gives the block something to be put against, so that ben's head is the one hindrance left.
      set_node(head + Pos{0, 0, 1}, {"default:stone"});
      anna.go(meadow.at + Pos{0, 0, -2}).holds("default:cobble 9").wait(0.5);
      CHECK(contains(
          refusal([&] { anna.line(cat("place ", head.x, " ", head.y, " ", head.z)); }), "is where ben stands"));
    }};

const Test saplings{
    "who wants a tree doesn't stop at a sapling on its leaves, and a bucket goes where it is wanted", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      for (const int y : {0, 1}) set_node(at + Pos{0, y, 7}, {"default:acacia_tree"});
      for (const int y : {2, 3}) set_node(at + Pos{0, y, 7}, {"default:acacia_leaves"});
      // A single block of leaves near her, on which the sapling comes to lie, while the tree
      // itself stands 7 nodes farther on. A search for the nearest thing called acacia would end
      // here.
      set_node(at + Pos{1, 3, 0}, {"default:acacia_leaves"});
      anna.go(at + Pos{0, 0, -1});
      add_item(Vec(at) + Vec{1, 4, 0}, ItemStack("default:acacia_sapling"));
      anna.wait(1);
      CHECK(!contains(anna.line("aim tree"), "Sapling"));
      CHECK(contains(anna.line("dig tree"), "dug Acacia Tree at "));
      set_node(at, {"default:dry_grass_3"});
      anna.go(at + Pos{0, 0, -2}).holds("bucket:bucket_empty");
      // The bucket in the hand must not change what dig does: the grass is dug and counted.
      CHECK(contains(anna.line(cat("dig ", at.x, " ", at.y, " ", at.z)), "dug 1 Savanna Grass"));

      const Pos hole = at + Pos{5, 0, 1};
      for (const Pos bank : {hole, hole + Pos{0, 0, 1}}) set_node(bank, {"default:dirt_with_grass"});
      anna.go(hole + Pos{0, 0, -1}).holds("bucket:bucket_water");
      anna.line(cat("aim ", hole.x, " ", hole.y, " ", hole.z));
      // Once the first block is dug, her look goes through the gap to the grass behind it. The
      // water still has to go into the node she aimed at before.
      type_lines(anna, {"dig", "place"});
      SAME(node_name(hole), "default:water_source");  // and not onto the grass behind it
      set_node(hole, {"air"});
      anna.go(at + Pos{0, 0, -2});

      set_node(at.below(), {"default:water_source"});
      // The place given is empty, so the water needs a neighbour to be poured against: this stone,
      // and not the water underneath.
      set_node(at + Pos{1, 0, 0}, {"default:cobble"});
      anna.holds("bucket:bucket_water").line(cat("place ", at.x, " ", at.y, " ", at.z));
      SAME(node_name(at), "default:water_source");  // and not into the water below
    }};

const Test bunch_of_keys{
    "of several keys that are called alike a friend finds the one that fits", [] {
      Meadow meadow;
      Hand& hand = meadow.anna;
      const Pos chests[] = {meadow.at, meadow.at + Pos{1, 0, 0}};
      hand.go(meadow.at + Pos{0, 0, -2});
      std::vector<ItemStack> keys;
      for (const Pos chest : chests) {
        hand.holds("default:chest_locked").line(cat("place ", chest.x, " ", chest.y, " ", chest.z));
        // Using a blank key on a chest of her own turns it into the key to that chest; it is then
        // taken from the hand and kept for ben.
        hand.holds("keys:skeleton_key").aim(chest).use();
        keys.push_back(hand.player().wielded());
      }
      hand.join("ben");
      // With nothing but the right to interact, ben can't open a stranger's chest except with a
      // key that fits.
      set_privileges("ben", {"interact"});
      for (const ItemStack& key : keys) hand.give(key);
      for (const Pos chest : chests) {
        hand.go(meadow.at + Pos{0, 0, -2}).aim(chest);
        // Both keys bear the same name and each opens one of the two chests, so the right one
        // can't be told by the name and has to be chosen by the chest.
        CHECK(contains(hand.line("place key"), "form default:chest"));
        hand.close();
      }
    }};

const Test skeleton_key{
    "who has a skeleton key in the hand opens a friend's chest with the key to it", [] {
      Game game(GameOptions{
          .game = "brenmoor",
          .server = true,
          .settings = {{"mg_name", "flat"}},
          .pass_errors_on = true,
      });
      Hand hand(game, "anna");
      // Anna makes a key from one of her two blanks, drops it by the chest and leaves. Ben picks
      // it up but then takes slot 1 into the hand, his own blank, and aims at the chest.
      type_lines(hand,
          {"go 0 0", "wait 1", "give default:chest_locked", "place 0 10 2", "give \"keys:skeleton_key 2\"",
              "aim 0 10 2", "use skeleton key", "drop \"key to\"", "go 9 9", "join ben", "give keys:skeleton_key",
              "go 0 0", "walk key", "wait 1", "slot 1", "aim locked chest"});
      // "key" fits both things that ben has. The one to the chest has to be taken, though the
      // blank is already in his hand.
      const std::string told = hand.line("place key");
      SAME(contains(told, "Locked Chest at (0,10,2) opens") ? "" : told, "");
    }};

const Test apple{
    "who digs a trunk with the bare hand goes on when an apple falls into it", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      anna.go(meadow.at + Pos{0, 0, -2});
      set_node(meadow.at, {"default:tree"});
      // The apple lies at her own feet, so it is picked up while she digs. It may come into the
      // empty hand and change what she holds in the middle of the work.
      add_item(anna.player().pos(), ItemStack("default:apple"));
      CHECK(contains(anna.line("dig tree"), "dug Apple Tree"));
    }};

const Test ladders{
    "a row of ladders hangs on the wall down to the ground, on which none lies flat", [] {
      Meadow meadow;
      // wall is a direction and no place: added to a position it gives the stone behind it, and
      // taken off twice it gives where she stands.
      const Pos at = meadow.at, wall{0, 0, 1};
      for (int y = 0; y < 3; ++y) set_node(at.above(y) + wall, {"default:stone"});
      meadow.anna.go(at - wall * 2).holds("default:ladder_wood 3");
      // Two places in one line are the ends of a row, here 3 ladders one above the other.
      meadow.anna.line(cat("place ladder ", at.x, " ", at.y, " ", at.z, " ", at.x, " ", at.y + 2, " ", at.z));
      // Besides the name, the byte is compared, which holds the side a ladder hangs on. The lowest
      // one could also lie on the ground, and that would give another value.
      for (int y = 0; y < 3; ++y)
        SAME(cat(node_name(at.above(y)), " ", int{get_node(at.above(y)).byte}),
            cat("default:ladder_wood ", direction_wall(wall)));
    }};

const Test last_apple{
    "who has picked the last apple doesn't dig on at the trees and at the planks of their house", [] {
      Meadow meadow;
      // The apple sits on a trunk 6 nodes from the planks, so that both can be counted in the box
      // between the two corners.
      const Pos at = meadow.at, fruit = at + Pos{0, 1, 6};
      set_node(at, {"default:wood"});
      set_node(fruit.below(), {"default:tree"});
      set_node(fruit, {"default:apple"});
      Hand& anna = meadow.anna.go(at + Pos{0, 0, -2});
      CHECK(contains(anna.line("dig apple"), "dug Apple at "));
      // Asked once close to the planks and once away from house and tree, as what is within reach
      // may change what "apple" is taken for.
      for (const Pos near : {at + Pos{0, 0, -2}, at + Pos{-7, 0, -7}}) {
        anna.go(near);
        CHECK(refuses([&] { anna.line("dig apple"); }));
        // One plank block and one trunk: 2 means that neither was dug, although both have apple in
        // the names that players read.
        SAME(count_nodes(at, fruit, {"default:wood", "default:tree"}), 2);
      }
      // With the full name the planks are meant and are dug, so the refusals before didn't come
      // from the planks being out of bounds.
      CHECK(contains(anna.line("dig apple wood planks"), "dug Apple Wood Planks"));
    }};

const Test right_tool{
    "who digs stone with planks in the hand reads which tool to take", [] {
      Meadow meadow;
      set_node(meadow.at, {"default:stone"});
      // The pickaxe is in the pockets but not in the hand, so the advice has to be to take it and
      // not to make one.
      meadow.anna.go(meadow.at + Pos{0, 0, -2}).holds("default:wood").give(ItemStack("default:pick_wood"));
      const std::string told = refusal([&] { meadow.anna.line("dig stone"); });
      CHECK(contains(told, "take Wooden Pickaxe into the hand first"));
    }};

const Test no_room{
    "who puts a bed into the snow before a slope reads that there is no room", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // Snow gives way to what is built into it, so the near half of the bed would fit. The far
      // half would go into the dirt one node on, and there it fails.
      set_node(meadow.at, {"default:snow"});
      set_node(meadow.at + Pos{0, 0, 1}, {"default:dirt"});
      anna.go(meadow.at + Pos{0, 0, -2}).holds("beds:bed_bottom").turn(0, 0).aim(meadow.at);
      CHECK(contains(anna.line("place"), "no room"));
      // Aims at bare ground without a rail, where a cart can't be set down.
      anna.go(meadow.at + Pos{3, 0, 0}).holds("carts:cart").aim(meadow.at + Pos{3, -1, 1});
      CHECK(contains(anna.line("place"), "Cart doesn't go there"));
    }};

const Test shaft{
    "who digs down with a fast pickaxe lands on each node, and isn't hurt by a long fall", [] {
      constexpr int depth = 14;
      for (const bool holds_key : {false, true}) {
        Meadow meadow;
        Hand& anna = meadow.anna;
        // A pillar of 14 stones on the grass, with her on top of it; digging it all in one go
        // would end in a fall that hurts.
        Meadow::cover(meadow.at, meadow.at.above(depth - 1), "default:stone");
        anna.go(meadow.at.above(depth)).holds("default:pick_diamond").wait(1);
        anna.line("turn down 90");
        if (holds_key) anna.line("keys dig");
        // Either 14 typed digs, or the dig key held through 14 waits of 0.9 seconds, 12.6 seconds
        // together.
        for (int i = 0; i < depth; ++i) anna.line(holds_key ? "wait 0.9" : "dig");
        anna.wait(1);
        CHECK(anna.player().pos().y < meadow.at.y + 1);
        // 20 is full health, so not even a small fall has cost her anything.
        SAME(anna.player().health(), 20);
      }
    }};

const Test full_pockets{
    "what lies there for want of room neither ends a shaft nor keeps a block from its place", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // Dirt is added until a cobblestone has no room left, so that what she digs from stone below
      // stays lying on the ground.
      while (anna.player().inventory().has_room("main", ItemStack("default:cobble")))
        anna.line("give \"default:dirt 64\"");
      const Pos place = meadow.at + Pos{3, 0, 1};
      anna.go(place - Pos{0, 0, 1}).wait(0.5);
      // The stones lie in the very node where the dirt is to go, and full pockets keep her from
      // picking them up.
      add_item(Vec(place), ItemStack("default:cobble 9"));
      anna.wait(0.5);
      anna.turn(0, 50).line("place dirt");
      SAME(node_name(place), "default:dirt");

      Meadow::cover(meadow.at, meadow.at.above(5), "default:stone");
      anna.go(meadow.at.above(6)).holds("default:pick_steel").wait(0.5);
      anna.line("turn down 90");
      // The pillar has 6 stones and she digs 5, so one is left and she has to stand on it at the
      // end, with the dropped stones around her.
      for (int i = 0; i < 5; ++i) anna.line("dig");
      anna.wait(1);
      SAME(node_at(anna.player().pos() + Vec{0, 0.1, 0}), meadow.at.above());
    }};

const Test pillars{
    "who builds up under themselves gets on with slabs, too, or reads what keeps them down", [] {
      // An empty told means that nothing keeps her down and the pillar has to grow; otherwise it
      // is the part of the answer that names the hindrance.
      const struct {
        const char *under, *in_hand, *looks, *told;
      } rows[] = {
          {"stairs:slab_cobble", "stairs:slab_cobble 9", "turn down 90", ""},
          {"stairs:slab_cobble", "default:cobble 9", "turn down 90", "Cobblestone Slab under you"},
          {"default:torch", "default:cobble 9", "turn down 90", "Torch at your feet"},
          {"default:stone", "default:cobble 9", "turn east", "turn down 90 first"},
      };
      for (const auto& row : rows) {
        Meadow meadow;
        Hand& anna = meadow.anna;
        // 1 makes the torch stand on the ground; the slabs and the stone take 0.
        set_node(meadow.at, {row.under, std::string_view(row.under) == "default:torch" ? 1 : 0});
        anna.go(meadow.at.above()).holds(row.in_hand).wait(1);
        anna.line(row.looks);
        anna.line("keys jump place");
        const std::string told = anna.line("wait 6");
        // An empty text is contained in any answer, so for the first row this comparison can't
        // fail and the height below decides.
        SAME(cat(row.under, " ", contains(told, row.told) ? row.told : told), cat(row.under, " ", row.told));
        // She begins about half a node above at, so being more than 3 above it takes several
        // blocks under her feet. It is expected exactly where no hindrance is.
        SAME(anna.player().pos().y > meadow.at.y + 3, *row.told == 0);
      }
    }};

const Test bridge{
    "a bridge behind one's back can be made of slabs, also after a pause", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos from = meadow.at.above(10);
      set_node(from.below(), {"default:stone"});
      anna.go(from).holds("stairs:slab_cobble 9").wait(0.5);
      // She looks west and nearly straight down, and the down key moves her backwards, so the
      // bridge grows toward the east, at +x. Sneaking keeps her from stepping off the edge.
      anna.line("turn west 81");
      // Twice, with the keys let go in between: the second time she has to take up the row where
      // it ended.
      for (int i = 0; i < 2; ++i) type_lines(anna, {"keys sneak down place", "wait 4", "keys"});
      SAME(node_name(from + Pos{4, -1, 0}), "stairs:slab_cobble");
      CHECK(anna.player().pos().y > from.y - 1.5);

      set_node(from.below(), {"stairs:slab_cobble"});
      // A slab fills the lower half of its node, so she stands half a node lower than on stone. A
      // whole block beside it would reach half a node above her soles.
      anna.go(Vec(from) - Vec{0, 1, 0}).holds("default:cobble 9").wait(0.5);
      anna.line("turn north 81");
      anna.line("keys sneak down place");
      CHECK(contains(anna.line("wait 9"), "Cobblestone, which would go into your own legs"));

      anna.line("keys");
      anna.line("turn down 90");
      // She is still at the edge of the slab, so a block under her would have to go beside it and
      // not under the middle of her feet.
      anna.line("keys jump place");
      CHECK(contains(anna.line("wait 6"), "the edge over which you stand"));
    }};

const Test tree_behind{
    "who builds a bridge towards a tree reads that it is in the way", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // Facing north and going backwards leads toward -z, so the needles are in her back, just
      // where the first step of the bridge would take her.
      const Pos from = meadow.at.above(10), tree = from - Pos{0, 0, 1};
      set_node(from.below(), {"default:stone"});
      set_node(tree, {"default:pine_needles"});
      anna.go(Vec(from) - Vec{0, 0.5, 0}).holds("default:wood 9").wait(0.5);
      type_lines(anna, {"turn north 81", "keys sneak down place"});
      const std::string told = anna.line("wait 9"), wanted = cat("stopped by Pine Needles at ", tree, " behind you");
      SAME(contains(told, wanted) ? wanted : told, wanted);
    }};

const Test each_is_warned{
    "who types what somebody else was warned of is warned, too", [] {
      Meadow meadow;
      Person person(meadow.game);
      person.line("join ben");
      for (const char* name : {"anna", "ben"}) {
        person.line(cat("as ", name));
        // Each stands on a stone of their own, 7 nodes above at and on opposite sides, so that one
        // fall has nothing to do with the other.
        const Pos stone = meadow.at + Pos{name == std::string("ben") ? 1 : -1, 7, 0};
        set_node(stone, {"default:stone"});
        person.hand().go(Vec(stone) + Vec{0, 0.5, 0}).holds("default:pick_steel").turn(0, 90);
        // Anna has been warned of the same fall in the round before. Ben's first dig has to be
        // held up nevertheless, since the warning belongs to the one who got it.
        const std::string told = person.line("dig");
        SAME(contains(told, "which wounds: type it again") ? "" : told, "");
      }
      // Ben was the last one taken up, so this is his second dig. The warning is used up, the
      // stone goes and he falls to the grass.
      person.line("dig");
      CHECK(person.hand().player().pos().y < meadow.at.y + 1);
    }};

const Test under_sand{
    "on whom sand has come down reads so, and how to get free", [] {
      Meadow meadow;
      Person person(meadow.game);
      const Pos at = meadow.at;
      meadow.cover(at + Pos{-1, 0, -1}, at + Pos{1, 2, 1}, "default:stone");
      // Hollows out a cell 2 nodes high in the stone. Its roof at y + 2 is then all that holds the
      // two blocks of sand above it.
      meadow.cover(at, at.above(), "air");
      meadow.cover(at.above(3), at.above(4), "default:silver_sand");
      person.line("as anna");
      person.hand().go(Vec(at) - Vec{0, 0.5, 0}).holds("default:pick_steel");
      // Digs the roof away and gives the sand 2 seconds to come down. It fills the cell, and the
      // line must tell of that although digging was all she asked for.
      const std::string told = person.line(cat("dig ", at.x, " ", at.y + 2, " ", at.z, "; wait 2"));
      SAME(contains(told, "Silver Sand has buried you: dig silver sand frees you") ? "" : told, "");
      CHECK(contains(person.line("aim ground"), "Silver Sand that has buried you"));
      person.hand().holds("default:cobble");
      // Both ways of building are tried, upward and backward. Either must end with the reason why
      // she can't move instead of going on without a word.
      for (const char* build :
          {"turn down 90; keys jump place; wait 3", "turn down 81; keys sneak down place; wait 3"}) {
        const std::string built = person.line(build);
        SAME(contains(built, "stopped by Silver Sand that has buried you: dig silver sand frees you") ? "" : built, "");
        person.line("keys");
      }
      person.hand().holds("default:pick_steel");
      // Two blocks of sand came down, one into her legs and one into her head, so the line is
      // needed twice.
      person.line("dig silver sand");
      person.line("dig silver sand");
      // Her eyes being in air is what counts here, as a head in sand is what harms her.
      SAME(node_name(node_at(person.hand().player().eye_pos())), "air");
    }};

const Test rim{
    "who comes up out of a hole stops at its rim, in a snowy forest and on a slope, too", [] {
      for (const bool is_on_slope : {false, true}) {
        Meadow meadow;
        Hand& anna = meadow.anna;
        const Pos hole = meadow.at;
        Meadow::cover(hole - Pos{2, 0, 2}, hole + Pos{2, 4, 2}, "default:dirt");
        // On the slope the hole is open toward -x for its whole height, so there is earth on three
        // sides of it and not on four.
        Meadow::cover(hole - Pos{is_on_slope ? 2 : 0, 0, 0}, hole.above(4), "air");
        // A roof of needles with snow on it, 5 nodes above the upper edge of the dirt. It must not
        // be taken for more of the shaft, or she would build on up to it.
        Meadow::cover(hole + Pos{-2, 9, -2}, hole + Pos{2, 9, 2}, "default:pine_needles");
        Meadow::cover(hole + Pos{-2, 10, -2}, hole + Pos{2, 10, 2}, "default:snow");
        anna.go(hole).holds("default:cobble 20").wait(0.5);
        anna.line("turn down 90");
        anna.line("keys jump place");
        // 20 seconds and 20 stones are more than the 5 nodes of the hole need, so she stops
        // because of the rim and not for want of either.
        const std::string told = anna.line("wait 20");
        if (!contains(told, "the rim of the hole")) SAME(values(is_on_slope, told), "");
      }
    }};

const Test shaft_over_cave{
    "who comes up a shaft out of a wide cave stops at its rim", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      constexpr int wide = 10;
      const Pos low = meadow.at;
      // A slab of stone 23 nodes wide, with a cave 21 wide and 3 high cut into it and a shaft of
      // one node from there to the top. In the cave no wall is near her, and the shaft begins 3
      // nodes up.
      Meadow::cover(low - Pos{wide + 1, 1, wide + 1}, low + Pos{wide + 1, 8, wide + 1}, "default:stone");
      Meadow::cover(low - Pos{wide, 0, wide}, low + Pos{wide, 2, wide}, "air");
      Meadow::cover(low, low.above(8), "air");
      anna.go(low).holds("default:cobble 40").wait(0.5);
      type_lines(anna, {"turn down 90", "keys jump place"});
      const std::string told = anna.line("wait 30");
      SAME(contains(told, "the rim of the hole") ? "" : told, "");
    }};

const Test through_low_roof{
    "who builds up from the floor of a low cave comes out of the hole in its roof, into the cave above", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos low = meadow.at, high = low.above(3);
      // Two caves of 2 nodes each lie one above the other, with a layer of one node between them;
      // the hole through it is the whole shaft.
      Meadow::cover(low - Pos{11, 1, 11}, low + Pos{11, 12, 11}, "default:stone");
      for (const Pos cave : {low, high}) Meadow::cover(cave - Pos{10, 0, 10}, cave + Pos{10, 1, 10}, "air");
      Meadow::cover(low, high, "air");
      anna.go(low).holds("default:cobble 20").wait(0.5);
      type_lines(anna, {"turn down 90", "keys jump place"});
      const std::string told = anna.line("wait 20");
      // Both are needed: the rim has to be told of, and she has to be up at the floor of the
      // second cave by then, not still in the first.
      SAME(contains(told, "the rim of the hole") && anna.player().pos().y > high.y - 1 ? "" : told, "");
    }};

const Test floor_of_room{
    "who comes up through the floor of a room stops there, and one whose shaft leads on past a cave doesn't", [] {
      for (const bool leads_on : {false, true}) {
        Meadow meadow;
        Hand& anna = meadow.anna;
        const Pos hole = meadow.at, floor = hole.above(4);
        Meadow::cover(hole - Pos{4, 0, 4}, hole + Pos{4, 16, 4}, "default:stone");
        // A room 7 by 7 and 5 high, whose floor is level with the upper end of the hole.
        Meadow::cover(floor - Pos{3, 0, 3}, floor + Pos{3, 4, 3}, "air");
        // The shaft either ends in the room or goes on through its roof, up to the top of the
        // stone 12 nodes higher.
        Meadow::cover(hole, leads_on ? hole.above(16) : floor, "air");
        anna.go(hole).holds("default:cobble 20").wait(0.5);
        anna.line("turn down 90");
        anna.line("keys jump place");
        const std::string told = anna.line("wait 20");
        // The rim is told of in both cases, so the height tells them apart: at the floor of the
        // room, or well above it at the end of the longer shaft.
        SAME(values(leads_on, contains(told, "the rim of the hole") ? "" : told, anna.player().pos().y > floor.y + 2),
            values(leads_on, "", leads_on));
      }
    }};

const Test round_corner{
    "who bridges round a corner from beside the middle of the row reads where to stand, and goes on from there", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos from = meadow.at.above(10);
      set_node(from.below(), {"default:stone"});
      anna.go(from).holds("default:cobble 20").wait(0.5);
      // The first row goes toward -z. Stopping after 3.3 seconds leaves her beside the middle of
      // the last block; then she turns to build toward -x.
      type_lines(anna, {"turn north 81", "keys sneak down place", "wait 3.3", "keys", "turn east 81"});
      anna.line("keys sneak down place");
      const std::string told = anna.line("wait 9");
      // Cuts the command out of the answer, from "walk " up to before " leads there", so that what
      // the answer advises is typed word for word.
      const std::size_t way = told.find("walk "), end = told.find(" leads there");
      // Without the advice there is nothing to type, so the answer is shown as the failure and the
      // test ends.
      if (end == std::string::npos) return SAME(told, "");
      for (const std::string& line : {std::string("keys"), told.substr(way, end - way), std::string("turn east 81"),
               std::string("keys sneak down place"), std::string("wait 4")})
        anna.line(line);
      // More than 2 nodes to the west and still as high as the bridge: the new row has grown, and
      // she hasn't fallen off it.
      CHECK(anna.player().pos().x < from.x - 2 && anna.player().pos().y > from.y - 1);
    }};

const Test open_ground{
    "a pillar grows on beside a table or a cliff, which are no rim of a hole", [] {
      // 1 is the table and 4 the cliff, both starting right beside her on one side, with open
      // ground on the others.
      for (const int high : {1, 4}) {
        Meadow meadow;
        Hand& anna = meadow.anna;
        Meadow::cover(meadow.at + Pos{1, 0, -3}, meadow.at + Pos{5, high - 1, 3}, "default:cobble");
        anna.go(meadow.at).holds("default:cobble 20").wait(0.5);
        anna.line("turn down 90");
        anna.line("keys jump place");
        // The plain answer of a wait, compared as a whole: nothing stopped her and nothing was
        // remarked on.
        SAME(anna.line("wait 6"), "waited 6 s");
        // The upper face of the cobblestone is at high - 0.5 above at, so the pillar has gone on
        // for more than a node past the edge.
        CHECK(anna.player().pos().y > meadow.at.y + high + 1);
      }
    }};

const Test two_beds{
    "who holds a block and says bed means the one beside them, not the one over there", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos near = meadow.at - Pos{1, 0, 0}, far = meadow.at + Pos{-3, 0, 2};
      for (const Pos bed : {near, far}) {
        set_node(bed, {"beds:bed_bottom", 0});
        // A bed is two nodes, and set_node() puts just one, so the upper half is set by hand, one
        // node toward +z.
        set_node(bed + Pos{0, 0, 1}, {"beds:bed_top", 0});
      }
      anna.go(meadow.at).holds("default:glass").wait(0.5);
      const std::string told = anna.line("aim bed"), wanted = cat("aims at Simple Bed at ", near);
      // Compares the beginning alone, as more may follow the place; the place itself has to be the
      // near bed's.
      SAME(told.substr(0, wanted.size()), wanted);
    }};

const Test names{
    "both halves of a door are called alike, and a pane is simply a pane", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      anna.go(at + Pos{0, 0, -2}).holds("doors:door_wood").aim(at.below(), {0, 1, 0}).place();
      // The upper half is a node of its own, apart from the one she placed, yet has to give the
      // name of the whole door.
      SAME(called_at(at.above()), "Wooden Door");
      SAME(anna.line("give panes:pane_flat"), "got Glass Pane (panes:pane_flat)");
    }};

const Test other_words{
    "a trunk is wood to whoever asks for some, and the recipes open by their first word", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      set_node(meadow.at, {"default:pine_tree"});
      // The planks are nearer, about 1.4 nodes from her against 2 to the trunk, so taking the
      // nearest thing called wood would give the wrong one.
      set_node(meadow.at + Pos{1, 0, -1}, {"default:pine_wood"});  // of somebody's house
      anna.go(meadow.at + Pos{0, 0, -2});
      CHECK(contains(anna.line("aim wood"), "aims at Pine Tree"));
      anna.line("press recipe");
      CHECK(contains(anna.line("form"), "[Recipes]"));
      anna.line("give stairs:stair_cobble");
      anna.line("give default:cobble");
      // "Cobblestone Stair" has this word in it as well, and the stair was given first. That is
      // why the next line also asks that no stair is named.
      CHECK(contains(anna.line("slot cobble"), " Cobblestone"));
      CHECK(!contains(anna.line("slot cobble"), "Stair"));
      anna.line("give fire:flint_and_steel");
      anna.line("give default:steel_ingot");
      // The flint and steel was given before the ingot and has the same word in its name.
      CHECK(contains(anna.line("slot steel"), " Steel Ingot"));
    }};

const Test undug{
    "who can't dig a bed or a chest now reads what hinders them", [] {
      Meadow meadow;
      const Pos at = meadow.at, chest = at + Pos{3, 0, 0};
      Hand& anna = meadow.anna;
      Person bob(meadow.game);
      bob.hand().join("bob");
      anna.go(Vec(at) - Vec{0, 0.5, 2}).turn(0, 0).holds("default:chest_locked").aim(chest.below(), {0, 1, 0}).place();
      // What lies in the chest is the reason the last line of the test waits for.
      inventory(chest).add("main", "default:dirt 3");
      anna.holds("beds:bed").aim(at.below(), {0, 1, 0}).place();
      set_time_of_day(0);
      anna.aim(at).place();
      // With this right bob may touch what is anna's, so the chest's owner no longer stands in the
      // way and its contents become the reason he reads.
      anna.say("/grant bob protection_bypass");
      bob.hand().go(Vec(at) + Vec{2, -0.5, -2});
      CHECK(contains(bob.line("dig bed"), "can't be dug while anna is in it"));
      CHECK(contains(bob.line("dig locked chest"), "can't be dug; take out what it holds first"));
    }};

const Test friend_beside_tnt{
    "a friend who lies in bed, or sits in a boat, gets up and runs from TNT that burns beside them", [] {
      for (const bool sails : {false, true}) {
        Meadow meadow;
        const Pos at = meadow.at;
        Person bob(meadow.game);
        bob.hand().join("bob");
        bob.hand().go(Vec(at) - Vec{0, 0.5, 2});
        // The boat needs water to float on, the bed a night to lie down in; each round gets just
        // the one it needs.
        if (sails) Meadow::cover(at.below() - Pos{2, 0, 0}, at.below() + Pos{2, 0, 4}, "default:water_source");
        else set_time_of_day(0);
        bob.line(cat("give ", sails ? "boats:boat" : "beds:bed"));
        bob.hand().aim(at.below(), {0, 1, 0}).place();
        const std::string told = bob.line(sails ? "aim boat; place" : "aim bed; place");
        // One of two answers will do, depending on the round: the ride in the boat or the form
        // with the button that leaves the bed.
        SAME(contains(told, "you ride") || contains(told, "Leave Bed") ? "" : told, "");
        Person anna(meadow.game);
        const Pos tnt = at + Pos{3, 0, 0};
        set_node(tnt, {"tnt:tnt"});
        type_lines(anna, {"as anna", "give default:torch", "slot torch"});
        // Anna lights the TNT, 3 nodes from bob, from its far side and is then moved off, so that
        // it is bob alone who is in danger.
        anna.hand().go(Vec(tnt) + Vec{2, -0.5, 0}).aim(tnt).hit();
        anna.hand().go(Vec(at) + Vec{0, -0.5, -8});
        // The 8 seconds go by in lines that anna types. Bob types nothing, so getting up and
        // running has to happen without him.
        for (int i = 0; i < 4; ++i) anna.line("wait 2");
        SAME(find_player("bob").health(), 20);
      }
    }};

const Test picked_up{
    "who digs and walks to what falls down goes on when it has come to them by itself", [] {
      Meadow meadow;
      // Three stones one above the other, one for each round of the line below.
      for (const int y : {0, 1, 2}) set_node(meadow.at + Pos{0, y, 2}, {"default:stone"});
      Person anna(meadow.game);
      type_lines(anna, {"as anna", "give default:pick_stone"});
      // The 3 repeats both halves of the line. If the stone has come to her already, the walk has
      // no goal left, and this must not end the rounds; the answer adds them up.
      SAME(anna.line("3 dig stone; walk cobblestone"), "3 times; you get 3 Cobblestone");
    }};

const Test bottles{
    "who places or digs two things in one line reads their whole name, also when it says in what they are", [] {
      Meadow meadow;
      Person anna(meadow.game);
      // The quotes keep the count with the name, so that she gets two bottles by one line.
      type_lines(anna, {"as anna", "give \"fireflies:firefly_bottle 2\""});
      const auto twice = [&](const char* verb) {
        const Pos at = meadow.at, beside = at + Pos{1, 0, 0};
        // Both places stand in one line, parted by a semicolon, so that the two answers are drawn
        // together into one with the count 2.
        return anna.line(
            cat(verb, " ", at.x, " ", at.y, " ", at.z, "; ", verb, " ", beside.x, " ", beside.y, " ", beside.z));
      };
      SAME(twice("place"), "placed 2 Firefly in a Bottle");
      // More may follow after the name here, so just the beginning is compared; the name has to be
      // whole, including "in a Bottle".
      CHECK(twice("dig").starts_with("dug 2 Firefly in a Bottle"));
    }};

}  // namespace
}  // namespace brenmoor
