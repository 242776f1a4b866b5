/*
 * Draws what a player would see by sending a ray through each pixel into the world of nodes, and
 * turns pictures into coloured text or a PNG file. take_picture() first has scene_of() gather the
 * sky, the objects near the eye and the rooted plants; then a Ray walks from node to node, looks
 * up how each kind appears and adds up colours from near to far until hardly anything shines
 * through. Looks and given colours are kept in `palette`, which all_looks() fills, so scene_of()
 * calls that before it asks for a colour. Nodes aren't copied into the scene but read while the
 * rays run, so the world mustn't change meanwhile.
 */
#include "engine/terminal/picture.h"
#include <png.h>
#include <algorithm>
#include <memory>
#include <numbers>
#include <unordered_map>
#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "engine/base/per_game.h"
#include "engine/base/settings.h"
#include "engine/client/hud.h"
#include "engine/client/records.h"
#include "engine/client/sky.h"
#include "engine/server/play.h"
#include "engine/server/server.h"
#include "engine/terminal/called.h"
#include "engine/terminal/finding.h"
#include "engine/world/map.h"

namespace engine {
namespace {

// `farthest` is in nodes: fog is complete there at the latest, and meet_box() finds nothing beyond
// it. `rounding` is the slack for telling on which face of a box a computed point lies.
constexpr double farthest = 140, rounding = 1e-6;
// Stands in whole for a Look::torch; slimmed() takes only its width and depth.
constexpr Box stick{-0.07, -0.5, -0.07, 0.07, 0.15, 0.07};
// Brightness by the side of a box that is seen. Since they differ, the edges of a block show even
// where both sides have the same colour.
constexpr double shade_top = 1, shade_x = 0.8, shade_z = 0.66, shade_bottom = 0.5;

// Channels go from 0 to 1 but may leave that range while light and spots are multiplied in; they
// are cut off only in rgb().
struct Color {
  double r = 0, g = 0, b = 0;
  Color() = default;
  Color(double r, double g, double b) : r(r), g(g), b(b) {}
  explicit Color(std::uint32_t rgb)
      : r((rgb >> 16 & 255) / 255.0), g((rgb >> 8 & 255) / 255.0), b((rgb & 255) / 255.0) {}
  friend Color operator*(Color c, double n) { return {c.r * n, c.g * n, c.b * n}; }
  friend Color operator+(Color a, Color b) { return {a.r + b.r, a.g + b.g, a.b + b.b}; }
  // Adding 0.5 rounds to the nearest step: 0.5 becomes 127.5 + 0.5 = 128.
  std::uint32_t rgb() const {
    const auto byte = [](double v) { return static_cast<std::uint32_t>(std::clamp(v, 0.0, 1.0) * 255 + 0.5); };
    return byte(r) << 16 | byte(g) << 8 | byte(b);
  }
};
// A share of 0 gives `a`, 1 gives `b`.
Color mix(Color a, Color b, double share) { return a * (1 - share) + b * share; }

// How a kind of node looks. The games may ship a table "colors.txt" with lines "name = #RRGGBB", where "name*" stands
// for all that begin so; others get a steady colour from their name.
struct Look {
  // mounted: as large as its selection boxes, such as a torch at a wall.
  // upper_part: invisible but solid, so it shows what reaches up from the node below, such as a door.
  enum Shape : std::uint8_t { nothing, cube, boxes, mounted, plant, torch, upper_part } shape = nothing;
  // Of a rooted plant this is the colour of the ground block; the plant's own is in `of_plant`.
  Color color;
  double covers = 1;                    // how much of what lies behind it is hidden
  bool glows = false, is_slim = false;  // slim: a stick within its selection box, which is easier to point at
  // Measured from the middle of the node, so 0.5 is its upper border.
  double half_width = 0.45, top = 0.5;  // of plants
  // A plant that stands in the water above the ground it is rooted in: one node high, or as high as its byte says.
  enum Rooted : std::uint8_t { no, low, by_byte } rooted = no;
  Color of_plant{};
};
// `looks` has the id of the item as its index.
struct Palette {
  Settings colors;
  std::vector<Look> looks;
};
// Empty until all_looks() has run; given_color() finds nothing in it before that.
PerGame<Palette> palette;

// Spreads nearby numbers over the whole range, with the same result for the same input, so spots
// and leaves stay where they are from picture to picture. The upper half is taken because
// multiplying carries the influence of the low bits upwards.
std::uint32_t scatter(std::uint64_t n) {
  n ^= n >> 31;
  n *= 0x9E3779B97F4A7C15u;
  n ^= n >> 29;
  n *= 0xC2B2AE3D27D4EB4Fu;
  return static_cast<std::uint32_t>(n >> 32);
}

// Takes the hue from the lowest 16 bits, and two bytes for the rest: the strongest channel lies
// between 0.45 and 0.85, the weakest is 35 to 65 percent below it. No name thus gets black or pure
// white.
Color color_of_name(Name name) {
  const std::uint32_t n = scatter(name.number());
  const double hue = (n & 0xFFFF) / 65536.0 * 6, pale = 0.35 + (n >> 16 & 255) / 255.0 * 0.3,
               bright = 0.45 + (n >> 24) / 255.0 * 0.4;
  // A channel is full around its own hue and falls off towards the others. With hue 0, part(0) is
  // `bright`, as 2 - 3 is cut to 0, while part(2) and part(4) are bright * (1 - pale): a red.
  const auto part = [&](double shift) {
    return bright * (1 - pale * std::clamp(2 - std::abs(std::fmod(hue + shift, 6) - 3), 0.0, 1.0));
  };
  return {part(0), part(2), part(4)};
}

// The full name comes first, then the ending within a module, then ever shorter beginnings. For
// "beds:bed_red" it asks for "beds:bed_red", "beds:*_red", "beds:bed_red*", "beds:bed_re*" and so
// on to "b*"; the longest beginning wins, and a bare "*" is never asked for.
std::optional<std::uint32_t> given_color(std::string name, const Settings& colors) {
  auto color = read_color(colors.text(name));
  // Without a colon npos + 1 is 0, so the module is empty; without an underscore the state is the
  // whole name, for the same reason.
  const std::string of_module = name.substr(0, name.find(':') + 1), state = name.substr(name.rfind('_') + 1);
  if (!color) color = read_color(colors.text(cat(of_module, "*_", state)));
  for (; !color && !name.empty(); name.pop_back()) color = read_color(colors.text(name + "*"));
  return color;
}

bool is_blank(const Tile& tile) { return std::string_view(tile.image) == "blank.png"; }

Color color_of_item(Name item) {
  const auto given = given_color(item.str(), palette->colors);
  return given ? Color(*given) : color_of_name(item);
}

// It wears the pictures of the block in which the plant is rooted.
Color ground_of(const ItemDef& rooted) {
  // The first cube with the same first picture decides.
  for (const ItemDef* def : all_items())
    if (def->draw == Draw::cube && def->tiles.size() && rooted.tiles.size() &&
        def->tiles[0].image == rooted.tiles[0].image)
      return color_of_item(def->name);
  // No such cube: the plant's own name gives the colour of the ground, too.
  return color_of_item(rooted.name);
}

// Works out once per kind what a ray needs to know. Early returns leave `shape` at `nothing`,
// through which rays pass; what comes after the switch corrects the shape's usual values.
Look look_of(const ItemDef& def) {
  Look look;
  if (def.kind != ItemKind::node || def.name == "ignore") return look;
  if (def.tiles.size() && std::all_of(def.tiles.begin(), def.tiles.end(), is_blank)) return look;
  // The mesh of a sunflower is as high as both of its halves.
  const bool is_upper_half = def.draw == Draw::airlike && def.pointable && def.groups["plant"];
  // Only the upper half of a tall plant goes on from here, to be drawn as a plant. Other airlike
  // nodes stay invisible, or stand for what reaches up from below.
  if (def.draw == Draw::airlike && !is_upper_half) {
    if (def.walkable && !def.pointable) look.shape = Look::upper_part;
    return look;
  }
  look.color = color_of_item(def.name);
  look.glows = def.light_source > 4;
  look.is_slim = def.groups["torch"] > 0;
  switch (def.draw) {
    case Draw::liquid:
    case Draw::flowing_liquid:
      look.shape = Look::cube;
      // A liquid that shines by itself, such as lava, can't be looked through.
      look.covers = def.light_source > 4 ? 1 : 0.6;
      break;
    case Draw::glasslike:
    case Draw::framed_glass:
      look.shape = Look::cube;
      look.covers = 0.25;
      break;
    case Draw::cube:
    case Draw::allfaces: look.shape = Look::cube; break;
    case Draw::airlike:
    case Draw::plant:
    case Draw::firelike: look.shape = Look::plant; break;
    case Draw::torchlike: look.shape = Look::torch; break;
    case Draw::mesh: {
      // What one can walk through is slim, also when a whole node of it can be pointed at.
      const auto& boxes = def.selection_box.fixed;
      // Only the first box is measured; a node is 1 wide.
      const bool is_wide = def.selection_box.kind == Boxes::fixed_ && boxes.size() && boxes[0].x1 - boxes[0].x0 >= 1;
      const bool is_plant = def.selection_box.kind == Boxes::regular || def.groups["plant"];
      // The order matters: what is solid shows its boxes even if it is in the group of plants, and
      // a wide selection box counts only for what is neither solid nor a plant, since drawn in
      // full it would look like a block.
      look.shape = def.walkable ? Look::boxes : is_plant ? Look::plant : is_wide ? Look::torch : Look::mounted;
      break;
    }
    case Draw::rooted_plant:
      look.shape = Look::boxes;
      look.rooted = def.byte_kind == ByteKind::level ? Look::by_byte : Look::low;
      // The boxes of such a node are the ground, so they get its colour; the plant above is drawn
      // by way of Scene::rooted.
      look.of_plant = std::exchange(look.color, ground_of(def));
      break;
    default: look.shape = Look::boxes;
  }
  if (look.shape == Look::boxes && def.walkable && !hides(def)) look.covers = 0.25;  // such as a pane
  // Comes after the line for panes, so 0.6 holds where both apply.
  if (look.shape == Look::boxes && def.liquid_movement) look.covers = 0.6;
  // What can be pointed at says how big a plant is.
  if (look.shape == Look::plant && def.selection_box.fixed.size()) {
    // A selection box can only make the plant smaller than the usual size, never larger than its
    // node.
    look.half_width = std::min(look.half_width, def.selection_box.fixed[0].x1);
    look.top = std::min(look.top, def.selection_box.fixed[0].y1);
  }
  return look;
}

// Builds the looks on the first call and again when their number no longer matches that of the
// items. The reference points into the palette, and a Scene keeps it, so they mustn't be rebuilt
// while a Scene is in use.
const std::vector<Look>& all_looks() {
  std::vector<Look>& looks = palette->looks;
  if (looks.size() != all_items().size()) {
    // Must be read before look_of(), which asks for colours.
    palette->colors = Settings(game_info().path + "/colors.txt");
    looks.clear();
    for (const ItemDef* def : all_items()) {
      // Items needn't come in the order of their ids; an id that is skipped keeps an empty Look,
      // which shows nothing.
      if (looks.size() <= def->id) looks.resize(def->id + 1);
      looks[def->id] = look_of(*def);
    }
  }
  return looks;
}

// The first "#RRGGBB" with which a picture is dyed.
std::optional<std::uint32_t> dye_of(const Properties& looks) {
  // In "cloth.png^[multiply:#AA2211" the colon is found, and the seven characters after it are
  // "#AA2211". The first texture with ":#" decides, even if its colour can't be read.
  for (const Text& texture : looks.textures) {
    const std::string_view words(texture);
    if (const std::size_t at = words.find(":#"); at != words.npos) return read_color(words.substr(at + 1, 7));
  }
  return {};
}

// Goes by the most telling name: a lying item has the colour of what it is, a falling node that of
// the node, and a player can have a line of their own in "colors.txt".
Color color_of(Object object) {
  const std::string* item = object[item_entity::itemstring];
  const Node* falling = object[falling_entity::node];
  const Name name =
      object.is_player() ? Name(object.name())
      : item             ? ItemStack(*item).name
      : falling          ? falling->name
                         : object.entity_name();
  const auto given = given_color(name.str(), palette->colors), dye = dye_of(object.properties());
  const Color usual = given ? Color(*given) : color_of_name(name);
  // Three tenths of the usual colour stay, so two kinds with the same dye can still differ.
  return dye ? mix(usual, Color(*dye), 0.7) : usual;
}

// Daylight from 0 in the night to 1 at noon.
double daylight() { return std::clamp((0.3125 - std::abs(time_of_day() - 0.5)) / 0.0625, 0.0, 1.0); }

// What is the same for all rays of one picture. `looks` and the pointers in `rooted` lead into the
// palette.
struct Scene {
  const std::vector<Look>& looks;
  Vec eye;
  double day;
  Color high, low;           // sky above and at the horizon
  double far;                // where the fog hides everything
  std::optional<Color> fog;  // else it has the colour of the sky
  struct Body {
    Vec pos, front;
    Box box;
    Color color;
    // Filled in by scene_of() once all bodies are there; with 0, nearly all rays would be taken to
    // pass it.
    double reach = 0;                          // no part of it is farther from its place
    std::shared_ptr<const Picture> picture{};  // a node wide and high, for who looks along `front`
  };
  std::vector<Body> objects;
  std::unordered_map<Pos, const Look*> rooted{};  // the nodes of the water that plants reach up into
};

// One look in one direction. It steps through the grid from border to border, so it skips no node,
// however thin the corner it cuts. id_at() leaves the light of the node it read in `light_`, so
// the order of the calls matters.
class Ray {
 public:
  Ray(const Scene& scene, Vec direction) : scene_(scene), direction_(direction) {}

