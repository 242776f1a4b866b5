// meals.cpp: eating and drinking take a while, for which the key must be held.
#include "hudbars/hudbars.h"
#include "kyr_hunger/parts.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_hunger {
namespace {

// Turns the use of food into a meal that runs over many game steps, with one Meal per player as
// the shared record. delayed_item_eat() stands in for eat_item: the first use of a slow food only
// notes the stack and its values. go_on_eating() then adds time while a key is held, and chew()
// calls finish() once enough has been held. finish() sets finishing and calls eat_item again, and
// this second pass can go on to eat(), make_eater() and feed(). end_meal() must follow, as it
// clears that flag for the next meal.
constexpr double pause_after = 0.2, between_bites = 0.2;
constexpr std::int64_t cooldown = 2;  // seconds between two meals
constexpr double full = 20;
constexpr const char* slowness = "kyr_hunger:eating_speed";
constexpr const char* no_picture = "blank.png";

// One player's: the meal, and since when it lasts, was held and was bitten into.
struct Meal {
  Eating eating{};
  // held grows only while chewing, since_start through pauses too; the difference is how long the
  // player has let go.
  double since_start = 0, held = 0, since_bite = 0;
  int picture = 0;             // of the item, at the bottom of the screen
  std::int64_t last_eat = -1;  // none yet
};
struct State {
  double delay = settings().number("kyr_eating_delay", 1.61);
  // By default 1.2 / 4 = 0.3, the factor put on the player's speed while chewing.
  double walk_speed = settings().number("movement_speed_crouch", 1.2) / settings().number("movement_speed_walk", 4);
  std::map<std::string, Meal> meals;
  std::map<Name, Food> foods;
};
PerGame<State> state;

double any_pitch() { return 1 + random_int(-10, 10) * 0.005; }

Text picture_of(const ItemDef& def) { return def.wield_image.empty() ? def.inventory_image : def.wield_image; }

void show_item(Player player, const Meal& meal, bool at_mouth, const std::string& picture = no_picture) {
  hud_flags(player).wielditem = !at_mouth;
  if (HudElement* element = find_hud(player, meal.picture)) element->content = picture;
}
void stop_chewing(Player player, const Meal& meal) {
  remove_factor(player, Factor::speed, slowness);
  show_item(player, meal, false);
}
// picture and last_eat stay: the screen element is used again, and the cooldown has to outlast the
// meal.
void end_meal(Player player, Meal& meal) {
  stop_chewing(player, meal);
  meal.eating = {};
  meal.since_start = meal.held = meal.since_bite = 0;
}

void poison(Player player, const Food& food) {
  // The roll must lie below the chance: with 80, the rolls 0 to 79 poison and 80 to 100 don't.
  // Without a chance it is certain.
  if (food.poisonchance && random_int(0, 100) >= *food.poisonchance) return;
  const int level = kyr_potions::get_effect_level(player, "food_poisoning") + food.exhaust;
  kyr_potions::give_effect_by_level("food_poisoning", player, level, *food.poisontime);
}

// Saturation first: it can't exceed the food level before the meal.
void feed(Player player, Name item, const Food& food) {
  saturate(player.name(), item_def(item).fields[_kyr_saturation].value_or(0), false);
  const double before = get_hunger(player);
  // 18 points and a food of 4 make 20, not 22. A player already at 20 keeps that value.
  if (before < full) set_hunger(player, std::min(full, before + food.saturation), false);
  hb::change_hudbar(player, "hunger", {.value = get_hunger(player)});
  update_saturation_hud(player, get_saturation(player), get_hunger(player));
  if (food.poisontime) poison(player, food);
}

enum class Pace { refused, slow, at_once };

// How a player may eat this now.
Pace pace_of(Player player, const Meal& meal, const ItemStack& food) {
  const bool creative = is_creative(player.name());
  const bool at_once = creative || group(food.name, "no_eat_delay") == 1;
  // After a meal at 100 seconds, 101 is refused and 102 is not. The test for -1 lets a first meal
  // through in a world younger than the cooldown, where 0 - (-1) would be too little.
  if (!at_once && meal.last_eat >= 0 && world_age() - meal.last_eat < cooldown) return Pace::refused;
  const bool full_up = active() && get_hunger(player) >= full;
  if (!creative && full_up && group(food.name, "can_eat_when_full") != 1) return Pace::refused;
  return at_once ? Pace::at_once : Pace::slow;
}

void begin_meal(Eating& eating, const ItemStack& food, const Pointed& pointed) {
  eating.is_eating = eating.is_eating_no_padding = true;
  eating.itemname = food.name;
  eating.itemstack = food;
  eating.pointed_thing = pointed;
}

// The food has left its slot before its effect comes: that may kill, or take the player elsewhere.
void finish(Player player, Meal& meal) {
  Eating& eating = meal.eating;
  // Without this flag delayed_item_eat() would take the call below for a repeated use and return
  // the stack uneaten, as is_eating is still set.
  eating.finishing = true;
  const ItemStack eaten = eating.itemstack;
  // Such a meal comes from eat_by_itself(): eat_item, last_eat and the wielded stack aren't
  // touched here, so taking the item is up to the callback.
  if (eating._custom_do_delayed) return eating._custom_func(player, eaten);
  // Asked before eat_item, which sets last_eat: afterwards the cooldown would make a slow food
  // look refused, and its effect would be lost.
  const bool refused = pace_of(player, meal, eaten) == Pace::refused;
  ItemStack stack = eaten;
  const ItemStack replacement = eating.replace_with_item;
  const Answer left = eat_item(stack, player, eating.pointed_thing, eating.hp_change.value_or(0), replacement);
  if (left) player.set_wielded(*left);
  if (eating._custom_func && !refused) eating._custom_func(player, eaten);
}

void chew(Player player, Meal& meal, double seconds) {
  Eating& eating = meal.eating;
  meal.held += seconds;
  meal.since_bite += seconds;
  set_factor(player, Factor::speed, slowness, EATING_WALK_SPEED());
  const ItemStack food = player.wielded();
  show_item(player, meal, true, picture_of(food.def()).str());
  if (HudElement* element = find_hud(player, meal.picture))
    element->offset_y = 50 * std::sin(10 * meal.held + random_real()) - 50;
  // With steps of 0.1 seconds the third one bites, as 0.2 isn't yet more than 0.2.
  if (meal.since_bite > between_bites) {
    meal.since_bite = 0;
    eat_effects(player, eating.itemname, player.pos(), eating.hp_change.value_or(0), eating.pitch);
  }
  if (meal.held < EATING_DELAY()) return;
  finish(player, meal);
  end_meal(player, meal);
}

void go_on_eating(Player player, Meal& meal, double seconds) {
  Eating& eating = meal.eating;
  if (eating.is_eating) {
    eating.is_eating_no_padding = true;
    meal.since_start += seconds;
    if (!eating.pitch) eating.pitch = any_pitch();
    const bool holds = player.holds(Key::place) || player.holds(Key::dig);  // touch screens have only the second one
    // The stack in hand must still equal the one noted at the start, so a change to other food
    // interrupts the chewing just as letting go does.
    if (holds && player.wielded() == eating.itemstack) {
      chew(player, meal, seconds);
    } else if (meal.since_start > pause_after) {
      stop_chewing(player, meal);
      eating.is_eating_no_padding = false;
    }
  }
  // Letting go keeps the time held so far, but all pauses together may last only about as long as
  // the padding; then the meal is dropped.
  if (meal.since_start > EATING_DELAY() + EATING_TOUCHSCREEN_DELAY_PADDING) end_meal(player, meal);
}

// Nothing of an earlier visit stays in the Meal. The number of the new screen element is kept
// because show_item() finds the picture by it.
void welcome(Player player) {
  Meal& meal = state->meals[player.name()] = {};
  meal.picture = add_hud(player,
      {
          .x = 0.5,
          .y = 1,
          .content = no_picture,
          .align_y = -1,
          .offset_y = -30,
          .scale_x = -25,
          .scale_y = -45,
          .z_index = -200,
      });
  stop_chewing(player, meal);
}

}  // namespace

