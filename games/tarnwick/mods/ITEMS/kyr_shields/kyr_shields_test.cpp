/*
 * Plays through when the place key raises a shield, when it must do something else, and what a
 * raised shield stops. Two tests steer a Hand and read is_blocking, health and privileges; the
 * others type commands at a Typist and look mainly at its answers. The waits matter, because a
 * shield comes up 0.05 seconds after a step has seen the key, and only if the key is still down
 * and no click has ended meanwhile. Where a result is compared with an empty text, a failure
 * prints what happened instead.
 */
#include "engine/testing/type_lines.h"
#include "kyr_shields/kyr_shields.h"
#include "kyr_util/kyr_util.h"
#include "testing/typist.h"

namespace tarnwick::kyr_shields {
namespace {

const Test blocking{
    "a raised shield stops what comes from the front, and binds the hands of its bearer", [] {
      // A bare entity that merely counts as a mob does nothing by itself, so the blows below are
      // the only ones.
      Game game("tarnwick", [] { register_entity(":try:mob", EntityDef{.fields = {is_mob(true)}}); });
      engine::Hand anna(game, "anna");
      anna.go({3, 8.5, 0}).turn(0, 0);
      const Player player = anna.player();
      for (int z = -4; z <= 4; z += 4) force_node({3, 9, z});
      anna.holds("kyr_shields:shield").wait(0.2);
      // Just one, for the main hand: the empty off hand gets no entity.
      SAME(std::ranges::count_if(
               player.children(), [](Object object) { return object.is("kyr_shields:shield_entity"); }),
          1);
      const Object ahead = add_entity({3, 8.5, 3}, "try:mob"), behind = add_entity({3, 8.5, -3}, "try:mob");
      // Returns the health lost and the wear of the shield, as in "3 0". Health is filled up
      // before each blow, but wear adds up from one call to the next.
      const auto hit = [&](double damage, Object by, Name type = "mob") {
        anna.player().set_health(20);
        kyr_util::deal_damage(anna.player(), damage, {.type = type, .direct = by});
        return cat(20 - anna.player().health(), " ", anna.player().wielded().wear);
      };
      SAME(hit(3, ahead), "3 0");
      anna.keys({Key::place}).wait(0.4);
      CHECK(is_blocking(player) && player.physics().speed == 0.5);
      // Stopped, but 2 is less than the 3 from which a shield wears.
      SAME(hit(2, ahead), "0 0");
      SAME(hit(3, behind), "3 0");
      // From ahead too, but "magic" is not among the types a shield can stop.
      SAME(hit(3, ahead, "magic"), "3 0");
      // The first blow that wears it: one use of 336 is 65535 / 336 = 195 in whole numbers.
      SAME(hit(3, ahead), cat("0 ", 65535 / 336));
      CHECK(!has_privilege("anna", "interact"));

      anna.leave();
      anna.join("anna");
      CHECK(has_privilege("anna", "interact") && !is_blocking(anna.player()));
      anna.keys({Key::place}).wait(0.4);
      engine::Hand boss(game, "boss");
      set_privileges("boss", {"server", "interact"});
      // Blocking has already taken the privilege away. The command clears the note that it is
      // owed, so lowering the shield gives nothing back.
      boss.say("/revoke anna interact");
      anna.keys({}).wait(0.2);
      CHECK(!is_blocking(anna.player()) && anna.player().physics().speed == 1);
      CHECK(!has_privilege("anna", "interact"));

      set_privileges("anna", {"interact"});
      anna.keys({Key::place}).wait(0.4);
      CHECK(is_blocking(anna.player()));
      // This time leaving gives the privilege back first, so the command takes it from somebody
      // who is away, and joining must not restore it.
      anna.leave();
      boss.say("/revoke anna interact");
      anna.join("anna");
      CHECK(!has_privilege("anna", "interact"));
    }};

const Test within_bearer{
    "a raised shield stops who is pushed into its bearer, tall or low, also when they aim at him", [] {
      for (const char* foe : {"vindicator", "baby_zombie", "spider"}) {
        Typist anna;
        // Walls on all four sides, two nodes high, keep the foe that is summoned onto the bearer
        // from being pushed out.
        for (const int y : {9, 10})
          for (const Pos side : {Pos{-1, y, 0}, {1, y, 0}, {0, y, -1}, {0, y, 1}}) set_node(side, {"kyr_core:stone"});
        const std::string name = replace_all(foe, "_", " ");
        for (const std::string& line : std::vector<std::string>{"go 0 0", "clock 0", "give kyr_shields:shield",
                 cat("say /summon mobs_yrm:", foe, " 0,9,0"), cat("aim ", name), "keys place", "wait 0.5"})
          anna.line(line);
        const std::string answer = cat(anna.line("wait 3"), anna.line("wait 3"));
        // Full health alone would also be the result if the foe never struck, so the answer has to
        // tell of a blow that didn't wound.
        SAME(contains(answer, "and doesn't wound you") ? "" : cat(foe, ": ", answer), "");
        SAME(anna.hand().player().health(), 20);
      }
    }};

const Test arrows{
    "a raised shield stops the arrows of a skeleton ahead before they wear armour, also while its bearer looks down",
    [] {
      // Only a negative dot product of look and way lets an arrow through. With the skeleton 4
      // nodes ahead on the same floor, looking down by 60 degrees still gives 4 × 0.5 = 2.
      for (const char* look : {"turn north", "turn north; turn down 30", "turn north; turn down 60"}) {
        Typist anna;
        for (int z = -1; z <= 6; ++z)  // a tunnel
          for (const Pos pos : {Pos{-1, 9, z}, {1, 9, z}, {-1, 10, z}, {1, 10, z}, {0, 11, z}})
            set_node(pos, {"kyr_core:stone"});
        for (const Pos end : {Pos{0, 9, -1}, {0, 10, -1}, {0, 9, 6}, {0, 10, 6}}) set_node(end, {"kyr_core:stone"});
        type_lines(anna,
            {"go 0 0", "clock 0", "give kyr_armor:chestplate_iron", "place chestplate", "give kyr_shields:shield", look,
                "keys place", "wait 0.5"});
        add_entity({0, 8.5, 4}, "mobs_yrm:skeleton");
        const std::string answer = anna.line("wait 10");
        // Proves that an arrow did arrive; otherwise full health would say little.
        CHECK(contains(anna.line("heard"), "sound block"));
        SAME(anna.hand().player().health() == 20 ? "" : cat(look, ": ", answer), "");
        // With 1 added for each piece, one sum tells a missing chestplate (0) from a whole one (1)
        // and a worn one (more).
        int worn = 0;
        for (const ItemStack& piece : anna.hand().player().inventory().list("armor"))
          if (!piece.empty()) worn += 1 + piece.wear;
        SAME(worn, 1);  // one piece, and what the shield stops leaves it whole
      }
    }};

const Test elsewhere{
    "the place key opens and shoots before it raises a shield", [] {
      Game game("tarnwick");
      engine::Hand anna(game, "anna");
      const Pos pos{3, 9, 2};
      force_node(pos);
      anna.go({3, 8.5, 0});
      anna.player().inventory().set("offhand", 1, "kyr_shields:shield");
      // Lets go of the key first, so that each item starts with the shield down; 0.4 seconds are
      // ample for it to come up.
      const auto blocks = [&](const ItemStack& held) {
        anna.keys({}).wait(0.2);
        anna.holds(held).keys({Key::place}).wait(0.4);
        return is_blocking(anna.player()).has_value();
      };
      anna.turn(0, -60);
      // Nothing is in reach in this direction, so even dirt can't be meant for a node. The bow
      // alone keeps the shield down, by its group cannot_block.
      SAME(cat(blocks({}), " ", blocks("kyr_bows:bow"), " ", blocks("kyr_core:dirt")), "true false true");
      anna.keys({}).wait(0.2);
      set_node(pos, {"kyr_core:stone"});
      set_node(pos.above(), {"kyr_core:stone"});
      anna.turn(0, 0);
      // Now there is stone ahead: dirt would be placed on it, while an empty hand has no use for
      // it and blocks.
      SAME(cat(blocks({}), " ", blocks("kyr_core:dirt")), "true false");
      // The key stays down while other things come into the hand.
      anna.player().inventory().set("offhand", 1, {});
      anna.keys({}).wait(0.2);
      anna.slot(1).holds("kyr_shields:shield").slot(2).holds("kyr_core:dirt 64").slot(1);
      anna.turn(0, -60).keys({Key::place}).wait(0.4);
      CHECK(is_blocking(anna.player()));
      anna.turn(0, 0).slot(2).wait(0.2);
      // With dirt aimed at stone, decide can return before it resets the blocking hand. The answer
      // is still no, because is_blocking asks again whether that hand holds a shield.
      CHECK(!is_blocking(anna.player()));
    }};

const Test clicks{
    "who puts on armour with a shield in the off hand has both hands free for the next piece", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "give kyr_shields:shield", "move shield offhand", "close", "turn 0 -60",
              "give kyr_armor:chestplate_diamond", "give kyr_armor:leggings_diamond", "give kyr_armor:boots_diamond",
              "slot chestplate; place; slot leggings; place; slot boots; place"});
      // The boots, last of the three: had an earlier click raised the shield, its bearer could no
      // longer have put them on.
      SAME(anna.hand().stacks("main")[2].to_text(), "");
      type_lines(anna, {"give kyr_core:apple_gold", "keys place", "wait 1", "keys"});
      CHECK(contains(anna.line("place golden apple 2"), "in the hand: nothing"));
    }};

