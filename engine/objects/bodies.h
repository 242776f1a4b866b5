// What lies behind the handles. Only this folder sees it.
#pragma once
#include <map>
#include <memory>
#include "engine/objects/body.h"

namespace engine {

// Who has struck a player.
struct Attacker {
  Object object;
  std::optional<Micros> struck_at{}, wounded_at{};  // the last time; armour or a shield may take a blow
};

// What only a player has.
struct PlayerPart {
  std::string name;
  Client client;
  Controls controls;
  double breath = 10;
  Metadata meta;
  Physics physics;
  std::map<std::pair<Factor, std::string>, double> factors;
  Player::Fov fov;
  Player::EyeOffsets eye_offsets;
  Player::Animations animations;
  int wield_slot = 1;
  bool joining = false;  // the rules that raise the greatest health are still to come

  bool on_ground = false;
  bool at_step = false;                          // one that jumping leads over
  bool is_careful = false;                       // sneaks, or has not yet come to rest after it
  double fall_top = 0;                           // the highest point since the feet last had a hold
  int times_carried = 0;                         // elsewhere at once
  Micros next_node_damage = 0, next_breath = 0;  // how long until then
  std::optional<Micros> wounded_at;              // the time of the step
  Object wounded_by{};                           // nobody in a fall, for example
  Wound wound{};                                 // the last one
  std::vector<Attacker> attackers{};             // the last few, the latest first, each once
};

struct Cell;

struct Body {
  Object object;                       // its handle
  bool gone = false, leaving = false;  // leaving: its last handlers run
  const EntityDef* def = nullptr;      // none for players
  Properties properties{};
  Groups armor{};
  Vec pos{0, 0, 0}, velocity{0, 0, 0}, acceleration{0, 0, 0}, rotation{0, 0, 0};
  double health = 0;
  Record fields;
  Inventory inventory;
  std::string data;           // its static data when it was last asked
  Object::Attachment held{};  // by its parent
  std::vector<Object> children;
  Object::Animation animation;
  Object::Sprite sprite;
  std::map<Name, Object::Bone> bones;
  std::string texture_modifier;
  std::unique_ptr<PlayerPart> player;

  Moved moved;        // in the last step
  double walked = 0;  // since a foot was set down
  struct Rest {
    Vec pos, pull;
    Pos on;
    std::uint16_t id;
    std::uint8_t byte;
  };
  std::optional<Rest> rest;  // nothing moves it until one of these changes

  Cell* cell = nullptr;   // where it is found
  std::size_t place = 0;  // in there
  bool came = true;       // into its map block, since it was last asked whether that is awake
};

// The objects in one map block. Positions lie here too, so that a search reads little memory.
struct Cell {
  struct Entry {
    Vec pos;
    Body* body;
  };
  Pos block;
  std::vector<Entry> all;  // in no order that matters
};
Cell* find_cell(Pos block);  // nothing when nobody was ever there

// Every living and recently gone object, in the order of creation. Gone ones stay until the next step begins, so that a
// handler may go on with what it took from its own object.
const std::vector<std::unique_ptr<Body>>& bodies();
Body& make_body(Vec pos);
void forget_body(Body& body);  // its handle finds nothing from now on
void free_gone_bodies();
Body* find_body(std::uint64_t id);
Body& scrap_of(std::uint64_t id);  // takes what is still written to a gone object

double within_turn(double yaw);        // from 0 to below a full turn, as players' yaws are
void place_body(Body& body, Vec pos);  // with all that is attached to it; the place must be finite
Vec seat_at(const Body& parent, const Object::Attachment& held);  // turned as the parent is
void carry_children(const Body& parent);                          // to where they are held
void let_go(Body& body);                                          // of its parent and its children
void let_fall(Body& body);        // a player who was put somewhere has no hold yet and falls from there
void walk(Body& body, Vec from);  // on its feet, to where it is now
void set_connected(Player player, bool yes);

// How much slower one is in a node than in the open: cobwebs, and liquids that are thick.
double thickness(const ItemDef& node);
constexpr double liquid_grip = 6;   // the share of the difference to the wanted speed that water takes away in a second
constexpr double least_bounce = 3;  // slower ones come to rest

// Who else is solid, and may be met between two corners.
std::vector<Body*> solid_bodies(Vec low, Vec high, Object except);
std::vector<Body*> bodies_in(Vec low, Vec high);  // by their positions, in no order that matters

}  // namespace engine
