/*
 * Makes firework stars and rockets, flies the rockets and lets them explode. Crafting writes
 * duration, force and stars into the metadata of the item; shoot_firework carries these over to a
 * projectile, whose step function steers and speeds it up until its removal sets off each star.
 * The stars travel as serialized text all the way and are unpacked only for the tooltip and the
 * explosion. A rocket used while gliding launches nothing and only sets the time for which the
 * elytra is driven.
 */
#include "wex_fireworks/wex_fireworks.h"
#include "kyr_gamemode/kyr_gamemode.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_playerplus/kyr_playerplus.h"
#include "kyr_util/kyr_util.h"
#include "tt/tt.h"
#include "wex_legacy/wex_legacy.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::wex_fireworks {
namespace {

constexpr Name star = "wex_fireworks:firework_star", rocket = "wex_fireworks:rocket",
               gunpowder = "kyr_mobitems:gunpowder";
constexpr const char *effect_key = "wex_fireworks:star_effect", *duration_key = "wex_fireworks:duration",
                     *force_key = "wex_fireworks:force", *stars_key = "wex_fireworks:stars";

// One row for each amount of gunpowder, from one to three.
constexpr Flight standards[] = {{2.2, 10}, {4.5, 20}, {6, 30}};

constexpr Field<double> _force{"_force"};
constexpr Field<Vec> _dir{"_dir"}, _rot_axis{"_rot_axis"};
constexpr Field<std::string> _stars{"_stars"};

// Without a size the tooltip shows none, and burst falls back to 1.
Value effect(std::optional<int> size = {}) {
  Value value = Value::table({{"fn", "generic"}});
  if (size) value.set("size", *size);
  return value;
}
// Stars inside a rocket are texts themselves.
Value unpacked(const Value& value) { return value.is_table() ? value : deserialize(value.text()); }

// The clamp keeps the index within the table whatever was counted: 0 takes the first row, 5 the
// last.
void fill(ItemStack& stack, int powder) {
  const Flight& standard = standards[std::clamp(powder, 1, 3) - 1];
  stack.meta().set(duration_key, standard.duration);
  stack.meta().set(force_key, standard.force);
}

// Serves both the finished craft and its preview, so that both show the same item. Results other
// than stars and rockets are left alone.
Answer craft(const ItemStack& result, Player, const std::vector<ItemStack>& grid) {
  if (result.name != star && result.name != rocket) return {};
  ItemStack made = result;
  int size = 1, powder = 0;
  Value stars = Value::table();
  for (const ItemStack& stack : grid) {
    // The maximum keeps a 3 from a crystal that came earlier in the grid, so the order of the
    // slots does not matter.
    if (stack.name == "kyr_fire:fire_charge") size = std::max(size, 2);
    if (stack.name == "kyr_end:crystal") size = 3;
    if (stack.name == gunpowder) ++powder;
    if (stack.name == star) {
      const std::string& text = stack.meta().text(effect_key);
      // A star that carries no effect goes in as a generic one without a size. Each star stays a
      // text within the list, which is then serialized once more; unpacked undoes the inner layer.
      stars.add(text.empty() ? serialize(effect()) : text);
    }
  }
  if (made.name == star) {
    made.meta().set(effect_key, serialize(effect(size)));
  } else {
    fill(made, powder);
    made.meta().set(stars_key, serialize(stars));
  }
  // Comes last, after the metadata that the description is to show has been written.
  tt::reload_itemstack_description(made);
  return made;
}

// In flight

Vec turned(Vec v, Vec axis, double angle) {
  const Vec along = axis * dot(axis, v);
  return cross(v, axis) * std::sin(angle) + (v - along) * std::cos(angle) + along;
}

// What it was launched with counts from its first step on.
void take_over(Object self) {
  // Removed below once read, so later steps return here at once.
  const Value* launch = self[wex_projectile::extra];
  if (!launch) return;
  self.set(wex_projectile::maximum_time, (*launch)["dur"].number());
  self.fields().remove(wex_projectile::extra.name);
}

bool fly(Object self, double seconds) {
  take_over(self);
  const Vec* direction = self[_dir];
  if (!direction) return false;
  const Vec* last = self[wex_projectile::_last_pos];
  // A rocket that has covered less than it would at 10 nodes a second swings the other way from
  // now on.
  if (last && distance(self.pos(), *last) < 10 * seconds) self.set(_rot_axis, -*self[_rot_axis]);
  // A third of a radian for each second. The axis is read without a check, so whoever sets _dir
  // must set _rot_axis too, as shoot_firework does.
  const Vec now = turned(*self[_dir], *self[_rot_axis], seconds / 3);
  self.set(_dir, now);
  // The direction keeps its length of 1 through the turning, so the factor is the new speed: with
  // a force of 6, a step of 0.1 seconds adds 0.6.
  self.set_velocity(now * (length(self.velocity()) + self[_force].value_or(0) * seconds));
  return false;
}

// Runs when the projectile is removed. The list counts from 1, and without stars only the small
// boom is left.
void burst(Object self) {
  const Vec pos = self.pos();
  kyr_mobs::safe_boom(self, pos, 1);
  const std::string* stars = self[_stars];
  const Value all = stars ? deserialize(*stars) : Value();
  for (std::size_t i = 1; i <= all.size(); ++i)
    if (const Value one = unpacked(all[i]); one["fn"].text() == "generic")
      generic_particle_explosion(pos, one["size"].whole(1));
}

struct SavedVec {
  const char* key;
  const Field<Vec>* field;
};
// Shared by save and wake, so that both use the same keys. Renaming one here would lose that value
// for rockets already saved.
constexpr SavedVec directions[] = {{"last_pos", &wex_projectile::_last_pos}, {"dir", &_dir}, {"rot_axis", &_rot_axis}};

std::string save(Object self) {
  Value data = Value::table({
      {"timer", self[wex_projectile::timer].value_or(0)},
      {"force", self[_force].value_or(0)},
      {"wex_projectile", wex_projectile::own_table(self)},
      {"properties", wex_projectile::look_of(self)},
  });
  for (const auto& [key, field] : directions)
    if (const Vec* value = self[*field]) data.set(key, *value);
  if (const std::string* stars = self[_stars]) data.set("stars", *stars);
  return serialize(data);
}
void wake(Object self, const std::string& text) {
  // Stands before the early return, so that a rocket without saved data is immortal as well.
  self.set_armor({{"immortal", 1}});
  const Value data = text.empty() ? Value() : deserialize(text);
  if (!data.is_table()) return;
  self.set(wex_projectile::timer, data["timer"].number());
  self.set(_force, data["force"].number());
  wex_projectile::set_own_table(self, data["wex_projectile"]);
  wex_projectile::set_look(self, data["properties"]);
  for (const auto& [key, field] : directions)
    if (const auto value = data[key].pos()) self.set(*field, *value);
  self.set(_stars, data["stars"].text());
}

// Items

Answer boost(ItemStack& stack, Object user) {
  const Player player(user);
  if (!player) return stack;
  kyr_playerplus::Elytra& elytra = kyr_playerplus::elytra(player);
  // A rocket is not spent while an earlier one still drives the player.
  if (!elytra.active || elytra.rocketing > 0) return stack;
  const double seconds = stack.meta().real(duration_key);
  elytra.rocketing = seconds > 0 ? seconds : standards[0].duration;  // nobody has filled it
  if (!is_creative(player.name())) stack.take();
  play_sound({"wex_fireworks_rocket"}, {.pos = player.pos()}, true);
  return stack;
}

// Follows the two refusals of boost in the same order, so a new condition there needs a reason
// here.
std::string why_no_boost(Object user, const Pointed&) {
  const kyr_playerplus::Elytra& elytra = kyr_playerplus::elytra(user);
  if (!elytra.active) return "it drives only those who glide; help wings tells how";
  return "the last one still drives you";  // or did so until a moment ago
}

Answer place(ItemStack& stack, Object placer, const Pointed& pointed) {
  // The node pointed at answers first; if it does, nothing is launched and no rocket is used up.
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  shoot_firework(stack, Vec(pointed.above));
  const Player player(placer);
  if (player && kyr_gamemode::get_gamemode(player) == "creative") return {};
  stack.take();
  return stack;
}

std::string rocket_tt(double duration, const Value& stars) {
  std::string text = cat(S("Flight Duration:"), " ", duration);
  for (std::size_t i = 1; i <= stars.size(); ++i) text += cat("\n\n", star_tt(unpacked(stars[i])));
  return text;
}

void load() {
  register_craftitem(star,
      ItemDef{
          .description = S("Firework Star"),
          .groups = {{"craftitem", 1}, {"firework_star", 1}},
          .inventory_image = "wex_fireworks_star.png",
          .wield_image = "wex_fireworks_star.png",
          .fields = {_doc_items_longdesc(S(
              "A firework star is the key component of a firework rocket which is "
              "responsible for the visible explosion."))},
      });
  register_craftitem(rocket,
      ItemDef{
          .description = S("Firework Rocket"),
          .inventory_image = "wex_fireworks_rocket.png",
          .on_place = place,
          .on_use = boost,
          .fields = {_doc_items_longdesc(S(
                         "A firework rocket flies up from where it is placed. Used while you glide with an "
                         "elytra (“use”), it drives you on.")),
              why_in_vain(why_no_boost), _wex_fireworks_std_durs_forces({standards, std::size(standards)}),
              _wex_fireworks_tt(rocket_tt),
              _on_dispense([](ItemStack& stack, Pos dispenser, Pos, const Node&, Pos direction) {
                shoot_firework(stack, Vec(dispenser), Vec(direction));
              })},
      });
  // The maximum time of 3 holds until the first step, when take_over puts in the duration from the
  // launch. The damage equals the speed at the moment of the hit.
  wex_projectile::register_(rocket,
      EntityDef{
          .properties =
              {
                  .physical = true,
                  .collides_with_objects = false,
                  .collision_box = Box{-0.1, 0, -0.1, 0.1, 0.5, 0.1},
                  .pointable = false,
                  .visual = Visual::mesh,
                  .visual_size = Vec{3, 3, 3},
                  .mesh = "wex_fireworks_rocket.obj",
                  .textures = {"wex_fireworks_entity.png"},
                  .backface_culling = false,
              },
          .on_activate = wake,
          .get_staticdata = save,
          .fields = {kyr_util::_on_remove(burst),
              wex_projectile::_wex_projectile({
                  .behaviors = {wex_projectile::burns, wex_projectile::has_tracer, fly,
                      wex_projectile::raycast_collides_with_entities, wex_projectile::collides_with_solids},
                  .maximum_time = 3,
                  .ignore_gravity = true,
                  .liquid_drag = true,
                  .pitch_offset = -M_PI / 2,
                  .damages_players = true,
                  .damage = [](Object self) { return length(self.velocity()); },
                  .allow_punching = [](Object, Object object) { return !object.is("mobs_yrm:rover"); },
              })},
      });

  constexpr Name clay = "kyr_core:clay_lump", charge = "kyr_fire:fire_charge", crystal = "kyr_end:crystal",
                 paper = "kyr_core:paper";
  register_shapeless(star, {gunpowder, clay});
  register_shapeless(star, {gunpowder, clay, charge});
  register_shapeless(star, {gunpowder, clay, crystal});
  for (const bool with_star : {false, true}) {
    List<Name> parts{paper};
    if (with_star) parts.add(star);
    // The list grows by one gunpowder in each round, so the recipes hold one, two and three; craft
    // counts them again to choose the flight.
    for (int powder = 1; powder <= 3; ++powder) {
      parts.add(gunpowder);
      register_shapeless("wex_fireworks:rocket 3", List<Name>(parts.begin(), parts.size()));
    }
  }
  on_craft.add(craft);
  on_craft_predict.add(craft);
  for (int powder = 1; powder <= 3; ++powder)
    wex_legacy::register_item_conversion(cat("kyr_fireworks:rocket_", powder), rocket, [powder](ItemStack& stack) {
      stack.rename(rocket);
      fill(stack, powder);
      tt::reload_itemstack_description(stack);
    });
}

const Module module{"wex_fireworks",
    {
        .needs = {"kyr_gamemode", "kyr_mobs", "kyr_playerplus", "kyr_util", "wex_legacy", "wex_projectile", "tt"},
    },
    load};

}  // namespace

