/*
 * Keeps named amounts for each player in one map and adds them up on request, so different names
 * add together while a repeated name overwrites.
 */
#include "kyr_luck/kyr_luck.h"

namespace tarnwick::kyr_luck {
namespace {

struct State {
  std::map<std::string, std::map<Name, double>> modifiers;
};
PerGame<State> state;

const Module module{"kyr_luck"};

}  // namespace

// Amounts of 2 and -0.5 give 1.5. find() keeps a mere question from adding an entry.
double get_luck(const std::string& player) {
  double luck = 0;
  if (const auto own = state->modifiers.find(player); own != state->modifiers.end())
    for (const auto& [_, amount] : own->second) luck += amount;
  return luck;
}
void apply_luck_modifier(const std::string& player, Name modifier, double amount) {
  // NaN or infinity would spoil the whole sum, so such a call is ignored and an earlier amount
  // stays.
  if (std::isfinite(amount)) state->modifiers[player][modifier] = amount;
}
void remove_luck_modifier(const std::string& player, Name modifier) { state->modifiers[player].erase(modifier); }

}  // namespace tarnwick::kyr_luck
