// kyr_furnaces.cpp: the nodes, and who may put and take what.
#include "doc/doc.h"
#include "engine/server/wants.h"
#include "kyr_craftguide/kyr_craftguide.h"
#include "kyr_experience/kyr_experience.h"
#include "kyr_furnaces/parts.h"
#include "kyr_particles/kyr_particles.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/containers.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_furnaces {
namespace {

// Pays out what the "xp" field has gathered, then removes the field, so that the same cooking
// isn't paid twice. With a player it goes straight to him; without one, as when the node is
// destroyed, it is thrown out into the world.
void give_xp(Pos pos, Player player = {}) {
  const int xp = static_cast<int>(meta(pos).whole("xp"));
  if (xp <= 0) return;
  // Thrown experience starts off the centre, against the facing direction: 1 / 1.95 is about
  // 0.513, just past the face of the block at 0.5, so it doesn't appear inside the furnace.
  if (player) kyr_experience::add_xp(player, xp);
  else kyr_experience::throw_xp(Vec(pos) - facing_direction(get_node(pos).byte) / 1.95, xp);
  meta(pos).remove("xp");
}

// How many of the stack may go into a list; 0 refuses it. The source takes anything, even what
// can't be cooked, and the output takes nothing.
int accepts(Pos pos, Name list, const ItemStack& stack) {
  if (list != "src" && list != "fuel") return 0;
  if (list == "src") return stack.count;
  // Empty buckets and fuels that leave something behind go in singly, and into a free slot,
  // because the remainder needs that slot for itself. A bucket of lava gives 1 here, or 0 if
  // something lies there already; coal leaves nothing and may come as a whole stack.
  const int one_if_empty = inventory(pos).empty("fuel");
  if (stack.name == empty_bucket && kind_at(pos).takes_empty_buckets) return one_if_empty;
  const CraftResult burnt = craft_result(Method::fuel, 1, {stack.peek()});
  if (burnt.seconds == 0) return 0;
  return burnt.rest.at(0).empty() ? stack.count : one_if_empty;
}
// The protection check is true when the player may not touch this place, so true means 0 here.
int allow_put(Pos pos, Name list, int, const ItemStack& stack, Player player) {
  return kyr_util::check_position_protection(pos, player) ? 0 : accepts(pos, list, stack);
}
// A click with shift lays coal into the fire, and ore where it is cooked.
bool has_use_for(Pos pos, Name list, const ItemStack& stack) {
  // Stricter than accepts() for the source: dirt can be laid there by hand, but a click with shift
  // leaves it alone, since cooked_in() gives 0 seconds for it.
  if (list == "fuel") return craft_result(Method::fuel, 1, {stack.peek()}).seconds > 0;
  return list == "src" && cooked_in(kind_at(pos), stack).seconds > 0;
}
int allow_take(Pos pos, Name, int, const ItemStack& stack, Player player) {
  return kyr_util::check_position_protection(pos, player) ? 0 : stack.count;
}
// A move is judged like a put into the target list. allow_put() sees the whole stack of the source
// slot and may allow more than is being moved, hence the smaller number: 5 of 64 coal give min(5,
// 64) = 5.
int allow_move(Pos pos, Name from, int from_slot, Name to, int to_slot, int count, Player player) {
  return std::min(count, allow_put(pos, to, to_slot, inventory(pos).at(from, from_slot), player));
}

// The time count is reset along with the timer; otherwise the first run would take the idle time
// for cooking time.
void start_anew(Pos pos) {
  reset_delta_time(pos);
  start_timer(pos, 1);
}
// Hoppers give and take again and again, which mustn't put the start off each time.
void start_when_idle(Pos pos) {
  // While the timer runs, its count of time has to stay as well, so neither is touched.
  if (!timer_at(pos)) start_anew(pos);
}
// Taking from the output pays all the gathered experience, however few items are taken, and grants
// the achievements listed for that item.
void took(Pos pos, Name list, int, const ItemStack& stack, Player player) {
  if (list != "dst") return;
  for (const Unlock& unlock : kind_at(pos).unlocks)
    if (unlock.item == stack.name) unlock_achievement(player.name(), unlock.achievement);
  give_xp(pos, player);
}
void moved(Pos pos, Name from, int, Name, int, int, Player player) {
  if (from == "dst") give_xp(pos, player);
}

// Runs once the node has been dug, so the contents come from the old metadata handed over and not
// from the position.
void drop_contents(Pos pos, const Node&, const OldMeta& old) { kyr_util::scatter(pos, old, {"src", "dst", "fuel"}); }
void blow_up(Pos pos, double, bool drops) { kyr_util::blow_up(pos, drops, {"src", "dst", "fuel"}); }

// What the idle and the burning node have in common. register_furnace() calls it once for each of
// them and then sets or replaces what differs. Both drop the idle node, so a furnace dug while
// burning comes back unlit.
ItemDef furnace_def(const Furnace& furnace, Text description, const Tile& front) {
  return {
      .description = description,
      .groups = {{"pickaxey", 1}, {"container", 2}, {"deco_block", 1}, {"material_stone", 1}},
      .sounds = kyr_sounds::node_sound_stone_defaults(),
      .tiles = {furnace.top, furnace.bottom, furnace.side, furnace.side, furnace.side, front},
      .byte_kind = ByteKind::facing,
      .ground_content = false,
      .drop = furnace.node,
      .on_destruct =
          [](Pos pos) {
            // This runs while node and metadata are still there: give_xp() needs the stored
            // number, and the facing direction to throw it.
            kyr_particles::delete_node_particlespawners(pos);
            give_xp(pos);
          },
      .after_dig = drop_contents,
      .on_timer = node_timer,
      .on_fields =
          [](Pos, const FormFields& fields, Player player) {
            if (fields.has("__kyr_craftguide")) kyr_craftguide::show(player.name());
          },
      .allow_move = allow_move,
      .allow_put = allow_put,
      .allow_take = allow_take,
      .on_move = moved,
      .on_take = took,
      .fields = {_kyr_hardness(3.5), _kyr_blast_resistance(3.5), kind(furnace), wants(has_use_for),
          on_rotate(screwdriver::rotate_simple), on_blast(blow_up),
          kyr_util::_kyr_hoppers_on_try_pull(hoppers_on_try_pull),
          kyr_util::_kyr_hoppers_on_try_push(hoppers_on_try_push)},
  };
}

void load() {
  constexpr Name node = "kyr_furnaces:furnace", c = "group:cobble";
  register_furnace({
      .node = node,
      .burning = "kyr_furnaces:furnace_active",
      .title = S("Furnace"),
      .burning_title = S("Burning Furnace"),
      .tip = S("Uses fuel to smelt or cook items"),
      .longdesc = S("Furnaces cook or smelt several items, using a furnace fuel, into something else."),
      .usagehelp = S(
          "Use the furnace to open the furnace menu.\n"
          "Place a furnace fuel in the lower slot and the source material in the upper slot.\n"
          "The furnace will slowly use its fuel to smelt the item.\n"
          "The result will be placed into the output slot at the right side.\n"
          "Use the recipe book to see what you can smelt, what you can use as fuel and how long it will burn."),
      .top = "default_furnace_top.png",
      .bottom = "default_furnace_bottom.png",
      .side = "default_furnace_side.png",
      .front = "default_furnace_front.png",
      .burning_front = "default_furnace_front_active.png",
      .takes_empty_buckets = true,
      .unlocks = {{"kyr_core:iron_ingot", "kyr:acquireIron"}, {"kyr_fishing:fish_cooked", "kyr:cookFish"},
          {"kyr_fishing:salmon_cooked", "kyr:cookFish"}},
  });
  register_shaped(node, {{c, c, c}, {c, "", c}, {c, c, c}});
  // The form is stored in the metadata of each placed furnace, so a change to form() doesn't reach
  // those already standing until it is written there again.
  register_load_action({
      .name = "kyr_furnaces:update_formspecs_0_60_0",
      .label = "Update furnace formspecs (0.60.0)",
      .nodes = {node},
      .action = [](Pos pos) { meta(pos).set("formspec", form(kind_at(pos))); },
  });
}

const Module module{"kyr_furnaces",
    {
        .needs = {"kyr_experience", "kyr_formspec", "kyr_particles", "kyr_sounds", "kyr_util", "doc", "screwdriver"},
    },
    load};

}  // namespace

