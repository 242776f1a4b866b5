/*
 * Tests the shared helpers in small games of their own, each with a few nodes, tools or entities
 * registered under "try:". The first test runs hoppers against containers with and without hooks
 * and throws out what has no room. The second follows timers, ids, removal, durability and colours
 * with exact numbers. The last places logs at several faces. Handlers can't report back directly,
 * so they count in a `State` per game, which the tests read at the end.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_util {
namespace {

struct State {
  // `removals` serves two tests: it counts runs of `_on_remove` in one and right clicks on the
  // chest in the other.
  int after_push = 0, removals = 0;
};
PerGame<State> state;

// Empty slots show as "-", so the expected texts also fix which slot a stack is in.
std::string held(Inventory& inventory, Name list) {
  std::vector<std::string> all;
  for (const ItemStack& stack : inventory.list(list)) all.push_back(stack.empty() ? "-" : stack.to_text());
  return join(all, ", ");
}

const Test hoppers{
    "hoppers move one item at a time, by the rules of the container", [] {
      Game game("tarnwick", [] {
        register_node(":try:hopper", {});
        register_node(":try:shelf", ItemDef{.groups = {{"container", 1}}});
        register_node(":try:chest", ItemDef{.groups = {{"container", 2}}});
        register_node(":try:oven",
            ItemDef{
                .groups = {{"container", 2}},
                .fields = {_kyr_hoppers_on_try_push([](Pos oven) {
                             // Names slot 2 of the hopper, its sticks, whatever state the oven is
                             // in.
                             return HopperSlot{&inventory(oven), "fuel", 2};
                           }),
                    _kyr_hoppers_on_after_push([](Pos) { ++state->after_push; })},
            });
      });
      const Pos hopper{0, 9, 0}, other{1, 9, 0};
      force_node(hopper);
      Inventory& own = inventory(hopper);
      const auto put = [](Inventory& to, Name list, const std::vector<ItemStack>& stacks) {
        to.set_size(list, static_cast<int>(stacks.size()));
        for (std::size_t i = 0; i < stacks.size(); ++i) to.set(list, static_cast<int>(i) + 1, stacks[i]);
      };
      set_node(hopper, {"try:hopper"});
      put(own, "main", {"kyr_core:dirt 3", "kyr_core:stick 64"});

      set_node(other, {"try:shelf"});
      // A rating of 1 is no partner for hoppers, so the answer is empty and not false.
      CHECK(!hopper_push(hopper, other));
      set_node(other, {"try:chest"});
      put(inventory(other), "main", {"kyr_core:stick 63"});
      // The chest's only slot has 63 sticks, so the dirt in the hopper's first slot is passed over
      // and one stick fills the stack to 64. The second push finds no room and answers false.
      CHECK(*hopper_push(hopper, other) && !*hopper_push(hopper, other));
      SAME(held(own, "main"), "kyr_core:dirt 3, kyr_core:stick 63");
      set_node(other, {"try:oven"});
      put(inventory(other), "fuel", {"kyr_core:stick 63"});
      CHECK(*hopper_push(hopper, other) && !*hopper_push(hopper, other));
      // Two, although only one stick moved: the hook still named a slot at the second push, so the
      // after-push handler ran again.
      SAME(state->after_push, 2);

      // A stack that would not fit whole is passed over.
      set_node(other, {"try:chest"});
      // The hopper is down to 62 sticks. Ten more would make 72 and don't fit whole, but 2 make
      // exactly 64, so one item is taken from the second stack and the first stays at 10.
      put(inventory(other), "main", {"kyr_core:stick 10", "kyr_core:stick 2"});
      hopper_pull(hopper, other);
      SAME(held(inventory(other), "main"), "kyr_core:stick 10, kyr_core:stick");

      Inventory from, to;
      put(from, "craft", {"kyr_core:dirt 5", "kyr_core:stick 6"});
      // 60 and 5 dirt exceed 64 and the sticks have no free slot, so both stacks are thrown whole
      // and become two entities.
      put(to, "main", {"kyr_core:dirt 60"});
      move_list(from, "craft", to, "main", {0, 12, 0}, Vec{1, 0, 0});
      SAME(held(from, "craft") + "; " + held(to, "main"), "-, -; kyr_core:dirt 60");
      SAME(all_entities().size(), 2);
    }};

const Test helpers{
    "timers, ids, removal, durability", [] {
      Game game("tarnwick", [] {
        register_entity(":try:rocket", EntityDef{.fields = {_on_remove([](Object) { ++state->removals; })}});
        register_tool(":try:boots", ItemDef{.groups = {{"kyr_armor_uses", 100}}});
        register_tool(":try:bow", ItemDef{.fields = {_kyr_uses(100)}});
      });
      force_node({0, 9, 0});
      Object rocket = add_entity({0, 9, 0}, "try:rocket");
      std::string fired;
      for (int i = 0; i < 24; ++i) fired += check_dtime_timer(rocket, 0.1, "smoke", 1) ? '!' : '.';
      // Eleven quiet calls come before the first shot, as the first call adds nothing, and ten
      // before the next.
      SAME(fired, "...........!..........!.");
      const std::string id = get_entity_id(rocket);
      CHECK(id.size() == 32 && get_entity_from_uuid(id) == rocket && !get_entity_from_uuid("nobody"));
      remove_entity(rocket);
      // The second call must not run the hook again.
      remove_entity(rocket);
      SAME(state->removals, 1);

      ItemStack boots = "try:boots", bow = "try:bow";
      kyr_enchanting::set_enchantments(boots, {{"unbreaking", 3}});
      kyr_enchanting::set_enchantments(bow, {{"unbreaking", 2}});
      // Armour with level 3: 100 / (0.6 + 0.4 / 4) = 142.857, compared in thousandths to avoid
      // rounding trouble.
      SAME(std::lround(calculate_durability(boots) * 1000), 142857);
      // Other items multiply by the level plus one: 100 * 3.
      SAME(calculate_durability(bow), 300);
      SAME(cat(to_roman(14), " ", to_roman(1994), " ", get_color("green")->text, " ", get_color("#ff0000")->rgb),
          "XIV MCMXCIV #55FF55 16711680");
      CHECK(!get_color("#12345") && !get_color("ff0000"));

      Metadata& hopper = meta({0, 9, 0});
      hopper.set("last", 1e9);  // a clock of before a restart
      // The time far ahead passes and is replaced by the present one, so the second call in the
      // same step is refused. After 1.2 seconds the delay of 1 is over.
      CHECK(metadata_last_act(hopper, "last", 1) && !metadata_last_act(hopper, "last", 1));
      game.run(1.2);
      CHECK(metadata_last_act(hopper, "last", 1));
    }};

const Test logs{
    "a log lies along the face that it is placed at, and sneaking places it at what could be opened", [] {
      Game game("tarnwick", [] {
        register_node(":try:chest", ItemDef{.on_rightclick = [](Pos, const Node&, Object) { ++state->removals; }});
      });
      Hand anna(game, "anna");
      const Pos block{3, 10, 0};
      force_node(block);
      struct Row {
        Name at;
        Pos face;
        bool sneaks;
        const char* placed;
      };
      // The number after the node's name is its stored direction: 0 upright, 12 along x, 6 along
      // z. In the fourth row the chest's handler takes the click, so nothing is placed and all 5
      // logs stay.
      for (const Row& row : {Row{"kyr_core:stone", {0, 1, 0}, false, "kyr_core:tree 0, 4 left"},
               Row{"kyr_core:stone", {-1, 0, 0}, false, "kyr_core:tree 12, 4 left"},
               Row{"kyr_core:stone", {0, 0, -1}, false, "kyr_core:tree 6, 4 left"},
               Row{"try:chest", {-1, 0, 0}, false, "air 0, 5 left"},
               Row{"try:chest", {-1, 0, 0}, true, "kyr_core:tree 12, 4 left"}}) {
        set_node(block, {row.at});
        set_node(block + row.face, {"air"});
        anna.keys(row.sneaks ? Controls{1 << static_cast<int>(Key::sneak)} : Controls{});
        anna.holds(ItemStack("kyr_core:tree", 5)).aim(block, row.face).place();
        const Node placed = get_node(block + row.face);
        SAME(cat(placed.name, " ", int(placed.byte), ", ", anna.player().wielded().count, " left"), row.placed);
      }
      // Only the click without sneaking reached the chest's handler.
      SAME(state->removals, 1);
    }};

}  // namespace
}  // namespace tarnwick::kyr_util
