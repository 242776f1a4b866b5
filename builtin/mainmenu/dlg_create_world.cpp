// A new world: its name, its seed, its map generator and what that one is to make.
#include <memory>
#include "builtin/mainmenu/mainmenu.h"
#include "builtin/mainmenu/pkgmgr.h"
#include "engine/base/settings.h"
#include "engine/mapgen/choices.h"
#include "engine/mapgen/mapgen.h"
#include "engine/server/saving.h"

namespace mainmenu {
namespace {

using FlagValues = std::map<std::string, bool>;

// A checkbox and the generator it belongs to. The flag must be among the known flags of that
// generator's map, since FlagColumn::box reads it with at, which throws when it is missing.
struct FlagCheckbox {
  std::string_view generator, flag;
  const char *label, *tooltip;
};
constexpr const char* caverns = "Very large caverns deep in the underground";
constexpr FlagCheckbox flag_checkboxes[] = {
    {"v5", "caverns", "Caverns", caverns},
    {"v7", "caverns", "Caverns", caverns},
    {"v7", "ridges", "Rivers", "Sea level rivers"},
    {"v7", "mountains", "Mountains", ""},
    {"v7", "floatlands", "Floatlands (experimental)", "Floating landmasses in the sky"},
    {"carpathian", "caverns", "Caverns", caverns},
    {"carpathian", "rivers", "Rivers", "Sea level rivers"},
    {"valleys", "altitude_chill", "Altitude chill", "Reduces heat with altitude"},
    {"valleys", "altitude_dry", "Altitude dry", "Reduces humidity with altitude"},
    {"valleys", "humid_rivers", "Humid rivers", "Increases humidity around rivers"},
    {"valleys", "vary_river_depth", "Vary river depth", "Low humidity and high heat causes shallow or dry rivers"},
    {"flat", "caverns", "Caverns", caverns},
    {"flat", "hills", "Hills", ""},
    {"flat", "lakes", "Lakes", ""},
    {"fractal", "terrain", "Additional terrain", "Generate non-fractal terrain: Oceans and underground"},
    {"v6", "trees", "Trees and jungle grass", ""},
    {"v6", "flat", "Flat terrain", ""},
    {"v6", "mudflow", "Mud flow", "Terrain surface erosion"},
    {"v6", "temples", "Desert temples",
        "Different dungeon variant generated in desert biomes (only if dungeons enabled)"},
};

struct BiomeSet {
  const char* label;
  bool jungles, snowbiomes;
};
// The order is a rule: row n of the drop-down is entry n - 1 here, and shown_biomes answers with
// the same row numbers.
constexpr BiomeSet mgv6_biomes[] = {
    {"Temperate, Desert, Jungle, Tundra, Taiga", true, true},
    {"Temperate, Desert, Jungle", true, false},
    {"Temperate, Desert", false, false},
};

// The settings of flags, by the names of their maps.
constexpr std::pair<const char*, const char*> flag_settings[] = {
    {"main", "mg_flags"},
    {"v5", "mgv5_spflags"},
    {"v6", "mgv6_spflags"},
    {"v7", "mgv7_spflags"},
    {"fractal", "mgfractal_spflags"},
    {"carpathian", "mgcarpathian_spflags"},
    {"valleys", "mgvalleys_spflags"},
    {"flat", "mgflat_spflags"},
};

// What has been typed and chosen so far, shared by drawing and submitting. The outer key of flags
// is the name of a map, as in flag_settings, or "main".
struct NewWorld {
  std::string worldname, seed, mg;
  std::map<std::string, FlagValues> flags;
};

// Spaces around items and empty items vanish: "seed, mg_flags,," gives "seed" and "mg_flags".
std::vector<std::string> trimmed_list(const Settings& conf, const char* key) {
  std::vector<std::string> items = split(conf.text(key), ",");
  for (std::string& item : items) item = trim(item);
  std::erase(items, "");
  return items;
}

// What the game offers. A game that would leave no generator at all offers every one.
struct Offer {
  // hidden has names of widgets, such as "seed", "mg_flags" or "mgv7_spflags".
  std::vector<std::string> generators, hidden;
  bool hides(const std::string& widgets) const { return std::ranges::count(hidden, widgets) > 0; }
};
Offer offer_of(const GameEntry* game) {
  const Settings conf(game ? game->path + "/game.conf" : "");
  Offer offer{.hidden = trimmed_list(conf, "disallowed_mapgen_settings")};
  std::vector<std::string> all;
  for (const Name name : generator_names()) all.push_back(name.str());
  for (const std::string& name : all)
    if (offers_generator(conf, name)) offer.generators.push_back(name);
  // shown_generator takes the first entry when the chosen one isn't offered, so this list must not
  // be empty.
  if (offer.generators.empty()) offer.generators = all;
  return offer;
}

// Null only when there are no games at all.
const GameEntry* game_of_new_world() {
  const GameEntry* game = pkgmgr::find_by_gameid(settings().text("menu_last_game"));
  if (game || pkgmgr::games().empty()) return game;
  // create looks the game up by this setting alone, so falling back to the first game has to be
  // written down here.
  settings().set("menu_last_game", pkgmgr::games()[0].id);
  return &pkgmgr::games()[0];
}

// The choice in data stays as it is even when this game doesn't offer it.
std::string shown_generator(const NewWorld& data, const Offer& offer) {
  return std::ranges::count(offer.generators, data.mg) ? data.mg : offer.generators[0];
}
// Snow biomes decide first: when they are on, the first row is shown whether jungles are on or
// not.
int shown_biomes(const FlagValues& v6) { return v6.at("snowbiomes") ? 1 : v6.at("jungles") ? 2 : 3; }

// FlagValues stand one under the other.
class FlagColumn {
 public:
  // Keeps only a reference, so the data must outlive the column.
  explicit FlagColumn(const NewWorld& data) : data_(data) {}
  void label(Text text) {
    form += cat("label[6.5,", y_, ";", form_escape(text), "]");
    y_ += 0.4;
  }
  void box(const std::string& map, std::string_view flag, Text label, Text tooltip) {
    // Underscores separate the parts of the name, so those within a flag become hyphens.
    // change_flag turns them back.
    const std::string name = cat("flag_", map, "_", replace_all(std::string(flag), "_", "-"));
    form += cat(
        "checkbox[6.5,", y_, ";", name, ";", form_escape(label), ";", data_.flags.at(map).at(std::string(flag)), "]");
    if (!tooltip.empty()) form += cat("tooltip[", name, ";", form_escape(tooltip), "]");
    y_ += 0.4;
  }
  void biomes() {
    label(S("Biomes"));
    std::vector<std::string> labels;
    for (const BiomeSet& set : mgv6_biomes) labels.push_back(form_escape(S(set.label)));
    const int chosen = shown_biomes(data_.flags.at("v6"));
    // The last true makes the drop-down send the number of its row instead of its label, which is
    // what submit reads.
    form += cat("drop_down[6.5,", y_, ";5,0.5;mgv6_biomes;", join(labels, ","), ";", chosen, ";true]");
    y_ += 0.7;
    box("v6", "biomeblend", S("Biome blending"), S("Smooth transition between biomes"));
  }
  std::string form;

