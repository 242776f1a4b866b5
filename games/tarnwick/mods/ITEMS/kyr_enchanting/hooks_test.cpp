#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_burning/kyr_burning.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_experience/kyr_experience.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::kyr_enchanting {
namespace {

const Test pushes{
    "who is hit flies up and back, farther by knockback and hammers, and not twice at once", [] {
      Game game("tarnwick", [] {
        register_entity(":try:arrow", EntityDef{});
        register_tool(":try:hammer", ItemDef{.groups = {{"hammer", 1}}});
      });
      Hand anna(game, "anna"), berta(game, "berta");
      const Player hit = berta.player();
      struct Row {
        ItemStack weapon;
        double far, damage, falls;
        int invulnerable;
        const char* push;
      };
      for (const Row& row : {
               Row{"kyr_tools:sword_iron", 2, 1, 0, 0, "5.875, up 6.4"},
               Row{"kyr_tools:sword_iron", 2, 6, 0, 0, "6.609375, up 6.4"},
               Row{enchant("kyr_tools:sword_iron", "knockback", 2), 2, 6, 0, 0, "12.44, up 7"},
               Row{"try:hammer", 2, 6, 0, 0, "9.22, up 6.4"},
               Row{"kyr_tools:sword_iron", 2, 6, -3, 0, "6, up -3"},
               Row{"kyr_tools:sword_iron", 2, 6, 0, 1, "0, up 0"},
               Row{"kyr_tools:sword_iron", 3.5, 6, 0, 0, "0, up 0"},
           }) {
        anna.holds(row.weapon);
        hit.meta().set("kyr_damage:invulnerable", row.invulnerable);
        Object(hit).set_velocity({0, row.falls, 0});
        const double push = knockback(hit, anna.player(), 1, {}, {1, 0, 0}, row.far, row.damage);
        SAME(cat(push, ", up ", hit.velocity().y), row.push);
      }
      force_node({0, 9, 0});
      Object arrow = add_entity({0, 9, 0}, "try:arrow");
      Object(hit).set_velocity({0, 0, 0});
      SAME(knockback(hit, arrow, 1, {}, {0.6, 0.8, 0}, 1, 5), 5);
      arrow.set(wex_projectile::_knockback, 48);
      SAME(knockback(hit, arrow, 1, {}, {0.6, 0.8, 0}, 1, 5), 0);
      SAME(hit.velocity(), Vec{17, 4, 0});
    }};

const Test fire{
    "fire aspect sets players on fire", [] {
      Game game("tarnwick");
      Hand anna(game, "anna"), berta(game, "berta");
      for (const bool burning : {false, true}) {
        anna.go({0, 8.5, 0}), berta.go({2, 8.5, 0});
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
      anna.player().inventory().set("armor", 5, enchant("kyr_core:stick", "frost_walker", 2));
      anna.go({0.4, 8.5, 0}).wait(0.7);
      const auto frozen = [](Pos pos) { return node_name(pos).starts_with("kyr_core:frosted_ice"); };
      CHECK(frozen({4, 8, 0}) && !frozen({-4, 8, 0}) && frozen({2, 8, 3}) && !frozen({2, 8, 0}));
    }};

const Test mending{
    "experience mends one worn thing, and what is left of it is gained", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      Inventory& inventory = anna.player().inventory();
      inventory.set_size("armor", 5);
      const ItemStack pick = enchant({"kyr_tools:pick_iron", 1, 5222}, "mending", 1);  // 20 uses of 251: 10 points
      anna.holds(pick), inventory.set("armor", 2, pick);
      kyr_experience::add_xp(anna.player(), 4);
      SAME(kyr_experience::get_xp(anna.player()), 0);
      SAME(anna.player().wielded().wear + inventory.at("armor", 2).wear, 2 * 5222 - 2089);
      kyr_experience::add_xp(anna.player(), 10), kyr_experience::add_xp(anna.player(), 10),
          kyr_experience::add_xp(anna.player(), 10);
      SAME(anna.player().wielded().wear + inventory.at("armor", 2).wear, 0);
      SAME(kyr_experience::get_xp(anna.player()), 14);
    }};

}  // namespace
}  // namespace tarnwick::kyr_enchanting
