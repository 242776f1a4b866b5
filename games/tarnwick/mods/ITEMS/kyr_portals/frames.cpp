// frames.cpp: a frame of obsidian is lit from inside, and its portal goes out as a whole.
#include "doc/doc.h"
#include "engine/defs/harm.h"
#include "engine/defs/portals.h"
#include "engine/mapgen/mapgen.h"
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_portals/parts.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_structures/kyr_structures.h"
#include "kyr_util/kyr_util.h"
#include "kyr_worlds/kyr_worlds.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_portals {
namespace {

constexpr int largest = 23;                                                 // nodes a side with its frame
// Six is the inside of a frame 4 wide and 5 high, 2 by 3 nodes. The most is 21 by 21, which makes
// 441.
constexpr std::ptrdiff_t fewest = 6, most = (largest - 2) * (largest - 2);  // nodes inside

struct State {
  // True while destroy_nether_portal clears a plane, so that the nodes it removes do not start it
  // again.
  bool destroying = false;
};
PerGame<State> state;

// Facing 0 is a portal that runs along x, facing 1 one along z. place_along reads the coordinate
// for the same direction.
Pos along(int facing) { return facing ? Pos{0, 0, 1} : Pos{1, 0, 0}; }
int place_along(int facing, Pos pos) { return facing ? pos.z : pos.x; }

// Magma burns on for ever, too, but it is a block of the wall.
bool is_free(const Node& node) { return node.name == "air" || (group(node, "fire") == 1 && !item_def(node).walkable); }

// All that obsidian encloses around the start; nothing when something else is in the way, or when it has no end.
std::vector<Pos> find_inside(Pos start, int facing) {
  // A flood fill within one upright plane. The frame may have any outline and needs no corners,
  // since only straight neighbours are followed. Starting on obsidian also gives an empty list.
  std::vector<Pos> inside, open{start};
  std::set<Pos> seen;
  const Pos side = along(facing);
  while (!open.empty()) {
    const Pos pos = open.back();
    open.pop_back();
    // A place can be put on the list by several neighbours before its turn comes.
    if (seen.contains(pos)) continue;
    const Node node = kyr_vars::get_node(pos);
    if (node.name == obsidian) continue;
    // A free node beyond the 441st means that the space is too large or open, which also bounds
    // the work when there is no frame at all.
    if (!is_free(node) || std::ssize(inside) == most) return {};
    seen.insert(pos);
    inside.push_back(pos);
    for (const Pos next : {pos.below(), pos.above(), pos - side, pos + side}) open.push_back(next);
  }
  return inside;
}

bool check_and_light_shape(Pos start, int facing) {
  const std::vector<Pos> inside = find_inside(start, facing);
  // Also catches the empty list, which has no lowest or highest node to read below.
  if (std::ssize(inside) < fewest) return false;
  const auto place = [&](Pos pos) { return place_along(facing, pos); };
  const auto [low, high] = std::ranges::minmax_element(inside, {}, &Pos::y);
  const auto [first, last] = std::ranges::minmax_element(inside, {}, place);
  // The difference plus 1 is the inside, plus 2 more for the frame: 20 + 3 = 23 still fits, 21 + 3
  // = 24 does not. The count alone would let through a long, narrow shaft.
  if (high->y - low->y + 3 > largest || place(*last) - place(*first) + 3 > largest) return false;
  // The nodes come first, because add_exits looks for portal nodes in the world.
  for (const Pos pos : inside) set_node(pos, {portal, facing});
  add_exits(inside);
  return true;
}

bool light(Pos pos) {
  const Name dimension = kyr_worlds::pos_to_dimension(Vec(pos));
  if (dimension != "overworld" && dimension != "nether") return false;
  // Checked before anything is lit, so that no portal stands without a place to lead to.
  if (!get_target(Vec(pos))) {
    say(cat("No target found for position ", pos, " - portal would lead to invalid exit"));
    return false;
  }
  // Where both directions are enclosed, chance decides. The second is tried only if the first
  // fails.
  const int first = random_int(0, 1);
  return check_and_light_shape(pos, first) || check_and_light_shape(pos, 1 - first);
}

constexpr Pos sides[] = {{-1, 0, 0}, {1, 0, 0}, {0, -1, 0}, {0, 1, 0}, {0, 0, -1}, {0, 0, 1}};

bool ignite(Object user, const Pointed& pointed) {
  const Pos pos = pointed.under;
  // The fire is put to the obsidian, while the inside begins at one of its neighbours. The search
  // stops at the first side that lights.
  if (std::ranges::none_of(sides, [&](Pos side) { return light_nether_portal(pos + side); })) return false;
  say(cat("Nether portal activated at ", pos, "."));
  if (!user.is_player()) return true;
  doc::mark_entry_as_revealed(user.name(), "nodes", portal);
  if (kyr_worlds::pos_to_dimension(Vec(pos)) != "nether")
    kyr_achievements::unlock(user.name(), "kyr:buildNetherPortal");
  return true;
}

// Runs when obsidian is removed. Taking one portal node on each side is enough, as
// destroy_nether_portal then clears the rest of its plane.
void put_out(Pos removed) {
  for (const Pos side : sides)
    if (node_name(removed + side) == portal) remove_node(removed + side);
}

// The whole plane goes, but for the first place: something else stands there already.
void destroy_nether_portal(Pos start, const Node& old) {
  // Setting the other nodes to air below calls this again for each of them.
  if (state->destroying) return;
  state->destroying = true;
  std::vector<Pos> all{start};
  std::set<Pos> seen{start};
  const Pos side = along(old.byte ? 1 : 0);
  // The list grows while it is walked, so it is indexed: push_back may move its elements, which
  // would break an iterator.
  for (std::size_t i = 0; i < all.size(); ++i)
    for (const Pos next : {all[i] - side, all[i] + side, all[i].below(), all[i].above()}) {
      const Node node = get_node(next);
      // The byte must match, so a portal that touches this one crosswise is not drawn in.
      if (node.name == portal && node.byte == old.byte && seen.insert(next).second) all.push_back(next);
    }
  // The start belongs to the exits as well, so they are removed before it is taken off the list.
  remove_exits(all);
  all.erase(all.begin());
  set_nodes(all, {"air"});
  state->destroying = false;
}

// The whole numbers in what somebody typed.
std::vector<int> numbers_in(const std::string& text) {
  constexpr long long beyond_the_world = 40000;
  std::vector<int> numbers;
  for (std::size_t i = 0; i < text.size();) {
    // A minus sign begins a new number, so "10-5" gives 10 and -5, and "3.5" gives 3 and 5.
    std::size_t end = i + (text[i] == '-');
    while (end < text.size() && text[end] >= '0' && text[end] <= '9') ++end;
    if (const auto number = read_whole(text.substr(i, end - i)))
      numbers.push_back(static_cast<int>(std::clamp(*number, -beyond_the_world, beyond_the_world)));
    // Moves on by at least one character, or a letter or comma would hold the loop for ever.
    i = std::max(end, i + 1);
  }
  return numbers;
}

// Such that the portal faces who looks there.
const char* rotation_toward(Player player) {
  // The part of a full turn, from 0 up to 1 even for a negative yaw. A yaw of a quarter turn gives
  // 0.25 and so "90"; the quarters around 0 and 0.5 give "0".
  const double turn = player.look_yaw() / (2 * M_PI), part = turn - std::floor(turn);
  return (part > 0.125 && part <= 0.375) || (part > 0.625 && part <= 0.875) ? "90" : "0";
}

CommandAnswer spawn_portal(const std::string& caller, const std::string& parameter) {
  const std::vector<int> numbers = numbers_in(parameter);
  Pos corner{};
  const char* rotation = "0";
  if (numbers.empty()) {
    const Player player = find_player(caller);
    if (!player) return {false, "Player not found"};
    const auto pointed = kyr_util::get_pointed_thing(player);
    if (!pointed || pointed->kind == Pointed::nothing) return {false, "Not pointing to anything"};
    if (pointed->kind != Pointed::node) return {false, "Not pointing to a node"};
    // The inside begins one node in from the corner on all three axes, so it comes to lie directly
    // above the pointed node. With typed coordinates it begins exactly at them.
    corner = pointed->under + Pos{-1, 0, -1};
    rotation = rotation_toward(player);
  } else if (numbers.size() == 3 || numbers.size() == 4) {
    corner = Pos{numbers[0], numbers[1], numbers[2]} - Pos{1, 1, 1};
    if (numbers.size() == 4 && numbers[3] == 1) rotation = "90";
  } else {
    return {false, "Invalid parameters. Pass either zero, three or four"};
  }
  if (spawn_nether_portal(corner, rotation, caller)) return {true, "Spawned!"};
  return {false, "Unable to spawn portal, area could be protected"};
}

// False: there is no such place, or none that can be generated.
bool load_area(Pos low, Pos high) {
  // Asks for the eight corners of the box, and stops asking once one of them cannot be had.
  bool is_there = true;
  for (const int x : {low.x, high.x})
    for (const int y : {low.y, high.y})
      for (const int z : {low.z, high.z}) is_there = is_there && force_node({x, y, z}).name != "ignore";
  return is_there;
}

// An old frame is kept: taking it away would put the portal out.
void build(Pos pos, const Node& node) {
  const Name there = node_name(pos);
  if (there == obsidian && node.name == obsidian) return;
  if (there != portal) kyr_structures::clear_place(pos);
  set_node(pos, node);
}

// Sand and gravel over the cleared place would fall into it, and water or lava run down.
void hold_ceiling(Pos low, Pos high, const std::string& player) {
  for (int x = low.x; x <= high.x; ++x)
    for (int z = low.z; z <= high.z; ++z) {
      // The layer just above the cleared space, which is also the height of the frame's upper row.
      const Pos pos{x, high.y + 1, z};
      const bool comes_down = group(get_node(pos), "falling_node") || def_at(pos).liquid != Liquid::none;
      if (comes_down && !is_protected(pos, player)) build(pos, {obsidian});
    }
}

void clear(Pos corner, const Building& how, Pos side, Pos across) {
  // Three nodes deep, with the portal's plane in the middle. The lower row of the frame is left
  // out, as is the upper: a frame 5 high has 3 rows cleared.
  const Pos low = corner.above(), high = corner + side * (how.width - 1) + across * 2 + Pos{0, how.height - 2, 0};
  say(cat("Clearing between ", low, " and ", high));
  hold_ceiling(low, high, how.player);
  for (int x = low.x; x <= high.x; ++x)
    for (int y = low.y; y <= high.y; ++y)
      for (int z = low.z; z <= high.z; ++z) kyr_structures::clear_place({x, y, z});
}

void build_and_light_frame(Pos first, const Building& how, int facing) {
  const int wide = how.width - 2, high = how.height - 2;
  // Begins at -1 and ends one past the inside, so the frame is built in the same pass.
  for (int i = -1; i <= wide; ++i)
    for (int y = -1; y <= high; ++y) {
      const Pos pos = first + along(facing) * i + Pos{0, y, 0};
      const bool inside = i >= 0 && i < wide && y >= 0 && y < high;
      build(pos, inside ? Node{portal, facing} : Node{obsidian});
      // An exit needs two portal nodes above obsidian, so it is reported once the node over it
      // stands. This relies on y running upward: at y = 1 the node at y = 0 is accepted, while at
      // y = 0 the one below is obsidian and is refused.
      if (inside) add_exits({pos.below()});
    }
}

// Whoever stood where the frame is now comes out beside it.
void free_bodies(Pos low, Pos high) {
  const Vec half{0.5, 0.5, 0.5};
  for (Object object : objects_in(Vec(low) - half, Vec(high) + half)) {
    if ((!object.is_player() && !object[is_mob]) || object.parent()) continue;
    // The box is moved so that its bottom is at 0, and up holds the shift. With y0 = -0.5 the feet
    // are half a node under the object's position, and subtracting up brings the found place back
    // to it.
    const Box box = object.collision_box(), body{box.x0, 0, box.z0, box.x1, box.y1 - box.y0, box.z1};
    const Vec up{0, box.y0, 0}, feet = object.pos() + up;
    // Those who still fit where they are stay there.
    if (!has_place(feet, body)) object.set_pos(place_to_stand(feet, 16, body) - up);
  }
}

// Something to stand on before and behind it, over air, lava and magma. What others have laid there stays.
void build_steps(Pos first, const Building& how, Pos side, Pos across) {
  for (int i = 0; i < how.width - 2; ++i)
    for (const int step : {-1, 1}) {
      // Level with the lower row of the frame, one node to either side of each column of the
      // inside.
      const Pos pos = first.below() + side * i + across * step;
      const ItemDef* def = find_item(get_node(pos).name);
      // A passable node that counts as ground content and has firm ground under it needs no step.
      // Nodes that hurt get one even if they can be walked on.
      const bool is_open = def && !def->walkable && (!def->ground_content || !def_at(pos.below()).walkable);
      const bool needs_step = is_open || (def && def->fields[hurts_within]);
      if (needs_step && !is_protected(pos, how.player)) build(pos, {obsidian});
    }
}

// Portals of the underworld that only the command for structures places.
void register_portal_structures() {
  kyr_structures::register_structure("nether_portal", {.filenames = {"kyr_portals_nether_portal"}}, true);
  // This structure arrives with its portal nodes in place and is never lit here, so its exit has
  // to be added separately.
  const auto register_exits = [](Pos pos) { add_exits(find_nodes(pos + Pos{0, 1, 0}, pos + Pos{1, 1, 1}, {portal})); };
  kyr_structures::register_structure(
      "nether_portal_open", {.filenames = {"kyr_portals_nether_portal_open"}, .after_place = register_exits}, true);
}

}  // namespace

