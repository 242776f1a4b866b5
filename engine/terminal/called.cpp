#include "engine/terminal/called.h"
#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <set>
#include "engine/base/per_game.h"
#include "engine/client/seen.h"
#include "engine/defs/harm.h"
#include "engine/items/packed.h"
#include "engine/server/inventory_actions.h"
#include "engine/server/play.h"
#include "engine/terminal/finding.h"
#include "engine/world/world.h"

namespace engine {
namespace {

// Of an entity, where its game gives them.
constexpr Field<Text> description{"description"};
constexpr Field<double> own_health{"health"};

// Items that are called alike are one thing in several states. The shortest name is the usual one.
struct CalledItems {
  std::map<std::string, std::string> usual_names;
  std::set<std::string> vague_titles;
};
PerGame<CalledItems> called_items;

std::string first_line(const std::string& text) { return text.substr(0, text.find('\n')); }

// What is cut from a block may be described by the name of that block: "core:marble_white stair".
std::string description_of(const ItemStack& stack) {
  const std::string words = first_line(plain_text(stack.short_description()));
  const std::size_t end = words.find(' ');
  const std::string block = words.substr(0, end);
  if (end == words.npos || !contains(block, ":") || !find_item(block)) return words;
  return words_in(block) + words.substr(end);
}

std::string title_of(const ItemDef& def) { return first_line(plain_text(def.description)); }
// "" when it only repeats the name, as the things of builders do.
std::string own_title(const ItemDef& def) {
  const std::string title = title_of(def);
  return title == def.name.str() ? "" : title;
}

const std::string& usual_name(const ItemDef& def) {
  std::map<std::string, std::string>& names = called_items->usual_names;
  if (names.empty())
    for (const ItemDef* item : all_items()) {
      if (item->groups["not_in_creative_inventory"]) continue;
      std::string& usual = names[title_of(*item)];
      if (usual.empty() || item->name.str().size() < usual.size()) usual = item->name.str();
    }
  return names[title_of(def)];
}

// "Block" says nothing where ladders, lamps and pipes are all called so.
bool says_nothing(const std::string& title) {
  constexpr std::size_t most = 3;
  std::set<std::string>& vague = called_items->vague_titles;
  if (vague.empty()) {
    vague.insert("");
    std::map<std::string, std::set<std::string>> kinds;
    for (const ItemDef* item : all_items()) {
      const std::string words = lower(words_in(item->name)), own = title_of(*item);
      if (item->kind == ItemKind::node && !contains(words, lower(own)))
        kinds[own].insert(words.substr(0, words.find(' ')));
    }
    for (const auto& [own, called_so] : kinds)
      if (called_so.size() > most && !contains(own, " ")) vague.insert(own);
  }
  return vague.contains(title);
}

bool is_number(std::string_view text) { return !text.empty() && text.find_first_not_of("0123456789") == text.npos; }

// "on" of a flashlight that shines, "loaded, enchanted", "27" of a clock; "" in the usual state.
std::string state_of(const ItemStack& stack) {
  const std::string &usual = usual_name(stack.def()), name = stack.name.str(), own = name.substr(name.find(':') + 1);
  if (const std::string number = own.substr(0, own.find('_')); is_number(number)) return number;  // of a compass
  if (usual.empty() || !name.starts_with(usual + "_")) return "";
  const std::string state = name.substr(usual.size() + 1);
  if (!contains(state, "_")) return state;
  std::string words;
  for (const std::string& part : split(state, "_")) {
    if (!find_item(cat(usual, "_", part))) return "";  // nothing that a player would know
    if (!is_number(part)) words += cat(words.empty() ? "" : ", ", part);
  }
  return words;
}

// "Black Bordure, Red Cross" on a banner: others see in its picture what only its tooltip says in words.
std::string painted_on(const ItemStack& stack) {
  if (stack.meta().text("layers").empty()) return "";
  std::vector<std::string> lines = split(plain_text(stack.description()), "\n");
  lines.erase(lines.begin());
  const std::string usual = plain_text(stack.def().description);
  std::erase_if(lines, [&](const std::string& line) { return contains(usual, line); });
  return join(lines, ", ");
}

// Forms that nobody carries have no description: the shapes of a wall, half a chest, a lamp that is lit. They are
// called as the item whose name theirs begins with, else as the one that they drop.
std::string form_called(const ItemDef& form) {
  const std::string name = form.name.str();
  std::string words;
  for (std::size_t end = name.rfind('_'); words.empty() && end != name.npos && end > name.find(':');
       end = name.rfind('_', end - 1))
    if (const ItemDef* usual = find_item(name.substr(0, end))) words = own_title(*usual);
  if (words.empty() && form.drop.kind == Drop::item)
    words = own_title(ItemStack::read(form.drop.item_text.str()).def());
  if (words.empty()) return words_in(form.name);
  const std::string last = name.substr(name.rfind('_') + 1);
  if (form.draw == Draw::plant && is_number(last)) return cat(words, " (", last, ")");  // how far it has grown
  for (const char* state : {"on", "burning"})
    if (contains(name + "_", cat("_", state, "_"))) return cat(words, " (", state, ")");
  return words;
}

// Nodes that show the items of a list, by a word in their name.
struct Showcase {
  std::string_view word;
  Name list;
};
constexpr Showcase showcases[] = {
    {"frame", "main"}, {"banner", "banner"}, {"armor_stand", "armor"}, {"campfire", "main"}};

std::string shown_by(Pos pos, std::string_view name) {
  for (const Showcase& c : showcases) {
    if (!contains(name, c.word) || !inventory(pos).has_list(c.list)) continue;
    std::vector<std::string> items;
    for (const ItemStack& item : inventory(pos).list(c.list))
      if (!item.empty()) items.push_back(called(item));
    return join(items, ", ");
  }
  if (contains(name, "sign")) return one_line(meta(pos).text("text"));
  const std::string& mob = meta(pos).text("Mob");  // turns in its cage
  return contains(name, "spawner") && !mob.empty() ? called(Name(mob)) : "";
}

// What hangs over it or is written on it.
std::string told_by(const Pointed& what) {
  if (const Object target = what.target()) {
    if (target[item_entity::itemstring]) return "";  // its tooltip
    const Properties& looks = target.properties();
    const std::string tag = one_line(looks.nametag.str()), info = one_line(looks.infotext.str());
    // And what its tooltip adds. That of a tool which somebody has named begins with its kind.
    const bool is_name = target[item_entity::itemstring] || contains(called(target), info.substr(0, info.find(" / ")));
    return !tag.empty() ? tag : is_name ? "" : info;
  }
  if (what.kind != Pointed::node || !has_meta(what.under)) return "";
  std::string info = one_line(meta(what.under).text("infotext"));
  if (info.size() > 2 && info.starts_with('"') && info.ends_with('"')) info = info.substr(1, info.size() - 2);
  return info.empty() ? shown_by(what.under, node_name(what.under).text()) : info;
}

}  // namespace

bool is_open_door(Pos pos) {
  const ItemDef& def = def_at(pos);
  if (!is_door(def)) return false;
  if (contains(def.name.text(), "_open")) return true;
  return has_meta(pos) && read_whole(meta(pos).text("state")).value_or(0) % 2 == 1;
}

bool is_creature(Object object) { return object.is_player() || object[own_health]; }
bool lives(Object object) { return object[own_health] || !object.armor()["immortal"]; }
double health_of(Object object) { return object[own_health].value_or(object.health()); }

std::string told_riders(Object seat, Object left_out) {
  constexpr double near = 2;
  std::vector<std::string> names;
  for (const Object rider : objects_near(seat.pos(), near))
    if (rider.parent() == seat && rider != left_out && is_creature(rider) && health_of(rider) > 0)
      names.push_back(called(rider));
  return names.empty() ? "" : cat(join(names, " and "), names.size() == 1 ? " sits there" : " sit there");
}

constinit Replaceable<std::vector<Name>(Object)> armor_on;
std::string told_armor(Object creature) {
  std::vector<std::string> pieces;
  for (const Name piece : armor_on(creature)) pieces.push_back(called(piece));
  return pieces.empty() ? "" : cat(" with ", join(pieces, " and "));
}

namespace {

std::string_view module_of(Name name) {
  const std::string_view text = name.text();
  return text.substr(0, text.find(':'));
}

// Such as after a potion: a player without skin and armour, a creature without size.
bool is_invisible(const Properties& looks) {
  const auto is_blank = [](Text picture) { return std::string_view(picture) == "blank.png"; };
  const bool shows_item = looks.visual == Visual::item || looks.visual == Visual::wielditem;
  const bool has_no_size = looks.visual_size && *looks.visual_size == Vec{0, 0, 0};
  return !looks.visible || has_no_size ||
         (!shows_item && looks.textures.size() && std::ranges::all_of(looks.textures, is_blank));
}

}  // namespace

bool can_be_seen(Object object) {
  const Properties& looks = object.properties();
  if (is_invisible(looks)) return false;
  const std::string* item = object[item_entity::itemstring];
  if (item && item->empty()) return false;  // somebody has it by now
  const bool flies = object.velocity() != Vec{0, 0, 0} && !object.parent() && health_of(object) > 0;
  // What belongs to a node, such as its lid, the book that floats over it or the cloth that hangs down from it, is seen
  // as that node. An arrow in a wall isn't, nor is a bobber on water.
  const auto belongs_to = [&](Pos pos) { return module_of(object.entity_name()) == module_of(node_name(pos)); };
  const Pos at = node_at(object.pos());
  const bool is_by_itself =
      !object.parent() && health_of(object) > 0 && !belongs_to(at) &&
      (looks.physical || !(belongs_to(at.below()) || belongs_to(at.above(2))));
  return looks.pointable || flies || item || is_by_itself;
}

std::string one_line(std::string_view text) {
  std::vector<std::string> lines;
  for (const std::string& line : split(plain_text(text), "\n"))
    if (const std::string_view words = trim(line); !words.empty()) lines.emplace_back(words);
  return join(lines, " / ");
}

std::string rounded(double number) { return number_text(std::round(number * 10) / 10 + 0.0); }
std::string place_text(Vec pos) { return cat("(", rounded(pos.x), ",", rounded(pos.y), ",", rounded(pos.z), ")"); }

std::string compass_text(double yaw) {
  constexpr const char* names[] = {
      "north", "north-west", "west", "south-west", "south", "south-east", "east", "north-east"};
  const long eighths = std::lround(yaw / (std::numbers::pi / 4));
  return names[(eighths % 8 + 8) % 8];
}

std::string way_of(Object object, const char* faces, const char* goes) {
  const Vec* rolling = object[rolls];
  const bool moves = rolling && (rolling->x != 0 || rolling->z != 0);
  return cat(moves ? goes : faces, compass_text(moves ? yaw_of(*rolling) : object.yaw()));
}

std::string called(Name item) {
  const ItemDef* def = find_item(item);
  if (!def) return words_in(item);
  const std::string words = description_of(ItemStack(item));
  if (words.empty() || words == item.str()) return form_called(*def);
  return says_nothing(words) || find_item(words) ? words_in(def->name) : words;  // some forms have their block's name
}

Pos lower_half_at(Pos pos) {
  const bool is_upper_half = !def_at(pos).pointable && group(get_node(pos.below()), "door");
  return is_upper_half ? pos.below() : pos;
}
std::string called_at(Pos pos) { return called(node_name(lower_half_at(pos))); }

std::vector<ItemStack> packed_in(const ItemStack& box) {
  const auto* look_inside = box.def().fields[packed];
  std::vector<ItemStack> inside = look_inside ? (*look_inside)(box) : std::vector<ItemStack>();
  std::erase_if(inside, &ItemStack::empty);
  return inside;
}

std::string called(const ItemStack& stack) {
  if (stack.empty()) return "nothing";
  std::string words = description_of(stack);
  if (says_nothing(words) || find_item(words)) words = words_in(stack.name);
  if (stack.count > 1) words = cat(stack.count, " ", words);
  for (const std::string& seen : {state_of(stack), painted_on(stack)})
    if (!seen.empty() && !words.ends_with(cat(" ", seen))) words += cat(" (", seen, ")");
  if (const std::size_t inside = packed_in(stack).size())
    words += cat(" (holds ", inside, inside > 1 ? " stacks)" : " stack)");
  if (stack.wear > 0) words += cat(", ", std::max(1L, std::lround(100 - stack.wear / 655.36)), "% left");
  return words;
}

bool is_plain(const ItemStack& stack) {
  ItemStack unworn = stack.peek(1);
  unworn.wear = 0;
  return called(unworn) == called(stack.name);
}

std::string called(Object object) {
  if (!object) return "nobody";
  if (object.is_player()) return object.name();
  if (const std::string* item = object[item_entity::itemstring]) return called(ItemStack(*item));
  if (const Node* falling = object[falling_entity::node]) return called(falling->name);
  const Text* words = object[description];
  if (words && !words->empty()) return one_line(words->str());
  std::string_view name = object.entity_name().text();
  for (const std::string_view end : {"_entity", "_flying"})
    if (name.ends_with(end)) name.remove_suffix(end.size());
  return called(Name(name));  // what was thrown or shot has its item's name
}

std::string called(const Pointed& what) {
  if (what.kind == Pointed::nothing) return "nothing";
  const std::string name = what.kind == Pointed::node ? called(node_name(what.under)) : called(what.target());
  const std::string told = told_by(what);
  const char* open =
      what.kind == Pointed::node && is_open_door(what.under) && !contains(name, "(open") ? " (open)" : "";
  return cat(name, open, told.empty() || told == name ? "" : cat(" \"", told, "\""));
}

std::string with_name(const ItemStack& stack) {
  return stack.empty() ? "nothing" : cat(called(stack), " (", stack.name, ")");
}
std::string with_name(Object object) {
  const std::string* item = object[item_entity::itemstring];
  return object.is_player() ? object.name()
         : item             ? with_name(ItemStack(*item))
                            : cat(called(object), " (", object.entity_name(), ")");
}

}  // namespace engine
