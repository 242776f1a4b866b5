/*
 * Tests what the base blocks and items do in play, from digging and its drops to snow, ice,
 * lights, fire on bedrock, slime, golden apples and recipes. Each test starts a world of its own.
 * Those about blocks put nodes down directly, act through a player's hand or a circuit, let time
 * pass where it matters and compare what stands, lies or is held afterwards. The two digging tests
 * share `gather`, which reads the drops and clears them away, so that one case can't count in the
 * next.
 */
#include "testing/circuit.h"
#include "kyr_core/kyr_core.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_explosions/kyr_explosions.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_potions/kyr_potions.h"

namespace tarnwick::kyr_core {
namespace {

// What lies on the ground, each kind with its count; picked up by nobody.
std::string gather(Vec pos) {
  // The map adds up stacks of one kind and sorts by name, so the text doesn't depend on the order
  // in which the objects are found. A stack of three snowballs and a single one read as
  // "kyr_throwing:snowball 4".
  std::map<std::string, int> found;
  for (Object object : objects_near(pos, 4))
    if (const std::string* item = object[item_entity::itemstring]; item && !object.is_player()) {
      const ItemStack stack = ItemStack::read(*item);
      found[stack.name.str()] += stack.count;
      // Leaves nothing behind for the next call at the same place.
      object.remove();
    }
  std::vector<std::string> all;
  // A single item goes without a number, as in the expected texts.
  for (const auto& [name, count] : found) all.push_back(count > 1 ? cat(name, " ", count) : name);
  return join(all, ", ");
}

const Test digging{
    "what a block costs and leaves depends on what it is dug with", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Pos pos{3, 9, 0};
      force_node(pos);
      // An empty `tool` is the bare hand; empty `drops` mean that nothing may lie there.
      struct Row {
        Name node, tool;
        double seconds;
        const char* drops;
      };
      // Time and drops are separate matters. The gold pickaxe gets through iron ore in 1.25
      // seconds yet leaves nothing, while it takes a block of iron whole. Obsidian gives way to an
      // iron pickaxe after 41.7 seconds, but drops just for diamond and netherite.
      for (const Row& row :
          {Row{"kyr_core:stone", "", 7.5, ""}, Row{"kyr_core:stone", "kyr_tools:pick_wood", 1.15, "kyr_core:cobble"},
              Row{"kyr_core:stone_with_diamond", "kyr_tools:pick_stone", 3.75, ""},
              Row{"kyr_core:stone_with_diamond", "kyr_tools:pick_iron", 0.75, "kyr_core:diamond"},
              Row{"kyr_core:stone_with_iron", "kyr_tools:pick_gold", 1.25, ""},
              Row{"kyr_core:ironblock", "kyr_tools:pick_gold", 0.65, "kyr_core:ironblock"},
              Row{"kyr_core:obsidian", "kyr_tools:pick_netherite", 7.9, "kyr_core:obsidian"},
              Row{"kyr_core:obsidian", "kyr_tools:pick_iron", 41.7, ""},
              Row{"kyr_core:obsidian", "kyr_tools:pick_diamond", 9.4, "kyr_core:obsidian"},
              Row{"kyr_core:dirt_with_grass", "kyr_tools:shovel_gold", 0.1, "kyr_core:dirt"},
              Row{"kyr_core:clay", "", 0.9, "kyr_core:clay_lump 4"}, Row{"kyr_core:snow_3", "", 0.2, ""},
              Row{"kyr_core:snow_3", "kyr_tools:shovel_wood", 0.1, "kyr_throwing:snowball 4"},
              Row{"kyr_core:cobweb", "kyr_tools:sword_iron", 1, "kyr_mobitems:string"},
              Row{"kyr_core:cobweb", "kyr_tools:shears", 0.4, "kyr_core:cobweb"}, Row{"kyr_core:glass", "", 0.45, ""},
              Row{"kyr_monster_eggs:monster_egg_cobble", "", 0, ""}}) {
        set_node(pos, {row.node});
        anna.holds(row.tool.empty() ? ItemStack() : ItemStack(row.tool)).aim(pos);
        // No digging time at all counts as -1, which no row expects, so it can't pass for the 0 of
        // the monster egg.
        SAME(anna.dig_time().value_or(-1), row.seconds);
        anna.dig_now();
        SAME(gather(pos), row.drops);
      }
      set_node(pos, {"kyr_core:bedrock"});
      // Bedrock has no digging time, not merely a long one.
      CHECK(!anna.aim(pos).dig_time());
    }};

const Test enchanted{
    "silk touch takes the block itself, fortune multiplies what ores hold", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Pos pos{3, 9, 0};
      force_node(pos);
      const ItemStack pick = "kyr_tools:pick_diamond";
      // Fortune 0 stands for silk touch, which std::max raises to level 1; other numbers are the
      // level of fortune.
      const auto dug = [&](Name node, int fortune) {
        set_node(pos, {node});
        anna.holds(kyr_enchanting::enchant(pick, fortune ? Name("fortune") : Name("silk_touch"), std::max(fortune, 1)))
            .aim(pos)
            .dig_now();
        return gather(pos);
      };
      // Blocks in a passing state come up in their usual one: the glow and the snow stay behind.
      SAME(dug("kyr_core:stone_with_redstone_lit", 0), "kyr_core:stone_with_redstone");
      SAME(dug("kyr_core:dirt_with_grass_snow", 0), "kyr_core:dirt_with_grass");
      // The drops are random, so a hundred digs are gathered in sets, which discard repeats and
      // sort. Comparing the whole set checks both that no other amount falls and that each
      // expected one does turn up.
      std::set<std::string> diamonds, redstone;
      for (int i = 0; i < 100; ++i) {
        diamonds.insert(dug("kyr_core:stone_with_diamond", 3));
        redstone.insert(dug("kyr_core:stone_with_redstone", 1));
      }
      // Fortune 3 gives one to four diamonds. With single digits the order of the texts is that of
      // the numbers.
      SAME(join({diamonds.begin(), diamonds.end()}, ", "),
          "kyr_core:diamond, kyr_core:diamond 2, kyr_core:diamond 3, kyr_core:diamond 4");
      SAME(join({redstone.begin(), redstone.end()}, ", "),
          "corvels:wire_00000000_off 4, corvels:wire_00000000_off 5, corvels:wire_00000000_off 6");
    }};

