/*
 * Drives the "Join Game" tab through a launcher menu, against a local web server that answers with
 * a list the tests can change. Each test makes its own Online, whose settings open that tab and
 * point the menu at the server. It then types and presses as a user would and compares the drawn
 * text, the settings and the start request. The list arrives only while the menu waits, so a test
 * must wait before it relies on the rows.
 */
#include "builtin/mainmenu/test_house.h"
#include "engine/base/settings.h"
#include "engine/testing/check.h"
#include "engine/terminal/menu_lines.h"
#include "engine/testing/web_server.h"

namespace mainmenu {
namespace {

// Each server has its part: the first fills nearly every field and has more clients than the
// tooltip shows, the second has both search words in its name, the third has them in its
// description and an unfit protocol, and the fourth has no clients.
constexpr const char* listed = R"({"list": [
    {"name": "Green hills", "description": "Build a castle", "address": "hills.org", "port": 1, "clients": 7,
     "clients_max": 20, "ping": 0.1, "clients_list": ["eve", "Dan", "cleo", "bob", "Ann", "fay"],
     "url": "https://hills.org/", "creative": true},
    {"name": "Castle of the green", "address": "castle.org", "port": 2, "clients": 3, "pvp": true},
    {"name": "Old one", "description": "green and castle", "address": "old.org", "port": 3, "clients": 2,
     "proto_min": 7, "proto_max": 9},
    {"name": "Lonely", "address": "lonely.org", "port": 4, "clients": 0}]})";

struct Online : House {
  Online() : House{{"a", ""}} {
    settings().set("maintab_LAST", "online");
    settings().set("serverlist_url", server.address());
  }
  // Declared before the server, whose handler uses both: they exist before it starts and are
  // destroyed after it.
  std::string requests, list = listed;
  WebServer server{[this](const std::string& request) {
    // Keeps the first line of each request, up to the carriage return, for the tests to look into.
    requests += request.substr(0, request.find('\r')) + "\n";
    return request.starts_with("GET /list") ? WebServer::page(list) : WebServer::page("{}");
  }};
};

// Only the table, as somebody sees it.
std::string table(Menu& menu) {
  const std::string all = draw_menu(menu);
  // 14 is the length of "table servers\n". The end is the line break before the address field.
  // With no rows that break is the one just before the beginning, so the end is smaller and the
  // result is empty.
  const std::size_t begin = all.find("table servers\n") + 14, end = all.rfind('\n', all.find(": field address"));
  return end < begin ? "" : all.substr(begin, end - begin);
}
// Gives ":" when no server is chosen.
std::string address() { return cat(settings().text("address"), ":", settings().text("remote_port")); }
// Eight parts between bars. With nothing but a name it reads "Ann|||0||||0", the zeros being the
// port and the selected world.
std::string request() {
  const StartRequest& r = start_request();
  return cat(r.player_name, "|", r.password, "|", r.address, "|", r.port, "|", r.server_name, "|", r.server_description,
      "|", r.login_mode, "|", r.selected_world);
}

