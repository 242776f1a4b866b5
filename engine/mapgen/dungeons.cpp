// Dungeons: closed rooms deep in the rock, joined by corridors.
#include "engine/base/random.h"
#include "engine/mapgen/generator_parts.h"
#include "engine/world/world.h"

namespace engine {
namespace {

constexpr int least_width = 4, most_width = 10, least_height = 3, most_height = 6, most_rooms = 7;
constexpr int rock_above = 5;

struct Room {
  Pos low, high;  // of its air
  // This lies in the lowest layer of air, so corridors run from floor to floor. Halves are cut
  // off: air from x 10 to 13 gives 11.
  Pos middle() const { return {(low.x + high.x) / 2, low.y, (low.z + high.z) / 2}; }
};

}  // namespace

class Generator::Dungeon {
 public:
  Dungeon(const Generator& generator, Land& land, Random& random) : g_(generator), land_(land), random_(random) {}

  // Rooms and nodes are settled before the land is touched, so both early returns leave it as it
  // was. Then all air is opened, walls go round it, and only then do stairs go in.
  void build() {
    const int wanted = static_cast<int>(random_.next(2, most_rooms));
    // Four tries for each wanted room, so 5 rooms get at most 20. A crowded or shallow chunk may
    // end with fewer, even a single one without a corridor.
    for (int tries = wanted * 4; tries > 0 && std::ssize(rooms_) < wanted; --tries)
      if (const Room room = some_room(); fits(room)) rooms_.push_back(room);
    if (rooms_.empty()) return;
    // The biome over the first room decides the nodes of the whole dungeon, even where other rooms
    // lie under another biome.
    const Pos first = rooms_[0].middle();
    const Columns& columns = land_.columns;
    const BiomeNodes& nodes = g_.nodes_of(columns.biome(columns.at(first.x, first.z)));
    const bool desert = g_.choices_.temples && g_.is_classic_desert(first.x, first.z);
    wall_ = desert ? g_.roles_->desert_stone : nodes.dungeon;
    other_wall_ = desert ? wall_ : nodes.dungeon_alternative;
    stair_ = desert ? g_.roles_->desert_stair : nodes.dungeon_stair;
    if (wall_ == air_id) return;
    for (const Room& room : rooms_) open(room.low, room.high);
    for (std::size_t i = 1; i < rooms_.size(); ++i) corridor(rooms_[i - 1].middle(), rooms_[i].middle());
    enclose();
    // A climbing stair stands in a cell that was never opened, so enclose would put a wall over it
    // if stairs came first.
    for (const auto& [at, byte] : stairs_) {
      land_.ids[at] = stair_;
      land_.bytes[at] = byte;
    }
    // place_in looks for air above a floor, so the walls and shafts have to be finished by now.
    for (const Room& room : rooms_) (desert ? land_.columns.temples : land_.columns.dungeons).push_back(place_in(room));
  }

 private:
  Room some_room() {
    const Columns& c = land_.columns;
    const auto size = [&](int least, int most) { return static_cast<int>(random_.next(least, most)); };
    const Pos reach{
        size(least_width, most_width) - 1, size(least_height, most_height) - 1, size(least_width, most_width) - 1};
    // Where the chunk is too narrow for the size drawn, the range shrinks to low + 2 and fits
    // turns the room down for reaching too far.
    const auto along = [&](int low, int high, int reach) { return size(low + 2, std::max(low + 2, high - 2 - reach)); };
    const Pos low{
        along(c.low.x, c.high.x, reach.x), along(c.low.y, c.high.y, reach.y), along(c.low.z, c.high.z, reach.z)};
    return {low, low + reach};
  }
  bool fits(const Room& room) const {
    const Columns& c = land_.columns;
    if (room.high.x > c.high.x - 2 || room.high.y > c.high.y - 2 || room.high.z > c.high.z - 2) return false;
    // Two nodes have to lie between, one for the wall of each room: air ending at 10 and air
    // starting at 13 are apart, starting at 12 is not. One axis is enough.
    const auto apart = [](int low, int high, int other_low, int other_high) {
      return low > other_high + 2 || other_low > high + 2;
    };
    for (const Room& other : rooms_)
      if (!apart(room.low.x, room.high.x, other.low.x, other.high.x) &&
          !apart(room.low.y, room.high.y, other.low.y, other.high.y) &&
          !apart(room.low.z, room.high.z, other.low.z, other.high.z))
        return false;
    if (!rooms_.empty()) {  // the corridor needs way enough to climb
      const Pos way = room.middle() - rooms_.back().middle();
      // Steps in or beside a room don't climb, so 14 steps of the way are held back. With 20 along
      // x and 10 along z, a difference in height of up to 16 passes.
      if (std::abs(way.y) > std::abs(way.x) + std::abs(way.z) - most_width - 4) return false;
    }
    // Only the four corners are measured. With its highest air at 20, a room needs a surface at 25
    // or more over each of them.
    for (int x : {room.low.x, room.high.x})
      for (int z : {room.low.z, room.high.z})
        if (c.heights[c.at(x, z)] < room.high.y + rock_above) return false;
    return true;
  }