void load_meals() {
  on_join.add(welcome);
  on_leave.add([](Player player) { state->meals.erase(player.name()); });
  if (active())
    on_respawn.add([](Player player) {
      last_eat(player.name()) = -1;
      return false;
    });
  on_step.add([](double seconds) {
    for (const Player player : players()) go_on_eating(player, state->meals[player.name()], seconds);
  });
  eat_item.replace(delayed_item_eat);
  seconds_of_meal.replace([] { return active() ? state->delay : 0; });
}

void register_food(Name item, const Food& food) {
  if (active()) state->foods[item] = food;
}
double EATING_DELAY() { return state->delay; }
double EATING_WALK_SPEED() { return state->walk_speed; }
std::int64_t& last_eat(const std::string& player) { return state->meals[player].last_eat; }
Eating& eat_internal(const std::string& player) { return state->meals[player].eating; }
// Looks up with find() so that asking adds no entry. During a longer pause it answers false though
// the meal is still kept.
bool is_eating(const std::string& player) {
  const auto found = state->meals.find(player);
  return found != state->meals.end() && found->second.eating.is_eating_no_padding;
}

bool eat_effects(Player user, Name item, Vec pos, double food, std::optional<double> pitch) {
  if (!user || item.empty()) return false;
  const bool finishing = eat_internal(user.name()).finishing;
  // The last bite sounds at 0.95, and those before it share the pitch drawn for the meal. Food
  // eaten at once gets a pitch of its own.
  const double heard = finishing ? 0.95 : pitch ? *pitch : any_pitch();
  const auto play = [&](Name sound) {
    play_sound({.name = sound, .pitch = heard}, {.object = user, .distance = 12}, true);
  };
  constexpr int drink = 3;
  if (group(item, "food") == drink) {
    play("survival_thirst_drink");
    return true;
  }
  const ItemDef& def = item_def(item);
  const Text image = def.inventory_image.empty() ? def.wield_image : def.inventory_image;
  if (def.fields[_food_particles].value_or(true) && !image.empty()) {
    // 4 points make 8, 10 make 20, and 20 are cut to 25. The loop includes its end, so one crumb
    // more appears.
    const int crumbs = static_cast<int>(std::min(std::max(8.0, food * 2), 25.0));
    for (int i = 0; i <= crumbs; ++i)
      add_particle({
          .pos = pos + Vec{0, 1.5, 0},
          .velocity = user.velocity() + Vec{random_int(-1, 1), random_int(1, 2), random_int(-1, 1)},
          .acceleration = Vec{0, random_int(-9, -5), 0},
          .life = 1,
          .size = random_int(1, 2),
          .collides = true,
          .texture = cat("[combine:3x3:", -i, ",", -i, "=", image),
      });
  }
  play("kyr_hunger_bite");
  return true;
}

