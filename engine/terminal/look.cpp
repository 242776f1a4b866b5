/*
 * Turns what a player sees and knows into terminal text: a picture in half blocks, then lines of
 * words on place, aim, dangers, home and gear. look() brings it together: a helper with nothing to
 * tell returns an empty string, and look() drops those before it joins the rest. Directions rest
 * on degrees_to_the_left, by which place_in_view decides whether a thing is told at all and
 * direction_words picks its side. HUD elements go two ways: over_view puts them into words, while
 * pictures_held_up copies out the pictures among them, for look() and for lay_pictures_over.
 */
#include "engine/terminal/look.h"
#include <sys/ioctl.h>
#include <unistd.h>
#include <algorithm>
#include <cmath>
#include <functional>
#include <iterator>
#include <map>
#include <numbers>
#include <ranges>
#include <set>
#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "engine/client/hud.h"
#include "engine/client/records.h"
#include "engine/client/seen.h"
#include "engine/server/play.h"
#include "engine/terminal/called.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/flight.h"
#include "engine/terminal/picture.h"
#include "engine/terminal/walk.h"

namespace engine {
namespace {

// is_visible counts an element with this content as showing nothing, although its content isn't
// empty.
constexpr const char* no_picture = "blank.png";

std::string bar(double full, double most, const char* sign, const char* empty) {
  std::string text;
  for (int i = 1; i <= 10; ++i) text += most > 0 && full * 10 >= i * most - most / 2 ? sign : empty;
  return text;
}

std::string words_of(const HudElement& e) {
  const std::string content = one_line(e.content), name = one_line(e.name);
  if (e.kind == HudElement::image) return name;
  // A text that already begins with its name isn't given the name a second time.
  if (e.kind == HudElement::text) return name.empty() || content.starts_with(name) ? content : cat(name, " ", content);
  // Kinds not handled up to here, waypoints among them, give no words, and over_view leaves out
  // whatever has none.
  return e.kind == HudElement::statbar ? cat(name.empty() ? content : name, " ", e.number) : "";
}

std::string hotbar_words(Player player) {
  std::vector<std::string> slots;
  // Slots count from 1, as wield_slot() does in the comparison below.
  for (int slot = 1; slot <= hotbar(player).slots; ++slot) {
    const ItemStack stack = player.inventory().get("main", slot);
    const std::string item = stack.empty() ? "-" : called(stack);
    // The bold codes take no columns: wrapped() copies them without counting their width.
    slots.push_back(slot == player.wield_slot() ? cat("\x1b[1m>", item, "\x1b[0m") : item);
  }
  return cat("[", join(slots, " | "), "]");
}

std::string bars_words(Player player) {
  const HudFlags& shown = hud_flags(player);
  std::vector<std::string> all;
  const double breath_max = player.properties().breath_max;
  if (shown.healthbar)
    all.push_back(
        cat("health ", bar(player.health(), player.hp_max(), "♥", "·"), " ", player.health(), "/", player.hp_max()));
  // Full breath isn't told; the bar appears only once some is missing.
  if (shown.breathbar && player.breath() < breath_max)
    all.push_back(cat("breath ", bar(player.breath(), breath_max, "○", "·")));
  for (const OverView& seen : over_view(player)) all.push_back(seen.words);
  return join(all, "  ");
}

std::string time_and_weather(Player player) {
  if (has_levels()) return "";
  // The time is a share of the day, cut to whole minutes: 0.25 gives 360 and reads "6:00". The
  // ":0" below keeps five past six from reading "6:5".
  const int minutes = static_cast<int>(time_of_day() * 24 * 60);
  std::string text = cat(minutes / 60, minutes % 60 < 10 ? ":0" : ":", minutes % 60);
  const std::string weather = weather_called(player);
  return weather.empty() ? text : cat(text, ", ", weather);
}

// The remainder brings the difference into half a turn either way, so a look across the zero of
// the yaw works: a target at 10 degrees seen from a yaw of 350 gives 20, not -340. Positive is
// left, negative is right.
double degrees_to_the_left(Player player, Vec to) {
  return std::remainder(yaw_of(to) - player.look_yaw(), 2 * std::numbers::pi) * degrees;
}
// Nothing of what lies beside the view.
std::optional<std::string> place_in_view(Player player, Vec to) {
  constexpr double usual_edge = 40, beside = 0.7;  // degrees, nodes
  const Player::Fov fov = player.fov();
  // Only a factor below 1 narrows the edge: 0.5 leaves 20 degrees to each side. A larger factor
  // doesn't widen it, and a field of view that isn't a factor keeps the usual 40.
  const double edge = usual_edge * (fov.is_factor && fov.value > 0 ? std::min(fov.value, 1.0) : 1);  // of the blind
  // Almost straight above or below, the yaw says nothing useful, so such things are told by height
  // and pass whichever way the player looks. The next line takes heights between eye and feet as
  // the same place.
  if (std::hypot(to.x, to.z) < beside) {
    if (to.y < 0 && to.y > player.pos().y - player.eye_pos().y) return "beside you";  // they stand in the same place
    const long away = std::lround(length(to));
    return away == 0 ? "beside you" : cat(away, to.y < 0 ? " below" : " above");
  }
  if (std::abs(degrees_to_the_left(player, to)) > edge) return {};
  return direction_words(player, to);
}

// A mark that shows through walls stands for whoever is there.
std::map<std::uint64_t, std::string> glowing_ones(Player player) {
  constexpr double near = 2;
  std::map<std::uint64_t, std::string> all;
  for (const auto& [id, mark] : hud_of(player)) {
    // Only a mark without a name is taken for a glow.
    if (mark.kind != HudElement::waypoint || !mark.name.empty()) continue;
    const auto where = place_in_view(player, mark.world_pos - player.eye_pos());
    for (const Object object : objects_near(mark.world_pos, near)) {
      // The mark's own place decides whether it is in view, not that of the object near it. The
      // first living object that fits takes the mark and ends the search, so one mark never names
      // two.
      if (!where || object == player || !lives(object)) continue;
      all[object.id()] = cat(called(object), " glows, ", *where);
      break;
    }
  }
  return all;
}

// What stands or lies before the player, the nearest first: "Zombie, 6 ahead, facing you". Arrows and the like are told
// together, or nobody would read of the archers.
std::string things_in_view(Player player) {
  constexpr double far = 24;
  constexpr long long most = 5, creatures_always = 2;  // also behind all that lies about after a fight
  constexpr int monsters_always = 3;                   // also behind a herd
  const Vec eye = player.eye_pos();
  struct Thing {
    double away;
    std::string words, kind;  // "" = it lives
    bool is_monster;
  };
  std::vector<Thing> things;
  const std::map<std::uint64_t, std::string> glowing = glowing_ones(player);
  for (const Object object : objects_near(eye, far)) {
    // The seat is left out here because where_words tells of it.
    if (object == player || object == player.parent() || !can_be_seen(object)) continue;
    const Pointed thing = pointed_object(object);
    const Vec to = middle_of(thing) - eye;
    const auto where = place_in_view(player, to);
    // Glowing ones are skipped because their own words are added at the end; otherwise they would
    // be told twice.
    if (!where || glowing.contains(object.id()) || !can_see(player, thing)) continue;
    const double away = length(to);
    std::string words = cat(called(object), told_armor(object), ", ", *where);
    const Vec front{-std::sin(object.yaw()), 0, std::cos(object.yaw())};
    // front is where the thing looks and to leads from the eye to it, so a strongly negative
    // product means that it looks back at the player. The factor 0.8 allows about 37 degrees to
    // either side.
    if (lives(object) && dot(front, to) < -0.8 * away) words += ", facing you";
    if (seconds_until_blast(player, object)) words += ", hissing";
    const std::string riders = is_creature(object) ? "" : told_riders(object);
    if (!riders.empty()) words += cat(", ", riders);
    // Riders belong to the kind, so a vehicle with somebody in it isn't counted together with
    // empty ones.
    things.push_back(
        {away, words, lives(object) ? "" : cat(called(object), riders), object[is_monster] || hunts(object, player)});
  }
  // The steps below rely on this order: the nearest monsters get the places kept for monsters, and
  // the nearest of a kind lends its words to the whole group.
  std::ranges::sort(things, {}, &Thing::away);
  const long long creatures = std::ranges::count(things, "", &Thing::kind);
  // Places that lifeless things may fill. With six cows about it is 5 - 2 = 3, so two places stay
  // for the cows even if arrows lie nearer; with no creature it is all 5.
  long long room_for_others = most - std::min(creatures, creatures_always);
  int monsters = 0;
  // The counter moves only for monsters, so the three nearest keep the flag. A fourth loses it and
  // competes by distance like any other creature.
  for (Thing& thing : things) thing.is_monster = thing.is_monster && monsters++ < monsters_always;
  // It must be stable, or the order by distance within both groups would be lost.
  std::ranges::stable_partition(things, &Thing::is_monster);
  std::vector<std::pair<double, std::string>> found;
  std::set<std::string> told;
  for (const Thing& thing : things) {
    if (std::ssize(found) == most) break;
    // A kind is noted as told only while there is room, and later things of that kind are passed
    // over. Creatures have an empty kind and are told one by one.
    if (!thing.kind.empty() && (room_for_others == 0 || !told.insert(thing.kind).second)) continue;
    if (!thing.kind.empty()) --room_for_others;
    // This counts all of the kind within view, not just those met so far, so four arrows become
    // one entry ending in "(4 of them)".
    const auto alike = thing.kind.empty() ? 1 : std::ranges::count(things, thing.kind, &Thing::kind);
    found.push_back({thing.away, alike > 1 ? cat(thing.words, " (", alike, " of them)") : thing.words});
  }
  // Monsters were moved to the front only for the choice; here the chosen ones return to their
  // order by distance.
  std::ranges::stable_sort(found, {}, [](const auto& thing) { return thing.first; });
  std::vector<std::string> all;
  std::ranges::copy(found | std::views::values, std::back_inserter(all));
  // Glowing ones go before everything else and don't count towards the limit of five.
  std::ranges::copy(glowing | std::views::values, std::inserter(all, all.begin()));
  return join(all, "; ");
}

// What hurts whoever steps into it, or runs towards them, on whichever side it is: it needn't lie in the view.
std::string lava_near(Player player) {
  constexpr int near = 4, high = 2;
  // Whoever is already in such a liquid hears of it from where_words, and a seated player isn't
  // warned.
  if (player.parent() || !harmful_liquid_around(player).empty()) return "";
  const Vec feet = player.pos() + Vec{0, 0.5, 0}, eye = player.eye_pos();
  // It shrinks with each find, so the box is searched for the closest visible node. Since it
  // starts at 4, the corners of the box, which lie farther off, never count; of two equally near,
  // the first one stays.
  double nearest = near;
  std::string words;
  for (int x = -near; x <= near; ++x)
    for (int y = -1; y <= high; ++y)
      for (int z = -near; z <= near; ++z) {
        const Pos pos = node_at(feet) + Pos{x, y, z};
        const ItemDef& def = def_at(pos);
        const Vec to = Vec(pos) - feet;
        if (def.liquid == Liquid::none || def.damage_per_second <= 0 || length(to) >= nearest) continue;
        if (!seen_point(eye, pointed_node(pos, pos))) continue;
        nearest = length(to);
        words = cat(called(def.name), ", ", direction_words(player, to));
      }
  return words;
}

// It would fill the shelter that they dig there.
std::string running_water_at(Player player) {
  constexpr Vec little{0, 0.1, 0};  // who bobs at its top has their feet only just in it
  // Harmful liquids are passed over here, as harmful_liquid_around tells of those.
  for (const Vec feet : {player.pos() + little, player.pos() - little})
    if (const ItemDef& def = def_at(node_at(feet)); def.liquid == Liquid::flowing && def.damage_per_second <= 0)
      return player.parent() ? "" : cat("you are in ", called(def.name));
  return "";
}

std::string way_home(Player player) {
  constexpr double near = 5;
  const auto home = home_of(player);
  // Without a home the way has no length, so the check below returns before *home is read. Keep
  // that order.
  const Vec way = home ? *home - player.pos() : Vec{0, 0, 0};
  if (length(way) < near) return "";
  // In another region a direction from here would mean little, so only the region and the place
  // are told.
  if (const std::string region = region_called(*home); region != region_called(player.pos()))
    return cat("home is ", region, ", at ", place_text(*home));
  std::string words = cat("home is at ", place_text(*home));
  // Height is told apart from the way over ground: a way of (3, -12, 4) gives 5 in the compass
  // direction and "12 below". Straight above or below home the compass part drops out, and heights
  // under 5 aren't told.
  if (const long beside = std::lround(std::hypot(way.x, way.z)); beside > 0)
    words += cat(", ", beside, " to the ", compass_text(yaw_of(way)));
  if (std::abs(way.y) >= near) words += cat(", ", std::lround(std::abs(way.y)), way.y < 0 ? " below" : " above");
  return words;
}

// Nothing in the land where everybody begins.
std::string region_words(Player player) {
  const std::string region = region_called(player.pos());
  // The region at this fixed point counts as the usual one, unless there are levels; then every
  // named region is told.
  const bool is_usual = region.empty() || (!has_levels() && region == region_called({0, 8, 0}));
  return is_usual ? "" : cat("you are ", region);
}

// A picture over the view that came as a file while playing, such as a map. Its frame may be larger.
struct Shown {
  Picture picture;
  // x and y say where in the frame the picture's upper left corner lies, in pixels of the frame.
  double x, y, frame_width, frame_height;
};

// "[combine:140x140:6,6=map.tga": the picture in a frame.
std::optional<Shown> find_shown(const HudElement& e) {
  const std::size_t end = e.content.find(".tga");
  if (e.kind != HudElement::image || end == e.content.npos) return {};
  const std::size_t from = e.content.find_last_of("=:^", end) + 1;  // 0 when it stands alone
  auto picture = offered_picture(e.content.substr(from, end + 4 - from));
  if (!picture) return {};
  // These values hold for a picture without a frame. The scans below overwrite only what they can
  // read, so a name standing alone keeps a frame of its own size and no shift.
  Shown shown{*picture, 0, 0, static_cast<double>(picture->width), static_cast<double>(picture->height)};
  std::sscanf(e.content.c_str(), "[combine:%lfx%lf:", &shown.frame_width, &shown.frame_height);
  // from is where the name begins, so the last colon before it leads to the shift: in the example
  // above that is "6,6=", giving 6 and 6.
  if (from > 0) std::sscanf(e.content.c_str() + e.content.rfind(':', from) + 1, "%lf,%lf=", &shown.x, &shown.y);
  return shown;
}

// Takes every second pixel of every second row, without mixing neighbours. An odd last row or
// column is dropped, which keeps the index inside the picture: a width of 5 gives 2, read from
// columns 0 and 2.
std::string drawn_small(const Picture& picture) {
  constexpr int pixels_each = 2;
  Picture small{picture.width / pixels_each, picture.height / pixels_each, {}};
  for (int y = 0; y < small.height; ++y)
    for (int x = 0; x < small.width; ++x)
      small.pixels.push_back(
          picture.pixels[static_cast<std::size_t>(y * pixels_each * picture.width + x * pixels_each)]);
  return half_blocks(small);
}

// What hangs at a wall and came as a file while playing, such as a map in a frame.
std::string picture_aimed_at(const Pointed& aim) {
  constexpr double near = 0.6;
  if (aim.kind != Pointed::node) return "";
  for (const Object object : objects_near(aim.under, near))
    for (const Text& texture : object.properties().textures)
      if (std::string_view(texture).ends_with(".tga"))
        if (const auto picture = offered_picture(texture.str())) return drawn_small(*picture);
  return "";
}

// With what lies on it, such as the mark of the player.
std::vector<Picture> pictures_held_up(Player player) {
  constexpr std::uint32_t mark = 0xFF2020;
  constexpr int half_mark = 2;
  std::vector<Picture> all;
  for (const auto& [id, e] : hud_of(player)) {
    auto shown = find_shown(e);
    if (!shown) continue;
    Picture& picture = shown->picture;
    for (const auto& [other_id, other] : hud_of(player)) {
      // Only what hangs at the same screen position as the picture is taken for a mark on it.
      if (other_id == id || other.kind != HudElement::image || other.x != e.x || other.y != e.y || !is_visible(other))
        continue;
      // Offsets count from the middle of the frame's lower edge and are divided by the scale to
      // get picture pixels. With a frame of 140, a shift of 6, scale 1 and offsets 0 and -70, both
      // come to 64, the middle of a picture of 128.
      const int x = static_cast<int>(other.offset_x / e.scale_x + shown->frame_width / 2 - shown->x);
      const int y = static_cast<int>(other.offset_y / e.scale_y + shown->frame_height - shown->y);
      // The limits cut the four by four square at the picture's edges; a mark wholly outside
      // paints nothing.
      for (int at_y = std::max(0, y - half_mark); at_y < std::min(picture.height, y + half_mark); ++at_y)
        for (int at_x = std::max(0, x - half_mark); at_x < std::min(picture.width, x + half_mark); ++at_x)
          picture.pixels[static_cast<std::size_t>(at_y * picture.width + at_x)] = mark;
    }
    all.push_back(std::move(picture));
  }
  return all;
}

std::string told_pictures(Player player) {
  std::string text;
  for (const Picture& picture : pictures_held_up(player)) text += drawn_small(picture);
  return text;
}

}  // namespace

// Copies the pictures at double size along the lower edge, from right to left. In a view of
// 640x480, pictures of 128x128 begin at column 374, then at 108; a third would begin left of the
// view, so the work ends there. The first that doesn't fit also stops those after it.
void lay_pictures_over(Picture& view, Player player) {
  constexpr int larger = 2, gap = 10;
  int right = view.width - gap;
  for (const Picture& picture : pictures_held_up(player)) {
    const int width = picture.width * larger, height = picture.height * larger, left = right - width,
              top = view.height - gap - height;
    if (left < 0 || top < 0) return;
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x)
        view.pixels[static_cast<std::size_t>((top + y) * view.width + left + x)] =
            picture.pixels[static_cast<std::size_t>(y / larger * picture.width + x / larger)];
    right = left - gap;
  }
}

