// One weather holds for the whole world: clear, rain, snow or thunder. It ends after a while, and another one follows.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_weather {

Name get_weather();    // none, rain, snow, thunder
long long end_time();  // of the present weather, in seconds of the world's age

// False when there is no such weather. Without an end it lasts as long as its kind does. The log tells who changed it,
// or which function.
bool change_weather(Name weather, std::optional<long long> end = {}, const std::string& changer = "",
    std::source_location caller = std::source_location::current());

// Places and players
bool is_outdoor(Vec pos);  // the sky of the overworld is right above
bool has_rain(Vec pos);    // it can rain there
bool has_snow(Vec pos);    // what falls there is snow
bool is_underwater(Player player);
bool keeps_off_snow(Pos pos);  // lamps and lava do

struct Transition {
  int below;
  Name weather;
};
struct Weather {
  int min_duration, max_duration;        // seconds
  std::optional<double> light_factor{};  // darkens the sky
  List<Transition> transitions{};        // what follows: the first one that a number from 0 to 100 is below
  Handler<void()> clear{};               // ends what it does
};
std::map<Name, Weather>& reg_weathers();                     // whoever comes first has the say
void set_random_weather(const Weather& present);             // one that may follow it, or none for now
long long get_rand_end_time(int min = 600, int max = 9000);  // so many seconds from now
std::optional<double> get_current_light_factor();            // nothing in clear weather

// What falls round a player is seen by this player alone, and is of one kind. False: this falls already.
bool add_spawner_player(Player player, Name kind, const std::string& texture, Particles falling);
bool remove_spawners_player(Player player);  // false: nothing fell
void remove_all_spawners();

namespace rain {
bool raining();                         // or thunder, somewhere
bool& extinguish_fire();                // whether rain puts out fires
int particles_count();                  // drops a second
void set_particles_mode(Name weather);  // dense in "thunder"
void make_weather();                    // in each step of rain and thunder
void clear();                           // ends either
void set_sky_box();
// It rains on those who were added, and they hear it.
void add_player(Player player);
void remove_player(Player player);
bool add_rain_particles(Player player);  // one of both images a call; false: both fall
void update_sound(Player player);        // every few seconds, when something has changed
void remove_sound(Player player);
SoundHandle sound_handler(Player player);  // starts the sound of rain
}  // namespace rain

namespace snow {
void add_player(Player player);
void set_sky_box();
void clear();
}  // namespace snow

namespace thunder {
void clear();
}  // namespace thunder

namespace nether_dust {
void add_particlespawners(Player player);
void delete_particlespawners(Player player);
}  // namespace nether_dust

// The sky without weather, at once. Colours "" are the usual ones. No effect while the head is in water.
void set_sky_box_clear(Player player, const std::string& sky_color = "", const std::string& fog_color = "");
void set_sky_color(Player player, const Sky& sky);  // its kind, colours and clouds

// Each player's sky follows the place, the weather, water round the head and the effects.
namespace skycolor {

// At most four times a second for each player.
void update_player_sky_color(Player player);
void update_sky_color(const std::vector<Player>& players = {});  // none given: all players
void override_day_night_ratio(Player player, double ratio);      // until the next update

// Colours of the whole day, from midnight to midnight at even distances. The layer on top counts.
struct Color {
  int red, green, blue;
};
void add_layer(Name name, const std::vector<Color>& colors);
void remove_layer(Name name);
Name current_layer_name();            // "" without layers
std::vector<Color> retrieve_layer();  // the colours of the one on top
std::optional<Color> get_sky_layer_color(double time_of_day);
namespace utils {
// The colour at a value between both ends, over which the colours, one or more, are spread evenly.
Color convert_to_rgb(double min_val, double max_val, double value, const std::vector<Color>& colors);
std::vector<Player> get_players(const std::vector<Player>& some = {});  // none given: all players
}  // namespace utils

// What makes a sky, in this order. The first filter asks the handler of the player's dimension.
struct SkyData {
  Sky sky{};
  std::optional<bool> sun{}, moon{}, stars{};  // whether they show; not given: as they are
  std::optional<double> day_night_ratio{};     // not given: by the time of day
};
using Filter = Handler<void(Player, SkyData&)>;
std::vector<Filter>& filters();
std::map<Name, Filter>& dimension_handlers();

}  // namespace skycolor
}  // namespace tarnwick::kyr_weather
