/*
 * Plays a furnace through the hand of a player and through hoppers, then compares what lies in its
 * slots and which node stands there. A test builds a Kitchen, which places the furnace and opens
 * it, fills the slots, lets time pass and reads the state back, mostly as one line of text from
 * held(). Much of it is about time: absences, idle spells, a clock that is set and a changed speed
 * must neither lose cooking nor invent it. Cooking takes 10 s an item here, or 5 s in the blast
 * furnace, and the numbers expected below follow from that.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_furnaces {
namespace {

// Source, fuel, output and node name in one text. An empty slot leaves just its "; ", so the
// position in the text tells the slots apart.
std::string held(Pos pos) {
  std::string text;
  for (const Name list : {Name("src"), Name("fuel"), Name("dst")})
    text += cat(inventory(pos).at(list, 1).to_text(), "; ");
  return text + node_name(pos).str();
}

struct Kitchen : kyr_core::Meadow {
  // The start of an inventory address such as "node:1,2,3:"; the name of a list is added to it. It
  // needs the position from Meadow, which is set up before this member.
  const std::string place = cat("node:", at.x, ",", at.y, ",", at.z, ":");
  explicit Kitchen(Name furnace) {
    // At 72 a day of 86400 s passes in 1200 s, which the steps of the clock in the tests rely on:
    // 0.25 of a day counts as 300 s.
    settings().set("time_speed", "72");
    set_node(at, {furnace});
    // The click opens the form, and so has to come after the node is set.
    anna.go(Vec(at) + Vec{0, 0, -2}).aim(at).place();
  }
  // Tries to lay a stack from the hand into a list, and returns how many went over. It stays 0
  // when the furnace refuses, so refusals can be compared like any other count.
  int put(const ItemStack& stack, const char* list) {
    anna.slot(1).holds(stack);
    int moved = 0;
    refuses([&] { moved = anna.move("main", 1, place + list, 1); });
    return moved;
  }
};

const Test cooking{
    "a furnace cooks with fuel, catches up after an absence and pays for it", [] {
      Kitchen kitchen("kyr_furnaces:furnace");
      const Pos at = kitchen.at;
      SAME(kitchen.put("kyr_core:dirt 3", "fuel"), 0);
      SAME(kitchen.put("kyr_core:cobble 64", "dst"), 0);
      SAME(kitchen.put("kyr_core:cobble 64", "src"), 64);
      SAME(kitchen.put("kyr_core:coal_lump 10", "fuel"), 10);
      kitchen.wait(2.5);
      // Lighting takes one lump from the slot at once, while the cobble stays whole until the
      // first stone is done.
      SAME(held(at), "kyr_core:cobble 64; kyr_core:coal_lump 9; ; kyr_furnaces:furnace_active");
      kitchen.wait(9);
      SAME(inventory(at).at("dst", 1).to_text(), "kyr_core:stone");
      CHECK(contains(meta(at).text("formspec"), "lowpart"));

      // With the waits around it, 2.5 + 9 + 300 + 1.5 = 313 s have gone by, enough for 31 stones
      // at 10 s each. That leaves 64 - 31 = 33 cobble, with one point of experience for each
      // stone.
      set_time_of_day(time_of_day() + 0.25);  // 300 s, as after a sleep
      kitchen.wait(1.5);
      SAME(inventory(at).at("dst", 1).count, 31);
      SAME(inventory(at).at("src", 1).count, 33);
      SAME(meta(at).whole("xp"), 31);
      // Taking a single stone pays all 31 points. The other 30 stay in the output, and fall out
      // when the furnace is dug at the end.
      kitchen.anna.move(kitchen.place + "dst", 1, "main", 2, 1);
      SAME(meta(at).whole("xp"), 0);

      inventory(at).set("src", 1, {});
      set_time_of_day(0.9);
      kitchen.wait(2);
      SAME(node_name(at).text(), "kyr_furnaces:furnace");  // the fuel burns to its end, and no more is taken
      CHECK(!timer_at(at));
      kitchen.anna.holds("kyr_tools:pick_diamond").aim(at).dig();
      SAME(kitchen.lying("kyr_core:stone"), 30);
    }};

const Test enchanted{
    "enchanted golden boots melt like others, and an enchanted wooden sword burns", [] {
      Kitchen kitchen("kyr_furnaces:furnace");
      kitchen.put("kyr_armor:boots_gold_enchanted", "src");
      kitchen.put("kyr_tools:sword_wood_enchanted", "fuel");
      // The fire of the sword has to last for one cooking and be out by now, since the idle node
      // is expected.
      kitchen.wait(12, 0.1);
      SAME(held(kitchen.at), "; ; kyr_core:gold_nugget; kyr_furnaces:furnace");
    }};

const Test set_back{
    "a furnace that is filled before the day is set back still starts", [] {
      Kitchen kitchen("kyr_furnaces:furnace");
      kitchen.put("kyr_core:cobble 4", "src");
      kitchen.wait(2);  // it has counted time before
      kitchen.put("kyr_core:coal_lump 4", "fuel");
      // 0.1 of a day is 120 s, so the clock now stands well before the moment at which the fuel
      // was laid in. The furnace must light all the same, and not wait until the clock has caught
      // up.
      set_time_of_day(time_of_day() - 0.1);
      kitchen.wait(3.5);
      SAME(held(kitchen.at), "kyr_core:cobble 4; kyr_core:coal_lump 3; ; kyr_furnaces:furnace_active");
    }};

const Test buckets{
    "a bucket in the fire catches the water of a sponge", [] {
      Kitchen kitchen("kyr_furnaces:furnace");
      SAME(kitchen.put("kyr_buckets:bucket_lava", "fuel"), 1);
      SAME(kitchen.put("kyr_sponges:sponge_wet", "src"), 1);
      // The furnace does take empty buckets, but accepts() wants a free fuel slot for them.
      SAME(kitchen.put("kyr_buckets:bucket_empty", "fuel"), 0);  // full
      kitchen.wait(12);
      // The lava leaves an empty bucket in the slot as soon as it is lit, and the sponge, done
      // after 10 s, fills it with water. The fire still burns after 12 s.
      SAME(held(kitchen.at), "; kyr_buckets:bucket_water; kyr_sponges:sponge; kyr_furnaces:furnace_active");
    }};

const Test named{
    "a bucket with a name keeps it when its lava has burnt, and when it catches water", [] {
      Kitchen kitchen("kyr_furnaces:furnace");
      ItemStack lava = "kyr_buckets:bucket_lava";
      lava.meta().set("name", "Inferno");
      kitchen.put(lava, "fuel");
      kitchen.put("kyr_sponges:sponge_wet", "src");
      // Looks twice at the same slot: after 6 s the lava has left its empty bucket, and after 12 s
      // the sponge has dried into it. The name must outlast both changes.
      for (const char* bucket : {"kyr_buckets:bucket_empty", "kyr_buckets:bucket_water"}) {
        kitchen.wait(6);
        const ItemStack left = inventory(kitchen.at).at("fuel", 1);
        SAME(values(left.name, left.meta().text("name")), values(bucket, "Inferno"));
      }
    }};

const Test twins{
    "a blast furnace smelts ore in half the time and nothing else", [] {
      Kitchen kitchen("kyr_blast_furnace:blast_furnace");
      const Pos at = kitchen.at;
      kitchen.put("kyr_core:stone_with_iron", "src");
      SAME(kitchen.put("kyr_buckets:bucket_empty", "fuel"), 0);
      kitchen.put("kyr_core:coal_lump 2", "fuel");
      // 6.5 s are too short for the 10 s of a furnace, but enough for 5 s at double speed.
      kitchen.wait(6.5);
      SAME(held(at), "; kyr_core:coal_lump; kyr_core:iron_ingot; kyr_blast_furnace:blast_furnace_active");
      set_node(at, {"kyr_smoker:smoker"});
      kitchen.anna.place();  // the form of the blast furnace has gone with it
      kitchen.put("kyr_core:stone_with_iron", "src");
      kitchen.put("kyr_core:coal_lump 2", "fuel");
      kitchen.wait(3);
      // The ore may lie in the source slot, but the smoker doesn't cook it, so no coal is lit
      // either.
      SAME(held(at), "kyr_core:stone_with_iron; kyr_core:coal_lump 2; ; kyr_smoker:smoker");
    }};

const Test hoppers{
    "hoppers fill a furnace from above and from the side, and empty it", [] {
      Kitchen kitchen("kyr_furnaces:furnace");
      const Pos at = kitchen.at, above = at.above(), side = at + Pos{1, 0, 0}, below = at.below();
      // Set directly, because no player may put anything into the output.
      inventory(at).set("dst", 1, "kyr_core:stone 3");
      for (const Pos pos : {above, below}) set_node(pos, {"kyr_hoppers:hopper"});
      set_node(side, {"kyr_hoppers:hopper_side"});  // it points at the furnace
      inventory(above).set("main", 1, "kyr_core:dirt 2");
      inventory(side).set("main", 1, "kyr_core:dirt 2");
      inventory(side).set("main", 2, "kyr_core:coal_lump 2");
      kitchen.wait(6, 0.1);
      // Dirt from above goes in although it can't be cooked, so the coal stays unburnt. The hopper
      // at the side keeps its dirt and hands over the coal from its second slot.
      SAME(held(at), "kyr_core:dirt 2; kyr_core:coal_lump 2; ; kyr_furnaces:furnace");
      SAME(inventory(below).at("main", 1).to_text(), "kyr_core:stone 3");
      SAME(inventory(side).at("main", 1).to_text(), "kyr_core:dirt 2");
    }};

const Test fed_after_rest{
    "a furnace that hoppers feed after it has stood idle smelts eight things with a coal", [] {
      Kitchen kitchen("kyr_furnaces:furnace");
      const Pos at = kitchen.at, above = at.above(), side = at + Pos{1, 0, 0};
      kitchen.put("kyr_core:cobble", "src");
      kitchen.put("kyr_core:stick 2", "fuel");
      // The two sticks cook the one cobble, and then the furnace stands idle for most of this
      // time.
      kitchen.wait(600);
      set_node(above, {"kyr_hoppers:hopper"});
      set_node(side, {"kyr_hoppers:hopper_side"});
      inventory(above).set("main", 1, "kyr_core:cobble 9");
      kitchen.wait(5, 0.1);
      kitchen.wait(60);
      inventory(side).set("main", 1, "kyr_core:coal_lump");
      kitchen.wait(100, 0.1);
      // One stone from the sticks and eight from the coal, 8 * 10 = 80 s of fire. If idle time
      // counted as burning, the coal would yield fewer; a ninth cobble is there to show if it
      // yielded more.
      SAME(inventory(at).at("dst", 1).count, 9);
    }};

const Test emptied{
    "a furnace with a full output goes on as soon as a hopper takes from it, and burns no fuel for the time between",
    [] {
      Kitchen kitchen("kyr_furnaces:furnace");
      const Pos at = kitchen.at;
      inventory(at).set("dst", 1, "kyr_core:stone 64");
      kitchen.put("kyr_core:cobble 2", "src");
      kitchen.put("kyr_core:coal_lump 2", "fuel");
      kitchen.wait(100);
      SAME(held(at), "kyr_core:cobble 2; kyr_core:coal_lump 2; kyr_core:stone 64; kyr_furnaces:furnace");
      set_node(at.below(), {"kyr_hoppers:hopper"});
      // Two cobble need 20 s, which one lump covers. Were the 100 s of standing full charged as
      // well, the second lump would be gone too.
      kitchen.wait(25, 0.1);
      CHECK(inventory(at).empty("src"));
      SAME(inventory(at).at("fuel", 1).count, 1);
    }};

const Test with_shift{
    "a click with shift lays ore where it is cooked and coal into the fire, and leaves the rest", [] {
      struct Row {
        const char *furnace, *item, *held;
      };
      // Dirt stays in the hand, though it could be laid in the source slot by hand. The tree goes
      // to the fuel of the smoker, which can burn it but not cook it.
      for (const Row& row : {Row{"kyr_furnaces:furnace", "kyr_raw_ores:raw_iron", "kyr_raw_ores:raw_iron; ; ; "},
               Row{"kyr_furnaces:furnace", "kyr_core:coal_lump", "; kyr_core:coal_lump; ; "},
               Row{"kyr_furnaces:furnace", "kyr_core:dirt", "; ; ; "},
               Row{"kyr_smoker:smoker", "kyr_core:tree", "; kyr_core:tree; ; "}}) {
        Kitchen kitchen(row.furnace);
        Hand& anna = kitchen.anna;
        anna.slot(1).holds(row.item);
        // A move without a target is the click with shift; the furnace decides where the stack
        // goes.
        refuses([&] { anna.move("main", 1); });
        SAME(held(kitchen.at), cat(row.held, row.furnace));
      }
    }};

const Test speed{
    "a change of the speed of time doesn't look like hours to a furnace", [] {
      Kitchen kitchen("kyr_furnaces:furnace");
      kitchen.put("kyr_core:cobble 64", "src");
      kitchen.put("kyr_core:coal_lump 10", "fuel");
      kitchen.wait(3);
      // 60 s at speed 72 are 0.05 of a day. Read at speed 1, that same share would be 4320 s,
      // enough for all 64 cobble.
      kitchen.anna.go(Vec(kitchen.at) + Vec{200, 0, 0}).wait(60);
      settings().set("time_speed", "1");
      kitchen.anna.go(Vec(kitchen.at) + Vec{0, 0, -2});
      kitchen.wait(3);
      SAME(held(kitchen.at), "kyr_core:cobble 64; kyr_core:coal_lump 9; ; kyr_furnaces:furnace_active");
      kitchen.wait(6);
      // Just the 3 + 3 + 6 = 12 s spent near the furnace count, which makes one stone.
      SAME(inventory(kitchen.at).at("dst", 1).count, 1);
    }};

const Test changed_recipe{
    "what has cooked for longer than it takes now is done at once, and no fuel comes back", [] {
      Kitchen kitchen("kyr_furnaces:furnace");
      const Pos at = kitchen.at;
      kitchen.put("kyr_core:cobble 2", "src");
      kitchen.put("kyr_core:coal_lump", "fuel");
      kitchen.wait(3);
      const double burnt = meta(at).real("fuel_time");
      // More than the 10 s of the recipe as it is now. The 20 s too many must neither cook the
      // second cobble nor be taken off the burnt time, which has to go on growing.
      meta(at).set("src_time", 30.0);  // of a recipe that took 40 seconds
      kitchen.wait(2);
      SAME(held(at), "kyr_core:cobble; ; kyr_core:stone; kyr_furnaces:furnace_active");
      CHECK(meta(at).real("fuel_time") > burnt);
    }};

}  // namespace
}  // namespace tarnwick::kyr_furnaces
