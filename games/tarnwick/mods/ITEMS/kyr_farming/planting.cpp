// planting.cpp: seeds, what grows of them, and food. Some things are both seed and food.
#include "kyr_farming/parts.h"

namespace tarnwick::kyr_farming {

// An empty answer says that nothing could be planted here, and get_seed_or_eat_callback then goes
// on to eating. So each way out has to choose between the two kinds of answer with care.
Answer place_seed(ItemStack& stack, Object placer, const Pointed& pointed, Name plant) {
  if (pointed.kind != Pointed::node) return {};
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  // The free place before the face that was hit. Aimed at the side of a block, the seed goes
  // beside it, if there is farmland under that place.
  const Pos pos = pointed.above;
  // Farmland starts at soil 2, so ground with soil 1 is refused.
  if (node_name(pos) != "air" || group(get_node(pos.below()), "soil") < 2) return {};
  // Answers with the stack and not with nothing, or food aimed at protected farmland would be
  // eaten instead.
  if (kyr_util::check_position_protection(pos, placer)) return stack;
  const ItemDef& def = item_def(plant);
  if (!def.sounds.place.name.empty()) play_sound(def.sounds.place, {.pos = Vec(pos)}, true);
  // The byte is given by hand, since set_node takes the node just as it is told.
  set_node(pos, {plant, def.place_byte});
  if (!is_creative(placer.name())) stack.take();
  return stack;
}

Handler<Answer(ItemStack&, Object, const Pointed&)> get_seed_or_eat_callback(Name plant, double hp_change) {
  // Copies both values, because the handler is called long after this function has returned.
  return [plant, hp_change](ItemStack& stack, Object user, const Pointed& pointed) {
    const Answer planted = place_seed(stack, user, pointed, plant);
    return planted ? planted : kyr_hunger::delayed_item_eat(stack, user, pointed, hp_change, {});
  };
}

// The common base of crops and stems: it is no obstacle, lets light through, and goes when water
// or a piston reaches it. Callers change the result before they register it.
ItemDef plant_def(Text description, Text texture, const Box& selection) {
  return {
      .description = description,
      .groups = {{"dig_immediate", 3}, {"not_in_creative_inventory", 1}, {"plant", 1}, {"attached_node", 1},
          {"dig_by_water", 1}, {"dig_by_piston", 1}, {"destroy_by_lava_flow", 1}},
      .inventory_image = texture,
      .wield_image = texture,
      .sounds = kyr_sounds::node_sound_leaves_defaults(),
      .draw = Draw::plant,
      .tiles = {texture},
      .light_passes = true,
      .sunlight_passes = true,
      .walkable = false,
      .selection_box = {selection},
      .fields = {_kyr_blast_resistance(0)},
  };
}

ItemDef crop_def(Text description, Text texture, double top) {
  // The box starts at the ground and ends at top, so low stages can have a low box: 0 would give
  // half a node.
  ItemDef def = plant_def(description, texture, {-0.5, -0.5, -0.5, 0.5, top, 0.5});
  def.byte_kind = ByteKind::mesh_option;
  // place_seed plants with this byte, and grow_plant hands it on to later stages.
  def.place_byte = 3;
  return def;
}

Feed feeds(Name identifier, int min_stages, int max_stages) {
  return [=](ItemStack&, Object, const Pointed& pointed) {
    // Draws how many stages to skip, both ends included, and passes true so that soil and
    // neighbours don't matter. The answer is false for ripe or foreign plants. The stack isn't
    // touched here.
    return grow_plant(identifier, pointed.under, get_node(pointed.under), random_int(min_stages, max_stages), true);
  };
}

void register_stages(
    const std::vector<Name>& names, Name ripe, Text entry_name, Text longdesc, Handler<ItemDef(int)> define) {
  for (std::size_t i = 0; i < names.size(); ++i) {
    // The index starts at 0 and the stage at 1, as in add_plant, so both must get the names in the
    // same order.
    ItemDef def = define(static_cast<int>(i) + 1);
    def.fields.add(ripens_into(ripe));
    if (i == 0) {
      def.fields.add(_doc_items_entry_name(entry_name));
      def.fields.add(_doc_items_longdesc(longdesc));
    } else {
      // Later stages get no page of their own, but lead to that of the first.
      def.fields.add(_doc_items_create_entry(false));
      doc::add_entry_alias("nodes", names[0], "nodes", names[i]);
    }
    register_node(names[i], def);
  }
}

void register_seeds(const Seeds& seeds) {
  register_craftitem(seeds.name,
      ItemDef{
          .description = seeds.description,
          .groups = {{"craftitem", 1}, {"compostability", 30}},
          .inventory_image = seeds.image,
          .on_place = [plant = seeds.plant](ItemStack& stack, Object placer,
                          const Pointed& pointed) { return place_seed(stack, placer, pointed, plant); },
          .fields = {_tt_help(S("Grows on farmland")), _doc_items_longdesc(seeds.longdesc),
              _doc_items_usagehelp(seeds.usagehelp)},
      });
}

void register_food(const Food& food) {
  // Copies what it needs from food, which may be gone when somebody eats.
  const auto eat = [points = food.points, leaves = food.leaves, effect = food.effect](
                       ItemStack& stack, Object user, const Pointed& pointed) {
    if (effect) return kyr_hunger::eat_with_effect(stack, user, pointed, points, effect);
    return kyr_hunger::delayed_item_eat(stack, user, pointed, points, ItemStack(leaves));
  };
  ItemDef def{
      .description = food.description,
      .groups = food.groups,
      .inventory_image = food.image,
      .wield_image = food.image,
      .on_place = eat,
      .on_secondary_use = eat,
      .fields = {_kyr_saturation(food.saturation),
          _doc_items_longdesc(food.longdesc.empty() ? S("This is a food item which can be eaten.") : food.longdesc)},
  };
  // Replaces just on_place, so using it while aiming at nothing still eats.
  if (!food.plant.empty()) def.on_place = get_seed_or_eat_callback(food.plant, food.points);
  // 0 stands for "not given" and leaves the default of ItemDef.
  if (food.stack_max) def.stack_max = food.stack_max;
  if (!food.usagehelp.empty()) def.fields.add(_doc_items_usagehelp(food.usagehelp));
  if (!food.tt_help.empty()) def.fields.add(_tt_help(food.tt_help));
  register_craftitem(food.name, def);
}

}  // namespace tarnwick::kyr_farming