Screen screen() {
  constexpr int lines_of_words = 7, least = 10;
  winsize size{};
  // Without a terminal, or with one that reports no width, the caller gets a default Screen.
  if (!isatty(STDOUT_FILENO) || ioctl(STDOUT_FILENO, TIOCGWINSZ, &size) != 0 || !size.ws_col) return {};
  // A terminal of 80x24 leaves 17 lines for the picture. The lower limit also catches a height of
  // zero, which would come out as -7.
  return {std::clamp<int>(size.ws_col, 40, 200), std::clamp<int>(size.ws_row - lines_of_words, least, 60)};
}

// Breaks at the last blank once a line grows too wide, and indents what follows by two. A word
// longer than the line isn't cut: it runs over until the next blank. Line breaks already in the
// text start the count anew.
std::string wrapped(std::string_view text, int columns) {
  constexpr std::string_view next_line = "\n  ";
  std::string all;
  int width = 0, width_to_blank = 0;
  std::size_t blank = all.npos;  // where the line can be broken
  for (std::size_t i = 0; i < text.size(); ++i) {
    all += text[i];
    if (text[i] == '\x1b') {  // a colour takes no room
      while (i + 1 < text.size() && text[i] != 'm') all += text[++i];
      continue;
    }
    if (text[i] == '\n') {
      width = 0;
      blank = all.npos;
      continue;
    }
    // In UTF-8 the later bytes of a sign begin with the bits 10, so "♥" takes one column, not
    // three.
    const bool is_inside_sign = (static_cast<unsigned char>(text[i]) & 0xC0) == 0x80;
    if (!is_inside_sign) ++width;
    if (text[i] == ' ') {
      blank = all.size() - 1;
      width_to_blank = width;
    }
    if (width <= columns || blank == all.npos) continue;
    all.replace(blank, 1, next_line);
    // What came after the blank now stands on the new line behind its indent. At 8 columns, "abcd
    // efgh" breaks at a width of 9 with the blank at 5, so the new width is 9 + 2 - 5 = 6, that of
    // "  efgh".
    width += static_cast<int>(next_line.size()) - 1 - width_to_blank;
    // The blank is gone from the text, so its index must not be used again.
    blank = all.npos;
  }
  return all;
}