 private:
  const NewWorld& data_;
  double y_ = 0.3;
};

std::string flags_form(const NewWorld& data, const Offer& offer, const std::string& generator) {
  FlagColumn column(data);
  // These two groups are hidden separately: a game may forbid the general flags and still offer
  // those of a generator, or the reverse.
  if (generator != "singlenode" && !offer.hides("mg_flags")) {
    column.label(S("Mapgen flags"));
    column.box("main", "caves", S("Caves"), S("Network of tunnels and caves"));
    column.box("main", "dungeons", S("Dungeons"), "");
    column.box("main", "decorations", S("Decorations"),
        generator == "v6"
            ? S("Structures appearing on the terrain (no effect on trees and jungle grass created by v6)")
            : S("Structures appearing on the terrain, typically trees and plants"));
  }
  // The heading appears only if the generator has at least one checkbox. The biomes of v6 depend
  // on the same condition.
  if (std::ranges::count(flag_checkboxes, generator, &FlagCheckbox::generator) &&
      !offer.hides(cat("mg", generator, "_spflags"))) {
    column.label(S("Mapgen-specific flags"));
    for (const FlagCheckbox& box : flag_checkboxes)
      if (box.generator == generator) column.box(generator, box.flag, S(box.label), *box.tooltip ? S(box.tooltip) : "");
    if (generator == "v6") column.biomes();
  }
  return column.form;
}

std::string form(const NewWorld& data) {
  const GameEntry* game = game_of_new_world();
  const Offer offer = offer_of(game);
  const std::string generator = shown_generator(data, offer);
  // Rows of a drop-down count from 1, hence the + 1.
  const auto chosen = std::ranges::find(offer.generators, generator) - offer.generators.begin() + 1;
  const auto field = [](double y, const char* name, Text label, const std::string& value) {
    return cat("field[0.3,", y, ";5.5,0.5;", name, ";", form_escape(label), ";", form_escape(value), "]");
  };
  std::string form =
      "size[12.25,7;true]focus[te_world_name]" + field(0.6, "te_world_name", S("World name"), data.worldname);
  if (!offer.hides("seed")) form += field(1.7, "te_seed", S("Seed"), data.seed);
  form += cat("label[0.3,2.4;", form_escape(S("Mapgen")), "]", "drop_down[0.3,2.7;5.5,0.5;dd_mapgen;",
      join(offer.generators, ","), ";", chosen, "]");
  if (game && game->id == "trialbox")
    form += cat("box[0.3,3.5;5.5,1.9;", orange, "]label[0.5,3.9;", form_escape(S("This game is meant for developers.")),
        "]", "button[0.5,4.4;5.1,0.8;game_install;", form_escape(S("Install another game")), "]");
  return form + flags_form(data, offer, generator) +
         cat("button[3.25,6.1;3,0.5;world_create_confirm;", form_escape(S("Create")), "]",
             "button[6.25,6.1;3,0.5;world_create_cancel;", form_escape(S("Cancel")), "]");
}

// Flags that are off are written out too: caves on and dungeons off give "caves,nodungeons".
std::string table_to_flags(const FlagValues& flags) {
  std::vector<std::string> parts;
  for (const auto& [flag, on] : flags) parts.push_back(on ? flag : "no" + flag);
  return join(parts, ",");
}

// "world" and the number after the largest one that there is. Numbers that no one would count to don't count.
std::string free_name() {
  // With "world7", "world12" and "worldly" the answer is "world13". Without any numbered world it
  // is "world1".
  long long largest = 0;
  for (const WorldEntry& world : menudata().worldlist.all()) {
    const std::string digits = world.name.starts_with("world") ? world.name.substr(5) : "";
    // Eighteen digits always fit into a long long, and so does the number after them.
    if (!digits.empty() && digits.size() <= 18 && digits.find_first_not_of("0123456789") == digits.npos)
      largest = std::max(largest, read_whole(digits).value_or(0));
  }
  return cat("world", largest + 1);
}

// The reason why not, else "".
std::string create(NewWorld& data, const FormFields& fields) {
  // Both checks, for a game and for a free name, come before anything is changed.
  const GameEntry* game = pkgmgr::find_by_gameid(settings().text("menu_last_game"));
  if (!game) return S("No game selected").str();
  auto& worlds = menudata().worldlist;
  const std::string typed(trim(fields["te_world_name"])), name = typed.empty() ? free_name() : typed;
  if (worlds.raw_index_of(name)) return S("A world named \"$1\" already exists", name);
  // Taken from the fields, since they hold what was typed last, later than what submit stored
  // before.
  data.seed = fields["te_seed"];
  data.mg = fields["dd_mapgen"];
  std::map<std::string, std::string> map_settings{{"fixed_map_seed", data.seed}, {"mg_name", data.mg}};
  // The flags of all maps are written, not just those of the chosen generator.
  for (const auto& [map, setting] : flag_settings) map_settings[setting] = table_to_flags(data.flags[map]);
  // On failure the reason goes back at once, and neither the setting nor the list of worlds is
  // touched.
  if (const std::string why_not = create_world(name, game->id, map_settings); !why_not.empty()) return why_not;
  settings().set("menu_last_game", game->id);
  // The list has to be read again first, or the index of the new world couldn't be found below.
  worlds.refresh();
  worlds.filter(game->id);
  select_world(last_selected_world, worlds.raw_index_of(name));
  return "";
}

// "flag_valleys_altitude-dry" is the flag altitude_dry of valleys.
bool change_flag(NewWorld& data, const std::string& field, const std::string& value) {
  // Other fields fall through here: "te_world_name" has three parts as well, but doesn't begin
  // with "flag".
  const std::vector<std::string> parts = split(field, "_");
  if (parts.size() != 3 || parts[0] != "flag") return false;
  data.flags[parts[1]][replace_all(parts[2], "-", "_")] = value == "true";
  return true;
}

bool submit(NewWorld& data, const FormFields& fields) {
  // The enter key creates the world just as the button does.
  if (fields.has("world_create_confirm") || fields.has("key_enter")) {
    if (fields.has("key_enter")) menudata().dlg_create_world_closed_at = processor_time();
    // The dialog closes even when creating fails. The reason is left in the start request, empty
    // on success.
    start_request().error = create(data, fields);
    close_menu_dialog();
    return true;
  }
  // Stored before anything else is looked at, so typed text isn't lost when the form is drawn
  // again or another dialog opens.
  data.worldname = fields["te_world_name"];
  data.seed = fields["te_seed"];
  if (fields.has("game_install")) {
    open_menu_dialog(create_install_game_dlg());
    return true;
  }
  for (const auto& [field, value] : fields.all)
    if (change_flag(data, field, value)) return true;
  if (fields.has("world_create_cancel")) {
    close_menu_dialog();
    return true;
  }
  // Drop-downs always tell what they hold, so only what differs was chosen.
  FlagValues& v6 = data.flags["v6"];
  // A row counts only if it is a number from 1 to 3 and differs from the one shown. Otherwise the
  // unchanged drop-down would hide a change of generator, which is looked at after it.
  if (const auto row = read_whole(fields["mgv6_biomes"]); row && *row >= 1 && *row <= 3 && *row != shown_biomes(v6)) {
    v6["jungles"] = mgv6_biomes[*row - 1].jungles;
    v6["snowbiomes"] = mgv6_biomes[*row - 1].snowbiomes;
    return true;
  }
  // Compared with the generator shown, not with data.mg: where the game doesn't offer the latter,
  // the form already shows another one, and that is no choice by the player.
  if (fields["dd_mapgen"] == shown_generator(data, offer_of(game_of_new_world()))) return false;
  data.mg = fields["dd_mapgen"];
  return true;
}

}  // namespace

MenuDialog create_create_world_dlg() {
  // Form and submit share this one object, which lives as long as either of them. It starts with
  // the seed and the generator from the settings.
  const auto data =
      std::make_shared<NewWorld>(NewWorld{.seed = settings().text("fixed_map_seed"), .mg = settings().text("mg_name")});
  // Fills in every map beforehand, since the form reads flags with at and would throw on a missing
  // one.
  for (const auto& [map, setting] : flag_settings) data->flags[map] = known_flags(setting);
  return {
      .name = "sp_create_world",
      .form = [data] { return form(*data); },
      .submit = [data](const FormFields& fields) { return submit(*data, fields); },
  };
}

}  // namespace mainmenu
