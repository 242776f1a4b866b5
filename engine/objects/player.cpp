// What one asks a player, and how players come and go.
#include "engine/objects/bodies.h"
#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>
#include "engine/base/log.h"
#include "engine/world/packed.h"

namespace engine {
namespace {

// Makes, stores, restores and removes players, and answers for what only they have. add_player
// fills a body with defaults, lays a readable stored record over them, and marks the player
// connected as its last step. player_record and load are two halves of one format, so a field
// added to one has to be added to the other at the same place. The accessors reach the PlayerPart
// through part_of, and a changed factor goes through multiply_factors before physics() shows it.
constexpr Physics usual_physics;
constexpr std::uint64_t record_version = 1;
constexpr double full_turn = 2 * std::numbers::pi;

void write_vec(Packer& to, Vec v) {
  to.real(v.x);
  to.real(v.y);
  to.real(v.z);
}
Vec read_vec(Unpacker& from) {
  const double x = from.real(), y = from.real();
  return {x, y, from.real()};
}

Properties usual_properties() {
  Properties p{};
  p.hp_max = 20;
  p.physical = true;
  p.collision_box = Box{-0.3, 0, -0.3, 0.3, 1.77, 0.3};
  p.visual = Visual::upright_sprite;
  p.step_height = 0.6;
  p.eye_height = 1.6;
  return p;
}

// For an id without a player's body this is the part of scrap_of, so callers needn't test for
// null. Don't hold on to the reference: load puts a new part in the place of the old one.
PlayerPart& part_of(Player player) {
  Body* b = find_body(player.id());
  return *(b && b->player ? b : &scrap_of(player.id()))->player;
}

// The values that rules read follow from the factors.
void multiply_factors(PlayerPart& part) {
  // Indexed by Factor, whose order of speed, jump and gravity is also that of the fields of
  // Physics. Speed factors of 3 and 0.25 give 0.75; a kind without factors stays 1.
  double product[3] = {1, 1, 1};
  for (const auto& [key, factor] : part.factors) product[static_cast<int>(key.first)] *= factor;
  part.physics = {product[0], product[1], product[2]};
}

// What player_record wrote. False when it is damaged; then nothing has changed.
bool load(Body& body, std::string_view record) {
  Unpacker from(record);
  // Everything is read into this new part and into local values, and reaches the body only after
  // the checks below. The record holds no name, so it is taken over from the old part.
  std::unique_ptr<PlayerPart> part(new PlayerPart{.name = body.player->name});
  Inventory lists;
  if (from.number() != record_version) return false;
  const Vec pos = read_vec(from), rotation = read_vec(from);
  const double health = from.real();
  part->breath = from.real();
  part->wield_slot = static_cast<int>(from.up_to(INT16_MAX));
  part->meta.assign(read_fields(from));
  for (std::size_t left = from.count(); left > 0; --left) {
    // At most 2, the value of gravity, since multiply_factors uses it as an index into three
    // products.
    const auto of = static_cast<Factor>(from.up_to(2));
    const std::string name(from.text());
    part->factors[{of, name}] = from.real();
  }
  read_inventory(from, lists);
  if (from.failed() || !is_finite(pos) || !is_finite(rotation) || !std::isfinite(health) ||
      !std::isfinite(part->breath))
    return false;

  multiply_factors(*part);
  // Falls are measured from fall_top, so coming back at the stored height doesn't count as one.
  part->fall_top = pos.y;
  body.player = std::move(part);
  body.rotation = {rotation.x, within_turn(rotation.y), rotation.z};
  // Zero stays zero, so the dead come back dead. More than hp_max is kept for now; set_joining
  // cuts it down when the joining ends.
  body.health = std::max<double>(health, 0);
  body.inventory.assign(lists);
  place_body(body, pos);
  return true;
}

bool try_load(Body& body, std::string_view record) {
  bool loaded = false;
  try {
    loaded = load(body, record);
  } catch (const std::runtime_error&) {
  }
  if (loaded) return true;
  log_error("What was kept of the player ", body.player->name, " can't be read and is set aside.");
  store().set_aside(Store::player, body.player->name);
  return false;
}

}  // namespace

double within_turn(double yaw) {
  const double rest = std::fmod(yaw, full_turn), turned = rest < 0 ? rest + full_turn : rest;
  // fmod keeps the sign, so -0.5 has become about 5.78. A tiny rest such as -1e-20 is rounded to
  // exactly one turn when that is added, and must become 0 to stay below it. NaN fails the
  // comparison and ends as 0 too.
  return turned < full_turn ? turned : 0;
}

// A gone one keeps its number, so that it is still found as a key.
Player::Player(Object object) : Object(object.is_player() || !object ? object : Object()) {}

Player add_player(const std::string& name, const std::string& stored) {
  Body& body = make_body({0, 0, 0});
  body.player.reset(new PlayerPart{.name = name});
  body.properties = usual_properties();
  body.health = body.properties.hp_max;
  body.inventory.set_size("main", 32);
  body.inventory.set_size("craft", 9);
  body.inventory.set_width("craft", 3);
  body.inventory.set_size("craftpreview", 1);
  body.inventory.set_size("hand", 0);
  body.armor = {{"fleshy", 100}};
  // Needs the part and the defaults from above: try_load takes the name from the part, and when
  // load refuses the record the player starts with those defaults.
  if (stored.empty() || !try_load(body, stored)) {
    place_body(body, spawn_point());
    body.player->fall_top = body.pos.y;
  }
  const Player player(body.object);
  set_connected(player, true);
  return player;
}

void set_joining(Player player, bool yes) {
  Body* body = find_body(player.id());
  if (!body || !body->player) return;
  body->player->joining = yes;
  if (!yes) body->health = std::min<double>(body->health, player.hp_max());
}

// Who has no player's body gives an empty record, which add_player takes for a new player.
// Controls, field of view, eye offsets and animations aren't written.
std::string player_record(Player player) {
  const Body* body = find_body(player.id());
  if (!body || !body->player) return "";
  const PlayerPart& part = *body->player;
  Packer to;
  to.number(record_version);
  write_vec(to, body->pos);
  write_vec(to, body->rotation);
  to.real(body->health);
  to.real(part.breath);
  to.number(static_cast<std::uint64_t>(part.wield_slot));
  write_fields(to, part.meta.fields());
  to.number(part.factors.size());
  for (const auto& [key, factor] : part.factors) {
    to.number(static_cast<std::uint64_t>(key.first));
    to.text(key.second);
    to.real(factor);
  }
  write_inventory(to, body->inventory);
  // bytes is a member of a local object, so a plain return would copy it.
  return std::move(to.bytes);
}

void disconnect_player(Player player) { set_connected(player, false); }
void remove_player(Player player) {
  disconnect_player(player);
  Body* body = find_body(player.id());
  if (!body || !body->player) return;
  let_go(*body);
  forget_body(*body);
}

Player find_player(const std::string& name) {
  for (const Player player : players())
    if (player.name() == name) return player;
  return {};
}

double Player::look_pitch() const { return rotation().x; }
void Player::set_look(double yaw, double pitch) { set_rotation({pitch, yaw, 0}); }
Vec Player::look_dir() const { return look_direction(yaw(), look_pitch()); }
Vec Player::eye_pos() const { return pos() + Vec{0, eye_height(), 0} + eye_offsets().first / 10; }
Player::EyeOffsets Player::eye_offsets() const { return part_of(*this).eye_offsets; }
void Player::set_eye_offsets(const EyeOffsets& offsets) {
  if (is_finite(offsets.first) && is_finite(offsets.third) && is_finite(offsets.third_front))
    part_of(*this).eye_offsets = offsets;
}

Controls Player::controls() const { return part_of(*this).controls; }
void set_controls(Player player, Controls controls) { part_of(player).controls = controls; }
double Player::breath() const { return *this ? part_of(*this).breath : 0; }
void Player::set_breath(double breath) {
  // clamp would let NaN through, hence the test before it.
  if (std::isfinite(breath)) part_of(*this).breath = std::clamp<double>(breath, 0, properties().breath_max);
}
const Physics& Player::physics() const { return *this ? part_of(*this).physics : usual_physics; }
Player::Fov Player::fov() const { return part_of(*this).fov; }
void Player::set_fov(Fov fov) { part_of(*this).fov = fov; }

int Player::wield_slot() const { return part_of(*this).wield_slot; }
double reach(Player player) {
  // The first range given counts: that of the held item, then of the hand, then of the item with
  // the empty name. With nothing held, the hand is asked first.
  const ItemStack held = player.wielded(), hand = player.inventory().get("hand", 1);
  for (const ItemDef* def : {held.empty() ? &hand.def() : &held.def(), &hand.def(), &item_def(Name())})
    if (def->range.given()) return def->range;
  return 4;
}
void Player::set_wield_slot(int slot) {
  if (slot >= 1 && slot <= inventory().size("main")) part_of(*this).wield_slot = slot;
}
Metadata& Player::meta() const { return part_of(*this).meta; }
Client& client_of(Player player) { return part_of(player).client; }
const std::string& Player::language() const { return client_of(*this).language; }
int Player::form_version() const { return client_of(*this).form_version; }
bool Player::touch() const { return client_of(*this).touch; }
std::optional<long long> Player::last_login() const { return client_of(*this).last_login; }

Player::Animations Player::animations() const { return part_of(*this).animations; }
void Player::set_animations(const Animations& animations) { part_of(*this).animations = animations; }

void set_factor(Player player, Factor of, const std::string& name, double factor) {
  if (!std::isfinite(factor)) return;
  // The same name again replaces its factor: 0.5 and then 0.25 leaves 0.25, not 0.125.
  part_of(player).factors[{of, name}] = factor;
  multiply_factors(part_of(player));
}
void remove_factor(Player player, Factor of, const std::string& name) {
  if (part_of(player).factors.erase({of, name})) multiply_factors(part_of(player));
}

// constinit has these ready before the dynamic initialisers of other files run, so a callback
// added there isn't lost.
constinit Callbacks<void(Player)> on_new_player;
constinit Callbacks<void(Player, std::optional<long long>)> on_join;
constinit Callbacks<void(Player, bool)> on_leave;
constinit Callbacks<void(Player, HealthReason&)> on_die;
constinit Callbacks<bool(Player)> on_respawn;
constinit Callbacks<std::optional<double>(Player, Object, std::optional<double>, const ToolCaps&, Vec, double)>
    on_punch_player;

}  // namespace engine