Closure<ItemStack(ItemStack, Object, const Pointed&)> make_eater(const Food& food) {
  return [food](ItemStack stack, Object user, const Pointed&) {
    const Player player(user);
    if (!player) return stack;
    const Name item = stack.name;
    const bool creative = is_creative(player.name());
    if (!creative) stack.take();
    eat_effects(player, item, player.pos(), food.saturation);
    if (active()) feed(player, item, food);
    if (creative || food.replace.empty()) return stack;
    ItemStack rest = food.replace;
    // If the last item was eaten, the replacement takes its place in the hand and rest becomes
    // empty. Otherwise only what add() hands back goes on to give_or_drop().
    if (stack.empty()) std::swap(stack, rest);
    else rest = stack.add(rest);
    const Vec pos = player.pos();
    give_or_drop(player, {pos.x, std::floor(pos.y + 0.5), pos.z}, rest);
    return stack;
  };
}

ItemStack eat(double food, const ItemStack& replacement, ItemStack stack, Object user, const Pointed& pointed) {
  Food values{.saturation = food, .replace = replacement};
  // A registered food replaces the whole of values, so neither the passed points nor the passed
  // replacement count then. Without active hunger nothing is registered, and the passed ones are
  // used.
  if (const auto known = state->foods.find(stack.name); known != state->foods.end()) {
    values = known->second;
  } else if (!std::isfinite(food)) {
    log_error("Wrong use definition of ", stack.name, ": its food points are no number");
    values.saturation = 1;
  }
  return make_eater(values)(std::move(stack), user, pointed);
}

