/*
 * Plays short scenes with players in a world of their own and measures what enchantments did to
 * them: speed, place, fire, ice or wear. A `Hand` acts for a player, `wait` lets the world run on,
 * and the state is read from the player or the nodes afterwards. Scenes that compare two weapons
 * or bows run the same steps for both, so positions, and where needed speed and health, are set
 * anew before each blow or shot.
 */
#include "testing/meadow.h"
#include "kyr_burning/kyr_burning.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_experience/kyr_experience.h"

namespace tarnwick::kyr_enchanting {
namespace {

const Test pushes{
    "who is hit flies up and back, farther by knockback and hammers, and not twice at once", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      Player berta = anna.join("berta");
      anna.as("anna");
      const Vec stand = Vec(meadow.at) + Vec{0, -0.5, -4};
      // Undoes the last blow, then puts anna `away` nodes behind berta on the z axis. A push thus
      // goes towards positive z, which is the part of the speed that `flies` reads.
      const auto place = [&](double away, double height) {
        berta.set_pos(stand + Vec{0, height, 0});
        berta.set_velocity({0, 0, 0});
        berta.set_health(20);
        anna.go(stand - Vec{0, 0, away});
      };
      const auto rounded = [](double speed) { return std::round(speed * 100) / 100; };
      const auto flies = [&] { return cat(rounded(berta.velocity().z), ", up ", rounded(berta.velocity().y)); };
      const ItemStack sword("kyr_tools:sword_iron");
      struct Row {
        ItemStack weapon;
        double away, height;
        const char* push;
      };
      // The speeds follow from `push_by_player`. An iron sword pushes with 6, which is under 6.19
      // and gains 0.61, so 6.61. With knockback 2 it is 6 + 2 * 3.22 = 12.44 and gains nothing
      // more, but the lift is 7 instead of 6.4. The hammer counts as one level: 5 + 3.22 = 8.22.
      // At 3.5 nodes she is out of reach and stays where she is.
      for (const Row& row : {
               Row{{}, 2, 0, "5.88, up 6.4"},
               Row{sword, 2, 0, "6.61, up 6.4"},
               Row{enchant(sword, "knockback", 2), 2, 0, "12.44, up 7"},
               Row{"wex_weaponry:hammer_iron", 2, 0, "8.22, up 6.4"},
               Row{sword, 1.2, 2, "3.66, up 1.81"},
               Row{sword, 3.5, 0, "0, up 0"},
           }) {
        // The second between two rows also has to outlast the invulnerability from the row before,
        // or the first blow would push with 0.
        place(row.away, 0);
        anna.holds(row.weapon).wait(1);
        place(row.away, row.height);
        if (row.height) anna.wait(0.3);
        anna.aim(berta).hit();
        SAME(flies(), row.push);
        // Struck again at once, berta is invulnerable: the second blow adds neither push nor lift,
        // so her speed must read the same.
        anna.hit();
        SAME(flies(), row.push);
      }

      // Gives how many nodes berta has moved along z one second after the shot. A distance is
      // compared here, not a speed, because the arrow needs time to arrive.
      const auto shot_by = [&](const ItemStack& bow) {
        place(3, 0);
        anna.turn(0, 0).slot(2).holds("kyr_bows:arrow 9").slot(1).holds(bow).wait(1);
        anna.aim_at_nothing().place(1.2);
        anna.wait(1);
        return berta.pos().z - stand.z;
      };
      const double usual = shot_by("kyr_bows:bow");
      CHECK(usual > 3 && shot_by(enchant("kyr_bows:bow", "punch", 1)) > usual + 3);
    }};

const Test thrown{
    "a fist throws another player a few nodes, a hammer farther", [] {
      Game game("tarnwick");
      Hand anna(game, "anna"), berta(game, "berta");
      std::vector<double> thrown;
      for (const Name weapon : {Name(), Name("wex_weaponry:hammer_iron")}) {
        anna.go({0, 8.5, 0}).holds(weapon);
        berta.go({0, 8.5, 2}).wait(2);
        anna.aim(berta.player()).hit();
        anna.wait(2);
        // Berta starts at z = 2, so this is the way that she was thrown.
        thrown.push_back(berta.player().pos().z - 2);
      }
      CHECK(thrown[0] > 1.5 && thrown[0] < 4);
      CHECK(thrown[1] > thrown[0] + 1 && thrown[1] < 8);
    }};

const Test thrown_off_bridge{
    "who is thrown off a bridge flies no farther for the keys that they hold to build it", [] {
      Game game("tarnwick");
      Hand anna(game, "anna"), berta(game, "berta");
      for (int z = 0; z <= 2; ++z) {
        force_node({0, 60, z});
        set_node({0, 60, z}, {"kyr_core:cobble"});
      }
      std::vector<double> thrown;
      // `push_by_player` shortens a throw for those who hold up and dig together. Up with sneak
      // must not count as such a charge, and walking on in the air may add less than 4 nodes.
      for (const std::initializer_list<Key> keys : {std::initializer_list<Key>{}, {Key::sneak, Key::up}}) {
        anna.go({0, 60.5, 0}).holds("wex_weaponry:hammer_iron");
        berta.go({0, 60.5, 2}).turn(0, 0).keys(keys).wait(2);
        anna.aim(berta.player()).hit();
        berta.wait(2);
        thrown.push_back(berta.player().pos().z);
        berta.keys({});
      }
      CHECK(thrown[0] > 4 && thrown[1] < thrown[0] + 4);
    }};

const Test volleys{
    "archers who shoot together throw nobody into the air", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      for (const char* line : {"go 0 0", "clock 0.4", "turn up 60", "give kyr_armor:chestplate_diamond",
               "place chestplate", "give kyr_armor:leggings_diamond", "place leggings"})
        anna.line(line);
      for (int i = 0; i < 6; ++i) add_entity({0, 8.5, 8}, "mobs_yrm:pillager");
      double highest = 0;
      // The height is sampled ten times a second, for ten seconds or until anna dies; her armor is
      // there to make her last longer.
      for (double passed = 0; passed < 10 && anna.player().health() > 0; passed += 0.1) {
        anna.wait(0.1);
        highest = std::max(highest, anna.player().pos().y - 8.5);
      }
      // The lower bound proves that arrows hit her at all. The upper one holds because
      // `push_by_arrow` fills her upward speed up to 4 and no further: at 3 already, the next
      // arrow adds 1.
      CHECK(highest > 0.5 && highest < 2);
    }};

