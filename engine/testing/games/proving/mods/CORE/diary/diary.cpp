/*
 * Registers nodes and an entity whose callbacks do little but write a line of text into a shared
 * list. The list grows in the order in which the callbacks run, so it shows both what happened and
 * when. A test lets something happen, then reads the list, which also empties it for the next
 * step.
 */
#include "diary/diary.h"
#include "ground/ground.h"

namespace proving::diary {
namespace {

struct State {
  std::vector<std::string> notes;
};
PerGame<State> state;

void load() {
  // Thrown before anything is registered, so with this setting on none of the diary's definitions
  // are made.
  if (settings().flag("diary_without_ink", false)) throw std::runtime_error("the diary has no ink");
  register_node("diary:page",
      ItemDef{
          .description = S("Page"),
          .on_timer =
              [](Pos, double elapsed) {
                note(cat("timer after ", elapsed));
                return true;
              },
          .on_walk_over = [] { note("walked over"); },
      });
  register_node("diary:thorns", ItemDef{.description = S("Thorns"), .walkable = false, .damage_per_second = 1});
  register_entity("diary:writer",
      EntityDef{
          .on_activate = [](Object, const std::string&,
                             double seconds_asleep) { note(cat("entity wakes after ", seconds_asleep)); },
          .on_step = [] { note("entity step"); },
          .on_deactivate = [](Object, bool removed) { note(removed ? "entity goes" : "entity sleeps"); },
      });
  register_load_action({
      .name = "diary:open",
      .nodes = {"diary:page"},
      .every_time = true,
      .action = [](Pos, const Node&, double seconds_asleep) { note(cat("page wakes after ", seconds_asleep)); },
  });
  register_periodic({.nodes = {"diary:page"}, .interval = 1, .action = [] { note("periodic action"); }});
}

const Module module{"diary", {.needs = {"ground"}}, load};

}  // namespace

void note(const std::string& what) { state->notes.push_back(what); }
// The exchange leaves an empty list behind, so a second read straight after gives no notes.
std::string read() { return join(std::exchange(state->notes, {}), ", "); }

}  // namespace proving::diary
