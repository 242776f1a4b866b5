#include "engine/terminal/building.h"
#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <set>
#include <tuple>
#include "engine/base/clock.h"
#include "engine/client/seen.h"
#include "engine/defs/stings.h"
#include "engine/items/crafting.h"
#include "engine/mapgen/mapgen.h"
#include "engine/objects/body.h"
#include "engine/server/commands.h"
#include "engine/server/placed_row.h"
#include "engine/server/play.h"
#include "engine/server/server.h"
#include "engine/terminal/alarm.h"
#include "engine/terminal/approach.h"
#include "engine/terminal/called.h"
#include "engine/terminal/diving.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/form_lists.h"
#include "engine/terminal/harming.h"
#include "engine/terminal/holding.h"
#include "engine/terminal/journey.h"
#include "engine/terminal/look.h"
#include "engine/terminal/moment.h"
#include "engine/terminal/walk.h"
#include "engine/terminal/way.h"
#include "engine/terminal/words.h"
#include "engine/world/world.h"

namespace engine {
namespace {

constexpr double click = 0.2;        // s, from one node to the next
constexpr double jump_height = 1.2;  // of the eyes
constexpr const char* out_of_reach = "is out of reach";
constexpr Pos sides[] = {{0, -1, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {0, 1, 0}};

std::vector<Pos> places_between(Pos a, Pos b) {
  constexpr int most = 1000;
  const Pos low = low_corner(a, b), high = high_corner(a, b), size = high - low + Pos{1, 1, 1};
  if (static_cast<double>(size.x) * size.y * size.z > most) refuse(cat("that is more than ", most, " nodes"));
  std::vector<Pos> all;
  for (int y = low.y; y <= high.y; ++y)
    for (int x = low.x; x <= high.x; ++x)
      for (int z = low.z; z <= high.z; ++z) all.push_back({x, y, z});
  return all;
}

// Far away nobody knows what is there.
bool is_unknown(Pos pos) { return node_name(pos) == "ignore"; }
bool is_dug_up(Pos pos) { return !def_at(pos).pointable && !is_unknown(pos); }
bool is_filled(Pos pos) { return !def_at(pos).buildable_to && !is_unknown(pos); }

// "3 Stone, 2 Dirt"
std::string counted(const std::map<std::string, int>& done) {
  std::vector<std::string> words;
  for (const auto& [name, count] : done) words.push_back(cat(count, " ", name));
  return join(words, ", ");
}

// Why the rest isn't done, told by the first of them.
std::string left_words(const std::vector<Pos>& left, const std::string& why) {
  if (left.empty()) return "";
  return cat("; ", left.size(), " left: ", left.front(), " ", why);
}

std::string stopped_words(const std::string& rings) { return cat("has to wait: you are stopped by ", rings); }

std::string why_not_seen(Player player, Pos pos) {
  const Vec eye = player.eye_pos();
  if (distance(eye, pos) > reach(player)) return out_of_reach;
  const auto before = lies_behind(eye, pos);
  // Of the ground between the same only the top would show, and snow lies on it.
  const Pos cover = pos.above();
  const bool is_covered = def_at(pos).walkable && def_at(cover).walkable && height_of(def_at(cover)) < 0.5;
  if (is_covered && can_see(player, pointed_node(cover, cover)))
    return cat("lies under ", called_at(cover), ": dig ", cover.x, " ", cover.y, " ", cover.z, " first");
  return before && *before != pos ? cat("lies behind ", called(node_name(*before))) : "can't be reached from here";
}

// Some buckets look for a liquid by themselves, and pour into the first spring that they meet.
std::optional<Pos> spring_before(Player player, Vec eye, Vec point, Pos pos) {
  const ItemDef& held = player.wielded().def();
  if (held.kind == ItemKind::node || !held.on_secondary_use) return {};
  for (const Hit& hit : cast_ray(eye, point, false, true)) {
    if (hit.what.under == pos) return {};
    if (def_at(hit.what.under).liquid == Liquid::source) return hit.what.under;
  }
  return {};
}

// Who stands right before a door sees no side of it on which a plank would go beside it.
std::string why_not_held(Player player, Pos pos) {
  const std::string why = why_not_seen(player, pos);
  const Vec eye = player.eye_pos();
  for (const Pos side : sides)
    if (const auto seen = seen_point_of_face(eye, pos + side, -side); seen && !def_at(pos + side).buildable_to)
      if (const auto spring = spring_before(player, eye, *seen, pos)) return cat("lies behind ", called_at(*spring));
  const auto hold = std::ranges::find_if(sides, [&](Pos side) { return !def_at(pos + side).buildable_to; });
  if (hold == std::end(sides) || why == out_of_reach) return why;
  if (hold->y < 0 && eye.y < pos.y - 0.5)  // as for a roof on high walls
    return cat(why, ": stand higher, where you see the top of ", called_at(pos + *hold));
  if (!why.starts_with("can't be reached")) return why;
  const bool is_on_edge = stands_on(player, pos + *hold) && !def_at(pos + *hold).climbable;  // and on no ladder's end
  return cat(why, ": you don't see the side of ", called_at(pos + *hold), " that would hold it",
      is_on_edge ? "; turn there, and keys sneak up; wait 1 leans out over the edge" : "");
}

// Places, each with a node beside it on which the held thing didn't go: a torch above a rail goes onto the wall.
using Tried = std::set<std::pair<Pos, Pos>>;

// Where the held thing goes there: beside what it can lean on, at a side that one sees.
std::optional<Pointed> hold_for(Player player, Pos pos, const Tried& tried, double jump = 0) {
  const Vec eye = player.eye_pos() + Vec{0, jump, 0};
  const auto can_click = [&](const Pointed& what) {
    return jump > 0 ? distance(eye, what.under) < reach(player) : refuse_pointing(player, what).empty();
  };
  if (def_at(pos).pointable && def_at(pos).name != "air")  // such as a tuft of grass
    if (const Pointed itself = pointed_node(pos, pos.above());
        !tried.contains({pos, pos}) && can_click(itself) && is_before_hand(eye, itself))
      return itself;
  // The next frame hangs on the wall, too, and not on the first one; and the lowest ladder doesn't lie on the ground.
  const ItemDef& held = player.wielded().def();
  const bool is_ladder = held.climbable && held.byte_kind == ByteKind::wall_mounted;
  std::optional<Pointed> lesser;
  for (const Pos side : sides) {
    const Pos hold = pos + side;
    if (def_at(hold).buildable_to || tried.contains({pos, hold}) || !can_click(pointed_node(hold, pos))) continue;
    const auto seen = seen_point_of_face(eye, hold, -side);
    if (!seen || spring_before(player, eye, *seen, pos)) continue;
    const bool is_whole = def_at(hold).selection_box.kind == Boxes::regular, lies_flat = is_ladder && side.y != 0;
    if (is_whole && !lies_flat) return pointed_node(hold, pos);
    if (!lesser) lesser = pointed_node(hold, pos);
  }
  return lesser;
}

// A lever, a sign or a torch hangs on the wall that one faces, unless it stands on the ground.
std::optional<Pointed> faced_wall_for(Player player, Pos pos, const Tried& tried) {
  const ItemDef& held = player.wielded().def();
  if (held.kind != ItemKind::node || held.walkable || held.climbable || !def_at(pos.below()).buildable_to) return {};
  const Vec look = player.look_dir();
  const Pos hold =
      pos + (std::abs(look.x) > std::abs(look.z) ? Pos{look.x > 0 ? 1 : -1, 0, 0} : Pos{0, 0, look.z > 0 ? 1 : -1});
  const Pointed wall = pointed_node(hold, pos);
  const bool holds =
      def_at(hold).walkable && def_at(hold).selection_box.kind == Boxes::regular && !tried.contains({pos, hold});
  const auto seen = holds ? seen_point_of_face(player.eye_pos(), hold, pos - hold) : std::nullopt;
  return seen && refuse_pointing(player, wall).empty() ? std::optional(wall) : std::nullopt;
}

bool is_overhead(Player player, Pos pos) {
  const Box body = player.collision_box();
  const Vec to = Vec(pos) - player.pos();
  return std::abs(to.x) < 0.5 + body.x1 && std::abs(to.z) < 0.5 + body.z1 && to.y > body.y1;
}

// At the top of a jump one sees what lies higher.
std::optional<Pointed> jump_for(Hand& hand, Pos pos, const Tried& tried) {
  constexpr int longest = 5;  // steps
  const Controls before = hand.player().controls();
  Controls keys = before;
  keys.set(Key::jump);
  hand.keys(keys);
  std::optional<Pointed> hold;
  for (int i = 0; i < longest && !hold; ++i) {
    hand.wait(0.1);
    hold = hold_for(hand.player(), pos, tried);
  }
  hand.keys(before);
  return hold;
}

// What the click has done, before a piston takes it away again or it comes back from the ground.
struct Clicked {
  Node there, hold;
  ItemStack held;
};
// Past what a click would open.
Clicked place_at(Hand& hand, const Pointed& hold, Pos pos) {
  const Controls before = hand.player().controls();
  Controls keys = before;
  if (is_clicked(hold.under)) keys.set(Key::sneak);
  hand.keys(keys);
  hand.aim(hold.under, hold.above - hold.under);
  refuses([&] { hand.place(); });
  const Clicked clicked{get_node(pos), get_node(hold.under), hand.player().wielded()};
  hand.wait(click);
  hand.keys(before);
  return clicked;
}

}  // namespace

std::string other_owner(Player player, Pos pos) {
  const std::string owner = has_meta(pos) ? meta(pos).text("owner") : "";
  return owner == player.name() ? "" : owner;
}

double lifetime(const ItemStack& tool) {
  double longest = 0;
  if (tool.wear > nearly_broken) return longest;
  for (const DigGroup& group : tool.tool_caps().groups)
    longest = std::max(longest, group.uses * std::pow(3, static_cast<int>(group.max_level)));
  return longest;
}

// Gold is gone after a few steps of a tunnel.
static bool is_brittle(Name tool) {
  constexpr double few = 50;
  return lifetime(ItemStack(tool)) < few;
}

// What they carry that digs it, plain ones first, and of those that are fast enough the one that lasts least; "" when
// there is nothing.
static std::string tool_for(Player player, Pos pos, bool gets_drops = false) {
  constexpr double fast_enough = 2.1;  // times as long as the fastest
  struct Tool {
    ItemStack stack;
    double seconds;
  };
  std::vector<Tool> tools;
  for (const ItemStack& stack : player.inventory().list("main")) {
    if (stack.empty() || !stack.def().tool || (gets_drops && is_dug_in_vain(player, stack, pos))) continue;
    const DigParams dug = dig_params(def_at(pos).groups, stack.tool_caps(), stack.wear);
    if (dug.diggable) tools.push_back({stack, dug.time});
  }
  const auto is_missed = [](const Tool& tool) { return !is_plain(tool.stack) || tool.stack.wear > nearly_broken; };
  if (!std::ranges::all_of(tools, is_missed)) std::erase_if(tools, is_missed);
  const auto breaks_soon = [](const Tool& tool) { return is_brittle(tool.stack.name); };
  if (!std::ranges::all_of(tools, breaks_soon)) std::erase_if(tools, breaks_soon);
  if (tools.empty()) return "";
  const double fastest = std::ranges::min_element(tools, {}, &Tool::seconds)->seconds;
  std::erase_if(tools, [&](const Tool& tool) { return tool.seconds > fastest * fast_enough; });
  const auto lasts = [](const Tool& tool) { return lifetime(tool.stack); };
  return called(ItemStack(std::ranges::min_element(tools, {}, lasts)->stack.name));
}

// Nobody has the hands of creative mode, which have no name.
static bool is_tool_to_get(const ItemDef& item) {
  return item.tool && !item.groups["not_in_creative_inventory"] && !item.description.str().empty();
}

// For who carries none, the simplest one: it takes longest.
static std::string tool_to_get_for(Pos pos) {
  std::string simplest;
  double longest = 0;
  for (const ItemDef* item : all_items()) {
    if (!is_tool_to_get(*item)) continue;
    const DigParams dug = dig_params(def_at(pos).groups, ItemStack(item->name).tool_caps());
    if (!dug.diggable || dug.time <= longest) continue;
    longest = dug.time;
    simplest = called(item->name);
  }
  return simplest;
}

bool is_dug_by_some_tool(Pos pos) {
  return std::ranges::any_of(all_items(), [groups = def_at(pos).groups](const ItemDef* item) {
    return is_tool_to_get(*item) && dig_params(groups, ItemStack(item->name).tool_caps()).diggable;
  });
}

std::string why_undug(Player player, const Pointed& what) {
  if (is_protected(what.under, player.name())) return " belongs to somebody else";
  if (def_at(what.under).diggable && !dig_time(player, what.under)) {
    const ItemStack held(player.wielded().name);
    const std::string tool = tool_for(player, what.under);
    if (!is_dug_by_some_tool(what.under)) return " can't be dug";
    return cat(" can't be dug with ", held.empty() ? "the bare hand" : called(held),
        tool.empty() ? cat("; ", tool_to_get_for(what.under), " digs it")
                     : cat("; take ", tool, " into the hand first"));
  }
  if (!refuse_pointing(player, what).empty()) return " is out of reach now";
  const std::string owner = other_owner(player, what.under);
  if (!owner.empty() && !has_privilege(player.name(), "protection_bypass")) return " belongs to " + owner;
  if (group(get_node(what.under), "bed"))
    for (const Player sleeper : players())
      if (sleeper != player && distance(sleeper.pos(), what.under) < 2)
        return cat(" can't be dug while ", sleeper.name(), " is in it");
  if (has_meta(what.under))
    for (const Name list : inventory(what.under).lists())
      if (!inventory(what.under).empty(list)) return " can't be dug; take out what it holds first";
  if (contains(node_name(what.under).text(), "_open") && has_meta(what.under) && !inventory(what.under).lists().empty())
    return " can't be dug while somebody looks into it";
  const bool could_be_dug = def_at(what.under).diggable && !def_at(what.under).can_dig;
  return could_be_dug && swims(player) ? " slips out of reach: you swim" : " can't be dug";
}

static std::map<std::string, int> count_without_room(Player player, Pos pos, bool only_finds = false) {
  constexpr double near = 1;
  std::map<std::string, int> counts;
  for (const Object object : objects_near(pos, near)) {
    const std::string* item = object[item_entity::itemstring];
    const ItemStack stack = item && can_be_seen(object) ? ItemStack::read(*item) : ItemStack();
    const bool counts_in = !stack.empty() && (!only_finds || is_missed(stack));
    if (counts_in && !player.inventory().has_room("main", stack)) counts[called(stack.name)] += stack.count;
  }
  return counts;
}

LeftLying::LeftLying(Player player, Pos pos) : player_(player), pos_(pos), before_(count_without_room(player, pos)) {}

std::vector<std::string> LeftLying::names(bool only_finds) const {
  std::vector<std::string> names;
  for (const auto& [name, count] : count_without_room(player_, pos_, only_finds))
    if (const auto old = before_.find(name); old == before_.end() || old->second < count) names.push_back(name);
  return names;
}

std::string LeftLying::told() const {
  const std::vector<std::string> all = names();
  return all.empty() ? "" : cat(no_room, join(all, ", "));
}

// Into an emptied hand something else may have come from the ground.
bool take_next_stack(Hand& hand, const ItemStack& kind) {
  const Player player = hand.player();
  if (player.wielded().name == kind.name) return true;
  const std::vector<ItemStack> stacks = hand.stacks("main");
  const auto next = std::ranges::find_if(stacks, [&](const ItemStack& stack) { return stack.same_kind(kind); });
  if (next == stacks.end()) return false;
  move_in_pockets(hand, static_cast<int>(next - stacks.begin()) + 1, player.wield_slot());
  return true;
}

namespace {

// By the bare hand: gold digs fast, and yet spoils the diamond.
bool is_long_vain_work(Player player, Pos pos) {
  constexpr double long_work = 2;  // s
  if (!dig_time(player, pos) || !is_dug_in_vain(player, player.wielded(), pos)) return false;
  const DigParams by_hand = dig_params(def_at(pos).groups, hand_of(player).tool_caps());
  return !by_hand.diggable || by_hand.time >= long_work;
}

}  // namespace

std::string better_tool(Player player, Pos pos) {
  return is_long_vain_work(player, pos) ? tool_for(player, pos, true) : "";
}

bool is_weak_tool(Player player, Pos pos) {
  const DigParams by_hand = dig_params(def_at(pos).groups, hand_of(player).tool_caps());
  const auto time = dig_time(player, pos);
  return time && (!by_hand.diggable || *time < by_hand.time);
}

// Who needs air digs with whatever gets through soonest.
static bool lacks_air_for_tool(Player player, Pos pos) {
  if (def_at(node_at(player.eye_pos())).drowning <= 0 || !is_short_of_air(player)) return false;
  const std::string tool = better_tool(player, pos);
  return tool.empty() || is_weak_tool(player, pos);
}

std::string told_vain_work(Player player, Pos pos, bool is_named) {
  if (!is_long_vain_work(player, pos) || lacks_air_for_tool(player, pos)) return "";
  const std::string vain = cat(called(node_name(pos)), " would drop nothing: ");
  if (const std::string tool = better_tool(player, pos); !tool.empty())
    return cat(vain, "take ", tool, " into the hand first");
  const bool is_near = distance(player.eye_pos(), pos) <= reach(player);
  if (!is_named) return "";
  return cat(vain, "the tool is too weak",
      is_near
          ? cat("; aim ", pos.x, " ", pos.y, " ", pos.z, ", and then dig as a line of its own, digs it all the same")
          : "");
}

// Also of who is about to land there.
bool stands_on(Player player, Pos floor) {
  const Vec feet = player.pos();
  const auto ground = ground_under(feet, deepest_step);
  // A torch below the ladder beside them carries nobody.
  return ground && def_at(floor).walkable && node_at({feet.x, ground->height - 0.1, feet.z}) == floor;
}

namespace {

// Of their ladder, vine or scaffolding, also when they stand at its upper end.
Pos rung_of(Player player) {
  const Pos own = node_at(player.pos() + Vec{0, 0.1, 0});
  const bool is_at_top =
      !def_at(own).climbable && !course_of(player).on_ground && def_at(node_at(player.pos())).climbable;
  return is_at_top ? own.below() : own;
}
bool hangs(Player player) { return def_at(rung_of(player)).climbable; }

// The lowest piece of their ladder or vine that goes when that is dug; nothing when it still holds them. Of what grows
// down from a ceiling all goes that hangs below, and of what grows up all that stands above.
std::optional<Pos> end_of_lost_hold(Player player, Pos dug) {
  const Pos own = rung_of(player);
  const Node rung = get_node(own);
  const ItemDef& def = item_def(rung);
  const bool is_at_wall = def.byte_kind == ByteKind::wall_mounted || def.byte_kind == ByteKind::color_wall_mounted;
  const auto holds_itself = [&](Pos pos) { return is_at_wall && has_support(pos, get_node(pos)); };
  if (is_at_wall && def.groups["attached_node"] && dug == own + round_away(wall_direction(rung.byte))) return own;
  if (dug.x != own.x || dug.z != own.z || (dug != own && holds_itself(own))) return {};
  Pos top = own, bottom = own, low = own;
  const auto falls = [](Pos pos) { return def_at(pos).groups["falling_node"] != 0; };
  if (falls(own)) {  // scaffolding, also with the floor or the sand below its foot
    while (falls(bottom.below())) bottom = bottom.below();
    return dug.y <= own.y && dug.y >= bottom.y - 1 ? std::optional(dug) : std::nullopt;
  }
  const auto goes_on = [&](Pos pos) { return node_name(pos) == rung.name; };
  while (goes_on(top.above())) top = top.above();
  while (goes_on(bottom.below())) bottom = bottom.below();
  const bool grows_down = is_at_wall || def_at(top.above()).walkable || !def_at(bottom.below()).walkable;
  if (dug.y > top.y || dug.y < bottom.y || (dug != own && grows_down != (dug.y > own.y))) return {};
  if (!grows_down) return dug;
  while (goes_on(low.below()) && !holds_itself(low.below())) low = low.below();
  return low;
}

struct Fall {
  Vec hole;
  std::optional<Ground> ground;  // nothing when it lies deeper
};
// Of who loses their floor or hold once that is dug or opened.
std::optional<Fall> fall_without(Player player, Pos floor, double deepest) {
  const Vec feet = player.pos();
  const bool is_hanging = hangs(player);
  std::optional<Pos> end;
  if (is_hanging) end = end_of_lost_hold(player, floor);
  else if (stands_on(player, floor)) end = floor;
  if (!end) return {};
  const Vec hole = Vec(*end) - Vec{0, is_hanging ? 1.0 : 0.5, 0};
  force_node(end->below(static_cast<int>(deepest)));
  const double bottom = end->y - 0.5;
  if (is_hanging && def_at(end->below()).walkable)
    return Fall{hole, feet.y - bottom > deepest ? std::nullopt : std::optional(Ground{bottom})};
  return Fall{hole, ground_under(hole, deepest - (feet.y - hole.y))};
}

// Lava, or a fall that costs half of their health; "" for who doesn't fall, or not into danger.
std::string deadly_below(Player player, Pos floor) {
  constexpr double costs_nothing = 3;
  const auto fall = fall_without(player, floor, costs_nothing + player.health() / 2);
  if (!fall) return "";
  return fall->ground ? harm_at(player, {fall->hole.x, fall->ground->height, fall->hole.z}) : "a deep drop";
}

// A fall that costs less.
std::string painful_below(Player player, Pos floor) {
  constexpr double least = 6;  // nodes; what is less deep hurts nobody
  const auto fall = fall_without(player, floor, player.health() + 1);
  if (!fall || !fall->ground || fall->ground->is_held || is_creative(player.name())) return "";
  const double drop = (hangs(player) ? player.pos().y : floor.y + 0.5) - fall->ground->height;
  return drop < least ? "" : cat("a fall of ", rounded(drop), " nodes, which wounds");
}

std::string told_fall(Player player, Pos floor, const std::string& fall) {
  const std::string name = called(node_name(floor));
  return hangs(player) ? cat("you hang by ", name, ", and below you waits ", fall)
                       : cat("below ", name, " waits ", fall);
}

// Of who stands on what is dug or opened, when it would hurt them.
std::string fall_of_friend(Player player, Pos floor) {
  for (const Player& other : players()) {
    if (other == player || other.health() <= 0) continue;
    const std::string deadly = deadly_below(other, floor),
                      danger = deadly.empty() ? painful_below(other, floor) : deadly;
    if (!danger.empty())
      return cat(called(other), hangs(other) ? " hangs by " : " stands on ", called(node_name(floor)),
          ", and below it waits ", danger);
  }
  // A dog that was told to sit doesn't jump to its owner.
  constexpr double above = 1.5, wide = 0.8, harmless = 3;
  for (const Object pet : objects_near(floor, above)) {
    const Vec off = pet.pos() - Vec(floor);
    const bool is_on_it = off.y > 0 && std::max(std::abs(off.x), std::abs(off.z)) < wide;
    if (is_on_it && is_companion(pet) && !ground_under(Vec(floor) - Vec{0, 0.5, 0}, harmless))
      return cat(called(pet), " stands on ", called(node_name(floor)), ", and below it waits a deep drop");
  }
  return "";
}

}  // namespace

std::string danger_below(Player player, Pos floor) {
  const std::string danger = dig_time(player, floor) ? deadly_below(player, floor) : "";
  return danger.empty() ? "" : told_fall(player, floor, danger) + digs_it_anyway;
}

Pos other_half_of_bed(Pos pos) {
  const Node node = get_node(pos);
  const int half = group(node, "bed");
  const Pos head = node_at(facing_direction(node.byte));
  return half == 0 ? pos : half == 1 ? pos + head : pos - head;
}

// Of a bed either half may be the one that they remember.
static std::string home_of_friend(Player player, Pos pos) {
  const auto& may_be_dug = def_at(pos).can_dig;
  if (!is_clicked(pos) || (may_be_dug && !may_be_dug(pos, player))) return "";
  const Pos other = other_half_of_bed(pos);
  const auto is_here = [&](const std::optional<Vec>& home) {
    return home && (node_at(*home) == pos || node_at(*home) == other);
  };
  std::string friend_here;
  for (const Player& each : players())
    if (each != player && is_here(home_of(each))) friend_here = each.name();
  for (const auto& [name, home] : known_homes().fields())
    if (!find_player(name) && is_here(read_pos(home))) friend_here = name;
  return friend_here.empty() ? "" : cat(friend_here, " would no longer come back to life at ", called_at(pos));
}

std::string wound_by_digging(Player player, Pos pos) {
  if (const std::string loss = home_of_friend(player, pos); !loss.empty()) return loss;
  if (const std::string fall = dig_time(player, pos) ? fall_of_friend(player, pos) : ""; !fall.empty()) return fall;
  const auto* wound = def_at(pos).fields[wounds_digger];
  return wound ? (*wound)(player, pos) : "";
}

std::string wound_below(Player player, Pos floor) {
  const std::string fall = dig_time(player, floor) ? painful_below(player, floor) : "";
  return fall.empty() ? "" : told_fall(player, floor, fall);
}

std::string wound_by_opening(Player player, Pos trapdoor) {
  const std::string deadly = deadly_below(player, trapdoor),
                    fall = deadly.empty() ? painful_below(player, trapdoor) : deadly;
  return fall.empty() ? fall_of_friend(player, trapdoor)
                      : cat("you stand on ", called(node_name(trapdoor)), ", and below it waits ", fall);
}

// Gravel comes down to where one has dug, and is dug there, too. Lets a click pass while some is on its way.
static bool awaits_fall(Hand& hand, Pos corner, Pos other_corner) {
  const auto falls = [](Object object) { return object[falling_entity::node] != nullptr; };
  const Vec low = low_corner(corner, other_corner), high = high_corner(corner, other_corner);
  if (!std::ranges::any_of(objects_in(low - Vec{0.5, 0.5, 0.5}, high + Vec{0.5, 1.5, 0.5}), falls)) return false;
  hand.wait(click);
  return true;
}

void dig_free(Hand& hand) {
  constexpr int most = 40;  // clicks
  const double yaw = hand.player().look_yaw() * degrees, pitch = hand.player().look_pitch() * degrees;
  const auto buries = [](Pos pos) { return group(node_name(pos), "falling_node") && def_at(pos).draw == Draw::cube; };
  bool has_dug = false;
  for (int i = 0; i < most && hand.player().health() > 0; ++i) {
    const Pos head = node_at(hand.player().eye_pos()), feet = node_at(hand.player().pos() + Vec{0, 0.1, 0});
    if (!buries(head) && !buries(feet)) {
      if (has_dug && awaits_fall(hand, feet, head)) continue;
      break;
    }
    bool is_dug = false;
    static_cast<void>(refuses([&] { is_dug = hand.aim(buries(head) ? head : feet).dig(); }));
    if (!is_dug) break;
    has_dug = true;
  }
  if (has_dug) hand.turn(yaw, pitch);
}

void let_gravel_fall(Hand& hand, Pos hole) {
  constexpr int longest = 10;  // clicks
  const auto is_loose = [&](int up) { return group(node_name(hole.above(up)), "falling_node") > 0; };
  const auto hangs = [&] {
    return !def_at(hole).walkable && (is_loose(1) || (is_loose(2) && is_dug_up(hole.above())));
  };
  for (int i = 0; i < longest && !def_at(hole).walkable; ++i)
    if (hangs()) hand.wait(click);
    else if (!awaits_fall(hand, hole, hole.above())) break;
}

// Behind what is dug there may be lava. Water that runs in, too, turns it into stone.
std::string told_inflow(Pos hole) {
  if (def_at(hole).walkable) return "";
  std::string inflow;
  for (const Pos side : sides) {
    const ItemDef& def = def_at(hole + side);
    if (side.y < 0 || !is_swum_in(def)) continue;
    if (def.damage_per_second <= 0) return "";
    inflow = cat(called(def.name), runs_in);
  }
  return inflow;
}

static bool burns(Pos pos) { return is_swum_in(def_at(pos)) && def_at(pos).damage_per_second > 0; }

const ItemDef* lava_behind(Pos hole) {
  const auto lava = std::ranges::find_if(sides, [&](Pos side) { return side.y >= 0 && burns(hole + side); });
  return lava == std::end(sides) ? nullptr : &def_at(hole + *lava);
}

// Of who is shut in, as in the rock that has saved them from a lake of lava: through the wall, or down and on below it.
static std::string way_from_lava(Player player) {
  constexpr int clear = 3;  // nodes
  const Pos feet = node_at(player.pos() + Vec{0, 0.1, 0}), floor = feet.below();
  const auto is_open = [&](Pos side) { return side.y == 0 && has_room(player, Vec(feet + side) - Vec{0, 0.5, 0}); };
  if (std::ranges::any_of(sides, is_open)) return "";
  const auto is_safe = [](Pos pos) { return is_dug_by_some_tool(pos) && !burns(pos) && !lava_behind(pos); };
  for (const Pos side : sides) {
    bool is_free = side.y == 0;
    for (int away = 1; away <= clear && is_free; ++away)
      is_free = is_safe(feet + side * away) && is_safe(feet.above() + side * away);
    if (is_free) return cat("turn ", compass_text(yaw_of(side)), "; dig");
  }
  return is_safe(floor) && danger_below(player, floor).empty() ? "turn down 90; dig" : "";
}

// From what opens there, at once or by the only free node beside them, as at the end of a trench.
static bool runs_onto(Player player, Pos hole) {
  const Pos feet = node_at(player.pos() + Vec{0, 0.1, 0}), off = hole - feet;
  if (off.y < 0) return stands_on(player, hole);
  std::vector<Pos> free;
  for (const Pos side : sides)
    if (side.y == 0 && !def_at(feet + side).walkable) free.push_back(side);
  const Pos beyond = free.size() == 1 ? off - free.front() : off;
  return std::min(std::abs(off.x) + std::abs(off.z), std::abs(beyond.x) + std::abs(beyond.z)) <= 1;
}

std::string lava_onto_digger(Player player, Pos pos) {
  const bool comes_to_them = runs_onto(player, pos);
  const ItemDef* lava = comes_to_them && !is_creative(player.name()) ? lava_behind(pos) : nullptr;
  if (!lava || !def_at(pos).walkable || player.parent()) return "";
  const std::string way = way_from_lava(player);
  return cat(called(lava->name), " lies behind ", called_at(pos), " at ", pos, " and would run onto you",
      way.empty() ? "" : cat(", but ", quoted(way), " leads away from it"));
}

// Into which falls what is in the air there.
static std::optional<Pos> lava_under(Pos pos) {
  constexpr int deepest = 32;
  for (int i = 0; i < deepest; ++i) {
    pos = pos.below();
    if (burns(pos)) return pos;
    if (def_at(pos).walkable || is_swum_in(def_at(pos))) return {};
  }
  return {};
}

// What floats on lava beside somebody comes to them before it burns.
std::string loss_below(Player player, Pos pos, double beside) {
  const auto lava = would_burn_below(player, pos) ? lava_under(pos) : std::nullopt;
  const bool is_beside = lava == pos.below() && distance(player.pos(), Vec(pos) + Vec{0, 0.5, 0}) < beside;
  return lava && !is_beside ? cat(called_at(pos), " at ", pos, " would fall into ", called_at(*lava), " and burn") : "";
}

std::string loss_of_find(Player player, Pos pos) {
  if (const std::string told = loss_below(player, pos); !told.empty()) return told;
  const ItemDef* lava = would_burn_below(player, pos) ? lava_behind(pos) : nullptr;
  return lava ? cat(called(lava->name), " beside ", called_at(pos), " at ", pos, " would burn what you dig") : "";
}

void lean_over_find(Hand& hand, Pos pos) {
  constexpr double to_edge = 0.25, level = 0.1;
  const Player player = hand.player();
  const Pos floor = node_at(player.pos() - Vec{0, level, 0}), way = pos - floor;
  const bool is_beside = way.y == 0 && std::abs(way.x) + std::abs(way.z) == 1 && def_at(floor).walkable;
  if (!is_beside || player.parent() || loss_below(player, pos, for_sure).empty()) return;
  const double yaw = player.look_yaw() * degrees, pitch = player.look_pitch() * degrees;
  walk_onto(hand, Vec{1.0 * floor.x, player.pos().y, 1.0 * floor.z} + Vec(way) * to_edge);
  hand.turn(yaw, pitch);
  look_at(hand, pointed_node(pos, pos));
}

// What falls into lava lies there for a moment, and may still come to them.
std::string told_burnt(Hand& hand, Pos hole) {
  constexpr double around = 1.5, longest = 5;  // nodes, s
  const bool is_near = std::ranges::any_of(places_between(hole - Pos{1, 1, 1}, hole + Pos{1, 1, 1}), burns);
  if (!is_near && !lava_under(hole)) return "";
  const auto carried = [&] {
    int all = 0;
    for (const ItemStack& stack : hand.stacks("main")) all += stack.count;
    return all;
  };
  std::map<Object, Pos> drops;  // and where each was last
  for (const Object object : objects_near(hole, around))
    if (const auto item = object[item_entity::itemstring]; item && is_missed(ItemStack(*item)))
      drops[object] = node_at(object.pos());
  if (drops.empty()) return "";
  const int before = carried();
  wait_while(hand, longest, [&] {
    bool is_open = false;
    for (auto& [drop, place] : drops) {
      if (!drop) continue;
      place = node_at(drop.pos());
      is_open |= burns(place) || !def_at(place.below()).walkable || drop.velocity() != Vec{0, 0, 0};
    }
    return is_open;
  });
  if (carried() > before) return "";
  for (const auto& [drop, place] : drops) {
    const auto lava = burns(place) ? std::optional(place) : place.y < hole.y ? lava_under(place) : std::nullopt;
    if (!drop && lava) return cat(called_at(*lava), has_burnt);
  }
  return "";
}

static const ItemDef* water_at(Pos pos) {
  const ItemDef& def = def_at(pos);
  return def.liquid != Liquid::none && def.damage_per_second <= 0 ? &def : nullptr;  // cobwebs only hold who is in them
}

const ItemDef* water_behind(Pos hole) {
  for (const Pos side : sides)
    if (const ItemDef* water = side.y >= 0 ? water_at(hole + side) : nullptr) return water;
  Pos above = hole.above();
  while (def_at(above).groups["falling_node"]) above = above.above();
  return water_at(above);
}

// That runs into what is dug out already, or is there.
static const ItemDef* water_into(const std::vector<Pos>& places) {
  for (const Pos pos : places) {
    if (def_at(pos).walkable) continue;
    if (const ItemDef* water = water_at(pos)) return water;
    for (const Pos side : sides)
      if (const ItemDef* water = side.y >= 0 ? water_at(pos + side) : nullptr) return water;
  }
  return nullptr;
}

// Who digs at a shore or through ice, or dives, knows that water comes in. Below the sea, and behind panes, nobody
// reckons with it.
static bool knows_of_water(Player player, const std::vector<Pos>& places) {
  if (swims(player) || water_into(places) != nullptr) return true;
  if (std::ranges::any_of(places, [](Pos pos) { return group(get_node(pos), "ice") > 0; })) return true;
  // In a room, of a well; but below the sea it may stand behind their door.
  const bool is_indoors = has_roof(player.pos());
  return std::ranges::any_of(places, [&](Pos pos) {
    return std::ranges::any_of(sides, [&](Pos side) {
      const Pos wet = pos + side;
      const ItemDef& over = def_at(wet.above());
      const bool is_shut_in = over.walkable || is_swum_in(over);
      return water_at(wet) && !(is_indoors && is_shut_in) && is_before_hand(player.eye_pos(), pointed_node(wet, wet));
    });
  });
}

std::string dig_between(Hand& hand, Pos corner, Pos other_corner, const std::string& name) {
  std::vector<Pos> places = places_between(corner, other_corner);
  if (!name.empty()) std::erase_if(places, [&](Pos pos) { return !is_called(pointed_node(pos, pos), name); });
  if (places.empty())
    refuse(cat("there is no ", name, " to dig", is_dug_up(corner) ? "" : cat(", but ", called_at(corner))));
  std::vector<Pos> left = places;
  std::map<std::string, int> done;
  std::string why, spared, rings, inflow;
  std::set<std::string> full;
  bool is_find = false;
  int patience = 50;  // clicks
  const double before = exact_world_age();
  const bool is_agreed = is_asked_about(hand.player(), corner), expects_water = knows_of_water(hand.player(), places);
  Alarm alarm(hand.player());
  for (bool gets_on = true; gets_on && rings.empty() && inflow.empty() && !is_find && hand.player().health() > 0;) {
    gets_on = false;
    std::erase_if(left, is_dug_up);
    for (const Pos pos : places)
      if (group(node_name(pos), "falling_node") && !std::ranges::count(left, pos)) left.push_back(pos);
    std::ranges::stable_sort(left, {}, [&](Pos pos) { return distance(hand.player().eye_pos(), pos); });
    for (const Pos pos : left) {
      if (!look_at(hand, pointed_node(pos, pos))) continue;
      std::string told = told_vain_work(hand.player(), pos, true);
      if (told.empty()) told = danger_below(hand.player(), pos);
      if (told.ends_with(digs_it_anyway)) warn_of_digging(hand.player(), pos);
      std::string wound = wound_by_digging(hand.player(), pos);
      if (wound.empty()) wound = lava_onto_digger(hand.player(), pos);
      if (wound.empty() && told.empty()) lean_over_find(hand, pos);
      if (wound.empty()) wound = loss_of_find(hand.player(), pos);
      if (told.empty() && !wound.empty() && !is_agreed) {
        ask_about(hand.player(), corner);
        told = cat(wound, ": type it again to dig it");
      }
      if (!told.empty()) {
        spared = told;
        continue;
      }
      const std::string name = called(node_name(pos));
      const LeftLying lying(hand.player(), pos);
      bool is_dug = false;
      constexpr std::string_view stopped = "you are stopped by ";
      std::string refusal;
      try {
        is_dug = hand.dig();
      } catch (const std::runtime_error& error) {
        refusal = error.what();
      }
      if (is_dug) ++done[name];
      if (is_dug) inflow = told_inflow(pos);
      if (is_dug && inflow.empty()) inflow = told_burnt(hand, pos);
      if (is_dug) {
        for (const std::string& left_lying : lying.names()) full.insert(left_lying);
        is_find = note_finds_left(hand.player(), lying);
      }
      rings = alarm.rings();
      if (rings.empty() && refusal.starts_with(stopped)) rings = refusal.substr(stopped.size());
      gets_on = is_dug;
      if (is_dug || !rings.empty()) break;
      if (why.empty()) why = cat("(", name, ")", why_undug(hand.player(), pointed_node(pos, pos.above())));
    }
    if (!gets_on && rings.empty()) {
      gets_on = patience-- > 0 && awaits_fall(hand, corner, other_corner);
      rings = alarm.rings();
    }
    if (const ItemDef* water = expects_water || !inflow.empty() || !rings.empty() ? nullptr : water_into(places))
      inflow = cat(called(water->name), runs_in);
  }
  hand.turn(hand.player().look_yaw() * degrees, hand.player().look_pitch() * degrees);
  if (hand.player().health() <= 0) return "you die";
  std::erase_if(left, is_dug_up);
  if (left.empty() && done.empty()) refuse("there is nothing to dig");
  if (!rings.empty()) why = stopped_words(rings);
  if (why.empty() && !left.empty()) why = why_not_seen(hand.player(), left.front());
  if (!inflow.empty())
    return cat("dug ", counted(done), "; ", inflow, left.empty() ? "" : cat("; ", left.size(), " left"));
  const std::string told_full =
      full.empty() ? "" : cat("; ", no_room, join(std::vector(full.begin(), full.end()), ", "));
  if (is_find && !left.empty())
    return cat("dug ", counted(done), "; stopped by ", take_find_left(hand.player()), "; ", left.size(), " left");
  const bool is_spared = !spared.empty() && rings.empty() && !left.empty();
  if (done.empty()) refuse(is_spared ? spared : cat(left.front(), " ", why));
  return cat("dug ", counted(done), " in ", rounded(exact_world_age() - before), " s", told_full,
      is_spared ? cat("; ", left.size(), " left: ", spared) : left_words(left, why));
}

// From below, and the far ones first, so that none hides another. Too few rails are laid from the first corner on,
// without a gap.
static void sort_to_place(Player player, std::vector<Pos>& places, Pos corner) {
  const ItemStack held = player.wielded();
  std::ptrdiff_t carried = 0;
  for (const ItemStack& stack : player.inventory().list("main"))
    if (stack.same_kind(held)) carried += stack.count;
  auto last = places.end();
  if (carried < std::ssize(places) && !is_creative(player.name())) {
    std::ranges::sort(places, {}, [&](Pos pos) {
      return std::tuple(pos.y, std::abs(pos.x - corner.x), std::abs(pos.z - corner.z));
    });
    last = places.begin() + carried;
  }
  const auto far_first = [eye = player.eye_pos()](Pos pos) { return std::pair(pos.y, -distance(eye, pos)); };
  std::ranges::stable_sort(places.begin(), last, {}, far_first);
  std::ranges::stable_sort(last, places.end(), {}, far_first);
}

// Away from who places it, also at its ends, which lie aside of them.
static Vec front_of_row(Player player, Pos corner, Pos other_corner) {
  const Vec to = (Vec(corner) + Vec(other_corner)) * 0.5 - player.pos();
  const bool is_around = std::max(std::abs(to.x), std::abs(to.z)) < 0.5;
  return is_around ? player.look_dir() : to;
}

// Such as a rail, which nothing at its side holds.
bool lacks_ground(Pos pos, const ItemDef& thing) {
  const int attached = thing.groups["attached_node"];
  const bool leans = thing.byte_kind == ByteKind::wall_mounted || thing.byte_kind == ByteKind::color_wall_mounted;
  const ItemDef& below = def_at(pos.below());
  const bool carries = below.walkable && !below.groups["rail"];
  return (attached == 3 || (attached == 1 && !leans)) && !carries && !is_unknown(pos.below());
}

std::string no_room_for(const ItemDef& thing) {
  if (thing.groups["seed"]) return "no room for it: seeds go into free soil that a hoe has tilled";
  if (thing.groups["hoe"] || thing.groups["shovel"]) return "no ground for it, or it is done already";
  return thing.groups["bed"]
             ? "no room for it: a bed needs two free places in a row, ahead of you"
             : "no room for it, or nothing that holds it";
}

// A cart goes onto a rail, and bone meal onto a plant, but not in their place.
static std::string other_use(Hand& hand, Pos pos) {
  const ItemStack held = hand.player().wielded();
  const bool is_door = fit("door", called(held.name)) != Fit::no;  // it would stand before the wall
  if (held.empty() || held.def().kind == ItemKind::node || is_door) return "";
  const char* click = held.def().on_use && !held.def().on_place ? "; use" : "; place";
  return cat("; to use ", called(held.name), " on it: aim ", pos.x, " ", pos.y, " ", pos.z, click);
}

// Who has jumped to lay the last one lands first; who falls deep doesn't wait for that.
static void land_to_place(Hand& hand) {
  constexpr double little = 0.1;
  const Vec feet = hand.player().pos() + Vec{0, little, 0};
  if (hand.player().holds(Key::jump) || line_of_sight(feet, feet - Vec{0, 2, 0})) return;
  if (!hand.player().parent() && !ground_under(hand.player().pos(), little)) hand.wait(little);  // just dug away
  come_down(hand, true);
}

// Into the middle of their node, when their shoulder is where a wall beside them goes: it would get a gap there.
static void draw_in_shoulders(Hand& hand, const std::vector<Pos>& places) {
  constexpr Vec into_floor{0, -0.2, 0};
  const Player player = hand.player();
  const Pos own = node_at(player.pos());
  const Vec middle{1.0 * own.x, player.pos().y, 1.0 * own.z};
  const bool is_in_wall = std::ranges::any_of(places, [&](Pos pos) {
    return (pos.x != own.x || pos.z != own.z) && fills_own_body(player, pos, player.wielded().def());
  });
  const bool can_step =
      has_room(player, middle) && !has_room(player, middle + into_floor) && harm_at(player, middle).empty();
  if (!is_in_wall || !can_step || player.parent()) return;
  const double yaw = player.look_yaw() * degrees, pitch = player.look_pitch() * degrees;
  const Controls keys = player.controls();
  walk_onto(hand, middle);
  hand.keys(keys);
  hand.turn(yaw, pitch);
}

std::string place_between(Hand& hand, Pos corner, Pos other_corner) {
  // A hoe or a shovel works on the ground that they name from above.
  const ItemDef& tool = hand.player().wielded().def();
  const bool works_ground = tool.groups["hoe"] || (tool.groups["shovel"] && tool.on_place);
  if (works_ground && is_filled(corner) && is_filled(other_corner)) {
    corner = corner.above();
    other_corner = other_corner.above();
  }
  Alarm alarm(hand.player(), true);
  land_to_place(hand);
  std::vector<Pos> left = places_between(corner, other_corner);
  std::map<std::string, int> done, taken;
  bool is_used = false;  // a hoe tills, and a rod is cast
  // A flower in the line of a fence leaves a gap in it, and animals get over a block of earth. Stone ends a ladder.
  // Leaves in a wall are gone when their tree is.
  std::string in_the_way;
  const ItemDef& thing = hand.player().wielded().def();
  const bool is_fence = thing.groups["fence"], is_ladder = thing.climbable, is_track = thing.groups["rail"],
             fills = thing.walkable || is_ladder || is_track;
  const auto is_gap = [&](Pos pos) {
    const ItemDef& def = def_at(pos);
    if (is_track) return !def.groups["rail"];
    if (!fills) return thing.kind == ItemKind::node && def.groups["plant"] && !thing.groups["plant"];  // as in a wire
    const bool ends_line = is_ladder || (is_fence && !def_at(pos.above()).walkable);
    return !def.walkable || (ends_line && def.draw == Draw::cube) || (def.groups["leaves"] && !thing.groups["leaves"]);
  };
  constexpr int most_told = 3;
  int in_way = 0;
  std::map<std::string, int> kept;  // such as the lamps in a floor
  const std::string own = called(thing.name);
  // Nobody finds ores by trying to place something into the rock.
  const auto is_seen = [&](Pos pos) { return can_see(hand.player(), pointed_node(pos, pos)); };
  for (const Pos pos : left)
    if (is_filled(pos) && is_gap(pos) && ++in_way <= most_told)
      in_the_way += cat("; ", is_seen(pos) ? called_at(pos) : "something", " at ", pos, " is in the way");
    else if (is_filled(pos) && !is_gap(pos) && called_at(pos) != own && is_seen(pos)) ++kept[called_at(pos)];
  if (in_way > most_told) in_the_way += cat(", and ", in_way - most_told, " more");
  const std::string told_kept = kept.empty() ? "" : cat("; what stood there stays: ", counted(kept));
  std::erase_if(left, is_filled);
  const auto stands_there = [&](Pos pos) { return node_name(pos) == hand.player().wielded().name; };
  if (left.empty() && std::ranges::all_of(places_between(corner, other_corner), stands_there))
    return cat("nothing left to place: it is all ", called_at(corner));  // and the next wall may be begun
  if (left.empty() && !in_the_way.empty()) refuse(cat(in_the_way.substr(2), other_use(hand, corner)));
  if (left.empty()) {
    const std::vector<Pos> all = places_between(corner, other_corner);
    const Pos other = *std::ranges::find_if_not(all, stands_there);
    if (!is_seen(other)) refuse(cat(other, " ", why_not_seen(hand.player(), other)));
    refuse(cat(called_at(other), " at ", other, " is in the way", other_use(hand, other)));
  }
  if (hand.player().wielded().empty()) refuse("there is nothing in the hand to place");
  if (const ItemDef& held = hand.player().wielded().def(); held.kind != ItemKind::node && !held.on_place)
    refuse(cat(called(held.name), " can't be placed"));
  ask_before_pouring_at(hand.player(), corner);
  // A finger that clicks can't hold the button down.
  const Controls held_keys = hand.player().controls();
  Controls free = held_keys;
  for (const Key button : {Key::dig, Key::place}) free.set(button, false);
  // Who hops about would end up on top of what they wall themselves in with.
  const bool is_row = corner.x != other_corner.x || corner.z != other_corner.z;
  if (is_row && !swims(hand.player()) && !hangs(hand.player())) free.set(Key::jump, false);
  hand.keys(free);
  if (is_row) land_to_place(hand);
  draw_in_shoulders(hand, left);
  sort_to_place(hand.player(), left, corner);
  std::set<Pos> refused, unreached, raised;
  // At the top of a jump their place is free, and they would land on what they put there.
  std::set<Pos> own_place;
  for (const Pos pos : left)
    if (corner != other_corner && fills_own_body(hand.player(), pos, thing)) own_place.insert(pos);
  Tried tried;
  // What closes the room to jump in comes last.
  const auto find_next = [&]() -> std::optional<std::pair<Pos, Pointed>> {
    for (const bool is_last : {false, true})
      for (const Pos pos : left) {
        if (refused.contains(pos) || own_place.contains(pos)) continue;
        if (fills_own_body(hand.player(), pos, thing)) continue;
        if (is_track && lacks_ground(pos, thing)) continue;  // not onto a rail that lies there already
        if (!who_stands_at(hand.player(), pos, thing).empty()) continue;
        if (is_overhead(hand.player(), pos) != is_last) continue;
        if (const auto wall = corner == other_corner ? faced_wall_for(hand.player(), pos, tried) : std::nullopt)
          return std::pair(pos, *wall);
        if (const auto seen = hold_for(hand.player(), pos, tried)) return std::pair(pos, *seen);
        if (unreached.contains(pos) || swims(hand.player())) continue;  // from the water nobody jumps
        come_down(hand);  // from the air a jump would seem to lead higher than it does
        if (!hold_for(hand.player(), pos, tried, jump_height)) continue;
        if (const auto hold = jump_for(hand, pos, tried)) return std::pair(pos, *hold);
        unreached.insert(pos);
      }
    return {};
  };
  // An emptied bucket would take back what it has just poured.
  const ItemStack kind = hand.player().wielded();
  const Name placed = kind.name;
  const auto goes_on = [&] { return take_next_stack(hand, kind) && hand.player().wielded().name == placed; };
  std::optional<PlacedRow> row;
  if ((corner.x == other_corner.x) != (corner.z == other_corner.z))
    row.emplace(front_of_row(hand.player(), corner, other_corner));
  constexpr double height_of_golem = 3;
  std::string rings = alarm.rings(), gap, golems;  // as they have come down
  while (rings.empty() && hand.player().health() > 0 && goes_on()) {
    auto next = find_next();
    if (!next && !course_of(hand.player()).on_ground) {  // their head may be where the roof goes
      land_to_place(hand);
      next = find_next();
    }
    if (!next) break;
    const Node before = get_node(next->first), hold_before = get_node(next->second.under);
    const ItemStack held = hand.player().wielded();
    // In creative mode one keeps the egg, or the boat, that has become one.
    const auto objects_there = [&] { return objects_near(Vec(next->first), 1).size(); };
    const std::vector<Object> near_before = objects_near(Vec(next->first), height_of_golem);
    const std::size_t objects_before = objects_there();
    const auto [now, hold_now, held_now] = place_at(hand, next->second, next->first);
    const bool is_kept =  // and only somebody comes along
        held_now == held && held.def().kind != ItemKind::tool && !is_creative(hand.player().name());
    const bool appears = held.def().kind != ItemKind::node && objects_there() > objects_before && !is_kept;
    // The head of a golem is gone together with its body.
    const bool is_hold_gone = hold_now.name != hold_before.name;
    for (const Object object : objects_near(Vec(next->first), height_of_golem))
      if (is_hold_gone && now.name == "air" && is_creature(object) && !std::ranges::count(near_before, object))
        golems += cat("; ", called(object), " appears");
    const bool is_stacked =
        now.name == before.name && is_hold_gone && held.def().kind == ItemKind::node && hold_now.name != "air" &&
        raised.insert(next->first).second;
    if (is_stacked) {
      ++done[called(hold_now.name)];  // a slab makes the one below whole, and the next one stands on it
    } else if (now.name == before.name && held_now == held && !is_hold_gone && !appears) {
      // A lantern that can't stick to a wall may still hang from a chain, and a painting needs a wall.
      const ItemDef& def = held.def();
      const bool is_block = def.kind == ItemKind::node && def.walkable && def.draw == Draw::cube;
      if (is_block) refused.insert(next->first);
      else tried.insert({next->first, next->second.under});
    } else {
      // A boat stands there by itself, sand over water has fallen, and a bucket takes what it is put into.
      const bool falls = held.def().groups["falling_node"];
      const bool is_scooped = now.name == "air" && !falls && item_def(before.name).liquid != Liquid::none;
      const bool is_tool = held.def().kind == ItemKind::tool;
      const bool is_there = now.name != before.name || held.def().kind == ItemKind::node || (appears && !is_tool);
      if (is_scooped) ++taken[called(before.name)];
      else if (!is_there) is_used = true;
      else ++done[called(now.name != before.name && !falls ? now.name : held.name)];
      std::erase(left, next->first);
      if (corner == other_corner) remember_placed(hand.player(), corner);
      if (gap.empty()) gap = told_gap(next->first);
    }
    std::erase_if(left, is_filled);
    rings = alarm.rings();
    if (rings.empty()) rings = told_new_missile(hand.player());
  }
  hand.keys(held_keys);
  hand.turn(hand.player().look_yaw() * degrees, hand.player().look_pitch() * degrees);
  const Player player = hand.player();
  // Who has just placed a chest opens it next.
  if (corner == other_corner && left.empty() && is_clicked(corner)) look_at(hand, pointed_node(corner, corner));
  std::string why;
  if (!left.empty()) {
    const auto can_lean = [](Pos pos) {
      return std::ranges::any_of(sides, [&](Pos side) { return !def_at(pos + side).buildable_to; });
    };
    std::ranges::sort(left, {}, [&](Pos pos) { return distance(player.pos(), pos); });
    std::ranges::stable_partition(left, can_lean);
    std::ranges::stable_partition(left, [&](Pos pos) { return !lacks_ground(pos, kind.def()); });
    // Nobody takes a gap in the wall around them for the place where they stand, also when their shoulder is in it.
    const Pos feet = node_at(player.pos());
    std::ranges::stable_partition(left, [&](Pos pos) {
      return pos.x != feet.x || pos.z != feet.z || !fills_own_body(player, pos, kind.def());
    });
    std::ranges::stable_partition(left, [&](Pos pos) { return !fills_own_body(player, pos, kind.def()); });
    const Pos first = left.front();
    const bool leans = can_lean(first);
    const std::string friend_there = who_stands_at(player, first, player.wielded().def());
    const bool takes_it = !refused.contains(first) && !std::ranges::count(tried, first, &std::pair<Pos, Pos>::first);
    why =
        !rings.empty()                    ? stopped_words(rings)
        : player.wielded().empty()        ? cat("has to wait: you have no more ", called(placed))
        : player.wielded().name != placed ? cat("has to wait: you hold ", called(player.wielded().name))
        : fills_own_body(player, first, player.wielded().def()) ? "is where you stand"
        : !friend_there.empty()                                 ? cat("is where ", friend_there, " stands")
        : lacks_ground(first, kind.def())                       ? "has nothing below to lie on"
        : !takes_it                                             ? cat("has ", no_room_for(kind.def()))
        : !leans                                                ? "has nothing beside it to lean on"
                                                                : why_not_held(player, first);
  }
  if (done.empty() && taken.empty() && !is_used) refuse(cat(left.front(), " ", why));
  const std::string told =
      !taken.empty() ? cat("took ", counted(taken))
      : !done.empty()
          ? cat("placed ", counted(done))
          : cat("used ", called(kind.name));
  return cat(told, golems, left_words(left, why), in_the_way,
      fills || kind.def().kind == ItemKind::node ? told_kept : "", gap);
}

// Ice melts, and a block of diamonds is too dear.
static bool bars_lava(const ItemStack& stack) {
  constexpr Name unfit[] = {"flammable", "falling_node", "slippery", "bouncy", "dig_by_water", "destroy_by_lava_flow"};
  constexpr int hoard = 9;  // which such a block holds
  const ItemDef& def = stack.def();
  const bool is_block = def.kind == ItemKind::node && def.walkable && def.draw == Draw::cube && !def.on_rightclick;
  if (!is_block || std::ranges::any_of(unfit, [&](Name group) { return def.groups[group] != 0; })) return false;
  return craft_result(Method::normal, 1, {stack.peek(1)}).output.count < hoard;
}

std::optional<Name> block_for_wall(Player player, int count) {
  std::optional<Name> best;
  int most = count - 1;
  for (const ItemStack& stack : player.inventory().list("main")) {
    if (stack.empty() || !bars_lava(stack) || stack.count <= most) continue;
    most = stack.count;
    best = stack.name;
  }
  return best;
}

std::string close_hole(Hand& hand, Pos hole) {
  constexpr double longest = 1;  // s, until a dog that hops about there has landed
  const std::vector<ItemStack> stacks = hand.stacks("main");
  const auto worth = [&](const ItemStack& stack) {
    const bool is_rock =
        stack.def().groups["stone"] || stack.def().groups["cobble"] ||
        std::ranges::any_of(sides, [&](Pos side) { return node_name(hole + side) == stack.name; });
    return bars_lava(stack) ? std::pair(is_rock, stack.count) : std::pair(false, 0);
  };
  const auto best = std::ranges::max_element(stacks, {}, worth);
  if (best == stacks.end() || worth(*best).second == 0) return "";
  const int slot = static_cast<int>(best - stacks.begin()) + 1, in_hand = hand.player().wield_slot();
  if (slot != in_hand) move_in_pockets(hand, slot, in_hand);
  wait_a_moment(hand, longest, [&] { return !who_stands_at(hand.player(), hole, best->def()).empty(); });
  static_cast<void>(refuses([&] { place_between(hand, hole, hole); }));
  // What was in the hand before, if anything, comes back into it.
  const bool is_swapped = slot != in_hand && !hand.stacks("main")[static_cast<std::size_t>(slot) - 1].empty();
  if (is_swapped) move_in_pockets(hand, slot, in_hand);
  else if (slot != in_hand) static_cast<void>(refuses([&] { move_in_pockets(hand, in_hand, slot); }));
  return is_filled(hole) ? called(best->name) : "";
}

}  // namespace engine
