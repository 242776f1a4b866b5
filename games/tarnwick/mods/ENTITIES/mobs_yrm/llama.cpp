// llama.cpp: llamas spit at those who hit them, carry their owners and a chest, and wear carpets.
#include "engine/client/seen.h"
#include "kyr_entity_invs/kyr_entity_invs.h"
#include "kyr_init/kyr_vars.h"
#include "mobs_yrm/parts.h"

namespace tarnwick::mobs_yrm {
namespace {

using kyr_entity_invs::_inv_size;

constexpr Name llama = "mobs_yrm:llama", spit = "mobs_yrm:llamaspit", chest = "kyr_chests:chest",
               wheat = "kyr_farming:wheat_item", hay = "kyr_farming:hay_block";
constexpr MobDrop leather{.name = "kyr_mobitems:leather", .min = 0, .max = 2, .looting = Looting::common};

constexpr Field<bool> _has_chest{"_has_chest"};
// What it wears, as item strings. Old worlds know only that there is a chest.
constexpr Field<std::string> carpet{"carpet"}, own_chest{"_chest_item"};

// Its textures
enum Slot : std::size_t { chest_slot, decor, coat };

// Matches a carpet's item group to the colour word in the llama's decor pictures. A carpet of
// group unicolor_dark_orange, for instance, shows mobs_yrm_llama_decor_brown.png.
struct Decor {
  Name group;
  const char* color;
};
constexpr Decor decors[] = {{"unicolor_white", "white"}, {"unicolor_dark_orange", "brown"},
    {"unicolor_grey", "light_gray"}, {"unicolor_darkgrey", "gray"}, {"unicolor_blue", "blue"},
    {"unicolor_dark_green", "green"}, {"unicolor_green", "lime"}, {"unicolor_violet", "purple"},
    {"unicolor_light_red", "pink"}, {"unicolor_yellow", "yellow"}, {"unicolor_orange", "orange"},
    {"unicolor_red", "red"}, {"unicolor_cyan", "cyan"}, {"unicolor_red_violet", "magenta"}, {"unicolor_black", "black"},
    {"unicolor_light_blue", "light_blue"}};

// How much a chest on its back holds, drawn once: out of 1,000 llamas, so many are below each limit.
void draw_strength(Mob& mob) {
  // A size that was drawn before stays, so another call can't change how much room a llama has for
  // what it carries.
  if (mob.object[_inv_size]) return;
  const int r = random_int(1, 1000);
  // With r from 1 to 1000, 79 values give 15 slots, 80 give 12, 328 give 9, 328 give 6 and 185
  // give 3. Keep the sizes multiples of 3, because click divides by 3 to show the strength.
  mob.object.set(_inv_size, r < 80 ? 15 : r < 160 ? 12 : r < 488 ? 9 : r < 816 ? 6 : 3);
}

// Changes one slot of the look and then makes the whole look the new base. The order matters:
// copied before show_texture, the base would still hold the old picture.
void wear(Mob& mob, Slot slot, Text texture) {
  show_texture(mob, slot, texture);
  mob.base_texture = mob.worn_textures;
}

// Builds the list afresh from the stored fields, so calling it twice doubles nothing. Call it
// after each change to carpet, _has_chest or own_chest, or the llama drops what it wore before. A
// flag without a stored item gives the plain chest.
void pack_drops(Mob& mob) {
  List<MobDrop> drops{leather};
  if (const std::string* worn = mob.object[carpet]) drops.add({.name = *worn});
  const std::string* named = mob.object[own_chest];
  if (mob.object[_has_chest]) drops.add({.name = named ? Name(*named) : chest});
  mob.drops = drops;
}

void put_on_chest(Mob& mob, Player player) {
  ItemStack held = player.wielded();
  // take() lowers only this copy of the stack, so the copy has to go back into the hand on the
  // next line.
  mob.object.set(own_chest, held.take().to_text());
  player.set_wielded(held);
  mob.object.set(_has_chest, true);
  // The chest slot changes from blank to the same picture as the coat: a creamy llama then has
  // mobs_yrm_llama_creamy.png in slots 0 and 2.
  wear(mob, chest_slot, mob.base_texture[coat]);
  pack_drops(mob);
}

// True only when the carpet was put on. A llama that already wears one, an item that is no carpet
// and a carpet without a known colour all give false, and click then mounts the llama instead.
bool put_on_carpet(Mob& mob, Player player) {
  ItemStack held = player.wielded();
  if (mob.object[carpet] || group(held.name, "carpet") != 1) return false;
  for (const Decor& look : decors) {
    if (group(held.name, look.group) != 1) continue;
    // Reads the item without taking it, so the stack shrinks only below, for those who don't play
    // in creative mode.
    mob.object.set(carpet, held.peek().to_text());
    if (!is_creative(player.name())) {
      held.take();
      player.set_wielded(held);
    }
    wear(mob, decor, cat("mobs_yrm_llama_decor_", look.color, ".png"));
    pack_drops(mob);
    return true;
  }
  return false;
}

// The first case that fits wins: hay, putting on a chest, looking into it, other food, and at last
// a carpet or a ride. A case that declines falls through, so a second chest in the owner's hand
// leads to mounting.
void click(Mob& mob, Object clicker) {
  const Player player = clicker;
  if (!player) return;
  const Name held = player.wielded().name;
  const bool has_chest = mob.object[_has_chest], feeds = mob.driver != player;  // whoever sits on it gets off
  if (held == hay && feeds && mob.feed_tame(player, 1, true, false)) return;
  if (held == chest && !has_chest && !mob.child) return put_on_chest(mob, player);
  if (has_chest && player.holds(Key::sneak))
    return kyr_entity_invs::show_inv_form(
        mob.object, player, cat(" - Strength ", mob.object[_inv_size].value_or(0) / 3));
  if (feeds && mob.feed_tame(player, 1, false, true)) {
    if (mob.order.empty()) mob.tell_to_sit(false);  // the next meal tells it to stay
    return;
  }
  // The carpet is tried last and only for the owner of a grown, tame llama. Putting it on uses up
  // the click, so nobody mounts by dressing it.
  if (mob.tamed && !mob.child && mob.owner == player.name() && !put_on_carpet(mob, player)) mount(mob, player);
}

// Takes after one of its parents, but wears nothing yet.
std::optional<bool> have_young(Mob& first, Mob& second) {
  // One draw decides for both kind and owner, so the two come from the same parent.
  const Mob& parent = one_in(2) ? first : second;
  Mob* young = kyr_mobs::mob_of(kyr_mobs::spawn_child(first.object.pos(), parent.name));
  if (!young) return {};
  wear(*young, decor, "blank.png");
  young->object.fields().remove(carpet.name);
  young->tamed = true;
  young->owner = parent.owner;
  return false;
}

}  // namespace

void load_llama() {
  // Each look lists its pictures in the order of Slot: no chest, no decor, then the coat.
  List<List<Text>> looks{};
  for (const char* color : {"_brown", "_creamy", "_gray", "_white", ""})
    looks.add({"blank.png", "blank.png", cat("mobs_yrm_llama", color, ".png")});
  MobDef def{
      .description = S("Llama"),
      .type = "animal",
      .spawn_class = "passive",
      .spawn_in_group = 4,
      .spawn_in_group_min = 2,
      .mesh = "mobs_yrm_llama.b3d",
      .textures = looks,
      .collisionbox = {-0.45, -0.01, -0.45, 0.45, 1.86, 0.45},
      .makes_footstep_sound = true,
      .head_swivel = "head.control",
      .head_eye_height = 1.5,
      .head_bone_position = Vec{0, 10.62, 0},
      .curiosity = 60,
      .head_yaw = 'z',
      .animation = {{{"stand", 0, 0}, {"walk", 0, 40, 35}, {"run", 0, 40, 50}}},
      .child_animations = {{{"stand", 41, 41}, {"walk", 41, 81, 50}, {"run", 41, 81, 75}}},
      .sounds = {.random = {"mobs_yrm_llama"}, .eat = {"mobs_yrm_animal_eat_generic"}, .distance = usual_hearing},
      .hp_min = 15,
      .hp_max = 30,
      .xp_min = 1,
      .xp_max = 3,
      .drops = {leather},
      .walk_velocity = 1,
      .run_velocity = 4.4,
      .follow_velocity = 4.4,
      .fear_height = 4,
      .view_range = 16,
      .follow = {wheat, hay},
      .attack_type = "shoot",
      .arrow = spit,
      .shoot_interval = 5.5,
      .shoot_offset = 1,
      .on_breed = have_young,
      .on_spawn = draw_strength,
      .on_rightclick = click,
  };
  // Must come before the two wrappers below, which copy the do_custom and on_die that def holds at
  // that moment and call them later.
  carry_riders(def, {});
  def.do_custom = [carry = def.do_custom](Mob& mob, double seconds) -> std::optional<bool> {
    if (!kyr_entity_invs::is_looked_into(mob.object)) return carry(mob, seconds);
    mob.set_speed(0);  // or its chest would soon be out of reach
    return false;
  };
  // What it carried falls out first, while the object is still at hand; then the earlier handler
  // runs and its answer counts.
  def.on_die = [throw_off = def.on_die](Mob& mob, Vec pos, const kyr_mobs::Cause& cause) {
    kyr_entity_invs::drop_inv(mob.object);
    return throw_off(mob, pos, cause);
  };
  tell_untamed(llama);
  // Wheat tames them, and only hay lets them have young.
  engine::food_of.wrap([](auto previous, Object object) {
    // Where the list is wheat, hay, a tame llama gets hay, wheat. Untamed llamas and other objects
    // keep their order.
    std::vector<Name> food = previous(object);
    const Mob* mob = object.is(llama) ? kyr_mobs::mob_of(object) : nullptr;
    if (mob && mob->tamed) std::ranges::reverse(food);
    return food;
  });
  kyr_mobs::register_mob(llama, def);
  // click opens the window itself, so the inventory must not add a right click of its own.
  kyr_entity_invs::register_inv(llama, S("Llama"), {.no_rightclick = true});
  kyr_mobs::register_arrow(spit,
      {
          .visual_size = {0.1, 0.1, 0.1},
          .textures = {"mobs_yrm_llama_spit.png"},
          .velocity = 5,
          .hit_player = [](Object, Player) {},
          .hit_mob = [](Object, Object) {},
          .hit_node = [](Object) {},
          .damage = {{"fleshy", 1}},
          .fields = {description(S("Llama Spit"))},
      });
  kyr_mobs::spawn_setup({
      .name = llama,
      .biomes = List<Name>{"Savanna", "SavannaM", "SavannaM_beach", "Savanna_beach", "Savanna_ocean", "ExtremeHills",
          "ExtremeHills_beach", "ExtremeHillsM"},
      .chance = 50,
      .aoc = 5,
      .min_height = water_level() + 15,
      .max_height = kyr_vars::vars().mg_overworld_max,
  });
  kyr_mobs::register_egg(llama, S("Llama"), "#c09e7d", "#995f40");
}

}  // namespace tarnwick::mobs_yrm
