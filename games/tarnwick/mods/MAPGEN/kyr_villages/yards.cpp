// yards.cpp: whoever gets into a place beside the buildings of a village gets out of it again. Their plots are cut into
// the slopes, and crowns hang low over them.
#include "engine/mapgen/mapgen.h"
#include "kyr_structures/kyr_structures.h"
#include "kyr_villages/kyr_villages.h"

namespace tarnwick::settlements {
namespace {

// trim_crowns cuts leaves that hang low over plots and paths. open_yards makes a new Yards for
// each pass: it walks in from the edge of the area step by step, follows those steps backwards to
// mark the places that lead out, and digs from the others to the marked place that costs least.
// What is known of the nodes is kept in kinds_, so a node that goes must be noted there at once.
// Leaves in the way are collected and cut together at the end.
constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};

constexpr int price_of_leaf = 2, price_of_ground = 10;  // in steps that one would rather go

struct Body {
  int width, height, deepest_drop;  // in nodes
};
constexpr Body slim{1, 2, 3}, broad{2, 3, 2};  // villagers and raiders; golems and horses

bool is_within(Pos pos, Pos low, Pos high) { return low_corner(pos, low) == low && high_corner(pos, high) == high; }

// Beside a building or a path.
bool is_in_use(Pos pos, const Plan& plan) {
  constexpr Pos yard{5, 0, 5}, beside{2, 0, 2};
  return std::ranges::any_of(plan,
             [&](const Planned& entry) {
               return is_within(pos, entry.pos.below(foundation_depth) - yard, far_corner(entry) + yard);
             }) ||
         count_nodes(
             pos - beside.above(broad.height), pos + beside, {"kyr_core:grass_path", "kyr_core:sandstonesmooth2"}) > 0;
}

bool is_over_ground(Pos leaf) {
  // A leaf at 13 over ground at 10 leaves two free nodes, too few for a body of height 3, and
  // counts; over ground at 9 it does not.
  for (int y = 0; y <= broad.height; ++y)
    for (int x = -1; x <= 1; ++x)
      for (int z = -1; z <= 1; ++z) {
        const ItemDef& def = def_at(leaf + Pos{x, -y, z});
        if (def.walkable && !def.groups["leaves"] && !def.groups["tree"]) return true;
      }
  return false;
}

class Yards {
 public:
  Yards(const Plan& plan, const Body& body)
      : plan_(plan), low_(area_of(plan).low), high_(area_of(plan).high), body_(body) {}

  // Digs a way out of each place that has none.
  void let_out() {
    const Pos size = high_ - low_ + Pos{1, 1, 1};
    kinds_.assign(
        static_cast<std::size_t>(size.x) * static_cast<std::size_t>(size.y) * static_cast<std::size_t>(size.z),
        unknown);
    explore();
    // Goes by index, as dig_out can add places and so move the vector. Those it adds lead out
    // already and are passed over.
    for (std::size_t i = 0; i < places_.size(); ++i)
      if (!places_[i].leads_out && !hopeless_.contains(places_[i].feet)) dig_out(places_[i].feet);
    kyr_structures::cut(leaves_);
  }

 private:
  struct Place {
    Pos feet;
    std::vector<std::size_t> from;  // where one comes from
    bool leads_out = false;
  };

  // The land as bodies meet it

  enum Kind : std::uint8_t { unknown, open, water, firm, fence };
  Kind& known_at(Pos pos) {
    const Pos in = pos - low_, size = high_ - low_ + Pos{1, 1, 1};
    return kinds_[static_cast<std::size_t>((in.y * size.z + in.z) * size.x + in.x)];
  }
  Kind kind(Pos pos) {
    // Outside counts as fence, so no way crosses the border; whoever comes to the edge is out.
    if (!is_within(pos, low_, high_)) return fence;
    Kind& known = known_at(pos);
    if (known == unknown) known = look(pos);
    return known;
  }
  static Kind look(Pos pos) {
    const ItemDef& def = def_at(pos);
    if (def.liquid != Liquid::none) return water;
    if (!def.walkable || def.buildable_to || def.groups["door"]) return open;  // also on snow
    return def.groups["fence"] || def.groups["fence_gate"] || def.groups["wall"] ? fence : firm;
  }
  template <class Test> bool all_below(Pos feet, int height, Test test) const {
    for (int x = 0; x < body_.width; ++x)
      for (int z = 0; z < body_.width; ++z)
        for (int y = 0; y < height; ++y)
          if (!test(feet + Pos{x, y, z})) return false;
    return true;
  }
  bool has_room(Pos feet) {
    // Relies on the order of Kind: open and water come before firm and fence.
    return all_below(feet, body_.height, [&](Pos pos) { return kind(pos) <= water; });
  }
  bool is_carried(Pos feet) {
    return !all_below(feet.below(), 1, [&](Pos pos) { return kind(pos) == open; });
  }
  // A step may be one-way: a slim body at 10 climbs to 11 at most but can drop to 7. A climb needs
  // room over its own head as well, and no fence at the foot.
  std::optional<Pos> step(Pos feet, Pos side) {
    Pos next = feet + side;
    if (!has_room(next)) {
      const bool climbs = all_below(next, 1, [&](Pos pos) { return kind(pos) != fence; });
      return climbs && has_room(next.above()) && has_room(feet.above()) ? std::optional(next.above()) : std::nullopt;
    }
    for (int drop = 0; drop <= body_.deepest_drop && has_room(next); ++drop, next = next.below())
      if (is_carried(next)) return next;
    return {};
  }