const Test fire{
    "fire aspect sets players on fire", [] {
      Game game("tarnwick");
      Hand anna(game, "anna"), berta(game, "berta");
      // The plain sword has to come first. Fire aspect 1 burns for 4 seconds and the scene waits
      // just one, so in the other order berta could still be burning when the plain sword is
      // checked.
      for (const bool burning : {false, true}) {
        anna.go({0, 8.5, 0});
        berta.go({2, 8.5, 0});
        anna.holds(burning ? enchant("kyr_tools:sword_iron", "fire_aspect", 1) : "kyr_tools:sword_iron")
            .aim(berta.player())
            .hit();
        CHECK(kyr_burning::is_burning(berta.player()) == burning);
        anna.wait(1);
      }
    }};

const Test frost{
    "frost walkers freeze open water around their feet", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      force_node({0, 8, 0});
      for (int x = -6; x <= 6; ++x)
        for (int z = -6; z <= 6; ++z)
          if (x || z) set_node({x, 8, z}, {"kyr_core:water_source"});
      set_node({2, 9, 0}, {"kyr_core:stone"});
      anna.player().inventory().set_size("armor", 5);
      // `freeze_water` asks for the enchantment and not for boots, so a stick in the slot of the
      // feet will do.
      anna.player().inventory().set("armor", 5, enchant("kyr_core:stick", "frost_walker", 2));
      anna.go({0.4, 8.5, 0}).wait(0.7);
      const auto frozen = [](Pos pos) { return node_name(pos).starts_with("kyr_core:frosted_ice"); };
      // Level 2 reaches 2 + 2 = 4 nodes, measured from x = 0.4. The water at x = 4 is about 3.6
      // away and freezes, at x = -4 it is 4.4 and stays. The one at (2, 8, 0) is near enough but
      // lies under the stone, not under air.
      CHECK(frozen({4, 8, 0}) && !frozen({-4, 8, 0}) && frozen({2, 8, 3}) && !frozen({2, 8, 0}));
    }};

const Test mending{
    "experience mends one worn thing, and what is left of it is gained", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      Inventory& inventory = anna.player().inventory();
      inventory.set_size("armor", 5);
      const ItemStack pick = enchant({"kyr_tools:pick_iron", 1, 5222}, "mending", 1);  // 20 uses of 251: 10 points
      anna.holds(pick);
      inventory.set("armor", 2, pick);
      kyr_experience::add_xp(anna.player(), 4);
      SAME(kyr_experience::get_xp(anna.player()), 0);
      // Chance picks which of the two picks is mended, so their wear is summed. A point takes off
      // 2 * 65535 / 251, about 522, and 4 points take off 2089 after rounding down.
      SAME(anna.player().wielded().wear + inventory.at("armor", 2).wear, 2 * 5222 - 2089);
      kyr_experience::add_xp(anna.player(), 10);
      kyr_experience::add_xp(anna.player(), 10);
      kyr_experience::add_xp(anna.player(), 10);
      SAME(anna.player().wielded().wear + inventory.at("armor", 2).wear, 0);
      // Both picks need 20 points together. 4 were spent before, the next 30 cover the missing 16,
      // and 14 are left, whichever pick was mended first.
      SAME(kyr_experience::get_xp(anna.player()), 14);
    }};

}  // namespace
}  // namespace tarnwick::kyr_enchanting
