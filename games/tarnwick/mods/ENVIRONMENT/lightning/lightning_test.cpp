/*
 * Plays two small games on bare land and checks what lightning does to them. The first calls
 * strikes directly, with one callback that steers them and a second that writes down what it was
 * asked. The second game lets a real thunderstorm run until a rod is hit.
 */
#include "engine/mapgen/biomes.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "lightning/lightning.h"

namespace tarnwick::lightning {
namespace {

const Test strikes{
    "a strike hurts and sets fire, may be led elsewhere and called off", [] {
      Game game("tarnwick", [] { clear_biomes(), clear_decorations(); });  // deserts have no strikes
      Hand anna(game, "anna");
      anna.go({0, 8.5, 0});
      // Static, so that the first callback can read it without a capture; it is therefore set back
      // by hand.
      static Fate fate;
      fate = {};
      std::string asked;
      on_strike.add([](Vec) { return fate; });
      on_strike.add([&](Vec pos, Vec, const std::vector<Object>& hit) {
        asked += cat(pos, hit.size(), " ");
        return Fate{};
      });

      // Anna stands about 2 from the place, within the 3 that are hit, and loses 5.
      CHECK(strike({{0, 9, 2}}));
      SAME(values(anna.player().health(), node_name({0, 9, 2})), "15 kyr_fire:fire");
      fate.pos = Vec{0, 9, 12};
      CHECK(strike({{0, 9, 4}}));
      SAME(values(anna.player().health(), node_name({0, 9, 4}), node_name({0, 9, 12})), "15 air kyr_fire:fire");
      fate = {.is_off = true};
      CHECK(!strike({{0, 9, 0}}));
      // Two entries for three strikes: the second callback saw the place already moved, and wasn't
      // asked about the one called off.
      SAME(asked, "(0,9,2)1 (0,9,12)0 ");
      fate = {};
      set_node({0, 11, 0}, {"kyr_core:stone"});
      CHECK(strike({{0, 9, 2}}));
      SAME(anna.player().health(), 15);  // under a roof nobody is struck

      fate = {};
      asked.clear();
      CHECK(strike());  // on whatever stands near her under the open sky
      const std::optional<Vec> struck = read_pos(asked.substr(0, asked.find(')') + 1));
      CHECK(struck && node_name(node_at(*struck).below()) != "air" && natural_light_at(node_at(*struck), 0.5) == 15);
      anna.leave();
      // With no players there is nobody to seek a place near.
      CHECK(!strike());
    }};

const Test cargo{
    "a thunderstorm breaks no cart or boat, and what they carry stays in them", [] {
      Game game("tarnwick", [] { clear_biomes(), clear_decorations(); });
      Hand anna(game, "anna");
      set_privileges("anna", {"interact", "weather_manager"});
      // The cart and the boat are set down less than 3 from the rod, near enough to be hit along
      // with it.
      const Pos rod{1, 9, 1};
      anna.go({0, 8.5, 0});
      anna.slot(1).holds("kyr_lightning_rods:rod").aim(rod.below(), {0, 1, 0}).place();
      anna.holds("kyr_minecarts:rail_v2").aim({0, 8, 2}, {0, 1, 0}).place();
      anna.holds("kyr_minecarts:chest_minecart").aim({0, 9, 2}).place();
      anna.holds("kyr_boats:chest_boat_spruce").aim({2, 8, 0}, {0, 1, 0}).place();
      anna.go({0, 8.5, 30});
      anna.say("/weather thunder");
      // Steps of 0.1 seconds, so a minute, while a storm tries to strike every 3 to 12 seconds.
      constexpr int longest = 600;
      int steps = 0;
      while (node_name(rod) != "kyr_lightning_rods:rod_powered" && ++steps < longest) anna.wait(0.1);
      CHECK(steps < longest);
      anna.wait(1, 0.1);
      // One of each must be left: a broken one would make the count 0.
      for (const Name kind : {"kyr_minecarts:chest_minecart", "kyr_boats:chest_boat"})
        SAME(std::ranges::count_if(all_entities(), [&](Object o) { return o.is(kind); }), 1);
    }};

}  // namespace
}  // namespace tarnwick::lightning
