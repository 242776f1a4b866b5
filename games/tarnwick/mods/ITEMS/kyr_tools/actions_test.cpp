/*
 * Uses each tool on a freshly set node and compares node name, byte and tool wear in one string,
 * so a refused action shows as an unchanged node with wear 0.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_tools {
namespace {

const Test actions{
    "shovels make and remove paths, axes strip and scrape, shears carve", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      const auto use = [&](Name tool, const Node& node, Pos face, std::initializer_list<Key> keys = {}) {
        set_node(at, node);
        anna.keys(keys).holds(tool).aim(at, face).place();
        const Node now = get_node(at);
        anna.keys({});
        return cat(now.name, " ", int{now.byte}, " ", anna.player().wielded().wear);
      };
      const Pos top{0, 1, 0}, side{1, 0, 0};
      // Digging wear is 65535 divided by the uses, rounded up: 60 uses give 1092.25 and so 1093,
      // the 1562 of the diamond axe give 42 and the 238 of the shears 276. The byte 7 of the grass
      // must not survive on the path.
      SAME(use("kyr_tools:shovel_wood", {"kyr_core:dirt_with_grass", 7}, side), "kyr_core:grass_path 0 1093");
      SAME(use("kyr_tools:shovel_wood", {"kyr_core:grass_path"}, top), "kyr_core:grass_path 0 0");
      SAME(use("kyr_tools:shovel_wood", {"kyr_core:grass_path"}, top, {Key::sneak}), "kyr_core:dirt 0 1093");
      SAME(use("kyr_tools:axe_diamond", {"kyr_core:tree", 12}, side), "kyr_core:stripped_oak 12 42");
      SAME(use("kyr_tools:axe_diamond", {"kyr_copper:waxed_block"}, side), "kyr_copper:block 0 42");
      CHECK(has_achievement("anna", "kyr:wax_off"));
      SAME(use("kyr_tools:shears", {"kyr_farming:pumpkin"}, top), "kyr_farming:pumpkin 0 0");
      const int outwards = direction_facing({-1, 0, 0});
      SAME(use("kyr_tools:shears", {"kyr_farming:pumpkin"}, side), cat("kyr_farming:pumpkin_face ", outwards, " 276"));
      SAME(meadow.lying("kyr_farming:pumpkin_seeds"), 4);
      // From here on every place is protected, so this has to stay the last step.
      is_protected.replace([](Pos, const std::string&) { return true; });
      SAME(use("kyr_tools:axe_diamond", {"kyr_core:tree", 12}, side), "kyr_core:tree 12 0");
    }};

}  // namespace
}  // namespace tarnwick::kyr_tools
