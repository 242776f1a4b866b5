// growth.cpp: how crops grow, also while nobody is near, and how they are planted.
#include "kyr_farming/parts.h"

namespace tarnwick::kyr_farming {
namespace {

struct Stage { Name identifier; int number; };  // 0 = full-grown or a stem with its gourd
struct State {
  std::unordered_map<Name, Plant> plants;
  std::unordered_map<Name, Stage> stages;
  double growth_factor = settings().number("wex_plant_growth", 1);
};
PerGame<State> state;

Name crop_at(Pos pos) {
  const auto stage = state->stages.find(node_name(pos));
  return stage == state->stages.end() ? Name() : stage->second.identifier;
}

// 1 without farmland, up to 10 when all of it around is wet.
double get_moisture_level(Pos plant) {
  double level = 1;
  for (int x = -1; x <= 1; ++x)
    for (int z = -1; z <= 1; ++z) {
      const int soil = group(get_node(plant + Pos{x, -1, z}), "soil");
      if (soil >= 2) level += (soil > 2 ? 3 : 1) * (x || z ? 0.25 : 1);
    }
  return level;
}

// Rows of one crop thrive, whole fields of it don't.
double get_same_crop_penalty(Pos plant) {
  const Name crop = crop_at(plant);
  const auto same = [&](int x, int z) { return crop_at(plant + Pos{x, 0, z}) == crop; };
  if (crop.empty()) return 1;
  if ((same(-1, 0) || same(1, 0)) && (same(0, -1) || same(0, 1))) return 0.5;
  return same(-1, -1) || same(1, -1) || same(1, 1) || same(-1, 1) ? 0.5 : 1;
}

void catch_up(Pos pos, const Node& node, double seconds_asleep) {
  const auto stage = state->stages.find(node.name);
  if (stage == state->stages.end()) return;
  const auto found = state->plants.find(stage->second.identifier);
  if (found == state->plants.end() || found->second.interval <= 0) return;
  const Plant& plant = found->second;
  int stages = 0;
  const int enough = 100 * static_cast<int>(plant.names.size());
  for (double rolls = std::floor(seconds_asleep / plant.interval); rolls > 0 && stages < enough; --rolls) stages += random_int(1, plant.chance) == 1;
  if (stages) grow_plant(plant.identifier, pos, node, stages);
}

const Module module{"kyr_farming",
                    {.needs = {"kyr_core", "kyr_hunger", "kyr_sounds", "kyr_util", "kyr_worlds", "screwdriver", "kyr_armor", "mobs_yrm"}, .after = {"doc"}}, [] {
  load_growth();
  load_soil();
  load_hoes();
  load_wheat();
  load_pumpkins();
  load_melons();
  load_root_crops();
  load_sweet_berries();
}};

}  // namespace

double growth_factor() { return std::max(state->growth_factor, 0.0); }

bool lucky(Pos plant) {
  const double odds = std::floor(25 / (get_moisture_level(plant) * get_same_crop_penalty(plant))) + 1;
  return random_real() * odds < 3;
}

void count_as(Name node, Name identifier) { state->stages[node] = {identifier, 0}; }

void load_growth() {
  register_load_action({.name = "kyr_farming:growth", .label = "Add growth for unloaded farming plants", .nodes = {"group:plant"}, .every_time = true, .action = catch_up});
}

void add_plant(const Plant& plant) {
  Plant known = plant;
  known.interval = growth_factor() > 0 ? plant.interval / growth_factor() : 0;
  state->plants[plant.identifier] = known;
  int number = 0;
  for (const Name stage : plant.names) state->stages[stage] = {plant.identifier, ++number};
  state->stages[plant.full_grown] = {plant.identifier, 0};
  if (known.interval <= 0) return;
  register_periodic({
      .label = cat("Farming plant growth (", plant.identifier, ")"),
      .nodes = plant.names,
      .interval = known.interval,
      .chance = static_cast<double>(plant.chance),
      .action = [identifier = plant.identifier](Pos pos, const Node& node) { grow_plant(identifier, pos, node, 1); },
  });
}

bool grow_plant(Name identifier, Pos pos, const Node& node, int stages, bool ignore_light_water) {
  const auto plant = state->plants.find(identifier);
  if (plant == state->plants.end()) return false;
  if (!ignore_light_water) for (int tries = stages; tries > 0; --tries) if (!lucky(pos)) --stages;
  const auto stage = state->stages.find(node.name);
  if (stages <= 0 || stage == state->stages.end() || stage->second.identifier != identifier || !stage->second.number) return false;
  const std::size_t next = static_cast<std::size_t>(stage->second.number + stages);
  const List<Name>& names = plant->second.names;
  set_node(pos, {next <= names.size() ? names[next - 1] : plant->second.full_grown, node.byte});
  return true;
}

Answer place_seed(ItemStack& stack, Object placer, const Pointed& pointed, Name plant) {
  if (pointed.kind != Pointed::node) return {};
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  const Pos pos = pointed.above;
  if (node_name(pos) != "air" || group(get_node(pos.below()), "soil") < 2) return {};
  if (kyr_util::check_position_protection(pos, placer)) return stack;
  const ItemDef& def = item_def(plant);
  if (!def.sounds.place.name.empty()) play_sound(def.sounds.place, {.pos = Vec(pos)}, true);
  set_node(pos, {plant, def.place_byte});
  if (!is_creative(placer.name())) stack.take();
  return stack;
}

ItemDef crop_def(Text description, Text texture, double top) {
  return {
      .description = description,
      .groups = {{"dig_immediate", 3}, {"not_in_creative_inventory", 1}, {"plant", 1}, {"attached_node", 1}, {"dig_by_water", 1}, {"destroy_by_lava_flow", 1}, {"dig_by_piston", 1}},
      .inventory_image = texture,
      .wield_image = texture,
      .sounds = kyr_sounds::node_sound_leaves_defaults(),
      .draw = Draw::plant,
      .tiles = {texture},
      .byte_kind = ByteKind::mesh_option,
      .place_byte = 3,
      .light_passes = true,
      .sunlight_passes = true,
      .walkable = false,
      .selection_box = {{-0.5, -0.5, -0.5, 0.5, top, 0.5}},
      .fields = {_kyr_blast_resistance(0)},
  };
}

Feed feeds(Name identifier, int min_stages, int max_stages) {
  return [=](ItemStack&, Object, const Pointed& pointed) {
    return grow_plant(identifier, pointed.under, get_node(pointed.under), random_int(min_stages, max_stages), true);
  };
}

void register_seeds(const Seeds& seeds) {
  register_craftitem(seeds.name, ItemDef{
      .description = seeds.description,
      .groups = {{"craftitem", 1}, {"compostability", 30}},
      .inventory_image = seeds.image,
      .on_place = [plant = seeds.plant](ItemStack& stack, Object placer, const Pointed& pointed) { return place_seed(stack, placer, pointed, plant); },
      .fields = {_tt_help(S("Grows on farmland")), _doc_items_longdesc(seeds.longdesc), _doc_items_usagehelp(seeds.usagehelp)},
  });
}

void register_food(const Food& food) {
  const auto eat = [points = food.points, leaves = food.leaves](ItemStack& stack, Object user, const Pointed& pointed) {
    return kyr_hunger::delayed_item_eat(stack, user, pointed, points, ItemStack(leaves));
  };
  ItemDef def{
      .description = food.description,
      .groups = food.groups,
      .inventory_image = food.image,
      .on_place = eat,
      .on_secondary_use = eat,
      .fields = {_kyr_saturation(food.saturation), _doc_items_longdesc(food.longdesc.empty() ? S("This is a food item which can be eaten.") : food.longdesc)},
  };
  if (food.stack_max) def.stack_max = food.stack_max;
  if (!food.usagehelp.empty()) def.fields.add(_doc_items_usagehelp(food.usagehelp));
  if (!food.tt_help.empty()) def.fields.add(_tt_help(food.tt_help));
  if (!food.plant.empty())
    def.on_place = [eat, plant = food.plant](ItemStack& stack, Object user, const Pointed& pointed) {
      const Answer planted = place_seed(stack, user, pointed, plant);
      return planted ? planted : eat(stack, user, pointed);
    };
  register_craftitem(food.name, def);
}

}  // namespace tarnwick::kyr_farming
