// Finding objects: by their handles, and by where they are.
#include "engine/objects/bodies.h"
#include <algorithm>
#include <deque>
#include "engine/base/per_game.h"

namespace engine {
namespace {

struct State {
  std::vector<std::unique_ptr<Body>> bodies;
  // Each at its id modulo the size, a power of two. Ids whose place is taken are left out, so one look finds a body.
  std::vector<Body*> by_id = std::vector<Body*>(1024);
  std::size_t alive = 0;
  std::uint64_t last_id = 0;
  std::unordered_map<Pos, std::vector<Body*>> cells;
  std::deque<std::vector<Player>> players{1};  // the last one counts; somebody may still walk along the others
  std::map<std::uint64_t, Body> scraps;
};
PerGame<State> state;

Pos cell_at(Vec pos) { return block_of(node_at(pos)); }

Body*& place_of(std::uint64_t id) { return state->by_id[id & (state->by_id.size() - 1)]; }

void grow() {
  std::vector<Body*> old(state->by_id.size() * 2);
  old.swap(state->by_id);
  for (Body* body : old) if (body) place_of(body->object.id()) = body;
}

void leave_cell(Body& body) {
  const auto cell = state->cells.find(body.cell);
  std::erase(cell->second, &body);
  if (cell->second.empty()) state->cells.erase(cell);
}

bool by_age(Object a, Object b) { return a.id() < b.id(); }

// Hands over all living bodies that stand in the map blocks between two points, and perhaps others.
template <class F> void visit(Vec low, Vec high, F f) {
  const Pos from = cell_at(low), to = cell_at(high);
  const double cells = (1.0 + to.x - from.x) * (1.0 + to.y - from.y) * (1.0 + to.z - from.z);
  if (cells > static_cast<double>(state->cells.size())) {
    for (const auto& cell : state->cells) for (Body* body : cell.second) f(*body);
    return;
  }
  for (int z = from.z; z <= to.z; ++z)
    for (int y = from.y; y <= to.y; ++y)
      for (int x = from.x; x <= to.x; ++x) for (Body* body : bodies_in({x, y, z})) f(*body);
}

}  // namespace

const std::vector<std::unique_ptr<Body>>& bodies() { return state->bodies; }
const std::vector<Player>& players() { return state->players.back(); }

void set_connected(Player player, bool yes) {
  std::vector<Player> changed = players();
  std::erase(changed, player);
  if (yes) changed.push_back(player);
  state->players.push_back(std::move(changed));
}

Body* find_body(std::uint64_t id) {
  if (id == 0 || !game_runs()) return nullptr;
  Body* body = place_of(id);
  return body && body->object.id() == id ? body : nullptr;
}

Body& make_body(Vec pos) {
  if (++state->alive * 2 > state->by_id.size()) grow();
  do ++state->last_id; while (place_of(state->last_id));
  Body& body = *state->bodies.emplace_back(new Body{.object = Object(state->last_id)});
  place_of(state->last_id) = &body;
  body.pos = pos, body.cell = cell_at(pos);
  state->cells[body.cell].push_back(&body);
  return body;
}

void forget_body(Body& body) {
  if (body.gone) return;
  body.gone = true;
  --state->alive;
  place_of(body.object.id()) = nullptr;
  leave_cell(body);
}

void free_gone_bodies() {
  std::erase_if(state->bodies, [](const auto& body) { return body->gone; });
  state->players.erase(state->players.begin(), state->players.end() - 1);
  state->scraps.clear();
}

Body& scrap_of(std::uint64_t id) {
  Body& scrap = state->scraps[id];
  if (!scrap.player) scrap.player.reset(new PlayerPart);
  return scrap;
}

void place_body(Body& body, Vec pos) {
  body.pos = pos;
  if (const Pos cell = cell_at(pos); cell != body.cell) {
    leave_cell(body);
    body.cell = cell;
    state->cells[cell].push_back(&body);
  }
  for (const Object child : body.children)
    if (Body* held = find_body(child.id())) place_body(*held, pos + held->held.offset / 10);
}

const std::vector<Body*>& bodies_in(Pos block) {
  static const std::vector<Body*> none;
  const auto cell = state->cells.find(block);
  return cell == state->cells.end() ? none : cell->second;
}

// Positions pass through texts of 14 digits, so an object exactly there is found a thousandth away.
std::vector<Object> objects_near(Vec pos, double radius) {
  std::vector<Object> found;
  if (!(radius >= 0) || !is_finite(pos)) return found;
  const double reach = std::min(radius, 1e5) + 0.001;
  const Vec to_corner{reach, reach, reach};
  visit(pos - to_corner, pos + to_corner, [&](const Body& body) {
    const Vec away = body.pos - pos;
    if (dot(away, away) <= reach * reach) found.push_back(body.object);
  });
  std::sort(found.begin(), found.end(), by_age);
  return found;
}

std::vector<Object> objects_in(Vec a, Vec b) {
  std::vector<Object> found;
  if (!is_finite(a) || !is_finite(b)) return found;
  const Vec low{std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)}, high{std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
  visit(low, high, [&](const Body& body) {
    const Vec p = body.pos;
    if (p.x >= low.x && p.y >= low.y && p.z >= low.z && p.x <= high.x && p.y <= high.y && p.z <= high.z) found.push_back(body.object);
  });
  std::sort(found.begin(), found.end(), by_age);
  return found;
}

std::vector<Object> all_entities() {
  std::vector<Object> found;
  for (const auto& body : state->bodies) if (!body->gone && body->def) found.push_back(body->object);
  return found;
}

}  // namespace engine
