/*
 * Tests jobs through a real Menu and a small web server. open_view() builds the least view that a
 * menu can draw and gathers the results in `state`; fetch() is the job that most cases start. Each
 * test starts jobs, lets Menu::wait() hand over what has come, and compares that with what is
 * expected.
 */
#include "engine/menu/jobs.h"
#include "engine/base/clock.h"
#include "engine/base/per_game.h"
#include "engine/menu/menu.h"
#include "engine/testing/check.h"
#include "engine/testing/web_server.h"

namespace engine {
namespace {

struct State {
  std::vector<Value> results;
};
PerGame<State> state;

// Passed to Menu as its build function. The tab does nothing, but a view needs one to be drawn.
void open_view() {
  const MenuTab tab{
      "only", "Only", [] { return std::string(); }, [](const FormFields&) { return false; }, [] {}, [] {}};
  set_menu_view({
      .name = "view",
      .width = 5,
      .height = 5,
      .header_height = 1,
      .height_below = [] { return 0.0; },
      .tabs = {tab},
  });
  // Results arrive serialised and are kept in the order in which they are handed over.
  on_finished_job([](int, const std::string& result) { state->results.push_back(deserialize(result)); });
}

// The parameter is the address, and how long to wait for it.
Value fetch(const JobEnvironment& environment, const Value& parameter) {
  // Without data the request is a GET, with data a POST.
  const std::string& data = parameter["data"].text();
  const WebAnswer answer = environment.fetch({
      .address = parameter["address"].text(),
      .timeout = parameter["timeout"].number(10),
      .method = data.empty() ? "GET" : "POST",
      .data = data,
      .headers = {"X-Test: yes"},
  });
  // Puts everything into one line to compare, such as "true 200 hello!". The last part is the
  // setting "own", which shows that the job got a copy of the settings.
  return cat(answer.ok, " ", answer.code, " ", answer.data, environment.settings.text("own"));
}

const Test web{
    "jobs fetch from the web, and what goes wrong there is told", [] {
      // Ends within the Location header; each use adds the target and the blank line.
      const std::string moved = "HTTP/1.1 302 Found\r\nContent-Length: 0\r\nLocation: ";
      std::string requests;
      const WebServer server([&](const std::string& request) -> std::string {
        requests += request;
        if (request.starts_with("GET /page ")) return WebServer::page("hello");
        if (request.starts_with("POST /page ")) return WebServer::page("thanks");
        if (request.starts_with("GET /moved ")) return moved + "/page\r\n\r\n";
        if (request.starts_with("GET /file ")) return moved + "file:///etc/hostname\r\n\r\n";
        // Promises 100 bytes and sends 4, so the answer isn't whole: the job must report code 0
        // and none of the text.
        if (request.starts_with("GET /half ")) return "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf";
        // Sends nothing, which the case with a timeout of 0.1 seconds relies on.
        if (request.starts_with("GET /slow ")) return "";
        return "HTTP/1.1 404 Not Found\r\nContent-Length: 2\r\n\r\nno";
      });
      // Address, data to post, timeout in seconds and the expected line. A 404 keeps its code and
      // text though it is no success, while a redirect to a file must give no answer at all.
      const struct {
        std::string address;
        const char* data;
        double timeout;
        const char* answer;
      } cases[] = {
          {server.address() + "/page", "", 10, "true 200 hello!"},
          {server.address() + "/moved", "", 10, "true 200 hello!"},
          {server.address() + "/page", "a=1", 10, "true 200 thanks!"},
          {server.address() + "/none", "", 10, "false 404 no!"},
          {server.address() + "/half", "", 10, "false 0 !"},
          {server.address() + "/slow", "", 0.1, "false 0 !"},
          {server.address() + "/file", "", 10, "false 0 !"},
          {"file:///etc/hostname", "", 10, "false 0 !"},
          {"http://127.0.0.1:1/", "", 10, "false 0 !"},
          {"", "", 10, "false 0 !"},
          {"no address", "", 10, "false 0 !"},
      };
      // Has to be set before the jobs start, since start_job() copies the settings at that moment.
      settings().set("own", "!");
      Menu menu(open_view);
      for (const auto& c : cases) {
        start_job(fetch, serialize(Value::table({{"address", c.address}, {"data", c.data}, {"timeout", c.timeout}})));
        // The job counts as running until its result is handed over. wait() returns as soon as no
        // job is left, so the 20 seconds are only a limit.
        CHECK(menu.jobs_run() && menu.wait(20) && !menu.jobs_run());
        SAME(state->results.back().text(), c.answer);
      }
      // The server has gathered all requests, so the method, the body and the extra header can be
      // looked for at the end.
      CHECK(contains(requests, "POST /page HTTP/1.1\r\n") && contains(requests, "\r\n\r\na=1") &&
            contains(requests, "X-Test: yes"));
    }};

const Test ends{
    "a menu that closes doesn't wait for its jobs", [] {
      // An empty answer for every request keeps the three jobs waiting.
      const WebServer server([](const std::string&) { return ""; });
      const Micros begin = processor_time();
      {
        // The inner block destroys the menu while its jobs still wait, before the last check.
        // wait(0.2) must be false, as no result can have come.
        Menu menu(open_view);
        for (int i = 0; i < 3; ++i) start_job(fetch, serialize(Value::table({{"address", server.address()}})));
        CHECK(!menu.wait(0.2) && menu.jobs_run());
      }
      CHECK(processor_time() - begin < 3'000'000);
    }};

const Test failing{
    "a job that fails answers nothing", [] {
      Menu menu(open_view);
      start_job([](const JobEnvironment&, const Value&) -> Value { throw std::runtime_error("no"); }, serialize({}));
      // A failure is handed over like any result, so wait() is true; the value itself is empty.
      CHECK(menu.wait(20) && state->results.size() == 1 && !state->results[0]);
    }};

}  // namespace
}  // namespace engine
