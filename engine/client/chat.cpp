#include "engine/client/chat.h"
#include <algorithm>
#include "engine/base/files.h"
#include "engine/base/guarded.h"
#include "engine/base/per_game.h"
#include "engine/base/text.h"
#include "engine/client/records.h"

namespace engine {
namespace {

constexpr std::size_t lines_kept = 1000;
constexpr Field<std::vector<std::string>> told{"client:told"};

struct Offer { std::shared_ptr<Closure<void(const std::string&)>> done; std::string player; };
struct State { std::vector<Offer> offers; };
PerGame<State> state;

void tell(Player player, const std::string& text) {
  auto& lines = player.get(told);
  if (lines.size() == lines_kept) lines.erase(lines.begin(), lines.begin() + lines_kept / 2);
  lines.push_back(translate(text, player.language()));
}

}  // namespace

void tell(const std::string& player, const std::string& text) {
  if (const Player to = find_player(player)) tell(to, text);
}
void tell_all(const std::string& text) { for (const Player player : players()) tell(player, text); }
std::vector<std::string> take_chat(Player player) { return std::exchange(player.get(told), {}); }

constinit Replaceable<std::string(const std::string&, const std::string&)> format_chat{
    [](const std::string& player, const std::string& text) { return cat("<", player, "> ", text); }};
constinit Callbacks<bool(const std::string&, const std::string&)> on_chat;

bool offer_media(const std::string& path, const std::string& player, Closure<void(const std::string&)> done) {
  if (!file_exists(path) || (!player.empty() && !find_player(player))) return false;
  const auto shared = std::make_shared<Closure<void(const std::string&)>>(std::move(done));
  for (const Player to : players())
    if (player.empty() || to.name() == player) state->offers.push_back({shared, to.name()});
  return true;
}
void deliver_media() {
  for (const Offer& offer : std::exchange(state->offers, {}))
    if (*offer.done && find_player(offer.player)) guarded("offer_media", [&] { (*offer.done)(offer.player); });
}

}  // namespace engine
