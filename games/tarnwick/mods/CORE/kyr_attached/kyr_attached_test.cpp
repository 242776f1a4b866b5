/*
 * Hangs a node on a neighbour, swaps that neighbour for something else and checks whether the node
 * stays or drops as one item. The rows share one position, so each must leave it empty and without
 * items for the next.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "tarnwick.h"

namespace tarnwick::kyr_attached {
namespace {

const Test holds{
    "levers need something solid behind them, carpets and frames anything at all", [] {
      Game game("tarnwick", [] {
        const auto facing = [](Name name, Name group) {
          register_node(cat(":", name), ItemDef{.groups = {{group, 1}}, .byte_kind = ByteKind::facing});
        };
        facing("try:lever", "attached_node_facedir");
        facing("try:carpet", "supported_node");
        facing("try:frame", "supported_node_facedir");
        // Its box is only half high, so it doesn't get the solid group: too little for a lever,
        // enough for a carpet or a frame.
        register_node(":try:slab", ItemDef{.node_box = {{-0.5, -0.5, -0.5, 0.5, 0, 0.5}}});
      });
      const Pos pos{0, 12, 0};
      force_node(pos);
      constexpr Pos below{0, -1, 0}, east{1, 0, 0};
      struct Row {
        Name node;
        int byte;
        Pos support;
        Name becomes;
        bool stays;
      };
      // Byte 1 faces east, where the support is. With byte 24 the lever is expected to face
      // nothing, so it stays even beside air.
      for (const Row& row : {Row{"try:lever", 1, east, "kyr_core:glass", true},
               Row{"try:lever", 1, east, "try:slab", false}, Row{"try:lever", 1, east, "air", false},
               Row{"try:lever", 24, east, "air", true}, Row{"try:carpet", 0, below, "try:slab", true},
               Row{"try:carpet", 0, below, "air", false}, Row{"try:frame", 1, east, "try:slab", true},
               Row{"try:frame", 1, east, "air", false}, Row{"try:frame", 1, east, "kyr_fire:fire", false}}) {
        // Stone comes first, so that the node has its hold until the swap.
        set_node(pos + row.support, {"kyr_core:stone"});
        set_node(pos, {row.node, row.byte});
        set_node(pos + row.support, {row.becomes});
        check_falling_around(pos + row.support);
        SAME(node_name(pos), row.stays ? row.node : Name("air"));
        set_node(pos, {"air"});
        SAME(all_entities().size(), row.stays ? 0 : 1);
        // Otherwise the next row would count this row's item as well.
        for (Object item : all_entities()) item.remove();
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_attached
