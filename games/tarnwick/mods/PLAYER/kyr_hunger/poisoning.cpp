// poisoning.cpp: bad food, and how the bars look while it works.
#include "hudbars/hudbars.h"
#include "kyr_hunger/parts.h"

namespace tarnwick::kyr_hunger {
namespace {

// Hands a table of poisonous foods to register_food(), whose entries feed() later reads to decide
// on poison, and sets the bars back to their usual pictures when stop_poison() is called.
struct BadFood {
  Name item;
  double food, seconds;
  int levels;
  std::optional<double> chance;
};
// An empty chance means certain: the pufferfish skips the roll and adds three levels for 15
// seconds.
constexpr BadFood bad_foods[] = {
    {"kyr_mobitems:rotten_flesh", 4, 30, 1, 80},
    {"kyr_mobitems:chicken", 2, 30, 1, 30},
    {"kyr_fishing:pufferfish_raw", 1, 15, 3, {}},
};

}  // namespace

// register_food() ignores these calls while hunger isn't active.
void load_poisoning() {
  for (const BadFood& bad : bad_foods)
    register_food(bad.item,
        {
            .saturation = bad.food,
            .poisontime = bad.seconds,
            .exhaust = bad.levels,
            .poisonchance = bad.chance,
        });
}

void reset_bars_poison_hunger(Player player) {
  if (!active()) return;
  hb::change_hudbar(player, "hunger", {.icon = "hbhunger_icon.png", .bar = "hbhunger_bar.png"});
  if (debug()) hb::change_hudbar(player, "exhaustion", {.bar = "kyr_hunger_bar_exhaustion.png"});
}
void stop_poison(Player player) { reset_bars_poison_hunger(player); }

}  // namespace tarnwick::kyr_hunger
