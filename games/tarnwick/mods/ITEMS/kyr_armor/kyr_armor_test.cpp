/*
 * Dresses players and looks at what the armour does for them. Pieces are put straight into the
 * list "armor" where only the effect counts, and moved by a hand where the rules for slots are
 * tested. The tests then compare damage left, wear, points, sounds, textures and metadata, from
 * plain hits and projectiles to dyes and trims.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_armor/kyr_armor.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_player/kyr_player.h"
#include "kyr_smithing_table/kyr_smithing_table.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_armor {
namespace {

// An empty name of a set undresses the player. Only the slots 2 to 5 are written, as given by the
// elements.
void dress(Player player, const std::string& set) {
  for (const Element& element : elements)
    player.inventory().set("armor", element.index, set.empty() ? "" : cat("kyr_armor:", element.name, "_", set));
}

const Test hits{
    "armour takes its share of each kind of hit and wears by it", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Player player = anna.player();
      // Answers how much of the damage is left after all modifiers. The armour wears by the call,
      // so each case has to dress the player anew.
      const auto left = [&](double damage, Name type, Object direct = {}) {
        kyr_damage::Reason reason{.type = type, .direct = direct};
        kyr_damage::finish_reason(reason);
        return kyr_damage::run_modifiers(player, damage, reason);
      };
      const auto worn = [&](int slot) { return player.inventory().get("armor", slot).wear; };
      const struct {
        const char* set;
        double damage;
        Name type;
        double left;
        // Uses of the chestplate in slot 3. In these rows they are a quarter of the damage,
        // rounded down but at least one: 10 gives 2 and 1 gives 1. Hits that armour does not stop
        // cost none.
        int uses;
      } cases[] = {
          {"diamond", 10, "mob", 3, 2},
          {"diamond", 1, "mob", 0, 1},
          {"iron", 6, "mob", 3, 1},
          {"iron", 20, "mob", 16, 5},
          {"leather", 5, "mob", 4, 1},
          {"", 5, "mob", 5, 0},
          {"iron", 7, "fall", 7, 0},
          {"iron", 7, "starve", 7, 0},
          {"iron", 8, "lava", 4, 2},
      };
      for (const auto& c : cases) {
        dress(player, c.set);
        // The name of the set stands on both sides so that a failure shows which row it was.
        SAME(cat(c.set, " ", left(c.damage, c.type)), cat(c.set, " ", c.left));
        // Wear is the share of 65535 that these uses have in the uses of the piece. The 1 keeps
        // the row without armour from dividing by zero.
        SAME(worn(3), c.uses * 65535 / std::max(1, group(player.inventory().get("armor", 3).name, "kyr_armor_uses")));
      }

      dress(player, "");
      ItemStack boots = kyr_enchanting::enchant(ItemStack("kyr_armor:boots_iron"), "feather_falling", 4);
      SAME(boots.name, "kyr_armor:boots_iron_enchanted");
      player.inventory().set("armor", 5, boots);
      // The boots halve the fall from 12 to 6 and do nothing against drowning. Neither hit wears
      // them.
      SAME(cat(left(12, "fall"), " ", left(12, "drown"), " ", worn(5)), "6 12 0");

      player.inventory().set("armor", 5, {});
      ItemStack chestplate = kyr_enchanting::enchant(ItemStack("kyr_armor:chestplate_gold"), "thorns", 12);
      player.inventory().set("armor", 3, chestplate);
      Hand bert(game, "bert");
      left(1, "player", bert.player());
      // A hit that itself comes from thorns follows the plain one, and bert has to stand at 18
      // after both.
      left(1, "thorns", bert.player());
      SAME(bert.player().health(), 18);
      // Four uses out of 113 after the two hits, which is a wear of 2319.
      SAME(worn(3), 65535 * 4 / 113);
    }};

const Test shots{
    "armour helps against what bosses and shulkers shoot", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.go({3, 9, 3}).wait(1);
      for (const Name shot :
          {Name("mobs_yrm:wither_skull"), Name("mobs_yrm:dragon_fireball"), Name("mobs_yrm:shulkerbullet")}) {
        // Sets health back to 20 for each shot, so that the answer is the harm of this one alone.
        const auto harm = [&](const char* set) {
          dress(anna.player(), set);
          anna.player().set_health(20);
          Object flying = add_entity(anna.player().pos() + Vec{0, 1, 3}, shot);
          flying.set(kyr_mobs::switch_, true);
          // From 3 blocks away at speed 10 the shot arrives after about 0.3 seconds, within the
          // wait below.
          flying.set_velocity({0, 0, -10});
          anna.wait(0.5);
          return 20 - anna.player().health();
        };
        const double bare = harm(""), dressed = harm("netherite");
        // Bare harm above 2 proves that the shot has hit at all; without that, harm of nothing
        // would look like good armour. On failure both numbers are shown.
        SAME(values(shot, bare > 2 && dressed < bare / 2 ? "stopped" : values(bare, dressed)), values(shot, "stopped"));
      }
    }};

const Test exchanged{
    "a single piece changes places with what is worn, and of ten pumpkins one is put on", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      Inventory& own = anna.player().inventory();
      own.set_list("main", {{"kyr_armor:helmet_iron", 1, 60000}, "kyr_armor:helmet_iron"});
      // The worn helmet goes on first, into the free slot. The new one then takes its place and
      // sends it back to main slot 2.
      for (const int slot : {1, 2}) anna.move("main", slot, "armor", 2);
      SAME(cat(own.get("armor", 2).wear, " ", own.get("main", 2).wear), "0 60000");
      own.set("armor", 2, {});
      own.set("main", 1, "kyr_farming:pumpkin_face 10");
      anna.move("main", 1, "armor", 2);
      // With a pumpkin already on and nine left in the stack, not even one more can be exchanged.
      CHECK(refuses([&] { anna.move("main", 1, "armor", 2, 1); }));
      SAME(cat(own.get("armor", 2).count, " ", own.get("main", 1).count), "1 9");
    }};

const Test slots{
    "pieces go to their own places, whatever slot they are put into", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Player player = anna.player();
      Inventory& own = player.inventory();
      // Shows the slots 1 to 3. The first has to be empty each time, since pieces move on from it.
      const auto shown = [&] {
        return cat(own.get("armor", 1).name, "|", own.get("armor", 2).name, "|", own.get("armor", 3).name);
      };
      own.set_list("main",
          {"kyr_armor:chestplate_iron", "kyr_armor:chestplate_gold", "kyr_armor:helmet_gold", "kyr_core:stick"});
      // Takes what was heard so far out of the way, so that the equip sound below belongs to the
      // move.
      anna.heard();
      anna.move("main", 1, "armor", 1);
      SAME(shown(), "||kyr_armor:chestplate_iron");
      CHECK(contains(join(anna.heard(), "\n"), "kyr_armor_equip_iron"));
      SAME(player.meta().whole(armor_points_key), 6);
      // The gold chestplate can't go through slot 1 while its place is taken, a helmet does not
      // fit slot 3, and a stick can't be worn at all.
      for (const auto& [from, to] : {std::pair(2, 1), {3, 3}, {4, 2}, {4, 1}})
        CHECK(refuses([&] { anna.move("main", from, "armor", to); }));
      CHECK(refuses([&] { anna.move("armor", 3, "armor", 2); }));
      // Put directly onto its own slot, the gold chestplate does change places with the iron one,
      // unlike through slot 1.
      anna.move("main", 2, "armor", 3);
      SAME(cat(shown(), " ", own.get("main", 2).name), "||kyr_armor:chestplate_gold kyr_armor:chestplate_iron");
      // Using the helmet from the hand, with nothing aimed at, puts it on as well.
      anna.slot(3).aim_at_nothing().place();
      SAME(shown(), "|kyr_armor:helmet_gold|kyr_armor:chestplate_gold");
      // Both gold pieces count together, so the points have to be renewed after each change.
      SAME(player.meta().whole(armor_points_key), 7);

      ItemStack cursed = kyr_enchanting::enchant(ItemStack("kyr_armor:helmet_iron"), "curse_of_binding", 1);
      own.set("armor", 2, cursed);
      // The curse keeps the helmet on its wearer, except in creative mode, as the same move shows
      // below.
      CHECK(refuses([&] { anna.move("armor", 2, "main", 9); }));
      is_creative.replace([](const std::string&) { return true; });
      SAME(anna.move("armor", 2, "main", 9), 1);
    }};

const Test look{
    "what is worn is seen, and pumpkins and heads deceive their mobs", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Player player = anna.player();
      player.inventory().set("main", 1, "kyr_farming:pumpkin_face 3");
      // One of the three is put on, and the other two stay in main.
      SAME(anna.move("main", 1, "armor", 1), 1);
      SAME(player.inventory().get("armor", 2).to_text(), "kyr_farming:pumpkin_face");
      SAME(player.inventory().get("main", 1).count, 2);
      // A missing factor would read as 1 here, so 0 proves that the pumpkin hides its wearer from
      // this mob. The zombie has no factor at all.
      SAME(player_view_range_factor(player, "mobs_yrm:rover").value_or(1), 0);
      CHECK(!player_view_range_factor(player, "mobs_yrm:zombie"));

      ItemStack boots("kyr_armor:boots_iron");
      trim(boots, "sentry", "gold");
      // Enchanting comes after the trim, and both have to show in the texture below.
      boots = kyr_enchanting::enchant(boots, "protection", 1);
      player.inventory().set("armor", 5, boots);
      // After joining again, the look has to come from the stored inventory and not from the moves
      // before.
      anna.leave();
      anna.join("anna");
      anna.wait(1.2);
      // The boots are drawn before the pumpkin. The purple tint of the enchantment lies under the
      // trim and so leaves the gold colour as it is.
      SAME(kyr_player::player_get_animation(anna.player()).textures[1],
          "(kyr_armor_boots_iron.png^[colorize:purple:50^(sentry_boots.png^[colorize:#ce9627:150))"
          "^(kyr_farming_pumpkin_face.png)");
      // The points come from the boots alone; the pumpkin adds none.
      SAME(anna.player().meta().whole(armor_points_key), 2);
    }};

const Test dyes{
    "leather takes dyes, mixes them with what it has, and is washed", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      Inventory& own = anna.player().inventory();
      // Crafts in the grid of the player and takes the result into main slot 1, or answers an
      // empty stack when there is no result to take.
      const auto craft = [&](const ItemStack& piece, Name dye) {
        own.set("craft", 1, piece);
        own.set("craft", 2, dye);
        return refuses([&] { anna.move("craftpreview", 1, "main", 1); }) ? ItemStack() : own.get("main", 1);
      };
      ItemStack cap = kyr_enchanting::enchant(ItemStack("kyr_armor:helmet_leather", 1, 500), "protection", 2);
      const ItemStack red = craft(cap, "kyr_dye:red");
      SAME(lower(red.meta().text("kyr_armor:color")), "#951d1d");
      // Dyeing has to keep the wear and the enchantments.
      CHECK(red.wear == 500 && kyr_enchanting::get_enchantment(red, "protection") == 2);
      // Empties the slot, so that the red cap from before can't be taken for a new result.
      own.set("main", 1, {});
      // The cap has this colour already, so no dye is used up for nothing.
      CHECK(craft(red, "kyr_dye:red").empty());
      // A second dye is mixed with the first colour and does not replace it.
      SAME(lower(craft(red, "kyr_dye:blue").meta().text("kyr_armor:color")), "#5f2458");
      set_privileges("anna", {"interact", "debug"});
      SAME(plain_text(anna.say("/color_leather wash")), "Washed.");
      // Washing also takes away the coloured picture, not just the colour.
      SAME(own.get("main", 1).meta().text("inventory_image"), "");
      SAME(plain_text(anna.say("/color_leather orange")), cat("Done: ", color_text(*read_color("orange"))));
      SAME(plain_text(anna.say("/color_leather none")), "Invalid color");
      own.set("main", 1, "kyr_core:stick");
      SAME(plain_text(anna.say("/color_leather wash")), "Not leather armor.");
    }};

const Test trims{
    "a trim outlives the upgrade to netherite; wings have none", [] {
      Game game("tarnwick");
      ItemStack helmet("kyr_armor:helmet_diamond");
      trim(helmet, "vex", "copper");
      helmet = *kyr_smithing_table::upgrade_item_netherite(helmet);
      // The base picture is that of netherite, while the pattern and the copper colour come over
      // from the diamond helmet.
      SAME(cat(helmet.name, " ", helmet.meta().text("inventory_image")),
          "kyr_armor:helmet_netherite kyr_armor_inv_helmet_netherite.png^(helmet_trim.png^[colorize:#c36447:150)");
      ItemStack elytra("kyr_armor:elytra");
      trim(elytra, "vex", "iron");
      // Trimming wings changes nothing, and above all must not turn them into an item that does
      // not exist.
      CHECK(!is_trimmed(elytra) && elytra.known());
    }};

}  // namespace
}  // namespace tarnwick::kyr_armor
