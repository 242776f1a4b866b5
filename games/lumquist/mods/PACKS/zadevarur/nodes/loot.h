// Crates with things to find, filled when their land comes into being. The same place always holds the same.
#pragma once
#include "lumquist.h"

namespace lumquist::br_core {

struct CrateLootEntry {
  std::vector<std::string> items;  // all of them together
  int rarity = 1;                  // once in so many crates
};
struct CrateLootTable {
  std::vector<Name> node_names{};                         // crates, one of which is taken; none = it stays as it is
  Handler<bool(Pos, int level, int tier)> on_generate{};  // true leaves the crate empty
  int max_items = 9999;                                   // entries
  double chance_of_nothing = 0;
  std::vector<CrateLootEntry> items{};
};
void set_loot_table(int level, int tier, const CrateLootTable& table);
CrateLootTable get_loot_table(int level, int tier);  // the default one where none was set
CrateLootTable get_loot_table_default();

using Loot = std::optional<std::vector<std::string>>;  // item strings; nothing = chance has denied it
Loot get_loot(int level, int tier, long long seed);
void give_loot(const Loot& loot, Inventory& to, long long seed);  // into the list "main"
bool place_loot_at(Pos pos, int level, int tier);                 // false: there are no crates in this world
void loot_crate_init(Pos pos);                                    // makes a crate of its mark

inline constexpr Field<int> _loot_tier{"_loot_tier"};  // of marks

}  // namespace lumquist::br_core
