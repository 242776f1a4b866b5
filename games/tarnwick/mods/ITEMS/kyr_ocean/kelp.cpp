// kelp.cpp: a column of kelp stands on a floor block whose byte is its height in sixteenths of a node. What it passes
// through stays water; it grows, is cut where the water ends, and is dug all at once.
#include "corvels_mvps/corvels_mvps.h"
#include "doc/doc.h"
#include "engine/mapgen/mapgen.h"
#include "kyr_ocean/kyr_ocean.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_ocean {
namespace {

// The greatest height would need the byte 16 * 16 = 256, which doesn't fit. next_param2 stops at
// 255, and get_height still reads that as 16.
constexpr int full_byte = 16, most_height = 16, flowing_down = 8;
constexpr const char* age_key = "kyr_ocean:kelp_age";
constexpr Name kelp_item = "kyr_ocean:kelp";

// Replacing a kelp node runs surface_on_destruct, which may drop the kelp by itself. The flag
// tells it that the caller deals with the drop. It is true only during the set_node in
// leave_floor.
struct State {
  bool handed_out = false;  // the kelp of the node that is being taken away has dropped already
};
PerGame<State> state;

std::string planted(const Floor& floor) { return cat("kyr_ocean:kelp_", floor.surface); }
// The reverse of planted, found by comparing names. A null result means that the node is no kelp
// surface, and leave_floor then does nothing.
const Floor* floor_of(const Node& surface) {
  for (const Floor& floor : floors)
    if (surface.name == Name(planted(floor))) return &floor;
  return nullptr;
}

void store_fresh_age(Pos pos) { meta(pos).set(age_key, kelp::roll_init_age()); }

// Only the floor is left. Its kelp has dropped, or drops here.
void leave_floor(Pos pos, const Node& surface) {
  const Floor* floor = floor_of(surface);
  if (!floor) return;
  // The flag must be up before set_node and down right after it. Without it, kelp on sand with air
  // below would drop twice; left up, it would silence the next real fall.
  state->handed_out = true;
  set_node(pos, {floor->node, 0});
  state->handed_out = false;
}

// Turns flowing water at the tip into its source. A node without a liquid source, or with one that
// isn't registered, stays as it is.
void fill_with_source(Pos tip) {
  const Name source = def_at(tip).liquid_source;
  if (!source.empty() && find_item(source)) set_node(tip, {source});
}

// The age counts steps of growth and not time. It goes up only when next_grow succeeds, so a
// column whose tip is dry keeps its age and can go on once water returns. At MAX_AGE growth ends.
void grow(Pos pos) {
  const int age = kelp::init_age(pos);
  if (kelp::is_age_growable(age)) kelp::next_grow(age + 1, pos);
}

void cut_where_dry(Pos pos) {
  // Only the lowest dry piece matters, since everything above it goes as well. The sound is played
  // there and not at the floor.
  const kelp::Dry dry = kelp::find_unsubmerged(pos);
  if (!dry.pos) return;
  if (const Sound& sound = def_at(pos).sounds.dug; !sound.name.empty())
    play_sound({sound.name, 0.5}, {.pos = Vec(*dry.pos)}, true);
  kelp::detach_dig(*dry.pos, pos, true);
}

// Reefs reach over into the land beside theirs.
void cut_under_reefs(Pos low, Pos high) {
  // Widens the searched area by 8 nodes on each side, but not in height; cut_new reaches downward
  // by itself.
  constexpr Pos reach{8, 0, 8};
  kelp::cut_new(low - reach, high + reach);
}

void register_items() {
  register_craftitem(kelp_item,
      ItemDef{
          .description = S("Kelp"),
          .groups = {{"deco_block", 1}, {"compostability", 30}, {"smoker_cookable", 1}},
          .inventory_image = "kyr_ocean_kelp_item.png",
          .wield_image = "kyr_ocean_kelp_item.png",
          .on_place = kelp::kelp_on_place,
          .fields = {why_in_vain(why_not_rooted), _tt_help(S("Grows in water on dirt, sand, gravel")),
              _doc_items_longdesc(S("Kelp grows inside water on top of dirt, sand or gravel."))},
      });
  // Serves both on_place and on_secondary_use, so that it can be eaten whether or not a node is
  // pointed at.
  const auto eat = [](ItemStack& stack, Object user, const Pointed& pointed) {
    return eat_item(stack, user, pointed, 1, {});
  };
  register_craftitem("kyr_ocean:dried_kelp",
      ItemDef{
          .description = S("Dried Kelp"),
          .groups = {{"food", 2}, {"eatable", 1}, {"compostability", 30}},
          .inventory_image = "kyr_ocean_dried_kelp.png",
          .wield_image = "kyr_ocean_dried_kelp.png",
          .on_place = eat,
          .on_secondary_use = eat,
          .fields = {_doc_items_longdesc(S("Dried kelp is a food item.")), _kyr_saturation(0.6)},
      });
  ItemDef block{
      .description = S("Dried Kelp Block"),
      .groups = {{"handy", 1}, {"hoey", 1}, {"building_block", 1}, {"compostability", 50}, {"flammable", 2},
          {"fire_encouragement", 30}, {"fire_flammability", 60}},
      .sounds = kyr_sounds::node_sound_leaves_defaults(),
      .on_place = kyr_util::rotate_axis,
      .tiles = {"kyr_ocean_dried_kelp_top.png", "kyr_ocean_dried_kelp_bottom.png", "kyr_ocean_dried_kelp_side.png"},
      .byte_kind = ByteKind::facing,
      .fields = {_doc_items_longdesc(S("A decorative block that serves as a great furnace fuel.")), _kyr_hardness(0.5),
          _kyr_blast_resistance(2.5)},
  };
  block.fields.set(on_rotate(screwdriver::rotate_3way));
  register_node("kyr_ocean:dried_kelp_block", block);

  const Name dried = "kyr_ocean:dried_kelp";
  register_cooking("kyr_ocean:dried_kelp", kelp_item, 10);
  // Nine pieces make a block and the next recipe gives nine back, so packing loses nothing.
  register_shaped("kyr_ocean:dried_kelp_block", {{dried, dried, dried}, {dried, dried, dried}, {dried, dried, dried}});
  register_shaped("kyr_ocean:dried_kelp 9", {{"kyr_ocean:dried_kelp_block"}});
  register_fuel("kyr_ocean:dried_kelp_block", 200);
}

}  // namespace

