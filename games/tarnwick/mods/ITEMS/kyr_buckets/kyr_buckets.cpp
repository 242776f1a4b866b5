// kyr_buckets.cpp: taking and placing lava, water and river water, by hand and by dispensers.
#include "engine/defs/losses.h"
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_buckets/parts.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_util/kyr_util.h"
#include "kyr_worlds/kyr_worlds.h"
#include "doc/doc.h"

namespace tarnwick::kyr_buckets {
namespace {

// A liquid is found by what is taken or by its bucket. Lava has two sources, so it stands twice in
// liquids and once in buckets.
struct State {
  std::unordered_map<Name, Liquid> liquids, buckets;
  bool use_select_box =
      settings().flag("kyr_buckets_use_select_box", false);  // the engine's aim counts, else a ray of our own
};
PerGame<State> state;

constexpr Name water = "kyr_core:water_source", river_water = "kyrx_core:river_water_source",
               lava = "kyr_core:lava_source", nether_lava = "kyr_nether:nether_lava_source",
               roots = "kyr_mangrove:mangrove_roots";

// A sound without a name is skipped. The factor runs from 1 - 10 * 0.005 = 0.95 to 1.05, so that
// repeated sounds differ a little.
void play_at(const Sound& sound, Pos pos) {
  if (!sound.name.empty()) play_sound({sound.name, 1.0, 1 + random_int(-10, 10) * 0.005}, {.pos = Vec(pos)}, true);
}

// Looks through what flows, but not through sources. Where no liquid is met, what is aimed at counts: one may reach it
// past a tuft of grass.
std::optional<Pointed> target(Player player, const Pointed& pointed) {
  if (state->use_select_box) return pointed.kind == Pointed::node ? std::optional(pointed) : std::nullopt;
  // The ray starts at the eyes and is 5 long. It leaves out objects and takes in liquids, which
  // the engine's own aim passes through here.
  const Vec eye = player.pos() + Vec{0, player.eye_height(), 0};
  // The first hit that isn't flowing decides. A source wins over the ground behind it, which is
  // how an empty bucket finds water while the floor of the pool is aimed at. If the hit is no
  // liquid, the engine's aim is taken where it is a node, else the hit itself.
  for (const Hit& hit : cast_ray(eye, eye + player.look_dir() * 5, false, true))
    if (const ItemDef& met = def_at(hit.what.under); met.draw != Draw::flowing_liquid)
      return pointed.kind == Pointed::node && met.liquid == engine::Liquid::none ? pointed : hit.what;
  // Of what one just reaches, the middle may lie farther away.
  const bool reaches = pointed.kind == Pointed::node && def_at(pointed.under).draw != Draw::flowing_liquid;
  return reaches ? std::optional(pointed) : std::nullopt;
}

// One of them becomes the other bucket.
ItemStack hand_back(ItemStack& stack, Player player, Name now) {
  // In creative mode nothing changes hands. A single bucket is swapped in place; from a stack, one
  // is changed and given apart. With 2 empty buckets, the filled one goes to the inventory, or to
  // the ground if there is no room, and 1 empty one stays in the hand.
  if (is_creative(player.name())) return stack;
  const ItemStack bucket = refilled(stack, now);
  if (stack.count == 1) return bucket;
  give_or_drop(player, player.pos(), bucket);
  stack.take();
  return stack;
}

void reveal(Player player, Name node) { doc::mark_entry_as_revealed(player.name(), "nodes", node); }

// Asks the liquid for its node at this very place, since lava has another one in the nether, and
// returns it so that the caller can reveal the right entry. Whether the place may be filled has to
// be settled before.
Name place_liquid(const Liquid& liquid, Pos pos) {
  const Name node = liquid.source_place(pos);
  play_at(item_def(node).sounds.place, pos);
  set_node(pos, {node});
  return node;
}

// The node aimed at comes before the one at its face, so tall grass is replaced while stone gets
// the liquid beside it. Roots and cauldrons of group value 1 count as well, though they aren't
// replaced by a source: the extra_check of the liquid fills them. With neither place fit, nothing
// is returned.
std::optional<Pos> place_to_fill(const Pointed& pointed) {
  for (const Pos pos : {pointed.under, pointed.above})
    if (def_at(pos).buildable_to || group(get_node(pos), "cauldron") == 1 || node_name(pos) == roots) return pos;
  return {};
}

// Past cauldrons, which keep it.
std::optional<Pos> place_poured_at(Object user, const Pointed& aimed) {
  // Finds the place by the same two steps as place_filled. If one of them changes and the other
  // doesn't, the place named beforehand and the place that is filled drift apart.
  const auto pointed = target(Player(user), aimed);
  const auto pos = pointed ? place_to_fill(*pointed) : std::nullopt;
  return pos && !group(get_node(*pos), "cauldron") ? pos : std::nullopt;
}

// An empty answer means that nothing was aimed at, and the stack as it was means that the click
// did nothing. A node with a click of its own, such as a chest, goes first and ends the matter.
Answer place_filled(ItemStack& stack, Object user, const Pointed& aimed, const Liquid& liquid) {
  const Player player(user);
  const auto pointed = player ? target(player, aimed) : std::nullopt;
  if (!pointed) return {};
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, player, *pointed)) return clicked;
  const std::optional<Pos> place = place_to_fill(*pointed);
  if (!place) return stack;
  const Pos pos = *place;
  // Has to come before extra_check, which may already change the world by filling a cauldron.
  if (kyr_util::check_position_protection(pos, player)) return stack;
  // The two flags work apart. Without an answer both are true: the source is placed and the bucket
  // emptied. Water into a cauldron gives allowed = false with take_bucket still true, so no source
  // appears, yet the bucket is emptied.
  const Check check = liquid.extra_check(pos, player).value_or(Check{});
  if (check.allowed) reveal(player, place_liquid(liquid, pos));
  return check.take_bucket ? hand_back(stack, player, bucket_empty) : stack;
}

