// wearing.cpp: putting armour on and taking it off, the rules of its slots, and what it looks like on a body.
#include "kyr_armor/parts.h"
#include "kyr_player/kyr_player.h"
#include "kyr_skins/kyr_skins.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_armor {
namespace {

// Slot 1 takes any wearable piece and passes it on to the slot of its own kind; a piece stays here
// only if equip refuses it.
constexpr int drop_in_slot = 1, slot_count = 5;

constexpr Field<std::map<Name, double>> view_range_factors{"kyr_armor:view_range_factors"};

constexpr kyr_player::Frames animations[] = {
    {"stand", 0, 79},
    {"lay", 162, 166},
    {"walk", 168, 187},
    {"mine", 189, 198},
    {"walk_mine", 200, 219},
    {"sit", 81, 160},
    {"swim_stand", 434, 434},
    {"sneak_stand", 222, 302},
    {"sneak_mine", 346, 365},
    {"sneak_walk", 304, 323},
    {"sneak_walk_mine", 325, 344},
    {"swim_walk", 368, 387},
    {"swim_walk_mine", 389, 408},
    {"swim_mine", 411, 430},
    {"run_walk", 440, 459},
    {"run_walk_mine", 461, 480},
    {"sit_mount", 484, 484},
    {"die", 498, 498},
    {"fly", 502, 581},
    {"bow_walk", 650, 670},
    {"bow_sneak", 675, 695},
};
constexpr Name model = "kyr_armor_character.b3d", slim_model = "kyr_armor_character_female.b3d";

// 0 for what can't be worn.
int slot_of(const ItemStack& stack) {
  const Name* key = stack.empty() ? nullptr : stack.def().fields[_kyr_armor_element];
  const auto element = key ? std::ranges::find(elements, *key, &Element::key) : std::end(elements);
  return element == std::end(elements) ? 0 : element->index;
}

// Returns how many items may go in, so 0 refuses. For slot 1 the check looks at the slot the piece
// will end in: a helmet dropped there is refused while another is worn. Laid on the helmet slot
// itself it may change places, if it is a single one of another kind.
int may_put_on(const Inventory& inventory, int slot, const ItemStack& stack, int count) {
  const int own = slot_of(stack);
  if (!own || (slot != drop_in_slot && slot != own)) return 0;
  const ItemStack& worn = inventory.at("armor", own);
  if (slot == drop_in_slot) return worn.empty() ? 1 : 0;  // it moves on, and there is room for one
  if (worn.empty()) return 1;
  return count == 1 && !worn.same_kind(stack) ? 1 : 0;  // they change places
}
// A cursed piece gives 0 and stays on, except for a player in creative mode.
int may_take_off(Player player, const ItemStack& stack, int count) {
  return kyr_enchanting::has_enchantment(stack, "curse_of_binding") && !is_creative(player.name()) ? 0 : count;
}

// Moves within the armor list are refused, so a permitted action has that list on one side only,
// which changed relies on. An action that doesn't touch it gets an empty result.
std::optional<int> allow(Player player, Inventory& inventory, const InventoryAction& action) {
  const bool puts = action.to_list == "armor", takes = action.from_list == "armor";
  if (puts && takes) return 0;
  const bool moves = action.kind == InventoryAction::move;
  // A move is judged before it happens, so the piece still lies in the slot it comes from; changed
  // looks for it in the slot it went to.
  const ItemStack& stack = moves ? inventory.at(action.from_list, action.from_slot) : action.stack;
  if (puts) return may_put_on(inventory, action.to_slot, stack, action.count);
  if (takes) return may_take_off(player, stack, action.count);
  return {};
}

void run(const Field<WearHandler>& handler, Object wearer, const ItemStack& stack) {
  if (const WearHandler* own = stack.def().fields[handler]) (*own)(wearer, stack);
}

// In slot 1, equip moves one item on and its return value is written back: nothing for a single
// piece, the whole stack if refused. In any other slot the piece already lies where it belongs,
// and only the effects follow.
void put_on(Player player, Inventory& inventory, int slot) {
  const ItemStack stack = inventory.get("armor", slot);
  if (slot == drop_in_slot) inventory.set("armor", slot, equip(stack, player));
  else on_equip(stack, player);
}

void take_off(Player player, const Inventory& inventory, int slot, const ItemStack& stack) {
  const ItemStack now = inventory.get("armor", slot);
  if (now.empty()) return on_unequip(stack, player);
  // Another piece has taken its place, and was heard and seen already.
  run(_on_unequip, player, stack);
  // on_equip ran this handler when the new piece went in. It runs again after the old piece's
  // handler, so that the new piece has the last word.
  run(_on_equip, player, now);
}

void changed(Player player, Inventory& inventory, const InventoryAction& action) {
  if (action.to_list == "armor") return put_on(player, inventory, action.to_slot);
  if (action.from_list == "armor") {
    const bool moved = action.kind == InventoryAction::move;
    take_off(player, inventory, action.from_slot, moved ? inventory.get(action.to_list, action.to_slot) : action.stack);
  }
}

void join(Player player) {
  player.inventory().set_size("armor", slot_count);
  if (!kyr_skins::are_known()) kyr_player::player_set_model(player, model);  // else they choose it
  // The player may have left by the time the delayed call runs, hence the test of the handle.
  after(1, [player] {
    if (player) update(player);
  });
}

std::string texture_of(Object wearer, const ItemStack& stack) {
  const WornTexture* worn = stack.def().fields[_kyr_armor_texture];
  if (!worn) return "";
  return worn->of ? worn->of(wearer, stack) : worn->image.str();
}

// A first texture replaces the default one, and each later one goes in front: a and then b give
// (b)^(a). The order of elements thus decides the layers.
void add_to(View& view, Object wearer, const ItemStack& stack) {
  if (const std::string texture = texture_of(wearer, stack); !texture.empty())
    view.texture = view.texture == View().texture ? cat("(", texture, ")") : cat("(", texture, ")^", view.texture);
  view.points += group(stack.name, "kyr_armor_points");
  const Fields& fields = stack.def().fields;
  if (const Name* mob = fields[_kyr_armor_mob_range_mob]) {
    const double factor = fields[_kyr_armor_mob_range_factor].value_or(1);
    const auto [known, is_new] = view.view_range_factors.try_emplace(*mob, factor);
    // Two pieces with 0.5 for the same mob leave 0.25. A factor of 0 or less is left as it is.
    if (!is_new && known->second > 0) known->second *= factor;
  }
}

}  // namespace