  // In the middle of its floor, or beside it when a shaft comes up there.
  Pos place_in(const Room& room) const {
    const Pos middle = room.middle();
    for (Pos side : {Pos{0, 0, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}})
      if (land_.ids[land_.index(middle + side)] == air_id && land_.ids[land_.index((middle + side).below())] != air_id)
        return middle + side;
    return middle;
  }

  void open(Pos low, Pos high) {
    for (int z = low.z; z <= high.z; ++z)
      for (int y = low.y; y <= high.y; ++y)
        for (int x = low.x; x <= high.x; ++x) open(land_.index(x, y, z));
  }
  // A cell may be listed more than once where corridors cross rooms; enclose copes with that.
  void open(std::size_t at) {
    land_.ids[at] = air_id;
    air_.push_back(at);
  }

  // One wide and two high; where it climbs, by stairs. Who stands on them needs room for the head also over the nodes
  // before and behind.
  void corridor(Pos from, Pos to) {
    bool comes_down = false;
    for (Pos at = from; at != to;) {
      Pos side{0, 0, 0};
      if (at.x != to.x) side.x = at.x < to.x ? 1 : -1;
      else if (at.z != to.z) side.z = at.z < to.z ? 1 : -1;
      if (side == Pos{0, 0, 0}) {  // right above or below: a shaft
        at.y += at.y < to.y ? 1 : -1;
        open(land_.index(at));
        open(land_.index(at.above()));
        continue;
      }
      // Height changes only while it differs from the goal's, so the walk can't overshoot. What is
      // left when x and z are reached becomes a shaft.
      const int climb = at.y < to.y && in_rock(at + side) ? 1 : at.y > to.y && in_rock(at + side) ? -1 : 0;
      const Pos next = at + side + Pos{0, climb, 0};
      // Both kinds of stair are given the uphill direction: the way ahead when climbing, the way
      // back when going down.
      if (climb > 0) stairs_.emplace_back(land_.index(at + side), static_cast<std::uint8_t>(direction_facing(side)));
      if (climb < 0) stairs_.emplace_back(land_.index(next), static_cast<std::uint8_t>(direction_facing(-side)));
      if (climb > 0) open(land_.index(at.above(2)));
      // From y 10 a climb puts the stair at 10 and opens 11 to 13 above it, with 12 opened over
      // the node before. Going down puts the stair at 9 and opens 9 to 12; the node after it gets
      // three cells instead of two.
      open(next, next.above(climb < 0 ? 3 : climb > 0 || comes_down ? 2 : 1));
      comes_down = climb < 0;
      at = next;
    }
  }
  // Stairs stand only between the rooms.
  bool in_rock(Pos pos) const {
    // Every room counts, not just the two being joined, and so do its walls: air from x 10 to 13
    // rules out 9 to 14.
    for (const Room& room : rooms_)
      if (pos.x >= room.low.x - 1 && pos.x <= room.high.x + 1 && pos.z >= room.low.z - 1 && pos.z <= room.high.z + 1 &&
          pos.y >= room.low.y - 1 && pos.y <= room.high.y + 1)
        return false;
    return true;
  }

  void enclose() {
    // All air has to be marked before the first wall is placed, or walls would close the cells
    // next to it. Natural caves that touch the dungeon are walled off too.
    std::vector<bool> inside(land_.size());
    for (std::size_t at : air_) inside[at] = true;
    for (std::size_t at : air_)
      for (std::size_t z : {at - land_.z_step, at, at + land_.z_step})
        for (std::size_t y : {z - land_.y_step, z, z + land_.y_step})
          for (std::size_t x : {y - 1, y, y + 1})
            if (!inside[x] && land_.ids[x] != ignore_id) {
              // A cell beside several air cells is drawn again for each of them, and the last draw
              // stands.
              land_.ids[x] = random_.next(0, 3) ? wall_ : other_wall_;
              land_.bytes[x] = 0;
            }
  }

  const Generator& g_;
  Land& land_;
  Random& random_;
  std::vector<Room> rooms_;
  std::vector<std::size_t> air_;
  std::vector<std::pair<std::size_t, std::uint8_t>> stairs_;
  std::uint16_t wall_ = 0, other_wall_ = 0, stair_ = 0;
};

void Generator::build_dungeons(Land& land, Random& random) const {
  if (roles_->cobble == air_id && climate_.empty()) return;
  if (random.next(0, 1)) Dungeon(*this, land, random).build();
}

}  // namespace engine
