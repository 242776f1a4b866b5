/*
 * Starts the game and follows old names as an item, as a stack with a count and as a placed node;
 * an alias whose target is gone must give an unknown item.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "tarnwick.h"

namespace tarnwick::corvels_alias {
namespace {

const Test names{
    "old names of signal items still work, unless the item is gone", [] {
      Game game("tarnwick");
      SAME(ItemStack("corvels:torch").name, "corvels_torch:corvel_torch_on");
      SAME(ItemStack("corvels:delayer 3").to_text(), "corvels_delayer:delayer_off_1 3");
      CHECK(!ItemStack("corvels:switch").known());
      force_node({0, 9, 0});
      set_node({0, 9, 0}, {"corvels_pistons:piston_normal"});
      SAME(node_name({0, 9, 0}), "corvels_pistons:piston_normal_on");
    }};

}  // namespace
}  // namespace tarnwick::corvels_alias
