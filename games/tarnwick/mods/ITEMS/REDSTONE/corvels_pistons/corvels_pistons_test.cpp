/*
 * Builds small rows of nodes before a piston, switches its power and compares what stands where.
 * Most tests use one workshop, whose piston pushes to +x with the power source on top; build()
 * starts a row, power() extends or retracts, and row() spells the result in letters. Some tests
 * build further pistons beside it for upward pushes, placing and turning. Since a workshop is
 * reused for several rows, build() first takes away the power left from the row before.
 */
#include "testing/circuit.h"
#include "corvels_mvps/corvels_mvps.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::corvel {
namespace {

constexpr Name piston = "corvels_pistons:piston_normal_off", sticky = "corvels_pistons:piston_sticky_off";
constexpr Name source = "corvels_torch:redstoneblock";
// The byte with which a sideways piston pushes to +x, so that growing x means further along the
// row.
constexpr int to_east = 3;

// A piston that pushes to +x, what stands before it, and its power above it.
struct Workshop : Circuit {
  using Circuit::Circuit;
  Pos x(int x, int z = 0) const { return at + Pos{x, 0, z}; }
  void build(Name piston, const std::vector<Name>& row) {
    // Power goes first, so that no source is left to drive the next piston as soon as it is put
    // down.
    take(at.above());
    // Clears x(0) to x(17), which covers the longest row, thirteen stones up to x(13), and the
    // node behind it.
    for (int i = 0; i < 18; ++i) set_node(x(i), {"air"});
    wait(0.2);
    put(at, {piston, to_east});
    // The piston itself is at x(0), so the first node of the row goes to x(1).
    for (std::size_t i = 0; i < row.size(); ++i) set_node(x(static_cast<int>(i) + 1), {row[i]});
  }
  void power(bool yes) {
    if (yes) put(at.above(), {source});
    else take(at.above());
    // Gives the circuit time to act before the caller looks at the row.
    wait(0.3);
  }
  // The row by its first letters; "H" is the head.
  std::string row(int length) const {
    std::string letters;
    for (int i = 1; i <= length; ++i) {
      const std::string name = node_name(x(i)).str();
      // The letter is the first one after the colon: "kyr_core:stone" gives 's' and "try:box"
      // gives 'b'. Slime and stone share 's', so tests that must tell them apart compare names.
      letters += name.starts_with("corvels_pistons") ? 'H' : name == "air" ? '.' : name[name.find(':') + 1];
    }
    return letters;
  }
};

constexpr Name stone = "kyr_core:stone", web = "kyr_core:cobweb", bedrock = "kyr_core:bedrock", air = "air";
constexpr Name glazed = "kyr_colorblocks:glazed_terracotta_red";

const Test joined{
    "walls let go of what a piston pushes away from them, and join what it pushes beside them", [] {
      Workshop w;
      w.build(sticky, {stone});
      // This is beside x(2), which is empty until the stone from x(1) is pushed there, so the wall
      // has a neighbour only while the piston is extended.
      const Pos wall = w.x(2, 1);
      Hand anna(w.game, "anna");
      anna.go(Vec(w.x(2, 3))).holds("kyr_walls:cobble").aim(wall.below(), {0, 1, 0}).place();
      // The sticky piston brings the stone back, so the third round must look like the first.
      for (const bool pushed : {false, true, false}) {
        w.power(pushed);
        SAME(node_name(wall), pushed ? "kyr_walls:cobble_8" : "kyr_walls:cobble_0");
      }
    }};

const Test barred{
    "iron bars let go of the one that a piston pushes away, and join it where it comes to stand", [] {
      Workshop w;
      w.build(sticky, {"panes:bar_flat"});
      // One bar beside the place where the moving bar starts and one beside the place where it
      // ends. Exactly one of them is joined at a time, and the other stays flat.
      const Pos near = w.x(1, -1), far = w.x(2, -1);
      Hand anna(w.game, "anna");
      anna.go(Vec(w.x(2, -3))).holds({"panes:bar_flat", 2});
      for (const Pos pos : {near, far}) anna.aim(pos.below(), {0, 1, 0}).place();
      for (const bool pushed : {false, true, false}) {
        w.power(pushed);
        SAME(cat(node_name(near), " ", node_name(far)),
            pushed ? "panes:bar_flat panes:bar" : "panes:bar panes:bar_flat");
      }
    }};

const Test pushes{
    "a piston pushes up to twelve nodes, breaks weak ones and stops at hard ones; only a sticky one pulls", [] {
      Workshop w;
      // One row at the limit and one just beyond it, which must not move at all.
      std::vector<Name> twelve(12, stone), thirteen(13, stone);
      struct Row {
        Name piston;
        std::vector<Name> before;
        const char *extended, *retracted;
      };
      // In the row with the web, the first stone takes the web's place and the second stays where
      // it was. Glazed terracotta can be pushed but not pulled. With air before bedrock the head
      // has room, but nothing follows it back.
      for (const Row& row :
          std::initializer_list<Row>{{piston, {}, "H..", "..."}, {piston, {stone, stone}, "Hss.", ".ss."},
              {sticky, {stone, stone}, "Hss.", "s.s."}, {sticky, {glazed, stone}, "Hgs.", ".gs."},
              {sticky, {stone, web, stone}, "Hss.", "s.s."}, {piston, {stone, bedrock}, "sb.", "sb."},
              {piston, {bedrock}, "b.", "b."}, {sticky, {"kyr_farming:pumpkintige_unconnect"}, "H..", "..."},
              {sticky, {"kyr_farming:melontige_linked_r"}, "H..", "..."}, {sticky, {air, bedrock}, "Hb.", ".b."},
              {piston, twelve, "Hssssssssssss.", ".ssssssssssss."},
              {piston, thirteen, "sssssssssssss.", "sssssssssssss."}}) {
        w.build(row.piston, row.before);
        w.power(true);
        // The expected text sets how many nodes are read. Its last dot shows that nothing went
        // further than it should.
        SAME(w.row(static_cast<int>(std::string(row.extended).size())), row.extended);
        w.power(false);
        SAME(w.row(static_cast<int>(std::string(row.retracted).size())), row.retracted);
        // Whether the push worked or was refused, the piston must end retracted, with its
        // direction unchanged.
        SAME(there(w.at), cat(row.piston, " ", to_east));
      }
    }};

const Test sticks{
    "slime takes its neighbours along, but not back to the piston, and throws what lies on it", [] {
      Workshop w;
      w.build(piston, {"kyr_core:slimeblock"});
      set_node(w.x(1, 1), {stone});
      set_node(w.x(1, -1), {glazed});
      w.power(true);
      SAME(w.row(3), "Hs.");
      // The slime went from x(1) to x(2) and took the stone along at its side, while the glazed
      // terracotta stayed behind.
      CHECK(node_name(w.x(2, 1)) == stone && node_name(w.x(1, -1)) == glazed);
      w.power(false);
      set_node(w.x(0, 1), {"kyr_core:slimeblock"});
      set_node(w.x(1, 1), {"kyr_core:slimeblock"});
      // The slime at x(0, 1) touches the piston at w.at, so the stack that starts at x(1, 1) leads
      // back to the piston that would push it.
      SAME(mvps_get_stack(w.x(1, 1), {1, 0, 0}, 12, w.at).has_loop, true);

      // Upwards it throws what lies on it.
      Hand anna(w.game, "anna");
      anna.go(w.x(0, 7));
      const Pos up = w.x(-4);
      set_node(up.above(), {"kyr_core:slimeblock"});
      const Object rider = add_item(Vec(up.above(2)), ItemStack(stone));
      // The item must have come to rest on the slime before the piston below gets its power.
      w.wait(0.5);
      set_node(up, {"corvels_pistons:piston_up_normal_off"});
      w.put(up - Pos{1, 0, 0}, {source});
      w.wait(0.3);
      SAME(node_name(up.above(2)), "kyr_core:slimeblock");
      // After the push the top of the slime is at up.y + 2.5. An item that was merely lifted would
      // lie about there, so more than 4 means it was thrown.
      CHECK(rider.pos().y > up.y + 4);
    }};

// A node that shows how it was moved: constructing it anew would set "new" back to 1, and "rang"
// tells where its timer ran out.
void define_box() {
  engine::register_node(":try:box",
      ItemDef{
          .on_construct = [](Pos pos) { meta(pos).set("new", 1); },
          .on_timer = [](Pos pos) { meta(pos).set("rang", 1); },
      });
}

const Test passengers{
    "who stands on what a piston pushes moves by one node, however many nodes it pushes", [] {
      Workshop w;
      Hand anna(w.game, "anna");
      w.build(piston, {stone, stone, stone, stone, stone});
      anna.go(Vec(w.x(4)) + Vec{0, 0.5, 0});
      w.power(true);
      // Her feet are right on the border between two nodes; the extra 0.1 makes the upper one
      // count.
      SAME(node_at(anna.player().pos() + Vec{0, 0.1, 0}), w.x(5, 0).above());

      const Pos lift = w.x(-4);
      w.put(lift, {"corvels_pistons:piston_up_normal_off"});
      set_node(lift.above(), {stone});
      anna.go(Vec(lift) + Vec{0, 1.5, 0});
      w.put(lift - Pos{1, 0, 0}, {source});
      double highest = 0;
      // Looks after each step to catch the highest point. She starts at 1.5 above the lift, so
      // about 2.5 means one node up, neither thrown nor moved twice.
      for (int i = 0; i < 10; ++i) {
        w.game.step();
        highest = std::max(highest, anna.player().pos().y - lift.y);
      }
      CHECK(highest > 2.4 && highest < 2.6);
    }};

const Test carries{
    "what a node holds, its timer and who stands on it move along; protection stops all", [] {
      Workshop w(define_box);
      w.build(piston, {"try:box", stone});
      inventory(w.x(1)).set_size("main", 1);
      inventory(w.x(1)).set("main", 1, "kyr_core:stick 5");
      // Differs from the 1 that on_construct writes, so a box that was built anew would be
      // noticed.
      meta(w.x(1)).set("new", 7);
      start_timer(w.x(1), 3);
      w.wait(0.5);
      const Object rider = add_item(Vec(w.x(2).above()), ItemStack(stone));
      w.wait(0.2);
      mvps_set_owner(w.at, {});
      SAME(meta(w.at).text("owner"), "$unknown");
      std::string asked;
      is_protected.replace([&](Pos pos, const std::string& player) {
        asked = player;
        // Only x(3) is protected, the place to which the stone would go. That one node must hold
        // back the whole row.
        return pos == w.x(3);
      });
      w.power(true);
      SAME(w.row(3), "bs.");
      SAME(asked, "$unknown");
      is_protected.replace([](Pos, const std::string&) { return false; });
      // The refused piston is still under power, so it has to lose that and get it again to make a
      // new attempt.
      w.power(false);
      const double before = rider.pos().x;
      w.power(true);
      SAME(w.row(4), "Hbs.");
      CHECK(inventory(w.x(2)).at("main", 1).count == 5 && meta(w.x(2)).whole("new") == 7 && !meta(w.x(2)).has("rang"));
      CHECK(rider.pos().x > before + 0.9);
      // The waits so far add up to 1.6 seconds, too few for the timer of 3. Two more take it past
      // its end, and it must ring at the new place.
      w.wait(2);
      CHECK(meta(w.x(2)).has("rang"));
    }};

const Test leaves{
    "a piston moves no chest that is open, and leaves what a frame shows in its frame", [] {
      Workshop w;
      Hand anna(w.game, "anna");
      w.build(piston, {"kyr_chests:trapped_chest_small"});
      anna.go(Vec(w.x(1, 2)) + Vec{0, -0.5, 0}).aim(w.x(1)).place();
      // Opening turns the chest into another node, and that one must stay put under power.
      SAME(node_name(w.x(1)), "kyr_chests:trapped_chest_on_small");
      w.power(true);
      SAME(node_name(w.x(1)), "kyr_chests:trapped_chest_on_small");
      // She closes the chest first, and the power goes afterwards, so the next build starts with a
      // retracted piston.
      anna.close();
      w.power(false);

      w.build(piston, {stone});
      const Pos frame = w.x(1).above();
      // The frame hangs on this stone, which is not in the row, so only the node below the frame
      // moves.
      set_node(frame - Pos{0, 0, 1}, {stone});
      anna.holds("kyr_itemframes:item_frame").aim(frame - Pos{0, 0, 1}, {0, 0, 1}).place();
      anna.holds("kyr_core:diamond").aim(frame).place();
      w.power(true);
      SAME(w.row(2), "Hs");
      std::string shown;
      for (const Object object : all_entities())
        if (object.is("kyr_itemframes:item_frame_item")) shown += cat(node_at(object.pos()));
      // The positions of all shown items are strung together, so equality also means that there is
      // exactly one.
      SAME(shown, cat(frame));
    }};

const Test halves{
    "both halves of a piston go together, and only its item is left; farmland becomes dirt under the head", [] {
      Workshop w;
      for (const bool head : {true, false}) {
        w.build(sticky, {});
        w.power(true);
        const std::string drop = node_drops({node_name(w.at)})[0].to_text();
        SAME(drop, sticky);
        // Whichever half is removed, the other must vanish too.
        remove_node(head ? w.x(1) : w.at);
        CHECK(node_name(w.at) == air && node_name(w.x(1)) == air);
      }
      w.build(piston, {});
      set_node(w.x(1).below(), {"kyr_farming:soil"});
      w.power(true);
      SAME(node_name(w.x(1).below()), "kyr_core:dirt");
    }};

const Test turns{
    "pistons push towards whoever places them; the screwdriver turns them while they are retracted", [] {
      Workshop w;
      Hand anna(w.game, "anna");
      anna.go(Vec(w.at) + Vec{-3, -0.5, 0}).holds(ItemStack(piston, 3)).aim(w.at.below(), {0, 1, 0}).place();
      SAME(there(w.at), cat(piston, " 1"));
      SAME(meta(w.at).text("owner"), "anna");
      // She stands almost over the spot and looks steeply down, so the piston points up. From the
      // side, as above, it points at her: byte 1, to -x.
      anna.go(Vec(w.x(0, 3)) + Vec{0.2, -0.5, 0.4}).aim(w.x(0, 3).below(), {0, 1, 0}).place();
      SAME(there(w.x(0, 3)), "corvels_pistons:piston_up_normal_off 0");
      SAME(meta(w.x(0, 3)).text("owner"), "anna");

      anna.go(Vec(w.at) + Vec{-3, -0.5, 0});
      ItemStack tool("screwdriver:screwdriver");
      const auto turn = [&](int mode) {
        screwdriver::handler(tool, anna.player(), pointed_node(w.at, w.at.above()), mode);
        return there(w.at);
      };
      // Turning the face goes from byte 1 to 2 and does nothing to an upright piston. Turning the
      // axis goes up, down and back to sideways, where the byte starts again at 0.
      SAME(turn(screwdriver::ROTATE_FACE), cat(piston, " 2"));
      SAME(turn(screwdriver::ROTATE_AXIS), "corvels_pistons:piston_up_normal_off 0");
      SAME(turn(screwdriver::ROTATE_FACE), "corvels_pistons:piston_up_normal_off 0");
      SAME(turn(screwdriver::ROTATE_AXIS), "corvels_pistons:piston_down_normal_off 0");
      SAME(turn(screwdriver::ROTATE_AXIS), cat(piston, " 0"));
    }};

}  // namespace
}  // namespace tarnwick::corvel
