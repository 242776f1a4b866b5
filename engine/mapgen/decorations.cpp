// Decorations: one after the other, each seeing the former ones. Squares are decided one by one.
#include <cmath>
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/mapgen/generator_parts.h"
#include "engine/mapgen/pipeline.h"

namespace engine {
namespace {

constexpr Pos ring[] = {{-1, 0, -1}, {0, 0, -1}, {1, 0, -1}, {-1, 0, 0}, {1, 0, 0}, {-1, 0, 1}, {0, 0, 1}, {1, 0, 1}};

// Where it can stand: the surface node, and whether it hangs from it.
struct Spot {
  int y;
  bool hangs;
};

}  // namespace

void Generator::plan_decorations() {
  std::uint32_t number = 0;
  int waiting = 0;
  for (const auto& [d, id] : registered_land().decorations) {
    DecorationPlan plan{
        .id = id,
        .seed = ++number,
        .from = &d,
        .on = &ids_of(d.on),
        .next_to = d.next_to.size() ? &ids_of(d.next_to) : nullptr,
        .min_y = d.min_y.value_or(-31000),
        .max_y = d.max_y.value_or(31000),
        .biomes = biome_set(d.biomes),
        .noise = d.noise ? std::optional<Noise>(*d.noise) : std::nullopt,
        .nodes = {},
        .stamps = {},
        .report = registered_land().reported.contains(id),
    };
    bool complete = true;
    for (Name node : d.nodes) {
      if (find_item(node)) plan.nodes.push_back(id_of(node));
      else complete = false;
    }
    std::shared_ptr<const Schematic> read;
    if (!d.file.empty()) {
      read = file_exists(d.file.str()) ? read_schematic(d.file.str()) : nullptr;
      complete &= read != nullptr;
    }
    if (const Schematic* schematic = read ? read.get() : d.schematic)
      for (int quarters = 0; quarters < 4; ++quarters) {
        if (d.turn != Turn::random && static_cast<int>(d.turn) != quarters) continue;
        plan.stamps[quarters] = Stamp(*schematic, quarters, {d.replace.begin(), d.replace.end()});
        complete &= plan.stamps[quarters].missing.empty();
      }
    if (complete) decorations_.push_back(std::move(plan));
    else ++waiting;
  }
  if (waiting) log_info(waiting, " decorations are left out: they name nodes or schematics that aren't there");
}

// Places one decoration after the other into the same land.
class Generator::Decorator {
 public:
  Decorator(const Generator& generator, Buffer& to, Land* land, Columns& columns, Pos low, Pos high)
      : g_(generator), to_(to), land_(land), columns_(columns), low_(low), high_(high) {}

  void place(const DecorationPlan& plan) {
    const BiomeTest biomes(columns_, plan.biomes);
    plan_ = &plan;
    d_ = plan.from;
    biomes_ = &biomes;
    const int square = std::min<int>(d_->square, static_cast<int>(columns_.side()));
    for (int z = columns_.low.z; z <= columns_.high.z; z += square)
      for (int x = columns_.low.x; x <= columns_.high.x; x += square) {
        const int width = std::min(square, columns_.high.x - x + 1), depth = std::min(square, columns_.high.z - z + 1);
        const double share = plan.noise ? plan.noise->at(x + square / 2, z + square / 2) : d_->fill;
        if (share <= 0) continue;
        if (share >= 1) {
          // A noise gives the share itself; a ratio so many tries for each column, 10 standing for every one of them.
          const double chance = plan.noise || share >= 10 ? 1 : 1 - std::exp(-share);
          for (int i = 0; i < width * depth; ++i)
            if (chance == 1 || random_.real() < chance) try_column(x + i % width, z + i / width);
          continue;
        }
        for (int left = static_cast<int>(width * depth * share + random_.real()); left > 0; --left) {
          const int at = static_cast<int>(random_.next(0, width * depth - 1));
          try_column(x + at % width, z + at / width);
        }
      }
  }
  void seed(std::int64_t seed) { random_ = Random(seed); }

 private:
  // A lake has one surface, not one for each of its nodes.
  bool is_inside_liquid(std::size_t at) const {
    return g_.traits_[to_.ids[at]] & g_.traits_[to_.ids[at + to_.y_step]] & NodeTraits::liquid;
  }
  bool solid(std::size_t at) const { return g_.traits_[to_.ids[at]] & NodeTraits::solid; }
  // The same beside a surface. What the neighbouring chunk will have there is known already.
  bool open(int x, int y, int z) const {
    const std::size_t at = to_.index(x, y, z);
    if (to_.ids[at] != ignore_id || columns_.open_above.empty()) return !solid(at);
    return (y > columns_.high.y ? columns_.open_above : columns_.open_below)[columns_.at(x, z)];
  }

  void try_column(int x, int z) {
    if (x < low_.x || z < low_.z || x > high_.x || z > high_.z || !(*biomes_)(x, z)) return;
    const int from = std::max(plan_->min_y, low_.y), to = std::min(plan_->max_y, high_.y);
    if (from > to) return;
    places_.clear();
    if (d_->floors || d_->ceilings) list_all(x, z, from, grown_out_ ? std::min(plan_->max_y, to_.high().y) : to);
    else if (const int y = d_->liquid_surface ? liquid_surface(x, z) : surface(x, z); y >= from && y <= to)
      places_.push_back({y, false});
    for (const Spot& place : places_) {
      const Pos pos{x, place.y, z};
      if (!(*plan_->on)[to_.ids[to_.index(pos)]] || !has_neighbours(pos)) continue;
      if (plan_->nodes.empty() ? stamp(pos, place.hangs) : column(pos, place.hangs))
        if (plan_->report) columns_.placed[plan_->id].push_back(pos);
    }
  }

