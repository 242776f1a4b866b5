/*
 * Adds an edible hamburger and, unless a setting switches it off, makes it a lure for villagers.
 * load builds and registers the item first; when the mod is enabled it then changes the villager's
 * mob definition and adds recipes, an alias and an achievement. A right-click with the hamburger
 * flips the mob's nofollow flag, and the wrapped condition text reads that same flag, so the words
 * a player sees agree with what the click has just done.
 */
#include "kyr_hamburger/kyr_hamburger.h"
#include "engine/client/seen.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_hamburger {
namespace {

constexpr Name hamburger = "kyr_hamburger:hamburger";

// A click with a hamburger makes a villager follow it, or stop. Any other click ends that as well.
void lure_villagers() {
  kyr_mobs::MobDef* villager = kyr_mobs::find_mob("mobs_yrm:villager");
  if (!villager) return;
  villager->follow.add(hamburger);
  // The capture takes the old handler before the assignment replaces it, so ordinary clicks still
  // reach it through usual.
  villager->on_rightclick = [usual = villager->on_rightclick](kyr_mobs::Mob& mob, Object clicker) {
    if (clicker.wielded().name == hamburger) {
      mob.nofollow = !mob.nofollow;
      // Leaves before usual, so a click with the hamburger does nothing here but flip the flag.
      return;
    }
    mob.nofollow = true;
    usual(mob, clicker);
  };
  engine::condition_of.wrap([](auto previous, Object object) -> std::string {
    const std::string told = previous(object);
    const kyr_mobs::Mob* mob = object.is("mobs_yrm:villager") ? kyr_mobs::mob_of(object) : nullptr;
    const auto lures = [](Player player) { return player.wielded().name == hamburger; };
    // The words are added while at least one player wields a hamburger, no matter which one. A
    // text that ends with "sits" stays as it is.
    if (!mob || told.ends_with("sits") || std::ranges::none_of(players(), lures)) return told;
    // "tame" becomes "tame, stays here", while an empty text becomes "stays here" without a comma.
    return cat(told, told.empty() ? "" : ", ", mob->nofollow ? "stays here" : "follows the hamburger");
  });
}

void load() {
  const bool enabled = settings().flag("kyr_enable_hamburger", true);
  const Text image =
      settings().flag("kyr_hamburger_alt_texture", false) ? "kyr_hamburger_alt.png" : "kyr_hamburger.png";
  const auto eat = [](ItemStack& stack, Object user, const Pointed& pointed) {
    return kyr_hunger::delayed_item_eat(stack, user, pointed, 8, {});
  };
  ItemDef def{
      .description = S("A Hamburger"),
      .groups = {{"food", 2}, {"eatable", 8}},
      .inventory_image = image,
      .wield_image = image,
      .on_place = eat,
      .on_secondary_use = eat,
      .fields = {_kyr_saturation(13.8),
          _doc_items_longdesc(S("A tasty hamburger that is sure to lure villagers around like a lead. Can be eaten.")),
          _doc_items_usagehelp(S("Wield this item to pull villagers to you.")),
          _tt_help(cat(S("A tasty hamburger that is sure to lure villagers."), " ",
              S("\"Two buns, one thought.\" - a hungry cartoon sailor")))},
  };
  // A disabled hamburger is still registered and can be eaten, but it is hidden from the creative
  // inventory and gets no recipe, alias, achievement or villagers.
  if (!enabled) def.groups.add({"not_in_creative_inventory", 1});
  register_craftitem(hamburger, def);
  if (!enabled) return;
  lure_villagers();
  register_burger_craft("kyr_mobitems:cooked_beef");
  register_alias("hamburger", hamburger);
  register_achievement(hamburger,
      {
          .title = S("Burger Time!"),
          .description = S("Craft a Hamburger."),
          .icon = "kyr_hamburger_alt.png",
          .craft = hamburger,
          .type = "Advancement",
          .group = "Overworld",
      });
}

const Module module{"kyr_hamburger", {.needs = {"kyr_hunger", "kyr_mobs", "mobs_yrm"}}, load};

}  // namespace

// Open to callers outside, so that another cooked meat can be given the same two recipes: a column
// and a row of bread, meat, bread.
void register_burger_craft(Name meat) {
  constexpr Name bread = "kyr_farming:bread";
  register_fuel(hamburger, 2);
  register_shaped(hamburger, {{bread}, {meat}, {bread}});
  register_shaped(hamburger, {{bread, meat, bread}});
}

}  // namespace tarnwick::kyr_hamburger
