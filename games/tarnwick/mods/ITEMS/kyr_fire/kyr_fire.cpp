// kyr_fire.cpp: the two kinds of fire, and the rules by which they spread, burn blocks away and go out.
#include "kyr_fire/parts.h"
#include "kyr_burning/kyr_burning.h"
#include "kyr_particles/kyr_particles.h"
#include "kyr_portals/kyr_portals.h"
#include "kyr_util/kyr_util.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_fire {
namespace {

constexpr int never_burns_away = -1;  // a rating of `flammable`: fires live beside it, but it stays
constexpr double flames_reach = 8, seconds_between_sounds = 3;

struct State {
  // All fires look for fuel in this order, until one has spread.
  std::vector<Pos> sides{{-1, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, -1}, {0, 0, 1}};
  std::map<std::string, SoundHandle> flames;  // what each player hears
  double since_sounds = 0;
};
PerGame<State> state;

// The life of a fire

// Its place may hold a portal by now; and magma counts as fire, but doesn't smoke.
void start_smoke(Pos pos) {
  if (def_at(pos).draw != Draw::firelike) return;
  // The load action calls this for fires that may smoke already, so the old spawners go first;
  // otherwise the smoke would double.
  kyr_particles::delete_node_particlespawners(pos);
  kyr_particles::spawn_smoke(pos, "fire",
      {
          .pos = {{-0.45, -0.45, -0.45}, {0.45, 0.45, 0.45}},
          .velocity = {{-0.1, 0.3, -0.1}, {0.1, 1.6, 0.1}},
          .life = 4,
          .size = {4, 4.5},
          .amount = 0.009,
      });
}

void begin_eternal_fire(Pos pos) {
  // Lighting a portal can replace the fire that was just placed. Smoke comes second because
  // start_smoke looks at the node again and then finds no fire there.
  kyr_portals::light_nether_portal(pos);
  start_smoke(pos);
}

// Bedrock counts in the End only.
bool keeps_burning(Pos ground) {
  const Name name = node_name(ground);
  return name == "kyr_nether:netherrack" || name == "kyr_nether:magma" ||
         (name == "kyr_core:bedrock" && kyr_worlds::pos_to_dimension(ground) == kyr_worlds::end);
}

void begin_fire(Pos pos) {
  // A swap doesn't run `on_construct`, so the eternal fire must be begun by hand on the next line.
  // Plain and eternal fire share that step.
  if (keeps_burning(pos.below())) swap_node(pos, {eternal_fire});
  begin_eternal_fire(pos);
}

void hiss(Pos pos, double gain) { play_sound({"fire_extinguish_flame", gain}, {.pos = pos, .distance = 16}, true); }

// The flag changes the help texts only; whether fire really destroys is decided by the rules that
// load() adds.
void register_fires(bool destroys) {
  ItemDef def{
      .description = S("Fire"),
      .groups = {{"fire", 1}, {"dig_immediate", 3}, {"not_in_creative_inventory", 1}, {"dig_by_piston", 1},
          {"destroys_items", 1}, {"set_on_fire", 8}},
      .inventory_image = "kyr_fire_flame.png",
      .draw = Draw::firelike,
      .tiles = {Tile("kyr_fire_flame_animated.png", 16, 16, 1)},
      .light_passes = true,
      .sunlight_passes = true,
      .light_source = 14,
      .walkable = false,
      .buildable_to = true,
      .floodable = true,
      .damage_per_second = 1,
      .drop = nothing,
      .on_construct = begin_fire,
      .on_destruct = [](Pos pos) { kyr_particles::delete_node_particlespawners(pos); },
      .on_flood =
          [](Pos pos, const Node&, const Node& liquid) {
            if (group(liquid, "water")) hiss(pos, 0.25);
          },
      .fields = {_kyr_blast_resistance(0),
          _doc_items_longdesc(cat(
              destroys ? S("Fire does damage and destroys, but it doesn't live long. It spreads to flammable blocks "
                           "nearby and burns them away. Once nothing is left to burn, it dies.")
                       : S("Fire does no damage to blocks and destroys none in this world. It disappears when there is "
                           "no flammable block around."),
              " ", S("Water beside it and rain put it out. You can safely punch it out, but it hurts to stand in it."),
              " ", S("A fire that is started above netherrack or a magma block turns into eternal fire at once.")))},
  };
  register_node(fire, def);

  // The same definition is used again, so whatever isn't set anew here, such as light, damage and
  // groups, holds for both fires. Eternal fire doesn't look at the ground below it.
  def.description = S("Eternal Fire");
  def.on_construct = begin_eternal_fire;
  def.fields.set(_doc_items_longdesc(cat(
      S("Eternal fire does damage to whoever stands in it. Punches and water beside "
        "it put it out, but it never goes out by itself, and it burns on in rain."),
      destroys ? " " : "", destroys ? S("When flammable blocks are near, it creates fire around itself.") : Text())));
  register_node(eternal_fire, def);

  register_alias("kyr_fire:basic_flame", fire);
  register_alias("fire:basic_flame", fire);
  register_alias("fire:permanent_flame", eternal_fire);
}

// Spreading and burning

std::optional<Pos> fuel_beside(Pos pos) {
  // Any rating except 0 counts as fuel, also never_burns_away. Callers that mean to burn the block
  // must look at the rating themselves.
  for (const Pos side : state->sides)
    if (group(get_node(pos + side), "flammable")) return pos + side;
  return {};
}

// One of the places in the box where a fire would find something to burn.
std::optional<Pos> find_room_for_fire(Pos low, Pos high) {
  std::vector<Pos> air = find_nodes(low, high, {"air"});
  // Without the shuffle, the first place in search order would win each time and fires would creep
  // in one direction.
  shuffle(air);
  for (const Pos pos : air)
    if (fuel_beside(pos)) return pos;
  return {};
}

// A flame remembers in its byte how many others lie between it and the one that was lit. The last ones kindle nothing
// and go out, so that one spark takes a few trees, not the whole forest.
constexpr int last_flame = 16;
// Eternal fire counts as 0 whatever its byte holds, so each flame that it kindles starts a full
// chain of its own.
int flames_before(const Node& flame) { return flame.name == fire ? int{flame.byte} : 0; }

void spawn_fire(Pos pos, int before = 0) {
  set_node(pos, {fire, before});
  // What rested on the replaced node may have nothing to stand on now.
  check_falling(pos.above());
}

void spread(Pos pos, const Node& flame) {
  const int before = flames_before(flame);
  if (before >= last_flame) return;
  // The box is three wide but goes from one below to four above, so fire climbs: a flame at y = 10
  // looks from 9 to 14.
  const auto room = find_room_for_fire(pos - Pos{1, 1, 1}, pos + Pos{1, 4, 1});
  if (!room) return;
  // Flame 15 can still kindle number 16, which then stops at the check above.
  spawn_fire(*room, before + 1);
  shuffle(state->sides);
}

void ignite_by_lava(Pos lava) {
  // The nine places right above the lava come first; only if none will do are the 25 places two
  // above it tried. A flame from lava starts at 0.
  auto room = find_room_for_fire(lava + Pos{-1, 1, -1}, lava + Pos{1, 1, 1});
  if (!room) room = find_room_for_fire(lava + Pos{-2, 2, -2}, lava + Pos{2, 2, 2});
  if (room) spawn_fire(*room);
}

void burn_out(Pos pos, const Node& flame) {
  const auto fuel = fuel_beside(pos);
  // Fuel rated never_burns_away doesn't keep a plain fire alive, and the last flame goes out even
  // beside good fuel.
  const bool lives_on = fuel && group(get_node(*fuel), "flammable") > 0 && flames_before(flame) < last_flame;
  if (!lives_on) remove_node(pos);
}

void burn_away(Pos pos, const Node& flame) {
  const int before = flames_before(flame);
  const auto fuel = before < last_flame ? fuel_beside(pos) : std::nullopt;
  if (!fuel) return;
  const ItemDef& def = def_at(*fuel);
  // The block's own reaction comes before the check of the rating, so a block that never burns
  // away can still react.
  if (const auto* reaction = def.fields[_on_burn]) return (*reaction)(*fuel);
  if (def.groups["flammable"] == never_burns_away) return;
  // The order matters: spill works on the block while it stands, then the block goes, then a flame
  // takes its place, one further from the spark. What leaned on it is checked last.
  spill(*fuel);
  lose_node(*fuel);
  spawn_fire(*fuel, before + 1);
  check_falling_around(*fuel);
}

// Nobody lights a place that they touch, such as when they lean at the tree that they aim at.
bool stands_in(Player player, Pos flame) {
  if (!player) return false;
  const Box body = kyr_burning::get_collisionbox(player, true);
  const Pos low = node_at(player.pos() + Vec{body.x0, body.y0, body.z0});
  const Pos high = node_at(player.pos() + Vec{body.x1, body.y1, body.z1});
  // Adding the flame to the body's range of nodes must not widen it. With low (0,5,0) and high
  // (0,7,0), a flame at (0,6,0) changes neither corner, so it is inside; one at (1,6,0) moves the
  // high corner to (1,7,0), so it isn't.
  return low_corner(low, flame) == low && high_corner(high, flame) == high;
}

void put_out(Pos pos) {
  remove_node(pos);
  hiss(pos, 0.15);
}

// Fires in sleeping blocks don't catch up on anything.
void add_rule(Text label, List<Name> nodes, List<Name> neighbours, double interval, double chance,
    Handler<void(Pos, const Node&)> action) {
  register_periodic({
      .label = label,
      .nodes = nodes,
      .neighbours = neighbours,
      .interval = interval,
      .chance = chance,
      .catch_up = false,
      .action = action,
  });
}

// Sound

void play_flames(Player player) {
  const Vec reach{flames_reach, flames_reach, flames_reach}, ears = player.pos();
  const std::vector<Pos> flames = find_nodes(node_at(ears - reach), node_at(ears + reach), {fire, eternal_fire});
  // A player seen for the first time gets an empty handle here, which the next line passes over.
  SoundHandle& sound = state->flames[player.name()];
  // The old loop fades while the new one starts, so its place and loudness can change without a
  // sudden cut.
  if (sound) fade_sound(sound, 0.4, 0);
  sound = 0;
  if (flames.empty()) return;
  Pos low = flames[0], high = low;
  for (const Pos flame : flames) {
    low = low_corner(low, flame);
    high = high_corner(high, flame);
  }
  // One flame gives 0.06 * 1.125 = 0.0675. Sixteen give 0.06 * 3 = 0.18, and more than that add
  // nothing.
  const double gain = std::min(0.06 * (1 + 0.125 * static_cast<double>(flames.size())), 0.18);
  // One sound stands for all flames, in the middle of the box around them, and only this player
  // hears it.
  sound = play_sound(
      {"fire_fire", gain}, {.pos = (Vec(low) + Vec(high)) / 2, .to = player.name(), .distance = 32, .loop = true});
}

void let_flames_sound() {
  on_step.add([](double seconds) {
    if ((state->since_sounds += seconds) < seconds_between_sounds) return;
    state->since_sounds = 0;
    // The call goes through the replaceable function, so whoever replaces it also takes over these
    // regular updates.
    for (const Player player : players()) update_player_sound(player);
  });
  on_leave.add([](Player player) {
    // Taking the entry out of the map stops the loop and also keeps the map from holding players
    // who left.
    if (const auto sound = state->flames.extract(player.name())) stop_sound(sound.mapped());
  });
}

void load() {
  load_igniters();
  const bool destroys = settings().flag("enable_fire", true);
  register_fires(destroys);
  shuffle(state->sides);

  // This rule holds with destruction on or off. Its chance of 1 means that a fire beside water
  // goes out within one interval.
  add_rule("Extinguish fire", {fire, eternal_fire}, {"group:puts_out_fire"}, 3, 1, put_out);
  if (destroys) {
    // One chance in 12 every 7 seconds makes about one try in 84 seconds for each flame. Burning
    // out, at one in 3, comes about every 21 seconds.
    add_rule("Ignite flame", {fire, eternal_fire}, {}, 7, 12, spread);
    add_rule("Ignite fire by lava", {"kyr_core:lava_source", "kyr_nether:nether_lava_source"}, {"group:flammable"}, 15,
        9, ignite_by_lava);
    add_rule("Remove fires", {fire}, {}, 7, 3, burn_out);
    add_rule("Remove flammable nodes", {fire, eternal_fire}, {"group:flammable"}, 5, 18, burn_away);
  } else {
    // Eternal fire isn't listed, so it stays even where fire is switched off.
    add_rule("Remove disabled fire", {fire}, {}, 10, 10, [](Pos pos) { remove_node(pos); });
  }
  // Smoke isn't stored with the map, so it is begun anew each time that a block loads.
  register_load_action({
      .name = "kyr_fire:smoke",
      .label = "Smoke particles from fire",
      .nodes = {"group:fire"},
      .every_time = true,
      .action = start_smoke,
  });
  if (settings().flag("flame_sound", true)) let_flames_sound();
}

const Module module{"kyr_fire", {.needs = {"kyr_core"}}, load};

}  // namespace

