// Enchantments on items. A stack remembers its own; every enchantable item exists twice, and enchanting one makes it
// its purple twin, "kyr_tools:pick_iron" becomes "kyr_tools:pick_iron_enchanted".
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_enchanting {

inline constexpr const char* overlay = "^[colorize:purple:50";  // after the images of enchanted things

// What items carry: the level of each enchantment. {{"sharpness", 3}, {"unbreaking", 1}}
struct Enchantments : std::map<Name, int> {
  struct One {
    Name id;
    int level;
  };
  Enchantments() = default;
  Enchantments(std::initializer_list<One> all) {
    for (const One& one : all) emplace(one.id, one.level);
  }
};
Enchantments get_enchantments(const ItemStack& stack);
int get_enchantment(const ItemStack& stack, Name enchantment);  // its level, 0 without it
inline bool has_enchantment(const ItemStack& stack, Name enchantment) {
  return get_enchantment(stack, enchantment) > 0;
}
void set_enchantments(ItemStack& stack, const Enchantments& enchantments);      // in place of its own; its name stays
[[nodiscard]] ItemStack enchant(ItemStack stack, Name enchantment, int level);  // with one more, as its twin
// The same thing as another item, such as its plain twin: it keeps all that it remembers, and what follows from the
// name is written on it anew.
void turn_into(ItemStack& stack, Name item);
// What its enchantments make of an item is written on it, with its description. `set_enchantments` does that.
void load_enchantments(ItemStack& stack);
void unload_enchantments(ItemStack& stack);  // as if it had none
// Only what a tool can do: all of it anew, or how it digs, when that has changed.
void reload_tool_caps(ItemStack& stack);
void update_groupcaps(ItemStack& stack);

// The kinds of enchantments. Modules that load later may add some and change these.
struct PowerRange {
  int min, max;
};
struct Enchantment {
  Text name, description;
  Default<1> max_level, weight;             // how often chance picks it
  List<Name> primary, secondary, disallow;  // groups of items: the table offers it only to the primary ones
  List<Name> incompatible;                  // enchantments; books take them together
  bool curse, requires_tool;
  bool treasure;                       // the table never offers it to books
  bool inv_combat_tab, inv_tool_tab;   // where the creative inventory lists its book
  List<PowerRange> power_range_table;  // for the levels 1, 2, ...: the strengths of chance that give them
  Handler<void(ItemStack&, int level)> on_enchant;
};
std::map<Name, Enchantment>& enchantments();                            // by id
const Enchantment* find_enchantment(Name id);                           // nothing when there is none
std::string get_enchantment_description(Name id, int level);            // "Sharpness III"
std::string get_colorized_enchantment_description(Name id, int level);  // as on items; curses are red

// Items. The three names of books, plain and enchanted; the twin of an item, "" without one.
inline constexpr Name book = "kyr_books:book", enchanted_book = "kyr_enchanting:book_enchanted";
inline constexpr Field<Name> _kyr_enchanting_enchanted_tool{"_kyr_enchanting_enchanted_tool"};
bool is_book(Name item);
Name get_enchanted_itemstring(Name item);
void set_enchanted_itemstring(ItemStack& stack);
inline bool is_enchanted(Name item) { return group(item, "enchanted") != 0; }
// The group "enchantability": the higher, the better what chance gives; -1 = not at the table.
inline int get_enchantability(Name item) { return group(item, "enchantability"); }
inline bool not_enchantable_on_enchanting_table(Name item) { return get_enchantability(item) == -1; }
inline bool is_enchantable(Name item) {
  return get_enchantability(item) > 0 || not_enchantable_on_enchanting_table(item);
}
inline bool can_enchant_freshly(Name item) { return is_enchantable(item) && !is_enchanted(item); }
struct Support {
  bool supported = false, primary = false;
};
Support item_supports_enchantment(Name item, Name enchantment);

// Whether a stack can get that enchantment; no level = what somebody typed is no whole number.
struct Check {
  // "" = yes. Else the first of: "enchantment invalid", "item missing", "item not supported", "level invalid", "level
  // too high", "level too small", "incompatible".
  Name error{};
  std::string extra{};  // the limit of the level, or what stands in the way
  bool primary = false;
  explicit operator bool() const { return error.empty(); }
};
Check can_enchant(const ItemStack& stack, Name enchantment, std::optional<int> level);

// Chance. Without a source of its own it draws from the general one.
struct Chance {
  bool treasure = false;                 // secondary enchantments and treasures too
  bool no_reduced_bonus_chance = false;  // as many as fit
  bool ignore_already_enchanted = false;
  Random* random = nullptr;
};
struct Enchanting {
  Enchantments enchantments;
  std::string description;  // that of the first one
};
// One try: nothing when the first one that was drawn doesn't go with the level.
std::optional<Enchanting> generate_random_enchantments(const ItemStack& stack, double level, const Chance& chance = {});
// As many tries as it takes; nothing for what takes no enchantment at that level.
Enchantments generate_random_enchantments_reliable(const ItemStack& stack, double level, const Chance& chance = {});
[[nodiscard]] ItemStack enchant_randomly(ItemStack stack, double level, const Chance& chance = {});
// One that the stack can get, "" when none is left. Treasure: secondary ones, too. Weighted: frequent ones more often.
Name get_random_enchantment(
    const ItemStack& stack, bool treasure, bool weighted, const List<Name>& exclude = {}, Random* random = nullptr);
// One enchantment at any of its levels; unchanged when none is left.
[[nodiscard]] ItemStack enchant_uniform_randomly(ItemStack stack, const List<Name>& exclude, Random* random = nullptr);
// What the second stack carries goes onto the first one, as far as it fits. False: nothing changed.
bool combine(ItemStack& stack, const ItemStack& with);

// The enchanting table. Its form shows lists of the player. What is moved into the first one goes on to the right one
// of the others.
inline constexpr Name enchanting_lists[] = {"enchanting", "enchanting_item", "enchanting_lapis"};
bool is_enchanting_inventory_action(const InventoryAction& action);
void show_enchanting_formspec(Player player, const BelongsTo& of = {});  // for the table that they clicked last
void reset_table_slots(Player player);                                   // it will make new offers

// Where shelves count, from the table, and what must be air in front of each.
inline constexpr int shelf_places = 32;
extern const std::array<Pos, shelf_places> bookshelf_positions, air_positions;
struct Bookshelves {
  std::vector<Pos> positions, offsets;  // in the world, and from the table
};
Bookshelves get_bookshelves(Pos table);

}  // namespace tarnwick::kyr_enchanting