// On a screen of the usual size. What is empty, and what stands beside the screen, can't be seen.
bool is_visible(const HudElement& e) {
  constexpr double width = 1280, height = 720, edge = 20;  // what begins there still reaches into the view
  // The position is a share of the screen and the offset is in pixels: 0.5 with an offset of -100
  // gives 540. Waypoints skip the test of the edges, as their place is in the world.
  const double x = e.x * width + e.offset_x, y = e.y * height + e.offset_y;
  const bool is_shown =
      e.kind == HudElement::waypoint || (x >= -edge && x <= width + edge && y >= -edge && y <= height + edge);
  if (!is_shown || e.content.empty() || e.content == no_picture || e.scale_x == 0) return false;
  // A statbar at zero still shows if it has a background and a full length to draw it by.
  return e.kind != HudElement::statbar || e.number != 0 || (e.item != 0 && !e.background.empty());
}

namespace {

// "Health: 20/20" stands on its bar, whose own number is only how long it is.
bool has_text_on_it(Player player, const HudElement& bar) {
  constexpr double length = 160, height = 16;  // pixels
  return std::ranges::any_of(hud_of(player), [&](const auto& element) {
    const HudElement& e = element.second;
    // The text must share the bar's screen position and begin within its length, less than 16
    // pixels higher or lower.
    const double right = e.offset_x - bar.offset_x, down = e.offset_y - bar.offset_y;
    return e.kind == HudElement::text && is_visible(e) && e.x == bar.x && e.y == bar.y && right >= 0 &&
           right < length && std::abs(down) < height;
  });
}

}  // namespace

