/*
 * Puts items into a dispenser, gives it a signal and compares what stays inside, what is thrown
 * out and what appears in front. A table covers single uses by item and by node in front; the
 * other tests cover speed and cooldown, armour and pumpkins, golems, shears, named eggs, and
 * placing and digging. Entities left over from one step would spoil the count of the next, so some
 * steps remove them.
 */
#include "testing/dispenser.h"
#include "kyr_armor/kyr_armor.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_dispensers {
namespace {

// Items that each show one path: the leaf answers with a stick, the gas goes out even before a
// solid block, and the hat is armour that nobody is there to wear.
void define() {
  const auto withers = [](ItemStack&) { return Answer(ItemStack("kyr_core:stick")); };
  register_craftitem(":try:leaf", ItemDef{.fields = {_on_dispense(withers)}});
  register_craftitem(":try:gas", ItemDef{.fields = {_dispense_into_walkable(true)}});
  register_craftitem(":try:hat", ItemDef{.groups = {{"armor", 1}}});
}

const Test uses{
    "a dispenser uses one item for each signal, by its kind and by what is in front", [] {
      Device d(define);
      struct Row {
        const char* item;
        Name front;
        const char *left, *thrown;
      };
      // Each row gives the item, the node in front, the contents afterwards and what was thrown. A
      // last leaf leaves its stick in the same slot, while with two the stick takes another one.
      // An unknown node in front holds dirt back as stone does.
      for (const Row& row :
          std::initializer_list<Row>{
              {"kyr_core:dirt 3", "air", "kyr_core:dirt 2, ", "kyr_core:dirt, "},
              {"kyr_core:dirt 3", "kyr_core:stone", "kyr_core:dirt 3, ", ""},
              {"kyr_core:dirt 3", "try:of_another_game", "kyr_core:dirt 3, ", ""},
              {"try:gas", "kyr_core:stone", "", "try:gas, "},
              {"try:leaf", "air", "kyr_core:stick, ", ""},
              {"try:leaf 2", "air", "try:leaf, kyr_core:stick, ", ""},
              {"try:leaf", "kyr_core:stone", "try:leaf, ", ""},
              {"try:hat 2", "air", "try:hat 2, ", ""},
              {"try:unknown", "air", "try:unknown, ", ""},
              {"kyr_tnt:tnt 2", "kyr_torches:torch", "kyr_tnt:tnt 2, ", ""},
              {"kyr_minecarts:minecart", "air", "", "kyr_minecarts:minecart, "},
              {"kyr_minecarts:minecart", "kyr_core:stone", "kyr_minecarts:minecart, ", ""},
          }) {
        set_node(d.front, {row.front});
        d.fill({ItemStack(row.item)});
        d.signal();
        SAME(cat(row.item, ": ", d.contents()), cat(row.item, ": ", row.left));
        SAME(d.thrown(), row.thrown);
      }
      // Without room for it, what is left of an item flies out.
      set_node(d.front, {"air"});
      // The chosen stack goes from two leaves to one, so no slot becomes free for the stick.
      const ItemStack leaves("try:leaf 2");
      d.fill({leaves, leaves, leaves, leaves, leaves, leaves, leaves, leaves, leaves});
      d.signal();
      SAME(d.thrown(), "kyr_core:stick, ");

      // On a rail the cart becomes an entity of its own; over air, in the table, it was thrown as
      // an item.
      set_node(d.front, {"kyr_minecarts:rail_v2"});
      d.fill({"kyr_minecarts:minecart"});
      d.signal();
      CHECK(all_entities().size() == 1 && all_entities()[0].is("kyr_minecarts:minecart"));
      all_entities()[0].remove();
      set_node(d.front, {"air"});

      d.fill({"mobs_yrm:cow 2"});
      d.signal();
      SAME(d.contents(), "mobs_yrm:cow, ");
      CHECK(all_entities().size() == 1 && all_entities()[0].is("mobs_yrm:cow"));
    }};

const Test flies{
    "what it throws flies ahead, and two signals at once count as one", [] {
      Device d;
      d.fill({"kyr_core:dirt 9"});
      const Pos other_power = d.at + Pos{1, 0, 0};
      // The second source comes within the cooldown of 0.19 seconds, so the two take one item and
      // 9 becomes 8.
      for (const Pos power : {d.power, other_power}) d.put(power, {"corvels_torch:redstoneblock"});
      d.wait(0.2);
      SAME(d.contents(), "kyr_core:dirt 8, ");
      const Object thrown = all_entities().front();
      // The sideways limit is the greatest drift, 0.1, times the factor 3 of throw_out(). The
      // speed ahead starts between 2.7 and 3.3, so a limit of 2 leaves room for slowing.
      CHECK(thrown.velocity().z > 2 && std::abs(thrown.velocity().x) <= 0.3 && thrown.pos().z > d.front.z);
      for (const Pos power : {d.power, other_power}) d.take(power);
      d.wait(0.2);
      d.signal();
      SAME(d.contents(), "kyr_core:dirt 7, ");
    }};

const Test wears{
    "armour goes to those in front; heads and pumpkins that are left become blocks", [] {
      Device d;
      Hand anna(d.game, "anna");
      anna.go(Vec(d.front) - Vec{0, 0.5, 0});
      d.fill({"kyr_farming:pumpkin_face 3"});
      d.signal();
      SAME(d.contents(), "kyr_farming:pumpkin_face, ");
      SAME(anna.player().inventory().get("armor", 2).to_text(), "kyr_farming:pumpkin_face");
      // The 2 is the facing of the dispenser.
      SAME(corvel::there(d.front), "kyr_farming:pumpkin_face 2");
      // Now her head is covered and the place in front is taken, so the last pumpkin stays.
      d.signal();
      SAME(d.contents(), "kyr_farming:pumpkin_face, ");
    }};

const Test golem{
    "what lies on the arms of a golem comes down when a pumpkin wakes it", [] {
      Device d;
      // The iron makes a T whose top bar is one below the hole, so the pumpkin lands where the
      // head belongs. The sand rests on one arm and the torch hangs on the chest; both lose their
      // hold when the iron goes.
      const Pos chest = d.front.below(), sand = d.front + Pos{1, 0, 0}, torch = chest + Pos{0, 0, 1};
      for (const Pos part : {chest, chest.below(), sand.below(), d.front - Pos{1, 1, 0}})
        set_node(part, {"kyr_core:ironblock"});
      set_node(sand, {"kyr_core:sand"});
      set_node(torch, {"kyr_torches:torch_wall", 5});
      d.fill({"kyr_farming:pumpkin_face"});
      d.signal();
      SAME(values(corvel::there(chest), corvel::there(sand), corvel::there(torch)), "air 0 air 0 air 0");
    }};

const Test shears{
    "shears cut the first sheep that has wool, and wear", [] {
      Device d;
      const auto add_sheep = [&]() -> kyr_mobs::Mob& {
        return *kyr_mobs::mob_of(add_entity(d.front, "mobs_yrm:sheep"));
      };
      kyr_mobs::Mob &lamb = add_sheep(), &sheep = add_sheep();
      // The lamb is not to be shorn, so the search has to go on to the sheep.
      lamb.child = true;
      d.fill({"kyr_tools:shears"});
      d.signal();
      CHECK(sheep.gotten && !lamb.gotten && contains(d.thrown(), "kyr_wool:"));
      const int wear = inventory(d.at).get("main", 1).wear;
      CHECK(wear > 0);
      // With nothing left to shear, the shears do not wear.
      d.signal();
      SAME(inventory(d.at).get("main", 1).wear, wear);

      sheep.object.remove();
      lamb.object.remove();
      const Object mooshroom = add_entity(d.front, "mobs_yrm:mooshroom");
      d.signal();
      // The mooshroom is gone as an object, and a cow stands in its place.
      CHECK(!mooshroom && contains(d.thrown(), "kyr_mushrooms:mushroom_red 5"));
      CHECK(std::ranges::any_of(all_entities(), [](Object object) { return object.is("mobs_yrm:cow"); }));
    }};

const Test hatched{
    "a mob has the name of its egg, as when a player places it", [] {
      Device d;
      ItemStack egg = "mobs_yrm:cow";
      egg.meta().set("name", "Berta");
      d.fill({egg});
      d.signal();
      SAME(d.contents(), "");
      SAME(all_entities().front().properties().nametag, "Berta");
    }};

const Test placing{
    "it faces its placer, up or down when seen steeply, and spills its contents when dug", [] {
      corvel::Circuit c;
      Hand anna(c.game, "anna");
      const Pos floor = c.at.below();
      struct Row {
        Vec from;
        const char* placed;
      };
      // Standing close to the spot gives a steep look and the upward form; from three nodes away
      // the block lies sideways.
      for (const Row& row :
          {Row{{0.2, -0.5, 0.4}, "kyr_dispensers:dispenser_up"}, {{0, -0.5, 3}, "kyr_dispensers:dispenser"}}) {
        anna.go(Vec(c.at) + row.from).holds("kyr_dispensers:dispenser").aim(floor, {0, 1, 0}).place();
        SAME(node_name(c.at), row.placed);
        anna.go(Vec(c.at) + Vec{0, -0.5, 3}).aim(c.at).place();
        CHECK(contains(plain_text(draw_form(anna.player())), "Dispenser"));
        anna.holds("kyr_core:dirt 5").move("main", anna.player().wield_slot(), "node:8,60,8:main", 4);
        SAME(inventory(c.at).get("main", 4).to_text(), "kyr_core:dirt 5");
        SAME(node_drops(get_node(c.at)).front().to_text(), "kyr_dispensers:dispenser");
        anna.close();
        anna.dig_now();
        bool spilt = false;
        // The comma makes both halves part of the loop: each entity is looked at and then removed,
        // so that the next row starts without them.
        for (Object object : all_entities())
          spilt |= *object[item_entity::itemstring] == "kyr_core:dirt 5", object.remove();
        CHECK(spilt);
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_dispensers