  Color color() {
    Color seen;
    double open = 1;  // share of the light that still comes from farther away
    // Adds one layer behind those already met. Water that covers 0.6 gives 0.6 of its colour and
    // leaves 0.4 open for what comes next. Fog grows with the cube of the distance: at half of
    // `far` it takes 1/8, at `far` everything.
    const auto meet = [&](Color color, double covers, double distance) {
      const double fog = std::pow(distance / scene_.far, 3);
      seen = seen + mix(color, behind(), std::min(1.0, fog)) * (open * covers);
      open *= 1 - covers;
    };
    // Objects aren't in the grid, so the nearest is sought beforehand and put in when the walk
    // comes to its distance; 1e9 means none.
    const auto [object, object_color] = nearest_object();
    Pos cell = node_at(scene_.eye);
    const double d[3] = {direction_.x, direction_.y, direction_.z};
    const double start[3] = {scene_.eye.x, scene_.eye.y, scene_.eye.z};
    int at[3] = {cell.x, cell.y, cell.z}, step[3], side = 1;
    double next[3], every[3];
    for (int i = 0; i < 3; ++i) {
      step[i] = d[i] < 0 ? -1 : 1;
      // Distance along the ray between two borders on this axis. With 1e9 an axis along which the
      // ray doesn't move is never the next one.
      every[i] = d[i] == 0 ? 1e9 : std::abs(1 / d[i]);
      // Nodes have their middle at whole numbers, so borders lie at halves. From x = 0.2 in node 0
      // with direction 0.5 the first is (0.5 - 0.2) / 0.5 = 0.6 away, and the following ones 2
      // apart.
      next[i] = d[i] == 0 ? 1e9 : (at[i] + 0.5 * step[i] - start[i]) / d[i];
    }
    // The kind of node the ray is in. An eye under water thus sees no surface between one water
    // node and the next.
    std::uint16_t inside = id_at(cell);
    // The loop begins with the node after this one, so what shares the eye's own node is looked at
    // here.
    if (const auto [look, hit, shade] = part_before_eye(cell, next); hit >= 0 && hit < object)
      meet(lit(*look, light_, shade, scene_.eye + direction_ * hit), look->covers, hit);
    // Also ends when less than a fiftieth of the light would still come through.
    for (double distance = 0; distance < scene_.far && open > 0.02;) {
      side = next[0] < next[1] ? (next[0] < next[2] ? 0 : 2) : (next[1] < next[2] ? 1 : 2);
      // The object lies within the stretch through the present node, so it comes before anything
      // in the next. It hides all behind it.
      if (object < next[side] && object >= distance) {
        meet(object_color, 1, object);
        break;
      }
      distance = next[side];
      // A full block is lit by the light in front of its face, not by that inside of it, so this
      // is kept before id_at() replaces it.
      const std::uint8_t light = light_;
      at[side] += step[side];
      next[side] += every[side];
      const std::uint16_t id = id_at({at[0], at[1], at[2]});
      const Look& here = look_of_id(id);
      const bool is_clear = here.shape == Look::nothing || here.covers < 1;
      // Must come before the check for clear nodes below, which would go on through the water and
      // miss the plant in it.
      if (const auto rooted = scene_.rooted.find({at[0], at[1], at[2]}); is_clear && rooted != scene_.rooted.end())
        if (const double hit = plant(*rooted->second, rooted->first, distance, next); hit >= 0) {
          // A copy, since the shared Look has the colour of the ground.
          Look plant = *rooted->second;
          plant.color = plant.of_plant;
          meet(lit(plant, light_, shade_x, scene_.eye + direction_ * hit), 1, hit);
          break;
        }
      // Nothing to draw: air, or the inside of a clear liquid or glass, where only the first face
      // is shown.
      if (here.shape == Look::nothing || (here.covers < 1 && here.shape == Look::cube && id == inside)) {
        inside = id;
        continue;
      }
      const bool goes_on = std::exchange(inside, id) == id;
      const bool is_upper = here.shape == Look::upper_part;
      // The boxes of a door belong to its lower node, so the upper one is drawn with those, moved
      // one down.
      const Pos pos{at[0], at[1] - is_upper, at[2]};
      const Look& look = is_upper ? look_of_id(id_at(pos)) : here;
      if (is_upper && look.shape != Look::boxes) continue;
      if (look.shape == Look::cube) {
        // A cube fills its node, so it is met right at the border.
        meet(lit(look, light, shade(side, step[side]), scene_.eye + direction_ * distance), look.covers, distance);
      } else if (const auto [hit, shade] = part(look, pos, distance, next); hit >= 0) {
        // The check at the head of the loop would come too late here: the part farther back in
        // this node would already hide the object.
        if (object < hit && object >= distance) {  // such as an item before its frame
          meet(object_color, 1, object);
          break;
        }
        // Of two panes side by side, the second begins exactly at the border where the first ends.
        if (goes_on && look.covers < 1 && hit < distance + rounding) continue;  // no edge shows between two of them
        const Vec point = scene_.eye + direction_ * hit;
        // What doesn't fill its node is lit by the light in its own place; for an upper part that
        // is the lower node, which id_at() read last.
        meet(lit(look, light_, shade, point), look.covers, hit);
      }
    }
    // What is still open shows the sky or the fog.
    return seen + behind() * open;
  }

