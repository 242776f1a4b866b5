/*
 * Plays games with changing and with fixed weather, then puts another function in the place of get
 * and looks at what it leaves alone.
 */
#include "testing/meadow.h"
#include "weather/weather.h"

namespace brenmoor::weather {
namespace {

const Test sky{
    "clouds and light change with time, unless the world or a setting says otherwise", [] {
      struct Row {
        const char *generator, *enabled;
        bool changes;
        double shadows;
      };
      // Shadows of -1 mean that no fixed value is expected; they are then computed from the
      // density of the clouds.
      constexpr Row rows[] = {
          {"flat", "true", true, -1}, {"flat", "false", false, 0}, {"singlenode", "true", false, 0.33}};
      for (const Row& row : rows) {
        Game game{GameOptions{
            .game = "brenmoor",
            .settings = {{"mg_name", row.generator}, {"enable_weather", row.enabled}, {"active_block_range", "1"}},
            .pass_errors_on = true,
        }};
        Hand anna(game, "anna");
        const auto look = [&] {
          const Clouds& c = view(anna.player()).clouds;
          return cat(c.density, " ", c.thickness, " ", c.speed_x, " ", c.speed_z);
        };
        const std::string before = look();
        // Where nothing changes, the clouds still have the values 0.4, 16, 0 and -2 after joining;
        // where the weather runs, the join has already replaced them.
        CHECK((before != cat(0.4, " ", 16, " ", 0, " ", -2)) == row.changes);
        // 120 seconds hold about 15 rounds of 8 seconds each.
        anna.wait(120, 1);
        CHECK((look() != before) == row.changes);
        const Clouds& clouds = view(anna.player()).clouds;
        CHECK(clouds.density >= 0 && clouds.density <= 1 && clouds.thickness >= 2 && clouds.thickness <= 32);
        if (row.shadows >= 0) SAME(view(anna.player()).lighting.shadows, row.shadows);
        else CHECK(view(anna.player()).lighting.shadows == 0.7 * (1 - clouds.density));
      }
    }};

const Test replaced{
    "another module may decide about the sky", [] {
      Meadow meadow;
      // The answer has no lighting, so the 0.33 that joining a singlenode world sets must outlast
      // the round.
      get.replace([](Player) -> std::optional<Parameters> { return Parameters{.clouds = Clouds{.density = 0.9}}; });
      // Slightly longer than the 8 seconds between two rounds, so that one of them falls into the
      // wait.
      meadow.anna.wait(8.5);
      SAME(view(meadow.anna.player()).clouds.density, 0.9);
      SAME(view(meadow.anna.player()).lighting.shadows, 0.33);
    }};

}  // namespace
}  // namespace brenmoor::weather
