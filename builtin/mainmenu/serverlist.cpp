// The public list of servers: how it is fetched and ordered.
#include "builtin/mainmenu/serverlist.h"
#include <algorithm>
#include <cmath>
#include "builtin/mainmenu/async_event.h"
#include "builtin/mainmenu/mainmenu.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/per_game.h"

namespace mainmenu {
namespace {

constexpr double WEIGHT_SORT = 2, WEIGHT_LATENCY = 1;
constexpr double trusted_latency = 400;  // a measured one from here on counts, whatever the continents say
constexpr double cache_age = 3600;

constexpr std::string_view continents[] = {"AF", "AS", "EU", "NA", "OC", "SA"};
// Rows and columns follow the order of continents above, so both tables have to change together.
// The numbers are milliseconds, the same in both directions, with 0 inside a continent.
constexpr int latency_matrix[][6] = {
    {0, 258, 100, 218, 432, 308},
    {258, 0, 168, 215, 125, 366},
    {100, 168, 0, 120, 298, 221},
    {218, 215, 120, 0, 202, 168},
    {432, 125, 298, 202, 0, 411},
    {308, 366, 221, 168, 411, 0},
};

// What sync() and the ends of the two jobs share. servers can also hold a single entry that is a
// message and not a server.
struct PublicList {
  std::optional<Settings> cache;
  std::optional<std::vector<server_entry>> servers;
  std::optional<std::string> my_continent;
  bool looks_up = false, fetches = false;  // jobs that are under way
};
PerGame<PublicList> public_list;

// Spreads values evenly from 0 to 1, equal ones to the same place.
class Normalizer {
 public:
  // Sorted and without doubles, a value's index is its rank: 10, 20, 20, 40 becomes 10, 20, 40,
  // and 20 gives 1 / 2 = 0.5. Values asked for later must be among those given here.
  explicit Normalizer(std::vector<double> values) : values_(std::move(values)) {
    std::ranges::sort(values_);
    values_.erase(std::ranges::unique(values_).begin(), values_.end());
  }
  double operator()(double value) const {
    // With one distinct value the division below would be by 0.
    if (values_.size() == 1) return 1;
    return static_cast<double>(std::ranges::lower_bound(values_, value) - values_.begin()) /
           static_cast<double>(values_.size() - 1);
  }