// ignite lights portals through this and not through light, so a replacement takes effect there as
// well.
constinit Replaceable<bool(Pos)> light_nether_portal{light};

// corner is the lowest corner of the box, frame included. An empty result means that the area
// could not be loaded, is protected, or holds no portal node after building.
std::optional<Pos> build_nether_portal(Pos corner, const Building& how) {
  const int facing = how.facing.value_or(random_int(0, 1));
  // The width is taken along both x and z, so the box fits whichever way the portal runs.
  const Pos size{how.width - 1, how.height - 1, how.width - 1};
  if (!load_area(corner, corner + size)) return {};
  if (protected_in(corner, corner + size, how.player)) {
    if (!how.player.empty()) tell(how.player, S("Unable to build portal, area is protected.").str());
    return {};
  }
  const Pos first = corner + Pos{1, 1, 1}, side = along(facing), across = along(1 - facing);
  // The order counts: clearing later would take the portal away again, and bodies can be moved
  // only when frame and steps are there to be avoided or stood on.
  if (how.clear) clear(corner, how, side, across);
  build_and_light_frame(first, how, facing);
  build_steps(first, how, side, across);
  free_bodies(corner, corner + size);
  if (node_name(first) != portal) return {};
  say(cat("Portal generated at ", first, "!"));
  return first;
}

