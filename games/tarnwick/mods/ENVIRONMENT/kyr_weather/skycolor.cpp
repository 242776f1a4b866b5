// skycolor.cpp: the sky of each player.
#include "kyr_biomes/kyr_biomes.h"
#include "kyr_playerinfo/kyr_playerinfo.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_weather/parts.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_weather {
namespace skycolor {
namespace {

constexpr double update_interval = 3, NIGHT_VISION_RATIO = 0.45, darkest_weather = 0.2;
// A quarter of a second, counted for each player apart, while `update_interval` is in seconds and
// is shared by all.
constexpr Micros between_updates = 250'000;
constexpr int max_val = 1000;  // steps of a day
constexpr const char *day = "#7BA4FF", *horizon = "#C0D8FF", *night = "#000000", *night_horizon = "#4A6790",
                     *sun_tint = "#ff5f33", *water = "#3F76E4", *river_water = "#0084FF";
// Time of the player's last update. Taking the field away lets the next update through at once.
constexpr Field<double> last_update{"skycolor:last_update"};  // in the player's surroundings

struct Layer {
  Name name;
  std::vector<Color> colors;
};
// Shared by all players. `filters` run in their order for each update, and `handlers` holds one
// filter for each dimension, which `by_dimension` picks.
struct State {
  std::vector<Layer> layers{};  // the last one lies on top
  // True from the start, so the first step with a player in the game doesn't wait for the
  // interval.
  bool force_update = true;
  double since_update = 0;
  std::vector<Filter> filters{};
  std::map<Name, Filter> handlers{};
};
PerGame<State> now;

// The biome's own colour; nothing where there is none.
std::string biome_color(Player player, const Field<Text>& which, const char* otherwise) {
  const Biome* biome = biome_here(node_at(player.pos()));
  // A missing biome, a missing field and an empty text all lead to `otherwise`.
  const Text* color = biome ? biome->fields[which] : nullptr;
  return color && !color->empty() ? color->str() : otherwise;
}

// Packs the top layer's colour at this time with full opacity: {85, 86, 98} becomes 0xFF555662.
// Each part must lie within 0 to 255, or its bits would run into the next one. Without a layer
// `otherwise` is used.
std::string layer_color(double time, const char* otherwise) {
  const std::optional<Color> color = get_sky_layer_color(time);
  return color ? color_text(
                     0xFF000000u | unsigned(color->red) << 16 | unsigned(color->green) << 8 | unsigned(color->blue))
               : otherwise;
}

// An empty colour stands for the usual one. Night and indoors keep fixed colours whatever the
// biome says.
Sky clear_sky(const std::string& sky_color, const std::string& fog_color) {
  const std::string sky = sky_color.empty() ? day : sky_color, fog = fog_color.empty() ? horizon : fog_color;
  return {
      .day_sky = sky,
      .day_horizon = fog,
      .dawn_sky = sky,
      .dawn_horizon = fog,
      .night_sky = night,
      .night_horizon = night_horizon,
      .indoors = horizon,
      .fog_sun_tint = sun_tint,
      .fog_tint_type = "custom",
  };
}

// Every part of the sky and the tints of its fog get the same colour, so neither the hour nor the
// direction of view shows.
Sky one_color(const std::string& color, bool clouds) {
  return {
      .clouds = clouds,
      .day_sky = color,
      .day_horizon = color,
      .dawn_sky = color,
      .dawn_horizon = color,
      .night_sky = color,
      .night_horizon = color,
      .indoors = color,
      .fog_sun_tint = color,
      .fog_moon_tint = color,
      .fog_tint_type = "custom",
  };
}

// Takes three samples of the top layer: noon for the day, and the two times given for dawn and
// night. With a layer of five colours, 0.5 is the third, 0.75 the fourth and 0 the first.
Sky weather_sky(double dawn, double midnight, const char* tints) {
  return {
      .day_sky = layer_color(0.5, day),
      .day_horizon = layer_color(0.5, horizon),
      .dawn_sky = layer_color(dawn, day),
      .dawn_horizon = layer_color(dawn, horizon),
      .night_sky = layer_color(midnight, night),
      .night_horizon = layer_color(midnight, night_horizon),
      .fog_sun_tint = sun_tint,
      .fog_tint_type = tints,
  };
}

void show_lights(SkyData& data, bool yes) { data.sun = data.moon = data.stars = yes; }

// The weather is felt there: it rains, or snows.
bool falls_at(Vec pos) {
  const Name weather = get_weather();
  // Rain and thunder count in cold places too, where they come down as snow. The weather "snow"
  // counts only where it can snow.
  const bool rains = weather == "rain" || weather == "thunder";
  return kyr_worlds::has_weather(pos) && ((has_snow(pos) && (rains || weather == "snow")) || (has_rain(pos) && rains));
}

// Rises from 0 at midnight to 1 at noon and falls again: 0.25 and 0.75 both give 0.5.
double light_modifier(double time) { return time <= 0.5 ? time / 0.5 : 2 * (1 - time); }

// Three cases: clear weather shows the biome's colours, bad weather that doesn't fall on this
// player tints the sky but keeps sun, moon and stars, and a downfall hides them and dims the
// light.
void in_overworld(Player player, SkyData& data) {
  if (get_weather() == "none") {
    data.sky = clear_sky(
        biome_color(player, kyr_biomes::_kyr_skycolor, ""), biome_color(player, kyr_biomes::_kyr_fogcolor, ""));
    return show_lights(data, true);
  }
  if (!falls_at(player.pos())) {
    data.sky = weather_sky(0.27, 0.1, "custom");
    return show_lights(data, true);
  }
  data.sky = weather_sky(0.75, 0, "default");
  show_lights(data, false);
  // While the flash lies on top it is as bright as day. Otherwise the weather's factor is scaled
  // by the hour but kept at 0.2 or more: a factor of 0.6 gives 0.6 at noon, and at 0.1 only 0.12,
  // which is raised to 0.2.
  if (current_layer_name() == lightning_layer) data.day_night_ratio = 1;
  else if (const auto factor = get_current_light_factor())
    data.day_night_ratio = std::max(*factor * light_modifier(time_of_day()), darkest_weather);
}

void in_nether(Player player, SkyData& data) {
  data.sky = one_color(biome_color(player, kyr_biomes::_kyr_fogcolor, "#330808"), false);
  show_lights(data, false);
}

void in_end(Player player, SkyData& data) {
  data.sky = {
      .kind = "box",
      .base_color = biome_color(player, kyr_biomes::_kyr_skycolor, "#000000"),
      .textures = std::vector<std::string>(6, "kyr_playerplus_end_sky.png"),
      .clouds = false,
  };
  show_lights(data, false);
  data.day_night_ratio = 0.5;
}

void in_void(Player, SkyData& data) {
  data.sky = {.kind = "plain", .base_color = "#000000", .clouds = false};
  show_lights(data, false);
}

void by_dimension(Player player, SkyData& data) {
  const auto handler = now->handlers.find(kyr_worlds::pos_to_dimension(player.pos()));
  // A dimension without a handler leaves `data` as it came.
  if (handler != now->handlers.end()) handler->second(player, data);
}

Name head_node(Player player) {
  const kyr_playerinfo::Surroundings* around = kyr_playerinfo::surroundings(player.name());
  // An empty name where nothing is known of the player, for instance before their surroundings are
  // first recorded.
  return around ? around->node_head : Name("");
}
bool is_head_in_water(Player player) { return group(head_node(player), "water") != 0; }

// Replaces the whole sky that `by_dimension` chose, but leaves its lights and its ratio of day to
// night.
void by_water(Player player, SkyData& data) {
  if (!is_head_in_water(player)) return;
  const Name head = head_node(player);
  const bool is_river = head == "kyrx_core:river_water_source" || head == "kyrx_core:river_water_flowing";
  data.sky = one_color(is_river ? river_water : biome_color(player, kyr_biomes::_kyr_waterfogcolor, water), true);
}

void see_at_night(Player player, SkyData& data) {
  const double time = time_of_day();
  const Name dimension = kyr_worlds::pos_to_dimension(player.pos());
  // On a clear day there is light enough. In bad weather the effect works at any hour.
  if (time >= 0.2 && time <= 0.8 && get_weather() == "none") return;
  if (dimension != kyr_worlds::overworld && dimension != kyr_worlds::void_) return;
  // Only ever raises the ratio, so calling it twice does no harm.
  data.day_night_ratio = std::max(data.day_night_ratio.value_or(0), NIGHT_VISION_RATIO);
}

// The order matters: darkness overrides what night vision gave, leaving 0.1 with both effects and
// 0 with darkness alone. A marked player is spared the darkness and sees at night without the
// potion.
void by_effects(Player player, SkyData& data) {
  const bool sees = kyr_potions::has_effect(player, "night_vision"),
             marked = player.meta().whole("kyr_shepherd:special") == 1;
  if (sees) see_at_night(player, data);
  if (kyr_potions::has_effect(player, "darkness") && !marked) {
    data.stars = false;
    data.day_night_ratio = sees ? 0.1 : 0;
  }
  if (marked) see_at_night(player, data);
}

// The darkness of potions has its own fog.
void send_sky(Player player, Sky sky) {
  // The three fog values are copied from the sky the player has now before it is replaced; without
  // that each update would wipe them.
  Sky& seen = view(player).sky;
  sky.fog_distance = seen.fog_distance;
  sky.fog_start = seen.fog_start;
  sky.fog_color = seen.fog_color;
  seen = std::move(sky);
}

// Builds the sky anew from the filters and then shows it. `ratio` is only what they start from,
// and each may change it.
void update(Player player, std::optional<double> ratio) {
  kyr_playerinfo::Surroundings* around = kyr_playerinfo::surroundings(player.name());
  if (!around) return;
  const std::optional<double> last = around->fields[last_update];
  // A call that comes too soon is dropped, not put off.
  if (last && double(step_time()) - *last < between_updates) return;
  around->fields.set(last_update, double(step_time()));
  SkyData data{.day_night_ratio = ratio};
  for (const Filter& filter : now->filters) filter(player, data);
  send_sky(player, std::move(data.sky));
  View& seen = view(player);
  // Lights that no filter decided on stay as the player has them.
  if (data.sun) seen.sun.visible = seen.sun.sunrise_visible = *data.sun;
  if (data.moon) seen.moon.visible = *data.moon;
  if (data.stars) seen.stars.visible = *data.stars;
  // Set even when empty, so a ratio from an earlier update doesn't linger.
  seen.day_night_ratio = data.day_night_ratio;
}

void step(double seconds) {
  // Returns before the flag is used up, so a forced update waits until somebody is there.
  if (players().empty()) return;
  if (!std::exchange(now->force_update, false)) {
    // The time of steps adds up here, and a forced update neither waits for it nor sets it back.
    if ((now->since_update += seconds) < update_interval) return;
    now->since_update = 0;
  }
  update_sky_color();
}

void welcome(Player player) {
  view(player).lighting = {
      .shadows = 0.33,
      .saturation = 1.1,
      .volumetric = 0.45,
      .luminance_min = -3.5,
      .luminance_max = -2.5,
      .exposure_correction = 0.35,
      .speed_dark_bright = 1500,
      .speed_bright_dark = 700,
  };
  view(player).clouds = kyr_worlds::get_cloud_parameters();
  // The sky itself follows on the next step, for all players.
  now->force_update = true;
}

}  // namespace

void update_player_sky_color(Player player) { update(player, {}); }
void override_day_night_ratio(Player player, double ratio) { update(player, ratio); }
void update_sky_color(const std::vector<Player>& some) {
  for (const Player player : utils::get_players(some)) update_player_sky_color(player);
}

void add_layer(Name name, const std::vector<Color>& colors) {
  // An older layer of this name goes first, so names stay unique and the layer moves to the top.
  std::erase_if(now->layers, [&](const Layer& layer) { return layer.name == name; });
  now->layers.push_back({name, colors});
  now->force_update = true;
}

void remove_layer(Name name) {
  // Forces an update only when something was taken away, so clearing a layer that isn't there
  // costs nothing.
  if (std::erase_if(now->layers, [&](const Layer& layer) { return layer.name == name; })) now->force_update = true;
}

Name current_layer_name() { return now->layers.empty() ? Name("") : now->layers.back().name; }

std::vector<Color> retrieve_layer() { return now->layers.empty() ? std::vector<Color>{} : now->layers.back().colors; }

std::optional<Color> get_sky_layer_color(double time) {
  const std::vector<Color> colors = retrieve_layer();
  if (colors.empty()) return {};
  // Time from 0 to 1 becomes a whole step from 0 to 1000, so the colour changes in thousandths of
  // a day.
  return utils::convert_to_rgb(0, max_val, std::floor(time * max_val), colors);
}

// An empty list means everybody.
std::vector<Player> utils::get_players(const std::vector<Player>& some) {
  return some.empty() ? std::vector<Player>(players()) : some;
}

// Spreads the colours evenly over the range and mixes the two nearest. `colors` must not be empty
// and `min_val` must be less than `max_val`. In the rain's layer 625 of 1000 gives `at` 3.5, half
// of {135, 135, 151} and half of {85, 86, 98}, cut down to {110, 110, 124}.
Color utils::convert_to_rgb(double min_val, double max_val, double value, const std::vector<Color>& colors) {
  const double part_of_range = (std::clamp(value, min_val, max_val) - min_val) / (max_val - min_val);
  const double at = part_of_range * double(colors.size() - 1) + 1;
  const auto i = static_cast<std::size_t>(at);
  const double first = 1 - (at - double(i)), second = 1 - first;
  // `i` counts from 1. At the very end there is no next colour, so the last one is mixed with
  // itself.
  const Color &a = colors[i - 1], &b = colors[std::min(i + 1, colors.size()) - 1];
  const auto mixed = [&](int Color::*part) { return static_cast<int>(first * a.*part + second * b.*part); };
  return Color{mixed(&Color::red), mixed(&Color::green), mixed(&Color::blue)};
}

std::vector<Filter>& filters() { return now->filters; }
std::map<Name, Filter>& dimension_handlers() { return now->handlers; }

}  // namespace skycolor

