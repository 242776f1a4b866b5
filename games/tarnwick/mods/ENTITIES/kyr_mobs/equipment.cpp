// equipment.cpp: mobs pick up what lies near them and wear armour; players name them.
#include "kyr_mobs/parts.h"

namespace tarnwick::kyr_mobs {
namespace {

constexpr double pick_up_radius = 2;
constexpr double protection_of_a_point = 3.5;
constexpr int wears_something = 20;  // one in so many

// A word to look for in the name of an item, and the member of ArmorList that such a piece goes
// into.
struct Slot {
  const char* name;
  ItemStack ArmorList::*item;
};
constexpr Slot slots[] = {{"chestplate", &ArmorList::chestplate}, {"boots", &ArmorList::boots},
    {"leggings", &ArmorList::leggings}, {"helmet", &ArmorList::helmet}};

// Each piece is laid over those before it, in the order of this list and not that of slots.
// kyr_armor:helmet_gold gives kyr_armor_helmet_gold.png; pieces that are empty or not registered
// are skipped.
std::string armor_texture(const ArmorList& worn) {
  std::string all;
  for (const Name item : {worn.chestplate.name, worn.helmet.name, worn.boots.name, worn.leggings.name}) {
    if (item.empty() || !find_item(item)) continue;
    const std::string name = item.str();
    all += cat(all.empty() ? "" : "^", "kyr_armor_", name.substr(name.find(':') + 1), ".png");
  }
  return all.empty() ? "blank.png" : all;
}

bool player_near(const Mob& mob) {
  const Vec pos = mob.object.pos();
  return std::ranges::any_of(players(), [&](Player player) { return distance(player.pos(), pos) <= pick_up_radius; });
}

// False: it looks at no other item this time. Who wears what a player has lost doesn't despawn with it.
bool put_on(Mob& mob, Object item, const ItemStack& piece) {
  for (const Slot& slot : slots) {
    if (!contains(piece.name.text(), slot.name)) continue;
    if (!(mob.armor_list.*slot.item).empty()) return false;
    // The whole stack is kept, with its count, wear and metadata, so that it can be dropped as it
    // was found. Texture and protection change only when set_armor_texture runs.
    mob.armor_list.*slot.item = piece;
    mob.persistent = true;
    item.remove();
    return true;
  }
  return false;
}

void offer(Mob& mob, Object item) {
  for (const Text wanted : mob.pick_up) {
    // The text is read anew for each word, as the round before may have changed the item.
    const std::string* text = item[item_entity::itemstring];
    if (!text || !mob.on_pick_up || !contains(ItemStack(*text).name.text(), wanted)) continue;
    const Answer left = mob.on_pick_up(mob, item);
    if (!left) continue;
    if (left->empty()) return item.remove();
    (*item[item_entity::set_item])(item, left->to_text());
  }
}

}  // namespace

// These are the groups without what worn armour takes off; set_armor_texture does that, and keeps
// the others as they are here.
void Mob::put_on_armor_groups() {
  Groups groups = armor;
  groups.set("immortal", 1);  // its health is its own
  object.set_armor(groups);
}

void draw_armor(Mob& mob) {
  if (!mob.may_wear.size() || !one_in(wears_something)) return;
  // random_int counts from 1 to the size, hence the - 1 for the index.
  const Name piece = mob.may_wear[static_cast<std::size_t>(random_int(1, static_cast<int>(mob.may_wear.size()))) - 1];
  for (const Slot& slot : slots)
    if (contains(piece.text(), slot.name)) mob.armor_list.*slot.item = ItemStack(piece);
}

// wears_armor counts from 1: with 1 the armour is drawn in textures[0], with 0 the mob wears none.
void Mob::set_armor_texture() {
  if (!wears_armor) return;
  const auto slot = static_cast<std::size_t>(wears_armor) - 1;
  const std::string texture = armor_texture(armor_list);
  if (slot < worn_textures.size() && worn_textures[slot] != std::string_view(texture)) {
    // The change is made in a copy, so the textures the mob was given stay as they are.
    std::vector<Text> changed(worn_textures.begin(), worn_textures.end());
    changed[slot] = Text(texture);
    set_textures(changed);
  }
  if (!armor.has("fleshy")) return;
  int points = 0;
  for (const Slot& slot : slots) points += group((armor_list.*slot.item).name, "kyr_armor_points");
  // It starts from the mob's own armor and not from the present value, so repeated calls don't add
  // up. From 100, 2 points give 100 - 7 = 93, and 8 points 72.
  const int fleshy = static_cast<int>(std::lround(armor["fleshy"] - protection_of_a_point * points));
  if (object.armor()["fleshy"] == fleshy) return;
  Groups groups = object.armor();
  groups.set("fleshy", fleshy);
  object.set_armor(groups);
}

void Mob::check_item_pickup() {
  if ((!pick_up.size() && !wears_armor) || player_near(*this)) return;
  for (Object item : objects_near(object.pos(), pick_up_radius)) {
    const std::string* text = item[item_entity::itemstring];
    if (!item.is("__builtin:item") || !text) continue;
    const ItemStack stack = ItemStack::read(*text);
    // Only the name counts, not the whole text: a box with armour inside mentions kyr_armor in its
    // metadata and must stay.
    if (wears_armor && contains(stack.name.text(), "kyr_armor")) {
      if (!put_on(*this, item, stack)) return;
    } else {
      offer(*this, item);
    }
  }
}

void load_equipment() {
  register_craftitem("kyr_mobs:nametag",
      ItemDef{
          .description = S("Name Tag"),
          .groups = {{"tool", 1}},
          .inventory_image = "mobs_nametag.png",
          .wield_image = "mobs_nametag.png",
          .stack_max = 64,
          .fields = {_tt_help(Text(cat(S("Give names to mobs"), "\n", S("Set name at anvil")))),
              _doc_items_longdesc(S("A name tag is an item to name a mob.")),
              _doc_items_usagehelp(S("Before you use the name tag, you need to set a name at an anvil. Then you can "
                                     "use the name tag to name a mob. This uses up the name tag."))},
      });
  // With the alias, stacks of the older name still work.
  register_alias("mobs:nametag", "kyr_mobs:nametag");
}

}  // namespace tarnwick::kyr_mobs
