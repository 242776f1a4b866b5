/*
 * Keeps what each player's body looks like and picks its animation at every step. The setters
 * write to the player's Body first and then send textures or frames made from it; other modules
 * hear of new textures a moment later. On each step animate turns keys, held item and surroundings
 * into bits, and the first fitting row of a table names the animation. A model has to be
 * registered before a player can wear it, and a player marked as attached is left to whoever set
 * the mark.
 */
#include <span>
#include "kyr_player/kyr_player.h"
#include "kyr_playerinfo/kyr_playerinfo.h"
#include "kyr_playerplus/kyr_playerplus.h"
#include "kyr_shields/kyr_shields.h"
#include "kyr_sprint/kyr_sprint.h"

namespace tarnwick::kyr_player {
namespace {

// An empty model means that none is set yet, and animate then does nothing. An empty animation
// lets the next player_set_animation send its frames even if they are the same as before.
struct Body {
  Name model{};
  std::string skin = "character.png", armor = "blank.png", third = "blank.png";
  bool visible = true;
  Name animation{};
  bool sneaks = false;  // when it last walked
};
struct State {
  std::map<Name, Model> models;
  std::map<std::string, bool> attached;
};
PerGame<State> state;
constexpr Field<Body> body{"kyr_player:body"};

constinit Callbacks<void(Player)> on_visual_change;

constexpr double picker_speed = 30;  // of models that don't say theirs

void apply_textures(Player player) {
  const std::vector<std::string> textures = player_get_animation(player).textures;
  player.change_properties([&](Properties& p) { p.textures = List<Text>({textures[0], textures[1], textures[2]}); });
  // Each change plans a call of its own, so three changes in a row are told three times. Who left
  // within the 0.1 seconds is no longer found under the name, and then no handler runs.
  after(0.1, [name = player.name(), player] {
    if (find_player(name) == player) on_visual_change.run("on_visual_change", player);
  });
}

// Null when the model isn't registered or lacks the animation. The pointer leads into the
// registered model, so don't keep it beyond a new registration of that name.
const Frames* find_frames(Name model, Name animation) {
  const auto found = state->models.find(model);
  if (found != state->models.end())
    for (const Frames& frames : found->second.animations)
      if (frames.animation == animation) return &frames;
  return nullptr;
}

double usual_speed(const Body& own) { return state->models[own.model].animation_speed.value_or(picker_speed); }

// What decides how a body moves: the first row that fits wins. Some animations keep the model's own speed; the others
// are slower for who sneaks or blocks.
enum : unsigned { uses = 1, sneaks = 2, wet = 4, sprints = 8, aims = 16 };
// A row fits when all bits of with are set and none of without.
struct Row {
  unsigned with, without;
  Name animation;
  bool own_speed = false;
};
// Order matters: bow_sneak has to come before bow_walk, which fits who aims and sneaks as well.
// Digging while sprinting in water gives 1 + 4 + 8 = 13 and takes the first row. The last row asks
// for nothing, so there is always one that fits.
constexpr Row walking[] = {
    {uses | wet | sprints, sneaks, "swim_walk_mine"},
    {wet | sprints, sneaks, "swim_walk"},
    {aims | sneaks, 0, "bow_sneak"},
    {aims, 0, "bow_walk"},
    {uses | sprints, sneaks | wet, "run_walk_mine"},
    {uses, sneaks, "walk_mine"},
    {uses | sneaks, sprints, "sneak_walk_mine"},
    {sprints, sneaks | wet, "run_walk"},
    {sneaks, uses, "sneak_walk"},
    {0, 0, "walk"},
};
// The last two rows share all that is left between them, by sneaking. Aiming has no row here: who
// draws a bow on the spot just stands.
constexpr Row standing[] = {
    {uses | wet | sprints, sneaks, "swim_mine", true},
    {wet | sprints, uses | sneaks, "swim_stand", true},
    {uses, sneaks, "mine", true},
    {uses | sneaks, 0, "sneak_mine", true},
    {0, sneaks, "stand"},
    {sneaks, 0, "sneak_stand"},
};

// The place key counts as use unless a bow, crossbow, spear or shield is wielded; with a bow,
// spear or shield it aims instead. An item with crossbow_ in its name aims without any key.
unsigned activity_of(Player player) {
  const Name held = player.wielded().name;
  const std::string_view name = held.text();
  const bool place = player.holds(Key::place), spear = group(held, "spear") > 0, bow = contains(name, "kyr_bows:bow");
  const bool shield =
      kyr_shields::wielding_shield(player, kyr_shields::off_hand) ||
      kyr_shields::wielding_shield(player, kyr_shields::main_hand);
  // Looked at twice a second, so wet can lag behind by half a second. A player not known there
  // counts as dry.
  const auto* around = kyr_playerinfo::surroundings(player.name());
  unsigned does = 0;
  if (player.holds(Key::dig) || (place && !bow && !contains(name, "kyr_bows:crossbow") && !spear && !shield))
    does |= uses;
  if (player.holds(Key::sneak)) does |= sneaks;
  if (around && group(around->node_head, "water")) does |= wet;
  if (kyr_sprint::is_sprinting(player.name())) does |= sprints;
  if ((place && (bow || shield || spear)) || contains(name, "kyr_bows:crossbow_")) does |= aims;
  return does;
}

// Needs a direction key as well as speed, so who pushes against a wall or is merely carried along
// stands. The axes are tested one by one: 0.3 on both is still standing.
bool walks(Player player) {
  constexpr double slowest = 0.35;
  const Vec v = player.velocity();
  const bool wants =
      player.holds(Key::up) || player.holds(Key::down) || player.holds(Key::left) || player.holds(Key::right);
  return wants && (std::abs(v.x) > slowest || std::abs(v.z) > slowest);
}

// The order of the checks is their rank: an attached player is left alone even when dead, and
// death goes before a blow. Sneaking halves the speed and blocking halves it again, from 30 to 15
// to 7.5.
void animate(Player player) {
  constexpr const char* was_hit = "kyr_damage:damage_animation";
  Body& own = player.get(body);
  if (own.model.empty() || player_attached(player.name())) return;
  const double usual = usual_speed(own);
  const bool sneaking = player.holds(Key::sneak);
  const double speed = usual / (sneaking ? 2 : 1) / (kyr_shields::is_blocking(player) ? 2 : 1);
  if (player.health() <= 0) return player_set_animation(player, "die", usual);
  if (player.meta().whole(was_hit) > 0) return player_set_animation(player, "walk", speed);
  if (kyr_playerplus::elytra(player).active) return;

  const bool walking_now = walks(player);
  // The same animation is sent once more when its speed changes.
  if (walking_now && std::exchange(own.sneaks, sneaking) != sneaking) own.animation = {};
  const unsigned does = activity_of(player);
  for (const Row& row : walking_now ? std::span<const Row>(walking) : std::span<const Row>(standing))
    if ((does & row.with) == row.with && !(does & row.without))
      return player_set_animation(player, row.animation, row.own_speed ? usual : speed);
}

const Module module{
    "kyr_player", {.needs = {"kyr_playerinfo"}}, [] {
      // The mark is kept by name and outlasts a leave. Without this, who left from a seat would
      // come back without animations.
      on_join.add([](Player player) { player_attached(player.name()) = false; });
      on_step.add([] {
        for (const Player player : players()) animate(player);
      });
    }};

}  // namespace

void register_on_visual_change(Handler<void(Player)> f) { on_visual_change.add(f); }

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

// For an invisible player the skin is only remembered, and shows once the body is visible again.
void player_set_skin(Player player, const std::string& texture) {
  player.get(body).skin = texture;
  apply_textures(player);
}
std::string player_get_skin(Player player) { return player.get(body).skin; }
void player_set_armor(Player player, const std::string& texture) {
  player.get(body).armor = texture;
  apply_textures(player);
}
void player_set_visibility(Player player, bool visible) {
  Body& own = player.get(body);
  if (own.visible == visible) return;
  own.visible = visible;
  apply_textures(player);
}

bool is_visible(Player player) { return player.get(body).visible; }

void player_set_animation(Player player, Name animation, std::optional<double> speed) {
  Body& own = player.get(body);
  const Frames* frames = find_frames(own.model, animation);
  // A new speed alone doesn't get past this line, which is why animate empties own.animation
  // first.
  if (own.animation == animation || !frames) return;
  own.animation = animation;
  player.set_animation({.first = frames->first, .last = frames->last, .speed = speed.value_or(usual_speed(own))});
}

Look player_get_animation(Player player) {
  const Body& own = player.get(body);
  // There must be three textures, as apply_textures reads them by index. Invisibility blanks the
  // skin alone; armour is still drawn.
  return {own.model, {own.visible ? own.skin : "blank.png", own.armor, own.third}, own.animation, own.visible};
}

std::string get_player_formspec_model(Player player, double x, double y, double w, double h, const std::string& name) {
  const Look look = player_get_animation(player);
  const Frames* frames = find_frames(look.model, look.animation);
  if (!frames) return "";
  return cat("model[", x, ",", y, ";", w, ",", h, ";", name, ";", look.model, ";", join(look.textures, ","),
      ";0,180;false;false;", frames->first, ",", frames->last, "]");
}

// Asking for an unknown name adds it as false. The reference stays valid when other names are
// added, as entries of a std::map don't move.
bool& player_attached(const std::string& player) { return state->attached[player]; }

void stand_up(Player player) {
  player_attached(player.name()) = false;
  player.set_eye_offsets({});
  player.change_properties([](Properties& p) { p.visual_size = Vec{1, 1, 1}; });
  player_set_animation(player, "stand", 30);
}

}  // namespace tarnwick::kyr_player
