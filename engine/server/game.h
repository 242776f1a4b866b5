// A running game: from loading its modules to its end. One at a time.
#pragma once
#include <map>
#include <optional>
#include <string>
#include "engine/base/name.h"

namespace engine {

struct GameOptions {
  std::string game;
  std::string world{};                  // its folder; "" = in memory, gone at the end
  bool server = false;                  // else single-player
  std::optional<std::uint64_t> seed{};  // of a new world
  // Those of the engine count for this run, those of the map, such as mg_name, for a new world.
  std::map<std::string, std::string> settings{};
  bool pass_errors_on = false;  // of callbacks; else they are logged and end only that callback
  void (*define)() = nullptr;   // for checks: registers more, once all modules are there
};

class Game {
 public:
  // Throws std::runtime_error when the game can't start; its text says why.
  explicit Game(GameOptions options);
  explicit Game(const std::string& game, void (*define)() = nullptr)
      : Game(GameOptions{
            .game = game,
            .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}},
            .pass_errors_on = true,
            .define = define,
        }) {}
  ~Game();         // ends it
  void end();      // callbacks, leaves, sleeping entities, saving. Throws when the world can't be saved
  void restart();  // the same world once more; throws when it lives in memory only
  Game(const Game&) = delete;

  void step(double seconds = 0.1);
  void run(double seconds, double step = 0.1);  // so much time passes, as fast as the machine can
  void save();                                  // now
  bool wants_to_stop() const;                   // somebody asked for a shutdown

 private:
  void start();
  GameOptions options_;
  bool ended_ = false;
};

}  // namespace engine
