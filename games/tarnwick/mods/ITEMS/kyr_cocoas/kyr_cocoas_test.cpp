/*
 * Plants cocoa by hand to check where it hangs and which way it faces, then visits a generated
 * jungle to see that its pods stay on the trunks.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_cocoas {
namespace {

const Test cocoa{
    "cocoa hangs on jungle trunks, turned to them", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos trunk = meadow.at.above(), pod = trunk + Pos{-1, 0, 0};
      anna.go(Vec(pod) + Vec{-1, -1, -1}).holds("kyr_cocoas:cocoa_beans 2");
      // An ordinary trunk comes first: the beans must leave the air beside it alone.
      set_node(trunk, {"kyr_core:tree"});
      anna.aim(trunk, {-1, 0, 0}).place();
      SAME(node_name(pod).text(), "air");
      set_node(trunk, {"kyr_core:jungletree"});
      anna.place();
      SAME(cat(node_name(pod), " ", int{get_node(pod).byte}), "kyr_cocoas:cocoa_1 1");
      anna.aim(trunk).dig_now();
      SAME(node_name(pod).text(), "air");
    }};

const Test jungle{
    "no cocoa falls from the trunks of a fresh jungle", [] {
      Game game({.game = "tarnwick", .seed = 2211, .settings = {{"mg_name", "v7"}}});
      Hand anna(game, "anna");
      anna.go({700, 30.5, 400});
      anna.wait(6);
      // Pods that lost their trunk would lie about as dropped items, whose itemstring begins with
      // the mod's name.
      int beans = 0;
      for (const Object object : objects_near(anna.player().pos(), 100))
        if (const std::string* item = object[item_entity::itemstring]) beans += item->starts_with("kyr_cocoas:");
      SAME(beans, 0);
    }};

}  // namespace
}  // namespace tarnwick::kyr_cocoas
