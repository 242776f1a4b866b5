/*
 * Digs, collects and leaves items lying in running games, and checks the order of the callbacks,
 * the time until pickup and what becomes of an item on the ground. An ore whose callbacks all
 * write to a log makes the order visible as one line of text, and hooks wrapped inside a test add
 * their own pieces to it. The other tests let time pass and then count items near a place or
 * sticks in the inventory.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_experience/kyr_experience.h"
#include "kyr_item_entity/kyr_item_entity.h"
#include "tt/tt.h"

namespace tarnwick::kyr_item_entity {
namespace {

// may_dig is what the ore's can_dig answers, so a test can refuse a dig without changing the node.
struct State {
  std::string log;
  bool may_dig = true;
};
PerGame<State> state;

// Each call ends with a comma and a space, which is why the expected texts do too.
template <class... P> void note(const P&... pieces) { state->log += cat(pieces..., ", "); }

void define() {
  register_node(":try:ore",
      ItemDef{
          .groups = {{"pickaxey", 1}, {"xp", 3}},
          .sounds = {.dug = {"try_dug"}},
          .drop = "kyr_core:stick 2",
          .on_destruct = [](Pos) { note("removed"); },
          .can_dig = [](Pos, Object) { return state->may_dig; },
          .after_dig = [](Pos, const Node&, const OldMeta& old, Object) { note("after ", old.text("owner")); },
          .keep_metadata =
              [](Pos, const Node&, const OldMeta& old, std::vector<ItemStack>& drops) {
                note("keeps ", old.text("owner"), " of ", drops.size());
              },
          .fields = {_kyr_hardness(0)},
      });
  // It lasts for two digs: the first brings its wear to 32768, half of 65536, and the second
  // breaks it.
  register_tool(
      ":try:pick", ItemDef{.sounds = {.breaks = {"try_breaks"}}, .fields = {_kyr_diggroups({{"pickaxey", 1, 1, 2}})}});
  on_dig.add([](Pos, const Node& old, Object digger) {
    note("dug ", old.name, " by ", digger ? digger.name() : "nobody");
  });
}

// Counts entities and not the items in their stacks; a dug ore leaves two, as its 2 sticks are
// dropped one by one.
int items_at(Vec pos) {
  return static_cast<int>(std::ranges::count_if(objects_near(pos, 3), [](Object o) { return o.is("__builtin:item"); }));
}

const Test order{
    "a dig drops first, then wears the tool, then takes the node away and tells everybody", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      const Pos pos{3, 9, 0};
      force_node(pos);
      // Wrapped in the test, so the wear is noted before the items are dropped, and the old
      // handler still runs.
      handle_drops.wrap([](auto previous, Pos at, const std::vector<ItemStack>& drops, Object digger) {
        note("drops with wear ", digger.wielded().wear);
        previous(at, drops, digger);
      });
      tt::reload_itemstack_description.wrap([](auto previous, ItemStack& stack) {
        // A broken tool arrives here as an empty stack with wear 0, so the name alone wouldn't
        // find it.
        if (stack.empty() || stack.name == "try:pick") note("tooltip with wear ", stack.wear);
        previous(stack);
      });
      kyr_experience::throw_xp.wrap([](auto previous, Vec at, int total) {
        note("xp ", total);
        return previous(at, total);
      });
      // Sets up a fresh ore with an owner, then empties the log and the list of sounds, so each
      // result tells of one dig only. A refused dig shows in the text as well.
      const auto dig = [&](Object digger) {
        set_node(pos, {"try:ore"});
        meta(pos).set("owner", "bert");
        state->log.clear();
        anna.heard();
        const bool dug = dig_at(pos, digger);
        return cat(dug ? "" : "refused, ", state->log);
      };
      anna.holds("try:pick");
      SAME(dig(anna.player()),
          "keeps bert of 1, drops with wear 0, xp 3, tooltip with wear 32768, removed, after "
          "bert, dug try:ore by anna, ");
      SAME(join(anna.heard(), "|"), "");  // she hears her own dig anyway
      // The second dig starts at wear 32768 and uses the tool up, which is why the tooltip shows
      // 0, the breaking is heard and her hand is empty.
      SAME(dig(anna.player()),
          "keeps bert of 1, drops with wear 32768, xp 3, tooltip with wear 0, removed, after "
          "bert, dug try:ore by anna, ");
      SAME(join(anna.heard(), "|"), "sound try_breaks gain 0.5 at (3,9,0)");
      CHECK(anna.player().wielded().empty());
      SAME(items_at(pos), 4);
      // Without a digger the sticks still drop, but there is no experience and no tooltip.
      SAME(dig({}), "keeps bert of 1, drops with wear 0, removed, after bert, dug try:ore by nobody, ");
      SAME(items_at(pos), 6);
      // The drop handler is still called, but it returns before it adds items or experience, so
      // the count stays at 6.
      SAME(dig(anna.player()),
          "keeps bert of 1, drops with wear 0, removed, after bert, dug try:ore by anna, ");  // a hand harvests no ore
      SAME(items_at(pos), 6);

      // can_dig is asked before protection: this refusal logs nothing, while the one below reports
      // a violation.
      state->may_dig = false;
      SAME(dig(anna.player()), "refused, ");
      state->may_dig = true;
      is_protected.replace([](Pos, const std::string& player) { return player == "anna"; });
      on_violation.add([](Pos at, const std::string& player) { note("violation of ", player, " at ", at); });
      SAME(dig(anna.player()), "refused, violation of anna at (3,9,0), ");
      SAME(node_name(pos), "try:ore");
    }};

const Test collecting{
    "dug items are collected after a moment, thrown ones after a second, and what doesn't fit stays", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      const Pos pos{1, 9, 0};
      anna.go({0, 8.5, 0});
      Inventory& own = anna.player().inventory();
      const auto sticks = [&] {
        int n = 0;
        for (const ItemStack& s : own.list("main"))
          if (s.name == "kyr_core:stick") n += s.count;
        return n;
      };
      const auto dig = [&] { set_node(pos, {"try:ore"}), anna.slot(1).holds("try:pick").aim(pos).dig_now(); };
      dig();
      // Dug items start at age 0.65. After 0.2 seconds they are 0.85 old and still lie there;
      // after 0.6 they are 1.25 old and have been taken.
      anna.wait(0.2);
      SAME(sticks(), 0);
      anna.wait(0.4);
      SAME(sticks(), 2);
      anna.wait(0.5);
      SAME(items_at(pos), 0);

      own.clear();
      own.set_size("main", 36);
      // Every slot is full but for one place in the stack of 63. Of the 5 sticks one fits, which
      // makes 64, and 4 stay in the world until slot 10 is emptied.
      for (int slot = 1; slot <= 36; ++slot) own.set("main", slot, ItemStack("kyr_core:dirt", 64));
      own.set("main", 8, ItemStack("kyr_core:stick", 63));
      add_item(pos, ItemStack("kyr_core:stick", 5));
      anna.wait(0.2);
      SAME(sticks(), 64);
      SAME(items_at(pos), 1);
      own.set("main", 10, {});
      anna.wait(0.5);
      SAME(sticks(), 68);

      // Sneaking throws a single stick, so 68 becomes 67. It looks steeply down so that the stick
      // lands within reach. After 0.8 seconds it is too young to be taken, after 1.6 it is back.
      anna.slot(8).turn(0, 80).keys({Key::sneak}).drop();
      SAME(own.get("main", 8).count, 63);
      anna.wait(0.8);
      SAME(sticks(), 67);
      anna.wait(0.8);
      SAME(sticks(), 68);

      // Ten at once don't make ten sounds.
      own.set("main", 12, {});
      // The slot emptied just before has room for all ten.
      for (int i = 0; i < 10; ++i) add_item(pos, "kyr_core:dirt");
      anna.heard();
      anna.wait(3);
      SAME(std::ranges::count_if(
               anna.heard(), [](const std::string& sound) { return contains(sound, "item_drop_pickup"); }),
          7);

      // Whoever plays in creative mode gets one of each kind, and nothing lies around.
      own.set("main", 8, {});
      own.set("main", 10, {});
      is_creative.replace([](const std::string&) { return true; });
      // The first dig adds the 2 sticks. At the second the inventory already contains them, so the
      // total stays at 2.
      dig();
      dig();
      SAME(sticks(), 2);
      SAME(items_at(pos), 0);
    }};

const Test lying{
    "items join their like, leave solid nodes, and go in fire, at cacti and with time", [] {
      Game game("tarnwick", [] { register_craftitem(":try:iron", ItemDef{.groups = {{"fire_immune", 1}}}); });
      Hand anna(game, "anna");
      anna.go({0, 8.5, 0});
      const Pos place{6, 9, 0};
      // Without the random push an item stays where the test lays it.
      const auto lay = [](Vec pos, const ItemStack& stack) {
        const Object item = add_item(pos, stack);
        item.set(random_velocity, 0);
        return item;
      };
      const auto held = [](Object item) {
        const std::string* text = item[item_entity::itemstring];
        return text ? *text : "gone";
      };
      // The pauses give the three different ages, since items of equal age don't join. 40 and 20
      // make 60 and fit in a stack of 64; another 30 would make 90, so the third stays alone.
      const Object many = lay(place, ItemStack("kyr_core:stick", 40));
      anna.wait(1);
      const Object few = lay(Vec(place) + Vec{0.4, 0, 0}, ItemStack("kyr_core:stick", 20));
      anna.wait(1);
      const Object others = lay(Vec(place) + Vec{0, 0, 0.4}, ItemStack("kyr_core:stick", 30));
      anna.wait(1);
      // Either of the two may be the one that is left.
      SAME(held(many ? many : few), "kyr_core:stick 60");
      SAME(held(others), "kyr_core:stick 30");
      CHECK(!many || !few);
      // Joining sets the age back to 0, so the full lifetime of 300 seconds is waited out from
      // here.
      anna.wait(301);
      SAME(items_at(place), 0);

      set_node(place, {"kyr_core:lava_source"});
      const Object wood = lay(place, "kyr_core:stick"), iron = lay(place, "try:iron");
      // Lava takes an item only after 2 seconds: at 1.5 both are there, at 2.5 only the one that
      // is immune to fire.
      anna.wait(1.5);
      CHECK(wood && iron);
      anna.heard();
      anna.wait(1);
      CHECK(!wood && iron);
      CHECK(contains(join(anna.heard(), "|"), "sound builtin_item_lava gain 0.5"));

      const Pos stone{-6, 9, 0};
      // Three sides and the top are closed, so the way towards smaller x is the one it has to
      // take.
      for (const Pos p : {stone, stone + Pos{1, 0, 0}, stone + Pos{0, 0, 1}, stone + Pos{0, 0, -1}, stone.above()})
        set_node(p, {"kyr_core:stone"});
      const Object caught = lay(stone, "kyr_core:stick");
      anna.wait(2);
      CHECK(caught.pos().x < stone.x - 0.5 && caught.pos().y < 9 && caught.velocity() == Vec{0, 0, 0});

      set_node(place.below(), {"kyr_core:cactus"});
      remove_node(place);
      const Object pricked = lay(place.above(), "kyr_core:stick");
      anna.wait(2);
      CHECK(!pricked);
    }};

}  // namespace
}  // namespace tarnwick::kyr_item_entity