// Runs twice for a slow meal: the player's use only starts it, and the call from finish() eats.
// Food eaten at once needs just one call. A refusal returns the stack unchanged.
Answer delayed_item_eat(
    ItemStack& stack, Object user, const Pointed& pointed, double food, const ItemStack& replacement) {
  const Player player(user);
  if (!player) return stack;
  if (const Answer clicked = kyr_util::call_if_meant(stack, user, pointed)) return clicked;
  if (pointed.kind == Pointed::object) return stack;

  Meal& meal = state->meals[player.name()];
  Eating& eating = meal.eating;
  const Pace pace = pace_of(player, meal, stack);
  if (pace == Pace::refused) return stack;
  if (pace == Pace::slow && !eating.finishing) {
    // Another use during the meal must change nothing, or it would replace the noted stack and
    // values.
    if (eating.is_eating) return stack;
    begin_meal(eating, stack, pointed);
    eating.hp_change = food;
    eating.replace_with_item = replacement;
    return stack;
  }

  const ItemStack eaten = stack;
  ItemStack left = eat(food, replacement, eaten, user, pointed);
  meal.last_eat = world_age();
  for (const auto& f : on_eat.all())
    if (const Answer answer = f(food, replacement, left, user, pointed, eaten)) return answer;
  return left.name == eaten.name ? left : add_to_others(player, left);
}

Answer eat_with_effect(
    ItemStack& stack, Object user, const Pointed& pointed, double food, Effect effect, const ItemStack& replacement) {
  if (const Answer clicked = kyr_util::call_if_meant(stack, user, pointed)) return clicked;
  const Player player(user);
  if (pointed.kind == Pointed::object || !player) return stack;
  const Meal& meal = state->meals[player.name()];
  const ItemStack eaten = stack;
  // This and was_eating are read before eat_item, which starts the meal or sets last_eat and so
  // would change both answers.
  const Pace pace = pace_of(player, meal, eaten);
  const bool was_eating = meal.eating.is_eating;
  const Answer left = eat_item(stack, user, pointed, food, replacement);
  if (pace == Pace::at_once) effect(player, eaten);
  // The effect waits in the meal until finish() runs it. A repeated use during a meal must not
  // exchange it.
  if (pace == Pace::slow && !was_eating) eat_internal(player.name())._custom_func = effect;
  return left;
}

// Neither hunger nor the cooldown can refuse this meal, as pace_of() isn't asked. hp_change stays
// unset, so its bites count as 0 points and throw the fewest crumbs.
Answer eat_by_itself(ItemStack& stack, Object user, const Pointed& pointed, Effect finish) {
  if (const Answer clicked = kyr_util::call_if_meant(stack, user, pointed)) return clicked;
  if (pointed.kind == Pointed::object || !user.is_player()) return stack;
  Eating& eating = eat_internal(user.name());
  if (eating.is_eating) return stack;
  begin_meal(eating, stack, pointed);
  eating._custom_func = finish;
  eating._custom_do_delayed = true;
  return stack;
}

}  // namespace tarnwick::kyr_hunger
