// item.cpp: the entity of a stack that lies in the world. It falls, floats, drifts, leaves solid nodes, joins its like,
// and goes in lava, at cacti and with the years.
#include "kyr_clock/kyr_clock.h"
#include "kyr_compass/kyr_compass.h"
#include "kyr_item_entity/parts.h"
#include "kyr_util/kyr_util.h"
#include "kyr_util/steps.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_item_entity {
namespace {

using item_entity::itemstring;
using kyr_util::_removed;

constexpr double over_edges = 0.13;  // water carries it from fields and soul sand, which are lower, onto the next block
// The distance is in nodes, the times are in seconds; still is the speed below which an item in
// liquid counts as at rest.
constexpr double merge_distance = 0.8, push_speed = 3, push_seconds = 1, age_in_fire = 2, still = 0.3;

// A push sideways out of a solid node. A velocity of zero means that none is going on. start is
// the position rounded down, and left the time until the push is given up.
struct Push {
  Vec velocity{0, 0, 0};
  Pos start{};
  double left = 0;
};
// physics mirrors the property "physical" and is changed only by start_physics and stop_physics,
// which keep the two in step. flowing remembers that the item was in a liquid, until drift sees it
// outside.
struct Body {
  bool physics = true, flowing = false, is_clock = false;
  Value always_collect;  // kept for whoever wrote it
  Push push;
};
constexpr Field<Body> body{"kyr_item_entity:body"};

struct State {
  // Zero or less lets items lie for ever, as step tests for a positive value.
  double lifetime = 300;  // seconds; shorter than in other games
};
PerGame<State> state;

double gravity() { return settings().number("movement_gravity", 9.81); }

std::string text_of(Object self) {
  const std::string* text = self[itemstring];
  return text ? *text : "";
}

// The mark is set before the removal, so try_merge_with and step pass over an item that is on its
// way out, and activate removes it should it have been saved.
void vanish(Object self) {
  self.set(_removed, true);
  self.remove();
}

void start_physics(Object self) {
  self.get(body).physics = true;
  self.change_properties([](Properties& p) { p.physical = true; });
  self.set_acceleration({0, -gravity(), 0});
}
// With keep_velocity it goes on moving but no longer collides, which lets push_out carry it
// through a solid node. Otherwise it stops dead, and a second call does nothing.
void stop_physics(Object self, bool keep_velocity = false) {
  if (!self.get(body).physics && !keep_velocity) return;
  self.get(body).physics = false;
  self.change_properties([](Properties& p) { p.physical = false; });
  if (keep_velocity) return;
  self.set_velocity({0, 0, 0});
  self.set_acceleration({0, 0, 0});
}

// Without an item it only refreshes the looks from the stored text. An empty stack stays
// invisible, and step deletes it.
void set_item(Object self, const std::optional<std::string>& item) {
  if (item) self.set(itemstring, *item);
  ItemStack stack = ItemStack::read(text_of(self));
  if (stack.empty()) return;
  if (group(stack.name, "compass")) {
    stack.rename(kyr_compass::lying(stack.name));
    self.set(itemstring, stack.to_text());
  }
  self.get(body).is_clock = group(stack.name, "clock");
  // At least 1, because the size below divides by it.
  const int most = std::max(1, stack.stack_max());
  if (stack.count > most) {
    stack = ItemStack(stack.name, most);
    self.set(itemstring, stack.to_text());
  }
  const ItemDef& def = stack.def();
  // The size grows with the stack: 32 of 64 give 0.2 + 0.1 * 0.5 = 0.25, a full stack 0.3. The box
  // uses this size, while the picture is divided by the item's own scale.
  const double size = 0.2 + 0.1 * stack.count / most, shown = size / def.wield_scale.value_or({1, 1, 1}).x;
  self.change_properties([&](Properties& p) {
    p.visible = true;
    p.visual = Visual::wielditem;
    p.item = stack.name.str();
    p.visual_size = Vec{shown, shown, shown};
    p.collision_box = Box{-size, -size, -size, size, size, size};
    p.automatic_rotate = M_PI / 2;
    p.infotext = def.description;
    p.glow = def.light_source;
  });
  // Put off to a later moment, so whoever has just added the item can first set its velocity or
  // random_velocity. Items saved at age 1 or more get no new push on loading.
  if (self[age].value_or(0) < 1) after(0, [self] { apply_random_vel(self); });
}

// The data is either the plain text of a stack, for a new item, or the table that save wrote.
// Fields are filled before set_item runs, because that reads the age.
void activate(Object self, const std::string& data) {
  std::string item = data;
  if (data.starts_with("return"))
    if (const Value t = deserialize(data); t.is_table()) {
      item = t["itemstring"].text();
      self.set(_removed, t["_removed"].flag());
      self.set(_immortal, t["_immortal"].flag());
      self.set(_insta_collect, t["_insta_collect"].flag(true));
      self.set(age, t["age"].number());
      self.get(body).flowing = t["_flowing"].flag();
      self.get(body).always_collect = t["always_collect"];
    }
  if (self[_removed]) return self.remove();
  // Only a field that was never set gets the default; a stored false stays.
  if (!self.find_field(_insta_collect.name)) self.set(_insta_collect, true);
  self.set_armor({{"immortal", 1}});
  self.set_acceleration({0, -gravity(), 0});
  set_item(self, item);
}

// The keys have to match those that activate reads. A push under way isn't kept, and physics
// starts switched on again.
std::string save(Object self) {
  const Body& b = self.get(body);
  return serialize(Value::table({{"itemstring", text_of(self)}, {"always_collect", b.always_collect},
      {"age", self[age].value_or(0)}, {"_insta_collect", self[_insta_collect]}, {"_flowing", b.flowing},
      {"_removed", self[_removed]}, {"_immortal", self[_immortal]}}));
}

// A solid node pushes it out of its nearest free side, also down from a ceiling; where none is free, up. True when that
// is all for this step.
bool push_out(Object self, Vec pos, const ItemDef& in, bool in_liquid, double seconds) {
  Push& push = self.get(body).push;
  if (!in_liquid && in.walkable && in.groups["opaque"] == 1) {
    // Nodes are centred on whole numbers, so the size of cx is the distance to the nearest border
    // and its sign tells the side. At x 6.3 it is -0.2: the border at 6.5 is 0.2 away, towards
    // greater x. At 5.6 it is 0.1, towards smaller x.
    const double cx = pos.x - std::floor(pos.x) - 0.5, cz = pos.z - std::floor(pos.z) - 0.5;
    const Pos along_x{cx < 0 ? 1 : -1, 0, 0}, along_z{0, 0, cz < 0 ? 1 : -1}, up{0, 1, 0};
    const Pos first = std::abs(cx) < std::abs(cz) ? along_x : along_z, second = first == along_x ? along_z : along_x;
    const Pos nearer = pos.y < node_at(pos).y ? -up : up;
    Pos way = up;
    // The sides come in order of nearness, first along the axis whose border is closer. Cells that
    // aren't loaded count as closed.
    for (const Pos side : {first, -first, second, -second, nearer, -nearer}) {
      const Name beside = node_name(node_at(pos) + side);
      const ItemDef* def = find_item(beside);
      if (def && !def->walkable && beside != "ignore") {
        way = side;
        break;
      }
    }
    // With the cell above not loaded it waits where it is and tries again in the next step.
    if (way == up && node_name(node_at(pos).above()) == "ignore") return true;
    self.set_acceleration({0, 0, 0});
    self.set_velocity(Vec(way) * push_speed);
    stop_physics(self, true);
    // Only sideways pushes are remembered, since they must go on after the centre has left the
    // node. Up or down, the direction is simply chosen anew in each step.
    if (!way.y)
      push = {Vec(way) * push_speed, {int(std::floor(pos.x)), int(std::floor(pos.y)), int(std::floor(pos.z))},
          push_seconds};
    return true;
  }
  if (push.velocity == Vec{0, 0, 0}) return false;
  const double half = self.collision_box().x1;
  // The whole box has to be clear of the border. With a half width of 0.3, a push from start 6
  // towards greater x ends beyond 6.8, one from start 5 towards smaller x below 5.2. An axis
  // without speed never counts as passed.
  const auto passed = [half](double at, int start, double speed) {
    return speed > 0 ? at > start + 0.5 + half : speed < 0 && at < start + 0.5 - half;
  };
  push.left -= seconds;
  if (push.left > 0 && !passed(pos.x, push.start.x, push.velocity.x) && !passed(pos.z, push.start.z, push.velocity.z))
    return true;
  // Either it is clear or the time is up; from here it falls and collides as usual.
  push = {};
  start_physics(self);
  return true;
}

// True when the motion for this step is settled. In still liquid it returns false, so that
// rest_or_fall can still join the item with others.
bool drift(Object self, Vec pos, const ItemDef& in, bool floating, bool in_liquid, double seconds) {
  Body& b = self.get(body);
  if (!floating && in.liquid != Liquid::none) {
    b.flowing = true;
    if (const Vec flow = flow_direction(node_at(pos)); flow != Vec{0, 0, 0}) {
      // This has to come before the acceleration of the current, because it sets gravity, which
      // the next line replaces.
      if (!b.physics) start_physics(self);
      self.set_acceleration({flow.x * 1.2, -0.22, flow.z * 1.2});
      return true;
    }
    if (in.liquid == Liquid::source) {
      const Vec v = self.velocity();
      // Lift of 3 against a drag of 0.9 times the speed, so rising levels off near 3.3. Sinking is
      // slowed further on the next line.
      self.set_acceleration({-0.9 * v.x, 3 - 0.9 * v.y, -0.9 * v.z});
      if (v.y < 0) self.set_velocity({v.x, v.y * kyr_util::kept(0.9, seconds), v.z});
    }
    return false;
  }
  if (!b.flowing || in_liquid || floating) return false;
  // Runs once after leaving the liquid, to bring gravity back.
  b.flowing = false;
  start_physics(self);
  return true;
}

// On ice it comes to rest slowly. False when it lies still, or falls.
bool glides(Object self, const ItemDef& ground) {
  constexpr double slow = 0.2;
  const Vec v = self.velocity();
  const int slippery = ground.walkable ? ground.groups["slippery"] : 0;
  if (!slippery || v.y != 0 || std::max(std::abs(v.x), std::abs(v.z)) < slow) return false;
  // The more slippery, the weaker the braking: a value of 4 gives 0.5, a value of 1 gives 0.8.
  // Below a speed of 0.2 on both axes it counts as lying still.
  const double friction = 4.0 / (slippery + 4);
  self.set_acceleration({-v.x * friction, -gravity(), -v.z * friction});
  return true;
}

// A fence reaches into the place above it, where nothing else is to lie on.
bool lies_on_fence(Vec pos, const Moved& moved) {
  const Pos here = node_at(pos);
  return std::ranges::any_of(moved.collisions, [&](const Collision& hit) {
    return !hit.with_object && hit.axis == 'y' && hit.node.x == here.x && hit.node.z == here.z && hit.node.y < here.y;
  });
}

// As in an open doorway, where one flies up against the lintel.
bool has_met_ceiling(const Moved& moved) {
  return std::ranges::any_of(moved.collisions, [](const Collision& hit) {
    return !hit.with_object && hit.axis == 'y' && hit.old_velocity.y > 0;
  });
}

void rest_or_fall(Object self, Vec pos, bool floating, bool in_liquid, const Moved& moved) {
  const Name below = node_name(node_at(pos - Vec{0, 0.5, 0}));
  const ItemDef* ground = find_item(below);
  if (ground && !in_liquid && glides(self, *ground)) return;
  // Meeting a ceiling also leaves a vertical speed of 0 for a moment, which must not pass for
  // lying on the ground. Over an unknown node the item rests.
  const bool rests = !ground || floating || (ground->walkable && self.velocity().y == 0 && !has_met_ceiling(moved));
  if (!rests) {
    if (!self.get(body).physics) start_physics(self);
    else if (lies_on_fence(pos, moved)) self.set_velocity({0, 0, 0});
    else if (!in_liquid) self.set_acceleration({0, -gravity(), 0});
    return;
  }
  const bool has_room = ItemStack::read(text_of(self)).free_space() > 0;  // tools and full stacks join nothing
  // Only others that have come to rest are joined. This item is the one that remains, and since
  // joining lifts it a little, it settles in a later step.
  for (const Object other : has_room ? objects_near(pos, merge_distance) : std::vector<Object>())
    if (other != self && other.is("__builtin:item") && !Object(other).get(body).physics && try_merge_with(self, other))
      return;
  if (!in_liquid) stop_physics(self);
}

// The age counts from when the item appeared or last joined another, not from when it entered the
// fire.
bool burns_here(Object self, const ItemDef& in) {
  const bool destroys = in.groups["lava"] || in.groups["fire"] || in.groups["destroys_items"] == 1;
  return destroys && self[age].value_or(0) > age_in_fire && !group(ItemStack::read(text_of(self)).name, "fire_immune");
}

// Ageing comes first, so that an item grows older even where the next checks end the step. Then
// follow whatever can remove it, and last its motion: out of a solid node, with a liquid, or
// resting and falling.
void step(Object self, double seconds, const Moved& moved) {
  if (self[_removed]) return stop_physics(self);
  const double now = self[age].value_or(0) + seconds;
  self.set(age, now);
  if (state->lifetime > 0 && now > state->lifetime && !self[_immortal]) return vanish(self);
  const Vec pos = self.pos();
  if (text_of(self).empty()) {
    log_warning("Item entity with empty itemstring found and being deleted at: ", pos);
    return vanish(self);
  }
  const Name here = node_name(node_at(pos));
  // In a cell that isn't loaded it would fall through, so it is held still until the ground is
  // there.
  if (here == "ignore") return stop_physics(self);
  if (self.get(body).is_clock) {
    const int frame = kyr_worlds::clock_works(pos) ? kyr_clock::old_time() : kyr_clock::random_frame();
    self.change_properties([frame](Properties& p) { p.item = cat("kyr_clock:clock_", frame); });
  }
  const ItemDef& in = item_def(here);
  const Vec v = self.velocity();
  const bool in_liquid = in.groups["liquid"];
  // It floats when it is slow on all axes and the place 0.1 higher is no longer liquid, so only at
  // the surface.
  const bool floating =
      in_liquid && std::abs(v.x) < still && std::abs(v.y) < still && std::abs(v.z) < still &&
      !group(node_name(node_at(pos + Vec{0, 0.1, 0})), "liquid");
  if (floating) stop_physics(self);
  if (burns_here(self, in)) {
    // A value of 2 lets the item go without a sound.
    if (in.groups["destroys_items"] != 2) play_sound({"builtin_item_lava", 0.5}, {.pos = pos}, true);
    return vanish(self);
  }
  for (const Collision& hit : moved.collisions)
    if (!hit.with_object && node_name(hit.node) == "kyr_core:cactus") return vanish(self);
  if (push_out(self, pos, in, in_liquid, seconds) || drift(self, pos, in, floating, in_liquid, seconds)) return;
  rest_or_fall(self, pos, floating, in_liquid, moved);
}

}  // namespace

