/*
 * Registers a periodic action that replaces oxidizable nodes by their next variant.
 */
#include "kyr_oxidation/kyr_oxidation.h"

namespace tarnwick::kyr_oxidation {
namespace {

void load() {
  register_periodic({
      .label = "Oxidatize Nodes",
      .nodes = {"group:oxidizable"},
      .interval = 500,
      .chance = 3.0,
      .action =
          [](Pos pos, const Node& node) {
            // A node that names no variant stays as it is; `byte` is carried over to the new node.
            if (const Name* next = item_def(node).fields[_kyr_oxidized_variant]) set_node(pos, {*next, node.byte});
          },
  });
}

const Module module{"kyr_oxidation", {}, load};

}  // namespace
}  // namespace tarnwick::kyr_oxidation