// bars_words prints these entries. The values are put right before the comparison with the entry
// before, so that equal words are recognised in their final form.
std::vector<OverView> over_view(Player player) {
  std::vector<OverView> all;
  for (const auto& [id, e] : hud_of(player)) {
    std::string words = is_visible(e) ? words_of(e) : "";
    // Their bars may count halves, or shares of the whole.
    if (e.kind == HudElement::statbar && words.starts_with("breath "))
      words = cat("breath ", rounded(player.breath()), " of ", player.properties().breath_max);
    // When the bar's item equals the greatest health, its own number is kept; otherwise the health
    // comes from the player.
    if (e.kind == HudElement::statbar && words.starts_with("health ") && player.hp_max() != e.item)
      words = cat("health ", rounded(player.health()), " of ", player.hp_max());
    // The text on the bar is an element of its own and gets told by itself, so the bar would only
    // repeat it.
    if (e.kind == HudElement::statbar && has_text_on_it(player, e)) continue;
    // Only the entry told just before is compared, so equal words farther apart are both kept.
    const bool is_shadow = !all.empty() && all.back().words == words;
    if (!words.empty() && !is_shadow) all.push_back({id, e.kind == HudElement::statbar, words});
  }
  return all;
}

// Up to 20 degrees off is ahead, beyond 135 is behind, and between them the sign picks the side:
// 90 degrees at 6.4 nodes reads "6 to the left". Less than half a node away has no side.
std::string direction_words(Player player, Vec to) {
  constexpr double at_the_side = 20, back = 135;
  const double left = degrees_to_the_left(player, to);
  const char* side = " ahead";
  if (std::abs(left) > back) side = " behind you";
  else if (std::abs(left) > at_the_side) side = left > 0 ? " to the left" : " to the right";
  const long away = std::lround(length(to));
  return away == 0 ? "beside you" : cat(away, side);
}

