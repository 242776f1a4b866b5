#include "engine/mapgen/biomes.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "tarnwick.h"

namespace tarnwick::findbiome {
namespace {

const Test travel{
    "who looks for a biome is taken there", [] {
      Game game("tarnwick", [] {
        clear_biomes();  // only these two
        register_biome({.name = "plain", .heat = 90, .humidity = 90});
        register_biome({
            .name = "island",
            .heat = 50,
            .humidity = 50,
            .area = Biome::Area{{700, -100, 700}, {900, 100, 900}},
        });
      });
      Hand anna(game, "anna");
      set_privileges("anna", {"debug", "teleport"});
      const Vec home = anna.player().pos();
      SAME(plain_text(anna.say("/findbiome nowhere")), "Biome does not exist!");
      CHECK(anna.player().pos() == home);
      CHECK(plain_text(anna.say("/findbiome island")).starts_with("Biome found at ("));
      const Vec there = anna.player().pos();
      CHECK(there.x >= 700 && there.x <= 900 && there.z >= 700 && there.z <= 900);
      anna.told();
      anna.say("/listbiomes");
      CHECK(contains(join(anna.told(), ","), "island,plain"));
    }};

}  // namespace
}  // namespace tarnwick::findbiome
