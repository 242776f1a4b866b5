/*
 * Turns compass needles by swapping items: each kind of compass has 32 items, one for each
 * direction. On every step, and on a glance, update walks a player's main list, works out the
 * frame for each compass and renames those that show another. Where a compass has nothing to point
 * to, it shows the wandering frame, one random needle shared by the whole game. Using a compass on
 * a lodestone stores the target in the stack, and a death is stored in the player, both as text
 * that read_pos reads back.
 */
#include "doc/doc.h"
#include "engine/client/seen.h"
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_compass/kyr_compass.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_compass {
namespace {

constexpr int frames = 32;
constexpr double spin_seconds = 0.5, look_again_seconds = 180;
constexpr Name lodestone = "kyr_compass:lodestone";
constexpr const char* death_key = "kyr_compass:recovery_pos";

// The needle of the compasses that have lost their way, between 0 and frames - 1, and the seconds
// since it last moved.
struct State {
  int wandering = random_int(0, frames - 1);
  double spin = 0;
};
PerGame<State> state;

Name compass_of(int frame, const char* kind = "") { return cat("kyr_compass:", frame, kind); }
bool is_kind(Name item, const char* kind) { return contains(item.text(), kind); }

// The bearing is taken on x and z alone, then turned by the viewer's yaw and by half a circle.
// From {0, 18, -10} to the origin at yaw 0 that is 0 + 180 = 180 degrees, and 180 / 11.25 gives
// frame 16; from {-10, 18, 0} it is 90 + 180 = 270, frame 24.
int get_compass_angle(Vec from, Vec to, double yaw) {
  const double bearing = std::atan2(to.x - from.x, to.z - from.z) * 180 / std::numbers::pi;
  double relative = std::fmod(bearing + yaw * 180 / std::numbers::pi + 180, 360);
  // fmod keeps the sign of its argument, and a negative frame has no item.
  if (relative < 0) relative += 360;
  // Adding 0.5 rounds to the nearest frame, which can reach 32: 355 degrees gives 31.6 + 0.5,
  // floored to 32, and the remainder makes it 0.
  return static_cast<int>(std::floor(relative / (360.0 / frames) + 0.5)) % frames;
}

// A lodestone far away is looked up now and then, and taken for granted in between.
bool lodestone_stands(Pos pos, ItemStack& compass) {
  if (const auto node = find_node(pos)) return node->name == lodestone;
  const double now = static_cast<double>(wall_time());
  const std::string& last = compass.meta().text("last_forceload");
  if (last.empty()) compass.meta().set("last_forceload", now);
  else if (now - read_number(last).value_or(0) > look_again_seconds) {
    compass.meta().set("last_forceload", now);
    return load_node(pos).name == lodestone;
  }
  return true;
}

int get_compass_frame(Vec pos, double yaw, ItemStack& stack) {
  if (!is_kind(stack.name, "_lodestone")) {
    if (!kyr_worlds::compass_works(pos)) return state->wandering;
    return get_compass_angle(pos, settings().pos("static_spawnpoint").value_or(Vec{0, 0, 0}), yaw);
  }
  const auto target = read_pos(stack.meta().text("pointsto"));
  if (!target) {
    log_warning("kyr_compass: invalid lodestone position!");
    return state->wandering;
  }
  // The dimension is compared first, so a lodestone in another one isn't looked up or loaded.
  const bool there =
      kyr_worlds::y_to_layer(target->y).dimension == kyr_worlds::y_to_layer(pos.y).dimension &&
      lodestone_stands(node_at(*target), stack);
  return there ? get_compass_angle(pos, *target, yaw) : state->wandering;
}

int get_recovery_frame(Player player) {
  const auto death = read_pos(player.meta().text(death_key));
  if (!death || kyr_worlds::y_to_layer(death->y).dimension != kyr_worlds::y_to_layer(player.pos().y).dimension)
    return state->wandering;
  return get_compass_angle(player.pos(), *death, player.look_yaw());
}

void update(Player player) {
  Inventory& inventory = player.inventory();
  for (int slot = 1; slot <= inventory.size("main"); ++slot) {
    // The group holds the frame plus one, since 0 means that an item isn't in the group. Frame 5
    // has group 6 and gives 5 here; an item that is no compass gives -1.
    const int shown = group(inventory.at("main", slot).name, "compass") - 1;
    if (shown < 0) continue;
    ItemStack compass = inventory.get("main", slot);
    const bool recovers = is_kind(compass.name, "_recovery"), linked = is_kind(compass.name, "_lodestone");
    const int frame =
        recovers ? get_recovery_frame(player) : get_compass_frame(player.pos(), player.look_yaw(), compass);
    if (frame == shown) continue;
    // The ending is carried over, so that a turn of the needle doesn't change the kind.
    compass.rename(compass_of(frame, recovers ? "_recovery" : linked ? "_lodestone" : ""));
    if (linked) kyr_achievements::unlock(player.name(), "kyr:countryLode");
    inventory.set("main", slot, compass);
  }
}

void step(double seconds) {
  state->spin += seconds;
  if (state->spin >= spin_seconds) {
    // One frame either way at most, so the needle drifts instead of leaping. Adding frames first
    // keeps the sum from going negative: 0 - 1 + 32 gives 31.
    state->wandering = (state->wandering + random_int(-1, 1) + frames) % frames;
    state->spin = 0;
  }
  for (Player player : players()) update(player);
}

struct Kind {
  const char *ending, *description, *tooltip, *image, *tint, *longdesc, *usage;
  bool creative;
};
constexpr Kind kinds[] = {
    {"", "Compass", "Points to the world origin", "kyr_compass_compass_", "",
        "Compasses are tools which point to the world origin (X=0, Z=0) or the spawn point in the Overworld.",
        "A Compass always points to X=0, Z=0 when the player is in the overworld, unless the server fixes a spawn "
        "point. "
        "In other dimensions, it spins randomly.",
        true},
    {"_lodestone", "Lodestone Compass", "Points to a lodestone", "kyr_compass_compass_", "^[colorize:purple:50",
        "Lodestone compasses resemble regular compasses, but they point to a specific lodestone.",
        "A Lodestone compass can be made from an ordinary compass by using it on a lodestone. After becoming a "
        "lodestone compass, it always points to its linked lodestone, provided that they are in the same dimension. If "
        "not in the same dimension, the lodestone compass spins randomly, similarly to a regular compass when outside "
        "the overworld. A lodestone compass can be relinked with another lodestone.",
        false},
    {"_recovery", "Recovery Compass", "Points to your last death location", "kyr_compass_recovery_compass_", "",
        "Recovery Compasses are compasses that point to your last death location",
        "Recovery Compasses always point to the location of your last death, in case you haven't died yet, it will "
        "just randomly spin around",
        true},
};

// Of the 32 items of a kind, the one for frame 18 speaks for the rest in the help, and stands in
// the creative inventory if the kind is allowed there.
void register_compass(const Kind& kind, int frame) {
  const Name name = compass_of(frame, kind.ending), speaker = cat(stereotype, kind.ending);
  // Picture numbers have two digits: frame 5 asks for 05.png.
  const Text image = cat(kind.image, frame < 10 ? "0" : "", frame, ".png", kind.tint);
  ItemDef def{
      .description = S(kind.description),
      .groups = {{"compass", frame + 1}, {"tool", 1}, {"disable_repair", 1}},
      .inventory_image = image,
      .wield_image = image,
      .fields = {_tt_help(S(kind.tooltip))},
  };
  if (name != speaker || !kind.creative) def.groups.add({"not_in_creative_inventory", 1});
  if (name == speaker) {
    def.fields.add(_doc_items_longdesc(S(kind.longdesc)));
    def.fields.add(_doc_items_usagehelp(S(kind.usage)));
  } else {
    def.fields.add(_doc_items_create_entry(false));
    doc::add_entry_alias("craftitems", speaker, "craftitems", name);
  }
  register_craftitem(name, def);
}

// The lodestone shares the prefix of the compasses and has to be told apart.
bool is_compass(const ItemStack& stack) { return stack.name.starts_with("kyr_compass:") && stack.name != lodestone; }

void link(Pos pos, Object clicker, ItemStack& stack) {
  if (!is_compass(stack)) return;
  stack.meta().set("pointsto", cat(pos));
  // This frame lasts until the next update, which reckons from where the holder stands rather than
  // from the lodestone.
  stack.rename(compass_of(get_compass_frame(pos, clicker.yaw(), stack), "_lodestone"));
}

void load() {
  for (const Kind& kind : kinds)
    for (int frame = 0; frame < frames; ++frame) register_compass(kind, frame);
  register_alias("kyr_compass:compass", stereotype);
  register_node(lodestone,
      ItemDef{
          .description = S("Lodestone"),
          .groups = {{"pickaxey", 1}, {"material_stone", 1}},
          .sounds = kyr_sounds::node_sound_stone_defaults(),
          .tiles = {"lodestone_top.png", "lodestone_bottom.png", "lodestone_side1.png", "lodestone_side2.png",
              "lodestone_side3.png", "lodestone_side4.png"},
          .on_rightclick = [](Pos pos, const Node&, Object clicker, ItemStack& stack) { link(pos, clicker, stack); },
          .fields = {_kyr_hardness(3.5), _kyr_blast_resistance(3.5), clicked_with(is_compass)},
      });
  constexpr Name i = "kyr_core:iron_ingot", d = "kyr_core:diamondblock", b = "kyr_core:stonebrickcarved",
                 n = "kyr_nether:netherite_ingot";
  register_shaped(stereotype, {{"", i, ""}, {i, "corvels:redstone", i}, {"", i, ""}});
  // The recipe names an exact item, and the compass at hand may show any frame, so each frame gets
  // its own recipe. The result's frame is whatever wandered when this was loaded; update turns it
  // once a player carries it.
  for (int frame = 0; frame < frames; ++frame)
    register_shaped(compass_of(state->wandering, "_recovery"), {{"", n, ""}, {d, compass_of(frame), d}, {d, d, d}});
  register_shaped(lodestone, {{b, b, b}, {b, n, b}, {b, b, b}});
  on_step.add(step);
  on_glance.add(update);
  on_die.add([](Player player) { player.meta().set(death_key, cat(player.pos())); });
}

const Module module{"kyr_compass", {.needs = {"kyr_worlds", "kyr_sounds", "kyr_achievements", "doc"}}, load};

}  // namespace

Name get_compass_itemname(Vec pos, double yaw, ItemStack& stack) {
  if (stack.empty()) {
    log_warning("kyr_compass: a compass without an item was asked for");
    return stereotype;
  }
  if (is_kind(stack.name, "_recovery")) return stack.name;  // it shows the way to its owner only
  const int frame = get_compass_frame(pos, yaw, stack);
  return compass_of(frame, stack.meta().text("pointsto").empty() ? "" : "_lodestone");
}

// Drops the frame and keeps the kind: kyr_compass:5_lodestone becomes kyr_compass:18_lodestone.
Name lying(Name compass) {
  for (const char* ending : {"_recovery", "_lodestone"})
    if (is_kind(compass, ending)) return cat(stereotype, ending);
  return stereotype;
}

int get_compass_image(Vec pos, double yaw) {
  log_warning("kyr_compass: deprecated function get_compass_image() called, use get_compass_itemname().");
  // With no stack handed in, it can only answer for a plain compass.
  ItemStack plain(stereotype);
  return get_compass_frame(pos, yaw, plain);
}

}  // namespace tarnwick::kyr_compass