void load_item() {
  // The default stays unless the setting is present.
  if (settings().has("item_entity_ttl")) state->lifetime = settings().number("item_entity_ttl", state->lifetime);
  register_entity(":__builtin:item",
      EntityDef{
          .properties =
              {
                  .hp_max = 1,
                  .physical = true,
                  .collides_with_objects = false,
                  .collision_box = Box{-0.3, -0.3, -0.3, 0.3, 0.3, 0.3},
                  .pointable = false,
                  .visual = Visual::wielditem,
                  .visible = false,
                  .step_height = over_edges,
              },
          .on_activate = activate,
          .on_step = step,
          .get_staticdata = save,
          .fields = {item_entity::set_item(set_item)},
      });
}

// Gives each horizontal axis 0.5 or 0.6 times the factor, to either side: with 1.6 that is 0.8 or
// 0.96. An item that already moves sideways, such as a thrown one, is left alone. The factor is
// then set to 0, so the push comes once.
void apply_random_vel(Object self, std::optional<double> given) {
  const double times = given.value_or(self[random_velocity].value_or(1));
  const Vec now = self.velocity();
  if (self && now.x == 0 && now.z == 0 && times > 0) {
    const auto side = [times] { return random_int(5, 6) / 10.0 * times * (random_int(0, 10) < 5 ? -1 : 1); };
    const double x = side(), y = random_int(1, 2), z = side();
    self.set_velocity({x, y, z});
  }
  self.set(random_velocity, 0);
}

// Takes the other stack in whole or not at all: 40 and 20 of 64 join, 60 and 30 don't. Equal ages
// are refused, so items that appeared together and age alike stay apart.
bool try_merge_with(Object self, Object other) {
  if (other[age] == self[age] || other[_removed]) return false;
  ItemStack own = ItemStack::read(text_of(self)), theirs = ItemStack::read(text_of(other));
  if (own.empty() || !own.same_kind(theirs) || own.free_space() == 0) return false;
  if (own.count + theirs.count > theirs.stack_max()) return false;
  const Vec a = self.pos(), b = other.pos();
  // Halfway between the two and slightly above the higher one, as the larger stack also has a
  // larger box.
  self.move_to({(a.x + b.x) / 2, std::max(a.y, b.y) + 0.1, (a.z + b.z) / 2});
  self.set(age, 0);
  // Set before set_item, which at age 0 schedules the random push again; with a factor of 0 that
  // does nothing.
  self.set(random_velocity, 0);
  own.count += theirs.count;
  set_item(self, own.to_text());
  // Emptied before it goes, so the items it handed over can't count twice.
  other.set(itemstring, "");
  vanish(other);
  return true;
}

}  // namespace tarnwick::kyr_item_entity
