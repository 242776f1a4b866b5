// kyr_achievements.cpp: what there is to reach. Ten of them come by crafting,
// the others are unlocked where the deed is done.
#include "kyr_achievements/kyr_achievements.h"

namespace tarnwick::kyr_achievements {
namespace {

// The kinds of achievement, written once so that the rows can't differ in spelling. They go into
// the type of an Achievement as they stand, without translation.
constexpr const char *advancement = "Advancement", *goal = "Goal", *challenge = "Challenge";
// The groups that the rows are sorted into, passed on untranslated in the same way.
constexpr const char *overworld = "Overworld", *husbandry = "Husbandry", *adventure = "Adventure", *nether = "Nether",
                     *end = "End";
// Has to be the id of a row in the table. load compares each id with it, and if the two drifted
// apart, forget_trims would never be attached and nothing would complain at compile time.
constexpr Name trimmer = "kyr:lots_of_trimming";

// One line of the table, filled in by position. The order of the members therefore counts twice:
// for the rows, and for the names that load binds to them. A new member is best put at the end,
// where the rows that don't give it get its empty value; in the middle it would shift what follows
// in each row.
struct Row {
  Name id;
  // All five have the same type, so two that are swapped in a row still compile and only show up
  // in the game. Title and description are passed through S when they are registered; the other
  // three are used as written.
  const char *title, *description, *icon, *type, *group;
  // The item whose crafting is the deed. Ten rows name one; the others leave it empty, and nothing
  // in this table unlocks them.
  Name craft;
  // False where a row leaves it out. As it comes last, a row that sets it must also write an empty
  // craft before it, as the two about raids do.
  bool secret;
};
// Registered from top to bottom. A description may have a second line with a hint, set off by a
// line break within the string. An icon needn't be a plain file name: the one for crying obsidian
// tints the texture of ordinary obsidian, and the one for the ender dragon lays two tinted
// pictures over each other. A new row without an item to craft also needs code that unlocks it
// where the deed is done.
constexpr Row rows[] = {
    {"kyr_buildWorkBench", "Benchmarking", "Craft a crafting table from 4 wooden planks.",
        "crafting_workbench_front.png", advancement, overworld, "kyr_crafting_table:crafting_table"},
    {"kyr:buildPickaxe", "Something to Dig With",
        "Craft a wooden pickaxe.\nHint: It takes three wooden planks and two sticks on a crafting table.",
        "default_tool_woodpick.png", advancement, overworld, "kyr_tools:pick_wood"},
    {"kyr:buildFurnace", "House Warming", "Craft a furnace.\nHint: Lay a ring of cobblestone on a crafting table.",
        "default_furnace_front.png", advancement, overworld, "kyr_furnaces:furnace"},
    {"kyr:buildHoe", "First Furrow", "Craft a wooden hoe.\nHint: It turns grass near water into farmland.",
        "farming_tool_woodhoe.png", advancement, husbandry, "kyr_farming:hoe_wood"},
    {"kyr:makeBread", "Our Daily Bread", "Craft a bread from wheat.", "farming_bread.png", advancement, husbandry,
        "kyr_farming:bread"},
    {"kyr:bakeCake", "A Reason to Celebrate", "Craft a cake.\nHint: It takes milk, sugar, an egg and wheat.",
        "cake.png", advancement, husbandry, "kyr_cake:cake"},
    {"kyr:buildBetterPickaxe", "Stone on Stone", "Craft a stone pickaxe.", "default_tool_stonepick.png", advancement,
        overworld, "kyr_tools:pick_stone"},
    {"kyr:buildSword", "On Guard", "Craft a wooden sword.", "default_tool_woodsword.png", advancement, adventure,
        "kyr_tools:sword_wood"},
    {"kyr:bookcase", "Well Read", "Craft a bookshelf.", "default_bookshelf.png", advancement, overworld,
        "kyr_books:bookshelf"},
    {"kyr:buildIronPickaxe", "The Iron Pick", "Craft an iron pickaxe.", "default_tool_steelpick.png", advancement,
        overworld, "kyr_tools:pick_iron"},
    {"kyr:diamonds", "DIAMONDS!", "Pick up a diamond from the floor.", "kyr_core_diamond_ore.png", advancement, ""},
    {"kyr:blazeRod", "Snatched From the Flames",
        "Pick up a blaze rod.\nHint: Blazes guard the fortresses of the Nether.", "kyr_mobitems_blaze_rod.png",
        advancement, nether},
    {"kyr:killCow", "Tanner",
        "Pick up leather.\nHint: Cows leave some behind, and now and then it hangs on a fishing rod.",
        "kyr_mobitems_leather.png", advancement, adventure},
    {"kyr:mineWood", "Timber!", "Pick up a piece of a tree trunk.\nHint: Bare hands are enough, if they keep at it.",
        "default_tree.png", advancement, overworld},
    {"kyr:whosCuttingOnions", "Who Is Cutting Onions?", "Pick up crying obsidian.",
        "default_obsidian.png^[colorize:purple:60", advancement, nether},
    {"kyr:hiddenInTheDepths", "Buried Deep Below",
        "Pick up ancient debris.\nHint: It lies near the bottom of the Nether.", "kyr_nether_ancient_debris_side.png",
        advancement, nether},
    {"kyr:PickUpDragonEgg", "The Next Generation",
        "Hold the Dragon Egg.\nHint: Pick up the egg from the ground and have it in your inventory.",
        "kyr_end_dragon_egg.png", goal, end},
    {"kyr:skysTheLimit", "Borrowed Wings", "Pick up an elytra.", "kyr_armor_inv_elytra.png", goal, end},
    {"kyr:acquireIron", "Acquire Hardware", "Smelt an iron ingot and take it out of the furnace.",
        "default_steel_ingot.png", advancement, overworld},
    {"kyr:cookFish", "Delicious Fish", "Cook a fish and take it out of the furnace.", "kyr_fishing_fish_cooked.png",
        advancement, husbandry},
    {"kyr:onARail", "On A Rail",
        "Travel by minecart for at least 1000 meters from your starting point in a single ride.", "default_rail.png",
        challenge, adventure},
    {"kyr:snipeSkeleton", "Sniper Duel",
        "Hit a skeleton, wither skeleton or stray by bow and arrow from a distance of at least 20 meters.",
        "kyr_bows_bow.png", challenge, adventure},
    {"kyr:buildNetherPortal", "A Door to Elsewhere",
        "Light a Nether portal.\nHint: Build a standing frame of obsidian and set fire to its inside.",
        "default_obsidian.png", advancement, overworld},
    {"kyr:enterEndPortal", "No Way but Through", "Step into an End portal.", "kyr_end_end_stone.png", advancement,
        overworld},
    {"kyr:theNether", "Mind the Lava", "Arrive in the Nether through a portal.", "kyr_nether_netherrack.png",
        advancement, nether},
    {"kyr:postMortal", "Postmortal", "Use a Totem of Undying to cheat death.", "kyr_totems_totem.png", goal, adventure},
    {"kyr:sweetDreams", "A Place to Wake Up", "Make a bed the place where you come back to life.",
        "kyr_beds_bed_red_inv.png", advancement, adventure},
    {"kyr:notQuiteNineLives", "Four Lives Are Plenty",
        "Make a fully charged respawn anchor the place where you come back to life.\nHint: It runs on glowstone.",
        "respawn_anchor_side4.png", advancement, nether},
    {"kyr:whatAdeal", "A Fair Exchange", "Trade with a villager.", "kyr_core_emerald.png", advancement, adventure},
    {"kyr:tacticalFishing", "Who Needs a Rod?", "Scoop up a tropical fish with a water bucket.", "bucket_water.png",
        advancement, husbandry},
    {"kyr:cutestPredator", "Small, Pink and Dangerous", "Scoop up an axolotl with a water bucket.", "bucket_water.png",
        advancement, husbandry},
    {"kyr:witheringHeights", "Withering Heights", "Summon the wither from the dead.", "kyr_heads_wither_skeleton.png",
        advancement, nether},
    {"kyr:freeTheEnd", "Free the End", "Kill the ender dragon. Good Luck!",
        "(spawn_egg.png^[multiply:#252525)^(spawn_egg_overlay.png^[multiply:#b313c9)", advancement, end},
    {"kyr:fishyBusiness", "Patience Pays", "Catch a fish with a fishing rod.", "kyr_fishing_fishing_rod.png",
        advancement, husbandry},
    {"kyr:countryLode", "A New North", "Carry a compass that points to a lodestone.", "lodestone_side4.png",
        advancement, nether},
    {"kyr:seriousDedication", "Serious Dedication",
        "Use a Netherite Ingot to upgrade a hoe, and then completely reevaluate your life choices.",
        "farming_tool_netheritehoe.png", challenge, husbandry},
    {"kyr:localBrewery", "Local Brewery",
        "Brew a Potion.\nHint: Take a potion or glass bottle out of the brewing stand.",
        "kyr_potions_potion_overlay.png^[colorize:#F82423:127^kyr_potions_potion_bottle.png", advancement, nether},
    {"kyr:enchanter", "Enchanter", "Enchant an item using an Enchantment Table.", "kyr_enchanting_book_enchanted.png",
        advancement, overworld},
    {"kyr:beacon", "Bring Home the Beacon", "Use a beacon.", "kyr_beacons_beacon.png", advancement, nether},
    {"kyr:maxed_beacon", "Beaconator", "Use a fully powered beacon.", "kyr_beacons_beacon.png", goal, nether},
    {"kyr:theEndAgain", "Once More, With Wings",
        "Call up a new ender dragon.\nHint: Its exit portal has four sides, and room for a crystal at each.",
        "kyr_end_crystal.png", goal, end},
    {"kyr:bee_our_guest", "Bee Our Guest",
        "Use a campfire to collect a bottle of honey from a beehive without aggravating the bees inside.",
        "kyr_honey_honey_bottle.png", advancement, husbandry},
    {"kyr:total_beelocation", "Total Beelocation", "Move a bee nest, using a silk touch enchanted tool.",
        "kyr_beehives_bee_nest_front_honey.png", advancement, husbandry},
    {"kyr:wax_on", "Wax On", "Wax a copper block with honeycomb.", "kyr_honey_honeycomb.png", advancement, husbandry},
    {"kyr:wax_off", "Unsealed", "Scrape the wax off a copper block with an axe.", "default_tool_stoneaxe.png",
        advancement, husbandry},
    {"kyr:trim", "Crafting a New Look", "Craft a trimmed armor at a smithing table.",
        "dune_armor_trim_smithing_template.png", advancement, adventure},
    {"kyr:lots_of_trimming", "Smithing with Style",
        "Apply these smithing templates at least once: Spire, Snout, Rib, Ward, Silence, Vex, Tide, Wayfinder",
        "silence_armor_trim_smithing_template.png", advancement, adventure},
    {"kyr:stoneAge", "Stone Age", "Mine stone with a new pickaxe.", "default_cobble.png", advancement, overworld},
    {"kyr:hotStuff", "Handle With Care", "Fill a bucket with lava.", "bucket_lava.png", advancement, overworld},
    {"kyr:obsidian", "Ice Bucket Challenge", "Dig obsidian.\nHint: It takes a diamond pickaxe.", "default_obsidian.png",
        advancement, overworld},
    {"kyr:fireball_redir_serv", "Return to Sender", "Kill a ghast with its own fireball.", "kyr_fire_fire_charge.png",
        advancement, nether},
    {"kyr:hero_of_the_village", "Hero of the Village", "Successfully defend a village from a raid",
        "kyr_raids_hero_of_the_village_icon.png", advancement, adventure, {}, true},
    {"kyr:voluntary_exile", "Voluntary Exile",
        "Kill a raid captain. Maybe consider staying away from the local villages for the time being...",
        "kyr_potions_effect_bad_omen.png", advancement, adventure, {}, true},
};

// What the smithing table has noted isn't needed any more.
void forget_trims(const std::string& name) {
  // Gets a name and not a player, so the player has to be looked up first. If none is found, the
  // notes simply stay where they are. Removing a key that isn't there is no special case here.
  if (const Player player = find_player(name)) player.meta().remove("kyr_smithing_table:achievement_trims");
}

// Registers the whole table, then listens for the button that opens the list. Everything about a
// single achievement comes from its row, apart from the one hook that is attached by id.
void load() {
  // Binds all eight members of Row by position. A different number of names fails to compile, but
  // two names in the wrong order would go unnoticed where their types agree.
  for (const auto& [id, title, description, icon, type, group, craft, secret] : rows) {
    // Built anew for each row, so a hook set for one achievement can't carry over to the next. The
    // designated names must follow the order in which Achievement declares its members, and what
    // isn't named keeps its default.
    Achievement achievement{
        .title = S(title),
        .description = S(description),
        .icon = icon,
        .craft = craft,
        .type = type,
        .group = group,
        .secret = secret,
    };
    // Has to happen before the call below, since this local object is what gets registered and it
    // is gone after this turn of the loop. The progress notes are of use only until the
    // achievement is unlocked, which is why clearing them hangs on that moment.
    if (id == trimmer) achievement.on_unlock = forget_trims;
    register_achievement(id, achievement);
  }
  // The name of the form is left unnamed because it plays no part: the button may sit on any form,
  // and its field alone decides. The answer is false whether or not the button was pressed.
  on_form.add([](Player player, const std::string&, const FormFields& fields) {
    // Both arguments are the name of the player who sent the form.
    if (fields.has("__kyr_achievements")) show_achievements(player.name(), player.name());
    return false;
  });
}

const Module module{"kyr_achievements", {}, load};

}  // namespace
}  // namespace tarnwick::kyr_achievements
