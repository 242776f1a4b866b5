// poses.cpp: how bodies bend and turn, and how much room they take, when their players glide, ride, sneak or swim.
#include <numbers>
#include "kyr_player/kyr_player.h"
#include "kyr_playerplus/parts.h"
#include "kyr_shields/kyr_shields.h"
#include "kyr_sprint/kyr_sprint.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_playerplus {
namespace {

constexpr double full_turn = 2 * std::numbers::pi;

constexpr Name head = "Head_Control", body = "Body_Control", item = "Wield_Item";
constexpr Name right_arm = "Arm_Right_Pitch_Control", left_arm = "Arm_Left_Pitch_Control";
// Where the bones rest. prepare_bones() sets these when a player joins, and pose() later changes
// rotations, and for the held item the position too.
constexpr struct {
  Name bone;
  Vec position;
} bones[] = {
    {head, {0, 6.75, 0}},
    {right_arm, {-3, 5.785, 0}},
    {left_arm, {3, 5.785, 0}},
    {body, {0, 6.75, 0}},
    {item, {0, 5.3, 2}},
};

// The room that a body takes.
constexpr const char *shown = "#E1E1E1E1", *hidden = "#E1E1E100";
// The box is measured from the feet. pose() picks one form per step, and take_form() is what puts
// it on the player.
struct Form {
  Box box;
  double eye_height;
  const char* nametag;
};
constexpr Form gliding{{-0.35, 0, -0.35, 0.35, 0.8, 0.35}, 0.6, shown};
constexpr Form riding{{-0.312, 0, -0.312, 0.312, 1.8, 0.312}, 1.6, shown};
constexpr Form sneaking{{-0.312, 0, -0.312, 0.312, 1.8, 0.312}, 1.45, hidden};
constexpr Form swimming{{-0.312, 0, -0.312, 0.312, 0.8, 0.312}, 0.6, shown};
constexpr Form lying{{-0.312, 0, -0.312, 0.312, 0.8, 0.312}, 1.6, shown};  // in bed, which lowers the eyes itself
constexpr Form normal{{-0.312, 0, -0.312, 0.312, 1.8, 0.312}, 1.6, shown};

// These outlast a player's absence.
struct State {
  // Kept by name and not in the player's memory, which ends when he leaves.
  std::map<std::string, double> yaws;  // of bodies
};
PerGame<State> state;

void take_form(Player player, const Form& form) {
  const Properties& now = player.properties();
  const char* nametag = kyr_player::is_visible(player) ? form.nametag : hidden;
  const Box& box = *now.collision_box;
  // Compares just the numbers that tell the forms apart. A new form has to differ from the others
  // in x1, y1 or the height of the eyes, or it won't be noticed.
  const bool same_room = box.x1 == form.box.x1 && box.y1 == form.box.y1 && now.eye_height == form.eye_height;
  // This runs in every step for each player, so properties are changed only when something really
  // differs.
  if (same_room && now.nametag_color == Text(nametag)) return;
  player.change_properties([&](Properties& p) {
    p.collision_box = form.box;
    p.eye_height = form.eye_height;
    p.nametag_color = nametag;
  });
}

// Whether a body that is so low can't get up: a ceiling may also be of slabs, chests or closed trapdoors.
bool is_cramped(Player player, double height) {
  constexpr double touch = 0.001;
  const Vec at = player.pos();
  // The space tested lies between the top of the present body and that of a standing one, from
  // 0.801 to 1.799 for a swimmer. The thin margin keeps walls and ceilings that are merely touched
  // from counting.
  const Vec from = at + Vec{normal.box.x0 + touch, height + touch, normal.box.z0 + touch},
            to = at + Vec{normal.box.x1 - touch, normal.box.y1 - touch, normal.box.z1 - touch};
  // A body that is already as tall as a standing one leaves no space to test, so it is not
  // cramped.
  if (from.y >= to.y) return false;
  const Pos first = node_at(from), last = node_at(to);
  for (int x = first.x; x <= last.x; ++x)
    for (int y = first.y - 1; y <= last.y; ++y)  // fences reach up into the node above
      for (int z = first.z; z <= last.z; ++z) {
        const Pos pos{x, y, z};
        if (!def_at(pos).walkable) continue;
        // Boxes are relative to the middle of their node. Sharing a border isn't enough, they have
        // to overlap on all three axes.
        for (const Box& box : node_boxes(pos))
          if (x + box.x0 < to.x && x + box.x1 > from.x && y + box.y0 < to.y && y + box.y1 > from.y &&
              z + box.z0 < to.z && z + box.z1 > from.z)
            return true;
      }
  return false;
}

// fmod keeps the sign, so -0.5 would stay negative without the added turn. It becomes about 5.78.
double within_turn(double yaw) {
  const double rest = std::fmod(yaw, full_turn);
  return rest < 0 ? rest + full_turn : rest;
}

// A yaw, turned back as far as it is too far away from another one. One that points the opposite way follows the other.
double limited(double yaw, double to) {
  // With to at 0, a yaw of 2 comes back as 0.7 and one of 0.5 stays. Between 3.054 and 3.229,
  // about 175 to 185 degrees apart, the result is to itself, as for somebody walking backwards.
  constexpr double farthest = 0.7, opposite_from = 3.054, opposite_to = 3.229;
  const double a = within_turn(yaw), r = within_turn(to), apart = std::abs(a - r);
  // The second test catches yaws on either side of 0: 6.2 and 0.1 are 6.1 apart in numbers but
  // close in truth.
  if (apart <= farthest || full_turn - apart <= farthest) return a;
  if (apart > opposite_from && apart < opposite_to) return r;
  // Finds the nearer side, which is reversed when the short way leads across 0. For 5.5 and 0.5 it
  // goes below 0.5 to -0.2, that is about 6.08.
  const bool below = apart < std::numbers::pi ? a < r : a > r;
  return within_turn(below ? r - farthest : r + farthest);
}

// What the player holds, and how.
struct Held {
  // Owns no text of its own, so pose() keeps the stack in a local variable for as long as this is
  // read.
  std::string_view name;
  bool spear, toollike, plain;  // plain: without a picture of its own
  bool raised;                  // the place key is held
};
Held held_by(Player player, const ItemStack& stack) {
  const ItemDef& def = stack.def();
  return {stack.name.text(), group(stack.name, "spear") > 0, def.fields[_kyr_toollike_wield],
      def.inventory_image.empty(), player.holds(Key::place)};
}

struct Grip {
  Vec position, rotation;
};
// The first match wins, so the order counts. The name of a loaded crossbow also contains that of a
// plain one and has to be asked for before it, as a raised spear before other toollike things.
Grip grip_of(const Held& held) {
  if (held.spear && held.raised) return {{0, 5.2, 1.2}, {-1.57, 5.7, 1.57}};
  if (held.toollike) return {{0, 4.7, 3.1}, {-1.57, 3.93, 1.57}};
  if (contains(held.name, "kyr_bows:bow")) return {{1, 4, 0}, {1.57, 2.27, 2.01}};
  if (contains(held.name, "kyr_bows:crossbow_loaded")) return {{0, 5.2, 1.2}, {0, 3.1415, 1.27}};
  if (contains(held.name, "kyr_bows:crossbow")) return {{0, 5.2, 1.2}, {0, 3.1415, 0.78}};
  if (held.plain) return {{0, 6, 2}, {3.1415, -0.785, 0}};
  return {{0, 5.3, 2}, {1.57, 0, 0}};
}

// An arm that isn't given stays as it is.
struct Arms {
  std::optional<Vec> right, left;
};
Arms arms_of(Player player, const Held& held, double pitch) {
  // Blocking goes before everything else and gives one arm alone, so the other keeps the rotation
  // it had.
  if (const auto blocking = kyr_shields::is_blocking(player))
    return blocking->hand == kyr_shields::main_hand ? Arms{Vec{0.35, -0.35, 0}, {}} : Arms{{}, Vec{0.35, 0.35, 0}};
  if ((contains(held.name, "kyr_bows:bow") && held.raised) || contains(held.name, "kyr_bows:crossbow_loaded"))
    return {Vec{pitch + 1.57, -0.524, -0.35 * pitch}, Vec{pitch + 1.57, 0.75, 0.35 * pitch}};
  if (held.spear && held.raised) return {Vec{pitch + 1.8, 0, -0.35 * pitch}, {}};
  // Loaded crossbows have been dealt with above. The underscore leaves out the plain crossbow,
  // which is held like any other item.
  if (contains(held.name, "kyr_bows:crossbow_")) return {Vec{0.786, -0.35, 0.47}, Vec{0.96, 0.35, -0.786}};
  if (player.holds(Key::dig) && !player.parent()) return {Vec{pitch, 0, 0}, Vec{0, 0, 0}};
  // At rest an empty hand hangs straight down, and a hand that holds something is bent by 0.35.
  return {Vec{held.name.empty() ? 0 : 0.35, 0, 0}, Vec{0, 0, 0}};
}

void turn_trunk(Player player, Vec of_head, Vec of_body, const Form& form) {
  kyr_util::set_bone_position(player, head, {}, of_head);
  kyr_util::set_bone_position(player, body, {}, of_body);
  take_form(player, form);
}

}  // namespace

