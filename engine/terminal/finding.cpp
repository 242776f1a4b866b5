#include "engine/terminal/finding.h"
#include <algorithm>
#include <cctype>
#include <cmath>
#include <map>
#include <numeric>
#include <tuple>
#include "engine/base/text.h"
#include "engine/base/value.h"
#include "engine/client/seen.h"
#include "engine/client/sky.h"
#include "engine/defs/clicked.h"
#include "engine/defs/losses.h"
#include "engine/defs/ripe.h"
#include "engine/objects/body.h"
#include "engine/objects/sight.h"
#include "engine/server/clicks.h"
#include "engine/server/play.h"
#include "engine/server/server.h"
#include "engine/terminal/approach.h"
#include "engine/terminal/building.h"
#include "engine/terminal/called.h"
#include "engine/terminal/riding.h"
#include "engine/terminal/way.h"
#include "engine/world/map.h"
#include "engine/world/world.h"

namespace engine {
namespace {

constexpr Pos faces[] = {{0, 1, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {0, -1, 0}};

bool is_buried(Pos pos) {
  return std::ranges::all_of(faces, [&](Pos side) {
    const ItemDef& def = def_at(pos + side);
    return def.walkable && !def.light_passes;
  });
}

// Far away nothing shows that no light falls on.
bool is_lit(Pos pos) {
  const auto shines = [](Pos at) { return light_at(at).value_or(0) > 0; };
  return shines(pos) || std::ranges::any_of(faces, [&](Pos side) { return shines(pos + side); });
}

}  // namespace

// One sees through panes and bars as well, which are no different from fences otherwise, and through water, but not
// through lava.
bool hides(const ItemDef& def) {
  if (def.liquid != Liquid::none) return def.light_source > 4;
  if (!def.walkable || def.draw == Draw::glasslike || def.draw == Draw::framed_glass) return false;
  if (def.draw == Draw::cube || def.draw == Draw::allfaces || !def.light_passes) return true;
  const std::string_view name = def.name.text();
  return def.alpha != Alpha::blend && !contains(name, "glass") && !contains(name, "pane");
}

// "Apple Tree Leaves" are neither an apple nor a tree, nor is a sapling.
static bool is_part_of_tree(Name item) {
  return (group(item, "leaves") || group(item, "sapling")) && contains(called(item), " Tree ");
}

// "oak" for a trunk of "Oak Wood".
bool is_kind_of_tree(const std::string& typed, Name trunk) {
  if (!group(trunk, "tree")) return false;
  const std::string title = called(trunk);
  return contains(title, " ") && fit(typed, title.substr(0, title.rfind(' '))) >= Fit::by_end;
}

Fit fit_of_item(const std::string& typed, Name item) {
  // "default:torch", as `stacks` tells it, is also the one that hangs on a wall; "pine_wood" will do for its planks.
  if (typed == item.str() || (contains(typed, "_") && item.str().ends_with(":" + typed))) return Fit::whole;
  if (contains(typed, ":") && item.str().starts_with(typed + "_") &&
      fit(called(Name(typed)), called(item)) == Fit::whole)
    return Fit::by_end;
  // A trunk is called "Oak Wood" in one game and "Pine Tree" in another, and is meant by both words.
  constexpr std::string_view trunk[] = {"wood", "log", "trunk"};
  const std::string word = lower(typed), one = join(words_of_name(typed), " ");  // "trees"
  if (std::ranges::count(trunk, one) && group(item, "tree")) return Fit::by_end;
  if (word.ends_with(" log") && group(item, "tree") && fit(word, called(item)) == Fit::no)
    return fit(cat(word.substr(0, word.rfind(' ')), " wood"), called(item));
  if (word.ends_with(" pick") && fit(word, called(item)) == Fit::no) return fit(cat(word, "axe"), called(item));
  const Fit by_title = fit(typed, called(item));
  if (by_title == Fit::by_phrase && is_part_of_tree(item)) return Fit::no;
  // "Water Source" is water, and "Waterlogged Roots" are roots.
  if (by_title == Fit::by_phrase && item_def(item).liquid != Liquid::none) return Fit::by_end;
  if (by_title != Fit::no) return by_title;
  const std::string name = item.str();
  std::string inner = name.substr(name.find(':') + 1);
  if (item_def(item).kind == ItemKind::tool) inner.resize(std::min(inner.find('_'), inner.size()));  // "pick_wood"
  // "cobble" is rather that than "stair_cobble".
  if (const Fit fits = fit(typed, inner); fits != Fit::no)
    return fits == Fit::whole ? Fit::by_inner_name : Fit::by_inner_part;
  return group(item, Name(word)) || group(item, Name(one)) ? Fit::by_group : Fit::no;
}

// Trees stand side by side, and big ones branch, but most of their trunks end in leaves, or below what is left of their
// tree, or are as thick as no wall.
static bool is_in_cabin(Pos trunk) {
  constexpr std::size_t fewest = 12, most = 150;  // logs
  const auto is_trunk = [](Pos pos) { return group(get_node(pos), "tree") > 0; };
  const auto is_thick = [&](Pos low) {
    constexpr int highest_wall = 4;
    for (int y = 0; y <= highest_wall; ++y)
      for (const int x : {0, 1})
        for (const int z : {0, 1})
          if (!is_trunk(low + Pos{x, y, z})) return false;
    return true;
  };
  std::vector<Pos> logs{trunk};
  std::set<Pos> seen{trunk};
  const auto is_stump = [&](Pos top) {
    constexpr int highest = 8;
    Pos above = top.above();
    while (above.y < top.y + highest && !def_at(above).walkable) above = above.above();
    return is_trunk(above) && !seen.contains(above);
  };
  const auto is_crown = [](Pos pos) { return group(get_node(pos), "leaves") || group(get_node(pos), "hoey"); };
  int tops = 0, crowned = 0;
  for (std::size_t i = 0; i < logs.size() && logs.size() < most; ++i) {
    if (is_thick(logs[i])) return false;
    tops += !is_trunk(logs[i].above());
    crowned += is_crown(logs[i].above());
    for (int x = -1; x <= 1; ++x)
      for (int y = -1; y <= 1; ++y)
        for (int z = -1; z <= 1; ++z) {
          const Pos beside = logs[i] + Pos{x, y, z};
          if (is_trunk(beside) && seen.insert(beside).second) logs.push_back(beside);
        }
  }
  return logs.size() >= fewest && 2 * crowned < tops && std::ranges::none_of(logs, is_stump);
}

// Planks or glass hold it from two sides: it belongs to a wall, also where the rest of its tree still stands on it.
bool is_framed(Pos trunk) {
  constexpr int fewest = 2;
  const auto is_built = [&](Pos side) {
    const ItemDef& def = def_at(trunk + side);
    const Groups& groups = def.groups;  // of what grows, and of a field
    const bool is_grown = groups["tree"] || groups["leaves"] || groups["hoey"] || groups["soil"] || groups["plant"];
    return def.walkable && !def.ground_content && !is_grown;
  };
  return is_in_cabin(trunk) || std::ranges::count_if(faces, is_built) >= fewest;
}

bool is_hewn(Pos trunk) { return called_at(trunk).starts_with("Stripped "); }

bool is_post(const std::string& words, Pos pos) {
  constexpr int highest_trunk = 40, highest_stump = 8;  // below what is left of its tree
  constexpr Pos columns[] = {{0, 0, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  constexpr std::string_view trees[] = {"wood", "tree", "log", "trunk"};
  const auto is_trunk = [](Pos at) { return group(get_node(at), "tree") > 0; };
  if (!is_trunk(pos)) return false;
  const bool asks_for_tree =
      std::ranges::count(trees, join(words_of_name(words), " ")) || is_kind_of_tree(words, node_name(pos)) ||
      fit(words, called_at(pos)) == Fit::whole;
  const auto is_crown = [](Pos at) {  // or the cap of a huge fungus
    const Node node = get_node(at);
    return group(node, "leaves") || group(node, "hoey");
  };
  if (!asks_for_tree) return false;
  if (is_hewn(pos)) return !contains(lower(words), "stripped");
  if (is_framed(pos)) return true;
  for (int i = 0; i < highest_trunk && is_trunk(pos.above()); ++i) pos = pos.above();
  for (int up = 0; up <= highest_stump; ++up)
    for (const Pos column : columns)
      if (is_crown(pos.above(up) + column)) return false;
  return true;
}

static bool is_post(const std::string& words, const Pointed& thing) {
  return thing.kind == Pointed::node && is_post(words, thing.under);
}

bool is_post_of_house(const std::string& words, const Pointed& thing) {
  if (!is_post(words, thing)) return false;
  const auto is_trunk = [](Pos pos) { return group(get_node(pos), "tree") > 0; };
  const auto is_built = [](Pos pos) { return is_hewn(pos) || is_framed(pos); };
  Pos top = thing.under, foot = thing.under;
  while (is_trunk(foot.below()) && !is_built(foot)) foot = foot.below();
  while (is_trunk(top.above()) && !is_built(top)) top = top.above();
  if (is_built(foot) || is_built(top)) return true;
  const auto is_ground = [](Pos pos) { return group(get_node(pos), "soil") || group(get_node(pos), "sand"); };
  return std::ranges::any_of(faces, [&](Pos side) {  // a stump may stand at a bank
    return side.y >= 0 && def_at(top + side).walkable && !is_trunk(top + side) && !is_ground(top + side);
  });
}

bool is_portal(const ItemDef& def) { return !def.walkable && fit("portal", called(def.name)) != Fit::no; }

bool is_door(const ItemDef& def) {
  return def.groups["door"] || def.groups["trapdoor"] || def.groups["fence_gate"] ||
         (def.on_rightclick && def.groups["fence"]);
}

void load_land(Pos middle, int radius) {
  const Pos reach{radius, radius, radius}, low = block_of(middle - reach), high = block_of(middle + reach);
  for (int x = low.x; x <= high.x; ++x)
    for (int y = low.y; y <= high.y; ++y)
      for (int z = low.z; z <= high.z; ++z) load_block({x, y, z});
}

Vec middle_of(const Pointed& thing) {
  const Object object = thing.target();
  if (!object) return thing.under;
  const Box box = object.selection_box();
  return object.pos() + Vec{box.x0 + box.x1, box.y0 + box.y1, box.z0 + box.z1} / 2;
}

namespace {

// What lies on the ground has the same names as in a pocket, and a cow also the one on her tag.
Fit fit_of_object(const std::string& typed, Object object) {
  const std::string* item = object[item_entity::itemstring];
  if (typed == object.entity_name().str()) return Fit::whole;               // as `objects` tells it
  const std::string armor = is_creature(object) ? told_armor(object) : "";  // as `look` tells horses apart
  const Fit by_title = std::max({fit(typed, called(object)), fit(typed, one_line(object.properties().nametag.str())),
      armor.empty() ? Fit::no : fit(typed, called(object) + armor)});
  // The beam of a crystal is no crystal.
  if (!item && by_title == Fit::by_phrase && !object.properties().pointable) return Fit::no;
  const Name name = item ? ItemStack(*item).name : Name();
  const bool says_little = by_title == Fit::no || (by_title == Fit::by_phrase && is_part_of_tree(name));
  return item && says_little ? fit_of_item(typed, name) : by_title;
}

}  // namespace

Vec upright(Vec eye, Vec point, double aside) {
  constexpr double least = 0.5;  // so far up or down, or it is no matter of the pitch
  const Vec to = point - eye;
  const bool is_in_line = std::max(std::abs(to.x), std::abs(to.z)) <= aside && std::abs(to.y) > least;
  return is_in_line ? Vec{eye.x, point.y, eye.z} : point;
}

bool is_picked_bare(const std::string& words, Name plant) {
  return fit(words, called(plant)) == Fit::by_phrase &&
         std::ranges::none_of(node_drops({plant}), [&](const auto& drop) {
           return fit_of_item(words, drop.name) >= Fit::by_end;
         });
}

namespace {

// Whoever says "berry" means a bush that bears some, and no bush that is picked already.
bool bears_none(const std::string& words, Name plant, const ItemStack& held) {
  return fit("bone meal", called(held)) == Fit::no && is_picked_bare(words, plant);
}
// Nor a plant that still grows, where the ripe one has the same name.
bool is_unripe(const std::string& words, const ItemDef& plant, const ItemStack& held) {
  const Name* ripe = plant.fields[ripens_into];
  return ripe && fit_of_item(words, *ripe) != Fit::no && fit("bone meal", called(held)) == Fit::no;
}
int lacks_fruit(const std::string& words, const ItemDef& plant, const ItemStack& held) {
  return bears_none(words, plant.name, held) + is_unripe(words, plant, held);
}
// Whoever says "wither" means him, however far away he is, and not the skull that he has just shot.
bool is_missile_of(const std::string& words, Object thing, Fit fits) {
  constexpr double in_sight = 64;
  if (fits >= Fit::by_end || is_creature(thing) || thing[item_entity::itemstring]) return false;
  return std::ranges::any_of(objects_near(thing.pos(), in_sight), [&](Object other) {
    return is_creature(other) && fit(words, called(other)) > fits;
  });
}

bool gives(Name node, const std::string& words) {
  return std::ranges::any_of(node_drops({node}), [&](const auto& drop) {
    return fit_of_item(words, drop.name) >= Fit::by_end;
  });
}

constexpr double click_reach = 6;

}  // namespace

bool is_named_after_creature(const Pointed& thing, const std::string& words) {
  const Fit fits = thing.kind == Pointed::node ? fit(words, called_at(thing.under)) : Fit::no;
  if (fits == Fit::no || fits == Fit::whole) return false;
  constexpr double around = 24;
  return std::ranges::any_of(objects_near(thing.under, around), [&](Object other) {
    return is_creature(other) && fit(words, called(other)) == Fit::whole;
  });
}

bool is_sown_field(Pos pos) {
  const Node node = get_node(pos);
  return (group(node, "soil") > 1 || group(node, "soil_nether_wart")) && node_name(pos.above()) != "air";
}

bool is_behind_object(Player player, Vec point) {
  const Vec eye = player.eye_pos(), way = point - eye;
  const std::vector<Hit> hits = cast_ray(eye, eye + way * std::min(1.0, click_reach / length(way)));
  return std::ranges::any_of(hits, [&](const Hit& hit) { return hit.what.target() && hit.what.target() != player; });
}

namespace {

std::vector<Pointed> things_called(Player player, const std::string& words, int radius, bool with_streams) {
  struct Found {
    Fit fit;
    double away;
    Pointed thing;
    int spared = 0;  // while there is something else
  };
  constexpr double at_hand = 4;
  const Vec eye = player.eye_pos();
  std::vector<Found> found;
  for (const Object object : objects_near(eye, radius)) {
    if (object == player || !can_be_seen(object)) continue;
    const Pointed thing = pointed_object(object);
    const Fit fits = fit_of_object(words, object);
    const double away = distance(eye, middle_of(thing));
    // Such as the small slimes that strike, before the ones into which another has just fallen.
    const bool attacks = away < at_hand && is_creature(object) && hunts(object, player);
    const int spared = attacks ? -1 : !object.properties().pointable;
    if (fits != Fit::no && !is_missile_of(words, object, fits)) found.push_back({fits, away, thing, spared});
  }

  const Pos middle = node_at(eye);
  load_land(middle, radius);
  const ItemStack held = player.wielded();
  const ItemDef& pointer = held.empty() ? hand_of(player).def() : held.def();
  const auto fit_of = [&](const ItemDef& def) {
    const bool is_met =
        def.liquid == Liquid::flowing
            ? with_streams
            : def.liquid == Liquid::source || can_aim_at(def, pointer) ||
                  fit("portal", called(def.name)) != Fit::no;  // no click reaches some of them
    const bool shows = def.draw != Draw::airlike && is_met;
    const Fit fits = shows ? fit_of_item(words, def.name) : Fit::no;
    const bool is_built = lower(words).ends_with("wood") && fits < Fit::by_end;  // nobody means the planks of a house
    return is_built ? Fit::no : fits == Fit::by_phrase && is_kind_of_tree(words, def.name) ? Fit::by_end : fits;
  };
  struct Kind {
    Fit fit = Fit::no;
    int spared = 0;
  };
  std::map<const ItemDef*, Kind> kinds;  // each of them is asked once
  for (int x = -radius; x <= radius; ++x)
    for (int y = -radius; y <= radius; ++y)
      for (int z = -radius; z <= radius; ++z) {
        const Pos pos = middle + Pos{x, y, z};
        const ItemDef& def = def_at(pos);
        const auto [known, is_new] = kinds.try_emplace(&def);
        Kind& kind = known->second;
        if (is_new) kind.fit = fit_of(def);
        // Who wants earth digs up the grass, too, while the rest of it lies out of reach.
        const bool is_only_named_within = kind.fit != Fit::no && kind.fit <= Fit::by_inner_name;
        if (is_new && is_only_named_within && gives(def.name, words)) kind.fit = Fit::by_phrase;
        if (is_new && kind.fit != Fit::no) kind.spared = lacks_fruit(words, def, held);
        if (kind.fit == Fit::no || (is_buried(pos) && pos != middle)) continue;  // one may be buried in it
        const bool is_sown = is_sown_field(pos);
        constexpr Vec surface{0, 0.4, 0};
        const bool is_hidden =
            def.liquid != Liquid::none && distance(eye, pos) < click_reach &&
            is_behind_object(player, Vec(pos) + surface);
        const int spared = kind.spared + (is_sown || is_hidden || is_post(words, pos));
        const Fit fits = is_sown ? std::min(kind.fit, Fit::by_end) : kind.fit;  // a free one may be called "Wet Soil"
        found.push_back({fits, distance(eye, pos), pointed_node(pos, pos), spared});
      }
  std::ranges::stable_sort(found, {}, [](const Found& thing) {
    return std::tuple(-static_cast<int>(thing.fit), thing.spared, thing.away);
  });
  // What only the code calls so isn't meant where something else has that name.
  const bool has_names = !found.empty() && found.front().fit > Fit::by_inner_name;
  std::vector<Pointed> things;
  for (const Found& thing : found)
    if (!has_names || thing.fit > Fit::by_inner_name) things.push_back(thing.thing);
  return things;
}

}  // namespace

// Whoever says "melon" means the melon, though the stem beside it is nearer and has that word in its name. Water is a
// spring, since no bucket takes it from a stream.
std::vector<Pointed> things_called(Player player, const std::string& words, int radius) {
  return things_called(player, words, radius, false);
}

namespace {

bool keeps_hand_out(const ItemDef& def) { return def.walkable; }  // glass, too

}  // namespace

std::optional<Pos> lies_behind(Vec eye, Vec point) {
  for (const Hit& hit : cast_ray(eye, point, false))
    if (keeps_hand_out(def_at(hit.what.under))) return hit.what.under;
  return {};
}

std::optional<Pos> met_by_click(Player player, Vec look) {
  constexpr double arm = 5;
  const Vec eye = player.eye_pos();
  for (const Hit& hit : cast_ray(eye, eye + look * arm, false, true)) {
    const Pos pos = hit.what.under;
    const auto* does = def_at(pos).fields[clicked_with];
    if (is_clicked(pos) && (!does || (*does)(player.wielded(), pos))) return pos;
    if (!def_at(pos).buildable_to) return {};
  }
  return {};
}

namespace {

using Stops = bool (*)(const ItemDef&);

// Whether nothing stands before the point but the node to which it belongs.
bool is_free(Vec eye, Vec point, std::optional<Pos> node, Stops stops) {
  const auto is_liquid = [](Pos pos) { return def_at(pos).liquid != Liquid::none; };
  const bool sinks_in = stops == hides && !is_liquid(node_at(eye)) && !(node && is_liquid(*node));
  for (const Hit& hit : cast_ray(eye, point, false, sinks_in)) {
    if (node && hit.what.under == *node) return true;
    if (stops(def_at(hit.what.under))) return false;
  }
  return true;
}

std::optional<Vec> free_point(Vec eye, const Pointed& thing, std::optional<Pos> node, Stops stops) {
  constexpr double inside = 0.98;  // of the way from the middle to the side
  const Object object = thing.target();
  const Vec middle = middle_of(thing);
  if (is_free(eye, middle, node, stops)) return middle;
  const Box box = object ? object.selection_box() : Box{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5};
  const Vec half = Vec{box.x1 - box.x0, box.y1 - box.y0, box.z1 - box.z0} / 2 * inside;
  // Of what stands behind a step only the top may show.
  for (const Pos face : faces) {
    const Vec side = middle + Vec{face.x * half.x, face.y * half.y, face.z * half.z};
    if (is_free(eye, side, node, stops)) return side;
  }
  // Beyond the foot of a bed, say, only an edge or a corner.
  constexpr double near = 6;
  if (distance(eye, middle) > near) return {};
  for (const int x : {0, 1, -1})
    for (const int y : {1, 0, -1})
      for (const int z : {0, 1, -1}) {
        const Vec point = middle + Vec{x * half.x, y * half.y, z * half.z};
        if (std::abs(x) + std::abs(y) + std::abs(z) > 1 && is_free(eye, point, node, stops)) return point;
      }
  return {};
}

}  // namespace

std::optional<Vec> seen_point(Vec eye, const Pointed& thing) {
  return free_point(eye, thing, thing.target() ? std::nullopt : std::optional(thing.under), hides);
}

// An arrow is thicker than a look, and it sinks a little.
bool gets_past_corners(Vec eye, Vec point) {
  constexpr double half = 0.2, sinks = 0.35, short_of = 0.4;  // what leans on a wall is hit before it
  const Vec way = direction(eye, point), end = point - way * short_of, across = normalize(Vec{way.z, 0, -way.x});
  const Vec side = across * half * (std::abs(across.x) + std::abs(across.z));  // its box doesn't turn with it
  for (const Vec off : {Vec{0, 0, 0}, side, side * -1, Vec{0, -sinks, 0}})
    if (!is_free(eye + off, end + off, {}, keeps_hand_out)) return false;
  return true;
}

Vec point_past_clicked(Player player, const Pointed& thing, Vec point) {
  constexpr double inside = 0.96;
  constexpr int steps = 2;  // from the middle to each side
  const Vec eye = player.eye_pos();
  const auto is_free = [&](Vec to) {
    const auto met = met_by_click(player, direction(eye, to));
    return !met || (thing.kind == Pointed::node && *met == thing.under);
  };
  if (is_free(point)) return point;
  const Object object = thing.target();
  const Box box = object ? object.selection_box() : Box{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5};
  const Vec step = Vec{box.x1 - box.x0, box.y1 - box.y0, box.z1 - box.z0} * (inside / 2 / steps);
  std::vector<Vec> points;
  for (int x = -steps; x <= steps; ++x)
    for (int y = -steps; y <= steps; ++y)
      for (int z = -steps; z <= steps; ++z)
        points.push_back(middle_of(thing) + Vec{step.x * x, step.y * y, step.z * z});
  std::ranges::stable_sort(points, {}, [&](Vec to) { return distance(to, point); });
  const auto found = std::ranges::find_if(points, [&](Vec to) {
    const auto bar = lies_behind(eye, to);
    return (!bar || (!object && *bar == thing.under)) && is_free(to);
  });
  return found == points.end() ? point : *found;
}

Vec point_to_hit(Vec eye, const Pointed& thing) {
  constexpr double inside = 0.95;  // of the way from the middle to the side
  constexpr int steps = 4;
  const Object object = thing.target();
  const Vec middle = middle_of(thing), way = direction(eye, middle);
  if (!object || gets_past_corners(eye, middle)) return middle;
  const Box box = object.selection_box();
  const Vec side = normalize(Vec{way.z, 0, -way.x}) * ((box.x1 - box.x0) / 2 * inside / steps);
  const Vec up{0, (box.y1 - box.y0) / 2 * inside / steps, 0};
  std::vector<Vec> points;
  for (int x = -steps; x <= steps; ++x)
    for (int y = -steps; y <= steps; ++y) points.push_back(middle + side * x + up * y);
  std::ranges::stable_sort(points, {}, [&](Vec point) { return distance(point, middle); });
  const auto found = std::ranges::find_if(points, [&](Vec point) { return gets_past_corners(eye, point); });
  return found == points.end() ? seen_point(eye, thing).value_or(middle) : *found;
}

bool is_before_hand(Vec eye, const Pointed& thing) {
  const Pos node = thing.target() ? node_at(middle_of(thing)) : thing.under;  // some things hang in a frame
  // Who stands in a doorway may have the closed door before them.
  if (thing.target() && is_creature(thing.target()) && is_door(def_at(node)))
    return free_point(eye, thing, {}, keeps_hand_out).has_value();
  return free_point(eye, thing, node, keeps_hand_out).has_value();
}
bool is_called(const Pointed& thing, const std::string& words) {
  if (thing.kind == Pointed::nothing) return false;
  const Object object = thing.target();
  return (object ? fit_of_object(words, object) : fit_of_item(words, node_name(thing.under))) != Fit::no;
}

std::optional<Vec> seen_point_of_face(Vec eye, Pos node, Pos face) {
  const Vec middle = Vec(node) + Vec(face) * 0.5, out = face;
  if (dot(eye - middle, out) <= 0) return {};
  const Vec along = face.x ? Vec{0, 1, 0} : Vec{1, 0, 0}, across = cross(out, along);
  for (const double a : {0.0, 0.45, -0.45})
    for (const double b : {0.0, 0.45, -0.45}) {
      const Vec point = middle + along * a + across * b + out * 0.01;
      if (is_free(eye, point, {}, keeps_hand_out)) return point;
    }
  return {};
}

bool is_harmless_other(Player player, const Pointed& thing, const std::string& words) {
  const Object creature = thing.target();
  if (!creature || !is_creature(creature)) return false;
  if (std::ranges::any_of(players(), [&](Player each) { return hunts(creature, each); })) return false;
  if (fit_of_object(words, creature) == Fit::whole) return false;
  return std::ranges::any_of(all_entity_defs(), [&](const EntityDef* def) {
    return fit(words, called(def->name)) == Fit::whole;
  });
}
bool is_own_seat(Player player, const Pointed& thing) { return thing.target() && thing.target() == player.parent(); }

bool is_looked_at(Player player, const Pointed& thing) {
  const Vec eye = player.eye_pos();
  if (thing.kind == Pointed::nothing || distance(eye, middle_of(thing)) > reach(player) + 1) return false;
  for (const Hit& hit : cast_ray(eye, eye + player.look_dir() * reach(player), thing.kind == Pointed::object)) {
    if (hit.what.object_id == thing.object_id && (thing.target() || hit.what.under == thing.under)) return true;
    if (hit.what.kind == Pointed::node && keeps_hand_out(def_at(hit.what.under))) return false;
  }
  return false;
}

// Of what lies at one's feet one knows, also when a step hides it, of what has fallen into a composter, and of the
// horse on which one rides under a tree. Who moves shows as a shape in the dark, too.
bool can_see(Player player, const Pointed& thing) {
  constexpr double at_feet = 2.5;
  if (is_own_seat(player, thing)) return true;
  const Vec eye = player.eye_pos(), middle = middle_of(thing);
  const bool is_shape = thing.target() && is_creature(thing.target());
  const double fog = view(player).sky.fog_distance;  // less than 0: there is none
  if (fog >= 0 && distance(eye, middle) > fog) return false;
  if (!is_shape && distance(eye, middle) > reach(player) + 1 && !is_lit(node_at(middle))) return false;
  if (can_be_picked_up(player, thing) && distance(player.pos(), thing.target().pos()) < at_feet) return true;
  if (seen_point(eye, thing) || is_looked_at(player, thing)) return true;
  const Pos inside = node_at(middle);
  const bool is_held = can_be_picked_up(player, thing) && def_at(inside).draw == Draw::boxes;
  return is_held && seen_point(eye, pointed_node(inside, inside)).has_value();
}

bool can_be_picked_up(Player player, const Pointed& thing) {
  constexpr double highest = 2.5;
  const Object object = thing.target();
  if (!object || object.pos().y >= player.pos().y + highest) return false;
  // Arrows that stick somewhere come along, too.
  return object[item_entity::itemstring] || (!object.properties().pointable && object.velocity() == Vec{0, 0, 0});
}

namespace {

// Of a trunk: from the ground below it, also on a hill.
bool is_reached_from_below(Player player, Pos trunk) {
  if (!group(get_node(trunk), "tree")) return false;
  const auto highest = static_cast<int>(reach(player)) + 1;
  for (int gap = 1; gap <= highest; ++gap) {
    const Node below = get_node(trunk.below(gap));
    if (item_def(below).walkable && !group(below, "leaves") && !group(below, "tree")) return true;
  }
  return false;
}

std::optional<Pointed> find_any_in_sight(Player player, const std::string& wanted, bool to_pick_up = true) {
  constexpr int near = 24, far = 64;
  constexpr std::size_t most_looks = 2000;  // over a wide land there is much that can't be seen
  const ItemStack held = player.wielded();
  for (const int radius : {near, far}) {
    std::vector<Pointed> things = things_called(player, wanted, radius);
    const bool is_alive = !things.empty() && things.front().target() && is_creature(things.front().target());
    const auto is_piece = [&](const Pointed& thing) {  // the eye of a spider
      return is_alive && fit_of_object(wanted, thing.target()) < Fit::by_end;
    };
    // What hangs high above the ground or has fallen onto a tree is no goal while there is something else.
    const double highest = player.eye_pos().y + reach(player) - 0.5;
    const auto is_low = [&](const Pointed& thing) {
      const Object object = thing.target();
      if (!object) return thing.under.y < highest || is_reached_from_below(player, thing.under);
      return object.pos().y < highest && (!object[item_entity::itemstring] || can_be_picked_up(player, thing));
    };
    std::ranges::stable_partition(things, is_low);
    std::ranges::stable_partition(things, [&](const Pointed& thing) { return !is_post(wanted, thing); });
    std::map<const ItemDef*, bool> bare;  // nobody goes back to the bush that they have just picked
    const auto is_of_use = [&](const Pointed& thing) {
      if (thing.kind != Pointed::node) return true;
      const ItemDef& def = def_at(thing.under);
      const auto [known, is_new] = bare.try_emplace(&def);
      if (is_new) known->second = lacks_fruit(wanted, def, held) > 0;
      return !known->second;
    };
    std::ranges::stable_partition(things, is_of_use);
    std::ranges::stable_partition(things, [&](const Pointed& thing) {
      return to_pick_up && can_be_picked_up(player, thing) && !is_piece(thing);
    });
    if (radius == far) things.resize(std::min(things.size(), most_looks));
    const auto thing = std::ranges::find_if(things, [&](const Pointed& t) { return can_see(player, t); });
    if (thing == things.end()) continue;
    if (radius == far || (is_low(*thing) && !is_post(wanted, *thing) && is_of_use(*thing))) return *thing;
  }
  // Where no spring shows, a stream is meant.
  const std::vector<Pointed> streams = things_called(player, wanted, near, true);
  const auto stream = std::ranges::find_if(streams, [&](const Pointed& t) {
    return t.kind == Pointed::node && def_at(t.under).liquid == Liquid::flowing && can_see(player, t);
  });
  return stream == streams.end() ? std::nullopt : std::optional(*stream);
}

}  // namespace

constexpr double far_flight = 40;
static bool is_missile(Object object) { return object.def() && object.def()->fields[is_struck_back]; }

Object missile_coming(Player player) {
  constexpr double fast = 3, beside = 5;  // nodes a second, and nodes: its blast still wounds there
  const Vec speed = player.parent() ? velocity_of(player.parent()) : player.velocity(), goes{speed.x, 0, speed.z};
  Object first;
  double soonest = far_flight;  // s
  for (const Object object : objects_near(player.pos(), far_flight)) {
    if (!is_missile(object)) continue;
    // Before whoever walks or rides on it may fly past.
    const Vec way = player.eye_pos() - object.pos(), course = normalize(object.velocity() - goes);
    const bool flies_past = length(way - course * dot(way, course)) > beside;  // at a friend, say
    const double closes_in = dot(object.velocity(), normalize(way));
    if (closes_in <= fast || flies_past || length(way) / closes_in >= soonest) continue;
    soonest = length(way) / closes_in;
    first = object;
  }
  return first;
}

constexpr Field<std::vector<Object>> told_missiles{"told_missiles"};

Object new_missile(Player player) {
  std::vector<Object>& told = player.get(told_missiles);
  std::erase_if(told, [](const Object& missile) { return !missile; });
  const Object missile = missile_coming(player);
  if (!missile || std::ranges::count(told, missile)) return {};
  told.push_back(missile);
  return missile;
}

std::string told_new_missile(Player player) {
  for (const Player& each : players())
    if (const Object missile = new_missile(each))
      return cat(called(missile), ", which flies towards ", each == player ? "you" : each.name());
  return "";
}

UnderFire::UnderFire(Player player) : player_(player), heard_(captions_of(player)) {}

void UnderFire::look_out() {
  flies_ |= std::ranges::any_of(objects_near(player_.pos(), far_flight), is_missile);
  if (const Object missile = new_missile(player_)) missile_ = missile;
}

std::string UnderFire::danger() const {
  constexpr double near = 6;
  const auto is_near = [&](const Captions::value_type& caption) {
    return !is_known(caption, heard_) && caption.second && distance(*caption.second, player_.pos()) < near;
  };
  if (flies_ && std::ranges::any_of(captions_of(player_), is_near)) return newly_heard(player_, heard_);
  return missile_ && missile_coming(player_) == missile_ ? cat(called(missile_), ", which flies towards you") : "";
}

// Nobody who fells trees goes on to the houses of a village.
std::optional<Pointed> find_in_sight(Player player, const std::string& wanted, bool to_pick_up) {
  const std::optional<Pointed> thing = find_any_in_sight(player, wanted, to_pick_up);
  const bool is_far = thing && distance(player.eye_pos(), middle_of(*thing)) > reach(player) + 1;
  return is_far && is_post_of_house(wanted, *thing) ? std::nullopt : thing;
}

constexpr Field<std::vector<Vec>> looked_from{"looked_from"};  // on the last steps of somebody's way

void look_in_passing(Player player) {
  constexpr double step = 1;
  constexpr std::size_t most = 80;
  std::vector<Vec>& eyes = player.get(looked_from);
  if (!eyes.empty() && distance(eyes.back(), player.eye_pos()) < step) return;
  if (eyes.size() >= most) eyes.erase(eyes.begin());
  eyes.push_back(player.eye_pos());
}

constexpr Field<std::vector<Pos>> told_places{"told_places"};

// The nearest, unless somebody has taken it since.
static std::optional<Pointed> find_told_of(Player player, const std::string& wanted) {
  constexpr double farthest = 128;
  std::optional<Pointed> nearest;
  double least = farthest;
  for (const Pos pos : player.get(told_places)) {
    const double away = distance(player.pos(), pos);
    if (away >= least) continue;
    force_node(pos);
    if (fit_of_item(wanted, node_name(pos)) == Fit::no) continue;
    least = away;
    nearest = pointed_node(pos, pos);
  }
  return nearest;
}

std::optional<Pointed> find_passed(Player player, const std::string& wanted) {
  constexpr int far = 64;
  constexpr std::size_t most = 100;
  const std::vector<Vec>& eyes = player.get(looked_from);
  std::vector<Pointed> things = things_called(player, wanted, far);
  things.resize(std::min(things.size(), most));
  const auto was_seen = [&](const Pointed& thing) {
    if (thing.kind != Pointed::node || !is_lit(thing.under) || is_post_of_house(wanted, thing)) return false;
    return std::ranges::any_of(eyes, [&](Vec eye) {
      return distance(eye, thing.under) < far && seen_point(eye, thing);
    });
  };
  const auto passed = std::ranges::find_if(things, was_seen);
  return passed == things.end() ? find_told_of(player, wanted) : std::optional(*passed);
}

void remember_told(Player player, Pos pos) {
  constexpr std::size_t most = 40;
  std::vector<Pos>& places = player.get(told_places);
  std::erase(places, pos);
  places.push_back(pos);
  if (places.size() > most) places.erase(places.begin());
}

constexpr std::string_view opened_nodes = "opened_nodes";  // saved with the player, the last one at the end

void remember_opened(Player player, Pos pos) {
  constexpr std::size_t most = 40;
  std::vector<std::string> places = split(player.meta().text(opened_nodes), " ");
  std::erase(places, cat(pos));
  places.push_back(cat(pos));
  if (places.size() > most) places.erase(places.begin());
  player.meta().set(opened_nodes, join(places, " "));
}

void remember_placed(Player player, Pos pos) {
  const ItemDef& def = def_at(pos);
  if (is_clicked(pos) && !def.groups["switch"] && !def.groups["button"]) remember_opened(player, pos);
}

// Saved with the player: where their things lie, and where they died when those fell down a shaft from there.
constexpr std::string_view lost_at = "lost_at", fell_from = "fell_from";

static std::optional<Vec> place_of_loss(Player player) { return read_pos(player.meta().text(lost_at)); }

// Stairs, caves and ladders make the way to another height a longer one than it looks.
static double effort_to(Player player, Vec there) {
  constexpr double winding = 2;
  const Vec way = there - player.pos();
  return std::hypot(way.x, way.z) + winding * std::abs(way.y);
}

// The nearest that still stands there.
static std::optional<Pos> find_opened(Player player, const std::string& wanted) {
  std::optional<Pos> nearest;
  for (const std::string& text : split(player.meta().text(opened_nodes), " ")) {
    const Pos pos = node_at(read_pos(text).value_or(player.pos()));
    const auto off = [&](Pos there) { return effort_to(player, there); };
    if (region_called(pos) != region_called(player.pos()) || (nearest && off(*nearest) < off(pos))) continue;
    force_node(pos);
    // Water may have run to where a furnace stood.
    const bool still_works = is_clicked(pos) || is_portal(pos);
    if (def_at(pos).fields[holds_loss] && place_of_loss(player)) continue;  // they may have died elsewhere since
    if (still_works && fit_of_item(wanted, node_name(pos)) >= Fit::by_end) nearest = pos;
  }
  return nearest;
}

void remember_loss(Player player) {
  player.meta().set(lost_at, pos_text(player.pos()));
  player.meta().set(fell_from, "");
}
static constexpr int scattered = 16;  // nodes aside or down
std::vector<Object> things_lost(Player player) {
  constexpr double risen = 48;  // out of the sea
  const auto place = place_of_loss(player);
  std::vector<Object> all = place ? objects_near(*place, risen) : std::vector<Object>();
  std::erase_if(all, [&](Object object) {
    const Vec off = object.pos() - *place;
    return !object[item_entity::itemstring] || std::hypot(off.x, off.z) > scattered || off.y < -scattered;
  });
  return all;
}
// Their bones lie beside the place when something stood there.
static bool holds_things_of(Player player, Pos place) {
  for (int x = -1; x <= 1; ++x)
    for (int y = -1; y <= 1; ++y)
      for (int z = -1; z <= 1; ++z) {
        const Pos pos = place + Pos{x, y, z};
        if (def_at(pos).fields[holds_loss] && other_owner(player, pos).empty()) return true;
      }
  return false;
}
// Where things lie or fall between the corners, also where the land sleeps.
static std::vector<Vec> places_of_items(Pos low, Pos high) {
  constexpr Name item = "__builtin:item";
  constexpr Vec half{0.5, 0.5, 0.5};
  std::vector<Vec> places;
  for (const Object object : objects_in(Vec(low) - half, Vec(high) + half))
    if (object.is(item)) places.push_back(object.pos());
  const Pos first = block_of(low), last = block_of(high);
  for (int x = first.x; x <= last.x; ++x)
    for (int y = first.y; y <= last.y; ++y)
      for (int z = first.z; z <= last.z; ++z)
        if (const Block* block = block_with(Pos{x, y, z} * Block::side))
          for (const StoredEntity& asleep : block->asleep)
            if (asleep.name == item) places.push_back(asleep.pos);
  return places;
}
// The highest thing that may have come down from there: through a shaft, or past the edge of a tower or a cliff, from
// which they fly aside.
static std::optional<Vec> find_fallen(Vec place, int least = 0) {
  constexpr int deepest = 1000, farthest = 24;
  constexpr std::size_t most = 300'000;
  constexpr double thin = 0.2;
  constexpr Pos beside[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  const Pos top = node_at(place + Vec{0, 0.1, 0});
  const auto is_free = [&](Pos pos) {  // a ladder leaves some room
    const auto [x, y, z] = Vec(pos);
    return std::max(std::abs(pos.x - top.x), std::abs(pos.z - top.z)) <= farthest && block_with(pos) &&
           has_room(Box{x - thin, y - thin, z - thin, x + thin, y + thin, z + thin});
  };
  std::size_t count = 0;
  std::set<Pos> open{top};  // of one height
  for (int down = 0; down < deepest && !open.empty() && count < most; ++down) {
    std::vector<Pos> reached(open.begin(), open.end());
    for (std::size_t i = 0; i < reached.size(); ++i)
      for (const Pos side : beside)
        if (const Pos next = reached[i] + side; !open.count(next) && is_free(next)) {
          open.insert(next);
          reached.push_back(next);
        }
    count += reached.size();
    const Pos middle = top.below(down), aside{farthest, 0, farthest};
    for (const Vec thing : down < least ? std::vector<Vec>() : places_of_items(middle.below() - aside, middle + aside))
      if (const Pos at = node_at(thing); open.count(at) || open.count(at.above())) return thing;  // on a slab, say
    open.clear();
    for (const Pos pos : reached)
      if (is_free(pos.below())) open.insert(pos.below());
  }
  return {};
}
// What lies where nobody is stays there.
void forget_gone_loss(Player player) {
  const auto place = player.health() > 0 ? place_of_loss(player) : std::nullopt;
  if (!place || !is_active(node_at(*place))) return;
  if (!things_lost(player).empty() || holds_things_of(player, node_at(*place))) return;
  const Vec above = read_pos(player.meta().text(fell_from)).value_or(*place);
  const auto fallen = find_fallen(above, scattered);  // some may lie on the other side
  if (fallen) player.meta().set(fell_from, pos_text(above));
  player.meta().set(lost_at, fallen ? pos_text(*fallen) : "");
}

Metadata& known_homes() { return module_storage("known_homes"); }

// Who lies in bed lies over both halves, and one of them may be no goal for the hand.
static Pos node_of_home(Vec home) {
  constexpr Pos beside[] = {{0, 0, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  constexpr double half = 0.6;
  const Pos middle = node_at(home);
  load_land(middle, 1);
  for (const Pos side : beside)
    if (distance(home, middle + side) < half && def_at(middle + side).pointable) return middle + side;
  return middle;
}

// The nearest, which may have strolled on a little since they left it.
static std::optional<Pos> find_own_animal(Player player, const std::string& wanted) {
  std::optional<Pos> nearest;
  for (const OwnAnimal& animal : own_animals(player)) {
    const auto off = [&](Vec there) { return effort_to(player, there); };
    if (region_called(animal.pos) != region_called(player.pos()) || fit(wanted, animal.name) < Fit::by_end) continue;
    if (!nearest || off(animal.pos) < off(*nearest)) nearest = node_at(animal.pos + Vec{0, 0.1, 0});
  }
  return nearest;
}

std::optional<Pos> find_remembered(Player player, const std::string& wanted) {
  const std::string word = lower(wanted);
  const auto home = word == "home" || word == "bed" ? home_of(player) : std::nullopt;
  const bool is_home_here = home && region_called(*home) == region_called(player.pos());
  auto place = is_home_here ? std::optional(node_of_home(*home)) : find_opened(player, word);
  const bool is_thing = place.has_value();
  if (!place) place = find_own_animal(player, word);
  if (!place || word == "home") return place;
  const auto seen = find_in_sight(player, word), known = seen ? seen : find_passed(player, word);
  if (!known || !is_thing) return known ? std::nullopt : place;
  // Their own bed behind a closed door or in the dark is nearer than a neighbour's, and so is their furnace than
  // another one far off. Who looks for the next chest of a ruin has opened the last one.
  constexpr double few_steps = 16;
  const double away = distance(player.pos(), middle_of(*known));
  const bool is_meant = is_home_here || away > few_steps;
  return is_meant && distance(player.pos(), *place) + 1 < away ? place : std::nullopt;
}

// Of a crooked trunk several parts may hang one above the other.
bool is_left_hanging(Player player, Pos trunk) {
  const auto highest = static_cast<int>(reach(player)) + 1;
  if (!group(get_node(trunk), "tree")) return false;
  for (int gap = 1; gap <= highest; ++gap) {
    trunk = trunk.below();
    if (group(get_node(trunk), "tree")) gap = 0;
    else if (def_at(trunk).walkable && !group(get_node(trunk), "leaves")) return false;
  }
  return true;
}

bool is_at_one_of(const std::vector<Pos>& trees, Pos pos) {
  constexpr int crown = 2;
  return std::ranges::any_of(trees, [&](Pos tree) {
    return std::abs(pos.x - tree.x) <= crown && std::abs(pos.z - tree.z) <= crown;
  });
}

std::optional<Pointed> trunk_in_leaves(
    Player player, const std::string& words, int radius, const std::vector<Pos>& left_out) {
  const auto is_leaves = [](Pos pos) { return group(get_node(pos), "leaves") > 0; };
  for (const Pointed& thing : things_called(player, words, radius)) {
    const bool is_trunk = thing.kind == Pointed::node && group(get_node(thing.under), "tree");
    if (!is_trunk || is_at_one_of(left_out, thing.under) || is_post(words, thing.under)) continue;
    if (is_left_hanging(player, thing.under)) continue;
    const auto before = lies_behind(player.eye_pos(), middle_of(thing));
    if (before && is_leaves(*before)) return thing;
  }
  return {};
}

// Insects are caught with a net, and no other hand gets hold of them.
static std::string tool_for_aiming(Player player, const std::string& words) {
  constexpr int in_sight = 48;
  const Pos middle = node_at(player.eye_pos());
  const ItemDef* found = nullptr;
  for (int x = -in_sight; x <= in_sight && !found; ++x)
    for (int y = -in_sight; y <= in_sight && !found; ++y)
      for (int z = -in_sight; z <= in_sight && !found; ++z) {
        const Pos pos = middle + Pos{x, y, z};
        const ItemDef& def = def_at(pos);
        const bool shows = def.draw != Draw::airlike && !def.pointable && def.liquid == Liquid::none;
        if (shows && fit(words, called(def.name)) != Fit::no && can_see(player, pointed_node(pos, pos))) found = &def;
      }
  if (!found) return "";
  for (const ItemDef* item : all_items())
    if (item->kind != ItemKind::node && can_aim_at(*found, *item))
      return cat(called(found->name), " is there, but you need ", called(item->name), " in the hand");
  return "";
}

std::string buries(Player player) {
  const Node head = get_node(node_at(player.eye_pos()));
  return group(head, "falling_node") && hides(item_def(head)) ? called(head.name) : "";
}

bool means_all_items(const std::string& words) {
  constexpr std::string_view all[] = {"item", "items", "things", "stuff", "loot", "drops"};
  return std::ranges::count(all, words) > 0;
}

// "38 Cobblestone and 4 more", also where the land sleeps; "" where nothing shows.
static std::string told_things_lost(Vec place) {
  const Pos middle = node_at(place);
  std::vector<std::string> things;
  for (const Object thing : objects_near(place, scattered))
    if (const std::string* item = thing[item_entity::itemstring]) things.push_back(called(ItemStack(*item)));
  const Pos aside{scattered, scattered, scattered}, first = block_of(middle - aside), last = block_of(middle + aside);
  for (int x = first.x; x <= last.x; ++x)
    for (int y = first.y; y <= last.y; ++y)
      for (int z = first.z; z <= last.z; ++z)
        if (const Block* block = block_with(Pos{x, y, z} * Block::side))
          for (const StoredEntity& asleep : block->asleep)
            if (asleep.name == "__builtin:item" && distance(asleep.pos, place) <= scattered)
              things.push_back(called(ItemStack(deserialize(asleep.data)["itemstring"].text())));
  if (things.empty()) return "";
  return things.size() > 1 ? cat(things.front(), " and ", things.size() - 1, " more") : things.front();
}

static std::string told_loss(Player player) {
  constexpr double near = 3;
  const auto place = place_of_loss(player);
  if (!place || distance(*place, player.pos()) < near) return "";
  const Pos feet = node_at(*place + Vec{0, 0.1, 0});
  const std::string region = region_called(*place);
  const auto above = read_pos(player.meta().text(fell_from));
  const bool is_here = region == region_called(player.pos());
  const auto told_way = [](Pos to) { return cat(": walk ", to.x, " ", to.y, " ", to.z, " leads there"); };
  const auto fallen = is_here && !above ? find_fallen(*place, scattered) : std::nullopt;
  const std::string things = told_things_lost(*place);
  return cat("; you died at ", above ? node_at(*above + Vec{0, 0.1, 0}) : feet,
      above ? ", and what you had fell down from there" : "", is_here ? told_way(feet) : cat(", ", region),
      things.empty() ? "" : cat("; still there: ", things),
      fallen ? cat("; some of what you had fell down from there", told_way(node_at(*fallen))) : "");
}

bool is_harmed_at(Player player, Vec there) {
  const auto ground = ground_under(there, deepest_step);  // which may lie below it
  return !harm_at(player, there).empty() || (ground && !harm_at(player, {there.x, ground->height, there.z}).empty());
}

std::string way_out_of(Player player, const std::string& sand) {
  struct Side {
    const char* name;
    Vec way;
  };
  constexpr Side sides[] = {{"north", {0, 0, 1}}, {"south", {0, 0, -1}}, {"east", {1, 0, 0}}, {"west", {-1, 0, 0}}};
  const Vec feet = Vec(node_at(player.pos() + Vec{0, 0.1, 0})) - Vec{0, 0.5, 0};
  for (const Side& side : sides)
    for (const double down : {0, 1})
      if (const Vec beside = feet + side.way - Vec{0, down, 0};
          has_room(player, beside) && ground_under(beside, 1) && !is_harmed_at(player, beside) &&
          !is_harmed_at(player, beside + side.way))
        return cat("turn ", side.name, "; walk 2 gets you out");
  return cat("dig ", lower(sand), " frees you");
}

// Over a plain a creature shows from farther away than one walks up to it by its name.
static Object creature_far_away(Player player, const std::string& words) {
  constexpr double in_sight = 128;
  Object nearest;
  double least = in_sight;
  for (const Object object : objects_near(player.eye_pos(), in_sight)) {
    const double away = distance(player.eye_pos(), object.pos());
    const bool is_alive = object != player && is_creature(object) && health_of(object) > 0;
    if (!is_alive || away >= least || !can_be_seen(object) || fit_of_object(words, object) == Fit::no) continue;
    if (!can_see(player, pointed_object(object))) continue;
    least = away;
    nearest = object;
  }
  return nearest;
}

std::string unseen(Player player, const std::string& words) {
  constexpr std::string_view ways[] = {"up", "down", "left", "right", "back", "north", "south", "east", "west"},
                             below[] = {"ground", "floor"}, above[] = {"sky", "sun", "moon", "stars"};
  constexpr double highest_roof = 40;
  const std::string first = words.substr(0, words.find(' '));
  const bool is_upright = first == "up" || first == "down";
  if (std::ranges::count(ways, first))
    return cat("\"", first, "\" is a direction; turn ", first, is_upright ? " 90" : "", " looks there");
  if (const std::string sand = buries(player); !sand.empty())
    return cat("you see nothing but the ", sand, " that has buried you: ", way_out_of(player, sand));
  const Vec feet = player.pos();
  const bool swims = is_swum_in(def_at(node_at(feet))) || is_swum_in(def_at(node_at(feet - Vec{0, 1, 0})));
  if (std::ranges::count(below, words))
    return swims && !lies_behind(player.eye_pos(), player.eye_pos() - Vec{0, reach(player), 0})
               ? "you swim, and no ground is within reach"
           : !swims && !ground_under(player.pos(), reach(player))
               ? "you are in the air; wait until you have landed"
               : "turn down 90 looks at the ground";
  if (std::ranges::count(above, words) && !lies_behind(player.eye_pos(), player.eye_pos() + Vec{0, highest_roof, 0}))
    return "turn up 90 looks at the sky";
  if (const auto post = find_any_in_sight(player, words); post && is_post_of_house(words, *post))
    return cat("no tree can be seen from here, only ",
        is_framed(post->under) ? "a log in a wall at " : "a post of a house at ", post->under, "; walk on; dig ",
        post->under.x, " ", post->under.y, " ", post->under.z, " would take that");
  if (const std::string tool = tool_for_aiming(player, words); !tool.empty()) return tool;
  if (lower(words) == "home") {
    const auto home = home_of(player);
    if (!home) return "your home is the bed in which you have slept: you have none";
    const std::string region = region_called(*home);
    if (region != region_called(player.pos())) return cat("home is ", region);
    return cat("home is at ", node_at(*home), ", and walk home leads there");
  }
  if (const Object far = creature_far_away(player, words)) {
    const Pos there = node_at(far.pos());
    return cat(called(far), " is still ", std::lround(distance(player.pos(), far.pos())), " away: walk ", there.x, " ",
        there.z, " leads there");
  }
  for (const Player& other : players())
    if (other != player && lower(other.name()) == lower(words)) return cat(other.name(), " can't be seen from here");
  const bool is_dark = light_at(node_at(player.eye_pos())) == 0;
  constexpr int near = 8;
  const bool means_all = means_all_items(words);  // and no item frame
  const auto is_meant = [&](Object lost) { return fit_of_object(words, lost) != Fit::no; };
  const bool is_lost = means_all || lower(words) == "bones" || std::ranges::any_of(things_lost(player), is_meant);
  const std::string loss = is_lost ? told_loss(player) : "";
  const std::string more =
      !loss.empty()                          ? loss
      : is_dark                              ? "; it is dark"
      : trunk_in_leaves(player, words, near) ? "; leaves hide the trunk: dig leaves"
      : means_all                            ? ""
                                             : meant(words, names_in_sight(player));
  const bool are_several = more.empty() && contains(words, " and ");
  const auto fits = [&](const auto* def) { return fit(words, called(def->name)) != Fit::no; };
  const bool is_name = std::ranges::any_of(all_items(), fits) || std::ranges::any_of(all_entity_defs(), fits);
  if (more.empty() && !means_all && !is_name && !contains(words, " "))
    return cat("nothing is called ", words, "; look names what is near, and walk X Z leads to a place");
  return cat("no ", words, " can be seen from here", are_several ? "; name one thing at a time" : more);
}

// Each kind of node by the nearest of it that can be seen.
std::set<std::string> names_in_sight(Player player) {
  constexpr int far = 16;
  constexpr std::size_t most_looks = 40;  // of a kind that is mostly buried
  std::set<std::string> names;
  const Vec eye = player.eye_pos();
  for (const Object object : objects_near(eye, far))
    if (object != player && can_be_seen(object) && can_see(player, pointed_object(object)))
      names.insert(called(object));
  const Pos middle = node_at(eye);
  load_land(middle, far);
  std::map<const ItemDef*, std::vector<Pos>> kinds;
  for (int x = -far; x <= far; ++x)
    for (int y = -far; y <= far; ++y)
      for (int z = -far; z <= far; ++z) {
        const Pos pos = middle + Pos{x, y, z};
        const ItemDef& def = def_at(pos);
        if (def.draw != Draw::airlike && (def.pointable || def.liquid == Liquid::source)) kinds[&def].push_back(pos);
      }
  for (auto& [def, places] : kinds) {
    const std::size_t looks = std::min(places.size(), most_looks);
    std::ranges::partial_sort(places, places.begin() + static_cast<std::ptrdiff_t>(looks), {}, [&](Pos pos) {
      return distance(eye, pos);
    });
    places.resize(looks);
    if (std::ranges::any_of(places, [&](Pos pos) {
          return (!is_buried(pos) || pos == middle) && can_see(player, pointed_node(pos, pos));
        }))
      names.insert(called(def->name));
  }
  return names;
}

std::set<std::string> names_carried(Player player) {
  std::set<std::string> names;
  for (const ItemStack& stack : player.inventory().list("main"))
    if (!stack.empty()) names.insert(called(stack.name));
  return names;
}

namespace {

// How many letters one has to type, leave out or change to come from one word to the other.
std::size_t slips_between(std::string_view a, std::string_view b) {
  std::vector<std::size_t> row(b.size() + 1);
  std::iota(row.begin(), row.end(), 0U);
  for (std::size_t i = 0; i < a.size(); ++i) {
    std::size_t before = std::exchange(row[0], i + 1);
    for (std::size_t j = 0; j < b.size(); ++j) {
      const std::size_t changed = before + (a[i] == b[j] ? 0 : 1);
      before = row[j + 1];
      row[j + 1] = std::min({changed, row[j] + 1, row[j + 1] + 1});
    }
  }
  return row.back();
}

// Such as "villager" before a wall of village bricks, which is no slip of the finger.
bool is_name_of_other(const std::string& wanted) {
  const auto is_called_so = [&](const auto* def) { return join(words_of_name(called(def->name)), "") == wanted; };
  return std::ranges::any_of(all_entity_defs(), is_called_so) || std::ranges::any_of(all_items(), is_called_so);
}

}  // namespace

std::string meant(const std::string& typed, const std::set<std::string>& names) {
  constexpr std::size_t least = 3, letters_a_slip = 3;
  const std::string wanted = join(words_of_name(typed), "");
  if (wanted.size() < least) return "";
  std::size_t fewest = wanted.size() / letters_a_slip + 1;
  std::string best;
  for (const std::string& name : names) {
    std::vector<std::string> words = words_of_name(name);
    words.push_back(join(words, ""));
    for (const std::string& word : words) {
      const bool is_swapped = std::ranges::is_permutation(word, wanted);
      const std::size_t slips = contains(word, wanted) ? 0 : is_swapped ? 1 : slips_between(wanted, word);
      const bool is_other = slips > 0 && wanted.size() == least && !word.starts_with(wanted.front());  // bed and red
      if (slips >= fewest || is_other) continue;
      fewest = slips;
      best = name;
    }
  }
  if (fewest > 0 && !best.empty() && is_name_of_other(wanted)) return "";
  return best.empty() ? "" : cat("; did you mean ", best, "?");
}

}  // namespace engine
