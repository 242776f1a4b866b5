// The one record for nodes, tools and craft items. Every default is "all bits zero", so a definition costs the
// compiler only the fields that are written. Keep it so: no initialisers here; Default<64> is a 64 until given.
#pragma once
#include <cstdint>
#include <optional>
#include <vector>
#include "engine/base/list.h"
#include "engine/base/name.h"
#include "engine/base/vec.h"
#include "engine/defs/fields.h"
#include "engine/defs/handler.h"

namespace engine {

class ItemStack;
class Answer;
class Object;
class Player;
class Metadata;
class Inventory;
struct OldMeta;
struct DigParams;

template <auto value> class Default {
  using T = decltype(value);

 public:
  Default() = default;
  constexpr Default(T given) : given_(true), is_(given) {}
  constexpr operator T() const { return given_ ? is_ : value; }
  constexpr bool given() const { return given_; }

 private:
  bool given_;
  T is_;
};

// A value that may be left out. Unlike std::optional it costs a definition nothing.
template <class T> class Maybe {
 public:
  Maybe() = default;
  constexpr Maybe(T value) : given_(true), is_(value) {}
  constexpr explicit operator bool() const { return given_; }
  constexpr const T& operator*() const { return is_; }
  constexpr const T* operator->() const { return &is_; }
  constexpr T value_or(T otherwise) const { return given_ ? is_ : otherwise; }

 private:
  bool given_;
  T is_;
};

// The parameter byte of a node. Not given: 0 in a full write, the present one in a swap.
class Byte {
 public:
  Byte() = default;
  constexpr Byte(int byte) : given_(true), is_(static_cast<std::uint8_t>(byte)) {}
  constexpr operator int() const { return is_; }
  constexpr bool given() const { return given_; }