// The output goes first. From the fuel slot a hopper gets just what is no fuel, such as the empty
// bucket that lava leaves, so unburnt coal stays in. An empty result means that there is nothing
// to pull.
kyr_util::HopperSlot hoppers_on_try_pull(Pos pos, Pos, Inventory& hopper, Name list) {
  Inventory& own = inventory(pos);
  const ItemStack &done = own.at("dst", 1), &fuel = own.at("fuel", 1);
  if (!done.empty() && hopper.has_room(list, done)) return {&own, "dst", 1};
  if (!fuel.empty() && !kyr_util::is_fuel(fuel.name) && hopper.has_room(list, fuel)) return {&own, "fuel", 1};
  return {};
}
kyr_util::HopperSlot hoppers_on_try_push(Pos pos, Pos from, Inventory& hopper, Name list) {
  Inventory& own = inventory(pos);
  const Pos way = pos - from;
  // The larger part of the way decides. A hopper right above gives (0, -1, 0), and 1 > 0 leads to
  // the source; one beside it gives (-1, 0, 0), and 0 > 1 fails, so it serves the fuel slot, with
  // fuels alone.
  if (std::abs(way.y) > std::max(std::abs(way.x), std::abs(way.z)))
    return {&own, "src", kyr_util::select_stack(hopper, list, own, "src", {}, 1)};
  return {&own, "fuel",
      kyr_util::select_stack(
          hopper, list, own, "fuel", [](const ItemStack& stack) { return kyr_util::is_fuel(stack.name); }, 1)};
}

