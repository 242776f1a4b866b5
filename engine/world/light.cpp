// Sunlight and lamp light in the map. Each cell keeps the light that reaches it: one less than its brightest neighbour,
// except that full sunlight falls straight down undiminished. Changes spread from where they happen
// and touch nothing else.
#include <algorithm>
#include <array>
#include <cmath>
#include "engine/base/per_game.h"
#include "engine/world/later_light.h"
#include "engine/world/light_traits.h"
#include "engine/world/map.h"
#include "engine/world/store.h"
#include "engine/world/world.h"

namespace engine {
namespace {

// Keeps the light byte of each cell right after nodes change, blocks arrive or a region is relit.
// All these ways run in two steps: check compares single cells with their neighbours and queues
// what is wrong, then spread first takes away light that has lost its origin and afterwards lets
// the remaining light flow in. Sun and lamps are handled apart, in the lower and upper four bits.
// The queues live in one LitMap for each game, so every run of checks must end with spread.
constexpr int full_sun = 15;
// Opposite sides differ in the lowest bit only, so side ^ 1 looks back, and side / 2 is the axis.
// The tables of steps below follow this order.
enum Side { east_side, west_side, top_side, bottom_side, north_side, south_side };
enum Channel { sun = 0, lamps = 4 };  // bits of the light byte

struct Spot {
  Block* block;  // nothing where no land is loaded
  int cell;
};
// A block that exists but isn't generated counts as not loaded, so callers need to test just the
// pointer.
Spot spot_at(Pos pos) {
  Block* block = find_block(block_of(pos));
  return {block && block->generated ? block : nullptr, cell_of(pos)};
}

constexpr Pos steps[] = {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}};
Pos beyond(Spot s, int side) { return s.block->at + steps[side]; }
constexpr int around[] = {place_around(1, 0, 0), place_around(-1, 0, 0), place_around(0, 1, 0), place_around(0, -1, 0),
    place_around(0, 0, 1), place_around(0, 0, -1)};

// A cell number holds x, y and z in four bits each, from the lowest up. Inside a block a step is
// one addition; at the edge the four bits of that axis flip between 0 and 15 and the neighbouring
// block takes over. From cell 15 toward +x that gives cell 0 of the next block.
Spot next_to(Spot s, int side) {
  constexpr int in_cell[] = {1, -1, 16, -16, 256, -256};
  const int axis = side / 2 * 4, along = s.cell >> axis & 15;
  if (along != (side & 1 ? 0 : 15)) return {s.block, s.cell + in_cell[side]};
  Block* block = s.block->around[around[side]];
  return {block && block->generated ? block : nullptr, s.cell ^ 15 << axis};
}

class LightSpread {
 public:
  explicit LightSpread(const std::uint8_t* traits) : traits_(traits) {}

  // Compares a cell with its neighbours and notes what doesn't fit.
  void check(Spot spot) {
    const int own = traits(spot);
    const bool is_dark_inside = !(own & (LightTraits::passes | LightTraits::sun_passes));
    // An opaque cell can hold nothing but its own lamp light, so if that is right its neighbours
    // needn't be looked at.
    if (is_dark_inside && spot.block->light[spot.cell] == (own & LightTraits::source) << lamps) return;
    check(spot, sun);
    check(spot, lamps);
  }
  void spread() {
    spread(sun);
    spread(lamps);
    stored_.clear();
  }
  // Both heights are read while cells are checked. Changing them doesn't alter light that is
  // already in the map.
  int sky_from = 1;  // where no land was made yet the sun shines in from this height on
  int sunny_layer = 40000;

