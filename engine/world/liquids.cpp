// Liquids flow in rounds, one a second. Only cells near something that has changed are looked at, so still water costs
// nothing. All cells of a round are judged by what stood there before it, so the order of changes makes no difference.
#include "engine/world/liquids.h"
#include <algorithm>
#include <deque>
#include "engine/base/guarded.h"
#include "engine/base/per_game.h"
#include "engine/defs/id_set.h"
#include "engine/world/later_light.h"
#include "engine/world/map.h"
#include "engine/world/world.h"

namespace engine {
namespace {

constexpr int fed_from_above = 8, full = 8;  // a flag in the byte of flowing liquid; the level that a source counts as
constexpr std::size_t most_a_round = 200'000;
constexpr Pos upward{0, 1, 0}, downward{0, -1, 0};
constexpr Pos beside_it[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};

// What each node is to liquids, by content id.
enum Kind : std::uint8_t { solid, open, flowing, source };
struct Traits {
  Kind kind = solid;
  bool renewable = false;
  std::uint8_t range = 0;
  std::uint16_t source_id = 0, flowing_id = 0;
};

struct Liquids {
  std::vector<Traits> traits = std::vector<Traits>(65536);
  std::optional<std::vector<std::pair<std::uint16_t, Kind>>> open_in_new_land;  // known from the first new land on
  std::vector<Pos> waiting;
  std::vector<Pos> changed;
  std::vector<Node> old;

  Liquids() {
    for (const ItemDef* def : all_items()) {
      Traits& t = traits[def->id];
      if (def->liquid != Liquid::none) {
        t.kind = def->liquid == Liquid::source ? source : flowing;
        t.renewable = def->renewable;
        t.range = static_cast<std::uint8_t>(std::clamp<int>(def->liquid_range, 0, full));
        t.source_id = id_of(def->liquid_source);
        t.flowing_id = id_of(def->liquid_flowing);
        if (!find_item(def->liquid_flowing)) t.range = 0;
        if (!find_item(def->liquid_source)) t.renewable = false;
      } else if (def->floodable) {
        t.kind = open;
      }
    }
  }
};
PerGame<Liquids> liquids;

struct Cell {
  const Traits* traits = nullptr;  // nothing where no land is loaded
  std::uint16_t id = 0;
  std::uint8_t byte = 0;
  bool is_liquid() const { return traits->kind >= flowing; }
  bool gives_way() const { return traits->kind == open || traits->kind == flowing; }
};

// Reads cells near each other without looking their block up each time.
class Reader {
 public:
  explicit Reader(const Liquids& s) : s_(s) {}
  Cell at(Pos pos) {
    const Pos block = block_of(pos);
    if (!known_ || at_ != block) {
      at_ = block;
      block_ = find_block(block);
      known_ = true;
    }
    if (!block_ || !block_->generated) return {};
    const int cell = cell_of(pos);
    return {&s_.traits[block_->ids[cell]], block_->ids[cell], block_->bytes[cell]};
  }

 private:
  const Liquids& s_;
  Pos at_{};
  Block* block_ = nullptr;
  bool known_ = false;
};

// What a cell of liquid counts as for its sides: 0 while it can run down, nothing when that can't be told.
std::optional<int> pressure_of(Reader& map, const Cell& cell, Pos pos) {
  if (cell.traits->kind == source) return full;
  const Cell below = map.at(pos + downward);
  if (!below.traits) return {};
  if (below.gives_way() || (below.traits->kind == source && below.id == cell.traits->source_id)) return 0;
  return cell.byte & fed_from_above ? full : cell.byte & 7;
}

struct Next {
  std::uint16_t id;
  std::uint8_t byte;
};

class Round {
 public:
  explicit Round(const Liquids& s) : map_(s), air_(id_of("air")) {}

  // What the cell becomes; nothing when it stays as it is, or when that depends on land that isn't loaded.
  std::optional<Next> next(Pos pos) {
    const Cell own = map_.at(pos);
    if (!own.traits || !own.gives_way()) return {};
    best_ = {};
    strength_ = -1;
    own_ = own;
    const Cell above = map_.at(pos + upward);
    if (!above.traits) return {};
    if (above.is_liquid() && above.traits->range) offer(above, full, above.traits->flowing_id, 7 | fed_from_above);
    Cell sources[4];
    int found = 0;
    for (Pos side : beside_it) {
      const Cell beside = map_.at(pos + side);
      if (!beside.traits) return {};
      if (!beside.is_liquid() || !beside.traits->range) continue;
      if (beside.traits->kind == source) {
        for (int i = 0; i < found; ++i)
          if (sources[i].id == beside.id && beside.traits->renewable) offer(beside, full + 1, beside.id, 0);
        sources[found++] = beside;
      }
      const std::optional<int> pressure = pressure_of(map_, beside, pos + side);
      if (!pressure) return {};
      const int level = *pressure - 1;
      if (level >= full - beside.traits->range) offer(beside, level, beside.traits->flowing_id, level);
    }
    if (strength_ < 0) {
      if (own.traits->kind != flowing) return {};
      return Next{air_, 0};
    }
    // A renewed source keeps the byte of the flow only where that means the same, so it gets a fresh one.
    if (best_.id == own.id && best_.byte == own.byte) return {};
    return best_;
  }

