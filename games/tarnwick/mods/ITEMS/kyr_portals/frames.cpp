// frames.cpp: a frame of obsidian is lit from inside, and its portal goes out as a whole.
#include "doc/doc.h"
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_portals/parts.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"
#include "kyr_worlds/kyr_worlds.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_portals {
namespace {

constexpr int largest = 23, fewest = 6, most = (largest - 2) * (largest - 2);  // nodes a side with its frame; nodes inside

struct State { bool destroying = false; };
PerGame<State> state;

Pos along(int facing) { return facing ? Pos{0, 0, 1} : Pos{1, 0, 0}; }
int place_along(int facing, Pos pos) { return facing ? pos.z : pos.x; }
bool is_free(const Node& node) { return node.name == "air" || group(node, "fire") == 1; }

bool check_and_light_shape(Pos start, int facing) {
  std::vector<Pos> inside, open{start};
  std::set<Pos> seen;
  const Pos side = along(facing);
  while (!open.empty()) {
    const Pos pos = open.back();
    open.pop_back();
    if (seen.contains(pos)) continue;
    const Node node = kyr_vars::get_node(pos);
    if (node.name == obsidian) continue;
    if (!is_free(node) || std::ssize(inside) == most) return false;
    seen.insert(pos);
    inside.push_back(pos);
    for (const Pos next : {pos.below(), pos.above(), pos - side, pos + side}) open.push_back(next);
  }
  if (std::ssize(inside) < fewest) return false;
  const auto [low, high] = std::ranges::minmax_element(inside, {}, &Pos::y);
  const auto [first, last] = std::ranges::minmax_element(inside, {}, [&](Pos pos) { return place_along(facing, pos); });
  if (high->y - low->y + 3 > largest || place_along(facing, *last) - place_along(facing, *first) + 3 > largest) return false;
  for (const Pos pos : inside) set_node(pos, {portal, facing});
  for (const Pos pos : inside) add_exit(pos);
  return true;
}

bool light(Pos pos) {
  const Name dimension = kyr_worlds::pos_to_dimension(Vec(pos));
  if (dimension != "overworld" && dimension != "nether") return false;
  if (!get_target(Vec(pos))) return say(cat("No target found for position ", pos, " - portal would lead to invalid exit")), false;
  const int first = random_int(0, 1);
  return check_and_light_shape(pos, first) || check_and_light_shape(pos, 1 - first);
}

constexpr Pos sides[] = {{-1, 0, 0}, {1, 0, 0}, {0, -1, 0}, {0, 1, 0}, {0, 0, -1}, {0, 0, 1}};

bool ignite(Object user, const Pointed& pointed) {
  const Pos pos = pointed.under;
  if (std::ranges::none_of(sides, [&](Pos side) { return light_nether_portal(pos + side); })) return false;
  say(cat("Nether portal activated at ", pos, "."));
  if (!user.is_player()) return true;
  doc::mark_entry_as_revealed(user.name(), "nodes", portal);
  if (kyr_worlds::pos_to_dimension(Vec(pos)) != "nether") kyr_achievements::unlock(user.name(), "kyr:buildNetherPortal");
  return true;
}

void put_out(Pos removed) {
  for (const Pos side : sides) if (node_name(removed + side) == portal) remove_node(removed + side);
}

void destroy_nether_portal(Pos start, const Node& old) {
  if (state->destroying) return;
  state->destroying = true;
  std::vector<Pos> all{start};
  std::set<Pos> seen{start};
  const Pos side = along(old.byte ? 1 : 0);
  for (std::size_t i = 0; i < all.size(); ++i)
    for (const Pos next : {all[i] - side, all[i] + side, all[i].below(), all[i].above()})
      if (const Node node = get_node(next); node.name == portal && node.byte == old.byte && seen.insert(next).second) all.push_back(next);
  remove_exits(all);
  all.erase(all.begin());  // something else stands there already
  set_nodes(all, {"air"});
  state->destroying = false;
}

CommandAnswer spawn_portal(const std::string& caller, const std::string& parameter) {
  std::vector<int> numbers;
  for (std::size_t i = 0; i < parameter.size();) {
    std::size_t end = i + (parameter[i] == '-');
    while (end < parameter.size() && parameter[end] >= '0' && parameter[end] <= '9') ++end;
    if (const auto number = read_whole(parameter.substr(i, end - i))) numbers.push_back(static_cast<int>(std::clamp<long long>(*number, -40000, 40000)));
    i = std::max(end, i + 1);
  }
  Pos corner{};
  int facing = 0;
  if (numbers.empty()) {
    const Player player = find_player(caller);
    if (!player) return {false, "Player not found"};
    const double turn = player.look_yaw() / (2 * M_PI), part = turn - std::floor(turn);
    facing = (part > 0.125 && part <= 0.375) || (part > 0.625 && part <= 0.875);
    const auto pointed = kyr_util::get_pointed_thing(player);
    if (!pointed || pointed->kind == Pointed::nothing) return {false, "Not pointing to anything"};
    if (pointed->kind != Pointed::node) return {false, "Not pointing to a node"};
    corner = pointed->under + Pos{-1, 0, -1};
  } else if (numbers.size() == 3 || numbers.size() == 4) {
    corner = Pos{numbers[0], numbers[1], numbers[2]} - Pos{1, 1, 1};
    facing = numbers.size() == 4 && numbers[3] == 1;
  } else {
    return {false, "Invalid parameters. Pass either zero, three or four"};
  }
  if (build_nether_portal(corner, {.facing = facing, .player = caller, .clear = true})) return {true, "Spawned!"};
  return {false, "Unable to spawn portal, area could be protected"};
}

}  // namespace

