// kyr_zombie_sieges.cpp: on some nights zombies gather round a village and walk to its bed.
#include "kyr_events/kyr_events.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_raids/kyr_raids.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_zombie_sieges {
namespace {

using kyr_events::Event;
using kyr_events::Start;

constexpr double latest = 0.04;  // time of day
// `reach` goes out from the middle to each side, so the zombies are sought a place in a cube 33
// nodes wide.
constexpr int one_day_in = 10, zombies = 20, reach = 16, too_light = 7;
constexpr Field<std::vector<Object>> mobs{"mobs"};

// The whole day is one of them or none.
bool is_siege_night() { return time_of_day() < latest && Random(day_count()).next(1, one_day_in) == 1; }

std::vector<Start> find_villages() {
  std::vector<Start> starts;
  if (!is_siege_night()) return starts;
  // Each player in reach of a village gives a start of their own.
  for (const Player player : players())
    if (const auto village = kyr_raids::find_village(player.pos())) {
      log_action("Zombie siege is starting");
      starts.push_back({*village, player.name()});
    }
  return starts;
}

// Also strikes the zombies that are gone off the list, so `progress` drives only those still
// there. An empty list counts as over.
bool is_over(Event& event) {
  std::vector<Object>& left = event.fields.get(mobs);
  std::erase_if(left, [](Object zombie) { return !zombie; });
  return left.empty();
}

std::optional<int> progress(Event& event) {
  if (is_over(event)) return kyr_events::next_stage;
  for (const Object zombie : event.fields.get(mobs)) kyr_raids::drive_on(zombie, event.pos);
  return {};
}

void spawn_zombies(Event& event) {
  const Pos middle = node_at(event.pos), far{reach, reach, reach};
  std::vector<Pos> ground = find_nodes_under_air(middle - far, middle + far, {"group:solid"});
  shuffle(ground);
  // Twenty tries, not twenty zombies: a place too light or a failed spawn isn't made up for. With
  // fewer places than tries they are used again, so of 8 places the first four get three tries and
  // the others two.
  for (std::size_t i = 0; i < zombies && !ground.empty(); ++i) {
    const Pos pos = ground[i % ground.size()].above();
    if (kyr_util::get_natural_light(pos) >= too_light) continue;
    const Object zombie = kyr_mobs::spawn(pos, "mobs_yrm:zombie");
    kyr_mobs::Mob* mob = kyr_mobs::mob_of(zombie);
    if (!mob) continue;
    mob->gopath(event.pos, {}, true);
    event.fields.get(mobs).push_back(zombie);
  }
}

void load() {
  // Read once at loading. The event is registered either way, but without the setting it offers no
  // starts.
  const bool happen = settings().flag("kyr_raids_zombie_siege", false);
  // Completion asks for stage 1 because before the zombies are spawned the list is empty and would
  // already count as over.
  kyr_events::register_event("zombie_siege",
      {
          .readable_name = "Zombie Siege",
          .max_stage = 1,
          .exclusive_to_area = 128,
          .cond_start = [happen] { return happen ? find_villages() : std::vector<Start>(); },
          .cond_progress = progress,
          .on_stage_begin = spawn_zombies,
          .cond_complete = [](Event& event) { return event.stage >= 1 && is_over(event); },
      });
}

const Module module{"kyr_zombie_sieges", {.needs = {"kyr_events", "kyr_mobs", "kyr_raids", "kyr_util"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_zombie_sieges
