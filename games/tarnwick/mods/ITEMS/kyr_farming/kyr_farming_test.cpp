/*
 * Plays the farming module in a running game and checks what a player would see: nodes, items,
 * health and the picture on the screen. Most tests take a fresh Meadow, set nodes or let its
 * player anna act, and let game time pass. Growth depends on chance, so the tests that wait for it
 * loop up to a generous limit and stop as soon as it has happened. The test of sleeping crops
 * builds its own games, since it needs other settings.
 */
#include "testing/meadow.h"
#include "kyr_farming/kyr_farming.h"

namespace tarnwick::kyr_farming {
namespace {

using kyr_core::Meadow;

const Test fields{
    "a hoe makes farmland, water wets it, seeds grow on it into a harvest; without water it is lost", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // The water lies level with the farmland and three nodes to the side, so it leaves the
      // ground and the crop free.
      const Pos ground = meadow.at.below(), at = meadow.at, water = ground + Pos{3, 0, 0};
      set_node(water, {"kyr_core:water_source"});
      anna.go(Vec(at) + Vec{0, 0, -2}).holds("kyr_farming:hoe_iron").aim(ground, {0, 1, 0}).place();
      SAME(node_name(ground).text(), "kyr_farming:soil");
      CHECK(anna.player().wielded().wear > 0);
      anna.holds("kyr_farming:wheat_seeds 2").place();
      // Node, byte and seeds left: the byte 3 is the place_byte of crops, and one seed of two is
      // used up.
      SAME(cat(node_name(at), " ", int{get_node(at).byte}, " ", anna.player().wielded().count),
          "kyr_farming:wheat_1 3 1");
      // Ends at the harvest, or after 300 rounds of 60 seconds if it never comes.
      for (int minutes = 0; minutes < 300 && node_name(at) != "kyr_farming:wheat"; ++minutes) meadow.wait(60, 1);
      SAME(node_name(at).text(), "kyr_farming:wheat");
      SAME(node_name(ground).text(), "kyr_farming:soil_wet");
      anna.aim(at).dig_now();
      // The harvest may lie on the ground or be picked up already, so both places are counted
      // together.
      CHECK(meadow.lying("kyr_farming:wheat_item") +
                anna.player().inventory().contains("main", "kyr_farming:wheat_item") ==
            1);
      // Takes away the water within 8 nodes, so that the farmland can dry out and turn back into
      // dirt.
      set_nodes(find_nodes(at - Pos{8, 2, 8}, at + Pos{8, 2, 8}, {"group:water"}), {"air"});
      for (int i = 0; i < 900 && node_name(ground) != "kyr_core:dirt"; ++i)
        meadow.wait(2, 1);  // before grass grows over it
      SAME(node_name(ground).text(), "kyr_core:dirt");
    }};

const Test feeding{
    "bone meal skips stages up to the harvest and no further", [] {
      Meadow meadow;
      const Pos at = meadow.at;
      struct Row {
        Name stage;
        int stages;
        const char* now;
      };
      // Carrot 1 + 3 gives 4, and 6 + 5 stops at the ripe one. The ripe carrot and the potato,
      // which belongs to another identifier, stay as they are and report 0.
      for (const Row& row : {Row{"kyr_farming:carrot_1", 3, "kyr_farming:carrot_4 3 1"},
               Row{"kyr_farming:carrot_6", 5, "kyr_farming:carrot 3 1"},
               Row{"kyr_farming:carrot", 2, "kyr_farming:carrot 3 0"},
               Row{"kyr_farming:potato_1", 2, "kyr_farming:potato_1 3 0"}}) {
        set_node(at, {row.stage, 3});
        const bool grew = grow_plant("plant_carrot", at, get_node(at), row.stages, true);
        SAME(cat(node_name(at), " ", int{get_node(at).byte}, " ", int{grew}), row.now);
      }
    }};

const Test asleep{
    "crops catch up on what they missed while nobody was near, unless the settings stop all growth", [] {
      struct Row {
        const char *growth, *now;
      };
      // A factor of 5 makes the interval a fifth. With 0 neither the periodic growth nor the
      // catching up does anything.
      for (const Row& row : {Row{"5", "kyr_farming:wheat"}, Row{"0", "kyr_farming:wheat_1"}}) {
        Game game(GameOptions{
            .game = "tarnwick",
            .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}, {"wex_plant_growth", row.growth}},
            .pass_errors_on = true,
        });
        Hand anna(game, "anna");
        const Pos at = node_at(anna.player().pos()) + Pos{2, 0, 0};
        set_node(at.below(), {"kyr_farming:soil_wet"});
        set_node(at, {"kyr_farming:wheat_1", 3});
        anna.wait(1);
        // With a block range of 1, a hundred nodes away is far enough for the crop to fall asleep.
        // Coming back sets off the catching up.
        anna.go(Vec(at) + Vec{100, 0, 0}).wait(3000, 60);
        anna.go(Vec(at) + Vec{2, 0, 0}).wait(1);
        SAME(node_name(at).text(), row.now);
      }
    }};