// What a full cauldron gives back. The source is never placed from here; it leads to the on_take
// of its liquid and to the sound.
struct Cauldron {
  Name full, bucket, source;
};
constexpr Cauldron cauldrons[] = {
    {"kyr_cauldrons:cauldron_3", "kyr_buckets:bucket_water", water},
    {"kyr_cauldrons:cauldron_3r", "kyr_buckets:bucket_river_water", river_water},
    {"kyr_cauldrons:cauldron_3_lava", "kyr_buckets:bucket_lava", lava},
};

// First looks for a source among the registered liquids, then for a full cauldron; anything else
// gives the stack back unchanged.
Answer take_liquid(ItemStack& stack, Object user, const Pointed& aimed) {
  const Player player(user);
  const auto pointed = player ? target(player, aimed) : std::nullopt;
  if (!pointed) return stack;
  // Unlike in place_filled, a click that hands back the very same stack doesn't count as an
  // answer, and the taking goes on.
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, player, *pointed); clicked && !(*clicked == stack))
    return clicked;
  const Pos pos = pointed->under;
  const Name node = node_name(pos);
  if (const auto found = state->liquids.find(node); found != state->liquids.end()) {
    if (kyr_util::check_position_protection(pos, player)) return stack;
    found->second.on_take(player);
    remove_node(pos);
    // What rested on or beside the source may have to fall now, so this comes after the removal.
    check_falling_around(pos);
    // The name was read before the node went away; asking the world again would give air.
    play_at(item_def(node).sounds.dug, pos);
    reveal(player, node);
    return hand_back(stack, player, found->second.bucketname);
  }
  // Matches the full cauldrons alone; one that is partly filled isn't in the table and gives
  // nothing.
  const auto cauldron = std::ranges::find(cauldrons, node, &Cauldron::full);
  if (cauldron == std::end(cauldrons) || kyr_util::check_position_protection(pos, player)) return stack;
  // Goes by way of the source, so lava from a cauldron earns the same achievement as lava from the
  // ground.
  if (const auto taken = state->liquids.find(cauldron->source); taken != state->liquids.end())
    taken->second.on_take(player);
  set_node(pos, {"kyr_cauldrons:cauldron"});
  play_at(item_def(cauldron->source).sounds.dug, pos);
  return hand_back(stack, player, cauldron->bucket);
}

// There is no player here, so extra_check gets an empty placer and no entry is revealed. Where the
// front can't be filled the bucket stays full in the dispenser.
Answer dispense_filled(ItemStack& stack, Pos front, const Liquid& liquid) {
  if (!may_fill(front)) return stack;
  const Check check = liquid.extra_check(front, {}).value_or(Check{});
  if (check.allowed) place_liquid(liquid, front);
  if (check.take_bucket) kyr_enchanting::turn_into(stack, bucket_empty);
  return stack;
}