 private:
  bool given_;
  std::uint8_t is_;
};

struct Node {
  Name name;
  Byte byte;
  std::uint8_t light;  // sunlight in the lower four bits, artificial light in the upper four
};

struct Group {
  Name name;
  int rating;
};
struct Groups : List<Group> {
  using List::List;
  int operator[](Name name) const {
    for (const Group& g : *this)
      if (g.name == name) return g.rating;
    return 0;
  }
  bool has(Name name) const {
    for (const Group& g : *this)
      if (g.name == name) return true;
    return false;
  }
  void set(Name name, int rating);  // 0 removes
};

// What a node leaves behind. Items are item strings such as "kyr_core:stick 2".
struct Nothing {};
inline constexpr Nothing nothing;
struct DropEntry {
  List<Text> items;
  Default<1.0> rarity;  // taken once in so many times
  List<Text> tools;     // only for these; "~shears" = the tool's name contains it
  bool inherit_color;
};
struct Drop {
  enum Kind : std::uint8_t { itself, none, item, table };
  Drop() = default;
  constexpr Drop(Nothing) : kind(none), item_text(), max_items(), entries() {}
  constexpr Drop(const char* item) : kind(*item ? Kind::item : none), item_text(item), max_items(), entries() {}
  Drop(Text item) : kind(item.empty() ? none : Kind::item), item_text(item), max_items(), entries() {}
  Drop(Name item) : Drop(Text(item)) {}
  Drop(const std::string& item) : Drop(Text(item)) {}
  // At most so many entries, tried in order; 0 = each is drawn by itself.
  Drop(int max_items, List<DropEntry> entries) : kind(table), item_text(), max_items(max_items), entries(entries) {}
  Kind kind;
  Text item_text;
  int max_items;
  List<DropEntry> entries;
};

enum class Draw : std::uint8_t {
  cube,
  airlike,
  liquid,
  flowing_liquid,
  glasslike,
  framed_glass,
  allfaces,
  torchlike,
  signlike,
  plant,
  rooted_plant,
  firelike,
  fencelike,
  raillike,
  boxes,
  mesh
};
enum class ByteKind : std::uint8_t {
  none,
  facing,
  four_direction,
  wall_mounted,
  color,
  color_facing,
  color_four_direction,
  color_wall_mounted,
  degrees,
  color_degrees,
  flow_level,
  level,
  mesh_option,
  glass_level
};
enum class Alpha : std::uint8_t { automatic, opaque, clip, blend };
enum class Liquid : std::uint8_t { none, source, flowing };

// A box around the middle of its node, which is (0, 0, 0); a full node reaches from -0.5 to 0.5.
struct Box {
  double x0, y0, z0, x1, y1, z1;
};
struct Boxes {
  enum Kind : std::uint8_t { regular, fixed_, level, wall_mounted, connected };
  Boxes() = default;
  Boxes(std::initializer_list<Box> boxes) noexcept
      : kind(fixed_), fixed(boxes), top(), bottom(), side(), sides(), alone() {}
  Boxes(Kind kind, List<Box> fixed) : kind(kind), fixed(fixed), top(), bottom(), side(), sides(), alone() {}
  Kind kind;
  List<Box> fixed;              // of every kind; level: its top rises with the byte
  List<Box> top, bottom, side;  // wall-mounted: under a ceiling, on a floor, at a wall
  List<Box> sides[6];           // connected: toward +y, -y, -z, -x, +z, +x
  List<Box> alone;              // connected to nothing
};

struct Tile {
  Tile() = default;
  constexpr Tile(const char* image)
      : image(image), frame_width(), frame_height(), seconds(), keep_back(), align_world(), scale(), color() {}
  Tile(Text image) : Tile("") { this->image = image; }
  Tile(const std::string& image) : Tile(Text(image)) {}
  Tile(Text image, int frame_width, int frame_height, double seconds) : Tile("") {
    this->image = image;
    this->frame_width = frame_width;
    this->frame_height = frame_height;
    this->seconds = seconds;
  }
  Text image;                     // kept as it is, never interpreted
  int frame_width, frame_height;  // animated: frames one below the other
  double seconds;                 // for all of them
  bool keep_back, align_world;
  int scale;
  Text color;
};

struct Sound {
  Name name;
  Default<1.0> gain, pitch;
};
struct Sounds {
  Sound footstep, dig, dug, place, place_failed, fall, breaks, eat;
};

// How well an item digs and hits.
struct DigGroup {
  Name group;
  List<double> times;  // seconds for the ratings 1, 2, 3, ...; below 0 = can't dig
  int uses;            // 0 = never wears
  Default<1> max_level;
};
// What a full punch deals to those with this armour group; fractions count.
struct DamageGroup {
  DamageGroup() = default;
  template <class N> constexpr DamageGroup(Name group, N amount) : name(group), amount(static_cast<double>(amount)) {}
  Name name;
  double amount;
};
struct ToolCaps {
  Default<1.0> interval;  // seconds between full punches
  int max_drop_level;
  List<DamageGroup> damage;
  int punch_uses;
  List<DigGroup> groups;
  friend bool operator==(const ToolCaps& a, const ToolCaps& b);
};

struct Pointed {
  enum Kind : std::uint8_t { nothing, node, object };
  Kind kind;
  Pos under, above;  // the node pointed at, and the free one at its face
  std::uint64_t object_id;
  Object target() const;  // nobody unless an object is pointed at
};
constexpr Pointed pointed_node(Pos under, Pos above) { return {Pointed::node, under, above, 0}; }
Pointed pointed_object(Object object);

// Who may move how many items in a node's inventory: an answer below 1 refuses, `unlimited` leaves the source (or the
// target) as it is.
inline constexpr int unlimited = -1'000'000;

enum class ItemKind : std::uint8_t { none, node, tool, craftitem };

struct ItemDef {
  Name name;  // name, kind, id and module are given by the registration
  ItemKind kind;
  std::uint16_t id;
  Name module;
  // Every item
  Text description, short_description;
  Groups groups;
  Text inventory_image, inventory_overlay, wield_image, wield_overlay, palette, color;
  Maybe<Vec> wield_scale;
  Default<0> stack_max;  // not given: 1 for tools, the default size for the others
  Default<0.0> range;    // not given: that of the hand, else 4
  bool liquids_pointable;
  List<Name> makes_pointable, blocks_pointing;  // names or groups that only this item can, or can't, aim at
  int glow;                                     // of what lies on the ground, as a light level
  const ToolCaps* tool;                         // keep(ToolCaps{...})
  Sounds sounds;
  Maybe<Text> placement_prediction;  // for screens: the node shown until the game has answered
  Text touch;                        // for touch screens: which touch digs and which one places
  Handler<Answer(ItemStack&, Object user, const Pointed&)> on_place, on_secondary_use, on_use;
  Handler<Answer(ItemStack&, Object user, const Node&, const DigParams&)> after_use;  // in place of the usual wear
  Handler<Answer(ItemStack&, Object dropper, Vec)> on_drop;
  // Nodes: looks and shape
  Draw draw;
  List<Tile> tiles, overlay_tiles, special_tiles;  // tiles: top, bottom, +x, -x, +z, -z; the last one repeats
  Text mesh;
  Alpha alpha;
  Default<1.0> visual_scale;
  int waving;          // for screens: how it moves in the wind
  std::uint32_t tint;  // of the view inside
  ByteKind byte_kind;
  Byte place_byte;  // overrules every other source when placed
  bool light_passes, sunlight_passes;
  int light_source;  // 0 to 14
  Default<true> walkable, pointable, diggable;
  bool climbable, buildable_to, floodable;  // buildable_to: what is placed there takes its place
  Default<true> ground_content;             // caves and ores may take its place in new land
  Boxes node_box, selection_box, collision_box;
  List<Name> connects_to;    // of a node whose boxes are connected
  List<Name> connect_sides;  // where others may connect to it: "top", "bottom", "front", ...; none = everywhere
  Liquid liquid;
  Name liquid_source, liquid_flowing;
  int viscosity;  // 0 to 7: how slowly it flows, and how much it slows down who is in it
  Default<8> liquid_range;
  Default<true> renewable;
  Maybe<int> move_resistance;       // not given: as its viscosity
  bool liquid_movement;             // one swims in it, though it is no liquid
  int damage_per_second, drowning;  // drowning: health lost without breath
  int leveled;                      // its level when its byte says none
  Default<64> leveled_max;
  Name rail_group;
  Drop drop;
  // Nodes: handlers
  Handler<void(Pos)> on_construct, on_destruct;
  Handler<void(Pos, const Node& old)> after_destruct;
  Handler<bool(Pos, const Node& old, const Node& liquid)> on_flood;  // true: the node stays
  // True keeps the item in the hand.
  Handler<bool(Pos, Object placer, ItemStack&, const Pointed&)> after_place;
  Handler<bool(Pos, Object digger)> can_dig;
  // In place of the usual digging.
  Handler<bool(Pos, const Node&, Object digger)> on_dig;
  Handler<void(Pos, const Node& old, const OldMeta& old_meta, Object digger)> after_dig;
  Handler<void(Pos, const Node& old, const OldMeta& old_meta, std::vector<ItemStack>& drops)> keep_metadata;
  Handler<void(Pos, const Node&, Object puncher, const Pointed&)> on_punch;
  Handler<Answer(Pos, const Node&, Object clicker, ItemStack&, const Pointed&)> on_rightclick;
  Handler<bool(Pos, double elapsed)> on_timer;  // true: once more
  Handler<void(Pos, const struct FormFields&, Player)> on_fields;
  Handler<int(Pos, Name from, int from_slot, Name to, int to_slot, int count, Player)> allow_move;
  Handler<int(Pos, Name list, int slot, const ItemStack&, Player)> allow_put, allow_take;
  Handler<void(Pos, Name from, int from_slot, Name to, int to_slot, int count, Player)> on_move;
  Handler<void(Pos, Name list, int slot, const ItemStack&, Player)> on_put, on_take;
  Handler<void(Pos, const Node&, Player)> on_walk_over;

