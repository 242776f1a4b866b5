// kyr_doc.cpp: the help pages of items tell the rules of this game, and a button of the inventory opens the help.
#include "doc_items/doc_items.h"
#include "kyr_tools/kyr_tools.h"
#include "tt/numbers.h"
#include "tt/words.h"

namespace tarnwick::kyr_doc {
namespace {

using tt::add_line;

constexpr Name blocks = "nodes", tools = "tools", all = "";

// Like the other writers of this table, answers an empty text when the rule doesn't apply to the
// item.
std::string dig_by_water(const ItemDef& def) {
  return def.groups["dig_by_water"] > 0
             ? S("Water can flow into this block and cause it to drop as an item.").str()
             : "";
}

std::string hoeing(const ItemDef& def) {
  switch (def.groups["cultivatable"]) {
    case 1: return S("This block can be turned into dirt with a hoe.").str();
    case 2: return S("This block can be turned into farmland with a hoe.").str();
    default: return "";
  }
}

// Asks only whether the group is there; its rating plays no part, unlike in hoeing(), where 1
// means dirt and 2 farmland.
std::string path_making(const ItemDef& def) {
  return def.groups.has("path_creation_possible")
             ? S("This block can be turned into grass path with a shovel.").str()
             : "";
}

// Several of these may hold for one block, so each sentence ends its own line. The two about
// saplings exclude each other, and a rating other than 1 or 2 gives neither.
std::string soil(const ItemDef& def) {
  std::string text;
  const int saplings = def.groups["soil_sapling"];
  if (saplings == 2) text += cat(S("This block acts as a soil for all saplings."), "\n");
  if (saplings == 1) text += cat(S("This block acts as a soil for some saplings."), "\n");
  if (def.groups.has("soil_sugarcane")) text += cat(S("Sugar canes will grow on this block."), "\n");
  if (def.groups.has("soil_nether_wart")) text += cat(S("Nether wart will grow on this block."), "\n");
  return text;
}

// The rating of leafdecay is itself the distance told to the player: a rating of 6 reads "within a
// distance of 6".
std::string decay(const ItemDef& def) {
  if (!def.groups.has("leafdecay")) return "";
  const int distance = def.groups["leafdecay"];
  // A table of drops always counts. A single item counts only if it is something other than the
  // block itself, and a block of any other kind of drop gets the shorter sentence.
  const bool drops =
      def.drop.kind == Drop::table ||
      (def.drop.kind == Drop::item && ItemStack::read(def.drop.item_text).name != def.name);
  return drops ? S("This block quickly decays when there is no wood block of any species within a distance of @1. When "
                   "decaying, it disappears and may drop one of its regular drops. The block does not decay when the "
                   "block has been placed by a player.",
                     distance)
               : S("This block quickly decays and disappears when there is no wood block of any species within a "
                   "distance of @1. The block does not decay when the block has been placed by a player.",
                     distance);
}

// The ratings choose between two lists of ground; any other rating says nothing, so a new kind of
// plant needs a case here.
std::string flower_place(const ItemDef& def) {
  switch (def.groups["place_flowerlike"]) {
    case 1:
      return S("This plant can only grow on grass blocks and dirt. To survive, it needs to have an unobstructed view "
               "to the sky above or be exposed to a light level of 8 or higher.")
          .str();
    case 2:
      return S("This plant can grow on grass blocks, podzol, dirt and coarse dirt. To survive, it needs to have an "
               "unobstructed view to the sky above or be exposed to a light level of 8 or higher.")
          .str();
    default: return "";
  }
}

std::string flammable(const ItemDef& def) {
  return def.groups["flammable"] > 0 ? S("This block is flammable.").str() : "";
}
std::string destroys_items(const ItemDef& def) {
  return def.groups.has("destroys_items") ? S("This block destroys any item it touches.").str() : "";
}

// The group food picks the verb: 2 is eaten, 3 is drunk, anything else is consumed. For food a
// line about a full hunger bar is always written, for the rest only when it forbids. With food=3
// and can_eat_when_full=1 the text is thus how to drink, then the wait of 2 seconds, unless
// no_eat_delay is 1.
std::string eating(const ItemDef& def) {
  // An item with a usage help of its own gets nothing from here, or its page would explain the use
  // twice.
  if (!def.groups.has("eatable") || def.fields[_doc_items_usagehelp]) return "";
  const bool when_full = def.groups["can_eat_when_full"] == 1;
  std::string text;
  if (const int food = def.groups["food"]; food == 2) {
    text = S("To eat it, wield it, then hold the right mouse button (“place 2”).").str();
    add_line(text,
        when_full ? S("You can eat this even when your hunger bar is full.")
                  : S("You cannot eat this when your hunger bar is full."));
  } else {
    text = (food == 3 ? S("To drink it, wield it, then hold the right mouse button (“place 2”).")
                      : S("To consume it, wield it, then hold the right mouse button (“place 2”)."))
               .str();
    if (!when_full)
      add_line(text,
          food == 3 ? S("You cannot drink this when your hunger bar is full.")
                    : S("You cannot consume this when your hunger bar is full."));
  }
  if (def.groups["no_eat_delay"] != 1)
    add_line(text, S("You have to wait for around 2 seconds before you can eat or drink again."));
  return text;
}

// The rating of eatable is the number of hunger points. An item may be eatable with a rating of 0:
// eating() then still explains the use, but no points are listed here.
std::string food_values(const ItemDef& def) {
  std::string text;
  if (const int hunger = def.groups["eatable"]; hunger > 0) add_line(text, S("Hunger points restored: @1", hunger));
  if (const double saturation = def.fields[_kyr_saturation].value_or(0); saturation > 0)
    add_line(text, S("Saturation points restored: @1", tt::decimals(saturation, 1)));
  return text;
}

// The slots are asked one by one, so an item in more than one of these groups gets a line for
// each.
std::string armor_slot(const ItemDef& def) {
  std::string text;
  if (def.groups["armor_head"] > 0) text += cat(S("It can be worn on the head."), "\n");
  if (def.groups["armor_torso"] > 0) text += cat(S("It can be worn on the torso."), "\n");
  if (def.groups["armor_legs"] > 0) text += cat(S("It can be worn on the legs."), "\n");
  if (def.groups["armor_feet"] > 0) text += cat(S("It can be worn on the feet."), "\n");
  return text;
}

// Points and uses are independent: either line may stand alone. The first ends its line itself so
// that the second can follow.
std::string armor_values(const ItemDef& def) {
  std::string text;
  if (const int points = def.groups["kyr_armor_points"]; points > 0) text += S("Armor points: @1", points) + "\n";
  if (const int uses = def.groups["kyr_armor_uses"]; uses > 0) text += S("Armor durability: @1", uses);
  return text;
}

// Writes one line for each material, in the order of the list; without the field there is no text.
std::string repair(const ItemDef& def) {
  std::string text;
  const List<Name>* materials = def.fields[_repair_material];
  if (!materials) return "";
  // The cases go from the particular to the general. A known item with a description is named by
  // it, "group:wood" has a sentence of its own and so must be asked before the other groups, and
  // those show their name without the 6 characters of "group:". A material that fits none of these
  // adds no line.
  for (const Name material : *materials) {
    if (const ItemDef* item = find_item(material); item && !item->description.empty())
      add_line(text, S("This item can be repaired at an anvil with: @1.", ItemStack(material).short_description()));
    else if (material == "group:wood")
      add_line(text, S("This item can be repaired at an anvil with any wooden planks."));
    else if (material.starts_with("group:"))
      add_line(text, S("This item can be repaired at an anvil with any item in the “@1” group.", material.text() + 6));
  }
  return text;
}

std::string no_rename(const ItemDef& def) {
  return def.groups["no_rename"] == 1 ? S("This item cannot be renamed at an anvil.").str() : "";
}
std::string crushing(const ItemDef& def) {
  return def.groups["crush_after_fall"] == 1 ? S("This block crushes any block it falls into.").str() : "";
}
// By the formula a fall of 1 block gives 1×2−2 = 0, one of 5 gives 8, and the limit of 40 is
// reached at 21 blocks. This is only the wording; a change of the damage itself has to be repeated
// here.
std::string falling_damage(const ItemDef& def) {
  if (def.groups["crush_after_fall"] != 1) return "";
  return S("When this block falls deeper than 1 block, it causes damage to any player it hits. The damage dealt is "
           "B×2−2 hit points with B = number of blocks fallen. The damage can never be more than 40 HP.")
      .str();
}

// Lists the tools that can mine the block, or gives an empty text without the heading if there are
// none. The blank line at the end sets the list apart from the hardness that mining() adds.
std::string diggers(const ItemDef& def) {
  const struct {
    Name group;
    Text tools[5];
  } families[] = {
      // The best ones first.
      {"pickaxey",
          {S("Diamond Pickaxe"), S("Iron Pickaxe"), S("Stone Pickaxe"), S("Golden Pickaxe"), S("Wooden Pickaxe")}},
      {"axey", {S("Diamond Axe"), S("Iron Axe"), S("Stone Axe"), S("Golden Axe"), S("Wooden Axe")}},
      {"shovely", {S("Diamond Shovel"), S("Iron Shovel"), S("Stone Shovel"), S("Golden Shovel"), S("Wooden Shovel")}},
  };
  std::string text;
  const auto add = [&](Text tool) { text += cat("• ", tool, "\n"); };
  // A rating of n leaves the best 6−n tools, which is why their order matters: 1 lists all five, 3
  // lists diamond, iron and stone, 5 only diamond. The clamp keeps the loop within the five names
  // for ratings below 1, and from 6 on nothing is listed. A rating of 0 skips the family.
  for (const auto& [group, tools] : families)
    if (const int level = def.groups[group])
      for (int i = 0; i < std::clamp(6 - level, 0, 5); ++i) add(tools[i]);
  // The two groups are asked together so that a block in both names the tool once; the same goes
  // for the sword.
  if (def.groups.has("shearsy") || def.groups.has("shearsy_wool")) add(S("Shears"));
  if (def.groups.has("swordy") || def.groups.has("swordy_cobweb")) add(S("Sword"));
  if (def.groups.has("handy")) add(S("Hand"));
  return text.empty() ? "" : cat(S("This block can be mined by:"), "\n", text, "\n");
}

// A dig_immediate of 3 replaces the whole list of tools by one sentence. The hardness follows in
// either case.
std::string mining(const ItemDef& def) {
  std::string text =
      def.groups["dig_immediate"] == 3 ? cat(S("This block can be mined instantly by any tool."), "\n") : diggers(def);
  const double hardness = def.fields[_kyr_hardness].value_or(0);
  // Here -1 is a mark for what can't be mined and not a measure, so it is shown as ∞. A block
  // without the field counts as 0.
  text += hardness == -1 ? S("Hardness: ∞").str() : S("Hardness: @1", tt::decimals(hardness, 2));
  // A block without the field counts as 0 and gets no line; 1000 itself is already enough.
  if (def.fields[_kyr_blast_resistance].value_or(0) >= 1000)
    add_line(text, S("This block will not be destroyed by TNT explosions."));
  return text;
}

// There are three outcomes: no field gives no text, `itself` wins over any listed items, and
// otherwise the items are joined into one sentence. An empty list gives no text rather than a
// sentence without an end.
std::string shears_drop(const ItemDef& def) {
  const OtherDrop* drop = def.fields[_kyr_shears_drop];
  if (!drop) return "";
  if (drop->itself) return S("This block drops itself when mined by shears.").str();
  std::vector<std::string> items;
  for (const Text item : drop->items) {
    const ItemStack stack = ItemStack::read(item);
    const std::string name = stack.short_description();
    // The count is told only when it is above one: a stack of 3 reads "3×" and the name, a single
    // item just the name.
    items.push_back(stack.count > 1 ? S("@1×@2", stack.count, name) : name);
  }
  return items.empty() ? "" : S("This block drops the following when mined by shears: @1", join(items, S(", ")));
}

// Tells nothing for an item that has no groups to dig with, even if it is a weapon; melee() looks
// after those.
std::string digging(const ItemDef& def) {
  if (!def.tool || !def.tool->groups.size()) return "";
  std::string text = cat(S("This tool is capable of mining."), "\n");
  if (const Text word = tt::dig_speed(def.groups["dig_speed_class"]); !word.empty())
    text += S("Mining speed: @1", word) + "\n";
  // There is at least one group, as the first line has made sure. The durability of the whole tool
  // is told by this first one.
  const DigGroup& digs = def.tool->groups[0];
  // No line for a tool whose uses aren't above 0, nor for one that describes its durability in a
  // field of its own.
  if (digs.uses > 0 && !def.fields[_doc_items_durability]) {
    const double uses = tt::uses_at(digs);
    text += S("Durability: @1", uses < tt::unlimited_uses ? S("@1 uses", uses) : S("Unlimited uses").str()) + "\n";
  }
  return text + S("Block breaking strength: @1", def.tool->max_drop_level) + "\n\n\n";
}

// Only the damage against "fleshy" is told. A tool without that entry isn't described as a weapon,
// whatever other damage it does.
std::string melee(const ItemDef& def) {
  if (!def.tool) return "";
  const auto hits = std::ranges::find(def.tool->damage, Name("fleshy"), &DamageGroup::name);
  if (hits == def.tool->damage.end()) return "";
  return cat(S("This is a melee weapon that deals damage by punching."), "\n", S("Maximum damage: @1 HP", hits->amount),
      "\n", S("Full punch interval: @1 s", tt::decimals(def.tool->interval, 1)), "\n");
}

// Ties each writer to the category and kind of help it belongs to. Rows may share a kind, and
// load() registers them from top to bottom. A new rule needs a function that answers an empty text
// for items it doesn't concern, and a row here.
constexpr struct {
  Name category, kind;
  std::string (*text)(const ItemDef&);
} factoids[] = {
    {blocks, "drop_destroy", dig_by_water},
    {blocks, "groups", hoeing},
    {blocks, "groups", path_making},
    {blocks, "groups", soil},
    {blocks, "groups", decay},
    {blocks, "groups", flower_place},
    {blocks, "groups", flammable},
    {blocks, "groups", destroys_items},
    {all, "use", eating},
    {all, "groups", food_values},
    {all, "use", armor_slot},
    {all, "groups", armor_values},
    {all, "groups", repair},
    {all, "groups", no_rename},
    {blocks, "gravity", crushing},
    {blocks, "gravity", falling_damage},
    {blocks, "mining", mining},
    {blocks, "drops", shears_drop},
    {tools, "misc", digging},
    {tools, "misc", melee},
};

void load() {
  using namespace doc::sub::items;
  // mining() and digging() tell about the same matters in this game's own terms, so the general
  // texts would stand beside them as a second account.
  for (const Name replaced : {"node_mining", "tool_capabilities"}) disable_core_factoid(replaced);
  // `write` holds a copy of the function pointer, so the handler doesn't depend on the loop's
  // variable after the loop has moved on.
  for (const auto& [category, kind, text] : factoids)
    register_factoid(category, kind, [write = text](Name, const ItemDef& def) { return write(def); });
  // The name of the form isn't asked for: the button works on any form that has a field called
  // __kyr_doc. The answer is false whether or not it was pressed.
  on_form.add([](Player player, const std::string&, const FormFields& fields) {
    if (fields.has("__kyr_doc")) doc::show_doc(player.name());
    return false;
  });
}

// The factoids are registered with doc_items, so that module has to be named as needed before
// load() can run.
const Module module{"kyr_doc", {.needs = {"doc_items"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_doc
