#include "engine/server/saving.h"
#include "engine/base/log.h"
#include "engine/objects/body.h"
#include "engine/server/server.h"
#include "engine/server/steps.h"
#include "engine/testing/check.h"
#include "engine/testing/test_folder.h"
#include "engine/world/map.h"

namespace engine {
namespace {

GameOptions in(const std::string& folder) { return {.game = "proving", .world = folder, .settings = {{"mg_name", "flat"}, {"name", "anna"}}, .pass_errors_on = true}; }

const Test comes_back{"a world comes back as it was left", [] {
  TestFolder folder;
  write_file(folder / "world.vq", "gameid = proving\n# mine\nmy_key = 7\n");
  std::uint64_t seed;
  {
    Game game(in(folder));
    make_block({0, 1, 0}).generated = true;
    CHECK(set_node({5, 20, 5}, {"ground:sand", 3}));
    meta({5, 20, 5}).set("infotext", "here");
    inventory({5, 20, 5}).set_size("main", 2);
    inventory({5, 20, 5}).set("main", 2, ItemStack("ground:stick", 5));
    module_storage("ground").set("count", 41);
    store_account("anna", {.password_hash = "#1", .privileges = {"fly", "shout"}, .last_login = 99});
    set_map_setting("my_map_key", "8");
    const Player anna = add_player("anna", stored_player("anna"));
    anna.inventory().set("main", 32, ItemStack("ground:stone", 7));
    anna.meta().set("skill", 0.1);
    set_time_of_day(0.75);
    advance_clocks(2.5);
    seed = world_seed();
  }
  CHECK(contains(*read_file(folder / "env_meta.txt"), "game_time = 2"));
  CHECK(contains(*read_file(folder / "world.vq"), "# mine\nmy_key = 7"));
  Game game(in(folder));
  SAME(exact_world_age(), 2.5);
  CHECK(time_of_day() > 0.75 && time_of_day() < 0.76);
  CHECK(world_seed() == seed);
  SAME(map_setting("my_map_key"), "8");
  SAME(map_setting("mg_name"), "flat");
  SAME(load_node({5, 20, 5}).name, "ground:sand");
  SAME(int(load_node({5, 20, 5}).byte), 3);
  SAME(meta({5, 20, 5}).text("infotext"), "here");
  SAME(inventory({5, 20, 5}).get("main", 2).to_text(), "ground:stick 5");
  SAME(module_storage("ground").whole("count"), 41);
  const Player anna = add_player("anna", stored_player("anna"));
  SAME(anna.inventory().get("main", 32).to_text(), "ground:stone 7");
  SAME(anna.meta().real("skill"), 0.1);
  const auto account = stored_account("anna");
  CHECK(account && account->password_hash == "#1" && account->privileges == Privileges{"fly", "shout"} && account->last_login == 99);
}};

const Test lost_settings{"the seed of a world survives the loss of its settings file", [] {
  for (const char* damage : {"", "\x01\x02 nonsense"}) {
    TestFolder folder;
    { Game game({.game = "proving", .world = folder, .seed = 1234567890123456789}); }
    write_file(folder / "map_meta.txt", damage);
    Game game(in(folder));
    SAME(map_setting("seed"), "1234567890123456789");
    SAME(*read_file(folder / "map_meta.txt.damaged"), damage);
  }
}};

const Test other_game{"a world isn't opened with another game", [] {
  TestFolder folder;
  write_file(folder / "world.vq", "gameid = other\n");
  std::string refusal;
  try {
    Game game(in(folder));
  } catch (const std::runtime_error& error) {
    refusal = error.what();
  }
  SAME(refusal, cat("The world ", std::string(folder), " belongs to the game other."));
}};

}  // namespace
}  // namespace engine
