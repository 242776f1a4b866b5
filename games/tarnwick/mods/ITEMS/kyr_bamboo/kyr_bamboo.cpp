/*
 * Loads the parts of the bamboo module and holds the small helpers they share, which tell stalks
 * and soils from other nodes, add groups to items, write to the log and take a node down as an
 * item.
 */
#include "kyr_bamboo/parts.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_bamboo {
namespace {

constexpr bool debug = false;

void load() {
  seed_random((wall_time() + 31) * 31415);
  load_stalks();
  load_growth();
  load_blocks();
  load_wood_set();
  load_scaffolding();
  load_recipes();
}

const Module module{"kyr_bamboo",
    {
        .needs = {"corvels_button", "corvels_pressureplates", "kyr_core", "kyr_doors", "kyr_fences", "kyr_flowerpots",
            "kyr_signs", "kyr_sounds", "kyr_stairs", "kyr_util", "screwdriver"},
    },
    load};

}  // namespace

bool is_dirt(Name node) { return matches(node, bamboo_dirt_nodes); }

// An array index plus 1, so that 0 is free for no match and the result serves as a truth value:
// kyr_bamboo:bamboo_2 gives 3.
int is_bamboo(Name node) {
  const auto found = std::ranges::find(bamboo_index, node);
  return found == std::end(bamboo_index) ? 0 : static_cast<int>(found - bamboo_index) + 1;
}

bool is_protected(Pos pos, Object placer) { return kyr_util::check_position_protection(pos, placer); }

void add_groups(Name item, const List<Name>& groups) {
  if (!find_item(item)) throw std::runtime_error(cat(item, " not found"));
  Groups& own = edit_item(item).groups;
  for (Name group : groups) own.set(group, 1);
}

void kyr_log(const char* message, Level level) {
  if (!message) return log_error("expected string, received: nil");
  // Without debug the message is dropped, though a null one is reported above either way.
  if (debug) log_line(level, cat("[kyr_bamboo]: ", message));
}

// The falling check comes last, when the gap is there for what stands above to fall into.
void bring_down(Pos pos, Name item) {
  play_sound({kyr_sounds::node_sound_wood_defaults().dug.name, 1.0}, {.pos = Vec(pos), .distance = 10}, true);
  add_item(Vec(pos), item);
  remove_node(pos);
  check_falling_soon(pos);
}

}  // namespace tarnwick::kyr_bamboo