const Test browsing{
    "servers are listed, searched, chosen and made favorites", [] {
      Online house;
      Menu menu(open_launcher);
      // Before the first wait there is no answer yet, and one entry stands in for the list.
      SAME(table(menu), "  1 public | Public Servers\n  2 ? | Loading...");
      menu.type("name", "Ann");
      menu.wait(20);
      CHECK(contains(house.requests, "GET /list?proto_version_min=1&proto_version_max=1 HTTP/1.1\n") &&
            contains(house.requests, "GET /geoip HTTP"));
      SAME(table(menu),
          "  1 public | Public Servers\n  2 ping 4 | 7 / 20 | creative | Green hills\n"
          "  3 ? | pvp | Castle of the green\n  4 ? | Lonely\n"
          "  5 incompatible | Incompatible Servers\n  6 ? | Old one");
      CHECK(contains(draw_menu(menu), "name Name = Ann"));  // the list came while it was typed

      // Row 5 is a heading, so nothing gets chosen.
      menu.press("servers", "5");
      SAME(address(), ":");
      menu.press("servers", "2");
      SAME(address(), "hills.org:1");
      const std::string drawn = draw_menu(menu);
      CHECK(contains(drawn, "* 2 ping 4") && contains(drawn, "Build a castle") &&
            contains(drawn, "Clients:\\nAnn\\nbob\\ncleo\\nDan\\neve\\n..."));
      // The server moves from the public section to a new one above it, and its row is still 2
      // because each section begins with a heading.
      menu.press("favorite_add");
      CHECK(
          contains(table(menu), "  1 favorite | Favorites\n* 2 ping 4 | 7 / 20 | creative | Green hills\n  3 public"));
      menu.press("server_clients");
      CHECK(contains(draw_menu(menu), "This is the list of clients connected to\nGreen hills\n") &&
            contains(draw_menu(menu), "  6 fay"));
      menu.press("ok");
      menu.press("server_url");
      menu.press("open");
      SAME(join(menu.told(), "|"), "Web page: https://hills.org/");

      // The words must all be in one text: "Green hills" has green in its name and castle in its
      // description, so the first search leaves it out. In the second it is found by its
      // description, but the name match gets at least 50 points against at most 3 and is chosen,
      // although it is drawn further down.
      const struct {
        const char *words, *rows, *selected;
      } searches[] = {
          {"GREEN castle",
              "  1 public | Public Servers\n* 2 ? | pvp | Castle of the green\n  3 incompatible | Incompatible "
              "Servers\n  4 ? | Old one",
              "castle.org:2"},
          {"castle",
              "  1 favorite | Favorites\n  2 ping 4 | 7 / 20 | creative | Green hills\n"
              "  3 public | Public Servers\n* 4 ? | pvp | Castle of the green\n"
              "  5 incompatible | Incompatible Servers\n  6 ? | Old one",
              "castle.org:2"},
          {"no such words", "", ":"},
      };
      for (const auto& s : searches) {
        menu.press("search_for", s.words);
        SAME(table(menu), s.rows);
        SAME(address(), s.selected);
      }
      // The search has to end first, since favourites that aren't in the list are left out while
      // one is running.
      menu.press("clear");
      serverlistmgr::add_favorite({.name = "Mine", .address = "mine.org", .port = 9});
      menu.press("refresh");
      CHECK(contains(table(menu), "Green hills\n  3 ? | Mine\n  4 public"));
      menu.press("servers", "3");
      menu.press("favorite_delete");
      CHECK(!contains(table(menu), "Mine"));
      // Deleting a favourite doesn't undo the choice of it.
      SAME(address(), "mine.org:9");
    }};

const Test joining{
    "a server is joined by a double click, by its address or with a new account", [] {
      Online house;
      // Opens a new menu each time, but settings and favourites stay from one call to the next, so
      // the order of the calls below matters. The result ends with the message, if there is one,
      // and the number of favourites.
      const auto join = [](auto how) {
        Menu menu(open_launcher);
        menu.wait(20);
        menu.type("name", "Ann");
        menu.type("password", "secret");
        how(menu);
        return cat(
            menu.starts() ? "" : "stays: ", request(), " ", error_of(menu), serverlistmgr::get_favorites().size());
      };
      const auto typed = [](const char* address, const char* port, const char* button) {
        // Captures by value, as the returned function is called after this one has ended.
        return [=](Menu& menu) { menu.type("address", address), menu.type("port", port), menu.press(button); };
      };
      SAME(join([](Menu& menu) { menu.press("servers", "DBL:3"); }),
          "Ann|secret|castle.org|2|Castle of the green|||0 0");
      SAME(address(), "castle.org:2");
      // The request holds only the name, so nothing of the server was taken over. The message ends
      // in "version 1." and the 0 after it is the number of favourites.
      SAME(join([](Menu& menu) { menu.press("servers", "DBL:6"); }),
          "stays: Ann|||0||||0 Protocol version mismatch. Server supports protocol versions between 7 and 9. We only "
          "support protocol version 1.0");
      // Each of these must count as no port: 65536 is one too many, and the last is too large even
      // for 64 bits.
      for (const char* port : {"", "0", "-5", "05", "5x", "65536", "99999999999999999999"})
        CHECK(join(typed("x.org", port, "login")).starts_with("stays: Ann|||0"));
      CHECK(join(typed("", "5", "login")).starts_with("stays: "));
      // The spaces are trimmed, and the server typed by hand becomes the first favourite.
      SAME(join(typed("x.org", " 65535 ", "login")), "Ann|secret|x.org|65535|||any|0 1");
      SAME(address(), "x.org:65535");

      settings().set("enable_split_login_register", true);
      // Row 2 is now that favourite. Enter in the password field logs in like the button, and
      // joining the same server again doesn't add it twice.
      SAME(join([](Menu& menu) { menu.press("servers", "2"), menu.press("password", "new"); }),
          "Ann|new|x.org|65535|||login|0 1");
      SAME(join([](Menu& menu) {
        menu.press("servers", "4");
        menu.type("password", "secret");
        menu.press("login");
      }),
          "Ann|secret|hills.org|1|Green hills|Build a castle|login|0 2");
      // The typed address isn't that of the selected row, so no entry and no protocol versions go
      // with it and the dialog opens. Cancelling it adds no favourite.
      SAME(join([&](Menu& menu) { typed("old.org", "3", "register")(menu), menu.press("cancel"); }),
          "stays: Ann|||0||||0 2");

      // The login before left hills.org chosen, so the typed address fits the selected row and the
      // dialog knows the server's name.
      SAME(join([&](Menu& menu) {
        typed("hills.org", "1", "register")(menu);
        CHECK(contains(draw_menu(menu), "Joining Green hills"));
        menu.press("name", "");
        CHECK(contains(draw_menu(menu), "Missing name"));
        menu.type("name", "Bob");
        menu.type("password", "a");
        menu.press("register");
        CHECK(contains(draw_menu(menu), "Passwords do not match"));
        menu.type("password", "a");
        menu.press("password_again", "a");
      }),
          "Bob|a|hills.org|1|Green hills|Build a castle|register|0 2");
      SAME(settings().text("name"), "Bob");
    }};

