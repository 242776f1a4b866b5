// Events of the world, such as a raid: they begin by themselves or through players, go through stages and show a bar.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_events {

struct EventDef;
struct Event {
  const EventDef* def;
  Vec pos;
  std::string player;  // who caused it, or ""
  double factor = 1;
  int stage = 0, max_stage = 1;  // the latter at first that of the definition
  double percent = 100;          // of the bar
  Record fields{};               // what the event's own rules remember
  bool over = false;
};
struct Start {
  Vec pos;
  std::string player{};
  double factor = 1;
};

struct EventDef {
  Name name;  // given by the registration
  Text readable_name;
  Default<1> max_stage;
  bool enable_bossbar;
  double exclusive_to_area;                  // no second one of its name starts closer than this
  Handler<std::vector<Start>()> cond_start;  // asked every 10 s
  Handler<void(Event&, Vec)> on_start;
  Handler<std::optional<int>(Event&)> cond_progress;  // the stage to go to; next_stage = the next one; nothing = stay
  Handler<bool(Event&)> on_stage_begin;  // true after next_stage: the stage could not begin, and the event ends
  Handler<bool(Event&)> cond_complete;
  Handler<void(Event&)> on_complete;
  Handler<void(Event&, double seconds)> on_step;  // only without cond_progress
};
inline constexpr int next_stage = -1;

void register_event(Name name, const EventDef& def);
const std::map<Name, const EventDef*>& registered_events();
const EventDef* find_event(Name name);
void start_event(const EventDef& def, const Start& start);
int running_events();

}  // namespace tarnwick::kyr_events
