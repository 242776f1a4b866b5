/*
 * Registers a plant that answers bone meal by putting dirt above itself, then feeds it from
 * several sides without a user. One stack of 9 serves all uses, so each expected count builds on
 * the one before.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_bone_meal/kyr_bone_meal.h"

namespace tarnwick::kyr_bone_meal {
namespace {

const Test use{
    "bone meal feeds what is pointed at or stands on it, and is kept where nothing takes it or others build", [] {
      Game game("tarnwick", [] {
        register_node(":try:plant",
            ItemDef{
                .fields = {_on_bone_meal([](ItemStack&, Object, const Pointed& at) {
                  return set_node(at.above, {"kyr_core:dirt"});
                })},
            });
      });
      const Pos plant{0, 20, 0};
      force_node(plant);
      set_node(plant.below(), {"kyr_core:stone"});
      ItemStack meal("kyr_bone_meal:bone_meal 9");
      // Plant and air are put back before each use, so dirt above the plant can only come from
      // that use.
      const auto use_on = [&](Pos under, Pos above) {
        set_node(plant, {"try:plant"});
        remove_node(plant.above());
        use_bone_meal(meal, {}, pointed_node(under, above));
        return cat(meal.count, " ", node_name(plant.above()));
      };
      SAME(use_on(plant, plant.above()), "8 kyr_core:dirt");
      SAME(use_on(plant.below(), plant), "7 kyr_core:dirt");
      // Neither the stone nor the node under it takes bone meal, so the count stays at 7.
      SAME(use_on(plant.below(), plant.below(2)), "7 air");
      // Only the node above the plant is protected, yet that is enough to stop feeding the plant
      // itself.
      is_protected.replace([=](Pos pos, const std::string&) { return pos == plant.above(); });
      SAME(use_on(plant, plant.above()), "7 air");
    }};

}  // namespace
}  // namespace tarnwick::kyr_bone_meal