namespace kelp {

// Rounds to whole nodes, with half a node counting as one: 16 and 23 give 1, 24 gives 2, and 255
// gives 15 + 1 = 16. A byte below 8 gives 0.
int get_height(int byte) { return byte / 16 + byte % 16 / 8; }
// Goes to the next full multiple of 16, dropping any remainder: 0 becomes 16, 20 becomes 32, and
// 240 stays within the byte as 255.
int next_param2(int byte) { return std::min(255, byte - byte % 16 + 16); }

// The tip is the first node above the kelp. For a byte of 32 the height is 2 and the tip lies 3
// above the floor.
Tip get_tip(Pos surface) {
  const int height = get_height(get_node(surface).byte);
  const Pos pos = surface.above(height + 1);
  return {pos, get_node(pos), height};
}

// The group rating must be 1 to 3. Any other node counts as dry, even if it is a liquid.
Liquid is_submerged(const Node& node) {
  const int water = group(node, "water");
  return water >= 1 && water <= 3 ? item_def(node).liquid : Liquid::none;
}

// True also when there is water above the tip, so in a deep column each new piece makes its node a
// source. With a single layer of water left, the bit for flowing down decides.
bool is_downward_flowing(Pos tip) {
  const Node above = get_node(tip.above());
  return get_node(tip).byte & flowing_down || is_submerged(above) != Liquid::none || above.byte & flowing_down;
}

// Tells whether the node is about to fall, judged by what is below it. On a node of the same name
// it falls only if that one has room for more level. Otherwise it needs something to fall through
// or replace, and a node in the float group rests on liquid. An unknown or unloaded node below
// counts as support.
bool is_falling(Pos pos, const Node& node) {
  if (!group(node, "falling_node")) return false;
  const auto below = find_node(pos.below());
  const ItemDef* def = below ? find_item(below->name) : nullptr;
  if (!def || below->name == "ignore") return false;
  if (below->name == node.name)
    return def->byte_kind == ByteKind::level && level_at(pos.below()) < max_level_at(pos.below());
  return (!def->walkable || def->buildable_to) && !(group(node, "float") && def->liquid != Liquid::none);
}

Dry find_unsubmerged(Pos surface) {
  // A byte below 16 is taken as one piece, where get_height may say 0, so at least one node is
  // checked. detach_dig uses the same rule, and the two must agree for its arithmetic to hold.
  const int byte = get_node(surface).byte, height = byte < full_byte ? 1 : get_height(byte);
  for (int i = 1; i <= height; ++i) {
    const Node node = get_node(surface.above(i));
    // A node that isn't loaded counts as wet. Otherwise kelp at the edge of the loaded world would
    // be cut for want of knowledge.
    if (node.name != "ignore" && is_submerged(node) == Liquid::none) return {surface.above(i), height, i};
  }
  return {{}, height, height};
}

bool is_age_growable(int age) { return age >= 0 && age < MAX_AGE; }
// The bound itself is left out: by default the result is at most 24, so fresh kelp can grow at
// least one step.
int roll_init_age(int lowest, int bound) { return random_int(lowest, bound - 1); }
int init_age(Pos surface) {
  if (!meta(surface).has(age_key)) store_fresh_age(surface);
  return static_cast<int>(meta(surface).whole(age_key));
}

// The tip has to be found before the byte changes, or it would lie one node too high. swap_node
// keeps the metadata with the age and doesn't run the construct and destruct callbacks that
// set_node would.
void next_height(Pos surface) {
  const Pos tip = get_tip(surface).pos;
  const bool downward = is_downward_flowing(tip);
  const Node now = get_node(surface);
  swap_node(surface, {now.name, next_param2(now.byte)});
  if (downward) fill_with_source(tip);
}

bool next_grow(int age, Pos surface) {
  if (is_submerged(get_tip(surface).node) == Liquid::none) return false;
  next_height(surface);
  meta(surface).set(age_key, age);
  return true;
}

void detach_drop(Pos pos, int height) {
  for (int i = 1; i <= height; ++i) add_item(pos.above(i), ItemStack(kelp_item));
}

// What is cut off lies one node higher than it grew.
void detach_dig(Pos cut, Pos surface, bool drop) {
  const Node now = get_node(surface);
  // Segment counts from 1 at the lowest piece. With height 4 and a cut at segment 3, 4 - 3 + 1 = 2
  // items drop and 16 * 2 = 32 remains as the byte. A cut at segment 1 leaves no kelp, so the
  // plain floor returns.
  const int height = now.byte < full_byte ? 1 : get_height(now.byte), segment = cut.y - surface.y;
  if (drop) detach_drop(cut, height - segment + 1);
  if (segment == 1) leave_floor(surface, now);
  else swap_node(surface, {now.name, full_byte * (segment - 1)});
  // What remains gets a new age below MAX_AGE, so a column that had finished growing can grow
  // again after a cut.
  store_fresh_age(surface);
}

void cut_new(Pos low, Pos high) {
  // A floor up to 16 nodes below the area can carry kelp that reaches into it, hence the lower
  // start. Columns only go up, so the upper end needs no such margin. Nothing drops.
  for (const Pos floor : find_nodes(low.below(most_height), high, {"group:kelp"}))
    if (const Dry dry = find_unsubmerged(floor); dry.pos) detach_dig(*dry.pos, floor, false);
}

void surface_on_construct(Pos pos) { init_age(pos); }

// Drops kelp only when the floor falls away. Digging, cutting and moving go through leave_floor,
// whose flag keeps this quiet, and they drop what is due themselves.
void surface_on_destruct(Pos pos) {
  const Node surface = get_node(pos);
  if (!state->handed_out && is_falling(pos, surface)) detach_drop(pos, get_height(surface.byte));
}

// Digging takes only the kelp: the floor is put back in place and gives no item. In a protected
// place nothing changes and the result is false. The height is read from the surface passed in, as
// the node in the world is replaced.
bool surface_on_dig(Pos pos, const Node& surface, Object digger) {
  if (kyr_util::check_position_protection(pos, digger)) return false;
  detach_drop(pos, get_height(surface.byte));
  leave_floor(pos, surface);
  return true;
}

void surface_on_mvps_move(Pos to, const Node& surface, Pos, const OldMeta&) {
  leave_floor(to, surface);
  if (group(surface, "falling_node") != 1) detach_drop(to, get_height(surface.byte));
}

// Plants the first piece or lengthens a column, from whichever floor node is clicked on top. The
// stack is taken from only after every check has passed.
Answer kelp_on_place(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node || !placer) return stack;
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  if (kyr_util::refuse_protected(stack, placer, pointed) || pointed.above.y <= pointed.under.y) return stack;
  const Pos pos = pointed.under;
  const Node there = get_node(pos);
  // A copy to work on. For bare ground it becomes the matching kelp surface with byte 0, so both
  // cases share the steps below: 0 becomes 16 for the first piece. The untouched node still
  // supplies the sound.
  Node surface = there;
  if (!group(there, "kelp")) {
    const auto floor = std::ranges::find(floors, there.name, &Floor::node);
    if (floor == std::end(floors)) return stack;
    surface = {planted(*floor), 0};
  }
  const int height = get_height(surface.byte);
  const Pos tip = pos.above(height + 1);
  if (is_submerged(get_node(tip)) == Liquid::none) return stack;
  if (const Sound& sound = item_def(there).sounds.place; !sound.name.empty())
    play_sound({sound.name, 0.5}, {.pos = Vec(pos)}, true);
  // A column of 16 can't get longer. The piece then floats as an item at the tip, and the stack
  // still pays for it.
  if (height < most_height) {
    swap_node(pos, {surface.name, next_param2(surface.byte)});
    fill_with_source(tip);
  } else {
    add_item(tip, ItemStack(kelp_item));
  }
  if (!is_creative(placer.name())) stack.take();
  // swap_node hasn't run on_construct, so a first piece has no age yet. A column that has one
  // keeps it.
  init_age(pos);
  return stack;
}

