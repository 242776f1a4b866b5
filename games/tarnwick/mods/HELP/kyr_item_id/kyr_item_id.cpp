/*
 * Gives items short names in other namespaces, as a side effect of making their tooltips. The
 * module registers a tooltip snippet, and when tt asks it about an item it works out the names and
 * sets the aliases; the tooltip line itself is only for debugging. An item that tt passes over,
 * such as one without a description, thus gets no alias. Modules that want another namespace must
 * call set_mod_namespace before tt goes through the items.
 */
#include "kyr_item_id/kyr_item_id.h"
#include "tt/tt.h"

namespace tarnwick::kyr_item_id {
namespace {

constexpr Name game_namespace = "dunvale", other_namespace = "ostrevan";

// Items that would take the short names of others have theirs with this behind it.
constexpr struct {
  // The ids are parted by blanks. Each is the part behind the colon, and gets "_" and the suffix:
  // "black" of kyr_wool becomes "black_wool".
  const char *module, *suffix, *ids;
} same_ids[] = {
    {"kyr_enchanting", "enchanting", "table"},
    {"kyr_experience", "experience", "bottle"},
    {"kyr_heads", "head", "skeleton zombie stalker wither_skeleton"},
    {"kyr_mobitems", "mobitem", "rabbit chicken"},
    {"kyr_walls", "wall",
        "andesite brick cobble diorite endbricks granite mossycobble netherbrick prismarine rednetherbrick "
        "redsandstone sandstone stonebrick stonebrickmossy"},
    {"kyr_wool", "wool",
        "black blue brown cyan green grey light_blue lime magenta orange pink purple red silver white yellow"},
};

struct State {
  std::map<Name, Name> mod_namespaces;
  std::map<Name, std::string> same_id;
  State() {
    // Spreads the table out by full item name, so the snippet finds "kyr_wool:black" with one
    // lookup.
    for (const auto& [module, suffix, ids] : same_ids)
      for (const std::string& id : split(ids, " ")) same_id.emplace(cat(module, ":", id), cat(id, "_", suffix));
  }
};
PerGame<State> state;

// The snippet runs again for every refreshed stack, so an alias that already leads to the item is
// left alone.
void also_known_as(const std::string& alias, Name item) {
  if (resolve(alias) != item) force_alias(alias, item);
}

// For "kyr_walls:cobble" this sets "dunvale:cobble_wall" and "ostrevan:cobble_wall". A name
// without a colon has no module and gets nothing.
std::optional<tt::Line> item_id_snippet(Name item) {
  const std::string_view name = item.text();
  const std::size_t colon = name.find(':');
  if (colon == name.npos) return {};
  const Name module(name.substr(0, colon));
  const std::string_view own = name.substr(colon + 1);
  const auto same = state->same_id.find(item);
  const std::string id = same == state->same_id.end() ? std::string(own) : same->second;
  const Name with = get_mod_namespace(module);
  // The suffixed id is for the shared namespace, where names could clash; under a namespace of its
  // own an item keeps its plain id.
  const std::string known = cat(with, ":", with == game_namespace ? id : own);
  // Equal names mean that the module keeps its own namespace, so neither alias is made.
  if (with != module) {
    also_known_as(known, item);
    also_known_as(cat(other_namespace, ":", id), item);
  }
  // Stands behind the aliases, which are needed whether or not the line is shown.
  if (!settings().flag("kyr_item_id_debug", false)) return {};
  return tt::Line{known, kyr_colors::DARK_GRAY};
}

const Module module{"kyr_item_id", {.needs = {"tt"}}, [] { tt::register_snippet(item_id_snippet); }};

}  // namespace

void set_mod_namespace(Name modname, Name with) { state->mod_namespaces[modname] = with.empty() ? modname : with; }

// Modules that never chose a namespace fall back to "dunvale".
Name get_mod_namespace(Name modname) {
  const auto found = state->mod_namespaces.find(modname);
  return found == state->mod_namespaces.end() ? game_namespace : found->second;
}

}  // namespace tarnwick::kyr_item_id