const Test masks{
    "whoever wears a carved pumpkin looks through its eyes, also after coming back, until death", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const auto looks_through = [&] { return contains(anna.line("hud"), "kyr_farming_pumpkin_hud.png"); };
      CHECK(!looks_through());
      // Using it while aiming at nothing puts it on, where aiming at a node would place it.
      anna.holds("kyr_farming:pumpkin_face").aim_at_nothing().place();
      CHECK(anna.player().wielded().empty() && looks_through());
      anna.leave();
      // Leaving forgets the view, so this shows that joining finds the pumpkin in the armor again.
      anna.join("anna");
      meadow.wait(1);
      CHECK(looks_through());
      anna.player().set_health(0);
      meadow.wait(1);
      CHECK(!looks_through());
    }};

const Test gourds{
    "a stem bends to the melon that it grows, and straightens when it is taken", [] {
      Meadow meadow;
      const Pos at = meadow.at;
      for (int x = -1; x <= 1; ++x)
        for (int z = -1; z <= 1; ++z) set_node(at + Pos{x, -1, z}, {"kyr_farming:soil_wet"});
      set_node(at + Pos{3, -1, 0}, {"kyr_core:water_source"});
      set_node(at, {"kyr_farming:melontige_unconnect"});
      std::vector<Pos> melons;
      // Stops at the first melon, so the count of 1 below holds unless two come within one round.
      for (int minutes = 0; minutes < 60 && melons.empty(); ++minutes) {
        meadow.wait(60, 1);
        melons = find_nodes(at - Pos{1, 0, 1}, at + Pos{1, 0, 1}, {"kyr_farming:melon"});
      }
      SAME(melons.size(), 1u);
      CHECK(node_name(at).starts_with("kyr_farming:melontige_linked"));
      SAME(node_name(melons[0].below()).text(), "kyr_core:dirt");
      const Vec to_stem = at - melons[0];
      // With the melon at x + 1, to_stem is -1 and anna stands at x - 2, looking over the stem.
      meadow.anna.go(Vec(at) + to_stem * 2 - Vec{0, 0.5, 0});  // the stem stands before the melon
      meadow.anna.line("aim melon");
      meadow.anna.line("dig");
      SAME(node_name(melons[0]), "air");
      SAME(node_name(at).text(), "kyr_farming:melontige_unconnect");
    }};

const Test berries{
    "ripe bushes are picked, and prick whoever moves in them", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      set_node(at, {"kyr_farming:sweet_berry_bush_3"});
      anna.go(Vec(at) + Vec{0, 0, -4}).holds("kyr_core:stick").aim(at).place();
      SAME(node_name(at).text(), "kyr_farming:sweet_berry_bush_1");
      CHECK(meadow.lying("kyr_farming:sweet_berry") >= 2);
      anna.go(at);
      meadow.wait(2, 0.1);
      // Measured after two seconds, so that a prick from stepping in doesn't count against
      // standing still.
      const double health = anna.player().health();
      meadow.wait(3, 0.1);
      SAME(anna.player().health(), health);
      // A row of bushes keeps her inside them for as long as she walks.
      for (int z = 1; z < 8; ++z) set_node(at + Pos{0, 0, z}, {"kyr_farming:sweet_berry_bush_1"});
      anna.turn(0, 0).keys({Key::up});
      meadow.wait(3, 0.1);
      CHECK(anna.player().health() < health);
    }};

}  // namespace
}  // namespace tarnwick::kyr_farming