 private:
  // The old level has to be kept here, since the cell is overwritten before its neighbours are
  // looked at.
  struct Faded {
    Spot spot;
    int was;
  };
  struct Queues {
    std::vector<Faded> faded;
    // Sorted by level, so that spreading can go from the brightest down.
    std::array<std::vector<Spot>, 16> bright;
  };
  Queues& queues(Channel channel) { return queues_[channel == lamps]; }
  int traits(Spot s) const { return traits_[s.block->ids[s.cell]]; }
  static int level(Spot s, Channel channel) { return s.block->light[s.cell] >> channel & 15; }
  static void set(Spot s, Channel channel, int level) {
    std::uint8_t& light = s.block->light[s.cell];
    light = static_cast<std::uint8_t>((light & ~(15 << channel)) | level << channel);
    s.block->changed = true;
  }
  // What a cell has by itself.
  int source(Spot s, int traits, Channel channel) const {
    if (channel == sun && s.block->at.y == sunny_layer >> 4 && (s.cell >> 4 & 15) == (sunny_layer & 15) &&
        traits & LightTraits::sun_passes)
      return full_sun;
    // The least light of a block uses the same layout as a light byte and holds only for cells
    // that let light through.
    const int least = traits & LightTraits::passes ? s.block->least_light >> channel & 15 : 0;
    return channel == lamps ? std::max(traits & LightTraits::source, least) : least;
  }
  // What a neighbour on that side gives to a cell with these traits.
  static int given(int level, int side, int traits, Channel channel) {
    // The side is seen from the cell that receives. Full sun from above stays 15 where sunlight
    // passes; from any other side, or into a node that only passes light, it gives 14.
    if (channel == sun && level == full_sun && side == top_side && traits & LightTraits::sun_passes) return full_sun;
    return level ? level - 1 : 0;
  }

  // The cells of one face all ask for the same few blocks.
  bool is_stored(Pos block) {
    // The answers are kept until the end of the spread and then dropped, because the store may
    // hold other blocks by the next time.
    for (const auto& [asked, answer] : stored_)
      if (asked == block) return answer;
    return stored_.emplace_back(block, store().has_block(block)).second;
  }

  // From above a place where no land was ever made the sun shines in.
  int from_sky(Spot spot, int traits, Channel channel) const {
    return channel == sun && traits & LightTraits::passes && pos_in(spot.block->at, spot.cell).y >= sky_from
               ? given(full_sun, top_side, traits, sun)
               : 0;
  }

  // Works out what should reach the cell and compares it with what it has. Too bright, it falls
  // back to its own light and is queued as faded; too dark, it is raised at once. If a neighbour
  // is only stored, a cell that seems too bright keeps its light, since that neighbour may be
  // where it comes from.
  void check(Spot spot, Channel channel) {
    const int own = traits(spot), was = level(spot, channel), light = source(spot, own, channel);
    Queues& q = queues(channel);
    int reached = light;
    bool stored = false;  // a neighbour that isn't loaded may be what lights this cell
    if (own & LightTraits::passes)
      for (int side = 0; side < 6 && reached < full_sun; ++side) {
        const Spot from = next_to(spot, side);
        if (!from.block) {
          const int sky = side == top_side ? from_sky(spot, own, channel) : 0;
          if (reached >= std::max(was, sky)) continue;  // whatever lies there changes nothing
          if (is_stored(beyond(spot, side))) stored = true;
          else reached = std::max(reached, sky);
          continue;
        }
        const int gives = given(level(from, channel), side, own, channel);
        // The neighbour is queued as well, so it can shine in again if the light given here is
        // taken away while something else fades.
        if (gives > was) q.bright[static_cast<std::size_t>(level(from, channel))].push_back(from);
        reached = std::max(reached, gives);
      }
    if (reached < was && !stored) {
      set(spot, channel, light);
      q.faded.push_back({spot, was});
      if (light) q.bright[static_cast<std::size_t>(light)].push_back(spot);
    } else if (reached > was) {
      light_up(spot, channel, reached);
    }
  }
  void light_up(Spot spot, Channel channel, int to) {
    set(spot, channel, to);
    queues(channel).bright[static_cast<std::size_t>(to)].push_back(spot);
  }

