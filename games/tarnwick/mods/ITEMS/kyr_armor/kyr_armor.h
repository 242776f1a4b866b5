// What players and others wear. Their inventory has the list "armor" of 5 slots: whatever is put into slot 1 moves on
// to its own place, which is one of the slots 2 to 5.
#pragma once
#include "kyr_damage/kyr_damage.h"
#include "kyr_enchanting/kyr_enchanting.h"

namespace tarnwick::kyr_armor {

// The places on a body, and what is worn there.
struct Element {
  Name key;
  const char *name, *description;  // in names of items, and as it is read
  double durability;               // times that of the set
  int index;                       // its slot in the list "armor"
};
inline constexpr Element elements[] = {
    {"head", "helmet", "Helmet", 0.6857, 2},
    {"torso", "chestplate", "Chestplate", 1, 3},
    {"legs", "leggings", "Leggings", 0.9375, 4},
    {"feet", "boots", "Boots", 0.8125, 5},
};
inline constexpr std::size_t element_count = std::size(elements);

// How a worn piece looks: always the same, or by what wears it.
using WornLook = Handler<std::string(Object wearer, const ItemStack&)>;
struct WornTexture {
  WornTexture() = default;
  WornTexture(const char* image) : image(image), of() {}
  WornTexture(Text image) : image(image), of() {}
  WornTexture(WornLook of) : image(), of(of) {}
  Text image;
  WornLook of;
};

// Any item with an element can be worn in its place: "head", "torso", "legs" or "feet".
inline constexpr Field<Name> _kyr_armor_element{"_kyr_armor_element"};
inline constexpr Field<WornTexture> _kyr_armor_texture{"_kyr_armor_texture"};
inline constexpr Field<Name> _kyr_armor_equip{"_kyr_armor_equip"}, _kyr_armor_unequip{"_kyr_armor_unequip"};  // sounds
// Mobs of that kind notice the wearer from so many times their usual distance.
inline constexpr Field<Name> _kyr_armor_mob_range_mob{"_kyr_armor_mob_range_mob"};
inline constexpr Field<double> _kyr_armor_mob_range_factor{"_kyr_armor_mob_range_factor"};
std::optional<double> player_view_range_factor(Player wearer, Name mob);  // nothing = 1

// When it is put on and taken off, and when it breaks: an answer takes its place.
using WearHandler = Handler<void(Object wearer, const ItemStack&)>;
inline constexpr Field<WearHandler> _on_equip{"_on_equip"}, _on_unequip{"_on_unequip"};
using BreakHandler = Handler<Answer(Object wearer)>;
inline constexpr Field<BreakHandler> _on_break{"_on_break"};

// One of them goes into its place when that is free; with `swap` a single one also changes places with what is there.
// Answers what is left.
ItemStack equip(const ItemStack& stack, Object wearer, bool swap = false);
// From the hand into its place when that is free.
Answer equip_on_use(ItemStack& stack, Object player, const Pointed& pointed);
// The sound, the handler of the piece, and a look at what is worn now.
void on_equip(const ItemStack& stack, Object wearer);
void on_unequip(const ItemStack& stack, Object wearer);
void play_equip_sound(const ItemStack& stack, Object wearer, std::optional<Vec> pos = {}, bool unequip = false);

// All that somebody wears, seen together.
struct View {
  std::string texture = "blank.png";
  int points = 0;
  std::map<Name, double> view_range_factors{};  // by mob
};
void update(Object wearer);  // after it has changed
void update_player(Player player, const View& view);
using ShowArmor = Handler<void(Object self, const View&)>;
inline constexpr Field<ShowArmor> update_armor{"update_armor"};            // of entities that show it
inline constexpr const char* armor_points_key = "kyr_armor:armor_points";  // in the players' metadata

// Sets of four pieces, "MODULE:helmet_NAME" and so on. Rows of four are in the order of the elements.
struct ArmorSet {
  const char *name, *description;           // "iron", "Iron"
  const char* descriptions[element_count];  // instead of the words of the elements
  double durability;
  Maybe<int> durabilities[element_count];  // instead of what follows from that
  Maybe<int> enchantability;
  Maybe<int> points[element_count];
  int toughness;
  Name craft_material, repair_material, cook_material;  // repaired with what it is made of, unless given
  WornTexture textures[element_count];
  Name sound_equip, sound_unequip;
  WearHandler on_equip, on_unequip;
  BreakHandler on_break;
  // Instead of those of the whole set.
  WearHandler on_equip_callbacks[element_count], on_unequip_callbacks[element_count];
  BreakHandler on_break_callbacks[element_count];
  Groups groups, element_groups;  // the latter win over all others
  bool _kyr_upgradable;
  const char* _kyr_upgrade_item_material;  // "_netherite"
};
void register_set(const ArmorSet& set, std::source_location where = std::source_location::current());
Text longdesc();  // help texts for whatever can be worn
Text usage();

// Enchantments that take a share of the damage: of every hit, of those with a flag, or of one type.
struct Protection {
  Name id;
  Text name, description;
  List<kyr_enchanting::PowerRange> power_range_table;
  List<Name> incompatible;
  int factor;  // 4 percent for each level and each of these
  bool kyr_damage::Flags::*damage_flag;
  Name damage_type;
  List<Name> primary;  // not given: all armour that is meant for fighting
  Default<4> max_level;
  Default<5> weight;
  bool treasure;
};
void register_protection_enchantment(const Protection& protection);
struct ProtectionEntry {
  Name enchantment;
  int factor;
  bool kyr_damage::Flags::*flag;  // it helps against hits with this flag or of this type; neither: against every hit
  Name type;
};
const std::vector<ProtectionEntry>& protection_enchantments();

// Trims: patterns on armour, in the colour of a mineral.
namespace trims {
inline constexpr const char* overlays[] = {
    "sentry", "dune", "coast", "wild", "tide", "ward", "vex", "rib", "snout", "eye", "spire", "silence", "wayfinder"};
struct Mineral {
  const char *name, *color;
};
inline constexpr Mineral colors[] = {
    {"amethyst", "#8246a5"},
    {"gold", "#ce9627"},
    {"emerald", "#1b9958"},
    {"copper", "#c36447"},
    {"diamond", "#5faed8"},
    {"iron", "#938e88"},
    {"lapis", "#1c306b"},
    {"quartz", "#c9bcb9"},
    {"netherite", "#302a26"},
    {"redstone", "#af2c23"},
};
Text translation(const char* overlay);
bool is_template(Name item);
}  // namespace trims
void trim(ItemStack& stack, const std::string& trim, const std::string& mineral);
bool is_trimmed(const ItemStack& stack);
bool is_blacklisted(Name item);         // it can't be trimmed
void reload_picture(ItemStack& stack);  // with its dye and trim, after one of them or its name has changed

// Leather can be dyed. Nothing for what is no leather armour, or has that colour already.
Answer colorize_leather_armor(const ItemStack& stack, std::string_view color);
Answer wash_leather_armor(const ItemStack& stack);

}  // namespace tarnwick::kyr_armor
