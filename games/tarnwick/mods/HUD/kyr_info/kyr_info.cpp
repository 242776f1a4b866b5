/*
 * Keeps a block of debug lines, with a shadow behind it, on the screen of each player. Other code
 * registers named line makers with a level; refresh runs every 0.63 seconds, asks those that the
 * player's level admits and puts the joined text into two HUD elements. The level is kept in the
 * player's metadata under one key, which both chat commands change, so a new level shows at the
 * next refresh.
 */
#include "engine/mapgen/biomes.h"
#include "kyr_info/kyr_info.h"
#include "kyr_init/kyr_vars.h"

namespace tarnwick::kyr_info {
namespace {

constexpr const char* key = "kyr_info_show";
constexpr double refresh_interval = 0.63;

struct DebugField {
  std::string name;
  std::optional<int> level;
  Handler<std::string(Player, Vec)> func;
};
struct State {
  std::vector<DebugField> registered_debug_fields;
};
PerGame<State> state;

struct Shown {
  // HUD ids of the two elements. While text is 0, refresh takes them as not yet added.
  int text = 0, shadow = 0;
};
constexpr Field<Shown> shown{"kyr_info:shown"};

// -1 = nothing is shown, 4 = every line.
int debug_level(Player player) { return static_cast<int>(player.meta().whole(key)); }

std::string place_text(const char* where, Vec pos) {
  char text[160];
  std::snprintf(text, sizeof text, "%sx:%.1f y:%.1f z:%.1f", where, pos.x, pos.y, pos.z);
  return text;
}
// Only the height decides, with both ends of a range included. Nether and End heights are counted
// from the bottom of their range, so 41 above mg_nether_min reads y:41.0.
std::string location(Vec pos) {
  const kyr_vars::Vars& v = kyr_vars::vars();
  const auto within = [&](int low, int high) { return pos.y >= low && pos.y <= high; };
  if (within(v.mg_overworld_min, v.mg_overworld_max)) return place_text("Overworld: ", pos);
  if (within(v.mg_nether_min, v.mg_nether_max)) return place_text("Nether: ", pos - Vec{0, v.mg_nether_min, 0});
  if (within(v.mg_end_min, v.mg_end_max)) return place_text("End: ", pos - Vec{0, v.mg_end_min, 0});
  return place_text("Void: ", pos);
}
std::string biome_text(Vec pos) {
  const auto at = biome_at(node_at(pos));
  // A position without biome data and an id without a definition both end as "No biome".
  const Biome* biome = at ? find_biome(at->id) : nullptr;
  if (!biome) return "No biome";
  char climate[80];
  std::snprintf(climate, sizeof climate, "Humidity: %.1f, Temperature: %.1f", at->humidity, at->heat);
  return cat(biome->name, " (", at->id, "), ", climate);
}
std::string node_text(Pos pos) {
  const std::optional<Node> node = find_node(pos);
  if (!node) return "";
  const auto now = light_at(pos), noon = light_at(pos, 0.5);
  // The light part is left out unless both values are known: the light now and the one at half of
  // the day.
  return cat(node->name, " p1:", int{node->light}, " p2:", int{node->byte},
      now && noon ? cat(" Light: ", *now, "/", *noon) : "");
}

std::string text_for(Player player) {
  const int level = debug_level(player);
  // Nodes are centred on whole coordinates, so feet on the floor of a node are half a node below
  // its middle. The half lifts them there: feet at 8.5 give y:9.0 and the node they stand in.
  const Vec pos = player.pos() + Vec{0, 0.5, 0};
  std::string text;
  // At -1 even fields without a level are left out, and the empty text blanks the display.
  if (level >= 0)
    for (const DebugField& field : state->registered_debug_fields)
      if (!field.level || *field.level <= level) text += cat(field.name, ": ", field.func(player, pos), "\n");
  return text;
}

void refresh() {
  for (const Player player : players()) {
    const std::string text = text_for(player);
    Shown& own = player.get(shown);
    // The elements are added once, even for an empty text; later rounds only replace their
    // content.
    if (!own.text) {
      HudElement element{
          .kind = HudElement::text,
          .x = 0.0073,
          .y = 0.889,
          .content = text,
          .number = 0xCCCAC0,
          .align_x = 1,
          .align_y = -1,
          .scale_x = 100,
          .scale_y = 100,
          .style = 5,
      };
      own.text = add_hud(player, element);
      // The same description serves again for the shadow: black, shifted by 2 and 1, and one layer
      // further back.
      element.number = 0;
      element.offset_x = 2;
      element.offset_y = 1;
      element.z_index = -1;
      own.shadow = add_hud(player, element);
    }
    for (const int id : {own.text, own.shadow})
      if (HudElement* element = find_hud(player, id); element && element->content != text) element->content = text;
  }
  // Each run books the next one, so the single call in load keeps the display going.
  after(refresh_interval, refresh);
}

// Shows or changes the level, within what the command may set.
struct LevelCommand {
  int least, most;
  const char *present, *changed;
};
CommandAnswer change_level(const LevelCommand& command, const std::string& caller, const std::string& parameter) {
  const Player player = find_player(caller);
  if (!player) return {false, S("Player not found")};
  if (parameter.empty()) return {true, cat(command.present, debug_level(player))};
  // Fractions are rounded down, 2.7 to 2 and -0.5 to -1, and text that is no number counts as 0.
  // The range is checked before the cast to int, so huge numbers are refused first.
  const double level = std::floor(read_number(parameter).value_or(0));
  if (level < command.least || level > command.most) {
    tell(caller, S("Error! Possible values are integer numbers from @1 to @2", command.least, command.most));
    return {false, cat("Current bitmask: ", debug_level(player))};
  }
  player.meta().set(key, std::to_string(static_cast<int>(level)));
  return {true, cat(command.changed, level)};
}

void load() {
  // Lines appear in the order of registration, not of level.
  register_debug_field("Node feet", 4, [](Player, Vec pos) { return node_text(node_at(pos)); });
  register_debug_field("Node below", 4, [](Player, Vec pos) { return node_text(node_at(pos).below()); });
  register_debug_field("Biome", 3, [](Player, Vec pos) { return biome_text(pos); });
  register_debug_field("Coords", 2, [](Player, Vec pos) { return place_text("", pos); });
  register_debug_field("Location", 1, [](Player, Vec pos) { return location(pos); });
  after(0, refresh);

  register_command("debug",
      {
          .parameters = S("<bitmask>"),
          .description =
              S("Set debug bit mask: 0 = disable, 1 = player coords, 2 = coordinates, 3 = biome name, 4 = all"),
          .privileges = {"debug"},
          .run =
              [](const std::string& caller, const std::string& parameter) {
                return change_level({-1, 4, "Debug bitmask is ", "Debug bit mask set to "}, caller, parameter);
              },
      });
  register_command("whereami",
      {
          .parameters = S("<bitmask>"),
          .description = S("Set location bit mask: 0 = disable, 1 = coordinates"),
          .run =
              [](const std::string& caller, const std::string& parameter) {
                // This command needs no privilege and reaches no further than level 1. It shares
                // its value with debug: after /debug 4, /whereami 1 takes the node, biome and
                // coordinate lines away.
                return change_level({0, 1, "Location bitmask is ", "Location bit mask set to "}, caller, parameter);
              },
      });
}

const Module module{"kyr_info", {.needs = {"kyr_init"}}, load};

}  // namespace

// Names aren't compared, so a field registered twice is shown twice.
void register_debug_field(const std::string& name, std::optional<int> level, Handler<std::string(Player, Vec)> text) {
  state->registered_debug_fields.push_back({name, level, text});
}

}  // namespace tarnwick::kyr_info
