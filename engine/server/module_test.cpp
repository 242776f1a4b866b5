/*
 * Checks the order in which modules load, on small made-up sets, and then what a real game answers
 * about its own modules. The first needs no game, while the second starts one.
 */
#include "engine/server/modules.h"
#include "engine/base/files.h"
#include "engine/server/game.h"
#include "engine/server/server.h"
#include "engine/testing/check.h"

namespace engine {
namespace {

// An error's text comes back in place of an order, so one table holds both the sets that load and
// those that must fail.
std::string order_of(const std::map<std::string, ModuleInfo>& modules) {
  try {
    return join(loading_order(modules), " ");
  } catch (const std::exception& error) {
    return error.what();
  }
}

const Test order{
    "modules load after what they need, else by name", [] {
      // In the third case a is put off by `last`, and c has to wait with it because it needs a, so
      // d overtakes both: b d a c.
      const struct {
        std::map<std::string, ModuleInfo> modules;
        const char* order;
      } cases[] = {
          {{{"c", {}}, {"a", {}}, {"b", {}}}, "a b c"},
          {{{"a", {.needs = {"c"}}}, {"b", {.needs = {"a"}}}, {"c", {}}}, "c a b"},
          {{{"a", {.last = true}}, {"b", {}}, {"c", {.needs = {"a"}}}, {"d", {}}}, "b d a c"},
          {{{"a", {.needs = {"lost"}}}}, "a needs lost, which isn't there"},
          {{{"a", {.needs = {"b"}}}, {"b", {.needs = {"c"}}}, {"c", {.needs = {"b"}}}},
              "modules wait for each other: b for c for b"},
      };
      for (const auto& [modules, expected] : cases) SAME(order_of(modules), expected);
    }};

const Test questions{
    "a game answers what it consists of", [] {
      // The questions below name no game, so one has to exist before they are asked.
      Game game("proving");
      CHECK(has_module("cake") && !has_module("nowhere"));
      SAME(game_info().title, "Proving Ground");
      CHECK(module_folder("cake").ends_with("/engine/testing/games/proving/mods/ITEMS/cake"));
      SAME(module_folder("nowhere"), "");
      CHECK(file_exists(module_folder("cake") + "/cake.cpp"));
    }};

}  // namespace
}  // namespace engine
