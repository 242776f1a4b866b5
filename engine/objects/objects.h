// Players and entities. An Object is a small handle: copy it, keep it, use it as a key. Once the thing itself is gone,
// every question gives nothing and every order does nothing.
#pragma once
#include <string>
#include <vector>
#include "engine/defs/entity_def.h"
#include "engine/items/inventory.h"
#include "engine/defs/callbacks.h"
#include "engine/defs/replaceable.h"

namespace engine {

struct HealthReason;
struct Body;

class Object {
 public:
  constexpr Object() = default;  // nobody
  constexpr explicit Object(std::uint64_t id) : id_(id) {}
  explicit operator bool() const { return body(); }  // there, and not gone
  friend constexpr bool operator==(Object a, Object b) { return a.id_ == b.id_; }
  friend constexpr bool operator<(Object a, Object b) { return a.id_ < b.id_; }
  constexpr std::uint64_t id() const { return id_; }  // never used again; another one when an entity wakes again
  bool is_player() const;
  Name entity_name() const;         // "" for players and nobody
  const std::string& name() const;  // of a player; "" for all others
  const EntityDef* def() const;
  bool is(Name entity) const { return entity_name() == entity; }

  // Own fields first, then those of the definition. Setting writes the entity's own.
  template <class T> typename Field<T>::Found operator[](const Field<T>& key) const {
    return key.read(find_field(key.name));
  }
  template <class T> void set(const Field<T>& key, std::type_identity_t<T> value) const {
    fields().set(key, std::move(value));
  }
  // The object's own state, changed in place.
  template <class T> T& get(const Field<T>& key) const { return fields().get(key); }
  const FieldValue* find_field(Name name) const;
  Record& fields() const;

  Vec pos() const;                      // feet; of an attached one where its parent holds it
  std::optional<Vec> find_pos() const;  // nothing when it is gone
  void set_pos(Vec pos);                // of entities, at once; for players see teleport
  void move_to(Vec pos);                // the same, shown as a smooth movement
  Vec velocity() const;
  void set_velocity(Vec velocity);
  void add_velocity(Vec velocity);
  Vec acceleration() const;
  void set_acceleration(Vec acceleration);
  double yaw() const;  // of a player: of the look
  void set_yaw(double yaw);
  Vec rotation() const;  // x = pitch, y = yaw, z = roll
  void set_rotation(Vec rotation);
  Box collision_box() const;  // around the position
  Box selection_box() const;

  const Properties& properties() const;
  void set_properties(const Properties& properties);
  template <class F> void change_properties(F change) {
    Properties p = properties();
    change(p);
    set_properties(p);
  }
  const Groups& armor() const;
  void set_armor(const Groups& armor);

  double health() const;
  int hp_max() const { return properties().hp_max; }
  // The fraction is dropped, the range kept. Players: modifiers and observers run, at 0 the death callbacks.
  void set_health(double health);
  void set_health(double health, HealthReason& reason);
  // Nothing for `since_last` = a full punch.
  void punch(Object puncher, std::optional<double> since_last, const ToolCaps& caps, Vec direction);
  void rightclick(Object clicker);
  void remove();  // not for players

  // Offsets are plain numbers in tenths of a node.
  void attach(
      Object parent, Name bone = {}, Vec offset = {0, 0, 0}, Vec rotation = {0, 0, 0}, bool forced_visible = false);
  void detach();
  struct Attachment;
  Object parent() const;  // nobody when it isn't attached
  const Attachment* attachment() const;
  std::vector<Object> children() const;

  // What viewers see: kept, and read back.
  struct Animation {
    double first = 0, last = 0, speed = 15, blend = 0;
    bool loop = true;
  };
  // The first cell, and how it runs on.
  struct Sprite {
    int x = 0, y = 0, frames = 1;
    double seconds = 0.2;
    bool turns = false;
  };
  struct BonePart {
    Vec value{0, 0, 0};
    bool absolute = false;
    double seconds = 0;  // over which it changes
  };
  struct Bone {
    BonePart position{}, rotation{};
  };
  void set_animation(const Animation& animation);
  Animation animation() const;
  void set_animation_speed(double speed);
  void set_sprite(const Sprite& sprite);
  Sprite sprite() const;
  void set_bone(Name bone, const Bone& how);
  Bone bone(Name bone) const;
  void set_texture_modifier(const std::string& modifier);
  const std::string& texture_modifier() const;

  // What it holds in its hand; empty for entities.
  ItemStack wielded() const;
  bool set_wielded(ItemStack stack);
  Inventory& inventory() const;  // of an entity: its own, not saved

 protected:
  Body* body() const;
  std::uint64_t id_ = 0;
};

struct Object::Attachment {
  Object parent;
  Name bone;
  Vec offset, rotation;
  bool forced_visible;
};

// Why a health changes. All callbacks of one change share the record and may add fields to it.
struct HealthReason {
  Name type = "set_hp";  // fall, drown, punch, node_damage, set_hp, respawn
  Object by{};           // who punched
  Name node{};
  std::optional<Pos> node_pos{};
  bool from_engine = false;
  Record fields{};
  const char* called = "";  // what those read who are hurt, where the rest doesn't tell it
};

// Nothing for an unknown name or a place that isn't generated. The activation handler runs before this returns.
Object add_entity(Vec pos, Name name, const std::string& data = "");
// Players too, in the order of creation; none when radius < 0.
std::vector<Object> objects_near(Vec pos, double radius);
std::vector<Object> objects_in(Vec corner, Vec other_corner);
std::vector<Object> all_entities();  // the active ones

// Puts it there at once. A player leaves any seat for that, and doesn't die of the fall; whatever else is attached
// stays where its parent holds it.
void teleport(Object object, Vec pos);
extern Callbacks<void(Object)> on_teleport;  // it is there now, and has neither fallen nor walked

// The health of everybody changes here.
struct HealthCallbacks {
  Callbacks<double(Player, double change, HealthReason&)> modifiers;  // answer another change
  Callbacks<void(Player, double change, HealthReason&)> observers;    // the health is still the old one
};
extern HealthCallbacks on_health_change;

// How far a punch pushes a player.
extern Replaceable<double(Player, Object hitter, std::optional<double> since_last, const ToolCaps&, Vec direction,
    double distance, double damage)>
    knockback;

// What lies on the ground. The entity's definition is "__builtin:item"; nothing for an empty stack.
extern Replaceable<Object(Vec, const ItemStack&)> add_item;

}  // namespace engine

template <> struct std::hash<engine::Object> {
  std::size_t operator()(engine::Object object) const { return object.id(); }
};
