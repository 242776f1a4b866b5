// How the server does, and what items there are.
#include "tulm_util/parts.h"

namespace lumquist::tulm_util {
namespace {

constexpr double report_every = 5;

struct StepTimes {
  double average = 0.1, since_report = 0;  // seconds of a step
  std::map<std::string, int> calls;
  bool asked = false;
};
PerGame<StepTimes> step_times;

void measure(double seconds) {
  StepTimes& s = *step_times;
  // Each step weighs one hundredth: after an average of 0.1, a step of 0.2 seconds gives (9.9 +
  // 0.2) / 100 = 0.101.
  s.average = (s.average * 99 + seconds) / 100;
  if ((s.since_report += seconds) < report_every) return;
  s.since_report = 0;
  // Counts go back to zero each period, whether asked for or not, so a report covers one period.
  // The keys stay and may be told with 0.
  for (auto& [key, count] : s.calls) {
    if (s.asked) tell_all(cat(key, " : ", count));
    count = 0;
  }
  s.asked = false;
}

}  // namespace

// A new key starts from 0.
void did_abm(const std::string& key) { ++step_times->calls[key]; }
void get_abm_calls() { step_times->asked = true; }

void output_item_list() {
  if (world_folder().empty()) return;
  std::map<std::string, std::vector<std::string>> modules;
  int nodes = 0, others = 0;
  for (const ItemDef* const def : all_items()) {
    // A name without a colon is its own module: find gives npos, and substr then takes it whole.
    const std::string name = def->name.str(), module = name.substr(0, name.find(':'));
    // So it is for an empty name and for one that begins with a colon.
    if (module.empty()) continue;
    modules[module].push_back(name);
    // The second total leaves out the nodes, so the two don't overlap.
    ++(def->kind == ItemKind::node ? nodes : others);
  }
  std::string text;
  for (auto& [module, names] : modules) {
    std::ranges::sort(names);
    text += cat("\n\n\n      ", module, "\n", std::string(31, '='), "\n", join(names, "\n"));
  }
  text += cat("\n\nTotal nodes: ", nodes, "\nTotal items: ", others);
  const std::string path = world_folder() + "/item_list.txt";
  if (write_file(path, text)) tell_all(cat("\n\nFinished compiling a list of all nodes. Output to ", path));
}

void load_diagnostics() {
  on_step.add(measure);
  register_command("serverinfo",
      {
          .description = S("Tells you things like the avg step time"),
          .run =
              [](const std::string& caller) {
                // The counts aren't part of this answer: measure tells them to everybody when the
                // running period ends.
                get_abm_calls();
                const bool runs_it = has_privilege(caller, "server");  // others needn't know the server's disk
                return CommandAnswer(true,
                    cat("  Server step avg\n", step_times->average,
                        runs_it ? cat("\nWorld Path: ", world_folder()) : ""));
              },
      });
}

}  // namespace lumquist::tulm_util
