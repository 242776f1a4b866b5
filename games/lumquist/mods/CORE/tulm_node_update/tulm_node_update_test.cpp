/*
 * Checks how far and how fast a wave travels, that a node can end it, and that the calls within
 * one step are capped. The nodes of the first test write into their own byte when they are
 * updated, so the byte shows where a wave has been.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "tulm_node_update/tulm_node_update.h"

namespace lumquist::tulm_node_update {
namespace {

constexpr Pos start{0, 20, 0};

const Test wave{
    "a wave runs along nodes that react, one further each tenth of a second, and ends after seven", [] {
      Game game("lumquist", [] {
        const auto react = [](const Update& update) -> Value {
          swap_node(update.pos, {"try:wire", update.payload.whole() + 1});
          return update.payload.whole() + 1;
        };
        register_node(":try:wire", ItemDef{.groups = {{"dig_immediate", 3}}, .fields = {_on_node_update(react)}});
        register_node(":try:end",
            ItemDef{
                .fields = {_on_node_update([](const Update& update) {
                  swap_node(update.pos, {"try:end", 1});
                  return false;
                })},
            });
      });
      force_node(start);
      const auto reached = [] {
        int count = 0;
        // The node at start is dug away, so the count begins beside it.
        for (int x = 1; x <= 10; ++x) count += get_node(start + Pos{x, 0, 0}).byte != 0;
        return count;
      };
      for (int x = 0; x <= 10; ++x) set_node(start + Pos{x, 0, 0}, {"try:wire"});
      dig_at(start);
      SAME(reached(), 0);
      game.run(0.25);
      // Hops are due after 0.1 and 0.2 seconds; the range leaves room for the length of the steps.
      CHECK(reached() >= 1 && reached() < 4);
      game.run(2);
      // The first wire gets a count of 14 and the seventh 2; the eighth gets 0 and doesn't react.
      SAME(reached(), 7);

      set_node(start, {"try:end"});
      // Setting the wire anew clears the byte that the first wave left.
      set_node(start + Pos{1, 0, 0}, {"try:wire"});
      update_node({start, "punch", {}, 15});
      game.run(1);
      CHECK(get_node(start).byte == 1 && get_node(start + Pos{1, 0, 0}).byte == 0);
    }};

const Test limit{
    "the server drops updates when there are too many in one step", [] {
      const Game game("lumquist");
      // A count of 0 updates nothing but still adds to the counter, and no step runs in between to
      // reset it.
      for (int i = 0; i < 500; ++i) CHECK(update_node_propagate({start, "dig", {}, 0}));
      CHECK(!update_node_propagate({start, "dig", {}, 0}));
    }};

}  // namespace
}  // namespace lumquist::tulm_node_update