const ItemDef& firework_def() { return item_def(rocket); }

std::string star_tt(const Value& star) {
  std::string text = star["fn"].text() == "generic" ? S("Generic Firework Star").str() : "";
  if (star["size"]) text += cat("\n", S("Size:"), " ", star["size"].whole());
  // Trimmed because a star that has a size but is not generic would begin with a line break.
  return std::string(trim(text));
}

// Leaves the stack as it is; taking the rocket away is up to the caller. The direction must not be
// zero, since it is normalized below.
void shoot_firework(const ItemStack& stack, Vec pos, Vec direction) {
  const int force = static_cast<int>(stack.meta().whole(force_key));
  const Value launch = Value::table({{"dur", stack.meta().real(duration_key)}});
  // A force of 20 starts the rocket at a speed of 3 and, below, gives it 7 more for each second of
  // flight.
  Object made =
      wex_projectile::create(rocket, {.pos = pos, .dir = direction, .velocity = 1 + force / 10.0, .extra = launch});
  if (!made) return;
  const double turn = random_real(0, 2 * M_PI);
  // A random level axis of length 1, so rockets sent straight up lean over in different
  // directions.
  made.set(_rot_axis, {std::cos(turn), 0, std::sin(turn)});
  made.set(_dir, normalize(direction));
  made.set(_force, force / 10.0 + 5);
  made.set(_stars, stack.meta().text(stars_key));
}

