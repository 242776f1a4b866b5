// carts.cpp: the entities that show carts, and what players do with them.
#include <cstdio>
#include "doc/doc.h"
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_entity_invs/kyr_entity_invs.h"
#include "kyr_minecarts/parts.h"
#include "kyr_player/kyr_player.h"
#include "kyr_playerinfo/kyr_playerinfo.h"
#include "kyr_title/kyr_title.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_minecarts {
namespace {

constexpr int MINECART_MAX_HP = 4;
constexpr double shown_within = 90, long_ride = 1000;
constexpr Field<std::string> _driver{"_driver"};
constexpr Field<Vec> _start_pos{"_start_pos"};
constexpr Field<int> _seq{"_seq"};

struct State {
  kyr_util::Logger log{"kyr_logging_minecarts", "Minecarts"};
  double respawn_timer = 0;
};
PerGame<State> state;

Value& link_of(const std::string& player) { return kyr_playerinfo::get_mod_meta(player, "kyr_minecarts"); }
Vec position_of(Object entity, const CartData& cart) { return get_cart_position(cart).value_or(entity.pos()); }

void activate(Object self, const std::string& text) {
  const Value data = text.empty() ? Value() : deserialize(text);
  std::string uuid = data["uuid"].text();
  if (uuid.empty()) uuid = kyr_util::gen_uuid();
  self.set(kyr_util::_uuid, uuid);
  self.set(_seq, data["seq"].whole(1));
  if (!get_cart_data(uuid)) {
    CartData record{.uuid = uuid, .cart_type = self.entity_name(), .seq = data["seq"].whole(1)};
    for (std::size_t i = 1; i <= data["_items"].size(); ++i) record.inventory.push_back(data["_items"][i].text());
    update_cart_data(record);
  }
  if (get_cart_data(uuid)->seq <= data["seq"].whole(1)) kyr_util::assign_uuid(self);  // an older one goes in its first step
  const Vec pos = self.pos();
  const auto* hook = self[on_activate_by_rail];
  if (hook && *hook && node_name({static_cast<int>(std::floor(pos.x)), static_cast<int>(std::floor(pos.y)), static_cast<int>(std::floor(pos.z))}) == "kyr_minecarts:activator_rail_v2_on")
    (*hook)(self, {});
}

// False: the driver has left.
bool drive(Object self, CartData& cart) {
  const std::string* driver = self[_driver];
  const Player player = driver ? find_player(*driver) : Player();
  if (!player) return true;
  if (player.holds(Key::sneak)) return detach_driver(self), false;
  CartData::Controls controls;
  if (player.holds(Key::up)) controls.forward = world_age();
  if (player.holds(Key::down)) controls.brake = world_age();
  controls.look = static_cast<int>(std::lround(player.look_yaw() / (M_PI / 2))) & 3;
  cart.controls = controls;
  return true;
}

void step(Object self, double seconds) {
  if (self[kyr_entity_invs::_items]) self.fields().remove(kyr_entity_invs::_items.name);  // the record has them
  CartData* cart = cart_of(self);
  if (!cart || self[_seq].value_or(-1) < cart->seq) return self.remove();
  if (const auto pos = get_cart_position(*cart)) self.move_to(*pos);
  if (cart->cart_type.empty()) cart->cart_type = self.entity_name();
  if (self.health() < MINECART_MAX_HP && cart->last_regen <= world_age() - 1) {
    cart->last_regen = world_age();
    self.set_health(self.health() + 1);
  }
  if (const CartType* type = self[cart_type]) type->on_step(self, seconds);
  if (!self) return;
  if (cart->hopper_delay > 0) cart->hopper_delay -= seconds;
  if (!drive(self, *cart)) return;
  if (const std::string* driver = self[_driver]; driver && cart->connected_at && distance(*self[_start_pos], *get_cart_position(*cart)) >= long_ride)
    kyr_achievements::unlock(*driver, "kyr:onARail");
  if (cart->connected_at) update_cart_orientation(self, *cart);
  else do_detached_movement(self, *cart);
}

bool punch(Object self, Object puncher, std::optional<double>, const ToolCaps&, Vec direction, double damage) {
  CartData* cart = cart_of(self);
  const std::string* driver = self[_driver];
  const Player player(puncher);
  if (!cart || (driver && player && *driver == player.name())) return true;
  if (player && player.holds(Key::sneak)) return kill_cart(*cart, puncher), true;
  const Vec level = normalize({direction.x, 0, direction.z});
  double impulse = dot(Vec(cart->dir), level * damage * 4);
  if (impulse < 0 && cart->velocity == 0) reverse_direction(*cart), impulse = -impulse;
  cart->controls.impulse = impulse;
  return false;
}

Answer place_minecart(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return {};
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  const Vec look = yaw_direction(placer.yaw());
  Pos way = quarter(quarter_of(node_at(look * 10)));
  const auto rail = is_rail(pointed.under) ? std::optional(pointed.under) : is_rail(pointed.above) ? std::optional(pointed.above) : std::nullopt;
  if (rail) {
    const Pos ahead = get_rail_direction(*rail, way);
    way = length(Vec(ahead)) <= 1 ? ahead : get_rail_direction(*rail, -way);
    if (way.y > 0) way = -way;  // downhill
  }
  const std::string uuid = create_minecart(stack.name, rail, way);
  Object entity = add_entity(Vec(rail.value_or(pointed.above)), stack.name, cart_staticdata(uuid));
  entity.set_yaw(-std::atan2(way.x, way.z));
  if (const CartType* type = entity ? entity[cart_type] : nullptr) type->on_place(entity, placer);
  if (rail) handle_cart_enter(*get_cart_data(uuid), *rail);
  if (!is_creative(placer.name())) stack.take();
  return stack;
}

// What players and hoppers have put in mustn't get lost when the world is saved meanwhile.
void save(Object self, CartData& cart) {
  const std::string* id = self[kyr_entity_invs::_inv_id];
  if (const Inventory* live = id ? find_detached(*id) : nullptr) {
    cart.inventory.clear();
    for (const ItemStack& stack : live->list("main")) cart.inventory.push_back(stack.to_text());
  }
  save_cart_data(cart.uuid);
}

// Carts come into sight again.
void show_carts() {
  for (CartData* cart : carts()) {
    const auto pos = get_cart_position(*cart);
    const auto sees = [&](Player player) { return distance(player.pos(), *pos) <= shown_within; };
    if (!pos || std::ranges::none_of(players(), sees) || kyr_util::get_entity_from_uuid(cart->uuid)) continue;
    if (!is_active(node_at(*pos))) continue;  // it would sleep at once, and one more each time
    if (state->log.enabled()) {
      double nearest = shown_within;
      for (const Player player : players()) nearest = std::min(nearest, distance(player.pos(), *pos));
      state->log(cat("Respawning cart #", cart->uuid, " at ", *pos, ",distance=", nearest, ",node=", node_name(node_at(*pos))));
    }
    ++cart->seq;
    save_cart_data(cart->uuid);
    add_entity(*pos, cart->cart_type.empty() ? Name("kyr_minecarts:minecart") : cart->cart_type, cart_staticdata(cart->uuid, cart->seq));
  }
}

void move_all(double seconds) {
  if ((state->respawn_timer -= seconds) <= 0) {
    const Micros before = processor_time();
    show_carts();
    state->respawn_timer = std::min(5.0, static_cast<double>(processor_time() - before) / 1e6 / 0.00025);
  }
  const Micros before = processor_time();
  for (CartData* cart : carts()) if (cart->connected_at) do_movement(*cart, seconds);
  if (state->log.enabled()) std::puts(cat("Update took ", static_cast<double>(processor_time() - before) / 1e6, " seconds").c_str());
}

void take_seat_again(Player player) {
  const std::string uuid = link_of(player.name())["attached_to"].text();
  const CartData* cart = get_cart_data(uuid);
  if (!cart || cart->last_player != player.name()) return;
  after(0.2, [player, uuid] {
    const Object entity = kyr_util::get_entity_from_uuid(uuid);
    if (!entity || !player) return;
    // Where others have stayed, the cart still takes them for its driver.
    if (const std::string* driver = entity[_driver]; driver && *driver == player.name()) entity.fields().remove(_driver.name);
    attach_driver(entity, player);
  });
}

}  // namespace

