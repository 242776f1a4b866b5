// Definitions of entities: what they look like at first and what they do.
#pragma once
#include "engine/defs/item_def.h"

namespace engine {

enum class Visual : std::uint8_t { cube, sprite, upright_sprite, mesh, item, wielditem };

// How an object looks and what it collides with. A value: read it, change it, set it again.
struct Properties {
  Default<10> hp_max;
  Default<10> breath_max;
  bool physical;
  Default<true> collides_with_objects;
  bool clears_fences;  // it isn't stopped by what rises above the nodes, so that nobody jumps over them
  Maybe<Box> collision_box, selection_box;  // not given: a node around the position
  Default<true> pointable;
  Visual visual;
  Maybe<Vec> visual_size;
  Text mesh;
  List<Text> textures, colors;
  bool use_alpha;
  int sprite_columns, sprite_rows, sprite_x, sprite_y;
  Default<true> visible;
  bool footsteps;
  double step_height;
  double automatic_rotate;
  Maybe<double> face_movement;  // degrees added to the direction of movement
  double face_movement_max_turn;
  Default<true> backface_culling;
  int glow;
  Text nametag, nametag_color, nametag_background;
  Text infotext;
  Default<true> saved;  // with its block
  Text damage_texture;
  Text item;  // shown by the visuals item and wielditem
  Default<1.625> eye_height;
  double zoom_fov;
  bool shaded_off;
};

// Speeds and what was hit in the last movement.
struct Collision {
  bool with_object;
  std::uint64_t object_id;
  Pos node;
  char axis;  // 'x', 'y' or 'z'
  Vec old_velocity, new_velocity;
};
struct Moved {
  bool touches_ground, collides, standing_on_object;
  std::vector<Collision> collisions;
};

struct EntityDef {
  Name name;  // given by the registration
  Name module;
  Properties properties;
  Groups armor;
  Handler<void(Object self, const std::string& data, double seconds_asleep)> on_activate;
  Handler<void(Object self, double seconds, const Moved&)> on_step;
  // True: the damage isn't dealt.
  Handler<bool(
      Object self, Object puncher, std::optional<double> since_last, const ToolCaps&, Vec direction, double damage)>
      on_punch;
  Handler<void(Object self, Object clicker)> on_rightclick;
  Handler<void(Object self, Object killer)> on_death;
  Handler<std::string(Object self)> get_staticdata;
  Handler<void(Object self, bool removed)> on_deactivate;
  Handler<void(Object self, Object child)> on_attach_child, on_detach_child;
  Fields fields;  // what modules add; an entity reads its own fields first, then these
};
static_assert(std::is_trivially_copyable_v<EntityDef> && std::is_trivially_default_constructible_v<EntityDef>);

void register_entity(Name name, const EntityDef& def);  // names as for items
EntityDef* find_entity_def(Name name);                  // aliases are followed; it may be changed at any time
std::vector<EntityDef*> all_entity_defs();              // in the order of registration

}  // namespace engine