const Test mistyped{
    "who types a name or port with which nobody can join reads why, and it isn't kept", [] {
      Online house;
      Menu menu(open_launcher);
      const auto told = [&] { return plain_text(join(menu.told(), "|")); };
      menu.type("name", "Ann");
      menu.press("refresh");
      menu.type("address", "x.org");
      menu.type("port", "70000");
      menu.press("login");
      SAME(told(), "A server has an address and a port from 1 to 65535.");
      menu.type("port", "30000");
      menu.type("name", "a b");
      // The name is looked at before the button, so refreshing is refused as well.
      for (const char* button : {"refresh", "login"}) {
        menu.press(button);
        CHECK(told().starts_with("\"a b\" can't be a player's name"));
      }
      SAME(settings().text("name"), "Ann");
      settings().set("enable_split_login_register", true);
      menu.type("name", "Ann");
      menu.press("refresh");
      // The name is good here, so this opens the dialog. The bad name after it is typed into the
      // dialog, which has to refuse it too.
      menu.press("register");
      menu.type("name", "a b");
      menu.press("register");
      CHECK(!menu.starts() && contains(draw_menu(menu), "can't be a player's name"));
      SAME(settings().text("name"), "Ann");
    }};

const Test trouble{
    "whatever the list service answers, the menu goes on", [] {
      Online house;
      // A null url means the test's own server, which then answers with the list.
      const struct {
        const char *url, *list, *shown;
      } cases[] = {
          {"", "", "Public server list is disabled"},
          {"http://127.0.0.1:1", "", "Loading..."},
          {"nonsense", "", "Loading..."},
          {nullptr, "nonsense", "Loading..."},
          {nullptr, "{\"list\": 5}", "Loading..."},
          {nullptr, "[]", "Loading..."},
          {nullptr, "{\"list\": [5, {}]}", "?"},
      };
      for (const auto& c : cases) {
        house.list = c.list;
        // Set again for each case, because the one before ended on another tab.
        settings().set("maintab_LAST", "online");
        settings().set("serverlist_url", c.url ? c.url : house.server.address());
        Menu menu(open_launcher);
        menu.wait(20);
        CHECK(contains(table(menu), c.shown));
        menu.press("search_for", "x");
        // A list of fewer than two servers isn't searched, so the same row must still be there.
        CHECK(contains(table(menu), c.shown));
        menu.press("servers", "2");
        // The entry shown while loading has no address, but choosing it must bring up its
        // description as a hint, and in the other cases that hint must be absent.
        CHECK(contains(draw_menu(menu), "Try reenabling public serverlist and check your internet connection.") ==
              (c.shown == std::string_view("Loading...")));
        menu.press("maintab", "1");
        CHECK(shows(menu, "sp_worlds"));
      }
    }};

}  // namespace
}  // namespace mainmenu