CartData* cart_of(Object entity) {
  const std::string* uuid = entity[kyr_util::_uuid];
  return uuid ? get_cart_data(*uuid) : nullptr;
}

std::string create_minecart(Name entity, std::optional<Pos> rail, Pos direction) {
  return update_cart_data({.uuid = kyr_util::gen_uuid(), .cart_type = entity, .connected_at = rail, .dir = direction}).uuid;
}
std::string cart_staticdata(const std::string& uuid, int seq) { return serialize(Value::table({{"uuid", uuid}, {"seq", seq}})); }

void kill_cart(CartData& cart, Object killer) {
  state->log(cat("cart #", cart.uuid, " was killed"));
  if (cart.connected_at) handle_cart_leave(cart, *cart.connected_at, cart.dir);
  Vec pos = get_cart_position(cart).value_or(Vec{0, 0, 0});
  Object entity = kyr_util::get_entity_from_uuid(cart.uuid);
  if (entity) {
    pos = entity.pos();
    kyr_entity_invs::save_inv(entity);
    detach_driver(entity);
    if (const Object* passenger = entity[_passenger]; passenger && *passenger) Object(*passenger).detach();
  }
  if (!std::exchange(cart.dropped, true)) {
    const EntityDef* def = find_entity_def(cart.cart_type);
    const CartType* type = def ? def->fields[cart_type] : nullptr;
    if (type && !(killer && is_creative(killer.name()))) for (const Name item : type->drop) add_item(pos, item);
    for (const std::string& item : cart.inventory) if (!item.empty()) add_item(pos, ItemStack::read(item));
    cart.inventory.clear();
  }
  destroy_cart_data(cart.uuid);
  if (entity) entity.remove();
}