 private:
  std::vector<double> values_;
};

// In milliseconds, from a ping in seconds. A ping of 0.45 is 450 and counts itself. One of 0.12 is
// 120, below the limit, so the estimate between the continents counts instead, or 0 when there is
// none.
double latency_of(const server_entry& entry, const std::optional<std::string>& my_continent) {
  const double measured = entry.ping.value_or(0) * 1000;
  return measured < trusted_latency ? estimate_continent_latency(my_continent, entry).value_or(0) : measured;
}

// Points are 2 for the place in the given list and 1 for nearness, each scaled from 0 to 1. Of
// three servers the second gets 0.5 * 2 + 1 = 2 when it is the nearest. The first gets 1 * 2 + 0 =
// 2 when it is the farthest, and stays ahead because equal points keep their order.
std::vector<server_entry> order_part(std::vector<server_entry> part, const std::optional<std::string>& my_continent) {
  struct Scored {
    double place, latency, points;
    server_entry entry;
  };
  std::vector<Scored> all;
  std::vector<double> places, latencies;
  for (server_entry& entry : part) {
    places.push_back(static_cast<double>(part.size() - all.size()));
    // Negative, because the highest value gets the most points and a short latency is better.
    latencies.push_back(-latency_of(entry, my_continent));
    all.push_back({places.back(), latencies.back(), 0, std::move(entry)});
  }
  const Normalizer place(std::move(places)), latency(std::move(latencies));
  for (Scored& s : all) s.points = place(s.place) * WEIGHT_SORT + latency(s.latency) * WEIGHT_LATENCY;
  std::ranges::stable_sort(all, std::greater(), &Scored::points);
  std::ranges::transform(all, part.begin(), [](Scored& s) { return std::move(s.entry); });
  return part;
}

// Jobs: what comes of them is used on the menu's side.
Value fetch_geoip(const JobEnvironment& environment, const Value&) {
  const WebAnswer answer = environment.fetch({.address = environment.settings.text("serverlist_url") + "/geoip"});
  const Value continent = answer.ok ? read_json(answer.data)["continent"] : Value();
  // An answer that isn't a text counts as none, and take_continent() then stores nothing.
  return continent.kind() == Value::Kind::text ? continent : Value();
}
Value fetch_list(const JobEnvironment& environment, const Value&) {
  const Protocols ours = supported_protocols(environment.settings);
  const WebAnswer answer = environment.fetch({
      .address = cat(environment.settings.text("serverlist_url"), "/list?proto_version_min=", ours.lowest,
          "&proto_version_max=", ours.highest),
  });
  return answer.ok ? read_json(answer.data)["list"] : Value();
}

void take_continent(const Value& found) {
  PublicList& s = *public_list;
  // Cleared before the check, so that the next sync() can try again after a failure.
  s.looks_up = false;
  if (!found) return;
  s.my_continent = found.text();
  if (!contains(found.text(), "\n")) {  // such a text could add lines to the file
    cache_settings().set("geoip", found.text());
    cache_settings().set("geoip_last_checked", cat(static_cast<long long>(wall_time())));
  }
  // The list may have come before the continent, and was then ordered without the distances.
  if (s.servers) s.servers = order_server_list(std::move(*s.servers), s.my_continent);
  redraw_menu();
}
void take_list(const Value& list) {
  PublicList& s = *public_list;
  s.fetches = false;
  std::vector<server_entry> servers = order_server_list(read_servers(list), s.my_continent);
  // An empty result, which a failed fetch also gives, leaves the list as it is.
  if (!servers.empty()) s.servers = std::move(servers);
  redraw_menu();
}

void write_cache() {
  if (!make_folder(cache_folder()) || !cache_settings().write())
    log_warning("The cache can't be written to ", cache_settings().path());
}

// Texts from outside must not steer the terminal, nor the form around them.
std::string words_of(const Value& text) { return typed_text(plain_text(text.text())); }
// Names have to stay on one row, so line breaks and tabs become spaces.
std::string line_of(const Value& text) { return replace_all(replace_all(words_of(text), "\n", " "), "\t", " "); }

// Gives nothing rather than 0 for a missing number, so that unknown and none stay apart.
std::optional<int> whole_of(const Value& number) {
  return number.kind() == Value::Kind::number ? std::optional(number.whole()) : std::nullopt;
}
std::optional<double> number_of(const Value& number) {
  return number.kind() == Value::Kind::number ? std::optional(number.number()) : std::nullopt;
}

server_entry read_server(const Value& given) {
  server_entry entry{
      .name = line_of(given["name"]),
      .description = words_of(given["description"]),
      .address = line_of(given["address"]),
      .port = read_port(given["port"]),
      .clients = whole_of(given["clients"]),
      .clients_max = given["clients_max"].whole(),
      .lag = number_of(given["lag"]),
      .ping = number_of(given["ping"]),
      .proto_min = whole_of(given["proto_min"]),
      .proto_max = whole_of(given["proto_max"]),
      .creative = given["creative"].flag(),
      .damage = given["damage"].flag(),
      .pvp = given["pvp"].flag(),
      .url = line_of(given["url"]),
      .geo_continent = line_of(given["geo_continent"]),
  };
  for (const auto& [key, name] : given["clients_list"].entries())
    if (name.kind() == Value::Kind::text) entry.clients_list.push_back(line_of(name));
  std::ranges::stable_sort(entry.clients_list, {}, lower);
  // The server stays in the list and loses just its link.
  if (!is_web_address(entry.url)) entry.url.clear();
  return entry;
}

}  // namespace

// 0 means no usable port: 0, 65536 and 30000.5 all give it. The range is checked before the cast,
// which couldn't hold every double.
int read_port(const Value& port) {
  const double number = port.number();
  return number >= 1 && number <= 65535 && number == std::floor(number) ? static_cast<int>(number) : 0;
}

std::vector<server_entry> read_servers(const Value& list) {
  std::vector<server_entry> servers;
  for (const auto& [key, server] : list.entries())
    if (server.is_table()) servers.push_back(read_server(server));
  return servers;
}

// From EU to NA it is row 2, column 3: 120. The same code on both sides gives 0 even if the table
// lacks it; otherwise an unknown continent gives nothing, which latency_of() counts as 0.
std::optional<int> estimate_continent_latency(const std::optional<std::string>& own, const server_entry& entry) {
  if (!own || entry.geo_continent.empty()) return {};
  if (*own == entry.geo_continent) return 0;
  const auto a = std::ranges::find(continents, *own), b = std::ranges::find(continents, entry.geo_continent);
  if (a == std::end(continents) || b == std::end(continents)) return {};
  return latency_matrix[a - continents][b - continents];
}

// Servers with players come first, however near the empty ones are, and each group is ordered by
// itself. An unknown number of players counts as 0.
std::vector<server_entry> order_server_list(
    std::vector<server_entry> servers, const std::optional<std::string>& my_continent) {
  const auto empty_ones = std::ranges::stable_partition(servers, [](const server_entry& entry) {
    return entry.clients.value_or(0) > 0;
  });
  // The empty ones must be moved out before the erase, which destroys their places.
  std::vector<server_entry> rest{std::move_iterator(empty_ones.begin()), std::move_iterator(empty_ones.end())};
  servers.erase(empty_ones.begin(), empty_ones.end());
  servers = order_part(std::move(servers), my_continent);
  std::ranges::move(order_part(std::move(rest), my_continent), std::back_inserter(servers));
  return servers;
}

// Opened at first use. Changes reach the disk through write_cache() when the menu closes.
Settings& cache_settings() {
  std::optional<Settings>& cache = public_list->cache;
  if (!cache) cache.emplace(cache_folder() + "/common.conf");
  return *cache;
}
// A missing key counts as time 0 and is therefore too old.
bool check_cache_age(const std::string& key, double max_age) {
  return static_cast<double>(wall_time()) - cache_settings().number(key, 0) < max_age;
}

namespace serverlistmgr {

// The stored continent is taken if it is two capitals, such as "EU", and younger than cache_age.
// Otherwise sync() looks it up again.
void init() {
  const std::string known = cache_settings().text("geoip");
  const bool is_code = known.size() == 2 && std::ranges::all_of(known, [](char c) { return c >= 'A' && c <= 'Z'; });
  if (is_code && check_cache_age("geoip_last_checked", cache_age)) public_list->my_continent = known;
  before_menu_closes(write_cache);
}

const std::optional<std::vector<server_entry>>& servers() { return public_list->servers; }

// Can be called repeatedly: the two flags keep a job from being started again while it is under
// way, and a known continent isn't looked up.
void sync() {
  PublicList& s = *public_list;
  const auto only = [&](std::string name, std::string description) {
    s.servers = std::vector{server_entry{.name = std::move(name), .description = std::move(description)}};
  };
  // Stands there until servers arrive. A list from an earlier call stays visible while a new one
  // is fetched.
  if (!s.servers)
    only(S("Loading...").str(), S("Try reenabling public serverlist and check your internet connection.").str());
  // Replaces even a list that was fetched before, and starts no job.
  if (settings().text("serverlist_url").empty()) return only(S("Public server list is disabled").str(), "");
  if (!s.my_continent && !s.looks_up) s.looks_up = menu_run_async(fetch_geoip, {}, take_continent);
  if (!s.fetches) s.fetches = menu_run_async(fetch_list, {}, take_list);
}

}  // namespace serverlistmgr
}  // namespace mainmenu
