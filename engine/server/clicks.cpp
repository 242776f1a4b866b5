// The place key, the dig key and throwing away, each as a person asks for it.
#include "engine/server/clicks.h"
#include <algorithm>
#include "engine/base/clock.h"
#include "engine/base/guarded.h"
#include "engine/base/per_game.h"
#include "engine/client/effects.h"
#include "engine/client/records.h"
#include "engine/server/commands.h"

namespace engine {
namespace {

constexpr double leeway = 0.05;  // for rounding, and for a step taken since the player aimed

struct Punches {
  std::unordered_map<Object, Micros> last_punch;
};
PerGame<Punches> punches;

// Of the wielded item, else of the hand.
const ItemDef& held_def(Player player) {
  const ItemStack held = player.wielded();
  return held.empty() ? hand_of(player).def() : held.def();
}

double distance_to_box(Vec point, Vec middle, const Box& box) {
  const Vec p = point - middle;
  return distance(
      p, {std::clamp(p.x, box.x0, box.x1), std::clamp(p.y, box.y0, box.y1), std::clamp(p.z, box.z0, box.z1)});
}

Refusal refuse_hands(Player player) {
  if (!player) return "nobody is there";
  if (player.health() <= 0) return cat(player.name(), " is dead");
  if (!has_privilege(player.name(), "interact") && player.holds(Key::place))
    return cat(player.name(), " holds something up, such as a shield, and lets go of it first (keys)");
  if (!has_privilege(player.name(), "interact"))
    return cat(player.name(), " may not touch anything (privilege interact)");
  return "";
}

// High grass gives way to a torch, but doesn't hold it: unless there is a wall behind, the ground below is meant.
Pointed past_grass(const Pointed& pointed, const ItemDef& held) {
  const Pos side = pointed.above - pointed.under;
  if (held.byte_kind != ByteKind::wall_mounted || side.y || !def_at(pointed.under).buildable_to) return pointed;
  return def_at(pointed.under - side).walkable ? pointed : pointed_node(pointed.under.below(), pointed.under);
}

// Nobody reaches the world through a form: a click at it leaves the one that was open. True when that took the player
// elsewhere, out of a bed for example: then they no longer aim at what they clicked.
bool leaves_place_with_form(Player player) {
  const Vec before = player.pos();
  close_form(player, "");
  return player.pos() != before;
}

// Runs a handler on the wielded stack and puts back what it leaves. What else became of that slot meanwhile stands: the
// handler may have given the player more of the same, and a player who died of it has lost everything already. One that
// changed the slot itself and answers what lies there now has done it all.
template <class F> void use_wielded(Player player, const char* what, F handler) {
  const int slot = player.wield_slot();
  const ItemStack before = player.wielded();
  ItemStack stack = before;
  guarded(what, before.name, [&] {
    if (const Answer answer = handler(stack)) stack = *answer;
  });
  if (!player || stack == before) return;
  Inventory& inventory = player.inventory();
  const ItemStack now = inventory.get("main", slot);
  if (stack == now) return;
  if (now.empty() && !before.empty() && player.health() <= 0) return;
  const int added = before.empty() ? now.count : now.same_kind(before) ? now.count - before.count : 0;
  inventory.set("main", slot, stack);
  give_or_drop(player, player.pos(), now.peek(added));
}

std::optional<double> since_last_punch(Player player) {
  const auto last = punches->last_punch.find(player);
  if (last == punches->last_punch.end()) return {};
  return static_cast<double>(step_time() - last->second) / 1e6;
}

void punch_object(Player player, Object target) {
  const std::optional<double> since_last = since_last_punch(player);
  punches->last_punch[player] = step_time();
  target.punch(player, since_last, caps_of(player), direction(player.pos(), target.pos()));
}

}  // namespace

ItemStack hand_of(Player player) { return player.inventory().get("hand", 1); }

ToolCaps caps_of(Player player) {
  const ItemStack held = player.wielded();
  const bool tool = !held.empty() && (held.def().tool || held.meta().has("tool_capabilities"));
  return tool ? held.tool_caps() : hand_of(player).tool_caps();
}

double seconds_to_full_blow(Player player) {
  const std::optional<double> since_last = since_last_punch(player);
  constexpr double least = 0.6;  // a creature doesn't feel the same blow again within half a second
  return since_last ? std::max(0.0, std::max<double>(caps_of(player).interval, least) - *since_last) : 0;
}

Refusal refuse_pointing(Player player, const Pointed& pointed) {
  if (pointed.kind == Pointed::nothing) return "";
  const double far = reach(player) + leeway;
  const Vec eye = player.eye_pos();
  if (pointed.kind == Pointed::object) {
    const Object target = pointed.target();
    if (!target || target == player) return "there is nobody to aim at";
    if (!target.properties().pointable) return "that can't be aimed at";
    return distance_to_box(eye, target.pos(), target.selection_box()) <= far ? "" : "that is out of reach";
  }
  const auto node = find_node(pointed.under);
  if (!node) return cat("nothing is loaded at ", pointed.under);
  const Pos d = pointed.above - pointed.under;
  if (std::abs(d.x) + std::abs(d.y) + std::abs(d.z) != 1) return cat(pointed.above, " is no side of ", pointed.under);
  if (!can_aim_at(def_at(pointed.under), held_def(player))) {
    const std::string called = plain_text(ItemStack(node->name).short_description());
    return cat(called.empty() ? node->name.str() : called, " at ", pointed.under, " can't be aimed at");
  }
  for (const Box& box : node_boxes(pointed.under, BoxKind::selection))
    if (distance_to_box(eye, pointed.under, box) <= far) return "";
  return cat(pointed.under, " is out of reach");
}

Refusal press_place(Player player, const Pointed& aimed) {
  if (Refusal no = refuse_hands(player); !no.empty()) return no;
  if (Refusal no = refuse_pointing(player, aimed); !no.empty()) return no;
  if (leaves_place_with_form(player)) return "";
  const ItemDef& held = held_def(player);

  const Pointed pointed = aimed.kind == Pointed::node ? past_grass(aimed, held) : aimed;
  if (pointed.kind == Pointed::node) {
    const Node node = get_node(pointed.under);
    if (!player.holds(Key::sneak) && has_meta(pointed.under) && !meta(pointed.under).text("formspec").empty()) {
      show_node_form(player, pointed.under);
      if (const auto& handler = item_def(node).on_rightclick)
        use_wielded(player, "on_rightclick with", [&](ItemStack& stack) {
          return handler(pointed.under, node, player, stack, pointed);
        });
      return "";
    }
    use_wielded(player, "on_place of", [&](ItemStack& stack) -> Answer {
      return held.on_place ? held.on_place(stack, player, pointed)
                           : Answer(place_item(stack, player, pointed, {}).stack);
    });
    return "";
  }
  if (Object target = pointed.target(); target && target.def() && target.def()->on_rightclick) {
    target.rightclick(player);
    return "";
  }
  if (held.on_secondary_use)
    use_wielded(player, "on_secondary_use of", [&](ItemStack& stack) {
      return held.on_secondary_use(stack, player, pointed);
    });
  return "";
}

Refusal press_dig(Player player, const Pointed& pointed) {
  if (Refusal no = refuse_hands(player); !no.empty()) return no;
  if (Refusal no = refuse_pointing(player, pointed); !no.empty()) return no;
  if (leaves_place_with_form(player)) return "";
  if (const ItemDef& held = held_def(player); held.on_use) {
    use_wielded(player, "on_use of", [&](ItemStack& stack) { return held.on_use(stack, player, pointed); });
  } else if (pointed.kind == Pointed::object) {
    punch_object(player, pointed.target());
  } else if (pointed.kind == Pointed::node) {
    const Node node = get_node(pointed.under);
    const ItemDef& def = item_def(node);
    if (def.diggable && !def.sounds.dig.name.empty()) play_sound(def.sounds.dig, {.pos = pointed.under}, true);
    const auto& handler = def.on_punch;
    guarded("on_punch of", node.name, [&] {
      if (handler) handler(pointed.under, node, player, pointed);
      else punch_node(pointed.under, node, player, pointed);
    });
    check_falling_around(pointed.under);
  }
  return "";
}

std::optional<double> dig_time(Player player, Pos pos) {
  const auto node = find_node(pos);
  if (!node || !item_def(*node).diggable || held_def(player).on_use) return {};
  const Groups& groups = item_def(*node).groups;
  DigParams params = dig_params(groups, caps_of(player), player.wielded().wear);
  if (!params.diggable) params = dig_params(groups, hand_of(player).tool_caps());
  if (!params.diggable) return {};
  return params.time;
}

Refusal finish_dig(Player player, const Pointed& pointed) {
  if (Refusal no = refuse_hands(player); !no.empty()) return no;
  if (Refusal no = refuse_pointing(player, pointed); !no.empty()) return no;
  if (pointed.kind != Pointed::node) return "there is nothing to dig";
  const Name name = node_name(pointed.under);
  if (!dig_time(player, pointed.under)) return cat(name, " can't be dug with that");
  bool dug = false;
  guarded("digging", name, [&] { dug = dig_at(pointed.under, player); });
  close_lost_forms();    // at once, for those who look into it
  run_craft_previews();  // their grid has become smaller, too
  return dug ? "" : cat(name, " at ", pointed.under, " can't be dug by ", player.name());
}

}  // namespace engine
