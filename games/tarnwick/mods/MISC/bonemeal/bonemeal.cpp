/*
 * Hands calls on to kyr_bone_meal and the engine, and gives the bone a second name as an alias.
 */
#include "bonemeal/bonemeal.h"
#include "kyr_bone_meal/kyr_bone_meal.h"

namespace tarnwick::bonemeal {
namespace {

const Module module{"bonemeal", {}, [] { register_alias("bonemeal:bone", "kyr_mobitems:bone"); }};

}  // namespace

// Uses up a fresh stack of one, so no player's meal is spent; strength and node are not read.
void on_use(Pos pos, int, const Node&) {
  ItemStack one("kyr_bone_meal:bone_meal");
  kyr_bone_meal::use_bone_meal(one, {}, pointed_node(pos.below(), pos));
}
bool is_creative(const std::string& player) { return engine::is_creative(player); }
void add_deco(const Value& list) {
  log_line(Level::none, cat("[bonemeal] add_deco is not implemented yet: ", serialize(list)));
}

}  // namespace tarnwick::bonemeal