void attach_driver(Object entity, Object who) {
  Player player(who);
  CartData* cart = cart_of(entity);
  if (!cart || !player || entity[_driver] || player.holds(Key::sneak) || entity[_passenger]) return;
  entity.set(_driver, player.name());
  entity.set(_start_pos, entity.pos());
  link_of(player.name()).set("attached_to", cart->uuid);
  cart->last_player = player.name();
  kyr_player::player_attached(player.name()) = true;
  state->log(cat(player.name(), " entered minecart #", cart->uuid, " at ", entity.pos()));
  player.attach(entity, {}, {1, -1.75, -2});
  after(0.2, [player]() mutable {
    if (!player) return;
    kyr_player::player_set_animation(player, "sit", 30);
    player.set_eye_offsets({.first = {0, -5.5, 0}, .third = {0, -4, 0}});
    kyr_title::set(player, "actionbar", {.text = S("Sneak to dismount").str(), .color = "white", .stay = 60});
  });
}

void detach_driver(Object entity) {
  const std::string* driver = entity[_driver];
  if (!driver) return;
  const std::string name = *driver;
  kyr_player::player_attached(name) = false;
  log_action(name, " left a minecart");
  for (const Name field : {_driver.name, _start_pos.name}) entity.fields().remove(field);
  link_of(name).set("attached_to", {});
  Player player = find_player(name);
  if (!player) return;
  const CartData* cart = cart_of(entity);
  const Vec exit = cart ? position_of(entity, *cart) - Vec(cart->dir) : entity.pos() - Vec{1, 0, 0};
  player.detach();
  after(0.1, [player, exit]() mutable { if (player) player.set_pos(exit); });
  player.set_eye_offsets({});
  kyr_player::player_set_animation(player, "stand", 30);
}

void register_minecart(const CartType& type) {
  register_entity(type.name, EntityDef{
      .properties = {.hp_max = MINECART_MAX_HP, .physical = true, .collision_box = Box{-0.625, -0.5, -0.625, 0.625, 0.25, 0.625}, .visual = Visual::mesh, .visual_size = Vec{1, 1, 1},
                     .mesh = type.mesh, .textures = type.textures},
      .on_activate = activate,
      .on_step = step,
      .on_punch = punch,
      .on_rightclick = type.on_rightclick,
      .on_death = [](Object self, Object killer) { if (CartData* cart = cart_of(self)) kill_cart(*cart, killer); },
      .get_staticdata = [](Object self) {
        const std::string* uuid = self[kyr_util::_uuid];
        if (CartData* cart = cart_of(self)) save(self, *cart);
        return cart_staticdata(uuid ? *uuid : "", self[_seq].value_or(1));
      },
      .fields = {cart_type(type), kyr_minecarts::on_activate_by_rail(type.on_activate_by_rail),
                 kyr_entity_invs::_kyr_entity_invs_load_items([](Object self) { const CartData* cart = cart_of(self); return cart ? cart->inventory : std::vector<std::string>(); }),
                 kyr_entity_invs::_kyr_entity_invs_save_items([](Object self, const std::vector<std::string>& items) { if (CartData* cart = cart_of(self)) cart->inventory = items; })},
  });
  ItemDef item{
      .description = type.description,
      .groups = {{"minecart", 1}, {"transport", 1}},
      .inventory_image = type.icon,
      .wield_image = type.icon,
      .stack_max = 1,
      .on_place = place_minecart,
      .fields = {_on_dispense([](ItemStack& stack, Pos, Pos front) { add_item(Vec(front), stack); })},
  };
  if (!type.tt_help.empty()) item.fields.add(_tt_help(type.tt_help));
  if (!type.longdesc.empty()) item.fields.add(_doc_items_longdesc(type.longdesc));
  if (!type.usagehelp.empty()) item.fields.add(_doc_items_usagehelp(type.usagehelp));
  register_craftitem(type.name, item);
  doc::sub::identifier::register_object(type.name, "craftitems", type.name);
  if (type.craft.size()) register_shaped(type.name, type.craft);
}

void load_carts() {
  on_step.add(move_all);
  on_join.add(take_seat_again);
}

}  // namespace tarnwick::kyr_minecarts
