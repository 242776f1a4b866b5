// kyr_hunger.cpp: the food level, what effort takes of it, and what it does to the health.
#include "hudbars/hudbars.h"
#include "kyr_hunger/parts.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_hunger {
namespace {

// Where a level is kept in the player's metadata, and what counts when nothing readable is there
// or hunger is off.
struct Store {
  const char* key;
  double otherwise;
};
constexpr double most = 20;
constexpr Store hunger{"kyr_hunger:hunger", most};
constexpr Store saturation{"kyr_hunger:saturation", SATURATION_INIT};
constexpr Store exhaustion{"kyr_hunger:exhaustion", 0};

struct State {
  // The settings are read when the game's state is made; the bars and handlers registered at
  // loading rely on the answer staying the same.
  bool active = settings().flag("enable_damage", true) && settings().flag("kyr_enable_hunger", true);
  bool debug = active && settings().flag("kyr_hunger_debug", false);
};
PerGame<State> state;

double read(Player player, const Store& store) {
  return active() ? read_number(player.meta().text(store.key)).value_or(store.otherwise) : store.otherwise;
}
bool write(Player player, const Store& store, double value, double limit) {
  if (!active()) return false;
  // Levels out of range are cut off rather than refused: a food level of 23 is stored as 20, one
  // of -1 as 0.
  player.meta().set(store.key, number_text(std::clamp(value, 0.0, limit)));
  return true;
}

void register_bars() {
  hb::register_hudbar("hunger",
      {
          .label = S("Food"),
          .bar = "hbhunger_bar.png",
          .icon = "hbhunger_icon.png",
          .bgicon = "hbhunger_bgicon.png",
          .direction = 1,
          .default_start_value = most,
          .default_start_max = most,
      });
  if (!debug()) return;
  hb::register_hudbar("saturation",
      {
          .label = S("Saturation"),
          .bar = "kyr_hunger_bar_saturation.png",
          .icon = "kyr_hunger_icon_saturation.png",
          .bgicon = "kyr_hunger_bgicon_saturation.png",
          .direction = 1,
          .default_start_value = SATURATION_INIT,
          .default_start_max = 200,
      });
  hb::register_hudbar("exhaustion",
      {
          .label = S("Exhaust."),
          .bar = "kyr_hunger_bar_exhaustion.png",
          .icon = "kyr_hunger_icon_exhaustion.png",
          .bgicon = "kyr_hunger_bgicon_exhaustion.png",
          .direction = 1,
          .default_start_max = EXHAUST_LVL,
      });
}

void show_bars(Player player) {
  hb::init_hudbar(player, "hunger", get_hunger(player), {}, {});
  if (!debug()) return;
  // The food level is the end of this bar, as saturation can't be set above it.
  hb::init_hudbar(player, "saturation", get_saturation(player), get_hunger(player), {});
  hb::init_hudbar(player, "exhaustion", get_exhaustion(player), {}, {});
}

void begin_anew(Player player) {
  stop_poison(player);
  // Food has to come before saturation, which is limited by it: after starving to 0, a beginner's
  // 5 would be cut to 0. The bars are left alone until all three levels are stored.
  set_hunger(player, hunger.otherwise, false);
  set_saturation(player, saturation.otherwise, false);
  set_exhaustion(player, exhaustion.otherwise, false);
  hb::change_hudbar(player, "hunger", {.value = hunger.otherwise});
  update_saturation_hud(player, saturation.otherwise, hunger.otherwise);
  update_exhaustion_hud(player, exhaustion.otherwise);
}

void heal(Player player) {
  player.set_health(player.health() + 1);
  // One point of health costs 6000, more than the 4000 of a full step, so each heal takes 1.5 of
  // saturation or, without any, one point of food.
  exhaust(player.name(), EXHAUST_REGEN);
}

// The well-fed heal every few seconds, quickly while their saturation lasts. The starving lose all but one point. Who
// knows no hunger is well-fed.
constexpr double slow = 4, least_to_heal = 18;
constexpr Field<double> since_tick{"kyr_hunger:since_tick"};

// Two paces share one timer. Full food with saturation heals the hurt whenever the timer passes
// `quick`; otherwise it runs on until it passes `slow`, and then food of 18 or more heals and food
// of 0 hurts. Either tick starts it at 0 again.
void regenerate(Player player, double seconds, double quick) {
  const std::optional<double> before = player[since_tick];
  double timer = before ? *before + seconds : 0;
  const double food = get_hunger(player), health = player.health();
  const bool hurt = health > 0 && health < player.hp_max();
  if (timer > slow) {
    timer = 0;
    if (health > 0) update_exhaustion_hud(player);
    if (food >= least_to_heal) {
      if (hurt) heal(player);
    } else if (food == 0 && health > 1) {
      // Not reached at one point of health, which is where starving stops.
      kyr_util::deal_damage(player, 1, {.type = "starve"});
    }
  } else if (timer > quick && food == most && get_saturation(player) > 0 && hurt) {
    timer = 0;
    heal(player);
  }
  player.set(since_tick, timer);
}

constexpr Field<bool> is_fake_player{"is_fake_player"};  // a machine that digs

void let_players_hunger() {
  register_bars();
  on_join.add(show_bars);
  on_respawn.add([](Player player) {
    begin_anew(player);
    return false;
  });
  on_dig.add([](Pos, const Node&, Object digger) {
    if (digger.is_player() && !digger[is_fake_player]) exhaust(digger.name(), EXHAUST_DIG);
  });
  on_punch_player.add([](Player, Object hitter) {
    if (hitter.is_player()) exhaust(hitter.name(), EXHAUST_ATTACK);
  });
  on_health_change.observers.add([](Player player, double change) {
    // Costs 100 however large the loss; healing is a change above 0 and doesn't count.
    if (change < 0) exhaust(player.name(), EXHAUST_DAMAGE);
  });
}

void load() {
  on_join.add(init_player);
  on_step.add([](double seconds) {
    // Without hunger both paces are 4 seconds, so the quick branch is not reached, and everybody
    // heals by the slow one, as the getters then give full food.
    const double quick = active() ? settings().number("kyr_health_regen_delay", 0.5) : slow;
    for (const Player player : players()) regenerate(player, seconds, quick);
  });
  if (active()) let_players_hunger();
  load_meals();
  load_poisoning();
}

const Module module{"kyr_hunger", {.needs = {"kyr_util", "hudbars"}}, load};

}  // namespace

