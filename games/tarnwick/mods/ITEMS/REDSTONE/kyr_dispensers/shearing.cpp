// shearing.cpp: what shears in a dispenser do to animals.
#include "kyr_dispensers/parts.h"
#include "kyr_mobs/kyr_mobs.h"
#include "tt/tt.h"

namespace tarnwick::kyr_dispensers {
namespace {

using kyr_mobs::Mob;

void shear_sheep(Mob& sheep) {
  if (sheep.drops.size() > 1) add_item(sheep.object.pos(), ItemStack(sheep.drops[1].name, random_int(1, 3)));
  if (!sheep.field("color")) sheep.set_field("color", "unicolor_white");
  sheep.base_texture = {"blank.png", "mobs_yrm_sheep.png"};
  sheep.set_textures(sheep.base_texture);
  sheep.drops = {{.name = "kyr_mobitems:mutton", .chance = 1, .min = 1, .max = 2}};
}

void shear_snowman(Mob& snowman) {
  constexpr const char* none = "blank.png";
  snowman.set_textures({"mobs_yrm_snowman.png", none, none, none, none, none, none});
}

// What is left is a cow.
Mob* shear_mooshroom(Mob& mooshroom) {
  const bool brown = mooshroom.base_texture.size() && mooshroom.base_texture[0].str() == "mobs_yrm_mooshroom_brown.png";
  add_item(mooshroom.object.pos() + Vec{0, 1.4, 0}, brown ? "kyr_mushrooms:mushroom_brown 5" : "kyr_mushrooms:mushroom_red 5");
  return kyr_mobs::mob_of(kyr_util::replace_mob(mooshroom.object, "mobs_yrm:cow"));
}

int uses_of(const ItemStack& shears) {
  if (const auto* groups = shears.def().fields[_kyr_diggroups])
    for (const ToolDigGroup& group : *groups) if (group.group == "shearsy") return group.uses;
  return 0;
}

}  // namespace

void shear(const Front& front, ItemStack& shears) {
  for (const Object object : objects_near(front.pos, 1)) {
    Mob* mob = kyr_mobs::mob_of(object);
    if (!mob || mob->child || mob->gotten) continue;
    const Vec pos = object.pos();
    if (mob->name == "mobs_yrm:sheep") shear_sheep(*mob);
    else if (mob->name == "mobs_yrm:snowman") shear_snowman(*mob);
    else if (mob->name == "mobs_yrm:mooshroom") mob = shear_mooshroom(*mob);
    else continue;
    if (mob) mob->gotten = true;
    play_sound({"kyr_tools_shears_cut"}, {.pos = pos}, true);
    shears.wear_by_uses(uses_of(shears));
    tt::reload_itemstack_description(shears);
    return;
  }
}

}  // namespace tarnwick::kyr_dispensers
