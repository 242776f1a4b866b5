// names.cpp: what pistons leave alone. Some modules add their own.
#include "corvels_mvps/parts.h"

namespace tarnwick::corvel {
namespace {

// The names of a module, a "*" in them standing for each of the words behind.
struct Names {
  // `names` and `each` are lists parted by single spaces. `each` matters just for names with a "*"
  // and can be left out otherwise.
  const char *module, *names, *each = "";
};

// Nodes that stop a push. mvps_get_stack gives up if the push begins at one, and sticky nodes
// leave them behind. A module may have several rows, and its nodes needn't exist, as the names are
// merely stored.
constexpr Names stoppers[] = {
    {"kyr_core", "barrier realm_barrier void bedrock obsidian crying_obsidian"},
    {"kyr_chests", "ender_chest ender_chest_small chest chest_small chest_left chest_right"},
    {"kyr_chests", "trapped_chest trapped_chest_small trapped_chest_left trapped_chest_right"},
    {"kyr_chests", "trapped_chest_on_small trapped_chest_on_left trapped_chest_on_right"},
    {"kyr_mobspawners", "spawner"},
    {"corvels_commandblock", "commandblock_off commandblock_on"},
    {"kyr_portals", "portal portal_end end_portal_frame end_portal_frame_eye"},
    {"kyr_enchanting", "table"},
    {"kyr_jukebox", "jukebox"},
    {"corvels_solarpanel", "solar_panel_on solar_panel_off solar_panel_inverted_on solar_panel_inverted_off"},
    {"kyr_banners", "hanging_banner standing_banner"},
    {"kyr_beehives", "bee_nest beehive"},
    {"kyr_compass", "lodestone"},
    {"kyr_furnaces", "furnace furnace_active"},
    {"kyr_blast_furnace", "blast_furnace blast_furnace_active"},
    {"kyr_smoker", "smoker smoker_active"},
    {"kyr_hoppers", "hopper hopper_side"},
    {"kyr_droppers", "dropper dropper_up dropper_down"},
    {"kyr_dispensers", "dispenser dispenser_up dispenser_down"},
    {"kyr_anvils", "anvil anvil_damage_1 anvil_damage_2"},
    {"kyr_barrels", "barrel_open barrel_closed"},
    {"kyr_campfires", "campfire campfire_lit soul_campfire soul_campfire_lit"},
    {"kyr_lectern", "lectern"},
    {"kyr_grindstone", "grindstone"},
};

// These are entities, not nodes; push_object leaves them where they are. They live in a set of
// their own, so "kyr_chests:chest" can stand here for the entity and among the stoppers for the
// node.
constexpr Names unmovable[] = {
    {"kyr_enchanting", "book"},
    {"kyr_chests", "chest"},
    {"kyr_banners", "hanging_banner standing_banner"},
    {"kyr_signs", "text"},
    {"kyr_mobspawners", "doll"},
    {"kyr_armor_stand", "armor_entity"},
    {"kyr_itemframes", "item map"},
    {"kyr_paintings", "painting"},
    {"kyr_end", "crystal"},
};

// Nodes that a sticky piston doesn't pull on their own; a plain push can still move or break them.
// The colours are written out for each row because modules spell them differently: "light_blue"
// for terracotta and beds, but "lightblue" for shulker boxes. A new row must use the words of its
// own module, since a misspelt name is stored without complaint and matches no node.
constexpr Names unsticky[] = {
    {"kyr_colorblocks", "glazed_terracotta_*",
        "red orange yellow green lime purple magenta blue cyan white grey silver black brown light_blue pink"},
    {"kyr_bamboo", "bamboo bamboo_endcap bamboo_1 bamboo_2 bamboo_3 bamboo_door scaffolding"},
    {"kyr_beds", "bed_*_top bed_*_bottom",
        "black blue brown cyan green grey light_blue lime magenta orange pink purple red silver white yellow"},
    {"kyr_core", "cactus reeds vine cobweb deadbush ladder lava_source lava_flowing water_source water_flowing snow"},
    {"kyr_core", "leaves acacialeaves birchleaves darkleaves spruceleaves jungleleaves"},
    {"kyr_core", "snow_*", "2 3 4 5 6 7 8"},
    {"kyrx_core", "river_water_source river_water_flowing"},
    {"kyr_cake", "cake"},
    {"kyr_cake", "cake_*", "1 2 3 4 5 6"},
    {"kyr_cocoas", "cocoa_1 cocoa_2 cocoa_3"},
    {"kyr_farming", "pumpkin_face pumpkin_face_light pumpkin melon wheat"},
    {"kyr_farming", "wheat_*", "2 3 4 5 6 7"},
    {"kyr_end", "chorus_plant chorus_flower dragon_egg"},
    {"kyr_fire", "fire eternal_fire"},
    {"kyr_doors", "*_door_t_1 *_door_b_1 *_door_t_2 *_door_b_2", "wooden iron acacia birch dark_oak spruce jungle"},
    {"kyr_flowerpots", "flower_pot"},
    {"kyr_flowerpots", "flower_pot_*",
        "allium azure_bluet blue_orchid dandelion fern oxeye_daisy poppy tulip_orange tulip_pink tulip_red "
        "tulip_white"},
    {"kyr_flowers", "allium azure_bluet blue_orchid dandelion fern oxeye_daisy poppy tallgrass waterlily"},
    {"kyr_flowers", "* *_top", "double_fern lilac peony rose_bush sunflower double_grass"},
    {"kyr_flowers", "tulip_*", "orange pink red white"},
    {"kyr_heads", "stalker skeleton morvik wither_skeleton zombie"},
    {"kyr_itemframes", "item_frame"},
    {"kyr_mushroom", "mushroom_brown mushroom_red"},
    {"kyr_nether", "nether_wart_0 nether_wart_1 nether_wart_2 nether_wart"},
    {"kyr_amethyst", "amethyst_cluster budding_amethyst_block"},
    {"kyr_ocean", "sea_pickle_*_dead_brain_coral_block", "1 2 3 4"},
    {"kyr_chests", "*_shulker_box_small",
        "black blue brown cyan dark_green dark_grey lightblue green orange magenta pink violet red grey white yellow"},
    {"kyr_torches", "torch torch_wall"},
    {"kyr_campfires", "campfire campfire_lit soul_campfire soul_campfire_lit"},
    {"corvels_walllever", "wall_lever_off wall_lever_on"},
    {"corvels_pressureplates", "pressure_plate_*_on pressure_plate_*_off",
        "wood stone acaciawood birchwood darkwood sprucewood junglewood"},
    {"kyr_comparators", "comparator_on_sub comparator_off_sub comparator_on_comp comparator_off_comp"},
    {"corvels_delayer", "delayer_off_* delayer_on_*", "1 2 3 4"},
    {"corvels_torch", "corvel_torch_on corvel_torch_off corvel_torch_on_wall corvel_torch_off_wall"},
};

// Calls `f` with each full name of a row. The two bed patterns with their 16 colours make 32
// names, from kyr_beds:bed_black_top to kyr_beds:bed_yellow_bottom.
template <class F> void each_name(const Names& row, F f) {
  for (const std::string& name : split(row.names, " ")) {
    // Decided for each name by itself, so one row may mix fixed names and patterns. A fixed name
    // is passed on once and `each` is ignored for it.
    if (!contains(name, "*")) f(Name(cat(row.module, ":", name)));
    else
      for (const std::string& word : split(row.each, " ")) f(Name(cat(row.module, ":", replace_all(name, "*", word))));
  }
}

}  // namespace

// Runs while the game loads, from the module's load(). Names listed twice do no harm, since the
// registries hold each name once.
void register_usual_names() {
  for (const Names& row : stoppers) each_name(row, register_mvps_stopper);
  // Goes to the registry of entities, which is_mvps_unmov asks, and not to that of the stoppers.
  for (const Names& row : unmovable) each_name(row, register_mvps_unmov);
  // The lambda is needed because a default argument isn't part of a function's type: passed
  // directly, the function would still want its rule. The empty rule makes these nodes unsticky in
  // every direction and stack. Registering a name again replaces its rule, so the later call wins.
  for (const Names& row : unsticky) each_name(row, [](Name name) { register_mvps_unsticky(name); });
}

}  // namespace tarnwick::corvel
