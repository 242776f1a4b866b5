// blocks.cpp: what the page of a block tells beyond that of any item.
#include "doc_items/parts.h"

namespace tarnwick::doc::sub::items {
namespace {

// The liquid type alone isn't enough: the block must also be in the group "liquid" and not in
// "fake_liquid". write_mining asks for the type only, so a fake liquid with a type is no liquid on
// this page but still gets no mining lines.
bool is_liquid(const ItemDef& def) {
  return def.liquid != Liquid::none && def.groups["liquid"] && !def.groups["fake_liquid"];
}

void write_solidity(Writer& page, const ItemDef& def) {
  page.line(S("Collidable: @1", def.walkable ? S("Yes") : S("No")));
  // Tools can be made to point at liquids, as the lookup tool is in liquid mode, so a plain "No"
  // would be wrong for them.
  if (def.pointable) page.line(S("Pointable: Yes"));
  else page.line(is_liquid(def) ? S("Pointable: Only by special items") : S("Pointable: No"));
}

void write_liquid(Writer& page, const ItemDef& def) {
  if (!is_liquid(def)) return;
  page.line(S("This block is a liquid with these properties:"));
  page.line(def.renewable ? S("• Renewable") : S("• Not renewable"));
  // The range is told as a number only if the liquid spreads at all; 0 means that it stays where
  // it is.
  if (def.liquid_range == 0) page.line(S("• No flowing"));
  else page.line(S("• Flowing range: @1", int(def.liquid_range)));
  page.line(S("• Viscosity: @1", def.viscosity));
}

// Zero or negative values of damage and drowning write nothing, and 1 has a sentence of its own
// for the singular.
void write_damage(Writer& page, const ItemDef& def) {
  if (const int damage = def.damage_per_second; damage > 1)
    page.line(S("This block causes a damage of @1 hit points per second.", damage));
  else if (damage == 1) page.line(S("This block causes a damage of @1 hit point per second.", damage));
  if (const int damage = def.drowning; damage > 1)
    page.line(
        S("This block decreases your breath and causes a drowning damage of @1 hit points every 2 seconds.", damage));
  else if (damage == 1)
    page.line(
        S("This block decreases your breath and causes a drowning damage of @1 hit point every 2 seconds.", damage));
  // The group holds a change in percent: 25 reads "increased by 25%", -40 "reduced by 40%", and
  // -100 or less cancels the damage. The test for -100 has to stand before the one for negative
  // values, or it would never be reached.
  if (const int percent = def.groups["fall_damage_add_percent"]; percent > 0)
    page.line(S("The fall damage on this block is increased by @1%.", percent));
  else if (percent <= -100) page.line(S("This block cancels any fall damage."));
  else if (percent < 0) page.line(S("The fall damage on this block is reduced by @1%.", -percent));
}

void write_movement(Writer& page, const ItemDef& def) {
  if (def.groups["disable_jump"] == 1) page.line(S("You cannot jump while standing on this block."));
  if (def.climbable) page.line(S("This block can be climbed."));
  if (const int percent = def.groups["bouncy"])
    page.line(S("This block will make you bounce off with an elasticity of @1%.", percent));
  if (def.groups["slippery"]) page.line(S("This block is slippery."));
  // Sentences of other modules about movement are added here and not by write_block, whose row for
  // this section has an empty kind. With a kind there too they would appear twice. They also
  // vanish along with the section when it isn't shown.
  page += factoid_custom("nodes", "movement", def);
}

// Silence is only claimed for what can be done with the block: a block that isn't walkable says
// nothing of steps, one that can't be dug nothing of mining, and air nothing of building. Mining
// and building each need both of their sounds to be empty.
void write_silence(Writer& page, const ItemDef& def) {
  const auto silent = [](const Sound& sound) { return sound.name.empty(); };
  const bool walking = def.walkable && silent(def.sounds.footstep);
  const bool mining = def.diggable && silent(def.sounds.dig) && silent(def.sounds.dug);
  const bool building = def.name != "air" && silent(def.sounds.place) && silent(def.sounds.place_failed);
  if (walking && mining && building)
    return page.line(S("This block is completely silent when walked on, mined or built."));
  // Only this pair has a joint sentence. Walking and mining without building, for example, give
  // two separate lines.
  if (mining && building) return page.line(S("This block is completely silent when mined or built."));
  if (walking) page.line(S("Walking on this block is completely silent."));
  if (mining) page.line(S("Mining this block is completely silent."));
  if (building) page.line(S("Building this block is completely silent."));
}

void write_gravity(Writer& page, const ItemDef& def) {
  if (def.groups["falling_node"] == 1) page.line(S("This block is affected by gravity and can fall."));
}

// Some blocks drop themselves: their handlers do it, and their definitions name nothing.
bool leaves_something(const ItemDef& def) {
  // The list mixes groups and single blocks. A block that drops itself through its handlers has to
  // be matched here, or its page would say that it drops nothing.
  constexpr Name drop_themselves[] = {"group:bed", "group:beehive", "group:campfire", "group:lit_campfire",
      "group:shulker_box", "kyr_banners:standing_banner", "kyr_banners:hanging_banner", "kyr_enchanting:table"};
  return def.drop.kind != Drop::none || matches(def.name, drop_themselves);
}

void write_destruction(Writer& page, const ItemDef& def) {
  if (def.buildable_to) {
    page.line(S("Building another block at this block will place it inside and replace it."));
    if (def.walkable) page.line(S("Falling blocks can go through this block; they destroy it when doing so."));
  }
  // A falling block can only end up inside a block that isn't walkable. It then either replaces
  // that block, if it is buildable_to, or breaks on it.
  if (!def.walkable)
    page.line(def.buildable_to ? S("This block is destroyed when a falling block ends up inside it.")
                               : S("A falling block that lands on it breaks and drops as an item."));
  // Wall-mounted blocks depend on whichever side they hang on, the others on the block below. For
  // the latter, leaves_something decides whether losing the support reads as dropping or as being
  // destroyed.
  if (def.groups["attached_node"] == 1) {
    if (def.byte_kind == ByteKind::wall_mounted)
      page.line(S("This block will drop as an item when it is not attached to a surrounding block."));
    else if (leaves_something(def))
      page.line(S("This block will drop as an item when no collidable block is below it."));
    else page.line(S("This block will be destroyed when no collidable block is below it."));
  }
  if (def.floodable) page.line(S("Liquids can flow into this block and destroy it."));
}

void write_light(Writer& page, const ItemDef& def) {
  // Levels 1 to 3 count as a faint glow, 4 and above as a light source, and 0 writes nothing.
  if (def.light_source > 3) page.line(S("This block is a light source with a light level of @1.", def.light_source));
  else if (def.light_source > 0) page.line(S("This block glows faintly with a light level of @1.", def.light_source));
  // Both properties together have their own sentence, so this test must come before the single
  // ones.
  if (def.light_passes && def.sunlight_passes)
    page.line(S("This block allows light to propagate with a small loss of brightness, and sunlight can even go "
                "through losslessly."));
  else if (def.light_passes) page.line(S("This block allows light to propagate with a small loss of brightness."));
  else if (def.sunlight_passes) page.line(S("This block allows sunlight to propagate without loss in brightness."));
}

// The list may name blocks as well as groups. They are sorted into two lists, each with its own
// sentence, and a list that stays empty writes none.
void write_connections(Writer& page, const ItemDef& def) {
  std::vector<std::string> blocks;
  std::vector<Name> groups;
  for (const Name other : def.connects_to) {
    if (!other.starts_with("group:")) {
      // An override of the name goes before the item's usual name.
      const Text* name = name_override(other);
      blocks.push_back(name ? name->str() : item_name(other));
    } else if (const Name group = other.text() + 6; std::ranges::find(groups, group) == groups.end()) {
      // The 6 characters of "group:" are cut off above, so "group:stone" is kept as "stone". A
      // group named twice is listed once.
      groups.push_back(group);
    }
  }
  if (!blocks.empty()) {
    const std::string all = join(blocks, S(", "));
    page.line(blocks.size() == 1 ? S("This block connects to this block: @1.", all)
                                 : S("This block connects to these blocks: @1.", all));
  }
  // The count comes from groups_to_string and not from the list, and it picks the singular, the
  // plural or no line.
  if (const auto [all, count] = groups_to_string(groups); count)
    page.line(count == 1 ? S("This block connects to blocks of the @1 group.", all)
                         : S("This block connects to blocks of the following groups: @1.", all));
}

void write_mining(Writer& page, const ItemDef& def) {
  if (!def.pointable || def.liquid != Liquid::none) return;
  // Of all the groups of the block only those known as mining groups are kept, in the order of the
  // definition.
  std::vector<Group> ratings;
  for (const Group& group : def.groups)
    if (mining_groups().contains(group.name)) ratings.push_back(group);
  const bool has_none = ratings.empty() && !mining_groups().contains("dig_immediate"),
             drops = def.drop.kind != Drop::none;
  const int immediate = def.groups["dig_immediate"];
  // A dig_immediate of 2 or 3 goes before the checks for blocks that can't be mined. In each case
  // the wording turns from "mined" to "destroyed" if the definition names no drop.
  if (immediate == 2)
    page.line(drops ? S("This block can be mined by any mining tool in half a second.")
                    : S("This block can be destroyed by any mining tool in half a second."));
  else if (immediate == 3)
    page.line(drops ? S("This block can be mined by any mining tool immediately.")
                    : S("This block can be destroyed by any mining tool immediately."));
  else if (!def.diggable || has_none || def.groups["immortal"] == 1 || def.groups["unbreakable"] == 1)
    page.line(drops ? S("This block cannot be mined by ordinary mining tools.")
                    : S("This block cannot be destroyed by ordinary mining tools."));
  // With a value of 3 any tool works at once, so ratings and toughness would tell nothing more. A
  // value of 2 doesn't end the page here by itself.
  if (immediate == 3 || has_none) return;
  page.line(S("This block can be mined by mining tools which match any of the following mining ratings and its "
              "toughness level."));
  page.line(S("Mining ratings:"));
  for (const Group& group : ratings) page.line(S("• @1: @2", get_group_name(group.name), group.rating));
  page.line(S("Toughness level: @1", def.groups["level"]));
}

// Drops by chance
struct Likely {
  // The finished text of all items of one entry, as items_text made it.
  std::string items;
  // From 0 to 1; with_chance turns it into percent.
  double chance;
};

// Stacks of the same item are added up at the place of the first: "a 2", "b" and "a" give 3×a and
// b. Empty stacks are passed over, so the result may be an empty string, which table_text takes as
// a sign to leave the entry out.
std::string items_text(const List<Text>& items) {
  std::vector<std::pair<Name, int>> counts;
  for (const Text item : items) {
    const ItemStack stack = ItemStack::read(item);
    if (stack.empty()) continue;
    const auto known = std::ranges::find(counts, stack.name, &std::pair<Name, int>::first);
    if (known == counts.end()) counts.emplace_back(stack.name, stack.count);
    else known->second += stack.count;
  }
  std::vector<std::string> texts;
  for (const auto& [item, count] : counts)
    texts.push_back(count == 1 ? item_name(item) : S("@1×@2", count, item_name(item)));
  return join(texts, S(" and "));
}

// A chance of 1/4 reads "(25%)", 1/3 is rounded and reads "(ca. 33%)", and 1/250, being 0.4%,
// reads "(<0.5%)". The small tolerance keeps rounding errors of the division from turning an exact
// percentage into an approximate one.
std::string with_chance(const Likely& entry) {
  const double percent = 100 * entry.chance, whole = std::nearbyint(percent);
  if (percent < 0.5 - 1e-9) return S("@1 (<0.5%)", entry.items);
  return std::abs(percent - whole) < 1e-9 ? S("@1 (@2%)", entry.items, whole) : S("@1 (ca. @2%)", entry.items, whole);
}

// With max_items 1 the entries are tried in order and the first that succeeds ends the draw, so a
// later one also needs all before it to fail. Rarities 20, 16 and 1 give 5%, then 0.95 × 6.25% =
// 5.94%, then the remaining 89.06%. With another max_items each entry is shown with its own
// chance.
std::string table_text(const Drop& drop) {
  std::vector<Likely> entries;
  double untaken = 1;  // the chance that none of the entries before was taken
  for (const DropEntry& entry : drop.entries) {
    // A rarity below 1 counts as 1, which avoids dividing by zero and keeps the chance from
    // exceeding 1.
    const double chance = 1 / std::max(1.0, double(entry.rarity));
    const double now = drop.max_items == 1 ? chance * untaken : chance;
    // This comes before the check for items on purpose: an entry that gives nothing still uses up
    // its share of the draw. After an entry that is certain the value is 0, so with max_items 1
    // those behind it are left out.
    untaken *= 1 - chance;
    if (const std::string items = items_text(entry.items); now > 0 && !items.empty()) entries.push_back({items, now});
  }
  // The likeliest come first, and equal chances keep their order from the definition. With more
  // than one drop allowed the order of the definition stays.
  if (drop.max_items <= 1) std::ranges::stable_sort(entries, std::greater(), &Likely::chance);
  std::vector<std::string> texts;
  // A single entry that is certain is named without "(100%)".
  for (const Likely& entry : entries)
    texts.push_back(drop.entries.size() == 1 && entry.chance == 1 ? entry.items : with_chance(entry));
  const std::string all = join(texts, S(", "));
  if (!drop.max_items) return S("This block will drop the following items when mined: @1.", all);
  if (drop.max_items > 1)
    return S("This block will randomly drop up to @1 drops of the following possible drops when mined: @2.",
        drop.max_items, all);
  return drop.entries.size() == 1
             ? S("This block will drop the following when mined: @1.", all)
             : S("This block will randomly drop one of the following when mined: @1.", all);
}

void write_drops(Writer& page, const ItemDef& def) {
  if (def.name == "air") return;
  // Blocks that drop themselves through handlers get no line here, though their definition names
  // no drop.
  if (!leaves_something(def)) page.line(S("This block won't drop anything when mined."));
  if (def.drop.kind == Drop::table) page.line(table_text(def.drop));
  if (def.drop.kind != Drop::item) return;
  const ItemStack stack = ItemStack::read(def.drop.item_text);
  // Dropping itself is what one expects of a block, so it isn't mentioned.
  if (stack.name == def.name) return;
  page.line(
      stack.count > 1 ? S("This block will drop the following when mined: @1×@2.", stack.count, item_name(stack.name))
                      : S("This block will drop the following when mined: @1.", item_name(stack.name)));
}

// In their order on the page, with the sentences of other modules that follow.
// Those about movement belong to the section.
constexpr struct {
  // The name that is_shown is asked about; empty for a row that has no section of its own.
  Name core;
  // Null if the row only makes room for other modules; write_block tests it before calling.
  void (*write)(Writer&, const ItemDef&);
  // The kind under which other modules add sentences to this row; if empty, none are asked for
  // here.
  Name kind;
} sections[] = {
    {"basics", write_solidity, ""},
    {"liquid", write_liquid, ""},
    {"node_damage", write_damage, "damage"},
    {"node_movement", write_movement, ""},
    {"sounds", write_silence, "sound"},
    {"gravity", write_gravity, "gravity"},
    {"drop_destroy", write_destruction, "drop_destroy"},
    {"light", write_light, "light"},
    {"connects_to", write_connections, ""},
    {"", nullptr, "mining"},
    {"node_mining", write_mining, ""},
    {"drops", write_drops, "drops"},
};

}  // namespace

// Walks the table once, so the order of its rows is the order on the page. Hiding a section with
// is_shown drops only its own text; the sentences of other modules for that row's kind are still
// added.
void write_block(Writer& page, const ItemDef& def) {
  for (const auto& [core, write, kind] : sections) {
    if (write && is_shown(core)) write(page, def);
    if (!kind.empty()) page += factoid_custom("nodes", kind, def);
    // The row "mining" ends just its line, so that what other modules say about mining stands in
    // one paragraph with the section "node_mining" that follows. For that, the two rows must stay
    // next to each other.
    if (kind == "mining") page.end_line();
    else page.end_paragraph();
  }
}

}  // namespace tarnwick::doc::sub::items
