/*
 * Tries out natural spawning in small flat worlds, where nothing but the tested condition should
 * decide whether a mob comes. Sample kinds are registered while a game starts; a test then sets
 * ground, time of day and light, and asks spawn_group for mobs at a fixed node. Other tests fill
 * the spawn tables through spawn_setup and non_spawn_specific and read them back as light ranges,
 * or let the world run and count the monsters that turn up. Settings go in before the game starts,
 * since the spawn tables are filled under them.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_mobs/parts.h"

namespace tarnwick::kyr_mobs {
namespace {

// The node that mobs are asked to appear in. Its ground is the node below, at y 8, which the tests
// replace as they need.
constexpr Pos at{3, 9, 3};
constexpr double noon = 0.5, midnight = 0;

// The kinds share one small box, so size can't be why one comes and another doesn't. They are
// registered with a leading colon and later asked for without it.
void define() {
  const Box small{-0.25, 0, -0.25, 0.25, 0.9, 0.25};
  register_mob(
      ":try:sheep", {.type = "animal", .spawn_class = "passive", .textures = {{"a.png"}}, .collisionbox = small});
  // Apart from its name this is the same as the sheep. When the pig is refused on stone where the
  // sheep comes, the name must have made the difference.
  register_mob(
      ":mobs_yrm:pig", {.type = "animal", .spawn_class = "passive", .textures = {{"a.png"}}, .collisionbox = small});
  register_mob(
      ":try:zombie", {.type = "monster", .spawn_class = "hostile", .textures = {{"a.png"}}, .collisionbox = small});
  // By type a monster like the zombie, but with its own say about light: it wants full sky light
  // and no lamp. So it comes at noon, when the zombie doesn't.
  register_mob(":try:bat",
      {
          .type = "monster",
          .spawn_class = "ambient",
          .spawn_check = [](Vec, int light, int lamps, int sky) { return light == sky && lamps == 0; },
          .textures = {{"a.png"}},
          .collisionbox = small,
      });
  register_mob(":try:cod",
      {
          .type = "animal",
          .spawn_class = "water",
          .textures = {{"a.png"}},
          .collisionbox = small,
          .fly_in = {"kyr_core:water_source"},
      });
}

// Insert leaves a key alone that is there already, so what the caller gives wins over these
// defaults: a test that passes active_block_range 3 keeps 3 and doesn't get 1.
GameOptions with(std::map<std::string, std::string> more, void (*define)() = kyr_mobs::define) {
  more.insert({{"mg_name", "flat"}, {"active_block_range", "1"}, {"mobs_spawn", "true"}});
  return {.game = "tarnwick", .settings = more, .pass_errors_on = true, .define = define};
}

const Test places{
    "each kind comes only where it belongs", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      force_node(at);
      const Name stone = "kyr_core:stone", grass = "kyr_core:dirt_with_grass", leaves = "kyr_core:leaves";
      // Rows mostly come in pairs that differ in one thing, so that a refusal has one cause. With
      // at.y = 9 a max_height of 8 refuses the sheep, while 9 as both lowest and highest lets it
      // come: both bounds belong to the range.
      const struct {
        const char* what;
        SpawnEntry entry;
        Name ground;
        double time;
        bool comes;
      } rows[] = {
          {"an animal by day", {.name = "try:sheep"}, stone, noon, true},
          {"an animal by night", {.name = "try:sheep"}, stone, midnight, false},
          {"a monster by day", {.name = "try:zombie"}, stone, noon, false},
          {"a monster by night", {.name = "try:zombie"}, stone, midnight, true},
          {"light of its own choice", {.name = "try:bat"}, stone, noon, true},
          {"leaves", {.name = "try:sheep"}, leaves, noon, false},
          {"bedrock", {.name = "try:sheep"}, "kyr_core:bedrock", noon, false},
          {"a pig on stone", {.name = "mobs_yrm:pig"}, stone, noon, false},
          {"a pig on grass", {.name = "mobs_yrm:pig"}, grass, noon, true},
          {"another dimension", {.name = "try:sheep", .dimension = "nether"}, stone, noon, false},
          {"dry land", {.name = "try:sheep", .type_of_spawning = "water"}, stone, noon, false},
          {"lava", {.name = "try:sheep", .type_of_spawning = "lava"}, "kyr_core:lava_source", noon, true},
          {"no biome at all", {.name = "try:sheep", .biomes = List<Name>{}}, stone, noon, false},
          {"its biome", {.name = "try:sheep", .biomes = List<Name>{"Swampland", "Heath"}}, stone, noon, true},
          {"too high", {.name = "try:sheep", .max_height = at.y - 1}, stone, noon, false},
          {"just high enough", {.name = "try:sheep", .min_height = at.y, .max_height = at.y}, stone, noon, true},
          {"a place that it refuses", {.name = "try:sheep", .check_position = [](Vec) { return false; }}, stone, noon,
              false},
          {"an unknown kind", {.name = "try:nobody"}, stone, noon, false},
      };
      // The whole world counts as Heath. A list with Heath in it matches, an empty list matches
      // nothing, and an entry without a list isn't bound to a biome.
      register_custom_biomecheck([](Vec) { return Name("Heath"); });
      for (const auto& row : rows) {
        set_node(at.below(), {row.ground});
        set_time_of_day(row.time);
        // No ground has this name, so the group finds nowhere to spread to, and the answer is
        // about the one place asked for.
        Object mob = spawn_group(at, row.entry, {"try:no_such_ground"}, 1);
        // The row's description stands on both sides, so that a failure tells which row it was.
        SAME(cat(row.what, " ", bool(mob)), cat(row.what, " ", row.comes));
        // What came must go before the next row, or it would stand in the same place. Where
        // nothing came, this is called on an empty object.
        mob.remove();
      }
      set_node(at.below(), {stone});
      set_time_of_day(midnight);
      // At midnight on stone the zombie came in the table above. The torch next to the place is
      // what has changed.
      set_node(at + Pos{1, 0, 0}, {"kyr_torches:torch"});
      CHECK(!spawn_group(at, {.name = "try:zombie"}, {"try:no_such_ground"}, 1));
      // From here on places are protected against somebody without a name, and open to players who
      // have one.
      is_protected.replace([](Pos, const std::string& player) { return player.empty(); });
      CHECK(!spawn_group(at, {.name = "try:sheep"}, {"try:no_such_ground"}, 1));
    }};

const Test groups{
    "a group spreads over ground of one kind; fish come below the surface", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      force_node(at);
      set_time_of_day(noon);
      // These are {7, 8, 3} and {3, 8, 1}. The test counts on no other stone being near enough
      // with room above it.
      const std::vector<Pos> ground = {at.below() + Pos{4, 0, 0}, at.below() + Pos{0, 0, -2}};
      for (const Pos pos : ground) {
        set_node(pos, {"kyr_core:stone"});
        remove_node(pos.above());
      }
      CHECK(spawn_group(at, {.name = "try:sheep"}, {"kyr_core:stone"}, 20));
      std::map<Pos, int> places;
      for (Object sheep : all_entities()) {
        // Turns where a sheep stands into the node it stands on: feet at y 8.5 round up to 9, and
        // below that is 8, the height of the stone.
        ++places[round_away(sheep.pos()).below()];
        sheep.remove();
      }
      // The size must be looked at first, because operator[] adds a missing key. Two wrong places
      // would pass the first half, but then the sum falls short of 20.
      CHECK(places.size() == 2 && places[ground[0]] + places[ground[1]] == 20);

      // A column of water from y 4 to 8, with its surface right below the usual place.
      for (int y = 4; y < 9; ++y) set_node({at.x, y, at.z}, {"kyr_core:water_source"});
      const Object cod =
          spawn_group(at.below(), {.name = "try:cod", .type_of_spawning = "water"}, {"kyr_core:water_source"}, 1);
      // The cod was asked for at y 8, the topmost water. It has to end up lower than that, and
      // still in water.
      CHECK(cod && node_name(node_at(cod.pos())) == "kyr_core:water_source" && cod.pos().y < at.y - 1);
    }};

const Test light{
    "the light that a kind needs is known by dimension", [] {
      // Settings named after a mob change its chance: "5" gives the chance alone, "5,2" also the
      // total, and "0" turns its spawning off.
      Game game(with({{"try:rare", "5"}, {"try:both", "5,2"}, {"try:never", "0"}}));
      spawn_setup({.name = "try:a", .min_light = 1, .max_light = 2});
      spawn_setup({.name = "try:a", .dimension = "end", .min_light = 3, .max_light = 4});
      // Same kind and same dimension as the first call, so it takes that one's place: 5-6 is
      // expected below, and not 1-2.
      spawn_setup({.name = "try:a", .min_light = 5, .max_light = 6});
      non_spawn_specific("try:b", "overworld", 7, 8);
      non_spawn_specific("try:c", "overworld", 9, 10);
      non_spawn_specific("try:c", "end", 11, 12);
      for (const Name mob : {Name("try:rare"), Name("try:both"), Name("try:never")})
        spawn_setup({.name = mob, .min_light = 6});
      const auto range = [](Name mob, Name dimension) {
        const LightRange light = mob_light_lvl(mob, dimension);
        return cat(light.min, "-", light.max);
      };
      // A dimension without a range of its own falls back on the overworld's, as the nether does
      // for try:a. For try:c the second call has put aside the first, so the overworld gets the
      // full 0-15. try:never has lost its entry with its chance, and gets 0-15 too.
      const struct {
        Name mob, dimension;
        const char* light;
      } rows[] = {
          {"try:a", "overworld", "5-6"},
          {"try:a", "end", "3-4"},
          {"try:a", "nether", "5-6"},
          {"try:b", "nether", "7-8"},
          {"try:c", "end", "11-12"},
          {"try:c", "overworld", "0-15"},
          {"try:rare", "end", "6-15"},
          {"try:never", "end", "0-15"},
      };
      for (const auto& row : rows) {
        const std::string what = cat(row.mob, " ", row.dimension, " ");
        SAME(what + range(row.mob, row.dimension), what + row.light);
      }
      const auto logged = [](std::string_view text) {
        return std::ranges::any_of(log_lines(), [text](const LogLine& line) { return line.text == text; });
      };
      CHECK(logged("[kyr_mobs] Chance setting for try:rare changed to 5 (total: 136)"));
      CHECK(logged("[kyr_mobs] Chance setting for try:both changed to 5 (total: 2)"));
      CHECK(logged("[kyr_mobs] try:never has spawning disabled"));
    }};

const Test cycles{
    "monsters gather around a player at night, up to their limit", [] {
      Game game(with({{"active_block_range", "3"}, {"kyr_mob_cap_monster", "1"}}, [] {
        define();
        spawn_setup({
            .name = "try:zombie",
            .check_position =
                [](Vec pos) {
                  // Runs inside the spawning itself, for places that it considers. Anna is the one
                  // player, so she is the first in the list.
                  const double away = distance(players()[0].pos(), pos);
                  CHECK(away > 23 && away < 129);
                  return true;
                },
        });
      }));
      Hand anna(game, "anna");
      anna.go({0, 8.5, 0});
      set_time_of_day(midnight);
      const auto monsters = [] {
        return std::ranges::count_if(all_entities(), [](Object object) {
          const Mob* mob = mob_of(object);
          return mob && mob->type == "monster" && mob->spawn_class == "hostile";
        });
      };
      // Nothing may have come after nine seconds, although it is night and the limit leaves room.
      anna.wait(9, 1);
      SAME(monsters(), 0);
      // Has the type that count_if returns, since std::max wants both of its arguments to be of
      // one type.
      std::ptrdiff_t most = 0;
      for (int i = 0; i < 20; ++i) {
        anna.wait(10, 1);
        most = std::max(most, monsters());  // some leave again
      }
      // Exactly 1 says two things: a monster did come within the 200 seconds, and no count found
      // more than the limit of one.
      SAME(most, 1);
    }};

const Test none{
    "a world without natural spawning takes no kinds", [] {
      Game game(with({{"mobs_spawn", "false"}}));
      // This call is ignored, so the lowest light stays at 0 and not 5. The next one isn't about
      // spawning and still counts, which gives the 7.
      spawn_setup({.name = "try:a", .min_light = 5});
      non_spawn_specific("try:b", "overworld", 7, 8);
      SAME(values(mob_light_lvl("try:a", "overworld").min, mob_light_lvl("try:b", "overworld").min), "0 7");
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
