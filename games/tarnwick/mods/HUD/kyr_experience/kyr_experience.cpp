#include "kyr_experience/kyr_experience.h"

namespace tarnwick::kyr_experience {
namespace {

const Module module{"kyr_experience"};

}  // namespace

constinit Replaceable<std::optional<std::vector<Object>>(Vec, int)> throw_xp;
int get_xp(Player) { return 0; }
void set_xp(Player, int) {}
int get_level(Player) { return 0; }
void set_level(Player, int) {}
void add_xp(Player, int) {}
void register_on_add_xp(AddXp, double) {}
void setup_hud(Player) {}
void remove_hud(Player) {}
void update(Player) {}

}  // namespace tarnwick::kyr_experience