// With no liquid in front, the bucket is thrown out as an item, and the empty stack in return
// keeps it from being there twice.
Answer dispense_empty(ItemStack& stack, Pos, Pos front, const Node& node) {
  if (const auto found = state->liquids.find(node.name); found != state->liquids.end()) {
    play_at(item_def(node).sounds.dug, front);
    remove_node(front);
    check_falling_around(front);
    kyr_enchanting::turn_into(stack, found->second.bucketname);
    return stack;
  }
  add_item(front, stack);
  return ItemStack();
}

// Into cauldrons and roots, and away into the heat of the underworld.
std::optional<Check> fill_with_lava(Pos pos, Object) {
  // No answer leaves the lava to be placed as usual. In a cauldron it is done here, and allowed =
  // false keeps a source from being set on top of it.
  if (!group(get_node(pos), "cauldron")) return {};
  set_node(pos, {"kyr_cauldrons:cauldron_3_lava"});
  play_at(item_def(lava).sounds.place, pos);
  return Check{.allowed = false};
}
std::optional<Check> fill_with_water(Pos pos, Name cauldron, Name wet_roots) {
  const Node node = get_node(pos);
  // A cauldron takes water in the nether too, but roots don't: there the water goes up with a hiss
  // and the bucket is emptied all the same.
  const bool into_cauldron = group(node, "cauldron"), into_roots = node.name == roots && !in_nether(pos);
  if (into_cauldron || into_roots) {
    set_node(pos, {into_cauldron ? cauldron : wet_roots});
    play_at(item_def(water).sounds.place, pos);
  } else if (in_nether(pos)) {
    hiss(pos);
  } else {
    return {};
  }
  return Check{.allowed = false};
}

void register_liquids() {
  const Text filled = S("A bucket can be used to collect and release liquids. This one is filled with water.");
  // Both kinds of lava fill the same bucket, and where it is emptied decides which kind comes out:
  // lava taken in the nether turns into the ordinary source elsewhere.
  register_liquid({
      .source_take = {lava, nether_lava},
      .source_place = [](Pos pos) { return in_nether(pos) ? Name(nether_lava) : Name(lava); },
      .bucketname = "kyr_buckets:bucket_lava",
      .name = S("Lava Bucket"),
      .longdesc = S("A bucket can be used to collect and release liquids. This one is filled with hot lava, safely "
                    "contained inside. Use with caution."),
      .usagehelp = S("Get in a safe distance and place the bucket to empty it and create a lava source at this spot. "
                     "Don't burn yourself!"),
      .tt_help = S("Places a lava source"),
      .inventory_image = "bucket_lava.png",
      .on_take =
          [](Object taker) {
            // The achievement needs a player's name, so other takers are passed over.
            if (taker.is_player()) kyr_achievements::unlock(taker.name(), "kyr:hotStuff");
          },
      .extra_check = fill_with_lava,
  });
  // No on_take is set for water, though take_liquid calls it without asking first.
  register_liquid({
      .source_take = {water},
      .source_place = [](Pos) { return Name(water); },
      .bucketname = "kyr_buckets:bucket_water",
      .name = S("Water Bucket"),
      .longdesc = filled,
      .usagehelp = S("Place it to empty the bucket and create a water source."),
      .tt_help = S("Places a water source"),
      .inventory_image = "bucket_water.png",
      .groups = {{"water_bucket", 1}},
      .extra_check =
          [](Pos pos) { return fill_with_water(pos, "kyr_cauldrons:cauldron_3", "kyr_mangrove:water_logged_roots"); },
  });
  // Kept apart from plain water all the way through: it has a cauldron and wet roots of its own,
  // so it comes back out as river water.
  register_liquid({
      .source_take = {river_water},
      .source_place = [](Pos) { return Name(river_water); },
      .bucketname = "kyr_buckets:bucket_river_water",
      .name = S("River Water Bucket"),
      .longdesc = S("A bucket can be used to collect and release liquids. This one is filled with river water."),
      .usagehelp = S("Place it to empty the bucket and create a river water source."),
      .tt_help = S("Places a river water source"),
      .inventory_image = "bucket_river_water.png",
      .groups = {{"water_bucket", 1}},
      .extra_check =
          [](Pos pos) {
            return fill_with_water(pos, "kyr_cauldrons:cauldron_3r", "kyr_mangrove:river_water_logged_roots");
          },
  });
}

