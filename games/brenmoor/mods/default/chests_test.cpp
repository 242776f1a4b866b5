/*
 * Plays through what can happen to a chest, with simulated players who open, close, dig, lock and
 * blow it up. Yard builds on Meadow and hands a test a chest that anna has placed, opened and
 * closed again, so the test starts with an empty chest whose lid is down. One hand acts for
 * whichever player was named last, so the order of look, come and as decides whose form, sounds
 * and clicks are meant. Waits count as well: the form arrives, and the lid falls, some time after
 * the click or the close that causes it.
 */
#include "default/chest.h"
#include "testing/meadow.h"

namespace brenmoor::default_ {
namespace {

constexpr Pos at = Meadow::at;

struct Yard : Meadow {
  const std::string main = cat("node:", at.x, ",", at.y, ",", at.z, ":main");
  explicit Yard(Name chest) {
    anna.go(at + Pos{2, 0, 0}).holds(chest).aim(at.below(), {0, 1, 0}).place();
    anna.holds({});
    look("anna");
    anna.close();
    wait(0.5);
  }
  // Whoever is named stays the acting player afterwards, so a close() or form_name() that follows
  // is theirs. The 0.3 seconds let the form arrive; the lid itself is up right after the click.
  void look(const char* who) {
    anna.as(who);
    anna.aim(at).place();
    wait(0.3);
  }
  void wait(double seconds) { anna.wait(seconds); }
  // The newcomer becomes the acting player and stands on another side of the chest than anna, two
  // nodes off along z.
  void come(const char* who) {
    anna.join(who);
    anna.go(at + Pos{0, 0, 2});
  }
  // Reading what was heard also uses it up. A call with "" matches every line and is made only to
  // drop the older sounds, so that the next count starts from zero.
  int lids(const char* sound) {
    int count = 0;
    for (const std::string& line : anna.heard()) count += contains(line, sound);
    return count;
  }
};

const Test lid{
    "the lid of a chest is open as long as anybody looks inside", [] {
      Yard yard("default:chest");
      yard.come("ben");
      yard.lids("");
      yard.look("ben");
      SAME(yard.anna.form_name(), "default:chest");
      yard.look("anna");
      SAME(node_name(at), "default:chest_open");
      // With two players looking inside, the chest can't be dug, even by one of them.
      CHECK(!yard.anna.dig());
      yard.anna.close();
      yard.wait(0.5);
      SAME(node_name(at), "default:chest_open");
      yard.look("anna");  // she comes back while the lid is still up
      yard.anna.as("ben");
      yard.anna.close();
      yard.anna.as("anna");
      yard.anna.close();
      // No wait since her close: she clicks again before the lid has dropped, and the fall that
      // her close set off must not shut the chest under her new look.
      yard.anna.aim(at).place();
      yard.wait(0.5);
      SAME(node_name(at), "default:chest_open");
      yard.lids("");
      // She is the only one still looking, and leaves with her form open. That has to end her look
      // as a close would, and ben must hear the lid fall exactly once in spite of all the earlier
      // closes.
      yard.anna.leave();
      yard.anna.as("ben");
      yard.wait(0.5);
      SAME(node_name(at), "default:chest");
      SAME(yard.lids("default_chest_close"), 1);
      CHECK(chest::open_chests().empty());
      yard.look("ben");
      yard.anna.close();
      CHECK(yard.anna.dig());  // the lid falls shut meanwhile
    }};

const Test full{
    "who has just closed a full chest and digs at it reads that it must be emptied first", [] {
      Yard yard("default:chest");
      yard.look("anna");
      yard.anna.line("give default:dirt");
      yard.anna.line("move dirt chest");
      yard.anna.close();
      std::string answer;
      // The refusal may be returned or thrown; its text ends up in answer either way.
      try {
        answer = yard.anna.line("dig chest");
      } catch (const std::runtime_error& refusal) {
        answer = refusal.what();
      }
      CHECK(contains(answer, "take out what it holds first"));
    }};

const Test ends{
    "the lid falls shut however a look inside ends", [] {
      struct Row {
        const char* name;
        void (*end)(Yard&);
      };
      for (const Row& row :
          {
              Row{"by death", [](Yard& yard) { yard.anna.say("/killme"); }},
              Row{"by death before the form opens",
                  [](Yard& yard) {
                    // The look made by the loop has to end first. Then a new click raises the lid,
                    // and death comes before the form does, so that no form is there to be closed.
                    yard.anna.close();
                    yard.wait(0.5);
                    yard.anna.aim(at).place();
                    yard.anna.say("/killme");
                    yard.wait(0.5);
                    CHECK(yard.anna.form_name() != "default:chest");
                  }},
              Row{"at a furnace",
                  [](Yard& yard) {
                    // Another form takes the place of the chest's without any close(), and the
                    // chest left behind must still notice.
                    set_node(at + Pos{0, 0, 1}, {"default:furnace"});
                    yard.anna.aim(at + Pos{0, 0, 1}).place();
                  }},
              Row{"at another chest",
                  [](Yard& yard) {
                    // The same click ends one look and begins another; the loop checks only the
                    // first chest, at `at`.
                    set_node(at + Pos{0, 0, 1}, {"default:chest"});
                    yard.anna.aim(at + Pos{0, 0, 1}).place();
                  }},
          }) {
        Yard yard("default:chest");
        yard.look("anna");
        // The row's name goes into both values, so a failure tells which ending went wrong.
        SAME(cat(row.name, ": ", node_name(at)), cat(row.name, ": default:chest_open"));
        row.end(yard);
        yard.wait(0.5);
        SAME(cat(row.name, ": ", node_name(at)), cat(row.name, ": default:chest"));
      }
    }};

const Test others{
    "other modules register chests of their own", [] {
      // The leading colon lets a module register a name outside its own prefix. The node is then
      // other:box, and its open twin gets the ending _open.
      Meadow meadow([] {
        chest::register_chest(
            ":other:box", {.node = {.tiles = {"a.png", "a.png", "a.png", "a.png", "a.png", "a.png"}}});
      });
      set_node(at, {"other:box"});
      meadow.anna.go(at + Pos{2, 0, 0}).aim(at).place();
      SAME(node_name(at), "other:box_open");
    }};

const Test covered{
    "what lies on a chest keeps it shut, unless it hardly lies there", [] {
      Yard yard("default:chest");
      struct Row {
        Node above;
        bool opens;
      } rows[] = {
          {{"default:stone"}, false},
          {{"default:glass"}, false},
          {{"no:such"}, false},
          {{"default:torch", 1}, true},
          {{"default:sign_wall_wood", 1}, true},
          {{"default:ladder_wood", 1}, true},
          {{"air"}, true},
      };
      for (const Row& row : rows) {
        set_node(at.above(), row.above);
        yard.lids("");
        yard.look("anna");
        SAME(values(row.above.name, node_name(at)),
            values(row.above.name, row.opens ? "default:chest_open" : "default:chest"));
        // A covered chest still shows its contents; only the lid stays down.
        SAME(yard.anna.form_name(), "default:chest");
        yard.anna.close();
        yard.wait(0.5);
        // A lid that never rose makes no sound when the form closes, so the count is 1 for the
        // rows that open and 0 for the others.
        SAME(yard.lids("default_chest_close"), int{row.opens});
      }
    }};

const Test locked{
    "a locked chest serves its owner, and others only with a key to it", [] {
      Game game{GameOptions{
          .game = "brenmoor",
          .server = true,
          .settings = {{"mg_name", "singlenode"}},
          .pass_errors_on = true,
      }};
      Hand hand(game, "anna");
      hand.go(at + Pos{2, 0, 0});
      force_node(at);
      // Both corners lie one below the chest, which gives a floor of 9 by 9 stones to place it on.
      Meadow::cover(at - Pos{4, 1, 4}, at + Pos{4, -1, 4}, "default:stone");
      hand.holds("default:chest_locked").aim(at.below(), {0, 1, 0}).place();
      SAME(plain_text(meta(at).text("infotext")), "Locked Chest (owned by anna)");
      const auto cut_key = [&] {
        hand.holds("keys:skeleton_key").aim(at).use();
        return hand.player().wielded();
      };
      const ItemStack key = cut_key();
      SAME(cat(key.name, ": ", plain_text(key.meta().text("description"))), "keys:key: Key to anna's Locked Chest");
      // A second key cut from the same chest carries the same secret, so the first one goes on
      // fitting.
      SAME(cut_key().meta().text("secret"), key.meta().text("secret"));

      hand.join("ben");
      hand.go(at + Pos{0, 0, 2});
      set_privileges("ben", {"interact"});
      // For someone who isn't the owner the skeleton key stays uncut in the hand.
      SAME(cut_key().name, "keys:skeleton_key");
      SAME(hand.told().back(), "You do not own this chest.");
      const auto opens_with = [&](const ItemStack& held) {
        hand.holds(held).aim(at).place();
        hand.wait(0.3);
        return hand.form_name();
      };
      SAME(opens_with({}), "");
      hand.holds("default:dirt 3");
      refuses([&] { hand.move("main", 1, cat("node:", at.x, ",", at.y, ",", at.z, ":main"), 1); });
      CHECK(inventory(at).empty("main") && !hand.aim(at).dig());
      // ben takes aim first, then anna opens and closes the chest. His click follows at once,
      // while the lid is still up, and must be refused as it would be on a shut chest.
      for (const char* line : {"aim locked chest", "as anna", "aim locked chest", "place", "close", "as ben"})
        hand.line(line);
      const std::string told = hand.line("place");  // the lid falls shut meanwhile
      SAME(contains(told, "belongs to anna") ? "" : told, "");

      ItemStack other_key = key;
      // A copy that differs from the real key in its secret alone must open nothing.
      other_key.meta().set("secret", "ffffffffffffffff");
      SAME(opens_with(other_key), "");
      SAME(opens_with(key), "default:chest");
      SAME(node_name(at), "default:chest_locked_open");
      CHECK(refuses([&] { hand.move("main", 1); }));  // the key inside couldn't be got out again
      hand.close();
      hand.wait(0.5);
      hand.keys({Key::sneak});
      SAME(opens_with(key), "default:chest_locked");  // past the lid, by the key's own handler
      SAME(node_name(at), "default:chest_locked");
      Meadow::blast(at);
      SAME(node_name(at), "default:chest_locked");
    }};

const Test blast{
    "an explosion leaves what was in a chest; an open one withstands it", [] {
      Yard yard("default:chest");
      inventory(at).set("main", 7, "default:dirt 9");
      // One stack in any slot is enough to keep the chest from being dug.
      CHECK(!yard.anna.aim(at).dig());
      yard.look("anna");
      yard.blast(at);
      SAME(node_name(at), "default:chest_open");
      yard.anna.close();
      yard.wait(0.5);
      yard.blast(at);
      // The shut chest is gone and drops itself once, along with at least the nine dirt from slot
      // 7.
      SAME(values(yard.lying("default:dirt") >= 9, yard.lying("default:chest"), node_name(at)), "true 1 air");
    }};

}  // namespace
}  // namespace brenmoor::default_
