/*
 * Keeps the model, textures and running animation of players by name, and turns changes into
 * properties and animations of the player. A join makes the record first and then sets the usual
 * model, since the setters look the record up; a change of model goes on to "stand". After that
 * every step picks an animation from health and keys, and one that already runs is not sent again.
 * Players marked as attached are left out of that choice and take no knockback. Calls between
 * these functions go through the replaceable ones at the end, so a replacement also takes effect
 * in here.
 */
#include "player_api/player_api.h"

namespace brenmoor::player_api {
namespace {

constexpr const char* usual_model = "character.b3d";
constexpr double usual_speed = 30;  // of models that don't say theirs

struct State {
  std::map<std::string, Model> models;
  std::map<std::string, bool> attached;
  std::map<std::string, PlayerLook> looks;
};
PerGame<State> state;

PlayerLook* look_of(Player player, const char* caller) {
  const auto found = state->looks.find(player.name());
  if (found != state->looks.end()) return &found->second;
  log_warning(caller, " called on offline player");
  return nullptr;
}
const Model* find_model(const std::string& name) {
  const auto found = state->models.find(name);
  return found == state->models.end() ? nullptr : &found->second;
}
List<Text> as_list(const std::vector<std::string>& textures) {
  return std::vector<Text>(textures.begin(), textures.end());
}

bool equal(const Box& a, const Box& b) {
  return a.x0 == b.x0 && a.y0 == b.y0 && a.z0 == b.z0 && a.x1 == b.x1 && a.y1 == b.y1 && a.z1 == b.z1;
}

// Fills the gaps of each animation from the model and then looks for an equal one among those
// before it in the map, whose boxes are already filled. In the usual model the order is lay, mine,
// sit, stand, walk, walk_mine: "lay", "mine" and "sit" get their own ids, while "stand", "walk"
// and "walk_mine" all get "mine".
void add_model(const std::string& name, const Model& given) {
  Model& model = state->models[name] = given;
  for (auto& [id, animation] : model.animations) {
    if (!animation.eye_height) animation.eye_height = model.eye_height;
    if (!animation.collisionbox) animation.collisionbox = model.collisionbox;
    animation._equals = id;
    for (const auto& [other_id, other] : model.animations) {
      if (other_id == id) break;
      if (!equal(*other.collisionbox, *animation.collisionbox) || other.eye_height != animation.eye_height) continue;
      animation._equals = other._equals;
      break;
    }
  }
}

void change_model(Player player, const std::string& name) {
  PlayerLook* look = look_of(player, "set_model");
  // A new record has an empty model name, so the first model after a join passes this check.
  if (!look || look->model == name) return;
  look->model = name;
  // With no animation on record, the next one played counts as the first and sends local
  // animations, box and eye height of the new model.
  look->animation.clear();
  look->animation_speed.reset();
  look->animation_loop.reset();
  const Model* model = find_model(name);
  player.change_properties([&](Properties& p) {
    if (model) {
      p.mesh = name;
      p.visual = Visual::mesh;
      p.textures = as_list(look->textures.value_or(model->textures));
      p.visual_size = Vec{model->visual_size_x, model->visual_size_y, model->visual_size_x};
      p.step_height = model->stepheight;
    } else {
      // An unknown name gives a flat picture. No animation follows that could set the box and the
      // eye height, so they are set here.
      p.visual = Visual::upright_sprite;
      p.textures = {"player.png", "player_back.png"};
      p.visual_size = Vec{1, 2, 1};
      p.collision_box = Box{-0.3, 0, -0.3, 0.3, 1.75, 0.3};
      p.step_height = 0.6;
      p.eye_height = 1.625;
    }
  });
  if (model) set_animation(player, "stand", {}, {});
}

// A player's own textures go before those of the model. Unlike look_of this gives an empty list
// without a warning when the player has no record.
std::vector<std::string> textures_of(Player player) {
  const auto found = state->looks.find(player.name());
  if (found == state->looks.end()) return {};
  if (found->second.textures) return *found->second.textures;
  const Model* model = find_model(found->second.model);
  return model ? model->textures : std::vector<std::string>();
}

void change_textures(Player player, const std::optional<std::vector<std::string>>& textures) {
  PlayerLook* look = look_of(player, "set_textures");
  if (!look) return;
  const Model* model = find_model(look->model);
  // The list is stored even when it comes from the model, so it stays with the player through a
  // later set_model.
  look->textures = textures ? *textures : model ? model->textures : std::vector<std::string>();
  player.change_properties([&](Properties& p) { p.textures = as_list(*look->textures); });
}

void change_texture(Player player, int index, const std::string& texture) {
  std::vector<std::string> textures = get_textures(player);
  if (index < 1) return;
  const auto place = static_cast<std::size_t>(index);
  // Places that are skipped become empty strings: index 3 on a list of one gives the old texture,
  // an empty one and the new one.
  textures.resize(std::max(textures.size(), place));
  textures[place - 1] = texture;
  set_textures(player, textures);
}

// What the player's own client shows before the server has answered a key.
Player::Animations local_animations(const Model& model, bool none) {
  // Without frames of its own to play, the client leaves the animation that the server sets alone.
  if (none) return {.stand = {}, .walk = {}, .dig = {}, .walk_dig = {}, .speed = 1};
  const auto frames = [&](const char* id) -> Object::Animation {
    const auto found = model.animations.find(id);
    if (found == model.animations.end()) return {};
    return {.first = found->second.x, .last = found->second.y};
  };
  return {
      .stand = frames("stand"),
      .walk = frames("walk"),
      .dig = frames("mine"),
      .walk_dig = frames("walk_mine"),
      .speed = model.animation_speed.value_or(usual_speed),
  };
}

void play(Player player, const std::string& id, std::optional<double> speed, std::optional<bool> loop) {
  PlayerLook* look = look_of(player, "set_animation");
  const Model* model = look ? find_model(look->model) : nullptr;
  if (!model) return;
  const auto found = model->animations.find(id);
  if (found == model->animations.end()) return;
  // Defaults are filled in before the comparison below, so that "lay" without a speed is stored as
  // 30 and found equal in the next step, not started anew.
  if (!speed) speed = model->animation_speed;
  if (!loop) loop = true;
  if (look->animation == id && look->animation_speed == speed && look->animation_loop == loop) return;
  // Has to be looked up before the record is overwritten; it is missing after a change of model.
  const auto before = model->animations.find(look->animation);
  const ModelAnimation *previous = before == model->animations.end() ? nullptr : &before->second, &next = found->second;
  look->animation = id;
  look->animation_speed = speed;
  look->animation_loop = loop;

  // From "stand" to "walk" nothing is sent here; "sit" takes the client's own animations away, and
  // the next "walk" gives them back.
  if (!previous || previous->override_local != next.override_local)
    player.set_animations(local_animations(*model, next.override_local));
  Object::Animation shown{.first = next.x, .last = next.y, .loop = *loop};
  if (speed) shown.speed = *speed;
  player.set_animation(shown);
  // Animations of one class share box and eye height, so going from "stand" to "walk" leaves the
  // properties untouched.
  if (!previous || previous->_equals != next._equals)
    player.change_properties([&](Properties& p) {
      p.collision_box = *next.collisionbox;
      p.eye_height = *next.eye_height;
    });
}

void choose_animation(Player player) {
  const auto look = state->looks.find(player.name());
  const Model* model = look == state->looks.end() ? nullptr : find_model(look->second.model);
  // Comes before the check of health: whoever holds the player has chosen the animation, and it
  // stays even at health 0.
  if (!model || state->attached[player.name()]) return;
  if (player.health() <= 0) return set_animation(player, "lay", {}, {});
  const Controls keys = player.controls();
  // Sneaking halves the speed, 30 to 15 for the usual model.
  const double speed = model->animation_speed.value_or(usual_speed) / (keys[Key::sneak] ? 2 : 1);
  const bool walks = keys[Key::up] || keys[Key::down] || keys[Key::left] || keys[Key::right];
  const bool works = keys[Key::dig] || keys[Key::place];
  set_animation(player, walks ? works ? "walk_mine" : "walk" : works ? "mine" : "stand", speed, {});
}

void load() {
  // The values of an animation are first frame, last frame, eye height, box and override_local.
  // Those with frames alone take 1.47 and the box of the model.
  register_model(usual_model,
      {
          .animation_speed = usual_speed,
          .textures = {"character.png"},
          .animations =
              {
                  {"stand", {0, 79}},
                  {"sit", {81, 160, 0.8, Box{-0.3, 0, -0.3, 0.3, 1, 0.3}, true}},
                  {"lay", {162, 166, 0.3, Box{-0.6, 0, -0.6, 0.6, 0.3, 0.6}, true}},
                  {"walk", {168, 187}},
                  {"mine", {189, 198}},
                  {"walk_mine", {200, 219}},
              },
      });
  // The record must exist before set_model, which otherwise only warns and returns.
  on_join.add([](Player player) {
    state->looks[player.name()] = {};
    state->attached[player.name()] = false;
    set_model(player, usual_model);
  });
  on_leave.add([](Player player) {
    state->looks.erase(player.name());
    state->attached.erase(player.name());
  });
  // Calls through the lambda, so that a globalstep replaced later is the one that runs.
  on_step.add([](double seconds) { globalstep(seconds); });
  knockback.wrap([](auto previous, Player player, Object hitter, std::optional<double> since_last, const ToolCaps& caps,
                     Vec direction, double distance, double damage) {
    const auto held = state->attached.find(player.name());
    // The previous knockback isn't asked at all for a held player.
    if (held != state->attached.end() && held->second) return 0.0;
    return previous(player, hitter, since_last, caps, direction, distance, damage);
  });
}

const Module module{"player_api", {}, load};

}  // namespace

std::map<std::string, Model>& registered_models() { return state->models; }
std::map<std::string, bool>& player_attached() { return state->attached; }

constinit Replaceable<void(const std::string&, const Model&)> register_model{add_model};
constinit Replaceable<PlayerLook*(Player)> get_animation{[](Player player) {
  return look_of(player, "get_animation");
}};
constinit Replaceable<void(Player, const std::string&)> set_model{change_model};
constinit Replaceable<void(Player, const std::optional<std::vector<std::string>>&)> set_textures{change_textures};
constinit Replaceable<void(Player, const std::string&, std::optional<double>, std::optional<bool>)> set_animation{play};
constinit Replaceable<std::vector<std::string>(Player)> get_textures{textures_of};
constinit Replaceable<void(Player, int, const std::string&)> set_texture{change_texture};
constinit Replaceable<void(double)> globalstep{[](double) {
  for (const Player player : players()) choose_animation(player);
}};

}  // namespace brenmoor::player_api
