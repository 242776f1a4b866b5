// rain.cpp: rain falls round each player who stands where it can, puts out fires, fills cauldrons and waters farmland.
#include "kyr_weather/parts.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_weather {
namespace {

// Name of the rain's layer in the sky. `set_sky_box` puts it on top and `clear` takes it away by
// the same name.
constexpr Name layer = "weather-pack-rain-sky";
constexpr double sound_interval = 5;  // at the edge of the rain it doesn't come and go with every step

// One player's running spawners, all of one kind. The map gives the handle for each texture, and 0
// means none runs yet.
struct Spawners {
  Name kind{};
  std::map<std::string, int> by_texture{};
};
// A `sound` of 0 means nothing is playing. An empty `updated` means that no waiting time applies.
// `is_due` asks `update_sound` for one more look.
struct Listener {
  SoundHandle sound = 0;
  std::optional<long long> updated{};
  bool is_due = true;
};
struct State {
  bool raining = false;  // set up, until it ends
  int rain_density = particle_setting("kyr_weather_rain_particles", 500);
  int thunder_density = particle_setting("kyr_weather_thunder_particles", 900);
  int density = rain_density;
  bool extinguish_fire = true;
  std::map<std::string, Spawners> spawners{};   // by player
  std::map<std::string, Listener> listeners{};  // those on whom it rains or has rained
};
PerGame<State> now;

// The handle becomes 0 in the same step, so a second call can't fade the same sound again and
// `update_sound` sees that none is playing.
void fade_out(Listener& listener) { fade_sound(std::exchange(listener.sound, 0), 0.5, 0); }

// Runs on every step for a player in the rain. The listener must exist before `update_sound`,
// which ignores unknown players. The sound falls due only when a spawner was really added, so
// steady rain doesn't touch it.
void rain_on(Player player) {
  rain::add_player(player);
  if (rain::add_rain_particles(player)) now->listeners[player.name()].is_due = true;
  rain::update_sound(player);
  rain::set_sky_box();
}

void forget(Player player) {
  rain::remove_player(player);
  remove_spawners_player(player);
}

// What it does to the land

bool rains_at(Vec pos) { return is_outdoor(pos) && has_rain(pos); }

// Looks at the fire's own place first, then at its four neighbours on the same level. One of them
// in the rain is enough, and the return keeps the fire from being put out twice.
void put_out(Pos fire) {
  if (!rain::raining() || !rain::extinguish_fire()) return;
  for (const Pos side : {Pos{0, 0, 0}, Pos{-1, 0, 0}, Pos{1, 0, 0}, Pos{0, 0, -1}, Pos{0, 0, 1}}) {
    if (!rains_at(fire + side)) continue;
    remove_node(fire);
    play_sound({"fire_extinguish_flame"}, {.pos = Vec(fire), .gain = 0.1, .distance = 8}, true);
    return;
  }
}

struct Filling {
  Name now, then;
};
// Each row is one step up. The names ending in 3 have no row of their own, so a cauldron at that
// level is left alone.
constexpr Filling cauldrons[] = {
    {"kyr_cauldrons:cauldron", "kyr_cauldrons:cauldron_1"},
    {"kyr_cauldrons:cauldron_1", "kyr_cauldrons:cauldron_2"},
    {"kyr_cauldrons:cauldron_2", "kyr_cauldrons:cauldron_3"},
    {"kyr_cauldrons:cauldron_1r", "kyr_cauldrons:cauldron_2r"},
    {"kyr_cauldrons:cauldron_2r", "kyr_cauldrons:cauldron_3r"},
};

// Compares with the node as it was found, and no name stands twice under `now`, so one call raises
// the level by one step at most. The node's byte is carried over.
void fill(Pos pos, const Node& cauldron) {
  if (!rain::raining() || !rains_at(pos)) return;
  for (const Filling& filling : cauldrons)
    if (filling.now == cauldron.name) set_node(pos, {filling.then, cauldron.byte});
}

void hydrate(Pos pos, const Node& soil) {
  if (rain::raining() && rains_at(pos)) set_node(pos, {"kyr_farming:soil_wet", soil.byte});
}

void register_actions() {
  // The list is taken from the table, so a new row there is picked up here too.
  List<Name> fillable{};
  for (const Filling& filling : cauldrons) fillable.add(filling.now);
  register_periodic({
      .label = "Rain extinguishes fire",
      .nodes = {"kyr_fire:fire"},
      .interval = 2,
      .chance = 2.0,
      .action = put_out,
  });
  register_periodic({
      .label = "Rain fills cauldrons with water",
      .nodes = fillable,
      .interval = 56,
      .chance = 1.0,
      .action = fill,
  });
  register_periodic({
      .label = "Rain hydrates farmland",
      .nodes = {"kyr_farming:soil"},
      .interval = 22,
      .chance = 3.0,
      .action = hydrate,
  });
}

}  // namespace

int particle_setting(const char* key, int otherwise) {
  // The bounds apply before the cast, as a double too big for an int has no defined result. A
  // negative setting becomes 0, which means no particles.
  constexpr double most = 1e6;
  return static_cast<int>(std::clamp(settings().number(key, otherwise), 0.0, most));
}

