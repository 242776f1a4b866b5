/*
 * Registers campfires in an unlit and a lit form, where the lit one cooks food, smokes and sets
 * players and mobs on fire. Each lit campfire keeps its own state: the food lies in four inventory
 * slots, while the metadata holds a countdown and an entity position for each spot and the id of
 * the smoke spawner. A click lays food down through take_item, which starts the node timer, and
 * the timer runs cook_item until the spots are empty. Replacing or removing the lit node ends the
 * smoke and drops the food, so the ways of putting it out only need to change the node.
 */
#include "kyr_autogroup/kyr_autogroup.h"
#include "kyr_burning/kyr_burning.h"
#include "kyr_campfires/kyr_campfires.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_experience/kyr_experience.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"
#include "wex_projectile/wex_projectile.h"
#include "tt/tt.h"

namespace tarnwick::kyr_campfires {
namespace {

// Spots are counted from 1 to 4, in the inventory as in the metadata keys. The cooking time is
// counted in runs of cook_item, which the timer makes about a second each.
constexpr int spots = 4, cooking_runs = 30;
constexpr double burn_check_seconds = 0.5;
constexpr Name food_entity = "kyr_campfires:food_entity";

struct State {
  double since_burn_check = 0;
};
PerGame<State> state;

// Where a spot's food lies, and what the campfire remembers of it.
std::string key(const char* what, int spot) { return cat(what, "_", spot); }
// Spot 1 lies at -0.25, -0.25 and spot 3 at 0.25, 0.25, hence the index of spot - 1. The height of
// -0.04 is just above the top of the campfire's box at -0.05.
Vec spot_place(Pos pos, int spot) {
  constexpr double x[] = {-0.25, 0.25, 0.25, -0.25}, z[] = {-0.25, -0.25, 0.25, 0.25};
  return Vec(pos) + Vec{x[spot - 1], -0.04, z[spot - 1]};
}
// Without a position the three texts are cleared, which is done once the food's entity has been
// removed.
void remember_food(Metadata& m, int spot, std::optional<Vec> at) {
  m.set(key("food_x", spot), at ? number_text(at->x) : "");
  m.set(key("food_y", spot), at ? number_text(at->y) : "");
  m.set(key("food_z", spot), at ? number_text(at->z) : "");
}
// The search has a radius of 0, so the remembered position must be exactly the entity's own. That
// is why take_item stores food.pos() after the entity has been made.
Object shown_food(const Metadata& m, int spot) {
  const auto x = read_number(m.text(key("food_x", spot))), y = read_number(m.text(key("food_y", spot))),
             z = read_number(m.text(key("food_z", spot)));
  if (x && y && z)
    for (const Object object : objects_near({*x, *y, *z}, 0))
      if (object.is(food_entity)) return object;
  return {};
}
void show_item(Object food, Name item) {
  food.change_properties([item](Properties& p) { p.item = item; });
}

}  // namespace

// Fills the first empty slot and stops there, so a click lays down one piece at most. With four
// pieces on the fire the loop finds no room and the stack stays as it is.
void take_item(Pos pos, Object player, ItemStack& stack) {
  if (!group(stack.name, "campfire_cookable") || kyr_util::check_position_protection(pos, player)) return;
  Inventory& slots = inventory(pos);
  for (int spot = 1; spot <= spots; ++spot) {
    if (!slots.at("main", spot).empty()) continue;
    slots.set("main", spot, stack.peek());
    if (!is_creative(player.name())) stack.take();
    Metadata& m = meta(pos);
    // The countdown has to be set anew for each piece, since the spot may have been used before
    // and its count have run down to 0.
    m.set(key("cooktime", spot), cooking_runs);
    if (Object food = add_entity(spot_place(pos, spot), food_entity); food) {
      show_item(food, slots.at("main", spot).name);
      remember_food(m, spot, food.pos());
    }
    break;
  }
  // This timer is what calls cook_item.
  start_timer(pos, 1);
}

// Each run either counts a spot down by one or, at 0, hands its food over. A piece laid down with
// 30 is therefore counted down in 30 runs and comes out in the 31st.
bool cook_item(Pos pos) {
  Inventory& slots = inventory(pos);
  Metadata& m = meta(pos);
  int free = 0;
  for (int spot = 1; spot <= spots; ++spot) {
    const ItemStack item = slots.get("main", spot);
    Object food = shown_food(m, spot);
    // The entity is defined with mutton as its item, so the slot's item is put on it again at each
    // run.
    if (food && !item.empty()) show_item(food, item.name);
    const long long time = m.whole(key("cooktime", spot));
    if (item.empty()) {
      ++free;
    } else if (time > 0) {
      m.set(key("cooktime", spot), time - 1);
    } else if (food) {
      food.remove();
      remember_food(m, spot, {});
      add_item(pos, craft_result(Method::cooking, 1, {item}).output);
      // The experience appears about half a node (1 / 1.95 is 0.51) from the centre, against the
      // way the campfire faces.
      kyr_experience::throw_xp(Vec(pos) + facing_direction(get_node(pos).byte) / -1.95, 1);
      slots.set("main", spot, {});
      ++free;
    }
  }
  // A spot emptied in this run already counts as free, so the run that hands over the last piece
  // is also the one that returns false.
  return free < spots;
}

namespace {

// Goes by distance and not by the remembered positions. The spots are about 0.36 from the centre,
// well within the 0.5 searched.
void remove_food(Pos pos) {
  for (Object object : objects_near(pos, 0.5))
    if (object.is(food_entity)) object.remove();
}

// Smoke

void stop_smoke(Pos pos) {
  const long long id = meta(pos).whole("particle_spawner_id");
  if (id > 0) remove_spawner(static_cast<int>(id));
}

// Stores the spawner's id in the metadata, which is the one place stop_smoke can find it. Whoever
// starts smoke where some may already rise has to stop the old one first, or its id is
// overwritten. The hay below is looked at here only, so hay laid later has no effect until the
// smoke is started again.
void start_smoke(Pos pos) {
  const double life = node_name(pos.below()) == "kyr_farming:hay_block" ? 4 : 2.4;
  const auto image = [](int number) { return cat("kyr_campfires_particle_", number, ".png"); };
  std::vector<std::string> textures{image(1)};
  for (const int number : {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 11, 12})
    textures.push_back(image(number) + "^[opacity:180");
  meta(pos).set("particle_spawner_id",
      add_spawner({
          .pos = {Vec(pos) + Vec{-0.25, 0, -0.25}, Vec(pos) + Vec{0.25, 0, 0.25}},
          .velocity = {{-0.2, 0.5, -0.2}, {0.2, 1, 0.2}},
          .acceleration = Vec{0, 0.5, 0},
          .life = {life, 2 * life},
          .size = {6, 8},
          .amount = 3,
          .seconds = 0,
          .collides = true,
          .textures = textures,
      }));
}

// Lighting, smothering, digging

void smother(Pos pos, const Node& node, Object player, ItemStack& shovel) {
  if (kyr_util::check_position_protection(pos, player)) return;
  if (!is_creative(player.name())) {
    shovel.add_wear(kyr_autogroup::get_wear(shovel.name, "shovely"));
    tt::reload_itemstack_description(shovel);
  }
  // The dereference needs a node that has the field, as the lit campfires do; rightclick is set on
  // those alone. Passing the byte on keeps the campfire facing the same way.
  set_node(pos, {*item_def(node).fields[_kyr_campfires_smothered_form], node.byte});
  play_sound({"fire_extinguish_flame", 0.25}, {.pos = Vec(pos), .distance = 16}, true);
}

// Any node counts here, even one with placing rules of its own. Such a click still reaches
// rightclick, which gives the stack back unchanged.
bool is_clicked_with(const ItemStack& held) {
  return group(held.name, "shovel") || group(held.name, "campfire_cookable") || held.def().kind == ItemKind::node;
}

// Plain blocks are built against it. Those with rules of their own for placing aren't: beds, maps, spawners.
Answer rightclick(Pos pos, const Node& node, Object player, ItemStack& stack, const Pointed& pointed) {
  const ItemDef& held = stack.def();
  // The order decides for items that fit twice: a node that can be cooked is laid on the fire and
  // not built against it.
  if (group(stack.name, "shovel")) smother(pos, node, player, stack);
  else if (group(stack.name, "campfire_cookable")) take_item(pos, player, stack);
  else if (pointed.kind == Pointed::node && held.kind == ItemKind::node && !held.on_place)
    return place_node(stack, player, pointed, {}).stack;
  return stack;
}

// Both forms have an empty drop of their own, so whatever digging yields comes from here. Silk
// touch gives the lit form, even when an unlit campfire was dug. In creative mode the player gets
// a lit one, unless the inventory already holds it.
void drop_campfire(Pos pos, Object digger, Name lit, Text drops) {
  if (!digger.is_player()) return;
  if (!is_creative(digger.name())) {
    add_item(pos, kyr_enchanting::has_enchantment(digger.wielded(), "silk_touch") ? ItemStack(lit) : ItemStack(drops));
  } else if (Inventory& inventory = digger.inventory(); !inventory.contains("main", lit)) {
    inventory.add("main", lit);
  }
}

// Burning

void burn(Object object) {
  const auto pos = object.find_pos();
  if (pos && find_node_near(*pos, 0.4, {"group:lit_campfire"}, true)) kyr_burning::set_on_fire(object, 5);
}

bool is_safe(Player player) {
  return player.holds(Key::sneak) ||
         kyr_enchanting::has_enchantment(player.inventory().get("armor", 5), "frost_walker") ||
         kyr_potions::has_effect(player, "fire_resistance");
}

// The clock goes back to 0 and doesn't carry the rest over: with steps of 0.3 seconds it reaches
// 0.6, checks, and starts again from 0.
void step(double seconds) {
  state->since_burn_check += seconds;
  if (state->since_burn_check < burn_check_seconds) return;
  state->since_burn_check = 0;
  for (Player player : players())
    if (!is_safe(player)) burn(player);
  for (const Object entity : all_entities())
    if (entity[is_mob]) burn(entity);
}

void load() {
  register_entity(food_entity,
      EntityDef{
          .properties =
              {
                  .collision_box = Box{0, 0, 0, 0, 0, 0},
                  .pointable = false,
                  .visual = Visual::wielditem,
                  .visual_size = Vec{0.25, 0.25, 0.25},
                  .item = "kyr_mobitems:mutton",
              },
          .on_activate =
              [](Object self) {
                // A quarter turn about the x axis lays the item flat.
                self.set_rotation({-std::numbers::pi / 2, 0, 0});
              },
      });
  register_campfire("kyr_campfires:campfire",
      {S("Campfire"), "kyr_campfires_campfire_inv.png", "kyr_campfires_campfire_fire.png",
          "kyr_campfires_campfire_log_lit.png", "kyr_core:charcoal_lump 2", 14, 1});
  register_campfire("kyr_campfires:soul_campfire",
      {S("Soul Campfire"), "kyr_campfires_soul_campfire_inv.png", "kyr_campfires_soul_campfire_fire.png",
          "kyr_campfires_soul_campfire_log_lit.png", "kyr_blackstone:soul_soil", 10, 2});
  constexpr Name s = "kyr_core:stick", t = "group:tree";
  register_shaped("kyr_campfires:campfire_lit", {{"", s, ""}, {s, "group:coal", s}, {t, t, t}});
  register_shaped("kyr_campfires:soul_campfire_lit", {{"", s, ""}, {s, "group:soul_block", s}, {t, t, t}});
  register_load_action({
      .name = "kyr_campfires:campfire_smoke",
      .label = "Campfire Smoke",
      .nodes = {"group:lit_campfire"},
      .every_time = true,
      .action =
          [](Pos pos) {
            // The metadata may still hold an id from before the area was loaded, so the old
            // spawner is stopped before a new id takes its place.
            stop_smoke(pos);
            start_smoke(pos);
          },
  });
  on_step.add(step);
}

const Module module{"kyr_campfires", {.needs = {"kyr_sounds", "kyr_util", "kyr_autogroup"}}, load};

}  // namespace

void register_campfire(Name name, const Campfire& campfire) {
  const Name lit = cat(name, "_lit");
  // The callbacks run long after this call, so the name and the drops are captured by copy and not
  // through the campfire argument.
  const auto drops = [lit, drops = campfire.drops](Pos pos, Object digger) { drop_campfire(pos, digger, lit, drops); };
  ItemDef def{
      .description = campfire.description,
      .groups = {{"handy", 1}, {"axey", 1}, {"material_wood", 1}},
      .inventory_image = campfire.inv_texture,
      .wield_image = campfire.inv_texture,
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .draw = Draw::mesh,
      .tiles = {"kyr_campfires_log.png"},
      .mesh = "kyr_campfires_campfire.obj",
      .alpha = Alpha::clip,
      .byte_kind = ByteKind::four_direction,
      .light_passes = true,
      .selection_box = {{-0.5, -0.5, -0.5, 0.5, -0.05, 0.5}},
      .collision_box = {{-0.5, -0.5, -0.5, 0.5, -0.05, 0.5}},
      .drop = nothing,
      .fields = {_kyr_hardness(2), _kyr_blast_resistance(2), _tt_help(S("Cooks food and keeps bees happy.")),
          _doc_items_longdesc(S("Campfires have multiple uses, including keeping bees happy, cooking raw meat and "
                                "fish, and as a trap. Lay raw food on it to cook it."))},
  };
  // Has to be copied before the changes further down, which give def its light, damage and
  // cooking.
  ItemDef cold = def;
  cold.groups.add({"not_in_creative_inventory", 1});
  cold.groups.add({"campfire", 1});
  cold.after_dig = [drops](Pos pos, const Node&, const OldMeta&, Object digger) { drops(pos, digger); };
  cold.fields.add(_on_ignite([](Object, const Pointed& pointed) {
    light_campfire(pointed.under);
    return true;
  }));
  cold.fields.add(wex_projectile::of_node({[](Object projectile, Vec pos) {
    if (kyr_burning::is_burning(projectile)) light_campfire(node_at(pos));
  }}));
  register_node(cat(":", name), cold);

  def.groups.add({"lit_campfire", 1});
  def.tiles = {Tile(campfire.fire_texture, 32, 16, 0.8)};
  def.overlay_tiles = {Tile(campfire.lit_logs_texture, 32, 16, 2)};
  def.light_source = campfire.lightlevel;
  def.damage_per_second = campfire.damage;
  def.on_construct = [](Pos pos) {
    // The slots must exist before take_item or cook_item looks for them, so they are made as soon
    // as the node is set.
    inventory(pos).set_size("main", spots);
    start_smoke(pos);
  };
  // Whatever ends the fire: the smoke ends too, and what was cooking falls off.
  def.on_destruct = [drop_food = kyr_util::drop_items_from_meta_container("main")](Pos pos) {
    // The smoke's id and the food are both read from the node's own data, so this has to happen
    // while the node is still there.
    stop_smoke(pos);
    drop_food(pos, get_node(pos), {});
    remove_food(pos);
  };
  def.on_rightclick = rightclick;
  def.fields.add(clicked_with(is_clicked_with));
  def.on_timer = cook_item;
  def.after_dig = [drops](Pos pos, const Node&, const OldMeta&, Object digger) { drops(pos, digger); };
  def.fields.add(on_blast([](Pos pos) { remove_node(pos); }));
  def.fields.add(_kyr_campfires_smothered_form(name));
  register_node(cat(":", lit), def);
}

// Finds the lit form by its name alone, so the node at this place must be an unlit campfire from
// register_campfire. The byte is kept, and with it the direction.
void light_campfire(Pos pos) {
  const Node node = get_node(pos);
  set_node(pos, {cat(node.name, "_lit"), node.byte});
}

}  // namespace tarnwick::kyr_campfires
