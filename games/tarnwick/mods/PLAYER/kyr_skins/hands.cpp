// hands.cpp: the arms that go with the skins.
#include "kyr_skins/kyr_skins.h"

namespace tarnwick::kyr_skins {
namespace {

// Lists the arms for the bases and whole skins and tells which of them belongs to a player. The
// link between the two is the id: get_skin_list gives one to each entry, and get_node_id_by_player
// must arrive at the same text from the worn skin. Both therefore build it with stem, look_of and
// id_of, and a change to the format has to go through these.
std::string stem(std::string_view texture) { return std::string(texture.substr(0, texture.find(".png"))); }
std::string id_of(const std::string& look, bool slim_arms, bool creative) {
  return cat(look, slim_arms ? "_female" : "_male", creative ? "_crea" : "_surv");
}
// The "#" is cut off, so a texture a.png in 0xFF613915 gives a613915FF.
std::string look_of(const std::string& texture, Color color) {
  return cat(stem(texture), color_string(color).substr(1));
}

bool is_base_color(Color color) { return std::ranges::count(base_color, color); }

std::string colored_base(const std::string& texture, Color color) {
  const auto mask = looks().masks.find(texture);
  // Without a mask the texture stays as it is in all colours, though the ids still differ by
  // colour.
  return mask == looks().masks.end()
             ? texture
             : cat(mask->second, "^[colorize:", color_string(color), ":alpha^", texture);
}

}  // namespace

std::vector<HandSkin> get_skin_list() {
  std::vector<HandSkin> list;
  for (const bool creative : {true, false}) {
    // One base in three colours gives 3 * 2 = 6 entries for both arm widths, and 12 with and
    // without creative.
    for (const std::string& texture : looks().textures[base])
      for (const Color color : base_color)
        for (const bool slim : {true, false})
          list.push_back(
              {colored_base(texture, color), slim, id_of(look_of(texture, color), slim, creative), creative});
    for (const auto& [_, skin] : looks().simple_skins)
      list.push_back({skin.texture, skin.slim_arms, id_of(stem(skin.texture), skin.slim_arms, creative), creative});
  }
  return list;
}

// What is worn may come from an older world, but there are hands only for the bases and colours of today.
std::string get_node_id_by_player(Player player) {
  const Skin& skin = player_skins(player);
  const bool creative = is_creative(player.name());
  // A worn whole skin goes before the parts. An id that matches none falls through to the base.
  for (const auto& [_, simple] : looks().simple_skins)
    if (simple.texture == skin.simple_skins_id) return id_of(stem(simple.texture), simple.slim_arms, creative);
  const std::vector<std::string>& bases = looks().textures[base];
  // Needs at least one whole skin to be registered, as it takes the first one.
  if (bases.empty()) return id_of(stem(looks().simple_skins.begin()->second.texture), false, creative);
  const bool is_known = std::ranges::count(bases, skin.textures[base]);
  const std::string& texture = is_known ? skin.textures[base] : bases.front();
  const Color color = skin.colors[base].value_or(base_color[0]);
  return id_of(look_of(texture, is_base_color(color) ? color : base_color[0]), skin.slim_arms, creative);
}

}  // namespace tarnwick::kyr_skins