 private:
  static double shade(int side, int step) {
    // A ray that goes down meets the top of a block, one that goes up its bottom.
    return side == 0 ? shade_x : side == 2 ? shade_z : step < 0 ? shade_top : shade_bottom;
  }

  // The horizon has a tenth of the high colour; from a steepness of 0.5625, about 34 degrees up,
  // it is the high colour alone, and a little below the horizon the low one alone.
  Color sky() const { return mix(scene_.low, scene_.high, std::clamp(direction_.y * 1.6 + 0.1, 0.0, 1.0)); }

  Color behind() const { return scene_.fog ? *scene_.fog : sky(); }

  const Look& look_of_id(std::uint16_t id) const {
    // An id beyond the table takes the last look instead of reading past the end; the table must
    // have at least one.
    return scene_.looks[std::min<std::size_t>(id, scene_.looks.size() - 1)];
  }

  // Keeps the last block, as neighbouring nodes are mostly in the same one. Where there is no
  // block it answers "ignore", which shows nothing, so the ray goes on through it.
  std::uint16_t id_at(Pos pos) {
    if (!block_ || block_->at != block_of(pos)) block_ = find_block(block_of(pos));
    if (!block_) {
      light_ = 15;
      return id_of("ignore");
    }
    const int cell = cell_of(pos);
    light_ = block_->light[cell];
    return block_->ids[cell];
  }