bool lies_in_bed(Player player) {
  return player.physics().speed <= 0 && group(node_name(node_at(player.pos())), "bed");
}

std::string harmful_liquid_around(Player player) {
  if (player.parent()) return "";
  // The first height with a harmful liquid wins, so the one at the eyes is named before the one at
  // the feet.
  for (const double up : {player.eye_height(), 0.1, -0.3}) {  // on whom it falls, who wades through it or bobs on it
    if (up < 0 && course_of(player).on_ground) continue;      // on its bank
    const ItemDef& node = def_at(node_at(player.pos() + Vec{0, up, 0}));
    if (node.liquid != Liquid::none && node.damage_per_second > 0) return called(node.name);
  }
  return "";
}

std::string where_words(Player player) {
  const Object seat = player.parent();
  // The remainder keeps the sign, so -10 stays negative until the output adds 360 and makes it
  // 350. A positive pitch looks down.
  const long yaw = std::lround(player.look_yaw() * degrees) % 360, down = std::lround(player.look_pitch() * degrees);
  const std::string liquid = harmful_liquid_around(player);
  // A seated player's own speed isn't told; way_of describes how the seat moves.
  const double speed = seat ? 0 : length(player.velocity());
  return cat("at ", place_text(player.pos()), liquid.empty() ? "" : cat(", in ", liquid),
      is_high_up(player) ? ", in the air" : "",
      speed > rushing ? cat(", at ", std::lround(speed), " nodes a second") : "", ", facing ",
      yaw < 0 ? yaw + 360 : yaw, " (", compass_text(player.look_yaw()), ")",
      down == 0 ? "" : cat(", ", std::abs(down), down > 0 ? " down" : " up"),
      seat ? cat("; ", called(seat), " ", way_of(seat, "faces ", "goes ")) : "");
}

