// A server as a row of the table, and whether this program can speak to it.
#include <algorithm>
#include "builtin/mainmenu/mainmenu.h"
#include "builtin/mainmenu/serverlist.h"
#include "engine/base/per_game.h"

namespace mainmenu {
namespace {

// Filled by common_update_cached_supp_proto alone, so a change of the protocol settings counts in
// the checks below only after the next call of it.
struct RowState {
  Protocols ours;
};
PerGame<RowState> row_state;

// Lag weighs four times as much as ping: a lag of 0.1 and a ping of 0.2 give 100 + 50 = 150, which
// is class "2". Class "0" is kept for a server with neither value.
const char* ping_class(const server_entry& entry) {
  if (!entry.lag && !entry.ping) return "0";
  const double x = entry.lag.value_or(0) * 1000 + entry.ping.value_or(0) * 250;
  return x <= 125 ? "1" : x <= 175 ? "2" : x <= 250 ? "3" : "4";
}

std::string count_text(int count) { return count > 999 ? "99+" : count >= 0 ? std::to_string(count) : "?"; }

// Red is for a full server alone; one with more players than it should have is orange, as one that is nearly full.
const char* fill_color(int clients, int most) {
  // The caller makes sure that most is above 0. A full server gives exactly 100, so comparing with
  // == works: 20 of 20 is 100, 19 of 20 is 95 and 21 of 20 is 105, and the last two share a
  // colour.
  const double fill = 100.0 * clients / most;
  return clients == 0 ? "" : fill <= 60 ? "#a1e587" : fill <= 90 ? "#ffdc97" : fill == 100 ? "#dd5b5b" : "#ffba97";
}

std::string title_of(const server_entry& entry) {
  if (!trim(entry.name).empty()) return std::string(trim(entry.name));
  if (entry.address.empty()) return "";
  return entry.port ? cat(trim(entry.address), ":", entry.port) : std::string(trim(entry.address));
}

}  // namespace

void common_update_cached_supp_proto() { row_state->ours = supported_protocols(settings()); }

bool is_server_protocol_compat(std::optional<int> proto_min, std::optional<int> proto_max) {
  // A missing bound counts as compatible. Otherwise the two ranges must share a number: 3 to 5
  // meets 5 to 9 at 5, but not 6 to 9.
  return !proto_min || !proto_max || (row_state->ours.lowest <= *proto_max && row_state->ours.highest >= *proto_min);
}
bool is_server_protocol_compat_or_error(std::optional<int> proto_min, std::optional<int> proto_max) {
  if (is_server_protocol_compat(proto_min, proto_max)) return true;
  const Protocols ours = row_state->ours;
  // Both bounds are present here, since a missing one has already returned true; that is why they
  // can be read without a test.
  start_request().error = cat(S("Protocol version mismatch. "),
      *proto_min != *proto_max
          ? S("Server supports protocol versions between $1 and $2. ", *proto_min, *proto_max)
          : S("Server enforces protocol version $1. ", *proto_min),
      ours.lowest != ours.highest
          ? S("We support protocol versions between version $1 and $2.", ours.lowest, ours.highest)
          : S("We only support protocol version $1.", ours.lowest));
  return false;
}

std::string render_serverlist_row(const server_entry& entry) {
  const std::string row_color = !entry.is_compatible ? "#aaaaaa" : entry.is_favorite ? "#ddddaa" : "#ffffff";
  // These stay when the count or the limit is unknown. An incompatible server keeps the row's
  // colour even when its count is known.
  std::string count = "?", count_color = row_color;
  if (entry.clients && entry.clients_max > 0) {
    count = cat(count_text(*entry.clients), " / ", count_text(entry.clients_max));
    if (entry.is_compatible) count_color = fill_color(*entry.clients, entry.clients_max);
  }
  const char* danger = entry.pvp ? "2" : entry.damage ? "1" : "0";
  // The three commas leave the second and third cells empty. Only the title is text from outside,
  // and without the escape a comma in it would begin another cell.
  return cat(ping_class(entry), ",,,", count_color, ",", count, entry.creative ? ",1," : ",0,", danger, ",", row_color,
      ",", form_escape(title_of(entry)));
}

}  // namespace mainmenu
