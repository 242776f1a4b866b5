// doc_items.cpp: an entry for every block, tool and other item, and the pages of items and mobs.
#include "doc_items/parts.h"
#include "engine/server/clicks.h"
#include "kyr_mobs/kyr_mobs.h"
#include "tt/numbers.h"
#include "tt/words.h"

namespace tarnwick::doc::sub::items {
namespace {

// Key under which the hand has its definition, its entry among the tools and its name override.
// Pages treat it apart: it has no stack size, no fuel lookup and always its own picture.
constexpr Name hand = "";

// Lives as long as one game. The overrides start with names for the hand and air, and add_hand may
// replace the first. Code that prints the hand's name relies on that entry being there and does
// not test for null.
struct State {
  std::map<Name, Text> name_overrides{{hand, S("Hand")}, {Name("air"), S("Air")}};
  bool show_itemstrings = settings().flag("doc_items_show_itemstrings", false);
};
PerGame<State> state;

// The same sentence for the three kinds of items.
Text by_kind(Name category, Text of_block, Text of_tool, Text of_item) {
  // Any category other than nodes and tools falls through to the item sentence.
  return category == "nodes" ? of_block : category == "tools" ? of_tool : of_item;
}

void write_range(Writer& page, const ItemDef& def, const Player& reader) {
  // The reach is taken from the reader's own hand, so the same page can differ between players and
  // game modes. When find_player has given no player, the setting stands in, or 4.5 without one.
  const double hands = reader ? double(hand_of(reader).def().range) : settings().number("kyr_hand_range", 4.5);
  // An item with a range of its own shows just that number. Others reach as far as the hand, which
  // the page says by name, as in "Range: Hand (4.5)".
  if (def.name == hand || def.range.given()) page += S("Range: @1", def.name == hand ? hands : double(def.range));
  else page += S("Range: @1 (@2)", *name_override(hand), hands);
}

// Writes the opening part of an item page. The two texts come from the stored entry data, the rest
// from the definition at the time the page is opened. The "use" factoids stand between both.
void write_basics(Writer& page, Name category, const ItemPage& data, const ItemDef& def, const std::string& player) {
  if (!data.longdesc.empty()) {
    page += S("Description: @1", data.longdesc);
    page.end_paragraph();
  }
  if (!data.usagehelp.empty()) {
    page += S("Usage help: @1", data.usagehelp);
    page.end_paragraph();
  }
  page += factoid_custom(category, "use", def);
  page.end_paragraph();
  if (def.name != hand) page.line(S("Maximum stack size: @1", int(def.stack_max)));
  write_range(page, def, find_player(player));
  page.end_paragraph();
  if (def.liquids_pointable)
    page.line(by_kind(category, S("This block points to liquids."), S("This tool points to liquids."),
        S("This item points to liquids.")));
  if (def.on_use)
    page.line(by_kind(category,
        S("Punches with this block don't work as usual; melee combat and mining are either not possible or work "
          "differently."),
        S("Punches with this tool don't work as usual; melee combat and mining are either not possible or work "
          "differently."),
        S("Punches with this item don't work as usual; melee combat and mining are either not possible or work "
          "differently.")));
}

// Fills three lists in one pass over the dig groups and prints them afterwards, so that levels,
// times and durability each stay together under one heading. A list without lines loses its
// heading too.
void write_tool_capabilities(Writer& page, const ToolCaps& caps, bool with_durability) {
  Writer levels, times, durability;
  for (const DigGroup& digs : caps.groups) {
    const std::string group = get_group_name(digs.group);
    const int most = digs.max_level;
    levels.line(S("• @1: @2", group, most));
    // Times are stored by rating, with rating 1 at index 0. A rating beyond the end of the list,
    // or one with a negative time, cannot be dug and gets no line. For times {3.0} only rating 1
    // is told.
    for (int rating = 3; rating >= 1; --rating) {
      if (rating > static_cast<int>(digs.times.size()) || digs.times[rating - 1] < 0) continue;
      const double time = digs.times[rating - 1];
      // The longest time is the plain one, the shortest is divided by the maximum level. With 3.0
      // s and level 3 the line reads "1.0 s - 3.0 s". The max keeps a level of 0 from dividing by
      // zero.
      const std::string longest = tt::decimals(time, 1), shortest = tt::decimals(time / std::max(1, most), 1);
      // The rounded texts are compared, not the numbers, so a range whose ends look alike is
      // written as a single time.
      times.line(
          longest == shortest
              ? S("• @1, rating @2: @3 s", group, rating, shortest)
              : S("• @1, rating @2: @3 s - @4 s", group, rating, shortest, longest));
    }
    // Groups without a positive number of uses still show their levels and times, but no
    // durability.
    if (!with_durability || digs.uses <= 0) continue;
    // Uses depend on the level of the block, so each level from 0 up to the maximum gets a line; a
    // maximum of 3 gives four lines.
    for (int level = 0; level <= most; ++level) {
      const double uses = tt::uses_at(digs, level);
      durability.line(
          uses < tt::unlimited_uses
              ? S("• @1, level @2: @3 uses", group, level, uses)
              : S("• @1, level @2: Unlimited", group, level));
    }
  }
  if (!levels.text().empty()) {
    page.line(S("This tool is capable of mining."));
    page.line(S("Maximum toughness levels:"));
    page += levels.text();
  }
  if (!times.text().empty()) {
    page.line(S("Mining times:"));
    page += times.text();
  }
  if (!durability.text().empty()) {
    page.line(S("Durability:"));
    page += durability.text();
  }
  if (!levels.text().empty()) page.end_paragraph();
  // The weapon part needs at least one damage group. A tool that only digs ends here, and a weapon
  // that does not dig begins here, since all three lists were empty.
  if (!caps.damage.size()) return;
  page.line(S("This is a melee weapon which deals damage by punching."));
  page.line(S("Maximum damage per hit:"));
  for (const DamageGroup& damage : caps.damage) page.line(S("• @1: @2 HP", get_group_name(damage.name), damage.amount));
  page.line(S("Full punch interval: @1 s", tt::decimals(caps.interval, 1)));
}

// Counterpart of by_kind for sentences whose placeholders are already filled in and which are
// therefore plain strings.
std::string by_category(Name category, const std::string& block, const std::string& tool, const std::string& item) {
  if (category == "nodes") return block;
  return category == "tools" ? tool : item;
}

void write_groups(Writer& page, Name category, const ItemDef& def) {
  std::vector<Name> groups;
  // Only groups that notable_groups knows are told; the rest are left out silently. The order is
  // that of the definition.
  for (const Group& group : def.groups)
    if (notable_groups().contains(group.name)) groups.push_back(group.name);
  const auto [text, count] = groups_to_string(groups);
  // The count picks singular or plural wording. With no notable group neither condition holds and
  // nothing is written.
  if (count == 1)
    page.line(by_category(category, S("This block belongs to the @1 group.", text),
        S("This tool belongs to the @1 group.", text), S("This item belongs to the @1 group.", text)));
  if (count > 1)
    page.line(by_category(category, S("This block belongs to these groups: @1.", text),
        S("This tool belongs to these groups: @1.", text), S("This item belongs to these groups: @1.", text)));
}

void write_fuel(Writer& page, Name category, const ItemDef& def) {
  // The hand never goes through the recipe lookup; it gets a default result. Other items are asked
  // for as a fuel recipe with a single stack.
  const CraftResult burnt = def.name == hand ? CraftResult() : craft_result(Method::fuel, 1, {ItemStack(def.name)});
  if (burnt.seconds <= 0) return;
  // One second has a sentence of its own because "1 seconds" would be wrong.
  const std::string time = burnt.seconds == 1 ? S("1 second").str() : S("@1 seconds", burnt.seconds);
  page += by_category(category, S("This block can serve as a smelting fuel with a burning time of @1.", time),
      S("This tool can serve as a smelting fuel with a burning time of @1.", time),
      S("This item can serve as a smelting fuel with a burning time of @1.", time));
  // What remains after burning is told only if there is something and it is a different item from
  // the one burnt. The sentence starts with a space as it continues the same line.
  if (!burnt.rest.empty() && !burnt.rest[0].empty() && burnt.rest[0].name != def.name)
    page += S(" Using it as fuel turns it into: @1.", item_name(burnt.rest[0].name));
}

// Ends each item page. Factoids of the kinds "groups" and "misc" are written whether or not the
// core sections are disabled, since is_shown guards only the built-in text.
void write_footer(Writer& page, Name category, const ItemDef& def, const std::string& player) {
  page += factoid_custom(category, "groups", def);
  page.end_paragraph();
  if (is_shown("groups")) write_groups(page, category, def);
  page.end_paragraph();
  if (is_shown("fuel")) write_fuel(page, category, def);
  page.end_paragraph();
  page += factoid_custom(category, "misc", def);
  page.end_paragraph();
  // Disabling the section hides it from everybody. Otherwise the setting shows it to all, and
  // without the setting a player needs one of the two privileges. This is checked each time a page
  // is built.
  if (is_shown("itemstring") &&
      (state->show_itemstrings || has_privilege(player, "give") || has_privilege(player, "debug")))
    page += S("Itemstring: \"@1\"", def.name);
}

std::string page_text(std::string_view text) {
  return widgets::text(text, FORMSPEC::ENTRY_START_X, FORMSPEC::ENTRY_START_Y, FORMSPEC::ENTRY_WIDTH - 1.2);
}

// Picks the picture in this order: none for air, the wield image for the hand, an image given in
// the entry, and finally the item drawn from its itemstring.
std::string picture(const ItemPage& data) {
  if (data.itemstring == "air") return "";
  const std::string place = cat("[", FORMSPEC::ENTRY_END_X - 1, ",", FORMSPEC::ENTRY_START_Y, ";1,1;");
  const Text image = data.itemstring == hand ? item_def(hand).wield_image : data.image;
  // The hand stays in this branch even if its image is empty, so its itemstring is never handed to
  // item_image.
  if (data.itemstring == hand || !image.empty()) return cat("image", place, form_escape(image), "]");
  return cat("item_image", place, data.itemstring, "]");
}

constexpr const char* no_data = "label[0,1;NO DATA AVALIABLE!]";

// Builds the whole page anew on each call from the entry data, the current definition and the
// reader. The order of the calls below is the order of the sections.
std::string item_page(Name category, const std::any& any, const std::string& player) {
  // The pointer form of any_cast yields null instead of throwing when the entry holds another
  // type, which leads to the no_data label.
  const ItemPage* data = std::any_cast<ItemPage>(&any);
  if (!data) return no_data;
  const ItemDef& def = item_def(data->itemstring);
  // A durability text in the definition replaces the computed table: the table is then left out,
  // and the text is printed further down for tools.
  const Text* durability = def.fields[_doc_items_durability];
  Writer page;
  if (is_shown("basics")) write_basics(page, category, *data, def, player);
  page.end_line();
  if (is_shown("tool_capabilities") && def.tool)
    write_tool_capabilities(page, *def.tool, category == "tools" && !durability);
  page.end_paragraph();
  if (category == "nodes") write_block(page, def);
  if (category == "tools" && durability) {
    // A value that read_whole accepts is followed by the word "uses"; other text is printed as it
    // stands.
    page += read_whole(*durability) ? S("Durability: @1 uses", *durability) : S("Durability: @1", *durability);
    page.end_paragraph();
  }
  write_footer(page, category, def, player);
  return picture(*data) + page_text(page.text());
}

std::string mob_page(const std::any& any) {
  // Mob entries hold a pointer to the definition, not an ItemPage, hence the double dereference
  // below. The stored type has to match exactly, const included, and the pointer must not be null.
  const auto* data = std::any_cast<const kyr_mobs::MobDef*>(&any);
  if (!data) return no_data;
  const kyr_mobs::MobDef& mob = **data;
  Writer page;
  // The text is built by the caller even if the paragraph is then left out, so building it has to
  // work for missing values as well.
  const auto paragraph = [&](bool there, std::string_view text) {
    if (there) {
      page += text;
      page.end_paragraph();
    }
  };
  // Writes a heading and the items below it, or nothing for an empty list. The name argument
  // extracts the item name, since drops are structs while followed items are plain names.
  const auto items = [&](std::string_view heading, const auto& list, auto name) {
    if (!list.size()) return;
    page.line(heading);
    std::set<std::string> told;  // such as the music discs, which share a name
    for (const auto& each : list) {
      // An item without a definition is listed by its raw name.
      const std::string item = find_item(name(each)) ? ItemStack(name(each)).short_description() : name(each).str();
      if (told.insert(item).second) page.line(item);
    }
    page.end_paragraph();
  };
  paragraph(!mob.description.empty(), S("Description: @1", mob.description));
  paragraph(!mob.type.empty(), S("Type: @1", mob.type));
  paragraph(!mob.spawn_class.empty(), S("spawn class: @1", mob.spawn_class));
  paragraph(mob.jump, S("Can Jump"));
  // A flying mob with no listed medium counts as flying in air. If media are listed and air is not
  // among them, the page says that it swims.
  const bool in_air = !mob.fly_in.size() || std::ranges::count(mob.fly_in, Name("air"));
  paragraph(mob.fly, in_air ? S("Can Fly") : S("Can Swim"));
  items(S("drops: "), mob.drops, [](const kyr_mobs::MobDrop& drop) { return drop.name; });
  items(S("follows player when these items are held:"), mob.follow, [](Name item) { return item; });
  if (const Text* usagehelp = mob.fields[_doc_items_usagehelp]) paragraph(true, *usagehelp);
  return page_text(page.text());
}

// Gives 0 both when no durability is told and when the text is not a number.
double told_uses(const ItemDef& def) {
  const Text* told = def.fields[_doc_items_durability];
  return told ? read_number(*told).value_or(0) : 0;
}

// Where a tool stands in the list. The hand comes first. Then come those that dig, first the ones for one kind of
// block: sorted by that kind, the fastest and then the most lasting ones before others.
struct Rank {
  // The defaulted comparison goes through the members from top to bottom, so their order is the
  // sort order and moving one changes the list. False comes before true, which is why the flags
  // are worded negatively.
  bool is_no_hand = false, has_no_capabilities = false, digs_nothing = false;
  int more_kinds = 0;
  std::string_view main_group{};
  double time = 0, wears_out = 0;  // the latter grows as the uses get fewer
  auto operator<=>(const Rank&) const = default;
};
Rank rank_of(Name item) {
  const ItemDef& def = item_def(item);
  // Uses are negated so that more of them sort first: 250 uses become -250, which is less than the
  // -60 of a tool with 60.
  Rank rank{.is_no_hand = item != hand, .has_no_capabilities = !def.tool, .wears_out = -told_uses(def)};
  rank.digs_nothing = !def.tool || !def.tool->groups.size();
  // Tools that dig nothing keep the defaults for the remaining members, so among them only the
  // capabilities flag and the told durability decide.
  if (rank.digs_nothing) return rank;

  const List<DigGroup>& groups = def.tool->groups;
  rank.more_kinds = static_cast<int>(groups.size()) - 1;
  rank.main_group = groups[0].group.text();
  // For digging tools the uses of the first group replace the told durability set above.
  rank.wears_out = -tt::uses_at(groups[0]);
  rank.time = INFINITY;
  for (const DigGroup& digs : groups) {
    std::vector<double> times;
    std::ranges::copy_if(digs.times, std::back_inserter(times), [](double time) { return time >= 0; });
    // The best time is the shortest usable one divided by the maximum level: times of 4.0, 2.0 and
    // 1.0 at level 2 give 0.5. Groups with fewer than two usable times count as 0. The smallest
    // result over all groups becomes the rank's time.
    const double best = times.size() > 1 ? std::ranges::min(times) / std::max(1, int(digs.max_level)) : 0;
    rank.time = std::min(rank.time, best);
  }
  return rank;
}
// The entry ids of this category are item names, so they can be looked up directly. Tools of equal
// rank give false in both directions.
bool tool_goes_before(const SortedEntry& a, const SortedEntry& b) { return rank_of(a.eid) < rank_of(b.eid); }

void add_hand() {
  const ItemDef& def = item_def(hand);
  // An absent field does not compare equal to 0, so the hand is left out only if its definition
  // expressly says so.
  if (def.fields[_doc_items_create_entry] == 0) return;
  // This has to precede add_entry, which reads the name back through name_override. Range lines on
  // other pages use it too.
  if (const Text* name = def.fields[_doc_items_entry_name]) state->name_overrides[hand] = *name;
  const Text* longdesc = def.fields[_doc_items_longdesc];
  add_entry("tools", hand,
      {
          .name = *name_override(hand),
          .hidden = def.fields[_doc_items_hidden].value_or(0) != 0,
          .data =
              ItemPage{
                  .longdesc = longdesc ? *longdesc
                                       : S("Whenever you are not wielding any item, you use the hand which acts as a "
                                           "tool with its own capabilities. When you are wielding an item which is not "
                                           "a mining tool or a weapon it will behave as if it would be the hand."),
                  .usagehelp = {},
                  .image = {},
                  .itemstring = hand,
              },
      });
}

// An explicit wish in the definition wins either way, even for an item without a description.
// Otherwise the item needs a description or an entry name.
bool has_entry(const ItemDef& def) {
  if (const std::optional<int> wanted = def.fields[_doc_items_create_entry]) return *wanted != 0;
  return def.name != "ignore" && (!def.description.empty() || def.fields[_doc_items_entry_name]);
}
// Looks for an entry name first, then an override, then the description, and keeps the first line
// of whichever is found.
std::string title_of(const ItemDef& def) {
  if (const Text* own_name = def.fields[_doc_items_entry_name]) return first_line(*own_name);
  const Text* override_ = name_override(def.name);
  return first_line(override_ ? *override_ : def.description);
}

void add_item(Name category, const ItemDef& def) {
  ItemPage data{};
  data.itemstring = def.name;
  if (const Text* longdesc = def.fields[_doc_items_longdesc]) data.longdesc = *longdesc;
  else if (def.name == "air")
    data.longdesc = S("A transparent block, basically empty space. It is usually left behind after digging something.");
  if (const Text* usagehelp = def.fields[_doc_items_usagehelp]) data.usagehelp = *usagehelp;
  if (const Text* image = def.fields[_doc_items_image]) data.image = *image;
  // Stays unset unless the definition decides or the item is air, so that most entries make no
  // choice of their own beside the category's hide_entries_by_default.
  std::optional<bool> hidden;
  if (const auto told = def.fields[_doc_items_hidden]) hidden = *told != 0;
  else if (def.name == "air") hidden = false;
  add_entry(category, def.name, {.name = title_of(def), .hidden = hidden, .data = data});
}

// What has several shapes or states, such as rails and chests, is listed once: if possible as the item that players
// choose from the creative inventory. Its other forms lead there, unless they ask for an entry of their own.
void add_items(ItemKind kind, Name category) {
  // Local to one call, so a block and a tool with the same title do not displace each other.
  std::map<std::string, Name> by_title;
  // Items of the creative inventory go first and thereby claim their titles; only then come those
  // hidden from it.
  for (const bool is_hidden : {false, true})
    for (const ItemDef* def : all_items()) {
      if (def->kind != kind || !has_entry(*def)) continue;
      if ((def->groups["not_in_creative_inventory"] != 0) != is_hidden) continue;
      // try_emplace leaves an existing title alone, so known points to the first item that claimed
      // it. Titles are compared as plain text, without formatting.
      const auto [known, is_new] = by_title.try_emplace(plain_text(title_of(*def)), def->name);
      // has_entry has already turned away items whose field is 0, so a field present here asks for
      // a separate entry. The title still belongs to the first item, and later aliases lead to
      // that one.
      if (is_new || def->fields[_doc_items_create_entry]) add_item(category, *def);
      else add_entry_alias(category, known->second, category, def->name);
    }
}

// Runs once all mods have loaded, when the definitions it goes through are complete.
void gather_entries() {
  add_hand();
  add_items(ItemKind::node, "nodes");
  add_items(ItemKind::tool, "tools");
  add_items(ItemKind::craftitem, "craftitems");
}

Builder page_of(Name category) {
  // The category is captured by value because the builder is called long after page_of has
  // returned.
  return [category](const std::any& data, const std::string& player) { return item_page(category, data, player); };
}

void load() {
  add_category("nodes",
      {
          .name = S("Blocks"),
          .description = S("Item reference of blocks and other things which are capable of occupying space"),
          .build_formspec = page_of("nodes"),
          .hide_entries_by_default = true,
      });
  add_category("tools",
      {
          .name = S("Tools and weapons"),
          .description = S("Item reference of all wieldable tools and weapons"),
          .build_formspec = page_of("tools"),
          .hide_entries_by_default = true,
          .sorting = Sorting::function,
          .sorting_data = {.goes_before = tool_goes_before},
      });
  add_category("craftitems",
      {
          .name = S("Miscellaneous items"),
          .description = S("Item reference of items which are neither blocks, tools or weapons (esp. crafting items)"),
          .build_formspec = page_of("craftitems"),
          .hide_entries_by_default = true,
      });
  // Mobs have their own builder and, unlike the item categories, do not ask for hidden entries.
  // gather_entries adds nothing here.
  add_category("mobs", {.name = S("Mobs"), .description = S("different mobs"), .build_formspec = mob_page});
  on_mods_loaded.add(gather_entries);
  load_reveal();
}

const Module module{"doc_items", {.needs = {"doc"}}, load};

}  // namespace

// Falls back to the whole text if the split yields no lines. "Plain\nsecond line" becomes "Plain".
std::string first_line(std::string_view text) {
  const std::vector<std::string> lines = split(text, "\n");
  return lines.empty() ? std::string(text) : lines[0];
}

// Null means that there is no override. The pointer leads into the map and sees later changes of
// that name.
const Text* name_override(Name item) {
  const auto found = state->name_overrides.find(item);
  return found == state->name_overrides.end() ? nullptr : &found->second;
}

// Always gives something printable: a marked text and a warning in the log for an unknown item,
// the raw name for one without a description, and otherwise the first line of the description.
std::string item_name(Name item) {
  const ItemDef* def = find_item(item);
  if (!def) {
    log_warning("[doc] Unknown item detected: ", item);
    return S("Unknown item (@1)", item);
  }
  return def->description.empty() ? item.str() : first_line(def->description);
}

Text temp::deco() { return S("This is a decorative block."); }
Text temp::build() { return S("This block is a building block for creating various buildings."); }
Text temp::craftitem() { return S("This item is primarily used for crafting other items."); }
Text temp::eat() { return S("Hold it in your hand, then left-click to eat it."); }
Text temp::eat_bad() {
  return S("Hold it in your hand, then left-click to eat it. But why would you want to do this?");
}
Text temp::rotate_node() {
  return S(
      "This block's rotation is affected by the way you place it: Place it on the floor or ceiling for a vertical "
      "orientation; place it at the side for a horizontal orientation. Sneaking while placing it leads to a "
      "perpendicular orientation instead.");
}

}  // namespace tarnwick::doc::sub::items