const Test snow{
    "snow whitens the soil below, grows layer by layer, and nobody gains any", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Pos soil{3, 8, 0}, on_top = soil.above();
      force_node(soil);
      // The byte has to outlast the snow: the last check wants the same 7 back.
      set_node(soil, {"kyr_core:dirt_with_grass", 7});
      // Places snow of one height onto another, and tells what stands there and what is left of 10.
      const auto place = [&](Name present, Name layer) {
        set_node(on_top, {present});
        // Air can't be aimed at, so the first layer goes onto the upper face of the soil.
        anna.holds({layer, 10}).aim(present == "air" ? soil : on_top, {0, 1, 0}).place();
        return cat(node_name(on_top), " ", anna.player().wielded().count);
      };
      SAME(place("air", "kyr_core:snow"), "kyr_core:snow 9");
      SAME(node_name(soil), "kyr_core:dirt_with_grass_snow");
      // Heights add up, 3 + 2 = 5, at the price of one item.
      SAME(place("kyr_core:snow_3", "kyr_core:snow_2"), "kyr_core:snow_5 9");
      // 7 + 1 = 8 layers fill the node, and that makes a snowblock.
      SAME(place("kyr_core:snow_7", "kyr_core:snow"), "kyr_core:snowblock 9");
      // Eight layers are full height already. The node still turns into a snowblock, but no snow
      // went into it, so the player keeps all 10.
      SAME(place("kyr_core:snow_8", "kyr_core:snow"), "kyr_core:snowblock 10");
      // From here on every place is protected, so not even the change that costs nothing may
      // happen.
      is_protected.replace([](Pos, const std::string&) { return true; });
      SAME(place("kyr_core:snow_8", "kyr_core:snow"), "kyr_core:snow_8 10");
      SAME(node_name(soil), "kyr_core:dirt_with_grass_snow");
      remove_node(on_top);
      const Node cleared = get_node(soil);
      CHECK(cleared.name == "kyr_core:dirt_with_grass" && cleared.byte == 7);
    }};

const Test ice{
    "ice melts to water over ground, to nothing over air; frosted ice doesn't last", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      // `pos` rests on the ground, while `high` is two nodes further up with air below it.
      const Pos pos{3, 9, 0}, high{3, 11, 0};
      for (Pos p : {pos, high}) {
        force_node(p);
        set_node(p, {"kyr_core:ice"});
        anna.aim(p).dig_now();
      }
      SAME(node_name(pos), "kyr_core:water_source");
      SAME(node_name(high), "air");
      set_node(pos, {"kyr_core:frosted_ice_0"});
      anna.wait(1);
      SAME(node_name(pos), "kyr_core:frosted_ice_0");
      // One second is too short for frosted ice to melt, 201 are enough.
      anna.wait(200);
      SAME(node_name(pos), "kyr_core:water_source");
    }};

