/*
 * Sets objects alight, counts their burning time down, hurts them about once a second and shows
 * the flames. Lighting writes burn_time and fire_damage_timer as fields on the object; tick lowers
 * the first, raises the second and calls extinguish when time, rain or water ends the fire.
 * Players are ticked here in on_step, while other entities have to call tick themselves. The flame
 * entity watches its parent, moves a player's flames on and removes itself when the parent stops
 * burning. A player's remaining time goes into their meta on leaving and at shutdown, and comes
 * back on joining.
 */
#include "kyr_burning/kyr_burning.h"
#include "engine/defs/losses.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_util/kyr_util.h"
#include "kyr_weather/kyr_weather.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_burning {
namespace {

constexpr Name flame = "kyr_burning:fire";
constexpr Text flame_sheet = "kyr_burning_entity_flame_animated.png";
constexpr const char* saved = "kyr_burning:data";
constexpr Field<double> fire_damage_timer{"fire_damage_timer"}, _kyr_animation_timer{"_kyr_animation_timer"};

// The flames over the view of a burning player.
struct Flames {
  int id, frame;
};
// One entry by player name while the flames are on that player's screen; update_hud adds it,
// extinguish and remember erase it.
struct State {
  std::map<std::string, Flames> huds{};
};
PerGame<State> state;

// At least 1, because the count is used as a divisor and as a modulus.
int frames() { return std::max(1, static_cast<int>(settings().number("fire_animation_frames", 8))); }

std::string flames_text(int frame) {
  return cat("kyr_burning_hud_flame_animated.png^[opacity:180^[verticalframe:", frames(), ":", frame);
}

// Makes the flame a little larger than the collision box. Dividing by the parent's visual_size
// cancels the scale that an attached object takes over from it. A box 1.8 high at scale 1 gives
// size.y 2.16 and an offset of 10.8, which is half the flame's height, as attachments count ten
// units to a node.
void add_flame(Object object) {
  const Box box = get_collisionbox(object);
  const Vec look = object.properties().visual_size.value_or({1, 1, 1});
  const Vec size{(box.x1 - box.x0) * 1.1 / look.x, (box.y1 - box.y0) * 1.2 / look.y, (box.z1 - box.z0) * 1.1 / look.z};
  Object fire = add_entity(object.pos(), flame);
  fire.change_properties([&](Properties& p) { p.visual_size = size; });
  fire.attach(object, {}, {0, 5 * size.y, 0});
}

// The best single piece counts; levels of several pieces don't add up.
int protection(Object object) {
  const Inventory* inventory = kyr_util::get_inventory(object);
  int level = 0;
  if (inventory)
    for (const ItemStack& stack : inventory->list("armor"))
      level = std::max(level, kyr_enchanting::get_enchantment(stack, "fire_protection"));
  return level;
}

// The null test stands first because the others read from the object.
bool cannot_burn(Object object) {
  return !object || object[fire_resistant] || (object.is_player() && !settings().flag("enable_damage", true));
}

void light(Object object, double seconds) {
  if (cannot_burn(object)) return;
  // Rounded down before it is taken off, so short fires may lose nothing: 8 s at level 2 lose
  // floor(2.4) = 2 and leave 6, but 5 s at level 1 lose floor(0.75) = 0.
  if (const int level = protection(object)) seconds -= std::floor(seconds * level * 0.15);
  if (seconds <= 0) return;
  // A second lighting can only lengthen the fire. It leaves the damage timer alone, or standing in
  // flames would put off the next hit for ever, and it adds no second flame entity.
  if (is_burning(object)) return object.set(burn_time, std::max(seconds, *object[burn_time]));
  object.set(burn_time, seconds);
  object.set(fire_damage_timer, 0);
  add_flame(object);
  if (object.is_player()) update_hud(object);
}

bool in_rain(Object object) {
  const auto pos = object.find_pos();
  return pos && kyr_weather::rain::raining() && kyr_weather::is_outdoor(*pos) && kyr_weather::has_rain(*pos);
}

// Also who stands so low on a path or in a cart that only their head is in the open.
bool in_sunlight(Object object, int threshold) {
  const auto pos = object.find_pos();
  if (!pos || kyr_worlds::y_to_layer(pos->y).dimension != "overworld") return false;
  const Vec head{0, object.collision_box().y1, 0};
  return kyr_util::get_natural_light(node_at(*pos)) > threshold ||
         kyr_util::get_natural_light(node_at(*pos + head)) > threshold;
}

// Also who swims so high that only their feet are in it; who sits in a boat doesn't.
bool is_in_water(Object object) {
  const auto pos = object.find_pos();
  const Vec feet{0, object.collision_box().y0, 0};
  // The first test takes the true bottom of the box, since get_touching_nodes starts 0.1 higher
  // and would miss water that reaches just the feet.
  return (pos && !object.parent() && group(get_node(node_at(*pos + feet)), "puts_out_fire")) ||
         !get_touching_nodes(object, {"group:puts_out_fire"}).empty();
}

// The hottest thing that a player touches, unless water is there too.
void touch(Player player) {
  int heat = 0;
  for (const Pos pos : get_touching_nodes(player, {"group:puts_out_fire", "group:set_on_fire"})) {
    const Node node = get_node(pos);
    // Returns from the whole search, so water wins in whatever order the nodes come.
    if (group(node, "puts_out_fire")) return;
    // The group's value is the burning time in seconds.
    heat = std::max(heat, group(node, "set_on_fire"));
  }
  if (heat) set_on_fire(player, heat);
}

// Runs as the flame entity's step. Since it checks the parent each time, extinguish needn't know
// the entity; it is enough that burn_time is gone.
void flicker(Object self, double seconds) {
  const Object parent = self.parent();
  if (!parent || !is_burning(parent)) return self.remove();
  if (!parent.is_player()) return;
  double& time = self.get(_kyr_animation_timer);
  // Gathers step times up to 0.1 s, so the picture changes at most about ten times a second,
  // however short the steps are.
  if ((time += seconds) < 0.1) return;
  time = 0;
  update_hud(parent);
}

void remember(Player player) {
  const double left = player.health() > 0 ? player[burn_time].value_or(0) : 0;  // the dead come back without it
  const Value data = Value::table({{"burn_time", left}, {"fire_damage_timer", player[fire_damage_timer].value_or(0)}});
  player.meta().set(saved, left > 0 ? serialize(data) : "");
  // Forgets the element's id, so that update_hud makes a new one when the player joins again.
  state->huds.erase(player.name());
}
// Sets the fields directly instead of calling set_on_fire: the stored time has already been
// shortened by the armour and mustn't be shortened again.
void recall(Player player) {
  const Value data = deserialize(player.meta().text(saved));
  const double left = data["burn_time"].number();
  if (left <= 0) return;
  player.set(burn_time, left);
  player.set(fire_damage_timer, data["fire_damage_timer"].number());
  update_hud(player);
}

void load() {
  // One round of the animation lasts a second whatever the number of frames: 8 frames take 0.125 s
  // each.
  register_entity(flame,
      EntityDef{
          .properties =
              {
                  .collision_box = Box{0, 0, 0, 0, 0, 0},
                  .pointable = false,
                  .visual = Visual::upright_sprite,
                  .textures = {flame_sheet, flame_sheet},
                  .sprite_columns = 1,
                  .sprite_rows = frames(),
                  .backface_culling = false,
                  .glow = -1,
              },
          .on_activate = [](Object self) { self.set_sprite({.frames = frames(), .seconds = 1.0 / frames()}); },
          .on_step = flicker,
      });
  on_join.add([](Player player) { recall(player); });
  on_leave.add(remember);
  is_aflame.replace([](Object object) { return is_burning(object); });
  on_shutdown.add([] {
    for (const Player player : players()) remember(player);
  });
  on_respawn.add([](Player player) {
    extinguish(player);
    return false;
  });
  // tick comes first. If it has just put the fire out, touch is left out for this step, and in the
  // rain too, so that the player isn't lit again at once. Who still stands in fire gets the full
  // time back after each tick.
  on_step.add([](double seconds) {
    for (const Player player : players())
      if (!tick(player, seconds) && !is_affected_by_rain(player)) touch(player);
  });
}

const Module module{"kyr_burning", {.needs = {"kyr_enchanting", "kyr_util", "kyr_weather", "kyr_worlds"}}, load};

}  // namespace