  // Each node face is sprinkled with slightly darker and lighter spots, so that distances can be read.
  Color lit(const Look& look, std::uint8_t light, double shade, Vec point) const {
    // The upper four bits hold light that doesn't depend on the time of day, the lower four what
    // is there at full day. Of the latter a quarter stays at night: 15 becomes 3.75.
    const double level = std::max<double>(light >> 4, (light & 15) * (0.25 + 0.75 * scene_.day));
    // Numbers the eighths of a node. The 0.01 keeps points on a face, where v * 8 is whole, from
    // flickering between two numbers. The way over a signed integer is needed for places below 0,
    // and 20 bits let three numbers fit side by side into 64.
    const auto texel = [](double v) {
      return static_cast<std::uint64_t>(static_cast<std::int64_t>(std::floor(v * 8 + 0.01))) & 0xFFFFF;
    };
    const double spots =
        0.9 + 0.2 * (scatter(texel(point.x) << 40 ^ texel(point.y) << 20 ^ texel(point.z)) & 255) / 255.0;
    // Light around it doesn't matter to what glows; only a part of the shade stays, from 1.0 at
    // the bottom to 1.2 at the top.
    if (look.glows) return look.color * (spots * (0.8 + 0.4 * shade));
    // A tenth remains without any light, so shapes can be made out in the dark. Half the light
    // gives about 0.44.
    return look.color * (shade * spots * (0.1 + 0.9 * std::pow(level / 15, 1.4)));
  }

  // Narrows the stretch of the ray that is inside of the box, axis by axis; `box` is relative to
  // `middle`. Answers the distance at which the ray enters, or -1 if nothing of the stretch is
  // left.
  double meet_box(const Box& box, Vec middle) const {
    double from = 0, to = farthest;
    const double low[3] = {middle.x + box.x0, middle.y + box.y0, middle.z + box.z0},
                 high[3] = {middle.x + box.x1, middle.y + box.y1, middle.z + box.z1};
    const double start[3] = {scene_.eye.x, scene_.eye.y, scene_.eye.z},
                 d[3] = {direction_.x, direction_.y, direction_.z};
    for (int i = 0; i < 3; ++i) {
      // Along this axis the ray never moves, so it is between the two sides all the way or not at
      // all; dividing by 0 is avoided.
      if (d[i] == 0) {
        if (start[i] < low[i] || start[i] > high[i]) return -1;
        continue;
      }
      // Which of the two comes first depends on the direction, hence min and max.
      const double a = (low[i] - start[i]) / d[i], b = (high[i] - start[i]) / d[i];
      from = std::max(from, std::min(a, b));
      to = std::min(to, std::max(a, b));
    }
    return from > 0 && from <= to ? from : -1;  // from the inside nothing shows
  }

