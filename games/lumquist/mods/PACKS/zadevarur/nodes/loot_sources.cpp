// Loot crates, and the marks in schematics where they may stand.
#include "zadevarur/core/inventory.h"
#include "zadevarur/nodes/loot.h"
#include "zadevarur/nodes/nodes.h"

namespace lumquist::br_core {
namespace {

// Registers loot crates and the marks that become crates when land is generated, and fills the
// crates by level and tier. A generated mark calls loot_crate_init, which puts a crate in its
// place and hands over to place_loot_at; that picks the look, draws entries with get_loot and
// spreads them over the slots with give_loot. The tables are kept for each game in crate_loot,
// with a default where none was set.
constexpr Name crate = "br_core:loot_crate";
constexpr const char* tier_colors[] = {"#453e5e", "#7e5499", "#d9479e", "#e67d6c", "#f5ce7c"};
// The number of tiers follows from the colours, so a new colour adds a tier with its marks. The 16
// slots match the four by four list in crate_form.
constexpr int tiers = static_cast<int>(std::size(tier_colors)), slots = 16;

struct CrateLoot {
  std::map<std::pair<int, int>, CrateLootTable> table;  // by level and tier
  std::set<std::pair<int, int>> missing;                // told once each
};
PerGame<CrateLoot> crate_loot;

CrateLootTable flashlight_table(int rarity) {
  return {.node_names = {crate}, .max_items = 4, .items = {{{"br_core:flashlight 1"}, rarity}}};
}

std::string crate_form() {
  return cat("form_version[3]size[9,9]background[0,0;9,9;br_crate_background.png;true]bgcolor[#ffffff00]"
             "listcolors[#f7ebeb20;#f7ebeb00]list[context;main;2.1,1;4,4;]",
      get_inventory_list(0.9, 7));
}

// Runs when a crate is constructed. Without it there would be no list "main" for give_loot to
// fill.
void furnish(Pos pos) {
  inventory(pos).set_size("main", slots);
  meta(pos).set("formspec", crate_form());
  meta(pos).set("infotext", "Loot Crate");
}

void drop_contents(Pos pos) {
  for (const ItemStack& stack : inventory(pos).list("main"))
    if (!stack.empty()) add_item(pos, stack);
}

void register_crate(Name name, const char* color, const char* dirt, const char* lines) {
  const std::string first = see_through(tint("br_meta_overlay_crisscross_0.png", lines), 80),
                    second = tint("br_meta_overlay_crisscross_2.png", lines);
  register_node(name,
      ItemDef{
          .description = "br_core:loot_crate\nThe actual storage part of the loot system",
          .groups = {{"solid", 1}, {"full_solid", 1}, {"loot_crate", 1}, {"oddly_breakable_by_hand", 2}, {"cracky", 1}},
          .sounds = br_sounds::default_(),
          .tiles = {aligned(over(over(over(fill(plain, color), see_through(tint(dirt_3, dirt), 50)), first), second))},
          .on_construct = furnish,
          .on_destruct = drop_contents,
          .allow_put = [](Pos, Name, int, const ItemStack& stack) -> int {
            // Returns how many may be put in: none of a basic item, unless in dev mode, and the
            // whole stack of others.
            return is_basic(stack) && !vars().dev_mode ? 0 : stack.count;
          },
      });
}

ItemDef mark(Name name, const char* description, Name group, int tier) {
  return {
      .description = cat(name, description),
      .groups = {{"not_in_creative_inventory", 1}, {group, 1}, {"dig_immediate", 3}},
      .draw = Draw::glasslike,
      .tiles = {tint("br_loot_area.png", tier_colors[tier])},
      .alpha = Alpha::clip,
      .light_passes = true,
      .sunlight_passes = true,
      .walkable = false,
      .pointable = vars().dev_mode,
      .fields = {_loot_tier(tier)},
  };
}

void register_marks(int tier) {
  const Name area = cat("br_core:loot_area_", tier), place = cat("br_core:loot_crate_", tier);
  ItemDef def = mark(area, "\nOffers a place to spawn loot", "clear_after_mapgen", tier);
  // Whatever its tier, an area drops the first one. A right click then steps through the tiers,
  // and after 4 comes 0 again.
  def.drop = "br_core:loot_area_0";
  def.on_rightclick = [tier](Pos pos, const Node& node, Object clicker) {
    if (is_protected(pos, clicker.name())) record_violation(pos, clicker.name());
    else swap_node(pos, {cat("br_core:loot_area_", (tier + 1) % tiers), node.byte});
  };
  register_node(area, def);
  register_node(place, mark(place, "", "init_loot_crate", tier));
  register_on_generate_node(place, loot_crate_init);
}

}  // namespace

void set_loot_table(int level, int tier, const CrateLootTable& table) { crate_loot->table[{level, tier}] = table; }
CrateLootTable get_loot_table_default() { return flashlight_table(200000); }
CrateLootTable get_loot_table(int level, int tier) {
  if (const auto found = crate_loot->table.find({level, tier}); found != crate_loot->table.end()) return found->second;
  // insert succeeds just the first time, so each level and tier is warned of once in a game.
  if (crate_loot->missing.insert({level, tier}).second)
    log_warning("No loot table for level ", level, ":", tier, "! Using default.");
  return get_loot_table_default();
}

Loot get_loot(int level, int tier, long long seed) {
  const CrateLootTable table = get_loot_table(level, tier);
  if (random_real() < table.chance_of_nothing) return {};
  std::vector<std::string> loot;
  int taken = 0;
  for (const CrateLootEntry& entry : table.items) {
    // Each entry draws with a seed of its own, counted up even when it is passed over. A rarity of
    // 1 always hits, and 20 hits once in twenty. An entry counts once towards max_items, however
    // many items it has.
    ++seed;
    if (taken >= table.max_items || Random(seed).next(1, entry.rarity) != 1) continue;
    ++taken;
    loot.insert(loot.end(), entry.items.begin(), entry.items.end());
  }
  return loot;
}

void give_loot(const Loot& loot, Inventory& to, long long seed) {
  if (!loot) return log_warning("no loot list found");
  const int size = to.size("main");
  for (const std::string& item : *loot)
    for (int k = 0; k < size; ++k) {
      // Slots count from 1. With 16 slots, a draw of 5 at k = 2 gives slot 8, and a draw of 16 at
      // k = 0 wraps round to slot 1. An item that meets full slots in all its tries is left out.
      const int slot = static_cast<int>((Random(seed + k + 394).next(1, size) + k) % size) + 1;
      if (!to.at("main", slot).empty()) continue;
      to.set("main", slot, item);
      break;
    }
}

bool place_loot_at(Pos pos, int level, int tier) {
  if (!vars().flags.loot_crates) {
    remove_node(pos);
    return false;
  }
  const CrateLootTable table = get_loot_table(level, tier);
  if (const int count = static_cast<int>(table.node_names.size()))
    swap_node(pos, {table.node_names[static_cast<std::size_t>(random_int(0, count - 1))]});
  if (table.on_generate && table.on_generate(pos, level, tier)) return true;
  // Worked out as a double, since three large coordinates multiplied don't fit an int. A crate at
  // 30, 2, 10 gets 600 / 3 = 200.
  const auto seed = static_cast<long long>(std::floor(static_cast<double>(pos.x) * pos.z * pos.y / 3));
  give_loot(get_loot(level, tier, seed), inventory(pos), seed);
  return true;
}

void loot_crate_init(Pos pos) {
  // Has to be read before set_node, which replaces the mark.
  const int tier = def_at(pos).fields[_loot_tier].value_or(0);
  set_node(pos, {crate});
  place_loot_at(pos, get_level(pos), tier);
}

void load_loot_sources() {
  register_crate(crate, "#756052", "#753", "#877263");
  register_crate("br_core:loot_crate_white", "#eee", "#ddd", "#fff");
  for (int tier = 0; tier < tiers; ++tier) register_marks(tier);
  // Here a flashlight is in one crate of 20, against one in 200000 by default.
  set_loot_table(167, 0, flashlight_table(20));
}

}  // namespace lumquist::br_core
