// Whatever the creative inventory offers can be had in survival, too: from the land, from chests, creatures and fishing
// lines, and from what is made of these.
#include <filesystem>
#include "engine/mapgen/registered.h"
#include "engine/testing/check.h"
#include "kyr_core/kyr_core.h"
#include "kyr_honey/kyr_honey.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_oxidation/kyr_oxidation.h"
#include "kyr_potions/potions.h"
#include "kyr_stonecutter/kyr_stonecutter.h"
#include "kyr_tools/kyr_tools.h"

namespace tarnwick::survival {
namespace {

// Gathers what survival can reach until nothing new turns up, then holds it against the creative
// inventory and the achievements. One Haul has what stands in the land, another what the player
// can own; digging leads from the first to the second, and owned things go back into the first,
// since they can be placed and dug again. The dig, make, change and brew steps answer whether they
// found something new, which keeps the loop going. Amounts and chances are ignored: what can be
// had once is had. A Haul keeps resolved names, in order of arrival and in a set for lookup.
class Haul {
 public:
  // Asks matches about one item after the other, so this is the overload for what a recipe wants;
  // the one for strings takes nothing but the exact name.
  bool has(Name wanted) const {
    return std::ranges::any_of(items_, [&](Name item) { return matches(item, {wanted}); });
  }
  // The text is looked up as it is, while add stores resolved names: a name that resolve would
  // change is not found here.
  bool has(const std::string& item) const { return known_.contains(item); }
  // An item string. True when it is new.
  bool add(const std::string& text) {
    const ItemStack stack = ItemStack::read(text);
    // Turns away empty and unknown names, so callers may pass in whatever they come across without
    // checking it first.
    if (stack.empty() || !stack.known()) return false;
    const Name item = resolve(stack.name);
    // The set decides what is new, and only then does the list grow, so both hold the same names
    // and none twice.
    if (!known_.insert(item.str()).second) return false;
    items_.push_back(item);
    return true;
  }
  // A copy on purpose: callers add to the same haul while they loop over it, which would
  // invalidate iterators into items_.
  std::vector<Name> all() const { return items_; }

