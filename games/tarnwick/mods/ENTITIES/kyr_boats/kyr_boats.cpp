// kyr_boats.cpp: boats glide over water and ice, and crawl over land. Nobody's boat takes mobs along that come near.
#include "doc/doc.h"
#include "engine/client/seen.h"
#include "engine/defs/harm.h"
#include "engine/mapgen/getting_out.h"
#include "kyr_burning/kyr_burning.h"
#include "kyr_entity_invs/kyr_entity_invs.h"
#include "kyr_mobs/companions.h"
#include "kyr_player/kyr_player.h"
#include "kyr_title/kyr_title.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_boats {
namespace {

constexpr Name boat = "kyr_boats:boat", chest_boat = "kyr_boats:chest_boat";
// The back seat. The front one is steered_by, and see_to_riders moves a passenger there when it
// falls empty.
constexpr Field<Object> _passenger{"_passenger"};
// _v is the speed with its sign, below zero when going backwards, which the velocity alone can't
// tell. The timer counts the seconds towards the next point of health.
constexpr Field<double> _v{"_v"}, _regen_timer{"_regen_timer"};
// 1 paddles forwards, -1 backwards, 0 rests.
constexpr Field<int> _animation{"_animation"};
constexpr Field<Name> _itemstring{"_itemstring"};  // with the name that it was given
constexpr Field<Vec> _old_visual_size{"_old_visual_size"};
constexpr Field<Name> _carried{"_carried"};  // the creature that sat in it when it fell asleep, and wakes beside it

constexpr double boat_y_offset = 0.35;
constexpr double tick = 0.05;  // seconds: for so long the amounts of speed, turns and drag are meant
constexpr int hp_max = 4;
constexpr Vec one_seat{0, 1.5, 1}, front_seat{0, 0.42, 0.8}, back_seat{0, 0.42, -6.2}, back_seat_of_mobs{0, 0.42, -4.5};

struct Material {
  const char *word, *description;
  Name wood;
  bool with_chest;
};
constexpr Material materials[] = {
    {"oak", "Oak", "kyr_core:wood", true},
    {"spruce", "Spruce", "kyr_core:sprucewood", true},
    {"birch", "Birch", "kyr_core:birchwood", true},
    {"jungle", "Jungle", "kyr_core:junglewood", true},
    {"acacia", "Acacia", "kyr_core:acaciawood", true},
    {"dark_oak", "Dark Oak", "kyr_core:darkwood", true},
    {"obsidian", "Obsidian", "kyr_core:obsidian", false},
    {"mangrove", "Mangrove", "kyr_mangrove:mangrove_wood", true},
    {"cherry", "Cherry", "kyr_cherry_blossom:cherrywood", true},
};

ItemStack item_of(Object self) { return ItemStack::read(self[_itemstring]->text()); }
bool has_chest(Name item) { return contains(item.str(), "chest"); }
List<Text> textures_of(Name item) {
  const std::string name = item.str();
  // "kyr_boats:chest_boat_birch" gives "birch". The mod's own prefix doesn't match, since an s
  // follows there; a plain "kyr_boats:boat" has no ending and is oak.
  const std::size_t at = name.find("boat_");
  const std::string word = at == std::string::npos ? "oak" : name.substr(at + 5);
  return {Text(cat("kyr_boats_texture_", word, "_boat.png")), has_chest(item) ? "kyr_chests_normal.png" : "blank.png"};
}

Object rider(Object self, const Field<Object>& seat) {
  const Object* who = self[seat];
  return who ? *who : Object();
}

// Riders

void take_back_seat(Object self, Object who) {
  self.set(_passenger, who);
  if (who.is_player()) who.attach(self, {}, back_seat);
  else who.attach(self, {}, back_seat_of_mobs, {0, 270, 0});
}
void take_front_seat(Object self, Object who, Vec seat) {
  self.set(steered_by, who);
  who.attach(self, {}, seat);
}

// Players steer: a mob makes way for them.
void attach_object(Object self, Object who) {
  const Object driver = rider(self, steered_by);
  // A chest boat has a single seat, which board has emptied before it comes here.
  if (!driver || self.is(chest_boat)) {
    take_front_seat(self, who, one_seat);
  } else {
    // When a mob steers and a player boards, the mob moves to the back and the player takes the
    // front. A player who steers stays there, whoever comes.
    const bool stays = driver.is_player();
    take_back_seat(self, stays ? who : driver);
    take_front_seat(self, stays ? driver : who, front_seat);
  }
  Player player(who);
  if (!player) {
    // free_seat gives the mob this size back when it gets out.
    if (const Maybe<Vec> size = who.properties().visual_size) who.set(_old_visual_size, *size);
    return;
  }
  kyr_player::player_attached(player.name()) = true;
  // The player may have left again by then, so the parent is asked before the pose changes.
  after(0.2, [player, self] {
    if (player.parent() == self) kyr_player::player_set_animation(player, "sit", 30);
  });
  player.set_look(self.yaw(), player.look_pitch());
  kyr_title::set(player, "actionbar", {.text = S("Sneak to dismount").str(), .color = "white", .stay = 60});
}

// However they got out: by themselves, by death, by a teleport, or because the boat is gone. They stand on it then; who
// hangs between its boards would sink through them, and couldn't come up again. The boat stops, or it would sail
// off with its cargo.
void free_seat(Object self, Object who) {
  who.set_pos(place_to_get_out(self, who));
  // Seats are cleared here, when the boat loses a rider. That is why other methods just call
  // detach and don't touch the fields themselves.
  if (rider(self, steered_by) == who) {
    self.fields().remove(steered_by.name);
    // Only the sideways motion ends; rising or falling goes on.
    self.set_velocity({0, self.velocity().y, 0});
  }
  if (rider(self, _passenger) == who) {
    self.fields().remove(_passenger.name);
    // The driver is alone now and moves from the front seat to the middle.
    rider(self, steered_by).attach(self, {}, one_seat);
  }
  if (who.is_player()) return kyr_player::stand_up(who);
  const Vec* old = who[_old_visual_size];
  if (!old) return;
  // The old size lies in the creature's fields, so it is used before it is removed from them.
  who.change_properties([old](Properties& p) { p.visual_size = *old; });
  who.fields().remove(_old_visual_size.name);
}

void board(Object self, Object clicker) {
  // Nobody boards while sitting on something else, or when the back seat is taken. A plain boat
  // with just a driver has room.
  if (!clicker || clicker.parent() || rider(self, _passenger)) return;
  // In a chest boat a pet yields to its owner; any other driver keeps the seat. The detach empties
  // it through free_seat before attach_object looks.
  if (Object driver = rider(self, steered_by); driver && self.is(chest_boat)) {
    if (!kyr_mobs::is_pet_of(driver, clicker)) return;
    driver.detach();  // it had got in when its owner got out
  }
  attach_object(self, clicker);
}

// The killer may be nobody, as when fire or lava destroys the boat. A creative player gets the
// item only when the main list has none like it; otherwise it drops. Removing the boat isn't done
// here.
void die(Object self, Object killer) {
  kyr_burning::extinguish(self);
  const ItemStack item = item_of(self);
  if (killer.is_player() && is_creative(killer.name())) {
    if (Inventory& inventory = killer.inventory(); !inventory.contains("main", item)) inventory.add("main", item);
  } else {
    add_item(self.pos(), item);
  }
}

// Movement

struct Surface {
  bool on_ice, on_water, in_water, in_river, bottom_wet;
  // The factor scales speeding up and turning; the drag is the speed lost in one tick.
  double factor, drag;
};

bool is_wet(const Node& node) { return group(node, "water") != 0; }
bool is_river(const Node& node) {
  return node.name == "kyrx_core:river_water_source" || node.name == "kyrx_core:river_water_flowing";
}

// Nothing: it is in fire or lava.
std::optional<Surface> surface_at(Vec pos) {
  const auto node_there = [pos](double height) { return get_node(node_at(pos + Vec{0, height, 0})); };
  // A boat at rest on water in node 0 is at height 0.35. This looks at -0.1, which is node 0, and
  // at 1.0, which is node 1; the bottom below is at 0. So it finds water under the boat and none
  // in it.
  const Node below = node_there(-boat_y_offset - 0.1), inside = node_there(boat_y_offset + 0.3);
  const Node bottom = node_there(-boat_y_offset);
  Surface s{
      .in_water = is_wet(inside),
      .in_river = is_river(inside),
      .bottom_wet = is_wet(bottom),
      .factor = 1,
      .drag = 0.02,
  };
  if (!is_wet(below)) {
    // Ice counts only while no water stands in the boat, and it is tested before fire.
    s.on_ice = !s.in_water && group(below, "ice");
    if (s.on_ice) return s;
    if (group(bottom, "set_on_fire")) return {};
    s.factor = 0.5;
    s.drag = 0.04;
  } else if (s.in_water && !s.in_river) {
    // The boat is under water. River water doesn't count here: such a boat is treated as afloat,
    // and pull_on drives it up.
    s.factor = 0.75;
    s.drag = 0.05;
  } else {
    s.on_water = true;
  }
  return s;
}

void paddle(Object self, int way) {
  // Setting the same animation again in each piece of a step would be needless, so only a change
  // goes through. Backwards it plays with a speed of -22.
  if (self[_animation].value_or(0) == way) return;
  self.set(_animation, way);
  self.set_animation({.first = 0, .last = way ? 40.0 : 0.0, .speed = way * 22.0});
}

void steer(Object self, double& v, double& yaw, const Surface& s, double ticks) {
  const Player driver(rider(self, steered_by));
  if (!driver) return;
  const Controls keys = driver.controls();
  // Forwards wins when both keys are held.
  const int way = keys[Key::up] ? 1 : keys[Key::down] ? -1 : 0;
  v += 0.1 * s.factor * way * ticks;
  paddle(self, way);
  // Going backwards turns the other way. On water a tick turns by 1.05 * 0.03, about 0.03 radians.
  const double turn = (1 + tick) * 0.03 * s.factor * ticks * (v < 0 ? -1 : 1);
  if (keys[Key::left]) yaw += turn;
  else if (keys[Key::right]) yaw -= turn;
}

void slow_down(double& v, const Surface& s, double ticks) {
  const double speed = std::abs(v), sign = v < 0 ? -1 : v > 0 ? 1 : 0;
  double drag = s.drag * ticks;
  // Above speed 2 on land the drag is five times as strong, but it doesn't brake below 2 in one
  // go. In a whole tick 3 becomes 2.8, and 2.1 becomes 2. In water the same goes for 1.5.
  if (!s.on_ice && !s.on_water && !s.in_water && speed > 2) drag = std::min(speed - 2, 5 * drag);
  else if (!s.on_ice && s.in_water && speed > 1.5) drag = std::min(speed - 1.5, 5 * drag);
  v -= drag * sign;
  // Drag larger than what is left would push the boat the other way, so it stops instead.
  if (v * sign < 0) v = 0;
}

void heal(Object self, double seconds) {
  double& timer = self.get(_regen_timer);
  // At full health the timer stays at 0, so the first point comes back half a second after the
  // damage. A longer step still heals just one.
  timer = self.health() >= hp_max ? 0 : timer + seconds;
  if (timer < 0.5) return;
  timer = 0;
  self.set_health(self.health() + 1);
}

bool sneaks(Object who) {
  const Player player(who);
  return player && player.holds(Key::sneak);
}

// False: the driver has left.
bool see_to_riders(Object self) {
  // The driver left in an earlier step, so the passenger moves up and can steer.
  if (const Object passenger = rider(self, _passenger); passenger && !rider(self, steered_by)) {
    self.fields().remove(_passenger.name);
    take_front_seat(self, passenger, one_seat);
  }
  if (Object passenger = rider(self, _passenger); sneaks(passenger)) passenger.detach();
  Object driver = rider(self, steered_by);
  if (!sneaks(driver)) return true;
  driver.detach();
  // The passenger, if there is one, moves to the front in the next step.
  return false;
}

void pick_up_mob(Object self) {
  for (const Object object : objects_near(self.pos(), 1.3))
    if (kyr_mobs::can_be_caught(object)) return attach_object(self, object);
}

// Its driver may sit there before the creature wakes.
void take_back_creature(Object self) {
  // Set when the rider fell asleep or the boat was loaded. It stays until such a creature is found
  // near the boat, or until the wait in wake ends.
  const Name* kind = self[_carried];
  if (!kind || rider(self, _passenger)) return;
  for (const Object object : objects_near(self.pos(), 1.3))
    if (object.is(*kind) && kyr_mobs::can_be_caught(object)) {
      self.fields().remove(_carried.name);
      return attach_object(self, object);
    }
}

// What fell or slid into the water comes to rest on it, where boats are that were put there.
double settling_speed(double height) {
  constexpr double by_second = 2, at_rest = 0.02;
  // Boats rest 0.35 above the middle of a water node. From 0.6 the boat goes down with 0.5; at
  // 0.355 the speed would be 0.01, which counts as rest, so it doesn't tremble.
  const double surface = std::round(height - boat_y_offset) + boat_y_offset;
  const double speed = (surface - height) * by_second;
  return std::abs(speed) < at_rest ? 0 : speed;
}

// How it rises and sinks: its vertical speed, which may change here, and the pull on it.
double pull_on(Object self, const Surface& s, double& up, double seconds) {
  // In the air or on land plain gravity pulls and the vertical speed is left alone.
  if (!s.bottom_wet && !s.on_ice) return -9.8;
  if (s.in_river) {
    // A sinking boat is turned around quickly and a rising one gains more gently, until it rises
    // with 5.
    if (up < 5) return up < 0 ? 10 : 2;
    up = 5;
  } else if (s.in_water || item_of(self).name == "kyr_boats:boat_obsidian") {
    // It sinks 0.01 faster each tick, but no faster than 0.2; a quicker fall is cut to that at
    // once. An obsidian boat goes this way even at the surface.
    up = std::max(up - 0.01 * seconds / tick, -0.2);
  } else if (!s.on_ice) {
    constexpr int gap = 4;  // between two floes it stays high enough for the next one
    const double settles = settling_speed(self.pos().y);
    // A boat that moves up or down is brought to the surface. One that rests off it stays there
    // when ice is near.
    if (up != 0 || (settles != 0 && !find_node_near(self.pos(), gap, {"group:ice"}))) up = settles;
  }
  return 0;
}

// The water may freeze around a boat that lies there.
void lift_out_of_ice(Object self) {
  constexpr double gap = 0.01;
  const Vec pos = self.pos();
  // The keel is 0.15 below the position. A boat at 0.35 whose node 0 freezes has its keel at 0.2,
  // inside the ice, and is set to 0.65, with the keel on top at 0.5.
  const double keel = self.collision_box().y0;
  const Pos bottom = node_at(pos + Vec{0, keel, 0});
  const double surface = bottom.y + 0.5 - keel;
  // The gap keeps a boat that already stands on the ice from being set again, and a solid node
  // above forbids the lift.
  if (group(get_node(bottom), "ice") && pos.y < surface - gap && !def_at(bottom.above()).walkable)
    self.set_pos({pos.x, surface, pos.z});
}

void step(Object self, double seconds, const Moved& moved) {
  kyr_burning::tick(self, seconds);
  // Burning may have ended the boat, and then nothing below may touch it.
  if (!self) return;
  // This moves the boat, so it comes before the surface is read.
  lift_out_of_ice(self);
  const std::optional<Surface> s = surface_at(self.pos());
  if (!s) {
    die(self, {});
    return self.remove();
  }
  heal(self, seconds);
  for (const Collision& hit : moved.collisions)
    if (!hit.with_object && group(get_node(hit.node), "dig_by_boat")) dig_at(hit.node);
  // free_seat has just stopped the boat for the driver who left; going on would set its velocity
  // anew.
  if (!see_to_riders(self)) return;

  const Vec velocity = self.velocity();
  const double before = self[_v].value_or(0);
  // The speed comes from the real velocity, so what a collision took away is gone, and the sign
  // from the last step. Velocity (3, 0, 4) with _v at -2 gives -5. With _v at 0 a push from
  // outside is dropped.
  double v = std::hypot(velocity.x, velocity.z) * (before < 0 ? -1 : before > 0 ? 1 : 0), yaw = self.yaw();
  // Comes before the search for any mob, so the creature that sat here gets its seat back first.
  take_back_creature(self);
  if (!rider(self, steered_by)) {
    paddle(self, 0);
    pick_up_mob(self);
  }
  // A long step is cut into pieces of at most one tick, since drag depends on the speed reached
  // meanwhile: 0.12 seconds make 3 pieces of 0.8 ticks. The small amount keeps rounding from
  // adding a piece.
  const int pieces = std::max(1, static_cast<int>(std::ceil(seconds / tick - 1e-6)));
  for (int i = 0; i < pieces; ++i) {
    const double ticks = seconds / tick / pieces;
    steer(self, v, yaw, *s, ticks);
    slow_down(v, *s, ticks);
  }
  self.set(_v, v);

  double up = velocity.y;
  // pull_on may change the vertical speed, so it runs before the velocity is set.
  self.set_acceleration({0, pull_on(self, *s, up, seconds), 0});
  // The limit holds for each axis by itself, so a diagonal course can be faster than a straight
  // one.
  const double most = s->on_ice ? 57.1 : 8;
  const auto within = [most](double part) { return std::clamp(part, -most, most); };
  self.set_velocity({within(-std::sin(yaw) * v), within(up), within(std::cos(yaw) * v)});
  // The lean shows lost health, up to 45 degrees, and goes back smoothly: twice the timer grows
  // from 0 to 1 while one point heals. With 3 of 4 left it starts at 11.25 degrees.
  const double tilt = (hp_max - self.health() - 2 * self[_regen_timer].value_or(0)) / hp_max * M_PI / 4;
  self.set_rotation({tilt, yaw, tilt});
}

// What lasts

// A boat is called like the item that it was.
void be_of(Object self, const ItemStack& item) {
  self.set(_itemstring, Name(item.to_text()));
  self.set(description, Text(item.short_description()));
}

// It may fall asleep before its boat does.
void note_sleep(Object self, Object creature) { self.set(_carried, creature.entity_name()); }
Name creature_in(Object self) {
  // One that is already asleep has left its seat, so its note is asked before the seats.
  if (const Name* asleep = self[_carried]) return *asleep;
  for (const Field<Object>& seat : {steered_by, _passenger})
    if (const Object who = rider(self, seat); who && !who.is_player()) return who.entity_name();
  return {};
}

std::string save(Object self) {
  const List<Text> textures = self.properties().textures;
  return serialize(Value::table({
      {"v", self[_v].value_or(0)},
      {"itemstring", *self[_itemstring]},
      {"textures", Value::list({textures[0].str(), textures[1].str()})},
      {"carried", creature_in(self)},
  }));
}
void wake(Object self, const std::string& text) {
  // Comes before the early return, so new boats without saved data get it too.
  self.set_armor({{"fleshy", 125}});
  const Value data = text.empty() ? Value() : deserialize(text);
  if (!data.is_table()) return;
  self.set(_v, data["v"].number());
  if (const std::string& creature = data["carried"].text(); !creature.empty() && !self.is(chest_boat)) {
    constexpr double wakes_within = 1;  // seconds
    self.set(_carried, Name(creature));
    // After this a creature of the same kind that happens to come near is no longer taken for the
    // old rider. The boat itself may be gone by then.
    after(wakes_within, [self]() mutable {
      if (self) self.fields().remove(_carried.name);
    });
  }
  // The item has to be set before the textures, which are chosen by its name.
  if (const std::string& item = data["itemstring"].text(); !item.empty()) be_of(self, ItemStack::read(item));
  const Value& old = data["textures"];
  if (!old) return;
  List<Text> textures = textures_of(item_of(self).name);  // older boats had but one
  // Saved lists count from 1, the textures in memory from 0. A single old texture loses its
  // "_chest", and the item decides the second one.
  textures = {Text(replace_all(old[1].text(), "_chest", "")), textures[1]};
  if (old.size() == 2) textures = {Text(old[1].text()), Text(old[2].text())};
  self.change_properties([&](Properties& p) { p.textures = textures; });
}

Object launch(const ItemStack& item, Vec pos, double yaw = 0) {
  Object made = add_entity(pos, has_chest(item.name) ? chest_boat : boat);
  // Callers can tell from the empty object that nothing was made; place then takes no item.
  if (!made) return made;
  be_of(made, item.peek());
  made.change_properties([&](Properties& p) { p.textures = textures_of(item.name); });
  made.set_yaw(yaw);
  return made;
}

// Above the middle of the node that was clicked, or beside it.
double lift_from(Pos node, Pos way) {
  // Beside a node it starts just over one node away. On water it starts at the height where it
  // rests; on other nodes it starts higher and drops.
  if (way.x || way.z) return 1.001;
  return is_wet(get_node(node)) ? boat_y_offset : boat_y_offset + 0.6;
}

Answer place(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  const Pos way = pointed.above - pointed.under;
  const Vec pos = Vec(pointed.under) + Vec(way) * lift_from(pointed.under, way);
  const Object made = launch(stack, pos, placer.yaw());
  if (made && !is_creative(placer.name())) stack.take();
  return stack;
}

void dispense(const ItemStack& stack, Pos front, const Node& there) {
  // Water in front will do, or air with water right below it. Anywhere else the boat falls out as
  // an item.
  const bool afloat = is_wet(there) || (there.name == "air" && is_wet(get_node(front.below())));
  if (afloat) launch(stack, Vec(front));
  else add_item(Vec(front), stack);
}

void describe(ItemDef& def) {
  def.fields.add(_doc_items_entry_name(S("Boat")));
  def.fields.add(_doc_items_longdesc(S("Boats are used to travel on the surface of water.")));
  def.fields.add(_doc_items_usagehelp(S(
      "Rightclick on a water source to place the boat. Rightclick the boat to enter it. Use "
      "[Left] and [Right] to steer, [Forwards] to speed up and [Backwards] to slow down or move "
      "backwards. Use [Sneak] to leave the boat, punch the boat to make it drop as an item.")));
}

void register_boat(const Material& material, bool with_chest) {
  // Oak has no ending: "kyr_boats:boat", but "kyr_boats:boat_spruce".
  const std::string ending = material.wood == "kyr_core:wood" ? "" : cat("_", material.word);
  const Name plain_item = cat(boat, ending), item = with_chest ? Name(cat(chest_boat, ending)) : plain_item;
  ItemDef def{
      .description = S(cat(material.description, with_chest ? " Chest Boat" : " Boat").c_str()),
      .groups = {{"boat", 1}, {"transport", 1}},
      .inventory_image = cat("kyr_boats_", material.word, with_chest ? "_chest_boat.png" : "_boat.png"),
      .stack_max = 1,
      .liquids_pointable = true,
      .on_place = place,
      .fields = {_tt_help(S("Water vehicle")),
          _on_dispense([](ItemStack& stack, Pos, Pos front, const Node& there) { dispense(stack, front, there); })},
  };
  // One help entry, at the plain oak boat, serves all of them.
  if (item == boat) describe(def);
  else def.fields.add(_doc_items_create_entry(false));
  register_craftitem(item, def);
  const Name wood = material.wood;
  if (with_chest) register_shaped(item, {{"kyr_chests:chest"}, {plain_item}});
  else register_shaped(item, {{wood, "", wood}, {wood, wood, wood}});
}

// A hit starts the wait for healing anew.
bool punch(Object self, Object, std::optional<double>, const ToolCaps&, Vec, double damage) {
  if (damage > 0) self.set(_regen_timer, 0);
  return false;
}

void register_entities() {
  EntityDef def{
      .properties =
          {
              .hp_max = hp_max,
              .physical = true,
              .collision_box = Box{-0.5, -0.15, -0.5, 0.5, 0.55, 0.5},
              .selection_box = Box{-0.7, -0.15, -0.7, 0.7, 0.55, 0.7},
              .visual = Visual::mesh,
              .visual_size = Vec{1, 1, 1},
              .mesh = "kyr_boats_boat.b3d",
              .textures = textures_of(boat),
              .damage_texture = "^[colorize:white:0",
          },
      .on_activate = wake,
      .on_step = step,
      .on_punch = punch,
      .on_rightclick = board,
      .on_death = die,
      .get_staticdata = save,
      .on_detach_child = free_seat,
      .fields = {_itemstring(boat), engine::seats(2), engine::glances_off(true), engine::takes_back(board),
          kyr_mobs::on_rider_sleeps(note_sleep)},
  };
  register_entity(boat, def);
  // The same definition is changed for the chest boat after the plain one is registered: 0.2
  // taller, with one seat.
  def.properties.collision_box = Box{-0.5, -0.15, -0.5, 0.5, 0.75, 0.5};
  def.properties.selection_box = Box{-0.7, -0.15, -0.7, 0.7, 0.75, 0.7};
  def.properties.textures = {"kyr_boats_texture_oak_chest_boat.png", "kyr_chests_normal.png"};
  def.fields.set(_itemstring(chest_boat));
  def.fields.set(engine::seats(1));
  register_entity(chest_boat, def);
  kyr_entity_invs::register_inv(chest_boat, S("Boat"), {.size = 27});
}

void load() {
  register_entities();
  for (const Material& material : materials) register_boat(material, false);
  // A second pass, because the recipes of chest boats use the plain boats from the first.
  for (const Material& material : materials)
    if (material.with_chest) register_boat(material, true);
  register_fuel("group:boat", 20);
  doc::sub::identifier::register_object(boat, "craftitems", boat);
  on_leave.add([](Player player) {
    // Detaching runs free_seat while the player is still there, so no seat keeps a rider who has
    // gone.
    if (const Object seat = player.parent(); seat.is(boat) || seat.is(chest_boat)) player.detach();
  });
}

const Module module{"kyr_boats",
    {
        .needs = {"kyr_burning", "kyr_entity_invs", "kyr_mobs", "kyr_player", "kyr_title", "kyr_util", "doc"},
    },
    load};

}  // namespace
}  // namespace tarnwick::kyr_boats
