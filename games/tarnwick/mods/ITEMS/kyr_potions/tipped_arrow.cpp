// tipped_arrow.cpp: arrows that carry a potion to whom they hit.
#include "doc/doc.h"
#include "kyr_bows/kyr_bows.h"
#include "kyr_potions/parts.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::kyr_potions {
namespace {

// Bows and dispensers take no notice of how strong the potion was: their arrows act like plain ones.
void hit(Object arrow, Object object, const Variant& variant) {
  // An arrow marked as blocked gives neither the doses nor the custom effect.
  if (arrow[wex_projectile::_blocked]) return;
  // Arrows shot without a stored strength read as 0 and 0 here, so custom_effect below gets level
  // 1.
  const Strength strength = flying_strength(arrow);
  for (const EffectEntry& entry : variant._effect_list) give_dose(object, entry, strength, {.always = SPLASH_FACTOR});
  variant.custom_effect(object, strength.potent + 1, strength.plus, thrower_of(arrow));
}

}  // namespace

// Builds on the plain arrow, whose definition must already be registered: its help texts and its
// entity are taken over and extended. The item, the entity and the recipe all hang on the one name
// made here.
void register_arrow(Name name, Text description, Text color, const Variant& variant) {
  constexpr Name plain_arrow = "kyr_bows:arrow";
  const Name item = cat(loading_module(), ":", name, "_arrow");
  // The brackets confine the colour to the tip, so the shaft beneath keeps its own.
  const auto tint = [&](const char* picture, const char* tip) {
    return cat(picture, "^(", tip, colorize, color, ":100)");
  };
  const Fields& plain = item_def(plain_arrow).fields;
  // A text the plain arrow lacks becomes an empty one, so the joins below need no checks.
  const auto text_of = [&](const Field<Text>& field) {
    const Text* text = plain[field];
    return text ? *text : Text();
  };

  ItemDef def = variant_item(variant, description, tint("kyr_bows_arrow_inv.png", "kyr_potions_arrow_inv.png"),
      {{"ammo", 1}, {"ammo_bow", 1}, {"brewitem", 1}, {"_kyr_potion", 1}});
  def.stack_max = 64;
  def.fields.set(_tt_help(cat(text_of(_tt_help), "\n", variant._tt)));
  def.fields.add(_doc_items_longdesc(cat(text_of(_doc_items_longdesc), "\n",
      S("This particular arrow is tipped and will give an effect when it hits a player or mob."), "\n",
      variant._longdesc)));
  def.fields.add(_doc_items_usagehelp(text_of(_doc_items_usagehelp)));
  def.fields.add(kyr_bows::_arrow_image({tint("kyr_bows_arrow.png", "kyr_bows_arrow_overlay.png")}));
  def.fields.add(_on_dispense([item](ItemStack&, Pos dispenser, Pos, const Node&, Pos direction) {
    const Vec start = dispenser + 0.51 * Vec(direction);
    kyr_bows::shoot_arrow({.arrow_item = item, .pos = start, .dir = direction, .power = 19, .damage = 3});
  }));
  def.fields.add(
      kyr_bows::_on_collide_with_entity([variant](Object arrow, Vec, Object object) { hit(arrow, object, variant); }));
  register_craftitem(item, def);

  EntityDef flying = kyr_bows::arrow_entity();
  // The plain handler is copied into the capture before it is replaced. It runs first and the item
  // is set after it, so that this arrow's name is the one that stays.
  flying.on_activate = [plain = flying.on_activate, item](Object self, const std::string& data, double seconds_asleep) {
    plain(self, data, seconds_asleep);
    self.set(kyr_bows::_arrow_item, item.str());
  };
  const Name entity = cat(item, "_entity");
  wex_projectile::register_(entity, flying);
  doc::sub::identifier::register_object(entity, "craftitems", item);

  const Name potion = cat(loading_module(), ":", name, "_lingering");
  const List<Name> row{plain_arrow, plain_arrow, plain_arrow};
  // One lingering potion ringed by eight plain arrows gives eight tipped ones, so no arrow is
  // lost.
  register_shaped(cat(item, " 8"), {row, {plain_arrow, potion, plain_arrow}, row});
}

}  // namespace tarnwick::kyr_potions
