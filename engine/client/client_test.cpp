/*
 * Checks sounds, particles, forms, HUD, sky and chat through the records they leave for each
 * player. Each test builds its own Game, acts as a module or a player would, and compares what was
 * recorded as text or counts. Steps build on the ones before them, so a line added in the middle
 * can change the ids and counts expected further down.
 */
#include "engine/client/forms.h"
#include "engine/client/chat.h"
#include "engine/client/hud.h"
#include "engine/client/records.h"
#include "engine/client/sky.h"
#include "engine/objects/body.h"
#include "engine/server/game.h"
#include "engine/server/joining.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "engine/world/world.h"

namespace engine {
namespace {

const Test effects{
    "each player hears and sees what is meant for them", [] {
      Game game("proving");
      Player ann = add_player("ann", ""), bob = add_player("bob", "");
      bob.set_pos({50, 0, 0});
      // Taking empties the list, so each call gives only what came since the last one.
      const auto heard = [](Player player) {
        std::string all;
        for (const auto& effect : take_effects(player)) all += effect_text(*effect) + '\n';
        return all;
      };
      // The gains multiply, 0.5 * 0.5 = 0.25. Bob stands 49 nodes from the sound and hears
      // nothing, as the default distance is 32.
      play_sound({.name = "near", .gain = 0.5}, {.pos = Vec{1, 0, 0}, .gain = 0.5});
      // Without a place the distance doesn't count, so bob hears this one although he is far off.
      play_sound({.name = "others"}, {.except = "ann"});
      SAME(heard(ann), "sound near gain 0.25 at (1,0,0)\n");
      SAME(heard(bob), "sound others\n");

      const SoundHandle music = play_sound({.name = "music"}, {.object = bob, .to = "bob", .loop = true});
      // A fade to 0.5 leaves the music playing. The next one starts at 0.5 and falls by 1 per
      // second, so it ends half a second later and is still counted at first.
      fade_sound(music, -1, 0.5);
      fade_sound(music, -1, 0);
      // The music and "others"; "near" is out of his reach.
      SAME(lasting_effects(bob).size(), 2);
      game.run(1);
      SAME(lasting_effects(bob).size(), 1);
      stop_sound(music);
      // Neither the music, which is over by now, nor an unknown handle does anything.
      stop_sound(12345);
      CHECK(play_sound({.name = "once"}, {}, true) == 0);

      const int id = add_spawner({.pos = Vec{1, 2, 3}, .seconds = 0, .texture = "smoke.png"});
      // A refused spawner uses up no id, so the next one gets id + 1.
      CHECK(add_spawner({.to = "nobody"}) == -1 && add_spawner({.seconds = 0.5}) == id + 1);
      take_effects(ann);
      remove_spawner(id, "ann");
      // The second removal for the same player leaves no second record, and -1 matches no spawner.
      // Hence the single line expected below.
      remove_spawner(id, "ann");
      remove_spawner(-1);
      SAME(heard(ann), cat("particles end smoke.png amount 1 seconds 0 id ", id, " at (1,2,3)\n"));
      game.run(1);
      // The spawner of half a second is over. Ann still has "near"; bob has "others" and the
      // endless spawner, which was removed for ann alone.
      CHECK(lasting_effects(ann).size() == 1 && lasting_effects(bob).size() == 2);

      play_sound({.name = "rain"}, {.to = "bob", .loop = true});
      remove_player(bob);
      bob = add_player("bob", "");
      bob.set_pos({50, 0, 0});
      // Still "others" and the spawner. The rain was tied to the player who left, not to the name,
      // so the new bob doesn't get it.
      SAME(lasting_effects(bob).size(), 2);  // the rain of another visit
    }};

const Test forms{
    "only the open form takes fields, and only from near its node", [] {
      Game game("proving");
      Player ann = add_player("ann", "");
      // The handlers capture nothing and reach the local string through this pointer, which is
      // cleared before the string goes away.
      static constinit std::string* got = nullptr;
      std::string fields;
      got = &fields;
      on_form.add([](Player, const std::string& form, const FormFields& f) {
        *got += cat(form, ':', f["a"], f.quit() ? " quit;" : ";");
        return form == "first";
      });
      on_form.add([](Player, const std::string&, const FormFields&) {
        *got += "second;";
        return false;
      });

      // A named form that isn't open is refused before a handler sees it, while the inventory form
      // "" needs no opening.
      CHECK(!submit_form(ann, "first", {{{"a", "1"}}}) && submit_form(ann, "", {{{"a", "0"}}}));
      show_form(ann, "first", "size[1,1]");
      // The control character is gone from the field by the time the handler reads it: "first:2;".
      CHECK(submit_form(ann, "first",
                {{{"a", "\x0e"
                        "2"}}}) &&
            !submit_form(ann, "other", {}));
      close_form(ann, "other");
      // Closing "other" left "first" open. The "quit" ends it, so what is sent afterwards is
      // refused.
      CHECK(open_form(ann) && submit_form(ann, "first", {{{"quit", "true"}}}) && !open_form(ann) &&
            !submit_form(ann, "first", {}));
      // "second" shows up once only: the first handler answers true for "first", and that keeps
      // the later handler from being asked.
      SAME(fields, ":0;second;first:2;first: quit;");
      show_form(ann, "second", "size[1,1]");
      ann.set_health(0);
      CHECK(!open_form(ann));
      got = nullptr;
    }};

const Test endings{
    "however a form ends, its module and those who follow all forms hear of it once", [] {
      Game game("proving");
      static std::string heard;
      // The string is static and outlives the test, so it has to start empty.
      heard.clear();
      on_form_closed.add([](Player, const std::string& form) { heard += cat("end ", form, "; "); });
      on_form.add([](Player player, const std::string& form, const FormFields& fields) {
        if (fields.quit()) heard += cat(form, player.health() > 0 ? "" : " of the dead", "; ");
        return true;  // as handlers do that need no help
      });
      Hand hand(game, "ann");
      hand.go({0, 8.5, 0});
      set_node({2, 9, 0}, {"chest:chest"});
      // Opens the shop and throws away what was heard up to then, so that said() tells only of
      // what follows.
      const auto shown = [&] {
        show_form(hand.player(), "shop", "size[1,1]");
        return std::exchange(heard, "");
      };
      const auto said = [&] { return std::exchange(heard, ""); };

      shown();
      hand.close();
      // on_form_closed comes first, then the "quit" to on_form.
      SAME(said(), "end shop; shop; ");
      shown();
      show_form(hand.player(), "shop", "size[2,2]");
      SAME(said(), "");  // it goes on
      show_form(hand.player(), "bank", "size[1,1]");
      SAME(said(), "end shop; shop; ");
      // The shop is no longer open, so closing it does nothing, nor does closing the bank twice:
      // one end is heard.
      close_form(hand.player(), "shop");
      close_form(hand.player(), "bank");
      close_form(hand.player(), "bank");
      SAME(said(), "end bank; bank; ");
      shown();
      // Using the chest opens the form of its node, which takes the place of the shop.
      hand.aim({2, 9, 0}).place();
      SAME(said(), "end shop; shop; ");
      SAME(hand.form_name(), "node:2,9,0");

      // What the node says meanwhile shows.
      meta({2, 9, 0}).set("formspec", "label[0,0;full]");
      SAME(hand.form(), "label[0,0;full]");
      hand.player().set_health(0);
      // The end of a node's form is heard through on_form_closed, but no "quit" of it reaches the
      // handler above.
      SAME(said(), "end node:2,9,0; ");
      hand.wait(0.1);
      hand.leave();
      SAME(said(), "");
      hand.join("ann");
      hand.wait(0.1);
      SAME(hand.form_name(), "__builtin:death");  // who leaves dead comes back dead
      // The shop covers the death form for a while. Closing it must not count as respawning.
      shown();
      hand.close();
      hand.wait(0.1);
      SAME(hand.form_name(), "__builtin:death");  // and no other form brings them back
      hand.press("respawn");
      // Drops what the respawn caused, so that only the leaving is compared.
      said();
      shown();
      hand.leave();
      // Without " of the dead": the player is alive again when the form ends.
      SAME(said(), "end shop; shop; ");
    }};

const Test view_records{
    "HUD elements and the sky are kept per player", [] {
      Game game("proving");
      Player ann = add_player("ann", ""), bob = add_player("bob", "");
      const int id = add_hud(ann, {.kind = HudElement::text, .content = "one"});
      CHECK(add_hud(ann, {}) == id + 1);
      find_hud(ann, id)->content = "two";
      remove_hud(ann, id + 1);
      // An id that doesn't exist is passed over.
      remove_hud(ann, 99);
      CHECK(hud_of(ann).size() == 1 && hud_of(ann)[0].second.content == "two" && !find_hud(ann, id + 1) &&
            hud_of(bob).empty());
      view(ann).sky.clouds = false;
      hotbar(ann).slots = 9;
      // Bob still has the defaults, clouds and 8 slots.
      CHECK(view(bob).sky.clouds && hotbar(bob).slots == 8);
      remove_player(ann);
      // The handle of a player who has left finds no elements.
      CHECK(!find_hud(ann, id));
    }};

const Test one_line{
    "nobody can speak in the name of another", [] {
      Game game("proving");
      const Player ann = join_game("ann");
      // Drops the lines that joining may have brought.
      take_chat(ann);
      // Left as it is, the line break would start a line that looks like one of bob's. It becomes
      // a blank, and the control character vanishes.
      say("ann", "hi\n<bob> \x0e"
                 "hello");
      SAME(join(take_chat(ann), "|"), "<ann> hi <bob> hello");
    }};

const Test chat{
    "chat lines reach the connected", [] {
      Game game("proving");
      Player ann = add_player("ann", "");
      tell("ann", S("Hello @1", "you"));
      // Bob isn't connected: the line goes nowhere and nothing fails. His name can still be
      // formatted below.
      tell("bob", "x");
      tell_all(format_chat("bob", "hi"));
      SAME(join(take_chat(ann), "|"), "Hello you|<bob> hi");
      CHECK(take_chat(ann).empty());
    }};

}  // namespace
}  // namespace engine