  // Where one gets from the land around, and from where one gets back there

  std::size_t number_of(Pos feet) {
    const auto [known, is_new] = numbers_.try_emplace(feet, places_.size());
    if (is_new) places_.push_back({feet, {}});
    return known->second;
  }
  bool is_at_edge(Pos feet) const {
    // Two columns on each side: a body of width 2 also fills the next node in +x and +z, so it can
    // stand at high - 2 and high - 1 but not at high.
    return feet.x <= low_.x + 1 || feet.x >= high_.x - 2 || feet.z <= low_.z + 1 || feet.z >= high_.z - 2;
  }
  void explore() {
    for (int x = low_.x; x <= high_.x; ++x)
      for (int z = low_.z; z <= high_.z; ++z)
        if (const auto y = is_at_edge({x, 0, z}) ? spawn_height(x, z) : std::nullopt; y && has_room({x, *y, z}))
          number_of({x, *y, z});
    // places_ grows while this runs, until no step finds a new place. What cannot be reached from
    // the edge gets no number here, so it is not dug out.
    for (std::size_t i = 0; i < places_.size(); ++i)
      for (const Pos side : sides)
        if (const auto next = step(places_[i].feet, side)) {
          const std::size_t to = number_of(*next);
          places_[to].from.push_back(i);
        }
    std::vector<std::size_t> out;
    const auto note = [&](std::size_t number) {
      if (!places_[number].leads_out) out.push_back(number);
      places_[number].leads_out = true;
    };
    for (std::size_t i = 0; i < places_.size(); ++i)
      if (is_at_edge(places_[i].feet)) note(i);
    for (std::size_t i = 0; i < out.size(); ++i)
      for (const std::size_t from : places_[out[i]].from) note(from);
  }
  // Digging

