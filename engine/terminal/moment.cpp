#include "engine/terminal/moment.h"
#include <algorithm>
#include <cmath>
#include "engine/base/clock.h"
#include "engine/base/settings.h"
#include "engine/client/hud.h"
#include "engine/client/records.h"
#include "engine/client/seen.h"
#include "engine/defs/clicked.h"
#include "engine/defs/clicked.h"
#include "engine/defs/harm.h"
#include "engine/objects/body.h"
#include "engine/server/server.h"
#include "engine/terminal/approach.h"
#include "engine/terminal/called.h"
#include "engine/terminal/diving.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/hand.h"
#include "engine/terminal/look.h"
#include "engine/terminal/riding.h"
#include "engine/terminal/way.h"

namespace engine {

constinit Replaceable<std::string(Vec)> region_called;
constinit Callbacks<void(Player)> on_glance;
constinit Replaceable<std::string(Object)> condition_of;
constinit Replaceable<std::string(Object)> keeper_of;
constinit Replaceable<std::string(Object)> wound_called([](Object who) -> std::string {
  const Wound wound = last_wound(who);
  if (*wound.called) return wound.called;
  if (wound.type == "node_damage") return called(wound.node);
  return wound.type == "fall" ? "a fall" : wound.type == "drown" ? "no air" : "";
});
constinit Replaceable<bool(Object)> is_numb;
constinit Replaceable<bool(Player, const ItemStack& tool, Pos)> is_dug_in_vain;

namespace {

constexpr double arm = 5;             // who comes from further away has other causes
constexpr double at_hand = 2;         // and so has a creature that comes so far from what one does
constexpr double longest_throw = 24;  // nodes to which one throws a line
constexpr int nodes_around = 5;

template <class F> void each_around(Vec middle, F f) {
  const Pos at = node_at(middle);
  for (int z = -nodes_around; z <= nodes_around; ++z)
    for (int y = -nodes_around; y <= nodes_around; ++y)
      for (int x = -nodes_around; x <= nodes_around; ++x) f(at + Pos{x, y, z});
}

std::string sans_numbers(std::string text) {
  std::erase_if(text, [](char c) { return c >= '0' && c <= '9'; });
  return text;
}
bool has_words(std::string_view text) {
  return std::ranges::any_of(text, [](unsigned char c) { return std::isalpha(c) || c >= 128; });
}

// Such as a lamp that goes out: its name alone would say nothing.
std::string held_words(const Moment& before, const Moment& now) {
  const std::string in_state = now.held_kind + " (";
  const bool had_state = !now.held_kind.empty() && before.held_kind.starts_with(in_state);
  const std::string state = had_state ? before.held_kind.substr(in_state.size()) : "";
  if (!had_state || !has_words(state)) return cat("in the hand: ", now.held);
  return cat("your ", now.held_kind, " is no longer ", state.substr(0, state.find(')')));
}

// A sword may have a name of its own.
std::string item_called(const ItemStack& stack) {
  const std::string given = stack.has_meta() ? one_line(stack.meta().text("name")) : "";
  return given.empty() ? called(stack.name) : given;
}

// In whatever list it lies: what somebody puts on isn't lost.
std::map<std::string, Moment::Carried> carried_by(Player player) {
  constexpr std::string_view shown_only[] = {"hand", "craftpreview", "craftresult"};
  std::map<std::string, Moment::Carried> carried;
  const Inventory& inventory = player.inventory();
  for (const Name list : inventory.lists()) {
    if (std::ranges::count(shown_only, list.text())) continue;
    for (const ItemStack& stack : inventory.list(list)) {
      if (stack.empty()) continue;
      Moment::Carried& all = carried[item_called(stack)];
      all.count += stack.count;
      all.wear = std::max(all.wear, static_cast<int>(stack.wear));
      all.is_tool |= static_cast<bool>(stack.def().tool);
      all.is_armor |= stack.def().groups["armor"] > 0;
    }
  }
  return carried;
}

// Through the middle: a door that stands open leaves it free. In a wall one may stand beside it, and goes through it
// all the same. One that stands in no gap may know by itself whether it is open.
bool bars_the_way(Pos pos, Vec from) {
  const Vec way = Vec(pos) - from;
  const auto free_sides = [pos](Pos side) { return !def_at(pos + side).walkable + !def_at(pos - side).walkable; };
  const int free_x = free_sides({1, 0, 0}), free_z = free_sides({0, 0, 1});
  const bool is_in_gap = free_x != free_z && std::min(free_x, free_z) == 0;
  if (!is_in_gap && group(node_name(pos), "door") && has_meta(pos))
    if (const auto state = read_whole(meta(pos).text("state"))) return *state % 2 == 0;
  const bool along_x = free_x == free_z ? std::abs(way.x) > std::abs(way.z) : free_x > free_z;
  return std::ranges::any_of(node_boxes(pos, BoxKind::collision), [&](const Box& box) {
    const double low = along_x ? box.z0 : box.x0, high = along_x ? box.z1 : box.x1;
    return low < 0 && high > 0;
  });
}

// Whole sentences, and pictures that say what they are, such as an effect; not how far a bar is filled.
std::string words_of_sign(const HudElement& element) {
  const bool is_text = element.kind == HudElement::text;
  if (!is_visible(element) || (!is_text && element.kind != HudElement::image)) return "";
  const std::string words = plain_text(is_text ? element.content : element.name);
  const bool is_sign = is_text ? words.ends_with('.') || words.ends_with('!') : !words.ends_with('%');
  return is_sign ? words : "";
}

bool is_text(const OverView& seen) {
  const bool is_roman = seen.words.find_first_not_of("IVX") == seen.words.npos;  // the level of an effect
  return !seen.is_bar && has_words(seen.words) && !is_roman;
}

void look_over_view(Moment& m) {
  for (const OverView& seen : over_view(m.player)) {
    const bool is_own = seen.words.starts_with("health") || seen.words.starts_with("breath");
    if (seen.is_bar && !is_own) m.bars[seen.id] = seen.words;
    if (is_text(seen)) m.texts.try_emplace(sans_numbers(seen.words), seen.words);
  }
  for (const auto& [_, element] : hud_of(m.player))
    if (const std::string words = words_of_sign(element); !words.empty()) {
      m.signs.insert(words);
      if (element.kind == HudElement::text) m.sentences.insert(words);
    }
}

std::string content_of(Pos pos) {
  if (!def_at(pos).fields[clicked_with] || !has_meta(pos)) return "";
  std::vector<std::string> all;
  for (const ItemStack& stack : inventory(pos).list("main"))
    if (!stack.empty()) all.push_back(called(stack));
  return join(all, ", ");
}

void look_at_target(Moment& m) {
  if (m.aim.kind == Pointed::node) {
    m.under = get_node(m.aim.under);
    m.above = get_node(m.aim.above);
    m.shown = called(m.aim);
    m.content = content_of(m.aim.under);
    m.is_barred = bars_the_way(m.aim.under, m.eyes);
  }
  const Object object = m.aim.target();
  if (!object) return;
  m.target = {called(object), condition_of(object), lives(object) ? health_of(object) : 0, is_creature(object),
      object.pos(), object.velocity(), object[meals].value_or(0), object.properties().textures};
}

bool is_morning(double days) {
  const double time = days - std::floor(days);
  return time > 0.2 && time < 0.45;
}

// Their own, or those of what they ride, on whose back they may sit outside of a portal in which it stands.
Vec feet_of(Player player) { return player.parent() ? player.parent().pos() : player.pos(); }

// Beside a portal.
bool can_step_out_to(Player player, Vec there) {
  return has_room(player, there) && !is_harmed_at(player, there) && ground_under(there, deepest_step) &&
         !is_portal(node_at(there + Vec{0, 0.1, 0}));
}

// " to the north or south": within a portal one sees little. Where all sides are shut, or lava, ": walk 627 -15" leads
// out beside the next node of the portal.
std::string ways_out(Player player) {
  struct Side {
    const char* name;
    Vec way;
  };
  constexpr Side sides[] = {{"north", {0, 0, 1}}, {"south", {0, 0, -1}}, {"east", {1, 0, 0}}, {"west", {-1, 0, 0}}};
  const Vec feet = feet_of(player);
  const auto floor = ground_under(feet, deepest_step);
  const Vec here{std::round(feet.x), floor ? floor->height : feet.y, std::round(feet.z)};
  std::vector<std::string> names;
  for (const Side& side : sides)
    if (can_step_out_to(player, here + side.way)) names.emplace_back(side.name);
  if (names.size() == std::size(sides)) return "";
  if (!names.empty()) return cat(" to the ", join(names, " or "));
  for (const Side& along : sides) {
    const Vec next = here + along.way;
    if (!is_portal(node_at(next + Vec{0, 0.1, 0}))) continue;
    for (const Side& side : sides)
      if (const Vec there = next + side.way; can_step_out_to(player, there) && !is_harmed_at(player, here + side.way))
        return cat(": walk ", rounded(there.x), " ", rounded(there.z));
  }
  return "";
}

void tell_region(std::vector<std::string>& lines, const Moment& before, const Moment& now) {
  constexpr double beside = 4, little = 0.5;  // as into the middle of the water that saves them from lava
  const double far = distance(before.pos, now.pos);
  const bool gets_off = !before.seat.empty() && far < beside,
             is_carried = now.times_carried != before.times_carried && !gets_off && far > little,
             is_elsewhere = now.region != before.region && !now.region.empty();
  if (!is_carried && !is_elsewhere) return;
  std::string line =
      is_elsewhere ? cat("you are ", now.region) : cat("you are somewhere else, at ", place_text(now.pos));
  for (const double up : {0.1, 1.1})
    if (contains(lower(called(node_name(node_at(feet_of(now.player) + Vec{0, up, 0})))), "portal"))
      line = cat(line.substr(0, line.find("; step")), "; step out of the portal", ways_out(now.player),
          ", or it carries you on");
  lines.push_back(line);
}

// Whoever is struck from behind wouldn't know where to turn.
std::string attacker_words(const Moment& now, const std::vector<Object>& attackers) {
  if (now.health <= 0) return "";
  std::vector<std::string> causes;
  const Object last = last_attacker(now.player);
  if (!last || last == now.player) causes.push_back(wound_called(now.player));
  for (const Object by : attackers)
    if (by != now.player) causes.push_back(cat(called(by), ", ", direction_words(now.player, by.pos() - now.pos)));
  std::erase(causes, "");
  return cat(causes.empty() ? "" : ": ", join(causes, ", and "));
}

// Whoever wounds the animal means its rider.
std::string cause_words(Player rider, Object mount) {
  const Object* by = mount[wounded_by];
  const bool is_known = by && *by && *by != mount && *by != rider;
  const std::string cause =
      is_known ? cat(called(*by), ", ", direction_words(rider, by->pos() - rider.pos())) : wound_called(mount);
  return cat(cause.empty() ? "" : ": ", cause);
}

// Also known once it is gone.
struct Seat {
  Object object;
  std::string name;
  Vec pos{0, 0, 0};
  double health = 0;  // of an animal
};
Seat seat_of(Player player) {
  const Object seat = player.parent();
  return seat ? Seat{seat, called(seat), seat.pos(), is_creature(seat) ? health_of(seat) : 0} : Seat{};
}

struct Noticed {
  std::map<std::string, std::string> texts;
  Seat seat;
  std::optional<Micros> struck_seat;  // by themselves
  std::optional<Micros> hurt_mount;
  std::string broken_seat;
  std::map<Name, int> carried;
  std::vector<std::string> finds;  // in the order in which they came last
  std::set<std::string> worn_down;
  std::map<std::string, int> fallen;  // pets, by what is told of them
  std::string fallen_beside;          // the last one whose death they saw or heard
  std::vector<Object> strayed;        // pets of which it was told
};
constexpr Field<Noticed> noticed{"noticed"};

// Then or soon after, since much may strike a helmet before a long line ends.
bool was_nearly_broken(Player player, const std::string& item, const Moment::Carried& had) {
  return had.wear > nearly_broken || player.get(noticed).worn_down.contains(item);
}

// Such as what one walks over. Where one thing turns into another, as a bucket that is filled, the hand tells it,
// unless it holds more of the old ones.
void tell_finds(std::vector<std::string>& lines, const Moment& before, const Moment& now) {
  if (now.health <= 0) return;  // they have lost it all
  int balance = 0;
  struct Find {
    long place;
    std::string told;
  };
  std::vector<Find> finds;
  const std::vector<std::string>& came = now.player.get(noticed).finds;
  for (const auto& [item, has] : now.carried) {
    const auto old = before.carried.find(item);
    const int more = has.count - (old == before.carried.end() ? 0 : old->second.count);
    if (more <= 0) continue;
    balance += more;
    finds.push_back(
        {std::ranges::find(came, item) - came.begin(), cat("you get ", more > 1 ? cat(more, " ") : "", item)});
  }
  for (const auto& [item, had] : before.carried) {
    const auto left = now.carried.find(item);
    const int lost = had.count - (left == now.carried.end() ? 0 : left->second.count);
    if (lost > 0 && !had.is_tool && !was_nearly_broken(now.player, item, had)) balance -= lost;
  }
  const bool holds_more = !now.held_kind.empty() && now.held_kind == before.held_kind && now.held != before.held;
  if (balance < 0 || (balance == 0 && !holds_more)) return;
  std::ranges::stable_sort(finds, {}, &Find::place);
  for (const Find& find : finds) lines.push_back(find.told);
}

// A spear, say.
bool is_thrown(Vec from, const std::string& kind) {
  constexpr double far = 64;
  return std::ranges::any_of(objects_near(from, far), [&](Object object) {
    const Text item = object.properties().item;
    const bool is_held = object.parent().is_player();
    return !is_held && !item.empty() && called(ItemStack::read(item.str())) == kind;
  });
}

// Of boots and leggings, also when they are enchanted.
const char* is_or_are(const std::string& item) {
  return item.substr(0, item.find(" (")).ends_with('s') ? " are " : " is ";
}

// What breaks leaves nothing, such as a helmet in a fight. What was hung up, thrown or handed over isn't meant.
void tell_worn_out(std::vector<std::string>& lines, const Moment& before, const Moment& now, bool strains) {
  if (now.health <= 0) return;  // they have lost it all
  for (const auto& [item, had] : before.carried) {
    const auto has = now.carried.find(item);
    const int left = has == now.carried.end() ? 0 : has->second.count;
    const auto held = before.held_since.find(item);
    const bool is_held = held != before.held_since.end(), is_strained = is_held && had.is_tool && strains;
    const std::string& kind = is_held ? held->second : item;
    if (left < had.count && (is_strained || was_nearly_broken(now.player, item, had)) && !is_thrown(now.pos, kind))
      lines.push_back(cat("your ", kind, is_or_are(kind), "worn out"));
  }
}

// Nobody looks at what they wear in a fight.
void tell_worn_armor(std::vector<std::string>& lines, const Moment& before, const Moment& now) {
  if (now.health <= 0) return;
  for (const auto& [item, has] : now.carried) {
    const auto had = before.carried.find(item);
    const bool is_the_same = had != before.carried.end() && had->second.count == has.count;
    if (has.is_armor && is_the_same && had->second.wear <= nearly_broken && has.wear > nearly_broken)
      lines.push_back(cat("your ", item, is_or_are(item), "nearly worn out"));
  }
}

bool is_nothing(const Node& what) { return item_def(what).draw == Draw::airlike; }

void tell_node(std::vector<std::string>& lines, Pos pos, const Node& old, const Node& node, bool opens_way) {
  if ((old.name == node.name && old.byte == node.byte) || (is_nothing(old) && is_nothing(node))) return;
  constexpr const char* open = " (open)";
  const std::string name = called(node.name), old_name = called(old.name), plain = replace_all(name, open, "");
  if (is_nothing(node)) return lines.push_back(cat(old_name, " at ", pos, " is gone"));
  if (plain != replace_all(old_name, open, "")) return lines.push_back(cat(name, " at ", pos, told_gap(pos)));
  const auto is_open = [&](const std::string& called, const Node& what) {
    return contains(called, open) || contains(what.name.text(), "_open");
  };
  const bool was = is_open(old_name, old), is = is_open(name, node), is_door = group(node.name, "door") || was != is;
  if (was && !is && !engine::is_door(item_def(old))) return;  // a lid falls shut by itself after a friend has looked in
  const bool opens = was != is ? is : has_meta(pos) && meta(pos).has("state") ? is_open_door(pos) : opens_way;
  const ByteKind kind = item_def(node).byte_kind;
  const bool is_turned =
      old.name == node.name &&
      (kind == ByteKind::facing || kind == ByteKind::four_direction || kind == ByteKind::wall_mounted);
  lines.push_back(cat(plain, " at ", pos,
      is_turned  ? " is turned"
      : !is_door ? " changes"
      : opens    ? " opens"
                 : " closes"));
}

// What is poured out elsewhere than where one aims; in creative mode also what grows at its top, as else the hand tells
// that. What is only switched on or off belongs to a machine that runs by itself.
void tell_around(std::vector<std::string>& lines, const Moment& before, const Moment& now) {
  constexpr std::size_t most = 3;
  constexpr double soon = 1;  // seconds; later it may be grass that has spread or withered
  const bool is_creative = engine::is_creative(now.player.name()), has_poured = before.held_kind != now.held_kind;
  if (now.age - before.age > soon || before.held_kind.empty() || !(is_creative || has_poured)) return;
  if (before.around.empty() || now.around.empty() || node_at(before.pos) != node_at(now.pos)) return;
  std::size_t i = 0;
  each_around(now.pos, [&](Pos pos) {
    const Node &old = before.around[i], &node = now.around[i];
    const bool runs = item_def(old).liquid == Liquid::flowing || item_def(node).liquid == Liquid::flowing;
    const bool was_free = item_def(old).buildable_to, is_told = is_creative || item_def(node).liquid == Liquid::source;
    std::vector<std::string> told;
    if (lines.size() < most && was_free && is_told && !runs)
      tell_node(told, pos, old, node, false);  // water runs by itself
    for (const std::string& line : told)
      if (!std::ranges::count(lines, line)) lines.push_back(line);
    ++i;
  });
}

// A frame is lit at any of its blocks, also far from where its portal begins.
void tell_portal(std::vector<std::string>& lines, const Moment& before, const Moment& now) {
  if (before.around.empty() || now.around.empty() || node_at(before.pos) != node_at(now.pos)) return;
  std::optional<Pos> opened;
  std::size_t i = 0;
  each_around(now.pos, [&](Pos pos) {
    const Name old = before.around[i].name, name = now.around[i].name;
    ++i;
    if (!opened && name != old && is_portal(item_def(name))) opened = pos;
  });
  if (!opened) return;
  const std::string told = cat(called_at(*opened), " at ");
  if (std::ranges::none_of(lines, [&](const std::string& line) { return line.starts_with(told); }))
    lines.push_back(cat(told, *opened));
}

// Of a cart that was pushed against what stands before it.
bool rolls_back(const Moment& before, const Moment& now) {
  constexpr double soon = 0.1, opposite = -0.7;  // seconds; the cosine
  const Object cart = before.aim.target();
  const Vec look = before.player.look_dir(), way = now.target.pos - before.target.pos + now.target.velocity * soon;
  return runs_on_rails(cart) && dot(normalize({way.x, 0, way.z}), normalize({look.x, 0, look.z})) < opposite;
}

void tell_target(std::vector<std::string>& lines, const Moment& before, const Moment& now) {
  const Moment::Target &old = before.target, &target = now.target;
  if (old.name.empty()) return;
  if (target.name.empty() || (old.health != target.health && target.health <= 0)) {
    const auto other = std::ranges::find_if(now.near, [&](const auto& near) {
      return near.second.is_creature && distance(near.second.pos, old.pos) < at_hand &&
             !before.near.contains(near.first);
    });
    const bool is_shot = before.held_kind.starts_with(now.held_kind + " (");  // a crossbow was loaded
    const bool is_taken = before.held_kind != now.held_kind && !is_shot;      // a fish in a bucket isn't dead
    if (!old.is_creature || is_taken) return lines.push_back(old.name + " is gone");
    if (other != now.near.end()) return lines.push_back(cat(old.name, " becomes ", other->second.name));
    return lines.push_back(old.name + " dies");
  }
  if (target.health != old.health) lines.push_back(cat(target.name, " health ", rounded(target.health)));
  if (target.meals != old.meals && now.held == before.held)  // in creative mode
    lines.push_back(target.name + " has eaten");
  if (target.condition != old.condition && !target.condition.empty())
    lines.push_back(cat(target.name, ": ", target.condition));
  // A cart that rolls along goes on rolling, whatever one does to it.
  const bool was_moving = length(old.velocity) > 0.1;
  const bool moves =
      was_moving ? length(target.velocity - old.velocity) > 0.3
                 : distance(target.pos, old.pos) > 0.1 || length(target.velocity) > 0.1;
  if (target.is_creature || !moves) return;
  const bool is_driven_back = !was_moving && rolls_back(before, now);
  lines.push_back(
      cat(target.name, is_driven_back ? cat(" rolls back from ", buffer_before(now.player, old.pos)) : " moves off"));
}

// And doesn't fly on, as what was thrown.
bool is_at_rest(Object thing) {
  constexpr double slow = 1;
  const Vec way = thing.velocity();
  return !thing[item_entity::itemstring] && std::hypot(way.x, way.z) < slow;
}

}  // namespace

Moment::Moment(Player player, const std::optional<Pointed>& aim)
    : player(player),
      pos(player.pos()),
      eyes(player.eye_pos()),
      speed(length(player.velocity())),
      times_carried(engine::times_carried(player)),
      region(region_called(pos)),
      age(exact_world_age()),
      days(day_count() + time_of_day()),
      escapes(player[engine::escapes].value_or(0)),
      health(player.health()),
      breath(player.breath()),
      carried(carried_by(player)),
      slot(player.wield_slot()),
      aim(aim.value_or(Pointed{})) {
  ItemStack stack = player.wielded();
  stack.wear = 0;
  held = called(stack);
  if (!stack.empty()) {
    if (stack.has_meta()) stack.meta().set("description", "");  // it may count the uses
    stack.count = 1;
    held_kind = called(stack);
    held_since[item_called(stack)] = held_kind;
    held_looks = stack.to_text();
  }
  if (aim) each_around(pos, [&](Pos there) { around.push_back(get_node(there)); });
  if (const OpenForm* open = open_form(player)) form = open->name;
  is_in_bed = lies_in_bed(player);
  buried_in = buries(player);
  if (const Object seated_on = player.parent()) {
    seat = called(seated_on);
    if (is_creature(seated_on)) {
      mount = seated_on;
      health_of_mount = health_of(mount);
    }
  }
  for (const Object object : objects_near(pos, longest_throw)) {
    const Properties& looks = object.properties();
    const bool is_item = object[item_entity::itemstring] != nullptr;
    if (can_be_seen(object))
      near[object.id()] = {called(object), is_creature(object), distance(pos, object.pos()), object.pos()};
    if (looks.visible && !looks.pointable && !is_item && !object.parent()) afloat[object.id()] = called(object);
  }
  look_over_view(*this);
  look_at_target(*this);
}

namespace {

// An item that is more than it was comes to the end.
void notice_finds(Player player, Noticed& all) {
  std::map<Name, int> carried;
  for (const ItemStack& stack : player.inventory().list("main"))
    if (!stack.empty()) carried[stack.name] += stack.count;
  if (carried == all.carried) return;
  for (const auto& [item, count] : carried)
    if (const auto had = all.carried.find(item); had == all.carried.end() || had->second < count) {
      std::erase(all.finds, called(item));
      all.finds.push_back(called(item));
    }
  if (carried.empty() && player.health() <= 0) remember_loss(player);
  all.carried = std::move(carried);
}

// What befalls the animal on which somebody rides is told with their seat.
bool is_news(Player player, Object pet) {
  return pet && pet != player.parent() && pet.get(wounded_by) != player;  // not struck by themselves
}
bool is_noticed(Player player, Object pet) {
  constexpr double in_earshot = 16, in_sight = 48;
  const double away = distance(pet.pos(), player.pos());
  return away <= in_earshot || (away <= in_sight && can_see(player, pointed_object(pet)));
}

// Of several wounds the last one counts, or a fight would fill the page.
void notice_pets(Player player, Noticed& all) {
  const auto wound_of = [](Object pet) { return cat("your ", called(pet), ": health "); };
  for (const Object pet : std::exchange(player.get(wounded_pets), {}))
    if (is_news(player, pet) && health_of(pet) > 0)
      all.texts[wound_of(pet)] = cat("your ", called(pet), is_noticed(player, pet) ? "" : ", far away", ": health ",
          rounded(health_of(pet)), cause_words(player, pet));
  for (const Object pet : std::exchange(player.get(fallen_pets), {})) {
    if (!is_news(player, pet)) continue;
    const std::string words = cat("your ", called(pet), " dies", is_noticed(player, pet) ? "" : " far away"),
                      cause = cause_words(player, pet);
    const int count = ++all.fallen[words + cause];
    all.texts[words + cause] = cat(words, count > 1 ? cat(" (", count, " of them)") : "", cause);
    all.texts.erase(wound_of(pet));
    if (is_noticed(player, pet)) all.fallen_beside = called(pet);
  }
}

// One that catches up before the line ends has not fallen behind.
void notice_strays(Player player, Noticed& all) {
  const std::vector<Object>& now = player.get(strayed_pets);
  if (now == all.strayed) return;
  const auto kind_of = [](Object pet) { return cat("stray ", pet.id()); };
  for (const Object pet : all.strayed)
    if (!std::ranges::count(now, pet)) all.texts.erase(kind_of(pet));
  for (const Object pet : now)
    if (pet && !std::ranges::count(all.strayed, pet))
      all.texts[kind_of(pet)] = cat("your ", called(pet), " has fallen behind, at ", node_at(pet.pos()));
  all.strayed = now;
}

// A friend may have dug away their bed, and who takes their own along may have another at home. Of land where nobody
// is, nothing is loaded for that.
void notice_home(Player player, Noticed& all) {
  Metadata& homes = known_homes();
  const std::string name = player.name();
  const auto known = read_pos(homes.text(name));
  if (known && !is_active(node_at(*known)) && !lies_in_bed(player)) return;
  const auto home = home_of(player);
  const std::string now = home ? pos_text(*home) : "";
  if (now == homes.text(name)) return;
  homes.set(name, now);
  if (known && !home)
    all.texts[told_of_home] = cat("your home at ", node_at(*known), " is gone: you wouldn't come back to life there");
}

void notice_wear(Player player, Noticed& all) {
  const Inventory& inventory = player.inventory();
  for (const Name list : inventory.lists())
    for (const ItemStack& stack : inventory.list(list))
      if (stack.wear > nearly_broken) all.worn_down.insert(item_called(stack));
}

}  // namespace

void notice(Player player) {
  constexpr double beside = 4;  // who was carried away has only left it behind
  constexpr Micros blow = 500'000;
  Noticed& all = player.get(noticed);
  notice_finds(player, all);
  notice_wear(player, all);
  forget_gone_loss(player);
  notice_home(player, all);
  notice_pets(player, all);
  notice_strays(player, all);
  const ItemStack in_hand = player.wielded();
  const std::string held = called(in_hand);
  constexpr int empty = 65535;
  if (const Text* filled_by = in_hand.wear >= empty ? in_hand.def().fields[battery] : nullptr)
    all.texts["battery"] = cat("its battery is empty: ", *filled_by);
  for (const OverView& seen : over_view(player))
    if (is_text(seen) && !contains(held, seen.words)) all.texts[sans_numbers(seen.words)] = seen.words;
  const Seat seat = std::exchange(all.seat, seat_of(player));
  if (seat.object && all.seat.object == seat.object && all.seat.health < seat.health) all.hurt_mount = step_time();
  if (seat.name.empty() || all.seat.object) return;
  const bool dies = seat.object && is_creature(seat.object) && health_of(seat.object) <= 0,
             is_own_blow = all.struck_seat && step_time() - *all.struck_seat < blow,
             breaks = !seat.object && !is_own_blow && distance(player.pos(), seat.pos) < beside;
  if (!dies && !breaks) return;
  const std::string end = cat("your ", seat.name, dies ? cat(" dies", cause_words(player, seat.object)) : " breaks");
  all.texts[end] = end;
  if (breaks) all.broken_seat = seat.name;
}
void notice(Player player, const std::string& words) { player.get(noticed).texts[words] = words; }
void notice_blow(Player player, const Pointed& what) {
  if (what.target() && what.target() == player.parent()) player.get(noticed).struck_seat = step_time();
}
std::optional<double> since_wound_of_mount(Player player) {
  const auto hurt = player.get(noticed).hurt_mount;
  return hurt ? std::optional(static_cast<double>(step_time() - *hurt) / 1e6) : std::nullopt;
}
std::string broken_seat(Player player) { return player.get(noticed).broken_seat; }
std::string death_of_pet(Player player) {
  const std::string& pet = player.get(noticed).fallen_beside;
  return pet.empty() ? "" : cat("the death of your ", pet);
}
std::map<std::string, std::string> take_noticed(Player player) {
  Noticed& all = player.get(noticed);
  all.fallen_beside.clear();
  all.broken_seat.clear();
  all.worn_down.clear();
  all.fallen.clear();
  return std::exchange(all.texts, {});
}

std::set<std::string> pictures_over_view(Player player) {
  std::set<std::string> pictures;
  for (const auto& [_, element] : hud_of(player))
    if (element.kind == HudElement::image) pictures.insert(words_of_sign(element));
  pictures.erase("");
  return pictures;
}

bool runs_on_rails(Object cart) { return cart && cart.def() && cart.def()->fields[needs_rails]; }
static Pos push_of(Player player) {
  const Vec look = player.look_dir();
  return std::abs(look.x) > std::abs(look.z) ? Pos{look.x > 0 ? 1 : -1, 0, 0} : Pos{0, 0, look.z > 0 ? 1 : -1};
}
bool is_pushed_aside(Player player, Vec cart) {
  const Pos at = node_at(cart), ahead = push_of(player), aside{ahead.z, 0, ahead.x};
  const auto lead = [at](Pos way) {
    for (const Pos next : {at + way, at - way})
      for (const int up : {-1, 0, 1})
        if (group(get_node(next.above(up)), "rail")) return true;
    return false;
  };
  return lead(aside) && !lead(ahead);
}
std::string buffer_before(Player player, Vec cart) {
  const Pos next = node_at(cart) + push_of(player);
  return def_at(next).walkable ? cat(called_at(next), " at ", next) : "the end of its rails";
}

bool was_held(const Moment& since, const std::string& words) {
  return std::ranges::any_of(since.held_since, [&](const auto& held) {
    return contains(held.first, words) || contains(held.second, words);
  });
}

std::vector<std::string> news_since(const Moment& before, const Moment& now, bool strains) {
  constexpr double seconds_of_day = 86400, longest_nap = 0.02;  // days
  std::vector<std::string> lines;
  tell_region(lines, before, now);
  tell_finds(lines, before, now);
  tell_worn_out(lines, before, now, strains);
  tell_worn_armor(lines, before, now);
  const bool is_swapped = before.slot == now.slot && !before.held_kind.empty() && !now.held_kind.empty();
  if (is_swapped && sans_numbers(before.held_kind) != sans_numbers(now.held_kind))
    lines.push_back(held_words(before, now));  // such as a lamp that goes out
  if (now.health <= 0 && before.health > 0) lines.push_back(cat("you died at ", place_text(now.pos)));
  const auto wound = since_wound(now.player);
  const bool loses = now.health < before.health;  // then also by what they did in that very moment
  const double since = now.age - before.age + (loses ? 0.01 : -0.01);
  const std::vector<Object> wounding = wounding_attackers(now.player, since);
  const std::string by = wound && *wound < since ? attacker_words(now, wounding) : "";
  const bool has_escaped = now.escapes != before.escapes && now.health > 0 && now.health >= before.health;
  if (has_escaped)
    lines.push_back(cat("health ", rounded(now.health), " of ", now.player.hp_max(), " after a deadly blow",
        attacker_words(now, attackers(now.player, since))));
  else if (loses || !by.empty())
    lines.push_back(
        cat("health ", rounded(now.health), " of ", now.player.hp_max(), loses ? "" : " after a wound", by));
  if (now.health > 0 && !has_escaped)
    for (const Object attacker : attackers(now.player, since))  // their armour wears out, and they are pushed about
      if (attacker != now.player && !std::ranges::count(wounding, attacker))
        lines.push_back(cat(called(attacker), " strikes, ", direction_words(now.player, attacker.pos() - now.pos),
            ", and doesn't wound you"));
  if (now.mount && now.mount == before.mount && now.health_of_mount < before.health_of_mount)
    lines.push_back(cat("your ", now.seat, ": health ", rounded(std::max(now.health_of_mount, 0.0)),
        cause_words(now.player, now.mount)));
  if (before.buried_in.empty() && !now.buried_in.empty())
    lines.push_back(cat(now.buried_in, " has buried you: ", way_out_of(now.player, now.buried_in)));
  const bool is_late = now.health > 0 && must_rise(now.player);
  if (now.breath < before.breath || is_late)
    lines.push_back(cat("breath ", rounded(now.breath), " of ", now.player.properties().breath_max,
        is_late ? ": the way up takes all of it, so come up at once" : ""));
  for (const auto& [kind, words] : now.texts)  // what one holds isn't new to anybody
    if (!before.texts.contains(kind) && !contains(now.held, words) && !was_held(before, words)) lines.push_back(words);
  const double passed = (now.age - before.age) * settings().number("time_speed", 72) / seconds_of_day;
  const bool has_slept = now.days - before.days > passed + longest_nap;
  if (has_slept && is_morning(now.days) && !is_morning(before.days)) lines.push_back("it is morning");
  return lines;
}

std::vector<std::string> outcome_since(const Moment& before, const Moment& now) {
  std::vector<std::string> lines;
  const Pos under = now.aim.under, above = now.aim.above;
  const bool is_one_door =  // who stands in its place sees both of its halves
      under.x == above.x && under.z == above.z && is_door(def_at(under)) && is_door(def_at(above));
  if (now.aim.kind == Pointed::node)
    for (const bool is_under : {true, false}) {
      if (!is_under && is_one_door) break;
      tell_node(lines, is_under ? now.aim.under : now.aim.above, is_under ? before.under : before.above,
          is_under ? now.under : now.above, before.is_barred && !now.is_barred);
    }
  // Such as the food on a campfire. Who takes something out of a frame may hang up there what they hold.
  const bool shows_other =
      before.under.name == now.under.name && contains(now.shown, "\"") &&
      sans_numbers(before.shown) != sans_numbers(now.shown);
  if (shows_other) lines.push_back(now.shown);
  tell_target(lines, before, now);
  constexpr double height = 3;  // of a golem, whose blocks are gone then
  if (now.aim.kind == Pointed::node && is_nothing(now.under) && !is_nothing(before.under))
    for (const auto& [id, thing] : now.near)
      if (!before.near.contains(id) && thing.is_creature && distance(thing.pos, now.aim.above) < height)
        lines.push_back(cat(thing.name, " appears"));
  if (now.held != before.held)  // such as a boat, or a cart on its rails
    for (const auto& [id, thing] : now.near)
      if (!before.near.contains(id) && thing.name == before.held_kind && is_at_rest(Object(id)))
        lines.push_back(cat(thing.name, " appears", is_under_water(thing.pos) ? " under water" : ""));
  if (now.held != before.held) lines.push_back(held_words(before, now));
  else if (now.held_looks != before.held_looks) lines.push_back(cat("your ", now.held_kind, " changes"));
  tell_finds(lines, before, now);
  for (const auto& [id, words] : now.bars)
    if (const auto old = before.bars.find(id); old == before.bars.end() || old->second != words) lines.push_back(words);
  if (now.form != before.form) lines.push_back(now.form.empty() ? "the form closes" : cat("form ", quoted(now.form)));
  if (now.seat != before.seat) {
    const Object seat = now.player.parent();
    const char* way =
        now.seat == "Cart"
            ? "look along the track, and hit cart pushes it; keys left or keys right turns off at a junction"
        : is_creature(seat)
            ? "keys up sets out, and turn steers it, if it can be steered"
            : "keys up sets out, and keys left and right steer it, if it can be steered";
    const std::string cargo =
        fit("chest", now.seat) == Fit::no ? "" : cat("; keys sneak; aim ", lower(now.seat), "; place opens its chest");
    const std::string others = seat ? told_riders(seat, now.player) : "";  // a friend finds no free seat then
    lines.push_back(
        !seat ? cat("you get off: ", before.seat)
        : def_at(node_at(now.eyes)).drowning > 0 && !is_creature(seat)
            ? cat("you ride: ", now.seat, sunken_seat)
            : cat("you ride: ", now.seat, ", which faces ", compass_text(seat.yaw()), "; ", way, cargo,
                  others.empty() ? "" : cat("; ", others, ", too")));
  }
  if (now.is_in_bed && !before.is_in_bed && now.form.empty())
    lines.push_back(cat("you lie in bed; wait lets the night pass", players().size() > 1 ? " once all are in bed" : "",
        ", place gets you up"));
  const double way = distance(before.eyes, now.eyes),
               flight = std::max(before.speed, now.speed) * (now.age - before.age);
  const bool swims = is_swum_in(def_at(node_at(now.pos))), rides = !now.seat.empty() && now.seat == before.seat,
             flies = before.speed > 1 && way < 1 + flight;
  const bool drifts = (swims || rides || flies) && now.age > before.age,  // whatever one does there
      is_carried = now.times_carried != before.times_carried;
  if (way > 1 && (!drifts || is_carried)) lines.push_back(where_words(now.player));
  const Moment::Target &old = before.target, &target = now.target;
  if (lines.empty() && !target.name.empty() &&
      !std::ranges::equal(target.textures, old.textures))  // such as a furnace that burns
    lines.push_back(target.name + " looks different now");
  if (lines.empty())  // such as of a potion in creative mode, or why one can't sleep
    std::ranges::set_difference(now.signs, before.signs, std::back_inserter(lines));
  if (lines.empty())  // such as a bobber, and in creative mode a boat
    for (const auto& [id, thing] : now.near) {
      const bool comes_by_itself = thing.is_creature && distance(thing.pos, before.aim.above) > at_hand;
      const double away = std::min(thing.away, distance(now.eyes, thing.pos));  // an arrow may fly upwards
      const bool is_within_arm = away < std::max(arm, reach(now.player) + 1);   // longer ones in creative mode
      if (!before.near.contains(id) && is_within_arm && !comes_by_itself) lines.push_back(cat(thing.name, " appears"));
    }
  const auto count_of = [](const auto& afloat, const std::string& name) {
    return std::ranges::count_if(afloat, [&](const auto& thing) { return thing.second == name; });
  };
  if (lines.empty())  // such as a bobber that is reeled in, but no clock in a frame, of which the hand moves on
    for (const auto& [id, name] : before.afloat)
      if (!now.afloat.contains(id) && !now.near.contains(id) &&
          count_of(now.afloat, name) < count_of(before.afloat, name))
        lines.push_back(cat(name, " is gone"));
  if (lines.empty() || before.held_kind != now.held_kind) tell_around(lines, before, now);
  tell_portal(lines, before, now);
  if (lines.empty() && !before.content.empty() && now.content.empty())  // and a friend has it before one sees it
    lines.push_back(cat(before.content, " comes out"));
  if (lines.empty()) lines.assign(now.sentences.begin(), now.sentences.end());  // why not, once more
  return lines;
}

}  // namespace engine
