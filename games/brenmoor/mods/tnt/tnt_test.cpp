/*
 * Checks blasts, fuses and gunpowder trails in small worlds built afresh for each case. Most tests
 * set up nodes around the position at, light or blast them, let game time pass through a player,
 * and then compare nodes, lying items, health or log lines. Quarry gives them a block of stone and
 * an empty log; the tests of settings start their own games, since TNT is switched on or off while
 * a game loads. Waiting times are chosen to fall just before or after the fuse of four seconds,
 * the second that each gunpowder node burns, or the short delay between chained blasts, so a
 * change to those constants in tnt.cpp has to be followed here.
 */
#include "engine/testing/test_folder.h"
#include "testing/meadow.h"
#include "tnt/tnt.h"

namespace brenmoor::tnt {
namespace {

constexpr Pos at = Meadow::at;

// Keys that differ in their metadata show whether drops are kept apart and whole: a merged or
// rebuilt stack would lose a secret.
ItemStack key_with(const char* secret) {
  ItemStack key("keys:key");
  key.meta().set("secret", secret);
  return key;
}

void add_kinds() {
  // A name with a foreign prefix, to show that such kinds register and burn like TNT itself.
  register_tnt({.name = "try:big", .description = "Big", .radius = 5.0});
  register_entity(":try:target", EntityDef{.properties = {.hp_max = 100}});
  register_entity(":try:cargo",
      EntityDef{
          .fields = {entity_on_blast([](Object self) {
            // The entity takes itself away; what it carried travels on in the returned drops.
            self.remove();
            return Struck{.damage = false, .knockback = false, .drops = {key_with("c"), key_with("d")}};
          })},
      });
  register_node(":try:damp", {.groups = {{"tnt", 1}}});  // has no burning twin
}

// Counts since the last clear_log(), one line for each explosion.
int boom_count() {
  int count = 0;
  for (const LogLine& line : log_lines()) count += contains(line.text, "A TNT explosion occurred at");
  return count;
}

std::string secrets_lying() {
  std::set<std::string> secrets;
  // Entities that aren't lying items have no itemstring and are passed over.
  for (const Object object : all_entities())
    if (const std::string* held = object[item_entity::itemstring])
      if (const ItemStack stack = ItemStack::read(*held); stack.name == "keys:key")
        secrets.insert(stack.meta().text("secret"));
  // The set has sorted the secrets, so the text doesn't depend on the order in which the entities
  // come. It also hides doubles: this proves that no key is lost, not that none is copied.
  std::string text;
  for (const std::string& secret : secrets) text += secret + " ";
  return text;
}

struct Quarry : Meadow {
  Quarry() : Meadow(add_kinds) {
    // Far above the stone, so that blasts at the middle don't reach her.
    anna.go(at + Pos{8, 30, 8});
    // A cube of 17 nodes a side with at in its middle, wider than the largest hole expected below.
    cover(at - Pos{8, 8, 8}, at + Pos{8, 8, 8}, "default:stone");
    // Tests read log lines by index from the blast on, so lines from the building must go first.
    clear_log();
  }
  void wait(double seconds) { anna.wait(seconds); }
};

const Test reach{
    "TNT side by side makes one larger hole", [] {
      // The radii grow with the cube root of the number of blocks, cut to a whole number: two
      // blocks give 3 * 1.26 = 3.78, so 3, and eight give 3 * 2 = 6.
      struct Row {
        int blocks, radius;
      } rows[] = {{1, 3}, {2, 3}, {3, 4}, {5, 5}, {8, 6}};
      for (const Row& row : rows) {
        Quarry quarry;
        // Fills rows of three from the bottom up, so the blocks touch and the first one stands at
        // at.
        for (int i = 0; i < row.blocks; ++i) set_node(at + Pos{i % 3, i / 3, 0}, {"tnt:tnt"});
        // set_node has no placer and so no after_place; the owner is written by hand.
        meta(at).set("owner", "anna");
        boom(at, {.radius = 3.0});
        SAME(log_lines()[0].text, cat("TNT owned by anna detonated at ", at, " with radius ", row.radius));
        SAME(log_lines()[1].text, cat("A TNT explosion occurred at ", at, " with radius ", row.radius));
        // One node inside the radius and one beyond it; the node exactly on the edge is left open.
        SAME(node_name(at + Pos{0, 0, row.radius - 1}), "air");
        SAME(node_name(at + Pos{0, 0, row.radius + 1}), "default:stone");
      }
    }};

const Test fates{
    "each node meets a blast in its own way", [] {
      Quarry quarry;
      const Pos east = at + Pos{1, 0, 0}, west = at - Pos{1, 0, 0}, north = at + Pos{0, 0, 1},
                south = at - Pos{0, 0, 1};
      const Pos up = at.above(2), down = at.below(2);
      set_node(east, {"default:chest"});
      // Three full stacks, three tools and two keys: things that stack, things that don't, and
      // things with metadata.
      for (int slot = 1; slot <= 3; ++slot) inventory(east).set("main", slot, "default:diamond 64");
      for (int slot = 4; slot <= 6; ++slot) inventory(east).set("main", slot, "default:pick_diamond");
      for (const char* secret : {"a", "b"}) inventory(east).add("main", key_with(secret));
      add_entity(at.above(), "try:cargo");
      set_node(west, {"default:chest_locked"});
      inventory(west).set("main", 1, "default:diamond 9");
      set_node(north, {"default:sign_wall_wood", 1});
      meta(north).set("text", "here");
      set_node(up, {"default:diamondblock"});
      // Protects the diamond block and the ground under the lower gunpowder. The gunpowder to the
      // south loses its ground, so both cases are covered.
      is_protected.replace([](Pos pos, const std::string&) { return pos == at.above(2) || pos == at.below(3); });
      set_node(down, {"tnt:gunpowder"});
      set_node(south, {"tnt:gunpowder"});
      boom(at, {.radius = 3.0});
      SAME(node_name(east), "air");
      SAME(node_name(west), "default:chest_locked");
      SAME(node_name(north), "fire:basic_flame");
      // The flame must be a properly set node with its timer running, and nothing of the sign may
      // stay in the metadata.
      CHECK(timer_at(north) && !meta(north).has("text"));
      SAME(node_name(up), "default:diamondblock");
      SAME(node_name(down), "tnt:gunpowder_burning");
      SAME(node_name(south), "tnt:gunpowder_burning");  // though its ground is gone
      SAME(quarry.lying("tnt:gunpowder"), 0);
      SAME(quarry.lying("default:diamond"), 3 * 64);
      SAME(quarry.lying("default:pick_diamond"), 3);
      SAME(secrets_lying(), "a b c d ");
      SAME(quarry.lying("default:chest"), 1);
      const int cobble = quarry.lying("default:cobble");  // a third is lost, and never more than a stack is thrown
      CHECK(cobble > 30 && cobble <= ItemStack("default:cobble").stack_max());

      set_node(east, {"default:chest"});
      inventory(east).set("main", 1, "default:diamond 5");
      boom(at, {.radius = 3.0, .ignore_protection = true, .ignore_on_blast = true, .disable_drops = true});
      SAME(node_name(east), "default:chest");  // without protection nothing marks the middle, so nothing was counted
      // Now the middle takes part, and neither protection nor the nodes' own handlers are asked,
      // so the locked chest and the diamond block go as well.
      boom(at, {.radius = 3.0, .explode_center = true, .ignore_protection = true, .ignore_on_blast = true});
      SAME(node_name(east), "air");
      SAME(node_name(west), "air");
      SAME(node_name(up), "air");
      // Still the 192 from the first blast: the five in the new chest and the nine in the locked
      // one are gone with their chests, whose handlers weren't asked.
      SAME(quarry.lying("default:diamond"), 3 * 64);
    }};

const Test bodies{
    "a blast hurts and pushes who is near", [] {
      Quarry quarry;
      // Clears the upper half and leaves the stone below as a floor to stand on.
      Meadow::cover(at - Pos{8, 0, 8}, at + Pos{8, 8, 8}, "air");
      const Object near = add_entity(at + Pos{1, 0, 0}, "try:target"),
                   far = add_entity(at + Pos{6, 0, 0}, "try:target");
      const Object item = add_item(at + Pos{0, 0, 2}, "default:diamond");
      quarry.anna.go(at + Pos{0, 0, -4});
      boom(at, {.radius = 3.0, .explode_center = true});
      // The losses fit 24 divided by the distance: 24 at one node, 4 at six nodes, and 6 for anna
      // at four nodes.
      SAME(near.health(), 76);
      SAME(far.health(), 96);
      CHECK(near.velocity().x > 50 && item.velocity().z > 20);
      SAME(quarry.anna.player().health(), 14);
      CHECK(quarry.anna.player().velocity().z < -2);

      settings().set("enable_damage", false);
      // The first blast has pushed her away, so she goes back to the same distance.
      quarry.anna.go(at + Pos{0, 0, -4});
      boom(at, {.radius = 3.0, .explode_center = true});
      // The health is still that after the first blast, while the push below shows that knockback
      // doesn't hang on damage.
      SAME(quarry.anna.player().health(), 14);
      CHECK(quarry.anna.player().velocity().z < -2);
      settings().set("enable_damage", true);
    }};

const Test fuse{
    "a lit block burns for four seconds, then explodes; others near it follow", [] {
      Quarry quarry;
      Hand& anna = quarry.anna;
      // The stone ends eight above at, so top lies on its surface. The second block is three nodes
      // away, within reach of the first blast.
      const Pos top = at.above(9), next = top + Pos{3, 0, 0};
      anna.go(top + Pos{0, 0, 3});
      // Placed by hand and not by set_node, since only after_place writes the owner.
      anna.holds("tnt:tnt").aim(top.below(), {0, 1, 0}).place();
      set_node(next, {"tnt:tnt"});
      SAME(meta(top).text("owner"), "anna");
      anna.holds("default:stick").aim(top).hit();
      SAME(node_name(top), "tnt:tnt");
      // The same punch with the torch, refused by protection alone.
      is_protected.replace([](Pos, const std::string&) { return true; });
      anna.holds("default:torch").aim(top).hit();
      SAME(node_name(top), "tnt:tnt");
      is_protected.replace([](Pos, const std::string&) { return false; });
      // Drops the record of the refused punch, so the last line and the count belong to the
      // lighting that follows.
      clear_log();
      anna.hit();
      SAME(node_name(top), "tnt:tnt_burning");
      SAME(log_lines().back().text, cat("anna ignites tnt:tnt at ", top));
      anna.go(at + Pos{8, 38, 8});
      // Just short of the fuse; the next 0.2 seconds complete the four.
      quarry.wait(3.8);
      SAME(boom_count(), 0);
      quarry.wait(0.2);
      SAME(boom_count(), 1);
      CHECK(std::ranges::any_of(log_lines(), [](const LogLine& line) {
        return contains(line.text, "TNT owned by anna detonated");
      }));
      // Longer than the chain delay of 0.1 and far shorter than a fuse: the second block must
      // explode by its on_blast and not by burning.
      quarry.wait(0.2);
      SAME(boom_count(), 2);
    }};

const Test trail{
    "gunpowder leads the fire to the TNT, also up and down steps", [] {
      Quarry quarry;
      const Pos start = at.above(9);
      set_node(start, {"tnt:gunpowder"});
      // The step: the trail goes up onto this stone and down again behind it.
      set_node(start + Pos{1, 0, 0}, {"default:stone"});
      set_node(start + Pos{1, 1, 0}, {"tnt:gunpowder"});
      set_node(start + Pos{2, 0, 0}, {"tnt:gunpowder"});
      set_node(start + Pos{3, 0, 0}, {"try:big"});
      set_node(start + Pos{0, 0, 1}, {"default:coalblock"});
      set_node(start - Pos{0, 0, 1}, {"try:damp"});
      burn(start, {});
      SAME(node_name(start), "tnt:gunpowder_burning");
      // After one second the first node has burnt on to its neighbours: the coal block has its
      // flame, and try:damp, in the group but without a twin, is untouched.
      quarry.wait(1.2);
      SAME(node_name(start), "air");
      SAME(node_name(start + Pos{0, 1, 1}), "fire:permanent_flame");
      SAME(node_name(start - Pos{0, 0, 1}), "try:damp");
      // At 3.2 seconds. The nodes burn out at seconds 1, 2 and 3, and the last of them lights the
      // block.
      quarry.wait(2);
      SAME(node_name(start + Pos{3, 0, 0}), "try:big_burning");
      // The block was lit at second 3 and explodes at 7; this looks at 7.2.
      quarry.wait(4);
      SAME(boom_count(), 1);
    }};

const Test landing{
    "lit TNT that falls onto burning gunpowder or a torch blows up there", [] {
      // Both are nodes that a falling block might not settle on, one burning and one not.
      for (const Name below : {"tnt:gunpowder", "default:torch"}) {
        Meadow meadow;
        Hand& anna = meadow.anna;
        const Pos start = at + Pos{1, 0, 0};
        set_node(start, {"tnt:gunpowder"});
        set_node(at, {below, 1});
        set_node(at.above(), {"tnt:tnt"});
        anna.go(at + Pos{3, 0, 0}).holds("default:torch").aim(start).hit();
        // The trail lights the block after about a second, so with its fuse it is due shortly
        // after second 5. The ground is looked at before that, at 4, and after it, at 7.
        anna.go(at + Pos{0, 0, 8}).wait(4);
        SAME(node_name(at.below()), "default:dirt_with_grass");
        anna.wait(3);
        SAME(node_name(at.below()), "air");
      }
    }};

const Test trail_out{
    "a trail that leads out of a crater burns to its end", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // From a trail that ends at the usual radius of 3 to one that goes three nodes beyond it.
      for (const int length : {3, 4, 5, 6}) {
        // Clears the row and then mends the ground, as the round before has left a crater.
        for (int x = 0; x <= 6; ++x) remove_node(at + Pos{x, 0, 0});
        Meadow::cover(at - Pos{8, 2, 8}, at + Pos{8, -1, 8}, "default:stone");
        for (int x = 1; x <= length; ++x) set_node(at + Pos{x, 0, 0}, {"tnt:gunpowder"});
        set_node(at, {"tnt:tnt"});
        anna.go(at + Pos{0, 0, -3}).holds("default:torch").aim(at).hit();
        // Enough for the longest case: four seconds of fuse and at most one for each of six nodes.
        anna.go(at + Pos{0, 0, -8}).wait(12);
        SAME(count_nodes(at, at + Pos{6, 0, 0}, {"tnt:gunpowder", "tnt:gunpowder_burning"}), 0);
        // Unlit gunpowder that lost its ground would lie here as an item.
        SAME(meadow.lying("tnt:gunpowder"), 0);
      }
    }};

const Test parts{
    "with one half of a bed the other goes, with a coal block its flame", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos foot = at + Pos{1, 0, 1}, coal = at + Pos{-1, 0, 1};  // their upper and farther halves are out of reach
      anna.go(at + Pos{0, 0, -1}).turn(0, 0).holds("beds:bed").aim(foot.below(), {0, 1, 0}).place();
      set_node(coal, {"default:coalblock"});
      anna.holds("fire:flint_and_steel").aim(coal).use();
      const auto seen = [&] { return cat(node_name(foot + Pos{0, 0, 1}), " ", node_name(coal.above())); };
      SAME(seen(), "beds:bed_top fire:permanent_flame");
      anna.go(at + Pos{0, 0, -12});
      // From below, so that the blast reaches the foot and the coal block but not what hangs on
      // them: those must go because their other part went.
      Meadow::blast(at.below(2));
      SAME(node_name(foot), "fire:basic_flame");
      SAME(seen(), "air air");
    }};