// constinit makes sure that these are set up before any initialiser that runs at start, so such
// code finds them ready in whatever order files are initialised.
constinit Replaceable<std::vector<Name>(Object)> food_of;
constinit Replaceable<double()> seconds_of_meal;

std::string state_words(Object object) {
  const std::string condition = condition_of(object);
  const std::vector<Name> food = food_of(object);
  // Only the first food is named; an empty list leaves just the condition.
  return food.empty() ? condition : cat(condition, condition.empty() ? "" : ", ", "likes ", called(food.front()));
}

std::string aim_words(const Pointed& aim) {
  if (aim.kind == Pointed::nothing) return "aims at nothing";
  if (aim.kind == Pointed::object) {
    // Only that somebody is there is given away, neither name nor place.
    if (lives(aim.target()) && !can_be_seen(aim.target())) return "aims at somebody unseen";
    const std::string state = state_words(aim.target());
    return cat("aims at ", called(aim), told_armor(aim.target()), state.empty() ? "" : cat(" (", state, ")"), " at ",
        place_text(aim.target().pos()));
  }
  // The step from the node aimed at to the one before its face tells which face it is: (1, 0, 0)
  // reads "from the east". Height is asked first, then x, then z.
  const Pos side = aim.above - aim.under;
  const char* from =
      side.y       ? side.y > 0 ? "above" : "below"
      : side.x     ? side.x > 0 ? "the east" : "the west"
      : side.z > 0 ? "the north"
                   : "the south";
  return cat("aims at ", called(aim), " at ", aim.under, " from ", from);
}

