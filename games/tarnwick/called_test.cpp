/*
 * Checks which names the typed interface shows for nodes, items, objects and lists, and which
 * stack a typed name picks out of several. One test asks called() directly, while the others type
 * lines through the hand of a fresh Meadow and search the text that comes back. The world or the
 * metadata of a stack has to be prepared before the line is typed, since the answer describes what
 * is there at that moment.
 */
#include "engine/terminal/called.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_mobspawners/kyr_mobspawners.h"
#include "testing/meadow.h"
#include "tt/tt.h"

namespace tarnwick {
namespace {

const Test forms{
    "what nobody carries is called as the item that it is a form of", [] {
      kyr_core::Meadow meadow;
      struct Row {
        Name node;
        const char* called;
      };
      for (const Row& row : {Row{"kyr_walls:cobble_5", "Cobblestone Wall"}, Row{"kyr_chests:chest_left", "Chest"},
               Row{"kyr_beds:bed_red_top", "Red Bed"}, Row{"kyr_ocean:kelp_sand", "Kelp"},
               Row{"corvels_lightstone:lightstone_on", "Redstone Lamp (on)"},
               Row{"corvels_solarpanel:solar_panel_inverted_on", "Inverted Daylight Sensor (on)"},
               Row{"kyr_mushrooms:red_mushroom_block_cap_000001", "Huge Red Mushroom Block"}})
        SAME(called(row.node), row.called);
      meadow.anna.holds("kyr_potions:poison_splash").turn(0, -60).use();
      meadow.wait(0.2, 0.1);
      // The potion is looked for soon after the throw, while it is still an object with a flying
      // name of its own and not an item.
      CHECK(contains(meadow.anna.line("objects 9"), "Splash Potion of Poison (kyr_potions:poison_splash_flying)"));
    }};

const Test shown{
    "behind the name of a banner or a spawner stands which one it is", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      anna.go(Vec(meadow.at) + Vec{-2, 0, 0}).holds("kyr_banners:banner_item_red").aim(meadow.at.below()).place();
      CHECK(contains(anna.line("aim banner"), " \"Red Banner\" at "));
      set_node(meadow.at, {"kyr_mobspawners:spawner"});
      // The node has to stand there before it is given its mob.
      kyr_mobspawners::setup_spawner(meadow.at, {.mob = "mobs_yrm:cave_spider"});
      CHECK(contains(anna.line("aim spawner"), "Mob Spawner \"Cave Spider\" at "));
    }};

const Test named{
    "a tool is found by the name that it was given, also when it is enchanted and worn", [] {
      kyr_core::Meadow meadow;
      ItemStack sword("kyr_tools:sword_iron", 1, 9000);
      sword.meta().set("name", "Biter");
      meadow.anna.holds(kyr_enchanting::enchant(sword, "sharpness", 1));
      CHECK(contains(meadow.anna.line("slot biter"), "Biter (enchanted"));
      // Once named, the sword no longer answers to its kind, so "iron" finds nothing to drop and
      // the line is refused.
      CHECK(refuses([&] { meadow.anna.line("drop iron"); }));
      meadow.anna.line("drop biter");
      meadow.wait(1, 0.1);
      CHECK(!contains(meadow.anna.line("aim biter"), "Iron Sword"));
      meadow.anna.line("give kyr_chests:white_shulker_box");  // no egg is meant
      CHECK(contains(meadow.anna.line("slot shulker"), "White Shulker Box"));
    }};

const Test named_banner{
    "of two banners the plain one is meant by its kind, and not the one that has a name of its own", [] {
      kyr_core::Meadow meadow;
      ItemStack ominous("kyr_banners:banner_item_white");
      ominous.meta().set("name", "Ominous Banner");
      // The name was written straight into the metadata, so the description is rebuilt before the
      // stack is handed over.
      tt::reload_itemstack_description(ominous);
      meadow.anna.holds(ominous);
      meadow.anna.line("give kyr_banners:banner_item_white");
      CHECK(contains(meadow.anna.line("slot white banner"), "White Banner"));
      CHECK(contains(meadow.anna.line("slot ominous banner"), "Ominous Banner"));
    }};

const Test lists{
    "the list of a container is called as that, also while it is open", [] {
      kyr_core::Meadow meadow;
      for (const auto& [node, list] :
          {std::pair{"kyr_chests:trapped_chest_small", "chest"}, {"kyr_barrels:barrel_closed", "barrel"}}) {
        // No line closes the chest's form before the barrel takes its place, so the second round
        // starts from there.
        set_node(meadow.at, {node});
        meadow.anna.aim(meadow.at).place();
        meadow.wait(0.5, 0.1);
        CHECK(contains(meadow.anna.line("form"), cat("list ", list, " slots 1 to 27")));
      }
    }};

}  // namespace
}  // namespace tarnwick
