// kyr_skins.cpp: what there is to wear, and what each player wears.
#include "kyr_player/kyr_player.h"
#include "kyr_skins/parts.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_skins {
namespace {

// Keeps what there is to wear for each game and the skin each player has on. At loading, load
// reads list.json and the whole skins into Looks, on which the rest relies. A player's skin comes
// from the stored record when player_skins is first asked for it, or from a random template.
// update_player_skin then turns it into one texture with compile_skin and hands it to the player
// along with a mesh. If neither bases nor whole skins are loaded, are_known is false and both the
// loading and the dressing are left out.
struct State {
  Looks looks{};
};
PerGame<State> state;

constexpr Field<Skin> worn{"kyr_skins:skin"};
constexpr const char *stored = "kyr_skins:skin", *stored_index = "kyr_skins:skin_id";  // the second one by older worlds
constexpr int torso_slot = 3;
constexpr double largest_color = 0xFFFFFFFF;

// Who may wear a cape, by the words of the list.
struct Selector {
  const char* word;
  bool (*allows)(Player);
};
constexpr Selector selectors[] = {{"christmas", [](Player) { return kyr_util::is_it_christmas(); }}};

// An empty word gives an empty handler, which lets everyone wear the cape. An unknown word throws
// and so stops the loading of the list.
Handler<bool(Player)> selector(const std::string& word) {
  if (word.empty()) return {};
  for (const Selector& known : selectors)
    if (word == known.word) return known.allows;
  throw std::runtime_error(cat("Cape selector ", word, " does not exist."));
}

SkinItem read_item(const Value& from) {
  SkinItem item{
      .type = from["type"].text(),
      .texture = from["texture"].text_or(blank),
      .mask = from["mask"].text(),
      .template1 = from["template1"].flag(),
      .template2 = from["template2"].flag(),
      .name = from["name"].text(),
      .selector_func = selector(from["selector_func"].text()),
  };
  if (from["rank"]) item.rank = from["rank"].whole();
  if (const Value& tilt = from["preview_rotation"])
    item.preview_rotation = Tilt{tilt["x"].number(), tilt["y"].number()};
  return item;
}

void read_list(const std::string& folder) {
  const std::string path = folder + "/list.json";
  if (!file_exists(path)) throw std::runtime_error("Can't open the file list.json");
  const auto text = read_file(path);
  if (!text) throw std::runtime_error("Can't read data from list.json");
  const Value list = read_json(*text);
  if (!list.is_table()) throw std::runtime_error("list.json is no list in JSON");
  for (const auto& [_, item] : list.entries()) register_item(read_item(item));
}

void read_simple_skins(const std::string& folder) {
  register_simple_skin({"character.png", false}, 0);
  register_simple_skin({"kyr_skins_character_1.png", true}, 1);
  // Counts up to the first picture that is missing, so the numbers must have no gaps: with 2, 3
  // and 5 present, 5 is not found. A missing meta file means thick arms.
  for (int n = 2;; ++n) {
    const std::string stem = cat("kyr_skins_character_", n);
    if (!file_exists(cat(folder, "/textures/", stem, ".png"))) return;
    const Value meta = deserialize_entries(read_file(cat(folder, "/meta/", stem, ".txt")).value_or(""));
    register_simple_skin({stem + ".png", meta["gender"].text() == "female"}, n);
  }
}

// Adds the colours and arms, while the textures come from items marked template1 or template2. The
// second row has to keep the slim arms, as the form draws it that way.
void dress_templates() {
  struct Row {
    Color base, hair, top, bottom;
    bool slim_arms;
  };
  constexpr Row rows[] = {{base_color[1], 0xFF5D473B, 0xFF993535, 0xFF644939, false},
      {base_color[0], 0xFF715D57, 0xFF346840, 0xFF383532, true}};
  for (std::size_t i = 0; i < std::size(rows); ++i) {
    Skin& skin = looks().templates[i];
    skin.colors[base] = rows[i].base;
    skin.colors[hair] = rows[i].hair;
    skin.colors[top] = rows[i].top;
    skin.colors[bottom] = rows[i].bottom;
    skin.slim_arms = rows[i].slim_arms;
    skin.textures[cape] = blank;
  }
}

// Records

Value to_value(const Skin& skin) {
  Value value = Value::table();
  // Empty textures and unset colours are left out of the record.
  for (int part = base; part < part_count; ++part) {
    if (!skin.textures[part].empty()) value.set(item_names[part], skin.textures[part]);
    if (skin.colors[part]) value.set(cat(item_names[part], "_color"), *skin.colors[part]);
  }
  value.set("slim_arms", skin.slim_arms);
  if (!skin.simple_skins_id.empty()) value.set("simple_skins_id", skin.simple_skins_id);
  return value;
}

Skin from_value(const Value& value) {
  Skin skin;
  for (int part = base; part < part_count; ++part) {
    skin.textures[part] = value[item_names[part]].text();
    // -1 stands for a missing colour, as it fails the range check that also guards the cast.
    const double color = value[cat(item_names[part], "_color")].number(-1);
    if (color >= 0 && color <= largest_color) skin.colors[part] = static_cast<Color>(color);
  }
  skin.slim_arms = value["slim_arms"].flag();
  skin.simple_skins_id = value["simple_skins_id"].text();
  // A whole skin that is no longer registered is dropped, and the player's own parts show again.
  // The whole skins must therefore be registered before a record is read.
  if (!simple_skin(skin.simple_skins_id)) skin.simple_skins_id.clear();
  return skin;
}

void load_skin(Player player) {
  const Value value = deserialize(player.meta().text(stored));
  Skin skin = value.is_table() ? from_value(value) : looks().templates[random_int(0, 1)];
  // A number from an older world wins over the record. save removes it, so this happens once for a
  // player.
  if (const auto index = read_whole(player.meta().text(stored_index)); index && last_simple_skin())
    if (const auto found = looks().simple_skins.find(static_cast<int>(*index)); found != looks().simple_skins.end())
      skin.simple_skins_id = found->second.texture;
  // The field must be set before the update, which calls player_skins: with the field still empty
  // that would load the skin again without end.
  player.set(worn, std::move(skin));
  save(player);
  update_player_skin(player);
}

void load() {
  // With customization off nothing is registered, so are_known stays false and the skins are left
  // alone.
  if (!settings().flag("kyr_enable_skin_customization", true)) return;
  const std::string folder = module_folder("kyr_skins");
  read_list(folder);
  dress_templates();
  read_simple_skins(folder);
  // Called for its effect: the first request loads the skin and puts it on.
  on_join.add([](Player player) { player_skins(player); });
  if (!settings().flag("kyr_keepInventory", false))
    on_respawn.add([](Player player) {
      update_player_skin(player);
      return false;
    });
  load_editor();
}

const Module module{"kyr_skins", {.needs = {"kyr_player", "kyr_util"}}, load};

}  // namespace