const Test in_a_row{
    "a click that is over neither raises the shield of who builds a pillar next, nor keeps it down in a fight", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "give kyr_shields:shield", "move shield offhand", "close", "give kyr_tools:sword_iron",
              "give kyr_core:dirt 9", "slot sword", "turn south", "place", "slot dirt", "turn down 90"});
      const double ground = anna.hand().player().pos().y;
      anna.line("keys jump place; wait 4");
      // More than two nodes up on one long press: a shield raised between two jumps would have
      // taken away the right to place and ended the pillar.
      CHECK(anna.hand().player().pos().y > ground + 2);
      type_lines(anna, {"keys", "go 5 5", "wait 1", "turn south 50"});
      CHECK(contains(anna.line("place dirt"), "Dirt at ("));
      anna.line("slot sword; turn south");
      // The click with the dirt has raised the count of ended clicks. A new press starts from the
      // new count, so it isn't taken for a part of the old one.
      CHECK(contains(anna.line("keys place; wait 1"), "you hold up your shield"));
    }};

const Test behind_dog{
    "who raises their shield behind their own dog doesn't tell it to sit, and a click still does", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "clock 0.4", "wait 1", "say /summon mobs_yrm:wolf 0,9,3", "give \"kyr_mobitems:bone 60\"",
              "30 aim wolf; place", "drop", "give kyr_shields:shield", "move shield offhand", "close",
              "give kyr_tools:sword_diamond", "slot sword"});
      if (!contains(anna.line("aim wolf"), "sits")) anna.line("place");  // else it runs about
      // Each line holds the key for a second, with the sword or with slot 5 chosen. The dog sits
      // beforehand, so a press that reached it as a click would make it stand up.
      for (const char* line : {"keys place; wait 1; keys", "place 1", "slot 5; keys place; wait 1; keys"}) {
        const std::string told = anna.line(cat("aim wolf; ", line)), then = anna.line("aim wolf");
        SAME(
            contains(told, "you hold up your shield") && contains(then, "sits") ? "" : cat(line, ": ", told, then), "");
      }
      anna.line("place");
      CHECK(!contains(anna.line("aim wolf"), "sits"));
    }};

