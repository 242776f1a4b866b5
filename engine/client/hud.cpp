/*
 * Each player's HUD elements, flags and hotbar sit in one field of the player's record, made with
 * defaults on first use. Elements are found by a walk over their ids.
 */
#include "engine/client/hud.h"
#include <algorithm>

namespace engine {
namespace {

struct Hud {
  std::vector<std::pair<int, HudElement>> elements;
  int last_id = 0;
  HudFlags flags;
  Hotbar hotbar;
};
constexpr Field<Hud> hud{"client:hud"};

}  // namespace

int add_hud(Player player, HudElement element) {
  Hud& h = player.get(hud);
  // The first id is 1, and removal never frees one for reuse.
  h.elements.emplace_back(++h.last_id, std::move(element));
  return h.last_id;
}
void remove_hud(Player player, int id) {
  std::erase_if(player.get(hud).elements, [id](const auto& element) { return element.first == id; });
}
HudElement* find_hud(Player player, int id) {
  auto& elements = player.get(hud).elements;
  const auto found = std::ranges::find(elements, id, &std::pair<int, HudElement>::first);
  // This points into the vector, so adding or removing elements can invalidate it.
  return found == elements.end() ? nullptr : &found->second;
}
const std::vector<std::pair<int, HudElement>>& hud_of(Player player) { return player.get(hud).elements; }
HudFlags& hud_flags(Player player) { return player.get(hud).flags; }
Hotbar& hotbar(Player player) { return player.get(hud).hotbar; }

}  // namespace engine
