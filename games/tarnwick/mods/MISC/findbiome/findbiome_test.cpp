/*
 * Sends players off with /findbiome in freshly started games and judges the command by where they
 * end up, not only by its answer. Each test starts a game, lets anna join, gives her the debug and
 * teleport privileges and then reads her position. The first test replaces the registered biomes
 * with two of its own, so that the arrival can be checked against known borders. The others search
 * v7 worlds with fixed seeds and look at the nodes around her feet.
 */
#include "engine/mapgen/biomes.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_init/kyr_vars.h"

namespace tarnwick::findbiome {
namespace {

const Test travel{
    "who looks for a biome is taken there", [] {
      Game game("tarnwick", [] {
        clear_biomes();  // only these two
        register_biome({.name = "plain", .heat = 90, .humidity = 90});
        // The area keeps the island within 700 to 900 in x and z, and the arrival check below uses
        // the same numbers. The height isn't compared.
        register_biome({
            .name = "island",
            .heat = 50,
            .humidity = 50,
            .area = Biome::Area{{700, -100, 700}, {900, 100, 900}},
        });
      });
      Hand anna(game, "anna");
      set_privileges("anna", {"debug", "teleport"});
      const Vec home = anna.player().pos();
      // An unknown name must not move her, which is why her position was kept beforehand.
      SAME(plain_text(anna.say("/findbiome nowhere")), "Biome does not exist!");
      CHECK(anna.player().pos() == home);
      CHECK(plain_text(anna.say("/findbiome island")).starts_with("Biome found at ("));
      const Vec there = anna.player().pos();
      CHECK(there.x >= 700 && there.x <= 900 && there.z >= 700 && there.z <= 900);
      anna.told();
      anna.say("/listbiomes");
      // "plain" was registered first but must be listed second, so the order of registration isn't
      // what counts.
      CHECK(contains(join(anna.told(), ","), "island,plain"));
    }};

const Test standing{
    "who looks for a land comes to stand in it, from the ground and from a hill", [] {
      struct Row {
        const char* biome;
        Vec from;
      };
      // Every row gets a game of its own, so no search starts from land or a position left by the
      // row before. EndIsland is tried from two starting points.
      for (const Row& row : {Row{"MesaPlateauF", {400, 10, 2500}}, {"BirchForest", {0, 10, 0}}, {"Plains", {0, 40, 0}},
               {"EndMidlands", {0, 10, 0}}, {"EndIsland", {400, 10, 2500}}, {"EndIsland", {500, 10, 500}}}) {
        Game game({.game = "tarnwick", .seed = 5, .settings = {{"mg_name", "v7"}, {"active_block_range", "1"}}});
        Hand anna(game, "anna");
        set_privileges("anna", {"debug", "teleport"});
        anna.go(row.from);
        CHECK(plain_text(anna.say(cat("/findbiome ", row.biome))).starts_with("Biome found at ("));
        const Biome* here = biome_here(node_at(anna.player().pos()));
        // Where no biome is found an empty name is compared, so the check fails with a message
        // instead of following a null pointer.
        SAME(here ? here->name : Name(), row.biome);
        CHECK(can_stand(anna.player().pos()));
      }
    }};

const Test seas{
    "who looks for a sea or a beach comes out at the water, under the open sky", [] {
      Game game({.game = "tarnwick", .seed = 90317, .settings = {{"mg_name", "v7"}, {"active_block_range", "1"}}});
      Hand anna(game, "anna");
      set_privileges("anna", {"debug", "teleport"});
      for (const char* biome : {"Forest_ocean", "Forest_beach", "Savanna_beach", "Plains_deep_ocean"}) {
        // All four searches share one game, so she goes back to the same start before each.
        anna.go({-356, 10, 569});
        CHECK(plain_text(anna.say(cat("/findbiome ", biome))).starts_with("Biome found at ("));
        const Pos feet = node_at(anna.player().pos());
        // The biome's name is on both sides only so that a failure tells which one it was. Her
        // feet must be in water, and the node above must have light 15 at time 0.5; unknown light
        // counts as 0 and fails.
        SAME(cat(biome, " ", def_at(feet).groups["water"] > 0, " ", light_at(feet.above(), 0.5).value_or(0)),
            cat(biome, " true 15"));
      }
    }};

const Test floors{
    "who looks for a biome of the Nether comes to stand on its floor", [] {
      Game game({.game = "tarnwick", .seed = 1, .settings = {{"mg_name", "v7"}, {"active_block_range", "1"}}});
      Hand anna(game, "anna");
      set_privileges("anna", {"debug", "teleport"});
      anna.say("/findbiome CrimsonForest");
      // Gives a fall or a burn time to show in her health before it is checked.
      anna.wait(5);
      const Vec pos = anna.player().pos();
      CHECK(anna.player().health() > 0 && pos.y < kyr_vars::vars().mg_nether_max);
      // A tenth below her feet is already the node that carries her.
      CHECK(def_at(node_at(pos - Vec{0, 0.1, 0})).walkable);
      const Pos here = node_at(pos);  // in a wide cave, not in a hollow of the rock above
      // The box is 13 by 7 by 13, or 1183 nodes with both corners counted, and more than 500 of
      // them must be air.
      CHECK(count_nodes(here - Pos{6, 0, 6}, here + Pos{6, 6, 6}, {"air"}) > 500);
    }};

}  // namespace
}  // namespace tarnwick::findbiome