// What is left of a milk bucket after baking is still called as before.
void keep_names(const std::vector<ItemStack>& grid, Inventory& inventory) {
  // The grid is what lay there before the craft, counted from 0, while inventory slots count from
  // 1. A slot that had something else and now holds an empty bucket gets one made from the old
  // item, name and all. Slots that held empty buckets before are left alone, or a stack of them
  // would shrink to one.
  for (std::size_t i = 0; i < grid.size(); ++i) {
    const int slot = static_cast<int>(i) + 1;
    if (grid[i].name != bucket_empty && inventory.get("craft", slot).name == bucket_empty)
      inventory.set("craft", slot, refilled(grid[i], bucket_empty));
  }
}

void load() {
  on_craft.add([](const ItemStack&, Player, const std::vector<ItemStack>& grid, Inventory& inventory) -> Answer {
    keep_names(grid, inventory);
    return {};
  });
  // Both kinds of click lead to take_liquid. While liquids can't be pointed at, a click on open
  // water may meet no node at all and comes as a secondary use; the ray in target finds the source
  // then.
  register_craftitem(bucket_empty,
      ItemDef{
          .description = S("Empty Bucket"),
          .inventory_image = "bucket.png",
          .stack_max = 16,
          .liquids_pointable = state->use_select_box,
          .on_place = take_liquid,
          .on_secondary_use = take_liquid,
          .fields = {_tt_help(S("Collects liquids")),
              _doc_items_longdesc(S("A bucket can be used to collect and release liquids.")),
              _doc_items_usagehelp(S("Use the “Place” key on a liquid source to collect it. With the filled bucket, "
                                     "you can then place the liquid anywhere.")),
              _on_dispense(dispense_empty)},
      });
  register_liquids();
  load_fish_buckets();
  constexpr Name i = "kyr_core:iron_ingot";
  register_shaped(bucket_empty, {{i, "", i}, {"", i, ""}});
  // The second part is what stays behind in the furnace: lava burns, and the empty bucket is left.
  register_fuel("kyr_buckets:bucket_lava", 1000, {{"kyr_buckets:bucket_lava", bucket_empty}});
  for (const char* bucket : {"bucket_empty", "bucket_water", "bucket_lava"})
    register_alias(cat("bucket:", bucket), cat("kyr_buckets:", bucket));
}

const Module module{
    "kyr_buckets", {.needs = {"kyr_core", "kyr_util", "kyr_worlds", "kyr_achievements", "kyrx_core", "doc"}}, load};

}  // namespace

// Checks the name before anything is stored, so a failed call leaves both maps as they were. A
// source that is registered again goes to the later liquid.
void register_liquid(const Liquid& liquid) {
  if (liquid.bucketname.empty())
    throw std::logic_error(cat("[kyr_bucket] Invalid itemname then registering [", plain_text(liquid.name), "]!"));
  for (const Name source : liquid.source_take) state->liquids[source] = liquid;
  state->buckets[liquid.bucketname] = liquid;
  // Holds a copy, since the handler lives on long after the caller's liquid is gone.
  const auto place = [liquid](ItemStack& stack, Object user, const Pointed& pointed) {
    return place_filled(stack, user, pointed, liquid);
  };
  // The colon in front lets the item be registered under a name that belongs to another mod, for
  // liquids that come from elsewhere.
  register_craftitem(cat(":", liquid.bucketname),
      ItemDef{
          .description = liquid.name,
          .groups = liquid.groups,
          .inventory_image = liquid.inventory_image,
          .stack_max = 1,
          .liquids_pointable = state->use_select_box,
          .on_place = place,
          .on_secondary_use = place,
          .fields = {_tt_help(liquid.tt_help), _doc_items_longdesc(liquid.longdesc),
              _doc_items_usagehelp(liquid.usagehelp), _on_dispense([liquid](ItemStack& stack, Pos, Pos front) {
                return dispense_filled(stack, front, liquid);
              }),
              engine::pours(liquid.source_place), engine::pours_at(place_poured_at)},
      });
}

const std::unordered_map<Name, Liquid>& liquids() { return state->liquids; }
const std::unordered_map<Name, Liquid>& buckets() { return state->buckets; }

// Portals may be filled although nothing can be built into them. Dispensers and released fish ask
// this; liquids poured by hand go through place_to_fill instead.
bool may_fill(Pos pos) { return def_at(pos).buildable_to || node_name(pos) == "kyr_portals:portal"; }
bool in_nether(Pos pos) { return kyr_worlds::pos_to_dimension(pos) == kyr_worlds::nether; }
void hiss(Pos pos) { play_sound({"fire_extinguish_flame", 0.25}, {.pos = Vec(pos), .distance = 16}, true); }

}  // namespace tarnwick::kyr_buckets
