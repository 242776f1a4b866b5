// What all modules share: damage, containers, placing, protection, ids of entities, small helpers.
#pragma once
#include "kyr_damage/kyr_damage.h"

namespace tarnwick::kyr_util {

// Log lines that are written only when a setting was on at load.
void kyr_log(std::string_view message, std::string_view label = "[KYR2]", bool always = false);
class Logger {
 public:
  Logger(const char* setting, const char* label);  // asks the setting once: keep it in PerGame
  void operator()(std::string_view message) const;
  bool enabled() const { return enabled_; }
 private:
  const char* label_;
  bool enabled_;
};

// True when the named timer of the entity or player has run past the threshold, and it begins anew.
bool check_dtime_timer(Object owner, double seconds, Name timer, double threshold);
struct Color { std::string text; std::uint32_t rgb; };
std::optional<Color> get_color(std::string_view color);
bool is_it_christmas();
struct Traced { std::optional<Pos> pos; int steps; Node node; };
Traced trace_nodes(Pos pos, int direction, const Filters& allowed, int limit = 16);
std::string to_roman(int n);
bool metadata_last_act(Metadata& meta, std::string_view key, double delay);

// Entities keep an id of 32 digits in their field `_uuid`; a player's name takes its place.
inline constexpr Field<std::string> _uuid{"_uuid"};
inline constexpr Field<bool> _removed{"_removed"};
inline constexpr Field<Handler<void(Object self)>> _on_remove{"_on_remove"};
std::string gen_uuid();
std::string get_entity_id(Object object);
std::string assign_uuid(Object object);
Object get_entity_from_uuid(const std::string& uuid);  // nobody when it isn't active
void remove_entity(Object entity);                     // runs `_on_remove`, and once only

// Containers. Nodes of the group `container` with the rating 2 give to and take from hoppers, through their list "main"
// unless their definition says otherwise.
struct HopperSlot { Inventory* inventory; Name list; int slot; };  // of the node; the slot is where the item comes from, 0 = refused
using HopperHook = Handler<HopperSlot(Pos node, Pos hopper, Inventory& hopper_inventory, Name hopper_list)>;
inline constexpr Field<HopperHook> _kyr_hoppers_on_try_push{"_kyr_hoppers_on_try_push"}, _kyr_hoppers_on_try_pull{"_kyr_hoppers_on_try_pull"};
inline constexpr Field<Handler<void(Pos)>> _kyr_hoppers_on_after_push{"_kyr_hoppers_on_after_push"}, _kyr_hoppers_on_after_pull{"_kyr_hoppers_on_after_pull"};

// The first slot whose stack, or `count` items of it, fits whole; 0 = none.
int select_stack(const Inventory& from, Name from_list, const Inventory& to, Name to_list,
                 Handler<bool(const ItemStack&)> condition = {}, int count = 0);
bool move_item(Inventory& from, Name from_list, int slot, Inventory& to, Name to_list);  // one
std::optional<bool> hopper_push(Pos hopper, Pos target);  // nothing when the target is no such container
void hopper_pull_to_inventory(Inventory& to, Name list, Pos source, Pos hopper);
void hopper_pull(Pos hopper, Pos source);
// For after-dig handlers, and for standing containers that are about to go (without old metadata).
void drop_list(Pos pos, Name list, const OldMeta* old_meta = nullptr);
bool is_fuel(Name item);
void move_list(Inventory& from, Name from_list, Inventory& to, Name to_list, Vec pos, std::optional<Vec> direction = {}, bool insta_collect = false);
void move_player_list(Player player, Name list);

// Objects and items. An entity may take damage in its own way.
inline constexpr Field<Handler<void(Object self, double damage, const kyr_damage::Reason&)>> takes_damage{"deal_damage"};
inline constexpr Field<int> _kyr_uses{"_kyr_uses"};  // of an item that digs nothing, such as a bow
void deal_damage(Object target, double damage, const kyr_damage::Reason& reason = {});
double get_hp(Object object);
double calculate_durability(const ItemStack& stack);
void use_item_durability(ItemStack& stack, int uses);
// What an entity carries, when others may look into it: where it lies, or how to make it when it is first needed.
inline constexpr Field<Handler<Inventory*(Object self)>> carried{"inventory"};
inline constexpr Field<Handler<Inventory*(Object self)>> create_inventory{"create_inventory"};
Inventory* get_inventory(Object object, bool create = false);  // of a player or entity; nothing when it has none
ItemStack get_wielded_item(Object object);
std::string get_object_name(Object object);
Object replace_mob(Object object, Name entity);
std::optional<Pointed> get_pointed_thing(Player player, bool liquids = false);
Vec get_object_center(Object object);
// Only a bone that stands in place of the model's own is moved, and only when it would look different. Radians.
void set_bone_position(Object object, Name bone, std::optional<Vec> position, std::optional<Vec> rotation = {});
bool check_area_protection(Pos corner, Pos other_corner, Object player = {}, double spacing = 4);
bool check_position_protection(Pos pos, Object player = {});

// Placing. Whether one of the positions is protected against the placer: then the log says so and it counts as a violation.
bool refuse_protected(const ItemStack& stack, Object placer, const Pointed& pointed);
Answer call_on_rightclick(ItemStack& stack, Object player, const Pointed& pointed);  // nothing: go on with your own
Answer rotate_axis(ItemStack& stack, Object placer, const Pointed& pointed);
Answer rotate_axis_and_place(ItemStack& stack, Object placer, const Pointed& pointed, bool keep_stack = false, bool skip_rightclick = false);
// Stairs, slabs and trapdoors lie in the upper half of their node when the upper half of a side or an underside is pointed
// at. They face away from the placer: 0 to 3.
bool aims_high(Object placer, const Pointed& pointed);
int facing_from(Object placer, Pos pos);
int upside_down(int facing);  // and back
// Thin things such as chains point away from the block that they are placed against.
Answer place_away(ItemStack& stack, Object placer, const Pointed& pointed);
struct PlantRule { bool allowed; Byte byte; PlantRule(bool allowed = false, Byte byte = Byte()) : allowed(allowed), byte(byte) {} };
using PlaceHandler = Handler<Answer(ItemStack&, Object user, const Pointed&)>;
PlaceHandler generate_on_place_plant_function(Handler<PlantRule(Pos, const Node& pointed, ItemStack&, Object placer)> condition);
Handler<Answer(ItemStack&, Object placer, const Pointed&, Byte)> bypass_buildable_to(Handler<bool(Name node)> refuse);
std::optional<Pos> get_double_container_neighbor_pos(Pos pos, int byte, bool left);
struct PaletteIndexes { int grass = 0, foliage = 0, water = 0; };
PaletteIndexes get_palette_indexes_from_pos(Pos pos);
int get_colorwallmounted_rotation(Pos pos);
inline bool match_node_to_filter(Name node, const Filters& filter) { return matches(node, filter); }
int get_natural_light(Pos pos, double time_of_day = -1);  // now unless given; 0 where it isn't known

}  // namespace tarnwick::kyr_util