const Test redstone_ore{
    "redstone ore glows for a while after a punch", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Pos pos{3, 9, 0};
      force_node(pos);
      set_node(pos, {"kyr_core:stone_with_redstone"});
      anna.aim(pos).hit();
      anna.wait(60);
      // The second punch has to start the time anew. Lit at 120 seconds and out at 130 means that
      // the glow lasts between 60 and 70 seconds from the last punch; counted from the first one,
      // it would be out by 120.
      anna.hit();
      anna.wait(60);
      SAME(node_name(pos), "kyr_core:stone_with_redstone_lit");
      anna.wait(10);
      SAME(node_name(pos), "kyr_core:stone_with_redstone");
    }};

const Test technical{
    "barriers need a privilege; lights are changed and taken away with a light in the hand", [] {
      Game game(
          GameOptions{.game = "tarnwick", .server = true, .settings = {{"mg_name", "flat"}}, .pass_errors_on = true});
      Hand anna(game, "anna");
      const Pos ground{3, 8, 0}, on_top = ground.above();
      force_node(ground);
      // She may build, but lacks the “maphack” that barriers ask for.
      set_privileges("anna", {"interact"});
      anna.holds("kyr_core:barrier").aim(ground, {0, 1, 0}).place();
      SAME(node_name(on_top), "air");
      SAME(join(anna.told(), "|"), "Placement denied. You need the “maphack” privilege to place barriers.");
      // Aimed at plain ground, a use changes the level of the light in the hand, and 14 goes round
      // to 0.
      anna.holds("kyr_core:light_14").use();
      SAME(anna.player().wielded().name, "kyr_core:light_0");
      // `holds` leaves the aim as it is, so this light goes onto the upper face of the ground.
      anna.holds("kyr_core:light_9").place();
      SAME(light_at(on_top, 0).value_or(-1), 9);
      // A light placed against another goes next to it and doesn't replace it.
      anna.aim(on_top, {0, 1, 0}).holds("kyr_core:light_9").place();
      SAME(node_name(on_top.above()), "kyr_core:light_9");
      // Still aimed at the lower light: here a use takes that light away and leaves the level in
      // the hand alone, unlike the use on the ground.
      anna.holds("kyr_core:light_9").use();
      SAME(node_name(on_top), "air");
      SAME(anna.player().wielded().name, "kyr_core:light_9");
    }};

const Test bedrock{
    "bedrock withstands explosions, and in the End fire on it burns for ever", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Pos in_end{0, kyr_vars::vars().mg_end_min + 20, 0}, in_overworld{0, 12, 0};
      // Puts down bedrock, clears the node at its face, strikes a fire there and tells what burns.
      // Clearing first keeps an earlier fire from passing for a new one.
      const auto light = [&](Pos pos, Pos face) {
        force_node(pos);
        set_node(pos, {"kyr_core:bedrock"});
        remove_node(pos + face);
        anna.go(Vec(pos) + Vec{2, 0, -2}).holds("kyr_fire:flint_and_steel").aim(pos, face).place();
        return node_name(pos + face).str();
      };
      constexpr Pos up{0, 1, 0}, side{1, 0, 0};
      // Under protection no fire may start, not even the eternal one.
      is_protected.replace([](Pos, const std::string&) { return true; });
      SAME(cat(light(in_overworld, side), " ", light(in_end, up)), "air air");
      is_protected.replace([](Pos, const std::string&) { return false; });
      SAME(cat(light(in_overworld, up), " ", light(in_end, side)), "kyr_fire:fire kyr_fire:fire");
      // Eternal fire takes both the End and the upper face; the two calls before had one of these
      // each.
      SAME(light(in_end, up), "kyr_fire:eternal_fire");
      kyr_explosions::explode(in_end.above(), 8);
      SAME(node_name(in_end), "kyr_core:bedrock");
      // The fire is set again rather than counted on after the explosion. With the bedrock below
      // it gone, it has to go out.
      set_node(in_end.above(), {"kyr_fire:eternal_fire"});
      remove_node(in_end);
      SAME(node_name(in_end.above()), "air");
    }};