void register_furnace(const Furnace& furnace) {
  ItemDef def = furnace_def(furnace, furnace.title, furnace.front);
  // Lists and form are made here, in the idle node. The burning one sets up flames instead, so it
  // has to take over the metadata of an idle one.
  def.on_construct = [](Pos pos) {
    meta(pos).set("formspec", form(kind_at(pos)));
    for (const Name list : {Name("src"), Name("fuel"), Name("dst")}) inventory(pos).set_size(list, 1);
  };
  // Any change by hand wakes the idle furnace: taking from a full output can be what lets it go
  // on. The burning node keeps the plain handlers of furnace_def(), as a new start would upset its
  // running count.
  def.on_put = start_anew;
  def.on_take = [](Pos pos, Name list, int slot, const ItemStack& stack, Player player) {
    start_anew(pos);
    took(pos, list, slot, stack, player);
  };
  def.on_move = [](Pos pos, Name from, int from_slot, Name to, int to_slot, int count, Player player) {
    start_anew(pos);
    moved(pos, from, from_slot, to, to_slot, count, player);
  };
  def.fields.add(kyr_util::_kyr_hoppers_on_after_push(start_when_idle));
  def.fields.add(kyr_util::_kyr_hoppers_on_after_pull(start_when_idle));
  def.fields.add(_tt_help(furnace.tip));
  def.fields.add(_doc_items_longdesc(furnace.longdesc));
  def.fields.add(_doc_items_usagehelp(furnace.usagehelp));
  def.fields.add(_doc_items_hidden(false));
  kyr_util::keep_given_name(def);
  register_node(furnace.node, def);

  // Built afresh rather than copied from def, so that none of the handlers that start an idle
  // furnace get into the burning node.
  ItemDef burning = furnace_def(furnace, furnace.burning_title, furnace.burning_front);
  burning.groups.set("not_in_creative_inventory", 1);
  burning.light_source = 13;
  burning.on_construct = [](Pos pos) { spawn_flames(pos, get_node(pos)); };
  burning.fields.add(_doc_items_create_entry(false));
  // The flames stand where the front was before the turn, so they are removed and made again for
  // the new direction, provided that the node still burns.
  burning.fields.add(after_rotate([](Pos pos) {
    kyr_particles::delete_node_particlespawners(pos);
    if (const Node node = get_node(pos); node.name == kind_at(pos).burning) spawn_flames(pos, node);
  }));
  kyr_util::keep_given_name(burning);
  register_node(furnace.burning, burning);
  doc::add_entry_alias("nodes", furnace.node, "nodes", furnace.burning);
  // Particle spawners aren't saved with the map, hence a run at every load. The name starts with
  // the loading module, which keeps apart the actions of different modules that register furnaces.
  register_load_action({
      .name = Name(cat(loading_module(), ":flames")),
      .label = "Flames of burning furnaces",
      .nodes = {furnace.burning},
      .every_time = true,
      .action = spawn_flames,
  });
}

}  // namespace tarnwick::kyr_furnaces
