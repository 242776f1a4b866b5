// animals.cpp: the animals of farms, woods and waters, and what they give to players.
#include "engine/client/seen.h"
#include "kyr_banners/kyr_banners.h"
#include "kyr_buckets/kyr_buckets.h"
#include "kyr_burning/kyr_burning.h"
#include "kyr_mobs/companions.h"
#include "kyr_mobs/flying.h"
#include "kyr_util/kyr_util.h"
#include "mobs_yrm/catalogue.h"
#include "tt/tt.h"

namespace tarnwick::mobs_yrm {
namespace {

constexpr Name wheat = "kyr_farming:wheat_item", carrot = "kyr_farming:carrot_item", seeds = "kyr_farming:wheat_seeds",
               cod = "kyr_fishing:fish_raw", salmon = "kyr_fishing:salmon_raw", apple = "kyr_core:apple",
               bone = "kyr_mobitems:bone", bone_meal = "kyr_bone_meal:bone_meal", grass = "kyr_core:dirt_with_grass",
               overworld = "overworld", nether = "nether";
constexpr MobDrop leather = some("kyr_mobitems:leather", 2), string = some("kyr_mobitems:string", 2);

// Fills vessels, in place of being fed.
template <class Fills> void fill_vessels(MobDef& def, Fills fills) {
  // Keeps the handler set so far and falls back to it for children, for clickers that are no
  // players and for items that `fills` answers with an empty name. A change that calls this before
  // the feeding handler is set would lose feeding.
  def.on_rightclick = [feed = def.on_rightclick, fills](Mob& mob, Object clicker) {
    const Name full = clicker.is_player() && !mob.child ? fills(clicker.wielded().name) : Name();
    if (full.empty()) feed(mob, clicker);
    else exchange(clicker, kyr_buckets::refilled(clicker.wielded(), full));
  };
}
// The empty name tells `fill_vessels` that this item is no vessel for milk.
Name milk(Name vessel) { return vessel == "kyr_buckets:bucket_empty" ? Name("kyr_mobitems:milk_bucket") : Name(); }

void be_cow(MobDef& def) { fill_vessels(def, milk); }
void be_mooshroom(MobDef& def) {
  // `shear` compares with the second name here to choose between red and brown mushrooms, so both
  // have to change together.
  def.textures = {{"mobs_yrm_mooshroom.png"}, {"mobs_yrm_mooshroom_brown.png"}};
  fill_vessels(def, [](Name vessel) {
    return vessel == "kyr_core:bowl" ? Name("kyr_mushrooms:mushroom_stew") : milk(vessel);
  });
  // Wrapped last and so asked first: shears, then bowl and bucket, then food.
  be_shorn(def);
}

// Sheep have the colour of the last dye. Bone meal and cocoa beans are as good as one.
constexpr Field<std::string> wool_color{"color"};
// Null for an item that is no dye. The result points into the table of colours, which lets callers
// compare colours by address.
const kyr_banners::Color* color_of(Name dye) {
  if (dye == bone_meal) dye = "kyr_dye:white";
  if (dye == "kyr_cocoas:cocoa_beans") dye = "kyr_dye:brown";
  const auto* found = std::ranges::find(kyr_banners::colors, dye, &kyr_banners::Color::dye);
  return found == std::end(kyr_banners::colors) ? nullptr : found;
}

// White, unless it was dyed or takes after its parents.
constexpr const kyr_banners::Color& white = kyr_banners::colors[0];
// A key that the table doesn't know also counts as white. It returns the table's own entry, not a
// copy: `dye` and `grow_wool` compare addresses, and a copy would look like another colour to
// them.
const kyr_banners::Color& color_of(const Mob& sheep) {
  const std::string* key = sheep.object[wool_color];
  for (const kyr_banners::Color& color : kyr_banners::colors)
    if (key && *key == color.key) return color;
  return white;
}

void grow_wool(Mob& sheep) {
  // Starts from the registered look instead of the present one. Otherwise a second dye would be
  // laid over the first, and a shorn sheep would keep its blank fur.
  const MobDef& fresh = *kyr_mobs::find_mob(sheep.name);
  const kyr_banners::Color& color = color_of(sheep);
  sheep.gotten = false;
  // Mutton stays first and wool second, the place where `shear` looks for it.
  sheep.drops = {fresh.drops[0], {.name = color.wool}};
  sheep.base_texture = fresh.textures[0];
  // The first layer is the fur, the second the body. The tint goes on the fur alone.
  if (&color != &white)
    sheep.base_texture = {cat(fresh.textures[0][0], "^[colorize:", color.overlay, ":180"), fresh.textures[0][1]};
  sheep.set_textures(sheep.base_texture);
}

// False when it is no dye, or would change nothing.
bool dye(Mob& sheep, Player player) {
  const kyr_banners::Color* color = color_of(player.wielded().name);
  if (!color || color == &color_of(sheep)) return false;
  sheep.object.set(wool_color, std::string(color->key));
  // A shorn sheep just remembers the colour: it shows when the wool has grown back, as `grow_wool`
  // reads the same field.
  if (!sheep.gotten) grow_wool(sheep);
  exchange(player, {});
  return true;
}

std::optional<bool> have_lamb(Mob& first, Mob& second) {
  Mob* lamb = kyr_mobs::mob_of(kyr_mobs::spawn_child(first.object.pos(), first.name));
  if (!lamb) return {};
  // Each parent passes on its colour in half of the cases. The field must be set before
  // `grow_wool`, which takes texture and drops from it.
  lamb->object.set(wool_color, std::string(color_of(one_in(2) ? first : second).key));
  grow_wool(*lamb);
  lamb->tamed = true;
  lamb->owner = first.owner;
  return false;
}

// Wool grows back on those who eat grass.
void be_sheep(MobDef& def) {
  def.textures = {{"mobs_yrm_sheep_fur.png", "mobs_yrm_sheep.png"}};
  def.replace_rate = 53;
  def.replace_delay = 1.3;
  // Under snow no grass would grow again: there they only nibble at it.
  constexpr Name snowed = "kyr_core:dirt_with_grass_snow";
  def.replace_what = {{grass, "kyr_core:dirt", -1}, {"kyr_flowers:tallgrass", "air", 0}, {snowed, snowed, -1}};
  // Eating matters only to shorn sheep; the others keep wool and texture as they are.
  def.on_replace = [](Mob& sheep) {
    if (sheep.gotten) grow_wool(sheep);
  };
  def.on_breed = have_lamb;
  // A dye that would change nothing, such as red on a red sheep, is not used up and goes on to the
  // feeding handler.
  def.on_rightclick = [feed = def.on_rightclick](Mob& sheep, Object clicker) {
    if (!clicker.is_player() || !dye(sheep, clicker)) feed(sheep, clicker);
  };
  be_shorn(def);
  // This hook is asked about every kind of object, so what isn't a sheep gets the previous text
  // unchanged. The same goes for white sheep; other colours are put in front, with a comma if
  // there is more to say.
  engine::condition_of.wrap([](auto previous, Object object) {
    const Mob* sheep = object.is("mobs_yrm:sheep") ? kyr_mobs::mob_of(object) : nullptr;
    const std::string more = previous(object);
    if (!sheep || &color_of(*sheep) == &white) return more;
    return cat(lower(color_of(*sheep).word), more.empty() ? "" : ", ", more);
  });
}

constexpr Field<double> until_egg{"_egg_timer"};
void be_chicken(MobDef& def) {
  def.fall_damage = false;
  def.fall_speed = -2.25;
  def.do_custom = [](Mob& hen, double seconds) {
    if (hen.child) return;
    // The first step draws a time between 300 and 600 seconds and stores what is left of it. After
    // the egg the field is removed, so the next step draws anew. Chicks return earlier, so no
    // timer runs for them.
    const double left = hen.object[until_egg].value_or(random_real(300, 600)) - seconds;
    if (left > 0) return hen.object.set(until_egg, left);
    add_item(hen.object.pos(), "kyr_throwing:egg");
    hen.object.fields().remove(until_egg.name);
  };
}

// Mounts gather speed slowly: they go as fast as they run when the push is this strong.
constexpr double strong = 8;
// The top speed in the saddle is the animal's own running speed, so `run` in the table below also
// sets how fast a mount is.
Seat saddled(const MobDef& def) { return {.forward = def.run_velocity, .accel = strong}; }
void be_horse(MobDef& def) { be_ridden_by_owner(def, saddled(def), true); }
void be_donkey(MobDef& def) { be_ridden_by_owner(def, saddled(def), false); }
void be_pig(MobDef& def) { be_ridden_with(def, saddled(def), "kyr_mobitems:carrot_on_a_stick"); }
void be_strider(MobDef& def) {
  def.floats_on_lava = true;
  def.water_damage = 1;
  be_ridden_with(def, saddled(def), "kyr_mobitems:warped_fungus_on_a_stick");
}

// Fish that fit into a bucket of water.
void be_fish(MobDef& def) {
  def.on_rightclick = [](Mob& fish, Object clicker) {
    // The part after the colon names the bucket: "mobs_yrm:cod" gives "kyr_buckets:bucket_cod". A
    // new fish therefore needs a bucket item that ends in its id.
    const std::string kind = fish.name.str().substr(fish.name.str().find(':') + 1);
    if (clicker.is_player()) scoop(fish, clicker, cat("kyr_buckets:bucket_", kind), "kyr:tacticalFishing");
  };
}

// They come up at night and live in the water of caves.
void be_glow_squid(MobDef& def) {
  constexpr int darkest_day = 7;
  def.glow = 14;
  // Only the last argument, the light from the sky, decides: 7 still lets one spawn, 8 doesn't.
  def.spawn_check = [](Vec, int, int, int sky) { return sky <= darkest_day; };
}

void be_bear(MobDef& def) { def.runaway = false; }

// Not into the owner's own place: they would push each other off a bridge.
std::optional<Vec> place_beside(Mob& pet, Vec owner) {
  const Box& box = pet.collisionbox;
  // The same box, moved so that its bottom is at 0, since places are tried by where the feet would
  // be. The result is turned back into an object position: with a bottom of -0.5, feet at 10 mean
  // a position of 10.5.
  const Box body{box.x0, 0, box.z0, box.x1, box.y1 - box.y0, box.z1};
  // Tries the owner's level first, then one node higher, then one lower, with four sides on each.
  // The first place that fits is taken, so the order is the preference.
  for (const double up : {0, 1, -1})
    for (const Vec side : {Vec{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}}) {
      const Vec feet = owner + side + Vec{0, up, 0};
      // Water bears too, so a pet can join a swimming owner. Water at the head as well is refused
      // below, unless the pet breathes in it.
      const bool bears = def_at(node_at(feet).below()).walkable || group(node_name(node_at(feet)), "water");
      const bool is_hot =
          pet.is_node_dangerous(node_name(node_at(feet))) || pet.is_node_dangerous(node_name(node_at(feet).below()));
      const bool is_deep =
          !pet.breathes_in_water && group(node_name(node_at(feet).above()), "water");  // it would drown
      if (bears && !is_hot && !is_deep && has_place(feet, body)) return feet - Vec{0, box.y0, 0};
    }
  return {};
}

// Tame ones come along with their owner, unless they were told to sit.
constexpr double near_owner = 8, lost = 24, left_behind = 64;
// Behind a wall or a tree, say, round which it finds no way.
struct Rest {
  Vec place;
  Micros since;
};
constexpr Field<Rest> rest{"mobs_yrm:rest"};
// True when the pet has stayed within one node of the same place for more than five seconds.
// Moving further than that sets a new place and restarts the clock, so this has to be called again
// and again while the pet is under way.
bool is_held_up(Object pet) {
  constexpr double a_bit = 1, patience = 5;  // nodes, seconds
  Rest& last = pet.get(rest);
  if (distance(last.place, pet.pos()) > a_bit) last = {pet.pos(), step_time()};
  return step_time() - last.since > to_micros(patience);
}

// Called through `do_custom`. It gives false when the pet has been sent walking here, or stands
// above its owner with no place to go to; otherwise true, also after a teleport or a turn.
bool come_along(Mob& pet) {
  const Player owner = kyr_mobs::leader_of(pet);
  if (!owner) return true;
  pet.object.detach();  // it sat in a boat or cart until it was told to come
  if (pet.state == "attack") return true;
  const Object seat = owner.parent();
  // A rider is higher up than the ground. Measured to the mount's feet, the way doesn't count the
  // height of the saddle, and places beside it are looked for at the right level.
  const Vec to = seat ? seat.pos() + Vec{0, seat.collision_box().y0, 0} : owner.pos();  // beside the horse
  const Vec way = to - pet.object.pos();
  const double away = length(way);
  // Three reasons to stay: near enough already, too far away to notice, or busy with a mate within
  // 24 nodes. A pet ready to breed still comes when its owner is further off than that.
  if (away < near_owner || away > left_behind || (pet.horny && away < lost)) {
    pet.stops_at_danger();  // it may still run
    // Forgets the old resting place, so the next walk begins with full patience.
    pet.object.fields().remove(rest.name);
    return true;
  }
  // Beyond 24 nodes the edge isn't even asked about, as the pet is moved at once there.
  const bool is_at_edge = away <= lost && pet.stops_at_danger();
  // Half is the cosine of 60 degrees. With the owner 6 and 8 nodes away on the two axes, 10 in
  // all, a product under 5 means that the pet looks more than 60 degrees aside. Then it just
  // turns, as the danger before it may not lie on its way.
  if (is_at_edge && dot(yaw_direction(pet.object.yaw()), way) < std::hypot(way.x, way.z) / 2) {
    pet.turn_in_direction(way.x, way.z, 2);
    return true;
  }
  // Above their owner's shaft they would crowd at its rim, and fall in. Below a tower they would run about.
  constexpr double deep = 4, around = 4;
  // Mostly up or down: more than 4 nodes in height and less than 4 to the side. An owner 10 below
  // and 3 aside counts, one 10 below and 6 aside doesn't. Fliers can simply go there.
  const bool is_upright = std::abs(way.y) > deep && std::hypot(way.x, way.z) < around && !pet.fly;
  const bool is_above = is_upright && way.y < 0;
  if (away > lost || is_at_edge || is_upright || is_held_up(pet.object)) {
    const std::optional<Vec> place = place_beside(pet, to);
    // Without a place below, the pet loses its sideways speed, so it doesn't drift over the rim.
    // Its vertical speed is kept, or it would hang in the air if it was falling.
    if (place) teleport(pet.object, *place);
    else if (is_above) pet.object.set_velocity({0, pet.object.velocity().y, 0});
    return place || !is_above;
  }
  pet.go_to_pos(to, pet.run_velocity);
  kyr_mobs::keep_footing(pet);
  kyr_mobs::hover(pet);
  return false;
}
// Pets run into their owner's line of fire. What hits them there does no harm.
std::optional<bool> forgives(Mob& pet, Object hitter) {
  // An arrow knows who shot it; a direct blow has no such source and gets an empty answer, as do
  // shots by others. For the owner's shots the burning arrow is put out as well, before it can set
  // fire to the pet.
  const Object* archer = hitter[_source_object];
  if (!archer || !archer->is_player() || pet.owner != archer->name()) return {};
  kyr_burning::extinguish(hitter);
  return false;
}
void be_pet(MobDef& def) {
  def.do_punch = forgives;
  def.fields.add(kyr_mobs::comes_along(true));
  def.do_custom = [](Mob& pet) { return come_along(pet); };
}

// Wild ones hunt. A bone may tame one; then it eats meat and fights for its owner alone.
constexpr int bones_needed = 3;  // on average
void be_wolf(MobDef& def) {
  // Comes first, as the lines below change the same definition: the right click they set replaces
  // what was there and calls it for feeding.
  be_pet(def);
  def.runaway = false;
  def.group_attack = def.owner_loyal = true;
  def.attack_animals = true;
  def.specific_attack = {"mobs_yrm:sheep", "mobs_yrm:rabbit"};
  def.on_rightclick = [feed = def.on_rightclick](Mob& wolf, Object clicker) {
    const Player player(clicker);
    if (!player) return;
    if (wolf.tamed && player.wielded().name != bone) return feed(wolf, clicker);
    // Nothing happens for a bone given to a tame wolf, to a pup or to a wolf that is attacking
    // this player, nor for other items on a wild one. So meat can't be fed before taming.
    if (wolf.tamed || wolf.child || player.wielded().name != bone || wolf.attack == player) return;
    // The bone is paid before the draw, so a failed try costs one too. With a chance of one in
    // three, taming takes three on average.
    exchange(player, {});
    if (!one_in(bones_needed)) return;
    wolf.tamed = true;
    wolf.owner = player.name();
    // Ends the hunt it was on, or the new pet would go on chasing its prey.
    wolf.clear_aggro();
    kyr_mobs::effect(
        wolf.object.pos() + Vec{0, 1, 0}, 8, "heart.png", {.min_size = 3, .max_size = 4, .radius = 1, .gravity = 0.1});
  };
  engine::food_of.wrap([](auto previous, Object object) {
    std::vector<Name> food = previous(object);
    const Mob* wolf = object.is("mobs_yrm:wolf") ? kyr_mobs::mob_of(object) : nullptr;
    // The table lists bones and meat together, and this splits them. For a tame wolf the
    // comparison is true for the bone, which goes; for a wild one it is true for everything else,
    // which leaves the bone.
    if (wolf) std::erase_if(food, [&](Name item) { return (item == bone) == wolf->tamed; });
    return food;
  });
  // Who holds a bone means one that it may still tame.
  engine::is_sated.wrap([](auto previous, Object object, const ItemStack& held) {
    // Other animals and other items get the previous answer. For a bone, a tame wolf and a pup
    // count as sated, in keeping with the right click above, which refuses them.
    const Mob* wolf = held.name == bone && object.is("mobs_yrm:wolf") ? kyr_mobs::mob_of(object) : nullptr;
    return wolf ? wolf->tamed || wolf->child : previous(object, held);
  });
}

// `load_animals` registers these rows, and `more` then finishes what a row can't say. Some rows
// are tied to code above: the sheep must list mutton first and wool second, a fish's id is part of
// its bucket's name, and the wolf's food holds both the bone and the meat.
constexpr Kind animals[] = {
    {
        .id = "pig",
        .title = "Pig",
        .background = "#e8a0a0",
        .overlay = "#c46a6a",
        .hp = 10,
        .width = 0.9,
        .height = 0.9,
        .homes = {{overworld, 300}},
        .food = {carrot, "kyr_farming:potato_item", "kyr_farming:beetroot_item"},
        .drops = {some("kyr_mobitems:porkchop", 3, 1)},
        .more = be_pig,
    },
    {
        .id = "cow",
        .title = "Cow",
        .background = "#4a3828",
        .overlay = "#a8a8a8",
        .hp = 10,
        .width = 0.9,
        .height = 1.4,
        .homes = {{overworld, 250}},
        .food = {wheat},
        .drops = {some("kyr_mobitems:beef", 3, 1), leather},
        .more = be_cow,
    },
    {
        .id = "mooshroom",
        .title = "Mooshroom",
        .background = "#a01818",
        .overlay = "#b8b8b8",
        .hp = 10,
        .width = 0.9,
        .height = 1.4,
        .homes = {{overworld, 400, {"MushroomIsland", "MushroomIslandShore"}}},
        .food = {wheat},
        .drops = {some("kyr_mobitems:beef", 3, 1), leather},
        .more = be_mooshroom,
    },
    {
        .id = "sheep",
        .title = "Sheep",
        .background = "#e4e4e4",
        .overlay = "#f8b8b8",
        .hp = 8,
        .width = 0.9,
        .height = 1.3,
        .homes = {{overworld, 350}},
        .food = {wheat},
        .drops = {some("kyr_mobitems:mutton", 2, 1), {.name = "kyr_wool:white"}},
        .more = be_sheep,
    },
    {
        .id = "chicken",
        .title = "Chicken",
        .background = "#a0a0a0",
        .overlay = "#f80808",
        .hp = 4,
        .width = 0.4,
        .height = 0.7,
        .homes = {{overworld, 300}},
        .food = {seeds, "kyr_farming:beetroot_seeds", "kyr_farming:melon_seeds", "kyr_farming:pumpkin_seeds"},
        .drops = {some("kyr_mobitems:chicken", 1, 1), some("kyr_mobitems:feather", 2)},
        .more = be_chicken,
    },
    {
        .id = "rabbit",
        .title = "Rabbit",
        .background = "#995f40",
        .overlay = "#734831",
        .hp = 3,
        .width = 0.4,
        .height = 0.5,
        .run = 4,
        .homes = {{overworld, 200, {"Desert", "FlowerForest", "Taiga", "ColdTaiga", "IcePlains", "MegaTaiga"}}},
        .food = {carrot, "kyr_farming:carrot_item_gold", "kyr_flowers:dandelion"},
        .drops = {some("kyr_mobitems:rabbit", 1), some("kyr_mobitems:rabbit_hide", 1),
            rarely("kyr_mobitems:rabbit_foot", 10)},
    },
    {
        .id = "wolf",
        .title = "Wolf",
        .background = "#d7d3d3",
        .overlay = "#ceaf96",
        .hp = 10,
        .damage = 4,
        .width = 0.6,
        .height = 0.85,
        .traits = tameable,
        .homes = {{overworld, 200, {"Taiga", "ColdTaiga", "MegaTaiga", "MegaSpruceTaiga", "Forest", "BirchForest"}}},
        .food = {bone, "kyr_mobitems:beef", "kyr_mobitems:mutton", "kyr_mobitems:rabbit"},
        .more = be_wolf,
    },
    {
        .id = "horse",
        .title = "Horse",
        .background = "#c09870",
        .overlay = "#e8e000",
        .hp = 22,
        .width = 1.4,
        .height = 1.6,
        .run = 7,
        .traits = tameable,
        .homes = {{overworld, 100}},
        .food = {wheat, apple},
        .drops = {leather},
        .more = be_horse,
    },
    {
        .id = "donkey",
        .title = "Donkey",
        .background = "#504038",
        .overlay = "#807060",
        .hp = 22,
        .width = 1.3,
        .height = 1.5,
        .run = 4,
        .traits = tameable,
        .homes = {{overworld, 30}},
        .food = {wheat, apple},
        .drops = {leather},
        .more = be_donkey,
    },
    {
        .id = "mule",
        .title = "Mule",
        .background = "#180800",
        .overlay = "#503020",
        .hp = 22,
        .width = 1.4,
        .height = 1.6,
        .run = 5,
        .traits = tameable,
        .homes = {{overworld, 20, {"Plains", "SunflowerPlains", "Savanna"}}},
        .food = {wheat, apple},
        .drops = {leather},
        .more = be_donkey,
    },
    {
        .id = "skeleton_horse",
        .title = "Skeleton Horse",
        .background = "#606050",
        .overlay = "#e0e0d0",
        .hp = 15,
        .width = 1.4,
        .height = 1.6,
        .run = 7,
        .traits = undead | tameable,
        .homes = {{overworld, 10, {"IcePlainsSpikes", "StoneBeach", "ExtremeHillsM"}}},
        .food = {wheat, apple},
        .drops = {some(bone, 2)},
        .more = be_donkey,
    },
    {
        .id = "zombie_horse",
        .title = "Zombie Horse",
        .background = "#305030",
        .overlay = "#90c080",
        .hp = 15,
        .width = 1.4,
        .height = 1.6,
        .run = 6,
        .traits = undead | tameable,
        .homes = {{overworld, 10, {"Swampland", "MangroveSwamp", "RoofedForest"}}},
        .food = {wheat, apple},
        .drops = {some("kyr_mobitems:rotten_flesh", 2)},
        .more = be_donkey,
    },
    {
        .id = "cat",
        .title = "Cat",
        .background = "#a88060",
        .overlay = "#f0c890",
        .hp = 10,
        .height = 0.7,
        .traits = tameable,
        .homes = {{overworld, 20, {"Jungle", "JungleEdge", "BambooJungle", "BambooJungleEdge"}}},
        .food = {cod, salmon},
        .drops = {string},
        .more = be_pet,
    },
    {
        .id = "parrot",
        .title = "Parrot",
        .background = "#10a010",
        .overlay = "#f02020",
        .hp = 6,
        .width = 0.5,
        .height = 0.9,
        .traits = flies | tameable,
        .homes = {{overworld, 40, {"Jungle", "JungleM", "BambooJungle", "BambooJungleM"}}},
        .food = {seeds, "kyr_farming:melon_seeds"},
        .drops = {some("kyr_mobitems:feather", 2, 1)},
        .more = be_pet,
    },
    {
        .id = "polar_bear",
        .title = "Polar Bear",
        .background = "#f0f0f0",
        .overlay = "#909088",
        .hp = 30,
        .damage = 6,
        .width = 1.3,
        .height = 1.4,
        .walk = 1.2,
        .run = 2.4,
        .homes = {{overworld, 50, {"IcePlains", "IcePlainsSpikes"}}},
        .food = {cod, salmon},
        .drops = {some(cod, 2), some(salmon, 2)},
        .more = be_bear,
    },
    {
        .id = "strider",
        .title = "Strider",
        .background = "#983838",
        .overlay = "#483840",
        .hp = 20,
        .width = 0.9,
        .height = 1.7,
        .walk = 0.8,
        .run = 3,
        .traits = fireproof,
        .homes = {{.dimension = nether, .chance = 100, .surface = "lava"}},
        .food = {"kyr_crimson:warped_fungus"},
        .drops = {some("kyr_mobitems:string", 5, 2)},
        .more = be_strider,
    },
    {
        .id = "cod",
        .title = "Cod",
        .background = "#c0a880",
        .overlay = "#e0c8a0",
        .hp = 3,
        .width = 0.5,
        .height = 0.3,
        .run = 2,
        .traits = swims,
        .homes = {{.dimension = overworld, .chance = 600, .surface = "water"}},
        .drops = {{.name = cod}, {.name = bone_meal, .chance = 20}},
        .more = be_fish,
    },
    {
        .id = "salmon",
        .title = "Salmon",
        .background = "#a01010",
        .overlay = "#108070",
        .hp = 3,
        .width = 0.7,
        .height = 0.4,
        .run = 2,
        .traits = swims,
        .homes = {{.dimension = overworld, .chance = 400, .surface = "water"}},
        .drops = {{.name = salmon}, {.name = bone_meal, .chance = 20}},
        .more = be_fish,
    },
    {
        .id = "glow_squid",
        .title = "Glow Squid",
        .background = "#085868",
        .overlay = "#80f0c0",
        .hp = 10,
        .width = 0.8,
        .height = 0.9,
        .run = 2,
        .traits = swims,
        .homes = {{.dimension = overworld, .chance = 200, .surface = "water"}},
        .drops = {some("kyr_mobitems:glow_ink_sac", 3, 1), rarely("kyr_mobitems:heart_of_the_sea", 40)},
        .more = be_glow_squid,
    },
};

// It is the same animal to those who know it.
void take_over(Mob& now, const Mob& before) {
  // The new animal may have a lower maximum, and health must not exceed it.
  now.health = std::min(before.health, now.hp_max);
  now.nametag = before.nametag;
  now.tamed = before.tamed;
  now.owner = before.owner;
  now.persistent = before.persistent;
  // Last, because the tag is drawn from the values copied above.
  now.update_tag();
}

// Finds how many uses the shears are made for in their own digging groups; 0 if they list no
// "shearsy" group.
int uses_of(const ItemStack& shears) {
  if (const auto* groups = shears.def().fields[_kyr_diggroups])
    for (const ToolDigGroup& group : *groups)
      if (group.group == "shearsy") return group.uses;
  return 0;
}

}  // namespace

void load_animals() {
  for (const Kind& kind : animals) register_kind(kind, "animal");
  tell_gear();
}

// Puts shearing before whatever the right click did so far, so it should be called after the other
// handlers are set. If `shear` refuses, as for lambs or a sheep without wool, the click goes on to
// the earlier handler.
void be_shorn(MobDef& def) {
  def.on_rightclick = [otherwise = def.on_rightclick](Mob& mob, Object clicker) {
    ItemStack held = clicker.wielded();
    if (!clicker.is_player() || !group(held.name, "shears") || !shear(mob, held)) return otherwise(mob, clicker);
    // `shear` wears down the copy in `held`. Without this line the wear is dropped, which is how
    // creative players keep their shears whole.
    if (!is_creative(clicker.name())) clicker.set_wielded(held);
  };
}

// True if something was cut, and then the shears are worn too. Young mobs, those shorn already and
// kinds without a branch here give false before any sound or wear. The caller has to put `shears`
// back into the hand.
bool shear(Mob& mob, ItemStack& shears) {
  if (mob.child || mob.gotten) return false;
  // Read before the mooshroom is replaced, since the sound at the end still needs the place.
  const Vec pos = mob.object.pos();
  Mob* shorn = &mob;
  if (mob.name == "mobs_yrm:sheep") {
    // One to three pieces in the colour that `grow_wool` put into the second drop.
    if (mob.drops.size() > 1) add_item(pos, ItemStack(mob.drops[1].name, random_int(1, 3)));
    if (!mob.field("color")) mob.set_field("color", "unicolor_white");
    // The fur layer becomes blank and the body layer stays. `base_texture` has to change as well,
    // not just what is shown now.
    mob.base_texture = {"blank.png", "mobs_yrm_sheep.png"};
    mob.set_textures(mob.base_texture);
    // Without the wool entry a shorn sheep gives mutton alone when it dies. `grow_wool` brings
    // both drops back.
    mob.drops = {{.name = "kyr_mobitems:mutton", .chance = 1, .min = 1, .max = 2}};
  } else if (mob.name == "mobs_yrm:snowman") {
    mob.set_textures(mob.gotten_texture);
  } else if (mob.name == "mobs_yrm:mooshroom") {  // what is left is a cow
    const bool is_brown = mob.base_texture.size() && mob.base_texture[0].str() == "mobs_yrm_mooshroom_brown.png";
    add_item(pos + Vec{0, 1.4, 0}, is_brown ? "kyr_mushrooms:mushroom_brown 5" : "kyr_mushrooms:mushroom_red 5");
    // May be null if no cow could be made; then nothing is taken over, but mushrooms, sound and
    // wear stay.
    shorn = kyr_mobs::mob_of(kyr_util::replace_mob(mob.object, "mobs_yrm:cow"));
    if (shorn) take_over(*shorn, mob);
  } else {
    return false;
  }
  // A cow that was a mooshroom is a new mob and isn't marked as shorn; sheep and snowmen are.
  if (shorn == &mob) shorn->gotten = true;
  play_sound({"kyr_tools_shears_cut"}, {.pos = pos}, true);
  // Wear first, then the description, so that the text is made from the shears' new state.
  shears.wear_by_uses(uses_of(shears));
  tt::reload_itemstack_description(shears);
  return true;
}

}  // namespace tarnwick::mobs_yrm
