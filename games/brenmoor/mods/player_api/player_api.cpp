#include "player_api/player_api.h"

namespace brenmoor::player_api {
namespace {

struct State {
  std::map<std::string, Model> models;
  std::map<std::string, bool> attached;
};
PerGame<State> state;

const Module module{"player_api"};

}  // namespace

std::map<std::string, Model>& registered_models() { return state->models; }
std::map<std::string, bool>& player_attached() { return state->attached; }

constinit Replaceable<void(const std::string&, const Model&)> register_model;
constinit Replaceable<PlayerLook*(Player)> get_animation;
constinit Replaceable<void(Player, const std::string&)> set_model;
constinit Replaceable<void(Player, const std::optional<std::vector<std::string>>&)> set_textures;
constinit Replaceable<void(Player, const std::string&, std::optional<double>, std::optional<bool>)> set_animation;

}  // namespace brenmoor::player_api
