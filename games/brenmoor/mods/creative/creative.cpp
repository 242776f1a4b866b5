// creative.cpp: in creative mode nothing is used up, and the hand of a creative world digs everything at once.
#include "br_pages/br_pages.h"
#include "creative/parts.h"

namespace brenmoor::creative {
namespace {

// Works a moment later and by name, since the player may have left by then. Whoever stands on a
// creative page goes to their homepage, which after a revoke is no longer creative:all; for others
// the form is just built anew.
void refresh(const std::string& name) {
  after(0, [name] {
    const Player player = find_player(name);
    if (!player) return;
    if (br_pages::get_page(player).starts_with("creative:"))
      br_pages::set_page(player, br_pages::get_homepage_name(player));
    else br_pages::set_player_inventory_formspec(player, nullptr);
  });
}

void strengthen_hand() {
  constexpr double time = 42;  // divided by the levels that the hand is above a node's
  // Against a node of level 0 the hand needs 42 / 256, about 0.164 seconds.
  constexpr int level = 256;
  ItemDef& hand = edit_item("");
  hand.range = 10.0;
  ToolCaps caps{.interval = 0.5, .max_drop_level = 3, .damage = {{"fleshy", 10}}, .groups = {}};
  for (const Name group : {"crumbly", "cracky", "snappy", "choppy", "oddly_breakable_by_hand"})
    caps.groups.add({group, {time, time, time}, 0, level});
  caps.groups.add({"dig_immediate", {-1, time, 0}, 0, level});
  hand.tool = keep(caps);
}

void load() {
  register_privilege("creative",
      {
          .description = S("Allow player to use creative inventory"),
          .for_single_player = false,
          .for_admin = false,
          .on_grant = refresh,
          .on_revoke = refresh,
      });
  // The privilege is asked only for a real name, so "" falls through to the setting of the world.
  is_creative.wrap([](auto previous, const std::string& name) {
    return (!name.empty() && has_privilege(name, "creative")) || previous(name);
  });
  load_inventory();
  // The hand is shared by everyone, so it is strengthened only where the whole world is creative,
  // not for single players with the privilege.
  if (is_creative("")) on_mods_loaded.add(strengthen_hand);

  // Answering true keeps the placed item in the player's hand.
  on_place.add([](Pos, const Node&, Object placer) { return placer.is_player() && is_creative(placer.name()); });
  // A creative digger gets a drop only if their main list has none like it; the others are not
  // handed out, so digging doesn't fill the inventory.
  handle_drops.wrap([](auto previous, Pos pos, const std::vector<ItemStack>& drops, Object digger) {
    if (!digger.is_player() || !is_creative(digger.name())) return previous(pos, drops, digger);
    Inventory& own = digger.inventory();
    for (const ItemStack& drop : drops)
      if (!own.contains("main", drop, true)) own.add("main", drop);
  });
}

const Module module{"creative", {.needs = {"br_pages", "default"}}, load};

}  // namespace

bool is_enabled_for(const std::string& player) { return is_creative(player); }

}  // namespace brenmoor::creative