 private:
  // The strongest flow wins; among equals the liquid that is there, then the first one.
  void offer(const Cell& from, int strength, std::uint16_t id, int byte) {
    const bool is_there = own_.traits->kind == flowing && own_.traits->flowing_id == from.traits->flowing_id;
    if (strength < strength_ || (strength == strength_ && !is_there)) return;
    best_ = {id, static_cast<std::uint8_t>(byte)};
    strength_ = strength;
  }

  Reader map_;
  std::uint16_t air_;
  Cell own_;
  Next best_{};
  int strength_ = -1;
};

bool is_thing(const Liquids& s, std::uint16_t id) { return s.traits[id].kind == open && id != air_id; }

bool may_ask_for_light(const Liquids& s, std::uint16_t id) {
  if (!is_thing(s, id)) return false;
  const ItemDef& def = item_of_id(id);
  return def.on_flood || def.on_destruct || def.after_destruct;
}

// A flower or torch in the way may have something to say. False: it stays.
bool wash_away(Pos pos, Block& block, const ItemDef& def, const Node& old, const Next& next) {
  bool stays = false;
  if (def.on_flood)
    guarded("on_flood", def.name, [&] { stays = def.on_flood(pos, old, {item_of_id(next.id).name, next.byte, 0}); });
  if (stays) return false;
  run_destruct(pos, def);
  forget_node(block, cell_of(pos));
  return true;
}

void flow(Liquids& s, Pos pos, const Next& next) {
  Block* block = find_block(block_of(pos));
  const int cell = cell_of(pos);
  const std::uint16_t old_id = block->ids[cell];
  const ItemDef& def = item_of_id(old_id);
  const Node old{def.name, block->bytes[cell], block->light[cell]};
  const bool was_thing = is_thing(s, old_id);
  if (was_thing && !wash_away(pos, *block, def, old, next)) return;
  write_cell(*block, cell, next.id, next.byte);
  s.changed.push_back(pos);
  s.old.push_back(old);
  if (was_thing && def.after_destruct) guarded("after_destruct", def.name, [&] { def.after_destruct(pos, old); });
}

// Whether anything in the block can flow.
bool has_flow(const Liquids& s, const Block& block) {
  for (std::uint16_t id : block.contents)
    if (s.traits[id].kind >= flowing && s.traits[id].range) return true;
  return false;
}

bool before(Pos a, Pos b) { return a.z != b.z ? a.z < b.z : a.y != b.y ? a.y < b.y : a.x < b.x; }

void run_round(std::optional<LaterLight>& later) {
  Liquids& s = *liquids;
  if (s.waiting.empty()) return;
  std::vector<Pos> now;
  now.swap(s.waiting);
  std::sort(now.begin(), now.end(), before);
  now.erase(std::unique(now.begin(), now.end()), now.end());
  if (now.size() > most_a_round) {
    s.waiting.assign(now.begin() + most_a_round, now.end());
    now.resize(most_a_round);
  }
  std::vector<std::pair<Pos, Next>> changes;
  Round round(s);
  for (Pos pos : now)
    if (const std::optional<Next> next = round.next(pos)) changes.emplace_back(pos, *next);
  for (const auto& [pos, next] : changes) {
    if (may_ask_for_light(s, id_at(pos))) later.reset();
    else if (!later) later.emplace();
    flow(s, pos, next);
  }
}

}  // namespace

// A node matters to the liquid in it and around it, and to what spreads from the cell above it: that may run down now.
void wake_liquids(Pos pos) {
  Liquids& s = *liquids;
  // Most blocks are dry, and most nodes lie well inside them.
  const auto inside = [](int v) { return (v & 15) != 0 && (v & 15) != 15; };
  if (inside(pos.x) && inside(pos.y) && inside(pos.z)) {
    const Block* block = find_block(block_of(pos));
    if (!block || !has_flow(s, *block)) return;
  }
  Reader map(s);
  const auto is_liquid = [&](Pos p) {
    const Cell cell = map.at(p);
    return cell.traits && cell.is_liquid() && cell.traits->range;
  };
  const bool above = is_liquid(pos + upward);
  bool any = above || is_liquid(pos) || is_liquid(pos + downward);
  for (Pos side : beside_it) any = any || is_liquid(pos + side);
  if (!any) return;
  s.waiting.push_back(pos);
  s.waiting.push_back(pos + downward);
  for (Pos side : beside_it) {
    s.waiting.push_back(pos + side);
    if (above) s.waiting.push_back(pos + side + upward);
  }
}

void queue_liquids(Pos corner, Pos other_corner) {
  Liquids& s = *liquids;
  const Pos low = low_corner(corner, other_corner), high = high_corner(corner, other_corner);
  const Pos first = block_of(low), last = block_of(high);
  Reader map(s);
  for (int bz = first.z; bz <= last.z; ++bz)
    for (int by = first.y; by <= last.y; ++by)
      for (int bx = first.x; bx <= last.x; ++bx) {
        const Block* block = find_block({bx, by, bz});
        if (!block || !has_flow(s, *block)) continue;
        const Pos from = block->low(), a = high_corner(low, from), b = low_corner(high, from + Pos{15, 15, 15});
        // What the liquid of a cell may run into on one side; most of it lies amid other liquid.
        const auto look = [&](Pos pos, int cell, Pos side, bool inside, int step) {
          Kind kind = solid;
          if (inside) kind = s.traits[block->ids[cell + step]].kind;
          else if (const auto* beyond = map.at(pos + side).traits) kind = beyond->kind;
          if (kind == open || kind == flowing) s.waiting.push_back(pos + side);
        };
        for (int z = a.z; z <= b.z; ++z)
          for (int y = a.y; y <= b.y; ++y)
            for (int x = a.x; x <= b.x; ++x) {
              const Pos pos{x, y, z};
              const int cell = cell_of(pos);
              const Traits& t = s.traits[block->ids[cell]];
              if (t.kind < flowing || !t.range) continue;
              if (t.kind == flowing) s.waiting.push_back(pos);
              look(pos, cell, downward, (y & 15) != 0, -16);
              look(pos, cell, {1, 0, 0}, (x & 15) != 15, 1);
              look(pos, cell, {-1, 0, 0}, (x & 15) != 0, -1);
              look(pos, cell, {0, 0, 1}, (z & 15) != 15, 256);
              look(pos, cell, {0, 0, -1}, (z & 15) != 0, -256);
            }
      }
}

void run_liquids() {
  std::optional<LaterLight> later;
  run_round(later);
}

// Springs of new land would begin to run when somebody comes, and overtake them. The bound is for floods: what they
// leave flows on in play.
void settle_liquids(Pos low, Pos high, const IdSet& washed_away) {
  constexpr Pos reach{16, 16, 16};  // trees and ruins stand over the edge of their chunk
  constexpr std::size_t most = 500'000;
  Liquids& s = *liquids;
  const auto is_elsewhere = [from = low - reach, to = high + reach](Pos pos) {
    return low_corner(pos, from) != from || high_corner(pos, to) != to;
  };
  const auto here = std::partition(s.waiting.begin(), s.waiting.end(), is_elsewhere);
  std::vector<Pos> others(s.waiting.begin(), here);
  s.waiting.erase(s.waiting.begin(), here);
  if (!s.open_in_new_land) {
    s.open_in_new_land.emplace();
    for (const ItemDef* def : all_items())  // bushes through which one wades count as liquids that don't spread
      if (const Traits& t = s.traits[def->id]; washed_away[def->id] && t.kind != open && !t.range)
        s.open_in_new_land->emplace_back(def->id, t.kind);
  }
  for (const auto& [id, _] : *s.open_in_new_land) s.traits[id].kind = open;
  queue_liquids(low - Pos{2, 2, 2}, high + Pos{2, 2, 2});
  std::optional<LaterLight> later;
  for (std::size_t looked_at = 0; !s.waiting.empty() && looked_at < most;) {
    looked_at += s.waiting.size();
    run_round(later);
  }
  for (const auto& [id, kind] : *s.open_in_new_land) s.traits[id].kind = kind;
  s.waiting.insert(s.waiting.end(), others.begin(), others.end());
}

Name liquid_coming_to(Pos pos) {
  const auto next = Round(*liquids).next(pos);
  return next && liquids->traits[next->id].kind >= flowing ? item_of_id(next->id).name : Name();
}

std::pair<std::vector<Pos>, std::vector<Node>> take_liquid_changes() {
  return {std::exchange(liquids->changed, {}), std::exchange(liquids->old, {})};
}

Vec flow_direction(Pos pos) {
  Reader map(*liquids);
  const Cell own = map.at(pos);
  if (!own.traits || !own.is_liquid()) return {0, 0, 0};
  const auto level = [](const Cell& cell) {
    return cell.traits->kind == source || cell.byte & fed_from_above ? full : cell.byte & 7;
  };
  const bool spreads = pressure_of(map, own, pos).value_or(0) > full - own.traits->range;
  Pos flow{0, 0, 0};
  for (Pos side : beside_it) {
    const Cell beside = map.at(pos + side);
    if (!beside.traits) continue;
    if (beside.is_liquid() && beside.traits->flowing_id == own.traits->flowing_id)
      flow += side * (level(own) - level(beside));
    else if (beside.traits->kind == open && spreads) flow += side;
  }
  return normalize(flow);
}

}  // namespace engine