 private:
  std::vector<Name> items_;
  std::set<std::string> known_;
};

// Splits at the quotes and tries the pieces between literals, too; what is code rather than a name
// fails the test for a colon and blanks, or is unknown to add. An item string with a count, which
// has a blank in it, is skipped. A file that can't be read adds nothing.
void add_names_in(Haul& haul, const std::string& path) {
  const std::string text = read_file(path).value_or("");
  const std::vector<std::string> parts = split(text, "\"");
  for (const std::string& part : parts)
    if (contains(part, ":") && part.find_first_of(" \n") == std::string::npos) haul.add(part);
}

void add_schematic(Haul& haul, const Schematic* schematic) {
  if (!schematic) return;
  for (const Schematic::Cell& cell : schematic->cells) haul.add(cell.name.str());
}

// All that map generation places or puts into chests: what is registered, drawings, and whatever its sources name. What
// grows by itself is drawn, too.
void add_land(Haul& haul) {
  namespace fs = std::filesystem;
  // The path is relative, so the test has to run from the folder that contains games; elsewhere
  // the iterator throws.
  for (const auto& entry : fs::recursive_directory_iterator("games/tarnwick/mods")) {
    const std::string path = entry.path().string();
    const bool is_source = (path.ends_with(".cpp") || path.ends_with(".h")) && !path.ends_with("_test.cpp");
    // The schematic that is read here lives until the end of the statement, just long enough for
    // the call.
    if (path.ends_with(".mts") || path.ends_with(".vqs")) add_schematic(haul, read_schematic(path).get());
    if (is_source && (contains(path, "/MAPGEN/") || contains(path, "/kyr_fishing/"))) add_names_in(haul, path);
  }
  const Registered& land = registered_land();
  for (const RegisteredBiome& known : land.biomes) {
    const Biome& biome = known.biome;
    // Where a biome leaves one of these empty, add ignores it.
    for (const Name node : {biome.top, biome.filler, biome.stone, biome.water_top, biome.water, biome.river_water,
             biome.riverbed, biome.dust})
      haul.add(node.str());
  }
  for (const Ore& ore : land.ores) haul.add(ore.ore.str());
  for (const RegisteredDecoration& known : land.decorations) {
    for (const Name node : known.decoration.nodes) haul.add(node.str());
    add_schematic(haul, known.decoration.schematic);
  }
}

// These go straight to what the player owns, however rare a drop is, and armor that a mob may wear
// counts like a drop.
void add_creatures(Haul& haul) {
  for (const kyr_mobs::MobDef* mob : kyr_mobs::registered_mobs()) {
    for (const kyr_mobs::MobDrop& drop : mob->drops) haul.add(drop.name.str());
    for (const Name armor : mob->may_wear) haul.add(armor.str());
  }
}

bool add_drop(Haul& haul, Name node, const Drop& drop) {
  bool is_new = false;
  switch (drop.kind) {
    case Drop::none: break;
    case Drop::itself: is_new = haul.add(node.str()); break;
    case Drop::item: is_new = haul.add(drop.item_text.str()); break;
    case Drop::table:
      // Each entry of the table counts, whatever its odds. The |= calls add each time; a || would
      // stop adding after the first new item.
      for (const DropEntry& entry : drop.entries)
        for (const Text& item : entry.items) is_new |= haul.add(item.str());
  }
  return is_new;
}

bool dig_all(Haul& nodes, Haul& haul) {
  bool is_new = false;
  // What is owned can be placed, so it is dug as well. The answer of add is dropped, because only
  // growth of the haul counts as progress.
  for (const Name item : haul.all()) nodes.add(item.str());
  for (const Name node : nodes.all()) {
    const ItemDef& def = item_def(node);
    if (def.kind != ItemKind::node) {
      is_new |= haul.add(node.str());  // it lay in a chest
      continue;
    }
    // A negative hardness means that digging is impossible, so such a node yields nothing, not
    // even under special tools. Nodes without the field count as 0 and are dug.
    if (def.fields[_kyr_hardness].value_or(0) < 0) continue;
    is_new |= add_drop(haul, node, def.drop);
    // Shears and silk touch are taken as given from the first round on, whether or not the haul
    // has them yet.
    for (const Field<OtherDrop>* other : {&_kyr_shears_drop, &_kyr_silk_touch_drop})
      if (const OtherDrop* drop = def.fields[*other]) {
        if (drop->itself) is_new |= haul.add(node.str());
        for (const Text& item : drop->items) is_new |= haul.add(item.str());
      }
    if (const FortuneDrop* drop = def.fields[_kyr_fortune_drop])
      for (const Text& item : drop->items) is_new |= haul.add(item.str());
    if (const List<Text>* crushed = def.fields[_wex_crushing_drop])
      for (const Text& item : *crushed) is_new |= haul.add(item.str());
  }
  return is_new;
}

// A recipe needs one of each ingredient, however many it asks for. What is made here serves the
// recipes further down at once; one further up that needs it has to wait for the next round.
bool make_all(Haul& haul, const std::vector<Recipe>& recipes) {
  bool is_new = false;
  for (const Recipe& recipe : recipes) {
    if (recipe.output.empty() || haul.has(recipe.output.name.str())) continue;
    // An empty item is a free place in the recipe and needs nothing.
    const auto is_there = [&](Name item) { return item.empty() || haul.has(item); };
    if (std::ranges::all_of(recipe.items, is_there)) is_new |= haul.add(recipe.output.name.str());
  }
  // The stonecutter has a list of its own: one block leads to each of its cuts, and their counts
  // don't matter.
  for (const auto& [block, cuts] : kyr_stonecutter::registered_recipes())
    if (haul.has(block))
      for (const auto& [cut, count] : cuts) is_new |= haul.add(cut);
  return is_new;
}

// What hands, weather and time make of things, beside what definitions say.
struct Work {
  // Leads one way only: having from gives to, and from is kept.
  const char *from, *to;
};
// A row may build on an earlier one: an empty bucket gives the water bucket, and that gives the
// bucket with a cod in the same pass. Another order would only cost more rounds.
constexpr Work works[] = {
    {"kyr_buckets:bucket_empty", "kyr_buckets:bucket_water"},
    {"kyr_buckets:bucket_empty", "kyr_buckets:bucket_river_water"},
    {"kyr_buckets:bucket_empty", "kyr_buckets:bucket_lava"},
    {"kyr_buckets:bucket_empty", "kyr_mobitems:milk_bucket"},
    {"kyr_buckets:bucket_water", "kyr_buckets:bucket_cod"},
    {"kyr_buckets:bucket_water", "kyr_buckets:bucket_salmon"},
    {"kyr_buckets:bucket_water", "kyr_buckets:bucket_tropical_fish"},
    {"kyr_buckets:bucket_water", "kyr_buckets:bucket_axolotl"},
    {"kyr_potions:glass_bottle", "kyr_potions:water"},
    {"kyr_potions:glass_bottle", "kyr_potions:river_water"},
    {"kyr_potions:glass_bottle", "kyr_honey:honey_bottle"},
    {"kyr_tools:shears", "kyr_honey:honeycomb"},
    {"kyr_farming:pumpkin", "kyr_farming:pumpkin_face"},
    {"kyr_farming:wheat_seeds", "kyr_farming:wheat_item"},
    {"kyr_farming:beetroot_seeds", "kyr_farming:beetroot_item"},
    {"kyr_farming:potato_item", "kyr_farming:potato_item_poison"},
    {"kyr_mobitems:feather", "kyr_throwing:egg"},
    {"kyr_anvils:anvil", "kyr_anvils:anvil_damage_1"},
    {"kyr_core:dirt", "kyr_mud:mud"},
    {"kyr_tools:shears", "kyr_beehives:bee_nest"},                       // with a gentle hand
    {"kyr_core:sand", "kyr_ocean:kelp"},                                 // it grows on the ground of the sea
    {"kyr_amethyst:amethyst_shard", "kyr_amethyst:small_amethyst_bud"},  // they grow where the shards do
    {"kyr_amethyst:amethyst_shard", "kyr_amethyst:medium_amethyst_bud"},
    {"kyr_amethyst:amethyst_shard", "kyr_amethyst:large_amethyst_bud"},
    {"kyr_sponges:sponge", "kyr_sponges:sponge_wet"},
    {"kyr_sponges:sponge", "kyr_sponges:sponge_wet_river_water"},
};

bool change_all(Haul& haul) {
  bool is_new = false;
  for (const Work& work : works)
    if (haul.has(std::string(work.from))) is_new |= haul.add(work.to);
  constexpr Field<Name> hardened{"_kyr_colorblocks_harden_to"};
  // The list is taken after the works above, so their results can change in the same pass. What is
  // added within this loop is not visited until the next: a block that oxidizes in three stages
  // may need three rounds.
  for (const Name item : haul.all()) {
    if (item.str().ends_with("_recovery")) is_new |= haul.add("kyr_compass:18_recovery");  // the needle turns
    for (const Field<Name>* change : {&kyr_core::_kyr_stripped_variant, &_kyr_oxidized_variant,
             &kyr_honey::_kyr_waxed_variant, &_kyr_upgrade_item, &hardened})
      if (const Name* changed = item_def(item).fields[*change]) is_new |= haul.add(changed->str());
  }
  return is_new;
}

// Tries each item on each potion: 1000 items with 50 potions among them make 50000 calls, which is
// why the main loop comes here last. Both lists are taken beforehand, so a new potion is brewed
// further only at the next call. Pairs that give an empty stack add nothing.
bool brew_all(Haul& haul) {
  bool is_new = false;
  std::vector<Name> potions;
  for (const Name item : haul.all())
    if (contains(item.str(), "kyr_potions:")) potions.push_back(item);
  for (const Name ingredient : haul.all())
    for (const Name potion : potions) is_new |= haul.add(kyr_potions::get_alchemy(ingredient, potion).name.str());
  return is_new;
}

// What only creative players have, and why.
struct Exception {
  // Several names are separated by single blanks. Where a list runs over several literals, each
  // but the last has to end in a blank, or two names would grow together.
  const char *names, *why;
};
constexpr Exception exceptions[] = {
    {"kyr_core:bedrock kyr_mobspawners:spawner kyr_portals:end_portal_frame kyr_amethyst:budding_amethyst_block",
        "stand in the land, but can't be taken along"},
    {"kyr_core:grass_path kyr_farming:soil", "become dirt again when they are dug"},
    {"kyr_end:chorus_plant", "falls apart into its fruit"},
    {"kyr_villages:stonebrickcarved", "drops the bricks that it looks like"},
    {"kyr_monster_eggs:monster_egg_stone kyr_monster_eggs:monster_egg_cobble kyr_monster_eggs:monster_egg_stonebrick "
     "kyr_monster_eggs:monster_egg_stonebrickcracked kyr_monster_eggs:monster_egg_stonebrickmossy "
     "kyr_monster_eggs:monster_egg_stonebrickcarved kyr_deepslate:infested_deepslate",
        "leave a silverfish"},
    {"corvels_commandblock:commandblock_off kyr_minecarts:command_block_minecart", "are for those who run a server"},
    {"kyr_deepslate:deepslate_tiles kyr_deepslate:deepslate_tiles_cracked kyr_deepslate:deepslatetileswall "
     "kyr_stairs:stair_deepslate_tiles kyr_stairs:slab_deepslate_tiles",
        "no recipe leads to the tiles"},
    {"kyr_sculk:catalyst kyr_sculk:sculk kyr_sculk:vein", "spread from catalysts, and no land has one"},
    {"kyr_mushrooms:red_mushroom_block_stem_full kyr_mushrooms:red_mushroom_block_cap_111111 "
     "kyr_mushrooms:brown_mushroom_block_stem_full kyr_mushrooms:brown_mushroom_block_cap_111111",
        "are ornaments: grown mushrooms show their pores"},
    {"kyr_potions:water_lingering", "nobody brews water"},
    {"kyr_flowers:double_grass kyr_flowers:double_fern", "become short grass under shears"},
    {"kyr:whatAdeal", "is reached by trading, which villagers don't do"},
};

// Holds names of items and of achievements alike, since both checks at the end use the same set.
std::set<std::string> find_exceptions() {
  std::set<std::string> all;
  for (const Exception& exception : exceptions)
    for (const std::string& name : split(exception.names, " ")) all.insert(name);
  return all;
}

// Those that are reached neither by making something that can be made nor by what any module does.
std::string unreachable_achievements(const Haul& haul, const std::set<std::string>& known) {
  namespace fs = std::filesystem;
  // The rows are found by how they are written: each begins with this text, and splitting there
  // cuts it off. From a row that starts with {"kyr:abc", the first piece is abc, and the id is put
  // together again as kyr:abc.
  const std::string home = "games/tarnwick/mods/HUD/kyr_achievements/kyr_achievements.cpp", start = "{\"kyr:";
  std::string deeds, missing;
  for (const auto& entry : fs::recursive_directory_iterator("games/tarnwick/mods")) {
    const std::string path = entry.path().string();
    // The table itself is left out, as it names each id and would make all of them look reached.
    if (path.ends_with(".cpp") && !path.ends_with("_test.cpp") && path != home) deeds += read_file(path).value_or("");
  }
  const std::vector<std::string> rows = split(read_file(home).value_or(""), start);
  // If the table moved or were written differently, there would be hardly a row to look at, and
  // nothing would be reported missing.
  CHECK(rows.size() > 40);
  // Row 0 is what stands before the first achievement.
  for (std::size_t i = 1; i < rows.size(); ++i) {
    const std::vector<std::string> texts = split(rows[i], "\"");
    const std::string id = cat("kyr:", texts[0]);
    // A quoted text of the row that looks like an item name is taken for the thing to be made. It
    // goes through matches, not through the exact lookup.
    const auto can_be_made = [&](const std::string& text) {
      const bool is_item = contains(text, ":") && text.find_first_of(" \n") == std::string::npos;
      return is_item && haul.has(Name(text));
    };
    // The quotes around the id belong to the search: without them kyr:abc would also be found
    // within kyr:abcd.
    if (known.contains(id) || contains(deeds, cat("\"", id, "\"")) || std::ranges::any_of(texts, can_be_made)) continue;
    missing += id + " ";
  }
  return missing;
}

const Test survival{
    "whatever the creative inventory offers can be had in survival", [] {
      Game game("tarnwick");
      // What stands in the land isn't owned yet; it reaches the haul only through dig_all.
      Haul land, haul;
      add_land(land);
      add_creatures(haul);
      const std::vector<Recipe> recipes = all_recipes();
      bool goes_on = true;
      // Ends because names are only added, and there is a limited number of known items. Brewing
      // is tried when a round of the others brought nothing; if it finds something, the others go
      // again, as a new potion may be part of a recipe.
      while (goes_on) {
        goes_on = dig_all(land, haul);
        goes_on |= make_all(haul, recipes);
        goes_on |= change_all(haul);
        if (!goes_on) goes_on = brew_all(haul);
      }
      const std::set<std::string> only_creative = find_exceptions();
      // An exception has to remain one: as soon as something in the list can be had, its name is
      // printed with that remark and the test fails, so the list can't go stale.
      for (const std::string& name : only_creative) SAME(cat(name, haul.has(name) ? " can be had" : ""), name);
      std::string missing;
      for (const ItemDef* def : all_items()) {
        // Items without a description, or in the group that hides them, are not part of what
        // creative players are offered.
        if (def->description.empty() || def->groups["not_in_creative_inventory"] != 0) continue;
        const std::string name = def->name.str();
        // Spawn eggs and light blocks are excused by their groups, so new ones need no entry in
        // the list.
        const bool is_exception =
            only_creative.contains(name) || def->groups["spawn_egg"] != 0 || def->groups["light_block"] != 0;
        if (haul.has(name) || is_exception) continue;
        missing += name + " ";
      }
      // The names are collected first, so that one failure shows everything that is missing.
      SAME(missing, "");
      SAME(unreachable_achievements(haul, only_creative), "");
    }};

}  // namespace
}  // namespace tarnwick::survival
