// kyr_grindstone.cpp: what comes out of its two inputs. Curses stay; for all other enchantments there is experience.
#include "kyr_grindstone/kyr_grindstone.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_experience/kyr_experience.h"
#include "kyr_formspec/kyr_formspec.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/containers.h"

namespace tarnwick::kyr_grindstone {
namespace {

// Wear counts upwards: 0 is a new tool, and this is the most that a stack can carry.
constexpr int MAX_WEAR = 65535;
constexpr Name grindstone = "kyr_grindstone:grindstone";

bool is_tool(const ItemStack& stack) { return stack.def().kind == ItemKind::tool; }
// An id that isn't registered counts as no curse.
bool is_curse(Name id) {
  const kyr_enchanting::Enchantment* enchantment = kyr_enchanting::find_enchantment(id);
  return enchantment && enchantment->curse;
}

// Whether a single input gives a result. Plain items don't, so the output stays empty for them.
bool can_be_ground(const ItemStack& stack) {
  return kyr_enchanting::is_enchanted(stack.name) && (is_tool(stack) || stack.name == kyr_enchanting::enchanted_book);
}
// The stack without its enchantments, but for its own curses and those of the other one.
ItemStack ground(ItemStack stack, const ItemStack& other = {}) {
  // Both sets are read before anything is cleared, as the stack loses its own in the next step.
  const kyr_enchanting::Enchantments
      own = kyr_enchanting::get_enchantments(stack),
      others = kyr_enchanting::get_enchantments(other);
  kyr_enchanting::set_enchantments(stack, {});
  // Has to be asked before turn_into(), which changes the name it looks at. Books are a case of
  // their own: cutting the suffix would give "kyr_enchanting:book", while the plain book has a
  // name from another module.
  const bool is_book = stack.name == kyr_enchanting::enchanted_book;
  kyr_enchanting::turn_into(stack, is_book ? kyr_enchanting::book : remove_enchant_name(stack));
  // A curse put back makes the item an enchanted one again, so a cursed pick ends as
  // "pick_iron_enchanted" with nothing but the curse.
  for (const kyr_enchanting::Enchantments& all : {own, others})
    for (const auto& [id, level] : all)
      if (is_curse(id)) stack = kyr_enchanting::enchant(stack, id, level);
  return stack;
}

// The second one is used up, so nothing may lie in it.
ItemStack repaired(ItemStack a, const ItemStack& b) {
  // Names are compared without enchantment, so a plain pick goes with an enchanted one of the same
  // kind. An empty result means that the two don't fit together.
  if (!is_tool(a) || !is_tool(b) || remove_enchant_name(a) != remove_enchant_name(b) || group(b.name, "disable_repair"))
    return {};
  // What is left of both tools is added up, with 5% on top for the second. Two picks with a wear
  // of 40000 have 25535 + 1.05 * 25535 = 52346.75 left, which makes a wear of 13188. If more is
  // left than a new tool has, the wear would be negative, and the clamp makes it 0.
  const double left = MAX_WEAR - a.wear + 1.05 * (MAX_WEAR - b.wear);
  a.count = 1;
  a.wear = std::clamp(static_cast<int>(std::lround(MAX_WEAR - left)), 0, MAX_WEAR);
  return ground(a, b);
}

// Works out the output anew from both inputs, and has to run after each change to them. The output
// is just a preview: nothing is used up until it is taken. With no match the result stays empty
// and clears what lay there.
void update_output(Pos pos) {
  Inventory& own = inventory(pos);
  const ItemStack a = own.get("input", 1), b = own.get("input", 2);
  ItemStack result;
  if (!a.empty() && !b.empty()) result = repaired(a, b);
  else if (const ItemStack& only = a.empty() ? b : a; can_be_ground(only)) result = ground(only);
  own.set("output", 1, result);
}

// One roll of 7 to 13 for each enchantment, times its level: efficiency 3 gives 21 to 39. Curses
// stay on the item and so pay nothing.
int experience_of(const ItemStack& stack) {
  int xp = 0;
  for (const auto& [id, level] : kyr_enchanting::get_enchantments(stack))
    if (level > 0 && !is_curse(id)) xp += random_int(7, 13) * level;
  return xp;
}

// Taking from an input merely changes the preview; taking the output is what completes the work.
void taken(Pos pos, Name list, int, const ItemStack& stack) {
  if (list != "output") return update_output(pos);
  const Inventory& own = inventory(pos);
  // Copies, made before use_inputs() takes the items away, because the experience is reckoned from
  // their enchantments.
  const ItemStack a = own.get("input", 1), b = own.get("input", 2);
  const int xp = experience_of(a) + experience_of(b);
  // A single input is used up by as many as were taken. With two, one of each goes, as a repaired
  // tool comes singly.
  kyr_util::use_inputs(pos, a.empty() || b.empty() ? stack.count : 1);
  if (xp > 0) kyr_experience::throw_xp(pos, xp);
}

// The order of the list rings at the end steers clicks with shift: from the output to the player,
// from the player to the inputs, and from there back to the player.
std::string form() {
  using namespace kyr_formspec;
  return cat("form_version[6]size[11.75,10.425]", label(0.375, 0.375, S("Repair & Disenchant")),
      "background9[2.375,0.95;3.5,3.5;grindstone_gui_9.png;false;8]", slots("context", "input", 3.625, 1.125, 1, 2),
      "image[6.375,1.75;2,1;gui_crafting_arrow.png]", slots("context", "output", 8.875, 1.75, 1, 1, 0, 0.2),
      player_slots(),
      "listring[context;output]listring[current_player;main]listring[context;input]listring[current_player;main]");
}

constexpr const char* longdesc =
    "Grindstone disenchants tools and armour except for curses, and repairs two items of "
    "the same type. It is also the weapon smith's work station.";
constexpr const char* usagehelp =
    "To use the grindstone, rightclick it, Two input slots (on the left) and a single output slot.\n"
    "To disenchant an item place enchanted item in one of the input slots and take the disenchanted item from the "
    "output.\n"
    "To repair a tool you need a tool of the same type and material, put both items in the input slot and the output "
    "slot will combine two items durabilities with 5% bonus.\n"
    "If both items have enchantments the player will get xp from both items from the disenchant.\n"
    "Curses cannot be removed and will be transferred to the new repaired item, if both items have a different curse "
    "the curses will be combined.";

void load() {
  // The stone in the middle, a bearing on either side, and under each a leg that reaches the floor
  // at -0.5.
  const Boxes shape{
      {-0.25, -0.25, -0.375, 0.25, 0.5, 0.375},
      {-0.375, -0.0625, -0.1875, -0.25, 0.3125, 0.1875},
      {0.25, -0.0625, -0.1875, 0.375, 0.3125, 0.1875},
      {0.25, -0.5, -0.125, 0.375, -0.0625, 0.125},
      {-0.375, -0.5, -0.125, -0.25, -0.0625, 0.125},
  };
  const Tile top = "grindstone_top.png", side = "grindstone_side.png", front = "grindstone_front.png";
  // On destruction just the inputs are scattered. The output is made of them, so dropping it too
  // would double the items.
  ItemDef def{
      .description = S("Grindstone"),
      .groups = {{"pickaxey", 1}, {"deco_block", 1}},
      .sounds = kyr_sounds::node_sound_stone_defaults(),
      .draw = Draw::boxes,
      .tiles = {top, top, side, side, front, front},
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .node_box = shape,
      .selection_box = shape,
      .collision_box = shape,
      .on_construct =
          [](Pos pos) {
            inventory(pos).set_size("input", 2);
            inventory(pos).set_size("output", 1);
            meta(pos).set("formspec", form());
          },
      .on_destruct = [](Pos pos) { kyr_util::scatter(pos, copy_meta(pos), {"input"}); },
      .on_rightclick =
          [](Pos pos, const Node&, Object clicker) {
            if (!clicker.is_player() || !Player(clicker).holds(Key::sneak)) update_output(pos);
          },
      .on_move =
          [](Pos pos, Name from, int, Name, int to_slot, int count) {
            // Moving the output completes the work as taking it does, so the inputs are used up
            // first and the preview is then made from what remains.
            if (from == "output") kyr_util::use_inputs(pos, count, to_slot);
            update_output(pos);
          },
      .on_put = update_output,
      .on_take = taken,
      .fields = {_kyr_hardness(2), _kyr_blast_resistance(6), _tt_help(S("Used to disenchant/fix tools")),
          _doc_items_longdesc(S(longdesc)), _doc_items_usagehelp(S(usagehelp))},
  };
  // Changes the definition, and therefore has to come before it is registered.
  kyr_util::guard_workstation(def);
  register_node(grindstone, def);
  constexpr Name stick = "kyr_core:stick", wood = "group:wood";
  register_shaped(grindstone, {{stick, "kyr_stairs:slab_stone_rough", stick}, {wood, "", wood}});
}

const Module module{"kyr_grindstone", {.needs = {"kyr_enchanting", "kyr_formspec", "kyr_sounds", "kyr_util"}}, load};

}  // namespace

// Cuts the ten letters of "_enchanted" off, so "kyr_tools:pick_iron_enchanted" becomes
// "kyr_tools:pick_iron". This relies on enchanted names ending that way; other names come back
// unchanged.
Name remove_enchant_name(const ItemStack& stack) {
  constexpr std::size_t suffix = sizeof("_enchanted") - 1;
  const std::string name = stack.name.str();
  return kyr_enchanting::is_enchanted(stack.name) ? Name(name.substr(0, name.size() - suffix)) : stack.name;
}

}  // namespace tarnwick::kyr_grindstone
