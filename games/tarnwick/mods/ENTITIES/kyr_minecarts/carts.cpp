// carts.cpp: the entities that show carts, and what players do with them.
#include <cstdio>
#include "doc/doc.h"
#include "engine/client/seen.h"
#include "engine/defs/harm.h"
#include "engine/mapgen/spawn_point.h"
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_droppers/kyr_droppers.h"
#include "kyr_entity_invs/kyr_entity_invs.h"
#include "kyr_minecarts/parts.h"
#include "kyr_mobs/companions.h"
#include "kyr_player/kyr_player.h"
#include "kyr_playerinfo/kyr_playerinfo.h"
#include "kyr_title/kyr_title.h"
#include "kyr_util/kyr_util.h"
#include "tt/tt.h"

namespace tarnwick::kyr_minecarts {
namespace {

constexpr int MINECART_MAX_HP = 4;
constexpr double shown_within = 90, long_ride = 1000;
// The share sets the pause after each search, as `move_all` works it out.
constexpr double share_of_time = 0.00025, longest_pause = 5;  // of looking for carts that nobody shows
// The player's name. It is set and removed together with `_start_pos`, so `drive` may read that
// one unchecked.
constexpr Field<std::string> _driver{"_driver"};
constexpr Field<Vec> _start_pos{"_start_pos"};
// The entity's copy of the record's number. When the record is ahead, a newer entity has taken
// over and this one removes itself.
constexpr Field<int> _seq{"_seq"};

struct State {
  kyr_util::Logger log = kyr_util::make_kyr_logger("kyr_logging_minecarts", "Minecarts");
  // It starts at zero, so the first step searches at once.
  double respawn_timer = 0;
  std::map<Name, Name> entity_mapping{};             // by item
  std::map<std::string, std::string> coming_back{};  // players, and the cart in which they sat
};
PerGame<State> state;

// Which cart a player sits in, or sat in when leaving the game.
Value& link_of(const std::string& player) { return kyr_playerinfo::get_mod_meta(player, "kyr_minecarts"); }

// The entity

// Carts from before there were records, and those that a command has made.
std::string make_record(Object self, const Value& data) {
  // A missing number becomes 1 here and in `activate`, so the new record isn't ahead of the entity
  // for which it is made.
  CartData record{.uuid = kyr_util::gen_uuid(), .cart_type = self.entity_name(), .seq = data["seq"].whole(1)};
  const Value& items = data["_items"];
  // The saved list counts from 1.
  for (std::size_t i = 1; i <= items.size(); ++i) record.inventory.push_back(items[i].text());
  return update_cart_data(record).uuid;
}

// A cart that wakes on a powered activator rail gets its effect at once; types without a hook skip
// this.
void activate_on_rail(Object self) {
  const auto* hook = self[on_activate_by_rail];
  const Vec pos = self.pos();
  const Pos node{int(std::floor(pos.x)), int(std::floor(pos.y)), int(std::floor(pos.z))};
  if (hook && *hook && node_name(node) == "kyr_minecarts:activator_rail_v2_on") (*hook)(self, {});
}

// Creatures that ride

// A cart may roll on while it sleeps: its rider goes into the record, and isn't left behind on the rails.
void keep_rider(Object self, Object creature) {
  CartData* cart = cart_of(self);
  // Off the rails nothing rolls on without the entity, so the creature is left as it is.
  if (!cart || !cart->connected_at) return;
  // Its inventory is saved first, so that the text taken from it below is up to date.
  kyr_entity_invs::save_inv(creature);
  if (kyr_mobs::Mob* mob = kyr_mobs::mob_of(creature)) mob->leave();
  const std::string data = creature.def()->get_staticdata(creature);
  // A creature that answers "remove" isn't to be kept, so the record gets no rider.
  if (data != "remove") cart->rider = serialize(Value::table({{"name", creature.entity_name()}, {"data", data}}));
  save_cart_data(cart->uuid);
  creature.fields().remove(kyr_entity_invs::_items.name);  // the record has them
  // It lives on in the record; saved with the world as well, it would exist twice.
  creature.change_properties([](Properties& p) { p.saved = false; });
  creature.remove();
}

Object bring_back_rider(CartData& cart, Vec pos) {
  if (cart.rider.empty()) return {};
  // The record is emptied and saved before the creature appears, so it can't be brought back a
  // second time.
  const Value rider = deserialize(std::exchange(cart.rider, {}));
  save_cart_data(cart.uuid);
  return add_entity(pos, rider["name"].text(), rider["data"].text());
}

// The entity carries little more than the record's id and its own number; the rest is looked up.
// Without an id a record is made from the old data. If the record stands at 3 and this entity
// wakes with 2, it was replaced while asleep and goes.
void activate(Object self, const std::string& text) {
  const Value data = text.empty() ? Value() : deserialize(text);
  std::string uuid = data["uuid"].text();
  if (uuid.empty()) uuid = make_record(self, data);
  CartData* cart = get_cart_data(uuid);
  const int seq = data["seq"].whole(1);
  if (!cart || cart->seq > seq) return self.remove();  // it was taken away, or has gone on, while this entity slept
  self.set(kyr_util::_uuid, uuid);
  self.set(_seq, seq);
  if (!cart->name.empty()) self.set(description, Text(cart->name));
  kyr_util::assign_uuid(self);
  // The id must be set by now, because what happens to a rider finds the record through it.
  if (const Object rider = bring_back_rider(*cart, self.pos())) take_in(self, rider);
  activate_on_rail(self);
}

void heal(Object self, CartData& cart) {
  // One point a second at most, up to the maximum, however often the entity steps.
  if (self.health() >= MINECART_MAX_HP || cart.last_regen > world_age() - 1) return;
  cart.last_regen = world_age();
  self.set_health(self.health() + 1);
}

// False: the driver has left.
bool drive(Object self, CartData& cart) {
  const std::string* name = self[_driver];
  if (!name) return true;
  const Player driver = find_player(*name);
  if (driver.holds(Key::sneak)) {
    // Detaching calls `free_seat`, which clears the driver's fields. The caller then ends its
    // step.
    detach_driver(self);
    return false;
  }
  // Built anew in each step, so a key that is let go no longer counts.
  CartData::Controls controls;
  if (driver.holds(Key::up)) controls.forward = world_age();
  if (driver.holds(Key::down)) controls.brake = world_age();
  // Quarter turns from 0 to 3. A yaw of minus a quarter turn rounds to -1, and the mask makes it
  // 3.
  controls.look = static_cast<int>(std::lround(driver.look_yaw() / (M_PI / 2))) & 3;
  cart.controls = controls;
  const std::optional<Vec> pos = get_cart_position(cart);
  // Measured in a straight line from where the driver got in, not along the track.
  if (pos && distance(*self[_start_pos], *pos) >= long_ride) kyr_achievements::unlock(*name, "kyr:onARail");
  return true;
}

// On rails the record leads: `move_all` moves it, and the entity is put where it says. Off the
// rails the entity moves by itself. An entity without a number counts as -1 and goes, as does one
// whose record is missing or ahead.
void step(Object self, double seconds) {
  if (self[kyr_entity_invs::_items]) self.fields().remove(kyr_entity_invs::_items.name);  // the record has them
  CartData* cart = cart_of(self);
  if (!cart || self[_seq].value_or(-1) < cart->seq) return self.remove();
  if (const std::optional<Vec> pos = get_cart_position(*cart)) self.move_to(*pos);
  if (cart->cart_type.empty()) cart->cart_type = self.entity_name();
  heal(self, *cart);
  if (const CartType* type = self[cart_type]) type->_kyr_minecarts_on_step(self, seconds);
  // The type's own step may have removed the cart.
  if (!self) return;
  if (cart->hopper_delay > 0) cart->hopper_delay -= seconds;
  // Cleared first, so that a cart that has left the rails doesn't keep its last rolling speed.
  self.fields().remove(engine::rolls.name);
  if (cart->connected_at) self.set(engine::rolls, Vec(cart->dir) * cart->velocity);
  if (!drive(self, *cart)) return;
  if (cart->connected_at) update_cart_orientation(self, *cart);
  else do_detached_movement(self, *cart, seconds);
}

bool punch(Object self, Object puncher, std::optional<double>, const ToolCaps&, Vec direction, double damage) {
  CartData* cart = cart_of(self);
  const std::string* driver = self[_driver];
  const Player player(puncher);
  // Drivers can't push the cart in which they sit.
  if (!cart || (driver && *driver == puncher.name())) return true;
  if (player && player.holds(Key::sneak)) {
    kill_cart(*cart, puncher);
    return true;
  }
  const Vec level = normalize({direction.x, 0, direction.z});
  // Just the part of the blow along the track counts: with damage 1 it is 4 straight along it, 2
  // at 60 degrees and 0 from the side. The height of the blow was taken out above.
  double impulse = dot(cart->connected_at ? track_under(*cart) : Vec(cart->dir), level * damage * 4);
  if (impulse < 0 && cart->velocity == 0) {
    // A standing cart turns round, so a blow from the front sends it off the other way. A rolling
    // one keeps the negative impulse.
    reverse_direction(*cart);
    impulse = -impulse;
  }
  cart->controls.impulse = impulse;
  return false;
}

// Whoever sat there has left it: by sneaking, by death, by a teleport, for another seat, or because the cart is gone.
// Who leaves the game finds the seat again, if nobody else has taken it.
void free_seat(Object self, Object who) {
  // The seat may hold a creature or a player; each is cleared by itself, and somebody else's place
  // stays untouched.
  if (const Object* creature = self[_passenger]; creature && *creature == who) self.fields().remove(_passenger.name);
  const std::string* driver = self[_driver];
  if (!driver || *driver != who.name()) return;
  // Copied, because `driver` points into the field that is removed next.
  const std::string name = *driver;
  self.fields().remove(_driver.name);
  self.fields().remove(_start_pos.name);
  log_action(name, " left a minecart");
  // Who has left the game isn't found any more, so their link stays and `come_back` can read it.
  if (!find_player(name)) return;
  link_of(name).set("attached_to", {});
  kyr_player::stand_up(who);
}

// What players and hoppers have put in mustn't get lost when the world is saved meanwhile.
std::string save(Object self) {
  const std::string* uuid = self[kyr_util::_uuid];
  if (CartData* cart = cart_of(self)) {
    // Items that are in use at the entity are newer than those in the record, so they replace them
    // before it is saved.
    if (const auto items = kyr_entity_invs::live_items(self)) cart->inventory = *items;
    save_cart_data(cart->uuid);
  }
  // Id and number are enough, since `activate` finds the rest in the record.
  return cart_staticdata(uuid ? *uuid : "", self[_seq].value_or(1));
}

std::vector<std::string> load_items(Object self) {
  const CartData* cart = cart_of(self);
  return cart ? cart->inventory : std::vector<std::string>();
}
void save_items(Object self, const std::vector<std::string>& items) {
  // This changes the record in memory; `save` writes it out later.
  if (CartData* cart = cart_of(self)) cart->inventory = items;
}

// Carts come into sight again

double distance_to_players(Vec pos) {
  // With nobody in the game it stays infinite, and so no cart is respawned.
  double nearest = INFINITY;
  for (const Player player : players()) nearest = std::min(nearest, distance(player.pos(), pos));
  return nearest;
}

void respawn_cart(CartData& cart) {
  // The caller must pass a cart that has a position.
  const Vec pos = *get_cart_position(cart);
  const double nearest = distance_to_players(pos);
  if (nearest > shown_within || !is_active(node_at(pos))) return;  // asleep it would be one more each time
  if (state->log.enabled())
    state->log(
        cat("Respawning cart #", cart.uuid, " at ", pos, ",distance=", nearest, ",node=", node_name(node_at(pos))));
  // The number goes up before the new entity gets it. An old one that still sleeps somewhere has a
  // lower number and removes itself when it wakes.
  ++cart.seq;
  save_cart_data(cart.uuid);
  const Name entity = cart.cart_type.empty() ? Name("kyr_minecarts:minecart") : cart.cart_type;
  add_entity(pos, entity, cart_staticdata(cart.uuid, cart.seq));
}

void show_carts() {
  // Searches the blocks around each player roughly; `respawn_cart` then checks the exact distance.
  constexpr Vec reach{CART_BLOCK_SIZE, CART_BLOCK_SIZE, CART_BLOCK_SIZE};
  BlockMap near_players;
  for (const Player player : players()) add_blocks_to_map(near_players, player.pos() - reach, player.pos() + reach);
  for (CartData* cart : find_carts_by_block_map(near_players))
    if (!kyr_util::get_entity_from_uuid(cart->uuid)) respawn_cart(*cart);
}

double seconds_since(Micros start) { return static_cast<double>(processor_time() - start) / 1e6; }

// Looking for them takes its small share of the time, however many there are.
void move_all(double seconds) {
  if ((state->respawn_timer -= seconds) <= 0) {
    const Micros start = processor_time();
    show_carts();
    // A search of 0.5 ms is followed by a pause of 2 seconds; from 1.25 ms on it is the full 5.
    state->respawn_timer = std::min(longest_pause, seconds_since(start) / share_of_time);
  }
  const Micros start = processor_time();
  // Carts on rails roll on whether or not an entity shows them. Those off the rails are moved by
  // `step`.
  for (CartData* cart : carts())
    if (cart->connected_at) do_movement(*cart, seconds);
  if (state->log.enabled()) std::puts(cat("Update took ", seconds_since(start), " seconds").c_str());
}

void take_seat_again(Player player) {
  const auto back = state->coming_back.find(player.name());
  if (back == state->coming_back.end()) return;
  const Object entity = kyr_util::get_entity_from_uuid(back->second);
  // The cart isn't awake yet. The entry stays, so that a later call can try again.
  if (!entity) return;
  state->coming_back.erase(back);
  if (player.parent() == entity) return;
  link_of(player.name()).set("attached_to", {});  // who sneaks gets off, and isn't brought back another day
  attach_driver(entity, player);
}

// Their cart may wake a little later than they come.
void come_back(Player player) {
  const std::string uuid = link_of(player.name())["attached_to"].text();
  const CartData* cart = get_cart_data(uuid);
  state->coming_back.erase(player.name());
  // The seat is lost if somebody else has sat there since.
  if (!cart || cart->last_player != player.name()) return;
  state->coming_back[player.name()] = uuid;
  after(0.2, [player] {
    if (!player) return;
    take_seat_again(player);
    // If the entry is still there, the cart didn't wake in time; the link is dropped, and the
    // player stays where they are.
    if (state->coming_back.erase(player.name())) link_of(player.name()).set("attached_to", {});
  });
}

// The item

std::optional<Pos> rail_at(const Pointed& pointed) {
  // The pointed node itself comes first, then the one before its face, as when somebody points at
  // a block behind the rail.
  if (is_rail(pointed.under)) return pointed.under;
  if (is_rail(pointed.above)) return pointed.above;
  return {};
}

Answer place_item(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return {};
  // A node that answers the click, such as one that opens, goes before placing the cart.
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  return place_minecart(stack, placer, pointed);
}

bool drop_onto_rail(const ItemStack& item, Pos front) {
  if (!is_rail(front)) return false;
  // `place_minecart` takes from the stack it is given, so it gets a copy. True tells the caller
  // that the item has been used.
  ItemStack cart = item;
  place_minecart(cart, {}, pointed_node(front, front));
  return true;
}

// Before a wall it stays in the dispenser.
Answer dispense(ItemStack& item, Pos, Pos front) {
  if (drop_onto_rail(item, front)) return {};
  // Returning the item keeps it in the dispenser; an empty answer means that it is gone.
  if (def_at(front).walkable) return item;
  add_item(Vec(front), item);
  return {};
}

void register_cart_item(const CartType& type) {
  ItemDef item{
      .description = type.description,
      .groups = {{"minecart", 1}, {"transport", 1}},
      .inventory_image = type.icon,
      .wield_image = type.icon,
      .stack_max = 1,
      .on_place = place_item,
      .fields = {_on_dispense(dispense), _dispense_into_walkable(true), _kyr_dropper_on_drop(drop_onto_rail)},
  };
  if (!type.creative) item.groups.set("not_in_creative_inventory", 1);
  if (!type.tt_help.empty()) item.fields.add(_tt_help(type.tt_help));
  if (!type.longdesc.empty()) item.fields.add(_doc_items_longdesc(type.longdesc));
  if (!type.usagehelp.empty()) item.fields.add(_doc_items_usagehelp(type.usagehelp));
  register_craftitem(type.itemstring, item);
}

// Heights count from the middle of the node. A slab ends at 0, which isn't above 0, so `is_free`
// accepts it; a full node reaches 0.5 and is refused. In the node above, whatever rises over its
// floor at -0.5 is in the way.
bool reaches_above(double height, Pos pos) {
  return def_at(pos).walkable && std::ranges::any_of(node_boxes(pos), [=](const Box& box) { return box.y1 > height; });
}
// Room for who comes there at half the height of the node: above rails, carpets and slabs.
bool is_free(Pos pos) { return !reaches_above(0, pos) && !reaches_above(-0.5, pos.above()); }
// The node itself may carry them, as a slab does, or the one below it. Neither may hurt.
bool has_ground(Pos pos) {
  return (def_at(pos).walkable || def_at(pos.below()).walkable) && !hurts(get_node(pos)) &&
         !hurts(get_node(pos.below()));
}

Vec place_beside(Vec pos, Pos way) {
  // A cart heading for z+ is left towards z- first, then x-, x+, and last z+, where it would roll
  // into them.
  const Pos left{-way.z, 0, way.x};
  for (const Pos step : {-way, left, -left, way})
    if (const Pos beside = node_at(pos + Vec(step)); is_free(beside) && has_ground(beside)) return pos + Vec(step);
  return free_place(pos);  // out of a tunnel that is too low for them
}

// The name that it was given belongs to the cart, not to its chest or furnace.
ItemStack part_of(const CartData& cart, Name item) {
  ItemStack part = item;
  if (cart.name.empty() || !group(item, "minecart")) return part;
  part.meta().set("name", cart.name);
  tt::reload_itemstack_description(part);
  return part;
}

void require(bool given, const char* field) {
  // A type without these fields stops the registration at once, before anything of it is
  // registered.
  if (!given) throw std::logic_error(cat("def.", field, ", a required parameter, is missing"));
}

}  // namespace

// Null when the entity has no id and also when its record is gone, so callers must check.
CartData* cart_of(Object entity) {
  const std::string* uuid = entity[kyr_util::_uuid];
  return uuid ? get_cart_data(*uuid) : nullptr;
}

// Along the rail, and downhill.
Pos direction_on(Pos rail, Pos look) {
  const Pos ahead = get_rail_direction(rail, look);
  // A level step has length 1, a sloped one about 1.41. If the rail slopes ahead, the other way is
  // asked for, and a result that climbs is turned round.
  const Pos way = length(Vec(ahead)) <= 1 ? ahead : get_rail_direction(rail, -look);
  return way.y > 0 ? -way : way;
}

// Makes just the record. The caller adds the entity with the returned id, in this order, because
// `activate` removes an entity whose record it can't find.
std::string create_minecart(Name entity, std::optional<Pos> rail, Pos direction) {
  const CartData record{.uuid = kyr_util::gen_uuid(), .cart_type = entity, .connected_at = rail, .dir = direction};
  return update_cart_data(record).uuid;
}
std::string cart_staticdata(const std::string& uuid, int seq) {
  return serialize(Value::table({{"uuid", uuid}, {"seq", seq}}));
}

Answer place_minecart(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return {};
  const Name entity_name = state->entity_mapping[stack.name];
  // Becomes one of four directions. The factor of 10 keeps most of the angle when the vector is
  // rounded to a whole node.
  const Pos look = quarter(quarter_of(node_at(yaw_direction(placer.yaw()) * 10)));
  const std::optional<Pos> rail = rail_at(pointed);
  const Pos way = rail ? direction_on(*rail, look) : look;
  const std::string uuid = create_minecart(entity_name, rail, way);
  // Set before the entity is added, because `activate` copies the name into its description.
  get_cart_data(uuid)->name = std::as_const(stack).meta().text("name");
  const Object entity = add_entity(Vec(rail.value_or(pointed.above)), entity_name, cart_staticdata(uuid));
  Object(entity).set_yaw(-std::atan2(way.x, way.z));
  if (const CartType* type = entity[cart_type]) type->_kyr_minecarts_on_place(entity, placer);
  if (rail) handle_cart_enter(*get_cart_data(uuid), *rail);
  if (!is_creative(placer.name())) stack.take();
  return stack;
}

// Gathers the last state from the entity, drops the parts, contents and rider, then deletes record
// and entity. It also works while no entity shows the cart; then the record's position is used.
void kill_cart(CartData& cart, Object killer, Vec thrown) {
  state->log(cat("cart #", cart.uuid, " was killed"));
  Vec pos = get_cart_position(cart).value_or(Vec{0, 0, 0});
  if (cart.connected_at) handle_cart_leave(cart, *cart.connected_at, cart.dir);
  Object entity = kyr_util::get_entity_from_uuid(cart.uuid);
  if (entity) {
    pos = entity.pos();
    // What is in use at the entity must reach the record before the contents are dropped from it.
    kyr_entity_invs::save_inv(entity);
    // The driver gets off while the record still tells where the cart is and which way it faces.
    detach_driver(entity);
  }
  // The mark is set before anything is dropped, so a second call for the same cart can't drop it
  // again.
  if (!std::exchange(cart.dropped, true)) {
    const EntityDef* def = find_entity_def(cart.cart_type);
    const CartType* type = def ? def->fields[cart_type] : nullptr;
    // A killer in creative mode gets no parts, but the contents fall out all the same.
    if (type && !(killer && is_creative(killer.name())))
      for (const Name item : type->drop) add_item(pos, part_of(cart, item)).set_velocity(thrown);
    for (const std::string& item : cart.inventory)
      if (!item.empty()) add_item(pos, ItemStack::read(item)).set_velocity(thrown);
    cart.inventory.clear();
    bring_back_rider(cart, pos);
  }
  // `cart` must not be used after this.
  destroy_cart_data(cart.uuid);
  entity.remove();
}

void take_in(Object cart, Object creature) {
  cart.set(_passenger, creature);
  creature.attach(cart, {}, PASSENGER_ATTACH_POSITION);
}

void attach_driver(Object entity, Object who) {
  Player player(who);
  CartData* cart = cart_of(entity);
  // Sneaking players are refused because `drive` would put them out again in the next step. Who
  // sits elsewhere must get up first, and a taken seat stays taken.
  if (!cart || !player || player.parent() || player.holds(Key::sneak) || entity[_driver]) return;
  if (const Object* creature = entity[_passenger]) {
    // A creature gives up its place to its owner and to nobody else.
    if (!kyr_mobs::is_pet_of(*creature, player)) return;
    Object(*creature).detach();  // it had got in when its owner got out
  }
  player.attach(entity, {}, {1, -1.75, -2});
  entity.set(_driver, player.name());
  entity.set(_start_pos, entity.pos());
  link_of(player.name()).set("attached_to", cart->uuid);
  // `come_back` compares this name to see whether the seat is still theirs.
  cart->last_player = player.name();
  kyr_player::player_attached(player.name()) = true;
  state->log(cat(player.name(), " entered minecart #", cart->uuid, " at ", entity.pos()));
  after(0.2, [player, entity]() mutable {
    // In the meantime they may have got off or changed seats; then pose and view stay as they are.
    if (player.parent() != entity) return;
    kyr_player::player_set_animation(player, "sit", 30);
    player.set_eye_offsets({.first = {0, -5.5, 0}, .third = {0, -4, 0}});
    kyr_title::set(player, "actionbar", {.text = S("Sneak to dismount").str(), .color = "white", .stay = 60});
  });
}

// Out of it, a step behind; when there is a wall or no ground, to another side, else to where the cart stands.
void detach_driver(Object entity) {
  const std::string* name = entity[_driver];
  // The player is looked up before detaching, since `free_seat` removes the field to which `name`
  // points.
  Player driver = name ? find_player(*name) : Player();
  if (!driver) return;
  const CartData* cart = cart_of(entity);
  const Vec pos = cart ? get_cart_position(*cart).value_or(entity.pos()) : entity.pos();
  driver.detach();
  // Moved once they are detached, so that the place beside the cart is theirs and not an offset
  // from it.
  driver.set_pos(place_beside(pos, cart ? cart->dir : east));
}

// Ties together the entity, its item and the mapping from one to the other, which `place_minecart`
// needs to find the entity for an item.
void register_minecart(const CartType& type) {
  require(type.drop.size() > 0, "drop");
  require(!type.itemstring.empty(), "itemstring");
  require(!type.entity_id.empty(), "entity_id");
  Groups own = type.groups;
  own.set("minecart", 1);
  EntityDef def{
      .properties =
          {
              .hp_max = MINECART_MAX_HP,
              .physical = true,
              .collision_box = Box{-0.625, -0.5, -0.625, 0.625, 0.25, 0.625},
              .visual = Visual::mesh,
              .visual_size = Vec{1, 1, 1},
              .mesh = type.mesh,
              .textures = type.textures,
          },
      .on_activate = activate,
      .on_step = step,
      .on_punch = punch,
      .on_rightclick = type.on_rightclick,
      .on_death =
          [](Object self, Object killer) {
            if (CartData* cart = cart_of(self)) kill_cart(*cart, killer);
          },
      .get_staticdata = save,
      .on_deactivate =
          [](Object self, bool removed) {
            const Object* creature = self[_passenger];
            // When it merely falls asleep, its rider goes into the record. When it is removed for
            // good, `kill_cart` has already seen to the contents.
            if (creature && !removed) keep_rider(self, *creature);
          },
      .on_detach_child = free_seat,
      .fields =
          {
              cart_type(type),
              groups(own),
              engine::needs_rails(true),
              on_activate_by_rail(type.on_activate_by_rail),
              kyr_mobs::on_rider_sleeps(keep_rider),
              kyr_entity_invs::_kyr_entity_invs_load_items(load_items),
              kyr_entity_invs::_kyr_entity_invs_save_items(save_items),
          },
  };
  if (type.entity_id == "kyr_minecarts:minecart") def.fields.set(engine::seats(1));  // nobody sits in the others
  register_entity(type.entity_id, def);
  state->entity_mapping[type.itemstring] = type.entity_id;
  register_cart_item(type);
  doc::sub::identifier::register_object(type.entity_id, "craftitems", type.itemstring);
  // A type without a recipe gets its item all the same.
  if (type.craft.size()) register_shaped(type.itemstring, type.craft);
}

// `come_back` tries once after a short wait; a glance before that takes the seat at once, and the
// later try then finds nothing left to do.
void load_carts() {
  on_step.add(move_all);
  on_join.add(come_back);
  on_glance.add(take_seat_again);  // who looks round at once sits there already
}

}  // namespace tarnwick::kyr_minecarts