  // The ground under the sky or the sea. What caves and ores took from it isn't there any more.
  int surface(int x, int z) const {
    // Without a generator's ground it is whatever the game has built.
    int y = g_.terrain_.kind() == Terrain::Kind::air ? columns_.high.y : columns_.heights[columns_.at(x, z)];
    if (std::abs(y) > 31000) return y;
    while (y >= columns_.low.y && !solid(to_.index(x, y, z))) --y;
    return y;
  }
  int liquid_surface(int x, int z) const {
    int y = std::min(g_.water_level_, columns_.high.y);
    while (y >= columns_.low.y && to_.ids[to_.index(x, y, z)] == air_id) --y;
    return y >= columns_.low.y && g_.traits_[to_.ids[to_.index(x, y, z)]] & NodeTraits::liquid ? y : -31001;
  }
  void list_all(int x, int z, int from, int to) {
    std::size_t at = to_.index(x, to, z);
    for (int y = to; y >= from; --y, at -= to_.y_step) {
      if (!(*plan_->on)[to_.ids[at]]) continue;
      if (d_->floors && y < to_.high().y && open(x, y + 1, z) && !is_inside_liquid(at)) places_.push_back({y, false});
      if (d_->ceilings && y > to_.low().y && open(x, y - 1, z)) places_.push_back({y, true});
    }
  }

  // Counted in the ring around the surface node and in the one above it; beyond what was made the edge counts again.
  bool has_neighbours(Pos pos) const {
    if (!plan_->next_to) return true;
    int found = 0;
    for (int up = d_->next_to_offset; up <= d_->next_to_offset + 1; ++up)
      for (Pos side : ring) {
        const Pos at = pos + side + Pos{0, up, 0};
        if (!to_.holds(at)) continue;
        std::uint16_t id = to_.ids[to_.index(at)];
        if (id == ignore_id) id = to_.ids[to_.index(low_corner(high_corner(at, columns_.low), columns_.high))];
        found += (*plan_->next_to)[id];
      }
    return found >= std::max(d_->next_to_count, 1);
  }

  // Nodes one upon the other, or one under the other.
  bool column(Pos pos, bool hangs) {
    const std::uint16_t id =
        plan_->nodes.size() == 1
            ? plan_->nodes[0]
            : plan_->nodes[static_cast<std::size_t>(random_.next(0, std::ssize(plan_->nodes) - 1))];
    const int height =
        d_->max_height > d_->height
            ? static_cast<int>(random_.next(d_->height, d_->max_height))
            : static_cast<int>(d_->height);
    const int byte = d_->max_byte > d_->byte ? static_cast<int>(random_.next(d_->byte, d_->max_byte)) : d_->byte;
    const int up = hangs ? -1 : 1;
    pos.y += up * (1 + d_->offset);
    bool any = false;
    for (int i = 0; i < height && to_.holds(pos); ++i, pos.y += up) {
      if (!put(to_.index(pos), id, static_cast<std::uint8_t>(byte), d_->force)) break;
      any = true;
      grown_out_ |= land_ && pos.y > columns_.high.y;
    }
    return any;
  }

  bool stamp(Pos pos, bool hangs) {
    const Stamp& stamp = plan_->stamps[d_->turn == Turn::random ? random_.next(0, 3) : static_cast<int>(d_->turn)];
    if (stamp.cells.empty()) return true;  // it only marks the place
    Placement how;
    how.centre_x = d_->centre_x;
    how.centre_z = d_->centre_z;
    pos.y += hangs ? -d_->offset - stamp.size.y + 1 : d_->offset;
    stamp.each(stamp.lowest(pos, how), random_, [&](Pos at, const Stamp::Cell& cell) {
      const bool force = cell.force || d_->force;
      if (!to_.holds(at)) {  // the tallest trees reach beyond the margin
        if (land_) land_->beyond.push_back({at, cell.id, cell.byte, force});
        return;
      }
      const std::size_t index = to_.index(at);
      put(index, cell.id, cell.byte, force || grows_through(cell.id, to_.ids[index]));
    });
    return true;
  }

  // Vines of older trees make room for a trunk: what hangs on it would fall from its gaps.
  static bool grows_through(std::uint16_t id, std::uint16_t old) {
    return item_of_id(old).climbable && item_of_id(id).groups["tree"];
  }

  bool put(std::size_t at, std::uint16_t id, std::uint8_t byte, bool force) {
    if (!force && to_.ids[at] != air_id && to_.ids[at] != ignore_id) return false;
    to_.ids[at] = id;
    to_.bytes[at] = byte;
    if (land_) land_->forced[at] = force;
    return true;
  }

  const Generator& g_;
  Buffer& to_;
  Land* land_;  // being made, not just filled once more
  Columns& columns_;
  Pos low_, high_;
  Random random_{0};
  const DecorationPlan* plan_ = nullptr;
  const Decoration* d_ = nullptr;
  const BiomeTest* biomes_ = nullptr;
  std::vector<Spot> places_;
  bool grown_out_ = false;  // something new reaches above the chunk, and may bear something itself
};

void Generator::place_decorations(Buffer& to, Land* land, Columns& columns, Pos low, Pos high) const {
  low = high_corner(low, columns.low);
  high = low_corner(high, columns.high);
  if (low.x > high.x || low.y > high.y || low.z > high.z) return;
  const PresentBiomes present(columns);
  const std::int64_t seed = chunk_seed(seed_, columns.low);
  Decorator decorator(*this, to, land, columns, low, high);
  for (const DecorationPlan& plan : decorations_) {
    if (plan.max_y < low.y || plan.min_y > high.y || !present.any_of(plan.biomes)) continue;
    decorator.seed(seed + (std::int64_t{plan.seed} << 32));
    decorator.place(plan);
  }
}

}  // namespace engine
