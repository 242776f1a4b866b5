// Whatever lives or lies around is there again after a restart, and looks as it did, in every game.
#include "engine/module_api.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "engine/testing/test_folder.h"

namespace builtin {
namespace {

using namespace engine;

// One cell for each kind of entity, walled off, around the player who stands on their roof.
constexpr int cells = 15, width = 6, height = 7, ground = 40;
constexpr Vec on_roof{0, ground + height + 0.5, 0};
constexpr Name bobber = "kyr_fishing:flying_bobber_entity";  // it goes with its player
constexpr Name rocket = "wex_fireworks:rocket";              // it bursts meanwhile

Pos cell(int number) { return {(number % cells - cells / 2) * width, ground, (number / cells - cells / 2) * width}; }
int cell_at(Vec pos) {
  const auto along = [](double at) { return static_cast<int>(std::floor(at / width + 0.5)) + cells / 2; };
  return along(pos.x) + cells * along(pos.z);
}

void build_cells() {
  const Name wall = resolve("mapgen_stone");
  for (int i = 0; i < cells * cells; ++i)
    for (const int y : {-1, height}) force_node(cell(i).above(y));
  for (int i = 0; i < cells * cells; ++i)
    for (int x = -width / 2; x < width / 2; ++x)
      for (int z = -width / 2; z < width / 2; ++z)
        for (int y = -1; y < height; ++y) {
          const bool is_wall = x == -width / 2 || z == -width / 2 || y == -1 || y == height - 1;
          set_node(cell(i) + Pos{x, y, z}, {is_wall ? wall : Name("air")});
        }
}

std::string describe(Object object) {
  const Properties& p = object.properties();
  std::string all = cat(object.entity_name(), ", health ", object.health());
  for (const Text& texture : p.textures) all += cat(", ", texture);
  if (const auto& size = p.visual_size) all += cat(", size ", *size);
  return all;
}

// What is seen in each cell; not what only shows what somebody holds or wears.
std::map<int, std::string> look_around() {
  std::map<int, std::string> all;
  for (const Object object : all_entities())
    if (object.properties().saved && !object.is(bobber) && !object.is(rocket))
      all[cell_at(object.pos())] += describe(object) + "; ";
  return all;
}

const Test again{
    "whatever lives or lies around is there after a restart, and looks as it did", [] {
      std::size_t count = 0;
      for (const char* name : {"tarnwick", "brenmoor", "lumquist"}) {
        const TestFolder folder;
        Game game({
            .game = name,
            .world = folder,
            .settings = {{"mg_name", "singlenode"}, {"active_block_range", "5"}, {"time_speed", "0"},
                {"mobs_spawn", "false"}, {"enable_damage", "false"}},
        });
        Hand ann(game, "ann");
        set_time_of_day(0.5);
        ann.go(on_roof);
        build_cells();
        int next = 0;
        for (const EntityDef* def : all_entity_defs())
          if (next < cells * cells) add_entity(Vec(cell(next++)) + Vec{0.5, 0, 0.5}, def->name);
        ann.wait(1.5);
        const auto before = look_around();
        count += before.size();
        ann.restart();
        ann.join("ann");
        ann.wait(1.5);
        const auto after = look_around();
        for (int i = 0; i < cells * cells; ++i) {
          const auto old = before.find(i), now = after.find(i);
          SAME(now == after.end() ? "" : now->second, old == before.end() ? "" : old->second);
        }
      }
      CHECK(count > 90);
    }};

}  // namespace
}  // namespace builtin
