/*
 * Plays through growth and petals in a test meadow. One test grows saplings at three neighbouring
 * places and looks at what stands there afterwards, the other gathers the accelerations of fallen
 * petals at four times of day and compares them.
 */
#include <set>
#include "engine/client/records.h"
#include "kyr_cherry_blossom/parts.h"
#include "kyr_core/kyr_core.h"
#include "testing/meadow.h"

namespace tarnwick::kyr_cherry_blossom {
namespace {

using kyr_core::Meadow;

const Test growing{
    "a cherry tree of each form stands where its sapling stood, once there is room for it", [] {
      Meadow meadow;
      for (int form = 0; form < 3; ++form) {
        // Growth seeds its choice of form with x + y + z, so places one step apart have different
        // seeds. The stone, 3 aside and 8 up, is in the way of a tree.
        const Pos at = meadow.at + Pos{form - 1, 0, 0}, stone = at + Pos{3, 8, -3};
        set_node(at, {sapling});
        set_node(stone, {"kyr_core:stone"});
        CHECK(!kyr_core::grow_sapling(at, get_node(at)));
        SAME(node_name(at), sapling);
        remove_node(stone);
        CHECK(kyr_core::grow_sapling(at, get_node(at)));
        SAME(node_name(at), log);
        const std::vector<Pos> blossoms = find_nodes(at - Pos{8, 0, 8}, at + Pos{8, 12, 8}, {leaves});
        CHECK(blossoms.size() > 30);
        for (Pos pos : blossoms) CHECK(find_node_near(pos, 6, {"group:tree"}));
        // Clears trunk and leaves away, or this tree would stand in the way of the next one.
        set_nodes(find_nodes(at - Pos{8, 0, 8}, at + Pos{8, 12, 8}, {"group:tree", leaves}), {"air"});
      }
    }};

const Test petals{
    "petals fall from blossoms with the wind, which turns at certain times of the day", [] {
      Meadow meadow;
      meadow.cover(meadow.at + Pos{-4, 5, -4}, meadow.at + Pos{4, 5, 4}, leaves);
      // The winds with which petals have fallen in a minute.
      const auto winds = [&](double time) {
        set_time_of_day(time);
        meadow.wait(5);
        // Throws away what was recorded before, so that the set holds just the petals of the next
        // 60.
        take_effects(meadow.anna.player());
        meadow.wait(60);
        std::set<std::string> all;
        for (const auto& effect : take_effects(meadow.anna.player()))
          if (effect->kind == Effect::particle && effect->particles.texture.starts_with("kyr_cherry_blossom_particle_"))
            all.insert(cat(effect->particles.acceleration.low));
        return all;
      };
      // 0.602 and 0.802 lie within the windows 0.6 to 0.605 and 0.8 to 0.805, while 0.5 and 0.7
      // lie in none. The order matters, since the wind lasts from one call to the next.
      const std::set<std::string> noon = winds(0.5), afternoon = winds(0.602), later = winds(0.7),
                                  evening = winds(0.802);
      // A single wind each time: many petals fall within a window, but it turns the wind once.
      SAME(values(noon.size(), afternoon.size(), evening.size()), "1 1 1");
      CHECK(noon != afternoon && afternoon == later && later != evening);
    }};

}  // namespace
}  // namespace tarnwick::kyr_cherry_blossom