// True only when a new spawner was started. A player has one kind at a time, so asking for snow
// first removes the rain's spawners, and the other way round.
bool add_spawner_player(Player player, Name kind, const std::string& texture, Particles falling) {
  Spawners& spawners = now->spawners[player.name()];
  if (spawners.kind != kind) {
    remove_spawners_player(player);
    now->spawners[player.name()].kind = kind;
  }
  // Looked up anew because `remove_spawners_player` erases the entry, which leaves the reference
  // `spawners` dangling.
  int& spawner = now->spawners[player.name()].by_texture[texture];
  if (spawner) return false;
  falling.seconds = 0;
  falling.texture = texture;
  falling.attached = player;
  falling.to = player.name();
  spawner = add_spawner(falling);
  return true;
}

bool remove_spawners_player(Player player) {
  const auto own = now->spawners.find(player.name());
  if (own == now->spawners.end()) return false;
  for (const auto& [_, spawner] : own->second.by_texture) remove_spawner(spawner, player.name());
  now->spawners.erase(own);
  return true;
}

void remove_all_spawners() {
  for (const Player player : players()) remove_spawners_player(player);
}

namespace rain {

bool raining() { return now->raining; }
bool& extinguish_fire() { return now->extinguish_fire; }
int particles_count() { return now->density; }
// Must come before particles are added, since they take their amount from `density`. Any weather
// other than thunder gets the rain's density.
void set_particles_mode(Name weather) {
  now->density = weather == "thunder" ? now->thunder_density : now->rain_density;
}

// An entry that is there stays as it is, so calling this on every step loses neither the sound nor
// its time.
void add_player(Player player) { now->listeners.try_emplace(player.name()); }
// The sound fades first; once the entry is erased its handle is gone and nothing could stop the
// loop.
void remove_player(Player player) {
  remove_sound(player);
  now->listeners.erase(player.name());
}

SoundHandle sound_handler(Player player) { return play_sound({"weather_rain"}, {.to = player.name(), .loop = true}); }

void remove_sound(Player player) {
  const auto listener = now->listeners.find(player.name());
  if (listener == now->listeners.end() || !listener->second.sound) return;
  fade_out(listener->second);
  // Without a time the next `update_sound` need not wait out the interval.
  listener->second.updated.reset();
}

void update_sound(Player player) {
  const auto found = now->listeners.find(player.name());
  if (found == now->listeners.end()) return;
  Listener& listener = found->second;
  // A listener that is due too early stays due and is served by a later call. Updated at 100, it
  // is turned away at 104 and served at 105.
  if (!listener.is_due || (listener.updated && *listener.updated + sound_interval > world_age())) return;
  if (listener.sound && !now->density) fade_out(listener);
  else if (!listener.sound && now->density) listener.sound = sound_handler(player);
  listener.updated = world_age();
  listener.is_due = false;
}

// Starts one texture a call and returns, so the second drop follows on the next step and a third
// call gives false. The amount is fixed when a spawner starts; a later change of density reaches
// only new ones.
bool add_rain_particles(Player player) {
  if (!now->density) return false;
  for (const char* texture : {"weather_pack_rain_raindrop_1.png", "weather_pack_rain_raindrop_2.png"})
    if (add_spawner_player(player, "rain", texture,
            {
                .pos = {{-15, 20, -15}, {15, 25, 15}},
                .velocity = {{0, -20, 0}, {0, -15, 0}},
                .acceleration = Vec{0, -0.8, 0},
                .life = {1, 4},
                .size = {4, 8},
                .amount = double(now->density),
                .collides = true,
                .vanishes = true,
                .upright = true,
            }))
      return true;
  return false;
}

void set_sky_box() {
  // A thunderstorm also comes through here by way of `make_weather`, but has a darker layer of its
  // own.
  if (get_weather() != "rain") return;
  put_on_top(layer, {{0, 0, 0}, {85, 86, 98}, {135, 135, 151}, {85, 86, 98}, {0, 0, 0}});
  color_clouds("#5D5D5FE8");
}

void make_weather() {
  set_particles_mode(get_weather());
  // `raining` turns true before the players are visited, and only the first step after a `clear`
  // sets the sky here.
  if (!std::exchange(now->raining, true)) set_sky_box();
  for (const Player player : players()) {
    const Vec pos = player.pos();
    if (is_underwater(player) || !has_rain(pos)) {
      remove_sound(player);
      remove_spawners_player(player);
      if (kyr_worlds::has_weather(pos)) set_sky_box_clear(player);
    } else if (has_snow(pos)) {
      // Only the sound has to be stopped by hand. The rain's spawners go when `snow::add_player`
      // asks for another kind.
      remove_sound(player);
      snow::add_player(player);
      snow::set_sky_box();
    } else {
      rain_on(player);
    }
  }
}

void clear() {
  // With this false the next `make_weather` counts as a new beginning. Fires, cauldrons and soil
  // are left alone from here on.
  now->raining = false;
  skycolor::remove_layer(layer);
  for (const Player player : players()) forget(player);
  color_clouds("#FFF0EF");
}

}  // namespace rain

void load_rain() {
  reg_weathers().try_emplace(
      "rain", Weather{600, 1200, 0.6, {{65, "none"}, {70, "snow"}, {100, "thunder"}}, rain::clear});
  if (settings().flag("weather_allow_abm", true)) register_actions();
  // Players who leave are no longer in `players()`, so `clear` wouldn't reach their entries.
  on_leave.add(forget);
  on_step.add([] {
    // A thunderstorm calls `make_weather` from its own step, so it must not be done here as well.
    if (get_weather() == "rain") rain::make_weather();
  });
}

}  // namespace tarnwick::kyr_weather
