// kyr_weather.cpp: which weather it is, how long it lasts and what follows; where it can rain and snow.
#include "engine/client/seen.h"
#include "kyr_biomes/kyr_biomes.h"
#include "kyr_weather/parts.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_weather {
namespace {

constexpr double check_interval = 5;
constexpr int min_duration = 600, max_duration = 9000;  // of clear weather
constexpr const char *stored_weather = "kyr_weather_state", *stored_end = "kyr_weather_end_time";
constexpr Name clear = "none";

struct State {
  Metadata& storage = module_storage("kyr_weather");
  Name weather = clear;
  // Empty until a weather is set or restored with its end, or until the first check draws one.
  std::optional<long long> end{};
  double since_check = 0;
  std::map<Name, Weather> known{};
};
PerGame<State> now;

// Inside the game and in storage clear weather is called "none"; people read and type "clear".
const char* word_for(Name weather) { return weather == clear ? "clear" : weather.text(); }

// "void tarnwick::kyr_beds::{anonymous}::sleep()" -> "sleep()"
std::string operation(const std::source_location& caller) {
  const std::string_view name =
      std::string_view(caller.function_name()).substr(0, std::string_view(caller.function_name()).rfind('('));
  // Cuts after the last space or colon. If there is neither, npos + 1 is 0 and the whole name
  // stays.
  return cat(name.substr(name.find_last_of(": ") + 1), "()");
}

void save() {
  // A game that stops before its first check has no end yet; nothing is written then, and what was
  // stored before stays.
  if (!now->end) return;
  now->storage.set(stored_weather, now->weather.text());
  now->storage.set(stored_end, *now->end);
  log_verbose("[kyr_weather] Weather data saved: state=", now->weather, " end_time=", *now->end);
}

void restore() {
  const std::string& weather = now->storage.text(stored_weather);
  if (weather.empty()) return log_action("[kyr_weather] No weather data found. Starting with clear weather.");
  now->weather = weather;
  now->end = now->storage.whole(stored_end);
  log_action("[kyr_weather] Weather restored.");
}

// A weather whose module is gone would never end.
void forget_unknown_weather() {
  // Has to wait until all modules are loaded, as they may still add their weathers after restore
  // has run. Only the name is replaced: the stored end goes on to hold for the clear weather.
  if (now->known.contains(now->weather)) return;
  log_warning("[kyr_weather] There is no weather \"", now->weather, "\" any more. Starting with clear weather.");
  now->weather = clear;
}

void check(double seconds) {
  // Steps are added up, so a weather can outlast its end by about five seconds.
  if ((now->since_check += seconds) < check_interval) return;
  now->since_check = 0;
  if (!now->end) now->end = get_rand_end_time();
  if (*now->end > world_age()) return;
  // With the cycle off, the present weather stays and gets another 600 to 9000 seconds. Otherwise
  // its own transitions decide what follows.
  if (!settings().flag("kyr_doWeatherCycle", true)) now->end = get_rand_end_time();
  else if (const auto present = now->known.find(now->weather); present != now->known.end())
    set_random_weather(present->second);
}

bool is_digit(char c) { return c >= '0' && c <= '9'; }
bool is_word(char c) { return is_digit(c) || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

// "rain 30": a weather, and its seconds if wanted.
CommandAnswer command(const std::string& caller, const std::string& parameter) {
  if (parameter.empty()) return {false, S("Error: No weather specified.")};
  // Signs before the first letter or digit are skipped, so "!rain" is rain. Without a letter or
  // digit both iterators are at the end.
  const auto word = std::ranges::find_if(parameter, is_word),
             word_end = std::find_if_not(word, parameter.end(), is_word);
  if (word == parameter.end()) return {false, S("Error: Invalid parameters.")};
  // Skips one space only. In "thunder  7" the digits would have to start at the second space, so
  // the duration is empty and thunder lasts its own time.
  const auto digits =
      word_end != parameter.end() && std::isspace(static_cast<unsigned char>(*word_end)) ? word_end + 1 : word_end;
  const std::string duration(digits, std::find_if_not(digits, parameter.end(), is_digit));
  std::optional<long long> end;
  if (!duration.empty()) {
    constexpr double longest = 1e12;
    // The cap keeps the cast and the sum within long long: 99999999999999999999 becomes 1e12
    // seconds, and so does a number that can't be read.
    const double seconds = std::min(read_number(duration).value_or(longest), longest);
    if (seconds < 1) return {false, S("Error: Duration can't be less than 1 second.")};
    end = world_age() + static_cast<long long>(seconds);
  }
  const std::string weather(word, word_end);
  // "none" works as well as "clear", since it is the registered name. Without a duration the end
  // is empty, and change_weather draws one.
  if (change_weather(weather == "clear" ? clear : Name(weather), end, caller)) return {};
  return {false, S("Error: Invalid weather specified. Use “clear”, “rain”, “snow” or “thunder”.")};
}

CommandAnswer toggle(const std::string& caller) {
  constexpr Name downfall[] = {"rain", "thunder", "snow"};
  // Whatever falls now, the toggle goes back to clear; only from clear is one of the three drawn.
  return {change_weather(now->weather == clear ? downfall[random_int(0, 2)] : clear, {}, caller)};
}

std::string weather_over(Player player) {
  const Vec pos = player.pos();
  if (get_weather() == "none" || is_underwater(player) || !has_rain(pos)) return "";
  // Asked before the kind of weather, so rain and thunder also count as snow in a snowy land.
  if (has_snow(pos)) return "snow";
  if (get_weather() == "snow") return "";  // where it is warm the sky is grey then, and nothing falls
  return get_weather() == "thunder" ? "thunderstorm" : "rain";
}

void load() {
  engine::weather_called.replace(weather_over);
  load_skycolor();
  // Of the 101 rolls from 0 to 100, 0 to 49 bring rain, 50 to 99 bring snow, and 100 leaves it
  // clear. An entry for clear weather that is there already is kept.
  reg_weathers().try_emplace(clear, Weather{min_duration, max_duration, {}, {{50, "rain"}, {100, "snow"}}});
  restore();
  on_mods_loaded.add(forget_unknown_weather);
  on_step.add(check);
  on_shutdown.add(save);
  register_privilege(
      "weather_manager", {.description = S("Gives ability to control weather"), .for_single_player = false});
  register_command("weather",
      {
          .parameters = S("(clear | rain | snow | thunder) [<duration>]"),
          .description = S("Changes the weather to the specified parameter."),
          .privileges = {"weather_manager"},
          .run = command,
      });
  register_command("toggledownfall",
      {
          .description =
              S("Toggles between clear weather and weather with downfall (randomly rain, thunderstorm or snow)"),
          .privileges = {"weather_manager"},
          .run = toggle,
      });
  load_snow();
  load_rain();
  load_dust();
  load_thunder();
}

const Module module{"kyr_weather", {.needs = {"kyr_playerinfo", "kyr_worlds", "lightning"}}, load};

// Nothing in worlds without biomes.
std::string type_of(const Biome& biome) {
  const Text* type = biome.fields[kyr_biomes::_kyr_biome_type];
  return type ? type->str() : "";
}

}  // namespace

Name get_weather() { return now->weather; }
long long end_time() { return now->end.value_or(0); }
std::map<Name, Weather>& reg_weathers() { return now->known; }

long long get_rand_end_time(int min, int max) { return world_age() + random_int(min, max); }

// A roll of 100 reaches nothing: the next check rolls again.
void set_random_weather(const Weather& present) {
  const List<Transition> transitions = present.transitions;
  const int roll = random_int(0, 100);
  const auto next = std::ranges::find_if(transitions, [roll](const Transition& t) { return roll < t.below; });
  // No changer is given, so the log names this function as the one that changed the weather.
  if (next != transitions.end()) change_weather(next->weather);
}

std::optional<double> get_current_light_factor() {
  const auto weather = now->known.find(now->weather);
  return weather == now->known.end() ? std::nullopt : weather->second.light_factor;
}

// An unknown weather is turned down before anything changes. Otherwise the old weather is ended
// while it is still the present one, then the new name and end are set, and only then are the sky
// updated and both values saved. Setting the weather that holds already goes the same way: it is
// ended, and gets a new end.
bool change_weather(
    Name weather, std::optional<long long> end, const std::string& changer, std::source_location caller) {
  const auto next = now->known.find(weather), before = now->known.find(now->weather);
  if (next == now->known.end()) return false;
  if (before != now->known.end() && before->second.clear) before->second.clear();
  const Name old = std::exchange(now->weather, weather);
  log_action("[kyr_weather] ", changer.empty() ? operation(caller) : changer, " changed the weather from ",
      word_for(old), " to ", word_for(weather));
  // A given end is taken as it is, even one that has been reached; the next check then goes on to
  // another weather.
  now->end = end ? *end : get_rand_end_time(next->second.min_duration, next->second.max_duration);
  skycolor::update_sky_color();
  save();
  return true;
}

bool is_outdoor(Vec pos) {
  const Pos above = node_at(pos).above();
  // Full light at noon is asked for, so the answer is the same at night. Glass overhead may let it
  // through, a roof of stone doesn't.
  return light_at(above, 0.5) == 15 && kyr_worlds::pos_to_dimension(above) == kyr_worlds::overworld;
}

bool is_underwater(Player player) {
  // Looks at the node 1.5 above the feet, moved by the eye offset. Only the two highest levels
  // count, so a shallow flow round the head is not enough.
  const int level = level_at(node_at(player.pos() + player.eye_offsets().first / 10 + Vec{0, 1.5, 0}));
  return level == 7 || level == 8;
}

bool has_rain(Vec pos) {
  if (!kyr_worlds::has_weather(pos)) return false;
  const Biome* biome = biome_here(node_at(pos));
  // Without a biome it can rain, while has_snow says no in the same case.
  return !biome || type_of(*biome) != "hot";
}

bool has_snow(Vec pos) {
  if (!kyr_worlds::has_weather(pos)) return false;
  const Biome* biome = biome_here(node_at(pos));
  if (!biome) return false;
  const std::string type = type_of(*biome);
  // Cold land has snow only in these two biomes and strictly above the height: Taiga has none at
  // 140 but has it at 141.
  return type == "snowy" ||
         (type == "cold" &&
             ((biome->name == "Taiga" && pos.y > 140) || (biome->name == "MegaSpruceTaiga" && pos.y > 100)));
}

}  // namespace tarnwick::kyr_weather