void load_wearing() {
  for (const Name mesh : {model, slim_model})
    kyr_player::player_register_model(mesh,
        {
            .animation_speed = 30,
            .animations = {animations, std::size(animations)},
            .textures = {"character.png", "blank.png", "blank.png"},
        });
  on_join.add(join);
  allow_inventory_action.add(allow);
  on_inventory_action.add(changed);
}

// Puts one item into its slot and returns what the caller holds afterwards. One helmet on a bare
// head returns an empty stack; with a helmet worn and swap set, it returns the worn one. Several
// items can't be swapped, since one returned stack can't hold both the rest and the worn piece.
// What can't be worn comes back unchanged.
ItemStack equip(const ItemStack& stack, Object wearer, bool swap) {
  const int slot = slot_of(stack);
  Inventory* inventory = slot ? kyr_util::get_inventory(wearer, true) : nullptr;
  if (!inventory || !inventory->has_list("armor")) return stack;
  const ItemStack worn = inventory->get("armor", slot);
  if (!worn.empty() && (!swap || stack.count > 1)) return stack;
  ItemStack left = stack;
  const ItemStack now = left.take();
  if (!worn.empty()) left = worn;
  inventory->set("armor", slot, now);
  on_equip(now, wearer);
  return left;
}

Answer equip_on_use(ItemStack& stack, Object player, const Pointed& pointed) {
  if (!player.is_player()) return stack;
  if (const Answer clicked = kyr_util::call_if_meant(stack, player, pointed)) return clicked;
  return equip(stack, player);
}

// The piece must lie in its slot before the call, because update reads the inventory and not this
// stack.
void on_equip(const ItemStack& stack, Object wearer) {
  play_equip_sound(stack, wearer);
  run(_on_equip, wearer, stack);
  update(wearer);
}
// The slot must be emptied first, or update would count the piece once more.
void on_unequip(const ItemStack& stack, Object wearer) {
  play_equip_sound(stack, wearer, {}, true);
  run(_on_unequip, wearer, stack);
  update(wearer);
}

void play_equip_sound(const ItemStack& stack, Object wearer, std::optional<Vec> pos, bool unequip) {
  const Name* own = stack.def().fields[unequip ? _kyr_armor_unequip : _kyr_armor_equip];
  const Name usual = unequip ? "kyr_armor_unequip_generic" : "kyr_armor_equip_generic";
  const Name sound = own ? *own : usual;
  if (pos) play_sound({sound}, {.pos = pos, .gain = 0.5, .distance = 16}, true);
  else play_sound({sound}, {.object = wearer, .gain = 0.5, .distance = 8}, true);
}

// Builds the view anew from the worn pieces each time, so nothing has to be subtracted when one
// comes off. A wearer that is no player gets the view through its update_armor field, and without
// one it is left as it was.
void update(Object wearer) {
  View view;
  if (const Inventory* inventory = kyr_util::get_inventory(wearer))
    for (const Element& element : elements)
      if (const ItemStack stack = inventory->get("armor", element.index); !stack.empty()) add_to(view, wearer, stack);
  if (wearer.is_player()) update_player(wearer, view);
  else if (const auto* shows = wearer[update_armor]) (*shows)(wearer, view);
}

void update_player(Player player, const View& view) {
  kyr_player::player_set_armor(player, view.texture);
  player.meta().set(armor_points_key, view.points);
  player.set(view_range_factors, view.view_range_factors);
}

std::optional<double> player_view_range_factor(Player wearer, Name mob) {
  const auto* factors = wearer[view_range_factors];
  // Without a map this iterator is a mere filler, and the test of factors below keeps it from
  // being compared. An empty result means that no worn piece names the mob, which differs from a
  // factor of 1.
  const auto found = factors ? factors->find(mob) : std::map<Name, double>::const_iterator();
  return factors && found != factors->end() ? std::optional(found->second) : std::nullopt;
}

}  // namespace tarnwick::kyr_armor
