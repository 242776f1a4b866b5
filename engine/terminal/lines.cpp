// What is typed in the terminal: one table of lines, each with what it answers.
#include <algorithm>
#include <cmath>
#include <map>
#include <span>
#include <stdexcept>
#include "engine/base/clock.h"
#include "engine/base/interrupt.h"
#include "engine/base/log_reader.h"
#include "engine/base/random.h"
#include "engine/client/hud.h"
#include "engine/client/records.h"
#include "engine/mapgen/mapgen.h"
#include "engine/server/commands.h"
#include "engine/server/play.h"
#include "engine/server/steps.h"
#include "engine/terminal/approach.h"
#include "engine/terminal/called.h"
#include "engine/terminal/draw_form.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/hand.h"
#include "engine/terminal/look.h"
#include "engine/terminal/picture.h"
#include "engine/terminal/walk.h"
#include "engine/terminal/words.h"

namespace engine {
namespace {

constexpr double longest_step = 60;  // s
constexpr const char* key_names[] = {"up", "down", "left", "right", "jump", "sneak", "aux1", "dig", "place", "zoom"};
struct Face {
  const char* name;
  Pos side;
};
constexpr Face faces[] = {{"+x", {1, 0, 0}}, {"-x", {-1, 0, 0}}, {"+y", {0, 1, 0}}, {"-y", {0, -1, 0}},
    {"+z", {0, 0, 1}}, {"-z", {0, 0, -1}}};

std::string lines_of(const std::vector<std::string>& lines, const char* none) {
  return lines.empty() ? none : join(lines, "\n");
}

std::string node_line(Pos pos) {
  const Node node = force_node(pos);
  return cat(
      "node ", pos, " ", quoted(node.name.str()), " light ", light_at(pos).value_or(0), " byte ", int(node.byte));
}
// What there is to see of one moment: what somebody does is told by what has changed in it.
struct Moment {
  std::string held, form, target;
  std::map<int, std::string> bars;
  Vec pos;
  Node under{}, above{};
  double health = 0;

