/*
 * Collects item names in two lists while mods load, then adds a coloured line to the description
 * of each. The register functions only append to the lists, which belong to the current game. The
 * items themselves are looked up once all mods are loaded, so a name may be given before its item
 * exists.
 */
#include "kyr_colors/kyr_colors.h"
#include "kyr_wip/kyr_wip.h"

namespace tarnwick::kyr_wip {
namespace {

struct State {
  std::vector<Name> wip, experimental;
};
PerGame<State> state;

void mark(const std::vector<Name>& items, const char* color, Text sign) {
  for (const Name item : items) {
    // A name that is still unknown now is logged and passed over; the rest are marked all the
    // same.
    if (!find_item(item)) {
      log_error("[kyr_wip] Unknown item: ", item);
      continue;
    }
    ItemDef& def = edit_item(item);
    // An item without a description shows its name above the sign, not an empty line.
    def.description = cat(def.description.empty() ? item.str() : def.description.str(), "\n", colored(color, sign));
  }
}

void load() {
  on_mods_loaded.add([] {
    mark(state->wip, kyr_colors::RED, S("(WIP)"));
    mark(state->experimental, kyr_colors::YELLOW, S("(Temporary)"));
  });
}

const Module module{"kyr_wip", {}, load};

}  // namespace

void register_wip_item(Name item) { state->wip.push_back(item); }
void register_experimental_item(Name item) { state->experimental.push_back(item); }
const std::vector<Name>& registered_wip_items() { return state->wip; }
const std::vector<Name>& registered_experimental_items() { return state->experimental; }

}  // namespace tarnwick::kyr_wip
