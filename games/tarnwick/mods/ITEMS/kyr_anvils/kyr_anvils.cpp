// kyr_anvils.cpp: anvils repair, merge enchantments and give names. They wear in three stages, by use and by falling.
#include "doc/doc.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_falling_nodes/kyr_falling_nodes.h"
#include "kyr_formspec/kyr_formspec.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_tools/kyr_tools.h"
#include "kyr_util/containers.h"
#include "screwdriver/screwdriver.h"
#include "tt/tt.h"

namespace tarnwick::kyr_anvils {
namespace {

constexpr int MAX_NAME_LENGTH = 35, MAX_WEAR = 65535, SAME_TOOL_REPAIR_BOOST = 7865;
// Entry n - 1 is the wear that n pieces take away, in steps of a quarter. The last equals
// MAX_WEAR, so four pieces mend any tool.
constexpr int MATERIAL_TOOL_REPAIR_BOOST[] = {16384, 32768, 49152, 65535};  // for 1 to 4 pieces of the material
constexpr Name stages[] = {"kyr_anvils:anvil", "kyr_anvils:anvil_damage_1", "kyr_anvils:anvil_damage_2"};
// The name in the field. Until somebody types one, it is that of what lies in the anvil.
constexpr const char *name_key = "set_name", *typed_key = "name_is_typed";

bool is_tool(const ItemStack& stack) { return stack.def().kind == ItemKind::tool; }
// Null for whatever is no tool; callers test for null before they look into the list.
const List<Name>* materials_of(const ItemStack& tool) {
  return is_tool(tool) ? tool.def().fields[_repair_material] : nullptr;
}

// Which input is repaired: 1 or 2, 0 = neither.
int find_tool(const ItemStack& a, const ItemStack& b) {
  const List<Name>* for_a = materials_of(a);
  const List<Name>* for_b = materials_of(b);
  // A material listed by its exact name decides first, in whichever slot it lies. Failing that,
  // the first input with a list of materials counts as the tool, so the answer does not prove that
  // the other input fits: repair() still checks that with matches().
  if (for_a && std::ranges::find(*for_a, b.name) != for_a->end()) return 1;
  if (for_b && std::ranges::find(*for_b, a.name) != for_b->end()) return 2;
  if (for_a) return 1;
  return for_b ? 2 : 0;
}

// Counts pieces until the wear is covered or the stack is used up. Wear 40000 is above 16384 and
// 32768 but not above 49152, so three pieces go, and five ingots leave two. With wear 60000 and
// two ingots it stops at two.
int get_consumed_materials(const ItemStack& tool, const ItemStack& material) {
  int used = 0;
  for (const int repaired : MATERIAL_TOOL_REPAIR_BOOST) {
    if (used == material.count) break;
    ++used;
    if (tool.wear <= repaired) break;
  }
  return used;
}

// The repaired tool, or nothing.
ItemStack repair(ItemStack tool, const ItemStack& material) {
  const List<Name>* materials = materials_of(tool);
  // An unworn tool gives nothing, so no material can be wasted on it. The material must not be an
  // empty stack, as the count of pieces less one is the index below; merge() is only called with
  // both inputs filled.
  if (!materials || !matches(material.name, *materials) || tool.wear <= 0) return {};
  // Wear 60000 with two pieces becomes 60000 - 32768 = 27232. More repair than wear ends at 0.
  tool.wear = std::max(0, tool.wear - MATERIAL_TOOL_REPAIR_BOOST[get_consumed_materials(tool, material) - 1]);
  return tool;
}

ItemStack merge(ItemStack a, const ItemStack& b) {
  // Enchantments go first; only when they can't be combined is the other input tried as material.
  // The stack a is a copy, so the input in the anvil stays as it is until the output is taken.
  if (kyr_enchanting::combine(a, b)) {
    // Adds up the durability left in both and a boost: wear 50000 and 40000 give 50000 + 40000 -
    // 65535 - 7865 = 16600. A book is no tool, so with one the wear of a stays.
    if (is_tool(a) && is_tool(b)) a.wear = std::clamp(a.wear + b.wear - MAX_WEAR - SAME_TOOL_REPAIR_BOOST, 0, MAX_WEAR);
    return a;
  }
  switch (find_tool(a, b)) {
    case 1: return repair(a, b);
    case 2: return repair(b, a);
    default: return {};
  }
}

// Works out the output afresh from both inputs and the typed name. The output is a preview:
// nothing is paid here, that happens in taken() and moved(). With both inputs empty the output
// becomes empty too.
void update_anvil_slots(Pos pos) {
  Inventory& own = inventory(pos);
  const ItemStack a = own.get("input", 1), b = own.get("input", 2);
  const bool only_rename = a.empty() || b.empty();
  const ItemStack& only = a.empty() ? b : a;
  ItemStack result = only_rename ? only : merge(a, b);
  const std::string own_name = std::as_const(result).meta().text("name");
  // Until a name is typed, the field follows the item, so the form shows its present name and
  // submitted() can tell whether the text was changed.
  if (!meta(pos).whole(typed_key)) meta(pos).set(name_key, own_name);
  const std::string& name = meta(pos).text(name_key);
  // With a single input the name is all that can change, so an unchanged name gives no output. A
  // repair or merge is offered without a new name as well.
  if (group(result.name, "no_rename") == 1 || (only_rename && name == own_name)) result.clear();
  if (!result.empty()) {
    // An empty typed name differs from a given one too, and so takes the name off the item.
    if (name != own_name) result.meta().set("name", name);
    tt::reload_itemstack_description(result);
    result.count = std::min(result.count, result.stack_max());
  }
  own.set("output", 1, result);
}

// A typed name is for what lies in the anvil now: whatever comes next keeps its own.
void forget_name(Pos pos) {
  meta(pos).remove(typed_key);
  meta(pos).remove(name_key);
}

std::string form() {
  using namespace kyr_formspec;
  // The field is filled from the metadata of the node under name_key, so one form text serves all
  // anvils and need not be set again when the name changes.
  return cat("form_version[4]size[11.75,10.425]", label(4.125, 0.75, S("Repair and Name")),
      "image[0.875,0.375;1.75,1.75;kyr_anvils_inventory_hammer.png]field[4.125,1;7.25,1;name;;${", name_key,
      "}]focus[name]", "field_close_on_enter[name;false]field_enter_after_edit[name;true]",
      slots("context", "input", 1.625, 2.6, 1, 1), "image[3.5,2.6;1,1;kyr_anvils_inventory_cross.png]",
      slots("context", "input", 5.375, 2.6, 1, 1, 1), "image[6.75,2.6;2,1;kyr_anvils_inventory_arrow.png]",
      slots("context", "output", 9.125, 2.6, 1, 1), player_slots(),
      "listring[context;output]listring[current_player;main]listring[context;input]listring[current_player;main]");
}

void play(Pos pos, const Sound& sound) { play_sound(sound, {.pos = Vec(pos), .distance = 16}, true); }
// Only the inputs are dropped. The output has not been paid for, and dropping it as well would
// double the items.
void drop_anvil_items(Pos pos, const OldMeta& old) { kyr_util::scatter(pos, old, {"input"}); }

// The name of the anvil is passed in because the node at pos has already been swapped or removed
// by then. A destroyed anvil bursts from nearly its whole volume, a damaged one sheds smaller
// pieces from its lowest quarter.
void spray(Pos pos, Name anvil, bool destroyed) {
  Particles pieces{.acceleration = Vec{0, -9.81, 0}, .seconds = 0.1, .collides = true, .node = anvil};
  const auto box = [](Vec low, Vec high) { return Range{low, high}; };
  if (destroyed) {
    pieces.amount = random_int(20, 30);
    pieces.pos = box(pos + Vec{-0.4, -0.4, -0.4}, pos + Vec{0.4, 0.4, 0.4});
    pieces.velocity = box({-0.5, -0.1, -0.5}, {0.5, 0.2, 0.5});
    pieces.life = {0.2, 0.65};
    pieces.size = {0.8, 1.2};
  } else {
    pieces.amount = 30;
    pieces.pos = box(pos + Vec{-0.5, -0.5, -0.5}, pos + Vec{0.5, -0.25, 0.5});
    pieces.velocity = box({-0.5, 0.05, -0.5}, {0.5, 0.3, 0.5});
    pieces.life = {0.1, 0.5};
    pieces.size = {0.4, 0.5};
  }
  add_spawner(pieces);
}

// By one stage.
void damage_anvil(Pos pos) {
  const Name anvil = node_name(pos);
  const auto stage = std::ranges::find(stages, anvil);
  // Whatever else stands there by now is left alone.
  if (stage == std::end(stages)) return;
  const Sounds sounds = kyr_sounds::node_sound_metal_defaults();
  const bool breaks = stage + 1 == std::end(stages);
  if (breaks) {
    // The metadata has to be copied and the inputs dropped before remove_node, which takes the
    // inventory away with the node.
    drop_anvil_items(pos, copy_meta(pos));
    play(pos, sounds.dug);
    remove_node(pos);
  } else {
    // The next entry of stages. swap_node keeps the metadata, so the inputs, the form and a typed
    // name stay.
    swap_node(pos, {stage[1]});
    play(pos, sounds.dig);
  }
  spray(pos, anvil, breaks);
  // What rested on the anvil can fall only after the node is gone, so this comes last.
  if (breaks) check_falling(pos.above());
}
void damage_anvil_by_using(Pos pos) {
  if (random_int(1, 100) <= 12) damage_anvil(pos);
}
void damage_anvil_by_falling(Pos pos, double depth) {
  // Each block of depth adds 5 percent: a fall of 3 has a chance of 15 percent, from 20 on it is
  // certain, and a depth of 1 does nothing.
  if (depth > 1 && random_int(1, 100) <= 5 * depth) damage_anvil(pos);
}

// Runs when a stack has already left the list. Taking an input only renews the preview; taking the
// output is what pays the inputs.
void taken(Pos pos, Name list, int, const ItemStack& stack) {
  Inventory& own = inventory(pos);
  if (list != "output") {
    // While one input still lies there, the typed name stays with it.
    if (own.empty("input")) forget_name(pos);
    return update_anvil_slots(pos);
  }
  const ItemStack a = own.get("input", 1), b = own.get("input", 2);
  // 0 when only a name was given, or when neither input has a repair material.
  const int tool = a.empty() || b.empty() ? 0 : find_tool(a, b);
  if (tool) {
    ItemStack left = tool == 1 ? b : a;
    // The tool is still unrepaired here, so this gives the same number of pieces as the preview
    // did. In a merge the other input is a single item, so the count stops at one and it is used
    // up.
    left.take(get_consumed_materials(tool == 1 ? a : b, left));
    // 3 - tool is the other slot: 2 for 1 and 1 for 2. The tool is used up here, and the rest of
    // the material is then put into its slot.
    kyr_util::use_inputs(pos, 1, 3 - tool);
    own.set("input", 3 - tool, left);
  } else {
    // Naming costs as many items as were taken: 10 out of 64 leave 54. Otherwise one of each input
    // goes.
    kyr_util::use_inputs(pos, a.empty() || b.empty() ? stack.count : 1);
  }
  // If only part of the stack was taken, the rest can still be had under the typed name.
  if (own.empty("output")) forget_name(pos);
  // Has to come after the payment: if the anvil breaks, it drops its inputs, and these must no
  // longer include what was used.
  damage_anvil_by_using(pos);
}

void moved(Pos pos, Name from, int, Name to, int to_slot, int count) {
  // Moving the output back into an input slot is a use like taking it, and is paid from the
  // inputs. The slot it went to is handed on, so that the result itself is not used up.
  const bool uses = from == "output" && to == "input";
  if (uses) {
    kyr_util::use_inputs(pos, count, to_slot);
    forget_name(pos);
  }
  update_anvil_slots(pos);
  if (uses) damage_anvil_by_using(pos);
}

void submitted(Pos pos, const FormFields& fields, Player player) {
  if (kyr_util::check_position_protection(pos, player)) return;
  const std::string* name = fields.find("name");
  if (!name) return;
  // Line breaks are gone before the text is cut, and a name of nothing but blanks counts as no
  // name.
  std::string typed = cut_text(typed_line(*name), MAX_NAME_LENGTH);
  if (trim(typed).empty()) typed.clear();
  if (typed == meta(pos).text(name_key)) return;  // they have pressed something else
  meta(pos).set(name_key, typed);
  // Must be set before the update, which would otherwise overwrite the typed name with that of the
  // item.
  meta(pos).set(typed_key, true);
  update_anvil_slots(pos);
}

constexpr const char* longdesc =
    "At an anvil, tools and armor are repaired and items get names of their own. It wears "
    "out in time, and hurts whoever it falls on.";
constexpr const char* usagehelp =
    "Rightclick the anvil to open it: there are two input slots on the left and one output slot on the right.\n"
    "To name items, leave one input slot empty, type the name, press Enter and take the named items from the output "
    "slot.\n"
    "There are two ways to repair: two tools of the same kind with different enchantments become one that has the "
    "enchantments and the durability of both. Or lay the material of the tool beside it: each piece restores a "
    "quarter, and at most four pieces are used.\n"
    "Armor counts as a tool. You can repair and name an item in one step.\n"
    "An anvil is undamaged, slightly damaged or very damaged. Each use damages it with a chance of 12%, and so may a "
    "fall of more than one block. A very damaged anvil breaks.";

// Measured from the middle of the node, so -8 to 8 spans it fully.
constexpr Box sixteenths(int x0, int y0, int z0, int x1, int y1, int z1) {
  return {x0 / 16.0, y0 / 16.0, z0 / 16.0, x1 / 16.0, y1 / 16.0, z1 / 16.0};
}

void register_anvils() {
  const Boxes around{sixteenths(-8, -8, -6, 8, 8, 6)};
  ItemDef def{
      .sounds = kyr_sounds::node_sound_metal_defaults(),
      .draw = Draw::boxes,
      .alpha = Alpha::opaque,
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .sunlight_passes = true,
      .ground_content = false,
      .node_box = {sixteenths(-6, -8, -6, 6, -4, 6), sixteenths(-5, -4, -4, 5, -3, 4), sixteenths(-4, -3, -2, 4, 2, 2),
          sixteenths(-8, 2, -5, 8, 8, 5)},
      .selection_box = around,
      .collision_box = around,
      .on_construct =
          [](Pos pos) {
            // Two inputs and one output; the code above relies on these sizes and counts slots
            // from 1.
            inventory(pos).set_size("input", 2);
            inventory(pos).set_size("output", 1);
            meta(pos).set("formspec", form());
          },
      .after_dig = [](Pos pos, const Node&, const OldMeta& old) { drop_anvil_items(pos, old); },
      .on_fields = submitted,
      .on_move = moved,
      .on_put = update_anvil_slots,
      .on_take = taken,
      .fields = {_kyr_hardness(5), _kyr_blast_resistance(1200),
          on_blast([](Pos pos, double, bool drops) { kyr_util::blow_up(pos, drops, {"input"}); }),
          _tt_help(S("Repair and rename items")), on_rotate(screwdriver::rotate_simple),
          kyr_falling_nodes::_kyr_after_falling(damage_anvil_by_falling)},
  };
  // Done before the loop, so that the copies for all three stages carry it.
  kyr_util::guard_workstation(def);
  const Text descriptions[] = {S("Anvil"), S("Slightly Damaged Anvil"), S("Very Damaged Anvil")};
  for (int i = 0; i < 3; ++i) {
    ItemDef anvil = def;
    anvil.description = descriptions[i];
    // The group anvil is 1 to 3 by stage, and the load action below finds all stages by it.
    anvil.groups = {{"pickaxey", 1}, {"falling_node", 1}, {"falling_node_damage", 1}, {"crush_after_fall", 1},
        {"deco_block", 1}, {"anvil", i + 1}};
    const Tile top = cat("kyr_anvils_anvil_top_damaged_", i, ".png^[transformR90");
    anvil.tiles = {top, "kyr_anvils_anvil_base.png", "kyr_anvils_anvil_side.png"};
    if (i == 0) {
      anvil.fields.add(_doc_items_longdesc(S(longdesc)));
      anvil.fields.add(_doc_items_usagehelp(S(usagehelp)));
    } else {
      // Worn stages have no help page of their own but lead to that of the undamaged anvil.
      anvil.fields.add(_doc_items_create_entry(false));
      doc::add_entry_alias("nodes", stages[0], "nodes", stages[i]);
    }
    register_node(stages[i], anvil);
  }
}

void load() {
  register_anvils();
  constexpr Name b = "kyr_core:ironblock", i = "kyr_core:iron_ingot";
  register_shaped(stages[0], {{b, b, b}, {"", i, ""}, {i, i, i}});
  // The form is stored in the metadata of each anvil when it is built, so anvils that already
  // stand in a world need it written again.
  register_load_action({
      .name = "kyr_anvils:update_formspec_0_60_0",
      .label = "Update anvil formspecs (0.60.0)",
      .nodes = {"group:anvil"},
      .action = [](Pos pos) { meta(pos).set("formspec", form()); },
  });
}

const Module module{"kyr_anvils",
    {
        .needs = {"kyr_enchanting", "kyr_formspec", "kyr_sounds", "kyr_util", "doc", "screwdriver"},
    },
    load};

}  // namespace
}  // namespace tarnwick::kyr_anvils
