#include "kyr_hunger/kyr_hunger.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_hunger {
namespace {

struct State { std::map<std::string, Eating> eating; };
PerGame<State> state;

const Module module{"kyr_hunger"};

}  // namespace

Eating& eat_internal(const std::string& player) { return state->eating[player]; }

// Nothing tells yet whether it is eaten up: the effect is left with the player's hunger.
Answer eat_with_effect(ItemStack& stack, Object user, const Pointed& pointed, double food, Handler<void(Player)> effect) {
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, user, pointed)) return clicked;
  if (pointed.kind == Pointed::object || !user.is_player()) return stack;
  Eating& eating = eat_internal(user.name());
  eating._custom_itemstack = stack;
  eating._custom_func = effect;
  eating._custom_wrapper = [](const std::string& player) { eat_internal(player)._custom_func(find_player(player)); };
  return eat_item(stack, user, pointed, food, {});
}

}  // namespace tarnwick::kyr_hunger