void prepare_bones(Player player) {
  for (const auto& [bone, position] : bones)
    player.set_bone(bone, {.position = {position, true}, .rotation = {{0, 0, 0}, true}});
}

void lie_where_it_is_low(Player player) {
  for (const int up : {0, 1, 2}) force_node(node_at(player.pos()).above(up));  // after a restart no land is there yet
  // Tests as if the body were already low, since a player who has just joined may still have a
  // standing box, which is_cramped() would never call cramped.
  if (!is_cramped(player, swimming.box.y1)) return;
  take_form(player, swimming);
}

// Picks the first state that applies, from gliding down to standing, and sets bones and room
// together. It has to run after glide() in the same step, because it reads whether the wings are
// open.
void pose(const Step& step) {
  const Player player = step.player;
  const double look = player.look_yaw(), pitch = -player.look_pitch();
  const Vec v = step.velocity;
  // The angle at which the player rises or falls: 0 on the level, near -1.57 when dropping
  // straight down. Gliding and swimming bodies are tilted by it.
  const double moving = yaw_of(v), rise = std::atan2(v.y, std::hypot(v.x, v.z));
  // On the first step of a new name the trunk starts in the direction of the look.
  double& trunk = state->yaws.try_emplace(player.name(), look).first->second;
  // Without a yaw of movement the trunk keeps its old one, but it is still drawn along once the
  // look is more than 0.7 away.
  trunk = limited(moving == 0 ? trunk : moving, look);

  const ItemStack stack = player.wielded();
  const Held held = held_by(player, stack);
  const Grip grip = grip_of(held);
  const Arms arms = arms_of(player, held, pitch);
  kyr_util::set_bone_position(player, item, grip.position, grip.rotation);
  kyr_util::set_bone_position(player, right_arm, {}, arms.right);
  kyr_util::set_bone_position(player, left_arm, {}, arms.left);

  constexpr double on_the_back = 3.1415;
  if (elytra(player).active) {
    turn_trunk(player, {pitch - rise + 0.87, trunk - look, 0}, {rise + 1.92, look - trunk, on_the_back}, gliding);
  } else if (const Object seat = player.parent()) {
    // Who rides has the trunk fixed to the seat, so the head is limited against the yaw of the
    // seat and not against the trunk.
    turn_trunk(player, {pitch, seat.yaw() - limited(look, seat.yaw()), 0}, {0, 0, 0}, riding);
  } else if (kyr_player::player_get_animation(player).animation == "lay") {
    turn_trunk(player, {0, 0, 0}, {0, 0, 0}, lying);
  } else if (const bool cramped = is_cramped(player, player.properties().collision_box->y1);
             player.holds(Key::sneak) && !cramped) {
    turn_trunk(player, {pitch, trunk - look, trunk - look}, {0, look - trunk, 0}, sneaking);
  } else if (group(step.around.node_head, "water") && kyr_sprint::is_sprinting(player.name())) {
    turn_trunk(player, {pitch - rise + 0.35, trunk - look, 0}, {1.3 + rise, trunk - look, on_the_back}, swimming);
  } else if (!cramped) {
    // Who is cramped and does not swim reaches no branch at all, so the last low form stays until
    // there is room above.
    turn_trunk(player, {pitch, trunk - look, 0}, {0, look - trunk, 0}, normal);
  }
}

// Gliding and swimming bodies have their eyes at 0.6. Lying in bed doesn't count, since its form
// keeps them at 1.6 although its box is as low.
bool lies_low(Player player) { return player.eye_height() <= swimming.eye_height; }

}  // namespace tarnwick::kyr_playerplus