void register_kelp_surface(const Floor& floor) {
  // The kelp node takes its tiles, most of its sounds and its falling_node rating from the floor.
  // Kelp on sand or gravel can thus fall where the floor itself would, so the floors must be
  // registered before this runs.
  const ItemDef& ground = item_def(floor.node);
  const std::string first_tile = ground.tiles.size() ? ground.tiles[0].image.str() : "";
  register_node(planted(floor),
      ItemDef{
          .groups = {{"dig_immediate", 3}, {"deco_block", 1}, {"plant", 1}, {"kelp", 1},
              {"falling_node", ground.groups["falling_node"]}},
          .inventory_image = cat("(", first_tile, ")^kyr_ocean_kelp_item.png"),
          .wield_image = "kyr_ocean_kelp_item.png",
          .sounds = planted_sounds(ground),
          .draw = Draw::rooted_plant,
          .tiles = ground.tiles,
          .special_tiles = {Tile("kyr_ocean_kelp_plant.png", 16, 16, 2.0)},
          .byte_kind = ByteKind::level,
          .place_byte = full_byte,
          .light_passes = true,
          .selection_box = {{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5}, {-0.5, 0.5, -0.5, 0.5, 1.5, 0.5}},
          .drop = nothing,
          .on_construct = surface_on_construct,
          .on_destruct = surface_on_destruct,
          .on_dig = surface_on_dig,
          .fields = {_kyr_hardness(0), _kyr_blast_resistance(0), _kyr_falling_node_alternative(floor.node),
              corvel::hooks({.on_mvps_move = surface_on_mvps_move}), _doc_items_create_entry(false)},
      });
  doc::add_entry_alias("craftitems", kelp_item, "nodes", planted(floor));
}

}  // namespace kelp

void load_kelp() {
  // Registering waits until all mods are loaded, which puts the cut behind the generation
  // callbacks that they registered while loading. Reefs laid by those are then already in place.
  on_mods_loaded.add([] { register_on_generated(cut_under_reefs); });
  for (const Floor& floor : floors) kelp::register_kelp_surface(floor);
  register_items();
  // No chance is given, so dry kelp is cut in the next round, while growth below is left to
  // chance.
  register_periodic({
      .label = "Kelp drops",
      .nodes = {"group:kelp"},
      .interval = 1,
      .catch_up = false,
      .action = cut_where_dry,
  });
  register_periodic({
      .label = "Kelp growth",
      .nodes = {"group:kelp"},
      .interval = 17,
      .chance = 28.0,
      .catch_up = false,
      .action = grow,
  });
  // Kelp that came into the world without on_construct gets its age here. Calling it for kelp that
  // has one changes nothing.
  register_load_action({
      .name = "kyr_ocean:kelp_init_83",
      .label = "Kelp initialise",
      .nodes = {"group:kelp"},
      .action = kelp::surface_on_construct,
  });
}

}  // namespace tarnwick::kyr_ocean
