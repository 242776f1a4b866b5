// kyr_smithing_table.cpp: its result always shows what lies in it would become.
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_armor/kyr_armor.h"
#include "kyr_formspec/kyr_formspec.h"
#include "kyr_smithing_table/kyr_smithing_table.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_tools/kyr_tools.h"
#include "kyr_util/containers.h"
#include "tt/tt.h"

namespace tarnwick::kyr_smithing_table {
namespace {

constexpr Name table = "kyr_smithing_table:table", netherite = "kyr_nether:netherite_ingot",
               hoe = "kyr_farming:hoe_netherite";
constexpr Name item_list = "upgrade_item", mineral_list = "mineral", template_list = "template",
               result_list = "upgraded_item";
constexpr const char* used_trims_key = "kyr_smithing_table:achievement_trims";

struct Mineral {
  Name item;
  const char* color;
};
// The second column is the colour name that upgrade_trimmed hands to kyr_armor::trim. Netherite is
// in the list too, so an ingot upgrades when there is no template and trims when there is one.
constexpr Mineral minerals[] = {
    {netherite, "netherite"},
    {"kyr_core:diamond", "diamond"},
    {"kyr_core:lapis", "lapis"},
    {"kyr_amethyst:amethyst_shard", "amethyst"},
    {"corvels:wire_00000000_off", "redstone"},
    {"kyr_core:iron_ingot", "iron"},
    {"kyr_core:gold_ingot", "gold"},
    {"kyr_copper:copper_ingot", "copper"},
    {"kyr_core:emerald", "emerald"},
    {"kyr_nether:quartz", "quartz"},
};
// Resolves both names before comparing, so an alias finds its mineral too. The pointer leads into
// the constant table; null means that the item is no mineral.
const Mineral* mineral_of(Name item) {
  const auto found = std::ranges::find(minerals, resolve(item), [](const Mineral& mineral) {
    return resolve(mineral.item);
  });
  return found == std::end(minerals) ? nullptr : found;
}

// Whoever has used all of these has trimmed a lot.
constexpr Name achievement_templates[] = {"kyr_armor:spire", "kyr_armor:snout", "kyr_armor:rib", "kyr_armor:ward",
    "kyr_armor:silence", "kyr_armor:vex", "kyr_armor:tide", "kyr_armor:wayfinder"};

// Goes by the item name alone. Armour with "_trimmed" in its name is refused, so a trim isn't laid
// over another.
bool takes_trim(const ItemStack& item) {
  const std::string name = item.name.str();
  return contains(name, "kyr_armor:") && !contains(name, "_trimmed");
}

// Works out the result anew from the three input slots. It must run after every change to them, or
// the result slot would offer something the inputs no longer pay for; on_put and take both call
// it.
void reset_upgraded_item(Pos pos) {
  Inventory& slots = inventory(pos);
  const ItemStack item = slots.get(item_list, 1), mineral = slots.get(mineral_list, 1),
                  pattern = slots.get(template_list, 1);
  Answer result;
  // A netherite upgrade needs an empty template slot; with a template in it, only trimming is
  // left.
  if (pattern.empty() && mineral.name == netherite) result = upgrade_item_netherite(item);
  if (takes_trim(item) && mineral_of(mineral.name) && kyr_armor::trims::is_template(pattern.name))
    result = upgrade_trimmed(item, mineral, pattern);
  // No result is written as an empty stack, which clears an earlier offer.
  slots.set(result_list, 1, result ? *result : ItemStack());
}

// Collects the templates a player has used as a serialized table in the player's metadata, with
// the template name as key and true as value. Using one template twice adds nothing.
void achieve_trims(Player player, Name pattern) {
  const std::string& name = player.name();
  kyr_achievements::unlock(name, "kyr:trim");
  // Leaves before reading the table if the big achievement is already there or the template isn't
  // one of the eight.
  if (has_achievement(name, "kyr:lots_of_trimming") ||
      std::ranges::find(achievement_templates, pattern) == std::end(achievement_templates))
    return;
  Value used = deserialize(player.meta().text(used_trims_key));
  used.set(pattern, true);
  // With seven stored and the eighth just set, all flags are true and the achievement is unlocked.
  // The table needn't be saved then, because the check above ends later calls early.
  if (std::ranges::all_of(achievement_templates, [&](Name each) { return used[each].flag(); }))
    kyr_achievements::unlock(name, "kyr:lots_of_trimming");
  else player.meta().set(used_trims_key, serialize(used));
}

// Runs for the result and for the inputs. Taking the result uses up one item from each input slot;
// taking an input only renews the offer.
void take(Pos pos, Name list, int, const ItemStack& stack, Player player) {
  if (list == result_list) {
    play_sound({"kyr_smithing_table_upgrade"}, {.pos = Vec(pos), .distance = 16}, true);
    Inventory& slots = inventory(pos);
    // An enchanted hoe has an item name of its own, so both names are compared. The achievements
    // come before the loop below because achieve_trims needs the template that is still in its
    // slot.
    if (stack.name == hoe || stack.name == kyr_enchanting::get_enchanted_itemstring(hoe))
      kyr_achievements::unlock(player.name(), "kyr:seriousDedication");
    else if (kyr_armor::is_trimmed(stack)) achieve_trims(player, slots.at(template_list, 1).name);
    for (const Name input : {item_list, mineral_list, template_list}) {
      // One item goes from each slot, whatever the stack size: 3 ingots become 2. After a
      // netherite upgrade the template slot is empty and passes through here as an empty stack.
      ItemStack left = slots.get(input, 1);
      left.take();
      slots.set(input, 1, left);
    }
  }
  // What is left may be enough for another result, or for none, and the slot must show which.
  reset_upgraded_item(pos);
}

// Decides what a slot accepts, not whether it leads to a result.
bool fits(Name list, const ItemStack& stack) {
  if (list == mineral_list) return mineral_of(stack.name);
  // This lets in anything from kyr_armor, boots for example. They give no result, because
  // reset_upgraded_item asks is_template as well.
  if (list == template_list) return contains(stack.name.str(), "kyr_armor");
  // The result list falls out here, so nothing can be laid into it.
  if (list != item_list) return false;
  const Fields& fields = stack.def().fields;
  return fields[_kyr_upgradable] || (fields[kyr_armor::_kyr_armor_element] && !kyr_armor::is_blacklisted(stack.name));
}

// Returns how many items may go in: the whole stack, or 0 for a protected place or an item that
// doesn't fit.
int allow_put(Pos pos, Name list, int, const ItemStack& stack, Player player) {
  if (kyr_util::check_position_protection(pos, player)) return 0;
  return fits(list, stack) ? stack.count : 0;
}

// Nothing moves from slot to slot.
int allow_move(Pos pos, Name, int, Name, int, int, Player player) {
  kyr_util::check_position_protection(pos, player);
  return 0;
}

std::string form() {
  using namespace kyr_formspec;
  // The listring text spells out list names that are constants elsewhere in this code; renaming a
  // list means changing it here too.
  return cat("form_version[4]size[11.75,10.425]", label(4, 0.7, S("Upgrade Gear")),
      "image[0.875,0.375;1.75,1.75;kyr_smithing_table_inventory_hammer.png]",
      slots("context", item_list, 1.625, 2.6, 1, 1), "image[3.5,2.6;1,1;kyr_anvils_inventory_cross.png]",
      slots("context", mineral_list, 5.375, 2.6, 1, 1), slots("context", template_list, 6.75, 2.6, 1, 1),
      get_itemslot_bg_v4(6.75, 2.6, 1, 1, 0, "kyr_smithing_table_inventory_trim_bg.png"),
      "image[8.1,2.6;1,1;kyr_anvils_inventory_arrow.png]", slots("context", result_list, 9.45, 2.6, 1, 1),
      player_slots(),
      "listring[context;upgrade_item]listring[current_player;main]listring[context;mineral]"
      "listring[current_player;main]listring[context;upgraded_item]listring[current_player;main]"
      "listring[current_player;main]listring[context;upgrade_item]");
}

void load() {
  const Tile side = "kyr_smithing_table_side.png";
  register_node(table,
      ItemDef{
          .description = S("Smithing table"),
          .groups = {{"pickaxey", 2}, {"deco_block", 1}},
          .sounds = kyr_sounds::node_sound_metal_defaults(),
          .tiles = {"kyr_smithing_table_top.png", "kyr_smithing_table_bottom.png", side, side, side,
              "kyr_smithing_table_front.png"},
          .on_construct =
              [](Pos pos) {
                // The form is stored with the node when it is placed, so a later change to form()
                // doesn't by itself reach tables that already stand.
                meta(pos).set("formspec", form());
                for (const Name list : {item_list, mineral_list, template_list, result_list})
                  inventory(pos).set_size(list, 1);
              },
          // The result was never there.
          .after_dig =
              [](Pos pos, const Node&, const OldMeta& old) {
                // The node is gone by now, so the contents come from its old metadata.
                kyr_util::scatter(pos, old, {item_list, mineral_list, template_list});
              },
          .allow_move = allow_move,
          .allow_put = allow_put,
          .allow_take =
              [](Pos pos, Name, int, const ItemStack& stack, Player player) {
                return kyr_util::check_position_protection(pos, player) ? 0 : stack.count;
              },
          .on_put = [](Pos pos) { reset_upgraded_item(pos); },
          .on_take = take,
          .fields = {_kyr_hardness(2.5), _kyr_blast_resistance(2.5),
              _doc_items_longdesc(S(
                  "At a smithing table, a netherite ingot turns diamond tools and armor into netherite "
                  "ones. A smithing template and a precious material trim armor.")),
              on_blast([](Pos pos, double, bool drops) {
                // The result is left out here as well; dropping it beside its inputs would double
                // them.
                kyr_util::blow_up(pos, drops, {item_list, mineral_list, template_list});
              })},
      });
  constexpr Name i = "kyr_core:iron_ingot", w = "group:wood";
  register_shaped(table, {{i, i, ""}, {w, w, ""}, {w, w, ""}});
  register_fuel(table, 15);
}

const Module module{
    "kyr_smithing_table", {.needs = {"kyr_formspec", "kyr_sounds", "kyr_util", "kyr_armor", "kyr_achievements"}}, load};

}  // namespace

// Works on its own copy of the stack, so the caller's slot keeps the diamond item until the result
// is taken. Empty stacks, unknown items and those without _kyr_upgradable give nothing.
Answer upgrade_item_netherite(ItemStack stack) {
  const ItemDef* def = stack.empty() ? nullptr : find_item(stack.name);
  if (!def || !def->fields[_kyr_upgradable]) return {};
  // The new name comes from the old one: "kyr_tools:pick_diamond" becomes
  // "kyr_tools:pick_netherite".
  const Name now = replace_all(stack.name.str(), "diamond", "netherite");
  // A name without "diamond" comes out unchanged; with _kyr_upgrade_item set, that counts as no
  // upgrade.
  if (def->fields[_kyr_upgrade_item] && now == stack.name) return {};
  // Changes the item within the same stack, so that wear and a given name survive.
  kyr_enchanting::turn_into(stack, now);
  return stack;
}

// Takes the trim name from the template: "kyr_armor:vex" gives "vex". It doesn't check its input;
// a mineral that isn't in the table gives an empty colour, so callers test first, as
// reset_upgraded_item does.
ItemStack upgrade_trimmed(ItemStack stack, const ItemStack& mineral, const ItemStack& pattern) {
  const Mineral* color = mineral_of(mineral.name);
  kyr_armor::trim(stack, replace_all(pattern.name.str(), "kyr_armor:", ""), color ? color->color : "");
  // The description has to be renewed after the trim, since it is built from what the stack holds.
  tt::reload_itemstack_description(stack);
  return stack;
}

bool is_smithing_mineral(Name item) { return mineral_of(item); }

}  // namespace tarnwick::kyr_smithing_table
