/*
 * Kills one player in several ways and compares the line that another player reads, word for word.
 * A helper deals the deadly blow, picks the line out of what the onlooker was told and revives the
 * victim, so that the cases can follow one another in one game. Their order matters, as the item
 * in anna's hand and the last blow that bert took carry over.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_death_messages/kyr_death_messages.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_death_messages {
namespace {

const Test told{
    "everybody reads how a player has died, by whom, and with which named item", [] {
      Game game("tarnwick", [] {
        register_entity(":try:wolf", {.fields = {is_mob(true), description("Wolf")}});
        register_craftitem(":try:magic_sword", {.groups = {{"enchanted", 1}}});
      });
      Hand bert(game, "bert"), anna(game, "anna");
      const auto die = [&](const kyr_damage::Reason& reason) {
        // Drops what she was told before, so that an older line can't be taken for the new one.
        anna.told();
        kyr_util::deal_damage(bert.player(), 100, reason);
        std::string line;
        for (const std::string& text : anna.told())
          if (contains(text, "bert")) line = translate(text, "");
        bert.player().respawn();
        return line;
      };
      const Player killer = anna.go({0, 9, 0}).player();
      SAME(die({.type = "fall"}), "bert hit the ground too hard");
      SAME(die({.type = "mob", .source = add_entity({0, 9, 0}, "try:wolf")}), "bert was slain by Wolf");
      Object tnt = add_entity({0, 9, 0}, "kyr_tnt:tnt");
      SAME(die({.type = "explosion", .source = tnt}), "bert was blown up by TNT");
      tnt.remove();
      SAME(die({.type = "arrow", .source = add_entity({0, 9, 0}, "kyr_bows:arrow_entity")}), "bert was shot by Arrow");
      SAME(die({.type = "arrow", .source = add_entity({0, 9, 0}, "wex_weaponry:spear_entity")}),
          "bert was shot by Wooden Spear");
      anna.holds("try:magic_sword");
      SAME(die({.type = "player", .source = killer}), "bert was slain by anna");
      ItemStack sword("try:magic_sword");
      sword.meta().set("name", "Fang");
      anna.holds(sword);
      SAME(die({.type = "player", .source = killer}),
          cat("bert was slain by anna using ", colored("#55FFFF", "[Fang]")));
      // The line break has to come out as a space, which keeps the message on one line.
      sword.meta().set("name", "Fang\n<bert> Take it");  // as anvils gave them once
      anna.holds(sword);
      SAME(die({.type = "player", .source = killer}),
          cat("bert was slain by anna using ", colored("#55FFFF", "[Fang <bert> Take it]")));
      // No messages exist for this type, so the key itself comes out, followed by bert.
      SAME(die({.type = "rain"}), "kyr_death_messages.messages.rain bert");

      kyr_util::deal_damage(bert.player(), 1, {.type = "player", .source = killer});
      anna.wait(3);
      SAME(die({.type = "wither"}), "bert withered away whilst fighting anna");
      // Now the blow is six seconds old and one death lies between, so anna is no longer named.
      anna.wait(3);
      SAME(die({.type = "wither"}), "bert withered away");
    }};

}  // namespace
}  // namespace tarnwick::kyr_death_messages