  Moment(Hand& hand, const Pointed& what)
      : held(called(hand.player().wielded())), form(hand.form_name()), pos(hand.player().pos()) {
    for (const OverView& seen : over_view(hand.player()))
      if (seen.is_bar && !seen.words.starts_with("health") && !seen.words.starts_with("breath"))
        bars[seen.id] = seen.words;  // those two are told by themselves
    if (what.kind == Pointed::node) {
      under = get_node(what.under);
      above = get_node(what.above);
    }
    if (const Object object = what.target()) {
      target = called(object);
      health = health_of(object);
    }
  }
};

void tell_change(std::vector<std::string>& lines, Pos pos, const Node& before, const Node& now) {
  const std::string name = called(now.name);
  if (before.name == now.name && before.byte == now.byte) return;
  lines.push_back(called(before.name) == name ? cat(name, " at ", pos, " changes") : cat(name, " at ", pos));
}

// Does something and tells what became of what was aimed at, of the hand, the bars and the open form.
template <class F> std::string changes(Hand& hand, F act) {
  const Pointed what = hand.target();
  const Moment before(hand, what);
  act();
  const Moment after(hand, what);
  std::vector<std::string> lines;
  if (what.kind == Pointed::node) {
    tell_change(lines, what.under, before.under, after.under);
    tell_change(lines, what.above, before.above, after.above);
  }
  if (!before.target.empty() && (after.target.empty() || after.health <= 0))
    lines.push_back(cat(before.target, before.health > 0 ? " dies" : " is gone"));
  else if (after.health != before.health) lines.push_back(cat(after.target, " health ", rounded(after.health)));
  if (after.held != before.held) lines.push_back(cat("in the hand: ", after.held));
  for (const auto& [id, words] : after.bars)
    if (const auto old = before.bars.find(id); old == before.bars.end() || old->second != words) lines.push_back(words);
  if (after.form != before.form)
    lines.push_back(after.form.empty() ? "the form closes" : cat("form ", quoted(after.form)));
  if (distance(before.pos, after.pos) > 1) lines.push_back(where_words(hand.player()));
  return lines_of(
      lines, what.kind == Pointed::nothing ? "nothing changes; you aim at nothing within reach" : "nothing changes");
}

// Forgets what was aimed at: the look decides again.
void look_again(Hand& hand) try {
  const Player player = hand.player();
  hand.turn(player.look_yaw() * degrees, player.look_pitch() * degrees);
} catch (const std::runtime_error&) {  // they have left
}

// Who was carried away no longer aims at what they did.
void forget_far_aim(Hand& hand) try {
  if (!refuse_pointing(hand.player(), hand.target()).empty()) look_again(hand);
} catch (const std::runtime_error&) {  // nobody has joined
}

std::string aimed(Hand& hand) { return aim_words(hand.target()); }

// Hands don't aim at liquids, and some buckets look for them by themselves: then a look at them is enough.
std::optional<std::string> look_into_liquid(Hand& hand, Pos pos) {
  constexpr double below_surface = 0.4;
  const Player player = hand.player();
  const ItemStack held = player.wielded();
  const ItemDef& there = def_at(pos);
  const ItemDef& pointer = held.empty() ? hand_of(player).def() : held.def();
  if (there.liquid == Liquid::none || can_aim_at(there, pointer)) return {};
  const Vec way = normalize(Vec(pos) + Vec{0, below_surface, 0} - player.eye_pos());
  hand.turn(yaw_of(way) * degrees, -std::asin(way.y) * degrees);
  return cat("looks at ", called(there.name), " at ", pos);
}

std::string rest_of(Words& words) {
  std::string rest;
  while (words.left()) rest += (rest.empty() ? "" : " ") + words.word("NAME");
  return rest;
}

// Whether a place there would wall in one's own head.
bool is_before_own_head(Hand& hand) {
  const Pointed what = hand.target();
  return what.kind == Pointed::node && what.above == node_at(hand.player().eye_pos());
}

// The nearest thing within reach that is called so. Who holds a node looks for one beside which it has room.
std::string aim_at_name(Hand& hand, const std::string& wanted) {
  const Player player = hand.player();
  const bool is_builder = !player.wielded().empty() && player.wielded().def().kind == ItemKind::node;
  if (is_builder)
    for (const Pointed& thing : things_called(player, wanted, static_cast<int>(reach(player)) + 1))
      if (look_at(hand, thing) && !is_before_own_head(hand)) return aimed(hand);
  for (const Pointed& thing : things_called(player, wanted, static_cast<int>(reach(player)) + 1)) {
    if (look_at(hand, thing)) return aimed(hand);
    if (thing.kind != Pointed::node || !can_see(player, thing)) continue;
    if (const auto seen = look_into_liquid(hand, thing.under)) return *seen;
  }
  if (find_in_sight(player, wanted)) refuse(cat("no ", wanted, " is within reach; try walk ", wanted));
  refuse(cat("no ", wanted, " can be seen from here"));
}

std::string aim(Hand& hand, Words& words) {
  const std::string first = words.word("X Y Z, or the name of a thing,");
  if (first == "object" && words.left()) {
    const int id = words.whole("ID");
    const Object object(static_cast<std::uint64_t>(id));
    if (!object) refuse(cat("there is no object ", id));
    hand.aim(object);
    return aimed(hand);
  }
  if (!read_number(first)) {
    const std::string more = rest_of(words);
    return aim_at_name(hand, more.empty() ? first : cat(first, " ", more));
  }
  const double y = words.number("Y"), z = words.number("Z");
  const Pos pos = node_at({*read_number(first), y, z});
  Pos side{0, 0, 0};
  if (words.left()) {
    const std::string name = words.word("the face");
    const Face* face = std::find_if(std::begin(faces), std::end(faces), [&](const Face& f) { return f.name == name; });
    if (face == std::end(faces)) refuse(cat("a face is one of +x -x +y -y +z -z, not \"", name, "\""));
    side = face->side;
  }
  force_node(pos);
  if (const auto seen = look_into_liquid(hand, pos)) return *seen;
  hand.aim(pos, side);
  return aimed(hand);
}

// To a direction of the compass, or from where one looks now.
std::string turn(Hand& hand, Words& words) {
  struct Way {
    const char* name;
    double yaw;
  };
  constexpr Way compass[] = {{"north", 0}, {"north-west", 45}, {"west", 90}, {"south-west", 135}, {"south", 180},
      {"south-east", 225}, {"east", 270}, {"north-east", 315}};
  constexpr Way sides[] = {{"left", 90}, {"right", -90}, {"back", 180}};
  const std::string where = words.word("YAW, or a direction such as north, left or down,");
  const auto named = [&](const Way& way) { return way.name == where; };
  const double yaw = hand.player().look_yaw() * degrees, pitch = hand.player().look_pitch() * degrees;
  if (const Way* way = std::ranges::find_if(compass, named); way != std::end(compass)) {
    hand.turn(way->yaw, words.left() ? words.number("PITCH") : 0);
  } else if (const Way* side = std::ranges::find_if(sides, named); side != std::end(sides)) {
    const double by = words.left() ? std::copysign(words.number("DEGREES"), side->yaw) : side->yaw;
    hand.turn(yaw + by, pitch);
  } else if (where == "up" || where == "down") {
    const double by = words.left() ? words.number("DEGREES") : 30;
    hand.turn(yaw, pitch + (where == "up" ? -by : by));
  } else {
    const auto number = read_number(where);
    if (!number)
      refuse(cat("\"", where,
          "\" is no direction: north north-west ... left right back up down, or degrees to the left from north"));
    hand.turn(*number, words.left() ? words.number("PITCH") : 0);
  }
  return cat(where_words(hand.player()), "; ", aimed(hand));
}

// Where somebody has come to, when it isn't a good place.
std::string standing(Player player) {
  constexpr int deepest = 100;
  const Pos head = node_at(player.eye_pos()), feet = node_at(player.pos() + Vec{0, 0.1, 0});
  if (def_at(head).walkable) return cat(", inside ", called(node_name(head)));
  if (def_at(feet).liquid != Liquid::none) return cat(", in ", called(node_name(feet)));
  int down = 1;
  while (down < deepest && !def_at(feet.below(down)).walkable && def_at(feet.below(down)).liquid == Liquid::none) {
    ++down;
    force_node(feet.below(down));
  }
  return down < 3 ? "" : cat(", in the air, ", down == deepest ? "far" : number_text(down - 1), " above the ground");
}
std::string go(Hand& hand, Words& words) {
  if (words.left() == 2) {
    const int x = words.whole("X");
    hand.go(x, words.whole("Z"));
  } else {
    hand.go(words.vec());
  }
  return cat("at ", place_text(hand.player().pos()), standing(hand.player()));
}

// Up to the nearest thing that is called so.
std::string walk_to(Hand& hand, const std::string& wanted) {
  const Approach done = approach(hand, wanted);
  const std::string stopped = done.stopped_by.empty() ? "" : cat("; stopped by ", done.stopped_by);
  return cat(where_words(hand.player()), stopped, "; ", done.is_too_far ? "it is still out of reach" : aimed(hand));
}

// The key that leads there.
std::optional<Key> key_towards(const std::string& way) {
  if (way == "ahead" || way == "forward") return Key::up;
  if (way == "back") return Key::down;
  if (way == "left") return Key::left;
  if (way == "right") return Key::right;
  return {};
}

// "walk 3 back" and "walk back 3" are one.
std::string walk(Hand& hand, Words& words) {
  const std::string first = words.word("NODES");
  auto nodes = read_number(first);
  auto key = key_towards(first);
  if (!nodes && !key) {
    const std::string more = rest_of(words);
    return walk_to(hand, more.empty() ? first : cat(first, " ", more));
  }
  if (!nodes) nodes = words.left() ? words.number("NODES") : 1;
  else key = key_towards(words.left() ? words.word("the way") : "ahead");
  if (!(*nodes > 0 && *nodes <= 200)) refuse("NODES must be 1 to 200");
  if (!key) refuse("one walks ahead, back, left or right");
  const Walk done = engine::walk(hand, *nodes, *key);
  return cat(where_words(hand.player()), done.stopped_by.empty() ? "" : cat("; stopped by ", done.stopped_by));
}

std::string keys(Hand& hand, Words& words) {
  Controls controls;
  std::string names;
  while (words.left()) {
    const std::string name = words.word("KEY");
    const auto key = std::find_if(std::begin(key_names), std::end(key_names), [&](const char* known) {
      return known == name;
    });
    if (key == std::end(key_names))
      refuse(cat("there is no key \"", name, "\": up down left right jump sneak aux1 dig place zoom"));
    controls.set(static_cast<Key>(key - std::begin(key_names)));
    names += " " + name;
  }
  hand.keys(controls);
  return cat("keys", names.empty() ? " none" : names);
}

std::string stacks(Hand& hand, Words& words) {
  const std::string list = words.left() ? words.word("LIST") : "main";
  const std::vector<ItemStack> all = hand.stacks(list_called(hand.player(), list));
  std::vector<std::string> lines;
  for (std::size_t i = 0; i < all.size(); ++i)
    if (!all[i].empty()) lines.push_back(cat(list, " ", i + 1, ": ", with_name(all[i])));
  return lines_of(lines, cat(list, " empty, ", all.size(), " slots").c_str());
}

std::string about(const ItemStack& stack) {
  return stack.empty() ? "there is nothing" : plain_text(stack.description());
}

std::string tips(Hand& hand, Words& words) {
  if (!words.left()) return about(hand.player().wielded());
  const std::string list = words.word("LIST");
  const int slot = words.whole("SLOT");
  const std::vector<ItemStack> all = hand.stacks(list_called(hand.player(), list));
  if (slot < 1 || slot > std::ssize(all)) refuse(cat(list, " has the slots 1 to ", all.size()));
  return about(all[static_cast<std::size_t>(slot) - 1]);
}

std::string move(Hand& hand, Words& words) {
  const std::string from = list_called(hand.player(), words.word("LIST"));
  const int from_slot = words.whole("SLOT");
  if (!words.left()) return cat("moved ", hand.move(from, from_slot));
  const std::string to = list_called(hand.player(), words.word("LIST"));
  const int to_slot = words.whole("SLOT"), count = words.left() ? words.whole("COUNT") : 0;
  return cat("moved ", hand.move(from, from_slot, to, to_slot, count));
}

std::string dig(Hand& hand, Words& words) {
  const bool now = words.left();
  if (now && words.word("now") != "now") refuse("write dig or dig now");
  const Pointed what = hand.target();
  const std::string name = called(node_name(what.under));
  const double before = exact_world_age();
  const bool is_dug = now ? hand.dig_now() : hand.dig();
  if (hand.player().health() <= 0) return "you die";
  if (!is_dug) refuse(cat(name, " at ", what.under, " can't be dug"));
  return cat("dug ", name, " at ", what.under, " in ", rounded(exact_world_age() - before), " s; ", aimed(hand));
}

std::string press(Hand& hand, Words& words) {
  const auto fields = fields_entered(visible_form(hand.player()), words);
  const bool was_open = !hand.form_name().empty();
  hand.press(fields);
  if (!hand.form_name().empty()) return cat("form ", quoted(hand.form_name()));
  return was_open ? "the form closes" : "pressed";
}

std::string remembered(Words& words) {
  const Pos pos = words.pos();
  force_node(pos);
  std::vector<std::string> lines;
  if (has_meta(pos)) {
    for (const auto& [key, text] : meta(pos).fields())
      lines.push_back(cat("meta ", pos, " ", quoted(key), " ", quoted(plain_text(text))));
    const Inventory& inventory = engine::inventory(pos);
    for (const Name list : inventory.lists()) {
      lines.push_back(cat("list node:", pos.x, ",", pos.y, ",", pos.z, ":", list, " ", inventory.size(list), " slots"));
      for (int slot = 1; slot <= inventory.size(list); ++slot)
        if (const ItemStack& stack = inventory.at(list, slot); !stack.empty())
          lines.push_back(cat("  ", slot, ": ", with_name(stack)));
    }
  }
  if (const auto timer = timer_at(pos))
    lines.push_back(cat("timer ", rounded(timer->elapsed), " of ", rounded(timer->timeout), " s"));
  return lines_of(lines, cat("meta ", pos, " none").c_str());
}

std::string count(Words& words) {
  const Pos a = words.pos(), b = words.pos();
  const Name name(words.word("NAME"));
  const Pos low = low_corner(a, b), high = high_corner(a, b);
  if ((high.x - low.x + 1.0) * (high.y - low.y + 1.0) * (high.z - low.z + 1.0) > 1e8) refuse("that area is too large");
  for (int x = low.x; x < high.x + 16; x += 16)
    for (int y = low.y; y < high.y + 16; y += 16)
      for (int z = low.z; z < high.z + 16; z += 16) {
        if (interrupted) refuse("interrupted");
        force_node({std::min(x, high.x), std::min(y, high.y), std::min(z, high.z)});
      }
  return cat("count ", count_nodes(a, b, {name}));
}

std::string set(Words& words) {
  const Pos pos = words.pos();
  const Name name(words.word("NAME"));
  const ItemDef* def = find_item(name);
  if (!def || def->kind != ItemKind::node) refuse(cat("there is no node \"", name, "\""));
  Byte byte{};
  if (words.left()) {
    const int given = words.whole("BYTE");
    if (given < 0 || given > 255) refuse("BYTE must be 0 to 255");
    byte = given;
  }
  force_node(pos);
  if (!set_node(pos, {name, byte})) refuse(cat(pos, " lies outside the world"));
  return node_line(pos);
}

std::string objects(Hand& hand, Words& words) {
  const double radius = words.left() ? words.number("RADIUS") : 16;
  const Vec here = hand.player().pos();
  std::vector<Object> near;
  for (const Object object : objects_near(here, radius))
    if (can_be_seen(object)) near.push_back(object);
  std::ranges::stable_sort(near, {}, [&](Object object) { return distance(here, object.pos()); });
  std::vector<std::string> lines;
  for (const Object object : near) {
    const std::string tag = one_line(object.properties().nametag.str());
    lines.push_back(cat("object ", object.id(), " ", with_name(object),
        tag.empty() || tag == object.name() ? "" : cat(" \"", tag, "\""), " at ", place_text(object.pos()), ", ",
        rounded(distance(here, object.pos())), " away, health ", rounded(health_of(object)), ", facing ",
        compass_text(object.yaw())));
  }
  return lines_of(lines, "no objects");
}

constexpr const char* hud_kinds[] = {"image", "text", "statbar", "waypoint", "inventory", "compass", "minimap"};
std::string hud(Hand& hand) {
  std::vector<std::string> lines;
  for (const auto& [id, e] : hud_of(hand.player())) {
    if (!is_visible(e)) continue;
    std::string line = cat("hud ", id, " ", hud_kinds[e.kind], " ", quoted(plain_text(e.content)), " number ", e.number,
        " at ", e.x, ",", e.y);
    if (e.kind == HudElement::waypoint) line += cat(" world ", place_text(e.world_pos));
    if (!e.name.empty()) line += cat(" name ", quoted(plain_text(e.name)));
    lines.push_back(line);
  }
  return lines_of(lines, "no hud");
}

// "gain 0.0143" is "gain 0", since nobody hears the difference.
std::string with_short_gain(const std::string& line) {
  constexpr std::string_view word = " gain ";
  const std::size_t at = line.find(word);
  if (at == line.npos) return line;
  const std::size_t from = at + word.size(), end = std::min(line.find(' ', from), line.size());
  const auto gain = read_number(line.substr(from, end - from));
  return gain ? cat(line.substr(0, from), std::round(*gain * 100) / 100, line.substr(end)) : line;
}

// What is heard again and again stands there once, with the place where it was last.
std::string heard(Hand& hand) {
  struct Heard {
    std::string what, where;
    int times = 0;
  };
  std::vector<Heard> all;
  for (const std::string& effect : hand.heard()) {
    const std::string line = with_short_gain(effect);
    const std::size_t end = std::min({line.find(" at ("), line.find(" id "), line.size()});
    const auto place =
        line.compare(end, 4, " at ") == 0
            ? read_pos(line.substr(end + 4, line.find(')', end) - end - 3))
            : std::nullopt;
    auto same = std::ranges::find(all, line.substr(0, end), &Heard::what);
    if (same == all.end()) same = all.insert(same, Heard{line.substr(0, end), ""});
    if (place) same->where = cat(" at ", place_text(*place));
    ++same->times;
  }
  std::vector<std::string> lines;
  for (const Heard& h : all) lines.push_back(cat(h.what, h.where, h.times > 1 ? cat(" (", h.times, " times)") : ""));
  return lines_of(lines, "heard nothing");
}

std::string log(Words& words) {
  Level first = Level::error, last = Level::info;
  if (words.left()) {
    const std::string wanted = words.word("LEVEL");
    while (first <= Level::verbose && level_name(first) != wanted)
      first = static_cast<Level>(static_cast<int>(first) + 1);
    if (first > Level::verbose) refuse("LEVEL is one of error warning action info verbose");
    last = first;
  }
  std::vector<std::string> lines;
  for (const LogLine& line : take_log(first, last))
    lines.push_back(cat(level_name(line.level), ": ", plain_text(line.text)));
  return lines_of(lines, "no log lines");
}

std::string picture(Hand& hand, Words& words) {
  const std::string file = words.word("FILE.png");
  if (!file.ends_with(".png")) refuse("the name of a picture must end in .png");
  Picture picture = take_picture(hand.player(), 960, 540);
  if (hud_flags(hand.player()).crosshair) mark_middle(picture);
  if (!write_png(file, picture)) refuse(cat("the file ", file, " can't be written"));
  return cat("picture ", file);
}

std::string give(Hand& hand, Words& words) {
  std::string item = words.word("ITEM");
  while (words.left()) item += " " + words.word("ITEM");
  const ItemStack stack = ItemStack::read(item);
  if (stack.empty()) refuse(cat("\"", item, "\" is no item"));
  hand.give(stack);
  return cat("got ", with_name(stack));
}

// A blow or a shot takes a moment; then one sees what it did.
void hit(Hand& hand) {
  hand.hit();
  hand.wait(0.1);
}
void use(Hand& hand) {
  hand.use();
  hand.wait(0.1);
}

// What keeps the held node from being placed, such as a plant beside which one looks at the ground.
std::string in_the_way(Hand& hand) {
  const Pointed what = hand.target();
  if (what.kind != Pointed::node || hand.player().wielded().def().kind != ItemKind::node) return "";
  const bool goes_into_it = def_at(what.under).buildable_to;
  if (!goes_into_it && what.above == node_at(hand.player().eye_pos())) return "; your own head is in the way";
  if (goes_into_it || def_at(what.above).buildable_to) return "";
  return cat("; ", called(node_name(what.above)), " at ", what.above, " is in the way");
}

std::string place(Hand& hand, Words& words) {
  const std::optional<double> seconds = words.left() ? std::optional(words.number("SECONDS")) : std::nullopt;
  if (seconds && !(*seconds > 0 && *seconds <= 60)) refuse("SECONDS must be more than 0 and at most 60");
  const Pointed what = hand.target();
  const auto beside = [&] { return what.kind == Pointed::node ? node_name(what.above) : Name(); };
  const Name before = beside();
  const std::string told = changes(hand, [&] {
    if (seconds) hand.place(*seconds);
    else hand.place();
  });
  // What was placed stands before what was aimed at: the next click meets it.
  if (beside() != before) look_again(hand);
  const ItemDef& held = hand.player().wielded().def();
  if (seconds && told.starts_with("nothing changes") && held.groups["food"])
    return "nothing changes; eating takes hunger, two seconds, and a pause after the last meal";
  if (seconds || !told.starts_with("nothing changes")) return told;
  if (held.on_use && !held.on_place) return "nothing changes; try use";  // such as what is thrown
  return told == "nothing changes" ? told + in_the_way(hand) : told;
}

std::string form(Hand& hand) {
  const std::string name = hand.form_name();
  return cat(name.empty() ? "what you carry" : cat("form ", quoted(name)), "\n", draw_form(hand.player()));
}

// One row a line. `run` gets the words behind the first one, at most `most` of them.
struct Row {
  const char *name, *words, *does, *more;
  int most;
  std::string (*run)(Hand& hand, Words& words);
};
constexpr Row player_rows[] = {
    {"look", "", "shows what you see, where you are and what you aim at",
        "Under the picture stand the place, the direction, what the mark in the middle aims at, the time and the "
        "weather, what moves or lies near,\n"
        "the hotbar with > before what you hold, and your bars.",
        0, [](Hand& hand, Words&) { return look(hand.player(), hand.target(), screen()); }},
    {"turn", "WHERE [DEGREES]", "turns you: north, south-west, left, right, back, up, down",
        "turn left 20, turn down, turn east. Two numbers also do: degrees to the left from north, and downwards.", 2,
        turn},
    {"walk", "NODES | NAME", "walks so far, or up to the nearest thing called so; stops before danger",
        "walk 10, walk back 2, walk left 3, walk oak wood. Onto things that lie on the ground, so that you pick them "
        "up.",
        99, walk},
    {"aim", "NAME | X Y Z", "looks at the nearest thing within reach that is called so, or at a place",
        "aim wood, aim cow. With a place also the face: +x -x +y -y +z -z. Or: aim object ID, as `objects` lists them.",
        99, aim},
    {"dig", "", "digs what you aim at, for as long as it takes",
        "The left mouse button, held. dig now: at once, where that is allowed.", 1, dig},
    {"hit", "", "strikes what you aim at", "The left mouse button.", 0,
        [](Hand& hand, Words&) { return changes(hand, [&] { hit(hand); }); }},
    {"place", "[SECONDS]", "places what you hold, opens what you aim at; place 2 eats or drinks",
        "The right mouse button; with a time it is held for so long: place 2 also draws a bow.\n"
        "It opens doors and chests, gets you into beds and boats, and uses most tools.",
        1, place},
    {"use", "", "uses what you hold, where place doesn't",
        "The left mouse button with an item that has a use of its own.", 0,
        [](Hand& hand, Words&) { return changes(hand, [&] { use(hand); }); }},
    {"slot", "N", "takes a slot of your hotbar into the hand", "", 1,
        [](Hand& hand, Words& words) {
          const int slot = words.whole("N");
          hand.slot(slot);
          return cat("slot ", slot, " ", called(hand.player().wielded()));
        }},
    {"stacks", "[LIST]", "what you carry, or what another list holds",
        "A LIST is one that `form` shows, such as craft; also node:X,Y,Z:LIST and detached:NAME:LIST.", 1, stacks},
    {"tips", "[LIST SLOT]", "tells all about what you hold, or about what lies in a slot", "tips main 3", 2, tips},
    {"drop", "[COUNT]", "throws away what you hold", "", 1,
        [](Hand& hand, Words& words) {
          hand.drop(words.left() ? words.whole("COUNT") : 0);
          return cat("in the hand: ", called(hand.player().wielded()));
        }},
    {"form", "", "shows the open window, else what you carry and craft with",
        "In single-player time stands while you read it.", 0, [](Hand& hand, Words&) { return form(hand); }},
    {"press", "FIELD [VALUE] [...]", "presses a button or fills in a field, by its number or what stands on it",
        "press 3, press recipe book, press 5 \"some text\"; several fields at once: press 1 Ann 2 \"red\"", 99, press},
    {"move", "LIST SLOT [LIST SLOT [COUNT]]", "moves items to a slot, or across to the other list",
        "move main 1 craft 2 1 lays one item into the grid; move craftpreview 1 takes what it makes.", 5, move},
    {"close", "", "leaves the open window", "The escape key.", 0,
        [](Hand& hand, Words&) {
          hand.close();
          return std::string("closed");
        }},
    {"keys", "[KEY ...]", "holds these keys until the next keys: up down left right jump sneak aux1 dig place zoom",
        "up is forward; aux1 is the special key, which runs. "
        "Some seats are left by sneaking. keys alone lets go.",
        99, keys},
    {"say", "TEXT", "speaks, or gives a command such as /help", "The rest of the line as it stands.", 99, nullptr},
    {"wait", "SECONDS [STEP]", "lets time pass at once", "In steps of 0.1 s, unless told.", 2,
        [](Hand& hand, Words& words) {
          const double seconds = words.number("SECONDS"), step = words.left() ? words.number("STEP") : 0.1;
          if (step > longest_step) refuse(cat("STEP is at most ", longest_step));
          hand.wait(seconds, step);
          return cat("waited ", seconds, " s");
        }},
    {"pause", "", "time stands until you do something; again to go on", "Only in single-player.", 0,
        [](Hand&, Words&) { return std::string("here time only passes when a line takes some"); }},
    {"heard", "", "what there was to hear, and particles to see", "Since the last time.", 0,
        [](Hand& hand, Words&) { return heard(hand); }},
    {"objects", "[RADIUS]", "who and what is near, within 16 nodes unless told", "", 1, objects},
    {"picture", "FILE.png", "saves what you see as a picture", "", 1, picture},
    {"quit", "", "saves and leaves", "", 0,
        [](Hand&, Words&) {
          request_shutdown();
          return std::string("bye");
        }},
};
constexpr Row tester_rows[] = {
    {"go", "X Z | X Y Z", "takes you there at once, onto the ground unless a height is given", "", 3, go},
    {"give", "ITEM", "gives you an item: its name, or an item string in quotes", "", 99, give},
    {"set", "X Y Z NAME [BYTE]", "puts a node there", "", 5, [](Hand&, Words& words) { return set(words); }},
    {"node", "X Y Z", "what stands there", "node (0,8,0) NAME light 0 byte 0", 3,
        [](Hand&, Words& words) { return node_line(words.pos()); }},
    {"meta", "X Y Z", "what the node remembers, its lists and its timer", "", 3,
        [](Hand&, Words& words) { return remembered(words); }},
    {"count", "X Y Z X Y Z NAME", "how many nodes there are of a name or group:NAME", "", 7,
        [](Hand&, Words& words) { return count(words); }},
    {"hud", "", "what lies over the view", "", 0, [](Hand& hand, Words&) { return hud(hand); }},
    {"told", "", "chat lines since the last time", "", 0,
        [](Hand& hand, Words&) { return plain_text(lines_of(hand.told(), "told nothing")); }},
    {"log", "[LEVEL]", "log lines since the last time: error warning action info verbose",
        "Without a level all but verbose.", 1, [](Hand&, Words& words) { return log(words); }},
    {"clock", "TIME", "sets the time of day, 0 to 1", "", 1,
        [](Hand&, Words& words) {
          const double time = words.number("TIME");
          if (time < 0 || time >= 1) refuse("TIME must be 0 to 1");
          set_time_of_day(time);
          return cat("clock ", time, " day ", day_count());
        }},
    {"random", "SEED", "seeds the random numbers that the rules draw", "", 1,
        [](Hand&, Words& words) {
          const int seed = words.whole("SEED");
          seed_random(seed);
          seed_periodic(seed);
          return cat("random ", seed);
        }},
    {"join", "NAME", "a player joins; the next lines speak for them", "", 1,
        [](Hand& hand, Words& words) {
          const Player player = hand.join(words.word("NAME"));
          return cat("joined ", player.name(), " at ", place_text(player.pos()));
        }},
    {"leave", "", "this player leaves", "", 0,
        [](Hand& hand, Words&) {
          const std::string name = hand.player().name();
          hand.leave();
          return cat("left ", name);
        }},
    {"as", "NAME", "the next lines speak for this player", "", 1,
        [](Hand& hand, Words& words) {
          const std::string name = words.word("NAME");
          hand.as(name);
          return cat("as ", name);
        }},
    {"restart", "", "saves, stops and starts the same world again", "", 0,
        [](Hand& hand, Words&) {
          hand.restart();
          return std::string("restarted");
        }},
};

const Row* find_row(const std::string& name) {
  for (const std::span<const Row> rows : {std::span<const Row>(player_rows), std::span<const Row>(tester_rows)})
    for (const Row& row : rows)
      if (name == row.name) return &row;
  return nullptr;
}
std::string pattern(const Row& row) { return cat(row.name, *row.words ? " " : "", row.words); }

std::string help_for(std::span<const Row> rows) {
  constexpr std::size_t width = 24;
  std::string text;
  for (const Row& row : rows) {
    const std::string line = pattern(row);
    text += cat("\n  ", line, line.size() < width ? std::string(width - line.size(), ' ') : "  ", row.does);
  }
  return text;
}
std::string help(Words& words) {
  if (!words.left())
    return cat("What you can do:", help_for(player_rows), "\nFor builders and tests:", help_for(tester_rows),
        "\nhelp WORD tells more about one. Put a text with blanks into double quotes. # starts a comment.");
  const std::string name = words.word("WORD");
  const Row* row = find_row(name);
  if (!row) refuse(cat("there is no line \"", name, "\"; help lists them"));
  return cat(pattern(*row), ": ", row->does, *row->more ? "\n" : "", row->more);
}

}  // namespace

std::string quoted(std::string_view text) {
  if (!text.empty() && text.find_first_of(" \t\r\n\"#\\") == text.npos) return std::string(text);
  std::string all = "\"";
  for (const char c : text) {
    if (c == '"' || c == '\\') all += '\\';
    if (c == '\n') all += "\\n";
    else all += c;
  }
  return all + '"';
}

std::string Hand::line(const std::string& line) {
  const std::string_view trimmed = trim(line);
  const std::string_view first = trimmed.substr(0, trimmed.find_first_of(" \t#"));
  if (first.empty()) return "";
  if (first == "say") {
    const std::string answer = say(std::string(trim(trimmed.substr(first.size()))));
    return answer.empty() ? "said" : plain_text(answer);
  }
  Words words(trimmed);
  const std::string name = words.word("a line");
  if (name == "help") return help(words);
  const Row* row = find_row(name);
  if (!row) refuse(cat("there is no line \"", name, "\"; help lists them"));
  if (words.left() > row->most) refuse(cat("too much: write ", pattern(*row)));
  forget_far_aim(*this);
  return row->run(*this, words);
}

}  // namespace engine
