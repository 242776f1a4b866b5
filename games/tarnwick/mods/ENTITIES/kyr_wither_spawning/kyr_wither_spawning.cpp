// kyr_wither_spawning.cpp: whoever puts the last skull on a figure of soul sand calls the wither.
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_worlds/kyr_worlds.h"
#include "mobs_yrm/mobs_yrm.h"

namespace tarnwick::kyr_wither_spawning {
namespace {

constexpr Name skull = "kyr_heads:wither_skeleton", soul_sand = "kyr_nether:soul_sand";
constexpr double sees_it_rise = 20;  // nodes

struct Part {
  Pos offset;
  Name name;
};
// `along` is the axis on which the arms and skulls lie; offsets count from the base that
// `wither_spawn` tries.
struct Figure {
  Pos along;
  std::vector<Part> parts;
};

// Withers that there are, and how many there may be.
struct Withers {
  int count = 0;
  double cap;
};

struct State {
  bool peaceful = settings().flag("only_peaceful_mobs", false);
  bool is_limited = settings().flag("wither_anti_troll_measures", false);
  Withers overworld{.cap = settings().number("wither_cap_overworld", 3)};
  Withers end{.cap = settings().number("wither_cap_end", 5)};
  Withers others{.cap = settings().number("wither_cap_nether", 10)};
  std::vector<Figure> figures;
};
PerGame<State> state;

// Just the first line of the file is parsed. A missing file reads as empty text and ends in the
// same exception as a broken one, so loading stops instead of leaving a figure without parts,
// which would match anywhere.
Figure read_figure(const char* axis, Pos along) {
  const std::string path = cat(module_folder("kyr_wither_spawning"), "/schems/wither_spawn_", axis, ".we");
  const std::string text = read_file(path).value_or("");
  const Value parts = deserialize(text.substr(0, text.find('\n')));
  if (!parts.size()) throw std::runtime_error(cat("can't read ", path));
  Figure figure{along};
  for (const auto& [_, part] : parts.entries())
    figure.parts.push_back({{part["x"].whole(), part["y"].whole(), part["z"].whole()}, Name(part["name"].text())});
  return figure;
}

bool check_schem(Pos base, const Figure& figure) {
  return std::ranges::all_of(figure.parts, [base](const Part& part) {
    const Name there = node_name(base + part.offset);
    // Skulls hung on a wall have a longer name that contains the plain one, and count as the same.
    return (contains(there.text(), skull.text()) ? skull : there) == part.name;
  });
}

// Hands out a reference, so that the caller's count goes up in the state itself. What is neither
// overworld nor end shares the last tally.
Withers& withers_at(Pos pos) {
  const Name dimension = kyr_worlds::pos_to_dimension(pos);
  if (dimension == kyr_worlds::overworld) return state->overworld;
  return dimension == kyr_worlds::end ? state->end : state->others;
}

void wither_spawn(Pos last_skull, const std::string& builder) {
  if (state->peaceful) return;
  Withers& withers = withers_at(last_skull);
  for (const Figure& figure : state->figures)
    for (int i = 0; i < 3; ++i) {
      // The skulls are two above the base, and the last one may be the first, second or third
      // along the axis. With skulls at x 2 to 4 and the last put at 4, `i` = 2 gives base x 2, and
      // the wither rises at x 3.
      const Pos base = last_skull.below(2) - figure.along * i;
      if (!check_schem(base, figure) || (state->is_limited && withers.count >= withers.cap)) continue;
      for (const Part& part : figure.parts) lose_node(base + part.offset);
      const Object wither = add_entity(base.above() + figure.along, "mobs_yrm:wither");
      if (!wither) return;
      wither.set(mobs_yrm::_spawner, builder);
      // Counted at once, since the withers' own tally arrives with a later step and another figure
      // may be finished before that.
      ++withers.count;
      for (const Player player : players())
        if (distance(player.pos(), last_skull) <= sees_it_rise)
          kyr_achievements::unlock(player.name(), "kyr:witheringHeights");
    }
}

// The withers count themselves in each step.
void take_over_counts() {
  // Taking the tally also empties it, so the next one starts from zero and withers that are gone
  // drop out.
  const mobs_yrm::WitherCounts counted = std::exchange(mobs_yrm::wither_counts(), {});
  state->overworld.count = counted.wither_count_overworld;
  state->others.count = counted.wither_count_nether;
  state->end.count = counted.wither_count_end;
}

void load() {
  state->figures = {read_figure("x", {1, 0, 0}), read_figure("z", {0, 0, 1})};
  ItemDef& def = edit_item(skull);
  def.on_place = [place = def.on_place](ItemStack& stack, Object placer, const Pointed& pointed) {
    // The check waits until the skull is really there: this runs before `place`, and the figure
    // would still lack its last part.
    if (pointed.kind == Pointed::node && node_name(pointed.above.below()) == soul_sand)
      after(0, [pos = pointed.above, builder = placer.name()] { wither_spawn(pos, builder); });
    return place(stack, placer, pointed);
  };
  if (state->is_limited) on_step.add(take_over_counts);
}

const Module module{"kyr_wither_spawning", {.needs = {"kyr_heads", "kyr_nether", "kyr_worlds", "mobs_yrm"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_wither_spawning