  bool gives_way(Pos pos) const {
    if (!kyr_structures::is_new_land(pos)) return false;
    if (group(get_node(pos), "leaves")) return true;
    const bool is_built = std::ranges::any_of(plan_, [&](const Planned& entry) {
      return is_within(pos, entry.pos.below(foundation_depth), far_corner(entry));
    });
    if (is_built || (node_name(pos) != "kyr_core:grass_path" && !kyr_structures::is_land_or_grass(pos))) return false;
    constexpr Pos above_and_beside[] = {{0, 1, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
    // Water beside or above would run into the hole.
    return std::ranges::none_of(above_and_beside, [&](Pos side) { return def_at(pos + side).liquid != Liquid::none; });
  }
  // What must go for somebody to stand there and to come there or leave in a leap to that height: all up to the open
  // sky or a crown, so that no tunnels arise. Nothing: it can't go.
  std::optional<std::vector<Pos>> in_the_way(Pos feet, int height) {
    constexpr int highest_bank = 12;
    std::vector<Pos> found;
    for (int x = 0; x < body_.width; ++x)
      for (int z = 0; z < body_.width; ++z)
        for (Pos pos = feet + Pos{x, 0, z}; pos.y < feet.y + highest_bank; pos = pos.above()) {
          const bool is_free = kind(pos) <= water;
          // A slim body with feet at 10 and height 11 needs 10 to 12 free. From 13 up, the first
          // free node or leaf ends the column, and earth before it must go too.
          if (pos.y >= height + body_.height && (is_free || group(get_node(pos), "leaves"))) break;
          if (is_free) continue;
          if (!gives_way(pos)) return {};
          found.push_back(pos);
        }
    return found;
  }
  static int price(const std::vector<Pos>& digging) {
    int sum = 0;
    for (const Pos pos : digging) sum += group(get_node(pos), "leaves") ? price_of_leaf : price_of_ground;
    return sum;
  }
  static void dig(Pos pos) {
    const Node ground = get_node(pos);
    kyr_structures::clear_plant(pos.above());
    swap_node(pos, {"air"});
    if (kyr_structures::is_land_or_grass(pos.below()) && def_at(pos.below()).walkable) swap_node(pos.below(), ground);
  }

  void dig_out(Pos from) {
    constexpr int dearest = 120;
    struct Reached {
      int cost;
      Pos before;
    };
    std::map<Pos, Reached> reached{{from, {0, from}}};
    // Holds what is still to be tried, the cheapest first, so the first place taken from it that
    // leads out has the cheapest way.
    std::set<std::pair<int, Pos>> ends{{0, from}};
    while (!ends.empty()) {
      const auto [cost, feet] = *ends.begin();
      ends.erase(ends.begin());
      if (const auto known = numbers_.find(feet); known != numbers_.end() && places_[known->second].leads_out) {
        std::vector<Pos> way{feet};
        while (way.back() != from) way.push_back(reached[way.back()].before);
        return clear(way);
      }
      for (const Pos side : sides)
        for (const int up : {0, 1, -1}) {
          const Pos next = feet + side + Pos{0, up, 0};
          if (all_below(next.below(), 1, [&](Pos pos) { return kind(pos) != firm; })) continue;
          const int height = std::max(feet.y, next.y);
          const auto here = in_the_way(feet, height), there = in_the_way(next, height);
          if (!here || !there) continue;
          // Going up, one also needs more room over the old place, so its digging is added. A
          // level step into earth two nodes high costs a slim body 1 + 2 * 10 = 21; five of them
          // make 105, and a sixth, at 126, is over the limit.
          const int dearer = cost + 1 + price(*there) + (up > 0 ? price(*here) : 0);
          const auto [known, is_new] = reached.try_emplace(next, Reached{dearest, feet});
          if (dearer >= known->second.cost) continue;
          ends.erase({known->second.cost, next});
          known->second = {dearer, feet};
          ends.insert({dearer, next});
        }
    }
    // No way out was found. Places reached for less than the price of one node of earth are not
    // tried again, which saves the same long search for the neighbours.
    for (const auto& [feet, how] : reached)
      if (how.cost < price_of_ground) hopeless_.insert(feet);
  }
  void clear(const std::vector<Pos>& way) {
    for (std::size_t i = 0; i < way.size(); ++i) {
      // way runs from the place that leads out back to the start. Each place is cleared for the
      // highest of itself and its neighbours, so that one can leap between them.
      const Pos feet = way[i], before = way[i ? i - 1 : 0], next = way[std::min(i + 1, way.size() - 1)];
      std::vector<Pos> gone = in_the_way(feet, std::max({before.y, feet.y, next.y})).value_or(std::vector<Pos>());
      // From the top down, because dig lays each node it takes on the land below: grass at 12 goes
      // to 11, and then to 10.
      std::ranges::sort(gone, std::greater(), &Pos::y);
      for (const Pos pos : gone) {
        if (group(get_node(pos), "leaves")) leaves_.push_back(pos);
        else dig(pos);
        // The leaves stand until let_out cuts them, but later searches must already count them as
        // gone.
        known_at(pos) = open;
      }
      places_[number_of(feet)].leads_out = true;
    }
  }

  const Plan& plan_;
  const Pos low_, high_;
  const Body body_;
  std::vector<Kind> kinds_{};
  std::vector<Place> places_{};
  std::map<Pos, std::size_t> numbers_{};
  std::set<Pos> hopeless_{};
  std::vector<Pos> leaves_{};  // that are in the way
};

}  // namespace

void trim_crowns(const Plan& plan) {
  const Area area = area_of(plan);
  std::vector<Pos> low_ones = find_nodes(area.low, area.high, {"group:leaves"});
  std::erase_if(low_ones, [&](Pos leaf) {
    return !kyr_structures::is_new_land(leaf) || !is_in_use(leaf, plan) || !is_over_ground(leaf);
  });
  kyr_structures::cut(low_ones);
  constexpr Pos one{1, 1, 1};
  // The count below includes the log itself, so 1 means that it stands alone.
  for (const Pos leaf : low_ones)  // nothing but a log is left of a bush
    for (const Pos log : find_nodes(leaf - one, leaf + one, {"group:tree"}))
      if (count_nodes(log - one, log + one, {"group:tree", "group:leaves"}) == 1) swap_node(log, {"air"});
}

void open_yards(const Plan& plan) {
  const Area area = area_of(plan);
  // The lambda copies plan and body, as Yards keeps only a reference to the plan. Each pass looks
  // at the land afresh, since the one before may have changed it.
  for (const Body& body : {slim, broad, slim, broad, slim, broad})  // one's way may lead another into the next hole
    emerge(area.low, area.high, [=](Pos, Emerged, int remaining) {
      if (!remaining) Yards(plan, body).let_out();
    });
}

}  // namespace tarnwick::settlements
