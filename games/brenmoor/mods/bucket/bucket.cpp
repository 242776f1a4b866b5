// bucket.cpp: an empty bucket takes the source of a liquid, a filled one puts it down again.
#include "bucket/bucket.h"
#include "default/default.h"
#include "dungeon_loot/dungeon_loot.h"
#include "engine/defs/losses.h"

namespace brenmoor::bucket {
namespace {

constexpr Name empty_bucket = "bucket:bucket_empty";
constexpr const char* ending = " with a bucket";

struct State {
  // Keyed by node name, source and flowing alike; both lead to the same record.
  std::map<Name, Liquid> liquids;
};
PerGame<State> state;

std::string actor(const std::string& player) { return player.empty() ? "A mod" : player; }

// True means that the caller must stop before it changes anything. The attempt is logged and
// recorded by then.
bool refuses(Pos pos, const std::string& player, const char* action, Name node) {
  if (!is_protected(pos, player)) return false;
  log_action(actor(player), " tried to ", action, " ", node, " at protected position ", pos, ending);
  record_violation(pos, player);
  return true;
}

// One of several is filled; the others stay in the hand.
ItemStack fill_one(ItemStack held, Object user, Name filled) {
  // held is a copy, so the change reaches the hand only through the returned stack. A single
  // bucket turns into the filled one; of three, one filled bucket goes to the inventory and two
  // empty ones come back.
  if (held.count <= 1) return filled;
  if (Inventory& own = user.inventory(); own.has_room("main", filled)) {
    own.add("main", filled);
  } else {
    // With no room the filled bucket drops where the user is, its height rounded to a whole node:
    // 117.5 gives 118.
    const Vec pos = user.pos();
    add_item({pos.x, std::floor(pos.y + 0.5), pos.z}, filled);
  }
  held.take();
  return held;
}

// Whatever the punch brings, as from bones, lies in the player's inventory already: there is nothing to answer.
void punch_with(Object user, const Pointed& pointed, const Node& node) {
  const ItemDef* def = find_item(node.name);
  if (!def) return;
  if (def->on_punch) def->on_punch(pointed.under, node, user, pointed);
  else punch_node(pointed.under, node, user, pointed);
}

Answer take_liquid(ItemStack& stack, Object user, const Pointed& pointed) {
  // on_use takes the place of the ordinary punch, so objects, and nodes that can't be taken, have
  // to be punched from here.
  if (pointed.kind == Pointed::object) {
    pointed.target().punch(user, 1, ToolCaps{.interval = 1.0}, {0, 0, 0});
    return {};
  }
  if (pointed.kind != Pointed::node) return {};
  const Pos pos = pointed.under;
  const Node node = get_node(pos);
  const auto found = liquids().find(node.name);
  const Liquid* liquid = found == liquids().end() ? nullptr : &found->second;
  // Flowing liquid is found in the map too, but its name differs from the source, so it is punched
  // rather than taken. The same goes for a liquid registered without a bucket.
  if (!liquid || liquid->itemname.empty() || node.name != liquid->source) {
    punch_with(user, pointed, node);
    return {};
  }

  // Asked before fill_one, which may already add the filled bucket to the inventory.
  if (refuses(pos, user.name(), "take", node.name)) return {};
  const ItemStack result = fill_one(stack, user, liquid->itemname);
  // A force_renew liquid stays when a source is found within one node, so the bucket fills without
  // using it up.
  const bool stays = liquid->force_renew && find_node_near(pos, 1, {liquid->source});
  if (!stays) set_node(pos, {"air"});
  log_action(actor(user.name()), " picked up ", node.name, stays ? " (force renewed)" : "", " at ", pos, ending);
  return result;
}

bool can_build_into(Pos pos) {
  const ItemDef* def = find_item(node_name(pos));
  return def && def->buildable_to;
}

Answer place_liquid(ItemStack& stack, Object user, const Pointed& pointed, Name source) {
  if (pointed.kind != Pointed::node) return {};
  // A node that answers the click goes first, and then no liquid is placed.
  if (const Answer clicked = default_::click_pointed_node(stack, user, pointed)) return clicked;
  // A node that gives way, such as grass, is replaced itself. Otherwise the liquid goes against
  // the side pointed at, and that place must give way too.
  const Pos pos = can_build_into(pointed.under) ? pointed.under : pointed.above;
  if (!can_build_into(pos)) return stack;
  if (refuses(pos, user.name(), "place", source)) return {};
  if (node_name(pos) == source) {  // nothing would come of it but an empty bucket
    tell(user.name(), S("@1 stands there already.", ItemStack(source).short_description()));
    return stack;
  }
  set_node(pos, {source});
  log_action(actor(user.name()), " placed ", source, " at ", pos, ending);
  // Replaces the whole stack, which loses nothing as filled buckets have a stack_max of 1.
  return ItemStack(empty_bucket);
}

void load_loot() {
  constexpr double chance = 0.45;
  // In normal dungeons the height decides: water from 0 up, lava from -1 down, so the two ranges
  // don't overlap.
  dungeon_loot::register_({
      {.name = empty_bucket, .chance = 0.55},
      {.name = "bucket:bucket_water", .chance = chance, .types = {"sandstone", "desert", "ice"}},
      {
          .name = "bucket:bucket_water",
          .chance = chance,
          .y = dungeon_loot::Range{0, 32768},
          .types = {"normal"},
      },
      {
          .name = "bucket:bucket_lava",
          .chance = chance,
          .y = dungeon_loot::Range{-32768, -1},
          .types = {"normal"},
      },
  });
}

void load() {
  register_alias("bucket", empty_bucket);
  register_alias("bucket_water", "bucket:bucket_water");
  register_alias("bucket_lava", "bucket:bucket_lava");

  register_craftitem(empty_bucket,
      ItemDef{
          .description = S("Empty Bucket"),
          .groups = {{"tool", 1}},
          .inventory_image = "bucket.png",
          .liquids_pointable = true,
          .on_use = take_liquid,
      });
  register_liquid({"default:water_source", "default:water_flowing", "bucket:bucket_water", false}, "bucket_water.png",
      S("Water Bucket"), {{"tool", 1}, {"water_bucket", 1}});
  // The true sets force_renew, which water and lava leave off.
  register_liquid({"default:river_water_source", "default:river_water_flowing", "bucket:bucket_river_water", true},
      "bucket_river_water.png", S("River Water Bucket"), {{"tool", 1}, {"water_bucket", 1}});
  register_liquid({"default:lava_source", "default:lava_flowing", "bucket:bucket_lava", false}, "bucket_lava.png",
      S("Lava Bucket"), {{"tool", 1}});

  constexpr Name steel = "default:steel_ingot";
  register_shaped(empty_bucket, {{steel, "", steel}, {"", steel, ""}});
  // The last argument gives the empty bucket back after burning, so its steel isn't used up with
  // the lava.
  register_fuel("bucket:bucket_lava", 60, {{"bucket:bucket_lava", empty_bucket}});
  load_loot();
}

const Module module{"bucket", {.needs = {"default", "dungeon_loot"}}, load};

}  // namespace

const std::map<Name, Liquid>& liquids() { return state->liquids; }

void register_liquid(const Liquid& liquid, Text inventory_image, Text description, const Groups& groups) {
  state->liquids[liquid.source] = state->liquids[liquid.flowing] = liquid;
  // The liquid is in the map by now, but without an item name it gets no bucket.
  if (liquid.itemname.empty()) return;
  // The leading colon lets the engine accept an item name with another module's prefix.
  register_craftitem(cat(":", liquid.itemname),
      ItemDef{
          .description = description,
          .groups = groups,
          .inventory_image = inventory_image,
          .stack_max = 1,
          .liquids_pointable = true,
          .on_place = [source = liquid.source](ItemStack& stack, Object user,
                          const Pointed& pointed) { return place_liquid(stack, user, pointed, source); },
          .fields = {engine::pours([source = liquid.source](Pos) { return source; })},
      });
}

}  // namespace brenmoor::bucket
