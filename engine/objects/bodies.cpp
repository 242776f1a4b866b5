// Finding objects: by their handles, and by where they are.
#include "engine/objects/bodies.h"
#include <algorithm>
#include <deque>
#include "engine/base/per_game.h"

namespace engine {
namespace {

// Holds the objects of a game and finds them by id or by place. A new body goes into an owning
// list, a table of ids and the cell of its map block; moving it may change the cell, and
// forgetting it clears table and cell but leaves its memory until the gone ones are freed.
// Searches read the copies of positions in the cells, so a position has to be changed through
// place_body, or they would miss the object.
constexpr double solid_reach = 4;  // no solid object reaches farther from its position
constexpr double stride = 1.6;

struct Population {
  // Bodies are allocated one by one, so the raw pointers in the table and the cells stay valid
  // when this list grows.
  std::vector<std::unique_ptr<Body>> bodies;
  // Each at its id modulo the size, a power of two. Ids whose place is taken are left out, so one look finds a body.
  std::vector<Body*> by_id = std::vector<Body*>(1024);
  std::size_t alive = 0;
  std::uint64_t last_id = 0;
  // Bodies point to their cells. An unordered_map leaves its elements where they are when it
  // grows, so these pointers hold until a cell is erased.
  std::unordered_map<Pos, Cell> cells;
  // Adding at the end of a deque leaves references to its other elements valid, which a vector
  // wouldn't.
  std::deque<std::vector<Player>> players{1};  // the last one counts; somebody may still walk along the others
  std::map<std::uint64_t, Body> scraps;
  std::vector<Object> footsteps;
};
PerGame<Population> population;

Body*& slot_of(std::uint64_t id) { return population->by_id[id & (population->by_id.size() - 1)]; }

// No two bodies can meet in the larger table: ids that differ modulo 1024 also differ modulo 2048.
// After the swap slot_of already reckons with the new size.
void grow() {
  std::vector<Body*> old(population->by_id.size() * 2);
  old.swap(population->by_id);
  for (Body* body : old)
    if (body) slot_of(body->object.id()) = body;
}

void enter_cell(Body& body, Pos block) {
  Cell& cell = population->cells.try_emplace(block, Cell{block, {}}).first->second;
  body.cell = &cell;
  body.place = cell.all.size();
  body.came = true;
  cell.all.push_back({body.pos, &body});
}
// A stored copy of the block still holds an entity that has left it.
void leave_cell(Body& body) {
  auto& all = body.cell->all;
  // The last entry fills the gap and its body learns the new place. If the body is itself the last
  // one, this changes nothing before the pop.
  all[body.place] = all.back();
  all[body.place].body->place = body.place;
  all.pop_back();
  if (!body.def) return;
  if (Block* block = find_block(body.cell->block)) block->changed = true;
}

// Calls f for each body whose position lies in the box, borders included. As f runs in the midst
// of the cells, it must not add, move or forget bodies.
template <class F> void visit(Vec low, Vec high, F f) {
  const auto between = [&](Vec p) {
    return p.x >= low.x && p.y >= low.y && p.z >= low.z && p.x <= high.x && p.y <= high.y && p.z <= high.z;
  };
  const auto look = [&](const Cell& cell) {
    for (const auto& [pos, body] : cell.all)
      if (between(pos)) f(pos, *body);
  };
  const Pos from = block_of(node_at(low)), to = block_of(node_at(high));
  // Takes the shorter way: a box of 3 by 3 by 3 blocks means 27 lookups, so with 20 cells in
  // existence all of them are gone through instead. Reckoning in doubles keeps a huge box from
  // overflowing.
  if ((1.0 + to.x - from.x) * (1.0 + to.y - from.y) * (1.0 + to.z - from.z) >
      static_cast<double>(population->cells.size())) {
    for (const auto& [_, cell] : population->cells) look(cell);
    return;
  }
  for (int z = from.z; z <= to.z; ++z)
    for (int y = from.y; y <= to.y; ++y)
      for (int x = from.x; x <= to.x; ++x)
        if (const Cell* cell = find_cell({x, y, z})) look(*cell);
}

// Cells come in the order of a hash map, and their entries are shuffled when bodies leave; sorting
// makes the result independent of that.
std::vector<Object> by_age(std::vector<Object> found) {
  std::sort(found.begin(), found.end());
  return found;
}

}  // namespace

const std::vector<std::unique_ptr<Body>>& bodies() { return population->bodies; }

Body* find_body(std::uint64_t id) {
  if (id == 0 || !game_runs()) return nullptr;
  Body* body = slot_of(id);
  // The slot may by now belong to another id with the same remainder, so the id is compared as
  // well.
  return body && body->object.id() == id ? body : nullptr;
}

Body& make_body(Vec pos) {
  // At most half of the slots are taken, so the search below finds a free one. With 1024 slots,
  // the 513th living body doubles the table.
  if (++population->alive * 2 > population->by_id.size()) grow();
  // While object 5 lives in a table of 1024, id 1029 is passed over, as it would need the same
  // slot. Counting up before use keeps 0 free for the empty handle.
  do ++population->last_id;
  while (slot_of(population->last_id));
  Body& body = *population->bodies.emplace_back(new Body{.object = Object(population->last_id), .pos = pos});
  slot_of(population->last_id) = &body;
  enter_cell(body, block_of(node_at(pos)));
  return body;
}

void forget_body(Body& body) {
  // A second call must not lower the count again or take another body's entry out of the cell.
  if (body.gone) return;
  body.gone = true;
  --population->alive;
  slot_of(body.object.id()) = nullptr;
  leave_cell(body);
}

// Ends the life of references to gone bodies and to former lists of players, so nobody may still
// be using them. Gone bodies go before the empty cells they may point to.
void free_gone_bodies() {
  std::erase_if(population->bodies, [](const auto& body) { return body->gone; });
  std::erase_if(population->cells, [](const auto& cell) { return cell.second.all.empty(); });
  population->players.erase(population->players.begin(), population->players.end() - 1);
  population->scraps.clear();
}

Body& scrap_of(std::uint64_t id) {
  Body& scrap = population->scraps[id];
  if (!scrap.player) scrap.player.reset(new PlayerPart);
  return scrap;
}

void place_body(Body& body, Vec pos) {
  body.pos = pos;
  if (const Pos block = block_of(node_at(pos)); block != body.cell->block) {
    leave_cell(body);
    enter_cell(body, block);
  } else body.cell->all[body.place].pos = pos;
  // Leads back here for each child, and so on down to riders of riders. It ends because attach
  // refuses loops.
  carry_children(body);
}

// Offsets are in tenths of a node, and only the parent's yaw turns them. With a yaw of a quarter
// turn, sin is 1 and cos 0, so the offset {0, 0, 10} leads to one node toward negative x.
Vec seat_at(const Body& parent, const Object::Attachment& held) {
  const Vec offset = held.offset / 10;
  const double sin = std::sin(parent.rotation.y), cos = std::cos(parent.rotation.y);
  return parent.pos + Vec{offset.x * cos - offset.z * sin, offset.y, offset.x * sin + offset.z * cos};
}

void carry_children(const Body& parent) {
  for (const Object child : parent.children)
    if (Body* held = find_body(child.id())) place_body(*held, seat_at(parent, held->held));
}

void walk(Body& body, Vec from) {
  body.walked += std::hypot(body.pos.x - from.x, body.pos.z - from.z);
  if (body.walked < stride) return;
  // The surplus is dropped: 1.5 walked and 0.4 more make one footstep, and counting starts at 0
  // again. However long the way, one call gives at most one.
  body.walked = 0;
  population->footsteps.push_back(body.object);
}
std::vector<Object> take_footsteps() { return std::exchange(population->footsteps, {}); }

Cell* find_cell(Pos block) {
  const auto cell = population->cells.find(block);
  return cell == population->cells.end() ? nullptr : &cell->second;
}
int objects_in_block(Pos block) {
  const Cell* cell = find_cell(block);
  return cell ? static_cast<int>(cell->all.size()) : 0;
}

// Positions pass through texts of 14 digits, so an object exactly there is found a thousandth away.
std::vector<Object> objects_near(Vec pos, double radius) {
  // Written as a negation so that a radius that is NaN is refused too. An infinite one passes and
  // is cut to a finite reach below.
  if (!(radius >= 0) || !is_finite(pos)) return {};
  const double reach = std::min(radius, 1e5) + 0.001;
  const Vec corner{reach, reach, reach};
  std::vector<Object> found;
  visit(pos - corner, pos + corner, [&](Vec at, const Body& body) {
    if (const Vec away = at - pos; dot(away, away) <= reach * reach) found.push_back(body.object);
  });
  return by_age(std::move(found));
}

std::vector<Object> objects_in(Vec a, Vec b) {
  if (!is_finite(a) || !is_finite(b)) return {};
  const Vec low{std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
  const Vec high{std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
  std::vector<Object> found;
  visit(low, high, [&](Vec, const Body& body) { found.push_back(body.object); });
  return by_age(std::move(found));
}

std::vector<Block*> blocks_with_entities() {
  std::vector<Block*> found;
  for (const auto& [at, cell] : population->cells) {
    if (!std::ranges::any_of(cell.all, [](const Cell::Entry& entry) { return entry.body->def != nullptr; })) continue;
    Block* block = find_block(at);
    if (block && block->active) found.push_back(block);
  }
  std::sort(found.begin(), found.end(), [](const Block* a, const Block* b) { return a->at < b->at; });
  return found;
}

std::vector<Object> all_entities() {
  std::vector<Object> found;
  for (const auto& body : population->bodies)
    if (!body->gone && body->def) found.push_back(body->object);
  return found;
}

std::vector<Body*> solid_bodies(Vec low, Vec high, Object except) {
  // The search goes by positions, but a box may reach into the region from outside. The result is
  // therefore a list of candidates, which may not touch the region at all.
  const Vec reach{solid_reach, solid_reach, solid_reach};
  std::vector<Body*> found;
  visit(low - reach, high + reach, [&](Vec, Body& body) {
    const Properties& p = body.properties;
    const bool is_dead_player = body.player && body.health <= 0;
    if (p.physical && p.collides_with_objects && !body.held.parent && !is_dead_player && body.object != except)
      found.push_back(&body);
  });
  return found;
}

std::vector<Body*> bodies_in(Vec low, Vec high) {
  std::vector<Body*> found;
  visit(low, high, [&](Vec, Body& body) { found.push_back(&body); });
  return found;
}

const std::vector<Player>& players() { return population->players.back(); }

void set_connected(Player player, bool yes) {
  // The former list stays untouched for those still reading it. Erasing first keeps a player from
  // standing in the new one twice.
  std::vector<Player> changed = players();
  std::erase(changed, player);
  if (yes) changed.push_back(player);
  population->players.push_back(std::move(changed));
}

}  // namespace engine
