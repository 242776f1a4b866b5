// potions.cpp: what a potion is, how strong a stack of them is, and drinking them.
#include "engine/defs/losses.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_potions/parts.h"
#include "kyr_util/kyr_util.h"
#include "tt/tt.h"

namespace tarnwick::kyr_potions {
namespace {

// The strength lives in the stack's metadata under these keys. If they changed, stacks made before
// would read as plain potions.
constexpr const char *potent_key = "kyr_potions:potion_potent", *plus_key = "kyr_potions:potion_plus";

struct State {
  std::vector<Potion> potions;
};
PerGame<State> state;

// "Mighty Potion of Trolling": either part may be missing.
Text full_name(const PotionDef& def, const char* both, const char* prefix, const char* suffix, const char* neither) {
  if (!def.desc_prefix.empty() && !def.desc_suffix.empty()) return S(both, def.desc_prefix, def.desc_suffix);
  if (!def.desc_prefix.empty()) return S(prefix, def.desc_prefix);
  if (!def.desc_suffix.empty()) return S(suffix, def.desc_suffix);
  return S(neither);
}

// Fills in uses_level where an entry leaves it open, so that register_potion can dereference it;
// an explicit false stays. It throws on an unknown effect, which lets stronger_than dereference
// find_effect later.
std::vector<EffectEntry> complete(const List<EffectEntry>& entries) {
  std::vector<EffectEntry> all(entries.begin(), entries.end());
  for (EffectEntry& entry : all) {
    const Effect* effect = find_effect(entry.effect);
    if (!effect) throw std::runtime_error("Unable to register potion: effect not registered");
    if (!entry.uses_level) entry.uses_level = effect->uses_factor;
  }
  return all;
}

// Runs once the potion is drunk up.
void take_effect(Player player, const ItemStack& potion, const List<EffectEntry>& effects, const PotionDef& def) {
  const Strength strength = strength_of(potion);
  for (const EffectEntry& entry : effects) give_dose(player, entry, strength);
  // Handlers take a level that counts from 1, while potent counts the steps above it, hence the
  // added 1.
  def.custom_on_use(player, strength.potent + 1);
  // The last argument is empty because nobody threw or shot the potion.
  def.custom_effect(player, strength.potent + 1, strength.plus, {});
}

// "Strength II (1:26)", when it is stronger and doesn't end while this is drunk.
std::string stronger_than(Object drinker, const ItemStack& potion, const List<EffectEntry>& effects) {
  // Gives a text only when no entry would do anything. The first effect that is absent, stacks or
  // isn't weaker than what is there ends the search with "". So does one whose stronger rival runs
  // out within the eating delay. With several effects, the text names the last.
  std::string stronger;
  for (const EffectEntry& entry : effects) {
    const EffectValues* present = get_effect(drinker, entry.effect);
    const Effect& effect = *find_effect(entry.effect);
    const double factor = effect.level_to_factor(dose_of(entry, strength_of(potion)).level);
    if (!present || entry.effect_stacks || !is_weaker(effect, factor, *present)) return "";
    if (present->dur - present->timer <= kyr_hunger::EATING_DELAY()) return "";
    stronger = cat(plain_text(effect.description), " ", level_text(effect, *present), " (", time_text(*present), ")");
  }
  return stronger;
}

// The handlers outlive this call, so they capture effects, def and color by value.
void make_drinkable(ItemDef& item, const PotionDef& def, const List<EffectEntry>& effects, Text color) {
  const kyr_hunger::Effect effect = [effects, def](Player player, const ItemStack& potion) {
    take_effect(player, potion, effects, def);
  };
  // What is clicked on goes first, so a trapdoor opens and the potion isn't drunk. Pointing at an
  // object gives the stack back undrunk.
  item.on_place = [effect, color](ItemStack& stack, Object user, const Pointed& pointed) -> Answer {
    if (const Answer clicked = kyr_util::call_if_meant(stack, user, pointed)) return clicked;
    if (pointed.kind == Pointed::object) return stack;
    const Answer left = kyr_hunger::eat_with_effect(stack, user, pointed, 0, effect, "kyr_potions:glass_bottle");
    if (left) _use_potion(user, color);
    return left;
  };
  item.on_secondary_use = item.on_place;
  // A custom handler can do something even when the effects would be lost, so such a potion gets
  // no warning. Creative players get none either, as they keep the potion.
  if (!def.custom_on_use && !def.custom_effect)
    item.fields.add(engine::lost_under([effects](Object drinker, const ItemStack& potion) {
      return is_creative(Player(drinker).name()) ? "" : stronger_than(drinker, potion, effects);
    }));
  item.fields.add(_doc_items_usagehelp(S("Hold the right mouse button to drink it (“place 2”).")));
}

}  // namespace

Strength strength_of(const ItemStack& potion) {
  return {static_cast<int>(potion.meta().whole(potent_key)), static_cast<int>(potion.meta().whole(plus_key))};
}
void set_strength(ItemStack& potion, Strength strength) {
  // Zero removes the key instead of storing it, so a potion set to {} carries no strength keys at
  // all.
  const auto set = [&](const char* key, int n) {
    if (n) potion.meta().set(key, n);
    else potion.meta().remove(key);
  };
  set(potent_key, strength.potent);
  set(plus_key, strength.plus);
  tt::reload_itemstack_description(potion);
}

// Swiftness with potent 1 and plus 1 gets level 1 + 1 = 2 and 180 * 8/3 / 2 = 240 seconds. An
// entry that doesn't use levels ignores potent for both level and time; one with a fixed duration
// still gains levels.
Dose dose_of(const EffectEntry& entry, Strength strength) {
  const int potent = entry.uses_level.value_or(false) ? strength.potent : 0;
  const double longer = std::pow(PLUS_FACTOR, strength.plus) / std::pow(POTENT_FACTOR, std::max(0, potent));
  return {entry.level + entry.level_scaling * potent, entry.dur * (entry.dur_variable ? longer : 1)};
}

// A stacking entry adds the level already there: level 2 at work and a plain dose make 3. The
// share changes the time and not the level, and its variable part counts only where the duration
// varies.
bool give_dose(Object object, const EffectEntry& entry, Strength strength, Share share) {
  Dose dose = dose_of(entry, strength);
  if (entry.effect_stacks) dose.level += get_effect_level(object, entry.effect);
  const double times = share.always * (entry.dur_variable ? share.variable : 1);
  return give_effect_by_level(entry.effect, object, dose.level, dose.seconds * times);
}

// Finds drinkable items only, by their full name with the module. Don't keep the pointer past
// another register_potion, which may move the vector's contents.
const Potion* find_potion(Name item) {
  const auto found = std::ranges::find(state->potions, item, &Potion::item);
  return found == state->potions.end() ? nullptr : &*found;
}
const std::vector<Potion>& registered_potions() { return state->potions; }

std::string bottle_image(Text color) {
  return cat("kyr_potions_potion_overlay.png", colorize, color, ":127^kyr_potions_potion_bottle.png");
}
// The groups are a copy, so the one added here doesn't reach the caller's. The stack_max of 1 is a
// default, which register_potion replaces for the drinkable item.
ItemDef variant_item(const Variant& variant, Text description, const std::string& image, Groups groups) {
  if (variant.nocreative) groups.add({"not_in_creative_inventory", 1});
  ItemDef def{
      .description = description,
      .groups = groups,
      .inventory_image = image,
      .wield_image = image,
      .stack_max = 1,
  };
  for (const FieldValue& field : {
           _effect_list(variant._effect_list),
           uses_level(variant.uses_level),
           has_potent(variant.has_potent),
           has_plus(variant.has_plus),
           _default_potent_level(variant._default_potent_level),
           _default_extend_level(variant._default_extend_level),
       })
    def.fields.add(field);
  if (variant._dynamic_tt) def.fields.add(_dynamic_tt(variant._dynamic_tt));
  if (!variant._tt.empty()) def.fields.add(_tt_help(variant._tt));
  return def;
}

// The checks of name, effects and _longdesc come before the first item is registered, so a
// definition refused by them leaves nothing behind. The potion joins the list last, after all its
// forms.
void register_potion(const PotionDef& def) {
  if (def.name.empty()) throw std::runtime_error("Unable to register potion: name is nil");
  const std::vector<EffectEntry> effects = complete(def._effect_list);
  const bool has_effects = !effects.empty();
  if (has_effects && def._longdesc.empty())
    throw std::runtime_error(cat("The potion ", def.name, " needs a _longdesc"));
  const bool levels =
      def.uses_level.value_or(std::ranges::any_of(effects, [](const EffectEntry& e) { return *e.uses_level; }));
  const Text color = def.color.empty() ? "#0000FF" : def.color;
  const Text description = full_name(def, "@1 Potion @2", "@1 Potion", "Potion @1", "Strange Potion");
  // night_vision uses no levels, so has_potent is false and it can't be brewed stronger. healing
  // has no entries whose time varies, so has_plus is false and it can't be made longer.
  const Variant variant{
      ._tt = def._tt,
      ._dynamic_tt = def._dynamic_tt,
      ._longdesc = def._longdesc,
      .nocreative = def.nocreative,
      ._effect_list = effects,
      .uses_level = levels,
      .has_potent = def.has_potent.value_or(levels),
      .has_plus = std::ranges::any_of(effects, [](const EffectEntry& e) { return e.dur_variable; }),
      ._default_potent_level = def.default_potent_level,
      ._default_extend_level = def.default_extend_level,
      .custom_effect = def.custom_effect,
      .on_splash = def.custom_splash_effect,
      .while_lingering = def.custom_linger_effect,
      .instant = !has_effects,
  };

  // Groups given in the definition replace these altogether, so they must repeat any of the usual
  // ones they still need.
  const Groups usual{{"brewitem", 1}, {"food", 3}, {"can_eat_when_full", 1}, {"_kyr_potion", 1}};
  const std::string image = def.image.empty() ? bottle_image(color) : def.image.str();
  ItemDef item = variant_item(variant, description, image, def.groups.size() ? def.groups : usual);
  item.stack_max = int(def.stack_max);
  std::string help = def._longdesc.str();
  if (has_effects) help = cat(S("Drinking a potion gives you a particular effect or set of effects."), "\n", help);
  if (!help.empty()) item.fields.add(_doc_items_longdesc(help));
  if (def.drinkable) make_drinkable(item, def, variant._effect_list, color);
  // The drinkable item needs its full name here; the functions for the other forms take the bare
  // one.
  const std::string name = cat(loading_module(), ":", def.name);
  register_craftitem(name, item);

  if (def.has_splash) register_splash(def.name, S("Splash @1", description), color, variant);
  if (def.has_lingering) register_lingering(def.name, S("Lingering @1", description), color, variant);
  if (def.has_arrow)
    register_arrow(
        def.name, full_name(def, "@1 Arrow @2", "@1 Arrow", "Arrow @1", "Strange Tipped Arrow"), color, variant);
  state->potions.push_back({name, def.has_splash, def.has_lingering, def.has_arrow});
}

}  // namespace tarnwick::kyr_potions
