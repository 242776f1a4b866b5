// fireworks.cpp: rockets over a saved village, and for everybody in the first hour of a year.
#include "kyr_bows/kyr_bows.h"
#include "kyr_events/kyr_events.h"
#include "kyr_raids/parts.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_raids {
namespace {

using kyr_events::Event;
using kyr_events::Start;

constexpr int points = 32, nearest = 32, farthest = 64;
constexpr int slowest = 20, fastest = 30;  // upwards: within its second a rocket rises 15 to 25 nodes
constexpr int rockets_a_burst = 25, rockets_a_greeting = 8;
constexpr double show_seconds = 60, between_bursts = 10;
constexpr int daylight = 14, highest_roof = 48;
constexpr Field<double> timer{"timer"};

// Light at noon has to be above 14, so a place in even slight shade doesn't count as open.
bool is_open(Vec pos) { return kyr_util::get_natural_light(node_at(pos), 0.5) > daylight; }

void start_firework_rocket(Vec centre) {
  const double angle = random_int(1, points) * 2 * M_PI / points;
  const int radius = random_int(nearest, farthest);
  const Vec pos = centre + Vec{std::cos(angle), 0, std::sin(angle)} * radius;
  // The rocket's own place needs to be just air; the open sky is asked of the centre.
  if (node_name(node_at(pos)) != "air" || !is_open(centre)) return;
  Object rocket = add_entity(pos, "kyr_bows:rocket_entity");
  if (!rocket) return;
  rocket.set(kyr_bows::_harmless, true);
  rocket.set_velocity({random_int(0, 2), random_int(slowest, fastest), random_int(0, 2)});
}

void go_on_until(Vec pos, Micros end) {
  // With 60 seconds and a burst every 10, bursts come at about 0, 10 and so on to 50. One due at
  // 60 comes only if the clock isn't past the end.
  if (step_time() > end) return;
  start_fireworks(pos, rockets_a_burst);
  after(between_bursts, [pos, end] { go_on_until(pos, end); });
}

bool is_new_years_night() {
  const Calendar now = calendar();
  return now.month == 1 && now.day == 1 && now.hour < 1;
}

std::vector<Start> celebrate() {
  std::vector<Start> starts;
  if (is_new_years_night())
    for (const Player player : players()) starts.push_back({player.pos(), player.name()});
  return starts;
}

void light_rockets(Event& event, double seconds) {
  double& left = event.fields.get(timer);
  // The timer begins at 0, so the first greeting comes at once and the next ones 1 to 5 seconds
  // apart. If the player has left, time runs on without rockets.
  if (left <= 0) {
    left = random_int(1, 5);
    if (const Player player = find_player(event.player)) start_fireworks(player.pos(), rockets_a_greeting);
  }
  left -= seconds;
}

}  // namespace

void start_fireworks(Vec pos, int most) {
  // Rocket i waits 1 to i seconds, the third one 1 to 3, so a burst begins dense and thins out.
  // One of 25 can last 25 seconds and overlap the next. The number given must be at least 1.
  for (int i = 1, count = random_int(1, most); i <= count; ++i)
    after(random_int(1, i), [pos] { start_firework_rocket(pos); });
}

void make_firework(Vec pos) { go_on_until(pos, step_time() + to_micros(show_seconds)); }

Vec open_sky_above(Vec pos) {
  // Looks upwards from the place itself and takes the lowest open one. If there is none up to 48
  // nodes, the place comes back unchanged, and start_firework_rocket launches nothing while its
  // centre is covered.
  for (int up = 0; up <= highest_roof; ++up)
    if (const Vec higher = pos + Vec{0, up, 0}; is_open(higher)) return higher;
  return pos;
}

void load_new_year() {
  kyr_events::register_event("new_years",
      {
          .readable_name = "New Years",
          .max_stage = 1,
          .exclusive_to_area = 256,
          .cond_start = celebrate,
          .on_start = [](Event& event) { tell(event.player, S("<Villager> Happy New Year!").str()); },
          .cond_complete = [](Event&) { return !is_new_years_night(); },
          .on_step = light_rockets,
      });
}

}  // namespace tarnwick::kyr_raids