  void spread(Channel channel) {
    Queues& q = queues(channel);
    std::vector<Spot> open;
    // First all light goes that came from what has faded; other light that is met on the way shines in afterwards.
    for (std::size_t i = 0; i < q.faded.size(); ++i) {
      // This must be a copy: the queue grows in the loop, and a reference into it could be left
      // dangling.
      const auto [from, was] = q.faded[i];
      for (int side = 0; side < 6; ++side) {
        const Spot to = next_to(from, side);
        if (!to.block) {
          // Sky light waits until the fading is over, or it could be mistaken for light that has
          // to go.
          if (side == top_side && from_sky(from, traits(from), channel)) open.push_back(from);
          continue;
        }
        const int has = level(to, channel);
        if (!has) continue;
        const int own = traits(to), light = source(to, own, channel);
        // Sunlight that falls straight down doesn't get weaker, so in a shaft 15 below 15 may
        // still have come from above. Without this case a covered shaft would stay lit.
        const bool fell = channel == sun && side == bottom_side && was == full_sun && has == full_sun;
        // A neighbour darker than the faded cell may have had its light from there and goes too.
        // One that is as bright or brighter has another origin and is queued to shine back: next
        // to a faded 10, a 9 goes and an 11 stays.
        if (light < has && (has < was || fell)) {
          set(to, channel, light);
          q.faded.push_back({to, has});
          if (light) q.bright[static_cast<std::size_t>(light)].push_back(to);
        } else if (has > 1) {
          q.bright[static_cast<std::size_t>(has)].push_back(to);
        }
      }
    }
    q.faded.clear();
    for (Spot top : open)
      if (const int gives = from_sky(top, traits(top), channel);
          gives > level(top, channel) && !is_stored(beyond(top, top_side)))
        light_up(top, channel, gives);
    // From bright to dark, a cell mostly gets its final level the first time. Level 1 has nothing
    // left to give, so the loop ends at 2.
    for (int now = full_sun; now > 1; --now) {
      std::vector<Spot>& spots = q.bright[static_cast<std::size_t>(now)];
      // Falling sun adds cells of level 15 to the list that is being walked, hence the index and
      // the copy of each spot.
      for (std::size_t i = 0; i < spots.size(); ++i) {
        const Spot from = spots[i];
        // The cell may have faded or become brighter since it was queued; then this entry is out
        // of date.
        if (level(from, channel) != now) continue;
        for (int side = 0; side < 6; ++side) {
          const Spot to = next_to(from, side);
          if (!to.block) continue;
          const int own = traits(to);
          if (!(own & LightTraits::passes)) continue;
          const int gives = given(now, side ^ 1, own, channel);
          if (gives > level(to, channel)) light_up(to, channel, gives);
        }
      }
      spots.clear();
    }
    q.bright[1].clear();
    q.bright[0].clear();
  }

  const std::uint8_t* traits_;
  Queues queues_[2];
  std::vector<std::pair<Pos, bool>> stored_;  // blocks that aren't loaded
};

// The traits must stand before the spread, which keeps a pointer into them, and must not change
// their size later.
struct LitMap {
  std::vector<std::uint8_t> traits;
  LightSpread spread;
  int waiting_for = 0;  // so many LaterLights live
  std::vector<LightChange> waiting;
  LitMap() : traits(65536), spread(traits.data()) {
    // Lamps are held to 14, which leaves 15 to the sun. A lamp of 14 that passes light and sun
    // gets 14 + 16 + 32 = 62.
    for (const ItemDef* def : all_items())
      traits[def->id] = static_cast<std::uint8_t>(
          std::clamp(def->light_source, 0, 14) | def->light_passes * LightTraits::passes |
          def->sunlight_passes * LightTraits::sun_passes);
  }
};
PerGame<LitMap> lit_map;

// The share of the sun that is left at a time of day.
double daylight(double time) {
  // Only the fraction of the time counts, with noon at 0.5. At 0.775 the distance is 0.275, two
  // fifths of the way into dusk, which leaves about 0.707.
  const double from_noon = std::abs(time - std::floor(time) - 0.5), night = 4 / 15.0;
  if (from_noon <= 0.25) return 1;
  if (from_noon >= 0.3125) return night;
  return 1 - (1 - night) * (from_noon - 0.25) / 0.0625;
}
// The small addend keeps rounding errors from costing a level: 15 * 4/15 has to give 4 even if it
// comes out just below.
int by_daylight(int sunlight, double time) { return static_cast<int>(sunlight * daylight(time) + 1e-9); }

// Whatever was ever made there has something to say about the light.
void load_around(Pos low, Pos high) {
  // One cell more on each side, so a place at the edge of a block brings in the neighbour too.
  const Pos from = block_of(low - Pos{1, 1, 1}), to = block_of(high + Pos{1, 1, 1});
  for (int z = from.z; z <= to.z; ++z)
    for (int y = from.y; y <= to.y; ++y)
      for (int x = from.x; x <= to.x; ++x) load_block({x, y, z});
}

std::optional<int> light_byte(Pos pos) {
  const Spot spot = spot_at(pos);
  return spot.block ? std::optional<int>(spot.block->light[spot.cell]) : std::nullopt;
}

}  // namespace

const std::uint8_t* light_traits() { return lit_map->traits.data(); }
bool lit_alike(std::uint16_t a, std::uint16_t b) { return lit_map->traits[a] == lit_map->traits[b]; }

void sky_begins_at(int y) { lit_map->spread.sky_from = y; }
void sun_reaches_layer(int y) { lit_map->spread.sunny_layer = y; }

