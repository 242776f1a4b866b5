// What one asks a player, and how players come and go.
#include "engine/objects/bodies.h"
#include <algorithm>
#include "engine/base/log.h"
#include "engine/base/value.h"
#include "engine/world/store.h"

namespace engine {
namespace {

constexpr Physics usual_physics;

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

PlayerPart& part_of(Player player) {
  Body* b = find_body(player.id());
  return *(b && b->player ? b : &scrap_of(player.id()))->player;
}

// The values that rules read follow from the factors.
void multiply_factors(PlayerPart& part) {
  double product[3] = {1, 1, 1};
  for (const auto& [key, factor] : part.factors) product[static_cast<int>(key.first)] *= factor;
  part.physics.speed = product[0], part.physics.jump = product[1], part.physics.gravity = product[2];
}

Value vec_value(Vec v) { return Value::list({v.x, v.y, v.z}); }
Vec vec_of(const Value& v) { return {v[1].number(), v[2].number(), v[3].number()}; }

constexpr const char* factor_names[] = {"speed", "jump", "gravity"};

// What player_record wrote.
void load(Body& body, const Value& record) {
  PlayerPart& part = *body.player;
  if (const Vec pos = vec_of(record["pos"]); is_finite(pos)) place_body(body, pos);
  part.fall_top = body.pos.y;
  body.rotation = {record["pitch"].number(), record["yaw"].number(), 0};
  body.health = std::clamp<double>(record["health"].whole(20), 0, 65535);
  body.properties.hp_max = std::max(record["hp_max"].whole(20), 1);
  part.breath = record["breath"].number(10);
  part.wield_slot = std::max(record["wield_slot"].whole(1), 1);
  for (const auto& [key, text] : record["meta"].entries()) part.meta.set(key.text(), text.text());
  for (const auto& [name, list] : record["lists"].entries()) {
    const Name which(name.text());
    body.inventory.set_size(which, std::clamp(list["size"].whole(), 0, 10'000));
    body.inventory.set_width(which, list["width"].whole());
    for (const auto& [slot, stack] : list["stacks"].entries()) body.inventory.set(which, slot.whole(), ItemStack::read(stack.text()));
  }
  for (int of = 0; of < 3; ++of)
    for (const auto& [name, factor] : record["factors"][factor_names[of]].entries())
      part.factors[{static_cast<Factor>(of), name.text()}] = factor.number(1);
  multiply_factors(part);
}

}  // namespace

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
  if (const Value record = deserialize(stored); record.is_table()) {
    load(body, record);
  } else {
    if (!stored.empty()) {
      log_error("What was kept of the player ", name, " can't be read and is set aside.");
      store().set_aside(Store::player, name);
    }
    place_body(body, spawn_point());
    body.player->fall_top = body.pos.y;
  }
  const Player player(body.object);
  set_connected(player, true);
  return player;
}

std::string player_record(Player player) {
  const Body* body = find_body(player.id());
  if (!body || !body->player) return "";
  const PlayerPart& part = *body->player;
  Value record, meta, lists, factors;
  record.set("pos", vec_value(body->pos));
  record.set("yaw", body->rotation.y);
  record.set("pitch", body->rotation.x);
  record.set("health", body->health);
  record.set("hp_max", static_cast<int>(body->properties.hp_max));
  record.set("breath", part.breath);
  record.set("wield_slot", part.wield_slot);
  for (const auto& [key, text] : part.meta.fields()) meta.set(key, text);
  for (const Name name : body->inventory.lists()) {
    Value stacks, list;
    const std::vector<ItemStack>& all = body->inventory.list(name);
    for (std::size_t i = 0; i < all.size(); ++i) if (!all[i].empty()) stacks.set(static_cast<int>(i) + 1, all[i].to_text());
    list.set("size", static_cast<int>(all.size())), list.set("width", body->inventory.width(name)), list.set("stacks", stacks);
    lists.set(name.str(), list);
  }
  for (int of = 0; of < 3; ++of) {
    Value named;
    for (const auto& [key, factor] : part.factors) if (static_cast<int>(key.first) == of) named.set(key.second, factor);
    factors.set(factor_names[of], named);
  }
  record.set("meta", meta), record.set("lists", lists), record.set("factors", factors);
  return serialize(record);
}

void disconnect_player(Player player) { set_connected(player, false); }
void remove_player(Player player) {
  disconnect_player(player);
  if (Body* body = find_body(player.id()); body && body->player) forget_body(*body);
}

Player find_player(const std::string& name) {
  for (const Player player : players()) if (player.name() == name) return player;
  return {};
}

double Player::look_pitch() const { return rotation().x; }
void Player::set_look(double yaw, double pitch) { set_rotation({pitch, yaw, 0}); }
Vec Player::look_dir() const { return look_direction(yaw(), look_pitch()); }
Vec Player::eye_pos() const { return pos() + Vec{0, eye_height(), 0} + eye_offsets().first / 10; }
Player::EyeOffsets Player::eye_offsets() const { return part_of(*this).eye_offsets; }
void Player::set_eye_offsets(const EyeOffsets& offsets) { part_of(*this).eye_offsets = offsets; }

Controls Player::controls() const { return part_of(*this).controls; }
void set_controls(Player player, Controls controls) { part_of(player).controls = controls; }
double Player::breath() const { return *this ? part_of(*this).breath : 0; }
void Player::set_breath(double breath) {
  if (std::isfinite(breath)) part_of(*this).breath = std::clamp<double>(breath, 0, properties().breath_max);
}
const Physics& Player::physics() const { return *this ? part_of(*this).physics : usual_physics; }
void Player::set_physics(const Physics& physics) { part_of(*this).physics = physics; }
Player::Fov Player::fov() const { return part_of(*this).fov; }
void Player::set_fov(Fov fov) { part_of(*this).fov = fov; }

int Player::wield_slot() const { return part_of(*this).wield_slot; }
void Player::set_wield_slot(int slot) { if (slot >= 1 && slot <= inventory().size("main")) part_of(*this).wield_slot = slot; }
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
  part_of(player).factors[{of, name}] = factor;
  multiply_factors(part_of(player));
}
void remove_factor(Player player, Factor of, const std::string& name) {
  if (part_of(player).factors.erase({of, name})) multiply_factors(part_of(player));
}

constinit Callbacks<void(Player)> on_new_player;
constinit Callbacks<void(Player, std::optional<long long>)> on_join;
constinit Callbacks<void(Player, bool)> on_leave;
constinit Callbacks<void(Player, HealthReason&)> on_die;
constinit Callbacks<bool(Player)> on_respawn;
constinit Callbacks<std::optional<double>(Player, Object, std::optional<double>, const ToolCaps&, Vec, double)> on_punch_player;

}  // namespace engine
