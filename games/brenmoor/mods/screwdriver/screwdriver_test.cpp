/*
 * Checks the screwdriver against nodes that turn, refuse or answer for themselves, then against
 * its own wear. Special nodes are registered first; a table of cases then sets each node at one
 * spot, calls the handler directly and compares the byte and whether the tool wore. The last part
 * goes through a player's hand instead, to count how many uses a tool lasts.
 */
#include "testing/meadow.h"
#include "screwdriver/screwdriver.h"

namespace brenmoor::screwdriver {
namespace {

void define() {
  register_node(":try:painted", {.byte_kind = ByteKind::color_facing});
  register_node(":try:upright", {.byte_kind = ByteKind::color_four_direction});
  register_node(":try:hook", {.groups = {{"attached_node", 1}}, .byte_kind = ByteKind::wall_mounted});
  // The field is there but holds no handler, which is a refusal, unlike leaving the field out.
  register_node(":try:fixed", {.byte_kind = ByteKind::facing, .fields = {on_rotate({})}});
  register_node(":try:full", {.byte_kind = ByteKind::facing, .can_dig = [](Pos) { return false; }});
  register_node(":try:simple",
      {
          .byte_kind = ByteKind::facing,
          .can_dig = [](Pos) { return false; },
          .fields = {on_rotate(rotate_simple)},
      });
  // This node has no kind of byte that turns, so only its handler can change it.
  register_node(":try:own",
      {
          .fields = {on_rotate([](Pos pos, const Node& node) {
            swap_node(pos, {node.name, 7});
            return true;
          })},
      });
}

const Test turning{
    "the tool turns what may be turned, and wears only then", [] {
      Meadow meadow(define);
      Hand& anna = meadow.anna;
      const Pos at = meadow.at.above(3);
      // Support for directions 3 and 4 only. The hook at 4, turned by axis, passes 2, 5, 1 and 0
      // before it stops at 3.
      set_node(at + Pos{-1, 0, 0}, {"default:stone"});
      set_node(at + Pos{0, 0, 1}, {"default:stone"});
      struct Row {
        Node node;
        int mode, byte;
        bool worn;
      };
      for (const Row& row :
          {
              Row{{"stairs:stair_wood", 3}, ROTATE_FACE, 0, true},
              Row{{"stairs:stair_wood", 5}, ROTATE_AXIS, 8, true},
              Row{{"stairs:stair_wood", 22}, ROTATE_AXIS, 0, true},
              Row{{"try:painted", 96 + 23}, ROTATE_FACE, 96 + 20, true},
              Row{{"try:upright", 43}, ROTATE_FACE, 40, true},
              Row{{"try:upright", 43}, ROTATE_AXIS, 43, false},
              Row{{"try:hook", 3}, ROTATE_FACE, 4, true},
              Row{{"try:hook", 4}, ROTATE_AXIS, 3, true},
              Row{{"try:fixed", 1}, ROTATE_FACE, 1, false},
              Row{{"try:full", 1}, ROTATE_FACE, 1, false},
              Row{{"try:simple", 1}, ROTATE_FACE, 2, true},
              Row{{"try:simple", 1}, ROTATE_AXIS, 1, false},
              Row{{"try:own", 0}, ROTATE_AXIS, 7, true},
              Row{{"default:stone", 0}, ROTATE_FACE, 0, false},
          }) {
        set_node(at, row.node);
        ItemStack tool("screwdriver:screwdriver");
        handler(tool, anna.player(), pointed_node(at, at.above()), row.mode);
        // The case is part of both strings, so a failed comparison tells which row it was.
        const std::string which = cat(row.node.name, " ", int{row.node.byte}, " ", row.mode, ": ");
        SAME(cat(which, int{get_node(at).byte}, " ", tool.wear > 0), cat(which, row.byte, " ", row.worn));
      }
      set_node(at, {"stairs:stair_wood"});
      anna.holds("screwdriver:screwdriver").aim(at);
      // A stair turns at each of these, so each costs a use: 199 leave the tool whole and the
      // 200th breaks it.
      for (int i = 0; i < 199; ++i) anna.place();
      SAME(anna.player().wielded().name, "screwdriver:screwdriver");
      anna.use();
      CHECK(anna.player().wielded().empty());
    }};

}  // namespace
}  // namespace brenmoor::screwdriver
