// gateways.cpp: each dead dragon opens a way from its island to the outer End. The first who goes through makes its
// other side.
#include "engine/defs/clicked.h"
#include "engine/mapgen/mapgen.h"
#include "kyr_portals/parts.h"
#include "kyr_structures/kyr_structures.h"
#include "kyr_throwing/kyr_throwing.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::kyr_portals {
namespace {

constexpr Name gateway = "kyr_portals:portal_gateway";
constexpr const char *destination_key = "kyr_portals:gateway_destination", *last_id_key = "gateway_last_id";
constexpr int height = -26925, far_height = -26970, deepest = 100;  // so far below a gateway there may be ground

// Gateways whose traveller still waits for the land beyond. teleport puts a position in, the last
// step of arrive takes it out, and carry_next passes over it meanwhile, so that one journey isn't
// begun at look after look.
struct State {
  std::set<Pos> preparing{};
};
PerGame<State> state;

struct Column {
  int x, z;
};
// The order is that of opening, and the stored count is the index of the next one. With another
// order, a world that has some gateways open would repeat or skip columns.
constexpr Column gateway_columns[] = {{96, 0}, {91, 29}, {77, 56}, {56, 77}, {29, 91}, {0, 96}, {-29, 91}, {-56, 77},
    {-77, 56}, {-91, 29}, {-96, 0}, {-91, -29}, {-77, -56}, {-56, -77}, {-29, -91}, {0, -96}, {29, -91}, {56, -77},
    {77, -56}, {91, -29}};

void place_gateway(Vec pos, const std::string& destination = {}) {
  const Pos at = node_at(pos);
  kyr_structures::place_schematic(at - Pos{1, 2, 1}, "kyr_structures_end_gateway_portal",
      {.force = true, .may_overwrite = kyr_structures::clear_place}, [=](const kyr_structures::Placed&) {
        if (!destination.empty()) meta(at).set(destination_key, destination);
      });
}

// Goes from the top layer down, so the highest ground wins, and answers with the top face of that
// node, 0.5 above its middle. The box holds the gateway too, which doesn't count as ground.
std::optional<Vec> find_destination_pos(Vec low, Vec high) {
  for (double y = high.y; y >= low.y; --y)
    for (double x = high.x; x >= low.x; --x)
      for (double z = high.z; z >= low.z; --z) {
        const Name name = node_name(node_at({x, y, z}));
        const ItemDef* def = find_item(name);
        const bool is_ground = def && def->walkable && name != "ignore";
        if (is_ground && name != gateway && name != "kyr_core:bedrock") return Vec{x, std::round(y) + 0.5, z};
      }
  return {};
}

// Where the gateway hangs beside its island, the land is looked for farther and farther around.
void arrive(Pos pos, Object object, Vec far, int aside) {
  // The half width goes 5, 20, 80. The next, 320, is over the limit, and then the traveller is put
  // 3.5 above the far gateway.
  constexpr int farthest = 80;
  const Vec low = far - Vec{aside, deepest, aside}, high = far + Vec{aside, 10, aside};
  emerge(node_at(low), node_at(high), [=](Pos, Emerged, int remaining) mutable {
    if (remaining) return;
    const auto land = find_destination_pos(low, high);
    if (object && !land && aside * 4 <= farthest) return arrive(pos, object, far, aside * 4);
    const Vec place = place_to_stand(land.value_or(far + Vec{0, 3.5, 0}));
    const std::vector<Object> pets = object ? pets_with(object) : std::vector<Object>();
    if (object) teleport(object, place);
    for (const Object pet : pets) teleport(pet, place);
    // It hangs high above the ground, and from below only its frame can be seen.
    if (object.is_player()) tell(object.name(), S("The gateway back hangs at @1.", cat(node_at(far))));
    // Not reached when a wider search was begun, so the gateway stays closed until that one ends.
    state->preparing.erase(pos);
  });
}

void teleport(Pos pos, Object object) {
  const auto written = read_pos(meta(pos).text(destination_key));
  Vec far = written.value_or(Vec{0, 0, 0});
  if (!written) {
    // Straight outward from the middle of the End: from {96, 0} the far side lies at x 768 to
    // 1024, z 0. Both sides are given each other's position, which later travellers read, and
    // those who come back.
    far = normalize(Vec{double(pos.x), 0, double(pos.z)}) * random_int(768, 1024);
    far.y = far_height;
    place_gateway(far, cat(pos));
    meta(pos).set(destination_key, cat(far));
  }
  // Must come before arrive, whose callback takes it out again.
  state->preparing.insert(pos);
  arrive(pos, object, far, 5);
}

constexpr double reach = 1, seconds_between_looks = 0.1;

bool is_pearl(Object object) { return object.is("kyr_throwing:ender_pearl_entity"); }

// A pearl may have passed it since the last look.
bool has_come(Object object, Vec gateway) {
  const Vec pos = object.pos();
  if (distance(pos, gateway) <= reach) return true;
  if (!is_pearl(object)) return false;
  // The pearl is taken to have flown straight since the last look, but no longer than its timer
  // says. If it is 3 past the gateway with a way of 4 behind it, part is 3 * 4 / 16 = 0.75, and
  // the nearest point is the gateway itself. The 1e-9 keeps a pearl at rest from a division by
  // zero.
  const double flown = object[wex_projectile::timer].value_or(0);
  const Vec way = object.velocity() * std::min(flown, seconds_between_looks);
  const double part = std::clamp(dot(pos - gateway, way) / std::max(dot(way, way), 1e-9), 0.0, 1.0);
  return distance(pos - way * part, gateway) <= reach;
}

void carry_next(Pos pos) {
  if (state->preparing.contains(pos)) return;
  // Wide enough to find a pearl that has flown past since the last look; has_come then decides.
  for (Object object : objects_near(Vec(pos), reach + kyr_throwing::default_velocity * seconds_between_looks)) {
    if (object.health() <= 0 || !has_come(object, Vec(pos))) continue;
    if (is_pearl(object)) {
      const Object* thrower = object[kyr_throwing::_thrower];
      // Copied before the pearl, from which the pointer comes, is removed.
      const Object found = thrower ? *thrower : Object();
      object.remove();
      object = found;
    }
    return teleport(pos, object);
  }
}

void place_next_gateway() {
  // So many are open already: with 1 stored, {91, 29} is next, and after twenty nothing happens.
  const auto placed = static_cast<std::size_t>(storage().whole(last_id_key));
  if (placed >= std::size(gateway_columns)) return;
  storage().set(last_id_key, static_cast<int>(placed) + 1);
  const Column column = gateway_columns[placed];
  const Vec at{double(column.x), double(height), double(column.z)};
  place_gateway(at);
  constexpr double island = 300;  // from where it is but a speck in the black sky
  for (const Player& player : players())
    if (distance(player.pos(), at) < island)
      tell(player.name(), S("A gateway opens in the sky at @1.", cat(node_at(at))));
}

}  // namespace