const Test off{
    "without TNT only gunpowder is left, and what burns already still explodes", [] {
      Game game{GameOptions{.game = "brenmoor", .settings = {{"mg_name", "singlenode"}, {"enable_tnt", "false"}}}};
      Hand anna(game, "anna");
      CHECK(recipes_of("tnt:tnt").empty() && recipes_of("tnt:tnt_stick").empty());
      CHECK(find_item("tnt:tnt_stick") && !recipes_of("tnt:gunpowder").empty());
      anna.go(at + Pos{8, 0, 8});
      force_node(at);
      Meadow::cover(at - Pos{0, 1, 0}, at + Pos{0, 0, 2}, "default:stone");
      // set_node runs on_construct, which starts the fuse without anyone lighting the block.
      set_node(at, {"tnt:tnt_burning"});
      anna.wait(4.2);
      SAME(boom_count(), 1);
      SAME(node_name(at + Pos{0, 0, 2}), "air");
    }};

const Test harmless{
    "where TNT isn't on any more, who lights what stands there reads why nothing happens, and can dig and place it",
    [] {
      // One folder for both rounds: the first game places the block, and the second finds it with
      // TNT off.
      const TestFolder world;
      for (const bool enabled : {true, false}) {
        Game game{GameOptions{.game = "brenmoor",
            .world = world,
            .settings = {{"mg_name", "singlenode"}, {"enable_tnt", enabled ? "true" : "false"}}}};
        Hand anna(game, "anna");
        force_node(at);
        Meadow::cover(at - Pos{3, 1, 3}, at + Pos{3, -1, 3}, "default:stone");
        anna.go(Vec(at) + Vec{0, -0.5, 2});
        if (enabled) {
          anna.holds("tnt:tnt").aim(at.below(), {0, 1, 0}).place();
          continue;
        }
        const auto reads_why = [&] { return contains(join(anna.told(), ""), "TNT is off here"); };
        // Empties what she was told so far, so that the checks below see only new messages.
        anna.told();
        anna.holds("default:torch").aim(at).hit();
        CHECK(reads_why());
        anna.holds("fire:flint_and_steel").aim(at).use();
        CHECK(reads_why());
        // The powder burns for a second and then reaches the block without an igniter; she reads
        // the message because she stands near.
        anna.holds("tnt:gunpowder").aim(at + Pos{1, -1, 0}, {0, 1, 0}).place();
        anna.holds("default:torch").aim(at + Pos{1, 0, 0}).hit();
        anna.wait(5);
        CHECK(reads_why());
        SAME(boom_count(), 0);
        CHECK(anna.holds({}).aim(at).dig());
        // Places the block she has just dug, so it must have dropped itself.
        anna.aim(at.below(), {0, 1, 0}).place();
        SAME(node_name(at), "tnt:tnt");
      }
    }};

const Test mistyped{
    "a reach that is no number, or none that makes sense, is the usual one", [] {
      // One text that is no number and one number below zero; both must end at the default of 3.
      for (const char* reach : {"abc", "-5"}) {
        clear_log();
        Game game{GameOptions{
            .game = "brenmoor",
            .settings = {{"mg_name", "singlenode"}, {"enable_tnt", "true"}, {"tnt_radius", reach}},
        }};
        Hand anna(game, "anna");
        force_node(at);
        Meadow::cover(at - Pos{3, 1, 3}, at + Pos{3, -1, 3}, "default:dirt");
        anna.go(Vec(at) + Vec{0, -0.5, 2}).holds("tnt:tnt").aim(at.below(), {0, 1, 0}).place();
        anna.holds("default:torch").aim(at).hit();
        anna.wait(5);
        // Two nodes deep, so a radius that had become zero or very small would be noticed.
        SAME(values(boom_count(), node_name(at.below(2)), node_name(at.below())), values(1, "air", "air"));
      }
    }};

}  // namespace
}  // namespace brenmoor::tnt
