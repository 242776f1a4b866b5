// What every module of this game starts from: the engine, and the fields that definitions share.
#pragma once
#include "engine/module_api.h"

namespace tarnwick {
using namespace engine;

// How long a node takes to dig; -1 = can't be dug, 0 = at once.
inline constexpr Field<double> _kyr_hardness{"_kyr_hardness"};
inline constexpr Field<double> _kyr_blast_resistance{"_kyr_blast_resistance"};

// What a tool digs: how fast, up to which level of the group it harvests (0 = none),
// and for how many uses (0 = for ever).
struct ToolDigGroup {
  Name group;
  Default<1.0> speed;
  Maybe<int> level;
  int uses;
};
inline constexpr Field<List<ToolDigGroup>> _kyr_diggroups{"_kyr_diggroups"};

// Drops in place of the usual ones: the node itself, or item strings.
struct OtherDrop {
  bool itself;
  List<Text> items;
  OtherDrop(bool itself) : itself(itself), items() {}
  OtherDrop(List<Text> items) : itself(false), items(items) {}
  OtherDrop(std::initializer_list<Text> items) : itself(false), items(items) {}
};
inline constexpr Field<OtherDrop> _kyr_shears_drop{"_kyr_shears_drop"};
inline constexpr Field<OtherDrop> _kyr_silk_touch_drop{"_kyr_silk_touch_drop"};
inline constexpr Field<List<Text>> _wex_crushing_drop{"_wex_crushing_drop"};
// With the fortune enchantment at level L: either a number of items drawn evenly, or a drop table for each level.
struct FortuneDrop {
  bool discrete_uniform_distribution;
  List<Text> items;
  int min_count, max_count;
  Default<1> factor;
  int cap;  // 0 = none
  Maybe<double> chance;
  Handler<double(int level)> get_chance;
  bool multiply;                    // the drops so far instead of the items
  bool override_;                   // nothing drops when the chance isn't met
  List<Drop> levels;                // for the levels 1, 2, 3, ...
  List<Text> drop_without_fortune;  // added in any case
};
inline constexpr Field<FortuneDrop> _kyr_fortune_drop{"_kyr_fortune_drop"};

// Help texts. Without a description or entry name an item has no entry.
inline constexpr Field<Text> _doc_items_longdesc{"_doc_items_longdesc"};
inline constexpr Field<Text> _doc_items_usagehelp{"_doc_items_usagehelp"};
inline constexpr Field<Text> _doc_items_entry_name{"_doc_items_entry_name"};
inline constexpr Field<Text> _doc_items_image{"_doc_items_image"};
inline constexpr Field<int> _doc_items_create_entry{"_doc_items_create_entry"};  // false: no entry of its own
inline constexpr Field<int> _doc_items_hidden{"_doc_items_hidden"};              // false: shown from the start
inline constexpr Field<Text> _doc_items_durability{"_doc_items_durability"};     // in place of the computed one
inline constexpr Field<Text> _tt_help{"_tt_help"};                               // a line of the tooltip

// Answers true when it did everything itself: the igniter then lights nothing.
inline constexpr Field<Handler<bool(Object user, const Pointed&)>> _on_ignite{"_on_ignite"};
// True when the bone meal did something.
inline constexpr Field<Handler<bool(ItemStack&, Object user, const Pointed&)>> _on_bone_meal{"_on_bone_meal"};
// One item of its stack, used by a dispenser on the place in front of it. Nothing = used up; else what is left of it.
inline constexpr Field<Handler<Answer(ItemStack&, Pos dispenser, Pos front, const Node& front_node, Pos direction)>>
    _on_dispense{"_on_dispense"};
inline constexpr Field<bool> _dispense_into_walkable{"_dispense_into_walkable"};
// In place of the node's removal when it is blown up.
inline constexpr Field<Handler<void(Pos, double strength, bool drops)>> on_blast{"on_blast"};
// The rotation tool asks: true = the handler has turned the node itself, false = it may not be turned, nothing = the
// tool may write the new byte. An empty handler also refuses.
inline constexpr Field<Handler<std::optional<bool>(Pos, const Node&, Object user, int mode, int new_byte)>> on_rotate{
    "on_rotate"};
inline constexpr Field<Handler<void(Pos)>> after_rotate{"after_rotate"};

// Entities: what kind of thing they are, and what others need to know of them.
inline constexpr Field<bool> is_mob{"is_mob"};
inline constexpr Field<double> health{"health"};         // a mob's own
inline constexpr Field<std::string> nametag{"nametag"};  // given by a player
inline constexpr Field<Text> description{"description"};
inline constexpr Field<bool> _is_arrow{"_is_arrow"}, _is_fireball{"_is_fireball"};
inline constexpr Field<Object> _source_object{"_source_object"};  // who shot or threw it
inline constexpr Field<bool> tnt_knockback{"tnt_knockback"};      // explosions push it

// Soils and what lies on them.
inline constexpr Field<Name> _kyr_snowed{"_kyr_snowed"};
inline constexpr Field<Name> _kyr_snowless{"_kyr_snowless"};
inline constexpr Field<Name> _kyr_falling_node_alternative{"_kyr_falling_node_alternative"};
inline constexpr Field<double> _kyr_saturation{"_kyr_saturation"};
inline constexpr Field<bool> _kyr_toollike_wield{"_kyr_toollike_wield"};

}  // namespace tarnwick
