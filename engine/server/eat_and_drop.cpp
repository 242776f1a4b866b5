// Eating an item and throwing one away.
#include "engine/base/guarded.h"
#include "engine/client/effects.h"
#include "engine/server/play.h"
#include "engine/server/server.h"

namespace engine {
namespace {

// The first callback that answers ends the meal, and nothing below happens. They get the stack
// itself and may change it, hence the copy in before.
Answer eat_usually(ItemStack& stack, Object user, const Pointed& pointed, double health, const ItemStack& replacement) {
  Answer answer;
  const ItemStack before = stack;
  for (const auto& f : on_eat.all()) {
    guarded("on_eat", [&] { answer = f(health, replacement, stack, user, pointed, before); });
    if (answer) return answer;
  }
  if (stack.empty()) return stack;
  // Copied before the take, which may leave an empty stack.
  const Sound eaten = stack.def().sounds.eat;
  stack.take();
  if (!eaten.name.empty()) play_sound(eaten, {.pos = user.pos()}, true);
  ItemStack rest = add_to_others(user, replacement);
  // After the last soup, a bowl that joined no other bowls takes the free place in the hand.
  // Otherwise it must fit onto the stack, or goes to give_or_drop.
  if (stack.empty()) std::swap(stack, rest);
  else rest = stack.add(rest);
  give_or_drop(user, user.pos(), rest);
  user.set_health(user.health() + health);
  return stack;
}

// A player throws the whole stack from the eyes along the look.
Answer drop_usually(const ItemStack& stack, Object dropper, Vec pos) {
  const Player player(dropper);
  Object thrown = add_item(player ? pos + Vec{0, player.eye_height(), 0} : pos, stack);
  // No answer means that nothing was thrown, while the empty stack below says that all of it is
  // gone.
  if (!thrown) return {};
  if (player) thrown.set_velocity(player.look_dir() * 4 + Vec{0, 2, 0});
  return ItemStack();
}

}  // namespace

constinit Replaceable<Answer(ItemStack&, Object, const Pointed&, double, const ItemStack&)> eat_item{eat_usually};
constinit Callbacks<Answer(double, const ItemStack&, ItemStack&, Object, const Pointed&, const ItemStack&)> on_eat;
constinit Replaceable<Answer(const ItemStack&, Object, Vec)> drop_item{drop_usually};

// Looks at the setting on each call and ignores the name, so it holds for everybody until
// replaced.
constinit Replaceable<bool(const std::string&)> is_creative{[](const std::string&) {
  return settings().flag("creative_mode", false);
}};

}  // namespace engine
