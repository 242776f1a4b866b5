// Things keep what they remember, whatever is done with them: names, wear, enchantments, colours, patterns, loads.
#include "engine/module_api.h"
#include "engine/terminal/hand.h"
#include "engine/testing/check.h"

namespace builtin {
namespace {

using namespace engine;

// The floor that begin lays ends at y = 59, so this is the first node of air above its middle.
constexpr Pos spot{0, 60, 0};
// begin clears and keepsakes gathers within the same distance, so what one deed leaves lying isn't
// counted for the next.
constexpr double near = 30;
using Stacks = std::vector<ItemStack>;

// Written anew from all else, or for a moment only.
constexpr const char* derived[] = {
    "description", "inventory_image", "tool_capabilities", "groupcaps_hash", "active", "kyr_potions:fatigue"};

// Ann on a floor in the empty air, with nothing.
void begin(Hand& ann) {
  ann.close();
  // Seven by seven nodes: stone at y 58 and 59, air from 60 to 63. This also overwrites whatever
  // the last deed left standing at the spot.
  for (int x = -3; x <= 3; ++x)
    for (int y = 58; y <= 63; ++y)
      for (int z = -3; z <= 3; ++z) set_node({x, y, z}, {y < 60 ? resolve("mapgen_stone") : Name("air")});
  // Items and creatures left over would otherwise be found by keepsakes and hide a loss.
  for (Object object : objects_near(Vec(spot), near))
    if (!object.is_player()) object.remove();
  ann.player().set_health(ann.player().hp_max());
  // Goes over a copy of the names, since the inventory is changed meanwhile. The list "hand" is
  // left as it is.
  for (const Name list : std::vector(ann.player().inventory().lists()))
    if (list != "hand") ann.player().inventory().set_list(list, {});
  ann.go({1, 59.5, 1}).slot(1).wait(0.1);  // lets go of all keys
}

// What remembers something, of all that she has and that lies around.
Stacks keepsakes(Player player) {
  // The craft preview shows only what the grid would make. Counting it would make a thing seem
  // kept that she doesn't have. Other lists count, also what she wears or has left in the grid.
  Stacks all;
  for (const Name list : std::vector(player.inventory().lists()))
    if (list != "hand" && list != "craftpreview")
      for (const ItemStack& stack : player.inventory().list(list)) all.push_back(stack);
  // A lying item carries its stack as text, which is read back into a stack here, metadata
  // included.
  for (const Object object : objects_near(Vec(spot), near))
    if (const std::string* lying = object[item_entity::itemstring]) all.push_back(ItemStack(*lying));
  // Plain stacks go: three diamonds without metadata or wear are no keepsake, so the answer may
  // well be empty.
  std::erase_if(all, [](const ItemStack& stack) { return stack.empty() || !(stack.has_meta() || stack.wear); });
  return all;
}

// For steps that may be refused without spoiling the deed: the answer of refuses is dropped on
// purpose.
template <class F> void attempt(Hand& hand, F f) {
  static_cast<void>(refuses([&] { f(hand); }));
}

// What isn't taken there stays in her bag.
void lay(Hand& ann, const ItemStack& stack, const std::string& list, int slot) {
  // Slot 1 is left out because work and craft move what they make there. With 2 and 3 taken, the
  // stack waits in slot 4.
  int free = 2;
  while (!ann.player().inventory().at("main", free).empty()) ++free;
  ann.slot(free).holds(stack);
  attempt(ann, [&](Hand& ann) { ann.move("main", free, list, slot); });
}

// One input of a workstation: a list of its node, the slot in it counted from 1, and what is laid
// there.
struct Laid {
  const char* list;
  int slot;
  ItemStack stack;
};
// At a workstation, which is dug up afterwards. Answers whether anything came out.
bool work(Hand& ann, Name station, const std::vector<Laid>& inputs, const char* output, const char* name = nullptr) {
  // Gives "node:0,60,0:", to which the name of a list is added, as in "node:0,60,0:input".
  const std::string node = cat("node:", spot.x, ",", spot.y, ",", spot.z, ":");
  set_node(spot, {station});
  ann.aim(spot).place();
  for (const Laid& each : inputs) lay(ann, each.stack, node + each.list, each.slot);
  if (name) ann.press("name", name);
  // Taking the output is the proof: when the inputs make nothing, the move is refused and the
  // answer is false.
  const bool made = !refuses([&] { ann.move(node + output, 1, "main", 1); });
  ann.close();
  // Inputs that weren't used up must come out of the station again, because keepsakes looks only
  // at her lists and at lying items, not into nodes.
  attempt(ann, [](Hand& ann) { ann.aim(spot).dig_now(); });
  return made;
}

// The grid is filled from its first slot on, so {thing, dye} lies in craft slots 1 and 2. Whether
// a recipe fits shows only when the preview can be taken.
bool craft(Hand& ann, const Stacks& grid) {
  for (int i = 0; i < static_cast<int>(grid.size()); ++i) lay(ann, grid[static_cast<std::size_t>(i)], "craft", i + 1);
  return !refuses([&] { ann.move("craftpreview", 1, "main", 1); });
}

// The things, each made by hand

ItemStack named(Hand& ann, const ItemStack& stack) {
  // Every maker clears her inventory first. They can be nested all the same, since each gets its
  // stack as an argument and hands the result back as a value.
  begin(ann);
  CHECK(work(ann, "kyr_anvils:anvil", {{"input", 1, stack}}, "output", "Old Friend"));
  return ann.player().inventory().get("main", 1);
}
// Fails the test when the grid makes nothing, so a missing recipe isn't mistaken for a thing that
// forgot something.
ItemStack crafted(Hand& ann, const Stacks& grid) {
  begin(ann);
  CHECK(craft(ann, grid));
  return ann.player().inventory().get("main", 1);
}
// The command works on what she wields and takes a name with its level, as in "sharpness 5".
ItemStack enchanted(Hand& ann, const ItemStack& stack, const char* enchantment) {
  begin(ann);
  ann.holds(stack);
  ann.say(cat("/forceenchant ann ", enchantment));
  return ann.player().wielded();
}
ItemStack loaded(Hand& ann, const ItemStack& crossbow) {
  begin(ann);
  ann.holds(crossbow).give("kyr_bows:arrow");
  // Aimed at nothing, so that the crossbow itself is used and not a node in front of it.
  ann.turn(0, -60).aim_at_nothing().place(2);
  ann.wait(0.2);
  return ann.player().wielded();
}
// Places the box on the floor, lays diamonds in it and digs it up again. Diamonds that stayed in
// her bag don't confuse the search, as plain stacks are no keepsakes. An empty stack comes back
// when the dug box remembers nothing.
ItemStack filled(Hand& ann, const ItemStack& box) {
  begin(ann);
  // The top side of the floor node is aimed at, so the box lands on the spot itself, where the
  // next lines look for it.
  ann.holds(box).aim(spot.below(), {0, 1, 0}).place();
  ann.aim(spot).place();
  lay(ann, "kyr_core:diamond 3", cat("node:", spot.x, ",", spot.y, ",", spot.z, ":main"), 1);
  ann.close();
  ann.aim(spot).dig_now();
  const Stacks kept = keepsakes(ann.player());
  return kept.empty() ? ItemStack() : kept[0];
}

// The banner is made first because it is needed twice: it paints a shield and is then a thing of
// its own. Wear of 9000 or 40000 makes a tool a keepsake even without any metadata.
Stacks things_of_tarnwick(Hand& ann) {
  const ItemStack banner = crafted(ann, {"kyr_banners:banner_item_red", "kyr_core:vine", "kyr_dye:blue"});
  begin(ann);
  work(ann, "kyr_smithing_table:table",
      {{"upgrade_item", 1, {"kyr_armor:helmet_leather", 1, 9000}}, {"mineral", 1, "kyr_core:emerald"},
          {"template", 1, "kyr_armor:vex"}},
      "upgraded_item");
  const ItemStack trimmed = ann.player().inventory().get("main", 1);
  const ItemStack painted = crafted(ann, {{"kyr_shields:shield", 1, 9000}, banner});
  // Inner calls run first: the crossbow is enchanted, then loaded, then named. The box is named
  // before it is filled, so its name has to outlast placing and digging already here.
  return {
      named(ann, enchanted(ann, {"kyr_tools:sword_diamond", 1, 9000}, "sharpness 5")),
      named(ann, {"kyr_tools:pick_diamond", 1, 40000}),
      named(ann, enchanted(ann, crafted(ann, {trimmed, "kyr_dye:red"}), "unbreaking 2")),
      named(ann, enchanted(ann, painted, "unbreaking 3")),
      named(ann, enchanted(ann, {"kyr_shields:shield", 1, 9000}, "unbreaking 3")),
      named(ann, loaded(ann, enchanted(ann, {"kyr_bows:crossbow", 1, 9000}, "quick_charge 1"))),
      loaded(ann, {"kyr_bows:crossbow", 1, 40000}),
      filled(ann, named(ann, "kyr_chests:violet_shulker_box")),
      named(ann, banner),
      named(ann, "kyr_banners:banner_item_red"),
      named(ann, "kyr_clock:clock"),
      named(ann, "kyr_compass:18"),
      named(ann, "kyr_buckets:bucket_empty"),
      named(ann, "kyr_buckets:bucket_water"),
      named(ann, "kyr_barrels:barrel_closed"),
      named(ann, "kyr_hoppers:hopper"),
      named(ann, "kyr_dispensers:dispenser"),
      named(ann, "kyr_furnaces:furnace"),
  };
}

// The deeds. Each is tried with each thing, and answers whether something came of it.

bool throw_away(Hand& ann, const ItemStack& thing) {
  // While she waits, the stack may lie on the floor or be picked up again. keepsakes finds it
  // either way.
  ann.holds(thing).drop();
  ann.wait(1);
  return true;
}
bool lay_in_chest(Hand& ann, const ItemStack& thing) {
  constexpr Name barrel = "kyr_barrels:barrel_closed", chest = "default:chest";
  // Takes the barrel where the game knows it and the chest otherwise, so that one deed serves both
  // games.
  set_node(spot, {find_item(barrel) ? barrel : chest});
  ann.aim(spot).place();
  lay(ann, thing, cat("node:", spot.x, ",", spot.y, ",", spot.z, ":main"), 1);
  ann.close();
  // The container has to give up its contents when dug; a thing that stayed inside would count as
  // lost.
  return !refuses([&] { ann.aim(spot).dig_now(); });
}
bool die(Hand& ann, const ItemStack& thing) {
  ann.holds(thing);
  ann.player().set_health(0);
  ann.wait(0.5);
  ann.press("respawn");
  // Brings her back to the floor, wherever she respawned, so that things lying there are within
  // her reach.
  ann.go({1, 59.5, 1}).wait(1);
  // Bones hold their contents where keepsakes doesn't look, so they are dug up. The search covers
  // the floor's upper layer and the air above it, y 59 to 63. Where there are no bones, the loop
  // does nothing.
  for (const Pos bones : find_nodes(spot - Pos{3, 1, 3}, spot + Pos{3, 3, 3}, {"bones:bones"}))
    ann.aim(bones).dig_now();
  return true;
}
// The thing has to outlast her leaving and joining again while the game goes on running.
bool come_back(Hand& ann, const ItemStack& thing) {
  ann.holds(thing);
  ann.leave();
  ann.join("ann");
  ann.wait(1);
  return true;
}
bool put_on(Hand& ann, const ItemStack& thing) {
  ann.holds(thing).aim_at_nothing().place();
  bool worn = false;
  // The operator |= doesn't stop at the first success, so all four slots are tried and whatever is
  // worn comes back into the bag. Only something that could be taken off again counts as worn.
  for (int slot = 2; slot <= 5; ++slot) worn |= !refuses([&] { ann.move("armor", slot, "main", 2); });
  return worn;
}
bool show(Hand& ann, const ItemStack& thing, Name on, Pos side) {
  // The holder stands at the spot and leans on the node opposite to side. For a frame with {0, 0,
  // -1} that is a wall at z = 1, for a stand with {0, 1, 0} the floor at y = 59.
  const Pos wall = spot - side;
  set_node(wall, {resolve("mapgen_stone")});
  ann.holds(on).aim(wall, side).place();
  ann.holds(thing).aim(spot).place();
  ann.wait(0.2);
  // An empty hand means that the holder took the thing.
  const bool shown = ann.player().wielded().empty();
  // Slot 2 is empty after begin, so a thing that was not taken stays in slot 1 and isn't used as a
  // tool.
  ann.slot(2).aim(spot).dig_now();
  return shown;
}
// With a new pickaxe, since the hand gets nothing out of stone and iron.
void dig_up(Hand& ann) { ann.slot(2).holds("kyr_tools:pick_diamond").aim(spot).dig_now(); }
bool place_and_dig(Hand& ann, const ItemStack& thing) {
  ann.holds(thing);
  // Only nodes and banners are placed here. For others false is enough, since check asks only that
  // the deed succeeds with at least one thing.
  if (thing.def().kind != ItemKind::node && !contains(thing.name.text(), "banner_item")) return false;
  ann.aim(spot.below(), {0, 1, 0}).place();
  dig_up(ann);
  return true;
}
bool carry(Hand& ann, const ItemStack& thing) {
  ann.holds(thing).wait(20);  // clocks and compasses move their hands
  return true;
}
bool put_into(Hand& ann, const ItemStack& thing, Name liquid) {
  set_node(spot, {liquid});
  // A liquid that can't be pointed at is reached through the floor beneath it.
  ann.holds(thing).aim(find_item(liquid)->pointable ? spot : spot.below()).place();
  // Another node at the spot tells that something happened, be it liquid taken up or something
  // placed into it.
  const bool changed = node_name(spot) != liquid;
  // What was placed has to come back to her. There may be nothing left to dig, so a refusal
  // doesn't matter.
  attempt(ann, dig_up);
  return changed;
}
// Held out to each creature, one after the other: some fill a vessel, or come into it.
bool offer(Hand& ann, const ItemStack& thing) {
  ann.holds(thing);
  // Each creature is removed before the next one comes, so that just one stands at the spot.
  // Creatures that don't answer to a click are passed over.
  for (const EntityDef* def : all_entity_defs()) {
    if (!def->on_rightclick) continue;
    Object creature = add_entity(Vec(spot), def->name);
    attempt(ann, [&](Hand& ann) { ann.aim(creature).place(); });
    // A click may have opened a form, which must not stay open for the next creature.
    ann.close();
    creature.remove();
  }
  return true;
}
// Another one of its kind, just as worn, with an enchantment of its own.
ItemStack relative_of(Hand& ann, const ItemStack& thing) {
  // Starts from the bare item and its wear, so nothing else that the thing remembers is passed on
  // to the relative.
  ann.holds(ItemStack(thing.name, 1, thing.wear));
  ann.say("/forceenchant ann mending");
  const ItemStack other = ann.player().wielded();
  // Empties her hand, or else the relative would turn up as a second keepsake.
  ann.holds({});
  return other;
}

struct Deed {
  const char* how;
  bool (*done)(Hand&, const ItemStack&);
  // Names of metadata fields, found by searching this text: "kyr_armor:color layers" excuses both
  // fields.
  const char* about = "";  // what it is meant to change
  int things = 1;          // so many are laid in
};

// Only whether the field is there counts, not what it holds.
bool holds_load(const ItemStack& stack) { return stack.meta().has("arrow") || stack.meta().has("inv"); }

// Makes the things once in a game of its own, then tries every deed with every thing on a fresh
// floor. A thing passes when one keepsake still has all its fields, apart from the derived ones
// and those the deed is about.
void check(const char* game, Stacks (*make)(Hand&), std::initializer_list<Deed> deeds) {
  Game played({
      .game = game,
      .settings = {{"mg_name", "singlenode"}, {"active_block_range", "2"}, {"mobs_spawn", "false"}},
  });
  Hand ann(played, "ann");
  // These stay untouched outside the game, so each deed begins with the thing as it was made.
  const Stacks things = make(ann);
  for (const Deed& deed : deeds) {
    int done = 0;
    for (const ItemStack& thing : things) {
      begin(ann);
      done += deed.done(ann, thing);
      const Stacks kept = keepsakes(ann.player());
      // Stays " all" when no keepsake is left to compare with.
      std::string lost = " all";
      // The first keepsake that lost nothing ends the search. If there is none, the message names
      // the fields missing from the last one compared.
      for (const ItemStack& one : kept) {
        lost.clear();
        for (const auto& [key, text] : thing.meta().fields())
          if (!contains(deed.about, key) && std::ranges::find(derived, key) == std::end(derived) &&
              one.meta().text(key) != text)
            lost += cat(" ", key);
        if (lost.empty()) break;
      }
      // Loads are counted apart, since one intact keepsake would hide the loss of a second. Two
      // loaded crossbows joined in the grid need 2 * 1 loads, so a single one left over is
      // reported.
      if (std::ranges::count_if(kept, holds_load) < deed.things * holds_load(thing)) lost += " a load";
      // Both texts are equal only when lost is empty. Otherwise the failure names the thing, the
      // deed and the fields.
      SAME(cat(thing.name, " ", deed.how, " loses", lost), cat(thing.name, " ", deed.how, " loses"));
    }
    // A deed that came to nothing with every thing would have tested nothing, so that is a failure
    // too.
    SAME(values(deed.how, done ? "is done" : "comes to nothing"), values(deed.how, "is done"));
  }
}

// With the first of these things that anything comes of.
template <class F> bool with_one_of(Hand& ann, const Stacks& others, F f) {
  // Starts anew before each try, so that what a refused try left in the bag doesn't mix with the
  // next.
  return std::ranges::any_of(others, [&](const ItemStack& other) {
    begin(ann);
    return f(other);
  });
}
bool repair_at_anvil(Hand& ann, const ItemStack& thing) {
  // Which material mends a thing depends on the thing, so they are tried in turn until one gives
  // an output.
  return with_one_of(
      ann, {"kyr_core:diamond 4", "kyr_mobitems:leather 4", "kyr_core:wood 4"}, [&](const ItemStack& material) {
        return work(ann, "kyr_anvils:anvil", {{"input", 1, thing}, {"input", 2, material}}, "output");
      });
}
bool join_at_anvil(Hand& ann, const ItemStack& thing) {
  // Must come before the anvil is set up, since making the relative uses her hand and empties it
  // afterwards.
  const ItemStack other = relative_of(ann, thing);
  return work(ann, "kyr_anvils:anvil", {{"input", 1, thing}, {"input", 2, other}}, "output");
}
bool grind(Hand& ann, const ItemStack& thing) {
  return work(ann, "kyr_grindstone:grindstone", {{"input", 1, thing}}, "output");
}
bool grind_two(Hand& ann, const ItemStack& thing) {
  return work(ann, "kyr_grindstone:grindstone", {{"input", 1, thing}, {"input", 2, thing}}, "output");
}
bool upgrade(Hand& ann, const ItemStack& thing) {
  const ItemStack netherite = "kyr_nether:netherite_ingot";
  return work(
      ann, "kyr_smithing_table:table", {{"upgrade_item", 1, thing}, {"mineral", 1, netherite}}, "upgraded_item");
}
bool dye(Hand& ann, const ItemStack& thing) { return craft(ann, {thing, "kyr_dye:white"}); }
bool emblazon(Hand& ann, const ItemStack& thing) { return craft(ann, {thing, "kyr_dye:white", "kyr_core:vine"}); }
bool paint(Hand& ann, const ItemStack& thing) { return craft(ann, {thing, "kyr_banners:banner_item_blue"}); }
bool join(Hand& ann, const ItemStack& thing) { return craft(ann, {thing, thing}); }
bool join_with_relative(Hand& ann, const ItemStack& thing) {
  const ItemStack other = relative_of(ann, thing);
  return craft(ann, {thing, other}) || thing.wear;  // refusing keeps all as well
}
bool frame(Hand& ann, const ItemStack& thing) { return show(ann, thing, "kyr_itemframes:item_frame", {0, 0, -1}); }
bool dress_stand(Hand& ann, const ItemStack& thing) {
  return show(ann, thing, "kyr_armor_stand:armor_stand", {0, 1, 0});
}
bool fill(Hand& ann, const ItemStack& thing) { return put_into(ann, thing, "kyr_core:water_source"); }
bool wash(Hand& ann, const ItemStack& thing) { return put_into(ann, thing, "kyr_cauldrons:cauldron_3"); }

const Test tarnwick{
    "things of tarnwick keep what they remember, whatever is done with them", [] {
      // The fields that some deeds are meant to change. Listing one with a deed excuses it there
      // only; all other deeds have to keep it.
      constexpr const char *enchantments = "kyr_enchanting:enchantments", *color = "kyr_armor:color";
      check("tarnwick", things_of_tarnwick,
          {
              {"thrown away", throw_away},
              {"in a barrel that is dug", lay_in_chest},
              {"at a death", die},
              {"taken along", come_back},
              {"carried", carry},
              {"worn", put_on},
              {"in a frame", frame},
              {"on a stand", dress_stand},
              {"placed and dug", place_and_dig},
              {"filled", fill},
              {"held out to creatures", offer},
              {"washed", wash, "kyr_armor:color layers"},
              {"repaired at an anvil", repair_at_anvil},
              {"joined at an anvil", join_at_anvil, enchantments},
              {"ground", grind, enchantments},
              {"ground with its like", grind_two, enchantments, 2},
              {"upgraded", upgrade},
              {"dyed", dye, color},
              {"emblazoned", emblazon, "layers"},
              {"painted", paint},
              {"joined with its like", join, "", 2},
              {"joined with another", join_with_relative},
          });
    }};

Stacks things_of_brenmoor(Hand& ann) {
  begin(ann);
  // Using the book opens its form, which is then filled in and saved, so that the book has a title
  // and text to remember.
  ann.holds("default:book").aim_at_nothing().use();
  ann.press({{"title", "Home"}, {"text", "Behind the hill"}, {"save", ""}});
  const ItemStack book = ann.player().wielded();
  // Clears her bag and the spot for the next thing; the written book is already kept in a
  // variable.
  begin(ann);
  ann.holds("default:chest_locked").aim(spot.below(), {0, 1, 0}).place();
  // The key is used on her own locked chest, and what she wields afterwards is the second thing.
  // The third one has nothing but its wear.
  ann.holds("keys:skeleton_key").aim(spot).use();
  return {book, ann.player().wielded(), {"default:pick_steel", 1, 40000}};
}

const Test brenmoor{
    "things of brenmoor keep what they remember, whatever is done with them", [] {
      check("brenmoor", things_of_brenmoor,
          {
              {"thrown away", throw_away},
              {"in a chest that is dug", lay_in_chest},
              {"at a death", die},
              {"taken along", come_back},
              {"copied",
                  [](Hand& ann, const ItemStack& thing) {
                    // A blank book is laid beside the thing. Only the written one needs to make
                    // something, as one success is enough for a deed.
                    return craft(ann, {thing, "default:book"});
                  }},
          });
    }};

}  // namespace
}  // namespace builtin
