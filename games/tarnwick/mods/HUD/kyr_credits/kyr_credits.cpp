/*
 * Rolls the credits over a player's screen. show builds the HUD elements and notes their ids in an
 * Overlay under the player's name; the step handler then lets scroll move them up until it reports
 * the end, and hide takes them away. An entry in State::players means that the credits are
 * running, so show does nothing if there is one and hide does nothing if there is none.
 */
#include "kyr_credits/kyr_credits.h"

namespace tarnwick::kyr_credits {
namespace {

constexpr std::uint32_t white = 0xFFFFFF;
constexpr const char* description = "An open-source survival sandbox game in the spirit of Cavernis and Brackenfell";

struct Group {
  std::string title;
  std::uint32_t color;
  std::vector<std::string> entries;
};
struct Overlay {
  // Until the first step, in which sneaking is ignored.
  bool is_new = true;
  std::vector<int> ids;
  std::map<int, double> moving;  // how far down they are, in pixels
  int icon = 0;
};
struct State {
  std::vector<Group> people;
  std::map<std::string, Overlay> players;  // who is watching
};
PerGame<State> state;

// people.txt: "= COLOUR TITLE" begins a group, each line after it is one entry.
std::vector<Group> read_people() {
  std::vector<Group> people;
  for (const std::string& line : split(read_file(module_folder("kyr_credits") + "/people.txt").value_or(""), "\n")) {
    if (line.starts_with('#')) continue;
    // In "= #FF0000 Title" the colour is the seven characters from position 2 and the title begins
    // at 10. The mask keeps the lower 24 bits of the colour.
    if (line.starts_with("= "))
      people.push_back({line.substr(10), read_color(line.substr(2, 7)).value_or(white) & white, {}});
    else if (!people.empty()) people.back().entries.push_back(line);
  }
  return people;
}

constexpr double top = -100, icon_top = 400;  // where things stop

struct Roll {
  Player player;
  Overlay& overlay;

  // Notes the id too, since hide removes just what is listed there.
  int add(const HudElement& element) {
    overlay.ids.push_back(add_hud(player, element));
    return overlay.ids.back();
  }
  int add_rolling(HudElement element, double y) {
    element.x = 0.5;
    element.offset_y = y;
    element.z_index = 1001;
    const int id = add(element);
    overlay.moving[id] = y;
    return id;
  }
  void add_text(const std::string& text, std::uint32_t color, double scale, double y) {
    add_rolling(
        {
            .kind = HudElement::text,
            .content = text,
            .number = static_cast<double>(color),
            .scale_x = scale,
            .scale_y = scale,
        },
        y);
  }
};

// False when it is over.
bool scroll(Player player, Overlay& overlay) {
  // A sneak key still held from before the credits began would otherwise close them at once.
  if (!std::exchange(overlay.is_new, false) && player.holds(Key::sneak)) return false;
  // Pixels in a step: 1 normally, 3 with jump, 8 with jump and aux1. Aux1 alone changes nothing.
  const double speed = !player.holds(Key::jump) ? 1 : player.holds(Key::aux1) ? 8 : 3;
  for (auto& [id, y] : overlay.moving) {
    y = id == overlay.icon ? std::max(y - speed, icon_top) : y - speed;
    if (HudElement* element = find_hud(player, id); element && y > top) element->offset_y = y;
  }
  // These are no longer moved, but they stay in ids and so on the HUD until hide.
  std::erase_if(overlay.moving, [](const auto& element) { return element.second <= top; });
  // The icon stops at 400 and never leaves the map, so one remaining element means that everything
  // else has passed the top.
  return overlay.moving.size() > 1;
}

void load() {
  state->people = read_people();
  on_leave.add([](Player player) { state->players.erase(player.name()); });
  on_step.add([] {
    for (const Player player : players()) {
      const auto overlay = state->players.find(player.name());
      // hide erases the entry that overlay points to, so it mustn't be used afterwards. The loop
      // itself goes over the players, not over that map.
      if (overlay != state->players.end() && !scroll(player, overlay->second)) hide(player);
    }
  });
}

const Module module{"kyr_credits", {}, load};

}  // namespace

void show(Player player) {
  const auto [overlay, is_new] = state->players.try_emplace(player.name());
  if (!is_new) return;
  Roll roll{player, overlay->second};
  roll.add({
      .content = "credits_bg.png",
      .align_x = 1,
      .align_y = 1,
      .scale_x = -100,
      .scale_y = -100,
      .z_index = 1000,
  });
  roll.add({
      .kind = HudElement::text,
      .x = 1,
      .y = 1,
      .content = S("Sneak to skip").str(),
      .number = white,
      .align_x = -1,
      .align_y = -1,
      .offset_x = -5,
      .offset_y = -5,
      .z_index = 1001,
  });
  roll.add({
      .kind = HudElement::text,
      .y = 1,
      .content = cat("  ", S("Jump to speed up (additionally sprint)")),
      .number = white,
      .align_x = 1,
      .align_y = -1,
      .offset_x = -5,
      .offset_y = -5,
      .z_index = 1002,
  });

  roll.add_rolling({.content = "dunvale_logo.png"}, 300);
  roll.add_text(S(description).str(), 0x757575, 5, 350);
  double y = 450;
  for (const Group& group : state->people) {
    roll.add_text(S(group.title.c_str()).str(), group.color, 3, y);
    y += 25;
    // A title at 450 has its first entry at 500 and the second at 525; with these two, the next
    // title stands at 725.
    for (const std::string& entry : group.entries) roll.add_text(entry, white, 1, y += 25);
    y += 200;
  }
  // Added last, below all names. scroll recognises it by this id.
  roll.overlay.icon = roll.add_rolling({.content = "dunvale_icon.png"}, y);
}

void hide(Player player) {
  const auto overlay = state->players.find(player.name());
  if (overlay == state->players.end()) return;
  for (const int id : overlay->second.ids) remove_hud(player, id);
  state->players.erase(overlay);
}

}  // namespace tarnwick::kyr_credits