// Returns the size used, which matters when a size below 1 has let chance choose from 1 to 3.
int generic_particle_explosion(Vec pos, int size) {
  constexpr const char* colors[] = {"red", "yellow", "blue", "green", "white"};
  struct Cloud {
    int amount;
    Vec most;
    double least_y;
  };
  struct Pattern {
    Cloud clouds[3];
    double life;
  };
  // The lowest upward speed is given apart from the others, so a cloud can be made to rise only:
  // the last two of the third pattern have it equal to their highest.
  constexpr Pattern patterns[] = {
      {{{400, {7, 7, 7}, -7}, {400, {2, 2, 2}, -2}, {100, {14, 14, 14}, -14}}, 0.3},
      {{{240, {5, 5, 5}, -5}, {500, {2, 2, 2}, -2}, {350, {3, 3, 3}, -3}}, 0.3},
      {{{400, {6, 4, 6}, -4}, {120, {8, 6, 8}, 6}, {130, {3, 3, 3}, 3}}, 0.6},
  };
  if (size < 1) size = random_int(1, 3);
  const Pattern& pattern = patterns[random_int(0, 2)];
  // Bigger stars sound deeper: 2.00 to 3.00 for size 1, 1.00 to 1.30 for size 2, and 0.60 to 0.70
  // above that.
  const double pitch =
      (size == 1      ? random_int(200, 300)
          : size == 2 ? random_int(100, 130)
                      : random_int(60, 70)) /
      100.0;
  const Sound sound =
      random_int(1, 2) == 1 ? Sound{"kyr_bows_firework", 3.0, pitch} : Sound{"kyr_bows_firework_soft", 4.0, pitch};
  play_sound(sound, {.pos = pos, .distance = 100}, true);
  // Speed, life, particle size and amount all grow with the size: 400 particles become 800 at size
  // 2. Each cloud draws its own colour, and the tiny spawning time lets its particles out
  // practically at once.
  for (const Cloud& cloud : pattern.clouds)
    add_spawner({
        .pos = pos,
        .velocity = {Vec{-cloud.most.x, cloud.least_y, -cloud.most.z} * size, cloud.most * size},
        .life = {pattern.life * size, pattern.life * 1.5 * size},
        .size = {2.0 * size, 3.0 * size},
        .amount = double(cloud.amount * size),
        .seconds = 0.0001,
        .texture = cat("kyr_bows_firework_", colors[random_int(0, 4)], ".png"),
        .glow = 14,
    });
  return size;
}

}  // namespace tarnwick::wex_fireworks
