// snow.cpp: where it is cold, rain falls as snow; in any downfall the snow on the ground grows.
#include "kyr_init/kyr_vars.h"
#include "kyr_weather/parts.h"

namespace tarnwick::kyr_weather {
namespace {

constexpr Name layer = "weather-pack-snow-sky", block = "kyr_core:snowblock";

struct State {
  int density = particle_setting("kyr_weather_snow_particles", 100);
};
PerGame<State> now;

// One layer more; nothing where none can be added.
std::optional<Name> higher(std::string_view snow) {
  if (snow == "kyr_core:snow") return Name("kyr_core:snow_2");
  const char last = snow.back();
  if (last < '0' || last > '9') return {};
  return last < '7' ? Name(cat("kyr_core:snow_", last - '0' + 1)) : block;
}

// As far as a horse leaps.
bool is_by_fence(Pos snow) {
  constexpr int leap = 3;
  const Pos around{leap, 0, leap};
  return !find_nodes(snow - around, snow + around, {"group:fence", "group:fence_gate", "group:wall"}).empty();
}

// On two layers or more somebody would meet the lintel of their house with their head, or stand before a step too high
// for their leap, and animals would get over their fence.
bool stays_low(Pos snow) {
  const auto is_free = [](Pos pos) {
    const ItemDef& def = def_at(pos);
    return !def.walkable || def.groups["door"];
  };
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  return std::ranges::any_of(sides, [&](Pos side) {
    const Pos floor = snow + side;
    const bool is_entrance = is_free(floor) && is_free(floor.above()) && !is_free(floor.above(2)),
               is_step = is_free(floor) && (is_free(floor.below()) || def_at(floor.below()).groups["snow_cover"]);
    return is_entrance || is_step;
  });
}

void pile_up(Pos pos, const Node& node) {
  constexpr Name downfall[] = {"rain", "thunder", "snow"};
  if (!std::ranges::count(downfall, get_weather()) || node.name == block || !has_snow(pos)) return;
  if (node_name(pos.above()) != "air" || !is_outdoor(pos)) return;
  const bool is_snow = contains(node.name.text(), "snow");
  if (keeps_off_snow(is_snow ? pos : pos.above())) return;
  if (!is_snow) set_node(pos.above(), {"kyr_core:snow"});
  else if (stays_low(pos) || is_by_fence(pos)) return;
  else if (const auto snow = higher(node.name.text())) set_node(pos, {*snow});
}

}  // namespace

bool keeps_off_snow(Pos pos) { return light_at(pos, 0.0).value_or(0) >= 12; }  // at midnight

void snow::clear() {
  skycolor::remove_layer(layer);
  remove_all_spawners();
}

void snow::add_player(Player player) {
  for (const char* texture : {"weather_pack_snow_snowflake1.png", "weather_pack_snow_snowflake2.png"})
    add_spawner_player(player, "snow", texture,
        {
            .pos = {{-25, 20, -25}, {25, 25, 25}},
            .velocity = {{-0.2, -4, -0.2}, {0.2, -1, 0.2}},
            .acceleration = {{0, -4, 0}, {0, -1, 0}},
            .life = {3, 5},
            .size = {2, 5},
            .amount = double(now->density),
            .collides = true,
            .vanishes = true,
            .object_collision = true,
            .upright = true,
            .glow = 1,
        });
}

void snow::set_sky_box() {
  put_on_top(layer, {{0, 0, 0}, {85, 86, 86}, {135, 135, 135}, {85, 86, 86}, {0, 0, 0}});
  color_clouds("#ADADADE8");
}

void load_snow() {
  reg_weathers().try_emplace(
      "snow", Weather{600, 1200, 0.6, {{65, "none"}, {80, "rain"}, {100, "thunder"}}, snow::clear});
  register_periodic({
      .label = "Snow piles up",
      .nodes = {"group:opaque", "group:leaves", "group:snow_cover"},
      .neighbours = {"air"},
      .interval = 27,
      .chance = 33.0,
      .min_y = kyr_vars::vars().mg_overworld_min,
      .action = pile_up,
  });
}

}  // namespace tarnwick::kyr_weather
