/*
 * Turns what players do into the animation, body box and eye height of their model. In every step
 * the records of player_info become tagged requests, whose actions are counted for each player;
 * when the requests have changed, a name is put together from the counts, looked up in the table
 * and played if it is a new one. Overrides lie in the same record and go before the counts. The
 * functions for bones stand beside this path and share only the count of "aim" with it.
 */
#include "br_player_model/br_player_model.h"
#include "player_info/player_info.h"

namespace lumquist::br_player_model {
namespace {

struct Animation {
  const char* name;
  double first, last, blend;
};
// The names must be spelled as compose joins them: "sneak", then "walk", then "punch" or "aim". A
// combination without a row here can't be shown.
constexpr Animation animations[] = {
    // name, first and last picture, blending
    {"idle", 1, 60, 0.2},
    {"walk", 71, 90, 0.1},
    {"punch", 101, 110, 0.1},
    {"walkpunch", 121, 140, 0.1},
    {"aim", 151, 160, 0.2},
    {"walkaim", 161, 180, 0.1},
    {"sneak", 191, 250, 0.2},
    {"sneakwalk", 261, 300, 0.1},
    {"sneakwalkpunch", 311, 350, 0.1},
    {"sneakpunch", 361, 400, 0.1},
    {"sneakwalkaim", 411, 450, 0.1},
    {"sneakaim", 451, 470, 0.2},
};
// At this speed "idle", from picture 1 to 60, takes about 2.5 seconds.
constexpr double frames_per_second = 24;

constexpr const char* skin_colors[] = {
    "#333", "#aa9", "#abc", "#a89", "#7a9", "#778", "#994", "#96f", "#b85", "#756052", "#4d7953", "#478"};

constexpr BonePose bones[] = {{"head2", {0, 9, 0}, {-90, 0, 180}}, {"armR", {-3, 7, 0}, {0, 0, 180}}};

constexpr double tall = 1.3;
// The top is at 1.7 * 1.3 = 2.21. The same factor stretches the mesh in welcome, so change both
// through tall.
constexpr Box body{-0.3, 0, -0.3, 0.3, 1.7 * tall, 0.3};
// Eye offsets are in tenths of a node: player_info multiplies the first-person one by 0.1 before
// it adds its own eye height.
constexpr Vec standing_eye{0, 4.8, 0}, sneaking_eye{0, 1.675, 0}, camera{4, 4.8, 4};

struct ModelRecord {
  std::string anim = "idle";
  // Whole requests are kept by tag, so that unset_anim can take back exactly the actions that were
  // added.
  std::map<std::string, AnimationRequest> tags;
  std::map<std::string, int> actions;
  std::vector<std::string> overrides;  // the newest last
  // True from the start, so that the first step composes an animation even if nobody has asked for
  // one.
  bool changed_this_step = true;
};
struct State {
  std::map<Object, ModelRecord> pl;
  std::vector<Handler<void(Player, const std::string&, const std::string&)>> on_changed;
  std::set<std::string> unknown;  // animations that were asked for in vain
  // Starts at a random place, from which each player who joins gets the next color.
  int last_color = random_int(0, static_cast<int>(std::size(skin_colors)) - 1);
};
PerGame<State> state;

const Animation* find_animation(const std::string& name) {
  const auto found = std::ranges::find(animations, name, &Animation::name);
  return found == std::end(animations) ? nullptr : found;
}

void play(Player player, ModelRecord& record, const Animation& animation) {
  // The handlers come first, while the record still holds the old name that they are told as from.
  on_changed_animation(player, record.anim, animation.name);
  record.anim = animation.name;
  player.set_animation({
      .first = animation.first,
      .last = animation.last,
      .speed = frames_per_second,
      .blend = animation.blend,
  });
}

// The name that the vote makes, and whether it sneaks.
struct Composed {
  std::string name;
  // Stays false when an override is shown, so even an override of "sneak" keeps the standing eyes.
  bool sneaks = false;
};
// Builds the name from the counts: one each of "sneak", "walk" and "punch", with no "aim", give
// "sneakwalkpunch". Reading a count that isn't there yet adds it as 0.
Composed compose(ModelRecord& record) {
  Composed composed{record.overrides.empty() ? "" : record.overrides.back()};
  // An override that names an animation ends the vote. Any other stays as the beginning of the
  // name: "dance" while walking becomes "dancewalk".
  if (find_animation(composed.name)) return composed;
  auto& count = record.actions;
  // Sitting can outvote sneaking: one "sneak" against two "sit" adds nothing to the name.
  composed.sneaks = count["sneak"] > 0 && count["sneak"] > count["sit"];
  if (composed.sneaks) composed.name += "sneak";
  if (count["walk"] > 0) composed.name += "walk";
  if (count["punch"] > 0 && count["punch"] > count["aim"]) composed.name += "punch";
  else if (count["aim"] > 0) composed.name += "aim";
  if (composed.name.empty()) composed.name = "idle";
  return composed;
}

void welcome(Player player) {
  state->pl[player] = {};
  // Moves on by one and wraps around: after place 11, the last of 12 colors, comes 0.
  state->last_color = (state->last_color + 1) % static_cast<int>(std::size(skin_colors));
  player.change_properties([](Properties& p) {
    p.visual = Visual::mesh;
    p.mesh = "humanoid.b3d";
    p.textures = {cat("pelkin.png^(pelkin_overlay.png^[multiply:", skin_colors[state->last_color], ")")};
    p.visual_size = Vec{1.15, tall, 1.15};
    p.damage_texture = "^[colorize:red:130";
    p.zoom_fov = 30;
  });
  // The player may have left again within this time, so the handle is tested before it is used.
  after(0.1, [player] {
    if (player) do_animations(player, 0, true);
  });
}

void load() {
  on_join.add(welcome);
  on_leave.add([](Player player) { state->pl.erase(player); });
  engine::on_step.add(on_step);
}

const Module module{"br_player_model", {.needs = {"player_info"}}, load};

}  // namespace

void do_animations(Player player, double, bool force) {
  ModelRecord& record = state->pl[player];
  const Composed composed = compose(record);
  const Animation* animation = find_animation(composed.name);
  // The set remembers each name that failed, which keeps the log from repeating the warning.
  if (!animation && state->unknown.insert(composed.name).second) {
    log_warning("Animation \"", composed.name, "\" doesn't exist, oops");
    animation = find_animation("idle");
  }
  const bool changes = animation && animation->name != record.anim;
  if (changes) play(player, record, *animation);
  // Without a change of animation the box and the eyes are left alone, unless the caller forces
  // them, as welcome does for a new player.
  if (!changes && !force) return;
  player.change_properties([](Properties& p) { p.collision_box = body; });
  player.set_eye_offsets({.first = composed.sneaks ? sneaking_eye : standing_eye, .third = camera});
}

void do_move_checks(Player player) {
  const auto* const record = player_info::get(player);
  if (!record) return;
  struct {
    const char *tag, *action;
    bool wanted;
  } const own[] = {{"builtinwalk", "walk", record->is_moving}, {"builtinsneak", "sneak", record->is_sneaking},
      {"builtinpunch", "punch", record->is_punching}};
  // This runs in every step, but a tag that is already set or already gone is refused. So each
  // action is counted once however long the key is held, and changed_this_step is set only when
  // something really changed.
  for (const auto& [tag, action, wanted] : own)
    if (wanted) set_anim(player, {tag, {action, action}});
    else unset_anim(player, tag);
}

bool set_anim(Player player, const AnimationRequest& request) {
  ModelRecord& record = state->pl[player];
  // A known tag is refused even if its actions differ; to change them, unset the tag first.
  if (!record.tags.try_emplace(request.tag, request).second) return false;
  for (const std::string& action : request.actions) ++record.actions[action];
  return record.changed_this_step = true;
}
bool unset_anim(Player player, const std::string& tag) {
  ModelRecord& record = state->pl[player];
  const auto removed = record.tags.extract(tag);
  if (!removed) return false;
  // Mirrors the loop in set_anim: an action named twice is taken off twice, so the counts return
  // to what they were.
  for (const std::string& action : removed.mapped().actions) --record.actions[action];
  return record.changed_this_step = true;
}

void override_anim(Player player, const std::string& animation) {
  // Taking the name out first keeps it from standing in the list twice and makes it the newest:
  // with "walk", "aim" in the list, overriding "walk" gives "aim", "walk".
  unoverride_anim(player, animation);
  state->pl[player].overrides.push_back(animation);
}
void unoverride_anim(Player player, const std::string& animation) {
  auto& overrides = state->pl[player].overrides;
  if (const auto found = std::ranges::find(overrides, animation); found != overrides.end()) overrides.erase(found);
}

void register_on_changed_animation(Handler<void(Player, const std::string&, const std::string&)> f) {
  state->on_changed.push_back(f);
}
void on_changed_animation(Player player, const std::string& from, const std::string& to) {
  // Runs over a copy, so that a handler may register another one without breaking the loop.
  for (const auto& f : std::vector(state->on_changed)) f(player, from, to);
}

BonePose get_default_bone_pos(Player, Name bone) {
  const auto found = std::ranges::find(bones, bone, &BonePose::bone);
  // A bone that isn't in the table gets a pose of zeros, so set_bone_pos then sets the given
  // values as they are.
  return found == std::end(bones) ? BonePose{bone} : *found;
}
void set_bone_pos(Player player, const BonePose& pose) {
  // The pose is added to the usual one, part by part, and the sum is set as absolute. Repeated
  // calls therefore don't pile up, and a pose of zeros brings the bone back.
  const BonePose usual = get_default_bone_pos(player, pose.bone);
  player.set_bone(pose.bone,
      {
          .position = {.value = usual.pos + pose.pos, .absolute = true},
          .rotation = {.value = usual.rot + pose.rot, .absolute = true},
      });
}
void reset_bone_pos(Player player, Name bone) { set_bone_pos(player, {bone}); }

void fix_bones(Player player) {
  if (state->pl[player].actions["aim"] <= 0) return;
  // The y of the view direction runs from -1 to 1. Straight up gives -60, so "head2" turns to -90
  // - 60 = -150 about x.
  for (const BonePose& bone : bones) set_bone_pos(player, {bone.bone, {0, 0, 0}, {player.look_dir().y * -60, 0, 0}});
}

void on_step(double seconds) {
  for (const Player player : std::vector(players())) {
    do_move_checks(player);
    // The flag is cleared before the animation is composed, so a request that a handler makes
    // meanwhile is kept for the next step.
    if (std::exchange(state->pl[player].changed_this_step, false)) do_animations(player, seconds);
  }
}

}  // namespace lumquist::br_player_model