std::string color_string(Color color) {
  constexpr const char* digits = "0123456789ABCDEF";
  std::string text = "#";
  // Moves the opacity from the front to the back: 0xFF97491B becomes #97491BFF.
  for (const int from : {20, 16, 12, 8, 4, 0, 28, 24}) text += digits[color >> from & 15];
  return text;
}

void register_item(const SkinItem& item) {
  const auto type = std::ranges::find(item_names, item.type);
  if (type == std::end(item_names)) throw std::runtime_error(cat("Skin item type ", item.type, " does not exist."));
  // The position in item_names is the number of the part, so both must keep the same order.
  const auto part = static_cast<Part>(type - item_names);
  Looks& all = looks();
  if (part == cape) {
    all.capes.push_back({item.name, item.mask, item.selector_func});
    // The mask of a cape is filed under its name, while for the other parts it is filed under the
    // texture.
    all.masks[item.name] = item.mask;
    return;
  }
  if (item.template1) all.templates[0].textures[part] = item.texture;
  if (item.template2) all.templates[1].textures[part] = item.texture;
  all.textures[part].push_back(item.texture);
  if (!item.mask.empty()) all.masks[item.texture] = item.mask;
  if (item.preview_rotation) all.preview_rotations[item.texture] = *item.preview_rotation;
  if (item.rank) all.ranks[item.texture] = *item.rank;
}

void register_simple_skin(const SimpleSkin& skin, std::optional<int> index) {
  // Without an index the skin goes behind the last one: after 0 and 1 it becomes 2. An index
  // already in use is overwritten.
  looks().simple_skins[index.value_or(last_simple_skin() + 1)] = skin;
}

const SimpleSkin* simple_skin(const std::string& texture) {
  for (const auto& [_, skin] : looks().simple_skins)
    if (skin.texture == texture) return &skin;
  return nullptr;
}

// Counts from 1 to the first gap, so 0 means that there is no skin 1, whether or not there is a
// skin 0.
int last_simple_skin() {
  int last = 0;
  while (looks().simple_skins.contains(last + 1)) ++last;
  return last;
}

Skin& player_skins(Player player) {
  if (are_known() && player && !player[worn]) load_skin(player);
  return player.get(worn);
}

void save(Player player) {
  // A skin that was not loaded yet is not stored, so the record is left as it was.
  const Skin* skin = player[worn];
  if (!skin) return;
  player.meta().set(stored, serialize(to_value(*skin)));
  player.meta().remove(stored_index);
}

std::string compile_skin(const Skin& skin) {
  if (!skin.simple_skins_id.empty()) return skin.simple_skins_id;
  // Lower ranks lie beneath higher ones, and layers of equal rank keep the order of the parts.
  std::multimap<int, std::string> layers;  // by rank
  for (int part = base; part < part_count; ++part) {
    const std::string& texture = skin.textures[part];
    if (texture.empty() || texture == blank) continue;
    const auto rank = looks().ranks.find(texture);
    const auto mask = looks().masks.find(texture);
    const bool is_colored = skin.colors[part] && mask != looks().masks.end();
    // Without a rank of its own a part gets 10 * (part + 1), so part 2 gets 30, which leaves room
    // for ranks in between. The brackets confine the colour to the mask, or it would tint the
    // layers below too.
    layers.emplace(rank == looks().ranks.end() ? 10 * (part + 1) : rank->second,
        is_colored ? cat("(", mask->second, "^[colorize:", color_string(*skin.colors[part]), ":alpha)^", texture)
                   : texture);
  }
  std::string all;
  for (const auto& [_, layer] : layers) all += cat(all.empty() ? "" : "^", layer);
  return all;
}

bool has_slim_arms(const Skin& skin) {
  const SimpleSkin* simple = simple_skin(skin.simple_skins_id);
  return simple ? simple->slim_arms : skin.slim_arms;
}

void update_player_skin(Player player) {
  if (!player || !are_known()) return;
  Skin& skin = player_skins(player);
  if (skin.textures[cape].empty()) skin.textures[cape] = blank;
  // The elytra hides the cape in a copy, so the chosen cape is kept and shows again at an update
  // without the elytra.
  Skin seen = skin;
  if (group(player.inventory().get("armor", torso_slot).name, "elytra")) seen.textures[cape] = blank;
  kyr_player::player_set_skin(player, compile_skin(seen));
  kyr_player::player_set_model(player, player_mesh(has_slim_arms(skin)));
}

Looks& looks() { return state->looks; }
bool are_known() { return !looks().textures[base].empty() || !looks().simple_skins.empty(); }

}  // namespace tarnwick::kyr_skins