constinit Replaceable<bool(Pos)> light_nether_portal{light};

std::optional<Pos> build_nether_portal(Pos corner, const Building& how) {
  const int facing = how.facing.value_or(random_int(0, 1)), wide = how.width - 2, high = how.height - 2;
  if (protected_in(corner, corner + Pos{how.width - 1, how.height - 1, how.width - 1}, how.player)) {
    if (!how.player.empty()) tell(how.player, S("Unable to build portal, area is protected.").str());
    return {};
  }
  const Pos first = corner + Pos{1, 1, 1}, side = along(facing), across = along(1 - facing);
  if (how.clear) {
    const Pos end = corner + side * (how.width - 1) + across * 2;
    say(cat("Clearing between ", corner.above(), " and ", end.above(how.height - 2)));
    std::vector<Pos> all;
    for (int x = corner.x; x <= end.x; ++x)
      for (int y = corner.y + 1; y <= corner.y + how.height - 2; ++y)
        for (int z = corner.z; z <= end.z; ++z) all.push_back({x, y, z});
    set_nodes(all, {"air"});
  }
  for (int i = -1; i <= wide; ++i)
    for (int y = -1; y <= high; ++y) {
      const Pos pos = first + side * i + Pos{0, y, 0};
      const bool inside = i >= 0 && i < wide && y >= 0 && y < high;
      if (inside) set_node(pos, {portal, facing}), add_exit(pos.below());
      else if (node_name(pos) != obsidian) set_node(pos, {obsidian});  // taking the old one away would put the portal out
    }
  // Something to stand on before and behind it.
  for (int i = 0; i < wide; ++i)
    for (const int step : {-1, 1}) {
      const Pos pos = first + side * i + across * step + Pos{0, -1, 0};
      const ItemDef* def = find_item(get_node(pos).name);
      const bool over_air = node_name(pos) == "air" && node_name(pos.below()) == "air";
      if (!is_protected(pos, how.player) && (over_air || (def && !def->ground_content))) set_node(pos, {obsidian});
    }
  say(cat("Portal generated at ", first, "!"));
  return first;
}

void load_frames() {
  register_node(portal, ItemDef{
      .description = S("Nether Portal"),
      .groups = {{"portal", 1}, {"creative_breakable", 1}, {"not_in_creative_inventory", 1}},
      .sounds = kyr_sounds::node_sound_glass_defaults(),
      .draw = Draw::boxes,
      .tiles = {"blank.png", "blank.png", "blank.png", "blank.png", Tile("kyr_portals_portal.png", 16, 16, 1.25), Tile("kyr_portals_portal.png", 16, 16, 1.25)},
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
                 _doc_items_longdesc(S("A Nether portal teleports creatures and objects to the hot and dangerous Nether dimension (and back!). Enter at your own risk!")),
                 _doc_items_usagehelp(S("Stand in the portal for a moment to activate the teleportation. Entering a Nether portal for the first time will also create a new portal in the other "
                                        "dimension. If a Nether portal has been built in the Nether, it will lead to the Overworld. A Nether portal is destroyed if the any of the obsidian "
                                        "which surrounds it is destroyed, or if it was caught in an explosion."))},
  });
  ItemDef& frame = edit_item(obsidian);
  frame.fields.set(_on_ignite(ignite));
  frame.on_destruct = put_out;
  const Text* help = frame.fields[_doc_items_longdesc];
  frame.fields.set(_doc_items_longdesc(cat(help ? *help : Text(), "\n", S("Obsidian is also used as the frame of Nether portals."))));
  frame.fields.set(_doc_items_usagehelp(S("To open a Nether portal, place an upright frame of obsidian with a width of at least 4 blocks and a height of 5 blocks, leaving only air in the center. "
                                          "After placing this frame, light a fire in the obsidian frame. Nether portals only work in the Overworld and the Nether.")));
  register_command("spawnportal", {
      .parameters = S("[x] [y] [z] [orientation]"),
      .description = S("Spawn a new nether portal at pointed thing, or at [x],[y],[z]. The portal will either face the player, or use the passed [orientation]. Orientation 0 means alongside X "
                       "axis."),
      .privileges = {"debug"}, .run = spawn_portal});
}

}  // namespace tarnwick::kyr_portals