bool active() { return state->active; }
bool debug() { return state->debug; }

void init_player(Player player) {
  for (const Store& store : {hunger, saturation, exhaustion})
    if (!player.meta().has(store.key)) player.meta().set(store.key, number_text(store.otherwise));
}

double get_hunger(Player player) { return read(player, hunger); }
double get_saturation(Player player) { return read(player, saturation); }
double get_exhaustion(Player player) { return read(player, exhaustion); }

bool set_hunger(Player player, double value, bool update_hudbars) {
  if (!write(player, hunger, value, most)) return false;
  if (!update_hudbars) return true;
  hb::change_hudbar(player, "hunger", {.value = get_hunger(player)});
  // Only the end of the saturation bar moves; its value is left out.
  update_saturation_hud(player, {}, get_hunger(player));
  return true;
}
bool set_saturation(Player player, double value, bool update_hudbar) {
  // With a food level of 6, saturation of 5 and 10 more end up as 6.
  if (!write(player, saturation, value, get_hunger(player))) return false;
  if (update_hudbar) update_saturation_hud(player, get_saturation(player));
  return true;
}
bool set_exhaustion(Player player, double value, bool update_hudbar) {
  if (!write(player, exhaustion, value, EXHAUST_LVL)) return false;
  if (update_hudbar) update_exhaustion_hud(player, get_exhaustion(player));
  return true;
}

bool exhaust(const std::string& name, double increase) {
  const Player player = find_player(name);
  if (!active() || !player) return false;
  // The sum is cut at 4000, and what is above is lost: 3950 and 100 make one step, and so do 0 and
  // 6000. One call thus takes at most one step.
  set_exhaustion(player, get_exhaustion(player) + increase);
  if (get_exhaustion(player) < EXHAUST_LVL) return true;
  set_exhaustion(player, 0);
  constexpr double saturation_step = 1.5;
  // A rest below 1.5 still pays for the whole step: 1 goes to 0 and food isn't touched.
  if (const double reserve = get_saturation(player); reserve > 0) set_saturation(player, reserve - saturation_step);
  else set_hunger(player, get_hunger(player) - 1);
  return true;
}

bool saturate(const std::string& name, double increase, bool update_hudbar) {
  const Player player = find_player(name);
  if (!active() || !player) return false;
  const bool stored = set_saturation(player, get_saturation(player) + increase, false);
  if (update_hudbar) update_saturation_hud(player, get_saturation(player), get_hunger(player));
  return stored;
}

void update_saturation_hud(Player player, std::optional<double> value, std::optional<double> food) {
  // The bar is registered only with debugging on, so there is nothing to change otherwise.
  if (debug()) hb::change_hudbar(player, "saturation", {.value = value, .max = food});
}
void update_exhaustion_hud(Player player, std::optional<double> value) {
  if (debug()) hb::change_hudbar(player, "exhaustion", {.value = value ? *value : get_exhaustion(player)});
}

}  // namespace tarnwick::kyr_hunger
