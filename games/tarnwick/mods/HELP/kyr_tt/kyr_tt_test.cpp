/*
 * Checks whole tooltips against plain text, first those written into the item definitions at load
 * and then those of single stacks. The items under "try:" are made so that each brings out certain
 * branches of the snippets, while bows, potions and fireworks come from the game itself. As full
 * texts are compared, the order in which snippets are registered is tested too.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_potions/potions.h"
#include "tt/tt.h"

namespace tarnwick {
namespace {

// Colours are stripped and line breaks become "|", so an expected tooltip fits in one string.
std::string tooltip(Name item) { return join(split(plain_text(item_def(item).description), "\n"), "|"); }
// Takes the stack by value, so the caller's stack keeps its old description.
std::string refreshed(ItemStack stack) {
  tt::reload_itemstack_description(stack);
  return join(split(plain_text(stack.description()), "\n"), "|");
}

void define() {
  const auto node = [](const char* name, const ItemDef& def) {
    ItemDef block = def;
    // Some description is needed, else tt would leave the block without lines.
    block.description = "B";
    register_node(cat(":try:", name), block);
  };
  node("hot", {.light_source = 3, .damage_per_second = 2, .drowning = 1});
  // Exactly -100 has a wording of its own, unlike the -50 of the next block.
  node("soft", {.groups = {{"fall_damage_add_percent", -100}, {"bouncy", 80}}});
  // A negative value still counts as flammable for the tooltip, as only the presence of the group
  // is asked.
  node("hay", {.groups = {{"fall_damage_add_percent", -50}, {"flammable", -1}}});
  node("spikes", {.groups = {{"fall_damage_add_percent", 20}, {"slippery", 3}}});
  // Climbing and jumping are told in one line when both groups meet; "glue" has the second alone.
  node("net", {.groups = {{"disable_jump", 1}}, .climbable = true});
  node("glue", {.groups = {{"disable_jump", 1}}});
  const auto tool = [](const char* name, Groups groups, int uses, int level, const Fields& fields = {}) {
    register_tool(cat(":try:", name),
        {
            .description = "T",
            .groups = groups,
            .tool = keep(ToolCaps{
                .interval = 0.8,
                .max_drop_level = 2,
                .damage = {{"fleshy", 3}},
                .groups = {{.group = "choppy", .times = {1.0}, .uses = uses, .max_level = level}},
            }),
            .fields = fields,
        });
  };
  tool("pick", {{"dig_speed_class", 4}}, 60, 0);
  // The weapon group puts damage before digging, and the durability field suppresses the line with
  // the 60 uses.
  tool("blade", {{"weapon", 1}}, 60, 0, {_doc_items_durability("long")});
  // Enough uses for the tooltip to say "Unlimited uses" instead of a number.
  tool("lasting", {}, 30000, 1);
  // Has no tool capabilities, so its lines come from the armour snippets alone.
  register_tool(":try:helmet",
      {
          .description = "A",
          .groups = {{"armor_head", 1}, {"kyr_armor_points", 2}, {"kyr_armor_uses", 100}},
      });
}

const Test facts{
    "tooltips tell what blocks and tools do", [] {
      Game game("tarnwick", define);
      constexpr struct {
        Name item;
        const char* text;
      } all[] = {
          {"try:hot", "B|Contact damage: 2 per second|Drowning damage: 1|Luminance: 3"},
          {"try:soft", "B|No fall damage|Bouncy (80%)"},
          {"try:hay", "B|Fall damage: -50%|Flammable"},
          {"try:spikes", "B|Fall damage: +20%|Slippery"},
          {"try:net", "B|Climbable (only downwards)"},
          {"try:glue", "B|No jumping"},
          {"try:pick", "T|Mining speed: Fast|Durability: 60 uses|Block breaking strength: 2|Damage: 3|Full punch "
                       "interval: 0.80s"},
          {"try:blade", "T|Damage: 3|Full punch interval: 0.80s|Block breaking strength: 2"},
          {"try:lasting",
              "T|Durability: Unlimited uses|Block breaking strength: 2|Damage: 3|Full punch interval: 0.80s"},
          {"try:helmet", "A|Head armor|Armor points: 2|Armor durability: 100"},
          {"kyr_bows:bow", "Bow|Launches arrows|Durability: 385/385 uses"},
      };
      for (const auto& [item, text] : all) SAME(tooltip(item), text);
      // Half worn: 60 - 32768 * 60 / 65535 is just below 30 and is rounded to 30.
      CHECK(contains(refreshed({"try:pick", 1, 32768}), "|Durability: 30/60|"));
    }};

const Test stacks{
    "the tooltip of a stack knows its enchantments and the strength of a potion", [] {
      Game game("tarnwick", define);
      ItemStack helmet("try:helmet");
      kyr_enchanting::set_enchantments(helmet, {{"unbreaking", 3}});
      // Unbreaking 3 divides the 100 uses by 0.6 + 0.4 / 4 = 0.7, which gives 142 after rounding
      // down.
      CHECK(contains(refreshed(helmet), "|Armor durability: 142"));

      SAME(refreshed("kyr_potions:awkward"), "Awkward Potion|No effect");
      SAME(refreshed("kyr_potions:swiftness"), "Potion of Swiftness|Swiftness (3:00)|+20% running speed");
      // A splash potion lasts three quarters as long: 180 seconds become 135.
      SAME(refreshed("kyr_potions:swiftness_splash"), "Splash Potion of Swiftness|Swiftness (2:15)|+20% running speed");
      ItemStack strong("kyr_potions:swiftness");
      // Potent counts the levels above the first, so 1 is told as II.
      kyr_potions::set_strength(strong, {.potent = 1});
      SAME(refreshed(strong), "Potion of Swiftness II|Swiftness II (1:30)|+40% running speed");
      // A star without a stored effect is described as a generic one.
      SAME(refreshed("wex_fireworks:firework_star"), "Firework Star|Generic Firework Star");
    }};

}  // namespace
}  // namespace tarnwick
