// What lies behind the handles. Only this folder sees it.
#pragma once
#include <map>
#include <memory>
#include "engine/objects/body.h"

namespace engine {

// What only a player has.
struct PlayerPart {
  std::string name;
  Controls controls;
  double breath = 10;
  Metadata meta;
  Physics physics;
  std::map<std::pair<Factor, std::string>, double> factors;
  Player::Fov fov;
  Player::EyeOffsets eye_offsets;
  Player::Animations animations;
  int wield_slot = 1;
  Client client;

  double fall_top = 0;                           // the highest point since the feet last had a hold
  double until_node_damage = 1, until_breath = 0;
};

struct Body {
  Object object;                                 // its handle
  bool gone = false;
  Name name{};                                   // of an entity
  const EntityDef* def = nullptr;                // none for players
  Properties properties{};
  Groups armor{};
  Vec pos{0, 0, 0}, velocity{0, 0, 0}, acceleration{0, 0, 0}, rotation{0, 0, 0};
  double health = 0;
  Record fields;
  Inventory inventory;
  Object::Attachment held{};                     // by its parent
  std::vector<Object> children;
  Object::Animation animation;
  struct { int frames = 1; double seconds = 0.2; bool turns = false; } sprite;
  std::map<Name, Object::Bone> bones;
  std::string texture_modifier;
  std::unique_ptr<PlayerPart> player;
  Pos cell{};                                    // the map block in which it stands
};

// Every living and recently gone object. New ones come last; gone ones are kept until the next step begins, so that
// a handler may go on with what it took from its own object.
const std::vector<std::unique_ptr<Body>>& bodies();
Body& make_body(Vec pos);
void forget_body(Body& body);                    // from now on its handle finds nothing
void free_gone_bodies();
Body* find_body(std::uint64_t id);
const std::vector<Body*>& bodies_in(Pos block);  // in no order that matters

// Puts it there, with all that is attached to it. The place must be finite.
void place_body(Body& body, Vec pos);

void set_connected(Player player, bool yes);

// Takes what is still written to a gone object, until the next step begins.
Body& scrap_of(std::uint64_t id);

}  // namespace engine