  // Of what doesn't fill its place: where it is met, below 0 = nowhere, and the shade of the side that shows.
  std::pair<double, double> part(const Look& look, Pos pos, double from, const double* next) const {
    if (look.shape == Look::plant) return {plant(look, pos, from, next), shade_x};
    if (look.shape == Look::torch) return {meet_box(stick, pos), shade_x};
    return boxes(look, pos);
  }

  // Who stands in a doorway has the closed door in their own place. A leaf of a plant there would hide all the rest.
  std::tuple<const Look*, double, double> part_before_eye(Pos cell, const double* next) {
    const bool is_upper = look_of_id(id_at(cell)).shape == Look::upper_part;
    // Goes down one node if the eye is in an upper part, else stays.
    const Pos pos = cell.below(is_upper);
    const Look& look = look_of_id(id_at(pos));
    if (look.shape != Look::boxes && look.shape != Look::mounted && look.shape != Look::torch) return {&look, -1, 0};
    const auto [hit, shade] = part(look, pos, 0, next);
    // What lies beyond the eye's node is left to the loop, such as the lower half of a door seen
    // from the upper one.
    return {&look, hit <= std::min({next[0], next[1], next[2]}) ? hit : -1, shade};
  }

  // How far away the nearest box is, and the shade of the side that shows.
  std::pair<double, double> boxes(const Look& look, Pos pos) const {
    std::pair<double, double> nearest{-1, shade_x};
    // Mounted things can be walked through, so their place is taken from the selection boxes.
    for (Box box : node_boxes(pos, look.shape == Look::mounted ? BoxKind::selection : BoxKind::node)) {
      if (look.is_slim) box = slimmed(box);
      if (const double hit = meet_box(box, pos); hit >= 0 && (nearest.first < 0 || hit < nearest.first))
        nearest = {hit, shade_of_face(box, scene_.eye + direction_ * hit - Vec(pos))};
    }
    return nearest;
  }
  // Keeps the height and the middle: a torch at a wall from x 0.3 to 0.5 becomes a stick from 0.33
  // to 0.47.
  static Box slimmed(const Box& box) {
    const double x = (box.x0 + box.x1) / 2, z = (box.z0 + box.z1) / 2;
    return {x + stick.x0, box.y0, z + stick.z0, x + stick.x1, box.y1, z + stick.z1};
  }

  // Two crossed pictures with gaps between their leaves.
  double plant(const Look& look, Pos pos, double from, const double* next) const {
    // `next` is already past this node's entry, so the smallest is where the ray leaves it.
    const double to = std::min({next[0], next[1], next[2]});
    const Vec start = scene_.eye - Vec(pos);
    double nearest = -1;
    for (const int side : {1, -1}) {
      // The pictures stand on the diagonals x = z and x = -z of the node, and this solves for
      // where the ray crosses one. Parallel to it the answer is -1, which is below `from` and thus
      // skipped.
      const double across = direction_.x - side * direction_.z;
      const double hit = across == 0 ? -1 : -(start.x - side * start.z) / across;
      if (hit < from || hit > to) continue;
      const Vec point = start + direction_ * hit;
      // Eight by eight fields, counted from the lower corner.
      const int u = static_cast<int>((point.x + 0.5) * 8), v = static_cast<int>((point.y + 0.5) * 8);
      if (std::abs(point.x) > look.half_width || point.y > look.top) continue;
      const bool leaf =
          scatter(pos_hash(pos) * 64 + static_cast<std::uint64_t>(u * 8 + v)) % 8 < static_cast<unsigned>(7 - v / 2);
      if (leaf && (nearest < 0 || hit < nearest)) nearest = hit;
    }
    return nearest;
  }

  std::pair<double, Color> nearest_object() const {
    // 1e9 stands for no object and is farther than any border the walk gets to.
    std::pair<double, Color> nearest{1e9, {}};
    for (const Scene::Body& body : scene_.objects) {
      const Vec to = body.pos - scene_.eye;
      const double along = dot(to, direction_);
      // The squared distance between the ray's line and the body's place, by Pythagoras; this
      // needs a direction of length 1. It spares the box test for most bodies.
      if (dot(to, to) - along * along > body.reach * body.reach) continue;  // the ray passes it
      if (const double hit = meet_box(body.box, body.pos); hit > 0 && hit < nearest.first) {
        const Vec at = scene_.eye + direction_ * hit - body.pos;
        nearest = {hit,
            body.picture ? color_in_picture(body, at)
                         : body.color * (is_eye(body, at) ? 0.15 : shade_of_face(body.box, at))};
      }
    }
    return nearest;
  }

  // `at` and `box` must be relative to the same point. The top and bottom are asked first, so they
  // win at an edge.
  static double shade_of_face(const Box& box, Vec at) {
    if (at.y > box.y1 - rounding) return shade_top;
    if (at.y < box.y0 + rounding) return shade_bottom;
    return at.x > box.x1 - rounding || at.x < box.x0 + rounding ? shade_x : shade_z;
  }

  static Color color_in_picture(const Scene::Body& body, Vec at) {
    const Picture& picture = *body.picture;
    const auto pixel = [](double share, int size) { return std::clamp(static_cast<int>(share * size), 0, size - 1); };
    // How far the point is to the side of the middle, seen along `front`; pixel() keeps a point on
    // the very rim inside of the picture.
    const int x = pixel(0.5 - dot(at, cross(body.front, {0, 1, 0})), picture.width);
    const int y = pixel(0.5 - at.y, picture.height);
    const Color color(picture.pixels[static_cast<std::size_t>(y) * picture.width + x]);
    // The body's colour holds only the light here, and darkens the picture's own.
    return {color.r * body.color.r, color.g * body.color.g, color.b * body.color.b};
  }

