// Work that takes long goes on beside the menu, each job on a thread of its own. It shares nothing with the menu: what
// it is given and what it answers are passed as serialised tables.
#pragma once
#include <stop_token>
#include "engine/base/settings.h"
#include "engine/base/value.h"

namespace engine {

struct WebRequest {
  std::string address;
  double timeout = 10;  // seconds for the whole answer
  std::string method = "GET", data;
  std::vector<std::string> headers;  // "Name: value"
};
struct WebAnswer {
  bool ok = false;  // it came whole, and with a code of success
  int code = 0;     // 0 = no answer
  std::string data;
};

struct JobEnvironment {
  Settings settings;                                 // as they were when the job began
  std::stop_token stop;                              // the menu has closed, nobody waits for the job any longer
  WebAnswer fetch(const WebRequest& request) const;  // waits for the answer
};
using Job = Value (*)(const JobEnvironment& environment, const Value& parameter);

int start_job(Job job, const std::string& parameter);  // answers its id
// Called with each job's result, between the events of the menu.
void on_finished_job(void (*handler)(int id, const std::string& result));

// For Menu alone.
bool jobs_run();
bool hand_over_results(double seconds);

}  // namespace engine