const Test anvil{
    "an anvil opens for whoever has just put it down with a shield in the off hand", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "give kyr_shields:shield", "move shield offhand", "close", "give kyr_anvils:anvil", "aim ground",
              "place"});
      // The anvil was placed by the click before; this one has to reach it and open its form.
      CHECK(contains(anna.line("place"), "Repair and Name"));
      anna.line("close");
      // Held for a second, far beyond the delay of the shield, the key must still open the form.
      CHECK(contains(anna.line("place 1"), "Repair and Name"));
    }};

const Test furnace{
    "a furnace behind tall grass stays open for whoever clicks it twice with a shield in the off hand", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "give kyr_shields:shield", "move shield offhand", "close", "set 0 9 2 kyr_furnaces:furnace",
              "set 0 9 1 kyr_flowers:tallgrass", "aim furnace"});
      CHECK(contains(anna.line("place"), "list fuel"));
      // The form is already open here, and 0.3 seconds would be enough to raise a shield over it.
      CHECK(!contains(anna.line("keys place; wait 0.3"), "closes"));
    }};

const Test brewing_stand{
    "a brewing stand stays open for whoever has just taken out the bottle at which they looked", [] {
      Typist anna;
      type_lines(anna,
          {"go 0 0", "give kyr_shields:shield", "move shield offhand", "close", "set 1 9 2 kyr_brewing:stand_000",
              "give \"kyr_potions:water 2\"", "aim brewing stand; place", "move water bottle stand", "close",
              "aim brewing stand; place", "move stand main", "close"});
      const std::string answer = anna.line("slot water bottle; place 2");
      // Three outcomes in one text: the answer if the form closed, "no form" if none is open at
      // the end, and the empty text for success.
      SAME(contains(answer, "the form closes") ? answer : anna.hand().form_name().empty() ? "no form" : "", "");
    }};

}  // namespace
}  // namespace tarnwick::kyr_shields
