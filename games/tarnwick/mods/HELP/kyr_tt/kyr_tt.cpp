// kyr_tt.cpp: what tooltips tell about the items of the game.
#include "kyr_tt/parts.h"

namespace tarnwick::kyr_tt {
namespace {

const Module module{
    "kyr_tt", {.needs = {"tt"}}, [] {
      load_base_snippets();
      load_game_snippets();
    }};

}  // namespace
}  // namespace tarnwick::kyr_tt
