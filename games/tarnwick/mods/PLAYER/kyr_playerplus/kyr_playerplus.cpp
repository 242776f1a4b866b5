#include "kyr_playerplus/kyr_playerplus.h"

namespace tarnwick::kyr_playerplus {
namespace {

constexpr Field<Elytra> wings{"kyr_playerplus:elytra"};

const Module module{"kyr_playerplus"};

}  // namespace

Elytra& elytra(Player player) { return player.get(wings); }
bool is_pressing_jump(const std::string& player) { return find_player(player).holds(Key::jump); }

}  // namespace tarnwick::kyr_playerplus
