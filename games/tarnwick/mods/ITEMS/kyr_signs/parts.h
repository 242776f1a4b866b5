// What the files of the module share.
#pragma once
#include "kyr_signs/kyr_signs.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_signs {

// Any form of a sign leads to its kind, and a kind to its forms: on a wall, or turned by 0 to 3 steps on a post.
const std::string* suffix_of(Name sign);  // nothing for what is no sign
Name wall_name(const std::string& suffix);
Name standing_name(const std::string& suffix, int turn);
bool is_on_wall(Name sign);

const TextInfo& text_info(const Node& sign);
Object add_text(Pos pos, const Node& sign);  // nothing when there is no room for it
Answer rightclick(Pos pos, const Node& sign, Object clicker, ItemStack& stack);
std::string form_name(Pos sign);

// What happens to signs is told while the setting `kyr_logging_kyr_signs` is on.
bool is_told();
template <class... P> void tell(Level level, const P&... words) {
  if (is_told()) log_line(level, cat("[kyr_signs] ", words...));
}

void load_letters();
void load_text();  // the entity that shows them
void load_editing();

inline constexpr const char* color_key = "kyr_signs:text_color";
inline constexpr const char* glow_key = "kyr_signs:glowing_sign";
inline constexpr int glow_level = 6;

}  // namespace tarnwick::kyr_signs