constinit Replaceable<void(Player)> update_player_sound{play_flames};

bool set_fire(const Pointed& pointed, Object player, bool allow_on_fire) {
  const Pos pos = pointed.above;
  // The flame's own place is what must be free to change, not the block that was clicked.
  if (kyr_util::check_position_protection(pos, player)) return false;
  if (!allow_on_fire && group(get_node(pointed.under), "fire")) return false;
  if (node_name(pos) != "air" || group(get_node(pos.below()), "water")) return false;
  if (stands_in(Player(player), pos)) {
    tell(player.name(), S("You would stand in the fire.").str());
    return false;
  }
  return add_node(pos, {fire});
}

bool light_eternal_fire(Object user, const Pointed& pointed) {
  // The flame goes on top whichever face was clicked, but the last line accepts only a click on
  // the top face. False lets ignite() go on to set_fire, so a side face still gets a plain fire.
  const Pos flame = pointed.under.above();
  if (stands_in(Player(user), flame) || kyr_util::check_position_protection(flame, user)) return false;
  return pointed.above == flame && node_name(flame) == "air" && set_node(flame, {eternal_fire});
}

void put_out_eternal_fire(Pos removed) {
  const Pos flame = removed.above();
  // Plain fire is left to its own rules; other nodes drawn like fire go with their ground.
  if (def_at(flame).draw == Draw::firelike && node_name(flame) != fire) remove_node(flame);
}

}  // namespace tarnwick::kyr_fire
