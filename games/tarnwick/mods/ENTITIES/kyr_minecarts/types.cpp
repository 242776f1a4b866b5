// types.cpp: what the six kinds of carts do.
#include "corvels_commandblock/corvels_commandblock.h"
#include "kyr_entity_invs/kyr_entity_invs.h"
#include "kyr_explosions/kyr_explosions.h"
#include "kyr_minecarts/parts.h"
#include "kyr_mobs/companions.h"
#include "kyr_tnt/kyr_tnt.h"
#include "kyr_util/kyr_util.h"
#include "kyr_wip/kyr_wip.h"

namespace tarnwick::kyr_minecarts {
namespace {

constexpr Name minecart = "kyr_minecarts:minecart", chest_cart = "kyr_minecarts:chest_minecart",
               command_cart = "kyr_minecarts:command_block_minecart", hopper_cart = "kyr_minecarts:hopper_minecart",
               furnace_cart = "kyr_minecarts:furnace_minecart", tnt_cart = "kyr_minecarts:tnt_minecart";
constexpr Text body = "kyr_minecarts_minecart.png", block_mesh = "kyr_minecarts_minecart_block.b3d";
constexpr int chest_slots = 27, hopper_slots = 5;

struct State {
  kyr_util::Logger log = kyr_util::make_kyr_logger("kyr_logging_minecarts", "Minecarts");
  // Stays 0 until register_furnace_cart reads the setting.
  double FURNACE_CART_SPEED = 0;
};
PerGame<State> state;

void look(Object self, const List<Text>& textures) {
  self.change_properties([&](Properties& p) { p.textures = textures; });
}
Text lines(std::initializer_list<Text> all) {
  std::string text;
  for (const Text line : all) text += cat(text.empty() ? "" : "\n", line);
  return text;
}
Text vehicle_help() { return S("Vehicle for fast travel on rails"); }

// Plain carts take players, and creatures along.

void grab_creature(Object self, double) {
  // An occupied cart takes nobody. An empty one goes on only with a roll of 16 to 20, about a
  // quarter of its steps, which also saves most searches for objects.
  if (!self.children().empty() || random_int(1, 20) <= 15) return;
  for (Object object : objects_near(self.pos(), 1.3)) {
    if (kyr_mobs::can_be_caught(object)) return take_in(self, object);
  }
}

// Player and creature both have to leave. The second argument is a fuse length, which matters only
// to the cart with TNT.
void activate_normal_minecart(Object self, std::optional<double>) {
  detach_driver(self);
  if (const Object* passenger = self[_passenger]) Object(*passenger).detach();
}

void register_plain_cart() {
  constexpr Name iron = "kyr_core:iron_ingot";
  register_minecart({
      .entity_id = minecart,
      .itemstring = minecart,
      .drop = {minecart},
      .craft = {{iron, "", iron}, {iron, iron, iron}},
      .description = S("Minecart"),
      .tt_help = vehicle_help(),
      .longdesc = lines({
          S("Minecarts can be used for a quick transportation on rails."),
          S("Minecarts only ride on rails and always follow the tracks. At a T-junction with no straight way ahead, "
            "they turn left. A lever beside the junction switches it. The speed is affected by the rail type."),
      }),
      .usagehelp = lines({
          S("You can place the minecart on rails. Right-click it to enter it. Punch it to get it moving."),
          S("To obtain the minecart, punch it while holding down the sneak key."),
          S("If it moves over a powered activator rail, you'll get ejected."),
      }),
      .icon = "kyr_minecarts_minecart_normal.png",
      .mesh = "kyr_minecarts_minecart.b3d",
      .textures = {body},
      .on_rightclick = attach_driver,
      .on_activate_by_rail = activate_normal_minecart,
      ._kyr_minecarts_on_step = grab_creature,
  });
}

// Chests

void register_chest_cart() {
  register_minecart({
      .entity_id = chest_cart,
      .itemstring = chest_cart,
      .drop = {minecart, "kyr_chests:chest"},
      .craft = {{"kyr_chests:chest"}, {minecart}},
      .description = S("Minecart with Chest"),
      .icon = "kyr_minecarts_minecart_chest.png",
      .mesh = "kyr_minecarts_minecart_chest.b3d",
      .textures = {"kyr_chests_normal.png", body},
      .groups = {{"container", 1}},
  });
  kyr_entity_invs::register_inv(chest_cart, "Minecart", {.size = chest_slots, .no_sneak = true});
}

// Command blocks

corvel::commandblock::Memory memory_of(Object self) {
  // The cart is looked up anew at each access and no pointer is kept, so a Memory may outlive its
  // cart: reading then gives an empty text and writing returns false.
  const auto text = [self](std::string_view key) -> std::string* {
    CartData* cart = cart_of(self);
    if (!cart) return nullptr;
    // Any key other than "commander" ends up at the commands.
    return key == "commander" ? &cart->commander : &cart->commands;
  };
  const auto read = [text](const char* key) {
    const std::string* found = text(key);
    return found ? *found : std::string();
  };
  const auto write = [text](const char* key, const std::string& value) {
    std::string* found = text(key);
    if (found) *found = value;
    return found != nullptr;
  };
  return {.read = read, .write = write};
}

void edit_commands(Object self, Object clicker) {
  // Clickers that aren't players convert to false and are ignored.
  const Player player(clicker);
  if (player) corvel::commandblock::handle_rightclick(memory_of(self), player, {.entity = self});
}
void run_commands(Object self, std::optional<double>) { corvel::commandblock::action_on(memory_of(self), self.pos()); }
// What these two write through the Memory lands in the cart's record, so it is saved with the cart
// under "meta".
void set_up_commands(Object self, Object placer) {
  corvel::commandblock::initialize(memory_of(self));
  corvel::commandblock::place(memory_of(self), placer);
}

void register_command_cart() {
  const Text block = "vossel_commandblock_off.png^[verticalframe:2:0";
  // No craft is given here, and the drop is the plain cart alone, so digging it doesn't return the
  // command block.
  register_minecart({
      .entity_id = command_cart,
      .itemstring = command_cart,
      .drop = {minecart},
      .description = S("Minecart with Command Block"),
      .icon = "kyr_minecarts_minecart_command_block.png",
      .mesh = block_mesh,
      .textures = {block, block, block, block, block, block, body},
      .on_rightclick = edit_commands,
      .on_activate_by_rail = run_commands,
      ._kyr_minecarts_on_place = set_up_commands,
  });
}

// Hoppers

void pull_from_above(Object self, Pos rail, CartData& cart) {
  // The delay is tested first, so the inventory isn't even loaded while the cart has to wait.
  Inventory* own = cart.hopper_delay <= 0 ? kyr_entity_invs::load_inv(self, hopper_slots) : nullptr;
  if (!own) return;
  kyr_util::hopper_pull_to_inventory(*own, "main", rail.above(), rail);
  // Added whether or not anything was moved: after a pull at delay 0 it stands at 0.05, and no
  // rail entered before it is back at 0 or below gives a further pull.
  cart.hopper_delay += 1 / 20.0;
}

// As much of the first item that finds room.
void hopper_take_item(Object self, double seconds) {
  if (!kyr_util::check_dtime_timer(self, seconds, "hoppermc_take", 0.15)) return;
  // The search is centred 0.9 above the cart, so it reaches items lying over the opening more than
  // those below.
  for (Object object : objects_near(self.pos() + Vec{0, 0.9, 0}, 1.25)) {
    const std::string* held = object[item_entity::itemstring];
    // Passes over objects that are no items, items already emptied and those marked as removed.
    if (!held || held->empty() || object[kyr_util::_removed]) continue;
    Inventory* own = kyr_entity_invs::load_inv(self, hopper_slots);
    if (!own) return;
    const ItemStack stack = ItemStack::read(*held), rest = own->add("main", stack);
    // rest is what found no room. If 4 of 10 fit, rest is 6 and the object keeps 6; if it is still
    // 10, nothing went in and the next object gets its turn.
    if (rest.count == stack.count) continue;
    state->log(cat("Hopper cart takes ", stack.count - rest.count, " of ", stack.count, " ", stack.name));
    // Written even when nothing is left, so an object still found after its removal holds an empty
    // text and is skipped by the test above.
    object.set(item_entity::itemstring, rest.to_text());
    if (rest.empty()) object.remove();
    return;
  }
}

void register_hopper_cart() {
  register_minecart({
      .entity_id = hopper_cart,
      .itemstring = hopper_cart,
      .drop = {minecart, "kyr_hoppers:hopper"},
      .craft = {{"kyr_hoppers:hopper"}, {minecart}},
      .description = S("Minecart with Hopper"),
      .icon = "kyr_minecarts_minecart_hopper.png",
      .mesh = "kyr_minecarts_minecart_hopper.b3d",
      .textures = {"kyr_hoppers_hopper_inside.png", body, "kyr_hoppers_hopper_outside.png",
          "kyr_hoppers_hopper_top.png"},
      .groups = {{"container", 1}},
      ._kyr_minecarts_on_step = hopper_take_item,
      ._kyr_minecarts_on_enter = pull_from_above,
  });
  // The slot count is the constant that both load_inv calls above use; they have to agree on the
  // size.
  kyr_entity_invs::register_inv(hopper_cart, "Hopper Minecart", {.size = hopper_slots, .no_sneak = true});
}

// Furnaces

List<Text> furnace_look(bool lit) {
  // Seven textures in the order that block_mesh takes them here: six for the block, the cart's
  // body last. Only the third depends on the fire.
  const Text top = "default_furnace_top.png", side = "default_furnace_side.png";
  const Text front = lit ? "default_furnace_front_active.png" : "default_furnace_front.png";
  return {top, top, front, side, side, side, body};
}

void feed(Object self, Object clicker) {
  constexpr double of_a_piece = 180, most = 1620;  // seconds
  Player player(clicker);
  CartData* cart = cart_of(self);
  ItemStack held = player.wielded();
  if (!cart || held.empty() || group(held.name, "coal") != 1) return;
  // One piece per click, up to nine pieces' worth. At 1500 seconds another piece gives 1620 and
  // not 1680, and it is used up all the same.
  cart->fueltime = std::min(most, cart->fueltime + of_a_piece);
  if (is_creative(player.name())) return;
  held.take();
  // held is a copy, so the player loses the coal only by this write.
  player.set_wielded(held);
}

// Remembers which look is set, so push_train changes the textures when the fire starts or ends and
// not at each step.
constexpr Field<bool> shows_fire{"kyr_minecarts:shows_fire"};

void push_train(Object self, double seconds) {
  CartData* cart = cart_of(self);
  if (!cart || cart->fueltime <= 0) return;
  if (!self[shows_fire]) look(self, furnace_look(true));
  self.set(shows_fire, true);
  const double speed = state->FURNACE_CART_SPEED;
  // The whole train is driven, wherever the furnace is in it. At a speed of 4, a car at 3.8 is
  // raised to 4, one at 3.95 is left as it is, and a faster one isn't held back.
  for (CartData* car : train_cars(*cart))
    if (car->velocity < speed - 0.1) car->velocity = speed;
  // Fuel burns by time, so a cart that is held up uses as much as one that rolls.
  cart->fueltime -= seconds;
  if (cart->fueltime > 0) return;
  // The last step usually overshoots: 0.05 left minus 0.1 is -0.05, and without this the next
  // feeding would start below zero.
  cart->fueltime = 0;
  self.set(shows_fire, false);
  look(self, furnace_look(false));
}

void register_furnace_cart() {
  // Read once at registration, so a changed setting doesn't reach carts while the game runs.
  state->FURNACE_CART_SPEED = settings().number("kyr_minecarts_furnace_speed", 4);
  register_minecart({
      .entity_id = furnace_cart,
      .itemstring = furnace_cart,
      .drop = {minecart, "kyr_furnaces:furnace"},
      .craft = {{"kyr_furnaces:furnace"}, {minecart}},
      .description = S("Minecart with Furnace"),
      .longdesc = S("A minecart with furnace is a vehicle that travels on rails. It can propel itself with fuel."),
      .usagehelp = lines({
          S("Place it on rails. If you give it some coal, the furnace will start burning for a long time and the "
            "minecart will be able to move itself. Punch it to get it moving."),
          S("To obtain the minecart and furnace, punch them while holding down the sneak key."),
      }),
      .icon = "kyr_minecarts_minecart_furnace.png",
      .mesh = block_mesh,
      .textures = furnace_look(false),
      .on_rightclick = feed,
      ._kyr_minecarts_on_step = push_train,
  });
}

// TNT

constexpr Field<double> _blinktimer{"_blinktimer"}, _old_speed{"_old_speed"};
constexpr Field<bool> _blink{"_blink"};
// hard_impact is compared with the loss between two steps, in burn_down.
constexpr double strength = 6, hard_impact = 6;  // the speed that it loses at once

List<Text> tnt_look(bool flash) {
  const Text blink = "kyr_tnt_blink.png", side = "default_tnt_side.png";
  // A flash covers all six faces of the block; the cart's body stays the same in both looks.
  if (flash) return {blink, blink, blink, blink, blink, blink, body};
  return {"default_tnt_top.png", "default_tnt_bottom.png", side, side, side, side, body};
}

// The fuse belongs to the record and is among the saved numbers, so a lit cart is still lit after
// loading.
bool is_lit(Object self) {
  const CartData* cart = cart_of(self);
  return cart && cart->fuse > 0;
}

void activate_tnt_minecart(Object self, std::optional<double> fuse) {
  CartData* cart = cart_of(self);
  // A burning fuse isn't started again, so staying on a powered rail doesn't put the explosion
  // off.
  if (!cart || is_lit(self)) return;
  // light gives no length and gets the usual one; the rail may hand over its own.
  cart->fuse = fuse.value_or(tnt::BOOMTIMER);
  play_sound({"tnt_ignite"}, {.pos = self.pos(), .distance = 15}, true);
}

void light(Object self, Object clicker) {
  // Whole-number division: 65535 / 65 is 1008, so 65 uses add up to 65520.
  constexpr int wear = 65535 / 65;
  Player player(clicker);
  ItemStack held = player.wielded();
  // Tested before the wear is added, so clicking on a lit cart costs nothing.
  if (is_lit(self) || held.name != "kyr_fire:flint_and_steel") return;
  if (!is_creative(player.name())) {
    held.add_wear(wear);
    player.set_wielded(held);
  }
  activate_tnt_minecart(self, {});
}

// The order matters. The position is read while the object exists, the rail is left while
// connected_at is set, since destroy_cart_data resets it, and the object is removed before the
// blast begins. Afterwards neither self nor its record may be used by the caller.
void detonate_tnt_minecart(Object self) {
  const Vec pos = self.pos();
  if (CartData* cart = cart_of(self)) {
    if (cart->connected_at) handle_cart_leave(*cart, *cart->connected_at, cart->dir);
    destroy_cart_data(cart->uuid);
  }
  self.remove();
  kyr_explosions::explode(pos, strength, {.drop_chance = 1.0});
}

void blink(Object self, double seconds) {
  // Before the first flash there is no timer yet, so the glow is set at the start and not again at
  // every flash.
  if (!self[_blinktimer]) self.change_properties([](Properties& p) { p.glow = 15; });
  if ((self.get(_blinktimer) -= seconds) > 0) return;
  // Each time the timer runs out, the look changes to the other one, so a full cycle of flash and
  // plain takes two intervals.
  const bool flashes = !self[_blink];
  self.set(_blink, flashes);
  look(self, tnt_look(flashes));
  self.set(_blinktimer, tnt::BLINKTIMER);
}

void burn_down(Object self, double seconds) {
  // With no speed noted yet, before is 0 and the difference can't be positive, so the first step
  // never counts as an impact.
  const double speed = length(self.velocity()), before = self[_old_speed].value_or(0);
  // Comes before the test of the fuse, so an unlit cart goes off too. Falling from 8 to 1 loses 7
  // and detonates; from 8 to 3 loses 5 and doesn't.
  if (before - speed > hard_impact) return detonate_tnt_minecart(self);
  // Noted for unlit carts as well, or the next comparison would use an outdated speed.
  self.set(_old_speed, speed);
  if (!is_lit(self)) return;
  // is_lit has just found the record, so cart_of doesn't give null here.
  CartData& cart = *cart_of(self);
  cart.fuse -= seconds;
  // The return is needed: smoke and blinking would otherwise work on a removed object and a
  // destroyed record.
  if (cart.fuse <= 0) return detonate_tnt_minecart(self);
  // The place on the rail comes from the record; the object's own position stands in when the
  // record gives none.
  tnt::smoke_step(get_cart_position(cart).value_or(self.pos()));
  blink(self, seconds);
}

void register_tnt_cart() {
  register_minecart({
      .entity_id = tnt_cart,
      .itemstring = tnt_cart,
      .drop = {minecart, "kyr_tnt:tnt"},
      .craft = {{"kyr_tnt:tnt"}, {minecart}},
      .description = S("Minecart with TNT"),
      .tt_help = lines({vehicle_help(), S("Can be ignited by tools or powered activator rail")}),
      .longdesc = S("A minecart with TNT is an explosive vehicle that travels on rail."),
      .usagehelp = lines({
          S("Place it on rails. Punch it to move it. The TNT is ignited with a flint and steel or when the minecart is "
            "on a powered activator rail."),
          S("To obtain the minecart and TNT, punch them while holding down the sneak key. You can't do this if the TNT "
            "was ignited."),
      }),
      .icon = "kyr_minecarts_minecart_tnt.png",
      .mesh = block_mesh,
      .textures = tnt_look(false),
      .on_rightclick = light,
      .on_activate_by_rail = activate_tnt_minecart,
      ._kyr_minecarts_on_step = burn_down,
  });
}

}  // namespace

// A new kind of cart needs its own register function and a call here. The three in the loop are
// registered like the others and then marked in addition.
void load_types() {
  register_plain_cart();
  register_chest_cart();
  register_command_cart();
  register_hopper_cart();
  register_furnace_cart();
  register_tnt_cart();
  for (const Name cart : {chest_cart, furnace_cart, command_cart}) kyr_wip::register_wip_item(cart);
}

}  // namespace tarnwick::kyr_minecarts