// The functions in this file call each other through these names too, so a replacement also takes
// effect inside light, tick and flicker.
constinit Replaceable<void(Object, double)> set_on_fire{light};
constinit Replaceable<bool(Object)> is_burning{[](Object object) { return object[burn_time].value_or(0) > 0; }};
constinit Replaceable<bool(Object)> is_affected_by_rain{in_rain};
constinit Replaceable<bool(Object, int)> is_affected_by_sunlight{in_sunlight};

void update_hud(Player player) {
  const auto found = state->huds.find(player.name());
  if (found == state->huds.end()) {
    // A negative scale is a percentage of the screen, so the picture covers the whole view.
    const HudElement over_all{
        .x = 0.5,
        .y = 0.5,
        .name = "you burn",
        .content = flames_text(1),
        .scale_x = -100,
        .scale_y = -100,
        .z_index = 1000,
    };
    state->huds[player.name()] = {add_hud(player, over_all), 1};
    return;
  }
  Flames& flames = found->second;
  // Wraps round to 0: with 8 frames it goes 1, 2 and so on to 7, then 0.
  flames.frame = (flames.frame + 1) % frames();
  if (HudElement* element = find_hud(player, flames.id)) element->content = flames_text(flames.frame);
}

// Does nothing without burn_time, so it may be called for objects that don't burn. For players the
// screen element goes with the fields.
void extinguish(Object object) {
  if (!object || !object[burn_time]) return;
  object.fields().remove(burn_time.name);
  object.fields().remove(fire_damage_timer.name);
  const auto found = state->huds.find(object.name());
  if (!object.is_player() || found == state->huds.end()) return;
  remove_hud(object, found->second.id);
  state->huds.erase(found);
}