constinit Replaceable<std::optional<Vec>(Player)> home_of;
constinit Replaceable<std::vector<OwnAnimal>(Player)> own_animals;
constinit Replaceable<std::string(Player)> weather_called;
constinit Replaceable<bool()> has_levels;

// is_known lets the caller leave out hunters told of elsewhere. Those hidden from sight are left
// out too, so nothing behind a wall is given away.
std::string hunters_at_hand(Player player, const std::function<bool(Object)>& is_known) {
  constexpr double near = 3.5;
  std::vector<Object> hunters = objects_near(player.pos(), near);
  std::erase_if(hunters, [&](Object object) {
    return !is_creature(object) || !lives(object) || !hunts(object, player) || is_known(object) ||
           !can_be_seen(object) || !can_see(player, pointed_object(object));
  });
  const auto away = [&](Object object) { return distance(player.pos(), object.pos()); };
  std::ranges::sort(hunters, {}, away);
  std::vector<std::string> all;
  for (const Object hunter : hunters)
    all.push_back(cat(called(hunter), ", ",
        direction_words(player, middle_of(pointed_object(hunter)) - player.eye_pos()),
        seconds_until_blast(player, hunter) ? ", hissing" : ""));
  std::vector<std::string> told;
  for (const std::string& words : all) {
    // Hunters are grouped by their whole wording: two zombies 2 nodes behind share a line ending
    // in "(2 of them)", while one at 3 nodes gets its own. The first of a group keeps its place by
    // distance.
    const auto alike = std::ranges::count(all, words);
    const std::string line = alike > 1 ? cat(words, " (", alike, " of them)") : words;
    if (!std::ranges::count(told, line)) told.push_back(line);
  }
  return join(told, "; ");
}

// Beside the view or behind them: they would learn of it only by the first blow.
static std::string hunters_beside(Player player) {
  return hunters_at_hand(player, [&](Object hunter) {
    // Whoever has a place in the view belongs to things_in_view and counts as known here.
    return place_in_view(player, middle_of(pointed_object(hunter)) - player.eye_pos()).has_value();
  });
}

std::string look(Player player, const Pointed& aim, Screen screen) {
  // Half blocks hold two pixels one above the other, so the picture needs twice as many rows as
  // there are lines of text.
  Picture picture = take_picture(player, screen.columns, screen.lines * 2);
  // The mark has to be set before half_blocks turns the pixels into text.
  if (hud_flags(player).crosshair) mark_middle(picture);
  const std::string time = time_and_weather(player);
  std::vector<std::string> words{cat(where_words(player), "; ", aim_words(aim), time.empty() ? "" : "; ", time),
      player.health() > 0 ? "" : "you are dead; press respawn", things_in_view(player), hunters_beside(player),
      lava_near(player), running_water_at(player), region_words(player), way_home(player),
      hud_flags(player).hotbar ? hotbar_words(player) : "", bars_words(player)};
  // Without this each helper with nothing to tell would leave a blank line.
  std::erase(words, "");
  return cat(half_blocks(picture), picture_aimed_at(aim), told_pictures(player), join(words, "\n"));
}

}  // namespace engine