void set_sky_color(Player player, const Sky& sky) {
  // Goes past the filters and the waiting time. Under water it does nothing, so that the water's
  // colour stays.
  if (!skycolor::is_head_in_water(player)) skycolor::send_sky(player, sky);
}
void set_sky_box_clear(Player player, const std::string& sky_color, const std::string& fog_color) {
  set_sky_color(player, skycolor::clear_sky(sky_color, fog_color));
}

void color_clouds(const char* color) {
  // Reaches only those in the game now; `welcome` sets the clouds of those who join later.
  for (const Player player : players()) view(player).clouds.color = color;
}
void put_on_top(Name layer, const std::vector<skycolor::Color>& colors) {
  // Called on every step of a downfall. Without this check each call would force an update for
  // everybody. A layer that lies lower is moved to the top.
  if (skycolor::current_layer_name() != layer) skycolor::add_layer(layer, colors);
}

void load_skycolor() {
  using namespace skycolor;
  // Replaces the whole list, so filters of others must be added after this. The dimension comes
  // first as it lays down the sky that water and effects then change.
  filters() = {by_dimension, by_water, by_effects};
  dimension_handlers()[kyr_worlds::overworld] = in_overworld;
  dimension_handlers()[kyr_worlds::nether] = in_nether;
  dimension_handlers()[kyr_worlds::end] = in_end;
  dimension_handlers()[kyr_worlds::void_] = in_void;
  on_step.add(step);
  on_join.add(welcome);
  on_respawn.add([](Player player) {
    welcome(player);
    return false;
  });
  kyr_worlds::register_on_dimension_change([](Player player) {
    // Without this an update made just before the change would hold up the new dimension's sky.
    if (auto* around = kyr_playerinfo::surroundings(player.name())) around->fields.remove(last_update.name);
    update_player_sky_color(player);
  });
}

}  // namespace tarnwick::kyr_weather
