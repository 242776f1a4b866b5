// The bodies of players: models, what they wear, and how they move.
#pragma once
#include <map>
#include "brenmoor.h"

namespace brenmoor::player_api {

struct ModelAnimation {
  double x, y;                         // the first and last frame
  std::optional<double> eye_height{};  // while it plays; else those of the model
  std::optional<Box> collisionbox{};
  bool override_local = false;  // the player's own client must not choose another one
  // The same for all with an equal box and eye height; the registration fills it.
  std::string _equals{};
};
struct Model {
  std::optional<double> animation_speed{};
  std::vector<std::string> textures{};
  std::map<std::string, ModelAnimation> animations{};
  Box collisionbox{-0.3, 0, -0.3, 0.3, 1.7, 0.3};
  double stepheight = 0.6, eye_height = 1.47, visual_size_x = 1, visual_size_y = 1;
};
std::map<std::string, Model>& registered_models();
extern Replaceable<void(const std::string& mesh, const Model&)> register_model;

// Who sits, lies or stands in something that holds them: whoever holds a player says so, and chooses the animation.
std::map<std::string, bool>& player_attached();

struct PlayerLook {
  std::string model;
  std::optional<std::vector<std::string>> textures;  // their own; else those of the model
  std::string animation;
  std::optional<double> animation_speed;
  std::optional<bool> animation_loop;
};
// These four do nothing for players who aren't there, but for a warning.
extern Replaceable<PlayerLook*(Player)> get_animation;
extern Replaceable<void(Player, const std::string& mesh)> set_model;
// Nothing = the model's.
extern Replaceable<void(Player, const std::optional<std::vector<std::string>>& textures)> set_textures;
extern Replaceable<void(Player, const std::string& animation, std::optional<double> speed, std::optional<bool> loop)>
    set_animation;
extern Replaceable<std::vector<std::string>(Player)> get_textures;
extern Replaceable<void(Player, int index, const std::string& texture)> set_texture;  // the first one is 1

// Chooses in every step how each player moves.
extern Replaceable<void(double seconds)> globalstep;

}  // namespace brenmoor::player_api
