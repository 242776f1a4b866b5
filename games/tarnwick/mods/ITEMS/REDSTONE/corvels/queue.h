// The queue that all signals go through. It runs ten times a second.
// What is queued now runs the next time at the earliest, and after a restart.
#pragma once
#include "corvels/corvels.h"

namespace tarnwick::corvel::queue {

// What an action is about; each function reads what it needs.
struct Params {
  std::vector<Rule> rules{};
  std::optional<Rule> rule{};
  Name state{};
  std::optional<Node> node{};
};

struct Action {
  Pos pos;
  Name func;
  Params params{};
  double time = 0;  // seconds still to wait
  // It takes the place of one that waits at the same position for the same links, whatever its function; only a
  // "change" replaces a "change".
  bool owcheck = false;
  double priority = 1;  // higher ones first
  double queued = 0;    // so many seconds after the start of the game
};

void add_function(Name name, Handler<void(Pos, const Params&)> function);
void add_action(Action action);
bool rests();                              // power doesn't move in the first seconds after a start
double rest_left();                        // so many seconds more; then it goes on where it stood
bool is_waiting(Pos pos, Name func = {});  // whatever it does, unless that is given
void execute(const Action& action);        // at once; nothing happens when its function doesn't exist
// The source there switches so much later. Unlike receptor_on and receptor_off it replaces nothing: a pulse arrives as
// long as it was.
void switch_later(Pos pos, const Rule& output, Name state, double seconds);
// Starts the timer of a source that goes off by itself. It does so in time also when nobody is near any more, and its
// land asleep: circuits go on there. While they rest its pulse does, too: the timer handler answers true as long as it
// lasts.
void start_pulse(Pos pos, double seconds);
bool pulse_lasts(Pos pos);
// The timer that already runs there runs out so much later, if it hasn't by then, also when its land is asleep.
void run_out_timer(Pos pos, double seconds);
// Whether the source there sends power at this moment: a repeater is lit earlier, and goes out earlier, too.
bool sends(Pos source);

}  // namespace tarnwick::corvel::queue

namespace tarnwick::corvel {

// Plain data in a file of the world's folder; an empty table when there is none.
Value file2table(const std::string& name);
void table2file(const std::string& name, const Value& table);

}  // namespace tarnwick::corvel
