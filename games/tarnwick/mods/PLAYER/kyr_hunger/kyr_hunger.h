// Hunger and eating.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_hunger {

// What effort costs. Each time it adds up to EXHAUST_LVL, a bit of saturation goes, else a point of food.
inline constexpr double
    EXHAUST_DIG = 5,
    EXHAUST_JUMP = 50, EXHAUST_SPRINT_JUMP = 200, EXHAUST_SWIM = 10, EXHAUST_SPRINT = 100, EXHAUST_ATTACK = 100,
    EXHAUST_DAMAGE = 100, EXHAUST_REGEN = 6000, EXHAUST_LVL = 4000;
inline constexpr double SATURATION_INIT = 5;

// Nobody gets hungry in worlds without damage: then the getters give full values, and the others answer false.
bool active();
bool debug();                     // saturation and exhaustion have bars too
void init_player(Player player);  // stores the values of a beginner where none are stored

double get_hunger(Player player);      // 0 to 20
double get_saturation(Player player);  // 0 to the food level
double get_exhaustion(Player player);
bool set_hunger(Player player, double hunger, bool update_hudbars = true);
bool set_saturation(Player player, double saturation, bool update_hudbar = true);
bool set_exhaustion(Player player, double exhaustion, bool update_hudbar = true);
bool exhaust(const std::string& player, double increase);
bool saturate(const std::string& player, double increase, bool update_hudbar = true);
void update_saturation_hud(Player player, std::optional<double> saturation = {}, std::optional<double> hunger = {});
void update_exhaustion_hud(Player player, std::optional<double> exhaustion = {});

// Food whose name is known here gives this instead of what its use handler says.
struct Food {
  double saturation = 0;               // food points, in spite of its name
  ItemStack replace{};                 // given back
  std::optional<double> poisontime{};  // seconds; poisonous when given
  double poison = 0;
  int exhaust = 0;                       // levels of the poisoning
  std::optional<double> poisonchance{};  // percent; always when not given
  Name sound{};
};
void register_food(Name item, const Food& food);
inline constexpr Field<int> _food_particles{"_food_particles"};  // false: eating it makes no crumbs

// How long a meal takes, in seconds, and how fast one walks meanwhile. An interrupted meal is given up so much later.
double EATING_DELAY();
double EATING_WALK_SPEED();
inline constexpr double EATING_TOUCHSCREEN_DELAY_PADDING = 0.75;
std::int64_t& last_eat(const std::string& player);  // the world's age at the end of the last meal; -1 = none

// The game's eating: the player holds the key for a while, then one item is eaten. eat_item does this.
Answer delayed_item_eat(
    ItemStack& stack, Object user, const Pointed& pointed, double food, const ItemStack& replacement);
// Eats one at once, whatever the player's hunger.
ItemStack eat(double food, const ItemStack& replacement, ItemStack stack, Object user, const Pointed& pointed);
Closure<ItemStack(ItemStack, Object user, const Pointed&)> make_eater(const Food& food);
bool is_eating(const std::string& player);  // not while it is interrupted
// The sound of one bite, and crumbs. False without an eater or an item.
bool eat_effects(Player user, Name item, Vec pos, double food, std::optional<double> pitch = {});

// What food does beyond its food points, once it is eaten up and has left its slot.
using Effect = Handler<void(Player, const ItemStack& eaten)>;

// What a player eats now. Begun as a whole by the functions below, and empty again after each meal, eaten or given up.
struct Eating {
  bool is_eating = false;             // begun
  bool is_eating_no_padding = false;  // and not interrupted
  bool finishing = false;             // the meal is over right now
  Name itemname{};
  std::optional<double> hp_change{};
  ItemStack replace_with_item{}, itemstack{};
  Pointed pointed_thing{};
  std::optional<double> pitch{};
  Effect _custom_func{};
  bool _custom_do_delayed = false;  // only _custom_func runs at the end
};
Eating& eat_internal(const std::string& player);

// The place handlers of food with an effect. A further use during a meal does nothing.
Answer eat_with_effect(ItemStack& stack, Object user, const Pointed& pointed, double food, Effect effect,
    const ItemStack& replacement = {});
// Always takes its time, whatever the player's hunger and mode. All that becomes of the food is the matter of `finish`.
Answer eat_by_itself(ItemStack& stack, Object user, const Pointed& pointed, Effect finish);

// The bars look as usual again. The poisoning itself goes on.
void reset_bars_poison_hunger(Player player);
void stop_poison(Player player);

}  // namespace tarnwick::kyr_hunger
