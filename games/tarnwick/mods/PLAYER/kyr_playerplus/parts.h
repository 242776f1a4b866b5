// What the rules of the body share.
#pragma once
#include "kyr_playerinfo/kyr_playerinfo.h"
#include "kyr_playerplus/kyr_playerplus.h"

namespace tarnwick::kyr_playerplus {

// Each file's own beginning, in the order in which they load.
void load_damage();

// One player in one step.
struct Step {
  Player player;
  double seconds;
  Vec velocity;  // at its beginning, once others have pushed
  const kyr_playerinfo::Surroundings& around;
};

// What the rules remember of a player until he leaves.
struct Memory {
  std::optional<Vec> last_pos{};
  double swum = 0;  // nodes that cost nothing yet
  double jump_cooldown = -1;
  Name old_head{};  // the node at the head in the last step
  bool pressing_jump = false;
  double last_damage = 0;  // of the blow after which others do less for a while
  Micros hit_at = 0;
  Delayed looks_hit{}, is_invulnerable{};  // when these marks go
};
inline constexpr Field<Memory> memory{"kyr_playerplus:memory"};

void glide(const Step& step);
void go_on_gliding(Player player);  // who left the game in the air

void prepare_bones(Player player);
void lie_where_it_is_low(Player player);  // who left the game while swimming or gliding below a low ceiling
void pose(const Step& step);
bool lies_low(Player player);  // swims or glides, or is still as low because there is no room above

// Twice a second.
void suffocate(Player player, const kyr_playerinfo::Surroundings& around);
void touch_cactus(Player player, const kyr_playerinfo::Surroundings& around);

void forget_blows(Player player);  // marks of them that were stored with the player

}  // namespace tarnwick::kyr_playerplus
