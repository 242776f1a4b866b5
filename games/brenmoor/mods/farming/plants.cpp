// plants.cpp: a seed sprouts on soil that suits it; its stages grow on wet soil, in the right light.
#include "engine/defs/ripe.h"
#include "farming/parts.h"

namespace brenmoor::farming {
namespace {

struct State {
  std::map<Name, Plant> plants;
  // Set only while place_node runs, and null at other times. leave_harvest reads it to tell
  // building from water or falling nodes.
  Object builder{};  // who places something right now
};
PerGame<State> state;

// From -8/16 to -5/16, so the box is 3/16 of a node high.
constexpr Box low{-0.5, -0.5, -0.5, 0.5, -5.0 / 16, 0.5};
// The first two are ranks of the group "soil", as soil.cpp gives them to dry and wet fields. The
// third is the byte that a seed is placed with.
constexpr int tilled = 2, wet = 3, on_floor = 1;

// The full wait before the next stage. tick_again is the shorter wait after a try that failed, so
// a crop soon notices that its soil got wet or that it is light again.
void tick(Pos pos) { start_timer(pos, random_int(166, 286)); }
void tick_again(Pos pos) { start_timer(pos, random_int(40, 80)); }

// The byte comes from the stage that is left, not from the next one. register_plant gives all
// stages the same byte, so it stays constant, and it is 0 where the plant has none. A timer starts
// only if the new stage has a next one, which is how growth ends at the ripe plant.
void grow_into(Pos pos, const ItemDef& def, Name next) {
  swap_node(pos, {next, def.fields[stage_byte].value_or(0)});
  if (item_def(next).fields.has(next_plant.name)) tick(pos);
}

// Serves seeds and stages alike. Only seeds carry the field fertility, and they need neither wet
// soil nor light, just soil in one of their groups.
void grow(Pos pos) {
  const ItemDef& def = item_def(get_node(pos));
  const Name* next = def.fields[next_plant];
  if (!next) return;
  if (const List<Name>* suits = def.fields[fertility]) {
    // The ground below may not be loaded. That says nothing about the soil, so the seed tries
    // again later.
    const auto soil = find_node(pos.below());
    if (!soil) return tick_again(pos);
    for (const Name kind : *suits)
      if (group(*soil, kind)) return grow_into(pos, def, *next);
    // No timer is started here, so a seed on soil that doesn't suit it stops trying.
    return;  // it stays a seed
  }
  const auto* own = def.fields[own_can_grow];
  const auto light = light_at(pos);
  // A plant's own test takes the place of can_grow, and with it the need for wet soil, but the
  // light must still fit. Both limits are included; without them 0 to 15 will do. Unknown light
  // counts as a failed try.
  const bool grows =
      (own ? (*own)(pos) : can_grow(pos)) && light && *light >= def.fields[minlight].value_or(0) &&
      *light <= def.fields[maxlight].value_or(15);
  if (grows) grow_into(pos, def, *next);
  else tick_again(pos);
}

void register_seed(const Registered& plant, const Plant& from) {
  ItemDef def{
      .description = from.description,
      .groups = {{"seed", 1}, {"snappy", 3}, {"attached_node", 1}, {"flammable", 2}},
      .inventory_image = from.inventory_image,
      .wield_image = from.inventory_image,
      .sounds = default_::node_sound_dirt_defaults({
          .dig = {"", 0.0},
          .dug = {"default_grass_footstep", 0.2},
          .place = {"default_place_node", 0.25},
      }),
      .on_place =
          [seed = plant.seed](ItemStack& stack, Object placer, const Pointed& pointed) {
            // The node that is pointed at gets the click first. If it answers, no seed is placed.
            if (const Answer clicked = default_::click_pointed_node(stack, placer, pointed)) return clicked;
            return place_seed(stack, placer, pointed, seed);
          },
      .draw = Draw::signlike,
      .tiles = {Tile(from.inventory_image)},
      .byte_kind = ByteKind::wall_mounted,
      .light_passes = true,
      .sunlight_passes = true,
      .walkable = false,
      .selection_box = {low},
      .on_timer = [](Pos pos) { grow_plant(pos); },
      .fields = {fertility(from.fertility), next_plant(cat(plant.harvest, "_1")), minlight(from.minlight),
          maxlight(from.maxlight)},
  };
  // The seed itself joins the groups of the soils that it sprouts on.
  for (const Name soil : from.fertility) def.groups.set(soil, 1);
  def.fields.set(ripens_into(cat(plant.harvest, "_", from.steps)));
  if (from.byte) def.fields.set(stage_byte(*from.byte));
  register_node(cat(":", plant.seed), def);
}

// Each later stage yields more often; a ripe plant always gives back its seed.
Drop harvest(const Registered& plant, int stage, int steps) {
  // Falls evenly from 8 at the first stage to 1 at the last: with 8 steps, stage 4 gives 8 - 3 * 7
  // / 7 = 5. A single step is ripe at once, and the special case avoids a division by zero.
  const double rarity = steps == 1 ? 1 : 8 - (stage - 1) * 7.0 / (steps - 1);
  const Text fruit = plant.harvest, seed = plant.seed;
  return {0, {{.items = {fruit}, .rarity = rarity}, {.items = {fruit}, .rarity = 2 * rarity},
                 {.items = {seed}, .rarity = rarity}, {.items = {seed}, .rarity = 2 * rarity}}};
}

// What is built, poured or falls into the place of a crop leaves its harvest, as the next owner's or on top of it. Fire
// doesn't.
void leave_harvest(Pos pos, const Node& old) {
  const Node now = get_node(pos);
  // The place already holds its new node. Air means that the crop was dug or removed, and a plant
  // is what a crop grows into; neither may yield a second harvest here.
  if (now.name == "air" || group(now, "plant") || group(now, "igniter")) return;
  const Object builder = state->builder;
  handle_drops(builder ? pos : pos.above(), node_drops(old), builder);
}

void register_stage(const Registered& plant, Name own_name, const Plant& from, int stage) {
  const Name name = cat(plant.harvest, "_", stage);
  ItemDef def{
      .groups = {{"snappy", 3}, {"flammable", 2}, {"plant", 1}, {"not_in_creative_inventory", 1}, {"attached_node", 1}},
      .sounds = default_::node_sound_leaves_defaults(),
      .draw = Draw::plant,
      .tiles = {Tile(cat(replace_all(name.str(), ":", "_"), ".png"))},
      .waving = 1,
      .byte_kind = from.byte_kind,
      .light_passes = true,
      .walkable = false,
      .buildable_to = true,
      .selection_box = {low},
      .drop = harvest(plant, stage, from.steps),
      .after_destruct = leave_harvest,
      .on_timer = [](Pos pos) { grow_plant(pos); },
      .fields = {minlight(from.minlight), maxlight(from.maxlight)},
  };
  // The group is named after the plant without its module and ranks the stages, so stage 3 has
  // rank 3.
  def.groups.set(own_name, stage);
  if (from.byte) {
    def.place_byte = *from.byte;
    def.fields.set(stage_byte(*from.byte));
  }
  // The last stage gets neither field. grow and grow_into take a missing next_plant as the sign
  // that the plant is ripe.
  if (stage < from.steps) {
    def.fields.set(next_plant(cat(plant.harvest, "_", stage + 1)));
    def.fields.set(ripens_into(cat(plant.harvest, "_", from.steps)));
  }
  register_node(cat(":", name), def);
}

}  // namespace

// Timers reach it through a lambda instead of holding grow, so a replacement also takes effect for
// plants that are already registered.
constinit Replaceable<void(Pos)> grow_plant{grow};

// Crops give way to what is built in their place, but to no other plant.
void spare_crops() {
  place_node.wrap(
      [](auto previous, const ItemStack& stack, Object placer, const Pointed& pointed, Byte byte) -> Placed {
        if (pointed.kind == Pointed::node && stack.def().draw == Draw::plant) {
          // A crop can be built into, so aiming at one picks its own place, and aiming at solid
          // ground picks the place in front of it.
          const Pos pos = def_at(pointed.under).buildable_to ? pointed.under : pointed.above;
          if (group(get_node(pos), "plant")) return {stack, {}};
        }
        // Must surround the call: leave_harvest needs the builder while the crop is replaced, and
        // a builder left over would later be given what water washes away.
        state->builder = placer;
        const Placed placed = previous(stack, placer, pointed, byte);
        state->builder = {};
        return placed;
      });
}

const std::map<Name, Plant>& registered_plants() { return state->plants; }

// The rule for plants without a test of their own. Dry tilled soil, rank 2, lets a seed sprout but
// holds up its stages.
bool can_grow(Pos pos) { return group(get_node(pos.below()), "soil") >= wet; }

std::optional<Registered> register_plant(Name name, Plant from) {
  // A plant needs at least one stage; otherwise nothing at all is registered and the result is
  // empty.
  if (from.steps < 1) return {};
  // "mod:corn" splits into "mod" and "corn". Without a colon, find gives npos and npos + 1 wraps
  // to 0, so both parts are the whole name.
  const std::string text = name.str(), module = text.substr(0, text.find(':')), own = text.substr(text.find(':') + 1);
  if (from.description.empty()) from.description = S("Seed");
  if (from.harvest_description.empty()) from.harvest_description = upper(own.substr(0, 1)) + own.substr(1);
  if (from.inventory_image.empty()) from.inventory_image = "unknown_item.png";
  if (!from.groups.size()) from.groups = {{"flammable", 2}};
  // The key lacks the module, so a later plant with the same own name replaces the entry of an
  // earlier one.
  state->plants.insert_or_assign(Name(own), from);

  const Registered plant{cat(module, ":seed_", own), name};
  register_seed(plant, from);
  register_craftitem(cat(":", name),
      ItemDef{
          .description = from.harvest_description,
          .groups = from.groups,
          .inventory_image = cat(module, "_", own, ".png"),
      });
  // All that still has to grow: with 3 steps the seed, stage 1 and stage 2, but not the ripe stage
  // 3.
  List<Name> growing{plant.seed};
  for (int stage = 1; stage <= from.steps; ++stage) {
    register_stage(plant, own, from, stage);
    if (stage < from.steps) growing.add(cat(name, "_", stage));
  }
  // Plants of older worlds have no timers yet.
  register_load_action({.name = cat(":", module, ":start_nodetimer_", own), .nodes = growing, .action = tick_again});
  return plant;
}

Answer place_seed(ItemStack& stack, Object placer, const Pointed& pointed, Name seed) {
  if (pointed.kind != Pointed::node) return stack;
  const std::string& player = placer.name();
  for (const Pos pos : {pointed.under, pointed.above})
    if (is_protected(pos, player)) {
      record_violation(pos, player);
      return {};
    }
  const Node soil = get_node(pointed.under);
  const ItemDef *under = find_item(soil.name), *above = find_item(node_name(pointed.above));
  // True only when the top of the soil was hit; seeds don't go on its sides or underside.
  const bool on_top = pointed.above == pointed.under.above();
  const bool is_free = on_top && above && above->buildable_to && !above->groups["plant"];
  // Dry tilled soil is enough here. Whether the soil suits this seed is left to grow, so a seed
  // can be placed where it won't sprout.
  if (!under || !is_free || group(soil, "soil") < tilled) return stack;
  if (placer) default_::log_player_action(placer, "places node", seed, "at", pointed.above);
  set_node(pointed.above, {seed, on_floor});
  // The seed's definition starts no timer when it is placed, so the first one has to be started by
  // hand.
  tick(pointed.above);
  if (!is_creative(player)) stack.take();
  return stack;
}

}  // namespace brenmoor::farming
