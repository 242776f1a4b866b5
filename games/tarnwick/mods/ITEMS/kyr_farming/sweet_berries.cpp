// sweet_berries.cpp: thorny bushes whose berries are picked again and again.
#include "engine/defs/harm.h"
#include "kyr_bone_meal/kyr_bone_meal.h"
#include "kyr_farming/parts.h"

namespace tarnwick::kyr_farming {
namespace {

// Registers a bush with stages 0 to 3 and the berry, which can be eaten or planted. Picking goes
// through harvest, by hand or by bone meal on the ripe bush, and sets the bush back to stage 1,
// from where it grows again. Apart from that, step gathers time in state and at most twice a
// second lets prick hurt players and mobs that move in a thorny bush.
constexpr Name berry = "kyr_farming:sweet_berry";
constexpr double prick_seconds = 0.5;
constexpr int bears = 2, ripe = 3;  // stages

struct State {
  double since_prick = 0;
};
PerGame<State> state;

Name bush(int stage) { return cat("kyr_farming:sweet_berry_bush_", stage); }

// Answers whether there was anything to pick. Stage 2 drops 1 or 2 berries and stage 3 drops 2 or
// 3; a lower stage is left as it is.
bool harvest(Pos pos, int stage) {
  if (stage < bears) return false;
  for (int berries = random_int(stage - 1, stage); berries > 0; --berries) add_item(pos, berry);
  swap_node(pos, {bush(1)});
  return true;
}

// Bone meal brings the berries down. The bush doesn't grow by it.
bool shake(ItemStack&, Object, const Pointed& pointed) {
  // The stage can be fixed because register_bush gives shake to stage 3 alone.
  harvest(pointed.under, ripe);
  return false;
}

Answer rightclick(Pos pos, Object clicker, ItemStack& stack, const Pointed& pointed, int stage) {
  if (clicker.is_player() && kyr_util::check_position_protection(pos, clicker)) return stack;
  // Picking comes first, so bone meal is used only on stages 0 and 1, where harvest answers false.
  if (!harvest(pos, stage) && stack.name == "kyr_bone_meal:bone_meal")
    return kyr_bone_meal::use_bone_meal(stack, clicker, pointed);
  return stack;
}

Answer place_berry(ItemStack& stack, Object placer, const Pointed& pointed) {
  constexpr Name soils[] = {"kyr_core:dirt_with_grass", "kyr_core:dirt", "kyr_core:podzol", "kyr_core:coarse_dirt",
      "kyr_farming:soil", "kyr_farming:soil_wet", "kyr_moss:moss"};
  if (pointed.kind == Pointed::node) {
    if (placer.is_player() && kyr_util::check_position_protection(pointed.above, placer)) return stack;
    // Only the top face of a listed soil with air above it takes a berry. Other targets fall
    // through to eating, while a protected spot has already ended the call with neither.
    if (matches(node_name(pointed.under), soils) && pointed.above == pointed.under.above() &&
        node_name(pointed.above) == "air") {
      set_node(pointed.above, {bush(0)});
      if (!is_creative(placer.name())) stack.take();
      return stack;
    }
  }
  return kyr_hunger::delayed_item_eat(stack, placer, pointed, 1, {});
}

void prick(Object object) {
  const auto pos = object.find_pos();
  if (!pos || !find_node_near(*pos, 0.4, {"group:sweet_berry_thorny"}, true)) return;
  const Vec v = object.velocity();
  // Compares the largest single axis, not the length: (0.07, 0.07, 0.07) doesn't hurt though it is
  // about 0.12 long, but (0.12, 0, 0) does. Whoever stands still isn't hurt.
  if (std::max({std::abs(v.x), std::abs(v.y), std::abs(v.z)}) >= 0.1)
    kyr_util::deal_damage(object, 0.5, {.type = "sweet_berry"});
}

void step(double seconds) {
  state->since_prick += seconds;
  if (state->since_prick < prick_seconds) return;
  // Drops the surplus: with steps of 0.2 the pricks come at 0.6 and 1.2.
  state->since_prick = 0;
  for (const Player player : players()) prick(player);
  for (const Object entity : all_entities())
    if (entity[is_mob]) prick(entity);
}

// Players wade through it as through a thick liquid.
void register_bush(int stage) {
  const Name name = bush(stage);
  // The top rises with the stage: -0.30, -0.05, 0.20 and 0.45. The selection box uses the same
  // sum.
  ItemDef def = crop_def(S("Sweet Berry Bush (Stage @1)", stage), cat("kyr_farming_sweet_berry_bush_", stage, ".png"),
      -0.30 + stage * 0.25);
  for (const Group& group : {Group{"sweet_berry", 1}, Group{"flammable", 3}, Group{"fire_encouragement", 60},
           Group{"fire_flammability", 20}, Group{"compostability", 30}})
    def.groups.add(group);
  // prick looks for this group, so it passes over stage 0.
  if (stage) def.groups.add({"sweet_berry_thorny", 1});
  if (stage) def.fields.add(hurts_within(0.6));
  def.selection_box = {{-6.0 / 16, -0.5, -6.0 / 16, 6.0 / 16, -0.30 + stage * 0.25, 6.0 / 16}};
  // Range 0, with the bush itself as both source and flowing form, keeps this liquid from
  // spreading.
  def.liquid = Liquid::source;
  def.liquid_source = def.liquid_flowing = name;
  def.viscosity = 7;
  def.liquid_range = 0;
  def.renewable = false;
  // The same amounts as in harvest: 1 or 2 at stage 2, 2 or 3 at stage 3.
  def.drop = stage < bears ? Drop(nothing) : Drop(1, {{{cat(berry, " ", stage - 1)}, 2}, {{cat(berry, " ", stage)}}});
  // stage is copied, since clicks come after register_bush has returned.
  def.on_rightclick = [stage](Pos pos, const Node&, Object clicker, ItemStack& stack, const Pointed& pointed) {
    return rightclick(pos, clicker, stack, pointed, stage);
  };
  if (stage < bears) {
    def.fields.add(ripens_into(bush(bears)));
    def.fields.add(clicked_with([](const ItemStack& held) { return held.name == "kyr_bone_meal:bone_meal"; }));
  }
  def.fields.add(_kyr_hardness(0));
  def.fields.add(_on_bone_meal(stage < ripe ? feeds("plant_sweet_berry_bush", 1, 1) : Feed(shake)));
  register_node(name, def);
  register_alias(cat("kyr_sweet_berry:sweet_berry_bush_", stage), name);
}

}  // namespace

void load_sweet_berries() {
  for (int stage = 0; stage <= 3; ++stage) register_bush(stage);
  register_food({
      .name = berry,
      .description = S("Sweet Berry"),
      .image = "kyr_farming_sweet_berry.png",
      .groups = {{"food", 2}, {"eatable", 1}, {"compostability", 30}},
      .points = 1,
      .saturation = 0.4,
  });
  // Must follow register_food, which creates the item. It puts planting ahead of eating.
  edit_item(berry).on_place = place_berry;
  register_alias("kyr_sweet_berry:sweet_berry", berry);
  // The name must match the one given to feeds in register_bush.
  add_plant({"plant_sweet_berry_bush", bush(3), {bush(0), bush(1), bush(2)}, 8.7019, 35});
  on_step.add(step);
}

}  // namespace tarnwick::kyr_farming