std::optional<Pos> spawn_nether_portal(Pos corner, const std::string& rotation, const std::string& player) {
  // "90" and "270" run along z and other values along x. "random" empties the choice, and
  // build_nether_portal then draws one.
  Building how{.facing = rotation == "90" || rotation == "270", .player = player, .clear = true};
  if (rotation == "random") how.facing.reset();
  return build_nether_portal(corner, how);
}

void load_frames() {
  register_portal_structures();
  register_node(portal,
      ItemDef{
          .description = S("Nether Portal"),
          .groups = {{"portal", 1}, {"creative_breakable", 1}, {"not_in_creative_inventory", 1}},
          .sounds = kyr_sounds::node_sound_glass_defaults(),
          .draw = Draw::boxes,
          .tiles = {"blank.png", "blank.png", "blank.png", "blank.png", Tile("kyr_portals_portal.png", 16, 16, 1.25),
              Tile("kyr_portals_portal.png", 16, 16, 1.25)},
          .alpha = Alpha::blend,
          .tint = 0xB4330759,
          .byte_kind = ByteKind::facing,
          .light_passes = true,
          .sunlight_passes = true,
          .light_source = 11,
          .walkable = false,
          .ground_content = false,
          .node_box = {{-0.5, -0.5, -0.1, 0.5, 0.5, 0.1}},
          .drop = nothing,
          .after_destruct = destroy_nether_portal,
          .fields = {_kyr_hardness(-1), _kyr_blast_resistance(0), on_rotate(screwdriver::disallow),
              engine::lets_pass(true),
              _doc_items_longdesc(S("A Nether portal teleports creatures and objects to the hot and dangerous Nether "
                                    "dimension (and back!). Enter at your own risk!")),
              _doc_items_usagehelp(S(
                  "Stand in the portal for a moment to activate the teleportation. Entering a Nether portal for the "
                  "first time will also create a new portal in the other dimension. If a Nether portal has been "
                  "built in the Nether, it will lead to the Overworld. A Nether portal is destroyed if any of "
                  "the obsidian which surrounds it is destroyed, or if it was caught in an explosion."))},
      });
  // Obsidian is defined elsewhere and must be registered before this runs. Its definition is
  // extended here with what lights and ends a portal.
  ItemDef& frame = edit_item(obsidian);
  frame.fields.set(_on_ignite(ignite));
  frame.on_destruct = put_out;
  const Text* help = frame.fields[_doc_items_longdesc];
  const Text also = S("Obsidian is also used as the frame of Nether portals.");
  // The new sentence is added to the help text that obsidian already has, or stands alone when
  // there is none.
  frame.fields.set(_doc_items_longdesc(cat(help ? *help : Text(), "\n", also)));
  frame.fields.set(_doc_items_usagehelp(S(
      "To open a Nether portal, place an upright frame of obsidian with a width of at least 4 blocks and a height of "
      "5 blocks, leaving only air in the center. After placing this frame, light a fire in the obsidian frame. "
      "Nether portals only work in the Overworld and the Nether.")));
  register_command("spawnportal",
      {
          .parameters = S("[x] [y] [z] [orientation]"),
          .description = S("Spawn a new nether portal at pointed thing, or at [x],[y],[z]. The portal will either face "
                           "the player, or use the passed [orientation]. Orientation 0 means alongside X axis."),
          .privileges = {"debug"},
          .run = spawn_portal,
      });
}

}  // namespace tarnwick::kyr_portals
