// Entities that carry a chest: a list "main" that players open, hoppers fill and that falls out when the entity goes.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_entity_invs {

inline constexpr Field<std::string> _inv_id{"_inv_id"};             // for its whole life; also names its form
inline constexpr Field<std::vector<std::string>> _items{"_items"};  // a text for each slot, while nobody looks
inline constexpr Field<int> _inv_size{"_inv_size"};
// For entities that keep their items elsewhere.
inline constexpr Field<Handler<std::vector<std::string>(Object)>> _kyr_entity_invs_load_items{
    "_kyr_entity_invs_load_items"};
inline constexpr Field<Handler<void(Object, const std::vector<std::string>&)>> _kyr_entity_invs_save_items{
    "_kyr_entity_invs_save_items"};

// Wraps the handlers of a registered entity, whose own saved data must be a serialised table, or "remove" for one that
// is dead. Mobs let their things fall in their on_die. `size` 0: it says so itself.
struct Options {
  int size = 0;
  bool no_rightclick = false, no_sneak = false;
};
void register_inv(Name entity, Text title, const Options& options);
Inventory* load_inv(Object entity, int size);  // nothing without an id
void save_inv(Object entity);
void drop_inv(Object entity);                                       // all that it holds falls out
std::optional<std::vector<std::string>> live_items(Object entity);  // nothing unless somebody uses it now
void show_inv_form(Object entity, Player player, const std::string& after_title = "");
bool is_looked_into(Object entity);

}  // namespace tarnwick::kyr_entity_invs