  // Two dark spots show where the front is.
  static bool is_eye(const Scene::Body& body, Vec at) {
    // For a box 0.6 wide and 1.8 high the spots are 0.075 to 0.195 aside of the middle and 1.26 to
    // 1.58 above the bottom. Bodies without a front have a zero vector there, so `ahead` is 0 and
    // no spot shows.
    const double half = std::min(body.box.x1 - body.box.x0, body.box.z1 - body.box.z0) / 2;
    const double ahead = dot(at, body.front) / half, aside = std::abs(dot(at, cross(body.front, {0, 1, 0}))) / half;
    const double height = (at.y - body.box.y0) / (body.box.y1 - body.box.y0);
    return ahead > 0.7 && aside > 0.25 && aside < 0.65 && height > 0.7 && height < 0.88;
  }

  const Scene& scene_;
  // Of length 1, so that distances along the ray are in nodes.
  Vec direction_;
  // The block that id_at() read last, or null if there was none.
  Block* block_ = nullptr;
  std::uint8_t light_ = 0;
};

Color read(const std::string& color, Color otherwise) {
  const auto rgb = read_color(color);
  return rgb ? Color(*rgb) : otherwise;
}

// Degrees across, of a spyglass only a few.
double field_of_view(Player player) {
  constexpr double usual = 72;
  const Player::Fov fov = player.fov();
  const double zoomed = player.holds(Key::zoom) ? player.properties().zoom_fov : 0;
  // The zoom key comes first, then what was set for the player, as degrees or as a factor: a
  // factor of 0.5 gives 36 degrees.
  const double degrees = zoomed > 0 ? zoomed : fov.value <= 0 ? usual : fov.is_factor ? usual * fov.value : fov.value;
  // The result is in radians. The limit keeps the tangent in take_picture() from running away
  // towards 180 degrees.
  return std::clamp(degrees, 1.0, 160.0) * std::numbers::pi / 180;
}

// A ray that enters water can't know what is rooted below it, so the nodes into which plants reach
// are listed beforehand. This goes through 49 * 49 * 49 nodes; plants rooted farther away don't
// show.
void find_rooted(Scene& scene) {
  constexpr int near = 24;
  const Pos middle = node_at(scene.eye);
  for (int x = -near; x <= near; ++x)
    for (int z = -near; z <= near; ++z)
      for (int y = -near; y <= near; ++y) {
        const Pos ground = middle + Pos{x, y, z};
        const Block* const block = find_block(block_of(ground));
        if (!block) continue;
        const int cell = cell_of(ground);
        const Look& look = scene.looks[std::min<std::size_t>(block->ids[cell], scene.looks.size() - 1)];
        // The byte holds sixteenths: 48 means three nodes high. Otherwise the value of the enum is
        // the height itself, `no` being 0 and `low` 1.
        const int height = look.rooted == Look::by_byte ? block->bytes[cell] / 16 : look.rooted;
        for (int up = 1; up <= height; ++up) scene.rooted[ground.above(up)] = &look;
      }
}

// Thin along the way it faces: of several boxes beside each other when it stands aslant.
struct Board {
  // The heights are relative to the place to which the boxes are added.
  double yaw, half_width, low, high;
};
// Boxes can't be turned, so a slanting board becomes a row of small ones. `add` gets the offset of
// each from the middle, and its box.
template <class Add> void add_board(const Board& board, Add add) {
  constexpr double thin = 0.04;
  const double across = board.half_width * std::cos(board.yaw), along = board.half_width * std::sin(board.yaw);
  // With a half width of 0.3 at 45 degrees both shares are 0.212, which makes 5 parts; straight
  // along an axis one share is 0 and a single box is enough.
  const int parts = std::max(1, static_cast<int>(std::min(std::abs(across), std::abs(along)) / thin));
  const double x = std::max(thin, std::abs(across) / parts), z = std::max(thin, std::abs(along) / parts);
  for (int i = 0; i < parts; ++i) {
    // The middles of the parts between -1 and 1; of five: -0.8, -0.4, 0, 0.4, 0.8.
    const double side = (2 * i + 1.0) / parts - 1;
    add(Vec{side * across, 0, side * along}, Box{-x, board.low, -z, x, board.high, z});
  }
}

void add_picture(Scene& scene, Object object, double bright) {
  constexpr double thin = 0.01, half = 0.5;
  for (const Text& texture : object.properties().textures) {
    // offered_picture() reads no other kind of file.
    if (!std::string_view(texture).ends_with(".tga")) continue;
    const auto picture = offered_picture(texture.str());
    if (!picture) continue;
    const Vec front = yaw_direction(object.yaw());
    // A single box around the picture: thin along the way it faces, and wider the more it stands
    // aslant.
    const double x = std::max(thin, half * std::abs(front.z)), z = std::max(thin, half * std::abs(front.x));
    scene.objects.push_back({object.pos(), front, {-x, -half, -z, x, half, z}, Color(1, 1, 1) * bright, 0,
        std::make_shared<const Picture>(*picture)});
  }
}

// What a node shows by something of its own: the cloth of a banner, the letters of a sign, the item or map in a frame,
// armour on its stand.
void add_shown(Scene& scene, Object object, double bright) {
  const Properties& looks = object.properties();
  // What is attached to something else is left out.
  if (!looks.visible || object.parent()) return;
  Vec place = object.pos();
  // Takes `place` by reference, so changes to it further down count.
  const auto add = [&](const Box& box, Color color) { scene.objects.push_back({place, {}, box, color * bright}); };
  if (looks.visual == Visual::item || looks.visual == Visual::wielditem) {
    constexpr double half = 0.22;
    if (!looks.item.empty()) add({-half, -half, -half, half, half, half}, color_of_item(Name(looks.item)));
    return;
  }
  // The small step up settles to which node something on the border between two belongs.
  const Pos node = node_at(object.pos() + Vec{0, 0.1, 0});
  if (has_meta(node) && inventory(node).has_list("armor")) {
    constexpr Box pieces[] = {{-0.2, 0.95, -0.2, 0.2, 1.35, 0.2}, {-0.3, 0.35, -0.2, 0.3, 0.9, 0.2},
        {-0.2, -0.2, -0.15, 0.2, 0.3, 0.15}, {-0.2, -0.45, -0.2, 0.2, -0.25, 0.2}};
    add({-0.06, -0.45, -0.06, 0.06, 1.3, 0.06}, color_of_item(node_name(node)));
    // From head to feet; the pieces are in the places 2 to 5 of the list.
    for (int i = 0; i < 4; ++i)
      if (const ItemStack piece = inventory(node).get("armor", i + 2); !piece.empty())
        add(pieces[i], color_of_item(piece.name));
    return;
  }
  const auto dye = dye_of(looks);
  // Reads `dye` without asking, so it may be called only where there is one.
  const auto add_part = [&](Vec aside, const Box& box) {
    scene.objects.push_back({place + aside, {}, box, Color(*dye) * bright});
  };
  if (dye && looks.visual == Visual::upright_sprite) {
    // Letters on a post would lie inside of the box that stands for it.
    const Vec out{place.x - node.x, 0, place.z - node.z};
    // Moves them outwards to 0.22 from the middle of the node, the way they already lean. Exactly
    // in the middle there is no such way, and normalising would have nothing to go by.
    if (length(out) < 0.3 && length(out) > 0) place = Vec{1.0 * node.x, place.y, 1.0 * node.z} + normalize(out) * 0.22;
    // Three strips stand for the lines of writing.
    for (const double line : {0.12, 0.0, -0.12}) add_board({object.yaw(), 0.3, line - 0.025, line + 0.025}, add_part);
  } else if (dye && looks.visual == Visual::mesh) {
    // A banner whose node is two above the object's hangs at a wall; its cloth is moved up a
    // little and back against it.
    const bool hangs_at_wall = node_name(node.above(2)) == object.entity_name();
    if (hangs_at_wall) place += Vec{0, 0.15, 0} - yaw_direction(object.yaw()) * 0.4;
    add_board({object.yaw(), 0.45, 0.3, 1.95}, add_part);
  } else if (looks.visual == Visual::upright_sprite) {
    add_picture(scene, object, bright);
  }
}

// What hangs high on a wall may have its middle in the ceiling, where no light is.
int light_on(Object object) {
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}};
  const Pos middle = node_at(object.pos() + Vec{0, 0.5, 0});
  // Where the light isn't known it counts as full; a body that glows is never darker than its
  // glow.
  int light = std::max(light_at(middle).value_or(15), object.properties().glow);
  if (!def_at(middle).light_passes)
    for (const Pos side : sides) light = std::max(light, light_at(middle + side).value_or(0));
  return light;
}

