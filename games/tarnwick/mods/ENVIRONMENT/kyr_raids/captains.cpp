// captains.cpp: captains of raids and their ominous banners.
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_banners/kyr_banners.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_raids/parts.h"
#include "tt/tt.h"

namespace tarnwick::kyr_raids {
namespace {

using kyr_mobs::Cause;
using kyr_mobs::Mob;

constexpr Name banner = "kyr_raids:ominous_banner", banner_item = "kyr_banners:banner_item_white",
               standing_banner = "kyr_banners:standing_banner";
constexpr const char* banner_name = "Ominous Banner";
// The banner entity that the captain carries, or none once it has been lost.
constexpr Field<Object> _banner{"_banner"};
constexpr double near = 32, omen_seconds = 6000;
constexpr int least_omen = 5;

kyr_banners::Layers ominous_layers() {
  return {
      {"rhombus", "unicolor_cyan"},
      {"stripe_bottom", "unicolor_grey"},
      {"stripe_center", "unicolor_darkgrey"},
      {"stripe_middle", "unicolor_black"},
      {"half_horizontal", "unicolor_grey"},
      {"circle", "unicolor_grey"},
      {"border", "unicolor_black"},
  };
}

void register_banner() {
  const EntityDef* standing = find_entity_def(standing_banner);
  // A copy of the standing banner's definition, so that the original keeps its own size and step.
  // If there is none, a bare mesh has to do.
  EntityDef def = standing ? *standing : EntityDef{.properties = {.visual = Visual::mesh}};
  def.properties.visual_size = Vec{1, 1, 1};
  def.on_step = [](Object self) {
    // A banner goes when its bearer does. So whoever adds one has to attach it at once, before its
    // first step.
    if (!self.parent()) self.remove();
  };
  register_entity(banner, def);
}

Object raise_banner(Object mob) {
  Object raised = add_entity(mob.pos(), banner);
  if (!raised) return raised;
  kyr_banners::_set_textures(raised, "unicolor_white", ominous_layers());
  raised.attach(mob, "", {-1, 5.5, 0});
  return raised;
}

void lose_banner(Mob& mob, Vec pos, const Cause& cause) {
  Object raised = mob.object.get(_banner);
  // A mob that was promoted twice has two of these calls in its on_die. The second finds no banner
  // here, so one banner is dropped and one omen given.
  if (raised == Object()) return;
  raised.remove();
  mob.object.set(_banner, {});
  drop_obanner(pos);
  // For an arrow the slayer is whoever shot it, else whoever struck. If that is no player, the
  // banner still drops but nobody gets an omen.
  const Object* archer = cause.puncher[_source_object];
  const Player slayer = archer ? *archer : cause.puncher;
  if (!slayer) return;
  kyr_achievements::unlock(slayer.name(), "kyr:voluntary_exile");
  // Each captain slain makes the omen worse by one level, but it is at least 5: from level 2 it
  // goes to 5, from 5 to 6.
  const int level = std::max(least_omen, kyr_potions::get_effect_level(slayer, "bad_omen") + 1);
  kyr_potions::give_effect_by_level("bad_omen", slayer, level, omen_seconds);
}

// One ominous banner is enough; the rest of the stack stays where it is.
Answer take_banner(Mob& mob, Object item) {
  const std::string* text = item[item_entity::itemstring];
  if (!text || mob.object[_raidcaptain]) return {};
  ItemStack stack = ItemStack::read(*text);
  // Plain white banners are the same item, so the name that drop_obanner writes tells them apart.
  // An empty answer leaves the item to the handler that was there before.
  if (!contains(std::as_const(stack).meta().text("name"), banner_name)) return {};
  stack.take(1);
  promote_to_raidcaptain(mob.object);
  return stack;
}

void lead_if_nobody_does(Mob& mob) {
  if (!is_raidcaptain_near(mob.object.pos())) promote_to_raidcaptain(mob.object);
}

// Who has slept is what it was: a captain has its banner again, and the others look whether somebody leads them only
// when all around have woken.
void appear(Mob& mob) {
  constexpr double until_all_wake = 1;
  // Asks whether the field is there at all, whatever its value.
  const bool has_slept = mob.object.find_field(_raidcaptain.name);
  if (mob.object[_raidcaptain]) return promote_to_raidcaptain(mob.object);
  if (has_slept) return mob.later(until_all_wake, lead_if_nobody_does);
  // Even a false has to be written: it marks a mob that has appeared before, so that it waits for
  // the others after its sleep.
  mob.object.set(_raidcaptain, false);
  lead_if_nobody_does(mob);
}

void log_banners(Player player) {
  constexpr Field<std::string> _base_color{"_base_color"};
  constexpr Field<kyr_banners::Layers> _layers{"_layers"};
  for (const Object object : objects_near(player.pos(), 5)) {
    if (!object.is(standing_banner)) continue;
    const std::string* color = object[_base_color];
    const kyr_banners::Layers* layers = object[_layers];
    log_action(dump(color ? Value(*color) : Value()), " ",
        dump(kyr_banners::layers_to_value(layers ? *layers : kyr_banners::Layers())));
  }
}

CommandAnswer raidcap(const std::string& caller) {
  if (const Player player = find_player(caller)) promote_to_raidcaptain(add_entity(player.pos(), "mobs_yrm:pillager"));
  return {};
}

CommandAnswer dump_banner_layers(const std::string& caller) {
  const Player player = find_player(caller);
  if (!player) return {};
  // What is dropped here is an item, so it doesn't show up in the log, which lists standing
  // banners within 5 nodes.
  drop_obanner(player.pos() + Vec{1, 1, 1});
  log_banners(player);
  return {};
}

}  // namespace

void drop_obanner(Vec pos) {
  ItemStack stack(banner_item);
  kyr_banners::set_layers(stack, ominous_layers());
  stack.meta().set("name", S("Ominous Banner").str());
  // Comes last, when layers and name are in place for the description.
  tt::reload_itemstack_description(stack);
  add_item(pos, stack);
}

void promote_to_raidcaptain(Object object) {
  Mob* mob = kyr_mobs::mob_of(object);
  if (!mob) return;
  // The banner comes first. If it can't be added the mob isn't marked, so there is no captain
  // without one.
  const Object raised = raise_banner(object);
  if (!raised) return;
  object.set(_raidcaptain, true);
  object.set(_banner, raised);
  // Wraps the handler of this one mob and keeps the former one, which runs after the banner is
  // lost and gives the answer.
  mob->on_die = [before = mob->on_die](Mob& dying, Vec pos, const Cause& cause) {
    lose_banner(dying, pos, cause);
    return before(dying, pos, cause);
  };
}

bool is_raidcaptain_near(Vec pos) {
  return std::ranges::any_of(objects_near(pos, near), [](Object object) { return object[_raidcaptain]; });
}

void register_possible_raidcaptain(Name name) {
  kyr_mobs::MobDef* def = kyr_mobs::find_mob(name);
  // An unknown mob is passed over in silence, so the mobs have to be registered before
  // load_captains runs.
  if (!def) return;
  def->pick_up.add(banner_item);
  // The former handler is asked only if take_banner has no answer, that is, if the item was no
  // ominous banner or the mob is a captain already.
  def->on_pick_up = [before = def->on_pick_up](Mob& mob, Object item) {
    const Answer left = take_banner(mob, item);
    return left ? left : before(mob, item);
  };
  def->on_spawn = [before = def->on_spawn](Mob& mob) {
    appear(mob);
    return before(mob);
  };
}

void load_captains() {
  register_banner();
  for (const Name mob : {Name("mobs_yrm:pillager"), Name("mobs_yrm:vindicator"), Name("mobs_yrm:evoker")})
    register_possible_raidcaptain(mob);
  register_command("raidcap", {.privileges = {"debug"}, .run = raidcap});
  register_command("dump_banner_layers", {.privileges = {"debug"}, .run = dump_banner_layers});
}

}  // namespace tarnwick::kyr_raids
