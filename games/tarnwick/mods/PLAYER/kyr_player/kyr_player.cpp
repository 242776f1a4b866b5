#include "kyr_player/kyr_player.h"

namespace tarnwick::kyr_player {
namespace {

struct Body {
  Name model{};
  std::string skin = "character.png", armor = "blank.png", third = "blank.png";
  bool visible = true;
  Name animation{};
};
struct State {
  std::map<Name, Model> models;
  std::map<std::string, bool> attached;
};
PerGame<State> state;
constexpr Field<Body> body{"kyr_player:body"};

constexpr double picker_speed = 30;  // of models that don't say theirs

void apply_textures(Player player) {
  const std::vector<std::string> textures = player_get_animation(player).textures;
  player.change_properties([&](Properties& p) { p.textures = List<Text>({textures[0], textures[1], textures[2]}); });
  after(0.1, [name = player.name(), player] {
    if (find_player(name) == player) on_visual_change.run("on_visual_change", player);
  });
}

const Frames* find_frames(Name model, Name animation) {
  const auto found = state->models.find(model);
  if (found != state->models.end())
    for (const Frames& frames : found->second.animations) if (frames.animation == animation) return &frames;
  return nullptr;
}

const Module module{"kyr_player"};

}  // namespace

constinit Callbacks<void(Player)> on_visual_change;

void player_register_model(Name mesh, const Model& model) { state->models[mesh] = model; }

void player_set_model(Player player, Name mesh) {
  const auto found = state->models.find(mesh);
  if (found == state->models.end())
    return player.change_properties([](Properties& p) {
      p.visual = Visual::upright_sprite;
      p.textures = {"player.png", "player_back.png"};
    });
  Body& own = player.get(body);
  if (own.model == mesh) return;
  own.model = mesh;
  player.change_properties([&](Properties& p) {
    p.mesh = mesh;
    p.visual = Visual::mesh;
    p.visual_size = found->second.visual_size.value_or({1, 1, 1});
    p.damage_texture = "^[colorize:red:130";
  });
  apply_textures(player);
  player_set_animation(player, find_frames(mesh, own.animation) ? own.animation : "stand");
}

void player_set_skin(Player player, const std::string& texture) { player.get(body).skin = texture, apply_textures(player); }
std::string player_get_skin(Player player) { return player.get(body).skin; }
void player_set_armor(Player player, const std::string& texture) { player.get(body).armor = texture, apply_textures(player); }
void player_set_visibility(Player player, bool visible) {
  Body& own = player.get(body);
  if (own.visible == visible) return;
  own.visible = visible;
  apply_textures(player);
}

void player_set_animation(Player player, Name animation, std::optional<double> speed) {
  Body& own = player.get(body);
  const Frames* frames = find_frames(own.model, animation);
  if (own.animation == animation || !frames) return;
  own.animation = animation;
  const double usual = state->models[own.model].animation_speed.value_or(picker_speed);
  player.set_animation({.first = frames->first, .last = frames->last, .speed = speed.value_or(usual)});
}

Look player_get_animation(Player player) {
  const Body& own = player.get(body);
  return {own.model, {own.visible ? own.skin : "blank.png", own.armor, own.third}, own.animation, own.visible};
}

std::string get_player_formspec_model(Player player, double x, double y, double w, double h, const std::string& name) {
  const Look look = player_get_animation(player);
  const Frames* frames = find_frames(look.model, look.animation);
  if (!frames) return "";
  return cat("model[", x, ",", y, ";", w, ",", h, ";", name, ";", look.model, ";", join(look.textures, ","), ";0,180;false;false;",
             frames->first, ",", frames->last, "]");
}

bool& player_attached(const std::string& player) { return state->attached[player]; }

}  // namespace tarnwick::kyr_player