constinit Replaceable<void()> spawn_gateway_portal{place_next_gateway};

void load_gateways() {
  // Starts from the node of the End portal, which must be registered by now. Being walkable, the
  // gateway is stood on or against rather than in, which is within has_come's reach.
  ItemDef def = item_def("kyr_portals:portal_end");
  def.description = S("End Gateway Portal");
  def.after_destruct = {};
  def.draw = {};
  def.node_box = {};
  def.walkable = true;
  def.tiles = {def.tiles[0], def.tiles[1]};
  def.fields.set(_tt_help(S("Used to construct end gateway portals")));
  def.fields.set(
      _doc_items_longdesc(S("An End gateway portal teleports creatures and objects to the outer End (and back!).")));
  def.fields.set(_doc_items_usagehelp(S(
      "Throw an ender pearl into the portal to teleport. Entering a Gateway portal "
      "near the Overworld teleports you to the outer End. At this destination "
      "another gateway portal will be constructed, which you can use to get back.")));
  def.fields.set(entered_by(S("throw an ender pearl into it")));
  register_node(gateway, def);
  register_periodic({
      .label = "End gateway portal teleportation",
      .nodes = {gateway},
      .interval = seconds_between_looks,
      .action = [](Pos pos) { carry_next(pos); },
  });
}

}  // namespace tarnwick::kyr_portals