bool tick(Object object, double seconds) {
  if (!is_burning(object)) return false;
  // get gives a reference, so this lowers the stored time itself. The test below comes before the
  // damage, so the step in which the fire goes out doesn't hurt.
  const double left = object.get(burn_time) -= seconds;
  if (left <= 0 || is_affected_by_rain(object) || is_in_water(object)) {
    extinguish(object);
    return true;
  }
  double& since = object.get(fire_damage_timer);
  constexpr double almost = 1 - 1e-9;  // ten steps of 0.1 s are a second
  if ((since += seconds) < almost) return false;
  // Starts from zero again without carrying the rest over: steps of 0.3 s hurt every 1.2 s.
  since = 0;
  // The timer runs for resistant objects too; just the damage is left out.
  if (!object[fire_damage_resistant]) kyr_util::deal_damage(object, 1, {.type = "on_fire"});
  return false;
}

// The box is relative to the object's position, not in world coordinates.
Box get_collisionbox(Object object, bool smaller) {
  const Box box = object.collision_box();
  const double less = smaller ? 0.1 : 0;
  return {box.x0 + less, box.y0 + less, box.z0 + less, box.x1 - less, box.y1 - less, box.z1 - less};
}

std::vector<Pos> get_touching_nodes(Object object, const Filters& filters) {
  const std::optional<Vec> pos = object.find_pos();
  if (!pos) return {};
  // The smaller box keeps out nodes that are merely brushed. With sides at 0.3, a player at x =
  // 10.25 reaches to 10.55, into node 11; shrunk, to 10.45, still in node 10. In the same way the
  // ground underfoot doesn't count.
  const Box box = get_collisionbox(object, true);
  return find_nodes(node_at(*pos + Vec{box.x0, box.y0, box.z0}), node_at(*pos + Vec{box.x1, box.y1, box.z1}), filters);
}

}  // namespace tarnwick::kyr_burning
