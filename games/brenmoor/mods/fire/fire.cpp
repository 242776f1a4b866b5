// fire.cpp: flames, what lights them, and how they spread to what can burn and consume it.
#include "fire/fire.h"
#include "default/default.h"

namespace brenmoor::fire {
namespace {

constexpr int flint_uses = 66;
// Counted to each side, so the search covers a cube of 17 nodes a side around the player.
constexpr Pos flames_reach{8, 8, 8};
constexpr double seconds_between_sounds = 3;

struct State {
  bool sounds = settings().flag("flame_sound", true);
  // Holds at most one looping sound for each name. An entry has to be stopped when it is taken
  // out, or the loop would go on with no handle to end it.
  std::map<std::string, SoundHandle> flames;  // what each player hears
  double since_sounds = 0;
};
PerGame<State> state;

// The first setting that is present decides, so "enable_fire" beats "disable_fire". With neither,
// fire spreads in single player but not on a server.
bool fire_spreads() {
  if (const auto enabled = settings().flag("enable_fire")) return *enabled;
  if (const auto disabled = settings().flag("disable_fire")) return !*disabled;
  return single_player();
}

std::optional<Pos> fuel_near(Pos pos) { return find_node_near(pos, 1, {"group:flammable"}); }

// Both flames come from one definition. The permanent one is registered first; what is changed
// after that, above all the timer, applies to the basic flame alone.
void register_flames() {
  ItemDef def{
      .description = S("Permanent Fire"),
      .groups = {{"igniter", 2}, {"dig_immediate", 3}, {"fire", 1}},
      .inventory_image = "fire_basic_flame.png",
      .draw = Draw::firelike,
      .tiles = {Tile("fire_basic_flame_animated.png", 16, 16, 1)},
      .light_passes = true,
      .sunlight_passes = true,
      .light_source = 13,
      .walkable = false,
      .buildable_to = true,
      .floodable = true,
      .damage_per_second = 4,
      .drop = nothing,
      .on_flood =
          [](Pos pos, const Node&, const Node& liquid) {
            // Lava and other igniting liquids replace the flame without the hiss.
            if (group(liquid, "igniter") <= 0)
              play_sound({"fire_extinguish_flame", 0.15}, {.pos = pos, .distance = 16}, true);
          },
  };
  register_node(permanent_flame, def);

  def.description = S("Fire");
  def.groups.set("not_in_creative_inventory", 1);
  def.on_construct = [](Pos pos) { start_timer(pos, random_int(30, 60)); };
  // True keeps the timer running for another round. Where fire doesn't spread, the flame goes out
  // even beside fuel.
  def.on_timer = [](Pos pos) {
    if (fire_spreads() && fuel_near(pos)) return true;  // else nothing would ever consume the fuel
    remove_node(pos);
    return false;
  };
  register_node(basic_flame, def);
}

// Flint and steel

// Nobody lights the place where they stand, such as when they lean at the tree that they aim at.
bool stands_in(Player player, Pos flame) {
  // Checks the nodes at the feet and at the eyes. Nodes are centred on whole numbers, so feet on
  // the floor are at a border such as -0.5; adding 0.2 gives -0.3, which clearly belongs to node
  // 0. No player, no refusal.
  const bool stands = player && (flame == node_at(player.pos() + Vec{0, 0.2, 0}) || flame == node_at(player.eye_pos()));
  if (stands) tell(player.name(), S("You would stand in the fire.").str());
  return stands;
}

// False when the place is protected, unknown or one's own: then the tool doesn't wear.
bool ignite(const Pointed& pointed, Object user) {
  const Node node = get_node(pointed.under);
  const ItemDef* def = find_item(node.name);
  if (!def) return false;
  // Tells whether the place is protected and records the violation in the same go, so call it only
  // for places that would really be changed.
  const auto refused = [&](Pos pos) {
    if (!is_protected(pos, user.name())) return false;
    record_violation(pos, user.name());
    return true;
  };
  if (refused(pointed.under)) return false;
  // The node's own answer replaces the usual flame, and it has to check the place of its flame
  // itself.
  if (const auto* own = def->fields[on_ignite]) {
    (*own)(pointed.under, user);
  } else if (def->groups["flammable"] >= 1 && node_name(pointed.above) == "air") {
    if (refused(pointed.above) || stands_in(Player(user), pointed.above)) return false;
    set_node(pointed.above, {basic_flame});
  }
  // Also reached when nothing was lit, as with stone or a covered side: the strike still counts as
  // a use.
  return true;
}

Answer strike(ItemStack& stack, Object user, const Pointed& pointed) {
  const Vec pos = pointed.kind == Pointed::node ? Vec(pointed.above) : user.pos();
  play_sound({"fire_flint_and_steel", 0.2}, {.pos = pos, .distance = 8}, true);
  // A strike into the air skips this test and wears the tool all the same.
  if (pointed.kind == Pointed::node && !ignite(pointed, user)) return {};
  if (is_creative(user.name())) return {};
  // Read before the wear is added, since the last use empties the stack.
  const Name breaks = stack.def().sounds.breaks.name;
  stack.wear_by_uses(flint_uses);
  if (stack.empty() && !breaks.empty()) play_sound({breaks, 0.5}, {.pos = pos}, true);
  return stack;
}

void load_flint() {
  register_tool("fire:flint_and_steel",
      ItemDef{
          .description = S("Flint and Steel"),
          .inventory_image = "fire_flint_steel.png",
          .sounds = {.breaks = {"default_tool_breaks"}},
          .on_use = strike,
      });
  register_shaped("fire:flint_and_steel", {{"default:flint", "default:steel_ingot"}});
}

// A lit coal block carries a flame for as long as it lies there.
void load_coal_block() {
  ItemDef& coal = edit_item("default:coalblock");
  // Without this, the flame would burn on over an empty place, as it has no timer of its own.
  coal.after_destruct = [](Pos pos) {
    if (node_name(pos.above()) == permanent_flame) remove_node(pos.above());
  };
  // The flame goes on top of the block, whichever side was struck, so the place above is tested
  // and not the one that was pointed at.
  coal.fields.set(on_ignite([](Pos pos, Object igniter) {
    if (node_name(pos.above()) == "air" && !stands_in(Player(igniter), pos.above()))
      set_node(pos.above(), {permanent_flame});
  }));
}

// Spreading

void spread(Pos fuel) {
  if (const auto air = find_node_near(fuel, 1, {"air"})) set_node(*air, {basic_flame});
}
void consume(Pos flame) {
  // The search starts from the flame, so which neighbour burns is up to find_node_near.
  const auto fuel = fuel_near(flame);
  if (!fuel) return;
  // A node with its own answer to burning is neither emptied nor removed here.
  if (const auto* own = def_at(*fuel).fields[on_burn]) return (*own)(*fuel);
  spill(*fuel);
  remove_node(*fuel);
  // Has to follow the removal, when what rested on the fuel has lost its hold.
  check_falling_around(*fuel);
}

// Any igniter, a permanent flame included, can light the air around fuel, but only basic flames
// consume it. On average fuel gets its turn every 7 * 12 = 84 seconds and a flame every 5 * 18 =
// 90.
void load_spreading() {
  register_periodic({
      .label = "Ignite flame",
      .nodes = {"group:flammable"},
      .neighbours = {"group:igniter"},
      .interval = 7,
      .chance = 12.0,
      .catch_up = false,
      .action = spread,
  });
  register_periodic({
      .label = "Remove flammable nodes",
      .nodes = {basic_flame},
      .neighbours = {"group:flammable"},
      .interval = 5,
      .chance = 18.0,
      .catch_up = false,
      .action = consume,
  });
}

// Sound

void play_flames(Player player) {
  if (!state->sounds) return;
  // The old loop ends before the search, so a player who has left the flames behind hears nothing
  // more.
  if (const auto playing = state->flames.extract(player.name())) stop_sound(playing.mapped());
  const Pos ears = node_at(player.pos());
  const std::vector<Pos> flames = find_nodes(ears - flames_reach, ears + flames_reach, {basic_flame, permanent_flame});
  if (flames.empty()) return;
  // The sound comes from the middle of the box that encloses all flames found, not from their
  // average place.
  Pos low = flames[0], high = low;
  for (const Pos flame : flames) {
    low = low_corner(low, flame);
    high = high_corner(high, flame);
  }
  // One flame gives 0.06 * 1.125 = 0.0675. The limit of 0.18 is reached at 16 flames.
  const double gain = std::min(0.06 * (1 + 0.125 * static_cast<double>(flames.size())), 0.18);
  const SoundHandle sound = play_sound(
      {"fire_fire", gain}, {.pos = (Vec(low) + Vec(high)) / 2, .to = player.name(), .distance = 32, .loop = true});
  if (sound) state->flames[player.name()] = sound;
}

void load_sounds() {
  on_step.add([](double seconds) {
    // Time adds up over the steps until 3 seconds have passed; then all players are updated in the
    // same step.
    if ((state->since_sounds += seconds) < seconds_between_sounds) return;
    state->since_sounds = 0;
    for (const Player player : players()) update_player_sound(player);
  });
  on_leave.add([](Player player) {
    if (const auto playing = state->flames.extract(player.name())) stop_sound(playing.mapped());
  });
}

void load() {
  register_flames();
  load_flint();
  load_coal_block();
  // The settings are read once here. If they are off, the handlers aren't registered at all.
  if (state->sounds) load_sounds();
  if (fire_spreads()) load_spreading();
}

const Module module{"fire", {.needs = {"default"}}, load};

}  // namespace

constinit Replaceable<void(Player)> update_player_sound{play_flames};

}  // namespace brenmoor::fire
