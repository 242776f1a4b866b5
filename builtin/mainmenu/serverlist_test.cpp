/*
 * Checks the order of servers, their table rows, the protocol check, the reading of lists from
 * outside and the remembered continent. Most tests run a table of cases through one loop and
 * compare texts, often with the case's name in front so that a failure tells which case it was.
 * The protocol and continent tests open a menu in a House and change the settings before that,
 * because the menu has to start with them. The continent test also runs its own web server and
 * looks at the cache file before and after the menu closes.
 */
#include "builtin/mainmenu/serverlist.h"
#include "builtin/mainmenu/test_house.h"
#include "engine/base/settings.h"
#include "engine/testing/check.h"
#include "engine/testing/web_server.h"

namespace mainmenu {
namespace {

// Joins the one-letter names, so that a whole order can be compared as one text such as "BACD".
std::string names(const std::vector<server_entry>& servers) {
  std::string all;
  for (const server_entry& entry : servers) all += entry.name;
  return all;
}

const Test order{
    "servers with players come first, among them those that are near", [] {
      // One player and a ping of 0.1 are the defaults, so a case names just what matters to it.
      const auto server = [](const char* name, const char* continent, int clients = 1, double ping = 0.1) {
        return server_entry{.name = name, .clients = clients, .ping = ping, .geo_continent = continent};
      };
      // Being near has limited weight: among four servers B moves from second to first, but of two
      // the given order stays. In "no players" a count of -1 is treated like 0, and a near server
      // without players still comes after a far one with a ping of 5. A continent that isn't
      // known, as in "unknown", leaves the order alone.
      const struct {
        const char *what, *mine;
        std::vector<server_entry> servers;
        const char* order;
      } cases[] = {
          {"one", "EU", {server("A", "OC")}, "A"},
          {"near", "EU", {server("A", "OC"), server("B", "EU"), server("C", "OC"), server("D", "OC")}, "BACD"},
          {"two", "EU", {server("A", "OC"), server("B", "EU")}, "AB"},
          {"no players", "EU",
              {server("A", "EU", 0), server("B", "EU", -1), server("C", "OC", 1, 5), server("D", "OC")}, "CDAB"},
          {"measured", "EU",
              {server("A", "EU", 1, 0.4), server("B", "EU", 1, 0.39), server("C", "EU"), server("D", "EU")}, "BACD"},
          {"unknown", "XX", {server("A", "EU"), server("B", ""), server("C", "XX")}, "ABC"},
      };
      for (const auto& c : cases)
        SAME(cat(c.what, " ", names(order_server_list(c.servers, c.mine))), cat(c.what, " ", c.order));
      CHECK(estimate_continent_latency("SA", server("", "OC")) == 411 &&
            estimate_continent_latency("AS", server("", "NA")) == 215);
      // A missing or unknown continent must give nothing and not 0, which would look like the
      // nearest place of all.
      CHECK(!estimate_continent_latency({}, server("", "EU")) && !estimate_continent_latency("EU", server("", "ZZ")));
    }};

const Test rows{
    "a server's row tells how near, how full and what kind it is", [] {
      // The blanks around the name and the comma in it show that a title is trimmed and escaped.
      // Without lag and ping the row starts with class "0".
      const server_entry good{
          .name = " A, b ",
          .address = "a.org",
          .port = 5,
          .clients = 12,
          .clients_max = 20,
          .is_compatible = true,
      };
      // Changes a copy, so no case sees what another one changed.
      const auto changed = [&](auto change) {
        server_entry other = good;
        change(other);
        return other;
      };
      // The numbers sit on the limits: pings of 0.5 and 0.7 give 125 and 175, the last values of
      // classes "1" and "2", and 12 and 18 of 20 players are 60 and 90 percent, the last values of
      // their colours.
      const struct {
        server_entry entry;
        const char* row;
      } cases[] = {
          {good, "0,,,#a1e587,12 / 20,0,0,#ffffff,A\\, b"},
          {changed([](auto& e) { e.clients = 0, e.lag = 0.1; }), "1,,,,0 / 20,0,0,#ffffff,A\\, b"},
          {changed([](auto& e) { e.clients = 18, e.ping = 0.5, e.creative = true; }),
              "1,,,#ffdc97,18 / 20,1,0,#ffffff,A\\, b"},
          {changed([](auto& e) { e.clients = 19, e.ping = 0.7, e.damage = true; }),
              "2,,,#ffba97,19 / 20,0,1,#ffffff,A\\, b"},
          {changed([](auto& e) { e.clients = 20, e.ping = 0.8, e.pvp = e.damage = true; }),
              "3,,,#dd5b5b,20 / 20,0,2,#ffffff,A\\, b"},
          {changed([](auto& e) { e.clients = 21, e.lag = 0.3, e.is_favorite = true; }),
              "4,,,#ffba97,21 / 20,0,0,#ddddaa,A\\, b"},
          {changed([](auto& e) { e.clients = 1000, e.clients_max = 2000, e.name = " "; }),
              "0,,,#a1e587,99+ / 99+,0,0,#ffffff,a.org:5"},
          {changed([](auto& e) { e.clients_max = 0, e.is_favorite = true, e.name = "", e.port = 0; }),
              "0,,,#ddddaa,?,0,0,#ddddaa,a.org"},
          {changed([](auto& e) { e.clients = -1, e.is_compatible = false, e.name = e.address = ""; }),
              "0,,,#aaaaaa,? / 20,0,0,#aaaaaa,"},
      };
      for (const auto& c : cases) SAME(render_serverlist_row(c.entry), c.row);
    }};

const Test protocols{
    "a server must speak a protocol that this program speaks", [] {
      const House house{{"a", ""}};
      // An empty error means that the server is compatible. The first two cases touch the
      // program's range at one end only, at 5 and at 3; the next two lack a bound and pass
      // whatever the other one is.
      const struct {
        const char *lowest, *highest;
        std::optional<int> min, max;
        const char* error;
      } cases[] = {
          {"3", "5", 5, 9, ""},
          {"3", "5", 1, 3, ""},
          {"3", "5", {}, 1, ""},
          {"3", "5", 9, {}, ""},
          {"3", "5", 6, 9,
              "Protocol version mismatch. Server supports protocol versions between 6 and 9. We support protocol "
              "versions between version 3 and 5."},
          {"3", "3", 2, 2,
              "Protocol version mismatch. Server enforces protocol version 2. We only support protocol version 3."},
      };
      for (const auto& c : cases) {
        settings().set("protocol_version_min", c.lowest);
        settings().set("protocol_version_max", c.highest);
        // The program's range is cached and this test doesn't refresh it itself, so each case
        // needs a new menu, opened after both settings are changed.
        Menu menu(open_launcher);
        // The first character of an empty text is the null character, so !*c.error is true just
        // when no error is expected.
        CHECK(is_server_protocol_compat_or_error(c.min, c.max) == !*c.error);
        SAME(plain_text(start_request().error), c.error);
      }
    }};

const Test from_outside{
    "what a server list says wrongly counts as missing", [] {
      const std::vector<server_entry> servers = read_servers(read_json(
          R"([5, null, "x",
          {"name": 7, "address": "a\u001b[2J\nb", "port": "5", "clients": "many", "clients_list": ["bob", 3, "Al\nan"],
           "url": "file:///x", "ping": []},
          {"name": "x", "port": 70000, "clients_max": 1e99, "proto_min": 3.0}])"));
      // The number, the null and the text in the list are dropped; the two objects stay, however
      // wrong their fields are.
      CHECK(servers.size() == 2);
      const server_entry& first = servers.at(0);
      CHECK(first.name.empty() && !first.port && !first.clients && !first.ping && first.url.empty());
      // The escape character is gone and line breaks have become blanks. The 3 among the players
      // is left out, and "Al an" comes before "bob" although the list has it later.
      SAME(cat(first.address, "|", join(first.clients_list, "|")), "a[2J b|Al an|bob");
      // 70000 is beyond the highest port, 65535. A 3.0 still counts as the whole number 3.
      CHECK(!servers.at(1).port && servers.at(1).proto_min == 3);
      CHECK(read_servers(read_json("{}")).empty() && read_servers("list").empty());
    }};

const Test continent{
    "the continent is asked for when it isn't known from the last hour", [] {
      const House house{{"a", ""}};
      std::string requests;
      // Keeps the first line of each request, which is enough to see later whether /geoip was
      // asked for.
      const WebServer server([&](const std::string& request) {
        requests += request.substr(0, request.find('\r')) + "\n";
        return request.starts_with("GET /geoip ") ? WebServer::page("{\"continent\": \"OC\"}") : WebServer::page("{}");
      });
      const std::string cache = house.folder / "voxel-games/common.conf";
      settings().set("maintab_LAST", "online");
      settings().set("serverlist_url", server.address());
      // The limit is strict: after 3599 seconds the continent is still used, after 3600 it isn't.
      // Small letters, three letters or nothing are asked for again even after 5 seconds.
      const struct {
        const char* known;
        int age;
        bool used;
      } cases[] = {
          {"EU", 3599, true},
          {"EU", 3600, false},
          {"eu", 5, false},
          {"EUR", 5, false},
          {"", 5, false},
      };
      for (const auto& c : cases) {
        // The server outlives the cases, so the requests of the case before must go first.
        requests.clear();
        house.add(
            "voxel-games/common.conf", cat("geoip = ", c.known, "\ngeoip_last_checked = ", wall_time() - c.age, "\n"));
        const std::string before = read_file(cache).value_or("");
        {
          Menu menu(open_launcher);
          menu.wait(20);
          // Even when a new continent has arrived, the file stays as it was until the menu closes.
          SAME(read_file(cache).value_or(""), before);
          menu.close();
        }
        SAME(cat(c.known, " ", !contains(requests, "/geoip")), cat(c.known, " ", c.used));
        SAME(read_file(cache).value_or(""),
            c.used ? before : cat("geoip = OC\ngeoip_last_checked = ", wall_time(), "\n"));
      }
    }};

}  // namespace
}  // namespace mainmenu
