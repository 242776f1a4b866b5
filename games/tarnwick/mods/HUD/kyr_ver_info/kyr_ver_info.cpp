// kyr_ver_info.cpp: "/ver" tells which version of the game runs.
#include "tarnwick.h"

namespace tarnwick::kyr_ver_info {
namespace {

constexpr const char* unknown =
    "<unknown version> Please upgrade your version to the newest version for the /ver command to work.";

// Returns a copy, so the temporary strings that a caller makes from literals or nested calls may
// die afterwards.
std::string or_else(const std::string& text, const std::string& otherwise) { return text.empty() ? otherwise : text; }

const Module module{
    "kyr_ver_info", {}, [] {
      register_command("ver",
          {
              .description = S("Displays the version of the game"),
              .run =
                  [](const std::string& caller, const std::string&) {
                    const GameInfo& game = game_info();
                    const std::string version = Settings(game.path + "/game.conf").text("version");
                    // The inner call is the fallback of the outer one: the version from game.conf,
                    // else the game's id, and the long hint only when both are empty. With neither
                    // title nor version but the id "abc" this says "Version: Dunvale - abc".
                    tell(caller, cat("Version: ", or_else(game.title, "Dunvale"), " - ",
                                     or_else(version, or_else(game.id, unknown))));
                    return CommandAnswer(true);
                  },
          });
    }};

}  // namespace
}  // namespace tarnwick::kyr_ver_info
