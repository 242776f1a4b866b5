// types.cpp: what the six kinds of carts do.
#include "corvels_commandblock/corvels_commandblock.h"
#include "kyr_entity_invs/kyr_entity_invs.h"
#include "kyr_explosions/kyr_explosions.h"
#include "kyr_minecarts/parts.h"
#include "kyr_tnt/kyr_tnt.h"
#include "kyr_util/kyr_util.h"
#include "kyr_wip/kyr_wip.h"

namespace tarnwick::kyr_minecarts {
namespace {

constexpr Name minecart = "kyr_minecarts:minecart", chest_cart = "kyr_minecarts:chest_minecart", command_cart = "kyr_minecarts:command_block_minecart",
               hopper_cart = "kyr_minecarts:hopper_minecart", furnace_cart = "kyr_minecarts:furnace_minecart", tnt_cart = "kyr_minecarts:tnt_minecart";
constexpr Text body = "kyr_minecarts_minecart.png";
constexpr int hopper_slots = 5;

struct State { kyr_util::Logger log{"kyr_logging_minecarts", "Minecarts"}; };
PerGame<State> state;

// Plain carts take creatures along.
void grab_creature(Object self, double) {
  const Object* passenger = self[_passenger];
  if (passenger && !*passenger) return self.fields().remove(_passenger.name);
  if (passenger || random_int(1, 20) <= 15) return;
  for (Object object : objects_near(self.pos(), 1.3)) {
    if (!object[is_mob] || object.parent()) continue;
    self.set(_passenger, object);
    return object.attach(self, {}, PASSENGER_ATTACH_POSITION);
  }
}
void activate_normal_minecart(Object self, std::optional<double>) {
  detach_driver(self);
  const Object* passenger = self[_passenger];
  if (!passenger) return;
  Object(*passenger).detach();
  self.fields().remove(_passenger.name);
}

corvel::commandblock::Memory memory_of(Object self) {
  const auto text = [self](std::string_view key) -> std::string* {
    CartData* cart = cart_of(self);
    return cart ? key == "commander" ? &cart->commander : &cart->commands : nullptr;
  };
  return {.read = [text](const char* key) { const std::string* found = text(key); return found ? *found : std::string(); },
          .write = [text](const char* key, const std::string& value) { std::string* found = text(key); return found ? *found = value, true : false; }};
}

// Hoppers

void pull_from_above(Object self, Pos rail) {
  CartData* cart = cart_of(self);
  Inventory* own = cart && cart->hopper_delay <= 0 ? kyr_entity_invs::load_inv(self, hopper_slots) : nullptr;
  if (!own) return;
  kyr_util::hopper_pull_to_inventory(*own, "main", rail.above(), rail);
  cart->hopper_delay += 1 / 20.0;
}

void hopper_take_item(Object self, double seconds) {
  if (!kyr_util::check_dtime_timer(self, seconds, "hoppermc_take", 0.15)) return;
  for (Object object : objects_near(self.pos() + Vec{0, 0.9, 0}, 1.25)) {
    const std::string* held = object[item_entity::itemstring];
    if (!held || held->empty() || object[kyr_util::_removed]) continue;
    Inventory* own = kyr_entity_invs::load_inv(self, hopper_slots);
    if (!own) return;
    const ItemStack stack = ItemStack::read(*held), rest = own->add("main", stack);
    if (rest.count == stack.count) continue;
    state->log(cat("Hopper cart takes ", stack.count - rest.count, " of ", stack.count, " ", stack.name));
    object.set(item_entity::itemstring, rest.to_text());
    if (rest.empty()) object.remove();
    return;
  }
}

// Furnaces

void look(Object self, const List<Text>& textures) { self.change_properties([&](Properties& p) { p.textures = textures; }); }
List<Text> furnace_look(bool lit) {
  const Text top = "default_furnace_top.png", side = "default_furnace_side.png";
  return {top, top, lit ? "default_furnace_front_active.png" : "default_furnace_front.png", side, side, side, body};
}

void feed(Object self, Object clicker) {
  constexpr double of_a_piece = 180, most = 1620;
  Player player(clicker);
  CartData* cart = cart_of(self);
  ItemStack held = player ? player.wielded() : ItemStack();
  if (!cart || held.empty() || group(held.name, "coal") != 1) return;
  cart->fueltime = std::min(most, cart->fueltime + of_a_piece);
  if (!is_creative(player.name())) held.take(), player.set_wielded(held);
  look(self, furnace_look(true));
}
void push_train(Object self, double seconds) {
  CartData* cart = cart_of(self);
  if (!cart || cart->fueltime <= 0) return;
  const double speed = settings().number("kyr_minecarts_furnace_speed", 4);
  for (CartData* car : train_cars(*cart)) if (car->velocity < speed - 0.1) car->velocity = speed;
  if ((cart->fueltime -= seconds) > 0) return;
  cart->fueltime = 0;
  look(self, furnace_look(false));
}

// TNT

constexpr Field<double> _boomtimer{"_boomtimer"}, _blinktimer{"_blinktimer"}, _old_speed{"_old_speed"};
constexpr Field<bool> _blink{"_blink"};
List<Text> tnt_look(bool flash) {
  const Text blink = "kyr_tnt_blink.png", side = "default_tnt_side.png";
  return flash ? List<Text>{blink, blink, blink, blink, blink, blink, body} : List<Text>{"default_tnt_top.png", "default_tnt_bottom.png", side, side, side, side, body};
}

void activate_tnt_minecart(Object self, std::optional<double> fuse) {
  if (self[_boomtimer]) return;
  self.set(_boomtimer, fuse.value_or(tnt::BOOMTIMER));
  self.set(_blinktimer, tnt::BLINKTIMER);
  look(self, tnt_look(true));
  self.change_properties([](Properties& p) { p.glow = 15; });
  play_sound({"tnt_ignite"}, {.pos = self.pos(), .distance = 15}, true);
}
void light(Object self, Object clicker) {
  Player player(clicker);
  ItemStack held = player ? player.wielded() : ItemStack();
  if (self[_boomtimer] || held.name != "kyr_fire:flint_and_steel") return;
  if (!is_creative(player.name())) held.add_wear(65535 / 65), player.set_wielded(held);
  activate_tnt_minecart(self, {});
}
void detonate(Object self) {
  const Vec pos = self.pos();
  if (const CartData* cart = cart_of(self)) destroy_cart_data(cart->uuid);
  self.remove();
  kyr_explosions::explode(pos, 6, {.drop_chance = 1.0});
}
void burn_down(Object self, double seconds) {
  const double speed = length(self.velocity());
  if (self[_old_speed].value_or(0) - speed > 6) return detonate(self);
  self.set(_old_speed, speed);
  if (!self[_boomtimer]) return;
  if ((self.get(_boomtimer) -= seconds) <= 0) return detonate(self);
  const CartData* cart = cart_of(self);
  tnt::smoke_step(cart ? get_cart_position(*cart).value_or(self.pos()) : self.pos());
  if ((self.get(_blinktimer) -= seconds) > 0) return;
  const bool plain = !self[_blink];
  self.set(_blink, plain);
  look(self, tnt_look(!plain));
  self.set(_blinktimer, tnt::BLINKTIMER);
}

}  // namespace

void load_types() {
  constexpr Name i = "kyr_core:iron_ingot";
  const Text vehicle = S("Vehicle for fast travel on rails");
  register_minecart({
      .name = minecart, .description = S("Minecart"), .tt_help = vehicle,
      .longdesc = cat(S("Minecarts can be used for a quick transportion on rails."), "\n",
                      S("Minecarts only ride on rails and always follow the tracks. At a T-junction with no straight way ahead, they turn left. The speed is affected by the rail type.")),
      .usagehelp = cat(S("You can place the minecart on rails. Right-click it to enter it. Punch it to get it moving."), "\n",
                       S("To obtain the minecart, punch it while holding down the sneak key."), "\n", S("If it moves over a powered activator rail, you'll get ejected.")),
      .icon = "kyr_minecarts_minecart_normal.png", .mesh = "kyr_minecarts_minecart.b3d", .textures = {body}, .drop = {minecart}, .craft = {{i, "", i}, {i, i, i}},
      .on_rightclick = attach_driver, .on_activate_by_rail = activate_normal_minecart, .on_step = grab_creature,
  });
  register_minecart({
      .name = chest_cart, .description = S("Minecart with Chest"), .icon = "kyr_minecarts_minecart_chest.png", .mesh = "kyr_minecarts_minecart_chest.b3d",
      .textures = {"kyr_chests_normal.png", body}, .drop = {minecart, "kyr_chests:chest"}, .craft = {{"kyr_chests:chest"}, {minecart}},
  });
  const Text block = "vossel_commandblock_off.png^[verticalframe:2:0";
  register_minecart({
      .name = command_cart, .description = S("Minecart with Command Block"), .icon = "kyr_minecarts_minecart_command_block.png", .mesh = "kyr_minecarts_minecart_block.b3d",
      .textures = {block, block, block, block, block, block, body}, .drop = {minecart},
      .on_rightclick = [](Object self, Object clicker) { if (const Player player(clicker); player) corvel::commandblock::handle_rightclick(memory_of(self), player); },
      .on_activate_by_rail = [](Object self) { corvel::commandblock::action_on(memory_of(self), self.pos()); },
      .on_place = [](Object self, Object placer) { corvel::commandblock::initialize(memory_of(self)), corvel::commandblock::place(memory_of(self), placer); },
  });
  register_minecart({
      .name = hopper_cart, .description = S("Minecart with Hopper"), .icon = "kyr_minecarts_minecart_hopper.png", .mesh = "kyr_minecarts_minecart_hopper.b3d",
      .textures = {"kyr_hoppers_hopper_inside.png", body, "kyr_hoppers_hopper_outside.png", "kyr_hoppers_hopper_top.png"}, .drop = {minecart, "kyr_hoppers:hopper"},
      .craft = {{"kyr_hoppers:hopper"}, {minecart}}, .on_step = hopper_take_item, .on_enter = pull_from_above,
  });
  register_minecart({
      .name = furnace_cart, .description = S("Minecart with Furnace"),
      .longdesc = S("A minecart with furnace is a vehicle that travels on rails. It can propel itself with fuel."),
      .usagehelp = cat(S("Place it on rails. If you give it some coal, the furnace will start burning for a long time and the minecart will be able to move itself. Punch it to get it moving."),
                       "\n", S("To obtain the minecart and furnace, punch them while holding down the sneak key.")),
      .icon = "kyr_minecarts_minecart_furnace.png", .mesh = "kyr_minecarts_minecart_block.b3d", .textures = furnace_look(false), .drop = {minecart, "kyr_furnaces:furnace"},
      .craft = {{"kyr_furnaces:furnace"}, {minecart}}, .on_rightclick = feed, .on_step = push_train,
  });
  register_minecart({
      .name = tnt_cart, .description = S("Minecart with TNT"), .tt_help = cat(vehicle, "\n", S("Can be ignited by tools or powered activator rail")),
      .longdesc = S("A minecart with TNT is an explosive vehicle that travels on rail."),
      .usagehelp = cat(S("Place it on rails. Punch it to move it. The TNT is ignited with a flint and steel or when the minecart is on an powered activator rail."), "\n",
                       S("To obtain the minecart and TNT, punch them while holding down the sneak key. You can't do this if the TNT was ignited.")),
      .icon = "kyr_minecarts_minecart_tnt.png", .mesh = "kyr_minecarts_minecart_block.b3d", .textures = tnt_look(false), .drop = {minecart, "kyr_tnt:tnt"},
      .craft = {{"kyr_tnt:tnt"}, {minecart}}, .on_rightclick = light, .on_activate_by_rail = activate_tnt_minecart, .on_step = burn_down,
  });
  kyr_entity_invs::register_inv(chest_cart, "Minecart", {.size = 27, .no_sneak = true});
  kyr_entity_invs::register_inv(hopper_cart, "Hopper Minecart", {.size = hopper_slots, .no_sneak = true});
  for (const Name cart : {chest_cart, furnace_cart, command_cart}) kyr_wip::register_wip_item(cart);
}

}  // namespace tarnwick::kyr_minecarts
