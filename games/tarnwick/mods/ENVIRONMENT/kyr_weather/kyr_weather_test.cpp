/*
 * Plays whole games to check the weather from outside: commands, log, what falls and is heard,
 * changes to the land, lightning and the sky. Most tests build a World, which is flat land of one
 * biome with anna standing at y 8.5. They set a weather, let game time pass with wait, and then
 * read nodes, effects or her view. The wait matters, since much of the weather is done in steps.
 * Where a test needs one weather for long, it gives an end far away, so that no random change
 * comes between.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "engine/testing/test_folder.h"
#include "engine/client/records.h"
#include "kyr_biomes/kyr_biomes.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_weather/kyr_weather.h"
#include "kyr_worlds/kyr_worlds.h"
#include "lightning/lightning.h"

namespace tarnwick::kyr_weather {
namespace {

constexpr char hot[] = "hot", medium[] = "medium", snowy[] = "snowy", cold[] = "cold";
constexpr char plain[] = "Plains", taiga[] = "Taiga", spruces[] = "MegaSpruceTaiga";

// One land from end to end.
template <const char* type, const char* name = plain> void only() {
  // The game's own biomes go first, so that the one registered here covers everything. Its two
  // colours are easy to tell apart when the sky is checked.
  clear_biomes();
  clear_decorations();
  register_biome({
      .name = Name(std::string(name)),
      .fields = {kyr_biomes::_kyr_biome_type(type), kyr_biomes::_kyr_skycolor("#111111"),
          kyr_biomes::_kyr_waterfogcolor("#222222")},
  });
}
struct World {
  Game game;
  Hand anna;
  explicit World(void (*define)() = only<medium>, std::map<std::string, std::string> more = {})
      : game(options(define, std::move(more))), anna(game, "anna") {
    force_node({0, 8, 0});
    anna.go({0, 8.5, 0});
  }
  static GameOptions options(void (*define)(), std::map<std::string, std::string> more) {
    // insert leaves keys alone that are there already, so the settings of a test win over these
    // three.
    more.insert({{"mg_name", "flat"}, {"time_speed", "0"}, {"active_block_range", "1"}});
    return {.game = "tarnwick", .settings = more, .pass_errors_on = true, .define = define};
  }
  // What goes on round her: the first texture or sound of its kind, and how many.
  std::string falls() {
    int rain = 0, snow = 0, dust = 0, sounds = 0;
    // Each effect is sorted by a part of its texture's name. A sound with no gain is not counted,
    // as nobody hears it.
    for (const auto& effect : lasting_effects(anna.player())) {
      const std::string& texture = effect->particles.texture;
      rain += contains(texture, "raindrop");
      snow += contains(texture, "snowflake");
      dust += contains(texture, "nether_dust");
      sounds += effect->what.name == "weather_rain" && effect->what.gain > 0;
    }
    return cat(rain, " rain, ", snow, " snow, ", dust, " dust, ", sounds, " heard");
  }
};

const Test gone{
    "a stored weather that the game doesn't have any more is clear weather", [] {
      const TestFolder folder;
      Game game(
          GameOptions{.game = "tarnwick", .world = folder, .settings = {{"mg_name", "flat"}}, .pass_errors_on = true});
      // No check has run yet, so there is no end and the shutdown saves nothing; "hail" is still
      // stored when the game starts again.
      module_storage("kyr_weather").set("kyr_weather_state", "hail");
      game.restart();
      SAME(get_weather(), "none");
    }};

const Test commands{
    "the weather can be changed by command, for a while or its own time", [] {
      World world;
      set_privileges("anna", {"weather_manager"});
      // The time left has to be between min and max seconds. A max of 0 leaves it unchecked, and
      // INT_MAX means no upper limit.
      struct Row {
        const char *line, *answer, *weather;
        int min, max;
      };
      const char* unknown = "Error: Invalid weather specified. Use “clear”, “rain”, “snow” or “thunder”.";
      // The rows build on each other: after "snow 0" is refused, the rain of the row before must
      // still have its 30 seconds. "thunder  7" gets 600 to 1200 seconds, which shows that the 7
      // after two spaces is not read.
      for (const Row& row :
          {Row{"", "Error: No weather specified.", "none", 0, 0}, Row{"!?", "Error: Invalid parameters.", "none", 0, 0},
              Row{"fog", unknown, "none", 0, 0}, Row{"12", unknown, "none", 0, 0}, Row{"rain 30", "", "rain", 30, 30},
              Row{"snow 0", "Error: Duration can't be less than 1 second.", "rain", 30, 30},
              Row{"rain", "", "rain", 600, 1200}, Row{"thunder  7", "", "thunder", 600, 1200},
              Row{"clear", "", "none", 600, 9000}, Row{"none 99999999999999999999", "", "none", 1000, INT_MAX}}) {
        SAME(cat(row.line, ": ", plain_text(world.anna.say(cat("/weather ", row.line)))),
            cat(row.line, ": ", row.answer));
        SAME(get_weather(), row.weather);
        const long long left = end_time() - world_age();
        if (row.max) CHECK(left >= row.min && (left <= row.max || row.max == INT_MAX));
      }
      CHECK(contains(log_lines()[log_lines().size() - 1].text, "[kyr_weather]"));
      world.anna.say("/toggledownfall");
      CHECK(get_weather() != "none");
      world.anna.say("/toggledownfall");
      SAME(get_weather(), "none");
    }};

const Test cycle{
    "each weather ends and another one follows, unless that is switched off", [] {
      World world;
      // No end is drawn before the first check, which comes after five seconds; hence the 5.1
      // below.
      SAME(end_time(), 0);
      world.anna.wait(5.1);
      CHECK(end_time() - world_age() >= 600 && end_time() - world_age() <= 9000);
      // In 200 rounds about 129 should end clear, 59 in thunder, 10 in snow, and 2 should stay
      // rain. The limits are wide enough for chance.
      std::map<std::string, int> after_rain;
      for (int i = 0; i < 200; ++i) {
        // The end is now, so the one check within the next five seconds has to roll for what
        // follows.
        change_weather("rain", world_age(), "somebody");
        world.anna.wait(5, 5);
        ++after_rain[get_weather().text()];
      }
      // 65 of 101 rolls end it, 5 turn it to snow, 30 to thunder, and one leaves it.
      CHECK(after_rain["none"] > 95 && after_rain["none"] < 165 && after_rain["thunder"] > 30 &&
            after_rain["snow"] > 0 && after_rain["rain"] < 12);
      // Thunder whose end has come must now stay, with a new end at least 600 seconds away.
      settings().set("kyr_doWeatherCycle", false);
      change_weather("thunder", world_age(), "somebody");
      world.anna.wait(5, 5);
      SAME(get_weather(), "thunder");
      CHECK(end_time() - world_age() >= 600);
      settings().remove("kyr_doWeatherCycle");
    }};

// Gives no changer, so the log has to find this function's name by itself and strip the namespaces
// from it.
void sleep() { change_weather("none"); }

const Test log{
    "the log tells who changed the weather, and it goes on after a restart", [] {
      // Declared before the game, so the folder is still there when the game is destroyed.
      TestFolder folder;
      GameOptions options = World::options(only<medium>, {});
      options.world = folder / "world";
      Game game(options);
      Hand anna(game, "anna");
      change_weather("rain", {}, "anna");
      sleep();
      std::vector<std::string> lines;
      for (const LogLine& line : log_lines())
        if (contains(line.text, "changed the weather")) lines.push_back(line.text);
      CHECK(lines.size() >= 2);
      SAME(lines[lines.size() - 2], "[kyr_weather] anna changed the weather from clear to rain");
      SAME(lines.back(), "[kyr_weather] sleep() changed the weather from rain to clear");
      change_weather("thunder", world_age() + 100);
      // Kept from before the restart: the same end has to come back from storage, not a newly
      // drawn one.
      const long long end = end_time();
      anna.restart();
      SAME(values(get_weather(), end_time()), values("thunder", end));
    }};

const Test places{
    "rain falls outdoors in the overworld but in deserts, snow in cold lands and on high mountains", [] {
      {
        World world;
        set_node({0, 12, 0}, {"kyr_core:glass"});
        CHECK(is_outdoor({0, 8, 0}));
        // For y 11 the node looked at is this stone itself, at y 12, where there is no full light.
        set_node({0, 12, 0}, {"kyr_core:stone"});
        CHECK(!is_outdoor({0, 11, 0}));
        const Vec below{0, kyr_vars::vars().mg_nether_min + 10, 0};
        CHECK(has_rain({0, 8, 0}) && !has_snow({0, 8, 0}) && !has_rain(below));
      }
      {
        World desert(only<hot>);
        CHECK(!has_rain({0, 8, 0}) && !has_snow({0, 8, 0}) && !lightning::strike({{0, 9, 5}}));
      }
      struct Row {
        void (*land)();
        int height;
      };
      // Both heights are the last ones without snow, so each row asks there and one node higher.
      // The land is defined when a game starts, so each row needs its own World.
      for (const Row& row : {Row{only<cold, taiga>, 140}, Row{only<cold, spruces>, 100}}) {
        World world(row.land);
        CHECK(!has_snow(Pos{0, row.height, 0}) && has_snow(Pos{0, row.height + 1, 0}));
      }
    }};

const Test falling{
    "who stands in the rain sees and hears it; it snows where it is cold; deserts and water stay clear", [] {
      {
        World world;
        change_weather("rain");
        // Nothing falls at the change itself; the rain begins with the next step.
        CHECK(!rain::raining());
        world.anna.wait(1);
        CHECK(rain::raining());
        // Rain has two images, each with its own spawner, so full rain counts as 2.
        SAME(world.falls(), "2 rain, 0 snow, 0 dust, 1 heard");
        CHECK(contains(world.anna.line("look"), ", rain"));
        SAME(view(world.anna.player()).clouds.color, "#5D5D5FE8");
        // Her feet are at 8.5 and her head is looked for 1.5 higher, so the water at y 10 is what
        // counts.
        set_node({0, 10, 0}, {"kyr_core:water_source"});
        set_node({0, 9, 0}, {"kyr_core:water_source"});
        world.anna.go({0, 8.5, 0}).wait(1);
        SAME(world.falls(), "0 rain, 0 snow, 0 dust, 0 heard");
        set_node({0, 10, 0}, {"air"});
        set_node({0, 9, 0}, {"air"});
        // Waits longer than before, because the sound is looked at only every few seconds.
        world.anna.go({5, 8.5, 5}).wait(6);
        SAME(world.falls(), "2 rain, 0 snow, 0 dust, 1 heard");
        // The land is warm: the clouds turn grey, but no flakes fall and "look" says nothing of
        // snow.
        change_weather("snow");
        SAME(values(world.falls(), view(world.anna.player()).clouds.color), "0 rain, 0 snow, 0 dust, 0 heard #FFF0EF");
        CHECK(!rain::raining() && !contains(world.anna.line("look"), "snow"));
        change_weather("thunder");
        CHECK(contains(world.anna.line("look"), ", thunderstorm"));
      }
      {
        World world(only<snowy>);
        // In a snowy land a thunderstorm brings flakes instead of drops, and no sound of rain.
        change_weather("thunder");
        world.anna.wait(1);
        SAME(world.falls(), "0 rain, 2 snow, 0 dust, 0 heard");
      }
      {
        // With no drops at all, the sound of rain stays away too.
        World world(only<medium>, {{"kyr_weather_rain_particles", "0"}});
        change_weather("rain");
        world.anna.wait(1);
        SAME(world.falls(), "0 rain, 0 snow, 0 dust, 0 heard");
      }
    }};

const Test dust{
    "dust drifts in the underworld, and stays behind", [] {
      World world;
      // The borders are moved instead of the player: y 8.5 is now below the overworld, which
      // starts at 200. Going to 210 brings her back there.
      kyr_vars::vars().mg_nether_min = -100;
      kyr_vars::vars().mg_nether_max = 0;
      kyr_vars::vars().mg_overworld_min = 200;
      world.anna.wait(1.1);
      // One spawner for each of the three dust textures.
      SAME(world.falls(), "0 rain, 0 snow, 3 dust, 0 heard");
      world.anna.go({0, 210, 0}).wait(1.1);
      SAME(world.falls(), "0 rain, 0 snow, 0 dust, 0 heard");
    }};

const Test land{
    "rain puts out fires, fills cauldrons and waters farmland; snow piles up in the cold", [] {
      {
        World world;
        // The roof below covers x 3 to 7 and z 3 to 5. The cauldron at 4, 4 and its soil at 6, 4
        // are under it; the fire at 2, 6 and the other pair are in the open.
        const Pos roofed{4, 9, 4}, open{10, 9, 10}, fire{2, 9, 6};
        for (const Pos pos : {roofed, open}) {
          set_node(pos, {"kyr_cauldrons:cauldron"});
          set_node(pos + Pos{2, -1, 0}, {"kyr_farming:soil"});
        }
        for (int x = 3; x < 8; ++x)
          for (int z = 3; z < 6; ++z) set_node({x, 13, z}, {"kyr_core:stone"});
        change_weather("rain", world_age() + 100000);
        world.anna.wait(1);
        set_node(fire, {"kyr_fire:fire"});
        world.anna.wait(10);
        SAME(node_name(fire), "air");
        const auto heard = world.anna.heard();
        CHECK(std::ranges::any_of(heard, [](const std::string& line) {
          return contains(line, "fire_extinguish_flame");
        }));
        // Long enough for the open cauldron to reach its third level and for the roofed soil to
        // dry out.
        world.anna.wait(56 * 3 + 1, 0.5);
        SAME(node_name(open), "kyr_cauldrons:cauldron_3");
        SAME(node_name(roofed), "kyr_cauldrons:cauldron");
        SAME(cat(node_name(open + Pos{2, -1, 0}), " ", node_name(roofed + Pos{2, -1, 0})),
            "kyr_farming:soil_wet kyr_core:dirt");  // dried out
      }
      World world(only<snowy>);
      // One layer short of a full block. It has to become a block, and the snow must not go on to
      // the node above it.
      set_node({2, 9, 2}, {"kyr_core:snow_7"});
      const Pos torch{9, 9, 9}, drift{10, 9, 9};  // the snow melts there, and none falls
      set_node(torch, {"kyr_torches:torch", 1});
      set_node(drift, {"kyr_core:snow_3"});
      change_weather("snow", world_age() + 1000000);
      // 5346 seconds in steps of 9, which makes 594 steps.
      world.anna.wait(27 * 33 * 6, 9);
      SAME(node_name({2, 9, 2}), "kyr_core:snowblock");
      SAME(node_name({2, 10, 2}), "air");
      // The area has 16 by 16 columns, 256 in all; more than 100 nodes of snow show that it falls
      // widely and not just at one place.
      CHECK(count_nodes({0, 8, 0}, {15, 10, 15}, {"group:snow_cover"}) > 100);
      // The box runs from 8, 9, 8 to 10, 10, 10 and so takes in the drift beside the torch: old
      // snow must be gone there and no new snow lie.
      SAME(count_nodes(torch - Pos{1, 0, 1}, torch + Pos{1, 1, 1}, {"group:snow_cover"}), 0);
    }};

const Test doorways{
    "after a long snowfall one still gets into a house", [] {
      World world(only<snowy>);
      // A hut of 5 by 5 with walls and a flat roof at y 11. The door, two nodes high, is cut into
      // the wall at z 3 afterwards.
      for (int x = 3; x <= 7; ++x)
        for (int z = 3; z <= 7; ++z)
          for (int y = 9; y <= 11; ++y)
            if (x == 3 || x == 7 || z == 3 || z == 7 || y == 11) set_node({x, y, z}, {"kyr_core:stone"});
      for (const int y : {9, 10}) set_node({5, y, 3}, {"air"});
      change_weather("snow", world_age() + 1000000);
      world.anna.wait(27 * 33 * 3, 9);
      change_weather("none");
      const std::string told = world.anna.line("walk 5 5");
      // She has to stand at y 9, right on the floor: neither stopped by snow at the door nor
      // lifted by snow inside.
      SAME(values(node_at(world.anna.player().pos()), contains(told, "stopped")), values(Pos{5, 9, 5}, false));
    }};

const Test meadows{
    "after a long snowfall animals are still in their meadow", [] {
      World world(only<snowy>);
      // The fence is one node high, so deep snow beside it would let the animals walk over.
      for (int x = 2; x <= 14; ++x)
        for (int z = 2; z <= 14; ++z)
          if (x == 2 || x == 14 || z == 2 || z == 14) set_node({x, 9, z}, {"kyr_fences:fence"});
      std::vector<Object> herd;
      for (const char* animal : {"sheep", "cow", "pig", "chicken", "horse", "donkey"})
        for (int i = 0; i < 3; ++i) herd.push_back(add_entity({6.0 + i, 9.5, 8}, Name(cat("mobs_yrm:", animal))));
      change_weather("snow", world_age() + 1000000);
      // The snow piles up in coarse steps of 9 seconds. The animals then get 300 seconds in steps
      // of 0.1, fine enough for them to walk about.
      world.anna.wait(27 * 33 * 9, 9);
      world.anna.wait(300, 0.1);
      for (const Object animal : herd) {
        // The name is on both sides of the comparison, so a failure tells which animal got out.
        const Vec at = animal.pos();
        SAME(values(animal.entity_name(), at.x > 2 && at.x < 14 && at.z > 2 && at.z < 14),
            values(animal.entity_name(), true));
      }
    }};

const Test strikes{
    "a thunderstorm strikes at once, then every few seconds", [] {
      World world;
      // Static, because the handler captures nothing and still has to count; it is therefore set
      // to 0 by hand.
      static int count;
      count = 0;
      lightning::on_strike.add([](Vec) {
        ++count;
        return lightning::Fate{.is_off = true};
      });
      change_weather("thunder", world_age() + 1000);
      world.anna.wait(0.1);
      SAME(count, 1);
      world.anna.wait(60, 0.5);
      // Beyond the first strike, 5 to 20 more are allowed in the 60 seconds, which is one every 3
      // to 12 seconds on average.
      CHECK(count > 5 && count < 22);
    }};

const Test layers{
    "the colours of a day run from one to the next; the layer on top counts", [] {
      World world;
      using namespace skycolor;
      const auto color = [](double time) {
        const auto c = get_sky_layer_color(time);
        return c ? cat(c->red, " ", c->green, " ", c->blue) : "none";
      };
      SAME(color(0.5), "none");
      // Five colours are at 0, 0.25, 0.5, 0.75 and 1, so noon gets the third one exactly. The time
      // 0.1 is 0.4 of the way from the first to the second: 34.4 and 39.2 become 34 and 39, and
      // red comes out just below 34, as 33.
      add_layer("a", {{0, 0, 0}, {85, 86, 98}, {135, 135, 151}, {85, 86, 98}, {0, 0, 0}});
      SAME(color(0.5), "135 135 151");
      SAME(color(0.1), "33 34 39");
      SAME(color(1), "0 0 0");
      // A single colour holds for the whole day.
      add_layer("b", {{1, 1, 1}});
      SAME(color(0.7), "1 1 1");
      // Adding a name again brings it to the top and leaves no second copy below: once "a" and "b"
      // are removed, no layer is left.
      add_layer("a", {{2, 2, 2}});
      SAME(current_layer_name(), "a");
      remove_layer("a");
      SAME(current_layer_name(), "b");
      remove_layer("b");
      SAME(current_layer_name(), "");
    }};

const Test skies{
    "the sky follows the place, the weather, the water round the head and the effects", [] {
      World world;
      const Player anna = world.anna.player();
      const auto sky = [&] {
        // Gives the sky time to follow before it is read. Which field holds the colour depends on
        // the kind of sky.
        world.anna.wait(4, 0.5);
        const View& v = view(anna);
        const std::string& color = v.sky.kind == "regular" ? v.sky.day_sky : v.sky.base_color;
        return cat(v.sky.kind, " ", color, v.sun.visible ? " sun " : " ",
            v.day_night_ratio ? number_text(*v.day_night_ratio) : "natural");
      };
      set_time_of_day(0.5);
      SAME(sky(), "regular #111111 sun natural");
      change_weather("thunder", world_age() + 10000);
      SAME(sky(), "regular #555656 0.33333");
      // Thunder keeps its colour at night, but the day-night ratio falls from a third to 0.2.
      set_time_of_day(0.05);
      SAME(sky(), "regular #555656 0.2");
      change_weather("none");
      kyr_potions::give_effect("night_vision", anna, 1, 1000);
      SAME(sky(), "regular #111111 sun 0.45");
      // Night vision lifts the dark to 0.45 but changes nothing at noon.
      set_time_of_day(0.5);
      SAME(sky(), "regular #111111 sun natural");
      // Night vision is still on, so the 0.1 also shows that darkness wins over it.
      kyr_potions::give_effect("darkness", anna, 1, 1000);
      SAME(sky(), "regular #111111 sun 0.1");
      kyr_potions::clear_effect(anna, "darkness");
      kyr_potions::clear_effect(anna, "night_vision");
      for (const int y : {9, 10}) set_node({0, y, 0}, {"kyr_core:water_source"});
      world.anna.go({0, 8.5, 0});
      SAME(sky(), "regular #222222 sun natural");
      // River water has a colour of its own, while the other water takes the one of the biome.
      for (const int y : {9, 10}) set_node({0, y, 0}, {"kyrx_core:river_water_source"});
      SAME(sky(), "regular #0084FF sun natural");
      // Again the borders move: y 8.5 is now within the End, from -50 to 100.
      kyr_vars::vars().mg_overworld_min = 200;
      kyr_vars::vars().mg_end_min = -50;
      kyr_vars::vars().mg_end_max = 100;
      world.anna.go({9, 8.5, 9});
      SAME(sky(), "box #111111 0.5");
      // Her place is now above the End's top and still below the overworld's bottom, and the sky
      // there is plain black.
      kyr_vars::vars().mg_end_max = -20;
      SAME(sky(), "plain #000000 natural");
    }};

const Test at_once{
    "who comes to another dimension sees its sky at the first glance", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      // Lets the sky of her home settle, since it is read below as the one to come back to.
      anna.wait(4);
      // Only looks, without any wait: the sky has to be right as soon as she has arrived.
      const auto sky = [&] {
        anna.line("look");
        return view(anna.player()).sky.kind;
      };
      const std::string at_home = sky();
      anna.go({0, *kyr_worlds::layer_to_y(100, kyr_worlds::end), 0});
      SAME(sky(), "box");
      anna.go({0, 9, 0});
      SAME(sky(), at_home);
    }};

}  // namespace
}  // namespace tarnwick::kyr_weather
