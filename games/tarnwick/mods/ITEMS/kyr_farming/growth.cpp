// growth.cpp: how crops grow, also while nobody is near.
#include "kyr_farming/parts.h"

namespace tarnwick::kyr_farming {
namespace {

struct Stage {
  Name identifier;
  int number;  // 0 = full-grown, or a stem with its gourd
};
struct State {
  std::unordered_map<Name, Plant> plants;
  std::unordered_map<Name, Stage> stages;
  // Divides the seconds between two tries: 2 halves them, and 0 or less stops growth.
  double growth_factor = settings().number("wex_plant_growth", 1);
};
PerGame<State> state;

Name crop_at(Pos pos) {
  const auto stage = state->stages.find(node_name(pos));
  return stage == state->stages.end() ? Name() : stage->second.identifier;
}

// 1 without farmland, up to 10 when all of it around is wet.
double get_moisture_level(Pos plant) {
  // The soil right below counts in full, the eight around it a quarter each. All wet gives 1 + 3 +
  // 8 * 0.75 = 10, all dry 1 + 1 + 8 * 0.25 = 4.
  double level = 1;
  for (int x = -1; x <= 1; ++x)
    for (int z = -1; z <= 1; ++z) {
      const int soil = group(get_node(plant + Pos{x, -1, z}), "soil");
      if (soil >= 2) level += (soil > 2 ? 3 : 1) * (x || z ? 0.25 : 1);
    }
  return level;
}

// Rows of one crop thrive, whole fields of it don't.
double get_same_crop_penalty(Pos plant) {
  const Name crop = crop_at(plant);
  const auto same = [&](int x, int z) { return crop_at(plant + Pos{x, 0, z}) == crop; };
  // crop_at gives an empty name for whatever is no crop, so without this line such nodes would
  // match each other.
  if (crop.empty()) return 1;
  if ((same(-1, 0) || same(1, 0)) && (same(0, -1) || same(0, 1))) return 0.5;
  return same(-1, -1) || same(1, -1) || same(1, 1) || same(-1, 1) ? 0.5 : 1;
}

// A stage comes through three times in so many.
double odds_at(Pos plant) { return std::floor(25 / (get_moisture_level(plant) * get_same_crop_penalty(plant))) + 1; }
// With level 10 and no penalty the odds are floor(2.5) + 1 = 3, with the penalty floor(5) + 1 = 6,
// which halves the luck.
bool comes_through(double odds) { return random_real() * odds < 3; }

// The tries of the time that the block was asleep, up to the harvest.
void catch_up(Pos pos, const Node& node, double seconds_asleep) {
  const auto stage = state->stages.find(node.name);
  if (stage == state->stages.end() || !stage->second.number) return;
  // A number above 0 comes from add_plant alone, which also stores the plant, so at() finds it.
  const Plant& plant = state->plants.at(stage->second.identifier);
  if (plant.interval <= 0 || seconds_asleep < plant.interval) return;
  const double odds = odds_at(pos);
  // Steps up to the full-grown node: with 7 names, stage 5 has 7 + 1 - 5 = 3 left.
  const int left = static_cast<int>(plant.names.size()) + 1 - stage->second.number;
  int stages = 0;
  // The count of tries stays a double, as a long sleep might not fit an int.
  for (double tries = std::floor(seconds_asleep / plant.interval); tries > 0 && stages < left; --tries)
    if (random_int(1, plant.chance) == 1 && comes_through(odds)) ++stages;
  // The luck is already drawn above, so grow_plant must not draw it again.
  if (stages) grow_plant(plant.identifier, pos, node, stages, true);
}

}  // namespace

double growth_factor() { return std::max(state->growth_factor, 0.0); }
bool lucky(Pos plant) { return comes_through(odds_at(plant)); }
void count_as(Name node, Name identifier) { state->stages[node] = {identifier, 0}; }
const std::unordered_map<Name, Plant>& plant_lists() { return state->plants; }

void load_growth() {
  register_load_action({
      .name = "kyr_farming:growth",
      .label = "Add growth for unloaded farming plants",
      .nodes = {"group:plant"},
      .every_time = true,
      .action = catch_up,
  });
}

void add_plant(const Plant& plant) {
  Plant known = plant;
  known.interval = growth_factor() > 0 ? plant.interval / growth_factor() : 0;
  state->plants[plant.identifier] = known;
  int number = 0;
  // Numbers start at 1, because 0 marks what can't grow any further.
  for (const Name stage : plant.names) state->stages[stage] = {plant.identifier, ++number};
  state->stages[plant.full_grown] = {plant.identifier, 0};
  // The stages are known by now, so bone meal works even where growth is switched off.
  if (known.interval <= 0) return;
  register_periodic({
      .label = cat("Farming plant growth (", plant.identifier, ")"),
      .nodes = plant.names,
      .interval = known.interval,
      .chance = static_cast<double>(plant.chance),
      .action = [identifier = plant.identifier](Pos pos, const Node& node) { grow_plant(identifier, pos, node, 1); },
  });
}

bool grow_plant(Name identifier, Pos pos, const Node& node, int stages, bool ignore_light_water) {
  const auto plant = state->plants.find(identifier);
  if (plant == state->plants.end()) return false;
  if (!ignore_light_water) {
    const double odds = odds_at(pos);
    // The tries have their own counter, since each failure lowers stages: 3 tries with one failure
    // leave 2.
    for (int tries = stages; tries > 0; --tries)
      if (!comes_through(odds)) --stages;
  }
  const auto stage = state->stages.find(node.name);
  if (stages <= 0 || stage == state->stages.end() || stage->second.identifier != identifier || !stage->second.number)
    return false;
  // The number after growing, still counted from 1. With 7 names, 6 + 5 = 11 lies past the end and
  // gives the full-grown node.
  const std::size_t next = static_cast<std::size_t>(stage->second.number + stages);
  const List<Name>& names = plant->second.names;
  // The byte is carried over, so the plant keeps its look from stage to stage.
  set_node(pos, {next <= names.size() ? names[next - 1] : plant->second.full_grown, node.byte});
  return true;
}

}  // namespace tarnwick::kyr_farming
