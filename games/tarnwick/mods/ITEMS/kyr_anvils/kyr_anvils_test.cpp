/*
 * Plays a smith who opens an anvil, lays stacks into it, types names and takes the results. The
 * Smithy fixture drives this through a hand, so moves run the anvil's own handlers, and it turns
 * stacks into short texts for comparing. The tests cover repairs and merges, naming, wear by use
 * and falls, a cart under a falling anvil, and how long a typed name lasts.
 */
#include "testing/meadow.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_falling_nodes/kyr_falling_nodes.h"

namespace tarnwick::kyr_anvils {
namespace {

using kyr_enchanting::enchant;
constexpr Name anvil = "kyr_anvils:anvil", pick = "kyr_tools:pick_iron", ingot = "kyr_core:iron_ingot";

struct Smithy : kyr_core::Meadow {
  // The anvil's place as the hand names it; the name of a list is added to it, as in node +
  // "input".
  const std::string node = cat("node:", at.x, ",", at.y, ",", at.z, ":");
  Smithy() {
    set_node(at, {anvil});
    anna.go(Vec(at) + Vec{0, 0, -2}).aim(at).place();
  }
  // Clears the slot directly, then lets the hand move the stack in, so that the anvil works out
  // its output. An empty stack just clears the slot.
  void put(const ItemStack& stack, int slot) {
    inventory(at).set("input", slot, {});
    anna.holds(stack);
    if (!stack.empty()) anna.move("main", anna.player().wield_slot(), node + "input", slot);
  }
  std::string out() { return text(inventory(at).get("output", 1)); }
  std::string in() { return cat(text(inventory(at).get("input", 1)), "; ", text(inventory(at).get("input", 2))); }
  // The hand is emptied first so that the output can land in it.
  int take(int count = 0) {
    anna.holds({});
    return anna.move(node + "output", 1, "main", anna.player().wield_slot(), count);
  }
  // Wear, name and enchantments appear only when there are some, so a plain result also proves
  // that nothing else is on it.
  static std::string text(const ItemStack& stack) {
    if (stack.empty()) return "";
    const std::string& name = stack.meta().text("name");
    std::string all =
        cat(stack.name, " ", stack.count, stack.wear ? cat(" worn ", stack.wear) : "", name.empty() ? "" : " ", name);
    for (const auto& [id, level] : kyr_enchanting::get_enchantments(stack)) all += cat(" ", id, " ", level);
    return all;
  }
};

const Test repairs{
    "tools are repaired with their material and merged with others", [] {
      Smithy smithy;
      struct Row {
        ItemStack a, b;
        // left is what remains in both inputs after taking. An empty out means that nothing is
        // offered, and the row ends there.
        const char *out, *left;
      };
      for (const Row& row :
          {
              // 40000 lies between 32768 and 49152, so three of the five ingots are used. The next
              // row swaps the slots and must cost the same.
              Row{{pick, 1, 40000}, {ingot, 5}, "kyr_tools:pick_iron 1", "; kyr_core:iron_ingot 2"},
              Row{{ingot, 5}, {pick, 1, 40000}, "kyr_tools:pick_iron 1", "kyr_core:iron_ingot 2; "},
              Row{{pick, 1, 60000}, {ingot, 2}, "kyr_tools:pick_iron 1 worn 27232", "; "},
              Row{{pick, 1, 10000}, {ingot, 4}, "kyr_tools:pick_iron 1", "; kyr_core:iron_ingot 3"},
              Row{{"kyr_tools:pick_wood", 1, 20000}, {"kyr_core:wood", 4}, "kyr_tools:pick_wood 1",
                  "; kyr_core:wood 2"},
              Row{{pick, 1, 50000}, enchant({pick, 1, 40000}, "fortune", 1),
                  "kyr_tools:pick_iron_enchanted 1 worn 16600 fortune 1", "; "},
              Row{{pick, 1, 500}, enchant("kyr_enchanting:book_enchanted", "fortune", 2),
                  "kyr_tools:pick_iron_enchanted 1 worn 500 fortune 2", "; "},
              Row{pick, {ingot, 4}, "", ""},
              Row{{pick, 1, 500}, {pick, 1, 500}, "", ""},
              Row{{pick, 1, 500}, "kyr_core:diamond", "", ""},
          }) {
        set_node(smithy.at, {anvil});  // as good as new
        // The anvil has been set anew, so its form has to be opened again.
        smithy.anna.aim(smithy.at).place();
        smithy.put(row.a, 1);
        smithy.put(row.b, 2);
        SAME(smithy.out(), row.out);
        if (!*row.out) continue;
        smithy.take();
        SAME(smithy.in(), row.left);
      }
    }};

const Test naming{
    "stacks get names, as many of them as are taken", [] {
      Smithy smithy;
      const std::string long_name = "A stone that has seen the whole wide world";
      smithy.put("kyr_core:cobble 64", 1);
      // Nothing typed and a single input: there is nothing to offer yet.
      SAME(smithy.out(), "");
      smithy.anna.press("name", long_name);
      // 42 letters are cut to 35.
      SAME(smithy.out(), cat("kyr_core:cobble 64 ", long_name.substr(0, 35)));
      // The form itself refers to set_name in this way, so a typed one has to stay plain text.
      smithy.anna.press("name", "Rolling ${set_name}");
      SAME(smithy.out(), "kyr_core:cobble 64 Rolling ${set_name}");
      smithy.take(10);
      SAME(smithy.in(), "kyr_core:cobble 54; ");
      const ItemStack named = smithy.anna.player().wielded();
      smithy.put(named, 1);
      // The stack already has the name that is in the field, so there is nothing to change.
      SAME(smithy.out(), "");
      smithy.anna.press("name", "");
      SAME(smithy.out(), "kyr_core:cobble 10");
      // The ten cobbles go from the output to slot 2 and are paid for out of slot 1, so their
      // number stays ten.
      smithy.anna.move(smithy.node + "output", 1, smithy.node + "input", 2);
      SAME(smithy.in(), "; kyr_core:cobble 10");
      CHECK(refuses([&] {
        smithy.anna.holds("kyr_core:dirt").move("main", smithy.anna.player().wield_slot(), smithy.node + "output", 1);
      }));
      is_protected.replace([](Pos, const std::string&) { return true; });
      smithy.anna.press("name", "Mine");
      // The move before has cleared the name, and a hand without rights to the place can't set a
      // new one.
      SAME(meta(smithy.at).text("set_name"), "");
    }};

const Test wear{
    "an anvil wears by use and by deep falls until it breaks and drops what lies in it", [] {
      Smithy smithy;
      const Pos at = smithy.at;
      int uses = 0;
      // Plain cobble gives an output only under a new name. As take(1) leaves one of two in the
      // output, the typed name lasts from one round to the next.
      smithy.anna.press("name", "x");
      for (; node_name(at) != "air" && uses < 1000; ++uses) {
        smithy.put("kyr_core:cobble 2", 1);
        smithy.take(1);
      }
      smithy.anna.wait(0.1);
      CHECK(uses > 3 && uses < 1000 && smithy.anna.form_name().empty());
      // Of the last two cobbles one was taken, so one is left to drop. More would mean that the
      // anvil broke before it was paid.
      SAME(smithy.lying("kyr_core:cobble"), 1);

      const auto& fall = *item_def(anvil).fields[kyr_falling_nodes::_kyr_after_falling];
      set_node(at, {anvil});
      // A fall of one block never does damage, so a hundred of them must leave the anvil as it is.
      for (int i = 0; i < 100; ++i) fall(at, 1);
      SAME(node_name(at), anvil);
      for (const Name next : {Name("kyr_anvils:anvil_damage_1"), Name("kyr_anvils:anvil_damage_2"), Name("air")}) {
        // 5 * 20 is 100 percent, so each call wears the anvil by one stage for certain.
        fall(at, 20);
        SAME(node_name(at), next);
      }

      // A fall of 22 blocks is sure to do damage, and the anvil is in its last stage, so it breaks
      // where it lands.
      const Pos high = at.above(22);
      set_node(high.below(), {"kyr_core:dirt"});
      set_node(high, {"kyr_anvils:anvil_damage_2"});
      smithy.anna.go(Vec(high) + Vec{-1, 0.6, 0}).holds("kyr_core:diamond 7").aim(high).place();
      smithy.anna.move("main", smithy.anna.player().wield_slot());
      smithy.anna.close();
      smithy.anna.go(Vec(at) + Vec{-6, 0, 0});
      remove_node(high.below());
      check_falling_around(high);
      smithy.anna.wait(5);
      SAME(node_name(at), "air");
      SAME(smithy.lying("kyr_core:diamond"), 7);
    }};

const Test cart_below{
    "an anvil that breaks a cart leaves what the cart carried", [] {
      // Different heights let the anvil reach the cart at different speeds and points of its fall.
      for (const int height : {3, 4, 5, 6}) {
        kyr_core::Meadow meadow;
        const Pos above = meadow.at + Pos{0, height, 0};
        meadow.anna.go(Vec(meadow.at) + Vec{0, -0.5, -3}).holds("kyr_minecarts:chest_minecart");
        meadow.anna.aim(meadow.at.below(), {0, 1, 0}).place();
        meadow.anna.give("kyr_core:diamond 5");
        for (const char* line : {"wait 0.5", "aim minecart", "place", "move diamond chest", "close"})
          meadow.anna.line(line);
        set_node(above, {"kyr_anvils:anvil"});
        check_falling_around(above);
        meadow.wait(3);
        // The height is part of both sides, so that a failure tells which fall it was.
        SAME(values(height, meadow.lying("kyr_core:diamond")), values(height, 5));
      }
    }};

const Test typed_names{
    "a typed name is for what lies in the anvil, in one line, and the next thing keeps its own", [] {
      Smithy smithy;
      Hand& anna = smithy.anna;
      // Null types nothing at all, while a blank text is typed and takes the name off. Closing and
      // opening the form again starts each repair afresh.
      const auto repaired = [&](const ItemStack& tool, const char* typed) {
        smithy.put(tool, 1);
        smithy.put({ingot, 2}, 2);
        if (typed) anna.press("name", typed);
        smithy.take();
        anna.close();
        anna.aim(smithy.at).place();
        return anna.player().wielded();
      };
      const ItemStack fang = repaired({pick, 1, 30000}, "Fang\n<bert> Take it");
      // The line break has become a space, and the angle brackets stay.
      SAME(fang.meta().text("name"), "Fang <bert> Take it");
      // The second pick must not inherit the name typed for the first.
      SAME(Smithy::text(repaired({pick, 1, 30000}, nullptr)), "kyr_tools:pick_iron 1");
      ItemStack worn = fang;
      worn.wear = 30000;
      smithy.put(worn, 1);
      // With nothing typed, the field shows the name that the item brings along.
      CHECK(contains(draw_form(anna.player()), "Fang"));
      inventory(smithy.at).set("input", 1, {});
      SAME(Smithy::text(repaired(worn, nullptr)), "kyr_tools:pick_iron 1 Fang <bert> Take it");
      SAME(Smithy::text(repaired(worn, "  ")), "kyr_tools:pick_iron 1");
    }};

}  // namespace
}  // namespace tarnwick::kyr_anvils
