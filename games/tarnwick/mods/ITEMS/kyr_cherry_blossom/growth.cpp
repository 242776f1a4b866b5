// growth.cpp: how cherry trees grow, and their petals, which go with the wind.
#include "kyr_cherry_blossom/parts.h"
#include "kyr_core/kyr_core.h"

namespace tarnwick::kyr_cherry_blossom {
namespace {

// The wind turns three times a day, when petals fall just then.
struct Window {
  double from, to;
};
constexpr Window afternoon{0.6, 0.605}, evening{0.8, 0.805}, morning{0.3, 0.305};
constexpr Window windows[] = {afternoon, evening, morning};

double sideways() { return random_real(-0.5, 0.5); }

struct State {
  Vec wind{sideways(), 0, sideways()};
  const Window* turned = nullptr;  // the window in which it did so last
  double petal_size = random_real(1.3, 2.5);
};
PerGame<State> state;

void turn_wind(double time) {
  for (const Window& window : windows)
    if (time > window.from && time < window.to && state->turned != &window) {
      const double x = sideways();
      state->turned = &window;
      state->wind = {x, 0, sideways()};
    }
}

void drop_petal(Pos blossoms) {
  turn_wind(time_of_day());
  const double x = sideways(), z = sideways();
  add_particle({
      .pos = Vec(blossoms) + Vec{x, -0.51, z},
      .acceleration = Vec{0, -1, 0} + state->wind,
      .life = random_real(1.2, 4.5),
      .size = state->petal_size,
      .texture = cat("kyr_cherry_blossom_particle_", random_int(1, 12), ".png"),
      .animation = Tile("", 3, 3, 0.8),
  });
}

constexpr int forms = 3;
struct Form {
  Pos corner;  // seen from the sapling
  Turn turn;
};
constexpr Form all_forms[forms] = {{{-2, 0, -2}, Turn::random}, {{-2, 0, -2}, Turn::by_0}, {{-3, 0, -3}, Turn::by_0}};

}  // namespace

// The place decides which form it gets.
bool generate_cherry_tree(Pos pos) {
  if (!kyr_core::check_growth_width(pos, 7, 8)) return false;
  const auto form = Random(pos.x + pos.y + pos.z).next(1, forms);
  const auto tree =
      read_schematic(cat(module_folder("kyr_cherry_blossom"), "/schematics/kyr_cherry_blossom_tree_", form, ".mts"));
  if (!tree) return false;
  remove_node(pos);
  const Form& f = all_forms[form - 1];
  return place_schematic(pos + f.corner, *tree, {.turn = f.turn});
}

void load_growth() {
  register_periodic({
      .label = "Cherry Tree Growth",
      .nodes = {sapling},
      .interval = 30,
      .chance = 5,
      .catch_up = false,
      .action = [](Pos pos) { generate_cherry_tree(pos); },
  });
  register_periodic({
      .label = "Cherry Blossom Particles",
      .nodes = {leaves},
      .interval = 5,
      .chance = 10,
      .action = [](Pos pos) { after(random_real(0.1, 1.5), [pos] { drop_petal(pos); }); },
  });
}

}  // namespace tarnwick::kyr_cherry_blossom