// Gathers what the rays need. The looks are fetched while the Scene is made, which also loads the
// colours that color_of() uses for the objects below.
Scene scene_of(Player player) {
  const View& seen = view(player);
  // A ratio set for this player goes before the time of day.
  const double day = seen.day_night_ratio.value_or(daylight());
  const Sky& sky = seen.sky;
  // Any sky but the regular one has a single colour, from the horizon to the top.
  const Color day_high = sky.kind == "regular" ? read(sky.day_sky, {0.4, 0.7, 1}) : read(sky.base_color, {0, 0, 0});
  const Color day_low = sky.kind == "regular" ? read(sky.day_horizon, {0.6, 0.8, 1}) : day_high;
  const double light = 0.08 + 0.92 * day;
  Scene scene{all_looks(), player.eye_pos(), day, day_high * light, day_low * light, farthest, {}, {}};
  // Below 0 no distance is set. At least 1 is kept, as the fog is computed by dividing by it.
  if (sky.fog_distance >= 0) scene.far = std::clamp(sky.fog_distance, 1.0, farthest);
  if (const auto fog = read_color(sky.fog_color)) scene.fog = Color(*fog) * light;
  for (const Object object : objects_near(scene.eye, 60)) {
    if (object == player) continue;
    const double bright = 0.15 + 0.85 * std::min(light_on(object), 15) / 15;
    // What isn't to be seen as a body may still show something, such as the letters of a sign.
    if (!can_be_seen(object)) {
      add_shown(scene, object, bright);
      continue;
    }
    const Vec front = is_creature(object) ? yaw_direction(object.yaw()) : Vec{0, 0, 0};
    scene.objects.push_back({object.pos(), front, object.selection_box(), color_of(object) * bright});
  }
  for (Scene::Body& body : scene.objects) {
    const Box& b = body.box;
    // The distance of the farthest corner: a box 0.6 wide and deep that rises 1.8 from its place
    // gives about 1.85. It must come after all bodies are added, those of add_shown() included.
    body.reach = length({std::max(-b.x0, b.x1), std::max(-b.y0, b.y1), std::max(-b.z0, b.z1)});
  }
  find_rooted(scene);
  return scene;
}

// What lies over the whole view leaves its middle free, such as frost, or the dark that closes in on the blind. Only
// what has a colour in "colors.txt" shows.
void cover_edge(Picture& picture, Player player) {
  constexpr double free = 0.25, covered = 0.85;  // of the way from the middle to the side
  for (const auto& [id, e] : hud_of(player)) {
    const auto color = read_color(palette->colors.text(e.content));
    // A scale of -100 or below is one that stretches over the whole width; smaller images on the
    // screen are passed over.
    if (e.kind != HudElement::image || e.scale_x > -100 || !color) continue;
    for (int y = 0; y < picture.height; ++y)
      for (int x = 0; x < picture.width; ++x) {
        // 0 in the middle, 1 at the middle of a side and about 1.41 in a corner. At 0.55 the
        // colour covers half.
        const double away = std::hypot(2 * (x + 0.5) / picture.width - 1, 2 * (y + 0.5) / picture.height - 1);
        std::uint32_t& pixel = picture.pixels[static_cast<std::size_t>(y) * picture.width + x];
        pixel = mix(Color(pixel), Color(*color), std::clamp((away - free) / (covered - free), 0.0, 1.0)).rgb();
      }
  }
}

}  // namespace

