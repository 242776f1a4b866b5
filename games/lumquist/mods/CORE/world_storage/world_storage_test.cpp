/*
 * Checks the store from outside, by reading the file in a temporary world folder while the game
 * runs or after it has begun. Changes must arrive within seconds, on saving and over a restart.
 * Files that are blocked, damaged or not to be used at all must each lead to their own outcome.
 */
#include <filesystem>
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "engine/testing/test_folder.h"
#include "world_storage/world_storage.h"

namespace lumquist::world_storage {
namespace {

GameOptions options(const TestFolder& folder) {
  return {
      .game = "lumquist",
      .world = folder,
      .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}},
      .pass_errors_on = true,
  };
}

const Test storage{
    "what the game remembers is written within seconds, with all that changed meanwhile", [] {
      const TestFolder folder;
      const std::string path = folder / "_world_storage.txt";
      Game game(options(folder));
      // The new file is written before the first key is set, so it already exists with an empty
      // table, and "yay" comes only with the next save.
      CHECK(deserialize(*read_file(path)).is_table() && deserialize(*read_file(path)).size() == 0 &&
            !contains(*read_file(path), "yay"));
      // A little more than the 5 seconds that the store waits before it writes.
      game.run(6);
      SAME(deserialize(*read_file(path))["yay"].whole(), 2987);

      Table mine("try:mine");
      mine->set("a", 1);
      game.run(6);
      // Until keep() is called the table lives only in the Table object, however much is put into
      // it.
      CHECK(!get_key("try:mine"));
      mine.keep();
      // From here on the stored value itself is changed. No new flag is needed, as the one raised
      // by keep() is still waiting for its save.
      mine->set("b", 2);
      game.run(6);
      CHECK(deserialize(*read_file(path))["try:mine"]["b"].whole() == 2);
      set_key("try:seen", 5);
      game.save();
      CHECK(deserialize(*read_file(path))["try:seen"].whole() == 5);
      set_key("try:last", 3);  // nobody is there who could leave
      game.restart();
      CHECK(get_key("try:mine") && (*get_key("try:mine"))["a"].whole() == 1);
      CHECK(get_key("try:last"));
    }};

const Test failures{
    "a store that can't be written or read is named", [] {
      const TestFolder folder;
      const std::string path = folder / "_world_storage.txt";
      const auto told = [&](std::string_view what) {
        return std::ranges::any_of(log_lines(), [&](const LogLine& line) {
          return contains(line.text, cat(what, path));
        });
      };
      {
        Game game(options(folder));
        std::filesystem::remove(path);
        // A folder that isn't empty now has the file's name, so the text can't be written there.
        // It stays for the second game, which finds something at that path but can't read it and
        // must refuse to begin.
        std::filesystem::create_directories(path + "/in_the_way");
        game.run(6);
        CHECK(told("can't be saved to "));
      }
      std::string error;
      try {
        const Game game(options(folder));
      } catch (const std::runtime_error& thrown) {
        error = thrown.what();
      }
      CHECK(contains(error, path + " can't be read"));
    }};

const Test damaged{
    "an unreadable store begins anew and is put aside, which players are told", [] {
      const TestFolder folder;
      // The brackets are never closed, so no table can be read from this text.
      write_file(folder / "_world_storage.txt", "return {[");
      const Game game(options(folder));
      SAME(*read_file(folder / "_world_storage.txt-damaged"), "return {[");
      CHECK(std::ranges::any_of(log_lines(), [](const LogLine& line) {
        return line.text == "CANNOT READ world_storage FILE!";
      }));
      CHECK(std::ranges::any_of(log_lines(), [](const LogLine& line) {
        return line.level == Level::error && line.text.starts_with("Photos and visited levels begin anew");
      }));
    }};

const Test dummy{
    "a world that keeps nothing begins with an empty store", [] {
      const TestFolder folder;
      write_file(folder / "world.vq", "gameid = lumquist\nbackend = dummy\n");
      write_file(folder / "_world_storage.txt", "return {a=1}");
      const Game game(options(folder));
      // The old content is gone from memory and from the file, as it was overwritten and not
      // loaded.
      CHECK(!get_key("a") && !contains(*read_file(folder / "_world_storage.txt"), "a="));
    }};

}  // namespace
}  // namespace lumquist::world_storage
