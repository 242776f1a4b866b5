// Files of the world that are offered to players while they play.
#include <filesystem>
#include <map>
#include "engine/base/per_game.h"
#include "engine/client/chat.h"
#include "engine/client/records.h"
#include "engine/server/server.h"

namespace engine {
namespace {

struct Offer {
  std::shared_ptr<Closure<void(const std::string&)>> done;
  std::string player;
};
struct Media {
  std::vector<Offer> offers;
  std::map<std::string, std::string> files;  // where they lie, by their names
};
PerGame<Media> media;

// Wherever links lead: nothing else on this machine is for the players.
bool is_file_of_world(const std::string& path) {
  std::error_code error;
  if (world_folder().empty() || !std::filesystem::is_regular_file(path, error)) return false;
  const std::filesystem::path inside = std::filesystem::relative(path, world_folder(), error);
  return !error && !inside.empty() && *inside.begin() != "..";
}

}  // namespace

bool offer_media(const std::string& path, const std::string& player, Closure<void(const std::string&)> done) {
  if (!is_file_of_world(path) || (!player.empty() && !find_player(player))) return false;
  const auto shared = std::make_shared<Closure<void(const std::string&)>>(std::move(done));
  media->files[std::filesystem::path(path).filename()] = path;
  for (const Player to : players())
    if (player.empty() || to.name() == player) media->offers.push_back({shared, to.name()});
  return true;
}
void deliver_media() {
  for (const Offer& offer : std::exchange(media->offers, {}))
    if (*offer.done && find_player(offer.player)) guarded("offer_media", [&] { (*offer.done)(offer.player); });
}

std::string offered_file(const std::string& name) {
  const auto found = media->files.find(name);
  return found == media->files.end() ? "" : found->second;
}

}  // namespace engine
