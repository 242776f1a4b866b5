// Lines that tell what there is.
#include "engine/terminal/typed.h"
#include <algorithm>
#include <cmath>
#include "engine/base/interrupt.h"
#include "engine/base/log.h"
#include "engine/client/hud.h"
#include "engine/client/records.h"
#include "engine/client/seen.h"
#include "engine/mapgen/mapgen.h"
#include "engine/terminal/called.h"
#include "engine/terminal/draw_form.h"
#include "engine/terminal/form_lists.h"
#include "engine/terminal/look.h"
#include "engine/terminal/picture.h"
#include "engine/server/server.h"
#include "engine/server/steps.h"

namespace engine::typed {

// Stands for an empty answer, so that each line that tells something says so when there is
// nothing.
std::string lines_of(const std::vector<std::string>& lines, const char* none) {
  return lines.empty() ? none : join(lines, "\n");
}

std::string node_line(Pos pos) {
  const Node node = force_node(pos);
  // Light that isn't known is told as 0, just like darkness.
  return cat(
      "node ", pos, " ", quoted(node.name.str()), " light ", light_at(pos).value_or(0), " byte ", int(node.byte));
}

// All words are read and checked before the world is touched, so a refused name or BYTE changes
// nothing. The answer reads the node anew and so tells what stands there now, not what was asked
// for.
std::string set(Words& words) {
  const Pos pos = words.pos();
  const Name name(words.word("NAME"));
  // An item of another kind, such as a tool, can't stand in the world and is refused like an
  // unknown name.
  const ItemDef* def = find_item(name);
  if (!def || def->kind != ItemKind::node) refuse(cat("there is no node \"", name, "\""));
  Byte byte{};
  if (words.left()) {
    const int given = words.whole("BYTE");
    // Has to come before the value is narrowed to a Byte, where 256 would turn into 0.
    if (given < 0 || given > 255) refuse("BYTE must be 0 to 255");
    byte = given;
  }
  force_node(pos);
  finish_new_land();  // or what is built in it a moment later takes the node's place
  if (!set_node(pos, {name, byte})) refuse(cat(pos, " lies outside the world"));
  return node_line(pos);
}

std::string stacks(Hand& hand, Words& words) {
  const bool is_named = words.left();
  const std::string list = is_named ? words.word("LIST") : "main";
  const std::vector<ItemStack> all = hand.stacks(list_called(hand.player(), list));
  std::vector<std::string> lines;
  // Slots are told from 1 on, and empty ones are left out without shifting the numbers of the
  // others.
  const auto add = [&](const std::string& list, const std::vector<ItemStack>& stacks) {
    for (std::size_t i = 0; i < stacks.size(); ++i)
      if (!stacks[i].empty()) lines.push_back(cat(list, " ", i + 1, ": ", with_name(stacks[i])));
  };
  add(list, all);
  if (!is_named) add("craft", hand.player().inventory().list("craft"));  // it is easily forgotten there
  // Reached with this text only when craft had nothing to tell either. The temporary string lives
  // until lines_of has returned, by which time its text is copied.
  return lines_of(lines, cat(list, " empty, ", all.size(), " slots").c_str());
}

std::string remembered(Words& words) {
  const Pos pos = words.pos();
  force_node(pos);
  std::vector<std::string> lines;
  // The timer is asked for outside of this block, so a node that has a timer but no meta still
  // tells of it.
  if (has_meta(pos)) {
    for (const auto& [key, text] : meta(pos).fields())
      lines.push_back(cat("meta ", pos, " ", quoted(key), " ", quoted(plain_text(text))));
    // The namespace is needed, as the new variable already hides the function of the same name.
    const Inventory& inventory = engine::inventory(pos);
    for (const Name list : inventory.lists()) {
      // The size is told even for a list in which all slots are empty, since the loop below skips
      // those.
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

// By its technical name, by its group, or as a player calls them.
static std::vector<Name> nodes_to_count(const std::string& typed) {
  // An exact technical name or a group goes before names as players call them, so these can't
  // widen it to other nodes.
  if (typed.starts_with("group:") || find_item(Name(typed))) return {Name(typed)};
  std::vector<Name> names;
  // The weakest fit that is taken. A better one throws away the names found so far, and equal ones
  // are gathered, so that several nodes may be counted together.
  Fit best = Fit::by_end;
  for (const ItemDef* def : all_items()) {
    const Fit fits = def->kind == ItemKind::node ? fit(typed, called(def->name)) : Fit::no;
    if (fits < best) continue;
    if (fits > best) names.clear();
    best = fits;
    names.push_back(def->name);
  }
  if (names.empty()) refuse(cat("there is no node \"", typed, "\""));
  return names;
}

std::string count(Words& words) {
  const Pos a = words.pos(), b = words.pos();
  const std::vector<Name> names = nodes_to_count(words.rest("NAME"));
  const Pos low = low_corner(a, b), high = high_corner(a, b);
  // The 1.0 makes the product a double, which can't overflow as an int would. 1000 by 1000 by 100
  // nodes are just allowed.
  if ((high.x - low.x + 1.0) * (high.y - low.y + 1.0) * (high.z - low.z + 1.0) > 1e8) refuse("that area is too large");
  // Goes one step past the far corner, and min brings that step back onto it. From 15 to 17 a
  // plain step of 16 would touch only 15 and miss the land that begins at 16; here 15 and then 17
  // are forced.
  for (int x = low.x; x < high.x + 16; x += 16)
    for (int y = low.y; y < high.y + 16; y += 16)
      for (int z = low.z; z < high.z + 16; z += 16) {
        // Asked before each piece of land, as a large area takes long. It refuses as a whole
        // rather than give a count of half the area.
        if (interrupted) refuse("interrupted");
        force_node({std::min(x, high.x), std::min(y, high.y), std::min(z, high.z)});
      }
  return cat("count ", count_nodes(a, b, names));
}

namespace {

// What somebody is seen to hold: an item that is drawn at them.
std::string in_hand_of(Object holder) {
  // The first child that fits is told; one that is hidden or has no item doesn't end the search.
  for (const Object held : holder.children())
    if (const Properties& looks = held.properties();
        looks.visual == Visual::wielditem && looks.visible && !looks.item.empty())
      return cat(", with ", called(Name(looks.item)));
  return "";
}

}  // namespace

std::string objects(Hand& hand, Words& words) {
  const double radius = words.left() ? words.number("RADIUS") : 16;
  const Vec here = hand.player().pos();
  std::vector<Object> near;
  for (const Object object : objects_near(here, radius))
    if (can_be_seen(object)) near.push_back(object);
  // Nearest first; those equally far away keep the order in which they were found.
  std::ranges::stable_sort(near, {}, [&](Object object) { return distance(here, object.pos()); });
  std::vector<std::string> lines;
  for (const Object object : near) {
    // Put on one line, because each object has just one line in the answer. A tag that only
    // repeats the object's name is left out below.
    const std::string tag = one_line(object.properties().nametag.str());
    lines.push_back(cat("object ", object.id(), " ", with_name(object),
        tag.empty() || tag == object.name() ? "" : cat(" \"", tag, "\""), " at ", place_text(object.pos()), ", ",
        rounded(distance(here, object.pos())), " away",
        lives(object) ? cat(", health ", rounded(health_of(object))) : "",
        state_words(object).empty() ? "" : cat(", ", state_words(object)), ", ", way_of(object),
        told_armor(object).empty() ? "" : cat(",", told_armor(object)), in_hand_of(object)));
  }
  return lines_of(lines, "no objects");
}

namespace {

// Indexed by the kind of a HudElement, so the order must follow that enum, and a new kind needs a
// word here or hud() reads past the end.
constexpr const char* hud_kinds[] = {"image", "text", "statbar", "waypoint", "inventory", "compass", "minimap"};

}  // namespace

std::string hud(Hand& hand) {
  std::vector<std::string> lines;
  for (const auto& [id, e] : hud_of(hand.player())) {
    if (!is_visible(e)) continue;
    std::string line = cat("hud ", id, " ", hud_kinds[e.kind], " ", quoted(plain_text(e.content)), " number ", e.number,
        " at ", e.x, ",", e.y);
    // Other kinds have only their place on the screen, which x and y tell.
    if (e.kind == HudElement::waypoint) line += cat(" world ", place_text(e.world_pos));
    if (!e.name.empty()) line += cat(" name ", quoted(plain_text(e.name)));
    lines.push_back(line);
  }
  return lines_of(lines, "no hud");
}

// Without the words by which their makers sort them.
static std::string in_plain_words(const std::string& name) {
  // Tried from first to last, so "node hard" must stand before "node", or it would become "block
  // hard".
  constexpr struct {
    std::string_view code, plain;
  } known[] = {{"choppy", "wood"}, {"cracky", "stone"}, {"crumbly", "earth"}, {"snappy", "plants"},
      {"oddly breakable by hand", "something soft"}, {"node hard", "block"}, {"node", "block"},
      {"hard footstep", "footstep"}, {"fencegate", "fence gate"}, {"item smoke", "smoke"}, {"random", ""},
      {"idle", ""}};
  // The blanks at both ends let the first and last word match too, while only whole words are
  // replaced: "dig cracky" becomes "dig stone", but "nodes" stays.
  std::string text = cat(" ", name, " ");
  for (const auto& [code, plain] : known)
    text = replace_all(text, cat(" ", code, " "), plain.empty() ? " " : cat(" ", plain, " "));
  return std::string(trim(text));
}

// "default_dig_metal" of the module "default" is "dig metal", and "br_m_steps_cc0_Ann" of some "br_..." is "steps":
// behind the licence stands who made it.
std::string sound_words(const std::string& name) {
  if (const std::string known = name_of_sound(Name(name)); !known.empty()) return known;
  constexpr std::string_view licences[] = {"cc0", "WTFPL"};
  const auto is_of = [&](const std::string& start) { return name.starts_with(start + "_"); };
  std::string start;
  // The longest module wins: with modules "a" and "a_b", the sound "a_b_hit" is "hit" and not "b
  // hit".
  for (const Name module : modules())
    if (is_of(module.str()) && module.str().size() > start.size()) start = module.str();
  const std::string family = name.substr(0, name.find('_'));
  // Taken only when no module itself fits. For "br_m_steps_cc0_Ann" any module that begins with
  // "br_" makes "br" the start, which leaves m, steps, cc0 and Ann. The licence goes with all
  // behind it, then the single letter, and "steps" remains.
  const bool is_family = family == "default" || std::ranges::any_of(modules(), [&](Name module) {
    return module.str().starts_with(family + "_");
  });
  if (start.empty() && is_of(family) && is_family) start = family;
  std::vector<std::string> words = split(name.substr(start.empty() ? 0 : start.size() + 1), "_");
  if (words.size() > 1 && words[0] == "default") words.erase(words.begin());
  // Without a licence the search gives the end, and nothing is erased.
  words.erase(std::ranges::find_first_of(words, licences), words.end());
  const auto is_letter = [](const std::string& word) { return word.size() == 1 && std::isalpha(word[0]); };
  // Single letters are dropped only beside longer words; when there is nothing else, they are the
  // name.
  if (!std::ranges::all_of(words, is_letter)) std::erase_if(words, is_letter);  // "c" is a note
  return in_plain_words(join(words, " "));
}

// Instruments play a sample higher or lower; other sounds differ by less regular steps.
static std::string pitch_words(double pitch) {
  constexpr double octave = 12, exactly = 1e-6;
  const double semitones = octave * std::log2(pitch), steps = std::round(semitones);
  // A pitch of 2 gives 12 semitones higher, while 1.5 gives about 7.02 and is not told. The
  // comparison is negated because a pitch of 0 leads to NaN here, for which every comparison is
  // false, so that it too gives no words.
  if (steps == 0 || !(std::abs(semitones - steps) < exactly)) return "";
  return cat(
      ", ", std::abs(steps), std::abs(steps) == 1 ? " semitone " : " semitones ", steps > 0 ? "higher" : "lower");
}
std::string sound_words(const Sound& sound) { return cat(sound_words(sound.name.str()), pitch_words(sound.pitch)); }

namespace {

// Crumbs are cut out of a picture: "[combine:3x3:-4,-5=kyr_farming_bread.png".
std::string particle_words(std::string texture) {
  // Leaves "kyr_farming_bread.png" of the example, and the cut at the dot below then takes off the
  // ending. Without an equals sign npos + 1 is 0, and nothing is erased.
  if (texture.starts_with("[")) texture.erase(0, texture.find('=') + 1);
  return sound_words(texture.substr(0, texture.find_first_of(".^[")));
}

// The limits belong to the louder side: 0.15 is soft, and from 0.5 on nothing is said.
std::string loudness(double gain) { return gain < 0.15 ? ", very soft" : gain < 0.5 ? ", soft" : ""; }

}  // namespace

// What is heard again and again stands there once, with the place where it was last. What fades away isn't new; what
// begins in silence is, as soon as it grows louder.
std::string heard(Hand& hand) {
  constexpr double silent = 0.005;
  struct Heard {
    std::string what, where;
    int times = 0;
  };
  std::vector<Heard> all;
  std::set<SoundHandle> unheard;
  for (const auto& effect : take_effects(hand.player())) {
    // A change of loudness counts as a sound only while its id is in unheard, that is, when it
    // began in silence and hasn't been told yet.
    const bool fades_in = effect->kind == Effect::faded_sound && unheard.contains(effect->id),
               is_sound = effect->kind == Effect::sound || fades_in,
               is_seen = effect->kind == Effect::particle || effect->kind == Effect::spawner;
    if (!is_sound && !is_seen) continue;
    if (is_sound && effect->what.gain < silent) {
      unheard.insert(effect->id);
      continue;
    }
    // From now on it has been told, so later changes of its loudness are passed over.
    if (fades_in) unheard.erase(effect->id);
    const Particles& p = effect->particles;
    // A single texture goes before the first of several; with neither, the particles are told as
    // pieces of their node.
    const std::string texture = !p.texture.empty() ? p.texture : !p.textures.empty() ? p.textures[0] : "";
    std::string what;
    if (is_sound) what = cat("sound ", sound_words(effect->what), loudness(effect->what.gain));
    else if (texture.empty()) what = cat("pieces of ", called(p.node));
    else what = cat("particles ", particle_words(texture));
    // Compared by the finished words, so sounds of different names that read alike are counted
    // together, while another pitch or loudness gets its own entry. Entries stand in the order in
    // which they were first heard.
    auto same = std::ranges::find(all, what, &Heard::what);
    if (same == all.end()) same = all.insert(same, Heard{what, ""});
    // An effect that has no place leaves the one told before.
    if (effect->from) same->where = cat(" at ", place_text(*effect->from));
    ++same->times;
  }
  std::vector<std::string> lines;
  for (const Heard& h : all) lines.push_back(cat(h.what, h.where, h.times > 1 ? cat(" (", h.times, " times)") : ""));
  return lines_of(lines, "heard nothing");
}

std::string log(Words& words) {
  // Without a LEVEL verbose lines are left out; with one, only lines of just that level are told.
  Level first = Level::error, last = Level::info;
  if (words.left()) {
    const std::string wanted = words.word("LEVEL");
    // Runs one past verbose when no name matches, which the check below takes as the sign of an
    // unknown word.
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
  // Checked before the picture is taken, so a wrong name costs no drawing.
  if (!file.ends_with(".png")) refuse("the name of a picture must end in .png");
  Picture picture = take_picture(hand.player(), 960, 540);
  if (hud_flags(hand.player()).crosshair) mark_middle(picture);
  // Comes after the crosshair, so that what is laid over the picture can cover it.
  lay_pictures_over(picture, hand.player());
  if (!write_png(file, picture)) refuse(cat("the file ", file, " can't be written"));
  return cat("picture ", file);
}

std::string form(Hand& hand) {
  const std::string name = hand.form_name();
  // An empty name means that no form is open, and what is drawn is then headed as the player's own
  // things.
  return cat(name.empty() ? "what you carry" : cat("form ", quoted(name)), "\n", draw_form(hand.player()));
}

}  // namespace engine::typed
