// kyr_brewing.cpp: the brewing stand. One ingredient changes all three bottles at once, while blaze powder burns. The
// node shows which of its bottle slots are filled.
#include "corvels_mvps/corvels_mvps.h"
#include "doc/doc.h"
#include "engine/server/wants.h"
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_formspec/kyr_formspec.h"
#include "kyr_potions/potions.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/containers.h"
#include "screwdriver/screwdriver.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_brewing {
namespace {

// Powder burns only while something brews, so one lasts for 200 / 20 = 10 full brews.
constexpr double brew_time = 20, burn_time = 200;  // seconds
constexpr int bottles = 3;
constexpr Name blaze_powder = "kyr_mobitems:blaze_powder", empty_stand = "kyr_brewing:stand_000";

// The name is compared because allow_put looks only at protection: the slot may hold something
// that doesn't burn.
bool holds_powder(const Inventory& own) { return !own.empty("fuel") && own.at("fuel", 1).name == blaze_powder; }

// The rest stays what it is, with its name.
void use_one(Inventory& own, Name list) {
  ItemStack stack = own.get(list, 1);
  stack.take();
  own.set(list, 1, stack);
}

// Without progress: the form of an idle stand.
struct Progress {
  // Both are shares of time already passed, so `fuel` grows as the powder dwindles.
  int fuel, brew;  // percent of what is over
};
std::string form(std::optional<Progress> progress = {}) {
  using namespace kyr_formspec;
  std::string bubbles = "kyr_brewing_bubbles.png", burner = "kyr_brewing_burner.png";
  if (progress) {
    bubbles += cat("^[lowpart:", progress->brew, ":kyr_brewing_bubbles_active.png");
    // The bubbles fill with progress, but the burner shows what is left: with 25 percent burnt, 75
    // percent of the active picture is laid over. The rotation added further down turns its
    // upright bar on its side.
    burner += cat("^[lowpart:", 100 - progress->fuel, ":kyr_brewing_burner_active.png");
  }
  // `index` counts from 0 as forms do, while the inventory calls in this code count slots from 1.
  // The picture comes before the list, so a stack covers it.
  const auto slot = [](Name list, int index, double x, double y, const std::string& picture) {
    return cat(get_itemslot_bg(x, y, 1, 1), picture.empty() ? "" : cat("image[", x, ",", y, ";1,1;", picture, "]"),
        "list[context;", list, ";", x, ",", y, ";1,1;", index, "]");
  };
  // The three upper rows show the player's list from index 9 on; its first nine slots form the row
  // at the bottom.
  std::string text = cat("size[9,8.75]background[-0.19,-0.25;9.5,9.5;kyr_brewing_inventory.png]",
      label(4, 0, S("Brewing Stand")), label(0, 4, S("Inventory")), get_itemslot_bg(0, 4.5, 9, 3),
      "list[current_player;main;0,4.5;9,3;9]", get_itemslot_bg(0, 7.75, 9, 1), "list[current_player;main;0,7.75;9,1]",
      slot("fuel", 0, 0.5, 1.75, "kyr_brewing_fuel_bg.png"), slot("input", 0, 2.75, 0.5, ""));
  struct Place {
    double x, y;
  };
  constexpr Place places[bottles] = {{4.5, 2.5}, {6, 2.8}, {7.5, 2.5}};
  for (int i = 0; i < bottles; ++i) text += slot("stand", i, places[i].x, places[i].y, "kyr_brewing_bottle_bg.png");
  text += cat("image[2.7,1.55;1.3,1.75;", bubbles, "]image[2.7,3.3;1.3,0.35;", burner, "^[transformR270]");
  return text + "listring[current_player;main]listring[context;fuel]listring[context;input]listring[context;stand]";
}

// What the bottles become; nothing when the ingredient changes none of them.
std::optional<std::vector<ItemStack>> brewable(const Inventory& own) {
  // The result has one entry for each slot, in order. A bottle that doesn't change is passed on as
  // it is, so when only the first of three changes, complete can still write all three back.
  std::vector<ItemStack> results;
  bool brews = false;
  for (const ItemStack& bottle : own.list("stand")) {
    const ItemStack brewed = kyr_potions::get_alchemy(own.at("input", 1).name, bottle);
    brews |= !brewed.empty();
    results.push_back(brewed.empty() ? bottle : brewed);
  }
  if (!brews) return {};
  return results;
}

void let_steam_rise(Pos pos) {
  // Four bubbles spread over one second. The timer runs once a second and calls this each time, so
  // the steam looks unbroken.
  add_spawner({
      .pos = {pos + Vec{-0.5, 0.5, -0.5}, pos + Vec{0.5, 2, 0.5}},
      .velocity = {Vec{-0.1, 0, -0.1}, Vec{0.1, 0.5, 0.1}},
      .acceleration = {Vec{-0.05, 0, -0.05}, Vec{0.05, 0.1, 0.05}},
      .life = {1, 2},
      .size = {0.5, 2},
      .amount = 4,
      .seconds = 1,
      .collides = true,
      .texture = "kyr_brewing_bubble_sprite.png",
  });
}

// Needs the results worked out before the ingredient is used up, and one for each slot, since it
// reads them by slot number. Only one piece of the ingredient goes, whether one bottle changes or
// three.
void complete(Pos pos, const std::vector<ItemStack>& results) {
  Inventory& own = inventory(pos);
  use_one(own, "input");
  for (int slot = 1; slot <= bottles; ++slot) {
    play_sound({"kyr_brewing_complete", 0.4}, {.pos = Vec(pos), .distance = 6}, true);
    own.set("stand", slot, results[slot - 1]);
    play_sound({"kyr_potions_bottle_pour", 0.6}, {.pos = Vec(pos), .distance = 6}, true);
  }
}

// Time counts only while powder burns and something brews, and never in the run that loads the powder.
bool brewing_stand_timer(Pos pos, double elapsed) {
  Metadata& remembered = meta(pos);
  Inventory& own = inventory(pos);
  double burnt = remembered.real("fuel_timer"), brewed = remembered.real("stand_timer");
  // This flag means that a powder is burning. The list "fuel" holds only the powder in reserve,
  // which use_one has already reduced when the flag is set.
  bool loaded = remembered.real("fuel") != 0;
  if (!loaded && holds_powder(own)) {
    use_one(own, "fuel");
    loaded = true;
    elapsed = 0;
  }
  // When nothing can brew, both times stay as they are, so a brew that was interrupted goes on
  // from there. The results are fixed before the powder may run out below, so a brew that ends
  // together with it is still completed.
  if (const auto results = loaded ? brewable(own) : std::nullopt) {
    // With 5 s brewed and 500 s gone by, only 15 count.
    elapsed = std::min(elapsed, brew_time - brewed);  // after an absence powder has burnt for this one brew only
    burnt += elapsed;
    brewed += elapsed;
    // The next powder is loaded in the next run. If this one ends at 10 s of a brew, those 10 s
    // are kept and the brew continues after the loading.
    if (burnt >= burn_time) {
      loaded = false;
      burnt = 0;
    }
    let_steam_rise(pos);
    if (brewed >= brew_time) {
      complete(pos, *results);
      brewed = 0;
    }
  }
  // Returning true keeps the timer going, also while powder is there but nothing to brew. Without
  // powder it stops, until a change in the slots starts it through update_brewing_stand.
  const bool goes_on = loaded || holds_powder(own);
  const auto percent = [](double seconds, double of) { return static_cast<int>(seconds * 100 / of); };
  remembered.set("formspec", goes_on ? form(Progress{percent(burnt, burn_time), percent(brewed, brew_time)}) : form());
  remembered.set("fuel_timer", burnt);
  remembered.set("stand_timer", brewed);
  remembered.set("fuel", loaded ? 1.0 : 0.0);
  return goes_on;
}

// Called after every change of the slots by players and hoppers. Bottles in slots 1 and 3 give
// "stand_101", so the names must match those registered in load. swap_node leaves metadata and
// inventory in place; set_node would run on_destruct and scatter the contents.
void update_brewing_stand(Pos pos) {
  std::string name = "kyr_brewing:stand_";
  for (int slot = 1; slot <= bottles; ++slot) name += inventory(pos).at("stand", slot).empty() ? '0' : '1';
  swap_node(pos, {name});
  start_timer(pos, 1);
}

// From above comes the ingredient, from the sides powder and then bottles.
kyr_util::HopperSlot hoppers_on_try_push(Pos pos, Pos from, Inventory& source, Name list) {
  Inventory& own = inventory(pos);
  // The way from the hopper to the stand. From straight above it is {0, -1, 0}, and as 1 is more
  // than 0 the stack is meant for the ingredient's slot.
  const Pos way = pos - from;
  const auto slot_for = [&](Name own_list, Handler<bool(const ItemStack&)> fits) {
    return kyr_util::HopperSlot{&own, own_list, kyr_util::select_stack(source, list, own, own_list, fits, 1)};
  };
  if (std::abs(way.y) > std::max(std::abs(way.x), std::abs(way.z)))
    return slot_for("input", [](const ItemStack& stack) {
      return group(stack.name, "brewitem") == 1 && !group(stack.name, "bottle");
    });
  const auto powder = slot_for("fuel", [](const ItemStack& stack) { return stack.name == blaze_powder; });
  // Slot 0 means that no powder was found or it has no room; only then are bottles looked for.
  return powder.slot ? powder : slot_for("stand", [](const ItemStack& stack) {
    return group(stack.name, "bottle") == 1;
  });
}
// Bottles that the ingredient doesn't change are ready, whatever brews beside them. Without an ingredient all go,
// unless a brew waits for its end.
kyr_util::HopperSlot hoppers_on_try_pull(Pos pos, Pos, Inventory& receiver, Name list) {
  Inventory& own = inventory(pos);
  const Name ingredient = own.at("input", 1).name;
  // The ingredient is gone but the brew has begun: the bottles must stay, so that it can go on
  // when an ingredient is put back.
  if (ingredient.empty() && meta(pos).real("stand_timer") > 0) return {};
  for (int slot = 1; slot <= bottles; ++slot) {
    const ItemStack& bottle = own.at("stand", slot);
    const bool is_ready = kyr_potions::get_alchemy(ingredient, bottle).empty();
    // An empty slot would also count as ready, as nothing can be brewed from it, so it is ruled
    // out here. The first bottle that fits the receiver is the one to go.
    if (!bottle.empty() && is_ready && receiver.has_room(list, bottle)) return {&own, "stand", slot};
  }
  return {};
}

// Where a click with shift lays things: powder burns, but also strengthens what has been brewed.
bool has_use_for(Pos, Name list, const ItemStack& stack) {
  // Potions count as bottles by either group. That keeps those that are brewing materials too out
  // of the ingredient's slot and sends them to "stand", the list left over for the last line.
  const bool is_bottle = group(stack.name, "bottle") || group(stack.name, "_kyr_potion");
  if (list == "fuel") return stack.name == blaze_powder;
  if (list == "input") return group(stack.name, "brewitem") && !is_bottle;
  return is_bottle;
}

// Returns how many may be taken, 0 on protected ground. That check comes first, so whoever is
// turned away there gets no achievement either.
int allow_take(Pos pos, Name list, int, const ItemStack& stack, Player player) {
  if (kyr_util::check_position_protection(pos, player)) return 0;
  if (list == "stand") kyr_achievements::unlock(player.name(), "kyr:localBrewery");
  return stack.count;
}

// The model, in sixteenths of a node. What stands on the left stands on the right too.
struct Sixteenths {
  // Written in pairs for each axis, unlike Box, which wants the three lower bounds and then the
  // three upper ones; add puts them in order.
  int x0, x1, y0, y1, z0, z1;
};
constexpr Sixteenths body[] = {
    {-1, 1, -5, 8, -1, 1},
    {2, 8, -8, -6, -8, -2},
    {-8, -2, -8, -6, -8, -2},
    {-3, 3, -8, -6, 2, 8},
    {0, 1, 7, 8, 1, 3},
    {0, 1, 6, 7, 3, 5},
    {0, 1, 3, 6, 4, 5},
};
constexpr Sixteenths left_arm[] = {
    {-5, -4, 3, 7, -5, -4}, {-4, -3, 6, 8, -4, -3}, {-3, -2, 7, 8, -3, -2}, {-2, -1, 7, 8, -2, -1}};
constexpr Sixteenths left_bottle[] = {{-7, -6, -6, 1, -7, -6}, {-6, -5, -6, 3, -6, -5}, {-5, -4, -6, 3, -5, -4},
    {-4, -3, -6, 3, -4, -3}, {-3, -2, -6, 1, -3, -2}};
constexpr Sixteenths back_bottle[] = {{0, 1, -6, 1, 2, 7}, {0, 1, 1, 3, 3, 6}};

template <std::size_t n> void add(List<Box>& boxes, const Sixteenths (&parts)[n], bool mirrored = false) {
  for (const Sixteenths& p : parts) {
    // Mirroring changes the signs and swaps the ends, so that the lower bound stays the lower: -7
    // to -6 becomes 6 to 7, not 7 to 6.
    const int x0 = mirrored ? -p.x1 : p.x0, x1 = mirrored ? -p.x0 : p.x1;
    boxes.add({x0 / 16.0, p.y0 / 16.0, p.z0 / 16.0, x1 / 16.0, p.y1 / 16.0, p.z1 / 16.0});
  }
}
// Takes the three digits of the node's name, one for each slot: the first shows the left bottle,
// the second its mirror image on the right, the third the one at the back. "101" has those on the
// left and at the back.
Boxes model(const std::string& filled) {
  List<Box> boxes{};
  add(boxes, body);
  add(boxes, left_arm);
  add(boxes, left_arm, true);
  if (filled[0] == '1') add(boxes, left_bottle);
  if (filled[1] == '1') add(boxes, left_bottle, true);
  if (filled[2] == '1') add(boxes, back_bottle);
  return Boxes(Boxes::fixed_, boxes);
}

// What the eight forms of the stand share. Each drops the same item, an alias of the empty stand,
// so a stand dug with bottles in it doesn't yield a filled form.
ItemDef stand_def() {
  const Tile side = "kyr_brewing_side.png";
  return {
      .description = S("Brewing Stand"),
      .groups = {{"pickaxey", 1}, {"container", 2}},
      .sounds = kyr_sounds::node_sound_metal_defaults(),
      .draw = Draw::boxes,
      .tiles = {"kyr_brewing_top.png", "kyr_brewing_base.png", side, side, side, "kyr_brewing_side.png^[transformFX"},
      .alpha = Alpha::clip,
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .sunlight_passes = true,
      .ground_content = false,
      .drop = "kyr_brewing:stand",
      .on_construct =
          [](Pos pos) {
            // The lists need their sizes before anything can be put in. The form starts idle, as
            // there is no powder yet.
            Inventory& own = inventory(pos);
            own.set_size("input", 1);
            own.set_size("fuel", 1);
            own.set_size("stand", bottles);
            meta(pos).set("formspec", form());
          },
      .on_destruct =
          [](Pos pos) {
            // The contents are thrown out here, while the node's metadata can still be read.
            kyr_util::scatter(pos, copy_meta(pos), {"fuel", "input", "stand"});
          },
      .on_timer = brewing_stand_timer,
      .on_fields = [](Pos pos, const FormFields&, Player player) { kyr_util::check_position_protection(pos, player); },
      .allow_move = [](Pos pos, Name, int, Name, int, int count,
                        Player player) { return kyr_util::check_position_protection(pos, player) ? 0 : count; },
      .allow_put = [](Pos pos, Name, int, const ItemStack& stack,
                       Player player) { return kyr_util::check_position_protection(pos, player) ? 0 : stack.count; },
      .allow_take = allow_take,
      .on_move = update_brewing_stand,
      .on_put = update_brewing_stand,
      .on_take = update_brewing_stand,
      .fields = {_kyr_hardness(0.5), _kyr_blast_resistance(0.5), _tt_help(S("Brew Potions")), wants(has_use_for),
          on_rotate(screwdriver::rotate_simple), kyr_util::_kyr_hoppers_on_try_push(hoppers_on_try_push),
          kyr_util::_kyr_hoppers_on_try_pull(hoppers_on_try_pull),
          kyr_util::_kyr_hoppers_on_after_push(update_brewing_stand),
          kyr_util::_kyr_hoppers_on_after_pull(update_brewing_stand)},
  };
}

constexpr const char* usagehelp =
    "To use a brewing stand, rightclick it.\n"
    "To brew, you need blaze powder as fuel, a brewing material and at least one glass bottle filled with a liquid.\n"
    "Place the blaze powder in the left slot, the brewing material in the middle slot and 1 to 3 bottles in the "
    "remaining slots.\n"
    "When you have found a good combination, brewing starts by itself: steam rises, fuel and material are used up, and "
    "soon the potions are ready.\n"
    "Different combinations of materials and liquids give different results. Try them out!";

// Registers a node for each combination of filled slots. Only the empty one is an item for
// players, with its own help; the others are hidden from the creative inventory and the craft
// guide, and their help leads to its entry.
void load() {
  for (const std::string filled : {"000", "001", "010", "011", "100", "101", "110", "111"}) {
    const Name name = cat("kyr_brewing:stand_", filled);
    ItemDef def = stand_def();
    def.node_box = model(filled);
    if (name == empty_stand) {
      def.groups.set("brewitem", 1);
      def.fields.add(_doc_items_longdesc(S("The stand allows you to brew potions!")));
      def.fields.add(_doc_items_usagehelp(S(usagehelp)));
    } else {
      def.groups.set("not_in_creative_inventory", 1);
      def.groups.set("not_in_craft_guide", 1);
      def.fields.add(_doc_items_create_entry(false));
      doc::add_entry_alias("nodes", empty_stand, "nodes", name);
    }
    kyr_util::keep_given_name(def);
    register_node(name, def);
    corvel::register_mvps_stopper(name);
  }
  constexpr Name cobble = "group:cobble";
  register_shaped(empty_stand, {{"", "kyr_mobitems:blaze_rod", ""}, {cobble, cobble, cobble}});
  register_alias("kyr_brewing:stand", empty_stand);
}

const Module module{"kyr_brewing",
    {
        .needs = {"kyr_formspec", "kyr_potions", "kyr_sounds", "kyr_util", "corvels_mvps", "doc", "screwdriver"},
    },
    load};

}  // namespace
}  // namespace tarnwick::kyr_brewing
