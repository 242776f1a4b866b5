// The bodies of the players: their model, what it wears and how it moves.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_player {

struct Frames {
  Name animation;
  double first, last;
};
struct Model {
  Maybe<double> animation_speed;  // frames a second
  Maybe<Vec> visual_size;
  List<Frames> animations;
  List<Text> textures;  // of the mesh alone: players wear their own
};
void player_register_model(Name mesh, const Model& model);

// A registered mesh; any other name makes a flat picture of the player.
void player_set_model(Player player, Name mesh);
void player_set_skin(Player player, const std::string& texture);
std::string player_get_skin(Player player);
void player_set_armor(Player player, const std::string& texture);  // drawn over the skin
void player_set_visibility(Player player, bool visible);           // without a skin the body isn't seen
bool is_visible(Player player);
// No effect while this animation plays, or when the model lacks it. Without a speed: that of the model.
void player_set_animation(Player player, Name animation, std::optional<double> speed = {});

struct Look {
  Name model;
  std::vector<std::string> textures;  // as they are seen: skin, armour, and one more
  Name animation;
  bool visibility;
};
Look player_get_animation(Player player);
// A form element that shows the player; "" without a model.
std::string get_player_formspec_model(Player player, double x, double y, double w, double h, const std::string& name);

void register_on_visual_change(Handler<void(Player)> f);  // called 0.1 s after each change of textures

// True while the player sits or lies somewhere: then whoever set it chooses the animations.
bool& player_attached(const std::string& player);
// After a seat: attached no more, and as tall, upright and high of eye as usual.
void stand_up(Player player);

}  // namespace tarnwick::kyr_player
