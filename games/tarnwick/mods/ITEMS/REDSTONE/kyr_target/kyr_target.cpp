/*
 * Makes a target out of two nodes, unlit and lit, that share their looks but not their handlers. A
 * projectile on the unlit node calls hit, which sets the lit node, powers its surroundings and
 * starts a timed pulse. The lit node's timer runs go_off, which puts the unlit node back and cuts
 * the power when the time is up.
 */
#include "corvels/queue.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_target/kyr_target.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::kyr_target {
namespace {

constexpr Name unlit = "kyr_target:target_off", lit = "kyr_target:target_on";

bool go_off(Pos pos) {
  // True keeps the timer running until the pulse has lasted its time.
  if (corvel::queue::pulse_lasts(pos)) return true;
  set_node(pos, {unlit});
  corvel::receptor_off(pos, corvel::rules::alldirs);
  return false;
}

void load() {
  ItemDef target{
      .description = S("Target"),
      .groups = {{"hoey", 1}},
      .sounds = kyr_sounds::node_sound_dirt_defaults({.footstep = {"default_grass_footstep", 0.1}}),
      .tiles = {"kyr_target_target_top.png", "kyr_target_target_top.png", "kyr_target_target_side.png"},
      .drop = unlit,
      .fields = {_kyr_hardness(0.5), _kyr_blast_resistance(0.5)},
  };
  const auto sends = [](Name state) {
    return corvel::corvels({.receptor = corvel::Receptor{state, corvel::rules::alldirs}});
  };
  // Copied before the lines below, so the lit node gets neither the off receptor nor the
  // projectile handler.
  ItemDef hit_one = target;
  target.fields.add(sends(corvel::off));
  target.fields.add(wex_projectile::of_node({[](Object, Vec pos) { hit(node_at(pos), 1); }}));
  target.fields.add(_doc_items_longdesc(
      S("A target is a block that provides a temporary redstone charge when hit by a projectile.")));
  target.fields.add(_doc_items_usagehelp(S("Throw a projectile on the target to activate it.")));
  register_node(unlit, target);

  hit_one.groups.set("not_in_creative_inventory", 1);
  hit_one.on_timer = go_off;
  hit_one.fields.add(sends(corvel::on));
  hit_one.fields.add(_doc_items_create_entry(false));
  register_node(lit, hit_one);

  constexpr Name redstone = "corvels:redstone";
  register_shaped(unlit, {{"", redstone, ""}, {redstone, "kyr_farming:hay_block", redstone}, {"", redstone, ""}});
}

const Module module{"kyr_target", {.needs = {"corvels", "kyr_sounds"}}, load};

}  // namespace

void hit(Pos pos, double time) {
  // The lit node must stand first, as it is the one with the timer handler that ends the pulse.
  set_node(pos, {lit});
  corvel::receptor_on(pos, corvel::rules::alldirs);
  corvel::queue::start_pulse(pos, time);
}

}  // namespace tarnwick::kyr_target