  Fields fields;  // what modules add
};
static_assert(std::is_trivially_copyable_v<ItemDef> && std::is_trivially_default_constructible_v<ItemDef>);

// While module m loads, names begin with "m:"; a leading colon lifts this and is dropped. A known name is replaced.
void register_node(Name name, const ItemDef& def);
void register_tool(Name name, const ItemDef& def);
void register_craftitem(Name name, const ItemDef& def);
void register_item(Name name, ItemKind kind, const ItemDef& def);

// What the first says itself; the rest from the second. Groups and fields are taken together. A flag or number that is
// false or 0 counts as not given, unless it is a Default.
ItemDef with_defaults(const ItemDef& given, const ItemDef& usual);

// To change a registered item while the game loads. Later only descriptions may change. Throws when there is none.
ItemDef& edit_item(Name name);

const ItemDef* find_item(Name name);  // aliases are followed; nothing when no such item is registered
const ItemDef& item_def(Name name);   // "unknown" in that case
inline const ItemDef& item_def(const Node& node) { return item_def(node.name); }

// Content ids: what the map and the bulk buffers hold. They last for one run of the game.
inline constexpr std::uint16_t ignore_id = 0, air_id = 1, unknown_id = 2;
const ItemDef& item_of_id(std::uint16_t id);
std::size_t id_count();          // all ids lie below
std::uint16_t id_of(Name name);  // unknown_id for no item
// For nodes that come from the store: a name without a definition gets an id of its own, which keeps the name.
std::uint16_t id_of_stored(Name name);

// In the order of registration; a copy, so more may be registered meanwhile.
std::vector<const ItemDef*> all_items();

// The part of a node's byte that is its colour.
int palette_divisor(ByteKind kind);  // byte / divisor = the colour's number; 0 when the kind has no colour
// The same part without the rest, as items carry it; -1 when the kind has none.
int palette_index(const ItemDef& def, int byte);

// The groups in a row of a constexpr table, which ends with the first one that isn't given.
template <std::size_t n> Groups groups_in(const Group (&row)[n]) {
  std::size_t size = 0;
  while (size < n && !row[size].name.empty()) ++size;
  return {row, size};
}

int group(Name item, Name group);  // 0 = not a member
inline int group(const Node& node, Name name) { return group(node.name, name); }
// Whether an item is what a recipe or filter names: a name, "group:wool" or "group:wool,color_red" (all of them).
bool matches(Name item, Name filter);

// A list of such filters as an argument: {"air", "group:leaves"}. It doesn't outlive the call.
class Filters {
 public:
  Filters(const std::initializer_list<Name>& names) : first_(std::data(names)), size_(names.size()) {}
  Filters(const List<Name>& names) : first_(names.begin()), size_(names.size()) {}
  Filters(const std::vector<Name>& names) : first_(names.data()), size_(names.size()) {}
  template <std::size_t n> Filters(const Name (&names)[n]) : first_(names), size_(n) {}
  const Name* begin() const { return first_; }
  const Name* end() const { return first_ + size_; }
  std::size_t size() const { return size_; }

 private:
  const Name* first_;
  std::size_t size_;
};
bool matches(Name item, const Filters& filters);  // any of them

// An old name, or any text, that stands for another one. A forced one wins over a registered item and may come later.
void register_alias(Name alias, Name target);
void force_alias(Name alias, Name target);
Name resolve(Name name);  // follows aliases; the name itself when there is none

void set_default_stack_size(int size);  // for nodes and craft items registered later; 64 at first

}  // namespace engine
