/*
 * Runs a furnace through cooking, shift clicks, a long absence, full results, leftovers and an
 * explosion. Kitchen sets up the furnace with a player whose form is open, and offers short ways
 * to fill it, wait, and read its state as text. Stacks go in either by the player's hand, which
 * runs the furnace's handlers, or straight into the inventory, which doesn't. After the second way
 * a test must start the timer itself or let a later move by hand do it.
 */
#include "testing/meadow.h"

namespace brenmoor::default_ {
namespace {

constexpr Pos at = Meadow::at;

void add_fuels() {
  register_craftitem(":try:oil", {});
  register_craftitem(":try:can", {});
  // Burns for 5 seconds and leaves a can, which is no fuel itself.
  register_fuel("try:oil", 5, {{"try:oil", "try:can"}});
}

struct Kitchen : Meadow {
  const std::string place = cat("node:", at.x, ",", at.y, ",", at.z, ":");
  Kitchen() : Meadow(add_fuels) {
    set_node(at, {"default:furnace"});
    // Using the furnace opens its form, which the moves and the reading of the form rely on.
    anna.go(at + Pos{2, 0, 0}).aim(at).place();
  }
  int put(const ItemStack& stack, const char* list) {
    anna.slot(1).holds(stack);
    int moved = 0;
    // A refused move is a result here and not a failure of the test: the count just stays 0.
    refuses([&] { moved = anna.move("main", 1, place + list, 1); });
    return moved;
  }
  void wait(double seconds) { anna.wait(seconds); }
  // Shows only the first slot of each list, then the node's name. Results in the slots 2 to 4 have
  // to be checked on their own.
  std::string held() const {
    std::string text;
    for (const Name list : {Name("src"), Name("fuel"), Name("dst")})
      text += cat(inventory(at).at(list, 1).to_text(), "; ");
    return text + node_name(at).str();
  }
  std::string says() const { return plain_text(meta(at).text("infotext")); }
  int sounds(const char* name) {
    const std::vector<std::string> all = anna.heard();
    return static_cast<int>(std::ranges::count_if(all, [&](const std::string& line) { return contains(line, name); }));
  }
};

const Test cooking{
    "a furnace cooks while its fuel lasts, then goes out", [] {
      Kitchen kitchen;
      SAME(kitchen.says(), "Furnace inactive\n(Item: Empty; Fuel: Empty)");
      CHECK(!timer_at(at));
      SAME(kitchen.put("default:dirt 3", "fuel"), 0);
      SAME(kitchen.put("default:dirt 3", "dst"), 0);
      SAME(kitchen.put("default:wood 3", "fuel"), 3);
      // This text comes from allow_put, before the timer has run even once.
      SAME(kitchen.says(), "Furnace is empty");
      // Long enough for one run of the timer, which is set to 1 second. Nothing can be cooked, so
      // the wood stays and the fire stays out.
      kitchen.wait(1.2);
      SAME(kitchen.says(), "Furnace inactive\n(Item: Empty; Fuel: 0%)");
      SAME(kitchen.put("default:dirt 3", "src"), 3);
      kitchen.wait(1.2);
      SAME(kitchen.says(), "Furnace inactive\n(Item: Not cookable; Fuel: 0%)");
      CHECK(!timer_at(at));

      // Written directly, as the dirt has to make room for the cobble without waking the furnace.
      inventory(at).set("src", 1, {});
      SAME(kitchen.put("default:cobble 3", "src"), 3);
      kitchen.anna.heard();
      kitchen.wait(1.2);  // the first wood is taken, and a second of it burns
      SAME(kitchen.held(), "default:cobble 3; default:wood 2; ; default:furnace_active");
      // After one second the item has cooked 1 of 3 s, which is 33%. The wood has burnt 1 of 7 s,
      // rounded down to 14%, so 86% are left.
      SAME(kitchen.says(), "Furnace active\n(Item: 33%; Fuel: 86%)");
      SAME(kitchen.sounds("default_furnace_active"), 1);
      CHECK(
          contains(kitchen.anna.form(), "lowpart:86:default_furnace_fire_fg.png"));  // which has been open all the time
      kitchen.anna.holds("default:pick_steel").aim(at);
      // The furnace still holds something, so can_dig refuses.
      CHECK(!kitchen.anna.dig());
      kitchen.wait(30);
      // One wood would last only 7 s of the 9. The second burns to its end with nothing left to
      // cook, and the third is never taken.
      SAME(kitchen.held(), "; default:wood; default:stone 3; default:furnace");  // 9 s took two of them
      SAME(kitchen.says(), "Furnace inactive\n(Item: Empty; Fuel: 0%)");
    }};

const Test with_shift{
    "a click with shift lays coal into the fire and cobble where it is cooked", [] {
      Kitchen kitchen;
      Hand& anna = kitchen.anna;
      for (const char* item : {"default:coal_lump 3", "default:cobble 3", "default:dirt 3"}) {
        anna.slot(1).holds(item);
        // Without a target the move is the click with shift. Dirt neither burns nor cooks, so it
        // finds no slot in the furnace.
        refuses([&] { anna.move("main", 1); });
      }
      SAME(kitchen.held(), "default:cobble 3; default:coal_lump 3; ; default:furnace");
    }};

const Test absence{
    "after a long absence a furnace has done all that it could, with one hiss", [] {
      Kitchen kitchen;
      inventory(at).set("src", 1, "default:cobble 99");
      inventory(at).set("fuel", 1, "default:coal_lump 5");
      start_timer(at, 1);
      kitchen.anna.leave();
      kitchen.game.run(100, 1);
      kitchen.anna.join("anna");
      kitchen.anna.go(at + Pos{2, 0, 0}).wait(0.1);
      // In 100 s there is time for 33 items of 3 s each. That takes three coals of 40 s, so two
      // are left and the third still burns.
      SAME(kitchen.held(), "default:cobble 66; default:coal_lump 2; default:stone 33; default:furnace_active");
      SAME(kitchen.sounds("default_cool_lava"), 1);
    }};

const Test full{
    "a furnace without room for more waits, and no fuel burns meanwhile", [] {
      Kitchen kitchen;
      inventory(at).set("src", 1, "default:cobble 2");
      inventory(at).set("fuel", 1, "default:coal_lump 2");
      // Filled with something other than stone, so that the first stone can't join a stack.
      for (int slot = 1; slot <= 4; ++slot) inventory(at).set("dst", slot, "default:dirt 64");
      start_timer(at, 1);
      kitchen.wait(20);
      SAME(kitchen.held(), "default:cobble 2; default:coal_lump; default:dirt 64; default:furnace_active");
      // The fire stopped after the 3 s of the first item: 3 of 40 s is 7.5%, rounded down to 7,
      // which leaves 93%.
      SAME(kitchen.says(), "Furnace active\n(Item: 100% (output full); Fuel: 93%)");
      inventory(at).set("dst", 4, {});
      kitchen.wait(1.2);
      // The item was already done, so the next run puts it into the free slot at once.
      SAME(inventory(at).at("dst", 4).to_text(), "default:stone");
    }};

const Test leftovers{
    "what a fuel leaves lies with the results, or beside the furnace", [] {
      Kitchen kitchen;
      for (const bool room : {true, false}) {
        inventory(at).set("src", 1, "default:cobble");
        inventory(at).set("fuel", 1, "try:oil");
        for (int slot = 1; slot <= 4; ++slot)
          inventory(at).set("dst", slot, room ? ItemStack() : ItemStack("default:stone 2"));
        start_timer(at, 1);
        kitchen.wait(8);
        CHECK(inventory(at).empty("fuel"));
        SAME(inventory(at).contains("dst", "try:can"), room);
        // One can lies there exactly when the results had no room for it.
        SAME(kitchen.lying("try:can"), int{!room});
      }
    }};

const Test blast{
    "an explosion leaves the furnace and all that was in it, also while it burns", [] {
      for (const Name state : {"default:furnace", "default:furnace_active"}) {
        Kitchen kitchen;
        inventory(at).set("src", 1, "default:clay_lump 2");
        inventory(at).set("dst", 3, "default:glass 5");
        // Moving the coal by hand wakes the timer; in the other round nothing does, and the
        // furnace stays cold.
        if (state == "default:furnace_active") kitchen.put("default:coal_lump 3", "fuel");
        kitchen.wait(1.2);
        SAME(node_name(at), state);
        kitchen.blast(at);
        // The clay must still be whole: after 1.2 s no lump has finished cooking. The coal isn't
        // counted, as one piece is already burning. Either state drops the unlit furnace.
        SAME(values(
                 kitchen.lying("default:clay_lump"), kitchen.lying("default:glass"), kitchen.lying("default:furnace")),
            "2 5 1");
        SAME(node_name(at), "air");
      }
    }};

}  // namespace
}  // namespace brenmoor::default_