// Reads an uncompressed TGA of 24 bits a pixel, whose pixels follow directly after the header. A
// file that is missing, of another kind or too short gives nothing.
std::optional<Picture> offered_picture(const std::string& name) {
  constexpr std::size_t header = 18;
  const std::string bytes = read_file(offered_file(name)).value_or("");
  const auto byte = [&](std::size_t at) { return static_cast<std::uint32_t>(static_cast<unsigned char>(bytes[at])); };
  // The size is asked first, since byte() doesn't check its place.
  if (bytes.size() < header || byte(2) != 2 || byte(16) != 24) return {};
  const std::size_t width = byte(12) | byte(13) << 8, height = byte(14) | byte(15) << 8;
  // Width and height come from the file itself, so they are held against its length before a pixel
  // is read.
  if (bytes.size() < header + width * height * 3) return {};
  Picture picture{static_cast<int>(width), static_cast<int>(height), std::vector<std::uint32_t>(width * height)};
  for (std::size_t y = 0; y < height; ++y)  // the lowest row comes first
    for (std::size_t x = 0; x < width; ++x) {
      const std::size_t at = header + 3 * ((height - 1 - y) * width + x);
      // The file has blue first, then green and red.
      picture.pixels[y * width + x] = byte(at + 2) << 16 | byte(at + 1) << 8 | byte(at);
    }
  return picture;
}

Picture take_picture(Player player, int width, int height) {
  const Scene scene = scene_of(player);
  // What the eye is in dyes the whole view, such as water; the top byte says how strongly, the
  // rest is the colour.
  const std::uint32_t tint = def_at(node_at(scene.eye)).tint;
  Picture picture{width, height, std::vector<std::uint32_t>(static_cast<std::size_t>(width) * height)};
  const Vec ahead = player.look_dir(), right = normalize(cross(ahead, {0, 1, 0})) * -1, up = cross(ahead, right);
  // Half the size of a window one node ahead of the eye, through which the rays go. 72 degrees
  // make it 0.73; the height follows from the sides of the picture, so pixels are square.
  const double wide = std::tan(field_of_view(player) / 2), tall = wide * height / width;
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      // Through the middle of the pixel; `v` counts upwards while rows count downwards.
      const double u = (2 * (x + 0.5) / width - 1) * wide, v = (1 - 2 * (y + 0.5) / height) * tall;
      const Color seen = Ray(scene, normalize(ahead + right * u + up * v)).color();
      picture.pixels[static_cast<std::size_t>(y) * width + x] = mix(seen, Color(tint), (tint >> 24) / 255.0).rgb();
    }
  // Comes last, as it lies over everything, the tint included.
  cover_edge(picture, player);
  return picture;
}

// The middle, where one aims, light on dark and dark on light.
void mark_middle(Picture& picture) {
  // Grows with the picture: 320 pixels across give a mark of 4 by 2.
  const int size = std::max(1, picture.width / 160);
  for (int y = (picture.height - size) / 2; y < (picture.height + size) / 2; ++y)
    for (int x = picture.width / 2 - size; x < picture.width / 2 + size; ++x) {
      std::uint32_t& pixel = picture.pixels[static_cast<std::size_t>(y) * picture.width + x];
      // Green alone stands for the brightness.
      pixel = (pixel >> 8 & 255) > 140 ? 0x000000 : 0xFFFFFF;
    }
}

// A character is about twice as high as wide, so each one shows two pixels: the upper in the
// colour of the letter, the lower in that of its background. The last row of an odd number is left
// out.
std::string half_blocks(const Picture& picture) {
  std::string text;
  const auto color = [&text](int layer, std::uint32_t c) {
    text += cat("\x1b[", layer, ";2;", c >> 16 & 255, ";", c >> 8 & 255, ";", c & 255, "m");
  };
  for (int y = 0; y + 1 < picture.height; y += 2) {
    // No pixel has this value, so the first character of a row sets both colours. That is needed
    // because each row ends by resetting them; within a row a colour is written only when it
    // changes.
    std::uint32_t above = ~0u, below = ~0u;
    for (int x = 0; x < picture.width; ++x) {
      const std::uint32_t a = picture.pixels[static_cast<std::size_t>(y * picture.width + x)];
      const std::uint32_t b = picture.pixels[static_cast<std::size_t>((y + 1) * picture.width + x)];
      if (a != above) color(38, above = a);
      if (b != below) color(48, below = b);
      text += "▀";
    }
    text += "\x1b[0m\n";
  }
  return text;
}

// Answers whether libpng could write the file.
bool write_png(const std::string& path, const Picture& picture) {
  std::vector<std::uint8_t> bytes;
  for (const std::uint32_t c : picture.pixels)
    bytes.insert(bytes.end(), {std::uint8_t(c >> 16), std::uint8_t(c >> 8), std::uint8_t(c)});
  // libpng wants the fields that aren't set to be zero.
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = static_cast<png_uint_32>(picture.width);
  image.height = static_cast<png_uint_32>(picture.height);
  image.format = PNG_FORMAT_RGB;
  // The 0 after the bytes says that rows follow each other without gaps.
  return png_image_write_to_file(&image, path.c_str(), 0, bytes.data(), 0, nullptr);
}

}  // namespace engine