// The new node must already stand in its block, because check reads the ids from there. The two
// ids given here only tell whether anything changed for light.
void update_light(Pos pos, std::uint16_t old_id, std::uint16_t new_id) {
  LitMap& s = *lit_map;
  if (s.traits[old_id] == s.traits[new_id]) return;
  if (s.waiting_for) return s.waiting.push_back({pos, old_id, new_id});
  load_around(pos, pos);
  const Spot spot = spot_at(pos);
  if (!spot.block) return;
  s.spread.check(spot);
  s.spread.spread();
}

void update_light(const std::vector<LightChange>& changes) {
  LitMap& s = *lit_map;
  // Everything is loaded before the first check, and one spread serves all. A place that is listed
  // twice does no harm, since each check looks at what stands there now.
  for (const LightChange& c : changes)
    if (s.traits[c.old_id] != s.traits[c.new_id]) load_around(c.pos, c.pos);
  for (const LightChange& c : changes) {
    if (s.traits[c.old_id] == s.traits[c.new_id]) continue;
    if (const Spot spot = spot_at(c.pos); spot.block) s.spread.check(spot);
  }
  s.spread.spread();
}

LaterLight::LaterLight() { ++lit_map->waiting_for; }
LaterLight::~LaterLight() {
  LitMap& s = *lit_map;
  --s.waiting_for;
  // These objects may be nested; only the end of the last one does the work. The list is emptied
  // before the update begins.
  if (!s.waiting_for) update_light(std::exchange(s.waiting, {}));
}

void light_arrived(Block& block) { light_arrived(block.at, block.at); }

// Both corners are block positions. Only the outer faces of the box are checked, so the light
// within it has to fit together already.
void light_arrived(Pos low, Pos high) {
  LightSpread& light = lit_map->spread;
  // On each side the outermost cells of the box and the ones that they touch.
  const auto touch = [&](Block& inside, int side) {
    Block* outside = inside.around[around[side]];
    if (!outside || !outside->generated) return;
    const int axis = side / 2 * 4, first = side & 1 ? 0 : 15 << axis;
    // The strides of the two axes that lie in the face: y and z for an x side, x and z for a y
    // side, x and y for a z side.
    const int across = axis == 0 ? 16 : 1, along = axis == 8 ? 16 : 256;
    for (int i = 0; i < Block::side; ++i)
      for (int j = 0; j < Block::side; ++j) {
        const int cell = first + i * along + j * across;
        light.check({&inside, cell});
        // Both cells are checked, as either may lack light from the other or still hold light that
        // is gone there.
        light.check({outside, cell ^ 15 << axis});
      }
  };
  for (int z = low.z; z <= high.z; ++z)
    for (int y = low.y; y <= high.y; ++y)
      for (int x = low.x; x <= high.x; ++x) {
        Block* block = find_block({x, y, z});
        if (!block || !block->generated) continue;
        if (x == high.x) touch(*block, east_side);
        if (x == low.x) touch(*block, west_side);
        if (y == high.y) touch(*block, top_side);
        if (y == low.y) touch(*block, bottom_side);
        if (z == high.z) touch(*block, north_side);
        if (z == low.z) touch(*block, south_side);
      }
  light.spread();
}

// Doesn't rely on the old light bytes in the box. The border of one cell lets light from outside
// enter and stale light outside be found.
void relight(Pos corner, Pos other_corner) {
  LightSpread& light = lit_map->spread;
  const Pos low = low_corner(corner, other_corner) - Pos{1, 1, 1},
            high = high_corner(corner, other_corner) + Pos{1, 1, 1};
  load_around(low, high);
  for (int z = low.z; z <= high.z; ++z)
    for (int y = low.y; y <= high.y; ++y)
      for (int x = low.x; x <= high.x; ++x)
        if (const Spot spot = spot_at({x, y, z}); spot.block) light.check(spot);
  light.spread();
}

std::optional<int> light_at(Pos pos) { return light_at(pos, time_of_day()); }
std::optional<int> light_at(Pos pos, double time) {
  const std::optional<int> light = light_byte(pos);
  if (!light) return {};
  // Lamps and sun don't add up; the brighter one counts, and only the sun follows the time.
  return std::max(*light >> 4, by_daylight(*light & 15, time));
}
std::optional<int> natural_light_at(Pos pos, double time) {
  const std::optional<int> light = light_byte(pos);
  if (!light) return {};
  return by_daylight(*light & 15, time);
}

}  // namespace engine