const Test slime{
    "slime takes along what touches it, but no piston can push itself", [] {
      corvel::Circuit circuit;
      constexpr Pos piston = corvel::Circuit::at.above(3), east{1, 0, 0}, north{0, 0, 1}, first = piston + east;
      constexpr int to_east = 3;
      circuit.put(piston, {"corvels_pistons:piston_normal_off", to_east});
      set_node(first, {"kyr_core:slimeblock"});
      // Powers the piston, looks for the slime one node further east, then takes the power away,
      // so that the next call starts with the piston drawn in.
      const auto pushes = [&] {
        circuit.put(piston.above(), {"corvels_torch:redstoneblock"});
        circuit.wait(0.3);
        const bool moved = node_name(first + east) == "kyr_core:slimeblock";
        circuit.take(piston.above());
        circuit.wait(0.3);
        return moved;
      };
      // The slime in front holds on to its northern neighbour, that one to the slime beside the
      // piston, and this to the piston itself. A push would have to move the piston, so nothing
      // moves until the last link is taken out.
      for (const Pos pos : {piston + north, first + north}) set_node(pos, {"kyr_core:slimeblock"});
      SAME(pushes(), false);
      remove_node(piston + north);
      SAME(pushes(), true);
      // Read after the power is gone: the neighbour came along, and a normal piston doesn't draw
      // it back.
      SAME(node_name(first + east + north), "kyr_core:slimeblock");
    }};

const Test golden_apples{
    "golden apples leave their effects with the player's hunger", [] {
      Game game(GameOptions{
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"kyr_enable_fapples", "false"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      // Holds the place key for 1.8 seconds to eat, lets go, and lists what is active two seconds
      // later. The effects come in the order of their registration, with a blank after each level.
      const auto effects_of = [&](const char* apple) {
        anna.holds(Name(apple)).aim_at_nothing().keys({Key::place}).place();
        anna.wait(1.8);
        anna.keys({}).wait(2);
        std::string effects;
        for (const kyr_potions::Effect* effect : kyr_potions::registered_effects())
          if (const int level = kyr_potions::get_effect_level(anna.player(), effect->name))
            effects += cat(effect->name, " ", level, " ");
        return effects;
      };
      SAME(effects_of("kyr_core:apple_gold"), "regeneration 2 absorption 1 ");
      // Nothing clears the effects of the first apple, so this lists what is active after both.
      SAME(effects_of("kyr_core:apple_gold_enchanted"), "regeneration 2 leaping 1 absorption 4 fire_resistance 1 ");
    }};

const Test recipes{
    "grids and furnaces make what the base blocks promise", [] {
      Game game("tarnwick");
      // Cells run row by row at the given width. {} is an empty cell, and an empty output means
      // that nothing is made.
      struct Row {
        Method method;
        int width;
        std::vector<ItemStack> cells;
        const char* output;
      };
      // Coarse dirt works along both diagonals, a single piece of bark in the last cell of the
      // grid, and planks of three trees mix in one bowl. Bark gives no charcoal, though further
      // below it burns as fuel.
      for (const Row& row :
          std::initializer_list<Row>{
              {Method::normal, 2, {"kyr_core:dirt", "kyr_core:gravel", "kyr_core:gravel", "kyr_core:dirt"},
                  "kyr_core:coarse_dirt 4"},
              {Method::normal, 2, {"kyr_core:gravel", "kyr_core:dirt", "kyr_core:dirt", "kyr_core:gravel"},
                  "kyr_core:coarse_dirt 4"},
              {Method::normal, 3, {{}, {}, {}, {}, {}, "kyr_core:stripped_birch_bark"}, "kyr_core:birchwood 4"},
              {Method::normal, 3, {"kyr_core:wood", {}, "kyr_core:darkwood", {}, "kyr_core:birchwood", {}},
                  "kyr_core:bowl 4"},
              {Method::normal, 2, {{}, "kyr_core:iron_ingot", "kyr_core:iron_ingot", {}}, "kyr_tools:shears"},
              {Method::cooking, 1, {"kyr_core:redsand"}, "kyr_core:glass"},
              {Method::cooking, 1, {"kyr_core:stripped_oak"}, "kyr_core:charcoal_lump"},
              {Method::cooking, 1, {"kyr_core:tree_bark"}, ""},
              {Method::cooking, 1, {"kyr_raw_ores:raw_gold_block"}, "kyr_core:goldblock"},
              {Method::cooking, 1, {ItemStack("kyr_tools:sword_iron", 1, 9000)}, "kyr_core:iron_nugget"}})
        SAME(craft_result(row.method, row.width, row.cells).output.to_text(), row.output);
      SAME(craft_result(Method::fuel, 1, {"kyr_core:tree_bark"}).seconds, 15);
      SAME(craft_result(Method::fuel, 1, {"kyr_tools:axe_stone"}).seconds, 0);
    }};

}  // namespace
}  // namespace tarnwick::kyr_core
