// The servers that can be joined: the public list in the best order for this player, and the player's favourites.
#pragma once
#include <optional>
#include <string>
#include <vector>
#include "engine/base/settings.h"
#include "engine/base/value.h"

namespace mainmenu {

struct server_entry {
  std::string name, description, address;  // "" = missing
  int port = 0;                            // 0 = missing
  std::optional<int> clients;              // players who are there now
  int clients_max = 0;
  std::vector<std::string> clients_list;  // their names
  std::optional<double> lag, ping;        // in seconds
  std::optional<int> proto_min, proto_max;
  bool creative = false, damage = false, pvp = false;
  std::string url, geo_continent;
  bool is_favorite = false, is_compatible = false;  // as it is shown in the list
  int points = 0;                                   // how well it fits what was searched for

  bool is_at(const std::string& its_address, long long its_port) const {
    return port && port == its_port && address == its_address;
  }
};

// The list of a server-list service, from outside: what isn't as it should be counts as missing.
std::vector<server_entry> read_servers(const engine::Value& list);
// The same of a port: a whole number from 1 to 65535, else 0.
int read_port(const engine::Value& port);

// Servers with players first; among them the place in the given order counts twice as much as the way there is short.
std::vector<server_entry> order_server_list(
    std::vector<server_entry> servers, const std::optional<std::string>& my_continent);
// In milliseconds; nothing when a continent isn't known.
std::optional<int> estimate_continent_latency(const std::optional<std::string>& own, const server_entry& entry);

void common_update_cached_supp_proto();  // the protocols that this program speaks, for the next two
bool is_server_protocol_compat(std::optional<int> proto_min, std::optional<int> proto_max);
// The same, and tells the player why not.
bool is_server_protocol_compat_or_error(std::optional<int> proto_min, std::optional<int> proto_max);

// The nine cells of a server in the table of servers.
std::string render_serverlist_row(const server_entry& entry);

// What can be found out again, in a file that is written when the menu closes.
engine::Settings& cache_settings();
// True when the time under this key is less than so many seconds ago.
bool check_cache_age(const std::string& key, double max_age);

namespace serverlistmgr {

void init();  // when the menu opens
void sync();  // asks for the list anew and for the player's continent; the answers come later
const std::optional<std::vector<server_entry>>& servers();  // nothing before the first sync

// Kept in a file, the latest one first. A favourite has an address, a port and maybe a name and a description.
const std::vector<server_entry>& get_favorites();
void add_favorite(const server_entry& entry);
void delete_favorite(const server_entry& entry);
// From a text file with blocks of lines; nothing when it can't be read.
std::optional<std::vector<server_entry>> read_legacy_favorites(const std::string& path);

}  // namespace serverlistmgr
}  // namespace mainmenu
