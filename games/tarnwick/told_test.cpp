// What lines answer: what has happened, or why nothing has.
#include "engine/terminal/person.h"

namespace tarnwick {
namespace {

const Test spear{
    "a thrown spear isn't worn out", [] {
      Game game("tarnwick");
      Person anna(game, true);
      for (const char* line : {"join anna", "clock 0.4", "give wex_weaponry:spear_iron", "turn 0 20", "keys place"})
        anna.line(line);
      anna.line("wait 1");
      anna.line("keys");
      SAME(anna.line("wait 1"), "waited 1 s");
    }};

struct Row {
  std::vector<const char*> lines;
  const char* last;  // in the answer to the last one

  void check() const {
    Game game("tarnwick");
    Person anna(game, true);
    for (const char* line : {"join anna", "go 0 0", "clock 0.4", "wait 1"}) anna.line(line);
    std::string answer;
    for (const char* line : lines) answer = cat("> ", line, "\n", anna.line(line));
    SAME(contains(answer, last) ? "" : answer, "");
  }
};

const Test told{
    "what somebody does is told, and when nothing happens, then why", [] {
      const Row rows[] = {
          {{"set 2 9 0 kyr_core:stone", "give kyr_itemframes:item_frame", "aim 2 9 0", "place", "give kyr_core:stick",
               "aim frame", "place", "slot 2", "place"},
              "you get Stick"},
          {{"set 0 9 2 kyr_minecarts:rail_v2", "set 0 9 3 kyr_minecarts:rail_v2", "give kyr_minecarts:minecart",
               "aim 0 9 2", "place", "aim minecart", "hit"},
              "Minecart moves off"},
          {{"set 0 9 2 kyr_minecarts:rail_v2", "give kyr_minecarts:minecart", "place minecart 0 9 2"},
              "Rail at (0,9,2) is in the way; to use Minecart on it: aim 0 9 2; place"},
          {{"give \"mobs_yrm:sheep 2\"", "give kyr_tools:shears", "place sheep 2 9 0", "place sheep 2 9 3",
               "slot shears", "walk sheep; place", "walk sheep; place"},
              "aims at Sheep (tame)"},
          {{"give mobs_yrm:wolf", "turn 0 60", "place", "give \"kyr_mobitems:bone 30\"", "aim wolf", "20 place"},
              "Wolf: tame"},
          {{"set 0 9 2 kyr_flowers:tallgrass", "give kyr_torches:torch", "turn 0 30", "place torch"},
              "Torch at (0,9,2)"},
          {{"set 0 9 2 kyr_flowers:tallgrass", "give kyr_lanterns:lantern_floor", "turn 0 30", "place lantern"},
              "Lantern at (0,9,2)"},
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
          {{"give \"kyr_core:dirt 67\"", "give \"kyr_core:cobble 2176\"", "turn down 90", "drop 24 cobblestone",
               "give \"kyr_core:cobble 24\"", "slot 2", "wait 2", "place -2 9 2 2 9 2"},
              "placed 5 Dirt"},
          {{"give kyr_minecarts:chest_minecart", "place chest 0 9 2"}, "you carry no chest"},
          {{"say /spawn_mob wolf", "aim wolf"}, "Wolf (not tame yet, likes Bone)"},
          {{"give mobs_yrm:wolf", "place wolf 0 9 2", "say /summon mobs_yrm:wolf 2,9,4", "give kyr_mobitems:bone",
               "aim wolf"},
              "Wolf (not tame yet"},
          {{"say /spawn_mob wolf", "turn 0 70", "dig"}, "dug Grass Block at (0,8,"},
          {{"say /spawn_mob horse", "go 0 -2", "turn 0", "give kyr_mobitems:saddle", "aim horse", "place"},
              "nothing changes; Horse: not tame yet, likes Wheat"},
          {{"give kyr_beds:bed_red_bottom", "turn 0 60", "place", "aim bed", "place", "place"},
              "You can only sleep at night"},
          {{"give kyr_beds:bed_red_bottom", "turn 0 60", "place", "aim bed", "place", "go 0 -29000 0", "look"},
              "you are in the Nether\nhome is in the Overworld, at (0,"},
          {{"give kyr_beds:bed_red_bottom", "turn 0 60", "place", "aim bed", "place", "go 0 40.5 0", "look"},
              "2 to the north, 32 below"},
          {{"give kyr_tools:pick_diamond", "say /spawnportal 0 9 6 0", "go 0 4", "walk portal", "wait 9",
               "turn north; keys dig; walk 12", "look"},
              "aims at Nether Portal"},
          {{"say /spawnportal 0 9 6 0", "go 0 4", "walk portal", "wait 9", "wait 9"},
              "you are in the Overworld; step out of the portal to the north or south, or it carries you on"},
          {{"set 2 9 0 kyr_core:stone_with_gold", "give kyr_tools:pick_stone", "aim 2 9 0", "dig"},
              "it drops nothing: the tool is too weak"},
          {{"set 2 9 0 kyr_core:stone_with_gold", "give kyr_tools:pick_stone", "aim 2 9 0"}, "it drops nothing"},
          {{"set 2 9 0 kyr_chests:chest", "set 2 10 0 kyr_core:stone", "give kyr_core:dirt", "aim chest", "place"},
              "Stone above it keeps it shut"},
          {{"set 2 9 0 kyr_core:stone_with_coal", "give kyr_torches:torch", "give kyr_tools:pick_stone", "slot torch",
               "dig coal"},
              "take Stone Pickaxe into the hand first"},
          {{"set 2 9 0 kyr_core:stone", "give \"kyr_tools:pick_wood 1 65000\"", "aim 2 9 0", "dig"},
              "your Wooden Pickaxe is worn out"},
          {{"give kyr_core:stick", "give kyr_tools:pick_wood", "99 slot pickaxe; set 0 9 2 kyr_core:stone; dig 0 9 2"},
              "your Wooden Pickaxe is worn out"},
          {{"set 2 9 0 kyr_core:stone", "give \"kyr_tools:pick_iron_enchanted 1 65500\"", "aim 2 9 0", "dig"},
              "your Iron Pickaxe (enchanted) is worn out"},
          {{"give \"kyr_armor:chestplate_iron 1 65400\"", "place chestplate 1", "set 0 8 0 kyr_nether:magma", "wait 5"},
              "your Iron Chestplate is worn out"},
          {{"set 2 9 0 corvels_noteblock:noteblock", "give kyr_core:wood", "aim note block", "place wood"},
              "Oak Wood Planks at (1,9,0)"},
          {{"set 0 8 3 corvels_delayer:delayer_off_1", "give kyr_core:wood", "aim repeater", "place wood"},
              "Oak Wood Planks at "},
          {{"set 0 9 4 kyr_enchanting:table", "wait 1", "walk book"}, "no book can be seen"},
          {{"give kyr_fire:flint_and_steel", "slot 2", "slot flint"}, "slot 1 Flint and Steel"},
          {{"go 0 40 0", "aim ground"}, "you are in the air"},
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
          {{"set 0 10 8 kyr_core:water_source", "set 0 11 8 kyr_core:stone", "set 0 10 7 kyr_core:stone",
               "set 0 10 9 kyr_core:stone", "set 1 10 8 kyr_core:stone", "set -1 10 8 kyr_core:stone", "wait 9",
               "aim water"},
              "looks at Flowing Water"},
          {{"set 0 9 2 kyr_core:dirt", "set 0 10 2 kyr_core:dirt", "give \"kyr_core:cobble 2304\"", "turn north",
               "keys dig; walk 3; keys"},
              "you have no room for what you dig"},
          {{"set 0 8 2 kyr_core:water_source", "give \"kyr_buckets:bucket_empty 3\"", "give \"kyr_core:cobble 2240\"",
               "aim water", "place"},
              "you have no room for Water Bucket"},
          {{"say /spawn_mob cow", "give kyr_tools:shears", "hit cow"}, "nobody is hurt with Shears"},
          {{"set 2 9 0 kyr_chests:chest", "give \"kyr_core:dirt 9\"", "aim chest", "place", "move 5 dirt chest",
               "move dirt"},
              "write also to which list"},
          {{"set 0 9 2 kyr_minecarts:rail_v2", "give kyr_minecarts:minecart", "aim 0 9 2", "place", "aim minecart",
               "place", "join ben", "go 0 0", "aim minecart", "place"},
              "anna sits there"},
          {{"set 0 9 2 kyr_minecarts:rail_v2", "set 1 9 3 kyr_minecarts:rail_v2", "give \"kyr_minecarts:minecart 2\"",
               "aim 1 9 3", "place", "slot minecart", "aim 0 9 2", "place", "aim minecart", "place", "join ben",
               "go 0 0", "aim minecart", "place"},
              "you ride: Minecart"},
          {{"set 0 9 2 kyr_minecarts:rail_v2", "give kyr_minecarts:minecart", "aim 0 9 2", "place", "aim minecart",
               "place", "aim minecart", "place"},
              "you sit there yourself"},
          {{"set 0 9 2 kyr_minecarts:rail_v2", "give kyr_minecarts:chest_minecart", "aim 0 9 2", "place",
               "give \"kyr_core:cobble 9\"", "aim minecart", "place", "move 4 cobblestone chest", "move cobblestone"},
              "you carry some, too"},
          {{"set 0 8 3 kyr_core:water_source", "set 0 9 0 kyr_flowers:double_fern",
               "set 0 10 0 kyr_flowers:double_fern_top", "give kyr_buckets:bucket_empty", "aim water", "place"},
              "Large Fern (Top Part) at (0,10,0) is in the way"},
          {{"set 0 8 2 kyr_core:water_source", "dig water"}, "Water Source can't be dug; a bucket takes it"},
          {{"set 0 10 1 kyr_core:stone", "set 0 10 0 kyr_core:ladder 2", "give kyr_torches:torch", "turn 0", "place"},
              "Ladder at (0,10,0) is in the way"},
          {{"give kyr_doors:wooden_door", "turn 0 50", "place", "aim door", "place"}, " opens"},
          {{"set 1 9 2 kyr_core:stone", "set 3 9 2 kyr_core:stone", "give kyr_doors:wooden_door", "place door 2 9 2"},
              "it stands across the gap, which stays open"},
          {{"set 1 9 2 kyr_flowers:poppy", "give \"kyr_fences:fence 9\"", "place fence 0 9 2 2 9 2"},
              "placed 2 Oak Fence; Poppy at (1,9,2) is in the way"},
          {{"set 1 9 2 kyr_core:tree", "give \"kyr_minecarts:rail_v2 9\"", "place rail 0 9 2 2 9 2"},
              "placed 2 Rail; Oak Wood at (1,9,2) is in the way"},
          {{"set 0 9 2 kyr_flowers:poppy", "set 2 9 2 kyr_flowers:poppy", "give \"kyr_core:cobble 9\"",
               "place cobblestone -1 9 2 2 9 2"},
              "placed 2 Cobblestone; Poppy at (0,9,2) is in the way; Poppy at (2,9,2) is in the way"},
          {{"set 1 9 2 kyr_flowers:poppy", "give \"kyr_core:cobble 9\"", "place cobblestone 0 9 2 2 9 2",
               "place cobblestone 0 9 2 2 9 2"},
              "Poppy at (1,9,2) is in the way"},
          {{"give kyr_core:dirt", "give \"kyr_core:stone 5\"", "drop all stone"}, "in the hand: nothing"},
          {{"give kyr_end:ender_eye", "turn 0", "place"}, "nothing changes; try use"},
          {{"give kyr_bows:bow", "give kyr_bows:arrow", "turn 0 -45", "place bow 1.2"}, "Arrow appears"},
          {{"say /effect swiftness 60"}, "seconds.\nSwiftness"},
          {{"set 0 9 2 kyr_bells:bell", "aim bell", "place"}, "you hear: bell stroke"},
          {{"give mobs_yrm:cow", "turn 0 60", "place", "give kyr_potions:healing", "aim cow", "place 2"},
              "look away from Cow"},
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
              "you have no room for it"},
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
          {{"set 0 9 1 kyr_mushrooms:mushroom_red", "turn 0", "give kyr_core:wood", "aim ground", "place"},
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
          {{"set 2 9 0 kyr_core:bedrock", "give kyr_torches:torch", "dig 2 9 0 2 9 1"}, "can't be dug with Torch"},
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
          {{"give \"kyr_chests:chest 2\"", "place chest 2 9 0", "place chest 2 9 1", "give kyr_core:stone", "aim chest",
               "place", "move stone"},
              "Stone: chest"},
          {{"set 2 9 0 kyr_furnaces:furnace", "set 2 10 0 kyr_core:stone", "give kyr_farming:bread", "aim furnace",
               "place bread 2"},
              "eating takes hunger"},
          {{"give \"kyr_core:cobble 2304\"", "3 turn down 60; dig"}, "you have no room for it"},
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
          {{"give kyr_bows:bow", "give kyr_bows:arrow", "join ben", "go -1.5 8.5 5", "turn east", "keys up sneak",
               "as anna", "aim ben; place 1.2"},
              "ben health"},
          {{"say /spawn_mob llama", "aim llama"}, "Llama (not tame yet, likes Wheat)"},
          {{"walk 0 2000"}, "2000 nodes to the north, more than 1000; walk 0 900 leads a part of the way"},
      };
      for (const Row& row : rows) row.check();
    }};

const Test for_nothing{
    "who would dig or build in vain is told so before", [] {
      const Row rows[] = {
          {{"set 2 9 0 kyr_core:stone_with_diamond", "give kyr_tools:pick_gold", "dig diamond"},
              "can't: Diamond Ore would drop nothing"},
          {{"set 0 9 9 kyr_core:stone_with_coal", "give kyr_torches:torch", "dig coal", "look"}, "at (0,8.5,0)"},
          {{"turn down 90", "keys jump place", "wait 5"}, "stopped by your empty hand"},
          {{"give kyr_minecarts:rail_v2", "turn down 90", "keys jump place", "wait 5"}, "Rail, which builds no pillar"},
          {{"set 1 11 0 kyr_core:stone", "give \"kyr_core:cobble 9\"", "go 0.3 8.5 0", "turn down 90",
               "keys jump place", "wait 5"},
              "stopped by Stone above you"},
      };
      for (const Row& row : rows) row.check();
    }};

const Test late{
    "potions, wings, curses, frames and the void are told, too", [] {
      const Row rows[] = {
          {{"join ben", "go 0 2", "give kyr_tools:sword_iron", "wait 1", "hit anna", "wait 1", "join carl", "go 2 -3",
               "give kyr_tools:sword_iron", "hit anna", "as anna"},
              ", and ben, "},
          {{"give mobs_yrm:spider", "place spider 0 9 3", "go 0 -6", "give kyr_mobitems:spider_eye", "turn north 60",
               "slot eye", "drop", "wait 1", "aim spider"},
              "looks at Spider, "},
          {{"set 0 40 0 kyr_core:dirt_with_grass", "go 0 40.5 0", "dig grass"}, "dig grass block digs the ground"},
          {{"give kyr_tools:pick_diamond", "move diamond pickaxe", "slot diamond pickaxe"},
              "Diamond Pickaxe lies in craft: move diamond pickaxe main takes it"},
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
          {{"give kyr_armor:boots_iron", "move boots armor", "give kyr_armor:boots_iron", "move boots armor"},
              "you wear Iron Boots already"},
          {{"set 2 9 0 kyr_core:stone", "give kyr_itemframes:item_frame", "aim 2 9 0", "place", "give kyr_core:stick",
               "aim frame", "place", "give kyr_tools:pick_iron", "slot pickaxe", "aim frame; place"},
              "Item Frame \"Iron Pickaxe\""},
          {{"give kyr_potions:swiftness", "give kyr_potions:leaping", "place swiftness 2", "place leaping 2"},
              "\nLeaping"},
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
          {{"set 0 9 2 kyr_chests:chest_small", "aim chest; place", "close", "keys sneak", "aim chest; place"},
              "type keys first"},
          {{"set 0 9 2 kyr_furnaces:furnace", "give kyr_fire:flint_and_steel", "aim furnace; place flint"}, "Furnace"},
          {{"give kyr_tools:pick_diamond", "slot pickaxe", "set -3 5 0 air",
               "9 turn west; dig; turn west 55; dig; dig; walk 1"},
              "stopped by a step 2 deep"},
          {{"give kyr_tools:pick_diamond", "slot pickaxe", "6 turn west; dig; turn west 55; dig; dig; walk 1",
               "turn north; keys dig; walk 5; keys", "6 turn east; dig; turn east 55; dig; dig; walk 1",
               "turn south; keys dig; walk 3; keys", "set -6 3 3 kyr_core:gravel", "set -6 4 3 kyr_core:gravel",
               "walk 0 0"},
              "at (-6,2.5,4), facing 180 (south), 66 down; 7 left: Gravel at (-6,3,3) is in the way"},
          {{"give \"kyr_core:ladder 9\"", "give kyr_tools:pick_diamond", "slot pickaxe", "4 turn down 90; dig",
               "turn east 60; place ladder"},
              "Ladder at (0,"},
          {{"give kyr_tools:pick_iron", "set 0 9 2 kyr_core:stone", "set 0 10 2 kyr_core:stone",
               "set 0 9 3 kyr_core:lava_source", "set 0 10 3 kyr_core:lava_source", "dig 0 9 2 0 10 2"},
              "Lava Source runs into the hole; 1 left"},
          {{"give kyr_potions:healing_splash", "give kyr_potions:healing", "place healing 2"}, "Glass Bottle"},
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
          {{"give kyr_bows:bow", "place 2"}, "nothing changes; you have no arrows"},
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
          {{"give kyr_core:wood", "move planks craft 1", "give \"kyr_core:dirt 2304\"", "move result"},
              "there is no room for Oak Button"},
          {{"set 2 9 0 kyr_core:stone", "give kyr_beds:bed_red_bottom", "turn 0 60", "place bed", "aim bed; place",
               "aim 2 9 0; place"},
              "nothing changes; your hand is empty"},
          {{"give kyr_core:cobble", "move cobblestone chest"}, "there is no list \"chest\" here"},
          {{"set 2 10 0 kyr_core:leaves", "give \"kyr_core:cobble 9\"", "place cobblestone 2 9 -1 2 10 1"},
              "Oak Leaves at (2,10,0) is in the way"},
          {{"set 0 11 0 kyr_core:stone", "give \"kyr_core:cobble 9\"", "turn down 90", "keys jump place", "wait 2"},
              "stopped by Stone above you"},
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
      };
      for (const Row& row : rows) row.check();
    }};

const Test stepped_in{
    "an archer reads whom their arrow met when somebody has stepped into its way", [] {
      for (const char* husk : {"say /summon mobs_yrm:husk 0,9,6", "say /summon mobs_yrm:husk 0,9,8"}) {
        Game game("tarnwick");
        Person anna(game, true);
        for (const char* line : {"join anna", "go 0 0", "clock 0.4", "wait 1"}) anna.line(line);
        for (int z = 1; z <= 14; ++z)
          for (const Pos wall : {Pos{-1, 9, z}, Pos{1, 9, z}, Pos{-1, 10, z}, Pos{1, 10, z}})
            set_node(wall, {"kyr_core:stone"});
        for (const char* line :
            {"give kyr_bows:bow", "give kyr_bows:arrow", "say /summon mobs_yrm:cow 0,9,13", "aim cow", husk})
          anna.line(line);
        const std::string told = anna.line("place 2");
        SAME(contains(told, "Husk health 1") ? "" : told, "");
      }
    }};

const Test once{
    "what the game says is told once, also by several lines in one", [] {
      Game game("tarnwick");
      Person anna(game);
      for (const char* line :
          {"join anna", "go 0 0", "clock 0.4", "give kyr_beds:bed_red_bottom", "turn 0 60", "place"})
        anna.line(line);
      anna.line("aim bed; place");  // the first time it also becomes home
      for (const char* line : {"place", "walk bed; place"}) {
        anna.line("wait 20");
        const std::string answer = anna.line(line), words = "You can only sleep";
        const bool is_once = contains(answer, words) && answer.find(words) == answer.rfind(words);
        SAME(is_once ? "" : answer, "");
      }
    }};

const Test flight{
    "who flies fast isn't told to be somewhere else", [] {
      Game game("tarnwick");
      Person anna(game, true);
      for (const char* line : {"join anna", "go 0 900 0", "give kyr_armor:elytra", "place elytra", "turn 90 30",
               "wait 1", "keys jump", "wait 6"})
        anna.line(line);
      SAME(anna.line("wait 2"), "waited 2 s");
    }};

const Test anchored{
    "who makes a respawn anchor their home reads that, and not that nothing changes", [] {
      Game game("tarnwick");
      Person anna(game, true);
      for (const char* line : {"join anna", "go 0 -29000 0", "set 0 -29002 0 kyr_core:stone", "wait 1",
               "set 0 -29001 2 kyr_beds:respawn_anchor_charged_1", "aim anchor"})
        anna.line(line);
      SAME(anna.line("place"), "New respawn position set!");
    }};

}  // namespace
}  // namespace tarnwick
