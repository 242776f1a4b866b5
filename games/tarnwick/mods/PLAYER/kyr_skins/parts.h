// What the files of the skins share.
#pragma once
#include "kyr_skins/kyr_skins.h"

namespace tarnwick::kyr_skins {

inline constexpr const char* blank = "blank.png";
inline constexpr const char* player_mesh(bool slim_arms) {
  return slim_arms ? "kyr_armor_character_female.b3d" : "kyr_armor_character.b3d";
}
const SimpleSkin* simple_skin(const std::string& texture);  // nothing when there is none
int last_simple_skin();                                     // those from 1 up, without a gap
bool has_slim_arms(const Skin& skin);
void load_editor();

}  // namespace tarnwick::kyr_skins
